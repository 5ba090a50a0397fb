/*
 * Registers the calls for missions, gifts, news, campaign pages and photo walks, and turns world
 * data into the JSON that clients read. Town puts each handler under its route and ends by calling
 * Photos, which adds the photo walks. The handlers check first and throw Refused, then change the
 * player's counts, gifts, marks or snaps. What is repeatable is counted under "mission:" plus a
 * name, for the player and for Everyone, while what pays once is marked in the player's done set.
 * Ids go out with a prefix such as "mission-" or "snap-", which Named takes when they come back.
 */
using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Campaigns, missions, news, photo walks and gifts.
partial class Calls
{
    /// <summary>
    /// Pairs each mission with the campaign that lists it, in the order of the data. The query runs
    /// anew at each use, and lookups take the first match, so a name shared by two missions would
    /// reach the earlier one.
    /// </summary>
    IEnumerable<(JsonNode Campaign, JsonNode Mission)> Missions => from campaign in world["campaigns"].List("missions") from mission in campaign.List("missions") select (campaign, mission);

    void Town()
    {
        // The order matters: look up, check lock and limits, take what the mission needs, count,
        // then reward. If Take throws, nothing has been counted or given yet.
        On("POST /game/completeMission", ask =>
        {
            var (player, name) = (ask.player, Named(ask.Text("missionID"), "mission-"));
            // With no match, FirstOrDefault yields a pair of nulls, so Mission is null and the
            // refusal is thrown.
            var mission = Missions.FirstOrDefault(entry => entry.Mission.Text("name") == name).Mission ?? throw new Refused("no_such_mission", "找不到這個任務。", "There is no such mission.");
            if (IsLocked(player, mission)) throw new Refused("mission_locked", "先完成前一個任務。", "Finish the one before it first.");
            // A missing limit or worldLimit means there is none. With a limit of 1 the first try
            // sees 0 and passes, the second sees 1 and is refused. The player's limit goes by
            // Done, which is per day for daily missions; the world's goes by the running total of
            // all players.
            if (mission["limit"] is not null && Done(player, mission) >= mission.Int("limit") || mission["worldLimit"] is not null && Everyone.counts.GetValueOrDefault("mission:" + name) >= mission.Int("worldLimit")) throw new Refused("limit_reached", "這個任務已經完成了。", "This mission is done.");
            Take(player, WorldData.Amounts(mission["needs"]));
            // A daily mission is counted twice over: here for the limit of the day, and below in
            // the lasting count, which IsLocked reads.
            if (mission.Text("period") == "daily") Daily(player, "mission:" + name).total++;
            player.counts["mission:" + name] = player.counts.GetValueOrDefault("mission:" + name) + 1;
            Everyone.counts["mission:" + name] = Everyone.counts.GetValueOrDefault("mission:" + name) + 1;
            // The states are built after the counts have gone up, so they show this completion.
            // Missions of all campaigns are sent, since finishing one may have unlocked others.
            return new JsonObject { ["rewards"] = Give(player, WorldData.Amounts(mission["rewards"])), ["missions"] = Missions.Select(entry => Status(player, entry.Mission)).ToArray(), ["inventory"] = new JsonArray(), ["unlocked"] = new JsonArray() };
        });
        // Without a campaignName the missions of all campaigns are listed; an unknown name gives
        // an empty list.
        On("GET /game/missionStatus", ask => new JsonObject { ["missions"] = Missions.Where(entry => ask.Query("campaignName") == "" || entry.Campaign.Text("name") == ask.Query("campaignName")).Select(entry => Status(ask.player, entry.Mission)).ToArray() });
        // Counts come from everHeld, not from the bag, so things since given away still appear.
        // Keys with a colon are left out.
        On("GET /players/catalog", ask => new JsonObject
        {
            ["catalog"] = ask.player.everHeld.Where(entry => !entry.Key.Contains(':')).Select(entry => (JsonNode)new JsonObject { ["_id"] = entry.Key, ["itemID"] = WorldData.Id(entry.Key), ["playerID"] = ask.player.playerID, ["count"] = entry.Value }).ToArray(),
        });
        // A gift is spread out into one record per reward, so that each can be claimed by itself.
        // Claimed rewards are removed from the gift, which is why what is listed here can say
        // claimed = false.
        On("GET /players/gifts", ask => new JsonObject
        {
            ["gifts"] = ask.player.gifts.Where(gift => gift.until > Now).SelectMany(gift => gift.rewards.Select(reward => (JsonNode)new JsonObject
            {
                // The id joins gift and reward: gift "g7" with reward "tea" becomes "g7/tea".
                // claimGifts splits it at the slash, so both must change together.
                ["_id"] = $"{gift.id}/{reward.Key}", ["claimed"] = false, ["playerID"] = ask.player.playerID, ["giftID"] = gift.name, ["endDate"] = gift.until.Mark(), ["description"] = Wire.Both(gift.zh, gift.en), ["reward"] = world.Reward(reward.Key, reward.Value),
            })).ToArray(),
        });
        On("POST /players/claimGifts", ask =>
        {
            var rewards = new Dictionary<string, int>();
            // Ids that are malformed, unknown or expired are passed over without a refusal. Remove
            // takes the reward out of the gift as it is read, so an id sent twice counts once. The
            // same item from two gifts is added up: 2 and 3 give 5.
            foreach (var id in ask.body.Texts("playerGiftIDs"))
                if (id.Split('/') is [var gift, var name] && ask.player.gifts.Find(own => own.id == gift && own.until > Now) is { } known && known.rewards.Remove(name, out var count)) rewards[name] = rewards.GetValueOrDefault(name) + count;
            // A gift goes once its last reward is claimed; one claimed in part stays with the
            // rest.
            ask.player.gifts.RemoveAll(gift => gift.rewards.Count == 0);
            return new JsonObject { ["gifts"] = Give(ask.player, rewards) };
        });
        On("GET /qimapi/latestNews", _ => new JsonObject { ["latestNews"] = world["news"].List("news").Select(News).ToArray() });
        On("POST /qimapi/clickNews", ask =>
        {
            var reward = world["news"].List("news").FirstOrDefault(news => news["reward"].Text("name") == ask.Text("newsRewardName"))?["reward"];
            // The null test comes first, so an unknown reward name leaves no mark. Add returns
            // false when the mark is already there, and a second click gets an empty list.
            return new JsonObject { ["rewards"] = reward is null || !ask.player.done.Add("news:" + ask.Text("newsRewardName")) ? new JsonArray() : Give(ask.player, WorldData.Amounts(reward["rewards"])) };
        });
        On("GET /game/campaignIcons", _ => new JsonObject { ["campaigns"] = world["campaigns"].List("pages").Select(Page).ToArray() });
        // A pointID pays one glimmer the first time this player sends it; after that the reward is
        // null. The entry is cloned because a JsonNode can have only one parent, and this one
        // already belongs to the array from Give.
        On("POST /points/doCampaignPoint", ask => new JsonObject { ["campaign"] = Page(world["campaigns"].List("pages").First()), ["reward"] = ask.player.done.Add(ask.Text("pointID")) ? Give(ask.player, new() { ["glimmer"] = 1 })[0]!.DeepClone() : null });
        On("GET /points/buildings", _ => new JsonObject { ["buildings"] = new JsonArray() });
        Photos();
    }

