using System.Globalization;
using System.Net.Http.Headers;

namespace Streetlore;

/// <summary>Every call of the game server: its verb, its path, what goes along, and what comes back.</summary>
public sealed partial class ApiService : WebService
{
    // ---- where to, and as whom

    public static string? accessToken { get; private set; }
    public static string? userToken { get; private set; }
    /// <summary>A server that a tester has chosen.</summary>
    public static string overrideApuUrl = "";

    public static string apiUrl
    {
        get
        {
            if (overrideApuUrl != "") return overrideApuUrl;
            var versions = ViewModel.HasInstance ? ViewModel.Instance.appVersionData : null;
            return versions?.globle.apiUrls?.GetApiUrl(versions.currentVersion?.GetVersionData()?.env) is { Length: > 0 } url ? url : Config.defaultApiUrl;
        }
    }

    public static bool IsLoggedIn => accessToken.NotEmpty();
    public static void SetAccessToken(string? _accessToken, string? _userToken) => (accessToken, userToken) = (_accessToken, _userToken);

    public static void SetHeader(HttpRequestHeaders headers) => SetHeader(headers, true);

    public static void SetHeader(HttpRequestHeaders headers, bool withToken)
    {
        void Add(string name, string value) => headers.TryAddWithoutValidation(name, value);
        Add("Accept", "application/x-www-form-urlencoded");
        Add("Connection", "keep-alive");
        Add("Accept-Language", LocalizationService.lang.ToString());
        Add("app-version", Phone.Current.appVersion);
        if (IsLoggedIn && withToken) Add("token", accessToken!);
        if (MyLocationService.IsReady)
        {
            Add("lat", MyLocationService.Latitude.ToString(CultureInfo.InvariantCulture));
            Add("lng", MyLocationService.Longitude.ToString(CultureInfo.InvariantCulture));
        }
        Add("platform", Phone.Current.isAndroid ? "android" : "ios");
        Add("device-id", Phone.Current.deviceId);
    }

    // ---- the one way to ask

    static Task<object?> Ask(HttpRequestType type, string endpoint, Body? body, bool refresh = true)
        => StartRequest(type, apiUrl, endpoint, body?.values ?? [], SetHeader, !refresh);

    static async Task<T> Get<T>(string endpoint, Func<JsonObject, T> read, Body? query = null, bool refresh = true) => read(AsObject(await Ask(HttpRequestType.get, endpoint, query, refresh)));
    static async Task<T> Post<T>(string endpoint, Body body, Func<JsonObject, T> read, bool refresh = true) => read(AsObject(await Ask(HttpRequestType.post, endpoint, body, refresh)));
    static Task Post(string endpoint, Body body) => Ask(HttpRequestType.post, endpoint, body);
    static Task Put(string endpoint, Body body) => Ask(HttpRequestType.put, endpoint, body);

    static JsonObject AsObject(object? result) => result as JsonObject ?? [];

    static Func<JsonObject, List<T>> ListOf<T>(string key) where T : mRecord<T>, new() => result => mRecord<T>.ParseAll(result.Get<JsonList>(key));
    static Func<JsonObject, List<T>> StrictListOf<T>(string key) where T : mNewBaseModel<T>, new() => result => new T().ManyParse(result.Get<JsonList>(key));
    static readonly Func<JsonObject, List<mReward>> Rewards = StrictListOf<mReward>("rewards");

    // ---- account and session

