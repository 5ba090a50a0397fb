using System.Reflection;

namespace Streetlore;

/// <summary>It belongs to whoever is signed in, and goes with them.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class OfPlayerAttribute : Attribute;

/// <summary>What the game knows of its player and of the server's settings, and the one way to ask for more.</summary>
public sealed partial class ViewModel : SingletonBehaviourNoDestroy<ViewModel>
{
    // ---- the signed-in player; nothing is null before it was asked for

    [OfPlayer] public mPlayer? player;
    /// <summary>The inventory as it was before the last change: what is not in it is new.</summary>
    [OfPlayer] public List<mPlayerItem>? lastInventory;
    [OfPlayer] public List<mPlayerItem> inventory = [];
    [OfPlayer] public List<mHotbar>? hotbar;
    [OfPlayer] public List<mPlayerStat>? stats;
    [OfPlayer] public mPlayerCoupons? coupons;
    [OfPlayer] public List<mPlayerMembership>? memberships;
    [OfPlayer] public List<mCitizen>? citizens;
    [OfPlayer] public List<mPlayerWallet>? wallets;
    [OfPlayer] public List<mMapChange>? mapTreasures;
    [OfPlayer] public List<string>? playedZoneKeys;
    [OfPlayer] public Dictionary<string, bool> linkedMerchants = [];
    [OfPlayer] public mAdventure? adventure;

    [OfPlayer] public Dictionary<string, mPlayerCatalog>? playerCatalogs;
    [OfPlayer] public List<mGift>? gifts;
    [OfPlayer] public List<mNews>? news;
    public List<mNews>? publicNews;
    [OfPlayer] public List<mCampaignIcon>? campaignIcons;
    [OfPlayer] public Dictionary<string, mMissionStatus>? missionStatus;
    [OfPlayer] public List<mShop>? shops;
    [OfPlayer] public Dictionary<string, List<mShopItem>> shopItems = [];
    public List<mBuildingNews>? buildingNews;
    [OfPlayer] public List<mSnapCampaign>? snapCampaigns;
    [OfPlayer] public Dictionary<string, List<mSnapCampaignDetail>> snapCampaignDetails = [];
    [OfPlayer] public List<mNftTask>? nftTasks;
    [OfPlayer] public mVarloVoteData? varloVoteData;
    public mRetailData? retailData;
    [OfPlayer] public Dictionary<string, mPoiInfo> poiInfos = [];
    [OfPlayer] public Dictionary<string, mItemStatistics> itemStatistics = [];
    [OfPlayer] public List<mPlayerSuperFans>? superFans;
    [OfPlayer] public List<mPlayerSuperFansAvatar>? superFansAvatars;
    [OfPlayer] public mActionLimit? likeIconActionLimit;
    [OfPlayer] public Dictionary<string, mFansQuizResponse> fansQuizResponses = [];
    [OfPlayer] public Dictionary<string, mPlayerFanRank> playerFanRanks = [];
    [OfPlayer] public List<mMapDataActionLimit>? mapDataActionLimits;

    // ---- the server's settings; they outlive the player

    public mGameConfigs? gameConfigs;
    public mAppVersionData? appVersionData;
    public mTeleportSetting? teleportSettings;
    public mBuildingOutlook? buildingOutlook;
    public mAdventureHereSettings? adventureHereSettings;
    public string? adventureHereRequireItemId;
    public int adventureHereDisappearTime = 60, adventureHereButtonCdTime = 60, autoShowNewsUIPeriodInHours = 99999999;
    public Dictionary<string, mTutorial> tutorials = [];
    public Dictionary<string, mNewTutorial> newTutorials = [];
    public Dictionary<string, List<List<string?>>> defaultRandomNames = [];
    public mTivVotingData? tivVotingData;
    public Dictionary<string, Dictionary<string, string?>> localizeStrings = [];
    public List<string?>? homeTypes, citizenTaskItemTypes, mapActionLimits;
    public mMapTreasureConfig? mapTreasureConfig;
    public List<mImageData>? imagesUIData;
    public List<mInfoData>? infoData;
    public mGachaAnimations? defaultGachaAnimations;
    public List<mBanner>? bannerData;
    public List<mIconTypeData>? iconTypeDatas;
    public mFansChatroomConfigs? fansChatroomConfigs;
    public Dictionary<string, JsonObject?> otherGameConfigs = [];
    List<mOnboarding>? onboardings;

