/*
 * Lists the game's screens as steps of one play-through, each with an action that opens it by a
 * redirect, by its own Show or by a press on something already there. Screens.Draw picks pages
 * from All by room, and its Visit runs their actions in list order, calling Clear first unless a
 * page stays. Many actions lean on what earlier pages left behind, such as an open screen, a
 * loaded scene or data in the ViewModel, so moving an entry can break those after it. The methods
 * below All hold the longer steps, and later moves the server's clock on.
 */
namespace Streetlore.Gallery;

/// <param name="Room">Its folder in content/ui.</param>
/// <param name="Open">What a player would press.</param>
/// <param name="Stays">It lies over the page before it.</param>
sealed record Page(string Room, string Name, Action Open, bool Stays = false);

/// <summary>Every screen of the game, in the order in which one player can see them all.</summary>
static class Pages
{
    /// <summary>
    /// A property and not a field, like those below it: Screens.Draw reads All before it makes a
    /// Host, so these lookups have to wait until an action runs.
    /// </summary>
    static ViewModel Model => ViewModel.Instance;
    static mSuperFans Star => DataCollection.GetSuperFansByName("dodo")!;
    /// <summary>
    /// Clear spares this screen, so once EnterClub has loaded its scene the later pages of the room
    /// can go on pressing its parts.
    /// </summary>
    static NewSuperFansHomeUI Fans => NewSuperFansHomeUI.Instance;
    static BoxHomeUI Home => BoxHomeManager.Instance.UI;

    /// <summary>
    /// The redirect runs when the page is opened, not when the list is built. The data names the
    /// thing to show, as ho_stall does for shopDetail, and is null for ways that need none.
    /// </summary>
    static Page To(string room, string name, string way, string? data = null) => new(room, name, () => Common.HandleRedirect(way, data));

