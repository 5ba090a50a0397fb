namespace Streetlore.Server;

/// <summary>
/// What others can know of all players: by their ids, by the stages that they have played, and by the stars for whom they cheer.
/// So nobody has to ask everyone for a ranking.
/// </summary>
public sealed class Crowd
{
    readonly Dictionary<string, Glimpse> _players = [];
    readonly Dictionary<string, Dictionary<string, (Glimpse Player, int Best)>> _stages = [];
    readonly Dictionary<string, Dictionary<string, (Glimpse Player, Glimpse.Cheering Fan)>> _stars = [];

    public IReadOnlyDictionary<string, Glimpse> players => _players;

    /// <summary>Those who have a score there.</summary>
    public IReadOnlyCollection<(Glimpse Player, int Best)> WhoPlayed(string stage) => _stages.TryGetValue(stage, out var all) ? all.Values : [];

    /// <summary>Those who know the star, also without a point.</summary>
    public IReadOnlyCollection<(Glimpse Player, Glimpse.Cheering Fan)> FansOf(string star)
        => _stars.TryGetValue(star, out var all) ? all.Values : [];

    public void Put(string id, Glimpse player)
    {
        Remove(id);
        _players[id] = player;
        if (player.off) return;
        foreach (var (stage, best) in player.scores) Group(_stages, stage)[id] = (player, best);
        foreach (var fan in player.fans) Group(_stars, fan.Star)[id] = (player, fan);
    }

    public void Remove(string id)
    {
        if (!_players.Remove(id, out var before)) return;
        foreach (var (stage, _) in before.scores) _stages[stage].Remove(id);
        foreach (var fan in before.fans) _stars[fan.Star].Remove(id);
    }

    public void Clear()
    {
        _players.Clear();
        _stages.Clear();
        _stars.Clear();
    }

    static Dictionary<string, T> Group<T>(Dictionary<string, Dictionary<string, T>> groups, string name)
        => groups.TryGetValue(name, out var group) ? group : groups[name] = [];
}
