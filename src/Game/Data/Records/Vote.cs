/*
 * Holds the texts, pages, rewards and settings of two votings, which are read in different ways.
 * The mTivVoting classes stand on mBaseModel, whose Parse fills the plain fields; a class with
 * nested pages or lists overrides it, calls the base first and then reads those itself. The mVarlo
 * classes stand on mRecord and have no reading step of their own. Rules such as the vote minimum
 * and maximum are carried here but not enforced.
 */
namespace Streetlore;

public sealed class mTivVotingData : mBaseModel
{
    public int limit;
    public string? merchantName;
    public string? recordName;
    public mTivVotingDataTitlePage titlePage = null!;
    public mTivVotingDataVotePage votePage = null!;
    public mTivVotingDataConfirmPopup confirmPopup = null!;
    public mTivVotingDataVotedPopup votedPopup = null!;
    public mTivVotingDataSuccessfulPage successfulPage = null!;
    public mTivVotingDataRewardPage rewardPage = null!;
    public mTivVotingDataRedeemPage redeemPage = null!;
    public List<mReward> tivRewards = [];
    public List<mReward> qimRewards = [];
    public List<string?> rewardCodes = [];

    /// <summary>
    /// The base step reads limit, the names and rewardCodes, and skips the types it does not know.
    /// A new page or list of records therefore needs its own line here, while a new plain field
    /// does not. No failure is caught, so one malformed page fails the whole voting.
    /// </summary>
    public override void Parse(JsonObject dict)
    {
        base.Parse(dict);
        // The key has to be present, or Required throws; a null under it is let through and leaves
        // the page null.
        titlePage = Required<mTivVotingDataTitlePage>(dict, "titlePage");
        votePage = Required<mTivVotingDataVotePage>(dict, "votePage");
        confirmPopup = Required<mTivVotingDataConfirmPopup>(dict, "confirmPopup");
        votedPopup = Required<mTivVotingDataVotedPopup>(dict, "votedPopup");
        successfulPage = Required<mTivVotingDataSuccessfulPage>(dict, "successfulPage");
        rewardPage = Required<mTivVotingDataRewardPage>(dict, "rewardPage");
        redeemPage = Required<mTivVotingDataRedeemPage>(dict, "redeemPage");
        // The empty reward just gives access to ManyParse. Entries with neither id nor name are
        // left out, so the list can be shorter than the data.
        tivRewards = new mReward().ManyParse(dict.Get<JsonList>("tivRewards"));
        qimRewards = new mReward().ManyParse(dict.Get<JsonList>("qimRewards"));
    }
}

public sealed class mTivVotingDataTitlePage : mBaseModel
{
    public string? bannerImage;
    /// <summary>
    /// If the key is absent the text becomes an empty mLocaleText, not null; a key that holds null
    /// or something other than an object throws.
    /// </summary>
    public mLocaleText descriptionText = null!;
    public mLocaleText buttonText = null!;
}

public sealed class mTivVotingDataVotePage : mBaseModel
{
    public mLocaleText titleText = null!;
    public List<mTivVotingDataCharacter> characters = [];
    public mLocaleText buttonText = null!;

    public override void Parse(JsonObject dict)
    {
        base.Parse(dict);
        // The characters must come as a list: a missing key gives null, which ParseMany refuses.
        // Null entries within the list are dropped.
        characters = ParseMany<mTivVotingDataCharacter>(dict.GetValueOrDefault("characters"));
    }
}

public sealed class mTivVotingDataCharacter : mBaseModel
{
    public string? image;
    public string? name;
    public mLocaleText displayName = null!;
    public string? color1;
    public string? color2;
}

public sealed class mTivVotingDataConfirmPopup : mBaseModel
{
    public mLocaleText titleText = null!;
    public mLocaleText descriptionText = null!;
    public mLocaleText cancelButtonText = null!;
    public mLocaleText confirmButtonText = null!;
}

public sealed class mTivVotingDataVotedPopup : mBaseModel
{
    public mLocaleText errorMessage = null!;
}

public sealed class mTivVotingDataSuccessfulPage : mBaseModel
{
    public mLocaleText titleText = null!;
    public mLocaleText nextButtonText = null!;
}

public sealed class mTivVotingDataRewardPage : mBaseModel
{
    public string? bannerImage;
    public mLocaleText titleText = null!;
    public mLocaleText tivRewardTitle = null!;
    public mLocaleText qimRewardTitle = null!;
}

public sealed class mTivVotingDataRedeemPage : mBaseModel
{
    public mLocaleText redeemTextButton = null!;
}

public sealed class mVarlo : mRecord<mVarlo>
{
    public mCampaignIcon tips = null!;
    public mCampaignIcon successPopup = null!;
    public mVarloSettings settings = null!;
}

public sealed class mVarloSettings : mRecord<mVarloSettings>
{
    public string? songIcon;
    public int voteMax;
    public int voteMin;
    /// <summary>
    /// Kept as text; code that compares it with the clock must parse it first.
    /// </summary>
    public string? expiryDate;
    public string? bannerImage;
    public string? bannerImage2;
    public mLocaleText inventoryTitle = null!;
    public mLocaleText votingTitle = null!;
    public string? stageName;
    public string? tncUrl;
    public string? policyUrl;
    public mLocaleText infoTitle = null!;
    public mLocaleText confirmPopupTitle = null!;
    public mLocaleText confirmPopupText = null!;
    public mLocaleText endText = null!;
    public string? key;
    public string? websiteUrl;
}

public sealed class mVarloVoteData : mRecord<mVarloVoteData>
{
    public mVarloVoteRecord record = null!;
    /// <summary>
    /// The entries have no fields of their own, so their number is what they tell.
    /// </summary>
    public List<mVarloVote> votes = [];
}

public sealed class mVarloVoteRecord : mRecord<mVarloVoteRecord>
{
    public string? email;
    public string? phone;
    public string? firstName;
    public string? lastName;
}

/// <summary>That there was a vote is all we need to know of it.</summary>
public sealed class mVarloVote : mRecord<mVarloVote>;