    /// <summary>
    /// How often the player has done a mission, as its limit sees it: today's tally for a daily
    /// one, the lasting count for others.
    /// </summary>
    int Done(Player player, JsonNode mission) => mission.Text("period") == "daily" ? Daily(player, "mission:" + mission.Text("name")).total : player.counts.GetValueOrDefault("mission:" + mission.Text("name"));
    /// <summary>
    /// A mission flagged as locked opens once the player has done any one of the missions that name
    /// it in their unlocks. This reads the lasting count, so a daily mission done yesterday still
    /// opens its followers.
    /// </summary>
    bool IsLocked(Player player, JsonNode mission) => mission.Flag("locked") && !Missions.Any(entry => entry.Mission.Texts("unlocks").Contains(mission.Text("name")) && player.counts.GetValueOrDefault("mission:" + entry.Mission.Text("name")) > 0);

    /// <summary>
    /// The state of one mission for this player. Without a limit it is never completed, however
    /// often it was done.
    /// </summary>
    JsonNode Status(Player player, JsonNode mission) => new JsonObject
    {
        ["_id"] = "mission-" + mission.Text("name"), ["name"] = mission.Text("name"), ["valid"] = true, ["locked"] = IsLocked(player, mission), ["personalCount"] = Done(player, mission), ["worldCount"] = Everyone.counts.GetValueOrDefault("mission:" + mission.Text("name")),
        ["completed"] = mission["limit"] is not null && Done(player, mission) >= mission.Int("limit"),
    };

