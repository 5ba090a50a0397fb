/*
 * Fades widgets in and out, and keeps the state of small controls such as popup buttons, a check
 * box and badges. The fading base holds a single tween that showing and hiding both stop first, so
 * the later call decides whether the widget ends up on. A popup's button is filled with its data
 * before it is pressed; the press closes the popup and then runs the stored callback. Check box
 * and badges switch their objects at once, without a fade.
 */
namespace Streetlore;

/// <summary>A widget that is switched on and off with a fade.</summary>
public class CustomUIObject : Behaviour
{
    CanvasGroup? _canvasGroup;
    /// <summary>
    /// The fade started last. It is killed before another begins, so that two of them don't write
    /// alpha against each other.
    /// </summary>
    Tween? _fade;

    public CanvasGroup canvasGroup => _canvasGroup ??= owner.GetOrAdd<CanvasGroup>();

    public virtual void Show(float seconds)
    {
        _fade?.Kill();                                      // a fade-out that still runs would switch it off again
        owner.SetActive(true);
        // Alpha starts at 0 even if the widget is already visible, so showing it again with a time
        // fades it in anew.
        if (seconds > 0) _fade = Tween.Run(owner, 0, 1, seconds, alpha => canvasGroup.alpha = alpha);
        else canvasGroup.alpha = 1;
    }

    public virtual void Hide(float seconds)
    {
        _fade?.Kill();
        if (seconds > 0)
        {
            // The owner stays switched on while it fades and goes off only in done.
            _fade = Tween.Run(owner, 1, 0, seconds, alpha => canvasGroup.alpha = alpha, done: () => canvasGroup.owner.SetActive(false));
            return;
        }
        // Alpha stays 0 until Show(float) raises it; switching the owner on alone would leave it
        // invisible.
        canvasGroup.alpha = 0;
        owner.SetActive(false);
    }

    public static void HideAllListItems<T>(List<T> list) where T : Behaviour => WidgetList.HideAll(list);
    public static void EnsureListHaveEnoughItems<T>(List<T> list, int count) where T : Behaviour => WidgetList.Grow(list, count);
}

public class CustomButton : CustomUIObject
{
    Button? _button;
    public Button button => _button ??= owner.GetOrAdd<Button>();

    public override void Show(float seconds)
    {
        base.Show(seconds);
        button.enabled = true;
    }

    public override void Hide(float seconds)
    {
        base.Hide(seconds);
        // Off as the fade begins, not when it ends.
        button.enabled = false;
    }
}

/// <summary>A button with a label that closes its popup and then does what it is for.</summary>
public class CustomTextButton : CustomUIObject
{
    public Text text = null!;

    PopupUI? popupUI;
    CenterPopupUI? centerPopupUI;
    Action? callback;

    public void Show(PopupUI popup, PopupUI.ActonButtonData data)
    {
        Show(data);
        popupUI = popup;
        text.color = data.textColor;
    }

    public void Show(CenterPopupUI popup, PopupUI.ActonButtonData data)
    {
        Show(data);
        centerPopupUI = popup;
    }

    public void Show(PopupUI.ActonButtonData data)
    {
        owner.SetActive(true);
        text.text = data.text;
        callback = data.callback;
        if (owner.Get<KeyButton>() is not { } shortcut) return;
        // Normal answers to Enter and Cancel to Escape; with any other colour the shortcut is off.
        shortcut.enabled = data.textColor == PopupUI.ActonButtonData.Normal || data.textColor == PopupUI.ActonButtonData.Cancel;
        shortcut.key = data.textColor == PopupUI.ActonButtonData.Cancel ? Key.Escape : Key.Enter;      // what is red wants to be meant
    }

    public void Hide() => owner.SetActive(false);

    public void OnPress()
    {
        // Taken out and cleared first: the callback may show this button again for another popup,
        // and what that sets must survive this press.
        var (popup, center, call) = (popupUI, centerPopupUI, callback);
        (popupUI, centerPopupUI) = (null, null);
        if (popup.IsAlive()) popup.Hide(0.3f);
        if (center.IsAlive()) center.Hide(0.3f);
        call?.Invoke();
    }
}

public class CustomCheckBox : Behaviour
{
    public SceneObject tickImage = null!;
    Action<bool>? OnChanged;

    public bool isChecked { get; private set; }
    public bool GetValue() => isChecked;

    /// <summary>
    /// Setting up shows the value without reporting it; onChanged hears only of presses, and null
    /// drops an earlier listener.
    /// </summary>
    public void Setup(bool value, Action<bool>? onChanged = null)
    {
        OnChanged = onChanged;
        Set(value);
    }

    public void OnPress()
    {
        Set(!isChecked);
        OnChanged?.Invoke(isChecked);
    }

    void Set(bool value)
    {
        isChecked = value;
        tickImage.SetActive(value);
        owner.Wear(value ? "checked" : "unchecked");
    }
}

/// <summary>A badge with a number, or with an exclamation mark for -1.</summary>
public class Dot : Behaviour
{
    public Text numberText = null!;
    public SceneObject? exclamationMark;

    /// <summary>
    /// 0 hides the badge and 120 reads "99". For -1 the mark replaces the text; without a mark the
    /// text itself shows "!".
    /// </summary>
    public void SetNumber(int number)
    {
        owner.SetActive(number != 0);
        exclamationMark?.SetActive(number == -1);
        numberText.owner.SetActive(number != -1 || exclamationMark is null);
        numberText.text = number == -1 ? "!" : Math.Min(number, 99).ToString();
    }

    public void Show() => owner.SetActive(true);
    public void Hide() => owner.SetActive(false);
}

/// <summary>Says that there is something new, not how much.</summary>
public class RedDot : Behaviour
{
    public SceneObject? icon;
    public Text? text;

    public void Show(int count) => owner.SetActive(true);
    public void Hide() => owner.SetActive(false);
}

/// <summary>One of the dots below things that are leafed through.</summary>
public class ListDot : CustomUIObject
{
    public Image image = null!;

    public void SetIsCurrent(bool isCurrent)
    {
        owner.SetActive(true);
        image.color = isCurrent ? new(84, 195, 231) : new(184, 175, 154, 125);
    }
}
