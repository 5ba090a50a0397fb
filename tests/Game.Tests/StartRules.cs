/*
 * Checks what the game loads before it can begin: the list of settings, the app values, the
 * server's time, the stored game data and the catalog of further content. Serve prepares the
 * answers before each test, and Apply hands a list of settings straight to ViewModel without any
 * request. The results land in shared places such as ViewModel, ApiService, LocalizationService
 * and StorageService, where the tests read them back. Each part is also tried with failing,
 * missing or damaged input, since a start must either go on or ask for a retry.
 */
namespace Streetlore.Tests;

/// <summary>What the game needs to start, and how it gets by without.</summary>
public class StartRules : ServerTest
{
    const string Configs = "/game/gameConfig", AppValues = "/qimapi/appConfig", Now = "/utility/now", Resolution = """{"configName":"AppResolution","config":"1"}""";

    static void Apply(string configs) => ViewModel.Instance.HandleGameConfigs((JsonList)Json.Read(configs)!);

    [SetUp]
    public void Serve()
    {
        // The answer about the time needs a TimeService to receive it, and the first test reads
        // the hour from there.
        new SceneObject("clock").Add<TimeService>();
        server.AnswerWhole(AppValues, $$"""{"success":true,"result":[{{Resolution}},{"configName":"DEFAULT_FPS","config":"30"}]}""");
        server.Answer(Now, """{"now":"2030-01-02T11:00:00.000Z"}""");
    }

    [Test]
    public void TheStartGoesOnWhereTheListSends()
    {
        // For version 1.0.0 the list sends ios to "uat", and apiUrls gives the address for that
        // name. The list is then asked for again at the new address, hence the 2 requests below.
        // The 11:00 of the server's clock is 03:00 UTC.
        server.Answer(Configs, """{"gameConfigs":[{"configName":"appVersionData","data":{"1.0.0":{"ios":{"env":"uat"},"android":{"env":"dev"}},"globle":{"apiUrls":{"uat":"http://uat.streetlore"}}}}]}""");
        var done = false;
        ViewModel.Instance.GetStartData(() => done = true);
        game.Until(() => done);
        Assert.That((ApiService.apiUrl, server.asked.Count(asked => asked.Contains(Configs)), Host.Current.frameRate,
            Common.GetCurrentTime().ToUniversalTime().Hour), Is.EqualTo(("http://uat.streetlore", 2, 30, 3)),
            "the city's clock is eight hours ahead");
        ApiService.overrideApuUrl = "http://mine";
        Assert.That(ApiService.apiUrl, Is.EqualTo("http://mine"), "a tester's choice stands over everything");
        // The override is static and would otherwise decide the address in later tests too.
        ApiService.overrideApuUrl = "";
    }

    /// <summary>Whichever request fails first, one retry brings the start to its end.</summary>
    [Test]
    public void EachRequestMayFailOnce([Values(Configs, AppValues, Now)] string path, [Values] Failure how)
    {
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        // This test needs a server whose first answer to the path fails. Later requests get the
        // answers set below, so a single retry can finish the start.
        using var own = new MadeUpServer();
        own.Fail(path, how);
        own.Answer(Configs, """{"gameConfigs":[]}""");
        own.AnswerWhole(AppValues, $$"""{"success":true,"result":[{{Resolution}}]}""");
        own.Answer(Now, """{"now":"2030-01-02T11:00:00.000Z"}""");
        var done = 0;
        ViewModel.Instance.GetStartData(() => done++);
        game.Until(() => PopupUI.HasInstance && PopupUI.Instance.isActive);
        game.Step(0.5f);
        game.Tap("buttons");
        game.Until(() => done == 1);
    }

