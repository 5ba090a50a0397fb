/*
 * Draws one item card from a blueprint and a count, and turns touches on it into actions. Show
 * stores the type and the click handler, then UpdateItem reads that type to decide which number,
 * tag and button appear; battle rewards, coupons and recipe rewards take shorter ways that leave
 * parts of the stored state as they were. A press goes to the stored handler or to the details, a
 * long press to the details. TempItemSlotButton brings the same two answers to objects that get
 * raw pointer events. One slot can be shown again and again, so whatever one look sets has to be
 * set or cleared by the next.
 */
namespace Streetlore;

/// <summary>An item wherever one is shown, with as much about it as its look needs.</summary>
public class ItemSlot : CustomListItem
{
    /// <summary>
    /// Besides the look, the type decides how UpdateItem writes the count, whether the remove
    /// button may show, and whether OnTouching hands drags on at once.
    /// </summary>
    public enum Type
    {
        EndGameReward, ScanReward, InventoryShortCut, Inventory, RecipeTarget, RecipeReward, RecipeRequirement, CompletedCraft,
        MapActivityDetail, ShopItem, IconOnly, MapTreasure,
    }
    public enum Status { Normal, Highlighted, Selected }

    /// <summary>
    /// Layouts may lack any of these parts, so each use tests for null; itemImage below is the one
    /// part that has to be there.
    /// </summary>
    public SceneObject? amountGroup, bookmarkIcon, removeButton, voiceIconObject, newTagObject, selectedMark, highlightMark;
    public Text? amountText, resultAmountText;
    public Image itemImage = null!;
    public UiObject? useItemButton;

    CustomRawImage? _picture;
    Action<ItemSlot>? onClicked;
    /// <summary>
    /// fromHome outlives a single call: UpdateItem goes on subtracting home items until
    /// ShowInventorySlot sets the flag anew.
    /// </summary>
    bool isOnPressToShowDetails, fromHome;

    public Type type { get; set; }
    public Status status { get; private set; }
    public int rowIndex { get; private set; }
    public int slotIndex { get; private set; }
    public mItemBlueprint? item { get; private set; }

    /// <summary>
    /// Found or added on the object of itemImage at first use and then kept, so switching that
    /// object off hides the picture too.
    /// </summary>
    CustomRawImage Picture => _picture ??= itemImage.owner.GetOrAdd<CustomRawImage>();

    // ---- looks

    public void ShowEndGameReward(mReward reward) => Show(Type.EndGameReward, reward.itemData, reward.count);
    public void ShowScanReward(mReward reward, bool withNewTag) => Show(Type.ScanReward, reward.itemData, reward.count, withNewTag);
    public void ShowScanReward(mItem own, bool withNewTag) => Show(Type.ScanReward, own.data, own.count, withNewTag);

    public void ShowShopItem(mItemBlueprint? item, int count, Action<ItemSlot>? onClicked)
        => Show(Type.ShopItem, item, count, onClicked: onClicked);

    public void ShowMapTreasure(mItemBlueprint? item, int count, Action<ItemSlot>? onClicked)
        => Show(Type.MapTreasure, item, count, onClicked: onClicked);

    public void ShowMapActivityReward(mItemBlueprint? item, int count) => Show(Type.MapActivityDetail, item, count);
    /// <summary>
    /// A count of -1 means that no number is shown, which differs from 0, shown as a badge of 0.
    /// </summary>
    public void ShowIconOnly(mItemBlueprint? item) => Show(Type.IconOnly, item, -1);
    public void ShowIconOnly(mItem own) => ShowIconOnly(own.data);

    /// <summary>The picture on its card. Whatever stands below it about numbers stays.</summary>
    public void ShowRecipeReward(mItemBlueprint item, bool useHdTexture)
    {
        (type, this.item) = (Type.RecipeReward, item);
        owner.SetActive(true);
        owner.Wear(item.cardRarity.ToString());
        itemImage.owner.SetActive(true);
        if (useHdTexture) Common.SetDetailCardTexture(item.name, Picture);
        else Common.SetCardTexture(item.name, Picture);
    }

    public void ShowInventorySlot(mItemBlueprint? item, int count, Action<ItemSlot>? onClicked, bool fromHome = false)
    {
        // Has to be set before Show, because UpdateItem reads it while working out the count.
        this.fromHome = fromHome;
        Show(Type.Inventory, item, count, onClicked: onClicked);
        owner.Get<InventorySlot>()?.SetItem(item);
    }

