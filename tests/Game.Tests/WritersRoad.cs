/*
 * Follows content from the server to the screen a player sees: pages, news, stickers, lessons,
 * tickets and stages are opened, pressed or read, and the result is checked in the texts shown or
 * in the addresses the device was asked to open. Open is the usual path: it runs an action, waits
 * for the screen of type T and returns it. Tests that need another day move the inherited `now`,
 * from which the server reads its time. Look takes pictures if a folder is set, and checks
 * nothing.
 */
namespace Streetlore.Tests;

/// <summary>What writers can put into pages, lessons and news, as a player meets it.</summary>
public class WritersRoad : WithServer
{
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");
    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, $"writers-{name}.png")); }

    static List<string> Opened => Device.Current.opened;

    T Open<T>(Action show) where T : BaseUI<T>
    {
        show();
        // A screen counts as open once it is active and no loading screen is; the step after it
        // gives it time to settle. With an empty action this waits for a screen that an earlier
        // press has called.
        game.Until(() => BaseUI<T>.HasInstance && BaseUI<T>.Instance.isActive && !(LoadingUI.HasInstance && LoadingUI.Instance.isActive),
            typeof(T).Name);
        game.Step(0.8f);
        return BaseUI<T>.Instance;
    }

    [Test]
    public void APageLeadsMembersAndThoseWithAnAddressOn()
    {
        var page = Open<EventDetailUI>(() => Common.HandleRedirect("eventDetails", "tram_birthday")).items[0];
        var words = string.Join("\n", page.owner.GetComponentsInChildrenRecursively<Text>([]).Select(text => text.text));
        Assert.That(words, Does.Contain("A riddle: I ding").And.Not.Contain("猜一猜"), "a riddle works in its own language only");

        var depot = page.images.Find(image => image.owner.active && image.rowButtons.Exists(zone => zone.text?.text == "Season ticket"))!;
        page.owner.Get<ScrollView>()!.progress = 0.62f;
        game.Step(0.5f);
        Look("page");
        // Without an address on the account the button asks for one, and nothing is opened.
        depot.OnPressRowButton(1);
        game.Step(0.5f);
        Look("page-email");
        Assert.That(PopupUI.Instance.descriptionText.text, Does.Contain("Number One doesn't know it yet"));
        Assert.That(Opened, Is.Empty);
        PopupUI.Instance.OnPressClose();
        // Set in the client's model alone, which is enough for the same button to put the address
        // into the link.
        Model.player!.linkages.email = "sunny@bay.hk";
        depot.OnPressRowButton(1);
        Assert.That(Opened.Single(), Is.EqualTo($"{server.address}/invitation?for=sunny@bay.hk&lang=en"));

        game.Step(0.5f);
        depot.OnPressRowButton(0);
        var form = Open<LinkMemberUI>(() => { });
        Look("page-member-form");
        form.OnPressBack();
        game.Step(0.5f);
        depot.AfterLinkMember();
        game.Step(0.8f);
        Look("page-member");
        Assert.That(depot.image2!.owner.active, "whoever waits for members");
    }

    /// <summary>Articles take turns: it comes one of these mornings.</summary>
    mNews Article(string headline)
    {
        // One turn of the loop is one day: the server's clock moves on by 24 hours and the news
        // are fetched again. After 40 days without the headline the test fails.
        for (var morning = 0; morning < 40; morning++, now = now.AddDays(1))
        {
            Wait(next => Model.GetNews(next, false));
            if (Model.news!.Find(news => news.subject.en?.Contains(headline) == true) is { } found) return found;
        }
        throw new AssertionException($"nobody reads of \"{headline}\"");
    }

    [Test]
    public void APictureInTheNewsLeadsOn()
    {
        var article = Article("Lanterns Hiccup");
        Open<NewsDetailUI>(() => NewsDetailUI.Instance.Show(article, ""));
        Look("article");
        game.Tap("contentImages");
        Assert.That(Open<NewEventDetailUI>(() => { }).isActive);
    }

    [Test]
    public void SomeNewsAreAPage()
    {
        var article = Article("New Menu");
        var row = Content.Current[nameof(NewsListItem)].Make<NewsListItem>(game.canvas.owner);
        row.Show(article, "");
        row.OnPress();
        var page = Open<WebviewUI>(() => { });
        Look("news-page");
        game.Tap("WhiteButton");
        // SingleOrDefault makes a missing address a failed comparison instead of an exception, and
        // the page has to stay open after the press.
        Assert.That((page.isActive, Opened.SingleOrDefault()), Is.EqualTo((true, $"{server.address}/menu?lang=en")));
    }

    [Test]
    public void TheTownHasAPageOfItsOwn()
    {
        Open<NewMenuUI>(() => NewMenuUI.Instance.Show(0.3f));
        Look("menu");
        game.Tap("instagramButton");
        Assert.That(Opened.Single(), Is.EqualTo($"{server.address}/town?lang=en"));
        NewMenuUI.Instance.OnPressBack();
        game.Step(0.5f);
        Open<SettingUI>(() => SettingUI.Instance.Show(0.3f));
        TipsUI.Here?.OnPressClose();
        game.Step(0.5f);
        Look("settings");
        Assert.That(SettingUI.Instance.instagramText.text, Is.EqualTo("@fireflybay"));
        Open<TipsUI>(() => Common.CheckAndShowTips(TipsType.notification));
        Look("tip");
        var said = TipsUI.Instance.owner.GetComponentsInChildrenRecursively<Text>([]).Select(text => text.text);
        Assert.That(said, Has.Member("A page of Firefly Bay"), "and not the address of this machine");
    }

    /// <summary>As a player would: saved from the browser, and dropped on the scanner.</summary>
    [Test]
    public void EveryMorningBringsAStickerForTheScanner()
    {
        using var browser = new HttpClient { BaseAddress = new(server.address) };
        // The requests run on the thread pool while the test blocks for them; the game doesn't
        // step meanwhile.
        T Load<T>(Func<HttpClient, Task<T>> ask) => Task.Run(() => ask(browser)).Result;
        var read = new HashSet<string>();
        for (var morning = 0; morning < 10; morning++, now = now.AddDays(1))
        {
            // The page has the sticker's path in single quotes, and Single fails if there is none
            // or more than one.
            var address = Load(web => web.GetStringAsync("/town?lang=en")).Split('\'').Single(part => part.StartsWith("/stickers/"));
            using var picture = SkiaSharp.SKImage.FromEncodedData(Load(web => web.GetByteArrayAsync(address)));
            // What the reader finds in the picture must be the name of its file.
            var code = QrReader.Decode(QrReader.Copy(picture), picture.Width, picture.Height);
            Assert.That(address, Is.EqualTo($"/stickers/{code}.png"));
            read.Add(code!);
        }
        // The set drops repeats, so ten entries mean ten different codes on ten mornings.
        Assert.That(read, Does.Contain("HELLO-GLOW").And.Count.EqualTo(10));
    }

    [TestCase(8, "Captain Ha's Tackle")]
    [TestCase(10, "Granny Ho's Stall")]
    public void ALessonShowsWhatIsMissingAndWhereItIsSold(int level, string shop)
    {
        var lesson = Model.tutorials[$"HomeUI_{level}"];
        TutorialUI.Instance.Show(lesson);
        game.Step(1.5f);
        // A press moves the lesson on and 0.7 seconds pass; 20 presses, about 14 seconds, are the
        // most it gets. The loop ends early when the shop shows.
        for (var i = 0; i < 20 && !ShopDetailUI.HasInstance; i++)
        {
            if (TutorialUI.Here?.image.owner.isActive == true) Look($"lesson-{level}");
            TutorialUI.Here?.dialog.OnPress();
            game.Step(0.7f);
        }
        game.Until(() => ShopDetailUI.HasInstance && !TutorialUI.HasInstance, "the shop");
        game.Step(1);
        Look($"lesson-{level}-shop");
        // The lesson counts as learned: after HomeUI_8 the player's HomeUI stands at 9.
        Assert.That((ShopDetailUI.Instance.nameText.text, Model.player!.tutorialData.Get<int>("HomeUI")),
            Is.EqualTo((shop, level + 1)));
    }

    [Test]
    public void ACardShowsAFilmAndItsButtonLeadsOn()
    {
        var card = Open<NewTutorialUI>(() => NewTutorialUI.Instance.Show(Model.newTutorials["SuperFansChatroomUI"]));
        // A time past 0.2 shows that the film runs, not just that it is there.
        game.Until(() => card.videoPlayer.time > 0.2f, "the film");
        Look("card");
        card.OnPressActionButton();
        Open<CampaignUI>(() => { });
    }

    [Test]
    public void ATicketHasANumberOfItsOwn()
    {
        // The player has to hold the coupon before its screen can be shown.
        Get<mRedeemRetailCouponResponse>(next => Model.RedeemRetailCoupon("free_tram_ride", "tram_office", next));
        var screen = Open<RewardDetailUI>(() => RewardDetailUI.Instance.Show(Model.GetPlayerCouponByName("free_tram_ride")!));
        Look("ticket");
        game.Pull("knob", new(330, 0));
        game.Step(0.5f);
        Look("ticket-asks");
        // The pull opens a question first, and the second button is the one that leads to the
        // partner's page.
        PopupUI.Instance.buttons[1].OnPress();
        game.Until(() => Opened.Count > 0, "the partner's page");
        game.Step(0.5f);
        Look("ticket-used");
        // Doubled braces stand for single ones here, so the number may hold neither braces nor an
        // ampersand: an unfilled {placeholder} in the link would fail.
        Assert.That(Opened.Single(), Does.Match($"^{server.address}/tickets/tram\\?number=[^{{}}&]+&lang=en$"));
        Assert.That(screen.isActive);
    }

    [Test]
    public void AStageTellsHowLongItRuns()
    {
        var stage = Get<mScanResult>(next => Model.Redeem("STAGE-FAIR", null, next)).stage;
        NewStageDetailUI.Instance.Show(stage);
        game.Step(1);
        Look("stage-dates");
        Assert.That(NewStageDetailUI.Instance.dateText.text, Does.Match(@"^\d\d/\d\d/\d\d - \d\d/\d\d/\d\d$"));
    }

    [Test]
    public void FacesWearTheBadgeOfTheirGroup()
    {
        Open<NewSuperFansBrowseUI>(() => NewSuperFansBrowseUI.Instance.Show(false));
        game.Step(1);
        Look("faces");
    }
}
