/*
 * Checks that a press whose answer gets lost can be repeated without being carried out twice, and
 * that a late answer does not undo newer knowledge. The main test walks through Presses, pairs of
 * an expected call and the action that causes it; for each it waits for the question, presses
 * again and waits for the answer. All presses share one player, one server and the clock now, and
 * later ones use what earlier ones bought, assigned or answered, so their order matters.
 * SlowAnswer serves the second test by standing in the game's network path and keeping one
 * finished answer back.
 */
namespace Streetlore.Tests;

/// <summary>One press counts once, also for one who has not heard the answer.</summary>
public class PressRules : WithServer
{
    /// <summary>
    /// Makes a new picture of one by one pixel at each reading, enough for a call that wants a
    /// photo.
    /// </summary>
    static Picture Pixel => Picture.Of(SkiaSharp.SKImage.FromBitmap(new(1, 1)));
    static readonly PlayerActionReport Won = new() { actions = [new() { type = PlayerAction.ActionType.CompleteSceneEvent }], sCk = new() };

    /// <summary>
    /// Finds the id in what the game knows at the time of the press, since the lambdas call it only
    /// then. The player must hold the item, or the press fails here before any call is made.
    /// </summary>
    static string Own(string item) => Model.GetPlayerItem("item-" + item)!._id!;
    static mPlayerCoupon Coupon(string name) => Model.GetPlayerCouponByName(name)!;

