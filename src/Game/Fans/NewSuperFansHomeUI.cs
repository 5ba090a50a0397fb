/*
 * Drives the home page of the followed stars. Show fills the icon row from the model, selects the
 * first star and then hands it to ChangeSuperFans, the path by which a pressed icon takes over the
 * page too. That method moves the selection first, because the stage, shops, points, red dots,
 * rank and quiz are then drawn from it. Answers about rank and quizzes, and purchases, come back
 * through UpdateFansUI and UpdateLayoutAfterIAP, which look at whoever is selected by then. While
 * no star is selected, most of these steps return early.
 */
using System.Globalization;

namespace Streetlore;

/// <summary>The page of the stars whom the player follows: one stands on the stage, and everything around is about them.</summary>
public sealed partial class NewSuperFansHomeUI : FollowingUI<NewSuperFansHomeUI>
{
    const float IconSize = 62, IconSpacing = 8, MostIcons = 3.2f;
    const int SwitchPause = 500;

    public SceneObject gachaButton = null!, gachaButtonTitle = null!, catalogButton = null!, iapButton = null!;
    public GachaItemTag gachaItemTag = null!;
    public UiObject leftGroup = null!, rightGroup = null!;
    public QimListView iconListView = null!;
    public SuperFansPreviewButton previewButton = null!;
    public RedDot menuRedDot = null!, chatroomRedDot = null!;
    public NewSuperFansHomeQuestionButton questionButton = null!;
    public SceneObject rankingGroup = null!, tutorialButton = null!;
    public Text rankingText = null!;

    public mPlayerSuperFans? selectedPlayerSuperFans { get; private set; }
    List<mPlayerSuperFans> bookmarkedPlayerSuperFans = [];
    /// <summary>
    /// These hold the categories of the selected star, not shop names. Fill writes them, and the
    /// redirects below join them with commas; a list is empty when the model has nothing on offer
    /// for those categories.
    /// </summary>
    readonly List<string> drawShops = [], catalogs = [], iapShops = [];
    bool needToGetPlayerData = true, canChangeIcon = true;

    static ViewModel Model => ViewModel.Instance;
    mSuperFans? Selected => selectedPlayerSuperFans?.data;

    protected override void Created()
    {
        base.Created();
        foreach (var area in iconDetailPanel.bottomPanelSlideAreaList) area.OnDrag += OnDragMenu;
        // The event belongs to the type and not to this page, so Destroyed has to take the handler
        // off again; otherwise a purchase would call a page that is gone.
        PurchasesListener.Bought += UpdateLayoutAfterIAP;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        PurchasesListener.Bought -= UpdateLayoutAfterIAP;
    }

    public override void Show(float sec)
    {
        base.Show(sec);
        SetUpBottomPanel();
        tutorialButton.SetActive(TutorialCard is not null);
        SoundManager.PlayBgm(SoundManager.BgmType.SuperFans);
        // Must come before the selection below, since it refills bookmarkedPlayerSuperFans, from
        // which the first star is taken.
        ShowIcons(scrollToFront: true);
        SetSelectedPlayerSuperFans(bookmarkedPlayerSuperFans.FirstOrDefault());
        Common.Delay(0, () =>
        {
            // The page may be gone when the delayed call runs, and a player who follows nobody has
            // no selection; in both cases the stage is left as it is.
            if (!this.IsAlive() || Selected is not { } fans) return;
            ChangeSuperFans(fans);
            FansSceneCore.Here?.SwitchStatusForFigureDisplay(FanPageState.Home);
        });
        iconDetailPanel.SetupTabBar();
        UpdateRemainLikeText();
        GetLikes();
        GetPlayerData();
        DeepLinkService.CheckAndHandleAbsoluteURL("afterLoginOrRegister");
    }

    /// <summary>Gifts and news are fetched once; the red dots follow by themselves.</summary>
    void GetPlayerData()
    {
        if (!needToGetPlayerData) return;
        // Falls before the requests go out, so that showing the page again while they are under
        // way does not send them twice.
        needToGetPlayerData = false;
        if (Model.gifts is null) Model.GetGifts(_ => { }, false);
        if (Model.news is null) Model.GetNews(() => { }, false);
    }

    // ---- the row of stars

    void ShowIcons(bool scrollToFront)
    {
        bookmarkedPlayerSuperFans = Model.GetBookmarkedPlayerSuperFans();
        // The row grows with the number of stars up to 3.2 places of 70 each: two stars make it
        // 140 wide, five make it 224. The strip of a fourth icon that remains visible hints that
        // the row scrolls.
        iconListView.rect.sizeDelta = new(MathF.Min(bookmarkedPlayerSuperFans.Count, MostIcons) * (IconSize + IconSpacing), IconSize);
        iconListView.Show(bookmarkedPlayerSuperFans.Count, "NewSuperFansHomeSuperFansIcon", IconSize, IconSize, InitIconItem,
            scrollToFront);
    }

