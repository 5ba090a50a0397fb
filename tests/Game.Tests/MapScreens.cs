/*
 * Drives the screens that open over the map as a player would: a test calls a screen's Show or
 * taps an object by its name, lets game time pass, then compares what is active or written on the
 * screen. Begin fills DataCollection before each test, since chests and items are read from there.
 * Look is a step in time as well as a picture, so taking one out also takes a second from whatever
 * follows. Server answers come through callbacks: Get and Wait bridge them, and game.Until steps
 * on until a condition holds.
 */
namespace Streetlore.Tests;

/// <summary>What opens over the map: chests, partner shops and the news of a building.</summary>
public class MapScreens : WithServer
{
    /// <summary>
    /// Null when the variable is unset; then no picture is written and Begin leaves the language
    /// alone.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    /// <summary>
    /// The first second passes with or without pictures, because the tests count on it to let a
    /// screen settle. With pictures another half second goes by, so a test must not depend on the
    /// exact time after a Look.
    /// </summary>
    void Look(string name)
    {
        game.Step(1);
        if (Pictures is null) return;
        game.Step(0.5f);
        game.Screenshot(Path.Combine(Pictures, name + ".png"));
    }

    [SetUp]
    public void Begin()
    {
        // Texts differ between a run with pictures and one without, so an assertion on translated
        // text has to accept both languages.
        if (Pictures is not null) LocalizationService.SetLanguage(LocalizationService.LanguageType.zh);
        game.Run(async () => DataCollection.Set(await ApiService.GetGameData("")));
    }

    [Test]
    public void ABuriedChestStandsInTheListUntilItsTimeIsOver()
    {
        var chest = DataCollection.GetMapTreasureItems()[0];
        MapTreasureListUI.Instance.Show(0.3f);
        Look("treasure-rules");
        InfoUI.Instance.Hide(0);                            // explained once, and then only when asked for
        MapTreasureListUI.Instance.Hide(0);
        MapTreasureListUI.Instance.Show(0.3f);
        Look("treasure-none");
        Assert.That((MapTreasureListUI.Instance.emptyGroup.active, MapTreasureListUI.Instance.addButton.active), Is.EqualTo((true, true)));
        game.Tap("addButton");
        Look("treasure-select");
        MapTreasureUI.Instance.Show(chest);
        Look("treasure-detail");
        // Only active slots are counted, so a row may hold more slots than the chest has rewards
        // as long as the spare ones are hidden.
        Assert.That(MapTreasureUI.Instance.ownerRewardsRows[0].itemSlots.Count(slot => slot.owner.active),
            Is.EqualTo(chest.mapTreasure!.rewards!.Count));
        MapTreasureUI.Instance.Hide(0);

        game.Run(() => server.Equip(Model.player!.playerID!, "lantern_alley"));         // who has won nothing yet may not bury one
        game.Run(() => ApiService.AddMapTreasure(chest._id!, 22.288f, 114.163f, []));
        // The chest was added through ApiService and not through the screens, so the player's
        // chests are fetched again before UpdateLayout lays out the list that is still open.
        Wait(Model.GetPlayerMapTreasure);
        MapTreasureSelectItemUI.Instance.Hide(0);
        MapTreasureListUI.Instance.UpdateLayout();
        Look("treasure-list");
        var row = MapTreasureListUI.Instance.listItems[0];
        Assert.That((row.processingObject.active, row.claimableObject.active, row.hourText.text), Is.EqualTo((true, false, "23")));
        game.Tap(row.owner);
        Look("treasure-own");
        // The same detail screen served the chest on offer above; for one's own buried chest it
        // has to swap its buttons.
        Assert.That((MapTreasureUI.Instance.ownerProcessingButtonGroup.active, MapTreasureUI.Instance.normalButtonGroup.active),
            Is.EqualTo((true, false)));
    }

    [Test]
    public void AShopGivesItsPresentOnce()
    {
        RetailDetailPopupUI.Instance.Show(Get<mRetailPoint>(next => Model.GetRetailPoint("golden_dragon_steps", next)));
        Look("retail-info");
        game.Tap(RetailDetailPopupUI.Instance.tabBar.items[1].owner);
        Look("retail-coupons");
        var present = RetailDetailPopupUI.Instance.tabBar.items[2];
        game.Tap(present.owner);
        Look("retail-items");
        // Taken before the tap, so the test holds whatever the player already owns: from 0 buns it
        // waits for 2, from 3 for 5.
        var buns = Model.GetPlayerItemCount("item-lotus_bun");
        // This tap takes the present, whatever the object is called. The buns arrive with the
        // server's answer, hence the waiting instead of an assertion.
        game.Tap("expiredText");
        game.Until(() => Model.GetPlayerItemCount("item-lotus_bun") == buns + 2, "two buns");
        game.Until(() => !present.dotGO!.active, "the mark to go: nothing is left to take");
        Look("retail-taken");
        CardUI.Instance.Show(DataCollection.GetItemById("item-lotus_bun")!);
        Look("card");
        game.Tap("more");
        Look("card-detail");
    }

