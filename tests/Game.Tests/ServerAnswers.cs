/*
 * Sends a long row of ApiService calls to the server that WithServer provides and finds the
 * answers that the client cannot read. Calls keeps them as functions, so nothing is sent before
 * EveryAnswerCanBeRead runs them one after another. Failures are gathered and told together at the
 * end, so one bad answer does not hide the next.
 */
namespace Streetlore.Tests;

/// <summary>What the server really says can be read.</summary>
public class ServerAnswers : WithServer
{
    /// <summary>
    /// A failure names its call by the place in this list, counted from zero: "call 1" is
    /// GetPlayer. A call put in between moves the numbers of those after it. The order is also the
    /// order of sending, with StartSuperFans ahead of the questions about fan-dodo.
    /// </summary>
    static readonly Func<Task>[] Calls =
    [
        () => ApiService.Auth(), () => ApiService.GetPlayer(), () => ApiService.GetServerTime(), () => ApiService.GetAppConfigs(), ()
            => ApiService.GetGameConfigs(), () => ApiService.GetMissionStatus(null), () => ApiService.GetUserCatalogs(),
        () => ApiService.GetGifts(), () => ApiService.GetNews(), () => ApiService.GetCampaignIcons(), () => ApiService.GetBuildingNews(), ()
            => ApiService.GetSnapCampaigns(), () => ApiService.GetSnapMissions("snap-photo_walk"), () => ApiService.GetVarloUserInfo(),
        () => ApiService.GetShops(), () => ApiService.GetShopItems("shop-ho_stall"), ()
            => ApiService.GetDrawShops("shop-street_capsules"), () => ApiService.GetDrawList("draw-street_capsules"), ()
            => ApiService.GetFreeDrawLimit(), () => ApiService.GetRetails(),
        () => ApiService.GetRetailPoint("golden_dragon_steps"), () => ApiService.GetBoxHomeProfileData(), ()
            => ApiService.GetBoxHomeByCode("MILLIE08"), () => ApiService.AddBoxHomeToAddressBook("room", "room-GRANDPA1", "grandpa_mo"), ()
            => ApiService.GetBoxHomeAddressBook(), () => ApiService.GetNftTasks(),
        () => ApiService.CheckPlayerWallet(), () => ApiService.StartSuperFans(["fan-dodo"]), () => ApiService.GetSuperFans(), ()
            => ApiService.GetSuperFansAvatars(), () => ApiService.GetFansContents("fan-dodo", null, null), ()
            => ApiService.GetFansPlayerRank("fan-dodo"),
        () => ApiService.GetFansPlayerQuizzes("fan-dodo"), () => ApiService.GetPlayerRanking("fan-dodo", 0, null), ()
            => ApiService.EnterStage("stage-first_lantern"), () => ApiService.GetItemStatistics("item-apple"), ()
            => ApiService.GetMapEvents(22.3f, 114.17f), () => ApiService.GetPoiInfo("point-x"),
        () => ApiService.GetPlayerMapTreasure(), ()
            => ApiService.GetAdventureHereData(22.3f, 114.17f, [new() { latitude = 22.3f, longitude = 114.17f }]), ()
            => ApiService.GetPlayerRecord("m", "r"), () => ApiService.GetMerchantsRecord("m", "r"),
    ];

    [Test]
    public void EveryAnswerCanBeRead()
    {
        // This is asked before any of the listed calls has run, so the data must have come while
        // the test was being set up.
        Assert.That(DataCollection.GetItemBlueprint("bean_bag")?.displayName.zh, Is.Not.Empty, "the first reply brought the game data");
        Assert.That(Get<mMapData>(next => Model.GetMapData(22.3f, 114.17f, next)).stage, Is.Not.Empty,
            "the first adventure waits near any place on earth");
        var failed = new List<string>();
        foreach (var (i, call) in Calls.Index())
            try { game.Run(call); }
            catch (Exception e) { failed.Add($"call {i}: {e.Message}"); }
        // What stands in said fails the test too, even if no call has thrown.
        Assert.That(failed.Concat(said), Is.Empty);
    }
}
