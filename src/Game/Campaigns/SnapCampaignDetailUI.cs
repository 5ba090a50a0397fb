/*
 * Shows one photo campaign with its missions as rows, and leads from a row to the upload form.
 * Show fills the head of the page, starts the watch on the campaign's end and fetches the
 * missions; their arrival goes through UpdateLayout, which sets up the list and has Settle fade it
 * in. The buttons of a row open the form, after a reset through ViewModel where an earlier picture
 * was approved or rejected. Both the reset and the form bring a new list of missions back through
 * UpdateLayout.
 */
using System.Collections;
using SkiaSharp;

namespace Streetlore;

/// <summary>A campaign for photographers: what to look for, and what has become of the pictures.</summary>
public sealed class SnapCampaignDetailUI : BaseUI<SnapCampaignDetailUI>
{
    static readonly SKColor Grey = new(0x58, 0x58, 0x58);

    public LoopListView mLoopListView = null!;
    public CanvasGroup listGroup = null!;
    public CustomRawImage bannerImage = null!;
    public Text titleText = null!, descriptionText = null!, remainText = null!, footerText = null!;
    public SceneObject remainTextGroup = null!;
    mSnapCampaign snapCampaign = null!;
    List<mSnapCampaignDetail> details = [];
    /// <summary>
    /// InitListView runs once; later lists only change the item count.
    /// </summary>
    bool inited;

    public void Show(mSnapCampaign snapCampaign)
    {
        this.snapCampaign = snapCampaign;
        StopRoutines();                                     // those of the campaign shown before
        Show(0.3f);
        // Hidden until Settle fades it in, so the rows of the campaign shown before aren't seen.
        listGroup.alpha = 0;
        bannerImage.SetImageUrl(snapCampaign.image);
        titleText.text = snapCampaign.displayName.GetValue() ?? "";
        descriptionText.text = snapCampaign.description.GetValue() ?? "";
        footerText.text = snapCampaign.terms.GetValue() ?? "";
        remainTextGroup.SetActive(snapCampaign.endDate is not null);
        if (snapCampaign.endDate is not null) remainText.text = snapCampaign.GetEndDateString();
        footerText.color = Grey.WithAlpha(0);
        StartRoutine(CheckActive());
        Cover.Over<List<mSnapCampaignDetail>>(this, next => ViewModel.Instance.GetSnapMissions(snapCampaign.id ?? "", next), details =>
        {
            // An answer for a campaign that is no longer the one shown is dropped.
            if (this.snapCampaign != snapCampaign) return;
            footerText.color = Grey;
            UpdateLayout(details);
        });
    }

    public override void Hide(float sec)
    {
        // The routines must end as well, or CheckActive would report the end of a campaign whose
        // page is closed.
        base.Hide(sec);
        StopRoutines();
    }

    /// <summary>
    /// Also called with the new missions after a reset or an upload. They are kept even if the page
    /// isn't open, but the list view is then left alone.
    /// </summary>
    public void UpdateLayout(List<mSnapCampaignDetail> details)
    {
        this.details = details;
        if (content is not { owner.active: true }) return;
        if (inited) mLoopListView.SetListItemCount(details.Count + 2);
        else mLoopListView.InitListView(details.Count + 2, OnGetItemByIndex);
        inited = true;
        StartRoutine(Settle());
    }

    /// <summary>The rows show once their texts have found their height.</summary>
    IEnumerator Settle()
    {
        yield return Wait.Seconds(0.1f);
        StartRoutine(RebuildContentSizeFitters(callback: false, skipFrame: true));
        yield return Wait.Seconds(0.1f);
        mLoopListView.RefreshAllShownItem();
        listGroup.FadeTo(1, 0.2f);
    }

    /// <summary>
    /// Row 0 is the header, 1 to Count are the missions, Count + 1 is the footer. With 3 missions
    /// there are 5 rows: index 3 shows details[2], index 4 the footer, and 5 gives null.
    /// </summary>
    public SceneObject? OnGetItemByIndex(LoopListView listView, int index)
    {
        if (index < 0 || index > details.Count + 1) return null;
        if (index == 0) return listView.NewListViewItem("Header");
        if (index == details.Count + 1) return listView.NewListViewItem("Footer");
        var row = listView.NewListViewItem(nameof(SnapCampaignDetailListItem));
        row.Get<SnapCampaignDetailListItem>()!.Show(details[index - 1]);
        return row;
    }