    [Test]
    public void ABuildingTellsItsNews()
    {
        BuildingCampaignDetailUI.Instance.Show(Get<mBuildingCampaign>(next => Model.GetBuildingCampaign("point-1", next)));
        Look("building-news");
        Assert.That((BuildingCampaignDetailUI.Instance.itemGroup.active,
            BuildingCampaignDetailUI.Instance.bannerImages.Count(image => image.owner.active)), Is.EqualTo((true, 1)));
    }

    [Test]
    public void BannersAndInfosOpenByName()
    {
        // Has to come before the redirect and before Model.infoData is indexed below.
        Wait(done => Model.GetStartData(done));
        Common.HandleRedirect("banner", "free_twist");
        Look("banner");
        game.Tap("button");
        game.Until(() => !BannerUI.HasInstance && !LoadingUI.Instance.isActive, "the banner to close, and the machines to open");
        InfoUI.Instance.Show(Model.infoData![1]);
        Look("info");
        // Either language will do, as Begin switches it only for pictures.
        Assert.That(InfoUI.Instance.listView.GetListItem<NewEventDetailText>(0)!.text.text, Does.Contain("寶箱").Or.Contain("chest"));
        InfoUI.Instance.Hide(0);
        // Two pages, so the first tap on "next" turns to the tram and the second closes the
        // series.
        var series = new mImageData().Parse(Json.ReadObject("""{ "page": "ImageUI", "once": true, "data": [ { "imageUrl": { "zh": "model:lighthouse", "en": "model:lighthouse" } }, { "imageUrl": { "zh": "model:tram", "en": "model:tram" } } ] }"""))!;
        ImagesUI.Show(series, "ImageUI");
        Look("images");
        game.Tap("next");
        // Gives the page time to turn before the next tap.
        game.Step(0.5f);
        game.Tap("next");
        game.Until(() => !ImagesUI.HasInstance, "the last page to close the series");
        ImagesUI.Show(series, "ImageUI");
        Assert.That(ImagesUI.HasInstance, Is.False, "what is shown once has been seen");
        StorageService.SetString(StorageService.imagesUI, "");
        // Check takes the name of a screen and opens the notice that belongs to it; nameof keeps
        // the two together when the class is renamed.
        ImagesUI.Check(nameof(RetailShopListUI));
        game.Until(() => ImagesUI.HasInstance, "what hangs among the partners");
        Look("notice");
        // The picture itself is tapped, not "next": it must lead to the shop and close the notice
        // on its way.
        game.Tap(ImagesUI.Instance.listView.GetListItem<ImageListItem>(0)!.image.owner);
        game.Until(() => !ImagesUI.HasInstance && ShopDetailUI.HasInstance, "the stall that the notice is about, and no notice over it");
    }

    /// <summary>Most of their heads is what stands there.</summary>
    [Test]
    public void TheMenuAndTheListOfChestsArePulledDownByTheirNames()
    {
        new SceneObject("fingers").Add<TouchManager>();
        MapTreasureListUI.Instance.Show(0.3f);
        game.Step(0.5f);
        PullDown(MapTreasureListUI.Instance.placedText.rect.OnScreen(0.1f, 0.6f));
        NewMenuUI.Instance.Show(0.3f);
        game.Step(0.5f);
        // Height 1 is the upper edge of the panel and y grows upwards, so the finger lands 40
        // below that edge. With the edge at 700 the pull goes from 660 to 580.
        PullDown(NewMenuUI.Instance.qimPanel.panelContent.rect.OnScreen(0.1f, 1) - new System.Numerics.Vector2(0, 40));
        Assert.That((MapTreasureListUI.HasInstance, NewMenuUI.HasInstance), Is.EqualTo((false, false)));

        // Drags 80 downwards, then leaves half a second for the screen to go, since the test asks
        // for HasInstance to be false and not merely for a hidden screen.
        void PullDown(System.Numerics.Vector2 from)
        {
            game.Drag(from, from - new System.Numerics.Vector2(0, 80));
            game.Step(0.5f);
        }
    }