    [Test]
    public void SettingsGoWhereTheirNamesSay()
    {
        var model = ViewModel.Instance;
        // Some names carry more than a fixed word: the part after localizeStrings_ begins with the
        // language, and further endings such as _more or _2 don't change where the data goes. A
        // name that is not known is kept among the other settings.
        Apply("""
            [
                {"configName":"GAME_SETTING","data":{"buildingOutlooks":{},"defaultLanguage":"zh"}},
                {"configName":"localizeStrings_en_more","data":{"hello":"Hi!"}},
                {"configName":"localizeStrings_zh","data":{"hello":"嗨！","only_here":"只有中文"}},
                {"configName":"OLD_HOME_TYPES_2","data":{"types":["chair"]}},
                {"configName":"AutoShowNewsUI","data":{}},
                {"configName":"ADVENTURE_QUOTA","data":{"itemID":""}},
                {"configName":"ACTION_LIMIT","data":{"adventureHere":{"buttonCdTime":5}}},
                {"configName":"defaultPlayerNames","data":{"en":[["Sunny"],["Keeper","Lantern"]]}},
                {"configName":"something_new","data":{"a":1}}
            ]
            """);
        // Missing or empty values get defaults: no period for the news gives 99999999 hours, an
        // empty itemID counts as none, and the time to disappear, which the list leaves out, is
        // 60.
        Assert.That((LocalizationService.lang.ToString(), model.homeTypes!.Single(), model.autoShowNewsUIPeriodInHours,
            model.adventureHereRequireItemId, model.adventureHereButtonCdTime, model.adventureHereDisappearTime),
            Is.EqualTo(("zh", "chair", 99999999, (string?)null, 5, 60)));
        Assert.That((model.defaultRandomNames["en"][1][1], string.Join(" ", model.otherGameConfigs.Keys)),
            Is.EqualTo(("Lantern", "something_new")));

        LocalizationService.SetLanguage(LocalizationService.LanguageType.en);
        // "hello" is in the English list, "only_here" only in the Chinese one, "close" comes from
        // the game's own words, and "nobody_knows" is found nowhere and stands for itself.
        Assert.That(string.Join(" ", ((string[])["hello", "only_here", "close", "nobody_knows"]).Select(key => key.Tr())),
            Is.EqualTo($"Hi! 只有中文 {LocalizationService.Tr("close")} nobody_knows"), "the server's words first, then ours, then the key");
        // Once a choice is stored, the default language in the list no longer changes it. The
        // other settings are empty afterwards, because each list replaces those of the one before.
        StorageService.SetLanguage("en");
        Apply("""[{"configName":"GAME_SETTING","data":{"buildingOutlooks":{},"defaultLanguage":"zh"}}]""");
        Assert.That((LocalizationService.lang.ToString(), model.otherGameConfigs.Count), Is.EqualTo(("en", 0)),
            "the player's own choice stands");
        // The list mixes an entry without a name, a bare number, an entry without data and a
        // doubled name with one good entry. The good one must still be read, while the limit
        // without data keeps its earlier 5.
        Apply("""[{"configName":"BannerData","data":{}}, {"data":{}}, 7, {"configName":"ACTION_LIMIT"}, {"configName":"OLD_HOME_TYPES_2","data":{"types":["table"]}}, {"configName":"x","data":{}}, {"configName":"x","data":{}}]""");
        Assert.That((model.homeTypes!.Single(), model.adventureHereButtonCdTime), Is.EqualTo(("table", 5)),
            "what is damaged keeps its last value and stops nothing else");
    }

    /// <summary>
    /// In the second and third case the language set beforehand differs from the expected one, so
    /// they pass only if ApplyStored changes it. German is not offered and falls to English.
    /// </summary>
    [TestCase("", "zh", "連不上")]
    [TestCase("zh", "en", "連不上")]
    [TestCase("de", "zh", "reach")]
    public void TheGameSpeaksAsItsMachineDoesBeforeTheServerHasSpoken(string machine, string before, string words)
    {
        Device.Current.language = machine;
        LocalizationService.SetLanguage(Enum.Parse<LocalizationService.LanguageType>(before));
        LocalizationService.ApplyStored();
        Assert.That("no_network".Tr(), Does.Contain(words));
    }

