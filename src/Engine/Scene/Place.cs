using System.Numerics;

namespace Engine;

// Where an object is in the world. It is worked out when someone asks, and kept until the object or a parent moves.
partial class SceneObject
{
    Vector3 _position, _angles, _scale = Vector3.One, _worldScale;
    Matrix4x4 _world;
    Quaternion _worldRotation;
    bool _isPlaced;
    internal int watchers;          // colliders and bodies that want to know when it moves

    /// <summary>Place, angles (roll z, then pitch x, then yaw y, in degrees) and size within the parent.</summary>
    public Vector3 position { get => _position; set { if (_position != value) { _position = value; Moved(); } } }
    public Vector3 angles { get => _angles; set { if (_angles != value) { _angles = value; Moved(); } } }
    public Vector3 scale { get => _scale; set { if (_scale != value) { _scale = value; Moved(); } } }

    void Moved()
    {
        if (!_isPlaced) return;                             // nobody has looked since the last time
        _isPlaced = false;
        if (watchers > 0) Host.Current.physics.Moved(this);
        for (var i = 0; i < _children.Count; i++) _children[i].Moved();
    }

    void FindPlace()
    {
        if (_isPlaced) return;
        _isPlaced = true;
        (_world, _worldRotation, _worldScale) = (local, Turn(_angles), _scale);
        if (parent is null) return;
        parent.FindPlace();
        _world *= parent._world;
        _worldRotation = parent._worldRotation * _worldRotation;
        _worldScale *= parent._worldScale;
    }

    /// <summary>The way from its own space into the world.</summary>
    public Matrix4x4 world { get { FindPlace(); return _world; } }

    public Vector3 worldPosition
    {
        get => parent is null ? position : world.Translation;
        set => position = parent is null ? value : Vector3.Transform(value, Inverse(parent.world));
    }

    /// <summary>How it is turned in the world.</summary>
    public Quaternion worldRotation
    {
        get { FindPlace(); return _worldRotation; }
        set => angles = Angles(parent is null ? value : Quaternion.Inverse(parent.worldRotation) * value);
    }

    public Quaternion rotation { get => Turn(angles); set => angles = Angles(value); }

    public Vector3 forward => Vector3.Transform(Vector3.UnitZ, worldRotation);
    public Vector3 right => Vector3.Transform(Vector3.UnitX, worldRotation);
    public Vector3 up => Vector3.Transform(Vector3.UnitY, worldRotation);

    /// <summary>From its own space into the world, and back.</summary>
    public Vector3 TransformPoint(Vector3 point) => Vector3.Transform(point, world);
    public Vector3 InverseTransformPoint(Vector3 point) => Vector3.Transform(point, Inverse(world));

    /// <summary>Turns its z towards a point of the world.</summary>
    public void LookAt(Vector3 point)
    {
        if ((point - worldPosition).LengthSquared() > 1e-10f) worldRotation = Towards(point - worldPosition);
    }

    /// <summary>Moves to another parent without changing its place in the world, or on the screen.</summary>
    public void SetParentInPlace(SceneObject? to)
    {
        if (rect is not null && to?.rect is not null)
        {
            rect.MoveTo(to);
            return;
        }
        var (where, turn, size) = (worldPosition, worldRotation, worldScale);
        SetParent(to);
        (worldPosition, worldRotation) = (where, turn);
        scale = to is null ? size : size / to.worldScale;
    }

    public Vector3 worldScale { get { FindPlace(); return _worldScale; } }

    // ---- turns: roll z, then pitch x, then yaw y, in degrees

    public static Quaternion Turn(Vector3 angles)
    {
        angles *= MathF.PI / 180;
        return Quaternion.CreateFromYawPitchRoll(angles.Y, angles.X, angles.Z);
    }

    public static Vector3 Angles(Quaternion turn)
    {
        var m = Matrix4x4.CreateFromQuaternion(turn);
        var sine = Math.Clamp(-m.M32, -1, 1);
        var isUpright = MathF.Abs(sine) < 0.99999f;
        return new Vector3(MathF.Asin(sine),
            isUpright ? MathF.Atan2(m.M31, m.M33) : MathF.Atan2(-m.M13, m.M11),
            isUpright ? MathF.Atan2(m.M12, m.M22) : 0) * (180 / MathF.PI);
    }

    /// <summary>The turn that looks along a direction, upright.</summary>
    public static Quaternion Towards(Vector3 direction)
    {
        if (direction.LengthSquared() < 1e-10f) return Quaternion.Identity;
        direction = Vector3.Normalize(direction);
        return Turn(new Vector3(-MathF.Asin(Math.Clamp(direction.Y, -1, 1)), MathF.Atan2(direction.X, direction.Z), 0) * (180 / MathF.PI));
    }

    static Matrix4x4 Inverse(Matrix4x4 way) => Matrix4x4.Invert(way, out var back) ? back : Matrix4x4.Identity;
}
