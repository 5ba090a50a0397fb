/*
 * Queues replies for a path on the test server, makes a call through ViewModel, and steps the game
 * until the pop-up or the call's callback shows how it ended. Replies for one path are used in the
 * order they were queued, so a failure before an answer plays a line that breaks and then
 * recovers. Words and Buttons read the open pop-up, and server.asked holds what was really sent.
 * Two tests need no server: one taps through the update question, the other compares app versions.
 */
namespace Streetlore.Tests;

/// <summary>What the player sees when a call fails, and what one press on "retry" does.</summary>
public class ErrorRules : ServerTest
{
    const string Otp = "/qimapi/verify";

    [SetUp]
    public void OpenScreens()
    {
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        PlayerStateRules.AnswerAll(server);
    }

    /// <summary>
    /// Empty also while a pop-up is missing or on its way out, so waiting until Words is filled
    /// waits for one that is open, not for the last one leaving.
    /// </summary>
    static string Words => PopupUI.HasInstance && PopupUI.Instance is { isActive: true, isHiding: false }
        ? PopupUI.Instance.descriptionText.text : "";
    /// <summary>
    /// Takes for granted that there is a pop-up, so wait for Words first. Hidden buttons are left
    /// out, the others keep their order.
    /// </summary>
    static string Buttons => string.Join("|", PopupUI.Instance.buttons.Where(button => button.owner.active)
        .Select(button => button.text.text));

    [TestCase("""{"success":false,"maint":{"maintCheck":true,"message":{}},"version":{"appVersionIOS":"9.0.0"}}""", "in_maintenance", "", TestName = "maintenance comes before everything else")]
    [TestCase("""{"success":false,"message_name":"not_verified","version":{"appVersionIOS":"9.0.0"}}""", "find_new_version", "update_now", TestName = "an old app comes before its account")]
    [TestCase("""{"success":false,"message_name":"not_verified"}""", "verify_account_text", "cancel|verify_now", TestName = "an account to verify")]
    [TestCase("""{"success":false,"message_name":"linkMerchant_tea"}""", "linkMerchant_tea", "", TestName = "a merchant to link")]
    [TestCase("""{"success":false,"message":{"en":"Sold out!"}}""", "Sold out!", "", TestName = "the server's own words")]
    public void Refusals(string reply, string words, string buttons)
    {
        // The reply brings its own success flag beside maintenance and version, so it can hold
        // several reasons at once, and the cases settle which of them is told.
        server.AnswerWhole(Otp, reply);
        var went = false;
        ViewModel.Instance.RequestOtp("9", null, () => went = true);
        game.Until(() => Words != "");
        game.Step(0.5f);
        // Keys are translated one by one, as the labels are: "cancel|verify_now" becomes two
        // labels, joined again. The false holds that a refused call does not run its callback.
        Assert.That((Words, Buttons, went), Is.EqualTo((words.Tr(), string.Join("|", buttons.Split('|').Select(key => key.Tr())), false)));
    }

    /// <summary>However a line fails, the player soon has a button, and it leads on.</summary>
    [Test]
    public void WhoeverGetsNoAnswerMayTryAgain([Values] Failure how)
    {
        // The first try meets each kind of failure in turn, the second meets silence and the third
        // an answer, so the pop-up has to come twice before anything is bought.
        server.Fail("/game/buyItem", how);
        server.Fail("/game/buyItem", Failure.Silence);
        server.Answer("/game/buyItem", """{"items":[]}""");
        var bought = 0;
        ViewModel.Instance.BuyShopItem("tea", 1, _ => bought++);
        for (var tries = 0; tries < 2; tries++)
        {
            game.Until(() => Words != "");
            game.Step(0.5f);
            Assert.That((Words, Buttons, bought), Is.EqualTo(("no_network".Tr(), "retry".Tr(), 0)));
            game.Tap("buttons");
            if (tries == 0) game.Until(() => LoadingUI.HasInstance && LoadingUI.Instance.isActive, "a sign that it is asked again");
        }
        game.Until(() => bought == 1);
        Assert.That(LoadingUI.HasInstance && LoadingUI.Instance.isActive, Is.False);
    }

