using System.Numerics;

namespace Engine;

/// <summary>Light and shade are found at the corners of triangles alone: where they change within one, it is halved.</summary>
/// <param name="excess">The length of an edge that is too long, else 0. Neighbours ask the same for the same edge, so no gap opens.</param>
/// <param name="keep">Takes what is fine enough.</param>
sealed class Halves(Func<Vector3, Vector3, float> excess, Action<Corner, Corner, Corner> keep)
{
    public void Add(Corner a, Corner b, Corner c)
    {
        float ab = excess(a.Place, b.Place), bc = excess(b.Place, c.Place), ca = excess(c.Place, a.Place);
        var longest = MathF.Max(ab, MathF.Max(bc, ca));
        if (longest <= 0) keep(a, b, c);
        else if (longest == ab) Halve(a, b, c);
        else if (longest == bc) Halve(b, c, a);
        else Halve(c, a, b);
    }

    void Halve(Corner a, Corner b, Corner opposite)
    {
        var middle = a with
        {
            Place = (a.Place + b.Place) / 2,
            Normal = Vector3.Normalize(a.Normal + b.Normal),
            Color = Solid.Mix(a.Color, b.Color, 0.5f),
            Shade = (a.Shade + b.Shade) / 2,
        };
        Add(a, middle, opposite);
        Add(middle, b, opposite);
    }

    /// <summary>A floor below a lamp: its light fades within metres.</summary>
    /// <param name="corners">Nobody else needs them any more.</param>
    public static Pieces<Corner> Below(List<(Vector3 Place, float Reach)> lamps, Pieces<Corner> corners)
    {
        const float Steps = 0.5f, Least = 1;                // of the way to the lamp; metres
        if (lamps.Count == 0) return corners;
        var lit = new Pieces<Corner>();
        var halves = new Halves(Excess, (a, b, c) => lit.AddRange([a, b, c]));
        for (var k = 0; k < corners.Count; k += 3) halves.Add(corners[k], corners[k + 1], corners[k + 2]);
        corners.Release();
        return lit;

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
