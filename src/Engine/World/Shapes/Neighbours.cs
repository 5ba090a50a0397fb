using System.Numerics;

namespace Engine;

/// <summary>Cuts large scenery into parts: whoever stands in the middle of it sees only some of them.</summary>
static class Neighbours
{
    const int Few = 200, Most = 800;                        // triangles
    /// <summary>Of all their room. What is left free there belongs to nobody.</summary>
    const float Apart = 0.2f;

    /// <summary>Along one axis.</summary>
    /// <param name="Gap">The widest one between two of them.</param>
    /// <param name="Before">So many stand before it.</param>
    readonly record struct Row(int[] Triangles, float Length, float Gap, int Before)
    {
        public static Row Of(int[] triangles, Func<int, float> placeOf)
        {
            var (places, order) = (triangles.Select(placeOf).ToArray(), triangles.ToArray());
            Array.Sort(places, order);
            var (gap, before) = (0f, 0);
            for (var k = 1; k < places.Length; k++)
                if (places[k] - places[k - 1] > gap) (gap, before) = (places[k] - places[k - 1], k);
            return new(order, places[^1] - places[0], gap, before);
        }
    }

    /// <param name="triangles">Their numbers, in order. Within a part they keep it.</param>
    /// <param name="placeOf">Where one of them is.</param>
    public static IEnumerable<int[]> Of(int[] triangles, Func<int, Vector3> placeOf)
    {
        if (triangles.Length < Few) return [triangles];
        var (x, z) = (Row.Of(triangles, k => placeOf(k).X), Row.Of(triangles, k => placeOf(k).Z));
        var longer = x.Length > z.Length ? x : z;
        var wider = x.Gap > z.Gap ? x : z;
        if (wider.Gap > Apart * longer.Length) return Split(wider, wider.Before);
        return triangles.Length <= Most ? [triangles] : Split(longer, triangles.Length / 2);

        IEnumerable<int[]> Split(Row row, int at)
        {
            int[] near = row.Triangles[..at], far = row.Triangles[at..];
            Array.Sort(near);
            Array.Sort(far);
            return Of(near, placeOf).Concat(Of(far, placeOf));
        }
    }
}
