/*
 * Runs a row of tabs and the bar below the open one. ItemTypeScreen.ShowTypes fills the buttons
 * from the item types and two config lists, then ShowKinds selects one, shows its content and
 * places the bar. A later press comes back through OnPressItemTypeButton, which swaps the colours,
 * calls ShowKind and lets the bar glide. In item screens ShowKind passes the type of the tab on to
 * UpdateItemSlots, where Belongs can decide which items appear.
 */
using System.Collections;
using SkiaSharp;

namespace Streetlore;

/// <summary>A kind of item as a tab.</summary>
public sealed class InventoryItemTypeButton : Behaviour
{
    static readonly SKColor Resting = new(184, 175, 154), Home = new(0xFF54C3E7);

    public Image icon = null!;
    public Text text = null!;
    public mItemType? itemType { get; private set; }
    public string homeType { get; private set; } = "";
    public Action<InventoryItemTypeButton>? onPress;

    /// <summary>
    /// A tab without an item type, as ShowHomeType leaves a new one, takes the Home colour.
    /// </summary>
    public SKColor color => itemType?.name.GetColor() ?? Home;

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
        // A freshly filled tab is at rest, so the open one must be selected after the filling;
        // ShowTypes keeps to this order.
        Unselect();
    }

    public void Select() => icon.color = text.color = color;
    public void Unselect() => icon.color = text.color = Resting;
    public void OnPress() => onPress?.Invoke(this);
}

/// <summary>A screen with a tab for each kind of thing, and a line that glides below the open one.</summary>
public abstract class TypeTabScreen<T> : BaseUI<T> where T : TypeTabScreen<T>
{
    const float Glide = 0.3f;

    public List<InventoryItemTypeButton> typeButtons = [];
    public Image tabBar = null!;

    /// <summary>
    /// Null until ShowKinds first runs. It then takes the first button, so typeButtons must not be
    /// empty by that time.
    /// </summary>
    protected InventoryItemTypeButton? selectedTypeButton { get; private set; }

    protected abstract void ShowKind(InventoryItemTypeButton tab);

    /// <summary>Opens the tab at which the player last was.</summary>
    protected void ShowKinds()
    {
        (selectedTypeButton ??= typeButtons[0]).Select();
        ShowKind(selectedTypeButton);
        StartRoutine(UpdateTabBar(false));
    }

    public void OnPressItemTypeButton(InventoryItemTypeButton button)
    {
        // Pressing the open tab again neither rebuilds its content nor moves the bar.
        if (button == selectedTypeButton) return;
        selectedTypeButton?.Unselect();
        (selectedTypeButton = button).Select();
        ShowKind(button);
        StartRoutine(UpdateTabBar(true));
    }

    public IEnumerator UpdateTabBar(bool withAnim)
    {
        yield return Wait.Frames(2);                        // by then the tabs stand where they belong
        // Read after the wait: if another tab is pressed within those two frames, the bar goes to
        // the newer one.
        var (tab, bar) = (selectedTypeButton!, tabBar.rect);
        // Shifts the anchored position by the distance between tab and bar, so their anchors may
        // differ. With the bar at 40 anchored and 10 local and the tab at 110 local, it goes to
        // 140.
        var there = bar.anchoredPosition with { X = bar.anchoredPosition.X + tab.rect.localPosition.X - bar.localPosition.X };
        var size = bar.sizeDelta with { X = tab.rect.width };
        if (withAnim)
        {
            bar.MoveTo(there, Glide);
            bar.ResizeTo(size, Glide);
            tabBar.ColorTo(tab.color, Glide);
        }
        else (bar.anchoredPosition, bar.sizeDelta, tabBar.color) = (there, size, tab.color);
    }
}

/// <summary>One whose things are items. The server says which kinds have a tab, and which lie under the first one.</summary>
public abstract class ItemTypeScreen<T> : TypeTabScreen<T> where T : ItemTypeScreen<T>
{
    mItemType? itemTypeAll;
    string[] allCategoryIncludeType = [];

    protected void ShowTypes(IEnumerable<mItemType> types)
    {
        // A missing setting is read as empty text. Names are not trimmed, so they must match the
        // type names exactly, without spaces after commas.
        static string[] Names(AppConfig.Key key) => (AppConfig.Get<string?>(key) ?? "").Split(',');
        allCategoryIncludeType = Names(AppConfig.Key.INVENTORY_ALL_CATEGORY_INCLUDE_TYPES);
        var ignored = Names(AppConfig.Key.INVENTORY_IGNORE_CATEGORY_TYPES);
        itemTypeAll ??= new() { name = Item.Type.All, displayName = mLocaleText.From("all".Tr(), "all".Tr()) };
        // The tab for everything comes first, which makes it the one ShowKinds opens at the start.
        // An ignored type loses its tab, but its items still appear under the first one if the
        // other list names it.
        List<mItemType> shown = [itemTypeAll, .. types.Where(type => !ignored.Contains(type.name.ToString()))];
        WidgetList.Show(typeButtons, shown, (button, type) => button.Show(type, OnPressItemTypeButton));
        ShowKinds();
    }

    /// <summary>
    /// Relies on each tab having been filled with an item type, as ShowTypes does.
    /// </summary>
    protected sealed override void ShowKind(InventoryItemTypeButton tab) => UpdateItemSlots(tab.itemType!);
    public abstract void UpdateItemSlots(mItemType itemType);

    /// <summary>
    /// The first tab goes by the list of names from the config, the others by equal type; null
    /// belongs nowhere.
    /// </summary>
    protected bool Belongs(mItemBlueprint? item, mItemType tab)
        => item is not null && (tab.name == Item.Type.All ? allCategoryIncludeType.Contains(item.type.ToString()) : item.type == tab.name);
}
