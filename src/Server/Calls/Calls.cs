using System.Globalization;
using System.Text;
using System.Text.Json.Nodes;

namespace Streetlore.Server;

/// <summary>One call with all that belongs to it.</summary>
sealed record Ask(JsonObject body, HttpRequest request, string token)
{
    /// <summary>Who asks. In calls that are open to everybody it may be nobody.</summary>
    public Player player { get; init; } = new();
    /// <summary>
    /// The password in the body, made unreadable for keeping; and the kept one that it fits. Both take their time, so they are
    /// made before the call has its turn.
    /// </summary>
    public string hash { get; init; } = "";
    public string fits { get; init; } = "";

    /// <summary>The one of the world's two that the client reads.</summary>
    public string language => request.Headers.AcceptLanguage.ToString().StartsWith("en") ? "en" : "zh";
    /// <summary>Of the press that the call comes from, the same each time it is sent. What only reads needs none.</summary>
    public string mark
        => !HttpMethods.IsGet(request.Method) && request.Headers[MarkHeader].FirstOrDefault() is { Length: <= LongestMark } own ? own : "";
    const string MarkHeader = "Idempotency-Key";
    const int LongestMark = 64;
    public string Text(string key) => body.Text(key);
    public int Int(string key) => body.Int(key);
    public double Number(string key) => body.Number(key);
    public string Query(string key) => request.Query[key].FirstOrDefault() ?? "";
    public double Degrees(string key) => double.TryParse(Query(key), CultureInfo.InvariantCulture, out var value) ? value : double.NaN;
}

/// <summary>All calls, by verb and path. Each runs alone, as a whole or not at all.</summary>
public sealed partial class Calls
{
    sealed record Route(Func<Ask, object?> Run, bool IsOpen, Func<Ask, Task<Ask>>? Before);

    readonly Dictionary<string, Route> _routes = [];
    readonly Store _store;
    readonly Random _chance;
    internal readonly WorldData world;
    internal readonly ServerOptions options;

    /// <summary>How clients reach this server.</summary>
    public string address { get; internal set; } = "";

    internal Calls(WorldData world, Store store, ServerOptions options)
    {
        (this.world, _store, this.options) = (world, store, options);
        _chance = world.chance = options.seed is { } seed ? new(seed) : new();
        Accounts();
        Adventures();
        Stickers();
        Items();
        Map();
        Treasures();
        Missions();
        News();
        Photos();
        Partners();
        Votes();
        Shops();
        Coupons();
        Directory();
        Rooms();
        Errands();
        Wallets();
        Fans();
        Chats();
        Quizzes();
    }

    /// <param name="before">What takes long and needs no turn of its own.</param>
    void On(string route, Func<Ask, object?> run, Func<Ask, Task<Ask>>? before = null) => _routes.Add(route, new(run, false, before));
    /// <summary>For those who have no session yet.</summary>
    void OnOpen(string route, Func<Ask, object?> run, Func<Ask, Task<Ask>>? before = null) => _routes.Add(route, new(run, true, before));

    internal IEnumerable<string> names => _routes.Keys;

    internal async Task<byte[]> Run(HttpRequest request, JsonObject body)
    {
        var path = (request.Path.Value ?? "").TrimEnd(' ');
        if (!_routes.TryGetValue($"{request.Method} {path}", out var route))
        {
            var last = path.LastIndexOf('/') + 1;               // the last piece may be an id
            if (!_routes.TryGetValue($"{request.Method} {path[..last]}", out route))
                throw new Refused("unknown_call", "伺服器不懂這個要求。", "The server does not know this call.");
            body["id"] = path[last..];
        }
        var ask = new Ask(body, request, request.Headers["token"].FirstOrDefault() ?? "");
        if (route.Before is { } before) ask = await before(ask);
        return await _store.Do(() =>
        {
            if (PlayerOf(ask.token) is { } player) ask = ask with { player = player };
            else if (!route.IsOpen) throw new Refused("invalid_token", "請重新登入。", "Please sign in again.");
            return FirstReply(ask) ?? Wire.Bytes(new { success = true, result = route.Run(ask) ?? new { }, version = Version });
        }, reply =>
        {
            if (route.IsOpen) return;
            Prolong(ask.token);
            Remember(ask, reply);
        });
    }

    object Version => new { gameDataVersion = world.version, appVersionIOS = "0.0.0", appVersionAOS = "0.0.0" };
    internal byte[] Refusal(Refused refused) => Wire.Bytes(new
    {
        success = false,
        message_name = refused.name,
        message = refused.words,
        version = Version,
    });

    /// <summary>Who has this number, and still plays.</summary>
    Glimpse? PlayerNumbered(string playerID)
        => _store.Crowd.OwnerOf(playerID) is { off: false } player && player.playerID == playerID ? player : null;

    // ---- time

    DateTime Now => options.now();
    /// <summary>The city's day. Clients take the eight hours off again where they are told the city's clock.</summary>
    DateTime CityTime => InCity(Now);
    static DateTime InCity(DateTime time) => DateTime.SpecifyKind(time.AddHours(8), DateTimeKind.Utc);
    DateTime Tomorrow => CityTime.Date.AddDays(1);

    /// <summary>
    /// Whether something happened less than so long ago. What lies ahead of us was written by a clock that was wrong, and doesn't count.
    /// </summary>
    bool IsWithin(TimeSpan time, DateTime since) => since <= Now && Now - since < time;

    /// <summary>When something ends that takes so long. Is that further away than it can be, the clock was wrong, and it is over.</summary>
    DateTime EndOf(DateTime end, TimeSpan time) => end - Now > time ? Now : end;

    /// <summary>Something that may be done so many times a day.</summary>
    Player.Uses Today(Player player, string name)
    {
        if (!player.uses.TryGetValue(name, out var uses)) player.uses[name] = uses = new();
        if (uses.day != CityTime.Date) (uses.day, uses.total, uses.marks) = (CityTime.Date, 0, []);
        return uses;
    }

    void Use(Player player, string name, int most, string zh, string en)
    {
        var uses = Today(player, name);
        if (uses.total >= most) throw new Refused("limit_reached", zh, en);
        uses.total++;
    }

    static string NewId() => Guid.CreateVersion7().ToString("N");
    static string Named(string id, string prefix) => id.StartsWith(prefix, StringComparison.Ordinal) ? id[prefix.Length..] : id;

    /// <summary>What players write down here has its limits.</summary>
    static string Short(string text, int most = 100)
        => text.Length <= most ? text : throw new Refused("too_long", "太長了。", "That is too long.");

    /// <summary>
    /// For words that others read: a hundred empty lines would push all else out of their sight, a tower of marks on one
    /// letter would cover it, and a sign that turns the writing round would turn theirs, too.
    /// </summary>
    static string InOneLine(string text)
    {
        const int MostMarks = 2, Joiner = 0x200d;
        var line = new StringBuilder();
        var marks = 0;
        foreach (var letter in text.EnumerateRunes())
        {
            var kind = Rune.GetUnicodeCategory(letter);
            marks = kind is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark ? marks + 1 : 0;
            if (marks > MostMarks || kind == UnicodeCategory.Format && letter.Value != Joiner) continue;
            line.Append(kind == UnicodeCategory.Control ? " " : letter.ToString());
        }
        return string.Join(' ', line.ToString().Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries));
    }

    static void Count(Dictionary<string, int> counts, string name, int by = 1)
    {
        var count = counts.GetValueOrDefault(name) + by;
        if (count == 0) counts.Remove(name);
        else counts[name] = count;
    }
}
