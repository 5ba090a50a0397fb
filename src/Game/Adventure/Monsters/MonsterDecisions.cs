/*
 * Runs every monster as a state machine. sMonsterMakeDecision tests the changes of the current
 * status and raises a flagMonsterChangeToNextStatus; sMonsterEnterNextStatus carries it out,
 * swapping the action flag on the entity and resetting the mind. sMonsterCompleteChangeStatus then
 * releases the wishes, so it must run after them or the changes are lost. Messages gathered on the
 * way go to the scripts through sMonsterReactToMessage, and a script's answer may become the word
 * that a later decision waits for.
 */
using System.Numerics;

namespace Streetlore;

using ActionType = MonsterDecisionStatus.ActionType;
using ChangeRequirement = MonsterDecisionStatusChange.ChangeRequirement;

/// <summary>What a monster is doing: it stands on its entity for as long as the status lasts.</summary>
public abstract class MonsterActionFlag : ECS_Signal { public cMonsterMind mind = null!; }

/// <summary>
/// These kinds add no data: the type alone says which action is on. BeginAction adds them and
/// EndAction takes them away.
/// </summary>
public sealed class flagMonsterActionWalkAround : MonsterActionFlag;
public sealed class flagMonsterActionMoveToSpawnPointAssignPosition : MonsterActionFlag;
public sealed class flagMonsterActionMoveTowardPlayer : MonsterActionFlag;
public sealed class flagMonsterKeepDistanceFromTarget : MonsterActionFlag;
public sealed class flagMonsterActionEscape : MonsterActionFlag;
public sealed class flagMonsterActionSetupToUseSkill : MonsterActionFlag;
public sealed class flagMonsterActionPrepareSkill : MonsterActionFlag;
public sealed class flagMonsterActionReleaseSkill : MonsterActionFlag;
public sealed class flagMonsterActionUseSkill : MonsterActionFlag;

/// <summary>The next status that a monster wants to enter; the last wish of a tick counts.</summary>
public sealed class flagMonsterChangeToNextStatus : ECS_Signal
{
    public string NextStatus = "";
    public cMonsterMind mind = null!;
}

/// <summary>Lets monsters watch the time, and change their minds.</summary>
public sealed class sMonsterMakeDecision : ECS_Systems
{
    public override void Excute()
    {
        foreach (var mind in Pool.Each<cMonsterMind>())
        {
            mind.currentStatusTime += GameDefine.logicTime;
            // A key that names no known status is ignored; the monster stays as it is and is asked
            // again in the next tick.
            if (Pick(mind) is not { } key || !mind.allStatus.ContainsKey(key)) continue;
            var wish = mind.AddComponent<flagMonsterChangeToNextStatus>();
            (wish.NextStatus, wish.mind) = (key, mind);
        }
    }

    static string? Pick(cMonsterMind mind)
    {
        // The order of changes is their priority: the first that holds and draws a status wins. If
        // the draw gives no key, the search goes on with the next change. A mind without a status
        // has nothing to search.
        foreach (var change in mind.currentStatus?.changes ?? [])
            if (Holds(change, mind) && change.toStatus.Count > 0 && Chance.Of(change.toStatus) is { Length: > 0 } key) return key;
        return null;
    }

    public static bool Holds(mMonsterDecisionStatusChange change, cMonsterMind mind)
    {
        var value = change.changeTriggerValue;
        // For Time, a value of 2, a random share of 3 and a randomValue of 0.5 mean waiting until
        // more than 3.5 has passed. The skill cases ask for more than a timer at zero, because the
        // timers are also zero before a skill has begun: preparing needs inPrepareSkill, and
        // cooling down needs an attack made in this status. A kind without a case never holds.
        return change.changeTriggerType switch
        {
            ChangeRequirement.Time => mind.currentStatusTime > value + change.changeTriggerValueForRandom * change.randomValue,
            ChangeRequirement.SeePlayer => cPlayer.HasInstance && mind.allVisibleEnemy.Contains(cPlayer.Instance.unit),
            ChangeRequirement.BeAttacked => mind.beAttackedTime >= value,
            ChangeRequirement.ArriveTargetPoint or ChangeRequirement.ArriveSpawnAssignPoint => mind.arrivedTargetPosition,
            ChangeRequirement.AllTargetKilled or ChangeRequirement.AllTargetLost => mind.allVisibleEnemy.Count == 0,
            ChangeRequirement.TargetCount => value <= mind.allVisibleEnemy.Count,
            ChangeRequirement.ReadyToUseSkillWithValueAsSkillId
                => mind.setupUseSkillReady && mind.currentSkill?.skillId == (int)MathF.Floor(value),
            ChangeRequirement.SkillPrepareComplete => mind is { inPrepareSkill: true, currentPrepareTime: <= 0 },
            ChangeRequirement.SkillCoolDownComplete => mind is { doAttackTime: > 0, currentCoolDownTime: <= 0 },
            ChangeRequirement.JustChange => true,
            ChangeRequirement.AllyBeAttacked => value <= mind.notedAllyHurt,
            ChangeRequirement.MessageReceive => mind.toMonsterAiMessage == (change.changeTriggerMessage ?? ""),
            _ => false,
        };
    }
}

