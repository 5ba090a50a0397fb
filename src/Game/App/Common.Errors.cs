namespace Streetlore;

// The one way in which the game fails.
partial class Common
{
    /// <summary>Popups come from the screens' manager, or from the scene's own canvas.</summary>
    public static IPopups? Popups
        => UIController.HasInstance ? UIController.Instance : BaseUIController.HasInstance ? BaseUIController.Instance : null;

    /// <summary>For failures: another message that is open stays below, with all that its buttons lead to.</summary>
    static IPopups? PopupsAbove()
    {
        if (UIController.HasInstance) PopupUI.Forget();
        return Popups;
    }

    /// <summary>Nobody has answered, or not as a server of ours does: it may work the next time.</summary>
    public static bool IsLost(Exception? e) => e is HttpRequestException or OperationCanceledException;

    /// <summary>What could not be sent may be tried again; what the server refused is explained.</summary>
    /// <param name="onRetry">Behind the button of a failed connection.</param>
    /// <param name="onCloseErrorPopup">When the player has read about any other failure.</param>
    public static void HandleError(Exception? e, Action? onRetry = null, Action? onCloseErrorPopup = null)
    {
        LoadingUI.Here?.Hide(0.3f);
        switch (e)
        {
            case DestroyedException:                        // whoever asked has gone meanwhile
                Engine.Log.Warn(e.Message);
                break;
            case not null when IsLost(e):
                Engine.Log.Warn($"No answer: {e.Message}");
                ShowNoNetworkPopup(onRetry, isAddressables: false);
                break;
            case ApiException refused:
                HandleRefusal(refused, onRetry, onCloseErrorPopup);
                break;
            default:
                Engine.Log.Error("A call to the server ended in a failure of ours", e);
                ShowError("unknown_error".Tr(), onCloseErrorPopup);
                break;
        }
    }

    /// <summary>
    /// The first that applies: maintenance, an app too old, an account to verify or link, a session that is over, anything else.
    /// </summary>
    static void HandleRefusal(ApiException refused, Action? onRetry, Action? onClose)
    {
        var reply = refused.apiResponse;
        var name = reply.message_name ?? "";
        if (reply.maint is { maintCheck: true } maintenance)
        {
            Engine.Log.Warn("The server is in maintenance.");
            PopupsAbove()?.ShowPopup(null, maintenance.message.GetValue() is { Length: > 0 } text ? text
                : "in_maintenance".Tr(), null, false, Quit);
        }
        else if (reply.version is { } version && !CheckVersion(version.GetVersion()))
        {
            if (UIController.HasInstance) AskForUpdate();
            OpenHome.current?.Confirm("", "find_new_version".Tr(), "update_now".Tr(), GoToStore);
        }
        else if (name == "not_verified" && UIController.HasInstance)
            UIController.Instance.ShowPopup2(null, "verify_account_text".Tr(),
                new("verify_now".Tr(), () => VerifyAccountUI.Instance.Show(false)), true, onClose);
        else if (name.Split('_') is ["linkMerchant", .. var merchant])
            PopupsAbove()?.ShowPopup(null, refused.GetMessage(), null, true, () =>
            {
                if (ViewModel.Instance.gameConfigs?.GetLinkMerchantButton(merchant.FirstOrDefault()) is { } button)
                    LinkAccountUI.Instance.Show(button);
            });
        else if (name == "invalid_token") Logout(changeScene: true, restart: false, clearToken: true, clearTesterApiUrl: true);
        else
        {
            Engine.Log.Warn($"The server refused: {name}");
            ShowError(refused.GetMessage(), onClose, name is "disk_full" or "disk_refuses" ? onRetry : null);
        }
    }

    /// <param name="onRetry">Whoever has made room on the disk gets what they have won.</param>
    static void ShowError(string text, Action? onClose, Action? onRetry = null)
    {
        PopupsAbove()?.ShowErrorPopup(text, onRetry is null ? null : [new("retry".Tr(), onRetry)], true, onClose);
        OpenHome.current?.Confirm("error".Tr(), text, "close".Tr(), onClose);
    }

    // ---- no connection

    static readonly List<Action> _retries = [];
    static PopupUI? _noNetwork;

    /// <summary>However many calls fail together, one popup tells it, and its one button repeats them all.</summary>
    /// <param name="isAddressables">It was content that could not be fetched.</param>
    public static void ShowNoNetworkPopup(Action? callback, bool isAddressables)
    {
        var isOpen = _noNetwork.IsAlive() && _noNetwork.isActive && !_noNetwork.isHiding;
        if (!isOpen) _retries.Clear();                      // left by a popup that went with its scene
        if (callback is not null) _retries.Add(callback);
        if (isOpen) return;
        _noNetwork = PopupsAbove()?.ShowErrorPopup("no_network".Tr() + (isAddressables ? "(a)" : ""), [new("retry".Tr(), Retry)], false);
    }

    static void Retry()
    {
        var retries = _retries.ToArray();
        _retries.Clear();
        foreach (var retry in retries) retry();
    }
}
