namespace Streetlore.Server;

// What comes with a new morning: papers and posts. Mornings begin at eight in the city, where the server's date changes.
partial class Calls
{
    /// <summary>How long what is for everybody can be read, before it rests until its next turn.</summary>
    const int MorningsOut = 6;

    static int Morning(DateTime time) => (int)(time.Date - DateTime.UnixEpoch).TotalDays;

    /// <summary>On an earlier morning, that is: today nobody has written about it yet.</summary>
    bool HasSeenEnding(Player player, string stage)
        => player.stages.GetValueOrDefault(stage) is { } memory && memory.won != default && memory.won < Now.Date;

    /// <summary>Wins from before their days were kept count as yesterday's: their endings are told, too.</summary>
    void DateOldWins(Player player)
    {
        foreach (var memory in player.stages.Values)
            if (memory is { wins: > 0 } && memory.won == default) memory.won = Now.Date.AddDays(-1);
    }

    /// <summary>
    /// What somebody can read today, and how many mornings ago it came. Each morning brings the next of those for everybody,
    /// round and round. What tells an "ending" comes the morning after the player has seen it; what is only true "until"
    /// one goes with it.
    /// </summary>
    /// <param name="isKept">Whether the player has paid for it: then it never rests.</param>
    IEnumerable<(T Entry, int Age)> Readable<T>(Player player, List<T> all, Predicate<T>? isKept = null) where T : Telling
    {
        DateOldWins(player);
        foreach (var entry in all.Where(entry => entry.ending != "" && HasSeenEnding(player, entry.ending)))
            yield return (entry, Morning(Now) - Morning(player.stages[entry.ending].won) - 1);
        var forEverybody = all.Where(entry => entry.ending == "").ToList();
        for (var age = 0; age < forEverybody.Count; age++)
        {
            var entry = forEverybody[(Morning(Now) - age) % forEverybody.Count];
            if (age >= MorningsOut && isKept?.Invoke(entry) != true) continue;
            if (entry.until == "" || !HasSeenEnding(player, entry.until)) yield return (entry, age);
        }
    }
}
