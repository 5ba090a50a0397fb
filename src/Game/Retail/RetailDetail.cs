/*
 * Shows one partner's place in a popup of up to four pages: its information, coupons, rewards and
 * game. The popup keeps the place's record, trims its coupons, builds the tabs and hands the
 * chosen page its part. Coupons and rewards go through the same kind of row, as a RetailOffer
 * around the record's own objects. After a redemption the new totals are written through that
 * offer, and then the row and the tab bar are drawn again from it.
 */
namespace Streetlore;

/// <summary>A partner's place: who it is, and what it gives.</summary>
public sealed class RetailDetailPopupUI : BaseUI<RetailDetailPopupUI>
{
    public CustomRawImage logoImage = null!;
    public Text shopNameText = null!;
    public QimTabBar tabBar = null!;
    public RetailDetailInfoPage infoPage = null!;
    public RetailDetailOffersPage couponPage = null!, rewardPage = null!;
    public RetailDetailGamePage gamePage = null!;
    mRetailPoint data = null!;
    bool fromShopList;

    public void Show(mRetailPoint data) => Show(data, false);

    public void Show(mRetailPoint data, bool fromShopList)
    {
        (this.data, this.fromShopList) = (data, fromShopList);
        Show(0.3f);
        logoImage.SetImageUrl(data.retailPoint.logo);
        shopNameText.text = data.retailPoint.displayName.GetValue() ?? "";
        // A coupon that cannot be redeemed stays only if the player owns it. This shortens the
        // list in the record itself, and it has to come before the tabs: a place left without
        // coupons gets no coupon tab.
        data.coupons.RemoveAll(coupon => !coupon.canRedeem && ViewModel.Instance.GetPlayerCouponByName(coupon.name ?? "") is null);
        UpdateTabs(true);
    }

    /// <summary>Whoever came from the list goes back there.</summary>
    public override void Hide(float sec)
    {
        // Worked out before base.Hide, which may change isHiding. A second call while the popup is
        // closing does not open the list again.
        var again = fromShopList && !isHiding;
        base.Hide(sec);
        if (again) RetailShopListUI.Instance.Show();
    }

    public void OnPressRetailShopList()
    {
        // For a visitor from the list, Hide already brings it back; for anyone else it is opened
        // here, without hiding this popup.
        if (fromShopList) Hide(0.3f);
        else RetailShopListUI.Instance.Show();
    }

    /// <summary>
    /// With isInit the information page is opened. Without it only the bar is rebuilt for its new
    /// counts, and the page in view stays, as after a redemption.
    /// </summary>
    public void UpdateTabs(bool isInit)
    {
        // The numbers are the cases of OnPressTab, not places in the bar: a place with rewards but
        // no coupons has the tabs 0 and 2.
        var tabs = new List<QimTabItemData> { new(0, "RetailDetailPopupUI__info".Tr(), OnPressTab) };
        if (data.coupons.Count > 0) tabs.Add(new(1, "RetailDetailPopupUI__coupons".Tr(), OnPressTab, data.CanRedeemCouponCount));
        if (data.rewards.Count > 0) tabs.Add(new(2, "RetailDetailPopupUI__items".Tr(), OnPressTab, data.CanRedeemRewardCount));
        if (data.gamePoint is not null) tabs.Add(new(3, "RetailDetailPopupUI__game".Tr(), OnPressTab));
        tabBar.owner.SetActive(tabs.Count > 1);
        if (tabs.Count > 1) tabBar.Show(tabs);
        if (isInit) OnPressTab(0);
    }

    public void OnPressTab(int index)
    {
        // The order of this array has to match the cases below, because the position decides which
        // page is switched on.
        foreach (var (i, page) in ((Behaviour[])[infoPage, couponPage, rewardPage, gamePage]).Index()) page.owner.SetActive(i == index);
        switch (index)
        {
            case 0: infoPage.Show(data.retailPoint); break;
            // The offers are made anew at each press, but they hold the record's own coupons, so
            // totals counted earlier are still in them.
            case 1: couponPage.Show([.. data.coupons.Select(coupon => new RetailOffer(data.retailPoint, coupon, null))]); break;
            case 2: rewardPage.Show([.. data.rewards.Select(reward => new RetailOffer(data.retailPoint, null, reward))]); break;
            // Case 3 needs a game; UpdateTabs adds its tab only when there is one.
            case 3: gamePage.Show(data.gamePoint!); break;
        }
    }
}

public sealed class RetailDetailInfoPage : Behaviour
{
    public SceneObject bannerGroup = null!, addressGroup = null!, descriptionGroup = null!, buttonGroup = null!;
    public CustomRawImage banner = null!;
    public Text addressText = null!, descriptionText = null!;
    public List<CustomTextButton> buttons = [];

    /// <summary>
    /// A part with an empty value has its whole group switched off, and its text is emptied too, so
    /// that nothing of the place shown before remains.
    /// </summary>
    public void Show(mRetailPointData data)
    {
        bannerGroup.SetActive(data.banner.GetValue().NotEmpty());
        banner.SetImageUrl(data.banner.GetValue());
        addressGroup.SetActive(data.address.GetValue().NotEmpty());
        addressText.text = data.address.GetValue() ?? "";
        descriptionGroup.SetActive(data.description.GetValue().NotEmpty());
        descriptionText.text = data.description.GetValue() ?? "";
        buttonGroup.SetActive(data.buttonData.Count > 0);
        if (data.buttonData.Count > 0) WidgetList.Show(buttons, data.buttonData, (button, entry) => button.Show(new PopupUI.ActonButtonData(entry.buttonText.GetValue() ?? "", () =>
            Common.HandleRedirect(entry.redirect, entry.data, entry.data2, entry.data3, entry.data4))));
    }
}

