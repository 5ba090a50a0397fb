/*
 * Models fan clubs, their avatars, settings, categories, chat content and quizzes, together with
 * the player's standing in a club. Records refer to one another by ID or name, and properties
 * resolve these through DataCollection for shared game data and ViewModel for the player's own.
 * Many of those lookups are cached in private fields, so a later change of the ID or name may go
 * unnoticed. Both sources need their data before such properties are read.
 */
namespace Streetlore;

public sealed class mSuperFans : mNewBaseModel<mSuperFans>
{
    public string? _id;
    public bool valid;
    public bool featured;
    public List<string?> images = [];
    public mSuperFansData? data;
    public string? name;
    public string? category;
    public List<string?> categories = [];
    public string? type;
    public string? descriptionContentName;
    public List<mSuperFansLink>? links;

    mSuperFansAvatar? _defaultAvatar;
    mFansCategory? _fanCategory;
    /// <summary>
    /// True until the category has been looked for. It tells "not yet asked" from "asked and found
    /// none", which a null _fanCategory alone cannot do.
    /// </summary>
    bool getFanCategoryData = true;
    string? _searchKeyword;

    /// <summary>
    /// Unlike fanCategory, this searches again at each read for as long as the result is null.
    /// </summary>
    public mSuperFansAvatar? defaultAvatar => _defaultAvatar ??= DataCollection.GetSuperFansDefaultAvatar(_id);
    /// <summary>Looked for once: many rows ask, and some clubs have none.</summary>
    public mFansCategory? fanCategory
    {
        get
        {
            // The lookup runs before either field is assigned, so if it throws, the flag stays
            // true and the next read tries again.
            if (getFanCategoryData) (getFanCategoryData, _fanCategory) = (false, DataCollection.GetFansCategoryByCategoryName(category));
            return _fanCategory;
        }
    }

    /// <summary>
    /// A club named "abc" is translated through the key "fan_abc". An empty name skips the
    /// translation, and null becomes an empty text.
    /// </summary>
    public string DisplayName => name.IsEmpty() ? name ?? "" : ("fan_" + name).ContentTr();
    public string GroupName => category.IsEmpty() ? category ?? "" : ("fan_category_" + category).ContentTr();
    public string GroupImageUrl => fanCategory?.icon ?? "";
    public string? GetMainCategory() => category;
    public mPlayerSuperFans? GetPlayerSuperFansData() => ViewModel.Instance.GetPlayerSuperFansByID(_id);
    /// <summary>
    /// Without a player record for this club the comparison is null == true, which gives false.
    /// </summary>
    public bool IsBookmarked => GetPlayerSuperFansData()?.bookmarked == true;

    /// <summary>
    /// The picture of the profile setting the player has equipped wins over the club's first image.
    /// It is passed over when the setting is unknown to DataCollection or has no image.
    /// </summary>
    public string? GetImageUrl()
    {
        var usual = images?.FirstOrDefault() ?? "";
        var own = GetPlayerSuperFansData()?.fansSettings?.Find(setting => setting.equipped && setting.IsProfile);
        return own?.data?.image is { Length: > 0 } image ? image : usual;
    }

    /// <summary>Name and category in both languages: what the search looks through.</summary>
    public string SearchKeyword => _searchKeyword ??= $"{Words("fan_", name)} {Words("fan_category_", category)}".Trim();

    static string Words(string kind, string? name)
    {
        // Asks for a fixed language instead of the current one, so a search matches either
        // language whatever the player has chosen.
        string In(string language) => DataCollection.GetContentByName(kind + name, true, language);
        return name.IsEmpty() ? "" : $"{In("en")} {In("zh")}";
    }
}

public sealed class mSuperFansData : mNewBaseModel<mSuperFansData>
{
    public mSuperFansDataRoadmap? roadmap;
}

public sealed class mSuperFansDataRoadmap : mNewBaseModel<mSuperFansDataRoadmap>
{
    public string? roadmapID;
    public List<mSuperFansDataRoadmapLevel>? roadmapLevels;
}

public sealed class mSuperFansDataRoadmapLevel : mNewBaseModel<mSuperFansDataRoadmapLevel>
{
    public float endVal;
    public string? levelName;
}

public sealed class mSuperFansLink : mNewBaseModel<mSuperFansLink>
{
    public string? name;
    public mLocaleText? buttonImage;
    public mActionData? actionData;
}

public sealed class mSuperFansAvatar : mNewBaseModel<mSuperFansAvatar>
{
    public string? _id;
    public bool isDefault;
    public List<string?> media = [];
    public string? name;
    public string? category;
    public string? fanID;
    public mSuperFansAvatarData? data;

