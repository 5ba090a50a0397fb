/*
 * Plays ten days as one guest and prints what each brought in, what was bought and what is left to
 * save for. A day runs in a fixed order: read, run errands, win stages, do the daily things, then
 * shop. Own answers from _bag, a snapshot that only LookIntoTheBag renews, so it has to be called
 * after the bag changes and before the numbers are used. Errands and wins turn the clock on, and
 * the end of a day sets it to the next morning.
 */
using System.Text.Json.Nodes;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>
/// An hour on the first day and 25 minutes on each of the next nine, with everything that a day offers. Every day prints a line:
/// read it before and after you change a price or a reward.
/// </summary>
public class TenDays : ServerTest
{
    static readonly WorldData World = new(Path.Combine(AppContext.BaseDirectory, "world"), "1.0.0");
    static readonly string[] Coins = ["glimmer", "tram_token", "lucky_ticket", "wishing_star"];
    static readonly string[] Starters = ["citizen_lok", "citizen_millie", "citizen_mossy"];

    /// <summary>What somebody plays: on the first day seven stages and each once more, then two a day and an old friend.</summary>
    static IEnumerable<string> StagesOf(int day)
    {
        // Stages without a positive order go last and, as OrderBy is stable, keep the order of the
        // file among themselves.
        string[] all = [.. World.Stages.stages.OrderBy(stage => stage.order is > 0 and var order ? order : int.MaxValue)
            .Select(stage => stage.name)];
        if (day == 1) return all[..7].SelectMany(stage => new[] { stage, stage });
        // Day 2 starts at index 7 and day 10 at 23. When the stages run out, Skip and Take simply
        // give fewer.
        var next = 7 + 2 * (day - 2);
        // The old friend is one of the first seven, which were won on the first day: day 8 gives
        // index 1.
        return all.Skip(next).Take(2).Append(all[day % 7]);
    }

    Visitor _player = null!;
    Dictionary<string, int> _bag = [];

    /// <summary>
    /// Nothing of an item counts as 0, not as an error.
    /// </summary>
    int Own(string item) => _bag.GetValueOrDefault("item-" + item);
    async Task LookIntoTheBag() => _bag = Visitor.Inventory((await _player.Ask("GET /players/profile"))!);

    [Test]
    public async Task ThereIsAlwaysSomethingToLookForwardTo()
    {
        _player = await Guest();
        _player.language = "en";
        await _player.Ask("POST /fans/startFans", new { fanIDs = new[] { "fan-dodo", "fan-wokky", "fan-clemmie" } });
        await LookIntoTheBag();
        // Holds texts and items together, so what was read or found on an earlier day does not
        // count as new again.
        var known = new HashSet<string>();
        for (var day = 1; day <= 10; day++)
        {
            var morning = now;
            // Taken before the letters are read, so that the gifts claimed with them count as the
            // day's income.
            var before = Coins.ToDictionary(coin => coin, Own);
            // Adding to known is what picks the new ones, so the list must be made at once: going
            // through the query a second time would find nothing.
            var news = (await Read()).Where(known.Add).ToList();
            await Errands(day);
            foreach (var stage in StagesOf(day))
            {
                if (stage == "good_night")
                    await _player.Ask("POST /game/buyItem", new { itemListID = "good-ho_stall-red_lantern-13", count = 1 });
                await Win(_player, stage);
            }
            await DailyThings();
            await LookIntoTheBag();
            // Income less what was spent on the way, such as on a capsule or a red lantern. Shop
            // comes later, so its purchases do not lower these numbers.
            var came = Coins.ToDictionary(coin => coin, coin => Own(coin) - before[coin]);
            // What Shop buys after this is counted among the new things of the next day.
            var found = _bag.Keys.Where(item => known.Add(item)).Count();
            var bought = await Shop();
            var dreams = Dreams().ToList();
            TestContext.Out.WriteLine($"Day {day}: came in {string.Join(", ", came.Select(coin => $"{coin.Value} {coin.Key}"))}; {found} new things, {news.Count} new to read");
            TestContext.Out.WriteLine($"    bought {string.Join(", ", bought)}");
            TestContext.Out.WriteLine($"    left {string.Join(", ", Coins.Select(coin => $"{Own(coin)} {coin}"))}");
            TestContext.Out.WriteLine($"    saves for {string.Join(", ", dreams.Select(dream => $"{dream.Item} ({dream.Price} {dream.Coin})"))}");
            Assert.That(news, Is.Not.Empty, $"day {day}: nothing new");
            // Whoever owns 40 and gained 10 today can reach a price of 40 + 7 * 10 = 110. The coin
            // must be one of Coins, as came has no entry for another.
            bool IsWithinAWeek(Dream dream) => Own(dream.Coin) + 7 * came[dream.Coin] >= dream.Price;
            Assert.That(dreams.Exists(IsWithinAWeek), $"day {day}: nothing in reach to save for");
            // Counted from the morning, so the minutes spent on errands and stages do not push the
            // following days later.
            now = morning.AddDays(1);
        }
    }

