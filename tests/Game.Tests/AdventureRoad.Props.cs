/*
 * Checks the things in the stages: what breaks, is caught, grows, rings, talks, is picked up or
 * leads elsewhere. Tests enter through Begin, find a prop or one of its parts in the pool, and act
 * on it by throwing, tapping or pressing on the middle of the screen after turning the eye there.
 * Success is read from the part's status, the goal's lists, the bag or the window that opens.
 * Loops that throw have a limit and stop as soon as the status changes, so a thing that never
 * answers fails at the check and does not hang the run.
 */
using System.Numerics;

namespace Streetlore.Tests;

partial class AdventureRoad
{
    /// <summary>Two sit in boxes and under stones. The third has legs, and whoever throws at where it was gets nothing.</summary>
    [Test]
    public void BunsHideInThingsThatBreak()
    {
        using (game = new Headless())
        {
            Begin("runaway_bun");
            Chance.source = new(4);
            TakeInHand("bean_bag");
            var runner = PartOf("bun_on_legs", "bun");
            for (var i = 0; i < 20 && runner.CurrentPartStatus.key != "caught"; i++)
            {
                var before = PlaceOf(runner);
                game.Step(0.1f);
                var here = PlaceOf(runner);
                // Throws ahead of the runner. The way made in 0.1 seconds times ten is the speed,
                // and the flight is reckoned as 0.1 seconds plus the distance over 12.5. At a
                // distance of 5 that is 0.5 seconds, so a bun running 2 units a second is aimed at
                // 1 unit ahead.
                ThrowAt(here + (here - before) * 10 * (0.1f + here.Length() / 12.5f));
                Look($"bun-{i:00}");
            }
            Assert.That(runner.CurrentPartStatus.key, Is.EqualTo("caught"));
            Assert.That(cAdventureObjective.Instance.toCollectTargetItem["lotus_bun"], Is.EqualTo(2), "it is in the bag");
            // The bun that was caught must no longer have an active collider, or the bags thrown
            // at the others could be stopped by something that cannot be seen.
            Assert.That(runner.Present.partCollider!.owner.isActive, Is.False, "nothing unseen stands before the others");
            for (var i = 0; i < 60 && !cAdventureObjective.Instance.objectiveCompleted; i++)
            {
                // The nearest thing that can still be broken: it had health to begin with, has
                // some left, and has a collider to throw at. The choice is made anew for each
                // throw, as the last one may have broken it.
                var near = Pool.GetAccessComponentList<cProp>().Where(prop => prop is { maxHp: > 0, hp: > 0, present.colliderObject: not null })
                    .MinBy(prop => prop.root!.worldPosition.Length());
                if (near is null) game.Step(1);             // the last finds are still on their way
                else ThrowAt(near.present!.colliderObject.bounds.middle);
                if (ChatLoadManager.Instance.UI.canvas.active) ChatLoadManager.Instance.Close();       // a bag that rolled on has begun a story
            }
            Look("bun-end");
            Assert.That(cAdventureObjective.Instance.objectiveCompleted,
                () => string.Join(" | ",
                    Log.Errors.Concat(Pool.GetAccessComponentList<cProp>().Select(prop => $"{prop.propName} {prop.hp}"))));
            Assert.That(PropsFoucsUIControl.Instance.PropsHpBar.fill, Is.Zero, "the sign by the steps has counted along");
        }
    }

    [Test]
    public void GoldfishAreCaught()
    {
        using (game = new Headless())
        {
            Begin("gone_fishing");
            game.Tap(SlotOf("bean_bag")!.owner);
            game.Step(1);
            // Stops with one goldfish still wanted, since that one is not to be had with bags. The
            // 80 rounds are shared between throws and waits of a second.
            for (var i = 0; i < 80 && cAdventureObjective.Instance.toCollectTargetItem["goldfish"] > 1; i++)
            {
                // Only a fish that swims and is not in the middle of some progress is worth a bag.
                // If there is none at the moment, null comes back and a second is allowed to pass
                // instead.
                var fish = Pool.GetAccessComponentList<cPropPart>()
                    .FirstOrDefault(part => part.PartKey.StartsWith("fish") && part.CurrentPartStatus.key == "swims"
                        && !part.progressingMonoLogic);
                if (fish is not null) ThrowAt(PlaceOf(fish));
                else game.Step(1);
                if (i % 5 == 0) Look($"fish-{i:00}");
            }
            Look("fish-end");
            Assert.That(cAdventureObjective.Instance.toCollectTargetItem["goldfish"], Is.EqualTo(1), "the last one wants a rod");
        }
    }

