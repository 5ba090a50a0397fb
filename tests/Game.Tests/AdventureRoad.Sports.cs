/*
 * Plays the quiz, drone, parcel, chair and fishing games by tapping, holding and throwing as a
 * player would, with the scripts' own fields read to decide the next move. Most steps go through
 * TapOn, which aims and then taps the middle of the screen. The loops have a fixed number of
 * rounds, so a game that gets stuck ends in a failed check and not in an endless run.
 */
using System.Numerics;

namespace Streetlore.Tests;

partial class AdventureRoad
{
    /// <summary>A short tap on something in the scene.</summary>
    void TapOn(SceneObject thing)
    {
        // Aiming puts the middle of the collider at the centre of the screen, where the tap then
        // lands; a thing without a Collider can't be tapped this way. The short step afterwards
        // gives the game time to respond.
        Aim(thing.Get<Collider>()!.bounds.middle);
        game.Tap(Device.Current.size / 2);
        game.Step(0.3f);
    }

    [Test]
    public void ABoardAsksAndCounts()
    {
        using (game = new Headless())
        {
            Begin("blue_and_orange");
            var quiz = Script<Prop_MultipleChoiceController>();
            Aim(quiz.startButton.bounds.middle);
            for (var half = 0; half < 2; half++) game.Tap(Device.Current.size / 2);
            game.Step(0.5f);
            Look("quiz-0");
            for (var i = 0; i < quiz.questions.Count; i++)
            {
                var right = quiz.questions[i].correctAnswerIndex;
                // The third question is answered wrongly on purpose, with the next choice; % 4
                // wraps it, so a right answer of 3 gives 0. That is why 5 of 6 is expected.
                TapOn(quiz.choiceButtons[i == 2 ? (right + 1) % 4 : right].owner);
                if (i is 0 or 2) Look($"quiz-{i + 1}");
                TapOn(quiz.choiceButtons[right].owner);     // nobody listens while it blinks
                // The next question needs this time to appear, or the following tap would still
                // meet the blinking one.
                game.Step(2);
            }
            Look("quiz-9");
            Assert.That((quiz.scoreText.text, quiz.scoreText.owner.isActive), Is.EqualTo(("5/6", true)));
            TapOn(quiz.startButton.owner);
            Assert.That((quiz.score, quiz.currentQuestionIndex, quiz.questionText.owner.isActive), Is.EqualTo((0, 0, true)));
        }
    }

    [Test]
    public void ADroneCatchesFiveBalls()
    {
        using (game = new Headless())
        {
            Begin("neighbours_games");
            var drone = Script<Prop_DroneGameController>();
            var onTheGround = drone.droneHeight.text;
            TapOn(drone.startButton.owner);
            Aim(drone.zone.worldPosition + Vector3.UnitY);
            Look("drone-0");
            game.Step(0.5f);
            // The indexes passed to Hold rely on the order of these children, so a new button of
            // the same size and shape would shift them.
            var buttons = drone.miniGameUI.children.Where(button => button.children.Count == 1 && button.rect!.width == 64).ToList();      // up, down, forward, back, left, right
            void Hold(int button, float seconds)
            {
                game.Press(buttons[button].rect!.OnScreen(0.5f, 0.5f));
                game.Step(seconds);
                game.Lift();
            }
            for (var i = 0; i < 400 && drone.miniGameUI.isActive; i++)
            {
                var way = drone.ballReference.position - drone.droneReference.position;
                // The time to hold is distance divided by speed: 0.6 too low at a speed of 2 means
                // 0.3 seconds up. Differences up to 0.15 are left alone.
                if (MathF.Abs(way.Y) > 0.15f) Hold(way.Y > 0 ? 0 : 1, MathF.Abs(way.Y) / drone.droneUpSpeed);
                // Atan2 with X first gives a heading of 0 along Z, growing towards X. The wrapping
                // below picks the shorter way round: a ball at -170 seen from 170 gives -340,
                // which becomes 20 to the right.
                var turn = (MathF.Atan2(way.X, way.Z) * 180 / MathF.PI - drone.droneReference.angles.Y) % 360;
                if (turn < -180) turn += 360;
                if (turn > 180) turn -= 360;
                if (MathF.Abs(turn) > 8) Hold(turn > 0 ? 5 : 4, MathF.Abs(turn) / drone.droneRotateSpeed);
                // Flies only a little way before height and heading are worked out again, so
                // errors don't add up.
                Hold(2, 0.2f);
                if (i == 2) Look("drone-1");
            }
            game.Step(1);
            Look("drone-2");
            Assert.That((drone.scoreText.text, drone.startUI.active, cAdventureObjective.Instance.toTriggerSuccessEvent!["MedalWon"]),
                Is.EqualTo(("5", true, 2)));
            Assert.That(drone.droneHeight.text, Is.EqualTo(onTheGround), "it has landed");
        }
    }

