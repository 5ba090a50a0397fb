/*
 * Plays whole stages with simulated players of differing aim and quickness, to measure them, to
 * check that they can be won and to picture them. PlayLikeSomebody is the core: it enters a stage,
 * seeds the luck, and repeats one turn until the goal is reached, the player is lost or time is
 * up. WayThrough chooses that turn by stage, and OneThingMore chooses what may earn the bonus
 * after the win. The turns share game, hand and _run, so hand has to be set before a turn runs; it
 * is cleared again after the play.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>
/// How the stages are for people: hands that spread, eyes that are late, and no more food than one has by then.
/// <see cref="EveryStageIsMeasured"/> prints what came of it; run it by hand after a change to numbers or fights, each time with another STREETLORE_LUCK.
/// </summary>
partial class AdventureRoad
{
    /// <summary>
    /// These are templates. A play takes a copy through "with" and gives it Dice of its own, so no
    /// luck carries over from one test to the next.
    /// </summary>
    static readonly Hand Sure = new("sure", 0.5f, 0.15f), Middling = new("middling", 2.2f, 0.4f), Weak = new("weak", 4.5f, 0.7f);
    /// <summary>Somebody who has come by the first stories only, and looks at the screen for some seconds between two presses.</summary>
    static readonly Hand New = new("new", 4.5f, 0.7f, 2, 4);

    /// <summary>How a stage went until it was won.</summary>
    sealed class Run
    {
        /// <summary>
        /// health adds up what was lost and is not reduced by healing; lastHealth is just the value
        /// Notice compares with. Over several tries health, meals and lost go on adding up, while
        /// seconds, score and isWon are overwritten and tell of the last try.
        /// </summary>
        public float seconds, health, lastHealth;
        public int meals, lost, score;
        public bool isWon;
    }

    /// <summary>
    /// A field and not a local, because the turns and the pack callbacks read and write it while
    /// PlayLikeSomebody is running.
    /// </summary>
    Run _run = new();

    /// <summary>Once more of whatever one does there, and what of the bag one carries in the quick row.</summary>
    (string[] Row, Action Turn) WayThrough(string stage) => stage switch
    {
        "first_lantern" => ([], WakeALantern),
        "lantern_alley" => ([], () => Calm("pea_straw")),
        "runaway_bun" => ([], CatchABun),
        "gone_fishing" => ([], CatchAGoldfish),
        "tram_symphony" => ([], RingANote),
        "little_gold_carts" => ([], KnockGoldOff),
        "blue_and_orange" => ([], AnswerALamp),
        "neighbours_games" => ([], WinAMedal),
        "tidy_up" => ([], TidyUp),
        "dim_sum_watch" => ([], PutOutATiger),
        "no_gulls" => ([], DodgeShells),
        "duck_crossing" => ([], SendADuck),
        "record_dance" => ([], TakeAPresent),
        "double_scoop" => (["lotus_bun", "cedar_slingshot", "confetti_popper", "egg_tart", "milk_tea"], () => Calm("confetti_popper")),
        "firework_fox" or "good_night" => (["lotus_bun", "cedar_slingshot", "bubble_blaster", "egg_tart", "milk_tea"], () => Calm("bubble_blaster")),
        _ => (RowWith("cedar_slingshot"), () => Calm("cedar_slingshot")),
    };

    /// <summary>What a stage has on offer besides its goal, once more of it.</summary>
    Action OneThingMore(string stage) => stage switch
    {
        "first_lantern" => WatchTheNews,
        "missing_keys" or "double_scoop" or "firework_fox" or "good_night" => () => WorkOnce("fuse_box", "cedar_slingshot"),
        "little_gold_carts" => () => WorkOnce("crystal_rock", "cork_popper"),
        "tram_symphony" => AskForAnEncore,
        "dim_sum_watch" => GuardAnotherTrolley,
        "neighbours_games" => ThrowABasket,
        "blue_and_orange" => AnswerALamp,
        "record_dance" => TakeAPresent,
        "runaway_bun" => () => Calm("pea_straw"),
        "gone_fishing" => GuardTheLunch,
        "tidy_up" => AnswerARiddle,
        _ => WakeAnother,
    };

    /// <summary>
    /// The row differs in its middle slot alone. Stages for which WayThrough gives an empty row are
    /// not packed for at all.
    /// </summary>
    static string[] RowWith(string weapon) => ["lotus_bun", "bouncy_ball", weapon, "egg_tart", "milk_tea"];

    /// <summary>
    /// These have no case in WayThrough and would fall through to its slingshot fight, so they are
    /// not measured, and for their pictures time simply passes.
    /// </summary>
    static readonly string[] Visits = ["koala_builders", "seed_dreams"];

    /// <summary>
    /// Passes the name of the hand and not the hand itself, which keeps the test's name readable;
    /// the test finds the hand again by that name.
    /// </summary>
    static IEnumerable<TestCaseData> StagesAndHands => EveryStage.Stages.Except(Visits).SelectMany(stage => new[] { Sure, Middling, Weak, New }.Select(hand => new TestCaseData(stage, hand.Name)));

    [Explicit]
    [TestCaseSource(nameof(StagesAndHands))]
    public void EveryStageIsMeasured(string stage, string hand)
    {
        var run = PlayLikeSomebody(stage, new[] { Sure, Middling, Weak, New }.Single(one => one.Name == hand), SameLuckAttribute.Luck);
        var bonus = (int)Entry(stage)["bonus"]!["score"]!;
        var row = $"{stage,-18} {hand,-8} {run.seconds,5:0} s  {run.meals,2} meals  {run.health,4:0} health  {run.lost} lost  {run.score,6} / {bonus,-6}{(run.score >= bonus ? " bonus" : "")}{(run.isWon ? "" : "  NOT WON")}";
        TestContext.Progress.WriteLine(row);
        // Appends, so the runs with different luck gather in one table.
        if (Environment.GetEnvironmentVariable("STREETLORE_TABLE") is { } table) File.AppendAllText(table, row + "\n");
    }

    /// <summary>With what somebody has who has only just won the first stories. The toffee is used up after the first try, and some never take it along.</summary>
    [Test]
    public void TheFirstBigWorryIsCalmedAtTheSecondTryAtTheLatest([Values] bool hasToffee, [Range(1, 6)] int luck)
    {
        const string Toffee = "toffee_ball", Peas = "pea_straw";
        // The pack given here replaces the usual row, and it runs before every try, as each try
        // begins with a new game.
        IsWonByTheSecondTry(luck, luck => PlayLikeSomebody("night_market", New, luck, pack: async () =>
        {
            await ReportAWin("runaway_bun", goal: PlayerAction.ActionType.CompleteGetTargetItem);
            ViewModel.Instance.HandleAuthData(await ApiService.GetPlayer(), false, true);
            // lost is 0 at the first try of an evening, so the second try has to do without
            // toffee. Another evening starts with a new Run and may take it along again.
            if (hasToffee && _run.lost == 0) ViewModel.Instance.SetHotbar(1, 0, "item-" + Toffee, false);
        }, turn: () => Calm(SlotOf(Toffee) is null ? Peas : Toffee, cMonster.bigWorry)));
    }

    /// <summary>Also the later ones, by somebody who has got no quicker since.</summary>
    [Test]
    public void AStoryIsWonAtTheSecondTryAtTheLatest(
        [Values("lantern_alley", "gone_fishing", "kettle_temper", "tram_symphony", "missing_keys", "borrowed_umbrella", "blue_and_orange", "firework_fox", "good_night", "no_gulls")] string stage, [Values(1, 3)] int luck)
    {
        IsWonByTheSecondTry(luck, luck => PlayLikeSomebody(stage, New, luck));
    }

    /// <summary>One evening in fifty everything goes wrong. Two in a row are no bad luck.</summary>
    static void IsWonByTheSecondTry(int luck, Func<int, Run> play)
    {
        // Tries within an evening use the seeds luck, luck + 1 and luck + 2. With luck 6 that is 6
        // to 8, and the other evening has 106 to 108, so the two share no seed.
        const int AnotherEvening = 100;
        var run = play(luck);
        // PlayLikeSomebody allows three tries, but a win at the third comes with lost at 2 and
        // counts as a failed evening here.
        if (run is not { isWon: true, lost: < 2 }) run = play(luck + AnotherEvening);
        Assert.That(run is { isWon: true, lost: < 2 }, () => $"{run.lost} lost, the last after {run.seconds:0} s, with {run.meals} meals");
    }

    /// <summary>A plain win leaves the bonus to whoever looks around.</summary>
    [TestCase("first_lantern")]
    [TestCase("lantern_alley")]
    [TestCase("runaway_bun")]
    [TestCase("night_market")]
    [TestCase("gone_fishing")]
    [TestCase("tram_symphony")]
    [TestCase("missing_keys")]
    [TestCase("borrowed_umbrella")]
    [TestCase("little_gold_carts")]
    [TestCase("double_scoop")]
    [TestCase("blue_and_orange")]
    [TestCase("neighbours_games")]
    [TestCase("firework_fox")]
    [TestCase("good_night")]
    [TestCase("tidy_up")]
    [TestCase("dim_sum_watch")]
    [TestCase("no_gulls")]
    [TestCase("duck_crossing")]
    [TestCase("record_dance")]
    public void ABonusWantsOneThingMore(string stage)
    {
        // Hides the class's own Patience, which belongs to the fishing rod. This one is the game
        // time in seconds for collecting the bonus.
        const int Patience = 100, Tries = 3;                // some days everything flies into the hand, on others nothing
        var bonus = (int)Entry(stage)["bonus"]!["score"]!;
        var told = "";
        for (var luck = SameLuckAttribute.Luck; luck < SameLuckAttribute.Luck + Tries; luck++)
        {
            var withMore = 0;
            // The callback runs in the game just won, before it is disposed, and after run.score
            // was read. So run.score is the plain win, and withMore is what further turns made of
            // it; it stays 0 if the stage was not won.
            var run = PlayLikeSomebody(stage, Middling, luck, () =>
            {
                var start = game.host.time;
                while (cAdventureScene.Instance.score < bonus && game.host.time - start < Patience) OneThingMore(stage)();
                withMore = cAdventureScene.Instance.score;
            });
            // One try that shows both is enough. With a bonus at 1000, a win at 800 that grows to
            // 1100 passes; a win at 1050 does not, since the bonus came by itself.
            if (run.isWon && run.score < bonus && withMore >= bonus) return;
            told += $"{run.score}, then {withMore} of {bonus}; ";
        }
        Assert.Fail(told);
    }

    static IEnumerable<string> EveryStageOnce => EveryStage.Stages;

    /// <summary>
    /// Leaves pictures of how each stage begins, goes on and ends, for whoever judges how they look. STREETLORE_VIEW=1600x900
    /// takes them from a real window of that size, on whatever display there is.
    /// </summary>
    [Explicit]
    [TestCaseSource(nameof(EveryStageOnce))]
    public void EveryStageIsPictured(string stage)
    {
        const float MiddleAt = 14;
        using (game = View is null ? new Headless(450, 800) : new Headless(450, 800, new WindowDevice(WindowTitle)))
        {
            using var window = View is null ? null : OpenWindow();
            // Hides the inherited Look inside this test, so the calls below need not know whether
            // the picture comes from the headless game or from the window.
            void Look(string name)
            {
                if (window is null) base.Look(name);
                else LookAt(window, name);
            }
            var (row, turn) = Visits.Contains(stage) ? ([], () => game.Step(1)) : WayThrough(stage);
            Open(stage, () => { if (row.Length > 0) game.Run(() => Pack(stage, row)); });
            TipsUI.Here?.OnPressClose();
            game.Step(0.8f);
            for (var i = 0; i < 5 && FilmUI.HasInstance; i++)
            {
                Look($"{stage}-1-comes-in-{i}");
                game.Step(0.5f);
            }
            game.Until(() => !VogECS_Core.Instance.isPause, "play");
            game.Step(0.8f);
            Look($"{stage}-2-opening");
            (Chance.source, hand) = (new(SameLuckAttribute.Luck), Sure with { Dice = new(SameLuckAttribute.Luck) });
            // The time is checked between turns, so a long turn may run past the mark. Every turn
            // therefore has to let game time pass, or this loop would not end.
            for (var start = game.host.time; game.host.time - start < MiddleAt && !IsLost;) turn();
            Look($"{stage}-3-middle");
            hand = null;
            // Sets the goal as reached by force, so the ending is pictured however far the turns
            // have come.
            cAdventureObjective.Instance.objectiveCompleted = true;
            Hud.Root!.EndGame();
            game.Step(2.4f);
            Look($"{stage}-4-ending");
        }
    }

    /// <summary>
    /// Reads the file anew at every call. Single throws if the stage is missing or listed twice.
    /// </summary>
    static System.Text.Json.Nodes.JsonNode Entry(string stage)
        => System.Text.Json.Nodes.JsonNode.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "world", "stages.json")))!["stages"]!.AsArray().Single(one => (string)one!["name"]! == stage)!;

    const string WindowTitle = "Stages of Streetlore";
    /// <summary>
    /// "1600x900" becomes the two words "1600" and "900", handed on as they are to the program that
    /// sizes the window. Without the variable it is null and no window is opened.
    /// </summary>
    static readonly string[]? View = Environment.GetEnvironmentVariable("STREETLORE_VIEW")?.Split('x');

    /// <summary>It draws only when somebody looks.</summary>
    Window OpenWindow()
    {
        var window = new Window(game.canvas, 450, 800, WindowTitle);
        (_drawWindow, game.host.Draw) = (game.host.Draw, null);
        // Moves the window to the corner and gives it the wanted size, because LookAt photographs
        // the whole screen and not the window.
        Start("xdotool", "search", "--name", WindowTitle, "windowmove", "0", "0", "windowsize", View![0], View[1]);
        return window;
    }

    /// <summary>
    /// Holds the host's draw callback while drawing is switched off; OpenWindow takes it away and
    /// LookAt puts it back for a moment.
    /// </summary>
    Action? _drawWindow;

    void LookAt(Window window, string name)
    {
        game.host.Draw = _drawWindow;
        window.Run(4);
        game.host.Draw = null;
        if (Pictures is not null) Start("import", "-window", "root", Path.Combine(Pictures, name + ".png"));
    }

    /// <summary>
    /// Waits for the program to end, so the game does not move on before the window is sized or the
    /// picture is taken. The words are passed one by one without a shell, so a title with spaces
    /// stays one argument.
    /// </summary>
    static void Start(string program, params string[] words)
    {
        using var process = System.Diagnostics.Process.Start(program, words);
        process.WaitForExit();
    }

    /// <summary>Tries until the stage is won, three times at most.</summary>
    Run PlayLikeSomebody(string stage, Hand who, int seed, Action? afterwards = null, Func<Task>? pack = null, Action? turn = null)
    {
        // Has to come before the first pack, which may ask _run.lost which try this is.
        _run = new();
        while (!_run.isWon && _run.lost < 3)
            using (game = new Headless())
            {
                var (row, usualTurn) = WayThrough(stage);
                Begin(stage, () => { if (pack is not null || row.Length > 0) game.Run(pack ?? (() => Pack(stage, row))); });
                (Chance.source, hand) = (new(seed + _run.lost), who with { Dice = new(seed + _run.lost) });
                // Without this start value lastHealth would be 0 at the first Notice, and the
                // health lost during the first turn would go uncounted.
                _run.lastHealth = cPlayer.Instance.unit.hurtAble.hp;
                var start = game.host.time;
                while (!cAdventureObjective.Instance.objectiveCompleted && !IsLost && game.host.time - start < 400)
                {
                    game.Step(hand.Pause());
                    EatInTime();
                    (turn ?? usualTurn)();
                    Notice();
                    if (NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive) Read();
                    if (ChatLoadManager.Instance.UI.canvas.active) ChatLoadManager.Instance.Close();
                    // The cast comes before the division: at 37.2 s it gives 37 / 10 = 3, and the
                    // picture's name ends in 030. So there is at most one picture for each ten
                    // seconds.
                    if ((int)(game.host.time - start) / 10 is var tenth && tenth != _lastLook) Look($"{stage}-{who.Name}-{_lastLook = tenth:00}0");
                }
                _run.seconds = game.host.time - start;
                _run.isWon = cAdventureObjective.Instance.objectiveCompleted && !IsLost;
                _run.score = cAdventureScene.Instance.score;
                Look($"{stage}-{who.Name}-end");
                // Running out of the 400 seconds counts as lost, just like falling. The next try
                // then gets a seed one higher, or the same bad luck would come again.
                if (!_run.isWon) _run.lost++;
                else afterwards?.Invoke();
                hand = null;
            }
        return _run;
    }

    /// <summary>
    /// Starts at -1 so that the first ten seconds, which give 0, already count as new.
    /// </summary>
    int _lastLook = -1;

    void Read()
    {
        game.Step(2);
        NpcDialogUI.Instance.OnPress();
    }

    /// <summary>
    /// HasInstance is asked before Instance, so the question does not depend on the failure screen
    /// having been made.
    /// </summary>
    static bool IsLost => cPlayer.Instance.isDown || BattleFailUI.HasInstance && BattleFailUI.Instance.isActive;

    /// <summary>
    /// Adds up drops alone: from 100 to 70, up to 90 by a meal and down to 60 makes 30 + 30 = 60
    /// health lost.
    /// </summary>
    void Notice()
    {
        var now = cPlayer.Instance.unit.hurtAble.hp;
        if (now < _run.lastHealth) _run.health += _run.lastHealth - now;
        _run.lastHealth = now;
    }

    // ---- what one does, once

    /// <summary>Follows it with the eye, and lets go where it will be by what one has just seen of it.</summary>
    void Follow(Func<Vector3> place, bool isThrown)
    {
        Turn(place());
        var before = place();
        game.Step(0.1f);
        var seen = place();
        game.Step(hand!.Late);
        // The two looks are 0.1 s apart, so their difference times 10 is the speed per second. The
        // lead covers the late hand, 0.12 s, and the flight over the distance from the origin,
        // where throws are slower than shots. At 2 units a second, 10 units away and 0.4 s late, a
        // shot leads by 2 * (0.4 + 0.12 + 0.5) = 2.04, a throw by 2 * (0.4 + 0.12 + 0.8) = 2.64.
        var at = seen + (seen - before) * 10 * (hand.Late + 0.12f + seen.Length() / (isThrown ? 12.5f : 20));
        if (isThrown) ThrowAt(at);
        else Shoot(at);
    }

    void EatInTime()
    {
        // Takes the first of Meals, in their order, that is in the bag. With health at 40 or more,
        // or nothing to eat, the turn goes straight on.
        if (cPlayer.Instance.unit.hurtAble.hp >= 40 || Array.Find(Meals, meal => SlotOf(meal) is not null) is not { } meal) return;
        Choose(SlotOf(meal)!);
        WaitForTheHand(0);
        // The first tap, in Choose, takes the meal in hand; this second one on the same slot eats
        // it.
        game.Tap(Bar.GetCurrentSlot().owner);
        _run.meals++;
        game.Step(0.4f + hand!.Pause());
    }

    /// <summary>It has just thrown. Nothing gets ready any more for who has lost meanwhile.</summary>
    void WaitForTheHand(float longest) { for (var left = 200; left > 0 && cItemPicker.Instance.coolDown > longest && !IsLost; left--) game.Step(0.05f); }

    /// <summary>Shoots at whoever is nearest.</summary>
    void Calm(string weapon, cMonster? at = null)
    {
        if ((at ?? Pool.GetAccessComponentList<cMonster>().Where(monster => monster.unit.IsAlive).MinBy(monster => monster.unit.position.LengthSquared())) is not { } worry)
        {
            // Time has to pass even with nobody to shoot at, since the loops that call this end by
            // the game's clock.
            game.Step(0.5f);
            return;
        }
        Choose(SlotOf(weapon)!);
        WaitForTheHand(0.2f);
        // The worry may be gone while the eye follows it. The default position then stands in, so
        // Spot is not asked about a released monster.
        Follow(() => worry.Released || !worry.core.IsAlive() ? default : Spot(worry), false);
        game.Step(0.25f);
    }

    void Choose(BattleControlSlot slot)
    {
        // A tap on the slot already in hand would use the item instead of choosing it, as
        // EatInTime does on purpose.
        if (Bar.GetCurrentSlot() == slot) return;
        game.Tap(slot.owner);
        game.Step(0.4f);
    }

    void WakeALantern()
    {
        // One target a turn, in a fixed order: sleeping lanterns first, then the runaway story
        // until it is caught, and after that the market stall.
        var story = PartOf("runaway_story");
        if (Pool.GetAccessComponentList<cPropPart>().Find(IsAsleep) is { } lantern) Follow(() => PlaceOf(lantern), true);
        else if (story.CurrentPartStatus.key != "caught") Follow(() => PlaceOf(story), true);
        else TapOn(Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "market_stall").Present.partCollider!.owner);
    }

    void WakeAnother()
    {
        // The same lantern is thrown at or shot at, depending on what is in hand, because Follow
        // reckons with a different flight speed for each.
        if (Pool.GetAccessComponentList<cPropPart>().Find(IsAsleep) is { } lantern)
            Follow(() => PlaceOf(lantern), isThrown: Bar.GetCurrentSlot().item?.itemName == "bean_bag");
        game.Step(0.5f);
    }

    void WatchTheNews()
    {
        TapOn(PlaceOf(PartOf("street_television", "set")));
        game.Step(1);
        if (!OnAirNewsUI.HasInstance) return;               // the hand has missed
        game.Until(() => NewsTimeLineManager.Instance.count > 0, "the first page");
        OnAirNewsUI.Instance.OnPressClose();
        game.Step(2);
    }

    void AskForAnEncore()
    {
        if (PartOf("number_eight") is { CurrentPartStatus.key: "sings" } shy) TapOn(PlaceOf(shy));
        game.Step(0.5f);
    }

    void GuardAnotherTrolley()
    {
        if (PartOf("snack_trolley") is { CurrentPartStatus.key: "rests" } trolley) TapOn(trolley.Present.partCollider!.owner);
        PutOutATiger();
    }

    void GuardTheLunch()
    {
        var raid = Script<PropComponent_NpcAttackByMonster>();
        if (PartOf("captains_lunch", "captain").CurrentPartStatus.key == "eats") TapOn(raid.npcCollider.owner);
        if (NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive) Read();
        Choose(SlotOf("cedar_slingshot")!);
        if (raid.monsters is [var gull, ..]) Follow(() => gull.col?.owner.IsAlive() == true ? gull.col.bounds.middle : default, false);
        game.Step(0.5f);
    }

    /// <summary>The lamp shines for wrong answers, too.</summary>
    void AnswerARiddle()
    {
        var lamp = PartOf("riddle_lamp");
        if (lamp.CurrentPartStatus.key == "waits") TapOn(lamp.Present.partCollider!.owner);
        // The steps are separate ifs, and the status is read anew for each, so one call can go as
        // far as the lamp has come. A question counts as open once a quiz has a RightAnswer.
        if (lamp.CurrentPartStatus.key == "explains") lamp.monoComponents.OfType<QuizGameInfoController>().Single().EndPage();
        if (lamp.monoComponents.OfType<QuizGameController>().Select(quiz => quiz.RightAnswer).FirstOrDefault(right => right is not null) is { } board) TapOn(board._answerCollider!.owner);
        game.Step(0.5f);
    }

    /// <summary>
    /// "or" joins the two names within the pattern, so the status is checked for both kinds of
    /// lantern and not just for the second.
    /// </summary>
    static bool IsAsleep(cPropPart part) => part.Prop.propName is "lantern_post" or "lazy_lantern" && part.CurrentPartStatus.key != "awake";

    /// <summary>First the one that runs, then whatever breaks.</summary>
    void CatchABun()
    {
        Choose(SlotOf("bean_bag")!);
        var runner = PartOf("bun_on_legs", "bun");
        // Leaves out props that cannot break, are already broken or have no collider to aim at.
        // Distance is measured from the origin.
        var near = Pool.GetAccessComponentList<cProp>().Where(prop => prop is { maxHp: > 0, hp: > 0, present.colliderObject: not null }).MinBy(prop => prop.root!.worldPosition.Length());
        if (runner.CurrentPartStatus.key != "caught") Follow(() => PlaceOf(runner), true);
        else if (near is not null) Follow(() => near.present!.colliderObject.bounds.middle, true);
        else game.Step(0.5f);
    }

    void CatchAGoldfish()
    {
        // Gulls come first when health is low. The limit of 70 lies above the 40 at which
        // EatInTime eats, so the fight starts before a meal is due.
        if (cPlayer.Instance.unit.hurtAble.hp < Unwell && Pool.GetAccessComponentList<cMonster>().Exists(gull => gull.unit.IsAlive))
        {
            Calm("cedar_slingshot");
            return;
        }
        Choose(SlotOf("bean_bag")!);
        var fish = Pool.GetAccessComponentList<cPropPart>().Find(part => part.PartKey.StartsWith("fish") && part.CurrentPartStatus.key == "swims" && !part.progressingMonoLogic);
        if (fish is not null) Follow(() => PlaceOf(fish), true);
        else FishWithTheRod();
    }

    const float Patience = 10, Unwell = 70;

    /// <summary>Casts where fish swim, and then watches the float: whoever sees it dip goes on tapping.</summary>
    void FishWithTheRod()
    {
        Choose(SlotOf("fishing_rod")!);
        var pond = Script<Fishing_FishingSystem>();
        // Aims two units along the fish's own forward axis and not at the fish itself. First
        // throws if no fish can be attracted at that moment.
        Shoot(pond.fishes.First(fish => fish.canBeAttracted).owner.TransformPoint(new(0, 0, 2)));
        game.Step(1);
        const float Longest = 60;                           // play may rest while fish are near
        var start = game.host.time;
        // idle grows just while no fish is near and none bites, so about 34 empty steps of 0.3 s
        // use up the patience. Fish that stay near do not count, which is why the longest time is
        // needed as well.
        for (var idle = 0f; pond.hook is not null && idle < Patience && game.host.time - start < Longest && !IsLost;)
        {
            var bites = pond.targetFish is { status: "eatBait" or "onHook" };
            game.Step(bites ? hand!.Late : 0.3f);
            if (bites) TapOn(pond.fishTank);
            else if (pond.nearFishes.Count == 0) idle += 0.3f;
        }
    }

    /// <summary>One knows the beat, and waits for the note at its mark. Only the finger is a little early or late.</summary>
    void RingANote()
    {
        const float ShotSpeed = 20, AimSeconds = 0.15f;
        var song = Script<Orv_TrainLine_MusicGameController>();
        float Missing(MusicBlock block) => song.perfectHitAtDistance - block.GetMovedDistance();
        // Takes the note closest to its mark, but leaves out those with half a unit or less to go,
        // which would be past before a shot could arrive.
        var next = song.musicBlocks.Where(block => block.owner.isActive && Missing(block) > 0.5f).MinBy(Missing);
        if (next is null)
        {
            game.Step(0.1f);
            return;
        }
        var (before, missing) = (next.owner.worldPosition, Missing(next));
        game.Step(0.1f);
        var moved = missing - Missing(next);
        if (moved <= 0) return;                             // the last shot has just met it
        var way = (next.owner.worldPosition - before) / moved;
        // way is the change of position for each unit of distance moved, so adding it for the
        // distance still missing gives the point where the note will be at its mark.
        var mark = next.owner.worldPosition + way * Missing(next);
        var speed = moved * 10;
        AimShot(mark);
        // Waits for the note's arrival, less the flight of the shot and the time for aiming. With
        // 6 units missing at speed 3 and the mark 10 away, that is 2 - 0.5 - 0.15 = 1.35 s, to
        // which the hand's error is added, scaled by how late it is.
        game.Step(Missing(next) / speed - mark.Length() / ShotSpeed - AimSeconds + hand!.Error() / hand.Spread * hand.Late / 5);
        game.Tap(Bar.GetCurrentSlot().owner);
    }

    void KnockGoldOff()
    {
        // Picks the gold nearest to the middle by X alone, however far off it is, and passes over
        // pieces at half scale or less.
        var gold = game.All("Gold").Where(gold => gold.scale.X > 0.5f).MinBy(gold => MathF.Abs(gold.worldPosition.X));
        if (gold is not null) Follow(() => gold.IsAlive() ? gold.worldPosition + Vector3.UnitY * 0.65f : default, false);
        game.Step(0.3f);
    }

    void AnswerALamp()
    {
        // A colour above 0 means that the tower is lit. The torch has to match it, so it is chosen
        // before the aim is taken.
        if (Script<Brontel_Controller>().towerList.Find(tower => tower._currentActiveColor > 0) is { } lit)
        {
            Choose(SlotOf(lit._currentActiveColor == Brontel_Reaction.Blue ? "blue_torch" : "orange_torch")!);
            Follow(() => lit._collider!.bounds.middle, false);
        }
        game.Step(0.3f);
    }

    void WinAMedal()
    {
        game.Step(hand!.Late);
        var drone = Script<Prop_DroneGameController>();
        if (drone.miniGameUI.isActive) drone.OnEndButtonClicked();         // a finger beside Clemmie has sent it up
        // The number of medals left decides which game is on: 3 the basket, 2 the goal, 0 the
        // cheering, and what remains is the parcels.
        if (MedalsLeft == 3) ThrowABasket();
        else if (MedalsLeft == 2) KickAGoal();
        else if (MedalsLeft == 0) CheerForTheLast();
        else
        {
            Choose(SlotOf("parcel_net")!);
            var parcel = game.All("FallingParcel").Concat(game.All("FallingParcel(Clone)")).MinBy(parcel => parcel.worldPosition.Length());
            if (parcel is not null) Follow(() => parcel.IsAlive() ? parcel.worldPosition + Vector3.UnitY * 0.6f : default, false);
            game.Step(0.4f);
        }
    }

    static readonly (string Prop, string Tool)[] Chores = [("stubborn_rock", "cedar_slingshot"), ("shaggy_tree", "cedar_slingshot"), ("dizzy_bottles", "cedar_slingshot"), ("sooty_wok", "bamboo_squirter"), ("book_hotel", "cedar_slingshot")];

    void TidyUp()
    {
        // The chores are done in the order of the list, each until its prop has no hp left. When
        // all are done FirstOrDefault gives an empty pair whose Prop is null, and the pattern
        // turns that into a pause.
        if (Chores.FirstOrDefault(chore => Target(chore.Prop).CurrentHp > 0) is not { Prop: { } prop } chore)
        {
            game.Step(0.5f);
            return;
        }
        WorkOnce(prop, chore.Tool);
    }

    void WorkOnce(string prop, string tool)
    {
        Choose(SlotOf(tool)!);
        var target = Target(prop);
        // Prefers a weak point that is active and, if it is a bug, not yet dead. Without one the
        // first ordinary point is hit.
        var weak = target.DamagePoints.Find(point => point.IsWeakPoint && point.owner.isActive && (point is not ResourceDamagePoint_Bug bug || !bug.IsDead()));
        var spot = (weak ?? target.DamagePoints.First(point => !point.IsWeakPoint)).owner.Get<Collider>()!;
        Follow(() => spot.bounds.middle, false);
        game.Step(0.5f);
    }

    void PutOutATiger()
    {
        Aim(new(0, 0.4f, 8));
        game.Step(0.3f + hand!.Late);
        var trolley = Script<SnackTrolley>();
        // Adds no further tiger while the game has not begun, no enemy is there, or more than
        // three tigers already stand. The pause above has then already let time pass.
        if (!trolley.game.isStart || trolley.game.activeEnemies.Count == 0 || game.All("tiger(Clone)").Count() > 3) return;
        var button = trolley.buttons.FirstWithin<TD_UnitButton>()!.owner.rect!;
        game.Drag(button.OnScreen(0.5f, 0.5f), Pixel(Chance.Of(new Vector3[] { new(-0.6f, 1, 8.6f), new(0.8f, 1, 8.6f), new(-0.8f, 2, 11.6f) })));
    }

    /// <summary>Runs to the nearest gap between those that one has noticed.</summary>
    void DodgeShells()
    {
        const float Wide = 1.1f;
        var (lok, keys) = (Reaction<Prop_Tiv_Halloween_Stage7_MrDorvel>(), Device.Current.keyboard);
        if (lok.stage.playerHp > 0 && lok.playerHp <= 0)    // Lok buys another bag by himself
        {
            // A lost bag counts like a lost try, although the same game goes on. It therefore also
            // uses up one of the three tries and can fail a test that allows a single loss.
            _run.lost++;
            for (; lok.playerHp <= 0; game.Step(0.1f))
                if (NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive) Read();
        }
        var shots = ShotsNoticed(hand!.Late);
        var at = lok.player.worldPosition.X;
        // Weighs 17 places from -4 to 4, half a unit apart: fewest shots within 1.1 first, then
        // the shortest way. Standing at 0 with one shot at 0.5, the places from -0.5 to 1.5 are
        // threatened; -1 and 2 are free, and -1 is nearer.
        var wanted = Enumerable.Range(-8, 17).Select(x => x / 2f).OrderBy(x => shots.Count(shot => MathF.Abs(shot - x) < Wide)).ThenBy(x => MathF.Abs(x - at)).First();
        if (MathF.Abs(wanted - at) < 0.2f)
        {
            game.Step(0.1f);
            return;
        }
        var way = wanted < at ? Key.Left : Key.Right;
        keys.Hold(way, true);
        // The key is held for distance divided by speed, so it has to be let go right after this
        // step or the run would go past the gap.
        game.Step(MathF.Abs(wanted - at) / lok.stage.playerSpeed);
        keys.Hold(way, false);
    }

    void SendADuck()
    {
        var bell = Reaction<OstrelvanOldPeopleHighScoreCheck>().col.owner;
        game.Step(hand!.Late);
        // The bell can be tapped just while it is active; otherwise the turn does no more than aim
        // ahead and let time pass.
        if (bell.isActive) TapOn(bell);
        Aim(new(0, 0.8f, 8));
        game.Step(0.3f);
    }

    void TakeAPresent()
    {
        game.Step(hand!.Late);
        // MinBy gives null when nobody is there, and the turn is then just the pause before it.
        if (game.All("emeny(Clone)").MinBy(person => person.worldPosition.Length()) is { } near) TapOn(near);
    }
}
