using System.Numerics;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine;

/// <summary>Directions in the world along which a body moves, and around which it turns.</summary>
[Flags]
public enum Freeze { None = 0, MoveX = 1, MoveY = 2, MoveZ = 4, TurnX = 8, TurnY = 16, TurnZ = 32, Move = 7, Turn = 56, All = 63 }

/// <summary>
/// Moves its object by weight and blows, with all colliders on it and below it. A kinematic one is moved by scripts,
/// pushes others out of its way, and makes triggers notice.
/// </summary>
public sealed class Body : Behaviour
{
    bool _kinematic, _gravity = true;
    Freeze _frozen;
    float _mass = 1, _drag, _bounce = 0.2f, _friction = 0.5f;
    Vector3 _velocity, _spin;                               // with which it sets off
    RigidBody? _body;

    [Field]
    public bool kinematic
    {
        get => _kinematic;
        set
        {
            if (_kinematic == value) return;
            _kinematic = value;
            if (_body is null) return;
            _body.MotionType = value ? MotionType.Kinematic : MotionType.Dynamic;
            (_body.Velocity, _body.AngularVelocity) = (default, default);
            Place();
            Changed();
        }
    }

    [Field] public bool gravity
    {
        get => _gravity;
        set
        {
            _gravity = value;
            if (_body is null) return;
            _body.AffectedByGravity = value;
            _body.SetActivationState(true);
        }
    }
    [Field] public float mass { get => _mass; set { _mass = MathF.Max(0.001f, value); Changed(); } }
    /// <summary>The share of its speed that it loses in a second.</summary>
    [Field] public float drag { get => _drag; set { _drag = value; Damp(); } }
    [Field] public float bounce { get => _bounce; set { _bounce = value; if (_body is not null) _body.Restitution = value; } }
    [Field] public float friction { get => _friction; set { _friction = value; if (_body is not null) _body.Friction = value; } }
    /// <summary>The ways in which it cannot move or turn: <c>TurnX, TurnZ</c> keeps it upright.</summary>
    [Field] public Freeze frozen
    {
        get => _frozen;
        set
        {
            _frozen = value;
            if (_body is not null) _body.AllowedMotion = MotionAxes.All & ~(MotionAxes)value;
        }
    }

    /// <summary>In a template: how it sets off.</summary>
    [Field]
    public Vector3 velocity
    {
        get => _body?.Velocity ?? _velocity;
        set { _velocity = value; if (_body is not null && !_kinematic) _body.Velocity = speedBefore = value; }
    }

    /// <summary>In degrees a second around each axis.</summary>
    [Field]
    public Vector3 angularVelocity
    {
        get => _body is null ? _spin : (Vector3)_body.AngularVelocity * (180 / MathF.PI);
        set { _spin = value; if (_body is not null && !_kinematic) _body.AngularVelocity = value * (MathF.PI / 180); }
    }

    /// <summary>A push that lasts one physics step.</summary>
    public void AddForce(Vector3 force) { if (_body is not null && !_kinematic) _body.AddForce(force, true); }

    /// <summary>A blow: changes the speed at once, the less the heavier it is.</summary>
    public void AddImpulse(Vector3 impulse) => velocity += impulse / _mass;

    /// <summary>A blow at a point of the world, which also makes it spin.</summary>
    public void AddImpulse(Vector3 impulse, Vector3 at)
    {
        if (_body is null || _kinematic) return;
        if (_wantsFit) Fit();
        AddImpulse(impulse);
        AddSpin(Vector3.Cross(at - (Vector3)_body.Position, impulse));
    }

    /// <summary>A blow that makes it spin around each axis.</summary>
    public void AddSpin(Vector3 impulse)
    {
        if (_body is null || _kinematic) return;
        if (_wantsFit) Fit();
        var own = JVector.Transform(JVector.ConjugatedTransform(impulse, _body.Orientation), _body.InverseInertia);
        angularVelocity += (Vector3)JVector.Transform(own, _body.Orientation) * (180 / MathF.PI);
    }

    /// <summary>Lies still and costs nothing until something touches it.</summary>
    public bool isResting => _body is { IsActive: false };

    public void Sleep()
    {
        (velocity, angularVelocity) = (default, default);
        _body?.SetActivationState(false);
    }

    // ---- life

    protected override void Enabled()
    {
        _body = Physics.Current.world.CreateRigidBody();
        (_body.Tag, _body.AffectedByGravity, _body.Friction, _body.Restitution) = (this, _gravity, _friction, _bounce);
        _body.MotionType = _kinematic ? MotionType.Kinematic : MotionType.Dynamic;
        frozen = _frozen;
        Damp();
        (_centre, _isDriven, _at, _turn) = (default, false, owner.worldPosition, owner.worldRotation);
        Changed();
        Place();
        (velocity, angularVelocity) = (_velocity, _spin);
        owner.watchers++;
        Physics.Current.Add(this);
    }

    protected override void Disabled()
    {
        (_velocity, _spin) = (default, default);            // who comes back begins at rest
        owner.watchers--;
        Physics.Current.Remove(this);
        Physics.Current.Forget(_body!);
        _body = null;
    }

    void Damp()
    {
        var share = _drag * Host.PhysicsSeconds;
        if (_body is not null) _body.Damping = (Math.Clamp(share, 0, 1), Math.Clamp(share + 0.01f, 0, 1));
    }

    // ---- its shapes

    internal readonly List<Collider> colliders = [];
    bool _wantsFit;
    Vector3 _centre;                                        // of its weight, in the object's own space
    bool _isDriven;
    float _thinnest;
    internal Vector3 speedBefore;                           // the bump of a step; afterwards it moves otherwise

