using System.Numerics;

namespace Streetlore;

/// <summary>A chest that a player has buried.</summary>
public sealed class MapTreasureBuilding : TappedBuilding
{
    MapTreasureBuildingPin? pin;

    public override void AddBuildingPin()
    {
        if (owner.Get<AddBuildingPin>() is not null) return;
        owner.Add<AddBuildingPin>();
        pin = BuildingPinUI.Instance.AddPin(data!, owner) as MapTreasureBuildingPin;
    }

    protected override void FirstFrame()
    {
        if (owner.Get<Collider>() is null) owner.Add<Collider>();
        owner.layer = Layers.MapStructure;
        base.FirstFrame();
        owner.angles = new(0, data?.data?.eulerAngleY ?? 0, 0);
    }

    public override void OnClick(GenericTouch touch) => MapTreasureUI.Instance.Show(data!, () => { if (pin.IsAlive()) pin!.OnOtherUserClaimedCallback(); });

    protected override void Frame() { if (data?.ShouldShowOnMap == false && VectorMapController.HasInstance) VectorMapController.Instance.DestroyChangeTemplate(data, owner.parent ?? owner); }
}

/// <summary>Counts the player's chests on the map.</summary>
public sealed class MapTreasureButton : Behaviour
{
    public Dot dot = null!;

    protected override void FirstFrame() { if (ViewModel.Instance.player is not null) ViewModel.Instance.GetPlayerMapTreasure(UpdateLayout); }
    protected override void Enabled()
    {
        ViewModel.Instance.Changed += UpdateLayout;
        UpdateLayout();
    }

    protected override void Disabled() { if (ViewModel.HasInstance) ViewModel.Instance.Changed -= UpdateLayout; }

    public void UpdateLayout()
    {
        if (!this.IsAlive()) return;
        var own = ViewModel.Instance.mapTreasures ?? [];
        dot.owner.SetActive(own.Count > 0);
        if (own.Count > 0) dot.SetNumber(own.Exists(treasure => treasure.IsEnded) ? -1 : own.Count);
    }
}

public sealed class MapTreasureListUI : BaseSlideUpUI<MapTreasureListUI>
{
    public List<MapTreasureListListItem> listItems = [];
    public SceneObject takeAllButton = null!, addButton = null!, emptyGroup = null!;
    public Text placedText = null!;

    public override void Show(float sec)
    {
        base.Show(sec);
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        var (own, most) = (ViewModel.Instance.mapTreasures ?? [], ViewModel.Instance.mapTreasureConfig?.maxPerPlayer ?? 0);
        WidgetList.Show(listItems, own, (item, treasure) => item.Show(treasure));
        takeAllButton.SetActive(own.Exists(treasure => treasure.IsEnded));
        addButton.SetActive(own.Count < most);
        emptyGroup.SetActive(own.Count == 0);
        placedText.text = "MapTreasureListUI__placed".Tr().ReplaceAll("{{count}}", $"{own.Count}").ReplaceAll("{{max}}", $"{most}");
    }

    public void OnPressAdd() => MapTreasureSelectItemUI.Instance.Show(0.3f);

    public void OnPressTakeAll()
    {
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.MapTreasuresClaimOwnerRewards(null, rewards =>
        {
            if (this.IsAlive()) UpdateLayout();
            LoadingUI.Instance.Hide(0.3f);
            Common.ShowOneByOne(rewards);
        });
    }
}

public sealed class MapTreasureListListItem : Behaviour
{
    public SceneObject processingObject = null!, claimableObject = null!;
    public CustomRawImage itemImage = null!;
    public Text nameText = null!, timeText = null!;
    mMapChange? data;
    bool _ended;

    public void Show(mMapChange data)
    {
        this.data = data;
        owner.SetActive(true);
        itemImage.SetItemImage(Common.GetItemById(data.itemID));
        nameText.text = Common.GetItemById(data.itemID)?.displayName.GetValue() ?? "";
        UpdateLayout();
    }

    void UpdateLayout()
    {
        _ended = data!.IsEnded;
        claimableObject.SetActive(_ended);
        processingObject.SetActive(!_ended);
    }

    protected override void Frame()
    {
        if (data is null) return;
        timeText.text = MapTreasureBuildingPin.TimeLeft(data.GetRemainTime());
        if (data.IsEnded != _ended) UpdateLayout();
    }

