using System.Globalization;
using System.Net;

namespace Streetlore;

// What the game asks for when it starts, and what it keeps until the next time.
partial class ViewModel
{
    /// <param name="took">Hears how many steps are taken: none as it begins, also with another try.</param>
    public async void GetStartData(Action next, Action<int>? took = null)
    {
        var steps = 0;
        void Progress() => took?.Invoke(++steps);
        took?.Invoke(0);
        try
        {
            async Task TakeGameConfigs()
            {
                var list = await ApiService.GetGameConfigs();
                otherGameConfigs = [];
                foreach (var entry in list.OfType<JsonObject>())
                {
                    HandleGameConfig(entry);
                    await Task.Yield();                     // all of them would take longer than a frame
                }
            }
            await IfPossible(TakeGameConfigs);
            Progress();
            // the list has sent us to another server
            if (ApiService.apiUrl != Config.defaultApiUrl) await IfPossible(TakeGameConfigs);
            Progress();
            await IfPossible(async () => AppConfig.Setup(await ApiService.GetAppConfigs()));
            Progress();
            ScaleScreen();
            await IfPossible(async () => TimeService.Instance.Setup(await ApiService.GetServerTime()));
            Progress();
            Host.Current.frameRate = StorageService.GetFpsSetting();
            RenderGraphicControl.SetGraphicQualityAtStartUp(StorageService.GetGraphicSetting());
            next();
        }
        catch (Exception e)
        {
            Common.HandleError(e, () =>
            {
                appVersionData = null;                      // from the beginning: the server we were sent to may be the one that is gone
                GetStartData(next, took);
            });
        }
    }

    /// <summary>
    /// Only a lost connection holds up the start. What is refused or damaged is told, and then the game goes on with what it has
    /// itself.
    /// </summary>
    static async Task IfPossible(Func<Task> step)
    {
        try { await step(); }
        catch (Exception e) when (e is not (HttpRequestException or TaskCanceledException))
        {
            var read = new TaskCompletionSource();
            Common.HandleError(e, null, read.SetResult);
            await read.Task;
        }
    }

    /// <summary>
    /// Fan clubs, shops and catalogs, which the first screens show. What the server refuses is missing later, but keeps nobody out.
    /// </summary>
    public void GetBelongings(Action next)
    {
        var missing = 3;
        var (fans, shops, catalogs) = (Part(), Part(), Part());
        GetSuperFans(fans, onError: fans);
        GetShops(shops, returnIfNotNull: true, onError: shops);
        GetUserCatalogs(catalogs, onError: catalogs);

        Action Part()
        {
            var isMissing = true;                           // shops that are held already answer twice
            return () =>
            {
                if (!isMissing) return;
                isMissing = false;
                if (--missing == 0) next();
            };
        }
    }

    const float MostScale = 4;

    /// <summary>Once in a run, however often the start has to begin again.</summary>
    static void ScaleScreen()
    {
        if (setResolution) return;
        RenderQuality.resolution = float.TryParse(AppConfig.Get<string?>(AppConfig.Key.AppResolution), CultureInfo.InvariantCulture,
            out var scale) && scale is > 0 and <= MostScale ? scale : 1;
        setResolution = true;
    }

    // ---- the server's settings, by their names

    public void HandleGameConfigs(JsonList list)
    {
        otherGameConfigs = [];
        foreach (var entry in list.OfType<JsonObject>()) HandleGameConfig(entry);
    }

    /// <summary>One that is damaged keeps its last value, and the others count.</summary>
    void HandleGameConfig(JsonObject entry)
    {
        var name = entry.Get<string?>("configName");
        try { Apply(name ?? throw new ParseException("It has no name."), entry.GetValueOrDefault("data") as JsonObject); }
        catch (Exception e) { Log.Warn($"The setting \"{name}\" cannot be used: {e.Message}"); }
    }