    /// <summary>Headlines, the stars' posts and letters.</summary>
    async Task<List<string>> Read()
    {
        var texts = new List<string>();
        texts.AddRange((await _player.Ask("GET /qimapi/latestNews"))!["latestNews"]!.AsArray()
            .Select(news => (string)news!["subject"]!["en"]!));
        foreach (var star in World.Stars)
        {
            var posts = (await _player.Ask($"GET /fans/playerContents?fanID=fan-{star.name}"))!["contents"]!.AsArray();
            texts.AddRange(posts.Select(post => (string)post!["title"]!));
        }
        var gifts = (await _player.Ask("GET /players/gifts"))!["gifts"]!.AsArray();
        texts.AddRange(gifts.Select(gift => (string)gift!["description"]!["en"]!));
        // Claimed only after the descriptions are noted, and all in one request.
        await _player.Ask("POST /players/claimGifts", new { playerGiftIDs = gifts.Select(gift => (string)gift!["_id"]!) });
        return texts;
    }

    /// <summary>Short ones while one plays, as often as somebody bothers to ask; the longest over night.</summary>
    async Task Errands(int day)
    {
        // Brings in the errand that was left running the evening before.
        await Collect();
        string[] plan = ["buy_soy_sauce", "walk_the_gull", "buy_soy_sauce", "walk_the_gull", "help_at_depot",
            day % 2 == 0 ? "count_the_stars" : "ferry_to_far_side"];
        foreach (var task in plan)
        {
            var team = Starters.Select(citizen => new { playerCitizenID = "own-" + citizen, items = Array.Empty<object>() });
            await _player.Ask("POST /citizens/assignTask", new { citizenTaskID = "task-" + task, team });
            // The last errand stays out over night. It is recognised by its name, so that name
            // must not stand earlier in the plan, or the rest would be skipped.
            if (task == plan[^1]) return;
            // Waits exactly as long as the errand takes, so that the same three are free for the
            // next one.
            now = now.AddMinutes(World.Tasks.tasks.Find(errand => errand.name == task)!.minutes);
            await Collect();
        }
    }

    async Task Collect()
    {
        // Tries whatever is running, finished or not, and lets a refusal pass.
        foreach (var task in (await _player.Ask("GET /citizens/tasks"))!["tasks"]!.AsArray())
            if (task!["playerTask"] is { } running)
                await _player.Ask("POST /citizens/completeTask", new { playerCitizenTaskID = (string)running["_id"]! });
    }

    /// <summary>Works on every day.</summary>
    async Task<JsonNode?> Do(string call, object? body = null)
    {
        // Unlike a plain Ask, this fails the test on a refusal and says which call it was and on
        // what day.
        var answer = await _player.Ask(call, body);
        Assert.That(_player.refusal, Is.Empty, $"{call} on {now:MMMM d}");
        return answer;
    }

