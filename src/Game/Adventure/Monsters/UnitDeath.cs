/*
 * Takes a unit from zero health to its removal, in two stages joined by signals. sCheckUnitDead
 * marks a unit as dying and raises flagMonsterGoDie for a monster, on which sMonsterOnDie halts
 * its mind, attacks and movement. When the dying time has run out, the unit is dead and
 * flagMonsterDoneDead is added. sMonsterDropReward and sMonsterDoneDead both read that flag, so
 * the drops have to be made before GiveBack releases it.
 */
using System.Collections;

namespace Streetlore;

public sealed class flagMonsterGoDie : ECS_Signal { public cMonster monster = null!; }
public sealed class flagMonsterDoneDead : ECS_Signal { public cMonster monster = null!; }

/// <summary>Who has no health left takes a moment to lie down, and is gone.</summary>
public sealed class sCheckUnitDead : ECS_Systems
{
    const string Die = "Die";
    const float DieSeconds = 1.5f;

    /// <summary>
    /// Units whose time ran out in this pass. They are hidden after the loop, so that the pool is
    /// not changed while Pool.Each walks through it.
    /// </summary>
    readonly List<ECS_Entity> _dead = [];

    public override void Excute()
    {
        Pool.ReleaseAllEntityWithComponent<flagMonsterGetDamageFromPlayer>();
        foreach (var unit in Pool.Each<cUnit>())
        {
            // A dying unit is caught here and so cannot start dying again, although its hp is
            // still zero or less; a dead one is kept out by isDead below.
            if (unit is { isDieing: true, dieTime: > 0 }) LieDown(unit);
            else if (!unit.isDead && unit.hurtAble.hp <= 0)
            {
                unit.isDieing = true;
                unit.dieTime = DieSeconds;
                unit.actor?.Animator?.SetTrigger(Die);
                // A unit without a cMonster, such as the player, still lies down and is hidden,
                // but raises no signal.
                if (unit.AccessComponent<cMonster>() is not { } monster) continue;
                Pool.AddEntity("MonsterGoDieSignal").AddComponent<flagMonsterGoDie>().monster = monster;
            }
        }
        foreach (var entity in _dead)
        {
            entity.Hide<cUnit>();
            entity.Hide<cMind>();
        }
        _dead.Clear();
    }

    void LieDown(cUnit unit)
    {
        // The pass that sets dieTime takes nothing off yet. With a delta of 0.5, the next three
        // passes lead from 1.5 over 1 and 0.5 to 0, and the third one finishes.
        unit.dieTime -= Host.Current.delta;
        if (unit.dieTime > 0) return;
        (unit.isDieing, unit.isDead) = (false, true);
        unit.root!.SetActive(false);
        _dead.Add(unit.Entity);
        if (unit.AccessComponent<cMonster>() is { } monster) unit.AddComponent<flagMonsterDoneDead>().monster = monster;
    }
}

/// <summary>It stops whatever it was doing.</summary>
public sealed class sMonsterOnDie : SignalSystem<flagMonsterGoDie>
{
    protected override void Hear(flagMonsterGoDie dying)
    {
        var monster = dying.monster;
        monster.ui?.ReportDie();
        monster.toReactMessages.Add("Die");
        if (monster.shootReactor is { } shots) shots.enabled = false;
        monster.throwReactor?.Endup();
        var entity = monster.Entity;
        // The mind is hidden and the action flags are removed, so that no walk, skill or escape
        // goes on while the body lies down.
        entity.Hide<cMonsterMind>();
        monster.aStartMonsterMover?.CallStop();
        entity.RemoveComponent<flagMonsterActionWalkAround>();
        entity.RemoveComponent<flagMonsterActionSetupToUseSkill>();
        entity.RemoveComponent<flagMonsterActionUseSkill>();
        entity.RemoveComponent<flagMonsterActionEscape>();
        PlayerActionRecord.ReportMonsterDead(monster.mPointId);
        // The drops are reported when dying begins, well before MonsterItemDropper lets them out.
        foreach (var drop in monster.dropList) PlayerActionRecord.ReportMonsterDieDrop(monster.mPointId, drop.itemName ?? "", drop.count);
    }
}

