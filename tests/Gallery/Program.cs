using Streetlore;
using Streetlore.Gallery;

// dotnet run --project tests/Gallery -- show NAME [en] [375x812]           a template in the window: a screen, a part of one, a model or a scene
// dotnet run --project tests/Gallery -- play STAGE [en] [375x812]          an adventure or a street game of world/stages.json, at once
// dotnet run --project tests/Gallery -- picture NAME FILE [en|both] [SIZE] [4s] its picture, after a while; both languages stand side by side
// dotnet run --project tests/Gallery -- picture 22.288,114.163,night,150 FILE   the city there, its light and how far the eye is; also with show
// dotnet run --project tests/Gallery -- sheet DIR [FOLDER]                 all models with their names and triangles
// dotnet run --project tests/Gallery -- screens DIR [ROOM] [en|both] [SIZE] all screens as a player finds them, many to a sheet; ROOM as in content/ui
// dotnet run --project tests/Gallery -- kinds content                     draws the pictures that stand for rarities
// dotnet run --project tests/Gallery -- posters world/campaigns.json content/posters   draws the posters of the sample world
// dotnet run --project tests/Gallery -- stickers world/coupons.json content/stickers     draws the codes that players can scan
// dotnet run --project tests/Gallery -- check                              everything that is wrong in the content and in the world

var copy = Path.Combine(AppContext.BaseDirectory, "content");             // also has the posters, which are drawn and checked here
var content = new Content(args is ["check" or "posters", ..] ? copy : Content.Folder());
TextKey.Offer(content);
var wish = Wish.In(ref args);
LocalizationService.SetLanguage(wish.Languages[0]);
try { return Draw(); }
catch (NoDisplayException e)
{
    Console.Error.WriteLine($"{e.Message} Begin with xvfb-run -a -s \"-screen 0 1280x1024x24\"");
    return 1;
}
catch (Exception e) when (e is FileNotFoundException or Streetlore.Server.Refused)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}

int Draw()
{
    switch (args)
    {
        case ["check"]:
            var mistakes = Enum.GetValues<LocalizationService.LanguageType>().SelectMany(language =>
            {
                LocalizationService.SetLanguage(language);
                var all = new Content(copy);      // read anew: a key may lack in one language
                TextKey.Offer(all);
                return all.Check().Select(mistake => $"{mistake}").ToList();
            }).Distinct().Concat(new Streetlore.Server.WorldData(Path.Combine(AppContext.BaseDirectory, "world"), "").Mistakes()).ToList();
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

        case ["screens", var folder, .. var rooms]:
            Screens.Draw(folder, rooms, wish);
            return Log.Errors.Count;

        case ["picture", var place, var file] when City.IsPlace(place):
            City.Picture(place, file);
            return Log.Errors.Count;

        case ["show", var place] when City.IsPlace(place):
            City.Show(place);
            return Log.Errors.Count;

        case ["kinds", var folder]:
            Kinds.Draw(folder);
            return Log.Errors.Count;

        case ["stickers", var coupons, var folder]:
            Posters.Stickers(coupons, folder);
            return 0;

        case ["posters", var campaigns, var folder]:
            Posters.Draw(campaigns, folder);
            return Log.Errors.Count;

        case ["picture", var name, var file]:
            Frame.Picture(content[name], file, wish);
            return Log.Errors.Count;

        case ["play", var stage]:
            Screens.Play(stage, wish);
            return Log.Errors.Count;

        case ["show", var name]:
            Frame.Show(name, wish);
            return Log.Errors.Count;

        default:
            Console.WriteLine("show NAME [en] [375x812] | play STAGE [en] [375x812] | picture NAME FILE [en|both] [375x812] | sheet DIR [FOLDER] | screens DIR [ROOM] | kinds DIR | check");
            return 1;
    }
}
