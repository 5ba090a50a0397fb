/*
 * Plays through rules that depend on time or on what was done before: daily turns, quizzes, votes,
 * errands, chests, coupons and lockouts. The tests move the inherited clock by hand, so nothing
 * waits, and the order of calls and clock steps is itself what is tested. A refused call gives
 * null and leaves its reason in the visitor's refusal, which the next call may replace, so it is
 * read straight after the call it belongs to. Most scenes therefore do a thing, repeat it too
 * early or too often, and check the reason.
 */
using System.Text.Json.Nodes;

namespace Streetlore.Tests;

/// <summary>What the clock moves on.</summary>
public class LaterRules : ServerTest
{
    [Test]
    public async Task ADayBringsNewTwistsAndAnAnswer()
    {
        var visitor = await Guest();
        // Somebody without tickets has no entry in the inventory, which counts as 0 here.
        async Task<int> Tickets() => Visitor.Inventory((await visitor.Ask("GET /players/profile"))!).GetValueOrDefault("item-lucky_ticket");
        // Asserts that the purchase went through, so the twist that must be refused is asked for
        // directly instead.
        async Task Twist() => Assert.That(await visitor.Ask("POST /game/buyItem", new { itemListID = "draw-street_capsules", count = 1 }), Is.Not.Null);
        await Twist();
        Assert.That(await Tickets(), Is.EqualTo(1), "the first one is free");
        // This one spends the only ticket, so the third, just below, finds neither a free turn nor
        // a ticket.
        await Twist();
        await visitor.Ask("POST /game/buyItem", new { itemListID = "draw-street_capsules", count = 1 });
        Assert.That(visitor.refusal, Is.EqualTo("not_enough"));

        var quiz = (await visitor.Ask("GET /fans/playerQuizzes?fanID=fan-dodo"))!["currentQuiz"]!;
        var id = (string)quiz["_id"]!;
        await visitor.Ask("POST /fans/answerQuiz", new { fanID = "fan-dodo", quizID = id, answerID = 2 });
        await visitor.Ask("POST /fans/redeemQuiz", new { fanID = "fan-dodo", quizID = id });
        // The refused redemption and the empty correctID belong together: the quiz, as it was
        // handed out, does not give the answer away either.
        Assert.That((visitor.refusal, quiz["answers"]!["correctID"]), Is.EqualTo(("quiz_open", (JsonNode?)null)), "nobody learns the answer today");

        now = now.AddHours(12.5);                           // half past midnight in the city
        // No ticket is left, so this passes only if the new date brings another free turn, though
        // fewer than 24 hours have gone by.
        await Twist();
        var open = (await visitor.Ask("GET /fans/playerQuizzes?fanID=fan-dodo"))!;
        // Yesterday's quiz has moved to the unredeemed place under its old id, and another one has
        // become current.
        Assert.That(((string)open["unredeemedQuiz"]!["_id"]!, (string)open["currentQuiz"]!["_id"]! == id), Is.EqualTo((id, false)));
        var rewards = (await visitor.Ask("POST /fans/redeemQuiz", new { fanID = "fan-dodo", quizID = id }))!["rewards"]!.AsArray();
        // The test does not know the right answer beforehand. It compares the correctID, now
        // shown, with the 2 that was given: if they match there must be rewards, if not the list
        // must be empty. Redeeming is allowed in both cases.
        Assert.That(rewards.Count > 0, Is.EqualTo((int)open["unredeemedQuiz"]!["answers"]!["correctID"]! == 2));
        // The quiz is closed by the first redemption, whether or not it paid.
        await visitor.Ask("POST /fans/redeemQuiz", new { fanID = "fan-dodo", quizID = id });
        Assert.That(visitor.refusal, Is.EqualTo("no_such_quiz"));
    }

