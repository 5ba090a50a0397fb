using System.Runtime.InteropServices;
using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>
/// The finished picture of the window. It stays from one frame to the next, so that only what changes is drawn: the
/// window itself forgets what it has shown.
/// </summary>
sealed class Pane(GRContext skia) : IDisposable
{
    const uint ReadHere = 0x8CA8, DrawThere = 0x8CA9, Texture = 0x0DE1, EightBits = 0x8058;
    const int Colors = 0x4000;

    SKSurface? _surface;

    /// <summary>For the world.</summary>
    public RenderTexture2D texture { get; private set; }
    /// <summary>For the canvas.</summary>
    public SKCanvas canvas => _surface!.Canvas;

    /// <summary>Takes the size of the window. True where nothing has been drawn yet.</summary>
    public bool Fit(SKSizeI size)
    {
        if (_surface is not null && (texture.Texture.Width, texture.Texture.Height) == (size.Width, size.Height)) return false;
        Dispose();
        texture = Raylib.LoadRenderTexture(size.Width, size.Height);
        using var paper = new GRBackendTexture(size.Width, size.Height, false, new GRGlTextureInfo(Texture, texture.Texture.Id, EightBits));
        skia.ResetContext();
        _surface = SKSurface.Create(skia, paper, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        return true;
    }

    [DllImport("raylib", EntryPoint = "rlBlitFramebuffer")]
    static extern void Blit(int fromX, int fromY, int fromRight, int fromTop, int toX, int toY, int toRight, int toTop, int what);

    /// <summary>Copies it into the window.</summary>
    public void Show()
    {
        var (width, height) = (texture.Texture.Width, texture.Texture.Height);
        Rlgl.BindFramebuffer(ReadHere, texture.Id);
        Rlgl.BindFramebuffer(DrawThere, 0);
        Blit(0, 0, width, height, 0, 0, width, height, Colors);
        Rlgl.DisableFramebuffer();
    }

    public SKBitmap Read()
    {
        var image = Raylib.LoadImageFromTexture(texture.Texture);
        Raylib.ImageFlipVertical(ref image);
        var pixels = new SKBitmap(new SKImageInfo(image.Width, image.Height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        unsafe { new ReadOnlySpan<byte>(image.Data, pixels.ByteCount).CopyTo(pixels.GetPixelSpan()); }
        Raylib.UnloadImage(image);
        return pixels;
    }

    public void Dispose()
    {
        _surface?.Dispose();
        _surface = null;
        if (texture.Id != 0) Raylib.UnloadRenderTexture(texture);
        texture = default;
    }
}
