/*
 * Describes the adventure around the player: the zones to play, the monsters and props nearby, the
 * rewards and the settings for areas and scanning. The zones arrive as JSON texts; mAdventureHere
 * parses them one by one and stops when enough unplayed ones are found. Each zone keeps its text
 * for the later report and asks the shared ViewModel whether it has been played. The remaining
 * types carry values, or test what a zone or target is.
 */
using System.Numerics;

namespace Streetlore;

public sealed class mAdventureHere : mRecord<mAdventureHere>
{
    [Own] public List<mAdventureHereZone> zones = [];
    public mAdventureHereNearby nearby = null!;
    /// <summary>
    /// Sets how many active zones Parsed takes, so it has to be read before that step runs.
    /// </summary>
    public int remaining;
    public List<mReward> rewards = [];

    /// <summary>As many zones as bring the player's remaining adventures, and the played ones between them.</summary>
    protected override void Parsed(JsonObject dict)
    {
        // Starts from a fresh list, so that no earlier zones are counted or kept.
        zones = [];
        var active = 0;
        foreach (var item in dict.Get<JsonList>("zones"))
        {
            // Checked before parsing, so texts after the last needed zone are not read at all.
            // With remaining 2 and zones played, active, played, active, active, the first four
            // are kept. With remaining 0 the list stays empty.
            if (active >= remaining) break;
            var zone = mAdventureHereZone.Parse(item as string ?? throw new ParseException("A zone travels as a text."));
            zones.Add(zone);
            // Played zones are kept but not counted, so the list can be longer than remaining. If
            // there are too few active zones, the loop runs to the end of the data.
            if (zone.isActive()) active++;
        }
    }
}

public sealed class mAdventureHereNearby : mRecord<mAdventureHereNearby>
{
    public List<mAdventureHereNearbyMonster> monstersAll = [];
    public List<mAdventureHereNearbyProp> propsAll = [];
}

public sealed class mAdventureHereNearbyMonster : mRecord<mAdventureHereNearbyMonster>
{
    public string? monsterID;
    public string? monsterName;
}

public sealed class mAdventureHereNearbyProp : mRecord<mAdventureHereNearbyProp>
{
    public string? propID;
    public string? propName;
    public string? itemID;
    public string? itemName;
}

public sealed class mAdventureHereZone : mRecord<mAdventureHereZone>
{
    public string? _id;
    public int bossCount;
    public int propCount;
    public int monsterCount;
    public int pickupCount;
    public int fixedPropsCount;
    public int fixedMonstersCount;
    public string? name;
    public Vector2 dimensionData;
    [Key("address")] public string? _address;
    public string? type;
    public float latitude;
    public float longitude;
    public List<mAdventure_PropsSpawnPoint> propSpawnPoints = [];
    public List<mAdventure_MonsterSpawnPoint> monsterSpawnPoints = [];
    public int adventureTypeID;
    public List<mPlaygroundReward> playgroundRewards = [];
    public string? playgroundName;
    public string? brandID;
    public List<mAdventureHereZoneTarget> target = [];
    public string? tags;
    /// <summary>
    /// Marked Own, like the start position below, as a value that the program sets rather than
    /// reads.
    /// </summary>
    [Own] public Vector3 zonePosition;
    [Own] public Vector3 playerStartPosition;
    /// <summary>The zone as it came: the report sends it back.</summary>
    [Own] public string? stringData;
    /// <summary>
    /// Identifies the zone among the played ones in isActive; a null key is looked up as an empty
    /// text.
    /// </summary>
    public string? key;
    public string? sideDecoStyleAddress;

    public static mAdventureHereZone Parse(string text) => Parse(Json.Read(text).AsDictionary(), text);

    /// <summary>
    /// Keeps the text exactly as it came, since writing the fields out again could give a different
    /// one.
    /// </summary>
    public static mAdventureHereZone Parse(JsonObject dict, string text)
    {
        var zone = Parse(dict);
        zone.stringData = text;
        return zone;
    }

    public string? address => _address;
    /// <summary>
    /// A zone counts as active unless its key is known to be played: without a ViewModel, or
    /// without a list of played keys, the answer is true. HasInstance is asked first so that
    /// Instance is not touched too early.
    /// </summary>
    public bool isActive() => !ViewModel.HasInstance || ViewModel.Instance.playedZoneKeys?.Contains(key ?? "") != true;
    public bool IsBonus => type == "bonus";
    public bool IsMonster => type == "monster";
    public bool IsProp => type == "prop";
    public bool IsNpc => type == "npc";
}

public sealed class mAdventureHereZoneTarget : mRecord<mAdventureHereZoneTarget>
{
    public string? propID;
    public string? propName;
    public string? monsterID;
    public string? monsterName;
    public List<mAdventureHereZoneTargetDrop> drops = [];

    /// <summary>
    /// Needs both id and name. A target with one of them missing is no monster, and IsProp asks the
    /// same of its own pair.
    /// </summary>
    public bool IsMonster => monsterID.NotEmpty() && monsterName.NotEmpty();
    public bool IsProp => propID.NotEmpty() && propName.NotEmpty();
}

public sealed class mAdventureHereZoneTargetDrop : mRecord<mAdventureHereZoneTargetDrop>
{
    public string? dropKey;
    public bool disable;
    public int count;
    public string? itemID;
    public string? itemName;
}

/// <summary>Free places on the map around one of them.</summary>
public sealed class MapEmptyPoints(List<Vector3> points, Vector3 center)
{
    /// <summary>
    /// A copy of the list, so later changes here do not reach the caller's list.
    /// </summary>
    public List<Vector3> points = [.. points];
    public Vector3 center = center;
}

public sealed class mAdventureHereSetting : mRecord<mAdventureHereSetting>
{
    public float areaSize;
    public int areaCount;
    public float areaSpace;
    public float zoneMinSize;
    public float zoneMaxSize;
}

public sealed class mAdventureHereSettings : mRecord<mAdventureHereSettings>
{
    public bool autoScan;
    public int autoScanInterval;
    public bool scanWhenCellIdChanged;
    public int scanWhenCellIdChangedInterval;
}

/// <summary>A free spot on the map, and the size of a zone that fits there.</summary>
public sealed class AdventureHerePoint
{
    public float x, y;
    public float latitude, longitude;
}
