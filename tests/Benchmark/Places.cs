using System.Diagnostics;
using System.Numerics;
using System.Runtime;

namespace Streetlore.Benchmark;

/// <summary>Ways to other places and screens, and what it costs to stay there.</summary>
sealed partial class MapView
{
    const float Settling = 3;

    static double AllSeconds() => Process.GetCurrentProcess().TotalProcessorTime.TotalSeconds;

    /// <summary>Lets pictures arrive and movements end.</summary>
    public void Settle(float seconds = Settling)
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

    /// <summary>A frame: how long it was, what the main thread worked in it, and how much of that went into compiling and collecting.</summary>
    public readonly record struct LongFrame(double Passed, double Worked, double Compiled, double Collected);

    /// <summary>
    /// What the way to another place costs in seconds: work of the main thread and of all threads together, and the frame of it
    /// in which the main thread worked longest.
    /// </summary>
    public readonly record struct Cost(double Main, double All, LongFrame Longest);

    /// <summary>Plays in the window's own loop: what it waits for between two frames counts, too.</summary>
    /// <param name="seconds">The picture still moves when it is over: so long it is watched.</param>
    public Cost Watch(Action begin, Func<bool> isOver, float seconds = 1.5f)
    {
        const double Patience = 60;
        static (double Time, double Worked, double Compiled, double Collected) Now() => (Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency,
            ThreadSeconds(), JitInfo.GetCompilationTime(currentThread: true).TotalSeconds, GC.GetTotalPauseDuration().TotalSeconds);
        var (start, all) = (Now(), AllSeconds());
        var (last, longest, end) = (start, default(LongFrame), double.MaxValue);
        var draw = _host.Draw!;
        _host.Draw = () =>
        {
            draw();
            var now = Now();
            LongFrame frame = new(now.Time - last.Time, now.Worked - last.Worked, now.Compiled - last.Compiled, now.Collected - last.Collected);
            if (frame.Worked > longest.Worked) longest = frame;
            last = Now();
            if (end == double.MaxValue && isOver()) end = now.Time + seconds;
            _host.wantsToQuit = now.Time > Math.Min(end, start.Time + Patience);
        };
        _host.Post(begin);                                  // within a frame, as what a player presses
        _window.Run();
        (_host.Draw, _host.wantsToQuit) = (draw, false);
        return isOver() ? new(ThreadSeconds() - start.Worked, AllSeconds() - all, longest)
            : throw new TimeoutException($"It does not end: {string.Join(" | ", Log.Errors)}");
    }

    /// <summary>Until the cover begins to go.</summary>
    public Cost Way(Action leave, Func<bool> isThere, float seconds = 0)
        => Watch(leave, () => isThere() && !QimSceneTransitHandler.Instance.loading, seconds);

    /// <param name="seconds">The cover still goes when the way is over: so long it is watched.</param>
    public Cost ToAdventure(string stage, float seconds = 0)
    {
        var equipped = _server.Equip(ViewModel.Instance.player!.playerID!, stage);
        Until(() => equipped.IsCompleted);
        mAdventure? adventure = null;
        ViewModel.Instance.StartQrStage("stage-" + stage, "scene-" + stage, ready => adventure = ready);
        Until(() => adventure is not null);
        return Way(() => Common.GoToAdventureScene(adventure!), AdventureSceneCore.IsReady, seconds);
    }

    /// <summary>As whoever has lost, and tries once more.</summary>
    public Cost Again()
    {
        var lost = AdventureSceneCore.Handle!;
        lost.beginsAgain = true;
        return Way(VogECS_Core.CallToEndGame, () => !lost.IsAlive() && AdventureSceneCore.IsReady(), 1.5f);
    }

    public void Play()
    {
        Until(() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance);
        Settle();
        TipsUI.Here?.OnPressClose();
        Settle(1);
    }

    /// <summary>At the nearest thing that answers it, with what the hand holds.</summary>
    public Cost Throw()
    {
        Aim();
        Settle(1);
        return Watch(() =>
        {
            Hold();
            _host.Delay(0.3f, LetGo);
        }, () => true, 4);
    }

    static void Aim()
    {
        var look = AdventurePlayerCameraController.Instance;
        var way = Pool.GetAccessComponentList<cPropPart>().Where(part => part.Present.partCollider is not null)
            .Select(part => part.Present.partCollider!.bounds.middle - look.eye.worldPosition).DefaultIfEmpty(Vector3.UnitZ).MinBy(way => way.LengthSquared());
        look.SetLockingDirection(new(-MathF.Atan2(way.Y, new Vector2(way.X, way.Z).Length()) * 180 / MathF.PI, MathF.Atan2(way.X, way.Z) * 180 / MathF.PI, 0));
    }

    void Hold() => _host.fingers.Press(0, BattleUI.Instance.battleControl.GetCurrentSlot().rect.OnScreen(0.5f, 0.5f));
    void LetGo() => _host.fingers.Release(0);

    public Cost Win() => Watch(() =>
    {
        cAdventureObjective.Instance.objectiveCompleted = true;
        VogECS_Core.CallToEndGame();
    }, () => NewBattleResultUI.HasInstance);

    /// <summary>As whoever gives up.</summary>
    public Cost ToMap(float seconds = 0) => Way(VogECS_Core.CallToEndGame, IsOnMap, seconds);

    static bool IsOnMap() => Scenes.active == "MapScene" && VectorMapController.HasInstance && VectorMapController.Instance.inited;

    /// <summary>What the memory has grown by after so many more adventures.</summary>
    public double GrowthOfWays(string stage, int times)
    {
        var before = Kept();
        for (var i = 0; i < times; i++)
        {
            ToAdventure(stage);
            Play();
            ToMap();
            Settle();
        }
        return Kept() / before;
    }

    /// <summary>A frame in which much moves takes 20 MB for itself. They go back every ten seconds, so the least of that time tells what stays.</summary>
    double Kept() => Enumerable.Range(0, 5).Min(_ =>
    {
        Settle(2.5f);
        return Megabytes();
    });

    public void Go(string scene)
    {
        Way(() => QimSceneTransitHandler.Instance.LoadIntoScene(scene), () => Scenes.active == scene);
        Calm();
    }

    /// <summary>Lets the place settle, and closes what it greets with.</summary>
    public void Calm()
    {
        Settle();
        TutorialUI.Here?.HideAndForceDestroy(0, true);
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

    /// <summary>Opens pages and closes them again; tells what it cost to open them.</summary>
    public Cost Glance(Action open)
    {
        var before = UIController.Instance.uiList.ToHashSet();
        var cost = Watch(open, () => true);
        foreach (var page in UIController.Instance.uiList.Except(before).OfType<IScreen>().ToList()) Close(page);
        return cost;
    }

    /// <summary>There and back, in a hurry.</summary>
    public void Walk(float metres)
    {
        const float Step = WalkSpeed * Hurry / 10;
        for (var walked = 0f; walked < metres; walked += Step)
        {
            Device.Current.locator.Walk(0, walked < metres / 2 ? Step : -Step);
            _host.Step(0.1f);
        }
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
