/*
 * Plays pieces of an adventure in a running game and reads off the screens what a player would
 * see. Set-up puts the UIController on the canvas, Stage fills the global current adventure, and
 * tear-down clears it so that no goals reach the next test. A test acts on the screens through
 * their Instance, lets time pass with game.Step, and then looks. The seconds in those steps are
 * tied to how long the movements on screen last, so a change to the length of an animation can
 * fail a test here. Crate builds what the touch tests press.
 */
namespace Streetlore.Tests;

/// <summary>What lies over an adventure: its goals, its clock, and who is told what.</summary>
public class BattleScreenRules : ServerTest
{
    /// <summary>
    /// NUnit runs the set-up of base classes first, so the canvas can be used here.
    /// ATapCountsOnceInTheSecondAdventureToo also calls this by hand, after it has destroyed the
    /// screens.
    /// </summary>
    [SetUp] public void PutUpScreens() => Content.Current["UIController"].Make(game.canvas.owner);
    [TearDown] public void Forget() => mAdventureData.ClearCurrentAdventureData();

    /// <summary>
    /// An assignment has a value, so this both makes the adventure current and hands it back: Show
    /// takes it as an argument, while ResetAndShowBattleUI is given nothing. The bell goal is set
    /// for whatever type is asked, also for those whose screen shows other words.
    /// </summary>
    static mAdventureData Stage(AdventureScene_Objective.Type type, bool hidden = false) => mAdventureData.CurrentAdventureData = new()
    {
        displayName = mLocaleText.From("燈籠巷", "Lantern Alley"), data = new() { hideBattleUI = hidden }, playerStageStep = new(),
        objectives = new() { objectiveType = type,
            targetEvents = [new() { triggerKey = "bell", triggerAmount = 3, displayText = mLocaleText.From("敲鐘", "Ring the bells") }] },
    };

    [Test]
    public void ARowCelebratesOnce()
    {
        BattleUI.Instance.Show(Stage(AdventureScene_Objective.Type.SceneEventTrigger));
        game.Step(0.5f);
        // Single throws unless one goal has made exactly one active row.
        var row = BattleUI.Instance.objectiveItems.Single(row => row.owner.isActive);
        (string, bool, bool) After(int done, int wanted)
        {
            BattleUI.Instance.UpdateFinishEventObjective("bell", done, wanted);
            game.Step(0.1f);
            // A tenth of a second after the update a celebrating row is off its normal size. The
            // full second that follows brings it to rest, so the next call starts from a scale of
            // one.
            var isMoving = row.owner.scale != System.Numerics.Vector3.One;
            game.Step(1);
            return (row.desText.text, row.completedShadow.enabled, isMoving);
        }
        Assert.That(row.desText.text, Is.EqualTo("Ring the bells (0/3)"));
        Assert.That(After(2, 3), Is.EqualTo(("Ring the bells (2/3)", false, false)));
        Assert.That(After(3, 3), Is.EqualTo(("Ring the bells (3/3)", true, true)));
        // The row was complete already, so the shadow stays and nothing moves.
        Assert.That(After(3, 3), Is.EqualTo(("Ring the bells (3/3)", true, false)));
        // Negative numbers take the counter out of the text and the row out of its completed
        // state.
        Assert.That(After(-2, -2), Is.EqualTo(("Ring the bells", false, false)));
    }

    [Test]
    public void EachOfTheLastTenSecondsShakesOnce()
    {
        BattleUI.Instance.Show("");
        BattleUI.Instance.ShowTimer();
        var clock = BattleUI.Instance.timer;
        var seen = "";
        // 11 comes before the last ten, the second 10 repeats a number that has had its shake, and
        // 0 and -3 both read 0 and stay still.
        foreach (var time in new[] { 11, 10, 10, 9, 0, -3 })
        {
            // Read anew in each round. The 0.6 s at the end of the round before let a shake run
            // out, so this is the place of rest.
            var rest = clock.timerGroup2.rect!.anchoredPosition;
            clock.UpdateTime(time);
            game.Step(0.1f);
            // The text comes from whichever group is active, but movement is measured on
            // timerGroup2 alone; "!" marks that it has moved.
            seen += $"{(clock.timerGroup1.active ? clock.timerText1 : clock.timerText2).text}{(clock.timerGroup2.rect!.anchoredPosition == rest ? "" : "!")} ";
            game.Step(0.6f);
        }
        Assert.That(seen, Is.EqualTo("11 10! 10 9! 0 0 "));
    }

