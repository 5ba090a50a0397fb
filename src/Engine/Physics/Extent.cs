using System.Numerics;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Engine;

/// <summary>
/// A box, ball, capsule or the triangles of a model, with its place in the world: what rays, sweeps and triggers are
/// measured against. Its middle is the middle of its box.
/// </summary>
sealed class Extent
{
    ColliderShape _kind;
    Vector3[] _corners = [];                                // of triangles; cross(b - a, c - a) points outwards
    float _radius, _tip;                                    // of a capsule: from the middle to the middle of a round end

    /// <summary>From its middle to the sides of its box, before it is turned.</summary>
    public Vector3 half { get; private set; }
    public Vector3 place { get; private set; }
    public Quaternion turn { get; private set; }
    /// <summary>The upright box around it.</summary>
    public JBoundingBox box { get; private set; }

    public static Extent Ball(Vector3 middle, float radius)
    {
        var ball = new Extent();
        ball.Form(ColliderShape.Ball, new(radius), []);
        ball.Put(middle, Quaternion.Identity);
        return ball;
    }

    public static Extent Box(Vector3 middle, Vector3 half, Quaternion turn)
    {
        var box = new Extent();
        box.Form(ColliderShape.Box, half, []);
        box.Put(middle, turn);
        return box;
    }

    public void Form(ColliderShape kind, Vector3 half, Vector3[] corners)
    {
        (_kind, _corners) = (kind, corners);
        half = Vector3.Max(half, new(0.001f));              // something flat or squeezed away still has two sides
        _radius = kind == ColliderShape.Ball ? MathF.Max(half.X, MathF.Max(half.Y, half.Z)) : MathF.Max(half.X, half.Z);
        _tip = MathF.Max(0, half.Y - _radius);
        this.half = kind switch
        {
            ColliderShape.Ball => new(_radius),
            ColliderShape.Capsule => new(_radius, _tip + _radius, _radius),
            _ => half,
        };
    }

    /// <summary>Scripts send things to infinity at times, and the simulation knows no such place.</summary>
    public static bool IsSomewhere(Vector3 place) => place.LengthSquared() < 1e12f;

    public void Put(Vector3 middle, Quaternion turned)
    {
        if (!IsSomewhere(middle)) return;                   // it stays where it was
        (place, turn) = (middle, turned);
        var m = Matrix4x4.CreateFromQuaternion(turned);
        var reach = _kind == ColliderShape.Ball ? half : new Vector3(
            MathF.Abs(m.M11) * half.X + MathF.Abs(m.M21) * half.Y + MathF.Abs(m.M31) * half.Z,
            MathF.Abs(m.M12) * half.X + MathF.Abs(m.M22) * half.Y + MathF.Abs(m.M32) * half.Z,
            MathF.Abs(m.M13) * half.X + MathF.Abs(m.M23) * half.Y + MathF.Abs(m.M33) * half.Z);
        box = new(middle - reach, middle + reach);
    }

    // ---- convex parts: the whole of it, or one of its triangles

    const int Whole = -1;

    bool isMesh => _corners.Length > 0;

    readonly struct Part(Extent of, int triangle) : ISupportMappable
    {
        public void SupportMap(in JVector direction, out JVector result) => result = of.Farthest(direction, triangle);
        public void GetCenter(out JVector point)
            => point = triangle == Whole ? JVector.Zero : (JVector)of.MiddleOf(triangle);
    }

    Vector3 MiddleOf(int triangle) => (_corners[triangle] + _corners[triangle + 1] + _corners[triangle + 2]) / 3;

    Vector3 Farthest(Vector3 direction, int triangle)
    {
        if (isMesh)
        {
            var (from, to) = triangle == Whole ? (0, _corners.Length) : (triangle, triangle + 3);
            var (best, most) = (_corners[from], float.NegativeInfinity);
            for (var i = from; i < to; i++)
                if (Vector3.Dot(_corners[i], direction) is var reach && reach > most) (best, most) = (_corners[i], reach);
            return best;
        }
        if (_kind == ColliderShape.Box) return Vector3.CopySign(half, direction);
        var round = direction.LengthSquared() > 1e-12f ? Vector3.Normalize(direction) * _radius : new(0, _radius, 0);
        return _kind == ColliderShape.Ball ? round : round with { Y = round.Y + (direction.Y >= 0 ? _tip : -_tip) };
    }

