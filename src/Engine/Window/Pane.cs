using System.Runtime.InteropServices;
using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>The finished picture of the window. It stays from one frame to the next, so that only what changes is drawn, and is copied there.</summary>
sealed class Pane : IDisposable
{
    const uint ReadHere = 0x8CA8, DrawThere = 0x8CA9;
    const int Colors = 0x4000, Depths = 0x100;

    public RenderTexture2D texture { get; private set; }

    /// <summary>Takes the size of the window. True where nothing has been drawn yet.</summary>
    public bool Fit(SKSizeI size)
    {
        if ((texture.Texture.Width, texture.Texture.Height) == (size.Width, size.Height)) return false;
        Dispose();
        texture = Raylib.LoadRenderTexture(size.Width, size.Height);
        return true;
    }

    [DllImport("raylib", EntryPoint = "rlBlitFramebuffer")]
    static extern void Blit(int fromX, int fromY, int fromRight, int fromTop, int toX, int toY, int toRight, int toTop, int what);

    public void Show()
    {
        SKRectI all = new(0, 0, texture.Texture.Width, texture.Texture.Height);
        Copy(texture.Id, all, 0, all);
        Raylib.SwapScreenBuffer();
    }

    /// <summary>From one frame buffer into another one.</summary>
    public static void Copy(uint from, SKRectI part, uint to, SKRectI place, bool hasDepth = false)
    {
        Rlgl.BindFramebuffer(ReadHere, from);
        Rlgl.BindFramebuffer(DrawThere, to);
        Blit(part.Left, part.Top, part.Right, part.Bottom, place.Left, place.Top, place.Right, place.Bottom, hasDepth ? Colors | Depths : Colors);
        Rlgl.DisableFramebuffer();
    }

    public SKBitmap Read()
    {
        var (width, height) = (texture.Texture.Width, texture.Texture.Height);
        var pixels = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        Rlgl.EnableFramebuffer(texture.Id);
        unsafe
        {
            var read = Rlgl.ReadScreenPixels(width, height);
            new ReadOnlySpan<byte>(read, pixels.ByteCount).CopyTo(pixels.GetPixelSpan());
            Raylib.MemFree(read);
        }
        Rlgl.DisableFramebuffer();
        return pixels;
    }

    public void Dispose()
    {
        if (texture.Id != 0) Raylib.UnloadRenderTexture(texture);
        texture = default;
    }
}
