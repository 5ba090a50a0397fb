/*
 * Turns the loosely typed values of a parsed JSON object into the type a caller asks for. Get
 * looks a key up and hands what it finds to As, which compares T with the types it knows and picks
 * a converter, each of which falls back to an empty value. Enums take a separate path through
 * Member, whose null result means "no such member": GetEnum turns that into member 0, while
 * Members throws ParseException. AsDictionary also throws, so list elements are checked more
 * strictly than single keys. The conversions from and to whole records are handed on to
 * RecordWriting.
 */
using System.Globalization;
using System.Numerics;

namespace Streetlore;

/// <summary>A tree that a record cannot take.</summary>
public sealed class ParseException(string message) : Exception(message);

public static partial class CustomExtensions
{
    /// <summary>
    /// The value of a key as the wanted type. Never fails: what is missing or does not convert gives the type's empty value.
    /// </summary>
    public static T Get<T>(this JsonObject? dict, string key)
    {
        // Stays null both when there is no object and when the key is missing, and As gives the
        // empty value for null.
        object? value = null;
        dict?.TryGetValue(key, out value);
        return value.As<T>();
    }

    /// <summary>
    /// Tries an exact type match first, then the converter for T, then default. Null matches no
    /// type, so it ends as null for a text, 0 for a number and a new empty object or list for
    /// JsonObject and JsonList.
    /// </summary>
    internal static T As<T>(this object? value)
    {
        // An object or list that already fits is returned as the same instance, so changing the
        // result changes the source tree. A nullable T matches just its own inner type: a boxed
        // int asked for as float? falls through to null.
        if (value is T same) return same;
        if (typeof(T) == typeof(string)) return (T)(object?)AsText(value)!;
        if (typeof(T) == typeof(int)) return Cast<int, T>(AsInt(value));
        if (typeof(T) == typeof(float)) return Cast<float, T>((float)AsNumber(value));
        if (typeof(T) == typeof(double)) return Cast<double, T>(AsNumber(value));
        if (typeof(T) == typeof(bool)) return Cast<bool, T>(AsFlag(value));
        if (typeof(T) == typeof(Vector2)) return Cast<Vector2, T>(AsVector2(value));
        if (typeof(T) == typeof(Vector3)) return Cast<Vector3, T>(AsVector3(value));
        if (typeof(T) == typeof(JsonObject)) return (T)(object)new JsonObject();
        if (typeof(T) == typeof(JsonList)) return (T)(object)new JsonList();
        return default!;
    }

    /// <summary>
    /// Reinterprets the value in place, without boxing. This holds just when TFrom and TTo are the
    /// same type, which the typeof test before each call has to prove.
    /// </summary>
    static TTo Cast<TFrom, TTo>(TFrom value) => System.Runtime.CompilerServices.Unsafe.As<TFrom, TTo>(ref value);

    /// <summary>
    /// The invariant culture keeps 1.5 as "1.5" on a device whose language writes a decimal comma.
    /// Objects and lists give null; texts were already returned by As.
    /// </summary>
    static string? AsText(object? value) => value switch
    {
        int or float or double => Convert.ToString(value, CultureInfo.InvariantCulture),
        bool flag => flag ? "True" : "False",
        _ => null,
    };

