namespace VogTools.ECS.Framework;

/// <summary>A named holder of at most one component of each exact type. A hidden one keeps its data, unseen by systems.</summary>
public sealed class ECS_Entity
{
    const string Free = "Released";

    readonly Pool pool;
    readonly Dictionary<Type, ECS_Component> mComponents = [], mHideComponents = [];
    static readonly List<(Type, ECS_Component)> Leaving = [];

    internal ECS_Entity(Pool home) => pool = home;

    public string name { get; private set; } = Free;
    public bool Released { get; private set; } = true;

    /// <summary>Its components are on their way out: one of them may want to end it, too.</summary>
    internal bool isEnding { get; private set; }

    /// <summary>It says something, and stands for nothing else.</summary>
    internal bool isSignal => mHideComponents.Count == 0 && mComponents.Values.All(component => component is ECS_Signal);

    internal void AssignName(Pool OnlyForPool, string theName)
    {
        Release(OnlyForPool);                               // what came after its end is not for the next owner
        name = theName;
        Released = false;
    }

    public T AddComponent<T>() where T : ECS_Component, new()
    {
        if (mComponents.TryGetValue(typeof(T), out var known)) return (T)known;
        if (UnHide<T>() is { } hidden) return hidden;
        var component = pool.AddComponent<T>();
        component.Entity = this;
        mComponents.Add(typeof(T), component);
        return component;
    }

    public T? AccessComponent<T>() where T : ECS_Component
        => mComponents.TryGetValue(typeof(T), out var shown) || mHideComponents.TryGetValue(typeof(T), out shown) ? (T)shown : null;

    public void RemoveComponent<T>() where T : ECS_Component
    {
        if (mComponents.Remove(typeof(T), out var component) || mHideComponents.Remove(typeof(T), out component))
            GiveBack(typeof(T), component);
    }

    public void Hide<T>() where T : ECS_Component
    {
        if (!mComponents.Remove(typeof(T), out var component)) return;
        mHideComponents.Add(typeof(T), component);
        pool.HideComponent(typeof(T), component);
    }

    public T? UnHide<T>() where T : ECS_Component
    {
        if (!mHideComponents.Remove(typeof(T), out var component)) return null;
        mComponents.Add(typeof(T), component);
        pool.UnHideComponent(typeof(T), component);
        return (T)component;
    }

    public bool HasComponent(Type t) => mComponents.ContainsKey(t);
    internal ECS_Component? Visible(Type t) => mComponents.GetValueOrDefault(t);

    internal void Release(Pool ShouldOnlyCalledByPool)
    {
        if (isEnding) return;
        (isEnding, Released, name) = (true, true, Free);
        Release(mComponents);
        Release(mHideComponents);
        isEnding = false;
    }

    /// <summary>What a component gives up may release further entities: each works on its own part of the list.</summary>
    void Release(Dictionary<Type, ECS_Component> components)
    {
        var start = Leaving.Count;
        foreach (var (type, component) in components) Leaving.Add((type, component));
        var end = Leaving.Count;
        for (var i = start; i < end; i++) GiveBack(Leaving[i].Item1, Leaving[i].Item2);
        Leaving.RemoveRange(start, end - start);
        components.Clear();
    }

    /// <summary>
    /// One that cannot end well must not stay in the lists that systems walk. One that a sibling has given up already is
    /// free, or serves another entity by now.
    /// </summary>
    void GiveBack(Type type, ECS_Component component)
    {
        if (component.isFree || component.Entity != this) return;
        try { component.OnRelease(pool); }
        catch (Exception e) { Log.Error($"{type.Name} failed to end", e); }
        pool.RemoveComponent(type, component);
    }
}

/// <summary>State that systems work on. One that is used again keeps its old values: whoever adds it fills it.</summary>
public abstract class ECS_Component : IntFloat
{
    public ECS_Entity Entity { get; internal set; } = null!;
    public bool Released { get; private set; }
    /// <summary>It waits in the pool for its next entity.</summary>
    internal bool isFree;
    int _life;

    /// <summary>Comes before <see cref="Entity"/> names the new owner.</summary>
    public virtual void OnInit(Pool p)
    {
        Released = false;
        _life++;
    }

    public virtual void OnRelease(Pool p) => Released = true;

    /// <summary>For what arrives later: tells then whether this life has gone on, as the component may serve another entity by that time.</summary>
    public Func<bool> LivesOn()
    {
        var life = _life;
        return () => !Released && _life == life;
    }

    public T? AccessComponent<T>() where T : ECS_Component => Entity.AccessComponent<T>();
    public T AddComponent<T>() where T : ECS_Component, new() => Entity.AddComponent<T>();
}

/// <summary>A component of which a scene has one, reached without asking the pool.</summary>
public abstract class ECS_SingleComponent<T> : ECS_Component where T : ECS_SingleComponent<T>
{
    static T? _instance;

    public static T Instance => _instance!;
    public static bool HasInstance => _instance is not null;
    public static T? Here => _instance;

    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        if (_instance is null) _instance = (T)this;
        else Log.Error("Error: double instance: " + typeof(T).Name);
    }

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        if (_instance == this) _instance = null;
    }
}

/// <summary>Leads from a thing in the scene to the entity that stands for it.</summary>
public sealed class EntityLinker : Behaviour
{
    public ECS_Entity e { get; private set; } = null!;

    public EntityLinker Link(ECS_Entity theE)
    {
        e = theE;
        return this;
    }
}
