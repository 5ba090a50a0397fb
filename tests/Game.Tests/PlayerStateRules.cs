/*
 * Runs ViewModel calls against a made-up server and checks which requests go out before the caller
 * is called back, and what the model holds afterwards. The table Chains pairs a call with the
 * requests it should make, and three tests go through it: one with everything answered, one with
 * reads that fail, one with a sign-out halfway. ViewModel.Instance is shared, so these tests log
 * out before a chain to start from an empty model. The remaining tests cover refusals, cached
 * statistics, player data, followed clubs, played zones and free explores.
 */
namespace Streetlore.Tests;

/// <summary>What has to be new before a screen is called back, and what the game keeps of each answer.</summary>
public class PlayerStateRules : ServerTest
{
    static readonly PlayerActionReport Report = new() { actions = [], sCk = new() };
    static Picture Pixel => Picture.Of(SkiaSharp.SKImage.FromBitmap(new(1, 1)));

    /// <summary>
    /// The refreshes contain one another: Player is profile and then Fans, and Whole is Player and
    /// then catalog. The leading space lets them be appended to a call's name, and the filters
    /// below rely on it too.
    /// </summary>
    const string Fans = " playerFans playerAvatars actionLimit", Player = " profile" + Fans, Whole = Player + " catalog";

    /// <summary>
    /// Asked lists the last path segment of the requests, in order, up to the moment the callback
    /// runs. It is empty where the callback comes without waiting for a request. Where one call has
    /// two callbacks, as UseItems has, the rows show which of them waits for the refresh. The
    /// second endGame row sets missionStatus beforehand and so expects no request for it.
    /// </summary>
    static readonly (string Asked, Action<ViewModel, Action> Call)[] Chains =
    [
        ("register" + Player, (model, done) => model.Register(null, null, null, done)),
        ("editProfile" + Player, (model, done) => model.UpdateProfile("Sunny", (Picture?)null, done)),
        ("upload editProfile" + Player, (model, done) => model.UpdateProfile(null, Pixel, done)),
        ("upload createPlayer", (model, done) => model.CreatePlayer("Sunny", true, Pixel, done)),
        ("otp" + Player, (model, done) => model.VerifyOtp("1", null, done)),
        ("", (model, done) => model.UpdatePushToken(done)),                                         // there is no token to send
        ("redeem", (model, done) => model.Redeem("stage", null, _ => done())),
        ("redeem" + Whole, (model, done) => model.Redeem("gift", null, _ => done())),
        ("redeem" + Whole + " redeem" + Whole, (model, done) => model.RedeemMany(["gift,a", "gift,b"], _ => done())),
        ("endGame missionStatus" + Whole,
            (model, done) => { model.OnStartAdventure(new() { key = "k" }); model.PoiEndGame(Report, _ => done(), 1, null, null, null); }),
        ("endGame" + Whole, (model, done) => { model.missionStatus = []; model.OnStartAdventure(new() { key = "k" }); model.PoiEndGame(Report, _ => done(), 1, null, null, null); }),
        ("", (model, done) => model.UpdateHotBar([], done)),                                        // before the request
        ("useItems", (model, done) => model.UseItems("e", 1, _ => done(), () => { })),
        ("useItems" + Player, (model, done) => model.UseItems("e", 1, _ => { }, done)),
        ("completeMission missionStatus" + Whole, (model, done) => model.CompleteMission("m", _ => done())),
        ("doCampaignPoint", (model, done) => model.GetBuildingCampaign("p", _ => done())),
        ("claimGifts gifts" + Whole, (model, done) => model.ClaimGifts([], (_, _) => done())),
        ("clickNews" + Whole, (model, done) => model.ClickNews("n", null, _ => done())),
        ("upload upload submitSnap snapMissions", (model, done) => model.SubmitSnapMission("c", "m", [Pixel, Pixel], [], _ => done())),
        ("submitSnap snapMissions", (model, done) => model.SubmitSnapMission("c", "m", [], [], _ => done())),
        ("loginMembership" + Player, (model, done) => model.LinkMembership("m", "n", "p", done)),
        ("saveRecord", (model, done) => model.SetMerchantRecord("m", "r", "i", _ => done())),
        ("voteVarlo varloVote", (model, done) => model.VoteVarlo("m", "r", [], "", "", "", "", true, true, done)),
        ("buyItem shops catalog" + Whole, (model, done) => model.BuyShopItem("l", 1, _ => done())),
        ("verifyIAP shops" + Whole, (model, done) => model.VerifyIAP(false, _ => done())),
        ("couponCode" + Whole, (model, done) => model.RedeemCoupon(done, "c", "p", "x")),
        ("assignTask" + Whole + " tasks", (model, done) => model.AssignNftTask("t", [], [], done)),
        ("completeTask tasks" + Whole, (model, done) => model.CompleteNftTask("t", _ => done())),
        ("add" + Player, (model, done) => model.LinkMetaMask("0x1", done)),
        (Fans.Trim(), (model, done) => model.GetSuperFans(done)),
        ("startFans", (model, done) => model.StartSuperFans(["a"], false, _ => done())),
        ("startFans" + Fans, (model, done) => model.StartSuperFans(["a"], true, _ => done())),
        (Fans.Trim() + " setFans" + Fans, (model, done) => model.BookmarkSuperFans(["a"], true, _ => done())),      // the whole set is sent, so it must be known
        ("equipSettings" + Fans, (model, done) => model.UpdateSuperFansEquipSettings([], [], done)),
        ("unlockContent" + Whole, (model, done) => model.UnlockFansContent("c", done)),
        ("redeemQuiz playerQuizzes" + Whole, (model, done) => model.RedeemFansQuiz("f", "q", _ => done())),
    ];

