/*
 * Answers questions about held items, stats, the hotbar and free explores from state in memory,
 * and wraps the server calls for stages, items and the map. A call typically hands Ask a request,
 * a success callback and a closure that repeats the same method with the same arguments. Where a
 * reply can change what the player owns, the caller's next is usually passed through GetPlayer, so
 * it follows the refresh. A stage runs from StartAdventure to OnStartAdventure, which keeps the
 * adventure, and ends in PoiEndGame, which reports it and drops it. Zones on the map report with
 * their own data but share Report and AfterEndGame with stages.
 */
namespace Streetlore;

// Stages, items, the hotbar and the map.
partial class ViewModel
{
    // ---- what the player holds

    public mPlayerItem? GetPlayerItem(string? itemID) => itemID is null ? null : inventory.Find(item => item.itemID == itemID);
    /// <summary>
    /// A null ID or an item that is not held counts as 0. With two entries of the same ID only the
    /// first is read.
    /// </summary>
    public int GetPlayerItemCount(string? itemID) => GetPlayerItem(itemID)?.count ?? 0;
    /// <summary>
    /// Compares the enum's name as text, so case matters; an item without data yields null and
    /// cannot match.
    /// </summary>
    public List<mPlayerItem> GetPlayerItems(string type) => inventory.FindAll(item => item.data?.type.ToString() == type);
    public void UpdatePlayerItemCount(string itemID, int count) => GetPlayerItem(itemID)?.SetCount(count);
    /// <summary>
    /// The count stops at zero: 3 held and 5 taken gives 0, not -2. The loop itself drops no entry
    /// from the inventory.
    /// </summary>
    public void ReduceInventoryItem(string itemId, int reduceCount) { foreach (var item in inventory) if (item.itemID == itemId) item.SetCount(Math.Max(0, item.count - reduceCount)); }

    /// <summary>
    /// Row comes first here but column comes first in SetHotbar; both are ints, so a swap still
    /// compiles. A slot emptied by SetHotbar stays in the list without an itemID, and the last
    /// condition makes it read as null, just like a slot that was never set.
    /// </summary>
    public mHotbar? GetHotbar(int rowIndex, int slotIndex) => hotbar?.Find(slot => slot.row == rowIndex && slot.column == slotIndex && slot.itemID.NotEmpty());
    /// <summary>
    /// The test for an empty ID comes first because a null ID would otherwise match the emptied
    /// slots that stay in the list.
    /// </summary>
    public List<mHotbar> GetHotbars(string? itemID) => itemID.IsEmpty() ? [] : hotbar?.FindAll(slot => slot.itemID == itemID) ?? [];

    /// <summary>Puts an item into a slot, or nothing to empty it.</summary>
    public void SetHotbar(int column, int row, string? itemID, bool save)
    {
        hotbar ??= [];
        // Changing the entry already there keeps a slot from getting a second one, which the
        // first-match lookup in GetHotbar would not see.
        if (hotbar.Find(slot => slot.column == column && slot.row == row) is { } known) known.itemID = itemID;
        else hotbar.Add(new() { column = column, row = row, itemID = itemID });
        // UpdateHotBar comes back to this method with save set to false. With true there, the two
        // would call each other without end.
        if (save) UpdateHotBar([new() { column = column, row = row, itemID = itemID }], () => { });
    }

    public mPlayerStat? GetPlayerStat(string statName) => stats?.Find(stat => stat.statName == statName);
    public mPlayerStat? GetPlayerSkillByName(string skillName) => GetPlayerStat(skillName);
    public int GetPlayerSkillLevelByName(string skillName) => GetPlayerStat(skillName)?.points ?? 0;
    public int GetCurrentHp() => GetPlayerStat("hp")?.currentVal ?? 0;
    /// <summary>
    /// Base plus multiplier times the stat's points, rounded down: a base of 100, a multiplier of
    /// 2.5 and 3 points give 107.5, so 107. Without the stat, its data or its maxData the result is
    /// 0.
    /// </summary>
    public int GetMaxHp() => GetPlayerStat("hp") is { data.maxData: { } most } stat ? (int)MathF.Floor(most.baseValue + most.multiplier * stat.points) : 0;
    public int GetHungryPoint() => 100;

