using System.Text.Json.Nodes;

namespace Streetlore.Server;

/// <summary>One call with all that belongs to it.</summary>
sealed record Ask(JsonObject body, Func<string, string?> query, Player player, string? token, IHeaderDictionary headers)
{
    public string Text(string key) => body.Text(key);
    public int Int(string key) => body.Int(key);
    /// <summary>Who asks for none gets the city's own.</summary>
    public string Language => headers.AcceptLanguage.FirstOrDefault()?.StartsWith("en") == true ? "en" : "zh";
    public string Query(string key) => query(key) ?? "";
    /// <summary>Where the player says to be.</summary>
    public (double lat, double lng) place => (Coordinate("lat"), Coordinate("lng"));
    double Coordinate(string name) => double.TryParse(headers[name].FirstOrDefault(), System.Globalization.CultureInfo.InvariantCulture, out var value) ? value : 0;
}

/// <summary>All calls, by verb and path. Each runs alone, as a whole or not at all.</summary>
public sealed partial class Calls
{
    readonly Dictionary<string, (Func<Ask, JsonNode?> Run, bool IsOpen)> _routes = [];
    readonly Store _store;
    internal readonly WorldData world;
    internal readonly ServerOptions options;
    readonly Random _chance;

    /// <summary>How clients reach this server.</summary>
    public string address { get; internal set; } = "";

    internal Calls(WorldData world, Store store, ServerOptions options)
    {
        (this.world, _store, this.options) = (world, store, options);
        _chance = options.seed is { } seed ? new(seed) : new();
        Account();
        Adventures();
        Map();
        Town();
        Shops();
        Home();
        Fans();
    }

    internal bool Knows(string? token) => _store.Do(() => PlayerOf(token) is not null);

    DateTime Now => options.now();
    Everyone Everyone => _store.Take<Everyone>("all");

    void On(string route, Func<Ask, JsonNode?> run) => _routes.Add(route, (run, false));
    /// <summary>For those who have no session yet.</summary>
    void OnOpen(string route, Func<Ask, JsonNode?> run) => _routes.Add(route, (run, true));

    internal JsonNode? Run(string verb, string path, JsonObject body, Func<string, string?> query, string? token, IHeaderDictionary headers)
    {
        if (!_routes.TryGetValue($"{verb} {path}", out var route) && !(_routes.TryGetValue($"{verb} {path[..(path.LastIndexOf('/') + 1)]}", out route) && path.LastIndexOf('/') > 0))
            throw new Refused("unknown_call", "伺服器不懂這個要求。", "The server does not know this call.");
        if (path.LastIndexOf('/') is var slash && !_routes.ContainsKey($"{verb} {path}")) body["id"] = path[(slash + 1)..];
        return _store.Do(() =>
        {
            var player = PlayerOf(token);
            if (player is null && !route.IsOpen) throw new Refused("invalid_token", "請重新登入。", "Please sign in again.");
            return route.Run(new(body, query, player ?? new(), token, headers));
        });
    }

    // ---- giving and taking: every change of what a player holds goes through here

    /// <summary>Puts rewards into the right place, and tells what was new.</summary>
    JsonArray Give(Player player, Dictionary<string, int> rewards)
    {
        var list = new JsonArray();
        foreach (var (name, count) in rewards)
        {
            if (count <= 0) continue;
            list.Add(world.Reward(name, count, isNew: !player.everHeld.ContainsKey(name)));
            if (name.Split(':') is [var kind, var id]) GiveOther(player, kind, id, count);
            else
            {
                if (!player.items.TryGetValue(name, out var holding)) player.items[name] = holding = new() { entry = $"{player.id}-{name}" };
                holding.count += count;
                holding.last = Now;
            }
            player.everHeld[name] = player.everHeld.GetValueOrDefault(name) + count;
            Everyone.counts[name] = Everyone.counts.GetValueOrDefault(name) + count;
            Everyone.firsts.TryAdd(name, player.id);
        }
        return list;
    }

    void GiveOther(Player player, string kind, string id, int count)
    {
        switch (kind)
        {
            case "fans": Club(player, id).points += count; break;
            case "setting": Club(player, world["fans"].List("fans").First(fan => fan.List("settings").Any(setting => setting.Text("name") == id)).Text("name")).settings.Add(id); break;
            case "coupon": for (; count > 0; count--) GiveCoupon(player, id); break;
        }
    }

    void Take(Player player, string item, int count)
    {
        if (count < 0 || player.Has(item) < count) throw new Refused("not_enough", $"{world.Item(item).Text("zh")}不夠。", $"Not enough: {world.Item(item).Text("en")}.");
        if (count == 0) return;
        player.items[item].count -= count;
        if (player.items[item].count == 0) player.items.Remove(item);
        Everyone.counts[item] = Everyone.counts.GetValueOrDefault(item) - count;
    }

    void Take(Player player, Dictionary<string, int> amounts)
    {
        foreach (var (item, count) in amounts)
            if (player.Has(item) < count) Take(player, item, count);       // says what is missing before anything is gone
        foreach (var (item, count) in amounts) Take(player, item, count);
    }

    string NewId() => Guid.CreateVersion7().ToString("N");

    /// <summary>Something that may be done so many times a day.</summary>
    Player.Uses Daily(Player player, string name)
    {
        if (!player.uses.TryGetValue(name, out var uses)) player.uses[name] = uses = new();
        if (uses.day != Now.AddHours(8).Date) (uses.day, uses.total) = (Now.AddHours(8).Date, 0);
        return uses;
    }
}
