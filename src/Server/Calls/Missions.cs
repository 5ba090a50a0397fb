using System.Text.Json.Nodes;

namespace Streetlore.Server;

// What the neighbours ask for, and what they give in return.
partial class Calls
{
    void Missions()
    {
        On("POST /game/completeMission", ask =>
        {
            var (player, name) = (ask.player, Named(ask.Text("missionID"), "mission-"));
            var (campaign, mission) = world.Missions.FirstOrDefault(entry => entry.Mission.Text("name") == name);
            if (mission is null) throw new Refused("no_such_mission", "找不到這個任務。", "There is no such mission.");
            if (IsLocked(player, mission)) throw new Refused("mission_locked", "先完成前一個任務。", "Finish the one before it first.");
            if (mission.Texts("members").FirstOrDefault(partner => !player.partners.Contains(partner)) is { } club)
                throw new Refused("linkMerchant_" + club, "這是會員任務。", "This one is for members.");
            if (IsFinished(player, mission)) throw new Refused("limit_reached", "這個任務已經完成了。", "This mission is done.");
            Take(player, WorldData.Amounts(mission["needs"]));
            Today(player, "mission:" + name).total++;
            Count(player.counts, "mission:" + name);
            Count(Everyone.counts, "mission:" + name);
            return new
            {
                rewards = Give(player, WorldData.Amounts(mission["rewards"])), missions = campaign.List("missions").Select(entry => Status(player, entry)), inventory = Inventory(player),
                unlocked = campaign.List("missions").Where(entry => mission.Texts("unlocks").Contains(entry.Text("name"))).Select(entry => new { _id = "mission-" + entry.Text("name"), name = entry.Text("name"), displayName = entry.Both(), campaignName = campaign.Text("name") }),
            };
        });
        On("GET /game/missionStatus", ask => new
        {
            missions = world.Missions.Where(entry => ask.Query("campaignName") == "" || entry.Campaign.Text("name") == ask.Query("campaignName")).Select(entry => Status(ask.player, entry.Mission)),
        });
    }

    int Done(Player player, JsonNode mission)
        => mission.Text("period") == "daily" ? Used(player, "mission:" + mission.Text("name")).total : player.counts.GetValueOrDefault("mission:" + mission.Text("name"));

    bool IsFinished(Player player, JsonNode mission)
        => mission["limit"] is not null && Done(player, mission) >= mission.Int("limit") || mission["worldLimit"] is not null && Everyone.counts.GetValueOrDefault("mission:" + mission.Text("name")) >= mission.Int("worldLimit");

    bool IsLocked(Player player, JsonNode mission)
        => mission.Flag("locked") && !world.Missions.Any(entry => entry.Mission.Texts("unlocks").Contains(mission.Text("name")) && player.counts.ContainsKey("mission:" + entry.Mission.Text("name")));

    object Status(Player player, JsonNode mission) => new
    {
        _id = "mission-" + mission.Text("name"), name = mission.Text("name"), valid = true, locked = IsLocked(player, mission), personalCount = Done(player, mission), worldCount = Everyone.counts.GetValueOrDefault("mission:" + mission.Text("name")),
        completed = IsFinished(player, mission),
    };
}
