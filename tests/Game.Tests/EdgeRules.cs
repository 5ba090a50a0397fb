/*
 * Compares two ways of smoothing the same picture: Press, which prints on the graphics card, and
 * PlainPress, which works on the processor. The tests draw into a Plate between BeginTextureMode
 * and EndTextureMode, with a Host and a Window open, then smooth it and compare pixels. The first
 * two hold the card against the processor and against the raw drawing. The last one holds
 * PlainPress against itself, once over the whole picture and once in small squares.
 */
using Raylib_cs;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>A graphics card and the processor take the stairs out of edges, each with code of its own.</summary>
public class EdgeRules : HiddenScreen
{
    const int Size = 128;

    /// <summary>
    /// Draws steep, level, round and thin edges in strong and weak contrast, so that one picture
    /// covers many directions. Two tests share it.
    /// </summary>
    static void DrawEdges()
    {
        Raylib.ClearBackground(new Color(230, 240, 250, 255));
        Raylib.DrawCircle(34, 34, 25, new Color(200, 40, 30, 255));
        Raylib.DrawCircle(108, 115, 11, new Color(230, 152, 250, 255));                             // hardly stands out
        Raylib.DrawTriangle(new(70, 10), new(66, 60), new(122, 49), new Color(20, 60, 120, 255));
        Raylib.DrawTriangle(new(5, 80), new(5, 90), new(123, 88), new Color(90, 150, 60, 255));     // nearly level: long steps
        Raylib.DrawLine(8, 122, 90, 98, new Color(10, 10, 10, 255));
    }

    [Test]
    public void EdgesAreEquallySmoothWhoeverDraws()
    {
        // A colour channel may be off by up to 8 of 255 before a pixel counts as different.
        const int Visible = 8;
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        Plate drawn = new(), printed = new();
        Raylib.BeginTextureMode(drawn.Of(Size, Size));
        DrawEdges();
        Raylib.EndTextureMode();
        Raylib.BeginTextureMode(printed.Of(Size, Size));
        drawn.Print(new Press(), Size, Size);
        Raylib.EndTextureMode();
        var plain = new PlainPress();
        plain.Smooth(drawn.texture, SKRectI.Create(Size, Size));
        using var byProcessor = new SKBitmap(Size, Size);
        // Smooth has to come first: Print then writes the smoothed picture into the bitmap's own
        // pixels.
        using (var pixels = byProcessor.PeekPixels()) plain.Print(pixels, pixels.Rect);
        uint[] rough = Read(drawn), byCard = Read(printed);

        static bool Differ(SKColor a, SKColor b)
            => Math.Abs(a.Red - b.Red) > Visible || Math.Abs(a.Green - b.Green) > Visible || Math.Abs(a.Blue - b.Blue) > Visible;
        var (smoothed, apart) = (0, 0);
        for (var i = 0; i < rough.Length; i++)
        {
            // Counts what the card changed at all, which gives the scale for the disagreements
            // counted next.
            if (Differ(rough[i], byCard[i])) smoothed++;
            // The rows are turned round: i = 0 is compared with the bitmap's row 127, i = 128 with
            // row 126.
            if (Differ(byProcessor.GetPixel(i % Size, Size - 1 - i / Size), byCard[i])) apart++;    // the card begins with the lowest row
        }
        // With 800 smoothed pixels, 99 may differ. If the card smoothed nothing the limit would be
        // 0, and the test would fail too.
        Assert.That(apart, Is.LessThan(smoothed / 8), $"of {smoothed} smoothed pixels");
    }

    /// <summary>Only the processor leaves those out, since each pixel costs it time.</summary>
    [Test]
    public void ACardAlsoSmoothsEdgesThatHardlyStandOut()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        Plate drawn = new(), printed = new();
        Raylib.BeginTextureMode(drawn.Of(Size, Size));
        // The two colours differ by 21 in red and green and not at all in blue.
        Raylib.ClearBackground(new Color(205, 198, 220, 255));                                      // a road, and its pavement
        Raylib.DrawTriangle(new(0, 20), new(0, Size), new(Size, 50), new Color(226, 219, 220, 255));
        Raylib.EndTextureMode();
        Raylib.BeginTextureMode(printed.Of(Size, Size));
        drawn.Print(new Press(), Size, Size);
        Raylib.EndTextureMode();
        // Except compares sets, so this counts different new colours, not pixels. The drawing
        // itself has just two, and blending along the edge must add at least six.
        Assert.That(Read(printed).Except(Read(drawn)).Count(), Is.GreaterThan(5), "colours between the two");
    }

    static uint[] Read(Plate plate)
    {
        var pixels = new uint[Size * Size];
        GraphicsCard.Read(plate.texture, SKRectI.Create(Size, Size), pixels);
        return pixels;
    }

    /// <summary>Where somebody moves, only that part is smoothed again: its edges must go on in those around it.</summary>
    [Test]
    public void PartsThatAreSmoothedOneByOneFitTogether()
    {
        // 128 is nine times 13 and 11 over, so the last squares in each direction are cut to 11 by
        // the intersection below.
        const int Side = 13;                                // neither does it divide the picture, nor what is smoothed at once
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        Plate drawn = new();
        Raylib.BeginTextureMode(drawn.Of(Size, Size));
        DrawEdges();
        Raylib.EndTextureMode();
        var (whole, parts) = (new PlainPress(), new PlainPress());
        whole.Smooth(drawn.texture, SKRectI.Create(Size, Size));
        for (var top = 0; top < Size; top += Side)
            for (var left = 0; left < Size; left += Side)
                parts.Smooth(drawn.texture, SKRectI.Intersect(SKRectI.Create(left, top, Side, Side), SKRectI.Create(Size, Size)));
        using SKBitmap atOnce = new(Size, Size), oneByOne = new(Size, Size);
        using (var pixels = atOnce.PeekPixels()) whole.Print(pixels, pixels.Rect);
        using (var pixels = oneByOne.PeekPixels()) parts.Print(pixels, pixels.Rect);
        // No tolerance here: a seam of a single pixel between two squares fails.
        Assert.That(oneByOne.Pixels, Is.EqualTo(atOnce.Pixels));
    }
}
