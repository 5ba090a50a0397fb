/*
 * Drives the parts of the game that talk to the device and checks what comes out at the far end:
 * links and scanned codes, push tokens, reminders, location, analytics, phone insets, photos and
 * the camera. OpenScene first sets up the user interface, a scene, a player and a server answer
 * for redeemed codes. A test then puts something into Device.Current or calls a service, lets game
 * time pass with Step or Until, and reads server.asked, Device.Current.opened or a stored file.
 * Much of the state is static, so OpenScene resets what a link leaves behind, and tests that
 * replace a static value put it back at their end.
 */
namespace Streetlore.Tests;

/// <summary>Links, reminders, the player's place, and what is written down about them.</summary>
public class DeviceServiceRules : ServerTest
{
    sealed class Scene : SceneController;

    [SetUp]
    public void OpenScene()
    {
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        new SceneObject("scene").Add<Scene>();
        ViewModel.Instance.player = new() { _id = "me", tutorialLevel = 1 };
        Device.Current.locator.MoveTo(22, 114);
        // The flag is static and outlives a test. TheLinkThatStartedTheGameIsTakenOnce expects it
        // to be false after its first call, which a leftover true from another test would spoil.
        DeepLinkService.handledDeeplink = false;
        server.Answer("/qimapi/redeem", """{"type":"nothing"}""");
    }

    /// <summary>
    /// Counts afresh at each reading from the log of requests, so it can be polled inside
    /// game.Until.
    /// </summary>
    int Redeemed => server.asked.Count(asked => asked.Contains("/qimapi/redeem"));

    /// <summary>
    /// The callback counter tells the stages apart: 1 after no link, 2 after a link of another
    /// kind, 3 after the link has been used up. The call that takes the link passes no callback,
    /// which is why four calls end at 3.
    /// </summary>
    [Test]
    public void TheLinkThatStartedTheGameIsTakenOnce()
    {
        var called = 0;
        DeepLinkService.CheckAndHandleAbsoluteURL(null, () => called++);
        Assert.That((called, DeepLinkService.handledDeeplink), Is.EqualTo((1, false)), "there was none");

        // The link names the kind "web" while the caller asks for "afterLoginOrRegister", so the
        // callback runs and the link stays unhandled.
        Device.Current.launchLink = "https://streetlore.example/?code=redirect,web,";
        DeepLinkService.CheckAndHandleAbsoluteURL("afterLoginOrRegister", () => called++);
        Assert.That((called, DeepLinkService.handledDeeplink), Is.EqualTo((2, false)),
            "it is of another kind and waits for someone who wants it");

        Device.Current.launchLink = "https://streetlore.example/?c=TEA";
        DeepLinkService.CheckAndHandleAbsoluteURL();
        DeepLinkService.CheckAndHandleAbsoluteURL(null, () => called++);
        Assert.That(called, Is.EqualTo(3));
        game.Until(() => server.isIdle);
        // The server is already idle here. The extra time lets a second, unwanted redemption show
        // itself before the count.
        game.Step(0.2f);
        Assert.That(Redeemed, Is.EqualTo(1));
    }

    /// <summary>What the server is asked to redeem, as "code|second code", or the page that opens.</summary>
    [TestCase("TEA", "TEA|")]
    [TestCase("TEA,CAKE", "TEA|CAKE")]
    [TestCase("TEA,CAKE,MILK", "TEA,CAKE,MILK|")]
    [TestCase("https://a.b/?x=1&code=TEA&c=CAKE", "TEA|")]
    [TestCase("https://a.b/?code=&c=CAKE", "CAKE|")]
    [TestCase("https://a.b/?x=1", "https://a.b/?x=1|")]
    [TestCase("TEA,qimnothing", "TEA|qimnothing")]          // it only looks as if something was hidden in it
    [TestCase("teleport,HERE", "teleport|HERE")]
    [TestCase("redirect,web,https://a.b/", "https://a.b/")]
    [TestCase("redirect,web,https://a.b/,c", "https://a.b/,c")]
    [TestCase("redirect,web", null)]
    [TestCase("redirect,afterLoginOrRegister,TEA,CAKE", "TEA|CAKE")]
    [TestCase("", null)]
    public void CodesLeadTheirWay(string code, string? expected)
    {
        SceneController.HandleQr(code);
        game.Until(() => server.isIdle);
        game.Step(0.2f);
        // A logged request reads "POST path body". Splitting into at most three pieces keeps
        // spaces inside the JSON body in one piece.
        var asked = server.asked.Find(asked => asked.Contains("/qimapi/redeem")) is { } request
            ? Json.ReadObject(request.Split(' ', 3)[2]) : null;
        // With no redeem request the last opened page is compared, or null if there is none, as
        // for "redirect,web". A missing second code prints as nothing: "TEA" gives "TEA|" and
        // "TEA,CAKE" gives "TEA|CAKE", while three parts stay whole as "TEA,CAKE,MILK|".
        Assert.That(asked is null ? Device.Current.opened.LastOrDefault() : $"{asked["code"]}|{asked.GetValueOrDefault("codeSecond")}",
            Is.EqualTo(expected));
    }

