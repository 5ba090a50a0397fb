using System.Text.Json.Nodes;
using SkiaSharp;
using Language = Streetlore.LocalizationService.LanguageType;

namespace Streetlore.Gallery;

/// <summary>Draws the posters of the sample world, a scene each with its words, in both languages. Run it again when those change.</summary>
static class Posters
{
    const int Width = 319, Height = 350, Sharpness = 2;

    public static void Draw(string campaigns, string folder)
    {
        using var host = new Host();
        var wall = Canvas.Make(Width * Sharpness, Height * Sharpness);
        wall.units = Width;
        using var window = new Window(wall, Width * Sharpness, Height * Sharpness);
        Directory.CreateDirectory(folder);
        foreach (var poster in JsonNode.Parse(File.ReadAllText(campaigns))!["banners"]!.AsArray())
            foreach (var language in Enum.GetValues<Language>())
            {
                string Words(JsonNode node) => (string)node[language.ToString()]!;
                var scene = Content.Current["posters/" + poster!["name"]].Make();
                var words = Content.Current["Poster"].Make(wall.owner);
                words.Find("titleText")!.Get<Text>()!.text = Words(poster);
                words.Find("words")!.Get<Text>()!.text = Words(poster["about"]!);
                for (var frame = 0; frame < 30; frame++) Host.Current.Step();
                var file = $"{folder}/{poster["name"]}_{language}.jpg";
                window.Screenshot(file);
                using (var picture = SKImage.FromEncodedData(File.ReadAllBytes(file)))
                using (var jpeg = picture.Encode(SKEncodedImageFormat.Jpeg, 88))
                    File.WriteAllBytes(file, jpeg.ToArray());
                scene.DestroyNow();
                words.DestroyNow();
            }
    }
}
