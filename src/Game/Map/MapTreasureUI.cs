/*
 * Shows a treasure chest in one of two modes, told apart by dataList. When it is null, the panel
 * leafs through items that could be buried; otherwise through chests that already lie on the map,
 * and index_ points into whichever list is in use. The Show methods choose list and index, and
 * UpdateLayout then switches the groups and hands over to ShowItem or ShowPlaced. Opening another
 * player's chest also claims its reward at once. Frame keeps the remaining time current, and the
 * buttons turn pages, claim, or lead off to the map.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>What whoever has buried it gets: a few things in a row, with signs between them.</summary>
public sealed class MapTreasureOwnerRewardsRow : Behaviour
{
    public List<ItemSlot> itemSlots = [];
    public List<SceneObject> addObjects = [];

    public void Setup(List<mNewReward> rewards)
    {
        owner.SetActive(true);
        for (var i = 0; i < itemSlots.Count; i++) itemSlots[i].owner.SetActive(i < rewards.Count);
        // A sign stands after a slot if another reward follows. Two rewards light slots 0 and 1
        // and sign 0, as 1 < 2 holds and 2 < 2 does not.
        for (var i = 0; i < addObjects.Count; i++) addObjects[i].SetActive(i + 1 < rewards.Count);
        // Zip ends with the shorter list, so rewards beyond the slots are left out.
        foreach (var (slot, reward) in itemSlots.Zip(rewards)) MapTreasureUI.Fill(slot, reward.itemData, reward.count);
    }
}

/// <summary>What finders may get.</summary>
public sealed class MapTreasureOthersRewardsRow : Behaviour
{
    public List<ItemSlot> itemSlots = [];

    public void Setup(List<mNewReward> rewards)
    {
        owner.SetActive(true);
        WidgetList.Show(itemSlots, rewards, (slot, reward) => MapTreasureUI.Fill(slot, reward.itemData, reward.count));
    }
}

/// <summary>A chest that lies on the map, or one that could: what it gives to whom, and for how long.</summary>
public sealed class MapTreasureUI : BaseSlideUpUI<MapTreasureUI>
{
    const int OwnerRewardsARow = 3, OthersRewardsARow = 5;
    static readonly SKColor SomeLeft = "176180".HexToColor(100), AllGone = "767676".HexToColor(100);

    public SceneObject toPlaceLeftButton = null!, toPlaceRightButton = null!, ownerEndedLeftButton = null!, ownerEndedRightButton = null!,
        ownerProcessingLeftButton = null!, ownerProcessingRightButton = null!;
    public SceneObject infoTreasureIconGroup = null!, infoPlaceItemGroup = null!, infoOwnerGroup = null!, infoFinishedGroup = null!,
        infoPlacingItemGroup = null!;
    public SceneObject normalButtonGroup = null!, ownerEndedButtonGroup = null!, ownerProcessingButtonGroup = null!,
        otherPlayerButtonGroup = null!, otherPlayerButtonGroupTitle = null!;
    public CustomRawImage placeItemImage = null!, ownerProfileImage = null!;
    public Text placeItemNameText = null!, placingItemNameText = null!, placeTimeTitleText = null!, placeTimeText = null!,
        ownerRewardCountText = null!, canPickTimesText = null!, remainRequestItemCountText = null!, ownerNameText = null!;
    public Image placeTimeProgressBar = null!, startButtonImage = null!;
    public Button startButton = null!;
    public ItemSlot requestItemSlot = null!, otherPlayerButtonGroupItemSlot = null!;
    public List<MapTreasureOwnerRewardsRow> ownerRewardsRows = [];
    public List<MapTreasureOthersRewardsRow> othersRewardsRows = [];
    /// <summary>The button without and with something to bury.</summary>
    public List<Picture> startButtonSprites = [];

    int index_, nextUpdate = 1;
    /// <summary>
    /// Filled when the panel opens for something to bury. It may still hold old entries in the
    /// other mode, so dataList has to be asked first.
    /// </summary>
    List<mItemBlueprint> items = [];
    List<mMapChange>? dataList;
    /// <summary>
    /// What the visitor got during this opening. Show clears it, so a chest opened again later does
    /// not present the reward anew.
    /// </summary>
    mReward? otherPlayerReward;

    public int index => index_;

    // ---- opened for one that lies there, or for one to bury

    /// <param name="onClaimed">When a visitor has got something out of it, which happens at once.</param>
    public void Show(mMapChange change, Action? onClaimed)
    {
        // An owner can leaf through all own chests, a visitor sees just this one.
        dataList = change.isOwner ? ViewModel.Instance.mapTreasures ?? [change] : [change];
        // FindIndex gives -1 for a chest missing from the list; Max turns that into the first
        // entry.
        index_ = Math.Max(0, dataList.FindIndex(own => own.id == change.id));
        otherPlayerReward = null;
        Show(0.3f);
        UpdateLayout();
        // The panel is already open by now. Owners claim by button, and a visitor who can get
        // nothing just looks.
        if (change.isOwner || !change.OtherPlayerCanGetReward) return;
        Cover.Over<mReward?>(next => ViewModel.Instance.MapTreasuresClaimOtherPlayerRewards(change.id!, next), reward =>
        {
            // The caller's object is changed by hand, so that the layout shows the claim without
            // asking the server for the chest again. This happens even when the reward is null.
            change.playerCollected = true;
            change.treasureClaimed++;
            otherPlayerReward = reward;
            // The panel may be gone when the answer comes; the popup and onClaimed follow all the
            // same.
            if (this.IsAlive()) UpdateLayout();
            if (reward is not null) ShowNewRewardPopup([reward], false);
            onClaimed?.Invoke();
        });
    }

    public void Show(int index)
    {
        items = DataCollection.GetMapTreasureItems();
        dataList = null;
        index_ = index;
        Show(0.3f);
        UpdateLayout();
    }

    public void Show(mItemBlueprint item)
    {
        var found = DataCollection.GetMapTreasureItems().FindIndex(own => own._id == item._id);
        // An item that is not among those for burying opens nothing.
        if (found >= 0) Show(found);
    }

    public void ShowNewRewardPopup(List<mReward> rewards, bool hide)
        => Common.ShowOneByOne(rewards, () => { if (hide && HasInstance) Instance.Hide(0.3f); });

    // ---- looks

    mMapChange? Placed => dataList?.ElementAtOrDefault(index_);
    mItemBlueprint? Item => dataList is null ? items.ElementAtOrDefault(index_) : Common.GetItemById(Placed?.itemID);
    int Count => dataList?.Count ?? items.Count;

    public static void Fill(ItemSlot slot, mItemBlueprint? item, int count)
        => slot.ShowShopItem(item, count, pressed => { if (pressed.item is not null) CardUI.Instance.Show(pressed.item); });

    public void UpdateLayout()
    {
        // Without an item, or with one that has no mapTreasure, all looks stay as they were.
        if (Item is not { mapTreasure: { } treasure } item) return;
        // Placed is null in item mode, so isOwn and isEnded are false there, and the code below
        // may use Placed with "!" once isItem is ruled out.
        var (isItem, isOwn, isEnded) = (dataList is null, Placed?.isOwner == true, Placed?.IsEnded == true);
        infoTreasureIconGroup.SetActive(isItem);
        infoPlaceItemGroup.SetActive(isItem);
        normalButtonGroup.SetActive(isItem);
        infoPlacingItemGroup.SetActive(!isItem);
        infoOwnerGroup.SetActive(!isItem && !(isOwn && isEnded));
        infoFinishedGroup.SetActive(isOwn && isEnded);
        ownerEndedButtonGroup.SetActive(isOwn);
        ownerProcessingButtonGroup.SetActive(isOwn && !isEnded);
        otherPlayerButtonGroup.SetActive(!isItem && !isOwn && Placed!.playerCollected);
        // With a single entry there is nothing to turn to. This also keeps Turn from being pressed
        // on an empty list.
        foreach (var turn in (SceneObject[])[toPlaceLeftButton, toPlaceRightButton, ownerEndedLeftButton, ownerEndedRightButton,
            ownerProcessingLeftButton, ownerProcessingRightButton]) turn.SetActive(Count > 1);
        if (isItem) ShowItem(item, treasure);
        else ShowPlaced(Placed!, treasure);
        placeItemImage.SetImageUrl(treasure.data?.targetItem?.displayImage);
        // Cut into one list a row: 7 rewards fill rows of 3, 3 and 1.
        WidgetList.Show(ownerRewardsRows, (treasure.rewards ?? []).Split(OwnerRewardsARow), (row, rewards) => row.Setup(rewards));
        WidgetList.Show(othersRewardsRows, (treasure.treasures ?? []).Split(OthersRewardsARow), (row, rewards) => row.Setup(rewards));
        RefreshContentFitters();
    }

    void ShowPlaced(mMapChange placed, mItemMapTreasure treasure)
    {
        ownerNameText.text = placed.owner?.name ?? "";
        ownerProfileImage.SetImageUrl(placed.owner?.profileImage);
        placingItemNameText.text = treasure.data?.targetItem?.displayName?.GetValue() ?? "";
        placeTimeTitleText.text = "MapTreasureUI__remain_time".Tr();
        ownerRewardCountText.text = "MapTreasureUI__owner_reward_count".Tr().ReplaceAll("{{count}}", $"{placed.treasureClaimed}");
        // With a collectQty of 5 and 2 claimed, 3 remain.
        canPickTimesText.text = placed.IsMapTreasureOutOfStock ? "MapTreasureUI__out_of_stock".Tr()
            : "MapTreasureUI__can_pick_up_remain_times".Tr().ReplaceAll("{{count}}",
            $"{treasure.collectQty}").ReplaceAll("{{remainCount}}", $"{treasure.collectQty - placed.treasureClaimed}");
        Tint(placed.IsMapTreasureOutOfStock ? AllGone : SomeLeft);
        // The group itself shows whenever the visitor has collected; its title and slot need a
        // reward from this opening.
        otherPlayerButtonGroupTitle.SetActive(otherPlayerReward is not null);
        if (otherPlayerReward is { } reward) Fill(otherPlayerButtonGroupItemSlot, reward.itemData, reward.count);
        else otherPlayerButtonGroupItemSlot.owner.SetActive(false);
        UpdateProgressBar();
    }

    void ShowItem(mItemBlueprint item, mItemMapTreasure treasure)
    {
        var owned = ViewModel.Instance.GetPlayerItemCount(item._id);
        placeItemNameText.text = treasure.data?.targetItem?.displayName?.GetValue() ?? "";
        placeTimeTitleText.text = "MapTreasureUI__place_time".Tr();
        placeTimeText.text = $"{treasure.duration.DurationToString2()} ({treasure.duration.DurationToString()})";
        placeTimeProgressBar.fill = 1;
        ownerRewardCountText.text = "MapTreasureUI__picked_up_times".Tr();
        canPickTimesText.text = "MapTreasureUI__can_pick_up_times".Tr().ReplaceAll("{{count}}", $"{treasure.collectQty}");
        Tint(SomeLeft);
        Fill(requestItemSlot, item, 1);
        remainRequestItemCountText.text = "MapTreasureUI__owned_count".Tr().ReplaceAll("{{count}}", $"{owned}");
        // Picture 1 is for at least one owned, picture 0 for none. A missing entry gives null
        // instead of an error.
        startButtonImage.picture = startButtonSprites.ElementAtOrDefault(owned > 0 ? 1 : 0);
        startButton.interactable = owned > 0;
    }

    /// <summary>
    /// The colour belongs to the image behind the text, on its parent; without one nothing is
    /// tinted.
    /// </summary>
    void Tint(SKColor color) { if (canPickTimesText.owner.parent?.Get<Image>() is { } sign) sign.color = color; }

    void UpdateProgressBar()
    {
        if (Placed is not { } placed || Item?.mapTreasure is not { } treasure) return;
        var left = placed.GetRemainTime();
        placeTimeText.text = $"{left.DurationToString3()} / {treasure.duration.DurationToString2()}";
        // The duration is in minutes and the time left in seconds. For 90 minutes, 1350 seconds
        // left give 1350 / 5400 = 0.25. A duration of zero is caught before the division.
        placeTimeProgressBar.fill = treasure.duration == 0 ? 0 : Math.Clamp(left / (treasure.duration * 60f), 0, 1);
    }

    protected override void Frame()
    {
        // The clock is asked last, so nextUpdate is touched only while a placed chest is shown.
        // Items to bury have no running time.
        if (dataList is null || Placed is not { } placed || !EverySecond.Passed(ref nextUpdate)) return;
        if (!placed.IsEnded) UpdateProgressBar();
        else if (placed.isOwner && !infoFinishedGroup.active) UpdateLayout();
    }

    // ---- buttons

    void Turn(int by)
    {
        // Adding Count keeps the sum from going below zero: from 0 of 4, one to the left is (0 - 1
        // + 4) % 4 = 3. Count must not be zero.
        index_ = (index_ + by + Count) % Count;
        UpdateLayout();
    }

    public void OnPressLeft() => Turn(-1);
    public void OnPressRight() => Turn(1);

    /// <summary>Hides everything but the map.</summary>
    void LeaveMap()
    {
        MainSceneCore.LeaveMapMode();
        MapTreasureListUI.Here?.Hide(0.3f);
        MapTreasureSelectItemUI.Here?.Hide(0.3f);
        Hide(0.3f);
    }

    public void OnPressStart()
    {
        LeaveMap();
        // Reads items, so it belongs to item mode, where normalButtonGroup is shown.
        MapTreasureSelectPlaceUI.Instance.Show(index_, items[index_]);
    }

    public void OnPressOwnerClaim()
    {
        // Needs a placed chest. The list is laid out afresh after the claim, and passing true lets
        // the panel close by way of the popup.
        Cover.Over<List<mReward>>(next => ViewModel.Instance.MapTreasuresClaimOwnerRewards(Placed!.id, next), rewards =>
        {
            MapTreasureListUI.Here?.UpdateLayout();
            ShowNewRewardPopup(rewards, true);
        });
    }

    /// <summary>Goes to look at it.</summary>
    public void OnPressViewMapBuilding()
    {
        // Both are read before LeaveMap hides the panels, since the preview needs the chest and
        // has to know whether to bring the list back. MapPreviewUI.Hide later undoes the steps
        // below, so a new step here needs its counterpart there.
        var (placed, fromList) = (Placed!, MapTreasureListUI.HasInstance);
        LeaveMap();
        MapSceneController.Instance.StopMapEvent();
        MainSceneCore.Handle!.StartMapPlacing();
        MapPreviewUI.Instance.Show(placed, fromList);
    }
}
