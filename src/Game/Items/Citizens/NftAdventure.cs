/*
 * Leads through errands from the list to the rewards. NftAdventureListUI loads the tasks and fills
 * its NftAdventureListItem rows, and each row follows its own task from frame to frame. A press on
 * one not yet begun goes to the choice of citizens, or to the inventory if there are none.
 * Completing one refreshes the list and hands the result to NftAdventureResultUI, which tells its
 * events page by page and gives out the rewards at the end. NftTaskButton works apart from them
 * and polls ViewModel for the number of finished tasks.
 */
namespace Streetlore;

/// <summary>Errands that neighbours can be sent on.</summary>
public sealed class NftAdventureListUI : BaseUI<NftAdventureListUI>
{
    public NftAdventureListItem listItem = null!;
    public ScrollView scrollRect = null!;
    public CustomListView customListView = null!;

    public override void Show(float sec)
    {
        base.Show(sec);
        // The rows are filled by UpdateLayout, which is handed on to follow the loading, not by
        // this call itself.
        Cover.Over(this, ViewModel.Instance.GetNftTasks, UpdateLayout);
    }

    /// <summary>
    /// Tasks that have not been loaded count as an empty list.
    /// </summary>
    public void UpdateLayout() => customListView.Init(scrollRect, ViewModel.Instance.nftTasks ?? [], listItem);
    public void OnPressNftInventory() => NftInventoryUI.Instance.Show(0.3f);
}

/// <summary>One errand: to be had, under way, or over.</summary>
public sealed class NftAdventureListItem : CustomListViewItem
{
    const int MostHighlights = 5;

    public Text nameText = null!, timeText = null!, durationText = null!;
    public CustomRawImage bannerImage = null!, citizenImage = null!;
    public List<ItemSlot> itemSlots = [];
    public SceneObject infoButton = null!, startButton = null!, progressGroup = null!, inProgressGroup = null!, finishedGroup = null!;
    public Image progressBarImage = null!;

    public mNftTask? data { get; private set; }

    public override void UpdateLayout(object data)
    {
        // The list hands over plain objects; anything but an mNftTask fails at this cast.
        var task = this.data = (mNftTask)data;
        bannerImage.SetImageUrl(task.images.FirstOrDefault());
        infoButton.SetActive(task.instructions.GetValue().NotEmpty());
        nameText.text = task.displayName.GetValue() ?? "";
        // The duration is kept in minutes and the converter takes seconds: 90 becomes 5400.
        durationText.text = Common.ConvertSecondsToTimeText(task.durationMins * 60);
        WidgetList.Show(itemSlots, task.rewardHiglights.Take(MostHighlights).ToList(),
            (slot, item) => slot.ShowShopItem(item.data, -1, null));
        UpdateStatus();
    }

    /// <summary>
    /// Runs each frame, since a task can finish while the list is open. Before the first
    /// UpdateLayout there is no data to ask.
    /// </summary>
    protected override void Frame() { if (data is not null) UpdateStatus(); }

    public void UpdateStatus()
    {
        // Being done counts only for a task in progress, which leaves three cases: not out shows
        // the start button, out shows the time, and out and done shows the finished group.
        var (isOut, isBack) = (data!.IsInProgress, data.IsInProgress && data.IsDone);
        startButton.SetActive(!isOut);
        progressGroup.SetActive(isOut);
        citizenImage.owner.SetActive(false);                // a whole team has no room there
        inProgressGroup.SetActive(isOut && !isBack);
        finishedGroup.SetActive(isBack);
        // Time and bar need new values just while the errand is under way; otherwise they keep the
        // last ones.
        if (!isOut || isBack) return;
        timeText.text = TimeLeft(data.GetRemainSecond());
        progressBarImage.fill = data.GetProgress();
    }

    /// <summary>Hours only when there are any.</summary>
    public static string TimeLeft(float left)
    {
        // Rounds before splitting, so that seconds never show as 60: 3599.6 becomes 3600 and gives
        // "01:00:00". 3725 gives "01:02:05", and 65.4 gives "01:05" without hours.
        var s = (int)MathF.Round(left);
        return (s >= 3600 ? $"{s / 3600:00}:" : "") + $"{s % 3600 / 60:00}:{s % 60:00}";
    }

    public void OnPress()
    {
        // A task under way does not react to this press; a finished one is closed through
        // OnPressComplete.
        if (data!.IsInProgress) return;
        if (ViewModel.Instance.citizens is { Count: > 0 }) SelectNftUI.Instance.Show(data);
        else NftInventoryUI.Instance.Show(0.3f);
    }

    public void OnPressInfo()
        => UIController.Instance.ShowTextPopup("nft_adventure_mission_detail".Tr(), data!.instructions.GetValue(), "close".Tr());

    public void OnPressComplete()
    {
        Cover.Over<mNftTaskResult>(next => ViewModel.Instance.CompleteNftTask(data!.playerTask.id ?? "", next), result =>
        {
            // The list may be gone by the time the answer comes, hence the question mark.
            NftAdventureListUI.Here?.UpdateLayout();
            // ShowContent(0) reads the first event, so a result without events must not be opened.
            if (result.events.Count > 0) NftAdventureResultUI.Instance.Show(result);
        });
    }
}

