/*
 * Shows the chests that players have buried: as buildings on the map, as a count on a button, and
 * as rows of a list. The lists come from ViewModel.Instance and DataCollection; the button follows
 * the view model's Changed event, while the list reads afresh when it is shown and after a claim.
 * The list leads on to the choice of something to bury, and chests and blueprints alike end up in
 * MapTreasureUI. Countdowns and expiry go through EverySecond, for which the caller keeps its own
 * nextUpdate.
 */
namespace Streetlore;

/// <summary>A chest that a player has buried.</summary>
public sealed class MapTreasureBuilding : TappedBuilding
{
    /// <summary>
    /// Null until AddBuildingPin has run, and also when AddPin gives a pin of another type.
    /// </summary>
    MapTreasureBuildingPin? pin;
    int nextUpdate = 1;

    public override void AddBuildingPin()
    {
        // The component added below doubles as a mark, so a second call makes no second pin.
        if (owner.Get<AddBuildingPin>() is not null) return;
        owner.Add<AddBuildingPin>();
        pin = BuildingPinUI.Instance.AddPin(data!, this) as MapTreasureBuildingPin;
    }

    protected override void FirstFrame()
    {
        if (owner.Get<Collider>() is null) owner.Add<Collider>();
        // A thing being placed feels this layer, so a buried chest keeps the next one from being
        // put on top of it.
        PlaceableMapObject.SetGameLayerRecursive(owner, (int)Layer.GoogleMapStructure);
        base.FirstFrame();
        // A chest without a stored angle faces 0 degrees.
        owner.angles = new(0, data?.data?.eulerAngleY ?? 0, 0);
    }

    public override void OnClick(GenericTouch? touch) => MapTreasureUI.Instance.Show(data!, OnOtherUserClaimedCallback);
    /// <summary>
    /// The claim may be answered after the pin has been destroyed, hence the test.
    /// </summary>
    public void OnOtherUserClaimedCallback() { if (pin.IsAlive()) pin.OnOtherUserClaimedCallback(); }

    protected override void Frame()
    {
        // The clock is asked first, so the rest is looked at about once a second. Missing data
        // compares as null, not false, and removes nothing.
        if (EverySecond.Passed(ref nextUpdate) && data?.ShouldShowOnMap == false && VectorMapController.HasInstance)
            VectorMapController.Instance.DestroyChangeTemplate(data, owner.parent ?? owner);
    }
}

/// <summary>What looks at the clock need not do so in every frame.</summary>
static class EverySecond
{
    /// <summary>
    /// True in the first frame at or after nextUpdate, which then moves to the next whole second.
    /// At 5.3 it becomes 6; if the next frame comes as late as 8.2 it becomes 9, and the seconds
    /// between are not made up for.
    /// </summary>
    public static bool Passed(ref int nextUpdate)
    {
        if (Host.Current.time < nextUpdate) return false;
        nextUpdate = (int)Host.Current.time + 1;
        return true;
    }

    /// <summary>How long a chest stays.</summary>
    public static void ShowRest(mMapChange chest, Text hours, Text minutes, Text seconds)
    {
        // The rest is in seconds: 3725 gives 01, 02 and 05. Hours are not wrapped at a day, so
        // 90000 gives 25, 00 and 00.
        var rest = chest.GetRemainTime();
        hours.text = $"{rest / 3600:00}";
        minutes.text = $"{rest / 60 % 60:00}";
        seconds.text = $"{rest % 60:00}";
    }
}

/// <summary>Counts the player's chests on the map, and leads to them.</summary>
public sealed class MapTreasureButton : Behaviour
{
    public SceneObject buttonObject = null!;
    public Dot dot = null!;

    protected override void Created() => buttonObject.SetActive(false);

    protected override void FirstFrame()
    {
        // Outside the map scene the whole object goes off. Otherwise the chests are asked for once
        // there is a player, and UpdateLayout runs as the answer's callback.
        if (!MapSceneController.HasInstance) owner.SetActive(false);
        else if (ViewModel.Instance.player is not null) ViewModel.Instance.GetPlayerMapTreasure(UpdateLayout);
    }

    protected override void Enabled()
    {
        ViewModel.Instance.Changed += UpdateLayout;
        UpdateLayout();
    }

    /// <summary>
    /// Here may be null when the view model goes first; then there is nothing to leave.
    /// </summary>
    protected override void Disabled() => ViewModel.Here?.Changed -= UpdateLayout;

