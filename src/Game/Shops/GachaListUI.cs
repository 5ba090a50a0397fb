/*
 * Lists the shops of type "draw" under a row of brand icons. Show hides the old lists and covers
 * the screen while shops and then catalogs load; UpdateLayout then gathers the brands, and
 * UpdateList fills in the machines of the open one. A press on an icon comes back through
 * OnPressCategory, which moves currentIndex and refills the machines without loading again; a
 * press on a machine opens GachaDetailUI. currentIndex points into brands, so the two have to be
 * changed together.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>The capsule machines, by whose they are.</summary>
public sealed class GachaListUI : BaseUI<GachaListUI>
{
    /// <summary>
    /// These class names are also the names under which the lists ask for their templates and
    /// Destroyed releases them, so renaming a class means renaming its template.
    /// </summary>
    const string Category = nameof(GachaListCategoryListItem), Row = nameof(GachaListListItem);

    public QimListView categoryListView = null!, gachaListView = null!;
    public CustomRawImage categoryImage = null!;
    public Text categoryText = null!, gachaCountText = null!;
    public SceneObject nothingHere = null!;

    public readonly List<mBrand> brands = [];
    List<string> targetFanCategories = [];
    List<mShop> currentShops = [];
    /// <summary>
    /// Waits until UpdateLayout finds the brand, and is cleared then, so that a later layout does
    /// not pull the player back to it.
    /// </summary>
    string? toShopBrand;
    public int currentIndex { get; private set; }

    /// <param name="toShopBrand">The name or id of the brand to begin with.</param>
    public void Show(string? toShopBrand, List<string>? targetFanCategories)
    {
        this.toShopBrand = toShopBrand;
        Show(targetFanCategories);
    }

    public void Show(List<string>? targetFanCategories)
    {
        // Null keeps the categories of the last time, while an empty list replaces them.
        this.targetFanCategories = targetFanCategories ?? this.targetFanCategories;
        Show(0.3f);
        categoryListView.owner.SetActive(false);
        gachaListView.owner.SetActive(false);
        nothingHere.SetActive(false);
        Cover.Over(this, next => ViewModel.Instance.GetShops(() => ViewModel.Instance.GetUserCatalogs(next), returnIfNotNull: false),
            UpdateLayout);
    }

    /// <summary>
    /// Asked anew at each read, and with a copy of the categories.
    /// </summary>
    List<mShop> Machines => ViewModel.Instance.GetShopsByFanCategories("draw", [.. targetFanCategories]);

    public void UpdateLayout()
    {
        brands.Clear();
        // Several machines of one brand give one icon. An id that has no brand is dropped, so
        // brands can be shorter than the list of ids.
        brands.AddRange(Machines.Select(shop => shop.brandID).Distinct().Select(DataCollection.getBrandById).OfType<mBrand>());
        // FindIndex gives -1 for an unknown brand; then both currentIndex and toShopBrand stay as
        // they were.
        if (toShopBrand.NotEmpty()
            && brands.FindIndex(brand => toShopBrand == brand.name || toShopBrand == brand._id) is var index and >= 0)
            (currentIndex, toShopBrand) = (index, null);
        UpdateLayout2();
    }

    /// <summary>The icons, and the machines of the one that is open.</summary>
    void UpdateLayout2()
    {
        categoryListView.owner.SetActive(true);
        categoryListView.Show(brands.Count, Category, 68, 68, InitCategoryItem);
        categoryListView.JumpToIndex(currentIndex);
        UpdateList();
    }

    public void InitCategoryItem(int index, SceneObject item)
    {
        if (index < brands.Count) item.Get<GachaListCategoryListItem>()!.Show(index, brands[index], currentIndex, OnPressCategory);
    }

    public void UpdateList()
    {
        // Gives null when there are no brands or the index lies past the end, and the empty notice
        // takes the place of the list.
        var brand = brands.ElementAtOrDefault(currentIndex);
        gachaListView.owner.SetActive(brand is not null);
        nothingHere.SetActive(brand is null);
        if (brand is null) return;
        // Set before the list is shown, because InitGachaItem reads its rows from here.
        currentShops = ViewModel.Instance.GetActiveShops("draw", brand._id);
        gachaListView.Show(currentShops.Count, Row, 225, 377, InitGachaItem);
        categoryImage.SetImageUrl(brand.image);
        categoryText.text = brand.displayName.GetValue() ?? "";
        gachaCountText.text = $"x {currentShops.Count}";
    }

    public void InitGachaItem(int index, SceneObject item)
    {
        if (index < currentShops.Count) item.Get<GachaListListItem>()!.Show(currentShops[index]);
    }

    public void OnPressCategory(int index)
    {
        if (index == currentIndex) return;
        currentIndex = index;
        // Repaints the icons that exist now; one made later gets currentIndex from
        // InitCategoryItem.
        foreach (var icon in categoryListView.GetActiveChildren<GachaListCategoryListItem>()) icon.UpdateLayout(currentIndex);
        UpdateList();
    }

    protected override void Destroyed()
    {
        AssetController.Instance.Release(Category);
        AssetController.Instance.Release(Row);
        base.Destroyed();
    }
}

/// <summary>
/// Remembers its place in the row and reports it when pressed; the screen decides what is current
/// and tells it through UpdateLayout.
/// </summary>
public sealed class GachaListCategoryListItem : ListItem
{
    static readonly SKColor Current = SKColor.Parse("176180"), Other = SKColor.Parse("F2F2F2");

    public CustomRawImage image = null!;
    public Image bgImage = null!;

    int index;
    Action<int>? onPress;

    public void Show(int index, mBrand brand, int currentIndex, Action<int> onPress)
    {
        (this.index, this.onPress) = (index, onPress);
        Show();
        image.SetImageUrl(brand.image);
        UpdateLayout(currentIndex);
    }

    public void UpdateLayout(int currentIndex) => SetCurrent(index == currentIndex);
    public void SetCurrent(bool isCurrent) => bgImage.color = isCurrent ? Current : Other;
    public void OnPress() => onPress?.Invoke(index);
}

public sealed class GachaListListItem : ListItem
{
    public GachaItem gachaItem = null!;
    mShop data = null!;

    public void Show(mShop shop)
    {
        data = shop;
        Show();
        // True turns on the price, stock and free signs, which GachaItem otherwise keeps hidden.
        gachaItem.Show(shop, ToDetailPage, true);
    }

    public void ToDetailPage() => GachaDetailUI.Instance.Show(data);
}
