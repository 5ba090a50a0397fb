using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>What the canvas is drawn with.</summary>
abstract class Easel : IDisposable
{
    /// <summary>
    /// Without a card, the driver would build shaders for every kind of shape, and keep them in memory. Skia draws the same by itself.
    /// </summary>
    public static Easel Make() => isPlain ? new PlainEasel() : new CardEasel();

    public static bool isPlain => !(hasCard ?? !GraphicsCard.isMissing);

    /// <summary>As the machine is, unless told. Only Linux can do without.</summary>
    internal static bool? hasCard;

    /// <summary>Draws onto the picture of the window.</summary>
    public abstract SKCanvas canvas { get; }

    /// <summary>What lies below the canvas where the processor draws: the world is put there.</summary>
    public virtual SKPixmap? pixels => null;

    /// <summary>What the driver keeps of it.</summary>
    protected readonly Pane pane = new();
    public RenderTexture2D window => pane.texture;

    /// <summary>Takes the size of the window. True where nothing has been drawn yet.</summary>
    public abstract bool Fit(SKSizeI size);

    /// <summary>Others have drawn meanwhile. What the canvas leaves clear in these parts will show what stands in the window.</summary>
    public abstract void Begin(Patches parts);

    /// <summary>Now it is ready to be shown.</summary>
    public abstract void End(Patches parts);

    /// <param name="parts">Nothing else has changed since the last time; without them, all of it is shown.</param>
    public virtual void Show(Patches? parts) => pane.Show();

    /// <summary>What the window shows, down to the pixel.</summary>
    public virtual SKBitmap Read() => pane.Read();

    /// <summary>For a picture that is kept.</summary>
    public abstract SKSurface MakePaper(SKSizeI size);

    /// <param name="parts">Nothing else of it changes.</param>
    public virtual void Draw(SKSurface paper, Patches parts, Action<SKCanvas> draw) => draw(paper.Canvas);

    public virtual void Print(SKSurface paper, SKCanvas target, SKPaint? veil = null) => paper.Draw(target, 0, 0, veil);

    /// <summary>What a camera has drawn.</summary>
    public abstract SKImage See(Texture2D texture);

    /// <summary>Lets go what was made for drawing, and nobody has needed lately.</summary>
    public abstract void Tidy();

    public virtual void Dispose() => pane.Dispose();
}

/// <summary>Draws with the graphics card, right into the window's picture.</summary>
sealed class CardEasel : Easel
{
    const uint Texture = 0x0DE1, EightBits = 0x8058;
    const int KeptFor = 5000;                               // milliseconds

    readonly GRContext _skia = GRContext.CreateGl() ?? throw new InvalidOperationException("Skia cannot draw with this GL.");
    SKSurface? _surface;

    public override SKCanvas canvas => _surface!.Canvas;

    public override bool Fit(SKSizeI size)
    {
        if (!pane.Fit(size)) return false;
        _surface?.Dispose();
        _skia.ResetContext();
        using var paper = PaperOf(window.Texture);
        _surface = SKSurface.Create(_skia, paper, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        return true;
    }

    static GRBackendTexture PaperOf(Texture2D texture) => new(texture.Width, texture.Height, false, new GRGlTextureInfo(Texture, texture.Id, EightBits));

    /// <summary>Raylib has changed what Skia remembers of GL.</summary>
    public override void Begin(Patches parts) => _skia.ResetContext();

    public override void End(Patches parts) => _skia.Flush();

    public override SKSurface MakePaper(SKSizeI size) => SKSurface.Create(_skia, false, new SKImageInfo(size.Width, size.Height));

    /// <summary>It stays on the card.</summary>
    public override SKImage See(Texture2D texture)
    {
        using var paper = PaperOf(texture);
        return SKImage.FromTexture(_skia, paper, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888, SKAlphaType.Premul);
    }

    public override void Tidy()
    {
        _skia.PurgeUnusedResources(KeptFor);
        SKGraphics.PurgeResourceCache();                    // of pictures that the card has by now
    }

    public override void Dispose()
    {
        _surface?.Dispose();
        _skia.Dispose();
        base.Dispose();
    }
}

/// <summary>Draws in memory, with several threads.</summary>
sealed class PlainEasel : Easel
{
    readonly SKPictureRecorder _recorder = new();
    SKSurface? _paper;
    SKSizeI _size;
    nint _asked;
    /// <summary>The paper itself, where the display can read it.</summary>
    SharedPaper? _shared;
    /// <summary>Where the display cannot read the paper: the driver's copy, which it can copy on into the picture of the window.</summary>
    uint _texture, _frame;

