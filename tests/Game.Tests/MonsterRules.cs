/*
 * Checks how monsters see, decide, take damage, die and shoot, mostly without a loaded scene.
 * Helpers put units, monsters and minds together by hand in the shared Pool, and a test then runs
 * just the systems it needs, in the order it needs them. Systems pass work on through flag
 * components: one leaves a flag, another picks it up, and the tests count what is there. Scripts
 * on scene objects, such as projectiles and bosses, are instead moved on by stepping the game.
 */
using System.Numerics;

namespace Streetlore.Tests;

using ActionType = MonsterDecisionStatus.ActionType;
using When = MonsterDecisionStatusChange.ChangeRequirement;

/// <summary>What monsters notice, decide, suffer and do.</summary>
public class MonsterRules : GameTest
{
    /// <summary>
    /// Makes a new system for each run, so whatever has to last from one run to the next must lie
    /// in the components.
    /// </summary>
    static void Run<T>() where T : ECS_Systems, new() => new T().Excute();

    /// <summary>
    /// One round of thinking. The decision comes last and leaves a wish that the next round takes
    /// up, so a change of status shows one Tick after its reason held.
    /// </summary>
    static void Tick()
    {
        Run<sMonsterEnterNextStatus>();
        Run<sMonsterCompleteChangeStatus>();
        Run<sMonsterMakeDecision>();
    }

    /// <summary>
    /// Builds the least a unit needs to be seen and hurt. Health starts full at hp, defence is 0,
    /// and the group becomes a single bit, 1 &lt;&lt; group, to be matched with a mind's
    /// enemyLayer.
    /// </summary>
    static cUnit Unit(string name, BattleDefine.Group group, Vector3 at, int hp = 100, int hate = 0)
    {
        var entity = Pool.AddEntity(name);
        var unit = entity.AddComponent<cUnit>();
        // Root and transform are the same object here, so moving one moves the unit.
        unit.root = unit.transform = new SceneObject(name) { position = at };
        unit.hurtAble = entity.AddComponent<cHurtAble>();
        (unit.hurtAble.hp, unit.hurtAble.maxHp, unit.hurtAble.def, unit.hurtAble.hateLevel, unit.hurtAble.belongToGroupLayer,
            unit.hurtAble.attributeEffectDamage) = (hp, hp, 0, hate, 1 << (int)group, []);
        unit.attackAble = entity.AddComponent<cAttackAble>();
        return unit;
    }

    static cUnit Player(Vector3 at)
    {
        var unit = Unit("Player", BattleDefine.Group.Player, at);
        // The group alone makes a unit an enemy of monsters; this component makes it the player.
        unit.AddComponent<cPlayer>().unit = unit;
        return unit;
    }

    /// <summary>
    /// Each change written here has one target, unlike those in the data, which can list several.
    /// </summary>
    static mMonsterDecisionStatus Status(string key, ActionType action = ActionType.Idle,
        params (When When, float Value, string To)[] changes)
        => new() { key = key, actionToTake = action,
            changes = [.. changes.Select(change => new mMonsterDecisionStatusChange { changeTriggerType = change.When,
                changeTriggerValue = change.Value, toStatus = [change.To] })] };

    /// <summary>
    /// Builds a monster whose unit, mind and core know one another. It sees 10 far and its
    /// enemyLayer 3 has the two lowest bits set. Without statuses the mind stays empty, which is
    /// enough for tests of a single rule or script.
    /// </summary>
    static cMonster Monster(Vector3 at = default, params mMonsterDecisionStatus[] statuses)
    {
        var unit = Unit("Monster", BattleDefine.Group.Monster, at);
        var monster = unit.AddComponent<cMonster>();
        var mind = unit.AddComponent<cMonsterMind>();
        (monster.unit, monster.monsterMind, unit.mind, monster.bp, monster.monsterName) = (unit, mind, mind,
            new() { movement = new() { maxSpeed = 2 }, attribute = new() }, "slime");
        monster.core = unit.root!.Add<MonsterCore>();
        (mind.monsterComponent, mind.canRun, mind.searchDistance, mind.enemyLayer, mind.allVisibleEnemy, mind.currentMainTarget,
            mind.currentStatus) = (monster, true, 10, 3, [], null, null);
        // Two statuses with the same key would throw here.
        mind.allStatus = statuses.ToDictionary(status => status.key!);
        mind.Forget();
        if (statuses.Length > 0)
        {
            // The first status is only wished for. Until a Tick has run, currentStatus is null, so
            // tests that need a status call Tick before they go on.
            var wish = unit.AddComponent<flagMonsterChangeToNextStatus>();
            (wish.NextStatus, wish.mind) = (statuses[0].key!, mind);
        }
        return monster;
    }

