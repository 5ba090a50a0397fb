using System.Numerics;

namespace Engine;

/// <summary>Cuts large scenery into parts: whoever stands in the middle of it sees only some of them.</summary>
static class Neighbours
{
    const int Most = 800;                                   // triangles

    /// <param name="triangles">The first corner of each. Within a part they keep their order.</param>
    public static IEnumerable<int[]> Of(IEnumerable<int> triangles, Pieces<Corner> corners) => Cut([.. triangles], corners);

    static IEnumerable<int[]> Cut(int[] triangles, Pieces<Corner> corners)
    {
        if (triangles.Length <= Most) return [triangles];
        var bounds = Bounds.None;
        foreach (var k in triangles) bounds = bounds.With(corners[k].Place);
        var axis = bounds.size.X > bounds.size.Z ? 0 : 2;
        var order = triangles.Select(k => corners[k].Place[axis]).ToArray();
        Array.Sort(order, triangles);
        int[] near = triangles[..(triangles.Length / 2)], far = triangles[(triangles.Length / 2)..];
        Array.Sort(near);
        Array.Sort(far);
        return Cut(near, corners).Concat(Cut(far, corners));
    }
}