    /// <summary>A collider has come, gone, or changed its form or its place on the body.</summary>
    internal void Changed()
    {
        _wantsFit = true;
        if (_body is not null) Physics.Current.Prepare(this);
    }

    void Fit()
    {
        _wantsFit = false;
        Physics.Current.Forget(_body!, keep: true);
        _thinnest = float.PositiveInfinity;
        var (shapes, middle, weight) = (new List<RigidBodyShape>(), Vector3.Zero, 0f);
        foreach (var collider in colliders)
        {
            if (collider.isTrigger) continue;
            collider.Measure();                             // its object may have been put elsewhere just now
            collider.TakeSeat();
            var half = collider.extent.half;
            _thinnest = MathF.Min(_thinnest, 2 * MathF.Min(half.X, MathF.Min(half.Y, half.Z)));
            foreach (var part in collider.extent.Solids(falls: !_kinematic))
            {
                var shape = new TransformedShape(part, collider.seat.at, JMatrix.CreateFromQuaternion(collider.seat.turn));
                if (!_kinematic)
                {
                    shape.CalculateMassInertia(out _, out var at, out var heavy);
                    (middle, weight) = (middle + (Vector3)at * heavy, weight + heavy);
                }
                shapes.Add(shape);
                Physics.Current.Remember(shape, collider);
            }
        }
        _centre = weight > 0 ? middle / weight : default;
        foreach (var shape in shapes) ((TransformedShape)shape).Translation -= _centre;
        _body!.AddShapes(shapes, MassInertiaUpdateMode.Preserve);
        if (!_kinematic) _body.SetMassInertia(_mass);
        if (_kinematic) Place();
        else Put();
    }

    // ---- moved by a script, or by its weight

    Vector3 _at, _atBefore;                                 // where the last step left its object, and the one before
    Quaternion _turn, _turnBefore;
    (Vector3, Quaternion) _shown;

    Vector3 Middle => owner.worldPosition + Vector3.Transform(_centre, owner.worldRotation);

    /// <summary>Takes over where a script has put it.</summary>
    internal void Follow()
    {
        if (!Extent.IsSomewhere(owner.worldPosition)) return;
        if (!_kinematic)
        {
            if (owner.worldPosition != _shown.Item1) Place();
            else if (owner.worldRotation != _shown.Item2) Turn();
        }
        else if (!_isDriven)
        {
            _isDriven = true;
            Physics.Current.Prepare(this);
        }
    }

    void Place()
    {
        if (!Extent.IsSomewhere(owner.worldPosition)) return;
        (_at, _turn) = (_atBefore, _turnBefore) = _shown = (owner.worldPosition, owner.worldRotation);
        Put();
    }

    /// <summary>A script has only turned it: it stays on its way.</summary>
    void Turn()
    {
        _turn = _turnBefore = _shown.Item2 = owner.worldRotation;
        Put();
    }

    void Put()
    {
        JVector middle = _at + Vector3.Transform(_centre, _turn);
        if (_body!.Position != middle) _body.Position = middle;
        if (_body.Orientation != (JQuaternion)_turn) _body.Orientation = _turn;
    }

    /// <summary>
    /// Before a step: what a script moves gets the speed that takes it there, so that it pushes and carries. True while
    /// it is on its way.
    /// </summary>
    /// <param name="share">Of the way, as frames and steps last differently long.</param>
    internal bool Prepare(float share)
    {
        if (_body is null) return false;
        if (_wantsFit) Fit();
        if (!_kinematic || !_isDriven) return false;
        var way = Middle - (Vector3)_body.Position;
        var turn = owner.worldRotation * Quaternion.Conjugate(_body.Orientation);
        if (turn.W < 0) turn = -turn;
        var axis = new Vector3(turn.X, turn.Y, turn.Z);
        var length = way.Length();
        if (_isDriven = length < Jump && (length > 0.0005f || axis.Length() > 0.0005f))
        {
            var angle = 2 * MathF.Atan2(axis.Length(), turn.W);
            _body.Velocity = way * (share / Host.PhysicsSeconds);
            _body.AngularVelocity = angle < 1e-4f ? default : (JVector)(Vector3.Normalize(axis) * (angle * share / Host.PhysicsSeconds));
            return true;
        }
        Place();
        (_body.Velocity, _body.AngularVelocity) = (default, default);
        return false;
    }

    /// <summary>What flies its own length in a step is looked after on its way. That costs its bounce, so the others are not.</summary>
    internal void Watch()
    {
        speedBefore = _body!.Velocity;
        var isFast = speedBefore.Length() * Host.PhysicsSeconds > _thinnest;
        if (_body.EnableCcd != isFast) _body.EnableCcd = isFast;
    }

    /// <summary>Who goes farther in one step does not push what lies between.</summary>
    const float Jump = 1.2f;

    /// <summary>After a step: its object is where it fell.</summary>
    internal void Take()
    {
        (_atBefore, _turnBefore) = (_at, _turn);
        _turn = _body!.Orientation;
        _at = (Vector3)_body.Position - Vector3.Transform(_centre, _turn);
        Show(1);
    }

    /// <summary>Between two steps it is shown between their places, so that it moves as smoothly as the frames. False when it rests.</summary>
    internal bool Blend(float share)
    {
        if (_body is null || _kinematic) return false;
        if ((owner.worldPosition, owner.worldRotation) != _shown) return true;          // a script has just moved it
        Show(_body.IsActive ? share : 1);
        return _body.IsActive;
    }

    void Show(float share)
    {
        if ((_frozen & Freeze.Turn) != Freeze.Turn) owner.worldRotation = share < 1 ? Quaternion.Slerp(_turnBefore, _turn, share) : _turn;
        owner.worldPosition = share < 1 ? Vector3.Lerp(_atBefore, _at, share) : _at;
        _shown = (owner.worldPosition, owner.worldRotation);
    }
}
