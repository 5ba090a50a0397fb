using System.Net;
using System.Net.Sockets;
using System.Text.Json;
using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;

namespace Streetlore.Server;

public sealed record ServerOptions
{
    /// <summary>What clients keep may name our address, so it had better stay the same.</summary>
    public const int UsualPort = 5210;

    /// <summary>Where players are kept; none keeps them in memory.</summary>
    public string? data { get; init; }
    /// <summary>0 takes a free port.</summary>
    public int port { get; init; }
    /// <summary>Takes another port when that one is taken.</summary>
    public bool orAnyPort { get; init; }
    /// <summary>Only this machine, unless told otherwise.</summary>
    public string host { get; init; } = "127.0.0.1";
    public string appVersion { get; init; } = "1.0.0";
    public Func<DateTime> now { get; init; } = () => DateTime.UtcNow;
    public int? seed { get; init; }
    public Action<string> log { get; init; } = Engine.Log.Warn;
    /// <summary>Brings players what others send by mail or telephone. Without a postman it stands in the log.</summary>
    public Action<string>? post { get; init; }
}

/// <summary>The game's authority: it pays, counts and remembers. It speaks JSON in one envelope.</summary>
public sealed class GameServer : IAsyncDisposable
{
    const int MostBytes = 8 << 20;

    readonly Store _store;
    readonly Calls _calls;
    readonly bool _isLocal;
    WebApplication _app = null!;

    public string address { get; private set; } = "";

    GameServer(ServerOptions options)
    {
        _isLocal = IPAddress.IsLoopback(IPAddress.Parse(options.host));
        _store = options.data is null ? new(null) : Store.Open(Path.Combine(options.data, "players.db"), options.log);
        var world = new WorldData(Path.Combine(AppContext.BaseDirectory, "world"), options.appVersion, options.now);
        foreach (var mistake in world.Mistakes()) options.log(mistake);
        _calls = new(world, _store, options);
        _calls.Sweep();
    }

    public static async Task<GameServer> Start(ServerOptions options)
    {
        var server = new GameServer(options);
        try { await server.Listen(options.port); }
        catch
        {
            server._store.Dispose();
            throw;
        }
        server._calls.address = server._calls.world.address = server.address = server._app.Urls.First();
        return server;
    }

    async Task Listen(int port)
    {
        var options = _calls.options;
        var builder = WebApplication.CreateEmptyBuilder(new());          // settings that happen to lie about are none of its business
        builder.WebHost.UseKestrelCore().ConfigureKestrel(server =>
        {
            server.AddServerHeader = false;
            server.Limits.MaxRequestBodySize = MostBytes;
            server.Listen(IPAddress.Parse(options.host), port);
        });
        _app = builder.Build();
        _app.Run(Answer);
        try { await _app.StartAsync(); }
        catch (Exception e) when (e is IOException or SocketException && options.orAnyPort && port != 0)
        {
            await _app.DisposeAsync();
            await Listen(0);                                // somebody else has it, or the system keeps it back
        }
    }

    /// <summary>Makes what every client asks for first; it takes a while.</summary>
    public Task Prepare() => _calls.Prepare();

    public Task WaitForShutdown() => _app.WaitForShutdownAsync();

    public async ValueTask DisposeAsync()
    {
        await _app.StopAsync();
        await _app.DisposeAsync();
        _store.Dispose();
    }

    /// <summary>Every call that can be made.</summary>
    internal IEnumerable<string> calls => _calls.names;

    /// <summary>For tests that compare: everything that is kept.</summary>
    internal string books => _store.text;

    /// <summary>For tests of what writers may change.</summary>
    internal WorldData world => _calls.world;

    /// <summary>For tests that want to stand in a later stage at once: what its door asks for.</summary>
    internal Task Equip(string playerID, string stage) => _calls.Equip(playerID, stage);

    // ---- one request

    async Task Answer(HttpContext context)
    {
        var (request, response) = (context.Request, context.Response);
        if (IsForeign(request))
        {
            response.StatusCode = 403;
            return;
        }
        var isFile = HttpMethods.IsGet(request.Method);     // or a page; whoever sends something hears of it as after any call
        try
        {
            if (await Files.TryAnswer(_calls, context) || await Pages.TryAnswer(_calls, context)) return;
            isFile = false;
            await Send(response, await _calls.Run(request, await ReadBody(request)));
        }
        catch (Exception e)
        {
            if (response.HasStarted) context.Abort();       // half a file is none
            else
            {
                if (isFile) response.StatusCode = 500;      // else it would be taken for the file
                await Send(response, _calls.Refusal(WhyNot(request, e)));
            }
        }
    }

    Refused WhyNot(HttpRequest request, Exception e)
    {
        if (e is Refused refused) return refused;
        if (e is JsonException or BadHttpRequestException or InvalidDataException or IOException)
            return new("bad_request", "這個要求看不懂，請再試一次。", "We could not read that. Please try again.");
        _calls.options.log($"{request.Method} {request.Path}: {(e is SqliteException ? e.Message : e)}");
        return e is SqliteException disk ? Store.WhyNot(disk)
            : new("server_error", "伺服器打了一個嗝，請再試一次。", "The server hiccuped. Please try again.");
    }

    /// <summary>A page somewhere on the web must not play in the player's name, under our own address or another one's.</summary>
    bool IsForeign(HttpRequest request)
    {
        var host = request.Host.Host;
        var isHere = host == "localhost" || IPAddress.TryParse(host.Trim('[', ']'), out var number) && IPAddress.IsLoopback(number);
        if (_isLocal && !isHere) return true;
        return request.Headers.Origin.FirstOrDefault() is { Length: > 0 } origin
            && (!Uri.TryCreate(origin, UriKind.Absolute, out var page) || page.Authority != request.Host.Value);
    }

    static async Task<JsonObject> ReadBody(HttpRequest request)
    {
        if (request.Method is not ("POST" or "PUT")) return [];
        using var reader = new StreamReader(request.Body);
        var text = await reader.ReadToEndAsync();
        if (text == "") return [];
        try
        {
            var body = JsonNode.Parse(text, documentOptions: new() { AllowDuplicateProperties = false });
            Decode(body);
            return body as JsonObject ?? throw new JsonException("A request is an object.");
        }
        catch (InvalidOperationException e) { throw new JsonException("Half a letter is none.", e); }
    }

    /// <summary>Texts are decoded when somebody reads them. What cannot be read had better be found before a call has begun.</summary>
    static void Decode(JsonNode? node)
    {
        if (node is JsonObject table) foreach (var (_, entry) in table) Decode(entry);
        else if (node is JsonArray list) foreach (var entry in list) Decode(entry);
        else if (node?.GetValueKind() == JsonValueKind.String) node.GetValue<string>();
    }

    static async Task Send(HttpResponse response, byte[] json)
    {
        response.ContentType = "application/json; charset=utf-8";
        await response.Body.WriteAsync(json);
    }
}
