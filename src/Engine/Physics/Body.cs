using System.Numerics;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine;

/// <summary>Directions in the world along which a body moves, and around which it turns.</summary>
[Flags]
public enum Freeze { None = 0, MoveX = 1, MoveY = 2, MoveZ = 4, TurnX = 8, TurnY = 16, TurnZ = 32, Move = 7, Turn = 56, All = 63 }

/// <summary>
/// Moves its object by weight and blows. A kinematic one is moved by script, pushes others out of its way, and
/// makes triggers notice.
/// </summary>
public sealed class Body : Behaviour
{
    bool _kinematic, _gravity = true;
    Freeze _frozen;
    float _mass = 1, _drag;
    RigidBody? _body;
    Vector3 _velocity, _spin, _place;
    Quaternion _turn;

    [Field] public bool kinematic { get => _kinematic; set { _kinematic = value; if (_body is not null) _body.MotionType = value ? MotionType.Kinematic : MotionType.Dynamic; } }
    [Field] public bool gravity { get => _gravity; set { _gravity = value; if (_body is not null) _body.AffectedByGravity = value; } }
    [Field] public float mass { get => _mass; set { _mass = value; if (_body is { Shapes.Count: > 0 }) _body.SetMassInertia(value); } }
    /// <summary>The share of its speed that it loses in a second.</summary>
    [Field] public float drag { get => _drag; set { _drag = value; Damp(); } }
    public float bounce = 0.2f, friction = 0.5f;
    /// <summary>The ways in which it cannot move or turn: <c>TurnX, TurnZ</c> keeps it upright.</summary>
    [Field] public Freeze frozen { get => _frozen; set { _frozen = value; if (_body is not null) _body.AllowedMotion = MotionAxes.All & ~(MotionAxes)value; } }

    public Vector3 velocity
    {
        get => _body is null ? _velocity : Collider.FromJ(_body.Velocity);
        set { _velocity = value; if (_body is not null && !_kinematic) { Wake(); _body.Velocity = Collider.ToJ(value); } }
    }

    /// <summary>In degrees a second around each axis.</summary>
    public Vector3 angularVelocity
    {
        get => _body is null ? _spin : Collider.FromJ(_body.AngularVelocity) * (180 / MathF.PI);
        set { _spin = value; if (_body is not null && !_kinematic) { Wake(); _body.AngularVelocity = Collider.ToJ(value * (MathF.PI / 180)); } }
    }

    /// <summary>A push that lasts one physics step.</summary>
    public void AddForce(Vector3 force) { if (_body is not null && !_kinematic) _body.AddForce(Collider.ToJ(force)); }

    /// <summary>A blow: changes the speed at once, the less the heavier it is.</summary>
    public void AddImpulse(Vector3 impulse) => velocity += impulse / _mass;

    /// <summary>A blow that makes it spin around each axis.</summary>
    public void AddSpin(Vector3 impulse)
    {
        if (_body is null || _kinematic) return;
        var turn = JMatrix.CreateFromQuaternion(_body.Orientation);
        var own = JVector.Transform(JVector.TransposedTransform(Collider.ToJ(impulse), turn), _body.InverseInertia);
        angularVelocity += Collider.FromJ(JVector.Transform(own, turn)) * (180 / MathF.PI);
    }

    /// <summary>Lies still until something touches it.</summary>
    public void Sleep()
    {
        (velocity, angularVelocity) = (default, default);
        _body?.SetActivationState(false);
    }

    public bool isResting => _body is { IsActive: false };

    void Wake() => _body!.SetActivationState(true);

    protected override void Enabled()
    {
        var world = Physics.Current.world;
        _body = world.CreateRigidBody();
        foreach (var collider in CollidersOf(owner))
            if (!collider.isTrigger) _body.AddShape(Physics.Shape(collider, owner), Jitter2.Dynamics.MassInertiaUpdateMode.Preserve);
        if (_body.Shapes.Count > 0) _body.SetMassInertia(_mass);
        _body.MotionType = _kinematic ? MotionType.Kinematic : MotionType.Dynamic;
        (_body.AffectedByGravity, _body.Friction, _body.Restitution, _body.Tag) = (_gravity, friction, bounce, this);
        frozen = _frozen;
        Damp();
        Push();
        (velocity, angularVelocity) = (_velocity, _spin);
        Physics.Current.Add(this);
    }

    void Damp() { if (_body is not null) _body.Damping = (MathF.Min(1, _drag * Host.PhysicsSeconds), MathF.Min(1, _drag * Host.PhysicsSeconds + 0.01f)); }

    protected override void Disabled()
    {
        if (_body is null) return;
        (_velocity, _spin) = (velocity, angularVelocity);
        Physics.Current.Remove(this);
        Physics.Current.world.Remove(_body);
        _body = null;
    }

    internal static IEnumerable<Collider> CollidersOf(SceneObject thing)
    {
        foreach (var behaviour in thing.behaviours)
            if (behaviour is Collider { enabled: true } collider) yield return collider;
        foreach (var child in thing.children)
            if (child.active && child.Get<Body>() is null)
                foreach (var collider in CollidersOf(child)) yield return collider;
    }

    /// <summary>Where a script has put it counts; else it is where it fell.</summary>
    internal void Push()
    {
        var (at, turn) = (owner.worldPosition, owner.worldRotation);
        if (at == _place && turn == _turn) return;
        if (_kinematic && _place != default)
        {
            var speed = (at - _place) / Host.PhysicsSeconds;
            _body!.Velocity = speed.Length() < 60 ? Collider.ToJ(speed) : JVector.Zero;        // who jumps far does not push
        }
        (_place, _turn) = (at, turn);
        _body!.Position = Collider.ToJ(at);
        _body.Orientation = new(turn.X, turn.Y, turn.Z, turn.W);
        if (!_body.IsActive) Wake();
    }

    internal void Pull()
    {
        if (_kinematic)
        {
            if (_body!.Velocity != JVector.Zero) _body.Velocity = JVector.Zero;
            return;
        }
        if (!_body!.IsActive) return;
        var turn = _body.Orientation;
        owner.worldPosition = Collider.FromJ(_body.Position);
        owner.worldRotation = new(turn.X, turn.Y, turn.Z, turn.W);
        (_place, _turn) = (owner.worldPosition, owner.worldRotation);
    }
}
