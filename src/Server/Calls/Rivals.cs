namespace Streetlore.Server;

// Neighbours play along: somebody is always to be overtaken, and somebody comes up from behind.
partial class Calls
{
    const int DaysOfAWeek = 7;

    List<Rival> Rivals => world.Fans.rankings;
    const string Neighbour = "neighbour-";

    IEnumerable<Standing> Neighbours(Func<int, int> points) => Rivals.Select((_, i) => new Standing(points(i), $"{Neighbour}{i}"));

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
        => FansOf(star, club.weekOf, club.weekOf.AddDays(DaysOfAWeek)).PlaceOf(new(club.week, player.playerID));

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

    /// <summary>Neighbours who know a stage come near the score that pays a bonus there, some not quite, some beyond.</summary>
    static int ScoreOf(int rival, Stage stage)
    {
        var bonus = stage.bonus?.score ?? 0;
        var step = Math.Max(5, bonus / 80);                  // nobody's score is an odd number
        var luck = new Dice((ulong)rival).For(stage.order);
        return luck.Throw(0) <= 0.4 ? (int)(bonus * luck.Throw(1, 0.45, 1.25)) / step * step : 0;
    }
}
