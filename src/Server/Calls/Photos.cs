using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Photo walks: a hen looks at what players send, and takes her time.
partial class Calls
{
    void Photos()
    {
        On("GET /merchants/snapCampaigns", _ => new
        {
            campaigns = world["campaigns"].List("photoCampaigns").Select(campaign => new
            {
                _id = "snap-" + campaign.Text("name"), name = campaign.Text("name"), displayName = campaign.Both(), description = campaign["about"].Both(), terms = campaign["terms"].Both(), startDate = "",
                endDate = WorldData.OpenUntil(Now, campaign.Int("endDays", 30)), image = WorldData.Picture(campaign), sequence = campaign.Int("order"), fanCategory = "",
            }),
        });
        On("GET /merchants/snapMissions", ask =>
        {
            var campaign = world.Find("campaigns", "photoCampaigns", Named(ask.Query("campaignID"), "snap-")) ?? throw new Refused("no_such_campaign", "找不到這個活動。", "There is no such campaign.");
            return new { missions = campaign.List("missions").Select(mission => PhotoMission(ask.player, campaign, mission, ask.language)) };
        });
        On("POST /merchants/submitSnap", ask =>
        {
            var mission = PhotoMissionById(ask.Text("snapMissionID"));
            var snap = Look(ask.player, mission);
            var pictures = ask.body.Texts("imageURLs").Select(OwnPicture).ToList();
            if (pictures.Count is 0 or > 10) throw new Refused("no_picture", "還沒有照片。", "There is no picture yet.");
            if (snap.status == "pending") throw new Refused("still_looking", "評審還在看上一張。", "The judge is still looking at the last one.");
            if (snap.count >= mission.Int("limit", 1)) throw new Refused("limit_reached", "這個任務已經完成了。", "This mission is done.");
            (snap.status, snap.at, snap.pictures) = ("pending", Now, pictures);
            return null;
        });
        On("POST /merchants/resetSnap", ask =>
        {
            var snap = Look(ask.player, PhotoMissionById(ask.Text("snapMissionID")));
            if (snap.status == "rejected") (snap.status, snap.pictures) = ("", []);
            return null;
        });
        On("POST /game/snapCheckin", ask =>
        {
            var place = world.Find("campaigns", "checkIns", Named(ask.Text("snapCheckinID"), "checkin-")) ?? throw new Refused("no_such_place", "找不到這個地方。", "There is no such place.");
            return Result(ask.player, ask.player.done.Add("checkin:" + place.Text("name")) ? Give(ask.player, WorldData.Amounts(place["rewards"])) : [], [], [], null, Points(ask.player));
        });
    }

    JsonNode PhotoMissionById(string id)
        => world["campaigns"].List("photoCampaigns").SelectMany(campaign => campaign.List("missions")).FirstOrDefault(mission => mission.Text("name") == Named(id, "photo-")) ?? throw new Refused("no_such_mission", "找不到這個任務。", "There is no such mission.");

    /// <summary>How far a photo mission is. After some minutes the judge has looked, and the player is paid.</summary>
    Player.Snap Look(Player player, JsonNode mission)
    {
        var name = mission.Text("name");
        if (!player.snaps.TryGetValue(name, out var snap)) player.snaps[name] = snap = new() { at = Now };
        if (snap.status != "pending" || IsWithin(TimeSpan.FromMinutes(world.Rules.Int("photoMinutes")), snap.at)) return snap;
        (snap.status, snap.count) = ("approved", snap.count + 1);
        player.gifts.Add(new() { id = NewId(), name = "photo", zh = $"評審喜歡你的照片：{mission.Text("zh")}", en = $"The judge likes your picture: {mission.Text("en")}", rewards = WorldData.Amounts(mission["rewards"]), until = Now.AddDays(30) });
        return snap;
    }

    object PhotoMission(Player player, JsonNode campaign, JsonNode mission, string language)
    {
        var (snap, reward) = (Look(player, mission), WorldData.Rewards(mission["rewards"]).First());
        var isStory = snap.status != "" && snap.pictures.Count == 0;            // judged before the player came: only then the judge has left a note
        return new
        {
            _id = "photo-" + mission.Text("name"), name = mission.Text("name"), displayName = mission.Both(), description = mission["about"].Both(), rewardCount = reward.count, reward.rewardType, reward.rewardID,
            personalLimit = mission.Int("limit", 1), personalCount = snap.count, galleryEnabled = true, cameraEnabled = true, multipleEnabled = true, merchantID = "", snap.status,
            note = isStory ? mission["note"].Text(language) : "", imageURLs = snap.pictures.Select(Url),
            structure = (mission["form"] is null ? campaign : mission).List("form").Select(field => new
            {
                type = field.Text("type"), name = field.Text("name"), title = field["title"].Both(), description = new Both("", ""), externalCheck = false, optional = field.Flag("optional"), multiple = field.Int("many", 1),
                list = field.List("choices").Select(choice => new { id = choice.Text("id"), name = choice.Text(language) }),
            }),
        };
    }
}
