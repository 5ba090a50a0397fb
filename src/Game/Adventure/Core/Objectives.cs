/*
 * Holds the goal of the running adventure and finds out when it is reached or its time is up.
 * sSetupAdventureObjective creates the single cAdventureObjective and fills it, and must run
 * before sSetupObjectiveDisplay, which reads the instance unchecked. Progress goes through
 * CountOne, which lowers a remaining count and adds a flagCheckObjectiveComplete;
 * sCheckObjectiveComplete answers that signal, tests the goal by its type, and on success tells
 * the player, the HUD and the action log. sObjectiveTimeRun counts a time limit down independently
 * of those signals.
 */
namespace Streetlore;

/// <summary>What there is to do, and how much of it is left.</summary>
public sealed class cAdventureObjective : ECS_SingleComponent<cAdventureObjective>
{
    public mAdventureScene_Objective data = null!;
    public float remainTime;
    /// <summary>
    /// The last whole second sent to the HUD, so that it is updated once a second and not at each
    /// logic step.
    /// </summary>
    public int lastDisplayTime;
    public bool objectiveCompleted;
    /// <summary>Done on an earlier visit: nothing is counted any more.</summary>
    public bool stepCompleted;
    public bool haveFailedEvent;
    /// <summary>
    /// Each pair has the same keys: the first counts down what is left, the Amount one keeps the
    /// full number wanted.
    /// </summary>
    public Dictionary<string, int> toCollectTargetItem = [], toCollectTargetItemAmount = [], toKillMonster = [], toKillMonsterAmount = [];
    /// <summary>
    /// Null unless the goal, or a failure condition, is made of scene events.
    /// </summary>
    public Dictionary<string, int>? toTriggerSuccessEvent, toTriggerSuccessEventAmount, toTriggerFailedEvent, toTriggerFailedEventAmount;

    /// <summary>
    /// Sets counters, flags and dictionaries back, so that no count of an earlier goal carries
    /// over. data is left alone, and the setup has to assign it.
    /// </summary>
    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        remainTime = lastDisplayTime = 0;
        objectiveCompleted = stepCompleted = haveFailedEvent = false;
        (toCollectTargetItem, toCollectTargetItemAmount) = ([], []);
        (toKillMonster, toKillMonsterAmount) = ([], []);
        toTriggerSuccessEvent = toTriggerSuccessEventAmount = null;
        toTriggerFailedEvent = toTriggerFailedEventAmount = null;
    }

    /// <summary>Takes one off what is left, and asks whether that was the last.</summary>
    /// <param name="done">How many of them are done by now.</param>
    /// <returns>False when it was not wanted, or no longer.</returns>
    public static bool CountOne(Dictionary<string, int> left, Dictionary<string, int> all, string name, string question, out int done)
    {
        done = 0;
        // An unknown name gives 0, so an unwanted target and one already used up are refused
        // alike, and a count never falls below zero.
        if (left.GetValueOrDefault(name) is not (> 0 and var before)) return false;
        left[name] = before - 1;
        // With 3 wanted and 2 left, left becomes 1 and done is 2.
        done = all[name] - left[name];
        // Raised at each count, not just the last; sCheckObjectiveComplete decides whether the
        // whole goal is reached.
        Pool.AddEntity(question).AddComponent<flagCheckObjectiveComplete>();
        return true;
    }

    /// <summary>One of the wanted items has come: counts it, tells everyone, and asks whether that was the last.</summary>
    /// <returns>False when it was not wanted.</returns>
    public static bool CollectOne(string itemName, int pPointId, int mPointId)
    {
        if (!HasInstance || Instance.data.objectiveType != AdventureScene_Objective.Type.TargetItemGet) return false;
        var (left, all) = (Instance.toCollectTargetItem, Instance.toCollectTargetItemAmount);
        // Stops before the log and the HUD, so surplus items are not reported as progress.
        if (!CountOne(left, all, itemName, "Check Object Complete Request", out var done)) return false;
        Log.Note($"{itemName} has drop and its for objective, remain {left[itemName]}");
        PlayerActionRecord.ReportProgressGetTargetItem(itemName, pPointId, mPointId);
        Hud.Root?.ProgressGetTargetItem(itemName, done, all[itemName]);
        return true;
    }
}

