using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The games of playgrounds that are one big toy.</summary>
public class StreetGameRules : GameTest
{
    cAdventureHerePlayground _playground = null!;

    T Play<T>(string toy, int pays = 1) where T : EntertainmentElement
    {
        _playground = Pool.AddEntity("playground").AddComponent<cAdventureHerePlayground>();
        (_playground.currentIdeaPoint, _playground.targetIdeaPoint, _playground.ended, _playground.entertainmentGroup) = (0, 99, false, new SceneObject("group"));
        var game = Content.Current["street/" + toy].Make().Get<T>()!;
        game.Setup(pays, 0);
        _playground.possibleGetPoint = game.GetPossibleMaxPoint();
        return game;
    }

    [Test]
    public void ASlimeComesApartUntilNothingIsLeft()
    {
        var pen = Play<slimeSystem>("BouncingSlime");
        game.Step(0.1f);
        var paid = new List<int>();
        while (pen.slimes.Count > 0)
        {
            var (before, slime) = (_playground.currentIdeaPoint, pen.slimes[0]);
            slime.OnShoot(slime.owner.worldPosition - Vector3.UnitZ);
            slime.OnShoot(slime.owner.worldPosition);       // two bags at once are one hit
            paid.Add(_playground.currentIdeaPoint - before);
            game.Step(0.5f);
            Assert.That(pen.slimes.Select(one => MathF.Max(MathF.Abs(one.owner.position.X), MathF.Abs(one.owner.position.Z))), Has.All.LessThan(7), "they stay in their pen");
        }
        Assert.That((paid.Order(), _playground.possibleGetPoint), Is.EqualTo((new[] { 1, 2, 2, 3, 3, 3, 3 }, 3)));
    }

    [TestCase(true, 0, 2)]
    [TestCase(true, 3, 1)]
    [TestCase(false, 0, 1)]
    public void TheBunIsFoundOnce(bool isRight, float late, int pays)
    {
        var table = Play<SwipeAndGuessSet>("FiveSteamers");
        game.Step(0.1f);
        table.BallPicked(table.realOne);
        Assert.That(_playground.currentIdeaPoint, Is.Zero, "nobody has asked yet");
        table.StartClick();
        game.Until(() => table.status == SwipeAndGuessSet.SysStatus.WaitForPick, "the question");
        Assert.That(table.balls.Select(ball => MathF.Round(ball.owner.position.X, 2)).Order(), Is.EqualTo(new[] { -2.4f, -1.2f, 0, 1.2f, 2.4f }), "they stand in a row again");
        game.Step(late);
        var pick = isRight ? table.realOne : table.balls.First(ball => ball != table.realOne);
        table.BallPicked(pick);
        table.BallPicked(table.realOne);
        Assert.That((_playground.currentIdeaPoint, table.correctAnswer), Is.EqualTo((pays, isRight ? 1 : 0)));
        game.Until(() => table.status == SwipeAndGuessSet.SysStatus.Switching, "the next round");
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
        Assert.That(_playground.currentIdeaPoint, Is.EqualTo(1));
        for (var i = 0; i < 20; i++) boiler.ApplyPump();
        boiler.Run(2);
        Assert.That((boiler._pressureLevel <= 1, _playground.currentIdeaPoint), Is.EqualTo((true, 1)), "too much is too much");
    }

    [Test]
    public void TheKeyThiefGivesUpWhenItHasHadEnough()
    {
        var thief = Play<KeyMonster>("KeyThief", 5);
        thief.OnBulletHit(new() { ["heat"] = 50 });
        thief.OnBulletHit(new() { ["atk"] = 22 });
        Assert.That(thief.dead, Is.False);
        thief.OnBulletHit(new() { ["atk"] = 1 });
        thief.OnBulletHit(new() { ["atk"] = 1 });
        Assert.That(thief.dead, Is.True);
        game.Step(2);
        Assert.That((_playground.currentIdeaPoint, thief.owner.isActive), Is.EqualTo((5, false)));
    }
}
