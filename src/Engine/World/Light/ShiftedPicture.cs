using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Whoever walks on a map sees the town shift by a pixel from one frame to the next. Where the processor draws, some frames
/// only shift the last picture, which takes a third of the time: so one walks more smoothly.
/// </summary>
sealed class ShiftedPicture(Artist artist)
{
    /// <summary>When all of the picture was drawn last, for which view, and where the ground was then.</summary>
    (int Frame, ulong View, Vector3 Ground) _whole;
    /// <summary>So many frames have shifted it since.</summary>
    int _shifted;
    Drift _drift;
    readonly PlainPress _press = new();
    /// <summary>Who has been drawn anew all the same, in pixels of a picture of this size.</summary>
    readonly Patches _near = [];
    SKSizeI _size;

    public void Forget() => _whole = default;

    /// <summary>True where the last picture will do for this frame; else the next one may shift this one.</summary>
    public bool Suits(Eye eye, ulong view, Vector3 ground, Grain grain)
    {
        const float Most = 0.5f, Finest = 0.8f, Roofs = 9, Above = 4;       // metres in all; of the window's pixels; metres; times as high
        var (last, shifted, way) = (_whole, _shifted, ground - _whole.Ground);
        (_whole, _shifted) = ((Host.Current.frame, view, ground), 0);
        if (shifted >= (grain.isWide ? 2 : 1) || eye.Subject is null || last.Frame + shifted != Host.Current.frame - 1 || last.View != view
            || way == default || way.Length() > Most || grain.share > Finest || eye.Place.Translation.Y < ground.Y + Roofs * Above) return false;
        var drift = new Drift(eye, grain.width / (float)grain.height, way, ground.Y + Roofs);
        if (drift.hasSky) return false;
        (_drift, _whole, _shifted) = (drift, last, shifted + 1);
        return true;
    }

    /// <summary>The player's figure stays where it is, with what lies at its feet, and what flies near the eye goes faster than the town.</summary>
    public void DrawNearest(Sight sight, Camera? camera, Paper paper, Sketch sketch)
    {
        const float Around = 8.5f, Tall = 3, High = 18, Large = 0.06f, Way = 0.01f;             // metres; of the picture
        _size = new(paper.Width, paper.Height);
        var room = new Bounds(new(-Around, 0, -Around), new(Around, Tall, Around));
        _near.Clear();
        Add(Movers.PlaceOf(room, Matrix4x4.CreateTranslation(_drift.Eye.Subject!.Value) * sketch.onScreen));
        foreach (var trace in sketch.traces)
            if (trace.IsFree && !trace.IsBoard && Vector3.Transform(trace.Bounds.middle, trace.Place).Y > sight.ground.Y + High
                && Movers.PlaceOf(trace.Bounds, trace.Place * sketch.onScreen) is { Height: > Large } place) Add(SKRect.Inflate(place, Way, Way));
        foreach (var near in _near)
        {
            var part = near.ShareOf(_size);
            artist.Draw(sight, camera, paper with { Part = part });
            _press.Smooth(paper.Texture, part.PixelsIn(_size, around: 2));                      // its neighbours shine through at the border
        }

        void Add(SKRect place)
        {
            if (place.IntersectsWith(Movers.Everywhere)) _near.Add(place.PixelsIn(_size), _size);
        }
    }

    /// <param name="last">Has smoothed the last picture.</param>
    public void Print(SKPixmap paper, SKRectI part, PlainPress last)
    {
        last.Print(paper, part, _drift.RowAt);
        foreach (var near in _near)
        {
            var pixels = SKRectI.Intersect(near.ShareOf(_size).PixelsIn(new(paper.Width, paper.Height)), part);
            if (!pixels.IsEmpty) _press.Print(paper, pixels);
        }
    }
}
