/*
 * Plays three stages by hand-written steps in a headless game and checks what the props, the score
 * and the result screen show. Every test puts a fresh Headless into the shared game field, enters
 * a stage with Begin, and then mixes taps and throws with Step or Until, because the game's clock
 * has to be moved on before an effect can be checked. Look leaves a picture at the moments worth
 * judging by eye. The loops of throws have an upper count, so a prop that does not react ends in a
 * failed check and not in an endless test.
 */
using System.Numerics;

namespace Streetlore.Tests;

partial class AdventureRoad
{
    /// <summary>
    /// First throws when nothing matches, so a wrong name or key stops the test here and not later
    /// at a null. Of several matching parts the first in the pool's list is taken.
    /// </summary>
    static cPropPart PartOf(string prop, string key)
        => Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == prop && part.PartKey == key);

    [Test]
    public void AForemanWakesUpHungry()
    {
        using (game = new Headless())
        {
            Begin("koala_builders");
            var (bell, koala) = (PartOf("koala_perch", "bell"), PartOf("koala_perch", "koala"));
            TapOn(bell.Present.partCollider!.owner);
            Look("koala-0");
            game.Until(() => koala.CurrentPartStatus.key == "hungry", "somebody awake");
            game.Step(0.5f);
            Look("koala-1");
            game.Tap(SlotOf("bean_bag")!.owner);
            game.Step(0.5f);
            var tree = Pool.GetAccessComponentList<cProp>().First(prop => prop.propName == "old_tree");
            // Stops as soon as the tree is released or has no hp left, so no bag is thrown at a
            // tree that is gone.
            for (var i = 0; i < 20 && tree is { Released: false, hp: > 0 }; i++) ThrowAt(tree.root!.worldPosition + Vector3.UnitY * 1.2f);
            game.Until(() => SlotOf("Item_Velkor_Olmek_KoalaLeaf")?.item?.amount == 5, "the leaves of the tree");
            game.Tap(SlotOf("Item_Velkor_Olmek_KoalaLeaf")!.owner);
            game.Step(0.5f);
            // The slot is looked up anew for each throw: once the leaves are used up it is null,
            // and the loop ends before something else is thrown at the koala.
            for (var i = 0; i < 12 && koala.CurrentPartStatus.key == "hungry" && SlotOf("Item_Velkor_Olmek_KoalaLeaf") is not null; i++)
            {
                ThrowAt(PlaceOf(koala));
                if (i == 0) Look("koala-2");
            }
            game.Step(1);
            Look("koala-3");
            Assert.That(koala.CurrentPartStatus.key, Is.EqualTo("full"), () => $"{koala.currentStatusHp}");
            for (var i = 0; i < 3; i++)
            {
                NpcDialogUI.Instance.OnPress();
                game.Step(0.6f);
            }
            game.Step(3);
            Look("koala-4");
            Assert.That(koala.CurrentPartStatus.key, Is.EqualTo("naps"));
        }
    }

    [Test]
    public void APotBoilsOverUntilSomebodyKnocks()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley");
            var pot = PartOf("noodle_cart", "pot");
            game.Step(4);
            // ToArray takes a snapshot, so the loop stays valid even if a death changes the pool's
            // list.
            foreach (var slime in Pool.GetAccessComponentList<cMonster>().ToArray()) slime.unit.hurtAble.hp = 0;     // they would stand in the way
            game.Until(() => pot.accidentHappended, "trouble", 45);
            Aim(PlaceOf(pot));
            game.Step(0.5f);
            Look("pot-trouble-0");
            pot.TapReactor!.TapToReact(default);
            game.Step(0.3f);
            // Both values are compared as one pair: a tap during the trouble must neither end it
            // nor move the pot on from "open".
            Assert.That((pot.accidentHappended, pot.CurrentPartStatus.key), Is.EqualTo((true, "open")), "no time to taste now");
            TakeInHand("bean_bag");
            for (var i = 0; i < 8 && pot.accidentHappended; i++) ThrowAt(PlaceOf(pot));
            Look("pot-trouble-1");
            Assert.That(pot.accidentHappended, Is.False);
        }
    }

    [Test]
    public void WhatAPatIsWorthIsSeenAboveTheSign()
    {
        using (game = new Headless())
        {
            Begin("koala_builders");
            var bed = PartOf("flower_bed");
            TapOn(PlaceOf(bed));
            game.Step(0.1f);
            Look("pat");
            var sign = Script<Prop_ShootingBugGame>().startButton.owner.FirstWithin<Image>()!.rect;
            // The text's edge at 0 is held against the sign's edge at 1, so an overlap fails too,
            // not just a wrong order.
            Assert.That(bed.Prop.root!.FirstWithin<ScoreCountText>()!.text.rect.OnScreen(0, 0).Y, Is.GreaterThan(sign.OnScreen(0, 1).Y));
        }
    }

    [Test]
    public void BeetlesAreShooedForHalfAMinute()
    {
        using (game = new Headless())
        {
            Begin("koala_builders");
            var beetles = Script<Prop_ShootingBugGame>();
            TapOn(beetles.startButton.owner);
            game.Until(() => beetles.shownBugs.Any(bug => bug.scale.X > 0.9f), "the first");
            // No time passes between the two hits, and both have to count.
            for (var i = 0; i < 2; i++) beetles.OnBugHit(beetles.shownBugs.First());
            game.Step(1);
            Assert.That(beetles.score, Is.EqualTo(2), "two seeds that reach it before it is out of sight");
            var (came, leftEarly) = (new Dictionary<SceneObject, float>(), 0);
            // A hundred rounds of 0.4 s are at least 40 s, longer than the half minute the game
            // should last, so the loop normally ends through isGameActive.
            for (var i = 0; i < 100 && beetles.isGameActive; i++)
            {
                if (beetles.shownBugs.FirstOrDefault(bug => bug.scale.X > 0.9f) is { } bug) TapOn(bug.FirstWithin<Collider>()!.owner);
                game.Step(0.4f);
                // TryAdd keeps the time at which a beetle was first seen; later rounds do not
                // overwrite it.
                foreach (var one in beetles.shownBugs) came.TryAdd(one, game.host.time);
                foreach (var gone in came.Keys.Where(one => !one.active).ToList())
                {
                    came.Remove(gone, out var since);
                    // The second taken off allows for looking just once a round: with a lifetime
                    // of 8, a beetle gone after 6.5 s left early, one gone after 7.2 s did not.
                    // Those that vanish with the end of the game are left out.
                    if (beetles.isGameActive && game.host.time - since < beetles.bugLifetime - 1) leftEarly++;
                }
                if (i is 4 or 12) Look($"beetles-{i:00}");
            }
            Assert.That(leftEarly, Is.LessThanOrEqualTo(beetles.score), "each stays for its eight seconds, or until it is hit");
            game.Step(0.5f);
            Look("beetles-end");
            var score = beetles.score;
            Assert.That((score > 10, beetles.scoreText.text, beetles.shownBugs.Count()), Is.EqualTo((true, $"Score: {score}", 0)));
            TapOn(beetles.timerText.owner.parent!);
            game.Step(1);
            Assert.That((beetles.isGameActive, beetles.shownBugs.Any()), Is.EqualTo((true, true)), "the clock starts it again");
        }
    }

    /// <summary>Whoever comes back on the same day helps for its own sake.</summary>
    [Test]
    public void AVisitWhileTheyRestPromisesNoBonus()
    {
        using (game = new Headless())
        {
            Begin("koala_builders");
            // The pair is evaluated from left to right, and Leave ends by entering the stage
            // again, so the second call finds a running visit in the same game.
            Assert.That((Leave(), Leave()), Is.EqualTo((true, false)));
        }

        bool Leave()
        {
            game.Step(1);
            game.Tap(BattleUI.Instance.completeButton);
            game.Until(() => NewBattleResultUI.HasInstance, "the server's answer");
            game.Step(1);
            var promises = NewBattleResultUI.Instance.scoreWorthText.owner.active;
            Look($"koala-left-{promises}");
            VogECS_Core.OnEndGameCallBack();
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way back");
            game.Run(() => Enter("koala_builders"));
            game.Until(() => AdventureSceneCore.IsReady() && !QimSceneTransitHandler.Instance.loading, "the next visit");
            return promises;
        }
    }
}
