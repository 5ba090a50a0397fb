using System.Text.Json.Nodes;

namespace Streetlore.Server;

// How an adventure is laid out: a text that clients play, keep as it is, and hand back with their report.
partial class WorldData
{
    /// <summary>
    /// The numbered places that every adventure scene has: for things, for what lies on the ground (11 to 13), and for
    /// creatures (1 to 6, in the first wave 11 to 16, in the next 21 to 26).
    /// </summary>
    const int ThingPlaces = 10, FirstGroundPlace = 11, CreaturePlaces = 6;

    /// <summary>What hangs on the hoarding of a street: another star every time.</summary>
    static readonly string[] Posters = ["wallpapers/wok_crew", "wallpapers/wokky_kitchen", "wallpapers/dodo_stage",
        "wallpapers/clemmie_track", "wallpapers/mint_candy", "wallpapers/slow_club"];

    /// <summary>The one whom it is about, else what one finds there.</summary>
    internal string View(Stage stage)
        => stage.goal.kind is GoalKind.KillTargetMonster or GoalKind.KillAllMonster && stage.waves?.LastOrDefault() is { } wave
            ? Picture(Creatures.creatures.Called(wave.monsters.First().Key)?.model) : "model:" + Model(Thing(stage.props.First()));

    public string Scene(Stage stage)
    {
        var waves = stage.waves ?? [];
        var lessons = LessonsAfter(stage);
        return Wire.Write(new
        {
            _id = "scene-" + stage.name,
            name = stage.name,
            displayName = stage.Both(),
            description = stage.about.Both(),
            type = stage.type,
            adventureTypeID = stage.order,
            mapAddress = stage.map,
            data = new
            {
                monsterPerformInWave = waves.Count > 0,
                wavesInfo = waves.Select((_, i) => new { waveTime = 3 * i }),
                isUseSpecificItem = stage.lends is not null,
                specificItems = AroundTheMiddle(stage.lends ?? []),
                hideEmptySlot = false,
                controlRowCount = ((stage.lends?.Count ?? 0) + 4) / 5,
                isTutorial = stage.tutorial is not null || lessons.Count > 0,       // only those report what one has learnt
                tutorialLevel = stage.tutorial ?? 0,
                tutorialData = lessons,
                imagePaths = new[] { new { imageKey = "poster", imagePaths = Posters } },
                hideBattleUI = stage.standsAlone,
                standAloneSystem = stage.standsAlone,
            },
            objectives = Objective(stage),
            propSpawnPoints = Standing(stage),
            monsterSpawnPoints = CreaturesIn(stage),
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
    public object Objective(Stage stage)
    {
        var goal = stage.goal;
        static object Event(GoalEvent entry)
            => new { triggerKey = entry.key, triggerAmount = entry.count, displayText = entry.Both() };
        return new
        {
            objectiveType = goal.kind,
            objectiveName = (goal.en == "" ? (Words)stage : goal).Both(),
            isTimeLimited = stage.time > 0,
            limitedTime = stage.time,
            showScore = true,
            targetMonsters = goal.monsters.Select(entry => new { monsterName = entry.Key, amount = entry.Value }),
            targetItems = goal.items.Select(entry => new { itemName = entry.Key, amount = entry.Value }),
            targetEvents = goal.events.Select(Event),
            failedEvents = goal.fails.Select(Event),
        };
    }

    IEnumerable<object> CreaturesIn(Stage stage)
    {
        var waves = (stage.waves ?? []).Select(wave => wave.monsters).Prepend(stage.waves is null ? stage.goal.monsters : Amounts.None);
        return waves.SelectMany((wave, i) => wave.SelectMany(entry => Enumerable.Repeat(entry.Key, entry.Value))
            .Select((creature, n) => CreatureAt(i * 10 + n % CreaturePlaces + 1, creature, $"wave{i}")));
    }

    object CreatureAt(int place, string name, string wave) => new
    {
        monsterSpawn = wave,
        mPointID = place,
        monster = new { monsterID = "monster-" + name, monsterName = name, drops = LeftBehind(name) },
    };

    /// <summary>What a calmed creature leaves, this time.</summary>
    object[] LeftBehind(string creature)
    {
        var drop = Creatures.creatures.Called(creature)?.drops;
        if (drop is null || chance.Next(100) >= drop.chance) return [];
        return [new
        {
            dropID = 1,
            itemID = Id(drop.item),
            itemName = drop.item,
            dropKey = "",
            count = drop.count + chance.Next(drop.more + 1),
            disabled = false,
        }];
    }

    /// <summary>The most that somebody can have found in a scene, whoever was in it.</summary>
    public Dictionary<string, int> MostFinds(JsonNode scene)
    {
        var most = new Dictionary<string, int>();
        void Add(string item, int count) => most[item] = most.GetValueOrDefault(item) + count;
        foreach (var drop in scene.List("propSpawnPoints").SelectMany(point => point["prop"].List("drops")))
            Add(drop.Text("itemName"), Math.Max(1, drop.Int("count")));
        foreach (var drop in scene.List("monsterSpawnPoints").SelectMany(point => point["monster"].List("drops")))
            Add(drop.Text("itemName"), drop.Int("count"));
        return most;
    }
}
