using System.Numerics;

namespace Engine;

/// <summary>
/// Everything that a phone gives its apps, as the game sees it. This one keeps all of it in memory, which is what
/// tests want; in a window <see cref="WindowDevice"/> takes over.
/// </summary>
public class Device
{
    public static Device Current => Host.Current.device;

    public Fingers fingers => Host.Current.fingers;
    public Keyboard keyboard => Host.Current.keyboard;
    public Locator locator { get; } = new();
    public Attitude attitude { get; } = new();
    public List<CameraSource> cameras { get; } = [];
    /// <summary>None without a sound card: the game plays on silently.</summary>
    internal Speaker? speaker { get; set; }

    // ---- the screen

    /// <summary>Its width and height in the pixels that fingers count.</summary>
    public Vector2 size { get; set; } = new(375, 667);
    /// <summary>Of the whole window: wider or higher than the game where it has another shape.</summary>
    public virtual Vector2 window => size;
    /// <summary>Pixels drawn for each pixel of the window: 2 on a high-density screen.</summary>
    public float pixelScale { get; set; } = 1;
    public float dotsPerInch { get; set; } = 96;
    /// <summary>What the screen's own edges cover, in pixels: nothing on a desktop.</summary>
    public Edges safeArea { get; set; }
    /// <summary>Megabytes for pictures. Where nobody can say, those of a modest machine.</summary>
    public int graphicsMemory { get; set; } = 2048;

    /// <summary>Gives the window another size, for tools that need more room than a phone has.</summary>
    public virtual void Reshape(Vector2 size) => this.size = size;

    // ---- a mouse, for those tools; games see its fingers

    /// <summary>Where it points, in pixels from the lower left.</summary>
    public Vector2 mouse { get; set; }
    /// <summary>Notches that its wheel has turned away from the player since the last frame.</summary>
    public float wheel { get; private set; }
    float _rolled;

    public void TurnWheel(float notches) => _rolled += notches;

    // ---- coming and going

    /// <summary>The player looks at the game.</summary>
    public bool hasFocus { get; private set; } = true;
    /// <summary>The game is put away, and its window cannot be seen.</summary>
    public bool isPaused { get; private set; }
    public event Action<bool>? FocusChanged;
    public event Action<bool>? PauseChanged;

    /// <summary>Whoever looks away has lifted all fingers.</summary>
    public void SetFocus(bool on)
    {
        if (on == hasFocus) return;
        hasFocus = on;
        if (!on) fingers.CancelAll();
        FocusChanged?.Invoke(on);
    }

    public void SetPaused(bool on)
    {
        if (on == isPaused) return;
        isPaused = on;
        PauseChanged?.Invoke(on);
    }

    /// <summary>The two letters of the player's language; nothing where nobody knows it.</summary>
    public virtual string language { get; set; } = "";

    // ---- links

    /// <summary>The link that started the game, or nothing.</summary>
    public string launchLink { get; set; } = "";
    /// <summary>A link that was opened while the game runs.</summary>
    public event Action<string>? LinkOpened;
    /// <summary>Before anybody listens, the game counts as started with it.</summary>
    public void ReceiveLink(string link)
    {
        if (LinkOpened is null) launchLink = link;
        else LinkOpened(link);
    }

    /// <summary>Other programs that links may call by their own scheme, such as a wallet.</summary>
    public HashSet<string> appSchemes { get; } = [];

    /// <summary>Opens a page, a mail or a known app outside the game. Any other text is refused: it may come from a code on a wall.</summary>
    public bool Open(string? link)
    {
        if (!Uri.TryCreate(link, UriKind.Absolute, out var address)) return false;
        if (address.Scheme is not ("http" or "https" or "mailto") && !appSchemes.Contains(address.Scheme)) return false;
        if (Launch(address.AbsoluteUri)) return true;
        CannotOpen?.Invoke();
        return false;
    }

    /// <summary>The system has no program for a link that is all right: whoever pressed for it sees nothing else.</summary>
    public event Action? CannotOpen;

    /// <summary>What was opened outside, for those who test it.</summary>
    public List<string> opened { get; } = [];
    protected virtual bool Launch(string link) { opened.Add(link); return true; }

    // ---- pictures