/// <summary>A coupon or a gift of a place, with what is left of it.</summary>
public sealed record RetailOffer(mRetailPointData Point, mRetailPointCoupon? Coupon, mRetailPointReward? Reward)
{
    /// <summary>
    /// One of Coupon and Reward has to be set. The coupon is asked first, and with neither this
    /// throws.
    /// </summary>
    public int personalLimit => Coupon?.personalLimit ?? Reward!.personalLimit;
    public int personalTotal => Coupon?.personalTotal ?? Reward!.personalTotal;

    /// <summary>
    /// Both numbers are new totals that replace the old ones; they are not added to them.
    /// </summary>
    public void Count(int personal, int world)
    {
        if (Coupon is not null) (Coupon.personalTotal, Coupon.worldTotal) = (personal, world);
        else (Reward!.personalTotal, Reward.worldTotal) = (personal, world);
    }
}

public sealed class RetailDetailOffersPage : Behaviour
{
    const float RowHeight = 86;

    public QimListView listView = null!;

    public void Show(List<RetailOffer> offers) => listView.Show(offers.Count, nameof(RetailCouponItem), 319, RowHeight, (i, item) => item.Get<RetailCouponItem>()!.Show(offers[i]));
}

public sealed class RetailCouponItem : ListItem
{
    public NewItemSlot itemSlot = null!;
    public Text nameText = null!, redeemDateText = null!, expiredText = null!;
    public Image expiredBgImage = null!;
    RetailOffer offer = null!;

    public void Show(RetailOffer offer)
    {
        this.offer = offer;
        Show();
        itemSlot.onPress = OnPress;
        UpdateLayout();
    }

    /// <summary>
    /// Reads everything from the offer again, so it serves the first showing as well as the refresh
    /// after a redemption.
    /// </summary>
    public void UpdateLayout()
    {
        if (offer.Coupon is { } coupon)
        {
            itemSlot.Show(coupon, -1);
            nameText.text = coupon.displayName.GetValue() ?? "";
            redeemDateText.text = coupon.expiryTime == default ? "" : "RetailDetailPopupUI__redemption_period".Tr() + coupon.expiryTime.ToDateString();
        }
        else if (offer.Reward!.rewards.FirstOrDefault() is { } reward)
        {
            itemSlot.Show(reward);
            (nameText.text, redeemDateText.text) = (reward.GetDisplayName(), "");
        }
        // A limit of -1 means reusable, a positive one is a number of uses, and 0 hides the badge.
        // With a limit of 3 and a total of 1, {remain} becomes 2 and {max} becomes 3.
        var limit = offer.personalLimit;
        expiredBgImage.owner.SetActive(limit is -1 or > 0);
        expiredBgImage.color = limit == -1 ? new(0xF4, 0xB9, 0x1D) : new(0x54, 0xC3, 0xE7);
        expiredText.text = limit == -1 ? "coupon_reusable".Tr() : "coupon_use_time".Tr().ReplaceAll("{remain}", $"{limit - offer.personalTotal}").ReplaceAll("{max}", $"{limit}");
    }

    /// <summary>
    /// A reward is redeemed at once. A coupon the player owns is opened as that copy, otherwise its
    /// general entry is opened with the place's name and the callback for the totals. If neither is
    /// found, nothing happens.
    /// </summary>
    public void OnPress()
    {
        // The totals go into the offer first, since the row and the tabs read them from there.
        // Either may be gone by the time of the reply, hence the two checks.
        void Counted(int personal, int world)
        {
            offer.Count(personal, world);
            if (this.IsAlive()) UpdateLayout();
            if (RetailDetailPopupUI.HasInstance) RetailDetailPopupUI.Instance.UpdateTabs(false);
        }
        if (offer.Reward is { } gift)
        {
            LoadingUI.Instance.Show(0.3f);
            ViewModel.Instance.RedeemRetailItem(gift.id ?? "", offer.Point.name, reply =>
            {
                LoadingUI.Instance.Hide(0.3f);
                Counted(reply.updatedRetailReward.personalTotal, reply.updatedRetailReward.worldTotal);
                Common.HandleGetRewards(reply.rewards, null, null, false);
            });
        }
        else if (ViewModel.Instance.GetPlayerCouponByName(offer.Coupon!.name ?? "") is { } own) RewardDetailUI.Instance.Show(own);
        else if (DataCollection.GetCouponByName(offer.Coupon.name) is { } coupon) RewardDetailUI.Instance.Show(coupon, true, offer.Point.name, Counted);
    }
}

public sealed class RetailDetailGamePage : Behaviour
{
    public SceneObject bannerGroup = null!;
    public CustomRawImage banner = null!;
    public Text titleText = null!, descriptionText = null!;
    mGamePoint data = null!;

    public void Show(mGamePoint data)
    {
        this.data = data;
        bannerGroup.SetActive(data.banner.GetValue().NotEmpty());
        banner.SetImageUrl(data.banner.GetValue());
        (titleText.text, descriptionText.text) = (data.title.GetValue() ?? "", data.description.GetValue() ?? "");
    }

    public void OnPressStart()
    {
        // The overlay stays up until the reply, whose stage is then handed on together with the
        // point's ID.
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.RedeemWithPointId(data.code ?? "", data.codeSecond, data.pointID, result =>
        {
            LoadingUI.Instance.Hide(0.3f);
            QrStageMenuUI.Instance.Show(result.stage, null, null, data.pointID);
        });
    }
}
