/*
 * Checks that a saved player who still holds things unknown to the server can go on playing. A
 * first server creates the player and stops, the test writes Gone into the stored document, and a
 * second server starts on the same folder. The player and a newcomer then make their calls. Both
 * servers log into said, which must stay empty to the end, so even calls whose answers go unread
 * are checked.
 */
using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>Writers take things out of the world again. Whoever has them comes in all the same, and so do their neighbours.</summary>
public class GoneRules
{
    /// <summary>
    /// Almost everything here is named gone, beside a few known things such as citizen_lok and
    /// apple, which must survive. The citizen is on a journey whose end has passed but whose task
    /// is unknown, so he has to come home without it.
    /// </summary>
    const string Gone = """
        {
            "items": {"gone": {"entry": "e", "count": 3}, "citizen_lok": {"entry": "f", "count": 1}}, "everHeld": {"gone": 3},
            "hotbar": {"1,1": "gone"}, "stats": {"hp": {"value": 50}, "gone": {"points": 2}},
            "coupons": [{"id": "c", "name": "gone", "until": "2099-01-01T00:00:00Z"}],
            "gifts": [{"id": "g", "rewards": {"gone": 1, "fans:gone": 1, "setting:gone": 1, "coupon:gone": 1, "apple": 1}, "until": "2099-01-01T00:00:00Z"}],
            "partners": ["gone"], "stages": {"gone": {"wins": 1, "best": 9}}, "doors": {"gone": ["bldg-1"]}, "paid": ["gone"],
            "fans": {"gone": {"points": 9, "week": 9, "weekOf": "2026-02-02T00:00:00Z"}}, "fanOrder": ["gone"], "snaps": {"gone": {}},
            "journeys": [{"id": "j", "task": "gone", "end": "2020-01-01T00:00:00Z", "team": [{"citizen": "citizen_lok"}]}],
            "treasures": [{"id": "t", "item": "gone", "lat": 22.28795, "lng": 114.16285, "until": "2099-01-01T00:00:00Z"}],
            "rooms": [{"id": "r", "roomID": "gone", "code": "GONE0001", "furniture": "[{\"itemID\":\"item-gone\",\"data\":{}}]"}]
        }
        """;

    [Test]
    public async Task NobodyStumblesOverWhatHasLeftTheWorld()
    {
        var folder = Directory.CreateTempSubdirectory("streetlore-gone-").FullName;
        var said = new List<string>();
        Task<GameServer> Start() => GameServer.Start(new() { data = folder, log = said.Add });
        Visitor sunny;
        // The first server must be disposed before the database is opened, or it might still hold
        // or write the document.
        await using (var server = await Start()) sunny = await new Visitor(server.address).Arrive();
        // Without pooling the connection really closes at the end of the block, so it does not
        // keep the file in use.
        using (var db = new SqliteConnection($"Data Source={Path.Combine(folder, "players.db")};Pooling=False"))
        {
            db.Open();
            using var command = db.CreateCommand();
            // json_patch merges objects key by key but replaces arrays whole: items gains entries,
            // while gifts and rooms become just those in Gone.
            command.CommandText = "UPDATE documents SET json = json_patch(json, $gone) WHERE kind = 'Player'";
            command.Parameters.AddWithValue("$gone", Gone);
            command.ExecuteNonQuery();
        }

        await using (var server = await Start())
        {
            var own = new Visitor(server.address) { token = sunny.token };
            // The very spot of the treasure in Gone, so that the map has to deal with it.
            var here = new { lat = 22.28795, lng = 114.16285 };
            foreach (var visitor in new[] { own, await new Visitor(server.address).Arrive() })
            {
                foreach (var call in server.calls.Where(call => call.StartsWith("GET"))) await visitor.Ask(call);
                await visitor.Ask("GET /game/room?roomCode=GONE0001");
                await visitor.Ask("POST /game/enterStage", new { stageID = "stage-first_lantern" });
                Assert.That((await visitor.Ask("POST /points/map", here))!["mapTreasures"]!.AsArray(), Is.Not.Empty);
            }
            var player = (await own.Ask("GET /players/profile"))!;
            Assert.That(player.ToJsonString(), Does.Not.Contain("item-gone").And.Not.Contain("coupon-gone"));
            Assert.That(player["citizens"]!.AsArray().Select(citizen => (string?)citizen!["status"]), Is.All.Empty, "and nobody is away for ever");
            var gifts = (await own.Ask("GET /players/gifts"))!["gifts"]!.AsArray().Select(gift => (string)gift!["_id"]!).ToList();
            // Besides the listed gifts it claims one by a handmade id, for a reward that is gone.
            // Of the five rewards in Gone, apple alone may come out.
            var given = (await own.Ask("POST /players/claimGifts", new { playerGiftIDs = gifts.Append("g/fans:gone") }))!["gifts"]!;
            Assert.That(given.AsArray().Select(gift => (string?)gift!["rewardName"]), Is.EqualTo(new[] { "apple" }));
            foreach (var call in new[] { "claim-owner-rewards", "claim-treasure" }) await own.Ask("POST /map-treasures/" + call, new { pointID = "t" });
        }
        Assert.That(said, Is.Empty);
        Directory.Delete(folder, recursive: true);
    }
}
