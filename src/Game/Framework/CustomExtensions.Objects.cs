using System.Numerics;

namespace Streetlore;

// Things of the scene and their behaviours.
partial class CustomExtensions
{
    public static T AddAndGetComponent<T>(this Behaviour beside) where T : Behaviour, new() => beside.owner.AddAndGetComponent<T>();
    public static T AddAndGetComponent<T>(this SceneObject thing) where T : Behaviour, new() => thing.GetOrAdd<T>();
    public static void RemoveComponent<T>(this Behaviour beside) where T : Behaviour
    {
        if (beside.owner.Get<T>() is { } found) beside.owner.Remove(found);
    }

    /// <summary>One of each object that has it: children before their parents.</summary>
    public static List<T> GetAllComponents<T>(this SceneObject? thing) where T : class
    {
        var found = new List<T>();
        if (thing is null) return found;
        foreach (var child in thing.children) found.AddRange(child.GetAllComponents<T>());
        if (thing.Get<T>() is { } own) found.Add(own);
        return found;
    }

    /// <summary>All that lies below an object, parents before their children.</summary>
    public static List<T> GetComponentsInChildrenRecursively<T>(this SceneObject thing, List<T> list) where T : class
    {
        foreach (var child in thing.children)
        {
            list.AddRange(child.behaviours.OfType<T>());
            child.GetComponentsInChildrenRecursively(list);
        }
        return list;
    }

    /// <summary>Its own, or the first one below it.</summary>
    public static T? FirstWithin<T>(this SceneObject thing) where T : class
        => thing.Get<T>() ?? thing.children.Select(child => child.FirstWithin<T>()).FirstOrDefault(found => found is not null);

    /// <summary>A child by its way from here: "Background/Okay". A template that lacks it is told at once.</summary>
    public static SceneObject At(this SceneObject thing, string path)
        => path.Split('/').Aggregate(thing, (at, name) => at.children.FirstOrDefault(child => child.name == name)
            ?? throw new InvalidOperationException($"{thing.name} has no {path}."));

    public static void SetLayer(this SceneObject thing, string layerName, bool recursively)
        => thing.SetLayer((int)Enum.Parse<Layer>(layerName), recursively);

    public static void SetLayer(this SceneObject thing, int layer, bool recursively = true)
    {
        thing.layer = layer;
        if (!recursively) return;
        foreach (var child in thing.children) child.SetLayer(layer);
    }

    /// <summary>Someone still holds it, but it is no more.</summary>
    public static bool IsDestroyed(this SceneObject? thing) => thing is not null && !thing.IsAlive();

    /// <summary>Anywhere in a box around its object's middle.</summary>
    public static Vector3 GetRandomPointInsideCollider(this Collider box)
    {
        var half = box.box.half;
        return box.owner.TransformPoint(new(Chance.Range(-half.X, half.X), Chance.Range(-half.Y, half.Y), Chance.Range(-half.Z, half.Z)));
    }
}

public static class ObjectExtensions
{
    public static void Destroy(SceneObject? thing, bool deleteAsset = false) { if (thing.IsAlive()) thing.Destroy(); }
}
