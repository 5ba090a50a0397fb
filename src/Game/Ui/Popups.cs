/*
 * Lets whoever implements IPopups show messages through shared extension methods. Each popup
 * method takes a popup from the matching property, fills it and returns that same one, so the
 * caller can go on working with it.
 */
namespace Streetlore;

/// <summary>Who can show popups in the running scene: each is the one to use next.</summary>
public interface IPopups
{
    PopupUI popup { get; }
    /// <summary>Above one that is open already.</summary>
    PopupUI popupAbove { get; }
    TextPopupUI textPopup { get; }
    CenterPopupUI centerPopup { get; }
}

/// <summary>What everybody can say, whoever shows it.</summary>
public static class PopupCalls
{
    /// <summary>
    /// The cover comes and goes at once: LoadingUI passes 0 on to its base, whatever number is
    /// given here.
    /// </summary>
    public static void ShowLoading(this IPopups _) => LoadingUI.Instance.Show(1);
    /// <summary>
    /// Here may be null, and then there is nothing to hide.
    /// </summary>
    public static void HideLoading(this IPopups _) => LoadingUI.Here?.Hide(1);

    public static PopupUI ShowPopup(this IPopups popups, string? title, string? description)
        => popups.ShowPopup(title, description, null, true);

    public static PopupUI ShowPopup(this IPopups popups, string? title, string? description, List<PopupUI.ActonButtonData>? actionButtons,
        bool withCloseButton, Action? closeButtonCallback = null)
    {
        // Read once and kept, because the property stands for the popup to use next, and the one
        // returned must be the one filled.
        var popup = popups.popup;
        popup.Show(title, description, actionButtons, withCloseButton, closeButtonCallback);
        return popup;
    }

    public static PopupUI ShowErrorPopup(this IPopups popups, string? description, List<PopupUI.ActonButtonData>? actionButtons = null,
        bool withCloseButton = true, Action? closeButtonCallback = null)
    {
        var popup = popups.popup;
        // This passes a blank title, which hides the title and its padding.
        popup.ShowWithErrorIcon(description, actionButtons, withCloseButton, closeButtonCallback);
        return popup;
    }

    public static PopupUI ShowPopup2(this IPopups popups, string? title, string? description)
        => popups.ShowPopup2(title, description, null, true);

    public static PopupUI ShowPopup2(this IPopups popups, string? title, string? description, PopupUI.ActonButtonData? actionButton,
        bool withCloseButton, Action? closeButtonCallback = null)
    {
        var popup = popups.popupAbove;
        // The popup's own close button stays off; withCloseButton adds a cancel answer before the
        // action instead, and closeButtonCallback becomes that answer's callback. Without it the
        // callback is dropped. With a null action and true, cancel is the single answer, so Escape
        // presses it too.
        popup.Show(title, description, PopupUI.CancelAnd(actionButton, withCloseButton, closeButtonCallback), false, null);
        return popup;
    }

    public static TextPopupUI ShowTextPopup(this IPopups popups, string? title, string? description, string? buttonText)
    {
        var popup = popups.textPopup;
        // A null buttonText leaves the button's words empty but does not hide the button.
        popup.Show(title, description, buttonText);
        return popup;
    }

    public static CenterPopupUI ShowCenterPopup(this IPopups popups, string? title, string? description, string? description2,
        List<PopupUI.ActonButtonData> actionButtons)
    {
        var popup = popups.centerPopup;
        popup.Show(title, description, description2, actionButtons);
        return popup;
    }
}
