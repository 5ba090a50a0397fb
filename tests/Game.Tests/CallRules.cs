/*
 * Holds a table of server calls with the exact request that each must send, and runs them one by
 * one against a made-up server. Requests are compared as whole strings, so method, path, query,
 * order of keys and the form of numbers all count. Home supplies the room that the two saving
 * calls read, and the small helpers build arguments whose parts can be told apart in the result.
 * Two further tests look at the headers and at answers in which a key is missing or null.
 */
using System.Net;

namespace Streetlore.Tests;

/// <summary>Every call of the server, as it goes over the wire.</summary>
public class CallRules : ServerTest
{
    /// <summary>
    /// Plays the player's open home. Saving furniture or citizens sends both halves of the room,
    /// but the caller gives only one; the other half is read from here through OpenHome.current.
    /// </summary>
    sealed class Home : IOpenHome
    {
        /// <summary>
        /// Builds new data at each reading, so whatever one call does to its room cannot show in
        /// the next. The furniture has fractions and zeros in its position on purpose of the
        /// comparison: 2.5 and 0 must both come through.
        /// </summary>
        public mBoxHomeProfileData? ownRoom => new()
        {
            citizenData = [new() { itemID = "c1", data = new() { itemID = "chair" } }],
            furnitureData = [new() { itemID = "f1", data = new() { itemID = "chair", rota = 90, posX = 1, posY = 0, posZ = 2.5f } }],
        };
        /// <summary>
        /// The interface asks for it. It shows nothing and never runs confirmed, so the calls in
        /// the table have to get by without a yes from the player.
        /// </summary>
        public void Confirm(string title, string content, string confirmText, Action? confirmed) { }
    }

    /// <summary>
    /// Home's room as it must appear in a request, so the two have to be changed together. The
    /// positions are floats and keep a decimal point, 1 becoming 1.0, while rota stays a bare 90.
    /// The interact list is written as [] although Home does not set it.
    /// </summary>
    const string Citizens = """[{"itemID":"c1","data":{"itemID":"chair"}}]""", Furniture = """[{"itemID":"f1","data":{"itemID":"chair","rota":90,"posX":1.0,"posY":0.0,"posZ":2.5,"interact":[]}}]""";
    /// <summary>
    /// The answer for the calls that open a stage. The scene is JSON inside a string, which is why
    /// its braces stand in quotes.
    /// </summary>
    const string Scene = """{"scene":"{}","key":"k"}""";

    /// <summary>
    /// Sets nothing but the id. The vote still sends a count of 1 for each, and two items with the
    /// same id stay two entries; AssignNftTask, by contrast, adds equal ones up.
    /// </summary>
    static mPlayerItem Own(string item) => new() { itemID = item };
    /// <summary>
    /// Two different ids, so that a mix-up shows: for "a" the request must carry nft-a as citizenID
    /// and a as playerCitizenID.
    /// </summary>
    static mCitizen Citizen(string id) => new() { id = id, citizen = new() { id = "nft-" + id } };
    /// <summary>
    /// Makes one item per id and keeps repeats. In the task request x, x becomes a single entry
    /// with count 2, x, y becomes two entries with count 1, and no ids become an empty list.
    /// </summary>
    static List<mItem> Items(params string[] ids) => [.. ids.Select(id => new mItem { itemID = id })];
    /// <summary>
    /// One action with two values set and the rest left alone, shared by both EndGame rows. Those
    /// rows differ in what goes with it: the first gives tutorial level 3 without isTutorial and
    /// sends no level, the second sets isTutorial and sends it.
    /// </summary>
    static readonly PlayerActionReport Report = new() { actions = [new() { type = PlayerAction.ActionType.MonsterDie, mPointID = 3 }],
        sCk = new() };
    /// <summary>
    /// The report's one action as it goes out. Values nobody set are written too, as 0, 0.0, false
    /// or an empty string, and the type goes by its name and not its number. A new field in the
    /// action therefore changes this text, and with it both EndGame rows.
    /// </summary>
    const string Actions = """[{"type":"MonsterDie","pPointID":0,"itemLost":false,"eatItemRecoverHp":0,"eatItemRecoverHungry":0,"eatItemRecoverEnergy":0,"triggeredResult":"","damageOnProp":0,"propPartKey":"","mPointID":3,"itemBaseDamage":0,"itemPowerLevel":0,"itemPowerEffectAtk":0.0,"monsterDef":0,"partEffectDamage":0.0,"elementEffectDamage":0.0,"monsterStatus":"","statusEffectDamage":0.0,"damageOnMonster":0,"isPickUp":false,"pickUpItemName":"","pickUpItemAmount":0,"actionResultName":"","playerRemainHp":0,"playerRemainHungry":0}]""";

