/*
 * Projects the triangles of models to pixels with the processor, sorts them by depth and lets Skia
 * fill them, since no depth buffer decides what hides what. Both public methods first gather the
 * scene into _sight. The private one that takes an eye then paints the models and after them the
 * loose things, and returns its matrix, with which DrawScene lays the boards on top. _sight and
 * _faces are cleared and filled again each time, so two drawings on one instance must not overlap.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Draws a scene where there is no GPU, so that tests can be looked at: one triangle over the other, the nearest last,
/// with the colours of sun and sky but without shadows.
/// </summary>
sealed class PaintedWorld
{
    /// <summary>
    /// Smallest W that is drawn. Point divides by W, so this keeps it away from zero and from what
    /// lies behind the eye.
    /// </summary>
    const float Nearest = 0.1f;

    readonly Sight _sight = new();
    readonly Brush _brush = new();
    /// <summary>
    /// Depth is W and the points are pixels. Models and then each loose thing share the list, so it
    /// has to be painted before it is cleared for the next.
    /// </summary>
    readonly List<(float Depth, SKPoint A, SKPoint B, SKPoint C, SKColor ColorA, SKColor ColorB, SKColor ColorC)> _faces = [];

    public void Draw(SKCanvas target, List<SceneObject> roots, int width, int height)
    {
        _sight.Clear();
        _sight.Add(roots);
        DrawScene(target, width, height);
    }

    void DrawScene(SKCanvas target, int width, int height)
    {
        var (eye, light) = (_sight.eye, _sight.daylight ?? Daylight.Noon);
        using (var sky = SKShader.CreateLinearGradient(new(0, 0), new(0, height), [light.skyTop, light.skyBottom], SKShaderTileMode.Clamp))
        using (var paint = new SKPaint { Shader = sky }) target.DrawPaint(paint);
        if (_sight.models.Count + _sight.boards.Count + _sight.looses.Count == 0) return;

        var onPaper = Draw(target, eye, light, width, height);
        foreach (var (board, place) in _sight.boards)
        {
            target.SetMatrix(place * onPaper);
            board.Draw(target);
        }
        target.ResetMatrix();
    }

    /// <summary>The picture of a model for an item slot, or of a scene through its camera.</summary>
    public SKImage Draw(Sitter sitter)
    {
        _sight.Clear();
        _sight.Add(sitter.thing!);
        using var surface = SKSurface.Create(new SKImageInfo(sitter.size, sitter.size));
        // Only a scene seen through its own camera gets sky and boards; otherwise the background
        // stays clear.
        if (sitter.camera is null && _sight.camera is not null) DrawScene(surface.Canvas, sitter.size, sitter.size);
        else Draw(surface.Canvas, ModelPictures.Frame(_sight, sitter), ModelPictures.Studio, sitter.size, sitter.size);
        return surface.Snapshot();
    }

    /// <summary>
    /// Returns the way from the world to pixels, still to be divided by W.
    /// </summary>
    Matrix4x4 Draw(SKCanvas target, Eye eye, Daylight light, int width, int height)
    {
        _sight.LookFrom(eye, width / (float)height, _sight.camera?.layers ?? ~0);
        // Turns -1 to 1 with Y upwards into pixels with Y downwards: in a picture of 200 by 100,
        // (0.5, 0.5) lands on (150, 25).
        var onPaper = Pass.OnScreen(eye, width, height) * Matrix4x4.CreateScale(width / 2f, -height / 2f, 1) * Matrix4x4.CreateTranslation(width / 2f, height / 2f, 0);
        _faces.Clear();
        foreach (var model in _sight.models)
            if (model.IsInView) Add(model, onPaper, light);
        Paint(target);
        _brush.Start(eye.Place);
        foreach (var (loose, place, _, _) in _sight.looses) Draw(target, loose, place, onPaper);
        return onPaper;
    }

    /// <summary>Over everything else: strips as they are, and each spark or sprite as its picture.</summary>
    void Draw(SKCanvas target, Loose loose, Matrix4x4 place, Matrix4x4 onPaper)
    {
        // The brush goes on filling from one loose thing to the next, so only corners from here on
        // belong to this one. A picture takes six of them, and the first three already tell its
        // rectangle.
        var first = _brush.count;
        loose.Paint(_brush, place);
        _faces.Clear();
        for (var k = first; k < _brush.count; k += loose.shown is null ? 3 : 6)
        {
            Vector4 a = At(k), b = At(k + 1), c = At(k + 2);
            if (MathF.Min(a.W, MathF.Min(b.W, c.W)) < Nearest) continue;
            if (loose.shown is { } picture) Draw(target, picture, Point(a), Point(b), Point(c), ColorOf(k));
            else _faces.Add((a.W, Point(a), Point(b), Point(c), ColorOf(k), ColorOf(k + 1), ColorOf(k + 2)));
        }
        // Sorted only within itself: a later loose thing covers an earlier one.
        Paint(target);

        Vector4 At(int corner) => Vector4.Transform(new Vector4(_brush.corners[corner].Place, 1), onPaper);
        SKColor ColorOf(int corner) => Unpack(_brush.corners[corner].Color);
    }

    /// <param name="a">Its lower left corner, then the lower and the upper right ones.</param>
    static void Draw(SKCanvas target, Picture picture, SKPoint a, SKPoint b, SKPoint c, SKColor color)
    {
        using var paint = new SKPaint { Color = color, IsAntialias = true };
        // Sides and turn come from the corners on the paper: (10, 50), (30, 50), (30, 20) give 20
        // by 30 around (20, 35), not turned.
        float width = SKPoint.Distance(a, b), height = SKPoint.Distance(b, c);
        target.Save();
        target.Translate((a.X + c.X) / 2, (a.Y + c.Y) / 2);
        target.RotateRadians(MathF.Atan2(b.Y - a.Y, b.X - a.X));
        if (picture.outline is { } outline) Stamps.Draw(target, outline, -width / 2, -width / 2, width, paint);
        else if (picture.pixels is { } pixels) target.DrawImage(pixels, SKRect.Create(-width / 2, -height / 2, width, height), new SKSamplingOptions(SKFilterMode.Linear), paint);
        target.Restore();
    }

    /// <summary>
    /// Red is in the lowest byte, alpha in the highest: 0x80FF0000 is blue at half strength.
    /// </summary>
    static SKColor Unpack(uint color) => new((byte)color, (byte)(color >> 8), (byte)(color >> 16), (byte)(color >> 24));

    void Add(Sight.Seen model, Matrix4x4 onPaper, Daylight light)
    {
        var toSun = Vector3.Normalize(light.toSun);
        // One plane cuts a triangle into four corners at most.
        Span<Vector4> face = stackalloc Vector4[3], cut = stackalloc Vector4[4];
        var corners = model.Drawn.corners;
        for (var k = 0; k < corners.Count; k += 3)
        {
            for (var i = 0; i < 3; i++) face[i] = Vector4.Transform(Vector4.Transform(new Vector4(corners[k + i].Place, 1), model.Place), onPaper);
            var count = Cut(face, cut);
            if (count < 3) continue;
            var (a, b, c) = (Point(cut[0]), Point(cut[1]), Point(cut[2]));
            // With Y downwards, a positive result means clockwise on the paper. Triangles without
            // area go too.
            if ((b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X) <= 0) continue;      // its back
            var (colorA, colorB, colorC) = (Lit(corners[k], model, toSun, light), Lit(corners[k + 1], model, toSun, light), Lit(corners[k + 2], model, toSun, light));
            float far = MathF.Max(face[0].W, MathF.Max(face[1].W, face[2].W)), middle = (face[0].W + face[1].W + face[2].W) / 3;
            // W of 2, 2 and 20 has its middle at 8, so the face counts as 20 away and is painted
            // early; 10, 10 and 11 stays at its middle, 10.33.
            var depth = far > middle * 1.1f ? far : middle;                     // the ground lies below what stands on it
            _faces.Add((depth, a, b, c, colorA, colorB, colorC));
            // Four corners make a fan of two triangles around a; the fourth takes the colour of c.
            if (count == 4) _faces.Add((depth, a, c, Point(cut[3]), colorA, colorC, colorC));
        }
    }

    static SKPoint Point(Vector4 at) => new(at.X / at.W, at.Y / at.W);

    /// <summary>Leaves what lies before the eye: none, three or four corners.</summary>
    static int Cut(Span<Vector4> face, Span<Vector4> kept)
    {
        var count = 0;
        for (var i = 0; i < 3; i++)
        {
            var (here, next) = (face[i], face[(i + 1) % 3]);
            if (here.W >= Nearest) kept[count++] = here;
            // An edge that changes sides adds the point where W is Nearest; the two W differ
            // there, so nothing is divided by zero. W of 0.5, 0.5 and -0.3 keeps two corners and
            // adds two, each halfway along its edge.
            if (here.W >= Nearest != next.W >= Nearest) kept[count++] = Vector4.Lerp(here, next, (Nearest - here.W) / (next.W - here.W));
        }
        return count;
    }

    static SKColor Lit(Corner corner, Sight.Seen model, Vector3 toSun, Daylight light)
    {
        var paint = Unpack(corner.Color);
        var tint = model.Finish.Tint;
        var normal = Vector3.Normalize(Vector3.TransformNormal(corner.Normal, model.Place));
        var open = 1 - corner.Shade;
        // Upward faces take the sky's colour, downward ones the ground's, upright ones half of
        // each. Full shade removes all of this, but only half of the sun.
        var around = Vector3.Lerp(light.ground.linear, light.sky.linear, normal.Y / 2 + 0.5f) * open;
        var arrives = around + light.sun.linear * MathF.Max(0, Vector3.Dot(normal, toSun)) * (0.5f + 0.5f * open);
        var glow = corner.Glow < 0 ? light.lamps : corner.Glow;                // windows come on as it gets dark
        var shines = Vector3.Lerp(arrives, new(1.15f), Math.Clamp(MathF.Max(glow, model.Finish.Shine), 0, 1));
        // Light is summed up linearly, and the root brings it back to the scale of the paint. At
        // full glow it is about 1.07, hence the clamping in Byte.
        var color = Vector3.SquareRoot(shines) * paint.ToVector() * new Vector3(tint.X, tint.Y, tint.Z);
        static byte Byte(float part) => (byte)(Math.Clamp(part, 0, 1) * 255);
        return new(Byte(color.X), Byte(color.Y), Byte(color.Z), Byte(paint.Alpha / 255f * tint.W));
    }

    void Paint(SKCanvas target)
    {
        if (_faces.Count == 0) return;
        // Farthest first, so that nearer faces cover them. The sort is not stable: faces of equal
        // depth may come in either order.
        _faces.Sort(static (a, b) => b.Depth.CompareTo(a.Depth));
        var points = new SKPoint[_faces.Count * 3];
        var colors = new SKColor[points.Length];
        for (var i = 0; i < _faces.Count; i++)
        {
            (points[i * 3], points[i * 3 + 1], points[i * 3 + 2]) = (_faces[i].A, _faces[i].B, _faces[i].C);
            (colors[i * 3], colors[i * 3 + 1], colors[i * 3 + 2]) = (_faces[i].ColorA, _faces[i].ColorB, _faces[i].ColorC);
        }
        using var vertices = SKVertices.CreateCopy(SKVertexMode.Triangles, points, colors);
        using var paint = new SKPaint();
        // Dst keeps the colours of the corners; the paint's own colour plays no part.
        target.DrawVertices(vertices, SKBlendMode.Dst, paint);
    }
}