    [Test]
    public async Task TheCardOfAScreenComesAfterItsLessons()
    {
        var visitor = await Guest();
        // Single fails the test if the config is missing or there twice, so a false result means
        // only that the card itself is absent.
        async Task<bool> IsOffered() => (await visitor.Ask("GET /game/gameConfig"))!["gameConfigs"]!.AsArray()
            .Single(config => (string)config!["configName"]! == "newTutorials")!["data"]!["NewSuperFansHomeUI"] is not null;
        // Read before the level is reported, since the same question is asked again afterwards.
        var before = await IsOffered();
        await visitor.Ask("POST /qimapi/updatePlayerTutorialLevel", new { tutorialData = new Dictionary<string, int> { ["NewSuperFansHomeUI"] = 1 } });
        Assert.That((before, await IsOffered()), Is.EqualTo((false, true)));
    }

    [Test]
    public async Task EveryVoteIsThankedOnce()
    {
        var visitor = await Guest();
        var vote = new { merchantID = "merchant-bell_hill_trams", recordName = "tram_mascot", recordVal = "vote_slime", recordData = new { } };
        // A refusal gives null, which becomes a sum of 0; the reason stays in the visitor's
        // refusal.
        async Task<int> Thanks() => (await visitor.Ask("POST /qimapi/redeem", new { code = "THANKS-FOR-VOTING" }))?["rewards"]!.AsArray()
            .Sum(reward => (int)reward!["count"]!) ?? 0;
        // Three rounds of one, one and three days, with one vote a day. The expected thanks are
        // 20, 20 and 60, so votes add up until they are thanked, and new votes make the used code
        // work again.
        foreach (var days in new[] { 1, 1, 3 })             // on the first two of the last, the gifts were left lying
        {
            for (var day = 0; day < days; day++, now = now.AddDays(1)) await visitor.Ask("POST /merchants/savePlayerRecord", vote);
            // The parts of a tuple are evaluated from left to right: the first call collects, the
            // second gets nothing, and the refusal read last is that of the second.
            Assert.That((await Thanks(), await Thanks(), visitor.refusal), Is.EqualTo((20 * days, 0, "code_used")));
        }
    }

    [Test]
    public async Task TheJudgePraisesAPictureOnce()
    {
        var visitor = await Guest();
        // The judge's notes are compared word for word below, in English.
        visitor.language = "en";
        var (moon, bun) = (await visitor.Upload(Visitor.Picture(1)), await visitor.Upload(Visitor.Picture(2)));
        // Gives the status, how many pictures of this player were praised, and the judge's note.
        async Task<(string, int, string)> Mission(string mission)
        {
            var all = (await visitor.Ask("GET /merchants/snapMissions?campaignID=snap-photo_walk"))!["missions"]!.AsArray();
            var one = all.First(entry => (string)entry!["_id"]! == mission)!;
            return ((string)one["status"]!, (int)one["personalCount"]!, (string)one["note"]!);
        }
        // Hands in pictures, checks that the verdict is still pending, then moves the clock four
        // minutes and reads the verdict. The refusal stands first in the tuple because asking for
        // the mission would replace it.
        async Task<(string, int, string)> Hand(string mission, params string[] pictures)
        {
            await visitor.Ask("POST /merchants/submitSnap", new { snapMissionID = mission, imageURLs = pictures });
            Assert.That((visitor.refusal, (await Mission(mission)).Item1), Is.EqualTo(("", "pending")));
            now = now.AddMinutes(4);
            return await Mission(mission);
        }
        const string Round = "photo-round_things", Red = "photo-red_things";
        Assert.That(await Hand(Round, moon), Is.EqualTo(("approved", 1, "Very round. I walked around it twice.")));
        // One picture that was praised before spoils the whole hand: the new bun is turned down
        // along with the moon, and the count stays at 1.
        var (status, count, why) = await Hand(Round, bun, moon);
        // Only the first sentence of the note is compared; the rest is left free.
        Assert.That((status, count, why.Split('.')[0]), Is.EqualTo(("rejected", 1, "I have seen this one before")));
        Assert.That((await Hand(Red, moon)).Item1, Is.EqualTo("rejected"), "nor is it new elsewhere");
        await visitor.Ask("POST /merchants/resetSnap", new { snapMissionID = Round });
        // A reset clears the status and the note, but keeps the count of 1.
        Assert.That(await Mission(Round), Is.EqualTo(("", 1, "")));
        // The bun was in a rejected hand, yet it is accepted now and raises the count to 2. Only
        // praise uses a picture up, not handing it in.
        Assert.That((await Hand(Round, bun)).Item2, Is.EqualTo(2), "it was never praised");
    }

