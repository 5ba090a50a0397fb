/*
 * Leads a player through a partner's vote, page by page, from the title to the rewards. Every page
 * takes its words from the shared vote data in TivVoting, and each passes on isBeforeLogin, which
 * tells whether the vote came ahead of the login. The title page sees to an account and to the
 * daily limit before the candidates open. A vote is saved as a player record stamped with the
 * server's day, and those stamps are what the title page counts next time. Later pages take the
 * vote data as present, because the title page does not open without it.
 */
namespace Streetlore;

// The partner's vote: a title, the candidates, a word of thanks, and the voters' presents. It may also be a newcomer's first page.

/// <summary>What the pages share.</summary>
static class TivVoting
{
    public static mTivVotingData? data => ViewModel.Instance.tivVotingData;
    /// <summary>
    /// Null without a matching merchant; Next and Vote then do nothing.
    /// </summary>
    public static string? merchantID => DataCollection.GetMerchantByName(data?.merchantName)?._id;
    /// <summary>Votes are counted by the days of the server.</summary>
    public static string today => TimeService.Now.ToString("yyyy-MM-dd", System.Globalization.CultureInfo.InvariantCulture);

    public static void GoHome()
    {
        LoadingUI.Instance.Show(0.3f);
        SceneController.Instance.StartGoToHome(() => { });
    }
}

public sealed class TivVotingTitlePage : BaseUI<TivVotingTitlePage>
{
    /// <summary>English needs more lines, so its rows move together.</summary>
    const float LongWordsSpacing = -17;

    public CustomRawImage bgImage = null!;
    public Text descriptionText = null!, buttonText = null!, descriptionText2 = null!, buttonText2 = null!, tncText = null!;
    public SceneObject beforeLoginGroup = null!, afterLoginGroup = null!;
    public Column layout = null!;
    /// <summary>
    /// Chosen by the caller and handed from page to page: it decides here whether a guest is
    /// registered, on the candidates' page whether there is a back button, and at the end whether
    /// the player is sent home.
    /// </summary>
    bool isBeforeLogin;

    public void Show(bool isBeforeLogin)
    {
        if (TivVoting.data?.titlePage is not { } page) return;
        this.isBeforeLogin = isBeforeLogin;
        Show(0.3f);
        beforeLoginGroup.SetActive(isBeforeLogin);
        afterLoginGroup.SetActive(!isBeforeLogin);
        // Both groups get the same words, since only one of them is visible.
        descriptionText.text = descriptionText2.text = page.descriptionText.GetValue() ?? "";
        buttonText.text = buttonText2.text = page.buttonText.GetValue() ?? "";
        if (isBeforeLogin) TncPopupUI.ShowTerms(tncText, OnPressTnc, OnPressPrivacyPolicy);
        layout.spacing = isBeforeLogin && LocalizationService.GetCurrentLang() == LocalizationService.LanguageType.en
            ? new(LongWordsSpacing)
            : default;
        // PlaceImage reads the height of the loaded picture, so it has to wait for the download
        // and a short delay after it.
        bgImage.SetImageUrl(page.bannerImage, () => Common.Delay(50, PlaceImage));
    }

    /// <summary>Of a picture that is too high the lower end shows.</summary>
    void PlaceImage()
    {
        // The page may have gone while the picture was loading.
        if (!this.IsAlive()) return;
        var (place, room) = (bgImage.rect, bgImage.owner.parent!.rect!.height);
        // Moves the picture up by what does not fit: 900 high in a room of 700 gives 200 + 2 =
        // 202, while 600 high gives 0 + 2 = 2.
        place.anchoredPosition = place.anchoredPosition with { Y = MathF.Max(0, place.height - room) + 2 };
    }

    public void OnPressTnc() => Common.OpenTerms();
    public void OnPressPrivacyPolicy() => Common.OpenPrivacyPolicy();
    /// <summary>
    /// The login panel gets Next as its follow-up, so both ways in meet at the same check of the
    /// votes.
    /// </summary>
    public void OnPressLogin() => LoginPanelUI.Instance.Show(Next);

    /// <summary>Who has no account yet votes as a guest; who was stopped after signing in keeps theirs.</summary>
    public void OnPressNext()
    {
        if (!isBeforeLogin || ApiService.IsLoggedIn)
        {
            Next();
            return;
        }
        LoadingUI.Instance.Show(1);
        var model = ViewModel.Instance;
        // Nested because each step builds on the one before: the account, then a player with a
        // random name, then the sign-in. Only after the last does the loading screen go and the
        // vote continue.
        model.Register(null, null, null, () => model.CreatePlayer(Common.GetRandomPlayerName(), true, null, () => model.Auth(() =>
        {
            LoadingUI.Here?.Hide(1);
            Next();
        })));
    }

