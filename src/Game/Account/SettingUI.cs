/*
 * Adds to the shared settings the notification and language switches, links to pages, the
 * restoring of purchases, the ways out of the account and a hidden group for changing servers.
 * Logout is where the ways out meet: after a confirmation, after the server has deleted the
 * account, or during a change of server. A change of server puts the new address in place between
 * LeaveServer and EnterServer and logs out before entering. The developer actions check the typed
 * password at each press.
 */
namespace Streetlore;

/// <summary>The settings of the whole game, and the way out of the account.</summary>
public sealed class SettingUI : SettingBaseUI<SettingUI>
{
    const int PressesForDevelopers = 7;

    public CustomSwitchButton notificationSwitchButton = null!, languageSwitchButton = null!;
    public Text versionText = null!, instagramText = null!;
    public SceneObject devButtonGroup = null!, facebookButton = null!, instagramButton = null!;
    public InputField devPwInputField = null!;
    public List<SceneObject> languageObjects = [];
    public List<Text> languageTexts = [];
    int pressedTitleCount;

    protected override void Created()
    {
        base.Created();
        // Done once at creation and not in Show, so a group that has been unlocked stays visible
        // when the settings are opened again.
        devButtonGroup.SetActive(false);
    }

    public override void Show(float sec)
    {
        base.Show(sec);
        facebookButton.SetActive(FacebookPage.NotEmpty());
        instagramButton.SetActive(InstagramPage.NotEmpty());
        instagramText.text = AppConfig.Get<string?>(AppConfig.Key.QIM_INSTAGRAM_NAME) ?? "";
        notificationSwitchButton.Show(StorageService.GetNotificationSetting(), OnNotificationValueChanged);
        // The text ends with the data version and the server's tag: data version 12 on a "prod"
        // address gives ".12.p". ServerTag looks for "pre" before "prod", so an address that
        // contains both gets "pp".
        versionText.text = "version_text".Tr().Replace("{version}", Common.GetAppVersion())
            + $".{AppConfig.Get<string?>(AppConfig.Key.GAME_DATA_VERSION)}.{ServerTag(ApiService.apiUrl)}";
        Common.ShowLanguageSwitch(languageObjects, languageTexts, languageSwitchButton);
        Common.CheckAndShowTips(TipsType.setting);
        AnalyticsService.Setting();
    }

    /// <summary>Which of our servers it is, for those who report something.</summary>
    public static string ServerTag(string address)
        => address.Contains("pre") ? "pp" : address.Contains("prod") ? "p" : address.Contains("dev") ? "d" : "-";

    public void OnNotificationValueChanged(bool value)
    {
        StorageService.SetNotificationSetting(value);
        AnalyticsService.SettingNotification(value);
    }

    public void OnPressTnc() => Common.OpenTerms();
    public void OnPressPrivacyPolicy() => Common.OpenPrivacyPolicy();

    // The game's own pages elsewhere, where the server names one.
    static string? FacebookPage => AppConfig.Get<string?>("QIM_FACEBOOK_LINK");
    static string? InstagramPage => AppConfig.Get<string?>(AppConfig.Key.QIM_INSTAGRAM_LINK);
    public void OnPressFacebook() => Common.OpenUrl(FacebookPage);
    public void OnPressInstagram() => Common.OpenUrl(InstagramPage);

    // ---- leaving

    public void OnPressLogout()
    {
        // Comparing with false matters: without a player the left side is null, the test fails,
        // and the ordinary confirmation appears instead of the guest's warning.
        if (ViewModel.Instance.player?.linkages.IsLinked == false) WarnGuest();
        else UIController.Instance.ShowPopup(null, "logout_confirm".Tr(), [new("logout".Tr(), () => Logout(true))], true);
    }

    /// <summary>Nothing but this installation knows a guest, and it forgets.</summary>
    void WarnGuest()
    {
        PopupUI.ActonButtonData link = new("LinkEmailUI__link".Tr(), LinkEmail),
            leave = new("logout".Tr(), () => Logout(true), new(237, 51, 38));
        UIController.Instance.ShowPopup(null, "logout_guest_confirm".Tr(), [link, leave], true);
    }

