/*
 * Carries an adventure from its start to its report, and asks for the points, events and treasures
 * of the map. GetSceneData, StartQrStage and StartGatewayStage each bring an mAdventure, and
 * EndGame reports it, with the scene data passed through as a plain string. Claims differ in what
 * they return: a list, one reward that may be null, or a list that may itself be null. Positions
 * are called lat and lng in some requests and latitude and longitude in others, so fields can't be
 * copied between them unchecked.
 */
namespace Streetlore;

// Adventures, items and the map.
partial class ApiService
{
    public static Task<mAdventure> GetSceneData(string? pointStageID)
        => Ask("post /points/stageScene", mAdventure.Parse, ("pointStageID", pointStageID));
    public static Task<mAdventure> StartQrStage(string stageID, string sceneID)
        => Ask("post /points/codeStage", mAdventure.Parse, ("stageID", stageID), ("sceneID", sceneID));
    /// <summary>
    /// Brings an mGatewayResultStage and not yet an adventure; StartGatewayStage brings that, and
    /// wants a sessionID besides stage and scene.
    /// </summary>
    public static Task<mGatewayResultStage> EnterGatewayStage(string gatewayStageID)
        => Ask("post /game/enterGateway", mGatewayResultStage.Parse, ("gatewayStageID", gatewayStageID));
    public static Task<mAdventure> StartGatewayStage(string stageID, string sceneID, string sessionID)
        => Ask("post /points/gatewayStage", mAdventure.Parse, ("stageID", stageID), ("sceneID", sceneID), ("sessionID", sessionID));
    public static Task<mScanResult> Redeem(string code, string? codeSecond, string? pointId, float lat, float lng)
        => Ask("post /qimapi/redeem", mScanResult.Parse, ("code", code), ("codeSecond", codeSecond), ("lat", lat), ("lng", lng),
            ("pointID?", pointId));

    /// <summary>The report of an adventure. Its scene goes back exactly as it came.</summary>
    public static Task<mEndGameResult> EndGame(PlayerActionReport actionReport, string? key, int adventureTypeID,
        string? sceneData, int score,
        mStepData? stepData, SceneTutorialInformation? tutorialInformation, string? pointID)
    {
        // Only actions and sCk are taken from the converted report; the other fields come from the
        // parameters.
        var report = actionReport.ConventClassToDictionary();
        (string, object?)[] training = tutorialInformation is { isTutorial: true } now
            ? [("tutorialLevel", now.toTutorialLevel), ("tutorialData", now.tutorialData)] : [];
        // The spread of training adds two fields in a tutorial and none otherwise, so an ordinary
        // game sends neither tutorialLevel nor tutorialData.
        return Ask("post /qimapi/endGame", mEndGameResult.Parse,
        [
            ("actions", Need(report, "actions")), ("sCk", Need(report, "sCk")), ("key", key), ("sceneData", sceneData),
            ("adventureTypeID", adventureTypeID), ("score", score),
            ("stepData?", stepData), .. training, ("pointID?", pointID),
        ]);
    }

    public static Task GetStageComments(string stageID)
        => Ask("post /stage-comments/get", ("stageID", stageID), ("page", 1), ("perPage", 50));
    public static Task<List<mReward>> CompleteRoadmapStep(string roadmapStepID)
        => Ask("post /game/completeRoadmapStep", Rewards, ("roadmapStepID", roadmapStepID));
    public static Task UpdateHotBar(List<mHotbar> changes) => Ask("put /players/updateHotbar", ("changes", changes.ConventFieldToObject()));
    /// <param name="inventoryID">Of the entry in the inventory, not of the item.</param>
    public static Task<mUseItemsResult> UseItems(string inventoryID, int count)
        => Ask("post /players/useItems", mUseItemsResult.Parse, ("inventoryID", inventoryID), ("count", count));
    /// <summary>
    /// Wants the id of the item, unlike UseItems, which wants that of the inventory entry.
    /// </summary>
    public static Task<mItemStatistics> GetItemStatistics(string itemID)
        => Ask("get /items/statistics", mItemStatistics.Parse, ("itemID", itemID));
    /// <summary>
    /// The limit is read from under actionLimit. GetFreeDrawLimit is this call with the name
    /// freeDraw.
    /// </summary>
    public static Task<mActionLimit> GetActionLimit(string actionName)
        => Ask("get /players/actionLimit?actionName=" + Escape(actionName), Of("actionLimit", mActionLimit.Parse));

    // ---- the map

    public static Task<mMapData> GetMapData(double lat, double lng, JsonList? buildings)
        => Ask("post /points/map", mMapData.Parse, ("lat", lat), ("lng", lng), ("buildings", buildings));
    /// <param name="isUnasked">The player has not pressed for it, and shall not pay.</param>
    public static Task<mAdventureHere> GetAdventureHereData(float lat, float lng, List<AdventureHerePoint> points, bool isUnasked = false)
        => Ask("post /points/adventures", mAdventureHere.Parse, ("latitude", lat), ("longitude", lng), ("points", points),
            ("unasked?", isUnasked ? true : null));
    public static Task StartZone(string cellID, string key) => Ask("post /points/startZone", ("cellID", cellID), ("key", key));
    public static Task<mPoiInfo> GetPoiInfo(string pointID) => Ask("get /points/info", mPoiInfo.Parse, ("pointID", pointID));
    public static Task<mMapEvent> GetMapEvents(float lat, float lng)
        => Ask("get /points/events", mMapEvent.Parse, ("latitude", lat), ("longitude", lng));
    /// <summary>
    /// Null means that the answer has no rewards key, so check before looping. RedeemFansQuiz
    /// returns an empty list in the same case.
    /// </summary>
    public static Task<List<mReward>?> TriggerMapEvent(string? eventID)
        => Ask("post /points/doEvent", result => result.ContainsKey("rewards") ? Rewards(result) : null, ("eventID", eventID));

    /// <summary>
    /// The path is that of GetPlayer, but the query names mapTreasure as the field wanted, so don't
    /// take the mAuth for a full profile.
    /// </summary>
    public static Task<mAuth> GetPlayerMapTreasure() => Ask("get /players/profile?fields=mapTreasure", mAuth.Parse);
    /// <summary>
    /// The position travels in fields of its own beside the point data, which is passed on as
    /// given.
    /// </summary>
    public static Task AddMapTreasure(string itemID, float lat, float lng, JsonObject mapTreasurePointData)
        => Ask("post /map-treasures/add", ("itemID", itemID), ("lat", lat), ("lng", lng), ("mapTreasurePointData", mapTreasurePointData));
    /// <summary>
    /// The point may be null here, while MapTreasuresClaimOtherPlayerRewards needs one.
    /// </summary>
    public static Task<List<mReward>> MapTreasuresClaimOwnerRewards(string? pointID)
        => Ask("post /map-treasures/claim-owner-rewards", Rewards, ("pointID?", pointID));
    /// <summary>
    /// Reads a single reward from under treasure, which may turn out null. The parser belongs to a
    /// new mReward made for each call, so two requests don't share one.
    /// </summary>
    public static Task<mReward?> MapTreasuresClaimOtherPlayerRewards(string pointID)
        => Ask("post /map-treasures/claim-treasure", Of("treasure", new mReward().Parse), ("pointID", pointID));
}
