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
    readonly SystemsGroup _adventureHereStartSetupSystem = new(), _adventureHerePostSetupSystem = new(), _adventureHereLogicSystem = new(), _adventureHereFpsSystem = new(), _adventureHereEndSystem = new();
    bool _adventureing, _mapPlacing, _switching, _waitingLeaveAHCallBack, _inEvent;
    float _streetModeLastLogicTime;

    /// <summary>Nothing on the map answers while one plays in the street or places something.</summary>
    public bool isMapInteractionLocked => _adventureing || _mapPlacing;
    public static bool IsBusy => Handle?.isMapInteractionLocked == true;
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

    public override IEnumerator CompleteSceneTransit()
    {
        if (QimSceneTransitHandler.HasInstance && QimSceneTransitHandler.Instance.loading)
        {
            QimSceneTransitHandler.Instance.UpdateProgress(1);
            QimSceneTransitHandler.Instance.EndTransit();
        }
        return base.CompleteSceneTransit();
    }

    /// <summary>The player's hands are ready before the first street adventure.</summary>
    public void OnCompleteLogin()
    {
        var setup = new SystemsGroup();
        setup.AddSystem<sSetupAssetSystem>();
        setup.AddSystem<sSetupGestureTrace>();
        setup.AddSystem<sSetupPlayer>();
        setup.AddSystem<sSetupItemPicker>();
        setup.AddSystem<sSetupPlayerCollect>();
        setup.AddSystem<sSetupLockOn>();
        setup.AddSystem<sSetupMapEvent>();
        setup.AddSystem<sSetupGraphicAfterCompleteLogin>();
        setup.Excute();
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
        HomeUI.Instance.Hide(0.3f);
        AdventureHereUI.Instance.Hide(0.3f);
        BuildingPinUI.Instance.Hide(0.3f);
        (_switching, _adventureing, _inEvent, _streetModeLastLogicTime) = (true, true, false, 0);
        var place = VectorMapController.Instance.GetVector3ByLatLng(zone.latitude, zone.longitude);
        GoogleMapEye.Instance.StartCutScene(place, zone);
        SoundManager.PlayBgm(SoundManager.BgmType.AdventureHere0 + Random.Shared.Next(3));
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
        zoneList.Add(made);
        yield return null;                                  // its points have registered
        _adventureHereStartSetupSystem.Excute();
        while (loadingCount > 0) yield return null;
        if (PlayerOnMap.HasInstance) PlayerOnMap.Instance.owner.SetActive(false);
        if (AdventureHereStartUI.HasInstance) AdventureHereStartUI.Instance.PerformContent();       // somebody waits down there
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
        _adventureHerePostSetupSystem.Excute();
        _switching = false;
    }

    // ---- and back

    public void RequestEndAdventureHere() { if (isInStreet) EndAdventureHere(); }

    public void EndAdventureHere()
    {
        var player = cPlayer.Instance;
        PlayerActionRecord.ReportEndGamePlayerStatus(player.unit.hurtAble.hp, player.HungryPoint);
        (_switching, _adventureing, _waitingLeaveAHCallBack) = (true, false, false);
        CallToPauseGameLogic();
        ReportEndGameToServer.Action();
    }

    /// <summary>The eye leaves at once, whatever the server will say.</summary>
    public void StartLeaveAdventureHere()
    {
        GoogleMapEye.Instance.TransitToMapMode();
        _adventureHereEndSystem.Excute();
        SoundManager.PlayMapBgm();
        foreach (var zone in zoneList) if (zone.IsAlive()) zone.Destroy();
        zoneList.Clear();
        mAdventureData.ClearCurrentAdventureData();
        Hud.Root?.HideAllBattleUI();
        if (PlayerOnMap.HasInstance) PlayerOnMap.Instance.owner.SetActive(true);
    }

    public void OnCallBackFromReportToServerForAdventureHere() => _waitingLeaveAHCallBack = true;
    public void OnBackToMapModeTransitComplete() { if (_switching) StartRoutine(WaitAdventureHereEndReport()); }

    IEnumerator WaitAdventureHereEndReport()
    {
        while (!_waitingLeaveAHCallBack) yield return null;
        _switching = false;
        if (BattleMenuUI.HasInstance) BattleMenuUI.Instance.HideAndForceDestroy(0.3f, true);
        if (BattleUI.HasInstance) BattleUI.Instance.HideAndForceDestroy(0.3f, true);
        HomeUI.Instance.Show(0.3f);
        ForceResumeFromPauseGame();
        AdventureHereUI.Instance.OnBackMapModeFromAdventureHere();
        BuildingPinUI.Instance.OnBackMapModeFromAdventureHere();
    }
}
