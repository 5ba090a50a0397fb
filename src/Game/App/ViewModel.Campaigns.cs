/*
 * Keeps campaigns, mission status, news, gifts, photo missions and merchant links in memory and
 * fetches them from the server. The Get methods with a callback store the reply first and then run
 * the callback, so the plain lookups already see the new data inside it. Methods that change
 * something on the server, such as CompleteMission, ClaimGifts or VoteVarlo, chain the needed
 * reloads and call next at the end of that chain. Mission status is merged by ID, while the other
 * lists are replaced whole.
 */
namespace Streetlore;

// Campaigns, missions, news, gifts, photo missions and merchants.
partial class ViewModel
{
    /// <summary>
    /// Tells "never loaded" from "loaded but empty": HandleMissionStatus creates the dictionary
    /// even for an empty reply. AfterEndGame relies on this to decide whether to load.
    /// </summary>
    public bool missionStatusIsNull => missionStatus is null;
    public mMissionStatus? GetMissionStatusById(string id) => missionStatus?.GetValueOrDefault(id);
    public mCampaignMission? GetCampaignByName(string name) => DataCollection.GetCampaignMissionByName(name);
    public mCampaignIcon? GetCampaignIconByName(string name) => campaignIcons?.Find(icon => icon.name == name);
    /// <summary>
    /// Both bounds are inclusive: an icon from 3 to 5 shows at levels 3, 4 and 5. Without a player
    /// the comparisons with null are false and the list is empty; the result is null only when no
    /// icons are loaded.
    /// </summary>
    public List<mCampaignIcon>? GetActiveCampaignIcons() => campaignIcons?.FindAll(icon => icon.minTutorialLevel <= player?.tutorialLevel && player?.tutorialLevel <= icon.maxTutorialLevel);
    public mPlayerCatalog? GetUserCatalogByItemId(string itemId) => playerCatalogs?.GetValueOrDefault(itemId);
    /// <summary>
    /// A null in fanCategories picks the news that has no category. An empty list picks nothing,
    /// unlike GetShopsByFanCategories, where it means no filter.
    /// </summary>
    public List<mNews> GetNewsByFanCategories(List<string?> fanCategories) => news?.FindAll(item => fanCategories.Contains(item.fanCategory)) ?? [];
    public List<mCatalogBook> GetCatalogBooksByFanCategories(List<string?> fanCategories) => DataCollection.GetAllActiveCatalogBooks().FindAll(book => fanCategories.Contains(book.fanCategory));
    /// <summary>
    /// The campaign mission's category wins, and the photo mission's is used only when that is
    /// null. With neither, the mission matches only if the list contains null.
    /// </summary>
    public List<mGenericMission> GetGenericMissionsByFanCategories(List<string?> fanCategories)
        => DataCollection.GetGenericMissions().FindAll(mission => fanCategories.Contains(mission.campaignMission?.fanCategory ?? mission.snapMission?.fanCategory));

    /// <summary>
    /// Merges instead of replacing: entries the reply does not mention stay, which lets
    /// GetMissionStatus ask for a single campaign without losing the others. A status without an ID
    /// is skipped, and for a repeated ID the last one wins.
    /// </summary>
    void HandleMissionStatus(List<mMissionStatus> statuses)
    {
        missionStatus ??= [];
        foreach (var status in statuses) if (status._id is { } id) missionStatus[id] = status;
    }

    public void GetMissionStatus(string? campaignName, Action next) => Ask(() => ApiService.GetMissionStatus(campaignName), statuses =>
    {
        HandleMissionStatus(statuses);
        next();
    }, () => GetMissionStatus(campaignName, next));

    public void CompleteMission(string missionID, Action<mCompleteMissionResult> next) => Ask(() => ApiService.CompleteMission(missionID), result =>
    {
        HandleMissionStatus(result.missions);
        // The reply's missions are already merged, but the status is asked for again without a
        // campaign name. Then comes the player, and only then next.
        GetMissionStatus(null, () => GetPlayer(() => next(result), true));
    }, () => CompleteMission(missionID, next));

    public void GetCampaignIcons(Action next) => Ask(ApiService.GetCampaignIcons, icons =>
    {
        campaignIcons = icons;
        next();
    }, () => GetCampaignIcons(next));

    public void GetBuildingCampaign(string pointID, Action<mBuildingCampaign> next) => Ask(() => ApiService.GetBuildingCampaign(pointID), campaign =>
    {
        // Only a reply with a reward makes a fetch of the player necessary; otherwise the caller
        // goes on directly.
        if (campaign.reward is not null) GetPlayer(() => next(campaign), true);
        else next(campaign);
    }, () => GetBuildingCampaign(pointID, next));

    /// <summary>What shows a new mark looks again.</summary>
    public static Action UpdateAllRedDots = () => { };

