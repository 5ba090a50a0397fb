using System.Text;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Shows a video in an image, on the canvas or on a board in the world. Where the system cannot play videos, a still
/// board says so and the game goes on as if it had ended.
/// </summary>
public sealed class VideoPlayer : Behaviour
{
    const int Widest = 960, Blink = 2, Patience = 150;      // pixels; frames
    static readonly SKColor Dark = new(0xFF232838);

    /// <summary>Where it shows; else in the image of its own object.</summary>
    public Image? screen;
    /// <summary>A file of the content folder or an address on the net.</summary>
    public string url = "";
    public bool loop, mute;
    public float volume = 1;
    /// <summary>Starts whenever it is switched on.</summary>
    public bool playAtOnce;

    /// <summary>What the still board says; the game puts it in the player's language.</summary>
    public static Func<string> sorry = () => "To watch videos, please install ffmpeg.";

    public event Action? Prepared, Ended, Failed;

    string _prepared = "";
    Task<(string File, Ffmpeg.Facts Facts, Sound? Sound)>? _opening;
    Ffmpeg.Facts _facts;
    string _file = "";
    Sound? _sound;
    FrameReader? _reader;
    Channel? _channel;
    int _shown;                                             // frames since the place where the reader began
    float _from;
    bool _wants, _rests;
    float _due;                                             // seconds that have passed since the last frame was shown

    /// <summary>The frame that shows now, for whoever wants to draw it elsewhere.</summary>
    public Picture picture { get; } = new();
    public bool isPrepared { get; private set; }
    public bool isPlaying => _wants && isPrepared;
    public int width => _facts.Width;
    public int height => _facts.Height;
    public float seconds => _facts.Seconds;

    /// <summary>Setting it seeks.</summary>
    public float time
    {
        get => seconds > 0 ? (_from + _shown / _facts.Rate) % (seconds + 0.001f) : 0;
        set
        {
            _from = Math.Clamp(value, 0, seconds);
            if (isPrepared) Open();
        }
    }

    /// <summary>Fetches the video and shows its first frame; <see cref="Prepared"/> follows in a later frame.</summary>
    public void Prepare()
    {
        if (_prepared == url) return;
        Close();
        (_prepared, isPrepared, _from) = (url, false, 0);
        if (url == "") return;
        _opening = Look(url);
    }

    static async Task<(string, Ffmpeg.Facts, Sound?)> Look(string address)
    {
        if (!await Task.Run(() => Ffmpeg.isThere)) throw new NotSupportedException(sorry());        // to ask takes a few frames
        var file = Downloads.IsUrl(address) ? await Downloads.Get(address).file
            : Assets.Find<Film>(address)?.file ?? throw new FileNotFoundException("There is no such video.");
        return await Task.Run(() => Look(file, address));
    }

    static (string, Ffmpeg.Facts, Sound?) Look(string file, string address)
    {
        var facts = Ffmpeg.FactsOf(file);
        var scale = MathF.Min(1, (float)Widest / facts.Width);
        facts = facts with { Width = Even(facts.Width * scale), Height = Even(facts.Height * scale) };
        return (file, facts, facts.HasSound ? new FilmSound(address, file, facts.Seconds) : null);
    }

    static int Even(float size) => Math.Max(2, (int)MathF.Round(size / 2) * 2);

    public void Play()
    {
        Prepare();
        _wants = true;
        _channel?.Resume();
    }

    public void Pause()
    {
        _wants = false;
        _channel?.Pause();
    }

    public void Stop()
    {
        Pause();
        time = 0;
    }

    Image? Target => screen ?? owner.Get<Image>();

    protected override void Created() => Own(() =>
    {
        Close();
        Show(null);
    });

    protected override void FirstFrame() { if (Target is { picture: null } image && image.color == SKColors.White) image.color = Dark; }

    void Show(SKImage? pixels)
    {
        picture.pixels?.Dispose();
        picture.pixels = pixels;
        if (pixels is null || Target is not { } image) return;
        image.picture = picture;
        image.color = SKColors.White.WithAlpha(image.color.Alpha);      // until now it was all there was to see
    }

    protected override void Enabled() { if (playAtOnce) Play(); }

    protected override void Disabled()
    {
        Pause();
        Rest();
    }

    protected override void Frame()
    {
        if (_opening is { IsCompleted: true }) Opened();
        if (_rests && unseen <= Blink) Open();
        if (!isPrepared || _reader is null) return;
        if (_shown == 0) ShowNext();                        // also while it pauses: the place that was sought
        else if (unseen > Patience) Rest();
        if (!_wants || unseen > Blink) return;
        StartSound();
        for (_due += Host.Current.delta; _due >= 1 / _facts.Rate; _due -= 1 / _facts.Rate)
            if (!ShowNext()) break;
        if (!_reader.isOver) return;
        if (loop) time = 0;
        else
        {
            _wants = false;
            _from = 0;
            Close();
            _prepared = "";                                 // the last frame stays until it plays again
            Ended?.Invoke();
        }
    }

