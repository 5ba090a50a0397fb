/*
 * Lists the partners of one country or region, narrowed by category, and leads on to the popup of
 * a single one. The partners come from the ViewModel, which is asked to load them only when it has
 * none yet. Either a country or a region is selected, and a category index goes with it; every
 * redraw starts from these three. A press on a category redraws chips and rows, while a new
 * country or region resets the category and rebuilds it all. The detail popup opened from a row
 * comes back here when it closes.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>All partners of a country or one of its regions, by what they offer.</summary>
public sealed class RetailShopListUI : BaseUI<RetailShopListUI>
{
    const string Everything = "all";

    public QimListView listView = null!;
    public Text countryText = null!;
    public List<RetailShopCategoryItem> categoryItems = [];
    public SceneObject nothingHere = null!;

    List<mRetailCategory> categories = [];
    List<mRetailDataRetailPoint> points = [];
    public int currentCategoryIndex { get; private set; }
    public string? selectedCountry { get; private set; } = "hong_kong";
    public string? selectedRegion { get; private set; }

    /// <summary>
    /// The field behind this is not marked as the player's own, so the partners stay loaded after a
    /// logout.
    /// </summary>
    static mRetailData? Data => ViewModel.Instance.retailData;

    public void Show()
    {
        Show(0.3f);
        // Clears the chips and the category before anything is loaded, so that old ones are not
        // seen during the wait. The chosen country or region is kept.
        ResetLayout();
        if (Data is not null)
        {
            UpdateLayout();
            return;
        }
        UIController.Instance.ShowLoading();
        ViewModel.Instance.GetRetails(() =>
        {
            // The loading sign is taken away before the check, so it goes even if this list no
            // longer exists.
            UIController.Instance.HideLoading();
            if (this.IsAlive()) UpdateLayout();
        });
    }

    public void ResetLayout()
    {
        (countryText.text, currentCategoryIndex) = ("", 0);
        nothingHere.SetActive(false);
        WidgetList.HideAll(categoryItems);
    }

    public void UpdateLayout()
    {
        var model = ViewModel.Instance;
        countryText.text = (selectedCountry is not null ? model.GetRetailCountryByName(selectedCountry)?.displayName : selectedRegion is not null ? model.GetRetailRegionByName(selectedRegion)?.displayName : null)?.GetValue() ?? "";
        // The entry for everything is made here and sits at index 0, where ResetLayout points. A
        // category is left out when no partner at all has it, but the chosen country is not looked
        // at, so a chip may still lead to an empty list.
        categories = [new() { _id = Everything, name = Everything, displayName = mLocaleText.From("Generic__all".Tr(), "Generic__all".Tr()) }, .. Data!.categories.Where(category => Data.retailPoints.Exists(point => point.retailCategoryID == category._id))];
        UpdateCategoryItems();
        UpdateItems();
    }

    public void UpdateCategoryItems()
    {
        var index = 0;
        // Arguments are evaluated from left to right: the second chip gets 1, 1 is compared with
        // the current index, and then the counter goes to 2.
        WidgetList.Show(categoryItems, categories, (item, category) => item.Show(index, category, index++ == currentCategoryIndex));
    }

    /// <summary>
    /// The selected names are turned into ids first. The null checks matter: without them an
    /// unknown name would match partners that have no id of that kind themselves. With nothing
    /// selected the result is empty.
    /// </summary>
    public List<mRetailDataRetailPoint> GetPoints()
    {
        var model = ViewModel.Instance;
        var country = selectedCountry is null ? null : model.GetRetailCountryByName(selectedCountry)?._id;
        var region = selectedRegion is null ? null : model.GetRetailRegionByName(selectedRegion)?._id;
        var category = categories[currentCategoryIndex];
        return Data!.retailPoints.FindAll(point => (country is not null && point.retailCountryID == country || region is not null && point.retailRegionID == region) && (category.name == Everything || point.retailCategoryID == category._id));
    }

    void UpdateItems()
    {
        points = GetPoints();
        nothingHere.SetActive(points.Count == 0);
        // The callback reads the field and not a copy, so a row asked for after the list has
        // become shorter is passed over.
        listView.Show(points.Count, nameof(RetailShopListItem), UIController.ScreenSize.X, 84, (i, row) => { if (i < points.Count) row.Get<RetailShopListItem>()!.Show(points[i]); });
    }

    /// <summary>
    /// The index refers to the categories built by the last UpdateLayout; they stay as they are
    /// here, only the marking and the rows change.
    /// </summary>
    public void ToCategory(int index)
    {
        if (index == currentCategoryIndex) return;
        currentCategoryIndex = index;
        UpdateCategoryItems();
        UpdateItems();
    }

    /// <summary>Countries, each with its regions below it and how many partners there are.</summary>
    public void OnPressSelectCountry()
    {
        if (Data is null) return;
        var options = new List<DropdownData>();
        foreach (var country in Data.countries)
        {
            options.Add(new(country.name!, $"{country.displayName.GetValue()} ({Data.retailPoints.Count(point => point.retailCountryID == country._id)})", country.name == selectedCountry));
            // Regions are set in by a wide space. A partner is counted by its country's id above
            // and by its region's id here, so it can appear in both numbers.
            foreach (var region in country.regions) options.Add(new(region.name!, $"\u3000{region.displayName.GetValue()} ({Data.retailPoints.Count(point => point.retailRegionID == region._id)})", region.name == selectedRegion));
        }
        DropdownUI.Instance.Show("RetailShopListUI__popup_title".Tr(), Choose, options);
    }

    /// <summary>
    /// The option brings back only a name. It is looked up among the countries first, and whatever
    /// is not found there is taken for a region. One of the two selections is cleared, which
    /// GetPoints and the title rely on.
    /// </summary>
    void Choose(DropdownData option)
    {
        var isCountry = Data!.countries.Exists(country => country.name == option.id);
        selectedCountry = isCountry ? option.id : null;
        selectedRegion = isCountry ? null : option.id;
        ResetLayout();
        UpdateLayout();
    }
}

public sealed class RetailShopCategoryItem : Behaviour
{
    static readonly SKColor Chosen = SKColor.Parse("267DA1"), Ground = SKColor.Parse("BDE8F5");

    public Text titleText = null!;
    public Image bg = null!;
    int index;

    public void Show(int index, mRetailCategory data, bool isSelected)
    {
        this.index = index;
        titleText.text = data.displayName.GetValue() ?? "";
        // Chosen serves both as the text colour and as the outline. A chip that is not selected
        // has a fully transparent ground and an outline at 77 of 255, about 30 percent.
        titleText.color = isSelected ? Chosen : SKColors.Black;
        (bg.color, bg.line) = isSelected ? (Ground, Chosen) : (SKColors.White.WithAlpha(0), SKColors.Black.WithAlpha(77));
    }

    public void OnPress() => RetailShopListUI.Instance.ToCategory(index);
}

public sealed class RetailShopListItem : ListItem
{
    public CustomRawImage image = null!;
    public Text titleText = null!;
    mRetailDataRetailPoint data = null!;

    public void Show(mRetailDataRetailPoint data)
    {
        this.data = data;
        Show();
        image.SetImageUrl(data.logo);
        titleText.text = data.displayName.GetValue() ?? "";
    }

    /// <summary>
    /// The row has only the short record, so the full one is fetched by name. The list may be gone
    /// by then, hence the check; the true tells the popup to come back here when it closes.
    /// </summary>
    public void OnPress()
    {
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.GetRetailPoint(data.name ?? "", point =>
        {
            LoadingUI.Instance.Hide(0.3f);
            if (RetailShopListUI.HasInstance) RetailShopListUI.Instance.Hide(0.3f);
            RetailDetailPopupUI.Instance.Show(point, true);
        });
    }
}
