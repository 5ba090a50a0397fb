using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>
/// The core of the map. Its own systems follow the player and the events; while a street adventure is played, those of
/// the adventure run in their place, on the same ground.
/// </summary>
public sealed partial class MainSceneCore : VogECS_Core
{
    public static MainSceneCore? Handle { get; private set; }

    /// <summary>The zone of the street adventure that is being played.</summary>
    public static mAdventureHereZone? hereData;

    public readonly List<SceneObject> zoneList = [];
    SystemsGroup _postLoginSetupSystem = new();
    readonly SystemsGroup _adventureHereStartSetupSystem = new(), _adventureHerePostSetupSystem = new(),
        _adventureHereLogicSystem = new(), _adventureHereFpsSystem = new(), _adventureHereEndSystem = new();
    bool _adventureing, _mapPlacing, _switching, _waitingLeaveAHCallBack, _inEvent;
    float _streetModeLastLogicTime;

    /// <summary>Nothing on the map answers while one plays in the street or places something.</summary>
    public bool isMapInteractionLocked => _adventureing || _mapPlacing;
    /// <summary>Nothing on the map answers. On the way back that lasts until the map is there: a press that comes too early is meant for its menu, not for a house behind it.</summary>
    public static bool IsBusy => Handle is { } core && (core.isMapInteractionLocked || core._switching);
    public bool isInStreet => _adventureing && !_switching;

    protected override void Created()
    {
        base.Created();
        if (!Handle.IsAlive()) Handle = this;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (Handle == this) Handle = null;
        AdventureSceneCore.EndDisableTouch();
    }

    protected override void FirstFrame() => CoreStart();

    // ---- systems

    public override void SetSetupSystem()
    {
        base.SetSetupSystem();
        SetupSystem.AddSystem<sSetLocation>();
        StreetAdventure.SetStart(_adventureHereStartSetupSystem);
    }

    public override void SetPostSetupSystem()
    {
        base.SetPostSetupSystem();
        StreetAdventure.SetPostSetup(_adventureHerePostSetupSystem);
    }

    public override void SetLogicSystem()
    {
        base.SetLogicSystem();
        LogicSystem.AddSystem<sUpdateLocation>();
        LogicSystem.AddSystem<sUpdateGoogleMapLocation>();
        LogicSystem.AddSystem<sMapEventUpdate>();
        StreetAdventure.SetLogic(_adventureHereLogicSystem);
    }

    public override void SetFpsSystem()
    {
        base.SetFpsSystem();
        FpsSystem.AddSystem<sSmoothUpdateMapLocation>();
        Adventure.SetAdventureFpsSystem(_adventureHereFpsSystem);
    }

    public override void SetEndCoreSystem()
    {
        base.SetEndCoreSystem();
        StreetAdventure.SetEnd(_adventureHereEndSystem);
    }

    public override void SetGamePauseAndResumeSystem()
    {
        base.SetGamePauseAndResumeSystem();
        Adventure.SetPauseAndResume(GamePauseSystem, GameResumeSystem);
    }

    /// <summary>The player's hands are ready before the first street adventure.</summary>
    public void OnCompleteLogin()
    {
        _postLoginSetupSystem = new();
        _postLoginSetupSystem.AddSystem<sSetupAssetSystem>();
        _postLoginSetupSystem.AddSystem<sSetupGestureTrace>();
        _postLoginSetupSystem.AddSystem<sSetupPlayer>();
        _postLoginSetupSystem.AddSystem<sSetupItemPicker>();
        _postLoginSetupSystem.AddSystem<sSetupPlayerCollect>();
        _postLoginSetupSystem.AddSystem<sSetupLockOn>();
        _postLoginSetupSystem.AddSystem<sSetupMapEvent>();
        _postLoginSetupSystem.AddSystem<sSetupGraphicAfterCompleteLogin>();
        _postLoginSetupSystem.Excute();
    }

    /// <summary>Nothing runs on the way between map and street, nor while a reward box has the stage.</summary>
    protected override void RunSystems()
    {
        if (_switching || _adventureing && _inEvent) return;
        if (!_adventureing)
        {
            base.RunSystems();
            return;
        }
        _adventureHereFpsSystem.Excute();
        _streetModeLastLogicTime += Host.Current.delta;
        if (_streetModeLastLogicTime <= GameDefine.logicTime) return;
        _streetModeLastLogicTime -= GameDefine.logicTime;
        _adventureHereLogicSystem.Excute();
    }

    /// <summary>Whoever leaves on the way down into a street does not arrive there any more: nothing is left to play with.</summary>
    public override void OnEndGame()
    {
        base.OnEndGame();
        StopRoutines();
    }

    public void StartEvent() => _inEvent = true;
    public void EndEvent() => _inEvent = false;
    public void StartMapPlacing() => _mapPlacing = true;
    public void EndMapPlacing() => _mapPlacing = false;

    // ---- down into the street

    public void RequestSwitchToStreetMode(mAdventureHereZone zone)
    {
        if (_switching)
        {
            Log.Note("Still Switching");
            return;
        }
        hereData = zone;
        LeaveMapMode();
        EnterAdventureHereMode(zone);
    }

    /// <summary>Only the world stays, for whoever looks at it from elsewhere.</summary>
    public static void LeaveMapMode()
    {
        HomeUI.Instance.Hide(0.3f);
        AdventureHereUI.Instance.Hide(0.3f);
        BuildingPinUI.Instance.Hide(0.3f);
    }

