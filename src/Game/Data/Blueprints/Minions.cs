/*
 * Describes an ally as one tree: its attributes, attacks, movement and, under ai, the statuses it
 * goes through. Texts, lists and most inner records are created along with their owner, so a
 * reader can walk down without null tests except at camInfo and mindSet. The mind has the same
 * shape as a monster's, a start status and statuses with changes between them, but uses types and
 * enums of its own.
 */
namespace Streetlore;

/// <summary>What there is to know about one kind of ally.</summary>
[Record]
public sealed class MinionBlueprint
{
    public string name = "";
    public mLocaleText displayName = new(), description = new();
    public GameDefine.Element element;
    public string type = "", address = "";
    public ImageRenderInfo? camInfo;
    public MinionAttribute attribute = new();
    public List<MinionAttack> attacks = [];
    public MinionAI ai = new();
    public mMoverFactor movement = new();
}

[Record]
public sealed class MinionAttribute { public int hp, atk, def, hateLevel; public string messageToSceneOnDead = ""; }

[Record]
public sealed class MinionAttack
{
    public string skillKey = "";
    public float prepareTime;
    public string prepareAttackKey = "", releaseAttackKey = "";
    public float coolDownTime, factorToDamage, startAttackDistance, keepAtLeastDistance;
    public bool isProjectile;
    public string projectileAddress = "";
    public float damageDistance;
    public List<string> attackCarryAttribute = [];
}

/// <summary>
/// The blueprint always starts with an ai, so it is only the mind inside it that may be missing; a
/// null mindSet means that no statuses were given.
/// </summary>
[Record]
public sealed class MinionAI { public float searchEnemyDistance; public MinionDecision? mindSet; }

[Record]
public sealed class MinionDecision
{
    public string startStatus = "";
    public List<MinionDecisionStatus> status = [];
    public BattleDefine.Group belongToGroup;
    public List<BattleDefine.Group> enemyGroup = [];
}

[Record]
public sealed class MinionDecisionStatus
{
    /// <summary>
    /// Not interchangeable with the monsters' enum by number: WalkAround is 1 in both, but 2 is
    /// AttackLoop here and SetupToUseSkill there.
    /// </summary>
    public enum ActionType { Idle, WalkAround, AttackLoop, MiningAction }

    public string key = "";
    public float damageTakeInc;
    public ActionType actionToTake;
    public int actionToTakeValue, actionToTakeValueForRandom;
    public List<string> attackKeys = [];
    public List<MinionDecisionStatusChange> changes = [];
    public int animationSkillIdOnEnterStatus;
    public string animationTriggerOnEnterStatus = "", animationResetTriggerOnEnterStatus = "", animationBoolTrueOnEnterStatus = "",
        animationBoolFalseOnEnterStatus = "";
    public List<string> messagesToMinionOnEnterStatus = [], messagesBroadcastOnEnterStatus = [];
    /// <summary>
    /// One text only, while messages to the minion and broadcasts are lists; there is no such
    /// message for leaving a status.
    /// </summary>
    public string messagesToSceneOnEnterStatus = "";
    public float moveSpeedNormalizeChange;
    public bool lockRotateTowardTargetOnEnterStatus;
    public List<string> messagesToMinionOnExitStatus = [], messagesBroadcastOnExitStatus = [];
}

[Record]
public sealed class MinionDecisionStatusChange
{
    /// <summary>
    /// The numbers match the monsters' enum only in places: BeAttacked is 3 in both, but 4 is
    /// VisibleCount here and ArriveTargetPoint there.
    /// </summary>
    public enum ChangeRequirement { NotSet, Time, PlayerAttacked, BeAttacked, VisibleCount, AttackLoopComplete, AllTargetLost }

    public ChangeRequirement changeTriggerType;
    public string changeTriggerMessage = "";
    public float changeTriggerValue, changeTriggerValueForRandom;
    public List<string> toStatus = [];
}