    /// <summary>
    /// The date is reckoned back from today at each call, so an item with daysAgo 3 is three days
    /// old whenever it is read.
    /// </summary>
    JsonNode News(JsonNode news) => new JsonObject
    {
        ["createdAt"] = Now.Date.AddDays(-news.Int("daysAgo")).Mark(), ["subject"] = news.Both(), ["link"] = "", ["coverImage"] = WorldData.Picture(news), ["fanCategory"] = news.Text("fans"), ["publicCheck"] = true,
        ["content"] = news.List("blocks").Select((block, i) => (JsonNode)new JsonObject
        {
            // A block with a model is an image, and its texts fall back to the picture when it has
            // none of its own.
            ["type"] = block["model"] is null ? "text" : "image", ["index"] = i, ["image"] = WorldData.Picture(block), ["zh"] = block.Text("zh", WorldData.Picture(block)), ["en"] = block.Text("en", WorldData.Picture(block)), ["fontSize"] = 0, ["color"] = "", ["bold"] = false,
        }).ToArray(),
        ["buttonData"] = news["button"] is JsonNode button ? new JsonArray(new JsonObject { ["redirect"] = button.Text("open"), ["data"] = button.Text("data"), ["buttonText"] = button.Both(), ["data2"] = "" }) : [],
    };

    /// <summary>
    /// Blocks of other kinds are dropped before numbering, so the index has no gaps: text, video,
    /// image become text 0 and image 1.
    /// </summary>
    JsonNode Page(JsonNode page) => new JsonObject
    {
        ["_id"] = "page-" + page.Text("name"), ["name"] = page.Text("name"), ["displayName"] = page.Both(), ["icon"] = WorldData.Picture(page), ["createdAt"] = Now.Date.Mark(), ["address"] = "", ["minTutorialLevel"] = 0, ["maxTutorialLevel"] = 999, ["type"] = "", ["link"] = "",
        ["data"] = page.List("blocks").Where(block => block.Text("type") is "text" or "image").Select((block, i) => (JsonNode)new JsonObject { ["type"] = block.Text("type"), ["index"] = i, ["image"] = WorldData.Picture(block), ["text"] = block.Both(), ["redirect"] = "", ["data"] = "", ["lang"] = "" }).ToArray(),
        ["data2"] = new JsonArray(),
    };

    // ---- photo walks

