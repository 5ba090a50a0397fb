using System.Globalization;
using Streetlore;
using Streetlore.Benchmark;

// dotnet run -c Release --project tests/Benchmark
// With "drawing" behind it, only what is drawn in a window; with "reading", only what the server sends; with "map" the whole
// game on the map, and with a file behind that a picture of it, at night or at "noon".
// With "places", ways between places and what it costs to stay there; with "ways", an evening of somebody who is new, and the
// longest frame of all that they open and enter; with "server", a server with 10,000 players in its books.
// With "still", what every screen and tab costs while nobody touches it, the worst first; rooms of content/ui or names of pages
// behind that are enough, too, and "wide" before them takes a wide window.
// With "stages", a frame of each adventure; a folder behind that takes pictures of them, and names choose some. Before those,
// "wide" takes a window that fills the screen.
// With "hour", the memory while the same places and pages come again and again. Players have it with MALLOC_ARENA_MAX=1 and
// DOTNET_gcConcurrent=1.
// With "stale", it plays and looks for pixels that should have been drawn anew; a folder behind that takes pictures of them, and
// with rooms of content/ui behind that it watches their screens come instead, in a wide window.
// Players have the game compiled ahead, which makes its ways shorter. So measure "places" and "ways" in the same form:
//     dotnet publish tests/Benchmark -c Release --use-current-runtime --no-self-contained -p:PublishReadyToRun=true -p:TieredPGO=false -o bin/ahead
//     bin/ahead/Benchmark places
// Every figure stands beside the plain thing, measured in the same run: the ratio tells more than the time.

var content = new Content(Path.Combine(AppContext.BaseDirectory, "content"));
LocalizationService.SetLanguage(LocalizationService.LanguageType.en);
TextKey.Offer(content);

switch (args)
{
    case ["drawing"]: Drawing(); return;
    case ["places", ..]: Places(); return;
    case ["ways", ..]: Ways(); return;
    case ["wide", ..]: InWindows(); return;
    case ["hour"]: Rounds(); return;
    case ["still", .. var rooms]: StillPages(rooms); return;
    case ["stale", ..]: OldPixels(args.ElementAtOrDefault(1)); return;
    case ["stages", ..]: Stages(); return;
    case ["server"]: TenThousandPlayers(); return;
    case ["map", ..]: OnTheMap(); return;
}
Report("10 MB of game data into records", Reading.GameData(), "times its bare tokens", 4);
if (args is ["reading"]) return;
Report("an idle screen, a frame", Screens.IdleGarbage(), "bytes of garbage", 0);
Report("a steady scene, a frame", World.SteadyGarbage(), "bytes of garbage", 0);
Report("a list of 1000 rows", Screens.RowsAlive(), "rows alive", 15);
Report("scrolling it", Screens.Scrolling(), "idle frames", 2);
var (made, plain) = Screens.Making();
Report("a screen of 60 objects", made * 1000, "ms to make", 1);
Report("the same", made / plain, "times made by hand", 20);
var (resting, library) = World.Resting();
Report("500 resting bodies", resting * 6000, "% of a frame", 3);
Report("the same", resting / library, "times the physics library alone", 1.5);
Report("100 tumbling things, a frame", Movement.TumblingGarbage(), "bytes of garbage", 50);
var (sliding, ray) = Movement.Map();
Report("a map of 1000 houses that slides", sliding * 6000, "% of a frame", 10);
Report("a ray into it", ray * 1e6, "µs", 10);
var (scan, way) = Movement.Walking();
Report("a scan of 40 by 40 metres to walk on", scan * 1000, "ms", 30);
Report("a way across it", way * 1000, "ms", 2);
Report("a live list of 10,000 components", Entities.Walking(), "times a plain array", 1.2);
Report("signals of a steady scene", Entities.Signals(), "bytes of garbage", 0);
Drawing();
foreach (var error in Log.Errors) Console.WriteLine(error);

static void Report(string what, double found, string unit, double most)
    => Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
        $"{(found <= most ? "  " : "! ")}{what,-42}{found,9:0.##} {unit}, at most {most:0.##}"));

