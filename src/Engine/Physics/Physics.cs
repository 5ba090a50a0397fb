using System.Numerics;
using Jitter2;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine;

public readonly record struct Ray(Vector3 origin, Vector3 direction)
{
    public Vector3 At(float distance) => origin + direction * distance;
}

public readonly record struct Hit(Collider collider, Vector3 point, Vector3 normal, float distance)
{
    public SceneObject owner => collider.owner;
    /// <summary>The whole thing: what carries the body, else what carries the collider.</summary>
    public SceneObject thing => collider.body?.owner ?? collider.owner;
}

/// <summary>Two solid things that touch, told to each of them: the other one, where, and the way away from it.</summary>
public readonly record struct Contact(Collider collider, Vector3 point, Vector3 normal, float speed);

/// <summary>
/// What has weight falls and bumps; triggers notice who comes and goes, also when scripts move them; rays and balls
/// ask what is there. Layers meet unless told otherwise.
/// </summary>
public sealed class Physics : IDisposable
{
    /// <summary>Everything but the pictures' own layer.</summary>
    public const int AllLayers = ~(1 << 20);

    static readonly int[] Meets = [.. Enumerable.Repeat(-1, 32)];

    readonly List<Collider> _colliders = [];
    readonly List<Body> _bodies = [];
    readonly Dictionary<Collider, RigidBody> _ground = [];
    readonly HashSet<(Collider, Collider)> _touching = [], _before = [];

    internal readonly World world = new() { Gravity = new(0, -9.81f, 0) };

    public static Physics Current => Host.Current.physics;

    internal Physics()
    {
        world.BroadPhaseFilter = new LayerFilter();
        world.SubstepCount = 2;
    }

    public static Vector3 Gravity { get => Collider.FromJ(Current.world.Gravity); set => Current.world.Gravity = Collider.ToJ(value); }

    /// <summary>Whether things of two layers bump into each other and notice each other.</summary>
    public static void LetMeet(int a, int b, bool meet)
    {
        Meets[a] = meet ? Meets[a] | 1 << b : Meets[a] & ~(1 << b);
        Meets[b] = meet ? Meets[b] | 1 << a : Meets[b] & ~(1 << a);
    }

    static bool DoMeet(Collider a, Collider b) => (Meets[a.owner.layer & 31] >> (b.owner.layer & 31) & 1) != 0;

    sealed class LayerFilter : IBroadPhaseFilter
    {
        public bool Filter(IDynamicTreeProxy a, IDynamicTreeProxy b)
            => Owners.TryGetValue(a, out var first) && Owners.TryGetValue(b, out var second) && first.IsAlive() && second.IsAlive() && DoMeet(first, second);
    }

    static readonly System.Runtime.CompilerServices.ConditionalWeakTable<object, Collider> Owners = [];

    /// <summary>A collider as a solid shape around the middle of the body that carries it.</summary>
    internal static RigidBodyShape Shape(Collider collider, SceneObject body)
    {
        var shape = collider.Solid();
        var back = Quaternion.Inverse(body.worldRotation);
        var turn = back * new Quaternion(collider.turn.X, collider.turn.Y, collider.turn.Z, collider.turn.W);
        var shift = Vector3.Transform(Collider.FromJ(collider.place) - body.worldPosition, back);
        if (shift.LengthSquared() > 1e-8f || MathF.Abs(turn.W) < 0.99999f)
            shape = new TransformedShape(shape, Collider.ToJ(shift), JMatrix.CreateFromQuaternion(new(turn.X, turn.Y, turn.Z, turn.W)));
        Owners.AddOrUpdate(shape, collider);
        return shape;
    }

    internal void Add(Collider collider)
    {
        collider.Follow();
        _colliders.Add(collider);
        if (collider.isTrigger || collider.body is not null) return;
        var ground = world.CreateRigidBody();
        ground.MotionType = MotionType.Static;
        ground.Position = collider.place;
        ground.Orientation = collider.turn;
        var shape = collider.Solid();
        Owners.AddOrUpdate(shape, collider);
        ground.AddShape(shape, MassInertiaUpdateMode.Preserve);
        _ground[collider] = ground;
    }

    internal void Remove(Collider collider)
    {
        _colliders.Remove(collider);
        if (_ground.Remove(collider, out var ground)) world.Remove(ground);
        foreach (var pair in _touching.Where(pair => pair.Item1 == collider || pair.Item2 == collider).ToList())
        {
            _touching.Remove(pair);
            Tell(pair.Item1, pair.Item2, Meeting.Exit);
            Tell(pair.Item2, pair.Item1, Meeting.Exit);
        }
    }

    internal void Add(Body body) => _bodies.Add(body);
    internal void Remove(Body body) => _bodies.Remove(body);

    // ---- a step

    internal void Step()
    {
        if (_colliders.Count == 0) return;
        for (var i = 0; i < _bodies.Count; i++) _bodies[i].Push();
        if (_bodies.Count > 0) world.Step(Host.PhysicsSeconds, multiThread: false);
        for (var i = 0; i < _bodies.Count; i++) _bodies[i].Pull();
        for (var i = 0; i < _colliders.Count; i++)
        {
            var collider = _colliders[i];
            if (collider.body is not null || collider.isTrigger) collider.Follow();
            else if (_ground.TryGetValue(collider, out var ground)) FollowGround(collider, ground);
        }
        FindMeetings();
    }

