using System.Numerics;

namespace Streetlore;

/// <summary>A screen on which the player arranges what lies at hand and uses what is in the bag.</summary>
public interface IInventory
{
    void OnClickedItemSlot(ItemSlot itemSlot);
    void OnUseItem(ItemSlot itemSlot);
    void OnPressRemoveShortCut(int index);
}

/// <summary>First what, then where: the rules for choosing items, putting them into the hotbar and using them.</summary>
public abstract class InventoryScreen<T> : ItemTypeScreen<T>, IInventory where T : InventoryScreen<T>
{
    public List<InventoryShortCut> shortCuts = [];

    ItemSlot? selectedSlot;
    bool canUseItem = true, _holdsPlay;

    protected int currentShortCutIndex = -1;
    public bool isFromBattle { get; private set; }

    static bool StaysInTheBag(mItemBlueprint item) => item.type is Item.Type.Memory or Item.Type.Event or Item.Type.rhqej4201;
    string Place => isFromBattle ? "battle" : "home";

    public virtual void Show(bool isFromBattle)
    {
        this.isFromBattle = isFromBattle;
        HoldPlay(isFromBattle);
        base.Show(0);
        ShowTypes(DataCollection.GetAllItemTypes());
        ShowShortCuts();
        selectedSlot = null;
        SetAllShortCutsStatus(ItemSlot.Status.Normal);
        Common.CheckAndShowTips(TipsType.inventory);
        AnalyticsService.Inventory(Place);
    }

    void ShowShortCuts()
    {
        var rows = AppConfig.hotBarCount;
        WidgetList.Grow(shortCuts, rows);
        for (var i = 0; i < rows; i++) shortCuts[i].Show(i, isFromBattle, OnClickedItemSlot);
    }

    public void Show(bool isFromBattle, Item.Type toCategroy)
    {
        Show(isFromBattle);
        Common.Delay(100, () => { if (this.IsAlive()) ToCategroy(toCategroy); });
    }

    public void ToCategroy(Item.Type categroy)
    {
        if (typeButtons.Find(button => button.itemType?.name == categroy) is { } button) OnPressItemTypeButton(button);
    }

    public override void UpdateItemSlots(mItemType itemType)
    {
        if (selectedSlot?.type == ItemSlot.Type.Inventory) Clear();         // its place will hold something else
        var candidates = isFromBattle && cItemInventory.Mine is { } bag
            ? bag.itemDict.Values.Where(item => !StaysInTheBag(item.blueprint))
                .Select(item => new mItem { itemName = item.itemName, count = item.amount })
            : ViewModel.Instance.inventory.Where(own => own.data is not null)
                .Select(own => new mItem { itemName = own.data!.name, count = own.count });
        updateListItem([.. candidates.Where(item => Belongs(item.data, itemType))]);
    }

    public abstract void updateListItem(List<mItem> items);

    // ---- choosing

    public void SetAllShortCutsStatus(ItemSlot.Status status) { foreach (var row in shortCuts) row.SetStatus(status); }

    /// <summary>A slot that is about to show another item is no longer what the player chose.</summary>
    protected void Reuse(ItemSlot slot) { if (slot == selectedSlot) Clear(); }

    void Clear()
    {
        selectedSlot?.SetStatus(ItemSlot.Status.Normal);
        selectedSlot = null;
        SetAllShortCutsStatus(ItemSlot.Status.Normal);
    }

    public void OnClickedItemSlot(ItemSlot itemSlot)
    {
        if (itemSlot.type == ItemSlot.Type.InventoryShortCut) OnClickedShortCutItemSlot(itemSlot);
        else if (itemSlot.type == ItemSlot.Type.Inventory) OnClickedInventoryItemSlot(itemSlot);
    }

