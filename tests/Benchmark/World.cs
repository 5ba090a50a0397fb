/*
 * Measures the cost of stepping a world: the garbage of a yard that has already run for ten
 * seconds, and a host step over resting boxes against the same step of the physics world alone.
 */
using System.Numerics;

namespace Streetlore.Benchmark;

static class World
{
    public static double SteadyGarbage()
    {
        using var game = new Headless();
        Content.Current["ThrowYard"].Make();
        game.Step(10);
        return Clock.Garbage(() => game.host.Step());
    }

    /// <summary>Seconds a physics step, and how long the physics library takes for the same heap alone.</summary>
    public static (double Ours, double Plain) Resting()
    {
        using var game = new Headless();
        Put(new(0, -0.5f, 0), new(200, 1, 200), null);
        // Boxes of 0.5 in 25 columns and 20 rows, 2 apart, so that none touches another; at height
        // 0.25 they stand on the floor, whose top is at 0.
        for (var i = 0; i < 500; i++) Put(new(i % 25 * 2, 0.25f, i / 25 * 2), new(0.5f), new Engine.Body());
        game.Step(10);
        var whole = Clock.Of(() => game.host.Step(Host.PhysicsSeconds), 1000);
        return (whole, Clock.Of(() => game.host.physics.world.Step(Host.PhysicsSeconds, multiThread: false), 1000));
    }

    static void Put(Vector3 at, Vector3 size, Engine.Body? body)
    {
        var thing = new SceneObject("thing") { position = at, active = false };
        if (body is not null) thing.Add(body);
        thing.Add<Collider>().size = size;
        thing.SetActive(true);
    }
}
