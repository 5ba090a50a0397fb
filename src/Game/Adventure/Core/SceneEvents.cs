/*
 * Turns happenings in the scene into progress or failure of the stage, and fits the scene to its
 * step, its look and its pictures. Signals made by flagSceneEvenet.Raise wait in the pool until
 * sHandleSceneEvent counts them against the goal and releases them. The other systems take their
 * settings from singletons that a scene may or may not have, and leave things as they are without
 * them. Whether the step is done comes from the adventure data and decides which props and objects
 * are turned off.
 */
namespace Streetlore;

/// <summary>Something that the stage waits for, or fears, has happened.</summary>
public sealed class flagSceneEvenet : ECS_Signal
{
    public string eventKey = "";
    public static void Raise(string from, string key) => Pool.AddEntity(from).AddComponent<flagSceneEvenet>().eventKey = key;
}

public sealed class sHandleSceneEvent : ECS_Systems
{
    public override void Excute()
    {
        var events = Pool.GetAccessComponentList<flagSceneEvenet>();
        if (events.Count == 0) return;
        var goal = cAdventureObjective.Instance;
        foreach (var one in events) SceneEventEffectObjective(goal, one.eventKey);
        foreach (var one in events) SceneEventMakeFailed(goal, one.eventKey);       // afterwards: it takes back what was reached
        // Released only after both passes have read them; signals left in the pool would be
        // counted again at the next run.
        Pool.ReleaseAllEntityWithComponent<flagSceneEvenet>();
    }

    static void SceneEventEffectObjective(cAdventureObjective goal, string eventKey)
    {
        // A goal needs both the amounts still left and the full amounts, since the display shows
        // the count reached out of the full one.
        if (goal is not { toTriggerSuccessEvent: { } left, toTriggerSuccessEventAmount: { } all }) return;
        // An event that CountOne turns down is neither reported nor shown.
        if (!cAdventureObjective.CountOne(left, all, eventKey, "Check Monster Die Effect End Game", out var done)) return;
        PlayerActionRecord.ReportProgressSceneEvent(eventKey);
        Hud.Root?.ProgressFinishedEvent(eventKey, done, all[eventKey]);
    }

    static void SceneEventMakeFailed(cAdventureObjective goal, string eventKey)
    {
        // A key that the goal doesn't fear gives 0 here and ends the method, just as a missing
        // table does.
        if (goal.toTriggerFailedEvent?.GetValueOrDefault(eventKey) is not (> 0 and var left)) return;
        goal.toTriggerFailedEvent[eventKey] = --left;
        if (left > 0) return;
        goal.toTriggerFailedEvent.Remove(eventKey);
        // The stage fails only when every feared key is used up. With "a" at 2 and "b" at 1, two
        // events "a" remove that key but change nothing else; the "b" that follows empties the
        // table and fails the stage.
        if (goal.toTriggerFailedEvent.Count > 0) return;
        goal.objectiveCompleted = false;
        Pool.ReleaseAllEntityWithComponent<flagCheckObjectiveComplete>();           // what was reached in the same moment no longer counts
        VogECS_Core.CallToPauseGameLogic();
        Hud.Root?.EventFailed();
    }
}

/// <summary>What a scene shows before and after a step of its stage is done.</summary>
public sealed class PlayerStageStepHandler : SingletonBehaviour<PlayerStageStepHandler>
{
    public string CompleteBroadcastMessage = "MsgStepComplete";
    public List<PropSpawnPoint> PropSpawnPoints_TurnOffWhenStepNotComplete = [], PropSpawnPoints_TurnOffWhenStepComplete = [];
    public List<SceneObject> Objects_TurnOffWhenStepNotComplete = [], Objects_TurnOffWhenStepComplete = [];

    /// <summary>
    /// Without adventure data or without a step this is false, so the scene then shows its
    /// unfinished state.
    /// </summary>
    public static bool IsStepDone => mAdventureData.CurrentAdventureData?.playerStageStep?.completed == true;
}

