/*
 * Covers what happens around the sign-in: the search for the player's place, the login screen with
 * its progress and slow answers, the places to begin at, banners and the question for a code. A
 * few tests check helpers directly, such as the graphics level, reading choices from text and
 * loading by address. Much of the state is shared, among it the device, the model, the access
 * token and the render quality. Each test therefore sets what it needs before it loads a scene or
 * shows a screen.
 */
namespace Streetlore.Tests;

/// <summary>What one meets before the game begins, and what the server puts in between.</summary>
public class FirstScreens : WithServer
{
    /// <summary>Every half second the switch is looked at, every second the search: the seventh look asks the player.</summary>
    [TestCase(false, 3), TestCase(true, 6)]
    public void TheSplashWaitsUntilThePlayerCanBeFound(bool isSwitchedOn, int seconds)
    {
        var locator = Device.Current.locator;
        // Kept so that the place can be given back later, which is what finally lets the player
        // through.
        var place = locator.start;
        (locator.isSwitchedOn, locator.start) = (isSwitchedOn, null);
        locator.Stop();
        Scenes.Load("SplashScreen");
        game.Until(() => SplashScreenSceneController.HasInstance && LogoUI.HasInstance);
        // The first look comes at once, so the seventh follows after six pauses: 6 × 0.5 = 3
        // seconds for the switch, 6 × 1 = 6 for the search. Just before that, at 2.7 or 5.7
        // seconds, nothing may be asked yet.
        game.Step(seconds - 0.3f);
        Assert.That(CenterPopupUI.HasInstance, Is.False, "some patience first");
        game.Until(() => CenterPopupUI.HasInstance, "the question", 2);
        game.Step(0.5f);
        game.Tap("closeButton");
        // Lets the first question disappear, so that the wait below finds a new one and not the
        // old.
        game.Step(0.4f);
        game.Until(() => CenterPopupUI.HasInstance, "the question again: there is no way on without an answer", 2);
        locator.start = place;
        game.Step(0.5f);
        game.Tap("buttons");                                // leads to the settings, where it is allowed
        game.Until(() => Scenes.active == "LoginScene", "the sign-in", 5);
        // Also holds for the case that began with the switch off: the button in the question has
        // turned it on.
        Assert.That(locator.isSwitchedOn);
    }

    [Test]
    public void WhoeverIsUnknownFindsTheSignInButtons()
    {
        // The token has to go from the service and from the stored settings. With the stored one
        // left, the player would be signed in without seeing the buttons.
        ApiService.SetAccessToken(null, null);
        StorageService.DeleteKey(StorageService.accessTokenKey);
        Scenes.Load("LoginScene");
        game.Until(() => StartAppUI.HasInstance && StartAppUI.Instance.progressText.text != "0%"
            && StartAppUI.Instance.loginGroup.canvasGroup.alpha == 1, "the buttons");
        var screen = StartAppUI.Instance;
        // Eight of nine is 88.9 percent, rounded to 89.
        Assert.That((screen.progressText.text, RegisterUI.HasInstance), Is.EqualTo(("89%", false)),
            "eight of nine steps, the ninth is for those who have signed in");

        // Presses the hidden button so many times and then the logo, which opens the panel after
        // exactly seven. The calls run as 6, 8 and 7 on the same screen, so the logo must also set
        // the count back; otherwise the last would arrive at 21.
        bool Tap(int times)
        {
            for (var i = 0; i < times; i++) screen.OnPressDevButton();
            screen.OnPressLogo();
            game.Step(0.5f);
            return screen.devPanel.canvasGroup.alpha == 1;
        }
        Assert.That((Tap(6), Tap(8), Tap(7)), Is.EqualTo((false, false, true)));
        Assert.That(screen.devPanelLogText.text, Does.StartWith("location: True\ninit: True\nupdateAsset: True\nauth: False\n"));

        game.canvas.pixels = new(375, 540);
        game.Step(0.1f);
        // Three quarters of 540 is a height of 405.
        Assert.That(screen.logoImage.rect.OnScreen(0.5f, 0.5f).Y, Is.EqualTo(0.75f * 540).Within(1), "the logo stays in sight in a lower window");
    }

