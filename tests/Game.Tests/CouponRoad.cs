/*
 * Follows coupons from the offer through fetching, sliding or giving a password to the code, the
 * letters, the picture or the link they end in. Most tests open RewardDetailUI with a made-up
 * coupon or with one redeemed from the server, step the game, and compare the visible groups
 * through Seen. Time moves by Step, while Until waits for what depends on an answer. A coupon has
 * to be redeemed before it can be looked up as the player's own.
 */
namespace Streetlore.Tests;

/// <summary>What can be done with a coupon, and what then happens to it.</summary>
public class CouponRoad : WithServer
{
    /// <summary>
    /// Screenshots are taken only if this variable names a folder. Otherwise Look does nothing, so
    /// no test may depend on it.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    static mCoupon Coupon(bool noSlider) => new()
    {
        _id = "coupon", name = "coupon", displayName = mLocaleText.From("券", "Coupon"), description = mLocaleText.From("", ""),
        instruction = mLocaleText.From("", ""), images = mLocaleText.From("", ""), data = new() { noSlider = noSlider },
    };

    /// <summary>
    /// The words come in the order of this list, not in that of the screen, and expected texts must
    /// keep to it. The picture group is not listed, so a test that wants it has to ask for it
    /// directly.
    /// </summary>
    static string Seen(RewardDetailUI screen) => string.Join(" ", new (string, SceneObject)[]
    {
        ("slider", screen.sliderGroup), ("password", screen.passwordGroup), ("get", screen.getCouponObject),
        ("word", screen.redeemedObject), ("qr", screen.qrGroup), ("text", screen.stringGroup), ("link", screen.deeplinkGroup),
        ("timer", screen.timerBg), ("texttimer", screen.stringTimerBg), ("uses", screen.useTimeBgImage.owner),
    }.Where(part => part.Item2.isActive).Select(part => part.Item1));

    /// <summary>
    /// A limit of 1 shows no count of uses, while 3 does. A coupon that is redeemed, expired or
    /// wants a password shows that even where noSlider would otherwise lead straight to the code.
    /// </summary>
    [TestCase("", false, 1, "slider")]
    [TestCase("", false, 3, "slider uses")]
    [TestCase("redeemed", false, 1, "word")]
    [TestCase("expired", true, 1, "word")]
    [TestCase("useCode", true, 1, "password")]
    [TestCase("", true, 1, "qr timer")]
    [TestCase("string", true, 0, "text texttimer")]
    [TestCase("dl", true, -1, "link")]                      // as often as one likes: nothing runs out
    public void EachCouponOffersWhatItAllows(string about, bool noSlider, int limit, string seen)
    {
        // The one text serves twice: it is the code type, and for "redeemed", "expired" and
        // "useCode" it also sets the flag of that name.
        var own = new mPlayerCoupon { code = "TEA", codeType = about, redeemed = about == "redeemed", expired = about == "expired",
            useCode = about == "useCode", useCountLimit = limit };
        RewardDetailUI.Instance.Show(Coupon(noSlider), own, false, null, null);
        Assert.That(Seen(RewardDetailUI.Instance), Is.EqualTo(seen));
    }

    [Test]
    public void AShopOffersNoGameThatComesLater()
        => Assert.That(Get<mRetailPoint>(next => Model.GetRetailPoint("ices_pier", next)).gamePoint, Is.Null);

    [Test]
    public void APartnersCouponHasItsSmallPrintBeforeOneTakesIt()
    {
        RetailDetailPopupUI.Instance.Show(Get<mRetailPoint>(next => Model.GetRetailPoint("golden_dragon_steps", next)));
        game.Step(0.5f);
        game.Tap(RetailDetailPopupUI.Instance.tabBar.items[1].owner);
        game.Step(0.5f);
        // Opened from the shop's second tab, the coupon is not yet the player's, so the button to
        // get it is there and no slider or code.
        game.Tap("expiredText");
        Assert.That((Seen(RewardDetailUI.Instance), RewardDetailUI.Instance.tncText.text),
            Is.EqualTo(("get", "One a table. Uncle Lung has the last word.")));
    }

