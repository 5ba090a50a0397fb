/*
 * Opens the pages for news, houses, events, books and missions, and checks what they show and
 * where their buttons lead. Nearly every test goes through Open, which runs an action, waits until
 * the wanted page is active and the loading screen is gone, and returns the page. Tests then call
 * the page's own press methods, step the game so that movements can finish, and compare the page
 * with Model and DataCollection. Some build a single row, block or button from Content instead,
 * and a few check plain calculations without any page. Look takes a picture on the way if a folder
 * is set.
 */
namespace Streetlore.Tests;

/// <summary>What the town has to tell: its news, its houses, its events and campaigns, against the game's own server.</summary>
public class TownNewsRoad : WithServer
{
    /// <summary>
    /// Null when the variable is not set, and then Look does nothing. No test depends on the
    /// pictures.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");
    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    T Open<T>(Action show) where T : BaseUI<T>
    {
        show();
        // HasInstance is asked before Instance, so that waiting does not itself call for a page
        // that is not there yet. A page under the loading screen does not count as open.
        game.Until(() => BaseUI<T>.HasInstance && BaseUI<T>.Instance.isActive && !(LoadingUI.HasInstance && LoadingUI.Instance.isActive),
            typeof(T).Name);
        TipsUI.Here?.OnPressClose();
        // Gives the page time to finish moving in, for the picture as well as for tests that press
        // something at once.
        game.Step(0.8f);
        Look("town-" + typeof(T).Name);
        return BaseUI<T>.Instance;
    }

    [Test]
    public void HousesTellOfTheirKeepers()
    {
        var list = Open<BuildingNewsUI>(() => BuildingNewsUI.Instance.Show(0.3f));
        // Read after the page has opened, because the test does not load the houses itself.
        var houses = Model.buildingNews!;
        Assert.That((houses.Count, list.titleText.text), Is.EqualTo((8, houses[0].displayName)), "the newest on top");
        Assert.That(list.customListView.GetAllActiveItems(), Is.Not.Empty);
        var tea = houses.Find(house => house.name == "golden_dragon")!;
        var detail = Open<BuildingNewsDetailHaveBannerUI>(() => Common.ShowBuildingNewsDetail(tea, true));
        Assert.That((detail.liveButton.active, detail.actionButton.active, detail.dots.Count(dot => dot.owner.active)),
            Is.EqualTo((true, true, 3)));
        detail.OnPressBack();
        game.Step(0.5f);
        // Same call, other page: the golden dragon opens the one with a banner, the lighthouse the
        // one without. The flag is false here, and the live button must then be missing.
        Open<BuildingNewsDetailNoBannerUI>(() => Common.ShowBuildingNewsDetail(houses.Find(house => house.name == "lighthouse")!, false));
        Assert.That(BuildingNewsDetailNoBannerUI.Instance.liveButton.active, Is.False, "from the map one stands there already");
    }

    [Test]
    public void EventsHavePagesWorthReading()
    {
        var birthday = Open<EventDetailUI>(() => Common.HandleRedirect("eventDetails", "tram_birthday"));
        // Adds up the length of every text below the first item, however deep, so a page with a
        // title alone stays under 150.
        Assert.That(birthday.items[0].owner.GetComponentsInChildrenRecursively<Text>([]).Sum(text => text.text.Length), Is.GreaterThan(150),
            "more than its title");
        // Scrolls to the very end, so that the second picture shows the rest of the page.
        birthday.items[0].owner.Get<ScrollView>()!.progress = 1;
        game.Step(0.3f);
        Look("town-birthday-end");
        birthday.OnPressBack();
        game.Step(0.5f);
        // The same redirect word as for the birthday, but this event opens another kind of page.
        Open<NewEventDetailUI>(() => Common.HandleRedirect("eventDetails", "lantern_night"));
        game.Step(1);
        Look("town-lanterns");
        NewEventDetailUI.Instance.OnPressBack();
        game.Step(0.5f);
        Open<NewsUI>(() => NewsUI.Instance.Show(0.3f));
        // Model.news is read inside the action, thus after the news list has opened.
        Open<NewsDetailUI>(() => NewsDetailUI.Instance.Show(Model.news![0], ""));
    }

