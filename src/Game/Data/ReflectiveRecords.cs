/*
 * Fills records from parsed JSON by reflection, taking each public field from the key of its name.
 * Strict holds the rules for each field type and caches the field lists, and both base classes use
 * it: mNewBaseModel for all its fields, mBaseModel for a fixed set of plain types, leaving the
 * rest to overrides. When Strict meets a nested record or a list of records it creates an empty
 * one and calls it through IReflective, which leads back to that class's Parse. Wrong kinds raise
 * a ParseException, which ends at the nearest field that holds a single record.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using System.Reflection;

namespace Streetlore;

/// <summary>Records that are strict about the kinds of their values, and can refuse to be one at all.</summary>
interface IReflective
{
    /// <summary>
    /// Typed as object because the caller knows the record's class just as a runtime Type. The
    /// result may be another instance than the one called, or null, so callers must use what is
    /// returned.
    /// </summary>
    object? ParseOne(object? value);
    object ParseAny(object? list);
}

/// <summary>
/// A strict record: each public field from the key of its name. A wrong kind fails, except within a record in it:
/// that one alone stays absent.
/// </summary>
public abstract class mNewBaseModel<T> : IReflective where T : mNewBaseModel<T>, new()
{
    /// <summary>Fills this record and returns it. A class may return another one, or none: lists leave that out.</summary>
    public virtual T? Parse(JsonObject? dict)
    {
        // Fields marked Own are not in this list; an override that wants them from the data reads
        // them after calling the base.
        foreach (var field in Strict.FieldsOf(GetType())) Strict.Read(this, field, dict);
        return (T)this;
    }

    /// <summary>
    /// Null stays null, while a value that is not an object throws, so "absent" and "malformed" are
    /// kept apart.
    /// </summary>
    public T? ParseByObject(object? value) => value is null ? null : Parse(value as JsonObject ?? throw new ParseException($"{typeof(T).Name} was expected where there is \"{value}\"."));
    public T? ParseByString(string text) => ParseByObject(Json.Read(text));
    public List<T> ParseMany(object? value) => ManyParse(value is null or JsonList ? (JsonList?)value : throw new ParseException($"A list of {typeof(T).Name} was expected where there is \"{value}\"."));

    /// <summary>
    /// A null list gives an empty one. Each entry gets a new T because Parse fills and returns the
    /// instance it is called on; sharing one would put the same record into the list again and
    /// again.
    /// </summary>
    public List<T> ManyParse(JsonList? list)
    {
        var records = new List<T>();
        foreach (var item in list ?? [])
            if (new T().ParseByObject(item) is { } record) records.Add(record);
        return records;
    }

    object? IReflective.ParseOne(object? value) => ParseByObject(value);
    object IReflective.ParseAny(object? list) => ParseMany(list);
}

/// <summary>The older strict kind: plain values, localized texts and lists of texts; the rest is read by each record's own step.</summary>
public abstract class mBaseModel : IReflective
{
    /// <summary>
    /// Fields of other types are skipped in silence, so a type missing here leaves its field at the
    /// initial value unless an override reads it.
    /// </summary>
    static readonly HashSet<Type> Plain = [typeof(string), typeof(int), typeof(float), typeof(bool), typeof(mLocaleText), typeof(List<string?>), typeof(List<int>), typeof(List<float>), typeof(List<bool>)];

    public virtual void Parse(JsonObject dict)
    {
        foreach (var field in Strict.FieldsOf(GetType()))
        {
            if (!Plain.Contains(field.FieldType)) continue;
            // A null under a bool or a list of texts throws here, though the same null in an
            // mNewBaseModel would give false or pass on to the list step. A missing key is still
            // accepted.
            if (field.FieldType != typeof(mLocaleText)) Strict.Read(this, field, dict, nullFails: field.FieldType == typeof(bool) || field.FieldType == typeof(List<string?>));
            else if (!dict.TryGetValue(field.Name, out var value)) field.SetValue(this, new mLocaleText());
            else field.SetValue(this, mLocaleText.From(value as JsonObject ?? throw new ParseException($"\"{field.Name}\" should hold texts.")));
        }
    }

    public static T? Parse<T>(object? value) where T : mBaseModel, new()
    {
        if (value is null) return null;
        var record = new T();
        record.Parse(value as JsonObject ?? throw new ParseException($"{typeof(T).Name} was expected where there is \"{value}\"."));
        return record;
    }

    /// <summary>
    /// Checks that the key exists, not that it holds something: null under it comes back as null.
    /// </summary>
    public static T Required<T>(JsonObject dict, string key) where T : mBaseModel, new()
        => dict.TryGetValue(key, out var value) ? Parse<T>(value)! : throw new ParseException($"\"{key}\" is missing.");

    /// <summary>
    /// Stricter than its namesake in mNewBaseModel: null instead of a list throws. Entries that are
    /// null are dropped.
    /// </summary>
    public static List<T> ParseMany<T>(object? value) where T : mBaseModel, new()
        => [.. (value as JsonList ?? throw new ParseException($"A list of {typeof(T).Name} was expected.")).Select(Parse<T>).OfType<T>()];

    /// <summary>
    /// The plain cast throws InvalidCastException on a wrong kind, which Strict.Read catches along
    /// with ParseException.
    /// </summary>
    object? IReflective.ParseOne(object? value)
    {
        if (value is null) return null;
        Parse((JsonObject)value);
        return this;
    }

    /// <summary>
    /// ParseMany needs the record class at compile time, so it is built here from the runtime type.
    /// It must stay public and without overloads, or GetMethod would find nothing or fail as
    /// ambiguous.
    /// </summary>
    object IReflective.ParseAny(object? list)
        => typeof(mBaseModel).GetMethod(nameof(ParseMany))!.MakeGenericMethod(GetType()).Invoke(null, [list])!;
}

/// <summary>How strict records read their fields.</summary>
static class Strict
{
    static readonly Dictionary<Type, FieldInfo[]> Known = [];

    /// <summary>
    /// Reflection runs once for each type and the result is kept. Private fields, such as the
    /// cached lookups in the records, and fields marked Own are left out.
    /// </summary>
    public static FieldInfo[] FieldsOf(Type type)
        => Known.TryGetValue(type, out var fields) ? fields
            : Known[type] = [.. type.GetFields(BindingFlags.Instance | BindingFlags.Public).Where(field => !field.IsDefined(typeof(OwnAttribute)))];

    public static void Read(object record, FieldInfo field, JsonObject? dict, bool nullFails = false)
    {
        object? value = null;
        // Keeps a missing key apart from one that holds null, since several types below treat the
        // two differently.
        var given = dict is not null && dict.TryGetValue(field.Name, out value);
        var type = field.FieldType;
        Exception Wrong() => new ParseException($"{record.GetType().Name}.{field.Name} cannot be \"{value ?? "null"}\".");
        if (given && value is null && nullFails) throw Wrong();

        // Types differ in strictness. A missing text becomes empty, a null one stays null and
        // another kind throws. A number of the wrong kind silently becomes 0: an int field given
        // 3.5 or "3" ends at 0. A flag also takes text, where "true" alone is true. A date may be
        // missing but not null. A missing Vector3 or enum leaves the field's initial value in
        // place.
        if (type == typeof(string)) field.SetValue(record, given ? value is null or string ? value : throw Wrong() : "");
        else if (type == typeof(int)) field.SetValue(record, value is int whole ? whole : 0);
        else if (type == typeof(float)) field.SetValue(record, value is int or float ? Convert.ToSingle(value) : 0f);
        else if (type == typeof(bool)) field.SetValue(record, value switch { null => false, bool flag => flag, string text => text == "true", _ => throw Wrong() });
        else if (type == typeof(DateTime)) field.SetValue(record, given ? Dates.Parse(value as string ?? throw Wrong()) : default(DateTime));
        else if (type == typeof(double)) field.SetValue(record, given ? (double)Number(value) : 0d);
        else if (type == typeof(Vector2)) field.SetValue(record, given ? new Vector2(Axis(value, "x"), Axis(value, "y")) : default);
        else if (type == typeof(Vector3)) { if (given) field.SetValue(record, ToVector3(value)); }
        else if (type.IsEnum) { if (given) field.SetValue(record, Member(type, value as string) ?? throw Wrong()); }
        else if (type == typeof(object)) field.SetValue(record, value);
        else if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
        {
            // Null passes as a list here, and ReadList decides what becomes of it.
            var list = value is null or JsonList ? (JsonList?)value : throw Wrong();
            field.SetValue(record, ReadList(type, list, given));
        }
        else if (!typeof(IReflective).IsAssignableFrom(type) || value is null) field.SetValue(record, null);
        else
        {
            // If the nested record fails, the field keeps the value it had. ReadList is called
            // outside this try, so a bad entry in a list fails the record that holds the list, and
            // the next field above with a single record catches it.
            try { field.SetValue(record, ((IReflective)Activator.CreateInstance(type)!).ParseOne(value)); }
            catch (Exception e) when (e is ParseException or InvalidCastException) { }      // one bad page does not spoil the book
        }
    }

    static object? ReadList(Type type, JsonList? list, bool given)
    {
        // Lists of plain values and points treat a missing key like an empty list; lists of
        // records, further down, do not.
        var item = type.GetGenericArguments()[0];
        if (item == typeof(string)) return Records.Texts(list ?? []);
        // Entries of another kind are dropped, not refused: [1, "2", 3] gives [1, 3]. Floats do
        // the same, but flags and points throw.
        if (item == typeof(int)) return (list ?? []).OfType<int>().ToList();
        if (item == typeof(float)) return (list ?? []).Where(v => v is int or float).Select(Convert.ToSingle).ToList();
        if (item == typeof(bool)) return (list ?? []).ConvertAll(v => v as bool? ?? throw new ParseException($"A flag was expected where there is \"{v}\"."));
        if (item == typeof(Vector3)) return (list ?? []).ConvertAll(ToVector3);
        // A list of records is null when its key is missing and empty when the key holds null, so
        // the reader can tell the two apart.
        if (!given) return null;
        // The new item serves just to reach ParseAny of its class, so element types must be
        // IReflective and have a constructor without parameters.
        return list is null ? Activator.CreateInstance(type) : ((IReflective)Activator.CreateInstance(item)!).ParseAny(list);
    }

    static Vector3 ToVector3(object? value) => new(Axis(value, "x"), Axis(value, "y"), Axis(value, "z"));

    /// <summary>
    /// The key must exist, but null under it counts as 0: {"x": 1, "y": null} gives the point (1,
    /// 0), while {"x": 1} throws.
    /// </summary>
    static float Axis(object? value, string key)
        => value is JsonObject dict && dict.TryGetValue(key, out var number) ? Number(number) : throw new ParseException($"A point needs \"{key}\".");

    /// <summary>
    /// More lenient than the int and float fields: flags become 1 or 0 and texts such as "1.5" are
    /// read, with a point in any locale.
    /// </summary>
    static float Number(object? value) => value switch
    {
        null => 0,
        bool flag => flag ? 1 : 0,
        int or float or double => Convert.ToSingle(value),
        string text when float.TryParse(text, CultureInfo.InvariantCulture, out var read) => read,
        _ => throw new ParseException($"\"{value}\" is no number."),
    };

    /// <summary>
    /// Tries the name first, in exact case, then a whole number written as text, which is accepted
    /// even if no member has that value. Null means no match, and Read then throws. A bare JSON
    /// number is no text, so it ends there too.
    /// </summary>
    static object? Member(Type type, string? text)
        => text is null ? null : Enum.IsDefined(type, text) ? Enum.Parse(type, text) : int.TryParse(text, out var number) ? Enum.ToObject(type, number) : null;
}