static void TenThousandPlayers()
{
    using var crowd = new Crowd(10_000);
    Report("a start with 10,000 players", crowd.start, "s of work", 2);
    Report("the same", crowd.start / crowd.emptyStart, "times one with nobody", 2);
    Report("the first one with their books", crowd.firstStart, "s of work", 4);
    foreach (var (call, milliseconds) in crowd.Calls()) Report(call, milliseconds, "ms of work", 5);
    Report("what the players take in memory", crowd.memory, "times their documents", 4);
}

void OnTheMap()
{
    using var map = new MapView(args is [_, _, "noon"] ? 12 : 21);
    if (args.Length > 1) map.Picture(args[1]);
    var memory = MapView.Megabytes();
    Report("the game on the map", memory, "MB", 600);
    map.See(400);
    Report("it shows", map.Buildings(), "houses", 1000);
    var frame = map.Frame();
    Report("a frame of that", frame.Passed * 1000, "ms", 33);
    Report("the same, work of the main thread", frame.Main * 1000, "ms", 20);
    Report("the same, work of all threads", frame.All * 1000, "ms", 66);
    var longest = map.LongestFrame();
    Report("the longest frame of a walk", longest.Passed * 1000, "ms", 33);
    Report("the same, work of the main thread", longest.Worked * 1000, "ms", 33);
    Report("memory after an hour's walk", map.Growth(), "times that before", 1.1);
}

void Places()
{
    Log.isQuiet = true;
    using var game = new MapView(12);
    void Look(string what, double most)
    {
        if (args.Length > 1) game.Picture(Path.Combine(args[1], $"{what}.png"));
        Report(what, game.Looking() * 100, "% of a core", most);
    }
    void Frame(string what, double most, Action? play = null)
    {
        if (args.Length > 1) game.Picture(Path.Combine(args[1], $"{what}.png"));
        var (_, main, all) = game.Frame(play);
        Report(what, main * 1000, "ms of the main thread", 16);
        Report(what, all * 1000, "ms of all threads", most);
    }
    void Way(string what, MapView.Cost way)
    {
        Report(what, way.Main, "s of the main thread", 0.7);
        Report(what, way.All, "s of all threads", 5);
        Report("its longest frame", way.Longest.Worked * 1000, "ms of the main thread", 50);
    }

    for (var i = 0; i < 4; i++) game.SettleTips();
    Report("memory on the map", MapView.Megabytes(), "MB", 450);
    Frame("a frame of the map", 35);
    Frame("a frame of a walk", 35, () => Device.Current.locator.Walk(0, 0.05f));
    var page = game.Open<ShopUI>();
    Frame("a page over the map", 10);
    Look("a still page over the map", 5);
    var popup = UIController.Instance.ShowPopup("Still", "Nothing moves here.");
    Look("a popup over a page", 5);
    popup.Hide(0);
    game.Close(page);
    foreach (var (what, open) in ((string, Func<IScreen>)[])
    [
        ("the bag", game.Open<InventoryUI>),
        ("the missions", game.Open<CampaignUI>),
        ("the settings", game.Open<SettingUI>),
        ("the news", game.Open<NewsUI>),
    ])
    {
        page = open();
        Look(what, 5);
        game.Close(page);
    }
    Way("into an adventure", game.ToAdventure("lantern_alley"));
    game.Play();
    Frame("a frame of an adventure", 35);
    Report("memory in an adventure", MapView.Megabytes(), "MB", 450);
    Way("back to the map", game.ToMap());
    Way("into an adventure again", game.ToAdventure("lantern_alley"));
    game.Play();
    Way("back to the map again", game.ToMap());
    Report("memory after four more adventures", game.GrowthOfWays("lantern_alley", 4), "times that before", 1.05);
    game.Go(SceneController.Home);
    Look("the stage of the stars", 5);
    NewSuperFansHomeUI.Instance.OnPressChatroom();
    Look("a chat", 5);
    game.Go("BoxHomeScene");
    Look("a home", 5);
    game.SignOut();
    Look("the sign-in page", 5);
    foreach (var error in Log.Errors) Console.WriteLine(error);
}

