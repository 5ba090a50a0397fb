/*
 * Plays through the fan club scene as a player would, by tapping, dragging and stepping the clock
 * of a running game, and then compares the screens with the model. OpenWith is the usual way in:
 * it puts stars into the account, loads the scene, waits for a figure and clears the tutorial
 * cards. ComeToTheFirstChoice enters without adding stars, and so passes the banner and the list
 * to choose from. Server answers and animations take time, so a test waits or steps before it
 * reads a result. Changes of the day are made by moving the shared clock.
 */
namespace Streetlore.Tests;

/// <summary>The way of somebody new into the fan club: choosing a star, cheering, and looking around, with the game's own server.</summary>
public class FansRoad : WithServer
{
    /// <summary>
    /// Read once from the environment. Without the variable it stays null and Look does nothing, so
    /// a picture can never decide a test.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    /// <summary>
    /// Asked for at each use and not kept in a field, because a test may load the scene again and
    /// must then reach the new page.
    /// </summary>
    static NewSuperFansHomeUI Page => NewSuperFansHomeUI.Instance;

    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    /// <summary>
    /// The game data goes into DataCollection before the scene is loaded, since the stars are
    /// looked up there. Without stars in the account the scene begins with the banner and the first
    /// choice.
    /// </summary>
    void EnterClub()
    {
        game.Run(async () => DataCollection.Set(await ApiService.GetGameData("")));
        Scenes.Load("SuperFansScene");
    }

    /// <summary>
    /// Takes IDs such as "fan-dodo", while GetSuperFansByName wants the bare name "dodo". Both
    /// requests are waited for before the scene is loaded, so that it finds the stars already in
    /// the account.
    /// </summary>
    void OpenWith(params string[] fans)
    {
        Wait(done => Model.StartSuperFans([.. fans], true, _ => done()));
        Wait(done => Model.BookmarkSuperFans([.. fans], true, _ => done()));
        EnterClub();
        // The page and the figure's controller can exist while nothing is shown yet, so all three
        // conditions are needed before a test touches the figure.
        game.Until(() => NewSuperFansHomeUI.HasInstance && SuperFanFigureController.HasInstance
            && SuperFanFigureController.Instance.shown is not null, "the figure");
        ReadCard();
    }

    /// <summary>Somebody introduces the page the first time, and its card lies above them.</summary>
    void ReadCard()
    {
        // One second gives a card time to appear; hiding it sooner would miss it. Either kind may
        // be absent, which the null checks allow, and the short step afterwards lets the hiding
        // take effect.
        game.Step(1);
        NewTutorialUI.Here?.Hide(0);
        TutorialUI.Here?.Hide(0);
        game.Step(0.1f);
    }

    /// <summary>Nobody stays behind in the club for want of a second press.</summary>
    [Test]
    public void TheFirstLessonLeadsToTheMap()
    {
        OpenWith("fan-dodo");
        // OpenWith has put the cards away, so the lesson is asked for again here, under the name
        // of the page's class.
        Content.Current["SceneTransit"].Make(game.canvas.owner);
        Common.CheckTutorial(nameof(NewSuperFansHomeUI));
        game.Step(1.5f);
        Look("first-lesson");
        // A press beside the button must change nothing. The step after it leaves time for a card
        // to close, so one that is still there has really ignored the press.
        TutorialUI.Instance.OnPressBg();
        game.Step(0.6f);
        Assert.That(TutorialUI.HasInstance, "only the button leads on");
        var asked = "";
        // The gate is asked with the address of what is to be loaded. Answering false holds the
        // map back, and the address that was noted shows where the button leads.
        Assets.Gate = address =>
        {
            asked = address;
            return false;                                   // it is enough to know where to
        };
        TutorialUI.Instance.onPressFocusArea();
        game.Step(1.5f);
        // The lesson also has to be marked as done: a 1 is stored in the player's tutorial data
        // under the same page name.
        Assert.That((asked, Model.player!.tutorialData.Get<int>(nameof(NewSuperFansHomeUI))), Is.EqualTo(("MapScene", 1)));
    }