    /// <summary>Whether a triangle comes near a box of the world at all.</summary>
    bool IsNear(int triangle, in JBoundingBox other)
    {
        Vector3 a = ToWorld(_corners[triangle]), b = ToWorld(_corners[triangle + 1]), c = ToWorld(_corners[triangle + 2]);
        return !JBoundingBox.Disjoint(new(Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c))), other);
    }

    Vector3 ToWorld(Vector3 point) => Vector3.Transform(point, turn) + place;

    // ---- questions

    public bool Overlaps(Extent other)
    {
        if (JBoundingBox.Disjoint(box, other.box)) return false;
        if (other.isMesh && !isMesh) return other.Overlaps(this);
        if (!isMesh) return Overlaps(Whole, other);
        for (var i = 0; i < _corners.Length; i += 3)
            if (IsNear(i, other.box) && Overlaps(i, other)) return true;
        return false;
    }

    bool Overlaps(int triangle, Extent other)
        => NarrowPhase.Overlap(new Part(this, triangle), new Part(other, Whole), turn, other.turn, place, other.place);

    /// <summary>Where a ray comes in from outside. One that starts within meets nothing.</summary>
    public bool Meets(Ray ray, out float distance, out Vector3 normal)
    {
        if (isMesh) return MeetsTriangle(ray, out distance, out normal);
        if (_kind == ColliderShape.Box) return MeetsBox(ray, out distance, out normal);
        var isHit = NarrowPhase.RayCast(new Part(this, Whole), turn, place, ray.origin, ray.direction, out distance, out var face);
        normal = face;
        return isHit && distance > 0;
    }

    /// <summary>By far the most colliders are boxes, so they have a way of their own.</summary>
    bool MeetsBox(Ray ray, out float distance, out Vector3 normal)
    {
        var back = Quaternion.Conjugate(turn);
        Vector3 origin = Vector3.Transform(ray.origin - place, back), way = Vector3.Transform(ray.direction, back);
        way = Vector3.CopySign(Vector3.Max(Vector3.Abs(way), new(1e-9f)), way);
        Vector3 a = (-half - origin) / way, b = (half - origin) / way, into = Vector3.Min(a, b), outOf = Vector3.Max(a, b);
        distance = MathF.Max(into.X, MathF.Max(into.Y, into.Z));
        normal = default;
        if (distance <= 0 || distance > MathF.Min(outOf.X, MathF.Min(outOf.Y, outOf.Z))) return false;
        var side = into.X == distance ? new Vector3(-MathF.Sign(way.X), 0, 0)
            : into.Y == distance ? new(0, -MathF.Sign(way.Y), 0)
            : new(0, 0, -MathF.Sign(way.Z));
        normal = Vector3.Transform(side, turn);
        return true;
    }

    bool MeetsTriangle(Ray ray, out float distance, out Vector3 normal)
    {
        (distance, normal) = (float.PositiveInfinity, default);
        var back = Quaternion.Conjugate(turn);
        Vector3 origin = Vector3.Transform(ray.origin - place, back), way = Vector3.Transform(ray.direction, back);
        for (var i = 0; i < _corners.Length; i += 3)
        {
            Vector3 a = _corners[i], ab = _corners[i + 1] - a, ac = _corners[i + 2] - a, face = Vector3.Cross(ab, ac);
            var against = -Vector3.Dot(way, face);
            if (against <= 0) continue;                     // seen from behind
            var from = origin - a;
            var along = Vector3.Dot(from, face) / against;
            if (along < 0 || along >= distance) continue;
            var across = Vector3.Cross(from, way);
            float u = Vector3.Dot(ac, across) / against, v = -Vector3.Dot(ab, across) / against;
            if (u < 0 || v < 0 || u + v > 1) continue;
            (distance, normal) = (along, face);
        }
        if (normal == default) return false;
        normal = Vector3.Normalize(Vector3.Transform(normal, turn));
        return true;
    }

    /// <summary>Where another one that moves along a way first touches it. They must not overlap at the start.</summary>
    public bool Stops(Extent other, Vector3 way, in JBoundingBox swept, out float distance, out Vector3 point, out Vector3 normal)
    {
        (distance, point, normal) = (float.PositiveInfinity, default, default);
        for (var i = isMesh ? 0 : Whole; i < _corners.Length; i += 3)
        {
            if (isMesh && !IsNear(i, swept)) continue;
            var touches = NarrowPhase.Sweep(new Part(other, Whole), new Part(this, i), other.turn, turn, other.place, place, way,
                JVector.Zero, out _, out var at, out var face, out var time);
            if (touches && time < distance) (distance, point, normal) = (time, at, -(Vector3)face);
        }
        return distance < float.PositiveInfinity;
    }

    /// <summary>Its point that is nearest to another; the point itself when it lies inside.</summary>
    public Vector3 Nearest(Vector3 to)
    {
        var (nearest, least) = (to, float.PositiveInfinity);
        for (var i = isMesh ? 0 : Whole; i < _corners.Length; i += 3)
        {
            var isApart = NarrowPhase.Distance(SupportPrimitives.CreatePoint(), new Part(this, i), JQuaternion.Identity, turn, to, place,
                out _, out var own, out _, out var distance);
            if (!isApart) return to;
            if (distance < least) (nearest, least) = (own, distance);
        }
        return nearest;
    }

    // ---- weight

    /// <summary>What the simulation lets collide, around its own middle. What falls must be one piece: a model counts with its hull.</summary>
    public IEnumerable<RigidBodyShape> Solids(bool falls) => _kind switch
    {
        ColliderShape.Ball => [new SphereShape(_radius)],
        ColliderShape.Capsule => [new CapsuleShape(_radius, MathF.Max(0.001f, _tip * 2))],
        ColliderShape.Mesh when isMesh && falls => [new PointCloudShape(Hull())],
        ColliderShape.Mesh when isMesh => TriangleShape.CreateAllShapes(Surface()),
        _ => [new BoxShape(half * 2)],
    };

    /// <summary>The outermost corners, seen from all around: enough for anything to lie and roll on.</summary>
    JVector[] Hull()
    {
        const int looks = 120;
        var found = new HashSet<Vector3>();
        for (var i = 0; i < looks; i++)
        {
            var up = 1 - (i + 0.5f) * 2 / looks;
            var (sin, cos) = MathF.SinCos(i * 2.399963f);   // the golden angle spreads them evenly
            found.Add(Farthest(new Vector3(cos, 0, sin) * MathF.Sqrt(1 - up * up) + new Vector3(0, up, 0), Whole));
        }
        return [.. found.Select(corner => (JVector)corner)];
    }

    /// <summary>Triangles that know their neighbours, so that nothing stumbles over the seams.</summary>
    TriangleMesh Surface()
    {
        var known = new Dictionary<Vector3, int>();
        var indices = new int[_corners.Length];
        for (var i = 0; i < _corners.Length; i++)
            if (!known.TryGetValue(_corners[i], out indices[i])) known[_corners[i]] = indices[i] = known.Count;
        return TriangleMesh.Create((Vector3[])[.. known.Keys], indices, ignoreDegenerated: true);
    }
}
