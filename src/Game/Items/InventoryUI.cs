using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>A kind of item as a tab.</summary>
public sealed class InventoryItemTypeButton : Behaviour
{
    public Image icon = null!;
    public Text text = null!;
    public mItemType? itemType { get; private set; }
    public string homeType { get; private set; } = "";
    public Action<InventoryItemTypeButton>? onPress;

    public void Show(mItemType itemType, Action<InventoryItemTypeButton> onPress)
    {
        (this.itemType, this.onPress) = (itemType, onPress);
        Show(itemType.displayName.GetValue(), itemType.name.GetIcon());
    }

    public void ShowHomeType(string homeType, Action<InventoryItemTypeButton> onPress)
    {
        (this.homeType, this.onPress) = (homeType, onPress);
        Show(("home_type_" + homeType).ContentTr(), null);
    }

    void Show(string name, Picture? picture)
    {
        owner.SetActive(true);
        text.text = name;
        icon.picture = picture;
        icon.owner.SetActive(picture is not null);
        Unselect();
    }

    public void Select() => owner.Wear("type-tab-current");
    public void Unselect() => owner.Wear("type-tab");
    public void OnPress() => onPress?.Invoke(this);
}

/// <summary>What the player has, and what of it lies at hand.</summary>
public sealed class InventoryUI : BaseUI<InventoryUI>
{
    const float Slide = 0.3f, DragToClose = 30;

    public List<InventoryItemTypeButton> typeButtons = [];
    public UiObject panelUiObject = null!, bg = null!;
    public List<InventoryShortCut> shortCuts = [];
    public List<Image> dots = [];
    public ClickReactUIObject clickReactUIObject = null!;
    public QimListView listView = null!;
    public SceneObject nothingHere = null!;
    public Text? playerName;

    InventoryItemTypeButton? selectedTypeButton;
    ItemSlot? selectedSlot;
    bool canUseItem = true;
    List<string> allCategoryIncludeType = [], ignoreCategoryType = [];
    List<mItem> items = [];
    int currentShortCutIndex = -1;

    public bool isFromBattle { get; private set; }

    protected override void Created()
    {
        base.Created();
        clickReactUIObject.OnDrag += OnDragMenu;
    }

    float Below => -panelUiObject.rect.height;

    public void Show(bool isFromBattle)
    {
        static List<string> Names(AppConfig.Key key) => [.. (AppConfig.Get<string?>(key) ?? "").Split(',')];
        (allCategoryIncludeType, ignoreCategoryType) = (Names(AppConfig.Key.INVENTORY_ALL_CATEGORY_INCLUDE_TYPES), Names(AppConfig.Key.INVENTORY_IGNORE_CATEGORY_TYPES));
        base.Show(0);
        this.isFromBattle = isFromBattle;
        bg.DoFade(1, Slide, 0);
        if (playerName is not null) playerName.text = ViewModel.Instance.player?.name ?? "";
        panelUiObject.DoMove(Vector2.Zero, Slide, new Vector2(0, Below), Ease.InOutCubic);
        var all = new mItemType { name = Item.Type.All, displayName = mLocaleText.From("全部", "All") };
        List<mItemType> types = [all, .. DataCollection.GetAllItemTypes().Where(type => !ignoreCategoryType.Contains(type.name.ToString()))];
        WidgetList.Show(typeButtons, types, (button, type) => button.Show(type, OnPressItemTypeButton));
        selectedTypeButton ??= typeButtons[0];
        selectedTypeButton.Select();
        UpdateItemSlots(selectedTypeButton.itemType!);
        var rows = AppConfig.hotBarCount;
        WidgetList.Grow(shortCuts, rows);
        for (var i = 0; i < rows; i++) shortCuts[i].Show(i, isFromBattle, OnClickedItemSlot);
        WidgetList.Show(dots, shortCuts, (_, _) => { });
        UpdateShortCutDot(Math.Max(0, currentShortCutIndex));
        selectedSlot = null;
        SetAllShortCutsStatus(ItemSlot.Status.Normal);
        Common.CheckAndShowTips(TipsType.inventory);
        AnalyticsService.Inventory(Place);
    }

