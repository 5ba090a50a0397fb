using System.Text.Json.Serialization;

namespace Streetlore.Server.Entries;

// creatures.json: who gets cross.

public sealed class CreaturesFile
{
    public List<Creature> creatures = [];
}

[KnownAs("creature", "speaker")]
public sealed class Creature : Speaker, IReferring
{
    [Needed] public int hp;
    public int def;
    public int atk;
    public double speed = 1;
    /// <summary>Between two strikes it makes a round, and leaves the view free.</summary>
    public bool circles;
    public List<Attack> skills = [];
    [Names("attribute")] public Dictionary<string, double> weak = [];
    /// <summary>Parts of a large one, and how much more it feels there.</summary>
    public Dictionary<string, double> areas = [];
    public Drop? drops;
    /// <summary>An event of the stage, once it is calm.</summary>
    public string signal = "";
    public Boss? boss;
    /// <summary>As the workshop has saved it; without one it is made of the skills.</summary>
    public Mindset? mind;

    public IEnumerable<(string Kind, string Name)> References() => [("template", "monsters/" + WorldData.Named(name))];
}

/// <summary>Big ones whose scripts answer the messages of their minds.</summary>
public enum Boss { combo, flying_cannon, flying_fox, ghost, key_rat, hand_cannons, many_parts }

public sealed class Attack : IReferring
{
    [Needed] public int id;
    [Needed] public string key = "";
    public double range;
    [Needed] public double cooldown;
    public double prepare = 0.8;
    public double factor = 1;
    public string projectile = "";

    public IEnumerable<(string Kind, string Name)> References()
        => projectile == "" ? [] : [("template", "monsters/projectiles/" + WorldData.Named(projectile))];
}

/// <summary>What a calmed one leaves behind.</summary>
public sealed class Drop
{
    [Names("item"), Needed] public string item = "";
    [Needed] public int count;
    /// <summary>Up to so many more.</summary>
    public int more;
    /// <summary>In a hundred.</summary>
    [Needed] public int chance;
}

// ---- how they make up their minds, in the words of the client's record

[Own("status")]
public sealed class Mindset
{
    [Names("status"), Needed] public string startStatus = "";
    public BattleGroup belongToGroup = BattleGroup.Monster;
    public List<BattleGroup> enemyGroup = [];
    [Needed] public List<MindStatus> status = [];
}

public enum BattleGroup { Player, Minion, Monster, ThirdParty, FourthParty, FifthParty, SixthParty, SeventhParty, Boss, Building }

[KnownAs("status")]
public sealed class MindStatus
{
    [Needed] public string key = "";
    public MindAction actionToTake;
    public int actionToTakeValue;
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)] public int actionToTakeValueForRandom;
    public double moveSpeedNormalizeChange;
    public double damageTakeInc;
    public List<string> attackKeys = [];
    public List<MindChange> changes = [];
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)] public int animationSkillIdOnEnterStatus;
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public string? animationTriggerOnEnterStatus;
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public string? animationResetTriggerOnEnterStatus;
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public string? animationBoolTrueOnEnterStatus;
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public string? animationBoolFalseOnEnterStatus;
    public List<string> messagesToMonsterOnEnterStatus = [];
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public List<string>? messagesToMonsterOnExitStatus;
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public string? messagesToSceneOnEnterStatus;
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)] public bool lockRotateTowardTargetOnEnterStatus;
}

/// <summary>What a creature begins to do as it enters a status.</summary>
public enum MindAction
{
    Idle,
    WalkAround,
    SetupToUseSkill,
    TempKeepEnum,
    Escape,
    PrepareSkill,
    ReleaseSkill,
    KeepDistanceFromPlayer,
    MoveToSpawnPointAssignPosition,
    SearchEnemy,
    MoveTowardPlayer,
}

public sealed class MindChange
{
    [Needed] public MindTrigger changeTriggerType;
    public string changeTriggerMessage = "";
    public double changeTriggerValue;
    public double changeTriggerValueForRandom;
    /// <summary>Any of them comes next.</summary>
    [Names("status"), Needed] public List<string> toStatus = [];
}

/// <summary>What makes a creature change its mind.</summary>
public enum MindTrigger
{
    NotSet,
    Time,
    SeePlayer,
    BeAttacked,
    ArriveTargetPoint,
    AllTargetKilled,
    AllTargetLost,
    CompleteAttack,
    HappinessAmount,
    SadnessAmount,
    AngryAmount,
    HpPercentageLowerThen,
    TargetCount,
    ReadyToUseSkillWithValueAsSkillId,
    SkillPrepareComplete,
    SkillCoolDownComplete,
    GetPlayerFocusTimeCount,
    LostPlayerFocus,
    JustChange,
    ArriveSpawnAssignPoint,
    AllyBeAttacked,
    MessageReceive,
}
