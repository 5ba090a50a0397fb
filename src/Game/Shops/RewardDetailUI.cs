/*
 * Shows one coupon with what can be done with it now, and lists all coupons of the player.
 * RewardDetailUI.Show stores the coupon and the player's own copy, if there is one, and
 * UpdateLayout picks the group to show. The slider and the password field both lead through
 * ShowRedeemConfirmPopup to Redeem, which ends in a code, an opened link or the note that the
 * coupon is used. RewardUI redraws its two tabs whenever the view model reports a change, and its
 * rows open the detail screen. CouponItem stands by itself and draws a single coupon.
 */
using System.Collections;
using SkiaSharp;
using ZXing;
using ZXing.QrCode;

namespace Streetlore;

/// <summary>A coupon: what it is for, and at the counter its code.</summary>
public sealed class RewardDetailUI : BaseUI<RewardDetailUI>
{
    /// <summary>
    /// The code lasts 300 seconds, shown as 05:00 at the start. The group around the QR code is 93
    /// higher when it also has to hold the timer.
    /// </summary>
    const float CodeSeconds = 300, CodeSize = 230, QrWidth = 315, QrHeight = 200, QrHeightWithTimer = 293, QrMargin = 24;

    /// <summary>Where the code is shown, with the time that it lasts.</summary>
    readonly record struct CodeView(SceneObject Group, SceneObject TimerBg, Text TimerText, string TimerKey);

    public List<CustomRawImage> bannerImages = [];
    public CustomRawImage sponsorImage = null!, barCodeImage = null!;
    public SceneObject sponsorObject = null!, sponsorPadding = null!, tncArrow = null!, tncObject = null!;
    public SceneObject redeemedObject = null!, getCouponObject = null!, sliderGroup = null!, qrGroup = null!;
    public SceneObject stringGroup = null!, imageGroup = null!, deeplinkGroup = null!, passwordGroup = null!;
    public SceneObject timerBg = null!, stringTimerBg = null!, imageTimerBg = null!;
    public Text nameText = null!, expiryTimeText = null!, descriptionText = null!, tncText = null!;
    public Text instructionText = null!, redeemedText = null!, deeplinkButtonText = null!, timerText = null!;
    public Text stringTimerText = null!, imageTimerText = null!, useTimeText = null!, stringCode = null!;
    public Image qrImage = null!, useTimeBgImage = null!;
    public InputField enterPasswordTextField = null!;
    /// <summary>At its very end the coupon counts as used.</summary>
    public Slider slider = null!;
    public SliderDrag sliderDrag = null!;
    public ScrollView scrollRect = null!;

    mCoupon data = null!;
    /// <summary>
    /// The player's own copy, or null for a coupon that is only looked at or can still be fetched.
    /// Redeeming and showing a code both need it.
    /// </summary>
    mPlayerCoupon? playerData;
    /// <summary>
    /// The flag redeemed marks a use made on this screen that the own copy may not show yet; Show
    /// sets it back, as the next coupon comes to the same fields.
    /// </summary>
    bool redeemed, fromRetailGetCoupon;
    string? retailPointName;
    Action<int, int>? onGetCoupon;
    /// <summary>
    /// Seconds left for the code. It is a field that ShowQrAndTimer sets and UpdateTimer counts
    /// down, so only one timer may run at a time.
    /// </summary>
    float time;
    Routine? _timer;

    protected override void FirstFrame() => sliderDrag.EndDrag += EndDrag;

    public void Show(mCoupon coupon) => Show(coupon, null, false, null, null);
    public void Show(mPlayerCoupon own) => Show(own.data!, own, false, null, null);

    public void Show(mCoupon coupon, bool fromRetail, string? retailPoint, Action<int, int>? onGet)
        => Show(coupon, null, fromRetail, retailPoint, onGet);