    [Test]
    public void APartnersCouponIsFetchedAndSlidToItsEnd()
    {
        var point = Get<mRetailPoint>(next => Model.GetRetailPoint("golden_dragon_steps", next));
        var offer = point.coupons.First(coupon => coupon.canRedeem);
        var totals = (0, 0);
        // The callback is told how many the player owns and how many there are in all. Totals
        // starts at (0, 0), so (1, 1) shows that it was really called.
        RewardDetailUI.Instance.Show(DataCollection.GetCouponByName(offer.name)!, true, point.retailPoint.name,
            (own, all) => totals = (own, all));
        game.Step(0.5f);
        Assert.That(Seen(RewardDetailUI.Instance), Is.EqualTo("get"));
        RewardDetailUI.Instance.OnPressGetCoupon();
        game.Until(() => GetRewardUI.HasInstance, "the coupon");
        game.Step(0.5f);
        Assert.That((totals, RewardDetailUI.HasInstance), Is.EqualTo(((1, 1), false)));

        // Fetching has closed the screen, so it is opened again, now with the player's own coupon,
        // and offers the slider in place of the button.
        RewardDetailUI.Instance.Show(Model.GetPlayerCouponByName(offer.name!)!);
        game.Step(0.5f);
        Look("coupon-slider");
        var screen = RewardDetailUI.Instance;
        // A pull of 200 falls short, and the knob returns to 0 without asking anything. The pull
        // of 330 reaches the end and brings up the question that buttons[1] confirms.
        game.Pull("knob", new(200, 0));                     // not far enough
        game.Step(0.5f);
        Assert.That((screen.slider.value, Seen(screen)), Is.EqualTo((0, "slider")));
        game.Pull("knob", new(330, 0));
        game.Step(0.5f);
        PopupUI.Instance.buttons[1].OnPress();
        game.Until(() => screen.qrGroup.active, "a code");
        game.Step(0.6f);
        Look("coupon-code");
        // Either time will do, as about 0.6 seconds of the five minutes have passed by now.
        Assert.That(screen.timerText.text, Does.Contain("04:59").Or.Contain("05:00"));
        // Going back with a code open must not close the screen by itself. It stays beneath the
        // question until buttons[1] confirms.
        screen.OnPressBack();                               // asks first
        game.Step(0.5f);
        Assert.That((RewardDetailUI.HasInstance, PopupUI.Instance.isActive), Is.EqualTo((true, true)));
        PopupUI.Instance.buttons[1].OnPress();
        game.Step(0.8f);
        RewardUI.Instance.Show(0);
        game.Step(0.8f);
        Look("coupon-wallet");
        Assert.That(RewardDetailUI.HasInstance, Is.False);
    }

    [Test]
    public void WhatIsWonMeanwhileLiesInTheOpenWallet()
    {
        RewardUI.Instance.Show(0);
        game.Step(0.8f);
        Assert.That(RewardUI.Instance.validEmptyPanel.active);
        // The wallet is not shown again after this, so the empty panel can go and the row can come
        // only if the open screen takes up the change itself.
        Get<mRedeemRetailCouponResponse>(next => Model.RedeemRetailCoupon("third_scoop", "ices_pier", next));
        Assert.That((RewardUI.Instance.validEmptyPanel.active, RewardUI.Instance.listView.listItemContainers.Count), Is.EqualTo((false, 1)));
    }

    [Test]
    public void TheStaffsPasswordOpensTheCode()
    {
        Get<mRedeemRetailCouponResponse>(next => Model.RedeemRetailCoupon("third_scoop", "ices_pier", next));
        var screen = RewardDetailUI.Instance;
        screen.Show(Model.GetPlayerCouponByName("third_scoop")!);
        game.Step(0.5f);
        game.Tap("MainButton");
        game.Step(0.5f);
        PopupUI.Instance.buttons[1].OnPress();
        // Until asks again and again, also while no popup is there, hence the question mark after
        // Here.
        game.Until(() => PopupUI.Here?.descriptionText.text == "That is not the password.", "an answer to an empty field");
        // The answer has to be closed before the field is tapped, then the same button is tried
        // again with the right password.
        PopupUI.Instance.OnPressClose();
        game.Step(0.5f);
        game.Tap("password");
        game.Type("3333");
        Look("coupon-password");
        game.Tap("MainButton");
        game.Step(0.5f);
        PopupUI.Instance.buttons[1].OnPress();
        game.Until(() => screen.imageGroup.isActive, "a picture");
        game.Step(0.6f);
        Look("coupon-picture");
        Assert.That(screen.imageTimerBg.isActive);
    }

