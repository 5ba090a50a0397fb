/*
 * Holds missions as authors write them, and the events that citizens meet on their tasks. A
 * mission lists what it requires and what it rewards, how often and when it can be done, and which
 * missions unlock it. A task event offers branches, and a branch names the event that follows it,
 * so events form a chain by name. Items are given both as a reference and as a name.
 */
namespace Streetlore;

public sealed class MissionsBlueprint
{
    public enum MissionLimitType { permanent, daily, weekly, data }

    public string? name, type, campaignName, category;
    public List<MissionRequirement>? requirements;
    public List<MissionReward>? rewards;
    public int sequence;
    public mLocaleText? displayName;
    /// <summary>-1 can be completed without end.</summary>
    public int worldLimit = -1, personalLimit = 1;
    public MissionLimitType limitType;
    /// <summary>
    /// The dates stand here as VogDate and again as text in startDate and expiryDate; these are
    /// separate fields, and setting one leaves the other as it was.
    /// </summary>
    public VogDate? setStartDate, setExpiryDate;
    public MissionUnlock? unlock;
    public string? startDate, expiryDate;
    public bool verifyCheck;
}

public sealed class MissionRequirement { public ItemBlueprint? itemReference; public string? itemName; public int count = 1; }

public sealed class MissionReward
{
    public enum Type { item, coupon }

    public Type rewardType;
    public ItemBlueprint? itemReference;
    public string? rewardName;
    public int count = 1;
}

/// <summary>The missions that have to be completed before this one opens.</summary>
public sealed class MissionUnlock { public List<MissionsBlueprint>? missionReference; public List<string>? missionNames; }

public sealed class MissionLock { public string? name; public bool locked; }

/// <summary>
/// Has the same shape as the collection below; only the type tells the two kinds apart.
/// </summary>
public sealed class MissionsCollection { public MissionsBlueprint[]? MissionDatas; }

/// <summary>Missions that are not sent to the server.</summary>
public sealed class MissionsNotSyncCollection { public MissionsBlueprint[]? MissionDatas; }

// ---- what happens to citizens on their way

public sealed class CitizenTaskEventsBlueprint
{
    public string? citizenTaskName;
    public int depth, probVal = 100;
    /// <summary>
    /// An event starts as not valid, while its branches start as valid, so a new event has to be
    /// switched on.
    /// </summary>
    public bool valid;
    public List<CitizenTaskEventBranchesBlueprint>? results;
}

public sealed class CitizenTaskEventBranchesBlueprint
{
    public string? nextCitizenTaskEventName;
    public mLocaleText? displayName, text;
    public CitizenTaskEventBranchRequirement? requirements;
    public List<CitizenTaskEventBranchReward>? rewards;
    public int nextDepth = 1, priority = 1, random = 100, energyCost = 1;
    public string imageAddress = "TaskEventsBranches_Walk";
    public bool valid = true;
}

public enum CitizenTaskEventBranchRequirementType { No, items, attributes }

public sealed class CitizenTaskEventBranchRequirement
{
    /// <summary>
    /// Set apart from the two fields below: filling items leaves the type at No, the zero value,
    /// until it is changed too.
    /// </summary>
    public CitizenTaskEventBranchRequirementType type;
    public List<CitizenTaskEventBranchRequireItem>? items;
    public CitizenTaskEventBranchRequireAttributes? attributes;
}

public sealed class CitizenTaskEventBranchRequireItem
{
    public ItemBlueprint? itemReference;
    public string? itemName;
    public int count = 1;
}

public sealed class CitizenTaskEventBranchRequireAttributes { public int strength, endurance, intelligence, spirit, perception, dexterity; }

public sealed class CitizenTaskEventBranchReward
{
    /// <summary>
    /// A plain text here, where missions use an enum, so the compiler does not catch a misspelt
    /// kind.
    /// </summary>
    public string rewardType = "item";
    public ItemBlueprint? itemReference;
    public string? rewardName;
    /// <summary>
    /// Starts at 0, while the other counts of items here start at 1, so a reward needs its number
    /// written out.
    /// </summary>
    public int rewardCount;
}

public sealed class TaskEventDatabase { public CitizenTaskEventsBlueprint[]? tasks; }