    /// <summary>The server may have no card for this page.</summary>
    [TestCase(true)]
    [TestCase(false)]
    public void TheInfoButtonIsThereWhereItHasAnAnswer(bool hasCard)
    {
        // Set before the page opens, so that it finds the card, or finds none, when it decides
        // about its button.
        if (hasCard) Model.newTutorials[nameof(NewSuperFansHomeUI)] = new() { v = 1 };
        else Model.newTutorials.Remove(nameof(NewSuperFansHomeUI));
        OpenWith("fan-dodo");
        // Calls the handler directly, which works for a hidden button too. Without a card on the
        // server, even this call must open nothing.
        Page.OnPressTutorial();
        Assert.That((Page.tutorialButton.active, NewTutorialUI.HasInstance), Is.EqualTo((hasCard, hasCard)));
    }

    /// <summary>In a wide window they stand beside it.</summary>
    [Test]
    public void BesideTheOpenPanelTheStarsAndTheMenuStayWithinReach()
    {
        OpenWith("fan-dodo");
        Page.OnPressDetail();
        game.Step(1);
        Assert.That(Page.isBottomPanelOpening);
        // A negative X lies to the left of the page's own column, in the room that only a wide
        // window has. The open panel must not catch a press there.
        Assert.That(game.canvas.HitAt(new(-10, 300))?.path, Does.Not.Contain(nameof(Page.iconDetailPanel)));
        // A single press is checked for two things: the panel closes, and the menu does not open
        // along with it.
        game.PressKey(Key.Escape);
        game.Step(1);
        Assert.That((Page.isBottomPanelOpening, SuperFansHomeMenuUI.HasInstance), Is.EqualTo((false, false)), "Escape closes it before it opens the menu");
    }

    /// <summary>Most of its head is the name that stands there.</summary>
    [TestCase(30, false)]
    [TestCase(31, true)]
    public void ThePanelIsDrawnUpByTheNameOfItsStar(float far, bool opens)
    {
        OpenWith("fan-dodo");
        new SceneObject("fingers").Add<TouchManager>();
        // Begins a tenth of the way along the name, at half its height. Only Y changes in the
        // drag, so far is its whole length: 30 units leave the panel closed and 31 open it.
        var name = Page.iconDetailPanel.iconNameText.rect.OnScreen(0.1f, 0.5f);
        game.Drag(name, name with { Y = name.Y + far });
        Assert.That(Page.isBottomPanelOpening, Is.EqualTo(opens));
    }

    /// <summary>
    /// Two panels are checked after a resize: the one of the page, and the one of the wardrobe,
    /// which is opened in the tall window and then has to follow it back to the lower one.
    /// </summary>
    [Test]
    public void PanelsKeepBelowTheFigureWhenTheWindowChanges()
    {
        OpenWith("fan-dodo");
        var before = Page.bottomPanel.OnScreen(0, 1).Y;
        game.canvas.pixels = new(375, 825);
        game.Step(0.1f);
        // OnScreen takes fractions of a rectangle, so (0, 1) is its upper left corner. In the
        // taller window that edge has to stay at the same height, give or take one unit.
        Assert.That(Page.bottomPanel.OnScreen(0, 1).Y, Is.EqualTo(before).Within(1));
        var wardrobe = NewSuperFansEditAvatarUI.Instance;
        wardrobe.Show(DataCollection.GetSuperFansByName("dodo")!);
        game.Step(0.5f);
        game.canvas.pixels = new(375, 667);
        game.Step(0.1f);
        // Here the place is reckoned from the figure's picture: the panel's upper edge lies 40
        // units above the picture's lower edge, overlapping it by that much.
        Assert.That(wardrobe.bottomPanelRT.OnScreen(0, 1).Y, Is.EqualTo(wardrobe.rawImage.OnScreen(0, 0).Y + 40).Within(1));
    }

    [Test]
    public void AStarIsFoundByPartOfAName()
    {
        OpenWith("fan-dodo");
        var page = SearchIconUI.Instance;
        page.Show(DataCollection.GetSuperFans(), false);
        (int, string) Found(string words)
        {
            // Setting the text starts the search and the step gives it time to finish. The message
            // counts only while it is visible; otherwise an empty text is returned, so a leftover
            // message cannot pass for a result.
            page.searchInputField.text = words;
            game.Step(0.5f);
            return (page.listView.GetActiveChildren<SuperFansIconRow>().Count, page.nothingHere.active ? page.nothingHereText.text : "");
        }
        // "WOK" finds Wokky although the case differs, and the Chinese name finds one star as
        // well. A search without a match gives no rows and the translated message.
        Assert.That((Found("WOK"), Found("鑊"), Found("nobody")), Is.EqualTo(((1, ""), (1, ""), (0, "SearchIconUI__nobody".Tr()))));
    }

