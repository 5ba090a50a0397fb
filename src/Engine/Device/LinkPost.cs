using System.IO.Pipes;
using System.Net.Sockets;
using System.Text;

namespace Engine;

/// <summary>Whoever starts the game while it runs already hands over to the running one, with the link that came along, if any.</summary>
public sealed class LinkPost : IDisposable
{
    const int Longest = 4096, PatienceMs = 5000, PauseMs = 50;

    /// <summary>Held as long as the game runs; the system lets go of it when the game crashes.</summary>
    readonly FileStream _door;
    readonly CancellationTokenSource _end = new();
    readonly Task _guests;

    LinkPost(FileStream door, string file, Action<string> received)
        => (_door, _guests) = (door, Task.Run(() => Receive(NameOf(file), received, _end.Token)));

    /// <summary>Short, wherever the file lies: some systems take no more than a hundred letters.</summary>
    static string NameOf(string file) => Platform.pipes + "links-" + Downloads.Hash(Encoding.UTF8.GetBytes(Path.GetFullPath(file)))[..16];

    static FileStream? OpenDoor(string file)
    {
        try { return new(file + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
        catch (IOException e) when (Taken.Contains(e.HResult)) { return null; }          // another game has it
    }

    /// <summary>So Linux, macOS and Windows number a file that another program holds.</summary>
    static readonly int[] Taken = [11, 35, unchecked((int)0x80070020)];

    /// <summary>True when a running game has taken the link. One that is about to start is waited for.</summary>
    public static bool HandOver(string file, string link)
    {
        Platform.LetOthersComeToFront();
        for (var left = PatienceMs; !Send(file, link); left -= PauseMs)
        {
            if (left <= 0 || !File.Exists(file + ".lock")) return false;
            using var door = OpenDoor(file);
            if (door is not null) return false;             // nobody runs
        }
        return true;
    }

    static bool Send(string file, string link)
    {
        try
        {
            using var game = new NamedPipeClientStream(".", NameOf(file), PipeDirection.Out, PipeOptions.CurrentUserOnly);
            game.Connect(PauseMs);
            game.Write(Encoding.UTF8.GetBytes(link).AsSpan()[..Math.Min(Longest, Encoding.UTF8.GetByteCount(link))]);
            return true;
        }
        catch (Exception e) when (e is TimeoutException or IOException or UnauthorizedAccessException) { return false; }
    }

    /// <summary>Listens for other starts, and tells their links, on whatever thread. None when another game listens there.</summary>
    public static LinkPost? Listen(string file, Action<string> received)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        return OpenDoor(file) is { } door ? new(door, file, received) : null;
    }

    static async Task Receive(string name, Action<string> received, CancellationToken end)
    {
        const PipeOptions Own = PipeOptions.CurrentUserOnly | PipeOptions.Asynchronous;
        var bytes = new byte[Longest];
        while (!end.IsCancellationRequested)
            try
            {
                using var pipe = new NamedPipeServerStream(name, PipeDirection.In, 1, PipeTransmissionMode.Byte, Own);
                for (;; pipe.Disconnect())                  // the same for all: with it, whoever queues would go
                {
                    await pipe.WaitForConnectionAsync(end);
                    using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(2));
                    var length = await pipe.ReadAtLeastAsync(bytes, Longest, throwOnEndOfStream: false, patience.Token);
                    received(Encoding.UTF8.GetString(bytes, 0, length));
                }
            }
            catch (OperationCanceledException) { }          // a guest who says nothing, or the end
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or SocketException)
            {
                await Task.Delay(PauseMs, CancellationToken.None);      // a full disk may have no room for a pipe yet
            }
    }

    public void Dispose()
    {
        _end.Cancel();
        _guests.Wait();
        _door.Dispose();
    }
}
