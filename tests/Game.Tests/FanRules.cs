/*
 * Checks the fan club's rules one at a time: how cheers queue up, how chat rows, dates, links and
 * prices are worked out, what a finished quiz shows, and which camera is used. The tests of the
 * queue read server.asked, which lists requests in the order they were sent. The others call the
 * static functions directly, or build just the row, page or object they look at.
 */
namespace Streetlore.Tests;

/// <summary>What the fan club works out by itself, and in which order it asks the server.</summary>
public class FanRules : ServerTest
{
    [Test]
    public void QuickCheersTravelTogetherAndClaimsWaitTheirTurn()
    {
        server.Answer("/fans/claimPointsRewards", """{"rewards":[]}""");
        var queue = new NewSuperFansHomeUIAddPointsHelper();
        // The first cheer goes out at once with its one point. The other four wait for its answer
        // and add up, and with the two given later they make the 6 of the second request. Each fan
        // has a sum of its own.
        for (var i = 0; i < 5; i++) queue.AddPoints("a", 1);
        queue.AddPoints("b", 1);
        queue.ClaimRewards("a", _ => { });
        queue.AddPoints("a", 2);                            // still joins those that wait, before the claim
        game.Until(() => server.asked.Count == 4);
        Assert.That(server.asked, Is.EqualTo(new[]
        {
            """POST /fans/addPoints {"fanID":"a","points":1}""", """POST /fans/addPoints {"fanID":"a","points":6}""", """POST /fans/addPoints {"fanID":"b","points":1}""", """POST /fans/claimPointsRewards {"fanID":"a"}""",
        }));
    }

    /// <summary>On a slow line one is back before the last cheer has its answer.</summary>
    [Test]
    public void ACheerOfTheLastVisitDoesNotHoldThoseOfThisOne()
    {
        new NewSuperFansHomeUIAddPointsHelper().AddPoints("a", 1);
        // A new queue does not wait for the old one's cheer: its first goes out at once and its
        // other two travel together. So four cheers make three requests.
        var queue = new NewSuperFansHomeUIAddPointsHelper();
        for (var i = 0; i < 3; i++) queue.AddPoints("a", 1);
        game.Until(() => server.asked.Count == 3, "all four", seconds: 10);
    }

    [Test]
    public void ARefusedCheerDoesNotHoldTheNext()
    {
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        server.Refuse("/fans/addPoints", "limit_reached");
        server.Answer("/fans/addPoints", "{}");
        var queue = new NewSuperFansHomeUIAddPointsHelper();
        queue.AddPoints("a", 1);
        queue.AddPoints("b", 1);
        game.Until(() => PopupUI.HasInstance && PopupUI.Instance.isActive);
        game.Step(0.5f);
        // The cheer for b waits behind the open pop-up, not just behind the answer. Only closing
        // it lets the second request go.
        Assert.That(server.asked, Has.Count.EqualTo(1), "until the player has read why");
        game.Tap(PopupUI.Instance.closeButton is { active: true } close ? close : PopupUI.Instance.buttons[0].owner);
        game.Until(() => server.asked.Count == 2);
    }

    /// <summary>Rows are used again, also one that went with a finger on its slider.</summary>
    [Test]
    public void AVoiceIsHeardAgainAfterItsRowHasGone()
    {
        new SceneObject("Sound").Add<SoundManager>();
        var row = Content.Current[nameof(SuperFansChatroomAudioListItem)].Make<SuperFansChatroomAudioListItem>(game.canvas.owner);
        row.Show(new() { type = "voice", media = ["sound:Sneeze"] }, () => { });
        game.Until(() => row.timeText.text != "", "its sound", seconds: 10);
        row.OnPressPlay();
        // The finger goes down and is never lifted, as the row is switched off under it. Once
        // back, the row must not take the slider as still held, or the time would not move on
        // while it plays.
        row.OnSliderTouchDown();
        row.owner.SetActive(false);
        row.owner.SetActive(true);
        row.OnPressPlay();
        game.Step(1.5f);
        Assert.That(row.timeText.text, Is.EqualTo("0:01"));
    }

    /// <summary>
    /// After the envelope "redirect,afterLoginOrRegister," come steps parted by "|", which may also
    /// be written %7C. Each step "redirect,bookmarkIcons," names a fan by its id. The stars keep
    /// the order of the link, so fan-b before fan-a gives "ba", though the game data lists a first.
    /// </summary>
    [TestCase("redirect,afterLoginOrRegister,redirect,bookmarkIcons,fan-b|redirect,bookmarkIcons,fan-a", "ba")]
    [TestCase("redirect,afterLoginOrRegister,redirect,bookmarkIcons,fan-a%7Credirect,bookmarkIcons,fan-b", "ab")]
    [TestCase("https://x.example/?code=redirect,afterLoginOrRegister,redirect,bookmarkIcons,fan-a", "a")]
    [TestCase("https://x.example/?n=1&c=redirect,afterLoginOrRegister,redirect,bookmarkIcons,fan-b", "b")]
    [TestCase("redirect,afterLoginOrRegister,redirect,code,77||redirect,bookmarkIcons,nobody|redirect,bookmarkIcons,fan-b,more", "b")]      // others are passed over
    [TestCase("redirect,bookmarkIcons,fan-a", "")]          // without its envelope
    [TestCase("redirect,afterLoginOrRegister", "")]
    [TestCase("", "")]
    public void ALinkNamesTheFirstStars(string link, string expected)
    {
        // The ids are looked up in the game data, so it has to be set first; "nobody" is not in it
        // and drops out.
        DataCollection.Set(mGameData.Parse(Json.ReadObject("""{"version":"1","missions":{},"fans":[{"_id":"fan-a","name":"a"},{"_id":"fan-b","name":"b"}]}""")));
        Assert.That(string.Concat(SelectIconPanelUI.FansInLink(link).Select(fans => fans.name)), Is.EqualTo(expected));
    }

