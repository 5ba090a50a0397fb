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

    /// <summary>Where there is no manager of screens, nobody else listens.</summary>
    protected override void Frame() { if (!UIController.HasInstance) KeyButton.Listen(); }

    PopupUI IPopups.popup => Free(popups);
    PopupUI IPopups.popupAbove => Free(popups2);
    TextPopupUI IPopups.textPopup => Free(textPopups);
    CenterPopupUI IPopups.centerPopup => Free(centerPopups);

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
public class UIComponent : CustomUIObject
{
    public CanvasGroup content => canvasGroup;
}