    /// <summary>
    /// For how many frames nobody has seen a film that goes round and round without a sound. After a blink it waits: each
    /// takes a good part of a core.
    /// </summary>
    int unseen => loop && (mute || _sound is null) && Host.Current.Draw is not null ? Host.Current.frame - picture.seenIn : 0;

    /// <summary>Gives back the decoder and the frames that it holds ready; the film goes on where it was.</summary>
    void Rest()
    {
        if (_reader is null) return;
        _from = time;
        Close();
        _rests = true;
    }

    bool ShowNext()
    {
        if (_reader!.Take() is not { } frame) { _due = 0; return false; }       // the decoder is late: wait for it, skip nothing
        Show(frame);
        _shown++;
        return true;
    }

    /// <summary>It holds for all films.</summary>
    static bool _isLackTold;

    void Opened()
    {
        var opening = _opening!;
        _opening = null;
        if (opening.IsCompletedSuccessfully)
        {
            (_file, _facts, _sound) = opening.Result;
            isPrepared = true;
            Open();
            Prepared?.Invoke();
            return;
        }
        var problem = opening.Exception!.InnerException!;
        var lacksDecoder = problem is NotSupportedException;
        if (!lacksDecoder || !_isLackTold) Log.Warn($"\"{url}\" cannot be played: {problem.Message}");
        _isLackTold |= lacksDecoder;
        Show(Board(lacksDecoder ? problem.Message : ""));
        if (Target is { } image) image.color = SKColors.White;          // also where nothing was to be seen before the film
        Downloads.Clear(url);                               // as with a picture: a hotel's page may have come in its place
        (_prepared, _wants) = ("", false);                  // another Play tries again
        Failed?.Invoke();
    }

    void Open()
    {
        Close();
        _reader = FrameReader.OfFile(_file, _facts, _from, loop);
    }

    void StartSound()
    {
        if (_channel is null && !mute && _sound is not null)
        {
            _channel = Device.Current.speaker?.Start(_sound, loop);
            if (time > 0.05f) _channel?.Seek(time);
        }
        _channel?.Set(mute ? 0 : volume * AudioSource.effectsVolume, 1, 0);
    }

    void Close()
    {
        _reader?.Dispose();
        _channel?.Stop();
        (_reader, _channel, _shown, _due, _rests) = (null, null, 0, 0, false);
    }

    /// <summary>A dark screen with a film strip and a few words.</summary>
    static SKImage Board(string text)
    {
        const int Width = 640, Height = 360;
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height));
        using var paint = new SKPaint { IsAntialias = true, Color = new SKColor(0xFF8A93A8) };
        surface.Canvas.Clear(Dark);
        surface.Canvas.DrawRoundRect(250, 90, 140, 100, 12, 12, paint);
        paint.Color = Dark;
        for (var i = 0; i < 5; i++)
        {
            surface.Canvas.DrawRoundRect(262 + i * 25, 98, 14, 10, 3, 3, paint);
            surface.Canvas.DrawRoundRect(262 + i * 25, 172, 14, 10, 3, 3, paint);
        }
        using var triangle = SKPath.ParseSvgPathData("M305 118 L345 140 L305 162 Z");
        surface.Canvas.DrawPath(triangle, paint);
        paint.Color = SKColors.White;
        var letters = new Lettering(26, true, 0);
        var words = new Typeset();
        words.Read(text, hasTags: false);
        words.Measure(letters);
        words.Break(380, isEven: true);                     // a narrow screen cuts off its sides
        foreach (var (i, line) in words.lines.Index())
            surface.Canvas.DrawText(text[line].Trim(), Width / 2f, 240 + i * letters.LineHeight, SKTextAlign.Center, Fonts.Get(letters.Size, letters.Bold), paint);
        return surface.Snapshot();
    }
}

/// <summary>A video of the content folder.</summary>
public sealed class Film(string file) : IAsset { internal string file { get; } = file; }

/// <summary>The sound of a video, taken out of it when someone wants to hear it.</summary>
sealed class FilmSound(string address, string film, float length) : Sound(address)
{
    protected override float Measure() => length;

    protected override (string, float) Make(string folder)
    {
        var version = Encoding.UTF8.GetBytes(film + File.GetLastWriteTimeUtc(film).Ticks);
        var file = Path.Combine(folder, Downloads.Hash(version)[..16] + ".wav");
        if (File.Exists(file)) return (file, length);
        Directory.CreateDirectory(folder);
        WholeFile.Write(file, next =>
        {
            string[] output = ["-vn", "-ac", "2", "-ar", "44100", "-f", "wav", next];
            using var process = Ffmpeg.Start("ffmpeg", ["-v", "error", "-y", "-protocol_whitelist", "file", "-i", film, .. output]);
            process.WaitForExit();
            if (process.ExitCode != 0) throw new IOException($"The sound of {film} could not be taken out of it.");
        });
        return (file, length);
    }
}
