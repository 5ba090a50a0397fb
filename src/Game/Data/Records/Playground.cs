/*
 * Describes a playground: its objective, target, time limit and the elements offered in it, along
 * with the rewards it gives. The playground wraps one data record that holds nearly all of the
 * settings, and rewards stand apart as records of their own.
 */
namespace Streetlore;

public sealed class mPlayground : mRecord<mPlayground>
{
    public string? _id;
    [Required] public mPlaygroundData data = null!;
    public string? name;
    public string? type;
}

public sealed class mPlaygroundData : mRecord<mPlaygroundData>
{
    public int targetPoint;
    public PlaygroundData.ObjectiveType objectiveType;
    public bool displayWithImage;
    public string? displayImageAddress;
    public mLocaleText objectiveDisplayName = null!;
    public int timeLimit;
    public List<mEntertainmentElement> entertainmentElements = [];
    public string? organizationCutSceneAddress;
    public string? organizationMapPresentAddress;
    public bool isUseSpecificItem;
    public List<string?> specificItems = [];
    public bool hideEmptySlot;
    public int controlRowCount;
    /// <summary>
    /// Free-form values, kept as raw JSON; whoever reads them must know the keys.
    /// </summary>
    public JsonObject customData = [];
}

public sealed class mEntertainmentElement : mRecord<mEntertainmentElement>
{
    public string? entertainmentElementName;
    public int ideaPoint;
    public int angle;
}

public sealed class mPlaygroundReward : mRecord<mPlaygroundReward>
{
    public string? rewardID;
    public string? rewardName;
    [Key("rewardType")] public string? type;
    public int count;
    public bool highlight;

    /// <summary>
    /// Matches the exact word. A null or different type makes both this and IsCoupon false, so
    /// handle that third case.
    /// </summary>
    public bool IsItem => type == "item";
    public bool IsCoupon => type == "coupon";
}