    /// <summary>
    /// All other versions of Show end here. The fields are set before UpdateLayout runs, because it
    /// chooses by them, and what was typed or slid for the last coupon is cleared.
    /// </summary>
    public void Show(mCoupon coupon, mPlayerCoupon? own, bool fromRetail, string? retailPoint, Action<int, int>? onGet)
    {
        data = coupon;
        playerData = own;
        fromRetailGetCoupon = fromRetail;
        retailPointName = retailPoint;
        onGetCoupon = onGet;
        redeemed = false;
        Show(0.3f);
        enterPasswordTextField.text = "";
        slider.value = 0;
        WidgetList.Show(bannerImages, [coupon.Image], (banner, image) => banner.SetImageUrl(image));
        sponsorObject.SetActive(coupon.icon.NotEmpty());
        sponsorPadding.SetActive(coupon.icon.NotEmpty());
        sponsorImage.SetImageUrl(coupon.icon);
        nameText.text = coupon.displayName.GetValue() ?? "";
        // The date of the player's own copy goes before the general one of the coupon.
        expiryTimeText.text = (own?.expiryTime ?? coupon.expiryTime).ToDateString();
        descriptionText.text = coupon.description.GetValue() ?? "";
        tncText.text = coupon.terms?.ContentTr() ?? "";
        instructionText.text = coupon.instruction.GetValue() ?? "";
        tncObject.SetActive(false);
        tncArrow.angles = default;
        UpdateLayout();
        AnalyticsService.CouponDetail(coupon.name);
    }

    public void OnPressTnc()
    {
        tncObject.SetActive(!tncObject.active);
        tncArrow.TurnTo(new(0, 0, tncObject.active ? 0 : -90), 0.3f);
    }

    // ---- what can be done with it now

    public void UpdateLayout()
    {
        SceneObject[] groups =
        [
            sliderGroup, passwordGroup, redeemedObject, getCouponObject, qrGroup, stringGroup, imageGroup, deeplinkGroup, timerBg,
        ];
        // Everything goes off first, then the first case that fits wins, so the order is a rule: a
        // coupon both redeemed and expired is called redeemed, and one with a password asks for it
        // even if it has no slider. Without an own copy, and not coming from a shop, no group is
        // shown at all.
        foreach (var group in groups) group.SetActive(false);
        if (fromRetailGetCoupon && playerData is null) getCouponObject.SetActive(true);
        else if (playerData?.redeemed == true || redeemed) Say("coupon_redeemed");
        else if (playerData is null) { }
        else if (playerData.expired) Say("coupon_expired");
        else if (playerData.useCode) passwordGroup.SetActive(true);
        else if (data.data.noSlider) ShowQrAndTimer();
        else sliderGroup.SetActive(true);
        // The badge needs a limit of at least 2. Without an own copy the comparison with null is
        // false, which hides it.
        useTimeBgImage.owner.SetActive(playerData?.useCountLimit >= 2);
        useTimeText.text = playerData?.GetUseTimeText() ?? "";
    }

    void Say(string key)
    {
        redeemedObject.SetActive(true);
        redeemedText.text = key.Tr();
    }

    /// <summary>
    /// Replaces the slider or password field by the code. UpdateLayout comes here directly for
    /// coupons without a slider, Redeem after a use that yields a code.
    /// </summary>
    public void ShowQrAndTimer()
    {
        passwordGroup.SetActive(false);
        sliderGroup.SetActive(false);
        if (playerData is null) return;
        var code = playerData.code ?? "";
        var view = View;
        view.Group.SetActive(true);
        switch (playerData.codeType)
        {
            case "string": stringCode.text = code; break;
            case "dl": deeplinkButtonText.text = data.data.deeplinkButtonText?.GetValue() ?? ""; break;
            case "image": barCodeImage.SetImageUrl(code); break;
            // Any other type, null included, is drawn as a QR code; View falls back to the QR
            // group in the same way, and the two must stay in step.
            default: OnQREncodeFinished(Picture.Of(QrCode(code))); break;
        }
        // With a slider, seeing the code is the use itself. The mark on the own copy makes the
        // next UpdateLayout, such as the one when the time is up, say that the coupon is redeemed.
        if (!data.data.noSlider) playerData.redeemed = true;
        // A negative limit means no countdown: the timer's background stays hidden and no routine
        // is started.
        var runsOut = playerData.useCountLimit >= 0;
        view.TimerBg.SetActive(runsOut);
        var height = runsOut ? QrHeightWithTimer : QrHeight;
        qrGroup.rect!.SetSize(new(QrWidth, height));
        // The picture is a square, smaller than the group by the margin: 293 - 24 = 269 with the
        // timer, 200 - 24 = 176 without.
        qrImage.rect.sizeDelta = new(height - QrMargin);
        // An earlier countdown has to end first, or two routines would take from the same time and
        // it would run twice as fast.
        _timer?.Stop();
        StartRoutine(ScrollToBottom());
        if (!runsOut) return;
        time = CodeSeconds;
        _timer = StartRoutine(UpdateTimer());
    }

