/*
 * Holds a monster's behaviour as a state machine written as data. A decision names its first
 * status and lists them all; each status says what happens on entry and exit and carries the
 * changes that lead on to other statuses, which are named by text. These classes only store
 * values, so choosing and timing a change is the work of whoever reads them. The Plan classes are
 * a smaller copy of the same tree, and planFor ties a draft to the decision it belongs to.
 */
namespace Streetlore;

/// <summary>The mind of a monster as its author writes it: what it does in each status, and what makes it go on to another.</summary>
public sealed class MonsterDecision : mRecord<MonsterDecision>
{
    public string? startStatus;
    public List<MonsterDecisionStatus> status = [];
    public BattleDefine.Group belongToGroup;
    public List<BattleDefine.Group> enemyGroup = [];
}

public sealed class MonsterDecisionStatus : mRecord<MonsterDecisionStatus>
{
    /// <summary>What a monster begins to do as it enters a status.</summary>
    public enum ActionType
    {
        /// <summary>
        /// No member has a number of its own, so the position counts: Idle is 0, SearchEnemy 9. A
        /// member put in the middle shifts those behind it, which matters wherever the number is
        /// stored.
        /// </summary>
        Idle, WalkAround, SetupToUseSkill, TempKeepEnum, Escape, PrepareSkill, ReleaseSkill, KeepDistanceFromPlayer,
        MoveToSpawnPointAssignPosition, SearchEnemy, MoveTowardPlayer
    }

    public string? key;
    public float damageTakeInc;
    public ActionType actionToTake;
    public int actionToTakeValue, actionToTakeValueForRandom;
    /// <summary>
    /// The list exists from the start, but an entry in it may be null.
    /// </summary>
    public List<string?> attackKeys = [];
    public List<MonsterDecisionStatusChange> changes = [];
    public int animationSkillIdOnEnterStatus;
    public string? animationTriggerOnEnterStatus, animationResetTriggerOnEnterStatus, animationBoolTrueOnEnterStatus,
        animationBoolFalseOnEnterStatus;
    public List<string?> messagesToMonsterOnEnterStatus = [];
    public string? messagesToSceneOnEnterStatus;
    public float moveSpeedNormalizeChange;
    public bool lockRotateTowardTargetOnEnterStatus;
    public List<string?> messagesToMonsterOnExitStatus = [];
}

public sealed class MonsterDecisionStatusChange : mRecord<MonsterDecisionStatusChange>
{
    /// <summary>What makes a monster change its mind.</summary>
    public enum ChangeRequirement
    {
        /// <summary>
        /// NotSet is the zero value, so a change that was given no trigger has this one.
        /// </summary>
        NotSet, Time, SeePlayer, BeAttacked, ArriveTargetPoint, AllTargetKilled, AllTargetLost, CompleteAttack,
        HappinessAmount, SadnessAmount, AngryAmount, HpPercentageLowerThen, TargetCount,
        ReadyToUseSkillWithValueAsSkillId, SkillPrepareComplete, SkillCoolDownComplete, GetPlayerFocusTimeCount,
        LostPlayerFocus, JustChange, ArriveSpawnAssignPoint, AllyBeAttacked, MessageReceive,
    }

    public ChangeRequirement changeTriggerType;
    public string? changeTriggerMessage;
    public float changeTriggerValue, changeTriggerValueForRandom;
    /// <summary>The next status is one of these, by chance.</summary>
    public List<string?> toStatus = [];
}

// ---- the short form, for a first draft

public sealed class MonsterDecisionPlan
{
    public MonsterDecision? planFor;
    public string? startStatus;
    /// <summary>
    /// Null until it is written, while the full decision starts with an empty list, so a reader of
    /// the draft has to test for null.
    /// </summary>
    public List<MonsterDecisionStatusPlan>? status;
    public BattleDefine.Group belongToGroup;
    public List<BattleDefine.Group>? enemyGroup;
}

public sealed class MonsterDecisionStatusPlan
{
    public string? key;
    public float damageTakeInc;
    public MonsterDecisionStatus.ActionType actionToTake;
    /// <summary>
    /// The short form has no partner for actionToTakeValueForRandom; in a status built from it that
    /// value stays 0 unless it is set separately.
    /// </summary>
    public int actionToTakeValue;
    public List<string>? attackKeys;
    public List<MonsterDecisionStatusChangePlan>? changes;
    public int animationSkillIdOnEnterStatus;
    public string? animationTriggerOnEnterStatus, animationBoolTrueOnEnterStatus, animationBoolFalseOnEnterStatus;
}

public sealed class MonsterDecisionStatusChangePlan
{
    public MonsterDecisionStatusChange.ChangeRequirement changeTriggerType;
    /// <summary>
    /// Whole numbers only: the full change can hold 1.5, this one cannot.
    /// </summary>
    public int changeTriggerValue;
    public List<string>? toStatus;
}