    /// <summary>
    /// Draw may be asked for one room only, and then the pages of the other rooms do not run, so
    /// what a page relies on has to come from its own room. A page that stays needs its forerunner
    /// directly: "a twist" presses the draw button of the machine that the entry before it opened.
    /// </summary>
    public static readonly Page[] All =
    [
        new("account", "landing", () => LandingScreenUI.Instance.Show()),
        new("account", "register", () => RegisterUI.Instance.Show(0.3f)),
        new("account", "terms", () => TncPopupUI.Instance.Show(Nothing), Stays: true),
        new("account", "sign in", () => LoginUI.Instance.Show(0.3f)),
        new("account", "forgotten", () => ForgetPasswordUI.Instance.Show(false)),
        new("account", "new password", () => ResetPasswordUI.Instance.Show(false)),
        new("account", "welcome", () => OnboardingUI.Instance.Show()),
        new("account", "verify", () => VerifyAccountUI.Instance.Show(false)),
        new("account", "code", () => VerifyPhoneUI.Instance.Show(false, "+852 9123 4567", null)),
        new("account", "verified", () => VerifySuccessfulUI.Instance.Show(false)),
        To("account", "profile", "profile"),
        new("account", "link e-mail", () => ProfileUI.Instance.OnPressLinkEmail(), Stays: true),
        new("account", "skills", () => SkillUI.Instance.Show(0.3f)),
        new("account", "settings", () => SettingUI.Instance.Show(0.3f)),
        new("account", "log out", () => SettingUI.Instance.OnPressLogout(), Stays: true),
        To("account", "club", "linkMerchant", "goldendragon"),
        To("account", "friend", "referral", "sunny_books"),
        new("account", "season ticket", () => LinkMemberUI.Instance.Show(null, null, "", "", null)),
        new("account", "sign in here", () => LoginPanelUI.Instance.Show(Nothing)),

        new("popups", "question", () => UIController.Instance.ShowPopup("leave".Tr(), "logout_confirm".Tr(), [new("logout".Tr(), Nothing)], true)),
        new("popups", "failure", () => PopupUI.Instance.ShowWithErrorIcon("logout_guest_confirm".Tr(), PopupUI.CancelAnd(new("understand".Tr(), Nothing), true, null), true)),
        new("popups", "centre", () => CenterPopupUI.Instance.Show("leave".Tr(), "logout_confirm".Tr(), "logout_guest_confirm".Tr(), PopupUI.CancelAnd(new("understand".Tr(), Nothing), true, null))),
        new("popups", "text", () => TextPopupUI.Instance.Show("leave".Tr(), "logout_guest_confirm".Tr(), "understand".Tr())),
        new("popups", "picture", () => NewPopupUI.Instance.Show("leave".Tr(), "logout_confirm".Tr(), "model:models/items/gift_box", "understand".Tr(), Nothing, true)),
        new("popups", "word", () => InputTextPopupUI.Instance.Show("leave".Tr(), "", "", "cancel".Tr(), null, "understand".Tr(), null)),
        new("popups", "tip", () => TipsUI.Instance.Show([.. DataCollection.GetTipsByName("adventure_here")!], ["adventure_here"])),
        new("popups", "letter", () => LetterUI.Instance.Show("123456")),
        new("popups", "toast", () => ToastUI.Instance.Show("logout_confirm".Tr(), 9)),

        To("shops", "packs", "shop"),
        new("shops", "shops", () => NewShopUI.Instance.Show("item", null)),
        To("shops", "stall", "shopDetail", "ho_stall"),
        new("shops", "good", () => FirstRow<ShopDetailListRow>(ShopDetailUI.Instance.customListView).items[0].OnPress(), Stays: true),
        To("shops", "furniture shop", "shopDetail", "cosy_corner"),
        To("shops", "shed", "shopDetail", "wrens_shed"),
        To("shops", "machines", "drawShop"),
        To("shops", "machine", "shopDetail", "street_capsules"),
        To("shops", "gifts", "giftBox"),
        new("shops", "prizes", () => Common.HandleGetRewards([Prize("apple", 3), Prize("glimmer", 20)])),
        To("shops", "coupons", "coupon"),
        new("shops", "coupon", () => RewardDetailUI.Instance.Show(DataCollection.GetCouponByName("tea_for_two")!)),
        new("shops", "partners", () => RetailShopListUI.Instance.Show()),
        new("shops", "partner", () => Model.GetRetailPoint("golden_dragon_steps", point => RetailDetailPopupUI.Instance.Show(point))),
        new("shops", "partner's coupons", () => RetailDetailPopupUI.Instance.tabBar.OnPressItem(1), Stays: true),
        new("shops", "partner's things", () => RetailDetailPopupUI.Instance.tabBar.OnPressItem(2), Stays: true),
        new("shops", "a pack by its code", () => ShopDetailUI.Instance.Show(Model.GetShopByName("pack_pocket")!)),
        To("shops", "a machine, again", "shopDetail", "street_capsules"),
        new("shops", "a twist", () => GachaDetailUI.Instance.OnPressDraw(1), Stays: true),

        To("items", "bag", "bag"),
        new("items", "bag in rows", () => NewInventoryUI.Instance.Show(false, Item.Type.Food)),
        new("items", "card", () => CardUI.Instance.Show(DataCollection.GetItemBlueprint("lotus_bun")!)),
        new("items", "card, more", () => CardUI.Instance.OnPressMore(), Stays: true),
        new("items", "record", () => CardUI.Instance.Show(DataCollection.GetItemBlueprint("song_mint_breeze")!)),
        new("items", "errands", () => NftAdventureListUI.Instance.Show(0.3f)),
        new("items", "team", () => FirstRow<NftAdventureListItem>(NftAdventureListUI.Instance.customListView).OnPress(), Stays: true),
        new("items", "who takes what", () => FirstRow<NftInventoryRow>(SelectNftUI.Instance.customListView).nftItems[0].OnPress(), Stays: true),
        new("items", "snacks", () => SelectItemUI.Instance.Show(_ => { }), Stays: true),
        new("items", "team, chosen", () =>
        {
            // The three pages before this one stay and so pile up. What they laid over SelectNftUI
            // is put away first, and ?. passes over a screen that is not there.
            SelectItemUI.Here?.Hide(0);
            NftEquipItemPopup.Here?.Hide(0);
            // Hands over the first citizen as if a player had picked it. With no citizens this
            // throws; Visit logs that under the page's name and still takes a picture.
            SelectNftUI.Instance.OnSelected(Model.citizens![0], []);
        }, Stays: true),
        new("items", "neighbours", () => NftInventoryUI.Instance.Show(0.3f)),
        new("items", "neighbour", () => NftDetailsUI.Instance.Show(Model.citizens![0]), Stays: true),

        To("campaigns", "missions", "mission"),
        To("campaigns", "mission, first week", "campaignDetails", "welcome_week"),
        To("campaigns", "mission, festival", "campaignDetails", "fan_festival"),
        new("campaigns", "photos", () => SnapCampaignDetailUI.Instance.Show(Model.GetActiveSnapCampaigns()[0])),
        To("campaigns", "books", "catalog"),
        To("campaigns", "book", "catalogDetails", "street_food"),
        To("campaigns", "lantern night", "eventDetails", "lantern_night"),
        To("campaigns", "birthday", "eventDetails", "tram_birthday"),
        To("campaigns", "vote", "tivVoting"),
        new("campaigns", "candidates", () => TivVotingTitlePage.Instance.OnPressNext(), Stays: true),
        To("campaigns", "code", "qr"),

        new("news", "paper", () => NewsUI.Instance.Show(0.3f)),
        new("news", "article", () => NewsDetailUI.Instance.Show(Model.news![0], "")),
        new("news", "houses", () => BuildingNewsUI.Instance.Show(0.3f)),
        new("news", "house", () => Common.ShowBuildingNewsDetail(Model.buildingNews!.Find(house => house.name == "golden_dragon")!, true)),

        new("map", "map", () => Common.ChangeScene("MapScene")),
        new("map", "menu", () => NewMenuUI.Instance.Show(0.3f)),
        new("map", "explore", () => HomeUI.Instance.OnPressExplore()),
        new("map", "chests", () => MapTreasureListUI.Instance.Show(0.3f)),
        new("map", "which chest", () => MapTreasureSelectItemUI.Instance.Show(0.3f)),
        new("map", "chest", () => MapTreasureUI.Instance.Show(0)),

        new("adventure", "door", () => OfStage(stage => QrStageMenuUI.Instance.Show(stage, null, null, null))),
        new("adventure", "stage", () => OfStage(stage => NewStageUI.Instance.Show(stage, null, null))),
        new("adventure", "details", () => OfStage(NewStageDetailUI.Instance.Show)),
        new("adventure", "how to play", () => OfStage(stage => NewStageHowToPlayUI.Instance.Show(stage.stageGuide ?? []))),
        new("adventure", "rewards", () => OfStage(stage => NewStageDropsUI.Instance.Show(stage.firstClearRewards, stage.bonusScoreRewards, stage.stageRewards))),
        new("adventure", "ranking", () => OfStage(stage => NewStageRankingUI.Instance.Show(stage.rankings!))),
        new("adventure", "visitors", () => OfStage(NewStageCitizensUI.Instance.Show)),
        new("adventure", "goal", () => Model.StartQrStage("stage-" + Stage, "scene-" + Stage, adventure => Common.GoToAdventureScene(adventure))),
        new("adventure", "play", () => TipsUI.Here?.OnPressClose()),
        new("adventure", "menu", () => BattleUI.Instance.OnPressMenu()),
        new("adventure", "bag", () => BattleUI.Instance.OnPressInventory()),
        new("adventure", "somebody talks", () => NewNpcDialogUI.Instance.Show("gm", "logout_guest_confirm".Tr(), null)),
        new("adventure", "time is up", () => BattleFailUI.Instance.Show(true)),
        new("adventure", "lost", () => BattleFailUI.Instance.Show(false)),
        new("adventure", "won", () =>
        {
            // The stage was started by "goal", so the clock moves on before the win is shown. Each
            // win adds its own two minutes: this one and the four calls of Win make 10 by the end
            // of the room.
            later += TimeSpan.FromMinutes(2);
            // The next two pages follow the same ending: "first find" does nothing and pictures
            // what has come up meanwhile, and "result" hides GetNewItemUI if it is there.
            BattleCompleteUI.Instance.Show(Won, SceneTutorialInformation.Instance);
        }),
        new("adventure", "first find", Nothing, Stays: true),
        new("adventure", "result", () => GetNewItemUI.Here?.Hide(0), Stays: true),
        new("adventure", "sponsor", () => Win(again: result => AdTitleUI.Instance.Show(result))),
        new("adventure", "their words", () => Win(again: result => AdContentUI.Instance.Show(result))),
        new("adventure", "their coupon", () => Win(again: result => AdCouponUI.Instance.Show(result))),
        new("adventure", "their place", () => Win(again: result => AdSponsorUI.Instance.Show(result))),
        new("adventure", "result, great", () => Common.HandleBattleResult(GreatResult())),
        new("adventure", "skills", () => StatUpUI.Instance.Show([new() { skillName = "hp", skillUp = 1 }, new() { skillName = "throwing", skillUp = 2 }])),

        new("fans", "star", EnterClub),
        new("fans", "another star", () => Fans.iconListView.GetActiveChildren<SuperFansIcon>()[1].OnPress()),
        new("fans", "the third", () => Fans.iconListView.GetActiveChildren<SuperFansIcon>()[2].OnPress()),
        new("fans", "menu", () => Fans.OnPressMenu()),
        new("fans", "news", () => OpenTab(0)),
        new("fans", "missions", () => OpenTab(1)),
        new("fans", "ranking", () => OpenTab(2)),
        new("fans", "style", () => OpenTab(3)),
        new("fans", "about", () => OpenTab(4)),
        new("fans", "another page", () => NewSuperFansDetailUI.Instance.Show(Star)),
        new("fans", "search", () => SearchIconUI.Instance.Show(DataCollection.GetSuperFans(), false)),
        new("fans", "first stars", () => NewSuperFansBrowseUI.Instance.Show(true)),
        new("fans", "first choice", () => NewSuperFansBrowseUI.Instance.superFansIcons[0].OnPress(), Stays: true),
        new("fans", "video", () => VideoUI.Instance.Show(null, "Streetlore", "logout_confirm".Tr(), "videos/wokky")),
        new("fans", "room", () => SuperFansChatroomUI.Instance.Show(Star)),
        new("fans", "stars", () => Fans.OnPressAddIcon()),
        new("fans", "all stars", () => IconListUI.Instance.Show(false, "all".Tr(), DataCollection.GetSuperFans())),
        new("fans", "my stars", () => SuperFansMyListUI.Instance.Show(0.3f)),
        new("fans", "order", () => SuperFansEditMyListUI.Instance.Show(0.3f)),
        new("fans", "wardrobe", () => NewSuperFansEditAvatarUI.Instance.Show(DataCollection.GetSuperFansByName("clemmie")!)),
        new("fans", "wardrobe, a wish", () => NewSuperFansEditAvatarUI.Instance.figureListItems[1].OnPress(), Stays: true),
        new("fans", "wardrobe, pictures", () => NewSuperFansEditAvatarUI.Instance.tabBar.items[1].OnPress(), Stays: true),
        new("fans", "question", () => Fans.questionButton.OnPress()),
        new("fans", "question, answered", () => QAndAUI.Instance.ChangeToAnsweredLayout(2), Stays: true),
        new("fans", "question, right", () => Judge(answer: 1)),
        new("fans", "question, wrong", () => Judge(answer: 2)),
        new("fans", "no cheers left", () => NewPopupUI.Instance.Show("NewSuperFansUI__like_reach_limit".Tr(), null, Fans.noLikePicture, null, null, true)),
        new("fans", "preview", () =>
        {
            // The panel may still be open from OpenTab, and the same press that opens it there
            // closes it here, hence the test.
            if (Fans.isBottomPanelOpening) Fans.OnPressDetail();
            Fans.previewButton.OnPress();
            SuperFansPreviewUI.Instance.OnPressHidePreview();
        }),
        new("fans", "figures", () => SuperFansAvatarUI.Instance.Show(Star, Nothing)),

        new("home", "first visit", () => Common.ChangeScene("BoxHomeScene")),
        new("home", "home", () => HomeOnboardingUI.Instance.OnPressEnd()),
        new("home", "addresses", () => Home.profilePanel.BookBtnOnClick(), Stays: true),
        new("home", "decorating", () =>
        {
            // "addresses" left the address book open and this page stays, so the way back comes
            // first and the footer's button after it.
            Home.addressBookPanel.BackBtnOnClick();
            Home.footer.ConfirmBtnOnClick();
        }, Stays: true),
        new("home", "furniture", () => BoxHomeInventoryUI.Instance.Show(0.3f), Stays: true),
    ];