    [Test]
    public void ASlowServerIsWaitedForInWords()
    {
        using var line = new MadeUpServer();
        // This request gets no answer at all, and with the configuration set to null the screen
        // depends on it.
        line.Fail("/game/gameConfig", Failure.Silence);
        Model.gameConfigs = null;
        StartAppUI.Instance.Show(0);
        string Line() => StartAppUI.Instance.realLoadingText.text;
        game.Step(3);
        Assert.That(Line(), Does.StartWith("StartAppUI__loading".Tr()));
        game.Step(5);
        // After three seconds the line still speaks of loading, after eight of waiting. Progress
        // brings the first words back, so the patience is counted from the last step that was
        // made.
        Assert.That(Line(), Is.EqualTo("StartAppUI__waiting".Tr()));
        StartAppUI.Instance.UpdateProgress();
        game.Step(1);
        Assert.That(Line(), Does.StartWith("StartAppUI__loading".Tr()));
    }

    [Test]
    public void WhoeverIsKnownGoesStraightIn()
    {
        // Clears only the token in memory. The stored one stays, and it alone has to lead past the
        // buttons.
        ApiService.SetAccessToken(null, null);              // as after a night: only the settings remember
        Scenes.Load("LoginScene");
        game.Until(() => Scenes.active == SceneController.Home, "the first scene");
    }

    /// <summary>With no screens of its own, whose tips might lie over the question.</summary>
    sealed class Anywhere : SceneController;

    [Test]
    public void AskedForACodeOneCanAnswer()
    {
        new SceneObject("scene").Add<Anywhere>();
        Model.gameConfigs!.askScanQrCodeAfterLoginOrRegiser = true;
        SceneController.Instance.StartGoToHome();
        game.Until(() => AskScanQrCodeUI.HasInstance, "the question");
        // Existing is not enough: the middle of the screen has to belong to the question. Where
        // nothing is hit the comparison with true gives false, and the wait goes on.
        game.Until(() => game.canvas.HitAt(Device.Current.size / 2)?.path.Contains(nameof(AskScanQrCodeUI)) == true, "the question on top");
    }

    /// <summary>In megabytes.</summary>
    [TestCase(1024, 0), TestCase(1025, 1), TestCase(2048, 1), TestCase(2049, 2)]
    public void TheGraphicsCardDecidesHowMuchIsDrawn(int memory, int level)
    {
        // The limits still belong to the lower level: 1024 gives 0 and 1025 gives 1, 2048 gives 1
        // and 2049 gives 2.
        Device.Current.graphicsMemory = memory;
        Assert.That(RenderGraphicControl.GetMySetting(), Is.EqualTo(level));
    }

    [Test]
    public void AnotherQualityCountsWhereThePlayerIs()
    {
        // The quality is shared by the whole game, so it is kept here and put back at the end.
        var before = RenderQuality.Current;
        RenderGraphicControl.SetGraphicQualityAtStartUp(0);
        Assert.That(RenderQuality.Current, Is.SameAs(before), "from the next place on");
        RenderGraphicControl.SetRenderGraphicInMapMode();
        var map = RenderQuality.Current;
        RenderGraphicControl.SetRenderGraphicInHome();
        var home = RenderQuality.Current;
        RenderGraphicControl.UpdateGraphicQuality(3);
        // Map and home differ even at the same level. Level 3 does not exist and leaves the
        // quality as it was; going to 2 and back to 0 must return the very same object as before.
        Assert.That((home == map, RenderQuality.Current == home), Is.EqualTo((false, true)), "there is no fourth level");
        RenderGraphicControl.UpdateGraphicQuality(2);
        RenderGraphicControl.UpdateGraphicQuality(0);
        Assert.That(RenderQuality.Current, Is.SameAs(home));
        RenderQuality.Current = before;
    }

