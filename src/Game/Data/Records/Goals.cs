/*
 * Describes adventure scenes and their objectives: waves, tutorial settings, and the monsters,
 * items and events to reach or avoid. Targets name their monster or item, and look up its
 * blueprint through Common when data is first read. Their GetDescription methods pass a text
 * template to Objectives.Line, which fills in the numbers and names.
 */
namespace Streetlore;

public sealed class mAdventureScene_Data : mRecord<mAdventureScene_Data>
{
    public bool monsterPerformInWave;
    public List<mAdventureScene_Wave> wavesInfo = [];
    public bool isUseSpecificItem;
    public List<string?> specificItems = [];
    public bool hideEmptySlot;
    public int controlRowCount;
    public bool isTutorial;
    public int tutorialLevel;
    public JsonObject? tutorialData;
    public List<mAdventureScene_ImagePath> imagePaths = [];
    public bool hideBattleUI;
    public bool standAloneSystem;

    /// <summary>
    /// Drops tutorial values that come with an ordinary scene, so isTutorial alone decides whether
    /// they count.
    /// </summary>
    protected override void Parsed(JsonObject dict) { if (!isTutorial) (tutorialLevel, tutorialData) = (0, null); }
}

public sealed class mAdventureScene_Wave : mRecord<mAdventureScene_Wave>
{
    public int waveTime;
}

public sealed class mAdventureScene_ImagePath : mRecord<mAdventureScene_ImagePath>
{
    public string? imageKey;
    public List<string?> imagePaths = [];
}

public sealed class mAdventureScene_Objective : mRecord<mAdventureScene_Objective>
{
    public AdventureScene_Objective.Type objectiveType;
    public mLocaleText objectiveName = null!;
    public bool isTimeLimited;
    public int limitedTime;
    public bool showScore;
    public List<mObjectiveTargetMonster> targetMonsters = [];
    public List<mObjectiveTargetItem> targetItems = [];
    public List<mObjectiveTargetEvent> targetEvents = [];
    public List<mObjectiveTargetEvent> failedEvents = [];
}

public sealed class mObjectiveTargetMonster : mRecord<mObjectiveTargetMonster>
{
    public string? monsterName;
    public int amount;

    mMonsterBlueprint? _data;
    public mMonsterBlueprint? data => _data ??= Common.GetMonsterByName(monsterName);

    /// <summary>
    /// Falls back to the raw monsterName when the blueprint is unknown or its name has no value.
    /// </summary>
    public string GetDescription() => Objectives.Line("kill_monster_objective".Tr(), amount, data?.displayName.GetValue() ?? monsterName);
}

public sealed class mObjectiveTargetItem : mRecord<mObjectiveTargetItem>
{
    public string? itemName;
    public int amount;

    mItemBlueprint? _data;
    public mItemBlueprint? data => _data ??= Common.GetItemByName(itemName);

    public string GetDescription() => Objectives.Line("get_item_objective".Tr(), amount, data?.displayName.GetValue() ?? itemName);
}

public sealed class mObjectiveTargetEvent : mRecord<mObjectiveTargetEvent>
{
    public string? triggerKey;
    public mLocaleText displayText = null!;
    public int triggerAmount;

    public string GetDescription() => Objectives.Line(displayText.GetValue(), triggerAmount);
}

/// <summary>Points for what a prop gives; it travels in the shape of a drop.</summary>
public sealed class mObjectivePropEvent : mRecord<mObjectivePropEvent>
{
    [Key("dropID")] public string? objectiveResultKey;
    [Key("itemID")] public int point;
    [Key("dropKey")] public string? targetItemName;
    public List<string?> hintsItemName = [];
}

static class Objectives
{
    /// <summary>
    /// Templates may use {amount} or {count}; both get the same number.
    /// </summary>
    public static string Line(string text, int amount) => text.Replace("{amount}", $"{amount}").Replace("{count}", $"{amount}");
    /// <summary>
    /// "Get {amount} {name}" with 3 and "rope" gives "Get 3 rope". The name goes in last, so braces
    /// inside it are not replaced, and a null name just removes the placeholder.
    /// </summary>
    public static string Line(string text, int amount, string? name) => Line(text, amount).Replace("{name}", name);
}
