/*
 * Loads workshop scenes into a client, steps time forward, and checks what the tools in them have
 * worked out: which map cells a building covers, in which order a log grows, what a tool says
 * without a camera. The effect tests need no server; they compare shader values and particles
 * before and after a limit of distance or time. Pictures are written when STREETLORE_PICTURES is
 * set.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The trial scenes and tools of the workshop.</summary>
public class WorkshopRules : WithServer
{
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");
    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    void Open(string scene)
    {
        Scenes.Load(scene);
        game.Until(() => Scenes.active == scene, scene);
        game.Step(0.5f);
    }

    [Test]
    public void ABuildingKnowsItsCells()
    {
        Config.defaultApiUrl = server.address;
        Open("BuildingCells");
        var building = Host.Current.roots.SelectMany(root => root.children.Append(root)).Select(thing => thing.Get<GetBuildingS2Cell>())
            .First(found => found is not null)!;
        game.Until(() => building.checkedComplete, "the cells", 60);
        Look("workshop-cells");
        var inside = building.checkers.Where(point => point.inside).ToList();
        foreach (var point in building.checkers)
        {
            // Measured in the building's own space, so its turn and place don't matter. The
            // footprint reaches 13 along X and 8 along Z: a point at 12 and 7 is inside, one at 12
            // and 9 is not.
            var at = building.owner.InverseTransformPoint(point.owner.worldPosition);
            Assert.That(point.inside, Is.EqualTo(MathF.Abs(at.X) < 13 && MathF.Abs(at.Z) < 8), $"{at}");
        }
        // The groups must add up to the points inside; a point filed twice or left out would show
        // here.
        Assert.That(building.s2CellGroup.Values.Sum(group => group.Count), Is.EqualTo(inside.Count));
        var middle = inside.MinBy(point => point.owner.worldPosition.LengthSquared())!;
        Assert.That(middle.s2Cell, Is.EqualTo($"{Engine.S2Cell.At(middle.myLat, middle.myLng, 20)}"));
        // The var pattern matches whatever comes, so it just names the screen point for its two
        // coordinates to be used.
        game.Tap(Camera.Main!.OnScreen(middle.owner.worldPosition) is var seen ? new Vector2(seen.X, seen.Y) : default);
        Assert.That(game.All("rays").Single().children, Has.Count.EqualTo(1), "one way out towards the east");
    }

    [Test]
    public void TheNewestLineStandsOnTop()
    {
        Open("ServiceTest");
        Assert.That(Test.Instance.logText.text, Does.StartWith("Start End\nStart get token\nThe services are ready"));
        Test.Instance.OnMessageReceived(null, new("the bay", "7"));
        Assert.That(Test.Instance.logText.text, Does.StartWith("Message ID: 7\nFrom: the bay\nStart End"));
        game.PressKey(Key.Escape);
        Assert.That(game.host.wantsToQuit, Is.True);
    }

    [Test]
    public void TheCodeToolAsksOnce()
    {
        Open("QrTest");
        Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo("No camera detected"));
        Look("workshop-codes");
    }
}

public class EffectScriptRules : GameTest
{
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    [Test]
    public void ThingsAppearWhileSomebodyIsNear()
    {
        var (target, thing) = (new SceneObject("target"), new SceneObject("thing"));
        var near = new SceneObject("near").Add(new SetShadervalues { target = target, objects = [thing], radius = 2 }) as SetShadervalues;
        float Moved() => Material.Of(thing).GetNumber("_Moved");
        game.Step(1);
        // Nothing has been moved yet, so the target is at distance 0, within the radius of 2, and
        // one second is enough to bring _Moved to 1.
        Assert.That((Moved(), Material.shared["_PositionMoving"].W), Is.EqualTo((1f, 0f)).Within(0.01f));
        target.worldPosition = new(9, 0, 0);
        // At 9 the target is out of reach, yet keep holds the value; without it the value falls to
        // 0 within two seconds.
        near!.keep = true;
        game.Step(1);
        Assert.That(Moved(), Is.EqualTo(1).Within(0.01f));
        near.keep = false;
        game.Step(2);
        Assert.That(Moved(), Is.EqualTo(0).Within(0.01f));
    }

    [Test]
    public void WhatComesIntoATriggerBurstsThere()
    {
        var emitter = new SceneObject("emitter");
        var wall = new SceneObject("wall") { position = new(0, 2, 0) };
        var trigger = (Collider)wall.Add(new Collider { size = new(4, 0.5f, 4), isTrigger = true });
        var particles = (Particles)emitter.Add(new Particles { burst = 5, seconds = 0.1f, life = new(3), speed = new(2), spread = 0,
            triggers = [trigger] });
        emitter.Add<ParticleImpactHandler>();
        // At speed 2 the particles are about 1 high after half a second and about 2 high, at the
        // trigger, after 1.1. Their life of 3 seconds is not over by then, so age can't be what
        // removes them.
        game.Step(0.5f);
        Assert.That(particles.alive.Length, Is.EqualTo(5));
        game.Step(0.6f);
        Assert.That(particles.alive.Length, Is.Zero);
    }

    [Test]
    public void ParticlesComeHomeAfterAWhile()
    {
        var emitter = new SceneObject("emitter");
        var particles = (Particles)emitter.Add(new Particles { burst = 1, seconds = 0.1f, life = new(2), speed = new(1), spread = 0 });
        emitter.Add(new ReturnToCenter { returnSpeed = 3 });
        // The turn comes between 0.9 and 1.1 seconds, in a life of 2; the velocity goes from 1 to
        // -3, the size of returnSpeed.
        game.Step(0.9f);
        Assert.That(particles.alive[0].velocity.Y, Is.EqualTo(1).Within(0.01f), "its own way at first");
        game.Step(0.2f);
        Assert.That(particles.alive[0].velocity.Y, Is.EqualTo(-3).Within(0.01f));
    }

    [Test]
    public void TheSceneShowsThemAll()
    {
        Scenes.Load("EffectScripts");
        game.Step(3);
        Assert.That(game.All("plane"), Is.Not.Empty);
        if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, "workshop-effects.png"));
    }
}
