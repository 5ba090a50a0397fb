/*
 * Fills the menu page with news, banners, groups and draws from the view model, and leads on to
 * the other pages. Show does all the filling, so data that changes while the page is open is not
 * drawn until it is called again, save for the profile and red dots, which have their own update
 * methods. The news dot rests on a stored mark: Hide writes the newest entry's createdAt, and
 * UpdateRedDot compares with it.
 */
namespace Streetlore;

/// <summary>From the stars to everything else: news, groups, draws and the player's own things.</summary>
public sealed class SuperFansHomeMenuUI : BaseUI<SuperFansHomeMenuUI>
{
    public CustomRawImage profilePicImage = null!;
    public RedDot giftBoxRedDot = null!, newsRedDot = null!;
    public QimCarousel newsCarousel = null!, bannerCarousel = null!;
    public List<NewSuperFansBrowseTypeListItem> typeListItems = [];
    public QimListView gachaListView = null!;

    /// <summary>
    /// Taken at Show and used by the carousel and by Hide, so if the view model gets another list
    /// meanwhile, Hide marks only what was offered here.
    /// </summary>
    List<mNews> news = [];

    static ViewModel Model => ViewModel.Instance;

    public override void Show(float sec)
    {
        base.Show(sec);
        UpdateProfile();
        UpdateRedDot();
        news = Model.publicNews ?? [];
        // With 5 wanted and 3 there, 3 are shown, so the index stays inside the list; without
        // configs the count is 0.
        newsCarousel.Show(Math.Min(Model.gameConfigs?.newsBannerCount ?? 0, news.Count), "SuperFansHomeMenuNewsListItem", 343, 213,
            (index, item) => item.Get<SuperFansHomeMenuNewsListItem>()!.Show(news[index]));
        var categories = DataCollection.GetFeaturedFansCategories();
        bannerCarousel.Show(categories.Count, "IconListBannerListItem", 343, 184,
            (index, item) => item.Get<IconListBannerListItem>()!.Show(false, categories[index]));
        WidgetList.Show(typeListItems, Model.iconTypeDatas ?? [], (item, type) => item.Show(false, type));
        var gachas = Model.GetActiveShops("draw");
        gachaListView.Show(gachas.Count, "GachaListListItem", 225, 377,
            (index, item) => item.Get<GachaListListItem>()!.Show(gachas[index]));
    }

    /// <summary>Who has looked here has seen what is new.</summary>
    public override void Hide(float sec)
    {
        base.Hide(sec);
        // Takes the first entry as the newest. With no news it returns early, and the stored mark
        // stays as it was.
        if (news is not [var newest, ..]) return;
        StorageService.SetString("lastNewsId", newest.createdAt);
        // Comes after the mark is stored, so that the dots are worked out from the new one.
        Common.UpdateAllRedDots();
    }

    public void UpdateProfile()
    {
        var picture = Model.player?.profileImage;
        profilePicImage.owner.parent!.SetActive(picture.NotEmpty());
        if (picture.NotEmpty()) profilePicImage.SetImageUrl(picture);
    }

    public void UpdateRedDot()
    {
        if (Model.gifts is { Count: > 0 } gifts) giftBoxRedDot.Show(gifts.Count);
        else giftBoxRedDot.Hide();
        // Tests for a different mark, not a later one, so the dot also goes on if the newest entry
        // was withdrawn and an older one now leads. The 1 is fixed and doesn't count the unread.
        if (Model.publicNews is [var newest, ..] && newest.createdAt != StorageService.GetString("lastNewsId")) newsRedDot.Show(1);
        else newsRedDot.Hide();
    }

    public void OnPressSetting() => SettingUI.Instance.Show(0.3f);
    public void OnPressScan() => ScanUI.Instance.Show(0.3f);
    public void OnPressGiftBox() => Common.HandleRedirect("giftBox");
    public void OnPressProfile() => Common.HandleRedirect("profile");
    public void OnPressNews() => NewsUI.Instance.Show(0.3f);
    public void OnPressBookmark() => SuperFansMyListUI.Instance.Show(0.3f);
    public void OnPressSearch() => SearchIconUI.Instance.Show(DataCollection.GetSuperFans(), false);
    public void OnPressOther() => NewMenuUI.Instance.Show(0.3f);
    public void OnPressGachaDetail() => Common.HandleRedirect("drawShop");
}

public sealed class SuperFansHomeMenuNewsListItem : ListItem
{
    public CustomRawImage image = null!;
    public Text titleText = null!;
    mNews data = null!;

    public void Show(mNews data)
    {
        this.data = data;
        Show();
        titleText.text = data.subject.GetValue() ?? "";
        image.SetImageUrl(data.coverImage);
    }

    public void OnPress() => NewsDetailUI.Instance.Show(data, "");
}
