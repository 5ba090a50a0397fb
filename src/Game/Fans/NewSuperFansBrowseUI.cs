/*
 * Lets the player find stars through three screens built on the same list base. The browse screen
 * leads to the other two: its banners and type buttons open IconListUI with a ready list, and its
 * search button opens SearchIconUI over all stars. Each screen takes isFromRegister and hands it
 * on. In that case a press on a popular star picks or drops it instead of opening its details.
 */
namespace Streetlore;

/// <summary>Where one finds stars to follow: by group, by what they do, or among the best loved.</summary>
public sealed class NewSuperFansBrowseUI : SuperFansListUI<NewSuperFansBrowseUI>
{
    public Text titleText = null!;
    public SceneObject backButton = null!, popularGroup = null!, bookmarkButton = null!;
    public QimCarousel bannerCarousel = null!;
    public List<SuperFansIcon> superFansIcons = [];
    public List<NewSuperFansBrowseTypeListItem> typeListItems = [];

    List<mFansCategory> featuredCategories = [];

    /// <summary>
    /// While the popular group is hidden its widgets must not count as icons, though the list still
    /// holds them.
    /// </summary>
    protected override IEnumerable<SuperFansIcon> Icons => popularGroup.isActive ? superFansIcons : [];

    public void Show(bool isFromRegister)
    {
        Show(0.3f);
        titleText.text = (isFromRegister ? "NewSuperFansBrowseUI__title_first_time" : "NewSuperFansBrowseUI__title").Tr();
        backButton.SetActive(!isFromRegister);
        bookmarkButton.SetActive(!isFromRegister);
        // Stored before the carousel is shown, because InitBannerItem looks up each banner in this
        // list by its index.
        featuredCategories = DataCollection.GetFeaturedFansCategories();
        bannerCarousel.Show(featuredCategories.Count, "IconListBannerListItem", 343, 184, InitBannerItem);
        // Without game configs the count is 0, so nothing is taken and the group is hidden.
        var popular = DataCollection.GetSuperFans().Take(ViewModel.Instance.gameConfigs?.newSuperFansBrowseUIShowIconCount ?? 0).ToList();
        popularGroup.SetActive(popular.Count > 0);
        WidgetList.Show(superFansIcons, popular, (icon, fans) => icon.Show(fans, OnPressSuperFansIcon));
        if (isFromRegister) SelectIconPanelUI.Instance.Show(true);
        Listen(isFromRegister);
        // Runs after the panel is open and the icons have their stars, since the marks need both.
        // Take leaves out widgets beyond the popular stars: with 6 stars and 8 widgets, the last 2
        // are not asked for their data.
        if (isFromRegister)
            foreach (var icon in superFansIcons.Take(popular.Count)) icon.SetSelected(SelectIconPanelUI.Instance.IsSelected(icon.data));
        WidgetList.Show(typeListItems, ViewModel.Instance.iconTypeDatas ?? [], (item, type) => item.Show(isFromRegister, type));
    }

    void InitBannerItem(int index, SceneObject item)
        => item.Get<IconListBannerListItem>()!.Show(isFromRegister, featuredCategories[index]);

    /// <summary>Nothing here tells who is followed.</summary>
    public override void UpdateLayoutAfterBookmark() { }

    void OnPressSuperFansIcon(SuperFansIcon icon)
    {
        if (isFromRegister) PickOrDrop(icon);
        else NewSuperFansDetailUI.Instance.Show(icon.data);
    }

    public void OnPressSearch() => SearchIconUI.Instance.Show(DataCollection.GetSuperFans(), isFromRegister);
    public void OnPressBookmark() => SuperFansMyListUI.Instance.Show(0.3f);
}

/// <summary>A button that lists all stars of one kind, such as singers.</summary>
public sealed class NewSuperFansBrowseTypeListItem : Behaviour
{
    public CustomRawImage buttonImage = null!;
    public Text nameText = null!;
    mIconTypeData data = null!;
    bool isFromRegister;

    public void Show(bool isFromRegister, mIconTypeData data)
    {
        (this.isFromRegister, this.data) = (isFromRegister, data);
        owner.SetActive(true);
        buttonImage.SetImageUrl(data.buttonImageUrl);
        nameText.text = data.displayName?.GetValue() ?? "";
    }

    /// <summary>
    /// The stars are looked up by the type's own name, while the title is the text on the button,
    /// which is empty when there is no display name.
    /// </summary>
    public void OnPress() => IconListUI.Instance.Show(isFromRegister, nameText.text, DataCollection.GetSuperFansByType(data.name));
}