    void Photos()
    {
        // The position in the data becomes the sequence. The "snap-" id comes back as campaignID
        // in snapMissions.
        On("GET /merchants/snapCampaigns", _ => new JsonObject
        {
            ["campaigns"] = world["campaigns"].List("photoCampaigns").Select((campaign, i) => (JsonNode)new JsonObject
            {
                ["_id"] = "snap-" + campaign.Text("name"), ["displayName"] = campaign.Both(), ["description"] = campaign["about"].Both(), ["terms"] = campaign["terms"].Both(), ["name"] = campaign.Text("name"), ["startDate"] = "", ["image"] = WorldData.Picture(campaign), ["sequence"] = i, ["fanCategory"] = "",
            }).ToArray(),
        });
        On("GET /merchants/snapMissions", ask =>
        {
            var campaign = world.Find("campaigns", "photoCampaigns", Named(ask.Query("campaignID"), "snap-")) ?? throw new Refused("no_such_campaign", "找不到這個活動。", "There is no such campaign.");
            return new JsonObject { ["missions"] = campaign.List("missions").Select(mission => PhotoMission(ask.player, campaign, mission)).ToArray() };
        });
        On("POST /merchants/submitSnap", ask =>
        {
            // Kept as the client sends it, with the "photo-" prefix, because PhotoMission looks up
            // the status under that same id.
            var id = ask.Text("snapMissionID");
            if (!ask.body.Texts("imageURLs").Any()) throw new Refused("no_picture", "還沒有照片。", "There is no picture yet.");
            // Replaces whatever state the mission had, so sending again makes it pending again.
            ask.player.snaps[id] = "pending";
            return null;
        });
        On("POST /merchants/resetSnap", ask =>
        {
            // With the entry gone, PhotoMission reports an empty status again.
            ask.player.snaps.Remove(ask.Text("snapMissionID"));
            return null;
        });
        On("POST /game/snapCheckin", ask =>
        {
            var place = world.Find("campaigns", "checkIns", Named(ask.Text("snapCheckinID"), "checkin-")) ?? throw new Refused("no_such_place", "找不到這個地方。", "There is no such place.");
            // Add marks the place as visited and tells whether it was new. A second check-in is
            // answered normally, with no rewards.
            return Result(ask.player.done.Add("checkin:" + place.Text("name")) ? Give(ask.player, WorldData.Amounts(place["rewards"])) : [], [], []);
        });
    }

    /// <summary>
    /// One photo mission as the client shows it. The form to fill in is the mission's own, else
    /// that of its campaign, else empty.
    /// </summary>
    JsonNode PhotoMission(Player player, JsonNode campaign, JsonNode mission)
    {
        var id = "photo-" + mission.Text("name");
        // The record has room for one reward, so the first is shown. With none this is a default
        // pair, whose null key gives an empty rewardID and a count of 0.
        var reward = WorldData.Amounts(mission["rewards"]).FirstOrDefault();
        return new JsonObject
        {
            ["_id"] = id, ["rewardCount"] = reward.Value, ["rewardType"] = "item", ["rewardID"] = reward.Key is null ? "" : WorldData.Id(reward.Key), ["name"] = mission.Text("name"), ["displayName"] = mission.Both(), ["description"] = mission["about"].Both(),
            ["personalLimit"] = mission.Int("limit", 1), ["personalCount"] = 0, ["galleryEnabled"] = true, ["cameraEnabled"] = true, ["multipleEnabled"] = true, ["merchantID"] = "", ["status"] = player.snaps.GetValueOrDefault(id, ""), ["note"] = "",
            ["structure"] = (mission["form"] as JsonArray ?? campaign["form"] as JsonArray ?? []).Select(field => (JsonNode)new JsonObject
            {
                // A field without "many" takes one answer.
                ["type"] = field.Text("type"), ["title"] = field!["title"].Both(), ["description"] = Wire.Both("", ""), ["name"] = field.Text("name"), ["externalCheck"] = false, ["optional"] = field.Flag("optional"), ["multiple"] = field.Int("many", 1),
                ["list"] = field.List("choices").Select(choice => (JsonNode)new JsonObject { ["id"] = choice.Text("id"), ["name"] = choice.Both(), ["displayName"] = choice.Both() }).ToArray(),
            }).ToArray(),
        };
    }
}
