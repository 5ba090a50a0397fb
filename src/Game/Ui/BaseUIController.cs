using System.Numerics;

namespace Streetlore;

/// <summary>
/// The popups of a scene whose canvas is placed in it: with a live <see cref="UIController"/> its single screens serve,
/// else pools of placed popups, so that several can be open at once.
/// </summary>
public abstract class BaseUIController : SingletonBehaviour<BaseUIController>, IPopups
{
    public List<PopupUI> popups = [], popups2 = [];
    public List<CenterPopupUI> centerPopups = [];
    public List<TextPopupUI> textPopups = [];

    /// <summary>Knows what lies under a finger.</summary>
    public Canvas graphicRaycaster => owner.Get<Canvas>() ?? Canvas.Main!;
    public Vector2 screenSize => rect.GetSize();

    public void ShowLoading() => LoadingUI.Instance.Show(1);
    public void HideLoading() => LoadingUI.Instance.Hide(1);

    public PopupUI ShowPopup(string? title, string? description) => ShowPopup(title, description, null, true, null);

    public PopupUI ShowPopup(string? title, string? description, List<PopupUI.ActonButtonData>? actionButtons, bool withCloseButton, Action? closeButtonCallback = null)
    {
        var popup = Free(popups);
        popup.Show(title, description, actionButtons, withCloseButton, closeButtonCallback);
        return popup;
    }

    public PopupUI ShowErrorPopup(string? description, List<PopupUI.ActonButtonData>? actionButtons = null, bool withCloseButton = true, Action? closeButtonCallback = null)
    {
        var popup = Free(popups);
        popup.ShowWithErrorIcon(description, actionButtons, withCloseButton, closeButtonCallback);
        return popup;
    }

    public void ShowPopup2(string? title, string? description) => ShowPopup2(title, description, null, true, null);

    public PopupUI ShowPopup2(string? title, string? description, PopupUI.ActonButtonData? actionButton, bool withCloseButton, Action? closeButtonCallback = null)
    {
        var popup = Free(popups2);
        popup.Show(title, description, PopupUI.CancelAnd(actionButton, withCloseButton, closeButtonCallback), false, null);
        return popup;
    }

    public TextPopupUI ShowTextPopup(string? title, string? description, string? buttonText)
    {
        var popup = Free(textPopups);
        popup.Show(title, description, buttonText);
        return popup;
    }

    public CenterPopupUI ShowCenterPopup(string? title, string? description, string? description2, List<PopupUI.ActonButtonData> actionButtons)
    {
        var popup = Free(centerPopups);
        popup.Show(title, description, description2, actionButtons);
        return popup;
    }

    /// <summary>The scene's single screen, else the first of the pool that nobody uses, else a new copy.</summary>
    static T Free<T>(List<T> pool) where T : BaseUI<T>, IBusy
    {
        if (UIController.HasInstance) return BaseUI<T>.Instance;
        if (pool.Find(popup => !((IBusy)popup).isActive) is { } free) return free;
        WidgetList.Grow(pool, pool.Count + 1);
        return pool[^1];
    }
}

/// <summary>A popup is busy from its showing until it has left.</summary>
public interface IBusy { bool isActive { get; } }

/// <summary>A part of the battle screen that fades.</summary>
public class UIComponent : Behaviour
{
    CanvasGroup? _content;
    Tween? _fade;
    public CanvasGroup content => _content ??= owner.GetOrAdd<CanvasGroup>();

    public virtual void Show(float sec)
    {
        _fade?.Kill();
        content.owner.SetActive(true);
        if (sec > 0) _fade = Tween.Run(owner, 0, 1, sec, alpha => content.alpha = alpha);
        else content.alpha = 1;
    }

    public virtual void Hide(float sec)
    {
        _fade?.Kill();
        if (sec > 0) _fade = Tween.Run(owner, 1, 0, sec, alpha => content.alpha = alpha, done: () => content.owner.SetActive(false));
        else
        {
            content.alpha = 0;
            content.owner.SetActive(false);
        }
    }
}
