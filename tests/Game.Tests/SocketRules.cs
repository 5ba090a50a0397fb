/*
 * Plays a small WebSocket server and checks that SocketService answers its handshake and writes
 * its events to the log. EventsAreWrittenDown starts Serve on another task, runs the client
 * against it, and then compares what the server heard with what the client logged.
 */
using System.Net;
using System.Net.WebSockets;
using System.Text;

namespace Streetlore.Tests;

public class SocketRules : GameTest
{
    /// <summary>Says hello as such servers do: open, connect, ping, then the event.</summary>
    static async Task Serve(HttpListener listener, List<string> heard)
    {
        var socket = (await (await listener.GetContextAsync()).AcceptWebSocketAsync(null)).WebSocket;
        foreach (var text in (string[])["0{}", "40{}", "2", """42["hello","街坊"]"""])
        {
            await socket.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, default);
            // The client replies to the opening with 40 and to the ping with 3. The test expects
            // no reply to the other two texts, so waiting after them would hang.
            if (text is not ("0{}" or "2")) continue;
            var part = new byte[99];
            heard.Add(Encoding.UTF8.GetString(part, 0, (await socket.ReceiveAsync(part, default)).Count));
        }
        await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, "", default);
    }

    [Test]
    public void EventsAreWrittenDown()
    {
        var (before, log, heard) = (Console.Out, new StringWriter(), new List<string>());
        using var listener = OwnDoor.Open(out var address);
        var serving = Task.Run(() => Serve(listener, heard));
        Log.isQuiet = false;
        Console.SetOut(log);
        game.Run(() => SocketService.Init(address.Replace("http", "ws").TrimEnd('/')));
        Console.SetOut(before);
        Assert.That((string.Join(" ", heard), log.ToString()), Is.EqualTo(("40 3", "Socket OnConnected\nSocket OnHello: 街坊\n")));
    }
}
