using System.ComponentModel;
using System.Diagnostics;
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
}
