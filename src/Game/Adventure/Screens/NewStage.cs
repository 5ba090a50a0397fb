/*
 * Presents a stage before it is played and opens the panels about it: details, guide, rewards,
 * recent players and rankings. NewStageUI.Show stores the stage and fills the screen, and the
 * button handlers work from that stored record, so Show has to come first. The panels get their
 * data passed in by those handlers and fill their rows from it. Starting goes through
 * OnPressStart, which asks first when the stage has a price, and ends in StartStage, which hands
 * the request to Common.
 */
namespace Streetlore;

/// <summary>Everything about a stage before one goes in: what it costs, how it is played, what it gives, and who was there.</summary>
public sealed class NewStageUI : BaseUI<NewStageUI>
{
    /// <summary>The styles of a start that is open, and of one that lacks its price.</summary>
    public string startButtonSprite = "start", disabledStartButtonSprite = "start-off";
    public Button detailsButton = null!, howToPlayButton = null!, dropsButton = null!, RedeemButton = null!;
    public Button citizensButton = null!, rankingButton = null!, startButton = null!;
    public SceneObject requirementGroup = null!, ownedGroup = null!, disabledStartButtonText = null!;
    public Text startButtonText = null!, stageNameText = null!, requiredItemAmountText = null!, requiredItemOwnedAmountText = null!;
    public CustomRawImage requiredImageImage = null!;
    public NpcDialog npcDialog = null!;

    /// <summary>
    /// Null until Show has run; HasPrice, Owned and the button handlers read it without a check.
    /// </summary>
    mScanResultStage data = null!;
    mMapChangePointData? pointData;
    string? pointID;
    Action? _back;

    /// <summary>
    /// Both parts are needed: a count of 3 without an item ID, or an ID with a count of 0, makes
    /// the stage free.
    /// </summary>
    bool HasPrice => data.requiredItemCount > 0 && data.requiredItemID.NotEmpty();
    /// <summary>
    /// Asked anew at each use, so the popup and the check in OnPressStart go by the present count
    /// and not by the one Show saw.
    /// </summary>
    int Owned => ViewModel.Instance.GetPlayerItemCount(data.requiredItemID);

    /// <param name="pointID">The house behind whose door the stage lies, for the way back.</param>
    /// <param name="back">What comes again when somebody only wanted to read.</param>
    public void Show(mScanResultStage data, mMapEventData? eventData, mMapChangePointData? pointData, string? pointID = null,
        Action? back = null)
    {
        (this.data, this.pointData, this.pointID, _back) = (data, pointData, pointID, back);
        Show(0.3f);
        stageNameText.text = data.displayName.GetValue() ?? "";
        requirementGroup.SetActive(HasPrice);
        ownedGroup.SetActive(HasPrice);
        if (HasPrice)
        {
            requiredImageImage.SetItemImage(DataCollection.GetItemById(data.requiredItemID));
            requiredItemAmountText.text = $"x{data.requiredItemCount}";
            requiredItemOwnedAmountText.text = "NewStageUI__own_key".Tr().ReplaceAll("{{count}}", $"{Owned}");
        }
        // A free stage is open at once. With a price of 3, owning 3 opens it and owning 2 does
        // not.
        var isOpen = !HasPrice || Owned >= data.requiredItemCount;
        // It can be pressed all the same, and tells why.
        startButton.owner.Wear(isOpen ? startButtonSprite : disabledStartButtonSprite);
        startButtonText.owner.SetActive(isOpen);
        disabledStartButtonText.SetActive(!isOpen);
        npcDialog.owner.SetActive(data.npc is not null);
        if (data.npc is { } npc) npcDialog.Show(npc.name ?? "gm", npc.dialogue.text?.GetValue() ?? "", true, null, false);
        // A missing guide gives null here, and null > 0 is false, so the button is off for a
        // missing list as well as for an empty one.
        howToPlayButton.interactable = data.stageGuide?.Count > 0;
        dropsButton.interactable = data.firstClearRewards.Count + data.bonusScoreRewards.Count + data.stageRewards.Count > 0;
        rankingButton.interactable = data.rankings is not null;
    }

    /// <summary>
    /// The base closes this screen first; only then does the caller's own screen come back, if a
    /// callback was given.
    /// </summary>
    public override void OnPressBack()
    {
        base.OnPressBack();
        _back?.Invoke();
    }

    public void OnPressDetails() => NewStageDetailUI.Instance.Show(data);
    public void OnPressHowToPlay() => NewStageHowToPlayUI.Instance.Show(data.stageGuide ?? []);
    public void OnPressDrops() => NewStageDropsUI.Instance.Show(data.firstClearRewards, data.bonusScoreRewards, data.stageRewards);
    public void OnPressRedeem() { }
    public void OnPressCitizens() => NewStageCitizensUI.Instance.Show(data);
    public void OnPressRanking() { if (data.rankings is { } rankings) NewStageRankingUI.Instance.Show(rankings); }

