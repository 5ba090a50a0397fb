namespace Streetlore.Server.Entries;

// shops.json: shelves, capsule machines, and packs for money.

public sealed class ShopsFile
{
    public List<Brand> brands = [];
    public List<Shop> shops = [];
}

[KnownAs("brand")]
public sealed class Brand : Named
{
    [Names("template")] public string model = "";
}

[KnownAs("shop")]
public sealed class Shop : Named
{
    [Needed] public Words about = new();
    [Needed] public ShopKind type;
    [Names("person"), Needed] public string keeper = "";
    [Names("template")] public string model = "";
    [Names("group of stars")] public List<string> fans = [];
    /// <summary>Opens for so many days, again and again.</summary>
    public int? endDays;

    // ---- with shelves
    public List<Good>? goods;
    /// <summary>Hours until the next delivery.</summary>
    public int refreshHours = 24;

    // ---- with a capsule machine
    [Names("capsule machine")] public string draw = "";
    [Names("brand")] public string brand = "";
    public int freePerDay;
    public bool notifyWhenFree;
    [Names("book")] public string book = "";
    [Names("item")] public string guarantee = "";
    [Names("campaign")] public string campaign = "";

    // ---- for money
    public string product = "";
    public double price;
    public string currency = "";
    public Amounts gives = Amounts.None;
    /// <summary>So often in a lifetime.</summary>
    public int? limit;
}

public enum ShopKind { item, draw, iap }

public sealed class Good
{
    [Names("item"), Needed] public string item = "";
    [Needed] public int count;
    [Names("item"), Needed, Price] public Amounts price = Amounts.None;
    public int? perDay;
    public int? limit;
    /// <summary>For all players together.</summary>
    public int? worldLimit;
}
