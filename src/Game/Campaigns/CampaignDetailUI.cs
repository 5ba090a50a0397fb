/*
 * Shows one campaign as a scrolling list of mission cards and lets the player redeem them.
 * CampaignDetailUI.Show draws with the mission status already known and asks ViewModel for it
 * anew, after which UpdateLayout draws again. GetAllValidMissions picks the missions on offer and
 * leaves the status on each of them, where CampaignDetailItem reads it. A redemption goes from the
 * card through Cover and ViewModel.CompleteMission and ends in another UpdateLayout, while
 * CheckActive watches for missions that come or go and for the campaign's end.
 */
using System.Collections;
using SkiaSharp;

namespace Streetlore;

/// <summary>One campaign: what its missions want, what they give, and how many are left.</summary>
public sealed class CampaignDetailUI : BaseUIWithIntervalUpdate<CampaignDetailUI>
{
    public LoopListView mLoopListView = null!;
    public CanvasGroup listGroup = null!;
    public CustomRawImage bannerImage = null!;
    public Text titleText = null!, expiryDateText = null!;
    public SceneObject expiryDateGroup = null!;
    /// <summary>Shown when a mission is only for members of a partner.</summary>
    public SceneObject merchantGroup = null!;
    public Image merchantGroupBackground = null!, linkButton = null!, linkedButton = null!;
    public CustomRawImage merchantLogoImage = null!;
    public Text merchantDescriptionText = null!, linkButtonText = null!, linkedButtonText = null!;
    public List<CampaignDetailItem> merchantMissionItems = [];

    mCampaignMission data = null!;
    List<string?>? fanCategories;
    /// <summary>
    /// The missions of the last UpdateLayout. The rows are built from this list, and CheckActive
    /// measures the present offer against its length.
    /// </summary>
    List<mMission> allMissions = [];
    mMerchantSetting? merchantSetting;
    bool inited;

    static ViewModel Model => ViewModel.Instance;

    public void Show(mCampaignMission data, List<string?>? fanCategories)
    {
        (this.data, this.fanCategories) = (data, fanCategories);
        Show(0.3f);
        // Until the list is first built the group stays invisible; UpdateLayout fades it in once,
        // and later openings skip both steps.
        if (!inited) listGroup.alpha = 0;
        merchantLogoImage.needResize = false;
        bannerImage.SetImageUrl(data.image);
        titleText.text = data.displayName.GetValue() ?? "";
        UpdateExpiryDateText();
        UpdateLayout();
        Model.GetMissionStatus(data.name, () => { if (this.IsAlive()) UpdateLayout(); });
        AnalyticsService.MissionDetail(data.name);
    }

    public void UpdateExpiryDateText()
    {
        expiryDateGroup.SetActive(data.expiryDate is not null);
        if (data.expiryDate is { } end) expiryDateText.text = Common.GetExpiryDateString(end);
    }

    /// <summary>Those that are offered to this player now.</summary>
    public static List<mMission> GetAllValidMissions(mCampaignMission data, List<string?>? fanCategories)
        => data.missions.FindAll(mission =>
    {
        // A category shuts a mission out only when both sides name one: with fanCategories holding
        // a, a mission of category b is dropped, while one without a category stays. A null or
        // empty list lets all categories through.
        if (fanCategories is { Count: > 0 } && mission.fanCategory.NotEmpty() && !fanCategories.Contains(mission.fanCategory)) return false;
        // A mission whose status is not known yet fails this pattern too, so the list can hold
        // just header and footer until the status arrives.
        if (Model.GetMissionStatusById(mission._id) is not { valid: true, locked: false } status || !mission.IsActive) return false;
        // A side effect the cards depend on: their UpdateLayout takes the counts from here.
        mission.status = status;
        return true;
    });

    public void UpdateLayout()
    {
        allMissions = GetAllValidMissions(data, fanCategories);
        ShowMerchant(allMissions.FindAll(mission => mission.membershipReq.Count > 0));
        // Two rows more than missions, for header and footer. Three missions make five rows: 0 is
        // the header, 1 to 3 are missions 0 to 2, and 4 is the footer.
        if (inited) mLoopListView.SetListItemCount(allMissions.Count + 2);
        else
        {
            inited = true;
            mLoopListView.InitListView(allMissions.Count + 2, OnGetItemByIndex);
            listGroup.FadeTo(1, 0.2f);
        }
        RefreshContentFitters();
    }

