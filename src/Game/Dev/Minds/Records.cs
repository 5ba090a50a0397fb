/*
 * Holds a monster's mind in two shapes. The board's shape keeps one flat list of boxes and one of
 * arrows, tied together by generated IDs; the ForUITest shape nests the changes inside each status
 * and names their targets by key. UIDataConverter copies between the shapes through JSON, where
 * fields meet by name, so a field renamed on one side alone is no longer carried across.
 * UIData_Runtime edits the boxes and arrows in place, and a save writes them back into the mind
 * they came from.
 */
using System.Numerics;
using Streetlore;

namespace VisualState;

// A mind as the editor keeps it: statuses as boxes with a place on the board, and each way from one to another as an arrow
// of its own. Kinds go by their names: the game counts them in another order.

public enum ActionType
{
    /// <summary>
    /// The converter writes a kind as its name and parses that name in the other enum, so the
    /// spelling has to agree on both sides while the position need not.
    /// </summary>
    Idle, WalkAround, SetupToUseSkill, TempKeepEnum, Escape, PrepareSkill, ReleaseSkill, KeepDistanceFromPlayer,
    MoveToSpawnPointAssignPosition, SearchEnemy, MoveTowardPlayer, COUNT,
}

public enum ChangeRequirement
{
    NotSet, Time, SeePlayer, BeAttacked, ArriveTargetPoint, AllTargetKilled, AllTargetLost, CompleteAttack, HappinessAmount,
    SadnessAmount, AngryAmount,
    HpPercentageLowerThen, TargetCount, ReadyToUseSkillWithValueAsSkillId, SkillPrepareComplete, SkillCoolDownComplete,
    GetPlayerFocusTimeCount,
    LostPlayerFocus, JustChange, ArriveSpawnAssignPoint, AllyBeAttacked, MessageReceive, COUNT,
}

public enum BattleGroup { Player, Minion, Monster, ThirdParty, FourthParty, FifthParty, SixthParty, SeventhParty, Boss, Building, COUNT }

public sealed class VisualMonsterDecision : mRecord<VisualMonsterDecision>
{
    /// <summary>What the game knows: the lists below are made of it, and saved into it.</summary>
    [ObjectOnly, WhenSet] public MonsterDecision? MonsterDecisionRef;
    [ObjectOnly, WhenSet] public MonsterDecisionForUITest? MonsterDecisionRef_Test;
    /// <summary>
    /// While this is set, Import returns at once, so moved boxes and unsaved edits survive when the
    /// same asset is opened again; UIData_Runtime.Load clears it to have them rebuilt.
    /// </summary>
    public bool IsImported;
    /// <summary>
    /// Names the start box by its uiID, so giving that box another key does not change which one
    /// starts; Export looks the key up when it saves.
    /// </summary>
    public string StartStatusUiID = "";
    /// <summary>
    /// UIData_Runtime works on a second list of the same objects: a changed field shows in both,
    /// but a box that comes or goes has to do so in both lists.
    /// </summary>
    public List<UIData_Status> Statuses = [];
    public List<UIData_Transition> Transitions = [];
    public BattleGroup belongToGroup;
    public List<BattleGroup> enemyGroup = [];

    /// <summary>For whoever keeps it: the game's mind has been written anew.</summary>
    public Action? Saved { get; set; }
}

public sealed class UIData_Status : mRecord<UIData_Status>
{
    /// <summary>
    /// Arrows find their boxes by this ID, so it must not change while an arrow refers to it.
    /// </summary>
    public string uiID = "";
    public Vector2 uiPosition;
    /// <summary>
    /// Follows StartStatusUiID, which is what Export reads; setting this flag alone does not move
    /// the start.
    /// </summary>
    public bool isStartStatus;
    /// <summary>
    /// Need not be unique: new boxes share one default name, and a lookup by key returns the first
    /// match.
    /// </summary>
    public string? key;
    public float damageTakeInc;
    public ActionType actionToTake;
    public int actionToTakeValue, actionToTakeValueForRandom;
    public List<string?> attackKeys = [];
    public int animationSkillIdOnEnterStatus;
    public string? animationTriggerOnEnterStatus, animationResetTriggerOnEnterStatus;
    public string? animationBoolTrueOnEnterStatus, animationBoolFalseOnEnterStatus;
    public List<string?> messagesToMonsterOnEnterStatus = [];
    public string? messagesToSceneOnEnterStatus;
    public float moveSpeedNormalizeChange;
    public bool lockRotateTowardTargetOnEnterStatus;
    public List<string?> messagesToMonsterOnExitStatus = [];
}

