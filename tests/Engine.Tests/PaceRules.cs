using SkiaSharp;

namespace Engine.Tests;

/// <summary>How finely a graphics card draws the world, by what its own clock tells.</summary>
public class PaceRules
{
    const double InTime = 1 / 60.0;
    static readonly SKSizeI Large = new(3840, 2160), Usual = new(1920, 1080);

    /// <summary>What a frame waits for besides the card: for nothing, until the screen shows it, or until it shows the one before.</summary>
    public enum Wait { Nothing, Screen, LastPicture }

    /// <summary>A player who looks around for some seconds at a time.</summary>
    sealed class Player
    {
        readonly Pace _pace = new(static () => InTime);
        int _frame;
        double _done, _shown;

        public string Scene = "town";
        /// <summary>Milliseconds for a million pixels of the world, and for one of the window.</summary>
        public double World = 1, Canvas = 0.3;
        /// <summary>Milliseconds of the processor for a frame, and of these to tell the card what to draw.</summary>
        public double Works = 6, Tells = 3;
        /// <summary>What the clock says, by what is true and by the frame.</summary>
        public Func<double, int, double> Clock = static (time, _) => time;
        /// <summary>Milliseconds that a frame takes longer.</summary>
        public Func<int, double> Held = static _ => 0;
        public Wait For;

        public float Look(SKSizeI window, int frames = 1000, int atOnce = 200, float wanted = 1)
        {
            for (var k = 0; k < frames; k++)
            {
                _frame += k % atOnce == 0 ? 100 : 1;
                float all = window.Width * window.Height / 1e6f, share = _pace.Fit(wanted, window, Scene), pixels = all * share * share;
                var card = World * pixels + Canvas * all + Held(k);
                var passed = Math.Max(Math.Max(card, Works) / 1000, InTime);
                if (For == Wait.Screen) passed = Math.Ceiling(passed / InTime - 1e-9) * InTime;
                if (For == Wait.LastPicture)
                {
                    _done = Math.Max(_done, _shown - InTime) + passed;
                    var next = Math.Max(_shown + InTime, Math.Ceiling(_done / InTime - 1e-9) * InTime);
                    (passed, _shown) = (next - _shown, next);
                }
                _pace.Note(new(_frame, Scene, pixels * 1e6f, all * 1e6f, Clock(card, k) / 1000, Tells / 1000, passed));
            }
            return _pace.Fit(wanted, window, Scene);
        }

        public double Frame(SKSizeI window, float share) => (World * share * share + Canvas) * window.Width * window.Height / 1e6;
    }

    [Test]
    public void AWeakCardDrawsALargeWorldCoarserAndInTime([Values(2, 3, 5)] double world, [Values] Wait waits)
    {
        var player = new Player { World = world, For = waits };
        var (share, seen) = (player.Look(Large), new HashSet<float>());
        Assert.That(share, Is.InRange(0.5f, 0.8f));
        Assert.That(player.Frame(Large, share), Is.LessThan(1000 * InTime));
        for (var k = 0; k < 20; k++) seen.Add(player.Look(Large));
        Assert.That(seen, Is.EqualTo(new[] { share }), "and stays so");
        Assert.That(player.Look(Usual), Is.EqualTo(1), "a small one has all its pixels");
        Assert.That(player.Look(Large, frames: 1), Is.EqualTo(share), "nobody learns that twice");
    }

    static readonly (string, Player)[] Strong =
    [
        ("a strong card", new() { World = 0.2, Canvas = 0.1 }),
        ("just in time", new() { World = 1.6, Canvas = 0.3 }),
        ("a frame that takes a second", new() { Held = static k => k == 150 ? 1000 : 0 }),
        ("another program for a second", new() { Held = static k => k % 200 is > 60 and < 120 ? 20 : 0 }),
        ("it wakes up", new() { Held = static k => k % 200 < 15 ? 20 : 0 }),
        ("the processor is too slow", new() { World = 0.2, Works = 30, Tells = 20, Clock = static (time, _) => time + 20 }),
        ("and the card rests meanwhile", new() { World = 1, Works = 30, Tells = 5 }),
        ("a clock that stands", new() { World = 3, Clock = static (_, _) => 0 }),
        ("a clock that counts something else", new() { World = 3, Clock = static (_, k) => k * 1e6 }),
        ("a clock that goes too fast", new() { Clock = static (time, _) => time * 3 }),
        ("and the screen is waited for", new() { World = 1, Works = 30, Tells = 5, For = Wait.Screen }),
    ];

    [Test]
    public void NobodyElseLosesAPixel([Range(0, 10)] int which)
        => Assert.That(Strong[which].Item2.Look(Large), Is.EqualTo(1), Strong[which].Item1);

    /// <summary>While another program was busy there, say.</summary>
    [Test]
    public void WhatHeldUpASmallWindowIsForgottenInALargeOne()
    {
        var player = new Player { Held = static _ => 30 };
        Assert.That(player.Look(new(450, 800)), Is.LessThan(1));
        player.Held = static _ => 0;
        Assert.That(player.Look(Large), Is.EqualTo(1));
    }

    [Test]
    public void ARoomKeepsThePixelsThatATownCannotHave()
    {
        var player = new Player { World = 3 };
        var inTown = player.Look(Large);
        (player.Scene, player.World) = ("room", 1);
        Assert.That(player.Look(Large), Is.EqualTo(1));
        player.Scene = "town";
        Assert.That(player.Look(Large, frames: 1), Is.EqualTo(inTown).And.LessThan(1));
    }

    /// <summary>Finer edges are for as long as the card has time for them.</summary>
    [TestCase(0.1, 2, 2)]
    [TestCase(3, 1, 1.8f)]
    public void FourTimesThePixelsAreForThoseWhoHaveTime(double world, float least, float most)
        => Assert.That(new Player { World = world }.Look(Usual, wanted: 2), Is.InRange(least, most));
}