    public SceneObject? OnGetItemByIndex(LoopListView listView, int index)
    {
        if (index < 0 || index > allMissions.Count + 1) return null;
        if (index == 0) return listView.NewListViewItem("Header");
        if (index == allMissions.Count + 1) return listView.NewListViewItem("Footer");
        var row = listView.NewListViewItem(nameof(CampaignDetailItem));
        row.Get<CampaignDetailItem>()!.Show(allMissions[index - 1]);
        return row;
    }

    /// <summary>The partner of the first mission for members, with all such missions once more.</summary>
    void ShowMerchant(List<mMission> missions)
    {
        // Index 0 relies on UpdateLayout passing missions whose membershipReq has entries. Without
        // such missions the name is null and the group is hidden.
        var name = missions.FirstOrDefault()?.membershipReq[0];
        merchantSetting = name is null ? null : Model.gameConfigs?.GetMerchantSettingByName(name);
        merchantGroup.SetActive(merchantSetting is not null);
        if (merchantSetting is not { } merchant) return;
        merchantGroupBackground.color = merchant.color;
        merchantLogoImage.SetAddressImage(merchant.logoAddress);
        merchantDescriptionText.text = merchant.missionDescription.GetValue() ?? "";
        (linkButton.line, linkedButton.color) = (merchant.textColor, merchant.textColor);
        linkButtonText.color = merchantDescriptionText.color = merchant.textColor;
        linkedButtonText.color = merchant.color;
        WidgetList.Show(merchantMissionItems, missions, (item, mission) => item.Show(mission));
        var (isLinked, words) = (Model.isLinkedMerchant(name!), Model.gameConfigs?.GetLinkMerchantButton(name));
        linkButtonText.text = words?.missionLinkButtonText?.GetValue() is { Length: > 0 } own ? own : "link_merchant_button_text".Tr();
        linkedButtonText.text = words?.missionLinkedButtonText?.GetValue() is { Length: > 0 } done
            ? done
            : "linked_merchant_button_text".Tr();
        linkButton.owner.SetActive(!isLinked);
        linkedButton.owner.SetActive(isLinked);
    }

    public void OnPressLink() { if (merchantSetting is { name: { } name } && !Model.isLinkedMerchant(name)) Link(name); }

    public static void Link(string? merchant)
    {
        // Without a button set up for this merchant nothing opens. The cards call this too, when a
        // redemption needs a link first.
        if (Model.gameConfigs?.GetLinkMerchantButton(merchant) is { } button) LinkAccountUI.Instance.Show(button);
    }

    public override void IntervalUpdate() => CheckActive();

    /// <summary>Missions come and go; and one day the campaign is over.</summary>
    public void CheckActive()
    {
        if (data.IsActive)
        {
            // Comparing the counts spares a redraw at every interval. The call also renews the
            // status kept on the missions.
            if (GetAllValidMissions(data, fanCategories).Count != allMissions.Count) UpdateLayout();
            return;
        }
        UIController.Instance.ShowPopup(null, "campaign_expired".Tr());
        Hide(0.3f);
    }
}

/// <summary>A mission: bring these things, and that is yours.</summary>
public sealed class CampaignDetailItem : Behaviour
{
    static readonly SKColor Grey = new(0x58, 0x58, 0x58), Blue = new(0x54, 0xC3, 0xE7);

    /// <summary>What the card wears: not yet, and ready.</summary>
    public string backgroundSprites = "";
    public Image backgroundImage = null!;
    public TargetItemSlot targetItemSlot = null!;
    public Text nameText = null!, redemptionTitleText = null!, currentValueText = null!, maxValueText = null!;
    public Text completedCurrentValueText = null!, completedMaxValueText = null!;
    public Text personalLimitText = null!, soldLimitText = null!, physicalRewardTagText = null!;
    public Text endDateText = null!, completedEndDateText = null!;
    public SceneObject redeemButton = null!, dimOverlay = null!, infoButton = null!;
    public SceneObject physicalRewardTagPadding = null!, completedWorldCountGroup = null!, divider = null!;
    public SceneObject completedDivider = null!;
    /// <summary>Their corners make room for the tag.</summary>
    public Image backgroundFreeModifier = null!, dimOverlayFreeModifier = null!, borderFreeModifier = null!, physicalRewardTagBg = null!;
    public List<CampaignMissionItem> items = [];
    public ScrollView requirementScrollRect = null!;
    mMission data = null!;

