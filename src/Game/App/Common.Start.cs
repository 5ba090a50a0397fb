using System.Security.Cryptography;
using System.Text;

namespace Streetlore;

// Arriving: from the first tap to a player with a name.
partial class Common
{
    public static void CreatePlayer(Action? onError = null)
    {
        Cover.Over(next => ViewModel.Instance.CreatePlayer(PlainName, true, null, next, onError), () =>
        {
            // its last page leads on
            if (UIController.HasInstance && ViewModel.Instance.GetOnboarding().Count > 0) OnboardingUI.Instance.Show();
            else GoHome();
        });
    }

    public static void GoHome() => SceneController.Instance.StartGoToHome(() => { LandingScreenUI.Here?.Hide(0.3f); });

    public static void CreateGuestAndPlayer()
    {
        Cover.Over(next => ViewModel.Instance.Register(null, null, null, next), () =>
        {
            RegisterUI.Here?.Hide(0.3f);
            LandingScreenUI.Here?.HidePanel();
            CreatePlayer();
        });
    }

    static string PlainName => $"PLAYER-{ViewModel.Instance.player?.displayID}";

    /// <summary>One of each part that the server knows in the player's language; where it knows none, the plain name.</summary>
    public static string GetRandomPlayerName()
        => string.Concat(ViewModel.Instance.defaultRandomNames.GetValueOrDefault($"{LocalizationService.lang}", [])
            .Where(parts => parts.Count > 0).Select(parts => parts[Chance.Next(parts.Count)])) is { Length: > 0 } name ? name : PlainName;

    public static CenterPopupUI? AskForLocation(Action onNext)
        => Popups?.ShowCenterPopup("location_permission_popup_title".Tr(), "location_permission_popup_text1".Tr(),
        (IsAndroid ? "location_permission_popup_text2_aos" : "location_permission_popup_text2").Tr(), [new("next".Tr(), () =>
        {
            OpenAppSetting();
            onNext();
        })]);

    /// <summary>Without an answer there is no way on: whoever closes the question is asked again.</summary>
    public static void KeepAskingForLocation(ref CenterPopupUI? question, Action? onNext = null)
    {
        if (question?.isOpen != true) question = AskForLocation(onNext ?? (() => { }));
    }

    /// <summary>Whoever comes back from the store finds the question again.</summary>
    /// <param name="later">The way on without the new version, where there is one.</param>
    public static void AskForUpdate(Action? later = null)
    {
        void Update()
        {
            GoToStore();
            AskForUpdate(later);
        }
        UIController.Instance.ShowPopup2(null, "find_new_version".Tr(), new("update_now".Tr(), Update), later is not null, later);
    }

    // ---- languages

    /// <summary>A switch is for two; with any other number there is none.</summary>
    public static void ShowLanguageSwitch(List<SceneObject> objects, List<Text> names, CustomSwitchButton? button)
    {
        var languages = ViewModel.Instance.gameConfigs?.supportLanguages ?? [];
        foreach (var thing in objects) thing.SetActive(languages.Count == 2);
        if (languages.Count != 2) return;
        foreach (var (i, name) in names.Take(2).Index()) name.text = languages[i].name ?? "";
        button?.Show(LocalizationService.lang.ToString() == languages[1].key, second => OnLanguageValueChanged(second ? 1 : 0));
    }

    public static void OnLanguageValueChanged(int index)
    {
        if (ViewModel.Instance.gameConfigs?.supportLanguages.ElementAtOrDefault(index == 0 ? 0 : 1)?.key is { } key
            && Enum.TryParse<LocalizationService.LanguageType>(key, out var language))
            LocalizationService.ChangeLanguage(language);
    }

    /// <summary>The scene is made anew, so that all of it speaks the new language; before the sign-in there are only texts.</summary>
    public static void SayAnew()
    {
        if (!ApiService.IsLoggedIn)
        {
            LocalizationText.RefreshAll();
            return;
        }
        ViewModel.Instance.Auth(static () => { });          // the server writes the neighbours' papers in the player's language
        if (Scenes.active == SceneNames.Map)
        {
            RestartGame();
            return;
        }
        Pool.CleanAll();
        if (Scenes.active == SceneNames.Fans) QimSceneTransitHandler.Instance.LoadIntoScene(SceneNames.Fans);
        else QimSceneTransitHandler.Instance.LoadIntoMapScene();
    }

    /// <summary>Proof for the server that a wallet's address was given by this player.</summary>
    public static string GetHashForWalletAddress(string address)
        => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes($"{ViewModel.Instance.player?._id}:{Config.walletWord}:{address}")));
}
