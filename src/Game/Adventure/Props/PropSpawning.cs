/*
 * Finds places for the props of an adventure and builds them there, from the bare entity to the
 * model with its parts. Spawn points enter static registries, by number for ordinary props and in
 * lists for the other kinds. PropSetup.Build goes through the records, makes a cProp for each
 * usable one and hands it to its point, where AssignProp loads the model. Loading ends later, so
 * its callbacks check that prop and point still exist before they connect anything. The registries
 * are emptied after each build, so points have to be registered before the setup systems run.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>A place in the scene where a prop may stand.</summary>
public sealed class PropSpawnPoint : Behaviour
{
    public static readonly Dictionary<int, PropSpawnPoint> RegPropsPoint = [];
    public static readonly List<PropSpawnPoint> adventureHerePickupsList = [], adventurePlaygroundPropsList = [],
        adventureHereFixesPropsList = [], adventureHereTargetPropsList = [];

    public int pPointID = -1;
    public PropSpawnType type;

    protected override void FirstFrame() => RegPoint();

    protected override void Destroyed()
    {
        // With a doubled number the first point stays registered, so a point removes the entry
        // only if it is its own.
        if (type != PropSpawnType.prop) ListOf(type).Remove(this);
        else if (RegPropsPoint.GetValueOrDefault(pPointID) == this) RegPropsPoint.Remove(pPointID);
    }

    public void SetPoint(int setPointID)
    {
        pPointID = setPointID;
        RegPoint();
    }

    void RegPoint()
    {
        // An ordinary point numbered -1 stays out until SetPoint gives it a number. TryAdd lets
        // the first point with a number keep it.
        if (type != PropSpawnType.prop) ListOf(type).Add(this);
        else if (pPointID != -1) RegPropsPoint.TryAdd(pPointID, this);
    }

    static List<PropSpawnPoint> ListOf(PropSpawnType type) => type switch
    {
        PropSpawnType.pickup => adventureHerePickupsList,
        PropSpawnType.playgroundProps => adventurePlaygroundPropsList,
        PropSpawnType.fixedProp => adventureHereFixesPropsList,
        PropSpawnType.target => adventureHereTargetPropsList,
        _ => [],
    };

    public static void ResetRegPropsPoint()
    {
        RegPropsPoint.Clear();
        foreach (var type in Enum.GetValues<PropSpawnType>()) ListOf(type).Clear();
    }

    public static bool CheckPropPool(PropSpawnType type, int pointId)
        => type == PropSpawnType.prop ? RegPropsPoint.ContainsKey(pointId) : ListOf(type).Count > 0;

    /// <summary>The point of that number, or any free one of its kind. It serves once.</summary>
    public static PropSpawnPoint? GetPropSpawnPointFromPool(PropSpawnType type, int pointId)
    {
        // Remove finds and takes the point in one step, which is why it cannot serve twice;
        // CheckPropPool only looks.
        if (type == PropSpawnType.prop) return RegPropsPoint.Remove(pointId, out var known) ? known : null;
        var free = ListOf(type);
        if (free.Count == 0) return null;
        var index = Chance.Next(free.Count);
        var point = free[index];
        free.RemoveAt(index);
        // The free point takes over the number of the record it now serves.
        point.pPointID = pointId;
        return point;
    }

    // ---- a prop arrives

    public void AssignProp(mPropBlueprint bp, cProp prop, bool isAdventureHere)
    {
        prop.propBp = bp;
        // Fetched before loading starts, so that the callback can tell whether this prop is still
        // there when the model arrives.
        var isStillWanted = prop.LivesOn();
        void Arrive(SceneObject? thing, Action<cProp, SceneObject> complete)
        {
            if (thing is null)
            {
                if (isStillWanted()) Pool.ReleaseEntity(prop.Entity);   // the scene starts without it
            }
            else if (!isStillWanted() || !this.IsAlive()) thing.Destroy();
            else
            {
                thing.SetParent(owner);
                (thing.position, thing.angles, thing.scale) = (default, default, Vector3.One);
                // Set before complete runs, because the focus reactor falls back on prop.root.
                prop.root = thing;
                prop.partSignalReactor = [];
                complete(prop, thing);
                if (!isAdventureHere) return;
                // PickupArrived has just set pickUpObject, so it tells the two kinds of request
                // apart.
                if (prop.pickUpObject is not null) AdventureHereStartUI.Instance.RequestPickup(prop);
                else AdventureHereStartUI.Instance.RequestProp(prop);
            }
        }
        // A pickup looks like its first drop. Without any unkeyed drop it is loaded like an
        // ordinary prop.
        if (prop.isPickUp && prop.dropItemList is [var first, ..])
        {
            prop.pickUpItemBp = DataCollection.GetItemBlueprint(first.itemName);
            var address = prop.pickUpItemBp?.addresses.itemAssetAddress;
            VogECS_Core.Instance.WaitFor(ItemModel.Instantiate(address, thing => Arrive(thing, PickupArrived)));
            return;
        }
        var load = Scenes.Instantiate(bp.propData.propViewAddress ?? "");
        load.Completed += _ => Arrive(load.made, PropArrived);
        VogECS_Core.Instance.WaitFor(load);
    }

    static void Interact(cProp prop, SceneObject thing)
    {
        prop.bulletReactor = thing.Add<PropInteractToNervousBullet>().Setup(prop.Entity, PropInteractToNervousBullet.ObjectType.prop);
        prop.focusReactor = thing.Add<PropInteractToFocus>().Setup(prop);
        prop.throwItemReactor = thing.Add<PropInteractToThrowItem>().Setup(prop);
        prop.tapReactor = thing.Add<PropInteratToShortTap>().SetUp(prop);
    }

    static void PickupArrived(cProp prop, SceneObject thing)
    {
        ItemModel.View(thing).SetActive(true);
        prop.pickUpObject = thing;
        prop.present = null;
        // Settled before Interact, where the tap reactor reads it once.
        prop.containUserInterface = false;
        thing.layer = (int)Layer.Prop;
        thing.Add<EntityLinker>().Link(prop.Entity);
        Interact(prop, thing);
        ItemModel.Hold(thing);
        thing.Get<Collider>()!.enabled = true;              // it lies still, and can be touched
    }

    static void PropArrived(cProp prop, SceneObject thing)
    {
        if (thing.Get<PropPresentController>() is { } present)
        {
            prop.present = present;
            var target = present.colliderObject.owner;
            present.SetUp(target.Add<EntityLinker>().Link(prop.Entity));
            // One hit point and no suggested item means no status display; two hit points are
            // enough for one. This must be known before Interact, as the tap reactor reads it
            // there.
            prop.containUserInterface = prop.propBp.propData is { hp: > 1 } or { suggestItem: true };
            if (prop.containUserInterface) LoadStatus(prop, present.statusDisplayPosition ?? target);
            Interact(prop, target);
        }
        if (thing.Get<PropReactionDropPointLinker>() is { } points) foreach (var point in points.Link) point.Fill(prop);
        // Parts are made even if the model has no PropPresentController; only the reactors of the
        // prop itself depend on that.
        MakeParts(prop, thing);
    }

    static void LoadStatus(cProp prop, SceneObject anchor)
    {
        var isStillThere = prop.LivesOn();
        Scenes.Instantiate("PropStatusUI").Completed += load =>
        {
            if (load.made?.Get<PropStatusUI>() is not { } display) return;
            // The display loads on its own and may outlast the prop, in which case it is ended at
            // once.
            if (isStillThere()) ShowStatus(prop, display, anchor);
            else display.Endup();
        };
    }

    static void ShowStatus(cProp prop, PropStatusUI display, SceneObject anchor)
    {
        prop.ui = display.AssignComponent(prop, prop.present!.colliderObject);
        display.owner.worldPosition = anchor.worldPosition;
        var target = prop.lockableObjectComponent = prop.AddComponent<cLockableObject>();
        target.ObjectType = GameDefine.ObjectType.Prop;
        target.StatusDisplayWorld = display;
        if (GameUI.HasInstance) LockOnMark.OrderALock(anchor, target);
    }

    static void MakeParts(cProp prop, SceneObject thing)
    {
        var data = prop.propBp.propData.parts;
        if (data.Count == 0) return;
        var set = prop.AddComponent<cPropSet>();
        set.PropComponent = prop;
        set.PartsDict = [];
        set.PartBoardCastKey = [];
        // Part keys have to be unique within a prop, because ToDictionary throws on a repeated
        // one.
        set.PartsDataDict = data.ToDictionary(part => part.key ?? "");
        // Takes the linked parts or else a single PropPart on the model itself. A part is made
        // only where model and record share a key; the rest is skipped on both sides.
        foreach (var present in thing.Get<PropPartsLinker>()?.parts ?? (thing.Get<PropPart>() is { } only ? [only] : []))
            if (set.PartsDataDict.TryGetValue(present.key, out var record)) MakePart(set, present, record);
    }

    static void MakePart(cPropSet set, PropPart present, mPropSetPartData record)
    {
        var part = set.PartsDict[present.key] = Pool.AddEntity("PropPart").AddComponent<cPropPart>();
        part.PartKey = present.key;
        part.SetMother = set;
        part.Present = present;
        part.StatusUI = present.statusUI;
        part.aim = present.aim;
        part.propMove = present.propMover;
        part.catchableLevel = record.catchableLevel;
        part.shareKeyData = record.shareKeyData.ToDictionary(entry => entry.key ?? "", entry => entry.data);
        present.status = record.status;
        // Without a collider the part gets no throw, shot or tap reactor and changes only by the
        // other ways.
        if (present.partCollider is { owner: var touched })
        {
            part.ThrowReactor = touched.Add<PropPartInteractToThrowItem>().Setup(part);
            part.ShootReactor = touched.Add<PropInteractToNervousBullet>()
                .Setup(part.Entity, PropInteractToNervousBullet.ObjectType.propPart);
            part.TapReactor = touched.Add<PropPartInteractToShortTap>().SetUp(part);
        }
        // Made before the status is chosen, since the first status may switch catching on.
        if (part.catchableLevel > 0)
        {
            part.CatchHandler = present.owner.GetOrAdd<PropPartCatchHandler>();
            part.CatchHandler.Setup(part.catchableLevel, part);
        }
        part.Status = record.status.ToDictionary(status => status.key ?? "");
        // The first status is put in place directly and not through sPropPartEnterNextStatus, so
        // its signals, score, speech and entry animation do not occur.
        if (part.Status.GetValueOrDefault(record.defaultStatus ?? "") is { } first)
        {
            part.CurrentPartStatus = first;
            part.currentStatusHp = first.statusHp;
            part.autoRequestItemName = part.wantedItem;
            if (first.turnOnCatchable) part.CatchHandler?.TurnOnCatchable();
        }
        else part.CurrentPartStatus = record.status.FirstOrDefault() ?? new();
        if (present is { partCollider: not null, statusUI: { } display }) display.AssignComponent(part, present.partCollider);
        if (present is { propMover: { } mover, anim: { } anim }) mover.SetMovementPresent(anim);
        part.monoComponents = [.. present.Scripts<PropPartMonoComponent>(present.components)];
        // Last of all, so that the scripts find the part with its status, reactors and display
        // already in place.
        foreach (var script in part.monoComponents) script.Setup(part);
        foreach (var reactor in present.Scripts<PropMessageReactor>(present.msgReactors)) reactor.Setup(set.PropComponent, part);
    }
}

/// <summary>Builds the props that an adventure lists, each at its point.</summary>
public static class PropSetup
{
    public static void Build(List<mAdventure_PropsSpawnPoint> records, Func<mAdventure_PropsSpawnPoint, PropSpawnPoint?> find,
        bool isAdventureHere)
    {
        foreach (var record in records)
            if (record.prop is { propName: not null, data: { } bp } data && find(record) is { } point)
                point.AssignProp(bp, Make(record.pPointID, data, bp), isAdventureHere);
        PropSpawnPoint.ResetRegPropsPoint();
    }

    static cProp Make(int pointId, mAdventure_Props data, mPropBlueprint bp)
    {
        var prop = Pool.AddEntity("prop").AddComponent<cProp>();
        prop.pointId = pointId;
        prop.propName = data.propName!;
        prop.hp = prop.maxHp = bp.propData.hp;
        prop.def = bp.propData.def;
        prop.isPickUp = bp.propData.isPickup;
        prop.triggerKey = [];
        // The result names become the keys of all three dictionaries. This has to be done before
        // the drops are sorted in, as a drop with an unknown key is left out.
        prop.reactions = [];
        prop.dropItemInReactionData = [];
        prop.dropItemInReaction = [];
        foreach (var result in bp.actionData?.resultData ?? [])
        {
            var key = result.resultName ?? "";
            prop.reactions[key] = result;
            prop.dropItemInReactionData[key] = [];
            prop.dropItemInReaction[key] = [];
        }
        // Lowest actionPriority first; OrderBy is stable, so equal ones keep the order of the
        // data.
        prop.actionsByItem = [.. (bp.actionData?.data ?? []).OrderBy(action => action.actionPriority)];
        // Null means that the data has no drops at all; an empty list means that each of them
        // belongs to a reaction or was left out.
        prop.dropItemList = data.drops.Count > 0 ? [] : null;
        foreach (var drop in data.drops)
        {
            var (id, item) = (drop.dropID, drop.itemName ?? "");
            // A drop without a key counts at least once, so a count of 0 gives 1. One with a key
            // keeps its count as it is.
            if (drop.dropKey.IsEmpty()) prop.dropItemList!.Add(new(id, item, Math.Max(1, drop.count)));
            else if (prop.dropItemInReactionData.TryGetValue(drop.dropKey, out var list)) list.Add(new(id, item, drop.count));
        }
        return prop;
    }
}

public sealed class sSetupPropsPoint : ECS_Systems
{
    public override void Excute()
        => PropSetup.Build(mAdventureData.CurrentAdventureData!.propSpawnPoints,
            record => PropSpawnPoint.RegPropsPoint.GetValueOrDefault(record.pPointID), false);
}

public sealed class sSetupAdventureHerePropsPoint : ECS_Systems
{
    public override void Excute()
        => PropSetup.Build(MainSceneCore.hereData?.propSpawnPoints ?? [],
            record => PropSpawnPoint.GetPropSpawnPointFromPool(record.type, record.pPointID), true);
}