    static void FollowGround(Collider collider, RigidBody ground)
    {
        var before = collider.place;
        collider.Follow();
        if (before == collider.place) return;
        ground.Position = collider.place;
        ground.Orientation = collider.turn;
    }

    enum Meeting { Enter, Stay, Exit }

    void FindMeetings()
    {
        _before.Clear();
        foreach (var pair in _touching) _before.Add(pair);
        for (var i = 0; i < _colliders.Count; i++)
        {
            var a = _colliders[i];
            for (var j = i + 1; j < _colliders.Count; j++)
            {
                var b = _colliders[j];
                if (a.body is null && b.body is null || a.body == b.body && a.body is not null || !DoMeet(a, b)) continue;
                var isNear = (a.place - b.place).LengthSquared() <= (a.reach + b.reach + Skin) * (a.reach + b.reach + Skin);
                if (isNear && Overlap(a, b, a.isTrigger || b.isTrigger ? 0 : Skin)) _touching.Add((a, b));
                else _touching.Remove((a, b));
            }
        }
        foreach (var pair in _before)
            if (!_touching.Contains(pair)) _ended.Add(pair);
        foreach (var pair in _touching) _running.Add(pair);
        foreach (var (a, b) in _ended) Tell(a, b, Meeting.Exit, both: true);
        foreach (var (a, b) in _running)
            if (_touching.Contains((a, b))) Tell(a, b, _before.Contains((a, b)) ? Meeting.Stay : Meeting.Enter, both: true);
        _ended.Clear();
        _running.Clear();
    }

    readonly List<(Collider, Collider)> _ended = [], _running = [];

    /// <summary>Solid things keep a hair's breadth apart, and still touch.</summary>
    const float Skin = 0.02f;

    static void Tell(Collider a, Collider b, Meeting what, bool both)
    {
        Tell(a, b, what);
        if (both) Tell(b, a, what);
    }

    /// <summary>Tells the behaviours on the collider's object, and on that of its body.</summary>
    static void Tell(Collider to, Collider other, Meeting what)
    {
        if (!to.IsAlive() || !to.owner.IsAlive()) return;
        TellAll(to.owner, to, other, what);
        if (to.body is { } body && body.IsAlive() && body.owner != to.owner) TellAll(body.owner, to, other, what);
    }

    static void TellAll(SceneObject thing, Collider own, Collider other, Meeting what)
    {
        var behaviours = thing.behaviours;
        for (var i = 0; i < behaviours.Count; i++)
        {
            if (behaviours[i] is not { isOn: true } behaviour) continue;
            try
            {
                if (own.isTrigger || other.isTrigger)
                {
                    if (behaviour is not ITrigger trigger) continue;
                    if (what == Meeting.Enter) trigger.TriggerEnter(other);
                    else if (what == Meeting.Stay) trigger.TriggerStay(other);
                    else trigger.TriggerExit(other);
                }
                else if (behaviour is ICollision solid)
                {
                    if (what == Meeting.Enter) solid.CollisionEnter(Between(own, other));
                    else if (what == Meeting.Exit) solid.CollisionExit(other);
                    else if (own.body is { isResting: false } || other.body is { isResting: false }) solid.CollisionStay(Between(own, other));
                }
            }
            catch (Exception e) { Log.Error($"{behaviour.path}: {what} failed", e); }
        }
    }

    static Contact Between(Collider own, Collider other)
    {
        NarrowPhase.Distance(own.Support, other.Support, own.turn, other.turn, own.place, other.place, out var a, out var b, out var normal, out _);
        var point = a == b && a == JVector.Zero ? (own.place + other.place) * 0.5f : b;
        var away = Collider.FromJ(own.place - point);
        var speed = (own.body?.velocity ?? default) - (other.body?.velocity ?? default);
        return new(other, Collider.FromJ(point), away == default ? Vector3.UnitY : Vector3.Normalize(away), speed.Length());
    }

    static bool Overlap(Collider a, Collider b, float skin)
    {
        if (skin == 0) return NarrowPhase.Overlap(a.Support, b.Support, a.turn, b.turn, a.place, b.place);
        return !NarrowPhase.Distance(a.Support, b.Support, a.turn, b.turn, a.place, b.place, out _, out _, out _, out var distance) || distance < skin;
    }

    // ---- questions

    /// <summary>The nearest thing that a ray meets, triggers included, but nothing that it starts in.</summary>
    public static bool Raycast(Ray ray, out Hit hit, float distance = float.PositiveInfinity, int layers = AllLayers, bool triggers = true)
    {
        hit = default;
        var least = distance;
        foreach (var collider in Current._colliders)
            if (Candidate(collider, layers, triggers) && Meet(collider, ray, 0, least) is { } found) (hit, least) = (found, found.distance);
        return hit.collider is not null;
    }

