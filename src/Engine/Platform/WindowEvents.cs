using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine;

/// <summary>How the mouse was at one moment.</summary>
/// <param name="Place">In the window, from its upper left corner.</param>
/// <param name="Wheel">Notches that it turned away from the player.</param>
readonly record struct MouseMoment(Vector2 Place, bool Left, bool Right, float Wheel);

/// <summary>
/// What happened in the window, one by one. The window library only knows how the mouse is in the end: a click within one slow
/// frame would be lost, and of three notches of the wheel two. On macOS nobody tells, but hardly a frame is slow there either.
/// </summary>
static unsafe class WindowEvents
{
    static MouseMoment _now;

    public static bool hasMouse { get; } = OperatingSystem.IsLinux() || OperatingSystem.IsWindows();
    /// <summary>Whoever reads them clears them.</summary>
    public static List<MouseMoment> mouse { get; } = [];

    /// <summary>What was written; none where the window library has it. That keeps 16 letters, too few for a Chinese sentence.</summary>
    public static Queue<char>? letters { get; } = OperatingSystem.IsWindows() ? [] : null;

    /// <summary>Something that lay over the window has gone, and left a hole. Only Linux tells, and not always.</summary>
    public static bool wasUncovered { get; set; }

    /// <summary>The line of the window to the display of Linux.</summary>
    public static nint display => glXGetCurrentDisplay();

    /// <summary>What the display of Linux calls it, as soon as it stands there; 0 until then.</summary>
    public static nint window { get; private set; }

    /// <summary>The window has closed.</summary>
    public static void Forget() => window = 0;

    /// <summary>Takes what the system has for the window. Call no other that does, or what it takes is missing here.</summary>
    public static void Poll()
    {
        if (OperatingSystem.IsLinux()) LookThroughQueue();
        else if (OperatingSystem.IsWindows() && _hook == 0) _hook = SetWindowsHookEx(TakenMessages, &OnWindows, 0, GetCurrentThreadId());
        Raylib.PollInputEvents();
    }

    /// <summary>
    /// Sleeps for so many milliseconds, or until the window has something to tell. A mouse that moves does so a thousand times a second,
    /// and is heard less often. Only Linux wakes the game; elsewhere it has to look, and does so less often while the hand rests.
    /// </summary>
    /// <returns>False where there is nothing to take.</returns>
    public static bool Await(int milliseconds, bool isResting)
    {
        const int Nap = 4, LongNap = 8;
        var wakes = OperatingSystem.IsLinux() && display != 0;
        if (wakes)
        {
            var line = new Line { File = XConnectionNumber(display), Wanted = 1 };
            if (poll(ref line, 1, milliseconds) == 0) return false;
        }
        Thread.Sleep(Math.Min(milliseconds, isResting && !wakes ? LongNap : Nap));
        return true;
    }

    struct Line { public int File; public short Wanted, Happened; }

    [DllImport("libX11.so.6")] static extern int XConnectionNumber(nint display);
    [DllImport("libc")] static extern int poll(ref Line lines, nint count, int milliseconds);

    static void Note(MouseMoment moment)
    {
        mouse.Add(moment);
        _now = moment with { Wheel = 0 };
    }

    /// <summary>What is let go while the window is put away, no event tells. It would be pressed anew wherever the mouse moves.</summary>
    public static void KeepHeld(bool left, bool right) => _now = _now with { Left = _now.Left && left, Right = _now.Right && right };

    // ---- Linux: looks at the events that wait, and leaves them there

    static void LookThroughQueue()
    {
        if (display != 0) _ = XCheckIfEvent(display, null, &OnLinux, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int OnLinux(nint display, XMouseEvent* happened, nint argument)
    {
        const int Press = 4, Release = 5, Motion = 6, Expose = 12, Appear = 19;
        wasUncovered |= happened->type == Expose;
        if (happened->type is Expose or Appear) window = happened->window;
        var at = _now with { Place = new(happened->x, happened->y) };
        var isDown = happened->type == Press;
        if (happened->type == Motion) Note(at);
        else if (isDown || happened->type == Release)
            switch (happened->button)
            {
                case 1: Note(at with { Left = isDown }); break;
                case 3: Note(at with { Right = isDown }); break;
                case 4 or 6 when isDown: Note(at with { Wheel = 1 }); break;       // the wheel, and one that also tilts
                case 5 or 7 when isDown: Note(at with { Wheel = -1 }); break;
            }
        return 0;                                           // it stays there, and the next one comes
    }

    [StructLayout(LayoutKind.Sequential)]
    struct XMouseEvent
    {
        public int type;
        readonly nint _serial;
        readonly int _wasSent;
        readonly nint _display;
        public nint window;
        readonly nint _root, _child, _time;
        public int x, y;
        readonly int _xOnScreen, _yOnScreen;
        readonly uint _before;
        public uint button;
    }

    [DllImport("libGL.so.1")] static extern nint glXGetCurrentDisplay();
    [DllImport("libX11.so.6")]
    static extern int XCheckIfEvent(nint display, XMouseEvent* found,
        delegate* unmanaged[Cdecl]<nint, XMouseEvent*, nint, int> isWanted, nint argument);

    // ---- Windows: is told of each message that the window takes

    const int TakenMessages = 3;

    static nint _hook;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvStdcall)])]
    static nint OnWindows(int code, nint isTaken, WindowsMessage* message)
    {
        if (code >= 0 && isTaken != 0)
        {
            var (keys, place) = (message->keys, message->place);
            switch (message->kind)
            {
                case 0x102 when !char.IsControl((char)keys): letters!.Enqueue((char)keys); break;
                // Each tells what is down: a button may have been let go over another window. What was pressed on the frame moves or
                // resizes the window, and is none of the game's.
                case >= 0x200 and <= 0x205:
                    var left = (keys & 1) != 0 && (_now.Left || message->kind == 0x201);
                    var right = (keys & 2) != 0 && (_now.Right || message->kind == 0x204);
                    Note(new(new((short)place, (short)(place >> 16)), left, right, 0));
                    break;
                case 0x20A: Note(_now with { Wheel = (short)(keys >> 16) / 120f }); break;
            }
        }
        return CallNextHookEx(0, code, isTaken, message);
    }

    static bool _letsWrite = true;

    /// <summary>Chinese is written through a program that takes each letter, also those that walk. While nobody writes, it may rest.</summary>
    public static void LetWrite(bool on)
    {
        const int Usual = 0x10;
        if (!OperatingSystem.IsWindows() || on == _letsWrite) return;
        _letsWrite = on;
        _ = ImmAssociateContextEx(Platform.window, 0, on ? Usual : 0);
    }

    [DllImport("imm32")] static extern int ImmAssociateContextEx(nint window, nint writing, int how);

    [StructLayout(LayoutKind.Sequential)]
    struct WindowsMessage
    {
        readonly nint _window;
        public uint kind;
        public nint keys, place;
    }

    [DllImport("kernel32")] static extern uint GetCurrentThreadId();
    [DllImport("user32", EntryPoint = "SetWindowsHookExW")]
    static extern nint SetWindowsHookEx(int kind,
        delegate* unmanaged[Stdcall]<int, nint, WindowsMessage*, nint> told, nint module, uint thread);
    [DllImport("user32")] static extern nint CallNextHookEx(nint hook, int code, nint isTaken, WindowsMessage* message);
}
