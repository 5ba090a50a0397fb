using System.Numerics;

namespace Engine;

public readonly record struct Ray(Vector3 origin, Vector3 direction)
{
    public Vector3 At(float distance) => origin + direction * distance;
}

/// <summary>What a ray or a sweep has met, and the way out of its surface.</summary>
public readonly record struct Hit(Collider collider, Vector3 point, Vector3 normal, float distance)
{
    public SceneObject owner => collider.owner;
    /// <summary>The whole thing: what carries the body, else what carries the collider.</summary>
    public SceneObject thing => collider.body?.owner ?? collider.owner;
}

/// <summary>Two solid things that touch, told to each of them: the other one, where, the way away from it, and how fast they met.</summary>
public readonly record struct Contact(Collider collider, Vector3 point, Vector3 normal, float speed);

/// <summary>
/// For behaviours that want to know who comes into a trigger, or into which trigger they come. One of the two needs a
/// <see cref="Body"/>. Who is switched off or destroyed inside leaves, too.
/// </summary>
public interface ITrigger
{
    void TriggerEnter(Collider other) { }
    /// <summary>In every later step until it leaves.</summary>
    void TriggerStay(Collider other) { }
    void TriggerExit(Collider other) { }
}

/// <summary>For behaviours that want to know what they bump into. One of the two must move by weight.</summary>
public interface ICollision
{
    void CollisionEnter(Contact contact) { }
    /// <summary>In every later step, until they part or rest.</summary>
    void CollisionStay(Contact contact) { }
    void CollisionExit(Collider other) { }
}