    /// <summary>To the candidates, unless today's votes have been cast.</summary>
    public void Next()
    {
        if (TivVoting.merchantID is not { } merchant || TivVoting.data is not { } vote) return;
        Cover.Over<List<mPlayerRecord>>(next => ViewModel.Instance.GetPlayerRecord(merchant, vote.recordName ?? "", next), records =>
        {
            // Compares the stamps as text, so Vote must write them in exactly the form of
            // TivVoting.today.
            var cast = records.Count(record => record.data?.timeStamp == TivVoting.today);
            // With a limit of 3, two votes today still open the page and three bring the popup.
            // Because of cast > 0 a limit of 0 lets the first vote of the day through.
            if (cast > 0 && cast >= vote.limit) UIController.Instance.ShowPopup("", vote.votedPopup.errorMessage.GetValue());
            else TivVotingVotePage.Instance.Show(isBeforeLogin);
        });
    }
}

public sealed class TivVotingVotePage : BaseUI<TivVotingVotePage>
{
    public Text titleText = null!, buttonText = null!;
    public List<TivVotingVoteListItem> listItems = [];
    public SceneObject backButton = null!;
    /// <summary>
    /// Null until a row is pressed; until then neither OnPressNext nor Vote does anything.
    /// </summary>
    TivVotingVoteListItem? selectedItem;
    bool isBeforeLogin;

    public void Show(bool isBeforeLogin)
    {
        this.isBeforeLogin = isBeforeLogin;
        Show(0.3f);
        backButton.SetActive(!isBeforeLogin);
        var page = TivVoting.data!.votePage;
        (titleText.text, buttonText.text) = (page.titleText.GetValue() ?? "", page.buttonText.GetValue() ?? "");
        WidgetList.Show(listItems, page.characters, (row, character) => row.Show(character));
    }

    public void OnPressItem(TivVotingVoteListItem item)
    {
        // The old mark goes before the new one is set, so pressing the selected row again leaves
        // it marked.
        selectedItem?.SetSelected(false);
        selectedItem = item;
        item.SetSelected(true);
    }

    public void OnPressNext()
    {
        if (selectedItem is null) return;
        var ask = TivVoting.data!.confirmPopup;
        // The partner's text may hold {{name}}, which becomes the chosen candidate's name.
        var words = ask.descriptionText.GetValue()?.Replace("{{name}}", selectedItem.data.displayName.GetValue());
        // Nothing is saved yet: Vote runs only when the player confirms.
        UIController.Instance.ShowPopup(ask.titleText.GetValue(), words, [new(ask.confirmButtonText.GetValue() ?? "", Vote)], true);
    }

    public void Vote()
    {
        if (TivVoting.merchantID is not { } merchant || selectedItem is not { data: var chosen }) return;
        // Saves the candidate's internal name, not the displayed one, under the record name that
        // the title page later asks for. The pages change only in the follow-up, once the saving
        // is done.
        Cover.Over(next => ViewModel.Instance.SavePlayerRecord(merchant, TivVoting.data!.recordName ?? "", chosen.name ?? "",
            new() { ["timeStamp"] = TivVoting.today }, next), () =>
        {
            // Here rather than Instance, with a null check, as the title page need not exist.
            TivVotingTitlePage.Here?.Hide(0);
            Hide(0.3f);
            TivVotingSuccessfulPage.Instance.Show(chosen, isBeforeLogin);
        });
    }
}

public sealed class TivVotingVoteListItem : Behaviour
{
    public CustomRawImage image = null!;
    public Image border1 = null!, border2 = null!;
    public Text nameText = null!;
    public mTivVotingDataCharacter data { get; private set; } = null!;

    public void Show(mTivVotingDataCharacter data)
    {
        // Kept because the confirmation and the saving read the candidate from the selected row.
        this.data = data;
        owner.SetActive(true);
        image.SetImageUrl(data.image);
        nameText.text = data.displayName.GetValue() ?? "";
        (border1.line, border2.line) = ((data.color1 ?? "").HexToColor(100), (data.color2 ?? "").HexToColor(100));
        // Rows can be shown again for another candidate, so an old mark is cleared.
        SetSelected(false);
    }

    public void SetSelected(bool selected)
    {
        border1.owner.SetActive(selected);
        border2.owner.SetActive(selected);
    }