    /// <summary>Behind it, a press would seem to do nothing.</summary>
    [Test]
    public void WhatAPageLeadsToLiesOverIt()
    {
        // Collects names instead of failing at the first, so one run tells every page that lies
        // hidden.
        var buried = new List<string>();
        T To<T>(Action press) where T : BaseUI<T>
        {
            var page = Open<T>(press);
            // The topmost hit at the middle of the canvas must belong to the new page. Comparing
            // with true makes a point where nothing is hit count as buried too.
            if (game.canvas.HitAt(new(187, 333))?.path.Contains(typeof(T).Name) != true) buried.Add(typeof(T).Name);
            return page;
        }
        var birthday = To<EventDetailUI>(() => Common.HandleRedirect("eventDetails", "tram_birthday"));
        // Nothing is closed between the steps, so each page has to come out above those opened
        // before it.
        To<ShopDetailUI>(() => birthday.items[0].images[0].OnPressRowButton(0));
        var lanterns = To<NewEventDetailUI>(() => Common.HandleRedirect("eventDetails", "lantern_night"));
        To<NewCatalogDetailUI>(lanterns.owner.FirstWithin<NewEventDetailCatalog>()!.OnPressButton);
        var missions = To<MissionListPopupUI>(() => MissionListPopupUI.Instance.Show(DataCollection.GetActiveCampaignMissions()));
        To<CampaignDetailUI>(missions.items[0].OnPress);
        var signIn = To<LoginPanelUI>(() => LoginPanelUI.Instance.Show(null));
        To<ForgetPasswordUI>(signIn.OnPressForgetPassword);
        Assert.That(buried, Is.Empty);
    }

    [Test]
    public void BooksShowWhatWasFoundAndFold()
    {
        var list = Open<NewCatalogUI>(() => Common.HandleRedirect("catalog"));
        list.OnPressCategory(1);
        game.Step(0.5f);
        Look("town-own-books");
        var page = Open<NewCatalogDetailUI>(() => Common.HandleRedirect("catalogDetails", "street_food"));
        var place = (CollapseListItemContainer)page.listView.listItemContainers[0];
        var section = place.owner.FirstWithin<NewCatalogDetailListItem>()!;
        // Taken before the presses, to show that folding changes the height and leaves the upper
        // edge where it was.
        var top = place.rect.anchoredPosition.Y;
        section.OnPressTitle();
        // The second press comes while the first is still folding. If it counted, the section
        // would open again and not end at 56.
        section.OnPressTitle();
        game.Step(0.4f);
        Look("town-folded");
        Assert.That((place.rect.height, section.isExpanded, place.rect.anchoredPosition.Y), Is.EqualTo((56f, false, top)),
            "a press while it folds is ignored");
        section.OnPressTitle();
        game.Step(0.4f);
        Assert.That(place.rect.height, Is.EqualTo(place.expandedHeight));
    }

    [Test]
    public void ABookKnowsWhoAsksForWhatIsInIt()
    {
        Open<NewCatalogDetailUI>(() => Common.HandleRedirect("catalogDetails", "street_food")).OnPressRelatedMission();
        game.Step(1);
        Look("town-asked-for");
        // Two missions ask for this book, so a list comes up first. The order of the names is
        // checked as well.
        Assert.That(MissionListPopupUI.Instance.items.Select(row => row.nameText!.text),
            Is.EqualTo(["A New Neighbour's First Week", "Uncle Lung's Tea Club"]), "with several one chooses");
        MissionListPopupUI.Instance.items[1].OnPress();
        game.Until(() => CampaignDetailUI.HasInstance && CampaignDetailUI.Instance.isActive, "the club");
        // The next wait looks for this same page, so it has to be gone first; otherwise the wait
        // would be over before the second book had led anywhere.
        CampaignDetailUI.Instance.Hide(0);
        Open<NewCatalogDetailUI>(() => Common.HandleRedirect("catalogDetails", "record_shelf")).OnPressRelatedMission();
        game.Until(() => CampaignDetailUI.HasInstance && CampaignDetailUI.Instance.isActive, "the only one at once");
    }

