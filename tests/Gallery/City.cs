/*
 * Builds a map of the city around a latitude and longitude, to be saved as a picture or shown in a
 * window. Picture and Show each open a host and a window, then call Make, which sets up light,
 * eye, player and map. Tiles that arrive pass through Furnish, which sets house models on their
 * buildings.
 */
using System.Globalization;
using System.Numerics;
using SkiaSharp;
using Streetlore.Server;

namespace Streetlore.Gallery;

/// <summary>The city at a place of the earth, with tiles made on the spot.</summary>
static class City
{
    const float Pitch = 50;

    public static bool IsPlace(string text) => Coordinates(text) is not null;

    /// <summary>
    /// Only the first two words count, with a dot as the decimal sign on every machine:
    /// "48.2,16.4,morning" gives (48.2, 16.4), while "48.2" alone gives null.
    /// </summary>
    static (double Latitude, double Longitude)? Coordinates(string text)
        => text.Split(',') is [var north, var east, ..] && double.TryParse(north, CultureInfo.InvariantCulture, out var latitude)
            && double.TryParse(east, CultureInfo.InvariantCulture, out var longitude) ? (latitude, longitude) : null;

    public static void Picture(string place, string file)
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(750, 1334), 750, 1334);
        for (var city = Make(place); !city.isComplete;) host.Step();
        host.Step();
        window.Screenshot(file);
    }

    public static void Show(string place)
    {
        using var host = new Host(new WindowDevice("Streetlore"));
        using var window = new Window(Canvas.Make(375, 667));
        Make(place);
        window.Run();
    }

    /// <param name="place">Latitude, longitude, and if wanted the light and the distance of the eye, with commas between them.</param>
    public static MapTiles Make(string place)
    {
        RenderGraphicControl.SetGraphicQualityAtStartUp(1);
        RenderGraphicControl.SetRenderGraphicInMapMode();
        var words = place.Split(',');
        var (latitude, longitude) = Coordinates(place)!.Value;
        // The defaults stand in only for absent words, so a distance needs a light before it, as
        // in "48.2,16.4,morning,90".
        Content.Current["light/" + (words.ElementAtOrDefault(2) ?? "morning")].Make();
        var distance = float.Parse(words.ElementAtOrDefault(3) ?? "110", CultureInfo.InvariantCulture);

        var eye = new SceneObject("eye") { angles = new(Pitch, 0, 0) };
        // Stepping back along its own view keeps the eye aimed at the point 6 above the middle,
        // whatever the distance.
        eye.position = new Vector3(0, 6, 0) - eye.forward * distance;
        eye.Add(new Camera { fov = 50, near = 2, far = 1600, focus = distance });
        var player = Content.Current["sunny"].Make();
        player.scale = new(8);
        Material.Of(player).shinesThrough = true;
        var ring = new SceneObject("ring") { position = new(0, 0.5f, 0) };
        ring.Add(new Disc { r = new(10.4f), color = new SKColor(0xB054C3E7) });
        ring.Add(new Ring { r = new(10.7f, 0.3f), color = SKColors.White });

        var tiles = new CityTiles(new WorldData(Path.Combine(AppContext.BaseDirectory, "world"), "").Buildings);
        var map = new SceneObject("map").Add<MapTiles>();
        map.eye = eye.position;
        // Furnish listens before Begin, since the tile streams are ready at once and a tile could
        // otherwise arrive unnoticed.
        map.Arrived += Furnish;
        map.Begin(latitude, longitude, (zoom, x, y) => Task.FromResult<Stream>(new MemoryStream(tiles.Make(zoom, x, y))));
        return map;
    }

    static void Furnish(SceneObject tile, TileMeshes meshes)
    {
        // Buildings without a model, or whose model has no template, get no house.
        foreach (var building in meshes.buildings)
            if (building.Model is { } model && Content.Current.Find("models/city/" + model) is { } template)
                Place(template.Make(tile), building);
    }

    static void Place(SceneObject house, Building building)
        => (house.position, house.angles) = (new(building.middle.X, 0, building.middle.Y), new(0, building.Turn, 0));
}
