/*
 * Leads from the first scene to the login scene, either at once or behind the logo. The splash
 * controller applies the stored language, then checks again and again whether the location is
 * ready, and loads the next scene only when it is.
 */
using System.Collections;

namespace Streetlore;

/// <summary>The shortest way in.</summary>
public sealed class StartScene : Behaviour
{
    protected override void FirstFrame() => Scenes.Load("LoginScene");
}

/// <summary>Shows the logo until the player can be found on the map.</summary>
public sealed class SplashScreenSceneController : SingletonBehaviour<SplashScreenSceneController>
{
    const int PatientChecks = 5;

    CenterPopupUI? requestLocationPopup;
    int i;

    protected override void FirstFrame()
    {
        LogoUI.Instance.Show(0);
        Setup();
    }

    public void Setup() => AfterSetup();                    // there is no push service here to wait for

    public void AfterSetup()
    {
        LocalizationService.ApplyStored();
        StartRoutine(CheckLocation(() => Scenes.Load("LoginScene")));
    }

    public IEnumerator CheckLocation(Action next)
    {
        Device.Current.locator.Start();
        while (!MyLocationService.IsReady)
        {
            // The counter is compared before it grows, so the popup first comes at the seventh
            // check: after about 0.6 seconds of waiting, or 6 if the locator reports failure
            // throughout.
            if (i++ > PatientChecks) ShowPopup();
            yield return Wait.Seconds(MyLocationService.GetStatus() == LocatorStatus.Failed ? 1 : 0.1f);
        }
        requestLocationPopup?.Hide(0.3f);
        requestLocationPopup = null;
        next();
    }

    /// <summary>
    /// Does nothing while a popup is open. Its callback forgets the popup and restarts the count,
    /// so the player gets the full patience again.
    /// </summary>
    public void ShowPopup() => requestLocationPopup ??= Common.AskForLocation(() =>
    {
        requestLocationPopup = null;
        i = 0;
    });
}

