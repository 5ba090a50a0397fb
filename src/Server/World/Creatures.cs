/*
 * Builds JSON from the world's own nodes: the record of a monster, and the scene of a stage as
 * text. Scene lists the monsters wave by wave, sets out lent items with AroundTheMiddle, takes the
 * goal from Objective and rolls what each monster leaves through Finds. Because of those rolls,
 * two scenes of the same stage can differ. Objective can also be asked for by itself, and Monster
 * is independent of the scene.
 */
using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Who gets cross, what stands around, and how an adventure is laid out.
partial class WorldData
{
    /// <summary>
    /// The creature must be a JSON object, as it is indexed directly. Values under "areas" and
    /// "weak" are cloned because they still belong to the creature's tree, and a node with a parent
    /// cannot be added to another. If either of the two is missing, its list is empty.
    /// </summary>
    JsonNode Monster(JsonNode creature)
    {
        var skills = creature.List("skills").ToList();
        return new JsonObject
        {
            ["_id"] = "monster-" + creature.Text("name"), ["name"] = creature.Text("name"), ["displayName"] = creature.Both(), ["description"] = creature["about"].Both(), ["type"] = creature["boss"] is null ? "normal" : "boss",
            ["monsterAddress"] = "monsters/" + Named(creature.Text("name")), ["display"] = true, ["image"] = Picture(creature), ["dropName"] = creature.Text("tint"),
            ["attribute"] = new JsonObject
            {
                ["hp"] = creature.Int("hp"), ["def"] = creature.Int("def"), ["atk"] = creature.Int("atk"), ["messageToSceneOnDead"] = "",
                ["damageAreas"] = (creature["areas"] as JsonObject ?? []).Select(entry => (JsonNode)new JsonObject { ["areaKey"] = entry.Key, ["damageMultipier"] = entry.Value!.DeepClone(), ["damageAreaApplyToMainBody"] = creature.Text("boss") != "many_parts", ["damageApplyToPartKey"] = "armour" }).ToArray(),
                ["attributeEffectDamage"] = (creature["weak"] as JsonObject ?? []).Select(entry => (JsonNode)new JsonObject { ["attribute"] = entry.Key, ["damageEffect"] = entry.Value!.DeepClone() }).ToArray(),
            },
            ["drops"] = creature["drops"] is JsonNode drop ? new JsonObject { ["itemID"] = Id(drop.Text("item")), ["itemName"] = drop.Text("item"), ["count"] = drop.Int("count"), ["countDev"] = drop.Int("more"), ["prob"] = drop.Int("chance") } : null,
            ["movement"] = new JsonObject { ["radius"] = 0.5, ["height"] = 1.0, ["maxSpeed"] = creature.Number("speed", 1), ["rotationSpeed"] = 360.0 },
            ["attacks"] = skills.Select(skill => (JsonNode)new JsonObject
            {
                // Without their keys, "prepare" counts as 0.8 and "factor" as 1, while "range" is
                // 0 and so gives a damage distance of 1.
                ["skillId"] = skill.Int("id"), ["skillKey"] = skill.Text("key"), ["damageDistance"] = skill.Number("range") + 1, ["startAttackDistance"] = skill.Number("range"), ["coolDownTime"] = skill.Number("cooldown"), ["prepareTime"] = skill.Number("prepare", 0.8),
                ["factorToDamage"] = skill.Number("factor", 1), ["isProjectile"] = skill["projectile"] is not null, ["projectileAddress"] = skill.Text("projectile") is { Length: > 0 } shot ? "monsters/projectiles/" + Named(shot) : "",
            }).ToArray(),
            ["ai"] = new JsonObject
            {
                ["searchPlayerDistance"] = 30.0, ["mindSet"] = Mind.Of(creature),
            },
        };
    }

    /// <summary>As files of the client are called.</summary>
    static string Named(string name) => string.Concat(name.Split('_').Select(word => char.ToUpperInvariant(word[0]) + word[1..]));

    // ---- a scene: the text that clients play and hand back

    const int PropPoints = 8, MonsterPoints = 6;

