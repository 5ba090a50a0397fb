using System.Numerics;

namespace Streetlore;

/// <summary>A place in the scene where a prop may stand.</summary>
public sealed class PropSpawnPoint : Behaviour
{
    public static readonly Dictionary<int, PropSpawnPoint> RegPropsPoint = [];
    public static readonly List<PropSpawnPoint> adventureHerePickupsList = [], adventurePlaygroundPropsList = [], adventureHereFixesPropsList = [], adventureHereTargetPropsList = [];

    public int pPointID = -1;
    public PropSpawnType type;

    cProp _prop = null!;
    bool _isAdventureHere;

    protected override void FirstFrame() => RegPoint();

    protected override void Destroyed()
    {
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
        foreach (var list in (List<PropSpawnPoint>[])[adventureHerePickupsList, adventurePlaygroundPropsList, adventureHereFixesPropsList, adventureHereTargetPropsList]) list.Clear();
    }

    public static bool CheckPropPool(PropSpawnType type, int pointId)
        => type == PropSpawnType.prop ? RegPropsPoint.ContainsKey(pointId) : ListOf(type).Count > 0;

    /// <summary>The point of that number, or any free one of its kind. It serves once.</summary>
    public static PropSpawnPoint? GetPropSpawnPointFromPool(PropSpawnType type, int pointId)
    {
        if (type == PropSpawnType.prop) return RegPropsPoint.Remove(pointId, out var known) ? known : null;
        var free = ListOf(type);
        if (free.Count == 0) return null;
        var index = Chance.Next(free.Count);
        var point = free[index];
        free.RemoveAt(index);
        point.pPointID = pointId;
        return point;
    }

    // ---- a prop arrives

    public void AssignProp(mPropBlueprint bp, cProp prop, bool isAdventureHere)
    {
        (_prop, _isAdventureHere, prop.propBp) = (prop, isAdventureHere, bp);
        var entity = prop.Entity;
        void Arrive(SceneObject? thing, Action<SceneObject> complete)
        {
            if (thing is null) Pool.ReleaseEntity(entity);              // the scene starts without it
            else if (prop.Released || prop.Entity != entity || !this.IsAlive()) thing.Destroy();
            else
            {
                thing.SetParent(owner);
                (thing.position, thing.angles, thing.scale) = (default, default, Vector3.One);
                prop.root = thing;
                prop.partSignalReactor = [];
                complete(thing);
            }
        }
        if (prop.isPickUp && prop.dropItemList is [var first, ..])
        {
            prop.pickUpItemBp = DataCollection.GetItemBlueprint(first.itemName);
            VogECS_Core.Instance.WaitFor(ItemModel.Instantiate(prop.pickUpItemBp?.addresses.itemAssetAddress, thing => Arrive(thing, PickupArrived)));
            return;
        }
        var load = Scenes.Instantiate(bp.propData.propViewAddress ?? "");
        load.Completed += _ => Arrive(load.made, PropArrived);
        VogECS_Core.Instance.WaitFor(load);
    }

    void Interact(SceneObject thing)
    {
        _prop.bulletReactor = thing.Add<PropInteractToNervousBullet>().Setup(_prop.Entity, PropInteractToNervousBullet.ObjectType.prop);
        _prop.focusReactor = thing.Add<PropInteractToFocus>().Setup(_prop);
        _prop.throwItemReactor = thing.Add<PropInteractToThrowItem>().Setup(_prop);
        _prop.tapReactor = thing.Add<PropInteratToShortTap>().SetUp(_prop);
    }

    void PickupArrived(SceneObject thing)
    {
        ItemModel.View(thing).SetActive(true);
        (_prop.pickUpObject, _prop.present, _prop.containUserInterface, thing.layer) = (thing, null, false, (int)Layer.Prop);
        thing.Add<EntityLinker>().Link(_prop.Entity);
        Interact(thing);
        ItemModel.Hold(thing);
        thing.Get<Collider>()!.enabled = true;              // it lies still, and can be touched
        if (_isAdventureHere) AdventureHereStartUI.Instance.RequestPickup(_prop);
    }

    void PropArrived(SceneObject thing)
    {
        if (thing.Get<PropPresentController>() is { } present)
        {
            _prop.present = present;
            var target = present.colliderObject.owner;
            present.SetUp(target.Add<EntityLinker>().Link(_prop.Entity));
            if (_prop.propBp.propData is { hp: > 1 } or { suggestItem: true })
            {
                _prop.containUserInterface = true;
                var (entity, prop) = (_prop.Entity, _prop);
                Scenes.Instantiate("PropStatusUI").Completed += load =>
                {
                    if (load.made?.Get<PropStatusUI>() is not { } display) return;
                    if (prop.Released || prop.Entity != entity) display.Endup();
                    else ShowStatus(prop, display, present.statusDisplayPosition ?? target);
                };
            }
            Interact(target);
        }
        if (thing.Get<PropReactionDropPointLinker>() is { } points) foreach (var point in points.Link) point.Fill(_prop);
        MakeParts(thing);
        if (_isAdventureHere) AdventureHereStartUI.Instance?.RequestProp(_prop);
    }

    static void ShowStatus(cProp prop, PropStatusUI display, SceneObject anchor)
    {
        prop.ui = display.AssignComponent(prop, prop.present!.colliderObject);
        display.owner.worldPosition = anchor.worldPosition;
        var target = prop.lockableObjectComponent = prop.AddComponent<cLockableObject>();
        (target.Locking, target.ObjectType, target.StatusDisplayWorld, target.MyMark) = (false, GameDefine.ObjectType.Prop, display, null);
        if (GameUI.HasInstance) LockOnMark.OrderALock(anchor, target);
    }

