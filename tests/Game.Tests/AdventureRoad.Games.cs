/*
 * Plays the small games inside the stages by acting on what their scripts know, and checks that
 * they can be won or that they answer by their rules. Play and WinOneMedal are the frames for
 * whole rounds: they start a stage and repeat a turn, the one until the goal is reached or the
 * turns run out, the other for a fixed number of turns. The other tests start a stage themselves
 * and go through it step by step. Script finds the running component that a turn has to watch, and
 * the statuses of prop parts tell how far a machine or a person has come. The field game has to be
 * set and the stage begun before any of the helpers is called.
 */
using System.Numerics;

namespace Streetlore.Tests;

partial class AdventureRoad
{
    /// <summary>
    /// The seconds are a rough limit: 60 give at most 120 turns of 0.4 s, so 48 s plus whatever the
    /// turns themselves take. The state is passed as a function because it is asked for only when
    /// the assertion fails, and then tells how far the game had come.
    /// </summary>
    void Play(string stage, Action turn, int seconds, Func<string> state)
    {
        using (game = new Headless())
        {
            Begin(stage);
            Chance.source = new(4);                         // how long the way here takes must not matter
            for (var i = 0; i < seconds * 2 && !cAdventureObjective.Instance.objectiveCompleted; i++)
            {
                turn();
                if (i % 8 == 4) Look($"{stage}-{i:00}");
                game.Step(0.4f);
                // One press a turn leafs through whatever is being said; play would otherwise wait
                // behind it until the turns were used up.
                if (NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive) NpcDialogUI.Instance.OnPress();
            }
            Look($"{stage}-end");
            Assert.That((cAdventureObjective.Instance.objectiveCompleted, cAdventureScene.Instance.score > 0), Is.EqualTo((true, true)), state);
        }
    }

    /// <summary>
    /// Searches the pool anew at each call and throws if no part carries such a component, so it
    /// can be used only once the stage stands.
    /// </summary>
    T Script<T>() where T : PropPartMonoComponent => Pool.GetAccessComponentList<cPropPart>().SelectMany(part => part.monoComponents).OfType<T>().First();

    [Test]
    public void LampsAreAnsweredInTheirColour() => Play("blue_and_orange", () =>
    {
        // Takes the first lamp that is lit, a colour above 0, and shines back the reaction of the
        // same colour: blue for blue, else orange. With no lamp lit, the turn passes idle.
        if (Script<Brontel_Controller>().towerList.Find(tower => tower._currentActiveColor > 0) is { } lit) lit.Shine(new() { [lit._currentActiveColor == Brontel_Reaction.Blue ? "Brontel_Blue" : "Brontel_Orange"] = 1 }, lit.owner.worldPosition);
    }, 60, () => $"{Script<Brontel_Controller>().combo}");

    [Test]
    public void ASongIsRungToItsEnd() => Play("tram_symphony", () =>
    {
        var song = Script<Orv_TrainLine_MusicGameController>();
        // A block travels about 0.8 while the shot flies, so that is added before comparing. With
        // the perfect place at 20, a block at 19 misses it by 0.2 and is shot at; one at 18 would
        // miss by 1.2 and has to wait for a later turn.
        float Missing(MusicBlock block) => MathF.Abs(block.GetMovedDistance() + 0.8f - song.perfectHitAtDistance);      // when the shot gets there
        if (song.musicBlocks.Where(block => block.owner.isActive).MinBy(Missing) is { } next && Missing(next) < 1) ShootMoving(next.owner, default);
    }, 50, () => $"{cAdventureScene.Instance.score}");

    [Test]
    public void BellsAreRungWithoutLookingUp()
    {
        using (game = new Headless())
        {
            Begin("tram_symphony");
            var song = Script<Orv_TrainLine_MusicGameController>();
            // Holds the heights at which a bell has scored. Blocks on one wire share a height, so
            // the set grows to three only if bells on three wires were rung.
            var rung = new HashSet<float>();
            for (var bells = 0; bells < 9; bells++)
            {
                MusicBlock? next = null;
                // Waits for a block with 0.7 to 1 left to the perfect place, which leaves the shot
                // its time to fly. The view is not turned before the tap, which is the point of
                // the test.
                game.Until(() => (next = song.musicBlocks.Find(block => block.owner.isActive && song.perfectHitAtDistance - block.GetMovedDistance() is > 0.7f and < 1)) is not null, "a bell");
                // The height is noted before the shot, while the block is certainly still there.
                var (wire, before) = (next!.owner.worldPosition.Y, cAdventureScene.Instance.score);
                game.Tap(BattleUI.Instance.battleControl.GetCurrentSlot().owner);
                game.Step(1.1f);
                if (cAdventureScene.Instance.score > before) rung.Add(wire);
            }
            Assert.That(rung, Has.Count.EqualTo(3), "on each of the wires");
        }
    }

