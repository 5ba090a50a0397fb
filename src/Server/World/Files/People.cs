namespace Streetlore.Server.Entries;

// people.json: the neighbours, and names for players.

public sealed class PeopleFile
{
    public List<Person> people = [];
    public List<Words> playerNames = [];
}

/// <summary>Who can say something in an adventure: a neighbour, or a creature.</summary>
public abstract class Speaker : Named
{
    public Words? title;
    [Needed] public Words about = new();
    [Names("template"), Needed] public string model = "";
}

[KnownAs("person", "speaker")]
[Notes("lines", "district")]
public sealed class Person : Speaker;
