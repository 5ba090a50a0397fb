/*
 * Moves monsters according to the action flag they carry. The base picks the flags whose monster
 * may act and calls Act; MoveTo passes a point to the mover and marks it on the mind. A walk
 * chooses its point while haveTargetPosition is false, and afterwards only watches for a
 * standstill. None of these systems clears that mark, so Target is not asked again as long as it
 * stands.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Carries out one action for every monster that is at it, alive and awake.</summary>
public abstract class MonsterActionSystem<T> : ECS_Systems where T : MonsterActionFlag, new()
{
    public override void Excute()
    {
        // A missing mind, monster or unit fails the pattern and is passed over instead of
        // throwing.
        foreach (var flag in Pool.Each<T>())
            if (flag.mind is { canRun: true, monsterComponent: { unit.IsAlive: true } monster } mind) Act(mind, monster);
    }

    protected abstract void Act(cMonsterMind mind, cMonster monster);

    protected static void MoveTo(cMonsterMind mind, cMonster monster, Vector3 point)
    {
        mind.targetPosition = point;
        monster.aStartMonsterMover?.CallMove(point);
        (mind.haveTargetPosition, mind.arrivedTargetPosition) = (true, false);
    }
}

public sealed class sMonsterSearchEnemy : ECS_Systems
{
    public override void Excute()
    {
        foreach (var mind in Pool.Each<cMonsterMind>())
            if (mind.monsterComponent.unit.IsAlive) UnitBehaviour.UpdateTargetInVisible(mind);
    }
}

/// <summary>Walks to one point, and notices when it gets no farther.</summary>
public abstract class MonsterWalk<T> : MonsterActionSystem<T> where T : MonsterActionFlag, new()
{
    const float BlockedPart = 0.3f, BlockedSeconds = 5;

    /// <summary>None while there is nowhere to go yet.</summary>
    protected abstract Vector3? Target(cMonster monster);
    protected abstract void Blocked(cMonsterMind mind, cMonster monster);

    static Vector3 Body(cMonster monster) => (monster.core.actor?.owner ?? monster.core.owner).worldPosition;

    protected override void Act(cMonsterMind mind, cMonster monster)
    {
        if (!mind.haveTargetPosition)
        {
            if (Target(monster) is not { } point) return;
            MoveTo(mind, monster, point);
            (mind.lastStandPos, mind.noMovementTime) = (Body(monster), 0);
            return;
        }
        var body = Body(monster);
        // A step shorter than 0.3 of what full speed would give counts as standing: with maxSpeed
        // 2 and a logicTime of 0.1, less than 0.06. Only an unbroken standstill of more than five
        // seconds is a blockage, as one longer step sets the time back to zero.
        if (Vector3.Distance(mind.lastStandPos, body) < monster.bp.movement.maxSpeed * GameDefine.logicTime * BlockedPart)
        {
            mind.noMovementTime += GameDefine.logicTime;
            if (mind.noMovementTime > BlockedSeconds) Blocked(mind, monster);
        }
        else mind.noMovementTime = 0;
        mind.lastStandPos = body;
    }
}

public sealed class sMonsterActionWalkAround : MonsterWalk<flagMonsterActionWalkAround>
{
    protected override Vector3? Target(cMonster monster) => monster.unit.SomewhereAround();

    protected override void Blocked(cMonsterMind mind, cMonster monster)
    {
        // Blocked is called again on later runs while the monster stands, since the time is not
        // reset here; the test keeps the note to one.
        if (!mind.arrivedTargetPosition) Log.Note("No move long enough");
        mind.arrivedTargetPosition = true;
    }
}

/// <summary>Does not give up: it tries again from elsewhere.</summary>
public abstract class MonsterJourney<T> : MonsterWalk<T> where T : MonsterActionFlag, new()
{
    protected override void Blocked(cMonsterMind mind, cMonster monster)
    {
        // Gives the new point its full five seconds; otherwise the next short step would count as
        // blocked again.
        mind.noMovementTime = 0;
        MoveTo(mind, monster, monster.unit.SomewhereAround());
    }
}

public sealed class sMonsterActionMoveToSpawnPointAssignPosition : MonsterJourney<flagMonsterActionMoveToSpawnPointAssignPosition>
{
    protected override Vector3? Target(cMonster monster) => monster.spawnPointAssignPos;
}

public sealed class sMonsterActionMoveTowardPlayer : MonsterJourney<flagMonsterActionMoveTowardPlayer>
{
    /// <summary>
    /// Where the player stands as the walk begins; later steps do not follow.
    /// </summary>
    protected override Vector3? Target(cMonster monster) => cPlayer.Here?.unit.position;
}

public sealed class sMonsterActionKeepDistanceFromTarget : MonsterActionSystem<flagMonsterKeepDistanceFromTarget>
{
    protected override void Act(cMonsterMind mind, cMonster monster)
    {
        if (mind.haveTargetPosition || mind.currentMainTarget is not { Released: false } target) return;
        var here = monster.unit.position;
        // The value is added to the distance, not held as one: a monster at x 4, a target at x 1
        // and a value of 5 give x 9. A status must be set by now, as BuildMind leaves it null.
        MoveTo(mind, monster, here + (here - target.position).Unit() * mind.currentStatus!.actionToTakeValue);
    }
}