public sealed class sMonsterDropReward : ECS_Systems
{
    public override void Excute()
    {
        foreach (var flag in Pool.Each<flagMonsterDoneDead>())
        {
            // The dropper is a scene object of its own, because the monster's root is already
            // inactive and the routine has to outlast it.
            var dropper = new SceneObject("ItemDropper") { position = flag.monster.unit.position }.Add<MonsterItemDropper>();
            dropper.Setup(flag.monster.monsterName ?? "", flag.monster.mPointId);
            foreach (var drop in flag.monster.dropList) dropper.DropAdd(drop.itemName ?? "", drop.count);
            dropper.Burst();
        }
    }

    /// <summary>Lets one thing after the other jump out where a monster was.</summary>
    public sealed class MonsterItemDropper : Behaviour
    {
        const float Between = 0.1f;

        string _myMonsterName = "";
        int _pointId;
        readonly List<(string Name, int Amount)> _items = [];

        public void Setup(string mName, int mPointId) => (_myMonsterName, _pointId) = (mName, mPointId);

        public void DropAdd(string itemName, int dropAmount) => _items.Add((itemName, dropAmount));
        /// <summary>
        /// Call it last, after Setup and each DropAdd: the routine walks through _items over
        /// several frames, and adding to a list during a foreach makes the next step throw.
        /// </summary>
        public void Burst() => StartRoutine(DropRewardSeprater());

        IEnumerator DropRewardSeprater()
        {
            foreach (var (name, amount) in _items)
            {
                DropItemFactory.BurstDropItem(name, owner.worldPosition, amount);
                // Reports the items one by one and stops at the first that CollectOne refuses: for
                // an amount of 3 it is called three times, or twice if the second call returns
                // false.
                for (var n = 0; n < amount && cAdventureObjective.CollectOne(name, 0, _pointId); n++) { }
                // The wait also follows the last item: three entries burst at about 0, 0.1 and 0.2
                // seconds, and the dropper is destroyed at about 0.3.
                yield return Wait.Seconds(Between);
            }
            owner.Destroy();
        }
    }
}

/// <summary>What follows from its end: for the lock, the scene and the goal.</summary>
public sealed class sMonsterDoneDead : SignalSystem<flagMonsterDoneDead>
{
    protected override void GiveBack() => Pool.ReleaseComponentInPool<flagMonsterDoneDead>();

    protected override void Hear(flagMonsterDoneDead gone)
    {
        var monster = gone.monster;
        if (monster.directionUi.IsAlive()) monster.directionUi.owner.Destroy();
        monster.directionUi = null;
        // The lock is let go just when it holds this monster; a lock on another one stays.
        if (monster.lockableObjectComponent is { Locking: true }) cLockOn.Instance.LetGo();
        monster.TellScene(monster.bp.attribute.messageToSceneOnDead);
        monster.Entity.Hide<cMonsterMind>();
        monster.Entity.Hide<cMonster>();
        if (cAdventureObjective.HasInstance) Count(cAdventureObjective.Instance, monster.monsterName ?? "", monster.mPointId);
        AHMonsterIdeaPointSystem.Here?.CheckMonsterDead(monster);
    }

    /// <summary>
    /// Two kinds of goal care about a death, and for others nothing is counted. KillAllMonster
    /// raises a check with each death, while KillTargetMonster leaves the counting to CountOne and
    /// reports progress when that returns true.
    /// </summary>
    static void Count(cAdventureObjective goal, string name, int pointId)
    {
        switch (goal.data.objectiveType)
        {
            case AdventureScene_Objective.Type.KillAllMonster:
                Pool.AddEntity("Check Monster Die Effect End Game").AddComponent<flagCheckObjectiveComplete>();
                PlayerActionRecord.ReportProgressKillAllMonster(pointId);
                break;
            case AdventureScene_Objective.Type.KillTargetMonster:
                var (left, all) = (goal.toKillMonster, goal.toKillMonsterAmount);
                if (!cAdventureObjective.CountOne(left, all, name, "Check Target Monster Die Effect End Game", out var done)) break;
                PlayerActionRecord.ReportProgressKillTargetMonster(name, pointId);
                Hud.Root?.ProgressKillTargetMonster(name, done, all[name]);
                break;
        }
    }
}
