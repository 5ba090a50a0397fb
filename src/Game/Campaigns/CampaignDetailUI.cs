namespace Streetlore;

/// <summary>One campaign: what its missions want, what they give, and how many are left.</summary>
public sealed class CampaignDetailUI : BaseUIWithIntervalUpdate<CampaignDetailUI>
{
    public CustomRawImage bannerImage = null!;
    public Text titleText = null!, expiryDateText = null!;
    public SceneObject expiryDateGroup = null!;
    public List<CampaignDetailItem> missionItems = [];
    /// <summary>Shown when a mission is only for members of a partner.</summary>
    public SceneObject merchantGroup = null!, linkButton = null!, linkedButton = null!;
    public Image merchantGroupBackground = null!;
    public CustomRawImage merchantLogoImage = null!;
    public Text merchantDescriptionText = null!, linkButtonText = null!, linkedButtonText = null!;

    mCampaignMission data = null!;
    List<string?>? fanCategories;
    List<mMission> allMissions = [];
    mMerchantSetting? merchantSetting;

    static ViewModel Model => ViewModel.Instance;

    public void Show(mCampaignMission data, List<string?>? fanCategories)
    {
        (this.data, this.fanCategories) = (data, fanCategories);
        Show(0.3f);
        bannerImage.SetImageUrl(data.image);
        titleText.text = data.displayName.GetValue() ?? "";
        expiryDateGroup.SetActive(data.expiryDate is not null);
        if (data.expiryDate is { } end) expiryDateText.text = Common.GetExpiryDateString(end);
        UpdateLayout();
        Model.GetMissionStatus(data.name, () => { if (this.IsAlive()) UpdateLayout(); });
        AnalyticsService.MissionDetail(data.name);
    }

    /// <summary>Those that are offered to this player now.</summary>
    public static List<mMission> GetAllValidMissions(mCampaignMission data, List<string?>? fanCategories) => data.missions.FindAll(mission =>
    {
        if (fanCategories is { Count: > 0 } && mission.fanCategory.NotEmpty() && !fanCategories.Contains(mission.fanCategory)) return false;
        if (Model.GetMissionStatusById(mission._id) is not { valid: true, locked: false } status || !mission.IsActive) return false;
        mission.status = status;
        return true;
    });

    public void UpdateLayout()
    {
        allMissions = GetAllValidMissions(data, fanCategories);
        WidgetList.Show(missionItems, allMissions, (item, mission) => item.Show(mission));
        ShowMerchant(allMissions.Find(mission => mission.membershipReq.Count > 0)?.membershipReq[0]);
        RefreshContentFitters();
    }

    void ShowMerchant(string? name)
    {
        merchantSetting = name is null ? null : Model.gameConfigs?.GetMerchantSettingByName(name);
        merchantGroup.SetActive(merchantSetting is not null);
        if (merchantSetting is not { } merchant) return;
        merchantGroupBackground.color = merchant.color;
        merchantLogoImage.SetAddressImage(merchant.logoAddress);
        merchantDescriptionText.text = merchant.missionDescription.GetValue() ?? "";
        merchantDescriptionText.color = merchant.textColor;
        var (isLinked, words) = (Model.isLinkedMerchant(name!), Model.gameConfigs?.GetLinkMerchantButton(name));
        linkButton.SetActive(!isLinked);
        linkedButton.SetActive(isLinked);
        linkButtonText.text = words?.missionLinkButtonText?.GetValue() ?? "link_merchant_button_text".Tr();
        linkedButtonText.text = words?.missionLinkedButtonText?.GetValue() ?? "linked_merchant_button_text".Tr();
    }

    public void OnPressLink() { if (merchantSetting is { name: { } name } && !Model.isLinkedMerchant(name)) Link(name); }
    public static void Link(string? merchant) { if (Model.gameConfigs?.GetLinkMerchantButton(merchant) is { } button) LinkAccountUI.Instance.Show(button); }