    /// <summary>Where the game keeps the player's photos, and looks for others.</summary>
    public string photoFolder { get => _photoFolder ?? Path.Combine(dataFolder, "photos"); set => _photoFolder = value; }
    string? _photoFolder;
    /// <summary>Picture files that were dropped on the window, the last one first.</summary>
    public List<string> dropped { get; } = [];

    internal static readonly string[] PictureEndings = [".png", ".jpg", ".jpeg", ".webp"];

    public void Drop(IEnumerable<string> files)
    {
        List<string> pictures = [.. files.Where(IsPicture)];
        dropped.InsertRange(0, pictures);
        _putAway.ExceptWith(pictures);
    }

    static bool IsPicture(string file) => PictureEndings.Contains(Path.GetExtension(file).ToLowerInvariant());

    /// <summary>All pictures that the player can choose from: dropped ones, then those of the folder, newest first.</summary>
    public List<string> Photos()
    {
        var files = Directory.Exists(photoFolder) ? Directory.GetFiles(photoFolder) : [];
        return [.. dropped.Where(File.Exists), .. files.Where(IsPicture).OrderByDescending(File.GetLastWriteTimeUtc)];
    }

    /// <summary>The system has no dialog to choose pictures, and none was dropped on the window.</summary>
    public event Action? CannotPick;
    protected void TellCannotPick() => CannotPick?.Invoke();

    /// <summary>Lets the player choose among their pictures; nothing when they choose none.</summary>
    public virtual void PickPhotos(bool several, Action<List<string>> chosen)
    {
        var photos = Photos();
        Host.Current.Post(() => chosen(several ? photos : [.. photos.Take(1)]));
    }

    /// <summary>Keeps a picture as a file of its own.</summary>
    /// <param name="name">Without its ending; the time unless given.</param>
    public string SavePhoto(ReadOnlySpan<byte> png, string? name = null)
    {
        Directory.CreateDirectory(photoFolder);
        var file = Path.Combine(photoFolder, $"{name ?? $"{DeviceClock.Now:yyyy-MM-dd HH.mm.ss.fff}"}.png");
        Directory.CreateDirectory(dataFolder);
        File.AppendAllLines(OwnPhotos, [file]);
        var bytes = png.ToArray();
        WholeFile.Write(file, next => File.WriteAllBytes(next, bytes));
        return file;
    }

    /// <summary>Names the photos that the game itself has saved.</summary>
    string OwnPhotos => Path.Combine(dataFolder, "own-photos");

    readonly HashSet<string> _putAway = [];

    /// <summary>What stands before a camera that sees pictures. A photo that it has taken before would come twice.</summary>
    public string? PhotoInView()
    {
        var own = File.Exists(OwnPhotos) ? File.ReadAllLines(OwnPhotos) : [];
        return Photos().Find(file => !own.Contains(file) && !_putAway.Contains(file));
    }

    /// <summary>Takes away what stands there, until it is dropped on the window once more.</summary>
    public void PutAway() { if (PhotoInView() is { } seen) _putAway.Add(seen); }

    // ---- what the player allows

    /// <summary>What the game may not use, such as "camera". A desktop forbids nothing.</summary>
    public HashSet<string> forbidden { get; } = [];

    // ---- the rest of a phone

    public string clipboard { get => keyboard.readClipboard(); set => keyboard.writeClipboard(value); }

    /// <summary>Where the game keeps its files.</summary>
    public string dataFolder { get; set; } = Path.Combine(Path.GetTempPath(), $"game-{Environment.ProcessId}");
    /// <summary>Stays the same between runs.</summary>
    public virtual string id => "test-device";

    public List<(string Title, string Text, Action? Pressed)> notified { get; } = [];
    /// <summary>Shows a message outside the game, now.</summary>
    /// <param name="pressed">When the player takes it up.</param>
    public virtual void Notify(string title, string text, Action? pressed = null) => notified.Add((title, text, pressed));
    public virtual void Vibrate() { }

    /// <summary>Once a frame, before the game sees its input.</summary>
    internal virtual void Step(float seconds)
    {
        fingers.Step();
        (wheel, _rolled) = (_rolled, 0);
        locator.Step(keyboard, seconds);
        for (var i = 0; i < cameras.Count; i++) if (cameras[i].isRunning) cameras[i].Step();
        speaker?.Step();
    }
}
