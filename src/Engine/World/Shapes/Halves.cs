using System.Numerics;

namespace Engine;

/// <summary>Light and shade are found at the corners of triangles alone: where they change within one, it is halved.</summary>
static class Halves
{
    /// <param name="excess">The length of an edge that is too long, else 0. Neighbours ask the same for the same edge, so no gap opens.</param>
    public static void Of(Corner a, Corner b, Corner c, Func<Vector3, Vector3, float> excess, Action<Corner, Corner, Corner> add)
    {
        float ab = excess(a.Place, b.Place), bc = excess(b.Place, c.Place), ca = excess(c.Place, a.Place);
        var longest = MathF.Max(ab, MathF.Max(bc, ca));
        if (longest <= 0) add(a, b, c);
        else if (longest == ab) Halve(a, b, c);
        else if (longest == bc) Halve(b, c, a);
        else Halve(c, a, b);

        void Halve(Corner one, Corner other, Corner opposite)
        {
            var middle = one with
            {
                Place = (one.Place + other.Place) / 2,
                Normal = Vector3.Normalize(one.Normal + other.Normal),
                Color = Solid.Mix(one.Color, other.Color, 0.5f),
                Shade = (one.Shade + other.Shade) / 2,
            };
            Of(one, middle, opposite, excess, add);
            Of(middle, other, opposite, excess, add);
        }
    }

    /// <summary>A floor below a lamp: its light fades within metres.</summary>
    /// <param name="corners">Nobody else needs them any more.</param>
    public static Pieces<Corner> Below(List<(Vector3 Place, float Reach)> lamps, Pieces<Corner> corners)
    {
        const float Steps = 0.5f, Least = 1;                // of the way to the lamp; metres
        if (lamps.Count == 0) return corners;
        var halved = new Pieces<Corner>();
        for (var k = 0; k < corners.Count; k += 3) Of(corners[k], corners[k + 1], corners[k + 2], Excess, (a, b, c) => halved.AddRange([a, b, c]));
        corners.Release();
        return halved;

        float Excess(Vector3 a, Vector3 b)
        {
            var length = Vector3.Distance(a, b);
            if (length < Least) return 0;
            foreach (var (place, reach) in lamps)
                if (Vector3.Distance((a + b) / 2, place) - length / 2 is var far && far < reach && length > MathF.Max(Least, far * Steps)) return length;
            return 0;
        }
    }
}