    [Test]
    public async Task ASeasonTicketIsThankedOnce()
    {
        var visitor = await Guest();
        // Indexing the result would throw after a refusal, so the checks below also show that each
        // registration was accepted, with or without a reward.
        async Task<JsonNode> Register(string partner, string number)
            => (await visitor.Ask("POST /merchants/saveRecord", new { merchantID = partner, recordName = "season_ticket", info = number }))!;
        var thanks = await Register("bell_hill_trams", "No. 7");
        Assert.That(((string)thanks["rewardID"]!, (int)thanks["count"]!), Is.EqualTo(("item-tram_token", 5)));
        Assert.That((await Register("bell_hill_trams", "No. 8"))["rewardID"], Is.Null);
        Assert.That((await Register("another_line", "No. 9"))["rewardID"], Is.Null);
        var record = await visitor.Ask("GET /merchants/record?merchantID=bell_hill_trams&recordName=season_ticket");
        // The second registration brought no reward but did replace the stored number.
        Assert.That((string?)record!["record"]!["info"], Is.EqualTo("No. 8"));
    }

    /// <summary>Pages show the last day before somebody has the coupon: it must be the one that they then get, also before eight in the morning.</summary>
    [Test]
    public async Task ACouponPromisesTheLastDayThatItHas()
    {
        // Both dates are brought to UTC in the same way, so the time zone of the machine does not
        // matter.
        DateTime Read(JsonNode coupon) => DateTime.Parse((string)coupon["expiryTime"]!).ToUniversalTime();
        // A step of 31 hours is a day and 7 hours, so the hour of the day shifts by 7 each time.
        // Since 7 and 24 share no divisor, all 24 hours come up within 24 of the 47 rounds. The
        // end is fixed once, before the clock starts to move.
        for (var end = now.AddDays(60); now < end; now = now.AddHours(31))
        {
            // A new guest each round owns just the coupon redeemed here, as Single below demands.
            var visitor = await Guest();
            var data = (await visitor.Ask("GET /qimapi/gameData"))!;
            var known = Read(data["coupons"]!.AsArray().First(coupon => (string)coupon!["name"]! == "free_tram_ride")!);
            await visitor.Ask("POST /retail-coupons/redeem", new { couponName = "free_tram_ride" });
            var own = (await visitor.Ask("GET /players/profile"))!["coupons"]!["validCoupons"]!.AsArray().Single()!;
            Assert.That(known, Is.EqualTo(Read(own)), $"{now:O}");
            // Any rounding to a whole day has to go up, never down.
            Assert.That(known - now, Is.GreaterThanOrEqualTo(TimeSpan.FromDays(365)), "nobody gets less than its days");
        }
    }

    /// <summary>Whoever lost for want of them is sent to the shop.</summary>
    [Test]
    public async Task EveryDeliveryBringsWhatStoriesAdvise()
    {
        var visitor = await Guest();
        // The clock moves three hours between the two looks at the shop.
        for (var delivery = 0; delivery < 2; delivery++, now = now.AddHours(3))
        {
            var goods = (await visitor.Ask("GET /game/shopItems?shopID=shop-ho_stall"))!["shopItems"]!.AsArray();
            // Other goods may come and go; these two have to be there both times.
            Assert.That(goods.Select(good => (string)good!["itemID"]!), Is.SupersetOf(new[] { "item-toffee_ball", "item-rocket_cracker" }));
        }
    }

