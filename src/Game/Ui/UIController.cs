using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>Puts new screens into their layers, and offers the popups that every feature shares.</summary>
public sealed partial class UIController : SingletonBehaviour<UIController>, IPopups
{
    public SceneObject backgroundLayer = null!, lowerContentLayer = null!, contentLayer = null!, popupLayer = null!, loadingLayer = null!;

    public readonly List<Behaviour> uiList = [];

    /// <summary>The canvas in its own units: 375 wide, and as high as the window is.</summary>
    public static Vector2 ScreenSize => HasInstance ? Instance.rect.GetSize() : BaseUIController.HasInstance ? BaseUIController.Instance.screenSize : new(Common.targetScreenWidth, Common.targetScreenHeight);

    public override void Initialise() => Device.Current.FocusChanged += OnFocus;

    protected override void Destroyed()
    {
        Device.Current.FocusChanged -= OnFocus;
        base.Destroyed();
    }

    protected override void Frame() => KeyButton.Listen();

    /// <summary>The player may have come by pressing a reminder.</summary>
    static void OnFocus(bool hasFocus) { if (hasFocus) LocalNotificationService.CheckLocalNotification(); }

    public T Add<T>(string className) where T : BaseUI<T>
    {
        var screen = Content.Current[className].Make<T>(owner);         // its hooks have run when this returns
        if (LayerOf(screen.layer) is { } container) screen.owner.SetParent(container);
        screen.rect.Stretch();
        screen.owner.scale = Vector3.One;
        uiList.Add(screen);
        return screen;
    }

    SceneObject? LayerOf(UILayer layer) => layer switch
    {
        UILayer.content => contentLayer,
        UILayer.popup => popupLayer,
        UILayer.loading => loadingLayer,
        UILayer.background => backgroundLayer,
        UILayer.lowerContent => lowerContentLayer,
        _ => null,
    };

    public void Remove(Behaviour screen) => uiList.Remove(screen);
    public void TurnOnAllLayer() { }

    // ---- shortcuts

    public void ShowLoading() => LoadingUI.Instance.Show(1);
    public void HideLoading() => LoadingUI.Instance.Hide(1);

    public PopupUI ShowPopup(string? title, string? description) => ShowPopup(title, description, null, true, null);

    public PopupUI ShowPopup(string? title, string? description, List<PopupUI.ActonButtonData>? actionButtons, bool withCloseButton, Action? closeButtonCallback = null)
    {
        var popup = PopupUI.Instance;
        popup.Show(title, description, actionButtons, withCloseButton, closeButtonCallback);
        return popup;
    }

    public PopupUI ShowErrorPopup(string? description, List<PopupUI.ActonButtonData>? actionButtons = null, bool withCloseButton = true, Action? closeButtonCallback = null)
    {
        var popup = PopupUI.Instance;
        popup.ShowWithErrorIcon(description, actionButtons, withCloseButton, closeButtonCallback);
        return popup;
    }

    public void ShowPopup2(string? title, string? description) => ShowPopup2(title, description, null, true, null);

    /// <summary>Opens above a popup that is open already.</summary>
    public PopupUI ShowPopup2(string? title, string? description, PopupUI.ActonButtonData? actionButton, bool withCloseButton, Action? closeButtonCallback = null)
    {
        PopupUI.Forget();
        var popup = PopupUI.Instance;
        popup.Show(title, description, PopupUI.CancelAnd(actionButton, withCloseButton, closeButtonCallback), false, null);
        return popup;
    }

    public TextPopupUI ShowTextPopup(string? title, string? description, string? buttonText)
    {
        var popup = TextPopupUI.Instance;
        popup.Show(title, description, buttonText);
        return popup;
    }

    public CenterPopupUI ShowCenterPopup(string? title, string? description, string? description2, List<PopupUI.ActonButtonData> actionButtons)
    {
        var popup = CenterPopupUI.Instance;
        popup.Show(title, description, description2, actionButtons);
        return popup;
    }
}

/// <summary>Who can show popups in the running scene.</summary>
public interface IPopups
{
    void ShowLoading();
    void HideLoading();
    PopupUI ShowPopup(string? title, string? description, List<PopupUI.ActonButtonData>? actionButtons, bool withCloseButton, Action? closeButtonCallback = null);
    PopupUI ShowErrorPopup(string? description, List<PopupUI.ActonButtonData>? actionButtons = null, bool withCloseButton = true, Action? closeButtonCallback = null);
    PopupUI ShowPopup2(string? title, string? description, PopupUI.ActonButtonData? actionButton, bool withCloseButton, Action? closeButtonCallback = null);
    TextPopupUI ShowTextPopup(string? title, string? description, string? buttonText);
    CenterPopupUI ShowCenterPopup(string? title, string? description, string? description2, List<PopupUI.ActonButtonData> actionButtons);
}
