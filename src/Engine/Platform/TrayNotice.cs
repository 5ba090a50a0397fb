/*
 * Adds an icon that carries the title and text, waits without holding a thread, then removes it
 * with the same Notice, whose window and number tell Windows which icon is meant. The task ends
 * after that wait, or at once where Windows refuses the icon.
 */
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Windows shows the messages of a program that has an icon beside the clock. The game has one while it has something to say.</summary>
static class TrayNotice
{
    const int Add = 0, Remove = 2;
    const int Shown = 15_000;                               // milliseconds: a message goes with its icon

    public static async Task Show(string title, string text)
    {
        const int WithIcon = 0x2, WithText = 0x10;
        // Messages begun at ticks 1000 and 3000 overlap, but their numbers differ, so each removal
        // takes its own icon.
        var notice = new Notice
        {
            size = Marshal.SizeOf<Notice>(), window = Platform.window, number = Environment.TickCount,
            parts = WithIcon | WithText, icon = LoadIcon(0, UsualIcon), title = title, text = text,
        };
        if (Shell_NotifyIcon(Add, notice) == 0) return;
        await Task.Delay(Shown);
        _ = Shell_NotifyIcon(Remove, notice);
    }

    /// <summary>
    /// The shell reads this by position, so unused fields must keep their places.
    /// </summary>
    [StructLayout(LayoutKind.Sequential, CharSet = CharSet.Unicode)]
    struct Notice
    {
        public int size;
        public nint window;
        public int number, parts;
        readonly int _answer;
        public nint icon;
        [MarshalAs(UnmanagedType.ByValTStr, SizeConst = 128)] readonly string _tip;
        readonly int _state, _stateMask;
        /// <summary>
        /// Marshalling cuts longer text to 255 characters, since the last place holds the closing
        /// zero; the title keeps 63.
        /// </summary>
        [MarshalAs(UnmanagedType.ByValTStr, SizeConst = 256)] public string text;
        readonly int _version;
        [MarshalAs(UnmanagedType.ByValTStr, SizeConst = 64)] public string title;
        readonly int _kind;
        readonly Guid _id;
        readonly nint _largeIcon;
    }

    const int UsualIcon = 32512;

    [DllImport("user32", EntryPoint = "LoadIconW")] static extern nint LoadIcon(nint program, nint name);
    [DllImport("shell32", EntryPoint = "Shell_NotifyIconW")] static extern int Shell_NotifyIcon(int what, in Notice notice);
}