    public void OnPress() { if (data is not null) MapTreasureUI.Instance.Show(data, null); }
}

public sealed class MapTreasureSelectItemUI : BaseSlideUpUI<MapTreasureSelectItemUI>
{
    public QimListView listView = null!;
    public SceneObject noItem = null!;
    List<mItemBlueprint> list = [];

    public override void Show(float sec)
    {
        base.Show(sec);
        list = DataCollection.GetMapTreasureItems();
        noItem.SetActive(list.Count == 0);
        listView.owner.SetActive(list.Count > 0);
        listView.Show(list.Count, nameof(MapTreasureSelectItemListItem), 159, 172, InitItem);
    }

    public void InitItem(int index, SceneObject item) => item.Get<MapTreasureSelectItemListItem>()!.Show(list[index]);
}

public sealed class MapTreasureSelectItemListItem : ListItem
{
    public CustomRawImage itemImage = null!;
    public Text nameText = null!, remainText = null!;
    mItemBlueprint data = null!;

    public void Show(mItemBlueprint data)
    {
        this.data = data;
        Show();
        itemImage.SetItemImage(data);
        nameText.text = data.displayName.GetValue() ?? "";
        remainText.text = "MapTreasureSelectItemUI__remain".Tr().ReplaceAll("{{count}}", $"{ViewModel.Instance.GetPlayerItemCount(data._id)}");
    }

    public void OnPress() => MapTreasureUI.Instance.Show(data);
}

/// <summary>A chest that lies on the map, or one that could: what it gives to whom, and for how long.</summary>
public sealed class MapTreasureUI : BaseSlideUpUI<MapTreasureUI>
{
    public CustomRawImage placeItemImage = null!;
    public Text nameText = null!, ownerNameText = null!, placeTimeTitleText = null!, placeTimeText = null!, ownerRewardCountText = null!, canPickTimesText = null!, remainRequestItemCountText = null!;
    public Image placeTimeProgressBar = null!;
    public SceneObject leftButton = null!, rightButton = null!, startButton = null!, claimButton = null!, viewButton = null!, receivedGroup = null!;
    public NewItemSlotRow ownerRewardsRow = null!, othersRewardsRow = null!;
    public NewItemSlot receivedItemSlot = null!;

    int index;
    List<mItemBlueprint> items = [];
    List<mMapChange>? dataList;
    mReward? otherPlayerReward;
    bool _ended;

    public void Show(mMapChange change, Action? onClaimed)
    {
        dataList = change.isOwner ? ViewModel.Instance.mapTreasures ?? [change] : [change];
        index = Math.Max(0, dataList.FindIndex(own => own.id == change.id));
        otherPlayerReward = null;
        Show(0.3f);
        UpdateLayout();
        if (change.isOwner || !change.OtherPlayerCanGetReward) return;
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.MapTreasuresClaimOtherPlayerRewards(change.id!, reward =>
        {
            LoadingUI.Instance.Hide(0.3f);
            change.playerCollected = true;
            otherPlayerReward = reward;
            if (this.IsAlive()) UpdateLayout();
            if (reward is not null) Common.ShowOneByOne([reward]);
            onClaimed?.Invoke();
        });
    }

    public void Show(int index)
    {
        (items, dataList, this.index) = (DataCollection.GetMapTreasureItems(), null, index);
        Show(0.3f);
        UpdateLayout();
    }

    public void Show(mItemBlueprint item)
    {
        if (DataCollection.GetMapTreasureItems().FindIndex(own => own._id == item._id) is >= 0 and var found) Show(found);
    }

    mMapChange? Placed => dataList?[index];
    mItemBlueprint? Item => Placed is { } placed ? Common.GetItemById(placed.itemID) : items[index];

