namespace Streetlore;

/// <summary>Records that are strict about the kinds of their values, and can refuse to be one at all.</summary>
interface IStrictRecord
{
    object? ParseOne(object? value);
    object ParseAny(object? list);
}

/// <summary>
/// A strict record: each public field from the key of its name. A wrong kind fails, except within a record in it:
/// that one alone stays absent.
/// </summary>
public abstract class mNewBaseModel<T> : IStrictRecord where T : mNewBaseModel<T>, new()
{
    static readonly Filling Own = Filling.Of(typeof(T));

    /// <summary>Fills this record and returns it. A class may return another one, or none: lists leave that out.</summary>
    public virtual T? Parse(JsonObject? dict)
    {
        (GetType() == typeof(T) ? Own : Filling.Of(GetType())).Fill(this, dict ?? JsonObject.None);
        return (T)this;
    }

    public T? ParseByObject(object? value)
        => value is null ? null : Parse(value as JsonObject
            ?? throw new ParseException($"{typeof(T).Name} was expected where there is \"{value}\"."));
    public T? ParseByString(string text) => ParseByObject(Json.Read(text));
    public List<T> ParseMany(object? value)
        => ManyParse(value is null or JsonList ? (JsonList?)value
            : throw new ParseException($"A list of {typeof(T).Name} was expected where there is \"{value}\"."));

    public List<T> ManyParse(JsonList? list)
    {
        var records = new List<T>(list?.Count ?? 0);
        foreach (var item in list ?? [])
            if (new T().ParseByObject(item) is { } record) records.Add(record);
        return records;
    }

    object? IStrictRecord.ParseOne(object? value) => ParseByObject(value);
    object IStrictRecord.ParseAny(object? list) => ParseMany(list);
}

/// <summary>The older strict kind: plain values, localized texts and lists of texts; the rest is read by each record's own step.</summary>
public abstract class mBaseModel : IStrictRecord
{
    public virtual void Parse(JsonObject dict) => Filling.Of(GetType()).Fill(this, dict);

    public static T? Parse<T>(object? value) where T : mBaseModel, new()
    {
        if (value is null) return null;
        var record = new T();
        record.Parse(value as JsonObject ?? throw new ParseException($"{typeof(T).Name} was expected where there is \"{value}\"."));
        return record;
    }

    public static T? Parse<T>(string text) where T : mBaseModel, new() => Parse<T>((object)Json.ReadObject(text));
    /// <summary>What lies under one key of an object; none when there is nothing.</summary>
    public static T? Parse<T>(object? value, string key) where T : mBaseModel, new()
        => Parse<T>(value.AsDictionary().GetValueOrDefault(key));

    public static T Required<T>(JsonObject dict, string key) where T : mBaseModel, new()
        => dict.TryGetValue(key, out var value) ? Parse<T>(value)! : throw new ParseException($"\"{key}\" is missing.");

    public static List<T> ParseMany<T>(object? value) where T : mBaseModel, new()
        => [.. (value as JsonList ?? throw new ParseException($"A list of {typeof(T).Name} was expected.")).Select(Parse<T>).OfType<T>()];

    object? IStrictRecord.ParseOne(object? value)
    {
        if (value is null) return null;
        Parse(value.AsDictionary());
        return this;
    }

    object IStrictRecord.ParseAny(object? list) => throw new NotSupportedException($"A list of {GetType().Name} is read by the record that holds it.");
}