    mSuperFans? _superFansData;
    public mSuperFans? superFansData => _superFansData ??= DataCollection.GetSuperFansById(fanID);

    public string DisplayName => name.IsEmpty() ? name ?? "" : ("avatar_" + name).ContentTr();
    public bool IsOwned => ViewModel.Instance.IsSuperFansAvatarOwned(_id);
}

public sealed class mSuperFansAvatarData : mNewBaseModel<mSuperFansAvatarData>
{
    public bool notForSale;
    public bool hide;
    public mFigureData? figureData;
    public string? ownedImage;
    public string? notOwnedImage;
    public mActionData? noFigureButtonAction;
    public string? getAvatarAnimationAddress;
}

public sealed class mFansSetting : mNewBaseModel<mFansSetting>
{
    public string? _id;
    public bool valid;
    public string? image;
    public string? type;
    public string? name;
    public string? asset;
    public string? fanID;

    mSuperFans? _superFansData;
    public mSuperFans? superFansData => _superFansData ??= DataCollection.GetSuperFansById(fanID);

    public bool IsProfile => type == "profile";
    public bool IsWallpaper => type == "wallpaper";
    /// <summary>
    /// The setting with the ID "default" belongs to everyone. Any other needs a player record for
    /// the same fanID whose fansSettings include this ID.
    /// </summary>
    public bool IsOwned
        => _id == "default" || ViewModel.Instance.GetPlayerSuperFansByID(fanID)?.fansSettings?.Exists(own => own.fansSettingID == _id) == true;
    /// <summary>
    /// Any type other than "profile" gets the wallpaper label.
    /// </summary>
    public string DisplayName => $"{superFansData?.DisplayName} {(IsProfile ? "GetRewardUI__profile" : "GetRewardUI__wallpaper").Tr()}";
}

public sealed class mFansCategory : mNewBaseModel<mFansCategory>
{
    public string? _id;
    public mFansCategoryData? data;
    public string? name;
    public List<string?> images = [];
    public string? icon;
    public bool featured;
}

public sealed class mFansPointsReward : mNewBaseModel<mFansPointsReward>
{
    public string? _id;
    public List<mReward>? rewards;
    public int points;
    public string? fanID;
    public int stage;
}

public sealed class mPlayerSuperFans : mNewBaseModel<mPlayerSuperFans>
{
    public string? _id;
    public bool bookmarked;
    public bool favorited;
    public string? playerID;
    public string? fanID;
    public int points;
    public int sequence;
    public int rank;
    public DateTime createdAt;
    public DateTime updatedAt;
    public string? avatarID;
    public int level;
    public string? levelName;
    public int lastPointsRewardStage;
    public List<mPlayerSuperFansSetting>? fansSettings;
    public string? lastChatID;
    public string? lastContentID;

    mSuperFans? _data;
    public mSuperFans? data => _data ??= DataCollection.GetSuperFansById(fanID);

    mSuperFansAvatar? _avatar;
    /// <summary>
    /// An avatarID is looked up at every read, so a change of avatar shows at once. Without one,
    /// the avatar of the previous read is kept, and when there is none either, the club's default
    /// serves.
    /// </summary>
    public mSuperFansAvatar? avatar
        => _avatar = (avatarID.NotEmpty() ? DataCollection.GetSuperFansAvatarById(avatarID) : _avatar) ?? data?.defaultAvatar;
    /// <summary>
    /// The first equipped setting of this kind, if several are marked. A setting missing from
    /// DataCollection counts as neither profile nor wallpaper, so it is skipped.
    /// </summary>
    public mPlayerSuperFansSetting? profile => fansSettings?.Find(setting => setting.equipped && setting.IsProfile);
    public mPlayerSuperFansSetting? wallpaper => fansSettings?.Find(setting => setting.equipped && setting.IsWallpaper);

    // ---- the stages of points

    List<mFansPointsReward> Stages => DataCollection.GetFansPointsRewardsByFanId(fanID);
    /// <summary>
    /// Finds the highest unclaimed stage the points reach. With 250 points, last stage 1 and stages
    /// 1, 2 and 3 at 100, 200 and 300 points, the answer is 2. DefaultIfEmpty turns "none" into -1,
    /// where Max on an empty sequence would throw.
    /// </summary>
    public int GetMaxCanRedeemRewardStage()
        => Stages.Where(reward => reward.points <= points && reward.stage > lastPointsRewardStage).Select(reward => reward.stage)
            .DefaultIfEmpty(-1).Max();
    /// <summary>
    /// Needs stage numbers without gaps: after stage 2 it looks for exactly 3, and null means no
    /// such stage exists.
    /// </summary>
    public mFansPointsReward? GetNextRewardStage() => Stages.Find(reward => reward.stage == lastPointsRewardStage + 1);
    public mFansPointsReward? GetCurrentRewardStage() => Stages.Find(reward => reward.stage == lastPointsRewardStage);

