/*
 * Plays small optional moments of the stages in a headless game and checks what props, creatures
 * and scores do in answer. Most tests put a new Headless into the shared game field, enter a stage
 * through Begin, and send away whatever could disturb the scene. They then act by tapping,
 * throwing or shooting, let time pass with game.Step or game.Until, and read a status, an object
 * or a number. The helpers that act work on that same field, so it has to be set before they are
 * called. Game time moves only as a test lets it, so a status is read after a step and not
 * straight after the act.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>What players tell their friends about: small things that nobody has to do.</summary>
partial class AdventureRoad
{
    /// <summary>
    /// Takes the first part in the pool whose prop has this name. First throws when there is none,
    /// so a stage that lacks the prop fails here and not at a later null. For a prop with several
    /// parts, use a search that also looks at PartKey.
    /// </summary>
    static cPropPart PartOf(string thing) => Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == thing);

    /// <summary>A finger on what one looks at.</summary>
    void TapOn(Vector3 place)
    {
        // The tap goes to the middle of the screen, so the eye has to be turned to the place
        // first. The short step afterwards lets the tap be handled, which is why callers can check
        // a status right after this returns.
        Aim(place);
        game.Tap(Device.Current.size / 2);
        game.Step(0.1f);
    }

    /// <summary>
    /// The copy made by ToArray keeps the loop on a fixed list while the creatures are being
    /// switched off. They are not beaten, so nothing that depends on a victory is set off by this.
    /// </summary>
    static void SendCreaturesAway() { foreach (var monster in Pool.GetAccessComponentList<cMonster>()
        .ToArray()) monster.unit.root!.SetActive(false); }

    /// <summary>
    /// Empties what is still to be done and then adds the flag that asks for the check. The order
    /// matters: the check has to find empty lists. The list of events may be missing in a stage,
    /// hence the question mark.
    /// </summary>
    static void FinishTheGoal()
    {
        cAdventureObjective.Instance.toKillMonster.Clear();
        cAdventureObjective.Instance.toTriggerSuccessEvent?.Clear();
        cAdventureObjective.Instance.toCollectTargetItem.Clear();
        Pool.AddEntity("all done").AddComponent<flagCheckObjectiveComplete>();
    }

    [Test]
    public void SomebodySaysGoodNight()
    {
        using (game = new Headless())
        {
            Begin("good_night");
            SendCreaturesAway();
            foreach (var friend in TurnOnDeco.turnOnDecoList) friend.owner.SetActive(true);
            var lamp = PartOf("old_glow");
            TapOn(PlaceOf(lamp));
            // The same tap means two things. Before the goal is reached the lamp only hiccups;
            // once it listens, the tap further down sends it to sleep. This check shows that the
            // good night cannot be had early.
            Assert.That(lamp.CurrentPartStatus.key, Is.EqualTo("hiccups"), "there is work to do first");
            FinishTheGoal();
            game.Until(() => lamp.CurrentPartStatus.key == "listens", "the bubble");
            Aim(PlaceOf(lamp));
            game.Step(0.5f);
            Look("night-1-bubble");
            TapOn(PlaceOf(lamp));
            Assert.That(lamp.CurrentPartStatus.key, Is.EqualTo("sleeps"));
            // Watches for at most seven steps of 1.9 seconds, about 13 seconds, and stops as soon
            // as the ending is being told. The names run from 2 to 8 and leave 9 for the story. If
            // the telling has not begun by then, the wait below gives it 30 more.
            for (var i = 2; i < 9 && !StageEnding.isTelling; i++)
            {
                game.Step(1.9f);
                Look($"night-{i}");
            }
            game.Until(() => StageEnding.isTelling, "the end of the story", 30);
            game.Step(1);
            Look("night-9-story");
            game.Until(() => NewBattleResultUI.HasInstance, "the results");
        }
    }

    /// <summary>Her story goes on from visit to visit, and the gong calls her by her name.</summary>
    [Test]
    public void GrannyHoTellsHowSheMetHerHusband()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley");
            SendCreaturesAway();
            var (gong, keeper) = (PartOf("supper_gong"), PartOf("market_stall"));
            // One hit need not be enough to ring the gong, so it is thrown at until it no longer
            // hangs. Twelve throws are the limit; if they do not suffice, the wait for the soup
            // below is what fails.
            for (var i = 0; i < 12 && gong.CurrentPartStatus.key == "hangs"; i++) ThrowAt(PlaceOf(gong));
            game.Until(() => keeper.CurrentPartStatus.key == "idle_serves", "Granny Ho with the soup");
            Aim(PlaceOf(keeper));
            game.Step(0.6f);
            Look("ho-1-serves");
            game.Until(() => keeper.CurrentPartStatus.key == "idle", "her hands free");
            // There are four chapters and five visits, so the remainder brings the first one back:
            // the visits expect chapter0, chapter1, chapter2, chapter3 and then chapter0 again.
            for (var chapter = 0; chapter < 5; chapter++)
            {
                // From idle the first tap brings the present, and only when that has been heard
                // out does she have time. Later rounds are put straight into has_time at the end
                // of the loop, so they skip this unless she has become idle again.
                if (keeper.CurrentPartStatus.key == "idle")
                {
                    TapOn(PlaceOf(keeper));
                    HearOut("ho-2-present");
                    game.Until(() => keeper.CurrentPartStatus.key == "has_time", "some time for a story");
                }
                TapOn(PlaceOf(keeper));
                game.Until(() => keeper.CurrentPartStatus.key == $"chapter{chapter % 4}", $"chapter {chapter}");
                HearOut($"ho-3-chapter{chapter}");
                game.Until(() => keeper.CurrentPartStatus.key == "chat", "the end of the chapter");
                keeper.Ask("has_time");                     // as on the next visit
                // The request needs a moment to take hold, since the next round begins by reading
                // her status.
                game.Step(0.2f);
            }
        }
    }

    /// <summary>Once all is done a stage shows something more, and then one goes on playing.</summary>
    [TestCase("first_lantern", "neighbour2")]
    [TestCase("kettle_temper", "house.kettle")]
    [TestCase("tram_symphony", "number_eight: sings")]
    [TestCase("runaway_bun", "two_steamers: joined")]
    [TestCase("blue_and_orange", "colour_tower: after_you")]
    public void AStageShowsThatAllIsWell(string stage, string shown)
    {
        using (game = new Headless())
        {
            Begin(stage);
            SendCreaturesAway();
            // Reads the two forms of the test cases. "number_eight: sings" splits into a thing and
            // a status, and that part's status is compared. "house.kettle" holds no colon, so its
            // last piece, "kettle", is looked for among the active objects; "neighbour2" is taken
            // whole.
            bool IsShown() => shown.Split(": ") is [var thing, var status] ? PartOf(thing)
                .CurrentPartStatus.key == status : game.All(shown.Split('.')[^1]).Any(one => one.isActive);
            // It must not be there yet, or finding it later would not show that finishing the goal
            // brought it.
            Assert.That(IsShown(), Is.False);
            FinishTheGoal();
            game.Step(1.6f);
            Look($"well-{stage}-1");
            game.Until(IsShown, shown);
            // Being shown is only half of it: touch has to be enabled again and the main camera
            // has to be back, or the player would be stuck watching.
            game.Until(() => TouchManager.Instance.enabled && MainCamera.HasInstance && MainCamera.Instance.owner.isActive, "play");
            game.Step(2);
            Look($"well-{stage}-2");
        }
    }

    /// <summary>Things that answer in a way of their own.</summary>
    [TestCase("runaway_bun", "two_steamers", "tea_tin", "lies")]
    [TestCase("runaway_bun", "two_steamers", "bean_bag", "giggles")]
    [TestCase("little_gold_carts", "singing_crystals", "", "first: sings, second: sings, third: sings, fourth: sings")]
    [TestCase("little_gold_carts", "last_tram_stop", "", "timetable: read")]
    [TestCase("lantern_alley", "noodle_cart", "", "pot: treats")]
    [TestCase("neighbours_games", "slow_club", "", "runs")]
    [TestCase("koala_builders", "koala_perch", "bean_bag", "koala: wakes")]
    [TestCase("koala_builders", "koala_perch", "", "koala: snores")]
    [TestCase("seed_dreams", "coach_lightning", "", "hides")]
    public void AThingAnswers(string stage, string thing, string thrown, string answers)
    {
        using (game = new Headless())
        {
            // The bag is packed inside Begin because it has to be full before the stage is
            // entered. A case that throws nothing gets an egg tart in the third place, so Pack is
            // never handed a nameless thing.
            Begin(stage, () => game.Run(() => Pack(stage, "lotus_bun", "bean_bag", thrown == "" ? "egg_tart" : thrown)));
            SendCreaturesAway();
            var parts = Pool.GetAccessComponentList<cPropPart>().Where(part => part.Prop.propName == thing).ToList();
            var seen = new HashSet<string>();
            var wanted = answers.Split(", ").ToHashSet();
            // Asking also takes notes: each call adds the present status of all the parts to seen,
            // both bare ("lies") and with its part ("timetable: read"). Answers may therefore come
            // one after another. The four crystals need not sing at the same moment, but a status
            // that comes and goes between two calls is missed.
            bool HasAnswered()
            {
                foreach (var part in parts)
                    seen.UnionWith([$"{part.CurrentPartStatus.key}", $"{part.PartKey}: {part.CurrentPartStatus.key}"]);
                return wanted.IsSubsetOf(seen);
            }
            // What was packed may still not lie in a slot, and TakeInHand needs it there. Two are
            // given in that case, and half a second passes so that they arrive before the hand
            // reaches for them.
            if (thrown != "" && SlotOf(thrown) is null)
            {
                flagTakeAttractObject.Give(thrown, 2);      // found in one of the crates
                game.Step(0.5f);
            }
            if (thrown != "") TakeInHand(thrown);
            // Picks the part that the first answer names: "koala: wakes" leads to the part koala,
            // and the crystals' list leads to the one called first. A bare answer such as "hides"
            // names no part, so the first of the list is taken.
            var first = parts.Find(part => answers.StartsWith(part.PartKey + ":")) ?? parts[0];
            for (var i = 0; i < 6 && !HasAnswered(); i++)
            {
                if (thrown == "") TapOn(PlaceOf(first));
                else ThrowAt(PlaceOf(first));
                // Looks every 0.05 seconds for up to 1.5 seconds after each try, because
                // HasAnswered only knows what it has seen with its own calls. One long step could
                // pass over a short answer.
                for (var left = 30; left > 0 && !HasAnswered(); left--) game.Step(0.05f);
                if (i == 0) Look($"{thing}-answers");
            }
            Assert.That(seen, Is.SupersetOf(wanted));
        }
    }

    /// <summary>
    /// Taps a runner in the middle of her round and follows her until she runs again. The wave has
    /// to begin with the tap, and her place must stay the same for as long as it lasts.
    /// </summary>
    [Test]
    public void ARunnerIsCheeredOnWhileSheRuns()
    {
        using (game = new Headless())
        {
            Begin("neighbours_games");
            var runner = PartOf("slow_club");
            game.Until(() => runner.CurrentPartStatus.key == "runs", "a runner");
            TapOn(PlaceOf(runner));
            Assert.That(runner.CurrentPartStatus.key, Is.EqualTo("waves"));
            game.Step(0.1f);
            var (place, waved) = (runner.Present.owner.worldPosition, runner.Present.owner.worldPosition);
            // The status is read before the place, so once she runs again her new position is no
            // longer taken down. What waved holds at the end is the last place seen while she was
            // not running. Any dialogue that opens is pressed on at each look, as it might
            // otherwise hold her up.
            game.Until(() =>
            {
                NpcDialogUI.Here?.OnPress();
                if (runner.CurrentPartStatus.key == "runs") return true;
                waved = runner.Present.owner.worldPosition;
                return false;
            }, "her next round");
            Assert.That(waved, Is.EqualTo(place), "she stands still to wave");
        }
    }

    /// <summary>
    /// Finds a creature by its monsterName, which need not be the name of the stage. First throws
    /// if it is not there. With several of one name it gives whichever the pool lists first.
    /// </summary>
    static cMonster Creature(string name) => Pool.GetAccessComponentList<cMonster>().First(monster => monster.monsterName == name);

    /// <summary>What a big worry shows once it is half calmed, or wholly.</summary>
    [TestCase("night_market", "night_market_king", 0.45f, "fallen")]
    [TestCase("double_scoop", "double_scoop", 0, "third")]
    public void AWorryShowsHowItFeels(string stage, string name, float health, string shown)
    {
        using (game = new Headless())
        {
            Begin(stage);
            var worry = Creature(name);
            foreach (var other in Pool.GetAccessComponentList<cMonster>().Where(other => other != worry).ToArray())
                other.unit.root!.SetActive(false);
            // Asks only whether an object of this name exists, active or not. It has to be absent
            // at the start and come into being through the change of health.
            bool IsShown() => game.All(shown).Any();
            Assert.That(IsShown(), Is.False);
            // Health is set directly, so no strike is involved, and the cast drops the fraction:
            // with a maximum of 101, a share of 0.45 gives 45. A share of 0 is the case of a worry
            // that is wholly calmed.
            worry.unit.hurtAble.hp = (int)(worry.unit.hurtAble.maxHp * health);
            game.Until(IsShown, shown);
            for (var i = 0; i < 5; i++)
            {
                Aim(worry.unit.position + Vector3.UnitY * 1.3f);
                game.Step(0.3f);
                Look($"worry-{name}-{i}");
            }
        }
    }

    /// <summary>
    /// Waits up to 60 for the creature to reach the given breath, then hits it while it lasts.
    /// Active weak points come first; without any, one shot goes to the body. It does not check
    /// whether the strike was forgotten, as that is left to the caller, which may call again for
    /// the next breath.
    /// </summary>
    void SpoilTheNext(cMonster worry, string breath)
    {
        var health = cPlayer.Instance.unit.hurtAble;
        game.Until(() =>
        {
            health.hp = health.maxHp;                       // who waits here takes what the other strikes give
            return worry.monsterMind.currentStatus?.key == breath;
        }, "a deep breath", 60);
        game.Step(0.1f);
        Aim(worry.unit.position + Vector3.UnitY);
        var spots = game.All("WeakPoint00").Concat(game.All("WeakPoint01")).Where(one => one.isActive).ToList();
        if (spots.Count == 0) ShootMoving(worry.core.mainBodyCollider.owner);
        // Each spot gets up to four shots and is left alone as soon as it goes out. The list was
        // made beforehand, so a spot that lights up during the shooting is not aimed at.
        foreach (var spot in spots)
            for (var i = 0; i < 4 && spot.isActive; i++)
            {
                ShootMoving(spot, default);
                game.Step(0.3f);
            }
        game.Step(0.1f);
    }

    /// <summary>Who is hit at the right spot, or at the right moment, forgets what it was about to do.</summary>
    [TestCase("good_night", "general_bamboozle", "left_breath", "left_back", "cedar_slingshot")]
    [TestCase("night_market", "night_market_king", "HungryRoar_breath", "HungryRoar_back", "pea_straw")]
    [TestCase("runaway_bun", "moss_sprite", "come_breath", "come_back", "pea_straw")]
    public void AStrikeIsForgotten(string stage, string name, string breath, string back, string weapon)
    {
        using (game = new Headless())
        {
            Begin(stage, () => game.Run(() => Pack(stage, "egg_tart", "cedar_slingshot", "pea_straw")));
            var worry = Creature(name);
            TakeInHand(weapon);
            const int Tries = 12;                           // one may be a moment late
            // Every round waits for a new breath, so a try that came too late costs only time. The
            // loop stops once the creature is in its back status; a creature without a status
            // counts as not there yet.
            for (var i = 0; i < Tries && worry.monsterMind.currentStatus?.key != back; i++) SpoilTheNext(worry, breath);
            Look($"strike-{name}");
            Assert.That(worry.monsterMind.currentStatus?.key, Is.EqualTo(back));
        }
    }

    /// <summary>Who hits the spout often enough as the kettle breathes in has earned the bonus; a plain win leaves it there.</summary>
    [Test]
    public void AKettleForgetsWhatItWasAboutToSay()
    {
        const int Comfort = 500;
        using (game = new Headless())
        {
            Begin("kettle_temper", () => game.Run(() => Pack("kettle_temper", "egg_tart", "cedar_slingshot")));
            // The bonus score is read from the stage's own entry, so the test follows when that
            // number is changed there.
            var (kettle, own, bonus) = (Creature("sir_whistlepot"), cPlayer.Instance.unit.hurtAble, (int)Entry("kettle_temper")["bonus"]!["score"]!);
            TakeInHand("cedar_slingshot");
            var (start, time) = (game.host.time, cAdventureObjective.Instance.remainTime);
            // Shoots until score and Comfort together reach the bonus: were the bonus 800, a score
            // of 300 would do. Both healths and the remaining time are put back each round, so
            // that neither a defeat, a win nor the clock ends the stage first. After 900 of the
            // game's own time it gives up.
            while (cAdventureScene.Instance.score + Comfort < bonus && game.host.time - start < 900)
            {
                (own.hp, kettle.unit.hurtAble.hp) = (own.maxHp, kettle.unit.hurtAble.maxHp);
                cAdventureObjective.Instance.remainTime = time;             // the great shot is one of four, and may keep one waiting
                ShootMoving(kettle.core.monsterDamgeArea[0].owner);
                game.Step(0.3f);
            }
            Look("kettle-forgets");
            // Holds two things at once. The bonus must be larger than Comfort, so that Comfort by
            // itself does not earn it, and no larger than Comfort plus the score that was shot.
            Assert.That(bonus, Is.InRange(Comfort + 1, Comfort + cAdventureScene.Instance.score));
        }
    }

    /// <summary>First the flash, then the splash; whatever stands in between keeps one dry.</summary>
    [TestCase(true)]
    [TestCase(false)]
    public void ThunderComesAfterTheFlash(bool hasShelter)
    {
        using (game = new Headless())
        {
            Begin("borrowed_umbrella");
            var ghost = Creature("drizzle");
            foreach (var other in Pool.GetAccessComponentList<cMonster>().Where(other => other != ghost).ToArray())
                other.unit.root!.SetActive(false);
            // This steers as well as asks. Whenever the ghost is in its fight status its next
            // skill is set to Thunder, so the waits below have to keep calling it; otherwise the
            // ghost could choose something else.
            bool IsThundering()
            {
                if (ghost.monsterMind.currentStatus?.key == "fight") ghost.monsterMind.currentAttackSkillKey = "Thunder";
                return game.All("stormCloud").Any();
            }
            game.Until(() => ghost.monsterMind.currentStatus?.key == "fight_breath" || IsThundering(), "a deep breath", 90);
            if (hasShelter)
            {
                // The wall stands midway between the ghost and the origin, one unit up: for a
                // ghost at (0, 0, 8) that is (0, 1, 4). It is put up before the flash is waited
                // for, so that it is there when the splash comes.
                var wall = new SceneObject("wall") { worldPosition = ghost.unit.position * 0.5f + new Vector3(0, 1, 0) };
                wall.Add<Collider>().size = new(3, 4, 0.2f);
            }
            game.Until(IsThundering, "a flash", 30);
            var health = cPlayer.Instance.unit.hurtAble.hp;
            game.Step(0.4f);
            Look($"thunder-{hasShelter}");
            Assert.That(cPlayer.Instance.unit.hurtAble.hp, Is.EqualTo(health), "not yet");
            game.Step(0.5f);
            // Being hurt and being sheltered must differ. Without the wall, health has to have
            // dropped by 0.9 seconds after the flash; with it, health must not have dropped. The
            // check above makes sure that nothing was lost in the first 0.4 seconds.
            Assert.That(cPlayer.Instance.unit.hurtAble.hp < health, Is.Not.EqualTo(hasShelter));
        }
    }

    /// <summary>Whoever has finished something may sit down and look at it.</summary>
    [TestCase("seed_dreams")]
    [TestCase("koala_builders")]
    public void AWayLeadsToTheBench(string stage)
    {
        using (game = new Headless())
        {
            Begin(stage);
            SendCreaturesAway();
            // Sends the message that a story is done instead of playing one through; the marks are
            // then expected to show the way.
            flagBroadCastMessage.Send("the flower", "StoryDone");
            game.Step(0.3f);
            foreach (var mark in new[] { "markThere", "markBench" })
            {
                var spot = game.All(mark).First();
                game.Until(() => spot.isActive, mark);
                Aim(spot.worldPosition);
                game.Step(0.4f);
                Look($"bench-{stage}-{mark}");
                TapOn(spot.FirstWithin<Collider>()!.bounds.middle);
                // The walk needs a moment to begin. Without this step Moving could still be false
                // from before, and the wait below would be over at once.
                game.Step(0.3f);
                game.Until(() => !cWayPointMover.Instance.Moving, "the end of the way");
            }
            game.Step(1.5f);
            Look($"bench-{stage}-sits");
            HearOut($"bench-{stage}-words");
            Assert.That((MainCamera.Instance.owner.isActive, BattleUI.Instance.isActive), Is.EqualTo((true, true)), "and then one goes on");
        }
    }

    /// <summary>After the finale one sits among all the stories, turns from one to the next, and says good night.</summary>
    [Test]
    public void StoriesAreLookedAtBeforeBed()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            game.Run(() => Enter("bedtime_stories"));
            game.Until(() => StandAloneVirtualCore.HasInstance && !QimSceneTransitHandler.Instance.loading, "the pier at night");
            game.Step(2);
            Look("bedtime-0");
            // Taken from the clock of the machine and not from the game. The wait further down
            // multiplies the time passed by Haste: with a Haste of 10, half a second of real time
            // would count as the 5000 it asks for.
            var arrived = Environment.TickCount64;
            Device.Current.ReceiveLink("https://streetlore.example/?code=STAGE-FAIR");          // it would find no screen here
            var (eye, middle) = (MainCamera.Instance.owner, Device.Current.size / 2);
            var before = eye.forward;
            for (var i = 1; i < 6; i++)
            {
                game.Drag(middle + new Vector2(90, 0), middle - new Vector2(90, 0), 12);
                game.Step(0.5f);
                Look($"bedtime-{i}");
            }
            // For directions of length one, a product below 0.9 means that the eye has turned by
            // more than about 26 degrees, so a mere tremble under the finger is not enough.
            Assert.That(Vector3.Dot(before, eye.forward), Is.LessThan(0.9f), "the pages turn under the finger");
            Assert.That((UIController.HasInstance, VogECS_Core.HasInstance), Is.EqualTo((false, false)), "nothing but the stories");
            // Fetches the player anew before the glimmers are counted, so that the comparison at
            // the end starts from what the service holds.
            game.Run(async () => ViewModel.Instance.HandleAuthData(await ApiService.GetPlayer(), false, true));
            var glimmers = ViewModel.Instance.GetPlayerItemCount("item-glimmer");
            game.Until(() => (Environment.TickCount64 - arrived) * Haste > 5000, "somebody who has listened for a while");
            using var line = new LosingLine(() => "");
            game.PressKey(Key.Escape);
            game.Until(() => game.All("buttons").Any(), "a word about the line");
            game.Step(0.5f);
            game.Tap("buttons");
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way back");
            // Exactly 30 more, so a reward that is given twice fails just as one that is left out.
            Assert.That(ViewModel.Instance.GetPlayerItemCount("item-glimmer"), Is.EqualTo(glimmers + 30),
                "whoever has listened has something of it");
        }
    }
}
