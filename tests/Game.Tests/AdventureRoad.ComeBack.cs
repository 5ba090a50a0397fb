/*
 * Plays stages whose stories go on at a later visit: homes that are built from leaves, and a pot
 * that wants two seeds. Passed moves a stored moment into the past, and VisitAgain then leaves the
 * stage and enters it anew, so that the wait seems to be over; HearOut presses through whatever is
 * said in between. The helpers work on the game that a test has just put into the shared field, so
 * they can't be called before that.
 */
namespace Streetlore.Tests;

// Things that take longer than a visit.
partial class AdventureRoad
{
    /// <summary>
    /// Must come before VisitAgain, so that the new visit finds the older moment: 6 makes it look
    /// as if six minutes had gone by.
    /// </summary>
    static void Passed(string key, int minutes) => PlayerStageRecord.CacheSaveDate(key, DeviceClock.Now.AddMinutes(-minutes));

    /// <summary>Home and back again: what the stage remembers travels by way of the server.</summary>
    void VisitAgain(string stage)
    {
        Hud.Root!.EndGame();
        VogECS_Core.ForceResumeFromPauseGame();
        game.Until(() => NewBattleResultUI.HasInstance, "the results");
        game.Run(() => Enter(stage));
        // A stage that is ready isn't enough: the tests look for its props straight away, so the
        // list of parts must have been filled as well.
        game.Until(() => !QimSceneTransitHandler.Instance.loading && AdventureSceneCore.IsReady()
            && Pool.GetAccessComponentList<cPropPart>().Count > 0, "the next visit");
        // A tip may come up while the game is still paused, so either sign ends the wait.
        game.Until(() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance, "the end of the banner");
        ReadTip();
    }

    /// <summary>Somebody reads to the end.</summary>
    void HearOut(string picture)
    {
        game.Until(() => NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive, "somebody who talks: " + picture);
        game.Step(2.5f);
        Look(picture);
        // At most twelve presses, so that a talk which never closes ends the loop instead of
        // holding up the test.
        for (var i = 0; i < 12 && NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive; i++)
        {
            NpcDialogUI.Instance.OnPress();
            game.Step(0.6f);
        }
        game.Step(1);
    }

    [Test]
    public void AVillageIsBuiltLeafByLeaf()
    {
        using (game = new Headless())
        {
            Begin("koala_builders");
            const string Leaf = "Item_Velkor_Olmek_KoalaLeaf";
            // Searches the stage afresh at each call, so it still finds the right home after
            // VisitAgain. Single throws if an id is missing or is there twice.
            PropComponent_OlmekKoalaSet Home(string id)
                => Pool.GetAccessComponentList<cPropPart>().SelectMany(part => part.monoComponents).OfType<PropComponent_OlmekKoalaSet>()
                .Single(set => set.SetId == id);
            // The list is fixed before the first tap. Without ToList the filter would run during
            // the loop and pass over a leaf that had been switched off meanwhile.
            var leaves = Script<PropComponent_OlmekLeafMain>()._leaves.Where(leaf => leaf.owner.active).ToList();
            Aim(leaves[0].owner.worldPosition);
            Look("village-0");
            foreach (var leaf in leaves)
                for (var i = 0; i < 3 && leaf._tapReactCollider!.owner.active; i++)         // the last one may still fly by
                {
                    TapOn(leaf._tapReactCollider.owner);
                    game.Step(1);
                }
            game.Until(() => SlotOf(Leaf)?.item?.amount == 6, "enough for any home");
            Look("village-1");
            game.Tap(SlotOf(Leaf)!.owner);
            game.Step(0.5f);
            var bakery = Home("bakery");
            TapOn(bakery._tapReactCollider!.owner);
            game.Step(4);
            NpcDialogUI.Instance.OnPress();
            game.Step(4);
            Assert.That(NpcDialogUI.Instance.contentText.text, Is.EqualTo(bakery.GetNeededLeavesText().GetValue()), "the builder tells how many");
            HearOut("village-2");
            // Throws until the home has what it needs, four times at most. The status is asked
            // before each throw, so no leaf is spent on a home that has already begun to build.
            for (var i = 0; i < 4 && bakery._currentStatus == PropComponent_OlmekKoalaSet.Status.NotConstructed; i++)
            {
                ThrowAt(bakery._throwReactCollider!.bounds.middle);
                Look($"village-2-{i}");
            }
            HearOut("village-3");
            Assert.That(bakery._currentStatus, Is.EqualTo(PropComponent_OlmekKoalaSet.Status.Constructing));

            // Read before the inn is tapped, because only the difference counts: whatever was
            // earned earlier, the inn has to add 120.
            var score = cAdventureScene.Instance.score;
            PartOf("koala_village", "homes").Ask("fed");        // a leaf too many has just been eaten
            TapOn(Home("inn")._tapReactCollider!.owner);
            game.Step(1);
            Look("village-4");
            HearOut("village-5");
            Assert.That((Home("inn")._currentStatus, cAdventureScene.Instance.score),
                Is.EqualTo((PropComponent_OlmekKoalaSet.Status.JustCollected, score + 20 + 100)));
            TapOn(Home("inn")._tapReactCollider!.owner);
            HearOut("village-6");

            // Only the bakery's moment is moved. The inn keeps its own, and so the next visit
            // finds the bakery in Idle and the inn still in Cooldown.
            Passed("csp_bakery", 6);
            VisitAgain("koala_builders");
            Aim(Home("bakery").owner.worldPosition + new System.Numerics.Vector3(0, 1, 0));
            HearOut("village-7");
            Assert.That(EndingToTell, Is.EqualTo("end"), "the house is finished");
            Assert.That((Home("bakery")._currentStatus, Home("inn")._currentStatus),
                Is.EqualTo((PropComponent_OlmekKoalaSet.Status.Idle, PropComponent_OlmekKoalaSet.Status.Cooldown)));
            Look("village-8");
        }
    }

