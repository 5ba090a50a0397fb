/*
 * Plays the game as a new player against a server started in the same process, either to
 * photograph pages or to let somebody play one stage. Draw runs Visit once per language and lays
 * the pictures out on sheets; Play opens the map and enters the stage. Both go through
 * AsSomebodyNew, which sets up data folder, server, host and window, lets Arrive register the
 * player, runs the given action and takes everything down again. Frames advance only when this
 * code steps them, so waiting is done by Wait and Settle, which keep calling Step.
 */
using System.Runtime.InteropServices;
using SkiaSharp;
using Streetlore.Server;
using Language = Streetlore.LocalizationService.LanguageType;

namespace Streetlore.Gallery;

/// <summary>All screens as a player finds them, with the game's own server behind them: both languages side by side.</summary>
static class Screens
{
    const int Label = 24, Gap = 4, SheetWidth = 1500, Rows = 2;

    static ViewModel Model => ViewModel.Instance;

    /// <param name="rooms">All, if none is named.</param>
    public static void Draw(string folder, string[] rooms, Wish wish)
    {
        Directory.CreateDirectory(folder);
        var pages = Pages.All.Where(page => rooms.Length == 0 || rooms.Contains(page.Room)).ToList();
        // Each language is a whole play-through of its own. The lookup then brings a page's
        // pictures together in the order of the languages, which puts them next to each other on
        // the sheet.
        var pictures = wish.Languages.SelectMany(language => Visit(pages, language, wish)).ToLookup(entry => entry.Page, entry => entry.Picture);
        // A width of 375 gives 1500 / 375 = 4 columns and so 8 pictures a sheet; a width of 812
        // would give 1 and is raised to 2.
        var columns = Math.Max(2, SheetWidth / wish.Width);
        foreach (var room in pages.GroupBy(page => page.Room))
        {
            var all = room.SelectMany(page => pictures[page].Select(picture => (page.Name, picture)));
            foreach (var (number, sheet) in all.Chunk(columns * Rows).Index())
                Save(sheet, columns, Path.Combine(folder, $"{room.Key}-{number + 1}.png"));
        }
    }

    // ---- somebody plays

    static List<(Page Page, SKImage Picture)> Visit(List<Page> pages, Language language, Wish wish)
    {
        var isWide = wish.Width > wish.Height;
        var seen = new List<(Page, SKImage)>();
        AsSomebodyNew(language, wish, (_, window) =>
        {
            foreach (var page in pages)
            {
                if (!page.Stays) Pages.Clear();
                // A page that fails is logged and the visit goes on, so its picture shows whatever
                // was there at that moment.
                try { page.Open(); }
                catch (Exception e) { Log.Error($"{page.Room}, {page.Name}", e); }
                if (!Settle()) Console.WriteLine($"{page.Room}, {page.Name}: something is still on its way.");
                if (ImagesUI.HasInstance || InfoUI.HasInstance)            // told once, before the page itself
                {
                    ImagesUI.Here?.Hide(0);
                    InfoUI.Here?.Hide(0);
                    Settle();
                }
                LeavePlaces();
                foreach (var text in CutTexts(Canvas.Main!.owner)) Console.WriteLine($"{page.Room}, {page.Name}: \"{text.text}\" is cut.");
                seen.Add((page, isWide ? window.LookAtAll() : window.Look()));
            }
        });
        return seen;
    }

    /// <summary>An adventure in the window, for somebody who has won all that come before it, or a game in the street.</summary>
    public static void Play(string stage, Wish wish) => AsSomebodyNew(wish.Languages[0], wish, (server, window) =>
    {
        async Task Enter()
        {
            // This changes the player on the server only, so the player is fetched again and
            // handed to the model before the stage is started.
            await server.Equip(Model.player!.playerID!, stage);
            Model.HandleAuthData(await ApiService.GetPlayer(), false, true);
            Common.GoToAdventureScene(await ApiService.StartQrStage("stage-" + stage, "scene-" + stage));
        }
        Common.Init();
        UIController.Instance.owner.Destroy();              // from now on each place brings its own, as for players
        Common.ChangeScene("MapScene");
        while (VectorMapController.Here?.map.isComplete != true || isBusy) Step();
        Wait(DataCollection.GetPlayground(stage) is null ? Enter() : Find(stage));
        // else the server alone would end, and leave the window behind
        static void End(PosixSignalContext signal) => signal.Cancel = Host.Current.wantsToQuit = true;
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
        window.Run();
    });

