/*
 * Shows one item of the hotbar and turns a finger on it into charging, using, choosing or
 * dragging. The row sets the slot up, places it through UpdateLayout as it moves, and receives
 * taps and sideways drags through callbacks. Selecting a slot puts its item into the hand and
 * informs BattleUI and the use button. OnTouching sorts each touch, with _hold carrying the charge
 * between calls, while Frame draws the recovery of the item picker over the picture.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>A place of the hotbar: shows its item, and answers the finger on it.</summary>
public sealed class BattleControlSlot : BaseScrollRect
{
    // From one end of the arc to the other.
    static readonly float[] scales = [0, 0.52f, 0.52f, 1, 0.52f, 0.52f, 0];
    static readonly float[] alphas = [0, 0.8f, 0.8f, 1, 0.8f, 0.8f, 0];
    static readonly float[] xs = [-170, -130.6f, -82.4f, 0, 82.4f, 130.6f, 170];
    static readonly float[] ys = [-45, -27.6f, -7.6f, 0, -7.6f, -27.6f, -45];

    public Text amountText = null!;
    public SceneObject amountTextBg = null!;
    public Image itemImage = null!, itemBgImage = null!, cdImage = null!;

    BattleControl battleControl = null!;
    BattleControlRow battleControlRow = null!;
    Action<int> changeSlot = null!;
    Action<GenericTouch> onDragRow = null!;
    readonly ItemHold _hold = new();

    public int rowIndex { get; private set; }
    public int slotIndex { get; private set; }
    public cItem? item { get; private set; }
    public bool isSelected { get; private set; }
    public bool IsEmpty => item is null;
    /// <summary>
    /// An empty slot has no id either, so without the second test it would match a null id.
    /// </summary>
    public bool Is(string? id) => item?.blueprint._id == id && id is not null;

    public void Setup(
        int rowIndex, int slotIndex, float currentIndex, Action<int> changeSlot, Action<GenericTouch> onDragRow,
        BattleControl battleControl, BattleControlRow battleControlRow)
    {
        _hold.End();
        (this.rowIndex, this.slotIndex) = (rowIndex, slotIndex);
        (this.changeSlot, this.onDragRow) = (changeSlot, onDragRow);
        (this.battleControl, this.battleControlRow) = (battleControl, battleControlRow);
        UpdateLayout(currentIndex);
        SetAsUnselected();
        RemoveItem();
    }

    public void UpdateLayout(float currentIndex)
    {
        // Entry 3 of the tables is the middle. Slot 3 with the row at 2.5 gives 3.5, half way
        // between entries 3 and 4: x 41.2, scale 0.76, alpha 0.9.
        var place = slotIndex - currentIndex + 3;
        var low = Math.Clamp((int)MathF.Floor(place), 0, 6);
        // Outside the tables both neighbours are the same end, so nothing is drawn beyond it: slot
        // 0 with the row at 4 gives -1 and stays at x -170, unseen.
        var high = place < 0 ? 0 : Math.Min(6, low + 1);
        float Mix(float[] table) => table[low] + (place - low) * (table[high] - table[low]);
        rect.anchoredPosition = new(Mix(xs), Mix(ys));
        owner.scale = new(Mix(scales), Mix(scales), 1);
        canvasGroup.alpha = Mix(alphas);
    }

    /// <summary>What comes into the empty slot that is held goes into the hand.</summary>
    public void AssignItem(cItem item)
    {
        // The comparison is exact, so a row that stands between two slots does not count as having
        // this one in the middle.
        var isInMiddle = battleControl.currentRowIndex == rowIndex && battleControlRow.currentIndex == slotIndex;
        // Decided before the item is set, since IsEmpty changes with it; SetAsSelected comes
        // after, since it hands over the new item.
        var comesIntoHand = IsEmpty && isSelected && isInMiddle;
        this.item = item;
        if (comesIntoHand) SetAsSelected();
        UpdateImage();
        UpdateText();
    }

    /// <summary>
    /// Clears only what the slot shows. The hand is left as it is until a slot is selected again.
    /// </summary>
    public void RemoveItem()
    {
        item = null;
        UpdateImage();
        UpdateText();
    }

    /// <summary>The player takes it into the hand, or empties the hand.</summary>
    public void SetAsSelected()
    {
        isSelected = true;
        UpdateText();
        // An empty slot is passed on as null, so choosing it empties the hand.
        Hand.Choose(item);
        if (item?.blueprint is { } blueprint) BattleUI.Instance.OnPickUpItem(blueprint);
        else BattleUI.Instance.OnPutDownItem();
        battleControl.useItemButton.SetActive(item?.blueprint.CanUse == true);
        battleControl.useItemText.text = (item?.blueprint.subAction == Item.Action.throwOut ? "throwing_type" : "InventoryUI__use").Tr();
    }

    /// <summary>
    /// Takes the marks off the screen but does not touch the hand; that changes with the next
    /// SetAsSelected.
    /// </summary>
    public void SetAsUnselected()
    {
        BattleUI.Instance.OnPutDownItem();
        isSelected = false;
        UpdateText();
    }

    public void UpdateImage()
    {
        itemImage.owner.SetActive(item is not null);
        itemBgImage.owner.Wear(item?.blueprint.cardRarity.ToString() ?? "empty");
        if (item is not null) itemImage.owner.GetOrAdd<CustomRawImage>().SetItemImage(item.blueprint);
    }

    public void UpdateText()
    {
        amountTextBg.SetActive(isSelected && item is not null);
        amountText.text = $"{item?.amount}";
        // An item that has run out keeps its slot and is drawn faint, at 100 of 255.
        itemImage.color = SKColors.White.WithAlpha(item is { amount: <= 0 } ? (byte)100 : (byte)255);
    }

    // ---- one finger: hold to charge, tap to use, drag to choose

    public override void OnTouching(GenericTouch touch)
    {
        if (!_hold.Accepts(touch)) return;
        // The touch is dropped when the row has scrolled out of view, or when another slot became
        // current during a charge. A charge once begun otherwise stays with Hold, even if the
        // finger starts to drag.
        var isGone = !battleControlRow.isInView || _hold.isCharging && battleControl.GetCurrentSlot() != this;
        if (isGone) _hold.End();                            // another item is in the hand by now
        else if (_hold.isCharging || isSelected && touch is { isLongPress: true, isDragged: false, cancelled: false }) Hold(touch);
        else if (touch.isDragged) Drag(touch);
        else if (touch.isTouchEnded) Tap();
        // Comes after the branches, because lifting the finger is what uses a charged item and Use
        // still needs the hold.
        if (touch.isOver) _hold.End();
    }

    /// <summary>
    /// A slot that is switched off in the middle of a touch must not keep its charge.
    /// </summary>
    protected override void Disabled() => _hold.End();

    void Hold(GenericTouch touch)
    {
        // While the item is charged the touch is kept from the parent, so that the list does not
        // scroll under it.
        passTouchToParent = false;
        _hold.Charge();
        if (touch.isTouchEnded) Use();
    }

    void Tap()
    {
        // The first tap brings the slot to the middle and the next one uses the item, if any is
        // left.
        if (!isSelected) changeSlot(slotIndex);
        else if (item is { amount: > 0 }) Use();
    }

    void Use()
    {
        // The tutorial finger goes only if the hold reports that the item was really used.
        if (_hold.Use()) battleControl.ReleaseItemMainAction();
    }

    void Drag(GenericTouch touch)
    {
        // The direction is judged once per touch and kept with it, so a drag that bends later does
        // not change its purpose. A way of (12, 5) moves the row; (3, 8), or equal parts, goes to
        // the parent.
        if (!touch.customData.TryGetValue("isHorzionDrag", out var judged))
        {
            var way = touch.position - touch.startPosition;
            touch.customData["isHorzionDrag"] = judged = MathF.Abs(way.X) > MathF.Abs(way.Y);
            passTouchToParent = !(bool)judged;
        }
        if ((bool)judged) onDragRow(touch);
    }

    // ---- the hand recovers

    const byte HalfSeen = 128;
    Tween? cdAnim;

    protected override void Frame()
    {
        if (!cItemPicker.HasInstance) return;
        var picker = cItemPicker.Instance;
        if (picker.coolDown > 0)
        {
            // A new cool-down may begin while the last one is still fading; the fade would go on
            // changing the same picture.
            cdAnim?.Kill();
            cdAnim = null;
            // Grows as the hand recovers: with 3 of 4 seconds left a quarter is filled.
            cdImage.fill = 1 - picker.coolDown / picker.maxCoolDown;
            cdImage.color = cdImage.color.WithAlpha(HalfSeen);
        }
        else if (cdImage.fill != 0 && cdAnim is null)
        {
            // The last step of the cool-down may have stopped short of full, so the picture is
            // completed before it fades. The test on cdAnim lets this start only once.
            cdImage.fill = 1;
            cdAnim = cdImage.FadeTo(0, 1, Ease.OutQuad, Recovered);
        }
    }

    void Recovered()
    {
        cdAnim = null;
        // A fill of 0 tells Frame that there is nothing left to fade, and the alpha is restored
        // for the next cool-down.
        cdImage.fill = 0;
        cdImage.color = cdImage.color.WithAlpha(HalfSeen);
    }
}
