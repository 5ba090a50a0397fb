using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>Pictures that arrive while the game runs: of models, of our own content and from the net.</summary>
public class PictureRules : WithServer
{
    static readonly string? Folder = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    CustomRawImage Put(float x = 0, float width = 100, float height = 100)
    {
        var thing = new SceneObject("picture", game.canvas.owner);
        (thing.rect!.anchorMin, thing.rect.anchorMax, thing.rect.sizeDelta, thing.rect.anchoredPosition) = (new(0.5f), new(0.5f), new(width, height), new(x, 0));
        thing.Add<Image>();
        return thing.Add<CustomRawImage>();
    }

    /// <summary>As if it had been fetched before.</summary>
    static string OnTheNet(string name, int width, int height)
    {
        var url = $"https://pictures.test/{name}.png";
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        surface.Canvas.Clear(SKColors.Red);
        Downloads.Keep(Downloads.FileOf(url), Picture.Of(surface.Snapshot()).ToPng());
        return url;
    }

    void Look() => game.Screenshot(Path.Combine(Folder ?? Path.GetTempPath(), "pictures-of-models.png"));

    [Test]
    public void ThingsAppearAsPicturesOfTheirModels()
    {
        CustomRawImage item = Put(-120), monster = Put(), prop = Put(120);
        var done = 0;
        item.SetItemImage("apple", () => done++);
        monster.SetMonsterImage("scallion_slime", () => done++);
        prop.SetPropImage("wooden_crate", () => done++);
        game.Step(0.1f);
        Look();
        CustomRawImage[] all = [item, monster, prop];
        Assert.That((done, all.Count(image => image.texture?.pixels is not null)), Is.EqualTo((3, 3)));
    }
}
