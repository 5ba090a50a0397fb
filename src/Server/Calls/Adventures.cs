using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Stages: their keys, their reports, and what they pay.
partial class Calls
{
    const int KeyHours = 12, MostKeys = 20, MostGathered = 60;

    void Adventures()
    {
        On("POST /points/stageScene", ask => Begin(ask.player, world.Stage(Named(ask.Text("pointStageID"), "stage-")), "point"));
        On("POST /points/codeStage", ask => Begin(ask.player, world.Stage(Named(ask.Text("stageID"), "stage-")), "code"));
        On("POST /points/gatewayStage", ask => Begin(ask.player, world.Stage(Named(ask.Text("stageID"), "stage-")), "gateway"));
        On("POST /game/enterGateway", ask => new JsonObject { ["stage"] = Detail(ask.player, world.Stage(Named(ask.Text("gatewayStageID"), "stage-"))), ["sessionID"] = NewId() });
        On("POST /game/enterStage", ask => new JsonObject { ["stage"] = Detail(ask.player, world.Stage(Named(ask.Text("stageID"), "stage-"))), ["sessionID"] = NewId() });
        On("POST /qimapi/redeem", Redeem);
        On("POST /qimapi/endGame", EndGame);
        On("POST /stage-comments/get", _ => new JsonObject { ["comments"] = new JsonArray() });
        On("POST /game/completeRoadmapStep", _ => new JsonObject { ["rewards"] = new JsonArray() });
        On("PUT /players/updateHotbar", ask =>
        {
            foreach (var change in ask.body.List("changes"))
            {
                var slot = $"{change.Int("row")},{change.Int("column")}";
                if (world.ItemById(change.Text("itemID")) is { } item && ask.player.Has(item) > 0) ask.player.hotbar[slot] = item;
                else ask.player.hotbar.Remove(slot);
            }
            return null;
        });
        On("POST /players/useItems", UseItem);
        On("GET /items/statistics", ask =>
        {
            var item = world.ItemById(ask.Query("itemID")) ?? throw new Refused("no_such_item", "沒有這樣東西。", "There is no such thing.");
            var first = Everyone.firsts.GetValueOrDefault(item);
            return new JsonObject
            {
                ["_id"] = ask.Query("itemID"), ["lastReceived"] = ask.player.items.TryGetValue(item, out var own) ? own.last.Mark() : null, ["worldCount"] = Everyone.counts.GetValueOrDefault(item),
                ["firstPlayerID"] = first, ["firstPlayer"] = first is not null && _store.Find<Player>(first) is { } finder ? new JsonObject { ["_id"] = finder.id, ["name"] = finder.name, ["profileImage"] = finder.picture } : null,
            };
        });
        On("GET /players/actionLimit", ask => new JsonObject { ["actionLimit"] = Limit(ask.player, ask.Query("actionName")) });
    }

    static string Named(string id, string prefix) => id.StartsWith(prefix) ? id[prefix.Length..] : id;

    static readonly Dictionary<string, int> DailyLimits = new() { ["dailyFansPoints"] = 30, ["freeDraw"] = 1, ["explore"] = 5, ["mapEvent"] = 10 };

    JsonObject Limit(Player player, string name) => new()
    {
        ["limitTime"] = 1440, ["limitCount"] = DailyLimits.GetValueOrDefault(name, 1), ["limitType"] = "daily", ["total"] = Daily(player, name).total, ["firstDates"] = Daily(player, name).total == 0 ? new JsonArray() : new JsonArray(Now.AddHours(8).Date.AddHours(-8).Mark()), ["nextDayChange"] = Now.AddHours(8).Date.AddDays(1).Mark(),
    };

    // ---- a stage

    JsonNode Begin(Player player, JsonNode stage, string kind)
    {
        foreach (var old in player.issued.Where(entry => (Now - entry.Value.at).TotalHours > KeyHours).ToList()) player.issued.Remove(old.Key);
        while (player.issued.Count >= MostKeys) player.issued.Remove(player.issued.MinBy(entry => entry.Value.at).Key);
        var (key, scene, memory) = (NewId(), world.Scene(stage), player.stages.GetValueOrDefault(stage.Text("name")));
        player.issued[key] = new() { stage = stage.Text("name"), kind = kind, scene = scene, at = Now };
        return new JsonObject { ["scene"] = scene, ["key"] = key, ["stageType"] = kind, ["sCk"] = memory?.cookies ?? "", ["playerStageStep"] = new JsonObject { ["completed"] = memory?.wins > 0, ["step"] = memory?.step ?? 0 } };
    }