    /// <summary>
    /// The stage needs a "goal", which is read here and again in Objective. Drops are settled while
    /// the text is built, so they are fixed once it is handed out.
    /// </summary>
    public string Scene(JsonNode stage)
    {
        var goal = stage["goal"]!;
        var waves = stage.List("waves").ToList();
        // Waves take precedence: the goal's monsters are placed only if there are no waves. Each
        // amount is unrolled into single monsters paired with their wave, counted from 1, or 0
        // without waves. Two of a in the first wave and one of b in the second give (a, 1), (a,
        // 1), (b, 2).
        var monsters = (waves.Count > 0 ? waves.SelectMany((wave, i) => Amounts(wave["monsters"]).SelectMany(entry => Enumerable.Repeat((entry.Key, i + 1), entry.Value)))
            : Amounts(goal["monsters"]).SelectMany(entry => Enumerable.Repeat((entry.Key, 0), entry.Value))).ToList();
        // Wave times go up in steps of three: 0, 3, 6. For "lends" and "tutorial" the mere
        // presence of the key switches the flag, whatever its value.
        return new JsonObject
        {
            ["_id"] = "scene-" + stage.Text("name"), ["name"] = stage.Text("name"), ["displayName"] = stage.Both(), ["description"] = stage["about"].Both(), ["type"] = stage.Text("type"), ["adventureTypeID"] = stage.Int("order"),
            ["mapAddress"] = "adventures/" + stage.Text("light", "evening"),
            ["data"] = new JsonObject
            {
                ["monsterPerformInWave"] = waves.Count > 0, ["wavesInfo"] = waves.Select((_, i) => (JsonNode)new JsonObject { ["waveTime"] = 3 * i }).ToArray(),
                ["isUseSpecificItem"] = stage["lends"] is not null, ["specificItems"] = AroundTheMiddle(stage.Texts("lends").ToList()), ["hideEmptySlot"] = false, ["controlRowCount"] = 1, ["isTutorial"] = stage["tutorial"] is not null,
                ["tutorialLevel"] = stage.Int("tutorial"), ["tutorialData"] = new JsonObject(), ["imagePaths"] = new JsonArray(), ["hideBattleUI"] = false, ["standAloneSystem"] = false,
            },
            ["objectives"] = Objective(stage),
            ["propSpawnPoints"] = Standing(stage),
            ["monsterSpawnPoints"] = monsters.Select((monster, i) => (JsonNode)new JsonObject
            {
                // The index runs on through all waves, and each wave has its own ten numbers.
                // Index 7 in wave 2 gets 20 + 1 + 1 = 22. Beyond six monsters in a wave the points
                // are used again. With more than ten points, the numbers would run into those of
                // the next wave.
                ["monsterSpawn"] = $"wave{monster.Item2}", ["mPointID"] = monster.Item2 * 10 + i % MonsterPoints + 1,
                ["monster"] = new JsonObject { ["monsterID"] = "monster-" + monster.Key, ["monsterName"] = monster.Key, ["level"] = monster.Item2, ["drops"] = Finds(monster.Key) },
            }).ToArray(),
        }.ToJsonString(Wire.Options);
    }

    /// <summary>The first in the middle of its row, the next ones by turns left and right of it.</summary>
    static JsonArray AroundTheMiddle(List<string> items)
    {
        int[] places = [2, 1, 3, 0, 4];
        // Rounds up to whole rows of five: no items give 0 places, one to five give 5, six give
        // 10. Places left over stay empty texts.
        var row = Enumerable.Repeat("", (items.Count + 4) / 5 * 5).ToArray();
        // The integer division finds the start of the row, so the sixth item, index 5, lands at 5
        // + 2 = 7. Three items a, b, c fill a row as empty, b, a, c, empty.
        foreach (var (i, item) in items.Index()) row[i / 5 * 5 + places[i % 5]] = item;
        return row;
    }

    /// <summary>What has to be done there.</summary>
    public JsonObject Objective(JsonNode stage)
    {
        var goal = stage["goal"]!;
        // A time that is missing, zero or negative means no limit. An event without a count has to
        // happen once.
        return new JsonObject
    {
        ["objectiveType"] = goal.Text("kind"), ["objectiveName"] = stage.Both(), ["isTimeLimited"] = stage.Int("time") > 0, ["limitedTime"] = stage.Int("time"), ["showScore"] = true,
        ["targetMonsters"] = Amounts(goal["monsters"]).Select(entry => (JsonNode)new JsonObject { ["monsterName"] = entry.Key, ["amount"] = entry.Value }).ToArray(),
        ["targetItems"] = Amounts(goal["items"]).Select(entry => (JsonNode)new JsonObject { ["itemName"] = entry.Key, ["amount"] = entry.Value }).ToArray(),
        ["targetEvents"] = goal.List("events").Select(entry => (JsonNode)new JsonObject { ["triggerKey"] = entry.Text("key"), ["triggerAmount"] = entry.Int("count", 1), ["displayText"] = entry.Both() }).ToArray(),
        ["failedEvents"] = new JsonArray(),
        };
    }

    /// <summary>What a calmed creature leaves behind, this time.</summary>
    JsonArray Finds(string creature)
    {
        var drop = Find("creatures", "creatures", creature)?["drops"];
        // The roll is 0 to 99, so a chance of 30 succeeds on 0 to 29, 100 always does and 0 never.
        // Scene asks once for each monster, so two of a kind roll separately.
        if (drop is null || Random.Shared.Next(100) >= drop.Int("chance")) return [];
        // The upper bound of Next is exclusive, hence the + 1: a count of 2 with 1 more gives 2 or
        // 3.
        return new(new JsonObject { ["dropID"] = 1, ["itemID"] = Id(drop.Text("item")), ["itemName"] = drop.Text("item"), ["dropKey"] = "", ["count"] = drop.Int("count") + Random.Shared.Next(drop.Int("more") + 1), ["disabled"] = false });
    }
}
