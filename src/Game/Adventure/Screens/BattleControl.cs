using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>The items at hand: rows of five, of which the middle one is held.</summary>
public sealed class BattleControl : Behaviour
{
    const float RowHeight = 106, SecondaryShare = 0.23f;

    public List<BattleControlRow> rows = [];
    public Image powerBar = null!;
    public SceneObject powerBarBg = null!, powerBarTextBg = null!;
    public Text powerBarText = null!, indexText = null!;
    public SceneObject upButton = null!, downButton = null!, useItemButton = null!;
    public CanvasRect controlContent = null!;
    public ScrollSnap scrollSnap = null!;
    public SceneObject? tutorialFinger;
    /// <summary>The charge is also shown where the player looks.</summary>
    public bool isShowingSecondaryPowerBar;
    public Image powerBar_secondary = null!;
    public SceneObject powerBarBg_secondary = null!, powerBarTextBg_secondary = null!;
    public Text powerBarText_secondary = null!;

    Vector2 scrollPosition;
    Tween? shakeTweener;
    int? _goesTo;                                           // the row to which a button leads
    public int currentRowIndex { get; private set; }
    public bool hideEmptySlot { get; private set; }

    // ---- rows and slots

    protected override void Created()
    {
        var view = scrollSnap.owner.Get<ScrollView>()!;
        view.onValueChanged += OnScroll;
        view.onDragStart += () => _goesTo = null;
    }

    /// <summary>The finger shows what to do, and rests while a menu is open.</summary>
    protected override void Frame()
    {
        if (tutorialFinger?.Get<Animator>() is { } finger) finger.speed = PlayTime.isPaused ? 0 : 1;
    }

    public void Setup()
    {
        var count = Math.Max(1, Settings?.controlRowCount ?? AppConfig.hotBarCount);
        BattleUI.Instance.controlIndexGroup.SetActive(count != 1);
        WidgetList.Grow(rows, count);
        for (; rows.Count > count; rows.RemoveAt(rows.Count - 1)) rows[^1].owner.Destroy();
        foreach (var (i, row) in rows.Index()) row.Setup(i, this);
        if (scrollSnap.page != 0) scrollSnap.GoTo(0, 0);
        _goesTo = null;
        UpdateIndex(0);
        ResetPowerLevelDisplay();
        scrollPosition = scrollSnap.rect.anchoredPosition;
    }

    public void FinishSetupItem() => UpdateSlots();
    public BattleControlSlot GetCurrentSlot() => rows[currentRowIndex].CurrentSlot;

    public void UpdateIndex(int currentRowIndex)
    {
        this.currentRowIndex = currentRowIndex;
        indexText.text = $"{currentRowIndex + 1}/{rows.Count}";
        upButton.SetActive(currentRowIndex > 0);
        downButton.SetActive(currentRowIndex < rows.Count - 1);
    }

    /// <summary>The row nearest to the middle is the one in use; a button is not distracted by those on its way.</summary>
    public void OnScroll(Vector2 position)
    {
        var at = (1 - position.Y) * (rows.Count - 1);
        foreach (var row in rows) row.content.alpha = 1 - MathF.Min(1, MathF.Abs(at - row.rowIndex));
        var nearest = Math.Clamp((int)MathF.Round(at, MidpointRounding.ToEven), 0, rows.Count - 1);
        if (_goesTo is { } goal && goal != nearest || nearest == currentRowIndex && _goesTo is null) return;
        _goesTo = null;
        if (hideEmptySlot && rows[nearest].CurrentSlot.IsEmpty) return;
        UpdateIndex(nearest);
        rows[nearest].OnSelected();
    }

    public void OnPressUp() { if (currentRowIndex > 0) GoToRow(currentRowIndex - 1); }
    public void OnPressDown() { if (currentRowIndex < rows.Count - 1) GoToRow(currentRowIndex + 1); }

    void GoToRow(int row)
    {
        _goesTo = row;
        UpdateIndex(row);
        UpdateControlContentY(RowHeight * row - controlContent.height / 2);
    }

