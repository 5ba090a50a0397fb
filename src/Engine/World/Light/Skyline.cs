using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Stands upright and solid on the ground: nobody sees what lies behind it.</summary>
/// <param name="Top">Up to here its outline reaches.</param>
/// <param name="House">As its corners know it, see <see cref="Draft.house"/>.</param>
readonly record struct Block(IReadOnlyList<Vector2> Outline, float Top, (Vector2 Middle, float Height) House);

/// <summary>
/// How high houses rise around an eye, in each direction and up to some distances. Who stands in a street sees little of the town
/// that lies ahead, and what the nearest houses hide need not be drawn.
/// </summary>
sealed class Skyline
{
    const int Ways = 720;                                   // directions
    const float Highest = 30;                               // metres: from further above, houses hide next to nothing

    /// <summary>What stands within so many metres hides what is further away.</summary>
    static readonly float[] _rings = [10, 15, 22, 32, 45, 65, 90, 130, 180, 250];

    /// <summary>For each of them and each direction, how steeply one looks over the houses.</summary>
    readonly float[] _rises = new float[_rings.Length * Ways];
    static readonly Vector2[] _ways = [.. Enumerable.Range(0, Ways).Select(k => WayOf(k))];
    readonly float[] _edge = new float[Ways];
    Vector3 _eye;
    bool _hides;

    static Vector2 WayOf(float number) => new(MathF.Cos(number * MathF.Tau / Ways), MathF.Sin(number * MathF.Tau / Ways));
    static float NumberOf(Vector2 way) => MathF.Atan2(way.Y, way.X) * Ways / MathF.Tau;

    /// <summary>Looks around from somewhere else.</summary>
    /// <param name="ground">How high that is.</param>
    public void Look(Eye eye, List<Sight.Seen> models, float ground)
    {
        (_eye, _hides) = (eye.Place.Translation, false);
        if (_eye.Y > ground + Highest) return;
        var line = new SightLine(eye.Subject ?? _eye, _eye);
        foreach (ref readonly var model in CollectionsMarshal.AsSpan(models))
        {
            if (!model.IsInView || model.Meshes.blocks.Count == 0 || model.Finish.isClear) continue;
            if (!_hides) Array.Fill(_rises, float.NegativeInfinity);
            _hides = true;
            foreach (var block in model.Meshes.blocks) Add(block, model.Place.Translation, eye.Near * 2, line);
        }
        for (var k = Ways; _hides && k < _rises.Length; k++) _rises[k] = MathF.Max(_rises[k], _rises[k - Ways]);
    }

    /// <param name="near">What is nearer than that may be cut open.</param>
    void Add(Block block, Vector3 place, float near, SightLine line)
    {
        const float Margin = 0.5f;                          // metres
        var (outline, corner) = (block.Outline, new Vector2(place.X, place.Z));
        var eye = new Vector2(_eye.X, _eye.Z) - corner;
        var far = 0f;
        for (var k = 0; k < outline.Count; k++) far = MathF.Max(far, Vector2.DistanceSquared(outline[k], eye));
        var ring = RingAround(MathF.Sqrt(far));
        if (ring == _rings.Length || Border.Contains(outline, eye) || Border.Passes(outline, eye, near)) return;
        if (line.strength > 0 && line.Sunk(block.House.Middle + corner, block.House.Height) > 0) return;

        var top = place.Y + block.Top - Margin - _eye.Y;
        var middle = NumberOf(block.House.Middle - eye);
        var (first, last) = (float.MaxValue, float.MinValue);
        for (var k = 0; k < outline.Count; k++)
        {
            var at = middle + Turn(NumberOf(outline[k] - eye) - middle);
            (first, last) = (MathF.Min(first, at), MathF.Max(last, at));
        }
        int from = (int)MathF.Ceiling(first), to = (int)MathF.Floor(last);
        if (to <= from || to - from >= Ways / 2) return;
        var edge = _edge.AsSpan(0, to - from + 1);
        edge.Fill(float.NegativeInfinity);
        for (int k = 0, before = outline.Count - 1; k < outline.Count; before = k++)
        {
            Vector2 a = outline[before] - eye, way = outline[k] - outline[before];
            float one = middle + Turn(NumberOf(a) - middle), other = middle + Turn(NumberOf(a + way) - middle);
            int begin = Math.Max(from, (int)MathF.Ceiling(MathF.Min(one, other))), end = Math.Min(to, (int)MathF.Floor(MathF.Max(one, other)));
            for (var at = begin; at <= end; at++)
            {
                var distance = Border.Cross(a, way) / Border.Cross(_ways[Whole(at)], way);
                if (distance > 0) edge[at - from] = MathF.Max(edge[at - from], top / distance);
            }
        }
        for (var at = from; at < to; at++)
        {
            ref var rise = ref _rises[ring * Ways + Whole(at)];
            rise = MathF.Max(rise, MathF.Min(edge[at - from], edge[at - from + 1]));
        }
    }

    /// <summary>The first that holds all within a distance.</summary>
    static int RingAround(float distance)
    {
        var ring = 0;
        while (ring < _rings.Length && _rings[ring] < distance) ring++;
        return ring;
    }

    static int Whole(int way) => (way % Ways + Ways) % Ways;

    /// <summary>The shorter way round.</summary>
    static float Turn(float ways) => ways - MathF.Round(ways / Ways) * Ways;

    /// <summary>Whether nothing of a box can be seen.</summary>
    public bool Hides(Bounds bounds, Matrix4x4 place)
    {
        if (!_hides) return false;
        var box = Bounds.None;
        for (var k = 0; k < 8; k++) box = box.With(Vector3.Transform(bounds.Corner(k), place));
        Vector2 eye = new(_eye.X, _eye.Z), low = new Vector2(box.Low.X, box.Low.Z) - eye, high = new Vector2(box.High.X, box.High.Z) - eye;
        var nearest = Vector2.Clamp(default, low, high).Length();
        var ring = RingAround(nearest) - 1;
        if (ring < 0) return false;
        var furthest = Vector2.Max(Vector2.Abs(low), Vector2.Abs(high)).Length();
        var top = box.High.Y - _eye.Y;
        var rise = top / (top > 0 ? nearest : furthest);
        var middle = NumberOf((low + high) / 2);
        var (first, last) = (0f, 0f);
        foreach (var corner in (ReadOnlySpan<Vector2>)[low, high, new(low.X, high.Y), new(high.X, low.Y)])
        {
            var at = Turn(NumberOf(corner) - middle);
            (first, last) = (MathF.Min(first, at), MathF.Max(last, at));
        }
        for (var at = (int)MathF.Floor(middle + first); at <= middle + last; at++)
            if (_rises[ring * Ways + Whole(at)] < rise) return false;
        return true;
    }
}
