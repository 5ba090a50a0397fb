/*
 * Plays adventures through requests and checks what the closing report earns, teaches, uses up or
 * is refused for. Begin fetches a stage with its key and scene, and End turns the clock on and
 * sends both back with a log of actions and a score. The tests share the visitor, who arrives anew
 * before each test, and the inherited clock. A refusal is read from visitor.refusal after the
 * request.
 */
using System.Text.Json.Nodes;

namespace Streetlore.Tests;

/// <summary>What a report of an adventure can bring, and what it cannot.</summary>
public class ReportRules : ServerTest
{
    Visitor visitor = null!;

    /// <summary>
    /// NUnit runs the SetUp of the base class first, so the server is already open when the guest
    /// arrives.
    /// </summary>
    [SetUp] public async Task Arrive() => visitor = await Guest();

    /// <summary>
    /// For stages that must open: the answer is taken as present. A test that expects a closed
    /// stage asks the visitor directly and reads the refusal.
    /// </summary>
    async Task<JsonNode> Begin(string stage)
        => (await visitor.Ask("POST /points/codeStage", new { stageID = "stage-" + stage, sceneID = "scene-" + stage }))!;
    /// <summary>
    /// Without a scene of its own, a call sends back the one that Begin received, unchanged.
    /// Passing another is how a test forges one.
    /// </summary>
    Task<JsonNode?> End(JsonNode stage, string? scene = null, int score = 0, params object[] actions)
    {
        // The server weighs how long an adventure took, so a minute passes before the report. A
        // test that wants a hasty report has to take this minute back beforehand.
        now = now.AddMinutes(1);
        return visitor.Ask("POST /qimapi/endGame", new
        {
            actions, sCk = new { t = false }, key = (string)stage["key"]!, sceneData = scene
                ?? (string)stage["scene"]!, adventureTypeID = 1, score,
        });
    }

    static string[] Names(JsonNode? rewards) => [.. rewards!.AsArray().Select(reward => $"{reward!["rewardName"]} {reward["count"]}")];

    [Test]
    public async Task TheFirstTimePaysMoreAndOnlyOnce()
    {
        var won = new { type = "CompleteSceneEvent" };
        var stage = await Begin("first_lantern");
        // A score of 300 is just enough for the bonus: the cap of 1500 checked further down is
        // five times that score.
        var first = (await End(stage, null, 300, won))!["rewards"]!;
        Assert.That(Names(first["firstClearRewards"]), Is.EqualTo(new[] { "glimmer 30", "lucky_ticket 1", "neighbour_chest 1", "memory_first_lantern 1" }));
        Assert.That(Names(first["stageRewards"]), Is.EqualTo(new[] { "glimmer 4", "apple 2" }), "with the bonus for the score");
        // The same key a second time: the adventure has been closed by the first report, so
        // nothing may be paid again.
        await End(stage, null, 300, won);
        Assert.That(visitor.refusal, Is.EqualTo("adventure_over"));
        // A fresh Begin gives a new adventure, which may be won again. Even with 900 points it
        // pays only the 4 glimmer, without the first rewards or the two apples.
        var again = (await End(await Begin("first_lantern"), null, 900, won))!["rewards"]!;
        Assert.That((Names(again["firstClearRewards"]), Names(again["stageRewards"])),
            Is.EqualTo((Array.Empty<string>(), new[] { "glimmer 4" })));
    }

    [Test]
    public async Task WhatIsFoundAndPaidTheFirstTimeIsNewInBothPlaces()
    {
        var result = (await End(await Begin("first_lantern"), null, 300, new { type = "CompleteSceneEvent" },
            new { type = "PropEndDrop", pickUpItemName = "apple", pickUpItemAmount = 1 }))!;
        // One apple comes from the log and the others from the stage's rewards. Both entries must
        // be marked new, as the player had none before this report; the first must not make the
        // second look old.
        var apples = result["inGameItems"]!.AsArray().Concat(result["rewards"]!["stageRewards"]!.AsArray()).Where(reward => (string)reward!["rewardName"]! == "apple");
        Assert.That(apples.Select(apple => (bool)apple!["isNew"]!), Is.EqualTo(new[] { true, true }));
    }

    [Test]
    public async Task NobodyStandsFirstByAMadeUpScore()
    {
        await End(await Begin("first_lantern"), null, 999_999_999, new { type = "CompleteSceneEvent" });
        var best = (await visitor.Ask("GET /points/info?pointID=point-first_lantern"))!["scores"]![0]!;
        // The score is cut down, not refused: 999,999,999 is kept as 5 * 300 = 1500.
        Assert.That((int)best["score"]!, Is.EqualTo(1500), "five times the score that pays a bonus");
    }