    [Test]
    public async Task ADayHasOnlySoMuchLove()
    {
        var visitor = await Guest();
        await visitor.Ask("POST /fans/addPoints", new { fanID = "fan-dodo", points = 1 });
        // Added to the point already given, this is one more than an int can hold: a 32-bit sum
        // would wrap to -2147483648 and look far below a limit. The refusal has to come for such
        // numbers too.
        await visitor.Ask("POST /fans/addPoints", new { fanID = "fan-wokky", points = int.MaxValue });
        Assert.That(visitor.refusal, Is.EqualTo("limit_reached"));
    }

    [Test]
    public async Task ANeighbourComesBackFromAnErrand()
    {
        var visitor = await Guest();
        var citizen = (string)(await visitor.Ask("GET /players/profile"))!["citizens"]![0]!["_id"]!;
        // The neighbour is named by playerCitizenID; the errand is accepted although citizenID is
        // just "x".
        object Errand(string task) => new { citizenTaskID = task, team = new[] { new { citizenID = "x", playerCitizenID = citizen, items = new[] { new { itemID = "item-lotus_bun", count = 1 } } } } };
        Assert.That(await visitor.Ask("POST /citizens/assignTask", Errand("task-buy_soy_sauce")), Is.Not.Null);
        // The task is another one but the neighbour is the same, so the refusal concerns the
        // neighbour.
        await visitor.Ask("POST /citizens/assignTask", Errand("task-walk_the_gull"));
        Assert.That(visitor.refusal, Is.EqualTo("citizen_busy"));
        // A started errand has an id of its own, inside the playerTask of its task. Tasks that
        // were not started have null there.
        var run = (await visitor.Ask("GET /citizens/tasks"))!["tasks"]!.AsArray().Select(task => task!["playerTask"]).First(task => task is not null)!;
        await visitor.Ask("POST /citizens/completeTask", new { playerCitizenTaskID = (string)run["_id"]! });
        Assert.That(visitor.refusal, Is.EqualTo("task_running"));
        // One minute is enough for this errand; the same call was refused just before.
        now = now.AddMinutes(1);
        Assert.That((await visitor.Ask("POST /citizens/completeTask", new { playerCitizenTaskID = (string)run["_id"]! }))!["events"]![0]!["rewards"]!.AsArray(), Is.Not.Empty);
        await visitor.Ask("POST /citizens/completeTask", new { playerCitizenTaskID = (string)run["_id"]! });
        Assert.That(visitor.refusal, Is.EqualTo("no_such_task"), "paid once");
    }

    [Test]
    public async Task AChestMakesBothSidesHappy()
    {
        var (owner, finder) = (await Guest(), await Guest());
        var chestHere = new { itemID = "item-neighbour_chest", lat = 22.3, lng = 114.2, mapTreasurePointData = new { eulerAngleY = 90 } };
        await owner.Ask("POST /map-treasures/add", chestHere);
        Assert.That(owner.refusal, Is.EqualTo("not_enough"), "nobody comes with one: a person could be a hundred guests");
        // Winning this stage brings the chest that was missing a moment ago.
        await Win(owner, "first_lantern");
        Assert.That(await owner.Ask("POST /map-treasures/add", chestHere), Is.Not.Null);
        // Chests whose id starts with "lok" were not hidden by a player, so they are left out to
        // find the owner's.
        var chest = (await finder.Ask("POST /points/map", new { lat = 22.3, lng = 114.2 }))!["mapTreasures"]!.AsArray().Single(entry => !((string)entry!["_id"]!).StartsWith("lok"))!;
        var pointID = (string)chest["_id"]!;
        // The path ends with a space here and has to be answered all the same; the next claim goes
        // without it.
        Assert.That((await finder.Ask("POST /map-treasures/claim-treasure ", new { pointID }))!["treasure"]!["count"], Is.Not.Null);
        await finder.Ask("POST /map-treasures/claim-treasure", new { pointID });
        Assert.That(finder.refusal, Is.EqualTo("treasure_gone"), "one for each");
        await owner.Ask("POST /map-treasures/claim-treasure", new { pointID });
        Assert.That(owner.refusal, Is.EqualTo("treasure_gone"), "none for the owner");
        Assert.That((await owner.Ask("POST /map-treasures/claim-owner-rewards", new { }))!["rewards"]!.AsArray(), Is.Empty, "not before its time is over");
        now = now.AddDays(3);
        Assert.That((await owner.Ask("POST /map-treasures/claim-owner-rewards", new { }))!["rewards"]!.AsArray(), Is.Not.Empty);
        // Once the owner has been paid, the chest is gone from the profile.
        Assert.That((await owner.Ask("GET /players/profile?fields=mapTreasure"))!["mapTreasure"]!.AsArray(), Is.Empty);
    }

