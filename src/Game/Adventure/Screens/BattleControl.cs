using System.Numerics;

namespace Streetlore;

/// <summary>The items at hand: rows of five, of which the middle one is held.</summary>
public sealed class BattleControl : Behaviour
{
    const float RowHeight = 106;

    public List<BattleControlRow> rows = [];
    public Image powerBar = null!;
    public SceneObject powerBarBg = null!, powerBarTextBg = null!;
    public Text powerBarText = null!, indexText = null!;
    public SceneObject upButton = null!, downButton = null!, useItemButton = null!;
    public CanvasRect controlContent = null!;
    public SceneObject? tutorialFinger;

    Tween? shakeTweener;
    Vector2? _rest;
    bool hideEmptySlot;
    public int currentRowIndex { get; private set; }
    public bool HidesEmpty => hideEmptySlot;

    // ---- rows and slots

    public void Setup()
    {
        var count = cItemInGameHotKeySlot.HasInstance ? cItemInGameHotKeySlot.Instance.controlRowCount : AppConfig.hotBarCount;
        BattleUI.Instance.controlIndexGroup.SetActive(count != 1);
        WidgetList.Grow(rows, count);
        for (var i = 0; i < count; i++) rows[i].Setup(i, this);
        for (var i = count; i < rows.Count; i++) rows[i].owner.SetActive(false);
        _rowCount = count;
        UpdateIndex(0);
        ResetPowerLevelDisplay();
    }

    int _rowCount = 1;

    public void FinishSetupItem() => UpdateSlots();

    public void UpdateIndex(int currentRowIndex)
    {
        this.currentRowIndex = currentRowIndex;
        indexText.text = $"{currentRowIndex + 1}/{_rowCount}";
        upButton.SetActive(currentRowIndex > 0);
        downButton.SetActive(currentRowIndex < _rowCount - 1);
        foreach (var row in rows) (row.owner.Take<UiObject>()).DoFade(row.rowIndex == currentRowIndex ? 1 : 0, 0.2f);
    }

    void GoToRow(int row)
    {
        if (row < 0 || row >= _rowCount || hideEmptySlot && rows[row].CurrentSlot.IsEmpty) return;
        UpdateIndex(row);
        var (from, to) = (controlContent.anchoredPosition.Y, RowHeight * row);
        Tween.Run(owner, from, to, 0.3f, y => controlContent.anchoredPosition = new(controlContent.anchoredPosition.X, y));
        rows[row].OnSelected();
    }

    public void OnPressUp() => GoToRow(currentRowIndex - 1);
    public void OnPressDown() => GoToRow(currentRowIndex + 1);
    public BattleControlSlot GetCurrentSlot() => rows[currentRowIndex].CurrentSlot;

    // ---- what lies in them

    static cItemInventory Items => cItemInventory.Mine!;

    public void UpdateSlots()
    {
        for (var i = 0; i < _rowCount; i++) rows[i].ResetAllSlots();
        hideEmptySlot = false;
        if (cItemInGameHotKeySlot.HasInstance && cItemInGameHotKeySlot.Instance is { isUseSpecificItem: true } settings)
        {
            hideEmptySlot = settings.hideEmptySlot;
            SetSpecificItems(settings.specificItems);
        }
        else
            foreach (var place in ViewModel.Instance.hotbar ?? [])
                if (place.row < _rowCount && place.column is >= 0 and < cItemInGameHotKeySlot.Columns && Common.GetItemById(place.itemID)?.name is { } name && Items.itemDict.TryGetValue(name, out var item)) rows[place.row].UpdateSlot(place.column, item);
        GetCurrentSlot().SetAsSelected();
    }