/// <summary>A banner that lists all stars of one group.</summary>
public sealed class IconListBannerListItem : ListItem
{
    public CustomRawImage image = null!;
    public Text nameText = null!;
    mFansCategory data = null!;
    bool isFromRegister;

    public void Show(bool isFromRegister, mFansCategory data)
    {
        (this.isFromRegister, this.data) = (isFromRegister, data);
        Show();
        image.SetImageUrl(data.images.FirstOrDefault());
        nameText.text = data.data?.displayName?.GetValue() ?? "";
    }

    public void OnPress() => IconListUI.Instance.Show(isFromRegister, nameText.text, DataCollection.GetSuperFansByCategory(data.name));
}

/// <summary>
/// Lists the stars its caller hands over, under the caller's title; a search from here stays within
/// that list.
/// </summary>
public sealed class IconListUI : SuperFansListUI<IconListUI>
{
    public Text titleText = null!;
    public QimListView listView = null!;
    List<mSuperFans> superFans = [];

    /// <summary>
    /// Rows come and go with the list view, so the icons are gathered from the active ones at each
    /// call instead of being kept.
    /// </summary>
    protected override IEnumerable<SuperFansIcon> Icons => listView.GetActiveChildren<IconListListItem>().Select(row => row.superFansIcon);

    public void Show(bool isFromRegister, string title, List<mSuperFans> superFans)
    {
        this.superFans = superFans;
        Show(0.3f);
        titleText.text = title;
        Listen(isFromRegister);
        UpdateListView();
    }

    void UpdateListView()
        => listView.Show(superFans.Count, "IconListListItem", 375, 72, (index, item) => InitRow(item, superFans[index]), false);

    public override void UpdateLayoutAfterBookmark() => UpdateListView();
    public void OnPressSearch() => SearchIconUI.Instance.Show(superFans, isFromRegister);
}

/// <summary>Finds stars by what they and their groups are called, in both languages.</summary>
public sealed class SearchIconUI : SuperFansListUI<SearchIconUI>
{
    public InputField searchInputField = null!;
    public SceneObject searchIcon = null!, clearButton = null!, nothingHere = null!;
    public Text nothingHereText = null!;
    public QimListView listView = null!;

    /// <summary>
    /// The first list is the whole field to search and stays as given; the second holds the
    /// matches. Each search starts from the first, so taking letters away can bring stars back.
    /// </summary>
    List<mSuperFans> superFans = [], searchedSuperFans = [];

    protected override IEnumerable<SuperFansIcon> Icons => listView.GetActiveChildren<SuperFansIconRow>().Select(row => row.superFansIcon);

    public void Show(List<mSuperFans> superFans, bool isFromRegister)
    {
        this.superFans = superFans;
        Show(0.3f);
        searchIcon.SetActive(true);
        clearButton.SetActive(false);
        Listen(isFromRegister);
        UpdateListView();
        searchInputField.Focus();
    }

    /// <summary>
    /// The icon and the clear button change at once, but the search waits and runs only if the
    /// field still holds the same text. When "a" becomes "ab" before the delay ends, the call for
    /// "a" drops out.
    /// </summary>
    public void OnValueChanged(string value)
    {
        searchIcon.SetActive(value == "");
        clearButton.SetActive(value != "");
        // a quick writer is asked once
        Common.Delay(1, () => { if (this.IsAlive() && searchInputField.text == value) Search(value); });
    }

    void Search(string value)
    {
        // An empty value is contained in every text, so a cleared field lists all stars that have
        // a keyword. Without the first test those with an empty keyword would turn up then as
        // well.
        searchedSuperFans = superFans.FindAll(fans => fans.SearchKeyword != ""
            && fans.SearchKeyword.Contains(value, StringComparison.OrdinalIgnoreCase));
        UpdateListView();
    }

    void UpdateListView()
    {
        listView.Show(searchedSuperFans.Count, "SuperFansIconRow", 343, 72, (index, item) => InitRow(item, searchedSuperFans[index]));
        nothingHere.SetActive(searchedSuperFans.Count == 0);
        nothingHereText.text = (searchInputField.text == "" ? "SearchIconUI__who" : "SearchIconUI__nobody").Tr();
    }

    public override void UpdateLayoutAfterBookmark() => UpdateListView();
    public void OnPressClear() => searchInputField.text = "";
}
