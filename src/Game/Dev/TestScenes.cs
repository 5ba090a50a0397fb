/*
 * Tries out services, camera and popups on a device. Test checks the services in its first frame
 * and, if they are available, asks for permissions, subscribes to push messages, sends an event
 * and fetches a token, writing its progress into one text. QR_code_tool reads the camera's picture
 * at intervals and reaches the tester through DebugConsole, which sets a text or opens a popup.
 * Quit stands alone.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>Tries the services of the device one after the other, and tells how each has gone. The newest line stands on top.</summary>
public sealed class Test : Behaviour
{
    const string LocationPermission = "android.permission.ACCESS_FINE_LOCATION";

    public Text logText = null!;
    public static Test Instance { get; private set; } = null!;

    static PushMessenger Messenger => PushMessenger.Current;

    protected override void Created() => Instance = this;
    protected override void FirstFrame() => Begin();

    /// <summary>
    /// Nobody can await an async void method, so its exceptions have to be caught inside. Nothing
    /// but the check itself runs until the services are known to be available.
    /// </summary>
    async void Begin()
    {
        try
        {
            var status = await Messenger.CheckAndFixDependencies();
            // The scene may have been left during the wait, and logText with it.
            if (!this.IsAlive()) return;
            if (status != DependencyStatus.Available)
            {
                AddLog("The services lack something: " + status);
                return;
            }
            AddLog("Starting the services");
            AddLog("The services are ready");
            GetLocationPermission();
            NotificationService.RequestPermissionAsync();
            Messenger.MessageReceived += OnMessageReceived;
            AnalyticsLogEvent();
            // This is not awaited, so "Start End" may be logged before the token has come.
            GetTokenAsync();
            AddLog("Start End");
        }
        catch (Exception e) { Log.Warn($"The services could not be tried: {e.Message}"); }
    }

    /// <summary>
    /// Removing a handler that was never added does nothing, so this also holds when Begin stopped
    /// early. Without it the messenger would go on calling a destroyed object.
    /// </summary>
    protected override void Destroyed() => Messenger.MessageReceived -= OnMessageReceived;

    public void AddLog(string log) => logText.text = log + "\n" + logText.text;

    /// <summary>
    /// The answer is ignored, and Begin goes on without waiting for it.
    /// </summary>
    public void GetLocationPermission() => StartRoutine(Common.CheckPermission(LocationPermission, null, _ => { }));

    /// <summary>
    /// Has its own catch, since the one in Begin does not cover an async void method that it calls.
    /// </summary>
    public async void GetTokenAsync()
    {
        AddLog("Start get token");
        try
        {
            if (await Messenger.GetToken() is not { } token || !this.IsAlive()) return;
            AddLog("Message Token: " + token);
            Device.Current.keyboard.writeClipboard(token);
        }
        catch (Exception e) { Log.Warn($"There is no push token: {e.Message}"); }
    }

    public void OnMessageReceived(object? sender, PushMessage message)
    {
        AddLog("From: " + message.from);
        AddLog("Message ID: " + message.messageId);
    }

    public void AnalyticsLogEvent()
    {
        AnalyticsService.ConfigureUser("test-user");
        AnalyticsService.DoEvent("test-user");
    }

    public void OnPressAppleSignIn()
    {
        if (AppleService.IsOffered) AppleService.Login(OnAppleLogin);
        else AddLog("Apple sign-in is not available here");
    }

    /// <summary>The token itself is nobody's business.</summary>
    public void OnAppleLogin(AppleUser? args)
    {
        // A missing user or an empty token leaves no line, nor does an answer that comes after the
        // scene has gone.
        if (args?.idToken is { Length: > 0 } && this.IsAlive()) AddLog("An Apple identity token has come");
    }

    // ---- buttons that are yet to get their services

    public void OnPressAndroidGoogleSignIn() { }
    public void OnPressFacebookLogin() { }
    public void OnInitFacebookComplete() { }
    public void OnPressBuyItem() { }
    public void OnDynamicLink(object? sender, EventArgs arguments) { }
}

/// <summary>Looks for a code in a camera's picture once a second, and shows what it says.</summary>
public sealed class QR_code_tool : Behaviour
{
    public Image? raw_image_video;
    /// <summary>
    /// time_stamp adds up the frame times since the last try; interval_time is what it must exceed.
    /// </summary>
    public float interval_time = 1, time_stamp;
    public DebugConsole console = null!;

    public CameraSource? cam_texture { get; set; }

    protected override void FirstFrame()
        => console.ShowConfirmBox("confirm box", "No camera detected",
            "cancel", () => { }, "OK", () => Log.Note("yes button has been clicked!"), mustAnswer: true);

    protected override void Frame()
    {
        // At 0.25 a frame and an interval of 1, the fourth frame reaches exactly 1 and still
        // waits; the fifth tries. The surplus is dropped, and the reset comes before the try, so a
        // failure also waits a full interval.
        time_stamp += Host.Current.delta;
        if (time_stamp <= interval_time) return;
        time_stamp = 0;
        try { if (Decode() is { } text) console.Show("DECODED TEXT FROM QR: " + text, 48); }
        catch (Exception e) { Log.Warn(e.Message); }
    }

    /// <summary>
    /// Null means a picture in which no code was read, and passes in silence. A missing picture
    /// throws instead, so Frame logs a warning at each interval until a camera delivers one.
    /// </summary>
    string? Decode()
    {
        var seen = cam_texture?.frame ?? throw new InvalidOperationException("There is no picture of a camera.");
        return QrReader.Decode(QrReader.Copy(seen), seen.Width, seen.Height);
    }

    /// <summary>For the button of its scene: pictures dropped on the window count as seen.</summary>
    public void StartCamera()
    {
        // Takes the last camera in the list; with none, cam_texture stays null and nothing is
        // started.
        cam_texture = Device.Current.cameras.LastOrDefault();
        cam_texture?.Start();
    }

    protected override void Destroyed() => cam_texture?.Stop();
}

/// <summary>Words for testers over the scene, and a question that they answer.</summary>
public sealed class DebugConsole : Behaviour
{
    public Text text = null!;

    public void Show(string words, float fontSize) => (text.fontSize, text.text) = (fontSize, words);

    public void ShowConfirmBox(
        string title, string words, string cancelLabel, Action cancel, string confirmLabel, Action confirm, bool mustAnswer)
    {
        PopupUI.ActonButtonData no = new(cancelLabel, cancel, PopupUI.ActonButtonData.Cancel), yes = new(confirmLabel, confirm);
        // With mustAnswer the popup gets no close button, which leaves the tester the two answers.
        UIController.Instance.ShowPopup(title, words, [no, yes], withCloseButton: !mustAnswer);
    }
}

/// <summary>Escape ends the game.</summary>
public sealed class Quit : Behaviour
{
    protected override void Frame() { if (Device.Current.keyboard.WasPressed(Key.Escape)) Common.Quit(); }
}