    /// <summary>Every call that pays, gives or spends, in an order in which each of them can.</summary>
    (string Call, Action<Action> Press)[] Presses =>
    [
        ("POST /game/buyItem", done => Model.BuyShopItem("good-sunny_books-song_mint_breeze-4", 1, _ => done())),
        ("POST /players/useItems", done => Model.UseItems(Own("lotus_bun"), 1, _ => { }, done)),
        ("POST /qimapi/redeem", done => Model.Redeem("HELLO-BAY", null, _ => done())),
        ("POST /players/claimGifts", done => Model.ClaimGifts(Get<List<mGift>>(next => Model.GetGifts(next, false)), (_, _) => done())),
        ("POST /qimapi/clickNews", done => Model.ClickNews("read_glasses", null, _ => done())),
        ("POST /qimapi/endGame", done =>
        {
            // An adventure has to be running before it can be ended. Get waits for the answer to
            // the start, so the end is not sent too early.
            Model.OnStartAdventure(Get<mAdventure>(next => Model.StartQrStage("stage-first_lantern", "scene-first_lantern", next)));
            // Puts a minute between the start and the end of the adventure.
            now = now.AddMinutes(1);
            Model.PoiEndGame(Won, _ => done(), 100, null, null, null);
        }),
        ("POST /points/adventures", done => Model.GetAdventureHereData([new() { latitude = 22.3f, longitude = 114.17f }], _ => done())),
        ("POST /points/doEvent", done => Model.TriggerMapEvent(new() { _id = "event-gull_post" }, _ => done())),
        ("POST /points/doCampaignPoint", done => Model.GetBuildingCampaign("point-1", _ => done())),
        ("POST /game/completeMission", done => Model.CompleteMission("mission-say_hello", _ => done())),
        ("POST /game/snapCheckin", done => Model.SnapCheckIn("checkin-lighthouse_hello", 22.3, 114.17, "", false, _ => done())),
        ("POST /merchants/submitSnap", done =>
        {
            // Submitting needs a mission's id, so the list is fetched first. First throws if no
            // mission is a normal one.
            var mission = Get<List<mSnapCampaignDetail>>(next => Model.GetSnapMissions("snap-photo_walk", next)).First(one => one.IsNormal);
            Model.SubmitSnapMission("snap-photo_walk", mission.id!, [Pixel], [], _ => done());
        }),

        // partners
        ("POST /merchants/loginMembership", done => Model.LinkMembership("goldendragon", "7", "tea", done)),
        ("POST /merchants/merchantReferral", done => Model.Referral("referralCode", _friendsHome, null, "sunny_books", done)),
        ("POST /merchants/savePlayerRecord", done => Model.SavePlayerRecord("m", "r", "v", [], done)),
        ("POST /merchants/saveRecord", done => Model.SetMerchantRecord("m", "r", "card 7", _ => done())),
        ("POST /merchants/voteVarlo", done =>
        {
            // The song has to be among the player's items by now; the first press in this list
            // buys the good that carries its name.
            var song = Model.GetPlayerItem("item-song_mint_breeze")!;
            Model.VoteVarlo("m", "r", [song], "", "", "", "", true, true, done);
        }),
        ("POST /retail-coupons/redeem", done => Model.RedeemRetailCoupon("tea_for_two", "golden_dragon_steps", _ => done())),
        ("POST /retail-rewards/redeem", done => Model.RedeemRetailItem("golden_dragon_steps/0", "golden_dragon_steps", _ => done())),
        ("POST /players/couponCode", done => Model.RedeemCoupon(done, "coupon-tea_for_two", Coupon("tea_for_two")._id, null)),
        ("POST /retail-stage-ads/redeemCoupon", done => Model.RedeemAdCoupon("ad-lantern_alley", done)),
        ("POST /coupons/token", done =>
        {
            // The press for couponCode has already redeemed a coupon of this name. The player is
            // read again so that Coupon finds one that is still held, not the id of the used one.
            Wait(next => Model.GetPlayer(next, false));
            Model.GetRedeemCouponToken("coupon-tea_for_two", Coupon("tea_for_two")._id, null, null, null, _ => done());
        }),
        ("POST /app-products/verifyIAP", done =>
        {
            // The purchase has to be on the server before the game asks to have it verified.
            Pay("streetlore.pocket");
            Model.VerifyIAP(false, _ => done());
        }),

        // stars
        ("POST /fans/addPoints", done => Model.AddSuperFansPoints("fan-dodo", 5, done)),
        ("POST /fans/claimPointsRewards", done => Model.ClaimSuperFansPointsRewards("fan-dodo", _ => done())),
        ("POST /fans/sendContent", done => Model.SendFansChat("fan-dodo", "Hello!", done)),
        ("POST /fans/likeContent", done => Model.LikeChatroomContent("fan-dodo", "post-dodo-0", done)),
        ("POST /fans/unlockContent", done => Model.UnlockFansContent("post-dodo-2", done)),
        ("POST /fans/answerQuiz", done => Model.AnswerFansQuiz("fan-dodo", Quiz, 1, done, null)),

        // the next day
        ("POST /fans/redeemQuiz", done =>
        {
            // Has to be read before the clock moves, because Quiz is worked out from now. Taken
            // afterwards it would name the next day's quiz instead of the one answered by the
            // press before.
            var quiz = Quiz;
            now = now.AddDays(1);
            Model.RedeemFansQuiz("fan-dodo", quiz, _ => done());
        }),
        ("POST /citizens/assignTask", done => Model.AssignNftTask("task-buy_soy_sauce", [Model.citizens![0]], [[]], done)),
        ("POST /citizens/completeTask", done =>
        {
            // The task was assigned by the press before. The clock moves two minutes on before it
            // is completed, and First throws if no task is in progress.
            now = now.AddMinutes(2);
            Model.CompleteNftTask(Model.nftTasks!.First(task => task.IsInProgress).playerTask.id!, _ => done());
        }),
        ("POST /map-treasures/claim-treasure", done =>
        {
            // Has to come before the next press, which puts the player's own chest at these same
            // coordinates; here somebody else's is to be claimed.
            var chest = Get<mMapData>(next => Model.GetMapData(22.3f, 114.2f, next)).mapTreasures[0];
            Model.MapTreasuresClaimOtherPlayerRewards(chest.id!, _ => done());
        }),
        ("POST /map-treasures/add", done => Model.AddMapTreasure("item-picnic_chest", 22.3f, 114.2f, [], done)),
        ("POST /map-treasures/claim-owner-rewards", done =>
        {
            // Three days pass after the chest was laid down, before its owner asks for the
            // rewards.
            now = now.AddDays(3);
            Model.MapTreasuresClaimOwnerRewards(null, _ => done());
        }),
        ("POST /qimapi/otp", done =>
        {
            // The code is the last six characters of the letter, so a text ending in "is 123456"
            // gives "123456". The letter is pressed away before the code is sent, and the request
            // has to be answered before a letter can be expected.
            Wait(next => Model.RequestOtp("+85291234567", null, next));
            game.Until(() => LetterUI.HasInstance, "the letter");
            var code = LetterUI.Instance.text.text[^6..];
            LetterUI.Instance.OnPress();
            Model.VerifyOtp(code, null, done);
        }),
    ];

