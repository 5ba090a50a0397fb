using System.Net.Sockets;
using System.Text;

namespace Engine;

/// <summary>Whoever starts the game with a link while it runs already hands the link to the running one.</summary>
public sealed class LinkPost : IDisposable
{
    const int Longest = 4096;

    readonly Socket _socket;
    readonly string _file;

    LinkPost(Socket socket, string file) => (_socket, _file) = (socket, file);

    static Socket New() => new(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);

    /// <summary>True when a running game has taken the link.</summary>
    public static bool HandOver(string file, string link)
    {
        try
        {
            using var socket = New();
            socket.Connect(new UnixDomainSocketEndPoint(file));
            socket.Send(Encoding.UTF8.GetBytes(link)[..Math.Min(Longest, Encoding.UTF8.GetByteCount(link))]);
            return true;
        }
        catch (SocketException) { return false; }           // nobody runs
    }

    /// <summary>Listens for links; what comes is told in a frame of the running game. None when another game listens there.</summary>
    public static LinkPost? Listen(string file, Action<string> received)
    {
        if (HandOver(file, "")) return null;
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.Delete(file);                                  // left behind by a game that crashed
        Socket socket;
        try
        {
            socket = New();
            socket.Bind(new UnixDomainSocketEndPoint(file));
        }
        catch (SocketException) { return null; }            // an old Windows has no such sockets, and a full disk no room for one
        if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        socket.Listen();
        _ = Receive(socket, received);
        return new(socket, file);
    }

    static async Task Receive(Socket socket, Action<string> received)
    {
        var bytes = new byte[Longest];
        while (true)
        {
            try
            {
                using var guest = await socket.AcceptAsync();
                using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(2));
                var length = 0;
                for (int more; length < Longest && (more = await guest.ReceiveAsync(bytes.AsMemory(length), patience.Token)) > 0;) length += more;
                if (length > 0) received(Encoding.UTF8.GetString(bytes, 0, length));
            }
            catch (OperationCanceledException) { }          // a guest who says nothing
            catch (SocketException e) when (e.SocketErrorCode is not SocketError.OperationAborted) { }
            catch (Exception e) when (e is SocketException or ObjectDisposedException) { return; }
        }
    }

    public void Dispose()
    {
        _socket.Dispose();
        File.Delete(_file);
    }
}