    /// <summary>
    /// At noon, a shift of a few hours between time zones leaves the day as it is.
    /// </summary>
    static mFansContent Entry(string type, int day)
        => new() { type = type, createdAt = new DateTime(2026, 3, day, 12, 0, 0).ToString("O") };

    [Test]
    public void EachDayOfAChatHasItsDateAboveIt()
    {
        List<mFansContent> newestFirst = [Entry("chat", 5), Entry("text", 5), Entry("image", 3)];
        var once = SuperFansChatroomUI.WithDays(newestFirst);
        // Writes a date row as the last two characters of its title, the day, and other rows as
        // their type.
        string Kinds(List<mFansContent> list)
            => string.Join(" ", list.Select(entry => entry.IsTimestamp ? entry.title![^2..] : entry.type));
        Assert.That(Kinds(once), Is.EqualTo("chat text 05 image 03"));
        // The list already holds its date rows when the older page is added, and they must be
        // neither doubled nor left in place: 03 moves behind the voice, the oldest entry of its
        // day.
        Assert.That(Kinds(SuperFansChatroomUI.WithDays([.. once, Entry("voice", 3)])), Is.EqualTo("chat text 05 image voice 03"),
            "an older page joins its day");
    }

    /// <summary>
    /// The end is the next Monday at midnight, and that very moment still belongs to the week it
    /// closes. One second later the end is seven days on.
    /// </summary>
    [TestCase("2026-03-02 00:00:00", "2026-03-02")]         // Monday, as it begins
    [TestCase("2026-03-02 00:00:01", "2026-03-09")]
    [TestCase("2026-03-03 10:00:00", "2026-03-09")]
    [TestCase("2026-03-08 23:59:59", "2026-03-09")]
    public void AWeekOfCheeringEndsOnMonday(string now, string end)
        => Assert.That(SuperFansDetailPanelRanking.EndOfWeek(Dates.Parse(now)).ToDateString(), Is.EqualTo(end));

    [TestCase(38f, "HKD 38")]
    [TestCase(12.5f, "HKD 12.5")]
    [TestCase(12.345f, "HKD 12.35")]
    public void PricesAreWrittenInFewDigits(float price, string expected)
        => Assert.That(mShopData.Price("hkd", price), Is.EqualTo(expected));

    [TestCase(3, 3, "-- -- ✓ --", "QAndAUI__get_reward")]
    [TestCase(1, 3, "✗ -- (✓) --", "Generic__confirm")]
    [TestCase(1, 0, "✗ -- -- --", "Generic__confirm")]      // nobody knows the right one
    public void AQuizShowsWhatBecameOfIt(int mine, int correct, string marks, string button)
    {
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        var answers = Json.ReadObject($$"""{"1":"a","2":"b","3":"c","4":"d","correctID":"{{correct}}"}""");
        var page = QAndAUI.Instance;
        // The end date has passed and the answer is processed, so the page shows the outcome.
        // One's own choice gets a tick or a cross, and after a wrong one the right answer gets the
        // gradient tick. No answer has the number 0, so then only the cross is left.
        page.Show(new() { choices = 4, answers = answers, endDate = Dates.Parse("2020-01-01T00:00:00Z"), answerID = mine, processed = true });
        static string Mark(QAndAAnswerButton answer)
            => answer.tickObject.active ? "✓" : answer.crossObject.active ? "✗" : answer.tickGradientObject.active ? "(✓)" : "--";
        Assert.That((string.Join(" ", page.buttons.Select(Mark)), page.getRewardButtonText.text), Is.EqualTo((marks, button.Tr())));
        Assert.That((page.popupBgImage.owner.active, page.questionText.color), Is.EqualTo((false, SkiaSharp.SKColors.White)), "white on its own ground");
    }

    [TestCase(75.4f, "1:15")]
    [TestCase(9f, "0:09")]
    public void VoicesTellTheirLength(float seconds, string expected)
        => Assert.That(SuperFansChatroomAudioListItem.Write(seconds), Is.EqualTo(expected));

    [TestCase("", null)]
    [TestCase("front", null)]
    [TestCase("back front", 40f)]
    public void AThingShowsTheCameraOnTheBack(string cameras, float? width)
    {
        Device.Current.SavePhoto(Picture.Of(SkiaSharp.SKImage.FromBitmap(new(40, 20))).ToPng());
        // The device's own cameras are taken away so that it has just those of the case. A back
        // camera gives the saved photo, 40 wide; with a front one alone the thing stays without a
        // picture.
        Device.Current.cameras.Clear();
        foreach (var side in cameras.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            Device.Current.cameras.Add(new PictureCamera(() => Device.Current.Photos().FirstOrDefault()) { isFrontFacing = side == "front" });
        var thing = new SceneObject("backdrop");
        var view = thing.Add<WebCamController>();
        game.Step(0.5f);
        Assert.That((view.camAvailable, Material.Of(thing).picture?.width), Is.EqualTo((width is not null, width)));
    }
}
