/*
 * Describes citizens, their traits and numbers, the timed tasks they are sent on, the results of
 * those tasks, and linked wallets. Most of it is filled field by field; a citizen's traits and
 * numbers come as objects keyed by name, which mCitizenBlueprint.Parsed turns into lists. A
 * mNftTask derives its state and progress from its player task and the device clock.
 */
using System.Numerics;

namespace Streetlore;

public sealed class mCitizen : mRecord<mCitizen>
{
    [Key("_id")] public string? id;
    public string? status;
    public string? playerID;
    public mCitizenBlueprint citizen = null!;
}

public sealed class mCitizenBlueprint : mRecord<mCitizenBlueprint>
{
    [Key("_id")] public string? id;
    public bool valid;
    public bool sold;
    public bool withdrawn;
    public bool locked;
    public List<string?> images = [];
    public string? name;
    public string? type;
    public string? collectionName;
    public string? imageURL;
    /// <summary>The traits, each under its own name.</summary>
    [Own] public List<mCitizenPartData> partData = [];
    [Own] public List<mCitizenData> data = [];
    /// <summary>What players know it by.</summary>
    public string? nftID;
    public string? mintAddress;
    public string? chainName;
    public int sequence;
    public bool reserved;
    public mLocaleText description = null!;

    /// <summary>
    /// Both keys hold an object rather than a list, so they are read here: {"hat": "red"} becomes
    /// one trait named hat with the value red. A missing key reads as an empty object and gives an
    /// empty list.
    /// </summary>
    protected override void Parsed(JsonObject dict)
        => (partData, data) = (mCitizenPartData.ParseAll(dict.Get<JsonObject>("partData")),
            mCitizenData.ParseAll(dict.Get<JsonObject>("data")));
}

public sealed class mCitizenDescription : mRecord<mCitizenDescription>
{
    public string? name;
    public mLocaleText description = null!;
}

/// <summary>
/// Vectors that are missing read as (0, 0, 0), the scale included.
/// </summary>
public sealed class mItemCitizenData : mRecord<mItemCitizenData>
{
    public string? itemAddress;
    public Vector3 tuningPosition;
    public Vector3 tuningRotation;
    public Vector3 tuningScale;
}

public sealed class mPlayerCitizen : mRecord<mPlayerCitizen>
{
    public string? citizenID;
    public string? playerCitizenID;
    public List<mPlayerCitizenItem> items = [];
    public mCitizenBlueprint citizen = null!;
}

public sealed class mPlayerCitizenItem : mRecord<mPlayerCitizenItem>
{
    public string? itemID;
    public int count;
}

public sealed class mNftTask : mRecord<mNftTask>
{
    [Key("_id")] public string? id;
    public bool valid;
    public List<string?> images = [];
    public mLocaleText instructions = null!;
    public string? name;
    public mLocaleText displayName = null!;
    public int durationMins;
    public mLocaleText description = null!;
    public mPlayerNftTask playerTask = null!;
    public List<mItem> rewardHiglights = [];

    /// <summary>
    /// A task not yet started has an empty player task rather than null, so the id tells whether
    /// there is one.
    /// </summary>
    public bool IsInProgress => playerTask.id.NotEmpty() && !playerTask.completed;
    /// <summary>
    /// Goes by the clock alone, whatever completed says, and is true from the very moment of
    /// endTime. Without an end time it is false.
    /// </summary>
    public bool IsDone => playerTask?.endTime is { } end && DeviceClock.Now >= end;
    /// <summary>
    /// Needs an endTime and throws without one, so test for it first. The result is negative once
    /// the end has passed.
    /// </summary>
    public float GetRemainSecond() => (float)(playerTask.endTime!.Value - DeviceClock.Now).TotalSeconds;
    /// <summary>
    /// A task of 60 minutes with 900 seconds left gives 1 - 900 / 3600 = 0.75. Clamping keeps 1
    /// after the end, when the remaining time is negative. A duration of 0 would divide by zero, so
    /// it gives 1 when done and else 0; with any other duration endTime must be set.
    /// </summary>
    public float GetProgress() => durationMins == 0 ? IsDone ? 1 : 0 : Math.Clamp(1 - GetRemainSecond() / (durationMins * 60), 0, 1);
}

public sealed class mPlayerNftTask : mRecord<mPlayerNftTask>
{
    [Key("_id")] public string? id;
    public string? playerID;
    public string? citizenTaskID;
    public DateTime? endTime;
    public List<mPlayerCitizen> teams = [];
    public bool completed;
}

public sealed class mNftTaskResult : mRecord<mNftTaskResult>
{
    public List<mNftTaskResultEvent> events = [];
}

public sealed class mNftTaskResultEvent : mRecord<mNftTaskResultEvent>
{
    public mNftTaskResultBranch branch = null!;
    public string? citizenID;
    public List<mReward> rewards = [];
}

public sealed class mNftTaskResultBranch : mRecord<mNftTaskResultBranch>
{
    public int nextDepth;
    public bool valid;
    public List<string?> images = [];
    [Key("_id")] public string? id;
    public List<mReward> rewards = [];
    public string? name;
    public mLocaleText text = null!;
    public mLocaleText displayName = null!;
    public string? citizenTaskEventID;
    public string? imageAddress;

    /// <summary>
    /// Gives a branch without a picture a default one, so later code finds an address here.
    /// </summary>
    protected override void Parsed(JsonObject dict) { if (imageAddress.IsEmpty()) imageAddress = "TaskEventsBranches_Walk"; }
}

public sealed class mPlayerWallet : mRecord<mPlayerWallet>
{
    public string? _id;
    public string? address;
    public string? type;

    /// <summary>Wallets are linked outside the game: the log tells what came of it.</summary>
    protected override void Parsed(JsonObject dict) { foreach (var (key, value) in dict) Log.Note($"{key} : {value}"); }
}

public sealed class mPlayerWalletCheck : mRecord<mPlayerWalletCheck>
{
    /// <summary>
    /// A number, but a flag from the server converts as well: true reads as 1 and false as 0.
    /// </summary>
    public int success;
    public string? url;
    public List<mPlayerWallet> playerWallets = [];
}

/// <summary>A trait of a citizen, by its name.</summary>
public sealed record mCitizenPartData(string name, string? value)
{
    /// <summary>
    /// A trait whose value is no text keeps its name and gets null.
    /// </summary>
    public static List<mCitizenPartData> ParseAll(JsonObject dict)
        => [.. dict.Select(entry => new mCitizenPartData(entry.Key, entry.Value as string))];
}

public sealed record mCitizenData(string name, int value)
{
    /// <summary>
    /// Stricter than the traits: the value must be a whole number as such. The text "2", 2.5 or
    /// null throws, and as this runs inside Parsed, the citizen then fails to parse.
    /// </summary>
    public static List<mCitizenData> ParseAll(JsonObject dict)
        => [.. dict.Select(entry => entry.Value is int value ? new mCitizenData(entry.Key, value)
            : throw new ParseException($"The citizen's {entry.Key} is no number."))];
}
