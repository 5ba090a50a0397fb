/*
 * Checks the generated town from the numbering of cells to the finished triangles. Tiles() makes a
 * new generator from the world's buildings, and Neighbourhood turns one of its tiles into meshes
 * without a window. The tile test runs a headless game in which a map asks for tiles around a
 * moving centre; the house tests work on the meshes directly. Chance has a fixed seed, so the
 * search for holes looks in the same directions each time.
 */
using System.Numerics;
using Jitter2.LinearMath;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>The town that grows wherever somebody walks.</summary>
public class CityRules
{
    [TestCase(49.703498679, 11.770681595, 0x47a1cbd595522b39ul)]
    [TestCase(45.486546517, -93.449700022, 0x52b30b71698e729dul)]
    [TestCase(34.364439040, 108.330699969, 0x3663f18a24cbe857ul)]
    [TestCase(-30.694551352, -30.048758753, 0x010a06c0a948cf5dul)]
    [TestCase(-25.285264027, 133.823116966, 0x2b2bfd076787c5dful)]
    [TestCase(-75.000000031, 0.000000133, 0xb09dff882a7809e1ul)]
    public void CellsAreNumberedAsEverywhere(double latitude, double longitude, ulong id)
    {
        var cell = S2Cell.At(latitude, longitude, 15);
        // The expected cells are finer than level 15, so Parent lifts them to the level that is
        // compared.
        Assert.That(cell, Is.EqualTo(new S2Cell(id).Parent(15)));
        var (north, east) = cell.center;
        // A cell's centre must lead back to the same cell, both when asked for at level 15 and by
        // way of the default level and its parent.
        Assert.That((S2Cell.At(north, east, 15), S2Cell.At(north, east).Parent(15)), Is.EqualTo((cell, cell)));
    }

    static CityTiles Tiles() => new(new WorldData(Path.Combine(AppContext.BaseDirectory, "world"), "").Buildings);

    [Test]
    public void TilesComeAsOneWalksAndGoBehindOne()
    {
        // The list of errors is static, so whatever earlier tests left in it must go before it is
        // checked here.
        Log.Errors.Clear();
        var (tiles, asked) = (Tiles(), 0);
        using var game = new Headless();
        var map = new SceneObject("map").Add<MapTiles>();
        var known = new Dictionary<string, Vector2>();
        var places = 0;
        map.Arrived += (tile, meshes) =>
        {
            places += meshes.places.Count;
            // A building's middle is relative to its tile, so the tile's position is added. The Id
            // as key counts a building once, even if it arrives twice.
            foreach (var building in meshes.buildings) known[building.Id] = new Vector2(tile.position.X, tile.position.Z) + building.middle;
        };
        map.Begin(22.28795, 114.16285, (zoom, x, y) =>
        {
            // The second request fails and all others succeed. The counter is interlocked because
            // requests may come from several threads.
            if (Interlocked.Increment(ref asked) == 2) throw new IOException("lost on the way");
            return Task.FromResult<Stream>(new MemoryStream(tiles.Make(zoom, x, y)));
        });
        map.reach = 500;
        game.Until(() => map.owner.children.Count >= 4, "four tiles");
        Assert.That((known.Count > 300, places > 0), Is.EqualTo((true, true)));
        Assert.That(Log.Errors, Is.Empty, "a tile that is lost on the way is asked for again");

        var (north, east) = map.ToDegrees(new(120, -40));
        Assert.That(Vector2.Distance(map.ToWorld(north, east), new(120, -40)), Is.LessThan(0.1f));

        // A copy is needed, because the map's own list changes as tiles come and go. The new
        // centre is ten times the reach away, so none of these tiles may stay.
        var before = map.owner.children.ToList();
        map.center = new(5000, 0);
        game.Until(() => before.TrueForAll(tile => !tile.IsAlive()), "the way back");
        Assert.That(Log.Errors, Is.Empty);
    }

    const int X = 53551, Y = 28590, Size = 560;

    /// <summary>A game without a window makes no walls, so they are looked at here.</summary>
    static TileMeshes Neighbourhood()
    {
        using var bytes = new MemoryStream(Tiles().Make(16, X, Y));
        return TileMeshes.Build(bytes, 16, X, Y, Size, new());
    }

