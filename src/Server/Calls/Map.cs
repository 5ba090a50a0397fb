using System.Text.Json.Nodes;

namespace Streetlore.Server;

// The city around the player: what lies in it, and what happens there.
partial class Calls
{
    const double Reach = 700, Stroll = 150, MetresPerDegree = 111_300;

    CityTiles? _city;
    internal CityTiles City => _city ??= new(world["buildings"].ToJsonString());

    void Map()
    {
        On("POST /points/map", ask => MapData(ask, ask.body.Number("lat"), ask.body.Number("lng")));
        On("POST /points/adventures", Zones);
        On("POST /points/startZone", ask =>
        {
            ask.player.done.Add("zone:" + ask.Text("key"));
            return null;
        });
        On("GET /points/info", ask => new JsonObject
        {
            ["scores"] = _store.All<Player>().Where(player => player.stages.GetValueOrDefault(Named(ask.Query("pointID"), "point-"))?.best > 0).OrderByDescending(player => player.stages[Named(ask.Query("pointID"), "point-")].best).Take(20)
                .Select(player => (JsonNode)new JsonObject { ["score"] = player.stages[Named(ask.Query("pointID"), "point-")].best, ["playerID"] = player.playerID, ["name"] = player.name, ["gender"] = player.gender, ["profileImage"] = player.picture, ["level"] = 1 }).ToArray(),
            ["records"] = new JsonArray(),
        });
        On("GET /points/events", ask => Events(ask.player, double.Parse(ask.Query("latitude"), System.Globalization.CultureInfo.InvariantCulture), double.Parse(ask.Query("longitude"), System.Globalization.CultureInfo.InvariantCulture)));
        On("POST /points/doEvent", ask =>
        {
            var uses = Daily(ask.player, "mapEvent");
            if (uses.total >= DailyLimits["mapEvent"]) throw new Refused("limit_reached", "今天的驚喜用完了，明天再來。", "That's all the surprises for today. Come back tomorrow.");
            var happening = world.Find("campaigns", "mapEvents", Named(ask.Text("eventID"), "event-")) ?? throw new Refused("no_such_event", "它已經飄走了。", "It has drifted away.");
            uses.total++;
            return new JsonObject { ["rewards"] = Give(ask.player, WorldData.Amounts(happening["rewards"])) };
        });
        On("POST /map-treasures/add", AddTreasure);
        On("POST /map-treasures/claim-owner-rewards", ask =>
        {
            var rewards = new Dictionary<string, int>();
            foreach (var treasure in ask.player.treasures.Where(treasure => !treasure.settled && (ask.Text("pointID") == "" || treasure.id == ask.Text("pointID")) && IsOver(treasure)))
            {
                treasure.settled = true;
                foreach (var (name, count) in WorldData.Amounts(world.Item(treasure.item)["treasure"]!["owner"])) rewards[name] = rewards.GetValueOrDefault(name) + count;
            }
            return new JsonObject { ["rewards"] = Give(ask.player, rewards) };
        });
        On("POST /map-treasures/claim-treasure", ask =>
        {
            var found = _store.All<Player>().SelectMany(player => player.treasures.Select(treasure => (player, treasure))).FirstOrDefault(entry => entry.treasure.id == ask.Text("pointID"));
            if (found.treasure is null || found.player.id == ask.player.id || IsOver(found.treasure) || found.treasure.claimedBy.Contains(ask.player.id)) throw new Refused("treasure_gone", "寶箱已經空了。", "The chest is empty.");
            found.treasure.claimedBy.Add(ask.player.id);
            var finds = WorldData.Amounts(world.Item(found.treasure.item)["treasure"]!["finds"]).ToList();
            var (name, count) = finds[_chance.Next(finds.Count)];
            return new JsonObject { ["treasure"] = Give(ask.player, new() { [name] = count })[0]!.DeepClone() };
        });
    }

    bool IsOver(Player.Treasure treasure) => treasure.until < Now || treasure.claimedBy.Count >= world.Item(treasure.item)["treasure"].Int("finders");

    // ---- places