    public void OnPress() => TivVotingVotePage.Instance.OnPressItem(this);
}

public sealed class TivVotingSuccessfulPage : BaseUI<TivVotingSuccessfulPage>
{
    public Text titleText = null!, characterNameText = null!, nextButtonText = null!;
    public CustomRawImage characterImage = null!;
    bool isBeforeLogin;

    public void Show(mTivVotingDataCharacter votedCharacter, bool isBeforeLogin)
    {
        this.isBeforeLogin = isBeforeLogin;
        Show(0.3f);
        var page = TivVoting.data!.successfulPage;
        (titleText.text, nextButtonText.text) = (page.titleText.GetValue() ?? "", page.nextButtonText.GetValue() ?? "");
        characterNameText.text = votedCharacter.displayName.GetValue() ?? "";
        characterImage.SetImageUrl(votedCharacter.image);
    }

    public void OnPressNext()
    {
        Hide(0.3f);
        TivVotingRewardPage.Instance.Show(isBeforeLogin);
    }
}

public sealed class TivVotingRewardPage : BaseUI<TivVotingRewardPage>
{
    public CustomRawImage bannerImage = null!;
    public Text titleText = null!, tivTitleText = null!, qimTitleText = null!, redeemButtonText = null!;
    public List<TivVotingRewardListItem> tivRewardListItem = [], qimRewardListItem = [];
    public SceneObject tivGroup = null!, qimGroup = null!, groupPadding = null!;
    bool isBeforeLogin;

    public void Show(bool isBeforeLogin)
    {
        this.isBeforeLogin = isBeforeLogin;
        Show(0.3f);
        var (vote, page) = (TivVoting.data!, TivVoting.data!.rewardPage);
        bannerImage.SetImageUrl(page.bannerImage);
        titleText.text = page.titleText.GetValue() ?? "";
        tivTitleText.text = page.tivRewardTitle.GetValue() ?? "";
        qimTitleText.text = page.qimRewardTitle.GetValue() ?? "";
        WidgetList.Show(tivRewardListItem, vote.tivRewards, (row, reward) => row.Show(reward));
        WidgetList.Show(qimRewardListItem, vote.qimRewards, (row, reward) => row.Show(reward));
        tivGroup.SetActive(vote.tivRewards.Count > 0);
        // The padding goes with the first group, so it leaves no gap when that group has no
        // rewards.
        groupPadding.SetActive(vote.tivRewards.Count > 0);
        qimGroup.SetActive(vote.qimRewards.Count > 0);
        redeemButtonText.text = vote.redeemPage.redeemTextButton.GetValue() ?? "";
    }

    public void OnPressRedeem()
    {
        // Null and empty codes are dropped: null, "" and "A" leave just "A". If none remain, GoOn
        // runs with no results and no request is sent.
        List<string> codes = [.. TivVoting.data!.rewardCodes.OfType<string>().Where(code => code != "")];
        if (codes.Count == 0) GoOn([]);
        else Cover.Over<List<mScanResult>>(next => ViewModel.Instance.RedeemMany(codes, next), GoOn);
    }

    void GoOn(List<mScanResult> results)
    {
        Hide(0.3f);
        // The rewards of all codes are joined into one list. The last step takes only a player who
        // voted before login home; for others it does nothing.
        Common.HandleGetRewards([.. results.SelectMany(result => result.rewards)], null, () => { if (isBeforeLogin) TivVoting.GoHome(); },
            false);
    }

    public override void OnPressBack() => TivVoting.GoHome();
}

public sealed class TivVotingRewardListItem : Behaviour
{
    public TargetItemSlot itemSlot = null!;
    public Text nameText = null!;
    mReward data = null!;

    public void Show(mReward data)
    {
        this.data = data;
        owner.SetActive(true);
        itemSlot.Show(data);
        nameText.text = (data.IsCoupon ? data.couponData?.displayName : data.itemData?.displayName)?.GetValue() ?? "";
    }

    public void OnPress()
    {
        // A coupon without its data falls through to the item check, and a reward with neither
        // opens nothing.
        if (data.IsCoupon && data.couponData is { } coupon) RewardDetailUI.Instance.Show(coupon);
        else if (data.itemData is { } item) CardDetailUI.Instance.Show(item);
    }
}

/// <summary>A page for what the partner may want to say about the presents; the reward page gives them out.</summary>
public sealed class TivVotingRedeemPage : BaseUI<TivVotingRedeemPage>;
