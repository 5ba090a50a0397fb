using System.Collections;

namespace Streetlore;

/// <summary>The core of an adventure: sets the scene up behind the cover, plays it, and reports how it went.</summary>
public sealed class AdventureSceneCore : VogECS_Core
{
    public static AdventureSceneCore? Handle { get; private set; }

    protected override void Created()
    {
        base.Created();
        if (!Handle.IsAlive()) Handle = this;
    }

    /// <summary>A session may end in the middle of a film.</summary>
    protected override void Destroyed()
    {
        base.Destroyed();
        EndDisableTouch();
    }

    mAdventureData? _played;

    protected override bool isPlayerBusy => base.isPlayerBusy || OverPlay.isRead;

    public override void CoreStart()
    {
        _played = mAdventureData.CurrentAdventureData;
        base.CoreStart();
    }

    /// <summary>Whether everything stands at its place.</summary>
    public static bool IsReady() => Handle.IsAlive() && Handle._setupComplete;

    /// <summary>Whether one plays, also in the street: nothing from outside may come in between.</summary>
    public static bool isPlaying => Handle.IsAlive() || StandAloneVirtualCore.HasInstance || cAdventureHereInformation.HasInstance;

    /// <summary>The scene was the first half of the way.</summary>
    public override void UpdateLoadingProgressPresent(float progress)
        => QimSceneTransitHandler.Here?.UpdateProgress(0.5f + 0.5f * progress);

    protected override IEnumerator BeforeFirstFrame() => QimSceneTransitHandler.Polish();

    public override IEnumerator CompleteSceneTransit()
    {
        yield return base.CompleteSceneTransit();
        QimSceneTransitHandler.Here?.EndTransit();
    }

    public override void SetSetupSystem()
    {
        base.SetSetupSystem();
        Adventure.SetSetupSystem(SetupSystem);
    }

    public override void SetPostSetupSystem()
    {
        base.SetPostSetupSystem();
        Adventure.SetPostSetupSystem(PostSetupSystem);
    }

    public override void SetLogicSystem()
    {
        base.SetLogicSystem();
        Adventure.SetAdventureLogicSystem(LogicSystem);
        LogicSystem.AddSystem<sGainAdventureSceneScore>();
        LogicSystem.AddSystem<sBattleWaveControl>();
    }

    public override void SetFpsSystem()
    {
        base.SetFpsSystem();
        Adventure.SetAdventureFpsSystem(FpsSystem);
    }

    public override void SetEndCoreSystem()
    {
        base.SetEndCoreSystem();
        EndCoreSystem.AddSystem<sClearPool>();
    }

    public override void SetGamePauseAndResumeSystem()
    {
        base.SetGamePauseAndResumeSystem();
        Adventure.SetPauseAndResume(GamePauseSystem, GameResumeSystem);
    }

    /// <summary>Who has begun another adventure out of this one has given it up: a report would go under the name of the new one.</summary>
    public override void OnEndGame()
    {
        OverPlay.Close();
        if (mAdventureData.CurrentAdventureData != _played) return;
        var hasWon = cAdventureObjective.Instance is { objectiveCompleted: true, stepCompleted: false } && !cPlayer.Instance.isDown;
        if (hasWon) StageEnding.Tell();
        var player = cPlayer.Instance;
        PlayerActionRecord.ReportEndGamePlayerStatus(player.unit.hurtAble.hp, player.HungryPoint);
        ReportEndGameToServer.Action();
    }

    /// <summary>Whoever has lost may want another try: this one is reported first, then the way leads back into the same stage.</summary>
    public bool beginsAgain;

    public override void EndGameCallBack()
    {
        EndCoreSystem.Excute();
        if (beginsAgain) BeginAgain();
        else QimSceneTransitHandler.Instance.LoadIntoMapScene();
    }

    void BeginAgain()
    {
        Cover.Over<mAdventure>(next => ViewModel.Instance.BeginAgain(next, QimSceneTransitHandler.Instance.LoadIntoMapScene), adventure =>
        {
            adventure.scene!.pointData = _played!.pointData;
            Common.GoToAdventureScene(adventure, _played.pointID);
        });
    }

    // ---- cut scenes; the last call counts

    public static void StartEvent()
    {
        MovieUI.Instance.Show(0.3f);
        BattleUI.Here?.Hide(0.3f);
        PropChatToolPlay.ShowDirections(false);
        StartDisableTouch();
    }

    /// <summary>A film that lasts longer than the play brings its screen back no more.</summary>
    public static void EndEvent()
    {
        MovieUI.Here?.Hide(0.3f);
        PropChatToolPlay.ShowDirections(true);
        if (UIController.HasInstance && Instance is not { hasEnded: true }) BattleUI.Instance.Show(0.3f);
        EndDisableTouch();
    }

    /// <summary>Nobody is hurt by what they can only watch.</summary>
    public static bool isOnlyWatched { get; private set; }

    public static void StartDisableTouch()
    {
        isOnlyWatched = true;
        TouchManager.Here?.enabled = false;
        CameraShake.isActive = false;
    }

    public static void EndDisableTouch()
    {
        isOnlyWatched = false;
        CameraShake.isActive = true;
        TouchManager.Here?.enabled = true;
    }
}

/// <summary>Trembles with its object for as long as something shakes it.</summary>
public sealed class CameraShake : Behaviour
{
    public static float duration, amount;
    public static bool isActive = true;

    public static void Shake(float seconds, float strength) => (duration, amount) = (seconds, strength);

    protected override void LateFrame()
    {
        if (duration <= 0 || !isActive) owner.position = default;
        else
        {
            duration -= Host.Current.delta;
            float One() => Chance.Range(-amount, amount);
            owner.position = new(One(), One(), One());
        }
    }
}

/// <summary>A stage that runs by its own scripts, and only reports its end.</summary>
public class StandAloneVirtualCore : SingletonBehaviour<StandAloneVirtualCore>
{
    public virtual void ReportEndGame(bool success, int score) => Log.Note($"EndGameCalled success {success} score {score}");
}

public sealed class StandAloneCore : StandAloneVirtualCore
{
    public override void ReportEndGame(bool success, int score) => EndGame();

#if DEBUG
    /// <summary>Whoever builds such a stage need not play it through.</summary>
    protected override void Frame() { if (Device.Current.keyboard.WasPressed(Key.E)) EndGame(); }
#endif

    bool _isOver;

    /// <summary>Told twice, it is still one end: the server takes one report.</summary>
    public void EndGame()
    {
        if (_isOver) return;
        _isOver = true;
        PlayerActionRecord.InitActionRecord();
        PlayerActionRecord.ReportEndGamePlayerStatus(ViewModel.Instance.GetCurrentHp(), ViewModel.Instance.GetHungryPoint());
        void Leave() => QimSceneTransitHandler.Instance.LoadIntoMapScene();
        ViewModel.Instance.PoiEndGame(PlayerActionRecord.EndAndReportActionRecord(), _ => Leave(), 0, null, null, null, Leave);
    }
}

/// <summary>Nothing is left to fetch: the way into a scene does it all.</summary>
public sealed class CoreSceneAssetHandle : SingletonBehaviourNoDestroy<CoreSceneAssetHandle>
{
    public void LoadSceneFromStart() { }
    public void LoadSceneOnBackFromAdventure() { if (VogECS_Core.HasInstance) VogECS_Core.Instance.CoreStart(); }
}
