namespace Streetlore;

/// <summary>All campaigns that run now, in their order.</summary>
public sealed class CampaignUI : BaseUIWithIntervalUpdate<CampaignUI>
{
    public QimListView listView = null!;
    public SceneObject nothingHere = null!;
    List<mGenericMission> genericMission = [];

    static ViewModel Model => ViewModel.Instance;

    public override void Show(float sec)
    {
        SoundManager.PlayBgm(SoundManager.BgmType.Mission);
        base.Show(sec);
        Common.CheckAndShowTips(TipsType.mission);
        AnalyticsService.Mission();
        nothingHere.SetActive(false);
        if (!Model.missionStatusIsNull && !Model.snapCampaignsIsNull) UpdateLayout();
        else
        {
            LoadingUI.Instance.Show(0.3f);
            Model.GetMissionStatus(null, () => Model.GetSnapCampaigns(() =>
            {
                LoadingUI.Instance.Hide(0.3f);
                if (this.IsAlive()) UpdateLayout();
            }));
        }
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        if (SuperFansSceneController.IsRunning) SoundManager.PlayBgm(SoundManager.BgmType.SuperFans);
        else SoundManager.PlayMapBgm();
    }

    static List<mGenericMission> Running => DataCollection.GetGenericMissions();

    public void UpdateLayout()
    {
        genericMission = Running;
        listView.Show(genericMission.Count, nameof(SnapCampaignListItem), 375, 261, (index, item) => { if (index < genericMission.Count) item.Get<SnapCampaignListItem>()!.Show(genericMission[index]); }, false);
        nothingHere.SetActive(genericMission.Count == 0);
    }

    /// <summary>One may end or begin while the player looks.</summary>
    public override void IntervalUpdate() { if (!Running.Select(mission => mission.GetId()).SequenceEqual(genericMission.Select(mission => mission.GetId()))) UpdateLayout(); }
}

public sealed class SnapCampaignListItem : ListItem
{
    public CustomRawImage bannerImage = null!;
    public Text titleText = null!, descriptionText = null!, remainTimeText = null!;
    public SceneObject remainTimeGroup = null!;
    mGenericMission data = null!;

    public void Show(mGenericMission data)
    {
        this.data = data;
        Show();
        bannerImage.SetImageUrl(data.campaignMission?.image ?? data.snapMission?.image);
        titleText.text = (data.campaignMission?.displayName ?? data.snapMission?.displayName)?.GetValue() ?? "";
        descriptionText.Say(data.snapMission?.description.GetValue());
        remainTimeGroup.SetActive(data.GetEndDate() is not null);
        if (data.GetEndDate() is not null) owner.Take<UpdateEveryMs>().Setup(300, UpdateTimeText);
    }

    void UpdateTimeText() { if (data.GetEndDate() is not null) remainTimeText.text = data.GetEndDateString(); }

    public void OnPress()
    {
        if (data.campaignMission is { } campaign) CampaignDetailUI.Instance.Show(campaign, null);
        else if (data.snapMission is { } photos) SnapCampaignDetailUI.Instance.Show(photos);
    }
}

/// <summary>Some campaigns to choose from.</summary>
public sealed class MissionListPopupUI : BasePopupUI<MissionListPopupUI>
{
    public List<MissionListPopupListItem> items = [];

    public void Show(List<mCampaignMission> missions)
    {
        Show(0.3f);
        WidgetList.Show(items, missions, (item, mission) => item.Show(mission));
    }
}

public sealed class MissionListPopupListItem : ListItem
{
    public CustomRawImage image = null!;
    public Text? nameText;
    mCampaignMission data = null!;

    public void Show(mCampaignMission data)
    {
        this.data = data;
        Show();
        image.SetImageUrl(data.image);
        if (nameText is not null) nameText.text = data.displayName.GetValue() ?? "";
    }

    public void OnPress() => Common.HandleRedirect("campaignDetails", data.name);
}
