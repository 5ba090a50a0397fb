using Jitter2;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using System.Numerics;

namespace Engine;

/// <summary>
/// What has weight falls and bumps; triggers notice who comes and goes, also when scripts move them; rays and balls
/// ask what is there. All colliders lie in a tree of their own; only where something falls does the simulation run.
/// </summary>
public sealed partial class Physics : IDisposable
{
    readonly DynamicTree _tree = new((_, _) => false);
    readonly List<Collider> _colliders = [];
    readonly List<Body> _bodies = [];
    readonly List<SceneObject> _moved = [];                 // since someone last looked
    readonly Dictionary<ulong, Collider> _shapes = [];      // whose they are
    readonly Dictionary<Collider, RigidBody?> _ground = []; // what stands still; none until something falls
    readonly HashSet<Collider> _newGround = [];
    readonly List<Body> _due = [];                          // those that a step must prepare
    readonly HashSet<Body> _falling = [];
    readonly Predicate<Body> _prepare, _rests;
    float _share;
    int _step, _groundMovedAt;
    bool _takes;

    internal readonly World world = new() { Gravity = new(0, -9.81f, 0), SubstepCount = 2 };

    internal Physics()
    {
        world.BroadPhaseFilter = new LayerFilter(this);
        _prepare = body => !body.Prepare(_share);
        _rests = body => !body.Blend(_share);
    }

    public static Physics Current => Host.Current.physics;
    public static Vector3 Gravity { get => Current.world.Gravity; set => Current.world.Gravity = value; }

    // ---- who takes part

    internal void Add(Collider collider)
    {
        _colliders.Add(collider);
        collider.Measure();
        _tree.AddProxy(collider.leaf, false);
        Settle(collider);
    }

    internal void Remove(Collider collider)
    {
        Leave(collider);
        _colliders.Remove(collider);
        _tree.RemoveProxy(collider.leaf);
        Part(collider);
        collider.body = null;
    }

    internal void Add(Body body)
    {
        _bodies.Add(body);
        Stir(body.owner);
    }

    internal void Remove(Body body)
    {
        _bodies.Remove(body);
        while (body.colliders.Count > 0) Settle(body.colliders[^1]);
        _due.Remove(body);                                  // where nothing falls, no step would let go of it
    }

    /// <summary>The colliders below look for their body anew.</summary>
    void Stir(SceneObject thing)
    {
        if (thing.watchers > 0)
            foreach (var behaviour in thing.behaviours)
                if (behaviour is Collider { isOn: true } collider) Settle(collider);
        foreach (var child in thing.children) Stir(child);
    }

    internal void Prepare(Body body) { if (!_due.Contains(body)) _due.Add(body); }
    internal void Moved(SceneObject thing) => _moved.Add(thing);

    // ---- taking over what has moved

    void Settle()
    {
        for (var i = 0; i < _moved.Count; i++)
        {
            if (!_moved[i].IsAlive()) continue;
            var behaviours = _moved[i].behaviours;
            for (var j = 0; j < behaviours.Count; j++)
                if (behaviours[j] is Collider { isOn: true } collider) Settle(collider);
                else if (!_takes && behaviours[j] is Body { isOn: true } body) body.Follow();
        }
        _moved.Clear();
    }

    void Settle(Collider collider)
    {
        var isNew = collider.Measure();
        _tree.Update(collider.leaf);
        var body = BodyOf(collider.owner);
        var isGround = body is null && collider.body is null && !collider.isTrigger;
        if (isGround) _groundMovedAt = _step + 1;           // there may be much of it: the triggers look out for it
        else collider.movedAt = _step + 1;
        if (body != collider.body)
        {
            Leave(collider);
            collider.body = body;
            body?.colliders.Add(collider);
            isNew = true;
        }
        if (body is not null)
        {
            if (isNew || body.owner != collider.owner && !collider.isTrigger && collider.TakeSeat()) body.Changed();
        }
        else if (isNew || !_ground.TryGetValue(collider, out var ground)) RenewGround(collider);
        else if (ground is not null) (ground.Position, ground.Orientation) = (collider.extent.place, collider.extent.turn);
    }

    static Body? BodyOf(SceneObject thing)
    {
        for (var up = thing; up is not null; up = up.parent)
            if (up.watchers > 0 && up.Get<Body>() is { isOn: true } body) return body;
        return null;
    }

    void Leave(Collider collider)
    {
        if (collider.body is { } body)
        {
            body.colliders.Remove(collider);
            body.Changed();
        }
        if (_ground.Remove(collider, out var ground) && ground is not null) Forget(ground);
        _newGround.Remove(collider);
    }

    // ---- what stands still

    void RenewGround(Collider collider)
    {
        if (_ground.TryGetValue(collider, out var old) && old is not null) Forget(old);
        _ground[collider] = null;
        if (!collider.isTrigger) _newGround.Add(collider);
    }

    void BuildGround()
    {
        foreach (var collider in _newGround)
        {
            var ground = _ground[collider] = world.CreateRigidBody();
            ground.MotionType = MotionType.Static;
            (ground.Position, ground.Orientation) = (collider.extent.place, collider.extent.turn);
            foreach (var shape in collider.extent.Solids(falls: false))
            {
                Remember(shape, collider);
                ground.AddShape(shape, MassInertiaUpdateMode.Preserve);
            }
        }
        _newGround.Clear();
    }

    internal void Remember(RigidBodyShape shape, Collider collider) => _shapes[shape.ShapeId] = collider;

    /// <summary>Takes a body out of the simulation, or only its shapes.</summary>
    internal void Forget(RigidBody body, bool keep = false)
    {
        foreach (var shape in body.Shapes) _shapes.Remove(shape.ShapeId);
        if (keep) body.ClearShapes(MassInertiaUpdateMode.Preserve);
        else world.Remove(body);
    }

    // ---- a step

    /// <param name="behind">How much time the frames are ahead of the steps.</param>
    internal void Step(float behind)
    {
        Settle();
        _step++;
        if (_bodies.Exists(static body => !body.kinematic)) Simulate(MathF.Min(1, Host.PhysicsSeconds / behind));
        FindMeetings();
    }

    void Simulate(float share)
    {
        _share = share;
        if (_newGround.Count > 0) BuildGround();
        _due.RemoveAll(_prepare);
        foreach (var body in world.RigidBodies.Active)
            if (body.Tag is Body { kinematic: false } falling) falling.Watch();
        world.Step(Host.PhysicsSeconds, multiThread: false);
        _takes = true;
        foreach (var body in world.RigidBodies.Active)
        {
            if (body.Tag is not Body { kinematic: false } falling) continue;
            falling.Take();
            if (!_falling.Contains(falling)) _falling.Add(falling);
        }
        Settle();
        _takes = false;
    }

    /// <summary>After the steps of a frame.</summary>
    /// <param name="share">Of a step, that has passed since.</param>
    internal void Blend(float share)
    {
        _share = share;
        _falling.RemoveWhere(_rests);
    }

    public void Dispose() => world.Dispose();
}
