/*
 * Checks small behaviours that scenes attach to objects: singletons, turning and following, things
 * that remove themselves, scaling, camera stacks, shadows, the server's clock and the debug log.
 * Put makes an object with one behaviour on it, and Eye adds a main camera for the tests that need
 * one. Time moves only when a test steps the game or its host, so a check before a step sees what
 * happens at once, and one after it what happens in a frame.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Behaviours that scenes put on their things.</summary>
public class StageThingRules : GameTest
{
    /// <summary>
    /// Counts its initialisations, so a copy that was turned away can be told by its 0.
    /// </summary>
    sealed class Keeper : SingletonBehaviour<Keeper> { public int started; public override void Initialise() => started++; }
    sealed class Clockwork : SingletonBehaviourNoDestroy<Clockwork>;

    /// <summary>
    /// The position is set before the behaviour is added, so the behaviour finds its object in
    /// place from the beginning.
    /// </summary>
    static T Put<T>(string name, Vector3 at = default) where T : Behaviour, new() => new SceneObject(name) { position = at }.Add<T>();

    SceneObject Eye(Vector3 at)
    {
        var eye = new SceneObject("eye") { position = at };
        eye.Add<Camera>();
        eye.Add<MainCamera>();
        return eye;
    }

    [Test]
    public void ASceneHasOneKeeper()
    {
        var (first, second) = (Put<Keeper>("first"), Put<Keeper>("second"));
        // The copy is refused at once, without being initialised, but its object is only gone
        // after the next step.
        Assert.That((Keeper.Instance, second.started), Is.EqualTo((first, 0)));
        game.host.Step();
        Assert.That((second.IsAlive(), Keeper.Instance), Is.EqualTo((false, first)), "the end of a copy unregisters nobody");

        // The flag has to be set before the keeper is added, because adding decides whether it
        // yields to the first or takes its place.
        var newest = new Keeper { destroyIfExist = false };
        new SceneObject("newest").Add(newest);
        // The first is no longer the registered instance when it ends, so its end must not clear
        // the entry of its successor.
        first.owner.DestroyNow();
        Assert.That(Keeper.Instance, Is.SameAs(newest), "one that replaces the first stays when that one ends");
        newest.owner.DestroyNow();
        Assert.That(Keeper.HasInstance, Is.False);
    }

    [Test]
    public void SomeOutliveTheirScene()
    {
        var clockwork = Put<Clockwork>("clockwork");
        var keeper = Put<Keeper>("keeper");
        Scenes.Load("Workshop");
        game.Until(() => Scenes.active == "Workshop");
        // The survivor of the old scene still holds the place, so a copy made in the new scene is
        // removed like any other.
        Put<Clockwork>("copy");
        game.host.Step();
        Assert.That((Clockwork.Instance, keeper.IsAlive(), game.All("copy").Any()), Is.EqualTo((clockwork, false, false)));
        Assert.That(MainCamera.Instance.cam, Is.SameAs(Camera.Main));
    }

    [Test]
    public void ThingsTurnToTheCamera()
    {
        var looking = Put<LootAtCam>("looking");
        // Angles unlike the default show that the behaviour leaves its object alone while there is
        // no camera.
        looking.owner.angles = new(10, 20, 30);
        game.host.Step();
        Assert.That(looking.owner.angles, Is.EqualTo(new Vector3(10, 20, 30)), "nobody to look at");
        Eye(new(3, 2, 4));
        var (high, flat) = (Put<LookAtCamWithHeight>("high"), Put<LookAtMainCameraInstance>("flat"));
        game.Step(0.1f);
        // Only x and z come from the camera, which stands at height 2; the height of 50 is the
        // behaviour's own.
        Assert.That(high.GetLookAtPosition(), Is.EqualTo(new Vector3(3, 50, 4)));
        // All stand at the origin, so the camera's position is also the direction to it. A dot
        // product of 1 means facing the camera, and -1 means facing exactly away.
        Assert.That(Vector3.Dot(looking.owner.forward, Vector3.Normalize(new(3, 2, 4))), Is.EqualTo(1).Within(1e-4));
        Assert.That(Vector3.Dot(flat.owner.forward, Vector3.Normalize(new(3, 2, 4))), Is.EqualTo(-1).Within(1e-4),
            "it looks the way the camera looks");
    }

    [Test]
    public void ACameraGlidesAfterItsTarget()
    {
        var follower = Put<TraceObjectCamera>("follower");
        (follower.target, follower.displacement) = (new SceneObject("target") { position = new(5, 0, 0) }, Vector3.UnitY);
        var before = 0f;
        for (var i = 0; i < 90; i++)
        {
            // Ten of the 90 frames last 0.2 seconds. A glide that moved by speed times frame time
            // without a limit could overshoot in these, and the range below would catch it.
            game.host.Step(i % 9 == 0 ? 0.2f : 1 / 60f);    // slow frames as well
            Assert.That(follower.owner.position.X, Is.InRange(before, 5), "never back, never beyond");
            before = follower.owner.position.X;
        }
        Assert.That(Vector3.Distance(follower.owner.position, new(5, 1, 0)), Is.LessThan(0.01));
    }

    /// <summary>
    /// At 20 degrees aside the thing is in view and goes; at 30 it is outside and stays. The edge
    /// of the view lies between the two.
    /// </summary>
    [TestCase(20, false)]
    [TestCase(30, true)]
    public void WhatWasSeenGoes(float degreesAside, bool stays)
    {
        Eye(default);
        var thing = Put<ViewDestroy>("thing", MathVog.AngleToVector3(degreesAside) * 4);
        game.Step(0.05f);
        Assert.That(thing.IsAlive(), Is.EqualTo(stays));
    }

    [Test]
    public void SomethingShowsThreeTimes()
    {
        var thing = Put<PerformCountDestroy>("thing");
        // A target of 2 allows two full showings, and the object goes in the course of the third.
        // The limit of 9 in the loop keeps the test from running forever if it never goes.
        thing.targetPerformTime = 2;
        var shown = 0;
        for (; thing.IsAlive() && shown < 9; shown++)
        {
            thing.owner.SetActive(true);
            game.host.Step();
            thing.owner.SetActive(false);
            game.host.Step();
        }
        Assert.That(shown, Is.EqualTo(3));
    }

    [Test]
    public void ThingsBounceInAndShrinkAway()
    {
        var sign = Put<ObjectPerformEasingScaleControl>("sign");
        sign.Perform();
        game.Step(0.2f);
        var halfway = sign.owner.scale.X;
        game.Step(0.5f);
        Assert.That((halfway is > 0 and < 1.2f, sign.owner.scale), Is.EqualTo((true, new Vector3(1.2f))));
        sign.BackImmediate();
        Assert.That((sign.owner.active, sign.owner.scale), Is.EqualTo((false, Vector3.Zero)));
        // The object was just set to scale zero, so the way back has to begin from the remembered
        // 1.2 and not from the current scale.
        sign.Back();
        Assert.That(sign.owner.scale.X, Is.GreaterThan(0.9f), "from the size that it remembers");
        game.Step(0.7f);
        Assert.That((sign.owner.active, sign.owner.scale), Is.EqualTo((false, Vector3.Zero)));
    }

    [Test]
    public void CamerasAndShadowsJoinIn()
    {
        var eye = Eye(default);
        var over = new SceneObject("over");
        over.Add(new Camera { isOverlay = true });
        over.Add<AssignCameraToMainCameraStack>();
        var house = Put<TurnOffMeshRendererCastShadow>("house");
        // The roof is a child of the house and has no behaviour of its own; the switch on the
        // house must reach it too.
        var roof = Material.Of(new SceneObject("roof", house.owner));
        game.host.Step();
        Assert.That(eye.Get<Camera>()!.stack, Is.EqualTo(new[] { over.Get<Camera>() }));
        house.TurnOffCastShadow();
        Assert.That((house.owner.Get<Material>()!.throwsShadow, roof.throwsShadow), Is.EqualTo((false, false)));
        house.TurnOnCastShadow();
        Assert.That((house.owner.Get<Material>()!.throwsShadow, roof.throwsShadow), Is.EqualTo((true, true)));
    }

    [Test]
    public void TheServersClockRunsOnByItself()
    {
        var time = Put<TimeService>("time");
        Assert.That(TimeService.Now, Is.EqualTo(DeviceClock.Now).Within(TimeSpan.FromSeconds(1)));
        var (clock, passed) = (TimeService.clock, TimeSpan.Zero);
        // The test moves this clock by hand. It is static, so it has to be put back even when a
        // check fails.
        TimeService.clock = () => passed;
        try
        {
            time.Setup(new() { now = "2024-05-01T12:00:00" });
            passed = TimeSpan.FromSeconds(90);
            // The server's time is eight hours ahead: 12:00 becomes 04:00, and the 90 seconds
            // since Setup make it 04:01:30.
            Assert.That(TimeService.Now, Is.EqualTo(new DateTime(2024, 5, 1, 4, 1, 30)));
            time.Setup(new() { now = "2024-05-01T20:00:00Z" });             // the clock of eight hours east, marked as ours
            // The Z is not taken at its word: 20:00 is again read as eight hours ahead, which
            // gives 12:00 UTC, here in local time. The 90 seconds don't count, as they passed
            // before this Setup.
            Assert.That(TimeService.Now, Is.EqualTo(new DateTime(2024, 5, 1, 12, 0, 0, DateTimeKind.Utc).ToLocalTime()));
        }
        finally { TimeService.clock = clock; }
    }

    [Test]
    public void TheDebugLogKeepsTheNewest()
    {
        DebugMessage.Clear();
        for (var i = 1; i <= 101; i++) DebugMessage.Log($"{i}");
        var lines = DebugMessage.Show().Split('\n');
        // The text begins with a line break, so the first line is empty. After it come the newest
        // 100 of the 101 messages, from 101 down to 2.
        Assert.That((lines[0], lines[1], lines[^1], lines.Length), Is.EqualTo(("", "101", "2", 101)));
        DebugMessage.Kill();
        Assert.That(DebugMessage.Show(), Is.Empty);
    }
}
