namespace Streetlore;

/// <summary>A slot in a list of what one has.</summary>
public sealed class InventoryListItem : ListItem
{
    public ItemSlot itemSlot = null!;
    public mItem? item { get; private set; }

    public void Show(mItem item, Action<ItemSlot> onClickedItemSlot)
    {
        this.item = item;
        base.Show();
        itemSlot.ShowInventorySlot(item.data, item.count, onClickedItemSlot);
    }
}

/// <summary>Keeps the number on a slot true while the item is being used.</summary>
public sealed class InventorySlot : UiObject
{
    public ItemSlot itemSlot = null!;
    mItemBlueprint? item;
    string? _key;

    public void SetItem(mItemBlueprint? item)
    {
        this.item = item;
        Listen();
    }

    public override void OnEnabled() => Listen();
    public override void OnDisabled() => Forget();

    void Listen()
    {
        Forget();
        if (item is null || !isOn || !EventManager.HasInstance) return;
        EventManager.Instance.Register(_key = nameof(EventKeys.OnItemAmountUpdated) + item._id, OnItemAmountUpdated);
    }

    void Forget()
    {
        if (_key is not null && EventManager.HasInstance) EventManager.Instance.Unregister(_key, OnItemAmountUpdated);
        _key = null;
    }

    public void OnItemAmountUpdated(object[] args) => itemSlot.UpdateAmountText((int)args[0]);
}

/// <summary>A row of what one has, for lists that go on and on.</summary>
public abstract class SlotRow : CustomListViewItem
{
    public List<ItemSlot> itemSlots = [];

    protected void ShowItems(List<mItem> items, Action<ItemSlot> onClicked) => WidgetList.Show(itemSlots, items, (slot, item) =>
    {
        slot.ShowInventorySlot(item.data, item.count, onClicked);
        slot.SetStatus(ItemSlot.Status.Normal);
    });

    public virtual void SetStatus(ItemSlot.Status status) { foreach (var slot in itemSlots) slot.SetStatus(status); }
}

/// <summary>Five of them. A press goes to the screen in which the row lies.</summary>
public sealed class InventoryRow : SlotRow
{
    public const int Columns = 5;

    public override void UpdateLayout(object data) => ShowItems((List<mItem>)data, OnClickedItemSlot);

    public void OnClickedItemSlot(ItemSlot slot)
    {
        if (TouchManager.Above<NewInventoryUI>(owner) is { } inventory) inventory.OnClickedItemSlot(slot);
        else TouchManager.Above<SelectItemUI>(owner)?.OnClickedItemSlot(slot);
    }
}

/// <summary>A row that the inventory itself listens to.</summary>
public sealed class ItemSlotRow : SlotRow
{
    public List<mItem> data { get; private set; } = [];

    public override void UpdateLayout(object data) => Show((List<mItem>)data);

    public void Show(List<mItem> data)
    {
        this.data = data;
        ShowInventorySlot(data, InventoryUI.Instance.OnClickedItemSlot);
    }

    public void ShowInventorySlot(List<mItem> items, Action<ItemSlot> callback) => ShowItems(items, callback);

    /// <summary>What was chosen in it is given up first.</summary>
    public override void SetStatus(ItemSlot.Status status)
    {
        foreach (var slot in itemSlots.FindAll(slot => slot.status == ItemSlot.Status.Selected))
            InventoryUI.Instance.OnClickedItemSlot(slot);
        base.SetStatus(status);
    }
}

/// <summary>A row of the hotbar, as it is arranged.</summary>
public sealed class InventoryShortCut : Behaviour
{
    public List<ItemSlot> slots = [];
    public Text? indexText;

    public void Show(int rowIndex, bool isFromBattle, Action<ItemSlot> onClicked)
    {
        owner.SetActive(true);
        if (indexText is not null) indexText.text = $"{rowIndex + 1}";
        WidgetList.Grow(slots, cItemInGameHotKeySlot.Columns);
        foreach (var (i, slot) in slots.Index())
        {
            var item = Common.GetItemById(ViewModel.Instance.GetHotbar(rowIndex, i)?.itemID);
            slot.ShowShortCut(rowIndex, i, item, CountOf(item, isFromBattle), onClicked);
            if (slot.removeButton?.Get<ShortcutRemoveButton>() is { } remove) remove.index = rowIndex * cItemInGameHotKeySlot.Columns + i;
        }
    }

    /// <summary>In an adventure, what was found and used there counts, too.</summary>
    public static int CountOf(mItemBlueprint? item, bool isFromBattle) => isFromBattle
        ? cItemInventory.Mine?.itemDict.GetValueOrDefault(item?.name ?? "")?.amount ?? 0
        : ViewModel.Instance.GetPlayerItemCount(item?._id);

    public void SetStatus(ItemSlot.Status status) { foreach (var slot in slots) slot.SetStatus(status); }
}

/// <summary>Takes an item out of the hotbar; it stays in the bag.</summary>
public sealed class ShortcutRemoveButton : Behaviour
{
    /// <summary>Counted through all rows: a wide window shows more than one.</summary>
    public int index;

    public void OnPress()
    {
        TouchManager.Above<IInventory>(owner)?.OnPressRemoveShortCut(index);
        owner.SetActive(false);
    }
}
