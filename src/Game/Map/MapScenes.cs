/*
 * Runs the map in two settings: MapSceneController for the signed-in player, and
 * PreviewModeSceneController for a point chosen elsewhere. The first sets up sound, view and
 * screens, then tries until the map has started; its pause and filter are read through static
 * members. The second starts a preview map, and MapPreviewController takes the point and the way
 * back from its static data, which has to be set before that scene begins. Both end their start
 * with the same decorations.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Starts the map when somebody has signed in, and decides what of it may show.</summary>
public sealed class MapSceneController : SceneController<MapSceneController>
{
    public List<string> currentMapFilter = [];
    bool _pauseEvent;

    public static bool EventPause => HasInstance && Instance._pauseEvent;
    public override bool isInSight => VectorMapController.Instance.isComplete;

    /// <summary>
    /// When GoToLoginWithoutToken says yes, nothing of the map is set up.
    /// </summary>
    protected override void FirstFrame() { if (!GoToLoginWithoutToken()) Setup(); }

    void Setup()
    {
        SoundManager.PlayMapBgm();
        GoogleMapEye.Instance.SetAutoRotate(false);
        GoogleMapEye.Instance.SetLocked(false);
        HomeUI.Instance.Show(0.3f);
        MainSceneCore.Handle!.OnCompleteLogin();
        AdventureHereController.Instance.StartExplore();
        PlaceObjectOnMapController.Here?.Setup();
        StartRoutine(ShowMap());
        Common.CheckShowNewsUI();
    }

    IEnumerator ShowMap()
    {
        while (true)
        {
            // Tried every half second until Init says yes. The data is asked for after each try,
            // also after one that failed, because the test comes below it.
            var started = VectorMapController.Instance.Init();
            VectorMapController.Instance.GetMapData(false, false, null);
            if (started) break;
            yield return Wait.Seconds(0.5f);
        }
        AdventureHereUI.ShowLastFinds();
        yield return StartRoutine(ShowDecorations());
    }

    /// <summary>A map without them is a map, too.</summary>
    internal static IEnumerator ShowDecorations()
    {
        var deco = Scenes.Instantiate("MapDecoManager");
        while (!deco.isDone) yield return null;
        // If nothing was made, or it carries no MapDecoManager, the routine simply ends.
        deco.made?.Get<MapDecoManager>()?.Setup();
    }

    // ---- events and filter

    public void StopMapEvent() => SetEvents(false);
    public void ResumeMapEvent() => SetEvents(true);

    void SetEvents(bool on)
    {
        // Set before the layers are looked for, so that sMapEventUpdate stands still even when
        // there is no MapObjectLayer yet.
        _pauseEvent = !on;
        if (!MapObjectLayer.HasInstance) return;
        MapObjectLayer.Instance.EventLayer.SetActive(on);
        MapObjectLayer.Instance.AdventureHereLayer.SetActive(on);
    }

    /// <summary>Tags stand apart by bars or commas. What is common is always shown.</summary>
    public static bool CanDisplayByMapFilter(string? tags)
    {
        // An empty filter shows everything. With a filter of "shop", the tags "food|shop" pass and
        // "food" does not. Spaces are not trimmed, so "food, shop" would fail.
        if (!HasInstance || Instance.currentMapFilter is not { Count: > 0 } filter) return true;
        var own = (tags ?? "").Split('|', ',');
        return own.Contains("common") || own.Any(filter.Contains);
    }
}

/// <summary>The map around a point that is not the player's.</summary>
public sealed class PreviewModeSceneController : SceneController<PreviewModeSceneController>
{
    public FocusLookAtPointOnMap? focusingBuilding;
    public bool isFocusMode;
    public bool isPreviewMode { get; private set; }

    public override bool isInSight => VectorMapController.Instance.isComplete;

    protected override void FirstFrame()
    {
        GenericTouch.belowScreen = Below;
        if (Camera.Main is { } eye)                         // nobody stands there for whom houses would have to sink
            (eye.subject, eye.focus) = (null, GoogleMapEye.Instance.lookFromDistance);
        StartRoutine(ShowMapFromMapPreviewScene());
    }

    protected override void Destroyed()
    {
        // The hook is static and would otherwise outlive this controller and keep calling into it.
        GenericTouch.belowScreen = null;
        base.Destroyed();
    }

    /// <summary>The screen over a map preview only frames it: a tap on a building that one can visit goes through.</summary>
    ClickReactObject? Below(Vector2 position)
    {
        // Once a building is in focus, taps stay with the screen again.
        if (!isPreviewMode || focusingBuilding is not null) return null;
        var building = TouchManager.Instance.Raycast(position);
        return TouchManager.Above<FocusLookAtPointOnMap>(building?.owner) is null ? null : building;
    }

    public IEnumerator ShowMapFromMapPreviewScene()
    {
        yield return null;
        VectorMapController.Instance.InitMapPreview();
        MapPreviewController.Instance.StartPreview();
        yield return StartRoutine(MapSceneController.ShowDecorations());
    }

    public void StartPreviewMode(bool withLiveLabel, bool canRotate, Action? onPressBack)
    {
        // A second start is ignored as a whole, its onPressBack included.
        if (isPreviewMode) return;
        isPreviewMode = true;
        PreviewUI.Instance.Show(withLiveLabel, canRotate, onPressBack);
    }

    public void StopPreviewMode()
    {
        // Leaving goes in two steps: while a building is in focus and PreviewUI is live, a call
        // only gives up the focus, and the next one can end the preview.
        if ((isFocusMode || focusingBuilding is not null) && PreviewUI.HasInstance && PreviewUI.Instance.isLive)
        {
            (isFocusMode, focusingBuilding) = (false, null);
            return;
        }
        // Without a known location there is nowhere to go back to. The mode then stays on, so that
        // a later call can try again.
        if (!isPreviewMode || !cLocation.HasInstance || !cLocation.Instance.locationReady) return;
        VectorMapController.Instance.Teleport(cLocation.Instance.currentLocation!);
        PreviewUI.Instance.Hide(0.3f);
        isPreviewMode = false;
    }
}

/// <summary>Which point, and how one comes back from there.</summary>
public sealed class MapPreviewController : SingletonBehaviour<MapPreviewController>
{
    public sealed record MapPreviewData(float lat, float lng, bool withLiveLabel, bool canRotate, Action? onPressBack);
    /// <summary>
    /// Static, so it can be filled in before this behaviour exists. While it is null, the map is
    /// not moved and no preview starts.
    /// </summary>
    public static MapPreviewData? data;

    protected override void FirstFrame() => Init();
    public void Init() { if (data is { } point) VectorMapController.Instance.Teleport(((double)point.lat, (double)point.lng)); }

    public void StartPreview()
    {
        if (data is { } point) PreviewModeSceneController.Instance.StartPreviewMode(point.withLiveLabel, point.canRotate, () =>
        {
            // The caller's own step comes before the change of scene.
            point.onPressBack?.Invoke();
            QimSceneTransitHandler.Instance.LoadIntoMapScene();
        });
    }

    /// <summary>The back button leads to the map, and from there home.</summary>
    public void GoToHomeFromMapPreviewScene() { }
}
