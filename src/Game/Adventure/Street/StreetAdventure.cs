/*
 * Puts together the systems that play a street adventure and holds many of those that the street
 * adds. Four methods fill the groups for start, post-setup, logic and end. The zone comes from
 * MainSceneCore.hereData; start systems turn it into shared state, such as the information
 * component and the player's start position, and logic systems watch for the signals that win a
 * monster or prop zone. The end group then releases entities, clears registries and gives the
 * street its events back. The order within a group matters where one system needs what another has
 * done.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>What plays a street adventure: the systems of every adventure, and those that the street adds around them.</summary>
public static class StreetAdventure
{
    public static void SetStart(SystemsGroup group)
    {
        group.AddSystem<sEnableAdventurePlayerComponentsFunction>();
        group.AddSystem<sSetupAdventureHereInformation>();
        group.AddSystem<sMapEventHideAllOnAdventureHereStart>();
        group.AddSystem<sSetupAdventureHerePlayerHealthPoint>();
        group.AddSystem<sSetupAdventureHereInGameHotKeySlot>();
        group.AddSystem<sSetupItemInventory>();
        group.AddSystem<sSetupAdventureRecord>();
        group.AddSystem<sSetupAdventureObjective>();
        group.AddSystem<sSetupAdventureHerePropsPoint>();
        group.AddSystem<sSetupAdventureHereMonster>();
        group.AddSystem<sSetupAdventureHerePlayground>();
        // Looks whether monster point 0 is registered, so it has to come after whatever registers
        // the points.
        group.AddSystem<sSetupAdventureHereTargetMonster>();
        group.AddSystem<sSetupAdventureHereSideDeco>();
        group.AddSystem<sSetupAdventureHerePlayerPosition>();
    }

    public static void SetPostSetup(SystemsGroup group)
    {
        group.AddSystem<sUpdateAStarPath>();
        group.AddSystem<sPostSetupWayPoint>();
    }

    public static void SetLogic(SystemsGroup group)
    {
        group.AddSystem<sCheckTargetMonsterKilled>();           // both before the others, which use their signals up
        group.AddSystem<sCheckAdventureHereTargetPropComplete>();
        Adventure.SetAdventureLogicSystem(group);
        group.AddSystem<sCheckPlaygroundComplete>();
    }

    public static void SetEnd(SystemsGroup group)
    {
        group.AddSystem<sMapEventUnHideAllOnAdventureHereEnd>();
        group.AddSystem<sClearAdventureHereScene>();
        // Empties the player's hand before the next system releases what still flies or lies
        // around.
        group.AddSystem<sClearAdventureHerePlayerComponents>();
        group.AddSystem<sPickItemOnEndScene>();
        group.AddSystem<sClearAdventureHerePropsPoint>();
        group.AddSystem<sClearAdventureHereMonster>();
        group.AddSystem<sClearAdventureHerePlayground>();
        group.AddSystem<sClearItemHotKeySlotAfterAdventureHere>();
        group.AddSystem<sClearAdventureHereWaypoints>();
    }
}

/// <summary>The zone that is being played, and what its playground allows.</summary>
public sealed class cAdventureHereInformation : ECS_SingleComponent<cAdventureHereInformation>
{
    public mAdventureHereZone zoneData = null!;
    public int controlRowCount;
    public bool isUseSpecificItem, hideEmptySlot;
    public List<string?> specificItems = [];
    /// <summary>
    /// Stays null unless the zone is a bonus zone whose playground is known.
    /// </summary>
    public mPlaygroundData? playgroundData;
}

public sealed class sSetupAdventureHereInformation : ECS_Systems
{
    public override void Excute()
    {
        // Without a zone the error is logged and no information component is made.
        if (MainSceneCore.hereData is not { } zone)
        {
            Log.Error("hereData is null");
            return;
        }
        var own = Pool.AddEntity("AH_Information").AddComponent<cAdventureHereInformation>();
        own.zoneData = zone;
        // The defaults come first, because the early return below leaves them standing for zones
        // without a known playground.
        own.controlRowCount = AppConfig.hotBarCount;
        own.isUseSpecificItem = false;
        own.hideEmptySlot = false;
        own.specificItems = [];
        own.playgroundData = null;
        if (!zone.IsBonus || zone.playgroundName.IsEmpty() || DataCollection.GetPlayground(zone.playgroundName)?.data is not { } data)
            return;
        own.playgroundData = data;
        // A count of 0 means that the playground sets none of its own, so the general one stays.
        if (data.controlRowCount != 0) own.controlRowCount = data.controlRowCount;
        own.isUseSpecificItem = data.isUseSpecificItem;
        own.hideEmptySlot = data.hideEmptySlot;
        // A new list, so that changes made during play do not reach the playground's data.
        own.specificItems = [.. data.specificItems];
    }
}

/// <summary>What one plays on in the street. As long as it lies there, nothing of the city stands on it.</summary>
public sealed class StreetGround : Behaviour
{
    public float radius;

    /// <summary>
    /// The radius must be set before this call, as it is read only here.
    /// </summary>
    public void MakeRoom() => VectorMapController.Instance.MakeRoom(owner.worldPosition, radius);
    /// <summary>
    /// Uses Here instead of Instance, since the map may already be gone when the scene is taken
    /// down.
    /// </summary>
    protected override void Destroyed() => VectorMapController.Here?.GiveRoomBack();
}

public sealed class sMapEventHideAllOnAdventureHereStart : ECS_Systems
{
    public override void Excute()
    {
        // Without a handle the loop runs over nothing, and events that were destroyed in the
        // meantime are skipped.
        foreach (var shown in cMapEventHandle.Here?.performingEvent ?? []) if (shown.IsAlive()) shown.HideEvent();
    }
}

public sealed class sMapEventUnHideAllOnAdventureHereEnd : ECS_Systems
{
    public override void Excute()
    {
        // Goes through the same list as the hiding at the start, so an event has to be on it still
        // to be shown again.
        foreach (var shown in cMapEventHandle.Here?.performingEvent ?? []) if (shown.IsAlive()) shown.UnHideEvent();
    }
}

/// <summary>The player starts at the last waypoint that is marked for it, else in the middle.</summary>
public sealed class sSetupAdventureHerePlayerPosition : ECS_Systems
{
    public override void Excute()
    {
        if (MainSceneCore.hereData is not { } zone)
        {
            Log.Error("hereData is null");
            return;
        }
        // The fallback, which stands if no waypoint is marked as a start.
        var place = zone.zonePosition;
        foreach (var one in Pool.GetAccessComponentList<cWayPoint>())
        {
            // There is no break after a match, so with several marked waypoints the last one sets
            // both the place and the view.
            if (!one.myWayPoint.startPoint) continue;
            var start = one.myWayPoint.owner;
            place = start.worldPosition;
            // Only the turn about the vertical axis is taken, so a tilted waypoint does not tilt
            // the camera.
            AdventurePlayerCameraController.Instance.SetLockingDirection(new(0, SceneObject.Angles(start.worldRotation).Y, 0));
        }
        zone.playerStartPosition = place;
    }
}

/// <summary>Where the one stands that the zone is about: monster point 0.</summary>
public sealed class AdventureHereTargetMonsterSpawnPoint : SingletonBehaviour<AdventureHereTargetMonsterSpawnPoint>
{
    public MonsterSpawnPoint spawnPoint { get; private set; } = null!;

    public override void Initialise()
    {
        // A spawn point already on this object is reused, and its settings are overwritten below.
        spawnPoint = owner.GetOrAdd<MonsterSpawnPoint>();
        // Point 0 is what marks the target: sSetupAdventureHereTargetMonster looks for it, and
        // sCheckTargetMonsterKilled counts only a monster from it. The three must be changed
        // together.
        spawnPoint.mPointID = 0;
        spawnPoint.performWave = 0;
        spawnPoint.waveCondition = MonsterSpawnPoint.WaveTriggerCondition.No;
        spawnPoint.pointTargetPostion = null;
    }
}

/// <summary>Marks the thing that a zone is about.</summary>
public sealed class AdventureHereTargetProp : SingletonBehaviour<AdventureHereTargetProp>;

/// <summary>Who has calmed the monster of the zone has won it.</summary>
public sealed class sCheckTargetMonsterKilled : ECS_Systems
{
    public override void Excute()
    {
        // The comparison with true also covers a missing zone.
        if (MainSceneCore.hereData?.IsMonster != true) return;
        foreach (var dead in Pool.GetAccessComponentList<flagMonsterDoneDead>())
        {
            // Other monsters may die without ending the adventure.
            if (dead.monster.mPointId != 0) continue;
            Hud.Root?.ProgressKillTargetMonster(dead.monster.monsterName ?? "", 1, 1);
            GameFinishedUI.Instance.Show(true);
        }
    }
}

/// <summary>A zone whose thing is done is won.</summary>
public sealed class sCheckAdventureHereTargetPropComplete : ECS_Systems
{
    /// <summary>
    /// Compared with the text of broadcasts, such as the BroadcastMessageEnter of a prop status. A
    /// template that spells it differently would not win the zone.
    /// </summary>
    const string Complete = "CompleteOneProp";

    public override void Excute()
    {
        if (MainSceneCore.hereData?.IsProp != true) return;
        foreach (var told in Pool.GetAccessComponentList<flagBroadCastMessage>())
        {
            if (told.message != Complete) continue;
            PlayerActionRecord.ReportProgressSceneEvent(Complete);         // who wins by taps leaves no other trace
            GameFinishedUI.Instance.Show(true);
            Hud.Root?.ProgressFinishedEvent(Complete, 1, 1);
        }
    }
}

// ---- the street as it was

public sealed class sClearAdventureHereScene : ECS_Systems
{
    public override void Excute()
    {
        // Each part is looked up first, so this also works if the adventure ended before all of it
        // was set up.
        if (cAdventureObjective.Here is { } objective) Pool.ReleaseEntity(objective.Entity);
        if (cAdventureHereInformation.Here is { } information) Pool.ReleaseEntity(information.Entity);
        // The decoration boxes are made under this object. A model that is still loading finds its
        // box gone and is destroyed on arrival.
        AdventureHereSideDecoController.Here?.owner.Destroy();
        BroadCastMessageReactor.AllRelease();
    }
}

public sealed class sClearAdventureHerePlayerComponents : ECS_Systems
{
    public override void Excute()
    {
        cLockOn.Here?.LetGo();
        var picker = cItemPicker.Instance;
        // An item may have been released already while the picker still refers to it, so it is
        // given back only if it is not. The reference is cleared either way.
        if (picker.currentHolding is { Released: false } held) Pool.ReleaseEntity(held.Entity);
        picker.currentHolding = null;
        Hand.EndChargeDisplay(picker);
        // Emptied together with the release of the items below, so that the inventory does not go
        // on listing them.
        cItemInventory.Mine?.itemDict.Clear();
        Pool.ReleaseAllEntityWithComponent<cItem>();
        cGestureTrace.Here?.isActive = false;
        LineDrawer.Here?.ClearPoints();
        AdventurePlayerCameraController.Instance.DisableAdventurePlayerCamera();
    }
}

/// <summary>What still flies or lies around goes.</summary>
public sealed class sPickItemOnEndScene : ECS_Systems
{
    public override void Excute()
    {
        Pool.ReleaseAllEntityWithComponent<cPickingItem>();
        Pool.ReleaseAllEntityWithComponent<cDropItem>();
        Pool.ReleaseAllEntityWithComponent<cAttractCard>();
        Pool.ReleaseAllEntityWithComponent<cAttractObject>();
    }
}

public sealed class sClearAdventureHerePropsPoint : ECS_Systems
{
    public override void Excute()
    {
        // The links, displays and scene objects are reached through the components, so they are
        // dealt with before anything is released. The release waits until the loop is over.
        foreach (var prop in Pool.GetAccessComponentList<cProp>())
        {
            prop.actionsByItem.Clear();
            prop.EndLinks();
            // The display and the scene object may each have gone on their own, so both are
            // tested.
            if (prop.ui.IsAlive()) prop.ui.Endup();
            if (prop.root.IsAlive()) prop.root.Destroy();
        }
        Pool.ReleaseAllEntityWithComponent<cPropPart>();
        Pool.ReleaseAllEntityWithComponent<cPropSet>();
        Pool.ReleaseAllEntityWithComponent<cProp>();
        PropSpawnPoint.ResetRegPropsPoint();
    }
}

public sealed class sClearAdventureHereMonster : ECS_Systems
{
    public override void Excute()
    {
        Pool.ReleaseAllEntityWithComponent<cMonster>();
        Pool.ReleaseAllEntityWithComponent<cMinion>();
        // The table is static and outlives the zone. A point 0 left in it would make the next
        // monster zone seem to have a place for its target.
        MonsterSpawnPoint.RegMonsterPoint.Clear();
    }
}