    /// <summary>
    /// Gives the server a reply for the requests that the chains make, mostly with empty lists.
    /// Tests that need another reply for a path set it after this call.
    /// </summary>
    internal static void AnswerAll(MadeUpServer server)
    {
        server.AnswerWhole("/upload", """[{"url":"u"}]""");
        server.AnswerWhole("/qimapi/appConfig", """{"success":true,"result":[]}""");
        // In these raw strings only double braces are filled in, so the path /players/gifts is
        // answered with {"gifts":[]}.
        foreach (var (path, key) in new[]
        {
            ("/fans/playerFans", "fans"), ("/avatars/playerAvatars", "avatars"), ("/game/missionStatus", "missions"),
            ("/players/gifts", "gifts"), ("/players/claimGifts", "gifts"), ("/qimapi/clickNews", "rewards"),
            ("/merchants/snapMissions", "missions"), ("/game/shops", "shops"), ("/players/catalog", "catalog"),
            ("/app-products/verifyIAP", "rewards"), ("/citizens/tasks", "tasks"),
        }) server.Answer(path, $$"""{"{{key}}":[]}""");
        server.Answer("/qimapi/register", """{"token":"t","userToken":"u"}""");
        server.Answer("/players/actionLimit", """{"actionLimit":{}}""");
        server.Answer("/qimapi/endGame", """{"related":{"campaignNames":["tea"]}}""");
    }

