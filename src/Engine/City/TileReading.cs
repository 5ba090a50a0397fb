using NetTopologySuite.IO.VectorTiles.Mapbox;
using ProtoBuf;
using ProtoBuf.Meta;
using MapLayer = NetTopologySuite.IO.VectorTiles.Layer;
using Records = NetTopologySuite.IO.VectorTiles.Mapbox.Tile;
using Tile = NetTopologySuite.IO.VectorTiles.Tiles.Tile;

namespace Engine;

/// <summary>
/// Reads vector tiles that others have made. What is broken in one costs only itself: left to itself, the reader gives up the
/// whole tile, and makes room for as many points as a few bytes claim to hold.
/// </summary>
static class TileReading
{
    /// <summary>While the first tile is read, its reader learns how. On a busy machine the others would give up waiting for that.</summary>
    static TileReading() => RuntimeTypeModel.Default.MetadataTimeoutMilliseconds = int.MaxValue;

    public static IEnumerable<MapLayer> Read(Stream bytes, Tile place)
    {
        var tile = Serializer.Deserialize<Records>(bytes);
        foreach (var layer in tile.Layers) layer.Features.RemoveAll(feature => !HoldsWhatItClaims(feature.Geometry));
        try { return Read(tile, place); }                   // nearly always all is well
        catch (Exception e) when (IsOfAFeature(e)) { return OneByOne(tile, place).ToList(); }
    }

    static IEnumerable<MapLayer> OneByOne(Records tile, Tile place)
        => from layer in tile.Layers
           from feature in layer.Features
           from sound in ReadAlone(layer, feature, place)
           select sound;

    static IList<MapLayer> Read(Records tile, Tile place)
    {
        using var bytes = new MemoryStream();
        Serializer.Serialize(bytes, tile);
        bytes.Position = 0;
        return new MapboxTileReader().Read(bytes, place).Layers;
    }

    /// <summary>Takes along only the words that the feature uses: a layer may have thousands.</summary>
    static IEnumerable<MapLayer> ReadAlone(Records.Layer layer, Records.Feature feature, Tile place)
    {
        try
        {
            var alone = new Records.Layer { Name = layer.Name, Version = layer.Version, Extent = layer.Extent };
            for (var i = 0; i < feature.Tags.Count; i += 2)
            {
                alone.Keys.Add(layer.Keys[(int)feature.Tags[i]]);
                alone.Values.Add(layer.Values[(int)feature.Tags[i + 1]]);
                feature.Tags[i] = feature.Tags[i + 1] = (uint)i / 2;
            }
            alone.Features.Add(feature);
            var tile = new Records();
            tile.Layers.Add(alone);
            return Read(tile, place);
        }
        catch (Exception e) when (IsOfAFeature(e)) { return []; }
    }

    /// <summary>Such as a word that the layer has not, or a line with one end.</summary>
    static bool IsOfAFeature(Exception failure) => failure is ArgumentException or IndexOutOfRangeException;

    /// <summary>A shape is a list of commands, each with how often it comes and then two numbers for each time.</summary>
    static bool HoldsWhatItClaims(List<uint> shape)
    {
        const int ClosePath = 7;
        for (long i = 0; i < shape.Count;)
        {
            var (command, times) = (shape[(int)i] & 7, shape[(int)i] >> 3);
            i += command == ClosePath ? 1 : 1 + 2L * times;
            if (i > shape.Count) return false;
        }
        return true;
    }
}