    /// <summary>Heard twice, these do no harm.</summary>
    static readonly string[] Harmless =
    [
        "POST /qimapi/register", "POST /qimapi/login", "POST /qimapi/link", "POST /qimapi/disableAccount", "POST /qimapi/verify",
        "POST /qimapi/createPlayer", "PUT /players/editProfile", "POST /qimapi/updatePlayerTutorialLevel", "POST /qimapi/updatePushToken",
        "POST /reset-password/request", "POST /reset-password/verify", "POST /reset-password/update",
        "POST /points/map", "POST /points/startZone", "POST /points/stageScene", "POST /points/codeStage", "POST /points/gatewayStage",
        "POST /game/enterGateway", "POST /game/enterStage", "POST /game/completeRoadmapStep", "POST /stage-comments/get",
        "POST /retail-point", "POST /retail-stage-ads/getAdsByStageID", "POST /merchants/resetSnap",
        "PUT /players/updateHotbar", "POST /game/saveRoom", "POST /game/addConnection", "POST /game/removeConnection",
        "POST /player-wallets/check", "POST /player-wallets/add", "DELETE /player-wallets/delete/",
        "POST /fans/startFans", "PUT /fans/setFans", "POST /avatars/edit", "PUT /fans/equipSettings",
    ];

    /// <summary>
    /// Filled by the test before the first press. The referral reads it when it is pressed, so the
    /// empty start value is not sent.
    /// </summary>
    string _friendsHome = "";

    /// <summary>Somebody else moves in.</summary>
    async Task<string> MoveInNextDoor()
    {
        // Uses a client of its own, not the game's network, so the player of the test stays signed
        // in. Registering gives a token, the token opens the list of rooms, and the code of the
        // first room is what the referral needs.
        using var http = new HttpClient { BaseAddress = new(server.address) };
        var answer = await http.PostAsync("/qimapi/register", new StringContent("{}"));
        var friend = Json.ReadObject(await answer.Content.ReadAsStringAsync()).Get<JsonObject>("result")!;
        http.DefaultRequestHeaders.Add("token", friend.Get<string>("token"));
        var home = Json.ReadObject(await http.GetStringAsync("/game/rooms")).Get<JsonObject>("result")!;
        return mBoxHomeRoomData.Parse(home).rooms[0].code!;
    }

    /// <summary>
    /// Counts whole days since the Unix epoch on a clock eight hours ahead of now, so the number
    /// changes when now reaches 16:00. At 15:00 on day 1 it is still 1; at 17:00 it is already 2,
    /// eight hours on being 01:00 of day 2.
    /// </summary>
    string Quiz => "dodo/" + (int)(now.AddHours(8).Date - DateTime.UnixEpoch).TotalDays;

    /// <summary>
    /// Posts the payment form straight to the server, past the game's own network. game.Run waits
    /// for the answer, so the client is not disposed while the request is under way.
    /// </summary>
    void Pay(string product)
    {
        var form = new Dictionary<string, string>
        {
            ["user"] = Model.player!.playerID!, ["product"] = product, ["receipt"] = "r", ["answer"] = "yes",
        };
        using var http = new HttpClient();
        game.Run(() => http.PostAsync(server.address + "/pay", new FormUrlEncodedContent(form)));
    }

