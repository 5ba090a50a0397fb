/*
 * Leads a new player through one long session and reports the cost of each step under a label.
 * Play drives a MapView that starts before any scene is open, and its local helpers Way and Page
 * cover changes of scene and openings of pages. The steps depend on their order, since each starts
 * on the scene or page that the one before has left open. The list of pages also serves
 * HourOfPlay, which opens them in every round.
 */
namespace Streetlore.Benchmark;

/// <summary>The ways and pages of somebody who has just got the game.</summary>
static class Evening
{
    /// <summary>
    /// Each Instance is looked up inside its lambda, thus only when the page is opened, so the list
    /// can exist before the game does.
    /// </summary>
    public static readonly (string, Action)[] Pages =
    [
        ("the shop", () => Common.HandleRedirect("shop")),
        ("the bag", () => InventoryUI.Instance.Show(false)),
        ("the news", () => NewsUI.Instance.Show(0.3f)),
        ("the catalogue", () => NewCatalogUI.Instance.Show(0.3f)),
        ("the capsules", () => GachaListUI.Instance.Show(null)),
        ("the missions", () => Common.HandleRedirect("mission")),
        ("the profile", () => Common.HandleRedirect("profile")),
        ("the settings", () => SettingUI.Instance.Show(0.3f)),
    ];

    public static void Play(Action<string, MapView.Cost> tell)
    {
        using var game = new MapView(12, isNew: true);
        void Way(string what, string scene, Action? leave = null)
        {
            // The active scene alone does not count as arrival on the map: its controller must
            // also be there and inited, and a missing one simply means not yet.
            tell(what, game.Way(leave ?? (() => QimSceneTransitHandler.Instance.LoadIntoScene(scene)),
                () => Scenes.active == scene && (scene != "MapScene" || VectorMapController.Here is { inited: true }), 1.5f));
            // Comes after the cost has been told, so it is not part of it.
            game.Calm();
        }

        void Page(string what, Action open) => tell(what, game.Glance(open));

        tell("the start", game.Watch(() => Game.Open("SplashScreen"),
            () => StartAppUI.HasInstance && StartAppUI.Instance.loginGroup.canvasGroup.alpha == 1));
        // Either the onboarding or the home scene may come next; the step after this one is told
        // only if it was the onboarding.
        tell("a new player", game.Watch(Common.CreateGuestAndPlayer, () => OnboardingUI.HasInstance || Scenes.active == SceneController.Home));
        if (OnboardingUI.HasInstance) tell("to the stars", game.Watch(OnboardingUI.Instance.OnPressEnd, () => Scenes.active == SceneController.Home));
        game.Calm();
        Way("to the map", "MapScene");
        // The second visit to lantern_alley is told under the same label as the first, so a
        // receiver must not take labels as unique keys.
        foreach (var stage in (string[])["first_lantern", "lantern_alley", "gone_fishing", "neighbours_games", "night_market", "lantern_alley"])
        {
            tell($"into {stage}", game.ToAdventure(stage, 1.5f));
            game.Play();
            // Only this stage is played anew and won, so it alone leaves through the result page;
            // the others go back by ToMap.
            if (stage == "first_lantern")
            {
                tell("the same anew", game.Again());
                game.Play();
                tell("the first throw", game.Throw());
                tell("the second throw", game.Throw());
                tell("the end", game.Win());
                tell("its rewards", game.Watch(() => { }, () => true, 4));
                tell("back to the map", game.Way(NewBattleResultUI.Instance.OnPressNext, () => Scenes.active == "MapScene", 1.5f));
            }
            else tell("back to the map", game.ToMap(1.5f));
            game.Calm();
        }
        Way("home", "BoxHomeScene");
        Way("to the toys", "InHomeScene");
        Way("back home", "BoxHomeScene");
        Way("to the map", "MapScene");
        Way("to the stars", SceneController.Home);
        // Instance is read here, before Glance runs, so the stars' home scene must already be
        // open.
        Page("a chat", NewSuperFansHomeUI.Instance.OnPressChatroom);
        Page("all stars", NewSuperFansHomeUI.Instance.OnPressAddIcon);
        Page("a star", () => Common.HandleRedirect("fansDetail", "wokky"));
        Way("to the map", "MapScene");
        foreach (var (what, open) in Pages) Page(what, open);
        tell("the sign-in", game.Watch(game.SignOut, () => true));
    }
}
