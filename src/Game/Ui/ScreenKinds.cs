using System.Numerics;

namespace Streetlore;

/// <summary>A screen whose panel swells a little as it comes and goes.</summary>
public abstract class BasePopupUI<T> : BaseUI<T> where T : BasePopupUI<T>
{
    public UiObject? popup;

    public override void Show(float sec)
    {
        base.Show(sec);
        Grow(0.9f, 1, sec);
    }

    public override void Hide(float sec)
    {
        if (isHiding && sec > 0) return;
        HideAndForceDestroy(sec, false);
        Grow(1, 1.1f, sec);
    }

    void Grow(float from, float to, float sec) => popup?.DoScale(new Vector3(to), sec, new Vector3(from), Ease.InOutCubic);
}

/// <summary>A screen whose panel slides up over a fading veil, and away again when it is dragged down.</summary>
public abstract class BaseSlideUpUI<T> : BaseUI<T> where T : BaseSlideUpUI<T>
{
    const float DragToClose = 30;

    public QimPanel qimPanel = null!;

    bool _leaves;

    float Below => -UIController.ScreenSize.Y;

    protected override void Created()
    {
        base.Created();
        foreach (var area in qimPanel.slideDownAreas) area.OnDrag += OnDragMenu;
    }

    public override void Show(float sec)
    {
        base.Show(0);
        _leaves = false;
        qimPanel.overlay?.DoFade(1, sec, 0);
        qimPanel.panelContent.DoMove(Vector2.Zero, sec, new Vector2(0, Below), Ease.InOutCubic);
    }

    public override void Hide(float sec)
    {
        if (_leaves && sec > 0) return;                     // a second press would begin it anew
        _leaves = true;
        qimPanel.overlay?.DoFade(0, sec, 1);
        qimPanel.panelContent.DoMove(new Vector2(0, Below), sec, Vector2.Zero, Ease.InOutCubic, () => HideAndForceDestroy(0, false));
        if (sec <= 0) HideAndForceDestroy(0, false);
    }

    public void OnDragMenu(GenericTouch touch)
    {
        if (touch.cancelled || touch.startPosition.Y - touch.position.Y <= DragToClose * Canvas.Main!.pixelsPerUnit) return;
        touch.Cancel();
        Hide(0.3f);
    }
}

/// <summary>A screen that looks at the time about once a second while it is fully visible.</summary>
public abstract class BaseUIWithIntervalUpdate<T> : BaseUI<T> where T : BaseUIWithIntervalUpdate<T>
{
    public float time { get; private set; }

    protected override void Frame()
    {
        if (!isActive) return;
        time += Host.Current.delta;
        if (time <= 1) return;
        time = 0;
        IntervalUpdate();
    }

    public virtual void IntervalUpdate() { }
}
