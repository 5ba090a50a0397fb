using System.Numerics;

namespace Streetlore;

/// <summary>Walks a unit over the ground of its scene, and keeps its eyes on somebody meanwhile.</summary>
public class AStarMover : PathFollower
{
    public const string AnimatorMove = "Move";

    protected cUnit? _unit;
    bool _lookTowardTarget;
    cUnit? _target;
    protected override bool looksAhead => !_lookTowardTarget;

    public virtual void Setup(mMoverFactor factor, cUnit unit)
    {
        (radius, height, maxSpeed) = (factor.radius, factor.height, factor.maxSpeed);
        ground = [(int)Layer.Ground, (int)Layer.GoogleMapFloor, (int)Layer.HighGround];
        _unit = unit;
    }

    public virtual void CallMove(Vector3 targetPosition)
    {
        destination = targetPosition;
        _unit?.actor?.Animator?.SetBool(AnimatorMove, true);
        canMove = true;
        StopLookTowardTarget();
    }

    /// <param name="speedNormal">0 is its own speed, 1 twice as fast.</param>
    public virtual void UpdateSpeed(mMoverFactor factor, float speedNormal) => maxSpeed = (speedNormal + 1) * factor.maxSpeed;

    public virtual void SetLookTowardTarget(cUnit? toLookTarget) => (_target, _lookTowardTarget) = (toLookTarget, true);
    public virtual void StopLookTowardTarget() => (_target, _lookTowardTarget) = (null, false);

    public virtual void CallStop()
    {
        destination = Nowhere;
        _unit?.actor?.Animator?.SetBool(AnimatorMove, false);
        canMove = false;
    }

    public virtual void LookToward(Vector3 targetPos) => Turn(targetPos - owner.worldPosition, Host.Current.delta);

    /// <summary>Goes two steps a frame: the speeds in the monsters' data count on it.</summary>
    protected override void Frame()
    {
        var start = owner.worldPosition;
        base.Frame();
        if (isPaused || PathGrid.Current is null) return;
        Move(Host.Current.delta);
        if (velocity != default) MakeRoom(Vector3.Distance(start, owner.worldPosition));
        if (_lookTowardTarget)
        {
            if (_target is null or { Released: true } or { isDead: true }) StopLookTowardTarget();
            else LookToward(_target.position);
        }
        if (_unit is { Released: false, mind: { } mind } && canMove) mind.movementTime += Host.Current.delta;
    }

    /// <summary>
    /// Who walks steps aside for whom it would stand in, as far as it has just walked and as there is ground. It leans to its right,
    /// or two who meet would stop each other. The calmed and those of later waves are switched off, and in nobody's way.
    /// </summary>
    void MakeRoom(float walked)
    {
        const float Ground = 1, Lean = 0.1f;
        if (_unit?.moveAble?.avoidControl is not { } own) return;
        foreach (var other in Pool.Each<cMoveAble>())
        {
            if (other.avoidControl is not { isOn: true } near || near == own) continue;
            var way = (owner.worldPosition - near.owner.worldPosition) with { Y = 0 };
            var missing = own.radius + near.radius - way.Length();
            if (missing <= 0) continue;
            var aside = owner.worldPosition + (way + owner.right * Lean).Unit() * MathF.Min(missing, walked);
            if (PathGrid.Current!.Nearest(aside, out var open) && ((open - aside) with { Y = 0 }).Length() < Ground) owner.worldPosition = aside;
        }
    }
}

/// <summary>Tells its monster when it has arrived.</summary>
public class AStarMonsterMover : AStarMover
{
    public cMonsterMind? monsterMind { get; private set; }

    public void LinkMonsterMind(cMonsterMind mind) => monsterMind = mind;

    public override void CallMove(Vector3 targetPosition)
    {
        base.CallMove(targetPosition);
        if (monsterMind is not null) monsterMind.targetPosition = Nowhere;
    }

    public override void OnTargetReached()
    {
        if (((owner.worldPosition - destination) with { Y = 0 }).Length() > endReachedDistance) return;
        base.OnTargetReached();
        if (monsterMind is not null) monsterMind.arrivedTargetPosition = true;
        CallStop();
    }
}

public sealed class sAStarMovePause : ECS_Systems
{
    public override void Excute()
    {
        PathFollower.isPaused = true;
        MonsterMovementPattern.Pause();
    }
}

public sealed class sAStarMoveResume : ECS_Systems
{
    public override void Excute()
    {
        PathFollower.isPaused = false;
        MonsterMovementPattern.Resume();
    }
}

/// <summary>Looks where one can walk, now that everything stands at its place.</summary>
public sealed class sUpdateAStarPath : ECS_Systems { public override void Excute() => PathGrid.Current?.Scan(); }
