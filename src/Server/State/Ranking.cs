namespace Streetlore.Server;

/// <summary>More points go first, and of two with as many the smaller number.</summary>
public readonly record struct Standing(int Points, string PlayerID) : IComparable<Standing>
{
    public int CompareTo(Standing other)
        => Points != other.Points ? other.Points.CompareTo(Points) : string.CompareOrdinal(PlayerID, other.PlayerID);
}

/// <summary>All players who have points of one kind, the best first. It is kept in order while they play.</summary>
public sealed class Ranking
{
    readonly Func<Glimpse, int> _points;
    readonly List<Standing> _places;

    internal Ranking(IEnumerable<Glimpse> players, Func<Glimpse, int> points)
    {
        _points = points;
        _places = [.. players.Select(Of).Where(one => one.Points > 0).Order()];
    }

    /// <summary>Without points, one has no place here.</summary>
    public Standing Of(Glimpse? player) => player is null or { off: true } ? default : new(_points(player), player.playerID);

    public int CountBefore(Standing one)
    {
        var at = _places.BinarySearch(one);
        return at < 0 ? ~at : at;
    }

    public int Count => _places.Count;
    public IEnumerable<Standing> Places(int from, int count) => _places.Skip(from).Take(count);

    internal void Move(Glimpse? before, Glimpse? now)
    {
        var (left, taken) = (Of(before), Of(now));
        if (left == taken) return;
        if (left.Points > 0) _places.RemoveAt(CountBefore(left));
        if (taken.Points > 0) _places.Insert(CountBefore(taken), taken);
    }
}