    /// <summary>Which is open already, below the article: with that star, or with another one.</summary>
    [TestCase("wokky")]
    [TestCase("clemmie")]
    public void AnArticleLeadsToThePageOfItsStar(string from)
    {
        OpenWith("fan-dodo");
        NewSuperFansDetailUI.Instance.Show(DataCollection.GetSuperFansByName(from)!);
        // The news arrive from the server on their own, later than the figure, and the next line
        // needs the list.
        game.Until(() => Model.news is not null, "the news");
        // Takes the first article with a button that leads to Wokky. Starting from Wokky's page
        // tests that an open page comes forward, starting from Clemmie's that it also changes its
        // star.
        NewsDetailUI.Instance.Show(Model.news!.Find(news => news.buttonData.Exists(button => button.data == "wokky"))!, "");
        game.Step(0.6f);
        NewsDetailUI.Instance.buttons[0].OnPress();
        game.Step(0.6f);
        var panel = NewSuperFansDetailUI.Instance.detailPanel;
        Assert.That((panel.iconNameText.text, panel.newsContent.isActive), Is.EqualTo(("Wokky", true)));
        // The right text could also stand on a page that is covered. HitAt tells what a press in
        // the middle would meet, and that must be the star's page.
        Assert.That(game.canvas.HitAt(new(187, 400))?.path, Does.Contain(nameof(NewSuperFansDetailUI)), "not below the article");
    }

    /// <summary>
    /// Goes in with no star added: first the banner has to be pressed away, then the list appears.
    /// The extra half second lets the list settle before its icons are tapped.
    /// </summary>
    List<SuperFansIcon> ComeToTheFirstChoice()
    {
        EnterClub();
        game.Until(() => BannerUI.HasInstance && BannerUI.Instance.isActive, "a banner");
        BannerUI.Instance.OnPressButton();
        game.Until(() => NewSuperFansBrowseUI.HasInstance && NewSuperFansBrowseUI.Instance.isActive, "the stars");
        game.Step(0.5f);
        return NewSuperFansBrowseUI.Instance.superFansIcons;
    }

    /// <summary>Its button is the only way on.</summary>
    [Test]
    public void TheTrayCannotBeDraggedAwayWithAStarInIt()
    {
        var icons = ComeToTheFirstChoice();
        new SceneObject("fingers").Add<TouchManager>();
        game.Tap(icons[0].owner);
        game.Step(0.5f);
        // Takes hold of the tray close to its upper edge, at 95 percent of its height, and pulls
        // it down by 80 units.
        var top = SelectIconPanelUI.Instance.qimPanel.panelContent.owner.Find("SlideUpPanel")!.rect!.OnScreen(0.5f, 0.95f);
        game.Drag(top, top with { Y = top.Y - 80 });
        game.Step(0.5f);
        game.Tap(icons[1].owner);
        game.Step(0.5f);
        // Several objects may bear this name, so it is enough that one of them can be reached
        // after the drag and the second choice.
        Assert.That(game.All("okButton").Any(game.IsReachable));
    }