    [Test]
    public async Task AStageOpensAfterTheOneThatItNamesAndNobodyMovesHouseForIt()
    {
        async Task<Dictionary<string, string>> Doors()
        {
            var map = (await visitor.Ask("POST /points/map", new { lat = 22.28795, lng = 114.16285 }))!;
            // Maps a stage's name to the house it stands in. ToDictionary throws on a repeated
            // key, so a stage that the map showed twice would fail here.
            return map["stage"]!.AsArray()
                .ToDictionary(one => (string)one!["pointData"]!["codeSecond"]!, one => (string)one!["vectorMapID"]!);
        }
        var stages = server.world.Stages.stages;
        var aside = stages.Find(stage => stage.name == "tidy_up")!;
        // Now tidy_up ties with night_market in order and, moved to the front of the list, comes
        // before it. The main story must still reach night_market and what lies behind it.
        aside.order = stages.Find(stage => stage.name == "night_market")!.order;        // as a writer may do: the main story goes on all the same
        stages.Remove(aside);
        stages.Insert(0, aside);
        var first = await Doors();
        Assert.That(first.Keys, Is.EqualTo(new[] { "first_lantern" }));
        foreach (var stage in new[] { "first_lantern", "lantern_alley", "runaway_bun", "night_market" }) await Win(visitor, stage);
        var later = await Doors();
        Assert.That(later.Keys, Is.SupersetOf(new[] { "night_market", "gone_fishing", "tidy_up" }).And.Not.Contains("good_night"));
        foreach (var stage in new[] { "gone_fishing", "kettle_temper" }) await Win(visitor, stage);
        // The pairs hold both stage and house, so a stage that is still shown but has moved to
        // another house fails as well.
        Assert.That(await Doors(), Is.SupersetOf(first.Union(later)), "what one has found is still there");
    }

    [Test]
    public async Task WhoCannotYetPlayWhatAStarLovesIsShownTheWayThere()
    {
        // Asks for lantern_alley both times and returns the name of the stage that the server
        // really hands out.
        async Task<string> Offer()
            => (string)(await visitor.Ask("POST /game/enterStage", new { stageID = "stage-lantern_alley" }))!["stage"]!["name"]!;
        Assert.That(await Offer(), Is.EqualTo("first_lantern"), "the lesson comes before the first fight");
        await End(await Begin("first_lantern"), null, 0, new { type = "CompleteSceneEvent" });
        Assert.That(await Offer(), Is.EqualTo("lantern_alley"));
    }

    [Test]
    public async Task NobodyWinsAheadOfTheStoryOrOfTime()
    {
        await visitor.Ask("POST /points/codeStage", new { stageID = "stage-good_night" });
        Assert.That(visitor.refusal, Is.EqualTo("stage_closed"));
        var stage = await Begin("first_lantern");
        // End will add a minute, so one is taken away here. The report then arrives 0.3 seconds
        // after the beginning, too soon for a win or for practice to count.
        now = now.AddMinutes(-1).AddSeconds(0.3);
        var thrown = Enumerable.Repeat(new { type = "ItemLost", itemName = "bean_bag", itemLost = true }, 10);
        var result = (await End(stage, null, 999_999, [new { type = "CompleteSceneEvent" }, .. thrown]))!;
        Assert.That((Names(result["rewards"]!["firstClearRewards"]), result["skills"]!.AsArray().Count), Is.EqualTo((Array.Empty<string>(), 0)));
    }

    [TestCase("""[{"type":"CompleteKillAllMonster"}]""", "")]                                                                       // not what had to be done
    [TestCase("""[{"type":"MonsterDieDrop","pickUpItemName":"wishing_star","pickUpItemAmount":99}]""", "")]                         // was not there
    [TestCase("""[{"type":"PropEndDrop","pickUpItemName":"apple","pickUpItemAmount":50}]""", "apple 1")]                            // there was one
    [TestCase("""[{"type":"PropEndDrop","pickUpItemName":"apple","pickUpItemAmount":-5}]""", "")]
    public async Task NobodyCarriesHomeMoreThanThereWas(string log, string found)
    {
        // None of these logs reaches the goal of first_lantern, so the stage's rewards must stay
        // empty in spite of a score of 999.
        var stage = await Begin("first_lantern");
        now = now.AddMinutes(1);
        // Sent as ready-made text so that the log goes out exactly as the case spells it. The
        // scene is itself a string, and ToJsonString gives it the quotes and escapes that it needs
        // inside the body.
        var result = (await visitor.Ask("POST /qimapi/endGame", $$"""{"actions":{{log}},"sCk":{"t":false},"key":"{{stage["key"]}}","sceneData":{{stage["scene"]!.ToJsonString()}},"score":999}"""))!;
        Assert.That((string.Join(',', Names(result["inGameItems"])), Names(result["rewards"]!["stageRewards"]).Length),
            Is.EqualTo((found, 0)));
    }

