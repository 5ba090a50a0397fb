/*
 * Reads an adventure stage in two steps. The fields of mAdventure are filled first, then its
 * Parsed method reads the scene out of a JSON text and decrypts the stage record. The resulting
 * mAdventureData holds the spawn points with their monsters, props and drops, and is handed to the
 * scene through one static field. Monsters, props and drops look their blueprints up by name on
 * first use.
 */
namespace Streetlore;

public sealed class mAdventure : mRecord<mAdventure>
{
    /// <summary>
    /// The server sends the scene as JSON text, so it lands here and Parsed builds the field named
    /// scene from it.
    /// </summary>
    [Key("scene")] public string? stringData;
    [Own] public mAdventureData? scene;
    public mAdventurePlayerStageStep playerStageStep = null!;
    public string? key;
    [Own] public PlayerStageCookies? sCk;

    /// <summary>Records that nobody can read refuse the stage: a report would overwrite them.</summary>
    protected override void Parsed(JsonObject dict)
    {
        // The fields are already filled when Parsed runs, so stringData is ready. No text gives an
        // empty scene, not null; a text holding something other than an object throws. The stage
        // type comes from the outer object, not from that text.
        scene = mAdventureData.Parse(stringData is null ? null : Json.Read(stringData).AsDictionary());
        scene.stageType = dict.Get<string?>("stageType");
        // A missing or empty record leaves sCk null. Otherwise ViewModel.PlayerID goes into the
        // decryption, so it must be set before such a stage is parsed.
        if (dict.Get<string?>("sCk") is not { Length: > 0 } records) return;
        try { sCk = PlayerStageCookies.Decrypt(records, ViewModel.PlayerID); }
        catch (Exception e)
        {
            Log.Error("Error On Decode Stage Record: " + e.Message);
            throw;
        }
    }
}

public sealed class mAdventureData : mRecord<mAdventureData>
{
    /// <summary>What the adventure scene plays.</summary>
    public static mAdventureData? CurrentAdventureData;

    [Own] public mMapChangePointData? pointData;
    public string? _id;
    public List<mAdventure_MonsterSpawnPoint> monsterSpawnPoints = [];
    /// <summary>
    /// Parsing puts a record here even when the key is missing; an instance made with new alone
    /// still has null.
    /// </summary>
    public mAdventureScene_Data data = null!;
    public string? name;
    public mLocaleText displayName = null!;
    public mAdventureScene_Objective objectives = null!;
    public string? type;
    public List<mAdventure_PropsSpawnPoint> propSpawnPoints = [];
    public mLocaleText description = null!;
    [Own] public string? stageType;
    [Key("mapAddress")] public string? _mapAddress;
    [Own] public PlayerStageCookies? savedCookies;
    [Own] public mAdventurePlayerStageStep? playerStageStep;
    [Own] public string? pointID;
    public int adventureTypeID;

    public string mapAddress => _mapAddress ?? "";
    /// <summary>
    /// Hides the inherited method to return an array, while mRecord's own version returns a List.
    /// </summary>
    public static new mAdventureData[] ParseAll(JsonList? list) => [.. mRecord<mAdventureData>.ParseAll(list)];
    /// <summary>
    /// There is one slot: a second call replaces the stage of the first, and it stays until
    /// cleared.
    /// </summary>
    public static void PassInPoIAdventureData(mAdventureData data) => CurrentAdventureData = data;
    public static void ClearCurrentAdventureData() => CurrentAdventureData = null;
}

public sealed class mAdventurePlayerStageStep : mRecord<mAdventurePlayerStageStep>
{
    public bool completed;
    public int step;
    public int nextStep;
    [Key("time")] public DateTime nextTime;
}

public sealed class mAdventure_MonsterSpawnPoint : mRecord<mAdventure_MonsterSpawnPoint>
{
    public string? monsterSpawn;
    public int mPointID;
    public mAdventure_Monster monster = null!;
}

public sealed class mAdventure_Monster : mRecord<mAdventure_Monster>
{
    public string? monsterID;
    public string? monsterName;
    public List<mDropInfo> drops = [];

    /// <summary>
    /// Builds the monster without parsing, so fields not passed here keep their starting values.
    /// </summary>
    public static mAdventure_Monster CoordinateTargetMonster(string? monsterID, string? monsterName, List<mDropInfo> drops)
        => new() { monsterID = monsterID, monsterName = monsterName, drops = drops };

    mMonsterBlueprint? _data;
    /// <summary>
    /// A found blueprint is kept, so a later change of monsterName has no effect on it. A null is
    /// not kept, and the next read asks again. Props and drops work the same way.
    /// </summary>
    public mMonsterBlueprint? data => _data ??= DataCollection.GetMonsterBlueprint(monsterName);
}

public sealed class mAdventure_PropsSpawnPoint : mRecord<mAdventure_PropsSpawnPoint>
{
    public string? propSpawn;
    public int pPointID;
    public mAdventure_Props prop = null!;
    public PropSpawnType type;
}

public sealed class mAdventure_Props : mRecord<mAdventure_Props>
{
    public string? propID;
    public string? propName;
    public bool disable;
    public List<mDropInfo> drops = [];

    mPropBlueprint? _data;
    public mPropBlueprint? data => _data ??= DataCollection.GetPropBlueprint(propName);
}

public sealed class mDropInfo : mRecord<mDropInfo>
{
    public int dropID;
    public string? itemID;
    public string? itemName;
    public string? dropKey;
    public int count;
    public bool disabled;

    mItemBlueprint? _data;
    public mItemBlueprint? data => _data ??= DataCollection.GetItemBlueprint(itemName);
}
