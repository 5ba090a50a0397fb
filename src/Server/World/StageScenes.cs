using System.Text.Json.Nodes;

namespace Streetlore.Server;

// How an adventure is laid out: a text that clients play, keep as it is, and hand back with their report.
partial class WorldData
{
    /// <summary>The numbered places that every adventure scene has: for things, for what lies on the ground (11 to 13), and for creatures (1 to 6, in the first wave 11 to 16, in the next 21 to 26).</summary>
    const int ThingPlaces = 8, FirstGroundPlace = 11, CreaturePlaces = 6;

    /// <summary>What hangs on the hoarding of a street: another star every time.</summary>
    static readonly string[] Posters = ["wallpapers/wok_crew", "wallpapers/wokky_kitchen", "wallpapers/dodo_stage", "wallpapers/clemmie_track", "wallpapers/mint_candy", "wallpapers/slow_club"];

    /// <summary>The one whom it is about, else what one finds there.</summary>
    internal string View(JsonNode stage)
        => stage.List("waves").LastOrDefault()?["monsters"] is JsonObject wave ? Picture(Find("creatures", "creatures", wave.First().Key)) : "model:" + Model(Thing(stage.Texts("props").First()));

    static string Place(JsonNode stage) => stage.Text("scene", "adventures/" + stage.Text("light", "evening"));

    public string Scene(JsonNode stage)
    {
        var waves = stage.List("waves").ToList();
        return Wire.Write(new
        {
            _id = "scene-" + stage.Text("name"), name = stage.Text("name"), displayName = stage.Both(), description = stage["about"].Both(), type = stage.Text("type"), adventureTypeID = stage.Int("order"), mapAddress = Place(stage),
            data = new
            {
                monsterPerformInWave = waves.Count > 0, wavesInfo = waves.Select((_, i) => new { waveTime = 3 * i }),
                isUseSpecificItem = stage["lends"] is not null, specificItems = AroundTheMiddle(stage.Texts("lends").ToList()), hideEmptySlot = false, controlRowCount = (stage.Texts("lends").Count() + 4) / 5,
                isTutorial = stage["tutorial"] is not null, tutorialLevel = stage.Int("tutorial"), tutorialData = LessonsAfter(stage), imagePaths = new[] { new { imageKey = "poster", imagePaths = Posters } }, hideBattleUI = false, standAloneSystem = false,
            },
            objectives = Objective(stage), propSpawnPoints = Standing(stage), monsterSpawnPoints = CreaturesIn(stage),
        });
    }

    /// <summary>The first in the middle of its row, the next ones by turns left and right of it.</summary>
    static string[] AroundTheMiddle(List<string> items)
    {
        int[] places = [2, 1, 3, 0, 4];
        var row = Enumerable.Repeat("", (items.Count + 4) / 5 * 5).ToArray();
        foreach (var (i, item) in items.Index()) row[i / 5 * 5 + places[i % 5]] = item;
        return row;
    }

    /// <summary>What has to be done there.</summary>
    public object Objective(JsonNode stage)
    {
        var goal = stage["goal"]!;
        static object Event(JsonNode entry)
            => new { triggerKey = entry.Text("key"), triggerAmount = entry.Int("count", 1), displayText = entry.Both() };
        return new
        {
            objectiveType = goal.Text("kind"), objectiveName = (goal["en"] is null ? stage : goal).Both(), isTimeLimited = stage.Int("time") > 0, limitedTime = stage.Int("time"), showScore = true,
            targetMonsters = Amounts(goal["monsters"]).Select(entry => new { monsterName = entry.Key, amount = entry.Value }), targetItems = Amounts(goal["items"]).Select(entry => new { itemName = entry.Key, amount = entry.Value }),
            targetEvents = goal.List("events").Select(Event), failedEvents = goal.List("fails").Select(Event),
        };
    }

    IEnumerable<object> CreaturesIn(JsonNode stage)
    {
        var waves = stage.List("waves").Select(wave => wave["monsters"]).Prepend(stage["waves"] is null ? stage["goal"]!["monsters"] : null);
        return waves.SelectMany((wave, i) => Amounts(wave).SelectMany(entry => Enumerable.Repeat(entry.Key, entry.Value)).Select((creature, n) => CreatureAt(i * 10 + n % CreaturePlaces + 1, creature, $"wave{i}")));
    }

    object CreatureAt(int place, string name, string wave) => new { monsterSpawn = wave, mPointID = place, monster = new { monsterID = "monster-" + name, monsterName = name, drops = LeftBehind(name) } };

    /// <summary>What a calmed creature leaves, this time.</summary>
    object[] LeftBehind(string creature)
    {
        var drop = Find("creatures", "creatures", creature)?["drops"];
        if (drop is null || Random.Shared.Next(100) >= drop.Int("chance")) return [];
        return [new { dropID = 1, itemID = Id(drop.Text("item")), itemName = drop.Text("item"), dropKey = "", count = drop.Int("count") + Random.Shared.Next(drop.Int("more") + 1), disabled = false }];
    }

    /// <summary>The most that somebody can have found in a scene, whoever was in it.</summary>
    public Dictionary<string, int> MostFinds(JsonNode scene)
    {
        var most = new Dictionary<string, int>();
        void Add(string item, int count) => most[item] = most.GetValueOrDefault(item) + count;
        foreach (var drop in scene.List("propSpawnPoints").SelectMany(point => point["prop"].List("drops"))) Add(drop.Text("itemName"), Math.Max(1, drop.Int("count")));
        foreach (var drop in scene.List("monsterSpawnPoints").SelectMany(point => point["monster"].List("drops"))) Add(drop.Text("itemName"), drop.Int("count"));
        return most;
    }
}
