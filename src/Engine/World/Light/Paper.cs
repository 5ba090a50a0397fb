using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>What a camera draws onto, what it covers first, and the layers that it shows.</summary>
readonly record struct Paper(int Width, int Height, RenderTexture2D Texture, Backdrop Backdrop = Backdrop.Sky, SKColor Color = default, int Layers = ~0)
{
    /// <summary>So many times higher than the picture that the camera was made for.</summary>
    public float Taller { get; init; } = 1;
    /// <summary>As much of it as is drawn anew, while the rest stays; none for a picture that is drawn once.</summary>
    public SKRect? Part { get; init; }
    /// <summary>The share of the height, from above, that nothing covers.</summary>
    public float Free { get; init; } = 1;
    /// <summary>All of it will soon be drawn anew, so that the last shadows will do.</summary>
    public bool IsFleeting { get; init; }

    public SKSizeI Size => new(Width, Height);

    public Paper For(Camera camera) => this with { Backdrop = camera.backdrop, Color = camera.background, Layers = camera.layers };

    /// <summary>Pixels are what costs most where the processor draws: only those are drawn that are new and not covered.</summary>
    public void Cut(int around = 2)
    {
        if (Part is not { } part || Free >= 1 && part == Movers.Everywhere) return;
        var pixels = SKRectI.Intersect(part.PixelsIn(Size, around), new(0, 0, Width, (int)MathF.Ceiling(Height * Free)));
        Rlgl.EnableScissorTest();
        Rlgl.Scissor(pixels.Left, Height - pixels.Bottom, pixels.Width, pixels.Height);
    }
}

/// <summary>Parts of a picture, from its upper left corner: as shares of it, and in pixels.</summary>
static class Parts
{
    /// <param name="around">So many pixels more on each side.</param>
    public static SKRectI PixelsIn(this SKRect part, SKSizeI picture, int around = 0)
    {
        var all = SKRectI.Create(picture);
        if (part == Movers.Everywhere) return all;
        var pixels = SKRectI.Ceiling(new(part.Left * picture.Width, part.Top * picture.Height, part.Right * picture.Width, part.Bottom * picture.Height), outwards: true);
        pixels.Inflate(around, around);
        return SKRectI.Intersect(pixels, all);
    }

    public static SKRect ShareOf(this SKRectI part, SKSize picture)
        => new(part.Left / picture.Width, part.Top / picture.Height, part.Right / picture.Width, part.Bottom / picture.Height);
}
