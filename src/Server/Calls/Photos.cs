/*
 * Runs photo campaigns: lists them and their missions, takes pictures in, and pays for them after
 * a wait. No timer is involved: Look settles a pending snap when a route next asks about its
 * mission, so the routes that show or change a snap go through it first. A submission makes a snap
 * "pending", Look turns that into "approved" or "rejected", and a reset clears a rejection.
 * Check-ins at places are separate and pay once per player.
 */
namespace Streetlore.Server;

// Photo walks: a hen looks at what players send, and takes her time.
partial class Calls
{
    void Photos()
    {
        On("GET /merchants/snapCampaigns", _ => new
        {
            campaigns = world.Campaigns.photoCampaigns.Select(campaign => new
            {
                _id = "snap-" + campaign.name,
                name = campaign.name,
                displayName = campaign.Both(),
                description = campaign.about.Both(),
                terms = campaign.terms.Both(),
                startDate = "",
                endDate = WorldData.OpenUntil(Now, campaign.endDays),
                image = WorldData.Picture(campaign.model),
                sequence = campaign.order,
                fanCategory = "",
            }),
        });
        On("GET /merchants/snapMissions", ask =>
        {
            var campaign = world.Campaigns.photoCampaigns.Called(Named(ask.Query("campaignID"), "snap-"))
                ?? throw new Refused("no_such_campaign", "找不到這個活動。", "There is no such campaign.");
            return new { missions = campaign.missions.Select(mission => PhotoMission(ask.player, campaign, mission, ask.language)) };
        });
        On("POST /merchants/submitSnap", ask =>
        {
            var mission = PhotoMissionById(ask.Text("snapMissionID"));
            // Settles the last submission first, so one whose wait is over no longer blocks this
            // one and, if approved, already counts toward the limit.
            var snap = Look(ask.player, mission);
            var pictures = ask.body.Texts("imageURLs").Select(OwnPicture).ToList();
            if (pictures.Count is 0 or > 10) throw new Refused("no_picture", "還沒有照片。", "There is no picture yet.");
            if (snap.status == "pending") throw new Refused("still_looking", "評審還在看上一張。", "The judge is still looking at the last one.");
            if (snap.count >= mission.limit) throw new Refused("limit_reached", "這個任務已經完成了。", "This mission is done.");
            snap.status = "pending";
            // The judge's wait runs from here. The count has not moved: it rises on approval, so a
            // rejected try costs none of the limit.
            snap.at = Now;
            snap.pictures = pictures;
            return null;
        });
        On("POST /merchants/resetSnap", ask =>
        {
            var snap = Look(ask.player, PhotoMissionById(ask.Text("snapMissionID")));
            // Only a rejected snap is cleared; a pending or approved one stays as it is.
            if (snap.status == "rejected") (snap.status, snap.pictures) = ("", []);
            return null;
        });
        On("POST /game/snapCheckin", ask =>
        {
            var place = world.Campaigns.checkIns.Called(Named(ask.Text("snapCheckinID"), "checkin-"))
                ?? throw new Refused("no_such_place", "找不到這個地方。", "There is no such place.");
            // Add is true on the first check-in only; a later one gets the same kind of answer
            // with no rewards in it.
            return Result(ask.player, ask.player.done.Add("checkin:" + place.name) ? Give(ask.player, place.rewards) : [], [], [], null,
                Points(ask.player));
        });
    }

    /// <summary>
    /// Takes the first match across all campaigns, and snaps are stored by mission name alone, so a
    /// name has to be unique among all of them.
    /// </summary>
    PhotoMission PhotoMissionById(string id)
        => world.Campaigns.photoCampaigns.SelectMany(campaign => campaign.missions)
            .FirstOrDefault(mission => mission.name == Named(id, "photo-"))
            ?? throw new Refused("no_such_mission", "找不到這個任務。", "There is no such mission.");

    /// <summary>
    /// How far a photo mission is. After some minutes the judge has looked, and the player is paid. She never praises the
    /// same picture twice.
    /// </summary>
    Player.Snap Look(Player player, PhotoMission mission)
    {
        var name = mission.name;
        if (!player.snaps.TryGetValue(name, out var snap)) player.snaps[name] = snap = new() { at = Now };
        // What is not pending is returned unchanged, so each submission is judged once. With
        // photoMinutes at 10, pictures sent at 12:00 are still pending at 12:05 and are judged by
        // the first call after the wait, be it at 12:11 or a week later.
        if (snap.status != "pending" || IsWithin(TimeSpan.FromMinutes(world.Rules.photoMinutes), snap.at)) return snap;
        string Mark(string picture) => "praised:" + picture;
        // One picture praised before, in whichever mission, rejects the whole set. The new ones
        // among them are not marked, so they can be sent again.
        if (snap.pictures.Any(picture => player.done.Contains(Mark(picture))))
        {
            snap.status = "rejected";
            return snap;
        }
        // Marks every picture of the set, so none of them can earn this player a second approval
        // later.
        player.done.UnionWith(snap.pictures.Select(Mark));
        snap.status = "approved";
        snap.count++;
        // Payment goes by post, since the verdict may fall while the player is only looking. The
        // rewards are a copy, because claiming takes them out of the gift.
        player.gifts.Add(new()
        {
            id = NewId(),
            name = "photo",
            zh = $"評審喜歡你的照片：{mission.zh}",
            en = $"The judge likes your picture: {mission.en}",
            rewards = new(mission.rewards),
            until = Now.AddDays(30),
        });
        return snap;
    }

    object PhotoMission(Player player, PhotoCampaign campaign, PhotoMission mission, string language)
    {
        // Looking comes first, so the status, count and note below already carry a verdict that
        // has just fallen.
        var snap = Look(player, mission);
        // The answer describes a single reward, so the first stands for all, though the gift holds
        // the whole set. With no reward at all, First throws.
        var reward = WorldData.Rewards(mission.rewards).First();
        var note = snap.status switch { "approved" => mission.note, "rejected" => campaign.seen, _ => null };
        return new
        {
            _id = "photo-" + mission.name,
            name = mission.name,
            displayName = mission.Both(),
            description = mission.about.Both(),
            rewardCount = reward.count,
            reward.rewardType,
            reward.rewardID,
            personalLimit = mission.limit,
            personalCount = snap.count,
            galleryEnabled = true,
            cameraEnabled = true,
            multipleEnabled = false,                        // each place in the form takes one picture
            merchantID = "",
            snap.status,
            note = note.In(language),
            imageURLs = snap.pictures.Select(Url),
            structure = (mission.form ?? campaign.form).Select(field => new
            {
                type = field.type,
                name = field.name,
                title = field.title.Both(),
                description = new Both("", ""),
                externalCheck = false,
                optional = field.optional,
                multiple = field.many,
                list = field.choices.Select(choice => new { id = choice.id, name = choice.In(language) }),
            }),
        };
    }
}
