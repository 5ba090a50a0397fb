namespace Streetlore.Server;

/// <summary>
/// What others can know of all players: by their ids, by what belongs to them, and in the order of their points.
/// So nobody has to ask everyone.
/// </summary>
public sealed class Crowd
{
    readonly Dictionary<string, Glimpse> _players = [];
    readonly Dictionary<string, Glimpse> _owners = new(StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<string, DateTime> _firstFans = [];
    readonly Dictionary<string, Ranking> _rankings = [];

    public IReadOnlyDictionary<string, Glimpse> players => _players;

    /// <summary>To whom a number, a room, the code of its door or a hidden chest belongs.</summary>
    public Glimpse? OwnerOf(string what) => _owners.GetValueOrDefault(what);

    static IEnumerable<string> BelongingsOf(Glimpse player)
    {
        yield return player.playerID;
        foreach (var room in player.rooms)
        {
            yield return room.id;
            yield return room.code;
        }
        foreach (var treasure in player.treasures) yield return treasure.id;
    }

    /// <summary>When somebody cheered for a star for the first time.</summary>
    public DateTime? FirstFanOf(string star) => _firstFans.TryGetValue(star, out var since) ? since : null;

    // ---- in order: each ranking is made when somebody asks for it

    public Ranking InStage(string stage) => InOrder($"stage {stage}", player => player.stages.GetValueOrDefault(stage)?.best ?? 0);
    public Ranking OfFans(string star) => InOrder($"star {star}", player => player.fans.GetValueOrDefault(star)?.points ?? 0);
    public Ranking OfFans(string star, DateTime monday)
        => InOrder($"star {star} {monday:yyyy-MM-dd}", player => player.fans.GetValueOrDefault(star)?.PointsIn(monday) ?? 0);

    Ranking InOrder(string name, Func<Glimpse, int> points)
    {
        const int Most = 200;                               // there is a new one for each week
        if (_rankings.TryGetValue(name, out var known)) return known;
        if (_rankings.Count >= Most) _rankings.Clear();
        return _rankings[name] = new(_players.Values, points);
    }

    // ---- as players change

    public void Put(string id, Glimpse player) => Replace(id, player);
    public void Remove(string id) => Replace(id, null);

    void Replace(string id, Glimpse? player)
    {
        if (_players.Remove(id, out var before))
            foreach (var own in BelongingsOf(before)) _owners.Remove(own);
        foreach (var ranking in _rankings.Values) ranking.Move(before, player);
        if (player is null) return;
        _players[id] = player;
        foreach (var own in BelongingsOf(player)) _owners[own] = player;
        foreach (var (star, fan) in player.fans)
            if (!_firstFans.TryGetValue(star, out var since) || fan.since < since) _firstFans[star] = fan.since;
    }

    public void Clear()
    {
        _players.Clear();
        _owners.Clear();
        _firstFans.Clear();
        _rankings.Clear();
    }
}
