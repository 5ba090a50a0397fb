/*
 * Plays the side games headlessly through simulated input and checks the state they leave behind.
 * Some tests hand Play a step to repeat until the stage is done; the others put a Headless of
 * their own into the shared `game` field, call Begin with a stage and drive it with keys, taps and
 * Step. `game` must be set before helpers such as ShotsNoticed are called, since they search it.
 * Reaction fetches the script behind a prop, so that its state can be read directly.
 */
using System.Numerics;

namespace Streetlore.Tests;

partial class AdventureRoad
{
    /// <summary>Where a point of the world is seen.</summary>
    static Vector2 Pixel(Vector3 at) => Camera.Main!.OnScreen(at) is var seen ? new(seen.X, seen.Y) : default;

    [Test]
    public void PaperTigersSaveTheBuns() => Play("dim_sum_watch", () =>
    {
        var trolley = Script<SnackTrolley>();
        Aim(new(0, 0.4f, 8));
        // Nothing is placed before the game has started and has enemies, nor while four or more
        // tigers are active; with three, one more is dragged out.
        if (!trolley.game.isStart || trolley.game.activeEnemies.Count == 0 || game.All("tiger(Clone)").Count(tiger => tiger.isActive) > 3) return;
        // The drag starts at the middle of the button and ends where one of three road points is
        // seen. Those points are projected through the camera, so Aim has to come first.
        var button = trolley.buttons.FirstWithin<TD_UnitButton>()!.owner.rect!;
        game.Drag(button.OnScreen(0.5f, 0.5f),
            Pixel(Chance.Of(new Vector3[] { new(-0.6f, 1, 8.6f), new(0.8f, 1, 8.6f), new(-0.8f, 2, 11.6f) })));
    }, 200, () => $"wave {Script<SnackTrolley>().game.currentWave}");

    [Test]
    public void ChipsAreKeptFromTheGulls()
    {
        using (game = new Headless())
        {
            Begin("no_gulls");
            Aim(new(0, 2.4f, 16));
            var (lok, keys) = (Reaction<Prop_Tiv_Halloween_Stage7_MrDorvel>(), Device.Current.keyboard);
            // At 0.1 seconds a round this gives up after about 90 seconds of game time.
            for (var i = 0; i < 900 && !cAdventureObjective.Instance.objectiveCompleted; i++)
            {
                var (at, shots) = (lok.player.worldPosition.X, ShotsNoticed(0.25f));
                // Candidates run from -4 to 4 in half steps, nearest first, and the first one more
                // than 1.1 from every landing wins. Standing at 0.3 with one shot landing at 0,
                // the places 0.5, 0, 1, -0.5 and -1 are too close, so 1.5 is chosen. If none is
                // free, FirstOrDefault yields 0, the middle.
                var wanted = Enumerable.Range(-8, 17).Select(x => x / 2f).OrderBy(x => MathF.Abs(x - at))
                    .FirstOrDefault(x => shots.TrueForAll(shot => MathF.Abs(shot - x) > 1.1f));
                // Both keys are set anew each round, so one no longer wanted is let go. Within 0.2
                // of the goal neither is held, which keeps him from trembling around it.
                keys.Hold(Key.Left, wanted < at - 0.2f);
                keys.Hold(Key.Right, wanted > at + 0.2f);
                game.Step(0.1f);
                if (i % 50 == 20) Look($"gulls-{i:000}");
            }
            Look("gulls-end");
            Assert.That((cAdventureObjective.Instance.objectiveCompleted, lok.Canvas.active), Is.EqualTo((true, false)),
                () => $"{lok.playerHp} left");
        }
    }

    /// <summary>Where the shots come down that one has noticed, with eyes so many seconds late. Pebbles are slower, and fly slantwise.</summary>
    List<float> ShotsNoticed(float late)
    {
        // Follows the shot's direction in a straight line down to height 0. A shot at X 1 and
        // height 2, heading (0.5, -1), lands at 1 + 0.5 * 2 = 2. One that isn't heading down is
        // taken to land where it is.
        static float Landing(SceneObject shot) => shot.forward is { Y: < 0 } way
            ? shot.worldPosition.X - way.X / way.Y * shot.worldPosition.Y : shot.worldPosition.X;
        // Being late is expressed as height: a shot is seen only after falling for that long from
        // its start. With 0.25 seconds, shells count below 5.2 - 0.8 = 4.4 and pebbles below 6.6 -
        // 0.45 = 6.15.
        IEnumerable<SceneObject> Noticed(string name, float from, float speed) => game.All(name)
            .Where(shot => shot.worldPosition.Y > 0 && shot.worldPosition.Y < from - speed * late);
        return [.. Noticed("DodgeShell", 5.2f, 3.2f).Concat(Noticed("DodgePebble", 6.6f, 1.8f)).Select(Landing)];
    }

