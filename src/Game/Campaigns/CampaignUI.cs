/*
 * Shows the running campaigns as a scrolling list under a header and opens the page of the one
 * that is pressed. Show fetches what the view model lacks, mission status first and snap campaigns
 * second, and then UpdateLayout fills the list. The missions on show are kept in genericMission,
 * which the row callbacks read by index and which the interval check compares with the current
 * ones. Music is part of the state too: Show remembers what was playing and Hide brings it back.
 * The popup at the end offers a given set of campaign missions and redirects by name.
 */
namespace Streetlore;

/// <summary>All campaigns that run now, in their order.</summary>
public sealed class CampaignUI : BaseUIWithIntervalUpdate<CampaignUI>
{
    public QimListView listView = null!;
    public SceneObject nothingHere = null!;
    const string Header = "CampaignUIHeader";
    const float Width = 375, HeaderHeight = 64, Height = 261;
    List<mGenericMission> genericMission = [];
    SoundManager.BgmType? _musicBefore;

    static ViewModel Model => ViewModel.Instance;

    protected override void Created()
    {
        base.Created();
        listView.Setup(true, true);
    }

    public override void Show(float sec)
    {
        // Must be read before PlayBgm changes it, and only while the page is closed: a second Show
        // on an open page would otherwise remember the mission music itself.
        if (!isOpen) _musicBefore = SoundManager.Here?.currentBgmType;
        SoundManager.PlayBgm(SoundManager.BgmType.Mission);
        base.Show(sec);
        Common.CheckAndShowTips(TipsType.mission);
        AnalyticsService.Mission();
        // Stays hidden until ShowAll knows the count, so a page that is still loading does not
        // look empty.
        nothingHere.SetActive(false);
        // Data already at hand is shown at once; a campaign that has ended sends the page through
        // the server again.
        if (!Model.missionStatusIsNull && !Model.snapCampaignsIsNull && !HasEnded)
        {
            UpdateLayout();
            return;
        }
        Cover.Over(this, GetMissions, UpdateLayout);
    }

    static void GetMissions(Action next)
    {
        // The snap campaigns are asked for after the status has come, and each request is left out
        // when it is not needed. With the status present and the snap campaigns missing, only the
        // second one runs; with both at hand, next is called directly.
        if (Model.missionStatusIsNull) Model.GetMissionStatus(null, GetPhotoMissions);
        else GetPhotoMissions();

        void GetPhotoMissions()
        {
            if (Model.snapCampaignsIsNull || HasEnded) Model.GetSnapCampaigns(next);
            else next();
        }
    }

    /// <summary>What is over opens again, and only the server knows until when.</summary>
    static bool HasEnded => DataCollection.GetAllCampaignMissions().Exists(campaign => !campaign.IsActive)
        || Model.snapCampaigns?.Exists(campaign => !campaign.IsActive) == true;

    public override void Hide(float sec)
    {
        base.Hide(sec);
        if (SoundManager.Here?.currentBgmType != SoundManager.BgmType.Mission) return;          // one has gone on to another place
        // The map music wins when there is a SkyBallColorControl. Without one the remembered music
        // returns, and if none was remembered the mission music plays on.
        if (SkyBallColorControl.HasInstance) SoundManager.PlayMapBgm();
        else if (_musicBefore is { } music) SoundManager.PlayBgm(music);
    }

    static List<mGenericMission> Running => DataCollection.GetGenericMissions();

    public void UpdateLayout() => ShowAll(Running, scrollToFront: true);

    void ShowAll(List<mGenericMission> missions, bool scrollToFront)
    {
        // Set before the list is updated, because InitItem looks its mission up here.
        genericMission = missions;
        // One row more than there are missions, for the header: 3 missions make 4 rows, and none
        // leaves the header alone.
        listView.UpdateListView(genericMission.Count + 1, InitContainer, scrollToFront);
        nothingHere.SetActive(genericMission.Count == 0);
    }

    /// <summary>A word of welcome, then the campaigns.</summary>
    public void InitContainer(int index)
    {
        if (index == 0) listView.AddPlace(index, Header, QimListView.WholeLine, HeaderHeight, (_, item) => item.SetActive(true));
        else listView.AddPlace(index, nameof(SnapCampaignListItem), Width, Height, InitItem);
    }

    public void InitItem(int index, SceneObject item)
    {
        // Row 1 shows mission 0, since the header holds row 0 and has a callback of its own. An
        // index beyond the current list is ignored.
        if (index <= genericMission.Count) item.Get<SnapCampaignListItem>()!.Show(genericMission[index - 1]);
    }

    public override void IntervalUpdate() => CheckCampaignActive();

    /// <summary>One may end or begin while the player looks.</summary>
    public void CheckCampaignActive()
    {
        var now = Running;
        // Ids are compared in order, so a campaign that comes, goes or changes its place rebuilds
        // the list, while an unchanged sequence leaves the rows alone.
        if (now.Select(mission => mission.GetId()).SequenceEqual(genericMission.Select(mission => mission.GetId()))) return;
        // The player may be in the middle of the list, so it is not scrolled back as it is on
        // opening.
        ShowAll(now, scrollToFront: false);
        if (HasEnded) Model.GetSnapCampaigns(() => { });
    }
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
        // The campaign mission comes before the snap mission here, for the title and in OnPress,
        // so that picture and target belong together.
        bannerImage.SetImageUrl(data.campaignMission?.image ?? data.snapMission?.image);
        titleText.text = (data.campaignMission?.displayName ?? data.snapMission?.displayName)?.GetValue() ?? "";
        descriptionText.Say(data.snapMission?.description.GetValue());
        remainTimeGroup.SetActive(data.GetEndDate() is not null);
        // Rows can be shown again with another mission; GetOrAdd takes the updater that is already
        // there instead of adding a second one.
        if (data.GetEndDate() is not null) owner.GetOrAdd<UpdateEveryMs>().Setup(300, UpdateTimeText);
    }

    /// <summary>
    /// The end date is checked again because an updater from an earlier mission may still be
    /// ticking on a row whose present one has no end.
    /// </summary>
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
