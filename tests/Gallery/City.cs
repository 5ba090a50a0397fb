using System.Globalization;
using System.Numerics;
using SkiaSharp;
using Streetlore.Server;

namespace Streetlore.Gallery;

/// <summary>The city at a place of the earth, with tiles made on the spot.</summary>
static class City
{
    const float Pitch = 38;

    /// <param name="name">Latitude, longitude, and if wanted the light and the distance of the eye, with commas between them.</param>
    public static MapTiles? Make(string name)
    {
        var words = name.Split(',');
        if (words.Length < 2 || !double.TryParse(words[0], CultureInfo.InvariantCulture, out var latitude) || !double.TryParse(words[1], CultureInfo.InvariantCulture, out var longitude)) return null;
        var light = Content.Current["light/" + (words.ElementAtOrDefault(2) ?? "morning")].Make().Get<Daylight>()!;
        var distance = float.Parse(words.ElementAtOrDefault(3) ?? "110", CultureInfo.InvariantCulture);

        var eye = new SceneObject("eye") { angles = new(Pitch, 20, 0) };
        eye.position = new Vector3(0, 6, 0) - eye.forward * distance;
        eye.Add(new Camera { fov = 50, near = 2, far = 1600, focus = distance, shadows = distance * 0.62f + 100 });
        var player = Content.Current["sunny"].Make();
        player.scale = new(8);
        Material.Of(player).shinesThrough = true;
        var ring = new SceneObject("ring") { position = new(0, 0.5f, 0) };
        ring.Add(new Disc { r = new(10.4f), color = new SKColor(0xB054C3E7) });
        ring.Add(new Ring { r = new(10.7f, 0.3f), color = SKColors.White });

        var tiles = new CityTiles(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "world", "buildings.json")));
        var map = new SceneObject("map").Add<MapTiles>();
        (map.eye, map.lamps) = (eye.position, light.lamps);
        map.Arrived += Furnish;
        map.Begin(latitude, longitude, (zoom, x, y) => Task.FromResult<Stream>(new MemoryStream(tiles.Make(zoom, x, y))));
        return map;
    }

    static void Furnish(SceneObject tile, TileMeshes meshes)
    {
        foreach (var building in meshes.buildings)
            if (building.Model is { } model && Content.Current.Find("models/city/" + model) is { } template)
                Place(template.Make(tile), building);
    }

    static void Place(SceneObject house, Building building)
        => (house.position, house.angles) = (new(building.middle.X, 0, building.middle.Y), new(0, building.Turn, 0));
}
