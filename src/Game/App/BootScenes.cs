/*
 * Brings the player from the start of the app to "LoginScene", either at once or behind the logo.
 * On the logo's way each stage starts the next: the push check, the stored language, the wait for
 * a location, then the load, which CheckLocation receives as an action.
 */
using System.Collections;

namespace Streetlore;

/// <summary>Leads to the sign-in without the splash screen.</summary>
public sealed class StartScene : Behaviour
{
    protected override void FirstFrame() => Scenes.Load("LoginScene");
}

/// <summary>Shows the logo until the player can be found on the map.</summary>
public sealed class SplashScreenSceneController : SingletonBehaviour<SplashScreenSceneController>
{
    const int PatientChecks = 5;
    const float SecondsOff = 0.5f, SecondsLooking = 1;

    CenterPopupUI? requestLocationPopup;
    int i;

    protected override void FirstFrame()
    {
        LogoUI.Instance.Show(0);
        Setup();
    }

    /// <summary>Goes on whatever the push service answers.</summary>
    public async void Setup()
    {
        try { await PushMessenger.Current.CheckAndFixDependencies(); }
        catch (Exception e) { Log.Warn($"There are no push messages: {e.Message}"); }
        if (this.IsAlive()) AfterSetup();
    }

    public void AfterSetup()
    {
        LocalizationService.ApplyStored();
        // ShowStreet runs on the logo, because it has to go on after the load has replaced this
        // scene.
        StartRoutine(CheckLocation(() => LogoUI.Instance.StartRoutine(ShowStreet())));
    }

    /// <summary>The logo stays until the street behind it can be seen without a hitch.</summary>
    static IEnumerator ShowStreet()
    {
        var logo = LogoUI.Instance.owner;
        logo.SetParent(Canvas.Main!.owner);
        logo.survivesScenes = true;
        yield return Scenes.Load("LoginScene");
        yield return QimSceneTransitHandler.Polish();
        logo.Destroy();
    }

    public IEnumerator CheckLocation(Action next)
    {
        if (Common.IsAndroid) yield return Common.CheckPermission("android.permission.ACCESS_FINE_LOCATION", null, _ => { });
        var locator = Device.Current.locator;
        // At half a second a pass, the popup first comes when checks is 6, after three seconds.
        for (var checks = 0; !locator.isSwitchedOn; checks++)
        {
            if (checks > PatientChecks) ShowPopup();
            yield return Wait.Seconds(SecondsOff);
        }
        locator.Start();
        while (IsLooking)
        {
            // The popup comes at i = 6, after about six seconds; its action sets the field back to
            // 0, which allows as long again.
            if (i++ > PatientChecks) ShowPopup();
            var nextCheck = Host.Current.time + SecondsLooking;
            yield return Wait.Until(() => !IsLooking || Host.Current.time >= nextCheck);
        }
        if (requestLocationPopup.IsAlive()) requestLocationPopup.Hide(0.3f);
        next();
    }

    /// <summary>
    /// A failed search counts as looking too, so CheckLocation waits on instead of going ahead
    /// without a location.
    /// </summary>
    static bool IsLooking => MyLocationService.GetStatus() is LocatorStatus.Initializing or LocatorStatus.Failed;

    public void ShowPopup() => Common.KeepAskingForLocation(ref requestLocationPopup, () => i = 0);
}
