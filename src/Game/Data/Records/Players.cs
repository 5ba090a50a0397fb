/*
 * Holds what is known of a player: the login answer, the account and its links, memberships,
 * stats, hotbar, rankings and the replies of the password reset. The login record gathers several
 * of the others as optional parts. Memberships and stats carry a key and look up the merchant or
 * skill behind it on first use. Most parsing is inherited, but the records differ in base class,
 * and mPlayerRecord reads its nested data by hand.
 */
namespace Streetlore;

/// <summary>
/// Each part may be null, so test it before use; a null list is not the same as an empty one.
/// </summary>
public sealed class mAuth : mRecord<mAuth>
{
    [WhenSet] public string? token;
    [WhenSet] public mPlayer? player;
    [WhenSet] public List<mPlayerItem>? inventory;
    [WhenSet] public List<mHotbar>? hotbar;
    [WhenSet] public List<mPlayerStat>? stats;
    [WhenSet] public string? userToken;
    [WhenSet] public mPlayerCoupons? coupons;
    [WhenSet] public List<mPlayerMembership>? memberships;
    [WhenSet] public List<mCitizen>? citizens;
    [WhenSet] public List<mPlayerWallet>? wallets;
    /// <summary>
    /// The key is singular while the field is plural, so renaming one to match the other would
    /// break the link between them.
    /// </summary>
    [Key("mapTreasure"), WhenSet] public List<mMapChange>? mapTreasures;
}

public sealed class mPlayer : mRecord<mPlayer>
{
    public string? _id;
    public string? gender;
    public int reputation;
    public int level;
    public string? name;
    public string? playerID;
    public string? email;
    public mPlayerLinkages linkages = null!;
    public int status;
    public string? lastLogin;
    public string? profileImage;
    public string? displayID;
    public string? phone;
    public bool verified;
    public string? hkid;
    /// <summary>
    /// Starts at -1, which keeps a level that was never set apart from level 0.
    /// </summary>
    [WhenSet] public int tutorialLevel = -1;
    public JsonObject tutorialData = [];

    /// <summary>
    /// Compared exactly, including case. For a null or different gender both isMan and isFemale are
    /// false, so one cannot be taken as the opposite of the other.
    /// </summary>
    public const string maleKey = "male", femaleKey = "female";
    public bool isMan => gender == maleKey;
    public bool isFemale => gender == femaleKey;
}

public sealed class mPlayerLinkages : mRecord<mPlayerLinkages>
{
    /// <summary>
    /// Plays no part in IsLinked: an account with nothing but this counts as not linked.
    /// </summary>
    public int guest;
    public string? email;
    public string? fb;
    public string? google;
    public string? apple;

    public bool IsLinkedEmail => email.NotEmpty();
    public bool IsLinkedFacebook => fb.NotEmpty();
    public bool IsLinkedGoogle => google.NotEmpty();
    public bool IsLinkedApple => apple.NotEmpty();
    /// <summary>Without any, nobody gets back to an account that this installation has forgotten.</summary>
    public bool IsLinked => IsLinkedEmail || IsLinkedFacebook || IsLinkedGoogle || IsLinkedApple;
    /// <summary>
    /// True with fb alone; with fb and google both filled it is false, although IsLinkedFacebook
    /// stays true.
    /// </summary>
    public bool IsLinkedFacebookOnly => IsLinkedFacebook && !IsLinkedEmail && !IsLinkedGoogle && !IsLinkedApple;
}

public sealed class mPlayerMembership : mRecord<mPlayerMembership>
{
    public string? _id;
    public string? merchantID;
    public string? playerID;
    public int referral;

    mMerchant? _data;
    /// <summary>
    /// Looks the merchant up on first read and keeps it. A null result is not kept, so the next
    /// read tries again, but once one is found a later change of merchantID goes unnoticed.
    /// </summary>
    public mMerchant? data => _data ??= DataCollection.GetMerchantById(merchantID);
}

public sealed class mPlayerStat : mRecord<mPlayerStat>
{
    [Key("_id")] public string? id;
    public string? playerID;
    public string? statName;
    public int currentVal;
    public int points;

    mSkill? _data;
    /// <summary>
    /// Cached like the merchant of a membership, here by statName: a miss is retried, a hit stays
    /// for the life of the object.
    /// </summary>
    public mSkill? data => _data ??= Common.GetStatByName(statName);
}

public sealed class mHotbar : mRecord<mHotbar>
{
    public int column;
    public int row;
    public string? itemID;
}

public sealed class mPlayerRankings : mNewBaseModel<mPlayerRankings>
{
    /// <summary>
    /// Starts as null rather than as an empty list, so test it before looping.
    /// </summary>
    public List<mPlayerRanking>? ranking;
    public int playerRank;
}

public sealed class mPlayerRanking : mNewBaseModel<mPlayerRanking>
{
    public string? playerID;
    public int rank;
    public int points;
    public int index;
    public string? name;
    public string? profileImage;
}

public sealed class mPlayerRecord : mBaseModel
{
    public string? _id;
    public string? playerID;
    public string? name;
    public string? merchantID;
    public string? recordVal;
    public mPlayerRecordData? data;

    /// <summary>
    /// The base goes first, so that data set here is what remains. The nested record is read
    /// through Required from the "data" entry.
    /// </summary>
    public override void Parse(JsonObject dict)
    {
        base.Parse(dict);
        data = Required<mPlayerRecordData>(dict, "data");
    }
}

public sealed class mPlayerRecordData : mBaseModel
{
    public string? timeStamp;
}

public sealed class mMemberRecordResult : mRecord<mMemberRecordResult>
{
    public mMemberRecord record = null!;
}

public sealed class mMemberRecord : mRecord<mMemberRecord>
{
    public bool valid;
    public string? _id;
    public string? name;
    public string? info;
    public string? merchantID;
    public string? playerID;
}

public sealed class mSendForgetPasswordVerificationCodeResponse : mRecord<mSendForgetPasswordVerificationCodeResponse>
{
    public bool success;
    public bool cooldown;
}

/// <summary>
/// Two separate flags, so a failed check can be told apart from one that failed because the code
/// had expired.
/// </summary>
public sealed class mVerifyForgetPasswordOTPAndEmailResponse : mRecord<mVerifyForgetPasswordOTPAndEmailResponse>
{
    public bool success;
    public bool expired;
}

public sealed class mResetForgetPasswordResponse : mRecord<mResetForgetPasswordResponse>
{
    public bool success;
}

public sealed class mFacebookLoginResult : mRecord<mFacebookLoginResult>
{
    [Key("user_id")] public string? userId;
    [Key("access_token")] public string? accessToken;

    /// <summary>
    /// Expects the text of a JSON object and hands the result to the inherited Parse, which reads
    /// the two keys named above.
    /// </summary>
    public static mFacebookLoginResult Parse(string text) => Parse(Json.ReadObject(text));
}