    /// <summary>One day the campaign is over.</summary>
    public IEnumerator CheckActive()
    {
        while (snapCampaign.IsActive) yield return Wait.Seconds(1);
        // Reached once IsActive is false, which is looked at every second. Hide then stops this
        // routine too.
        UIController.Instance.ShowPopup(null, "snap_campaign_expired".Tr());
        Hide(0.3f);
    }
}

/// <summary>One thing to photograph: not yet tried, in review, praised, sent back, or done for good.</summary>
public sealed class SnapCampaignDetailListItem : Behaviour
{
    static readonly SKColor Open = new(244, 185, 29), Closed = new(196, 196, 196);

    public TargetItemSlot targetItemSlot = null!;
    public Text titleText = null!, descriptionText = null!, normalButtonText = null!, remainText = null!, maxText = null!;
    public SceneObject normalButton = null!, pendingButton = null!, finishedButton = null!, rejectedButton = null!;
    public CustomRawImage pendingButtonImage = null!;
    mSnapCampaignDetail data = null!;

    /// <summary>At the limit it is done, whatever more the server has counted.</summary>
    bool IsFinished => data.isFinished || data.status == "approved" && !data.IsApproved;

    public void Show(mSnapCampaignDetail data)
    {
        this.data = data;
        targetItemSlot.Show(new mReward { rewardID = data.rewardID, rewardType = data.rewardType, count = data.rewardCount });
        (titleText.text, descriptionText.text) = (data.displayName.GetValue() ?? "", data.description.GetValue() ?? "");
        // -1 stands for no limit. Otherwise what is left doesn't go below 0: a limit of 3 with a
        // count of 5 shows 0/3.
        var hasLimit = data.personalLimit != -1;
        remainText.text = hasLimit ? $"{Math.Max(0, data.personalLimit - data.personalCount)}" : "infinity_symbol".Tr();
        maxText.text = hasLimit ? $"/{data.personalLimit}" : "";
        // && binds tighter than ||, so an approved mission can be joined again without a look at
        // IsFinished, a normal one only while it isn't finished.
        var canJoin = data.IsApproved || data.IsNormal && !IsFinished;
        remainText.color = maxText.color = canJoin ? Open : Closed;
        normalButton.SetActive(canJoin);
        normalButtonText.text = (data.IsApproved ? "join_again" : "join_now").Tr();
        pendingButton.SetActive(data.IsPending);
        if (data.IsPending) pendingButtonImage.SetImageUrl(data.imageURLs.FirstOrDefault());
        // True also for the status "approved" where IsApproved says no, so such a row shows as
        // done and not as open.
        finishedButton.SetActive(IsFinished);
        rejectedButton.SetActive(data.IsRejected);
        rect.RefreshContentFitter(waitEndOfFrame: true);
    }

    /// <summary>
    /// A note has to be read first; closing its popup goes on to Join.
    /// </summary>
    public void OnPressNormal()
    {
        if (data.note.IsEmpty()) Join();
        else UIController.Instance.ShowPopup(null, data.note, [new("close".Tr(), Join)], false);
    }

    /// <summary>
    /// An approved mission must be reset before a new picture; in states other than these two
    /// nothing happens.
    /// </summary>
    void Join()
    {
        if (data.IsNormal) TakePhoto();
        else if (data.IsApproved) ResetAndTakePhoto();
    }

    public void OnPressRejected()
    {
        var why = data.note.NotEmpty() ? data.note : "verify_fail".Tr();
        UIController.Instance.ShowPopup("verify_fail".Tr(), why, [new("close".Tr(), ResetAndTakePhoto)], false);
    }


    public void TakePhoto() => SnapCampaignUploadPreviewUI.Instance.Show(data);
    /// <summary>For pictures that were taken first: the form asks for its own.</summary>
    public void AfterTakePhotos(List<Picture> textures) => TakePhoto();

    public void ResetAndTakePhoto()
    {
        var mission = data;                                 // the row may show another one by then
        void Reset(Action<List<mSnapCampaignDetail>> next)
            => ViewModel.Instance.ResetSnapMission(mission.snapCampaignID ?? "", mission.id ?? "", next);
        // The answer refreshes the campaign page if there is one, then the form opens for the
        // mission remembered above.
        Cover.Over<List<mSnapCampaignDetail>>(Reset, details =>
        {
            SnapCampaignDetailUI.Here?.UpdateLayout(details);
            SnapCampaignUploadPreviewUI.Instance.Show(mission);
        });
    }
}