    public void OnClickedInventoryItemSlot(ItemSlot itemSlot)
    {
        if (itemSlot.item is not { } item || StaysInTheBag(item)) return;
        if (selectedSlot is not null)
        {
            Clear();
            return;
        }
        selectedSlot = itemSlot;
        SetAllShortCutsStatus(ItemSlot.Status.Highlighted);
        itemSlot.SetStatus(ItemSlot.Status.Selected);
        if (isFromBattle) itemSlot.useItemButton?.owner.SetActive(false);       // there one eats with what is in the hand
    }

    public void OnClickedShortCutItemSlot(ItemSlot itemSlot)
    {
        if (selectedSlot is not { } chosen) OnClickedInventoryItemSlot(itemSlot);
        else
        {
            Clear();
            if (chosen != itemSlot) SwitchItemSlot(itemSlot, chosen);
        }
    }

    public void SwitchItemSlot(ItemSlot first, ItemSlot second)
    {
        var (changes, former) = (new List<mHotbar>(), first.item);
        if (second.item is { } item && first.type == ItemSlot.Type.InventoryShortCut) changes.Add(Put(item, first));
        if (former is not null && second.type == ItemSlot.Type.InventoryShortCut) changes.Add(Put(former, second));
        AnalyticsService.SetShortcut(Place);
        ViewModel.Instance.UpdateHotBar(changes, () => { });
    }

    mHotbar Put(mItemBlueprint? item, ItemSlot slot) => slot.SetShortCut(item, InventoryShortCut.CountOf(item, isFromBattle));

    public void OnPressRemoveShortCut(int index)
    {
        var (row, column) = Math.DivRem(index, cItemInGameHotKeySlot.Columns);
        var slot = shortCuts[row].slots[column];
        Reuse(slot);
        ViewModel.Instance.UpdateHotBar([Put(null, slot)], () => { });
    }

    // ---- using

    public void OnUseItem(ItemSlot itemSlot)
    {
        var item = itemSlot.item;
        Clear();
        if (isFromBattle)
        {
            AdventureAction.TakeItemSubAction(item);
            return;
        }
        var model = ViewModel.Instance;
        if (!canUseItem || item is null || model.GetPlayerItem(item._id) is not { count: > 0 } own
            || item.GetAttributeValue(ItemAttributeKey.heal) is not (> 0 and var heal)) return;
        canUseItem = false;
        own.SetCount(own._count - 1);
        ShowShortCuts();
        EventManager.Raise(nameof(EventKeys.OnItemAmountUpdated) + item._id, own.count);
        EventManager.Raise(EventKeys.OnHeal, heal);
        var (hp, most) = (model.GetCurrentHp(), model.GetMaxHp());
        if (Math.Min(most, hp + heal) is var after && after != hp) EventManager.Raise(EventKeys.HpUpdate, after);
        void Again()
        {
            canUseItem = true;
            if (!this.IsAlive() || selectedTypeButton is not { } tab) return;
            UpdateItemSlots(tab.itemType!);
            ShowShortCuts();
        }
        model.UseItems(own._id ?? "", 1, result => { if (result.skills is { Count: > 0 } skills) StatUpUI.Instance.Show(skills); }, Again,
            onFailure: () =>
        {
            own.SetCount(own._count + 1);                   // it was not eaten after all
            EventManager.Raise(EventKeys.HpUpdate, model.GetCurrentHp());
            Again();
        });
    }

    // ---- leaving

    public void OnPressClose() => Hide(0.3f);

    /// <summary>The bag covers the street: nobody is hurt by what they can't see.</summary>
    void HoldPlay(bool holds)
    {
        if (holds == _holdsPlay) return;                    // one pause, however often it is opened or closed
        _holdsPlay = holds;
        if (holds) VogECS_Core.CallToPauseGameLogic();
        else VogECS_Core.ResumeFromPauseGame();
    }

    /// <summary>What was put at hand here lies at hand in the adventure, which goes on.</summary>
    protected void BackToPlay()
    {
        if (isFromBattle && BattleUI.HasInstance && cItemInventory.Mine is not null) BattleUI.Instance.battleControl.UpdateSlots();
        HoldPlay(false);
    }