    [TestCase(22.3f, 114.2f, true)]
    [TestCase(0f, 114.2f, false)]                           // nobody knows where that is, but the server may know the code
    public void ACodeCarriesAPlace(float lat, float lng, bool leadsThere)
    {
        Content.Current["SceneTransit"].Make(game.canvas.owner);
        // The configured key must equal the one passed to Crypto.Encrypt below, or the place could
        // not be read back.
        AppConfig.Setup([new() { configName = "DATA_ENCRYPTION_KEY", config = "key" }]);
        var place = Json.Write(new JsonObject { ["lat"] = lat, ["lng"] = lng });
        // Builds a hidden place from the inside out: JSON, encrypted, its text as UTF-8 bytes,
        // then Base64, with "qim" in front as the mark.
        SceneController.HandleQr("teleport,qim" + Convert.ToBase64String(System.Text.Encoding.UTF8.GetBytes(Crypto.Encrypt(place, "key"))));
        game.Until(() => server.isIdle);
        game.Step(0.1f);
        // Just one of two things may happen: the scene change begins and the server is not asked,
        // or a latitude of 0 starts no change and the code is redeemed once.
        Assert.That((QimSceneTransitHandler.Instance.loading, Redeemed), Is.EqualTo((leadsThere, leadsThere ? 0 : 1)));
        // The back action is copied from the found data, so it compares equal to itself; the place
        // and the two flags are what is really checked.
        if (leadsThere)
            Assert.That(MapPreviewController.data,
                Is.EqualTo(new MapPreviewController.MapPreviewData(lat, lng, true, true, MapPreviewController.data!.onPressBack)));
    }

    [Test]
    public void AnAnswerMayBeTheNextWayOn()
    {
        // This server's answer carries a whole new code in its type, which has to be followed as
        // if it had been scanned.
        using var own = new MadeUpServer();
        own.Answer("/qimapi/redeem", """{"type":"redirect,web,https://a.b/"}""");
        var called = 0;
        SceneController.HandleQr("TEA", () => called++);
        game.Until(() => called > 0);
        // Single throws unless exactly one page was opened, so a redirect followed twice fails
        // here as well.
        Assert.That((called, Device.Current.opened.Single()), Is.EqualTo((1, "https://a.b/")));
    }

    /// <summary>
    /// Hands out "first" when asked and announces "second" on Renew, as a device does when its
    /// token changes while the game runs.
    /// </summary>
    sealed class Messenger : PushMessenger
    {
        public override Task<string?> GetToken() => Task.FromResult<string?>("first");
        public void Renew() => TellToken("second");
    }

    [Test]
    public void TheServerHearsHowToReachThisDevice()
    {
        var messenger = new Messenger();
        PushMessenger.Current = messenger;
        NotificationService.Init();
        ViewModel.Instance.UpdatePushToken(() => { });
        messenger.Renew();
        ViewModel.Instance.UpdatePushToken(() => { });
        // Both updates must arrive, the later one with the renewed token. The exact list also
        // shows that Renew by itself sends no request.
        game.Until(() => server.asked.Count == 2);
        Assert.That(server.asked, Is.EqualTo(new[] { """POST /qimapi/updatePushToken {"pushToken":"first"}""", """POST /qimapi/updatePushToken {"pushToken":"second"}""" }));
        (PushMessenger.Current, NotificationService.token) = (new(), null);
    }

    [Test]
    public void ALinkReachesTheRunningGame()
    {
        // Init runs twice on purpose: a second listener would redeem the one link below twice.
        DeepLinkService.Init();
        DeepLinkService.Init();
        Device.Current.ReceiveLink("streetlore://open?code=TEA");
        // Receiving a link asks nothing of the server at once; the redemption comes with a later
        // step of the game.
        Assert.That(Redeemed, Is.Zero, "a moment later");
        game.Step(0.2f);
        game.Until(() => Redeemed == 1);
        game.Step(0.2f);
        Assert.That(Redeemed, Is.EqualTo(1));
    }

