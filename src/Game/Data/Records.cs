using System.Collections;
using System.Linq.Expressions;
using System.Numerics;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Streetlore;

/// <summary>The key on the wire where it is not the field's own name; of several the first that the object has.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class KeyAttribute(params string[] names) : Attribute { public string[] Names => names; }

/// <summary>Without this key the whole reply is refused.</summary>
[AttributeUsage(AttributeTargets.Field)] public sealed class RequiredAttribute : Attribute;

/// <summary>Read only when the object has the key; else the field keeps what it starts with.</summary>
[AttributeUsage(AttributeTargets.Field)] public sealed class WhenGivenAttribute : Attribute;

/// <summary>The same, and a null counts as not given.</summary>
[AttributeUsage(AttributeTargets.Field)] public sealed class WhenSetAttribute : Attribute;

/// <summary>A record that refuses any value but an object; null counts as an empty one.</summary>
[AttributeUsage(AttributeTargets.Field)] public sealed class ObjectOnlyAttribute : Attribute;

/// <summary>Not on the wire: the game itself keeps it here.</summary>
[AttributeUsage(AttributeTargets.Field)] public sealed class OwnAttribute : Attribute;

/// <summary>
/// Something the server sends, read key by key as its fields are declared: texts, numbers and flags convert, what is
/// missing stays empty, and records and lists in it are never absent unless their field says so.
/// </summary>
public abstract class mRecord<T> : IRecord where T : mRecord<T>, new()
{
    public static T Parse(JsonObject? dict)
    {
        var record = new T();
        ((IRecord)record).Fill(dict ?? []);
        return record;
    }

    /// <summary>One record for each element, in order.</summary>
    public static List<T> ParseAll(JsonList? list) => list is null ? [] : list.ConvertAll(item => Parse(item.AsDictionary()));

    void IRecord.Fill(JsonObject dict)
    {
        foreach (var field in Records.FieldsOf(GetType())) field.Read(this, dict);
        Parsed(dict);
    }

    /// <summary>For keys that follow rules of their own.</summary>
    protected virtual void Parsed(JsonObject dict) { }
}

interface IRecord { void Fill(JsonObject dict); }

/// <summary>What reads and writes the fields of all records.</summary>
static class Records
{
    public sealed record Field(string Name, Action<object, JsonObject> Read);

    static readonly Dictionary<Type, Field[]> Known = [];

    public static Field[] FieldsOf(Type type)
        => Known.TryGetValue(type, out var fields) ? fields : Known[type] = [.. Declared(type).Where(f => !f.IsDefined(typeof(OwnAttribute))).Select(Make)];

