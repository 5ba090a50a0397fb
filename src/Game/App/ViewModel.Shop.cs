/*
 * Looks up shops, coupons and retail places in memory and carries out purchases, redemptions,
 * citizens' tasks and the calls for the home. A purchase ends in a chain of reloads, and next gets
 * the rewards only when the last one is through. VerifyIAP repeats itself in a coroutine while the
 * store has nothing to report. Most of the home's requests run through AskBehindCover, which pairs
 * showing and hiding a cover around Ask.
 */
using System.Collections;

namespace Streetlore;

// Shops, purchases, coupons, the home and the citizens' tasks.
partial class ViewModel
{
    public mShop? GetShopById(string shopID) => shops?.Find(shop => shop.id == shopID);
    public mShop? GetShopByName(string shopName) => shops?.Find(shop => shop.name == shopName);
    public List<mShop> GetActiveShops() => shops?.FindAll(shop => shop.IsActive()) ?? [];
    /// <summary>
    /// With an empty type this gives a copy of the whole list and does not test IsActive; only a
    /// given type narrows the active shops. The copy lets callers sort or trim it without touching
    /// shops.
    /// </summary>
    public List<mShop> GetActiveShops(string? type) => type.IsEmpty() ? [.. shops ?? []] : GetActiveShops().FindAll(shop => shop.type == type);
    public List<mShop> GetActiveShops(string type, string brandID) => GetActiveShops().FindAll(shop => shop.type == type && shop.brandID == brandID);
    /// <summary>
    /// A null or empty list of categories means no filter. With categories given, a null among them
    /// picks the shops without one.
    /// </summary>
    public List<mShop> GetShopsByFanCategories(string? type, List<string?>? fanCategories) => GetActiveShops(type).FindAll(shop => fanCategories is not { Count: > 0 } || fanCategories.Contains(shop.fanCategory));
    /// <summary>
    /// Searches only validCoupons, so a coupon held elsewhere in coupons is not found.
    /// </summary>
    public mPlayerCoupon? GetPlayerCouponByName(string couponName) => coupons?.validCoupons.Find(coupon => coupon.data?.name == couponName);
    public mRetailCountry? GetRetailCountryByName(string name) => retailData?.countries.Find(country => country.name == name);
    /// <summary>
    /// Goes through the countries in order and takes the first region of that name; the same name
    /// in a later country is not reached.
    /// </summary>
    public mRetailRegion? GetRetailRegionByName(string name) => retailData?.countries.SelectMany(country => country.regions).FirstOrDefault(region => region.name == name);

    public void GetShops(Action next, bool returnIfNotNull)
    {
        // An empty list does not count as known, so next then waits for the reply. With shops in
        // memory next runs twice, which is why chains such as BuyShopItem pass false.
        if (returnIfNotNull && shops is { Count: > 0 }) next();
        Ask(ApiService.GetShops, list =>
        {
            shops = list;
            next();
        }, () => GetShops(next, returnIfNotNull));
    }

    public void GetShopItemsByShopId(string shopID, bool waitForApiResponse, Action<List<mShopItem>> next)
    {
        // Without waiting, a known list is handed over at once and the fresh one follows, so next
        // can run twice. With waitForApiResponse it runs only with the server's list.
        if (!waitForApiResponse && shopItems.TryGetValue(shopID, out var known)) next(known);
        Ask(() => ApiService.GetShopItems(shopID), list => next(shopItems[shopID] = list), () => GetShopItemsByShopId(shopID, waitForApiResponse, next));
    }

    /// <summary>
    /// Shops, catalogs and player are loaded in turn, so limits, collection and inventory are fresh
    /// when next shows the rewards. The false keeps GetShops from calling back early and running
    /// the rest of the chain twice.
    /// </summary>
    public void BuyShopItem(string itemListID, int count, Action<List<mReward>> next)
        => Ask(() => ApiService.BuyShopItem(itemListID, count), rewards => GetShops(() => GetUserCatalogs(() => GetPlayer(() => next(rewards), true)), false), () => BuyShopItem(itemListID, count, next));
    public void GetDrawShops(string shopID, Action<List<mDrawShop>> next) => Ask(() => ApiService.GetDrawShops(shopID), next, () => GetDrawShops(shopID, next));
    public void GetDrawList(string drawID, Action<mDrawList> next) => Ask(() => ApiService.GetDrawList(drawID), next, () => GetDrawList(drawID, next));