    [Test]
    public void CallersWaitForTheWholeRefresh()
    {
        Device.Current.locator.MoveTo(22, 114);
        // Failed assertions are collected, so one wrong chain does not hide the result of the
        // others.
        Assert.Multiple(() =>
        {
            foreach (var (wanted, call) in Chains)
            {
                // A server for this chain alone, so that own.asked starts empty and holds no
                // requests of the chain before.
                using var own = new MadeUpServer();
                AnswerAll(own);
                // The type in the reply decides whether a refresh follows. Whole contains Player,
                // so a gift row gets "gift", while the row with nothing but "redeem" gets "stage".
                own.Answer("/qimapi/redeem", $$"""{"type":"{{(wanted.Contains(Player) ? "gift" : "stage")}}"}""");
                // What the last chain loaded would spare this one a request: BookmarkSuperFans,
                // for one, reads the clubs first only if they are not known.
                ViewModel.Instance.OnLogout();
                string? asked = null;
                // The list is read inside the callback, so a request sent later does not count.
                // The path is the second word of an entry, and /qimapi/redeem becomes "redeem".
                call(ViewModel.Instance, () => asked = string.Join(" ",
                    own.asked.Select(request => request.Split(' ', '?')[1].Split('/')[^1])));
                game.Until(() => asked is not null, wanted);
                Assert.That(asked, Is.EqualTo(wanted));
                // Requests may still be under way after the callback, and the server is disposed
                // at the end of this round.
                game.Until(() => own.isIdle, "the rest");
            }
        });
    }

    /// <summary>What has been done is done: only the part that was lost is asked for again, and then the way goes on.</summary>
    [Test]
    public void WhatIsLostAfterACallIsAskedForAgainAlone([Values] Failure how)
    {
        // A popup that is still closing does not count, else the one from the chain before could
        // be taken for a new question.
        static bool IsAsked() => PopupUI.HasInstance && PopupUI.Instance is { isActive: true, isHiding: false };
        Device.Current.locator.MoveTo(22, 114);
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        Assert.Multiple(() =>
        {
            // Fans starts with a space, so GetSuperFans drops out: its row is the trimmed text
            // alone, with no call ahead of the refresh.
            foreach (var (wanted, call) in Chains.Where(chain => chain.Asked.Contains(Fans)))
            {
                using var own = new MadeUpServer();
                AnswerAll(own);
                // Only reading fails. The call itself gets through, which is why it must not be
                // sent a second time.
                own.readingFails = how;
                own.Answer("/qimapi/redeem", $$"""{"type":"{{(wanted.Contains(Player) ? "gift" : "stage")}}"}""");
                ViewModel.Instance.OnLogout();
                var done = false;
                call(ViewModel.Instance, () => done = true);
                game.Until(IsAsked, wanted);
                Assert.That(done, Is.False, wanted);
                // The server has to be well again before the button is pressed, or the repeated
                // request would fail as well.
                own.readingFails = null;
                game.Step(0.5f);
                game.Tap("buttons");
                game.Until(() => done, wanted);
                // Just one request is made twice. For a redeemed gift that is redeem and the five
                // of Whole, six words, so seven requests. Repeating the call or the whole refresh
                // would give more.
                Assert.That(own.asked, Has.Count.EqualTo(wanted.Split(' ', StringSplitOptions.RemoveEmptyEntries).Length + 1), wanted);
            }
        });
        // Leaves nothing of the last chain in the shared model for the next test.
        ViewModel.Instance.OnLogout();
    }

    /// <summary>A player must not stay under what they have won because the server has no news of them.</summary>
    [Test]
    public void WhatIsRefusedAfterACallIsReadAndPassedOver()
    {
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        AnswerAll(server);
        // Set after AnswerAll. The refusal hits the first request of the refresh, once clickNews
        // itself has been answered.
        server.Refuse("/players/profile", "not_today");
        var done = false;
        ViewModel.Instance.ClickNews("n", null, _ => done = true);
        game.Until(() => PopupUI.HasInstance);
        game.Step(0.5f);
        // The callback has to wait as long as the reason stands on the screen. Closing it lets the
        // chain run to its end.
        Assert.That((done, PopupUI.Instance.descriptionText.text), Is.EqualTo((false, "not_today")));
        game.Tap("closeButton");
        game.Until(() => done);
    }