    JsonObject MapData(Ask ask, double lat, double lng)
    {
        var player = ask.player;
        var all = new JsonObject
        {
            ["change"] = new JsonArray(), ["stage"] = new JsonArray(), ["campaign"] = new JsonArray(), ["retail"] = new JsonArray(), ["game"] = new JsonArray(), ["mapTreasures"] = new JsonArray(),
            ["actionLimits"] = new JsonArray(new JsonObject { ["name"] = "explore", ["limitCount"] = DailyLimits["explore"], ["total"] = Daily(player, "explore").total, ["limitType"] = "daily", ["limitTime"] = 1440, ["nextDayChange"] = Now.AddHours(8).Date.AddDays(1).Mark() }),
        };
        if (Math.Abs(lat) > 85 || Math.Abs(lng) > 180) return all;
        var near = Named(lat, lng).ToList();
        var stages = StagesAt(player, near);
        foreach (var (place, known) in near)
        {
            var stage = stages.GetValueOrDefault(place.Building);
            var shop = world["shops"].List("shops").FirstOrDefault(shop => shop.Text("building") == known.Text("name"));
            var point = Directory.List("points").FirstOrDefault(point => point.Text("partner") == known.Text("name"));
            if (stage is null && point is null && shop is null) continue;
            var change = Change("point-" + place.Building, stage is not null ? "stage" : point is not null ? "retail" : "campaign", place.Latitude, place.Longitude);
            change["vectorMapID"] = place.Building;
            change["tags"] = known.Text("kind");
            change["building"] = new JsonObject
            {
                ["_id"] = place.Building, ["owned"] = false, ["sequence"] = 0, ["images"] = new JsonArray(WorldData.Picture(known)), ["ownerImages"] = new JsonArray(), ["name"] = known.Text("name"), ["displayName"] = known.Text(ask.Language), ["address"] = "", ["type"] = known.Text("kind"),
                ["icon"] = WorldData.Picture(known), ["latitude"] = place.Latitude, ["longitude"] = place.Longitude,
            };
            var data = change["pointData"]!;
            if (stage is not null) (data["code"], data["codeSecond"]) = (StageCode, stage.Text("name"));
            else if (point is not null) (data["retail"], data["retailPoint"]) = (point.Text("partner"), point.Text("name"));
            else data["campaignName"] = world["campaigns"].List("pages").First().Text("name");
            all[change.Text("type")]!.AsArray().Add(change);
        }
        foreach (var other in _store.All<Player>())
            foreach (var treasure in other.treasures.Where(treasure => !IsOver(treasure) || other.id == player.id && !treasure.settled))
                if (Distance(lat, lng, treasure.lat, treasure.lng) < Reach) all["mapTreasures"]!.AsArray().Add(TreasureRecord(other, treasure, player));
        return all;
    }

    static JsonObject Change(string id, string type, double lat, double lng) => new()
    {
        ["_id"] = id, ["latitude"] = lat, ["longitude"] = lng, ["placeID"] = id, ["cellID"] = "", ["type"] = type, ["vectorMapID"] = "", ["tags"] = "",
        ["pointData"] = new JsonObject { ["changeName"] = "", ["turnOnDeco"] = new JsonArray(), ["addOnDeco"] = new JsonArray(), ["height"] = 0, ["videoPath"] = new JsonArray(), ["imagePath"] = new JsonArray() },
    };

    /// <summary>Every open stage is told somewhere near: in its own house if there is one, else in the nearest that is free.</summary>
    Dictionary<string, JsonNode> StagesAt(Player player, List<(CityPlace Place, JsonNode Known)> near)
    {
        var told = new Dictionary<string, JsonNode>();
        foreach (var stage in world["stages"].List("stages").Where(stage => IsOpen(player, stage)).OrderByDescending(stage => stage.Int("order")))
        {
            var free = near.FindAll(entry => !told.ContainsKey(entry.Place.Building));
            if (free.Count == 0) break;
            var own = free.FindIndex(entry => entry.Known.Text("name") == stage.Text("place") && Distance(free[0].Place.Latitude, free[0].Place.Longitude, entry.Place.Latitude, entry.Place.Longitude) < Stroll);
            told[free[Math.Max(own, 0)].Place.Building] = stage;
        }
        return told;
    }

    IEnumerable<(CityPlace Place, JsonNode Known)> Named(double lat, double lng)
    {
        var seen = new HashSet<string>();
        foreach (var place in City.PlacesNear(lat, lng, Reach))
            if (world["buildings"].List("buildings").FirstOrDefault(building => building.Text("en") == place.En) is { } known && seen.Add(place.Building)) yield return (place, known);
    }

    /// <summary>One after the other: a stage opens when the one before it is won.</summary>
    bool IsOpen(Player player, JsonNode stage)
        => stage.Int("order") == 1 || player.stages.ContainsKey(stage.Text("name")) || world["stages"].List("stages").Any(before => before.Int("order") == stage.Int("order") - 1 && player.stages.GetValueOrDefault(before.Text("name"))?.wins > 0);

    static double Distance(double lat, double lng, double toLat, double toLng)
    {
        var (x, y) = ((toLng - lng) * Math.Cos(lat * Math.PI / 180), toLat - lat);
        return Math.Sqrt(x * x + y * y) * MetresPerDegree;
    }

    // ---- street adventures