    /// <summary>
    /// Keeps an exception of the caller's callback from reaching the code that handles the reply,
    /// so a broken screen is logged and not mistaken for a failed request.
    /// </summary>
    static void Safely(Action next) { try { next(); } catch (Exception e) { Log.Error("Who asked for news or gifts has failed", e); } }

    /// <summary>At once with what is known, if wanted, and again with what is new.</summary>
    public void GetNews(Action next, bool returnIfNotNull)
    {
        // With news in memory and returnIfNotNull set, next runs twice, now and after the reply.
        // With false it runs only after the reply.
        if (returnIfNotNull && news is not null) next();
        Ask(ApiService.GetNews, list =>
        {
            (news, publicNews) = (list, list.FindAll(item => item.publicCheck));
            // The lists are replaced before the marks are drawn, since a handler looking at news
            // would otherwise still see the old ones. The marks also come before the callback, so
            // its failure cannot hold them up.
            UpdateAllRedDots();
            Safely(next);
        }, () => GetNews(next, true));
    }

    public void GetGifts(Action<List<mGift>> next, bool returnIfNotNull)
    {
        if (returnIfNotNull && gifts is not null) next(gifts);
        Ask(ApiService.GetGifts, list =>
        {
            gifts = list;
            UpdateAllRedDots();
            Safely(() => next(list));
        }, () => GetGifts(next, returnIfNotNull));
    }

    /// <summary>
    /// The gifts are fetched with false so that the callback runs once, with the list left after
    /// claiming. With true it would also run with the old list, and next would be called twice.
    /// </summary>
    public void ClaimGifts(List<mGift> claimed, Action<List<mGift>, List<mReward>> next)
        => Ask(() => ApiService.ClaimGifts(claimed.ConvertAll(gift => gift._id)), rewards => GetGifts(left => GetPlayer(() => next(left, rewards), true), false), () => ClaimGifts(claimed, next));
    public void ClickNews(string newsRewardName, string? fanID, Action<List<mReward>> next) => Ask(() => ApiService.ClickNews(newsRewardName, fanID), rewards => GetPlayer(() => next(rewards), true), () => ClickNews(newsRewardName, fanID, next));
    public void GetBuildingNews(Action<List<mBuildingNews>> next) => Ask(ApiService.GetBuildingNews, list => next(buildingNews = list), () => GetBuildingNews(next));

    public void GetUserCatalogs(Action next) => Ask(ApiService.GetUserCatalogs, list =>
    {
        // Starts from an empty dictionary, so an entry missing from the reply disappears. Entries
        // without an itemID are left out, as they could not be looked up.
        playerCatalogs = [];
        foreach (var entry in list) if (entry.itemID is { } id) playerCatalogs[id] = entry;
        next();
    }, () => GetUserCatalogs(next));

    // ---- photo missions

    public bool snapCampaignsIsNull => snapCampaigns is null;
    public List<mSnapCampaign> GetActiveSnapCampaigns() => snapCampaigns?.FindAll(campaign => campaign.IsActive) ?? [];

    public void GetSnapCampaigns(Action next) => Ask(ApiService.GetSnapCampaigns, list =>
    {
        snapCampaigns = list;
        next();
    }, () => GetSnapCampaigns(next));

    /// <summary>
    /// Asks the server on each call; the list is stored under the campaign on its way to next.
    /// </summary>
    public void GetSnapMissions(string campaignID, Action<List<mSnapCampaignDetail>> next)
        => Ask(() => ApiService.GetSnapMissions(campaignID), list => next(snapCampaignDetails[campaignID] = list), () => GetSnapMissions(campaignID, next));

    /// <summary>The pictures go up side by side and keep their order.</summary>
    public void SubmitSnapMission(string campaignID, string snapMissionID, List<byte[]> images, JsonObject body, Action<List<mSnapCampaignDetail>> next)
        => Ask(async () =>
        {
            // ConvertAll starts the uploads together and WhenAll waits for them, giving the
            // addresses in the order of the images. If one upload fails the await throws and the
            // mission is not submitted; the retry then uploads the images anew.
            var addresses = await Task.WhenAll(images.ConvertAll(image => ApiService.UploadImage(image, "snapCampaign")));
            await ApiService.SubmitSnapMission(snapMissionID, [.. addresses], body);
        }, () => GetSnapMissions(campaignID, next), () => SubmitSnapMission(campaignID, snapMissionID, images, body, next));

    /// <summary>
    /// The missionID is handed to GetSnapMissions as the campaign's ID, so that is what callers
    /// have to pass; the reset itself uses only snapMissionID.
    /// </summary>
    public void ResetSnapMission(string missionID, string snapMissionID, Action<List<mSnapCampaignDetail>> next)
        => Ask(() => ApiService.ResetSnapMission(snapMissionID), () => GetSnapMissions(missionID, next), () => ResetSnapMission(missionID, snapMissionID, next));