/// <summary>An evening of somebody who has just got the game: what holds its picture up, and for how long.</summary>
void Ways()
{
    Log.isQuiet = true;
    Evening.Play((what, cost) => Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
        $"{(cost.Longest.Worked <= 0.05 ? "  " : "! ")}{what,-42}{cost.Longest.Worked * 1000,5:0} ms, {cost.Longest.Passed * 1000,5:0} passed"
        + $", {cost.Longest.Compiled * 1000,4:0} compiling, {cost.Longest.Collected * 1000,4:0} collecting; {cost.Main,5:0.00} s in all")));
    foreach (var error in Log.Errors) Console.WriteLine(error);
}

/// <summary>What a window that fills the screen costs beside a small one.</summary>
void InWindows()
{
    Log.isQuiet = true;
    RenderGraphicControl.SetGraphicQualityAtStartUp(1);     // what the game takes where the processor draws
    using var game = new MapView(12);
    for (var i = 0; i < 4; i++) game.SettleTips();
    game.Settle(8);                                         // what the start leaves to be done
    void Picture(string what) { if (args.Length > 1) game.Shown(Path.Combine(args[1], $"{what}.png")); }
    foreach (var (width, height, most) in ((int, int, double)[])[(450, 800, 8), (1340, 730, 15), (1920, 1080, 25)])
    {
        game.Resize(width, height);
        void Look(string what, string? flyer = "map/SkyLantern") => Report($"{width} x {height}: {what}", game.Flying(flyer) * 100, "% of a core", most);
        Look("the map at rest", null);
        Picture($"map {width}");
        Look("a lantern over it");
        ToastUI.Instance.Show("Nothing much has happened.", 60);
        Look("a toast over both");
        ToastUI.Instance.Hide(0);
        LetterUI.Instance.Show("123456");
        Look("a letter over both");
        LetterUI.Instance.Hide(0);
        var walk = game.Frame(() => Device.Current.locator.Walk(0, 0.05f));
        Report($"{width} x {height}: a frame of a walk", walk.All * 1000, "ms of all threads", 40);
        Report("the same", walk.Main * 1000, "ms of the main thread", 33);
        Picture($"walk {width}");
    }
    game.Equip(["lantern_alley", "gone_fishing"]);
    foreach (var stage in (string[])["lantern_alley", "gone_fishing"])
    {
        var (looking, turning, playing, _) = game.Play(stage, args.ElementAtOrDefault(1));
        foreach (var (what, effort) in ((string, MapView.Effort)[])[("looking", looking), ("turning", turning), ("throwing", playing)])
            Report($"{stage}, {what}", effort.All * 1000, "ms of all threads", 45);
    }
    foreach (var way in game.Ways())
    {
        Report(way.What, way.Cost.Longest.Worked * 1000, "ms of the main thread at once", 50);
        if (MainSceneCore.Handle is { isInStreet: true }) Picture("street");
    }
    foreach (var scene in (string[])["BoxHomeScene", SceneController.Home, "MapScene"])
    {
        game.Go(scene);
        Picture(scene);
    }
    Report("memory after every place has been seen", HourOfPlay.Play(game, rounds: 1).First(), "MB", 465);
    foreach (var error in Log.Errors) Console.WriteLine(error);
}

void Rounds()
{
    Log.isQuiet = true;
    using var game = new MapView(12);
    game.Calm();
    var first = 0.0;
    foreach (var memory in HourOfPlay.Play(game, rounds: 5))
    {
        if (first == 0) Report("memory after every place has been seen", first = memory, "MB", 450);
        else Report("after another round", memory / first, "times that", 1.05);
    }
    foreach (var error in Log.Errors) Console.WriteLine(error);
}

void StillPages(string[] rooms)
{
    Log.isQuiet = true;
    using var game = new MapView(12);
    for (var i = 0; i < 4; i++) game.SettleTips();
    if (rooms is ["wide", ..])
    {
        Raylib_cs.Raylib.SetWindowSize(1366, 768);
        rooms = rooms[1..];
    }
    List<(string Screen, double Share)> found = [];
    void Look(string screen) => found.Add((screen, game.Looking() * 100));
    foreach (var page in Streetlore.Gallery.Pages.All)
    {
        if (rooms.Length > 0 && !rooms.Contains(page.Room) && !rooms.Contains(page.Name)) continue;
        game.Open(page);
        Look($"{page.Room}, {page.Name}");
        foreach (var tab in game.OpenTabs()) Look($"{page.Room}, {page.Name}, {tab}");
    }
    foreach (var (screen, share) in found.OrderByDescending(one => one.Share)) Report(screen, share, "% of a core", 5);
    foreach (var error in Log.Errors) Console.WriteLine(error);
}