    /// <summary>
    /// Rows of other types are passed over, so a T is found even if it is not the topmost row.
    /// First throws when there is none, so the list must already be filled: the page that shows it
    /// comes earlier, and Visit lets that one settle.
    /// </summary>
    static T FirstRow<T>(CustomListView list) => list.GetAllActiveItems().OfType<T>().First();
    /// <summary>
    /// Takes the bare name of an item: Prize("apple", 3) gives the rewardID "item-apple" with a
    /// count of 3.
    /// </summary>
    static mReward Prize(string item, int count) => new() { rewardID = "item-" + item, rewardType = "item", count = count };

    /// <summary>
    /// The bare name serves two ids, "stage-lantern_alley" and "scene-lantern_alley", so another
    /// stage put here needs both.
    /// </summary>
    const string Stage = "lantern_alley";

    /// <summary>How far the server's clock is ahead: nobody wins at once.</summary>
    public static TimeSpan later;

    /// <summary>Sends away all screens but those that belong to their place.</summary>
    public static void Clear()
    {
        // Loops over a copy, since destroying a screen may change uiList. Of the six spared types,
        // LeavePlaces in Screens destroys five once their scene is no longer active;
        // NewSuperFansHomeUI is not among those, and the fans pages go on using it.
        foreach (var screen in UIController.Instance.uiList.ToList())
            if (screen is not (NewSuperFansHomeUI or HomeUI or BuildingPinUI or AdventureHereUI or BattleUI or GameUI)) screen.owner.Destroy();
        // Lets one frame pass between the destroying and the next page's action, so that old
        // screens can go before new ones come.
        Host.Current.Step();
    }