    /// <summary>What the stage menu shows.</summary>
    internal JsonObject Detail(Player player, JsonNode stage)
    {
        var memory = player.stages.GetValueOrDefault(stage.Text("name"));
        var first = memory is null ? WorldData.Amounts(stage["first"]) : [];
        var star = stage.List("waves").LastOrDefault()?["monsters"]?.AsObject().FirstOrDefault().Key;
        var picture = star is null ? "model:" + stage.Texts("props").First() : WorldData.Picture(world.Find("creatures", "creatures", star)!);
        var best = _store.All<Player>().Where(other => other.stages.GetValueOrDefault(stage.Text("name"))?.best > 0).OrderByDescending(other => other.stages[stage.Text("name")].best).ToList();
        JsonNode Rank(Player other) => new JsonObject { ["rank"] = best.IndexOf(other) + 1, ["score"] = other.stages[stage.Text("name")].best, ["playerID"] = other.playerID, ["name"] = other.name, ["profileImage"] = other.picture, ["gender"] = other.gender };
        var detail = new JsonObject
        {
            ["_id"] = "stage-" + stage.Text("name"), ["sceneID"] = "scene-" + stage.Text("name"), ["name"] = stage.Text("name"), ["typeName"] = stage.Text("type"), ["sceneName"] = stage.Text("name"), ["displayName"] = stage.Both(), ["description"] = stage["about"].Both(),
            ["images"] = new JsonArray(picture), ["startDate"] = "", ["endDate"] = "", ["bonusScoreReq"] = stage["bonus"].Int("score"), ["objectives"] = new JsonArray(world.Objective(stage)), ["requiredItemID"] = "", ["requiredItemCount"] = 0,
            ["stageGuide"] = new JsonArray(new JsonObject { ["media"] = picture, ["caption"] = stage["guide"].Both() }), ["firstClearRewards"] = world.Rewards(first), ["bonusScoreRewards"] = world.Rewards(WorldData.Amounts(stage["bonus"]?["rewards"])), ["stageRewards"] = world.Rewards(WorldData.Amounts(stage["each"])),
            ["rankings"] = new JsonObject { ["topRankings"] = best.Take(10).Select(Rank).ToArray() }, ["recentPlayers"] = best.Take(5).Select(other => (JsonNode)new JsonObject { ["_id"] = other.id, ["name"] = other.name, ["profileImage"] = other.picture }).ToArray(),
            ["npc"] = new JsonObject { ["_id"] = "npc-gm", ["name"] = "gm", ["displayName"] = world.Find("people", "people", "gm").Both(), ["title"] = world.Find("people", "people", "gm")!["title"].Both(), ["addresses"] = new JsonObject { ["address"] = "grandpa_mo" }, ["dialogue"] = new JsonObject { ["action"] = "", ["text"] = stage["story"]!["start"].Both() } },
        };
        if (best.Contains(player)) detail["rankings"]!["playerRanking"] = Rank(player);
        return detail;
    }

    /// <summary>One report for each key: it must be the scene that was handed out, and can only bring what such a scene holds.</summary>
    JsonNode EndGame(Ask ask)
    {
        var player = ask.player;
        if (!player.issued.TryGetValue(ask.Text("key"), out var issued)) throw new Refused("adventure_over", "這次冒險已經報告過了。", "This adventure has been reported already.");
        if (ask.Text("sceneData") != issued.scene) throw new Refused("wrong_scene", "這份報告不屬於這次冒險。", "This report belongs to another adventure.");
        player.issued.Remove(ask.Text("key"));
        if (issued.kind == "zone") return EndZone(ask, issued);
        var stage = world.Stage(issued.stage);
        var log = ask.body.List("actions").ToList();
        var won = log.Exists(entry => entry.Text("type").StartsWith("Complete"));
        ApplyActions(player, log, out var gathered);
        if (!player.stages.TryGetValue(issued.stage, out var memory)) memory = new();
        if (ask.body["sCk"] is JsonObject cookies && cookies.Flag("t")) memory.cookies = cookies.Text("d");
        var (first, each) = (new JsonArray(), new JsonArray());
        if (won)
        {
            var score = Math.Clamp(ask.Int("score"), 0, 1_000_000);
            if (memory.wins++ == 0) first = Give(player, WorldData.Amounts(stage["first"]));
            each = Give(player, WorldData.Amounts(stage["each"]));
            if (stage["bonus"] is JsonNode bonus && score >= bonus.Int("score") && memory.best < bonus.Int("score")) foreach (var reward in Give(player, WorldData.Amounts(bonus["rewards"]))) each.Add(reward!.DeepClone());
            memory.best = Math.Max(memory.best, score);
            player.tutorialLevel = Math.Max(player.tutorialLevel, stage.Int("tutorial"));
        }
        player.stages[issued.stage] = memory;
        Settle(player);
        var result = Result(each, first, gathered);
        if (won && AdOf(player, issued.stage) is { } ad) result["retailStageAd"] = StageAd(player, ad);
        return result;
    }

