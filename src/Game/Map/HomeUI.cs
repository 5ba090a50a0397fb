/*
 * Runs the screen that lies over the map and the search for adventures that starts from it. A
 * press on the explore button opens the popup, which checks whether a search is free or the player
 * holds the needed item. Its confirm callback leads back to the home screen, which asks the server
 * for adventures and at once starts the rest period of the button. A routine then redraws the dial
 * each physics step until that rest is over. The button stays hidden until ShopExploreButton is
 * called, and presses do nothing before that.
 */
using System.Collections;

namespace Streetlore;

/// <summary>What lies over the map: the menu, the chests, and the lantern that looks for adventures.</summary>
public sealed class HomeUI : BaseUI<HomeUI>
{
    public SceneObject exploreButton = null!, mapTreasureButton = null!;
    public CanvasGroup exploreCdGroup = null!;
    public Image exploreCdImage = null!;
    public CustomRawImage exploreItemImage = null!;
    public RedDot menuRedDot = null!;

    DateTime exploreButtonCdDateTime;
    /// <summary>
    /// The routine of the running rest period; null before the first search. Show reads it to
    /// decide whether the dial may be blanked.
    /// </summary>
    Routine? _cooling;

    /// <summary>What its buttons and bars cover of the map, in pixels.</summary>
    public IEnumerable<SkiaSharp.SKRect> Covered()
    {
        // Without content there is nothing to walk through, so the result is empty rather than an
        // error.
        foreach (var part in content?.owner.children ?? [])
        {
            var (low, high) = (part.rect!.OnScreen(0, 0), part.rect.OnScreen(1, 1));
            if (part.isActive) yield return new(low.X, low.Y, high.X, high.Y);
        }
    }

    protected override void Created()
    {
        base.Created();
        if (ViewModel.Instance.isReviewAccount) StorageService.SetMotionControlSetting(false);
        exploreButton.SetActive(false);
    }

    public override void Show(float sec)
    {
        base.Show(sec);
        // True when no rest was ever started or the last one is done. While one still runs, its
        // dial must stay visible when the screen comes back.
        if (_cooling is not { isDone: false }) exploreCdGroup.alpha = 0;
        Common.ShowCoupon(Common.showCoupon);
        Common.ShowCampaignMission(Common.showCampaignMission);
        Common.ShowCatalogBook(Common.showCatalogBook);
        Common.CheckAndShowTips(TipsType.home);
        UpdateRedDot();
    }

    public void UpdateRedDot()
    {
        if (NewMenuUI.NeedShowRedDot()) menuRedDot.Show(1);
        else menuRedDot.Hide();
    }

    /// <summary>The map knows its places: now one can look for more.</summary>
    public void ShopExploreButton()
    {
        var item = DataCollection.GetItemById(ViewModel.Instance.adventureHereRequireItemId);
        exploreButton.SetActive(true);
        // An unknown item id hides the picture, but the button itself stays usable.
        exploreItemImage.owner.SetActive(item is not null);
        if (item is not null) exploreItemImage.SetItemImage(item);
    }

    public void OnPressExplore() => OnPressExplore(null);

    public void OnPressExplore(Action? done)
    {
        // The callback travels on only if the player confirms with enough items; a hidden button
        // or the no-item answer never calls it.
        if (exploreButton.isActive) ExplorePopupUI.Instance.Show(() => Explore(done), () => { });
    }

    void Explore(Action? done)
    {
        AnalyticsService.Explore();
        AnalyticsService.FirstThingPlayerWillClick("explore");
        ScanEffect.Here?.ScanEffectGo();
        // The answer arrives through the callback, while the rest period below starts without
        // waiting for it. Rewards and the done callback are handled even if this screen has gone
        // by then; only the map refresh and the result screen need it alive.
        ViewModel.Instance.GetAdventureHereData(AdventureHereController.Instance.GetPoints(), data =>
        {
            if (this.IsAlive())                             // the player may have left the map meanwhile
            {
                VectorMapController.Instance.GetMapData(true, true, null);
                // Checked a second time, because the screen can also go during the delay.
                Common.Delay(500, () => { if (this.IsAlive()) AdventureHereUI.Instance.Show(data); });
            }
            if (data.rewards.Count > 0) Common.HandleGetRewards(data.rewards, null, null, false);
            done?.Invoke();
        });
        exploreButtonCdDateTime = TimeService.Now;
        // An earlier routine would otherwise go on fading the same dial and switching the same
        // button.
        _cooling?.Stop();
        _cooling = StartRoutine(CalculateExploreButtonCd());
    }