    // ---- noticing

    [TestCase(0, 0, "near")]
    [TestCase(0, 1, "far")]                                 // hated more
    public void TheNearestOfTheMostHatedIsChosen(int hateNear, int hateFar, string chosen)
    {
        // The enemies stand 3 and 8 away, both within the 10 that the mind can see. More hate
        // outweighs distance, and with equal hate the nearer one wins.
        var mind = Monster().monsterMind;
        var (near, far) = (Unit("near", BattleDefine.Group.Player, new(3, 0, 0), hate: hateNear),
            Unit("far", BattleDefine.Group.Minion, new(8, 0, 0), hate: hateFar));
        // Nearer than both, but of a group that is not in the mask.
        Unit("friend", BattleDefine.Group.Monster, new(1, 0, 0));
        // One more than the search distance, so it must not be noticed.
        Unit("out of sight", BattleDefine.Group.Player, new(11, 0, 0));
        UnitBehaviour.UpdateTargetInVisible(mind);
        Assert.That(mind.allVisibleEnemy, Is.EquivalentTo(new[] { near, far }));
        Assert.That(UnitBehaviour.SelectMainTargetFromAllVisible(mind));
        Assert.That(mind.currentMainTarget!.Entity.name, Is.EqualTo(chosen));

        // Two changes at once tell two rules apart: far is now well beyond 10 but was seen before
        // and is kept, while near has not moved but is dying and is dropped.
        far.transform!.position = new(50, 0, 0);
        near.isDieing = true;
        UnitBehaviour.UpdateTargetInVisible(mind);
        Assert.That(mind.allVisibleEnemy, Is.EqualTo(new[] { far }), "only the end makes it forget");
    }

    // ---- deciding

    static readonly TestCaseData[] Reasons =
    [
        new(When.NotSet, 0f, (Action<cMonsterMind>)(_ => { }), false), new(When.JustChange, 0f, (Action<cMonsterMind>)(_ => { }), true),
        new(When.Time, 2f, (Action<cMonsterMind>)(mind => mind.currentStatusTime = 2), false),
        new(When.Time, 2f, (Action<cMonsterMind>)(mind => mind.currentStatusTime = 2.01f), true),
        new(When.BeAttacked, 2f, (Action<cMonsterMind>)(mind => mind.beAttackedTime = 2), true),
        new(When.AllyBeAttacked, 3f, (Action<cMonsterMind>)(mind => mind.notedAllyHurt = 2), false),
        new(When.ArriveSpawnAssignPoint, 0f, (Action<cMonsterMind>)(mind => mind.arrivedTargetPosition = true), true),
        new(When.AllTargetLost, 0f, (Action<cMonsterMind>)(_ => { }), true),
        new(When.TargetCount, 1f, (Action<cMonsterMind>)(_ => { }), false),
        new(When.SkillPrepareComplete, 0f, (Action<cMonsterMind>)(_ => { }), false),
        new(When.SkillPrepareComplete, 0f, (Action<cMonsterMind>)(mind => mind.inPrepareSkill = true), true),
        new(When.SkillCoolDownComplete, 0f, (Action<cMonsterMind>)(mind => mind.doAttackTime = 1), true), new(When.MessageReceive, 0f, (Action<cMonsterMind>)(_ => { }), true),       // no word is the empty one
        new(When.MessageReceive, 0f, (Action<cMonsterMind>)(mind => mind.toMonsterAiMessage = "Run"), false),
    ];

