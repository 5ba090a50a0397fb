/*
 * Lets a player complete missions and reports how each one stands. Missions() registers both
 * routes, and both describe a mission through Status, which relies on IsLocked, IsFinished and
 * Done. These read counters under one key, "mission:" plus the name: one for the player's day, one
 * for the player's whole time, one for everyone. Completing a mission moves all three, and that is
 * what closes limits and opens the missions behind it.
 */
namespace Streetlore.Server;

// What the neighbours ask for, and what they give in return.
partial class Calls
{
    void Missions()
    {
        On("POST /game/completeMission", ask =>
        {
            var player = ask.player;
            var name = Named(ask.Text("missionID"), "mission-");
            var (campaign, mission) = world.Missions.FirstOrDefault(entry => entry.Mission.name == name);
            if (mission is null) throw new Refused("no_such_mission", "找不到這個任務。", "There is no such mission.");
            if (IsLocked(player, mission)) throw new Refused("mission_locked", "先完成前一個任務。", "Finish the one before it first.");
            if (mission.members.FirstOrDefault(partner => !player.partners.Contains(partner)) is { } club)
                throw new Refused("linkMerchant_" + club, "這是會員任務。", "This one is for members.");
            if (IsFinished(player, mission)) throw new Refused("limit_reached", "這個任務已經完成了。", "This mission is done.");
            // The refusals above come before this, so a refused player has paid nothing; an
            // exception here leaves the counters as they were.
            Take(player, mission.needs);
            Today(player, "mission:" + name).total++;
            Count(player.counts, "mission:" + name);
            Count(Everyone.counts, "mission:" + name);
            return new
            {
                rewards = Give(player, mission.rewards),
                missions = campaign.missions.Select(entry => Status(player, entry)),
                inventory = Inventory(player),
                unlocked = campaign.missions.Where(entry => mission.unlocks.Contains(entry.name)).Select(entry => new
                {
                    _id = "mission-" + entry.name,
                    name = entry.name,
                    displayName = entry.Both(),
                    campaignName = campaign.name,
                }),
            };
        });
        On("GET /game/missionStatus", ask => new
        {
            missions = world.Missions.Where(entry => ask.Query("campaignName") == "" || entry.Campaign.name == ask.Query("campaignName"))
                .Select(entry => Status(ask.player, entry.Mission)),
        });
    }

    int Done(Player player, Mission mission)
        => mission.period == MissionPeriod.daily
            ? Used(player, "mission:" + mission.name).total : player.counts.GetValueOrDefault("mission:" + mission.name);

    /// <summary>
    /// A limit of null never closes a mission. With limit 3, the third completion brings Done to 3
    /// and a fourth is refused. worldLimit counts everybody, so it can close a mission this player
    /// has never done.
    /// </summary>
    bool IsFinished(Player player, Mission mission)
        => mission.limit is not null && Done(player, mission) >= mission.limit
            || mission.worldLimit is not null && Everyone.counts.GetValueOrDefault("mission:" + mission.name) >= mission.worldLimit;

    /// <summary>
    /// One completed mission that names this one in its unlocks is enough. The lifetime counts are
    /// asked, not the day's, so a daily mission done once keeps open what it unlocked.
    /// </summary>
    bool IsLocked(Player player, Mission mission)
        => mission.locked && !world.Missions.Any(entry => entry.Mission.unlocks.Contains(mission.name)
            && player.counts.ContainsKey("mission:" + entry.Mission.name));

    object Status(Player player, Mission mission) => new
    {
        _id = "mission-" + mission.name,
        name = mission.name,
        valid = true,
        locked = IsLocked(player, mission),
        personalCount = Done(player, mission),
        worldCount = Everyone.counts.GetValueOrDefault("mission:" + mission.name),
        completed = IsFinished(player, mission),
    };
}
