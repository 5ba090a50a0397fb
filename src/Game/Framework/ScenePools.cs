namespace Streetlore;

/// <summary>All that is kept to be used again belongs to the running scene: it is forgotten together when the scene goes.</summary>
public static class ScenePools
{
    static readonly List<Action> Clearings = [];

    public static void Add(Action clear) => Clearings.Add(clear);
    public static void Clear() { foreach (var clear in Clearings) clear(); }
}

/// <summary>Things of one kind that wait to be used again.</summary>
public sealed class ScenePool<T> where T : Behaviour
{
    readonly Stack<T> _free = [];

    public ScenePool() => ScenePools.Add(Clear);

    public void Keep(T thing) => _free.Push(thing);
    public void Clear() => _free.Clear();

    /// <summary>None when there is nothing left but what went with its scene.</summary>
    public T? Take()
    {
        while (_free.TryPop(out var thing))
            if (thing.IsAlive()) return thing;
        return null;
    }
}