    void InitIconItem(int index, SceneObject item)
    {
        if (bookmarkedPlayerSuperFans.ElementAtOrDefault(index)?.data is not { } fans) return;
        var icon = item.Get<SuperFansIcon>()!;
        icon.Show(fans, OnPressSuperFansIcon);
        // Names decide who is selected, not object identity, so the mark survives when the model
        // hands out new records for the same stars.
        icon.SetSelected(fans.name == Selected?.name);
    }

    void OnPressSuperFansIcon(SuperFansIcon superFansIcon)
    {
        // For the length of SwitchPause after a switch, presses on icons do nothing, not even open
        // the panel, so quick taps cannot start one change of figure after another.
        if (!canChangeIcon) return;
        if (superFansIcon.data.name == Selected?.name)
        {
            // A press on the star who is already selected opens or closes the bottom panel instead
            // of loading the star again.
            UpdateBottomPanel(!isBottomPanelOpening, true);
            return;
        }
        ChangeSuperFans(superFansIcon.data);
        canChangeIcon = false;
        Common.Delay(SwitchPause, () => canChangeIcon = true);
    }

    void SetSelectedPlayerSuperFans(mPlayerSuperFans? data)
    {
        // Stored even when null, which clears the selection; the detail panel then keeps its last
        // content, as it is only told of a star with data.
        selectedPlayerSuperFans = data;
        if (data?.data is { } fans) iconDetailPanel.ChangeSuperFans(fans);
    }

    void ChangeSuperFans(mSuperFans data)
    {
        // The star is looked up among the followed ones by name. If it is not there, the method
        // leaves before anything has changed, so selection and page stay in step.
        if (Model.GetBookmarkedPlayerSuperFansByName(data.name ?? "") is not { } selected) return;
        SetSelectedPlayerSuperFans(selected);
        // Reaches only the icons that are active now; those set up later get their mark from
        // InitIconItem.
        foreach (var icon in iconListView.GetActiveChildren<SuperFansIcon>()) icon.SetSelected(icon.data.name == data.name);
        ShowOnStage();

        var draws = Model.GetShopsByFanCategories("draw", data.categories);
        Fill(drawShops, data, draws.Count > 0, gachaButton);
        gachaItemTag.Show(draws.ConvertAll(shop => shop.name ?? ""), isTagged => gachaButtonTitle.SetActive(!isTagged));
        Fill(catalogs, data, Model.GetCatalogBooksByFanCategories(data.categories).Count > 0, catalogButton);
        UpdateLayoutAfterIAP();
        UpdatePointText(true, false);
        UpdatePanelContent();
        previewButton.Show(selected.avatar, OnPressPreview);
        UpdateRedDot();
        UpdateFansUI();
        GetFansData();
        iconHeartParticle.SetActive(false);
    }

    /// <summary>The figure and its wallpaper: pages of other stars show theirs in the same place.</summary>
    public void ShowOnStage()
    {
        if (selectedPlayerSuperFans is not { data: { } star } fans) return;
        FansSceneCore.Here?.ChangeAvatar(fans.avatar, star.GetImageUrl(), false);
        FansWallpaper.Here?.SetWallPaper(fans.wallpaper?.data?.image);
        FansRenderTextureCamera.Here?.UpdateRenderTexture();
    }

    /// <summary>A button leads to all that the categories of the star offer, and only shows when there is anything.</summary>
    static void Fill(List<string> list, mSuperFans fans, bool hasAny, SceneObject button)
    {
        list.Clear();
        // Categories without a value are dropped here, so the joined text of a redirect has no
        // gaps from them.
        if (hasAny) list.AddRange(fans.categories.OfType<string>());
        button.SetActive(hasAny);
    }

    /// <summary>Other stars are followed now, or in another order: the one on the stage stays, if it can.</summary>
    public override void UpdateLayoutAfterBookmark()
    {
        if (selectedPlayerSuperFans is null) return;
        var name = Selected?.name;
        ShowIcons(scrollToFront: false);
        // The row now holds fresh records, so the star is found again by name and the stage needs
        // no reload. If the star is no longer followed, the first of the row takes over through
        // ChangeSuperFans; with an empty row the old selection remains.
        if (bookmarkedPlayerSuperFans.Find(fans => fans.data?.name == name) is { } same)
        {
            selectedPlayerSuperFans = same;
            previewButton.Show(same.avatar, OnPressPreview);
            // The first argument is true only when points were gained: with 100 shown, a record of
            // 120 gives true, one of 100 or 80 gives false.
            UpdatePointText(same.points > _shownPoints, false);     // more than hearts bring some: missions, right answers
        }
        else if (bookmarkedPlayerSuperFans.FirstOrDefault()?.data is { } first) ChangeSuperFans(first);
    }