public sealed class StageStepsController : SingletonBehaviour<StageStepsController>
{
    public int nextStep, time, dayHour;
    public string timeType = "";
    /// <summary>
    /// Each call fills a new record from the present fields, so a later change to them doesn't
    /// reach a record already handed out.
    /// </summary>
    public mStepData SetUpStepData() => new() { nextStep = nextStep, time = time, timeType = timeType, dayHour = dayHour };
}

public sealed class sRemovePropsPoint : ECS_Systems
{
    public override void Excute()
    {
        if (!PlayerStageStepHandler.HasInstance) return;
        var own = PlayerStageStepHandler.Instance;
        var isDone = PlayerStageStepHandler.IsStepDone;
        // Just the list for the present state is worked through; points named in the other list
        // stay registered.
        foreach (var point in isDone ? own.PropSpawnPoints_TurnOffWhenStepComplete : own.PropSpawnPoints_TurnOffWhenStepNotComplete)
            PropSpawnPoint.RegPropsPoint.Remove(point.pPointID);
    }
}

public sealed class sHandlePlayerStageStep : ECS_Systems
{
    public override void Excute()
    {
        if (!PlayerStageStepHandler.HasInstance) return;
        var (own, done) = (PlayerStageStepHandler.Instance, PlayerStageStepHandler.IsStepDone);
        if (done && own.CompleteBroadcastMessage is { Length: > 0 } word)
            flagBroadCastMessage.Send("BroadcastMessageFromPlayerStageStepHandler", word);
        // The two lists mirror each other: while the step is open, the first is off and the second
        // on. An object that stands in both follows the second, because that is set last.
        foreach (var thing in own.Objects_TurnOffWhenStepNotComplete) thing.SetActive(done);
        foreach (var thing in own.Objects_TurnOffWhenStepComplete) thing.SetActive(!done);
    }
}

/// <summary>What a scene brings along for the eye.</summary>
public sealed class SceneSpecialSetting : SingletonBehaviour<SceneSpecialSetting>
{
    /// <summary>How it wants to be drawn, whatever the player has chosen; until the next scene.</summary>
    public RenderQuality? specialRpSetting;
    public Template? specialPlayerEquip;
}

public sealed class sSetSceneSpecialSetting : ECS_Systems
{
    public override void Excute()
    {
        if (!SceneSpecialSetting.HasInstance) return;
        var own = SceneSpecialSetting.Instance;
        // Null means that the scene has no wish, and the quality in force stays.
        if (own.specialRpSetting is { } quality) RenderQuality.Current = quality;
        if (own.specialPlayerEquip is { } gear && MainCamera.HasInstance) gear.Make(MainCamera.Instance.owner);
    }
}

/// <summary>Boards of the scene that the server fills with pictures.</summary>
public sealed class SceneImagePathHandler : SingletonBehaviour<SceneImagePathHandler>
{
    [Record]
    public sealed class SceneImage
    {
        /// <summary>Which record the picture comes from, and what the names of the parts contain that show it.</summary>
        public string specificImageKey = "", specificMaterialName = "";
        public SceneObject meshRenderer = null!;
    }

    public List<SceneImage> sceneImages = [];
}

public sealed class sHandleSceneImagePath : ECS_Systems
{
    public override void Excute()
    {
        if (mAdventureData.CurrentAdventureData?.data.imagePaths is not { Count: > 0 } records) return;
        foreach (var place in SceneImagePathHandler.Here?.sceneImages ?? [])
        {
            // A board whose key matches no record gets a random record instead, and then one
            // random path out of it. Two boards with the same key may therefore show different
            // pictures. The check for an empty record list above is what allows the random choice
            // here.
            var paths = (records.Find(record => record.imageKey == place.specificImageKey) ?? Chance.Of(records)).imagePaths;
            if (paths.Count > 0 && Chance.Of(paths) is { Length: > 0 } path) Show(path, place.meshRenderer, place.specificMaterialName);
        }
    }

    static void Show(string path, SceneObject part, string name)
    {
        // The search goes on below a part that matches, so a part and its children can all get the
        // picture. Upper and lower case must agree.
        if (part.name.Contains(name)) AddressableService.ShowPicture(path, part);
        foreach (var child in part.children) Show(path, child, name);
    }
}
