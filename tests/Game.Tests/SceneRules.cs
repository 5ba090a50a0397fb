/*
 * Builds small scenes from the content, lets a Headless game step through them and checks where
 * their things end up. Start empties the error log and offers the text keys before the game is
 * made; End disposes the game and then wants the log empty, so a logged error fails a test whose
 * own checks have passed. Tests that must see what happens between two frames use single host
 * steps instead of seconds.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Small scenes from the content, played to their end.</summary>
public class SceneRules
{
    Headless _game = null!;

    [SetUp]
    public void Start()
    {
        Log.Errors.Clear();
        TextKey.Offer(new Content(Path.Combine(AppContext.BaseDirectory, "content")));
        _game = new();
    }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }

    [Test]
    public void ABallKnocksTheSkittlesOverAndAllComesToRest()
    {
        Content.Current["Skittles"].Make();
        var skittles = _game.All("Skittle").ToList();
        _game.Step(0.5f);
        // An up.Y above 0.99 allows a lean of about 8 degrees; below 0.5 a skittle has tipped by
        // more than 60.
        Assert.That(skittles.Count(skittle => skittle.up.Y > 0.99f), Is.EqualTo(10));
        _game.Step(20);
        Assert.That(skittles.Count(skittle => skittle.up.Y < 0.5f), Is.GreaterThan(6));
        foreach (var thing in skittles.Concat(_game.All("Crate")).Concat(_game.All("marble")))
            Assert.That((thing.Get<Body>()!.isResting, thing.position.Y > -0.1f), Is.EqualTo((true, true)), thing.name);
    }

    [Test]
    public void EveryFlightThroughTheGateWakesItOnce()
    {
        var scene = Content.Current["GateFlight"].Make();
        var (light, plane) = (scene.Find("lamp")!, scene.Find("plane")!.Get<SplineFollower>()!);
        var woken = 0;
        _game.host.Step();
        // The distance grows on from lap to lap. The loop ends one unit before the fourth lap
        // does, and wasOn lets a lamp that stays lit for many frames count once.
        for (var wasOn = false; plane.distance < plane.spline!.length * 4 - 1;)
        {
            _game.host.Step();
            if (light.active && !wasOn) woken++;
            wasOn = light.active;
        }
        Assert.That((woken, light.active), Is.EqualTo((4, false)));
    }

    [Test]
    public void SomeoneWalksBetweenTheFlowersAndTheBench()
    {
        var scene = Content.Current["GardenWalk"].Make();
        var (walker, bench, flowers) = (scene.Find("walker")!, scene.Find("bench")!, scene.Find("flowers")!);
        _game.Step(1);
        Assert.That(walker.Get<Animator>()!.state, Is.EqualTo("move"));
        for (var round = 0; round < 2; round++)
            foreach (var goal in (SceneObject[])[bench, flowers])
            {
                // The 1200 steps only keep a lost walker from hanging the test; the check below
                // then fails and names the goal.
                for (var i = 0; i < 1200 && Vector3.Distance(walker.position, goal.position) > 1.5f; i++) _game.host.Step();
                Assert.That(Vector3.Distance(walker.position, goal.position), Is.LessThan(1.51f), $"at the {goal.name}");
            }
    }

    [Test]
    public void AShortPlayWaitsForATapAndOpensTheChest()
    {
        var scene = Content.Current["ShortPlay"].Make();
        var lid = scene.Find("lid")!;
        _game.Step(8);
        Assert.That((scene.Get<Timeline>()!.isPaused, lid.angles.X, scene.Find("gold")!.active), Is.EqualTo((true, 0f, false)));
        _game.Tap(scene.Find("hint")!);
        _game.Step(1.5f);
        Assert.That((lid.angles.X, scene.Find("gold")!.active, scene.Find("hint")!.active), Is.EqualTo((-105f, true, false)));
        _game.Step(5);
        Assert.That(scene.Get<Timeline>()!.isPlaying, Is.False);
    }
}
