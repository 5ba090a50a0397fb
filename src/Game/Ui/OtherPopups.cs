using System.Collections;

namespace Streetlore;

/// <summary>A popup in the middle of the screen, with room for a second description.</summary>
public sealed class CenterPopupUI : BaseUI<CenterPopupUI>, IBusy
{
    public Text titleText = null!, descriptionText = null!, descriptionText2 = null!;
    public SceneObject? titlePadding, descriptionPadding, descriptionPadding2;
    public List<CustomTextButton> buttons = [];
    public CanvasRect popupPanel = null!;
    SlidingPanel? _panel;

    public new bool isActive { get; private set; }

    public void Show(string? title, string? description, string? description2, List<PopupUI.ActonButtonData> actionButtons)
    {
        isActive = true;
        Show(0.3f);
        (_panel ??= new(popupPanel)).PutBack();
        titleText.Say(title, titlePadding);
        descriptionText.Say(description, descriptionPadding);
        descriptionText2.Say(description2, descriptionPadding2);
        WidgetList.Show(buttons, actionButtons, (button, data) => button.Show(this, data));
    }

    public void OnPressClose()
    {
        Hide(0.3f);
        _panel?.SlideDown(UIController.ScreenSize.Y);
    }

    public override void OnHided(bool forceDestroy)
    {
        base.OnHided(forceDestroy);
        isActive = false;
    }
}

/// <summary>Something to read, and one button.</summary>
public sealed class TextPopupUI : BaseUI<TextPopupUI>, IBusy
{
    public Text titleText = null!, descriptionText = null!, buttonText = null!;
    public SceneObject? titlePadding;

    public new bool isActive { get; private set; }

    public void Show(string? title, string? description, string? button)
    {
        isActive = true;
        Show(0.3f);
        titleText.Say(title, titlePadding);
        descriptionText.text = description ?? "";
        buttonText.text = button ?? "";
    }

    public override void OnHided(bool forceDestroy)
    {
        base.OnHided(forceDestroy);
        isActive = false;
    }
}

/// <summary>Asks for a word. A button without anything to do closes it; one with something decides itself.</summary>
public sealed class InputTextPopupUI : BaseUI<InputTextPopupUI>
{
    public Text titleText = null!, leftButtonText = null!, rightButtonText = null!;
    public InputField inputField = null!;

    Action<string>? onPressLeftButton, onPressRightButton;

    public void Show(string? title, string placeholder, string? defaultValue, string leftButton, Action<string>? onLeft,
        string rightButton, Action<string>? onRight)
    {
        (onPressLeftButton, onPressRightButton) = (onLeft, onRight);
        Show(0.3f);
        titleText.text = title ?? "";
        inputField.placeholder = placeholder;
        inputField.text = defaultValue ?? "";
        leftButtonText.text = leftButton;
        rightButtonText.text = rightButton;
        inputField.Focus();
        inputField.selection = (inputField.text.Length, 0);      // what one writes takes the place of the old word
    }

    public void OnPressLeftButton() => Press(onPressLeftButton);
    public void OnPressRightButton() => Press(onPressRightButton);

    void Press(Action<string>? callback)
    {
        if (callback is null) Hide(0.3f);
        else callback(inputField.text);
    }
}

/// <summary>A short message that goes by itself. A new one takes the place of the old, with its full time.</summary>
public sealed class ToastUI : BaseUI<ToastUI>
{
    public Text text = null!;
    public bool showing { get; private set; }
    Routine? _timer;

    public void Show(string words, float second)
    {
        _timer?.Stop();
        Show(0.3f);
        text.text = words;
        showing = true;
        _timer = StartRoutine(GoLater(second));
    }

    IEnumerator GoLater(float second)
    {
        yield return Wait.Seconds(second);
        OnPress();
    }

    public void OnPress()
    {
        if (!showing) return;
        showing = false;
        _timer?.Stop();
        Hide(0.3f);
    }
}

/// <summary>
/// What this machine's own server would send by mail or telephone. It lies above the forms until it is pressed, while one types
/// its code.
/// </summary>
public sealed class LetterUI : BaseUI<LetterUI>
{
    public Text text = null!;

    public void Show(string words)
    {
        text.text = words;
        Show(0.3f);
    }

    public void OnPress() => Hide(0.3f);
}

/// <summary>Covers everything while the game waits for something. However many ask for it, the first who has done takes it away.</summary>
public sealed class LoadingUI : BaseUI<LoadingUI>
{
    const float LongestIdle = 20;

    public SceneObject loading = null!;
    public new bool isActive { get; private set; }
    float _idle;

    /// <summary>
    /// Where nothing is asked any more, whoever should have taken it away has gone, and the player must not stay below it.
    /// </summary>
    protected override void Frame()
    {
        _idle = isActive && !WebService.isAsking ? _idle + Host.Current.delta : 0;
        if (_idle < LongestIdle) return;
        Log.Warn("A cover was forgotten.");
        Hide(0.3f);
    }

    /// <param name="transparent">Blocks touches without saying so.</param>
    public void Show(bool transparent, float sec)
    {
        if (isActive) return;
        base.Show(0);
        isActive = true;
        loading.SetActive(!transparent);
    }

    public override void Show(float sec) => Show(false, sec);

    public override void Hide(float sec)
    {
        if (!isActive)
        {
            ReleaseAndDestroy();                            // a late answer has made it, only to hide it
            return;
        }
        isActive = false;
        base.Hide(0);
    }
}

/// <summary>The cover of the home's features, which needs no layout.</summary>
public sealed class LoadingUI2 : BaseUI<LoadingUI2>
{
    public SceneObject loading = null!;
    public Animator? anim;
    public new bool isActive { get; private set; }

    public void Show(bool transparent, float sec)
    {
        if (isActive) return;
        isActive = true;
        loading.SetActive(!transparent);
        content!.owner.SetActive(true);
        content.alpha = 1;
        anim?.SetTrigger("play");
    }

    public override void Show(float sec) => Show(false, sec);

    public override void Hide(float sec)
    {
        if (!isActive) return;
        isActive = false;
        content!.alpha = 0;
        content.owner.SetActive(false);
        OnHided(false);
    }
}

public sealed class LogoUI : BaseUI<LogoUI>
{
    public Text words = null!;

    /// <summary>The first letters of all take a frame of their own.</summary>
    protected override void FirstFrame()
    {
        words.owner.SetActive(false);
        Host.Current.Delay(0, () => { if (words.IsAlive()) words.owner.SetActive(true); });
    }
}
public sealed class MovieUI : BaseUI<MovieUI>;
/// <summary>An empty page for what is still to come.</summary>
public sealed class MoreUI : BaseUIWithIntervalUpdate<MoreUI>;
