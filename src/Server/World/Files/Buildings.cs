using System.Text.Json.Serialization;

namespace Streetlore.Server.Entries;

// buildings.json: the city's districts, and the houses of our stories.

public sealed class BuildingsFile
{
    [Needed] public List<TownPart> districts = [];
    [Needed] public List<Building> buildings = [];
    [Needed] public Outlook outlook = new();
}

[KnownAs("district")]
[Notes("about")]
public sealed class TownPart : Named;

/// <summary>What one can stand before: a house, or a partner's shop.</summary>
public abstract class Site : Named
{
    [Needed] public Words about = new();
    /// <summary>What the city builds there. Without one it is a house like others, and can become anything.</summary>
    [Names("template")] public string model = "";
}

[KnownAs("building")]
public sealed class Building : Site
{
    [Needed] public BuildingKind kind;
    [Names("district"), Needed] public string district = "";
    /// <summary>Of its model, in metres: the pin stands on the roof.</summary>
    public double height;
    /// <summary>What one is shown of a house without a model of its own.</summary>
    [Names("template")] public string picture = "";
    [Names("person")] public string keeper = "";
    /// <summary>So long the keeper has been there.</summary>
    public int daysAgo;
    [Names("template")] public List<string> pictures = [];
    /// <summary>What the keeper tells.</summary>
    public Words? tells;
    /// <summary>A page of this server, and the button that opens it.</summary>
    public string page = "";
    public Words? button;
}

public enum BuildingKind { eat, gate, hall, home, park, ride, shop }

/// <summary>How houses are dressed: by their numbers from 0 to 99, or one by one.</summary>
public sealed class Outlook
{
    public Dictionary<string, Dress> roof = [];
    public Dictionary<string, Dress> side = [];
    public Dictionary<string, Dress> material = [];
    [Names("building")] public Dictionary<string, Dress> houses = [];
}

/// <summary>In the words of the client's record, which takes only what is there.</summary>
public sealed class Dress
{
    [Names("template"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public string? roof;
    [Names("template"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public string? side;
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public string? wallMaterial;
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public string? roofMaterial;
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public DressConditions? conditions;
}

public sealed class DressConditions
{
    public double minHeight;
    public double maxHeight;
}
