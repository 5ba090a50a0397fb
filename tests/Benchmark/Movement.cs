using System.Numerics;

namespace Streetlore.Benchmark;

static class Movement
{
    /// <summary>Seconds for the physics of a map of 1000 houses that slides under the player, and for one ray into it.</summary>
    public static (double Frame, double Ray) Map()
    {
        using var game = new Headless();
        var map = new SceneObject("map");
        for (var i = 0; i < 1000; i++)
        {
            var house = new SceneObject("house", map) { position = new(i % 32 * 20, 0, i / 32 * 20), layer = 17 };
            house.Add<Collider>().size = new(12, 30, 9);
        }
        var still = Clock.Of(() => game.host.Step(Host.PhysicsSeconds), 200);
        var sliding = Clock.Of(() =>
        {
            map.position += new Vector3(0.01f, 0, 0);
            game.host.Step(Host.PhysicsSeconds);
        }, 200);
        var ray = new Ray(new(0, 60, -30), new(0.3f, -0.2f, 1));
        return (sliding - still, Clock.Of(() => Physics.Raycast(ray, out _), 1000));
    }

    /// <summary>Seconds to scan the ground of an adventure, and to find a way across it.</summary>
    public static (double Scan, double Way) Walking()
    {
        using var game = new Headless();
        var scene = new SceneObject("yard");
        new SceneObject("ground", scene) { layer = 14 }.Add<Collider>().size = new(60, 1, 60);
        for (var i = 0; i < 40; i++)
        {
            var rock = new SceneObject("rock", scene) { layer = 11, position = new(i * 7 % 36 - 18, 1, i * 11 % 36 - 18) };
            rock.Add<Collider>().size = new(3, 2, 2);
        }
        var grid = scene.Add<PathGrid>();
        var corners = new List<Vector3>();
        return (Clock.Of(grid.Scan, 10), Clock.Of(() => grid.FindPath(new(-18, 0, -18), new(19, 0, 19), corners), 100));
    }

    /// <summary>Garbage of a frame in which 100 things tumble over each other.</summary>
    public static double TumblingGarbage()
    {
        using var game = new Headless();
        new SceneObject("ground").Add<Collider>().size = new(60, 1, 60);
        for (var i = 0; i < 100; i++)
        {
            var thing = new SceneObject("thing") { position = new(i % 5, 2 + i / 5, i % 7) };
            thing.Add<Body>().bounce = 0.9f;
            thing.Add<Collider>().size = new(0.8f);
        }
        game.Step(1);
        return Clock.Garbage(() => game.host.Step());
    }
}