public sealed class cAdventureTarget : ECS_Component;
/// <summary>Something was done that may have been the last thing to do.</summary>
public sealed class flagCheckObjectiveComplete : ECS_Signal;

public sealed class sSetupAdventureObjective : ECS_Systems
{
    public override void Excute()
    {
        var own = Pool.AddEntity("SceneObjective").AddComponent<cAdventureObjective>();
        if (Adventure.isInStreet)                           // there the playground judges
        {
            own.data = new()
            {
                objectiveName = mLocaleText.From("冒險", "AdventureHere"),
                objectiveType = AdventureScene_Objective.Type.KillAllMonster,
            };
            // Complete from the start, and the method returns before the adventure's own data is
            // needed.
            own.objectiveCompleted = true;
            Hud.Root?.HideTimeCounter();
            return;
        }
        var adventure = mAdventureData.CurrentAdventureData!;
        var data = own.data = adventure.objectives;
        // A step finished earlier needs neither counts nor clock: stepCompleted makes both the
        // completion check and sObjectiveTimeRun pass it over.
        if (adventure.playerStageStep?.completed == true)
        {
            own.stepCompleted = own.objectiveCompleted = true;
            Hud.Root?.HideTimeCounter();
            Hud.Root?.ReportObjectiveComplete();
            return;
        }
        own.haveFailedEvent = data.failedEvents.Count > 0;
        if (own.haveFailedEvent) (own.toTriggerFailedEvent, own.toTriggerFailedEventAmount) = Count(data.failedEvents);
        if (data.isTimeLimited)
        {
            // Starting both at the limit makes the first drop visible: from 60, a step to 59.9 has
            // the floor 59, which is below 60 and is shown.
            own.remainTime = own.lastDisplayTime = data.limitedTime;
            Hud.Root?.InitTimeCount(data.limitedTime);
        }
        else Hud.Root?.HideTimeCounter();
        // KillAllMonster has no case because it needs no counts; IsReached looks at the monsters
        // themselves.
        switch (data.objectiveType)
        {
            case AdventureScene_Objective.Type.KillTargetMonster:
                (own.toKillMonster, own.toKillMonsterAmount) = Count(data.targetMonsters.Select(one => (one.monsterName, one.amount)));
                break;
            case AdventureScene_Objective.Type.TargetItemGet:
                var items = data.targetItems.Select(one => (one.itemName, one.amount));
                (own.toCollectTargetItem, own.toCollectTargetItemAmount) = Count(items);
                break;
            // With nothing to do, completion is reported here, since IsReached gives false for
            // this type.
            case AdventureScene_Objective.Type.No:
                own.objectiveCompleted = true;
                Hud.Root?.ReportObjectiveComplete();
                PlayerActionRecord.ReportCompleteSceneEvent();
                break;
            case AdventureScene_Objective.Type.SceneEventTrigger:
                (own.toTriggerSuccessEvent, own.toTriggerSuccessEventAmount) = Count(data.targetEvents);
                break;
        }
    }

    static (Dictionary<string, int> Left, Dictionary<string, int> All) Count(List<mObjectiveTargetEvent> events)
        => Count(events.Select(target => (target.triggerKey, target.triggerAmount)));

    /// <summary>
    /// Returns two separate dictionaries with equal contents, so that lowering Left does not touch
    /// All. If a name occurs twice, the later amount replaces the earlier: 2 and then 3 gives 3,
    /// not 5. A null name is replaced because a dictionary takes no null key.
    /// </summary>
    static (Dictionary<string, int> Left, Dictionary<string, int> All) Count(IEnumerable<(string? Name, int Amount)> targets)
    {
        var all = new Dictionary<string, int>();
        foreach (var (name, amount) in targets) all[name ?? ""] = amount;
        return (new(all), all);
    }
}

/// <summary>Announces what is to be done. Nothing moves until the banner has gone.</summary>
public sealed class sSetupObjectiveDisplay : ECS_Systems
{
    public override void Excute()
    {
        var goal = cAdventureObjective.Instance.data;
        if (goal.showScore) Hud.Root?.SceneNeedDisplayScore();
        switch (goal.objectiveType)
        {
            case AdventureScene_Objective.Type.KillTargetMonster: Hud.Root?.SetKillTargetMonster(goal.targetItems); break;
            case AdventureScene_Objective.Type.TargetItemGet: Hud.Root?.SetCollectTargetItem(goal.targetItems); break;
            default: Hud.Root?.SetKillAllMonster(); break;
        }
        VogECS_Core.CallToPauseGameLogic();
        Hud.Root?.Perform();
    }
}