    public static Task<mAuth> Register(string? type, string? id, string? password)
        => Post("/qimapi/register", new() { { "type?", type }, { "handle?", id }, { "password?", password } }, mAuth.Parse);
    public static Task<mAuth> CreatePlayer(string name, bool isMan, string? profileImage)
        => Post("/qimapi/createPlayer", new() { { "name", name }, { "gender", isMan ? "male" : "female" }, { "profileImage", profileImage } }, mAuth.Parse);
    public static async Task<mAuth> Login(string type, string id, string? password, string? apiUrl = null)
        => mAuth.Parse(AsObject(await StartRequest(HttpRequestType.post, apiUrl ?? ApiService.apiUrl, "/qimapi/login", new Body { { "type", type }, { "handle", id }, { "password?", password } }.values, SetHeader, true)));
    public static Task<mAuth> Auth() => Post("/qimapi/login", [], mAuth.Parse);
    public static Task<mAuth> GetPlayer() => Get("/players/profile", mAuth.Parse);
    public static Task<mServerTime> GetServerTime() => Get("/utility/now", mServerTime.Parse);
    public static Task<mGameData> GetGameData(string gameDataVersion) => Get("/qimapi/gameData?GAME_DATA_VERSION=" + Escape(gameDataVersion), mGameData.Parse, refresh: false);
    public static async Task<List<mAppConfig>> GetAppConfigs() => mAppConfig.ParseAll(await Ask(HttpRequestType.get, "/qimapi/appConfig", null) as JsonList);
    public static Task<JsonList> GetGameConfigs() => Get("/game/gameConfig?client=true", result => result.Get<JsonList>("gameConfigs"), refresh: false);
    public static Task UpdateProfile(string? name, string? profileImage) => Put("/players/editProfile", new() { { "name?", name }, { "profileImage?", profileImage } });
    public static Task RemoveProfile() => Put("/players/editProfile", new() { { "removeProfileImg", true } });
    public static Task Linkage(string? type, string? id, string? password) => Post("/qimapi/link", new() { { "type?", type }, { "handle?", id }, { "password?", password } });
    public static Task UpdatePushToken(string token) => Post("/qimapi/updatePushToken", new() { { "pushToken", token } });
    public static Task RequestOtp(string phone, string? hkid) => Post("/qimapi/verify", new() { { "phone", phone }, { "hkid?", hkid } });
    public static Task VerifyOtp(string code, string? hkid) => Post("/qimapi/otp", new() { { "code", code }, { "hkid?", hkid } });
    public static Task DeleteAccount() => Post("/qimapi/disableAccount", []);
    public static Task<mSendForgetPasswordVerificationCodeResponse> SendForgetPasswordVerificationCode(string email)
        => Post("/reset-password/request", new() { { "email", email } }, mSendForgetPasswordVerificationCodeResponse.Parse);
    public static Task<mVerifyForgetPasswordOTPAndEmailResponse> VerifyForgetPasswordOTPAndEmail(string email, string code)
        => Post("/reset-password/verify", new() { { "email", email }, { "code", code } }, mVerifyForgetPasswordOTPAndEmailResponse.Parse);
    public static Task<mResetForgetPasswordResponse> ResetForgetPassword(string email, string code, string password)
        => Post("/reset-password/update", new() { { "email", email }, { "code", code }, { "password", password } }, mResetForgetPasswordResponse.Parse);
    public static Task UpdateTutorialData(JsonObject dict) => Post("/qimapi/updatePlayerTutorialLevel", new() { { "tutorialData", dict } });
    public static Task SavePlayerRecord(string merchantID, string recordName, string recordVal, JsonObject recordData)
        => Post("/merchants/savePlayerRecord", new() { { "merchantID", merchantID }, { "recordName", recordName }, { "recordVal", recordVal }, { "recordData", recordData } });
    public static Task<List<mPlayerRecord>> GetPlayerRecord(string merchantID, string recordName)
        => Get($"/merchants/playerRecords?merchantID={Escape(merchantID)}&recordName={Escape(recordName)}", result => mBaseModel.ParseMany<mPlayerRecord>(result.Get<JsonList>("records")));
    public static Task<string> UploadImage(byte[] png, string? path) => UploadImage(apiUrl, "/upload", userToken, png, path);

    // ---- adventures, stages, items

