/*
 * Gathers the whole published game data in one record, a list for each kind of blueprint or
 * content, and keeps the JSON it came from. Several lists are read from keys that differ from
 * their field names, so a rename must leave the Key attribute alone.
 */
namespace Streetlore;

public sealed class mGameData : mRecord<mGameData>
{
    [Own] public JsonObject? dict;
    public string? version;
    public List<mItemBlueprint> items = [];
    public List<mPropBlueprint> props = [];
    public List<mMonsterBlueprint> monsters = [];
    [Key("item_types")] public List<mItemType> itemTypes = [];
    public List<mPlayground> playgrounds = [];
    public List<mCatalogBook> catalogBooks = [];
    [Key("catalog")] public List<mCatalog> catalogs = [];
    public List<mCoupon> coupons = [];
    [Required] public mMissionData missions = null!;
    public List<mBrand> brands = [];
    [Key("tips2")] public List<mTip> tips = [];
    /// <summary>
    /// Read from "skills", although the code calls them stats.
    /// </summary>
    [Key("skills")] public List<mSkill> stats = [];
    public List<mMerchant> merchants = [];
    [Key("news")] public List<mNewsMessage> newsMessages = [];
    public List<mContent> content = [];
    public List<mNpc> npcs = [];
    public List<mRoom> rooms = [];
    [WhenGiven] public List<mSuperFans>? fans;
    [WhenGiven] public List<mSuperFansAvatar>? avatars;
    public List<mStage> stages = [];
    public List<mFansSetting> fansSettings = [];
    public List<mFansCategory> fansCategories = [];
    public List<mFansPointsReward> fansPointsRewards = [];

    /// <summary>
    /// Keeps a reference to the source JSON; "this." is needed because the parameter hides the
    /// field.
    /// </summary>
    protected override void Parsed(JsonObject dict) => this.dict = dict;
}

public sealed class mAppConfig : mRecord<mAppConfig>
{
    public string? configName;
    public string? config;
}
