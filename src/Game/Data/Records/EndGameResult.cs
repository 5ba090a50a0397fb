/*
 * Holds what the server reports at the end of a stage: rewards, skills, missions and a possible
 * retail ad, with Parsed handling the two keys that need more than plain filling.
 */
namespace Streetlore;

public sealed class mEndGameResult : mRecord<mEndGameResult>
{
    public mEndGameResultReward rewards = null!;
    public List<mSkillUp> skills = [];
    public mEndGameResultRelated related = null!;
    public List<mMissionStatus> missionStatus = [];
    public mStepData stepData = null!;
    public List<string?> relatedCatalogBooks = [];
    [Own] public mRetailStageAd? retailStageAd;
    public List<mReward> inGameItems = [];
    /// <summary>From this score on the stage once pays a bonus; 0, it has none.</summary>
    public int bonusScoreReq;
    /// <summary>The player's best score there until now.</summary>
    public int bestBefore;

    protected override void Parsed(JsonObject dict)
    {
        // "rewards" may come as a bare list. It then becomes stageRewards, and firstClearRewards
        // stays empty; any other shape is left alone here.
        if (dict.TryGetValue("rewards", out var value) && value is JsonList list)
            rewards = new() { stageRewards = new mReward().ManyParse(list) };
        // mRetailStageAd is an mBaseModel, not an mRecord, so it goes through that parser.
        if (dict.TryGetValue("retailStageAd", out value) && value is not null) retailStageAd = mBaseModel.Parse<mRetailStageAd>(value);
    }
}

public sealed class mEndGameResultReward : mRecord<mEndGameResultReward>
{
    public List<mReward> stageRewards = [];
    public List<mReward> firstClearRewards = [];
}

public sealed class mEndGameResultRelated : mRecord<mEndGameResultRelated>
{
    public string? type;
    public List<string?> campaignNames = [];
}