    public static Task<mAdventure> GetSceneData(string pointStageID) => Post("/points/stageScene", new() { { "pointStageID", pointStageID } }, mAdventure.Parse);
    public static Task<mAdventure> StartQrStage(string stageID, string sceneID) => Post("/points/codeStage", new() { { "stageID", stageID }, { "sceneID", sceneID } }, mAdventure.Parse);
    public static Task<mGatewayResultStage> EnterGatewayStage(string gatewayStageID) => Post("/game/enterGateway", new() { { "gatewayStageID", gatewayStageID } }, mGatewayResultStage.Parse);
    public static Task<mAdventure> StartGatewayStage(string stageID, string sceneID, string sessionID)
        => Post("/points/gatewayStage", new() { { "stageID", stageID }, { "sceneID", sceneID }, { "sessionID", sessionID } }, mAdventure.Parse);
    public static Task<mScanResult> Redeem(string code, string? codeSecond, string? pointId, float lat, float lng)
        => Post("/qimapi/redeem", new() { { "code", code }, { "codeSecond", codeSecond }, { "lat", lat }, { "lng", lng }, { "pointID?", pointId } }, mScanResult.Parse);
    public static Task<mEndGameResult> EndGame(Body report) => Post("/qimapi/endGame", report, mEndGameResult.Parse);
    public static Task GetStageComments(string stageID) => Post("/stage-comments/get", new() { { "stageID", stageID }, { "page", 1 }, { "perPage", 50 } });
    public static Task<List<mReward>> CompleteRoadmapStep(string roadmapStepID) => Post("/game/completeRoadmapStep", new() { { "roadmapStepID", roadmapStepID } }, Rewards);
    public static Task UpdateHotBar(List<mHotbar> changes) => Put("/players/updateHotbar", new() { { "changes", changes.ConvertAll(slot => new Body { { "column", slot.column }, { "row", slot.row }, { "itemID?", slot.itemID } }.values) } });
    public static Task<mUseItemsResult> UseItems(string inventoryID, int count) => Post("/players/useItems", new() { { "inventoryID", inventoryID }, { "count", count } }, mUseItemsResult.Parse);
    public static Task<mItemStatistics> GetItemStatistics(string itemID) => Get("/items/statistics", mItemStatistics.Parse, new() { { "itemID", itemID } });
    public static Task<mActionLimit> GetActionLimit(string actionName) => Get("/players/actionLimit?actionName=" + Escape(actionName), result => mActionLimit.Parse(result.Get<JsonObject>("actionLimit")));

    // ---- the map

    public static Task<mMapData> GetMapData(double lat, double lng, JsonList? buildings) => Post("/points/map", new() { { "lat", lat }, { "lng", lng }, { "buildings", buildings } }, mMapData.Parse);
    public static Task<mAdventureHere> GetAdventureHereData(float lat, float lng, List<JsonObject> points)
        => Post("/points/adventures", new() { { "latitude", lat }, { "longitude", lng }, { "points", points } }, mAdventureHere.Parse);
    public static Task StartZone(string cellID, string key) => Post("/points/startZone", new() { { "cellID", cellID }, { "key", key } });
    public static Task<mPoiInfo> GetPoiInfo(string pointID) => Get("/points/info", mPoiInfo.Parse, new() { { "pointID", pointID } });
    public static Task<mMapEvent> GetMapEvents(float lat, float lng) => Get("/points/events", mMapEvent.Parse, new() { { "latitude", lat }, { "longitude", lng } });
    public static Task<List<mReward>?> TriggerMapEvent(string eventID) => Post("/points/doEvent", new() { { "eventID", eventID } }, result => result.ContainsKey("rewards") ? Rewards(result) : null);
    public static Task<mAuth> GetPlayerMapTreasure() => Get("/players/profile?fields=mapTreasure", mAuth.Parse);
    public static Task AddMapTreasure(string itemID, float lat, float lng, JsonObject mapTreasurePointData)
        => Post("/map-treasures/add", new() { { "itemID", itemID }, { "lat", lat }, { "lng", lng }, { "mapTreasurePointData", mapTreasurePointData } });
    public static Task<List<mReward>> MapTreasuresClaimOwnerRewards(string? pointID) => Post("/map-treasures/claim-owner-rewards", new() { { "pointID?", pointID } }, Rewards);
    public static Task<mReward?> MapTreasuresClaimOtherPlayerRewards(string pointID) => Post("/map-treasures/claim-treasure", new() { { "pointID", pointID } }, result => new mReward().Parse(result.Get<JsonObject>("treasure")));

    // ---- campaigns, news, missions, merchants