    void Apply(string name, JsonObject? data)
    {
        switch (name)
        {
            case "FANS_CONTENTS": fansChatroomConfigs = new mFansChatroomConfigs().Parse(data); break;
            case "IconTypeData": iconTypeDatas = Inner<mIconTypeData>(data); break;
            case "BannerData": bannerData = Inner<mBanner>(data); break;
            case "AutoShowNewsUI":
                if (data?.ContainsKey("periodInHours") == true) autoShowNewsUIPeriodInHours = data.Get<int>("periodInHours");
                break;
            case "GachaAnimations": defaultGachaAnimations = new mGachaAnimations().Parse(data); break;
            case "InfoData": infoData = Inner<mInfoData>(data); break;
            case "ImagesUIData": imagesUIData = Inner<mImageData>(data); break;
            case "map_treasures": mapTreasureConfig = new mMapTreasureConfig().Parse(data); break;
            case "defaultPlayerNames":
                defaultRandomNames = Each(data, parts => ((JsonList)parts!).ConvertAll(part => ((JsonList)part!).ToStringList()));
                break;
            case "tivVotingData": tivVotingData = mBaseModel.Parse<mTivVotingData>(data); break;
            case "tutorials": tutorials = Each(data, screen => mTutorial.Parse(screen.AsDictionary())); break;
            case "newTutorials": newTutorials = Each(data, screen => new mNewTutorial().Parse(screen.AsDictionary())!); break;
            case "ACTION_LIMIT":
                var here = data.Get<JsonObject>("adventureHere");
                if (here.ContainsKey("disappearTime")) adventureHereDisappearTime = here.Get<int>("disappearTime");
                if (here.ContainsKey("buttonCdTime")) adventureHereButtonCdTime = here.Get<int>("buttonCdTime");
                break;
            case "appVersionData": appVersionData = mAppVersionData.Parse(data); break;
            case "GAME_SETTING":
                gameConfigs = mGameConfigs.Parse(data);
                if (StorageService.GetLanguage() == ""
                    && Enum.TryParse<LocalizationService.LanguageType>(gameConfigs.defaultLanguage, out var language)
                    && language != LocalizationService.lang)
                    LocalizationService.SetLanguage(language);
                break;
            case "TeleportSettings": teleportSettings = mTeleportSetting.Parse(data); break;
            case "BUILDINGS_OUTLOOK": buildingOutlook = mBuildingOutlook.Parse(data); break;
            case "adventureHereSettings": adventureHereSettings = mAdventureHereSettings.Parse(data); break;
            case "ADVENTURE_QUOTA": adventureHereRequireItemId = data.Get<string?>("itemID") is { Length: > 0 } item ? item : null; break;
            case "citizenTaskItemTypes": citizenTaskItemTypes = Texts(data, "type"); break;
            case var _ when name.Contains("localizeStrings_"):
                localizeStrings[name.Split('_')[1]] = Each(data, text => text as string);
                break;
            case var _ when name.Contains("HOME_TYPES"): homeTypes = Texts(data, "types"); break;
            case "map_action_limits": mapActionLimits = Texts(data, "limits"); break;
            default: otherGameConfigs[name] = data; break;
        }
    }

    static List<T> Inner<T>(JsonObject? data) where T : mNewBaseModel<T>, new()
        => new T().ParseMany(data?.TryGetValue("data", out var list) == true ? list
            : throw new ParseException($"A list of {typeof(T).Name} is missing."));
    static Dictionary<string, T> Each<T>(JsonObject? data, Func<object?, T> read)
        => (data ?? []).ToDictionary(entry => entry.Key, entry => read(entry.Value));
    static List<string?> Texts(JsonObject? data, string key) => data.Get<JsonList>(key).ToStringList();

    // ---- game data

    const string GameDataFile = "gameData";

    /// <summary>Takes over new data at once.</summary>
    /// <param name="store">Keeps a copy for the next start, which takes a little longer.</param>
    public Task HandleGameData(mGameData gameData, bool store)
    {
        DataCollection.Set(gameData);
        return store ? Store(gameData) : Task.CompletedTask;
    }

    /// <summary>What finds no room on the disk serves until the game ends.</summary>
    static async Task Store(mGameData gameData)
    {
        try
        {
            if (Common.IsAndroid) StorageService.SetString(StorageService.gameDataKey, Json.Write(gameData.dict));
            else await Common.SaveFileAside(GameDataFile, () => Json.Write(gameData.dict));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"The game data could not be kept for the next start: {e.Message}");
        }
        StorageService.SetString(StorageService.gameDataVersionKey, gameData.version);
    }

    /// <summary>The copy of an earlier start. One that is missing or damaged counts as none, and the next reply brings a new one.</summary>
    public void SetGameDataFromLocal()
    {
        var text = Common.IsAndroid ? StorageService.GetString(StorageService.gameDataKey, null) : Common.LoadFile(GameDataFile);
        string? version = null;
        if (text.NotEmpty())
            try
            {
                var gameData = mGameData.Parse(Json.ReadObject(text));
                HandleGameData(gameData, store: false);
                version = gameData.version;
            }
            catch (Exception e) { Log.Warn($"The stored game data cannot be used: {e.Message}"); }
        StorageService.SetString(StorageService.gameDataVersionKey, version);
    }

    // ---- more content than the game came with

    /// <summary>Goes on only when all of it is here; until then the player can try again.</summary>
    public void UpdateAddressablesCatalog(Action callback)
    {
        void Fail() => Common.ShowNoNetworkPopup(() => UpdateAddressablesCatalog(callback), isAddressables: true);

        var address = appVersionData?.globle.catalogUrls?.GetValue();
        if (address.IsEmpty())                              // what the game came with is all there is
        {
            callback();
            return;
        }
        try
        {
            var path = address + appVersionData!.currentVersion?.GetVersionData()?.catalog;
            if (path != StorageService.GetString(StorageService.catalogPath, null)) Catalogs.ClearDownloads();
            Catalogs.Clear();
            Catalogs.Load(path).Completed += load =>
            {
                if (load.failure is not { } failure) StorageService.SetString(StorageService.catalogPath, path);
                else if (IsLost(failure))
                {
                    Fail();
                    return;
                }
                else Log.Warn($"The catalog cannot be used: {failure.Message}");        // asking again would not mend it, nor make room on a full disk
                callback();
            };
        }
        catch (Exception e)
        {
            Log.Warn($"The catalog could not be fetched: {e.Message}");
            Fail();
        }

        static bool IsLost(Exception failure)
            => failure is HttpRequestException { StatusCode: null or >= HttpStatusCode.InternalServerError } or TaskCanceledException;
    }
}