    /// <summary>
    /// Worked out anew from the code type at each use, so it follows the coupon that is shown. The
    /// link and QR types share one timer, which is why UpdateLayout hides that timer by itself
    /// besides the groups.
    /// </summary>
    CodeView View => playerData?.codeType switch
    {
        "string" => new(stringGroup, stringTimerBg, stringTimerText, "timer_expiry_text2"),
        "image" => new(imageGroup, imageTimerBg, imageTimerText, "timer_expiry_text2"),
        "dl" => new(deeplinkGroup, timerBg, timerText, "timer_expiry_text"),
        _ => new(qrGroup, timerBg, timerText, "timer_expiry_text"),
    };

    public void OnQREncodeFinished(Picture texture) => qrImage.picture = texture;

    /// <summary>Once the code has its place.</summary>
    public IEnumerator ScrollToBottom()
    {
        yield return null;
        scrollRect.ScrollTo(1, 0.3f);
    }

    public static SKImage QrCode(string text)
    {
        var hints = new Dictionary<EncodeHintType, object> { [EncodeHintType.CHARACTER_SET] = "UTF-8", [EncodeHintType.MARGIN] = 1 };
        // The writer may return a matrix larger than the size asked for, so the loops and the
        // bitmap below take their size from the matrix.
        var matrix = new QRCodeWriter().encode(text, BarcodeFormat.QR_CODE, (int)CodeSize, (int)CodeSize, hints);
        var colors = new SKColor[matrix.Width * matrix.Height];
        // Goes through the pixels row by row: k % Width is the column and k / Width the row. At a
        // width of 230, k = 231 is column 1 of row 1.
        for (var k = 0; k < colors.Length; k++) colors[k] = matrix[k % matrix.Width, k / matrix.Width] ? SKColors.Black : SKColors.White;
        using var pixels = new SKBitmap(matrix.Width, matrix.Height) { Pixels = colors };           // one by one they take a tenth of a second
        return SKImage.FromBitmap(pixels);
    }

    public IEnumerator UpdateTimer()
    {
        // Steps by quarters of a second and includes 0, so 00:00 is still shown. The cast comes
        // before the division: 299.75 becomes 299, which gives 4 minutes and 59 seconds.
        for (; time >= 0; time -= 0.25f)
        {
            View.TimerText.text = View.TimerKey.Tr().ReplaceAll("{time}", $"{(int)time / 60:00}:{(int)time % 60:00}");
            yield return Wait.Seconds(0.25f);
        }
        // What follows depends on the coupon. One marked as redeemed gets the note, while one
        // without a slider that is still usable comes back to ShowQrAndTimer and starts again at
        // 300 seconds.
        UpdateLayout();
    }

    // ---- using it

    public void EndDrag(float value)
    {
        // Only the very end, exactly 1, counts; a slider let go at 0.99 slides back. The empty
        // string stands in for the password, which this way of redeeming doesn't ask for.
        if (value == 1) ShowRedeemConfirmPopup("");
        else SlideBack();
    }

    void SlideBack() => slider.SlideTo(0, 0.3f);

    /// <summary>
    /// The field reports its text for any coupon, but it leads on only when the player's own copy
    /// asks for a code.
    /// </summary>
    public void OnEnterPassword(string value) { if (playerData?.useCode == true) ShowRedeemConfirmPopup(value); }

    public void ShowRedeemConfirmPopup(string code)
    {
        // Coupons that want no warning are redeemed at once; for the others Redeem runs only from
        // the popup's button.
        if (!data.data.alertBeforeRedeem)
        {
            Redeem(code);
            return;
        }
        // The wording for a code is used only if the own copy has a code and the coupon has no
        // link; all other cases get the wording for a link.
        var text = data.link.NotEmpty() || playerData?.code.NotEmpty() != true ? "confirm_redeem_link_text" : "confirm_redeem_code_text";
        UIController.Instance.ShowPopup2("confirm_redeem".Tr(), text.Tr(), new("ok".Tr(), () => Redeem(code)), true, SlideBack);
    }

