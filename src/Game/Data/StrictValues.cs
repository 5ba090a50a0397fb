/*
 * Makes, for one field of a strict record, a FieldReader that turns a raw JSON value into the
 * field's type or throws ParseException. Of compares T with the types it knows; what is left goes
 * by reflection to Records or Record, which call back into IStrictRecord, so nested records are
 * read recursively. OfOlder serves the older records with a shorter list of types and borrows Of
 * where both agree. The readers hold no state beyond the field they were made for.
 */
using System.Globalization;
using System.Numerics;
using System.Reflection;

namespace Streetlore;

/// <summary>
/// How strict records read a value, by the type of its field. A wrong kind fails; a missing text is empty, a null one is none.
/// </summary>
static class StrictValues
{
    public static FieldReader<T> Of<T>(FieldInfo field)
    {
        var type = typeof(T);
        // The branch that calls this has proved that T is TValue, which the compiler cannot see,
        // hence the detour over object. A lambda of another value type would fail here with
        // InvalidCastException as soon as the reader is made.
        FieldReader<T> Is<TValue>(Func<object?, TValue> read, Func<TValue>? absent = null, bool keeps = false)
            => new([field.Name], (Func<object?, T>)(object)read) { absent = (Func<T>?)(object?)absent, isOptional = keeps };
        Exception Wrong(object? value) => new ParseException($"{field.DeclaringType!.Name}.{field.Name} cannot be \"{value ?? "null"}\".");

        if (type == typeof(string)) return Is(value => value is null or string ? (string?)value : throw Wrong(value), () => "");
        // A wrong kind does not fail here: null, a fraction or a text such as "5" gives 0.
        if (type == typeof(int)) return Is(value => value is int whole ? whole : 0);
        if (type == typeof(float)) return Is(value => value is int or float ? value.As<float>() : 0);
        // The type argument is spelled out because Number returns a float: inference would make a
        // Func of float, which the cast in Is refuses. The result has only single precision.
        if (type == typeof(double)) return Is<double>(value => Number(value));
        // Only the exact text "true" counts as true; "True" or "1" gives false, while a number
        // fails.
        if (type == typeof(bool))
            return Is(value => value switch { null => false, bool flag => flag, string text => text == "true", _ => throw Wrong(value) });
        if (type == typeof(DateTime)) return Is(value => Dates.Parse(value as string ?? throw Wrong(value)), () => default);
        if (type == typeof(Vector2)) return Is(value => new Vector2(Axis(value, "x"), Axis(value, "y")), () => default);
        if (type == typeof(Vector3)) return Is(Point, keeps: true);
        if (type == typeof(object)) return Is(value => value);
        if (type == typeof(List<string?>)) return Is(value => KeyedValues.Texts(List(value)));
        // Items of another kind are dropped, so [1, "2", 3] gives [1, 3] and positions may shift.
        // The lists of flags and points below fail instead.
        if (type == typeof(List<int>)) return Is(value => List(value).OfType<int>().ToList());
        if (type == typeof(List<float>))
            return Is(value => List(value).Where(item => item is int or float).Select(item => item.As<float>()).ToList());
        if (type == typeof(List<bool>)) return Is(value => List(value).ConvertAll(item => item as bool? ?? throw Wrong(item)));
        if (type == typeof(List<Vector3>)) return Is(value => List(value).ConvertAll(Point));
        // Enum.TryParse alone would trim blanks and join names at commas, so "A, B" could pass as
        // a combined value; such texts are refused first. Names must match in case.
        if (type.IsEnum)
            return new([field.Name], value => value is string text && !text.AsSpan().ContainsAny(", \t")
                && Enum.TryParse(type, text, out var member) ? (T)member : throw Wrong(value)) { isOptional = true };
        // A generic type that gets this far must be a list of strict records. An int? would land
        // here too and fail at MakeGenericMethod, since int is no IStrictRecord.
        if (type.IsGenericType) return Made<T>(nameof(Records), field, type.GetGenericArguments()[0]);
        return Made<T>(nameof(Record), field, type);

        JsonList List(object? value) => value is null ? [] : value as JsonList ?? throw Wrong(value);
    }

    static readonly Type[] LikeOthers = [typeof(string), typeof(int), typeof(float), typeof(List<int>), typeof(List<float>),
        typeof(List<bool>)];

    /// <summary>The older kind has fewer types, and takes no null for a flag, a localized text or a list of texts.</summary>
    public static FieldReader<T>? OfOlder<T>(FieldInfo field)
    {
        if (typeof(T) == typeof(mLocaleText))
            return new([field.Name], value => (T)(object)mLocaleText.From(value as JsonObject
                ?? throw new ParseException($"\"{field.Name}\" should hold texts."))) { absent = () => (T)(object)new mLocaleText() };
        if (typeof(T) == typeof(bool))
            return new([field.Name], value => (T)(object)(value as bool?
                ?? throw new ParseException($"\"{field.Name}\" should be true or false."))) { absent = () => default! };
        if (Array.IndexOf(LikeOthers, typeof(T)) >= 0) return Of<T>(field);
        if (typeof(T) == typeof(List<string?>))
            return new([field.Name], value => (T)(object)KeyedValues.Texts(value as JsonList
                ?? throw new ParseException($"\"{field.Name}\" should be a list."))) { absent = () => (T)(object)new List<string?>() };
        // No reader for this type; doubles, dates, enums and nested records end here.
        return null;
    }

    static FieldReader<T> Made<T>(string method, FieldInfo field, Type of)
        => (FieldReader<T>)typeof(StrictValues).GetMethod(method, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(of)
            .Invoke(null, [field])!;

    /// <summary>One bad page does not spoil the book.</summary>
    static FieldReader<T?> Record<T>(FieldInfo field) where T : class, IStrictRecord, new() => new([field.Name], value =>
    {
        // Only ParseException is swallowed. Records has no such catch, so one bad item fails its
        // whole list, and with it the record that holds the list.
        try { return (T?)new T().ParseOne(value); }
        catch (ParseException) { return null; }
    });

    static FieldReader<List<T>?> Records<T>(FieldInfo field) where T : IStrictRecord, new()
        => new([field.Name], value => (List<T>)new T().ParseAny(value)) { absent = () => null };

    static Vector3 Point(object? value) => new(Axis(value, "x"), Axis(value, "y"), Axis(value, "z"));
    static float Axis(object? value, string key)
        => value is JsonObject dict && dict.TryGetValue(key, out var number) ? Number(number)
            : throw new ParseException($"A point needs \"{key}\".");

    /// <summary>
    /// Texts are tested before As converts them: "abc" fails, while "1,200.5" passes the test
    /// because thousands are allowed.
    /// </summary>
    static float Number(object? value) => value switch
    {
        string text when !float.TryParse(text, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture,
            out _) => throw new ParseException($"\"{text}\" is no number."),
        JsonObject or JsonList => throw new ParseException("A number was expected where there is none."),
        _ => value.As<float>(),
    };
}
