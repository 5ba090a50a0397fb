/*
 * Checks Tap and Screenshot of the Headless game. Start writes a scene with a camera and a red box
 * into a temporary folder and makes a Content from it, which is later reached as Content.Current.
 * Put lays centred buttons on the canvas, later ones over earlier ones, and each adds its name to
 * _clicked when pressed.
 */
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>The tests' own player: he touches only what he could reach, and sees what a player would.</summary>
public class HeadlessRules
{
    Headless _game = null!;
    string _folder = null!, _clicked = "";

    [SetUp]
    public void Start()
    {
        Log.Errors.Clear();
        _folder = Directory.CreateTempSubdirectory().FullName;
        File.WriteAllText(Path.Combine(_folder, "Yard.xml"), """
            <object>
              <object pos="0 0 -5"><Camera/></object>
              <box id="crate" size="2" color="#FF0000"/>
            </object>
            """);
        _ = new Content(_folder);
        _game = new();
        _clicked = "";
    }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        Directory.Delete(_folder, recursive: true);
        Assert.That(Log.Errors, Is.Empty);
    }

    void Put(string name, float width)
    {
        var thing = new SceneObject(name, _game.canvas.owner);
        (thing.rect!.anchorMin, thing.rect.anchorMax, thing.rect.sizeDelta) = (new(0.5f), new(0.5f), new(width, 40));
        thing.Add<Image>().color = SKColors.Blue;
        thing.Add<Button>().onClick.Add(() => _clicked += name);
    }

    [Test]
    public void WhatIsCoveredCannotBeTapped()
    {
        Put("button", 100);
        _game.Tap("button");
        Put("cover", 200);
        _game.host.Step();
        // The cover is 200 wide and hides the 100 of the button entirely. A refused tap must throw
        // without pressing anything, so _clicked keeps the one name from the first tap.
        Assert.That(() => _game.Tap("button"), Throws.ArgumentException.With.Message.Contains("below Canvas/cover"));
        Assert.That(() => _game.Tap("nothing"), Throws.ArgumentException);
        Assert.That(_clicked, Is.EqualTo("button"));
    }

    [Test]
    public void APictureShowsTheWorldBehindTheCanvas()
    {
        Content.Current["Yard"].Make();
        Put("button", 20);
        _game.host.Step();
        var file = Path.Combine(_folder, "shot.png");
        _game.Screenshot(file);
        using var shot = SKBitmap.Decode(file);
        // The second point is 40 pixels right of the middle, past the narrow button and still on
        // the crate.
        var (button, crate, sky) = (shot.GetPixel(187, 333), shot.GetPixel(227, 333), shot.GetPixel(187, 20));
        Assert.That((button, crate.Red > 100 && crate.Blue < 50, sky.Blue > 150), Is.EqualTo((SKColors.Blue, true, true)));
    }
}
