/*
 * Spawns allies by name. CreateMinion looks up the blueprint in TempSummonData, starts loading the
 * model and returns its order at once. The entity and its components are built when the load
 * completes, and only for a model that carries a MinionCore. MinionCore.Setup comes last and
 * copies the movement values to the path mover.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>An ally that steps out of a thrown ball.</summary>
public sealed class cMinion : ECS_Component
{
    public cUnit unit = null!;
    public List<MinionAttack> attackSkills = [];
}

/// <summary>The allies by name. They outlive the scene that brought them.</summary>
public sealed class TempSummonData : SingletonBehaviourNoDestroy<TempSummonData>
{
    public List<MinionBlueprint> minionBlueprints = [];
    public Dictionary<string, MinionBlueprint> minionBpDict { get; private set; } = [];

    public override void Initialise()
    {
        minionBpDict = [];
        // The indexer lets a later blueprint replace an earlier one of the same name, where Add
        // would throw.
        foreach (var bp in minionBlueprints) minionBpDict[bp.name] = bp;
    }

    /// <summary>
    /// Null means either that there is no instance yet or that the name is unknown, so callers have
    /// one case to handle.
    /// </summary>
    public static MinionBlueprint? Find(string name) => HasInstance ? Instance.minionBpDict.GetValueOrDefault(name) : null;
}

/// <summary>Marks the object that keeps the allies.</summary>
public sealed class SummonData : Behaviour;

/// <summary>On the model of an ally.</summary>
public sealed class MinionCore : Behaviour
{
    public const string Hurt = "Hurt", Attack = "Attack";

    public Animator? actor;
    public AStarMover? aStarMover;
    public Collider? mainBodyCollider;
    public SceneObject? uiPos, lockPoint;
    public List<MonsterEmitProjectilePosition> emitPos = [];
    public List<MonsterMessageReactor> msgReactors = [];

    public void Setup(cUnit unit, mMoverFactor moveData)
    {
        if (actor is null) Log.Warn($"{path}: actorMissed");
        // A model without a mover keeps no movement values; a missing animator only earns the
        // warning above.
        if (aStarMover is not { } mover) return;
        mover.maxSpeed = moveData.maxSpeed;
        mover.rotationSpeed = moveData.rotationSpeed;
        mover.height = moveData.height;
        mover.radius = moveData.radius;
    }
}

public static class MinionFactory
{
    public sealed record MinionCreation(string _minionName, MinionBlueprint? _bp);

    public static MinionCreation CreateMinion(string minionName, Vector3 position)
    {
        var order = new MinionCreation(minionName, TempSummonData.Find(minionName));
        if (order._bp is not { } bp)
        {
            Log.Note("no minion database");
            // An unknown name spawns nothing, and the caller can tell by the null _bp.
            return order;
        }
        Log.Note("Going to Spawn Minion: " + bp.address);
        Scenes.Instantiate(bp.address).Completed += load =>
        {
            // A failed load ends here, before any entity exists. The order returned earlier does
            // not change, so it cannot tell whether the model came.
            if (load.made is not { } made) return;
            (made.worldPosition, made.worldRotation) = (position, Quaternion.Identity);
            if (made.Get<MinionCore>() is { } core) Setup(order, bp, core);
        };
        return order;
    }

    static void Setup(MinionCreation order, MinionBlueprint bp, MinionCore core)
    {
        var (entity, model) = (Pool.AddEntity("Minion_" + order._minionName), core.owner);
        core.mainBodyCollider?.owner.GetOrAdd<EntityLinker>().Link(entity);
        var minion = entity.AddComponent<cMinion>();
        var unit = minion.unit = entity.AddComponent<cUnit>();
        // The list is copied, so adding or removing skills on one ally leaves the blueprint's list
        // as it was. The attacks themselves are shared.
        minion.attackSkills = [.. bp.attacks];
        unit.root = unit.transform = model;
        unit.lockOffset = default;
        unit.attackAble = entity.AddComponent<cAttackAble>();
        unit.attackAble.atk = bp.attribute.atk;
        var health = unit.hurtAble = entity.AddComponent<cHurtAble>();
        health.hp = health.maxHp = bp.attribute.hp;
        health.def = bp.attribute.def;
        health.hateLevel = bp.attribute.hateLevel;
        // Groups are bits of a mask: a group numbered 3 gives 8. The mind's enemyLayer below is
        // built the same way.
        health.belongToGroupLayer = 1 << (int)BattleDefine.Group.Minion;
        health.attributeEffectDamage = [];
        unit.moveAble = entity.AddComponent<cMoveAble>();
        unit.moveAble.aStarMover = null;
        unit.moveAble.avoidControl = model.Get<AvoidControl>();
        unit.actor = entity.AddComponent<cActor>();
        unit.actor.Animator = core.actor;
        var mind = unit.mind = entity.AddComponent<cMind>();
        mind.Forget();
        mind.canRun = false;
        mind.searchDistance = bp.ai.searchEnemyDistance;
        mind.enemyLayer = 1 << (int)BattleDefine.Group.Monster;
        mind.allVisibleEnemy = [];
        mind.currentMainTarget = null;
        mind.currentAttackSkillKey = null;
        mind.targetPosition = PathFollower.Nowhere;
        // The model has already been moved to the requested position, so this records the place of
        // spawning. Calling Setup before that move would record the wrong one.
        mind.lastStandPos = model.worldPosition;
        mind.noMovementTime = mind.setupSkillTime = mind.currentPrepareTime = mind.currentCoolDownTime = 0;
        core.Setup(unit, bp.movement);
    }
}