    public void SetSpecificItems(List<string?> specificItems)
    {
        for (var i = 0; i < Math.Min(specificItems.Count, _rowCount * cItemInGameHotKeySlot.Columns); i++)
        {
            if (specificItems[i].IsEmpty() || DataCollection.GetItemBlueprint(specificItems[i]) is not { name: { } name } blueprint) continue;
            var item = cItem.Of(name, blueprint, ViewModel.Instance.GetPlayerItemCount(blueprint._id));
            if (blueprint.properties.isinfinity) item.amount = Math.Max(1, item.amount);        // what is lent is there
            rows[i / cItemInGameHotKeySlot.Columns].UpdateSlot(i % cItemInGameHotKeySlot.Columns, item);
        }
    }

    public void UpdateSlot(cItem item, bool addToEmptySlot)
    {
        foreach (var row in rows.Take(_rowCount)) foreach (var slot in row.slots) if (slot.item?.itemName == item.itemName) slot.AssignItem(item);
        if (!addToEmptySlot || cItemInGameHotKeySlot.HasInstance && cItemInGameHotKeySlot.Instance.isUseSpecificItem) return;
        if (GetCurrentSlot() is { IsEmpty: true } current) current.AssignItem(item);
        var id = item.blueprint._id;
        if (rows.Take(_rowCount).Any(row => row.ContainItem(id))) return;
        if (rows.Take(_rowCount).FirstOrDefault(row => row.HaveEmptySlot) is { } free && free.AddItem(item) is >= 0 and var column) ViewModel.Instance.SetHotbar(column, free.rowIndex, id, false);
    }

    public void OnGetItem(cItem item) { if (item.blueprint.type is not (Item.Type.Memory or Item.Type.Event or Item.Type.rhqej4201)) UpdateSlot(item, true); }
    public void OnUsedItem(cItem item) => UpdateSlot(item, false);
    public void SlotFull(cItem item) => UpdateSlot(item, false);
    public void PickUpItem(cPickingItem pickingItem) { }

    // ---- charge

    public void ResetPowerLevelDisplay()
    {
        powerBar.owner.SetActive(false);
        powerBarTextBg.SetActive(false);
        powerBarText.text = "0";
    }

    public void UpdatePowerLevelValue(float value)
    {
        powerBar.owner.SetActive(true);
        powerBarTextBg.SetActive(true);
        value = Math.Clamp(value, 0, 1);
        powerBar.fill = value < 0.5f ? (1 - MathF.Sqrt(1 - 4 * value * value)) / 2 : (MathF.Sqrt(1 - MathF.Pow(-2 * value + 2, 2)) + 1) / 2;
    }

    public void UpdatePowerLevelDisplay(int level)
    {
        powerBarText.text = $"{level}";
        powerBar.owner.PunchScale(new(0.3f, 0.3f, 0), 0.3f, 1, 0);
    }

    // ---- the rest

    public void Shake()
    {
        var frame = controlContent.owner.parent!;
        _rest ??= frame.rect!.anchoredPosition;
        shakeTweener?.Kill();
        frame.rect!.anchoredPosition = _rest.Value;
        shakeTweener = frame.PunchPosition(new(0, 3.5f, 0), 0.4f);
    }

    public void ReleaseItemMainAction() => tutorialFinger?.SetActive(false);
    public void ShowTutorialFinger() => tutorialFinger?.SetActive(true);
    public void OnPressUseItemButton() => AdventureAction.TakeItemSubAction();

    public void Hidden()
    {
        owner.Take<UiObject>().Hide(0.3f);
        Common.Delay(300, () => { if (this.IsAlive()) owner.SetActive(false); });
    }

    public void Display()
    {
        owner.SetActive(true);
        owner.Take<UiObject>().Show(0.3f);
    }
}

/// <summary>Five items on an arc, of which the nearest to the middle is large.</summary>
public sealed class BattleControlRow : Behaviour
{
    const float DragSpeed = 1.7f * 2;

    public List<BattleControlSlot> slots = [];
    public int rowIndex { get; private set; }
    BattleControl battleControl = null!;
    float lastIndex = 2, currentIndex = 2;
    Tween? _move;

