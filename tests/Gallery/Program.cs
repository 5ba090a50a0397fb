using Streetlore;
using Streetlore.Gallery;

// dotnet run --project tests/Gallery -- show NAME [en]      a template in the window: a screen, a model or a scene
// dotnet run --project tests/Gallery -- picture NAME FILE   its picture
// dotnet run --project tests/Gallery -- sheet DIR [FOLDER]  all models with their names and triangles
// dotnet run --project tests/Gallery -- check               everything that is wrong in the content

var content = new Content(Path.Combine(AppContext.BaseDirectory, "content"));
LocalizationService.SetLanguage(args.Contains("en") ? LocalizationService.LanguageType.en : LocalizationService.LanguageType.zh);
TextKey.Offer(content);
switch (args)
{
    case ["check"]:
        var mistakes = content.Check();
        foreach (var mistake in mistakes) Console.WriteLine(mistake);
        Console.WriteLine($"{mistakes.Count} mistakes");
        return mistakes.Count;

    case ["sheet", var folder, ..]:
        using (new Host())
        {
            using var easel = new Window(Canvas.Make(375, 667));
            Sheet.Draw(easel, [.. content.In(args.ElementAtOrDefault(2) ?? "models")], folder);
        }
        return Log.Errors.Count;

    case ["picture", var name, var file, ..]:
        using (new Host())
        {
            var wall = Canvas.Make(750, 1334);
            using var easel = new Window(wall, 750, 1334);
            var template = content[name];
            if (template.isScreen || name.StartsWith("scenes/"))
            {
                template.Make(template.isScreen ? wall.owner : null);
                for (var i = 0; i < 12; i++) Host.Current.Step(0.1f);
                easel.Screenshot(file);
            }
            else Sheet.Save(easel.Draw(template, 512), file);
        }
        return Log.Errors.Count;

    case ["show", var name, ..]:
        using (new Host(new WindowDevice("Streetlore")))
        {
            var wall = Canvas.Make(375, 667);
            using var window = new Window(wall);
            content[name].Make(content[name].isScreen ? wall.owner : null);
            window.Run();
        }
        return Log.Errors.Count;

    default:
        Console.WriteLine("show NAME [en] | picture NAME FILE [en] | sheet DIR [FOLDER] | check");
        return 1;
}
