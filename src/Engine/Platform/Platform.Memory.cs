using System.Globalization;
using System.Runtime.InteropServices;

namespace Engine;

// Memory, as the system and its C library hand it out: a frame must not wait for it.
static partial class Platform
{
    /// <summary>Gives back to the system what nobody uses any more, beside the game.</summary>
    public static void ReturnMemory()
    {
        GC.Collect(2, GCCollectionMode.Forced, blocking: false);
        ReturnFreed();
    }

    /// <summary>
    /// A frame takes and frees some megabytes. Left alone, the C library gives them back each time, and the system clears hundreds of
    /// pages for the next frame.
    /// </summary>
    internal static void KeepSmallMemory()
    {
        const int Trim = -1, Kept = -2, OwnPages = -3;
        try
        {
            _ = mallopt(Trim, 64 << 20);
            _ = mallopt(Kept, 32 << 20);                    // of that, when it lets go the rest
            _ = mallopt(OwnPages, 32 << 20);                // where each block gets pages of its own
        }
        catch (EntryPointNotFoundException) { }             // another C library
    }

    [DllImport("libc")] static extern int mallopt(int what, int value);

    /// <summary>
    /// The driver is about to take so much memory on this thread, and to write all of it. On Linux, a page that is first met while
    /// writing takes far longer than one that is made together with others, and large pages take next to nothing.
    /// </summary>
    internal static void MakeRoom(int bytes)
    {
        if (!GraphicsCard.isMissing) return;                // a card has memory of its own
        var room = Take(ref bytes);
        Fill(room, bytes);
        Free(room);                                         // it stays at hand for whoever asks next
    }

    /// <summary>Makes room as <see cref="MakeRoom"/> does, beside the game, until <see cref="hasRoom"/>: a machine within a machine gets its large pages slowly the first time.</summary>
    internal static void AskForRoom(int bytes) => _asked = GraphicsCard.isMissing ? bytes : 0;

    static unsafe nint Take(ref int bytes)
    {
        bytes += 256;                                       // else the C library finds a place that fits better, and has no pages yet
        return (nint)NativeMemory.Alloc((nuint)bytes);
    }

    static unsafe void Free(nint room) => NativeMemory.Free((void*)room);

    static void Fill(nint room, int bytes)
    {
        const int LargePage = 2 << 20;
        const int Write = 23, Large = 14, Small = 15;       // the pages are wanted now; what they should be
        void Advise(int how) => _ = madvise(room & -Page, room % Page + bytes, how);         // an older system does not know each
        if (bytes > 2 * LargePage) Advise(Large);
        Advise(Write);
        if (bytes > 2 * LargePage) Advise(Small);           // else what is free there later would be filled again
    }

    /// <summary>
    /// For a large frame, the driver takes hundreds of blocks on this thread. Once what was free has been given back, they have no
    /// pages, and to meet those takes longer than to draw. So they are made beside the game: call this in every frame.
    /// </summary>
    internal static unsafe void KeepRoom(int bytes)
    {
        const int Block = (64 << 10) + 16;                  // so large are they: others would come from elsewhere
        if (_filling is { IsCompleted: true })
        {
            foreach (var room in _rooms) Free(room);
            _filling = null;
        }
        if (_filling is not null) return;
        if (_hasReturned)
        {
            _hasReturned = false;
            if (!GraphicsCard.isMissing) return;            // a card has memory of its own
            _rooms = new nint[bytes / Block];
            foreach (ref var room in _rooms.AsSpan()) room = (nint)NativeMemory.Alloc(Block);
            _filling = Task.Run(static () =>
            {
                foreach (var room in _rooms)
                    for (var at = 0; at < Block; at += Page) *(byte*)(room + at) = 0;
            });
        }
        else if (_asked > 0)
        {
            var asked = _asked;
            (_asked, _rooms) = (0, [Take(ref asked)]);
            _filling = Task.Run(() => Fill(_rooms[0], asked));
        }
    }

    static nint[] _rooms = [];
    static Task? _filling;
    static volatile bool _isReturning, _hasReturned;
    static int _asked;

    /// <summary>Nothing is given back right now, and <see cref="KeepRoom"/> has done its work.</summary>
    internal static bool hasRoom => !_isReturning && !_hasReturned && _asked == 0 && _filling is null;

    const int Page = 4096;

    [DllImport("libc")] static extern int madvise(nint start, nint length, int advice);

    /// <summary>On Linux, the C library keeps what has been freed, and lets it go when told to. That is done beside the game.</summary>
    internal static void ReturnFreed()
    {
        if (!OperatingSystem.IsLinux() || _isReturning) return;
        _isReturning = true;
        Task.Run(static () =>
        {
            GC.WaitForPendingFinalizers();                  // they free what the last collection has found
            ForgetCompiler();
            try { _ = malloc_trim(0); }
            catch (EntryPointNotFoundException) { }         // another C library
            (_hasReturned, _isReturning) = (true, false);
        });
    }

    [DllImport("libc")] static extern int malloc_trim(nint keep);

    /// <summary>
    /// A driver without a card brings a compiler for its shaders. To link it, and for each kind of shader, the system reads up to 30 MB
    /// of its file that mostly nobody needs again, and that would count as memory of the game. It still has them for the next shader.
    /// </summary>
    static void ForgetCompiler()
    {
        const int NotNeeded = 4;
        _compiler ??= FindCompiler();
        if (_compiler is var (start, length)) _ = madvise(start, length, NotNeeded);
    }

    /// <summary>Where its code lies, or nothing where there is none.</summary>
    static (nint Start, nint Length)? _compiler;

    static (nint, nint) FindCompiler()
    {
        var code = File.ReadLines("/proc/self/maps").FirstOrDefault(line => line.Contains("/libLLVM") && line.Contains(" r-xp "));
        if (code?.Split('-', ' ') is not [var start, var end, ..]) return default;
        var at = nint.Parse(start, NumberStyles.HexNumber);
        return (at, nint.Parse(end, NumberStyles.HexNumber) - at);
    }
}