    /// <summary>
    /// Each row holds the call, the request it must make and an answer just full enough for the
    /// call to read. Null and empty text are not treated alike everywhere: GetMissionStatus(null)
    /// has no query while "" sends campaignName=, yet GetFansContents leaves out both. A float is
    /// widened before it is written, so 22.3f goes out as 22.299999237060547. Query values are
    /// escaped, a&amp;b becoming a%26b. In SubmitSnapMission the real list of images replaces an
    /// answer that uses the same key.
    /// </summary>
    static readonly (Func<Task> Call, string Asked, string Answer)[] Calls =
    [
        // accounts
        (() => ApiService.Register(null, null, null), "POST /qimapi/register {}", "{}"),
        (() => ApiService.Register("email", "a@b.hk", "secret"), """POST /qimapi/register {"type":"email","handle":"a@b.hk","password":"secret"}""", "{}"),
        (() => ApiService.CreatePlayer("Sunny", false, null), """POST /qimapi/createPlayer {"name":"Sunny","gender":"female","profileImage":null}""", "{}"),
        (() => ApiService.Login("google", "token", null), """POST /qimapi/login {"type":"google","handle":"token"}""", "{}"),
        (() => ApiService.Auth(), "POST /qimapi/login {}", "{}"),
        (() => ApiService.GetPlayer(), "GET /players/profile", "{}"),
        (() => ApiService.GetServerTime(), "GET /utility/now", "{}"),
        (() => ApiService.GetGameData("7"), "GET /qimapi/gameData?GAME_DATA_VERSION=7", """{"version":"7","missions":{}}"""),
        (() => ApiService.GetAppConfigs(), "GET /qimapi/appConfig", "[]"),
        (() => ApiService.GetGameConfigs(), "GET /game/gameConfig?client=true", """{"gameConfigs":[]}"""),
        (() => ApiService.UpdateProfile("Sunny", null), """PUT /players/editProfile {"name":"Sunny"}""", "{}"),
        (() => ApiService.RemoveProfile(), """PUT /players/editProfile {"removeProfileImg":true}""", "{}"),
        (() => ApiService.Linkage("apple", "id", null), """POST /qimapi/link {"type":"apple","handle":"id"}""", "{}"),
        (() => ApiService.UpdatePushToken("t"), """POST /qimapi/updatePushToken {"pushToken":"t"}""", "{}"),
        (() => ApiService.RequestOtp("91234567", null), """POST /qimapi/verify {"phone":"91234567"}""", "{}"),
        (() => ApiService.VerifyOtp("123456", "A1"), """POST /qimapi/otp {"code":"123456","hkid":"A1"}""", "{}"),
        (() => ApiService.DeleteAccount(), "POST /qimapi/disableAccount {}", "{}"),
        (() => ApiService.SendForgetPasswordVerificationCode("a@b.hk"), """POST /reset-password/request {"email":"a@b.hk"}""", "{}"),
        (() => ApiService.VerifyForgetPasswordOTPAndEmail("a@b.hk", "1"), """POST /reset-password/verify {"email":"a@b.hk","code":"1"}""", "{}"),
        (() => ApiService.ResetForgetPassword("a@b.hk", "1", "new"), """POST /reset-password/update {"email":"a@b.hk","code":"1","password":"new"}""", "{}"),
        (() => ApiService.UpdateTutorialData(new() { ["MapUI"] = 1 }), """POST /qimapi/updatePlayerTutorialLevel {"tutorialData":{"MapUI":1}}""", "{}"),
        (() => ApiService.SavePlayerRecord("m", "r", "v", new() { ["a"] = 1 }), """POST /merchants/savePlayerRecord {"merchantID":"m","recordName":"r","recordVal":"v","recordData":{"a":1}}""", "{}"),
        (() => ApiService.GetPlayerRecord("m", "r"), "GET /merchants/playerRecords?merchantID=m&recordName=r", """{"records":[]}"""),

        // adventures and items
        (() => ApiService.GetSceneData("s"), """POST /points/stageScene {"pointStageID":"s"}""", Scene),
        (() => ApiService.StartQrStage("s", "c"), """POST /points/codeStage {"stageID":"s","sceneID":"c"}""", Scene),
        (() => ApiService.EnterGatewayStage("g"), """POST /game/enterGateway {"gatewayStageID":"g"}""", "{}"),
        (() => ApiService.StartGatewayStage("s", "c", "n"), """POST /points/gatewayStage {"stageID":"s","sceneID":"c","sessionID":"n"}""", Scene),
        (() => ApiService.Redeem("a", "b", null, 22.5f, 114), """POST /qimapi/redeem {"code":"a","codeSecond":"b","lat":22.5,"lng":114.0}""", "{}"),
        (() => ApiService.Redeem("a", null, "", 0, 0), """POST /qimapi/redeem {"code":"a","codeSecond":null,"lat":0.0,"lng":0.0,"pointID":""}""", "{}"),
        (() => ApiService.EndGame(Report, "k", 2, "{\"a\": 1}", 0, null, new() { toTutorialLevel = 3 }, null),
            $$"""POST /qimapi/endGame {"actions":{{Actions}},"sCk":{"t":false},"key":"k","sceneData":"{\"a\": 1}","adventureTypeID":2,"score":0}""", "{}"),
        (() => ApiService.EndGame(Report, "k", 2, "{}", 9, new() { nextStep = 1, time = 2, timeType = "day", dayHour = 8 },
            new() { isTutorial = true, toTutorialLevel = 3, tutorialData = new() { ["MapUI"] = 1 } }, "p"),
            $$"""POST /qimapi/endGame {"actions":{{Actions}},"sCk":{"t":false},"key":"k","sceneData":"{}","adventureTypeID":2,"score":9,"stepData":{"nextStep":1,"time":2,"timeType":"day","dayHour":8},"tutorialLevel":3,"tutorialData":{"MapUI":1},"pointID":"p"}""", "{}"),
        (() => ApiService.GetStageComments("s"), """POST /stage-comments/get {"stageID":"s","page":1,"perPage":50}""", "{}"),
        (() => ApiService.CompleteRoadmapStep("r"), """POST /game/completeRoadmapStep {"roadmapStepID":"r"}""", """{"rewards":[]}"""),
        (() => ApiService.UpdateHotBar([new() { column = 1, row = 0, itemID = "a" }, new() { column = 2, row = 0 }]), """PUT /players/updateHotbar {"changes":[{"column":1,"row":0,"itemID":"a"},{"column":2,"row":0}]}""", "{}"),
        (() => ApiService.UseItems("entry", 1), """POST /players/useItems {"inventoryID":"entry","count":1}""", "{}"),
        (() => ApiService.GetItemStatistics("a"), "GET /items/statistics?itemID=a", "{}"),
        (() => ApiService.GetActionLimit("dailyFansPoints"), "GET /players/actionLimit?actionName=dailyFansPoints", """{"actionLimit":{}}"""),

        // the map
        (() => ApiService.GetMapData(22.3f, 114.5f, null), """POST /points/map {"lat":22.299999237060547,"lng":114.5,"buildings":null}""", "{}"),
        (() => ApiService.GetAdventureHereData(22.5f, 114, [new() { x = 10, y = 10, latitude = 22.5f, longitude = 114 }]), """POST /points/adventures {"latitude":22.5,"longitude":114.0,"points":[{"x":10.0,"y":10.0,"latitude":22.5,"longitude":114.0}]}""", "{}"),
        (() => ApiService.StartZone("", "z"), """POST /points/startZone {"cellID":"","key":"z"}""", "{}"),
        (() => ApiService.GetPoiInfo("p"), "GET /points/info?pointID=p", "{}"),
        (() => ApiService.GetMapEvents(22.5f, 114), "GET /points/events?latitude=22.5&longitude=114", "{}"),
        (() => ApiService.TriggerMapEvent("e"), """POST /points/doEvent {"eventID":"e"}""", "{}"),
        (() => ApiService.GetPlayerMapTreasure(), "GET /players/profile?fields=mapTreasure", "{}"),
        (() => ApiService.AddMapTreasure("i", 22.5f, 114, new() { ["eulerAngleY"] = 90f }), """POST /map-treasures/add {"itemID":"i","lat":22.5,"lng":114.0,"mapTreasurePointData":{"eulerAngleY":90.0}}""", "{}"),
        (() => ApiService.MapTreasuresClaimOwnerRewards(null), "POST /map-treasures/claim-owner-rewards {}", """{"rewards":[]}"""),
        (() => ApiService.MapTreasuresClaimOwnerRewards(""), """POST /map-treasures/claim-owner-rewards {"pointID":""}""", """{"rewards":[]}"""),
        (() => ApiService.MapTreasuresClaimOtherPlayerRewards("p"), """POST /map-treasures/claim-treasure {"pointID":"p"}""", """{"treasure":{}}"""),

        // campaigns, news, merchants
        (() => ApiService.CompleteMission("m"), """POST /game/completeMission {"missionID":"m"}""", "{}"),
        (() => ApiService.GetMissionStatus(null), "GET /game/missionStatus", """{"missions":[]}"""),
        (() => ApiService.GetMissionStatus(""), "GET /game/missionStatus?campaignName=", """{"missions":[]}"""),
        (() => ApiService.GetUserCatalogs(), "GET /players/catalog", """{"catalog":[]}"""),
        (() => ApiService.GetGifts(), "GET /players/gifts", """{"gifts":[]}"""),
        (() => ApiService.ClaimGifts(["a", "b"]), """POST /players/claimGifts {"playerGiftIDs":["a","b"]}""", """{"gifts":[]}"""),
        (() => ApiService.GetNews(), "GET /qimapi/latestNews", """{"latestNews":[]}"""),
        (() => ApiService.ClickNews("n", ""), """POST /qimapi/clickNews {"newsRewardName":"n"}""", """{"rewards":[]}"""),
        (() => ApiService.GetCampaignIcons(), "GET /game/campaignIcons", """{"campaigns":[]}"""),
        (() => ApiService.GetBuildingCampaign("p"), """POST /points/doCampaignPoint {"pointID":"p"}""", "{}"),
        (() => ApiService.GetBuildingNews(), "GET /points/buildings", """{"buildings":[]}"""),
        (() => ApiService.GetSnapCampaigns(), "GET /merchants/snapCampaigns", """{"campaigns":[]}"""),
        (() => ApiService.GetSnapMissions("c"), "GET /merchants/snapMissions?campaignID=c", """{"missions":[]}"""),
        (() => ApiService.SubmitSnapMission("m", ["u"], new() { ["why?"] = "fun", ["imageURLs"] = "old" }), """POST /merchants/submitSnap {"why?":"fun","imageURLs":["u"],"snapMissionID":"m"}""", "{}"),
        (() => ApiService.ResetSnapMission("m"), """POST /merchants/resetSnap {"snapMissionID":"m"}""", "{}"),
        (() => ApiService.SnapCheckIn("s", 22.25, 114, "u", true), """POST /game/snapCheckin {"snapCheckinID":"s","latitude":22.25,"longitude":114.0,"imageURL":"u","saved":true}""", "{}"),
        (() => ApiService.LinkMembership("m", "n", "p"), """POST /merchants/loginMembership {"merchantName":"m","loginName":"n","password":"p"}""", "{}"),
        (() => ApiService.Referral("card", "v", "d", "m"), """POST /merchants/merchantReferral {"card":"v","displayID":"d","merchantName":"m"}""", "{}"),
        (() => ApiService.VoteVarlo("m", "r", [Own("a"), Own("a")], "A", "B", "a@b.hk", "9", true, false),
            """POST /merchants/voteVarlo {"merchantID":"m","recordName":"r","data":[{"itemID":"a","count":1},{"itemID":"a","count":1}],"firstName":"A","lastName":"B","email":"a@b.hk","phone":"9","optIn":1,"promoOptIn":0}""", "{}"),
        (() => ApiService.GetVarloUserInfo(), "GET /merchants/varloVote?recordName=rhqej4201", "{}"),
        (() => ApiService.SetMerchantRecord("m", "r", "i"), """POST /merchants/saveRecord {"merchantID":"m","recordName":"r","info":"i"}""", "{}"),
        (() => ApiService.GetMerchantsRecord("m", "r"), "GET /merchants/record?merchantID=m&recordName=r", "{}"),

        // shops
        (() => ApiService.GetShops(), "GET /game/shops", """{"shops":[]}"""),
        (() => ApiService.GetShopItems("a&b"), "GET /game/shopItems?shopID=a%26b", """{"shopItems":[]}"""),
        (() => ApiService.GetDrawShops("s"), "GET /game/shopDraws?shopID=s", """{"shopItems":[]}"""),
        (() => ApiService.GetDrawList("d"), "GET /game/drawList?drawID=d", """{"drawList":[{"displayName":{},"description":{}}]}"""),
        (() => ApiService.GetFreeDrawLimit(), "GET /players/actionLimit?actionName=freeDraw", """{"actionLimit":{}}"""),
        (() => ApiService.BuyShopItem("l", 2), """POST /game/buyItem {"itemListID":"l","count":2}""", "{}"),
        (() => ApiService.VerifyIAP(), """POST /app-products/verifyIAP {"os":"ios"}""", """{"rewards":[]}"""),
        (() => ApiService.RedeemCoupon("c", "p", "x"), """POST /players/couponCode {"couponID":"c","pCouponID":"p","useCode":"x"}""", "{}"),
        (() => ApiService.GetRedeemCouponToken("c", "p", "d", null, "x"), """POST /coupons/token {"couponID":"c","pCouponID":"p","playerID":"d","merchantID":null,"useCode":"x"}""", "{}"),
        (() => ApiService.GetRetails(), "GET /retails/get", "{}"),
        (() => ApiService.GetRetailPoint("r"), """POST /retail-point {"retailPointName":"r"}""", "{}"),
        (() => ApiService.RedeemRetailCoupon("c", ""), """POST /retail-coupons/redeem {"couponName":"c"}""", "{}"),
        (() => ApiService.RedeemRetailItem("r", "p"), """POST /retail-rewards/redeem {"retailRewardID":"r","retailPointName":"p"}""", "{}"),
        (() => ApiService.GetAdsByStageID("s"), """POST /retail-stage-ads/getAdsByStageID {"stageID":"s"}""", "{}"),
        (() => ApiService.RedeemAdCoupon("a"), """POST /retail-stage-ads/redeemCoupon {"playerRetailStageAdID":"a"}""", "{}"),

        // home, citizens, wallets
        (() => ApiService.GetBoxHomeProfileData(), "GET /game/rooms", "{}"),
        (() => ApiService.GetBoxHomeByCode("A #1"), "GET /game/room?roomCode=A%20%231", "{}"),
        (() => ApiService.SetBoxHomeFurnitureData(null, []), $$"""POST /game/saveRoom {"furnitureData":[],"citizenData":{{Citizens}}}""", "{}"),
        (() => ApiService.SetBoxHomeCitizenData("", []), $$"""POST /game/saveRoom {"roomID":"","furnitureData":{{Furniture}},"citizenData":[]}""", "{}"),
        (() => ApiService.GetBoxHomeAddressBook(), "GET /game/connections?type=room", "{}"),
        (() => ApiService.AddBoxHomeToAddressBook("room", "r", null), """POST /game/addConnection {"type":"room","data":"r"}""", "{}"),
        (() => ApiService.RemoveBoxHomeToAddressBook("room", "c"), """POST /game/removeConnection {"type":"room","connectionID":"c"}""", "{}"),
        (() => ApiService.GetNftTasks(), "GET /citizens/tasks", """{"tasks":[]}"""),
        (() => ApiService.AssignNftTask("t", [Citizen("a"), Citizen("b"), Citizen("c")], [Items("x", "x"), Items("x", "y"), []]),
            """POST /citizens/assignTask {"citizenTaskID":"t","team":[{"citizenID":"nft-a","playerCitizenID":"a","items":[{"itemID":"x","count":2}]},{"citizenID":"nft-b","playerCitizenID":"b","items":[{"itemID":"x","count":1},{"itemID":"y","count":1}]},{"citizenID":"nft-c","playerCitizenID":"c","items":[]}]}""", "{}"),
        (() => ApiService.CompleteNftTask("p"), """POST /citizens/completeTask {"playerCitizenTaskID":"p"}""", "{}"),
        (() => ApiService.CheckPlayerWallet(), "POST /player-wallets/check {}", "{}"),
        (() => ApiService.LinkMetaMask("0x1", "h"), """POST /player-wallets/add {"address":"0x1","hash":"h"}""", "{}"),
        (() => ApiService.UnlinkMetaMask("w"), "DELETE /player-wallets/delete/w", "{}"),

        // fan clubs
        (() => ApiService.GetSuperFans(), "GET /fans/playerFans", """{"fans":[]}"""),
        (() => ApiService.StartSuperFans(["a"]), """POST /fans/startFans {"fanIDs":["a"]}""", "{}"),
        (() => ApiService.BookmarkSuperFans(["a"], "bookmarked", true), """PUT /fans/setFans {"fanIDs":["a"],"type":"bookmarked","setVal":true}""", "{}"),
        (() => ApiService.SetSuperFansOrder(["b", "a"]), """PUT /fans/setFans {"fanIDs":["b","a"]}""", "{}"),
        (() => ApiService.GetSuperFansAvatars(), "GET /avatars/playerAvatars", """{"avatars":[]}"""),
        (() => ApiService.EditSuperFansAvatar("n", "", "f"), """POST /avatars/edit {"avatarID":"n","fanID":"f"}""", "{}"),
        (() => ApiService.EnterStage("s"), """POST /game/enterStage {"stageID":"s"}""", "{}"),
        (() => ApiService.AddSuperFansPoints("f", 5), """POST /fans/addPoints {"fanID":"f","points":5}""", "{}"),
        (() => ApiService.ClaimSuperFansPointsRewards("f"), """POST /fans/claimPointsRewards {"fanID":"f"}""", """{"rewards":[]}"""),
        (() => ApiService.UpdateSuperFansEquipSettings(["a", "b"], [true, false]), """PUT /fans/equipSettings {"playerSettingIDs":["a","b"],"playerSettingVals":[true,false]}""", "{}"),
        (() => ApiService.GetFansContents("f", "", null), "GET /fans/playerContents?fanID=f", """{"contents":[]}"""),
        (() => ApiService.GetFansContents("f", "c", "d"), "GET /fans/playerContents?fanID=f&lastChatID=c&lastContentID=d", """{"contents":[]}"""),
        (() => ApiService.UnlockFansContent("c"), """POST /fans/unlockContent {"fansContentID":"c"}""", "{}"),
        (() => ApiService.SendFansChat("f", "嗨 \"you\""), """POST /fans/sendContent {"fanID":"f","content":"嗨 \"you\""}""", "{}"),
        (() => ApiService.LikeChatroomContent("f", "c"), """POST /fans/likeContent {"fanID":"f","fansContentID":"c"}""", "{}"),
        (() => ApiService.GetFansPlayerRank("f"), "GET /fans/playerRanking?fanID=f", "{}"),
        (() => ApiService.GetPlayerRanking("f", 0, ""), "GET /fans/playerRanking?fanID=f&lastRank=0", "{}"),
        (() => ApiService.GetPlayerRanking("f", 20, "week"), "GET /fans/playerRanking?fanID=f&lastRank=20&type=week", "{}"),
        (() => ApiService.GetFansPlayerQuizzes("f"), "GET /fans/playerQuizzes?fanID=f", "{}"),
        (() => ApiService.AnswerFansQuiz("f", "q", 2), """POST /fans/answerQuiz {"fanID":"f","quizID":"q","answerID":2}""", "{}"),
        (() => ApiService.RedeemFansQuiz("f", "q"), """POST /fans/redeemQuiz {"fanID":"f","quizID":"q"}""", "{}"),
    ];

