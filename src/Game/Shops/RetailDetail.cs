/*
 * Shows one partner's place in tabs for its info, coupons, rewards and game. The popup keeps the
 * place's data and hands the same object to whichever page is chosen. The coupon and reward pages
 * share a base class for their lists, and both fill their rows through RetailCouponItem. A row
 * that redeems something writes the new totals into that shared data, redraws itself and has the
 * popup rebuild its tabs.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>A partner's place: who it is, and what it gives.</summary>
public sealed class RetailDetailPopupUI : BaseUI<RetailDetailPopupUI>
{
    public CustomRawImage logoImage = null!;
    public Text shopNameText = null!;
    public QimTabBar tabBar = null!;
    public RetailDetailInfoPage infoPage = null!;
    public RetailDetailCouponPage couponPage = null!;
    public RetailDetailItemPage rewardPage = null!;
    public RetailDetailGamePage gamePage = null!;
    mRetailPoint data = null!;
    /// <summary>
    /// Decides what closing means: true opens the shop list again from Hide, false only closes the
    /// popup.
    /// </summary>
    bool fromShopList;

    public void Show(mRetailPoint data) => Show(data, false);

    public void Show(mRetailPoint data, bool fromShopList)
    {
        (this.data, this.fromShopList) = (data, fromShopList);
        Show(0.3f);
        logoImage.SetImageUrl(data.retailPoint.logo);
        shopNameText.text = data.retailPoint.displayName.GetValue() ?? "";
        // Takes coupons out of the data itself, and before the tabs are built, so a place left
        // with none gets no coupon tab. A coupon that can't be redeemed stays if the player owns
        // it: of three coupons, one redeemable, one owned and one neither, two remain.
        data.coupons.RemoveAll(coupon => !coupon.canRedeem && ViewModel.Instance.GetPlayerCouponByName(coupon.name ?? "") is null);
        UpdateTabs(true);
    }

    /// <summary>Whoever came from the list goes back there.</summary>
    public override void Hide(float sec)
    {
        // Worked out before base.Hide runs, and false when a hide is already under way, so that a
        // second call doesn't open the list again.
        var again = fromShopList && !isHiding;
        base.Hide(sec);
        if (again) RetailShopListUI.Instance.Show();
    }

    public void OnPressRetailShopList()
    {
        // Closing is enough here, because Hide brings the list back by itself.
        if (fromShopList) Hide(0.3f);
        else RetailShopListUI.Instance.Show();
    }

    /// <summary>
    /// Rebuilds the tabs from the current data. Only with isInit does it also open the info page; a
    /// later call, after something was redeemed, leaves the open page alone. The ids are fixed and
    /// not positions: a place with a game but no coupons or rewards has the tabs 0 and 3, and
    /// OnPressTab relies on these numbers.
    /// </summary>
    public void UpdateTabs(bool isInit)
    {
        var tabs = new List<QimTabItemData> { new(0, "RetailDetailPopupUI__info".Tr(), OnPressTab) };
        if (data.coupons.Count > 0) tabs.Add(new(1, "RetailDetailPopupUI__coupons".Tr(), OnPressTab, data.CanRedeemCouponCount));
        if (data.rewards.Count > 0) tabs.Add(new(2, "RetailDetailPopupUI__items".Tr(), OnPressTab, data.CanRedeemRewardCount));
        if (data.gamePoint is not null) tabs.Add(new(3, "RetailDetailPopupUI__game".Tr(), OnPressTab));
        // The info tab is always there, so a count of 1 means that there is nothing to choose. The
        // bar is then hidden and left unfilled, and the info page is opened directly below instead
        // of by a press on the bar.
        tabBar.owner.SetActive(tabs.Count > 1);
        if (tabs.Count > 1) tabBar.Show(tabs);
        if (!isInit) return;
        if (tabs.Count > 1) tabBar.OnPressItem(0);
        else OnPressTab(0);
    }

    public void OnPressTab(int index)
    {
        // All pages go off first; the Show of the chosen page then turns its own object on, so one
        // page at most is visible.
        foreach (var page in (Behaviour[])[infoPage, couponPage, rewardPage, gamePage]) page.owner.SetActive(false);
        switch (index)
        {
            case 0: infoPage.Show(data); break;
            case 1: couponPage.Show(data); break;
            case 2: rewardPage.Show(data); break;
            case 3: gamePage.Show(data); break;
        }
    }
}

public sealed class RetailDetailInfoPage : Behaviour
{
    /// <summary>
    /// Cell sizes for a single button and for several: two cells of 131 take 262 of the 281 that
    /// one button fills, which leaves 19 for the space between.
    /// </summary>
    static readonly Vector2 Alone = new(281, 41), Beside = new(131, 41);

    public SceneObject bannerGroup = null!, addressGroup = null!, descriptionGroup = null!, buttonGroup = null!;
    public CustomRawImage banner = null!;
    public Text addressText = null!, descriptionText = null!;
    public Grid buttonGridLayout = null!;
    public List<CustomTextButton> buttons = [];

    public void Show(mRetailPoint data)
    {
        var shop = data.retailPoint;
        owner.SetActive(true);
        bannerGroup.SetActive(shop.banner.GetValue().NotEmpty());
        banner.SetImageUrl(shop.banner.GetValue());
        addressGroup.SetActive(shop.address.GetValue().NotEmpty());
        addressText.text = shop.address.GetValue() ?? "";
        descriptionGroup.SetActive(shop.description.GetValue().NotEmpty());
        descriptionText.text = shop.description.GetValue() ?? "";
        buttonGroup.SetActive(shop.buttonData.Count > 0);
        // Without entries the whole group is already hidden, so the old buttons in it need no
        // update.
        if (shop.buttonData.Count == 0) return;
        buttonGridLayout.cell = shop.buttonData.Count == 1 ? Alone : Beside;
        WidgetList.Show(buttons, shop.buttonData,
            (button, entry) => button.Show(new PopupUI.ActonButtonData(entry.buttonText.GetValue() ?? "", () =>
            Common.HandleRedirect(entry.redirect, entry.data, entry.data2, entry.data3, entry.data4))));
    }
}

/// <summary>What a place hands out, row by row.</summary>
public abstract class RetailDetailListPage(string template) : Behaviour
{
    const float RowWidth = 332, RowHeight = 86;

    public QimListView listView = null!;
    protected mRetailPoint data { get; private set; } = null!;

    protected abstract int Count { get; }
    public abstract void InitItem(int index, SceneObject item);

    protected override void Created() => listView.Setup(false, false);
    /// <summary>
    /// Gives back the template under the same name that InitContainer uses to place the rows.
    /// </summary>
    protected override void Destroyed() => AssetController.Instance.Release(template);

    public void Show(mRetailPoint data)
    {
        // Must come before the list is updated, since Count and InitItem in the subclasses read
        // it.
        this.data = data;
        owner.SetActive(true);
        listView.UpdateListView(Count, InitContainer, scrollToFront: true);
    }

    public void InitContainer(int index)
        => listView.AddPlace(index, template, RowWidth, RowHeight, InitItem);
}

public sealed class RetailDetailCouponPage() : RetailDetailListPage(nameof(RetailCouponItem))
{
    protected override int Count => data.coupons.Count;
    public override void InitItem(int index, SceneObject item) => item.Get<RetailCouponItem>()!.Show(data.retailPoint, data.coupons[index]);
}

/// <summary>
/// The template has a name of its own, but the component looked up on its rows is RetailCouponItem,
/// as on the coupon page. A change to that class therefore shows on both pages.
/// </summary>
public sealed class RetailDetailItemPage() : RetailDetailListPage("RetailRewardItem")
{
    protected override int Count => data.rewards.Count;
    public override void InitItem(int index, SceneObject item) => item.Get<RetailCouponItem>()!.Show(data.retailPoint, data.rewards[index]);
}

/// <summary>A coupon or a present of a place, and how often the player may still have it.</summary>
public sealed class RetailCouponItem : ListItem
{
    static readonly SKColor Reusable = SKColor.Parse("F4B91D"), Counted = SKColor.Parse("54C3E7");

    public TargetItemSlot itemSlot = null!;
    public Text nameText = null!, redeemDateText = null!, expiredText = null!;
    public Image expiredBgImage = null!;
    mRetailPointData retailPoint = null!;
    /// <summary>
    /// One of these two is set and the other is null; which one it is decides what UpdateLayout
    /// draws and what OnPress does.
    /// </summary>
    mRetailPointCoupon? data;
    mRetailPointReward? reward;

    public void Show(mRetailPointData retailPoint, mRetailPointCoupon coupon) => Show(retailPoint, coupon, null);
    public void Show(mRetailPointData retailPoint, mRetailPointReward reward) => Show(retailPoint, null, reward);

    /// <summary>
    /// Sets both fields on each call, so a row that showed a reward before and gets a coupon now
    /// keeps nothing of the reward.
    /// </summary>
    void Show(mRetailPointData retailPoint, mRetailPointCoupon? coupon, mRetailPointReward? reward)
    {
        (this.retailPoint, data, this.reward) = (retailPoint, coupon, reward);
        Show();
        itemSlot.onPress = OnPress;
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        if (data is not null)
        {
            itemSlot.Show(data, -1);
            nameText.text = data.displayName.GetValue() ?? "";
            redeemDateText.text = "RetailDetailPopupUI__redemption_period".Tr() + data.expiryTime.ToDateString();
            ShowRest(data.personalLimit, data.personalTotal);
        }
        else if (reward is not null)
        {
            // Only the first reward of the entry is drawn. If there is none, the slot is left as
            // it was and the name becomes empty.
            if (reward.rewards.FirstOrDefault() is { } first) itemSlot.Show(first);
            (nameText.text, redeemDateText.text) = (reward.rewards.FirstOrDefault()?.GetDisplayName() ?? "", "");
            ShowRest(reward.personalLimit, reward.personalTotal);
        }
    }

    /// <summary>
    /// Draws the badge from the personal limit: -1 means reusable, a positive number is counted,
    /// and 0 hides the badge. With a limit of 3 and a total of 1 the text gets 2 for the remaining
    /// uses and 3 for the most. Call it after the date text is set, because an empty date hides its
    /// object here.
    /// </summary>
    void ShowRest(int limit, int total)
    {
        redeemDateText.owner.SetActive(redeemDateText.text != "");
        expiredBgImage.owner.SetActive(limit is -1 or > 0);
        expiredBgImage.color = limit == -1 ? Reusable : Counted;
        expiredText.text = limit == -1
            ? "coupon_reusable".Tr()
            : "coupon_use_time".Tr().ReplaceAll("{remain}", $"{limit - total}").ReplaceAll("{max}", $"{limit}");
    }

    /// <summary>
    /// A reward is redeemed at once. A coupon opens the detail screen instead: the player's own
    /// copy if there is one, else the general coupon with a callback that brings back the new
    /// totals. If neither is found, the press does nothing.
    /// </summary>
    public void OnPress()
    {
        if (reward is { } present)
        {
            Cover.Over<mRedeemRetailRewardResponse>(next => ViewModel.Instance.RedeemRetailItem(present.id ?? "", retailPoint.name, next),
                reply =>
            {
                // Written into the data that the popup also holds, so the new totals are kept even
                // if this row is gone when the reply comes.
                present.personalTotal = reply.updatedRetailReward.personalTotal;
                present.worldTotal = reply.updatedRetailReward.worldTotal;
                Redraw();
                Common.HandleGetRewards(reply.rewards, null, null, false);
            });
        }
        else if (data is not { } offer) return;
        else if (ViewModel.Instance.GetPlayerCouponByName(offer.name ?? "") is { } own) RewardDetailUI.Instance.Show(own);
        else if (DataCollection.GetCouponByName(offer.name) is { } coupon) RewardDetailUI.Instance.Show(coupon, true, retailPoint.name,
            (personalTotal, worldTotal) =>
        {
            (offer.personalTotal, offer.worldTotal) = (personalTotal, worldTotal);
            Redraw();
        });
    }

    /// <summary>
    /// The row may have been destroyed while the request ran, and the popup may no longer be there,
    /// so each is checked by itself. Passing false keeps the player on the page that is open.
    /// </summary>
    void Redraw()
    {
        if (this.IsAlive()) UpdateLayout();
        RetailDetailPopupUI.Here?.UpdateTabs(false);
    }
}

public sealed class RetailDetailGamePage : Behaviour
{
    public SceneObject bannerGroup = null!;
    public CustomRawImage banner = null!;
    public Text titleText = null!, descriptionText = null!, startText = null!;
    mRetailPoint data = null!;

    /// <summary>
    /// Needs a place with a gamePoint: the popup adds the tab that leads here only when there is
    /// one.
    /// </summary>
    public void Show(mRetailPoint data)
    {
        this.data = data;
        owner.SetActive(true);
        bannerGroup.SetActive(data.retailPoint.banner.GetValue().NotEmpty());
        banner.SetImageUrl(data.retailPoint.banner.GetValue());
        (titleText.text, descriptionText.text) = (data.gamePoint!.title.GetValue() ?? "", data.gamePoint.description.GetValue() ?? "");
        startText.text = "RetailDetailPopupUI__start".Tr();
    }

    public void OnPressStart()
    {
        var game = data.gamePoint!;
        Cover.Over<mScanResult>(next => ViewModel.Instance.RedeemWithPointId(game.code ?? "", game.codeSecond, game.pointID, next),
            result =>
        {
            // A result whose stage has an id opens the menu of that stage, together with the point
            // it was reached from; any other result takes the general way for scanned codes.
            if (result.stage._id.NotEmpty()) QrStageMenuUI.Instance.Show(result.stage, null, null, game.pointID);
            else SceneController.HandleQrResult(result);    // behind some counters waits a present
        });
    }
}
