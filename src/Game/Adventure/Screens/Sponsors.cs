/*
 * Leads the player through a sponsor's screens after a stage: title, picture or film, a coupon if
 * there is one, then a popup that opens the suggestions. Each screen gets the same mEndGameResult
 * through Show, keeps it, and hands it to the next when the player presses on. The first three
 * share SponsorUI, which fills in the logo and name and reads everything else through Ad. The
 * title and content screens hold back the next step with a flag that a routine or the film's
 * events set.
 */
using System.Collections;

namespace Streetlore;

/// <summary>Whoever supports a stage may say so after it: who they are, what they show, what they give.</summary>
public abstract class SponsorUI<T> : BaseUI<T> where T : SponsorUI<T>
{
    public CustomRawImage? sponsorImage;
    public Text? sponsorNameText;

    protected mEndGameResult result = null!;
    /// <summary>
    /// Readable only once Show has set result, and only for a result that carries an ad: the !
    /// checks nothing at run time.
    /// </summary>
    protected mRetailStageAd Ad => result.retailStageAd!;

    /// <summary>
    /// Overrides call this before anything else, because it stores the result that Ad reads. An ad
    /// without a retail gives an empty name.
    /// </summary>
    public virtual void Show(mEndGameResult result)
    {
        this.result = result;
        Show(0.3f);
        sponsorImage?.SetImageUrl(Ad.retail?.logo);
        if (sponsorNameText is not null) sponsorNameText.text = Ad.retail?.displayName.GetValue() ?? "";
    }

    /// <summary>Makes sure that a screen is seen before a tap can end it.</summary>
    protected IEnumerator After(float seconds, Action then)
    {
        yield return Wait.Seconds(seconds);
        then();
    }
}

/// <summary>The announcer makes way for the guest.</summary>
public sealed class AdTitleUI : SponsorUI<AdTitleUI>
{
    const float LeastSeconds = 2;

    public Text npcTitleText = null!, npcNameText = null!, contentText = null!;
    public SceneObject continueText = null!;
    bool canPressNext;

    public override void Show(mEndGameResult result)
    {
        base.Show(result);
        var npc = DataCollection.GetNpcByName("chicken");
        (npcTitleText.text, npcNameText.text) = (npc?.title.GetValue() ?? "", npc?.displayName.GetValue() ?? "");
        contentText.text = Ad.introduction.GetValue() ?? "";
        // Locks the step again on each showing, since the one before left canPressNext true. The
        // routine unlocks it 2 seconds later.
        Offer(false);
        StartRoutine(After(LeastSeconds, () => Offer(true)));
    }

    void Offer(bool next)
    {
        canPressNext = next;
        continueText.SetActive(next);
    }

    public void OnPressNext()
    {
        if (!canPressNext) return;
        AdContentUI.Instance.Show(result);
        Hide(0.3f);
    }
}

/// <summary>The guest's picture or film.</summary>
public sealed class AdContentUI : SponsorUI<AdContentUI>
{
    /// <summary>How long it has to be looked at; below 0 not at all.</summary>
    public const int COUNT_DOWN_TIME = -1;

    public Text contentText = null!, countDownText = null!;
    public SceneObject countDownGroup = null!, continueText = null!, adImageMask = null!;
    public CustomRawImage adImage = null!;
    public VideoPlayer adVideoPlayer = null!;

    /// <summary>
    /// At -1 the first CountDown opens the way at once. From 3 it would show 3s, 2s, 1s and 0s for
    /// a second each, and open after 4 seconds.
    /// </summary>
    int currnetTime = COUNT_DOWN_TIME;
    bool canPressNext;

    public override void Show(mEndGameResult result)
    {
        base.Show(result);
        contentText.text = Ad.content.GetValue() ?? "";
        var video = Ad.video.GetValue();
        countDownGroup.SetActive(true);
        continueText.SetActive(false);
        if (currnetTime == -1) CountDown();                 // nobody has to wait for a film that may never come
        else countDownText.text = $"{currnetTime}s";
        // Picture and film exclude each other: an empty video address shows the image mask and
        // leaves the player off, any other does the reverse.
        adImageMask.SetActive(video.IsEmpty());
        adVideoPlayer.owner.SetActive(video.NotEmpty());
        if (video.IsEmpty())
        {
            adImage.SetImageUrl(Ad.image.GetValue());
            CountDown();
            return;
        }
        (adVideoPlayer.url, adVideoPlayer.loop) = (video, true);
        // Both handlers are attached before Prepare, so that neither outcome can be missed,
        // however soon it comes.
        adVideoPlayer.Prepared += Begin;
        adVideoPlayer.Failed += CountDown;                  // one can go on all the same
        adVideoPlayer.Prepare();
    }

    void Begin()
    {
        adVideoPlayer.Play();
        CountDown();
    }

