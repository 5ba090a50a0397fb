using System.Text.Json;
using System.Text.Json.Nodes;

namespace Streetlore.Server;

public sealed record ServerOptions
{
    /// <summary>Where players are kept; none keeps them in memory.</summary>
    public string? data { get; init; }
    /// <summary>0 takes a free port.</summary>
    public int port { get; init; }
    /// <summary>Only this machine, unless told otherwise.</summary>
    public string host { get; init; } = "127.0.0.1";
    public string appVersion { get; init; } = "1.0.0";
    public Func<DateTime> now { get; init; } = () => DateTime.UtcNow;
    public int? seed { get; init; }
    public Action<string> log { get; init; } = Console.WriteLine;
}

/// <summary>The game's authority in small: it pays, counts and remembers. It speaks JSON in one envelope.</summary>
public sealed class GameServer : IAsyncDisposable
{
    const int MostBytes = 8 << 20;

    readonly WebApplication _app;
    readonly Store _store;
    internal readonly Calls calls;

    public string address { get; private set; } = "";

    GameServer(ServerOptions options)
    {
        _store = new(options.data is null ? null : Path.Combine(options.data, "players.db"));
        calls = new(new WorldData(Path.Combine(AppContext.BaseDirectory, "world"), options.appVersion), _store, options);
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        builder.WebHost.ConfigureKestrel(server =>
        {
            server.Limits.MaxRequestBodySize = MostBytes;
            server.Listen(System.Net.IPAddress.Parse(options.host), options.port);
        });
        _app = builder.Build();
        _app.Run(Answer);
    }

    public static async Task<GameServer> Start(ServerOptions options)
    {
        var server = new GameServer(options);
        await server._app.StartAsync();
        server.address = server._app.Urls.First();
        server.calls.address = server.address;
        return server;
    }

    public Task WaitForShutdown() => _app.WaitForShutdownAsync();

    public async ValueTask DisposeAsync()
    {
        await _app.StopAsync();
        await _app.DisposeAsync();
        _store.Dispose();
    }

    // ---- one request

    async Task Answer(HttpContext context)
    {
        var request = context.Request;
        if (IsForeign(request))
        {
            context.Response.StatusCode = 403;              // a page somewhere on the web must not play in the player's name
            return;
        }
        if (await Files.TryAnswer(calls, context) || await Pages.TryAnswer(calls, context) || await Catalog.TryAnswer(context)) return;
        JsonNode reply;
        try
        {
            var body = await ReadBody(request);
            reply = Envelope(calls.Run(request.Method, request.Path.Value ?? "/", body, name => request.Query[name].FirstOrDefault(), request.Headers["token"].FirstOrDefault(), request.Headers));
        }
        catch (Refused refused) { reply = Refusal(refused); }
        catch (Exception e) when (e is JsonException or BadHttpRequestException or FormatException or InvalidOperationException or KeyNotFoundException or OverflowException)
        {
            calls.options.log($"{request.Method} {request.Path}: {e.GetType().Name} {e.Message}");
            reply = Refusal(new("bad_request", "這個要求看不懂，請再試一次。", "We could not read that. Please try again."));
        }
        catch (Exception e)
        {
            calls.options.log($"{request.Method} {request.Path}: {e}");
            reply = Refusal(new("server_error", "伺服器打了一個嗝，請再試一次。", "The server hiccuped. Please try again."));
        }
        context.Response.ContentType = "application/json; charset=utf-8";
        await context.Response.WriteAsync(reply.ToJsonString(Wire.Options));
    }

    static bool IsForeign(HttpRequest request)
        => request.Headers.Origin.FirstOrDefault() is { Length: > 0 } origin && (!Uri.TryCreate(origin, UriKind.Absolute, out var page) || page.Authority != request.Host.Value);

    static async Task<JsonObject> ReadBody(HttpRequest request)
    {
        if (request.Method is not ("POST" or "PUT")) return [];
        using var reader = new StreamReader(request.Body);
        var text = await reader.ReadToEndAsync();
        return text == "" ? [] : JsonNode.Parse(text) as JsonObject ?? throw new JsonException("no object");
    }

    JsonObject Version => new() { ["gameDataVersion"] = calls.world.version, ["appVersionIOS"] = "0.0.0", ["appVersionAOS"] = "0.0.0" };
    JsonObject Envelope(JsonNode? result) => new() { ["success"] = true, ["result"] = result ?? new JsonObject(), ["version"] = Version };
    JsonObject Refusal(Refused refused) => new() { ["success"] = false, ["message_name"] = refused.name, ["message"] = new JsonObject { ["zh"] = refused.zh, ["en"] = refused.en }, ["version"] = Version };
}

/// <summary>The server says no, and why, in both languages.</summary>
public sealed class Refused(string name, string zh, string en) : Exception(name)
{
    public readonly string name = name, zh = zh, en = en;
}

static class Wire
{
    public static readonly JsonSerializerOptions Options = new() { Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    public static string Text(this JsonNode? node, string key, string otherwise = "") => node?[key] is JsonValue value && value.TryGetValue<string>(out var text) ? text : otherwise;
    public static int Int(this JsonNode? node, string key, int otherwise = 0) => node?[key] is JsonValue value && value.TryGetValue<double>(out var number) ? (int)Math.Clamp(number, int.MinValue, int.MaxValue) : otherwise;
    public static double Number(this JsonNode? node, string key, double otherwise = 0) => node?[key] is JsonValue value && value.TryGetValue<double>(out var number) ? number : otherwise;
    public static bool Flag(this JsonNode? node, string key) => node?[key] is JsonValue value && value.TryGetValue<bool>(out var flag) && flag;
    public static IEnumerable<JsonNode> List(this JsonNode? node, string key) => (node?[key] as JsonArray)?.OfType<JsonNode>() ?? [];
    public static IEnumerable<string> Texts(this JsonNode? node, string key) => node.List(key).Where(item => item.GetValueKind() == JsonValueKind.String).Select(item => item.GetValue<string>());

    public static JsonArray ToArray(this IEnumerable<JsonNode?> items) => [.. items];
    public static JsonArray ToArray(this IEnumerable<string> items) => [.. items.Select(item => (JsonNode?)item)];

    /// <summary>A text in both languages.</summary>
    public static JsonObject Both(string zh, string en) => new() { ["zh"] = zh, ["en"] = en };
    public static JsonObject Both(this JsonNode? node) => Both(node.Text("zh"), node.Text("en"));
    public static string Mark(this DateTime time) => DateTime.SpecifyKind(time, DateTimeKind.Utc).ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'");
}
