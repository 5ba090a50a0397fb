namespace VogTools.External;

/// <summary>A behaviour of which a scene has one. A copy that comes later removes itself.</summary>
public abstract class SingletonBehaviour<T> : Behaviour where T : SingletonBehaviour<T>
{
    static T? _instance;

    /// <summary>What happens to a second one: true removes it, false lets it take over.</summary>
    public bool destroyIfExist = true;

    /// <summary>The registered one, also when it has just been destroyed: ask <see cref="HasInstance"/> first.</summary>
    public static T Instance => _instance!;
    public static bool HasInstance => _instance.IsAlive();
    /// <summary>The one of this scene, or none: <c>Here?.Do()</c>.</summary>
    public static T? Here => HasInstance ? _instance : null;

    protected override void Created()
    {
        if (destroyIfExist && HasInstance)
        {
            owner.Destroy();
            return;
        }
        _instance = (T)this;
        Initialise();
    }

    public virtual void Initialise() { }

    protected override void Destroyed() { if (_instance == this) _instance = null; }
}

/// <summary>One that lives on when the scene changes.</summary>
public abstract class SingletonBehaviourNoDestroy<T> : SingletonBehaviour<T> where T : SingletonBehaviourNoDestroy<T>
{
    protected override void Created()
    {
        base.Created();
        owner.survivesScenes = true;
    }
}