    [Test]
    public void SomebodyNewPicksAStarAndCheers()
    {
        var icons = ComeToTheFirstChoice();
        // A second tap on a star takes it back. Tapping 1, 0 and 1 therefore leaves only star 0,
        // which is Dodo.
        game.Tap(icons[1].owner);
        game.Tap(icons[0].owner);
        game.Tap(icons[1].owner);                           // changed their mind
        game.Step(0.5f);
        Look("fans-pick");
        Assert.That(SelectIconPanelUI.Instance.selected.Select(fans => fans.name), Is.EqualTo(new[] { "dodo" }));
        // Opens a list above the choice, to give the first Escape something to close. The second
        // finds only the choice itself and must not confirm it, or the welcome would pop up.
        IconListUI.Instance.Show(true, "", DataCollection.GetSuperFans());
        game.Step(0.5f);
        game.PressKey(Key.Escape);
        game.Step(0.5f);
        game.PressKey(Key.Escape);                          // once too often
        game.Step(0.5f);
        Assert.That((IconListUI.HasInstance, NewPopupUI.HasInstance), Is.EqualTo((false, false)), "Escape goes back, and not on with the choice");
        game.Tap("okButton");
        game.Until(() => NewPopupUI.HasInstance && NewPopupUI.Instance.isActive, "the welcome");
        game.Tap("mainButton");
        game.Until(() => NewSuperFansHomeUI.HasInstance && SuperFanFigureController.Instance.shown is not null, "the figure");
        ReadCard();

        // Three quick cheers. The number on the page waits for the flying hearts, so it still
        // reads 0 here and 3 after 3.2 seconds.
        for (var i = 0; i < 3; i++) game.Tap(Page.likeButton);
        Assert.That(Page.pointText.text, Is.EqualTo("0"), "until the hearts arrive");
        game.Step(3.2f);
        Look("fans-home");
        Assert.That(Page.pointText.text, Is.EqualTo("3"));
        // Asks the server again up to 30 times, a tenth of a second apart, and stops as soon as it
        // knows all three points. The check below decides if they never arrive.
        for (var tries = 0; tries < 30 && Model.superFans![0].points < 3; tries++)      // hearts travel together, and the last may still be on their way
        {
            game.Step(0.1f);
            Wait(done => Model.GetSuperFans(done));
        }
        // The points belong to the star, while total counts the cheers used up today; three cheers
        // raise both to 3.
        Assert.That((Model.superFans![0].points, Model.likeIconActionLimit!.total), Is.EqualTo((3, 3)));
    }

    /// <summary>Points stay with their star, also those that are still on their way; and on the next day there are cheers again.</summary>
    [Test]
    public void CheersBelongToTheirStarAndTheirDay()
    {
        OpenWith("fan-dodo", "fan-wokky");
        for (var i = 0; i < 3; i++) game.Tap(Page.likeButton);
        // Changes the star while Dodo's three hearts are still flying. When they land, Wokky's
        // number has to stay at 0.
        game.Tap(Page.iconListView.GetActiveChildren<SuperFansIcon>().Find(icon => icon.data.name == "wokky")!.owner);
        game.Step(3.2f);
        Assert.That((Page.selectedPlayerSuperFans!.fanID, Page.pointText.text), Is.EqualTo(("fan-wokky", "0")));

        while (Page.likeButton.active) Page.OnPressLike();
        // The loop above cheers until the button gives way to the resting one, so the number
        // allowed per day need not be known here.
        Assert.That((Page.noLikeButton.active, Model.likeIconActionLimit!.GetFreeDrawCount()), Is.EqualTo((true, 0)));
        game.Tap(Page.noLikeButton);
        game.Step(0.5f);
        Assert.That(NewPopupUI.Instance.image.texture, Is.Not.Null, "what rests until tomorrow");
        // With the clock a day on and the scene loaded again, the count of used cheers has to be 0
        // once more.
        now += TimeSpan.FromDays(1);
        Scenes.Load("SuperFansScene");
        game.Until(() => Model.likeIconActionLimit!.total == 0 && Page.likeButton.active, "the next day");
    }

    [Test]
    public void WhoIsStillInTheClubOnTheNextDayCheersAgain()
    {
        OpenWith("fan-dodo");
        while (Page.likeButton.active) Page.OnPressLike();
        game.Step(0.5f);
        // Unlike in the test before, the scene is not loaded again. The nap and the clock get the
        // same day, and the tap on the resting button has to bring the cheers back.
        using var nap = new Nap();
        nap.Take(TimeSpan.FromDays(1));
        now += TimeSpan.FromDays(1);
        game.Tap(Page.noLikeButton);
        game.Until(() => Page.likeButton.active, "new cheers");
    }

    [Test]
    public void TheNextQuestionComesAtMidnight()
    {
        OpenWith("fan-dodo");
        // Looks the question up at each call, since the response in the model changes while the
        // test holds on to the earlier question in last.
        mFansQuiz Question() => Model.fansQuizResponses["fan-dodo"].currentQuiz!;
        game.Until(() => Page.questionButton.owner.active, "a question");
        var last = Question();
        using var nap = new Nap();
        // The nap covers all the time the question has left, but the clock is set to half a second
        // before its end. So the button goes, and then returns with the same question. One second
        // more puts the clock half a second past the end, and a question with another ID must
        // follow.
        nap.Take(TimeSpan.FromSeconds(last.GetRemainTime()));
        now = last.endDate.ToUniversalTime().AddSeconds(-0.5);
        game.Until(() => !Page.questionButton.owner.active, "its end");
        game.Until(() => Page.questionButton.owner.active, "the same one, in its last second");
        now = now.AddSeconds(1);
        game.Until(() => Question()._id != last._id, "the next one", 5);
    }

