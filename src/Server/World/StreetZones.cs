using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Short adventures in the street: circles on the map, and the games in them.
partial class WorldData
{
    /// <summary>Street adventures have numbers of their own.</summary>
    const int StreetAdventures = 100;

    /// <summary>The toys that stand in the street, by the kind of game; each pays up to two points a piece.</summary>
    static readonly Dictionary<StreetGame, string> Toys = new()
    {
        [StreetGame.cup] = "GiantCup",
        [StreetGame.ring] = "LightRing",
        [StreetGame.planes] = "FlyingParcel",
        [StreetGame.television] = "DozingTelevision",
        [StreetGame.props] = "TidyCrate",
        [StreetGame.target] = "TicklishRock",
    };
    static readonly int[] Directions = [0, -32, 32, -64, 64, -16, 16, -48, 48];

    /// <summary>
    /// Games that are one thing in the middle, and not many around the player. Some pay all in one, others a point for each
    /// success.
    /// </summary>
    static readonly Dictionary<StreetGame, (string Template, bool PaysAll)> Stands = new()
    {
        [StreetGame.quiz] = ("QuizCorner", true),
        [StreetGame.score] = ("StarCatch", true),
        [StreetGame.keyMonster] = ("KeyThief", true),
        [StreetGame.slimes] = ("BouncingSlime", false),
        [StreetGame.shells] = ("FiveStones", false),
        [StreetGame.gauge] = ("BoilerWatch", false),
        [StreetGame.fitness] = ("MorningStretch", false),
        [StreetGame.lacrosse] = ("BunThrower", false),
    };

    /// <summary>Games about one thing or person, which stands there by itself.</summary>
    static readonly Dictionary<StreetGame, string> Meetings = new() { [StreetGame.prop] = "Prop", [StreetGame.npc] = "Npc" };

    /// <summary>A zone as a text, at a spot that the client has found free, and in the client's language.</summary>
    public string Zone(StreetCorner corner, Playground playground, string key, JsonNode spot, string language)
    {
        var creatures = (Stands.ContainsKey(playground.kind) ? Amounts.None : playground.monsters)
            .SelectMany(entry => Enumerable.Repeat(entry.Key, entry.Value)).ToList();
        var meeting = Meetings.GetValueOrDefault(playground.kind);
        var things = meeting is null ? [] : playground.props.Take(1).ToList();
        var kind = playground.kind == StreetGame.slime ? "Monster" : meeting ?? "Bonus";
        var standing = things.Select(Thing).Select(thing => At(0, thing, Gives(thing), "target"));
        if (kind == "Bonus" && corner.beside != "" && playground.kind != StreetGame.quiz)       // there, nothing is at hand to throw at it
            standing = [At(0, Thing(corner.beside), [], "fixedProp")];
        return Wire.Write(new
        {
            _id = "zone-" + corner.name,
            key,
            name = corner.In(language),
            type = kind.ToLowerInvariant(),
            address = playground.zone == "" ? $"street/{kind}Zone" : playground.zone,
            adventureTypeID = StreetAdventures,
            tags = "",
            latitude = spot.Number("latitude"),
            longitude = spot.Number("longitude"),
            dimensionData = new { x = spot.Number("x"), y = spot.Number("y") },
            sideDecoStyleAddress = "street/around/MarketCorner",
            brandID = "",
            playgroundName = playground.name,
            playgroundRewards = Rewards(playground.rewards).Select(reward => new
            {
                reward.rewardID,
                reward.rewardName,
                reward.rewardType,
                reward.count,
                highlight = true,
            }),
            propSpawnPoints = standing.Concat(Lying(corner.lies, 1, "pickup")),
            monsterSpawnPoints = creatures.Select((name, i) => CreatureAt(i, name, $"m{i}")),
            target = creatures.Take(1).Select(name => new
            {
                monsterID = "monster-" + name,
                monsterName = name,
                propID = "",
                propName = "",
            }).Concat(things.Select(name => new { monsterID = "", monsterName = "", propID = "prop-" + name, propName = name })),
            monsterCount = creatures.Count,
        });
    }

    object PlaygroundRecord(Playground playground) => new
    {
        _id = "playground-" + playground.name,
        name = playground.name,
        type = playground.kind,
        data = new
        {
            targetPoint = playground.points,
            objectiveType = "TargetPointReached",
            objectiveDisplayName = WhatToDo(playground),
            timeLimit = playground.seconds,
            displayWithImage = false,
            displayImageAddress = "",
            entertainmentElements = Stands.TryGetValue(playground.kind, out var stand) ? [new
            {
                entertainmentElementName = stand.Template,
                ideaPoint = stand.PaysAll ? playground.points : 1,
                angle = 0,
            }]
                : Directions.Take(playground.points + 1).Select(direction => new
                {
                    entertainmentElementName = Toys.GetValueOrDefault(playground.kind, ""),
                    ideaPoint = 1,
                    angle = direction,
                }),
            organizationCutSceneAddress = playground.host?.scene ?? "",
            organizationMapPresentAddress = playground.host?.flies ?? "",
            isUseSpecificItem = true,
            specificItems = AroundTheMiddle(playground.lends),
            hideEmptySlot = true,
            controlRowCount = 1,
            customData = playground.quiz.Count > 0 ? (object)new { playgroundQuizData = Quiz(playground) } : new { },
        },
    };

    /// <summary>What is played, what to do, and how much of it is enough.</summary>
    static Both WhatToDo(Playground playground)
    {
        var about = playground.about.Both();
        var points = playground.points;
        if (points == 0) return about;
        var goal = points == 1 ? "One point wins." : $"{points} points win.";
        return new($"{playground.zh}\n<size=18>{about.zh}{points} 分就贏。</size>", $"{playground.en}\n<size=18>{about.en} {goal}</size>");
    }

    /// <summary>What a quiz asks: names of texts, which clients show in their language.</summary>
    static object Quiz(Playground playground) => new
    {
        title = "",
        description = "",
        qnas = playground.quiz.Select((entry, i) => new
        {
            question = $"quiz_{i}",
            correctAnswer = $"quiz_{i}_right",
            otherAnswers = entry.wrong.Select((_, n) => $"quiz_{i}_wrong{n}"),
        }),
    };

    static IEnumerable<(string Name, Both Text)> QuizTexts(Playground playground) => playground.quiz.SelectMany((entry, i)
        => entry.wrong.Select((wrong, n) => ($"quiz_{i}_wrong{n}", wrong.Both())).Append(($"quiz_{i}", entry.ask.Both()))
            .Append(($"quiz_{i}_right", entry.right.Both())));
}
