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
        foreach (var bp in minionBlueprints) minionBpDict[bp.name] = bp;
    }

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
        if (aStarMover is { } mover) (mover.maxSpeed, mover.rotationSpeed, mover.height, mover.radius) = (moveData.maxSpeed, moveData.rotationSpeed, moveData.height, moveData.radius);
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
            return order;
        }
        Log.Note("Going to Spawn Minion: " + bp.address);
        Scenes.Instantiate(bp.address).Completed += load =>
        {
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
        minion.attackSkills = [.. bp.attacks];
        (unit.root, unit.transform, unit.isDead, unit.isDieing, unit.dieTime, unit.lockOffset) = (model, model, false, false, 0, default);
        unit.attackAble = entity.AddComponent<cAttackAble>();
        unit.attackAble.atk = bp.attribute.atk;
        var health = unit.hurtAble = entity.AddComponent<cHurtAble>();
        (health.hp, health.maxHp, health.def, health.hateLevel) = (bp.attribute.hp, bp.attribute.hp, bp.attribute.def, bp.attribute.hateLevel);
        (health.attributeEffectDamage, health.belongToGroupLayer) = ([], 1 << (int)BattleDefine.Group.Minion);
        unit.moveAble = entity.AddComponent<cMoveAble>();
        (unit.moveAble.aStarMover, unit.moveAble.avoidControl) = (null, model.Get<AvoidControl>());
        unit.actor = entity.AddComponent<cActor>();
        unit.actor.Animator = core.actor;
        var mind = unit.mind = entity.AddComponent<cMind>();
        (mind.canRun, mind.searchDistance, mind.enemyLayer) = (false, bp.ai.searchEnemyDistance, 1 << (int)BattleDefine.Group.Monster);
        (mind.haveTargetPosition, mind.arrivedTargetPosition, mind.inPrepareSkill, mind.currentMainTarget, mind.currentAttackSkillKey) = (false, false, false, null, null);
        (mind.targetPosition, mind.lastStandPos, mind.allVisibleEnemy) = (PathFollower.Nowhere, model.worldPosition, []);
        (mind.movementTime, mind.noMovementTime, mind.setupSkillTime, mind.currentPrepareTime, mind.currentCoolDownTime) = (0, 0, 0, 0, 0);
        (mind.happiness, mind.sadness, mind.angry) = (0, 0, 0);
        core.Setup(unit, bp.movement);
    }
}