    /// <summary>
    /// Each case does one thing to a fresh mind and asks whether the condition holds. Time has to
    /// be exceeded, so 2 is not enough for 2 but 2.01 is. Blows need only be reached, so 2 of 2 is
    /// enough. With nobody in sight AllTargetLost holds and a TargetCount of 1 does not.
    /// </summary>
    [TestCaseSource(nameof(Reasons))]
    public void AReasonToChange(When when, float value, Action<cMonsterMind> happens, bool holds)
    {
        var mind = Monster().monsterMind;
        happens(mind);
        Assert.That(sMonsterMakeDecision.Holds(new() { changeTriggerType = when, changeTriggerValue = value }, mind), Is.EqualTo(holds));
    }

    [Test]
    public void AStatusActsOnceWhenItOnlyPassesOn()
    {
        // The first status passes on at once, yet must still act. Both changes of the second have
        // the same time, so their order in the list decides which is tried first.
        var monster = Monster(default, Status("first", ActionType.WalkAround, (When.JustChange, 0, "second")),
            Status("second", ActionType.Idle, (When.Time, 0.07f, "nowhere"), (When.Time, 0.07f, "first")));
        // Enters "first", starts its walk and already wishes for "second", which has not been
        // entered yet.
        Tick();
        Assert.That((monster.monsterMind.currentStatus!.key, monster.AccessComponent<flagMonsterActionWalkAround>() is not null),
            Is.EqualTo(("first", true)));
        // Takes up that wish, and the walk of the status left behind must be gone with it.
        Tick();
        Assert.That((monster.monsterMind.currentStatus!.key, monster.AccessComponent<flagMonsterActionWalkAround>() is not null),
            Is.EqualTo(("second", false)));
        for (var i = 0; i < 5; i++) Tick();
        Assert.That(monster.monsterMind.currentStatus!.key, Is.EqualTo("second"),
            "a status that does not exist is no way out, and hides those behind it");
    }

    // ---- blows

    [TestCase(10, 2, 0.5f, 5, 0f, "", 15)]
    [TestCase(10, 0, 0.5f, 5, 1f, "", 10)]                  // a spot that feels twice as much
    [TestCase(3, 0, 0f, 5, 0f, "", 0)]                      // too weak, but it has noticed
    [TestCase(50, 0, 0f, 5, 0f, "armour", 0)]               // armour takes it
    public void AHitTakesItsToll(int atk, int level, float levelEffect, int def, float area, string part, int damage)
    {
        // Damage is (atk * (1 + level * levelEffect) - def) * (1 + area), and not below 0. The
        // first case gives 10 * 2 - 5 = 15, the second (10 - 5) * 2 = 10, the third 3 - 5 and so
        // 0. In the last, the part's factor 0 takes away all 45.
        var monster = Monster(default, Status("calm"));
        Tick();
        // Set after the monster is built, because the helper gives it a defence of 0.
        monster.unit.hurtAble.def = def;
        // A hit is an entity of its own that points to its monster. The part's factor is 0 in all
        // cases but counts only when a part is named.
        var hit = Pool.AddEntity("hit").AddComponent<flagMonsterGetDamageFromPlayer>();
        (hit.monster, hit.itemData, hit.baseAtk, hit.powerLevel, hit.powerLevelInc, hit.attackFrom) = (monster,
            new() { pickingItemName = "ball" }, atk, level, levelEffect, Player(new(0, 0, 5)));
        (hit.damageAreaDamageEffect, hit.damageAreaKey, hit.monsterPartName, hit.monsterPartDamageEffect) = (area, area > 0 ? "Nose" : "", part, 0);
        Run<sMonsterGetDamageFromPlayer>();
        // The blow is counted even when it does no damage, so a monster can react to what did not
        // hurt it.
        Assert.That((100 - monster.unit.hurtAble.hp, monster.monsterMind.beAttackedTime), Is.EqualTo((damage, 1f)));
        // The order matters, as the lists are compared place by place: the general message first,
        // then the part, then the area.
        string[] told = ["Hurt", .. part != "" ? new[] { part + "_Hurt" } : [], .. area > 0 ? new[] { "Nose_Hurt" } : []];
        Assert.That(monster.toReactMessages, Is.EqualTo(told));
    }

