namespace Streetlore;

/// <summary>A text of the server in every language it knows; scenes write theirs in two.</summary>
[Record]
public class mLocaleText : mNewBaseModel<mLocaleText>
{
    public string? zh, en;

    JsonObject? _source;                                    // as it came; the table is made of it when somebody asks
    Dictionary<string, string?>? _data;

    /// <summary>The text of each language.</summary>
    public Dictionary<string, string?>? data
    {
        get => _data ??= _source?.ToDictionary(entry => entry.Key, entry => entry.Value.As<string?>());
        set => (_data, _source) = (value, null);
    }

    /// <summary>The language that counts where the player's own has no text.</summary>
    public static Func<string?> DefaultLanguage = () => null;

    public mLocaleText() => _data = [];
    mLocaleText(JsonObject dict) => Take(dict);

    public static mLocaleText From(JsonObject dict) => new(dict);
    public static mLocaleText From(string? zh, string? en) => new() { zh = zh, en = en, data = new() { ["zh"] = zh, ["en"] = en } };
    public static List<mLocaleText> ParseAll(JsonList? list) => list is null ? [] : list.ConvertAll(item => From(item.AsDictionary()));

    protected void Take(JsonObject dict) => (zh, en, _source, _data) = (dict.Get<string?>("zh"), dict.Get<string?>("en"), dict, null);

    /// <summary>Strict records read the two languages alone.</summary>
    public override mLocaleText? Parse(JsonObject? dict)
    {
        base.Parse(dict);
        data = null;
        return this;
    }

    /// <summary>As it came, every language of it.</summary>
    internal JsonObject ToJson()
    {
        var dict = new JsonObject { ["zh"] = zh, ["en"] = en };
        foreach (var (language, text) in data ?? []) dict.TryAdd(language, text);
        return dict;
    }

    /// <summary>What to show now; the empty text when nothing fits.</summary>
    public string GetValue()
    {
        data ??= new() { ["en"] = en, ["zh"] = zh };
        var language = LocalizationService.lang.ToString();
        if (data.GetValueOrDefault(language) is { Length: > 0 } own) return own;
        return DefaultLanguage() is { } other && other != language ? data.GetValueOrDefault(other) ?? "" : "";
    }

    public void SerializeLanguageIntoDictionary()
    {
        data ??= [];
        data.TryAdd("zh", zh);
        data.TryAdd("en", en);
    }

    public override string ToString() => GetValue();
}

public sealed class LocaleText : mRecord<LocaleText>
{
    public string? zh, en;

    public string? GetValue() => LocalizationService.lang == LocalizationService.LanguageType.en ? en : zh;
}

/// <summary>One row of the game data's texts.</summary>
public sealed class mContent : mRecord<mContent>
{
    public string? _id;
    public string? contentName;
    public string? language;
    public string? text;
}

public sealed class mTextStyleData : mRecord<mTextStyleData>
{
    public string? color;
    public int fontSize;
    public bool bold;
}

[Record]
public sealed record LocalizedText
{
    public string zh = "", en = "", cn = "";
}
