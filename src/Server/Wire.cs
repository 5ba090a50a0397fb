/*
 * Carries the server's JSON both ways. Outgoing values go through Bytes or Write, which share
 * Options and its converters. Incoming nodes are read by the extension methods, which rest on At
 * and As and give a fallback where a key is missing or of another kind. Refused is thrown inside a
 * call and passes through Store.Do to the caller.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Streetlore.Server;

/// <summary>The server says no, and why, in both languages.</summary>
public sealed class Refused(string name, string zh, string en) : Exception(name)
{
    public readonly string name = name;
    public readonly Both words = new(zh, en);
    /// <summary>What the call has changed stays, such as a count of wrong guesses.</summary>
    public bool leavesItsMark;
}

/// <summary>A text in both languages.</summary>
public sealed record Both(string zh, string en);

/// <summary>JSON that is ready to send.</summary>
public sealed record Ready(byte[] json);

/// <summary>How answers are written, and how requests and the files of the world are read.</summary>
static class Wire
{
    /// <summary>
    /// The relaxed encoder leaves Chinese characters as they are, three bytes each where an escape
    /// takes six. No naming policy is set, so renaming a member changes the key that is sent.
    /// </summary>
    public static readonly JsonSerializerOptions Options = new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        IncludeFields = true,
        Converters = { new DateWriter(), new ReadyWriter(), new JsonStringEnumConverter() },
    };

    public static byte[] Bytes(object? value) => JsonSerializer.SerializeToUtf8Bytes(value, Options);
    public static string Write(object? value) => JsonSerializer.Serialize(value, Options);

    sealed class DateWriter : JsonConverter<DateTime>
    {
        public override DateTime Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => reader.GetDateTime();
        /// <summary>
        /// The Z is a mere literal and nothing is converted, so the value has to be in UTC already.
        /// </summary>
        public override void Write(Utf8JsonWriter writer, DateTime value, JsonSerializerOptions options)
            => writer.WriteStringValue(value.ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'", System.Globalization.CultureInfo.InvariantCulture));
    }

    sealed class ReadyWriter : JsonConverter<Ready>
    {
        public override Ready Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
            => throw new NotSupportedException();
        /// <summary>
        /// The bytes are copied in unparsed, so they must be one complete JSON value in UTF-8.
        /// </summary>
        public override void Write(Utf8JsonWriter writer, Ready value, JsonSerializerOptions options)
            => writer.WriteRawValue(value.json, skipInputValidation: true);
    }

    // ---- reading: what is missing or of another kind counts as empty

    static T? As<T>(JsonNode? node) => node is JsonValue value && value.TryGetValue<T>(out var found) ? found : default;

    static JsonNode? At(JsonNode? node, string key) => (node as JsonObject)?[key];

    public static string Text(this JsonNode? node, string key, string otherwise = "") => As<string>(At(node, key)) ?? otherwise;
    /// <summary>
    /// A number written as text gives the fallback, and so does one that overflows to infinity.
    /// </summary>
    public static double Number(this JsonNode? node, string key, double otherwise = 0)
        => At(node, key) is JsonValue value && value.TryGetValue<double>(out var number) && double.IsFinite(number) ? number : otherwise;
    /// <summary>
    /// The clamp keeps the cast in range: 3.9 becomes 3, and 1e12 stops at 2147483647.
    /// </summary>
    public static int Int(this JsonNode? node, string key, int otherwise = 0)
        => (int)Math.Clamp(node.Number(key, otherwise), int.MinValue, int.MaxValue);
    public static bool Flag(this JsonNode? node, string key) => As<bool>(At(node, key));
    /// <summary>
    /// Entries that are null drop out, so positions can differ from those in the array.
    /// </summary>
    public static IEnumerable<JsonNode> List(this JsonNode? node, string key) => (At(node, key) as JsonArray)?.OfType<JsonNode>() ?? [];
    public static IEnumerable<string> Texts(this JsonNode? node, string key) => node.List(key).Select(As<string>).OfType<string>();
    /// <summary>
    /// A node can have only one parent, so items from another tree must be cloned first, or adding
    /// them throws.
    /// </summary>
    public static JsonArray ToArray(this IEnumerable<JsonNode?> items) => [.. items];
    public static Both Both(this JsonNode? node) => new(node.Text("zh"), node.Text("en"));
}