    /// <summary>
    /// Goes through the whole table before it judges, so that one run names all the rows that
    /// differ and not just the first.
    /// </summary>
    [Test]
    public void EachGoesOutAsTheServerKnowsIt()
    {
        // Has to be set before the loop, because the rows that save a room read it while they
        // build their request.
        OpenHome.current = new Home();
        var wrong = new List<string>();
        foreach (var (call, wanted, answer) in Calls)
        {
            // A new server for each row, so that asked holds the requests of this call alone, and
            // an answer set for one row cannot serve another. It is disposed of at the end of the
            // round.
            using var own = new MadeUpServer();
            // Cuts the path out of the wanted request. "GET
            // /players/actionLimit?actionName=freeDraw" splits at the blank and the question mark,
            // and the second piece is /players/actionLimit. The answer is thus registered without
            // method, query or body.
            own.Answer(wanted.Split(' ', '?')[1], answer);
            // Run lets the game go on until the call is done. A call that throws, for instance
            // because the answer lacks a key, is noted with its message and the loop continues;
            // its request is still compared below.
            try { game.Run(call); }
            catch (Exception e) { wrong.Add($"{wanted}: {e.Message}"); }
            // The pattern always matches and only gives the value a name. A call that sent nothing
            // yields null and is listed as a difference, while a second request makes
            // SingleOrDefault throw and ends the test there.
            if (own.asked.SingleOrDefault() is var asked && asked != wanted) wrong.Add($"wanted {wanted}\n  asked {asked}");
        }
        // Static, so it would outlast the test. Cleared before the assertion, because a failing
        // one leaves the method at once.
        OpenHome.current = null;
        Assert.That(wrong, Is.Empty);
    }

