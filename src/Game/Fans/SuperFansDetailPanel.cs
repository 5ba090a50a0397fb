/*
 * Shows one star's news, campaigns, figure, details and ranking in tabs, and holds the slide-up
 * page around such a panel. The order of calls matters: ChangeSuperFans stores the star,
 * SetupTabBar builds the tabs that fit it, and only then is a tab chosen. OnPressTabBar hides the
 * old content, loads what the view model lacks, and ends in UpdatePanelContent, which shows and
 * fills the current tab from selectedSuperFans. The page also passes on purchases, so that an open
 * campaign tab is filled again.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>All about one star, in five tabs. The page of the followed stars has one, and the page of any star.</summary>
public sealed class SuperFansDetailPanel : Behaviour
{
    const int News = 0, Campaign = 1, Outlook = 2, IconDetail = 3, Ranking = 4;

    public Text iconNameText = null!, iconGroupText = null!, iconDescriptionText = null!;
    public SceneObject? closeBottomPanelButton;
    public List<ClickReactUIObject> bottomPanelSlideAreaList = [];
    public QimTabBar3 tabBar = null!;
    public UiObject tabBarGroup = null!;
    public SceneObject newsContent = null!, campaignContent = null!, rankingContent = null!;
    public SceneObject outlookContent = null!, iconDetailContent = null!;
    public QimListView newsListView = null!, missionListView = null!, stageListView = null!, iapShopListView = null!;
    public SceneObject newsGroup = null!, noNewsGroup = null!, missionGroup = null!, iapShopGroup = null!;
    public SceneObject stageGroup = null!, noCampaignGroup = null!;
    public Image outlookImage = null!;
    /// <summary>Gives that picture the shape of the screen.</summary>
    public CanvasRect avatarPreviewFitter = null!;
    public List<SuperFansDetailPanelLinkButton> iconDetailLinkButtons = [];
    public SuperFansDetailPanelRanking rankingPanel = null!;
    public SuperFansIcon detailContentSuperFansIcon = null!;
    public SuperFansBookmarkButton detailContentBookmarkButton = null!;

    mSuperFans selectedSuperFans = null!;
    bool isBookmarked;
    List<mNews> currentIconNews = [];
    List<mGenericMission> genericMissions = [];
    List<mShop> iapShops = [];
    List<mStage> stages = [];

    /// <summary>
    /// Starts at -1 for no tab, so that the first press on any tab differs from it. It outlives a
    /// change of star.
    /// </summary>
    public int currentTabIndex { get; private set; } = -1;
    /// <summary>The figure is shown here, or about to be, and nothing lies over it.</summary>
    public bool isOutlookSeen
        => currentTabIndex == Outlook
            && (!outlookImage.owner.active || Canvas.Under(outlookImage.rect.OnScreen(0.5f, 0.5f)) == outlookImage.owner);

    static ViewModel Model => ViewModel.Instance;

    protected override void Created() => iconNameText.text = iconGroupText.text = "";

    /// <summary>
    /// Only stores the star and writes the names; tabs and content stay the previous star's until
    /// they are set up again. isBookmarked is a copy, so a later change shows in the tabs only
    /// after another call here and to SetupTabBar.
    /// </summary>
    public void ChangeSuperFans(mSuperFans data)
    {
        selectedSuperFans = data;
        iconNameText.text = data.DisplayName;
        iconGroupText.text = data.GroupName == data.DisplayName ? "" : data.GroupName;
        isBookmarked = data.IsBookmarked;
    }

    // ---- tabs

    public void SetupTabBar()
    {
        tabBarGroup.Hide(0);
        var tabs = new List<(string Key, int Index)> { ("news", News), ("campaign", Campaign), ("ranking", Ranking) };
        // Each tab carries its content's number, not its place in the bar. Without a bookmark the
        // bar reads news 0, campaign 1, ranking 4, icon_details 3, so the third button calls
        // OnPressTabBar(4).
        if (isBookmarked) tabs.Add(("outlook", Outlook));
        tabs.Add(("icon_details", IconDetail));
        tabBar.Show(tabs.ConvertAll(tab => new QimTabBar3.Data(("NewSuperFansUI__" + tab.Key).Tr(), () => OnPressTabBar(tab.Index))));
        ShowOnly(-1);
    }

    /// <summary>
    /// Leaves currentTabIndex as it is, so a press on the same tab won't bring the content back;
    /// UpdatePanelContent does.
    /// </summary>
    public void HideContent() => ShowOnly(-1);

    void ShowOnly(int index)
    {
        newsContent.SetActive(index == News);
        campaignContent.SetActive(index == Campaign);
        outlookContent.SetActive(index == Outlook);
        iconDetailContent.SetActive(index == IconDetail);
        rankingContent.SetActive(index == Ranking);
    }

    public void OnPressTabBar(int index)
    {
        if (index == currentTabIndex) return;
        currentTabIndex = index;
        ShowOnly(-1);
        // What is loaded here belongs to the view model and not to one star, so the next star's
        // tab finds it there; ShowNews and ShowCampaign pick out the star's part by its
        // categories.
        if (index == News && Model.news is null) Load(done => Model.GetNews(done, false));
        else if (index == Campaign && Model.missionStatusIsNull) Load(done => Model.GetMissionStatus(null, () =>
        {
            // done is passed on to the second request or called at once, so the panel is filled
            // only when both steps are over.
            if (Model.snapCampaignsIsNull) Model.GetSnapCampaigns(done);
            else done();
        }));
        else UpdatePanelContent();
    }

    /// <summary>The player may be elsewhere when it has come.</summary>
    void Load(Action<Action> load)
    {
        // UpdatePanelContent reads currentTabIndex when it is called: if news arrive while Ranking
        // is chosen, Ranking is filled and not News.
        Cover.Over(this, load, UpdatePanelContent);
    }

    public void UpdatePanelContent()
    {
        ShowOnly(currentTabIndex);
        switch (currentTabIndex)
        {
            case News: ShowNews(); break;
            case Campaign: ShowCampaign(); break;
            case Outlook: ShowOutlook(); break;
            case IconDetail: ShowIconDetail(); break;
            case Ranking: ShowRanking(); break;
        }
    }

    /// <summary>
    /// The content is inactive while it is loading or hidden, and then the purchase is left to the
    /// next ShowCampaign.
    /// </summary>
    public void UpdateLayoutAfterIAP() { if (currentTabIndex == Campaign && campaignContent.isActive) ShowCampaign(); }

    // ---- what they hold

    public void ShowNews()
    {
        currentIconNews = Model.GetNewsByFanCategories(selectedSuperFans.categories);
        List(newsListView, newsGroup, currentIconNews, "NewsSuperFansNewListItem", new(335, 221),
            (NewsListItem row, mNews item) => row.Show(item, selectedSuperFans._id ?? ""));
        noNewsGroup.SetActive(currentIconNews.Count == 0);
    }

    public void ShowCampaign()
    {
        var categories = selectedSuperFans.categories;
        genericMissions = Model.GetGenericMissionsByFanCategories(categories);
        iapShops = Model.GetShopsByFanCategories("iap", categories);
        stages = DataCollection.GetStagesByFanCategories(categories);
        List(missionListView, missionGroup, genericMissions, "NewSuperFansDetailMissionListItem", new(249, 163),
            (SuperFansDetailMissionListItem row, mGenericMission mission) => row.Show(mission, selectedSuperFans));
        List(iapShopListView, iapShopGroup, iapShops, "NewSuperFansDetailIapShopListItem", new(249, 250),
            (NewSuperFansDetailIapShopListItem row, mShop shop) => row.Show(shop));
        List(stageListView, stageGroup, stages, "SuperFansDetailStageListItem", new(249, 166),
            (SuperFansDetailStageListItem row, mStage stage) => row.Show(stage));
        // The three counts are added before the comparison: 0 missions, 2 shops and 0 stages make
        // 2, so only the shop group is seen.
        noCampaignGroup.SetActive(genericMissions.Count + iapShops.Count + stages.Count == 0);
    }

    /// <summary>A group without entries is not there.</summary>
    static void List<TRow, T>(QimListView view, SceneObject group, List<T> entries, string template, Vector2 size, Action<TRow, T> show)
        where TRow : Behaviour
    {
        group.SetActive(entries.Count > 0);
        if (entries.Count == 0) return;
        // The callback keeps the list it was given, so a later change of the panel's field doesn't
        // reach these rows.
        view.Show(entries.Count, template, size.X, size.Y, (index, item) =>
        {
            if (index < entries.Count) show(item.Get<TRow>()!, entries[index]);
        });
    }

    /// <summary>The eye of the picture needs a moment: until then the last one who stood there would show.</summary>
    public void ShowOutlook()
    {
        avatarPreviewFitter.aspect = Common.GetScreenSize().X / Common.GetScreenSize().Y;
        FansRenderTextureCamera.Here?.ShowIn(outlookImage);
        outlookImage.owner.SetActive(false);
        // Without a camera there is no figure to show, and the picture stays hidden.
        if (!FansRenderTextureCamera.HasInstance) return;
        Common.Delay(101, () => { if (outlookImage.IsAlive()) outlookImage.owner.SetActive(true); });
    }

    public void ShowIconDetail()
    {
        iconDescriptionText.text = selectedSuperFans.descriptionContentName is { Length: > 0 } name ? name.ContentTr(true) : "";
        WidgetList.Show(iconDetailLinkButtons, selectedSuperFans.links ?? [], (button, link) => button.Show(link));
        detailContentSuperFansIcon.Show(selectedSuperFans, null);
        detailContentBookmarkButton.Show(selectedSuperFans);
        rect.RefreshContentFitter(waitEndOfFrame: true);
    }

    /// <summary>
    /// Setup empties the rankings, so each showing of this tab starts again at the weekly list and
    /// its first page.
    /// </summary>
    public void ShowRanking() => rankingPanel.Setup(selectedSuperFans._id ?? "");

    public void OnPressEditOutlook() => NewSuperFansEditAvatarUI.Instance.Show(selectedSuperFans);
}

/// <summary>The page of any star, followed or not.</summary>
public sealed class NewSuperFansDetailUI : BaseSlideUpUI<NewSuperFansDetailUI>
{
    public SuperFansDetailPanel detailPanel = null!;

    protected override void Created()
    {
        base.Created();
        // The event is static and would keep this page and call it after its end, so Destroyed
        // must take the handler off again.
        PurchasesListener.Bought += UpdateLayoutAfterIAP;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        PurchasesListener.Bought -= UpdateLayoutAfterIAP;
    }

    public void Show(mSuperFans data)
    {
        Show(0.3f);
        detailPanel.ChangeSuperFans(data);
        detailPanel.SetupTabBar();
        detailPanel.tabBarGroup.Show(0);
        // The page can be opened again with tab 0 still current, and OnPressTabBar(0) would then
        // return at once and leave the content hidden. From -1 or any other tab the press does the
        // work, loading included.
        if (detailPanel.currentTabIndex == 0) detailPanel.UpdatePanelContent();
        else detailPanel.OnPressTabBar(0);
        RefreshContentFitters();
        Common.Delay(1, () => { if (this.IsAlive()) detailPanel.tabBar.UpdateLine(false); });
        if (data.GetPlayerSuperFansData()?.avatar is { } avatar && FansSceneCore.HasInstance)
            FansSceneCore.Instance.ChangeAvatar(avatar, data.GetImageUrl(), false);
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        // Show may have put this star's avatar into the scene, so the home page, if there is one,
        // takes the stage again.
        NewSuperFansHomeUI.Here?.ShowOnStage();
    }

    public void UpdateLayoutAfterIAP() => detailPanel.UpdateLayoutAfterIAP();
}
