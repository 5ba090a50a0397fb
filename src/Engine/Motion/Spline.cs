using System.Numerics;

namespace Engine;

public enum Curve { Smooth, Straight }

/// <summary>What lies beyond the end of a path: its start again, the way back, or nothing.</summary>
public enum PathEnd { Stop, Loop, Reverse }

/// <summary>A path through points of its object's own space. Distances along it, places and turns are those of the world.</summary>
public sealed class Spline : Behaviour
{
    /// <summary>Pieces between two points of a smooth path.</summary>
    public int sampleRate = 10;

    List<Vector3> _points = [];
    Curve _curve;
    bool _closed;
    Vector3 _scale;
    readonly List<Vector3> _samples = [];
    readonly List<float> _distances = [];                   // from the start to each sample, in metres of the world

    [Field] public List<Vector3> points { get => _points; set { _points = value ?? []; Change(); } }
    [Field] public Curve curve { get => _curve; set { _curve = value; Change(); } }
    /// <summary>Runs on from the last point to the first.</summary>
    [Field] public bool closed { get => _closed; set { _closed = value; Change(); } }

    /// <summary>The path runs elsewhere now. Those who follow it look where they are.</summary>
    public event Action? Changed;

    /// <summary>After points of the list were changed.</summary>
    public void Change()
    {
        _samples.Clear();
        Changed?.Invoke();
    }

    public float length { get { Sample(); return _distances.Count > 0 ? _distances[^1] : 0; } }

    public Vector3 PointAt(float distance, PathEnd end = PathEnd.Stop) => owner.TransformPoint(Local(Fold(distance, end), out _));

    /// <summary>Looks along the path, upright.</summary>
    public Quaternion RotationAt(float distance, PathEnd end = PathEnd.Stop)
    {
        _ = Local(Fold(distance, end), out var way);
        return SceneObject.Towards(Vector3.TransformNormal(way, owner.world));
    }

    /// <summary>A place by its share of the whole length, from 0 to 1.</summary>
    public Vector3 PointAtPercent(float percent) => PointAt(percent * length);

    /// <summary>How far along the path its point lies that is nearest to another.</summary>
    public float ClosestDistance(Vector3 point)
    {
        Sample();
        var (best, least) = (0f, float.PositiveInfinity);
        for (var i = 1; i < _samples.Count; i++)
        {
            Vector3 a = owner.TransformPoint(_samples[i - 1]), way = owner.TransformPoint(_samples[i]) - a;
            var t = way.LengthSquared() > 0 ? Math.Clamp(Vector3.Dot(point - a, way) / way.LengthSquared(), 0, 1) : 0;
            if (Vector3.DistanceSquared(a + way * t, point) is var apart && apart < least)
                (best, least) = (float.Lerp(_distances[i - 1], _distances[i], t), apart);
        }
        return best;
    }

    /// <summary>The place on the path for any distance, also one beyond its ends.</summary>
    public float Fold(float distance, PathEnd end)
    {
        var all = length;
        if (all <= 0) return 0;
        if (end == PathEnd.Stop) return Math.Clamp(distance, 0, all);
        var round = MathF.Floor(distance / all);
        var within = distance - round * all;
        return end == PathEnd.Reverse && round % 2 != 0 ? all - within : within;
    }

    Vector3 Local(float distance, out Vector3 way)
    {
        way = Vector3.UnitZ;
        if (_samples.Count < 2) return _samples.Count > 0 ? _samples[0] : default;
        var i = _distances.BinarySearch(distance);
        i = Math.Clamp(i < 0 ? ~i : i, 1, _samples.Count - 1);
        var piece = _distances[i] - _distances[i - 1];
        way = _samples[i] - _samples[i - 1];
        return _samples[i - 1] + way * (piece > 0 ? (distance - _distances[i - 1]) / piece : 0);
    }

