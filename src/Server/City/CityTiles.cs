using System.Collections.Concurrent;
using NetTopologySuite.IO.VectorTiles;
using NetTopologySuite.IO.VectorTiles.Mapbox;
using ProtoBuf.Meta;
using Tile = NetTopologySuite.IO.VectorTiles.Tiles.Tile;

namespace Streetlore.Server;

/// <summary>A place with a name, and the building that it lies in.</summary>
/// <param name="Height">Of the building, in metres.</param>
public sealed record CityPlace(string Building, string Zh, string En, string Kind, double Latitude, double Longitude, double Height);

/// <summary>
/// Makes up a city that covers the earth, tile by tile and always the same, in the layers and fields of the
/// OpenMapTiles schema. A real tile service can stand in its place.
/// </summary>
/// <param name="world">For the names.</param>
public sealed class CityTiles(BuildingsFile world, ulong seed = 20)
{
    readonly Names _names = new(world);
    readonly Dice _dice = new(seed);

    const int MostTiles = 100, MostPlaces = 2000;           // tiles with their places
    readonly ConcurrentDictionary<ulong, byte[]> _tiles = new();
    readonly ConcurrentDictionary<ulong, CityPlace[]> _places = new();

    /// <summary>While the first tile is written, its writer learns how. On a busy machine the others would give up waiting for that.</summary>
    static CityTiles() => RuntimeTypeModel.Default.MetadataTimeoutMilliseconds = int.MaxValue;

    /// <summary>The bytes of one Mapbox vector tile. Any thread may ask, and whoever comes back to the map asks for the same ones.</summary>
    public byte[] Make(int zoom, int x, int y)
    {
        var place = new Tile(x, y, zoom);
        if (_tiles.Count > MostTiles) _tiles.Clear();
        return _tiles.GetOrAdd(place.Id, _ =>
        {
            using var bytes = new MemoryStream();
            Draw(place).Write(bytes, 1, 1);
            return bytes.ToArray();
        });
    }

    /// <summary>The named places in a tile. They never change, and players walk the same streets.</summary>
    CityPlace[] PlacesIn(Tile tile)
    {
        if (_places.Count > MostPlaces) _places.Clear();
        return _places.GetOrAdd(tile.Id, _ =>
        {
            var signs = Draw(tile).Layers.Where(layer => layer.Name == "poi").SelectMany(layer => layer.Features);
            return [.. signs.Select(PlaceOf)];
        });
    }

    static CityPlace PlaceOf(NetTopologySuite.Features.IFeature sign)
    {
        var (fields, at) = (sign.Attributes, sign.Geometry.Coordinate);
        return new((string)fields["building"], (string)fields["name:zh"], (string)fields["name:en"], (string)fields["class"], at.Y, at.X,
            (double)fields["render_height"]);
    }

    /// <summary>The named places around a position, nearest first, for map data that refers to buildings.</summary>
    public List<CityPlace> PlacesNear(double latitude, double longitude, double metres)
    {
        double up = metres / Metres.InDegree, aside = up / Math.Cos(latitude * Math.PI / 180);
        Tile first = At(latitude + up, longitude - aside), last = At(latitude - up, longitude + aside);
        var places = new List<CityPlace>();
        for (var y = first.Y; y <= last.Y; y++)
            for (var x = first.X; x <= last.X; x++) places.AddRange(PlacesIn(new Tile(x, y, first.Zoom)));
        return [.. places.Where(place => Distance(place) <= 1).OrderBy(Distance)];

        static Tile At(double latitude, double longitude) => Tile.CreateAroundLocation(latitude, longitude, zoom: 16)!;
        double Distance(CityPlace place)
            => Math.Sqrt(Math.Pow((place.Latitude - latitude) / up, 2) + Math.Pow((place.Longitude - longitude) / aside, 2));
    }

    VectorTile Draw(Tile place)
    {
        var tile = new VectorTile { TileId = place.Id };
        var sheets = Belt.Under(place.Bottom, place.Top).Select(belt => new Sheet(tile, place, belt)).ToList();
        foreach (var sheet in sheets)
            for (var row = (long)Math.Floor(sheet.seen.Low / Town.Size); row * Town.Size < sheet.seen.High + 50; row++)
                for (var column = (long)Math.Floor(sheet.seen.Left / Town.Size); column * Town.Size < sheet.seen.Right + 50; column++)
                    new Town(sheet, _names, _dice, column, row).Draw();
        sheets[0].Flood(sheets.SelectMany(sheet => sheet.Waters()).ToList());
        return tile;
    }
}