    /// <summary>Hearts carry up only what cheers bring; the rest would stay unseen until the next one.</summary>
    [Test]
    public void PointsFromAMissionShowAtOnce()
    {
        OpenWith("fan-dodo");
        Assert.That(Page.pointText.text, Is.EqualTo("0"));
        Wait(done => Model.CompleteMission("mission-soothe_the_voice", _ => done()));
        // Nothing flies up for a mission, so the page is read right after the answer, with no step
        // in between.
        Assert.That(Page.pointText.text, Is.EqualTo("10"));
    }

    [Test]
    public void OlderWordsOfARoomAreThereOnce()
    {
        OpenWith("fan-dodo", "fan-wokky");
        // Each message is sent only after the one before has been answered, which keeps their
        // order.
        foreach (var words in new[] { "Hello!", "One more song!", "And another!", "Good night!" })
            Wait(done => Model.SendFansChat("fan-dodo", words, done));
        int Pulled(int times)
        {
            var room = SuperFansChatroomUI.Instance;
            room.Show(DataCollection.GetSuperFansByName("dodo")!);
            WaitForAnswers();
            // The pulls follow each other without waiting, so with two the second comes while the
            // first may still be under way.
            for (var i = 0; i < times; i++) room.scrollRectPullToRefresh.onRefresh!();
            WaitForAnswers();
            return room.listView.listItemContainers.Count;
        }
        void WaitForAnswers()                               // questions after those of the room
        {
            // Asks for the same room three times, each time waiting for the answer, so that the
            // room's own earlier requests have time to be answered before the rows are counted.
            for (var i = 0; i < 3; i++) Wait(done => Model.GetFansContents("fan-dodo", null, null, _ => done()));
            game.Step(0.5f);
        }
        var once = Pulled(1);
        // One pull has to bring more rows than none, which shows that there were older words at
        // all. Two pulls have to end with the same count as one, so no page is added twice.
        Assert.That((once > Pulled(0), Pulled(2)), Is.EqualTo((true, once)));
    }

    /// <summary>Whoever reads upwards goes on where they were, and not where the new page begins.</summary>
    [TestCase("a finger")]
    [TestCase("the wheel")]
    public void OlderWordsComeAboveThoseInView(string way)
    {
        OpenWith("fan-dodo");
        // Twenty messages are meant to be more than the room shows at first, so that something
        // older is left to load.
        for (var i = 0; i < 20; i++) Wait(done => Model.SendFansChat("fan-dodo", $"Song {i}!", done));
        SuperFansChatroomUI.Instance.Show(DataCollection.GetSuperFansByName("dodo")!);
        var list = SuperFansChatroomUI.Instance.listView;
        game.Until(() => list.listItemContainers.Count > 0, "the newest words");
        ReadCard();
        // Holds on to the row itself and not to its index. Place then measures the same row after
        // older ones have been added to the list.
        var (count, oldest) = (list.listItemContainers.Count, list.listItemContainers[^2]);
        float Place() => oldest.rect.OnScreen(0.5f, 0.5f).Y;
        var before = Place();
        if (way == "the wheel") game.canvas.Turn(new(187, 300), 1);
        else game.Drag(new(187, 500), new(187, 200));
        game.Until(() => list.listItemContainers.Count > count, "older words");
        game.Step(1);
        // The row may drift, but by no more than 150 units, half of the 300 that the finger
        // travels.
        Assert.That(Place(), Is.EqualTo(before).Within(150));
    }

