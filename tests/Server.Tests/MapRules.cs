/*
 * Asks for the map at many places and checks what stands there: that each kind of place is near,
 * that signs, names and addresses do not clash, and that houses keep their look as a player walks.
 * Other tests cover the looks around for street games, with their free allowance and the order in
 * which games return. The map is read as raw JSON, one list for each kind of place, and its ids
 * are passed on to the calls that open a place, so outside and inside can be compared.
 */
using System.Text.Json.Nodes;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>There is something to do wherever somebody stands.</summary>
public class MapRules : ServerTest
{
    /// <summary>
    /// The four places cover both signs of latitude and of longitude.
    /// </summary>
    [TestCase(22.28795, 114.16285)]
    [TestCase(48.8566, 2.3522)]
    [TestCase(-33.9, 18.4)]
    [TestCase(64.1, -21.9)]
    public async Task EveryKindOfPlaceIsNear(double lat, double lng)
    {
        static string Name(JsonNode? house) => (string)house!["building"]!["ownerName"]!;
        var visitor = await Guest();
        var map = (await visitor.Ask("POST /points/map", new { lat, lng, buildings = (object?)null }))!.AsObject();
        // Every entry of the answer has to be a list, even an empty one; anything else would throw
        // here.
        var missing = map.Where(entry => entry.Value!.AsArray().Count == 0).Select(entry => entry.Key);
        Assert.That(missing, Is.EqualTo(new[] { "game" }), "a shop's adventure waits for the story");
        var houses = map.Where(entry => entry.Key is "stage" or "campaign" or "retail" or "game")
            .SelectMany(entry => entry.Value!.AsArray()).Select(change => (string)change!["vectorMapID"]!).ToList();
        // The ids of all four kinds are pooled, so a house cannot be both a shop and a stage
        // either.
        Assert.That(houses, Is.Unique, "one sign for each house");
        Assert.That(map["campaign"]!.AsArray().Concat(map["retail"]!.AsArray()).Select(Name), Is.Unique, "and a name of its own");
        var addresses = new List<string>();
        foreach (var shop in map["retail"]!.AsArray())
        {
            var inside = await visitor.Ask("POST /retail-point", new { retailPointName = (string)shop!["pointData"]!["retailPoint"]! });
            // The sign is compared with the Chinese name, as the guest has not chosen another
            // language.
            Assert.That((string)inside!["retailPoint"]!["displayName"]!["zh"]!, Is.EqualTo(Name(shop)), "which is also read inside");
            addresses.Add((string)inside["retailPoint"]!["address"]!["en"]!);
        }
        Assert.That(addresses, Is.Unique, "no house gives the address of another");
        foreach (var board in map["campaign"]!.AsArray())
        {
            var inside = await visitor.Ask("POST /points/doCampaignPoint", new { pointID = (string)board!["_id"]! });
            Assert.That((string)board["building"]!["images"]![0]!, Is.EqualTo((string)inside!["campaign"]!["icon"]!), "the door shows what is inside");
        }
        Assert.That((string)map["stage"]![0]!["building"]!["ownerDesc"]!, Does.Contain("四盞燈"), "a story's pin tells of the story, not of the house");

        var chest = map["mapTreasures"]![0]!;
        Assert.That(await visitor.Ask("POST /map-treasures/claim-treasure", new { pointID = (string)chest["_id"]! }), Is.Not.Null);
        await visitor.Ask("POST /map-treasures/claim-treasure", new { pointID = (string)chest["_id"]! });
        Assert.That(visitor.refusal, Is.EqualTo("treasure_gone"));
    }

    [Test]
    public async Task AHouseStaysWhatItIsWhileOneWalksPast()
    {
        // Used as a box around the new position, not as a circle.
        const double Near = 0.002;                          // degrees, some 220 m
        var visitor = await Guest();
        var last = new List<(double Lat, double Lng, string House, string Look)>();
        static (double Lat, double Lng, string House, string Look) Read(JsonNode? shop)
            => ((double)shop!["latitude"]!, (double)shop["longitude"]!, (string)shop["vectorMapID"]!,
                (string)shop["pointData"]!["changeName"]!);
        // Twenty-five looks, each some 55 m north and 30 m east of the one before, far less than
        // the distance within which houses must stay.
        for (var (lat, lng) = (22.28795, 114.16285); lat < 22.3; (lat, lng) = (lat + 0.0005, lng + 0.0003))
        {
            var map = (await visitor.Ask("POST /points/map", new { lat, lng, buildings = (object?)null }))!;
            var shops = new[] { "retail", "game", "campaign" }.SelectMany(kind => map[kind]!.AsArray()).Select(Read).ToList();
            // Takes the houses of the last look that are still near and removes those seen now.
            // The tuples compare position, id and look together, so a house that moved or changed
            // its look remains and fails the test. The first round has nothing to compare.
            Assert.That(last.Where(shop => Math.Abs(shop.Lat - lat) < Near && Math.Abs(shop.Lng - lng) < Near).Except(shops), Is.Empty);
            last = shops;
        }
    }

