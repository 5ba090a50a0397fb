namespace Streetlore;

/// <summary>What there is to do, and how much of it is left.</summary>
public sealed class cAdventureObjective : ECS_SingleComponent<cAdventureObjective>
{
    public mAdventureScene_Objective data = null!;
    public float remainTime;
    public int lastDisplayTime;
    public bool objectiveCompleted;
    /// <summary>Done on an earlier visit: nothing is counted any more.</summary>
    public bool stepCompleted;
    public bool haveFailedEvent;
    public Dictionary<string, int> toCollectTargetItem = [], toCollectTargetItemAmount = [], toKillMonster = [], toKillMonsterAmount = [];
    public Dictionary<string, int>? toTriggerSuccessEvent, toTriggerSuccessEventAmount, toTriggerFailedEvent, toTriggerFailedEventAmount;

    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        (remainTime, lastDisplayTime, objectiveCompleted, stepCompleted, haveFailedEvent) = (0, 0, false, false, false);
        (toCollectTargetItem, toCollectTargetItemAmount, toKillMonster, toKillMonsterAmount) = ([], [], [], []);
        (toTriggerSuccessEvent, toTriggerSuccessEventAmount, toTriggerFailedEvent, toTriggerFailedEventAmount) = (null, null, null, null);
    }

    /// <summary>One of the wanted items has come: counts it, tells everyone, and asks whether that was the last.</summary>
    /// <returns>False when it was not wanted.</returns>
    public static bool CollectOne(string itemName, int pPointId, int mPointId)
    {
        if (!HasInstance || Instance.data.objectiveType != AdventureScene_Objective.Type.TargetItemGet) return false;
        var own = Instance;
        if (own.toCollectTargetItem.GetValueOrDefault(itemName) is not (> 0 and var left)) return false;
        own.toCollectTargetItem[itemName] = left - 1;
        Log.Note($"{itemName} has drop and its for objective, remain {left - 1}");
        Pool.AddEntity("Check Object Complete Request").AddComponent<flagCheckObjectiveComplete>();
        PlayerActionRecord.ReportProgressGetTargetItem(itemName, pPointId, mPointId);
        var wanted = own.toCollectTargetItemAmount[itemName];
        Hud.Root?.ProgressGetTargetItem(itemName, wanted - left + 1, wanted);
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
            own.data = new() { objectiveName = mLocaleText.From("冒險", "AdventureHere"), objectiveType = AdventureScene_Objective.Type.KillAllMonster };
            own.objectiveCompleted = true;
            Hud.Root?.HideTimeCounter();
            return;
        }
        var adventure = mAdventureData.CurrentAdventureData!;
        var data = own.data = adventure.objectives;
        if (adventure.playerStageStep?.completed == true)
        {
            own.stepCompleted = own.objectiveCompleted = true;
            Hud.Root?.HideTimeCounter();
            Hud.Root?.ReportObjectiveComplete();
            return;
        }
        static Dictionary<string, int> Counts(List<mObjectiveTargetEvent> events) => events.ToDictionary(entry => entry.triggerKey ?? "", entry => entry.triggerAmount);
        if (data.failedEvents.Count > 0) (own.haveFailedEvent, own.toTriggerFailedEvent, own.toTriggerFailedEventAmount) = (true, Counts(data.failedEvents), Counts(data.failedEvents));
        if (data.isTimeLimited)
        {
            (own.remainTime, own.lastDisplayTime) = (data.limitedTime, data.limitedTime);
            Hud.Root?.InitTimeCount(data.limitedTime);
        }
        else Hud.Root?.HideTimeCounter();
        switch (data.objectiveType)
        {
            case AdventureScene_Objective.Type.KillTargetMonster:
                foreach (var target in data.targetMonsters) own.toKillMonster[target.monsterName!] = own.toKillMonsterAmount[target.monsterName!] = target.amount;
                break;
            case AdventureScene_Objective.Type.TargetItemGet:
                foreach (var target in data.targetItems) own.toCollectTargetItem[target.itemName!] = own.toCollectTargetItemAmount[target.itemName!] = target.amount;
                break;
            case AdventureScene_Objective.Type.No:
                own.objectiveCompleted = true;
                Hud.Root?.ReportObjectiveComplete();
                PlayerActionRecord.ReportCompleteSceneEvent();
                break;
            case AdventureScene_Objective.Type.SceneEventTrigger:
                (own.toTriggerSuccessEvent, own.toTriggerSuccessEventAmount) = (Counts(data.targetEvents), Counts(data.targetEvents));
                break;
        }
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
    /// <summary>Those of a wave that still sleeps are not about.</summary>
    static bool IsEveryMonsterDead() => Pool.GetAccessComponentList<cMonster>().TrueForAll(monster => monster.unit.isDead);

    public override void Excute()
    {
        if (Pool.GetAccessComponentList<flagCheckObjectiveComplete>().Count == 0 || !cAdventureObjective.HasInstance) return;
        var own = cAdventureObjective.Instance;
        if (!own.stepCompleted)
            switch (own.data.objectiveType)
            {
                case AdventureScene_Objective.Type.KillAllMonster: if (IsEveryMonsterDead()) Complete(own, PlayerActionRecord.ReportCompleteKillAllMonster); break;
                case AdventureScene_Objective.Type.KillTargetMonster: if (IsEmpty(own.toKillMonster)) Complete(own, PlayerActionRecord.ReportCompleteKillTargetMonster); break;
                case AdventureScene_Objective.Type.TargetItemGet: if (IsEmpty(own.toCollectTargetItem)) Complete(own, PlayerActionRecord.ReportCompleteGetTargetItem); break;
                case AdventureScene_Objective.Type.SceneEventTrigger: if (IsEmpty(own.toTriggerSuccessEvent!)) Complete(own, PlayerActionRecord.ReportCompleteSceneEvent); break;
            }
        Pool.ReleaseAllEntityWithComponent<flagCheckObjectiveComplete>();
    }

    static bool IsEmpty(Dictionary<string, int> left)
    {
        foreach (var (name, count) in left.ToList()) if (count <= 0) left.Remove(name);
        return left.Count == 0;
    }

    static void Complete(cAdventureObjective own, Action record)
    {
        own.objectiveCompleted = true;
        flagBroadCastMessage.Send("CompleteSceneObjectiveAutoBroadCast", "CompleteAllObjective");
        Hud.Root?.ReportObjectiveComplete();
        record();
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
        var whole = (int)MathF.Floor(own.remainTime);
        if (whole < own.lastDisplayTime)
        {
            own.lastDisplayTime = whole;
            Hud.Root?.UpdateTimeCount(whole);
        }
        if (own.remainTime > 0) return;
        VogECS_Core.CallToPauseGameLogic();
        Hud.Root?.TimeLimitedAdventuredEnd();
    }
}
