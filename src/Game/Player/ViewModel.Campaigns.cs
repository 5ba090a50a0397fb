/*
 * Keeps the player's missions, campaign icons, news, gifts and catalog entries in step with the
 * server. A getter sends its request through Ask or AskOnce, stores the answer in a field shared
 * with the rest of the view model, and then calls next; the lookups read those fields and cope
 * with null, which means that nothing has been loaded yet. Calls that can bring rewards go through
 * AskOnce and pass next on to Refresh, so that the player's data is fetched again.
 */
namespace Streetlore;

// Campaigns, missions, news, gifts and the catalog.
partial class ViewModel
{
    // ---- missions

    public bool missionStatusIsNull => missionStatus is null;
    public mMissionStatus? GetMissionStatusById(string? id) => id is null ? null : missionStatus?.GetValueOrDefault(id);
    public mCampaignMission? GetCampaignByName(string name) => DataCollection.GetCampaignMissionByName(name);

    /// <summary>What a later answer does not mention stays as it was.</summary>
    void HandleMissionStatus(List<mMissionStatus> statusList)
    {
        // Even an empty answer creates the dictionary, so missionStatusIsNull turns false after
        // the first one. AfterAdventure relies on that to decide whether missions have to be
        // fetched too.
        missionStatus ??= [];
        // An entry without an id is skipped, and of two with the same id the later one wins. With
        // m1 and m2 known, an answer of m2 alone replaces m2 and leaves m1.
        foreach (var status in statusList) if (status._id is { } id) missionStatus[id] = status;
    }

    public void GetMissionStatus(string? campaignName, Action next) => Ask(() => ApiService.GetMissionStatus(campaignName), statuses =>
    {
        HandleMissionStatus(statuses);
        next();
    });

    public void CompleteMission(string missionID, Action<mCompleteMissionResult> next)
        => AskOnce(missionID, () => ApiService.CompleteMission(missionID), result =>
        {
            // The statuses in the answer are merged before the refresh begins, so lookups by id
            // already see them while it runs.
            HandleMissionStatus(result.missions);
            Refresh(() => next(result), [FreshMissions, .. FreshWhole]);
        });

    // ---- campaigns

    public mCampaignIcon? GetCampaignIconByName(string name) => campaignIcons?.Find(icon => icon.name == name);
    /// <summary>None, not an empty list, while nobody has asked for them.</summary>
    public List<mCampaignIcon>? GetActiveCampaignIcons()
        => campaignIcons?.FindAll(icon => icon.minTutorialLevel <= player?.tutorialLevel && player?.tutorialLevel <= icon.maxTutorialLevel);

    public void GetCampaignIcons(Action next) => Ask(ApiService.GetCampaignIcons, icons =>
    {
        campaignIcons = icons;
        next();
    });

    public void GetBuildingCampaign(string pointID, Action<mBuildingCampaign> next)
        => AskOnce(pointID, () => ApiService.GetBuildingCampaign(pointID), campaign =>
        {
            // Without a reward nothing of the player's has changed, so the refresh is spared.
            if (campaign.reward is not null) Refresh(() => next(campaign), FreshWhole);
            else next(campaign);
        });

    // ---- by the categories of a fan club

    public List<mNews> GetNewsByFanCategories(List<string?>? fanCategories)
        => news?.FindAll(item => IsOneOf(item.fanCategory, fanCategories)) ?? [];
    public List<mCatalogBook> GetCatalogBooksByFanCategories(List<string?>? fanCategories)
        => DataCollection.GetAllActiveCatalogBooks().FindAll(book => IsOneOf(book.fanCategory, fanCategories));
    public List<mGenericMission> GetGenericMissionsByFanCategories(List<string?>? fanCategories)
        => DataCollection.GetGenericMissions()
            .FindAll(mission => IsOneOf(mission.campaignMission is { } campaign ? campaign.fanCategory
            : mission.snapMission?.fanCategory, fanCategories));

    /// <summary>
    /// A null list matches nothing, but a null entry in the list does match items that have no
    /// category.
    /// </summary>
    static bool IsOneOf(string? category, List<string?>? categories) => categories?.Contains(category) == true;

    // ---- news and gifts: at once with what is known, if wanted, and again with what is new

    public void GetNews(Action next, bool returnIfNotNull) => Ask(() =>
    {
        // Runs inside the request, before anything is sent, so next may be called twice: with the
        // known news and again with the new. If it throws here, the news are not asked for and the
        // error goes the way of a failed request.
        if (returnIfNotNull && news is not null) next();
        return ApiService.GetNews();
    }, list =>
    {
        (news, publicNews) = (list, list.FindAll(item => item.publicCheck));
        Common.UpdateAllRedDots();
        Safely(next);
    }, retry: () => GetNews(next, returnIfNotNull: true));

    public void GetGifts(Action<List<mGift>> next, bool returnIfNotNull) => Ask(() =>
    {
        // There is no retry of its own here, so a second try repeats this whole lambda and hands
        // on the known gifts again.
        if (returnIfNotNull && gifts is not null) next(gifts);
        return ApiService.GetGifts();
    }, list =>
    {
        HandleGifts(list);
        Safely(() => next(list));
    });

    void HandleGifts(List<mGift> list)
    {
        gifts = list;
        Common.UpdateAllRedDots();
    }

    /// <summary>The news have arrived, whatever becomes of the one who wanted them.</summary>
    static void Safely(Action next) { try { next(); } catch (Exception e) { Log.Error("Who asked for news or gifts has failed", e); } }

    public void ClaimGifts(List<mGift> gifts, Action<List<mGift>, List<mReward>> next)
    {
        // The joined ids are the key of the press, so the same gifts in another order count as
        // another press. The parameter hides the field of the same name, hence this.gifts below.
        var ids = gifts.ConvertAll(gift => gift._id);
        AskOnce(string.Join(',', ids), () => ApiService.ClaimGifts(ids), rewards =>
        {
            this.gifts = this.gifts?.FindAll(gift => !ids.Contains(gift._id));         // also if there is no new list
            Refresh(() => next(this.gifts ?? [], rewards), [FreshGifts, .. FreshWhole]);
        });
    }

    public void ClickNews(string newsRewardName, string? fanID, Action<List<mReward>> next)
        => AskOnce(newsRewardName, () => ApiService.ClickNews(newsRewardName, fanID), rewards => Refresh(() => next(rewards), FreshWhole));
    public void GetBuildingNews(Action<List<mBuildingNews>> next) => Ask(ApiService.GetBuildingNews, list => next(buildingNews = list));

    // ---- the catalog

    public mPlayerCatalog? GetUserCatalogByItemId(string? itemId) => itemId is null ? null : playerCatalogs?.GetValueOrDefault(itemId);

    public void GetUserCatalogs(Action next, Action? onError = null) => Ask(ApiService.GetUserCatalogs, list =>
    {
        HandleCatalogs(list);
        next();
    }, onError: onError);

    void HandleCatalogs(List<mPlayerCatalog> list)
    {
        (playerCatalogs ??= []).Clear();
        // Unlike missions, the catalog is replaced as a whole: what the new list lacks is gone.
        // Entries without an item id are left out, and a repeated id keeps its last entry.
        foreach (var entry in list) if (entry.itemID is { } id) playerCatalogs[id] = entry;
    }
}
