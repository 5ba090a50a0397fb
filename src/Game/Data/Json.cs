/*
 * Turns JSON text into a tree of JsonObject, JsonList and plain boxed values, and such trees or
 * records back into text. Reading goes through Reader, which descends by recursion and collects
 * the values of whatever is still open on one shared stack, from which each finished list or
 * object takes its own. Objects walk a tree of headings key by key, so that rows with equal keys
 * share one heading. Headings and stack are kept per thread, so reading takes no lock. Writing
 * picks a form by the runtime type and hands what it does not know to RecordWriting.
 */
using System.Buffers;
using System.Globalization;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Streetlore;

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
        var reader = new Reader(text);
        return reader.Whole();
    }

    public static JsonObject ReadObject(string text)
        => Read(text) as JsonObject ?? throw new JsonException("The text holds no JSON object.");

    [ThreadStatic] static JsonHeading? _headings;
    [ThreadStatic] static object?[]? _room;
    static readonly object True = true, False = false;
    /// <summary>
    /// Shared boxes for -1 to 255, with -1 at index 0, so that common numbers allocate nothing.
    /// </summary>
    static readonly object[] Small = [.. Enumerable.Range(-1, 257).Select(i => (object)i)];

    ref struct Reader(ReadOnlySpan<byte> text)
    {
        Utf8JsonReader _text = new(text, Options);
        readonly JsonHeading _start = _headings ??= new();
        /// <summary>
        /// For [1,[2,3]] the inner list begins at 1, takes 2 and 3 from there and sets the count
        /// back to 1; then it is kept itself at index 1.
        /// </summary>
        object?[] _values = _room ?? new object?[256];      // of all that is open, the innermost last
        int _count;

        public object? Whole()
        {
            // The stack belongs to this reader until it is done; another one begun on this thread
            // meanwhile makes its own.
            _room = null;
            try
            {
                _text.Read();
                var value = Value();
                while (_text.Read()) { }                    // what follows the value must be blank
                return value;
            }
            catch (InvalidOperationException e) { throw new JsonException(e.Message, e); }      // half a sign in a text
            finally
            {
                // Runs after a failure, too. Left uncleared, the stack would keep the values of
                // this text alive; one that grew beyond 4096 places is let go.
                Array.Clear(_values);
                if (_values.Length <= 4096) _room = _values;
            }
        }

        object? Value()
        {
            switch (_text.TokenType)
            {
                case JsonTokenType.StartObject: return Object();
                case JsonTokenType.StartArray:
                    var first = _count;
                    while (_text.Read() && _text.TokenType != JsonTokenType.EndArray) Keep(Value());
                    return new JsonList(Take(first));
                case JsonTokenType.String: return _text.ValueIsEscaped ? _text.GetString() : Encoding.UTF8.GetString(_text.ValueSpan);
                case JsonTokenType.True: return True;
                case JsonTokenType.False: return False;
                case JsonTokenType.Number: return Number();
                default: return null;
            }
        }

        JsonObject Object()
        {
            var (first, heading) = (_count, _start);
            while (_text.Read() && _text.TokenType == JsonTokenType.PropertyName)
            {
                // A key that is escaped cannot be compared by its bytes, and Then gives null for a
                // key that comes twice or a heading that is full. The reader still stands on that
                // key when Table takes over.
                if (_text.ValueIsEscaped || heading.Then(_text.ValueSpan) is not { } next) return Table(heading, first);
                heading = next;
                _text.Read();
                Keep(Value());
            }
            return new(heading, Take(first).ToArray());
        }

        /// <summary>The rest of an object whose keys are like nobody's.</summary>
        JsonObject Table(JsonHeading heading, int first)
        {
            var table = new Dictionary<string, object?>();
            // These must be copied before the next Value call, which writes over the same places
            // of the stack.
            var values = Take(first);
            for (var i = 0; i < values.Length; i++) table[heading.names[i]] = values[i];
            do
            {
                var key = _text.GetString()!;
                _text.Read();
                // The indexer lets the last of two equal keys win, where Add would throw.
                table[key] = Value();
            }
            while (_text.Read() && _text.TokenType == JsonTokenType.PropertyName);
            return new(table);
        }

        void Keep(object? value)
        {
            if (_count == _values.Length) Array.Resize(ref _values, _count * 2);
            _values[_count++] = value;
        }

        /// <summary>
        /// The result is a view into the stack, valid only until the next Keep; callers copy it at
        /// once.
        /// </summary>
        ReadOnlySpan<object?> Take(int first)
        {
            var values = _values.AsSpan(first, _count - first);
            _count = first;
            return values;
        }

        object Number()
        {
            // The point alone decides the type: 2.0 becomes a float, 2 an int. What does not fit
            // its type becomes 0 instead of an error.
            if (_text.ValueSpan.Contains((byte)'.')) return _text.TryGetSingle(out var real) && float.IsFinite(real) ? real : 0f;
            if (!_text.TryGetInt32(out var whole)) whole = 0;
            return whole is >= -1 and < 256 ? Small[whole + 1] : whole;
        }
    }

    // ---- writing

    /// <summary>Chinese stays Chinese: no page of the web ever has this between its tags.</summary>
    static readonly JsonWriterOptions Plain = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    public static string Write(object? value)
    {
        var buffer = new ArrayBufferWriter<byte>();
        // The writer has to be disposed before the buffer is read, since only then is all its text
        // flushed.
        using (var writer = new Utf8JsonWriter(buffer, Plain)) Write(writer, value);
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
            // Must stand before the case for lists: a table is enumerable as well and would come
            // out as an array of pairs. The same holds for string above.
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
            default: Write(writer, RecordWriting.ToJson(value)); break;
        }
    }

    /// <summary>Always with a point and never with a bare exponent, or it would come back as another number.</summary>
    static string Real(double value)
    {
        // JSON has no sign for infinity or NaN.
        if (!double.IsFinite(value)) return "0.0";
        var text = value.ToString("R", CultureInfo.InvariantCulture);
        // 1E-05 is written out as 0.00001 and 1E+20 with all its digits and .0 at the end; 5 has
        // no exponent and only gets its .0 below.
        if (text.Contains('E'))
            text = Math.Abs(value) < 1 ? value.ToString("0.0" + new string('#', 60), CultureInfo.InvariantCulture)
                : value.ToString("F1", CultureInfo.InvariantCulture);
        return text.Contains('.') ? text : text + ".0";
    }

    /// <summary>
    /// Not passed on to the double version: widened, 0.1f would be written as 0.10000000149011612.
    /// </summary>
    static string Real(float value)
    {
        if (!float.IsFinite(value)) return "0.0";
        var text = value.ToString("R", CultureInfo.InvariantCulture);
        if (text.Contains('E'))
            text = MathF.Abs(value) < 1 ? value.ToString("0.0" + new string('#', 60), CultureInfo.InvariantCulture)
                : value.ToString("F1", CultureInfo.InvariantCulture);
        return text.Contains('.') ? text : text + ".0";
    }
}
