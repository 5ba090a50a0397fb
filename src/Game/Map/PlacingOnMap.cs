/*
 * Lets a player drag, turn and bury a chest on the map. MapTreasureSelectPlaceUI.Show orders the
 * thing from PlaceObjectOnMapController, which loads it under an empty holder and moves it with
 * the finger. PlaceableMapObject, found on the loaded thing, decides in each physics step whether
 * there is room. MapTreasureSelectPlacePin asks the controller for place and verdict in its Frame,
 * carries the buttons and sends the chest off. What StartPlaceObjectOnMap stops, listens to and
 * takes over is given back by EndPlacing, so the two belong together.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>On what a player may place: it feels what is in its way, and turns red there.</summary>
public sealed class PlaceableMapObject : Behaviour, ITrigger
{
    static readonly SkiaSharp.SKColor Red = new(255, 0, 0), White = new(255, 255, 255);

    /// <summary>Only houses and what else was put on the map are in its way.</summary>
    static PlaceableMapObject()
    {
        // There are 32 layers because a mask keeps one bit of an int for each, as in IsOver below.
        for (var layer = 0; layer < 32; layer++)
            Physics.LetMeet((int)Layer.Preview, layer, layer is (int)Layer.GoogleMapStructure or (int)Layer.MapFlying);
    }

    /// <summary>What changes its colour.</summary>
    public List<SceneObject> presentPlaceSuccess = [], presentPlaceSuccess_Skins = [];
    /// <summary>How much room it needs among the plain houses, which no trigger feels.</summary>
    public float radius = 2;

    /// <summary>
    /// _colliding gathers what is met during one step; _placeable is the verdict of the last
    /// finished step. With checkCollider off nothing is gathered, and the thing stays placeable.
    /// </summary>
    bool checkCollider, _colliding, _placeable = true;

    /// <summary>
    /// Until this has run, checkCollider is off and nothing counts as being in the way. A Body that
    /// is already there is kept as it is.
    /// </summary>
    public void Setup(bool checkCollider)
    {
        this.checkCollider = checkCollider;
        if (owner.Get<Body>() is null) owner.Add(new Body { kinematic = true });
        owner.GetOrAdd<ClickReactObject>();
        (_colliding, _placeable) = (false, true);
    }

    /// <summary>
    /// The layer serves twice: it limits what the thing meets, and it is where OnTouchBegan looks
    /// for the thing under a finger.
    /// </summary>
    public void SetToPlaceInteraction() => SetGameLayerRecursive(owner, (int)Layer.Preview);

    public static void SetGameLayerRecursive(SceneObject thing, int layer)
    {
        thing.layer = layer;
        foreach (var child in thing.children) SetGameLayerRecursive(child, layer);
    }

    public bool CheckPlaceable() => _placeable;

    void ITrigger.TriggerEnter(Collider other) => Meet(other);
    /// <summary>
    /// Staying has to report as well as entering, because the flag is cleared after each step and a
    /// lasting overlap would otherwise be forgotten after the first.
    /// </summary>
    void ITrigger.TriggerStay(Collider other) => Meet(other);

    /// <summary>Not the boxes of houses, which reach into the street: their walls are asked below.</summary>
    void Meet(Collider other) => _colliding |= checkCollider && other.owner.Get<VectorMapFeature>() is null;

    protected override void PhysicsStep()
    {
        _colliding |= checkCollider && VectorMapController.HasInstance
            && VectorMapController.Instance.houses.IsBuilt(owner.worldPosition, radius);
        // Equal flags mean that the verdict is out of date: both true, something has just come in
        // the way; both false, the way is free again. Colours are touched at such a change and not
        // in between.
        if (_colliding == _placeable)
        {
            _placeable = !_colliding;
            if (_placeable) PresentPlaceable();
            else PresentNotPlaceable();
        }
        // Cleared last, so that the next step gathers anew; without this a thing once red would
        // stay red.
        _colliding = false;
    }

    public void PresentPlaceable() => Tint(White);
    public void PresentNotPlaceable() => Tint(Red);

    void Tint(SkiaSharp.SKColor color)
    {
        foreach (var thing in presentPlaceSuccess.Concat(presentPlaceSuccess_Skins)) Material.Of(thing).tint = color;
    }
}

/// <summary>Holds a thing over the map until somebody says where it stays: fingers drag it, not too far from the player.</summary>
public sealed class PlaceObjectOnMapController : SingletonBehaviour<PlaceObjectOnMapController>
{
    /// <summary>
    /// Static, so they outlive the controller of one scene unless Destroyed clears them.
    /// </summary>
    static Action? onPicking, onFinishPicking;

    public SceneObject? _placingAreaDisplay;
    /// <summary>
    /// Measured on the ground from the world's origin. It also scales the displayed area, so the
    /// two change together.
    /// </summary>
    public float _placeLimitedDistance = 100;

    bool _placing;
    /// <summary>The finger that holds the thing. No other moves or drops it, nor do those that a wheel makes up.</summary>
    GenericTouch? _hand;
    /// <summary>From the finger to the thing on the screen: who holds it by its badge doesn't hold its foot.</summary>
    Vector2 _grip;
    /// <summary>Whether a finger on this pixel holds what stands over the thing.</summary>
    public Func<Vector2, bool>? isOnBadge;
    /// <summary>
    /// The holder exists as soon as placing starts, _placingObject not before the load is done.
    /// _usualSubject is what the camera followed before and gets back at the end.
    /// </summary>
    SceneObject? _placingTransform, _usualSubject;
    PlaceableMapObject? _placingObject;
    float _rotateAngle;

    // ---- for everyone

    public static bool OrderPlaceObjectOnMap(string address)
    {
        if (!HasInstance) return false;
        Instance.StartPlaceObjectOnMap(address);
        return true;
    }

    /// <summary>
    /// True means that there was room and that the callback has run; the placing is over by then.
    /// False leaves everything as it was, and the callback is not called.
    /// </summary>
    public static bool ConfirmPlacingOnMap(Action callback) => HasInstance && Instance.ProcessConfirm(callback);
    public static void CancelPlacingOnMap() { if (HasInstance) Instance.ProcessCancel(); }
    public static void RotatePlacingObjectClockwise() { if (HasInstance) Instance.RotatePlacingObject(10); }
    public static void RotatePlacingObjectAntiClockwise() { if (HasInstance) Instance.RotatePlacingObject(-10); }
    public static void SetCallback(Action? onPicking, Action? onFinishPicking)
        => (PlaceObjectOnMapController.onPicking, PlaceObjectOnMapController.onFinishPicking) = (onPicking, onFinishPicking);

    // ---- from the first look to the last

    public void Setup()
    {
        // Also the last step of EndPlacing, which makes the controller ready for the next thing.
        _placing = false;
        _placingAreaDisplay?.SetActive(false);
    }

    public void StartPlaceObjectOnMap(string address)
    {
        // One thing at a time: ending the former first also keeps the touch handlers from being
        // added twice.
        if (_placing) EndPlacing();
        _placing = true;
        MapSceneController.Instance.StopMapEvent();
        TouchManager.Instance.OnTouchBegan += OnTouchBegan;
        TouchManager.Instance.OnTouchMoved += OnTouchMoved;
        TouchManager.Instance.OnTouchEnded += OnTouchEnded;
        MainSceneCore.Handle!.StartMapPlacing();
        GoogleMapEye.Here?.ComeClose();
        if (_placingAreaDisplay is { } area)
        {
            area.SetActive(true);
            area.scale = new(_placeLimitedDistance);
        }
        _rotateAngle = 0;
        // The holder is stored before the routine starts, because the routine compares against
        // that field to learn whether it is still wanted.
        StartRoutine(SpawnPreview(_placingTransform = new("PlaceOnMapObject_" + address), address));
        // Nothing but the camera's subject may follow this return, as it is skipped when there is
        // no main camera.
        if (Camera.Main is not { } eye) return;
        (_usualSubject, eye.subject) = (eye.subject, _placingTransform);        // houses that hide it sink
    }

    IEnumerator SpawnPreview(SceneObject holder, string address)
    {
        var load = Scenes.Instantiate(address, holder);
        yield return load;
        // During the load the placing may have ended or another begun; then this holder is no
        // longer the current one.
        if (_placingTransform != holder) yield break;
        if (load.made is not { } made)
        {
            // With the holder gone the position reads as null and confirming gives false.
            RemoveCurrentPlacingPredict();
            yield break;
        }
        if (made.Get<PlaceableMapObject>() is not { } placeable) yield break;
        _placingObject = placeable;
        yield return Wait.PhysicsStep;
        // Asked again, since the placing can also end while waiting for the physics step.
        if (_placingObject != placeable) yield break;
        placeable.Setup(true);
        placeable.SetToPlaceInteraction();
    }

    public bool ProcessConfirm(Action callback)
    {
        if (!CheckPlaceable()) return false;
        OnPlaceApiCallBack(callback);
        return true;
    }

    public void OnPlaceApiCallBack(Action callback)
    {
        // The callback comes first, while position and angle can still be read; EndPlacing takes
        // the thing away.
        callback();
        EndPlacing();
    }

    /// <summary>
    /// The test allows a cancel at any time, also after a confirm, without ending twice.
    /// </summary>
    public void ProcessCancel() { if (_placing) EndPlacing(); }

    /// <summary>
    /// Undoes StartPlaceObjectOnMap. Release lets go of a thing still in hand, which unlocks the
    /// map and tells the listener; Setup comes last and clears _placing.
    /// </summary>
    public void EndPlacing()
    {
        MapSceneController.Instance.ResumeMapEvent();
        StopListening();
        Release();
        RemoveCurrentPlacingPredict();
        MainSceneCore.Handle!.EndMapPlacing();
        if (Camera.Main is { } eye) eye.subject = _usualSubject;
        Setup();
    }

    /// <summary>
    /// May run twice, once from EndPlacing and once from Destroyed: taking off a handler that isn't
    /// there does nothing. The touch manager may already be gone, hence Here.
    /// </summary>
    void StopListening()
    {
        TouchManager.Here?.OnTouchBegan -= OnTouchBegan;
        TouchManager.Here?.OnTouchMoved -= OnTouchMoved;
        TouchManager.Here?.OnTouchEnded -= OnTouchEnded;
    }

    /// <summary>Whoever is led elsewhere with a thing in hand holds neither it nor the city any more.</summary>
    protected override void Destroyed()
    {
        base.Destroyed();
        StopListening();
        SetCallback(null, null);
    }

    public void RemoveCurrentPlacingPredict()
    {
        // Clearing both fields is also what tells a running SpawnPreview to stop.
        _placingTransform?.Destroy();
        (_placingTransform, _placingObject) = (null, null);
    }

    // ---- what is held

    public bool CheckPlaceable() => _placingObject?.CheckPlaceable() == true;
    /// <summary>
    /// Null until the thing has loaded, although the holder already has a position; the pin waits
    /// for this.
    /// </summary>
    public Vector3? GetPlacingObjectPosition() => _placingObject is null ? null : _placingTransform?.worldPosition;
    public float GetEulerAngleY() => _placingTransform is null ? 0 : _rotateAngle;

    public void RotatePlacingObject(float angle)
    {
        if (!_placing || _placingTransform is null) return;
        // The turn is below 360 either way and the stored angle lies from 0 to 360, so one
        // correction is enough: 0 - 10 gives 350, 355 + 10 gives 5. Exactly 360 is kept as 360.
        angle = angle % 360 + _rotateAngle;
        _rotateAngle = angle < 0 ? angle + 360 : angle > 360 ? angle - 360 : angle;
        _placingTransform.angles = new(0, _rotateAngle, 0);
    }

    /// <summary>
    /// Looks at one layer alone, whatever else lies before it. There must be a main camera.
    /// </summary>
    static bool IsOver(Vector2 pixel, Layer layer, out Hit hit)
        => Physics.Raycast(Camera.Main!.RayThrough(pixel), out hit, float.PositiveInfinity, 1 << (int)layer);

    void OnTouchBegan(GenericTouch touch)
    {
        // A finger that is still down keeps the thing to itself; one that is over no longer bars
        // the next. Before the load is done there is nothing to hold.
        if (touch.cancelled || _hand is { isOver: false } || _placingObject is null || _placingTransform is null) return;
        var isOnThing = IsOver(touch.position, Layer.Preview, out var hit) && hit.owner.Get<PlaceableMapObject>() == _placingObject;
        if (!isOnThing && isOnBadge?.Invoke(touch.position) != true) return;
        var foot = Camera.Main!.OnScreen(_placingTransform.worldPosition);
        // With the foot at pixel (200, 500) and the finger on the badge at (200, 300) the grip is
        // (0, 200), so a finger moved to (250, 300) aims at (250, 500). Held by itself, the thing
        // goes right under the finger.
        _grip = isOnThing ? default : new Vector2(foot.X, foot.Y) - touch.position;
        _hand = touch;
        // Stays locked until Release, which must therefore follow every grip.
        GoogleMapEye.Instance.isLocked = true;
        onPicking?.Invoke();
    }

    void OnTouchMoved(GenericTouch touch)
    {
        if (touch != _hand || _placingTransform is null || !IsOver(touch.position + _grip, Layer.GoogleMapFloor, out var hit)) return;
        // A point too far out is ignored, not pulled back to the edge, so the thing waits where it
        // last was. With a limit of 100, (60, 70) at about 92 is taken and (80, 70) at about 106
        // is not.
        if (new Vector2(hit.point.X, hit.point.Z).Length() < _placeLimitedDistance)
            _placingTransform.worldPosition = hit.point with { Y = 0 };
    }

    /// <summary>Also one that was lost without being lifted lets go, as soon as another is.</summary>
    void OnTouchEnded(GenericTouch touch) { if (_hand is { isOver: true }) Release(); }

    void Release()
    {
        // Without a hand there was no onPicking, so onFinishPicking isn't called either;
        // EndPlacing relies on this.
        if (_hand is null) return;
        _hand = null;
        GoogleMapEye.Instance.isLocked = false;
        onFinishPicking?.Invoke();
    }
}

/// <summary>Choosing the spot of a chest: drag it, turn it, and bury it.</summary>
public sealed class MapTreasureSelectPlaceUI : BaseUI<MapTreasureSelectPlaceUI>
{
    public Template pinTemplate = null!;
    public Text hintText = null!;
    /// <summary>
    /// Kept to be handed back to MapTreasureUI when the player goes back.
    /// </summary>
    int index_;
    mItemBlueprint data = null!;

    public MapTreasureSelectPlacePin pin { get; private set; } = null!;
    public int index => index_;

    protected override void Created()
    {
        base.Created();
        // Made once and set up anew by Init for each item. It doesn't go with this page by itself,
        // so Destroyed removes it.
        pin = pinTemplate.Make().Get<MapTreasureSelectPlacePin>()!;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (pin.IsAlive()) pin.owner.Destroy();
    }

    public void Show(int index, mItemBlueprint data)
    {
        (index_, this.data) = (index, data);
        Show(0.3f);
        PlayerOnMap.Instance.figure.SetActive(false);       // it begins where the player stands
        PlaceObjectOnMapController.OrderPlaceObjectOnMap(data.mapTreasure?.data?.targetItem?.assetAddress ?? "");
        pin.Init(data);
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        pin.Hide(0.3f, true);
        // After a chest has been buried this is also what takes the preview away, since Place
        // doesn't end the placing itself.
        PlaceObjectOnMapController.CancelPlacingOnMap();
        PlayerOnMap.Instance.WakeUp();
        MainSceneCore.ReturnToMapMode();
    }

    /// <summary>Tells why the chest is red, or what to do with it.</summary>
    public void ShowWhether(bool isPlaceable)
        => hintText.text = (isPlaceable ? "MapTreasureSelectPlaceUI__hint" : "MapTreasureSelectPlaceUI__no_room").Tr();

    public override void OnPressBack()
    {
        base.OnPressBack();
        // Builds up again the way that led here: the list, the choice of an item, and the item's
        // page at the same index.
        MapTreasureListUI.Instance.Show(0.3f);
        MapTreasureSelectItemUI.Instance.Show(0.3f);
        MapTreasureUI.Instance.Show(index_);
    }
}

/// <summary>Stands over the chest that is being placed, with the buttons for it.</summary>
public sealed class MapTreasureSelectPlacePin : MapPin
{
    /// <summary>
    /// NotAvailable is never stored in currentStatus; UpdateLayout derives it from isPlaceable.
    /// </summary>
    public enum Status { Normal, Picking, NotAvailable }

    /// <summary>
    /// Both in units of the world: how much higher the pin floats while dragged, and how far from
    /// its middle the badge can be gripped.
    /// </summary>
    const float Lifted = 10, BadgeRadius = 6;

    public SceneObject normalGroup = null!, pickingGroup = null!;
    public Image lineImage = null!, pickingBg = null!;

    bool addedToMapLayer;
    mItemBlueprint data = null!;
    Status currentStatus;

    /// <summary>
    /// The verdict of the last Frame, which OnPressPlace goes by.
    /// </summary>
    public bool isPlaceable { get; private set; }

    /// <summary>
    /// Null if any link is missing; the height is then 0.
    /// </summary>
    mItemMapTreasureDataTargetItem? Target => data.mapTreasure?.data?.targetItem;
    static SkiaSharp.SKColor ColorOf(Status status)
        => (status switch
        {
            Status.Normal => "E7A800",
            Status.Picking => "3BEC38",
            Status.NotAvailable => "CD3131",
            _ => "FFFFFF"
        }).HexToColor();

    public override SceneObject GetParent() => MapObjectLayer.Instance.MapTreasureLayer;

    public void Init(mItemBlueprint data)
    {
        this.data = data;
        height = Target?.pinHeight ?? 0;
        fixedHeight = true;
        currentStatus = Status.Normal;
        content.SetActive(false);
        SizeLine(1, height);
        // These two change currentStatus and nothing else; the next Frame draws it.
        PlaceObjectOnMapController.SetCallback(OnPicking, OnFinishPicking);
        PlaceObjectOnMapController.Instance.isOnBadge = IsOnBadge;
        owner.scale = Vector3.One;
    }

    /// <summary>The hand on it says that it can be held.</summary>
    bool IsOnBadge(Vector2 pixel)
    {
        // The badge is there while the thing is dragged or has no room, so a red chest can be
        // pulled away by it.
        if (!pickingGroup.isActive || Camera.Main is not { } eye) return false;
        Vector2 OnScreen(float aside)
            => eye.OnScreen(pickingBg.owner.worldPosition + eye.owner.right * aside) is var at ? new(at.X, at.Y) : default;
        // The radius is measured on the screen through a second point beside the middle, so it
        // follows the zoom: middle at x 400 and edge at 430 take a finger less than 30 pixels
        // away.
        return Vector2.Distance(pixel, OnScreen(0)) < Vector2.Distance(OnScreen(BadgeRadius), OnScreen(0));
    }

    void OnPicking() => currentStatus = Status.Picking;
    void OnFinishPicking() => currentStatus = Status.Normal;

    protected override void Frame()
    {
        // Nothing to stand over until the thing has loaded, and no more moving once the page is
        // closing.
        if (data is null || MapTreasureSelectPlaceUI.Instance.isHiding
            || PlaceObjectOnMapController.Instance.GetPlacingObjectPosition() is not { } place) return;
        // The first frame with a position puts the pin on the map; the verdict is read from the
        // next one on.
        if (!addedToMapLayer)
        {
            addedToMapLayer = true;
            AddToMapLayer(place, 1);
            SizeLine(1, height);
            Show(0.75f);
        }
        else
        {
            isPlaceable = PlaceObjectOnMapController.Instance.CheckPlaceable();
            // The pin's height replaces that of the thing: a height of 12 gives 12 at rest and 22
            // while dragged.
            UpdatePosition(place with { Y = height + (currentStatus == Status.Picking ? Lifted : 0) });
            UpdateLayout();
        }
        owner.scale = Vector3.One;
    }

    void UpdateLayout()
    {
        // Lack of room outweighs dragging, so a chest held over a house shows NotAvailable and
        // turns to Picking as soon as it is clear.
        var status = isPlaceable ? currentStatus : Status.NotAvailable;
        normalGroup.SetActive(status == Status.Normal);
        pickingGroup.SetActive(status != Status.Normal);
        lineImage.color = pickingBg.color = ColorOf(status);
        MapTreasureSelectPlaceUI.Instance.ShowWhether(isPlaceable);
    }

    public void OnPressClockwise() => PlaceObjectOnMapController.RotatePlacingObjectClockwise();
    public void OnPressAntiClockwise() => PlaceObjectOnMapController.RotatePlacingObjectAntiClockwise();

    public void OnPressPlace()
    {
        if (!isPlaceable) return;
        var words = "MapTreasureSelectPlaceUI__confirm_popup_description".Tr()
            .ReplaceAll("{{requestItem}}", data.displayName.GetValue())
            .ReplaceAll("{{targetItem}}", Target?.displayName?.GetValue());
        // Placing goes on behind the question, so Place reads the spot itself when the player
        // agrees.
        NewPopupUI.Instance.Show("MapTreasureSelectPlaceUI__confirm_popup_title".Tr(), words, "Generic__confirm".Tr(), Place, true);
    }

    void Place()
    {
        NewPopupUI.Instance.Hide(0.3f);
        var tool = PlaceObjectOnMapController.Instance;
        // Null if the placing has ended in the meantime; then nothing is sent.
        if (tool.GetPlacingObjectPosition() is not { } place) return;
        var (lat, lng) = VectorMapController.Instance.GetLatLngByVector3(place);
        // MapTreasureBuilding reads the angle under this same key when the chest appears, so the
        // two must match.
        var turned = new JsonObject { ["eulerAngleY"] = tool.GetEulerAngleY() };
        Cover.Over(next => ViewModel.Instance.AddMapTreasure(data._id ?? "", (float)lat, (float)lng, turned, next),
            () =>
            {
                // The page may be gone by the time the answer comes; the toast appears in any
                // case.
                MapTreasureSelectPlaceUI.Here?.Hide(0.3f);
                ToastUI.Instance.Show("MapTreasureSelectPlaceUI__buried".Tr(), 3);
            });
    }
}
