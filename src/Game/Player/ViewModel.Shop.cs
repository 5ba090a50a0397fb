/*
 * Finds shops, sells from them, verifies paid purchases and redeems coupons, including those of
 * retail points. Lookups search the lists held in the class and give null or an empty list while
 * these are not loaded. Most purchases and redemptions go through AskOnce, then Refresh renews
 * shops, player or catalogs, and only then does the caller get the reply. Paid packs come in two
 * ways: VerifyIAP asks in rounds, TakeLatePacks quietly in the background.
 */
namespace Streetlore;

// Shops, draws, purchases, coupons and the shops of the real city.
partial class ViewModel
{
    public mShop? GetShopById(string? shopID) => shops?.Find(shop => shop.id == shopID);
    public mShop? GetShopByName(string? shopName) => shops?.Find(shop => shop.name == shopName);
    public List<mShop> GetActiveShops() => shops?.FindAll(shop => shop.IsActive()) ?? [];
    /// <summary>No type means all of them, also those that have closed.</summary>
    public List<mShop> GetActiveShops(string? type)
        => type.IsEmpty() ? [.. shops ?? []] : GetActiveShops().FindAll(shop => shop.type == type);
    /// <summary>
    /// Starts from the active shops, unlike the overload above with an empty type. A null brandID
    /// finds shops without a brand.
    /// </summary>
    public List<mShop> GetActiveShops(string type, string? brandID)
        => GetActiveShops().FindAll(shop => shop.type == type && shop.brandID == brandID);
    /// <summary>
    /// No categories, null or empty, means no filter. With an empty type closed shops are included,
    /// too.
    /// </summary>
    public List<mShop> GetShopsByFanCategories(string? type, List<string?>? fanCategories)
        => GetActiveShops(type).FindAll(shop => fanCategories is not { Count: > 0 } || fanCategories.Contains(shop.fanCategory));

    public void GetShops(Action next, bool returnIfNotNull, Action? onError = null) => Ask(() =>
    {
        // Shops already held are shown at once and next runs again after the answer, so callers
        // must bear two calls. An empty list does not count as held.
        if (returnIfNotNull && shops is { Count: > 0 }) next();
        return ApiService.GetShops();
    }, list =>
    {
        HandleShops(list);
        next();
    }, onError: onError);

    void HandleShops(List<mShop> list)
    {
        // Both GetShops and FreshShops end here, so the new list is in place before the
        // notifications are scheduled.
        shops = list;
        Common.ScheduleGachaLocalNotifications();
    }

    /// <summary>After a change that may have opened others.</summary>
    public void RefreshShops(Action next) => Refresh(next, FreshShops, FreshCatalogs);

    /// <summary>After a purchase there is less of them.</summary>
    public void RefreshShopItems(string shopID, Action<List<mShopItem>> next)
        => Refresh(() => next(shopItems.GetValueOrDefault(shopID) ?? []), () => FreshShopItems(shopID));

    /// <summary>
    /// Waiting means next runs only with the fresh list; otherwise a known list may come first and
    /// the fresh one after it.
    /// </summary>
    public void GetShopItemsByShopId(string shopID, bool waitForApiResponse, Action<List<mShopItem>> next)
        => AskForFresh(shopItems, shopID, ApiService.GetShopItems, next, returnKnown: !waitForApiResponse);

    /// <summary>
    /// FreshCatalogs is listed separately because the catalog request within FreshWhole is not
    /// waited for. The rewards are handed on after all parts were tried.
    /// </summary>
    public void BuyShopItem(string itemListID, int count, Action<List<mReward>> next)
        => AskOnce((itemListID, count), () => ApiService.BuyShopItem(itemListID, count),
            rewards => Refresh(() => next(rewards), [FreshShops, FreshCatalogs, .. FreshWhole]));
    public void GetDrawShops(string shopID, Action<List<mDrawShop>> next) => Ask(() => ApiService.GetDrawShops(shopID), next);
    public void GetDrawList(string drawID, Action<mDrawList> next) => Ask(() => ApiService.GetDrawList(drawID), next);

    // ---- purchases for money

    /// <summary>The store may need a moment to tell the server: so long is it asked again, in milliseconds.</summary>
    static readonly int[] VerifyPauses = [300, 600, 1200, 2500, 5000];

    /// <summary>An empty answer after the last round is handed on like any other.</summary>
    public void VerifyIAP(bool retryIfNoItems, Action<List<mReward>> next) => VerifyIAP(retryIfNoItems ? VerifyPauses : [], next);

