/*
 * Tries out street toys and checks what they pay. Play puts a fresh playground into _playground,
 * builds a toy from content and sets its pay; the test then shoots, taps or lets time pass and
 * reads two counters there: currentIdeaPoint for what has been won, and possibleGetPoint for what
 * is still to be had. Play has to run before anything else touches _playground, since the field is
 * null until then. Shots made by Shoot go straight to a thing's ShootReactor, and several tests
 * act twice to prove that a prize is paid once.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The games of playgrounds that are one big toy.</summary>
public class StreetGameRules : GameTest
{
    cAdventureHerePlayground _playground = null!;

    T Play<T>(string toy, int pays = 1) where T : EntertainmentElement
    {
        _playground = Pool.AddEntity("playground").AddComponent<cAdventureHerePlayground>();
        (_playground.currentIdeaPoint, _playground.targetIdeaPoint, _playground.ended, _playground.entertainmentGroup) = (0, 99, false,
            new SceneObject("group"));
        var game = Content.Current["street/" + toy].Make().Get<T>()!;
        game.Setup(pays, 0);
        // Asked after Setup, because the pay handed over there can change the maximum.
        _playground.possibleGetPoint = game.GetPossibleMaxPoint();
        return game;
    }

    [Test]
    public void ASlimeComesApartUntilNothingIsLeft()
    {
        var pen = Play<slimeSystem>("BouncingSlime");
        game.Step(0.1f);
        var paid = new List<int>();
        // Listed anew on each call, since a hit adds and removes slimes; an empty list ends the
        // loop below.
        List<Slime> All() => [.. pen.pen.children.Select(thing => thing.Get<Slime>()).OfType<Slime>()
            .Where(one => one.owner.isActive && one.IsAlive())];
        while (All() is [var slime, ..])
        {
            var before = _playground.currentIdeaPoint;
            slime.OnShoot(null, slime.owner.worldPosition - Vector3.UnitZ);
            slime.OnShoot(null, slime.owner.worldPosition); // two shots at once are one hit
            paid.Add(_playground.currentIdeaPoint - before);
            game.Step(0.5f);
            Assert.That(All().Select(one => MathF.Max(MathF.Abs(one.owner.position.X), MathF.Abs(one.owner.position.Z))),
                Has.All.LessThan(7), "they stay in their pen");
        }
        // One slime becomes two and those become four, so seven hits pay 1, then 2 twice, then 3
        // four times, 17 together.
        Assert.That((paid.Order(), _playground.possibleGetPoint), Is.EqualTo((new[] { 1, 2, 2, 3, 3, 3, 3 }, 3)));
    }

    /// <summary>
    /// The right stone at once pays 4, three seconds later 3, and a wrong one still pays 1.
    /// </summary>
    [TestCase(true, 0, 4)]
    [TestCase(true, 3, 3)]
    [TestCase(false, 0, 1)]
    public void TheFoxIsFoundOnce(bool isRight, float late, int pays)
    {
        var set = Play<SwipeAndGuessSet>("FiveStones");
        var lengths = new List<float>();
        game.Step(0.1f);
        Assert.That(set.balls.Select(ball => (ball.foxy.isActive, ball.stone.isActive)).Order(),
            Is.EqualTo(new[] { (false, true), (false, true), (false, true), (false, true), (true, false) }));
        // A click before the game starts; it must not count, as the zero further down checks.
        set.realOne.BallClick();
        set.StartClick(default);
        game.Until(() => set.status == SwipeAndGuessSet.SysStatus.Switching, "the first swap");
        game.Until(() =>
        {
            if (lengths.Count < set.rotateTimes) lengths.Add(MathF.Round(set.maxRotateTime, 3));
            return set.status == SwipeAndGuessSet.SysStatus.WaitForPick;
        }, "the question");
        // Each swap takes three quarters of the time of the one before, down to 0.4: 0.75 x 0.75 =
        // 0.5625, then 0.42, and 0.32 would be below the limit.
        Assert.That(lengths, Is.EqualTo(new[] { 1, 0.75f, 0.562f, 0.422f, 0.4f, 0.4f, 0.4f, 0.4f, 0.4f, 0.4f }).Within(0.001f));
        // Places lie 0.72 apart, so dividing gives whole numbers from -2 to 2, and two balls in
        // one place would show as a double.
        Assert.That(set.balls.Select(ball => MathF.Round(ball.owner.worldPosition.X / 0.72f)).Order(),
            Is.EqualTo(new[] { -2, -1, 0, 1, 2 }), "they hang in a row again");
        Assert.That(_playground.currentIdeaPoint, Is.Zero, "nobody had asked yet");
        game.Step(late);
        (isRight ? set.realOne : set.balls.First(ball => ball != set.realOne)).BallClick();
        // A second answer in the same round changes neither points nor correctAnswer.
        set.realOne.BallClick();
        game.Until(() => set.status == SwipeAndGuessSet.SysStatus.Switching, "the next round");
        Assert.That((_playground.currentIdeaPoint, set.correctAnswer), Is.EqualTo((pays, isRight ? 1 : 0)));
    }

    [Test]
    public void TheNeedlePaysWhileItIsInTheGreen()
    {
        var boiler = Play<AH_PressureGaugeSystem>("BoilerWatch");
        boiler.ApplyWater();
        boiler.ApplyWater();
        boiler.Run(0.1f);
        Assert.That(_playground.currentIdeaPoint, Is.Zero);
        boiler.ApplyFire();
        boiler.ApplyWater();
        Assert.That((boiler._waterLevel, boiler._pressureLevel), Is.EqualTo((0f, 0.44f)).Within(0.01f), "all is steam, and the fire rests");
        boiler.Run(0.1f);
        Assert.That((_playground.currentIdeaPoint, _playground.possibleGetPoint), Is.EqualTo((1, 9)));
        // Twenty pumps drive the needle beyond the green, where pressure goes no higher than 1 and
        // two seconds earn nothing.
        for (var i = 0; i < 20; i++) boiler.ApplyPump();
        boiler.Run(2);
        Assert.That((boiler._pressureLevel <= 1, _playground.currentIdeaPoint), Is.EqualTo((true, 1)), "too much is too much");
        _playground.ended = true;
        boiler.Run(6);
        Assert.That(_playground.currentIdeaPoint, Is.EqualTo(1), "it is over");
    }

    /// <summary>A shot with something that can do so much of this.</summary>
    static void Shoot(SceneObject thing, string attribute, int value)
    {
        // No flight or collision is involved: the bullet only carries the attribute and is
        // destroyed right after the reactor has seen it. The thing needs a ShootReactor, or the
        // call throws.
        var bullet = new SceneObject("shot").Add<NervousBullet>();
        bullet.SetUp(0, new(new() { pickingItemName = "bag", itemAttributes = new() { [attribute] = value } }, 0), 1);
        thing.Get<ShootReactor>()!.React!(bullet, thing.worldPosition);
        bullet.owner.DestroyNow();
    }

    [Test]
    public void TheKeyThiefGivesUpWhenItHasHadEnough()
    {
        var thief = Play<KeyMonster>("KeyThief", 5);
        var body = thief.collisionDetection.owner;
        Shoot(body, "heat", 50);
        Shoot(body, "atk", 40);
        Assert.That(thief.dead, Is.False, "nothing left is not below nothing");
        Shoot(body, "atk", 1);
        // One shot more than needed, so that paying 5 twice would be noticed.
        Shoot(body, "atk", 1);
        Assert.That(thief.dead, Is.True);
        game.Step(2);
        Assert.That((_playground.currentIdeaPoint, thief.owner.isActive), Is.EqualTo((5, false)));
    }

    [Test]
    public void ARockGigglesBeforeItPaysAndOnlyOnce()
    {
        var rock = (SimpleShootTarget)Play<PlaygroundGroup>("TicklishRock").elements[0];
        Shoot(rock.ReactorObject, "heat", 9);
        Shoot(rock.ReactorObject, "atk", 1);
        Shoot(rock.ReactorObject, "atk", 1);
        // The point comes between 1 and 1.5 seconds after the hits, and unlike the key thief the
        // rock stays active.
        game.Step(1);
        Assert.That(_playground.currentIdeaPoint, Is.Zero);
        game.Step(0.5f);
        Assert.That((_playground.currentIdeaPoint, _playground.possibleGetPoint, rock.owner.isActive), Is.EqualTo((1, 0, true)));
    }

    [Test]
    public void BunsFlyFromBothHandsAndPayInTheAir()
    {
        var cook = Play<SimpleAdventureSystem>("BunThrower").owner.FirstWithin<NuvLacrosseThrower>()!;
        // Finds buns by their colliders within 5 of the cook, so one that has gone farther is not
        // counted.
        List<NuvLacrosseBall> Buns()
            => [.. Physics.OverlapSphere(cook.owner.worldPosition, 5).Select(near => near.owner.Get<NuvLacrosseBall>())
                .OfType<NuvLacrosseBall>()];
        // With the animator stopped, only the OnShoot calls below throw.
        cook.ThrowerAnimator.speed = 0;
        foreach (var (type, balls) in new[] { (NuvLacrosseThrower.ShootType.Shoot_L, 1), (NuvLacrosseThrower.ShootType.Shoot_Up, 2),
            (NuvLacrosseThrower.ShootType.ALL, 0) })
        {
            cook.currentShootType = type;
            cook.OnShoot();
            var from = Buns().Select(bun => bun.owner.worldPosition.Y).ToList();
            game.Step(0.3f);
            // For ALL both lists are empty: TrueForAll is then true without running its lambda, so
            // Max is never asked of an empty list.
            Assert.That((Buns().Count, Buns().TrueForAll(bun => bun.owner.worldPosition.Y > from.Max() + 0.5f)), Is.EqualTo((balls, true)), $"{type}");
            // Clears the air for the next type, so that each count holds only its own throw.
            foreach (var bun in Buns()) Shoot(bun.owner, "atk", 1);
            game.Step(0.1f);
        }
        Assert.That((_playground.currentIdeaPoint, _playground.possibleGetPoint), Is.EqualTo((3, 17)));
        cook.currentShootType = NuvLacrosseThrower.ShootType.Shoot_R;
        cook.OnShoot();
        game.Step(2.2f);
        Assert.That(Buns(), Is.Empty, "nobody wanted it");
    }

    [Test]
    public void WhoTapsInTimeIsPaid()
    {
        var stretch = Play<Pravinel_FitnessGameSystem>("MorningStretch");
        var (points, grades) = (stretch.PointController, new List<Pravinel_FitnessPoint.TimingType>());
        var (played, ended) = (0, 0);
        stretch.Data.OnFitnessPointReact += point => grades.Add(point.Timing);
        stretch.Data.OnFitnessActionRemoved += () => played++;
        stretch.Data.OnFitnessGameFinish += () => ended++;
        stretch.StartGameButton.Get<TapReactor>()!.React!(default);
        // Seconds left on the timer at each tap: 0.1 is Perfect, 0.2 Good, 0.5 OK and 0.7 a Miss.
        var off = new Queue<float>([0.1f, 0.2f, 0.5f, 0.7f]);
        while (off.TryDequeue(out var early))
        {
            game.Until(() => points.points.Any(point => point.tapCollider.enabled && point.Timer <= early), "the next moment");
            var point = points.points.First(point => point.tapCollider.enabled);
            point.OnFitnessPointTap(default);
            // The second tap on the same point must add no grade; four points give exactly four
            // grades.
            point.OnFitnessPointTap(default);
        }
        Assert.That(grades, Is.EqualTo(new[] { Pravinel_FitnessPoint.TimingType.Perfect, Pravinel_FitnessPoint.TimingType.Good,
            Pravinel_FitnessPoint.TimingType.OK, Pravinel_FitnessPoint.TimingType.Miss }));
        Assert.That(_playground.currentIdeaPoint, Is.EqualTo(3), "a miss pays nothing");
        game.Until(() => ended == 1, "the end of the exercises");
        Assert.That((played, points.points.Count, stretch.StartGameButton.isActive), Is.EqualTo((8, 0, true)),
            "three to begin with and five by chance");
        stretch.GameStart();
        game.Until(() => points.points.Count > 0, "the next round");
    }

    /// <summary>
    /// The creature from place 3 matches the listed spawn point and pays 5; place 4 is not listed
    /// and pays nothing.
    /// </summary>
    [TestCase(3, 5)]
    [TestCase(4, 0)]
    public void CalmedCreaturesPayByTheirPlace(int place, int pays)
    {
        // Needed only for its playground and the 1 point it offers, which must still be there at
        // the end.
        Play<PlaygroundGroup>("TicklishRock");
        var point = new MonsterSpawnPoint { mPointID = 3 };
        new SceneObject("point").Add(point);
        new SceneObject("payer").Add(new AHMonsterIdeaPointSystem { monsterIdeaPoints = [new() { monsterSpawnPoint = point, point = 5 }] });
        var entity = Pool.AddEntity("slime");
        var slime = entity.AddComponent<cMonster>();
        (slime.mPointId, slime.unit) = (place, entity.AddComponent<cUnit>());
        slime.unit.transform = new SceneObject("slime");
        AHMonsterIdeaPointSystem.Instance.CheckMonsterDead(slime);
        Assert.That((_playground.currentIdeaPoint, _playground.possibleGetPoint), Is.EqualTo((pays, 1)), "what else there is to win stays");
    }
}
