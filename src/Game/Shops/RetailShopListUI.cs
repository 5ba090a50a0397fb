/*
 * Lists partners by country or region and by category, and opens the one that is pressed. Show
 * takes the retail data from the view model, or loads it first, and then UpdateLayout counts the
 * partners, builds the categories and calls UpdateItems, which fills the rows after a delay.
 * Another country or region starts again at the first category, while another category only
 * refills the rows. The rows and category buttons report back to this screen or open the detail
 * popup from it.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>All partners of a country or one of its regions, by what they offer.</summary>
public sealed class RetailShopListUI : BaseUI<RetailShopListUI>
{
    /// <summary>
    /// Everything is both id and name of the category that UpdateLayout makes itself; GetPoints
    /// knows it by the name and then skips the test for the category.
    /// </summary>
    const string Everything = "all", Header = "ui/shops/Header", Footer = "ui/shops/Footer";
    const float RowHeight = 84, HeaderHeight = 14, FooterHeight = 24;

    public QimListView listView = null!;
    public Text countryText = null!;
    public List<RetailShopCategoryItem> categoryItems = [];
    public SceneObject nothingHere = null!;

    List<mRetailCategory> categories = [];
    List<mRetailDataRetailPoint> points = [];
    /// <summary>
    /// Partners per country id and per region id, for the numbers in the dropdown. A partner
    /// without an id is counted under the empty string.
    /// </summary>
    readonly Dictionary<string, int> countryCounts = [], regionCounts = [];
    CanvasGroup? _listGroup;
    /// <summary>
    /// Set by the first fill and not reset, so only that fill asks the list to scroll to the front.
    /// </summary>
    bool inited;
    public int currentCategoryIndex { get; private set; }
    /// <summary>
    /// Choose clears country and region before it sets one of them, so at most one holds a name.
    /// Both are names and not ids; GetPoints looks up the ids.
    /// </summary>
    public string? selectedCountry { get; private set; } = "hong_kong";
    public string? selectedRegion { get; private set; }

    static mRetailData? Data => ViewModel.Instance.retailData;
    CanvasGroup ListGroup => _listGroup ??= listView.owner.GetOrAdd<CanvasGroup>();

    public void Show()
    {
        Show(0.3f);
        // UpdateItems fades the list in again once its rows are placed.
        ListGroup.alpha = 0;                                // until its rows stand where they belong
        ResetLayout();
        if (Data is not null)
        {
            UpdateLayout();
            return;
        }
        UIController.Instance.ShowLoading();
        ViewModel.Instance.GetRetails(() =>
        {
            UIController.Instance.HideLoading();
            // The loading sign goes in any case, but the screen itself may have been destroyed
            // while the data was on its way.
            if (this.IsAlive()) UpdateLayout();
        });
    }

    /// <summary>
    /// Sets the category back to 0, the one for everything, which exists in any list that
    /// UpdateLayout builds.
    /// </summary>
    public void ResetLayout()
    {
        (countryText.text, currentCategoryIndex) = ("", 0);
        nothingHere.SetActive(false);
        WidgetList.HideAll(categoryItems);
    }

    public void UpdateLayout()
    {
        var model = ViewModel.Instance;
        mLocaleText? place = null;
        // The country is looked at first; a region gives the title only when no country is chosen.
        if (selectedCountry is not null) place = model.GetRetailCountryByName(selectedCountry)?.displayName;
        else if (selectedRegion is not null) place = model.GetRetailRegionByName(selectedRegion)?.displayName;
        countryText.text = place?.GetValue() ?? "";
        CountPoints();
        var everything = new mRetailCategory
        {
            _id = Everything,
            name = Everything,
            displayName = mLocaleText.From("Generic__all".Tr(), "Generic__all".Tr()),
        };
        // A category is offered if a partner anywhere has it, not only in the chosen place. One
        // that has no partner there can still be pressed and then shows the empty notice.
        var offered = Data!.categories.Where(category => Data.retailPoints.Exists(point => point.retailCategoryID == category._id));
        categories = [everything, .. offered];
        UpdateCategoryItems();
        UpdateItems();
    }

    void CountPoints()
    {
        countryCounts.Clear();
        regionCounts.Clear();
        foreach (var point in Data!.retailPoints)
        {
            countryCounts[point.retailCountryID ?? ""] = countryCounts.GetValueOrDefault(point.retailCountryID ?? "") + 1;
            regionCounts[point.retailRegionID ?? ""] = regionCounts.GetValueOrDefault(point.retailRegionID ?? "") + 1;
        }
    }

    public void UpdateCategoryItems()
    {
        var index = 0;
        // The order of the arguments matters: index is handed over before index++ raises it, so
        // the first button gets 0 and is compared as 0, the second gets 1 and is compared as 1.
        WidgetList.Show(categoryItems, categories, (item, category) => item.Show(index, category, index++ == currentCategoryIndex));
    }

    /// <summary>
    /// Needs the categories that UpdateLayout builds, since it reads the current one by index. A
    /// name that can't be found gives a null id, and the null checks in IsHere keep it from
    /// matching partners that have no country or region themselves.
    /// </summary>
    public List<mRetailDataRetailPoint> GetPoints()
    {
        var model = ViewModel.Instance;
        var country = selectedCountry is null ? null : model.GetRetailCountryByName(selectedCountry)?._id;
        var region = selectedRegion is null ? null : model.GetRetailRegionByName(selectedRegion)?._id;
        var category = categories[currentCategoryIndex];
        bool IsHere(mRetailDataRetailPoint point)
            => country is not null && point.retailCountryID == country || region is not null && point.retailRegionID == region;
        bool IsOfKind(mRetailDataRetailPoint point) => category.name == Everything || point.retailCategoryID == category._id;
        return Data!.retailPoints.FindAll(point => IsHere(point) && IsOfKind(point));
    }

    /// <param name="given">None lists what is chosen above.</param>
    public void UpdateItems(List<mRetailDataRetailPoint>? given = null) => Common.Delay(1, () =>
    {
        // The work runs after a delay, and the screen may be gone by then.
        if (!this.IsAlive()) return;
        points = given ?? GetPoints();
        nothingHere.SetActive(points.Count == 0);
        // Two rows more than there are partners, for the room at both ends: five partners make
        // seven rows, with the header at 0, the partners at 1 to 5 and the footer at 6.
        listView.UpdateListView(points.Count + 2, index => listView.listItemContainers.Add(OnGetItemByIndex(listView, index)),
            scrollToFront: !inited, removeAll: true);
        inited = true;
        // Only a list still fully hidden, as Show leaves it, is faded in; a refill after a change
        // of category finds it visible and starts no fade.
        Common.Delay(200, () => { if (this.IsAlive() && ListGroup.alpha == 0) ListGroup.FadeTo(1, 0.2f); });
    });

    /// <summary>A row for each shop, with some room above the first and below the last.</summary>
    public ListItemContainer OnGetItemByIndex(QimListView listView, int index)
    {
        var (template, width, height) = (nameof(RetailShopListItem), UIController.ScreenSize.X, RowHeight);
        if (index == 0) (template, width, height) = (Header, QimListView.WholeLine, HeaderHeight);
        else if (index > points.Count) (template, width, height) = (Footer, QimListView.WholeLine, FooterHeight);
        // Row 1 holds the first partner, so the place is one above the index in points. Header and
        // footer carry no RetailShopListItem, and the null check skips them before points is read
        // out of range.
        void Fill(int place, SceneObject row) => row.Get<RetailShopListItem>()?.Show(points[place - 1]);
        return listView.MakePlace(index, template, width, height, Fill);
    }

    public void OnPressCategory(int index, mRetailCategory data) => ToCategory(index);

    public void ToCategory(int index)
    {
        // A press on the category already chosen would only fill the same rows again.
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
        // Each option is identified by its name, which Choose compares later, while the numbers
        // are looked up by id. Regions follow their country, set in by a wide space.
        foreach (var country in Data.countries)
        {
            var partners = countryCounts.GetValueOrDefault(country._id ?? "");
            options.Add(new(country.name!, $"{country.displayName.GetValue()} ({partners})", country.name == selectedCountry));
            foreach (var region in country.regions)
            {
                partners = regionCounts.GetValueOrDefault(region._id ?? "");
                options.Add(new(region.name!, $"\u3000{region.displayName.GetValue()} ({partners})", region.name == selectedRegion));
            }
        }
        DropdownUI.Instance.Show("RetailShopListUI__popup_title".Tr(), Choose, options);
    }

    void Choose(DropdownData option)
    {
        (selectedCountry, selectedRegion) = (null, null);
        // Looks through the countries in order and stops at the first that has the name itself or
        // has a region of that name. A country's own name is tested before its regions.
        foreach (var country in Data!.countries)
        {
            if (country.name == option.id) selectedCountry = option.id;
            else if (country.regions.Exists(region => region.name == option.id)) selectedRegion = option.id;
            else continue;
            break;
        }
        // The category goes back to the first before the layout is built for the new place.
        ResetLayout();
        UpdateLayout();
    }
}

public sealed class RetailShopCategoryItem : Behaviour
{
    static readonly SKColor Chosen = SKColor.Parse("267DA1"), Ground = SKColor.Parse("BDE8F5");

    public Text titleText = null!;
    public Image border = null!, bg = null!;
    mRetailCategory data = null!;
    /// <summary>
    /// Position in the screen's category list, sent back on a press so that ToCategory can choose
    /// by it.
    /// </summary>
    int index;

    public void Show(int index, mRetailCategory data, bool isSelected)
    {
        (this.index, this.data) = (index, data);
        owner.SetActive(true);
        titleText.text = data.displayName.GetValue() ?? "";
        titleText.color = isSelected ? Chosen : SKColors.Black;
        (bg.color, border.line) = isSelected ? (Ground, Chosen) : (SKColors.White.WithAlpha(0), SKColors.Black.WithAlpha(77));
    }

    public void OnPress() => RetailShopListUI.Instance.OnPressCategory(index, data);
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

    public void OnPress()
    {
        Cover.Over<mRetailPoint>(next => ViewModel.Instance.GetRetailPoint(data.name ?? "", next), point =>
        {
            // The list closes before the popup opens, and the true passed to the popup makes its
            // Hide open the list again.
            RetailShopListUI.Here?.Hide(0.3f);
            RetailDetailPopupUI.Instance.Show(point, true);
        });
    }
}