    // ---- stages

    public void StartAdventure(mPoiStage stage, Action<mAdventure> next) => Ask(() => ApiService.GetSceneData(stage._id ?? ""), next, () => StartAdventure(stage, next));
    public void StartQrStage(string stageID, string sceneID, Action<mAdventure> next) => Ask(() => ApiService.StartQrStage(stageID, sceneID), next, () => StartQrStage(stageID, sceneID, next));
    public void EnterGatewayStage(string gatewayStageID, Action<mGatewayResultStage> next) => Ask(() => ApiService.EnterGatewayStage(gatewayStageID), next, () => EnterGatewayStage(gatewayStageID, next));
    public void StartGatewayStage(string stageID, string sceneID, string sessionID, Action<mAdventure> next) => Ask(() => ApiService.StartGatewayStage(stageID, sceneID, sessionID), next, () => StartGatewayStage(stageID, sceneID, sessionID, next));
    /// <summary>
    /// The Start methods only hand the adventure to their callback. PoiEndGame takes key, scene
    /// data and type from this field, so it has to be set before the end is reported; otherwise the
    /// report carries no key and type 0.
    /// </summary>
    public void OnStartAdventure(mAdventure adventure) => this.adventure = adventure;

    public void Redeem(string code, string? codeSecond, Action<mScanResult> next, Action? onFail = null) => RedeemWithPointId(code, codeSecond, null, next, onFail);

    public void RedeemWithPointId(string code, string? codeSecond, string? pointId, Action<mScanResult> next, Action? onFail = null)
        => Ask(() => ApiService.Redeem(code, codeSecond, pointId, MyLocationService.Latitude, MyLocationService.Longitude), result =>
        {
            // A gift changes what the player holds, so the player data is fetched before the
            // caller hears of the result.
            if (result.isGift) GetPlayer(() => next(result), true);
            else next(result);
        }, () => RedeemWithPointId(code, codeSecond, pointId, next, onFail), onFail);

    /// <summary>One after the other; an empty code is nothing to ask for.</summary>
    public void RedeemMany(List<string> codes, Action<List<mScanResult>> next, List<mScanResult>? results = null)
    {
        // The first caller leaves results out; the later rounds hand on the same list, so the
        // answers gather in it.
        results ??= [];
        // Each round deals with the first code and passes on a copy of the rest, so the caller's
        // list stays as it was. For "A", "", "B" it redeems A, skips the blank, redeems B and
        // calls next with two results. The results can therefore be fewer than the codes and do
        // not line up with them by index.
        if (codes.Count == 0) next(results);
        else if (codes[0] == "") RedeemMany(codes[1..], next, results);
        else Redeem(codes[0], null, result =>
        {
            results.Add(result);
            RedeemMany(codes[1..], next, results);
        });
    }

    /// <summary>
    /// Builds the body for stages and zones alike. A zone has no score, steps, tutorial or point,
    /// and passes 0 and nulls for them.
    /// </summary>
    static Body Report(JsonObject actionReport, string? key, int adventureTypeID, string? sceneData, int score, JsonObject? stepData, JsonObject? tutorial, string? pointID)
    {
        var body = new Body();
        foreach (var (name, value) in actionReport) body.values[name] = value;
        body.Add("key", key);
        body.Add("sceneData", sceneData);
        body.Add("adventureTypeID", adventureTypeID);
        body.Add("score", score);
        body.Add("stepData?", stepData);
        // Written by indexer after the report, so a tutorial entry replaces one of the same name
        // already in body.values. A null tutorial adds nothing.
        foreach (var (name, value) in tutorial ?? []) body.values[name] = value;
        body.Add("pointID?", pointID);
        return body;
    }

    /// <summary>Hands in what happened, once. The scene goes back exactly as it came.</summary>
    public void PoiEndGame(JsonObject actionReport, Action<mEndGameResult> next, int score, JsonObject? stepData, JsonObject? tutorInfo, string? pointID)
        => Ask(() => ApiService.EndGame(Report(actionReport, adventure?.key, adventure?.scene?.adventureTypeID ?? 0, adventure?.stringData, score, stepData, tutorInfo, pointID)), result =>
        {
            // Cleared only once the server has answered. The retry reads the key and the scene
            // data from this field again, so clearing it earlier would send an empty report.
            adventure = null;
            AfterEndGame(result, next);
        }, () => PoiEndGame(actionReport, next, score, stepData, tutorInfo, pointID));

