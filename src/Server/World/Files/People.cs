namespace Streetlore.Server.Entries;

// people.json: the neighbours, and names for players.

public sealed class PeopleFile
{
    public List<Person> people = [];
    public List<Words> playerNames = [];
}

[KnownAs("person", "speaker")]
[Notes("lines", "player", "tint", "star", "district")]
public sealed class Person : Named
{
    [Needed] public Words title = new();
    public Words? about;
    [Names("template"), Needed] public string model = "";
}