    /// <summary>
    /// The guest's other way out of the warning. The settings close first, then the profile opens,
    /// and its own method opens the e-mail form on top, so that a successful link returns to the
    /// profile.
    /// </summary>
    void LinkEmail()
    {
        OnPressBack();
        ProfileUI.Instance.Show(0.3f);
        ProfileUI.Instance.OnPressLinkEmail();
    }

    /// <summary>
    /// The flag is false only when GoTo calls, because the server address that GoTo has just stored
    /// must outlast the logout.
    /// </summary>
    public void Logout(bool clearTesterApiUrl)
    {
        CrashReportService.Logout();
        AnalyticsService.Logout();
        // After the deletion of an account the answer may come when this screen has already gone.
        if (this.IsAlive()) OnPressBack();
        NewMenuUI.Here?.Hide(0.3f);
        HomeUI.Here?.Hide(0.3f);
        AdventureHereUI.Here?.Hide(0.3f);
        // Comes last, since it changes the scene in which the screens above are being hidden.
        Common.Logout(changeScene: true, restart: true, clearToken: true, clearTesterApiUrl);
    }

    public void OnPressDeleteAccount()
        => UIController.Instance.ShowPopup(null, "delete_account_confirm".Tr(),
            [new("delete_account".Tr(), DeleteAccount, new(237, 51, 38))], true);

    public void DeleteAccount()
    {
        UIController.Instance.ShowLoading();
        // The account is left only in the callback, so the player stays signed in while the
        // request is under way.
        ViewModel.Instance.DeleteAccount(() =>
        {
            UIController.Instance.HideLoading();
            Logout(true);
        });
    }

    // ---- purchases of another device

    public void OnPressRestorePurchase()
    {
        // The steps run one after another under the cover: the restore is started through Delay,
        // its completion is followed by a delay of 3, and only then does VerifyIAP ask for the
        // rewards. Its answer goes to next, which ends the cover.
        var listener = IapManager.Instance.purchasesListener;
        Cover.Over<List<mReward>>(next => Common.Delay(0,
            () => listener.RestoreClicked(() => Common.Delay(3,
            () => ViewModel.Instance.VerifyIAP(retryIfNoItems: false, next)))), rewards =>
        {
            // With nothing restored, no reward window opens.
            if (rewards.Count > 0) Common.HandleGetRewards(rewards, null, null, false);
        });
    }

    // ---- for developers: the title seven times, then the version; the words are the server's

    static string Passwords => AppConfig.Get<string?>(AppConfig.Key.DEV_PASSWORD) ?? "";

    public void onPressTitle() => pressedTitleCount++;

    public void onPressVersion()
    {
        if (Passwords == "") return;
        // The count must be exactly seven at this press. Six or eight presses put it back to zero,
        // and the title must be pressed seven times again.
        if (pressedTitleCount == PressesForDevelopers) devButtonGroup.SetActive(true);
        else pressedTitleCount = 0;
    }

    /// <summary>
    /// The server's setting may hold several words separated by commas, and one of them must match
    /// whole, including case and spaces: with "a,b" both "a" and "b" are accepted, but "a,b" is
    /// not.
    /// </summary>
    public bool CheckDevPassword(string pw) => pw != "" && Passwords.Split(',').Contains(pw);
    public void onPressToUat() => GoTo(AppConfig.Key.PRE_PROD_API_URL);
    public void onPressToProd() => GoTo(AppConfig.Key.PROD_API_URL);

    public void OnPressDevMode() { if (CheckDevPassword(devPwInputField.text)) DevModeUI.Instance.Show(0.3f); }

    void GoTo(AppConfig.Key server)
    {
        if (!CheckDevPassword(devPwInputField.text)) return;
        // The order of the steps counts: the old server is left before its address is replaced,
        // and the new one is entered only after the logout.
        StorageService.LeaveServer();
        StorageService.SetString(StorageService.apiUrlKey, AppConfig.Get<string?>(server));
        Logout(false);
        StorageService.EnterServer();
    }

    /// <summary>Back to the server that the game came with.</summary>
    public void onPressReset()
    {
        // The same order as in GoTo, but the stored address is deleted instead of replaced, and
        // Logout may clear the tester's address as well.
        if (!CheckDevPassword(devPwInputField.text)) return;
        StorageService.LeaveServer();
        StorageService.DeleteKey(StorageService.apiUrlKey);
        ApiService.overrideApuUrl = "";
        Logout(true);
        StorageService.EnterServer();
    }
}
