/*
 * Builds, for the type of a field, a delegate that turns a raw JSON value into that type. Of
 * compares the type with the known ones and returns a lambda, or, for enums, records and
 * collections of them, has Made close one of the generic helpers below over the type found at run
 * time. Those helpers create records and call their Fill, which is how nested trees are read. A
 * missing value gives something empty, but a wrong element in a list or table, or an unreadable
 * colour, raises ParseException.
 */
using System.Numerics;
using System.Reflection;
using SkiaSharp;

namespace Streetlore;

/// <summary>How the usual records read a value, by the type of its field. What does not fit is empty, not a failure.</summary>
static class KeyedValues
{
    /// <summary>
    /// The type tests and the reflection run when the delegate is built, not for each value, so
    /// keep the delegate and reuse it.
    /// </summary>
    public static Func<object?, T> Of<T>()
    {
        // The compiler cannot see that T is the type just tested, so the delegate is cast by way
        // of object. Each branch must therefore supply a reader of exactly the type it tested for.
        Func<object?, T> Is<TValue>(Func<object?, TValue> read) => (Func<object?, T>)(object)read;

        var type = typeof(T);
        if (type == typeof(string)) return Is(value => value as string ?? value.As<string?>());
        // As<float?> would give null for an int, so the value is read as float. Null then reads as
        // 0: a field that must stay null has to be skipped beforehand, as WhenGiven does.
        if (type == typeof(float?)) return Is<float?>(value => value.As<float>());
        if (type == typeof(DateTime)) return Is(value => Dates.Read(value as string));
        if (type == typeof(DateTime?)) return Is(value => Dates.ReadOptional(value as string));
        if (type == typeof(SKColor)) return Is(Color);
        if (type == typeof(mLocaleText)) return Is(value => mLocaleText.From(value as JsonObject ?? JsonObject.None));
        if (type == typeof(List<string?>)) return Is(value => Texts(value as JsonList));
        if (type == typeof(List<mLocaleText>)) return Is(value => mLocaleText.ParseAll(value as JsonList));
        // A null point becomes the zero vector, and an element that is neither null nor an object
        // throws.
        if (type == typeof(List<Vector3>))
            return Is(value => (value as JsonList ?? []).ConvertAll(point => ((object)point.AsDictionary()).As<Vector3>()));
        if (type.IsEnum) return Made<T>(nameof(Member), type);
        if (typeof(IRecord).IsAssignableFrom(type)) return Made<T>(nameof(Record), type);
        if (typeof(IStrictRecord).IsAssignableFrom(type)) return Made<T>(nameof(Strict), type);
        // Whatever is neither special nor generic, such as int, bool or Vector3, is left to As.
        if (!type.IsGenericType) return static value => value.As<T>();

        // The last type argument is a list's element or a dictionary's value. Table returns
        // Dictionary<string, T>, so a dictionary field must have text keys or the delegate cannot
        // be created.
        var inner = type.GetGenericArguments()[^1];
        if (type.GetGenericTypeDefinition() == typeof(Dictionary<,>)) return Made<T>(nameof(Table), inner);
        return Made<T>(inner.IsEnum ? nameof(Members) : typeof(IRecord).IsAssignableFrom(inner) ? nameof(Records)
            : nameof(StrictList), inner);
    }

    /// <summary>
    /// Finds a helper by name among the static methods that are not public. Making a helper public
    /// or giving it an overload of the same name breaks this lookup.
    /// </summary>
    static Func<object?, T> Made<T>(string method, Type of)
        => typeof(KeyedValues).GetMethod(method,
            BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(of).CreateDelegate<Func<object?, T>>();

    static T Member<T>(object? value) where T : struct, Enum => CustomExtensions.Member<T>(value) ?? default;
    static List<T> Members<T>(object? value) where T : struct, Enum => CustomExtensions.Members<T>(value);

    /// <summary>
    /// A value that is no object is read as an empty one, so the caller gets a record and not null.
    /// </summary>
    internal static T Record<T>(object? value) where T : IRecord, new()
    {
        var record = new T();
        record.Fill(value as JsonObject ?? JsonObject.None);
        return record;
    }

    /// <summary>
    /// Null elements become empty records and keep their place; other elements that are no objects
    /// throw.
    /// </summary>
    internal static List<T> Records<T>(object? value) where T : IRecord, new()
        => value is JsonList list ? list.ConvertAll(item => Record<T>(item.AsDictionary())) : [];
    static Dictionary<string, T> Table<T>(object? value) where T : IRecord, new()
        => (value as JsonObject ?? JsonObject.None).ToDictionary(entry => entry.Key, entry => Record<T>(entry.Value.AsDictionary()));

    /// <summary>
    /// The new instance serves as the parser, and what ParseOne returns is the result.
    /// </summary>
    static T? Strict<T>(object? value) where T : class, IStrictRecord, new()
        => (T?)new T().ParseOne(value as JsonObject ?? JsonObject.None);
    static List<T> StrictList<T>(object? value) where T : IStrictRecord, new() => (List<T>)new T().ParseAny(value as JsonList);

    internal static List<string?> Texts(JsonList? list) => list is null ? [] : list.ConvertAll(Text);

    /// <summary>A null stays none; anything but a text fails.</summary>
    internal static string? Text(object? value)
        => value is null or string ? (string?)value : throw new ParseException($"A text was expected where there is \"{value}\".");

    /// <summary>
    /// Stricter than AsNumber: null, flags and texts such as "5" throw instead of being converted.
    /// </summary>
    internal static float Number(object? value)
        => value is int or float or double ? Convert.ToSingle(value)
            : throw new ParseException($"A number was expected where there is \"{value}\".");

    static SKColor Color(object? value)
    {
        // Format failures are turned into ParseException, so a bad colour fails like any other bad
        // value; other exceptions pass through.
        try { return (value as string ?? "").HexToColor(); }
        catch (Exception e) when (e is FormatException or ArgumentException) { throw new ParseException($"\"{value}\" is no colour."); }
    }
}
