/*
 * Plays short spans of game time on a Headless game and looks at what particles, trails, ribbons
 * and sprites have left in the air or on the picture. Start empties the static log before it makes
 * the game, and End disposes of the game before it reads the log, so an error logged anywhere in
 * between fails the test. Throw hangs an emitter on a new object at height 5.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>How sparks, trails and the like come and go.</summary>
public class EffectRules
{
    Headless _game = null!;

    [SetUp]
    public void Start()
    {
        Log.Errors.Clear();
        _game = new();
    }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }

    static Particles Throw(Particles particles) => (Particles)new SceneObject("fountain") { position = new(0, 5, 0) }.Add(particles);

    [Test]
    public void ABurstLivesOnceAndTakesItsObjectAlong()
    {
        var ends = 0;
        // Emission ends at 0.2 s and the sparks at 0.5 s: at 0.4 s all 10 still fly and count as
        // playing, at 0.7 s the end has been told once. The object waits for the second emitter,
        // whose spark lives 1 s, and is gone by 1.2 s.
        var sparks = new Particles { burst = 10, life = new(0.5f), seconds = 0.2f, destroyAtEnd = true };
        sparks.stopped.Add(() => ends++);
        var later = new Particles { burst = 1, life = new(1) };
        Throw(sparks).owner.Add(later);
        _game.Step(0.4f);
        Assert.That((sparks.alive.Length, sparks.isPlaying), Is.EqualTo((10, true)));
        _game.Step(0.3f);
        Assert.That((sparks.alive.Length, ends, sparks.IsAlive()), Is.EqualTo((0, 1, true)), "the other emitter still has one in the air");
        _game.Step(0.5f);
        Assert.That((ends, sparks.IsAlive()), Is.EqualTo((1, false)));
    }

    [Test]
    public void ARateLoopsUntilItIsStopped()
    {
        var smoke = Throw(new() { rate = 20, life = new(0.5f), seconds = 0.3f, loop = true });
        _game.Step(2);
        // A rate of 20 with lives of 0.5 s keeps 20 * 0.5 = 10 in the air.
        Assert.That(smoke.alive.Length, Is.EqualTo(10).Within(2));
        smoke.Stop();
        // Only those born in the last 0.3 s before the stop are left, about 20 * 0.3 = 6.
        _game.Step(0.2f);
        Assert.That(smoke.alive.Length, Is.InRange(3, 8), "those in the air fly on");
        _game.Step(0.5f);
        Assert.That(smoke.isPlaying, Is.False);
    }

    [Test]
    public void ABurstComesWhereItsObjectIsPutOnceItIsMade()
    {
        // Place and scale are set after the emitter is added but before the first step, so the
        // burst must not come out while adding.
        var sparks = Throw(new() { burst = 5, life = new(9), speed = default });
        (sparks.owner.position, sparks.owner.scale) = (new(0, 0, 40), new(0.5f));
        _game.Step(0.1f);
        Assert.That((sparks.alive.Length, sparks.alive[0].position, sparks.alive[0].size), Is.EqualTo((5, new Vector3(0, 0, 40), 0.05f)));
    }

    [Test]
    public void OthersMaySteerWhatFlies()
    {
        var hearts = Throw(new() { burst = 3, life = new(9), speed = default });
        _game.Step(0.1f);
        // By reference, so that the velocity reaches the emitter's own particles and not copies.
        foreach (ref var heart in hearts.alive) heart.velocity = new(2, 0, 0);
        hearts.alive[0].remaining = 0;
        _game.Step(1);
        Assert.That(hearts.alive.Length, Is.EqualTo(2));
        Assert.That(Vector3.Distance(hearts.alive[0].position, new(2, 5, 0)), Is.LessThan(0.01f), "in the world, where its object stands");
    }

    [Test]
    public void ATrailFollowsAndFades()
    {
        var ball = new SceneObject("ball");
        var trail = (Trail)ball.Add(new Trail { seconds = 0.5f });
        for (var k = 0; k < 60; k++)
        {
            ball.position += new Vector3(0.1f, 0, 0);
            _game.Step(1 / 60f);
        }
        // 60 frames of 0.1 bring the head to 6; the tail is 0.5 s or 30 frames old, so it lies 3
        // behind.
        Assert.That((trail.points[0].X, trail.points[^1].X),
            Is.EqualTo((6f, 3f)).Using<(float, float)>((a, b) => MathF.Abs(a.Item1 - b.Item1) < 0.01f
                && MathF.Abs(a.Item2 - b.Item2) < 0.25f));
        _game.Step(1);
        Assert.That(trail.points, Has.Count.LessThanOrEqualTo(2), "at rest there is nothing to see");
    }

    [Test]
    public void PicturesShowThemToo()
    {
        var file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "shot.png");
        new SceneObject("eye") { position = new(0, 0, -5) }.Add<Camera>();
        new SceneObject("path").Add(new Ribbon { points = [new(-1, 0, 0), new(1, 0, 0)], widths = [1], colors = [SKColors.Red] });
        new SceneObject("mark") { position = new(0, 1.5f, 0) }.Add(new Sprite { picture = Textures.Dot, color = SKColors.Blue });
        _game.Screenshot(file);
        using var shot = SKBitmap.Decode(file);
        // The origin is seen at the middle, and 1.5 up lies 333 - 160 = 173 pixels above it from a
        // distance of 5.
        Assert.That((shot.GetPixel(187, 333), shot.GetPixel(187, 160)), Is.EqualTo((SKColors.Red, SKColors.Blue)));
    }
}