public sealed class sMonsterEnterNextStatus : ECS_Systems
{
    const string SkillId = "SkillId", PrepareAttackEnd = "PrepareAttackEnd", Hurt = "Hurt";

    public override void Excute()
    {
        foreach (var wish in Pool.Each<flagMonsterChangeToNextStatus>())
            if (wish.mind.allStatus.TryGetValue(wish.NextStatus, out var next)) Enter(wish.mind, next);
    }

    /// <summary>
    /// Leaves the old status before entering the new one. Messages are only queued here, so scripts
    /// hear those of the exit first, then those of the skill, then those of the entry.
    /// </summary>
    static void Enter(cMonsterMind mind, mMonsterDecisionStatus next)
    {
        var (monster, unit) = (mind.monsterComponent, mind.monsterComponent.unit);
        var animator = unit.actor?.Animator;
        // The first status a monster enters has none before it, so there is nothing to end.
        if (mind.currentStatus is { } last)
        {
            monster.toReactMessages.AddRange(last.messagesToMonsterOnExitStatus.OfType<string>());
            // The old flag must go before BeginAction adds the new one. Two statuses can use the
            // same kind of flag, and removing it afterwards would take away the new action.
            EndAction(mind.Entity, last.actionToTake);
        }
        mind.currentStatus = next;
        switch (next.actionToTake)
        {
            case ActionType.SetupToUseSkill:
                // A new setup starts without a chosen skill and without the timers of the last
                // one.
                mind.currentAttackSkillKey = null;
                mind.currentPrepareTime = mind.currentCoolDownTime = 0;
                break;
            case ActionType.PrepareSkill:
                // A trigger stays set until it is used, so one left over could end the new
                // preparation at once.
                animator?.ResetTrigger(PrepareAttackEnd);
                // The message carries the key of the chosen skill: Bite gives Bite_Prepare, and
                // later Bite_Release.
                monster.toReactMessages.Add(mind.currentAttackSkillKey + "_Prepare");
                break;
            case ActionType.ReleaseSkill: monster.toReactMessages.Add(mind.currentAttackSkillKey + "_Release"); break;
        }
        BeginAction(mind, next.actionToTake);
        // Drawn again at each entry, so the same status lasts a different time on each visit.
        foreach (var change in next.changes) change.randomValue = Chance.Range(0, 1f);
        // Time, hits and the last script word count from the entry. Without this, the word that
        // caused this change could cause another one in the new status.
        mind.Forget();
        // The old target belonged to the last status; its own place replaces it.
        mind.targetPosition = unit.position;

        if (animator is not null)
        {
            // A hit may have set this trigger just before the change, and it would then compete
            // with the animation of the new status.
            animator.ResetTrigger(Hurt);
            // The number is set before the trigger, so a transition that the trigger starts
            // already finds the new id.
            animator.SetNumber(SkillId, next.animationSkillIdOnEnterStatus);
            if (next.animationTriggerOnEnterStatus is { Length: > 0 } trigger) animator.SetTrigger(trigger);
            if (next.animationBoolTrueOnEnterStatus is { Length: > 0 } on) animator.SetBool(on, true);
            if (next.animationBoolFalseOnEnterStatus is { Length: > 0 } off) animator.SetBool(off, false);
        }
        monster.TellScene(next.messagesToSceneOnEnterStatus);
        monster.toReactMessages.AddRange(next.messagesToMonsterOnEnterStatus.OfType<string>());
        if (unit.moveAble?.aStarMover is { } mover)
        {
            // The mover may still be on the path of the last status, so it is stopped before it
            // gets the new speed.
            mover.CallStop();
            mover.UpdateSpeed(monster.bp.movement, next.moveSpeedNormalizeChange);
        }
        monster.ui?.ReportSkillEnded();
        monster.directionUi?.ReportSkillEnded();
    }

