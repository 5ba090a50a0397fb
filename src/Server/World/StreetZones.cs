using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Short adventures in the street: circles on the map, and the games in them.
partial class WorldData
{
    /// <summary>Street adventures have numbers of their own.</summary>
    const int StreetAdventures = 100;

    /// <summary>The toys that stand in the street, by the kind of game; each pays up to two points a piece.</summary>
    static readonly Dictionary<string, string> Toys = new()
    {
        ["cup"] = "GiantCup", ["ring"] = "LightRing", ["planes"] = "FlyingParcel", ["television"] = "DozingTelevision", ["props"] = "TidyCrate", ["target"] = "TicklishRock",
    };
    static readonly int[] Directions = [0, -32, 32, -64, 64, -16, 16, -48, 48];

    /// <summary>Games that are one thing in the middle, and not many around the player. Some pay all in one, others a point for each success.</summary>
    static readonly Dictionary<string, (string Template, bool PaysAll)> Stands = new()
    {
        ["quiz"] = ("QuizCorner", true), ["score"] = ("StarCatch", true), ["keyMonster"] = ("KeyThief", true), ["slimes"] = ("BouncingSlime", false), ["shells"] = ("FiveStones", false), ["gauge"] = ("BoilerWatch", false),
        ["fitness"] = ("MorningStretch", false), ["lacrosse"] = ("BunThrower", false),
    };

    /// <summary>Games about one thing or person, which stands there by itself.</summary>
    static readonly Dictionary<string, string> Meetings = new() { ["prop"] = "Prop", ["npc"] = "Npc" };

    /// <summary>What can be set up in the street.</summary>
    static readonly HashSet<string> StreetGames = [.. Toys.Keys, .. Stands.Keys, .. Meetings.Keys, "slime"];

    public bool IsReady(string playground) => StreetGames.Contains(Find("stages", "playgrounds", playground).Text("kind"));

    /// <summary>A zone as a text, at a spot that the client has found free, and in the client's language.</summary>
    public string Zone(JsonNode corner, JsonNode playground, string key, JsonNode spot, string language)
    {
        var creatures = Amounts(Stands.ContainsKey(playground.Text("kind")) ? null : playground["monsters"]).SelectMany(entry => Enumerable.Repeat(entry.Key, entry.Value)).ToList();
        var meeting = Meetings.GetValueOrDefault(playground.Text("kind"));
        var things = meeting is null ? [] : playground.Texts("props").Take(1).ToList();
        var kind = creatures.Count > 0 ? "Monster" : meeting ?? "Bonus";
        return Wire.Write(new
        {
            _id = "zone-" + corner.Text("name"), key, name = corner.Text(language), type = kind.ToLowerInvariant(), address = playground.Text("zone", $"street/{kind}Zone"), adventureTypeID = StreetAdventures, tags = "",
            latitude = spot.Number("latitude"), longitude = spot.Number("longitude"), dimensionData = new { x = spot.Number("x"), y = spot.Number("y") }, sideDecoStyleAddress = "street/around/MarketCorner", brandID = "",
            playgroundName = playground.Text("name"), playgroundRewards = Rewards(playground["rewards"]).Select(reward => new { reward.rewardID, reward.rewardName, reward.rewardType, reward.count, highlight = true }),
            propSpawnPoints = things.Select(name => At(0, Thing(name), [], "target")).Concat(Lying(corner, 1, "pickup")), monsterSpawnPoints = creatures.Select((name, i) => CreatureAt(i, name, $"m{i}")),
            target = creatures.Take(1).Select(name => new { monsterID = "monster-" + name, monsterName = name, propID = "", propName = "" }).Concat(things.Select(name => new { monsterID = "", monsterName = "", propID = "prop-" + name, propName = name })), monsterCount = creatures.Count,
        });
    }

    object PlaygroundRecord(JsonNode playground) => new
    {
        _id = "playground-" + playground.Text("name"), name = playground.Text("name"), type = playground.Text("kind"),
        data = new
        {
            targetPoint = playground.Int("points"), objectiveType = "TargetPointReached", objectiveDisplayName = WhatToDo(playground), timeLimit = playground.Int("seconds"), displayWithImage = false, displayImageAddress = "",
            entertainmentElements = Stands.TryGetValue(playground.Text("kind"), out var stand) ? [new { entertainmentElementName = stand.Template, ideaPoint = stand.PaysAll ? playground.Int("points") : 1, angle = 0 }]
                : Directions.Take(playground.Int("points") + 1).Select(direction => new { entertainmentElementName = Toys.GetValueOrDefault(playground.Text("kind"), ""), ideaPoint = 1, angle = direction }),
            organizationCutSceneAddress = playground["host"].Text("scene"), organizationMapPresentAddress = playground["host"].Text("flies"), isUseSpecificItem = true, specificItems = AroundTheMiddle(playground["lends"] is null ? ["bean_bag"] : playground.Texts("lends").ToList()), hideEmptySlot = true, controlRowCount = 1,
            customData = playground["quiz"] is not null ? (object)new { playgroundQuizData = Quiz(playground) } : new { },
        },
    };

    /// <summary>What to do, and how much of it is enough.</summary>
    static Both WhatToDo(JsonNode playground)
    {
        var (about, points) = (playground["about"].Both(), playground.Int("points"));
        if (points == 0) return about;
        var goal = points == 1 ? "One point wins." : $"{points} points win.";
        return new($"{about.zh}{points} 分就贏。", $"{about.en} {goal}");
    }

    /// <summary>What a quiz asks: names of texts, which clients show in their language.</summary>
    static object Quiz(JsonNode playground) => new
    {
        title = "", description = "", qnas = playground.List("quiz").Select((entry, i) => new { question = $"quiz_{i}", correctAnswer = $"quiz_{i}_right", otherAnswers = entry.List("wrong").Select((_, n) => $"quiz_{i}_wrong{n}") }),
    };

    static IEnumerable<(string Name, Both Text)> QuizTexts(JsonNode playground) => playground.List("quiz").SelectMany((entry, i)
        => entry.List("wrong").Select((wrong, n) => ($"quiz_{i}_wrong{n}", wrong.Both())).Append(($"quiz_{i}", entry["ask"].Both())).Append(($"quiz_{i}_right", entry["right"].Both())));
}
