/*
 * Brings the player into a stage and checks how creatures come close, keep apart, are marked and
 * are calmed. Begin calls Open, which signs in, packs, enters and waits for the stage, and then
 * clears away the tip and the entrance film. Both need the game field to be set already. Several
 * tests seed Chance.source once the stage is open, so that what the creatures draw from it
 * repeats, and then move time on in small steps while they measure places, health and statuses.
 */
using System.Numerics;

namespace Streetlore.Tests;

partial class AdventureRoad
{
    /// <summary>Signed in, in the stage, with the banner and its tip out of the way.</summary>
    void Begin(string stage, Action? pack = null)
    {
        Open(stage, pack);
        game.Step(1);
        // Open also returns when the stage is paused behind a tip, so the tip is closed here, if
        // there is one, before anything else is tried.
        TipsUI.Here?.OnPressClose();
        game.Step(0.1f);
        // Stages without an entrance film are ready now. Only the others need the press and one
        // more second.
        if (!FilmUI.HasInstance) return;
        FilmUI.Instance.OnPress();                          // big worries have an entrance
        game.Step(1);
    }

    /// <summary>Signed in, and in the stage as its banner has gone.</summary>
    void Open(string stage, Action? pack)
    {
        LocalizationService.SetLanguage(LocalizationService.LanguageType.en);
        TextKey.Offer(new Content(Path.Combine(AppContext.BaseDirectory, "content")));
        Game.Open("EmptyScene");
        StorageService.SetMotionControlSetting(false);      // the eye stays where the test turns it
        game.Run(Arrive);
        // Packing comes after the arrival, as it needs a signed-in player, and before Enter, so
        // that the things are there when the stage opens.
        pack?.Invoke();
        game.Run(() => Enter(stage));
        game.Until(AdventureSceneCore.IsReady, "the adventure");
        // A stage that shows a tip may stay paused until somebody closes it. Waiting only for the
        // end of the pause could then last forever, so an open tip counts as well.
        game.Until(() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance, "the end of the banner");
    }

    /// <summary>
    /// The living creature closest to the origin, or null once all are calm. Squared lengths give
    /// the same order as lengths, so no root is needed.
    /// </summary>
    static cUnit? Nearest() => Pool.GetAccessComponentList<cMonster>().Where(monster => monster.unit.IsAlive)
        .Select(monster => monster.unit).MinBy(unit => unit.position.LengthSquared());

    /// <summary>
    /// True for a living creature that has been in come_waits for more than 0.6 seconds. The delay
    /// gives it time to turn before anybody judges which way it looks. A creature without a status
    /// does not match.
    /// </summary>
    static bool IsSneakingUp(cMonster monster)
        => monster.unit.IsAlive && monster.monsterMind is { currentStatus.key: "come_waits", currentStatusTime: > 0.6f };

    /// <summary>Nobody comes so near that one has to look for him.</summary>
    [TestCase("lantern_alley", "scallion_slime")]
    [TestCase("runaway_bun", "moss_sprite")]
    [TestCase("firework_fox", "ember_sprite")]
    [TestCase("gone_fishing", "chip_gull")]
    public void WhoComesCloseIsMet(string stage, string name)
    {
        const float Close = 5.6f, LowestDegrees = 13;
        const int Shots = 5;
        using (game = new Headless())
        {
            Begin(stage, () => game.Run(() => Pack(stage, "lotus_bun", "milk_tea", "pea_straw")));
            Chance.source = new(4);
            foreach (var shooter in (string[])["pea_straw", "cedar_slingshot"]) TakeInHand(shooter);          // the pier lends its own
            var (one, own, met) = (Creature(name), cPlayer.Instance.unit.hurtAble, 0);
            foreach (var other in Pool.GetAccessComponentList<cMonster>().Where(other => other != one).ToArray()) other.unit.root!.SetActive(false);
            Vector3 Body() => one.core.mainBodyCollider.bounds.middle;
            for (var i = 0; i < Shots; i++)
            {
                // Both healths are filled at each look, so nobody drops out, and health below the
                // maximum after the shot means that this shot has met. Height is left out of the
                // distance: a body at (3, 1, 4) is 5 away and counts as near. The hand must also
                // be ready to shoot again.
                game.Until(() =>
                {
                    (own.hp, one.unit.hurtAble.hp) = (own.maxHp, one.unit.hurtAble.maxHp);
                    return (Body() with { Y = 0 }).Length() < Close && cItemPicker.Instance.coolDown <= 0;
                }, "somebody near", 60);
                Assert.That(AnglesTo(Body()).X, Is.LessThan(LowestDegrees), "seen above the things in the hand");
                ShootMoving(one.core.mainBodyCollider.owner);
                game.Step(0.7f);
                Look($"close-{name}-{i}");
                if (one.unit.hurtAble.hp < one.unit.hurtAble.maxHp) met++;
            }
            // Shots / 2 is a whole number, 2, so at least three of the five shots have to meet.
            Assert.That(met, Is.GreaterThan(Shots / 2));
        }
    }

    [Test]
    public void NobodyStaysInSomebodyElse()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley");
            Chance.source = new(4);
            SceneObject[] two = [.. Pool.GetAccessComponentList<cMonster>().Take(2).Select(monster => monster.core.owner)];
            game.Step(10);                                  // both have come by now, and go to and fro on one line from here on
            // Puts one right into the other, gives them 8 seconds to part, and then follows the
            // smallest distance for 10 seconds. A single moment of overlap is enough to fail.
            two[1].worldPosition = two[0].worldPosition;
            game.Step(8);
            var nearest = float.PositiveInfinity;
            for (var i = 0; i < 40; i++)
            {
                game.Step(0.25f);
                nearest = MathF.Min(nearest, Vector3.Distance(two[0].worldPosition, two[1].worldPosition));
            }
            Assert.That(nearest, Is.GreaterThan(1), "each has room of its own");

