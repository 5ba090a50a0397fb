namespace Streetlore.Server;

// The stars and those who love them.
partial class Calls
{
    const int PageOfRanks = 50;

    Star StarById(string id)
        => world.Fans.fans.Called(Named(id, "fan-")) ?? throw new Refused("no_such_fan", "找不到這位明星。", "There is no such star.");

    Player.FanClub Club(Player player, string star)
    {
        if (player.fans.TryGetValue(star, out var club)) return club;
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
        BeginWeek(player, star, club);
        (club.points, club.week, club.changed) = (club.points + points, club.week + points, Now);
    }

    static DateTime MondayOf(DateTime day) => day.Date.AddDays(-(((int)day.DayOfWeek + 6) % 7));
    DateTime ThisWeek => MondayOf(CityTime);

    void Fans()
    {
        On("GET /fans/playerFans", ask => new { fans = ask.player.fanOrder.Select((star, i) => Membership(ask.player, star, i)) });
        On("POST /fans/startFans", ask =>
        {
            foreach (var id in ask.body.Texts("fanIDs")) Club(ask.player, StarById(id).name);
            return null;
        });
        On("PUT /fans/setFans", ask =>
        {
            var stars = ask.body.Texts("fanIDs").Select(id => StarById(id).name).Distinct().ToList();
            if (ask.Text("type") == "")
                ask.player.fanOrder = [.. stars.Where(ask.player.fans.ContainsKey).Concat(ask.player.fanOrder).Distinct()];
            else
            {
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
            var (star, avatar) = (StarById(ask.Text("fanID")), Named(ask.Text("avatarID"), "avatar-"));
            if (star.avatars.All(own => own.name != avatar))
                throw new Refused("no_such_avatar", "找不到這個公仔。", "There is no such figure.");      // one may look at a shadow, too
            Club(ask.player, star.name).avatar = avatar;
            return null;
        });
        On("POST /fans/addPoints", ask =>
        {
            var (uses, points) = (Today(ask.player, "dailyFansPoints"), ask.Int("points"));
            if (points < 1 || points > world.PerDay("dailyFansPoints") - uses.total)
                throw new Refused("limit_reached", "今天的心意已經滿了。", "That's all your love for today.");
            uses.total += points;
            AddPoints(ask.player, StarById(ask.Text("fanID")).name, points);
            return null;
        });
        On("POST /fans/claimPointsRewards", ask =>
        {
            var (star, rewards) = (StarById(ask.Text("fanID")), new Dictionary<string, int>());
            var club = Club(ask.player, star.name);
            var reached = star.pointsRewards.TakeWhile(stage => stage.points <= club.points).ToList();
            foreach (var stage in reached.Skip(club.stage))
                foreach (var (name, count) in stage.rewards) Count(rewards, name, count);
            club.stage = Math.Max(club.stage, reached.Count);
            return new { rewards = Give(ask.player, rewards) };
        });
        On("PUT /fans/equipSettings", ask =>
        {
            var wanted = ask.body.List("playerSettingVals").Select(value => value.GetValueKind() == System.Text.Json.JsonValueKind.True)
                .ToList();
            foreach (var (i, id) in ask.body.Texts("playerSettingIDs").Index())
                foreach (var club in ask.player.fans.Values.Where(club => club.settings.Contains(Named(id, "own-"))))
                    if (wanted.ElementAtOrDefault(i)) club.equipped.Add(Named(id, "own-"));
                    else club.equipped.Remove(Named(id, "own-"));
            return null;
        });
        On("GET /fans/playerRanking", ask =>
        {
            var (star, isWeek) = (StarById(ask.Query("fanID")).name, ask.Query("type") == "week");
            var everybody = isWeek ? Fans(star, ThisWeek, CityTime) : Fans(star);
            var all = everybody.OrderByDescending(fan => fan.Points).ThenBy(fan => fan.Id, StringComparer.Ordinal).ToList();
            var last = int.TryParse(ask.Query("lastRank"), out var number) ? Math.Max(0, number) : 0;
            return new
            {
                playerRank = all.FindIndex(fan => fan.Id == ask.player.playerID) is >= 0 and var own ? own + 1 : -1,
                ranking = all.Index().Skip(last).Take(PageOfRanks).Select(entry => new
                {
                    _id = $"{star}-{entry.Index + 1}",
                    fanID = "fan-" + star,
                    playerID = entry.Item.Id,
                    rank = entry.Index + 1,
                    index = entry.Index + 1,
                    points = entry.Item.Points,
                    name = entry.Item.Name(ask.language),
                    profileImage = entry.Item.Picture(),
                }),
            };
        });
    }

    /// <summary>One who cheers. Only few of them are ever shown, so name (in a language) and picture are made when somebody asks.</summary>
    readonly record struct Fan(string Id, int Points, Func<string, string> Name, Func<string> Picture);

    Fan FanOf(Player player, int points)
        => new(player.playerID, points, _ => player.name, () => player.picture == "" ? "icons/user" : Url(player.picture));

    static Fan FanOf(Rival neighbour, int number, int points)
        => new(RivalId(number), points, language => neighbour.In(language), () => PictureOf(neighbour));

    IEnumerable<(Player Player, Player.FanClub Club)> PlayersOf(string star)
        => from player in _store.All<Player>() where !player.off && player.fans.ContainsKey(star) select (player, player.fans[star]);

    int NumberOf(string star) => world.Stars.Index().First(entry => entry.Item.name == star).Index;

    /// <summary>All who have ever cheered for a star, in no order.</summary>
    IEnumerable<Fan> Fans(string star)
    {
        var (players, number) = (PlayersOf(star).ToList(), NumberOf(star));
        var firstWeek = players.Count > 0 ? MondayOf(InCity(players.Min(entry => entry.Club.since))) : ThisWeek;
        return Rivals.Select((neighbour, i) => FanOf(neighbour, i, SinceEver(i, number, firstWeek)))
            .Concat(players.Where(entry => entry.Club.points > 0).Select(entry => FanOf(entry.Player, entry.Club.points)));
    }

    /// <summary>All who have cheered for a star in the week from that Monday on, in no order.</summary>
    IEnumerable<Fan> Fans(string star, DateTime monday, DateTime until)
    {
        var number = NumberOf(star);
        static int PointsIn(Player.FanClub club, DateTime week)
            => club.weekOf == week ? club.week : club.lastWeekOf == week ? club.lastWeek : 0;
        return Rivals.Select((neighbour, i) => FanOf(neighbour, i, WeekOf(i, number, monday, until)))
            .Concat(PlayersOf(star).Select(entry => FanOf(entry.Player, PointsIn(entry.Club, monday)))).Where(fan => fan.Points > 0);
    }

    static Func<Fan, bool> IsBefore(Player player, int points)
        => fan => fan.Points > points || fan.Points == points && string.CompareOrdinal(fan.Id, player.playerID) < 0;

    /// <summary>The place of a player among all who cheer, found without lining them up; 0 without a point.</summary>
    int Rank(Player player, string star)
    {
        var points = player.fans[star].points;
        return points > 0 ? Fans(star).Count(IsBefore(player, points)) + 1 : 0;
    }

    /// <summary>Everybody has the usual figure of each star; the others are items.</summary>
    IEnumerable<string> OwnAvatars(Player player)
        => from star in world.Stars
           from avatar in star.avatars
           where avatar.item == "" || player.items.ContainsKey(avatar.item)
           select avatar.name;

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
            rank = Rank(player, star),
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
