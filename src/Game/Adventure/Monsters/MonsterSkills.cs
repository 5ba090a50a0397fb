/*
 * Carries a monster's attack through three systems: one gets it into position, one runs down the
 * preparation, one strikes and then cools down. They do not call each other but share their
 * progress through cMonsterMind: the skill key, the target, the timers and the ready flag. When
 * the cool-down has run out the key is cleared, and the set-up system draws a new skill the next
 * time it acts. MonsterBlow turns a hit into a signal, with the damage worked out for the player
 * and only a factor for other units.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>What monsters do to others: one formula for paws, eggs and rockets.</summary>
public static class MonsterBlow
{
    /// <summary>Always hurts a little.</summary>
    public static int DamageOnPlayer(float factor, int atk, int def) => (int)MathF.Ceiling(MathF.Max(factor * atk - def, 1));

    /// <summary>Whoever is hit. Only the player is shaken, and goes down in a way that the game notices.</summary>
    public static void On(cUnit target, cMonster monster, mMonsterAttack skill, Vector3 at)
    {
        // The component decides the way. On the player's way the target itself is not passed on,
        // as OnPlayer takes the defence from cPlayer.Instance.
        if (target.AccessComponent<cPlayer>() is not null) OnPlayer(monster, skill);
        else OnUnit(target, monster, skill, at);
    }

    public static void OnPlayer(cMonster monster, mMonsterAttack skill)
    {
        if (!cPlayer.HasInstance) return;
        // Rounded up and at least 1: factor 1.25, atk 10 and def 8 give 12.5 - 8 = 4.5, so 5; with
        // def 20 the result would be negative and becomes 1.
        flagPlayerGetHurt.Raise(DamageOnPlayer(skill.factorToDamage, monster.unit.attackAble!.atk, cPlayer.Instance.unit.hurtAble.def));
    }

    static void OnUnit(cUnit target, cMonster monster, mMonsterAttack skill, Vector3 at)
    {
        var signal = Pool.AddEntity("DamageSignal").AddComponent<flagUnitDamageUnit>();
        signal.toUnit = target;
        signal.fromUnit = monster.unit;
        signal.damagePosition = at;
        signal.factorToDamage = skill.factorToDamage;
        // A collection of the signal's own, with null entries left out.
        signal.attackCarryAttribute = [.. skill.attackCarryAttribute.OfType<string>()];
    }
}

/// <summary>Picks a skill and a target, and goes where the one reaches the other.</summary>
public sealed class sMonsterActionSetupToUseSkill : MonsterActionSystem<flagMonsterActionSetupToUseSkill>
{
    const int Tries = 12;
    const float StopSeconds = 8, ForgetSeconds = 9;

    protected override void Act(cMonsterMind mind, cMonster monster)
    {
        UnitBehaviour.UpdateTargetInVisible(mind);
        if (mind.currentAttackSkillKey.IsEmpty()) ChooseSkill(mind, mind.currentStatus!.attackKeys);
        // A target out of sight is dropped before the selection below, so that another can be
        // picked in the same step.
        if (mind.currentMainTarget is { } last && !mind.allVisibleEnemy.Contains(last))
        {
            mind.currentMainTarget = null;
            monster.ui?.CallToHide();
            monster.directionUi?.ReportEndBattle();
        }
        if (UnitBehaviour.SelectMainTargetFromAllVisible(mind))
        {
            monster.ui?.ReportEngae();
            monster.directionUi?.ReportEngage();
        }
        // Taken back in each step, so that it holds only if TakePosition confirms the distance
        // again.
        mind.setupUseSkillReady = false;
        if (mind.currentSkill is { } skill && mind.currentMainTarget is { } target) TakePosition(mind, monster, skill, target);
    }

    static void ChooseSkill(cMonsterMind mind, List<string?> keys)
    {
        // A null or unknown key is not taken over; the skill key stays empty and the next step
        // draws again.
        if (keys.Count > 0 && Chance.Of(keys) is { } key && mind.skillsDictByKey.ContainsKey(key)) mind.currentAttackSkillKey = key;
    }

    static void TakePosition(cMonsterMind mind, cMonster monster, mMonsterAttack skill, cUnit target)
    {
        var gap = cUnit.Gap(monster.unit, target);
        // With startAttackDistance 5 and keepAtLeastDistance 2, a gap of 6 makes it approach, 3
        // makes it stop and be ready, and 1 makes it back off. Exactly 5 is still too far, exactly
        // 2 still too near.
        var (isClose, isFar) = (gap < skill.startAttackDistance, gap > skill.keepAtLeastDistance);
        if (!isClose) monster.aStartMonsterMover?.CallMove(target.position);
        else if (isFar)
        {
            monster.aStartMonsterMover?.CallStop();
            mind.setupUseSkillReady = true;
        }
        else MoveAway(mind, monster, skill, target);
        mind.debugMessage = $"\nClose Enough: {isClose}\nFar Enough: {isFar}"
            + $"\nHave Position to move: {mind.haveTargetPosition}\nReady Skill Done: {mind.setupUseSkillReady}";
    }

    static void MoveAway(cMonsterMind mind, cMonster monster, mMonsterAttack skill, cUnit target)
    {
        // While a place is held no other is drawn. After 8 seconds a monster still on its way is
        // stopped, and after 9 the place is given up, so that the next step can look for a new
        // one.
        if (mind.haveTargetPosition)
        {
            mind.setupSkillTime += GameDefine.logicTime;
            if (mind.setupSkillTime > StopSeconds && monster.aStartMonsterMover is { isOnTheWay: true } mover) mover.CallStop();
            if (mind.setupSkillTime > ForgetSeconds) mind.haveTargetPosition = false;
            return;
        }
        if (PathGrid.Current is not { } grid) return;
        // Measured from the target's position, so both radii are added, and 1 to spare: a distance
        // of 2 with radii of 0.5 and 1 gives 4.5.
        var far = skill.keepAtLeastDistance + 1 + monster.unit.radius + target.radius;
        // Counts from 1, so at most 11 places are tried. If none has a grid node within 1 of it,
        // the monster stays put and tries again in the next step.
        for (var i = 1; i < Tries; i++)
        {
            var place = target.position + new Vector3(Chance.Range(0, 1f) - 0.5f, 0, Chance.Range(0, 1f)).Unit() * far;
            if (!grid.Nearest(place, out var node) || Vector3.Distance(node, place) > 1) continue;
            mind.setupSkillTime = 0;
            monster.aStartMonsterMover?.CallMove(place);
            (mind.haveTargetPosition, mind.targetPosition) = (true, place);
            return;
        }
    }
}

public sealed class sMonsterActionPrepareSkill : MonsterActionSystem<flagMonsterActionPrepareSkill>
{
    protected override void Act(cMonsterMind mind, cMonster monster)
    {
        if (mind.currentSkill is not { } skill) return;
        // Only the first step of a preparation sets the timer and tells the displays; later steps
        // just count down.
        if (!mind.inPrepareSkill)
        {
            (mind.inPrepareSkill, mind.currentPrepareTime) = (true, skill.prepareTime);
            monster.ui?.ReportUseSkill(skill);
            monster.directionUi?.ReportUseSkill(skill);
        }
        mind.currentPrepareTime = MathF.Max(0, mind.currentPrepareTime - GameDefine.logicTime);
        if (mind.currentStatus!.lockRotateTowardTargetOnEnterStatus) return;
        monster.aStartMonsterMover?.SetLookTowardTarget(mind.currentMainTarget);
    }
}

public sealed class sMonsterActionReleaseSkill : MonsterActionSystem<flagMonsterActionReleaseSkill>
{
    protected override void Act(cMonsterMind mind, cMonster monster)
    {
        if (mind.currentSkill is not { } skill) return;
        // Makes the blow fall once: the first step strikes and sets this to 1, and the steps after
        // it only cool down.
        if (mind.doAttackTime == 0)
        {
            (mind.doAttackTime, mind.currentCoolDownTime) = (1, skill.coolDownTime);
            // A projectile leaves whatever the distance. A direct blow measures the gap again, as
            // the target may have moved during the preparation; a miss costs the cool-down all the
            // same.
            if (skill.isProjectile) Shoot(mind, monster, skill);
            else if (mind.currentMainTarget is { Released: false } target && skill.damageDistance > cUnit.Gap(monster.unit, target))
                MonsterBlow.On(target, monster, skill, target.position);
        }
        else if (mind.currentCoolDownTime > 0)
        {
            mind.currentCoolDownTime -= GameDefine.logicTime;
            if (mind.currentCoolDownTime <= 0) mind.currentAttackSkillKey = null;
        }
    }

    static void Shoot(cMonsterMind mind, cMonster monster, mMonsterAttack skill)
    {
        var from = monster.emitPos.GetValueOrDefault(skill.projectileAddress ?? "") ?? monster.unit.transform!;
        // The projectile is set up only once loading completes, so the target it gets is the one
        // the mind has by then, possibly none.
        Scenes.Instantiate(skill.projectileAddress ?? "", from).Completed += load =>
        {
            if (load.made is not { } made) return;
            // Made at the emitting point, then freed from it, so that it does not move along with
            // the monster.
            made.SetParentInPlace(null);
            if (made.Get<MonsterProjectile>() is not { } projectile) return;
            projectile.Setup(monster, skill);
            projectile.Emit(from, mind.currentMainTarget);
        };
    }
}
