/*
 * Puts an icon on the square for each active campaign that has a place and is not hidden, and
 * opens the event when an icon is pressed. UpdateCampaignIcons fetches the icons if there are none
 * yet, clears the old ones and has Place load a template for each. Loading answers through a
 * callback, so both CenterUI and CampaignIconParent check that the result is still wanted before
 * they make anything. CampaignIcon holds the shared press and picture, and CenterCampaignIcon adds
 * name and position.
 */
namespace Streetlore;

/// <summary>A square with a sign for everything that is going on, each at the place that the server gives it.</summary>
public sealed class CenterUI : BaseUI<CenterUI>
{
    public SceneObject iconParent = null!;
    readonly List<CenterCampaignIcon> campaignIcons = [];
    /// <summary>
    /// Counts the placements, so that a load can tell whether it belongs to the latest one.
    /// </summary>
    int _round;

    protected override void Created()
    {
        base.Created();
        autoCheckTutorial = false;
    }

    public override void Show(float sec)
    {
        base.Show(sec);
        UpdateCampaignIcons();
    }

    public void UpdateCampaignIcons()
    {
        // Null means that the icons have not been fetched: the method asks for them and runs once
        // more when they arrive.
        if (ViewModel.Instance.GetActiveCampaignIcons() is not { } icons)
        {
            ViewModel.Instance.GetCampaignIcons(() => { if (this.IsAlive()) UpdateCampaignIcons(); });
            return;
        }
        foreach (var icon in campaignIcons) icon.owner.Destroy();
        campaignIcons.Clear();
        _round++;
        // The pattern also drops icons without layoutData, which would have no position.
        foreach (var icon in icons.Where(icon => icon.layoutData is { hidden: false })) Place(icon);
    }

    void Place(mCampaignIcon data)
    {
        var round = _round;
        // A missing or empty address and the name "CampaignIconTest" all lead to the template
        // "CampaignIconM".
        AddressableService.Load<Template>(data.address is null or "" or "CampaignIconTest" ? "CampaignIconM" : data.address, template =>
        {
            // If round 1 is still loading when round 2 begins, its callback finds _round at 2 and
            // stops; otherwise the same icon could stand there twice.
            if (!this.IsAlive() || round != _round) return;     // they have been placed anew since
            var icon = template.Make<CenterCampaignIcon>(iconParent);
            // Only icons in this list are destroyed by the next update.
            campaignIcons.Add(icon);
            icon.Show(data);
        });
    }
}

/// <summary>Leads to the page of what it stands for.</summary>
public class CampaignIcon : Behaviour
{
    public CustomRawImage? icon;
    protected mCampaignIcon? data { get; private set; }

    public virtual void Show(mCampaignIcon data)
    {
        this.data = data;
        owner.SetActive(true);
        if (data.icon.NotEmpty()) icon?.SetImageUrl(data.icon);
    }

    public void OnPress()
    {
        AnalyticsService.FirstThingPlayerWillClick("campaign_icon");
        Common.OpenEvent(data!);
    }
}

/// <summary>Holds a place for one of them, wherever it stands.</summary>
public sealed class CampaignIconParent : Behaviour
{
    public CampaignIcon? campaignIcon { get; private set; }

    public void Show(mCampaignIcon data)
    {
        campaignIcon?.owner.Destroy();
        campaignIcon = null;
        owner.SetActive(true);
        AddressableService.Load<Template>(data.address.NotEmpty() ? data.address : "DefaultCampaignIcon", template =>
        {
            if (!this.IsAlive() || !owner.isActive) return;
            // Two calls of Show in a row can leave two loads under way. The icon from the first to
            // arrive is destroyed here, so that one remains.
            campaignIcon?.owner.Destroy();
            campaignIcon = template.Make<CampaignIcon>(owner);
            campaignIcon.Show(data);
            owner.parent?.rect?.RefreshContentFitter();
        });
    }
}

public sealed class CenterCampaignIcon : CampaignIcon
{
    public Text nameText = null!;

    public override void Show(mCampaignIcon data)
    {
        // Without a place the icon is left untouched, not even switched on.
        if (data.layoutData is not { } place) return;
        base.Show(data);
        nameText.text = data.displayName.GetValue() ?? "";
        rect.anchoredPosition = new(place.x, place.y);
    }
}
