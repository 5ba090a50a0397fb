/*
 * Describes a monster's behaviour as a table of statuses and the changes between them.
 * mMonsterDecision names the status to start in and lists them all; each status carries its
 * effects on entering and leaving, and its own changes. A change pairs a trigger with the statuses
 * it may lead to. The records only hold the table and run nothing.
 */
namespace Streetlore;

public sealed class mMonsterDecision : mRecord<mMonsterDecision>
{
    public string? startStatus;
    public List<mMonsterDecisionStatus> status = [];
    public BattleDefine.Group belongToGroup;
    public List<BattleDefine.Group> enemyGroup = [];
}

public sealed class mMonsterDecisionStatus : mRecord<mMonsterDecisionStatus>
{
    public List<mMonsterDecisionStatusChange> changes = [];
    public int animationSkillIdOnEnterStatus;
    public string? animationBoolTrueOnEnterStatus;
    public string? animationBoolFalseOnEnterStatus;
    public string? animationTriggerOnEnterStatus;
    public List<string?> messagesToMonsterOnEnterStatus = [];
    public string? messagesToSceneOnEnterStatus;
    public float moveSpeedNormalizeChange;
    public bool lockRotateTowardTargetOnEnterStatus;
    public List<string?> messagesToMonsterOnExitStatus = [];
    public MonsterDecisionStatus.ActionType actionToTake;
    public int actionToTakeValue;
    public List<string?> attackKeys = [];
    /// <summary>
    /// The text by which a status is told from others; startStatus and toStatus hold names too, so
    /// rename them together.
    /// </summary>
    public string? key;
    public float damageTakeInc;
}

public sealed class mMonsterDecisionStatusChange : mRecord<mMonsterDecisionStatusChange>
{
    public MonsterDecisionStatusChange.ChangeRequirement changeTriggerType;
    public string? changeTriggerMessage;
    public float changeTriggerValue;
    public float changeTriggerValueForRandom;
    [Own] public float randomValue;
    /// <summary>
    /// A list, so one change can name several statuses.
    /// </summary>
    public List<string?> toStatus = [];
}