    /// <summary>
    /// Fills in where a screen wants something to call, and is a whole page in "first find", where
    /// the picture changes only through the time that passes.
    /// </summary>
    static void Nothing() { }

    /// <summary>
    /// The stage arrives through a callback, which may come after the page's action has returned;
    /// Settle in Screens waits while a request is open.
    /// </summary>
    static void OfStage(Action<mScanResultStage> show) => Model.EnterStage("stage-" + Stage, result => show(result.stage));

    /// <summary>
    /// Builds a new report at each reading, so whatever one receiver does to its report cannot
    /// reach the next.
    /// </summary>
    static PlayerActionReport Won => new() { actions = [new() { type = PlayerAction.ActionType.CompleteKillTargetMonster }], sCk = new() };

    /// <summary>Who comes back to a stage hears of the partner that supports it.</summary>
    static void Win(Action<mEndGameResult> again) => Model.StartQrStage("stage-" + Stage, "scene-" + Stage, adventure =>
    {
        Model.OnStartAdventure(adventure);
        // Has to stand between start and end. Moved on before StartQrStage, the clock would shift
        // the start as well, and the win would again come at once.
        later += TimeSpan.FromMinutes(2);
        // The result goes to the page's own lambda, which opens one of the partner's screens with
        // it. Two answers, for the start and for the end, must therefore arrive before there is
        // anything to see.
        Model.PoiEndGame(Won, again, 100, null, null, null);
    });

