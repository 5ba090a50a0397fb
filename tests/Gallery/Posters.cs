/*
 * Renders each poster of a campaigns file once per language by laying its scene and the Poster
 * template on one canvas, stepping the host and saving the window as a JPEG. Stickers needs no
 * host, as it only encodes codes to PNG files.
 */
using System.Text.Json.Nodes;
using SkiaSharp;
using Language = Streetlore.LocalizationService.LanguageType;

namespace Streetlore.Gallery;

/// <summary>Draws the posters of the sample world, a scene each with its words, in both languages. Run it again when those change.</summary>
static class Posters
{
    const int Sharpness = 2;

    public static void Draw(string campaigns, string folder)
    {
        using var host = new Host();
        Directory.CreateDirectory(folder);
        var all = JsonNode.Parse(File.ReadAllText(campaigns))!;
        Draw(all["banners"]!.AsArray(), 319, 350, folder);
        Draw(all["notices"]!.AsArray().SelectMany(notice => notice!["images"]!.AsArray()), 343, 531, folder);
    }

    /// <summary>What hangs in the street: a code each, for the scanner.</summary>
    public static void Stickers(string coupons, string folder)
    {
        Directory.CreateDirectory(folder);
        foreach (var sticker in JsonNode.Parse(File.ReadAllText(coupons))!["codes"]!.AsArray())
            using (var code = RewardDetailUI.QrCode((string)sticker!["code"]!))
            using (var png = code.Encode(SKEncodedImageFormat.Png, 100))
                File.WriteAllBytes($"{folder}/{sticker["code"]}.png", png.ToArray());
    }

    static void Draw(IEnumerable<JsonNode?> posters, int width, int height, string folder)
    {
        var wall = Canvas.Make(width * Sharpness, height * Sharpness);
        // Layout stays in poster units while the pixels double: a banner of 319 by 350 becomes a
        // picture of 638 by 700.
        wall.units = width;
        using var window = new Window(wall, width * Sharpness, height * Sharpness);
        foreach (var poster in posters)
            foreach (var language in Enum.GetValues<Language>())
            {
                // The language's enum name is the key in the JSON, both for the title and inside
                // "about".
                string Words(JsonNode node) => (string)node[language.ToString()]!;
                var scene = Content.Current["posters/" + poster!["name"]].Make();
                var words = Content.Current["Poster"].Make(wall.owner);
                words.Find("titleText")!.Get<Text>()!.text = Words(poster);
                words.Find("words")!.Get<Text>()!.text = Words(poster["about"]!);
                // Thirty frames give the scene and its words time to take their places before the
                // picture.
                for (var frame = 0; frame < 30; frame++) Host.Current.Step();
                var file = $"{folder}/{poster["name"]}_{language}.jpg";
                window.Screenshot(file);
                // The screenshot is read back and written over under the same name, now as a JPEG
                // of quality 88.
                using (var picture = SKImage.FromEncodedData(File.ReadAllBytes(file)))
                using (var jpeg = picture.Encode(SKEncodedImageFormat.Jpeg, 88))
                    File.WriteAllBytes(file, jpeg.ToArray());
                // The wall serves all posters, so what stays on it would show in the next picture.
                scene.DestroyNow();
                words.DestroyNow();
            }
    }
}
