using System.Buffers;
using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Streetlore;

/// <summary>A JSON object in the order of its keys. Values are texts, ints, floats, bools, objects, lists or null.</summary>
public sealed class JsonObject : Dictionary<string, object?>;
public sealed class JsonList : List<object?>;

/// <summary>
/// Reads and writes the wire. A number is a 32-bit integer or, with a point, a 32-bit float; what is written reads back the same.
/// </summary>
public static class Json
{
    static readonly JsonReaderOptions Options = new() { MaxDepth = 128, CommentHandling = JsonCommentHandling.Skip };

    /// <exception cref="JsonException">The text is no JSON.</exception>
    public static object? Read(string text) => Read(Encoding.UTF8.GetBytes(text));

    public static object? Read(ReadOnlySpan<byte> text)
    {
        var reader = new Utf8JsonReader(text, Options);
        reader.Read();
        var value = Value(ref reader);
        while (reader.Read()) { }                           // what follows the value must be blank
        return value;
    }

    public static JsonObject ReadObject(string text) => Read(text) as JsonObject ?? throw new JsonException("The text holds no JSON object.");

    static object? Value(ref Utf8JsonReader reader)
    {
        switch (reader.TokenType)
        {
            case JsonTokenType.StartObject:
                var table = new JsonObject();
                while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
                {
                    var key = reader.GetString()!;
                    reader.Read();
                    table[key] = Value(ref reader);
                }
                return table;
            case JsonTokenType.StartArray:
                var list = new JsonList();
                while (reader.Read() && reader.TokenType != JsonTokenType.EndArray) list.Add(Value(ref reader));
                return list;
            case JsonTokenType.String: return reader.GetString();
            case JsonTokenType.True: return True;
            case JsonTokenType.False: return False;
            case JsonTokenType.Number: return Number(ref reader);
            default: return null;
        }
    }

    static readonly object True = true, False = false;
    static readonly object[] Small = [.. Enumerable.Range(-1, 257).Select(i => (object)i)];

    static object Number(ref Utf8JsonReader reader)
    {
        if (reader.ValueSpan.Contains((byte)'.')) return reader.TryGetSingle(out var real) ? real : 0f;
        if (!reader.TryGetInt32(out var whole)) whole = 0;
        return whole is >= -1 and < 256 ? Small[whole + 1] : whole;
    }

    // ---- writing

    public static string Write(object? value)
    {
        var buffer = new ArrayBufferWriter<byte>();
        using (var writer = new Utf8JsonWriter(buffer, new() { Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping }))
            Write(writer, value);
        return Encoding.UTF8.GetString(buffer.WrittenSpan);
    }

    static void Write(Utf8JsonWriter writer, object? value)
    {
        switch (value)
        {
            case null: writer.WriteNullValue(); break;
            case string text: writer.WriteStringValue(text); break;
            case bool flag: writer.WriteBooleanValue(flag); break;
            case int whole: writer.WriteNumberValue(whole); break;
            case long whole: writer.WriteNumberValue(whole); break;
            case float real: writer.WriteRawValue(Real(real)); break;
            case double real: writer.WriteRawValue(Real(real)); break;
            case Enum member: writer.WriteStringValue(member.ToString()); break;
            case IDictionary<string, object?> table:
                writer.WriteStartObject();
                foreach (var (key, entry) in table)
                {
                    writer.WritePropertyName(key);
                    Write(writer, entry);
                }
                writer.WriteEndObject();
                break;
            case System.Collections.IEnumerable list:
                writer.WriteStartArray();
                foreach (var entry in list) Write(writer, entry);
                writer.WriteEndArray();
                break;
            default: Write(writer, Records.ToJson(value)); break;
        }
    }

    /// <summary>Always with a point and never with a bare exponent, or it would come back as another number.</summary>
    static string Real(double value)
    {
        if (!double.IsFinite(value)) return "0.0";
        var text = value.ToString("R", CultureInfo.InvariantCulture);
        if (text.Contains('E')) text = Math.Abs(value) < 1 ? value.ToString("0.0" + new string('#', 60), CultureInfo.InvariantCulture) : value.ToString("F1", CultureInfo.InvariantCulture);
        return text.Contains('.') ? text : text + ".0";
    }

    static string Real(float value)
    {
        if (!float.IsFinite(value)) return "0.0";
        var text = value.ToString("R", CultureInfo.InvariantCulture);
        if (text.Contains('E')) text = MathF.Abs(value) < 1 ? value.ToString("0.0" + new string('#', 60), CultureInfo.InvariantCulture) : value.ToString("F1", CultureInfo.InvariantCulture);
        return text.Contains('.') ? text : text + ".0";
    }
}