    public void Redeem(string code)
    {
        // Needs an own copy, which UpdateLayout makes sure of before it shows the slider or the
        // password field. The local keeps the copy that is being redeemed, as playerData may
        // belong to another coupon when the answer comes.
        var own = playerData!;
        if (data.link.NotEmpty())
        {
            ViewModel.Instance.GetRedeemCouponToken(data._id ?? "", own._id ?? "", ViewModel.Instance.player?.displayID ?? "",
                data.merchantID.NotEmpty() ? data.merchantID : null, code, token =>
            {
                // The link opens whatever has become of the screen, since the token was already
                // given out; only the mark and the redraw below depend on what is shown now.
                Common.OpenUrl(data.link.Replace("{token}", token));
                AnalyticsService.RedeemCoupon(data.name);
                if (!this.IsAlive() || playerData != own) return;          // another coupon may be open by then
                redeemed = true;
                UpdateLayout();
            });
            return;
        }
        Cover.Over(next => ViewModel.Instance.RedeemCoupon(next, data._id ?? "", own._id ?? "", code), () =>
        {
            AnalyticsService.RedeemCoupon(data.name);
            Common.UpdateAllRedDots();
            if (!this.IsAlive()) return;
            // Without a code the use is complete and the note appears. With one, ShowQrAndTimer
            // shows the code and marks the own copy itself.
            redeemed = own.code.IsEmpty();                  // with a code, it is the code that counts
            if (redeemed) UpdateLayout();
            else ShowQrAndTimer();
            var mine = ViewModel.Instance.coupons ?? new();
            // Looks in both lists, since the use may have moved the coupon from the valid to the
            // invalid ones. If it is in neither, the copy from before the use gives the text.
            var used = mine.validCoupons.Concat(mine.invalidCoupons).FirstOrDefault(coupon => coupon._id == own._id);
            useTimeText.text = (used ?? own).GetUseTimeText();
        });
    }

    public void OnPressCopyStringCode()
    {
        (playerData?.code ?? "").CopyToClipboard();
        ToastUI.Instance.Show("copied".Tr(), 2);
    }

    /// <summary>The server's own pages are written without its address.</summary>
    public void OnPressDeeplinkButton() => Common.OpenUrl(playerData?.code is ['/', ..] path ? ApiService.apiUrl + path : playerData?.code);

    public void OnPressGetCoupon()
    {
        Cover.Over<mRedeemRetailCouponResponse>(next => ViewModel.Instance.RedeemRetailCoupon(data.name ?? "", retailPointName, next),
            reply =>
        {
            // Tells the shop's row first, so its totals are right even if this screen has gone
            // meanwhile.
            onGetCoupon?.Invoke(reply.personalTotal, reply.worldTotal);
            var got = ViewModel.Instance.GetPlayerCouponByName(data.name ?? "")?.data ?? data;
            // The popup for rewards gets a reward made here from the coupon, with a count of at
            // least 1: a coupon whose count is 0 is shown as one.
            var reward = new mReward { rewardID = got._id, rewardType = "coupon", rewardName = got.name, count = Math.Max(1, got.count) };
            Common.HandleGetRewards([reward], null, null, false);
            if (this.IsAlive()) Hide(0.3f);
        });
    }

    /// <summary>A code that counts as used is not put away by accident.</summary>
    public override void Hide(float sec)
    {
        // The question is asked only while a code is visible that counted as used when it
        // appeared. Coupons without a slider can show theirs again, and a hide already under way
        // goes straight through. A visible code implies an own copy, because ShowQrAndTimer shows
        // none without it.
        var isCodeSeen = Array.Exists((SceneObject[])[qrGroup, stringGroup, imageGroup, deeplinkGroup], group => group.active);
        if (isHiding || data.data.noSlider || !isCodeSeen) base.Hide(sec);
        else UIController.Instance.ShowPopup2("confirm_redeemed".Tr(),
            playerData!.useCountLimit >= 0 ? "confirm_redeemed_text".Tr() : null,
            new("ok".Tr(), () => base.Hide(sec)), true);
    }
}

/// <summary>All coupons of the player: those that still count, and the others.</summary>
public sealed class RewardUI : BaseUI<RewardUI>
{
    const float RowHeight = 86;

    public CustomTabBar tabBar = null!;
    public QimListView listView = null!;
    public SceneObject validEmptyPanel = null!, invalidEmptyPanel = null!;
    /// <summary>
    /// Tab 0 holds the valid coupons and any other value the invalid ones. It starts at -1, which
    /// is no tab, until Show sets it to 0.
    /// </summary>
    int currentIndex = -1;
    List<mPlayerCoupon> coupons = [];

    protected override void Created()
    {
        base.Created();
        listView.Setup(false, false);
    }