    [Test]
    public void ALostAnswerCostsNothing()
    {
        // The server equips the player first, then the game reads the player again to learn of it.
        // All this happens before LosingLine is set up, so that none of these requests counts
        // among the lost ones.
        game.Run(() => server.Equip(Model.player!.playerID!, "good_night"));
        game.Run(async () => _friendsHome = await MoveInNextDoor());
        Wait(done => Model.GetPlayer(done, false));
        using var line = new LosingLine(() => server.books);
        foreach (var (call, press) in Presses)
        {
            var done = false;
            press(() => done = true);
            // Both are needed: the lost call must be the one this press stands for, and the popup
            // must be up and not on its way out. The half second afterwards lets it settle before
            // the tap.
            game.Until(() => line.lost.LastOrDefault() == call && IsAsked, $"the question to try again after {call}");
            game.Step(0.5f);
            game.Tap("buttons");
            // A second question also ends the wait, so a repeat that fails is reported at once
            // under the name of its call instead of running into the time limit.
            game.Until(() => done || IsAsked, call);
            Assert.That(done, call);
            // A popup still closing could be mistaken for the next press's question or lie in its
            // way.
            game.Until(() => !PopupUI.HasInstance, "a free screen");
        }
        Assert.That(line.doneTwice, Is.Empty);
        // The order counts here, too: each press must have lost exactly its own call, once, in the
        // order of the list.
        Assert.That(line.lost, Is.EqualTo(Presses.Select(press => press.Call)), "each has asked for one thing");
        // What is left of the server's calls, without the GETs and the lost ones, must match
        // Harmless exactly. A call in neither list fails, and so does a name in Harmless that the
        // server does not have.
        var others = server.calls.Where(call => !call.StartsWith("GET ")).Except(line.lost);
        Assert.That(others, Is.EquivalentTo(Harmless), "a new call belongs into one of the lists");
    }

    /// <summary>Holds back the first answer about the player until it is let go.</summary>
    sealed class SlowAnswer : DelegatingHandler
    {
        /// <summary>
        /// Field initialisers run before the constructor's body, so this is the handler that was in
        /// use before SlowAnswer took its place.
        /// </summary>
        readonly HttpMessageHandler _before = WebService.network;
        readonly TaskCompletionSource _free = new();
        int _asked;
        public bool isHeld, isLetGo;

        public SlowAnswer() => (InnerHandler, WebService.network) = (_before, this);
        public void LetGo() => _free.SetResult();

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
        {
            // The path is tested first, so other requests do not raise the counter. Just the first
            // request for the profile is held; later ones pass straight through.
            var isFirst = request.RequestUri!.AbsolutePath == "/players/profile" && Interlocked.Increment(ref _asked) == 1;
            // The server answers before the waiting begins. What is held back therefore describes
            // the player as he was before anything that is done meanwhile.
            var answer = await base.SendAsync(request, cancel);
            if (!isFirst) return answer;
            isHeld = true;
            await _free.Task;
            isLetGo = true;
            return answer;
        }

        /// <summary>
        /// Puts the earlier handler back. The base method is not called, because it would dispose
        /// that handler as well, and the game goes on using it.
        /// </summary>
        protected override void Dispose(bool disposing) => WebService.network = _before;
    }

    [Test]
    public void AnOldAnswerBringsNothingBack()
    {
        using var line = new SlowAnswer();
        Model.GetPlayer(() => { }, false);
        game.Until(() => line.isHeld, "an answer on its way");
        // The count is copied into a number, since the item itself may change when it is used.
        // With 3 buns the expected count is 2, both before and after the old answer, which still
        // says 3, comes in.
        var bun = Model.GetPlayerItem("item-lotus_bun")!;
        var (had, eaten) = (bun.count, false);
        Model.UseItems(bun._id!, 1, _ => { }, () => eaten = true);
        game.Until(() => eaten, "the bun");
        Assert.That(Model.GetPlayerItemCount("item-lotus_bun"), Is.EqualTo(had - 1));
        line.LetGo();
        game.Until(() => line.isLetGo, "the old answer");
        // isLetGo is set just before the answer is passed on, so it does not yet mean that the
        // game has taken it in. Without this pause the last check could pass too early.
        game.Run(() => Task.Delay(200));                    // it is read and handed over
        Assert.That(Model.GetPlayerItemCount("item-lotus_bun"), Is.EqualTo(had - 1));
    }

    /// <summary>
    /// A popup that is fading out does not count as a question. HasInstance is asked first, so that
    /// Instance is not touched when there is no popup.
    /// </summary>
    static bool IsAsked => PopupUI.HasInstance && PopupUI.Instance is { isActive: true, isHiding: false };
}