    [Test]
    public void WhoeverHasMadeRoomOnTheDiskMayTryAgain()
    {
        server.Refuse("/game/buyItem", "disk_full");
        server.Answer("/game/buyItem", """{"items":[]}""");
        var bought = 0;
        ViewModel.Instance.BuyShopItem("tea", 1, _ => bought++);
        game.Until(() => Words != "");
        game.Step(0.5f);
        Assert.That((Buttons, PopupUI.Instance.closeButton!.active), Is.EqualTo(("retry".Tr(), true)), "who cannot make any may leave it");
        game.Tap("buttons");
        game.Until(() => bought == 1);
    }

    [Test]
    public void PressedTwiceItIsAskedOnce()
    {
        // The second press repeats a call that is still on its way, so one request goes out and
        // one callback runs. The larger amount makes two. Once these are answered, the first press
        // counts as new and makes three.
        var bought = 0;
        for (var i = 0; i < 2; i++) ViewModel.Instance.BuyShopItem("tea", 1, _ => bought++);
        ViewModel.Instance.BuyShopItem("tea", 2, _ => bought++);            // more of it is another press
        game.Until(() => bought == 2);
        ViewModel.Instance.BuyShopItem("tea", 1, _ => bought++);
        game.Until(() => bought == 3);
        Assert.That(server.asked.Count(asked => asked.Contains("buyItem")), Is.EqualTo(3));
    }

    [Test]
    public void WhatHasItsAnswerMeanwhileIsNotAskedAgain()
    {
        server.Fail("/game/buyItem");
        server.Answer("/game/buyItem", """{"items":[]}""");
        var bought = 0;
        ViewModel.Instance.BuyShopItem("tea", 1, _ => bought++);
        game.Until(() => Words != "");
        // The failed call is no longer on its way, so this press is sent and answered while the
        // pop-up stays open. The retry tapped afterwards must then send nothing: two requests, the
        // failure and the answer.
        ViewModel.Instance.BuyShopItem("tea", 1, _ => bought++);
        game.Until(() => bought == 1);
        game.Step(0.5f);
        game.Tap("buttons");
        game.Step(0.5f);
        Assert.That(server.asked.Count(asked => asked.Contains("buyItem")), Is.EqualTo(2));
    }

    [Test]
    public void WhoComesBackFromTheStoreFindsTheQuestionAgain()
    {
        var went = 0;
        Common.AskForUpdate(later: () => went++);
        // The second button opens the store and must not run later. The next round can only tap it
        // if the question is there again.
        for (var visits = 1; visits <= 2; visits++)
        {
            game.Step(0.5f);
            game.Tap(PopupUI.Instance.buttons[1].owner);
            Assert.That((Device.Current.opened.Count, went), Is.EqualTo((visits, 0)));
        }
        game.Step(0.5f);
        game.Tap(PopupUI.Instance.buttons[0].owner);
        game.Step(0.5f);
        Assert.That((went, PopupUI.HasInstance), Is.EqualTo((1, false)));
    }

    [Test]
    public void OnePopupRepeatsAllThatFailedTogether()
    {
        server.Fail(Otp);
        server.Fail("/retails/get");
        server.Answer(Otp, "{}");
        server.Answer("/retails/get", "{}");
        var done = new List<string>();
        ViewModel.Instance.RequestOtp("9", null, () => done.Add("otp"));
        ViewModel.Instance.GetRetails(() => done.Add("retails"));
        // Both calls must have gone out before the pop-ups are counted. One press then repeats
        // both, and two and two make the four at the end.
        game.Until(() => server.asked.Count == 2 && Words != "");
        game.Step(0.5f);
        Assert.That((Words, Buttons, UIController.Instance.uiList.OfType<PopupUI>().Count()),
            Is.EqualTo(("no_network".Tr(), "retry".Tr(), 1)));
        game.Tap("buttons");
        game.Until(() => done.Count == 2);
        game.Step(0.5f);
        Assert.That(done, Is.EquivalentTo(new[] { "otp", "retails" }));
        Assert.That((server.asked.Count, PopupUI.HasInstance), Is.EqualTo((4, false)));
    }