    public void UpdateLayout()
    {
        if (Item is not { mapTreasure: { } treasure } item) return;
        var (placed, target) = (Placed, treasure.data?.targetItem);
        var (isOwn, count) = (placed?.isOwner == true, dataList?.Count ?? items.Count);
        _ended = placed?.IsEnded == true;
        placeItemImage.SetImageUrl(target?.displayImage);
        nameText.text = target?.displayName?.GetValue() ?? item.displayName.GetValue() ?? "";
        ownerNameText.text = placed?.owner?.name ?? "";
        leftButton.SetActive(count > 1);
        rightButton.SetActive(count > 1);
        startButton.SetActive(placed is null);
        claimButton.SetActive(isOwn && _ended);
        viewButton.SetActive(isOwn && !_ended);
        receivedGroup.SetActive(otherPlayerReward is not null);
        if (otherPlayerReward is not null) receivedItemSlot.Show(otherPlayerReward);
        ownerRewardsRow.Show(ToRewards(treasure.rewards));
        othersRewardsRow.Show(ToRewards(treasure.treasures));
        placeTimeTitleText.text = (placed is null ? "MapTreasureUI__place_time" : "MapTreasureUI__remain_time").Tr();
        if (placed is null)
        {
            var owned = ViewModel.Instance.GetPlayerItemCount(item._id);
            placeTimeText.text = treasure.duration.DurationToString();
            placeTimeProgressBar.fill = 1;
            ownerRewardCountText.text = "MapTreasureUI__picked_up_times".Tr();
            canPickTimesText.text = "MapTreasureUI__can_pick_up_times".Tr().ReplaceAll("{{count}}", $"{treasure.collectQty}");
            remainRequestItemCountText.text = "MapTreasureUI__owned_count".Tr().ReplaceAll("{{count}}", $"{owned}");
            startButton.Get<Button>()!.interactable = owned > 0;
            return;
        }
        remainRequestItemCountText.text = "";
        ownerRewardCountText.text = "MapTreasureUI__owner_reward_count".Tr().ReplaceAll("{{count}}", $"{placed.treasureClaimed}");
        canPickTimesText.text = placed.IsMapTreasureOutOfStock ? "MapTreasureUI__out_of_stock".Tr()
            : "MapTreasureUI__can_pick_up_remain_times".Tr().ReplaceAll("{{count}}", $"{treasure.collectQty}").ReplaceAll("{{remainCount}}", $"{treasure.collectQty - placed.treasureClaimed}");
        UpdateProgress(placed, treasure);
    }

    static List<mReward> ToRewards(List<mNewReward>? list) => (list ?? []).ConvertAll(reward => new mReward { rewardID = reward.rewardID, rewardName = reward.rewardName, rewardType = reward.rewardType ?? "item", count = reward.count });

    void UpdateProgress(mMapChange placed, mItemMapTreasure treasure)
    {
        var left = placed.GetRemainTime();
        placeTimeText.text = left.DurationToString3() + " / " + treasure.duration.DurationToString2();
        placeTimeProgressBar.fill = treasure.duration == 0 ? 0 : Math.Clamp(left / (treasure.duration * 60f), 0, 1);
    }

    protected override void Frame()
    {
        if (Placed is not { } placed || Item?.mapTreasure is not { } treasure) return;
        UpdateProgress(placed, treasure);
        if (placed.IsEnded != _ended) UpdateLayout();
    }

    void Turn(int by)
    {
        var count = dataList?.Count ?? items.Count;
        index = (index + by + count) % count;
        UpdateLayout();
    }

    public void OnPressLeft() => Turn(-1);
    public void OnPressRight() => Turn(1);

    /// <summary>Only the map stays.</summary>
    static void LeaveMap()
    {
        HomeUI.Instance.Hide(0.3f);
        AdventureHereUI.Instance.Hide(0.3f);
        BuildingPinUI.Instance.Hide(0.3f);
        if (MapTreasureListUI.HasInstance) MapTreasureListUI.Instance.Hide(0.3f);
        if (MapTreasureSelectItemUI.HasInstance) MapTreasureSelectItemUI.Instance.Hide(0.3f);
        Instance.Hide(0.3f);
    }

    public void OnPressStart()
    {
        var item = items[index];
        LeaveMap();
        MapTreasureSelectPlaceUI.Instance.Show(index, item);
    }

    public void OnPressOwnerClaim()
    {
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.MapTreasuresClaimOwnerRewards(Placed!.id, rewards =>
        {
            if (MapTreasureListUI.HasInstance) MapTreasureListUI.Instance.UpdateLayout();
            LoadingUI.Instance.Hide(0.3f);
            Common.ShowOneByOne(rewards, () => { if (HasInstance) Instance.Hide(0.3f); });
        });
    }

