/*
 * Holds an authored adventure as plain data: where monsters and props appear, what they drop, how
 * the scene runs and what the player must achieve. Items, monsters and props are referred to by
 * name. The data properties turn such a name into a blueprint through DataCollection on first
 * reading, so the collection has to be filled before then. Map objects wrap an adventure with its
 * place, and the remaining types carry positions or a figure.
 */
namespace Streetlore;

// An adventure as authors put it together, with what it looks up in the game data. What the server sends has records of its own.

public sealed class AdventureData
{
    public string? _id;
    /// <summary>
    /// Lists here are null when they were not given, which is not the same as empty, so readers
    /// have to check for both.
    /// </summary>
    public List<Adventure_MonsterSpawnPoint>? monsterSpawnPoints;
    public AdventureScene_Data? data;
    public string? name;
    public mLocaleText? displayName;
    public AdventureScene_Objective? objectives;
    public string? type;
    public List<Adventure_PropsSpawnPoint>? propSpawnPoints;
    public mLocaleText? description;
    string? _mapAddress = null;

    public string mapAddress => _mapAddress ?? "";
    public int adventureTypeID { get; set; }

    public sealed class DropInfo
    {
        public int dropID;
        public string? itemName;
        public string? dropKey;
        public int count;
        public bool disabled;

        mItemBlueprint? _data;
        /// <summary>
        /// Looked up on first reading and then kept. A miss is not kept, so a name that was unknown
        /// is searched again at the next reading.
        /// </summary>
        public mItemBlueprint? data => _data ??= DataCollection.GetItemBlueprint(itemName);
    }
}

public sealed class Adventure_MonsterSpawnPoint
{
    public string? monsterSpawn;
    public int mPointID;
    public Adventure_Monster? monster;
}

public sealed class Adventure_Monster
{
    public string? monsterName;
    public int level;
    public List<AdventureData.DropInfo>? drops;

    mMonsterBlueprint? _data;
    /// <summary>
    /// Once found, the blueprint stays even if monsterName changes afterwards; set the name before
    /// reading this.
    /// </summary>
    public mMonsterBlueprint? data => _data ??= DataCollection.GetMonsterBlueprint(monsterName);
}

public sealed class Adventure_PropsSpawnPoint
{
    public string? key;
    public string? propSpawn;
    public int pPointID;
    public Adventure_Props? prop;
}

public sealed class Adventure_Props
{
    public string? propName;
    public bool disable;
    public List<AdventureData.DropInfo>? drops;

    mPropBlueprint? _data;
    /// <summary>
    /// The same lookup by propName. The drops beside it resolve their own items separately.
    /// </summary>
    public mPropBlueprint? data => _data ??= DataCollection.GetPropBlueprint(propName);
}

public sealed class AdventureScene_Objective
{
    /// <summary>
    /// The order gives the values, from KillAllMonster = 0 to SceneEventTrigger = 4. An objective
    /// whose type is not set therefore reads as KillAllMonster, and inserting a kind in the middle
    /// would shift the later numbers.
    /// </summary>
    public enum Type { KillAllMonster, KillTargetMonster, TargetItemGet, No, SceneEventTrigger }

    public Type objectiveType;
    public mLocaleText? objectiveName;
    public bool isTimeLimited;
    public int limitedTime;
    public bool showScore;
    public List<ObjectiveTargetMonster>? targetMonsters;
    public List<ObjectiveTargetItem>? targetItems;
    public List<ObjectiveTargetEvent>? targetEvents, failedEvents;
}

public sealed class ObjectiveTargetMonster { public string? monsterName; public int amount; }
public sealed class ObjectiveTargetItem { public string? itemName; public int amount; }
public sealed class ObjectiveTargetEvent { public string? triggerKey; public mLocaleText? displayText; public int triggerAmount; }
/// <summary>
/// Refers to items by name; SetObjectivePropEvent has the same shape with blueprints in their
/// place.
/// </summary>
public sealed class ObjectivePropEvent
{
    public string? objectiveResultKey;
    public int point;
    public string? targetItemName;
    public List<string>? hintsItemName;
}

public sealed class AdventureScene_Data
{
    public bool monsterPerformInWave;
    public List<AdventureScene_Wave>? wavesInfo;
    public bool isUseSpecificItem;
    public List<string>? specificItems;
    public int controlRowCount;
    public List<AdventureScene_ImagePath>? imagePaths;
    public bool hideBattleUI;
}

public sealed class AdventureScene_Wave { public int waveTime; }
public sealed class AdventureScene_ImagePath { public string? imageKey; public List<string>? imagePaths; }

/// <summary>
/// Spawn points for a zone, in the same types as AdventureData but without objectives or scene
/// settings.
/// </summary>
public sealed class AdventureHereData
{
    public string? zoneAddress;
    public List<Adventure_MonsterSpawnPoint>? monsterSpawnPoints;
    public List<Adventure_PropsSpawnPoint>? propSpawnPoints;
}

/// <summary>Something on the map, and the adventure that waits there.</summary>
public sealed class mMapObject
{
    public string? id;
    public mLocaleText? displayName;
    /// <summary>
    /// Single precision is coarse for coordinates: around 100 degrees neighbouring values lie about
    /// 0.0000076 degrees apart, which is up to 0.85 metres on the ground. MapObjectData keeps its
    /// coordinates in double.
    /// </summary>
    public float longitude, latitude;
    public string? cellId, type, placeId;
    public AdventureData? AdventureData;
}

public sealed class MapUpdateData { public MapObjectData? mapObjects; }
public sealed class MapObjectData { public int id, mapObjectId; public double lat, lng; }

/// <summary>The figure of a fan avatar as its author frames it.</summary>
public sealed class QimFansFigureBlueprint { public mFigureData? figureData; }