    string Place => isFromBattle ? "battle" : "home";

    public void Show(bool isFromBattle, Item.Type toCategroy)
    {
        Show(isFromBattle);
        Common.Delay(100, () => { if (this.IsAlive()) ToCategroy(toCategroy); });
    }

    public void ToCategroy(Item.Type categroy) { if (typeButtons.Find(button => button.itemType?.name == categroy) is { } button) OnPressItemTypeButton(button); }

    public void OnPressItemTypeButton(InventoryItemTypeButton button)
    {
        if (button == selectedTypeButton) return;
        selectedTypeButton?.Unselect();
        selectedTypeButton = button;
        button.Select();
        UpdateItemSlots(button.itemType!);
    }

    public void UpdateItemSlots(mItemType itemType)
    {
        var candidates = isFromBattle && cItemInventory.Mine is { } bag
            ? bag.itemDict.Values.Where(item => item.blueprint.type is not (Item.Type.Memory or Item.Type.Event or Item.Type.rhqej4201)).Select(item => new mItem { itemName = item.itemName, count = item.amount })
            : ViewModel.Instance.inventory.Where(own => own.data is not null && own.count > 0).Select(own => new mItem { itemName = own.data!.name, count = own.count });
        updateListItem([.. candidates.Where(item => item.data is { } data && (itemType.name == Item.Type.All ? allCategoryIncludeType.Contains(data.type.ToString()) : data.type == itemType.name))]);
    }

    public void updateListItem(List<mItem> items)
    {
        this.items = items;
        nothingHere.SetActive(items.Count == 0);
        listView.Show(items.Count, "InventoryListItem", 60, 60, InitItem, true, true);
    }

    public void InitItem(int index, SceneObject row)
    {
        var cell = row.Get<InventoryListItem>()!;
        cell.Show(items[index], OnClickedItemSlot);
        cell.slot.SetStatus(ItemSlot.Status.Normal);
    }

    // ---- choosing: first what, then where

    public void SetAllShortCutsStatus(ItemSlot.Status status) { foreach (var row in shortCuts) row.SetStatus(status); }

    void Clear()
    {
        selectedSlot?.SetStatus(ItemSlot.Status.Normal);
        selectedSlot = null;
        SetAllShortCutsStatus(ItemSlot.Status.Normal);
    }

    public void OnClickedItemSlot(ItemSlot itemSlot)
    {
        if (itemSlot == selectedSlot) Clear();
        else if (selectedSlot is not { } first)
        {
            if (itemSlot.item is null or { type: Item.Type.Memory or Item.Type.Event or Item.Type.rhqej4201 }) return;
            selectedSlot = itemSlot;
            SetAllShortCutsStatus(ItemSlot.Status.Highlighted);
            itemSlot.SetStatus(ItemSlot.Status.Selected);
        }
        else
        {
            Clear();
            if (itemSlot.type == ItemSlot.Type.InventoryShortCut) SwitchItemSlot(itemSlot, first);
            else if (first.type == ItemSlot.Type.Inventory) OnClickedItemSlot(itemSlot);
        }
    }

    public void SwitchItemSlot(ItemSlot first, ItemSlot second)
    {
        var (changes, former) = (new List<mHotbar>(), first.item);
        if (second.item is { } item && first.type == ItemSlot.Type.InventoryShortCut) changes.Add(first.SetShortCut(item));
        if (former is not null && second.type == ItemSlot.Type.InventoryShortCut) changes.Add(second.SetShortCut(former));
        AnalyticsService.SetShortcut(Place);
        ViewModel.Instance.UpdateHotBar(changes, () => { });
    }

    public void OnPressRemoveShortCut(ItemSlot slot) => ViewModel.Instance.UpdateHotBar([slot.SetShortCut(null)], () => { });

