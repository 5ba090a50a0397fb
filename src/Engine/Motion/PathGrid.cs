using System.Numerics;

namespace Engine;

/// <summary>
/// Where one can walk: a grid over the ground of a scene. It is scanned when the scene begins, and again whenever someone
/// asks, as things have come or gone. The one that was switched on last counts.
/// </summary>
public sealed class PathGrid : Behaviour
{
    /// <summary>Metres from west to east and from south to north.</summary>
    public Vector2 size = new(40);
    public float nodeSize = 0.5f;
    /// <summary>From the middle of its object; scripts may move either, then scan.</summary>
    public Vector3 center;
    /// <summary>The ground is looked for so far above and below the middle.</summary>
    public float reach = 20;
    /// <summary>What one walks on, and what stands in the way.</summary>
    public List<int> ground = [14, 16, 19], obstacles = [0, 11, 17, 31];
    /// <summary>The room that a walker needs, and the highest step that it takes.</summary>
    public float radius = 0.3f, height = 1.6f, step = 0.5f;

    public static PathGrid? Current { get; private set; }

    float[] _heights = [];                                  // of the ground; none where nobody can stand
    int _across, _deep;
    Vector3 _corner;

    protected override void Enabled() => Current = this;
    protected override void Disabled() { if (Current == this) Current = null; }
    protected override void FirstFrame() { if (_heights.Length == 0) Scan(); }

    /// <summary>Where its middle is in the world.</summary>
    public Vector3 middle { get => owner.worldPosition + center; set => center = value - owner.worldPosition; }

    /// <summary>Looks at everything anew.</summary>
    public void Scan()
    {
        Lay(middle);
        Scan(0, 0, _across - 1, _deep - 1);
    }

    void Lay(Vector3 middle)
    {
        (_across, _deep) = (Math.Max(1, (int)(size.X / nodeSize)), Math.Max(1, (int)(size.Y / nodeSize)));
        _corner = middle - new Vector3(_across - 1, 0, _deep - 1) * (nodeSize / 2);
        if (_heights.Length != _across * _deep) _heights = new float[_across * _deep];
    }

    // ---- ground that is known without a look

    /// <summary>Level ground with nothing on it yet, for whole quarters of a city: feeling them out point by point takes too long.</summary>
    public void Level(Vector3 middle)
    {
        Lay(middle);
        Array.Clear(_heights);
    }

    /// <summary>Something stands there: nobody walks where it says so.</summary>
    public void Close(Vector3 low, Vector3 high, Func<Vector3, bool> isTaken)
    {
        var (first, last) = ((low - _corner) / nodeSize, (high - _corner) / nodeSize);
        for (var z = Math.Max(0, (int)first.Z); z <= last.Z && z < _deep; z++)
            for (var x = Math.Max(0, (int)first.X); x <= last.X && x < _across; x++)
                if (isTaken(_corner + new Vector3(x, 0, z) * nodeSize)) _heights[z * _across + x] = float.NaN;
    }

    void Scan(int left, int near, int right, int far)
    {
        int solid = Mask(obstacles), floor = Mask(ground);
        var walker = new Extent();
        var half = MathF.Max(radius, (height - step) / 2);
        walker.Form(ColliderShape.Capsule, new(radius, half, radius), []);
        for (var z = near; z <= far; z++)
            for (var x = left; x <= right; x++)
            {
                var at = _corner + new Vector3(x, 0, z) * nodeSize;
                ref var found = ref _heights[z * _across + x];
                found = float.NaN;
                var down = new Ray(at + new Vector3(0, reach, 0), -Vector3.UnitY);
                if (!Physics.Raycast(down, out var hit, 2 * reach, floor, triggers: false)) continue;
                walker.Put(hit.point + new Vector3(0, step + half, 0), Quaternion.Identity);
                if (Physics.Current.IsFree(walker, solid)) found = hit.point.Y;
            }
    }

    static int Mask(List<int> layers)
    {
        var mask = 0;
        foreach (var layer in layers) mask |= 1 << layer;
        return mask;
    }

    // ---- questions

    Vector3 PlaceOf(int node) => new(_corner.X + node % _across * nodeSize, _heights[node], _corner.Z + node / _across * nodeSize);

    /// <summary>The nearest place where one can stand, if there is any.</summary>
    public bool Nearest(Vector3 point, out Vector3 place)
    {
        var node = NodeNear(point);
        place = node < 0 ? default : PlaceOf(node);
        return node >= 0;
    }

