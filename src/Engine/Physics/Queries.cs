/*
 * Answers what a ray meets, what a moving ball meets and what stands in a room. Each question
 * first takes over what scripts have moved, then lets the tree gather candidates in _near, then
 * drops those of the wrong layer or kind, and only then lets the exact shape decide. Rays and
 * balls share Hits and differ in whether the nearest or a sorted copy is returned; rooms go
 * through In or IsFree. _near, _hits and _ball are used again by the next question, so none of
 * them may be handed to a caller.
 */
using System.Numerics;
using Jitter2.Collision;
using Jitter2.DataStructures;
using Jitter2.LinearMath;

namespace Engine;

// What is there? Triggers answer as well, unless told otherwise.
partial class Physics
{
    /// <summary>Everything but the pictures' own layer.</summary>
    public const int AllLayers = ~(1 << 20);

    /// <summary>The nearest thing that a ray comes into from outside; never one that it starts in.</summary>
    public static bool Raycast(Ray ray, out Hit hit, float distance = float.PositiveInfinity, int layers = AllLayers, bool triggers = true)
        => Nearest(Current.Hits(ray, 0, distance, layers, triggers, false), out hit);

    /// <summary>All that a ray comes into, the nearest first.</summary>
    public static List<Hit> RaycastAll(Ray ray, float distance = float.PositiveInfinity, int layers = AllLayers, bool triggers = true)
        => Sorted(Current.Hits(ray, 0, distance, layers, triggers, false));

    /// <summary>The first thing that a ball meets on its way.</summary>
    /// <param name="alsoInside">What it overlaps at the start counts as well, at distance 0.</param>
    public static bool SphereCast(Ray ray, float radius, out Hit hit,
        float distance = float.PositiveInfinity, int layers = AllLayers, bool triggers = true, bool alsoInside = false)
        => Nearest(Current.Hits(ray, radius, distance, layers, triggers, alsoInside), out hit);

    /// <summary>All that a ball meets on its way through, the nearest first.</summary>
    public static List<Hit> SphereCastAll(Ray ray, float radius,
        float distance = float.PositiveInfinity, int layers = AllLayers, bool triggers = true, bool alsoInside = false)
        => Sorted(Current.Hits(ray, radius, distance, layers, triggers, alsoInside));

    /// <summary>
    /// The list is in the order in which the tree finds things, not by distance, and belongs to the
    /// caller.
    /// </summary>
    public static List<Collider> OverlapSphere(Vector3 middle, float radius, int layers = AllLayers, bool triggers = true)
        => Current.In(Extent.Ball(middle, radius), layers, triggers);

    public static List<Collider> OverlapBox(Vector3 middle, Vector3 half, Quaternion turn, int layers = AllLayers, bool triggers = true)
        => Current.In(Extent.Box(middle, half, turn), layers, triggers);

    // ---- how

    readonly List<Collider> _near = [];
    /// <summary>
    /// Filled by Hits and valid until its next call; Nearest and Sorted take out what they need at
    /// once.
    /// </summary>
    readonly List<Hit> _hits = [];
    readonly Extent _ball = new();

    /// <summary>
    /// The tree hands each proxy it finds to this sink, which holds only a reference to the list,
    /// so copying the struct loses nothing.
    /// </summary>
    readonly struct Found(List<Collider> list) : ISink<IDynamicTreeProxy>
    {
        public void Add(in IDynamicTreeProxy item) => list.Add(((Collider.Leaf)item).collider);
    }

    /// <summary>
    /// Compares boxes only, so _near may hold colliders whose shape lies outside; the callers still
    /// have to test the shape.
    /// </summary>
    void FindNear(in JBoundingBox box)
    {
        _near.Clear();
        var found = new Found(_near);
        _tree.Query(ref found, box);
    }

    /// <summary>
    /// Each layer is one bit of the mask: for layer 20, AllLayers shifted right by 20 ends in 0, so
    /// it does not fit. The &amp; 31 keeps the shift within the 32 bits of an int.
    /// </summary>
    static bool Fits(Collider collider, int layers, bool triggers) => (layers >> (collider.owner.layer & 31) & 1) != 0 && (triggers || !collider.isTrigger);