    static int Nearest(float index) => Math.Clamp((int)MathF.Round(index, MidpointRounding.ToEven), 0, cItemInGameHotKeySlot.Columns - 1);
    public BattleControlSlot CurrentSlot => slots[Nearest(currentIndex)];
    public bool HaveEmptySlot => slots.Exists(slot => slot.IsEmpty);
    public bool ContainItem(string? id) => slots.Exists(slot => slot.Is(id));

    public void Setup(int rowIndex, BattleControl battleControl)
    {
        (this.rowIndex, this.battleControl) = (rowIndex, battleControl);
        owner.SetActive(true);
        WidgetList.Grow(slots, cItemInGameHotKeySlot.Columns);
        foreach (var (i, slot) in slots.Index()) slot.Setup(i, battleControl, this);
        Arrange(currentIndex);
    }

    void Arrange(float index)
    {
        currentIndex = index;
        foreach (var slot in slots) slot.UpdateLayout(index);
        CurrentSlot.owner.SetParent(CurrentSlot.owner.parent);          // the large one lies on top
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

    public void ChangeSlot(int toSlotIndex) { if (!battleControl.HidesEmpty || !slots[toSlotIndex].IsEmpty) AnimateTo(toSlotIndex, 0.3f); }

    public void OnDragRow(GenericTouch touch)
    {
        var at = currentIndex - DragSpeed * touch.deltaPosition.X / Device.Current.size.X;
        if (!touch.isTouchEnded)
        {
            _move?.Kill();
            Arrange(at);
            return;
        }
        var nearest = Nearest(at);
        if (battleControl.HidesEmpty && slots[nearest].IsEmpty) nearest = (int)lastIndex;
        else lastIndex = nearest;
        AnimateTo(nearest, 0.1f);
    }

    public void AnimateTo(float index, float animTime)
    {
        _move?.Kill();
        _move = Tween.Run(owner, currentIndex, index, animTime, Arrange);
        foreach (var slot in slots) if (slot.slotIndex != Nearest(index)) slot.SetAsUnselected();
        slots[Nearest(index)].SetAsSelected();
    }
}

public sealed class BattleControlSlot : Behaviour
{
    static readonly float[] scales = [0, 0.52f, 0.52f, 1, 0.52f, 0.52f, 0], xs = [-170, -130.6f, -82.4f, 0, 82.4f, 130.6f, 170], ys = [-45, -27.6f, -7.6f, 0, -7.6f, -27.6f, -45], alphas = [0, 0.8f, 0.8f, 1, 0.8f, 0.8f, 0];

    public Text amountText = null!;
    public SceneObject amountTextBg = null!, slot = null!;
    public Image itemImage = null!, cdImage = null!;
    public CanvasGroup canvasGroup = null!;

    BattleControl battleControl = null!;
    BattleControlRow battleControlRow = null!;
    GenericTouch? genericTouch;
    CustomRawImage? _picture;

    public int slotIndex { get; private set; }
    public cItem? item { get; private set; }
    public bool isSelected { get; private set; }
    public bool IsEmpty => item is null;
    public bool Is(string? id) => item?.blueprint._id == id && id is not null;

    public void Setup(int slotIndex, BattleControl battleControl, BattleControlRow battleControlRow)
    {
        (this.slotIndex, this.battleControl, this.battleControlRow, isSelected, genericTouch) = (slotIndex, battleControl, battleControlRow, false, null);
        owner.Take<ClickReactUIObject>().OnTouching = OnTouching;
        RemoveItem();
    }

    public void UpdateLayout(float currentIndex)
    {
        var place = slotIndex - currentIndex + 3;
        var low = Math.Clamp((int)MathF.Floor(place), 0, 6);
        var high = place < 0 ? 0 : Math.Min(6, low + 1);
        var t = Math.Clamp(place - low, 0, 1);
        float Mix(float[] table) => table[low] + t * (table[high] - table[low]);
        rect.anchoredPosition = new(Mix(xs), Mix(ys));
        var size = Mix(scales);
        owner.scale = new(MathF.Max(0.001f, size), MathF.Max(0.001f, size), 1);
        canvasGroup.alpha = Mix(alphas);
    }