    [Test]
    public void TwoSeedsBecomeOneFlower()
    {
        using (game = new Headless())
        {
            Begin("seed_dreams");
            // A function and not a variable, because each visit brings a new plant and an old
            // reference would point to the one left behind.
            PropComponent_LarnowPlant Plant() => Script<PropComponent_LarnowPlant>();
            void PlantASeed(string picture)
            {
                game.Tap(SlotOf("sun_seed")!.owner);
                game.Step(0.5f);
                // An activated feedReact means that the pot still wants a seed. A throw may miss,
                // so there are up to four; the check at the end tells whether one has landed.
                for (var i = 0; i < 4 && Plant().feedReact._activated; i++) ThrowAt(Plant().tapReactCollider!.bounds.middle);
                HearOut(picture);
                Assert.That(Plant().feedReact._activated, Is.False, picture);
            }
            game.PressKey(Key.Enter);
            game.Step(1);
            Assert.That(BattleUI.Instance.isActive, "who closes a tip with two presses is still here");
            Aim(Plant().tapReactCollider!.bounds.middle);
            Look("pot-0");
            PlantASeed("pot-1");
            Assert.That(EndingToTell, Is.EqualTo("later"));
            // Single also checks the count: after the first seed exactly one comfort must still be
            // missing.
            var thirsty = Plant().comfortElements.Single(item => !item.isActived);
            TapOn(thirsty.collider.owner);
            HearOut("pot-2");
            Assert.That(thirsty.isActived);

            Passed("lt", 6);
            VisitAgain("seed_dreams");
            Aim(Plant().tapReactCollider!.bounds.middle);
            Look("pot-3");
            PlantASeed("pot-4");
            // The second seed has a wait of its own, so the moment is moved back once more under
            // the same key.
            Passed("lt", 6);
            VisitAgain("seed_dreams");
            Aim(Plant().tapReactCollider!.bounds.middle);
            Look("pot-5");
            TapOn(Plant().tapReactCollider!.owner);
            game.Step(2);
            Look("pot-6");
            HearOut("pot-7");
            Assert.That((EndingToTell, cAdventureScene.Instance.score), Is.EqualTo(("end", 100)),
                "the flower is open, which pays the bonus");
            Look("pot-8");
            // Waits for the pick-up to be recorded before the stage is left, so that the last
            // visit starts from a flower already taken.
            game.Until(() => PlayerActionRecord.Actions.Any(action => action.pickUpItemName is "flower_sunny"), "it is taken home");
            VisitAgain("seed_dreams");
            Aim(Plant().tapReactCollider!.bounds.middle);
            Look("pot-9");
            Assert.That(Plant().feedReact._activated, "it dreams of the next one");
        }
    }
}
