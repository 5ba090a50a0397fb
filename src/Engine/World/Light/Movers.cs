using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>Something in the world, as it looks in one picture.</summary>
/// <param name="Fingerprint">Another number for another look or place.</param>
/// <param name="Place">Of its bounds in the world.</param>
/// <param name="IsFree">All that stands there looks the same without it.</param>
/// <param name="IsBoard">Somebody else draws it over the world.</param>
readonly record struct Trace(ulong Fingerprint, Bounds Bounds, Matrix4x4 Place, bool ThrowsShadow, bool IsFree = false, bool IsBoard = false)
{
    /// <summary>Between them there may be nothing: a crowd leaves much of its box free.</summary>
    public IReadOnlyList<Draft.Part> Parts { get; init; } = [];
}

/// <summary>Where there are shadows: some metres around what the eye looks at.</summary>
readonly record struct Sunshine(Vector3 ToSun, Vector3 Middle, float Reach)
{
    /// <summary>Along the sun's way it is near enough to throw one there.</summary>
    public bool Meets(Vector3 place, float radius)
    {
        var way = place - Middle;
        return (way - ToSun * Vector3.Dot(way, ToSun)).Length() < Reach + radius;
    }
}

/// <summary>
/// Finds out which part of the world looks other than in the last picture. While eye and light stay as they are, that is
/// where somebody moves, and only that needs to be drawn anew.
/// </summary>
sealed class Movers
{
    public static readonly SKRect Everywhere = new(0, 0, 1, 1);

    /// <summary>What it costs to begin with one more part, as a share of the picture.</summary>
    const float Start = 0.05f;
    /// <summary>Of the picture: only then it is worth it to look at the parts of a thing.</summary>
    const float Large = 0.1f;

    List<Trace> _now = [], _before = [];
    readonly Dictionary<ulong, Trace> _come = [], _gone = [];
    readonly List<SKRect> _parts = [];
    /// <summary>Around each thing that is there, in the world: shadows are seen on nothing else.</summary>
    readonly List<Bounds> _boxes = [];
    ulong _view;

    /// <summary>Where boards have changed, which others draw over the world: it need not be drawn anew there.</summary>
    public readonly List<SKRect> boards = [];

    /// <summary>The last picture has gone, or nobody has seen it.</summary>
    public void Forget() => _view = 0;

    /// <summary>The parts that have changed, from the upper left corner (0, 0) to the lower right one (1, 1).</summary>
    /// <param name="view">Stands for the eye, the light and all else that concerns the whole picture.</param>
    /// <param name="sun">None where there are no shadows.</param>
    /// <param name="hasFree">Else those who are free do not count.</param>
    public IReadOnlyList<SKRect> Find(List<Trace> traces, ulong view, Matrix4x4 onScreen, Sunshine? sun, float ground, bool hasFree = true)
    {
        _parts.Clear();
        boards.Clear();
        (_now, _before) = (_before, _now);
        _now.Clear();
        foreach (ref readonly var trace in CollectionsMarshal.AsSpan(traces))
            if (hasFree || !trace.IsFree) _now.Add(trace);
        var isOther = view != _view;
        _view = view;
        if (isOther)
        {
            _parts.Add(Everywhere);
            return _parts;
        }
        Compare();
        float? floor = null;
        void Renew(Trace trace)
        {
            if (_parts is [var all] && all == Everywhere) return;
            var place = PlaceOf(trace.Bounds, trace.Place * onScreen);
            if (trace.IsBoard)
            {
                if (place.IntersectsWith(Everywhere)) boards.Add(place);
                return;
            }
            if (trace.Parts.Count > 1 && Area(SKRect.Intersect(place, Everywhere)) > Large)
            {
                foreach (var part in trace.Parts) Renew(trace with { Bounds = part.Bounds, Parts = [] });
                return;
            }
            Add(place);
            if (trace.ThrowsShadow && sun is { } shine && shine.Meets(Vector3.Transform(trace.Bounds.middle, trace.Place), RadiusOf(trace)))
                AddShadow(trace, onScreen, Fall(trace.Bounds, trace.Place, shine.ToSun, floor ??= LookAround(traces, GroundAt(shine.Middle, ground))));
        }
        foreach (var (print, trace) in _come)
            if (!_gone.ContainsKey(print)) Renew(trace);
        foreach (var (print, trace) in _gone)
            if (!_come.ContainsKey(print)) Renew(trace);
        return _parts;
    }

    /// <summary>Nearly all are as they were, and at the same place of the list: only the others are looked up.</summary>
    void Compare()
    {
        _come.Clear();
        _gone.Clear();
        Span<Trace> now = CollectionsMarshal.AsSpan(_now), before = CollectionsMarshal.AsSpan(_before);
        for (var k = 0; k < Math.Max(now.Length, before.Length); k++)
        {
            if (k < now.Length && k < before.Length && now[k].Fingerprint == before[k].Fingerprint) continue;
            if (k < now.Length) _come[now[k].Fingerprint] = now[k];
            if (k < before.Length) _gone[before[k].Fingerprint] = before[k];
        }
    }

    /// <summary>So many metres below the ground streets may lead.</summary>
    const float Steps = 3;

    /// <summary>The height on which shadows end around a place: plays are filmed far below the town, where its ground means nothing.</summary>
    public static float GroundAt(Vector3 place, float ground)
    {
        const float Deep = 100, Room = 10;                  // metres; between what is looked at and the floor
        return place.Y < ground - Deep ? place.Y - Room : ground;
    }

