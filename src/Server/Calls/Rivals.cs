namespace Streetlore.Server;

// Neighbours play along: somebody is always to be overtaken, and somebody comes up from behind.
partial class Calls
{
    const int DaysOfAWeek = 7;

    List<Rival> Rivals => world.Fans.rankings;
    static string RivalId(int rival) => $"neighbour-{rival}";

    /// <summary>What neighbours show instead of their face.</summary>
    static readonly string[] FondOf = ["milk_tea", "egg_tart", "goldfish", "lotus_bun", "red_lantern", "bouncy_ball", "tram_token"];

    static string PictureOf(Rival rival) => "model:" + FondOf[rival.points % FondOf.Length];

    // ---- for a star

    /// <summary>All cheers of a day, and the right answer to its question.</summary>
    int PointsOfAFullDay => world.PerDay("dailyFansPoints") + world.Rules.quizReward["fans"];

    /// <summary>
    /// What a neighbour has brought together for a star in the week from that Monday on. Most take it easy, and a few are
    /// busier than a player who misses nothing; these are others each week. Everybody comes once a day, at an hour of their own.
    /// </summary>
    int WeekOf(int rival, int star, DateTime monday, DateTime until)
    {
        var luck = new Dice((ulong)rival).For(star, monday.Ticks);
        var zeal = luck.Throw(0);
        var pointsADay = PointsOfAFullDay * (0.05 + 1.4 * Math.Pow(zeal, 3));
        var points = 0.0;
        for (var day = 0; day < DaysOfAWeek; day++)
        {
            var comesAt = monday.AddDays(day).AddHours(luck.Throw(2 * day + 1, 7, 23));
            if (comesAt <= until) points += pointsADay * luck.Throw(2 * day + 2, 0.6, 1.4);
        }
        return (int)points;
    }

    /// <summary>Neighbours have cheered for years. What they add counts from the week in which the first player came.</summary>
    int SinceEver(int rival, int star, DateTime firstMonday)
    {
        var fondness = new Dice((ulong)rival).For(star).Throw(0, 0.3, 1);
        var points = (int)(Rivals[rival].points * fondness);
        for (var monday = firstMonday; monday <= ThisWeek; monday = monday.AddDays(DaysOfAWeek))
            points += WeekOf(rival, star, monday, CityTime);
        return points;
    }

    /// <summary>A new week starts at nothing, and whoever was among the first three of the old one gets a letter.</summary>
    void BeginWeek(Player player, string star, Player.FanClub club)
    {
        if (club.weekOf == ThisWeek) return;
        var place = club.week > 0 ? PlaceInWeek(player, star, club) : 0;
        var prizes = world.Rules.weekPrizes.ToList();
        if (place >= 1 && place <= prizes.Count) ThankForWeek(player, star, place, prizes[place - 1]);
        club.lastWeekOf = club.weekOf;
        club.lastWeek = club.week;
        club.weekOf = ThisWeek;
        club.week = 0;
    }

    int PlaceInWeek(Player player, string star, Player.FanClub club)
        => 1 + Fans(star, club.weekOf, club.weekOf.AddDays(DaysOfAWeek)).Count(IsBefore(player, club.week));

    void ThankForWeek(Player player, string star, int place, Amounts prize)
    {
        var letter = world.Fans.fans.Called(star)!.weekLetter.Both();
        string Write(string text) => text.Replace("{{place}}", $"{place}");
        player.gifts.Add(new()
        {
            id = NewId(),
            name = "week_" + star,
            zh = Write(letter.zh),
            en = Write(letter.en),
            rewards = new(prize),
            until = Now.AddDays(world.Rules.weekPrizeDays),
        });
    }

    // ---- in an adventure

    /// <summary>The best that somebody has done there.</summary>
    sealed record Score(string Id, int Best, string Name, string Picture, string Gender = "");

    /// <summary>Of the adventure at a place on the map, where there is one.</summary>
    List<Score> ScoresAt(string point, int most, string language)
        => world.Stages.stages.Called(Named(Named(point, "point-"), "stage-")) is { } stage ? Best(stage, most, language) : [];

    /// <summary>Neighbours who know a stage come near the score that pays a bonus there, some not quite, some beyond.</summary>
    IEnumerable<(int Rival, int Best)> ScoresOfRivals(Stage stage)
    {
        var bonus = stage.bonus?.score ?? 0;
        var step = Math.Max(5, bonus / 80);                  // nobody's score is an odd number
        for (var i = 0; i < Rivals.Count; i++)
        {
            var luck = new Dice((ulong)i).For(stage.order);
            if (bonus > 0 && luck.Throw(0) <= 0.4) yield return (i, (int)(bonus * luck.Throw(1, 0.45, 1.25)) / step * step);
        }
    }

    Score ScoreOf(Glimpse player, Stage stage) => new(player.playerID, player.BestIn(stage.name), player.name, Url(player.picture), player.gender);

    /// <summary>The best of all, players and neighbours together.</summary>
    List<Score> Best(Stage stage, int most, string language)
    {
        Score Neighbour((int Rival, int Best) own) => new(RivalId(own.Rival), own.Best, Rivals[own.Rival].In(language), PictureOf(Rivals[own.Rival]));
        static int Order((string Id, int Best) one, (string Id, int Best) other)
            => one.Best != other.Best ? other.Best.CompareTo(one.Best) : string.CompareOrdinal(one.Id, other.Id);
        var players = First(most, _store.Crowd.WhoPlayed(stage.name), (one, other)
            => Order((one.Player.playerID, one.Best), (other.Player.playerID, other.Best)));
        var scores = players.Select(entry => ScoreOf(entry.Player, stage)).Concat(ScoresOfRivals(stage).Select(Neighbour));
        return First(most, scores, (one, other) => Order((one.Id, one.Best), (other.Id, other.Best)));
    }

    /// <summary>The first ones in an order, without putting all the others into theirs.</summary>
    static List<T> First<T>(int most, IEnumerable<T> all, Comparison<T> order)
    {
        var found = new PriorityQueue<T, T>(Comparer<T>.Create((one, other) => order(other, one)));
        foreach (var one in all)
            if (found.Count < most) found.Enqueue(one, one);
            else if (most > 0 && order(one, found.Peek()) < 0) found.EnqueueDequeue(one, one);
        var list = found.UnorderedItems.Select(entry => entry.Element).ToList();
        list.Sort(order);
        return list;
    }

    /// <summary>What a player has done there, and the place that this has among all.</summary>
    (Score Own, int Place)? OwnScore(Player player, Stage stage)
    {
        var best = player.stages.GetValueOrDefault(stage.name)?.best ?? 0;
        if (best == 0) return null;
        bool IsBefore(string id, int other) => other > best || other == best && string.CompareOrdinal(id, player.playerID) < 0;
        var before = _store.Crowd.WhoPlayed(stage.name).Count(other => other.Player.id != player.id && IsBefore(other.Player.playerID, other.Best))
            + ScoresOfRivals(stage).Count(rival => IsBefore(RivalId(rival.Rival), rival.Best));
        return (ScoreOf(Store.GlimpseOf(player), stage), before + 1);
    }
}
