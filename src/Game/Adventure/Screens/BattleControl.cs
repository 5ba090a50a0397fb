/*
 * Runs the hotbar: its rows, the row in use, the items in the slots and the display of the charge.
 * Setup must come first, as it builds and empties the rows; FinishSetupItem then fills them,
 * either from the items the adventure prescribes or from the player's own hotbar. Scrolling and
 * the up and down buttons meet in OnScroll, which settles the current row and lets its middle slot
 * take its item into the hand. Items that are found or used later come in through UpdateSlot,
 * which also records a newly taken place.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>The items at hand: rows of five, of which the middle one is held.</summary>
public sealed class BattleControl : Behaviour
{
    /// <summary>
    /// RowHeight turns a row number into a scroll distance and back. SecondaryShare is the part of
    /// the second bar's picture that a full charge fills.
    /// </summary>
    const float RowHeight = 106, SecondaryShare = 0.23f;

    public List<BattleControlRow> rows = [];
    public Image powerBar = null!;
    public SceneObject powerBarBg = null!, powerBarTextBg = null!;
    public Text powerBarText = null!, indexText = null!;
    public SceneObject upButton = null!, downButton = null!, useItemButton = null!;
    public Text useItemText = null!;
    public CanvasRect controlContent = null!;
    public ScrollSnap scrollSnap = null!;
    public SceneObject? tutorialFinger;
    /// <summary>The charge is also shown where the player looks.</summary>
    public bool isShowingSecondaryPowerBar;
    public Image powerBar_secondary = null!;
    public SceneObject powerBarBg_secondary = null!, powerBarTextBg_secondary = null!;
    public Text powerBarText_secondary = null!;

    int? _goesTo;                                           // the row to which a button leads
    bool _isHidden;
    public int currentRowIndex { get; private set; }
    public bool hideEmptySlot { get; private set; }

    // ---- rows and slots

    protected override void Created()
    {
        var view = scrollSnap.owner.Get<ScrollView>()!;
        view.onValueChanged += OnScroll;
        // A finger on the list overrules a button: with the goal forgotten, OnScroll follows the
        // nearest row again.
        view.onDragStart += () => _goesTo = null;
    }

    /// <summary>The finger shows what to do, and rests while a menu is open.</summary>
    protected override void Frame()
    {
        if (tutorialFinger?.Get<Animator>() is { } finger) finger.speed = PlayTime.isPaused ? 0 : 1;
    }

    public void Setup()
    {
        tutorialFinger?.SetActive(mAdventureData.CurrentAdventureData?.data?.isTutorial == true);       // who has learnt it looks at the game
        // At least one row is kept even if the setting says 0, since GetCurrentSlot indexes the
        // rows without asking.
        var count = Math.Max(1, Settings?.controlRowCount ?? AppConfig.hotBarCount);
        BattleUI.Instance.controlIndexGroup.SetActive(count != 1);
        WidgetList.Grow(rows, count);
        // Surplus rows go from the end, so those that stay keep their numbers, and their objects
        // are destroyed with them.
        for (; rows.Count > count; rows.RemoveAt(rows.Count - 1)) rows[^1].owner.Destroy();
        foreach (var (i, row) in rows.Index()) row.Setup(i, this);
        if (scrollSnap.page != 0) scrollSnap.GoTo(0, 0);
        _goesTo = null;
        UpdateIndex(0);
        ResetPowerLevelDisplay();
    }

    public void FinishSetupItem() => UpdateSlots();
    public BattleControlSlot GetCurrentSlot() => rows[currentRowIndex].CurrentSlot;

    /// <summary>
    /// Changes only the number and the arrows, not the hand. Rows count from 0 but are shown from
    /// 1: row 0 of 3 reads "1/3" and has no up button.
    /// </summary>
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
        // Scroll position 1 is the top, row 0. With 3 rows and Y = 0.7, at is 0.6: row 0 gets
        // alpha 0.4, row 1 gets 0.6, row 2 gets 0, and row 1 is nearest.
        var at = (1 - position.Y) * (rows.Count - 1);
        foreach (var row in rows) row.content.alpha = 1 - MathF.Min(1, MathF.Abs(at - row.rowIndex));
        var nearest = Math.Clamp((int)MathF.Round(at, MidpointRounding.ToEven), 0, rows.Count - 1);
        // With a goal set, every row but the goal is ignored. The goal itself passes although
        // GoToRow has already made it current, as its item is still to be selected. Without a
        // goal, further events within the same row stop here.
        if (_goesTo is { } goal && goal != nearest || nearest == currentRowIndex && _goesTo is null) return;
        _goesTo = null;
        // Where empty slots are hidden, a row with nothing in its middle does not become the
        // current one.
        if (hideEmptySlot && rows[nearest].CurrentSlot.IsEmpty) return;
        UpdateIndex(nearest);
        rows[nearest].OnSelected();
    }

    public void OnPressUp() { if (currentRowIndex > 0) GoToRow(currentRowIndex - 1); }
    public void OnPressDown() { if (currentRowIndex < rows.Count - 1) GoToRow(currentRowIndex + 1); }

    /// <summary>
    /// The number changes at once, but the item comes into the hand only when OnScroll sees the
    /// goal as the nearest row.
    /// </summary>
    void GoToRow(int row)
    {
        _goesTo = row;
        UpdateIndex(row);
        // Half the height is taken off here and added again by UpdateControlContentY. For row 2
        // and a height of 318: 212 - 159 = 53, then (53 + 159) / 106 = page 2.
        UpdateControlContentY(RowHeight * row - controlContent.height / 2);
    }

    /// <param name="toY">Where the middle of all rows comes to lie, from the upper edge of what is seen.</param>
    public void UpdateControlContentY(float toY) => scrollSnap.GoTo((int)MathF.Round((toY + controlContent.height / 2) / RowHeight));

    // ---- what lies in them

    public void UpdateSlots()
    {
        // All slots are emptied first, because both sources fill only the places they name and old
        // items would remain in the others.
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
        // Filling does not by itself put the right thing into the hand, for the current slot may
        // have stayed empty. Selecting it last brings hand, marks and use button into line with
        // what lies there now.
        GetCurrentSlot().SetAsSelected();
    }

    /// <summary>None when the player has it no longer, or when the place lies outside.</summary>
    cItem? ItemAt(mHotbar place)
    {
        if (place.row < 0 || place.row >= rows.Count || place.column is < 0 or >= cItemInGameHotKeySlot.Columns) return null;
        // The hotbar stores ids while the inventory is keyed by name, so the id is turned into a
        // name first.
        return cItemInventory.Mine!.itemDict.GetValueOrDefault(Common.GetItemById(place.itemID)?.name ?? "");
    }

    static cItemInGameHotKeySlot? Settings => cItemInGameHotKeySlot.Here;

    /// <summary>
    /// The list runs through the rows from left to right: with five columns, entry 7 lies in row 1,
    /// column 2. Entries beyond the last slot are dropped, and one without a blueprint leaves its
    /// slot empty.
    /// </summary>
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

    /// <summary>
    /// Slots that already show the item are refreshed in any case. Only with addToEmptySlot is a
    /// place sought: the current slot if it is empty, else the first row with room, and that only
    /// if the item lies nowhere yet.
    /// </summary>
    public void UpdateSlot(cItem item, bool addToEmptySlot)
    {
        foreach (var row in rows) foreach (var slot in row.slots) if (slot.item?.itemName == item.itemName) slot.AssignItem(item);
        if (!addToEmptySlot) return;
        var id = item.blueprint._id;
        // Asked before anything is assigned; afterwards the item would be found in the slot it has
        // just been given, and its place would not be kept.
        var isThere = rows.Exists(row => row.ContainItem(id));
        if (GetCurrentSlot() is { IsEmpty: true } current)
        {
            current.AssignItem(item);
            if (!isThere) Keep(current.slotIndex, current.rowIndex);            // the bag puts everything back to its place
        }
        else if (!isThere && rows.Find(row => row.HaveEmptySlot) is { } free) Keep(free.AddItem(item), free.rowIndex);

        // Records the place where the item's source will look for it: a prescribed set by running
        // number and name (row 1, column 2 is 7), the player's hotbar by column, row and id.
        void Keep(int column, int row)
        {
            if (Settings is { isUseSpecificItem: true } lent) lent.Keep(row * cItemInGameHotKeySlot.Columns + column, item.itemName);
            else ViewModel.Instance.SetHotbar(column, row, id, false);
        }
    }

    public void OnGetItem(cItem item)
    {
        // Items of these three types are not put into the hotbar when found.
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
        // With the second display switched on, its background stays while the rest of the charge
        // is hidden.
        if (!isShowingSecondaryPowerBar) powerBarBg_secondary.SetActive(false);
        powerBarText.text = powerBarText_secondary.text = "0";
    }

    static void Switch(bool on, params ReadOnlySpan<SceneObject> parts) { foreach (var part in parts) part.SetActive(on); }

    /// <summary>
    /// The value is held within 0 to 1 and then eased, so the bar does not grow evenly. A full
    /// charge fills the first bar to 1 and the second to 0.23.
    /// </summary>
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

    public void Shake() => scrollSnap.owner.PunchPosition(new(0, 3.5f, 0), 0.4f);

    /// <summary>
    /// Once an item has been used the finger goes; in this class only Setup brings it back.
    /// </summary>
    public void ReleaseItemMainAction() => tutorialFinger?.SetActive(false);
    public void OnPressUseItemButton() => AdventureAction.TakeItemSubAction();

    public void Hidden()
    {
        _isHidden = true;
        owner.GetOrAdd<UiObject>().Hide(0.3f);
        // The 300 milliseconds match the fade, so the object is switched off only when it can no
        // longer be seen. Display clears _isHidden, which makes a waiting call do nothing.
        Common.Delay(300, () => { if (_isHidden && this.IsAlive()) owner.SetActive(false); });       // it may be wanted again by then
    }

    public void Display()
    {
        _isHidden = false;
        owner.SetActive(true);
        owner.GetOrAdd<UiObject>().Show(0.3f);
    }
}