    /// <summary>Finds what shadows may fall onto, and the floor where they end: streets have steps, and a stage has a floor.</summary>
    float LookAround(List<Trace> traces, float ground)
    {
        var lowest = ground;
        _boxes.Clear();
        foreach (var trace in traces)
        {
            var box = Bounds.None;
            for (var k = 0; k < 8; k++) box = box.With(Vector3.Transform(trace.Bounds.Corner(k), trace.Place));
            _boxes.Add(box);
            if (trace.ThrowsShadow) lowest = MathF.Min(lowest, box.Low.Y);      // not a sky, or a glow
        }
        return MathF.Max(lowest, ground - Steps);
    }

    /// <summary>The part of a room in which there is anything; one that is inside out where there is nothing.</summary>
    Bounds Filled(Bounds room)
    {
        const float Edge = 0.05f;                           // metres: shadows have soft ones
        var all = Bounds.None;
        foreach (ref readonly var box in CollectionsMarshal.AsSpan(_boxes))
        {
            Vector3 low = Vector3.Max(room.Low, box.Low - new Vector3(Edge)), high = Vector3.Min(room.High, box.High + new Vector3(Edge));
            if (low.X <= high.X && low.Y <= high.Y && low.Z <= high.Z) all = all.With(low).With(high);
        }
        return all;
    }

    /// <summary>Joins it with all those that are cheaper to draw together.</summary>
    void Add(SKRect part)
    {
        if (!part.IntersectsWith(Everywhere)) return;
        part.Intersect(Everywhere);
        for (var k = 0; k < _parts.Count; k++)
        {
            var both = SKRect.Union(_parts[k], part);
            if (Area(both) > Area(_parts[k]) + Area(part) + Start) continue;
            part = both;
            _parts.RemoveAt(k);
            k = -1;                                         // larger now, it may reach others
        }
        _parts.Add(part);
    }

    /// <summary>Some of it is in the picture and in none of the parts yet.</summary>
    bool IsNews(SKRect place)
    {
        if (!place.IntersectsWith(Everywhere)) return false;
        place.Intersect(Everywhere);
        foreach (var part in _parts)
            if (part.Contains(place)) return false;
        return true;
    }

    static float Area(SKRect part) => part.Width * part.Height;

    public static float Area(IReadOnlyList<SKRect> parts)
    {
        var all = 0f;
        for (var k = 0; k < parts.Count; k++) all += Area(parts[k]);
        return all;
    }

    static float RadiusOf(Trace trace) => Vector3.TransformNormal(trace.Bounds.size, trace.Place).Length();

    /// <summary>It lies anywhere along its way, which leads aslant through the picture: a row of small parts is less than one around all.</summary>
    void AddShadow(Trace trace, Matrix4x4 onScreen, Vector3 fall)
    {
        const int Pieces = 4;
        for (var piece = 0; piece < Pieces; piece++)
        {
            var all = Bounds.None;
            for (var k = 0; k < 8; k++)
            {
                var corner = Vector3.Transform(trace.Bounds.Corner(k), trace.Place) + fall * piece / Pieces;
                all = all.With(corner).With(corner + fall / Pieces);
            }
            if (!IsNews(PlaceOf(all, onScreen))) continue;  // in a crowd one shadow lies over the other
            all = Filled(all);
            if (all.Low.X <= all.High.X) Add(PlaceOf(all, onScreen));
        }
    }

    /// <summary>The way of a shadow from the thing to the floor.</summary>
    static Vector3 Fall(Bounds bounds, Matrix4x4 place, Vector3 toSun, float floor)
    {
        const float Longest = 80;                           // metres, in the evening
        var top = float.MinValue;
        for (var k = 0; k < 8; k++) top = MathF.Max(top, Vector3.Transform(bounds.Corner(k), place).Y);
        return -toSun * MathF.Min(Longest, MathF.Max(0, top - floor) / MathF.Max(toSun.Y, 0.05f));
    }

    /// <summary>Some of the shadow may be seen, wherever it falls on its way.</summary>
    public static bool IsShadowInSight(Bounds bounds, Matrix4x4 place, Matrix4x4 onScreen, Vector3 toSun, float ground)
    {
        var (all, fall) = (Bounds.None, Fall(bounds, place, toSun, ground - Steps));
        for (var k = 0; k < 8; k++)
        {
            var corner = Vector3.Transform(bounds.Corner(k), place);
            all = all.With(corner).With(corner + fall);
        }
        return IsInSight(all, onScreen);
    }

    /// <summary>Some of a box may be seen: it does not lie behind the eye or beside the picture.</summary>
    public static bool IsInSight(Bounds bounds, Matrix4x4 onScreen) => PlaceOf(bounds, onScreen).IntersectsWith(Everywhere);

    /// <summary>Where a box is seen; nowhere, if all of it lies behind the eye.</summary>
    public static SKRect PlaceOf(Bounds bounds, Matrix4x4 onScreen)
    {
        const float Near = 0.05f;
        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        void See(Vector4 at)
        {
            var seen = new Vector2(at.X, -at.Y) / at.W * 0.5f + new Vector2(0.5f);
            (low, high) = (Vector2.Min(low, seen), Vector2.Max(high, seen));
        }
        Vector4 Corner(int k) => Vector4.Transform(new Vector4(bounds.Corner(k), 1), onScreen);
        for (var k = 0; k < 8; k++)
        {
            var at = Corner(k);
            if (at.W >= Near) See(at);
            else
                for (var side = 1; side < 8; side *= 2)     // edges that come out from behind the eye
                    if (Corner(k ^ side) is { W: > Near } ahead) See(Vector4.Lerp(at, ahead, (Near - at.W) / (ahead.W - at.W)));
        }
        return new(low.X, low.Y, high.X, high.Y);
    }
}