public sealed class UIData_Transition : mRecord<UIData_Transition>
{
    /// <summary>
    /// An arrow has just one target, so a change of the game that leads to B and C becomes two
    /// arrows.
    /// </summary>
    public string uiID = "", startStateUiID = "", endStateUiID = "";
    /// <summary>
    /// The type, message and two values form the trigger; arrows from one box that agree in all
    /// four are saved as one change.
    /// </summary>
    public ChangeRequirement changeTriggerType;
    public string? changeTriggerMessage = "";
    public float changeTriggerValue, changeTriggerValueForRandom;

    /// <summary>
    /// Direction counts and the trigger does not: A to B differs from B to A, yet two arrows from A
    /// to B are identical even if one waits for Time and the other for SeePlayer.
    /// </summary>
    public bool IsIdentical(string start, string end) => startStateUiID == start && endStateUiID == end;
}

// ---- a mind to try things out with, of which the game knows nothing

public sealed class MonsterDecisionForUITest : mRecord<MonsterDecisionForUITest>
{
    public string? startStatus;
    public List<MonsterDecisionStatusForUITest> status = [];
    public BattleDefineForUITest.Group belongToGroup;
    public List<BattleDefineForUITest.Group> enemyGroup = [];
}

public sealed class MonsterDecisionStatusForUITest : mRecord<MonsterDecisionStatusForUITest>
{
    public enum ActionType
    {
        Idle, WalkAround, SetupToUseSkill, TempKeepEnum, Escape, PrepareSkill, ReleaseSkill, KeepDistanceFromPlayer,
        MoveToSpawnPointAssignPosition, SearchEnemy, COUNT,
    }

    public string? key;
    public float damageTakeInc;
    public ActionType actionToTake;
    public int actionToTakeValue, actionToTakeValueForRandom;
    public List<string?> attackKeys = [];
    public List<MonsterDecisionStatusChangeForUITest> changes = [];
    public int animationSkillIdOnEnterStatus;
    public string? animationTriggerOnEnterStatus, animationResetTriggerOnEnterStatus;
    public string? animationBoolTrueOnEnterStatus, animationBoolFalseOnEnterStatus;
    public List<string?> messagesToMonsterOnEnterStatus = [];
    public string? messagesToSceneOnEnterStatus;
    public float moveSpeedNormalizeChange;
    public bool lockRotateTowardTargetOnEnterStatus;
    public List<string?> messagesToMonsterOnExitStatus = [];
}

public sealed class MonsterDecisionStatusChangeForUITest : mRecord<MonsterDecisionStatusChangeForUITest>
{
    public enum ChangeRequirement
    {
        NotSet, Time, SeePlayer, BeAttacked, ArriveTargetPoint, AllTargetKilled, AllTargetLost, CompleteAttack,
        HappinessAmount, SadnessAmount, AngryAmount, HpPercentageLowerThen, TargetCount,
        ReadyToUseSkillWithValueAsSkillId, SkillPrepareComplete, SkillCoolDownComplete, GetPlayerFocusTimeCount,
        LostPlayerFocus, JustChange, ArriveSpawnAssignPoint, AllyBeAttacked, MessageReceive,
    }

    public ChangeRequirement changeTriggerType;
    public string? changeTriggerMessage;
    public float changeTriggerValue, changeTriggerValueForRandom;
    /// <summary>
    /// Keys of statuses, not IDs.
    /// </summary>
    public List<string?> toStatus = [];
}

public static class BattleDefineForUITest
{
    public enum Group { Player, Minion, Monster, ThirdParty, FourthParty, FifthParty, SixthParty, SeventhParty, Boss }
}
