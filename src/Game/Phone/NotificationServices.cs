namespace Streetlore;

/// <summary>
/// Carries messages of the server to a device while the game is closed. A desktop has nobody who does that: it gets no token, and
/// nothing arrives.
/// </summary>
public class PushMessenger
{
    public static PushMessenger Current { get; set; } = new();

    public event Action<string>? TokenReceived;
    public event EventHandler<PushMessage>? MessageReceived;

    public virtual bool isAllowed => true;
    /// <summary>Brings what the service itself needs on this device.</summary>
    public virtual Task<DependencyStatus> CheckAndFixDependencies() => Task.FromResult(DependencyStatus.Available);
    public virtual void AskForPermission() { }
    /// <summary>Under which the server reaches this device.</summary>
    public virtual Task<string?> GetToken() => Task.FromResult<string?>(null);

    protected void TellToken(string token) => TokenReceived?.Invoke(token);
    protected void TellMessage(PushMessage message) => MessageReceived?.Invoke(this, message);
}

public enum DependencyStatus { Available, Missing }
public sealed record PushMessage(string from, string messageId);

/// <summary>Knows how the server can reach this device. The server hears of it whenever the player signs in.</summary>
public static class NotificationService
{
    public static string? token;

    public static void Init()
    {
        var messenger = PushMessenger.Current;
        RequestPermissionAsync();
        messenger.TokenReceived -= OnTokenReceived;
        messenger.TokenReceived += OnTokenReceived;
        messenger.MessageReceived -= OnMessageReceived;
        messenger.MessageReceived += OnMessageReceived;
        GetTokenAsync();
    }

    public static void RequestPermissionAsync() { if (!PushMessenger.Current.isAllowed) PushMessenger.Current.AskForPermission(); }

    public static async void GetTokenAsync()
    {
        try { if (await PushMessenger.Current.GetToken() is { } found) token = found; }
        catch (Exception e) { Log.Warn($"There is no push token: {e.Message}"); }
    }

    public static void OnTokenReceived(string reported) => token = reported;
    /// <summary>The system has shown it already.</summary>
    public static void OnMessageReceived(object? sender, PushMessage message) { }
}

/// <summary>
/// Reminders of the game itself. They are kept between runs, show when they are due, and do something when they are pressed.
/// </summary>
public static class LocalNotificationService
{
    const string ScheduledKey = "scheduledNotifications";

    /// <summary>What the last pressed one wants to do; none once it has been handled.</summary>
    static string? _openedWith;

    public static bool IsLocalNotiEnabled()
        => AppConfig.Get<string?>(Common.IsAndroid ? AppConfig.Key.ENABLE_LOCAL_NOTIFICATION_AOS
            : AppConfig.Key.ENABLE_LOCAL_NOTIFICATION_IOS) == "1";

    public static void ScheduleCalendarNotification(string title, string body, mActionData? actionData, DateTime fireTime)
    {
        if (!IsLocalNotiEnabled() || !StorageService.GetNotificationSetting()) return;
        var intent = actionData is null ? ""
            : Json.Write(new JsonObject { ["type"] = actionData.type ?? "", ["data"] = actionData.data ?? "",
            ["data2"] = actionData.data2 ?? "" });
        var at = fireTime.ToUniversalTime().ToString("O");
        Keep([.. Scheduled, new JsonObject { ["title"] = title, ["text"] = body, ["intent"] = intent, ["at"] = at }]);
        Wait();
    }

    public static void RemoveAllScheduledNotifications() { if (IsLocalNotiEnabled()) Keep([]); }

    // ---- at once

    public static void ShowLocalNoti(string message = "test local noti")
    {
        if (IsLocalNotiEnabled()) Device.Current.Notify("Streetlore", message);
    }
    public static void ShowToast(string message) { if (UIController.HasInstance) ToastUI.Instance.Show(message, 2); }

    // ---- what is planned

    static List<JsonObject> Scheduled
        => [.. (Json.Read(StorageService.GetString(ScheduledKey, "[]")!) as JsonList ?? []).OfType<JsonObject>()];
    static void Keep(List<JsonObject> list) => StorageService.SetString(ScheduledKey, Json.Write(list));

    // ---- waiting for the next one

    static Host? _waiting;

    /// <summary>Looks once a minute, for as long as the game runs and something is planned.</summary>
    internal static void Wait()
    {
        if (_waiting == Host.Current) return;
        _waiting = Host.Current;
        Look();
    }

    static void Look()
    {
        var planned = Scheduled;
        var due = planned.FindAll(reminder => DateTime.Parse(reminder.Get<string>("at"), null,
            System.Globalization.DateTimeStyles.RoundtripKind) <= DeviceClock.UtcNow);
        if (due.Count > 0) Keep([.. planned.Except(due)]);
        foreach (var reminder in due)
            Device.Current.Notify(reminder.Get<string>("title"), reminder.Get<string>("text"), () => Open(reminder.Get<string>("intent")));
        if (planned.Count > due.Count) Host.Current.Delay(60, Look);
        else _waiting = null;
    }

    /// <summary>The player has pressed a reminder.</summary>
    public static void Open(string intent)
    {
        _openedWith = intent;
        CheckLocalNotification();
    }

    /// <summary>Does what the reminder that brought the player here is about, once.</summary>
    public static void CheckLocalNotification()
    {
        if (_openedWith is not { } intent || !SceneController.HasInstance) return;
        _openedWith = null;
        if (intent == "") return;
        try { Common.HandleActionData(new mActionData().Parse(Json.ReadObject(intent))); }
        catch (System.Text.Json.JsonException) { }          // not one of ours
    }
}