    public void UpdateLayoutAfterIAP()
    {
        if (Selected is not { } fans) return;
        Fill(iapShops, fans, Model.GetShopsByFanCategories("iap", fans.categories).Count > 0, iapButton);
        iconDetailPanel.UpdateLayoutAfterIAP();
    }

    // ---- rank, quiz and red dots

    public void GetFansData()
    {
        GetFansPlayerRank();
        GetFansPlayerQuizzes();
    }

    /// <summary>
    /// UpdateFansUI reads the model by the fanID selected at that moment, so a late answer for a
    /// star the player has left cannot appear under the next one.
    /// </summary>
    public void GetFansPlayerRank() => Model.GetFansPlayerRank(selectedPlayerSuperFans?.fanID ?? "", UpdateFansUI);
    public void GetFansPlayerQuizzes() => Model.GetFansPlayerQuizzes(selectedPlayerSuperFans?.fanID ?? "", UpdateFansUI);

    public void UpdateFansUI()
    {
        if (!this.IsAlive() || selectedPlayerSuperFans is not { } fans) return;
        var rank = Model.playerFanRanks.GetValueOrDefault(fans.fanID ?? "");
        rankingGroup.SetActive(rank is not null);
        // A rank of -1 is written as a dash, 12 as "12"; without any entry the whole group has
        // been hidden above.
        if (rank is not null) rankingText.text = rank.playerRank == -1 ? "-" : $"{rank.playerRank}";
        UpdateQuestionButton();
    }

    public void UpdateQuestionButton()
    {
        var quizzes = Model.fansQuizResponses.GetValueOrDefault(selectedPlayerSuperFans?.fanID ?? "");
        // The running quiz counts first, then one whose reward is still to be fetched; with
        // neither, the button disappears.
        if ((quizzes?.currentQuiz ?? quizzes?.unredeemedQuiz) is not null) questionButton.Show(quizzes!);
        else questionButton.owner.SetActive(false);
    }

    public void UpdateRedDot()
    {
        if (NewMenuUI.NeedShowRedDot()) menuRedDot.Show(1);
        else menuRedDot.Hide();
        if (selectedPlayerSuperFans?.HasNewChatroomContent == true) chatroomRedDot.Show(1);
        else chatroomRedDot.Hide();
    }

    // ---- where the buttons lead

    public void OnPressGacha() => Common.HandleRedirect("drawShop", gachaItemTag.closestToFreeBrandName, string.Join(",", drawShops));
    public void OnPressCatalog() => Common.HandleRedirect("catalog", string.Join(",", catalogs));
    public void OnPressIap() => Common.HandleRedirect("shop", "iap", string.Join(",", iapShops));
    public void OnPressChatroom() { if (Selected is { } fans) SuperFansChatroomUI.Instance.Show(fans); }
    public void OnPressAddIcon() => NewSuperFansBrowseUI.Instance.Show(false);

    /// <summary>
    /// The key is the name of this class, so renaming the class also changes which tutorial card is
    /// looked up.
    /// </summary>
    static mNewTutorial? TutorialCard => Model.newTutorials.GetValueOrDefault(nameof(NewSuperFansHomeUI));
    public void OnPressTutorial() { if (TutorialCard is { } card) NewTutorialUI.Instance.Show(card); }

    public void OnPressMenu() => SuperFansHomeMenuUI.Instance.Show(0.3f);

    void OnPressPreview()
    {
        if (Selected is not { } fans) return;
        // The page only hides and waits; the callback given to the preview brings it back and
        // returns the scene to its home state.
        Hidden(0.3f);
        SuperFansPreviewUI.Instance.Show(fans, () =>
        {
            if (!this.IsAlive()) return;
            Display(0.3f);
            FansSceneCore.Instance.SwitchStatusForFigureDisplay(FanPageState.Home);
        });
    }

    /// <summary>
    /// Groups of three with commas whatever the language of the device: 1234567 becomes
    /// "1,234,567".
    /// </summary>
    static string Write(int number) => number.ToString("N0", CultureInfo.InvariantCulture);
}

/// <summary>There is something to look at only where the player has the figure.</summary>
public sealed class SuperFansPreviewButton : Behaviour
{
    Action? onPress;

    public void Show(mSuperFansAvatar? data, Action onPress)
    {
        this.onPress = onPress;
        // A missing avatar counts as not owned, so null hides the button as well.
        owner.SetActive(data?.IsOwned == true);
    }

    public void OnPress() => onPress?.Invoke();
}
