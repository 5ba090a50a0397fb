using System.Collections;

namespace VogTools.Core;

/// <summary>
/// The core of a scene: sets it up, waits for everything it loads, then runs one group of systems every frame and one
/// on a fixed logic tick, until the game pauses or ends.
/// </summary>
public class VogECS_Core : SingletonBehaviour<VogECS_Core>
{
    bool _started, _pause, _endGame, _waits;
    int _pauseCount;
    float _lastLogicTime;
    readonly List<Loading> loadAssetHandler = [];

    protected SystemsGroup SetupSystem = new(), PostSetupSystem = new(), LogicSystem = new(), FpsSystem = new(), EndCoreSystem = new();
    protected SystemsGroup GamePauseSystem = new(), GameResumeSystem = new();

    public bool isPause => _pause;
    /// <summary>Somebody has asked for the end: no frame is played any more.</summary>
    public bool hasEnded => _endGame;
    public int loadingCount { get; private set; }
    protected bool _setupComplete { get; private set; }

    public override void Initialise() => _started = false;

    /// <summary>Nobody in the next scene stands still because this one was left during a pause.</summary>
    protected override void Destroyed()
    {
        base.Destroyed();
        if (_pause) GameResumeSystem.Excute();
    }

    // ---- start

    public virtual void CoreStart()
    {
        InitGame();
        SetSetupSystem();
        SetPostSetupSystem();
        SetLogicSystem();
        SetFpsSystem();
        SetEndCoreSystem();
        SetGamePauseAndResumeSystem();
        StartRoutine(StartGame());
    }

    void InitGame() => _endGame = _pause = false;

    public virtual void SetSetupSystem() => SetupSystem = new();
    public virtual void SetPostSetupSystem() => PostSetupSystem = new();
    public virtual void SetLogicSystem() => LogicSystem = new();
    public virtual void SetFpsSystem() => FpsSystem = new();
    public virtual void SetEndCoreSystem() => EndCoreSystem = new();
    public virtual void SetGamePauseAndResumeSystem() => (GamePauseSystem, GameResumeSystem) = (new(), new());

    IEnumerator StartGame()
    {
        if (_started) yield break;                          // started again: other systems, the same scene
        _started = true;
        _setupComplete = false;
        yield return null;
        SetupSystem.Excute();
        StartRoutine(WaitLoadComplete());
    }

    IEnumerator WaitLoadComplete()
    {
        while (loadingCount > 0)
        {
            yield return null;
            UpdateLoadingProgressPresent(PredictLoadingProgress());
        }
        UpdateLoadingProgressPresent(1);
        StartRoutine(CompleteSceneTransit());
    }

    // ---- loading

    /// <summary>Announces something that loads. Whatever becomes of it, <see cref="ReportLoadComplete"/> must follow.</summary>
    public void RectLoading() => loadingCount++;

    public void RectLoading(Loading handler)
    {
        RectLoading();
        loadAssetHandler.Add(handler);
    }

    /// <summary>Announces a load and reports its end by itself, also when it fails: a scene starts without what is missing.</summary>
    public void WaitFor(Loading handler)
    {
        RectLoading(handler);
        handler.Completed += _ => ReportLoadComplete();
    }

    public void ReportLoadComplete() => loadingCount--;
    public void ClearLoadHandler() => loadAssetHandler.Clear();

    public float PredictLoadingProgress()
        => loadAssetHandler.Count == 0 ? 0.99f : MathF.Min(0.99f, loadAssetHandler.Sum(load => load.progress) / loadAssetHandler.Count);

    public virtual void UpdateLoadingProgressPresent(float progress) { }

    public virtual IEnumerator CompleteSceneTransit()
    {
        yield return null;
        PostSetupSystem.Excute();
        _setupComplete = true;
        yield return BeforeFirstFrame();
        StartRoutine(FrameRun());
    }

    /// <summary>Everything stands, and nothing moves yet.</summary>
    protected virtual IEnumerator BeforeFirstFrame() { yield return null; }

    // ---- every frame

    public virtual IEnumerator FrameRun()
    {
        while (!_endGame)
        {
            if (_waits != isPlayerBusy) WaitForThePlayer();
            if (!_pause) RunSystems();
            yield return null;
        }
        OnEndGame();
    }

    /// <summary>Nobody is beaten in a window that is put away.</summary>
    protected virtual bool isPlayerBusy => Device.Current.isPaused;

    void WaitForThePlayer()
    {
        _waits = !_waits;
        if (_waits) CallToPauseGameLogic();
        else ResumeFromPauseGame();
    }

    protected virtual void RunSystems()
    {
        FpsSystem.Excute();
        _lastLogicTime += Host.Current.delta;
        if (_lastLogicTime <= GameDefine.logicTime) return;             // at most one tick a frame: a slow frame brings no burst of work
        _lastLogicTime -= GameDefine.logicTime;
        LogicSystem.Excute();
    }

    // ---- pause and end; screens ask without knowing whether a game runs

    public static void CallToPauseGameLogic()
    {
        if (!HasInstance || ++Instance._pauseCount != 1) return;
        Instance._pause = true;
        Instance.GamePauseSystem.Excute();
    }

    public static void ResumeFromPauseGame()
    {
        if (HasInstance && --Instance._pauseCount <= 0) ForceResumeFromPauseGame();
    }

    public static void ForceResumeFromPauseGame()
    {
        if (!HasInstance) return;
        Instance._pauseCount = 0;
        Instance._pause = false;
        Instance.GameResumeSystem.Excute();
    }

    public static void CallToEndGame() { if (HasInstance) Instance._endGame = true; }
    public static void OnEndGameCallBack() { if (HasInstance) Instance.EndGameCallBack(); }

    public virtual void OnEndGame() => OnEndGameCallBack();
    public virtual void EndGameCallBack() => EndCoreSystem.Excute();
}