    /// <summary>Whoever signs out while something is on its way, be it the first answer or the refresh after it.</summary>
    [Test]
    public void WhatArrivesAfterSigningOutChangesNothing([Values(0, 1, 2)] int answered)
    {
        Device.Current.locator.MoveTo(22, 114);
        var model = ViewModel.Instance;
        Assert.Multiple(() =>
        {
            // A chain needs at least one request beyond the answered ones, which can then be left
            // hanging: with two answered, "startFans" alone drops out. The empty row is excluded
            // by name, because splitting an empty text still gives one entry.
            foreach (var (wanted, call) in Chains.Where(chain => chain.Asked.Split(' ').Length > answered && chain.Asked != ""))
            {
                using var own = new MadeUpServer { answersAtOnce = answered };
                AnswerAll(own);
                // With a name and an item in it, a profile that was taken over too late would show
                // in the model.
                own.Answer("/players/profile", """{"player":{"name":"Sunny"},"inventory":[{"itemID":"a","count":1}]}""");
                own.Answer("/qimapi/redeem", $$"""{"type":"{{(wanted.Contains(Player) ? "gift" : "stage")}}"}""");
                model.OnLogout();
                var called = false;
                call(model, () => called = true);
                // Waits until the first request that gets no answer yet is out, so that the
                // sign-out falls in the middle of it.
                game.Until(() => own.asked.Count > answered, wanted);
                // Counted before the sign-out: the late answers must not set off any further
                // request.
                var sent = own.asked.Count;
                model.OnLogout();
                own.AnswerTheRest();
                game.Until(() => own.isIdle, wanted);
                // Gives a late callback the time to do its harm before the model is looked at.
                game.Step(0.1f);
                Assert.That((called, model.player, model.inventory.Count, model.shops, model.superFans, own.asked.Count),
                    Is.EqualTo((false, (mPlayer?)null, 0, (List<mShop>?)null, (List<mPlayerSuperFans>?)null, sent)), wanted);
            }
        });
    }

    [Test]
    public void WhatIsKnownComesFirst()
    {
        var model = ViewModel.Instance;
        // Two replies for one path are given out in turn. The second call reports the known 1 at
        // once and then the fresh 2, which makes 1, 1, 2.
        server.Answer("/items/statistics", """{"worldCount":1}""");
        server.Answer("/items/statistics", """{"worldCount":2}""");
        var counts = new List<int>();
        model.GetItemStatistics("apple", found => counts.Add(found.worldCount));
        game.Until(() => counts.Count == 1);
        model.GetItemStatistics("apple", found => counts.Add(found.worldCount));
        game.Until(() => counts.Count == 3);
        Assert.That(counts, Is.EqualTo(new[] { 1, 1, 2 }));
    }

    [Test]
    public void NewPlayerDataReplacesTheOld()
    {
        var model = ViewModel.Instance;
        // Hands a reply to the model as if the server had sent it. The flag treasures says that
        // the reply speaks for the map treasures too.
        void Take(string reply, bool treasures = false) => model.HandleAuthData(mAuth.Parse(Json.ReadObject(reply)), false, treasures);
        Take("""{"inventory":[{"itemID":"a","count":3,"unavailableCount":5}],"mapTreasure":[{}],"hotbar":[{"row":0,"column":1,"itemID":"a"},{"row":0,"column":2,"itemID":""}]}""");
        // Three less five unavailable gives -2, so the count is not cut off at zero. A hotbar
        // place with an empty itemID reads as null. After the first reply, lastInventory is the
        // very same list as inventory.
        Assert.That((model.lastInventory == model.inventory, model.GetPlayerItemCount("a"), model.GetHotbar(0, 1)?.itemID,
            model.GetHotbar(0, 2)), Is.EqualTo((true, -2, "a", (mHotbar?)null)));
        Take("""{"inventory":[{"itemID":"b","count":5,"unavailableCount":2}]}""");
        // lastInventory now holds what was there before this reply, so its first item is "a" and
        // not "b".
        Assert.That((model.lastInventory![0].itemID, model.mapTreasures?.Count), Is.EqualTo(("a", (int?)1)),
            "what a reply does not mention stays");
        model.ReduceInventoryItem("b", 1);
        // Five less two unavailable leaves three, and the one taken off leaves two.
        Assert.That(model.GetPlayerItem("b")!._count, Is.EqualTo(2));
        // With the flag set, a reply without treasures empties them instead of leaving them alone.
        Take("{}", treasures: true);
        Assert.That(model.mapTreasures, Is.Null);
    }

