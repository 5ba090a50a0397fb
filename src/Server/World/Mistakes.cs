using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Names that lead nowhere: a writer hears of a slip before a player does.
partial class WorldData
{
    /// <summary>Keys that hold { name: count }, of items and of what may stand in their place.</summary>
    static readonly HashSet<string> Counted = ["rewards", "needs", "price", "cost", "first", "each", "holds", "finds", "lies", "owner", "requires", "chatCost", "partnerRewards", "weekPrizes"];

    /// <summary>Keys that name something, and the lists in which it must be.</summary>
    static readonly Dictionary<string, string> Naming = new()
    {
        ["item"] = "item", ["hotbar"] = "item", ["lends"] = "item", ["advice"] = "item", ["highlights"] = "item", ["startCitizens"] = "item", ["guarantee"] = "item", ["songs"] = "item", ["entries"] = "item",
        ["keeper"] = "person", ["owner"] = "person", ["building"] = "building", ["place"] = "building", ["draw"] = "capsule machine", ["book"] = "book", ["partner"] = "partner", ["coupon"] = "coupon", ["district"] = "district",
        ["avatar"] = "figure", ["wants"] = "item", ["drops"] = "item", ["props"] = "prop", ["playgrounds"] = "playground",
        ["ending"] = "stage", ["until"] = "stage",
    };

    public IEnumerable<string> Mistakes()
    {
        IEnumerable<string> In(string file, string list) => this[file].List(list).Select(entry => entry.Text("name"));
        var names = new Dictionary<string, HashSet<string>>
        {
            ["item"] = [.. _items.Keys], ["person"] = [.. In("people", "people")], ["building"] = [.. In("buildings", "buildings")], ["capsule machine"] = [.. In("draws", "draws")], ["book"] = [.. In("catalog", "books")],
            ["partner"] = [.. In("coupons", "partners")], ["coupon"] = [.. In("coupons", "coupons")], ["district"] = [.. In("buildings", "districts")], ["figure"] = [.. Stars.SelectMany(star => star.List("avatars")).Select(avatar => avatar.Text("name"))],
            ["prop"] = [.. In("props", "props")], ["creature"] = [.. In("creatures", "creatures")],
            ["playground"] = [.. In("stages", "playgrounds")], ["stage"] = [.. In("stages", "stages")], ["star"] = [.. In("fans", "fans")],
            ["setting"] = [.. Stars.SelectMany(star => star.List("settings")).Select(setting => setting.Text("name"))],
        };
        return _files.SelectMany(file => Look(file.Value, file.Key + ".json", "", names)).Concat(Lost());
    }

    /// <summary>What is written well and still never seen: things without a place, games that nobody sets up, ways into nothing.</summary>
    IEnumerable<string> Lost()
    {
        foreach (var stage in this["stages"].List("stages"))
            foreach (var thing in Things(stage).Skip(ThingPlaces))
                yield return $"stages.json {stage.Text("name")} props: there are {ThingPlaces} places, and none is left for \"{thing.Text("name")}\"";
        var speakers = this["people"].List("people").Concat(this["creatures"].List("creatures")).Select(one => one.Text("name")).ToHashSet();
        foreach (var stage in this["stages"].List("stages"))
            if (Unknown("speaker", stage["story"]!["end"].Text("who"), speakers) is { } slip)
                yield return $"stages.json {stage.Text("name")} story: {slip}";
        foreach (var game in this["stages"].List("playgrounds"))
            if (Unknown("kind of game", game.Text("kind"), StreetGames) is { } slip) yield return $"stages.json {game.Text("name")}: {slip}";
        foreach (var thing in this["props"].List("props"))
            foreach (var part in thing.List("parts"))
                foreach (var slip in Astray(part, status => status.List("on").Select(change => change.Text("to"))))
                    yield return $"props.json {thing.Text("name")}: {slip}";
        foreach (var creature in this["creatures"].List("creatures"))
            foreach (var slip in Astray(creature["mind"], status => status.List("changes").SelectMany(change => change.Texts("toStatus"))))
                yield return $"creatures.json {creature.Text("name")} mind: {slip}";
    }

    /// <param name="ways">Where one goes from a status.</param>
    static IEnumerable<string> Astray(JsonNode? owner, Func<JsonNode, IEnumerable<string>> ways)
    {
        var statuses = owner.List("status").ToList();
        var known = statuses.Select(status => status.Text("key")).ToHashSet();
        return statuses.SelectMany(ways).Select(to => Unknown("status", to, known)).OfType<string>();
    }

    static IEnumerable<string> Look(JsonNode? node, string where, string key, Dictionary<string, HashSet<string>> names)
    {
        if (node is JsonArray list) return list.SelectMany(item => Look(item, where, key, names));
        if (node is JsonValue value) return value.TryGetValue<string>(out var text) && Naming.TryGetValue(key, out var kind) && Unknown(kind, text, names[kind]) is { } slip ? [$"{where}: {slip}"] : [];
        if (node is not JsonObject dict) return [];
        if (dict.Text("name", dict.Text("key")) is { Length: > 0 } name) where += " " + name;
        var mistakes = new List<string>();
        if (dict.ContainsKey("zh") != dict.ContainsKey("en") || dict.ContainsKey("zh") && (dict.Text("zh") == "" || dict.Text("en") == "")) mistakes.Add($"{where} {key}: no {(dict.Text("en") == "" ? "English" : "Chinese")} text");
        if (Counted.Contains(key) && dict.All(entry => entry.Value?.GetValueKind() == System.Text.Json.JsonValueKind.Number)) mistakes.AddRange(dict.Select(entry => Prize(entry.Key, names)).OfType<string>().Select(slip => $"{where} {key}: {slip}"));
        if (key == "monsters")
            foreach (var (creature, _) in dict)
                if (Unknown("creature", creature, names["creature"]) is { } slip) mistakes.Add($"{where}: {slip}");
        return mistakes.Concat(dict.SelectMany(entry => Look(entry.Value, where, entry.Key, names)));
    }

    static string? Prize(string name, Dictionary<string, HashSet<string>> names) => name.Split(':') switch
    {
        ["fans", var star] => Unknown("star", star, names["star"]), ["setting", var setting] => Unknown("setting", setting, names["setting"]), ["coupon", var coupon] => Unknown("coupon", coupon, names["coupon"]), _ => Unknown("item", name, names["item"]),
    };

    static string? Unknown(string kind, string name, HashSet<string> known) => known.Contains(name) ? null : $"no {kind} \"{name}\"; the nearest is \"{known.MinBy(other => Steps(name, other))}\"";

    /// <summary>How many letters one has to change, to add or to leave out.</summary>
    static int Steps(string one, string other)
    {
        var row = Enumerable.Range(0, other.Length + 1).ToArray();
        for (var i = 0; i < one.Length; i++)
        {
            var (corner, left) = (row[0], row[0] = i + 1);
            for (var j = 0; j < other.Length; j++)
            {
                var steps = Math.Min(Math.Min(row[j + 1], left) + 1, corner + (one[i] == other[j] ? 0 : 1));
                (corner, left, row[j + 1]) = (row[j + 1], steps, steps);
            }
        }
        return row[^1];
    }
}
