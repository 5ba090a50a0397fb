/*
 * Keeps what binds a player to the stars: membership, points, chosen figure, equipped settings and
 * rank. Club is the way in, as it returns the membership or creates it, and AddPoints, the routes
 * and the rewards in Giving rely on that. A membership lives in player.fans and its place in
 * player.fanOrder, and the two have to stay in step. Points only enter through AddPoints, which
 * feeds both the total and the week; claiming rewards moves club.stage forward and leaves the
 * points alone.
 */
namespace Streetlore.Server;

// The stars and those who love them.
partial class Calls
{
    const int PageOfRanks = 50;

    Star StarById(string id)
        => world.Fans.fans.Called(Named(id, "fan-")) ?? throw new Refused("no_such_fan", "找不到這位明星。", "There is no such star.");

    /// <summary>
    /// Creates the membership on first use, so merely choosing a figure or receiving points joins
    /// the club. The star must be known and have a default avatar, or this throws.
    /// </summary>
    Player.FanClub Club(Player player, string star)
    {
        if (player.fans.TryGetValue(star, out var club)) return club;
        // Membership reads player.fans for the names in this list, so a star must not stand here
        // without an entry there.
        player.fanOrder.Add(star);
        return player.fans[star] = new()
        {
            avatar = world.Fans.fans.Called(star)!.avatars.First(avatar => avatar.@default).name,
            since = Now,
            changed = Now,
        };
    }

    void AddPoints(Player player, string star, int points)
    {
        var club = Club(player, star);
        // Has to come before the points are added, so that they land in the week that BeginWeek
        // has prepared.
        BeginWeek(player, star, club);
        club.points += points;
        club.week += points;
        club.changed = Now;
    }

    /// <summary>
    /// DayOfWeek starts with Sunday as 0, and the shift makes Monday 0. Wednesday is 3, (3 + 6) % 7
    /// = 2, so two days back; Sunday gives 6 and belongs to the week before it.
    /// </summary>
    static DateTime MondayOf(DateTime day) => day.Date.AddDays(-(((int)day.DayOfWeek + 6) % 7));
    DateTime ThisWeek => MondayOf(CityTime);