    [TestCase(9, 435)]
    [TestCase(4, 183)]
    public void ASectionIsAsHighAsItsRows(int cards, float height)
        => Assert.That(NewCatalogDetailUI.ExpandedHeight(cards), Is.EqualTo(height));

    /// <summary>
    /// The cases stand at the edges: the first percent leaves level 0, 74 is still 3 while 75 is 4,
    /// and 5 takes the full 100.
    /// </summary>
    [TestCase(0, 0)]
    [TestCase(1, 1)]
    [TestCase(74, 3)]
    [TestCase(75, 4)]
    [TestCase(99, 4)]
    [TestCase(100, 5)]
    public void ABookGrows(int percent, int level) => Assert.That(NewCatalogDetailUI.Level(percent), Is.EqualTo(level));

    [Test]
    public void ARowOfCardsHasPlacesForWhatIsMissing()
    {
        // The player's own entries have to be there before the choice below, or nothing would
        // count as found.
        Wait(done => Model.GetUserCatalogs(done));
        var row = Content.Current["CatalogDetailRow"].Make<CatalogDetailRow>(UIController.Instance.owner);
        var entries = DataCollection.GetCatalogBookByName("street_food")!.catalogs;
        // An entry without a player's record gives null, and null > 0 is false, so it cannot pass
        // for an owned one. First throws if the book lacks either kind.
        var (own, missing) = (entries.First(entry => entry.GetPlayerCatalog()?.count > 0),
            entries.First(entry => entry.GetPlayerCatalog() is null));
        row.UpdateLayout(new List<mCatalog> { own, missing });
        game.Step(0.3f);
        Look("town-row");
        // For each cell: is it there, can it be pressed, does it show its card. The missing entry
        // keeps its place without card or button, and the third cell, which has no entry, is
        // switched off.
        Assert.That(row.listItem.Select(cell => (cell.owner.active, cell.button.enabled, cell.card.owner.active)).Take(3),
            Is.EqualTo([(true, true, true), (true, false, false), (false, true, true)]));
    }

    /// <summary>On the square, in the club and at home.</summary>
    [Test]
    public void AfterTheMissionsTheMusicOfThePlaceIsBack()
    {
        new SceneObject("sound").Add<SoundManager>();
        SoundManager.PlayBgm(SoundManager.BgmType.EmotionalJourney);
        Open<CampaignUI>(() => Common.HandleRedirect("mission"));
        // The track is read while the mission page is open, and the manager is kept to ask it
        // again after leaving.
        var (before, sound) = (SoundManager.Instance.currentBgmType, SoundManager.Instance);
        CampaignUI.Instance.OnPressBack();
        Assert.That((before, sound.currentBgmType), Is.EqualTo((SoundManager.BgmType.Mission, SoundManager.BgmType.EmotionalJourney)));
    }

