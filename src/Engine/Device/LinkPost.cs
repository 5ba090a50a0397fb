using System.Net.Sockets;
using System.Text;

namespace Engine;

/// <summary>Whoever starts the game while it runs already hands over to the running one, with the link that came along, if any.</summary>
public sealed class LinkPost : IDisposable
{
    const int Longest = 4096, PatienceMs = 5000, PauseMs = 50;

    readonly Socket _socket;
    readonly string _file;
    /// <summary>Held as long as the game runs; the system lets go of it when the game crashes.</summary>
    readonly FileStream _door;

    LinkPost(Socket socket, string file, FileStream door) => (_socket, _file, _door) = (socket, file, door);

    static Socket New() => new(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);

    /// <summary>An old Windows has no such sockets, a full disk no room for one, and a deep folder too long a name.</summary>
    static bool IsNoSocket(Exception e) => e is SocketException or ArgumentOutOfRangeException;

    static FileStream? OpenDoor(string file)
    {
        try { return new(file + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
        catch (IOException) { return null; }                // another game has it
    }

    /// <summary>True when a running game has taken the link. One that is about to start is waited for.</summary>
    public static bool HandOver(string file, string link)
    {
        Platform.LetOthersComeToFront();
        for (var left = PatienceMs; !Send(file, link); left -= PauseMs)
        {
            if (left <= 0 || !File.Exists(file + ".lock")) return false;
            using (var door = OpenDoor(file))
                if (door is not null) return false;         // nobody runs
            Thread.Sleep(PauseMs);
        }
        return true;
    }

    static bool Send(string file, string link)
    {
        try
        {
            using var socket = New();
            socket.Connect(new UnixDomainSocketEndPoint(file));
            socket.Send(Encoding.UTF8.GetBytes(link)[..Math.Min(Longest, Encoding.UTF8.GetByteCount(link))]);
            return true;
        }
        catch (Exception e) when (IsNoSocket(e)) { return false; }      // nobody runs
    }

    /// <summary>Listens for other starts, and tells their links. None when another game listens there.</summary>
    public static LinkPost? Listen(string file, Action<string> received)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        if (OpenDoor(file) is not { } door) return null;
        File.Delete(file);                                  // left behind by a game that crashed
        Socket socket;
        try
        {
            socket = New();
            socket.Bind(new UnixDomainSocketEndPoint(file));
        }
        catch (Exception e) when (IsNoSocket(e))
        {
            door.Dispose();
            return null;
        }
        OwnFiles.Close(file);
        socket.Listen();
        _ = Receive(socket, received);
        return new(socket, file, door);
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
                received(Encoding.UTF8.GetString(bytes, 0, length));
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
        _door.Dispose();
    }
}
