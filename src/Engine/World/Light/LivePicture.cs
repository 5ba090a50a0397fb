using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>
/// What a camera sees, drawn anew in every frame while the camera is on. Images on a canvas and materials show it. It keeps
/// the last frame when the camera goes, and also when it is disposed: a screen may still fade out with it.
/// </summary>
public sealed class LivePicture : IDisposable
{
    RenderTexture2D _texture;

    public LivePicture(int width, int height)
    {
        (this.width, this.height) = (width, height);
        picture = new() { live = this };
    }

    public int width { get; }
    public int height { get; }
    /// <summary>For images, boards and materials.</summary>
    public Picture picture { get; }
    public bool isDisposed { get; private set; }

    /// <summary>Black until something has been drawn.</summary>
    internal RenderTexture2D texture
    {
        get
        {
            if (_texture.Id != 0 || isDisposed) return _texture;
            _texture = Raylib.LoadRenderTexture(width, height);
            Raylib.SetTextureFilter(_texture.Texture, TextureFilter.Bilinear);
            Raylib.BeginTextureMode(_texture);
            Raylib.ClearBackground(Color.Black);
            Raylib.EndTextureMode();
            return _texture;
        }
    }

    internal readonly Plate plate = new();
    internal uint textureId => _texture.Texture.Id;

    internal readonly Movers movers = new();

    /// <summary>A new frame is there.</summary>
    internal void Show(SKImage frame)
    {
        picture.pixels?.Dispose();
        picture.pixels = frame;
    }

    /// <summary>Its pixels as they are now, or none before the first frame.</summary>
    public SKImage? Read() => picture.pixels is null || isDisposed ? picture.pixels : Read(_texture.Texture);

    /// <summary>What has been drawn begins with its lowest row.</summary>
    internal static unsafe SKImage Read(Texture2D texture)
    {
        var image = Raylib.LoadImageFromTexture(texture);
        Raylib.ImageFlipVertical(ref image);
        try { return SKImage.FromPixelCopy(new SKImageInfo(image.Width, image.Height, SKColorType.Rgba8888, SKAlphaType.Premul), (nint)image.Data); }
        finally { Raylib.UnloadImage(image); }
    }

    public void Dispose()
    {
        if (isDisposed) return;
        if (_texture.Id != 0 && Host.Current.Draw is not null)          // else the window has closed, and the texture with it
        {
            var last = Read();
            if (last is not null) Show(last);
            Raylib.UnloadRenderTexture(_texture);
            plate.Tear();
        }
        _texture = default;
        picture.live = null;
        isDisposed = true;
    }
}