    /// <summary>Looks around on the map until the game is offered, and goes down to it.</summary>
    static async Task Find(string game)
    {
        mAdventureHereZone? found = null;
        // Ends only when the server offers a zone of that name. Wait steps the game meanwhile, so
        // each round asks with the points the controller has by then.
        while (found is null)
        {
            var here = await ApiService.GetAdventureHereData(22.288f, 114.163f, AdventureHereController.Instance.GetPoints());
            found = here.zones.Find(zone => zone.playgroundName == game);
        }
        MainSceneCore.Handle!.RequestSwitchToStreetMode(found);
    }

    static void AsSomebodyNew(Language language, Wish wish, Action<GameServer, Window> act)
    {
        var isWide = wish.Width > wish.Height;              // then the game keeps its column in the middle, as for players
        var (width, height) = isWide ? (375, 667) : (wish.Width, wish.Height);
        var data = Directory.CreateTempSubdirectory("streetlore-screens-").FullName;
        Environment.SetEnvironmentVariable("STREETLORE_DATA", data);
        // Started on a pool thread because this one blocks for the result. The clock is a lambda,
        // so each reading takes in the current value of Pages.later.
        var server = Task.Run(() => GameServer.Start(new() { seed = 4, now = () => DateTime.UtcNow + Pages.later, post = Bring })).Result;
        ApiService.overrideApuUrl = server.address;
        LocalizationService.SetLanguage(language);
        // Visits follow one another in one process, and without this the second language would
        // begin with the minutes won in the first.
        Pages.later = default;
        using (var host = new Host(new WindowDevice("Streetlore")))
        using (var window = new Window(Canvas.Make(width, height), width, height))
        {
            if (isWide) WindowPlace.Put(SKRectI.Create(wish.Width, wish.Height));
            Log.isQuiet = true;
            Game.Open("EmptyScene");
            Content.Current["UIController"].Make(Canvas.Main!.owner).rect!.Stretch();
            Wait(Arrive());
            act(server, window);
        }
        ApiService.SetAccessToken(null, null);
        // The server is stopped before its data folder is deleted, and the token is dropped above
        // so that the next visit does not begin as this player.
        Task.Run(async () => await server.DisposeAsync()).Wait();
        Directory.Delete(data, recursive: true);
    }

    /// <summary>
    /// The order matters: settings come first, then the account, then the player made for it, and
    /// each answer is in the model before the next request goes out.
    /// </summary>
    static async Task Arrive()
    {
        StorageService.SetLanguage(LocalizationService.lang.ToString());
        Model.HandleGameConfigs(await ApiService.GetGameConfigs());
        AppConfig.Setup(await ApiService.GetAppConfigs());
        Model.HandleAuthData(await ApiService.Register(null, null, null), true, true);
        Model.HandleAuthData(await ApiService.CreatePlayer("Sunny", true, null), false, true);
        DataCollection.Set(await ApiService.GetGameData(""));
        var shops = new TaskCompletionSource();
        // GetShops reports by callback, so a completion source turns it into something to await.
        Model.GetShops(shops.SetResult, returnIfNotNull: false);
        await shops.Task;
        (Model.tutorials, Model.newTutorials) = ([], []);
        foreach (var tip in Enum.GetNames<TipsType>()) StorageService.SetBool(tip, true);       // they would lie over what one wants to see
    }

