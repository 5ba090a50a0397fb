/*
 * Puts the game's long-lived services on one object that survives scene changes, fills hooks such
 * as the touch sound with the game's own code, and makes two templates. The first scene is loaded
 * last, when all of this is in place.
 */
namespace Streetlore;

/// <summary>Everything that lives longer than a scene, put up once on the window's canvas.</summary>
public static class Game
{
    /// <summary>What everybody meets first.</summary>
    public static readonly string[] FirstTemplates = ["TempSummonData", "SceneTransit", "SplashScreen", "UIController", "LogoUI", "LoginScene", "StartAppUI"];

    public static void Open(string firstScene)
    {
        // Not awaited: Open goes on while this runs on a pool thread, so nothing below may count
        // on it being finished.
        Task.Run(() => Filling.Prepare(typeof(mGameData)));
        Device.Current.locator.hasKeys = false;             // until there is a map
        var services = new SceneObject("Services");
        services.Add<ViewModel>();
        services.Add<TimeService>();
        services.Add<MyLocationService>();
        services.Add<WalletService>();
        services.Add<TouchManager>();
        services.Add<GyroManager>();
        services.Add<SoundManager>();
        MonsterFactory.ownMind = VisualState.MindShelf.SavedMindOf;
        ScreenChecks.Images = ImagesUI.Check;
        ScreenChecks.Tutorial = Common.CheckTutorial;
        LocalizationService.sayAnew = Common.SayAnew;
        // Asked anew at each call, and false while no handler exists.
        ViewModel.isOnTheWay = () => QimSceneTransitHandler.Here is { loading: true };
        Button.pressed = () => SoundManager.Play2DSound("Audio/Touch");
        services.survivesScenes = true;
        Content.Current["TempSummonData"].Make();
        Content.Current["SceneTransit"].Make(Canvas.Main!.owner);
        Scenes.Load(firstScene);
    }
}
