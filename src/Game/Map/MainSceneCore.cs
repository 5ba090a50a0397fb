namespace Streetlore;

/// <summary>
/// The core of the map. Its own systems follow the player and the events; while a street adventure is played, those of
/// the adventure run in their place.
/// </summary>
public sealed partial class MainSceneCore : VogECS_Core
{
    public static MainSceneCore? Handle { get; private set; }

    /// <summary>The zone of the street adventure that is being played.</summary>
    public static mAdventureHereZone? hereData;

    bool _adventureing, _mapPlacing, _switching;

    /// <summary>Nothing on the map answers while one plays in the street or places something.</summary>
    public bool isMapInteractionLocked => _adventureing || _mapPlacing;
    public static bool IsBusy => Handle?.isMapInteractionLocked == true;

    protected override void Created()
    {
        base.Created();
        Handle = this;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (Handle == this) Handle = null;
    }

    protected override void FirstFrame() => CoreStart();

    public override void SetSetupSystem()
    {
        base.SetSetupSystem();
        SetupSystem.AddSystem<sSetLocation>();
    }

    public override void SetLogicSystem()
    {
        base.SetLogicSystem();
        LogicSystem.AddSystem<sUpdateLocation>();
        LogicSystem.AddSystem<sUpdateGoogleMapLocation>();
        LogicSystem.AddSystem<sMapEventUpdate>();
    }

    public override void SetFpsSystem()
    {
        base.SetFpsSystem();
        FpsSystem.AddSystem<sSmoothUpdateMapLocation>();
    }

    public override System.Collections.IEnumerator CompleteSceneTransit()
    {
        if (QimSceneTransitHandler.HasInstance && QimSceneTransitHandler.Instance.loading)
        {
            QimSceneTransitHandler.Instance.UpdateProgress(1);
            QimSceneTransitHandler.Instance.EndTransit();
        }
        return base.CompleteSceneTransit();
    }

    public void OnCompleteLogin()
    {
        var setup = new SystemsGroup();
        setup.AddSystem<sSetupMapEvent>();
        setup.Excute();
    }

    public void StartMapPlacing() => _mapPlacing = true;
    public void EndMapPlacing() => _mapPlacing = false;
    public void OnBackToMapModeTransitComplete() => _switching = false;

    public void RequestSwitchToStreetMode(mAdventureHereZone zone)
    {
        if (_switching) return;
        (hereData, _adventureing) = (zone, false);
    }

    public void RequestEndAdventureHere() { if (_adventureing && !_switching) CallToEndGame(); }
}
