using System.Numerics;

namespace Streetlore;

/// <summary>A thing that answers the player: a box, a tree, somebody to talk to, an item on the ground.</summary>
public sealed class cProp : ECS_Component
{
    public SceneObject? root;
    public mPropBlueprint propBp = null!;
    public mItemBlueprint? pickUpItemBp;
    public int pointId;
    public string propName = "";
    public bool isPickUp, containUserInterface;
    public SceneObject? pickUpObject;
    public PropPresentController? present;
    public Dictionary<string, List<MessageReactor>> partSignalReactor = [];
    /// <summary>What it gives when it ends; none when the record lists nothing.</summary>
    public List<DropInfo>? dropItemList;
    public int hp, maxHp, def;
    internal float hpShare => maxHp > 0 ? hp / (float)maxHp : 0;
    public Dictionary<string, mPropResult> reactions = [];
    public List<PropResult.TriggerInfo> triggerKey = [];
    public Dictionary<string, List<DropInfo>> dropItemInReactionData = [];
    public Dictionary<string, List<cDropItem>> dropItemInReaction = [];
    /// <summary>For the scripts of a scene; nothing here minds it.</summary>
    public object? infinityDropReaction;
    public List<mPropAction> actionsByItem = [];
    public PropInteractToFocus? focusReactor;
    public PropInteractToNervousBullet? bulletReactor;
    public PropInteractToThrowItem? throwItemReactor;
    public PropInteratToShortTap? tapReactor;
    public cLockableObject? lockableObjectComponent;
    public StatusDisplay? ui;
    public bool isDying;

    /// <summary>From now on a thing of this prop does something at this word.</summary>
    public void Answer(SceneObject thing, string message, Action action)
    {
        var table = thing.GetOrAdd<MessageReactor>();
        table.RegReact(message, action);
        if (!partSignalReactor.TryGetValue(message, out var tables)) partSignalReactor[message] = tables = [];
        if (!tables.Contains(table)) tables.Add(table);     // its table holds all of its answers
    }

    /// <summary>It gives what belongs to this result.</summary>
    public void Trigger(string result) => triggerKey.Add(new(result, PropResult.TriggerInfo.TriggerReason.PartStatusChange, 0, "", false));

    internal void EndLinks()
    {
        if (focusReactor.IsAlive()) focusReactor.Endup();
        if (bulletReactor.IsAlive()) bulletReactor.Endup();
        if (throwItemReactor.IsAlive()) throwItemReactor.Endup();
        (focusReactor, bulletReactor, throwItemReactor) = (null, null, null);
    }

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        actionsByItem = [];
        EndLinks();
        if (tapReactor.IsAlive()) tapReactor.Endup();
        if (ui.IsAlive()) ui.Endup();
        if (pickUpObject.IsAlive()) pickUpObject.Destroy();
        present = null;
        propBp = null!;
        pickUpItemBp = null;
        tapReactor = null;
        lockableObjectComponent = null;
        ui = null;
        pickUpObject = null;
        infinityDropReaction = null;
        isDying = false;
    }
}

/// <summary>The parts of a prop, by their keys.</summary>
public sealed class cPropSet : ECS_Component
{
    public cProp PropComponent = null!;
    public Dictionary<string, mPropSetPartData> PartsDataDict = [];
    public Dictionary<string, cPropPart> PartsDict = [];
    /// <summary>What a part has told its siblings since the last tick.</summary>
    public Dictionary<string, string> PartBoardCastKey = [];
}

public sealed class cPropPart : ECS_Component
{
    public string PartKey = "";
    public cPropSet SetMother = null!;
    public int catchableLevel;
    public Dictionary<string, float> shareKeyData = [];
    public PropPart Present = null!;
    public PropPartCatchHandler? CatchHandler;
    /// <summary>It is on its way from place to place: all it answers is being caught.</summary>
    public bool onlyCatches;
    public PropPartAim? aim;
    public PropMove? propMove;
    public Dictionary<string, mPropPartStatus> Status = [];
    public mPropPartStatus CurrentPartStatus = null!;
    public PropPartInteractToThrowItem? ThrowReactor;
    public PropInteractToNervousBullet? ShootReactor;
    public PropPartInteractToShortTap? TapReactor;
    public float CurrentStatusTime, countChangeStatusTime, lastAccidentTime, targetAccidentTime;
    public bool accidentHappended, progressingMonoLogic;
    public int currentStatusHp;
    public string? accidentRequiredItemAttribute, accidentHintsDisplayItemName, autoRequestItemName, monoMessageToPart;
    public PropPartStatusUI? StatusUI;
    public List<PropPartMonoComponent> monoComponents = [];

    /// <summary>Being caught, or in trouble: its status waits.</summary>
    public bool pausePropPartStatusMachine => progressingMonoLogic || accidentHappended;
    public cProp Prop => SetMother.PropComponent;

    /// <summary>The item that its status asks for.</summary>
    internal string? wantedItem
        => CurrentPartStatus.displayUI is { type: PropStatusDisplay.Type.SuggestItem } wish ? wish.itemName : null;

    /// <summary>The next trouble comes in its own time.</summary>
    internal void PlanAccident()
    {
        var trouble = CurrentPartStatus.accident;
        lastAccidentTime = 0;
        targetAccidentTime = Chance.Range(trouble.coolDown, trouble.coolDown + trouble.maxRandTime);
    }