    /// <summary>Where the player goes back to when the adventure is over.</summary>
    public static string startAdventureFromScene = "";

    /// <summary>The screen has been scaled in this run.</summary>
    static bool setResolution;

    public static string? PlayerID => HasInstance ? Instance.player?.playerID : null;
    /// <summary>Of those who review the app in the stores.</summary>
    public bool isReviewAccount => player?._id == "7c2e9a41f0b3d58e6a1c94b2";

    public override void Initialise()
    {
        mLocaleText.DefaultLanguage = () => HasInstance ? Instance.gameConfigs?.defaultLanguage : null;
        LocalizationService.serverText = key => HasInstance ? Instance.GetUIText(key) : null;
    }

    // ---- the player

    /// <param name="handleToken">The reply brings a new session.</param>
    /// <param name="updateMapTreasureData">A reply without treasures means that there are none.</param>
    public void HandleAuthData(mAuth auth, bool handleToken, bool updateMapTreasureData)
    {
        if (handleToken)
        {
            // the one that is known may be all that leads back to a guest
            if (auth.token.IsEmpty()) throw new ParseException("The reply brings no session.");
            StorageService.SetString(StorageService.accessTokenKey, auth.token);
            StorageService.SetString(StorageService.userTokenKey, auth.userToken);
            ApiService.SetAccessToken(auth.token, auth.userToken);
        }
        if (auth.player is not null)
        {
            CrashReportService.ConfigureUser(auth.player._id, auth.player.displayID);
            AnalyticsService.ConfigureUser(auth.player._id);
            player = auth.player;
        }
        memberships = auth.memberships ?? memberships;
        hotbar = auth.hotbar ?? hotbar;
        stats = auth.stats ?? stats;
        coupons = auth.coupons ?? coupons;
        citizens = auth.citizens ?? citizens;
        wallets = auth.wallets ?? wallets;
        if (auth.inventory is not null)
        {
            lastInventory = lastInventory is null ? auth.inventory : inventory;
            inventory = auth.inventory;
        }
        if (auth.mapTreasures is not null || updateMapTreasureData) mapTreasures = auth.mapTreasures;
        Changed?.Invoke();
    }

    /// <summary>The player's data is new: what shows it looks again.</summary>
    public event Action? Changed;

    public event Action? SignedOut;

    /// <summary>What belongs to the player goes; what the server has set up for everybody stays.</summary>
    public void OnLogout()
    {
        _session++;
        _presses.Clear();
        _latePacks = null;
        foreach (var field in PlayersOwn) field.SetValue(this, CanBeNull(field) ? null : Activator.CreateInstance(field.FieldType));
        SignedOut?.Invoke();
    }

    static readonly FieldInfo[] PlayersOwn = [.. typeof(ViewModel).GetFields().Where(field => field.IsDefined(typeof(OfPlayerAttribute)))];

    static bool CanBeNull(FieldInfo field) => new NullabilityInfoContext().Create(field).WriteState == NullabilityState.Nullable;

    // ---- small readers

    public List<mOnboarding> GetOnboarding()
        => (onboardings ??= AppConfig.Read(AppConfig.Key.ONBOARDING_SETTING, pages => mOnboarding.ParseAll(pages as JsonList))) ?? [];

    public mBanner? GetBannerData(string name) => bannerData?.Find(banner => banner.name == name);

    /// <summary>The server's words in the player's language, else in that of the game, else the key.</summary>
    public string GetUIText(string key)
    {
        string? In(string? language) => language is not null
            && localizeStrings.TryGetValue(language, out var texts) ? texts.GetValueOrDefault(key) : null;
        return In(LocalizationService.lang.ToString()) ?? In(gameConfigs?.defaultLanguage) ?? key;
    }
}
