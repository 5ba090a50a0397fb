using System.Numerics;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Engine;

public enum ColliderShape { Fit, Box, Ball, Capsule }

/// <summary>What rays and bodies meet. Without a size it fits the shapes of its object.</summary>
public sealed class Collider : Behaviour
{
    [Short("collider")] public ColliderShape shape;
    /// <summary>Of a ball x is its radius; of a capsule x is the radius and y the whole height.</summary>
    public Vector3 size;
    public Vector3 center;
    /// <summary>Notices what goes in and out, and stops nothing.</summary>
    public bool isTrigger;

    Vector3 _half, _middle;

    /// <summary>The body that carries it: on its object or further up; none stands still.</summary>
    public Body? body { get; private set; }
    internal readonly List<Collider> inside = [];

    internal JQuaternion turn;
    internal JVector place;
    internal float reach;

    protected override void Enabled()
    {
        for (var thing = owner; thing is not null && body is null; thing = thing.parent) body = thing.Get<Body>();
        Measure();
        Physics.Current.Add(this);
    }

    protected override void Disabled()
    {
        Physics.Current.Remove(this);
        body = null;
    }

    void Measure()
    {
        (_half, _middle) = (size / 2, center);
        if (size != default) return;
        var bounds = Around(Bounds.None, owner, Matrix4x4.Identity);
        if (bounds.Low.X > bounds.High.X) bounds = new(new(-0.5f), new(0.5f));
        (_half, _middle) = (bounds.size / 2, bounds.middle + center);
        _half = Vector3.Max(_half, new(0.005f));
    }

    /// <summary>What its object shows, with all that belongs to it.</summary>
    static Bounds Around(Bounds bounds, SceneObject thing, Matrix4x4 way)
    {
        if (thing.Get<Model>() is { } model && model.meshes.triangles > 0)
        {
            var (low, high) = (model.meshes.bounds.Low, model.meshes.bounds.High);
            for (var i = 0; i < 8; i++)
                bounds = bounds.With(Vector3.Transform(new((i & 1) == 0 ? low.X : high.X, (i & 2) == 0 ? low.Y : high.Y, (i & 4) == 0 ? low.Z : high.Z), way));
        }
        foreach (var child in thing.children)
            if (child.active && child.rect is null && child.Get<Collider>() is null) bounds = Around(bounds, child, child.local * way);
        return bounds;
    }

    ColliderShape Kind => shape == ColliderShape.Fit ? ColliderShape.Box : shape;
    float Radius => size == default ? MathF.Max(_half.X, MathF.Max(_half.Z, Kind == ColliderShape.Ball ? _half.Y : 0)) : size.X;
    float Height => size == default ? _half.Y * 2 : size.Y;

    /// <summary>The upright box around it in the world.</summary>
    public Bounds bounds
    {
        get
        {
            Follow();
            var turned = JMatrix.CreateFromQuaternion(turn);
            Vector3 Reach(JVector axis) => FromJ(JVector.Transform(Farthest(JVector.TransposedTransform(axis, turned)), turned));
            var half = new Vector3(Reach(JVector.UnitX).X, Reach(JVector.UnitY).Y, Reach(JVector.UnitZ).Z);
            return new(FromJ(place) - half, FromJ(place) + half);
        }
    }

    /// <summary>Its point that is nearest to another; the point itself when it lies inside.</summary>
    public Vector3 ClosestPoint(Vector3 point) => Physics.ClosestPoint(this, point);

    /// <summary>Its corners as code draws and asks for them: the middle and half the size in the object's own space.</summary>
    public (Vector3 middle, Vector3 half) box => (_middle, _half);

    /// <summary>Takes over where the object is now.</summary>
    internal void Follow()
    {
        var way = owner.world;
        var at = Vector3.Transform(_middle, way);
        var q = owner.worldRotation;
        (place, turn) = (new(at.X, at.Y, at.Z), new(q.X, q.Y, q.Z, q.W));
        var scale = owner.worldScale;
        _scale = Vector3.Abs(scale);
        var largest = MathF.Max(_scale.X, MathF.Max(_scale.Y, _scale.Z));
        reach = Kind switch { ColliderShape.Ball => Radius * largest, ColliderShape.Capsule => MathF.Max(Height / 2, Radius) * largest, _ => (_half * _scale).Length() };
    }

    Vector3 _scale = Vector3.One;

    /// <summary>The shape as the narrow checks want it.</summary>
    internal Support Support => new(this);

    internal RigidBodyShape Solid()
    {
        Measure();                                          // its body may be switched on before it
        Follow();
        return Kind switch
        {
            ColliderShape.Ball => new SphereShape(Radius * _scale.X),
            ColliderShape.Capsule => new CapsuleShape(Radius * _scale.X, MathF.Max(0.001f, Height * _scale.Y - 2 * Radius * _scale.X)),
            _ => new BoxShape(ToJ(_half * _scale * 2)),
        };
    }

    internal static JVector ToJ(Vector3 v) => new(v.X, v.Y, v.Z);
    internal static Vector3 FromJ(JVector v) => new(v.X, v.Y, v.Z);

    internal JVector Farthest(in JVector direction)
    {
        switch (Kind)
        {
            case ColliderShape.Ball:
                return JVector.NormalizeSafe(direction) * (Radius * _scale.X);
            case ColliderShape.Capsule:
                var radius = Radius * _scale.X;
                var tip = MathF.Max(0, Height * _scale.Y / 2 - radius);
                return JVector.NormalizeSafe(direction) * radius + new JVector(0, direction.Y >= 0 ? tip : -tip, 0);
            default:
                var half = _half * _scale;
                return new(direction.X >= 0 ? half.X : -half.X, direction.Y >= 0 ? half.Y : -half.Y, direction.Z >= 0 ? half.Z : -half.Z);
        }
    }
}

/// <summary>A collider seen from its middle, unturned.</summary>
readonly struct Support(Collider collider) : ISupportMappable
{
    public void SupportMap(in JVector direction, out JVector result) => result = collider.Farthest(direction);
    public void GetCenter(out JVector point) => point = JVector.Zero;
}