    public void AdventureHereEndGame(mAdventureHereZone zone, JsonObject actionReport, Action<mEndGameResult> next)
        => Ask(() => ApiService.EndGame(Report(actionReport, zone.key, zone.adventureTypeID, zone.stringData, 0, null, null, null)),
            result => AfterEndGame(result, next), () => AdventureHereEndGame(zone, actionReport, next));

    void AfterEndGame(mEndGameResult result, Action<mEndGameResult> next)
    {
        // The player is fetched last on both paths, so next runs after mission status and player
        // are up to date with the result.
        void Refresh() => GetPlayer(() => next(result), true);
        // Mission status is loaded here only if the result touches a campaign and no status has
        // been loaded yet; one already in memory does not cause a request at this point.
        if (result.related.campaignNames.Count > 0 && missionStatusIsNull) GetMissionStatus(null, Refresh);
        else Refresh();
    }

    public void GetStageComments(string stageID, Action next) => Ask(() => ApiService.GetStageComments(stageID), next, () => GetStageComments(stageID, next));

    /// <summary>The slots change here first; the server hears of it afterwards.</summary>
    public void UpdateHotBar(List<mHotbar> changes, Action next)
    {
        foreach (var change in changes) SetHotbar(change.column, change.row, change.itemID, false);
        // The caller goes on before the request is even made, so next says nothing about whether
        // the server accepted the change.
        next();
        // The retry sets the same slots to the same values again and also calls next again, so
        // next has to bear being run more than once.
        Ask(() => ApiService.UpdateHotBar(changes), () => { }, () => UpdateHotBar(changes, next));
    }

    public void UseItems(string inventoryID, int count, Action<mUseItemsResult> next, Action onUpdatedPlayer) => Ask(() => ApiService.UseItems(inventoryID, count), result =>
    {
        // The result is shown first and the player is fetched afterwards; onUpdatedPlayer marks
        // the moment when the new counts are in.
        next(result);
        GetPlayer(onUpdatedPlayer, false);
    }, () => UseItems(inventoryID, count, next, onUpdatedPlayer));

    public void GetItemStatistics(string itemID, Action<mItemStatistics> next)
    {
        // With a known entry next runs twice, at once with the old numbers and again with the
        // fresh ones, so callers must be able to redraw.
        if (itemStatistics.TryGetValue(itemID, out var known)) next(known);
        Ask(() => ApiService.GetItemStatistics(itemID), fresh => next(itemStatistics[itemID] = fresh), () => GetItemStatistics(itemID, next));
    }

    public void GetActionLimit(string actionName, Action<mActionLimit> next) => Ask(() => ApiService.GetActionLimit(actionName), next, () => GetActionLimit(actionName, next));

    // ---- free explores of the map

    IEnumerable<mMapDataActionLimit> ExploreLimits => mapDataActionLimits?.Where(limit => mapActionLimits?.Contains(limit.name) == true) ?? [];
    /// <summary>
    /// Each limit is cut off at zero before adding up, so an overdrawn one cannot eat into another:
    /// 5 allowed with 7 used gives 0, 3 allowed with 1 used gives 2, and the sum is 2.
    /// </summary>
    public int GetExploreFreeCount() => ExploreLimits.Sum(limit => Math.Max(0, limit.limitCount - limit.total));
    public bool IsExploreFree() => GetExploreFreeCount() > 0;
    /// <summary>
    /// True from eight hours before nextDayChange: for 16:00 that is from 08:00 on. The test
    /// against default must come first, since taking hours off the smallest date would throw.
    /// </summary>
    public bool NeedUpdateFreeExploreCount() => ExploreLimits.Any(limit => limit.nextDayChange != default && limit.nextDayChange.AddHours(-8) <= Common.GetCurrentTime());

    // ---- the map

    public void GetMapData(float lat, float lng, Action<mMapData> next) => Ask(() => ApiService.GetMapData(lat, lng, null), data =>
    {
        // Stored before next runs, so the free explore counts read in the callback already come
        // from this reply.
        mapDataActionLimits = data.actionLimits;
        next(data);
    }, () => GetMapData(lat, lng, next));

