using System.Numerics;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Engine;

public enum ColliderShape { Fit, Box, Ball, Capsule, Mesh }

/// <summary>
/// What rays, triggers and bodies meet. Without a size it fits what its object shows. On an object with a
/// <see cref="Body"/>, or below one, it moves with that body; alone it stands still until a script moves it.
/// </summary>
public sealed class Collider : Behaviour
{
    ColliderShape _shape;
    Vector3 _size, _center, _half, _middle;
    Vector3[]? _triangles;
    bool _isTrigger, _isMeasured;

    [Field, Short("collider")] public ColliderShape shape { get => _shape; set { _shape = value; Refit(); } }
    /// <summary>Of a ball x is its radius; of a capsule x is the radius and y the whole height.</summary>
    [Field] public Vector3 size { get => _size; set { _size = value; Refit(); } }
    [Field] public Vector3 center { get => _center; set { _center = value; Refit(); } }
    /// <summary>Notices what goes in and out, and stops nothing.</summary>
    [Field] public bool isTrigger { get => _isTrigger; set => SetTrigger(value); }

    /// <summary>
    /// For a <see cref="ColliderShape.Mesh"/> made by code: three corners a triangle in the object's own space,
    /// cross(b - a, c - a) pointing outwards. Else it takes the triangles of the model.
    /// </summary>
    public Vector3[]? triangles { get => _triangles; set { _triangles = value; Refit(); } }

    /// <summary>The body that carries it, or none.</summary>
    public Body? body { get; internal set; }

    /// <summary>The upright box around it in the world.</summary>
    public Bounds bounds { get { Measure(); return new(extent.box.Min, extent.box.Max); } }

    /// <summary>The middle and half the size of its box in the object's own space.</summary>
    public (Vector3 middle, Vector3 half) box { get { Measure(); return (_middle, _half); } }

    /// <summary>Its point that is nearest to another; the point itself when it lies inside.</summary>
    public Vector3 ClosestPoint(Vector3 point)
    {
        Measure();
        return extent.Nearest(point);
    }

    void SetTrigger(bool value)
    {
        if (_isTrigger == value) return;
        if (isOn) Physics.Current.Part(this);
        _isTrigger = value;
        Refit();
    }

    /// <summary>Measures again, after its object has got another look.</summary>
    public void Refit()
    {
        _isMeasured = false;
        if (isOn) Physics.Current.Moved(owner);
    }

    protected override void Enabled()
    {
        owner.watchers++;
        _isMeasured = false;
        Physics.Current.Add(this);
    }

    protected override void Disabled()
    {
        owner.watchers--;
        Physics.Current.Remove(this);
    }

    // ---- where it is

    internal readonly Extent extent = new();
    internal readonly uint number = ++_count;
    internal int movedAt;                                   // the physics step that last found it elsewhere
    Vector3 _scale;
    Vector3[] _surface = [];
    static uint _count;

    /// <summary>Takes over where the object is now. True when its form is another one than before.</summary>
    internal bool Measure()
    {
        var scale = Vector3.Max(Vector3.Abs(owner.worldScale), new(0.001f));
        var isNew = !_isMeasured || scale != _scale;
        if (isNew) Form(scale);
        extent.Put(Vector3.Transform(_middle, owner.world), owner.worldRotation);
        return isNew;
    }

    void Form(Vector3 scale)
    {
        if (!_isMeasured)
        {
            _surface = _shape == ColliderShape.Mesh ? _triangles ?? Surface() : [];
            (_middle, _half) = _shape != ColliderShape.Mesh && _size != default ? (_center, HalfOfSize()) : Around();
        }
        (_isMeasured, _scale) = (true, scale);
        var kind = _shape == ColliderShape.Fit ? ColliderShape.Box : _shape;
        extent.Form(kind, _half * scale, [.. _surface.Select(corner => (corner - _middle) * scale)]);
    }

    Vector3 HalfOfSize() => _shape switch
    {
        ColliderShape.Ball => new(_size.X),
        ColliderShape.Capsule => new(_size.X, _size.Y / 2, _size.X),
        _ => _size / 2,
    };

    (Vector3, Vector3) Around()
    {
        var bounds = Bounds.None;
        foreach (var corner in _surface) bounds = bounds.With(corner);
        if (_shape != ColliderShape.Mesh) bounds = Around(bounds, owner, Matrix4x4.Identity);
        return bounds.Low.X > bounds.High.X ? (_center, new(0.5f)) : (bounds.middle + _center, bounds.size / 2);
    }

    /// <summary>What an object shows, with all in it that has no collider of its own.</summary>
    static Bounds Around(Bounds bounds, SceneObject thing, Matrix4x4 way)
    {
        if (thing.Get<Model>() is { } model && model.meshes.triangles > 0)
        {
            var (low, high) = (model.meshes.bounds.Low, model.meshes.bounds.High);
            for (var i = 0; i < 8; i++)
            {
                var corner = new Vector3((i & 1) == 0 ? low.X : high.X, (i & 2) == 0 ? low.Y : high.Y, (i & 4) == 0 ? low.Z : high.Z);
                bounds = bounds.With(Vector3.Transform(corner, way));
            }
        }
        foreach (var child in thing.children)
            if (child.active && child.rect is null && child.Get<Collider>() is null) bounds = Around(bounds, child, child.local * way);
        return bounds;
    }

    Vector3[] Surface()
    {
        var corners = new List<Vector3>();
        Collect(owner, Matrix4x4.Identity);
        return [.. corners];

        void Collect(SceneObject thing, Matrix4x4 way)
        {
            if (thing.Get<Model>() is { } model)
                foreach (var corner in model.meshes.corners) corners.Add(Vector3.Transform(corner.Place, way));
            foreach (var child in thing.children)
                if (child.active && child.rect is null && child.Get<Collider>() is null) Collect(child, child.local * way);
        }
    }

    /// <summary>Where it sits on its body.</summary>
    internal (Vector3 at, Quaternion turn) seat { get; private set; }

    /// <summary>True when it has moved against its body.</summary>
    internal bool TakeSeat()
    {
        if (!Extent.IsSomewhere(body!.owner.worldPosition)) return false;
        var back = Quaternion.Conjugate(body.owner.worldRotation);
        var (at, turn) = (Vector3.Transform(extent.place - body.owner.worldPosition, back), back * extent.turn);
        if ((at - seat.at).LengthSquared() < 1e-6f && MathF.Abs(Quaternion.Dot(turn, seat.turn)) > 0.99999f) return false;
        seat = (at, turn);
        return true;
    }

    /// <summary>What the tree of all colliders holds of it.</summary>
    internal readonly Leaf leaf;
    public Collider() => leaf = new(this);

    internal sealed class Leaf(Collider owner) : IDynamicTreeProxy
    {
        public readonly Collider collider = owner;
        public int SetIndex { get; set; } = -1;
        public int NodePtr { get; set; }
        public JVector Velocity => default;
        public JBoundingBox WorldBoundingBox => collider.extent.box;
    }
}