    /// <summary>
    /// Finds a street game by name and returns it in the shape that Begin gives, so that End can
    /// take either. The scene is handed on as the string that came, because a changed one is
    /// refused.
    /// </summary>
    async Task<JsonNode> InTheStreet(string game)
    {
        var points = Enumerable.Range(0, 4).Select(i => new { x = 10, y = 10, latitude = 22.3 + i / 1000.0, longitude = 114.2 });
        // Up to ten looks, a second apart: looks 0 to 4 send unasked as false, 5 to 9 as true.
        for (var look = 0; look < 10; look++, now = now.AddSeconds(1))
            foreach (var scene in (await visitor.Ask("POST /points/adventures", new { latitude = 22.3, longitude = 114.2, points, unasked = look > 4 }))!["zones"]!.AsArray())
                if (JsonNode.Parse((string)scene!)! is var zone && (string)zone["playgroundName"]! == game)
                    return new JsonObject { ["key"] = (string)zone["key"]!, ["scene"] = (string)scene! };
        // Ten looks without the game fail the test with the game's name.
        throw new KeyNotFoundException(game);
    }

    /// <summary>A crate gives an apple, and the box of a street game two: they are in the bag at once, while the player is still there.</summary>
    [Test]
    public async Task WhatIsFoundAndEatenOnTheSpotDoesNotComeHome()
    {
        async Task<int> Apples() => Visitor.Inventory((await visitor.Ask("GET /players/profile"))!).GetValueOrDefault("item-apple");
        object eaten = new { type = "EatItem", itemName = "apple", itemLost = true };
        // One apple found and one eaten leaves none.
        await End(await Begin("first_lantern"), null, 0, new { type = "PropEndDrop", pickUpItemName = "apple", pickUpItemAmount = 1 }, eaten);
        Assert.That(await Apples(), Is.Zero);
        // The street game pays two apples for a win, and one of them is eaten: one comes home.
        await End(await InTheStreet("hungry_below"), null, 0, new { type = "CompletePlayground" }, eaten);
        Assert.That(await Apples(), Is.EqualTo(1));
    }

    [TestCase("bean_bag", 7, "", 0)]
    [TestCase("bean_bag", 80, "throwing 1", 10)]                // one step an adventure, however long it was
    [TestCase("cedar_slingshot", 8, "aiming 1", 13)]
    [TestCase("apple", 2, "savouring 1", 10)]
    [TestCase("glimmer", 80, "", 0)]                           // nobody can do anything with it
    public async Task PracticeTeaches(string item, int uses, string learned, int afterAll)
    {
        // The log holds no Complete action, so these adventures are all lost. Practice must count
        // even so.
        var log = Enumerable.Repeat((object)new { type = "MonsterGetDamage", itemName = item }, uses).ToArray();
        var result = await End(await Begin("lantern_alley"), null, 0, log);
        Assert.That(string.Join(',', result!["skills"]!.AsArray().Select(skill => $"{skill!["skillName"]} {skill["skillUp"]}")),
            Is.EqualTo(learned));
        // Twelve more make thirteen adventures. The slingshot gains a point in each and ends at
        // 13, while bean bag and apple stop at 10.
        for (var i = 0; i < 12; i++) await End(await Begin("lantern_alley"), null, 0, log);
        var stats = (await visitor.Ask("GET /players/profile"))!["stats"]!.AsArray();
        Assert.That(stats.Max(stat => (int)stat!["points"]!), Is.EqualTo(afterAll), "a simple thing teaches only the first steps");
    }

    [Test]
    public async Task WhatWasUsedUpIsGoneAndAForgedSceneIsRefused()
    {
        var lost = new { type = "ItemLost", itemName = "paper_plane", itemLost = true };
        await End(await Begin("lantern_alley"), null, 0, lost, lost, new { type = "ItemLost", itemName = "bean_bag", itemLost = true },
            new { type = "EndGamePlayerStatus", playerRemainHp = 60 });
        var all = (await visitor.Ask("GET /players/profile"))!;
        var bag = Visitor.Inventory(all);
        // The 60 that the report gives as remaining strength must not be kept: the log has no win
        // in it, so currentVal is back at 100.
        Assert.That((bag["item-paper_plane"], bag["item-bean_bag"], (int)all["stats"]![0]!["currentVal"]!), Is.EqualTo((1, 1, 100)),
            "a bean bag always comes back, and whoever has lost begins again as strong as before");
        var stage = await Begin("lantern_alley");
        // Key and clock are right, so only the altered scene can be the reason for the refusal.
        // The scene must contain "count":1, or the replacement would change nothing.
        await End(stage, ((string)stage["scene"]!).Replace("\"count\":1", "\"count\":90"));
        Assert.That(visitor.refusal, Is.EqualTo("wrong_scene"));
    }
}