    JsonNode Zones(Ask ask)
    {
        var uses = Daily(ask.player, "explore");
        if (uses.total >= DailyLimits["explore"]) Take(ask.player, WorldData.ExploreItem, 1);
        else uses.total++;
        var games = (from corner in world["stages"].List("streetZones") from game in corner.Texts("playgrounds") where world.IsReady(game) select (corner, game)).ToList();
        var zones = new JsonArray();
        foreach (var point in ask.body.List("points").Take(3))
        {
            var (corner, game) = games[_chance.Next(games.Count)];
            var key = NewId();
            var playground = world.Find("stages", "playgrounds", game)!;
            var monsters = WorldData.Amounts(playground["monsters"]).SelectMany(entry => Enumerable.Repeat(entry.Key, entry.Value)).Select(name => new JsonObject { ["monsterID"] = "monster-" + name, ["monsterName"] = name, ["level"] = 1, ["drops"] = new JsonArray() }).ToList();
            var scene = new JsonObject
            {
                ["key"] = key, ["type"] = monsters.Count > 0 ? "monster" : "bonus", ["name"] = corner.Text(ask.Language), ["tags"] = "", ["playgroundName"] = game, ["dimensionData"] = point.Number("x"), ["address"] = monsters.Count > 0 ? "street/MonsterZone" : "street/BonusZone",
                ["propSpawnPoints"] = new JsonArray(), ["monsterSpawnPoints"] = monsters.Select((monster, i) => (JsonNode)new JsonObject { ["monsterSpawn"] = $"m{i}", ["mPointID"] = i, ["monster"] = monster.DeepClone() }).ToArray(),
                ["target"] = monsters.Take(1).Select(monster => monster.DeepClone()).ToArray(), ["playgroundRewards"] = world.Rewards(WorldData.Amounts(playground["rewards"])),
                ["latitude"] = point.Number("latitude"), ["longitude"] = point.Number("longitude"), ["adventureTypeID"] = 100,
            }.ToJsonString(Wire.Options);
            ask.player.issued[key] = new() { stage = game, kind = "zone", scene = scene, at = Now };
            zones.Add(scene);
        }
        return new JsonObject { ["zones"] = zones, ["nearby"] = new JsonObject(), ["remaining"] = zones.Count, ["rewards"] = new JsonArray() };
    }

    JsonNode EndZone(Ask ask, Player.Issued issued)
    {
        var log = ask.body.List("actions").ToList();
        ApplyActions(ask.player, log, out var gathered);
        var isWon = log.Exists(entry => entry.Text("type") == "CompletePlayground" || entry.Text("type") == "MonsterDie" && entry.Int("mPointID") == 0);
        return Result(isWon ? Give(ask.player, WorldData.Amounts(world.Find("stages", "playgrounds", issued.stage)!["rewards"])) : [], [], gathered);
    }

    JsonObject Events(Player player, double lat, double lng)
    {
        var all = world["campaigns"].List("mapEvents").ToList();
        return new()
        {
            ["events"] = all.Select((happening, i) => (JsonNode)new JsonObject
            {
                ["_id"] = "event-" + happening.Text("name"), ["name"] = happening.Text("name"), ["displayName"] = happening.Both(), ["description"] = happening["about"].Both(), ["type"] = happening.Text("kind"), ["address"] = happening.Text("model"), ["probVal"] = happening.Int("weight"), ["tags"] = "common",
                ["data"] = new JsonObject { ["code"] = happening.Text("stage") is { Length: > 0 } stage ? $"{StageCode},{stage}" : "" },
            }).ToArray(),
            ["limitTime"] = 1440, ["limitCount"] = DailyLimits["mapEvent"], ["total"] = Daily(player, "mapEvent").total, ["firstDate"] = Now.Mark(),
            ["config"] = new JsonObject { ["max"] = 2, ["pipeline"] = 2, ["minTime"] = 4, ["maxTime"] = 20, ["performTime"] = 90, ["maxEvent"] = 5 },
        };
    }

    // ---- treasures that players hide

    JsonNode? AddTreasure(Ask ask)
    {
        if (world.ItemById(ask.Text("itemID")) is not { } item || world.Item(item)["treasure"] is not JsonNode kind) throw new Refused("no_treasure", "這個不能埋起來。", "That cannot be hidden.");
        if (ask.player.treasures.Count(treasure => !treasure.settled) >= 3) throw new Refused("too_many_treasures", "你已經埋了三個寶箱。", "You have hidden three chests already.");
        Take(ask.player, item, 1);
        ask.player.treasures.Add(new() { id = NewId(), item = item, lat = ask.body.Number("lat"), lng = ask.body.Number("lng"), angle = ask.body["mapTreasurePointData"].Number("eulerAngleY"), until = Now.AddHours(kind.Int("hours")) });
        return null;
    }

    static JsonObject TreasureRecord(Player owner, Player.Treasure treasure, Player viewer)
    {
        var change = Change(treasure.id, "map_treasure", treasure.lat, treasure.lng);
        (change["itemID"], change["endDate"], change["treasureClaimed"]) = (WorldData.Id(treasure.item), treasure.until.Mark(), treasure.claimedBy.Count);
        (change["isOwner"], change["playerCollected"]) = (owner.id == viewer.id, treasure.claimedBy.Contains(viewer.id));
        change["data"] = new JsonObject { ["eulerAngleY"] = treasure.angle };
        change["owner"] = new JsonObject { ["_id"] = owner.id, ["name"] = owner.name, ["profileImage"] = owner.picture };
        return change;
    }

    JsonArray Treasures(Player player) => player.treasures.Where(treasure => !treasure.settled).Select(treasure => (JsonNode)TreasureRecord(player, treasure, player)).ToArray();
}