    [TestCase(AdventureScene_Objective.Type.KillAllMonster, false, true, "Calm every creature", "completed_adventure")]
    [TestCase(AdventureScene_Objective.Type.No, false, true, "", "exit")]
    [TestCase(AdventureScene_Objective.Type.KillAllMonster, true, false, "", "")]          // only its touches and marks are there
    public void AStageOpensItsScreen(AdventureScene_Objective.Type type, bool hidden, bool shown, string row, string button)
    {
        Stage(type, hidden);
        Hud.Root!.ResetAndShowBattleUI();
        game.Step(0.5f);
        // HasInstance is asked first, and && stops there, so Instance is not touched when the
        // hidden case has made no screen.
        Assert.That((GameUI.Instance.isActive, BattleUI.HasInstance && BattleUI.Instance.isActive), Is.EqualTo((true, shown)));
        if (!shown) return;
        var ui = BattleUI.Instance;
        // Rows are joined into one string, so "" stands for no active row or one without words.
        // KillAllMonster shows a sentence of its own and not the bell text from Stage.
        Assert.That((string.Concat(ui.objectiveItems.Where(item => item.owner.active).Select(item => item.desText.text)),
            ui.completedButtonText.text, ui.completeButton.active),
            Is.EqualTo((row, button.Tr(), type == AdventureScene_Objective.Type.No)));
        // Once the goal is reported, both types end with the same button, including the one that
        // had it from the start.
        Hud.Root.ReportObjectiveComplete();
        Assert.That((ui.completeButton.active, ui.exitButton.active), Is.EqualTo((true, false)));
    }

    /// <summary>
    /// The second introduction begins 1 s after the first. At 3.5 s the core must still be paused,
    /// because the second is only 2.5 s old; at 4.5 s it must run again. An end of the first that
    /// lifted the pause would fail the earlier check.
    /// </summary>
    [Test]
    public void PlayWaitsForTheLastOfTwoIntroductions()
    {
        var core = new SceneObject("core").Add<VogECS_Core>();
        BattleObjectiveUI.Instance.Show([], 0);
        game.Step(1);
        BattleObjectiveUI.Instance.Show("Ring the bells", 30, "");
        Assert.That((BattleObjectiveUI.Instance.timeText.text, BattleObjectiveUI.Instance.image.owner.active),
            Is.EqualTo(("Time limit: 30 s", false)));
        game.Step(2.5f);
        Assert.That(core.isPause);
        game.Step(1);
        Assert.That(core.isPause, Is.False);
    }

    [TestCase(0.3f)]                                        // before a word is said
    [TestCase(0.9f)]                                        // in the middle of it
    [TestCase(1.5f)]
    public void WhoBeginsToSpeakWhileAnotherLeavesIsHeard(float seconds)
    {
        var (core, over) = (new SceneObject("core").Add<VogECS_Core>(), "");
        // The callback adds the first page to over, so that one string tells who has finished, in
        // which order and how often.
        void Say(params string[] pages) => NpcDialogUI.Instance.Show("", [.. pages.Select(page => mLocaleText.From(page, page))], () => over += pages[0], true);
        Say("Good evening", "Good night");
        game.Step(seconds);
        NpcDialogUI.Instance.OnPressBack();
        game.Step(0.1f);
        Say("Wait!");
        game.Step(1.2f);
        // The first speech has ended once, without reaching "Good night", and its end has neither
        // wiped the new words nor lifted the pause that the second speech still needs.
        Assert.That((NpcDialogUI.Instance.contentText.text, over, core.isPause), Is.EqualTo(("Wait!", "Good evening", true)));
        NpcDialogUI.Instance.OnPress();
        game.Step(0.5f);
        Assert.That((over, core.isPause), Is.EqualTo(("Good eveningWait!", false)));
    }