    /// <summary>Walks outwards in squares, and stops when none farther out can be nearer.</summary>
    int NodeNear(Vector3 point)
    {
        if (_heights.Length == 0) Scan();
        var x = Math.Clamp((int)MathF.Round((point.X - _corner.X) / nodeSize), 0, _across - 1);
        var z = Math.Clamp((int)MathF.Round((point.Z - _corner.Z) / nodeSize), 0, _deep - 1);
        var (best, least) = (-1, float.PositiveInfinity);
        for (var ring = 0; ring < Math.Max(_across, _deep); ring++)
        {
            if (best >= 0 && (ring - 1) * nodeSize > least) break;
            for (var dz = -ring; dz <= ring; dz++)
                for (var dx = -ring; dx <= ring; dx += Math.Abs(dz) == ring ? 1 : Math.Max(1, 2 * ring))
                {
                    if (!IsWalkable(x + dx, z + dz)) continue;
                    var node = (z + dz) * _across + x + dx;
                    if (Vector3.Distance(PlaceOf(node), point) is var apart && apart < least) (best, least) = (node, apart);
                }
        }
        return best;
    }

    bool IsWalkable(int x, int z) => x >= 0 && z >= 0 && x < _across && z < _deep && !float.IsNaN(_heights[z * _across + x]);

    // ---- the way

    readonly PriorityQueue<int, float> _open = new();
    int[] _from = [], _seen = [];
    float[] _cost = [];
    int _search;

    /// <summary>
    /// The corners of the shortest way, without its start. Where no way leads to the target, it ends at the nearest place
    /// that can be reached.
    /// </summary>
    public void FindPath(Vector3 start, Vector3 target, List<Vector3> corners)
    {
        corners.Clear();
        int from = NodeNear(start), to = NodeNear(target);
        if (from < 0 || to < 0) return;
        var last = Search(from, to);
        for (var node = last; node != from; node = _from[node]) corners.Add(PlaceOf(node));
        corners.Reverse();
        if (last == to && Flat(PlaceOf(to) - target) < nodeSize * nodeSize)         // the very point, not only its square
        {
            if (corners.Count > 0) corners[^1] = target with { Y = corners[^1].Y };
            else corners.Add(target with { Y = PlaceOf(to).Y });
        }
        Pull(start, corners);
    }

    static float Flat(Vector3 way) => way.X * way.X + way.Z * way.Z;

    int Search(int from, int to)
    {
        var size = _heights.Length;
        if (_cost.Length != size) (_from, _seen, _cost) = (new int[size], new int[size], new float[size]);
        _search++;
        _open.Clear();
        (_seen[from], _cost[from], _from[from]) = (_search, 0, from);
        _open.Enqueue(from, 0);
        var (nearest, least) = (from, float.PositiveInfinity);
        while (_open.TryDequeue(out var node, out _))
        {
            if (node == to) return to;
            int x = node % _across, z = node / _across;
            var rest = Guess(x, z, to);
            if (rest < least) (nearest, least) = (node, rest);
            for (var dz = -1; dz <= 1; dz++)
                for (var dx = -1; dx <= 1; dx++)
                {
                    if (dx == 0 && dz == 0 || !CanStep(x, z, dx, dz)) continue;
                    var next = node + dz * _across + dx;
                    var cost = _cost[node] + (dx != 0 && dz != 0 ? 1.4142f : 1);
                    if (_seen[next] == _search && _cost[next] <= cost) continue;
                    (_seen[next], _cost[next], _from[next]) = (_search, cost, node);
                    _open.Enqueue(next, cost + Guess(x + dx, z + dz, to));
                }
        }
        return nearest;
    }

    float Guess(int x, int z, int to)
    {
        int dx = Math.Abs(x - to % _across), dz = Math.Abs(z - to / _across);
        return Math.Max(dx, dz) + 0.4142f * Math.Min(dx, dz);
    }

    /// <summary>To a neighbour; between two corners there must be room on both sides.</summary>
    bool CanStep(int x, int z, int dx, int dz)
        => IsWalkable(x + dx, z + dz) && MathF.Abs(_heights[(z + dz) * _across + x + dx] - _heights[z * _across + x]) <= step
            && (dx == 0 || dz == 0 || IsWalkable(x + dx, z) && IsWalkable(x, z + dz));

    /// <summary>Leaves out every corner that one need not go round.</summary>
    void Pull(Vector3 start, List<Vector3> corners)
    {
        var (at, kept) = (start, 0);
        for (var i = 0; i < corners.Count; i++)
        {
            if (i + 1 < corners.Count && IsStraight(at, corners[i + 1])) continue;
            at = corners[kept++] = corners[i];
        }
        corners.RemoveRange(kept, corners.Count - kept);
    }

    bool IsStraight(Vector3 from, Vector3 to)
    {
        var steps = (int)MathF.Ceiling(MathF.Sqrt(Flat(to - from)) / (nodeSize * 0.4f));
        var before = float.NaN;
        for (var i = 0; i <= steps; i++)
        {
            var at = Vector3.Lerp(from, to, steps == 0 ? 1 : i / (float)steps);
            int x = (int)MathF.Round((at.X - _corner.X) / nodeSize), z = (int)MathF.Round((at.Z - _corner.Z) / nodeSize);
            if (!IsWalkable(x, z)) return false;
            var height = _heights[z * _across + x];
            if (MathF.Abs(height - before) > step) return false;
            before = height;
        }
        return true;
    }
}
