using System.Globalization;

namespace Streetlore;

/// <summary>A line in a long table of prizes: the name of a rarity, or one of its prizes with its chance.</summary>
public sealed class ShopDrawItemListItem : CustomListViewItem
{
    const string Section = "SECTION";
    const float AboveSection = 27;

    public SceneObject rarityGroup = null!, itemGroup = null!;
    public Text rarityText = null!, itemNameText = null!, probabilityValueText = null!;
    public ItemSlot itemSlot = null!;
    public Column layoutGroup = null!;

    public override void UpdateLayout(object data)
    {
        var prize = (mDrawItem)data;
        var isSection = prize.name == Section;
        rarityGroup.SetActive(isSection);
        itemGroup.SetActive(!isSection);
        layoutGroup.padding = new(0, isSection && index > 0 ? AboveSection : 0, 0, 0);
        rarityText.text = $"{prize.itemType} {"rarity".Tr()}";
        itemSlot.ShowShopItem(prize.data, -1, null);
        var least = prize.count > 0 ? $" x {prize.count}" : "";
        var most = prize.countDev > 0 ? $"-{prize.count + prize.countDev}" : "";
        itemNameText.text = prize.data?.displayName.GetValue() + least + most;
        probabilityValueText.text = prize.displayProbVal.ToString(CultureInfo.InvariantCulture) + "%";
    }
}

// Rows that show what their templates say, and nothing of their own.
public sealed class CraftingRow : CustomListViewItem;
public sealed class CraftingItemRow : CustomListViewItem;
public sealed class CraftingCompletedRow : CustomListViewItem;
public sealed class ItemSlotCustomListItem : CustomListItem { public ItemSlot itemSlot = null!; }