    public static Task<mCompleteMissionResult> CompleteMission(string missionID) => Post("/game/completeMission", new() { { "missionID", missionID } }, mCompleteMissionResult.Parse);
    public static Task<List<mMissionStatus>> GetMissionStatus(string? campaignName) => Get("/game/missionStatus", ListOf<mMissionStatus>("missions"), new() { { "campaignName?", campaignName } });
    public static Task<List<mPlayerCatalog>> GetUserCatalogs() => Get("/players/catalog", ListOf<mPlayerCatalog>("catalog"));
    public static Task<List<mGift>> GetGifts() => Get("/players/gifts", ListOf<mGift>("gifts"));
    public static Task<List<mReward>> ClaimGifts(List<string?> playerGiftIDs) => Post("/players/claimGifts", new() { { "playerGiftIDs", playerGiftIDs } }, StrictListOf<mReward>("gifts"));
    public static Task<List<mNews>> GetNews() => Get("/qimapi/latestNews", ListOf<mNews>("latestNews"));
    public static Task<List<mReward>> ClickNews(string newsRewardName, string? fanID) => Post("/qimapi/clickNews", new() { { "newsRewardName", newsRewardName }, { "fanID?", fanID is "" ? null : fanID } }, Rewards);
    public static Task<List<mCampaignIcon>> GetCampaignIcons() => Get("/game/campaignIcons", ListOf<mCampaignIcon>("campaigns"));
    public static Task<mBuildingCampaign> GetBuildingCampaign(string pointID) => Post("/points/doCampaignPoint", new() { { "pointID", pointID } }, mBuildingCampaign.Parse);
    public static Task<List<mBuildingNews>> GetBuildingNews() => Get("/points/buildings", ListOf<mBuildingNews>("buildings"));
    public static Task<List<mSnapCampaign>> GetSnapCampaigns() => Get("/merchants/snapCampaigns", ListOf<mSnapCampaign>("campaigns"));
    public static async Task<List<mSnapCampaignDetail>> GetSnapMissions(string campaignID)
    {
        var missions = await Get("/merchants/snapMissions?campaignID=" + Escape(campaignID), ListOf<mSnapCampaignDetail>("missions"));
        foreach (var mission in missions) mission.snapCampaignID = campaignID;
        return missions;
    }
    public static Task SubmitSnapMission(string snapMissionID, List<string> imageURLs, JsonObject form)
    {
        var body = new Body();
        foreach (var (key, value) in form) body.values[key] = value;
        (body.values["snapMissionID"], body.values["imageURLs"]) = (snapMissionID, imageURLs);
        return Post("/merchants/submitSnap", body);
    }
    public static Task ResetSnapMission(string snapMissionID) => Post("/merchants/resetSnap", new() { { "snapMissionID", snapMissionID } });
    public static Task<mEndGameResult> SnapCheckIn(string snapCheckinID, double latitude, double longitude, string? imageURL, bool saved)
        => Post("/game/snapCheckin", new() { { "snapCheckinID", snapCheckinID }, { "latitude", latitude }, { "longitude", longitude }, { "imageURL", imageURL }, { "saved", saved } }, mEndGameResult.Parse);
    public static Task LinkMembership(string merchantName, string loginName, string password) => Post("/merchants/loginMembership", new() { { "merchantName", merchantName }, { "loginName", loginName }, { "password", password } });
    public static Task Referral(string valueFieldName, string value, string displayID, string merchantName) => Post("/merchants/merchantReferral", new() { { valueFieldName, value }, { "displayID", displayID }, { "merchantName", merchantName } });
    public static Task VoteVarlo(string merchantID, string recordName, List<mPlayerItem> selectedItems, string firstName, string lastName, string email, string phone, bool optIn, bool promoOptIn)
        => Post("/merchants/voteVarlo", new()
        {
            { "merchantID", merchantID }, { "recordName", recordName }, { "data", selectedItems.ConvertAll(item => new JsonObject { ["itemID"] = item.itemID, ["count"] = 1 }) },
            { "firstName", firstName }, { "lastName", lastName }, { "email", email }, { "phone", phone }, { "optIn", optIn ? 1 : 0 }, { "promoOptIn", promoOptIn ? 1 : 0 },
        });
    public static Task<mVarloVoteData> GetVarloUserInfo() => Get("/merchants/varloVote?recordName=rhqej4201", mVarloVoteData.Parse);
    public static Task<mReward?> SetMerchantRecord(string merchantID, string recordName, string info) => Post("/merchants/saveRecord", new() { { "merchantID", merchantID }, { "recordName", recordName }, { "info", info } }, new mReward().Parse);
    public static Task<mMemberRecordResult> GetMerchantsRecord(string merchantID, string recordName) => Get($"/merchants/record?merchantID={Escape(merchantID)}&recordName={Escape(recordName)}", mMemberRecordResult.Parse);

    // ---- shops, coupons, purchases