            var walker = two[0].Get<AStarMover>()!;
            (nearest, two[0].worldPosition) = (float.PositiveInfinity, new(0, 0, 12));
            // Five seconds in steps of a sixtieth. The walker goes from 12 to 5 along one line,
            // and the other is put back at 9 in every frame, so it can neither give way nor be
            // pushed off. The walker has to keep about 1.2 away and still arrive.
            for (var i = 0; i < 300; i++)
            {
                two[1].worldPosition = new(0, 0, 9);
                walker.CallMove(new(0, 0, 5));
                game.Step(1 / 60f);
                nearest = MathF.Min(nearest, Vector3.Distance(two[0].worldPosition, two[1].worldPosition));
            }
            Assert.That((nearest, two[0].worldPosition.Z), Is.EqualTo((1.2f, 5f)).Within(0.4f), "it goes around who stands in its way");

            two[1].SetActive(false);
            var widest = 0f;
            for (var i = 0; i < 600; i++)
            {
                // The one switched off is laid on the walker in every frame, where any push aside
                // would be strongest. Dividing by maxSpeed turns the way covered into seconds of
                // walking, so the check below reads as two frames' worth for each step.
                var start = two[1].worldPosition = two[0].worldPosition;
                game.Step(1 / 60f);
                widest = MathF.Max(widest, Vector3.Distance(start, two[0].worldPosition) / walker.maxSpeed);
            }
            Assert.That(widest, Is.InRange(1.9f / 60, 2.1f / 60), "it walks its two steps a frame, and none aside for one who has gone");
        }
    }

    [Test]
    public void TheMarkAroundACreatureLeavesItsNameFree()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley");
            var slime = Creature("scallion_slime");
            game.Until(() => slime.monsterMind.currentMainTarget is not null, "a fight");
            (slime.monsterMind.canRun, slime.core.aStarMonsterMover!.canMove) = (false, false);
            // The slime can no longer run or move by itself, so it stays here, straight ahead,
            // while the mark and its name are compared on the screen.
            slime.unit.root!.worldPosition = new(0, 0, 7);
            TapOn(slime.core.mainBodyCollider.bounds.middle);
            game.Step(1);
            Look("lock");
            var name = slime.ui!.nameText!.rect;
            var (from, to) = (name.OnScreen(0, 0), name.OnScreen(1, 1));
            var bars = slime.lockableObjectComponent!.MyMark!.sideImages.Select(bar => bar.OnScreen(0.5f, 0.5f)).ToList();
            // Name and lock have to be there first; otherwise the check below could pass with
            // nothing to compare. That one looks at the middle of each bar, which must lie outside
            // the rectangle between the name's two corners.
            Assert.That((name.owner.isActive, slime.lockableObjectComponent.Locking), Is.EqualTo((true, true)));
            Assert.That(bars.Where(bar => bar.X > from.X && bar.X < to.X && bar.Y > from.Y && bar.Y < to.Y), Is.Empty);
        }
    }

    [Test]
    public void SlimesAreCalmed()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley");
            Chance.source = new(4);                         // else they may be calm before one of them has backed off
            Look("slimes-0");
            // Distinct folds equal pairs into one, so a single (true, true) means that all
            // creatures have both. A stage without creatures gives an empty list and fails.
            Assert.That(Pool.GetAccessComponentList<cMonster>()
                .Select(monster => (monster.directionUi.IsAlive(), monster.lockableObjectComponent?.MyMark is { } mark && mark.IsAlive()))
                .Distinct(), Is.EqualTo([(true, true)]), "each can be pointed out, and locked on");
            TakeInHand("pea_straw");
            var (health, seconds, backs, faces) = (cPlayer.Instance.unit.hurtAble, 0f, 0, 0);
            // No shot is fired until one has been seen facing the player, or 40 seconds are over.
            // The count of seconds goes on into the next loop, which therefore ends at 110 in all
            // and not after 110 more.
            for (; seconds < 40 && faces == 0; seconds += 0.25f)            // first they may come, strike and back off
            {
                game.Step(0.25f);
                Watch();
            }
            for (; seconds < 110 && !cAdventureObjective.Instance.objectiveCompleted; seconds += 1)
            {
                if (Nearest() is { root: { } slime }) ShootMoving(slime, Vector3.UnitY * 0.6f);
                game.Step(0.8f);
                if ((int)seconds % 5 == 0) Look($"slimes-{(int)seconds + 1:000}");
                Watch();
            }
            Assert.That(cAdventureObjective.Instance.objectiveCompleted, () => string.Join(" | ", Log.Errors));
            Assert.That(health.hp, Is.InRange(1, health.maxHp), "they have tried");
            Assert.That((faces > 0, backs), Is.EqualTo((true, 0)), "who has backed off turns round to the player");

            // Looks once at those who have backed off and adds each to faces or backs; the same
            // creature counts again at the next look. A slime at (0, 0, 6) looking along (0, 0,
            // -1) towards a player at the origin gives 6, so it faces. Zero or less counts as
            // turned away.
            void Watch()
            {
                foreach (var one in Pool.GetAccessComponentList<cMonster>().Where(IsSneakingUp))
                    if (Vector3.Dot(one.core.owner.forward, cPlayer.Instance.unit.position - one.unit.position) > 0) faces++;
                    else backs++;
            }
        }
    }
}
