using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>A real window with a real mouse and keys.</summary>
public class WindowRules : HiddenScreen
{
    const string Title = "A window of ours";

    [Test]
    public void MouseAndKeysReachTheGame()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        _ = new Content(folder);
        using var host = new Host(new WindowDevice("Test") { dataFolder = folder });
        var canvas = Canvas.Make(375, 600);
        using var window = new Window(canvas, 375, 600, Title);
        var clicks = "";
        foreach (var (name, y) in new[] { ("low", -200), ("high", 200) })
        {
            var button = new SceneObject(name, canvas.owner);
            (button.rect!.anchorMin, button.rect.anchorMax, button.rect.sizeDelta, button.rect.anchoredPosition) = (new(0.5f), new(0.5f), new(100, 50), new(0, y));
            button.Add<Image>().color = name == "high" ? SKColors.Red : SKColors.Blue;
            button.Add<Button>().onClick.Add(() => clicks += name);
        }
        window.Run(5);
        var id = Run("xdotool", "search", "--name", Title);
        Run("xdotool", "windowfocus", id, "mousemove", "--window", id, "187", "100", "mousedown", "1");
        window.Run(5);
        Run("xdotool", "mouseup", "1", "keydown", "Up");
        window.Run(5);
        Assert.That((clicks, host.keyboard.IsDown(Key.Up), host.device.hasFocus), Is.EqualTo(("high", true, true)), "points count from below, the mouse from above");

        window.Screenshot(Path.Combine(folder, "shot.png"));
        using var shot = SKBitmap.Decode(Path.Combine(folder, "shot.png"));
        Assert.That((shot.GetPixel(187, 100), shot.GetPixel(187, 500)), Is.EqualTo((SKColors.Red, SKColors.Blue)));
        Directory.Delete(folder, recursive: true);
    }

    [Test]
    public void WithoutADisplayThereIsOnePlainSentence()
    {
        SetDisplay(":nowhere");
        using var host = new Host();
        Assert.Throws<NoDisplayException>(() => new Window(Canvas.Make(375, 600)));
    }
}
