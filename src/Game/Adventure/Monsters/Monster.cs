using System.Numerics;

namespace Streetlore;

/// <summary>All that belongs to one monster.</summary>
public sealed class cMonster : ECS_Component, ISleeper
{
    public cUnit unit = null!;
    public int mPointId;
    public string? monsterName;
    public mMonsterBlueprint bp = null!;
    public MonsterCore core = null!;
    /// <summary>Both arrive a little later than the monster.</summary>
    public MonsterStatusUI? ui;
    public MonsterStatusDirectionIcon? directionUi;
    public cMonsterMind monsterMind = null!;
    public MonsterReactToThrowItem? throwReactor;
    public MonsterReactToShootBullet? shootReactor;
    public MonsterReactToShortTap? tapReactor;
    public HashSet<MessageReactor> msgReactors = [];
    /// <summary>What its scripts will hear in this frame.</summary>
    public List<string> toReactMessages = [];
    public cLockableObject? lockableObjectComponent;
    public List<mDropInfo> dropList = [];
    /// <summary>Where projectiles leave it, by their address.</summary>
    public Dictionary<string, SceneObject> emitPos = [];
    public Vector3 spawnPointAssignPos;
    public AStarMonsterMover? aStartMonsterMover;
    public MonsterMovementPattern? movementPattern;

    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        ui = null;
        directionUi = null;
        lockableObjectComponent = null;
        throwReactor = null;
        shootReactor = null;
        tapReactor = null;
        msgReactors = [];
        toReactMessages = [];
        dropList = [];
        emitPos = [];
        spawnPointAssignPos = default;
    }

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        (aStartMonsterMover, movementPattern) = (null, null);
        if (directionUi.IsAlive()) directionUi.owner.Destroy();
    }

    /// <summary>Something has happened that the stage may wait for.</summary>
    public void TellScene(string? message)
    {
        if (message.NotEmpty()) flagSceneEvenet.Raise("ToSceneSignalFrom_" + monsterName, message);
    }

    /// <summary>Whom the whole stage is about, as long as it is awake and not yet calmed.</summary>
    public static cMonster? bigWorry => Pool.GetAccessComponentList<cMonster>().Find(monster => monster.bp.type == "boss");

    // ---- waves

    bool ISleeper.IsAlive => unit.IsAlive;

    /// <summary>Nobody sees it, and it sees nobody, until its wave comes.</summary>
    public void FallAsleep()
    {
        monsterMind.canRun = false;
        Entity.Hide<cMonsterMind>();
        Entity.Hide<cMonster>();
        Entity.Hide<flagMonsterChangeToNextStatus>();
        unit.root!.SetActive(false);
    }

    public void WakeUp()
    {
        monsterMind.canRun = true;
        Entity.UnHide<cMonsterMind>();
        Entity.UnHide<cMonster>();
        unit.root!.SetActive(true);
        Entity.UnHide<flagMonsterChangeToNextStatus>();
    }
}

/// <summary>The mind of a monster: the status it is in, and what has happened since it entered it.</summary>
public sealed class cMonsterMind : cMind
{
    public mMonsterDecision decisionFlow = null!;
    public cMonster monsterComponent = null!;
    public Vector3 spawnPosition;
    public mMonsterDecisionStatus? currentStatus;
    public Dictionary<string, mMonsterDecisionStatus> allStatus = [];
    public Dictionary<string, mMonsterAttack> skillsDictByKey = [];
    public Dictionary<int, mMonsterAttack> skillsDictById = [];
    public float currentStatusTime, doAttackTime, beAttackedTime, accumulateDoAttackTime, accumulateBeAttackedTime;
    /// <summary>Hits on any monster, its own included.</summary>
    public int notedAllyHurt;
    public bool setupUseSkillReady;
    /// <summary>The last word of its scripts, which a change of status may wait for.</summary>
    public string toMonsterAiMessage = "";
    public string debugMessage = "";

    public override void Forget()
    {
        base.Forget();
        currentStatusTime = doAttackTime = beAttackedTime = 0;
        notedAllyHurt = 0;
        setupUseSkillReady = false;
        debugMessage = toMonsterAiMessage = "";
    }

    public mMonsterAttack? currentSkill => currentAttackSkillKey is { } key ? skillsDictByKey.GetValueOrDefault(key) : null;
}

/// <summary>On every monster's model. Scripted bosses are kinds of it.</summary>
public class MonsterCore : Behaviour, IPortrayed
{
    public const string Hurt = "Hurt", Attack = "Attack";

    public Animator? actor;
    /// <summary>A portrait shows the body without what it fights with.</summary>
    SceneObject? IPortrayed.figure => actor?.owner;
    public AStarMonsterMover? aStarMonsterMover;
    public Collider mainBodyCollider = null!;
    /// <summary>Where its displays float.</summary>
    public SceneObject uiPos = null!;
    public SceneObject? lockPoint;
    public List<Collider> monsterDamgeArea = [], monsterBodyPart = [];
    public List<MonsterEmitProjectilePosition> emitPos = [];
    /// <summary>When empty, all that its model carries.</summary>
    public List<MonsterMessageReactor> msgReactors = [];

    public cUnit? unit { get; protected set; }
    public cMonster? monsterComponent { get; protected set; }

    protected override void Created()
    {
        if (actor is null) Log.Warn($"{path}: actorMissed");
        if (aStarMonsterMover is null) Log.Warn($"{path}: ai Path missing");
    }

    /// <summary>While play waits, so do its scripts: nobody is attacked behind an open menu.</summary>
    protected override void Frame() { if (!MonsterMovementPattern.GamePause) OnUpdate(Host.Current.delta); }

    public virtual void Setup(cMonster monsterComponent) => (this.monsterComponent, unit) = (monsterComponent, monsterComponent.unit);
    public virtual void OnUpdate(float dt) { }

    /// <summary>Calls these when the monster gets their messages.</summary>
    protected MessageReactor Hear(params (string Message, Action Answer)[] answers)
    {
        var table = owner.GetOrAdd<MessageReactor>();
        foreach (var (message, answer) in answers) table.RegReact(message, answer);
        monsterComponent!.msgReactors.Add(table);
        return table;
    }

    /// <summary>Tells its mind something that a change of status may wait for.</summary>
    protected void Tell(string message) => monsterComponent!.monsterMind.toMonsterAiMessage = message;
}

/// <summary>A place from which projectiles of one kind leave.</summary>
public sealed class MonsterEmitProjectilePosition : Behaviour { public string emitAddress = ""; }

/// <summary>A spot that feels hits more, or less, than the rest.</summary>
public sealed class MonsterDamageArea : Behaviour
{
    public string damageAreaKey = "", damageAreaApplyToPartKey = "";
    public float damageAreaDamageMultipier = 1;
    public bool damageAreaApplyToMainBody;
}

/// <summary>A place in the scene where monsters may appear.</summary>
public sealed class MonsterSpawnPoint : Behaviour
{
    public enum WaveTriggerCondition { No, Time, WayPointArrived }

    public static readonly Dictionary<int, MonsterSpawnPoint> RegMonsterPoint = [];

    public int mPointID;
    /// <summary>From 1; 0 belongs to no wave.</summary>
    public int performWave;
    public WaveTriggerCondition waveCondition;
    public SceneObject? pointTargetPostion;

    protected override void Created() => RegMonsterPoint.TryAdd(mPointID, this);
    protected override void Destroyed() { if (RegMonsterPoint.GetValueOrDefault(mPointID) == this) RegMonsterPoint.Remove(mPointID); }
}