    /// <summary>Goes to look at it.</summary>
    public void OnPressViewMapBuilding()
    {
        var (placed, fromList) = (Placed!, MapTreasureListUI.HasInstance);
        LeaveMap();
        MapSceneController.Instance.StopMapEvent();
        MainSceneCore.Handle!.StartMapPlacing();
        MapPreviewUI.Instance.Show(placed, fromList);
    }

    /// <summary>The map belongs to the player again.</summary>
    public static void BackToMap()
    {
        HomeUI.Instance.Show(0.3f);
        AdventureHereUI.Instance.OnBackMapModeFromAdventureHere();
        BuildingPinUI.Instance.OnBackMapModeFromAdventureHere();
    }
}

/// <summary>A look at one's own chest, however far away it lies.</summary>
public sealed class MapPreviewUI : BaseUI<MapPreviewUI>
{
    public Text nameText = null!;
    mMapChange? data;
    bool mapTreasureListUIHided;

    public void Show(mMapChange data, bool listWasOpen)
    {
        (this.data, mapTreasureListUIHided) = (data, listWasOpen);
        Show(0.3f);
        nameText.text = Common.GetItemById(data.itemID)?.displayName.GetValue() ?? "";
        PlayerOnMap.Instance.owner.SetActive(false);        // who looks there has stayed where they were
        VectorMapController.Instance.StartMapPreviewMode(data.latitude, data.longitude);
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        if (data is not { } seen) return;
        data = null;
        if (mapTreasureListUIHided) MapTreasureListUI.Instance.Show(0.3f);
        MapTreasureUI.Instance.Show(seen, null);
        MapTreasureUI.BackToMap();
        MapSceneController.Instance.ResumeMapEvent();
        MainSceneCore.Handle!.EndMapPlacing();
        VectorMapController.Instance.StopMapPreviewMode();
        PlayerOnMap.Instance.owner.SetActive(true);
    }
}

/// <summary>Choosing the spot: drag the chest, turn it, and bury it.</summary>
public sealed class MapTreasureSelectPlaceUI : BaseUI<MapTreasureSelectPlaceUI>
{
    public Button placeButton = null!;
    int index;
    mItemBlueprint data = null!;

    public void Show(int index, mItemBlueprint data)
    {
        (this.index, this.data) = (index, data);
        Show(0.3f);
        PlaceObjectOnMapController.Instance.StartPlaceObjectOnMap(data.mapTreasure?.data?.targetItem?.assetAddress ?? "");
    }

    protected override void Frame() => placeButton.interactable = PlaceObjectOnMapController.Instance.CheckPlaceable();

    public void OnPressClockwise() => PlaceObjectOnMapController.Instance.RotatePlacingObject(10);
    public void OnPressAntiClockwise() => PlaceObjectOnMapController.Instance.RotatePlacingObject(-10);

    public void OnPressPlace()
    {
        if (!PlaceObjectOnMapController.Instance.CheckPlaceable()) return;
        var target = data.mapTreasure?.data?.targetItem?.displayName?.GetValue();
        UIController.Instance.ShowPopup2("MapTreasureSelectPlaceUI__confirm_popup_title".Tr(),
            "MapTreasureSelectPlaceUI__confirm_popup_description".Tr().ReplaceAll("{{requestItem}}", data.displayName.GetValue()).ReplaceAll("{{targetItem}}", target), new("MapTreasureUI__bury".Tr(), Bury), true);
    }

    void Bury()
    {
        var tool = PlaceObjectOnMapController.Instance;
        if (tool.GetPlacingObjectPosition() is not { } place) return;
        var (lat, lng) = VectorMapController.Instance.GetLatLngByVector3(place);
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.AddMapTreasure(data._id ?? "", (float)lat, (float)lng, new() { ["eulerAngleY"] = tool.GetEulerAngleY() }, () =>
        {
            LoadingUI.Instance.Hide(0.3f);
            if (this.IsAlive()) Hide(0.3f);
        });
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        PlaceObjectOnMapController.Instance.EndPlacing();
        MapTreasureUI.BackToMap();
    }

    public override void OnPressBack()
    {
        base.OnPressBack();
        MapTreasureListUI.Instance.Show(0.3f);
        MapTreasureUI.Instance.Show(index);
    }
}

/// <summary>Holds a thing over the map until somebody says where it stays.</summary>
public sealed class PlaceObjectOnMapController : SingletonBehaviour<PlaceObjectOnMapController>
{
    const int PreviewLayer = 28;
    /// <summary>Large enough for a finger, however small the thing is.</summary>
    static readonly Vector3 Grip = new(10, 8, 10);