    [Test]
    public void ParcelsFromTheSkyAreMedalsToo() => Play("neighbours_games", () =>
    {
        if (MedalsLeft == 0) CheerForTheLast();
        // Use also taps the slot once it is selected, so it is called only while the net isn't in
        // hand.
        if (Bar.GetCurrentSlot().item?.itemName != "parcel_net") Use("parcel_net");
        // Both names are searched, since an instantiated copy has "(Clone)" added to its name. Of
        // those still alive, the one nearest to the world's origin is shot at, a little above its
        // position.
        if (game.All("FallingParcel").Concat(game.All("FallingParcel(Clone)")).Where(parcel => parcel.IsAlive()).MinBy(parcel => parcel.worldPosition.Length()) is { } near) ShootMoving(near, Vector3.UnitY * 0.6f);
    }, 200, () => $"{cAdventureScene.Instance.score}");

    [Test]
    public void AChairFliesOverTheLine()
    {
        using (game = new Headless())
        {
            Begin("neighbours_games");
            var chair = Script<Quorvel_Controller>();
            var crate = Pool.GetAccessComponentList<cProp>().First(prop => prop.propName == "wooden_crate");
            while (crate is { Released: false, hp: > 0 }) ThrowAt(crate.present!.colliderObject.bounds.middle);
            game.Until(() => SlotOf("hop_cracker")?.item?.amount == 5, "what was in the crate");
            game.Tap(SlotOf("hop_cracker")!.owner);
            game.Step(0.5f);
            // SlotOf gives null once the amount is 0, so this ends when the crackers are used up,
            // or after 20 throws.
            for (var i = 0; i < 20 && SlotOf("hop_cracker") is not null; i++) ThrowAt(chair.chairCenterPos.worldPosition + Vector3.UnitY * (i % 2 == 0 ? 0.3f : -0.4f));      // evenly, or it only spins
            game.Step(1);
            Look("chair-0");
            Assert.That((MedalsLeft, chair.clickToAction.owner.active), Is.EqualTo((3, false)), "first the games");
            FinishTheGoal();
            game.Until(() => chair.clickToAction.owner.active, "the button");
            Look("chair-1");
            // Remembered just before the flight, so points from the medals don't count towards the
            // 300 it must bring.
            var score = cAdventureScene.Instance.score;
            TapOn(chair.clickToAction.owner);
            game.Step(3);
            Look("chair-2");
            game.Until(() => NewBattleResultUI.HasInstance, "the results");
            Assert.That(cAdventureScene.Instance.score, Is.GreaterThan(score + 300), "over the line, and on");
        }
    }

    [Test]
    public void ACarpNibblesAndIsLanded()
    {
        using (game = new Headless())
        {
            Begin("gone_fishing");
            game.Step(4);
            foreach (var gull in Pool.GetAccessComponentList<cMonster>()) gull.unit.hurtAble.hp = 0;        // no worry of this test
            var (pond, patience) = (Script<Fishing_FishingSystem>(), 0);
            Look("pond-0");
            for (var i = 0; i < 500 && !cAdventureObjective.Instance.objectiveCompleted; i++)
            {
                // Casts if there is no hook, or on the thirteenth round in which no fish is near
                // it. Patience starts afresh only with a new cast, so quiet rounds add up even
                // when a fish comes by in between.
                if (pond.hook is null || pond.nearFishes.Count == 0 && ++patience > 12)
                {
                    // The point lies 2 units in front of the fish along its own Z axis, whichever
                    // way it is facing.
                    Shoot(pond.fishes.First(fish => fish.canBeAttracted).owner.TransformPoint(new(0, 0, 2)));       // beside it: a splash scares them
                    game.Step(1);
                    patience = 0;
                }
                else if (pond.targetFish is { status: "eatBait" or "onHook" }) TapOn(pond.fishTank);
                else game.Step(0.3f);
                if (i % 4 == 1) Look($"pond-{i:000}");
            }
            Look("pond-end");
            Assert.That((cAdventureObjective.Instance.objectiveCompleted, pond.fishes.Count), Is.EqualTo((true, 11)),
                () => $"{pond.hook?.status} {string.Join(" ", pond.fishes.Select(fish => fish.status))}");
        }
    }
}