    public void ShowBattleReward(mItemBlueprint? item)
    {
        // Goes past Show, so the type and click handler of an earlier look stay in force.
        UpdateItem(item, -1, false, false);
        // With an earlier type such as ScanReward, UpdateItem has just written "x-1" here, so the
        // text is hidden afterwards.
        resultAmountText?.owner.SetActive(false);
    }

    public void ShowShortCut(int rowIndex, int slotIndex, mItemBlueprint? item, int count, Action<ItemSlot>? onClicked)
    {
        (this.rowIndex, this.slotIndex) = (rowIndex, slotIndex);
        // The place is stored first; SetShortCut later reads it back to build the hotbar entry.
        Show(Type.InventoryShortCut, item, count, onClicked: onClicked);
    }

    public void ShowRecipeRequirement(mItem own, SkiaSharp.SKColor amountTextColor)
    {
        // The count of own is the amount needed; UpdateItem looks up how many the player has and
        // puts that in front.
        Show(Type.RecipeRequirement, own.data, own.count);
        SetResultAmountTextStyle(amountTextColor, 10);
    }

    public void ShowCoupon(mCoupon coupon, int count)
    {
        // Without an item, a long press opens no details and SetStatus offers no use button.
        item = null;
        owner.SetActive(true);
        // Clears what an earlier item left, but also hides the image and the result text, so both
        // are filled after it. The card keeps its "empty" look.
        SetAsEmptySlot();
        itemImage.owner.SetActive(true);
        Picture.SetImageUrl(coupon.icon);
        Result($"x{count}");
    }

    /// <summary>
    /// Looks that pass no handler set it to null, so a reused slot does not answer with the click
    /// of its former use.
    /// </summary>
    void Show(Type type, mItemBlueprint? item, int count, bool withNewTag = false, Action<ItemSlot>? onClicked = null)
    {
        (this.type, this.onClicked) = (type, onClicked);
        UpdateItem(item, count, false, withNewTag);
    }

    /// <summary>
    /// Null hides the text and leaves its old content in place.
    /// </summary>
    void Result(string? text)
    {
        resultAmountText?.owner.SetActive(text is not null);
        if (resultAmountText is not null && text is not null) resultAmountText.text = text;
    }

    public void UpdateItem(mItemBlueprint? item, int count, bool isBookmark, bool withNewTag)
    {
        // Items set aside in the home setup are not counted as available: 5 owned with 2 set aside
        // shows 3.
        if (fromHome && item is not null && BoxHomeManager.HasInstance)
            count -= BoxHomeManager.Instance.setup.GetTempItemCountById(item._id);
        this.item = item;
        owner.SetActive(true);
        removeButton?.SetActive(type == Type.InventoryShortCut && item is not null);
        // New means absent from the last known inventory. If no inventory is known yet, the
        // comparison with true fails and the tag shows.
        newTagObject?.SetActive(withNewTag && item is not null
            && ViewModel.Instance.lastInventory?.Exists(known => known.itemID == item._id) != true);
        // The tag and the remove button are settled above, since SetAsEmptySlot does not touch
        // them.
        if (item is null)
        {
            SetAsEmptySlot();
            return;
        }
        bookmarkIcon?.SetActive(isBookmark);
        // A reward of 3 reads "x3" without a badge. A requirement of 5 with 2 owned reads "2/5".
        // Other types use the badge, except RecipeTarget and a count of -1, which show neither.
        if (type is Type.EndGameReward or Type.ScanReward or Type.RecipeReward or Type.MapActivityDetail) Count($"x{count}", null);
        else if (type == Type.RecipeRequirement) Count($"{ViewModel.Instance.GetPlayerItemCount(item._id)}/{count}", null);
        else Count(null, type == Type.RecipeTarget || count == -1 ? null : count);
        itemImage.owner.SetActive(true);
        Picture.SetItemImage(item);
        owner.Wear(item.cardRarity.ToString());
        voiceIconObject?.SetActive(item.HaveVoice);
    }

    /// <summary>
    /// Text and badge are set together, so changing from one type to another cannot leave both
    /// numbers standing.
    /// </summary>
    void Count(string? result, int? badge)
    {
        Result(result);
        amountGroup?.SetActive(badge is not null);
        if (badge is { } count) UpdateAmountText(count);
    }

    /// <summary>
    /// Leaves item, type and handler alone; callers that want the slot to forget its item set that
    /// themselves.
    /// </summary>
    public void SetAsEmptySlot()
    {
        bookmarkIcon?.SetActive(false);
        itemImage.owner.SetActive(false);
        voiceIconObject?.SetActive(false);
        Count(null, null);
        owner.Wear("empty");
    }