    List<Hit> Hits(Ray ray, float radius, float distance, int layers, bool triggers, bool alsoInside)
    {
        Settle();                                           // scripts may have moved things in this very frame
        _hits.Clear();
        // Without a direction nothing can be normalised, so there are no hits, not even for a ball
        // that already overlaps something.
        if (ray.direction.LengthSquared() < 1e-12f) return _hits;
        // With length 1, the way along the ray is a distance in the world and can be compared with
        // the limit.
        ray = ray with { direction = Vector3.Normalize(ray.direction) };
        // A radius of 0 or less is asked as a plain ray, and alsoInside then has no effect.
        if (radius > 0) Sweep(ray, radius, MathF.Min(distance, Far), layers, triggers, alsoInside);
        else
        {
            _near.Clear();
            var found = new Found(_near);
            // The tree follows the ray without a limit; the distance is checked below, against the
            // exact way.
            _tree.Query(ref found, ray.origin, ray.direction);
            foreach (var collider in _near)
                if (Fits(collider, layers, triggers) && collider.extent.Meets(ray, out var way, out var normal) && way <= distance)
                    _hits.Add(new(collider, ray.At(way), normal, way));
        }
        return _hits;
    }

    /// <summary>
    /// A ball's path needs a finite end: with an infinite one, a direction of 0 along an axis would
    /// give NaN (0 times infinity) as a corner of the box.
    /// </summary>
    const float Far = 20000;

    void Sweep(Ray ray, float radius, float distance, int layers, bool triggers, bool alsoInside)
    {
        _ball.Form(ColliderShape.Ball, new(radius), []);
        _ball.Put(ray.origin, Quaternion.Identity);
        var (from, to) = (ray.origin, ray.At(distance));
        // The box around the whole path, wider by the radius on all sides: a ball of radius 1
        // going 10 along x from the origin gives (-1, -1, -1) to (11, 1, 1).
        var swept = new JBoundingBox(Vector3.Min(from, to) - new Vector3(radius), Vector3.Max(from, to) + new Vector3(radius));
        FindNear(swept);
        foreach (var collider in _near)
        {
            if (!Fits(collider, layers, triggers)) continue;
            // What the ball overlaps at the start is either reported at distance 0, facing against
            // the direction, or left out; it never reaches the sweep test below.
            if (collider.extent.Overlaps(_ball))
            {
                if (alsoInside) _hits.Add(new(collider, ray.origin, -ray.direction, 0));
            }
            else if (collider.extent.Stops(_ball, ray.direction, swept, out var way, out var point, out var normal) && way <= distance)
                _hits.Add(new(collider, point, normal, way));
        }
    }

    static bool Nearest(List<Hit> hits, out Hit nearest)
    {
        // An empty collider marks that nothing has been found yet. At equal distances the earlier
        // hit stays.
        nearest = default;
        foreach (var hit in hits)
            if (nearest.collider is null || hit.distance < nearest.distance) nearest = hit;
        return nearest.collider is not null;
    }

    static List<Hit> Sorted(List<Hit> hits)
    {
        hits.Sort(static (a, b) => a.distance.CompareTo(b.distance));
        // A copy, as the next question clears the list that was sorted.
        return [.. hits];
    }

    /// <summary>Whether nothing solid of these layers stands in a place.</summary>
    internal bool IsFree(Extent room, int layers)
    {
        Settle();
        FindNear(room.box);
        // Triggers are left out, and the first solid overlap settles the answer.
        foreach (var collider in _near)
            if (Fits(collider, layers, false) && collider.extent.Overlaps(room)) return false;
        return true;
    }

    List<Collider> In(Extent room, int layers, bool triggers)
    {
        Settle();
        FindNear(room.box);
        var found = new List<Collider>();
        foreach (var collider in _near)
            if (Fits(collider, layers, triggers) && collider.extent.Overlaps(room)) found.Add(collider);
        return found;
    }
}