    /// <summary>Somebody who only looks on keeps nothing, wherever they stand.</summary>
    [TestCase(null)]
    [TestCase(Key.Left)]
    [TestCase(Key.Right)]
    public void TheGullsWantSomebodyWhoRuns(Key? corner)
    {
        using (game = new Headless())
        {
            Begin("no_gulls");
            var lok = Reaction<Prop_Tiv_Halloween_Stage7_MrDorvel>();
            // Waiting for health above zero first makes the later check mean that it was lost, not
            // that the game had yet to begin.
            game.Until(() => lok.playerHp > 0, "the gulls");
            // The key stays down for the whole 46 seconds; with null nobody presses anything.
            if (corner is { } way) Device.Current.keyboard.Hold(way, true);
            game.Step(46);
            Assert.That((lok.playerHp > 0, cAdventureObjective.Instance.objectiveCompleted), Is.EqualTo((false, false)));
            foreach (var side in (float[])[-0.6f, 0.6f])
                Assert.That(Pixel(lok.player.worldPosition + Vector3.UnitX * side).X, Is.InRange(0, Device.Current.size.X), "all of him is seen");
            // The list must not be empty, or the comparison of depths would hold without a single
            // onlooker.
            Assert.That(TurnOnDeco.turnOnDecoList.Select(friend => friend.owner.worldPosition.Z), Is.Not.Empty.And.All.GreaterThan(lok.player.worldPosition.Z),
                "nobody who has come to watch hides him");
        }
    }

    [Test]
    public void WhoeverHasLostTheChipsRunsNoFurther()
    {
        using (game = new Headless())
        {
            Begin("no_gulls");
            var lok = Reaction<Prop_Tiv_Halloween_Stage7_MrDorvel>();
            game.Until(() => lok.playerHp > 0, "the gulls");
            lok.RightBtn(true);                             // and the finger is still on it
            game.Step(0.3f);
            // Takes all the health at once while the button is still pressed, so leftover movement
            // would show in the position compared below.
            lok.Hurt(lok.playerHp);
            game.Until(() => !lok.Canvas.active, "the end");
            var fallen = lok.player.worldPosition;
            game.Step(2);
            Assert.That(lok.player.worldPosition, Is.EqualTo(fallen));
        }
    }

    [Test]
    public void DucksCrossTheRoad()
    {
        // Kept outside the repeated step, so a duck once seen at home stays counted even if it
        // later leaves the scene.
        var home = new HashSet<OstrelAddForceOnColliderEnter>();
        int Home()
        {
            // Calling Home has an effect: it adds the ducks whose body is kinematic by now, then
            // returns the size of the set.
            var ducks = game.host.roots.SelectMany(thing => thing.behaviours.OfType<OstrelAddForceOnColliderEnter>());
            home.UnionWith(ducks.Where(duck => duck.rigi.kinematic));
            return home.Count;
        }

        Play("duck_crossing", () =>
        {
            Assert.That(BattleUI.Instance.combo.comboText.text, Is.Not.Empty);
            var before = Home();
            game.Step(0.2f);
            // The counter is read between two calls of Home, because a duck may arrive during the
            // step. With 2 home before and 3 after, both 2 and 3 are accepted. A missing entry
            // reads as 0 left, which makes 5 counted.
            var counted = 5 - cAdventureObjective.Instance.toTriggerSuccessEvent!.GetValueOrDefault("DucksHome");
            Assert.That(counted, Is.InRange(before, Home()), "each that gets there, and nothing else");
            var bell = Reaction<OstrelvanOldPeopleHighScoreCheck>().col.owner;
            if (bell.isActive) TapOn(bell);
            // TapOn has turned the view to the bell, so it is brought back to the road each time.
            Aim(new(0, 0.8f, 8));
        }, 160, () => $"{cAdventureScene.Instance.score}");
    }

