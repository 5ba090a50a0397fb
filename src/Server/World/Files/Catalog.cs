namespace Streetlore.Server.Entries;

// catalog.json: books of what one has found.

public sealed class CatalogFile
{
    public List<Book> books = [];
}

[KnownAs("book")]
public sealed class Book : Named
{
    public Words? about;
    [Names("template"), Needed] public string model = "";
    [Names("item"), Needed] public List<string> entries = [];
    /// <summary>Open from the first day.</summary>
    public bool @default;
    [Names("campaign")] public List<string> campaigns = [];
    [Names("group of stars")] public string fans = "";
    /// <summary>Named under the book.</summary>
    [Names("partner")] public string partner = "";
}