    /// <summary>
    /// Calls itself once a second until the time is below 0, then swaps the countdown for the
    /// continue text. With a film it runs from Show and again from Begin or a failure; at -1 the
    /// repeat only sets the same values.
    /// </summary>
    public void CountDown()
    {
        countDownText.text = $"{currnetTime}s";
        if (currnetTime >= 0) StartRoutine(After(1, () =>
        {
            currnetTime--;
            CountDown();
        }));
        else
        {
            countDownGroup.SetActive(false);
            continueText.SetActive(true);
            canPressNext = true;
        }
    }

    public void OnPressAd() { if (Ad.website.NotEmpty()) Common.OpenUrl(Ad.website); }

    public void OnPressNext()
    {
        if (!canPressNext) return;
        // Keeps a film that gets ready late from starting after the player has gone on. For a
        // picture Begin was not attached, and removing it does nothing.
        adVideoPlayer.Prepared -= Begin;
        if (adVideoPlayer.isPlaying) adVideoPlayer.Stop();
        // Only the way to the coupon hides this screen. AdSponsorUI is a popup and opens while
        // this one still stands.
        if (Ad.coupon is null) AdSponsorUI.Instance.Show(result);
        else
        {
            AdCouponUI.Instance.Show(result);
            Hide(0.3f);
        }
    }
}

/// <summary>A coupon for whoever stayed.</summary>
public sealed class AdCouponUI : SponsorUI<AdCouponUI>
{
    public Button pageButton = null!;
    public CustomRawImage couponImage = null!;
    public Text couponCountText = null!;
    public UiObject couponRT = null!, sponsorGroup = null!, buttonGroup = null!, characterGroup = null!, getPanelGroup = null!;
    public SceneObject starPop = null!;

    /// <summary>
    /// Needs an ad with a coupon; AdContentUI checks that before it comes here. The character and
    /// the panel stay off until ShowGotCoupon, and the page button until a second after that.
    /// </summary>
    public override void Show(mEndGameResult result)
    {
        base.Show(result);
        Switch(sponsorGroup, true);
        Switch(buttonGroup, true);
        Switch(characterGroup, false);
        Switch(getPanelGroup, false);
        starPop.SetActive(false);
        pageButton.enabled = false;
        // The coupon's own picture wins if its address is not empty; otherwise its icon is used.
        couponImage.SetImageUrl(Ad.coupon!.images.GetValue() is { Length: > 0 } picture ? picture : Ad.coupon.icon);
        couponCountText.text = $"x{Ad.coupon.count}";
    }

    static void Switch(UiObject group, bool on) => group.owner.SetActive(on);

    public void OnPressCoupon() => RewardDetailUI.Instance.Show(Ad.coupon!);

    public void OnPressGetCoupon()
    {
        Cover.Over(this, next => ViewModel.Instance.RedeemAdCoupon(Ad.playerRetailStageAdID ?? "", next), ShowGotCoupon);
    }

    /// <summary>
    /// Follows the redeeming that OnPressGetCoupon asks for. The fades and the coupon's movement
    /// take 0.3 seconds, and the page button wakes only after 1, so that a quick tap cannot skip
    /// the sight.
    /// </summary>
    public void ShowGotCoupon()
    {
        sponsorGroup.DoFade(0, 0.3f);
        buttonGroup.DoFade(0, 0.3f);
        Switch(characterGroup, true);
        Switch(getPanelGroup, true);
        getPanelGroup.DoFade(1, 0.3f, 0);
        couponRT.DoScale(new(1.24f, 1.24f, 1), 0.3f, null, Ease.InOutCubic);
        couponRT.DoMove(new(0, 75), 0.3f, null, Ease.InOutCubic, () => starPop.SetActive(true));
        StartRoutine(After(1, () => pageButton.enabled = true));
    }

    public void OnPressSkip() => AdSponsorUI.Instance.Show(result);
}

/// <summary>Where to find them, before the way home.</summary>
public sealed class AdSponsorUI : BasePopupUI<AdSponsorUI>
{
    public CustomRawImage sponsorImage = null!;
    public Text sponsorNameText = null!, actionButtonText = null!;
    public SceneObject actionButton = null!;

    mEndGameResult result = null!;
    mRetailPointButton? actionButtonData;

    /// <summary>
    /// As a popup this does not inherit from SponsorUI, so it keeps the result and reads the retail
    /// itself. Without a retail the name is empty and the button hidden.
    /// </summary>
    public void Show(mEndGameResult result)
    {
        this.result = result;
        Show(0.3f);
        var retail = result.retailStageAd!.retail;
        sponsorImage.SetImageUrl(retail?.logo);
        sponsorNameText.text = retail?.displayName.GetValue() ?? "";
        // Takes the first button that leads to "web" and passes over other kinds; null when there
        // is none, which also makes OnPressButton do nothing.
        actionButtonData = retail?.buttonData.Find(button => button.redirect == "web");
        actionButton.SetActive(actionButtonData is not null);
        actionButtonText.text = actionButtonData?.buttonText.GetValue() ?? "";
    }

    public void OnPressButton()
    {
        if (actionButtonData is { } button) Common.HandleRedirect(button.redirect, button.data, button.data2, button.data3, button.data4);
    }

    public void OnPressNext() => BattleResultSuggestionUI.Instance.Show(result);
}
