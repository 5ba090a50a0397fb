using System.Globalization;
using System.Text.RegularExpressions;
using SkiaSharp;
using Language = Streetlore.LocalizationService.LanguageType;

namespace Streetlore.Gallery;

/// <summary>How someone wants to see a template: in which languages, and in a window of how many canvas units, and when.</summary>
sealed partial record Wish(Language[] Languages, int Width, int Height, float Seconds = 1.2f)
{
    [GeneratedRegex(@"^(\d+)x(\d+)$")] private static partial Regex SizeText { get; }

    [GeneratedRegex(@"^(\d+(?:\.\d+)?)s$")] private static partial Regex TimeText { get; }

    /// <summary>Takes the wishes out of the words and leaves the rest.</summary>
    public static Wish In(ref string[] words)
    {
        var wish = new Wish([Language.zh], 375, 667);
        var rest = new List<string>();
        foreach (var word in words)
            if (word == "both") wish = wish with { Languages = [Language.zh, Language.en] };
            else if (Enum.TryParse<Language>(word, out var language)) wish = wish with { Languages = [language] };
            else if (SizeText.Match(word) is { Success: true, Groups: var size })
                wish = wish with { Width = int.Parse(size[1].Value), Height = int.Parse(size[2].Value) };
            else if (TimeText.Match(word) is { Success: true, Groups: var time })
                wish = wish with { Seconds = float.Parse(time[1].Value, CultureInfo.InvariantCulture) };
            else rest.Add(word);
        words = [.. rest];
        return wish;
    }
}

/// <summary>Hangs a template on the wall.</summary>
static class Frame
{
    /// <summary>A model stands alone; everything else is drawn as in the game, at double size.</summary>
    public static void Picture(Template template, string file, Wish wish)
    {
        using var host = new Host();
        var wall = Wall(wish, 2);
        using var window = new Window(wall, wish.Width * 2, wish.Height * 2);
        if (!template.isScreen && !template.address.StartsWith("scenes/"))
        {
            Sheet.Save(window.Draw(template, 512), file);
            return;
        }
        var pictures = new List<SKImage>();
        foreach (var language in wish.Languages)
        {
            LocalizationService.SetLanguage(language);
            var made = Hang(template, wall);
            // until all has come in and every picture is there
            for (var left = wish.Seconds; left > 0; left -= 1 / 60f) Host.Current.Step();
            window.Screenshot(file);
            pictures.Add(SKImage.FromEncodedData(File.ReadAllBytes(file)));     // the file itself will be written anew
            made.Destroy();
            Host.Current.Step();
        }
        if (pictures.Count > 1) Sheet.Save(SideBySide(pictures), file);
    }

    /// <summary>Whoever saves a file of the content sees it at once.</summary>
    public static void Show(string name, Wish wish)
    {
        using var host = new Host(new WindowDevice("Streetlore"));
        var wall = Wall(wish, 1);
        using var window = new Window(wall, wish.Width, wish.Height);
        var shown = Hang(Content.Current[name], wall);
        using var watch = new ContentWatch(Content.Folder());
        new SceneObject("watch").Add<EveryFrame>().happens = () =>
        {
            if (!watch.HasChanged()) return;
            try
            {
                TextKey.Offer(new Content(Content.Folder()));
                LocalizationService.SetLanguage(wish.Languages[0]);
                var next = Hang(Content.Current[name], wall);
                shown.Destroy();
                shown = next;
                Console.WriteLine($"{name} is shown anew.");
            }
            catch (Exception e) { Console.WriteLine($"{name} stays as it was: {e.Message}"); }     // a file that is half written
        };
        window.Run();
    }

    sealed class EveryFrame : Behaviour
    {
        public Action? happens;
        protected override void Frame() => happens?.Invoke();
    }

    static Canvas Wall(Wish wish, int scale)
    {
        var wall = Canvas.Make(wish.Width * scale, wish.Height * scale);
        wall.units = wish.Width;
        return wall;
    }

    /// <summary>Screens open as in the game, without any data; a part of one lies on a page.</summary>
    static SceneObject Hang(Template template, Canvas wall)
    {
        if (!template.isScreen) return Keep(template.Make(), template);
        if (!UIController.HasInstance) Content.Current["UIController"].Make(wall.owner);
        if (!ViewModel.HasInstance) new SceneObject("ViewModel").Add<ViewModel>();
        var room = new SceneObject("room", wall.owner);
        var made = template.Make(room);
        if (made.behaviours.Find(behaviour => behaviour is IScreen) is not IScreen screen)
        {
            room.Add<Image>().color = new SKColor(0xFFF4ECDD);
            return room;
        }
        try { screen.Show(0); }
        catch (Exception e)
        {
            Console.WriteLine($"{template.address} cannot show everything without a player ({e.GetType().Name}); \"screens\" has one.");
        }
        return room;
    }

    /// <summary>A scene that has something to try out is kept by a class of its name.</summary>
    static SceneObject Keep(SceneObject scene, Template template)
    {
        if (Type.GetType($"{typeof(Frame).Namespace}.{Path.GetFileName(template.address)}") is { } keeper && keeper.IsSubclassOf(typeof(Behaviour)))
            scene.Add((Behaviour)Activator.CreateInstance(keeper)!);
        return scene;
    }

    static SKImage SideBySide(List<SKImage> pictures)
    {
        using var surface = SKSurface.Create(new SKImageInfo(pictures.Sum(picture => picture.Width), pictures[0].Height));
        var x = 0;
        foreach (var picture in pictures)
        {
            surface.Canvas.DrawImage(picture, x, 0, SKSamplingOptions.Default);
            x += picture.Width;
        }
        return surface.Snapshot();
    }
}
