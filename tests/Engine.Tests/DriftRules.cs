/*
 * Checks that Drift and Stretch together shift a picture of the ground to where a fresh drawing
 * would show it. Ground computes the same pattern of waves twice: small and unmoved as the source,
 * twice as large and moved as the wanted picture. Off prints the first through the drift's RowAt
 * and measures how far the result lies from the second.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine.Tests;

/// <summary>While one walks, a picture of the ground is shifted instead of drawn.</summary>
public class DriftRules
{
    const int Width = 160, Height = 90;

    static readonly Eye Eye = Eye.Usual with { Place = SceneObject.Way(new(3, 40, -50), new(38, 20, 0), Vector3.One), Fov = 40 };

    /// <summary>A ground of soft hills of light, as it is seen after it has moved.</summary>
    static uint[] Ground(int width, int height, Vector3 way)
    {
        var pixels = new uint[width * height + 64];
        var up = MathF.Tan(Eye.Fov * MathF.PI / 360);
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++)
            {
                var ray = Vector3.TransformNormal(new((2 * (x + 0.5f) / width - 1) * up * width / height, (1 - 2 * (y + 0.5f) / height) * up, 1), Eye.Place);
                // The ray is followed to the plane at height 0, so it must point downwards; the
                // view is tilted far enough for that even in the top row.
                var at = Eye.Place.Translation - ray * (Eye.Place.Translation.Y / ray.Y) - way;
                // The sum stays between 8 and 248, so it fits one byte, which 0x10101 copies into
                // all three colours.
                pixels[y * width + x] = (uint)(128 + 60 * MathF.Sin(at.X * 0.4f) + 60 * MathF.Cos(at.Z * 0.4f)) * 0x10101 | 0xFF000000;
            }
        return pixels;
    }

    [TestCase(0, 0)]
    [TestCase(0.4f, 0)]
    [TestCase(0, 0.4f, Description = "ahead, where all becomes larger")]
    [TestCase(-0.3f, -0.3f)]
    public void TheGroundIsWhereItHasMovedTo(float x, float z)
    {
        const int Larger = 2;
        var way = new Vector3(x, 0, z);
        using var paper = new SKBitmap(new SKImageInfo(Width * Larger, Height * Larger, SKColorType.Bgra8888, SKAlphaType.Opaque));
        unsafe float Off(Drift? drift)
        {
            using (var pixels = paper.PeekPixels())
            fixed (uint* ground = Ground(Width, Height, default))
                new Stretch().Print(ground, new(Width, Height), pixels, pixels.Rect, drift is { } one ? one.RowAt : null);
            var (wanted, off) = (Ground(Width * Larger, Height * Larger, way), 0f);
            for (var row = 8; row < paper.Height - 8; row++)                    // what comes in at the border has not been seen yet
                for (var column = 8; column < paper.Width - 8; column++)
                    off += Math.Abs((int)(wanted[row * paper.Width + column] & 255) - paper.GetPixel(column, row).Blue);
            // The whole paper divides the sum, though only 304 by 164 of its 320 by 180 pixels add
            // to it.
            return off / paper.Width / paper.Height;
        }
        var drift = new Drift(Eye, Width / (float)Height, way, 0);
        Assert.That((drift.hasSky, Off(drift)), Is.EqualTo((false, 0f)).Within(1.5f));
        if (way != default) Assert.That(Off(null), Is.GreaterThan(4), "unmoved, it would be wrong");
    }
}