    static JsonObject Result(JsonArray each, JsonArray first, JsonArray gathered) => new()
    {
        ["rewards"] = new JsonObject { ["stageRewards"] = each, ["firstClearRewards"] = first }, ["skills"] = new JsonArray(), ["related"] = new JsonObject { ["type"] = "", ["campaignNames"] = new JsonArray() },
        ["missionStatus"] = new JsonArray(), ["stepData"] = new JsonObject(), ["relatedCatalogBooks"] = new JsonArray(), ["inGameItems"] = gathered,
    };

    /// <summary>What was lost, eaten and picked up. Nobody can lose what they never had, or carry home a shop.</summary>
    void ApplyActions(Player player, List<JsonNode> log, out JsonArray gathered)
    {
        var found = new Dictionary<string, int>();
        foreach (var entry in log)
            switch (entry.Text("type"))
            {
                case "PropEndDrop" or "PropActionResultDrop" or "MonsterDieDrop" when entry.Text("pickUpItemName") is var name && world.IsItem(name) && IsFound(name) && (found.Count < MostGathered || found.ContainsKey(name)):
                    found[name] = Math.Min(20, found.GetValueOrDefault(name) + Math.Max(0, entry.Int("pickUpItemAmount")));
                    break;
                case "EndGamePlayerStatus" when player.stats.TryGetValue("hp", out var health): health.value = Math.Clamp(entry.Int("playerRemainHp"), 1, MostHealth(player)); break;
                default:
                    if (entry.Flag("itemLost") && entry.Text("itemName") is var lost && world.IsItem(lost) && !world.IsEndless(lost) && player.Has(lost) > 0) Take(player, lost, 1);
                    break;
            }
        gathered = Give(player, found);
    }

    HashSet<string>? _found;
    bool IsFound(string item) => (_found ??= [.. world["creatures"].List("creatures").Select(creature => creature["drops"].Text("item")), .. world["stages"].List("stages").SelectMany(stage => WorldData.Amounts(stage["finds"]).Keys),
        .. world["props"].List("props").SelectMany(prop => prop["gives"] as JsonObject ?? []).SelectMany(entry => WorldData.Amounts(entry.Value).Keys), "apple", "glimmer", "firewood"]).Contains(item);

    JsonNode UseItem(Ask ask)
    {
        var player = ask.player;
        var (name, holding) = player.items.FirstOrDefault(entry => entry.Value.entry == ask.Text("inventoryID"));
        if (holding is null || ask.Int("count") < 1) throw new Refused("no_such_item", "你沒有這樣東西。", "You don't have that.");
        var item = world.Item(name);
        if (item.Text("action") != "eatIn" && item.Text("second") != "eatIn") throw new Refused("not_edible", "這個不能吃。", "That is not for eating.");
        Take(player, name, ask.Int("count"));
        var health = player.stats["hp"];
        health.value = Math.Min(MostHealth(player), health.value + item["attributes"].Int("heal") * ask.Int("count"));
        return new JsonObject { ["effects"] = new JsonArray(new JsonObject { ["name"] = "hp", ["value"] = health.value }), ["skills"] = new JsonArray() };
    }

    // ---- codes

    /// <summary>The first half of what stands on a building that holds a stage; the other half is its name.</summary>
    const string StageCode = "DOOR";

    JsonNode Redeem(Ask ask)
    {
        var code = ask.Text("code").Trim();
        if (code == StageCode) return new JsonObject { ["type"] = "stage", ["stage"] = new JsonObject { ["stage"] = Detail(ask.player, world.Stage(ask.Text("codeSecond"))) }, ["rewards"] = new JsonArray() };
        if (world["coupons"].List("codes").FirstOrDefault(entry => string.Equals(entry.Text("code"), code, StringComparison.OrdinalIgnoreCase)) is not { } known) throw new Refused("wrong_code", "沒有這個代碼。", "There is no such code.");
        var kind = known.Text("gives");
        if (kind == "stage") return new JsonObject { ["type"] = "stage", ["stage"] = new JsonObject { ["stage"] = Detail(ask.player, world.Stage(known.Text("data"))) }, ["rewards"] = new JsonArray() };
        if (kind is "shop") return new JsonObject { ["type"] = "shop", ["shopID"] = "shop-" + known.Text("data"), ["rewards"] = new JsonArray() };
        if (kind is "snapCheckin") return new JsonObject { ["type"] = "snapCheckin", ["snapCheckin"] = new JsonObject { ["_id"] = "checkin-" + known.Text("data"), ["name"] = known.Text("data"), ["data"] = new JsonObject() }, ["rewards"] = new JsonArray() };
        if (known["rewards"] is not JsonObject) return new JsonObject { ["type"] = kind, ["rewards"] = new JsonArray() };
        if (!ask.player.done.Add("code:" + known.Text("code"))) throw new Refused("code_used", "這個代碼你已經用過了。", "You have used this code already.");
        return new JsonObject { ["type"] = "gift", ["rewards"] = Give(ask.player, WorldData.Amounts(known["rewards"])) };
    }
}