    public override SKCanvas canvas => _isSmall ? _paper!.Canvas : _recorder.RecordingCanvas;
    public override SKPixmap? pixels => _paper!.PeekPixels();

    public override bool Fit(SKSizeI size)
    {
        if (_size == size && _asked == WindowEvents.window) return false;
        Forget();
        (_size, _asked, _shared) = (size, WindowEvents.window, SharedPaper.Make(size));
        _paper = _shared?.Open() ?? MakePaper(size);
        if (_shared is not null) return true;
        _ = pane.Fit(size);
        (_texture, _frame) = (GraphicsCard.LoadColors(size.Width, size.Height), Rlgl.LoadFramebuffer());
        Rlgl.FramebufferAttach(_frame, _texture, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        return true;
    }

    public override void Begin(Patches parts)
    {
        _shared?.Wait();
        _isSmall = Strips.AreFew(parts.area);
        if (!_isSmall) _recorder.BeginRecording(new(0, 0, _size.Width, _size.Height));
    }

    public override unsafe void End(Patches parts)
    {
        if (!_isSmall)
            using (var drawn = _recorder.EndRecording()) Play(drawn, _paper!, parts.area);
        if (_shared is not null) return;
        using var pixels = _paper!.PeekPixels();
        Rlgl.DrawRenderBatchActive();
        Rlgl.DisableScissorTest();
        foreach (var part in parts)
        {
            GraphicsCard.Write(_texture, pixels.Width, part.Top, part.Bottom, (void*)pixels.GetPixels(0, part.Top));      // whole rows lie together
            // the first row of the paper is the highest
            Pane.Copy(_frame, part, window.Id, part with { Top = pixels.Height - part.Top, Bottom = pixels.Height - part.Bottom });
        }
    }

    public override void Show(Patches? parts)
    {
        if (_shared is null) base.Show(parts);
        else if (parts is null) _shared.Show(new(0, 0, _size.Width, _size.Height));
        else
            foreach (var part in parts) _shared.Show(part);
    }

    public override SKBitmap Read()
    {
        using var now = _paper!.PeekPixels();
        using var image = SKImage.FromPixels(now);
        return SKBitmap.FromImage(image);
    }

    public override SKSurface MakePaper(SKSizeI size) => SKSurface.Create(new SKImageInfo(size.Width, size.Height));

    public override void Draw(SKSurface paper, Patches parts, Action<SKCanvas> draw)
    {
        using var recorder = new SKPictureRecorder();
        using var pixels = paper.PeekPixels();
        draw(recorder.BeginRecording(pixels.Rect));
        using var drawn = recorder.EndRecording();
        Play(drawn, paper, parts.area);
    }

    /// <summary>So little changes that it is drawn at once, instead of noting down how.</summary>
    bool _isSmall;

    /// <summary>Each thread draws a strip of it.</summary>
    /// <param name="area">Pixels that change.</param>
    static void Play(SKPicture drawn, SKSurface paper, float area)
    {
        using var pixels = paper.PeekPixels();
        Strips.Share(area, (number, strips) =>
        {
            int top = pixels.Height * number / strips, end = pixels.Height * (number + 1) / strips;
            using var strip = SKSurface.Create(pixels.Info.WithSize(pixels.Width, end - top), pixels.GetPixels(0, top), pixels.RowBytes);
            strip.Canvas.Translate(0, -top);
            strip.Canvas.DrawPicture(drawn);
        });
    }

    /// <summary>As it is now: the surface has not seen who drew on it.</summary>
    public override void Print(SKSurface paper, SKCanvas target, SKPaint? veil = null)
    {
        using var pixels = paper.PeekPixels();
        using var image = SKImage.FromPixels(pixels);
        target.DrawImage(image, 0, 0, SKSamplingOptions.Default, veil);
    }

    public override SKImage See(Texture2D texture) => LivePicture.Read(texture);

    public override void Tidy() { }

    void Forget()
    {
        _paper?.Dispose();
        _shared?.Dispose();
        if (_frame == 0) return;
        Rlgl.UnloadFramebuffer(_frame);
        Rlgl.UnloadTexture(_texture);
        _frame = 0;
        pane.Dispose();
    }

    public override void Dispose()
    {
        Forget();
        _recorder.Dispose();
    }
}
