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

    /// <summary>How much of one core all threads together take while somebody only looks.</summary>
    public double Looking(float seconds = 2)
    {
        Settle();
        var (all, start) = (AllSeconds(), Stopwatch.GetTimestamp());
        while (Stopwatch.GetElapsedTime(start).TotalSeconds < seconds) _window.Run(1);
        return (AllSeconds() - all) / Stopwatch.GetElapsedTime(start).TotalSeconds;
    }

    /// <summary>Seconds that the main thread and all threads together work on the way to another place.</summary>
    public (double Main, double All) Way(Action leave, Func<bool> isThere)
    {
        var (main, all) = (ThreadSeconds(), AllSeconds());
        leave();
        Until(() => isThere() && !QimSceneTransitHandler.Instance.loading);
        return (ThreadSeconds() - main, AllSeconds() - all);
    }

    public (double Main, double All) ToAdventure(string stage)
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
    public (double Main, double All) ToMap() => Way(VogECS_Core.CallToEndGame,
        () => Scenes.active == "MapScene" && VectorMapController.HasInstance && VectorMapController.Instance.inited);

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