    [Test]
    public void PlacesToBeginAtAreLeafedThroughAndOpened()
    {
        // With two dollar signs only doubled braces insert a value, so the single ones stay part
        // of the JSON. The flag is written out by hand because C# would print "True", which JSON
        // does not accept.
        static mTouchPoint Point(string name, bool featured) => mTouchPoint.Parse(Json.ReadObject($$"""{ "featured": {{(featured ? "true" : "false")}}, "displayName": { "zh": "{{name}}", "en": "{{name}}" }, "description": { "zh": "", "en": "" }, "beforeLoginImages": { "zh": "model:lighthouse", "en": "model:tram" }, "code": "HELLO-BAY" }"""))!;
        game.Run(async () => DataCollection.Set(await ApiService.GetGameData("")));
        var screen = BeforeLoginTouchPointUI.Instance;
        screen.Show([Point("one", true), Point("two", false)]);
        game.Step(1);
        BeforeLoginTouchPointListItem Card(int index) => screen.mLoopListView.GetListItem<BeforeLoginTouchPointListItem>(index)!;
        // Two places make four items, as an empty one stands at each end. The cards are therefore
        // at 1 and 2, and the list opens on 1.
        Assert.That((screen.mLoopListView.listItemContainers.Count, screen.snapToCenter.currentIndex, Card(1).titleText.text,
            Card(1).highlightGroup.active, Card(2).highlightGroup.active), Is.EqualTo((4, 1, "one", true, false)));
        screen.snapToCenter.SnapToIndex(3);
        game.Step(1);
        // Item 3 is the empty end, so the list returns to 2, whose middle has to coincide with the
        // middle of the screen.
        Assert.That((screen.snapToCenter.currentIndex,
            Math.Round(Card(2).rect.OnScreen(0.5f, 0.5f).X - screen.rect.OnScreen(0.5f, 0.5f).X)), Is.EqualTo((2, 0)),
            "an empty end springs back to the last card");
        screen.OnPressNext();
        game.Until(() => GetRewardUI.HasInstance, "what the code brings");
        Assert.That(LoadingUI.HasInstance && LoadingUI.Instance.isActive, Is.False);
    }

    [Test]
    public void ABannerWhosePictureNeverComesOpensAllTheSame()
    {
        BannerUI.Instance.Show(new mBanner().Parse(Json.ReadObject("""{ "name": "x", "image": { "url": { "zh": "http://127.0.0.1:9/no.png", "en": "http://127.0.0.1:9/no.png" } }, "button": { "text": { "zh": "好", "en": "Good" } } }"""))!, null, null);
        // While the picture is being tried, the loading screen stands in for the banner. Four
        // seconds later the banner has to be open without it.
        game.Step(0.5f);
        Assert.That((BannerUI.Instance.isActive, LoadingUI.Instance.isActive), Is.EqualTo((false, true)));
        game.Step(4);
        Assert.That((BannerUI.Instance.isActive, LoadingUI.HasInstance && LoadingUI.Instance.isActive), Is.EqualTo((true, false)));
    }

    [TestCase("en", LocalizationService.LanguageType.en), TestCase("1", (LocalizationService.LanguageType)1), TestCase("EN", null),
        TestCase("", null)]
    public void ChoicesAreReadByNameOrNumber(string text, LocalizationService.LanguageType? expected)
    {
        // An expected null stands for an exception. Names must match in case, so "EN" is refused,
        // and so is an empty text.
        if (expected is null) Assert.Throws<ArgumentException>(() => Common.GetEnumFromObject<LocalizationService.LanguageType>(text));
        else Assert.That(Common.GetEnumFromObject<LocalizationService.LanguageType>(text), Is.EqualTo(expected));
    }

    [Test]
    public void WhatIsLoadedByAddressComesLaterOrIsReported()
    {
        var said = "";
        AddressableService.Load<Template>("models/items/apple", apple => said += apple.address);
        AddressableService.Load<Template>("nowhere", _ => said += "?", load => said += load.hasFailed ? " failed" : "?");
        AddressableService.Load<Template>("nowhere", _ => said += "?");
        // No callback may run inside Load itself, not even for an address that does not exist.
        Assert.That(said, Is.Empty);
        game.Step(0.5f);
        // The apple reports its address and the second load its failure. The third has no handler
        // for failures and stays silent; a question mark would betray a success reported by
        // mistake.
        Assert.That(said, Is.EqualTo("models/items/apple failed"));
    }
}