    /// <summary>Missions come and go; and one day the campaign is over.</summary>
    public override void IntervalUpdate()
    {
        if (data.IsActive)
        {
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
    const int LongestDays = 365;

    public TargetItemSlot targetItemSlot = null!;
    public Text nameText = null!, currentValueText = null!, maxValueText = null!, personalLimitText = null!, endDateText = null!;
    public SceneObject redeemButton = null!, dimOverlay = null!, soldLimit = null!, infoButton = null!, stockGroup = null!;
    public List<CampaignMissionItem> items = [];
    mMission data = null!;

    static ViewModel Model => ViewModel.Instance;

    public void Show(mMission data)
    {
        this.data = data;
        owner.SetActive(true);
        var status = data.status ?? new();
        var isSoldOut = data.worldLimit != -1 && status.worldCount >= data.worldLimit;
        var isAvailable = !isSoldOut && (data.personalLimit == -1 || status.personalCount < data.personalLimit);
        var hasAll = data.requirements.TrueForAll(item => Model.GetPlayerItemCount(item.data?._id) >= item.count);
        if (data.rewards.FirstOrDefault() is { } reward) targetItemSlot.Show(reward);
        nameText.text = data.displayName.GetValue() ?? "";
        WidgetList.Show(items, data.requirements, (widget, item) => widget.Show(item, Model.GetPlayerItemCount(item.data?._id), hasAll));

        soldLimit.SetActive(isSoldOut);
        personalLimitText.owner.parent!.SetActive(!isSoldOut && data.personalLimit >= 0);
        personalLimitText.text = "redeem_limit_text".Tr().Replace("{count}", $"{data.personalLimit - status.personalCount}");
        stockGroup.SetActive(data.worldLimit != -1);
        (currentValueText.text, maxValueText.text) = ($"{data.worldLimit - status.worldCount}", $"/{data.worldLimit}");
        redeemButton.SetActive(hasAll && isAvailable);
        dimOverlay.SetActive(!isAvailable);
        infoButton.SetActive(data.description?.GetValue().NotEmpty() == true);
        var left = Common.GetExpiryDateTime(data.expiryDate).TotalDays;
        endDateText.owner.SetActive(left < LongestDays);
        if (left < LongestDays) endDateText.text = Common.GetExpiryDateString(data.expiryDate);
    }

    public void OnPressInfo() => UIController.Instance.ShowTextPopup("mission_detail".Tr(), data.description.GetValue(), "Generic__close".Tr());

    public void OnPressRedeem()
    {
        if (dimOverlay.active) return;
        if (data.membershipReq.FirstOrDefault() is { } merchant && !Model.isLinkedMerchant(merchant))
        {
            CampaignDetailUI.Link(merchant);
            return;
        }
        UIController.Instance.ShowPopup2(null, "redeem_confirm".Tr().Replace("{name}", data.rewards.FirstOrDefault()?.GetDisplayName()), new("redeem".Tr(), Redeem), true);
    }

    void Redeem()
    {
        LoadingUI.Instance.Show(1);
        Model.CompleteMission(data._id ?? "", result =>
        {
            AnalyticsService.CompleteMission(data.name);
            LoadingUI.Instance.Hide(1);
            Common.HandleGetRewards(result.rewards, result.unlocked, null, false);
            if (CampaignDetailUI.HasInstance) CampaignDetailUI.Instance.UpdateLayout();
        });
    }
}

/// <summary>Something to bring, and how much of it the player has.</summary>
public sealed class CampaignMissionItem : Behaviour
{
    public SceneObject tickImage = null!;
    public Text countText = null!;
    public CustomRawImage itemImage = null!;
    mItem data = null!;

    public void Show(mItem data, int currentValue, bool completedAll)
    {
        this.data = data;
        owner.SetActive(true);
        var isEnough = currentValue >= data.count;
        tickImage.SetActive(isEnough);
        itemImage.SetItemImage(data.data);
        countText.text = $"{currentValue}/{data.count}";
        countText.color = completedAll || isEnough ? new(0x23, 0x82, 0x4A) : new(88, 88, 88);
    }

    public void ShowDetail() { if (data.data is { } item) CardUI.Instance.Show(item); }
}
