using SkiaSharp;

namespace Engine;

/// <summary>What is to be drawn anew of a picture. No part lies over another.</summary>
sealed class Patches : List<SKRectI>
{
    /// <summary>Joins a place with all those that it touches, or that are cheaper to draw together.</summary>
    public void Add(SKRect place, SKSizeI picture)
    {
        const float Start = 0.03f;                          // what it costs to begin with one more part, as a share of the picture
        var part = SKRectI.Intersect(new(0, 0, picture.Width, picture.Height), SKRectI.Ceiling(place, outwards: true));
        if (part.IsEmpty) return;
        for (var k = 0; k < Count; k++)
        {
            var both = SKRectI.Union(this[k], part);
            if (!this[k].IntersectsWith(part) && Area(both) > Area(this[k]) + Area(part) + Start * picture.Width * picture.Height) continue;
            part = both;
            RemoveAt(k);
            k = -1;                                         // larger now, it may reach others
        }
        Add(part);
    }

    static float Area(SKRectI part) => part.Width * (float)part.Height;

    /// <summary>Pixels in all.</summary>
    public float area
    {
        get
        {
            var all = 0f;
            foreach (var part in this) all += Area(part);
            return all;
        }
    }
}
