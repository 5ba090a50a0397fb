/*
 * Describes the outcome of a scan and the stages, rankings and game points a player can meet. The
 * type text of an mScanResult tells which of its parts matters, and a stage among them lies one
 * object deeper than usual. mStageRankings marks the player's own entries after reading. The other
 * records mainly carry values, with small tests for time limits and videos.
 */
namespace Streetlore;

public sealed class mScanResult : mRecord<mScanResult>
{
    public string? type;
    public List<mReward> rewards = [];
    /// <summary>
    /// Parsed takes it from an object "stage" inside the object "stage", as in {"stage": {"stage":
    /// {"name": "a"}}}; reading the outer one directly would miss its fields.
    /// </summary>
    [Own] public mScanResultStage stage = null!;
    public string? shopID;
    public mSnapCheckIn snapCheckin = null!;

    /// <summary>The stage lies in an object of its own kind.</summary>
    protected override void Parsed(JsonObject dict)
        => stage = mScanResultStage.Parse(dict.Get<JsonObject>("stage").Get<JsonObject>("stage"));

    /// <summary>
    /// These tests compare the type exactly, so an unknown or null type makes all four false and
    /// callers need a branch for that.
    /// </summary>
    public bool isStage => type == "stage";
    /// <summary>
    /// Three types share one handling here: "draw" and "freeDraw" count as gifts too.
    /// </summary>
    public bool isGift => type is "gift" or "draw" or "freeDraw";
    public bool isShop => type == "shop";
    public bool isSnapCheckin => type == "snapCheckin";
}

public sealed class mGatewayResultStage : mRecord<mGatewayResultStage>
{
    /// <summary>
    /// Declared without Own or a reading step, unlike the stage of mScanResult.
    /// </summary>
    public mScanResultStage stage = null!;
    public string? sessionID;
}

public sealed class mScanResultStage : mRecord<mScanResultStage>
{
    public string? _id;
    public string? typeName;
    public string? name;
    public string? sceneName;
    public string? firstClearRewardName;
    public string? rewardName;
    public string? sceneID;
    public string? typeID;
    public int bonusScoreReq;
    public mLocaleText description = null!;
    public mLocaleText displayName = null!;
    public List<string?> images = [];
    public List<mAdventureScene_Objective> objectives = [];
    public string? requiredItemID;
    public int requiredItemCount;
    [WhenSet] public mStageNpc? npc;
    public string? startDate;
    public string? endDate;
    [WhenGiven] public List<mStageGuide>? stageGuide;
    public List<mReward> firstClearRewards = [];
    public List<mReward> bonusScoreRewards = [];
    public List<mReward> stageRewards = [];
    [WhenGiven] public mStageRankings? rankings;
    public List<mStageRecentPlayer> recentPlayers = [];

    /// <summary>
    /// Both dates must be there; a stage with just a start or just an end does not count as
    /// limited.
    /// </summary>
    public bool IsTimeLimited => startDate.NotEmpty() && endDate.NotEmpty();
    /// <summary>
    /// Passes both dates on unchecked, so call it when IsTimeLimited is true.
    /// </summary>
    public string GetTimeText() => Common.GetStartDateAndEndDateText(startDate!, endDate!);
}

public sealed class mStageNpc : mRecord<mStageNpc>
{
    public string? _id;
    public mLocaleText displayName = null!;
    public mLocaleText title = null!;
    public mStageNpcAddresses addresses = null!;
    public string? name;
    public mStageNpcDialogue dialogue = null!;
}

public sealed class mStageNpcAddresses : mRecord<mStageNpcAddresses>
{
    public string? address;
}

public sealed class mStageNpcDialogue : mRecord<mStageNpcDialogue>
{
    public string? action;
    public mLocaleText text = null!;
}

public sealed class mStageGuide : mRecord<mStageGuide>
{
    public string? media;
    public mLocaleText caption = null!;

    /// <summary>
    /// Goes by the ending alone and minds the case: "a.mp4" is a video, while "a.MP4" and a null
    /// media are not.
    /// </summary>
    public bool IsVideo => media?.EndsWith(".mp4", StringComparison.Ordinal) == true;
}

public sealed class mStageRankings : mRecord<mStageRankings>
{
    public List<mStageRanking> topRankings = [];
    [WhenGiven] public mStageRanking? playerRanking;

    /// <summary>
    /// The player's entry comes apart from the top list and may appear in both. It is matched by
    /// rank: a player at rank 3 is marked in both places, while one at rank 57, below the end of
    /// the top list, is marked in playerRanking alone. Without a playerRanking no entry is marked.
    /// </summary>
    protected override void Parsed(JsonObject dict)
    {
        if (playerRanking is null) return;
        playerRanking.isMe = true;
        if (topRankings.Find(entry => entry.rank == playerRanking.rank) is { } own) own.isMe = true;
    }
}

public sealed class mStageRanking : mRecord<mStageRanking>
{
    public int rank;
    public string? _id;
    public int score;
    public string? name;
    public string? profileImage;
    /// <summary>
    /// Set by mStageRankings once both the list and the player's entry have been read.
    /// </summary>
    [Own] public bool isMe;
}

public sealed class mStageRecentPlayer : mRecord<mStageRecentPlayer>
{
    public string? _id;
    public string? name;
    public string? profileImage;
}

public sealed class mGamePoint : mRecord<mGamePoint>
{
    public string? _id;
    public string? limitType;
    public string? name;
    public int limit;
    public int limitRefreshTime;
    public mLocaleText title = null!;
    public mLocaleText description = null!;
    public mLocaleText banner = null!;
    public string? codeID;
    public bool status;
    public int remainingLife;
    public string? refreshAt;
    public string? code;
    public string? codeSecond;
    [WhenSet] public string? pointID;
}

/// <summary>
/// Read strictly, unlike mScanResultStage: a text whose key is absent becomes empty rather than
/// null.
/// </summary>
public sealed class mStage : mNewBaseModel<mStage>
{
    public string? _id;
    public string? name;
    public string? type;
    public string? sceneName;
    public string? typeName;
    public List<string?> images = [];
    public string? fanCategory;
    public mLocaleText? displayName;
}

public sealed class mQrData : mRecord<mQrData>
{
    public float lat;
    public float lng;
    public string? id;
    [Key("prefab")] public string? templateName;
}
