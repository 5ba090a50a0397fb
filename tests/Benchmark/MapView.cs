using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;
using Streetlore.Server;

namespace Streetlore.Benchmark;

/// <summary>The whole game on the map as on a player's machine: with its own server, its screens and whatever flies about.</summary>
sealed partial class MapView : IDisposable
{
    const float WalkSpeed = 3, Hour = 3600, Hurry = 12;

    readonly string _folder = Directory.CreateTempSubdirectory("streetlore-map-").FullName;
    readonly GameServer _server;
    readonly Host _host;
    readonly Window _window;

    /// <param name="hour">Of the day: at night there is more to draw.</param>
    /// <param name="isNew">Begins as the game does for somebody who has never opened it, and not on the map.</param>
    public MapView(int hour, bool isNew = false)
    {
        var start = DateTime.Now.Date.AddHours(hour) - DateTime.UtcNow;
        DateTime Now() => DateTime.UtcNow + start + Gallery.Pages.later;          // another clock than the game's would have shops fetch new goods all the time
        var options = new ServerOptions { seed = 4, data = Path.Combine(_folder, "server"), log = _ => { }, now = Now };
        _server = Task.Run(() => GameServer.Start(options)).Result;
        Config.defaultApiUrl = _server.address;
        _host = new Host(new WindowDevice("Streetlore") { dataFolder = _folder });
        var reading = Task.Run(() => Content.Current.Prepare(Game.FirstTemplates));
        _window = new Window(Canvas.Make(450, 800), 450, 800);
        reading.Wait();
        if (isNew) return;
        Game.Open("EmptyScene");
        TimeService.Instance.Setup(new() { now = Now().AddHours(8).ToString("yyyy-MM-ddTHH:mm:ss") });
        var arriving = Arrive();
        Until(() => arriving.IsCompleted);
        arriving.Wait();
        QimSceneTransitHandler.Instance.LoadIntoScene("MapScene");
        Until(() => VectorMapController.HasInstance && VectorMapController.Instance.inited
            && !QimSceneTransitHandler.Instance.loading && Map.isComplete);
        for (var end = _host.time + 8; _host.time < end;) _window.Run(1);       // pins and models find their places
        TipsUI.Here?.OnPressClose();
        _window.Run(60);
    }

    static MapTiles Map => VectorMapController.Instance.map;

    static async Task Arrive()
    {
        var model = ViewModel.Instance;
        model.HandleGameConfigs(await ApiService.GetGameConfigs());
        (model.tutorials, model.newTutorials) = ([], []);
        AppConfig.Setup(await ApiService.GetAppConfigs());
        model.HandleAuthData(await ApiService.Register(null, null, null), true, true);
        model.HandleAuthData(await ApiService.CreatePlayer("Sunny", true, null), false, true);
        DataCollection.Set(await ApiService.GetGameData(""));
        RenderGraphicControl.SetGraphicQualityAtStartUp(StorageService.GetGraphicSetting());
    }

    void Until(Func<bool> isSo)
    {
        for (var end = Environment.TickCount64 + 60_000; !isSo(); _window.Run(1))
            if (Environment.TickCount64 > end) throw new TimeoutException($"The map does not open: {string.Join(" | ", Log.Errors)}");
    }

    /// <summary>Goes up until so many houses are in view.</summary>
    public void See(int buildings)
    {
        GoogleMapEye.Instance.angleY = 42;
        while (Buildings() < buildings && GoogleMapEye.Instance.humanLookFromDistance + GoogleMapEye.Instance.lookFromDistance < 499)
        {
            GoogleMapEye.Instance.Zoom(20);
            _window.Run(60);
        }
        Until(() => Map.isComplete);
        _window.Run(30);
    }

    /// <summary>Houses whose middle the player sees.</summary>
    public int Buildings() => VectorMapController.Instance.houses.CountInView();

    /// <summary>Seconds that pass for a frame, that the main thread works for it, and that all threads together do.</summary>
    /// <param name="play">What the player does in each.</param>
    public (double Passed, double Main, double All) Frame(Action? play = null)
    {
        Raylib.SetTargetFPS(0);
        const int Rounds = 200;
        var times = new double[Rounds];
        var (all, main) = (Process.GetCurrentProcess().TotalProcessorTime, ThreadSeconds());
        for (var i = 0; i < Rounds; i++)
        {
            var start = Stopwatch.GetTimestamp();
            play?.Invoke();
            _host.Step();
            times[i] = Stopwatch.GetElapsedTime(start).TotalSeconds;
        }
        var passed = times.Order().ElementAt(Rounds / 2);
        return (passed, (ThreadSeconds() - main) / Rounds, (Process.GetCurrentProcess().TotalProcessorTime - all).TotalSeconds / Rounds);
    }

    [DllImport("libc")] static extern int clock_gettime(int clock, out Moment time);
    struct Moment { public long Seconds, Nanoseconds; }

    /// <summary>What this thread alone has worked, however busy the machine is.</summary>
    static double ThreadSeconds()
    {
        _ = clock_gettime(3, out var time);
        return time.Seconds + time.Nanoseconds * 1e-9;
    }

    /// <summary>
    /// The longest frame of a walk across several tiles and back: as it passed, and what the main thread worked in it.
    /// What else the machine does holds up a frame anywhere, even of somebody who stands still; what the walk itself
    /// costs comes again in the same stretch of every round.
    /// </summary>
    public (double Passed, double Worked) LongestFrame(float metres = 1200)
    {
        const int Rounds = 3, Stretch = 50;
        const float Pace = WalkSpeed * Hurry / 30;
        var stretches = new (double Passed, double Worked)[Rounds, 2 * (int)(metres / Stretch) + 2];
        for (var round = 0; round < Rounds; round++)
            for (var walked = 0f; walked < 2 * metres; walked += Pace)
            {
                Device.Current.locator.Walk(0, walked < metres ? Pace : -Pace);
                var (start, worked) = (Stopwatch.GetTimestamp(), ThreadSeconds());
                _host.Step(1 / 30f);
                ref var longest = ref stretches[round, (int)(walked / Stretch)];
                var passed = Stopwatch.GetElapsedTime(start).TotalSeconds;
                longest = (Math.Max(longest.Passed, passed), Math.Max(longest.Worked, ThreadSeconds() - worked));
            }
        double Longest(Func<(double Passed, double Worked), double> of)
            => Enumerable.Range(0, stretches.GetLength(1))
                .Max(stretch => Enumerable.Range(0, Rounds).Min(round => of(stretches[round, stretch])));
        return (Longest(frame => frame.Passed), Longest(frame => frame.Worked));
    }

    public static double Megabytes()
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        return Process.GetCurrentProcess().WorkingSet64 / 1e6;
    }

    /// <summary>What the memory has grown by after an hour's way, in a hurry.</summary>
    public double Growth()
    {
        var before = Megabytes();
        var metres = WalkSpeed * Hour;
        for (var walked = 0f; walked < metres; walked += WalkSpeed * Hurry / 10)
        {
            Device.Current.locator.Walk(0, WalkSpeed * Hurry / 10);
            _host.Step(0.1f);
        }
        return Megabytes() / before;
    }

    public void Picture(string file) => _window.Screenshot(file);

    public void Dispose()
    {
        _window.Dispose();
        _host.Dispose();
        Task.Run(async () => await _server.DisposeAsync()).Wait();
        Directory.Delete(_folder, recursive: true);
    }
}