public sealed class sCheckObjectiveComplete : ECS_Systems
{
    /// <summary>Monsters whose wave has not come yet are hidden, and do not count.</summary>
    static bool IsEveryMonsterDead() => Pool.GetAccessComponentList<cMonster>().TrueForAll(monster => monster.unit.isDead);

    public override void Excute()
    {
        // Without a signal nothing is tested, which spares a walk through the monsters at each
        // run.
        if (Pool.GetAccessComponentList<flagCheckObjectiveComplete>().Count == 0 || !cAdventureObjective.HasInstance) return;
        var own = cAdventureObjective.Instance;
        if (!own.stepCompleted && IsReached(own))
        {
            own.objectiveCompleted = true;
            // From here on sPlayerLostHealthPoint ignores blows.
            if (cPlayer.HasInstance) cPlayer.Instance.hasWon = true;
            flagBroadCastMessage.Send("CompleteSceneObjectiveAutoBroadCast", "CompleteAllObjective");
            Hud.Root?.ReportObjectiveComplete();
            Record(own.data.objectiveType);
        }
        // Released whether the goal was reached or not. Several signals waiting together lead to
        // one test, and none of them is answered again at the next run.
        Pool.ReleaseAllEntityWithComponent<flagCheckObjectiveComplete>();
    }

    /// <summary>
    /// Relies on the setup having filled the dictionary that belongs to the type; the event one
    /// would be null otherwise.
    /// </summary>
    static bool IsReached(cAdventureObjective own) => own.data.objectiveType switch
    {
        AdventureScene_Objective.Type.KillAllMonster => IsEveryMonsterDead(),
        AdventureScene_Objective.Type.KillTargetMonster => IsNoneLeft(own.toKillMonster),
        AdventureScene_Objective.Type.TargetItemGet => IsNoneLeft(own.toCollectTargetItem),
        AdventureScene_Objective.Type.SceneEventTrigger => IsNoneLeft(own.toTriggerSuccessEvent!),
        _ => false,
    };

    /// <summary>
    /// An empty dictionary counts as none left, so a goal without targets is reached at the first
    /// signal.
    /// </summary>
    static bool IsNoneLeft(Dictionary<string, int> left) => left.Values.All(count => count <= 0);

    /// <summary>
    /// Leaves one completion entry in the action log. Type No is missing because the setup has
    /// already recorded it.
    /// </summary>
    static void Record(AdventureScene_Objective.Type type)
    {
        switch (type)
        {
            case AdventureScene_Objective.Type.KillAllMonster: PlayerActionRecord.ReportCompleteKillAllMonster(); break;
            case AdventureScene_Objective.Type.KillTargetMonster: PlayerActionRecord.ReportCompleteKillTargetMonster(); break;
            case AdventureScene_Objective.Type.TargetItemGet: PlayerActionRecord.ReportCompleteGetTargetItem(); break;
            case AdventureScene_Objective.Type.SceneEventTrigger: PlayerActionRecord.ReportCompleteSceneEvent(); break;
        }
    }
}

public sealed class sObjectiveTimeRun : ECS_Systems
{
    public override void Excute()
    {
        if (!cAdventureObjective.HasInstance)
        {
            Log.Warn("cAdventureObjective missing");
            return;
        }
        var own = cAdventureObjective.Instance;
        if (own.stepCompleted || !own.data.isTimeLimited) return;
        own.remainTime -= GameDefine.logicTime;
        // Floor and not a plain cast, which would turn -0.5 into 0 and not into -1.
        var whole = (int)MathF.Floor(own.remainTime);
        if (whole < own.lastDisplayTime)
        {
            own.lastDisplayTime = whole;
            Hud.Root?.UpdateTimeCount(whole);
        }
        // Ends at exactly zero too. The logic is paused before the HUD shows the end.
        if (own.remainTime > 0) return;
        VogECS_Core.CallToPauseGameLogic();
        Hud.Root?.TimeLimitedAdventuredEnd();
    }
}
