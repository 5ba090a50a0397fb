using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>What the game does in another way on Linux, macOS and Windows. Nobody else asks for the system.</summary>
public static partial class Platform
{
    /// <summary>The system enlarges windows by itself. Others count pixels, and the mouse misses its buttons if told otherwise.</summary>
    public static bool enlargesWindows => OperatingSystem.IsMacOS();

    /// <summary>Its maker's own way to sign in is only offered on its own machines.</summary>
    public static bool isApple => OperatingSystem.IsMacOS();

    // ---- the display

    /// <summary>
    /// Asks for a display first: without one the window library takes the whole program down. The line stays open
    /// meanwhile, since some displays start anew when their last guest leaves.
    /// </summary>
    internal static void OpenWindow(int width, int height, string title)
    {
        if (!OperatingSystem.IsLinux())
        {
            Open(width, height, title);
            return;
        }
        nint display = 0;
        for (var tries = 0; display == 0 && tries < 3; tries++)
        {
            if (tries > 0) Thread.Sleep(100);               // it may be starting anew right now
            display = XOpenDisplay(0);
        }
        if (display == 0) throw new NoDisplayException();
        _ = setenv("LP_NUM_THREADS", $"{Math.Min(Environment.ProcessorCount, MostPainters)}", 0);
        KeepSmallMemory();
        Open(width, height, title);
        _ = XCloseDisplay(display);
        ForgetCompiler();
    }

    static unsafe void Open(int width, int height, string title)
    {
        _title = title;
        Raylib.SetTraceLogCallback(&OnTrouble);
        Raylib.InitWindow(width, height, title);
        Raylib.SetTraceLogCallback(null);
    }

    static string _title = "";

    /// <summary>
    /// Where no driver draws in the way that it needs, the window library names the trouble, and takes the whole program down a moment
    /// later. So this is the last chance to tell the player.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static unsafe void OnTrouble(int level, sbyte* form, sbyte* words)
    {
        var trouble = Logging.GetLogMessage((nint)form, (nint)words);
        Log.Warn(trouble);
        if (!IsWithoutDriver(trouble)) return;
        var text = $"{_title} cannot begin: it needs a graphics driver with OpenGL 3.3.";
        Log.Warn(text);
        Tell(_title, text);
        Environment.Exit(1);
    }

    /// <summary>
    /// WGL, GLX, EGL or NSGL: each system has its own. Once there is a window, drivers are complained of without the first word, and
    /// draw all the same.
    /// </summary>
    internal static bool IsWithoutDriver(string trouble)
        => trouble.StartsWith("GLFW: ") && (trouble.Contains("GL: ") || trouble.Contains("GLX: "));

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

    /// <summary>
    /// Where the processor draws, so many threads share the work. The driver would take one for each core, and for all the
    /// small things that change in a picture they would wait for each other longer than they draw.
    /// </summary>
    const int MostPainters = 4;

    [DllImport("libc")] static extern int setenv(string name, string value, int replaces);
    [DllImport("libX11.so.6")] static extern nint XOpenDisplay(nint name);
    [DllImport("libX11.so.6")] static extern int XCloseDisplay(nint display);

    /// <summary>What Windows calls the game's own.</summary>
    internal static unsafe nint window => (nint)Raylib.GetWindowHandle();

    /// <summary>What the bar of Windows leaves of the screen with the game's window; none where nobody tells.</summary>
    internal static SKRectI? freeScreen
    {
        get
        {
            const int Nearest = 2;
            if (!OperatingSystem.IsWindows()) return null;
            var screen = new WindowsScreen { size = Unsafe.SizeOf<WindowsScreen>() };
            return GetMonitorInfo(MonitorFromWindow(window, Nearest), ref screen) != 0 ? screen.free : null;
        }
    }

    struct WindowsScreen
    {
        public int size;
        readonly SKRectI _all;
        public readonly SKRectI free;
        readonly int _isMain;
    }

    [DllImport("user32")] static extern nint MonitorFromWindow(nint window, int otherwise);
    [DllImport("user32", EntryPoint = "GetMonitorInfoW")] static extern int GetMonitorInfo(nint screen, ref WindowsScreen told);