    [Test]
    public void TheLastFigureThatWasAskedForStands()
    {
        OpenWith("fan-dodo", "fan-wokky");
        var table = SuperFanFigureController.Instance;
        var (dodo, wokky) = (DataCollection.GetSuperFansDefaultAvatar("fan-dodo"), DataCollection.GetSuperFansDefaultAvatar("fan-wokky"));
        // Three requests without a step between them, so they overtake each other. The last one
        // counts, and a single living child on the table shows that no earlier figure was left
        // standing.
        FansSceneCore.Instance.ChangeAvatar(wokky, null, false);
        FansSceneCore.Instance.ChangeAvatar(dodo, null, false);
        FansSceneCore.Instance.ChangeAvatar(wokky, null, false);
        game.Step(1);
        Assert.That((table.shown!.avatarName, table.owner.children.Count(child => child.IsAlive())), Is.EqualTo(("wokky_default", 1)));

        // If the width of the screen stands for 360 degrees, this is a turn of 900, or two and a
        // half rounds. What remains is half a round, the 180 checked below; a negative angle would
        // fail there, as its remainder is negative too.
        table.RotateFigure(-900 / 360f * Device.Current.size.X);
        game.Step(2);
        Assert.That(table.angle, Is.InRange(SuperFanFigureController.LoAngle, SuperFanFigureController.UpAngle));
        Assert.That(table.angle % 360, Is.EqualTo(180).Within(1.5f));
    }

    /// <summary>Nothing would bring back the words the next time, nor lead out.</summary>
    [Test]
    public void WhoLeavesTheFigureWhileTurningItCanLeaveItAgain()
    {
        OpenWith("fan-dodo");
        // The second round is the real test: anything left over from leaving in the middle of a
        // turn would keep the preview from opening or closing properly.
        for (var i = 0; i < 2; i++)
        {
            game.Tap("previewButton");
            game.Step(0.5f);
            game.PressKey(Key.Escape);                      // back to the words
            game.Step(0.5f);
            game.Press(new(187, 400));
            game.host.fingers.Move(0, new(260, 400));
            game.Step(0.1f);
            // The finger is still down and has moved sideways, so Escape arrives in the middle of
            // the turn. It is lifted only afterwards.
            game.PressKey(Key.Escape);
            game.Step(0.5f);
            game.Lift();
            game.Step(0.5f);
            Assert.That(SuperFansPreviewUI.HasInstance, Is.False);
        }
    }

    [Test]
    public void TheGoldenMedalBearsThePictureThatOneTriesOn()
    {
        OpenWith("fan-clemmie");
        var golden = DataCollection.GetSuperFansAvatarsByFanId("fan-clemmie").Find(avatar => avatar.name == "clemmie_medal");
        Picture? Medal(string chosen)
        {
            FansSceneCore.Instance.ChangeAvatar(golden, chosen, false);
            game.Step(1);
            // The cast requires that the medal is shown by the kind of figure that loads an image;
            // any other kind ends the test here.
            return Material.Of(((SuperFanFigure_ImageLoad)SuperFanFigureController.Instance.shown!).meshRenderer!).picture;
        }
        // The medal is put on twice, first with the face and then with the badge. Two different
        // pictures prove that the choice reaches the material.
        Assert.That(Medal("scene:faces/clemmie_face"), Is.Not.Null.And.Not.SameAs(Medal("scene:faces/clemmie_badge")));
    }