    /// <summary>Three a day; then none is seen that would not open.</summary>
    [Test]
    public async Task LoksChestsCanAllBeOpened()
    {
        var hunter = await Guest();
        // Looks from five spots, 0.006 degrees or some 670 m apart, and opens whatever is shown.
        // One chest that refuses turns the result into -1, so a 3 proves both the number and that
        // each could be opened.
        async Task<int> Found()
        {
            var found = 0;
            for (var quarter = 0; quarter < 5; quarter++)
                foreach (var chest in (await hunter.Ask("POST /points/map", new { lat = 22.3 + 0.006 * quarter, lng = 114.2 }))!["mapTreasures"]!.AsArray())
                    if (await hunter.Ask("POST /map-treasures/claim-treasure", new { pointID = (string)chest!["_id"]! }) is null) return -1;
                    else found++;
            return found;
        }
        Assert.That(await Found(), Is.EqualTo(3));
        now = now.AddDays(1);
        Assert.That(await Found(), Is.EqualTo(3));
    }

    [Test]
    public async Task AStreetFullOfChestsShowsTheNearest()
    {
        var hunter = await Guest();
        // The answer is not checked here; a chest that could not be hidden would show as a missing
        // number in the list at the end.
        async Task Hide(Visitor owner, string chest, int number)
            => await owner.Ask("POST /map-treasures/add", new { itemID = "item-" + chest, lat = 22.28795 + 0.00005 * number, lng = 114.16285 });
        // Twenty-five owners hide two chests each, numbered 0 to 49 going north, some 5.5 m apart.
        // The hunter comes last and so owns the farthest two, 48 and 49.
        for (var i = 0; i < 25; i++)
        {
            var owner = i == 24 ? hunter : await Guest();
            foreach (var stage in (string[])["first_lantern", "lantern_alley"]) await Win(owner, stage);
            await Hide(owner, "neighbour_chest", 2 * i);
            await Hide(owner, "picnic_chest", 2 * i + 1);
        }
        var map = await hunter.Ask("POST /points/map", new { lat = 22.28795, lng = 114.16285 });
        // Turns each latitude back into the chest's number; rounding removes the small error of
        // the division. The last entry of the list is not compared.
        var places = map!["mapTreasures"]!.AsArray().SkipLast(1).Select(chest => Math.Round(((double)chest!["latitude"]! - 22.28795) / 0.00005)).ToList();
        // The hunter's two come first although they are farthest, then the 38 nearest of the
        // others in order of distance: 40 in all.
        Assert.That(places, Is.EqualTo(new[] { 48, 49 }.Concat(Enumerable.Range(0, 38))), "one's own, and the nearest of the others");
    }

