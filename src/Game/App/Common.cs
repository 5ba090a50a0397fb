using System.Collections;

namespace Streetlore;

/// <summary>What every part of the game shares: how it starts, how it fails, and how it signs out.</summary>
public static partial class Common
{
    /// <summary>The sign-in scene that opens next does not start by itself.</summary>
    public static bool isLoggingOut;

    public static bool IsAndroid => Phone.Current.isAndroid;
    public static bool IsIos => !IsAndroid;
    public static string GetAppVersion() => Phone.Current.appVersion;

    /// <summary>Popups come from the screens' manager, or from the scene's own canvas.</summary>
    public static IPopups? Popups => UIController.HasInstance ? UIController.Instance : BaseUIController.HasInstance ? BaseUIController.Instance : null;

    public static void Init()
    {
        CrashReportService.Init();
        ViewModel.Instance.SetGameDataFromLocal();
        NotificationService.Init();
        DeepLinkService.Init();
    }

    // ---- failures

    /// <summary>The one policy: what could not be sent may be tried again, what the server refused is explained.</summary>
    public static void HandleError(Exception? e, Action? onRetry = null, Action? onCloseErrorPopup = null)
    {
        if (LoadingUI.HasInstance) LoadingUI.Instance.Hide(1);
        switch (e)
        {
            case DestroyedException:
                Log.Warn(e.Message);
                break;
            case HttpRequestException or TaskCanceledException:
                Log.Warn($"No answer: {e.Message}");
                ShowNoNetworkPopup(onRetry, false);
                break;
            case ApiException refused:
                HandleRefusal(refused, onCloseErrorPopup);
                break;
            default:
                if (e is not null) Log.Error("A server call ended in a failure of ours", e);
                ShowError("unknown_error".Tr(), onCloseErrorPopup);
                break;
        }
    }

    static void HandleRefusal(ApiException refused, Action? onClose)
    {
        var reply = refused.apiResponse;
        var name = reply.message_name ?? "";
        var pieces = name.Split('_');
        if (reply.maint is { maintCheck: true } maintenance)
        {
            Popups?.ShowPopup(null, maintenance.message.GetValue() is { Length: > 0 } text ? text : "in_maintenance".Tr(), null, false, Quit);
            Log.Warn("The server is in maintenance");
        }
        else if (reply.version is { } version && !CheckVersion(version.GetVersion()))
            Popups?.ShowPopup2(null, "find_new_version".Tr(), new("update_now".Tr(), GoToStore), false);
        else if (name == "not_verified" && UIController.HasInstance)
            UIController.Instance.ShowPopup2(null, "verify_account_text".Tr(), new("verify_now".Tr(), () => VerifyAccount?.Invoke()), true, onClose);
        else if (pieces[0] == "linkMerchant")
            Popups?.ShowPopup(null, refused.GetMessage(), null, true, () =>
            {
                if (ViewModel.Instance.gameConfigs?.GetLinkMerchantButton(pieces.ElementAtOrDefault(1)) is { } button) LinkMerchant?.Invoke(button);
            });
        else if (name == "invalid_token") Logout(true, false, true, true);
        else
        {
            Log.Warn($"The server refused: {name}");
            ShowError(refused.GetMessage(), onClose);
        }
    }

    /// <summary>The screens of the account, which open from here.</summary>
    public static Action? VerifyAccount;
    public static Action<mLinkMerchantButton>? LinkMerchant;

    static void ShowError(string text, Action? onClose) => Popups?.ShowErrorPopup(text, null, true, onClose);

    static readonly List<Action> _retries = [];
    static PopupUI? _noNetwork;

