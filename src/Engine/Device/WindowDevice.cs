using System.Numerics;
using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>What a desktop offers in place of a phone: the mouse is a finger, and the system opens links.</summary>
public sealed class WindowDevice : Device
{
    readonly string _game;
    readonly Mouse _mouse;
    string? _id, _language;

    /// <param name="game">Its name, as the player's system shows it.</param>
    public WindowDevice(string game)
    {
        (_game, _mouse) = (game, new(this));
        string? Setting(string name) => Environment.GetEnvironmentVariable($"{game.ToUpperInvariant()}_{name}");
        var ownData = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);
        var pictures = Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify);
        if (Setting("DATA") is { Length: > 0 } set) dataFolder = set;           // the photos lie there, too
        else (dataFolder, photoFolder) = (Path.Combine(ownData, game.ToLowerInvariant()), Path.Combine(pictures, game + " Captures"));
        locator.SetStart(Setting("POSITION"));
    }

    /// <summary>Once there is a window.</summary>
    /// <param name="shape">What the game keeps, whatever shape the player gives the window.</param>
    internal void Open(Vector2 shape)
    {
        _shape = shape;
        (keyboard.readClipboard, keyboard.writeClipboard) = (() => Raylib.GetClipboardText_() ?? "", Raylib.SetClipboardText);
        speaker = RaylibSpeaker.Open();
        if (speaker is not null)
        {
            Sound.PrepareAll(Content.Current.Effects);
            PauseChanged += static isAway => Raylib.SetMasterVolume(isAway ? 0 : 1);
        }
        if (GraphicsCard.megabytes is > 0 and var known) graphicsMemory = known;
        if (Platform.camera is { } lens) cameras.Add(new VideoCamera(lens) { name = "video0", isFrontFacing = true });
        cameras.Add(new PictureCamera(PhotoInView) { name = "pictures" });
        Read();
    }

    internal void Close() => (speaker as IDisposable)?.Dispose();

    // ---- the game in its window

    /// <summary>None for a tool, which has all of a wide window.</summary>
    Vector2? _shape;

    internal bool isTool => _shape is null;
    internal Viewport viewport { get; private set; }

    /// <summary>Where the window stood before a tool wanted more room.</summary>
    SKRectI? _before;

    /// <summary>A tool has as much of the screen as it wants and there is; after it, the window stands where it was.</summary>
    public override void Reshape(Vector2 size)
    {
        var corner = Raylib.GetWindowPosition();
        var now = SKRectI.Create((int)corner.X, (int)corner.Y, Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
        _shape = size.X > size.Y ? null : size;
        if (!isTool)
        {
            WindowPlace.Put(_before ?? SKRectI.Create(now.Left, now.Top, (int)(size.X / pixelScale), (int)(size.Y / pixelScale)));
            _before = null;
            return;
        }
        _before ??= now;
        var screen = WindowPlace.AreaOf(Raylib.GetCurrentMonitor());
        var (width, height) = (Math.Min((int)(size.X / pixelScale), screen.Width), Math.Min((int)(size.Y / pixelScale), screen.Height));
        var left = Math.Clamp(now.Left, screen.Left, screen.Right - width);
        var top = Math.Clamp(now.Top, screen.Top, screen.Bottom - height);
        WindowPlace.Put(SKRectI.Create(left, top, width, height));
    }

    Vector2 _window;
    public override Vector2 window => _window;

    /// <summary>The game is as large as the window allows, and stands in its middle. A high window makes it higher, as long phones do.</summary>
    void PlaceGame(Vector2 window)
    {
        const float Highest = 2.2f;                         // times its width
        _window = window;
        var shape = _shape ?? window;
        shape.Y = Math.Clamp(window.Y / window.X * shape.X, shape.Y, MathF.Max(shape.Y, shape.X * Highest));
        var scale = MathF.Min(window.X / shape.X, window.Y / shape.Y);
        var whole = new Vector2(MathF.Ceiling(shape.X * scale), MathF.Ceiling(shape.Y * scale));       // else a line of one pixel could stay free
        size = Vector2.Min(whole, window);
        viewport = new((int)(window.X - size.X) / 2, (int)(window.Y - size.Y) / 2, (int)size.X, (int)size.Y);
    }

    /// <summary>The game was started once more: the window comes to the front, and the link of that start leads on here.</summary>
    public void StartAgain(string link)
    {
        if (Raylib.IsWindowMinimized())
        {
            bool wasMaximised = Raylib.IsWindowMaximized();
            Raylib.RestoreWindow();
            if (wasMaximised) Raylib.MaximizeWindow();
        }
        Raylib.SetWindowFocused();
        if (link != "") ReceiveLink(link);
    }

    // ---- the player's system

    /// <summary>Where no font has Chinese letters, it had better be English.</summary>
    public override string language => _language ??= CanWrite('中') ? SystemLanguage.Read() : "en";

    /// <inheritdoc cref="Fonts.Have"/>
    public static bool CanWrite(char letter) => Fonts.Have(letter);

    /// <summary>Made up at the first start, then kept.</summary>
    public override string id
    {
        get
        {
            if (_id is not null) return _id;
            var file = Path.Combine(dataFolder, "device-id");
            if (File.Exists(file) && Guid.TryParse(File.ReadAllText(file), out var known)) return _id = $"{known}";     // else it is damaged
            Directory.CreateDirectory(dataFolder);
            File.WriteAllText(file, _id = $"{Guid.NewGuid()}");
            return _id;
        }
    }

    protected override bool Launch(string link)
    {
        if (Platform.Start(new(link) { UseShellExecute = true })) return true;
        Log.Warn("This desktop has no program for links.");             // which are never told: keys may stand in them
        return false;
    }

    public override async void Notify(string title, string text, Action? pressed = null)
    {
        if (await Platform.Notify(_game, title, text, leadsOn: pressed is not null)) pressed!();
    }

    /// <summary>For whoever started the game with a click, and waits for a window that cannot come.</summary>
    public void TellBeforeWindow(string text) => Platform.Tell(_game, text);

    /// <summary>Through the desktop's own dialog. Where it has none, only what was dropped on the window has been shown to us.</summary>
    public override async void PickPhotos(bool several, Action<List<string>> chosen)
    {
        if (await PictureDialog.Ask(_game, several) is { } files) chosen([.. files.Where(File.Exists)]);
        else if (dropped.Find(File.Exists) is { } last) chosen(several ? [.. dropped.Where(File.Exists)] : [last]);
        else TellCannotPick();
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
        if (window.X > 0 && window.Y > 0)                   // Windows takes the size from a window that is put away
        {
            PlaceGame(window);
            pixelScale = window.X / Raylib.GetScreenWidth();
        }
        if (Raylib.IsFileDropped()) Drop(Raylib.GetDroppedFiles());
        SetFocus(Raylib.IsWindowFocused());
        SetPaused(Raylib.IsWindowMinimized());
        ReadMouse(window.Y);
        WindowEvents.LetWrite(keyboard.writer is not null);
        ReadKeys();
    }

    /// <summary>All that it did since the last look, then how it is now.</summary>
    void ReadMouse(float height)
    {
        foreach (var moment in WindowEvents.mouse) Read(moment, height);
        WindowEvents.mouse.Clear();
        var (left, right) = (Raylib.IsMouseButtonDown(MouseButton.Left), Raylib.IsMouseButtonDown(MouseButton.Right));
        WindowEvents.KeepHeld(left, right);
        Read(new(Raylib.GetMousePosition(), left, right, WindowEvents.hasMouse ? 0 : Raylib.GetMouseWheelMove()), height);
    }

    /// <summary>Points count from the lower left of the game; the world beside it can be touched, too.</summary>
    void Read(MouseMoment mouse, float height)
    {
        var onWindow = mouse.Place * pixelScale;
        var at = new Vector2(onWindow.X - viewport.Left, height - onWindow.Y - viewport.Low);
        _mouse.Read(at, mouse.Left, mouse.Right, IsControlDown, mouse.Wheel, Raylib.IsKeyDown(KeyboardKey.LeftShift));
    }

    static bool IsControlDown => Raylib.IsKeyDown(KeyboardKey.LeftControl) || Raylib.IsKeyDown(KeyboardKey.RightControl);

    static readonly (KeyboardKey, Key)[] Keys =
    [
        (KeyboardKey.Left, Key.Left), (KeyboardKey.Right, Key.Right), (KeyboardKey.Up, Key.Up), (KeyboardKey.Down, Key.Down),
        (KeyboardKey.Home, Key.Home), (KeyboardKey.End, Key.End), (KeyboardKey.PageUp, Key.PageUp), (KeyboardKey.PageDown, Key.PageDown),
        (KeyboardKey.Backspace, Key.Backspace), (KeyboardKey.Delete, Key.Delete),
        (KeyboardKey.Enter, Key.Enter), (KeyboardKey.KpEnter, Key.Enter), (KeyboardKey.Escape, Key.Escape), (KeyboardKey.Tab, Key.Tab),
        (KeyboardKey.LeftShift, Key.Shift), (KeyboardKey.RightShift, Key.Shift), (KeyboardKey.Space, Key.Space), (KeyboardKey.E, Key.E),
        (KeyboardKey.W, Key.W), (KeyboardKey.A, Key.A), (KeyboardKey.S, Key.S), (KeyboardKey.D, Key.D),
    ];
    static readonly (KeyboardKey, Key)[] WithControl =
    [
        (KeyboardKey.C, Key.Copy), (KeyboardKey.X, Key.Cut), (KeyboardKey.V, Key.Paste), (KeyboardKey.A, Key.SelectAll),
        (KeyboardKey.Z, Key.Undo),
    ];

    /// <summary>What makes a command of a letter: Control, or on a Mac the key beside the space bar.</summary>
    static readonly KeyboardKey[] CommandKeys = Platform.isApple
        ? [KeyboardKey.LeftSuper, KeyboardKey.RightSuper] : [KeyboardKey.LeftControl, KeyboardKey.RightControl];
    bool _commands;

    /// <summary>Letters and keys in the order in which they were pressed, also those that are up again.</summary>
    void ReadKeys()
    {
        while ((KeyboardKey)Raylib.GetKeyPressed() is not KeyboardKey.Null and var key)
        {
            _commands |= CommandKeys.Contains(key);
            if (IsLetter(key) && !_commands) TypeNext();
            Press(Keys, key);
            if (_commands) Press(WithControl, key);
        }
        while (TypeNext()) { }                              // what repeats, or comes from an input method
        _commands = CommandKeys.Any(static key => Raylib.IsKeyDown(key));
        foreach (var (_, to) in Keys) keyboard.Hold(to, false);
        foreach (var (from, to) in Keys)
        {
            if (Raylib.IsKeyDown(from)) keyboard.Hold(to, true);        // some have two keys
            if (Raylib.IsKeyPressedRepeat(from)) keyboard.Press(to);
        }
    }

    /// <summary>It writes something, so that a letter has come with it.</summary>
    static bool IsLetter(KeyboardKey key)
        => key is >= KeyboardKey.Space and <= KeyboardKey.Grave or >= KeyboardKey.Kp0 and <= KeyboardKey.KpAdd or KeyboardKey.KpEqual;

    void Press((KeyboardKey From, Key To)[] keys, KeyboardKey pressed)
    {
        foreach (var (from, to) in keys)
            if (from == pressed) keyboard.Press(to);
    }

    bool TypeNext()
    {
        var text = WindowEvents.letters is { } letters ? letters.TryDequeue(out var next) ? $"{next}" : ""
            : Raylib.GetCharPressed() is > 0 and var letter ? char.ConvertFromUtf32(letter) : "";
        keyboard.Type(text);
        return text != "";
    }
}
