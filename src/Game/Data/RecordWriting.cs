/*
 * Converts records to JSON objects by reflection and fills simple ones back. ToJson walks the
 * fields of a record and ValueToJson converts each value; they call each other for nested records,
 * lists and tables, so the data must be a tree without cycles. FillPlain goes the other way for
 * fields of a few plain types, converting through CustomExtensions.As.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Numerics;
using System.Reflection;

namespace Streetlore;

/// <summary>Records as JSON objects with the names of their fields.</summary>
static class RecordWriting
{
    /// <summary>
    /// Field lists by run-time type, so reflection is not repeated for each record; threads may
    /// share it.
    /// </summary>
    static readonly ConcurrentDictionary<Type, FieldInfo[]> Fields = [];

    /// <param name="withNulls">Also names what is not there.</param>
    public static JsonObject ToJson(object record, bool withNulls = false)
    {
        var dict = new JsonObject();
        // Uses the run-time type, so fields of a derived record are included. Without withNulls a
        // null field is left out: a null and b 1 give just b.
        foreach (var field in Fields.GetOrAdd(record.GetType(), type => [.. Filling.FieldsOf(type)]))
            if (ValueToJson(field.GetValue(record), withNulls) is var value && (withNulls || value is not null)) dict[field.Name] = value;
        return dict;
    }

    /// <summary>
    /// Nulls inside lists and tables are kept whatever withNulls says, so positions and keys
    /// survive.
    /// </summary>
    public static object? ValueToJson(object? value, bool withNulls = false)
    {
        // The order of cases matters: texts and dictionaries are enumerable too, so they must be
        // caught before the general IEnumerable case. JSON objects and lists are passed on as the
        // same instance.
        switch (value)
        {
            case null or string or bool or int or double or float or JsonObject or JsonList: return value;
            case Enum member: return member.ToString();
            case Vector2 v: return new JsonObject { ["x"] = v.X, ["y"] = v.Y };
            case Vector3 v: return new JsonObject { ["x"] = v.X, ["y"] = v.Y, ["z"] = v.Z };
            // Takes the exact type alone; a derived class goes on to the cases below.
            case mLocaleText text when text.GetType() == typeof(mLocaleText): return text.ToJson();
            case IDictionary table:
                var copy = new JsonObject();
                foreach (DictionaryEntry entry in table) copy[entry.Key.ToString()!] = ValueToJson(entry.Value, withNulls);
                return copy;
            case IEnumerable items:
                var list = new JsonList();
                foreach (var item in items) list.Add(ValueToJson(item, withNulls));
                return list;
            default: return ToJson(value, withNulls);
        }
    }

    static readonly HashSet<Type> Plain = [typeof(string), typeof(bool), typeof(int), typeof(double), typeof(float),
        typeof(Vector2), typeof(Vector3)];

    /// <summary>The plain fields whose names the object has.</summary>
    public static T FillPlain<T>(JsonObject dict) where T : new()
    {
        // Held as object because SetValue on an unboxed struct would fill a copy and lose the
        // values.
        object record = new T();
        // Fields of other types, and those whose key is missing, keep what new T() gave them. A
        // key that is present overwrites even when it does not convert: "abc" sets an int field to
        // 0.
        foreach (var field in Filling.FieldsOf(typeof(T)).Where(field => Plain.Contains(field.FieldType)))
            if (dict.TryGetValue(field.Name, out var value))
                field.SetValue(record, typeof(CustomExtensions)
                    .GetMethod(nameof(CustomExtensions.As),
                    BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(field.FieldType).Invoke(null, [value]));
        return (T)record;
    }
}