    /// <summary>Windows lets only the program that was started last bring a window to the front, or say who else may.</summary>
    internal static void LetOthersComeToFront()
    {
        const int All = -1;
        if (OperatingSystem.IsWindows()) _ = AllowSetForegroundWindow(All);
    }

    [DllImport("user32")] static extern int AllowSetForegroundWindow(int process);

    /// <summary>
    /// What the names of pipes begin with. Elsewhere than on Windows they are files in the folder for temporary ones, and a terminal may
    /// have another one than the desktop.
    /// </summary>
    internal static string pipes => OperatingSystem.IsWindows() ? "" : "/tmp/";

    // ---- words without a window

    /// <summary>For whoever started the game with a click, and waits for a window that cannot come.</summary>
    internal static void Tell(string title, string text)
    {
        const uint IconOfError = 0x10;
        const string Alert = "display alert (item 1 of argv) message (item 2 of argv)";
        if (OperatingSystem.IsWindows()) _ = MessageBox(0, text, title, IconOfError);
        else if (OperatingSystem.IsMacOS()) RunScript(Alert, title, text);
        else if (!Start(new("notify-send", [$"--app-name={title}", "--", title, text])) && !Start(new("kdialog", ["--title", title, "--error", text])))
            Start(new("zenity", ["--error", "--no-markup", $"--title={title}", $"--text={text}"]));
    }

    [DllImport("user32", EntryPoint = "MessageBoxW", CharSet = CharSet.Unicode)]
    static extern int MessageBox(nint owner, string text, string title, uint kind);

    /// <summary>A message beside the window. True when it was pressed, which only Linux tells.</summary>
    internal static async Task<bool> Notify(string app, string title, string text, bool leadsOn)
    {
        const string Notice = "display notification (item 2 of argv) with title (item 1 of argv)";
        if (OperatingSystem.IsMacOS()) RunScript(Notice, title, text);
        if (OperatingSystem.IsWindows()) await TrayNotice.Show(title, text);
        if (!OperatingSystem.IsLinux()) return false;
        string[] words = [$"--app-name={app}", .. leadsOn ? ["--action=default=OK"] : Array.Empty<string>(), "--", title, text];
        if (!Run(new("notify-send", words) { RedirectStandardOutput = true }, out var messenger))
        {
            Log.Warn("This desktop has no notify-send.");
            return false;
        }
        using (messenger)                                   // it stays until the message is gone
            return (await messenger!.StandardOutput.ReadToEndAsync()).Trim() == "default";
    }

    /// <summary>Call them argv in it: "words", "items" and many others are AppleScript's own.</summary>
    static void RunScript(string line, params string[] argv) => Start(new("osascript", ["-e", "on run argv", "-e", line, "-e", "end run", .. argv]));

    /// <summary>Every word is one argument; no shell reads them. False where the program is missing.</summary>
    internal static bool Start(ProcessStartInfo program)
    {
        var isThere = Run(program, out var process);
        process?.Dispose();
        return isThere;
    }

    /// <param name="process">None when a program that runs already has opened the link.</param>
    internal static bool Run(ProcessStartInfo program, out Process? process)
    {
        process = null;
        try
        {
            process = Process.Start(program);
            return true;
        }
        catch (Exception e) when (e is Win32Exception or InvalidOperationException) { return false; }
    }

    // ---- camera and sound

    /// <summary>What the video decoder reads it with; none where it cannot.</summary>
    internal static string[]? camera => File.Exists("/dev/video0") && Ffmpeg.isThere ? ["-f", "v4l2", "-i", "/dev/video0"] : null;

    /// <summary>Looked at first: the sound system of Linux writes pages about a card that is missing.</summary>
    internal static bool mayHaveSoundCard
    {
        get
        {
            static string Setting(string name) => Environment.GetEnvironmentVariable(name) ?? "";
            return !OperatingSystem.IsLinux()
                || Directory.Exists("/dev/snd")
                || Setting("PULSE_SERVER") + Setting("ALSA_CONFIG_PATH") != ""
                || File.Exists(Path.Combine(Setting("XDG_RUNTIME_DIR"), "pulse/native"));
        }
    }

    // ---- memory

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
    static void KeepSmallMemory()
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

    /// <summary>The same beside the game, until <see cref="hasRoom"/>: a machine within a machine gets its large pages slowly the first time.</summary>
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
}