    [Test]
    public void ACodeInLettersCanBeCopied()
    {
        var coupon = Coupon(true);
        // One of three uses is spent, so the coupon is still good and its letters can be shown and
        // copied.
        RewardDetailUI.Instance.Show(coupon, new() { codeType = "string", code = "SUNNY-10", useCountLimit = 3, useCount = 1 }, false, null, null);
        game.Step(0.8f);
        Look("coupon-letters");
        game.Tap("SmallButton");
        Assert.That(Device.Current.clipboard, Is.EqualTo("SUNNY-10"));
    }

    [TestCase(false, "word", "")]
    [TestCase(true, "qr timer", "05:00")]                   // its code begins anew
    public void ACodeLastsFiveMinutes(bool noSlider, string then, string left)
    {
        var screen = RewardDetailUI.Instance;
        screen.Show(Coupon(noSlider), new() { code = "TEA", useCountLimit = 1 }, false, null, null);
        // A coupon with a slider would wait to be pulled, so its code is opened directly. Without
        // a slider, Show has already started the clock.
        if (!noSlider) screen.ShowQrAndTimer();
        game.Step(299);
        Assert.That((Seen(screen), screen.timerText.text), Is.EqualTo(("qr timer", "timer_expiry_text".Tr().Replace("{time}", "00:01"))));
        // 299 and 1.35 seconds make 300.35, just past the five minutes. The coupon with a slider
        // is then used up, while the other gets a new code and a full clock.
        game.Step(1.35f);
        Assert.That(Seen(screen), Is.EqualTo(then));
        // The empty text is found in any other, so for the used-up coupon this asks nothing of the
        // timer.
        Assert.That(screen.timerText.text, Does.Contain(left));
    }

    [Test]
    public void ARowOfACouponLeadsToOnesOwn()
    {
        // Without this the player would own none, and the row could not lead to the password that
        // one's own coupon asks for.
        Get<mRedeemRetailCouponResponse>(next => Model.RedeemRetailCoupon("third_scoop", "ices_pier", next));
        var row = Content.Current["CouponItem"].Make<CouponItem>(game.canvas.owner);
        row.Show(DataCollection.GetCouponByName("third_scoop")!);
        row.OnPress();
        Assert.That((row.couponNameText.text, Seen(RewardDetailUI.Instance)),
            Is.EqualTo(("A Free Third Scoop".ReplaceSpace(), "password")));
    }

    [Test]
    public void ALinkTakesATokenAlong()
    {
        using var partner = new MadeUpServer();
        partner.Answer("/coupons/token", """{ "tempToken": "T1" }""");
        // The token stands twice in the link, and both places must be filled. With
        // alertBeforeRedeem off, the end of the slide leads on without a question to confirm.
        var coupon = Coupon(false);
        (coupon.link, coupon.data.alertBeforeRedeem) = ("https://tea.hk/{token}?again={token}", false);
        var screen = RewardDetailUI.Instance;
        screen.Show(coupon, new() { _id = "own" }, false, null, null);
        screen.EndDrag(1);
        game.Until(() => Device.Current.opened.Count > 0, "the partner's page");
        Assert.That((Device.Current.opened.Single(), Seen(screen)), Is.EqualTo(("https://tea.hk/T1?again=T1", "word")));
        // The coupon has no merchant, and the request says so with an explicit null instead of
        // leaving the field out.
        Assert.That(partner.asked.Single(), Does.Contain("\"merchantID\":null"));
    }
}
