/*
 * Checks the rules of an adventure by running single systems on components made by hand. A test
 * puts its data or flags into the pool, runs the systems for as many ticks as it needs, and reads
 * the components, the record of actions and what the Listener has heard. Setup adds the Listener
 * and starts both records anew before each test, and the teardown clears the current adventure, so
 * nothing is carried from one test into the next. The order in which the game runs its systems is
 * pinned by a test of its own.
 */
using Goals = Streetlore.AdventureScene_Objective.Type;

namespace Streetlore.Tests;

/// <summary>What an adventure counts: goals, time, health, hunger, points and what is remembered. No scene is needed for it.</summary>
public class AdventureRules : GameTest
{
    /// <summary>Writes down what the screens are told.</summary>
    sealed class Listener : BattleUIController, IHud
    {
        /// <summary>
        /// One string for all calls, each ending with a space, so a test compares both the words
        /// and their order.
        /// </summary>
        public string heard = "";

        public string Take()
        {
            // Hands over what was heard and forgets it, so each comparison covers only the time
            // since the last one.
            var taken = heard.Trim();
            heard = "";
            return taken;
        }

        /// <summary>
        /// Written as explicit members, so they are reached only by a call through IHud.
        /// </summary>
        void IHud.InitTimeCount(int startTime) => heard += $"from {startTime} ";
        void IHud.UpdateTimeCount(int time) => heard += $"{time} ";
        void IHud.HideTimeCounter() => heard += "no time ";
        void IHud.TimeLimitedAdventuredEnd() => heard += "over ";
        void IHud.ReportObjectiveComplete() => heard += "done ";
        void IHud.UpdateScore(int currentScore) => heard += $"score {currentScore} ";
        void IHud.PopupDead() => heard += "dead ";
        /// <summary>
        /// Only the key is written down; the two amounts are left out, so no test here notices
        /// them.
        /// </summary>
        void IHud.ProgressFinishedEvent(string triggerKey, int doneAmount, int targetAmount) => heard += triggerKey + " ";
        void IHud.EventFailed() => heard += "failed ";
    }

    /// <summary>
    /// Takes the place of a real group: it keeps the name of each system and doesn't create or run
    /// it. The order can thus be read without a scene.
    /// </summary>
    sealed class List : SystemsGroup
    {
        public readonly List<string> names = [];
        public override void AddSystem<T>() => names.Add(typeof(T).Name);
    }

    Listener screens = null!;

    [SetUp]
    public void Listen()
    {
        // Must be there before a system runs, as setting up a goal already tells the screens
        // something.
        screens = new SceneObject("screens").Add<Listener>();
        PlayerActionRecord.InitActionRecord();
        PlayerStageRecord.InitActionRecord();
    }

    [TearDown] public void Forget() => mAdventureData.ClearCurrentAdventureData();

    static void Run<T>(int times = 1) where T : ECS_Systems, new()
    {
        // One system serves all ticks of a call, so what it keeps in itself lasts from tick to
        // tick. Another call begins with a new one, and only what lies in components goes on.
        var system = new T();
        for (var i = 0; i < times; i++) system.Excute();
    }

    /// <summary>
    /// Empty when nothing was recorded, which is how the tests tell that an action was not
    /// reported.
    /// </summary>
    static string Log() => string.Join(' ', PlayerActionRecord.Actions.Select(action => action.type));

    // ---- what runs, and when: later systems use up what earlier ones raise

    static readonly Action<SystemsGroup>[] Lists = [Adventure.SetSetupSystem, Adventure.SetPostSetupSystem,
        Adventure.SetAdventureLogicSystem, Adventure.SetAdventureFpsSystem];