    async Task DailyThings()
    {
        await Do("POST /game/buyItem", new { itemListID = "draw-street_capsules", count = 1 });
        await Do("POST /fans/addPoints", new { fanID = "fan-dodo", points = World.PerDay("dailyFansPoints") });
        foreach (var star in World.Stars) await Do("POST /fans/claimPointsRewards", new { fanID = "fan-" + star.name });
        // The nap stands here twice on purpose of the check: the server must accept it a second
        // time on the same day.
        foreach (var happening in (string[])["lost_sky_lantern", "gull_post", "nap_in_the_road", "pop_up_cinema", "nap_in_the_road"])
            await Do("POST /points/doEvent", new { eventID = "event-" + happening });
        // The number of the day in the city, eight hours ahead of the clock's UTC: 17:00 UTC on
        // March 2 already belongs to March 3.
        var today = (int)(now.AddHours(8).Date - DateTime.UnixEpoch).TotalDays;
        for (var quarter = 0; quarter < 2; quarter++)
            await Do("POST /map-treasures/claim-treasure", new { pointID = $"lok/{quarter}/0/{today}" });
        await Do("POST /merchants/savePlayerRecord",
            new { merchantID = "bell_hill_trams", recordName = "tram_mascot", recordVal = "vote_koala",
                recordData = new { timeStamp = $"{now:yyyy-MM-dd}" } });
        await Do("POST /qimapi/redeem", new { code = WorldData.VoteCode });
        await Do("POST /map-treasures/claim-owner-rewards", new { });
        // A plain Ask, so a day on which this is refused still passes.
        await _player.Ask("POST /map-treasures/add", new { itemID = "item-neighbour_chest", lat = 22.28, lng = 114.16 });
        foreach (var star in World.Stars)
        {
            var quiz = (await Do($"GET /fans/playerQuizzes?fanID=fan-{star.name}"))!;
            // Yesterday's answer is redeemed before today's is given. Where nothing waits to be
            // redeemed, this step is left out.
            if (quiz["unredeemedQuiz"] is { } old)
                await Do("POST /fans/redeemQuiz", new { fanID = "fan-" + star.name, quizID = (string)old["_id"]! });
            await Do("POST /fans/answerQuiz",
                new { fanID = "fan-" + star.name, quizID = (string)quiz["currentQuiz"]!["_id"]!, answerID = 1 });
        }
        // Asks for all missions without looking which are done; those that the server refuses are
        // passed over.
        foreach (var (_, mission) in World.Missions)
            await _player.Ask("POST /game/completeMission", new { missionID = "mission-" + mission.name });
    }

    // ---- shopping

    /// <summary>What one buys once and keeps, with the coin that it costs.</summary>
    record Dream(string Item, string Coin, int Price, string Shop);

    /// <summary>Cheapest first.</summary>
    IEnumerable<Dream> Dreams() =>
        from shop in World.Shops.shops
        from good in shop.goods ?? []
        let item = good.item
        where IsKept(item) && Own(item) == 0
        from price in good.price
        orderby price.Value
        select new Dream(item, price.Key, price.Value, shop.name);

    static bool IsKept(string item)
        => World.Item(item) is Streetlore.Server.Entries.Furniture or { endless: true } || World.Item(item).type is "rhqej4201" or "Avatar";

    /// <summary>Whatever is on the shelves today and can be paid, cheapest first; every ticket goes into a machine.</summary>
    async Task<List<string>> Shop()
    {
        var bought = new List<string>();
        foreach (var dream in Dreams().ToList())
        {
            // The list was made before shopping, but Own reads the renewed bag, so each purchase
            // leaves less for the dearer things after it.
            if (Own(dream.Coin) < dream.Price) continue;
            var shelf = (await _player.Ask($"GET /game/shopItems?shopID=shop-{dream.Shop}"))!["shopItems"]!.AsArray();
            // Dreams come from all goods in the world's files, while the shelf shows only today's,
            // so a dream may be missing here.
            if (shelf.FirstOrDefault(good => (string)good!["itemID"]! == "item-" + dream.Item) is not { } good) continue;
            if (await _player.Ask("POST /game/buyItem", new { itemListID = (string)good["_id"]!, count = 1 }) is null) continue;
            bought.Add(dream.Item);
            await LookIntoTheBag();
        }
        string[] machines = ["star_capsules", "wok_capsules", "slow_capsules", "cosy_capsules"];
        // The machines take turns, and turn 4 is back at star_capsules. The loop ends only when
        // the bag shows no ticket, so a draw has to cost one and the bag must be read again after
        // it.
        for (var turn = 0; Own("lucky_ticket") > 0; turn++)
        {
            await _player.Ask("POST /game/buyItem", new { itemListID = "draw-" + machines[turn % machines.Length], count = 1 });
            await LookIntoTheBag();
        }
        return bought;
    }
}