    /// <summary>
    /// A free stage starts without a question. Otherwise the player confirms the price, or is told
    /// that it is not met; that second popup leads only back, and StartStage is not reached from
    /// it.
    /// </summary>
    public void OnPressStart()
    {
        if (!HasPrice)
        {
            StartStage();
            return;
        }
        if (Owned >= data.requiredItemCount) Ask("NewStageUI__start_popup", "Generic__confirm", StartStage, canCancel: true);
        else Ask("NewStageUI__start_popup_not_enough_key", "Generic__back", () => NewPopupUI.Instance.Hide(0.3f), canCancel: false);
    }

    /// <summary>
    /// The question is the stem of two translation keys: "NewStageUI__start_popup" becomes
    /// "NewStageUI__start_popup_title" and "NewStageUI__start_popup_description". Both texts may
    /// use the same three placeholders, so a new question needs both keys.
    /// </summary>
    void Ask(string question, string answer, Action answered, bool canCancel)
    {
        string Say(string part) => (question + part).Tr()
            .ReplaceAll("{{count}}", $"{data.requiredItemCount}")
            .ReplaceAll("{{item}}", DataCollection.GetItemById(data.requiredItemID)?.displayName.GetValue())
            .ReplaceAll("{{owned}}", $"{Owned}");
        NewPopupUI.Instance.Show(Say("_title"), Say("_description"), answer.Tr(), answered, canCancel);
    }

    /// <summary>
    /// The request to the server side of ViewModel is passed as a function, so Common decides when
    /// it runs and supplies what follows it. The point and its ID travel along for the way back.
    /// </summary>
    public void StartStage()
        => Common.StartStage(this, next => ViewModel.Instance.StartQrStage(data._id ?? "", data.sceneID ?? "", next), pointData, pointID);
}

public sealed class NewStageDetailUI : BaseSlideUpUI<NewStageDetailUI>
{
    public CustomRawImage image = null!;
    public Text nameText = null!, descriptionText = null!, dateText = null!;
    public SceneObject dateGroup = null!;

    public void Show(mScanResultStage data)
    {
        Show(0.3f);
        image.owner.SetActive(data.images.Count > 0);
        if (data.images.Count > 0) image.SetImageUrl(data.images[0]);
        Write(nameText, data.displayName.GetValue());
        Write(descriptionText, data.description.GetValue());
        dateGroup.SetActive(data.IsTimeLimited);
        if (data.IsTimeLimited) dateText.text = data.GetTimeText();
    }

    /// <summary>
    /// Hides the whole field when there are no words, so an empty name or description leaves no
    /// blank text object active.
    /// </summary>
    static void Write(Text text, string? words)
    {
        text.owner.SetActive(words.NotEmpty());
        text.text = words ?? "";
    }
}

public sealed class NewStageHowToPlayUI : BaseSlideUpUI<NewStageHowToPlayUI>
{
    public List<NewStageHowToPlayListItem> items = [];

    public void Show(List<mStageGuide> guides)
    {
        Show(0.3f);
        // Shared by the calls of the lambda below and raised after each one, so rows are numbered
        // in the order they are filled: 0, 1, 2 for three guides.
        var index = 0;
        WidgetList.Show(items, guides, (item, guide) => item.Show(index++, guides.Count, guide));
    }
}

public sealed class NewStageHowToPlayListItem : Behaviour
{
    public Text numberText = null!, captionText = null!;
    public SceneObject numberGroup = null!, videoPlayButton = null!;
    public CustomRawImage image = null!;
    public VideoPlayer videoPlayer = null!;

    /// <summary>
    /// The index counts from zero and the label from one. A single guide gets no number. Both kinds
    /// of media are switched on or off each time, so a row that showed a video before can show a
    /// picture now.
    /// </summary>
    public void Show(int index, int total, mStageGuide guide)
    {
        numberText.text = $"{index + 1}";
        captionText.text = guide.caption.GetValue() ?? "";
        numberGroup.SetActive(total != 1);
        image.owner.SetActive(!guide.IsVideo);
        videoPlayer.owner.SetActive(guide.IsVideo);
        videoPlayButton.SetActive(guide.IsVideo);
        if (!guide.IsVideo) image.SetImageUrl(guide.media);
        else
        {
            (videoPlayer.url, videoPlayer.loop) = (guide.media!, true);
            videoPlayer.Prepare();
        }
    }

    public void OnPressVideo()
    {
        // Must be read before the player is toggled: while the video plays, the press brings the
        // play button back and then pauses; otherwise it hides the button and plays.
        videoPlayButton.SetActive(videoPlayer.isPlaying);
        if (videoPlayer.isPlaying) videoPlayer.Pause();
        else videoPlayer.Play();
    }
}

public sealed class NewStageDropsUI : BaseSlideUpUI<NewStageDropsUI>
{
    public List<NewStageDropsGroup> newStageDropsGroups = [];