    [Test]
    public void GoldIsShotOffItsCarts() => Play("little_gold_carts", () =>
    {
        // Of the gold that is active and has grown beyond half its size, the piece nearest to x =
        // 0 is taken, and the aim goes 0.65 above its position.
        if (game.All("Gold").Where(gold => gold.isActive && gold.scale.X > 0.5f).MinBy(gold => MathF.Abs(gold.worldPosition.X)) is { } gold) ShootMoving(gold, Vector3.UnitY * 0.65f);
    }, 120, () => $"{GoldRushKySystemStatus.Instance.currentGoldCount} of {GoldRushKySystemStatus.Instance.totalGoldCount}, {GoldRushKySystemStatus.Instance.gameTimer} s left, {BattleFailUI.HasInstance}");

    [Test]
    public void TwoThingsMakeAStory()
    {
        using (game = new Headless())
        {
            Begin("runaway_bun");
            var machine = Pool.GetAccessComponentList<cPropPart>().Single(part => part.Prop.propName == "mixing_machine");
            // Hands the things over one by one, as the machine takes them, and then leaves it 0.7
            // s to react. The status is read right after that, before the talk is leafed through.
            void Put(params string[] items)
            {
                foreach (var item in items) Script<Marvosel_Generator>().GetItem(item);
                game.Step(0.7f);
            }
            void Read()
            {
                for (var i = 0; i < 3; i++)
                {
                    NpcDialogUI.Instance.OnPress();
                    game.Step(0.6f);
                }
            }
            Put("apple", "tea_tin");
            Assert.That(machine.CurrentPartStatus.key, Is.EqualTo("burp"));
            game.Step(1);
            Read();
            // The machine takes the next pair only from its waiting status, so the second story
            // must not begin earlier.
            game.Until(() => machine.CurrentPartStatus.key == "waits", "it to be ready again");
            Put("firewood", "tea_tin");
            Assert.That(machine.CurrentPartStatus.key, Is.EqualTo("tea"), "their order does not matter");
            game.Step(1);
            Look("story-machine");
            Read();
            Assert.That(PlayerActionRecord.Actions.Any(action => action.pickUpItemName == "lotus_bun"));
        }
    }

    [Test]
    public void ARockBreaksFasterWhereItSparkles()
    {
        using (game = new Headless())
        {
            Begin("little_gold_carts");
            var rock = Script<PropComponent_ShootDamageSystem>();
            // The first damage point is the body, the second the weak spot. The weak one is not
            // always active, so the loop asks again before each shot and otherwise aims at the
            // body, 0.8 above its position.
            var (body, weak) = (rock.DamagePoints[0].owner, rock.DamagePoints[1].owner);
            var shots = 0;
            for (; shots < 20 && rock.CurrentHp > 0; shots++)
            {
                Shoot(weak.isActive ? weak.worldPosition : body.worldPosition + Vector3.UnitY * 0.8f);
                game.Step(1);
                if (shots == 0) Look("rock");
            }
            Assert.That((rock.CurrentHp, shots), Is.LessThanOrEqualTo((0f, 9)), "12 shots without the weak point");
            game.Step(1);
            Assert.That((rock.owner.active, rock.PropPart.CurrentPartStatus.key), Is.EqualTo((false, "rest")));
        }
    }

    /// <summary>
    /// Medals still wanted. A missing entry reads as 0, just like a goal that is fulfilled.
    /// </summary>
    static int MedalsLeft => cAdventureObjective.Instance.toTriggerSuccessEvent!.GetValueOrDefault("MedalWon");

    void ThrowABasket() => ThrowAt(game.All("basket").First().worldPosition + new Vector3(0, 0.35f, 0));

    void KickAGoal()
    {
        var kicker = Script<Brennick_FootBallGoalSetController>();
        // While a ball is under way nothing is tapped, but the second passes all the same, so a
        // turn may end without a kick.
        if (!kicker.shoot) TapOn(kicker.detectClickObject!);
        game.Step(1);
    }

    /// <summary>She has time for a word whenever she is out of breath. Behind the drone she is not reached: it would take off.</summary>
    void CheerForTheLast()
    {
        var clemmie = PartOf("slow_club");
        if (clemmie.CurrentPartStatus.key == "pants" && IsInSight(clemmie)) TapOn(PlaceOf(clemmie));
        game.Step(0.3f);
    }

