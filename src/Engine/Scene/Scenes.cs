using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Something on its way: how far it is, and what became of it. Routines can wait for it, and so can <c>await</c>.</summary>
public class Loading
{
    Action<Loading>? _completed;

    internal Loading(string address) => this.address = address;

    public string address { get; }
    public float progress { get; internal set; }
    public bool isDone { get; private set; }
    public Exception? failure { get; private set; }
    public bool hasFailed => failure is not null;
    /// <summary>What the load of an object or scene has made.</summary>
    public SceneObject? made { get; internal set; }

    /// <summary>Told in either case, at once when it is over already.</summary>
    public event Action<Loading> Completed { add { if (isDone) value(this); else _completed += value; } remove => _completed -= value; }

    internal void End(Exception? failed = null)
    {
        (failure, isDone) = (failed, true);
        if (failed is null) progress = 1;
        var completed = _completed?.GetInvocationList() ?? [];
        _completed = null;
        foreach (var told in completed)                     // one that fails keeps nobody else waiting
        {
            try { ((Action<Loading>)told)(this); }
            catch (Exception e) { Log.Error($"What followed the load of \"{address}\" failed", e); }
        }
    }

    /// <summary>Its end as a task: it never throws, the handle tells what went wrong.</summary>
    public TaskAwaiter GetAwaiter()
    {
        var end = new TaskCompletionSource();
        Completed += _ => end.TrySetResult();
        return end.Task.GetAwaiter();
    }
}

/// <summary>A template, picture, sound or text on its way.</summary>
public sealed class Loading<T> : Loading where T : class, IAsset
{
    internal Loading(string address) : base(address) { }

    /// <summary>None until it has arrived, and for good when it has failed.</summary>
    public T? asset { get; internal set; }
}

/// <summary>Loads scenes and objects by their address. One scene takes the place of the last; what is marked to survive stays.</summary>
public static class Scenes
{
    /// <summary>The address of the running scene.</summary>
    public static string active { get; private set; } = "";

    /// <summary>A scene that cannot be read leaves the old one standing.</summary>
    public static Loading Load(string address) => Assets.Begin(new Loading(address), LoadScene);

    static IEnumerator<float> LoadScene(Loading load)
    {
        var template = Assets.Find<Template>("scenes/" + load.address) ?? Content.Current[load.address];
        while (!template.isBuilt) yield return 0.5f;
        yield return 0.5f;
        Clear();
        active = load.address;
        load.made = template.Make();
        Content.Current.ForgetOld();
    }

    /// <summary>Makes the objects of a template in the running scene, in a later frame.</summary>
    public static Loading Instantiate(string address, SceneObject? parent = null) => Assets.Begin(new Loading(address), load => Make(load, parent));

    static IEnumerator<float> Make(Loading load, SceneObject? parent)
    {
        var template = Content.Current[load.address];
        while (!template.isBuilt) yield return 0.5f;
        yield return 0.5f;
        if (parent is not null && !parent.IsAlive()) throw new DestroyedException(load.address);
        load.made = template.Make(parent);
    }

    static void Clear()
    {
        PathFollower.isPaused = false;                      // whoever held the last scene still has gone with it
        foreach (var thing in Host.Current.roots.ToArray())
            if (!thing.survivesScenes) thing.End(withScene: true);
    }

    internal static void Reset()
    {
        active = "";
        PathFollower.isPaused = false;
        Assets.Reset();
    }
}

/// <summary>Screens of a scene: made on the window's canvas, below what survives there, and gone with the scene.</summary>
public sealed class OnScreen : Behaviour
{
    public Template template = null!;
    SceneObject? _made;

    protected override void Created()
    {
        if (Canvas.Main is not { } canvas || !canvas.IsAlive()) return;
        _made = template.Make(canvas.owner);
        _made.SetParent(canvas.owner, 0);
    }

    protected override void Destroyed() { if (_made.IsAlive()) _made!.End(withScene: true); }
}