    [Test]
    public void WhatIsToldOfTheStoryStandsInThePlaceOfTheGoals()
    {
        BattleUI.Instance.Show(Stage(AdventureScene_Objective.Type.SceneEventTrigger));
        StoryLineUI.Instance.Tell(new() { speaker = mLocaleText.From("豆豆", "Dodo"), text = mLocaleText.From("聽！", "Listen!") });
        // The story line is up after 1 s and gone before 5 s; the goals are invisible in between
        // and come back in full.
        game.Step(1);
        Assert.That(BattleUI.Instance.goals.alpha, Is.Zero);
        game.Step(4);
        Assert.That(BattleUI.Instance.goals.alpha, Is.EqualTo(1));
    }

    [Test]
    public void AHintComesInTheNextGameOfTheStreetToo()
    {
        for (var games = 1; games <= 2; games++)
        {
            VogOverlayUI.Instance.RequestOverlay("TapRequireItemPresent", null);
            game.Step(0.5f);
            // A button left over from the first round would make Single throw, and one that lies
            // under something else would not be reachable.
            Assert.That(game.IsReachable(game.All("closeButton").Single()), Is.True, $"game {games}");
            game.Tap("closeButton");
            OverPlay.Close();
            game.Step(0.5f);
        }
    }

    [Test]
    public void APressTooManyAfterASpeechUsesNothingBelowIt()
    {
        var uses = 0;
        var item = new SceneObject("item", UIController.Instance.lowerContentLayer);
        // Stretched over its whole layer, so a tap that gets past the dialogue is sure to be
        // counted.
        item.rect!.Stretch();
        item.Add<Image>();
        item.Add<Button>().onClick.Add(() => uses++);
        NpcDialogUI.Instance.Show("", [mLocaleText.From("Bye", "Bye")], null, true);
        game.Step(1.5f);
        game.Drag(new(100, 300), new(250, 300));
        Assert.That(NpcDialogUI.Instance.isHiding, Is.False, "who looks around hears it to the end");
        // The first tap sends the dialogue away and the second meets it while it is leaving;
        // neither may reach the item. Half a second later the same tap does.
        for (var presses = 0; presses < 2; presses++) game.Tap(item);
        Assert.That((NpcDialogUI.Instance.isHiding, uses), Is.EqualTo((true, 0)));
        game.Step(0.5f);
        game.Tap(item);
        Assert.That(uses, Is.EqualTo(1));
    }

    /// <summary>A crate that answers taps, in the middle of the picture, and the finger that taps it.</summary>
    static cGestureTrace Crate(Action onTap)
    {
        // The eye stays at the default position and the crate stands 5 units along z, so a touch
        // in the middle of the screen meets it.
        var (eye, crate) = (new SceneObject("eye"), new SceneObject("crate") { position = new(0, 0, 5), layer = (int)Layer.Prop });
        eye.Add<Camera>();
        eye.Add<MainCamera>();
        eye.Add<TouchManager>();
        crate.Add<Collider>();
        crate.Add<TapReactor>().React += _ => onTap();
        // Handed back so that a test can set how long and in what manner it has touched, which is
        // what decides whether a touch counts as a tap.
        var finger = Pool.AddEntity("finger").AddComponent<cGestureTrace>();
        finger.isActive = true;
        return finger;
    }

    [TestCase(false, 1)]
    [TestCase(true, 0)]                                     // whoever looks around presses nothing
    public void ASlowPressCountsOnWhatItMeets(bool isDragged, int counts)
    {
        var taps = 0;
        var finger = Crate(() => taps++);
        (finger.touchTime, finger.frames, finger.isTouching, finger.isDragged) = (0.6f, 36, true, isDragged);
        Stage(AdventureScene_Objective.Type.No);
        Hud.Root!.ResetAndShowBattleUI();
        game.Step(0.1f);
        // Called directly instead of through game.Tap, so that the values set on the finger are
        // the ones judged. The handler has to be there by now, hence the step after the screens
        // open.
        TouchManager.Instance.OnTouchEnded!(new(Device.Current.size / 2, default, 0));
        Assert.That(taps, Is.EqualTo(counts));
    }

