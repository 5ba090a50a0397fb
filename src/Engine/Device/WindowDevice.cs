using System.ComponentModel;
using System.Diagnostics;
using System.Numerics;
using Raylib_cs;

namespace Engine;

/// <summary>What a desktop offers in place of a phone: the mouse is a finger, and the system opens links.</summary>
public sealed class WindowDevice : Device
{
    readonly string _game;
    readonly Mouse _mouse;
    string? _id;

    /// <param name="game">Its name, as the player's system shows it.</param>
    public WindowDevice(string game)
    {
        (_game, _mouse) = (game, new(this));
        string? Setting(string name) => Environment.GetEnvironmentVariable($"{game.ToUpperInvariant()}_{name}");
        dataFolder = Setting("DATA") is { Length: > 0 } set ? set
            : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), game.ToLowerInvariant());
        locator.SetStart(Setting("POSITION"));
        photoFolder = Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify), game + " Captures");
    }

    /// <summary>Once there is a window.</summary>
    internal void Open()
    {
        PlaceWindow();
        (keyboard.readClipboard, keyboard.writeClipboard) = (() => Raylib.GetClipboardText_() ?? "", Raylib.SetClipboardText);
        speaker = RaylibSpeaker.Open();
        if (speaker is not null) Sound.PrepareAll(Content.Current.Effects);
        graphicsMemory = GraphicsCard.megabytes;
        if (File.Exists("/dev/video0") && Ffmpeg.isThere) cameras.Add(new VideoCamera("-f", "v4l2", "-i", "/dev/video0") { name = "video0", isFrontFacing = true });
        cameras.Add(new PictureCamera(() => Photos().FirstOrDefault()) { name = "pictures" });
        Read();
    }

    public override void Reshape(Vector2 size)
    {
        _takesAll = size.X > size.Y;
        Raylib.SetWindowSize((int)(size.X / pixelScale), (int)(size.Y / pixelScale));
    }

    /// <summary>A tool that needs a desktop's room has the whole window.</summary>
    bool _takesAll;
    /// <summary>The lower left corner of the column in the window, in pixels.</summary>
    internal Vector2 corner { get; private set; }

    /// <summary>The game has one shape, 9 to 16, in the middle of whatever window there is.</summary>
    void FindColumn(Vector2 window)
    {
        size = _takesAll ? window : new(MathF.Round(MathF.Min(window.X, window.Y * 9 / 16)), MathF.Round(MathF.Min(window.Y, window.X * 16 / 9)));
        corner = new(MathF.Floor((window.X - size.X) / 2), MathF.Floor((window.Y - size.Y) / 2));
    }

    public override string language => new[] { "LC_ALL", "LC_MESSAGES", "LANG" }.Select(Environment.GetEnvironmentVariable).FirstOrDefault(name => name is { Length: > 0 }) is { Length: > 1 } set && set[..2] is var two && char.IsLower(two[0]) ? two : "";

    internal void Close()
    {
        (speaker as IDisposable)?.Dispose();
        if (_takesAll) return;
        try { File.WriteAllText(PlaceFile, FormattableString.Invariant($"{Raylib.GetWindowPosition().X} {Raylib.GetWindowPosition().Y} {Raylib.GetRenderWidth()} {Raylib.GetRenderHeight()}")); }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { }      // then it opens in the middle next time
    }

    string PlaceFile => Path.Combine(dataFolder, "window");

    /// <summary>Where it was left, if that is still on the screen; else in its middle, with room for a title bar and a panel.</summary>
    void PlaceWindow()
    {
        var screen = Raylib.GetCurrentMonitor();
        int wide = Raylib.GetMonitorWidth(screen), high = Raylib.GetMonitorHeight(screen);
        var kept = File.Exists(PlaceFile) ? File.ReadAllText(PlaceFile).Split(' ').Select(word => int.TryParse(word, out var number) ? number : -1).ToArray() : [];
        if (kept is [>= 0 and var x, >= 0 and var y, > 100 and var w, > 100 and var h] && x + w <= wide && y + h <= high)
        {
            Raylib.SetWindowSize(w, h);
            Raylib.SetWindowPosition(x, y);
            return;
        }
        var share = high * 0.9f / Raylib.GetRenderHeight();
        if (share >= 1) return;
        var size = new Vector2(Raylib.GetRenderWidth(), Raylib.GetRenderHeight()) * share;
        Raylib.SetWindowSize((int)size.X, (int)size.Y);
        Raylib.SetWindowPosition((int)(wide - size.X) / 2, (int)(high - size.Y) / 2);
    }

    /// <summary>Made up at the first start, then kept.</summary>
    public override string id
    {
        get
        {
            if (_id is not null) return _id;
            var file = Path.Combine(dataFolder, "device-id");
            if (File.Exists(file)) return _id = File.ReadAllText(file);
            Directory.CreateDirectory(dataFolder);
            File.WriteAllText(file, _id = Guid.NewGuid().ToString());
            return _id;
        }
    }

    protected override bool Launch(string link) => Run(new(link) { UseShellExecute = true });
    public override void Notify(string title, string text, Action? pressed = null)
    {
        if (pressed is null) Run(new("notify-send", [$"--app-name={_game}", "--", title, text]));
        else _ = Ask(title, text, pressed);
    }

    /// <summary>The messenger stays until the message is gone, and tells whether it was pressed.</summary>
    async Task Ask(string title, string text, Action pressed)
    {
        var host = Host.Current;
        try
        {
            using var messenger = Process.Start(new ProcessStartInfo("notify-send", [$"--app-name={_game}", "--action=default=OK", "--", title, text]) { RedirectStandardOutput = true })!;
            if ((await messenger.StandardOutput.ReadToEndAsync()).Trim() == "default") host.Post(pressed);
        }
        catch (Win32Exception) { Log.Warn("This desktop has no notify-send."); }
    }


    /// <summary>Through the desktop's own dialog, where it has one.</summary>
    public override async void PickPhotos(bool several, Action<List<string>> chosen)
    {
        string[] question = ["--file-selection", "--separator=\n", $"--title={_game}", "--file-filter=*.png *.jpg *.jpeg *.webp", .. several ? ["--multiple"] : Array.Empty<string>()];
        try
        {
            using var dialog = Process.Start(new ProcessStartInfo("zenity", question) { RedirectStandardOutput = true, RedirectStandardError = true })!;
            var files = (await dialog.StandardOutput.ReadToEndAsync()).Split('\n', StringSplitOptions.RemoveEmptyEntries);
            chosen([.. files.Where(File.Exists)]);
        }
        catch (Win32Exception) { base.PickPhotos(several, chosen); }
    }

    /// <summary>Every word is one argument; no shell reads them.</summary>
    static bool Run(ProcessStartInfo program)
    {
        try
        {
            Process.Start(program)?.Dispose();
            return true;
        }
        catch (Exception e) when (e is Win32Exception or InvalidOperationException)
        {
            Log.Warn($"This desktop cannot open {program.FileName}.");
            return false;
        }
    }

    internal override void Step(float seconds)
    {
        _mouse.Step();
        base.Step(seconds);
    }

    /// <summary>Reads the mouse and the keys of the window.</summary>
    internal void Read()
    {
        var window = new Vector2(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        FindColumn(window);
        pixelScale = Raylib.GetWindowScaleDPI().X;          // what the library divides the mouse's place by
        if (Raylib.IsFileDropped()) Drop(Raylib.GetDroppedFiles());
        SetFocus(Raylib.IsWindowFocused());
        SetPaused(Raylib.IsWindowMinimized());
        ReadMouse();
        ReadKeys();
    }

    /// <summary>What is pressed beside the game is nothing to it; a drag may leave it.</summary>
    void ReadMouse()
    {
        var at = Raylib.GetMousePosition() * pixelScale;
        at = new Vector2(at.X, Raylib.GetRenderHeight() - at.Y) - corner;              // points count from the lower left
        var isInside = at.X >= 0 && at.Y >= 0 && at.X < size.X && at.Y < size.Y;
        _mouse.Read(at, _left.Read(isInside), _right.Read(isInside), IsControlDown, isInside ? Raylib.GetMouseWheelMove() : 0, Raylib.IsKeyDown(KeyboardKey.LeftShift));
    }

    readonly Button _left = new(MouseButton.Left), _right = new(MouseButton.Right);

    sealed class Button(MouseButton button)
    {
        bool _down, _counts;

        public bool Read(bool isInside)
        {
            var was = _down;
            _down = Raylib.IsMouseButtonDown(button);
            return _counts = _down && (was ? _counts : isInside);
        }
    }

    static bool IsControlDown => Raylib.IsKeyDown(KeyboardKey.LeftControl) || Raylib.IsKeyDown(KeyboardKey.RightControl);

    static readonly (KeyboardKey, Key)[] Keys =
    [
        (KeyboardKey.Left, Key.Left), (KeyboardKey.Right, Key.Right), (KeyboardKey.Up, Key.Up), (KeyboardKey.Down, Key.Down),
        (KeyboardKey.Home, Key.Home), (KeyboardKey.End, Key.End), (KeyboardKey.Backspace, Key.Backspace), (KeyboardKey.Delete, Key.Delete),
        (KeyboardKey.Enter, Key.Enter), (KeyboardKey.KpEnter, Key.Enter), (KeyboardKey.Escape, Key.Escape), (KeyboardKey.Tab, Key.Tab),
        (KeyboardKey.LeftShift, Key.Shift), (KeyboardKey.Space, Key.Space), (KeyboardKey.E, Key.E), (KeyboardKey.W, Key.W), (KeyboardKey.A, Key.A), (KeyboardKey.S, Key.S), (KeyboardKey.D, Key.D),
    ];
    static readonly (KeyboardKey, Key)[] WithControl = [(KeyboardKey.C, Key.Copy), (KeyboardKey.X, Key.Cut), (KeyboardKey.V, Key.Paste), (KeyboardKey.A, Key.SelectAll)];

    /// <summary>Letters and keys in the order in which they were pressed, also those that are up again.</summary>
    void ReadKeys()
    {
        for (var key = (KeyboardKey)Raylib.GetKeyPressed(); key != 0; key = (KeyboardKey)Raylib.GetKeyPressed())
        {
            if (key is >= KeyboardKey.Space and <= KeyboardKey.Grave or >= KeyboardKey.Kp0 and <= KeyboardKey.KpAdd or KeyboardKey.KpEqual) TypeOne();
            foreach (var (from, to) in IsControlDown ? [.. Keys, .. WithControl] : Keys) if (from == key) keyboard.Press(to);
        }
        while (TypeOne()) { }                               // what an input method has written
        foreach (var (from, to) in Keys)
        {
            keyboard.Hold(to, Raylib.IsKeyDown(from));
            if (Raylib.IsKeyPressedRepeat(from)) keyboard.Press(to);
        }
    }

    bool TypeOne()
    {
        if (Raylib.GetCharPressed() is not (> 0 and var letter)) return false;
        keyboard.Type(char.ConvertFromUtf32(letter));
        return true;
    }
}
