using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>Puts new screens into their layers, and offers the popups that every feature shares.</summary>
public sealed partial class UIController : SingletonBehaviour<UIController>, IPopups
{
    public SceneObject backgroundLayer = null!, lowerContentLayer = null!, contentLayer = null!, popupLayer = null!, loadingLayer = null!;

    public readonly List<Behaviour> uiList = [];

    /// <summary>The canvas in its own units: 375 wide, and as high as the window is.</summary>
    public static Vector2 ScreenSize
        => HasInstance ? Instance.rect.GetSize() : BaseUIController.HasInstance ? BaseUIController.Instance.screenSize
            : new(Common.targetScreenWidth, Common.targetScreenHeight);

    public override void Initialise()
    {
        Device.Current.FocusChanged += OnFocus;
        Device.Current.CannotOpen += TellNoBrowser;
        Device.Current.CannotPick += TellNoDialog;
    }

    protected override void Destroyed()
    {
        Device.Current.FocusChanged -= OnFocus;
        Device.Current.CannotOpen -= TellNoBrowser;
        Device.Current.CannotPick -= TellNoDialog;
        base.Destroyed();
    }

    protected override void Frame()
    {
        KeyButton.Listen();
        ArrowKeys.Scroll();
    }

    /// <summary>The player may have come by pressing a reminder.</summary>
    static void OnFocus(bool hasFocus) { if (hasFocus) LocalNotificationService.CheckLocalNotification(); }

    static void TellNoBrowser() => ToastUI.Instance.Show("no_browser".Tr(), 4);
    static void TellNoDialog() => ToastUI.Instance.Show("no_picture_dialog".Tr(), 4);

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

    /// <summary>Others may have come since it was made. What lies below all pages keeps its order.</summary>
    internal void PutOnTop(SceneObject screen)
    {
        if (screen.parent is { } container && (container == contentLayer || container == popupLayer) && container.children[^1] != screen)
            screen.SetParent(container);
    }

    public void Remove(Behaviour screen) => uiList.Remove(screen);
    public void TurnOnAllLayer() { }

    // ---- popups: one screen of each kind, and a second message above an open one

    PopupUI IPopups.popup => PopupUI.Instance;
    TextPopupUI IPopups.textPopup => TextPopupUI.Instance;
    CenterPopupUI IPopups.centerPopup => CenterPopupUI.Instance;

    PopupUI IPopups.popupAbove
    {
        get
        {
            PopupUI.Forget();
            return PopupUI.Instance;
        }
    }
}