    [Test]
    public void AMissionIsRedeemedAndGone()
    {
        Open<CampaignUI>(() => Common.HandleRedirect("mission"));
        Assert.That(CampaignUI.Instance.listView.listItemContainers, Has.Count.GreaterThan(3));
        var page = Open<CampaignDetailUI>(() => Common.HandleRedirect("campaignDetails", "tea_club"));
        // Reads the variable page at each call, so after page is set to another campaign it
        // searches that one. A mission for members appears twice; Last takes the later of its
        // active rows.
        CampaignDetailItem Row(string name)
            => page.mLoopListView.content.GetComponentsInChildrenRecursively<CampaignDetailItem>([])
            .Last(row => row.owner.isActive && row.nameText.text == name);
        var club = Row("A Seat Among Friends");
        Assert.That((page.merchantGroup.active, page.merchantMissionItems[0].nameText.text), Is.EqualTo((true, "A Seat Among Friends")),
            "missions for members stand there twice");
        club.OnPressRedeem();
        Assert.That(LinkAccountUI.HasInstance, "one has to be a member first");
        LinkAccountUI.Instance.Hide(0);

        page.Hide(0);
        game.Step(0.5f);
        page = Open<CampaignDetailUI>(() => Common.HandleRedirect("campaignDetails", "welcome_week"));
        Assert.That(page.merchantGroup.active, Is.False, "who is new need not join anything");
        var before = Model.GetPlayerItemCount("item-lotus_bun");
        Row("Knock with Snacks").OnPressRedeem();
        game.Step(0.6f);
        Look("town-confirm");
        game.Tap(PopupUI.Instance.buttons[1].owner);
        // The thanks cost two buns, so the count must fall by exactly two after the confirmation.
        game.Until(() => Model.GetPlayerItemCount("item-lotus_bun") == before - 2, "the neighbour's thanks");
        game.Step(1);
        Look("town-redeemed");
        // Rows are looked up again by name, since the ones from before may no longer be those on
        // the page.
        Assert.That(Row("Knock with Snacks").dimOverlay.active, "once is enough");
        Assert.That(Row("Tea with Grandpa Mo").owner.active, "and the next one is open");
    }