    static ViewModel Model => ViewModel.Instance;

    public void Show(mMission data)
    {
        this.data = data;
        owner.SetActive(true);
        UpdateLayout(data);
        requirementScrollRect.progress = 0;
        // A card can be shown again for another mission; GetOrAdd keeps it to one timer, and
        // UpdateEndDate reads the data field, so the end date follows the new mission.
        owner.GetOrAdd<UpdateEveryMs>().Setup(300, UpdateEndDate);
    }

    public void UpdateLayout(mMission data)
    {
        var status = data.status ?? new();
        var isSoldOut = data.IsSoldOut(status);
        var isAvailable = !data.IsOver(status);
        // TrueForAll is true for an empty list, so a mission that asks for nothing is ready as
        // long as it is available.
        var hasAll = data.requirements.TrueForAll(item => Model.GetPlayerItemCount(item.data?._id) >= item.count);
        var isReady = hasAll && isAvailable;

        if (data.rewards.FirstOrDefault() is { } reward) targetItemSlot.Show(reward);
        (nameText.text, nameText.color) = (data.displayName.GetValue() ?? "", Grey);
        WidgetList.Show(items, data.requirements, (widget, item) => widget.Show(item, Model.GetPlayerItemCount(item.data?._id), hasAll));
        // Two names parted by a space, the first for not ready and the second for ready; with
        // fewer than two, index 1 would throw.
        backgroundImage.owner.Wear(backgroundSprites.Split(' ')[isReady ? 1 : 0]);
        borderFreeModifier.owner.SetActive(isReady);

        // A negative personalLimit means no limit per player and no tag for it. Sold out takes
        // precedence: such a mission shows the sold-out tag even if it has a personal limit.
        var hasTag = isSoldOut || data.personalLimit >= 0;
        soldLimitText.owner.parent!.SetActive(isSoldOut);
        personalLimitText.owner.parent!.SetActive(!isSoldOut && hasTag);
        // What is left, not the limit itself: a limit of 3 with 1 used shows 2.
        personalLimitText.text = "redeem_limit_text".Tr().Replace("{count}", $"{data.personalLimit - status.personalCount}");
        // The first corner goes square where there is a tag, in step on all three layers so that
        // their edges agree.
        backgroundFreeModifier.radius = dimOverlayFreeModifier.radius = borderFreeModifier.radius = new(12, hasTag ? 0 : 12, 12, 12);

        // The card carries two sets of parts, one for not ready and one for ready, and exactly one
        // set is visible. The texts below are written to both, so switching needs no further step.
        foreach (var part in (SceneObject[])[redemptionTitleText.owner, currentValueText.owner, maxValueText.owner, divider,
            endDateText.owner])
            part.SetActive(!isReady);
        foreach (var part in (SceneObject[])[redeemButton, completedWorldCountGroup, completedDivider, completedEndDateText.owner])
            part.SetActive(isReady);
        var isEndless = data.worldLimit == -1;
        // With a worldLimit of 100 and 40 taken this reads 60 and the next text /100; a limit of
        // -1 shows the infinity symbol and leaves the second text empty.
        currentValueText.text = completedCurrentValueText.text = isEndless
            ? "infinity_symbol".Tr()
            : $"{data.worldLimit - status.worldCount}";
        maxValueText.text = completedMaxValueText.text = isEndless ? "" : $"/{data.worldLimit}";
        currentValueText.color = maxValueText.color = isAvailable ? Blue : Grey;
        // More than looks: OnPressRedeem takes an active overlay as the sign that the mission
        // cannot be redeemed.
        dimOverlay.SetActive(!isAvailable);

        var isReal = data.rewards.FirstOrDefault()?.IsCoupon == true;
        physicalRewardTagBg.owner.SetActive(isReal);
        physicalRewardTagPadding.SetActive(isReal);
        physicalRewardTagBg.line = physicalRewardTagText.color = Blue;
        infoButton.SetActive(data.description?.GetValue().NotEmpty() == true);
        UpdateEndDate();
        if (owner.isActive) StartRoutine(RefreshContentFitter());
    }