    /// <summary>However many calls fail together, one popup tells it, and its one button repeats them all.</summary>
    public static void ShowNoNetworkPopup(Action? callback, bool isAddressables)
    {
        if (callback is not null) _retries.Add(callback);
        if (_noNetwork.IsAlive() && _noNetwork!.isActive && !_noNetwork.isHiding) return;
        if (UIController.HasInstance) PopupUI.Forget();     // another message that is open stays readable below
        _noNetwork = Popups?.ShowErrorPopup("no_network".Tr() + (isAddressables ? "(a)" : ""), [new("retry".Tr(), () =>
        {
            var retries = _retries.ToArray();
            _retries.Clear();
            foreach (var retry in retries) retry();
        })], false);
    }

    // ---- versions

    /// <summary>Whether this app is at least as new. What names no version asks for nothing.</summary>
    public static bool CheckVersion(string? targetVersion)
    {
        if (targetVersion.IsEmpty()) return true;
        var (own, target) = (Pieces(Phone.Current.appVersion), Pieces(targetVersion!));
        return own.CompareTo(target) >= 0;
    }

    static (long, long, long) Pieces(string version)
    {
        var parts = version.Split('.');
        long At(int i) => i < parts.Length && long.TryParse(parts[i], out var number) ? number : 0;
        return (At(0), At(1), At(2));
    }

    public static void GoToStore() => OpenUrl(IsAndroid ? Config.aosStoreUrl : Config.iosStoreUrl);

    public static void Quit() => Host.Current.wantsToQuit = true;

    // ---- leaving

    public static void Logout(bool changeScene, bool restart, bool clearToken, bool clearTesterApiUrl)
    {
        LocalNotificationService.RemoveAll();
        if (clearTesterApiUrl) StorageService.DeleteKey(StorageService.testerApiUrlKey);
        ApiService.SetAccessToken(null, null);
        if (!changeScene) return;
        Pool.CleanAll();
        isLoggingOut = !restart;
        ViewModel.Instance.OnLogout();
        StorageService.OnLogout(clearToken);
        Scenes.Load("LoginScene");
    }

    /// <summary>Back to the map, with nothing left of what was going on.</summary>
    public static void RestartGame()
    {
        Pool.CleanAll();
        QimSceneTransitHandler.Instance.LoadIntoMapScene();
    }

    // ---- later

    /// <summary>Once, after a while, unless the scene goes first.</summary>
    public static void Delay(int millisecondsDelay, Action action)
    {
        Behaviour? host = SceneController.HasInstance ? SceneController.Instance : UIController.HasInstance ? UIController.Instance : ViewModel.HasInstance ? ViewModel.Instance : null;
        if (host is { isOn: true }) host.StartRoutine(Later(millisecondsDelay, action));
    }

    static IEnumerator Later(int milliseconds, Action action)
    {
        yield return milliseconds == 0 ? Wait.EndOfFrame : Wait.Seconds(milliseconds / 1000f);
        action();
    }

    /// <summary>Only links that a browser or mail program opens, as one argument that no shell reads.</summary>
    public static void OpenUrl(string? url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https" or "mailto")) return;
        try
        {
            var start = new System.Diagnostics.ProcessStartInfo(OperatingSystem.IsMacOS() ? "open" : "xdg-open") { RedirectStandardError = true, RedirectStandardOutput = true };
            start.ArgumentList.Add(address.AbsoluteUri);
            System.Diagnostics.Process.Start(start)?.Dispose();
        }
        catch (Exception e) when (e is System.ComponentModel.Win32Exception or InvalidOperationException) { Log.Warn($"Nothing here opens links: {address.Host}"); }
    }

    // ---- static data by name

    public static mItemBlueprint? GetItemByName(string? name) => DataCollection.GetItemBlueprint(name);
    public static mItemBlueprint? GetItemById(string? id) => DataCollection.GetItemById(id);
    public static mSkill? GetStatByName(string? name) => DataCollection.GetStatNyName(name);
    public static mMonsterBlueprint? GetMonsterByName(string? name) => DataCollection.GetMonsterBlueprint(name);
    public static DateTime GetCurrentTime() => TimeService.Now;
}
