using System.Numerics;

namespace Streetlore;

/// <summary>Whatever takes part in a fight: the player, a monster, an ally.</summary>
public sealed class cUnit : ECS_Component
{
    public SceneObject? root, transform;
    /// <summary>Where one aims at it.</summary>
    public Vector3 lockOffset;
    public cActor? actor;
    public cMind? mind;
    public cAttackAble? attackAble;
    public cHurtAble hurtAble = null!;
    public cMoveAble? moveAble;
    public bool isDead, isDieing;
    public float dieTime;

    public bool IsAlive => !isDead && !isDieing;

    public Vector3 position => transform!.worldPosition;
    /// <summary>A place not far away; from the air, when it may lie above.</summary>
    public Vector3 SomewhereAround(float up = 0) => position + Chance.In(new(-1, 0, -1), new(1, up, 1)).Unit() * Chance.Range(3, 11f);
    public float radius => moveAble?.avoidControl is { } room && room.IsAlive() ? room.radius : 0;

    /// <summary>The free room between two of them.</summary>
    public static float Gap(cUnit one, cUnit other) => Vector3.Distance(one.position, other.position) - one.radius - other.radius;

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        isDead = isDieing = false;
        dieTime = 0;
        if (root.IsAlive()) root.Destroy();
        root = null;
    }
}

public sealed class cHurtAble : ECS_Component
{
    public BattleDefine.Group myGroup;
    /// <summary>Its group as one bit.</summary>
    public int belongToGroupLayer;
    /// <summary>The higher, the sooner enemies turn to it.</summary>
    public int hateLevel;
    public int hp, maxHp, def;
    public Dictionary<string, float> attributeEffectDamage = [];
}

public sealed class cAttackAble : ECS_Component { public int atk; }
public sealed class cActor : ECS_Component { public Animator? Animator; }

/// <summary>How near others may come on their way.</summary>
public sealed class AvoidControl : Behaviour { public float radius = 0.5f; }

public sealed class cMoveAble : ECS_Component
{
    public AStarMover? aStarMover;
    public AvoidControl? avoidControl;
}

/// <summary>What a unit knows and wants.</summary>
public class cMind : ECS_Component
{
    public enum AttackLoopStep { Setup, Prepare, Attack, CoolDown }

    /// <summary>One bit for each group that it fights.</summary>
    public int enemyLayer;
    public bool canRun, haveTargetPosition, arrivedTargetPosition, inPrepareSkill;
    public float searchDistance, movementTime, noMovementTime, setupSkillTime, currentCoolDownTime, currentPrepareTime;
    public float happiness, sadness, angry;
    public AttackLoopStep currentAttackLoopStep;
    public Vector3 targetPosition, lastStandPos;
    public cUnit? currentMainTarget;
    public HashSet<cUnit> allVisibleEnemy = [];
    public string? currentAttackSkillKey;

    /// <summary>Resets what counts from the beginning of a status.</summary>
    public virtual void Forget()
    {
        movementTime = 0;
        happiness = sadness = angry = 0;
        haveTargetPosition = arrivedTargetPosition = inPrepareSkill = false;
    }
}
