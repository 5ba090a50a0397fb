using Sentry;

namespace Streetlore;

/// <summary>Tells our own crash service what went wrong, where one is named.</summary>
public static class CrashReportService
{
    public static void Init()
    {
        if (Config.crashReportDsn == "" || SentrySdk.IsEnabled) return;
        SentrySdk.Init(options =>
        {
            options.Dsn = Config.crashReportDsn;
            options.Environment = ApiService.apiUrl.Contains("pre-prod") ? "Pre prod" : "Prod";
            options.Release = Phone.Current.appVersion;
            options.AttachStacktrace = true;
            options.AutoSessionTracking = false;
        });
    }

    public static void SetUser(mPlayer player) { if (SentrySdk.IsEnabled) SentrySdk.ConfigureScope(scope => scope.User = new() { Id = player._id, Username = player.displayID }); }
}

/// <summary>What players do, in a file of the data folder. The live game stays out of it.</summary>
public static class AnalyticsService
{
    /// <summary>For tests, and for whoever wants to hear of it.</summary>
    public static Action<string, string?, string?>? Sent;

    static bool IsCounted => (ViewModel.HasInstance ? ViewModel.Instance.appVersionData?.currentVersion?.GetVersionData()?.env : null) != "prod";

    static void Send(string name, string? parameter = null, string? value = null)
    {
        if (!IsCounted) return;
        Sent?.Invoke(name, parameter, value);
    }

    public static void Register(string type) => Send("register", "type", type);
    public static void Login(string type) => Send("login", "type", type);
    public static void Linkage(string type) => Send("linkage", "type", type);
    public static void Logout() => Send("logout");
    public static void Explore() => Send("explore");
    public static void EnterAdventureHere() => Send("enter_adventure_here");
    public static void ScanQr() => Send("scan_qr");
    public static void ScannedQr() => Send("scanned_qr");
    public static void DoEvent(string? name) => Send("do_event", "name", name);
    public static void Inventory(string from) => Send("inventory", "from", from);
    public static void SetShortcut(string from) => Send("set_shortcut", "from", from);
}

/// <summary>A desktop has no push service: there is never a token.</summary>
public static class NotificationService
{
    public static string? token;
    public static void Init() { }
}

/// <summary>Reminders that show while the game runs, and the action of the one that was pressed.</summary>
public static class LocalNotificationService
{
    sealed record Reminder(string Title, string Text, mActionData? Action, DateTime At);

    static readonly List<Reminder> _planned = [];

    public static bool IsLocalNotiEnabled() => AppConfig.IsOn(Phone.Current.isAndroid ? AppConfig.Key.ENABLE_LOCAL_NOTIFICATION_AOS : AppConfig.Key.ENABLE_LOCAL_NOTIFICATION_IOS);

    public static void ScheduleCalendarNotification(string title, string body, mActionData? actionData, DateTime fireTime)
    {
        if (IsLocalNotiEnabled() && StorageService.GetNotificationSetting()) _planned.Add(new(title, body, actionData, fireTime));
    }

    public static void RemoveAllScheduledNotifications() => _planned.Clear();
    public static void RemoveAll() => _planned.Clear();

    /// <summary>Shows what is due. Call it now and then.</summary>
    public static void CheckLocalNotification()
    {
        foreach (var reminder in _planned.Where(reminder => reminder.At <= DateTime.Now).ToList())
        {
            _planned.Remove(reminder);
            try
            {
                var start = new System.Diagnostics.ProcessStartInfo("notify-send") { RedirectStandardError = true };
                foreach (var word in (string[])["--app-name=Streetlore", "--", reminder.Title, reminder.Text]) start.ArgumentList.Add(word);
                System.Diagnostics.Process.Start(start)?.Dispose();
            }
            catch (System.ComponentModel.Win32Exception) { }        // a desktop without notifications
        }
    }
}

/// <summary>The link that the game was started with, or that a second start has handed over.</summary>
public static class DeepLinkService
{
    public static bool handledDeeplink;
    /// <summary>The first argument of the program.</summary>
    public static string launchLink = "";

    public static void Init() { }
    public static string GetAbsoluteURL() => launchLink;

    /// <summary>A link that reaches the running game.</summary>
    public static void _OnDeepLinkActivated(string url) => Common.Delay(100, () => SceneController.HandleDeepLink(url));

    public static void CheckAndHandleAbsoluteURL(string? targetRedirectType = null, Action? callback = null)
    {
        if (handledDeeplink || GetAbsoluteURL() == "")
        {
            callback?.Invoke();
            return;
        }
        if (targetRedirectType.NotEmpty())
            SceneController.HandleDeepLink(GetAbsoluteURL(), targetRedirectType, () => { handledDeeplink = true; callback?.Invoke(); }, callback);
        else
        {
            SceneController.HandleDeepLink(GetAbsoluteURL(), null, callback, callback);
            handledDeeplink = true;
        }
    }
}