    /// <summary>
    /// Sends two requests, one from a signed-in player without a known position and one after the
    /// player has moved, and compares the headers that the server saw last.
    /// </summary>
    [Test]
    public void HeadersTellWhoAndWhere()
    {
        // Only the first of the two values turns up among the headers below; u1 is not sent there.
        ApiService.SetAccessToken("t1", "u1");
        game.Run(ApiService.GetServerTime);
        // The order is free but the set must be complete: a header too many fails as well as one
        // too few. That is how the absence of lat and lng is checked.
        Assert.That(server.headers, Is.EquivalentTo(new Dictionary<string, string>
        {
            ["Accept"] = "application/x-www-form-urlencoded", ["Connection"] = "keep-alive", ["Accept-Language"] = "en",
            ["app-version"] = "1.0.0", ["token"] = "t1", ["platform"] = "ios", ["device-id"] = "desktop",
        }), "nobody knows yet where the player is");

        // Both numbers can be held exactly in binary, so their text is short and the same whether
        // they pass through a float or a double.
        Device.Current.locator.MoveTo(22.25, 114.5);
        // The token set above is still in force; this particular call leaves it out by itself.
        game.Run(ApiService.GetRetails);
        Assert.That((server.headers["lat"], server.headers["lng"], server.headers.ContainsKey("token")),
            Is.EqualTo(("22.25", "114.5", false)), "the directory is asked for as nobody");
    }

