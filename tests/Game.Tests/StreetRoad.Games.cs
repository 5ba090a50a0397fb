/*
 * Plays the street games through simulated throws, shots and taps. AGameIsWonByHand runs once for
 * each playground in stages.json whose kind is not "npc": it goes down into the street, then
 * repeats Play and a small step of game time until the game is won, over or 90 seconds old. Play
 * chooses one action by the kind, and the helpers look the scene up again on each turn, so no
 * target is carried from one turn to the next. The other tests use the same helpers for single
 * rules about points, harm, the clock and prizes. State lives in the running game and its
 * singletons, so GoDown has to come first.
 */
using System.Numerics;
using System.Text.Json.Nodes;

namespace Streetlore.Tests;

/// <summary>Every game in the street is won by what a player can do there: throws, shots and taps.</summary>
partial class StreetRoad
{
    /// <summary>
    /// Read once, when the class is first used, from the world folder beside the test binaries.
    /// ToDictionary throws on a name that occurs twice, which would stop the tests of the whole
    /// class and not just one case.
    /// </summary>
    static readonly Dictionary<string, string> Kinds = JsonNode.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "world",
        "stages.json")))!["playgrounds"]!.AsArray()
        .Where(game => (string)game!["kind"]! != "npc").ToDictionary(game => (string)game!["name"]!, game => (string)game!["kind"]!);

    /// <summary>
    /// NUnit asks for these names while it collects the cases, before a game runs, so a playground
    /// added to the file becomes a case by itself.
    /// </summary>
    static IEnumerable<string> ToWin => Kinds.Keys;

    static cAdventureHerePlayground Playground => cAdventureHerePlayground.Instance;
    static bool IsOver => GameFinishedUI.HasInstance && GameFinishedUI.Instance.isActive;
    /// <summary>
    /// While a playground exists its own flag decides, so an end screen after a loss does not count
    /// as won. Without a playground, the end screen is the sign of success.
    /// </summary>
    static bool IsWon => cAdventureHerePlayground.HasInstance ? Playground.completed : IsOver;

    /// <summary>
    /// Walks the tree from the roots, parents before children, and keeps the behaviours of active
    /// objects. The copied roots and the finished list let callers act on the scene while they go
    /// through the result.
    /// </summary>
    static IEnumerable<T> Scripts<T>() where T : Behaviour
    {
        static IEnumerable<SceneObject> Below(SceneObject thing) => thing.children.SelectMany(Below).Prepend(thing);
        return Host.Current.roots.ToArray().SelectMany(Below).Where(thing => thing.isActive)
            .SelectMany(thing => thing.behaviours.OfType<T>()).ToList();
    }

    /// <summary>
    /// Measured from the eye and not from the player's feet, because aiming and the flight times
    /// below start from there.
    /// </summary>
    static float Away(SceneObject thing)
        => Vector3.Distance(thing.worldPosition, AdventurePlayerCameraController.Instance.eye.worldPosition);
    /// <summary>
    /// MinBy gives null for an empty sequence, so the callers' patterns fail and the turn passes
    /// without an action.
    /// </summary>
    static SceneObject? Nearest(IEnumerable<SceneObject> things) => things.Where(thing => thing.isActive).MinBy(Away);

    /// <summary>Who wants to be woken up next. One lamp alone opens its eyes at the first knock and closes them again; of a choir, those doze whose turn it isn't.</summary>
    static cPropPart? NextSleeper() => Pool.GetAccessComponentList<cPropPart>()
        .Find(part => part.CurrentPartStatus.key is "asleep" or "blinks" or "nods" or "ready" or "reminds");

    /// <summary>What one does again and again, by the kind of game. A new kind needs a line here.</summary>
    void Play(string kind)
    {
        // One turn does one thing at most. When no target is ready nothing happens here, and the
        // step in AGameIsWonByHand lets the game go on until there is one.
        switch (kind)
        {
            case "prop":
                if (NextSleeper() is { } sleeper) ThrowAt(PlaceOf(sleeper));
                else if (Scripts<AH_PressureGaugeSystem>().FirstOrDefault() is { } boiler) KeepWarm(boiler);
                break;
            // Open crates are left out, else the nearest one would be hit again and again while
            // the others stay shut.
            case "props": if (Nearest(Scripts<SimpleProp>().Where(crate => crate.CurrentStatusKey != "open")
                .Select(crate => crate.owner)) is { } crate) ThrowAt(crate.Get<Collider>()!.bounds.middle); break;
            // Stars in other states are passed over; if none rises or hurries, the turn is just a
            // wait.
            case "score": if (Nearest(Scripts<SimpleProp>().Where(star => star.CurrentStatusKey is "rises" or "hurries")
                .Select(star => star.owner)) is { } star) TurnAndTouch(star); break;
            case "quiz": TapTheRightAnswer(); break;
            case "cup": if (Nearest(Scripts<CoffeeCup>().Select(cup => cup.itemDetect.owner)) is { } cup) ThrowAt(cup.worldPosition); break;
            case "ring": if (Nearest(Scripts<DreamCatcher>().Select(ring => ring.itemDetect.owner)) is { } ring) ThrowMoving(ring); break;
            case "planes": if (Nearest(Scripts<PaperAirplane>()
                .Select(plane => plane.collider.owner)) is { } plane) ShootMoving(plane); break;
            case "television": if (Nearest(Scripts<TelevisionTarget>()
                .Select(set => set.hitDetect.owner)) is { } set) Shoot(set.Get<Collider>()!.bounds.middle); break;
            case "target": if (Nearest(Scripts<SimpleShootTarget>()
                .Select(rock => rock.ReactorObject)) is { } spot) Shoot(spot.worldPosition); break;
            case "lacrosse": if (Nearest(Scripts<NuvLacrosseBall>().Select(bun => bun.owner)) is { } bun) ShootAtItsHighest(bun); break;
            // The rat is shot at 0.6 above its collider's origin, and a dead one is skipped
            // although its script may still be in the scene.
            case "keyMonster": if (Scripts<KeyMonster>()
                .FirstOrDefault(rat => !rat.dead) is { } rat) ShootMoving(rat.collisionDetection.owner, new(0, 0.6f, 0)); break;
            case "slimes": if (Nearest(Scripts<Slime>().Select(slime => slime.owner)) is { } slime) ShootMoving(slime); break;
            // These come from the entity pool and not from the scene tree, so Scripts is not used
            // and life is checked on the unit.
            case "slime": if (Nearest(Pool.GetAccessComponentList<cMonster>().Where(monster => monster.unit.IsAlive)
                .Select(monster => monster.core.mainBodyCollider.owner)) is { } guest) ThrowMoving(guest); break;
            case "shells": FollowTheFox(); break;
            case "fitness": Stretch(); break;
            case "gauge": TendTheBoiler(); break;
            // A kind from stages.json that has no case above fails on the first turn with its
            // name, instead of idling for 90 seconds.
            default: Assert.Fail($"Nobody has played a game of the kind \"{kind}\" by hand yet."); break;
        }
    }

    /// <summary>What rises may be behind one, or under a button.</summary>
    void TurnAndTouch(SceneObject thing)
    {
        // Turning has to come first: Touch works out its screen point from where the camera looks
        // at that moment.
        Aim(thing.worldPosition);
        Touch(thing);
    }

    void ThrowMoving(SceneObject thing)
    {
        // Two positions 0.1 s apart give the speed, hence the factor 10, and the distance divided
        // by 12.5 serves as the time of flight. Something that moved 0.2 in that time and is 25
        // away is aimed at 0.2 * 10 * 2 = 4 ahead.
        var before = thing.worldPosition;
        game.Step(0.1f);
        // The thing may have vanished during the step, and then the throw is dropped.
        if (thing.IsAlive()) ThrowAt(thing.worldPosition + (thing.worldPosition - before) * 10 * Away(thing) / 12.5f);
    }

    /// <summary>What is thrown up is easiest to hit when it stands still for a moment.</summary>
    void ShootAtItsHighest(SceneObject bun)
    {
        // Glance is both the time stepped and the divisor for the speed, so the two uses have to
        // stay equal.
        const float Gravity = 8, Glance = 0.05f;
        var before = bun.worldPosition;
        game.Step(Glance);
        if (!bun.IsAlive()) return;
        var speed = (bun.worldPosition - before) / Glance;
        // For a bun 10 away this gives 0.1 + 0.5 = 0.6 s, and the aim below is lowered by 8 * 0.36
        // / 2 = 1.44 for its fall.
        var time = 0.1f + Away(bun) / 20;
        // Outside this range of vertical speed no shot is fired, and the next turn measures anew.
        if (speed.Y is > -1 and < 4) Shoot(bun.worldPosition + speed * time - Vector3.UnitY * (Gravity * time * time / 2));
    }

    void TapTheRightAnswer()
    {
        var right = Scripts<SimplePropComponent_QuizSystem>().First()
            ._ahQuizAnswers.Find(answer => answer.Answer?.EndsWith("_right") == true);
        // An answer that is still fading or locked is left for a later turn. The pattern also
        // fails when no right answer was found.
        if (right?.canvasGroup is { alpha: 1, interactable: true }) game.Tap(right.owner);
    }

    void FollowTheFox()
    {
        // Handles whichever stage the game is in: the start button while it shows, the right ball
        // while a pick is awaited, and nothing during the swaps.
        var set = Scripts<SwipeAndGuessSet>().First();
        if (set.startButton.isActive) Touch(set.startButton);
        if (set.status == SwipeAndGuessSet.SysStatus.WaitForPick) Touch(set.realOne.owner);
    }

    void Stretch()
    {
        var stretch = Scripts<Pravinel_FitnessGameSystem>().First();
        if (stretch.StartGameButton.isActive) Touch(stretch.StartGameButton);
        // A point is ripe once its collider is on and its timer has fallen below 0.05. Touching
        // sooner is avoided, and at most one point is touched in a turn.
        if (stretch.PointController.points.FirstOrDefault(point => point.tapCollider.enabled && point.Timer < 0.05f) is { } now)
            Touch(now.tapCollider.owner);
    }

    /// <summary>Water and fire bring the needle up, the pump keeps it there.</summary>
    void TendTheBoiler()
    {
        var boiler = Scripts<AH_PressureGaugeSystem>().First();
        // Puts the tool in hand before the shot, so that each reactor is hit with the item named
        // for it.
        void Use(string item, AttributeShootReactor on)
        {
            TakeInHand(item);
            Shoot(on.owner.Get<Collider>()!.bounds.middle);
        }
        // The order of the checks matters. At pressure 0.4 the pump is used whatever the water; at
        // 0.2 water comes first if it is below 0.4, otherwise fire. Above 0.5 one waits.
        if (boiler._pressureLevel > 0.5f) return;
        if (boiler._pressureLevel > 0.35f) Use("cedar_slingshot", boiler._pumpReactors!);
        else if (boiler._waterLevel < 0.4f) Use("bamboo_squirter", boiler._watereReactors!);
        else Use("orange_torch", boiler._fireReactors!);
    }

    /// <summary>Where no tools are lent, a finger does.</summary>
    void KeepWarm(AH_PressureGaugeSystem boiler)
    {
        // Chooses as TendTheBoiler does but already rests from 0.45 on, and touches the reactor
        // instead of shooting at it.
        if (boiler._pressureLevel >= 0.45f) return;
        Touch((boiler._pressureLevel > 0.35f
            ? boiler._pumpReactors : boiler._waterLevel < 0.4f ? boiler._watereReactors : boiler._fireReactors)!.owner);
    }

    [TestCaseSource(nameof(ToWin))]
    public void AGameIsWonByHand(string playground)
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown(playground);
            // Seeded after the way down, so the draws during play repeat from run to run.
            Chance.source = new(4);
            // Game time, not the time of the wall clock, limits the attempt.
            var start = Host.Current.time;
            for (var turn = 0; !IsWon && !IsOver && Host.Current.time - start < 90; turn++)
            {
                NpcDialogUI.Here?.OnPress();                    // somebody may have a word on it
                Play(Kinds[playground]);
                if (turn == 4) Look($"hand-{playground}");
                // Stretching and the flying bun have short moments to catch, so they are looked at
                // more often; 0.25 s could jump over a point that is ripe at 0.05.
                game.Step(Kinds[playground] is "fitness" or "lacrosse" ? 0.03f : 0.25f);
            }
            Look($"hand-{playground}-end");
            // The message is built on failure alone, and the playground may be gone by then.
            Assert.That(IsWon, () => cAdventureHerePlayground.HasInstance
                ? $"{Playground.currentIdeaPoint} of {Playground.targetIdeaPoint} points, {Playground.targetTime} s left" : "not won");
            // The goal can be reached before the end screen is up, so the game must also be seen
            // to finish.
            game.Until(() => GameFinishedUI.HasInstance && GameFinishedUI.Instance.isActive, "the end of the game", 40);
        }
    }

    [Test]
    public void WhoCalmsTheHungryDownWinsPoints()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("hungry_below");
            // Kept to show that calming somebody leaves the number of points that can be had
            // unchanged.
            var parcels = Playground.possibleGetPoint;
            var slime = Pool.GetAccessComponentList<cMonster>()[0];
            // Stepping in the loop's head moves the clock after each shot, hit or miss, and the
            // first points end the loop.
            for (var start = Host.Current.time; Playground.currentIdeaPoint == 0 && Host.Current.time - start < 50; game.Step(0.25f))
                ShootMoving(slime.core.mainBodyCollider.owner);
            Look("street-hungry");
            Assert.That((Playground.currentIdeaPoint, Playground.possibleGetPoint), Is.EqualTo((3, parcels)));
        }
    }

    [Test]
    public void WhoIsAskedWhetherToLeaveIsNotHurtButTheClockRuns()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("hungry_below");
            // health is the living object, read again later, while time is a number copied now.
            var (health, time) = (cPlayer.Instance.unit.hurtAble, Playground.targetTime);
            var own = health.hp;
            // The contact is made by calling TriggerEnter, so no physics has to bring toe and pot
            // together.
            var (toe, pot) = (new SceneObject("toe", PlayerInAdventure.Instance.owner).Add<Collider>(), new SceneObject("pot").Add<DamagePlayerObject>());
            BattleUI.Instance.OnPressEndGame();
            game.Step(0.5f);
            pot.TriggerEnter(toe);
            game.Step(5);
            // The two steps make 5.5 s: the clock has lost them, the health has lost nothing.
            Assert.That((health.hp, Playground.targetTime), Is.EqualTo((own, time - 5.5f)).Within(0.5f));
            PopupUI.Instance.OnPressClose();
            // The same contact hurts once the question is closed, which shows that the first one
            // was harmless because of the question.
            pot.TriggerEnter(toe);
            game.Step(0.5f);
            Assert.That(health.hp, Is.LessThan(own));
        }
    }

    /// <summary>Nobody keeps the score, but whoever keeps it warm is thanked.</summary>
    [Test]
    public void ABoilerThatIsKeptWarmSaysThanks()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("keep_warm");
            Listen("Uncle Lung");
            Look("boiler-1");
            var (boiler, part) = (Scripts<AH_PressureGaugeSystem>().First(),
                Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "tea_boiler"));
            // Ends as soon as the boiler hums, or after 400 rounds, which a boiler that never
            // warms up would use up before the check for the tea fails.
            for (var i = 0; i < 400 && part.CurrentPartStatus.key != "hums"; i++)
            {
                KeepWarm(boiler);
                game.Step(0.1f);
            }
            Look("boiler-2");
            Listen("Uncle Lung");
            Assert.That(PlayerActionRecord.Actions.Any(action => action.pickUpItemName == "milk_tea"), "a milk tea");
        }
    }

    /// <summary>Also whoever comes to the end without a single hit, and whoever begins again.</summary>
    [Test]
    public void WhoeverComesToTheEndOfTheMorningClassHasWon()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("warm_up");
            Listen("Clemmie");
            var stretch = Scripts<Pravinel_FitnessGameSystem>().First();
            // The first class is answered with thanks, and the two repeats with another status.
            foreach (var round in new[] { "thanks", "again", "again" })
            {
                Touch(stretch.StartGameButton);
                // Relies on Touch having let time pass, so that the start is already noted when
                // the end is waited for. No point is touched in between.
                game.Until(() => !stretch._isGameStart, "the last exercise", 60);
                Listen("Clemmie");
                Assert.That(PartOfClass().CurrentPartStatus.key, Is.EqualTo(round));
            }
            // Counted over all three rounds, so a repeat must not bring a second bun.
            Assert.That(PlayerActionRecord.Actions.Count(action => action.pickUpItemName == "lotus_bun"), Is.EqualTo(1), "one prize a class");
        }

        static cPropPart PartOfClass() => Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "morning_exercise");
    }
}