    public override void Hide(float sec)
    {
        BackToPlay();
        base.Hide(sec);
    }
}

/// <summary>What the player has, and what of it lies at hand.</summary>
public sealed class InventoryUI : InventoryScreen<InventoryUI>
{
    const float Slide = 0.3f, DragToClose = 30;

    public UiObject panelUiObject = null!, bg = null!;
    public List<ListDot> dots = [];
    public List<ClickReactUIObject> clickReactUIObjects = [];
    public QimListView listView = null!;
    public SceneObject nothingHere = null!, dotRow = null!;
    public ScrollView shortCutView = null!;
    public Text playerName = null!, pageText = null!;

    List<mItem> items = [];

    protected override void Created()
    {
        base.Created();
        foreach (var handle in clickReactUIObjects) handle.OnDrag += OnDragMenu;
    }

    float Below => -panelUiObject.rect.height;

    public override void Show(bool isFromBattle)
    {
        base.Show(isFromBattle);
        bg.DoFade(1, Slide, 0);
        panelUiObject.DoMove(Vector2.Zero, Slide, new Vector2(0, Below), Ease.InOutCubic);
        playerName.text = ViewModel.Instance.player?.name ?? "";
        WidgetList.Show(dots, shortCuts, (dot, _) => dot.SetIsCurrent(false));
        UpdateShortCutDot(currentShortCutIndex);
    }

    public override void updateListItem(List<mItem> items)
    {
        this.items = items;
        nothingHere.SetActive(items.Count == 0);
        listView.Show(items.Count, nameof(InventoryListItem), 60, 60, InitItem, true, true);
    }

    public void InitItem(int index, SceneObject row)
    {
        var cell = row.Get<InventoryListItem>()!;
        Reuse(cell.itemSlot);
        cell.Show(items[index], OnClickedItemSlot);
        cell.itemSlot.SetStatus(ItemSlot.Status.Normal);
        cell.itemSlot.setDim(items[index].count == 0);      // all of them stand in the player's home
    }

    // ---- pages of the hotbar

    /// <summary>In a wide window all of them lie beside each other.</summary>
    protected override void Frame()
    {
        base.Frame();
        var arePages = shortCutView.hidden > 0;
        dotRow.SetActive(arePages);
        pageText.owner.SetActive(arePages);
    }

    public void OnShortCutScroll(float position)
        => UpdateShortCutDot((int)MathF.Round(position * (dots.Count - 1), MidpointRounding.ToEven));

    public void UpdateShortCutDot(int index)
    {
        if (currentShortCutIndex != -1) dots[currentShortCutIndex].SetIsCurrent(false);
        currentShortCutIndex = Math.Clamp(index, 0, dots.Count - 1);
        dots[currentShortCutIndex].SetIsCurrent(true);
        pageText.text = $"{currentShortCutIndex + 1} / {dots.Count}";
    }

    // ---- leaving

    public override void Hide(float sec)
    {
        BackToPlay();
        bg.DoFade(0, Slide);
        panelUiObject.DoMove(new Vector2(0, Below), Slide, null, Ease.InOutCubic, () => HideAndForceDestroy(0, false));
    }

    public void OnDragMenu(GenericTouch touch)
    {
        if (touch.cancelled || touch.startPosition.Y - touch.position.Y <= DragToClose) return;
        touch.Cancel();
        Hide(Slide);
    }
}

/// <summary>The bag as rows of five, on a page that neither slides nor pages its hotbar.</summary>
public sealed class NewInventoryUI : InventoryScreen<NewInventoryUI>
{
    public InventoryRow listItem = null!;
    public ScrollView scrollRect = null!;
    public CustomListView customListView = null!;

    public override void updateListItem(List<mItem> items) => customListView.Init(scrollRect, items.Split(InventoryRow.Columns), listItem);
}
