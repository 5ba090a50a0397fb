/*
 * Records what a crowded firework_fox fight sends to the speaker and checks that its peak stays
 * below 1. The recorder must be in place before Begin, and over sixty entries must be heard, so
 * silence cannot pass.
 */
namespace Streetlore.Tests;

partial class AdventureRoad
{
    [Test]
    public void ManyShotsAtOnceDoNotClip()
    {
        using (game = new Headless())
        {
            var sound = new Recorder();
            game.host.device.speaker = sound;
            Begin("firework_fox", () => game.Run(() => Pack("firework_fox", "lotus_bun", "bouncy_ball", "bubble_blaster")));
            for (var i = 0; i < 60; i++)
            {
                if (Pool.GetAccessComponentList<cMonster>().Find(monster => monster.unit.IsAlive) is { } fox) AimShot(Spot(fox));
                Use("bubble_blaster");
                game.Step(0.3f);
            }
            sound.Tell("busiest fight");
            Assert.That(sound.Heard, Has.Count.GreaterThan(60));
            Assert.That(sound.Peak, Is.LessThan(1));
        }
    }
}