    /// <summary>All that a ray meets, the nearest first.</summary>
    public static List<Hit> RaycastAll(Ray ray, float distance = float.PositiveInfinity, int layers = AllLayers, bool triggers = true)
        => SweepAll(ray, 0, distance, layers, triggers);

    /// <summary>The first thing that a ball meets on its way.</summary>
    public static bool SphereCast(Ray ray, float radius, out Hit hit, float distance = float.PositiveInfinity, int layers = AllLayers, bool triggers = true)
    {
        hit = default;
        var least = distance;
        foreach (var collider in Current._colliders)
            if (Candidate(collider, layers, triggers) && Meet(collider, ray, radius, least) is { } found) (hit, least) = (found, found.distance);
        return hit.collider is not null;
    }

    public static List<Hit> SweepAll(Ray ray, float radius, float distance = float.PositiveInfinity, int layers = AllLayers, bool triggers = true)
    {
        var hits = new List<Hit>();
        foreach (var collider in Current._colliders)
            if (Candidate(collider, layers, triggers) && Meet(collider, ray, radius, distance) is { } found) hits.Add(found);
        hits.Sort(static (a, b) => a.distance.CompareTo(b.distance));
        return hits;
    }

    public static List<Collider> OverlapSphere(Vector3 middle, float radius, int layers = AllLayers, bool triggers = true)
    {
        var found = new List<Collider>();
        var ball = SupportPrimitives.CreateSphere(radius);
        foreach (var collider in Current._colliders)
        {
            if (!Candidate(collider, layers, triggers) || (Collider.FromJ(collider.place) - middle).Length() > collider.reach + radius) continue;
            if (NarrowPhase.Overlap(ball, collider.Support, JQuaternion.Identity, collider.turn, Collider.ToJ(middle), collider.place)) found.Add(collider);
        }
        return found;
    }

    public static List<Collider> OverlapBox(Vector3 middle, Vector3 half, Quaternion turn, int layers = AllLayers, bool triggers = true)
    {
        var found = new List<Collider>();
        var box = SupportPrimitives.CreateBox(Collider.ToJ(half));
        foreach (var collider in Current._colliders)
            if (Candidate(collider, layers, triggers)
                && NarrowPhase.Overlap(box, collider.Support, new(turn.X, turn.Y, turn.Z, turn.W), collider.turn, Collider.ToJ(middle), collider.place)) found.Add(collider);
        return found;
    }

    /// <summary>The point of a collider that is nearest to another; the point itself when it lies inside.</summary>
    public static Vector3 ClosestPoint(Collider collider, Vector3 point)
    {
        collider.Follow();
        var apart = NarrowPhase.Distance(SupportPrimitives.CreatePoint(), collider.Support, JQuaternion.Identity, collider.turn, Collider.ToJ(point), collider.place, out _, out var nearest, out _, out _);
        return apart ? Collider.FromJ(nearest) : point;
    }

    static bool Candidate(Collider collider, int layers, bool triggers) => (layers >> (collider.owner.layer & 31) & 1) != 0 && (triggers || !collider.isTrigger);

    static Hit? Meet(Collider collider, Ray ray, float radius, float most)
    {
        collider.Follow();                                  // scripts may have moved it in this very frame
        var way = Vector3.Normalize(ray.direction);
        var to = Collider.FromJ(collider.place) - ray.origin;
        var along = Vector3.Dot(to, way);
        var near = collider.reach + radius;
        if (along < -near || along - near > most || (to - way * along).LengthSquared() > near * near) return null;
        var (origin, direction) = (Collider.ToJ(ray.origin), Collider.ToJ(way));
        if (radius <= 0)
        {
            if (NarrowPhase.PointTest(collider.Support, JMatrix.CreateFromQuaternion(collider.turn), collider.place, origin)) return null;
            return NarrowPhase.RayCast(collider.Support, collider.turn, collider.place, origin, direction, out var distance, out var normal) && distance <= most
                ? new Hit(collider, ray.origin + way * distance, Collider.FromJ(normal), distance) : null;
        }
        var ball = SupportPrimitives.CreateSphere(radius);
        if (NarrowPhase.Overlap(ball, collider.Support, JQuaternion.Identity, collider.turn, origin, collider.place)) return null;
        return NarrowPhase.Sweep(ball, collider.Support, JQuaternion.Identity, collider.turn, origin, collider.place, direction, JVector.Zero, out _, out var point, out var face, out var time) && time <= most
            ? new Hit(collider, Collider.FromJ(point), -Collider.FromJ(face), time) : null;
    }

    public void Dispose() => world.Dispose();
}

/// <summary>For behaviours that want to know who comes into a trigger, or into which trigger they come.</summary>
public interface ITrigger
{
    void TriggerEnter(Collider other) { }
    void TriggerStay(Collider other) { }
    void TriggerExit(Collider other) { }
}

/// <summary>For behaviours that want to know what they bump into.</summary>
public interface ICollision
{
    void CollisionEnter(Contact contact) { }
    /// <summary>In every step in which it goes on, while one of them moves.</summary>
    void CollisionStay(Contact contact) { }
    void CollisionExit(Collider other) { }
}
