/*
 * Holds the capsule machines as plain data: what a twist costs, how many go at a time, and the
 * table of prizes behind it.
 */
namespace Streetlore.Server.Entries;

// draws.json: capsule machines.

public sealed class DrawsFile
{
    public List<CapsuleMachine> draws = [];
}

[KnownAs("capsule machine")]
public sealed class CapsuleMachine : Named
{
    [Needed] public Words about = new();
    [Names("item"), Needed, Price] public Amounts cost = Amounts.None;
    /// <summary>Twists at a time.</summary>
    [Needed] public int most;
    [Needed] public List<Capsule> table = [];
}

public sealed class Capsule
{
    [Names("prize"), Needed] public string item = "";
    [Needed] public int weight;
    /// <summary>
    /// The least one gets: with 2 here and 3 in more, from 2 to 5.
    /// </summary>
    [Needed] public int count;
    /// <summary>Up to so many more.</summary>
    public int more;
}