    /// <param name="toY">Where the middle of all rows comes to lie, from the upper edge of what is seen.</param>
    public void UpdateControlContentY(float toY) => scrollSnap.GoTo((int)MathF.Round((toY + controlContent.height / 2) / RowHeight));

    // ---- what lies in them

    public void UpdateSlots()
    {
        foreach (var row in rows) row.ResetAllSlots();
        hideEmptySlot = false;
        if (Settings is { isUseSpecificItem: true } settings)
        {
            hideEmptySlot = settings.hideEmptySlot;
            SetSpecificItems(settings.specificItems);
        }
        else
            foreach (var place in ViewModel.Instance.hotbar ?? [])
                if (ItemAt(place) is { } item) rows[place.row].UpdateSlot(place.column, item);
        GetCurrentSlot().SetAsSelected();
    }

    /// <summary>None when the player has it no longer, or when the place lies outside.</summary>
    cItem? ItemAt(mHotbar place)
    {
        if (place.row < 0 || place.row >= rows.Count || place.column is < 0 or >= cItemInGameHotKeySlot.Columns) return null;
        return cItemInventory.Mine!.itemDict.GetValueOrDefault(Common.GetItemById(place.itemID)?.name ?? "");
    }

    static cItemInGameHotKeySlot? Settings => cItemInGameHotKeySlot.Here;

    public void SetSpecificItems(List<string?> specificItems)
    {
        for (var i = 0; i < Math.Min(specificItems.Count, rows.Count * cItemInGameHotKeySlot.Columns); i++)
        {
            if (DataCollection.GetItemBlueprint(specificItems[i]) is not { name: { } name } blueprint) continue;
            var item = cItemInventory.Mine!.Take(name, blueprint, ViewModel.Instance.GetPlayerItemCount(blueprint._id));
            if (blueprint.properties.isinfinity) item.amount = Math.Max(1, item.amount);        // lent to those who have none
            rows[i / cItemInGameHotKeySlot.Columns].UpdateSlot(i % cItemInGameHotKeySlot.Columns, item);
        }
    }

    public void UpdateSlot(cItem item, bool addToEmptySlot)
    {
        foreach (var row in rows) foreach (var slot in row.slots) if (slot.item?.itemName == item.itemName) slot.AssignItem(item);
        if (!addToEmptySlot) return;
        if (GetCurrentSlot() is { IsEmpty: true } current) current.AssignItem(item);
        var id = item.blueprint._id;
        var isThere = false;
        foreach (var row in rows) isThere |= row.ContainItem(id) && row.AddItem(item) >= 0;
        if (isThere || rows.Find(row => row.HaveEmptySlot) is not { } free || free.AddItem(item) is not (>= 0 and var column)) return;
        var isPlayersOrder = Settings is not { isUseSpecificItem: true };
        if (isPlayersOrder) ViewModel.Instance.SetHotbar(column, free.rowIndex, id, false);
    }

    public void OnGetItem(cItem item)
    {
        if (item.blueprint.type is not (Item.Type.Memory or Item.Type.Event or Item.Type.rhqej4201)) UpdateSlot(item, true);
    }

    public void OnUsedItem(cItem item) => UpdateSlot(item, false);
    public void SlotFull(cItem item) => UpdateSlot(item, false);

    // The rest of what an adventure tells its controls: these have nothing to show for it.
    public void PickUpItem(cPickingItem pickingItem) { }
    public void DisplayMoveToWayPoint(cWayPoint wp) { }
    public void UnDisplayMoveToWayPoint() { }
    public void AdventureStart() { }
    public void ChangeToObjectiveComplete() { }
    public void ShowTutorialFinger() { }

    // ---- charge

    public void ResetPowerLevelDisplay()
    {
        Switch(false, powerBarText.owner, powerBarTextBg, powerBar.owner);
        Switch(false, powerBarText_secondary.owner, powerBarTextBg_secondary, powerBar_secondary.owner);
        if (!isShowingSecondaryPowerBar) powerBarBg_secondary.SetActive(false);
        powerBarText.text = powerBarText_secondary.text = "0";
    }

