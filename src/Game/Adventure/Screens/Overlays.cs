/*
 * Lays hints over the adventure by name and keeps the game paused while one is switched on.
 * RequestOverlay wakes a living overlay or loads a new one, and AssignOverlay stretches it over
 * the screen and calls Setup on its VogOverlayContentUI. That content pauses when enabled and
 * resumes when disabled, so closing a hint means switching its owner off.
 */
namespace Streetlore;

/// <summary>Hints that cover the whole adventure, kept by their names.</summary>
public sealed class VogOverlayUI : BaseUI<VogOverlayUI>
{
    readonly Dictionary<string, SceneObject> overlayDict = [];
    readonly List<SceneObject> overlays = [];

    protected override void FirstFrame() => Show(0.3f);

    public void RequestOverlay(string name, Action? onClose)
    {
        Show(0.3f);                                         // the last game in the street may have closed it
        if (overlayDict.TryGetValue(name, out var known) && known.IsAlive())
        {
            known.SetActive(true);
            return;
        }
        Scenes.Instantiate(name).Completed += load =>
        {
            if (load.made is not { } made)
            {
                // Nothing could be loaded, so whoever waits for the hint to close is told at once
                // and doesn't wait forever.
                onClose?.Invoke();
                return;
            }
            // Two requests for one name can both be loading, since neither finds the other in the
            // dictionary. The one that arrives later replaces the earlier, so one overlay remains
            // under the name.
            if (overlayDict.Remove(name, out var earlier) && earlier.IsAlive()) earlier.Destroy();
            AssignOverlay(overlayDict[name] = made, onClose);
        };
    }

    public void AssignOverlay(SceneObject overlay, Action? onClose)
    {
        overlay.SetParent(content?.owner ?? owner);
        overlay.rect?.Stretch();
        overlay.Get<VogOverlayContentUI>()?.Setup(onClose);
        overlays.Add(overlay);
    }

    public void ClearAllOverlays()
    {
        // An overlay replaced under its name is destroyed but stays in this list, hence the check.
        foreach (var overlay in overlays) if (overlay.IsAlive()) overlay.Destroy();
        overlays.Clear();
    }
}

/// <summary>A text that an overlay brings along in both languages.</summary>
[Record]
public sealed class OverlayTextPair
{
    public Text textField = null!;
    public mLocaleText text = new();

    public void Show()
    {
        text.SerializeLanguageIntoDictionary();
        textField.text = text.GetValue();
    }
}

/// <summary>A hint over an adventure. Play waits for the reader.</summary>
public sealed class VogOverlayContentUI : Behaviour
{
    public Button? closeButton;
    public Text? buttonText;
    public List<OverlayTextPair> texts = [];
    public string broadcastMsgWhenClose = "";
    Action? closeCallBack;

    protected override void Enabled() => VogECS_Core.CallToPauseGameLogic();
    protected override void Disabled() => VogECS_Core.ResumeFromPauseGame();

    public void Setup(Action? onClose)
    {
        closeButton?.onClick.Add(OnCloseButtonClick);
        if (buttonText is not null) buttonText.text = "understand".Tr();
        foreach (var pair in texts) pair.Show();
        // A null leaves the callback of an earlier Setup in place.
        closeCallBack = onClose ?? closeCallBack;
    }

    public void OnCloseButtonClick()
    {
        // An overlay that is already off has been closed, so a second click neither sends the
        // message nor calls back again.
        if (!owner.active) return;
        // Switching off runs Disabled, so the resume comes before the message and the callback.
        owner.SetActive(false);
        if (broadcastMsgWhenClose != "") flagBroadCastMessage.Send("BroadcastFromCloseButton", broadcastMsgWhenClose);
        closeCallBack?.Invoke();
    }
}
