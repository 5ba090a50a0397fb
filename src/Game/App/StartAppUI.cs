/*
 * Runs the start of the game behind a progress bar, and ends at the sign-in buttons, at the making
 * of a player or in the home scene. Init asks for the start data and goes on through AfterInit to
 * SignedIn or GoOnUnknown, which both lead to OnFinishedInit, while CheckLocationReady polls for a
 * position alongside. These strands meet in Finished, which waits for three flags, so whoever sets
 * one of them must call it afterwards.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Brings the game up step by step, and ends at the sign-in buttons or in the first scene.</summary>
public sealed class StartAppUI : BaseUI<StartAppUI>
{
    /// <summary>
    /// Once the start data is there, a signed-in start adds five steps through UpdateProgress and
    /// an unknown one four, on top of the last number given to TookStep. A new step has to be
    /// counted here too.
    /// </summary>
    const int totalStep = 9;
    const float LogoScale = 0.53023255f;

    public Text loadingText = null!, realLoadingText = null!, progressText = null!, devPanelLogText = null!;
    public Image progressImage = null!;
    public UiObject logoImage = null!, progressBarGroup = null!, loginGroup = null!, devPanel = null!;

    public List<SceneObject> languageObjects = [];
    public List<Text> languageTexts = [];
    public CustomSwitchButton? languageSwitchButton;

    CenterPopupUI? requestLocationPopup;
    UpdateEveryMs? updateEveryMs;
    int currentStep, loadingStep, devMode;
    float currentValue;
    Tween? tween;
    string errorText = "";
    LocalizationService.LanguageType _language;
    /// <summary>
    /// Finished waits for the first three. authReady is only shown in the developer panel, and
    /// finished keeps the ending from running twice.
    /// </summary>
    bool locationReady, initEnd, updateAssetEnd, authReady, finished;
    static bool getSuperFansReady => ViewModel.Instance.superFans is not null;
    static bool getShopReady => ViewModel.Instance.shops is not null;
    static bool getUserCatalogsReady => ViewModel.Instance.playerCatalogs is not null;

    public override void Show(float sec)
    {
        // The stored language must be in place before the first Tr below; _language remembers it
        // so that TookStep can notice a change.
        LocalizationService.ApplyStored();
        _language = LocalizationService.lang;
        base.Show(sec);
        devPanel.Hide(0);
        UpdateProgress2(0);
        loadingText.text = "StartAppUI__loading".Tr() + " . . .";
        updateEveryMs ??= owner.Add<UpdateEveryMs>();
        updateEveryMs.Setup(1000, UpdateLoadingText);
        Common.Delay(1, () =>
        {
            Init();
            Common.Delay(1, () => StartRoutine(CheckLocationReady()));
        });
        loginGroup.Hide(0);
    }

    const int LongSilence = 6;
    /// <summary>Seconds since the last step in which nobody has answered.</summary>
    int _silence;

    void UpdateLoadingText()
    {
        // Runs once a second. The test below is for exactly six, so the notice is set once in a
        // silence; it then stays, with the dots at rest, until UpdateProgress2 clears it.
        _silence = WebService.isAsking ? _silence + 1 : 0;
        if (_silence == LongSilence) SetErrorText("StartAppUI__waiting".Tr());
        if (errorText == "") loadingStep = (loadingStep + 1) % 4;
        SayLoading();
    }

    void SayLoading() => realLoadingText.text
        = errorText != "" ? errorText : "StartAppUI__loading".Tr() + string.Concat(Enumerable.Repeat(" .", loadingStep));

    // ---- progress

    public void UpdateProgress() => UpdateProgress2((float)++currentStep / totalStep);

    /// <summary>The first steps, of which the server's may bring another language.</summary>
    void TookStep(int step)
    {
        if (!this.IsAlive()) return;
        // Set, not counted up, so that UpdateProgress goes on from the last step reported: after
        // step 4 it gives 5 / 9, shown as 56%.
        currentStep = step;
        UpdateProgress2((float)step / totalStep);
        SayLoading();
        if (_language == LocalizationService.lang) return;
        _language = LocalizationService.lang;
        LocalizationText.RefreshAll();
    }

    public void UpdateProgress2(float progressValue)
    {
        _silence = 0;
        SetErrorText("");
        // Two running tweens would both write currentValue, so the old one stops first. The new
        // one starts from the value the bar has reached, without a jump.
        tween?.Kill();
        tween = Tween.Run(owner, currentValue, progressValue, 0.3f, value =>
        {
            currentValue = value;
            progressImage.fill = value;
            progressText.text = $"{MathF.Round(value * 100)}%";
        }, Ease.Linear, () => tween = null);
    }

    public void SetErrorText(string error) => errorText = error;

    // ---- the road

    public void Init()
    {
        Common.Init();
        ApiService.SetAccessToken(StorageService.GetString(StorageService.accessTokenKey, null),
            StorageService.GetString(StorageService.userTokenKey, null));
        ViewModel.Instance.GetStartData(() =>
        {
            // The reply may come when this screen is gone or hidden; then the road ends here.
            if (!this.IsAlive() || !owner.isActive) return;
            UpdateProgress();
            StartRoutine(AfterGetBuildingOutlook());
            if (Common.CheckVersion(AppConfig.Get<string?>(Common.IsAndroid ? AppConfig.Key.APP_SOFT_VERSION_AOS : AppConfig.Key.APP_SOFT_VERSION_IOS)))
                AfterInit();
            else Common.AskForUpdate(later: AfterInit);
        }, TookStep);
    }

    public IEnumerator AfterGetBuildingOutlook()
    {
        while (!locationReady) yield return Wait.Seconds(1);
        Finished();
    }

    public void AfterInit()
    {
        UpdateProgress();
        if (ApiService.IsLoggedIn) ViewModel.Instance.Auth(SignedIn, onError: GoOnUnknown);
        else GoOnUnknown();
    }

    /// <summary>Towards the sign-in buttons. A session that was only refused is kept for the next start.</summary>
    void GoOnUnknown()
    {
        ApiService.SetAccessToken(null, null);
        UpdateAddressablesCatalog(() => { UpdateProgress(); OnFinishedInit(); });
    }

    void SignedIn()
    {
        authReady = true;
        UpdateProgress();
        // One for the belongings and one for the catalogue, which load side by side; the later one
        // brings it to 0. It is set first, so that even an immediate callback counts correctly.
        var missing = 2;
        ViewModel.Instance.GetBelongings(Arrive);
        UpdateAddressablesCatalog(() =>
        {
            UpdateProgress();
            Arrive();
        });

        void Arrive() { if (--missing == 0) OnFinishedInit(); }
    }

    public void UpdateAddressablesCatalog(Action next) => ViewModel.Instance.UpdateAddressablesCatalog(() =>
    {
        updateAssetEnd = true;
        Finished();
        next();
    });

    public void OnFinishedInit()
    {
        initEnd = true;
        UpdateProgress();
        Finished();
    }

    /// <summary>Called from wherever something has become ready; only the last one finds everything so.</summary>
    public void Finished()
    {
        if (!initEnd || !updateAssetEnd || !locationReady || finished) return;
        finished = true;
        // Somebody signed in but without a name has to create a player first. A missing player
        // counts as that too: the test then gives null, and null != false is true.
        if (!ApiService.IsLoggedIn) ShowLoginButtons();
        else if (ViewModel.Instance.player?.name.IsEmpty() != false) Common.CreatePlayer(onError: () =>
        {
            ApiService.SetAccessToken(null, null);
            ShowLoginButtons();
        });
        else Scenes.Load(SceneController.Home);
    }

    public void ShowLoginButtons()
    {
        // to a quarter of the height above the middle, also of a window that changes later
        Tween.Run(logoImage.owner, 0.5f, 0.75f, 0.7f, y => logoImage.rect.anchorMin = logoImage.rect.anchorMax = new(0.5f, y), Ease.InOutCubic);
        logoImage.DoScale(new(LogoScale), 0.7f, null, Ease.InOutCubic);
        progressBarGroup.Hide(0.3f);
        Common.ShowLanguageSwitch(languageObjects, languageTexts, languageSwitchButton);
        // Half a second after the logo has settled, as its own way takes 0.7 s of these 1200 ms.
        Common.Delay(1200, () => loginGroup.Show(0.3f));
    }

    public IEnumerator CheckLocationReady()
    {
        Device.Current.locator.Start();
        while (true)
        {
            // No position, or a latitude of exactly 0, counts as not found yet.
            if (!locationReady && MyLocationService.GetCurrentLocation() is { lat: not 0 })
            {
                locationReady = true;
                if (requestLocationPopup.IsAlive()) requestLocationPopup.Hide(0.3f);
            }
            if (locationReady)
            {
                Finished();
                yield break;
            }
            // The player is only asked when the location is all that is still missing. The popup
            // is kept in the field so that it can be hidden above.
            if (initEnd && updateAssetEnd && !finished) Common.KeepAskingForLocation(ref requestLocationPopup);
            yield return Wait.Seconds(0.25f);
        }
    }

    public void OnPressRegister() => RegisterUI.Instance.Show(0.3f);
    public void OnPressLogin() => LoginUI.Instance.Show(0.3f);

    // ---- for developers, behind seven taps

    public void OnPressDevButton() => devMode++;

    public void OnPressLogo()
    {
        // Exactly seven: an eighth tap on the button misses, and each press on the logo starts the
        // count anew.
        if (devMode == 7)
        {
            UpdateDevLogText();
            devPanel.Show(0.3f);
        }
        devMode = 0;
    }

    public void UpdateDevLogText() => devPanelLogText.text = $"""
        location: {locationReady}
        init: {initEnd}
        updateAsset: {updateAssetEnd}
        auth: {authReady}
        getSuperFans: {getSuperFansReady}
        getShop: {getShopReady}
        getUserCatalogs: {getUserCatalogsReady}

        """;

    public void OnPressCloseDevPanel() => devPanel.Hide(0.3f);
}
