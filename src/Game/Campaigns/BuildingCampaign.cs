namespace Streetlore;

/// <summary>What a building has to tell: pictures, texts, and perhaps a present.</summary>
public sealed class BuildingCampaignDetailUI : BaseUI<BuildingCampaignDetailUI>
{
    public List<EventDetailImage> bannerImages = [];
    public List<EventDetailText> descriptionTexts = [];
    public Text titleText = null!;
    public NewItemSlot itemSlot = null!;
    public SceneObject itemGroup = null!, button = null!;
    public ScrollView scrollRect = null!;
    mBuildingCampaign data = null!;

    public void Show(mBuildingCampaign campaign)
    {
        data = campaign;
        Show(0.3f);
        titleText.text = campaign.campaign.displayName.GetValue() ?? "";
        scrollRect.progress = 0;
        var blocks = campaign.campaign.GetData();
        EventBlocks.Show(blocks, bannerImages, descriptionTexts, EventDetail.Width);
        itemGroup.SetActive(campaign.reward is not null);
        if (campaign.reward is { } reward) itemSlot.Show(reward);
        button.SetActive(campaign.campaign.link.NotEmpty());
    }

    public void OnPressButton() => Common.OpenUrl(data.campaign.link);
}
