/*
 * Plays a guest through days and weeks by calls to the server, and checks what has changed in
 * news, posts, letters and the weekly ranking. The tests let time pass by moving the inherited
 * now, so the order of reading, acting and moving it decides what each assertion sees. Room, Week
 * and Letters ask the server anew at each call; Texts and Names turn answers into plain strings
 * that can be compared.
 */
using System.Text.Json.Nodes;

namespace Streetlore.Tests;

/// <summary>Why one comes back: the town has gone on in the meantime.</summary>
public class TomorrowRules : ServerTest
{
    /// <summary>
    /// Offered in a single call a day, so a week of it comes to 7 × 30 = 210 points.
    /// </summary>
    const int AllCheersOfADay = 30;

    /// <summary>An hour on the first day, then a little every evening.</summary>
    static readonly string[][] Evenings =
    [
        ["first_lantern", "lantern_alley", "runaway_bun"], ["night_market"], ["dim_sum_watch", "gone_fishing"], ["kettle_temper"],
        ["tram_symphony"],
        [], ["missing_keys"], ["koala_builders"], [], ["borrowed_umbrella"],
    ];

    static string[] Texts(JsonNode? list, Func<JsonNode, JsonNode?> text) => [.. list!.AsArray().Select(entry => (string)text(entry!)!)];

    /// <summary>Nobody opens the game on a second day and finds the first one again, and no paper runs ahead of the player.</summary>
    [Test]
    public async Task EveryMorningBringsSomethingNew()
    {
        var visitor = await Guest();
        await visitor.Ask("POST /fans/startFans", new { fanIDs = new[] { "fan-wokky" } });
        var (paper, post, known) = ("", "", new HashSet<string>());
        foreach (var (day, wins) in Evenings.Index())
        {
            var news = Texts((await visitor.Ask("GET /qimapi/latestNews"))!["latestNews"], article => article["subject"]!["en"]);
            var posts = Texts((await visitor.Ask("GET /fans/playerContents?fanID=fan-wokky"))!["contents"], entry => entry["title"]);
            var letters = Texts((await visitor.Ask("GET /players/gifts"))!["gifts"], gift => gift["description"]!["en"]);
            var place = (int)(await Week(visitor, "wokky"))["playerRank"]!;
            // Add returns true only for a text not seen before, so the filter also does the
            // remembering. ToList runs it just once; a second pass would find nothing new.
            var isNew = news.Concat(posts).Concat(letters).Where(known.Add).ToList();
            TestContext.Out.WriteLine($"Day {day + 1}, place {place}: {string.Join(" | ", isNew)}");
            Assert.That(isNew, Is.Not.Empty);
            Assert.That(news[0], Is.Not.EqualTo(paper), "today's paper");
            Assert.That(posts[0], Is.Not.EqualTo(post), "today's post");
            var tellsOfTheKing = news.Any(headline => headline.Contains("Forty-Two Plates"));
            // Days count from 0, and a day's news is read before its stages are won. What happens
            // on the second evening, day 1, can so be told from day 2 on, and must be missing
            // before.
            Assert.That(tellsOfTheKing, Is.EqualTo(day >= 2), "he was comforted on the second evening");
            (paper, post) = (news[0], posts[0]);

            // Some evenings have no stage to win; the morning after must bring something new all
            // the same.
            foreach (var stage in wins) await Win(visitor, stage);
            await visitor.Ask("POST /fans/addPoints", new { fanID = "fan-wokky", points = AllCheersOfADay });
            now = now.AddDays(1);
        }
    }

    static async Task<List<JsonNode>> Room(Visitor visitor)
        => [.. (await visitor.Ask("GET /fans/playerContents?fanID=fan-dodo"))!["contents"]!.AsArray().Select(entry => entry!)];

