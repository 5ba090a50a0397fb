/*
 * Holds the received form of status changes, displays, accidents and results of props. The enums
 * come from the authoring classes, so both forms share one set of values. A result owns its
 * trigger, which pairs a command with drop attributes and conditions.
 */
namespace Streetlore;

public sealed class mPropStatusChange : mRecord<mPropStatusChange>
{
    public string? keyToTrigger;
    /// <summary>
    /// Starts as Time, the first member of the enum, so an unset requirement looks like a timed
    /// one.
    /// </summary>
    public PropStatusChange.ChangeRequirement requirement;
    public string? toStatus;
    public float time;
    public float timeCount;
    public string? reactionKeyToOtherPart;
}

public sealed class mPropStatusDisplay : mRecord<mPropStatusDisplay>
{
    public PropStatusDisplay.Type type;
    public string? itemName;
    public float value;
    public bool showOnFocus;

    /// <summary>
    /// Hides the inherited ParseAll to return an array; naming the base in full keeps it from
    /// calling itself.
    /// </summary>
    public static new mPropStatusDisplay[] ParseAll(JsonList? list) => [.. mRecord<mPropStatusDisplay>.ParseAll(list)];
}

public sealed class mPropStatusAccident : mRecord<mPropStatusAccident>
{
    public bool performAccident;
    public float coolDown;
    public float maxRandTime;
    public List<mPropStatusAccidentDetail> accident = [];
}

public sealed class mPropStatusAccidentDetail : mRecord<mPropStatusAccidentDetail>
{
    public string? requestItemAttribute;
    public string? requestItem;
    public int probVal;
}

public sealed class mPropResult : mRecord<mPropResult>
{
    public string? resultName;
    public bool hpDamage;
    public mResultTrigger triggers = null!;
    public int linkedSkillId;
    public int linkedSkillPoint;
}

public sealed class mResultTrigger : mRecord<mResultTrigger>
{
    /// <summary>
    /// Starts as no, the enum's first member.
    /// </summary>
    public PropResult.ResultTrigger.Behaviour command;
    public List<mResultDropAttribute> attribute = [];
    public List<string?> condition = [];
}

/// <summary>
/// Starts with value 0, while ResultDropAttribute starts with 1.
/// </summary>
public sealed class mResultDropAttribute : mRecord<mResultDropAttribute>
{
    public string? field;
    public GameDefine.Check check;
    public int value;
}

/// <summary>What a thing leaves behind, by its number in the adventure.</summary>
public readonly record struct DropInfo(int id, string itemName, int amount);