    /// <summary>
    /// One pause in seconds for each repeat, 9.6 in all. The length of the array also sets the
    /// number of repeats, so adding a value adds a round.
    /// </summary>
    static readonly float[] VerifyPauses = [0.3f, 0.6f, 1.2f, 2.5f, 5];

    /// <summary>The store may need a moment: a few rounds with growing pauses, then an empty answer.</summary>
    public void VerifyIAP(bool retryIfNoItems, Action<List<mReward>> next) => VerifyIAP(retryIfNoItems, next, 0);

    /// <summary>
    /// The round counts the repeats made so far and travels along in the retry, so asking again
    /// after a failure does not start the pauses anew.
    /// </summary>
    void VerifyIAP(bool retryIfNoItems, Action<List<mReward>> next, int round) => Ask(ApiService.VerifyIAP, rewards =>
    {
        // Rounds 0 to 4 can wait and ask again; round 5 finds no pause left and goes on with the
        // empty list. That makes six rounds at most. With retryIfNoItems false the first answer is
        // final, empty or not.
        if (retryIfNoItems && rewards.Count == 0 && round < VerifyPauses.Length) StartRoutine(VerifyLater());
        else GetShops(() => GetPlayer(() => next(rewards), true), false);

        IEnumerator VerifyLater()
        {
            // Waits in a coroutine, so the game keeps running during the pause. The index is
            // within the array because the caller has tested the round against its length.
            yield return Wait.Seconds(VerifyPauses[round]);
            VerifyIAP(retryIfNoItems, next, round + 1);
        }
    }, () => VerifyIAP(retryIfNoItems, next, round));

    public void RedeemCoupon(Action next, string couponID, string pCouponID, string? code) => Ask(() => ApiService.RedeemCoupon(couponID, pCouponID, code), () => GetPlayer(next, true), () => RedeemCoupon(next, couponID, pCouponID, code));
    public void GetRedeemCouponToken(string couponID, string pCouponID, string playerID, string merchantID, string? code, Action<string?> next)
        => Ask(() => ApiService.GetRedeemCouponToken(couponID, pCouponID, playerID, merchantID, code), next, () => GetRedeemCouponToken(couponID, pCouponID, playerID, merchantID, code, next));

    public void GetRetails(Action next) => Ask(ApiService.GetRetails, data =>
    {
        retailData = data;
        next();
    }, () => GetRetails(next));

    public void GetRetailPoint(string retailPointName, Action<mRetailPoint> next) => Ask(() => ApiService.GetRetailPoint(retailPointName), next, () => GetRetailPoint(retailPointName, next));
    public void RedeemRetailCoupon(string couponName, string? retailPointName, Action<mRedeemRetailCouponResponse> next)
        => Ask(() => ApiService.RedeemRetailCoupon(couponName, retailPointName), reply => GetPlayer(() => next(reply), true), () => RedeemRetailCoupon(couponName, retailPointName, next));
    public void RedeemRetailItem(string retailRewardID, string? retailPointName, Action<mRedeemRetailRewardResponse> next)
        => Ask(() => ApiService.RedeemRetailItem(retailRewardID, retailPointName), reply => GetPlayer(() => next(reply), true), () => RedeemRetailItem(retailRewardID, retailPointName, next));
    public void RedeemAdCoupon(string playerRetailStageAdID, Action next) => Ask(() => ApiService.RedeemAdCoupon(playerRetailStageAdID), next, () => RedeemAdCoupon(playerRetailStageAdID, next));
    public void GetAdsByStageID(string stageID, Action next) => Ask(() => ApiService.GetAdsByStageID(stageID), next, () => GetAdsByStageID(stageID, next));

    // ---- citizens and wallets

    public int GetFinishedTaskCount() => nftTasks?.Count(task => task.IsInProgress && task.IsDone) ?? 0;
    public string GetCitizenDescription(string? collectionName) => gameConfigs?.citizenDescriptions.Find(entry => entry.name == collectionName)?.description.GetValue() ?? "";
    public List<mPlayerItem> GetCitizenTaskItemsFromInventory() => inventory.FindAll(item => item.data?.GetAttribute(ItemAttributeKey.citizen_task) is not null);

    public void GetNftTasks(Action next) => Ask(ApiService.GetNftTasks, list =>
    {
        nftTasks = list;
        next();
    }, () => GetNftTasks(next));