    bool IsInSight(cPropPart part)
    {
        // Turns the view towards the part, so asking has an effect. In sight then means that no
        // canvas covers the middle of the screen and that the first thing hit by a ray through it,
        // within 100, is the part's own collider.
        Aim(PlaceOf(part));
        return Canvas.Under(Device.Current.size / 2) is null
            && Physics.Raycast(AdventureAction.AimThrough(new(0.5f)), out var seen, 100, AdventureAction.Tappable)
            && seen.collider == part.Present.partCollider;
    }

    /// <summary>More of the same only scores, so that one looks around for another sport.</summary>
    void WinOneMedal(Action turn, int turns)
    {
        using (game = new Headless())
        {
            Begin("neighbours_games");
            for (var i = 0; i < turns; i++)
            {
                turn();
                if (i % 8 == 4) Look($"medal-{i:00}");
            }
            // However often the 16 turns score, two medals must be left and the goal must stay
            // open: one sport gives one medal.
            Assert.That((MedalsLeft, cAdventureObjective.Instance.objectiveCompleted), Is.EqualTo((2, false)));
        }
    }

    [Test]
    public void BasketsWinMedals() => WinOneMedal(ThrowABasket, 16);

    [Test]
    public void GoalsWinMedalsToo() => WinOneMedal(KickAGoal, 16);

    [Test]
    public void ABallIsAimedStepByStep()
    {
        using (game = new Headless())
        {
            Begin("neighbours_games");
            var kicker = Script<Brennick_FootBallGoalSetController>();
            var desk = kicker.owner.children.First(child => child.Get<Canvas>() is not null);
            Aim(desk.worldPosition);
            // The buttons are known only by the picture on their first child, so an icon that is
            // renamed or moved deeper makes First throw here.
            void Press(string icon) => game.Tap(desk.children.First(button => button.children.FirstOrDefault()?.Get<Image>()?.picture == Assets.Find<Picture>("icons/" + icon)));
            foreach (var icon in new[] { "up", "right", "right", "left", "up", "down" }) Press(icon);
            // Two up and one down, two right and one left: what remains is one step up and one to
            // the right, read as 20 and 10. Aiming alone must not kick.
            Assert.That((kicker.upDownAngle, kicker.leftRightAngle, kicker.shoot), Is.EqualTo((20f, 10f, false)));
            Press("arrow-right");
            game.Step(0.4f);
            Assert.That((kicker.shoot, kicker.footBall.velocity.Length() > 5), Is.EqualTo((true, true)));
            Press("refresh");
            Assert.That(kicker.shoot, Is.False);
        }
    }

    [Test]
    public void ReelsStopOnWhatTheyWereTold()
    {
        using (game = new Headless())
        {
            Begin("night_market");
            var reels = game.All("board").Select(board => board.Get<SlotMachineController>()).First(found => found is not null)!;
            // The machine takes a pull only from somebody who looks at it, so the view is turned
            // before the tap.
            Aim(reels.owner.worldPosition);
            game.Tap(reels.midSlotParent);
            game.Until(() => reels.slotingStatus > 0, "a pull at the reels that one looks at", 5);
            game.Until(() => reels.slotingStatus == 0, "the last reel");
            // The rank says how many reels after the left one show the symbol too. (2, 2) expects
            // symbol 2 on all three, (0, 1) expects 0 on the left and the middle, and (4, 0)
            // expects 4 on the left only.
            foreach (var (symbol, rank) in ((int, int)[])[(2, 2), (0, 1), (4, 0)])
            {
                reels.SetResult(symbol, rank);
                game.Step(0.5f);
                Look($"reels-{rank}-running");
                game.Until(() => reels.slotingStatus == 0, "the last reel");
                Look($"reels-{rank}");
                Assert.That(Line(reels).Select(id => id == symbol), Is.EqualTo(new[] { true, rank > 0, rank > 1 }));
            }
            reels.Spin();
            // Switching the reels off and on breaks the first pull off halfway. The second must
            // still be running after a second and come to its end, whatever count the first has
            // left behind.
            reels.owner.SetActive(false);
            reels.owner.SetActive(true);
            reels.Spin();
            game.Step(1);
            Assert.That(reels.slotingStatus, Is.GreaterThan(1), "a pull that was broken off does not keep the next one from running");
            game.Until(() => reels.slotingStatus == 0, "the last reel");
        }
    }

    /// <summary>
    /// Reads left, middle, right. The piece that counts is the one whose height is within 0.01 of
    /// zero, and Single throws if a reel has none or two of them, so this may be asked only when
    /// the reels stand still.
    /// </summary>
    static List<int> Line(SlotMachineController reels)
        => [.. new[] { reels.leftSlotParent, reels.midSlotParent, reels.rightSlotParent }.Select(reel => reel.children
            .Select(piece => piece.Get<SlotPiece>()).Single(piece => piece is not null && MathF.Abs(piece.Height) < 0.01f)!.Id)];

