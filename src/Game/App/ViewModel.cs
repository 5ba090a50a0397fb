/*
 * Holds the state that the rest of the game reads: the signed-in player's data and the server's
 * settings, together with the calls that fill both. GetStartData fetches in a fixed order and
 * hands the settings to HandleGameConfigs, which sorts them by name into fields. HandleAuthData
 * merges a reply about the player into the player fields and raises Changed. The Ask overloads tie
 * a request to _session, which OnLogout raises, so that an answer for the previous player does not
 * land in the fields of the next. The settings stay through a logout.
 */
using System.Globalization;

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
    /// <summary>
    /// These values hold until the settings bring others. HandleGameConfigs overwrites one where
    /// its key was sent, so a reply with disappearTime alone leaves adventureHereButtonCdTime at
    /// 60.
    /// </summary>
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
    /// <summary>
    /// Parsed at the first GetOnboarding and kept from then on, so AppConfig.Setup has to have run
    /// before that call; a later change of the setting is not picked up.
    /// </summary>
    List<mOnboarding>? onboardings;

    /// <summary>Where the player goes back to when the adventure is over.</summary>
    public static string startAdventureFromScene = "";

    public static string? PlayerID => HasInstance ? Instance.player?.playerID : null;
    public bool isReviewAccount => player?._id == "7c2e9a41f0b3d58e6a1c94b2";

    public override void Initialise()
    {
        // Both hooks look the instance up when they are called, so they give null while there is
        // none, and settings that arrive later count without hooking up again.
        CustomExtensions.ServerText = key => HasInstance ? Instance.GetUIText(key) : null;
        mLocaleText.DefaultLanguage = () => HasInstance ? Instance.gameConfigs?.defaultLanguage : null;
    }

    // ---- asking the server

    int _session;

    /// <summary>
    /// One call: what comes back is handed on, and every failure goes to the one policy with a way to try again.
    /// Answers for a player who has signed out meanwhile are dropped.
    /// </summary>
    async void Ask<T>(Func<Task<T>> request, Action<T> then, Action retry, Action? onClose = null, Action<Exception>? onFailure = null)
    {
        // Taken before the first await. If it is 3 here and the player signs out while the request
        // runs, _session is 4 when the reply comes, and the reply is dropped.
        var session = _session;
        try
        {
            var result = await request();
            // The callback runs inside the try, so an exception it throws goes the same way as a
            // failed request.
            if (session == _session && this.IsAlive()) then(result);
        }
        catch (Exception e)
        {
            if (session != _session || !this.IsAlive()) return;
            // A caller that gives onFailure takes over completely: neither retry nor onClose is
            // used then.
            if (onFailure is not null) onFailure(e);
            else Common.HandleError(e, retry, onClose);
        }
    }

    void Ask(Func<Task> request, Action then, Action retry, Action? onClose = null)
        => Ask(async () => { await request(); return true; }, _ => then(), retry, onClose);

    // ---- start

    public async void GetStartData(Action next)
    {
        try
        {
            HandleGameConfigs(await ApiService.GetGameConfigs());
            StartProgress?.Invoke();
            // The second reply is laid over the first, so a named setting that only the first one
            // carried keeps its value.
            if (ApiService.apiUrl != Config.defaultApiUrl) HandleGameConfigs(await ApiService.GetGameConfigs());      // the list names another server
            StartProgress?.Invoke();
            AppConfig.Setup(await ApiService.GetAppConfigs());
            StartProgress?.Invoke();
            TimeService.Instance.Setup(await ApiService.GetServerTime());
            StartProgress?.Invoke();
            Host.Current.frameRate = StorageService.GetFpsSetting();
            // Inside the try as well: if next throws before it returns, HandleError gets that too.
            // A retry starts from the first request, and StartProgress is told from the beginning
            // again.
            next();
        }
        catch (Exception e) { Common.HandleError(e, () => GetStartData(next)); }
    }

    /// <summary>Told at each of the four steps of the start.</summary>
    public static Action? StartProgress;

    /// <summary>All pictures and models ship with the game: there is nothing to fetch ahead.</summary>
    public void UpdateAddressablesCatalog(Action next) => next();

    static List<T> Inner<T>(JsonObject? data) where T : mNewBaseModel<T>, new() => new T().ParseMany((data ?? []).GetValueOrDefault("data"));
    static List<string?> Texts(JsonObject? data, string key) => data.Get<JsonList>(key).ToStringList();

    /// <summary>The settings by their names; what nobody here knows is kept as it came.</summary>
    public void HandleGameConfigs(JsonList list)
    {
        // Emptied so that unknown settings from an earlier call do not linger. The named settings
        // get no such reset and keep their value when the list lacks them.
        otherGameConfigs = [];
        foreach (var entry in list.Select(item => item.AsDictionary()))
        {
            var (name, data) = (entry.Get<string?>("configName") ?? "", entry.GetValueOrDefault("data") as JsonObject);
            switch (name)
            {
                case "FANS_CONTENTS": fansChatroomConfigs = new mFansChatroomConfigs().Parse(data); break;
                case "IconTypeData": iconTypeDatas = Inner<mIconTypeData>(data); break;
                case "BannerData": bannerData = Inner<mBanner>(data); break;
                case "InfoData": infoData = Inner<mInfoData>(data); break;
                case "ImagesUIData": imagesUIData = Inner<mImageData>(data); break;
                case "AutoShowNewsUI": if (data?.ContainsKey("periodInHours") == true) autoShowNewsUIPeriodInHours = data.Get<int>("periodInHours"); break;
                case "GachaAnimations": defaultGachaAnimations = new mGachaAnimations().Parse(data); break;
                case "map_treasures": mapTreasureConfig = new mMapTreasureConfig().Parse(data); break;
                // Expects a list of lists of texts for each language: {"en": [["A", "B"], ["C"]]}
                // gives en two parts, the first with two texts. A value that is not such a list
                // throws out of this method, and at the start GetStartData then offers a retry.
                case "defaultPlayerNames": defaultRandomNames = (data ?? []).ToDictionary(language => language.Key, language => ((JsonList)language.Value!).ConvertAll(part => ((JsonList)part!).ToStringList())); break;
                case "tivVotingData": tivVotingData = mBaseModel.Parse<mTivVotingData>(data); break;
                case "tutorials": tutorials = (data ?? []).ToDictionary(screen => screen.Key, screen => mTutorial.Parse(screen.Value.AsDictionary())); break;
                case "newTutorials": newTutorials = (data ?? []).ToDictionary(screen => screen.Key, screen => new mNewTutorial().Parse(screen.Value.AsDictionary())!); break;
                case "ACTION_LIMIT":
                    var here = data.Get<JsonObject>("adventureHere");
                    if (here.ContainsKey("disappearTime")) adventureHereDisappearTime = here.Get<int>("disappearTime");
                    if (here.ContainsKey("buttonCdTime")) adventureHereButtonCdTime = here.Get<int>("buttonCdTime");
                    break;
                case "appVersionData": appVersionData = mAppVersionData.Parse(data); break;
                case "GAME_SETTING":
                    gameConfigs = mGameConfigs.Parse(data);
                    // Enum.TryParse wants the spelling of LanguageType, case included; a name it
                    // does not know leaves the language as it is. A language already in storage
                    // wins over the server's default.
                    if (StorageService.GetLanguage() == "" && Enum.TryParse<LocalizationService.LanguageType>(gameConfigs.defaultLanguage, out var language)) LocalizationService.SetLanguage(language);
                    break;
                case "TeleportSettings": teleportSettings = mTeleportSetting.Parse(data); break;
                case "BUILDINGS_OUTLOOK": buildingOutlook = mBuildingOutlook.Parse(data); break;
                case "adventureHereSettings": adventureHereSettings = mAdventureHereSettings.Parse(data); break;
                // A missing or empty id becomes null, so readers have one case to test. Unlike the
                // times above, a reply without it also clears an earlier value.
                case "ADVENTURE_QUOTA": adventureHereRequireItemId = data.Get<string?>("itemID") is { Length: > 0 } item ? item : null; break;
                case "citizenTaskItemTypes": citizenTaskItemTypes = Texts(data, "type"); break;
                case "map_action_limits": mapActionLimits = Texts(data, "limits"); break;
                // The language is the piece after the first underscore, up to the next one if
                // there is one: localizeStrings_en fills en. GetUIText looks texts up by the name
                // of the LanguageType, so the two spellings must agree, case included. A value
                // that is not a string is kept as null and counts as missing there.
                case var _ when name.Contains("localizeStrings_"): localizeStrings[name.Split('_')[1]] = (data ?? []).ToDictionary(text => text.Key, text => text.Value as string); break;
                case var _ when name.Contains("HOME_TYPES"): homeTypes = Texts(data, "types"); break;
                default: otherGameConfigs[name] = data; break;
            }
        }
    }

    // ---- game data

    const string GameDataFile = "gameData";

    public void HandleGameData(mGameData gameData, bool store)
    {
        DataCollection.Set(gameData);
        if (!store) return;
        var text = Json.Write(gameData.dict);
        // SetGameDataFromLocal reads with the same split, so a change of place has to be made in
        // both.
        if (Phone.Current.isAndroid) StorageService.SetString(StorageService.gameDataKey, text);
        else Common.SaveFile(GameDataFile, text);
        // Written after the data: if saving throws, the stored version does not claim data that
        // was never saved.
        StorageService.SetString(StorageService.gameDataVersionKey, gameData.version);
    }

    /// <summary>The copy of the last start. One that cannot be read counts as none, and the next reply brings a new one.</summary>
    public void SetGameDataFromLocal()
    {
        try
        {
            var text = Phone.Current.isAndroid ? StorageService.GetString(StorageService.gameDataKey, null) : Common.LoadFile(GameDataFile);
            if (text.NotEmpty())
            {
                HandleGameData(mGameData.Parse(Json.ReadObject(text!)), store: false);
                return;
            }
        }
        catch (Exception e) { Log.Warn($"The stored game data cannot be used: {e.Message}"); }
        // Reached when nothing was stored and when reading threw, as success returns above.
        // Clearing the version keeps it from vouching for a copy that is not in use.
        StorageService.SetString(StorageService.gameDataVersionKey, "");
    }

    // ---- the player

    public void HandleAuthData(mAuth auth, bool handleToken, bool updateMapTreasureData)
    {
        if (handleToken)
        {
            StorageService.SetString(StorageService.accessTokenKey, auth.token);
            StorageService.SetString(StorageService.userTokenKey, auth.userToken);
            ApiService.SetAccessToken(auth.token, auth.userToken);
        }
        // A part that the reply leaves out is null and keeps the value known so far, so a reply
        // may carry just what changed.
        if (auth.player is not null) player = auth.player;
        memberships = auth.memberships ?? memberships;
        hotbar = auth.hotbar ?? hotbar;
        stats = auth.stats ?? stats;
        coupons = auth.coupons ?? coupons;
        citizens = auth.citizens ?? citizens;
        wallets = auth.wallets ?? wallets;
        if (auth.inventory is not null)
        {
            // Has to come before inventory is replaced. The first reply, say A and B, fills both
            // lists, so nothing counts as new; a second with A, B and C leaves A and B here, and C
            // is new.
            lastInventory = lastInventory is null ? auth.inventory : inventory;
            inventory = auth.inventory;
        }
        // Here null can mean two things. With updateMapTreasureData it means that there are no
        // treasures and clears the old ones; without it, that the reply did not speak of them.
        if (auth.mapTreasures is not null || updateMapTreasureData) mapTreasures = auth.mapTreasures;
        // Raised after the last field is set, so listeners see one consistent state; it comes with
        // every call, even if no value differs.
        Changed?.Invoke();
    }

    /// <summary>The player's data is new: what shows it looks again.</summary>
    public event Action? Changed;

    public void OnLogout()
    {
        // From here on, Ask drops the replies and failures of requests already under way. Setting
        // lastInventory back to null below makes the next player's first inventory count as
        // nothing new.
        _session++;
        (adventure, player, lastInventory, inventory, hotbar, stats, playerCatalogs, gifts, news, coupons) = (null, null, null, [], null, null, null, null, null, null);
        (campaignIcons, missionStatus, playedZoneKeys, shops, snapCampaigns, memberships, citizens, mapTreasures, nftTasks) = (null, null, null, null, null, null, null, null, null);
        (varloVoteData, wallets, superFans, superFansAvatars, mapDataActionLimits) = (null, null, null, null, null);
        (poiInfos, itemStatistics, shopItems, snapCampaignDetails, linkedMerchants, fansQuizResponses, playerFanRanks) = ([], [], [], [], [], [], []);
    }

    // ---- small readers

    public List<mOnboarding> GetOnboarding()
        => onboardings ??= mOnboarding.ParseAll(Json.Read(AppConfig.Get<string?>(AppConfig.Key.ONBOARDING_SETTING) is { Length: > 0 } text ? text : "[]") as JsonList);

    public mBanner? GetBannerData(string name) => bannerData?.Find(banner => banner.name == name);

    public string GetUIText(string key)
    {
        // The player's language comes first, then the server's default, then the key itself. If
        // the key close has a text in the default language alone, that one is shown; if in
        // neither, the word close. An empty text counts as found, and the result is never null.
        string? In(string? language) => language is not null && localizeStrings.TryGetValue(language, out var texts) ? texts.GetValueOrDefault(key) : null;
        return In(LocalizationService.lang.ToString()) ?? In(gameConfigs?.defaultLanguage) ?? key;
    }
}