    public void GetAdventureHereData(List<JsonObject> points, Action<mAdventureHere> next) => Ask(() => ApiService.GetAdventureHereData(MyLocationService.Latitude, MyLocationService.Longitude, points), here =>
    {
        if (here.rewards is { Count: > 0 }) GetPlayer(() => next(here), true);
        else next(here);
    }, () => GetAdventureHereData(points, next));

    const int MostPlayedZones = 50;

    public void StartZone(string cellID, string key) => Ask(() => ApiService.StartZone(cellID, key), () =>
    {
        // The key moves to the end, so the list runs from oldest to newest without repeats: a, b,
        // c played again at a becomes b, c, a. Blank entries drop out on the way.
        playedZoneKeys = [.. (playedZoneKeys ?? []).Where(known => known != "" && known != key), key];
        // One removal is enough for a list within the limit, as a call adds one key at most: the
        // 51st pushes out the oldest.
        if (playedZoneKeys.Count > MostPlayedZones) playedZoneKeys.RemoveAt(0);
        // The storage key ends in the player's ID, so players on one device keep separate lists.
        // The keys are joined by commas and so must not contain one.
        StorageService.SetString(StorageService.playedZoneKeysKey + player?._id, string.Join(',', playedZoneKeys));
    }, () => StartZone(cellID, key), Common.RestartGame);

    public void GetPoiInfo(string pointID, Action<mPoiInfo> next)
    {
        // As with the item statistics, a known entry makes next run twice: now with the stored
        // info, later with the fresh one.
        if (poiInfos.TryGetValue(pointID, out var known)) next(known);
        Ask(() => ApiService.GetPoiInfo(pointID), fresh => next(poiInfos[pointID] = fresh), () => GetPoiInfo(pointID, next));
    }

    /// <summary>Events are a bonus: when they cannot be had, nobody is told.</summary>
    public void GetMapEvents(Action<mMapEvent> next) => Ask(() => ApiService.GetMapEvents(MyLocationService.Latitude, MyLocationService.Longitude), next, () => { }, onFailure: e => Log.Warn($"No map events: {e.Message}"));

    public void TriggerMapEvent(mMapEventData data, Action<List<mReward>?> next) => Ask(() => ApiService.TriggerMapEvent(data._id ?? ""), rewards =>
    {
        AnalyticsService.DoEvent(data._id);
        // Here next runs before the player is fetched, so it must not count on the rewards being
        // in the inventory yet.
        next(rewards);
        GetPlayer(() => { }, true);
    }, () => TriggerMapEvent(data, next));

    public void GetPlayerMapTreasure(Action next) => Ask(ApiService.GetPlayerMapTreasure, auth =>
    {
        HandleAuthData(auth, false, true);
        next();
    }, () => GetPlayerMapTreasure(next));

    /// <summary>The map on the screen fetches its data again, when there is one.</summary>
    public static Action<Action> RefreshMap = next => next();

    /// <summary>
    /// The caller's next travels through GetPlayer and then RefreshMap. Whatever is assigned to
    /// RefreshMap has to call the action it gets, or next is never reached.
    /// </summary>
    public void AddMapTreasure(string itemID, float lat, float lng, JsonObject mapTreasurePointData, Action next)
        => Ask(() => ApiService.AddMapTreasure(itemID, lat, lng, mapTreasurePointData), () => GetPlayer(() => RefreshMap(next), true), () => AddMapTreasure(itemID, lat, lng, mapTreasurePointData, next));
    public void MapTreasuresClaimOwnerRewards(string? pointID, Action<List<mReward>> next)
        => Ask(() => ApiService.MapTreasuresClaimOwnerRewards(pointID), rewards => GetPlayer(() => RefreshMap(() => next(rewards)), true), () => MapTreasuresClaimOwnerRewards(pointID, next));
    public void MapTreasuresClaimOtherPlayerRewards(string pointID, Action<mReward?> next)
        => Ask(() => ApiService.MapTreasuresClaimOtherPlayerRewards(pointID), reward => GetPlayer(() => RefreshMap(() => next(reward)), true), () => MapTreasuresClaimOtherPlayerRewards(pointID, next));
}
