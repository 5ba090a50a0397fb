/*
 * Lets the player choose pictures in whatever dialog the system offers, and turns each answer into
 * an array of paths. Windows is asked through its own library on a separate thread; elsewhere a
 * helper program is started and its output read line by line. An empty array means that nothing
 * was chosen, null that no helper could be started.
 */
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The desktop's own dialog to choose pictures.</summary>
static class PictureDialog
{
    /// <summary>
    /// Parted by spaces, as zenity and kdialog take them; endings .png and .jpg would give "*.png
    /// *.jpg". OpenDialog puts semicolons between them for Windows.
    /// </summary>
    static readonly string Endings = string.Join(' ', Device.PictureEndings.Select(ending => "*" + ending));

    /// <summary>Files, or nothing when the player chooses none. Null where nobody can be asked.</summary>
    public static async Task<string[]?> Ask(string title, bool several)
    {
        if (OperatingSystem.IsWindows()) return await AskWindows(title, several);
        // The words after the script reach its run handler in this order; several arrives as
        // "True" or "False", which the script compares as text.
        if (OperatingSystem.IsMacOS()) return await Read("osascript", ["-e", MacQuestion, title, $"{several}"]);
        string[] many = several ? ["--multiple"] : [], apart = several ? ["--separate-output"] : [];
        // kdialog gets its turn only when zenity cannot be started. A cancelled zenity gives an
        // empty array, not null, so no second dialog opens.
        return await Read("zenity", ["--file-selection", "--separator=\n", $"--title={title}", $"--file-filter={Endings}", .. many])
            ?? await Read("kdialog", ["--title", title, .. many, .. apart, "--getopenfilename", ".", Endings]);
    }

    /// <summary>
    /// "as list" lets the loop work for a single file too. Each path ends with a linefeed, which
    /// Read splits at.
    /// </summary>
    const string MacQuestion = """
        on run {question, several}
          set chosen to (choose file of type {"public.image"} with prompt question multiple selections allowed (several is "True")) as list
          set paths to ""
          repeat with one in chosen
            set paths to paths & POSIX path of one & linefeed
          end repeat
          return paths
        end run
        """;

    static async Task<string[]?> Read(string program, string[] words)
    {
        // Only a program that does not start gives null; its exit code is not looked at.
        if (!Platform.Run(new(program, words) { RedirectStandardOutput = true, RedirectStandardError = true }, out var dialog)) return null;
        using (dialog) return (await dialog!.StandardOutput.ReadToEndAsync()).Split('\n', StringSplitOptions.RemoveEmptyEntries);
    }

    // ---- Windows: a call that lasts as long as the dialog, on a thread of its own

    static Task<string[]?> AskWindows(string title, bool several)
    {
        var answer = new TaskCompletionSource<string[]?>();
        var owner = Platform.window;
        var thread = new Thread(() => answer.SetResult(OpenDialog(owner, title, several))) { IsBackground = true };
        // The dialog uses shell components that want a single-threaded apartment, and that can
        // only be set before the thread starts.
        if (OperatingSystem.IsWindows()) thread.SetApartmentState(ApartmentState.STA);
        thread.Start();
        return answer.Task;
    }

    /// <param name="owner">It stays behind the dialog, and opens no second one.</param>
    static unsafe string[] OpenDialog(nint owner, string title, bool several)
    {
        const int Plain = 0x4, StayInFolder = 0x8, Several = 0x200, MustExist = 0x1000, AsExplorer = 0x80000, Room = 1 << 15;
        // The filter is a pair of label and patterns, each ended by a zero, with one more zero
        // after the last pair. The new array is all zeros, so the dialog opens without a file
        // name.
        var (chosen, filter) = (new char[Room], $"{Endings}\0{Endings.Replace(' ', ';')}\0\0");
        var pictures = Environment.GetFolderPath(Environment.SpecialFolder.MyPictures);
        // The structure holds bare pointers, so the texts must stay pinned until the call returns.
        fixed (char* file = chosen, kinds = filter, question = title, start = pictures)
        {
            var dialog = new WindowsDialog
            {
                size = sizeof(WindowsDialog), owner = owner, filter = kinds, file = file, room = Room, folder = start, title = question,
                flags = Plain | StayInFolder | MustExist | AsExplorer | (several ? Several : 0),
            };
            // 0 stands for a cancelled dialog as well as for an error, such as a choice too long
            // for the room.
            if (GetOpenFileName(&dialog) == 0) return [];
        }
        // One file comes as "C:\a.png"; two come as "C:\p", "a.png", "b.png" with a zero between
        // them and two at the end.
        var parts = new string(chosen).Split("\0\0")[0].Split('\0');          // one file, or a folder and what was chosen in it
        return parts.Length == 1 ? parts : [.. parts.Skip(1).Select(name => Path.Combine(parts[0], name))];
    }

    /// <summary>
    /// Order and types of the fields must match what the system library reads. Those never set stay
    /// zero, which leaves their features unused.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    unsafe struct WindowsDialog
    {
        public int size;
        public nint owner;
        readonly nint _program;
        public char* filter;
        readonly nint _ownFilter;
        readonly int _ownFilterRoom, _filterIndex;
        public char* file;
        public int room;
        readonly nint _fileTitle;
        readonly int _fileTitleRoom;
        public char* folder, title;
        public int flags;
        readonly short _nameStart, _endingStart;
        readonly nint _ending, _data, _hook, _template, _reserved;
        readonly int _zero, _moreFlags;
    }

    [DllImport("comdlg32", EntryPoint = "GetOpenFileNameW")] static extern unsafe int GetOpenFileName(WindowsDialog* dialog);
}