    /// <summary>
    /// Halves round to the even neighbour: 2.5 gives 2 and 3.5 gives 4. The range test guards the
    /// cast, so 3000000000 and NaN give 0. A text must be a whole number: "12" gives 12, "12.5"
    /// gives 0.
    /// </summary>
    static int AsInt(object? value) => value switch
    {
        int whole => whole,
        float or double => Math.Round(Convert.ToDouble(value)) is var near && near is >= int.MinValue and <= int.MaxValue ? (int)near : 0,
        string text => int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var read) ? read : 0,
        bool flag => flag ? 1 : 0,
        _ => 0,
    };

    /// <summary>
    /// Texts may have an exponent or thousands commas: "1,234.5" gives 1234.5. As narrows the
    /// result to float where that is wanted.
    /// </summary>
    static double AsNumber(object? value) => value switch
    {
        int whole => whole,
        float real => real,
        double real => real,
        string text => double.TryParse(text, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture,
            out var read) ? read : 0,
        bool flag => flag ? 1 : 0,
        _ => 0,
    };

    /// <summary>
    /// A text counts just as true or false in any letter case, so the text "1" is false while the
    /// number 1 is true.
    /// </summary>
    static bool AsFlag(object? value) => value switch
    {
        bool flag => flag,
        int whole => whole != 0,
        float real => real != 0,
        double real => real != 0,
        string text => bool.TryParse(text, out var read) && read,
        _ => false,
    };

    /// <summary>
    /// The "is var" pattern matches null too, and Get on a null object gives 0, so a value that is
    /// no object becomes the zero vector.
    /// </summary>
    static Vector2 AsVector2(object? value) => value as JsonObject is var at ? new(at.Get<float>("x"), at.Get<float>("y")) : default;
    static Vector3 AsVector3(object? value)
        => value as JsonObject is var at ? new(at.Get<float>("x"), at.Get<float>("y"), at.Get<float>("z")) : default;

    /// <summary>A member by its exact name or its number; anything else is the member 0.</summary>
    public static T GetEnum<T>(this JsonObject? dict, string key) where T : struct, Enum
        => Member<T>(dict?.GetValueOrDefault(key)) ?? default;

    /// <summary>Unlike a single one, a list with a wrong name in it fails.</summary>
    public static List<T> GetEnums<T>(this JsonObject? dict, string key) where T : struct, Enum => Members<T>(dict?.GetValueOrDefault(key));

    /// <summary>
    /// A value that is no list gives an empty list, but inside a list a null or an unknown name
    /// throws, so positions never shift silently.
    /// </summary>
    internal static List<T> Members<T>(object? value) where T : struct, Enum
        => value is JsonList list ? list.ConvertAll(item => Member<T>(item)
            ?? throw new ParseException($"There is no {typeof(T).Name} \"{item}\".")) : [];

    /// <summary>
    /// Null tells the caller that nothing matched. Names are compared exactly, letter case
    /// included, before the text is tried as a number, so "3" and 3 give the same member. A number
    /// is not checked against the declared members.
    /// </summary>
    internal static T? Member<T>(object? value) where T : struct, Enum => value switch
    {
        int number => (T)Enum.ToObject(typeof(T), number),
        string name when Names<T>.Known.TryGetValue(name, out var member) => member,
        string text when int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture,
            out var number) => (T)Enum.ToObject(typeof(T), number),
        _ => null,
    };

    /// <summary>
    /// A static field of a generic class exists once for each enum type, so the names are read by
    /// reflection on first use and then looked up.
    /// </summary>
    static class Names<T> where T : struct, Enum
    {
        public static readonly Dictionary<string, T> Known = Enum.GetNames<T>().ToDictionary(name => name, Enum.Parse<T>);
    }

    /// <summary>An element of a list as an object; none counts as an empty one.</summary>
    public static JsonObject AsDictionary(this object? value) => value switch
    {
        null => [],
        JsonObject dict => dict,
        _ => throw new ParseException($"An object was expected where there is \"{value}\"."),
    };

    /// <summary>
    /// Elements that are no text become null and keep their place, whereas KeyedValues.Texts throws
    /// on them.
    /// </summary>
    public static List<string?> ToStringList(this JsonList? list) => list is null ? [] : [.. list.Select(item => item as string)];

    /// <summary>Fills the plain fields whose names the object has.</summary>
    public static T ToObject<T>(this JsonObject dict) where T : new() => RecordWriting.FillPlain<T>(dict);

    public static void Log(this JsonObject dict) { foreach (var (key, value) in dict) Engine.Log.Note($"{key}: {value}"); }

    /// <summary>A record as an object with the names of its fields.</summary>
    public static JsonObject ConventClassToDictionary(this object record) => RecordWriting.ToJson(record);
    public static object? ConventFieldToObject(this object? value) => RecordWriting.ValueToJson(value);
}