    [Test]
    public void RemindersDoSomethingOnce()
    {
        var action = new mActionData { type = "code", data = "TEA" };
        // This reminder is due at once but is turned away while the setting is off. It does not
        // turn up after the switch either, as the list of titles below shows.
        LocalNotificationService.ScheduleCalendarNotification("t", "b", action, DeviceClock.Now);
        Assert.That(Device.Current.notified, Is.Empty, "the server has not switched them on");
        AppConfig.Setup([new() { configName = "ENABLE_LOCAL_NOTIFICATION_IOS", config = "1" }]);
        LocalNotificationService.ScheduleCalendarNotification("later", "b", null, DeviceClock.Now.AddDays(1));
        LocalNotificationService.ScheduleCalendarNotification("now", "b", action, DeviceClock.Now.AddSeconds(-1));
        // After 61 seconds just the reminder that was already due has been shown; the other one is
        // still a day away.
        game.Step(61);
        Assert.That(Device.Current.notified.Select(message => message.Title), Is.EqualTo(new[] { "now" }));
        // Pressing the message and the check that follows both have a chance to carry out the
        // action, yet the code may be redeemed just once.
        Device.Current.notified[0].Pressed!();
        LocalNotificationService.CheckLocalNotification();
        game.Until(() => Redeemed > 0);
        game.Step(0.2f);
        Assert.That(Redeemed, Is.EqualTo(1));
        LocalNotificationService.RemoveAllScheduledNotifications();
        // The reminder for tomorrow was still waiting, so an empty list shows that it has been
        // dropped from storage too.
        Assert.That(StorageService.GetString("scheduledNotifications"), Is.EqualTo("[]"));
    }

    [Test]
    public void ThePlaceIsLookedForUntilItIsFound()
    {
        var locator = Device.Current.locator;
        locator.Stop();
        locator.start = null;                               // no reception
        new SceneObject("place").Add<MyLocationService>();
        // The service starts without reception and must answer null meanwhile, then find the place
        // by itself once the locator has one, without being added again.
        game.Step(3.5f);
        Assert.That(MyLocationService.GetCurrentLocation(), Is.Null);
        locator.start = (22.25, 114.5);
        game.Step(3);
        // 114.5 is exact in binary, so the comparison cannot fail through rounding.
        Assert.That(MyLocationService.GetCurrentLocation()?.lng, Is.EqualTo(114.5f));
    }

    [Test]
    public void TheLiveGameIsNotCounted()
    {
        // Reads the file anew at each call and trims the line break at its end, so that it can be
        // compared with the text below.
        string Counted() => File.ReadAllText(Path.Combine(Device.Current.dataFolder, "analytics.jsonl")).Trim();
        AnalyticsService.ConfigureUser("me");
        // Of the two clicks just the first, "explore", is written down; "campaign_icon" must leave
        // no line.
        AnalyticsService.FirstThingPlayerWillClick("explore");
        AnalyticsService.FirstThingPlayerWillClick("campaign_icon");
        AnalyticsService.SettingBgm(0.25f);
        // From here on the configuration calls this version "prod", so the Logout after it adds
        // nothing and the file ends with the music setting, where 0.25 was recorded as "2".
        ViewModel.Instance.HandleGameConfigs((JsonList)Json.Read("""[{"configName":"appVersionData","data":{"1.0.0":{"ios":{"env":"prod"}},"globle":{}}}]""")!);
        AnalyticsService.Logout();
        Assert.That(Counted(), Is.EqualTo("""
            {"event":"first_thing_player_will_click","user":"me","name":"explore"}
            {"event":"setting_bgm","user":"me","type":"2"}
            """));
    }