    [Test]
    public async Task AStageInStepsRestsBetweenThem()
    {
        var visitor = await Guest();
        async Task<JsonNode> Begin() => (await visitor.Ask("POST /points/codeStage", new { stageID = "stage-koala_builders", sceneID = "scene-koala_builders" }))!;
        await server.Equip((string)(await visitor.Ask("GET /players/profile"))!["player"]!["playerID"]!, "koala_builders");
        var stage = await Begin();
        now = now.AddMinutes(1);
        // Ends the first step with the key and scene that the stage was started with, and asks for
        // a rest of five minutes before step 1.
        await visitor.Ask("POST /qimapi/endGame", new
        {
            actions = new[] { new { type = "CompleteSceneEvent" } }, sCk = new { t = true, d = "secret leaves" }, key = (string)stage["key"]!, sceneData = (string)stage["scene"]!, adventureTypeID = 9, score = 10,
            stepData = new { nextStep = 1, time = 5, timeType = "minute", dayHour = 0 },
        });
        var next = await Begin();
        // During the rest the stage reports the step as completed and hands back the text that was
        // sent as "d".
        Assert.That(((string?)next["sCk"], (bool)next["playerStageStep"]!["completed"]!, (int)next["playerStageStep"]!["step"]!), Is.EqualTo(("secret leaves", true, 1)));
        // Six minutes are more than the five asked for, so the step is open again.
        now = now.AddMinutes(6);
        Assert.That((bool)(await Begin())["playerStageStep"]!["completed"]!, Is.False);
    }

    [Test]
    public async Task AClockThatWasWrongLocksNobodyOut()
    {
        var sunny = new { type = "email", handle = "sunny@firefly.example", password = "lantern-4" };
        var (visitor, guest) = (await new Visitor(server.address).Arrive(sunny), await Guest());
        var citizen = (string)(await visitor.Ask("GET /players/profile"))!["citizens"]![0]!["_id"]!;
        var right = now;
        // From here on the server lives a year ahead. Whatever it notes down now will lie in the
        // future once the clock is put right.
        now = now.AddYears(1);
        for (var i = 0; i < 10; i++) await visitor.Ask("POST /qimapi/login", new { sunny.type, sunny.handle, password = "guess" });
        // The password is right this time, but the ten wrong guesses still count against it.
        await visitor.Arrive(sunny, "POST /qimapi/login");
        Assert.That(visitor.refusal, Is.EqualTo("too_many_tries"));
        await visitor.Ask("POST /reset-password/request", new { email = sunny.handle });
        Assert.That(await guest.Ask("GET /players/profile"), Is.Not.Null, "a guest has no other way back");

        now = right;
        await visitor.Arrive(sunny, "POST /qimapi/login");
        // The lockout was noted a year ahead; measured by its date alone it would last until then.
        Assert.That(visitor.refusal, Is.Empty);
        // The earlier request for a reset also bears a future date and must not hold this one up.
        Assert.That((bool)(await visitor.Ask("POST /reset-password/request", new { email = sunny.handle }))!["success"]!);

        int Gifts(JsonNode? answer) => answer!["gifts"]!.AsArray().Count;
        var gifts = Gifts(await visitor.Ask("GET /players/gifts"));
        now = right.AddYears(1);
        await visitor.Arrive(sunny, "POST /qimapi/login");
        // No gift has this id. The call only makes the server deal with the gifts while its clock
        // is a year ahead.
        await visitor.Ask("POST /players/claimGifts", new { playerGiftIDs = new[] { "none" } });
        var team = new[] { new { playerCitizenID = citizen } };
        await visitor.Ask("POST /citizens/assignTask", new { citizenTaskID = "task-buy_soy_sauce", team });
        now = right;
        // The count must match the one taken before the clock jumped, and must not be 0, or the
        // comparison would prove nothing.
        Assert.That((gifts > 0, Gifts(await visitor.Ask("GET /players/gifts"))), Is.EqualTo((true, gifts)), "what had kept too long by that clock");
        var tasks = (await visitor.Ask("GET /citizens/tasks"))!["tasks"]!.AsArray();
        var run = tasks.Select(task => task!["playerTask"]).First(task => task is not null)!;
        // By the right clock this errand starts only in a year, yet the neighbour has to be able
        // to come home.
        Assert.That(await visitor.Ask("POST /citizens/completeTask", new { playerCitizenTaskID = (string)run["_id"]! }), Is.Not.Null);
    }
}