    /// <summary>More of everything than one stage gives.</summary>
    static mEndGameResult GreatResult() => new()
    {
        rewards = new()
        {
            firstClearRewards = [Prize("glimmer", 12_345), Prize("lucky_ticket", 1)],
            stageRewards = [.. new[] { "apple", "lotus_bun", "toffee_ball", "cedar_slingshot", "paper_plane", "milk_tea", "egg_tart" }.Select(item => Prize(item, 999))],
        },
        inGameItems = [Prize("red_lantern", 2)],
        bonusScoreReq = 1_000_000,
    };

    static void EnterClub()
    {
        // Three stars, because the pages after "star" press the icons at index 1 and 2.
        string[] stars = ["fan-dodo", "fan-wokky", "fan-clemmie"];
        // Each step waits in the callback of the one before, so the scene is loaded only after the
        // stars have been started and bookmarked. The spreads give each call a collection of its
        // own.
        Model.StartSuperFans([.. stars], true, _ => Model.BookmarkSuperFans([.. stars], true, _ => Scenes.Load("SuperFansScene")));
    }

    /// <summary>
    /// Shows the question as if it had been judged. The right answer is set to 1, so Judge(1) gives
    /// the picture of a right answer and Judge(2) that of a wrong one.
    /// </summary>
    static void Judge(int answer)
    {
        // Changes the quiz that the model itself holds, so the second call finds what the first
        // one wrote and sets all four values anew. First throws if no response has been loaded.
        var quiz = Model.fansQuizResponses.Values.First().currentQuiz!;
        (quiz.processed, quiz.endDate, quiz.answerID, quiz.answers["correctID"]) = (true, TimeService.Now.AddDays(-1), answer, 1);
        QAndAUI.Instance.Show(quiz);
    }

    /// <summary>
    /// The index follows the order of the tab bar: 0 is news, 1 missions, 2 ranking, 3 style and 4
    /// about, as the pages above call them.
    /// </summary>
    static void OpenTab(int tab)
    {
        // Pressing while the panel is open would close it, so the press is left out then; the tab
        // pages work from either state.
        if (!Fans.isBottomPanelOpening) Fans.OnPressDetail();
        Fans.iconDetailPanel.tabBar.items[tab].OnPress();
    }
}
