using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>A question with a title, a description and as many buttons as there are answers.</summary>
public sealed class PopupUI : BaseUI<PopupUI>, IBusy
{
    /// <summary>Of the words: longer ones are scrolled.</summary>
    const float MostHeight = 360;

    public Image? errorIcon;
    public Text titleText = null!, descriptionText = null!;
    public SceneObject? titlePadding, descriptionPadding, buttonLayerPadding;
    public List<CustomTextButton> buttons = [];
    /// <summary>Two answers share a row, more stand one below the other.</summary>
    public SceneObject buttonRow = null!, buttonStack = null!;
    public SceneObject? closeButton;
    public CanvasRect popupPanel = null!;

    Action? closeButtonCallback;
    SlidingPanel? _panel;

    /// <param name="textColor">The colour of the words; the usual one unless given.</param>
    public sealed record ActonButtonData(string text, Action? callback, SKColor textColor)
    {
        public static readonly SKColor Normal = new(38, 125, 161), Cancel = new(88, 88, 88);
        public ActonButtonData(string text, Action? callback = null) : this(text, callback, Normal) { }
    }

    /// <summary>From its showing until it has gone.</summary>
    public new bool isActive { get; private set; }

    /// <summary>The next use makes another popup, above this one.</summary>
    public static void Forget() => ForgetInstance();

    public static List<ActonButtonData> CancelAnd(ActonButtonData? action, bool withCancel, Action? cancelled)
    {
        var buttons = new List<ActonButtonData>();
        if (withCancel) buttons.Add(new("cancel".Tr(), cancelled, ActonButtonData.Cancel));
        if (action is not null) buttons.Add(action);
        return buttons;
    }

    public void Show(string? title, string? description, List<ActonButtonData>? actionButtons, bool withCloseButton, Action? closed = null)
        => Show(false, title, description, actionButtons, withCloseButton, closed);

    public void ShowWithErrorIcon(string? description, List<ActonButtonData>? actionButtons, bool withCloseButton, Action? closed = null)
        => Show(true, " ", description, actionButtons, withCloseButton, closed);

    public void Show(bool withErrorIcon, string? title, string? description, List<ActonButtonData>? actionButtons, bool withCloseButton,
        Action? closed = null)
    {
        isActive = true;
        Show(0.3f);
        closeButtonCallback = closed;
        errorIcon?.owner.SetActive(withErrorIcon);
        titleText.Say(title, titlePadding);
        descriptionText.Say(description, descriptionPadding);
        var count = actionButtons?.Count ?? 0;
        buttonLayerPadding?.SetActive(count > 0);
        buttonRow.SetActive(count <= 2);                     // an empty row leaves the words in the middle
        buttonStack.SetActive(count > 2);
        WidgetList.Show(buttons, actionButtons ?? [], (button, data) =>
        {
            button.owner.SetParent(count > 2 ? buttonStack : buttonRow);
            button.Show(this, data);
            button.owner.Get<KeyButton>()?.leadsOn = count == 1 && !withCloseButton;
        });
        closeButton?.SetActive(withCloseButton);
        if (closeButton?.Get<KeyButton>() is { } close)      // of words without an answer, closing them is the main thing
            (close.key, close.leadsOn) = count == 0 ? (Key.Enter, true) : (Key.Escape, false);
        CanvasRect.ArrangeAllDue();
        descriptionPadding?.rect!.SetHeight(MathF.Min(descriptionText.rect.height, MostHeight));
        (_panel ??= new(popupPanel)).SlideIn();
    }

    public void OnPressClose()
    {
        Hide(0.3f);
        _panel?.SlideOut();
        closeButtonCallback?.Invoke();                      // it may show another message here
    }

    public override void OnHided(bool forceDestroy)
    {
        base.OnHided(forceDestroy);
        isActive = false;
    }
}

/// <summary>A panel that comes up from below the window's edge to its place, and goes back there.</summary>
sealed class SlidingPanel(CanvasRect panel)
{
    const float Seconds = 0.3f;
    readonly float _place = panel.anchoredPosition.Y;
    Tween? _move;

    public void SlideIn()
    {
        panel.owner.SetActive(true);
        CanvasRect.ArrangeAllDue();                         // its height counts, with the words it has now
        Move(-panel.height, _place);
    }

    public void SlideOut() => Move(panel.anchoredPosition.Y, -panel.height);
    public void SlideDown(float by) => Move(panel.anchoredPosition.Y, _place - by);

    /// <summary>Where it belongs, whatever was moving it.</summary>
    public void PutBack()
    {
        _move?.Kill();
        panel.anchoredPosition = panel.anchoredPosition with { Y = _place };
    }

    void Move(float from, float to)
    {
        _move?.Kill();
        _move = Tween.Run(panel.owner, from, to, Seconds, y => panel.anchoredPosition = panel.anchoredPosition with { Y = y });
    }
}

static class Words
{
    /// <summary>Shows the words with the room that belongs to them; without words, neither.</summary>
    public static void Say(this Text text, string? words, SceneObject? padding = null)
    {
        var some = !string.IsNullOrWhiteSpace(words);
        text.owner.SetActive(some);
        padding?.SetActive(some);
        text.text = words ?? "";
    }
}
