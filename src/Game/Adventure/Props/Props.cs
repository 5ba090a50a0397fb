namespace Streetlore;

/// <summary>A part of a prop that has states of its own.</summary>
public sealed class PropPart : Behaviour
{
    public string partKey = "";
    public Animator? anim;
    public Collider partCollider = null!;
}

/// <summary>Answers one message of its prop.</summary>
public abstract class PropMessageReactor : Behaviour
{
    public string _reactionTriggerMessage = "";
    public abstract void OnReaction();

    /// <summary>Gives a message to every reactor of a prop.</summary>
    public static void Send(SceneObject prop, string message)
    {
        foreach (var behaviour in prop.behaviours)
            if (behaviour is PropMessageReactor reactor && reactor._reactionTriggerMessage == message) reactor.OnReaction();
        foreach (var child in prop.children) Send(child, message);
    }
}

public sealed class PropMessageOnOffMultipleObjects : PropMessageReactor
{
    public List<ObjectInfo> targets = [];

    [Record]
    public struct ObjectInfo
    {
        public SceneObject go;
        public bool targetOnOff;
    }

    public override void OnReaction() { foreach (var target in targets) target.go.SetActive(target.targetOnOff); }
}

public sealed class PropMessageOrderAddressable : PropMessageReactor
{
    public List<AddressInfo> Targets = [];

    [Record]
    public struct AddressInfo
    {
        public Template Address;
        public SceneObject Tr;
    }

    public override void OnReaction() { foreach (var target in Targets) target.Address.Make(target.Tr); }
}

public sealed class PropMessageCallEngineEvent : PropMessageReactor
{
    public Calls Reactions = new();
    public override void OnReaction() => Reactions.Run();
}

/// <summary>A place where a prop of the adventure may appear.</summary>
public sealed class PropSpawnPoint : Behaviour
{
    public static readonly Dictionary<int, PropSpawnPoint> All = [];

    public int pointId;
    public List<string> kinds = [];

    protected override void FirstFrame() => All[pointId] = this;
    protected override void Destroyed() => All.Remove(pointId);
}

public sealed class WayPoint : Behaviour
{
    public WayPoint? next;
    public float waitSeconds;
}