    // ---- pages of the hotbar

    public void OnShortCutScroll(float position) => UpdateShortCutDot((int)MathF.Round(position * (shortCuts.Count - 1), MidpointRounding.ToEven));

    public void UpdateShortCutDot(int index)
    {
        currentShortCutIndex = Math.Clamp(index, 0, Math.Max(0, dots.Count - 1));
        foreach (var (i, dot) in dots.Index()) dot.owner.Wear(i == currentShortCutIndex ? "dot-current" : "dot");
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
        if (!canUseItem || item is null || model.GetPlayerItem(item._id) is not { count: > 0 } own || item.GetAttributeValue(ItemAttributeKey.heal) is not (> 0 and var heal)) return;
        canUseItem = false;
        own.SetCount(own._count - 1);
        itemSlot.UpdateAmountText(own.count);
        EventManager.Raise("OnItemAmountUpdated" + item._id, own.count);
        EventManager.Raise(EventKeys.OnHeal, heal);
        var (hp, most) = (model.GetCurrentHp(), model.GetMaxHp());
        if (Math.Min(most, hp + heal) is var after && after != hp) EventManager.Raise(EventKeys.HpUpdate, after);
        model.UseItems(own._id ?? "", 1, result => { if (result.skills is { Count: > 0 } skills) StatUpUI.Instance.Show(skills); }, () =>
        {
            canUseItem = true;
            if (this.IsAlive() && selectedTypeButton is { } tab) UpdateItemSlots(tab.itemType!);
        });
    }

    // ---- leaving

    public void OnPressClose() => Hide(Slide);

    public override void Hide(float sec)
    {
        if (isFromBattle && BattleUI.HasInstance && cItemInventory.Mine is not null) BattleUI.Instance.battleControl.UpdateSlots();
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

// ---- health, wherever it is shown

public abstract class HpWidget : UiObject
{
    static int Current => InventoryUI.HasInstance && InventoryUI.Instance.isFromBattle && cPlayer.HasInstance ? cPlayer.Instance.unit.hurtAble.hp : ViewModel.Instance.GetCurrentHp();

    public override void OnEnabled()
    {
        if (EventManager.HasInstance) EventManager.Instance.Register(nameof(EventKeys.HpUpdate), OnHpUpdate);
        UpdateLayout(Current);
    }

    public override void OnDisabled() { if (EventManager.HasInstance) EventManager.Instance.Unregister(nameof(EventKeys.HpUpdate), OnHpUpdate); }
    public void OnHpUpdate(object[] args) => UpdateLayout((int)args[0]);
    public abstract void UpdateLayout(int currentHp);
}

public sealed class HpDisplay : HpWidget
{
    public Image progressImage = null!;
    public override void UpdateLayout(int currentHp) => progressImage.fill = ViewModel.Instance.GetMaxHp() is > 0 and var most ? Math.Clamp(currentHp / (float)most, 0, 1) : currentHp > 0 ? 1 : 0;
    public void OnPress() => InventoryUI.Instance.Show(false, Item.Type.Food);
}

public sealed class HpText : HpWidget
{
    public Text currentHpText = null!, maxHpText = null!;
    public override void UpdateLayout(int currentHp) => (currentHpText.text, maxHpText.text) = ($"{currentHp}", $"/{ViewModel.Instance.GetMaxHp()}");
}

public sealed class HealDisplay : UiObject
{
    public BattleProgressBarDisplay display = null!;

    protected override void Enabled()
    {
        base.Enabled();
        display.owner.scale = default;
        if (EventManager.HasInstance) EventManager.Instance.Register(nameof(EventKeys.OnHeal), OnHeal);
    }

    protected override void Disabled()
    {
        base.Disabled();
        if (EventManager.HasInstance) EventManager.Instance.Unregister(nameof(EventKeys.OnHeal), OnHeal);
    }

    public void OnHeal(object[] args) => display.Show((int)args[0]);
}
