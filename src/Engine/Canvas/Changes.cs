using SkiaSharp;

namespace Engine;

/// <summary>How and where something was drawn the last time.</summary>
sealed class Footprint
{
    public ulong Fingerprint;
    public SKRect Place;
    /// <summary>It goes on beside the game.</summary>
    public bool IsWide;
    /// <summary>The look at a canvas in which it was last found.</summary>
    public int Round;
}

/// <summary>
/// Finds out where a canvas looks other than at the last look, so that only that is drawn anew. It goes through
/// the same objects as drawing does, and in the same order.
/// </summary>
sealed class Changes
{
    /// <summary>Soft edges reach over their shapes.</summary>
    const float Soft = 1.5f;

    static readonly SKRect Everywhere = new(-1e6f, -1e6f, 1e6f, 1e6f);

    List<Footprint> _found = [], _before = [];
    Footprint? _last;
    readonly List<SKRect> _changed = [];
    static int _rounds;
    int _round, _lastRound;
    SKRect _canvas;

    /// <summary>The last frame in which something had changed.</summary>
    public int foundIn { get; private set; }

    /// <summary>What changed goes on beside the game.</summary>
    public bool isWide { get; private set; }

    /// <summary>Where anything was found at the last look: badges and shadows reach over the edges of their canvas.</summary>
    public SKRect reach { get; private set; }

    /// <summary>A cover that comes or goes over all the rest, how much of it is seen, and the way from there to the pixels.</summary>
    public (SceneObject? Thing, float Strength, SKMatrix Way) cover { get; private set; }

    /// <summary>So many of the places that were found last look other by themselves; in the others, only the cover is paler or darker.</summary>
    public int drawn { get; private set; }

    /// <summary>The places that have changed, in pixels from the upper left corner.</summary>
    public List<SKRect> Find(Canvas canvas)
    {
        var last = cover;
        cover = (canvas.FindCover(), 0, default);
        (_found, _before) = (_before, _found);
        _found.Clear();
        _changed.Clear();
        (_last, isWide) = (null, false);
        (_lastRound, _round) = (_round, ++_rounds);
        _canvas = new(0, 0, canvas.pixels.X, canvas.pixels.Y);
        Look(canvas.owner, default, SKMatrix.CreateScale(canvas.pixelsPerUnit, canvas.pixelsPerUnit), Everywhere);
        foreach (var gone in _before)
            if (gone.Round != _round) Mark(gone);
        drawn = _changed.Count;
        if (cover.Thing != last.Thing || cover.Strength != last.Strength)
        {
            isWide = true;
            _changed.Add(_canvas);
        }
        if (_changed.Count == 0) return _changed;
        foundIn = Host.Current.frame;
        reach = SKRect.Empty;
        foreach (var one in _found) reach = Joined(reach, one.Place);
        return _changed;
    }

    /// <param name="around">What all that lies in it has in common.</param>
    /// <param name="way">From the object to the pixels.</param>
    /// <param name="seen">What masks leave free, in pixels.</param>
    void Look(SceneObject thing, Fingerprint around, SKMatrix way, SKRect seen)
    {
        var rect = thing.rect!;
        var strength = Canvas.StrengthOf(thing, out var mask);
        if (strength <= 0) return;
        if (thing == cover.Thing) (cover, strength) = ((thing, strength, way), 1);
        around.Add(strength);
        if (mask is not { showGraphic: false })
            foreach (var behaviour in thing.behaviours)
                if (behaviour is Graphic { isOn: true } graphic) Find(graphic, around, way, seen);
        if (mask is not null)
        {
            around.Add(mask.radius);
            seen = Shared(seen, way.MapRect(new(0, 0, rect.width, rect.height)));
            around.Add(seen);
        }
        foreach (var child in thing.children)
        {
            if (!child.isActive || child.rect is not { } place || child.behaviours.Count + child.children.Count == 0) continue;
            Look(child, around, way.PreConcat(place.WayIn(rect)), seen);
        }
        if (mask is ScrollView { isBarSeen: true } view) Find(view, around, way, seen);
    }

    void Find(Graphic graphic, Fingerprint print, SKMatrix way, SKRect seen)
    {
        var rect = graphic.rect;
        graphic.Describe(ref print);
        var isWide = graphic is Image image && (image.wide || image.isSolid && IsPage(way.MapRect(new(0, 0, rect.width, rect.height))));
        Find(graphic.footprint, print, way, graphic.Reach(rect.width, rect.height), seen, isWide);
    }

    /// <summary>It also hides what a broad page below shows beside the game.</summary>
    bool IsPage(SKRect place)
    {
        place.Inflate(Soft, Soft);
        return place.Contains(_canvas);
    }

    void Find(ScrollView view, Fingerprint print, SKMatrix way, SKRect seen)
    {
        view.DescribeBar(ref print);
        Find(view.footprint, print, way, new(0, 0, view.rect.width, view.rect.height), seen, isWide: false);
    }

    void Find(Footprint footprint, Fingerprint print, SKMatrix way, SKRect reach, SKRect seen, bool isWide)
    {
        print.Add(way);
        print.Add(reach);
        print.AddWhich(_last);                              // whoever comes to lie over something else changes both
        _last = footprint;
        _found.Add(footprint);
        var isKnown = _lastRound > 0 && footprint.Round == _lastRound;
        footprint.Round = _round;
        if (isKnown && footprint.Fingerprint == print.sum) return;
        if (isKnown) Mark(footprint);
        reach.Inflate(Soft, Soft);
        (footprint.Fingerprint, footprint.Place, footprint.IsWide) = (print.sum, Shared(seen, way.MapRect(reach)), isWide);
        Mark(footprint);
    }

    void Mark(Footprint footprint)
    {
        if (footprint.Place.IsEmpty) return;
        isWide |= footprint.IsWide;
        _changed.Add(footprint.Place);
    }

    public static SKRect Joined(SKRect a, SKRect b) => a.IsEmpty ? b : b.IsEmpty ? a : SKRect.Union(a, b);
    static SKRect Shared(SKRect a, SKRect b) => a.IntersectsWith(b) ? SKRect.Intersect(a, b) : SKRect.Empty;
}
