/*
 * Shows the result of a won adventure and the missions that opened. BattleResultUI fills its
 * groups and hides those that would be empty; closing it hands over any coupons before going on to
 * the suggestions. Pressing a related mission or catalog first notes it in Common and then takes
 * the same way out, so the coupons are not passed over. UnlockMissionUI lists new missions, and
 * its way back depends on where it was opened from.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>What was won, and where it leads: missions that are closer now, books with a new page.</summary>
public sealed class BattleResultUI : BaseUI<BattleResultUI>
{
    public SceneObject rewardGroup = null!, firstTimeRewardGroup = null!, otherRewardGroup = null!;
    public SceneObject scoreGroup = null!, relatedMissionsGroup = null!, relatedCatalogsGroup = null!;
    public List<ItemSlot> firstTimeRewardItemSlots = [], otherRewardItemSlots = [];
    public List<RelatedMission> relatedMissions = [];
    public List<RelatedCatalog> relatedCatalogs = [];
    public Text scoreText = null!;
    public Sound? successAudioClip;

    public ScrollView rewardsScrollView = null!, missionsScrollView = null!, catalogsScrollView = null!;

    /// <summary>
    /// Kept from Show until the panel is closed, when they are handed out.
    /// </summary>
    List<mCoupon> coupons = [];

    public void Show(
        mEndGameResult result, List<mReward> firstClearRewards, List<mReward> stageRewards, List<mReward> recipeRewards,
        List<mCoupon> coupons, int score)
    {
        this.coupons = coupons;
        SoundManager.StopBgm(false);
        SoundManager.Play2DSound(successAudioClip);
        Show(0.3f);
        scoreGroup.SetActive(mAdventureData.CurrentAdventureData?.objectives?.showScore == true);
        scoreText.text = $"{score}";
        // The frame around both kinds of reward is needed as soon as either kind has one.
        rewardGroup.SetActive(firstClearRewards.Count + stageRewards.Count > 0);
        Row(firstTimeRewardGroup, firstTimeRewardItemSlots, firstClearRewards);
        Row(otherRewardGroup, otherRewardItemSlots, stageRewards);
        // Scrolling is judged by both kinds together: 3 first rewards and 3 others make 6 and can
        // be scrolled, 5 cannot.
        rewardsScrollView.enabled = firstClearRewards.Count + stageRewards.Count > 5;
        var missions = OpenMissions(result);
        missionsScrollView.enabled = missions.Count > 1;
        catalogsScrollView.enabled = result.relatedCatalogBooks.Count > 1;
        relatedMissionsGroup.SetActive(missions.Count > 0);
        WidgetList.Show(relatedMissions, missions, (row, mission) => row.Show(mission));
        relatedCatalogsGroup.SetActive(result.relatedCatalogBooks.Count > 0);
        WidgetList.Show(relatedCatalogs, result.relatedCatalogBooks, (row, book) => row.Show(book));
    }

    /// <summary>
    /// Without rewards the whole group goes, its heading included.
    /// </summary>
    static void Row(SceneObject group, List<ItemSlot> slots, List<mReward> rewards)
    {
        group.SetActive(rewards.Count > 0);
        WidgetList.Show(slots, rewards, (slot, reward) =>
        {
            slot.ShowEndGameReward(reward);
            slot.SetOnPressToShowDetails(true);
        });
    }

    /// <summary>Those of the related campaigns that can still be done.</summary>
    public static List<mMission> OpenMissions(mEndGameResult result)
    {
        // Collects the valid missions of the active campaigns that the result names. Without
        // related data no campaign matches and the list stays empty.
        var all = DataCollection.GetActiveCampaignMissions()
            .Where(campaign => result.related?.campaignNames.Contains(campaign.name) == true)
            .SelectMany(campaign => CampaignDetailUI.GetAllValidMissions(campaign, null)).ToList();
        var open = new List<mMission>();
        // The order is that of the statuses, not of the campaigns. A status whose name fits no
        // collected mission is left out, as is a mission that its status shows to be over.
        foreach (var status in result.missionStatus)
            if (all.Find(mission => mission.name == status.name) is { } mission && !mission.IsOver(status)) open.Add(mission);
        return open;
    }

    /// <summary>
    /// With coupons, the way onward is given along as a callback, so the suggestions come after the
    /// rewards; without any they come at once.
    /// </summary>
    public void OnPressClose()
    {
        if (coupons.Count == 0) BattleResultSuggestionUI.OnPressNext();
        else Common.HandleGetRewards(coupons.ConvertAll(AsReward), null, BattleResultSuggestionUI.OnPressNext, false);
    }

    /// <summary>
    /// The reward screen takes rewards, so each coupon is dressed as a reward of one.
    /// </summary>
    static mReward AsReward(mCoupon coupon) => new() { rewardType = "coupon", rewardID = coupon._id, rewardName = coupon.name, count = 1 };
}

/// <summary>A mission that the adventure has brought closer. Pressed, it opens when the player is back on the map.</summary>
public sealed class RelatedMission : Behaviour
{
    public CustomRawImage image = null!;
    public Text text = null!;
    public SceneObject canRedeemObject = null!;
    mCampaignMission? campaignMission;

    public void Show(mMission mission)
    {
        owner.SetActive(true);
        campaignMission = DataCollection.GetCampaignMissionByName(mission.campaignName);
        image.SetImageUrl(campaignMission?.image);
        text.text = mission.displayName.GetValue() ?? "";
        bool IsMet(mItem need) => ViewModel.Instance.GetPlayerItemCount(need.data?._id) >= need.count;
        // Each requirement is compared with what the player owns now; a mission that requires
        // nothing counts as ready.
        canRedeemObject.SetActive(mission.requirements.TrueForAll(IsMet));
    }

    public void OnPress()
    {
        // Noted before closing, because the close already leads on to the next screen. If no
        // campaign was found, this clears an earlier choice.
        Common.showCampaignMission = campaignMission;
        BattleResultUI.Instance.OnPressClose();
    }
}

public sealed class RelatedCatalog : Behaviour
{
    public CustomRawImage image = null!;
    mCatalogBook? catalogBook;

    public void Show(string? name)
    {
        owner.SetActive(true);
        catalogBook = DataCollection.GetCatalogBookByName(name);
        // A book that is not found leaves the entry standing without its picture.
        image.owner.SetActive(catalogBook is not null);
        if (catalogBook is not null) image.SetImageUrl(catalogBook.image);
    }

    public void OnPress()
    {
        // Like a related mission: the choice is stored first, then the result closes in the usual
        // way with its coupons.
        Common.showCatalogBook = catalogBook;
        BattleResultUI.Instance.OnPressClose();
    }
}

/// <summary>Missions that have just opened.</summary>
public sealed class UnlockMissionUI : BaseUI<UnlockMissionUI>
{
    public List<UnlockMissionListItem> items = [];
    bool isFromBattle;
    Action? hideCallback;

    /// <summary>
    /// The origin and the callback are only stored here; OnPressBack reads them when the player
    /// leaves.
    /// </summary>
    public void Show(List<mMission> unlockedMissions, bool isFromBattle, Action? hideCallback)
    {
        (this.isFromBattle, this.hideCallback) = (isFromBattle, hideCallback);
        Show(0.3f);
        WidgetList.Show(items, unlockedMissions, (item, mission) => item.Show(mission));
    }

    public override void OnPressBack()
    {
        // Straight from an adventure, with no map running, going back means finishing the
        // adventure's end; otherwise only this panel closes. The callback follows in both cases.
        if (isFromBattle && !EnterMapSceneController.HasInstance && VogECS_Core.HasInstance) VogECS_Core.OnEndGameCallBack();
        else Hide(0.3f);
        hideCallback?.Invoke();
    }
}

public sealed class UnlockMissionListItem : Behaviour
{
    public TargetItemSlot targetItemSlot = null!;
    public Text nameText = null!;
    public List<CampaignMissionItem> items = [];
    public ScrollView requirementScrollRect = null!;
    public SceneObject infoButton = null!;
    /// <summary>A coupon is good for something that one can touch.</summary>
    public Image physicalRewardTagBg = null!;
    public Text physicalRewardTagText = null!;
    mMission data = null!;

    public void Show(mMission data)
    {
        this.data = data;
        owner.SetActive(true);
        UpdateLayout(data);
        // The same entry is used again for other missions, so its list is set back to the
        // beginning.
        requirementScrollRect.progress = 0;
    }

    public void UpdateLayout(mMission data)
    {
        // Only the first reward has a place here; without one the slot keeps what it showed.
        if (data.rewards.FirstOrDefault() is { } reward) targetItemSlot.Show(reward);
        nameText.text = data.displayName.GetValue() ?? "";
        // Counted once, so that the verdict and the numbers in the rows rest on the same figures.
        var counts = data.requirements.ConvertAll(need => ViewModel.Instance.GetPlayerItemCount(need.data?._id));
        // Every requirement must be covered: owning 3 and 1 where 2 and 2 are wanted is not
        // enough. With no requirements the mission counts as met.
        var isMet = counts.Zip(data.requirements).All(pair => pair.First >= pair.Second.count);
        var isSoldOut = data.IsSoldOut(data.status);
        var isOpen = isMet && !data.IsOver(data.status);
        nameText.color = isOpen ? SKColors.White : new(88, 88, 88);
        // A limit of 0 is a limit too; only a negative one leaves the corner round, and then only
        // while the mission is not sold out.
        owner.Get<Image>()!.radius = new(12, isSoldOut || data.personalLimit >= 0 ? 0 : 12, 12, 12);     // where the limit's label hangs
        physicalRewardTagBg.owner.SetActive(data.rewards.FirstOrDefault()?.IsCoupon == true);
        physicalRewardTagBg.line = physicalRewardTagText.color = isOpen ? SKColors.White : new(84, 195, 231);
        // Walks through counts beside the requirements, which relies on the rows being filled once
        // each and in order.
        var i = 0;
        WidgetList.Show(items, data.requirements, (item, need) => item.Show(need, counts[i++], isMet));
        infoButton.SetActive(data.description?.GetValue().NotEmpty() == true);
    }

    public void OnPressInfo() => UIController.Instance.ShowTextPopup("mission_detail".Tr(), data.description?.GetValue(), "close".Tr());
}