    /// <summary>What the server must not leave out, and what it may.</summary>
    [Test]
    public void MissingKeysFailOnlyWhereTheyMatter()
    {
        // Nothing has been registered for this path yet, so the answer has no shops key. The order
        // matters, since the same path gets an answer further down.
        Assert.Throws<ParseException>(() => game.Run(ApiService.GetShops));
        // Rewards that are claimed must be named in the answer, so their absence is an error and
        // not an empty list.
        Assert.Throws<ParseException>(() => game.Run(() => ApiService.ClaimSuperFansPointsRewards("f")));
        // Both start as null, so a call that never came back cannot pass for one that brought an
        // empty list.
        List<mReward>? quiz = null, items = null;
        // The answer has a single object under item, although BuyShopItem hands back a list; the
        // check below expects a list of one.
        server.Answer("/game/buyItem", """{ "item": { "rewardID": "a", "rewardName": "apple", "count": 1 } }""");
        // The awaits run from left to right, first the quiz and then the purchase, and the two
        // lists are assigned once both are done. Nothing is registered for the quiz, so its answer
        // comes without any rewards.
        game.Run(async () => (quiz, items) = (await ApiService.RedeemFansQuiz("f", "q"), await ApiService.BuyShopItem("l", 1)));
        // The quiz gives an empty list where ClaimSuperFansPointsRewards threw: here a missing key
        // is allowed.
        Assert.That((quiz!.Count, items!.Single().rewardName), Is.EqualTo((0, "apple")));
        // Now the key exists and holds null, which must not be taken for a missing one as in the
        // first check.
        server.Answer("/game/shops", """{ "shops": null }""");
        // The assertion sits inside the call. Its failure still reaches the test, because Run
        // passes exceptions on, as the two Throws checks rely on.
        game.Run(async () => Assert.That(await ApiService.GetShops(), Is.Empty, "a key without anything is there"));
    }
}