    public static Task<List<mShop>> GetShops() => Get("/game/shops", ListOf<mShop>("shops"));
    public static Task<List<mShopItem>> GetShopItems(string shopID) => Get("/game/shopItems?shopID=" + Escape(shopID), ListOf<mShopItem>("shopItems"));
    public static Task<List<mDrawShop>> GetDrawShops(string shopID) => Get("/game/shopDraws?shopID=" + Escape(shopID), ListOf<mDrawShop>("shopItems"));
    public static Task<mDrawList> GetDrawList(string drawID) => Get("/game/drawList?drawID=" + Escape(drawID), result => ListOf<mDrawList>("drawList")(result)[0]);
    public static Task<mActionLimit> GetFreeDrawLimit() => GetActionLimit("freeDraw");
    public static Task<List<mReward>> BuyShopItem(string itemListID, int count) => Post("/game/buyItem", new() { { "itemListID", itemListID }, { "count", count } },
        result => result.ContainsKey("items") ? StrictListOf<mReward>("items")(result) : new mReward().Parse(result.Get<JsonObject>("item")) is { } one ? [one] : []);
    public static Task<List<mReward>> VerifyIAP() => Post("/app-products/verifyIAP", new() { { "os", Phone.Current.isAndroid ? "aos" : "ios" } },
        result => result.Get<JsonList>("rewards").SelectMany(list => new mReward().ParseMany(list)).ToList());
    public static Task RedeemCoupon(string couponID, string pCouponID, string? code) => Post("/players/couponCode", new() { { "couponID", couponID }, { "pCouponID", pCouponID }, { "useCode", code } });
    public static Task<string?> GetRedeemCouponToken(string couponID, string pCouponID, string playerID, string merchantID, string? code)
        => Post("/coupons/token", new() { { "couponID", couponID }, { "pCouponID", pCouponID }, { "playerID", playerID }, { "merchantID", merchantID }, { "useCode", code } }, result => result.Get<string?>("tempToken"));
    public static async Task<mRetailData> GetRetails() => mRetailData.Parse(AsObject(await StartRequest(HttpRequestType.get, apiUrl, "/retails/get", [], headers => SetHeader(headers, false))));
    public static Task<mRetailPoint> GetRetailPoint(string retailPointName) => Post("/retail-point", new() { { "retailPointName", retailPointName } }, mRetailPoint.Parse);
    public static Task<mRedeemRetailCouponResponse> RedeemRetailCoupon(string couponName, string? retailPointName)
        => Post("/retail-coupons/redeem", new() { { "couponName", couponName }, { "retailPointName?", retailPointName is "" ? null : retailPointName } }, mRedeemRetailCouponResponse.Parse);
    public static Task<mRedeemRetailRewardResponse> RedeemRetailItem(string retailRewardID, string? retailPointName)
        => Post("/retail-rewards/redeem", new() { { "retailRewardID", retailRewardID }, { "retailPointName?", retailPointName is "" ? null : retailPointName } }, mRedeemRetailRewardResponse.Parse);
    public static Task GetAdsByStageID(string stageID) => Post("/retail-stage-ads/getAdsByStageID", new() { { "stageID", stageID } });
    public static Task RedeemAdCoupon(string playerRetailStageAdID) => Post("/retail-stage-ads/redeemCoupon", new() { { "playerRetailStageAdID", playerRetailStageAdID } });

    // ---- home, citizens, wallets

    public static Task<mBoxHomeRoomData> GetBoxHomeProfileData() => Get("/game/rooms", mBoxHomeRoomData.Parse);
    public static Task<mBoxHomeOtherProfileData> GetBoxHomeByCode(string roomId) => Get("/game/room?roomCode=" + Escape(roomId), mBoxHomeOtherProfileData.Parse);
    /// <summary>Both halves of a room travel together: the server replaces them together.</summary>
    public static Task SaveBoxHome(string? roomID, JsonList? furnitureData, JsonList? citizenData)
        => Post("/game/saveRoom", new() { { "roomID?", roomID }, { "furnitureData?", furnitureData }, { "citizenData?", citizenData } });
    public static Task<mBoxOneHomeFdsData> GetBoxHomeAddressBook() => Get("/game/connections?type=room", mBoxOneHomeFdsData.Parse);
    public static Task AddBoxHomeToAddressBook(string? type, string? data, string? friendID) => Post("/game/addConnection", new() { { "type?", type }, { "data?", data }, { "friendID?", friendID } });
    public static Task RemoveBoxHomeToAddressBook(string? type, string? connectionID) => Post("/game/removeConnection", new() { { "type?", type }, { "connectionID?", connectionID } });
    public static Task<List<mNftTask>> GetNftTasks() => Get("/citizens/tasks", ListOf<mNftTask>("tasks"));
    public static Task AssignNftTask(string citizenTaskID, JsonList team) => Post("/citizens/assignTask", new() { { "citizenTaskID", citizenTaskID }, { "team", team } });
    public static Task<mNftTaskResult> CompleteNftTask(string playerCitizenTaskID) => Post("/citizens/completeTask", new() { { "playerCitizenTaskID", playerCitizenTaskID } }, mNftTaskResult.Parse);
    public static Task<mPlayerWalletCheck> CheckPlayerWallet() => Post("/player-wallets/check", [], mPlayerWalletCheck.Parse);
    public static Task LinkMetaMask(string address, string hash) => Post("/player-wallets/add", new() { { "address", address }, { "hash", hash } });
    public static Task UnlinkMetaMask(string walletId) => Ask(HttpRequestType.delete, "/player-wallets/delete/" + Escape(walletId), null);

