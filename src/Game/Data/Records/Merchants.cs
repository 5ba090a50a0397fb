/*
 * Holds what the player can do for rewards, and the brands and merchants beside it. A
 * mCampaignMission groups missions, each with requirements, rewards and limits. How often a
 * mission was done stands apart in mMissionStatus, which callers pass to the limit checks.
 * Completing one is answered by a mCompleteMissionResult with the rewards, statuses, inventory and
 * unlocked missions. mGenericMission wraps a mission campaign or a photo campaign so that lists
 * can treat both alike.
 */
namespace Streetlore;

public sealed class mMissionData : mRecord<mMissionData>
{
    public List<mCampaignMission> campaignMissions = [];
}

public sealed class mCampaignMission : mRecord<mCampaignMission>
{
    public string? name;
    [Required] public mLocaleText displayName = null!;
    public string? image;
    public string? detailImage;
    public int sequence;
    [WhenGiven] public DateTime? expiryDate;
    public List<mMission> missions = [];
    public string? fanCategory;

    public bool IsActive => Dates.IsOpenUntil(expiryDate);
    /// <summary>
    /// Joins name, the text shown in the current language and sequence without separators:
    /// "spring", "Walk" and 3 give "springWalk3". The same campaign therefore has another id after
    /// a change of language.
    /// </summary>
    public string GetId() => $"{name}{displayName.GetValue()}{sequence}";
}

public sealed class mMission : mRecord<mMission>
{
    public string? _id;
    public string? name;
    public string? type;
    public string? category;
    public string? campaignName;
    [Required] public mLocaleText displayName = null!;
    /// <summary>
    /// Being mItem records, these can each be asked with HaveEnoughMaterial whether the player
    /// holds enough.
    /// </summary>
    public List<mItem> requirements = [];
    public List<mReward> rewards = [];
    public int personalLimit;
    public int worldLimit;
    public string? limitType;
    public List<string?> unlock = [];
    public DateTime expiryDate;
    public string? startDate;
    public int sequence;
    public bool locked;
    public mLocaleText description = null!;
    public List<string?> membershipReq = [];
    public string? fanCategory;
    [Own] public mMissionStatus? status;

    /// <summary>
    /// Strictly before the end: at the very moment of expiryDate it is over. A mission whose date
    /// was left at DateTime's default is not active.
    /// </summary>
    public bool IsActive => DeviceClock.Now < expiryDate;
    /// <summary>
    /// A limit of -1 means none, and a null status counts as 0 done. With worldLimit 100, a
    /// worldCount of 99 is still open and 100 is sold out; a limit of 0 is sold out from the start.
    /// The parameter hides the field of the same name, so the status passed in decides, here and in
    /// IsOver.
    /// </summary>
    public bool IsSoldOut(mMissionStatus? status) => worldLimit != -1 && (status?.worldCount ?? 0) >= worldLimit;
    /// <summary>Nobody can do it any more, or this player has done it often enough.</summary>
    public bool IsOver(mMissionStatus? status) => IsSoldOut(status) || personalLimit != -1 && (status?.personalCount ?? 0) >= personalLimit;
}

public sealed class mMissionStatus : mRecord<mMissionStatus>
{
    public bool valid;
    public bool locked;
    public string? _id;
    public string? name;
    public int personalCount;
    public int worldCount;
    public bool completed;
}

public sealed class mCompleteMissionResult : mRecord<mCompleteMissionResult>
{
    public List<mReward> rewards = [];
    public List<mMissionStatus> missions = [];
    public List<mPlayerItem> inventory = [];
    public List<mMission> unlocked = [];
}

public sealed class mBrand : mRecord<mBrand>
{
    public string? _id;
    public mLocaleText displayName = null!;
    public string? image;
    public string? name;
}

public sealed class mMerchant : mRecord<mMerchant>
{
    public string? _id;
    public bool valid;
    public List<string?> images = [];
    public mLocaleText displayName = null!;
    public string? name;
}

/// <summary>A campaign of missions or of photos: lists show both in one order.</summary>
public sealed class mGenericMission
{
    /// <summary>
    /// Each constructor sets one of these two and leaves the other null; the getters ask the
    /// campaign first and fall back to the photos.
    /// </summary>
    public readonly mCampaignMission? campaignMission;
    public readonly mSnapCampaign? snapMission;

    public mGenericMission(mCampaignMission campaign) => campaignMission = campaign;
    public mGenericMission(mSnapCampaign campaign) => snapMission = campaign;

    public DateTime? GetEndDate() => campaignMission?.expiryDate ?? snapMission?.endDate;
    /// <summary>
    /// Needs an end date: with none, Value throws an InvalidOperationException, so ask GetEndDate
    /// first.
    /// </summary>
    public string GetEndDateString() => Common.GetExpiryDateString(GetEndDate()!.Value);
    public string GetId() => campaignMission?.GetId() ?? snapMission?.id ?? "";
    /// <summary>
    /// The large number is used when there is no campaign to ask, and puts such an entry last in
    /// ascending order.
    /// </summary>
    public int GetSequence() => campaignMission?.sequence ?? snapMission?.sequence ?? 9999999;
}

/// <summary>Written on the model of a quiz. Once it was asked, the choices stand as they were shown.</summary>
[Record]
public sealed class mMultipleChoiceQuestion : mRecord<mMultipleChoiceQuestion>
{
    public string? question;
    public List<string?> choices = [];
    /// <summary>
    /// Points into choices by position, so whoever reorders the choices has to move this along with
    /// them.
    /// </summary>
    public int correctAnswerIndex;
}
