/*
 * Lays models out as picture sheets in PNG files. Draw cuts the list into pages of 35 and hands
 * each model to DrawCell, which has the window render it and writes its file name and triangle
 * count beneath. Save encodes the finished page and replaces a file of the same name.
 */
using Streetlore;
using SkiaSharp;

namespace Streetlore.Gallery;

/// <summary>Pictures of all models with their names and triangles, many to a page.</summary>
static class Sheet
{
    const int Cell = 200, Label = 28, Columns = 7, Rows = 5;

    public static void Draw(Window window, IReadOnlyList<Template> models, string folder)
    {
        Directory.CreateDirectory(folder);
        foreach (var (number, page) in models.Chunk(Columns * Rows).Index())
        {
            // Rounds up, so that a short page is no taller than it needs: 8 models give (8 + 6) /
            // 7 = 2 rows.
            var rows = (page.Length + Columns - 1) / Columns;
            using var surface = SKSurface.Create(new SKImageInfo(Columns * Cell, rows * (Cell + Label)));
            surface.Canvas.Clear(new SKColor(0xFFF4ECDD));
            // Cells run from left to right, then down: index 9 lands in column 2, row 1, at x 400
            // and y 228.
            foreach (var (at, model) in page.Index())
                DrawCell(surface.Canvas, window, model, at % Columns * Cell, at / Columns * (Cell + Label));
            Save(surface.Snapshot(), Path.Combine(folder, $"models-{number + 1}.png"));
        }
    }

    static void DrawCell(SKCanvas canvas, Window window, Template model, float x, float y)
    {
        using var card = new SKPaint { Color = new SKColor(0xFFFFFBF2), IsAntialias = true };
        using var ink = new SKPaint { Color = new SKColor(0xFF333333), IsAntialias = true };
        using var font = new SKFont(SKTypeface.Default, 14);
        canvas.DrawRoundRect(x + 4, y + 4, Cell - 8, Cell + Label - 8, 12, 12, card);
        using var picture = window.Draw(model, Cell - 24);
        canvas.DrawImage(picture, x + 12, y + 10, SKSamplingOptions.Default);
        canvas.DrawText($"{Path.GetFileName(model.address)}  {Triangles(model.ready)}", x + Cell / 2, y + Cell + 12, SKTextAlign.Center, font, ink);
    }

    /// <summary>
    /// An inactive object counts as 0 with everything below it; an active one without a Model adds
    /// 0 itself, but its children still count.
    /// </summary>
    static int Triangles(SceneObject thing)
        => thing.active ? (thing.Get<Model>()?.meshes.triangles ?? 0) + thing.children.Sum(Triangles) : 0;

    public static void Save(SKImage picture, string file)
    {
        using var png = picture.Encode(SKEncodedImageFormat.Png, 90);
        using var stream = File.Create(file);
        png.SaveTo(stream);
    }
}
