namespace Streetlore;

/// <summary>What the game knows of its player and of the server's settings, and the one way to ask for more.</summary>
public sealed partial class ViewModel : SingletonBehaviourNoDestroy<ViewModel>
{
    // ---- the signed-in player; nothing is null before it was asked for

    public mPlayer? player;
    /// <summary>The inventory as it was before the last change: what is not in it is new.</summary>
    public List<mPlayerItem>? lastInventory;
    public List<mPlayerItem> inventory = [];
    public List<mHotbar>? hotbar;
    public List<mPlayerStat>? stats;
    public mPlayerCoupons? coupons;
    public List<mPlayerMembership>? memberships;
    public List<mCitizen>? citizens;
    public List<mPlayerWallet>? wallets;
    public List<mMapChange>? mapTreasures;
    public List<string>? playedZoneKeys;
    public Dictionary<string, bool> linkedMerchants = [];
    public mAdventure? adventure;

    public Dictionary<string, mPlayerCatalog>? playerCatalogs;
    public List<mGift>? gifts;
    public List<mNews>? news, publicNews;
    public List<mCampaignIcon>? campaignIcons;
    public Dictionary<string, mMissionStatus>? missionStatus;
    public List<mShop>? shops;
    public Dictionary<string, List<mShopItem>> shopItems = [];
    public List<mBuildingNews>? buildingNews;
    public List<mSnapCampaign>? snapCampaigns;
    public Dictionary<string, List<mSnapCampaignDetail>> snapCampaignDetails = [];
    public List<mNftTask>? nftTasks;
    public mVarloVoteData? varloVoteData;
    public mRetailData? retailData;
    public Dictionary<string, mPoiInfo> poiInfos = [];
    public Dictionary<string, mItemStatistics> itemStatistics = [];
    public List<mPlayerSuperFans>? superFans;
    public List<mPlayerSuperFansAvatar>? superFansAvatars;
    public mActionLimit? likeIconActionLimit;
    public Dictionary<string, mFansQuizResponse> fansQuizResponses = [];
    public Dictionary<string, mPlayerFanRank> playerFanRanks = [];
    public List<mMapDataActionLimit>? mapDataActionLimits;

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
    }

    // ---- the player

    /// <param name="handleToken">The reply brings a new session.</param>
    /// <param name="updateMapTreasureData">A reply without treasures means that there are none.</param>
    public void HandleAuthData(mAuth auth, bool handleToken, bool updateMapTreasureData)
    {
        if (handleToken)
        {
            if (auth.token.IsEmpty()) throw new ParseException("The reply brings no session.");     // the one that is known may be all that leads back to a guest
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

    /// <summary>What belongs to the player goes; what the server has set up for everybody stays.</summary>
    public void OnLogout()
    {
        _session++;
        _presses.Clear();
        _hasAskedForPacks = false;
        (adventure, player, lastInventory, inventory, hotbar, stats, playerCatalogs, gifts, news, coupons) = (null, null, null, [], null, null, null, null, null, null);
        (campaignIcons, missionStatus, playedZoneKeys, shops, snapCampaigns, memberships, citizens, mapTreasures, nftTasks) = (null, null, null, null, null, null, null, null, null);
        (varloVoteData, wallets, superFans, superFansAvatars, likeIconActionLimit, mapDataActionLimits) = (null, null, null, null, null, null);
        (poiInfos, itemStatistics, shopItems, snapCampaignDetails, linkedMerchants, fansQuizResponses, playerFanRanks) = ([], [], [], [], [], [], []);
        if (IapManager.HasInstance) IapManager.Destroy();
    }

    // ---- small readers

    public List<mOnboarding> GetOnboarding() => (onboardings ??= AppConfig.Read(AppConfig.Key.ONBOARDING_SETTING, pages => mOnboarding.ParseAll(pages as JsonList))) ?? [];

    public mBanner? GetBannerData(string name) => bannerData?.Find(banner => banner.name == name);

    /// <summary>The server's words in the player's language, else in that of the game, else the key.</summary>
    public string GetUIText(string key)
    {
        string? In(string? language) => language is not null && localizeStrings.TryGetValue(language, out var texts) ? texts.GetValueOrDefault(key) : null;
        return In(LocalizationService.lang.ToString()) ?? In(gameConfigs?.defaultLanguage) ?? key;
    }
}
