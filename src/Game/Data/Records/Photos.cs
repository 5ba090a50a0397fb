/*
 * Holds photo campaigns, their missions and the check-ins at which photos are taken. A campaign
 * answers for itself whether it is still open, while a mission is parsed together with the id of
 * its campaign and derives its state from status, personalLimit and personalCount. The structure
 * records describe what a mission asks for. The check-in in progress is kept in a static field, so
 * the whole process shares one at a time.
 */
namespace Streetlore;

public sealed class mSnapCampaign : mRecord<mSnapCampaign>
{
    [Key("_id")] public string? id;
    public mLocaleText displayName = null!;
    public mLocaleText description = null!;
    public mLocaleText terms = null!;
    public string? name;
    public string? startDate;
    [WhenGiven] public DateTime? endDate;
    public string? image;
    public int sequence;
    public string? fanCategory;

    /// <summary>
    /// A missing endDate is passed on as null, so IsOpenUntil decides what that means; a true
    /// result does not prove that there is a date.
    /// </summary>
    public bool IsActive => Dates.IsOpenUntil(endDate);
    /// <summary>
    /// Throws InvalidOperationException when endDate is null, so check the date itself before
    /// calling.
    /// </summary>
    public string GetEndDateString() => Common.GetExpiryDateString(endDate!.Value);
}

public sealed class mSnapCampaignDetail : mRecord<mSnapCampaignDetail>
{
    [Key("_id")] public string? id;
    public int rewardCount;
    public string? rewardType;
    public string? name;
    [Required] public mLocaleText displayName = null!;
    public int personalLimit;
    [Required] public mLocaleText description = null!;
    public string? rewardID;
    public bool galleryEnabled;
    /// <summary>
    /// Starts as true, while galleryEnabled and multipleEnabled start as false.
    /// </summary>
    [WhenGiven] public bool cameraEnabled = true;
    public bool multipleEnabled;
    public List<mSnapCampaignDetailStructure> structure = [];
    public string? merchantID;
    public int personalCount;
    public string? status;
    /// <summary>
    /// Set by the Parse overload that takes a campaign ID; after the overload without one it is not
    /// filled in from there.
    /// </summary>
    [Own] public string? snapCampaignID;
    public List<string?> imageURLs = [];
    public string? note;

    /// <summary>
    /// Lets the inherited Parse build the mission first, then stamps the campaign on it, since the
    /// ID comes from the caller.
    /// </summary>
    public static mSnapCampaignDetail Parse(JsonObject? dict, string campaignID)
    {
        var mission = Parse(dict);
        mission.snapCampaignID = campaignID;
        return mission;
    }

    /// <summary>
    /// A null list gives an empty result, and the missions keep the order of the list.
    /// </summary>
    public static List<mSnapCampaignDetail> ParseAll(JsonList? list, string campaignID)
        => (list ?? []).ConvertAll(item => Parse(item.AsDictionary(), campaignID));

    public bool IsPending => status == "pending";
    public bool IsRejected => status == "rejected";
    /// <summary>
    /// A limit of -1 means no limit. With a limit of 3, a count of 2 is still approved, while a
    /// count of 3 turns this false and isFinished true.
    /// </summary>
    public bool IsApproved => status == "approved" && (personalLimit == -1 || personalCount < personalLimit);
    public bool isFinished => status == "approved" && personalLimit != -1 && personalCount == personalLimit;
    /// <summary>
    /// True for a null status or a word other than the three compared above, because each of the
    /// other states needs one of those.
    /// </summary>
    public bool IsNormal => !IsPending && !IsApproved && !IsRejected && !isFinished;
}

public sealed class mSnapCampaignDetailStructure : mRecord<mSnapCampaignDetailStructure>
{
    public string? type;
    [Required] public mLocaleText title = null!;
    public mLocaleText description = null!;
    public string? name;
    public bool externalCheck;
    public List<mSnapCampaignDetailStructureData> list = [];
    public bool optional;
    public int multiple;
}

public sealed class mSnapCampaignDetailStructureData : mRecord<mSnapCampaignDetailStructureData>
{
    public string? id;
    public string? name;
}

public sealed class mSnapCheckIn : mRecord<mSnapCheckIn>
{
    public string? _id;
    public mSnapCheckInData data = null!;
    public mReward? rewards;
    public string? name;
    public string? campaign;
    /// <summary>The visit whose photo is being taken now.</summary>
    public static mSnapCheckIn? currentSnapCheckIn;
}

public sealed class mSnapCheckInData : mRecord<mSnapCheckInData>
{
    public string? name;
    public string? sticker;
}