    // ---- fans

    public static Task<List<mPlayerSuperFans>> GetSuperFans() => Get("/fans/playerFans", StrictListOf<mPlayerSuperFans>("fans"));
    public static Task StartSuperFans(List<string> fanIDs) => Post("/fans/startFans", new() { { "fanIDs", fanIDs } });
    public static Task BookmarkSuperFans(List<string> fanIDs, string type, bool setVal) => Put("/fans/setFans", new() { { "fanIDs", fanIDs }, { "type", type }, { "setVal", setVal } });
    public static Task SetSuperFansOrder(List<string> fanIDs) => Put("/fans/setFans", new() { { "fanIDs", fanIDs } });
    public static Task<List<mPlayerSuperFansAvatar>> GetSuperFansAvatars() => Get("/avatars/playerAvatars", StrictListOf<mPlayerSuperFansAvatar>("avatars"));
    public static Task EditSuperFansAvatar(string avatarID, string? oldAvatarID, string fanID) => Post("/avatars/edit", new() { { "avatarID", avatarID }, { "fanID", fanID }, { "oldAvatarID?", oldAvatarID is "" ? null : oldAvatarID } });
    public static Task<mGatewayResultStage> EnterStage(string stageID) => Post("/game/enterStage", new() { { "stageID", stageID } }, mGatewayResultStage.Parse);
    public static Task AddSuperFansPoints(string fanID, int points) => Post("/fans/addPoints", new() { { "fanID", fanID }, { "points", points } });
    public static Task<List<mReward>> ClaimSuperFansPointsRewards(string fanID) => Post("/fans/claimPointsRewards", new() { { "fanID", fanID } }, Rewards);
    public static Task UpdateSuperFansEquipSettings(List<string> playerSettingIDs, List<bool> playerSettingVals) => Put("/fans/equipSettings", new() { { "playerSettingIDs", playerSettingIDs }, { "playerSettingVals", playerSettingVals } });
    public static Task<List<mFansContent>> GetFansContents(string fanID, string? lastChatID, string? lastContentID)
        => Get("/fans/playerContents", StrictListOf<mFansContent>("contents"), new() { { "fanID", fanID }, { "lastChatID?", lastChatID is "" ? null : lastChatID }, { "lastContentID?", lastContentID is "" ? null : lastContentID } });
    public static Task UnlockFansContent(string fansContentID) => Post("/fans/unlockContent", new() { { "fansContentID", fansContentID } });
    public static Task SendFansChat(string fanID, string content) => Post("/fans/sendContent", new() { { "fanID", fanID }, { "content", content } });
    public static Task<mPlayerFanRank> GetFansPlayerRank(string fanID) => Get("/fans/playerRanking?fanID=" + Escape(fanID), result => new mPlayerFanRank().Parse(result)!);
    public static Task<mFansQuizResponse> GetFansPlayerQuizzes(string fanID) => Get("/fans/playerQuizzes?fanID=" + Escape(fanID), result => new mFansQuizResponse().Parse(result)!);
    public static Task AnswerFansQuiz(string fanID, string quizID, int answerID) => Post("/fans/answerQuiz", new() { { "fanID", fanID }, { "quizID", quizID }, { "answerID", answerID } });
    public static Task<List<mReward>> RedeemFansQuiz(string fanID, string quizID) => Post("/fans/redeemQuiz", new() { { "fanID", fanID }, { "quizID", quizID } }, Rewards);
    public static Task LikeChatroomContent(string fanID, string fansContentID) => Post("/fans/likeContent", new() { { "fanID", fanID }, { "fansContentID", fansContentID } });
    public static Task<mPlayerRankings> GetPlayerRanking(string fanID, int lastRank, string? type)
        => Get("/fans/playerRanking", result => new mPlayerRankings().Parse(result)!, new() { { "fanID", fanID }, { "lastRank", lastRank }, { "type?", type is "" ? null : type } });
}