    protected override void Enabled() => ViewModel.Instance.Changed += UpdateLayout;
    /// <summary>
    /// Goes through Here and passes over a missing view model, which can be the case when the
    /// screen is taken down.
    /// </summary>
    protected override void Disabled() => ViewModel.Here?.Changed -= UpdateLayout;

    public override void Show(float sec)
    {
        base.Show(sec);
        tabBar.Show(["vaild_reward".Tr(), "invaild_reward".Tr()], ShowContent);
        currentIndex = 0;
        UpdateLayout();
        // The coupons already known are drawn above without waiting; newer ones reach the screen
        // through Changed.
        ViewModel.Instance.GetPlayer(Common.UpdateAllRedDots, true);
        Common.CheckAndShowTips(TipsType.reward);
        AnalyticsService.Coupon();
    }

    public void ShowContent(int index)
    {
        if (index == currentIndex) return;
        currentIndex = index;
        UpdateLayout();
    }

    /// <summary>Where coupons come from.</summary>
    public void OnPressGoToCampaignUI() => CampaignUI.Instance.Show(0.3f);
    /// <summary>For a centre of coupons, which has not opened yet.</summary>
    public void OnPressGoToCenterUI() { }

    public void UpdateLayout()
    {
        var own = ViewModel.Instance.coupons;
        // Coupons without their general data are left out, since the detail screen opened from a
        // row relies on it. With no coupons loaded the list is empty, not null.
        coupons = (currentIndex == 0 ? own?.validCoupons : own?.invalidCoupons)?.FindAll(coupon => coupon.data is not null) ?? [];
        listView.owner.SetActive(coupons.Count > 0);
        listView.Show(coupons.Count, nameof(RewardListItem), UIController.ScreenSize.X, RowHeight, InitItem);
        // At most one of the two notices shows, each for its own tab, and neither when there are
        // rows.
        validEmptyPanel.SetActive(currentIndex == 0 && coupons.Count == 0);
        invalidEmptyPanel.SetActive(currentIndex != 0 && coupons.Count == 0);
    }

    public void InitItem(int index, SceneObject item) => item.Get<RewardListItem>()!.Show(coupons[index]);
}

public sealed class RewardListItem : ListItem
{
    public TargetItemSlot itemSlot = null!;
    public Text nameText = null!, expiryDateText = null!, expiredText = null!;
    public Image expiredBgImage = null!;
    mPlayerCoupon? data;

    public void Show(mPlayerCoupon data)
    {
        this.data = data;
        Show();
        itemSlot.Show(data.data, -1);
        nameText.text = data.data?.displayName.GetValue() ?? "";
        expiryDateText.text = data.expiryTime.ToDateString();
        var (colour, words) = Badge(data);
        expiredBgImage.owner.SetActive(words != "");
        (expiredBgImage.color, expiredText.text) = (colour, words);
    }

    /// <summary>Over, used, or how often it can still be used.</summary>
    static (SKColor Colour, string Words) Badge(mPlayerCoupon coupon)
    {
        // The first case that fits wins: a coupon no longer active is called expired even if it
        // was redeemed. An active, unused one shows its count from a limit of 2 upwards; with a
        // limit of 1 the words stay empty, and Show hides the badge.
        if (!coupon.IsActive()) return (new(248, 0, 0, 76), "coupon_expired".Tr());
        if (coupon.redeemed) return (new(204, 204, 204), "coupon_redeemed".Tr());
        return coupon.useCountLimit >= 2 ? (new(84, 195, 231), coupon.GetUseTimeText()) : (default, "");
    }

    public void OnPress() { if (data is not null) RewardDetailUI.Instance.Show(data); }
}

/// <summary>A coupon with its own picture, name and last day.</summary>
public sealed class CouponItem : UiObject
{
    const float NameHeight = 90;

    public CustomRawImage couponImage = null!;
    public Text couponNameText = null!, redeemDateText = null!;
    mCoupon? coupon;

    public void Show(mCoupon coupon)
    {
        this.coupon = coupon;
        owner.SetActive(true);
        couponImage.SetImageUrl(coupon.Image);
        couponNameText.text = coupon.displayName.GetValue().ReplaceSpace() ?? "";
        // Fixes only the height and keeps the width that the layout gave.
        couponNameText.rect.sizeDelta = couponNameText.rect.sizeDelta with { Y = NameHeight };
        redeemDateText.text = coupon.expiryTime.ToDateString();
    }

    public void OnPress() => Common.ShowCoupon(coupon);
}
