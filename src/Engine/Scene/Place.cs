using System.Numerics;

namespace Engine;

// Where an object is in the world. Scenes keep their trees shallow, so the way up is walked when someone asks.
partial class SceneObject
{
    /// <summary>The way from its own space into the world.</summary>
    public Matrix4x4 world
    {
        get
        {
            var way = local;
            for (var up = parent; up is not null; up = up.parent) way *= up.local;
            return way;
        }
    }

    public Vector3 worldPosition
    {
        get => parent is null ? position : world.Translation;
        set => position = parent is null ? value : Vector3.Transform(value, Inverse(parent.world));
    }

    /// <summary>How it is turned in the world.</summary>
    public Quaternion worldRotation
    {
        get
        {
            var turn = Turn(angles);
            for (var up = parent; up is not null; up = up.parent) turn = Turn(up.angles) * turn;
            return turn;
        }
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

    /// <summary>Moves to another parent without changing its place in the world.</summary>
    public void SetParentInPlace(SceneObject? to)
    {
        var (where, turn, size) = (worldPosition, worldRotation, worldScale);
        SetParent(to);
        (worldPosition, worldRotation) = (where, turn);
        scale = to is null ? size : size / to.worldScale;
    }

    public Vector3 worldScale
    {
        get
        {
            var size = scale;
            for (var up = parent; up is not null; up = up.parent) size *= up.scale;
            return size;
        }
    }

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
