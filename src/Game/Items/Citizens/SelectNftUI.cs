using SkiaSharp;

namespace Streetlore;

/// <summary>Who goes, and with which snacks.</summary>
public sealed class SelectNftUI : BaseUI<SelectNftUI>
{
    public const int MostMembers = 5;
    static readonly SKColor Ready = SKColor.Parse("F4B91D"), NotYet = SKColor.Parse("B8AF9A");

    public NftInventoryRow listItem = null!;
    public ScrollView scrollRect = null!;
    public CustomListView customListView = null!;
    public List<SelectNftSlot> slots = [];
    public Image startButtonImage = null!;

    mNftTask data = null!;
    public readonly List<mCitizen> selectedCitizens = [];
    public readonly List<List<mItem>> selectedCitizensItems = [];
    public int selectedCitizensCount => selectedCitizens.Count;

    public void Show(mNftTask task)
    {
        data = task;
        selectedCitizens.Clear();
        selectedCitizensItems.Clear();
        Show(0.3f);
        customListView.Init(scrollRect, NftInventoryRow.Split(ViewModel.Instance.citizens), listItem);
        foreach (var slot in slots) slot.Show();
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        foreach (var (i, slot) in slots.Index())
            slot.SetSelected(i == selectedCitizensCount, selectedCitizens.ElementAtOrDefault(i),
                selectedCitizensItems.ElementAtOrDefault(i));
        startButtonImage.color = selectedCitizensCount > 0 ? Ready : NotYet;
    }

    public void OnSelected(mCitizen citizen, List<mItem> items)
    {
        selectedCitizens.Add(citizen);
        selectedCitizensItems.Add(items);
        UpdateLayout();
    }

    /// <param name="citizen">None takes the member out; those behind move up.</param>
    public void OnEdit(int index, mCitizen? citizen, List<mItem> items)
    {
        if (citizen is not null) (selectedCitizens[index], selectedCitizensItems[index]) = (citizen, items);
        else
        {
            selectedCitizens.RemoveAt(index);
            selectedCitizensItems.RemoveAt(index);
        }
        UpdateLayout();
    }

    public void OnPressStart()
    {
        if (selectedCitizensCount == 0) return;
        Cover.Over(next => ViewModel.Instance.AssignNftTask(data.id ?? "", selectedCitizens, selectedCitizensItems, next), () =>
        {
            if (HasInstance) Instance.Hide(0.3f);
            UIController.Instance.ShowPopup(null, "task_started".Tr());
            NftAdventureListUI.Here?.UpdateLayout();
        });
    }
}

/// <summary>A place in the team.</summary>
public sealed class SelectNftSlot : Behaviour
{
    public int number;
    public SceneObject selectedObject = null!;
    /// <summary>At rest, and while its place is the next one to fill.</summary>
    public Text numberText1 = null!, numberText2 = null!;
    public CustomRawImage image = null!;
    public List<ItemSlot> itemSlots = [];
    bool isSelected;
    mCitizen? citizen;
    List<mItem>? items;

    public void Show()
    {
        numberText1.text = numberText2.text = $"{number}";
        SetSelected(false, null, null);
    }

    public void SetSelected(bool value, mCitizen? citizen, List<mItem>? items)
    {
        (isSelected, this.citizen, this.items) = (value, citizen, items);
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        selectedObject.SetActive(isSelected);
        image.owner.SetActive(citizen is not null);
        if (citizen is not null) image.SetImageUrl(citizen.citizen.imageURL);
        foreach (var (i, slot) in itemSlots.Index())
        {
            slot.owner.SetActive(i < items?.Count);
            if (i < items?.Count) slot.ShowIconOnly(items[i].data);
        }
    }

    public void OnPress()
    {
        if (citizen is not null)
            NftEquipItemPopup.Instance.Edit(citizen, items ?? [],
                (member, snacks) => SelectNftUI.Instance.OnEdit(number - 1, member, snacks));
    }
}

/// <summary>What one neighbour takes along.</summary>
public sealed class NftEquipItemPopup : BaseUI<NftEquipItemPopup>
{
    public CustomRawImage image = null!;
    public Text nameText = null!;
    public List<NftEquipItemSlot> slots = [];
    public SceneObject okButton = null!, deleteButton = null!;

