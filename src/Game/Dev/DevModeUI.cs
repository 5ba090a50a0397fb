namespace Streetlore;

/// <summary>For testers: codes that are typed instead of scanned, and the device's reminders.</summary>
public sealed class DevModeUI : BaseUI<DevModeUI>
{
    public List<DevModeButton> devModeButtons = [];
    public Text text = null!;

    public override void Show(float sec)
    {
        base.Show(sec);
        foreach (var (i, button) in devModeButtons.Index()) button.Show(i, OnPressQr);
    }

    public void OnPressQr(string code) => SceneController.HandleQr(code, () => { if (HasInstance) Instance.Hide(0.3f); });

    /// <summary>Only the stored session goes: it is missed at the next start.</summary>
    public void Logout() => StorageService.OnLogout(clearToken: true);

    /// <summary>The studio stands beside the map.</summary>
    public void ShowNews(string name) { if (NewsTimeLineManager.HasInstance) NewsTimeLineManager.Instance.Play(name); }

    public void OnPressScheduleLocalNotification()
        => LocalNotificationService.ScheduleCalendarNotification("title", "body", null, TimeService.Now.AddMinutes(1));
    public void OnPressCancelAllNotifications() => LocalNotificationService.RemoveAllScheduledNotifications();
    /// <summary>The desks and trial scenes of the workshop; each leads back to the map.</summary>
    public void OpenScene(string name) => QimSceneTransitHandler.Instance.LoadIntoScene(name);
    public void OnPressClose() => Hide(0.3f);
}

/// <summary>A code that is remembered until another one is typed.</summary>
public sealed class DevModeButton : Behaviour
{
    public InputField stageInputField = null!;
    Action<string>? onPressQr;
    int index;

    string Key => "devModeStageId" + index;

    public void Show(int index, Action<string> onPressQr)
    {
        (this.index, this.onPressQr) = (index, onPressQr);
        stageInputField.text = StorageService.GetString(Key) ?? "";
    }

    public void OnPress()
    {
        StorageService.SetString(Key, stageInputField.text);
        onPressQr?.Invoke(stageInputField.text);
        DevModeUI.Instance.Hide(0.3f);
    }
}