    [Test]
    public void AHouseLooksTheSameEveryDay()
    {
        // Each call of Tiles() builds its own generator, so equal bytes cannot come from a shared
        // cache.
        Assert.That(Tiles().Make(16, X, Y), Is.EqualTo(Tiles().Make(16, X, Y)));
        var places = Tiles().PlacesNear(22.28795, 114.16285, 400);
        Assert.That(places.Select(place => place.Building), Is.Unique.And.Not.Empty);
    }

    [TestCase(true)]
    [TestCase(false)]
    public void HousesStandThereUntilSomethingElseDoes(bool isFar)
    {
        var tile = Neighbourhood();
        // The highest house is taken so that its absence shows in the highest corner of its
        // square.
        var house = tile.buildings.Where(house => house.Model is null).MaxBy(house => house.Height)!;
        var square = tile.SquareAt(house.middle);
        // Builds the one square again with the given facades and returns its highest corner. Max
        // throws on an empty sequence, so the square must keep some mesh even with all its houses
        // hidden.
        float Top(Facades facades) => tile.Again(square, isFar ? Detail.Far : Detail.Near, facades).Take(square).Max(baked => baked.Draft.bounds.High.Y);
        Assert.That(Top(new()), Is.GreaterThanOrEqualTo(house.Height));
        Assert.That(Top(new() { Hidden = [.. tile.buildings.Select(each => each.Id)] }), Is.LessThan(house.Height));
        Assert.That(Top(new() { Clearing = new(house.middle, 800) }), Is.LessThan(house.Height));
    }

    /// <summary>Only the outer sides of walls and roofs are drawn: where one is missing, the sky shines through.</summary>
    [Test]
    public void NobodyInAStreetSeesThroughAHouseOrATree()
    {
        // A back side counts as a hole when it is nearer than Far and no front side comes before
        // it or within Thin behind it. With a back at 10 metres, a front at 11 excuses it and a
        // front at 14 does not. Reach must stay above Far + Thin, 26.5, or an excusing front could
        // be missing from the list.
        const float Far = 25, Reach = 45, Thin = 1.5f;      // metres
        var tile = Neighbourhood();
        var chance = new Random(1);
        var (holes, looks) = (new List<string>(), 0);
        for (var square = 0; square < tile.across * tile.across; square++)
        {
            // Corners come three to a triangle, so Chunk(3) gives one side each.
            var sides = tile.Again(square, Detail.Near, new()).Take(square).Where(static baked => baked.Layer == Engine.Layer.Solid)
                .SelectMany(static baked => baked.Draft.Corners()).Select(static corner => corner.Place).Chunk(3)
                .Select(static side => new JTriangle(side[0], side[1], side[2])).ToList();
            for (var k = 0; k < 100; k++)
            {
                var at = new Vector2(chance.NextSingle(), chance.NextSingle()) * Size;
                // Points are thrown over the whole tile, and those outside the current square or
                // within a metre of a house are dropped.
                if (tile.SquareAt(at) != square || tile.buildings.Any(house => house.IsNear(at, 1))) continue;
                var eye = new Vector3(at.X, 1.7f, at.Y);
                var near = sides.FindAll(side => Vector3.Distance(side.ClosestPoint(eye), eye) < Reach);
                for (var look = 0; look < 500; look++, looks++)
                {
                    var (east, north) = MathF.SinCos(chance.NextSingle() * MathF.Tau);
                    // The level part has length 1 and the rise is between 0 and 2, so the look
                    // goes from level to about 63 degrees upwards, never down.
                    var way = Vector3.Normalize(new(east, chance.NextSingle() * 2, north));
                    float front = float.MaxValue, back = float.MaxValue;
                    foreach (var side in near)
                    {
                        // Both faces must be hit here, so nothing is culled. The sign of the
                        // normal against the look then tells front from back.
                        if (!side.RayIntersect(eye, way, JTriangle.CullMode.None, out _, out var away) || away < 0) continue;
                        if (Vector3.Dot(side.GetNormal(), way) < 0) front = MathF.Min(front, away);
                        else back = MathF.Min(back, away);
                    }
                    if (back < Far && back + Thin < front) holes.Add($"{eye + way * back} from {eye}");
                }
            }
        }
        // The count keeps the test from passing without having looked: at 500 looks a point, at
        // least 21 points must have been kept.
        Assert.That((looks > 10_000, string.Join('\n', holes)), Is.EqualTo((true, "")));
    }
}
