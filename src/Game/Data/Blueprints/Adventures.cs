/*
 * Describes campaigns and adventure scenes while they still point to whole blueprints, where the
 * records used in play mostly hold names. A campaign gathers its events, monsters, props, stages,
 * missions and items in one setting reference. The Set types follow the shape of
 * AdventureScene_Data and AdventureScene_Objective. Only AdventureMapDatabase acts on its own, by
 * making itself the shared instance when it is constructed; the types at the end have no members.
 */
namespace Streetlore;

/// <summary>A campaign of adventures, with all that belongs to it.</summary>
public sealed class AdventuresBlueprint
{
    /// <summary>
    /// Null until it is filled in, and so are the lists inside it; check both levels before going
    /// through them.
    /// </summary>
    public AdventuresSettingReference? settingReference;

    public sealed class AdventuresSettingReference
    {
        public string? name, type;
        public VogDate? setStartDate, setEndDate;
        public List<EventBlueprint>? flyingEventsReference;
        public List<PropBlueprint>? relatedAhPropDrop;
        public List<MonsterBlueprint>? relatedAhMonsterDrop;
        public List<StageRewardsBlueprint>? relatedAhFinalResult;
        public List<MissionsBlueprint>? relatedMissionReference;
        public List<StageRelation>? relatedStagesReference;
        public List<ItemBlueprint>? relatedItemGetFromScanCode;
        public List<ItemRelation>? itemCollectionReference;
        /// <summary>
        /// One of the few fields with a default: a campaign that says nothing about them has the
        /// stage type "stages" and is both valid and featured. Leaving a field out is thus not the
        /// same as setting it to false.
        /// </summary>
        public string stageType = "stages";
        public List<string>? itemCollection;
        public int missionCount;
        public string? relatedMissionCampaignName;
        public bool valid = true;
        public int sequence;
        public bool featured = true;
        public List<ItemDiscoverAnalysis>? itemsDiscoverCollection;
    }

    /// <summary>
    /// Names its item as text, unlike relatedItemGetFromScanCode, which holds the blueprints
    /// themselves.
    /// </summary>
    public sealed class ItemRelation { public string? itemName, strapiItemId; public List<string>? itemGetWay; }

    public sealed class StageRelation
    {
        public string? stageName, firstStageCode, secondStageCode, stageID;
        public List<MonsterBlueprint>? stageSpecificMonster;
        public List<PropBlueprint>? stageSpecificProps;
        /// <summary>
        /// Three separate lists, for rewards given every time, the first time and for a high score;
        /// each may be null.
        /// </summary>
        public List<StageRewardsBlueprint>? relatedStagesStageRewardEveryTime, relatedStagesStageRewardFirstTime,
            relatedStagesStageRewardHighScore;
    }

    /// <summary>Where an item is to be found, in words for players.</summary>
    public sealed class ItemDiscoverAnalysis
    {
        public string? name, link;
        public ItemDiscoverData? data;
        public string? contentEn, contentZh;
    }

    public sealed class ItemDiscoverData { public string? missionCampaignName, code, codeSecond, propName, monsterName; }
}

/// <summary>The maps on which adventures can be set. The newest list counts.</summary>
public sealed class AdventureMapDatabase
{
    /// <summary>
    /// Null until a database has been constructed, as reading it creates none.
    /// </summary>
    public static AdventureMapDatabase? Instance { get; private set; }

    public string[]? adventureMapDatas;

    public AdventureMapDatabase()
    {
        // A second database is reported but still takes over: after A and then B, Instance is B,
        // while code that kept a reference to A goes on reading A's maps.
        if (Instance is not null) Log.Error("Duplicated Adventure Map Database");
        Instance = this;
    }
}

// ---- adventure scenes before their items and monsters are known by name

public sealed class SetAdventureSceneData
{
    /// <summary>
    /// Matches monsterPerformInWave in AdventureScene_Data, as wave matches wavesInfo and
    /// haveSpecificItem matches isUseSpecificItem. A change of shape on one side needs the same on
    /// the other.
    /// </summary>
    public bool haveWave;
    public SetAdventureSceneWave[]? wave;
    public bool haveSpecificItem;
    public ItemBlueprint[]? specificItem;
    public int controlRowCount;
    public SetAdventureSceneImagePath[]? imagePaths;
    public bool hideBattleUI;
}

public sealed class SetAdventureSceneWave { public int waveTime; }
public sealed class SetAdventureSceneImagePath { public string? imageKey; public List<string>? imagePaths; }

public sealed class SetSceneObjective
{
    /// <summary>
    /// Uses the enum of the named form itself, so the kinds of objective cannot drift apart between
    /// the two.
    /// </summary>
    public AdventureScene_Objective.Type objectiveType;
    public LocalizedText? objectiveName;
    public bool isTimeLimited, showScore;
    public int limitedTime;
    /// <summary>
    /// These lists start empty, so entries can be added at once, whereas those of
    /// AdventureScene_Objective start as null.
    /// </summary>
    public List<SetObjectiveTargetMonster> targetMonsters = [];
    public List<SetObjectiveTargetItem> targetItems = [];
    public List<SetObjectiveTargetEvent> targetEvents = [], failEvents = [];
}

/// <summary>
/// Holds the blueprint where ObjectiveTargetItem holds itemName; the amount means the same in both.
/// </summary>
public sealed class SetObjectiveTargetItem { public ItemBlueprint? item; public int amount; }
public sealed class SetObjectiveTargetMonster { public MonsterBlueprint? monster; public int amount; }
/// <summary>
/// Needs no blueprint, since an event is known by its key alone.
/// </summary>
public sealed class SetObjectiveTargetEvent { public string? triggerKey; public mLocaleText? eventDisplay; public int triggerAmount; }
public sealed class SetObjectivePropEvent
{
    public string? objectiveResultKey;
    public int point;
    public ItemBlueprint? targetItem;
    public List<ItemBlueprint>? hintsItem;
}

// ---- marks of authored scenes, for the tools that collect them

public sealed class SceneSetter : Behaviour;
public sealed class AreaZoneTemplateSetter : Behaviour;
/// <summary>Stands for what is sent to the server.</summary>
public sealed class UploadBlueprint : WebService;