    /// <summary>
    /// The number picks an entry of Lists: setup, what follows it, the logic and the frames.
    /// Whoever adds, removes or moves a system must do so here too. An example of why places
    /// matter: sHandleSceneEvent stands before sCheckObjectiveComplete, and the test of a failed
    /// goal below relies on the same order.
    /// </summary>
    [TestCase(0, """
        sSetupAssetSystem sSetupGestureTrace sSetupAdventureScene sSetupAdventureRecord sSetupAdventureObjective sSetupBattleWave sSetupPlayer sSetupInGameHotKeySlot
        sSetupItemInventory sSetupItemPicker sSetupPlayerCollect sRemovePropsPoint sSetupPropsPoint sSetupWayPoint sSetupObjectiveDisplay sSetupMonster sSetupLockOn
        sEnableAdventurePlayerComponentsFunction sTurnOnDeco sAddOnDeco sSetSceneSpecialSetting
        """)]
    [TestCase(1, "sUpdateAStarPath sLinkUpTimeLineToSceneObject sPostSetupWayPoint sHandlePlayerStageStep sHandleSceneImagePath")]
    [TestCase(2, """
        sCoolDownItemUse sMove sPropStartEnd sPropEnd sAttractObjectUpdate sTakeAttrackObject sUnitGetDamage sMonsterDropReward sMonsterDoneDead sMonsterSearchEnemy
        sMonsterActionWalkAround sMonsterActionMoveToSpawnPointAssignPosition sMonsterActionMoveTowardPlayer sMonsterActionSetupToUseSkill sMonsterActionPrepareSkill
        sMonsterActionReleaseSkill sMonsterActionKeepDistanceFromTarget sMonsterEnterNextStatus sMonsterCompleteChangeStatus sMonsterMakeDecision
        sShootNervousBullet sThrowItem sEatItem sPickUpItem sPutDownItem sStoreItemPower sFindTrajectoryPoints sPropPartReactToTime sPropPartBoardCastKey sRemoveItemInInventory
        sHungryDecrease sPlayerLostHealthPoint sRestorePlayer sCheckPlayerCameraLookDown sHandleSceneEvent sCheckObjectiveComplete sObjectiveTimeRun
        sReactBroadCastMessage sPropPartReactToBroadcastMessage sClearBroadcastMessage
        """)]
    [TestCase(3, """
        sGestureTrace_FPS sSwitchLockTarget sPropReactToItem sPropTriggerActionResult sCheckUnitDead sMonsterReactToItem sAlertMonstersOnAllyTakeDamage sMonsterGetDamageFromPlayer
        sMonsterOnDie sMonsterReactToMessage sPropPartReactToItem sPropPartTriggerTapByItem sPropPartReactToMono sPropPartEnterNextStatus sPropPartMonoUpdate sReactionSignalFromPropPart sMonoUpdate
        """)]
    public void SystemsRunInThisOrder(int list, string order)
    {
        var group = new List();
        Lists[list](group);
        // A null separator splits at any white space, so the line breaks in the cases don't count.
        // The number of systems and their order both do.
        Assert.That(group.names, Is.EqualTo(order.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)));
    }

    // ---- goals

    static cAdventureObjective Begin(mAdventureScene_Objective goal, bool doneBefore = false)
    {
        // The setup reads the current adventure, so this is filled before it runs. doneBefore
        // stands for a goal completed on an earlier visit.
        mAdventureData.CurrentAdventureData = new() { objectives = goal, playerStageStep = new() { completed = doneBefore } };
        Run<sSetupAdventureObjective>();
        return cAdventureObjective.Instance;
    }

    /// <summary>
    /// All three lists are filled alike, with two slimes and one gull, whatever the type is. One
    /// test can then count down any kind of goal in the same three steps.
    /// </summary>
    static mAdventureScene_Objective Goal(Goals type) => new()
    {
        objectiveType = type,
        targetMonsters = [new() { monsterName = "slime", amount = 2 }, new() { monsterName = "gull", amount = 1 }],
        targetItems = [new() { itemName = "slime", amount = 2 }, new() { itemName = "gull", amount = 1 }],
        targetEvents = [new() { triggerKey = "slime", triggerAmount = 2 }, new() { triggerKey = "gull", triggerAmount = 1 }],
    };

    [TestCase(Goals.KillTargetMonster, "CompleteKillTargetMonster")]
    [TestCase(Goals.TargetItemGet, "CompleteGetTargetItem")]
    [TestCase(Goals.SceneEventTrigger, "CompleteSceneEvent")]
    public void TheLastOfAllTargetsCompletesAGoal(Goals type, string record)
    {
        var own = Begin(Goal(type));
        Assert.That(screens.Take(), Is.EqualTo("no time"));
        // Each kind of goal has its own count of what is left. They share the names slime and
        // gull, so the loop can work on any of them.
        var left = type == Goals.KillTargetMonster
            ? own.toKillMonster : type == Goals.TargetItemGet ? own.toCollectTargetItem : own.toTriggerSuccessEvent!;
        // Slime goes from 2 to 1, gull from 1 to 0, and slime from 1 to 0. After the second step
        // one target is done and the other isn't, and nothing may be told or recorded yet.
        foreach (var (name, isLast) in new[] { ("slime", false), ("gull", false), ("slime", true) })
        {
            // Lowers the count by hand instead of killing, collecting or triggering anything, then
            // raises the flag and runs the check.
            left[name]--;
            Pool.AddEntity("check").AddComponent<flagCheckObjectiveComplete>();
            Run<sCheckObjectiveComplete>();
            Assert.That((own.objectiveCompleted, screens.Take(), Log()), Is.EqualTo(isLast ? (true, "done", record) : (false, "", "")));
        }
        // Single also fails if the message was sent more than once.
        Assert.That(Pool.GetAccessComponentList<flagBroadCastMessage>().Single().message, Is.EqualTo("CompleteAllObjective"));
    }

    /// <summary>
    /// A goal of type No is completed by the setup and recorded. One that was done on an earlier
    /// visit is completed too, but leaves no record, so it isn't reported a second time.
    /// </summary>
    [TestCase(Goals.No, false, "no time done", "CompleteSceneEvent")]
    [TestCase(Goals.KillTargetMonster, true, "no time done", "")]        // on an earlier visit
    public void SomeGoalsAreDoneFromTheStart(Goals type, bool doneBefore, string heard, string record)
    {
        var own = Begin(Goal(type), doneBefore);
        Assert.That((own.objectiveCompleted, screens.Take(), Log()), Is.EqualTo((true, heard, record)));
    }

    [Test]
    public void WhatHasFailedIsNotWonInTheSameMoment()
    {
        // The bell alone would complete the goal and the cat alone would spoil it. Both are raised
        // before the events are handled, so they fall into the same tick.
        var own = Begin(new()
        {
            objectiveType = Goals.SceneEventTrigger,
            targetEvents = [new() { triggerKey = "bell", triggerAmount = 1 }],
            failedEvents = [new() { triggerKey = "cat", triggerAmount = 1 }],
        });
        foreach (var key in new[] { "bell", "cat" }) flagSceneEvenet.Raise("test", key);
        Run<sHandleSceneEvent>();
        Run<sCheckObjectiveComplete>();
        // The bell is still told as progress, then the failure. The check that runs afterwards
        // must not add done.
        Assert.That((own.objectiveCompleted, screens.Take()), Is.EqualTo((false, "no time bell failed")));
    }

    [Test]
    public void EachSecondIsToldOnceAndTheLastOneEndsIt()
    {
        Begin(new() { isTimeLimited = true, limitedTime = 10 });
        Assert.That(screens.Take(), Is.EqualTo("from 10"));
        // The first tick already tells 9, because 9.95 seconds are left and only whole ones are
        // shown.
        Run<sObjectiveTimeRun>();
        Assert.That(screens.Take(), Is.EqualTo("9"));
        // With 20 ticks to a second, 196 ticks are 9.8 seconds: 0 has been told, but the time
        // isn't up. Five more make 10.05 seconds, and it is over.
        Run<sObjectiveTimeRun>(195);
        Assert.That(screens.Take(), Is.EqualTo("8 7 6 5 4 3 2 1 0"));
        Run<sObjectiveTimeRun>(5);
        Assert.That(screens.Take(), Does.EndWith("over"));
    }

    // ---- the player

    static cHurtAble Player(int hp, int hunger = 100)
    {
        // Puts together only what the health and hunger systems need: the player, its health, and
        // a unit that leads from one to the other. Both maxima are 100, and hunger is counted from
        // time 0.
        var player = Pool.AddEntity("Player").AddComponent<cPlayer>();
        var health = player.AddComponent<cHurtAble>();
        (health.hp, health.maxHp) = (hp, 100);
        player.unit = player.AddComponent<cUnit>();
        player.unit.hurtAble = health;
        (player.HungryPoint, player.MaxHungryPoint, player.CurrentHungryStatus, player.LastHungryReduceTime, player.isDown) = (hunger, 100,
            PlayerStatus.hungry.full, 0, false);
        return health;
    }

    [Test]
    public void WhoIsDownIsToldOnce()
    {
        var health = Player(30);
        // 30 falls to 20, then to 0 and not to -30, and the last blow finds nobody standing. All
        // three flags are used up, yet the screens hear of it once.
        foreach (var damage in new[] { 10, 50, 5 }) Pool.AddEntity("blow").AddComponent<flagPlayerGetHurt>().damage = damage;
        Run<sPlayerLostHealthPoint>();
        Assert.That((health.hp, screens.Take(), Pool.GetAccessComponentList<flagPlayerGetHurt>().Count), Is.EqualTo((0, "dead", 0)));
    }

    [Test]
    public void MealsHealUpToTheMost()
    {
        var health = Player(90, 95);
        var healed = 0;
        // The handler casts to int, so the event has to carry exactly that type.
        new SceneObject("events").Add<EventManager>().Register(EventKeys.OnHeal, args => healed += (int)args[0]);
        // Two meals of 15 take the health from 90 to 100 and no further, and hunger stops at 100
        // as well. The event still tells the full 15 each time, which makes 30 although only 10
        // were missing.
        for (var i = 0; i < 2; i++)
        {
            var meal = Pool.AddEntity("meal").AddComponent<flagRestorePlayer>();
            (meal.restoreHP, meal.restoreHungry) = (15, 20);
        }
        Run<sRestorePlayer>();
        Assert.That((health.hp, cPlayer.Instance.HungryPoint, healed), Is.EqualTo((100, 100, 30)));
    }

    /// <summary>
    /// One point goes every 5 seconds. After 254 seconds 50 are gone and the player still counts as
    /// full; after 256 it is 51, and the next status begins. 600 seconds would cost 120 points, but
    /// the rest stops at 0.
    /// </summary>
    [TestCase(254, 50, PlayerStatus.hungry.full)]
    [TestCase(256, 49, PlayerStatus.hungry.hungry)]
    [TestCase(382, 24, PlayerStatus.hungry.starving)]
    [TestCase(482, 4, PlayerStatus.hungry.danger)]
    [TestCase(600, 0, PlayerStatus.hungry.danger)]
    public void HungerGrowsWithTime(int seconds, int left, PlayerStatus.hungry status)
    {
        Player(100);
        // Turns seconds into ticks, 20 for each.
        Run<sHungryDecrease>(seconds * 20);
        Assert.That((cPlayer.Instance.HungryPoint, cPlayer.Instance.CurrentHungryStatus), Is.EqualTo((left, status)));
    }

    [Test]
    public void PointsOfOneTickAreShownTogether()
    {
        Pool.AddEntity("Scene").AddComponent<cAdventureScene>().score = 1;
        // 1 + 5 + 10 - 3 makes 13, told in one message. The second tick must stay silent, which
        // shows that the gains were used up by the first.
        foreach (var points in new[] { 5, 10, -3 }) Pool.AddEntity("gain").AddComponent<flagGainAdventureSceneScore>().gainScore = points;
        Run<sGainAdventureSceneScore>(2);
        Assert.That(screens.Take(), Is.EqualTo("score 13"));
    }

    // ---- what a stage remembers

    [Test]
    public void AStageReadsWhatItWroteOnTheLastVisit()
    {
        // What a key gives that was never saved: a number, a text and false. Callers can tell the
        // first two from what a stage would write.
        Assert.That((PlayerStageRecord.GetCachedValue("pot"), PlayerStageRecord.GetCachedContent("pot"),
            PlayerStageRecord.GetCachedBBoolean("pot")), Is.EqualTo((87878787, "No Saved Content", false)));
        // A visit that saved nothing still sends its cookies, but unmarked and without data.
        Assert.That(PlayerActionRecord.EndAndReportActionRecord().sCk,
            Is.Not.Null.And.Matches<EncryptStageCookies>(nothing => nothing is { t: false, d: null }));
        PlayerStageRecord.CacheSaveValue("pot", 3);
        // A text and a boolean share one key and must not overwrite each other. The key and the
        // text are Chinese, so they also test that such characters survive the journey.
        PlayerStageRecord.CacheSaveString("說", "第三天");
        PlayerStageRecord.CacheSaveBoolean("說", true);
        PlayerStageRecord.CacheSaveValue("gone", 1);
        // Saved and removed again within one visit, so it must not be found after loading.
        PlayerStageRecord.RemoveSavedCache("gone");
        var sent = PlayerActionRecord.EndAndReportActionRecord().sCk!;
        // Starts the record anew before loading, so that what is read below comes from what was
        // sent and not from what was just saved.
        PlayerStageRecord.InitActionRecord();
        PlayerStageRecord.LoadLastGameRecord(PlayerStageCookies.Decrypt(sent.d!, ViewModel.PlayerID)!.d!);
        // This key was saved with a number only, so its text is now empty and no longer the one
        // for unknown keys.
        Assert.That((PlayerStageRecord.GetCachedValue("pot"), PlayerStageRecord.GetCachedContent("pot")), Is.EqualTo((3, "")));
        Assert.That((PlayerStageRecord.GetCachedContent("說"), PlayerStageRecord.GetCachedBBoolean("說"),
            PlayerStageRecord.ContainCache("gone")), Is.EqualTo(("第三天", true, false)));
    }
}
