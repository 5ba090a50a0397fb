/*
 * Runs a paged conversation over the adventure, and hint overlays loaded by name; both pause the
 * game's logic. A conversation goes from Show through a short lead-in to NextPage, which types one
 * page. Taps come in through OnPress, and OnEndSpeech resumes the game and tells those who wait.
 * Overlays go from RequestOverlay through AssignOverlay to the Setup of their content, which
 * pauses and resumes as it is enabled and disabled.
 */
using System.Collections;

namespace Streetlore;

/// <summary>Somebody talks, letter by letter, and everything else waits.</summary>
public sealed class NpcDialogUI : BaseUI<NpcDialogUI>
{
    const float LeadIn = 0.8f;
    public Text nameText = null!, contentText = null!;
    public CustomRawImage npcImage = null!;
    public SceneObject nameBg = null!;

    List<mLocaleText> contents = [];
    int index, textIndex;
    Routine? typingRoutine;
    /// <summary>
    /// playing lasts from Show to OnEndSpeech and pairs one pause with one resume. showing turns
    /// true after the lead-in and false in Hide, so taps during either fade do nothing.
    /// </summary>
    bool showing, playing, _hideAfterSpeech;
    Action? _callBack;

    public void Show(string? name, List<mLocaleText> contents, Action? callBack, bool hideAfterSpeech)
        => Show(name, null, contents, callBack, hideAfterSpeech);

    public void Show(string? name, string? imageAddress, List<mLocaleText> contents, Action? callBack, bool hideAfterSpeech)
    {
        if (isHiding) OnEndSpeech();                        // who is on the way out has said everything
        base.Show(0.3f);
        _hideAfterSpeech = hideAfterSpeech;
        if (playing)                                        // who speaks goes on; the other is told when it is over
        {
            _callBack += callBack;
            return;
        }
        playing = true;
        VogECS_Core.CallToPauseGameLogic();
        (this.contents, index, _callBack) = (contents, -1, callBack);
        showing = false;
        contentText.text = "";
        nameBg.SetActive(name.NotEmpty());
        nameText.text = name ?? "";
        npcImage.owner.SetActive(imageAddress.NotEmpty());
        if (imageAddress.NotEmpty()) npcImage.SetAddressImage(imageAddress);
        // Typing left over from an earlier conversation would go on writing into the same text
        // field.
        typingRoutine?.Stop();
        typingRoutine = StartRoutine(Begin());
    }

    IEnumerator Begin()
    {
        yield return Wait.Seconds(LeadIn);
        showing = true;
        NextPage();
    }

    /// <summary>
    /// Show sets index to -1, so the first call opens page 0. With two pages the third call finds
    /// index 2 and ends the conversation; an empty list ends right after the lead-in.
    /// </summary>
    public void NextPage()
    {
        if (++index < contents.Count)
        {
            textIndex = 0;
            typingRoutine = StartRoutine(Play());
        }
        else if (_hideAfterSpeech) Hide(0.3f);
        else OnEndSpeech();
    }

    string Page => contents[index].GetValue();

    IEnumerator Play()
    {
        contentText.text = Page;
        while (textIndex < Page.Length)
        {
            contentText.seen = ++textIndex;
            yield return Wait.Seconds(0.05f);
        }
        typingRoutine = null;
    }

    public void OnPress()
    {
        if (!showing || !playing) return;
        // Play clears typingRoutine at the last letter, so null means the page is complete and a
        // tap turns it. Otherwise the tap only completes the page.
        if (typingRoutine is null)
        {
            NextPage();
            return;
        }
        typingRoutine.Stop();
        typingRoutine = null;
        contentText.text = Page;
    }

    public override void Hide(float sec)
    {
        showing = false;
        base.Hide(0.3f);
    }

    public override void OnHided(bool forceDestroy)
    {
        OnEndSpeech();
        base.OnHided(forceDestroy);
    }

    /// <summary>
    /// Reached from NextPage, from OnHided and from a Show during the fade, so the check on playing
    /// lets only the first one resume the game. State is cleared before the callbacks run, because
    /// one of them may open the next conversation.
    /// </summary>
    public void OnEndSpeech()
    {
        if (!playing) return;
        playing = false;
        VogECS_Core.ResumeFromPauseGame();
        var done = _callBack;
        _callBack = null;
        done?.Invoke();
    }
}

/// <summary>Hints that cover the whole adventure, kept by their names.</summary>
public sealed class VogOverlayUI : BaseUI<VogOverlayUI>
{
    readonly Dictionary<string, SceneObject> overlayDict = [];
    readonly List<SceneObject> overlays = [];

    protected override void FirstFrame() => Show(0.3f);

    public void RequestOverlay(string name, Action? onClose)
    {
        // ClearAllOverlays destroys overlays but leaves their names here, so an entry counts only
        // while its object is alive.
        if (overlayDict.TryGetValue(name, out var known) && known.IsAlive())
        {
            known.SetActive(true);
            return;
        }
        Scenes.Instantiate(name).Completed += load =>
        {
            if (load.made is not { } made)
            {
                onClose?.Invoke();
                return;
            }
            // Two requests for one name can both be loading; the one that arrives later replaces
            // the other.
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
        closeCallBack = onClose ?? closeCallBack;
    }

    public void OnCloseButtonClick()
    {
        if (!owner.active) return;
        // Going inactive calls Disabled, so the game is told to resume before the message and the
        // callback go out.
        owner.SetActive(false);
        if (broadcastMsgWhenClose != "") flagBroadCastMessage.Send("BroadcastFromCloseButton", broadcastMsgWhenClose);
        closeCallBack?.Invoke();
    }
}