    [TestCase(true, 0)]
    [TestCase(false, 1)]
    public void OnlyShotsAreFelt(bool isThrown, int blows)
    {
        var (monster, player) = (Monster(default, Status("calm")), Player(new(0, 0, 5)));
        var ball = new PickingItemData { pickingItemName = "ball", atk = 18, damageable = true, powerProperties = new() };
        var body = monster.unit.root!;
        // Stands on the body in both cases, so the thrown ball must be harmless although the
        // monster can be shot.
        body.Add<MonsterReactToShootBullet>().Setup(monster, false, "");
        if (isThrown)
        {
            // The ball can do damage and has an attack of 18, so no blow can only be due to its
            // being thrown.
            var item = Pool.AddEntity("ball").AddComponent<cPickingItem>();
            item.itemData = ball;
            body.Add<MonsterReactToThrowItem>().Setup(monster).OnThrowItemHit(item, default);
        }
        else
        {
            var shot = new SceneObject("shot").Add<NervousBullet>();
            shot.SetUp(1, new(ball, 0), 1);
            // Calls the reaction directly, as if the shot had struck, so no flight or collision is
            // needed.
            body.Get<ShootReactor>()!.React!(shot, default);
        }
        // The hits wait until this system turns them into damage flags.
        Run<sMonsterReactToItem>();
        Assert.That(Pool.GetAccessComponentList<flagMonsterGetDamageFromPlayer>(), Has.Count.EqualTo(blows));
    }

    /// <summary>
    /// Damage is factor * atk - def, but at least 1. So 10 - 30 gives 1 and 40 - 30 gives 10, while
    /// 0.5 * 5 = 2.5 is rounded up to 3.
    /// </summary>
    [TestCase(1, 10, 30, 1)]
    [TestCase(1, 40, 30, 10)]
    [TestCase(0.5f, 5, 0, 3)]
    public void AMonsterAlwaysHurtsALittle(float factor, int atk, int def, int damage)
        => Assert.That(MonsterBlow.DamageOnPlayer(factor, atk, def), Is.EqualTo(damage));

    /// <summary>
    /// Dying has two stages. First the unit is marked as dying, says "Die" and loses its mind, but
    /// its body stays. After a while it is dead, its body is switched off and a flag asks for its
    /// removal.
    /// </summary>
    [Test]
    public void WhoHasNoHealthLeftLiesDownAndIsGone()
    {
        var monster = Monster(default, Status("calm"));
        monster.unit.hurtAble.hp = 0;
        Run<sCheckUnitDead>();
        Run<sMonsterOnDie>();
        Assert.That((monster.unit.isDieing, monster.toReactMessages.Contains("Die"), Pool.GetAccessComponentList<cMonsterMind>().Count),
            Is.EqualTo((true, true, 0)));
        // Twenty steps of 0.1 give it two seconds to lie there. The check has to run along with
        // them, since it also notices when the time is over.
        for (var i = 0; i < 20; i++)
        {
            game.host.Step(0.1f);
            Run<sCheckUnitDead>();
        }
        Assert.That((monster.unit.isDead, monster.unit.root!.active, Pool.GetAccessComponentList<flagMonsterDoneDead>().Count),
            Is.EqualTo((true, false, 1)));
        // Takes up the flag and removes the monster itself; until then cMonster is still in the
        // Pool.
        Run<sMonsterDoneDead>();
        Assert.That(Pool.GetAccessComponentList<cMonster>(), Is.Empty);
    }

    // ---- scripts

