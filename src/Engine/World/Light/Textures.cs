using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>The pictures that materials show, on the GPU. What nobody has drawn for a while goes.</summary>
sealed class Textures
{
    const int KeptFor = 600;                                // frames

    sealed class Loaded
    {
        public Texture2D Texture;
        public SKImage? Pixels;                             // a video shows others in every frame
        public int Used;
        public Task<Raylib_cs.Image>? Reading;
    }

    readonly Dictionary<Picture, Loaded> _all = [];
    readonly List<Picture> _old = [];
    int _tidied;

    /// <summary>A round spot with a soft edge.</summary>
    public static readonly Picture Dot = new() { outline = SKPath.ParseSvgPathData("M12 1 A11 11 0 0 1 12 23 A11 11 0 0 1 12 1 Z") };

    /// <summary>White where there is no picture. What a camera has drawn stands on its head.</summary>
    public (uint Texture, bool IsFlipped) Of(Picture? picture)
    {
        if (picture is null) return (Rlgl.GetTextureIdDefault(), false);
        if (picture.live is { textureId: not 0 } live) return (live.textureId, true);
        if (picture is { pixels: null, outline: null }) return (Rlgl.GetTextureIdDefault(), false);
        picture.sitter?.Want(Sitter.Usual);                 // in the world it may come close
        if (!_all.TryGetValue(picture, out var loaded)) _all[picture] = loaded = new();
        if (picture.outline is { } outline && loaded.Pixels is null) Load(loaded, Fill(outline), isWhite: true);
        else if (picture.pixels is { } pixels && loaded.Pixels != pixels) Load(loaded, pixels);
        loaded.Used = Host.Current.frame;
        if (Host.Current.frame - _tidied > KeptFor) Tidy();
        return (loaded.Texture.Id, false);
    }

    /// <summary>Reads a picture file beside the game, before somebody draws with it. True when there is nothing to wait for.</summary>
    public bool Prepare(Picture? picture)
    {
        if (picture?.pixels is { IsLazyGenerated: true } file)
        {
            if (!_all.TryGetValue(picture, out var loaded)) _all[picture] = loaded = new();
            loaded.Used = Host.Current.frame;
            if (loaded.Pixels != file && !(loaded.Reading ??= Task.Run(() => Read(file, hasSmaller: true))).IsCompleted) return false;
        }
        Of(picture);
        return true;
    }

    /// <summary>A white shape, for colours to multiply.</summary>
    static SKImage Fill(SKPath outline)
    {
        const int Size = 96;
        using var surface = SKSurface.Create(new SKImageInfo(Size, Size));
        using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
        surface.Canvas.Clear(SKColors.White.WithAlpha(0));
        surface.Canvas.Scale(Size / 24f);
        surface.Canvas.DrawPath(outline, paint);
        return surface.Snapshot();
    }

    static unsafe void Load(Loaded to, SKImage pixels, bool isWhite = false)
    {
        var isSame = to.Texture.Id != 0 && (to.Texture.Width, to.Texture.Height) == (pixels.Width, pixels.Height);
        var image = to.Reading?.Result ?? Read(pixels, hasSmaller: !isSame, isWhite);
        if (isSame)
        {
            Raylib.UpdateTexture(to.Texture, image.Data);
            Raylib.GenTextureMipmaps(ref to.Texture);
        }
        else
        {
            if (to.Texture.Id != 0) Raylib.UnloadTexture(to.Texture);
            to.Texture = Raylib.LoadTextureFromImage(image);
            Raylib.SetTextureWrap(to.Texture, TextureWrap.Clamp);
        }
        Raylib.UnloadImage(image);
        Raylib.SetTextureFilter(to.Texture, TextureFilter.Trilinear);
        (to.Pixels, to.Reading) = (pixels, null);
    }

    /// <summary>Any thread.</summary>
    /// <param name="hasSmaller">With all its smaller sizes. The card makes those of a video.</param>
    /// <param name="isWhite">Also where it is clear: edges would else be dark.</param>
    static unsafe Raylib_cs.Image Read(SKImage pixels, bool hasSmaller, bool isWhite = false)
    {
        var image = Raylib.GenImageColor(pixels.Width, pixels.Height, Color.Blank);
        pixels.ReadPixels(new(pixels.Width, pixels.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul), (nint)image.Data);
        if (isWhite)
            foreach (ref var pixel in new Span<uint>(image.Data, pixels.Width * pixels.Height)) pixel |= 0xFFFFFF;
        if (hasSmaller) Raylib.ImageMipmaps(ref image);
        return image;
    }

    void Tidy()
    {
        _tidied = Host.Current.frame;
        foreach (var (picture, loaded) in _all)
            if (_tidied - loaded.Used > KeptFor) _old.Add(picture);
        foreach (var picture in _old)
        {
            if (_all[picture].Reading is { } unused) Raylib.UnloadImage(unused.Result);
            Raylib.UnloadTexture(_all[picture].Texture);
            _all.Remove(picture);
        }
        _old.Clear();
    }
}