    void EnterAdventureHereMode(mAdventureHereZone zone)
    {
        _switching = _adventureing = true;
        _inEvent = false;
        _streetModeLastLogicTime = 0;
        var place = VectorMapController.Instance.GetVector3ByLatLng(zone.latitude, zone.longitude);
        GoogleMapEye.Instance.StartCutScene(place, zone);
        SoundManager.PlayBgm(SoundManager.BgmType.AdventureHere0 + Chance.Next(3));
        StartRoutine(LoadZone(zone, place));
    }

    IEnumerator LoadZone(mAdventureHereZone zone, Vector3 place)
    {
        zone.zonePosition = place;
        var load = Scenes.Instantiate(zone.address ?? "");
        while (!load.isDone) yield return null;
        if (load.made is not { } made)                      // there is nothing to play: back to the map
        {
            (_adventureing, _waitingLeaveAHCallBack) = (false, true);
            GoogleMapEye.Instance.TransitToMapMode();
            SoundManager.PlayMapBgm();
            yield break;
        }
        made.worldPosition = place;
        made.FirstWithin<StreetGround>()?.MakeRoom();
        zoneList.Add(made);
        yield return null;                                  // its points have registered
        _ = BattleUI.Instance;                              // made before somebody needs it: that and the rest are too much for one frame
        yield return null;
        _adventureHereStartSetupSystem.Excute();
        yield return StartRoutine(WaitStreetModeLoadComplete(zone));
    }

    IEnumerator WaitStreetModeLoadComplete(mAdventureHereZone zone)
    {
        while (loadingCount > 0) yield return null;
        PlayerOnMap.Here?.owner.SetActive(false);
        AdventureHereStartUI.Here?.PerformContent();       // somebody waits down there
        GoogleMapEye.Instance.SetAdventureHerePlayerPosition(zone.playerStartPosition);
        yield return StartRoutine(GoogleMapEye.Instance.TransitToAdventureHerePoint());
        while (loadingCount > 0) yield return null;
        GoogleMapEye.Instance.CompleteTransitToAdventureHere();
        if (AdventureHereStartUI.HasInstance)
        {
            AdventureHereStartUI.Instance.EndPreformContent();
            AdventureHereStartUI.Instance.Hide(0);
        }
        Hud.Root?.ResetAndShowBattleUI();
        yield return null;
        AdventureHereLoadComplete();
    }

    void AdventureHereLoadComplete()
    {
        _adventureHerePostSetupSystem.Excute();
        _switching = false;
    }

    // ---- and back

    public void RequestEndAdventureHere() { if (isInStreet) EndAdventureHere(); }

    public void EndAdventureHere()
    {
        OverPlay.Close();
        var player = cPlayer.Instance;
        PlayerActionRecord.ReportEndGamePlayerStatus(player.unit.hurtAble.hp, player.HungryPoint);
        _switching = true;
        _adventureing = _waitingLeaveAHCallBack = false;
        CallToPauseGameLogic();
        ReportEndGameToServer.Action();
    }

    public void StartLeaveAdventureHere() => StartRoutine(LastStepOfExitStreetMode());

    /// <summary>The eye leaves at once, whatever the server will say.</summary>
    IEnumerator LastStepOfExitStreetMode()
    {
        yield return null;                                  // to end the game and to see the whole town is too much for one frame
        GoogleMapEye.Instance.TransitToMapMode();
        _adventureHereEndSystem.Excute();
        Pool.ReleaseSignals();                              // else what was said in the last moment is heard in the next street
        SoundManager.PlayMapBgm();
        ClearZones();
        mAdventureData.ClearCurrentAdventureData();
        Hud.Root?.HideAllBattleUI();
        PlayerOnMap.Here?.owner.SetActive(true);
    }

    void ClearZones()
    {
        for (var i = zoneList.Count - 1; i >= 0; i--)
            if (zoneList[i].IsAlive()) zoneList[i].Destroy();
        zoneList.Clear();
    }

    public void OnCallBackFromReportToServerForAdventureHere() => _waitingLeaveAHCallBack = true;
    public void OnBackToMapModeTransitComplete() { if (_switching) StartRoutine(WaitAdventureHereEndReport()); }

    /// <summary>Whoever has to wait for the server sees so, unless there is a question to answer: else the map would look frozen.</summary>
    IEnumerator WaitAdventureHereEndReport()
    {
        var isCovered = !_waitingLeaveAHCallBack && PopupUI.Here is not { isActive: true };
        if (isCovered) LoadingUI.Instance.Show(0.3f);
        while (!_waitingLeaveAHCallBack) yield return null;
        if (isCovered) LoadingUI.Here?.Hide(0.3f);
        _switching = false;
        OnBackMapModeFromAdventureHere();
    }

    void OnBackMapModeFromAdventureHere()
    {
        BattleMenuUI.Here?.HideAndForceDestroy(0.3f, true);
        BattleUI.Here?.HideAndForceDestroy(0.3f, true);
        ForceResumeFromPauseGame();
        foreach (var touch in TouchManager.Instance.touches) touch.Cancel();        // it came down before there was a map to press
        ReturnToMapMode();
    }

    /// <summary>Shows the screens of the map again.</summary>
    public static void ReturnToMapMode()
    {
        HomeUI.Instance.Show(0.3f);
        AdventureHereUI.Instance.OnBackMapModeFromAdventureHere();
        BuildingPinUI.Instance.OnBackMapModeFromAdventureHere();
    }

    /// <summary>Whoever signs out leaves the scene, and it ends by itself.</summary>
    public static void OnLogout() { }
}
