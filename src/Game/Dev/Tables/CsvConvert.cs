/*
 * Turns comma-separated text into objects by reflection. Deserialize takes the names from the
 * first row and passes each later row through SplitToDictionary, which pairs names with texts, and
 * CreateClass, which converts the texts with Get and sets the public fields. Failure travels up as
 * false and leaves Deserialize as null, with the row logged. No state is kept between calls.
 */
using System.Globalization;
using System.Reflection;
using Engine;

namespace ReadCSV;

/// <summary>Reads tables with commas into records: each field takes the column of its name. One bad row refuses the whole table.</summary>
public static class CsvConvert
{
    /// <summary>
    /// Rows are cut at each newline before quotes are looked at, so a value cannot hold one. An
    /// empty last row refuses the table, as it has no values. Names alone give an empty list, not
    /// null.
    /// </summary>
    public static List<T>? Deserialize<T>(string text) where T : new()
    {
        var rows = text.Split('\n');
        var names = rows[0].Split(',');
        var records = new List<T>();
        for (var n = 1; n < rows.Length; n++)
        {
            if (!SplitToDictionary(n, rows[n], names, out var values)) return Refuse<T>("SplitToDictionary", n);
            if (!CreateClass<T>(values, out var record)) return Refuse<T>("CreateClass", n);
            records.Add(record);
        }
        return records;
    }

    static List<T>? Refuse<T>(string step, int row)
    {
        Log.Error($"Convert unsuccessful: {step} Error:{row}");
        return null;
    }

    /// <summary>One row alone; the first one below the names is 0.</summary>
    public static List<T>? Deserialize<T>(string text, int index) where T : new()
        => Deserialize<T>(text) is { } all && index >= 0 && index < all.Count ? [all[index]] : null;

    public static bool SplitToDictionary(int number, string row, IReadOnlyList<string> names, out Dictionary<string, string> table)
    {
        table = [];
        var values = Split(row);
        if (values.Count != names.Count)
        {
            Log.Error($"{number}: fields:{values.Count} != fieldnames:{names.Count}");
            Log.Note(string.Concat(values.Select(value => value + "|")));
            return false;
        }
        // Trimming a name also takes off the carriage return of a Windows line end; values are
        // kept as they are. A name that comes twice refuses the row.
        for (var i = 0; i < values.Count; i++)
            if (!table.TryAdd(names[i].Trim(), values[i])) return false;
        return true;
    }

    /// <summary>Commas inside quotes belong to the value; two quotes there stand for one.</summary>
    static List<string> Split(string row)
    {
        var values = new List<string>();
        // hasComma notes a comma inside quotes, hadComma the same as it was before the latest
        // character. In a,"b,c" the comma after b sets hasComma, the closing quote is read with
        // hadComma true, and the last value becomes b,c.
        var (start, inQuotes, hasComma, hadComma) = (0, false, false, false);
        for (var i = 0; i < row.Length; i++)
        {
            hadComma = hasComma;
            if (row[i] == ',' && !inQuotes)
            {
                values.Add(StripDoubleQuotes(row[start..i], hasComma));
                (start, hasComma) = (i + 1, false);
            }
            else if (row[i] == ',') hasComma = true;
            else if (row[i] == '"' && inQuotes && i + 1 < row.Length && row[i + 1] == '"')
            {
                if (++i == row.Length - 1) return values;   // nothing closes the last value
            }
            else if (row[i] == '"') inQuotes = !inQuotes;
        }
        // An empty row gives no values, but "a," gives two, the second one empty.
        if (row != "") values.Add(StripDoubleQuotes(row[start..], hadComma));
        return values;
    }

    /// <param name="isQuoted">Whether the quotes around the value go: only a comma inside makes them more than a part of it.</param>
    public static string StripDoubleQuotes(string value, bool isQuoted)
    {
        value = value.Replace("\"\"", "\"");
        // Text shorter than two characters has no pair of quotes to lose, and the range would
        // throw on it.
        return isQuoted && value.Length > 1 ? value[1..^1] : value;
    }

    public static bool CreateClass<T>(IReadOnlyDictionary<string, string> table, out T record) where T : new()
    {
        // Fields are set on the boxed object; if T is a struct, record sees them only once it is
        // copied back at the end.
        object made = record = new();
        // Each public field needs a column, while columns without a field are ignored.
        foreach (var field in typeof(T).GetFields(BindingFlags.Public | BindingFlags.Instance).OrderBy(field => field.MetadataToken))
        {
            if (!table.TryGetValue(field.Name, out var text)) return Fail("file not contain", field);
            if (!Get(text, field.FieldType, out var value))
                return Fail(Names.TryGetValue(field.FieldType, out var kind) ? $"cannot convert to [{kind}]" : "Undefined Type", field);
            field.SetValue(made, value);
        }
        record = (T)made;
        return true;
    }

    static bool Fail(string what, FieldInfo field)
    {
        Log.Error($"Error: {what}: |{field.Name}|");
        return false;
    }

    /// <summary>
    /// Tells unreadable text from an unsupported type. string is absent because its text passes Get
    /// unchanged.
    /// </summary>
    static readonly Dictionary<Type, string> Names = new() { [typeof(int)] = "int", [typeof(bool)] = "bool", [typeof(float)] = "float" };

    public static bool Get(string text, Type kind, out object? value)
    {
        // Null marks failure. The invariant culture reads 1.5 alike in every language; empty text
        // passes as a string but fails for the other kinds.
        value = kind == typeof(string) ? text
            : kind == typeof(int) ? int.TryParse(text, CultureInfo.InvariantCulture, out var whole) ? whole : null
            : kind == typeof(float) ? float.TryParse(text, CultureInfo.InvariantCulture, out var real) ? real : null
            : kind == typeof(bool) && bool.TryParse(text, out var flag) ? flag
            : null;
        return value is not null;
    }

    public static void PrintDict(IReadOnlyDictionary<string, string> table)
    {
        foreach (var (name, text) in table) Log.Note($"|{name}|:|{text}|");
    }
}
