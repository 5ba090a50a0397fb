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
        EventBlocks.Show(blocks, bannerImages, descriptionTexts);
        itemGroup.SetActive(campaign.reward is not null);
        if (campaign.reward is { } reward) itemSlot.Show(reward);
        button.SetActive(campaign.campaign.link.NotEmpty());
    }

    public void OnPressButton() => Common.OpenUrl(data.campaign.link);
}

/// <summary>Pictures and texts in the order of a page.</summary>
public static class EventBlocks
{
    public static void Show(List<mCampaignIconData> blocks, List<EventDetailImage> images, List<EventDetailText> texts)
    {
        WidgetList.HideAll(images);
        WidgetList.HideAll(texts);
        WidgetList.Grow(images, blocks.Count(block => block.IsImage));
        WidgetList.Grow(texts, blocks.Count(block => block.IsText));
        foreach (var (i, block) in blocks.Index())
        {
            Behaviour? row = block.IsImage ? images.Find(image => !image.owner.active) : block.IsText ? texts.Find(text => !text.owner.active) : null;
            if (row is null) continue;
            row.owner.SetParent(row.owner.parent, Math.Min(i, row.owner.parent!.children.Count - 1));
            if (row is EventDetailImage image) image.Show(block);
            else ((EventDetailText)row).Show(block);
        }
    }
}

public sealed class EventDetailImage : Behaviour
{
    public CustomRawImage image = null!;
    mCampaignIconData data = null!;

    public void Show(mCampaignIconData data)
    {
        this.data = data;
        owner.SetActive(true);
        image.SetImageUrl(data.image);
    }

    public void OnPress() { if (data.redirect.NotEmpty()) Common.HandleRedirect(data.redirect, data.data); }
}

public sealed class EventDetailText : Behaviour
{
    public Text text = null!;

    public void Show(mCampaignIconData data)
    {
        owner.SetActive(true);
        text.text = (data.text.GetValue() ?? "").Replace("\\n", "\n");
    }
}
