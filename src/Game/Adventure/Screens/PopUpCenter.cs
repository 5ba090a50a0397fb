/*
 * Asks questions in popups made from one template and reused through a pool. PopUpCenter fills a
 * PopUpUI, lets it fade in, counts it and pauses the game; an answer runs its action, fades the
 * popup out and returns it through PoolBack. When the count is back at zero, the dimmed background
 * clears and the game resumes. SafeAreaRectTransform is independent of this and only insets its
 * own panel.
 */
namespace Streetlore;

/// <summary>Asks the player something in the middle of a scene, which holds still until every question has its answer.</summary>
public sealed class PopUpCenter : SingletonBehaviour<PopUpCenter>
{
    public string PopUpTemplateAddress = "PopUpTemplate";
    readonly Stack<PopUpUI> _pool = [];
    Template? _template;
    Image? _bg;
    int _popUpCount;

    protected override void FirstFrame()
    {
        if (owner.parent is { } home) home.survivesScenes = true;
        _bg = owner.Get<Image>();
        Dim(false);
        var load = Assets.Load<Template>(PopUpTemplateAddress);
        load.Completed += _ => _template = load.asset;
    }

    void Dim(bool on) { if (_bg is not null) _bg.enabled = on; }

    /// <returns>Whether it could be asked: not before the template has come.</returns>
    public bool PopUp(string title, string message, string cancel, string okay, Action? okayAction, Action? cancelAction)
        => Open(popUp => popUp.Assign(title, message, cancel, okay, okayAction, cancelAction));

    public bool PopUp(string title, string message, string okay, Action? okayAction)
        => Open(popUp => popUp.Assign(title, message, okay, okayAction));

    /// <summary>
    /// Takes a popup from the pool, or makes one if the pool is empty. Assigning has to come before
    /// turning on, because a popup that wakes without an assignment doesn't fade in and would stay
    /// as it was.
    /// </summary>
    bool Open(Action<PopUpUI> assign)
    {
        if (_template is null) return false;
        var popUp = _pool.Count > 0 ? _pool.Pop() : _template.Make<PopUpUI>(owner);
        assign(popUp);
        popUp.TurnOnPopUp();
        _popUpCount++;
        Dim(true);
        VogECS_Core.CallToPauseGameLogic();
        return true;
    }

    public void PoolBack(PopUpUI popUp)
    {
        popUp.owner.SetActive(false);
        _pool.Push(popUp);
        // With two questions open the game was told to pause twice. The first answer brings the
        // count to 1 and stops here; the second brings it to 0, and one forced resume ends the
        // pause for both.
        if (--_popUpCount > 0) return;
        Dim(false);
        VogECS_Core.ForceResumeFromPauseGame();
    }
}

/// <summary>One question with one answer or two.</summary>
public sealed class PopUpUI : Behaviour
{
    const float FadeTime = 0.4f;

    Action? _okayAction, _cancelAction;
    bool _assigned, _closing;
    CanvasGroup _panelGroup = null!;
    Text _title = null!, _message = null!, _okayButtonText = null!, _cancelButtonText = null!;
    Button _okayButton = null!, _cancelButton = null!;
    Tween? _fade;

    protected override void Created()
    {
        // Finds each part by its path below Background and adds the component where it is lacking,
        // so the template has to keep these names.
        T Part<T>(string path) where T : Behaviour, new() => owner.At("Background/" + path).GetOrAdd<T>();
        _panelGroup = owner.GetOrAdd<CanvasGroup>();
        (_title, _message) = (Part<Text>("Title"), Part<Text>("Message"));
        (_okayButton, _okayButtonText) = (Part<Button>("Interaction/Confirm"), Part<Text>("Interaction/Confirm/ButtonText"));
        (_cancelButton, _cancelButtonText) = (Part<Button>("Interaction/Cancel"), Part<Text>("Interaction/Cancel/ButtonText"));
        // Hooked up once per popup. The handlers read the action fields when clicked, so reuse
        // changes the actions without piling up handlers.
        _okayButton.onClick.Add(OnOkayButtonClicked);
        _cancelButton.onClick.Add(OnCancelButtonClicked);
    }

    protected override void Enabled() { if (_assigned) TurnOnPopUp(); }

    public void Assign(string title, string message, string cancel, string okay, Action? okayAction, Action? cancelAction)
    {
        // The version with one answer hides the cancel button, so it has to run before the button
        // is switched on again here.
        Assign(title, message, okay, okayAction);
        _cancelButton.owner.SetActive(true);
        _cancelButtonText.text = cancel;
        _cancelAction = cancelAction;
    }

    public void Assign(string title, string message, string okay, Action? okayAction)
    {
        _assigned = true;
        // A popup from the pool still carries the flag from its last answer and would ignore every
        // click.
        _closing = false;
        // Starts invisible, so the new words don't flash up before the fade begins.
        _panelGroup.alpha = 0;
        (_title.text, _message.text) = (title, message);
        (_okayButtonText.text, _okayAction) = (okay, okayAction);
        _cancelButton.owner.SetActive(false);
    }

    public void TurnOnPopUp()
    {
        // A pooled popup is off: switching it on runs Enabled, which calls this again and then
        // fades. A popup that is already on fades directly.
        if (!owner.active) owner.SetActive(true);           // which comes back here
        else Fade(0, 1, null);
    }

    public void TurnOffPopUp()
    {
        _closing = true;
        Fade(1, 0, () =>
        {
            // Cleared before the popup goes back, so that the pool holds on to no actions, and
            // switching it on without a new question starts no fade.
            _okayAction = _cancelAction = null;
            _assigned = false;
            PopUpCenter.Instance.PoolBack(this);
        });
    }

    void Fade(float from, float to, Action? done)
    {
        // Only one fade may write the alpha at a time; an answer given during the fade in would
        // otherwise leave two of them pulling against each other.
        _fade?.Kill();
        _fade = Tween.Run(owner, from, to, FadeTime, alpha => _panelGroup.alpha = alpha, Ease.Linear, done);
    }

    public void OnOkayButtonClicked() => Answer(_okayAction);
    public void OnCancelButtonClicked() => Answer(_cancelAction);

    /// <summary>The first answer counts, also while it fades.</summary>
    void Answer(Action? action)
    {
        if (_closing) return;
        // Runs before this popup is counted off, so a question asked by the action raises the
        // count first and the game stays paused between the two.
        action?.Invoke();
        TurnOffPopUp();
    }
}

/// <summary>Keeps a panel that fills the screen clear of what the device itself covers.</summary>
public sealed class SafeAreaRectTransform : Behaviour
{
    /// <summary>Named by layouts; both edges always keep clear.</summary>
    public bool top, bottom;

    protected override void Created()
    {
        rect.SetBottom(Common.GetSafeAreaBottomHeight());
        rect.SetTop(Common.GetSafeAreaTopHeight());
    }
}
