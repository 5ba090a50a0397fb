using System.Diagnostics;

namespace Streetlore.Benchmark;

/// <summary>Ways to other places and screens, and what it costs to stay there.</summary>
sealed partial class MapView
{
    const float Settling = 3;

    static double AllSeconds() => Process.GetCurrentProcess().TotalProcessorTime.TotalSeconds;

    /// <summary>Lets pictures arrive and movements end.</summary>
    void Settle(float seconds = Settling)
    {
        for (var end = _host.time + seconds; _host.time < end;) _window.Run(1);
    }

    /// <summary>How much of one core all threads together take while somebody only looks. Of two whiles the calmer counts: new code is still being compiled.</summary>
    public double Looking()
    {
        Settle();
        return Math.Min(Look(), Look());
    }

    double Look(float seconds = 2)
    {
        var (all, start) = (AllSeconds(), Stopwatch.GetTimestamp());
        while (Stopwatch.GetElapsedTime(start).TotalSeconds < seconds) _window.Run(1);
        return (AllSeconds() - all) / Stopwatch.GetElapsedTime(start).TotalSeconds;
    }

    /// <summary>
    /// What the way to another place costs in seconds: work of the main thread and of all threads together, and the longest
    /// frame of it, as it passed and as the main thread worked in it.
    /// </summary>
    public readonly record struct Cost(double Main, double All, double Longest, double LongestWork);

    /// <summary>Plays in the window's own loop: what it waits for between two frames counts, too.</summary>
    public Cost Way(Action leave, Func<bool> isThere)
    {
        const double Patience = 60;
        var (main, all, start) = (ThreadSeconds(), AllSeconds(), Stopwatch.GetTimestamp());
        var (last, worked, longest, longestWork) = (start, main, 0.0, 0.0);
        var draw = _host.Draw!;
        bool IsOver() => isThere() && !QimSceneTransitHandler.Instance.loading;
        _host.Draw = () =>
        {
            draw();
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(last).TotalSeconds);
            longestWork = Math.Max(longestWork, ThreadSeconds() - worked);
            (last, worked) = (Stopwatch.GetTimestamp(), ThreadSeconds());
            _host.wantsToQuit = IsOver() || Stopwatch.GetElapsedTime(start).TotalSeconds > Patience;
        };
        leave();
        _window.Run();
        (_host.Draw, _host.wantsToQuit) = (draw, false);
        return IsOver() ? new(ThreadSeconds() - main, AllSeconds() - all, longest, longestWork)
            : throw new TimeoutException($"The way does not end: {string.Join(" | ", Log.Errors)}");
    }

    public Cost ToAdventure(string stage)
    {
        var ready = ApiService.StartQrStage("stage-" + stage, "scene-" + stage);
        Until(() => ready.IsCompleted);
        return Way(() => Common.GoToAdventureScene(ready.Result), AdventureSceneCore.IsReady);
    }

    public void Play()
    {
        Until(() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance);
        Settle();
        TipsUI.Here?.OnPressClose();
        Settle(1);
    }

    /// <summary>As whoever gives up.</summary>
    public Cost ToMap() => Way(VogECS_Core.CallToEndGame,
        () => Scenes.active == "MapScene" && VectorMapController.HasInstance && VectorMapController.Instance.inited);

    /// <summary>What the memory has grown by after so many more adventures.</summary>
    public double GrowthOfWays(string stage, int times)
    {
        Settle();
        var before = Megabytes();
        for (var i = 0; i < times; i++)
        {
            ToAdventure(stage);
            Play();
            ToMap();
            Settle();
        }
        return Megabytes() / before;
    }

    public void Go(string scene)
    {
        Way(() => QimSceneTransitHandler.Instance.LoadIntoScene(scene), () => Scenes.active == scene);
        Settle();
        TipsUI.Here?.OnPressClose();
        HomeOnboardingUI.Here?.OnPressEnd();
        Settle(1);
    }

    public void SettleTips()
    {
        Settle(2);
        TipsUI.Here?.OnPressClose();
    }

    public void SignOut()
    {
        ViewModel.Instance.OnLogout();
        ApiService.SetAccessToken(null, null);
        Scenes.Load("LoginScene");
        Until(() => Scenes.active == "LoginScene");
    }

    /// <summary>Shows a screen over what is there, and gives it.</summary>
    public IScreen Open<T>() where T : BaseUI<T>, IScreen
    {
        var screen = UIController.Instance.Add<T>(typeof(T).Name);
        screen.Show(0);
        Settle(2);
        return screen;
    }

    public void Close(IScreen screen)
    {
        screen.Hide(0);
        Settle(1);
    }
}
