namespace Streetlore.Server.Entries;

// items.json: what one can carry.

public sealed class ItemsFile
{
    [Needed] public NewcomersThings start = new();
    public List<ItemType> types = [];
    public List<SkillKind> skillKinds = [];
    public List<Skill> skills = [];
    public List<ItemAttribute> attributes = [];
    public List<Item> items = [];
}

/// <summary>What somebody has on the first day, and what the post brings then.</summary>
public sealed class NewcomersThings
{
    public Amounts items = Amounts.None;
    [Names("item")] public List<string> hotbar = [];
    public List<WelcomeGift> gifts = [];
}

public sealed class WelcomeGift : Named
{
    [Needed] public int days;
    /// <summary>So many mornings later.</summary>
    public int? mornings;
    [Needed] public Amounts rewards = Amounts.None;
}

[KnownAs("item type")]
public sealed class ItemType : Named;

[KnownAs("kind of skill")]
public sealed class SkillKind : Named;

[KnownAs("attribute")]
public sealed class ItemAttribute : Named;

/// <summary>Something to get better at. It grows with items of its action, and makes them stronger.</summary>
public sealed class Skill : Named
{
    [Needed] public Words about = new();
    [Names("kind of skill"), Needed] public string kind = "";
    public string icon = "";
    public ItemAction? action;
    /// <summary>So often in one adventure makes a point.</summary>
    public int? uses;
    public int @base;
    public int multiplier;
}

[KnownAs("item")]
public class Item : Named, IReferring
{
    [Needed] public Words about = new();
    [Names("template")] public string model = "";
    [Names("item type")] public string type = "Event";
    public Rarity rarity;
    public ItemAction action;
    /// <summary>What one can do with it besides.</summary>
    public ItemAction second;
    public Dictionary<string, int> attributes = [];
    public int max = 99;
    public bool endless;
    /// <summary>The template that flies, if not the model itself.</summary>
    [Names("template")] public string thrown = "";
    public string shot = "";
    [Names("creature")] public string summons = "";
    public string voice = "";
    [Names("figure")] public string avatar = "";
    public Treasure? treasure;
    [Names("brand")] public string brand = "";
    /// <summary>Who has drawn its card, as it is signed: the same in every language.</summary>
    public string artist = "";
    /// <summary>Too pale for a white card: its ground is darker.</summary>
    public bool pale;
    /// <summary>Told to those who want to send a message and have too few of these.</summary>
    public HowToGet? howToGet;

    public IEnumerable<(string Kind, string Name)> References() => shot == "" ? [] : [("template", "adventure/shots/" + shot)];
}

/// <summary>A headline, what to do, and a button that leads there.</summary>
public sealed class HowToGet : Words
{
    [Needed] public Words about = new();
    [Needed] public Opener button = new();
}

public enum ItemAction { no, shootWith, throwOut, eatIn, summonOn, holdUp }

public enum Rarity { F, E, D, C, B, A, S, SS, SSS }

/// <summary>A chest that can be hidden in the street: what its finders find, and what its owner gets.</summary>
public sealed class Treasure
{
    [Needed] public int finders;
    [Needed] public int hours;
    public int order;
    [Needed] public Amounts finds = Amounts.None;
    [Needed] public Amounts owner = Amounts.None;
    /// <summary>What stands in the street.</summary>
    [Names("template")] public string chest = "map/TreasureChest";
}