    [Test]
    public void FollowedClubsAreSentAsAWhole()
    {
        var model = ViewModel.Instance;
        AnswerAll(server);
        // Clubs a, b and d are followed, c is not.
        model.superFans = [.. "abcd".Select(id => new mPlayerSuperFans { fanID = $"{id}", bookmarked = id != 'c' })];
        // Returns the body of the first request, the third word of its entry, which works as long
        // as the body has no spaces. The refresh after the call replaces superFans with an empty
        // list, so the known clubs are put back for the next use.
        string Sent(Action<Action> call)
        {
            var done = false;
            server.asked.Clear();
            var known = model.superFans;
            call(() => done = true);
            game.Until(() => done);
            model.superFans = known;
            return server.asked[0].Split(' ')[2];
        }
        // The new c goes behind those already followed, and a is not sent twice.
        Assert.That(Sent(done => model.BookmarkSuperFans(["c", "a"], true, _ => done())), Is.EqualTo("""{"fanIDs":["a","b","d","c"],"type":"bookmarked","setVal":true}"""));
        // Even when a club is dropped setVal stays true, because the request carries the clubs
        // that remain and not the one that goes.
        Assert.That(Sent(done => model.BookmarkSuperFans(["b"], false, _ => done())), Is.EqualTo("""{"fanIDs":["a","d"],"type":"bookmarked","setVal":true}"""), "also when one is left");
        // The unknown x and the second d are passed over, and a and c, which are not named, follow
        // in their old order. That gives d, b, a, c.
        model.SetSuperFansOrder(["d", "x", "b", "d"], () => { });
        Assert.That(string.Concat(model.superFans!.Select(fans => fans.fanID)), Is.EqualTo("dbac"), "the order changes at once");
    }

    [Test]
    public void PlayedZonesAreRememberedUpToFifty()
    {
        // The list is full with z0 to z49, so the new key pushes out z0, the oldest. The player's
        // id is part of the storage key.
        var model = ViewModel.Instance;
        (model.player, model.playedZoneKeys) = (new() { _id = "me" }, [.. Enumerable.Range(0, 50).Select(i => $"z{i}")]);
        model.StartZone("new");
        game.Until(() => model.playedZoneKeys.Contains("new"));
        var stored = StorageService.GetString(StorageService.playedZoneKeysKey + "me")!.Split(',');
        Assert.That((stored.Length, stored[0], stored[^1]), Is.EqualTo((50, "z1", "new")));
    }

    [Test]
    public void FreeExplores()
    {
        var model = ViewModel.Instance;
        static mMapDataActionLimit Limit(string name, int most, int done)
            => new() { name = name, limitCount = most, total = done, nextDayChange = DeviceClock.Now.AddDays(1) };
        (model.mapActionLimits, model.mapDataActionLimits) = (["day", "week"],
            [Limit("day", 3, 1), Limit("week", 1, 4), Limit("other", 9, 0)]);
        // The day has 3 - 1 = 2 left. The week is overdrawn by three but counts as zero, and
        // "other" is not among mapActionLimits, so its nine do not count.
        Assert.That((model.GetExploreFreeCount(), model.NeedUpdateFreeExploreCount()), Is.EqualTo((2, false)));
        // Seven hours lie within the mark of eight, while the full day set above lies beyond it.
        model.mapDataActionLimits[0].nextDayChange = DeviceClock.Now.AddHours(7);
        Assert.That(model.NeedUpdateFreeExploreCount(), "the mark is eight hours ahead");
        model.mapDataActionLimits[0].nextDayChange = default;
        Assert.That(model.NeedUpdateFreeExploreCount(), "nobody knows when the day changes");
    }
}