    [Test]
    public void ShotWeakPointsSpoilASkill()
    {
        var monster = Monster();
        // Three places are added below but two points are needed, so each preparation shows two
        // and leaves one place empty.
        var points = new MonsterWeakPointCutSkill { triggerMessage = "Roar_Prepare", onSkillReleaseRecieveMessage = "Roar_Release",
            successCutSkillMessage = "Cut", weakPointNeeded = 2, presenterTemplate = Content.Current["models/items/glimmer"] };
        for (var i = 0; i < 3; i++) points.weakPointParentList.Add(new("place" + i, monster.unit.root));
        monster.unit.root!.Add(points);
        // Setup returns the reactor that listens for the messages. Unless it is in this list,
        // nothing the monster is told reaches the weak points.
        monster.msgReactors.Add(points.Setup(monster)!);
        void Say(string message)
        {
            monster.toReactMessages.Add(message);
            Run<sMonsterReactToMessage>();
        }
        // Looked up anew at each call, because a point that is shot leaves its place.
        List<ShootReactor> Shown()
            => [.. points.weakPointParentList.SelectMany(place => place.children).Select(point => point.Get<ShootReactor>()!)];

        Say("Roar_Prepare");
        Assert.That(Shown(), Has.Count.EqualTo(2));
        Shown()[0].React!(null!, default);
        // One of two is not enough: the point is gone, but the mind has not been told anything.
        Assert.That((Shown().Count, monster.monsterMind.toMonsterAiMessage), Is.EqualTo((1, "")));
        // The release takes away the point that was left, and the hit before it does not count for
        // the next preparation.
        Say("Roar_Release");
        Assert.That((Shown().Count, monster.monsterMind.toMonsterAiMessage), Is.EqualTo((0, "")), "too late");
        Say("Roar_Prepare");
        // The list is complete before the first shot, so points may vanish while it is walked
        // through. The second hit is the one that sends "Cut".
        foreach (var point in Shown()) point.React!(null!, default);
        Assert.That((Shown().Count, monster.monsterMind.toMonsterAiMessage), Is.EqualTo((0, "Cut")));
    }

    /// <summary>
    /// The first monster's reaction to "Hurt" throws. The second is told "Die" but listens for
    /// "Hurt", so it can be heard only if the first one's message were passed on to it.
    /// </summary>
    [Test]
    public void WhatFailsForOneMonsterIsNotSaidToTheNext()
    {
        var heard = "";
        void Tell(string message, Action whenHurt)
        {
            var monster = Monster();
            var table = monster.unit.root!.Add<MessageReactor>();
            table.RegReact("Hurt", whenHurt);
            monster.msgReactors.Add(table);
            monster.toReactMessages.Add(message);
        }
        Tell("Hurt", () => throw new InvalidOperationException("oops"));
        Tell("Die", () => heard += "Hurt");
        // The system runs in a group here, where its failure is logged and the test goes on.
        var system = new SystemsGroup();
        system.AddSystem<sMonsterReactToMessage>();
        system.Excute();
        // A second round gives a message left over from the failed one its chance to turn up.
        system.Excute();
        Assert.That(heard, Is.Empty);
        // The failure is part of the test, so its log entry is announced as expected.
        ExpectErrors("sMonsterReactToMessage failed");
    }

    [Test]
    public void ABossPlaysItsCombosAndChangesThemWhenHalfCalmed()
    {
        var monster = Monster();
        // A chance of 0 keeps "never" from being picked, which leaves one combo in the first phase
        // and makes the sequence certain.
        var boss = new HalloweenPK { Combos = [new() { AttackMsgs = ["a", "b"] }, new() { Chance = 0, AttackMsgs = ["never"] }],
            Combos_2 = [new() { AttackMsgs = ["c"] }] };
        new SceneObject("boss").Add(boss);
        boss.Setup(monster);
        // Asks the boss as its mind would, through a message, and returns what it then told the
        // mind.
        string Decide()
        {
            boss.owner.Get<MessageReactor>()!.TryReact("MakeDecision");
            return monster.monsterMind.toMonsterAiMessage;
        }
        // A combo is played to its end before another is picked; here that is the same one again,
        // so "a" follows "b".
        Assert.That((string[])[Decide(), Decide(), Decide()], Is.EqualTo(new[] { "a", "b", "a" }));
        // Exactly half of 100 is low enough. The combo begun with the last "a" still had its "b"
        // to come, but it is dropped: the change is announced once, then the second list is
        // played.
        monster.unit.hurtAble.hp = 50;
        Assert.That((string[])[Decide(), Decide(), Decide()], Is.EqualTo(new[] { "PhaseTwo", "c", "c" }));
    }

    // ---- projectiles

    [TestCase(5, 2, 0.5f, 3, 7)]
    [TestCase(1, 0, 0f, 3, 0)]
    public void AShotWearsAProjectileDown(int atk, int level, float effect, int def, int damage)
        => Assert.That(MonsterProjectile.DamageOf(atk, level, effect, def), Is.EqualTo(damage));