    /// <summary>
    /// Ends like a stage: AfterEndGame loads mission status if needed and fetches the player before
    /// next runs.
    /// </summary>
    public void SnapCheckIn(string snapCheckinID, double latitude, double longitude, string? imageURL, bool saved, Action<mEndGameResult> next)
        => Ask(() => ApiService.SnapCheckIn(snapCheckinID, latitude, longitude, imageURL, saved), result => AfterEndGame(result, next), () => SnapCheckIn(snapCheckinID, latitude, longitude, imageURL, saved, next));

    // ---- merchants and votes

    public bool isLinkedMerchant(string merchantName) => getPlayerMembership(merchantName) is not null;
    /// <summary>
    /// Looks through the player's memberships by the merchant's name. IslinkedMerchant, which
    /// differs from isLinkedMerchant only in one capital, works with records by merchant ID
    /// instead.
    /// </summary>
    public mPlayerMembership? getPlayerMembership(string merchantName) => memberships?.Find(membership => membership.data?.name == merchantName);
    public void LinkMembership(string merchantName, string loginName, string password, Action next) => Ask(() => ApiService.LinkMembership(merchantName, loginName, password), () => GetPlayer(next, false), () => LinkMembership(merchantName, loginName, password, next));
    public void Referral(string valueFieldName, string value, string displayID, string merchantName, Action next) => Ask(() => ApiService.Referral(valueFieldName, value, displayID, merchantName), next, () => Referral(valueFieldName, value, displayID, merchantName, next));

    public void SetMerchantRecord(string merchantID, string recordName, string info, Action<mReward?> callback) => Ask(() => ApiService.SetMerchantRecord(merchantID, recordName, info), reward =>
    {
        // Remembered under the same key that IslinkedMerchant builds, so a later question there is
        // answered without a request. Both have to change together.
        linkedMerchants[$"{merchantID}_{recordName}"] = true;
        // A reward counts only if it has a rewardID. Anything else reaches the callback as null,
        // and the player is not fetched.
        if (reward?.rewardID.NotEmpty() == true) GetPlayer(() => callback(reward), true);
        else callback(null);
    }, () => SetMerchantRecord(merchantID, recordName, info, callback));

    public void GetMerchantsRecord(string merchantID, string recordName, Action<bool> callback)
        => Ask(() => ApiService.GetMerchantsRecord(merchantID, recordName), reply => callback(reply.record.valid), () => GetMerchantsRecord(merchantID, recordName, callback));

    public void IslinkedMerchant(string merchantID, string recordName, Action<bool> callback)
    {
        var key = $"{merchantID}_{recordName}";
        // A stored false is an answer too and is returned just as directly. It turns to true when
        // SetMerchantRecord succeeds for the same merchant and record.
        if (linkedMerchants.TryGetValue(key, out var known))
        {
            callback(known);
            return;
        }
        LoadingUI.Instance.Show(1);
        GetMerchantsRecord(merchantID, recordName, valid =>
        {
            linkedMerchants[key] = valid;
            LoadingUI.Instance.Hide(1);
            callback(valid);
        });
    }

    public List<mPlayerItem> GetVarloTickets() => inventory.FindAll(item => item.data?.type == Item.Type.rhqej4201);
    /// <summary>
    /// Counts as expired whenever the end is unknown: no instance, no config or a date that cannot
    /// be parsed. At the exact moment of expiry it is still open, since only a later time is past
    /// it.
    /// </summary>
    public static bool IsVarloExpired() => !HasInstance || Instance.gameConfigs?.varlo is not { } varlo || !DateTime.TryParse(varlo.settings.expiryDate, out var expiry) || Common.GetCurrentTime() > expiry;
    /// <summary>
    /// Reads the data stored by GetVarloUserInfo, so before the first load the answer is false even
    /// for a player who has voted.
    /// </summary>
    public static bool IsVarloVoted() => HasInstance && Instance.varloVoteData?.votes is { Count: > 0 };

    public void GetVarloUserInfo(Action next) => Ask(ApiService.GetVarloUserInfo, data =>
    {
        varloVoteData = data;
        next();
    }, () => GetVarloUserInfo(next));

    /// <summary>
    /// The vote data is loaded again before next, so IsVarloVoted reflects the server's view by
    /// then.
    /// </summary>
    public void VoteVarlo(string merchantID, string recordName, List<mPlayerItem> selectedItems, string firstName, string lastName, string email, string phone, bool optIn, bool promoOptIn, Action next)
        => Ask(() => ApiService.VoteVarlo(merchantID, recordName, selectedItems, firstName, lastName, email, phone, optIn, promoOptIn), () => GetVarloUserInfo(next),
            () => VoteVarlo(merchantID, recordName, selectedItems, firstName, lastName, email, phone, optIn, promoOptIn, next));
}