    void MakeParts(SceneObject thing)
    {
        var data = _prop.propBp.propData.parts;
        if (data.Count == 0) return;
        var set = _prop.AddComponent<cPropSet>();
        (set.PropComponent, set.PartsDict, set.PartBoardCastKey, set.PartsDataDict) = (_prop, [], [], data.ToDictionary(part => part.key ?? ""));
        foreach (var present in thing.Get<PropPartsLinker>()?.parts ?? (thing.Get<PropPart>() is { } only ? [only] : []))
            if (set.PartsDataDict.TryGetValue(present.key, out var record)) MakePart(set, present, record);
    }

    void MakePart(cPropSet set, PropPart present, mPropSetPartData record)
    {
        var part = set.PartsDict[present.key] = Pool.AddEntity("PropPart").AddComponent<cPropPart>();
        (part.PartKey, part.SetMother, part.Present, part.StatusUI, part.aim, part.propMove, part.catchableLevel) = (present.key, set, present, present.statusUI, present.aim, present.propMover, record.catchableLevel);
        present.status = record.status;
        part.shareKeyData = record.shareKeyData.ToDictionary(entry => entry.key ?? "", entry => entry.data);
        if (present.partCollider is { } collider)
        {
            part.ThrowReactor = collider.owner.Add<PropPartInteractToThrowItem>().Setup(part);
            part.ShootReactor = collider.owner.Add<PropInteractToNervousBullet>().Setup(part.Entity, PropInteractToNervousBullet.ObjectType.propPart);
            part.TapReactor = collider.owner.Add<PropPartInteractToShortTap>().SetUp(part);
        }
        if (part.catchableLevel > 0)
        {
            part.CatchHandler = present.owner.GetOrAdd<PropPartCatchHandler>();
            part.CatchHandler.Setup(part.catchableLevel, part);
        }
        part.Status = record.status.ToDictionary(status => status.key ?? "");
        if (part.Status.GetValueOrDefault(record.defaultStatus ?? "") is { } first)
        {
            (part.CurrentPartStatus, part.currentStatusHp) = (first, first.statusHp);
            if (first.displayUI?.type == PropStatusDisplay.Type.SuggestItem) part.autoRequestItemName = first.displayUI.itemName;
            if (first.turnOnCatchable) part.CatchHandler?.TurnOnCatchable();
        }
        else part.CurrentPartStatus = record.status.FirstOrDefault() ?? new();
        if (present is { partCollider: not null, statusUI: { } display }) display.AssignComponent(part, present.partCollider);
        if (present is { propMover: { } mover, anim: { } anim }) mover.SetMovementPresent(anim);
        part.monoComponents = [.. present.Scripts<PropPartMonoComponent>(present.components)];
        foreach (var script in part.monoComponents) script.Setup(part);
        foreach (var reactor in present.Scripts<PropMessageReactor>(present.msgReactors)) reactor.Setup(_prop, part);
    }
}

/// <summary>Builds the props that an adventure lists, each at its point.</summary>
public static class PropSetup
{
    public static void Build(List<mAdventure_PropsSpawnPoint> records, Func<mAdventure_PropsSpawnPoint, PropSpawnPoint?> find, bool isAdventureHere)
    {
        foreach (var record in records)
        {
            if (record.prop is not { propName: { } name, data: { } bp } data || find(record) is not { } point) continue;
            var prop = Pool.AddEntity("prop").AddComponent<cProp>();
            (prop.pointId, prop.propName, prop.hp, prop.maxHp, prop.def, prop.isPickUp) = (record.pPointID, name, bp.propData.hp, bp.propData.hp, bp.propData.def, bp.propData.isPickup);
            prop.triggerKey = [];
            prop.reactions = [];
            prop.dropItemInReactionData = [];
            prop.dropItemInReaction = [];
            prop.dropItemList = null;
            foreach (var result in bp.actionData?.resultData ?? [])
            {
                var key = result.resultName ?? "";
                (prop.reactions[key], prop.dropItemInReactionData[key], prop.dropItemInReaction[key]) = (result, [], []);
            }
            prop.actionsByItem = [.. (bp.actionData?.data ?? []).OrderBy(action => action.actionPriority)];
            if (data.drops.Count > 0) prop.dropItemList = [];
            foreach (var drop in data.drops)
            {
                if (drop.dropKey.IsEmpty()) prop.dropItemList!.Add(new(drop.dropID, drop.itemName ?? "", Math.Max(1, drop.count)));
                else if (prop.dropItemInReactionData.TryGetValue(drop.dropKey, out var list)) list.Add(new(drop.dropID, drop.itemName ?? "", drop.count));
            }
            point.AssignProp(bp, prop, isAdventureHere);
        }
        PropSpawnPoint.ResetRegPropsPoint();
    }
}

public sealed class sSetupPropsPoint : ECS_Systems
{
    public override void Excute()
        => PropSetup.Build(mAdventureData.CurrentAdventureData!.propSpawnPoints, record => PropSpawnPoint.RegPropsPoint.GetValueOrDefault(record.pPointID), false);
}

public sealed class sSetupAdventureHerePropsPoint : ECS_Systems
{
    public override void Excute()
        => PropSetup.Build(MainSceneCore.hereData?.propSpawnPoints ?? [], record => PropSpawnPoint.GetPropSpawnPointFromPool(record.type, record.pPointID), true);
}