    static void Switch(bool on, params ReadOnlySpan<SceneObject> parts) { foreach (var part in parts) part.SetActive(on); }

    public void UpdatePowerLevelValue(float value)
    {
        var part = Ease.InOutCirc.Shape(Math.Clamp(value, 0, 1));
        Switch(true, powerBar.owner, powerBarTextBg, powerBarText.owner);
        powerBar.fill = part;
        if (!isShowingSecondaryPowerBar) return;
        Switch(true, powerBarBg_secondary, powerBar_secondary.owner, powerBarTextBg_secondary, powerBarText_secondary.owner);
        powerBar_secondary.fill = part * SecondaryShare;
    }

    public void UpdatePowerLevelDisplay(int level)
    {
        powerBarText.text = $"{level}";
        powerBar.owner.PunchScale(new(0.3f), 0.3f, 1, 0);
        if (!isShowingSecondaryPowerBar) return;
        powerBarText_secondary.text = $"{level}";
        powerBarBg_secondary.PunchScale(new(0.1f), 0.3f, 1, 0);
    }

    // ---- the rest

    public void Shake()
    {
        shakeTweener?.Kill();
        scrollSnap.rect.anchoredPosition = scrollPosition;
        shakeTweener = scrollSnap.owner.PunchPosition(new(0, 3.5f, 0), 0.4f, 10, 1);
    }

    public void ReleaseItemMainAction() => tutorialFinger?.SetActive(false);
    public void OnPressUseItemButton() => AdventureAction.TakeItemSubAction();

    bool _isHidden;

    public void Hidden()
    {
        _isHidden = true;
        owner.GetOrAdd<UiObject>().Hide(0.3f);
        Common.Delay(300, () => { if (_isHidden && this.IsAlive()) owner.SetActive(false); });       // it may be wanted again by then
    }

    public void Display()
    {
        _isHidden = false;
        owner.SetActive(true);
        owner.GetOrAdd<UiObject>().Show(0.3f);
    }
}

/// <summary>Five items on an arc, of which the nearest to the middle is large.</summary>
public sealed class BattleControlRow : UIComponent
{
    const float DragSpeed = 1.7f * 2, Middle = 2;

    public List<BattleControlSlot> slots = [];
    public int rowIndex { get; private set; }
    /// <summary>The place in the middle, between two while the row moves.</summary>
    public float currentIndex { get; private set; } = Middle;
    float lastIndex = Middle;
    BattleControl battleControl = null!;
    Tween? _move;

    static int Nearest(float index) => Math.Clamp((int)MathF.Round(index, MidpointRounding.ToEven), 0, cItemInGameHotKeySlot.Columns - 1);
    public BattleControlSlot CurrentSlot => slots[Nearest(currentIndex)];
    public bool HaveEmptySlot => slots.Exists(slot => slot.IsEmpty);
    public bool ContainItem(string? id) => slots.Exists(slot => slot.Is(id));

    public void Setup(int rowIndex, BattleControl battleControl)
    {
        (this.rowIndex, this.battleControl) = (rowIndex, battleControl);
        lastIndex = currentIndex = Middle;
        content.alpha = rowIndex == 0 ? 1 : 0;
        WidgetList.Grow(slots, cItemInGameHotKeySlot.Columns);
        foreach (var (i, slot) in slots.Index()) slot.Setup(rowIndex, i, currentIndex, ChangeSlot, OnDragRow, battleControl, this);
    }

    void Arrange(float index)
    {
        currentIndex = index;
        foreach (var slot in slots) slot.UpdateLayout(index);
    }

    public void ResetAllSlots() { foreach (var slot in slots) slot.RemoveItem(); }
    public void OnSelected() => CurrentSlot.SetAsSelected();
    public void UpdateSlot(int slotIndex, cItem item) => slots[slotIndex].AssignItem(item);

    public int AddItem(cItem item)
    {
        var slot = slots.Find(slot => slot.Is(item.blueprint._id)) ?? slots.Find(slot => slot.IsEmpty);
        slot?.AssignItem(item);
        return slot?.slotIndex ?? -1;
    }