/// <summary>A frame of every adventure: while one only looks, turns around, throws, and as its story ends.</summary>
void Stages()
{
    Log.isQuiet = true;
    RenderGraphicControl.SetGraphicQualityAtStartUp(1);     // what the game takes where the processor draws
    using var game = new MapView(12);
    var stages = MapView.Stages();
    game.Equip(stages);
    var names = args.Length > 2 ? args[2..] : [];
    if (names is ["wide", ..])
    {
        game.Resize(1920, 1080);
        names = names[1..];
    }
    foreach (var stage in names.Length > 0 ? [.. names] : stages)
    {
        var (looking, turning, playing, ending) = game.Play(stage, args.ElementAtOrDefault(1));
        Console.WriteLine($"{stage,-18}{looking}   {turning}   {playing}   {ending}");
    }
    foreach (var error in Log.Errors) Console.WriteLine(error);
}

void OldPixels(string? folder)
{
    Log.isQuiet = true;
    using var game = new MapView(12);
    void Look(string what, float seconds, Action<int>? play = null) => Report(what, game.Stale(what, seconds, folder, play), "old pixels", 30);

    for (var i = 0; i < 4; i++) game.SettleTips();
    if (args.Length > 2)
    {
        Raylib_cs.Raylib.SetWindowSize(1200, 700);
        foreach (var page in Streetlore.Gallery.Pages.All.Where(page => args[2..].Contains(page.Room)))
            game.Open(page, () => Look($"{page.Room}, {page.Name}", 1.2f));
        return;
    }
    Look("standing on the map", 4);
    RenderQuality.Current.going = 0.9f;                     // so fine that no frame only shifts the last one, by less than a pixel
    Look("walking", 5, _ => Device.Current.locator.Walk(0, 0.1f));
    Look("standing again", 3);
    Look("turning", 2, _ => GoogleMapEye.Instance.angle += 1);
    Look("a page that comes", 2, frame => { if (frame == 0) UIController.Instance.Add<ShopUI>(nameof(ShopUI)).Show(0.3f); });
    Look("a popup over it", 2, frame => { if (frame == 0) UIController.Instance.ShowPopup("Still", "Nothing moves here."); });
    Look("both going", 3, frame =>
    {
        if (frame == 0) PopupUI.Instance.Hide(0.3f);
        if (frame == 20) ShopUI.Instance.Hide(0.3f);
    });
    foreach (var (width, height) in ((int, int)[])[(1366, 768), (500, 900), (900, 500), (450, 800)])
    {
        Look($"the map in {width} x {height}", 3, frame => { if (frame == 0) Raylib_cs.Raylib.SetWindowSize(width, height); });
        Look($"a page in {width} x {height}", 2, frame => { if (frame == 0) UIController.Instance.Add<ShopUI>(nameof(ShopUI)).Show(0.3f); });
        Look($"and gone", 2, frame => { if (frame == 0) ShopUI.Instance.Hide(0.3f); });
    }
    game.ToAdventure("lantern_alley");
    game.Play();
    Look("an adventure", 6);
    game.ToMap();
    game.Go(SceneController.Home);
    Look("the stage of the stars", 4);
    game.Go("BoxHomeScene");
    Look("a home", 6);
    foreach (var error in Log.Errors) Console.WriteLine(error);
}

static void Drawing()
{
    try
    {
        Report("a frame in the window, nothing moving", Avenue.Garbage(), "bytes of garbage", 0);
        Report("a street of 400 buildings, one template", Avenue.Melted(), "plain merged meshes", 1.5);
        Report("the same, each an object of its own", Avenue.Single(), "plain merged meshes", 1.5);
        var city = CityView.Measure(150);
        Report("the city from 150 m", city.Triangles / 1000, "thousand triangles", 100);
        Report("the same", city.Calls, "calls", 100);
        Report("the same, a frame", city.Seconds * 1000, "ms", 33);
        Report("walking there", city.Walking, "times standing", 1.4);
        Report("standing there", city.Garbage, "bytes of garbage", 0);
    }
    catch (NoDisplayException) { Console.WriteLine("no display: the street was not measured"); }
}