    /// <summary>Its prop's things answer such a word.</summary>
    public void TellProp(string word, string from = "FromPartSignalFrom_")
        => flagReactionSignalFromPropPart.Send($"{from}{Prop.propName}_{PartKey}", Prop, word);

    public void Ask(string? toStatus)
    {
        if (toStatus is null) return;
        var wish = AddComponent<flagPropPartChangeToNewStatus>();
        (wish.Part, wish.NextStatus) = (this, toStatus);
    }

    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        CatchHandler = null;
        aim = null;
        propMove = null;
        ThrowReactor = null;
        ShootReactor = null;
        TapReactor = null;
        StatusUI = null;
        CurrentStatusTime = 0;
        countChangeStatusTime = 0;
        lastAccidentTime = 0;
        targetAccidentTime = 0;
        accidentHappended = false;
        progressingMonoLogic = false;
        accidentRequiredItemAttribute = null;
        accidentHintsDisplayItemName = null;
        autoRequestItemName = null;
        monoMessageToPart = null;
        onlyCatches = false;
    }

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        if (ThrowReactor.IsAlive()) ThrowReactor.Endup();
        if (ShootReactor.IsAlive()) ShootReactor.Endup();
        (ThrowReactor, ShootReactor) = (null, null);
    }
}

// ---- on the models

/// <summary>Lists the parts of a model.</summary>
public sealed class PropPartsLinker : Behaviour { public List<PropPart> parts = []; }

/// <summary>A part of a prop that has states of its own.</summary>
public sealed class PropPart : Behaviour
{
    public string key = "";
    public Animator? anim;
    public Collider? partCollider;
    public PropPartStatusUI? statusUI;
    public PropPartAim? aim;
    public PropMove? propMover;
    public List<PropPartMonoComponent> components = [];
    public List<PropMessageReactor> msgReactors = [];
    public List<mPropPartStatus> status = [];

    protected override void FirstFrame() => anim ??= owner.Get<Animator>();

    // Names that a model's data may call.
    public void OnStartCatch() { }
    public void OnCatchSuccess() { }
    public void OnCatchFailed() { }

    /// <summary>Those that the template lists, else all that it holds.</summary>
    public List<T> Scripts<T>(List<T> listed) where T : Behaviour
    {
        if (listed.Count > 0) return listed;
        var found = new List<T>();
        Collect(owner);
        return found;

        void Collect(SceneObject thing)
        {
            found.AddRange(thing.behaviours.OfType<T>());
            foreach (var child in thing.children) if (child.Get<PropPart>() is null) Collect(child);
        }
    }
}

/// <summary>The nearer a hit, the more it counts.</summary>
public sealed class PropPartAim : Behaviour
{
    public float perfectDistance = 0.15f, excellentDistance = 0.35f;

    public float GetAimDamageEffect(Vector3 hitPos)
    {
        var distance = Vector3.Distance(owner.worldPosition, hitPos);
        var (effect, factor) = distance < perfectDistance ? ("PerfectFX", 5)
            : distance < excellentDistance ? ("ExcellentFX", 3)
            : ("GoodFX", 1);
        AddressAssetFactory.Order(effect, hitPos);
        return factor;
    }
}

public sealed class PropTextController : Behaviour { public Text text = null!; }

/// <summary>A script of a part: told when the part is made, and every frame.</summary>
public abstract class PropPartMonoComponent : Behaviour
{
    public bool propActive;
    public abstract void Setup(cPropPart partComponent);
    public abstract void OnUpdate(float deltaTime);
}

public sealed class sPropPartMonoUpdate : ECS_Systems
{
    public override void Excute()
    {
        var seconds = Host.Current.delta;
        var parts = Pool.GetAccessComponentList<cPropPart>();
        for (var i = 0; i < parts.Count; i++)
            foreach (var script in parts[i].monoComponents) if (script.IsAlive()) script.OnUpdate(seconds);
    }
}

// ---- one-shot signals

public sealed class flagPropReactToItem : ECS_Signal
{
    public cPickingItem? ThePickingItemComponent;
    public PickingItemData ThePickingItemData = null!;
    public cProp TheProp = null!;
    public Vector3 HappenPosition;
    public bool FromBulletShoot;
}

public sealed class flagPropPartReactToItem : ECS_Signal
{
    public cPickingItem? ThePickingItemComponent;
    public PickingItemData? ThePickingItemData;
    public cPropPart ThePart = null!;
    public Vector3 HappenPosition;
    public bool FromBulletShoot;

    public static void Raise(string from, cPropPart part, Vector3 at, PickingItemData? data = null, cPickingItem? item = null,
        bool isShot = false)
    {
        var own = Pool.AddEntity(from).AddComponent<flagPropPartReactToItem>();
        own.ThePart = part;
        own.HappenPosition = at;
        own.ThePickingItemData = data;
        own.ThePickingItemComponent = item;
        own.FromBulletShoot = isShot;
    }
}

public sealed class flagTriggerTapReactorByItem : ECS_Signal
{
    public Vector3 happenedPosition;
    public TapReactor theTapReactor = null!;
}

public sealed class flagPropPartChangeToNewStatus : ECS_Signal
{
    public cPropPart Part = null!;
    public string NextStatus = "";
}

/// <summary>A part wishes for an item, and the player's hand may throw it there by itself.</summary>
public sealed class flagRequestAutoThrowItem : ECS_Signal
{
    public string itemName = "";
    public cPropPart requestFromPart = null!;
    public Vector3 targetPosition;
}

public sealed class flagStartPropEnd : ECS_Signal;
public sealed class flagPropEnd : ECS_Signal;