    static void BeginAction(cMonsterMind mind, ActionType action)
    {
        var entity = mind.Entity;
        // SearchEnemy and MoveTowardPlayer share one flag, and an action without a case gets none.
        // An action added here needs its counterpart in EndAction, or its flag stays on the entity
        // after the status ends.
        MonsterActionFlag? flag = action switch
        {
            ActionType.WalkAround => entity.AddComponent<flagMonsterActionWalkAround>(),
            ActionType.SetupToUseSkill => entity.AddComponent<flagMonsterActionSetupToUseSkill>(),
            ActionType.Escape => entity.AddComponent<flagMonsterActionEscape>(),
            ActionType.PrepareSkill => entity.AddComponent<flagMonsterActionPrepareSkill>(),
            ActionType.ReleaseSkill => entity.AddComponent<flagMonsterActionReleaseSkill>(),
            ActionType.KeepDistanceFromPlayer => entity.AddComponent<flagMonsterKeepDistanceFromTarget>(),
            ActionType.MoveToSpawnPointAssignPosition => entity.AddComponent<flagMonsterActionMoveToSpawnPointAssignPosition>(),
            ActionType.SearchEnemy or ActionType.MoveTowardPlayer => entity.AddComponent<flagMonsterActionMoveTowardPlayer>(),
            _ => null,
        };
        if (flag is not null) flag.mind = mind;
    }

    static void EndAction(ECS_Entity entity, ActionType action)
    {
        switch (action)
        {
            case ActionType.WalkAround: entity.RemoveComponent<flagMonsterActionWalkAround>(); break;
            case ActionType.SetupToUseSkill: entity.RemoveComponent<flagMonsterActionSetupToUseSkill>(); break;
            case ActionType.Escape: entity.RemoveComponent<flagMonsterActionEscape>(); break;
            case ActionType.PrepareSkill: entity.RemoveComponent<flagMonsterActionPrepareSkill>(); break;
            case ActionType.ReleaseSkill: entity.RemoveComponent<flagMonsterActionReleaseSkill>(); break;
            case ActionType.KeepDistanceFromPlayer: entity.RemoveComponent<flagMonsterKeepDistanceFromTarget>(); break;
            case ActionType.MoveToSpawnPointAssignPosition:
                entity.RemoveComponent<flagMonsterActionMoveToSpawnPointAssignPosition>();
                break;
            case ActionType.SearchEnemy or ActionType.MoveTowardPlayer: entity.RemoveComponent<flagMonsterActionMoveTowardPlayer>(); break;
        }
    }
}

/// <summary>Wishes of those who sleep until their wave comes are hidden, and stay.</summary>
public sealed class sMonsterCompleteChangeStatus : ECS_Systems
{
    public override void Excute() => Pool.ReleaseComponentInPool<flagMonsterChangeToNextStatus>();
}

/// <summary>Hands every monster's messages to its scripts. What they answer is heard in the next frame.</summary>
public sealed class sMonsterReactToMessage : ECS_Systems
{
    public override void Excute()
    {
        var monsters = Pool.GetAccessComponentList<cMonster>();
        for (var i = 0; i < monsters.Count; i++)
        {
            var monster = monsters[i];
            if (monster.toReactMessages.Count == 0) continue;
            var messages = monster.toReactMessages;
            // The list is swapped before anyone answers. An answer that queues a message writes to
            // the new list, so it neither disturbs the loop below nor gets heard in this pass.
            monster.toReactMessages = [];
            // Every message goes to each table in turn, in the order it was queued. A table whose
            // object is gone can still be in the set, so it is checked first.
            foreach (var message in messages)
                foreach (var table in monster.msgReactors)
                    if (table.IsAlive()) table.TryReact(message);
        }
    }
}