    [TestCase("sold_out")]
    [TestCase("linkMerchant_tea")]
    public void ARefusalLeavesTheRetryThatIsOpen(string refusal)
    {
        server.Fail("/retails/get");
        server.Answer("/retails/get", "{}");
        server.Refuse(Otp, refusal);
        var done = false;
        ViewModel.Instance.GetRetails(() => done = true);
        // The retry has to be on the screen before the refused call starts, or the refusal would
        // not come on top of it. Closing the refusal must leave the retry with its call still in
        // it.
        game.Until(() => Words == "no_network".Tr());
        ViewModel.Instance.RequestOtp("9", null, () => { });
        game.Until(() => Words == refusal);
        game.Step(0.5f);
        game.Tap("closeButton");
        game.Step(0.5f);
        game.Tap("buttons");
        game.Until(() => done);
    }

    [Test]
    public void RetryThatFailsAtOnceAsksAgain()
    {
        // Only one failure is queued, yet three calls in a row are expected to fail, each bringing
        // the button back. The number of requests tells a new round from the last.
        server.Fail(Otp);
        ViewModel.Instance.RequestOtp("9", null, () => { });
        for (var tries = 1; tries < 4; tries++)
        {
            game.Until(() => server.asked.Count == tries && Words != "");
            game.Step(0.5f);
            Assert.That(Buttons, Is.EqualTo("retry".Tr()));
            game.Tap("buttons");
        }
    }

    [Test]
    public void AnswersForSomeoneWhoHasLeftAreDropped()
    {
        // One call gets an answer and the other a refusal, but the logout comes before either is
        // back: no player may be filled in and no pop-up may open.
        server.Answer("/players/profile", """{"player":{"name":"Sunny"}}""");
        server.Refuse("/fans/playerFans", "sold_out");
        var model = ViewModel.Instance;
        model.GetPlayer(() => { }, false);
        model.GetSuperFans(() => { });
        model.OnLogout();
        game.Until(() => server.asked.Count == 2);
        game.Step(0.5f);
        Assert.That((model.player, Words), Is.EqualTo(((mPlayer?)null, "")));
    }

    [Test]
    public void AnInvalidSessionEndsQuietly()
    {
        ApiService.SetAccessToken("t", "u");
        StorageService.SetString(StorageService.accessTokenKey, "t");
        server.Refuse(Otp, "invalid_token");
        ViewModel.Instance.RequestOtp("9", null, () => { });
        game.Until(() => !ApiService.IsLoggedIn);
        Assert.That((Words, StorageService.GetString(StorageService.accessTokenKey), Common.isLoggingOut), Is.EqualTo(("", "", true)));
        // The flag is static, so it would stay set for the tests that follow.
        Common.isLoggingOut = false;
    }

    [Test]
    public void AFailureOfOursIsToldAndLogged()
    {
        ViewModel.Instance.RequestOtp("9", null, () => throw new FormatException("oops"));
        game.Until(() => Words != "");
        Assert.That(Words, Is.EqualTo("unknown_error".Tr()));
        ExpectErrors("A call to the server ended in a failure of ours: oops");
    }

    [TestCase("1.12.3", "1.9.30", true)]        // pieces compare as numbers, not as text
    [TestCase("1.9.30", "1.12.3", false)]
    [TestCase("2.0.0.7", "2.0.0.9", true)]      // only the first three count
    [TestCase("1.0.9", "1.0.10", false)]
    [TestCase("1.0.0", "", true)]
    [TestCase("1.0.0", "1", true)]
    public void AppIsNewEnough(string app, string required, bool expected)
    {
        // The version is read from a static record, so a changed copy stands in for the case and
        // the old one is put back. Pieces missing from the required version ask for nothing: 1.0.0
        // meets "1".
        var before = Phone.Current;
        Phone.Current = before with { appVersion = app };
        Assert.That(Common.CheckVersion(required), Is.EqualTo(expected));
        Phone.Current = before;
    }
}
