/*
 * Describes scenes, areas and zones, and the tables of what appears in them. An area refers to its
 * spawn tables, and each entry of a table points to a monster, a prop or an item together with its
 * probability value. References usually have a name beside them for the server. Apart from
 * mAreaZoneTemplate, which copies part of a zone when it is built, the classes only hold values
 * and leave the drawing of lots to their readers.
 */
namespace Streetlore;

public sealed class SceneBlueprint
{
    public string? name, type, mapAddress;
    public LocalizedText? displayName, description;
    public AdventureScene_Data? data;
    public AdventureScene_Objective? objectives;
    public mMonsterSpawnPoints? monsterSpawnPoints;
    public mPropSpawnPoints? propSpawnPoints;
}

public sealed class mPropSpawnPoints { public int minSpawn, maxSpawn; public onePropSpawnPoints[]? points; }
/// <summary>
/// The spawn is given by name and the place by number; monsters have the same pair in a class of
/// their own.
/// </summary>
public sealed class onePropSpawnPoints { public string? propSpawn; public int pPointID; }
public sealed class mMonsterSpawnPoints { public int minSpawn, maxSpawn; public oneMonsterPoints[]? points; }
public sealed class oneMonsterPoints { public string? monsterSpawn; public int mPointID; }

public sealed class StageBlueprint { public SceneBlueprint? sceneReference; }

public sealed class StageRewardsBlueprint
{
    public string? name;
    public List<StageRewardComponent>? rewardData;
    public bool highlight = true;
    /// <summary>
    /// A whole table starts at 100 here, while a single reward in it has a probVal that starts at
    /// 1.
    /// </summary>
    public float random = 100;
}

public sealed class StageRewardComponent
{
    public ItemBlueprint? itemReference;
    public string? rewardName;
    public string rewardType = "item";
    public int count = 1, probVal = 1;
    public bool highlight = true;
}

// ---- areas and zones

public sealed class AreaBlueprint
{
    public string? name, type;
    public int probVal;
    public StageRewardsBlueprint? playgroundRewardReference;
    /// <summary>
    /// Monsters and bosses share one kind of table, so which field a table is put in decides its
    /// role. The name in the matching field below is separate and does not follow a change made
    /// here.
    /// </summary>
    public MonsterSpawnBlueprint? monsterSpawnReference, bossSpawnReference;
    public PropSpawnBlueprint? pickupSpawnReference, propSpawnReference, playgroundPropsSpawnReference, fixedPropsSpawnReference;
    public MonsterSpawnBlueprint? fixedMonstersSpawnReference, targetMonsterSpawnReference;
    public PropSpawnBlueprint? targetPropSpawnReference;
    public string? sideDecoStyleAddress;
    /// <summary>The names of the tables above, as the server knows them.</summary>
    public string? playgroundReward, monsterSpawn, bossSpawn, pickupSpawn, propSpawn, playgroundPropsSpawn, fixedPropsSpawn,
        fixedMonstersSpawn, targetMonsterSpawn, targetPropSpawn;
}

public sealed class AreaLocationBlueprint { public string? cellID, areaName; public AreaBlueprint? area; }

public sealed class AreaZoneTemplateBlueprint
{
    public string? name, type, address, playgroundName;
    public AreaZoneDimenstionData? dimensionData;
    public int pickupCount, monsterCount, propCount, bossCount, fixedPropsCount, fixedMonstersCount, playgroundPropsCount, probVal;
    public string? fixedPropsSPawn, fixedMonsterSpawn, cellID, playgroundReward, sideDecoStyleAddress;
}

public sealed class AreaZoneDimenstionData { public int x, y; }

/// <summary>What of a zone is handed on: a copy of its own.</summary>
public sealed class mAreaZoneTemplate(AreaZoneTemplateBlueprint blueprint)
{
    /// <summary>
    /// The values are read once, while the object is built. Later changes to the blueprint do not
    /// arrive here, and a null blueprint throws.
    /// </summary>
    public string? name = blueprint.name, type = blueprint.type, address = blueprint.address;
    /// <summary>
    /// A new object rather than the blueprint's own, so resizing the copy leaves the author's data
    /// alone. A zone of 3 by 2 gives 3 by 2; one without dimensions gives 0 by 0, never null.
    /// </summary>
    public AreaZoneDimenstionData dimensionData = new() { x = blueprint.dimensionData?.x ?? 0, y = blueprint.dimensionData?.y ?? 0 };
    public string? playgroundName = blueprint.playgroundName;
    public int pickupCount = blueprint.pickupCount, monsterCount = blueprint.monsterCount, propCount = blueprint.propCount,
        bossCount = blueprint.bossCount;
    /// <summary>
    /// The fields are copied one by one. A field added to the blueprint is not handed on until it
    /// is added here; probVal, cellID, fixedMonstersCount and the spawn names stay behind.
    /// </summary>
    public int playgroundPropsCount = blueprint.playgroundPropsCount, fixedPropsCount = blueprint.fixedPropsCount;
}

// ---- what appears, and how likely

public sealed class PropSpawnBlueprint
{
    /// <summary>
    /// Pickup is the zero value, so a table with no type set counts as pickups.
    /// </summary>
    public enum Type { Pickup, Props, Container, Puzzle, NPC, Crafting }

    public string? name;
    public Type type;
    public List<PropSpawnDataReference>? data;
    public float emptyChance;
}

public sealed class PropSpawnDataReference
{
    public PropBlueprint? propBlueprint;
    /// <summary>An item that lies there instead of a prop.</summary>
    public ItemBlueprint? itemBlueprint;
    public List<PropSpawnsCondition>? condition;
    public float probVal;
    public string? propName, itemName;
}

/// <summary>
/// Unlike the table for props, type is free text and data is an array, so entries cannot be added
/// in place.
/// </summary>
public sealed class MonsterSpawnBlueprint { public string? name, type; public MonsterDataReference[]? data; public float emptyChance; }

public sealed class MonsterDataReference
{
    public MonsterBlueprint? monsterBlueprint;
    public MonsterSpawnsCondition[]? condition;
    public int level;
    public float probVal;
    public string? monsterName;
}

/// <summary>Marks the place of a condition; so far there are none.</summary>
public sealed class PropSpawnsCondition;
/// <inheritdoc cref="PropSpawnsCondition"/>
public sealed class MonsterSpawnsCondition;

public sealed class PropSpawnsCollection { public PropSpawnBlueprint[]? propSpawnData; }
public sealed class MonsterSpawnsCollection { public MonsterSpawnBlueprint[]? monsterSpawnData; }

// ---- what drifts over the map

public sealed class EventBlueprint
{
    public string? name, type;
    public double latitude, longitude;
    public string? cellID, dropName;
    public DropBlueprint? dropReference;
    /// <summary>
    /// Set apart from random below, which starts at 100; changing one does not scale the other.
    /// </summary>
    public int probVal = 10;
    public string? address;
    public int random = 100;
    public string? linkCode;
    public EventData? data;
}

public sealed class EventData { public string? code; }
public sealed class EventCollection { public EventBlueprint[]? eventsData; }