/// <summary>What they tell when they are back, page by page.</summary>
public sealed class NftAdventureResultUI : BaseUI<NftAdventureResultUI>
{
    public CustomRawImage bgImage = null!;
    public Text titleText = null!, contentText = null!, contentRewardText = null!;
    public SceneObject contentGroup = null!, rewardsGroup = null!, nextButton = null!;
    public SceneObject showRewardsButton = null!, doneButton = null!, contentRewardGroup = null!;
    public List<ItemSlot> contentRewardItemSlots = [];
    /// <summary>For a page that tells what each of them has brought. The story goes on to the rewards without it.</summary>
    public List<NftAdventureResultRow> rewardRows = [];
    public ScrollView scrollRect = null!;
    mNftTaskResult data = null!;
    /// <summary>
    /// The page being shown, counted from 0; ShowContent sets it and OnPressNext counts on from it.
    /// </summary>
    int contentIndex;

    public void Show(mNftTaskResult data)
    {
        this.data = data;
        Show(0.3f);
        contentGroup.SetActive(true);
        // ShowContent switches the next and show-rewards buttons for each page. The rewards group
        // and the done button stay hidden.
        foreach (var part in (SceneObject[])[rewardsGroup, nextButton, showRewardsButton, doneButton]) part.SetActive(false);
        ShowContent(0);
    }

    public void ShowContent(int index)
    {
        contentIndex = index;
        // The index has to lie within data.events. With three events, 0 and 1 offer the next
        // button and 2 offers the rewards.
        var (happened, isLast) = (data.events[index], index == data.events.Count - 1);
        var place = happened.branch.displayName.GetValue() ?? "";
        // Each page begins at the same scroll position, not where the one before was left.
        scrollRect.progress = 0;
        bgImage.SetAddressImage(happened.branch.imageAddress);
        (titleText.text, contentText.text) = (place, happened.branch.text.GetValue() ?? "");
        showRewardsButton.SetActive(isLast);
        nextButton.SetActive(!isLast);
        contentRewardGroup.SetActive(happened.rewards.Count > 0);
        contentRewardText.text = "citizen_task_result_text".Tr().Replace("{{place}}", place);
        WidgetList.Show(contentRewardItemSlots, happened.rewards, (slot, reward) => slot.ShowBattleReward(reward.itemData));
    }

    /// <summary>
    /// Has no bound of its own and relies on the next button being hidden on the last page.
    /// </summary>
    public void OnPressNext() => ShowContent(contentIndex + 1);
    public void OnPressResult() => OnPressDone();

    public void OnPressDone()
    {
        Hide(0.3f);
        // Gathers the rewards of all pages, so that the same reward from several events is
        // combined before it is shown. With none, the view simply closes.
        var rewards = Common.CombineSameRewards(data.events.SelectMany(happened => happened.rewards));
        if (rewards.Count > 0) Common.HandleGetRewards(rewards, null, null, false);
    }
}

/// <summary>Who has brought what.</summary>
public sealed class NftAdventureResultRow : Behaviour
{
    public CustomRawImage citizenImage = null!;
    public Text text = null!;
    public ItemSlot itemSlot = null!;

    public void Show(mNftTaskResultEvent happened)
    {
        owner.SetActive(true);
        // The picture address is null when the citizens are not loaded or none has this id.
        citizenImage.SetImageUrl(ViewModel.Instance.citizens?.Find(own => own.citizen.id == happened.citizenID)?.citizen.imageURL);
        text.text = happened.branch.displayName.GetValue() ?? "";
        itemSlot.owner.SetActive(happened.rewards.Count > 0);
        // Shows the first reward alone, even if the event brought more; without any, the slot is
        // hidden above.
        if (happened.rewards.FirstOrDefault() is { } reward)
            itemSlot.ShowIconOnly(new mItem { itemName = reward.rewardName, itemID = reward.rewardID, count = reward.count }.data);
    }
}

/// <summary>Counts who is back, on the button that leads to them.</summary>
public sealed class NftTaskButton : Behaviour
{
    public SceneObject nftTaskBadge = null!;
    public Text nftTaskBadgeText = null!;
    float period;

    /// <summary>Who left yesterday may be back by now, and nothing has asked for them since the start.</summary>
    protected override void Enabled()
    {
        // Asks just when there is a player and no tasks were loaded yet. The callback is empty
        // because Frame picks up the count by itself.
        if (ViewModel.Here is { player: not null, nftTasks: null } model) model.GetNftTasks(() => { });
    }

    protected override void Frame()
    {
        // Counts about once a second rather than each frame. The period starts at 0, so the badge
        // is first set after more than a second.
        if (period > 1)
        {
            period = 0;
            // Without a ViewModel the count is 0, which hides the badge.
            var count = ViewModel.Here?.GetFinishedTaskCount() ?? 0;
            nftTaskBadge.SetActive(count > 0);
            nftTaskBadgeText.text = $"{count}";
        }
        period += Host.Current.delta;
    }
}