    public IEnumerator CalculateExploreButtonCd()
    {
        var button = exploreButton.Get<Button>()!;
        // A rest that is already over, or has no length, skips the fade in and the waiting and
        // goes straight to the usable button.
        if (!UpdateExploreCdImage())
        {
            exploreCdGroup.FadeTo(1, 0.3f);
            button.interactable = false;
            while (!UpdateExploreCdImage()) yield return Wait.PhysicsStep;
        }
        exploreCdGroup.FadeTo(0, 0.3f);
        button.interactable = true;
    }

    /// <summary>Draws how much of the rest has passed, and tells whether it is over.</summary>
    public bool UpdateExploreCdImage()
    {
        var whole = ViewModel.Instance.adventureHereButtonCdTime;
        var passed = (float)(TimeService.Now - exploreButtonCdDateTime).TotalSeconds;
        // Sets the dial and tests it in one expression. With a rest of 30 seconds, 12 passed give
        // 0.4 and false; 45 passed are clamped to 1 and give true. A rest of zero or less counts
        // as over, which also avoids the division.
        return (exploreCdImage.fill = whole <= 0 ? 1 : Math.Clamp(passed / whole, 0, 1)) >= 1;
    }

    public void OnPressMenu() => NewMenuUI.Instance.Show(0.3f);

    /// <summary>Gives back what the map has kept for later use.</summary>
    public void ClearMapSceneAssets() => QimSceneTransitHandler.ClearPoolOnTransit();
}

/// <summary>A look around costs something, unless it is free today.</summary>
public sealed class ExplorePopupUI : BasePopupUI<ExplorePopupUI>
{
    public Text titleText = null!, descriptionText = null!, buttonText = null!, noItemText = null!, remainingText = null!,
        itemAmountText = null!;
    public SceneObject confirmButton = null!, noItemButton = null!;
    public CustomRawImage itemImage = null!;
    Action? confirmButtonCallback, noItemButtonCallback;
    /// <summary>
    /// Set by UpdateLayout and read by OnPressButton, so the button does what the player last saw
    /// on it.
    /// </summary>
    bool enoughItem = true;

    public void Show(Action confirmButtonCallback, Action noItemButtonCallback)
    {
        (this.confirmButtonCallback, this.noItemButtonCallback) = (confirmButtonCallback, noItemButtonCallback);
        Show(0.3f);
        // The count of free searches may be stale, so it is fetched again and the layout is handed
        // over as the next step. The call below still draws at once with what is known now.
        if (ViewModel.Instance.NeedUpdateFreeExploreCount())
        {
            Cover.Over(this, next => VectorMapController.Instance.GetMapData(true, true, next), UpdateLayout);
        }
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        var model = ViewModel.Instance;
        var item = DataCollection.GetItemById(model.adventureHereRequireItemId);
        var (isFree, count) = (model.IsExploreFree(), model.GetPlayerItemCount(item?._id));
        // A free search needs no item: 0 items and free is enough, 0 items and not free is not.
        enoughItem = count > 0 || isFree;
        // Here the count stands for the free searches, while the remaining text below fills the
        // same placeholder with the number of items held.
        string Say(string key) => ("ExplorePopupUI__" + key).Tr().ReplaceAll("{{name}}",
            item?.displayName.GetValue()).ReplaceAll("{{count}}", $"{model.GetExploreFreeCount()}");
        itemImage.SetItemImage(item);
        remainingText.text = "ExplorePopupUI__remaining".Tr().ReplaceAll("{{count}}", $"{count}")
            .ReplaceAll("{{name}}", item?.displayName.GetValue());
        titleText.text = Say(enoughItem ? "confirm_title" : "no_item_title");
        descriptionText.text = Say(!enoughItem ? "no_item_text" : isFree ? "free_confirm_text" : "confirm_text");
        buttonText.text = noItemText.text = Say(enoughItem ? "confirm_button" : "no_item_button");
        confirmButton.SetActive(enoughItem);
        noItemButton.SetActive(!enoughItem);
        itemAmountText.text = isFree ? Say("free") : "-1";
    }

    public void OnPressButton()
    {
        Hide(0.3f);
        (enoughItem ? confirmButtonCallback : noItemButtonCallback)?.Invoke();
    }
}
