/*
 * Plays one long story through ViewModel against a server: buying and eating, winning an
 * adventure, following clubs, changing a home and signing in again. The steps build on one
 * another, since the counts taken early on are compared again at the end. Get and Wait turn the
 * callbacks into plain steps, so a step starts when the one before has been answered.
 */
namespace Streetlore.Tests;

/// <summary>A day in the life of a player, from the first step to signing in again.</summary>
public class PlayersDay : WithServer
{
    [Test]
    public void EverythingIsStillThere()
    {
        // Finds the item by its blueprint name and counts what the model holds, so it is only as
        // fresh as the last refresh.
        int Own(string name) => Model.GetPlayerItemCount(DataCollection.GetItemBlueprint(name)!._id);

        // buys something to eat, and eats it; what the stall has differs from delivery to delivery
        Wait(done => Model.GetShops(done, false));
        var meal = Get<List<mShopItem>>(next => Model.GetShopItemsByShopId("shop-ho_stall", true, next))
            .First(row => row.data!.CanUse);
        // Both counts are taken before buying, as the checks below work with the difference.
        var (food, coins) = (meal.data!.name!, Own("glimmer"));
        var meals = Own(food);
        Get<List<mReward>>(next => Model.BuyShopItem(meal.id!, 1, next));
        Assert.That((Own(food), Own("glimmer")), Is.EqualTo((meals + meal.itemCount, coins - meal.reqItemCount)));
        Assert.That(Model.GetUserCatalogByItemId(meal.itemID)?.count, Is.GreaterThan(0));
        // Waits for the last callback, which comes after the player has been refreshed, so that
        // the next count includes what was eaten.
        Wait(done => Model.UseItems(Model.GetPlayerItem(meal.itemID)!._id!, 1, _ => { }, done));
        Assert.That(Own(food), Is.EqualTo(meals + meal.itemCount - 1));

        // lights the first lantern; the story is paid once
        var adventure = Get<mAdventure>(next => Model.StartQrStage("stage-first_lantern", "scene-first_lantern", next));
        var report = new PlayerActionReport { actions = [new() { type = PlayerAction.ActionType.CompleteSceneEvent }], sCk = new() };
        Model.OnStartAdventure(adventure);
        // Moves the clock on, so that the win is not reported in the same moment in which the
        // adventure began.
        now = now.AddMinutes(1);
        var result = Get<mEndGameResult>(next => Model.PoiEndGame(report, next, 100, null, null, null));
        Assert.That(result.rewards.firstClearRewards, Is.Not.Empty);
        var after = Own("glimmer");
        Model.OnStartAdventure(adventure);
        // The same adventure is reported again. A popup must come instead of the result, and it
        // has to be closed before the story goes on.
        Model.PoiEndGame(report, _ => Assert.Fail("paid twice"), 100, null, null, null);
        game.Until(() => PopupUI.HasInstance && PopupUI.Instance.isActive);
        game.Step(0.5f);
        game.Tap("closeButton");
        game.Step(0.5f);
        // Reads the player anew, so that the coins are compared with the server's count and not
        // with what the model remembered.
        Wait(done => Model.GetPlayer(done, false));
        Assert.That(Own("glimmer"), Is.EqualTo(after));

        // follows two clubs, and puts the second first
        Wait(done => Model.StartSuperFans(["fan-dodo", "fan-wokky"], true, _ => done()));
        Wait(done => Model.BookmarkSuperFans(["fan-dodo", "fan-wokky"], true, _ => done()));
        Wait(done => Model.SetSuperFansOrder(["fan-wokky", "fan-dodo"], done));

        // moves a chair at home
        var room = Get<mBoxHomeRoomData>(Model.GetBoxHomeProfileData).rooms[0];
        // OpenHome.current is static, so it is set for this one call and cleared right after it.
        OpenHome.current = new Home(room);
        Wait(done => Model.SetBoxHomeCitizenData(room.roomID, [], done));
        OpenHome.current = null;

        // and comes back another time
        var (token, user, name) = (ApiService.accessToken, ApiService.userToken, Model.player!.name);
        Model.OnLogout();
        ApiService.SetAccessToken(token, user);
        Wait(done => Model.Auth(done));
        Wait(done => Model.GetPlayer(done, true));
        Assert.That((Model.player!.name, Own(food), Own("glimmer")), Is.EqualTo((name, meals + meal.itemCount - 1, after)));
        Assert.That(Model.GetBookmarkedPlayerSuperFans().Select(fans => fans.fanID), Is.EqualTo(new[] { "fan-wokky", "fan-dodo" }));
        Assert.That(said, Is.Empty);
    }

    /// <summary>
    /// Stands in for an opened home and offers just its room. Confirm does nothing, so a question
    /// asked through it would stay unanswered.
    /// </summary>
    sealed class Home(mBoxHomeProfileData room) : IOpenHome
    {
        public mBoxHomeProfileData? ownRoom => room;
        public void Confirm(string title, string content, string confirmText, Action? confirmed) { }
    }
}