    [Test]
    public void APotStillGrowsOnTheNextVisit()
    {
        using (game = new Headless())
        {
            Begin("koala_builders");
            // Looks the pot up at each call instead of keeping it. The stage is entered a second
            // time below, and a part kept from the first visit would say nothing about the new
            // one.
            cPropPart Pot() => Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "planter_pot");
            PropComponent_Progressive Grown() => Pot().monoComponents.OfType<PropComponent_Progressive>().Single();
            // Throws at the pot until it is growing, six times at most. The check below then tells
            // its status and progress if that was not enough.
            for (var i = 0; i < 6 && Grown()._currentStatus != PropComponent_Progressive.Status.Constructing; i++) ThrowAt(PlaceOf(Pot()));
            Look("pot-0");
            Assert.That(Grown()._currentStatus, Is.EqualTo(PropComponent_Progressive.Status.Constructing),
                () => $"{Pot().CurrentPartStatus.key} {Grown().CurrentProgress}");
            game.Step(1);
            Pot().TapReactor!.TapToReact(default);
            game.Step(2);
            Assert.That(NpcDialogUI.HasInstance, "it says when to come back");
            Look("pot-1");
            Hud.Root!.EndGame();
            // Resumes the game by force, so that a pause, such as one during the talk, cannot keep
            // the results from coming.
            VogECS_Core.ForceResumeFromPauseGame();
            game.Until(() => NewBattleResultUI.HasInstance, "the results");
            game.Run(() => Enter("koala_builders"));
            // The end of the loading is not enough. The pool must hold parts again, as Pot uses
            // First and would throw on an empty one.
            game.Until(() => !QimSceneTransitHandler.Instance.loading && AdventureSceneCore.IsReady()
                && Pool.GetAccessComponentList<cPropPart>().Count > 0, "the next visit");
            game.Step(1);
            Assert.That(Grown()._currentStatus, Is.EqualTo(PropComponent_Progressive.Status.Constructing));
        }
    }

    /// <summary>It names no hour at which nothing will happen.</summary>
    [Test]
    public void APotThatHasGivenAllAsksForASeed()
    {
        using (game = new Headless())
        using (var nap = new Nap())
        {
            Begin("koala_builders");
            var pot = PartOf("planter_pot");
            var grown = pot.monoComponents.OfType<PropComponent_Progressive>().Single();
            // Goes to the pot as a player would and gives it 1.5 seconds to answer. It is called
            // after each nap, since time passing alone is not what the test relies on to bring the
            // answer.
            void Ask()
            {
                TapOn(PlaceOf(pot));
                game.Step(1.5f);
            }
            // Tells the pot its words directly and in this order, with plant said twice, so that
            // no bags have to be thrown to get it growing.
            foreach (var word in (string[])["msg_intro", "plant", "plant", "msg_check"]) pot.TellProp(word);
            TapOn(PlaceOf(pot));
            // The first tap may send the player walking to the pot. The later taps are to be made
            // from there, so the walk has to be over before time is moved on.
            game.Until(() => !cWayPointMover.Instance.Moving, "the end of the way there");
            // Two naps of eleven minutes, each followed by a visit, take the pot to Complete. Only
            // then does a further visit have to bring the request for a seed.
            for (var flower = 0; flower < 2; flower++)
            {
                nap.Take(TimeSpan.FromMinutes(11));
                Ask();
            }
            Assert.That(grown._currentStatus, Is.EqualTo(PropComponent_Progressive.Status.Complete));
            Ask();
            Look("pot-empty");
            Assert.That(NpcDialogUI.Instance.contentText.text, Does.Contain("one more seed"));
            // Hears the request to its end before anything is thrown, so that the open talk does
            // not get in the way.
            HearOut("pot-asks");
            for (var i = 0; i < 4 && grown._currentStatus == PropComponent_Progressive.Status.Complete; i++) ThrowAt(PlaceOf(pot));
            nap.Take(TimeSpan.FromMinutes(6));
            Ask();
            // The sum is 170 and has to be met exactly, so points given twice fail like points
            // left out.
            Assert.That(cAdventureScene.Instance.score, Is.EqualTo(3 * 50 + 20), "and it keeps its word");
        }
    }

    [Test]
    public void OneWalksToAnotherStandingPoint()
    {
        using (game = new Headless())
        {
            Begin("koala_builders");
            var start = PlayerInAdventure.Instance.owner.worldPosition;
            // The first connection of the point where the player stands. It is kept because its
            // mark is compared again after the walk.
            var way = cWayPointMover.Instance.CurrentWayPoint!.myWayPoint.connects[0];
            Aim(way.triggerObject.bounds.middle);
            Look("way-0");
            game.Press(Device.Current.size / 2);
            game.Step(0.05f);
            game.Lift();
            game.Step(3);
            Look("way-1");
            Assert.That(Vector3.Distance(start, PlayerInAdventure.Instance.owner.worldPosition), Is.EqualTo(3.35f).Within(0.1));
            // The mark just used has to be off, and the first one at the point reached has to be
            // on. Both are read together, so a failure shows which of the two is wrong.
            Assert.That((way.triggerObject.owner.isActive, way.targetWayPoints.connects[0].triggerObject.owner.isActive),
                Is.EqualTo((false, true)), "now the mark shows the way back");
        }
    }

    [Test]
    public void WhoTapsABubbleIsSpokenTo()
    {
        using (game = new Headless())
        {
            Begin("night_market");
            var keeper = Pool.GetAccessComponentList<cPropPart>().First(part => part.PartKey == "keeper");
            // Aims at the collider of the bubble and not at the keeper, so it is the bubble that
            // has to open the talk.
            Aim(keeper.StatusUI!.talkCollider!.bounds.middle);
            Look("bubble-0");
            game.Press(Device.Current.size / 2);
            game.Step(0.05f);
            game.Lift();
            game.Step(1);
            Look("bubble-1");
            Assert.That(NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive);
        }
    }

    [Test]
    public void ALessonEndsWhenOneHasLookedAround()
    {
        using (game = new Headless())
        {
            Begin("first_lantern");
            game.Step(1);
            Look("lesson-0");
            // Finds a page by its key, whether it is showing or not, which the checks for false
            // rely on. Single throws if the key is missing or used twice.
            TutorStagePageUI Page(string key)
                => VogOverlayUI.Instance.owner.GetComponentsInChildrenRecursively<TutorStagePageUI>([]).Single(page => page.key == key);
            Assert.That((Page("look").owner.active, Page("done").owner.active), Is.EqualTo((true, false)));
            // Three drags of 290 to the left turn the view far enough for the lesson to count it
            // as looking around.
            for (var i = 0; i < 3; i++) game.Drag(new(330, 330), new(40, 330));
            game.Step(1);
            Look("lesson-1");
            Assert.That((Page("look").owner.active, Page("done").owner.active), Is.EqualTo((false, true)));
            game.Tap(Page("done").closeButton!.owner);
            Assert.That(Page("done").owner.active, Is.False);
        }
    }

    [Test]
    public void SomebodyAtTheStallHasTimeAndAnEggTart()
    {
        using (game = new Headless())
        {
            Begin("first_lantern");
            var stall = Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "market_stall");
            var tarts = ViewModel.Instance.GetPlayerItemCount("item-egg_tart");
            // A bag comes first, on purpose: being hit must not open a talk. The press later on,
            // at the same stall, must.
            ThrowAt(PlaceOf(stall));
            Assert.That(NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive, Is.False, "who is hit by chance does not start to chat");
            game.Step(1);
            Aim(PlaceOf(stall));
            Look("stall-0");
            game.Press(Device.Current.size / 2);
            game.Step(0.05f);
            game.Lift();
            game.Step(2);
            Look("stall-1");
            Assert.That(NpcDialogUI.Instance.isActive);
            // Three presses, each with 0.6 seconds to settle, lead through the talk. Afterwards
            // the game must no longer be paused and the keeper must have time.
            for (var i = 0; i < 3; i++)
            {
                NpcDialogUI.Instance.OnPress();
                game.Step(0.6f);
            }
            game.Step(3);
            Look("stall-2");
            Assert.That((VogECS_Core.Instance.isPause, stall.CurrentPartStatus.key), Is.EqualTo((false, "has_time")));
            Assert.That(PlayerActionRecord.Actions.Any(action => action.pickUpItemName == "egg_tart"));
        }
    }

    [Test]
    public void AGongHitOnTheNoseCallsToSupper()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley");
            // A bag without egg tarts has no entry for them, so the count falls back to 0 and the
            // comparison at the end still works.
            var (gong, tarts) = (Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "supper_gong"),
                cItemInventory.Mine!.itemDict.GetValueOrDefault("egg_tart")?.amount ?? 0);
            Look("gong-0");
            // Four throws are the limit. Three hits near the nose are enough and eight at the rim
            // would be needed, so a gong that rings here was hit near the nose.
            for (var i = 0; i < 4 && gong.CurrentPartStatus.key == "hangs"; i++)
            {
                ThrowAt(PlaceOf(gong));
                Look($"gong-{i + 1}");
            }
            Assert.That(gong.CurrentPartStatus.key, Is.EqualTo("rings"), "eight bags at its rim, three near the nose");
            game.Step(0.3f);
            Assert.That(cItemInventory.Mine.itemDict["egg_tart"].amount, Is.EqualTo(tarts + 1), "it goes straight into the bag");
        }
    }

    [Test]
    public void ShellsOnThePierArePickedUp()
    {
        using (game = new Headless())
        {
            Begin("gone_fishing");
            // The list is made once, because each shell is released as it is picked up and a fresh
            // search would no longer find it.
            var shells = Pool.GetAccessComponentList<cProp>().Where(prop => prop.isPickUp).ToList();
            Assert.That(shells, Has.Count.EqualTo(3));
            foreach (var (i, shell) in shells.Index())
            {
                Aim(shell.root!.Get<Collider>()!.bounds.middle);
                game.Step(0.5f);
                Look($"shell-{i}");
                game.Press(Device.Current.size / 2);
                game.Step(0.05f);
                game.Lift();
                game.Step(0.2f);
                Assert.That(shell.Released, $"shell {i}");
            }
            game.Step(2);
            Look("shell-end");
            Assert.That(cItemInventory.Mine!.itemDict["sea_shell"].amount, Is.GreaterThanOrEqualTo(3));
        }
    }

    [Test]
    public void ATeapotBringsTheMenuToWhoTapsAgain()
    {
        using (game = new Headless())
        {
            Begin("runaway_bun");
            var table = Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "tea_table");
            for (var i = 0; i < 2; i++)
            {
                // Checked before both taps, so it also shows that the first tap alone does not
                // bring the menu. Only after the second must the window be there.
                Assert.That(WebviewUI.HasInstance, Is.False);
                TapOn(table.Present.partCollider!.owner);
            }
            game.Step(0.5f);
            Look("menu");
            Assert.That(WebviewUI.Instance.isActive);
        }
    }

    [Test]
    public void AWishedItemFliesByItself()
    {
        using (game = new Headless())
        {
            Begin("first_lantern");
            var lantern = Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "lantern_post");
            foreach (var item in (string[])["bean_bag", "wishing_star"])
            {
                // The wish is an entity with a flag that names the item, the part that asks and
                // the place to throw at. The system is run by hand right after each one, so the
                // two wishes are handled one at a time.
                var wish = Pool.AddEntity("wish").AddComponent<flagRequestAutoThrowItem>();
                (wish.itemName, wish.requestFromPart, wish.targetPosition) = (item, lantern, PlaceOf(lantern));
                new sAutoThrowItem().Excute();
            }
            game.Until(() => lantern.CurrentPartStatus.key == "awake", "the bag that nobody threw");
            // Two wishes were made and one thing has flown: the wish for an item that is not at
            // hand has to pass without a throw.
            Assert.That(Pool.GetAccessComponentList<cPickingItem>().Count(item => item.threw), Is.EqualTo(1), "there is no star to throw");
        }
    }
}
