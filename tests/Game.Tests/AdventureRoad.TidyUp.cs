/*
 * Plays adventures in which props are shot at until their hit points are gone, and one in which a
 * lamp asks questions. Target finds the part of a prop that takes damage, and WorkOn shoots at it,
 * looking for the best point anew before each shot, then checks how the prop was left and returns
 * the number of shots. The street test compares that number with what it would take without weak
 * points, so it fixes the seed of Chance first. The lamp is played by aiming at its boards, and
 * its gain is read from the score of the scene.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Targets that are worked on with shots, each with weak points of its own kind, and a lamp that asks.</summary>
partial class AdventureRoad
{
    /// <summary>
    /// Throws if there is no such prop or if its main part doesn't have exactly one damage system,
    /// so a misspelt name fails here and not later as a missed shot.
    /// </summary>
    static PropComponent_ShootDamageSystem Target(string prop)
        => Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == prop && part.PartKey == "main")
            .monoComponents.OfType<PropComponent_ShootDamageSystem>().Single();

    /// <summary>Hits the weak points whenever there are some. Counts the shots.</summary>
    int WorkOn(string prop, string tool, int most, string end = "rests")
    {
        // Changes tools only if another one, or none, is in hand.
        if (Bar.GetCurrentSlot().item?.itemName != tool) Use(tool);
        var (target, shots) = (Target(prop), 0);
        // An ordinary point is what gets shot at while no weak point shows. Its collider is looked
        // up once, before the loop.
        var body = target.DamagePoints.First(point => !point.IsWeakPoint).owner.Get<Collider>()!;
        for (; shots < most && target.CurrentHp > 0; shots++)
        {
            // Weak points come and go while the target is worked on, so the search is made again
            // for each shot. Hidden ones are passed over, and so are bugs that are dead already,
            // which would only waste a shot.
            var weak = target.DamagePoints.Find(point => point.IsWeakPoint && point.owner.isActive && (point is not ResourceDamagePoint_Bug bug || !bug.IsDead()));
            if (weak is not null) ShootMoving(weak.owner, default);
            else Shoot(body.bounds.middle);
            game.Step(0.5f);
            // Takes a picture after the 2nd, 7th and 12th shot, since shots is still 1, 6 and 11
            // here.
            if (shots % 5 == 1) Look($"{prop}-{shots:00}");
            game.Step(0.4f);
        }
        game.Step(1.2f);
        Look($"{prop}-end");
        // Running out of shots doesn't fail in the loop but here, by the hit points that are left.
        // The target must also be switched off and its part must have reached the status in end.
        Assert.That((target.CurrentHp <= 0, target.owner.active, target.PropPart.CurrentPartStatus.key), Is.EqualTo((true, false, end)), () => $"{prop}: {target.CurrentHp} after {shots}");
        return shots;
    }

    [Test]
    public void AStreetIsTidiedUp()
    {
        using (game = new Headless())
        {
            Begin("tidy_up");
            // The seed comes before the first shot, so that the counts compared below are the same
            // in each run.
            Chance.source = new(4);
            game.Step(1);
            Look("tidy-0");
            Use("bamboo_squirter");
            var rock = Target("stubborn_rock");
            Shoot(rock.owner.worldPosition + Vector3.UnitY * 0.7f);
            game.Step(1);
            // The wrong tool must leave the rock whole, or the count of the next step would start
            // from a damaged one.
            Assert.That(rock.CurrentHp, Is.EqualTo(rock.MaxHP), "water does nothing to it");
            // A limit of 12 lets a run without the weak point finish its 9 shots, so it fails on
            // the count and not on a rock left standing. 8 shots still pass.
            Assert.That(WorkOn("stubborn_rock", "cedar_slingshot", 12), Is.LessThan(9), "it would be 9 without the weak point");
            Assert.That(WorkOn("shaggy_tree", "cedar_slingshot", 12), Is.LessThan(9));
            WorkOn("dizzy_bottles", "cedar_slingshot", 16);
            WorkOn("sooty_wok", "bamboo_squirter", 14);
            WorkOn("book_hotel", "cedar_slingshot", 40);
            Assert.That(cAdventureObjective.Instance.objectiveCompleted);
            Look("tidy-9");
        }
    }

    [Test]
    public void AFuseBoxCalmsDown()
    {
        using (game = new Headless())
        {
            Begin("missing_keys", () => game.Run(() => Pack("missing_keys", "bean_bag", "apple", "cedar_slingshot")));
            game.Until(() => Nearest() is not null, "Jingle");
            foreach (var monster in Pool.GetAccessComponentList<cMonster>()) monster.unit.hurtAble.hp = 0;      // has nothing to do with it
            game.Step(3);
            WorkOn("fuse_box", "cedar_slingshot", 12, "calm");
        }
    }

    [Test]
    public void ALampAsksRiddles()
    {
        using (game = new Headless())
        {
            Begin("tidy_up");
            Chance.source = new(4);
            var lamp = Pool.GetAccessComponentList<cPropPart>().Single(part => part.Prop.propName == "riddle_lamp");
            // Both games sit on the same part and have the same type, so only their order tells
            // them apart: the first one hangs, the last one flies.
            var (hangs, flies) = (lamp.monoComponents.OfType<QuizGameController>().First(), lamp.monoComponents.OfType<QuizGameController>().Last());
            var info = lamp.monoComponents.OfType<QuizGameInfoController>().Single();
            TapOn(lamp.Present.partCollider!.owner);
            game.Step(0.5f);
            Aim(info._mainUI.worldPosition);
            Look("riddle-0");
            Assert.That((info._mainUI.isActive, info._previousButton.Get<Button>()!.interactable), Is.EqualTo((true, false)));
            // Goes from page 0, where there is no way back, to page 1, where there is no way on.
            info.TurnPage(1);
            game.Step(0.3f);
            Look("riddle-1");
            Assert.That((info._currentPageIndex, info._nextButton.Get<Button>()!.interactable), Is.EqualTo((1, false)));
            info.EndPage();
            // Read after the pages of instruction and before the first question, so that only the
            // gain from the lamp is compared at the end.
            var before = cAdventureScene.Instance.score;
            foreach (var quiz in new[] { hangs, flies })
                for (var i = 0; i < 3; i++)
                {
                    game.Until(() => quiz.RightAnswer is not null, "a question");
                    var right = quiz.RightAnswer!;
                    // The third question of each game is answered wrongly on purpose. That leaves
                    // two right ones in each of the two games, or 4 points, and 100 more for the
                    // light.
                    var board = (i == 2 ? quiz.Answers.First(answer => answer != right) : right)._answerCollider!;
                    Aim(board.owner.worldPosition);
                    Look($"riddle-{(quiz == hangs ? 2 : 3)}{i}");
                    if (quiz == hangs) Shoot(board.owner.worldPosition + Vector3.UnitY * 0.12f);    // over a pile of books
                    else                                    // they are quicker than a shot, and fly in front of each other
                    {
                        // The view follows the board at each look, and the wait ends only when a
                        // ray through the centre of the screen meets this very board first, within
                        // 20 units.
                        game.Until(() =>
                        {
                            Aim(board.owner.worldPosition);
                            return Physics.Raycast(MainCamera.Instance.cam.RayThrough(Device.Current.size / 2), out var seen, 20, 1 << 11) && seen.owner == board.owner;
                        }, "a clear view of it");
                        game.Tap(Device.Current.size / 2);              // at once, or another one is in front
                    }
                    // There is no right answer between two questions. Without this wait the next
                    // round could take the old question for a new one.
                    game.Until(() => quiz.RightAnswer is null, "its hit");
                    game.Step(1.6f);
                    Look($"riddle-{(quiz == hangs ? 2 : 3)}{i}-told");
                }
            game.Until(() => lamp.CurrentPartStatus.key == "glows", "the light");
            game.Step(0.5f);
            Look("riddle-9");
            Assert.That(cAdventureScene.Instance.score - before, Is.EqualTo(4 + 100), "four right answers, and a lamp that glows");
        }
    }
}