    void UpdateEndDate() => endDateText.text = completedEndDateText.text = Common.GetExpiryDateString(data.expiryDate);

    IEnumerator RefreshContentFitter()
    {
        yield return Wait.EndOfFrame;
        rect.RefreshContentFitter(waitEndOfFrame: true);
    }

    public void OnPress() => targetItemSlot.ShowDetail();
    public void OnPressInfo() => UIController.Instance.ShowTextPopup("mission_detail".Tr(), data.description.GetValue(), "close".Tr());

    public void OnPressRedeem()
    {
        if (dimOverlay.active) return;
        // The first membership alone is checked. A player who is not linked is led to linking
        // instead, and has to press again afterwards to redeem.
        if (data.membershipReq.FirstOrDefault() is { } merchant && !Model.isLinkedMerchant(merchant))
        {
            CampaignDetailUI.Link(merchant);
            return;
        }
        var question = "redeem_confirm".Tr().Replace("{name}", data.rewards.FirstOrDefault()?.GetDisplayName());
        UIController.Instance.ShowPopup2(null, question, new("redeem".Tr(), Redeem), true);
    }

    void Redeem()
    {
        Cover.Over<mCompleteMissionResult>(next => Model.CompleteMission(data._id ?? "", next), result =>
        {
            AnalyticsService.CompleteMission(data.name);
            Common.HandleGetRewards(result.rewards, result.unlocked, null, false);
            // The panel may have been closed in the meantime, so Here can be null. If it is open,
            // its cards are drawn again from the model.
            CampaignDetailUI.Here?.UpdateLayout();
        });
    }
}

/// <summary>Something to bring, and how much of it the player has.</summary>
public sealed class CampaignMissionItem : CustomListItem
{
    static readonly SKColor Enough = new(0x54, 0xBF, 0x00), Missing = new(0x58, 0x58, 0x58, 127);

    public SceneObject? completedBackgroundImage, itemMask, voiceIconObject;
    public SceneObject tickImage = null!;
    public Text countText = null!;
    public CustomRawImage itemImage = null!;
    mItem data = null!;

    public void Show(mItem data, int currentValue, bool completedAll)
    {
        this.data = data;
        owner.SetActive(true);
        var isEnough = currentValue >= data.count;
        completedBackgroundImage?.SetActive(isEnough);
        tickImage.SetActive(isEnough);
        itemImage.SetItemImage(data.data, itemMask);
        countText.text = $"{currentValue}/{data.count}";
        // Missing is half transparent, at 127 of 255, so having 2 of 5 shows a faint 2/5.
        countText.color = completedAll || isEnough ? Enough : Missing;
        voiceIconObject?.SetActive(data.data?.HaveVoice == true);
    }

    /// <summary>
    /// An item without known data has no card to show, so the press does nothing.
    /// </summary>
    public void ShowDetail() { if (data.data is { } item) CardUI.Instance.Show(item); }
    public override void OnLongPress(GenericTouch touch) => ShowDetail();
    public override void OnClick(GenericTouch touch) => ShowDetail();

    /// <summary>A finger that wanders off moves the strip.</summary>
    public override void OnTouching(GenericTouch touch)
    {
        // The end of a touch takes the handing-on back, so the next touch starts on the item
        // again. A drag during a long press does not switch it on.
        if (touch.isTouchEnded) passTouchToParent = false;
        else if (!touch.isLongPress && touch.isDragged) passTouchToParent = true;
    }
}

/// <summary>A mission of the day, by its title alone.</summary>
public sealed class DailyMissionItem : CustomUIObject
{
    public CustomRawImage targetImage = null!, rewardImage = null!;
    public Text titleText = null!;

    public void Show(mMission data)
    {
        owner.SetActive(true);
        // A title without a value becomes an empty text, so a widget that is shown again does not
        // keep the old one.
        titleText.text = data.displayName.GetValue() ?? "";
    }

    public void OnPress() { }
}