    /// <summary>Public fields in the order of the source, those of the base first.</summary>
    static IEnumerable<FieldInfo> Declared(Type type)
        => (type.BaseType is { } up && up != typeof(object) ? Declared(up) : []).Concat(type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly));

    static Field Make(FieldInfo field)
    {
        var make = typeof(Records).GetMethod(nameof(MakeTyped), BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(field.FieldType);
        return (Field)make.Invoke(null, [field])!;
    }

    static Field MakeTyped<T>(FieldInfo field)
    {
        var keys = field.GetCustomAttribute<KeyAttribute>()?.Names ?? [field.Name];
        var (key, set, read) = (keys[0], Setter<T>(field), Reader<T>());
        bool required = field.IsDefined(typeof(RequiredAttribute)), given = field.IsDefined(typeof(WhenGivenAttribute)), whenSet = field.IsDefined(typeof(WhenSetAttribute));
        if (keys.Length > 1)
            return new(field.Name, (record, dict) => set(record, read(dict, Array.Find(keys, dict.ContainsKey) ?? keys[^1])));
        if (field.IsDefined(typeof(ObjectOnlyAttribute)) || required && HoldsObject(typeof(T)))
        {
            var usual = read;
            read = (dict, name) =>
            {
                dict.GetValueOrDefault(name).AsDictionary();
                return usual(dict, name);
            };
        }
        if (required) return new(field.Name, (record, dict) => set(record, dict.ContainsKey(key) ? read(dict, key) : throw new ParseException($"{field.DeclaringType!.Name} needs \"{key}\".")));
        if (given) return new(field.Name, (record, dict) => { if (dict.ContainsKey(key)) set(record, read(dict, key)); });
        if (whenSet) return new(field.Name, (record, dict) => { if (dict.TryGetValue(key, out var value) && value is not null) set(record, read(dict, key)); });
        return new(field.Name, (record, dict) => set(record, read(dict, key)));
    }

    static bool HoldsObject(Type type) => typeof(IRecord).IsAssignableFrom(type) || typeof(IReflective).IsAssignableFrom(type) || typeof(IDictionary).IsAssignableFrom(type);

    static Action<object, T> Setter<T>(FieldInfo field)
    {
        var (record, value) = (Expression.Parameter(typeof(object)), Expression.Parameter(typeof(T)));
        return Expression.Lambda<Action<object, T>>(Expression.Assign(Expression.Field(Expression.Convert(record, field.DeclaringType!), field), value), record, value).Compile();
    }

    static SkiaSharp.SKColor Color(string? text)
    {
        try { return (text ?? "").HexToColor(); }
        catch (Exception e) when (e is FormatException or ArgumentException) { throw new ParseException($"\"{text}\" is no colour."); }
    }

    public static float Number(object? value) => value is int or float or double ? Convert.ToSingle(value) : throw new ParseException($"A number was expected where there is \"{value}\".");

    // ---- one way to read for each type of field

    static Func<JsonObject, string, T> Reader<T>()
    {
        var type = Nullable.GetUnderlyingType(typeof(T)) ?? typeof(T);
        if (typeof(T) == typeof(float?)) return (dict, key) => (T)(object)dict.Get<float>(key);
        if (type.IsEnum) return From<T>(nameof(ReadEnum), type);
        if (type == typeof(DateTime)) return typeof(T) == type ? (dict, key) => (T)(object)(Dates.ReadOptional(dict.Get<string?>(key)) ?? default) : (dict, key) => (T)(object?)Dates.ReadOptional(dict.Get<string?>(key))!;
        if (type == typeof(SkiaSharp.SKColor)) return (dict, key) => (T)(object)Color(dict.Get<string?>(key));
        if (type == typeof(mLocaleText)) return (dict, key) => (T)(object)mLocaleText.From(dict.Get<JsonObject>(key));
        if (typeof(IReflective).IsAssignableFrom(type)) return (dict, key) => (T)((IReflective)Activator.CreateInstance(type)!).ParseOne(dict.Get<JsonObject>(key))!;
        if (typeof(IRecord).IsAssignableFrom(type)) return From<T>(nameof(ReadRecord), type);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
        {
            var item = type.GetGenericArguments()[0];
            if (item == typeof(string)) return (dict, key) => (T)(object)Texts(dict.Get<JsonList>(key));
            if (item == typeof(mLocaleText)) return (dict, key) => (T)(object)mLocaleText.ParseAll(dict.Get<JsonList>(key));
            if (item.IsEnum) return From<T>(nameof(ReadEnums), item);
            if (typeof(IRecord).IsAssignableFrom(item)) return From<T>(nameof(ReadRecords), item);
            if (typeof(IReflective).IsAssignableFrom(item)) return (dict, key) => (T)((IReflective)Activator.CreateInstance(item)!).ParseAny(dict.Get<JsonList>(key))!;
            if (item == typeof(Vector3)) return (dict, key) => (T)(object)dict.Get<JsonList>(key).ConvertAll(point => new JsonObject { [""] = point.AsDictionary() }.Get<Vector3>(""));
            throw new NotSupportedException($"Nothing reads a {typeof(T)}.");
        }
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Dictionary<,>)) return From<T>(nameof(ReadTable), type.GetGenericArguments()[1]);
        return static (dict, key) => dict.Get<T>(key);
    }

    static Func<JsonObject, string, T> From<T>(string method, Type of)
        => typeof(Records).GetMethod(method, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(of) is var made && made.ReturnType == typeof(T)
            ? made.CreateDelegate<Func<JsonObject, string, T>>() : (dict, key) => (T)made.Invoke(null, [dict, key])!;

    static T ReadEnum<T>(JsonObject dict, string key) where T : struct, Enum => dict.GetEnum<T>(key);
    static List<T> ReadEnums<T>(JsonObject dict, string key) where T : struct, Enum => dict.GetEnums<T>(key);

    static T ReadRecord<T>(JsonObject dict, string key) where T : IRecord, new() => Made<T>(dict.Get<JsonObject>(key));
    static List<T> ReadRecords<T>(JsonObject dict, string key) where T : IRecord, new() => dict.Get<JsonList>(key).ConvertAll(item => Made<T>(item.AsDictionary()));

    static T Made<T>(JsonObject dict) where T : IRecord, new()
    {
        var record = new T();
        record.Fill(dict);
        return record;
    }

    /// <summary>A table from names to records.</summary>
    static Dictionary<string, T> ReadTable<T>(JsonObject dict, string key) where T : IRecord, new()
        => dict.Get<JsonObject>(key).ToDictionary(entry => entry.Key, entry => Made<T>(entry.Value.AsDictionary()));

    /// <summary>A null stays none; anything but a text fails.</summary>
    internal static List<string?> Texts(JsonList list)
        => list.ConvertAll(item => item is null or string ? (string?)item : throw new ParseException($"A text was expected where there is \"{item}\"."));

    static readonly HashSet<Type> Plain = [typeof(string), typeof(bool), typeof(int), typeof(double), typeof(float), typeof(Vector2), typeof(Vector3)];

    public static T FillPlain<T>(T record, JsonObject dict)
    {
        object boxed = record!;
        foreach (var field in typeof(T).GetFields(BindingFlags.Instance | BindingFlags.Public))
            if (Plain.Contains(field.FieldType) && dict.ContainsKey(field.Name)) field.SetValue(boxed, From<object>(nameof(GetBoxed), field.FieldType)(dict, field.Name));
        return (T)boxed;
    }

    static object? GetBoxed<T>(JsonObject dict, string key) => dict.Get<T>(key);

    // ---- and back

    static readonly Dictionary<Type, FieldInfo[]> Writing = [];

    public static JsonObject ToJson(object record)
    {
        if (!Writing.TryGetValue(record.GetType(), out var fields)) Writing[record.GetType()] = fields = [.. Declared(record.GetType())];
        var dict = new JsonObject();
        foreach (var field in fields)
            if (FieldToJson(field.GetValue(record)) is { } value) dict[field.Name] = value;
        return dict;
    }

    public static object? FieldToJson(object? value)
    {
        switch (value)
        {
            case null: return null;
            case Enum member: return member.ToString();
            case string or bool or int or double or float: return value;
            case Vector2 v: return new JsonObject { ["x"] = v.X, ["y"] = v.Y };
            case Vector3 v: return new JsonObject { ["x"] = v.X, ["y"] = v.Y, ["z"] = v.Z };
            case JsonObject or JsonList: return value;
            case mLocaleText text when text.GetType() == typeof(mLocaleText): return text.ToJson();
            case IDictionary table:
                var copy = new JsonObject();
                foreach (DictionaryEntry entry in table) copy[entry.Key.ToString()!] = FieldToJson(entry.Value);
                return copy;
            case IEnumerable items:
                var list = new JsonList();
                foreach (var item in items) list.Add(FieldToJson(item));
                return list;
            default: return ToJson(value);
        }
    }
}

/// <summary>Dates on the wire: with a mark of their zone they become the player's own time, without one they are taken as they are.</summary>
public static class Dates
{
    public static DateTime Parse(string? text)
        => DateTime.TryParse(text, System.Globalization.CultureInfo.InvariantCulture, System.Globalization.DateTimeStyles.None, out var date) ? date
            : throw new ParseException($"\"{text}\" is no date.");

    /// <summary>Something without a date has no end; one that cannot be read is over.</summary>
    internal static DateTime? ReadOptional(string? text)
        => text is null or "" ? null : DateTime.TryParse(text, System.Globalization.CultureInfo.InvariantCulture, System.Globalization.DateTimeStyles.None, out var date) ? date : default(DateTime);
}