    // ---- what is new in the chat room

    string SeenKey => $"fans_chatroom_last_content_id_{ViewModel.Instance.player?._id}_{_id}";
    /// <summary>
    /// Compares for difference, not for order, so any other ID counts as new. SeenKey contains the
    /// player's ID, which keeps the marks of several players on one device apart.
    /// </summary>
    public bool HasNewChatroomContent => lastContentID.NotEmpty() && StorageService.GetString(SeenKey, null) != lastContentID;

    /// <summary>
    /// Call this once the player has seen the chat; HasNewChatroomContent then turns false until
    /// lastContentID changes.
    /// </summary>
    public void SaveLastContentID() { if (lastContentID.NotEmpty()) StorageService.SetString(SeenKey, lastContentID); }
}

public sealed class mPlayerSuperFansSetting : mNewBaseModel<mPlayerSuperFansSetting>
{
    public string? _id;
    public bool equipped;
    public string? fansSettingID;

    mFansSetting? _data;
    public mFansSetting? data => _data ??= DataCollection.GetSuperFansSettingBySettingId(fansSettingID);

    /// <summary>
    /// False while the setting cannot be found, so both this and IsWallpaper can be false together.
    /// </summary>
    public bool IsProfile => data?.IsProfile == true;
    public bool IsWallpaper => data?.IsWallpaper == true;
}

public sealed class mPlayerSuperFansAvatar : mNewBaseModel<mPlayerSuperFansAvatar>
{
    public string? _id;
    public string? playerID;
    public string? avatarID;
    public bool featured;
}

public sealed class mFansContent : mNewBaseModel<mFansContent>
{
    public string? type;
    public string? fanID;
    public string? createdAt;
    public string? _id;
    public string? playerID;
    public string? content;
    public bool valid;
    public bool allCheck;
    public List<string?> media = [];
    public int reqCount;
    public string? title;
    public string? reqItemID;
    public bool locked;
    public int unlockPoints;
    public int likes;
    public bool liked;

    public bool IsTimestamp => type == "timestamp";
    public bool IsPlayerChat => type == "chat";
    public bool IsIconText => type == "text";
    public bool IsIconImage => type == "image";
    public bool IsIconVideo => type == "video";
    public bool IsIconVoice => type == "voice";
    /// <summary>
    /// A price needs both a count and an item, so content missing either one is free.
    /// </summary>
    public bool IsFree => reqCount == 0 || reqItemID.IsEmpty();
    /// <summary>The day as the player's clock has it.</summary>
    public string GetDate() => Dates.Read(createdAt).ToDateString();
}

public sealed class mFansChatroomConfigs : mNewBaseModel<mFansChatroomConfigs>
{
    public string? reqItemID;
    public int reqCount;
}

public sealed class mFansQuiz : mNewBaseModel<mFansQuiz>
{
    public string? _id;
    public bool valid;
    public int answered;
    public int correct;
    public bool redeemed;
    public bool answerReady;
    public bool processed;
    /// <summary>The texts by their numbers.</summary>
    [Own] public JsonObject answers = [];
    public List<mReward>? rewards;
    public int choices;
    public string? type;
    public string? fanID;
    public string? question;
    public int status;
    public int answerID;
    public DateTime endDate;

    public override mFansQuiz? Parse(JsonObject? dict)
    {
        base.Parse(dict);
        // Read by hand after base.Parse, as raw JSON keyed by answer number, so that this value is
        // the one that stays.
        answers = dict.Get<JsonObject>("answers");
        return this;
    }

    public int GetRemainTime() => Dates.SecondsUntil(endDate);
    /// <summary>
    /// Relies on SecondsUntil giving exactly 0 once endDate has passed; a negative number would not
    /// count as ended.
    /// </summary>
    public bool IsEnded => GetRemainTime() == 0;
}

public sealed class mFansQuizResponse : mNewBaseModel<mFansQuizResponse>
{
    public mFansQuiz? currentQuiz;
    public mFansQuiz? unredeemedQuiz;
}

public sealed class mPlayerFanRank : mNewBaseModel<mPlayerFanRank>
{
    public List<mPlayerFanRankData>? ranking;
    public int playerRank;
}

public sealed class mPlayerFanRankData : mNewBaseModel<mPlayerFanRankData>
{
    public string? _id;
    public string? fanID;
    public string? playerID;
    public int points;
    public int rank;
}

public sealed class mFansCategoryData : mNewBaseModel<mFansCategoryData>
{
    public mLocaleText? displayName;
}
