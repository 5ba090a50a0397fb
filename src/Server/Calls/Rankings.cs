namespace Streetlore.Server;

// Who is how far: for a star, in a week, or in an adventure. Players and neighbours stand in one order.
partial class Calls
{
    /// <summary>Somebody in a ranking, as others see them.</summary>
    sealed record Contender(string Id, int Points, string Name, string Picture, string Gender = "");

    sealed class Ladder(Ranking players, IEnumerable<Standing> neighbours)
    {
        readonly List<Standing> _neighbours = [.. neighbours.Where(one => one.Points > 0)];

        public Standing Of(Glimpse? player) => players.Of(player);

        /// <returns>0 without points.</returns>
        public int PlaceOf(Standing one)
            => one.Points > 0 ? 1 + players.CountBefore(one) + _neighbours.Count(other => other.CompareTo(one) < 0) : 0;

        /// <summary>Neighbours are few: before a page stand all of them at most, and else players.</summary>
        public IEnumerable<Standing> Page(int after, int size)
        {
            after = Math.Min(after, players.Count + _neighbours.Count);
            var first = Math.Max(0, after - _neighbours.Count);
            return players.Places(first, after - first + size).Concat(_neighbours).Order().Skip(after - first).Take(size);
        }
    }

    Contender Face(Standing one, string language)
    {
        if (_store.Crowd.OwnerOf(one.PlayerID) is { } player)
            return new(one.PlayerID, one.Points, player.name, Url(player.picture), player.gender);
        var rival = Rivals[int.Parse(Named(one.PlayerID, Neighbour))];
        return new(one.PlayerID, one.Points, rival.In(language), PictureOf(rival));
    }

    int NumberOf(string star) => world.Stars.FindIndex(one => one.name == star);

    /// <summary>All who have ever cheered for a star.</summary>
    Ladder FansOf(string star)
    {
        var number = NumberOf(star);
        var firstWeek = MondayOf(InCity(_store.Crowd.FirstFanOf(star) ?? Now));
        return new(_store.Crowd.OfFans(star), Neighbours(rival => SinceEver(rival, number, firstWeek)));
    }

    /// <summary>All who have cheered for a star in the week from that Monday on.</summary>
    Ladder FansOf(string star, DateTime monday, DateTime until)
    {
        var number = NumberOf(star);
        return new(_store.Crowd.OfFans(star, monday), Neighbours(rival => WeekOf(rival, number, monday, until)));
    }

    /// <summary>All who have a score in a stage.</summary>
    Ladder ScoresIn(Stage stage) => new(_store.Crowd.InStage(stage.name), Neighbours(rival => ScoreOf(rival, stage)));

    /// <summary>The best of an adventure.</summary>
    List<Contender> Best(Stage stage, int most, string language) => [.. ScoresIn(stage).Page(0, most).Select(one => Face(one, language))];
}
