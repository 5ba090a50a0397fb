/*
 * Fills a building's campaign panel from the campaign it is given, and opens a link or a redirect
 * when a button is pressed. BuildingCampaignDetailUI.Show sets texts, pictures and reward at once,
 * then leaves it to UpdateLayout to decide about scrolling when the layout has settled.
 * SocialMediaButton works apart from it and must be shown before it can be pressed.
 */
using System.Collections;

namespace Streetlore;

/// <summary>What a building has to tell: pictures, texts, and perhaps a present.</summary>
public sealed class BuildingCampaignDetailUI : BaseUI<BuildingCampaignDetailUI>
{
    public List<EventDetailImage> bannerImages = [];
    public List<EventDetailText> descriptionTexts = [];
    public Text titleText = null!;
    public NewItemSlot itemSlot = null!;
    public SceneObject itemGroup = null!, noItemPadding = null!, button = null!;
    public ScrollView scrollRect = null!;
    /// <summary>What is told; it scrolls only where it is longer than its window.</summary>
    public CanvasRect popup = null!;
    mBuildingCampaign campaign = null!;

    public void Show(mBuildingCampaign campaign)
    {
        this.campaign = campaign;
        Show(0.3f);
        titleText.text = campaign.campaign.displayName.GetValue() ?? "";
        (scrollRect.enabled, scrollRect.progress) = (true, 0);
        EventBlocks.Show(campaign.campaign.GetData(), bannerImages, descriptionTexts, EventDetail.Width);
        itemGroup.SetActive(campaign.reward is not null);
        noItemPadding.SetActive(campaign.reward is null);
        if (campaign.reward is { } reward) itemSlot.Show(reward);
        button.SetActive(campaign.campaign.link_.NotEmpty());
        StartRoutine(UpdateLayout());
    }

    IEnumerator UpdateLayout()
    {
        // The new texts need time to get their sizes, so the heights are compared after this wait
        // and a refresh: content of 900 in a window of 700 scrolls, content of 500 does not.
        yield return null;
        yield return Wait.EndOfFrame;
        RefreshContentFitters();
        (scrollRect.enabled, scrollRect.progress) = (popup.height > scrollRect.rect.height, 0);
    }

    /// <summary>
    /// Show hides the button of a campaign without a link.
    /// </summary>
    public void OnPressButton() => Common.OpenUrl(campaign.campaign.link_);
}

/// <summary>Leads to where else one can meet us.</summary>
public sealed class SocialMediaButton : Behaviour
{
    public CustomRawImage icon = null!;
    mSocialMedia data = null!;

    public void Show(mSocialMedia data)
    {
        this.data = data;
        owner.SetActive(true);
        icon.SetImageUrl(data.iconUrl);
    }

    public void OnPress() => Common.HandleRedirect(data.redirect, data.data);
}