    [TestCase(false), TestCase(true)]
    public void GameDataIsKept(bool android)
    {
        var before = Phone.Current;
        Phone.Current = before with { isAndroid = android };
        var model = ViewModel.Instance;
        var kept = model.HandleGameData(mGameData.Parse(Json.ReadObject("""{"version":"9","missions":{},"items":[]}""")), store: true);
        // The data is stored by a task, so it has to be finished before the game data is read
        // back.
        game.Until(() => kept.IsCompleted);
        model.SetGameDataFromLocal();
        Assert.That(StorageService.GetString(StorageService.gameDataVersionKey), Is.EqualTo("9"));
        // Android keeps the data among the stored strings, other devices in a file. The damage has
        // to be done where the next reading will look.
        if (android) StorageService.SetString(StorageService.gameDataKey, "{ damaged");
        else Common.SaveFile("gameData", "{ damaged");
        model.SetGameDataFromLocal();
        // The stored version is cleared along with the unreadable data. If "9" stayed, the damaged
        // data would still pass for version 9.
        Assert.That(StorageService.GetString(StorageService.gameDataVersionKey), Is.Empty, "so the next reply brings it anew");
        Phone.Current = before;
    }

    [Test]
    public void TheCatalogOffersMore()
    {
        var model = ViewModel.Instance;
        var done = false;
        model.UpdateAddressablesCatalog(() => done = true);
        // No catalog has been named yet, so the callback comes within the call itself and no step
        // of the game is needed.
        Assert.That(done, "without one the game has all it needs");

        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        // This time the list names a catalog at an address where no answer is expected. The
        // callback must stay away while the popup asks for a retry.
        Apply("""[{"configName":"appVersionData","data":{"1.0.0":{"ios":{"catalog":"catalog.json"}},"globle":{"catalogUrls":{"ios":"http://127.0.0.1:9/"}}}}]""");
        done = false;
        model.UpdateAddressablesCatalog(() => done = true);
        game.Until(() => PopupUI.HasInstance && PopupUI.Instance.isActive, "the message", 30);
        Assert.That((done, PopupUI.Instance.descriptionText.text), Is.EqualTo((false, "no_network".Tr() + "(a)")));
    }

    [TestCase(404)]
    [TestCase(200)]
    public void ACatalogThatIsNotThereOrFindsNoRoomHoldsNobodyUp(int status)
    {
        using var listener = OwnDoor.Open(out var address);
        // Answers one request only, with the given status and an empty list of files.
        listener.GetContextAsync().ContinueWith(visit =>
        {
            visit.Result.Response.StatusCode = status;
            visit.Result.Response.Close("""{"files":[]}"""u8.ToArray(), willBlock: false);
        });
        Directory.CreateDirectory(Device.Current.dataFolder);
        // A plain file takes the name "catalogs", so no folder of that name can be made. With
        // status 200 the catalog arrives but cannot be stored there.
        File.WriteAllText(Path.Combine(Device.Current.dataFolder, "catalogs"), "in the way");
        Apply("""[{"configName":"appVersionData","data":{"1.0.0":{"ios":{"catalog":"gone.json"}},"globle":{"catalogUrls":{"ios":"ADDRESS"}}}}]""".Replace("ADDRESS", address));
        var done = false;
        ViewModel.Instance.UpdateAddressablesCatalog(() => done = true);
        // Unlike a server that cannot be reached, a missing or unstorable catalog must let the
        // start go on without a retry.
        game.Until(() => done);
    }

    /// <summary>Values that somebody has mistyped.</summary>
    [Test]
    public void DamagedValuesCountAsNone()
    {
        // "{ 0" can be read neither as JSON nor as a number. DEFAULT_FPS comes a second time with
        // 0, which is a number but no usable rate, so 60 is expected.
        AppConfig.Setup([.. ((string[])["ONBOARDING_SETTING", "ADVENTURE_HERE_POINT_SETTING", "HOT_BAR_COUNT", "DEFAULT_FPS"])
            .Select(name => new mAppConfig { configName = name, config = "{ 0" }), new() { configName = "DEFAULT_FPS", config = "0" }]);
        Assert.That((ViewModel.Instance.GetOnboarding().Count, AppConfig.adventureHereSetting is not null, AppConfig.hotBarCount,
            StorageService.GetFpsSetting()), Is.EqualTo((0, true, 0, 60)));
        // "somewhere" is not a full address, so the default one has to stay in use.
        Apply("""[{"configName":"appVersionData","data":{"1.0.0":{"ios":{"env":"uat"}},"globle":{"apiUrls":{"uat":"somewhere"}}}}]""");
        Assert.That(ApiService.apiUrl, Is.EqualTo(Config.defaultApiUrl));
    }
}
