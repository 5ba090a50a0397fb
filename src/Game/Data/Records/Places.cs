/*
 * Describes places on the map, the stages played at them and the scores and records kept there. A
 * place owns its stages, and each stage joins a shared detail, with its level condition and scene,
 * to the player's own result and rewards. Names and descriptions come from the point type first
 * and from the place itself as a fallback. Two of the skill records replace the inherited list
 * parser with one that returns arrays.
 */
namespace Streetlore;

public sealed class mPoi : mRecord<mPoi>
{
    public List<mPoiStage> stages = [];
    public string? _id;
    /// <summary>
    /// A number of its own, not computed from stages, so changing the list leaves it as it was.
    /// </summary>
    public int stagesCount;
    public float latitude;
    public float longitude;
    [Key("place_id")] public string? placeID;
    public string? cellID;
    public string? name;
    public mLocaleText displayName = null!;
    public string? type;
    public string? typeID;
    public mLocaleText description = null!;
    /// <summary>
    /// May be null despite its type; GetName and GetDescription test for that and fall back to the
    /// texts of the place.
    /// </summary>
    public mPoiPointType pointType = null!;
    public mPoiPointData pointData = null!;

    /// <summary>As all points of its type are called; only one without a type has a name of its own.</summary>
    public string? GetName() => (pointType?.displayName ?? displayName)?.GetValue();
    /// <summary>
    /// Falls back when the type or its description is null, not when the type's text turns out
    /// empty. Gives null if neither description exists.
    /// </summary>
    public string? GetDescription() => (pointType?.description ?? description)?.GetValue();
}

public sealed class mPoiPointType : mRecord<mPoiPointType>
{
    public string? _id;
    public mLocaleText displayName = null!;
    public mLocaleText description = null!;
    public string? name;
    public bool reset;

    /// <summary>
    /// Null when the type has no name, which in mPoi.GetName is the case that leads to the place's
    /// own.
    /// </summary>
    public string? GetName() => displayName?.GetValue();
    public string? getDescription() => description?.GetValue();
}

public sealed class mPoiPointData : mRecord<mPoiPointData>
{
    public List<string?> highlightRewards = [];
}

public sealed class mPoiStage : mRecord<mPoiStage>
{
    public string? _id;
    public string? stageID;
    public string? pointID;
    /// <summary>
    /// Separate from the rewards inside stage; nothing here merges the two lists.
    /// </summary>
    public List<mPoiStageReward> rewards = [];
    public int stageNum;
    public mPoiStageDetail stage = null!;
    /// <summary>
    /// Null until filled, so test it before reading a score.
    /// </summary>
    public mPoiStagePlayer player = null!;
    public bool completed;
}

public sealed class mPoiStageDetail : mRecord<mPoiStageDetail>
{
    public string? _id;
    public mPoiStageDetailCondition condition = null!;
    public string? name;
    public string? sceneID;
    public string? typeID;
    public List<mPoiStageReward> rewards = [];
    /// <summary>
    /// Uses the enum of AdventureStage, so a change to its members also changes what this record
    /// can hold.
    /// </summary>
    public AdventureStage.Type type;
    public string? sceneName;
    public string? typeName;
    public string? rewardName;
}

public sealed class mPoiStageDetailCondition : mRecord<mPoiStageDetailCondition>
{
    public int levelStart;
    public int levelEnd;
}

public sealed class mPoiStagePlayer : mRecord<mPoiStagePlayer>
{
    public string? _id;
    public int score;
    public string? playerID;
}

public sealed class mPoiStageReward : mRecord<mPoiStageReward>
{
    public string? itemName;
    public int count;
    public bool highlight;
}

public sealed class mPoiStageSkill : mRecord<mPoiStageSkill>
{
    public string? name;
    public mPoiStageSkillInfo info = null!;

    /// <summary>
    /// Hides the inherited ParseAll to return an array. The base must be named in full, because a
    /// plain ParseAll(list) would call this method again without end.
    /// </summary>
    public static new mPoiStageSkill[] ParseAll(JsonList? list) => [.. mRecord<mPoiStageSkill>.ParseAll(list)];
}

public sealed class mPoiStageSkillInfo : mRecord<mPoiStageSkillInfo>
{
    public string? _id;
    public mLocaleText displayName = null!;
    public mLocaleText description = null!;
    public string? name;
    public string? icon_url;

    /// <summary>
    /// Copies the inherited result into an array, and names the base for the same reason as in
    /// mPoiStageSkill.
    /// </summary>
    public static new mPoiStageSkillInfo[] ParseAll(JsonList? list) => [.. mRecord<mPoiStageSkillInfo>.ParseAll(list)];
}

/// <summary>
/// Keeps scores, which carry the profile of a player, apart from records, which carry a count for a
/// prop and a point. Both start empty, so they can be looped over without a null test.
/// </summary>
public sealed class mPoiInfo : mRecord<mPoiInfo>
{
    public List<mPoiInfoScore> scores = [];
    public List<mPoiInfoRecord> records = [];
}

public sealed class mPoiInfoScore : mRecord<mPoiInfoScore>
{
    public int score;
    public string? playerID;
    public string? name;
    public string? gender;
    public string? profileImage;
    public int level;
    public int reputation;
}

public sealed class mPoiInfoRecord : mRecord<mPoiInfoRecord>
{
    public int count;
    public string? _id;
    public string? type;
    public string? propID;
    public string? pointID;
}