    public SceneObject _placingAreaDisplay = null!;
    public float _placeLimitedDistance = 100;

    SceneObject? _placing;
    bool _graping, _blocked;
    float _rotateAngle;

    protected override void FirstFrame() => Setup();
    public void Setup() => _placingAreaDisplay.SetActive(false);

    public void StartPlaceObjectOnMap(string address)
    {
        RemoveCurrentPlacingPredict();
        MapSceneController.Instance.StopMapEvent();
        var fingers = TouchManager.Instance;
        (fingers.OnTouchBegan, fingers.OnTouchMoved, fingers.OnTouchEnded) = (fingers.OnTouchBegan + Began, fingers.OnTouchMoved + Moved, fingers.OnTouchEnded + Ended);
        MainSceneCore.Handle!.StartMapPlacing();
        _placingAreaDisplay.SetActive(true);
        _placingAreaDisplay.scale = new(_placeLimitedDistance, 1, _placeLimitedDistance);
        _rotateAngle = 0;
        _placing = new SceneObject("PlaceOnMapObject_" + address);
        _placing.worldPosition = new(0, 0, 14);
        if (Content.Current.Find(address) is { } template) template.Make(_placing);
        _placing.Add(new Collider { size = Grip, center = new(0, Grip.Y / 2, 0), isTrigger = true });
        _placing.layer = PreviewLayer;
    }

    void Began(GenericTouch touch)
    {
        if (_placing is null || !Physics.Raycast(Camera.Main!.RayThrough(touch.position), out var hit, float.PositiveInfinity, 1 << PreviewLayer) || hit.owner != _placing) return;
        _graping = GoogleMapEye.Instance.isLocked = true;
    }

    void Moved(GenericTouch touch)
    {
        if (!_graping || _placing is null) return;
        var ray = Camera.Main!.RayThrough(touch.position);
        if (ray.direction.Y >= 0) return;
        var ground = ray.At(-ray.origin.Y / ray.direction.Y);
        if (new Vector2(ground.X, ground.Z).Length() < _placeLimitedDistance) _placing.worldPosition = ground with { Y = 0 };
    }

    void Ended(GenericTouch touch)
    {
        if (!_graping) return;
        _graping = GoogleMapEye.Instance.isLocked = false;
    }

    /// <summary>Not into a house, and not onto somebody else's things.</summary>
    protected override void Frame()
    {
        if (_placing is null) return;
        var isBlocked = VectorMapController.Instance.IsBuilt(_placing.worldPosition, 1.5f) || Physics.OverlapSphere(_placing.worldPosition + new Vector3(0, 1.5f, 0), 1.5f, 1 << Layers.MapStructure | 1 << 10).Count > 0;
        if (isBlocked == _blocked) return;
        _blocked = isBlocked;
        (_placing.Get<Material>() ?? _placing.Add<Material>()).tint = _blocked ? new(0xFF, 0x60, 0x60) : new(0xFF, 0xFF, 0xFF);
    }

    public void RotatePlacingObject(float angle)
    {
        if (_placing is null) return;
        _rotateAngle = ((_rotateAngle + angle) % 360 + 360) % 360;
        _placing.angles = new(0, _rotateAngle, 0);
    }

    public bool CheckPlaceable() => _placing is not null && !_blocked;
    public Vector3? GetPlacingObjectPosition() => _placing?.worldPosition;
    public float GetEulerAngleY() => _placing is null ? 0 : _rotateAngle;

    public void RemoveCurrentPlacingPredict()
    {
        _placing?.Destroy();
        (_placing, _blocked) = (null, false);
    }

    public void EndPlacing()
    {
        if (_placing is null) return;
        MapSceneController.Instance.ResumeMapEvent();
        var fingers = TouchManager.Instance;
        (fingers.OnTouchBegan, fingers.OnTouchMoved, fingers.OnTouchEnded) = (fingers.OnTouchBegan - Began, fingers.OnTouchMoved - Moved, fingers.OnTouchEnded - Ended);
        RemoveCurrentPlacingPredict();
        MainSceneCore.Handle!.EndMapPlacing();
        _placingAreaDisplay.SetActive(false);
    }
}