    /// <summary>Whoever looks at the menu for a while comes back to what they left.</summary>
    [TestCase("no_gulls")]
    [TestCase("dim_sum_watch")]
    [TestCase("duck_crossing")]
    public void AGameWaitsWhileTheMenuIsOpen(string stage)
    {
        using (game = new Headless())
        {
            Begin(stage);
            List<SceneObject> Rivals() => stage switch
            {
                "no_gulls" => [.. Reaction<Prop_Tiv_Halloween_Stage7_MrDorvel>().emenyContent.children],
                "dim_sum_watch" => Script<SnackTrolley>().game.activeEnemies,
                _ => [.. game.All("tram").Where(tram => tram.isActive)],
            };
            // Positions are compared as text with two decimals, so drifts too small to change the
            // rounding don't count as movement.
            string Look() => string.Join(' ', Rivals().Select(rival => $"{rival.worldPosition:f2}"));
            game.Until(() => Rivals().Count > 2, "the game");
            BattleUI.Instance.OnPressMenu();
            ReadTip();
            // Taken only once the menu is open and the tip is read, so movement before that isn't
            // held against the pause.
            var before = Look();
            game.Step(20);
            Assert.That(Look(), Is.EqualTo(before));
            BattleMenuUI.Instance.Hide(0.3f);
            game.Step(1);
            Assert.That(Look(), Is.Not.EqualTo(before), "it goes on");
        }
    }

    [Test]
    public void PresentsAreGiven() => Play("record_dance", () =>
    {
        var labels = Script<Prop_Varlocast_SpawnController>()
            .emenyContent.children.Select(person => person.Get<Prop_Varlocast_People>()!.text!.text).ToList();
        Assert.That(labels, Has.Count.GreaterThan(9).And.Unique.And.None.Empty, "everybody has brought something else, and there is enough to win");
        if (game.All("emeny(Clone)").Where(person => person.isActive).MinBy(person => person.worldPosition.Length()) is { } near)
        {
            Assert.That(near.worldPosition.Length(), Is.GreaterThan(2), "nobody strolls into the player's face");
            // Which of the two is tapped follows from the score: at 200 it is the person, at 250
            // the sign.
            TapOn(cAdventureScene.Instance.score % 100 == 0 ? near : near.Get<Prop_Varlocast_People>()!.canvas!);      // now the person, now their sign
        }
    }, 60, () => $"{cAdventureScene.Instance.score}");

    [Test]
    public void PresentsThatAreTakenQuicklyCountAllTheSame()
    {
        using (game = new Headless())
        {
            Begin("record_dance");
            var people = game.All("emeny(Clone)").OrderBy(person => person.worldPosition.Length()).ToList();
            foreach (var person in people.Take(3))
            {
                // TapOn would let 0.3 seconds pass after each tap; aiming and tapping directly
                // leaves out that wait, so the three are taken in quick succession.
                Aim(person.Get<Collider>()!.bounds.middle);
                game.Tap(Device.Current.size / 2);
            }
            game.Step(0.3f);
            // Counts over everybody, so a fourth person vanishing would fail as well as a tap that
            // was missed.
            Assert.That((people.Count(person => !person.active), cAdventureObjective.Instance.toTriggerSuccessEvent!["PresentGiven"]), Is.EqualTo((3, 6)));
        }
    }

    [TestCase("2030-01-01", false)]
    [TestCase("2020-01-01", true)]
    public void TheSingerKnowsHowTheVoteWent(string end, bool isOver)
    {
        using (game = new Headless())
        {
            Begin("record_dance");
            var vote = ViewModel.Instance.gameConfigs!.varlo!.settings;
            vote.expiryDate = end;
            Script<Prop_Varlocast_SpawnController>().emenyContent.SetActive(false);     // nobody strolls in front of the singer
            TapOn(Pool.GetAccessComponentList<cPropPart>().First(part => part.PartKey == "singer").Present.partCollider!.owner);
            game.Step(0.5f);
            Look("vote-" + isOver);
            // HasInstance is asked first, so Instance isn't touched when no popup has been made.
            Assert.That(PopupUI.HasInstance && PopupUI.Instance.isActive, Is.EqualTo(isOver));
        }
    }

    /// <summary>
    /// Searches below the present object of each part; OfType drops the parts without a T, and
    /// First throws if none has one.
    /// </summary>
    T Reaction<T>() where T : PropMessageReactor
        => Pool.GetAccessComponentList<cPropPart>().Select(part => part.Present.owner.FirstWithin<T>()).OfType<T>().First();
}