    public void ChangeSlot(int toSlotIndex)
    {
        if (!battleControl.hideEmptySlot || !slots[toSlotIndex].IsEmpty) AnimateTo(toSlotIndex, 0.3f);
    }

    /// <summary>A finger that rests keeps the row where it is, between two items if need be: it settles when the finger has gone.</summary>
    public void OnDragRow(GenericTouch touch)
    {
        var at = currentIndex - DragSpeed * touch.deltaPosition.X / Device.Current.size.X;
        if (!touch.isOver)
        {
            _move?.Kill();
            Arrange(at);
            return;
        }
        AnimateTo(battleControl.hideEmptySlot && slots[Nearest(at)].IsEmpty ? lastIndex : Nearest(at), 0.1f);
    }

    public void AnimateTo(float index, float animTime)
    {
        _move?.Kill();
        _move = Tween.Run(owner, currentIndex, index, animTime, Arrange);
        lastIndex = Nearest(index);
        var next = slots[Nearest(index)];
        foreach (var slot in slots) if (slot != next) slot.SetAsUnselected();
        next.SetAsSelected();
    }
}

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
        var place = slotIndex - currentIndex + 3;
        var low = Math.Clamp((int)MathF.Floor(place), 0, 6);
        var high = place < 0 ? 0 : Math.Min(6, low + 1);
        float Mix(float[] table) => table[low] + (place - low) * (table[high] - table[low]);
        rect.anchoredPosition = new(Mix(xs), Mix(ys));
        owner.scale = new(Mix(scales), Mix(scales), 1);
        canvasGroup.alpha = Mix(alphas);
    }

    /// <summary>What comes into the empty slot that is held goes into the hand.</summary>
    public void AssignItem(cItem item)
    {
        var isInMiddle = battleControl.currentRowIndex == rowIndex && battleControlRow.currentIndex == slotIndex;
        var comesIntoHand = IsEmpty && isSelected && isInMiddle;
        this.item = item;
        if (comesIntoHand) SetAsSelected();
        UpdateImage();
        UpdateText();
    }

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
        Hand.Choose(item);
        if (item?.blueprint is { } blueprint) BattleUI.Instance.OnPickUpItem(blueprint);
        else BattleUI.Instance.OnPutDownItem();
        battleControl.useItemButton.SetActive(item?.blueprint.CanUse == true);
    }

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
        itemImage.color = SKColors.White.WithAlpha(item is { amount: <= 0 } ? (byte)100 : (byte)255);
    }

    // ---- one finger: hold to charge, tap to use, drag to choose

    public override void OnTouching(GenericTouch touch)
    {
        if (!_hold.Accepts(touch)) return;
        if (_hold.isCharging || isSelected && touch is { isLongPress: true, isDragged: false, cancelled: false }) Hold(touch);
        else if (touch.isDragged) Drag(touch);
        else if (touch is { isTouchEnded: true, isLongPress: false }) Tap();
        if (touch.isOver) _hold.End();
    }

    protected override void Disabled() => _hold.End();

    void Hold(GenericTouch touch)
    {
        passTouchToParent = false;
        _hold.Charge();
        if (touch.isTouchEnded) Use();
    }

    void Tap()
    {
        if (!isSelected) changeSlot(slotIndex);
        else if (item is { amount: > 0 }) Use();
    }

    void Use()
    {
        if (_hold.Use()) battleControl.ReleaseItemMainAction();
    }

    void Drag(GenericTouch touch)
    {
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
            cdAnim?.Kill();
            cdAnim = null;
            cdImage.fill = 1 - picker.coolDown / picker.maxCoolDown;
            cdImage.color = cdImage.color.WithAlpha(HalfSeen);
        }
        else if (cdImage.fill != 0 && cdAnim is null)
        {
            cdImage.fill = 1;
            cdAnim = cdImage.FadeTo(0, 1, Ease.OutQuad, Recovered);
        }
    }

    void Recovered()
    {
        cdAnim = null;
        cdImage.fill = 0;
        cdImage.color = cdImage.color.WithAlpha(HalfSeen);
    }
}
