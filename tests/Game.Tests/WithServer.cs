using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>The client and the server of one build, over a real connection.</summary>
public class WithServer
{
    static GameServer _server = null!;
    static readonly List<string> Said = [];
    static readonly string Folder = Directory.CreateTempSubdirectory("streetlore-").FullName;
    static DateTime _now = DateTime.UtcNow;

    [OneTimeSetUp]
    public static async Task Open()
    {
        Environment.SetEnvironmentVariable("STREETLORE_DATA", Folder);
        _server = await GameServer.Start(new() { now = () => _now, seed = 4, log = Said.Add });
        ApiService.overrideApuUrl = _server.address;
    }

    [OneTimeTearDown]
    public static async Task Close()
    {
        ApiService.overrideApuUrl = "";
        ApiService.SetAccessToken(null, null);
        await _server.DisposeAsync();
        Directory.Delete(Folder, recursive: true);
    }

    [SetUp]
    public async Task Arrive()
    {
        _now = DateTime.UtcNow;
        ApiService.SetAccessToken(null, null);
        var auth = await ApiService.Register(null, null, null);
        ApiService.SetAccessToken(auth.token, auth.userToken);
    }

    static async Task<string> Refused(Func<Task> call)
    {
        try { await call(); }
        catch (Exception e) { return (e as ApiException)?.Message ?? e.GetType().Name; }
        return "";
    }

    [Test]
    public void EveryAnswerCanBeRead()
    {
        using var game = new Headless();
        new SceneObject("Services").Add<ViewModel>();       // zones ask it which of them were played
        game.Run(ReadAll);
    }

    static async Task ReadAll()
    {
        DataCollection.Set(await ApiService.GetGameData(""));
        Assert.That(DataCollection.GetItemBlueprint("bean_bag")?.displayName.zh, Is.Not.Empty);
        await ApiService.CreatePlayer("Sunny", true, null);
        var map = await ApiService.GetMapData(22.3, 114.17, null);
        Assert.That(map.stage, Is.Not.Empty, "the first adventure waits near any place on earth");
        Assert.That(await ApiService.GetShops(), Is.Not.Empty);
        Func<Task>[] calls =
        [
            () => ApiService.Auth(), () => ApiService.GetPlayer(), () => ApiService.GetServerTime(), () => ApiService.GetAppConfigs(), () => ApiService.GetGameConfigs(), () => ApiService.GetMissionStatus(null), () => ApiService.GetUserCatalogs(),
            () => ApiService.GetGifts(), () => ApiService.GetNews(), () => ApiService.GetCampaignIcons(), () => ApiService.GetBuildingNews(), () => ApiService.GetSnapCampaigns(), () => ApiService.GetSnapMissions("snap-photo_walk"), () => ApiService.GetVarloUserInfo(),
            () => ApiService.GetShopItems("shop-ho_stall"), () => ApiService.GetDrawShops("shop-street_capsules"), () => ApiService.GetDrawList("draw-street_capsules"), () => ApiService.GetFreeDrawLimit(), () => ApiService.GetRetails(), () => ApiService.GetRetailPoint("golden_dragon_steps"),
            () => ApiService.GetBoxHomeProfileData(), () => ApiService.GetBoxHomeByCode("MILLIE08"), () => ApiService.AddBoxHomeToAddressBook("room", "GRANDPA1", null), () => ApiService.GetBoxHomeAddressBook(), () => ApiService.GetNftTasks(), () => ApiService.CheckPlayerWallet(),
            () => ApiService.StartSuperFans(["fan-dodo"]), () => ApiService.GetSuperFans(), () => ApiService.GetSuperFansAvatars(), () => ApiService.GetFansContents("fan-dodo", null, null), () => ApiService.GetFansPlayerRank("fan-dodo"), () => ApiService.GetFansPlayerQuizzes("fan-dodo"),
            () => ApiService.GetPlayerRanking("fan-dodo", 0, null), () => ApiService.EnterStage("stage-first_lantern"), () => ApiService.GetItemStatistics("item-apple"), () => ApiService.GetMapEvents(22.3f, 114.17f), () => ApiService.GetPoiInfo("point-x"), () => ApiService.GetPlayerMapTreasure(),
            () => ApiService.GetAdventureHereData(22.3f, 114.17f, [new() { ["latitude"] = 22.3, ["longitude"] = 114.17 }]), () => ApiService.GetPlayerRecord("m", "r"), () => ApiService.GetMerchantsRecord("m", "r"),
        ];
        var failed = new List<string>();
        foreach (var (i, call) in calls.Index())
            try { await call(); }
            catch (Exception e) { failed.Add($"call {i}: {e.Message}"); }
        Assert.That(failed.Concat(Said), Is.Empty);
    }
}
