namespace Streetlore.Server.Entries;

// What all entries of the world's files are made of. Each key of the files is a field here, and has its name.

/// <summary>A text in both languages.</summary>
public class Words
{
    public string zh = "";
    public string en = "";

    /// <summary>The languages in which it must have something to say.</summary>
    internal virtual IEnumerable<string> languages => ["zh", "en"];
}

/// <summary>Something that others refer to by its name.</summary>
public class Named : Words
{
    [Needed] public string name = "";
}

/// <summary>How much of what: of items, or of what stands in their place ("fans:dodo", "setting:…", "coupon:…").</summary>
public sealed class Amounts(IDictionary<string, int> amounts) : System.Collections.ObjectModel.ReadOnlyDictionary<string, int>(amounts)
{
    public static readonly Amounts None = new(new Dictionary<string, int>());
}

static class WordsReading
{
    public static Both Both(this Words? words) => new(words?.zh ?? "", words?.en ?? "");

    public static string In(this Words? words, string language) => (language == "en" ? words?.en : words?.zh) ?? "";

    public static T? Called<T>(this List<T> entries, string name) where T : Named => entries.Find(entry => entry.name == name);
}

/// <summary>How a stage ends, as its invisible storyteller reads it.</summary>
public sealed record StageEnding(IReadOnlyList<EndingLine> lines, string helps);

public sealed record EndingLine(string status, Both speaker, string? model, Both text, IReadOnlyList<string> friends);
