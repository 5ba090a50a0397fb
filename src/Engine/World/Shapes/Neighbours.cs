using System.Numerics;

namespace Engine;

/// <summary>Cuts large scenery into parts: whoever stands in the middle of it sees only some of them.</summary>
static class Neighbours
{
    const int Most = 800;                                   // triangles

    /// <param name="triangles">Their numbers, in order. Within a part they keep it.</param>
    /// <param name="placeOf">Where one of them is.</param>
    public static IEnumerable<int[]> Of(int[] triangles, Func<int, Vector3> placeOf)
    {
        if (triangles.Length <= Most) return [triangles];
        var bounds = Bounds.None;
        foreach (var k in triangles) bounds = bounds.With(placeOf(k));
        var axis = bounds.size.X > bounds.size.Z ? 0 : 2;
        var order = triangles.Select(k => placeOf(k)[axis]).ToArray();
        Array.Sort(order, triangles);
        int[] near = triangles[..(triangles.Length / 2)], far = triangles[(triangles.Length / 2)..];
        Array.Sort(near);
        Array.Sort(far);
        return Of(near, placeOf).Concat(Of(far, placeOf));
    }
}