    /// <summary>However many stories wait, and wherever one goes: each has a pin that one can see.</summary>
    [Test]
    public async Task NoNewStoryWaitsNextDoorToAnother()
    {
        const double NextDoor = 40;                         // metres
        var visitor = await Guest();
        // Each win leaves more stories waiting, which makes crowding likelier.
        foreach (var stage in (string[])["first_lantern", "lantern_alley", "runaway_bun", "night_market", "gone_fishing"])
            await Win(visitor, stage);
        for (var (lat, lng) = (22.28795, 114.16285); lat < 22.296; (lat, lng) = (lat + 0.001, lng + 0.0006))
        {
            var map = (await visitor.Ask("POST /points/map", new { lat, lng, buildings = (object?)null }))!;
            var doors = map["stage"]!.AsArray()
                .Select(door => (Lat: (double)door!["latitude"]!, Lng: (double)door["longitude"]!, Story: (string)door["pointData"]!["codeSecond"]!)).ToList();
            // With too few doors the check below would pass without proving anything.
            Assert.That(doors, Has.Count.GreaterThan(5));
            // Ordering by story takes each pair once and keeps a door from being compared with
            // itself. Two doors of the same story are not compared.
            Assert.That(from one in doors from other in doors
                        where string.CompareOrdinal(one.Story, other.Story) < 0 && Metres.Between(one.Lat, one.Lng, other.Lat, other.Lng) < NextDoor
                        select (one.Story, other.Story), Is.Empty);
        }
    }

    [Test]
    public async Task LooksAroundAreFreeAndThenCostALantern()
    {
        var visitor = await Guest();
        var points = new[] { new { x = 10, y = 10, latitude = 22.3, longitude = 114.2 },
            new { x = 10, y = 10, latitude = 22.301, longitude = 114.2 } };
        // Five looks are free, with "remaining" at 2 each time; the sixth is refused, as this
        // guest has nothing to pay with.
        for (var i = 0; i < 5; i++)
            Assert.That((int)(await visitor.Ask("POST /points/adventures",
                new { latitude = 22.3, longitude = 114.2, points }))!["remaining"]!, Is.EqualTo(2));
        await visitor.Ask("POST /points/adventures", new { latitude = 22.3, longitude = 114.2, points });
        Assert.That(visitor.refusal, Is.EqualTo("not_enough"));
        // Looks that come unasked have five of their own, though the asked ones are used up. The
        // sixth is still answered, with 0 remaining, and not refused.
        for (var i = 0; i < 6; i++)
            Assert.That((int)(await visitor.Ask("POST /points/adventures", new { latitude = 22.3, longitude = 114.2, points, unasked = true }))!["remaining"]!,
                Is.EqualTo(i < 5 ? 2 : 0), "what comes unasked is never paid for");
        // Both allowances are spent by now, so an answer here shows that a look without points is
        // not charged.
        Assert.That((await visitor.Ask("POST /points/adventures",
            new { latitude = 22.3, longitude = 114.2, points = Array.Empty<object>() }))!["zones"]!.AsArray(), Is.Empty,
            "no room in the street costs nothing");
        await visitor.Ask("POST /points/startZone", new { cellID = "", key = "made-up" });
        Assert.That(visitor.refusal, Is.EqualTo("zone_gone"));
    }

    [Test]
    public async Task AStreetGameThatWasPlayedComesBackAfterAllOthers()
    {
        var visitor = await Guest();
        // Four points, some 110 m apart, for four games in each look.
        var points = Enumerable.Range(0, 4).Select(i => new { x = 10, y = 10, latitude = 22.3 + i / 1000.0, longitude = 114.2 });
        var met = new List<string>();
        // Five looks are just what is free, so no lantern is needed.
        for (var look = 0; look < 5; look++)
            foreach (var zone in (await visitor.Ask("POST /points/adventures", new { latitude = 22.3, longitude = 114.2, points }))!["zones"]!.AsArray())
            {
                // A zone arrives as JSON written out as a text. It is parsed for its name and key,
                // but sent back unchanged as the scene.
                var game = JsonNode.Parse((string)zone!)!;
                met.Add((string)game["playgroundName"]!);
                Assert.That(await visitor.Ask("POST /qimapi/endGame", new
                {
                    actions = Array.Empty<object>(), sCk = new { t = false }, key = (string)game["key"]!, sceneData = (string)zone!, adventureTypeID = 9, score = 0,
                }), Is.Not.Null);
            }
        // Five looks with four games each make 20, and no name may come twice, although each game
        // was finished before the next look.
        Assert.That(met, Has.Count.EqualTo(20).And.Unique);
    }

    /// <summary>
    /// The visitor never arrives as a player, so this call has to work without one. The cell is
    /// compared as text with the one that the engine computes for the same place and level.
    /// </summary>
    [Test]
    public async Task ToolsLearnTheCellOfAPlace()
        => Assert.That((string?)(await new Visitor(server.address)
            .Ask("GET /points/s2?latitude=22.28795&longitude=114.16285&level=20"))!["s2_id"],
            Is.EqualTo($"{Engine.S2Cell.At(22.28795, 114.16285, 20)}"));
}