    /// <summary>Elsewhere each place has a canvas of its own, which goes with it.</summary>
    static void LeavePlaces()
    {
        foreach (var screen in UIController.Instance.uiList.ToList())
            if (PlaceOf(screen) is { } place && place != Scenes.active) screen.owner.Destroy();
        Host.Current.Step();
    }

    static string? PlaceOf(object screen) => screen switch
    {
        HomeUI or BuildingPinUI or AdventureHereUI => "MapScene",
        BattleUI or GameUI => "AdventureScene",
        _ => null,
    };

    static void Wait(Task task)
    {
        while (!task.IsCompleted) Step();
        // The task is finished here; this rethrows its own exception, not one wrapped in an
        // AggregateException.
        task.GetAwaiter().GetResult();
    }

    static void Step()
    {
        ((WindowDevice)Host.Current.device).Read();         // a window takes its new size some frames later
        Host.Current.Step(1 / 30f);
        Thread.Sleep(1);                                    // the server's time is real
    }

    /// <summary>
    /// The server calls this, so the letter is posted to the host and shown from the game's own
    /// loop.
    /// </summary>
    static void Bring(string letter) => Host.Current.Post(() => LetterUI.Instance.Show(letter));

    /// <summary>The place itself is still being made.</summary>
    static bool isArriving => Scenes.active switch
    {
        "SuperFansScene" => SuperFanFigureController.Here?.shown is null,
        "MapScene" => VectorMapController.Here?.map.isComplete != true,
        _ => QimSceneTransitHandler.HasInstance && QimSceneTransitHandler.Instance.loading,
    };

    static bool isBusy => isArriving || WebService.isAsking || ModelPictures.areWaiting || LoadingUI.HasInstance && LoadingUI.Instance.isActive;

    /// <summary>Until every answer and picture is there, and everything has come in.</summary>
    static bool Settle()
    {
        var end = Environment.TickCount64 + 12_000;
        // Counts quiet frames in a row. A busy frame sets calm to 0 and the loop makes it 1, so 44
        // quiet frames, about 1.5 seconds of game time, must follow the last busy one. The limit
        // above is 12 seconds of real time.
        for (var calm = 0; calm < 45; calm++)
        {
            if (Environment.TickCount64 > end) return false;
            Step();
            if (isBusy) calm = 0;
        }
        return true;
    }

    static IEnumerable<Text> CutTexts(SceneObject thing)
    {
        if (!thing.isActive) yield break;
        // Text is cut when its last laid line ends before the last visible character: 20
        // characters with a last End of 14 are reported. Trailing blanks are trimmed, so they do
        // not count.
        if (thing.Get<Text>() is { isOn: true, laidLines: [.., var last] } text && last.End < text.text.TrimEnd().Length) yield return text;
        foreach (var cut in thing.children.SelectMany(CutTexts)) yield return cut;
    }

    // ---- the sheet

    static void Save((string Name, SKImage Picture)[] pages, int columns, string file)
    {
        var (width, height) = (pages[0].Picture.Width + Gap, pages[0].Picture.Height);
        // Rounds up: 5 pictures in 4 columns give (5 + 3) / 4 = 2 rows.
        var rows = (pages.Length + columns - 1) / columns;
        using var surface = SKSurface.Create(new SKImageInfo(columns * width, rows * (height + Label)));
        using var font = new SKFont(SKTypeface.Default, 15);
        using var ink = new SKPaint { Color = SKColors.White, IsAntialias = true };
        surface.Canvas.Clear(new SKColor(0xFF12303F));
        foreach (var (at, (name, picture)) in pages.Index())
        {
            // Fills row by row: with 4 columns, the picture at index 5 lands in column 1 of row 1.
            // The cell size comes from the first picture, so all on a sheet should be equally
            // large.
            float x = at % columns * width, y = at / columns * (height + Label);
            surface.Canvas.DrawText(name, x + 8, y + 17, SKTextAlign.Left, font, ink);
            surface.Canvas.DrawImage(picture, x, y + Label, SKSamplingOptions.Default);
        }
        Sheet.Save(surface.Snapshot(), file);
    }
}
