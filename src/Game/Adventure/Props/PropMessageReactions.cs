using System.Numerics;

namespace Streetlore;

// What things do when their prop says a word. Templates put them on the part that the word belongs to.

public sealed class PropMessageCallEngineEvent : PropMessageReactor
{
    public Calls Reactions = new();
    public override void OnReaction() => Reactions.Run();
}

public sealed class PropMessageOnOffObject : PropMessageReactor
{
    public SceneObject? target;
    public bool targetOnOff;
    public override void OnReaction() { if (target.IsAlive()) target.SetActive(targetOnOff); }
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

    public override void OnReaction() { foreach (var target in targets) if (target.go.IsAlive()) target.go.SetActive(target.targetOnOff); }
}

public sealed class PropMessageOrderAddressable : PropMessageReactor
{
    public List<AddressInfo> Targets = [];

    [Record]
    public struct AddressInfo
    {
        public Template? Address;
        public SceneObject? Tr;
    }

    public override void OnReaction()
    {
        foreach (var target in Targets)
            if (target.Address is { } what) AddressAssetFactory.Order(what.address, (target.Tr ?? owner).worldPosition);
    }
}

public sealed class PropMessagePlaySound : PropMessageReactor
{
    public string sound = "";
    public override void OnReaction() => SoundManager.Play3DSound(owner, sound);
}

/// <summary>Puts another model in a part's place; the part's animations play on that one from now on.</summary>
public sealed class PropMessageChangeObjectwivAnim : PropMessageReactor
{
    public PropPart targetPropPart = null!;
    public SceneObject originObject = null!, targetObject = null!;

    public override void OnReaction()
    {
        originObject.SetActive(false);
        targetObject.SetActive(true);
        if (targetObject.FirstWithin<Animator>() is { } found) targetPropPart.anim = found;
    }
}

/// <summary>Worth something in the games of the street.</summary>
public sealed class PropMessageGainAHScore : PropMessageReactor
{
    public int GainPoint = 1;
    public SceneObject? IdealPointSpawnPosition;
    public override void OnReaction() => cAdventureHerePlayground.Pay((IdealPointSpawnPosition ?? owner).worldPosition, GainPoint);
}

/// <summary>Opens a page of information that the prop's record brings along.</summary>
public sealed class PropMessagePopupInfo : PropMessageReactor
{
    public string key = "";
    mInfoData? cachedInfoData;

    public override void Setup(cProp prop, cPropPart part)
    {
        var isThere = prop.propBp.propData.infoDataDict.TryGetValue(key, out cachedInfoData);
        Log.Note($"Info Data Check: {isThere}");
        if (isThere) base.Setup(prop, part);
    }

    public override void OnReaction() { if (cachedInfoData is not null) InfoUI.Instance.Show(cachedInfoData); }
}

/// <summary>Begins a story; its part hears when it has been told.</summary>
public sealed class PropChatToolPlay : PropMessageReactor
{
    public string chatName = "", completeMsg = "";
    public bool disableBattleUI, enableBattleUI;

    public override void OnReaction()
    {
        if (disableBattleUI) BattleUI.Here?.Hide(0.3f);
        ShowDirections(!disableBattleUI);
        ChatLoadManager.Instance.Play(chatName);
        ChatLoadManager.Instance.onComplete = () =>
        {
            if (enableBattleUI) BattleUI.Here?.Show(0.3f);
            ShowDirections(true);
            TellPart(completeMsg);
        };
    }

    /// <summary>Nobody is pointed at while somebody tells something.</summary>
    internal static void ShowDirections(bool on) => MonsterStatusDirectionUI.Here?.root.SetActive(on);
}

/// <summary>Tells its part when a word has come so many times, and every time after that.</summary>
public sealed class PropMessageCounterObject : PropMessageReactor
{
    public int counter;
    public string messageOnCountToZero = "";
    public float waitTime;

    public override void OnReaction()
    {
        counter--;
        CheckFinish();
    }

    public void CheckFinish() { if (counter <= 0) TellPart(messageOnCountToZero); }
}

/// <summary>From now on nothing pushes it.</summary>
public sealed class PropMessageOffRigidbody : PropMessageReactor
{
    public Engine.Body? target;
    public override void OnReaction() { if (target.IsAlive()) target.owner.Remove(target); }
}

public sealed class PropMessageMoveObject : PropMessageReactor
{
    const float Near = 0.1f;
    public SceneObject? targetObject, targetPosition;
    public float moveSpeed = 1;
    bool _isTriggered;

    public override void OnReaction() => _isTriggered = true;

    protected override void Frame()
    {
        if (!_isTriggered || !targetObject.IsAlive() || !targetPosition.IsAlive()) return;
        var (thing, place) = (targetObject, targetPosition);
        thing.worldPosition = Smooth.Towards(thing.worldPosition, place.worldPosition, moveSpeed * Host.Current.delta);
        if (Vector3.Distance(thing.worldPosition, place.worldPosition) > Near) return;
        _isTriggered = false;
        (thing.worldPosition, thing.worldRotation) = (place.worldPosition, place.worldRotation);
    }
}

/// <summary>Dresses parts of models like a pattern: its colours, its shine, its picture.</summary>
public sealed class PropMessageReactor_ChangeMat : PropMessageReactor
{
    public Material mat = null!;
    /// <summary>The parts of each model that change; none means all of it.</summary>
    public List<int> index = [];
    public List<SceneObject> skinnedMeshTarget = [];

    public override void OnReaction()
    {
        foreach (var model in skinnedMeshTarget)
            if (index.Count == 0) Dress(model);
            else foreach (var i in index) if (i >= 0 && i < model.children.Count) Dress(model.children[i]);
    }

    void Dress(SceneObject part)
    {
        var look = Material.Of(part);
        look.tint = mat.tint;
        look.shine = mat.shine;
        look.rim = mat.rim;
        look.emission = mat.emission;
        look.picture = mat.picture;
        look.blend = mat.blend;
    }
}

public sealed class PropMessageReactor_EffectAndOnOffObj : PropMessageReactor
{
    public SceneObject t = null!, effect = null!, Obj = null!;
    public bool enable;

    public override void OnReaction()
    {
        effect.worldPosition = t.worldPosition;
        effect.SetActive(true);
        Obj.SetActive(enable);
    }
}

/// <summary>Turns to whoever looks.</summary>
public sealed class FacePlayer : Behaviour
{
    protected override void Frame() { if (Camera.Main is { } eye) owner.LookAlong(owner.worldPosition - eye.owner.worldPosition); }
}