    /// <summary>
    /// At speed 2 the target 4 away is reached after two seconds. After one second the tart is
    /// halfway, at 2, and at the height of 1.
    /// </summary>
    [Test]
    public void ATossedThingArrivesWhereItsTargetStoodAndRestsInAPause()
    {
        var monster = Monster();
        var shot = new Projectile_Genaral { movementSpeed = 2, targetHeight = 1 };
        var thing = new SceneObject("tart");
        thing.Add(shot);
        shot.Setup(monster, new());
        shot.Emit(monster.unit.root!, Player(new(0, 0, 4)));
        game.Step(1);
        // The tolerances allow for movement in whole frames, which does not land exactly on the
        // numbers.
        Assert.That((thing.position.Y, thing.position.Z),
            Is.EqualTo((1f, 2f)).Using<(float, float)>((a, b) => MathF.Abs(a.Item1 - b.Item1) < 0.1f
                && MathF.Abs(a.Item2 - b.Item2) < 0.25f));
        MonsterProjectile.Pause();
        var before = thing.position;
        // Three seconds are more than the one second of flight that was left, so without the pause
        // it would be gone.
        game.Step(3);
        Assert.That(thing.position, Is.EqualTo(before));
        MonsterProjectile.Resume();
        // A little more than the remaining second, after which the thing must have been removed.
        game.Step(1.3f);
        Assert.That(thing.IsAlive(), Is.False);
    }

    /// <summary>
    /// Adds up the time it is given, so its total shows whether updates went on during a pause.
    /// </summary>
    sealed class Thinker : MonsterCore
    {
        public float thought;
        public override void OnUpdate(float dt) => thought += dt;
    }

    /// <summary>Whoever opens the settings in a fight finds it as it was.</summary>
    [Test]
    public void TheBigOnesRestInAPauseToo()
    {
        var (monster, player) = (Monster(), Player(new(0, 0, 4)));
        // The bullet is emitted with the key "shot", and this entry supplies the damage factor for
        // it.
        monster.monsterMind.skillsDictByKey = new() { ["shot"] = new() { factorToDamage = 1 } };
        // The layer and the collider make the player something a bullet can strike; the helper
        // alone gives neither.
        player.root!.layer = (int)Layer.Player;
        player.root.Add<Collider>().size = new(1, 4, 1);
        var (boss, shot) = (new SceneObject("boss").Add<Thinker>(), new SceneObject("shot").Add<MonsterStraightBullet>());
        shot.Emit(default, player.position, monster, "shot");
        int Blows() => Pool.GetAccessComponentList<flagPlayerGetHurt>().Count;
        var (pause, resume) = (new SystemsGroup(), new SystemsGroup());
        // Fills both groups with the game's own systems, so the test covers the real list of what
        // is halted and woken.
        Adventure.SetPauseAndResume(pause, resume);
        pause.Excute();
        game.Step(2);
        Assert.That((boss.thought, Blows()), Is.EqualTo((0f, 0)));
        resume.Excute();
        // The same two seconds as in the pause, now enough for the boss to think and for the
        // bullet to strike once.
        game.Step(2);
        Assert.That((boss.thought > 1, Blows()), Is.EqualTo((true, 1)));
    }

    /// <summary>Its splash reaches whom it was for, and whoever is the player goes down like from any other blow.</summary>
    [Test]
    public void WhatBreaksBesideThePlayerIsABlowToo()
    {
        // The target is 2 away at speed 2, so it breaks after one second, within the 1.3 stepped
        // below.
        var (monster, tin) = (Monster(), new Projectile_ParabolaEgg { movementSpeed = 2, targetHeight = 1 });
        new SceneObject("tin").Add(tin);
        tin.Setup(monster, new() { factorToDamage = 1 });
        tin.Emit(monster.unit.root!, Player(new(0, 0, 2)));
        game.Step(1.3f);
        // The player's blows have their own flag. A flagUnitDamageUnit here would mean that the
        // splash had treated the player as any other unit.
        Assert.That((Pool.GetAccessComponentList<flagPlayerGetHurt>().Count, Pool.GetAccessComponentList<flagUnitDamageUnit>().Count),
            Is.EqualTo((1, 0)));
    }
}