    public void Show(List<mReward>? firstClear, List<mReward>? bonusScore, List<mReward>? stage)
    {
        Show(0.3f);
        // The names are parts of translation keys, "first_clear" giving
        // "NewStageDropsUI__first_clear_rewards_title", and their order here is the order of the
        // groups.
        var groups = ((string Name, List<mReward>? Rewards)[])[("first_clear", firstClear), ("bonus_score", bonusScore), ("stage", stage)];
        // The pattern drops null lists as well as empty ones, which is why the row may take
        // Rewards as not null.
        WidgetList.Show(newStageDropsGroups, [.. groups.Where(group => group.Rewards is { Count: > 0 })],
            (row, group) => row.Show($"NewStageDropsUI__{group.Name}_rewards_title".Tr(), group.Rewards!));
    }
}

public sealed class NewStageDropsGroup : Behaviour
{
    /// <summary>
    /// Rewards in one row: twelve of them fill two rows and leave two for a third.
    /// </summary>
    const int Across = 5;
    public Text titleText = null!;
    public List<NewItemSlotRow> itemSlotRows = [];

    public void Show(string title, List<mReward> rewards)
    {
        titleText.text = title;
        WidgetList.Show(itemSlotRows, rewards.Split(Across), (row, part) => row.Show(part));
    }
}

/// <summary>A few of those who were here lately, other ones each time.</summary>
public sealed class NewStageCitizensUI : BaseSlideUpUI<NewStageCitizensUI>
{
    const int Most = 10;
    public SceneObject recentPlayerGroup = null!, nothingHere = null!;
    public List<NewStageCitizensPlayerItem> recentPlayerItems = [];

    public void Show(mScanResultStage data)
    {
        Show(0.3f);
        recentPlayerGroup.SetActive(data.recentPlayers.Count > 0);
        nothingHere.SetActive(data.recentPlayers.Count == 0);
        // Shuffles the stage's own list in place, before Take, so that the ten are drawn from the
        // whole list. Of 25 players ten appear; of four, all four.
        data.recentPlayers.Shuffle();
        WidgetList.Show(recentPlayerItems, [.. data.recentPlayers.Take(Most)], (item, player) => item.Show(player));
        ViewModel.Instance.GetStageComments(data._id ?? "", () => { });
    }
}

public sealed class NewStageCitizensPlayerItem : Behaviour
{
    public CustomRawImage profileImage = null!;
    public Text nameText = null!;

    public void Show(mStageRecentPlayer player)
    {
        profileImage.SetImageUrl(player.profileImage);
        nameText.text = player.name ?? "";
    }
}

/// <summary>What somebody has written about the stage. No list shows them yet.</summary>
public sealed class NewStageCitizensMessageItem : CustomListViewItem
{
    public CustomRawImage profileImage = null!;
    public Text nameText = null!, messageText = null!;
    mItem? data;

    public override void UpdateLayout(object data) { if (data is mItem item) this.data = item; }
    public void OnPressReport() { }
}

/// <summary>Three on the podium, and everyone else below.</summary>
public sealed class NewStageRankingUI : BaseSlideUpUI<NewStageRankingUI>
{
    public List<NewStageRankingListItem> listItems = [];
    public NewStageRankingListItem listItem = null!;
    public ScrollView scrollRect = null!;
    public CustomListView customListView = null!;
    public SceneObject myRankingButton = null!, nothingHere = null!;

    public void Show(mStageRankings rankings)
    {
        Show(0.3f);
        // The number of podium rows comes from listItems, not from a constant. With fewer rankings
        // than rows the spare rows are hidden, and the check on active keeps the index inside the
        // list.
        foreach (var (i, row) in listItems.Index())
        {
            row.owner.SetActive(i < rankings.topRankings.Count);
            if (row.owner.active) row.Show(rankings.topRankings[i]);
        }
        // Continues where the podium ends: with three podium rows and eight rankings the list gets
        // the last five, with two rankings it gets none.
        customListView.Init(scrollRect, rankings.topRankings.Skip(listItems.Count).ToList(), listItem);
        myRankingButton.SetActive(rankings.playerRanking is not null);
        nothingHere.SetActive(rankings.topRankings.Count == 0);
    }

    public void OnPressMyRanking() { }
}

public sealed class NewStageRankingListItem : CustomListViewItem
{
    public Text numberText = null!, nameText = null!, scoreText = null!;
    public CustomRawImage profileImage = null!;
    public SceneObject isMeGroup = null!;

    /// <summary>
    /// The list view hands over plain objects; anything but a ranking leaves the row as it was.
    /// Podium rows skip this and are filled through Show directly.
    /// </summary>
    public override void UpdateLayout(object data) { if (data is mStageRanking ranking) Show(ranking); }

    public void Show(mStageRanking data)
    {
        owner.SetActive(true);
        (numberText.text, nameText.text, scoreText.text) = ($"{data.rank}", data.name ?? "", $"{data.score}");
        profileImage.SetImageUrl(data.profileImage);
        isMeGroup.SetActive(data.isMe);
    }
}