    [Test]
    public async Task AStarAnswersWhoeverWrites()
    {
        var visitor = await Guest();
        await visitor.Ask("POST /qimapi/createPlayer", new { name = "Nori" });
        foreach (var words in (string[])["Hello!", "Are you there?"])
            await visitor.Ask("POST /fans/sendContent", new { fanID = "fan-dodo", content = words });
        // Neither message sent contains Nori, so the player's name in a text post is what marks an
        // answer.
        async Task<int> Answers()
            => (await Room(visitor)).Count(entry => (string)entry["type"]! == "text" && ((string)entry["title"]!).Contains("Nori"));
        Assert.That(await Answers(), Is.Zero, "she has to write it first");
        now = now.AddMinutes(2);
        Assert.That(await Answers(), Is.EqualTo(1), "one a day");
    }

    /// <summary>What one has paid for does not rest with the other posts.</summary>
    [Test]
    public async Task ABoughtPostStays()
    {
        var visitor = await Guest();
        JsonNode? wrapped = null;
        // The step runs once more after the find, so the clock already stands a day past it. With
        // the eight days below, the post is looked for again nine days later.
        for (; wrapped is null; now = now.AddDays(1)) wrapped = (await Room(visitor)).Find(entry => (bool)entry["locked"]!);
        await visitor.Ask("POST /fans/unlockContent", new { fansContentID = (string)wrapped["_id"]! });
        now = now.AddDays(8);
        var kept = (await Room(visitor)).Find(entry => (string)entry["_id"]! == (string)wrapped["_id"]!);
        // A post that has gone gives null, which is not False, so this fails for a vanished post
        // as well as for one still locked.
        Assert.That((bool?)kept?["locked"], Is.False);
    }

    static async Task<JsonNode> Week(Visitor visitor, string star)
        => (await visitor.Ask($"GET /fans/playerRanking?fanID=fan-{star}&type=week"))!;
    static string[] Names(JsonNode ranking) => [.. ranking["ranking"]!.AsArray().Select(row => (string)row!["name"]!)];
    static async Task<List<JsonNode>> Letters(Visitor visitor)
    {
        var gifts = (await visitor.Ask("GET /players/gifts"))!["gifts"]!.AsArray().OfType<JsonNode>();
        return [.. gifts.Where(gift => ((string)gift["giftID"]!).StartsWith("week_"))];
    }

    /// <summary>Whoever misses no day finds some before them and some behind, others each week, and a letter on Monday when it was enough.</summary>
    [Test]
    public async Task RivalsKeepAPlayerBusy()
    {
        var visitor = await Guest();
        var places = new List<int>();
        for (var week = 0; week < 12; week++)
        {
            var first = await Week(visitor, "dodo");
            for (var day = 0; day < 7; day++, now = now.AddDays(1))
                await visitor.Ask("POST /fans/addPoints", new { fanID = "fan-dodo", points = AllCheersOfADay });
            // Seven steps of a day have led to Monday noon; 13 hours back, the seven cheers are in
            // and the week is still open. Adding the 13 hours again below lets the next round
            // start at noon too.
            now = now.AddHours(-13);                        // Sunday, eleven in the evening
            var last = await Week(visitor, "dodo");
            var place = (int)last["playerRank"]!;
            places.Add(place);
            // Order counts here: the same names in other places pass as a change.
            Assert.That(Names(last), Is.Not.EqualTo(Names(first)).And.Not.EqualTo(Names(await Week(visitor, "wokky"))));
            Assert.That(place, Is.LessThan(last["ranking"]!.AsArray().Count), "somebody is behind");
            Assert.That(await Letters(visitor), Is.Empty, "not before Monday");

            now = now.AddHours(13);
            var letters = await Letters(visitor);
            Assert.That(letters, Has.Count.EqualTo(place <= 3 ? 1 : 0), $"place {place}");
            // The blank after the number keeps "No. 1 " from matching "No. 12 ".
            if (place <= 3) Assert.That((string)letters[0]["description"]!["en"]!, Does.Contain($"No. {place} "));
            // Without claiming, an old letter would still lie there at the next round's Sunday
            // check, which expects none.
            await visitor.Ask("POST /players/claimGifts", new { playerGiftIDs = letters.Select(letter => (string)letter["_id"]!) });
            Assert.That(await Letters(visitor), Is.Empty, "one a week");
        }
        Assert.That(places, Has.Some.LessThanOrEqualTo(3).And.Some.GreaterThan(3), "won now and then, never for sure");
    }
}