    /// <summary>
    /// The phone reports a bar of 42. With no inset, maker "samsung" and edition 7.0 give 62, which
    /// is 20 more than the bar; edition 6.1 or another maker gives 0. An inset of 34 that the
    /// device does report is taken as it is.
    /// </summary>
    [TestCase("samsung", "7.0", 0, 62f)]
    [TestCase("samsung", "6.1", 0, 0f)]
    [TestCase("Other", "7.0", 0, 0f)]
    [TestCase("SAMSUNG", "8", 34, 34f)]
    public void SomePhonesHideHowMuchTheirBarCovers(string maker, string edition, int inset, float expected)
    {
        // Phone.Current is static. The copy made by "with" leaves the old value untouched, so it
        // can be put back after the check.
        var before = Phone.Current;
        Phone.Current = before with { isAndroid = true, manufacturer = maker, oneUIVersion = edition, navigationBarHeight = 42 };
        Device.Current.safeArea = new(0, 0, 0, inset);
        Assert.That(Common.GetSafeAreaBottomHeight(), Is.EqualTo(expected));
        Phone.Current = before;
    }

    /// <summary>
    /// An empty value is passed over for the next one of the same name, and the value found is not
    /// decoded: "T%41" stays "T%41". A missing key gives null, and so does text that is no full
    /// address.
    /// </summary>
    [TestCase("https://a.b/?x=1&code=&code=T%41&c=2", "code", "T%41")]
    [TestCase("https://a.b/?x=1", "code", null)]
    [TestCase("qim?code=1", "code", null)]
    public void ValuesOfAddresses(string url, string key, string? expected)
        => Assert.That(Common.GetQueryParam(url, key), Is.EqualTo(expected));

    [Test]
    public void OnlyKnownLinksOpen()
    {
        // Five go in and two come out, in their order. A file address, plain text and null open
        // nothing and throw nothing.
        foreach (var link in (string?[])["https://a.b/", "file:///etc/passwd", "rm -rf", null, "mailto:a@b.hk"]) Common.OpenUrl(link);
        Assert.That(Device.Current.opened, Is.EqualTo(new[] { "https://a.b/", "mailto:a@b.hk" }));
    }

    [Test]
    public void PhotosComeFromTheAlbumOrTheCamera()
    {
        var taken = new List<Picture>();
        Device.Current.SavePhoto(Picture.Of(SkiaSharp.SKImage.FromBitmap(new(40, 20))).ToPng());
        var host = ViewModel.Instance;
        Common.PickImageFromGallery(host, taken.Add);
        game.Until(() => taken.Count == 1);
        // The camera shows the 40 by 20 picture from the album, yet the photo comes out as 1000 by
        // 1000, so the sizes below tell the two sources apart.
        Device.Current.cameras.Add(new PictureCamera(() => Device.Current.Photos().FirstOrDefault()));
        // Without permission a message appears instead of the camera. It is hidden again before
        // the second attempt, which needs the screen to itself.
        Device.Current.forbidden.Add("camera");
        Common.TakePhoto(host, taken.Add);
        Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo("camera_permission_popup".Tr()));
        PopupUI.Instance.Hide(0);
        Device.Current.forbidden.Clear();
        Common.TakePhoto(host, taken.Add);
        // The button cannot be pressed from the start, so the tap has to wait for it.
        game.Until(() => CameraUI.Instance.takeButton.interactable);
        game.Step(0.5f);
        game.Tap("takeButton");
        game.Until(() => taken.Count == 2);
        Assert.That(taken.Select(picture => (picture.width, picture.height)), Is.EqualTo(new[] { (40f, 20f), (1000f, 1000f) }));
        Common.ShowPickImagePopup(host, taken.Add, 10, 10, camera: true, gallery: true);
        game.Step(0.5f);
        Assert.That(PopupUI.Instance.buttons.Count(button => button.owner.active), Is.EqualTo(2));
    }

    [Test]
    public void WhoIsLedElsewhereLeavesNoCameraOn()
    {
        // The camera delivers no picture and nobody presses a button: the end of the user
        // interface alone has to switch it off.
        var camera = new PictureCamera(() => null);
        Device.Current.cameras.Add(camera);
        Common.TakePhoto(ViewModel.Instance, _ => { });
        Assert.That(camera.isRunning);
        UIController.Instance.owner.Destroy();              // as with its scene
        game.Step(0.1f);
        Assert.That(camera.isRunning, Is.False);
    }

    [Test]
    public void WhoChoosesADamagedPictureReadsSo()
    {
        Directory.CreateDirectory(Device.Current.photoFolder);
        File.WriteAllText(Path.Combine(Device.Current.photoFolder, "half.png"), "half of it");
        // The callback fails the test, so a damaged file must lead to the message without handing
        // over a picture.
        Common.PickImageFromGallery(ViewModel.Instance, _ => Assert.Fail("There is none."));
        game.Until(() => PopupUI.HasInstance);
        Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo("unreadable_picture".Tr()));
    }
}
