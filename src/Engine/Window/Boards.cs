using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Draws the canvases that stand in the world over it. While the eye rests, a bird that passes a sign has it drawn in each frame, just
/// as it was: so from the second time on it is a picture.
/// </summary>
/// <param name="keepsPictures">Else it is faster to draw them: a graphics card would have to take over each picture.</param>
sealed class Boards(bool keepsPictures)
{
    sealed class Sign
    {
        public Matrix4x4 Way;
        public int ChangedIn, DrawnIn;
        public SKImage? Picture;
        public SKPointI Corner;
    }

    readonly Dictionary<Canvas, Sign> _signs = [];

    /// <param name="window">Where all of the window lies on the target.</param>
    public void Draw(List<(Canvas Canvas, Matrix4x4 Place)> boards, Matrix4x4 onScreen, SKCanvas target, SKRect window)
    {
        var toPixels = Matrix4x4.CreateScale(window.Width / 2, -window.Height / 2, 1) * Matrix4x4.CreateTranslation(window.MidX, window.MidY, 0);
        var part = target.DeviceClipBounds;
        foreach (var (board, place) in boards)
        {
            if (!board.IsAlive()) continue;
            var seen = Movers.PlaceOf(board.filled, place * onScreen);
            if (!seen.IntersectsWith(Movers.Everywhere)) continue;       // one behind the eye would stand on its head before it
            seen.Intersect(Movers.Everywhere);              // a board beside the eye may reach endlessly far
            var pixels = SKRectI.Ceiling(new(window.Left + seen.Left * window.Width, window.Top + seen.Top * window.Height,
                window.Left + seen.Right * window.Width, window.Top + seen.Bottom * window.Height), outwards: true);
            pixels.Inflate(1, 1);                           // soft edges
            if (pixels.IntersectsWith(part)) Draw(board, Straight(place * onScreen * toPixels, board.bounds), pixels, target);
        }
        target.ResetMatrix();
    }

    void Draw(Canvas board, Matrix4x4 way, SKRectI pixels, SKCanvas target)
    {
        var frame = Host.Current.frame;
        if (!_signs.TryGetValue(board, out var sign)) _signs[board] = sign = new();
        if (sign.Way != way || sign.ChangedIn != board.changes.foundIn)
        {
            sign.Picture?.Dispose();
            (sign.Way, sign.ChangedIn, sign.Picture) = (way, board.changes.foundIn, null);
        }
        else if (keepsPictures && sign.Picture is null && sign.DrawnIn != frame) (sign.Picture, sign.Corner) = (Take(board, way, pixels), pixels.Location);
        sign.DrawnIn = frame;
        if (sign.Picture is null)
        {
            target.SetMatrix(way);
            board.Draw(target);
            return;
        }
        target.ResetMatrix();
        target.DrawImage(sign.Picture, sign.Corner.X, sign.Corner.Y, SKSamplingOptions.Default);
    }

    static SKImage Take(Canvas board, Matrix4x4 way, SKRectI pixels)
    {
        using var paper = SKSurface.Create(new SKImageInfo(pixels.Width, pixels.Height));
        paper.Canvas.SetMatrix(way * Matrix4x4.CreateTranslation(-pixels.Left, -pixels.Top, 0));
        board.Draw(paper.Canvas);
        return paper.Snapshot();
    }

    /// <summary>A board that faces the eye is nowhere further away than elsewhere. Without perspective, Skia draws its letters much faster.</summary>
    static Matrix4x4 Straight(Matrix4x4 way, Bounds bounds)
    {
        const float Aslant = 0.005f;
        var far = Vector4.Transform(new Vector4(bounds.middle, 1), way).W;
        if (MathF.Abs(way.M14) * bounds.size.X + MathF.Abs(way.M24) * bounds.size.Y > Aslant * MathF.Abs(far)) return way;
        way *= 1 / far;
        (way.M14, way.M24, way.M44) = (0, 0, 1);
        return way;
    }

    /// <summary>Lets go the pictures of those that nobody has passed for so many frames.</summary>
    public void Forget(int after = 0)
    {
        foreach (var (board, sign) in _signs)
        {
            if (Host.Current.frame - sign.DrawnIn is var ago && ago >= 0 && ago < after) continue;
            sign.Picture?.Dispose();
            _signs.Remove(board);
        }
    }
}