    void Fans()
    {
        // The filter comes before the numbering, so sequence has no gaps where a star is no longer
        // known.
        On("GET /fans/playerFans", ask => new
        {
            fans = ask.player.fanOrder.Where(world.IsStar).Select((star, i) => Membership(ask.player, star, i)),
        });
        On("POST /fans/startFans", ask =>
        {
            foreach (var id in ask.body.Texts("fanIDs")) Club(ask.player, StarById(id).name);
            return null;
        });
        On("PUT /fans/setFans", ask =>
        {
            var stars = ask.body.Texts("fanIDs").Select(id => StarById(id).name).Distinct().ToList();
            // Moves the named stars to the front and keeps the rest in their order: A, B, C with C
            // sent becomes C, A, B. Stars the player has not joined are left out, and Distinct
            // drops the later repeats.
            if (ask.Text("type") == "")
                ask.player.fanOrder = [.. stars.Where(ask.player.fans.ContainsKey).Concat(ask.player.fanOrder).Distinct()];
            else
            {
                // Joins first, because Club adds to player.fans, which must not change while the
                // next loop walks through it.
                foreach (var star in stars) Club(ask.player, star);
                foreach (var (star, club) in ask.player.fans)
                    club.followed = ask.body.Flag("setVal") && stars.Contains(star);       // the list is the whole set
            }
            return null;
        });
        On("GET /avatars/playerAvatars", ask => new
        {
            avatars = OwnAvatars(ask.player).Select(avatar => new
            {
                _id = $"{ask.player.id}-{avatar}",
                ask.player.playerID,
                avatarID = "avatar-" + avatar,
                featured = ask.player.fans.Values.Any(club => club.avatar == avatar),
            }),
        });
        On("POST /avatars/edit", ask =>
        {
            var star = StarById(ask.Text("fanID"));
            var avatar = Named(ask.Text("avatarID"), "avatar-");
            if (star.avatars.All(own => own.name != avatar))
                throw new Refused("no_such_avatar", "找不到這個公仔。", "There is no such figure.");      // one may look at a shadow, too
            Club(ask.player, star.name).avatar = avatar;
            return null;
        });
        On("POST /fans/addPoints", ask =>
        {
            var uses = Today(ask.player, "dailyFansPoints");
            var points = ask.Int("points");
            // All or nothing: with 10 a day and 8 given, 3 are refused and not cut to 2.
            // Subtracting what was used, instead of adding to points, keeps a huge number from
            // overflowing.
            if (points < 1 || points > world.PerDay("dailyFansPoints") - uses.total)
                throw new Refused("limit_reached", "今天的心意已經滿了。", "That's all your love for today.");
            uses.total += points;
            AddPoints(ask.player, StarById(ask.Text("fanID")).name, points);
            return null;
        });
        On("POST /fans/claimPointsRewards", ask =>
        {
            var star = StarById(ask.Text("fanID"));
            var rewards = new Dictionary<string, int>();
            var club = Club(ask.player, star.name);
            // TakeWhile stops at the first stage out of reach, so the stages have to be listed by
            // rising points.
            var reached = star.pointsRewards.TakeWhile(stage => stage.points <= club.points).ToList();
            // club.stage is the number of stages already paid. At 2, with 4 reached, the third and
            // fourth are paid now.
            foreach (var stage in reached.Skip(club.stage))
                foreach (var (name, count) in stage.rewards) Count(rewards, name, count);
            // Never goes back, so a stage once paid is not paid again even if fewer count as
            // reached later.
            club.stage = Math.Max(club.stage, reached.Count);
            return new { rewards = Give(ask.player, rewards) };
        });
        On("PUT /fans/equipSettings", ask =>
        {
            // Anything but a true in the list counts as false.
            var wanted = ask.body.List("playerSettingVals").Select(value => value.GetValueKind() == System.Text.Json.JsonValueKind.True)
                .ToList();
            // Ids and values are matched by position, and an id without a value is taken off.
            // Clubs that do not own the setting are passed over.
            foreach (var (i, id) in ask.body.Texts("playerSettingIDs").Index())
                foreach (var club in ask.player.fans.Values.Where(club => club.settings.Contains(Named(id, "own-"))))
                    if (wanted.ElementAtOrDefault(i)) club.equipped.Add(Named(id, "own-"));
                    else club.equipped.Remove(Named(id, "own-"));
            return null;
        });
        On("GET /fans/playerRanking", ask =>
        {
            var star = StarById(ask.Query("fanID")).name;
            var fans = ask.Query("type") == "week" ? FansOf(star, ThisWeek, CityTime) : FansOf(star);
            // The last rank the client already has. Missing, unreadable or negative, it becomes 0
            // and the page starts at rank 1; with 50 it starts at 51.
            var last = int.TryParse(ask.Query("lastRank"), out var number) ? Math.Max(0, number) : 0;
            var place = fans.PlaceOf(fans.Of(_store.Players.GetValueOrDefault(ask.player.id)));
            return new
            {
                playerRank = place > 0 ? place : -1,
                ranking = fans.Page(last, PageOfRanks).Select(one => Face(one, ask.language)).Select((fan, i) => new
                {
                    _id = $"{star}-{last + i + 1}",
                    fanID = "fan-" + star,
                    playerID = fan.Id,
                    rank = last + i + 1,
                    index = last + i + 1,
                    points = fan.Points,
                    name = fan.Name,
                    profileImage = fan.Picture == "" ? "icons/user" : fan.Picture,
                }),
            };
        });
    }

    /// <summary>Everybody has the usual figure of each star; the others are items.</summary>
    IEnumerable<string> OwnAvatars(Player player)
        => from star in world.Stars
           from avatar in star.avatars
           where avatar.item == "" || player.items.ContainsKey(avatar.item)
           select avatar.name;

    /// <summary>
    /// Expects the player to have joined the star, as the lookup throws otherwise. The rank is
    /// found by asking the star's full ranking for the place of these points and this playerID.
    /// </summary>
    object Membership(Player player, string star, int order)
    {
        var club = player.fans[star];
        return new
        {
            _id = $"{player.id}-{star}",
            player.playerID,
            fanID = "fan-" + star,
            bookmarked = club.followed,
            favorited = false,
            club.points,
            rank = FansOf(star).PlaceOf(new(club.points, player.playerID)),
            sequence = order,
            createdAt = club.since,
            updatedAt = club.changed,
            avatarID = "avatar-" + club.avatar,
            level = club.stage,
            levelName = $"{club.stage}",
            lastPointsRewardStage = club.stage,
            lastChatID = _store.Find<Chat>(star)?.lines.LastOrDefault()?.id ?? "",
            lastContentID = NewestOf(player, world.Fans.fans.Called(star)!),
            fansSettings = club.settings.Select(setting => new
            {
                _id = "own-" + setting,
                equipped = club.equipped.Contains(setting),
                fansSettingID = "setting-" + setting,
            }),
        };
    }
}
