/*
 * Holds the link buttons and the rows for stages, shop packs and missions that fill a star's page.
 * Each Show keeps its entry and writes picture and texts from it, and OnPress acts on the kept
 * entry, so Show has to come first, also when a row is used again for another entry.
 */
namespace Streetlore;

/// <summary>Where else the star can be found.</summary>
public sealed class SuperFansDetailPanelLinkButton : Behaviour
{
    public CustomRawImage image = null!;
    mSuperFansLink data = null!;

    public void Show(mSuperFansLink data)
    {
        this.data = data;
        owner.SetActive(true);
        image.SetImageUrl(data.buttonImage?.GetValue());
    }

    public void OnPress() => Common.HandleActionData(data.actionData);
}

public sealed class SuperFansDetailStageListItem : ListItem
{
    public CustomRawImage image = null!;
    public Text nameText = null!;
    mStage data = null!;

    public void Show(mStage data)
    {
        this.data = data;
        Show();
        image.SetImageUrl(data.images.FirstOrDefault());
        nameText.text = data.displayName?.GetValue() ?? "";
    }

    public void OnPress()
    {
        // The menu opens only with the reply, and with the stage that came in it, not with the
        // row's own.
        Cover.Over<mGatewayResultStage>(next => ViewModel.Instance.EnterStage(data._id ?? "", next),
            result => QrStageMenuUI.Instance.ShowGateway(result.stage, null, null, null, null));
    }
}

public sealed class NewSuperFansDetailIapShopListItem : ListItem
{
    public CustomRawImage image = null!;
    public Text titleText = null!, pricingText = null!;
    mShop data = null!;

    public void Show(mShop data)
    {
        this.data = data;
        Show();
        image.SetImageUrl(data.image);
        titleText.text = data.displayName.GetValue() ?? "";
        pricingText.text = data.data.priceText;
    }

    public void OnPress() => Common.BuyPack(data);
}

public sealed class SuperFansDetailMissionListItem : ListItem
{
    public CustomRawImage image = null!;
    public Text nameText = null!;
    mGenericMission data = null!;
    mSuperFans superFans = null!;

    public void Show(mGenericMission data, mSuperFans superFans)
    {
        (this.data, this.superFans) = (data, superFans);
        Show();
        // The choice is made for each value by itself: a campaign mission without a picture takes
        // the snap mission's, if there is one, and still shows its own name.
        image.SetImageUrl(data.campaignMission?.image ?? data.snapMission?.image);
        nameText.text = (data.campaignMission?.displayName ?? data.snapMission?.displayName)?.GetValue() ?? "";
    }

    public void OnPress()
    {
        // The campaign mission goes first here too; with neither of the two, a press does nothing.
        if (data.campaignMission is { } campaign) CampaignDetailUI.Instance.Show(campaign, superFans.categories);
        else if (data.snapMission is { } photos) SnapCampaignDetailUI.Instance.Show(photos);
    }
}
