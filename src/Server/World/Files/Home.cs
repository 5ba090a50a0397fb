namespace Streetlore.Server.Entries;

// home.json: rooms, what stands in them, and who lives there.

public sealed class HomeFile
{
    [Names("kind of furniture")] public List<string> kinds = [];
    public List<FurnitureKind> kindNames = [];
    public List<HomeRoom> rooms = [];
    public List<Furniture> furniture = [];
    public List<Citizen> citizens = [];
    [Needed] public CitizenFamily citizenFamily = new();
    public List<CitizenValue> valueNames = [];
    public List<Neighbour> neighbours = [];
}

[KnownAs("kind of furniture")]
public sealed class FurnitureKind : Named;

[KnownAs("room")]
public sealed class HomeRoom : Named
{
    [Needed] public string id = "";
    public Words? about;
    public List<Piece> start = [];
    [Names("citizen")] public List<string> startCitizens = [];
}

/// <summary>A piece of furniture where it stands, in cells of the room.</summary>
public sealed class Piece
{
    [Names("item"), Needed] public string item = "";
    public double x;
    public double y;
    public double z;
    public int turn;
}

[KnownAs("item")]
public sealed class Furniture : Item
{
    [Names("kind of furniture"), Needed] public string kind = "Others";
    /// <summary>Cells across, deep and high.</summary>
    [Needed] public List<int> size = [];
    public List<string>? seats;
    /// <summary>What it plays: a track of the game's, or a path of this server.</summary>
    public string music = "";
    public List<Song> songs = [];
}

public sealed class Song : Words
{
    [Needed] public string music = "";
}

[KnownAs("item", "citizen")]
public sealed class Citizen : Item
{
    [Needed] public List<Trait> traits = [];
    [Names("citizen value")] public Dictionary<string, int> values = [];
    /// <summary>Moves in with a new player.</summary>
    public bool starter;
    public double tall = 0.9;
}

public sealed class Trait
{
    [Needed] public Words name = new();
    [Needed] public Words value = new();
}

public sealed class CitizenFamily : Named
{
    public Words? about;
}

[KnownAs("citizen value")]
public sealed class CitizenValue : Named;

/// <summary>Somebody whose home can be visited by its code.</summary>
public sealed class Neighbour : Words
{
    [Needed] public string code = "";
    [Names("person"), Needed] public string owner = "";
    [Names("room"), Needed] public string room = "";
    public Words? about;
    public int likes;
    public List<Piece> furniture = [];
    [Names("citizen")] public List<string> citizens = [];
}