    /// <summary>A notice may lead to a page that has one, too.</summary>
    [Test]
    public void TheNextNoticeIsLeafedThroughFromItsFirstPicture()
    {
        var images = string.Join(",", Enumerable.Repeat("""{ "imageUrl": { "zh": "model:tram", "en": "model:tram" } }""", 4));
        // Without "once" the same series may be shown a second time, which this test needs.
        var series = new mImageData().Parse(Json.ReadObject($$"""{ "data": [ {{images}} ] }"""))!;
        ImagesUI.Show(series, "");
        game.Step(0.5f);
        // Two presses lead from picture 0 to picture 2, and the series is still open when Show is
        // called again.
        for (var page = 1; page < 3; page++) ImagesUI.Instance.OnPressNext();
        ImagesUI.Show(series, "");
        game.Step(0.5f);
        // A drag to the left turns one page. From the first picture that gives index 1; had the
        // old place been kept, it would give 3.
        game.Drag(new(300, 400), new(100, 400));
        game.Step(0.5f);
        Assert.That(ImagesUI.Instance.snapToCenter.currentIndex, Is.EqualTo(1));
    }

    [Test]
    public void WhoeverSupportsAStageIsIntroducedAfterIt()
    {
        PlayerActionReport won = new() { actions = [new() { type = PlayerAction.ActionType.CompleteKillTargetMonster }], sCk = new() };
        // Null until the first win, so the check in the first round passes on nothing. The second
        // round looks at the result of the first win, and the result of the second win is what
        // AdTitleUI shows.
        mEndGameResult result = null!;
        for (var wins = 0; wins < 2; wins++)                // nobody else has a word after the first time
        {
            Assert.That(result?.retailStageAd, Is.Null);
            Model.OnStartAdventure(Get<mAdventure>(next => Model.StartQrStage("stage-lantern_alley", "scene-lantern_alley", next)));
            // Start and end of a game lie a minute apart on the test's clock.
            now = now.AddMinutes(1);
            result = Get<mEndGameResult>(next => Model.PoiEndGame(won, next, 0, null, null, null));
        }
        AdTitleUI.Instance.Show(result);
        // Pressed at once, this must do nothing. By the second press Look and Step have let three
        // seconds pass, and then it opens AdContentUI.
        AdTitleUI.Instance.OnPressNext();
        Assert.That(AdContentUI.HasInstance, Is.False, "too early");
        Look("sponsor-1");
        game.Step(2);
        AdTitleUI.Instance.OnPressNext();
        Look("sponsor-2");
        AdContentUI.Instance.OnPressNext();
        Look("sponsor-3");
        AdCouponUI.Instance.OnPressGetCoupon();
        game.Until(() => AdCouponUI.Instance.starPop.active, "the coupon");
        Look("sponsor-4");
        AdCouponUI.Instance.OnPressSkip();
        Look("sponsor-5");
        Assert.That(AdSponsorUI.Instance.actionButton.active, Is.False, "they have no page of their own");
    }

    [Test]
    public void AStageHasAPageOfItsOwn()
    {
        var stage = Get<mScanResult>(next => Model.Redeem("STAGE-ALLEY", null, next)).stage!;
        NewStageUI.Instance.Show(stage, null, null);
        Look("stage");
        game.Tap("dropsButton");
        Look("stage-drops");
        // One group for each list that holds something: with two first-clear rewards, no bonus and
        // three stage rewards, two groups are active. An empty list must not leave an empty group
        // behind.
        Assert.That(NewStageDropsUI.Instance.newStageDropsGroups.Count(group => group.owner.active),
            Is.EqualTo(((List<mReward>[])[stage.firstClearRewards, stage.bonusScoreRewards, stage.stageRewards])
                .Count(list => list.Count > 0)));
        NewStageDropsUI.Instance.Hide(0);
        game.Tap("howToPlayButton");
        Look("stage-guide");
        NewStageHowToPlayUI.Instance.Hide(0);
        game.Tap("detailsButton");
        Look("stage-details");
        NewStageDetailUI.Instance.Hide(0);
        // Whole-number division gives the scores 9000, 4500, 3000, 2250, 1800 and 1500.
        NewStageRankingUI.Instance.Show(new() { topRankings = [.. Enumerable.Range(1, 6)
            .Select(rank => new mStageRanking { rank = rank, score = 9000 / rank, name = "Sunny " + rank, profileImage = "model:sunny",
                isMe = rank == 2 })] });
        Look("stage-ranking");
        // Six are handed over but listItems holds just the best three, in the order of their rank.
        Assert.That(NewStageRankingUI.Instance.listItems.ConvertAll(row => row.scoreText.text),
            Is.EqualTo(new[] { "9000", "4500", "3000" }));
    }
}