    void VerifyIAP(int[] pauses, Action<List<mReward>> next) => AskOnce(null, ApiService.VerifyIAP, rewards =>
    {
        // Each empty answer uses up the first pause and passes on the rest. All five make six
        // requests with 9.6 seconds of pauses between them; an empty array means a single request.
        if (rewards.Count == 0 && pauses.Length > 0) Common.Delay(pauses[0], () => VerifyIAP(pauses[1..], next));
        else Refresh(() => next(rewards), [FreshShops, .. FreshWhole]);
    });

    Press? _latePacks;

    /// <summary>
    /// Packs that were paid while nobody was here to take them: asked for once after signing in, without a word. When the line fails,
    /// there is another visit.
    /// </summary>
    public async void TakeLatePacks(Action<List<mReward>> next)
    {
        // The same press serves later tries, so they carry the same mark as the first.
        var press = _latePacks ??= new();
        if (press.isUnderWay) return;
        // Stays set after an answer, even an empty one, so that later calls return above.
        press.isUnderWay = true;
        try
        {
            // Keep throws if the player has signed out meanwhile, so the rewards are not shown to
            // somebody else.
            await Keep(WebService.Marked(press.mark, ApiService.VerifyIAP), rewards =>
            {
                if (rewards.Count > 0) Refresh(() => next(rewards), [FreshShops, .. FreshWhole]);
            });
        }
        catch (Exception e)
        {
            Log.Warn($"Nobody knows about late packs: {e.Message}");
            // Only a lost connection opens the way for another try; after any other failure the
            // flag stays set.
            press.isUnderWay = !Common.IsLost(e);
        }
    }

    // ---- coupons

    public mPlayerCoupon? GetPlayerCouponByName(string couponName) => coupons?.validCoupons.Find(coupon => coupon.data?.name == couponName);
    public void RedeemCoupon(Action next, string couponID, string? pCouponID, string? code)
        => AskOnce((couponID, pCouponID, code), () => ApiService.RedeemCoupon(couponID, pCouponID, code), () => Refresh(next, FreshWhole));
    /// <summary>
    /// Nothing is refreshed here: the caller only gets the token.
    /// </summary>
    public void GetRedeemCouponToken(string couponID, string? pCouponID, string? playerID, string? merchantID, string? code,
        Action<string?> next)
        => AskOnce((couponID, pCouponID, code),
            () => ApiService.GetRedeemCouponToken(couponID, pCouponID, playerID, merchantID, code), next);

    // ---- the shops of the city

    public mRetailCountry? GetRetailCountryByName(string name) => retailData?.countries.Find(country => country.name == name);
    /// <summary>
    /// Searches the regions of all countries in order; if two share a name, the first one counts.
    /// </summary>
    public mRetailRegion? GetRetailRegionByName(string name)
        => retailData?.countries.SelectMany(country => country.regions).FirstOrDefault(region => region.name == name);

    /// <summary>
    /// Fills retailData, without which the two lookups above give null.
    /// </summary>
    public void GetRetails(Action next) => Ask(ApiService.GetRetails, data =>
    {
        retailData = data;
        next();
    });

    public void GetRetailPoint(string retailPointName, Action<mRetailPoint> next)
        => Ask(() => ApiService.GetRetailPoint(retailPointName), next);
    /// <summary>
    /// The reply is held back until the refresh is through, so next can read the renewed player
    /// data alongside it.
    /// </summary>
    public void RedeemRetailCoupon(string couponName, string? retailPointName, Action<mRedeemRetailCouponResponse> next)
        => AskOnce((couponName, retailPointName), () => ApiService.RedeemRetailCoupon(couponName, retailPointName),
            reply => Refresh(() => next(reply), FreshWhole));
    public void RedeemRetailItem(string retailRewardID, string? retailPointName, Action<mRedeemRetailRewardResponse> next)
        => AskOnce((retailRewardID, retailPointName), () => ApiService.RedeemRetailItem(retailRewardID, retailPointName),
            reply => Refresh(() => next(reply), FreshWhole));
    /// <summary>
    /// Unlike the two above, this goes straight to next without a refresh.
    /// </summary>
    public void RedeemAdCoupon(string playerRetailStageAdID, Action next)
        => AskOnce(playerRetailStageAdID, () => ApiService.RedeemAdCoupon(playerRetailStageAdID), next);
    public void GetAdsByStageID(string stageID, Action next) => Ask(() => ApiService.GetAdsByStageID(stageID), next);
}
