/*
 * Connects a web socket and answers the server in one loop until it closes. Init owns the socket,
 * Receive joins the pieces of a message, the message's prefix picks the reply, and Happened reads
 * events. A failed connection throws to whoever awaits Init.
 */
using System.Net.WebSockets;
using System.Text;

namespace Streetlore;

/// <summary>Events that a server sends by itself, over the protocol of Socket.IO. Nothing in the game listens yet.</summary>
public static class SocketService
{
    /// <summary>
    /// The first digit is the transport's packet type, where 4 is a message; a second digit is the
    /// Socket.IO type inside it. So 42["hello","hi"] is an event.
    /// </summary>
    const string Open = "0", Ping = "2", Pong = "3", Connect = "40", Event = "42";

    static readonly string TestAddress = Config.Setting("STREETLORE_SOCKET", "ws://127.0.0.1:5212");

    /// <summary>Listens until the server hangs up.</summary>
    public static async Task Init(string? address = null)
    {
        using var socket = new ClientWebSocket();
        await socket.ConnectAsync(new((address ?? TestAddress) + "/socket.io/?EIO=4&transport=websocket"), default);
        Task Send(string text) => socket.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, default);
        while (await Receive(socket) is { } message)
        {
            // The server's "0{...}" is answered with "40", and its own "40..." then confirms the
            // connection. A ping left without a pong would make the server hang up.
            if (message == Ping) await Send(Pong);
            else if (message.StartsWith(Event)) Happened(message[Event.Length..]);
            else if (message.StartsWith(Connect)) Log.Note("Socket OnConnected");
            else if (message.StartsWith(Open)) await Send(Connect);
        }
    }

    static void Happened(string text)
    {
        // Needs a name and at least one argument; events with other names are passed over.
        if (Json.Read(text) is JsonList and ["hello", var words, ..]) Log.Note($"Socket OnHello: {words}");
    }

    static async Task<string?> Receive(ClientWebSocket socket)
    {
        var (text, part) = (new MemoryStream(), new byte[4096]);
        while (true)
        {
            var received = await socket.ReceiveAsync(part, default);
            if (received.MessageType == WebSocketMessageType.Close) return null;
            text.Write(part, 0, received.Count);
            // Decoded only when complete, since a letter of several bytes may be split between two
            // pieces.
            if (received.EndOfMessage) return Encoding.UTF8.GetString(text.ToArray());
        }
    }
}
