using SkiaSharp;

namespace Streetlore;

/// <summary>A campaign for photographers: what to look for, and what has become of the pictures.</summary>
public sealed class SnapCampaignDetailUI : BaseUIWithIntervalUpdate<SnapCampaignDetailUI>
{
    public CustomRawImage bannerImage = null!;
    public Text titleText = null!, descriptionText = null!, remainText = null!, footerText = null!;
    public SceneObject remainTextGroup = null!;
    public List<SnapCampaignDetailListItem> items = [];
    mSnapCampaign snapCampaign = null!;

    public void Show(mSnapCampaign snapCampaign)
    {
        this.snapCampaign = snapCampaign;
        Show(0.3f);
        bannerImage.SetImageUrl(snapCampaign.image);
        (titleText.text, descriptionText.text, footerText.text) = (snapCampaign.displayName.GetValue() ?? "", snapCampaign.description.GetValue() ?? "", snapCampaign.terms.GetValue() ?? "");
        remainTextGroup.SetActive(snapCampaign.endDate is not null);
        if (snapCampaign.endDate is not null) remainText.text = snapCampaign.GetEndDateString();
        WidgetList.HideAll(items);
        LoadingUI.Instance.Show(1);
        ViewModel.Instance.GetSnapMissions(snapCampaign.id ?? "", details =>
        {
            LoadingUI.Instance.Hide(1);
            if (this.IsAlive()) UpdateLayout(details);
        });
    }

    public void UpdateLayout(List<mSnapCampaignDetail> details)
    {
        WidgetList.Show(items, details, (item, mission) => item.Show(mission));
        RefreshContentFitters();
    }

    public override void IntervalUpdate()
    {
        if (snapCampaign.IsActive) return;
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
        var hasLimit = data.personalLimit != -1;
        remainText.text = hasLimit ? $"{Math.Max(0, data.personalLimit - data.personalCount)}" : "infinity_symbol".Tr();
        maxText.text = hasLimit ? $"/{data.personalLimit}" : "";
        var canJoin = data.IsApproved || data.IsNormal && !IsFinished;
        remainText.color = maxText.color = canJoin ? Open : Closed;
        normalButton.SetActive(canJoin);
        normalButtonText.text = (data.IsApproved ? "join_again" : "join_now").Tr();
        pendingButton.SetActive(data.IsPending);
        if (data.IsPending) pendingButtonImage.SetImageUrl(data.imageURLs.FirstOrDefault());
        finishedButton.SetActive(IsFinished);
        rejectedButton.SetActive(data.IsRejected);
    }

    public void OnPressNormal()
    {
        if (data.note.IsEmpty()) Join();
        else UIController.Instance.ShowPopup(null, data.note, [new("Generic__close".Tr(), Join)], false);
    }

    void Join()
    {
        if (data.IsApproved) ResetAndTakePhoto();
        else TakePhoto();
    }

    public void OnPressRejected() => UIController.Instance.ShowPopup("verify_fail".Tr(), data.note.NotEmpty() ? data.note : "verify_fail".Tr(), [new("Generic__close".Tr(), ResetAndTakePhoto)], false);

    void TakePhoto() => SnapCampaignUploadPreviewUI.Instance.Show(data);

    void ResetAndTakePhoto()
    {
        LoadingUI.Instance.Show(1);
        ViewModel.Instance.ResetSnapMission(data.snapCampaignID ?? "", data.id ?? "", details =>
        {
            LoadingUI.Instance.Hide(1);
            var mission = data;
            if (SnapCampaignDetailUI.HasInstance) SnapCampaignDetailUI.Instance.UpdateLayout(details);
            SnapCampaignUploadPreviewUI.Instance.Show(mission);
        });
    }
}
