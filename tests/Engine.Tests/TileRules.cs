using NetTopologySuite.IO.VectorTiles.Mapbox;
using ProtoBuf;

namespace Streetlore.Tests;

/// <summary>Maps come from others, and not all that they hold is sound.</summary>
public class TileRules
{
    /// <summary>A command of a shape, and how often it comes.</summary>
    static uint Move(uint times) => times << 3 | 1;
    static uint Line(uint times) => times << 3 | 2;

    static Tile.Feature Street(uint word, params uint[] shape)
    {
        var street = new Tile.Feature { Type = Tile.GeomType.LineString };
        street.Geometry.AddRange(shape);
        street.Tags.AddRange([0, word]);
        return street;
    }

    [Test]
    public void ABrokenStreetCostsOnlyItself()
    {
        var layer = new Tile.Layer { Name = "transportation", Version = 2, Extent = 4096 };
        layer.Keys.Add("class");
        layer.Values.AddRange([new Tile.Value { StringValue = "path" }, new Tile.Value { StringValue = "primary" }]);
        layer.Features.AddRange(
        [
            Street(0, Move(1), 20, 20, Line(1), 2000, 2000),
            Street(0, Move(1), 20, 20, Line(134_000_000), 2000, 2000),          // would take 5 GB
            Street(0, Move(1), 20, 20),
            new() { Type = Tile.GeomType.Unknown },
            Street(7, Move(1), 20, 20, Line(1), 2000, 2000),
            Street(1, Move(1), 90, 20, Line(1), 2000, 2000),
        ]);
        var tile = new Tile();
        tile.Layers.Add(layer);
        using var bytes = new MemoryStream();
        Serializer.Serialize(bytes, tile);
        bytes.Position = 0;
        var before = GC.GetAllocatedBytesForCurrentThread();
        var content = new TileContent(bytes, 16, 53400, 28600, 500);
        Assert.That(content.streets.Select(street => street.Class), Is.EqualTo(new[] { "path", "primary" }));
        Assert.That(GC.GetAllocatedBytesForCurrentThread() - before, Is.LessThan(20_000_000));
    }

    /// <summary>A tile of the pole itself would have no size, and there would be no end of them.</summary>
    [TestCase(90), TestCase(-90)]
    public void AMapOfThePoleHasAnEnd(double latitude)
    {
        using var game = new Headless();
        var map = new SceneObject("map").Add<MapTiles>();
        map.Begin(latitude, 0, (_, _, _) => Task.FromException<Stream>(new IOException("nobody lives there")));
        Assert.That((map.size, map.ToWorld(latitude, 0).Length()), Is.EqualTo((107f, 0f)).Within(1));
        map.center = new(500, 500);
        game.Step(0.1f);
    }

    /// <summary>On the map the eye is 6 metres up or more; in the street, the figure may have stayed far away.</summary>
    [TestCase(6, 74, true)]
    [TestCase(60, 74, true)]
    [TestCase(2, 150, false)]
    [TestCase(2, 5, false)]
    [TestCase(74, 0.001f, false)]                           // straight from above
    public void OnlyWhoLooksOverTheTownSeesHousesSink(float height, float away, bool sinks)
        => Assert.That(new SightLine(default, new(0, height, away)).Sunk(new(0, 20), 12) > 1, Is.EqualTo(sinks));
}