    [Test]
    public void ACampaignEndsAndOpensAgain()
    {
        Open<CampaignUI>(() => Common.HandleRedirect("mission"));
        var week = DataCollection.GetCampaignMissionByName("welcome_week")!;
        var page = Open<CampaignDetailUI>(() => Common.HandleRedirect("campaignDetails", "welcome_week"));
        Assert.That(page.expiryDateText.text, Is.EqualTo(Common.GetExpiryDateString(week.expiryDate!.Value)).And.Not.Empty);
        // The stored version of the game data. A change in it is how the test learns that new data
        // has arrived.
        static string? Version() => StorageService.GetString(StorageService.gameDataVersionKey, null);
        var before = Version();
        now = week.expiryDate!.Value.ToUniversalTime().AddSeconds(2);
        using var nap = new Nap();
        // Moves on by what the device's clock lacks to now, so now has to be set first. It then
        // stands two seconds past the campaign's end.
        nap.Take(now - DeviceClock.UtcNow);
        game.Until(() => PopupUI.Instance.isActive, "a word about it");
        Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo("campaign_expired".Tr()));
        game.Step(0.6f);
        // Nobody pressed back: the page of the ended campaign must have closed by itself.
        Assert.That(CampaignDetailUI.HasInstance, Is.False);
        game.Until(() => Version() != before, "the next round");
        Assert.That(DataCollection.GetCampaignMissionByName("welcome_week")!.IsActive);
        game.Until(() => CampaignUI.Instance.listView.listItemContainers.Count > 5, "all of them");
    }

    /// <summary>
    /// Puts name and more into the JSON unescaped. more lands just before the closing brace, so it
    /// has to start with a comma, as in ,"data":[...].
    /// </summary>
    static mCampaignIcon Icon(string name, string more = "") => mCampaignIcon.Parse(Json.ReadObject($$"""{"name":"{{name}}","displayName":{"zh":"{{name}}","en":"{{name}}"},"icon":"model:tram_car"{{more}}}"""));

    [Test]
    public void TheSquareHasOneSignForEachEvent()
    {
        var square = Open<CenterUI>(() => CenterUI.Instance.Show(0.3f));
        square.UpdateCampaignIcons();
        // Called twice on purpose: the second call must not add the signs again.
        square.UpdateCampaignIcons();
        game.Step(0.5f);
        Look("town-square");
        // An icon without layoutData fails the pattern, just like a hidden one, and is not
        // expected on the square.
        Assert.That(square.iconParent.children,
            Has.Count.EqualTo(Model.GetActiveCampaignIcons()!.Count(icon => icon.layoutData is { hidden: false })));

        // one alone, wherever it is wanted
        var place = Content.Current["CampaignIconHolder"].Make<CampaignIconParent>(UIController.Instance.owner);
        place.Show(Icon("first"));
        place.Show(Icon("second"));
        game.Step(0.3f);
        // The second icon takes the place of the first, so one child remains and not two.
        Assert.That((place.owner.children.Count, place.campaignIcon!.owner.isActive), Is.EqualTo((1, true)));
    }

    [Test]
    public void EventsAreTurnedPageByPage()
    {
        Wait(done => Model.GetCampaignIcons(done));
        var popup = Open<EventDetailUI2>(() => EventDetailUI2.Instance.Show(null, true));
        var pages = Model.GetActiveCampaignIcons()!.Count;
        Assert.That((popup.dots.Count(dot => dot.owner.active), popup.buttonText.text), Is.EqualTo((pages, "next_page".Tr())));
        // Scrolls to the end, where no page follows and the button has to close instead.
        popup.OnScroll(1);
        Assert.That(popup.buttonText.text, Is.EqualTo("close".Tr()));
        var page = popup.items[0];
        // Two texts, the second for Chinese readers, and a picture with three zones whose flex is
        // 0, 2 and 1.
        const string Blocks = """{"type":"text","text":{"zh":"a","en":"a"}},{"type":"text","lang":"zh","text":{"zh":"b","en":"b"}},{"type":"image","image":"model:koala","row":[{"flex":0},{"flex":2},{"flex":1}]}""";
        page.Show(Icon("lazy", $",\"data\":[{Blocks}]"), 332, lazy: true);
        // A lazy page fills in nothing until Setup is called.
        Assert.That(page.texts.Count(text => text.owner.active), Is.Zero);
        page.Setup();
        // One text of the two is left, and the zones grow by 1, 2 and 1: a flex of 0 is taken as
        // 1.
        Assert.That((page.texts.Count(text => text.owner.active), page.images[0].rowButtons.Take(3).Select(zone => zone.rect.grow)),
            Is.EqualTo((1, new float[] { 1, 2, 1 })), "what is for readers of Chinese stays out");
    }

    /// <summary>
    /// The blocks carry nothing but their type, so the height has to come from type and width
    /// alone.
    /// </summary>
    [TestCase("text", 750, 40)]
    [TestCase("images", 375, 50)]
    [TestCase("surprise", 375, 107)]
    [TestCase("date", 750, 87)]
    public void BlocksBeginAsHighAsTheyWereDrawn(string type, float width, float height)
        => Assert.That(NewEventDetailItem.Of(new() { type = type }, width).Height, Is.EqualTo(height));

    /// <summary>Blocks and buttons that no page of ours uses yet.</summary>
    [TestCase("NewEventDetailRanking")]
    [TestCase("NewEventDetailSteps")]
    public void OtherBlocksWaitForTheirPages(string block)
    {
        var made = Content.Current[block].Make<NewEventDetailItem>(UIController.Instance.owner);
        // Shown with empty data, which the block has to bear without failing or switching itself
        // off.
        made.Show(new());
        game.Step(0.2f);
        Look("town-" + block);
        Assert.That(made.owner.isActive);
    }

    [Test]
    public void AFriendlyButtonLeadsOn()
    {
        var button = Content.Current["SocialMediaButton"].Make<SocialMediaButton>(UIController.Instance.owner);
        // Redirect and data are the same pair that Common.HandleRedirect takes in the tests above,
        // so the press has to end on the birthday page.
        button.Show(new() { iconUrl = "model:madam_cluck", redirect = "eventDetails", data = "tram_birthday" });
        button.OnPress();
        game.Until(() => EventDetailUI.HasInstance, "the page");
    }
}