    public void UpdateLayout()
    {
        // As a callback of a request this can run after the button is gone.
        if (!this.IsAlive()) return;
        buttonObject.SetActive(true);
        var own = ViewModel.Instance.mapTreasures ?? [];
        // One chest that has ended is enough to replace the count by -1: three running chests give
        // 3, but -1 as soon as one of them is over.
        if (own.Count == 0) dot.Hide();
        else dot.SetNumber(own.Exists(treasure => treasure.IsEnded) ? -1 : own.Count);
    }

    public void OnPress() => MapTreasureListUI.Instance.Show(0.3f);
}

/// <summary>All that the player has buried.</summary>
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
        // Without a config the limit is 0, which hides the button. With a limit of 5 it shows at
        // four chests and goes at five.
        addButton.SetActive(own.Count < most);
        emptyGroup.SetActive(own.Count == 0);
        placedText.text = "MapTreasureListUI__placed".Tr().ReplaceAll("{{count}}", $"{own.Count}").ReplaceAll("{{max}}", $"{most}");
    }

    public void OnPressAdd() => MapTreasureSelectItemUI.Instance.Show(0.3f);

    public void OnPressTakeAll()
    {
        Cover.Over<List<mReward>>(next => ViewModel.Instance.MapTreasuresClaimOwnerRewards(null, next), rewards =>
        {
            // The list may be closed for good before the answer comes; the rewards are shown all
            // the same.
            if (this.IsAlive()) UpdateLayout();
            Common.ShowOneByOne(rewards);
        });
    }
}

public sealed class MapTreasureListListItem : Behaviour
{
    public SceneObject buttonObject = null!, idleObject = null!, processingObject = null!, claimableObject = null!;
    public ItemSlot claimableItemSlot = null!, processingItemSlot = null!;
    public Text hourText = null!, minuteText = null!, secondText = null!;
    /// <summary>
    /// Null until Show has been called; Frame and OnPress do nothing before that.
    /// </summary>
    mMapChange? data;
    int nextUpdate = 1;

    public void Show(mMapChange data)
    {
        this.data = data;
        owner.SetActive(true);
        UpdateLayout();
    }

    void UpdateLayout()
    {
        var isEnded = data!.IsEnded;
        buttonObject.SetActive(true);
        idleObject.SetActive(false);
        claimableObject.SetActive(isEnded);
        processingObject.SetActive(!isEnded);
        (isEnded ? claimableItemSlot : processingItemSlot).ShowIconOnly(Common.GetItemById(data.itemID));
        UpdateTime();
    }

    void UpdateTime() => EverySecond.ShowRest(data!, hourText, minuteText, secondText);

    protected override void Frame()
    {
        // Once the claimable side is on, the row has nothing left to count and rests until Show
        // gives it another chest.
        if (data is null || !EverySecond.Passed(ref nextUpdate) || claimableObject.active) return;
        // The switch happens once, since UpdateLayout turns on claimableObject, which stops the
        // line above from then on.
        if (data.IsEnded) UpdateLayout();
        else UpdateTime();
    }

    public void OnPress() { if (data is not null) MapTreasureUI.Instance.Show(data, null); }
}

/// <summary>Everything that can be buried.</summary>
public sealed class MapTreasureSelectItemUI : BaseSlideUpUI<MapTreasureSelectItemUI>
{
    public QimListView listView = null!;
    public SceneObject noItem = null!;
    List<mItemBlueprint> list = [];

    protected override void Created()
    {
        base.Created();
        listView.Setup(false, false);
    }

    public override void Show(float sec)
    {
        base.Show(sec);
        // Kept in a field because InitItem looks rows up by index when the view asks for them;
        // count and list must stay in step.
        list = DataCollection.GetMapTreasureItems();
        noItem.SetActive(list.Count == 0);
        listView.owner.SetActive(list.Count > 0);
        if (list.Count > 0) listView.Show(list.Count, nameof(MapTreasureSelectItemListItem), 159, 172, InitItem);
    }

    public void InitItem(int index, SceneObject item) => item.Get<MapTreasureSelectItemListItem>()!.Show(list[index]);
}

public sealed class MapTreasureSelectItemListItem : ListItem
{
    public ItemSlot itemSlot = null!;
    public Text nameText = null!, remainText = null!;
    mItemBlueprint data = null!;

    public void Show(mItemBlueprint data)
    {
        this.data = data;
        Show();
        itemSlot.ShowIconOnly(data);
        nameText.text = data.displayName.GetValue() ?? "";
        // Read when the row is filled; a later change of the count shows after the next Show.
        remainText.text = "MapTreasureSelectItemUI__remain".Tr().ReplaceAll("{{count}}",
            $"{ViewModel.Instance.GetPlayerItemCount(data._id)}");
    }

    public void OnPress() => MapTreasureUI.Instance.Show(data);
}