    [Test]
    public void TwoAlikePayWhereverTheyStand()
    {
        using (game = new Headless())
        {
            Begin("night_market");
            Chance.source = new(4);
            var machine = Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "slot_machine");
            var reels = game.All("board").Select(board => board.Get<SlotMachineController>()).First(found => found is not null)!;
            // Pulls until the pair stands in the middle and on the right. [1, 3, 3] ends the loop;
            // [3, 3, 1] and [3, 1, 3] also pay points but lead to another pull. The line is
            // compared with the status after every pull, so the other outcomes are checked on the
            // way.
            for (var onTheRight = false; !onTheRight;)
            {
                reels.Init();                               // else each pull takes longer than the one before
                cPlayer.Instance.unit.hurtAble.hp = 100;    // the King goes on being cross
                machine.Ask("spins");
                game.Until(() => machine.CurrentPartStatus.key is "prize" or "points" or "nothing", "the last reel");
                var line = Line(reels);
                Assert.That(machine.CurrentPartStatus.key, Is.EqualTo(line.Distinct().Count() switch { 1 => "prize", 2 => "points", _ => "nothing" }));
                onTheRight = line[1] == line[2] && line[0] != line[1];
                game.Until(() => machine.CurrentPartStatus.key == "waits", "the next pull");
            }
        }
    }

    [Test]
    public void AFruitBoxIsPlayedAndSaysThanks()
    {
        using (game = new Headless())
        {
            Begin("koala_builders");
            var box = Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "fruit_box");
            Aim(PlaceOf(box));
            Look("fruit-box");
            // Pressed for a moment at the middle of the screen, where the box was brought by
            // aiming, and not on the box as an object: whatever lies in front of it would catch
            // the finger.
            game.Press(Device.Current.size / 2);
            game.Step(0.05f);
            game.Lift();
            game.Until(() => FruitManager.instance is not null, "the game");
            game.Step(0.6f);
            Look("fruit-box-open");
            Assert.That(BattleUI.Instance.isActive, Is.False);
            game.PressKey(Key.Escape);
            game.Until(() => Pool.GetAccessComponentList<cDropItem>().Any(drop => drop.itemName == "apple"), "apples");
            game.Step(0.5f);
            // The cast gives the null a type, without which the expected tuple would not compile.
            Assert.That((FruitManager.instance, BattleUI.Instance.isActive), Is.EqualTo(((FruitManager?)null, true)));
        }
    }

    [Test]
    public void WhoFallsPlaysNoLongerWithFruit()
    {
        using (game = new Headless())
        {
            Begin("koala_builders");
            var box = Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "fruit_box");
            // Asks the part directly for its play status, since only the end of the game matters
            // here and not how it is opened.
            box.Ask("plays");
            game.Until(() => FruitManager.instance is not null, "the game");
            game.Step(0.6f);
            Pool.AddEntity("blow").AddComponent<flagPlayerGetHurt>().damage = 9999;
            game.Until(() => BattleFailUI.HasInstance && BattleFailUI.Instance.isActive, "the end");
            game.Step(1);
            Look("fruit-box-late");
            Assert.That(FruitManager.instance, Is.Null);
        }
    }

    [Test]
    public void TheCaptainKeepsHisSandwich()
    {
        using (game = new Headless())
        {
            Begin("gone_fishing");
            var captain = PartOf("captains_lunch", "captain");
            var raid = Script<PropComponent_NpcAttackByMonster>();
            Aim(PlaceOf(captain));
            Look("lunch-0");
            TapOn(raid.npcCollider.owner);
            HearOut("lunch-1");
            game.Tap(SlotOf("cedar_slingshot")!.owner);
            game.Step(0.5f);
            // Ends as soon as the captain no longer asks, be it well or badly, or after 40 rounds;
            // the assertion afterwards tells which it was. With no gull about, the round only lets
            // 0.9 s pass.
            for (var i = 0; i < 40 && captain.CurrentPartStatus.key == "asks"; i++)
            {
                if (raid.monsters is [var gull, ..]) ShootMoving(gull.col!.owner, default);
                game.Step(0.9f);
                if (i % 3 == 0) Look($"lunch-2-{i:00}");
            }
            Look("lunch-3");
            Assert.That(captain.CurrentPartStatus.key, Is.EqualTo("saved"));
            Assert.That(cAdventureScene.Instance.score, Is.GreaterThanOrEqualTo(200), "with four goldfish that pays the bonus");
            HearOut("lunch-4");
        }
    }
}
