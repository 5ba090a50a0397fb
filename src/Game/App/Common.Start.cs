namespace Streetlore;

// Arriving: from the first tap to a player with a name.
partial class Common
{
    public static void CreatePlayer()
    {
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.CreatePlayer($"PLAYER-{ViewModel.Instance.player?.displayID}", true, null, () =>
            SceneController.Instance.StartGoToHome(() => { if (LandingScreenUI.HasInstance) LandingScreenUI.Instance.Hide(0.3f); }));
    }

    public static void CreateGuestAndPlayer()
    {
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.Register(null, null, null, () =>
        {
            if (RegisterUI.HasInstance) RegisterUI.Instance.Hide(0.3f);
            if (LandingScreenUI.HasInstance) LandingScreenUI.Instance.HidePanel();
            CreatePlayer();
        });
    }

    public static string GetRandomPlayerName()
        => string.Concat(ViewModel.Instance.defaultRandomNames.GetValueOrDefault(LocalizationService.lang.ToString(), []).Select(parts => parts[Random.Shared.Next(parts.Count)]));

    public static CenterPopupUI? AskForLocation(Action onNext) => Popups?.ShowCenterPopup("location_permission_popup_title".Tr(), "location_permission_popup_text1".Tr(),
        (IsAndroid ? "location_permission_popup_text2_aos" : "location_permission_popup_text2").Tr(), [new("next".Tr(), () =>
        {
            OpenAppSetting();
            onNext();
        })]);

    /// <summary>There is no page of the system for us: what it would allow is looked for again.</summary>
    public static void OpenAppSetting() => MyLocationService.StartService();

    // ---- languages

    /// <summary>A switch is for two; with any other number there is none.</summary>
    public static void ShowLanguageSwitch(List<SceneObject> objects, List<Text> names, CustomSwitchButton? button)
    {
        var languages = ViewModel.Instance.gameConfigs?.supportLanguages ?? [];
        foreach (var thing in objects) thing.SetActive(languages.Count == 2);
        if (languages.Count != 2) return;
        foreach (var (i, name) in names.Take(2).Index()) name.text = languages[i].name ?? "";
        button?.Show(LocalizationService.lang.ToString() == languages[1].key, OnLanguageValueChanged);
    }

    public static void OnLanguageValueChanged(bool second)
    {
        if (ViewModel.Instance.gameConfigs?.supportLanguages.ElementAtOrDefault(second ? 1 : 0)?.key is { } key && Enum.TryParse<LocalizationService.LanguageType>(key, out var language)) ChangeLanguage(language);
    }

    public static void ChangeLanguage(LocalizationService.LanguageType language)
    {
        LocalizationService.SetLanguage(language);
        StorageService.SetLanguage(language.ToString());
        LocalizationText.RefreshAll();
    }

    public static void PreloadOnboarding() { }

    // ---- links

    /// <summary>The first value of this name that is not empty.</summary>
    public static string? GetQueryParam(string url, string name)
        => url.Split('?', 2).ElementAtOrDefault(1)?.Split('&').Select(pair => pair.Split('=', 2)).FirstOrDefault(pair => pair[0] == name && pair.Length == 2 && pair[1] != "")?[1];
}
