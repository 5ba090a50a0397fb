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
        (keyboard.readClipboard, keyboard.writeClipboard) = (() => Raylib.GetClipboardText_() ?? "", Raylib.SetClipboardText);
        speaker = RaylibSpeaker.Open();
        if (speaker is not null) Sound.PrepareAll(Content.Current.Effects);
        graphicsMemory = GraphicsCard.megabytes;
        if (File.Exists("/dev/video0") && Ffmpeg.isThere) cameras.Add(new VideoCamera("-f", "v4l2", "-i", "/dev/video0") { name = "video0", isFrontFacing = true });
        cameras.Add(new PictureCamera(() => Photos().FirstOrDefault()) { name = "pictures" });
        Read();
    }

    public override void Reshape(Vector2 size) => Raylib.SetWindowSize((int)(size.X / pixelScale), (int)(size.Y / pixelScale));

    internal void Close() => (speaker as IDisposable)?.Dispose();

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

    protected override bool Launch(string link) => Run(OperatingSystem.IsMacOS() ? "open" : "xdg-open", link);
    public override void Notify(string title, string text, Action? pressed = null)
    {
        if (pressed is null) Run("notify-send", $"--app-name={_game}", "--", title, text);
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
    static bool Run(string program, params string[] words)
    {
        try
        {
            Process.Start(program, words).Dispose();
            return true;
        }
        catch (Exception e) when (e is Win32Exception or InvalidOperationException)
        {
            Log.Warn($"This desktop has no {program}.");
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
        size = new(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        pixelScale = size.X / Raylib.GetScreenWidth();
        if (Raylib.IsFileDropped()) Drop(Raylib.GetDroppedFiles());
        SetFocus(Raylib.IsWindowFocused());
        SetPaused(Raylib.IsWindowMinimized());
        ReadMouse();
        ReadKeys();
    }

    void ReadMouse()
    {
        var at = Raylib.GetMousePosition() * pixelScale;
        _mouse.Read(new(at.X, size.Y - at.Y),               // points count from the lower left
            Raylib.IsMouseButtonDown(MouseButton.Left), Raylib.IsMouseButtonDown(MouseButton.Right), IsControlDown, Raylib.GetMouseWheelMove(), Raylib.IsKeyDown(KeyboardKey.LeftShift));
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

    void ReadKeys()
    {
        foreach (var (from, to) in Keys)
        {
            keyboard.Hold(to, Raylib.IsKeyDown(from));
            if (Raylib.IsKeyPressed(from) || Raylib.IsKeyPressedRepeat(from)) keyboard.Press(to);
        }
        if (IsControlDown)
            foreach (var (from, to) in WithControl)
                if (Raylib.IsKeyPressed(from)) keyboard.Press(to);
        for (var letter = Raylib.GetCharPressed(); letter > 0; letter = Raylib.GetCharPressed()) keyboard.Type(char.ConvertFromUtf32(letter));
    }
}