    public void AssignItem(cItem item)
    {
        var wasEmpty = IsEmpty;
        this.item = item;
        if (wasEmpty && isSelected && battleControl.GetCurrentSlot() == this) SetAsSelected();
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
        if (item is not null) Hand.Take(item, "PickItemFlag");
        else Pool.AddEntity("PickItemFlag").AddComponent<flagPutDownItem>();
        if (item?.blueprint is { } blueprint) BattleUI.Instance.OnPickUpItem(blueprint);
        else BattleUI.Instance.OnPutDownItem();
        battleControl.useItemButton.SetActive(item?.blueprint.CanUse == true);
    }

    public void SetAsUnselected()
    {
        if (isSelected) BattleUI.Instance.OnPutDownItem();
        isSelected = false;
        UpdateText();
    }

    public void UpdateImage()
    {
        itemImage.owner.SetActive(item is not null);
        slot.Wear(item?.blueprint.cardRarity.ToString() ?? "empty");
        if (item is not null) (_picture ??= itemImage.owner.Take<CustomRawImage>()).SetItemImage(item.blueprint);
    }

    public void UpdateText()
    {
        amountTextBg.SetActive(isSelected && item is { blueprint.properties.isinfinity: false });
        amountText.text = $"{item?.amount}";
        itemImage.color = itemImage.color.WithAlpha(item is { amount: <= 0 } ? (byte)100 : (byte)255);
    }

    // ---- one finger: hold to charge, tap to use, drag to choose

    public void OnTouching(GenericTouch touch)
    {
        if (genericTouch is not null && genericTouch != touch) return;
        genericTouch = touch.isTouchEnded || touch.cancelled ? null : touch;
        var charges = touch.customData.ContainsKey("isStoringPower");
        if (charges || isSelected && touch is { isLongPress: true, isDragged: false })
        {
            if (!charges)
            {
                touch.customData["isStoringPower"] = true;
                AdventureAction.StartStorePowerToUseItemMainAction();
            }
            if (!touch.isTouchEnded) return;
            touch.customData.Remove("isStoringPower");
            Fire();
            return;
        }
        if (touch.isDragged)
        {
            if (!touch.customData.TryGetValue("isHorzionDrag", out var judged))
            {
                var way = touch.position - touch.startPosition;
                touch.customData["isHorzionDrag"] = judged = MathF.Abs(way.X) > MathF.Abs(way.Y);
            }
            if ((bool)judged) battleControlRow.OnDragRow(touch);
            else if (touch.isTouchEnded)
            {
                if (touch.position.Y > touch.startPosition.Y) battleControl.OnPressDown();
                else battleControl.OnPressUp();
            }
        }
        else if (touch is { isTouchEnded: true, isLongPress: false })
        {
            if (!isSelected) battleControlRow.ChangeSlot(slotIndex);
            else if (item is { amount: > 0 }) Fire();
        }
    }

    void Fire()
    {
        AdventureAction.ReleaseItemMainAction();
        battleControl.ReleaseItemMainAction();
    }

    // ---- the hand recovers

    Tween? cdAnim;

    protected override void Frame()
    {
        if (!cItemPicker.HasInstance) return;
        var picker = cItemPicker.Instance;
        if (picker.coolDown > 0 && itemImage.owner.active)
        {
            cdAnim?.Kill();
            cdAnim = null;
            (cdImage.fill, cdImage.color) = (1 - picker.coolDown / picker.maxCoolDown, cdImage.color.WithAlpha(128));
        }
        else if (cdImage.fill != 0 && cdAnim is null)
        {
            cdImage.fill = 1;
            cdAnim = cdImage.FadeTo(0, 0.4f, Ease.OutQuad, () => (cdAnim, cdImage.fill) = (null, 0));
        }
    }
}