    [Test]
    public void EveryPageOfTheFanClubOpens()
    {
        OpenWith("fan-dodo", "fan-clemmie");
        game.Tap("openButton");
        game.Step(1);
        foreach (var index in (int[])[0, 1, 2, 3, 4])
        {
            Page.iconDetailPanel.OnPressTabBar(index);
            // Each tab may load something first; without the wait the picture would show the
            // loading screen.
            game.Until(() => !LoadingUI.Instance.isActive, "the tab");
            game.Step(0.8f);
            Look($"fans-tab{index}");
        }
        var ranking = Page.iconDetailPanel.rankingPanel;
        ranking.OnPressTabBar(1);                           // on a Monday morning nobody has cheered yet this week
        game.Until(() => ranking.listView.listItemContainers.Count > 10, "all who have ever cheered");
        Assert.That(ranking.scrollRectLoadMore.loadMoreIndicator!.Get<Image>()!.color.Alpha, Is.Zero, "below the last one a ring turns, without a veil");
        Page.OnPressDetail();
        game.Step(0.5f);

        // Opens a page, waits until it is active and nothing loads, closes a tip that may lie over
        // it, takes the picture and goes back. The visits follow one another, so a page that fails
        // to close would disturb the next.
        void Visit<T>(Action show) where T : BaseUI<T>
        {
            show();
            game.Until(() => BaseUI<T>.HasInstance && BaseUI<T>.Instance.isActive && !LoadingUI.Instance.isActive, typeof(T).Name);
            TipsUI.Here?.OnPressClose();
            game.Step(0.8f);
            Look("fans-" + typeof(T).Name);
            BaseUI<T>.Instance.OnPressBack();
            game.Step(0.5f);
        }
        var fans = DataCollection.GetSuperFansByName("dodo")!;
        Visit<SuperFansHomeMenuUI>(Page.OnPressMenu);
        Visit<NewsUI>(() => NewsUI.Instance.Show(0.3f));
        Visit<NewsDetailUI>(() => NewsDetailUI.Instance.Show(Model.news![0], ""));
        Visit<SuperFansChatroomUI>(Page.OnPressChatroom);
        Visit<NewSuperFansBrowseUI>(Page.OnPressAddIcon);
        Visit<IconListUI>(() => IconListUI.Instance.Show(false, "All", DataCollection.GetSuperFans()));
        Visit<SuperFansMyListUI>(() => SuperFansMyListUI.Instance.Show(0.3f));
        Visit<SuperFansEditMyListUI>(() => SuperFansEditMyListUI.Instance.Show(0.3f));
        Visit<NewSuperFansEditAvatarUI>(() => NewSuperFansEditAvatarUI.Instance.Show(fans));
        Visit<QAndAUI>(Page.questionButton.OnPress);
        Visit<CampaignUI>(() => Common.HandleRedirect("mission"));
        Visit<CampaignDetailUI>(() => Common.HandleRedirect("campaignDetails", "welcome_week"));
        Visit<SnapCampaignDetailUI>(() => SnapCampaignDetailUI.Instance.Show(Model.GetActiveSnapCampaigns()[0]));
        // The missions are fetched from the server first, because the preview needs one of them to
        // show.
        Visit<SnapCampaignUploadPreviewUI>(() => SnapCampaignUploadPreviewUI.Instance.Show(Get<List<mSnapCampaignDetail>>(done => Model.GetSnapMissions(Model.GetActiveSnapCampaigns()[0].id!, done))[0]));
        Visit<EventDetailUI>(() => Common.HandleRedirect("eventDetails", "tram_birthday"));
        Visit<ScanUI>(() => ScanUI.Instance.Show(0.3f));
        Visit<ScanQrUI>(() => Common.HandleRedirect("qr"));
        Visit<NewCatalogUI>(() => Common.HandleRedirect("catalog"));
        Visit<NewCatalogDetailUI>(() => Common.HandleRedirect("catalogDetails", "street_food"));
        Visit<VideoUI>(() => VideoUI.Instance.Show("model:egg_tart", "Rehearsal", "The drummer is late.", "videos/dodo"));
        Visit<SuperFansPreviewUI>(() => SuperFansPreviewUI.Instance.Show(fans, null));
        Visit<SuperFansAvatarUI>(() => SuperFansAvatarUI.Instance.Show(fans, null));
        Assert.That(Page.isActive, "everything has gone back to where it was");
    }

    [Test]
    public void OnlyWhatHasChangedInTheWardrobeIsSaved()
    {
        OpenWith("fan-dodo");
        var fans = DataCollection.GetSuperFansByName("dodo")!;
        var wardrobe = NewSuperFansEditAvatarUI.Instance;
        wardrobe.Show(fans);
        game.Step(1);
        wardrobe.figureListItems[1].OnPress();
        wardrobe.profileListItems[1].OnPress();             // not won yet: nothing happens
        // Both lists get the same press on their second item. The figure can be tried on and gets
        // its border, the profile picture cannot.
        Assert.That((wardrobe.figureListItems[1].borderObject.active, wardrobe.profileListItems[1].borderObject.active),
            Is.EqualTo((true, false)));
        game.Step(0.5f);
        Look("wardrobe-wish");
        Assert.That(wardrobe.superFansNoFigureObject.getAvatarObject.isActive, "one reads how to get what one only tries on");
        wardrobe.OnPressSave();
        // The wardrobe closes by itself after saving, and only then is the avatar read from the
        // model.
        game.Until(() => !NewSuperFansEditAvatarUI.HasInstance, "the wardrobe to close");
        Assert.That(Model.GetPlayerSuperFansByID("fan-dodo")!.avatarID, Is.EqualTo("avatar-dodo_sailor"));
    }
}