    mCitizen citizen = null!;
    Action<mCitizen?, List<mItem>>? callback;
    public bool isEdit { get; private set; }
    public string? citizenId => citizen.id;

    /// <summary>What lies in the slots now.</summary>
    public List<mItem> Items => [.. slots.Select(slot => slot.currentItem).OfType<mItem>()];

    public void Show(mCitizen citizen, Action<mCitizen?, List<mItem>> callback) => Open(false, citizen, [], callback);
    public void Edit(mCitizen citizen, List<mItem> items, Action<mCitizen?, List<mItem>> callback) => Open(true, citizen, items, callback);

    void Open(bool isEdit, mCitizen citizen, List<mItem> items, Action<mCitizen?, List<mItem>> callback)
    {
        (this.isEdit, this.citizen, this.callback) = (isEdit, citizen, callback);
        Show(0.3f);
        image.SetImageUrl(citizen.citizen.imageURL);
        nameText.text = citizen.citizen.nftID ?? "";
        foreach (var (i, slot) in slots.Index()) slot.Show(items.ElementAtOrDefault(i));
        okButton.SetActive(!isEdit);
        deleteButton.SetActive(isEdit);
    }

    public void OnPressDone()
    {
        callback?.Invoke(citizen, Items);
        base.OnPressBack();
    }

    public void OnPressDelete()
    {
        callback?.Invoke(null, []);
        Hide(0.3f);
    }

    /// <summary>Changes to a member hold; somebody new does not come along by accident.</summary>
    public override void OnPressBack()
    {
        if (isEdit) OnPressDone();
        else base.OnPressBack();
    }
}

public sealed class NftEquipItemSlot : Behaviour
{
    public int index;
    public Text slotText = null!;
    public ItemSlot itemSlot = null!;
    public SceneObject closeButton = null!;

    public mItem? currentItem { get; private set; }

    public void Show(mItem? currentItem)
    {
        this.currentItem = currentItem;
        slotText.text = $"{"equipment".Tr()} {index}";
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        closeButton.SetActive(currentItem is not null);
        itemSlot.owner.SetActive(currentItem is not null);
        if (currentItem is not null) itemSlot.ShowInventorySlot(currentItem.data, -1, null);
    }

    public void OnPressClose() => Show(null);

    public void OnPress()
    {
        if (currentItem is null) SelectItemUI.Instance.Show(item => Show(new() { itemName = item.name, itemID = item._id }));
    }
}

/// <summary>The snacks that are still to be had.</summary>
public sealed class SelectItemUI : ItemTypeScreen<SelectItemUI>
{
    public InventoryRow listItem = null!;
    public ScrollView scrollRect = null!;
    public CustomListView customListView = null!;
    public SceneObject nothingHere = null!;

    Action<mItemBlueprint>? onSelected;

    public void Show(Action<mItemBlueprint> onSelected)
    {
        this.onSelected = onSelected;
        Show(0.3f);
        ShowTypes(DataCollection.GetCitizenTaskItemTypes());
    }

    /// <summary>Snacks of the other members are gone already; those of the one who is being packed lie in the popup.</summary>
    static int Used(string? id)
    {
        var packing = NftEquipItemPopup.HasInstance ? NftEquipItemPopup.Instance : null;
        var members = SelectNftUI.HasInstance ? SelectNftUI.Instance : null;
        var others = members?.selectedCitizensItems
            .Where((_, i) => packing?.isEdit != true || members.selectedCitizens[i].id != packing.citizenId).SelectMany(list => list) ?? [];
        return others.Concat(packing?.Items ?? []).Count(item => item.data?._id == id);
    }

    public override void UpdateItemSlots(mItemType itemType)
    {
        List<mItem> items = [.. ViewModel.Instance.GetCitizenTaskItemsFromInventory().Where(own => Belongs(own.data, itemType))
            .Select(own => new mItem { itemName = own.data!.name, itemID = own.itemID, count = own.count - Used(own.itemID) })
                .Where(item => item.count > 0)];
        nothingHere.SetActive(items.Count == 0);
        customListView.Init(scrollRect, items.Split(InventoryRow.Columns), listItem);
    }

    public void OnClickedItemSlot(ItemSlot slot)
    {
        Hide(0.3f);
        if (slot.item is { } item) onSelected?.Invoke(item);
    }
}