    /// <param name="items">For each citizen the items it takes along.</param>
    public void AssignNftTask(string citizenTaskID, List<mCitizen> citizens, List<List<mPlayerItem>> items, Action next)
    {
        // Built from the arguments on each call, so the retry makes a new list instead of sending
        // the old one again.
        var team = new JsonList();
        for (var i = 0; i < citizens.Count; i++)
        {
            var along = new JsonList();
            // Items belong to citizens by index. A shorter list is allowed: with two citizens and
            // one list of items, the second citizen gets an empty one. Each entry counts as 1
            // whatever the player's stock, so taking two of a kind needs two entries.
            foreach (var item in items.ElementAtOrDefault(i) ?? []) along.Add(new JsonObject { ["itemID"] = item.itemID, ["count"] = 1 });
            // Two different IDs: citizen.id belongs to the citizen itself, the outer id to the
            // player's entry for it.
            team.Add(new JsonObject { ["citizenID"] = citizens[i].citizen.id, ["playerCitizenID"] = citizens[i].id, ["items"] = along });
        }
        // The player is fetched before the tasks here, and both are in before next runs.
        Ask(() => ApiService.AssignNftTask(citizenTaskID, team), () => GetPlayer(() => GetNftTasks(next), true), () => AssignNftTask(citizenTaskID, citizens, items, next));
    }

    public void CompleteNftTask(string playerCitizenTaskID, Action<mNftTaskResult> next) => Ask(() => ApiService.CompleteNftTask(playerCitizenTaskID), result => GetNftTasks(() => GetPlayer(() => next(result), true)), () => CompleteNftTask(playerCitizenTaskID, next));
    public void CheckPlayerWallet(Action<mPlayerWalletCheck> next) => Ask(ApiService.CheckPlayerWallet, next, () => CheckPlayerWallet(next));
    public void UnlinkMetaMask(string walletId, Action next) => Ask(() => ApiService.UnlinkMetaMask(walletId), () => GetPlayer(next, false), () => UnlinkMetaMask(walletId, next));

    // ---- the home

    /// <summary>Behind a cover of its own, which every end takes away.</summary>
    void AskBehindCover<T>(Func<Task<T>> request, Action<T> next, Action retry)
    {
        // Shown once for each attempt and hidden once on either outcome. A retry comes through
        // this method again and so shows its own cover; an added way out has to hide it too.
        LoadingUI2.Instance.Show(1);
        Ask(request, result =>
        {
            // Hidden before next, so a callback that starts another covered request does not have
            // its cover taken away by this one.
            LoadingUI2.Instance.Hide(1);
            next(result);
        }, retry, onFailure: e =>
        {
            // Passing onFailure puts the error in the hands of this method, so it has to report it
            // itself; HandleError gets the retry to offer another attempt.
            LoadingUI2.Instance.Hide(1);
            Common.HandleError(e, retry);
        });
    }

    /// <summary>
    /// Turns a request without a result into one that yields a dummy true, so showing and hiding
    /// the cover stay in a single place.
    /// </summary>
    void AskBehindCover(Func<Task> request, Action next, Action retry) => AskBehindCover(async () => { await request(); return true; }, _ => next(), retry);

    public void GetBoxHomeProfileData(Action<mBoxHomeRoomData> next) => AskBehindCover(ApiService.GetBoxHomeProfileData, next, () => GetBoxHomeProfileData(next));
    public void GetBoxHomeByCode(string roomId, Action<mBoxHomeOtherProfileData> next) => AskBehindCover(() => ApiService.GetBoxHomeByCode(roomId), next, () => GetBoxHomeByCode(roomId, next));
    /// <summary>
    /// Uses plain Ask and so shows no cover, but unlike its neighbours it can tell the caller of a
    /// failure through onError. The player is fetched before next.
    /// </summary>
    public void SaveBoxHome(string? roomID, JsonList furniture, JsonList citizens, Action next, Action? onError = null)
        => Ask(() => ApiService.SaveBoxHome(roomID, furniture, citizens), () => GetPlayer(next, false), () => SaveBoxHome(roomID, furniture, citizens, next, onError), onError);
    public void AddBoxHomeToAddressBook(string? type, string? data, string? friendID, Action next) => AskBehindCover(() => ApiService.AddBoxHomeToAddressBook(type, data, friendID), next, () => AddBoxHomeToAddressBook(type, data, friendID, next));
    public void RemoveBoxHomeToAddressBook(string? type, string? connectionID, Action next) => AskBehindCover(() => ApiService.RemoveBoxHomeToAddressBook(type, connectionID), next, () => RemoveBoxHomeToAddressBook(type, connectionID, next));
    public void GetBoxHomeAddressBook(Action<mBoxOneHomeFdsData> next) => AskBehindCover(ApiService.GetBoxHomeAddressBook, next, () => GetBoxHomeAddressBook(next));
}