    public void UpdateAmountText(int count) { if (amountText is not null) amountText.text = $"{count}"; }
    public void SetResultAmountTextColor(SkiaSharp.SKColor color) { if (resultAmountText is not null) resultAmountText.color = color; }

    public void SetResultAmountTextStyle(SkiaSharp.SKColor color, float fontSize)
    {
        SetResultAmountTextColor(color);
        if (resultAmountText is not null) resultAmountText.fontSize = fontSize;
    }

    public void setDim(bool dim) => owner.GetOrAdd<CanvasGroup>().alpha = dim ? 0.45f : 1;
    public void SetOnPressToShowDetails(bool value) => isOnPressToShowDetails = value;

    public void SetStatus(Status status)
    {
        this.status = status;
        selectedMark?.SetActive(status == Status.Selected);
        highlightMark?.SetActive(status == Status.Highlighted);
        // Layouts without a use button are done here; the marks above are already right.
        if (useItemButton is not { } use) return;
        if (status == Status.Selected && item?.CanUse == true)
        {
            use.owner.SetActive(true);
            // The object must be active before it fades in; on the way out it is switched off when
            // the fade has ended, so that the fade can be seen.
            use.DoFade(1, 0.3f, 0);
        }
        else if (use.owner.active) use.DoFade(0, 0.3f, null, () => use.owner.SetActive(false));
    }

    /// <summary>Puts an item into a place of the hotbar.</summary>
    public mHotbar SetShortCut(mItemBlueprint? item, int count)
    {
        // Keeps the type and handler from ShowShortCut, so the place still behaves as part of the
        // hotbar. A null item empties it, and the entry returned then has a null itemID.
        UpdateItem(item, count, false, false);
        return new() { column = slotIndex, row = rowIndex, itemID = item?._id };
    }

    // ---- fingers

    /// <summary>Drags go to the list around it. A place of the hotbar keeps those that follow a long press.</summary>
    public override void OnTouching(GenericTouch touch)
    {
        // Once a hotbar drag goes to the parent it stays there until the touch ends, even if the
        // finger then rests; the end resets the flag for the next touch.
        if (type is not (Type.InventoryShortCut or Type.RecipeTarget)) passTouchToParent = true;
        else if (touch.isTouchEnded) passTouchToParent = false;
        else if (touch.isDragged && !touch.isLongPress) passTouchToParent = true;
    }

    public override void OnClick(GenericTouch touch) => OnPress();
    public override void OnLongPress(GenericTouch touch) => OnLongPress();

    public void OnPress()
    {
        // A handler takes precedence: with one set, isOnPressToShowDetails has no effect.
        if (onClicked is not null) onClicked(this);
        else if (isOnPressToShowDetails) ShowDetail();
    }

    public void OnLongPress() => ShowDetail();
    public void ShowDetail() { if (item is not null) CardUI.Instance.Show(item); }
    /// <summary>
    /// The slot does not use the item itself but asks the inventory above it in the tree; without
    /// one nothing happens.
    /// </summary>
    public void OnPressUseItem() => TouchManager.Above<IInventory>(owner)?.OnUseItem(this);
}

/// <summary>Lets a slot answer to a press, and to a finger that rests on it.</summary>
public sealed class TempItemSlotButton : Behaviour, IPointerDown, IPointerUp
{
    const float LongPress = 0.3f;

    public ItemSlot itemSlot = null!;
    Pointer? downEventData;
    /// <summary>
    /// Stays true after the finger lifts, so the press that follows can be ignored, and is reset by
    /// the next pointer down.
    /// </summary>
    bool _wasHeld;

    public void OnPointerDown(Pointer pointer) => (downEventData, _wasHeld) = (pointer, false);
    public void OnPointerUp(Pointer pointer) => downEventData = null;
    protected override void Disabled() => downEventData = null;

    protected override void Frame()
    {
        // A finger that starts to drag gives up its long press for good, even if it comes to rest
        // later.
        if (downEventData?.isDragging == true) downEventData = null;
        // Also leaves when no pointer is down. Clearing the pointer below lets a long press fire
        // once per touch.
        if (downEventData is not { held: > LongPress }) return;
        (downEventData, _wasHeld) = (null, true);
        OnLongPress();
    }

    /// <summary>Lifting the finger after a long press is no press of its own.</summary>
    public void OnPress() { if (!_wasHeld) itemSlot.OnPress(); }
    public void OnLongPress() => itemSlot.OnLongPress();
}
