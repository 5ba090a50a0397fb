using System.Runtime.InteropServices;

namespace VogTools.ECS.Framework;

/// <summary>
/// Owns every entity and component of the running scene. Nothing is made anew while something free can serve, and of
/// each component type that anyone asked for there is a live list, kept up to date with every change.
/// </summary>
public sealed class Pool
{
    static Pool? _pool;

    List<ECS_Entity> entities = [];
    Queue<ECS_Entity> entitiesPool = new();
    Dictionary<Type, IStore> _stores = [];

    public Pool() => _pool = this;

    public static Pool pool => _pool ?? new Pool();

    // ---- entities

    public static ECS_Entity AddEntity(string theName)
    {
        var home = pool;
        if (!home.entitiesPool.TryDequeue(out var entity)) entity = new ECS_Entity(home);
        entity.AssignName(home, theName);
        home.entities.Add(entity);
        return entity;
    }

    /// <summary>Gives an entity back with all it has, also with what came when it was free already.</summary>
    public static void ReleaseEntity(ECS_Entity theEntity)
    {
        if (theEntity.isEnding) return;
        var home = pool;
        theEntity.Release(home);
        var at = home.entities.LastIndexOf(theEntity);                  // what came last mostly goes first
        if (at < 0) return;
        home.entities.RemoveAt(at);
        home.entitiesPool.Enqueue(theEntity);
    }

    public static void ReleaseEntity(List<ECS_Entity> theEntities)
    {
        for (var i = theEntities.Count - 1; i >= 0; i--) ReleaseEntity(theEntities[i]);
    }

    // ---- what systems ask for

    /// <summary>The visible components of a type: the pool's own list. Whoever changes it walks it from its end.</summary>
    public static List<T> GetAccessComponentList<T>() where T : ECS_Component, new()
    {
        var home = pool;
        return home.StoreOf<T>().live ??= home.Scan<T>();
    }

    /// <summary>All components of a type, to walk forwards, as fast as an array. Meanwhile none of them may come or go.</summary>
    public static ReadOnlySpan<T> Each<T>() where T : ECS_Component, new() => CollectionsMarshal.AsSpan(GetAccessComponentList<T>());

    List<T> Scan<T>() where T : ECS_Component, new()
    {
        var found = new List<T>();
        foreach (var entity in entities)
            if (entity.Visible(typeof(T)) is T component) found.Add(component);
        return found;
    }

    public static void ReleaseAllEntityWithComponent<T>() where T : ECS_Component, new()
    {
        var live = GetAccessComponentList<T>();
        for (var i = live.Count - 1; i >= 0; i--)
            if (i < live.Count) ReleaseEntity(live[i].Entity);          // one release may bring others along
    }

    public static void ReleaseComponentInPool<T>() where T : ECS_Component, new()
    {
        var live = GetAccessComponentList<T>();
        for (var i = live.Count - 1; i >= 0; i--)
            if (i < live.Count) live[i].Entity.RemoveComponent<T>();
    }

    public static List<ECS_Entity> GetEntityWithComponent(Type t) => pool.entities.FindAll(entity => entity.HasComponent(t));
    public List<ECS_Entity> GetEntityWithComponents(Type[] t) => entities.FindAll(entity => Array.Exists(t, entity.HasComponent));

    /// <summary>Nobody is left who would answer them.</summary>
    public static void ReleaseSignals()
    {
        foreach (var entity in pool.entities.ToArray()) if (entity.isSignal) ReleaseEntity(entity);
    }

    /// <summary>Ends everything that lives. What is made afterwards is new.</summary>
    public static void CleanAll()
    {
        var home = pool;
        foreach (var entity in home.entities.ToArray())                 // what one gives up may release another
            entity.Release(home);
        home.entities = [];
        home.entitiesPool = new();
        home._stores = [];
    }

    // ---- what entities ask for

    internal T AddComponent<T>() where T : ECS_Component, new()
    {
        var store = StoreOf<T>();
        if (!store.free.TryDequeue(out var component)) component = new T();
        component.isFree = false;
        store.live?.Add(component);
        component.OnInit(this);
        return component;
    }

    internal void RemoveComponent(Type t, ECS_Component c) { if (_stores.TryGetValue(t, out var store)) store.Free(c); }
    internal void HideComponent(Type t, ECS_Component c) { if (_stores.TryGetValue(t, out var store)) store.Hide(c); }
    internal void UnHideComponent(Type t, ECS_Component c) { if (_stores.TryGetValue(t, out var store)) store.UnHide(c); }

    Store<T> StoreOf<T>() where T : ECS_Component, new()
    {
        if (_stores.TryGetValue(typeof(T), out var known)) return (Store<T>)known;
        var store = new Store<T>();
        _stores[typeof(T)] = store;
        return store;
    }

    interface IStore
    {
        void Free(ECS_Component component);
        void Hide(ECS_Component component);
        void UnHide(ECS_Component component);
    }

    /// <summary>The free components of one exact type, oldest first, and the live list once someone has asked for it.</summary>
    sealed class Store<T> : IStore where T : ECS_Component
    {
        public readonly Queue<T> free = new();
        public List<T>? live;

        public void Free(ECS_Component component)
        {
            component.isFree = true;
            free.Enqueue((T)component);
            Hide(component);
        }

        public void Hide(ECS_Component component)
        {
            if (live is null) return;
            var at = live.LastIndexOf((T)component);
            if (at >= 0) live.RemoveAt(at);
        }

        public void UnHide(ECS_Component component)
        {
            if (live is not null && !live.Contains((T)component)) live.Add((T)component);
        }
    }
}
