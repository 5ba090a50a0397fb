namespace Streetlore;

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

public sealed class PropMessagePlaySound : PropMessageReactor
{
    public string sound = "";
    public override void OnReaction() => SoundManager.Play3DSound(owner, sound);
}

/// <summary>Turns to whoever looks.</summary>
public sealed class FacePlayer : Behaviour
{
    protected override void Frame() { if (Camera.Main is { } eye) owner.LookAlong(owner.worldPosition - eye.owner.worldPosition); }
}
