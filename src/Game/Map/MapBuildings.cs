/*
 * Turns places that the server has changed into objects on the map that can be tapped.
 * PoiTrigger.SetupMapData gives the target a ChangedBuilding, which loads a model if the change
 * names one and then adds the behaviour for its kind: stage, campaign, retail, game or treasure.
 * The tapped kinds listen on the colliders below them and fetch what they need before they open a
 * screen. Beside them stand viewpoints that the eye of the map can move to, things that lead into
 * an adventure, and the layer that keeps such objects in place as the map slides.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Marks what the random events of the map keep away from.</summary>
public static class MapTags { public const string Custom = "CustomMapObject"; }

/// <summary>A building, or something on a spot, that the server has turned into more than a house.</summary>
public abstract class MapBuilding : Behaviour
{
    public mMapChange? data { get; protected set; }
    /// <summary>
    /// Outlives the object itself, so that a model that finishes loading too late can find out that
    /// nobody waits for it.
    /// </summary>
    public bool isDestroyed { get; private set; }

    protected override void Destroyed()
    {
        isDestroyed = true;
        // The pin lives in another screen and would stay behind. That screen may already be gone
        // when the whole map closes, so it is not created just for this.
        if (data is not null && BuildingPinUI.HasInstance) BuildingPinUI.Instance.RemovePin(data);
    }

    /// <summary>The name above it; asked for once.</summary>
    public virtual void AddBuildingPin()
    {
        // A change without a building id gets no pin. The marker is kept on the object, so a
        // ChangedBuilding and the kind added to the same object ask for one pin between them.
        if (data?.building?.id is not { Length: > 0 } || owner.Get<AddBuildingPin>() is not null) return;
        owner.Add<AddBuildingPin>();
        BuildingPinUI.Instance.AddPin(data, this);
    }

    /// <summary>Takes the map's own building away, unless it stands for somebody and nothing replaces it.</summary>
    public void HideDefaultMesh()
    {
        // A house with a building id and no change template stays visible; one with a template, or
        // without an id, goes.
        if (data?.HasChangeTemplate != true && data?.building?.id is { Length: > 0 }) return;
        // Something on a bare spot has no house of the map to take away.
        if (owner.Get<VectorMapFeature>() is not { } house) return;
        house.OnChangeBuildingModel();
        VectorMapController.Instance.Disable(house.properties!.id!);
    }

    public void CheckMapFilter()
    {
        // Only hides; nothing here brings the object back when the filter changes.
        if (MapSceneController.CanDisplayByMapFilter(data?.tags)) return;
        owner.GetOrAdd<HidedByMapFilter>().Hide();
    }

    protected void ListenToTaps(Action<GenericTouch> onClick) => Listen(owner, onClick);

    static void Listen(SceneObject thing, Action<GenericTouch> onClick)
    {
        // Things with a MapBuildingFunction are passed over, but the search still goes down to
        // their children.
        if (thing.Get<Collider>() is not null && thing.Get<MapBuildingFunction>() is null)
        {
            var react = thing.GetOrAdd<ClickReactObject>();
            // Adds to the handlers that are there, so two calls on one tree give two answers to
            // one tap.
            react.OnClick += onClick;
            thing.tag = MapTags.Custom;
        }
        foreach (var child in thing.children) Listen(child, onClick);
    }
}

/// <summary>Marks a building that has its pin already.</summary>
public sealed class AddBuildingPin : Behaviour;

/// <summary>How every change of the map reaches its object; a scene may also put one down that looks for its building.</summary>
public sealed class PoiTrigger : Behaviour, ITrigger
{
    /// <summary>
    /// Filled by one init, changeData by the other. Only a trigger with changeData reacts when it
    /// touches a building.
    /// </summary>
    public mPoi? poiData { get; private set; }
    public mMapChange? changeData { get; private set; }

    public void init(mPoi poi)
    {
        poiData = poi;
        MoveTo(poi.latitude, poi.longitude);
    }

    public void init(mMapChange change)
    {
        changeData = change;
        MoveTo(change.latitude, change.longitude);
    }

    void MoveTo(float lat, float lng) => owner.worldPosition = VectorMapController.Instance.GetVector3ByLatLng(lat, lng) with { Y = 0 };

    void ITrigger.TriggerEnter(Collider other)
    {
        // The order matters: the change is set up only on the building with the matching id, and
        // the trigger removes itself only once that has worked. Touching any other house leaves it
        // waiting.
        if (changeData is not null && other.owner.Get<VectorMapFeature>()?.properties?.id == changeData.vectorMapID
            && SetupMapData(changeData, other.owner)) owner.Destroy();
    }

    public static bool SetupMapData(mMapChange change, SceneObject target)
    {
        // A change of no known kind leaves the target untouched and reports false.
        if (!(change.IsChange || change.IsStage || change.IsCampaign || change.IsRetail || change.IsGame || change.IsMapTreasure))
            return false;
        // The first change on a target brings the model and pin; a later one only adds its
        // behaviour to the target. A treasure that comes to an already changed building adds
        // nothing, yet still counts as handled.
        if (target.Get<ChangedBuilding>() is null) target.Add<ChangedBuilding>().init(change);
        else if (!change.IsMapTreasure) ChangedBuilding.AddKind(change, target);
        return true;
    }
}

/// <summary>What every change gets first: it puts up the model that stands for it.</summary>
public sealed class ChangedBuilding : MapBuilding
{
    /// <summary>The behaviour for its kind has been added, and its pin.</summary>
    bool _setup;

    public void init(mMapChange change)
    {
        data = change;
        var address = change.ModelAddress();
        // No model to load: the house itself carries the behaviour if it has a building id, a
        // campaign or a stage. Otherwise nothing but the hiding of the house is done.
        if (address == "")
        {
            if (change.building?.id is { Length: > 0 } || change.IsCampaign || change.IsStage) SetupMapChangeData(change, owner);
            else HideDefaultMesh();
            return;
        }
        // The model is placed at the zero point of this object, so the object must stand at the
        // spot of the change.
        owner.worldPosition = VectorMapController.Instance.GetVector3ByLatLng(change.latitude, change.longitude);
        HideDefaultMesh();
        Scenes.Instantiate(address).Completed += load =>
        {
            // Loading takes time, and the building may have been destroyed meanwhile. The model
            // then has no parent to go with and must be removed here.
            if (isDestroyed)
            {
                load.made?.Destroy();
                return;
            }
            // If nothing was loaded, no behaviour, music or pin is added, but the filter is still
            // applied.
            if (load.made is { } model)
            {
                model.SetParent(owner);
                model.position = default;
                SetupMapChangeData(change, model);
            }
            CheckMapFilter();
        };
    }

    public void SetupMapChangeData(mMapChange change, SceneObject thing)
    {
        // Behaviour, music and pin are added once, however often this is called.
        if (_setup) return;
        _setup = true;
        thing.tag = MapTags.Custom;
        // The behaviour goes on the model if there is one, so taps are taken from its colliders
        // and not from those of the house.
        AddKind(change, thing);
        // Either a path or an address is enough. The search starts at the owner, which also
        // reaches a loaded model, since that is its child by now.
        if (change.pointData?.mapMusicData is { } music && (music.musicPath.NotEmpty() || music.musicAddress.NotEmpty()))
            PlayMusic(owner, music);
        AddBuildingPin();
    }

    static void PlayMusic(SceneObject thing, mMapMusic music)
    {
        if (thing.Get<MapBuildingSoundManager>() is { } place)
        {
            // Each value replaces the one of the model only if it is given: a minimum distance of
            // 0 keeps what the model brought along. Init comes last, after the values are set.
            if (music.musicPath.NotEmpty()) place.soundPath = music.musicPath;
            if (music.musicAddress.NotEmpty()) place.soundAddress = music.musicAddress;
            if (music.minDistance > 0) place.SetMinDistance(music.minDistance);
            if (music.maxDistance > 0) place.SetMaxDistance(music.maxDistance);
            place.Init();
        }
        foreach (var child in thing.children) PlayMusic(child, music);
    }

    public static void AddKind(mMapChange change, SceneObject thing)
    {
        // The first match wins, so a change that is both stage and retail becomes a StageBuilding
        // only.
        if (change.IsStage) thing.Add<StageBuilding>().init(change);
        else if (change.IsCampaign) thing.Add<CampaignBuilding>().init(change);
        else if (change.IsRetail) thing.Add<RetailBuilding>().init(change);
        else if (change.IsGame) thing.Add<GameBuilding>().init(change);
        else if (change.IsMapTreasure) thing.Add<MapTreasureBuilding>().init(change);
    }
}

/// <summary>One that does something when it is tapped, unless the map is busy.</summary>
public abstract class TappedBuilding : MapBuilding
{
    public virtual void init(mMapChange change)
    {
        // Must come before the pin, which reads its id from here.
        data = change;
        AddBuildingPin();
    }

    protected override void FirstFrame() => ListenToTaps(Tap);
    /// <summary>
    /// The test for a busy map sits here and not in OnClick, so a direct call of OnClick passes it
    /// by.
    /// </summary>
    void Tap(GenericTouch touch) { if (!MainSceneCore.IsBusy) OnClick(touch); }
    /// <param name="touch">None when it comes by the pin.</param>
    public abstract void OnClick(GenericTouch? touch);
}

/// <summary>The door to an adventure: it acts as if its code had been scanned.</summary>
public sealed class StageBuilding : TappedBuilding
{
    public override void OnClick(GenericTouch? touch)
    {
        // Both codes are needed and are joined by a comma: "12" and "34" are handed on as "12,34".
        if (data?.pointData is { } point && point.code.NotEmpty() && point.codeSecond.NotEmpty())
            SceneController.HandleQr($"{point.code},{point.codeSecond}", () => { }, null, point);
    }
}

/// <summary>
/// Shows the details of a campaign, fetched by the id of the change when it is tapped.
/// </summary>
public sealed class CampaignBuilding : TappedBuilding
{
    protected override void FirstFrame()
    {
        // A second handler beside the one from the base. It does not ask whether the map is busy,
        // so the note is written even when the tap has no other effect. Without the base call
        // below, OnClick would not be reached by a tap.
        ListenToTaps(_ => Log.Note("On Click Campaing building"));
        base.FirstFrame();
    }

    public override void OnClick(GenericTouch? touch)
    {
        // Missing data, a missing point and an empty campaign name all end here, before anything
        // is requested.
        if (data?.pointData?.campaignName.NotEmpty() != true) return;
        Cover.Over<mBuildingCampaign>(next => ViewModel.Instance.GetBuildingCampaign(data.id!, next),
            result => BuildingCampaignDetailUI.Instance.Show(result));
    }
}

public class RetailBuilding : TappedBuilding
{
    public override void OnClick(GenericTouch? touch)
    {
        // The name of the retail point is the key for the request; without one the tap does
        // nothing.
        if (data?.pointData?.retailPoint is not { Length: > 0 } name) return;
        Cover.Over<mRetailPoint>(next => ViewModel.Instance.GetRetailPoint(name, next), point => RetailDetailPopupUI.Instance.Show(point));
    }
}

public sealed class GameBuilding : RetailBuilding
{
    /// <summary>
    /// Replaces the retail answer entirely: the base is not called, and gamePoint counts instead of
    /// retailPoint. A missing first code is sent as empty text, while the second is passed on as it
    /// is.
    /// </summary>
    public override void OnClick(GenericTouch? touch)
    {
        if (data?.gamePoint is not { } game) return;
        Cover.Over<mScanResult>(next => ViewModel.Instance.RedeemWithPointId(game.code ?? "", game.codeSecond, game.pointID, next),
            result => QrStageMenuUI.Instance.Show(result.stage, null, null, game.pointID));
    }
}

/// <summary>A place that one flies to, to look from there.</summary>
public sealed class FocusLookAtPointOnMap : MapBuildingFunction
{
    public SceneObject? lookFrom;
    /// <summary>
    /// Without it no tap is listened for, and the view is reached only through Trigger or GoFocus.
    /// </summary>
    public Collider? col;
    /// <summary>Films that are heard only by those who have come to look.</summary>
    public VideoPlayer? turnOnAudioOnStartFocus, turnOffAudioOnEndFocus;
    public string buttonRedirect = "", buttonRedirectData = "", buttonText = "";
    /// <summary>
    /// True from GoFocus until Leave. Destroyed reads it to learn whether the eye must still be
    /// sent back.
    /// </summary>
    public bool focusing { get; private set; }
    /// <summary>The one that the player has gone to look at, other than in a preview.</summary>
    public static FocusLookAtPointOnMap? onPlayersMap { get; private set; }

    protected override void FirstFrame()
    {
        if (col is not { } touched) return;
        // The viewpoint is looked up at each tap, so it may be set after the first frame.
        touched.owner.GetOrAdd<ClickReactObject>().OnClick += _ => { if (lookFrom is not null) GoFocus(); };
        touched.owner.tag = MapTags.Custom;
    }

    public override void Trigger() => GoFocus();
    public override void End() => GoBack();

    public void GoFocus()
    {
        // A locked eye refuses the request before any state is changed, so focusing is not set for
        // a move that never starts.
        if (lookFrom is null || !GoogleMapEye.HasInstance || GoogleMapEye.Instance.isLocked) return;
        focusing = true;
        GoogleMapEye.Instance.RequestDoFocus(lookFrom);
        if (turnOnAudioOnStartFocus is { } film)
        {
            Log.Note("Turn On Audio Track");
            film.mute = false;
        }
        // In a preview its controller handles the screens, and onPlayersMap stays as it is. On the
        // player's own map the home screens are hidden, and PreviewUI receives GoBack as its way
        // out.
        if (PreviewModeSceneController.HasInstance)
        {
            PreviewModeSceneController.Instance.focusingBuilding = this;
            PreviewModeSceneController.Instance.StartPreviewMode(false, false, null);
            return;
        }
        onPlayersMap = this;
        MainSceneCore.LeaveMapMode();
        PreviewUI.Instance.Show(false, false, GoBack);
    }

    /// <summary>
    /// A request to go back is ignored while the eye is locked. Destroyed calls Leave directly,
    /// because it cannot wait for the lock.
    /// </summary>
    public void GoBack() { if (GoogleMapEye.HasInstance && !GoogleMapEye.Instance.isLocked) Leave(); }

    void Leave()
    {
        focusing = false;
        GoogleMapEye.Instance.RequestGoBack();
        if (turnOffAudioOnEndFocus is { } film) film.mute = true;
        if (PreviewModeSceneController.HasInstance)
        {
            PreviewModeSceneController.Instance.StopPreviewMode();
            PreviewModeSceneController.Instance.focusingBuilding = null;
            return;
        }
        // Cleared before the test below, so that it is reset even when the screens are already
        // gone.
        onPlayersMap = null;
        if (!PreviewUI.HasInstance) return;                 // the whole map goes
        PreviewUI.Instance.Hide(0.3f);
        MainSceneCore.ReturnToMapMode();
    }

    /// <summary>The eye of the map sits on it, and would go with it.</summary>
    protected override void Destroyed()
    {
        base.Destroyed();
        // Skips the lock test of GoBack: the eye has to leave before this object disappears.
        if (focusing && GoogleMapEye.HasInstance) Leave();
        // Covers the case in which the eye went first and Leave did not run. The comparison keeps
        // the focus of another viewpoint untouched.
        if (onPlayersMap == this) onPlayersMap = null;
    }
}

/// <summary>A chest that the scene itself holds. It has no answer of its own yet.</summary>
public sealed class TreasureBuilding : MapBuilding
{
    public Animator? presentAnimator;
    ClickReactObject? _clickReact;

    public void Init(mMapChange change)
    {
        data = change;
        _clickReact = owner.Get<ClickReactObject>();
        // An existing ClickReactObject is reused and its object keeps its tag; only a newly added
        // one is marked as custom.
        if (_clickReact is null)
        {
            _clickReact = owner.Add<ClickReactObject>();
            owner.tag = MapTags.Custom;
        }
        _clickReact.OnClick += OnClick;
    }

    public void PresentReadyForOpen() { }
    public void PresentThisIsYourPoint() { }
    public void PresentOpened() { }
    public void OnClick(GenericTouch touch) { }
}

/// <summary>An adventure that a thing of the map carries with it.</summary>
public sealed class MapObject : Behaviour
{
    public string simJson = "";
    /// <summary>
    /// Given by setData, or else read from simJson at the first tap and kept for later ones.
    /// </summary>
    mAdventureData? data;

    public void setData(mAdventureData data) => this.data = data;

    protected override void FirstFrame()
    {
        owner.GetOrAdd<ClickReactObject>().OnClick += EnterAdventure;
        owner.tag = MapTags.Custom;
    }

    public void EnterAdventure(GenericTouch touch)
    {
        // A second tap while a scene is loading must not start another load.
        if (QimSceneTransitHandler.Instance.loading) return;
        // The data is kept only if parsing succeeds. Broken JSON is logged and leaves the field
        // null, so the next tap tries again; other exceptions pass through.
        try { QimSceneTransitHandler.Instance.LoadIntoAdventureScene(data ??= mAdventureData.Parse(Json.ReadObject(simJson))); }
        catch (Exception e) when (e is ParseException or System.Text.Json.JsonException) { Log.Warn("Load Data Failed: " + e.Message); }
    }
}

/// <summary>The parents of what stands on the map.</summary>
public sealed class MapObjectLayer : SingletonBehaviour<MapObjectLayer>
{
    public SceneObject EventLayer = null!, PlaceOnMapObjectLayer = null!, ChangeBuildingLayer = null!, AdventureHereLayer = null!,
        MapTreasureLayer = null!;

    /// <summary>After the map has moved, in the same frame.</summary>
    protected override void LateFrame()
    {
        // The start coordinates are a fixed place on the ground. Moving the layer to where they
        // now lie on the sliding map carries its children along with the streets. Before the map
        // is initialised the layer stays where it is.
        if (VectorMapController.HasInstance && VectorMapController.Instance is { inited: true } map)
            owner.position = map.GetVector3ByLatLng(map.startLatLng.lat, map.startLatLng.lng);
    }
}