    [Test]
    public void ATapCountsOnceInTheSecondAdventureToo()
    {
        var taps = 0;
        Crate(() => taps++).touchTime = 0.1f;
        for (var adventure = 1; adventure <= 2; adventure++)
        {
            Stage(AdventureScene_Objective.Type.No);
            Hud.Root!.ResetAndShowBattleUI();
            game.Step(0.1f);
            TouchManager.Instance.OnTouchEnded!(new(Device.Current.size / 2, default, 0));
            // One tap per adventure makes 1 and then 2. A listener left from the first adventure
            // would count the second tap twice and give 3.
            Assert.That(taps, Is.EqualTo(adventure));
            UIController.Instance.owner.Destroy();
            // Lets the destruction go through before new screens are made.
            game.Step(0.1f);
            PutUpScreens();
        }
    }

    [Test]
    public void TheMarkOfATargetGoesWithIt()
    {
        var target = Pool.AddEntity("slime").AddComponent<cLockableObject>();
        LockOnMark.OrderALock(new("slime"), target);
        game.Step(0.2f);
        // Read once and looked at again at the end, which works because the list follows the
        // layer's children.
        var marks = GameUI.Instance.lockMarkLayer.children;
        Assert.That((marks.Count, target.MyMark.IsAlive()), Is.EqualTo((1, true)));
        LockOnMark.OrderALock(new("slime"), target);        // one that comes too late
        Pool.ReleaseEntity(target.Entity);
        // Takes a new entity from the pool straight after the release, so a mark that held on to
        // the old one could find a stranger in its place.
        Pool.AddEntity("next").AddComponent<cLockableObject>();
        game.Step(0.2f);
        Assert.That(marks, Is.Empty);
    }

    [Test]
    public void GoalsFadeInOneAfterTheOther()
    {
        var show = Content.Current["StartObjectiveFadeInUI"].Make<StartObjectiveFadeInUI>(game.canvas.owner);
        Assert.That(show.owner.active, Is.False);
        show.SetCollectTargetItem("Gone Fishing", "Bring them home",
            [new() { itemName = "goldfish", amount = 3 }, new() { itemName = "apple", amount = 1 }]);
        show.Perform();
        game.Step(1.5f);
        // After 1.5 s the first goal has begun to show and the second has not.
        Assert.That(show.dropTargetContainer.children.Select(cell => cell.Get<CanvasGroup>()!.alpha > 0),
            Is.EqualTo(new[] { true, false }));
        // Adds up to 4.4 s with the show still on; 0.3 s later, at 4.7 s, it has put itself away.
        game.Step(2.9f);
        Assert.That(show.owner.active);
        game.Step(0.3f);
        Assert.That(show.owner.active, Is.False);
    }

    [Test]
    public void AStageOfItsOwnEndsWithAKey()
    {
        PlayerStateRules.AnswerAll(server);
        ViewModel.Instance.OnStartAdventure(new() { key = "k" });
        ViewModel.startAdventureFromScene = "EmptyScene";
        Content.Current["SceneTransit"].Make(game.canvas.owner);
        var core = new SceneObject("core").Add<StandAloneCore>();
        PlayerActionRecord.ReportCompleteSceneEvent();      // of an earlier adventure
        core.ReportEndGame(true, 5);
        Device.Current.keyboard.Press(Key.E);               // told twice, it is one end
        game.Until(() => Scenes.active == "EmptyScene", "the way back");
        // Single allows one endGame request. In the pattern [^}]* cannot cross a closing brace, so
        // the list must hold the end status alone, and the event reported earlier would break the
        // match.
        Assert.That(server.asked.Single(line => line.Contains("endGame")),
            Does.Match("\"actions\":\\[\\{\"type\":\"EndGamePlayerStatus\"[^}]*\\}\\].*\"score\":0"));
    }
}
