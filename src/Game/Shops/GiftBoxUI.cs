/*
 * Lists the gifts that wait for the player and claims one or all of them. Show asks the view model
 * for them under a cover and passes the answer to UpdateLayout, which keeps the list that InitItem
 * reads for its rows. A row's button and the button for all both end in the static Claim, and the
 * gifts left over come back through UpdateLayout.
 */
namespace Streetlore;

/// <summary>What waits for the player to be taken.</summary>
public sealed class GiftBoxUI : BaseUI<GiftBoxUI>
{
    const float RowHeight = 86;

    public SceneObject noItemObject = null!, claimAllButton = null!;
    public QimListView listView = null!;
    List<mGift>? list;

    public override void Show(float sec)
    {
        base.Show(sec);
        // Both stay hidden until the answer is in, since the number of gifts decides which of the
        // two is shown.
        noItemObject.SetActive(false);
        claimAllButton.SetActive(false);
        Cover.Over<List<mGift>>(this, next => ViewModel.Instance.GetGifts(next, returnIfNotNull: true), UpdateLayout);
        Common.CheckAndShowTips(TipsType.gift_box);
        AnalyticsService.GiftBox();
    }

    public void UpdateLayout(List<mGift> gifts)
    {
        list = gifts;
        listView.Show(gifts.Count, nameof(GiftBoxListItem), UIController.ScreenSize.X, RowHeight, InitItem, scrollToFront: false);
        noItemObject.SetActive(gifts.Count == 0);
        claimAllButton.SetActive(gifts.Count > 0);
        Common.UpdateAllRedDots();
    }

    /// <summary>
    /// An index past the end of the current list leaves its row unfilled and reads nothing out of
    /// range.
    /// </summary>
    public void InitItem(int index, SceneObject item) { if (index < list!.Count) item.Get<GiftBoxListItem>()!.Show(list[index]); }
    public void OnPressClaimAll() { if (list is { Count: > 0 }) Claim(list); }

    public static void Claim(List<mGift> gifts)
    {
        // Packs the two values of the answer into one tuple, because the cover passes on a single
        // value.
        void Claim(Action<(List<mGift> Left, List<mReward> Rewards)> next)
            => ViewModel.Instance.ClaimGifts(gifts, (left, rewards) => next((left, rewards)));
        Cover.Over<(List<mGift> Left, List<mReward> Rewards)>(Claim, claimed =>
        {
            // The claim may outlast the screen, so the layout is touched only if there is one,
            // while rewards are handed over either way.
            if (HasInstance) Instance.UpdateLayout(claimed.Left);
            if (claimed.Rewards.Count > 0) Common.HandleGetRewards(claimed.Rewards);
        });
    }
}

public sealed class GiftBoxListItem : ListItem
{
    public TargetItemSlot itemSlot = null!;
    public Text nameText = null!, timeText = null!;
    public SceneObject untilText = null!;
    mGift data = null!;

    public void Show(mGift data)
    {
        this.data = data;
        Show();
        itemSlot.owner.SetActive(data.reward is not null);
        if (data.reward is { } reward) itemSlot.Show(reward);
        nameText.text = data.description.GetValue() ?? "";
        untilText.SetActive(data.endDate.NotEmpty());
        if (data.endDate.NotEmpty()) timeText.text = Dates.Parse(data.endDate).ToDateString();
    }

    public void OnPressClaim() => GiftBoxUI.Claim([data]);
}