    void Sample()
    {
        if (_samples.Count > 0 && _scale == owner.worldScale) return;
        _scale = owner.worldScale;
        _samples.Clear();
        _distances.Clear();
        if (_points.Count == 0) return;
        var pieces = _curve == Curve.Straight ? 1 : Math.Max(1, sampleRate);
        for (var i = 0; i < (_closed ? _points.Count : _points.Count - 1); i++)
            for (var k = 0; k < pieces; k++) _samples.Add(Between(i, k / (float)pieces));
        _samples.Add(_closed ? _points[0] : _points[^1]);
        var passed = 0f;
        for (var i = 0; i < _samples.Count; i++)
            _distances.Add(i == 0 ? 0 : passed += Vector3.TransformNormal(_samples[i] - _samples[i - 1], owner.world).Length());
    }

    /// <summary>Through the points without loops or swings, however unevenly they lie.</summary>
    Vector3 Between(int i, float t)
    {
        Vector3 b = At(i), c = At(i + 1);
        if (t == 0) return b;
        Vector3 a = At(i - 1), d = At(i + 2);
        if (a == b) a = b + (b - c);
        if (d == c) d = c + (c - b);
        float tb = Knot(a, b), tc = tb + Knot(b, c), td = tc + Knot(c, d), at = float.Lerp(tb, tc, t);
        Vector3 ab = Mix(a, b, 0, tb), bc = Mix(b, c, tb, tc), cd = Mix(c, d, tc, td);
        return Mix(Mix(ab, bc, 0, tc), Mix(bc, cd, tb, td), tb, tc);

        Vector3 Mix(Vector3 from, Vector3 to, float start, float end) => Vector3.Lerp(from, to, (at - start) / (end - start));
        static float Knot(Vector3 from, Vector3 to) => MathF.Max(1e-4f, MathF.Sqrt(Vector3.Distance(from, to)));
    }

    Vector3 At(int i) => _closed ? _points[(i + _points.Count) % _points.Count] : _points[Math.Clamp(i, 0, _points.Count - 1)];
}

/// <summary>Carries its object along a path.</summary>
[MovesThings]
public sealed class SplineFollower : Behaviour
{
    /// <summary>None means the nearest one around it.</summary>
    public Spline? spline;
    /// <summary>Metres a second; below 0 it goes back.</summary>
    public float speed = 5;
    public PathEnd end;
    /// <summary>Looks where it goes.</summary>
    public bool turns = true;
    public bool isMoving = true;
    /// <summary>Runs when it has come to the end, and is to stop there.</summary>
    public Calls reached = new();

    /// <summary>How far it has come, in metres.</summary>
    public float distance;

    Spline? course
    {
        get
        {
            for (var up = owner; spline is null && up is not null; up = up.parent) spline = up.Get<Spline>();
            return spline;
        }
    }

    /// <summary>How far it has come, from 0 to 1.</summary>
    public float percent => course is { length: > 0 } way ? Math.Clamp(distance / way.length, 0, 1) : 0;

    /// <summary>Sets off from a place on the path, by its share of the length.</summary>
    public void Restart(float percent)
    {
        distance = percent * (course?.length ?? 0);
        isMoving = true;
        Place();
    }

    public void Stop() => isMoving = false;

    protected override void Frame()
    {
        if (!isMoving || course is not { } way) return;
        distance += speed * Host.Current.delta;
        var isThere = end == PathEnd.Stop && (speed > 0 ? distance >= way.length : distance <= 0);
        if (isThere) distance = speed > 0 ? way.length : 0;
        Place();
        if (!isThere) return;
        isMoving = false;
        reached.Run();
    }

    void Place()
    {
        if (course is not { } way) return;
        owner.worldPosition = way.PointAt(distance, end);
        if (!turns) return;
        var isBack = speed < 0 ^ (end == PathEnd.Reverse && MathF.Floor(distance / MathF.Max(way.length, 1e-4f)) % 2 != 0);
        owner.worldRotation = way.RotationAt(distance, end) * Quaternion.CreateFromAxisAngle(Vector3.UnitY, isBack ? MathF.PI : 0);
    }
}
