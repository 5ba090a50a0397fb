using SkiaSharp;

namespace Engine;

/// <summary>What the player's picture shows without those who pass before it, for as long as the eye stays: so they cost only themselves.</summary>
sealed class Scenery(Artist artist)
{
    readonly Plate _plate = new();
    readonly Movers _movers = new();
    (ulong View, int Since) _seen;
    /// <summary>Until this frame so much of the scene itself moves that to draw it apart would only add to it.</summary>
    int _busyUntil;

    public void Forget() => _movers.Forget();

    /// <summary>Draws what has changed of it. False where nobody passes, or the eye may go on soon.</summary>
    /// <param name="paper">Still shows what the player has seen last.</param>
    /// <param name="parts">Where that has changed, with those who pass.</param>
    /// <param name="wasBelow">Something lay over all of it.</param>
    public bool Update(Sight sight, Camera? camera, Paper paper, Sketch sketch, IReadOnlyList<SKRect> parts, bool wasBelow)
    {
        const int Halt = 10, Pause = 60;                    // frames
        const float Much = 0.6f, Least = 0.1f;              // of what changes, and of the picture
        var (frame, isBelow) = (Host.Current.frame, sketch.above != 0 || wasBelow);
        if (_seen.View != sketch.view) _seen = (sketch.view, frame);
        var isOther = parts.Count > 0 && parts[0] == Movers.Everywhere;
        if (frame - _seen.Since < Halt || camera is null || frame < _busyUntil) return false;
        if (!isBelow && (parts.Count == 0 || isOther || !sketch.traces.Exists(static trace => trace is { IsFree: true, IsBoard: false }))) return false;
        if (!_plate.Has(paper.Width, paper.Height)) Forget();
        var changed = sketch.Compare(_movers, hasFree: false);
        var own = paper.For(camera) with { Texture = _plate.Of(paper.Width, paper.Height) };
        if (changed is [var all] && all == Movers.Everywhere)
        {
            if (!isOther && !wasBelow)
            {
                var whole = SKRectI.Create(paper.Size);
                Pane.Copy(paper.Texture.Id, whole, own.Texture.Id, whole, hasDepth: true);
                changed = FindPassed(parts, sketch, paper.Size);
            }
        }
        else if (!isBelow && Movers.Area(changed) is > Least and var much && much > Much * Movers.Area(parts))
        {
            _busyUntil = frame + Pause;
            Forget();
            return false;
        }
        foreach (var part in changed) artist.Draw(sight, sight.EyeOf(camera), own with { Part = part }, Whom.Others);
        return true;
    }

    /// <summary>Where somebody passed then, or passes now.</summary>
    static List<SKRect> FindPassed(IReadOnlyList<SKRect> parts, Sketch sketch, SKSizeI size)
    {
        var passed = new Patches();
        foreach (var part in parts) passed.Add(part.PixelsIn(size), size);
        foreach (var trace in sketch.traces)
            if (trace.IsFree && !trace.IsBoard && Movers.PlaceOf(trace.Bounds, trace.Place * sketch.onScreen) is var place && place.IntersectsWith(Movers.Everywhere))
                passed.Add(place.PixelsIn(size), size);
        return passed.ConvertAll(part => part.ShareOf(size));
    }

    /// <summary>A part of it, with those who pass before it, and what lies over all of it.</summary>
    public void Draw(Sight sight, Camera camera, Paper paper)
    {
        var rows = paper.Part!.Value.PixelsIn(paper.Size, around: 2);
        (rows.Top, rows.Bottom) = (paper.Height - rows.Top, paper.Height - rows.Bottom);
        Pane.Copy(_plate.texture.Id, rows, paper.Texture.Id, rows, hasDepth: true);
        artist.Draw(sight, sight.EyeOf(camera), paper with { Backdrop = Backdrop.Nothing, Layers = camera.layers }, Whom.Free);
        artist.DrawAbove(sight, camera, paper);
    }
}
