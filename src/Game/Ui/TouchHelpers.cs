using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>A slot of a list that is told what fingers do on it.</summary>
public class BaseScrollRect : CustomUIObject
{
    public ClickReactUIObject? reactUIObject;

    /// <summary>Whether a drag that begins here moves the list around it.</summary>
    public bool passTouchToParent { get; set; }

    protected override void FirstFrame()
    {
        reactUIObject ??= owner.Get<ClickReactUIObject>();
        if (reactUIObject is null) return;
        reactUIObject.OnLongPress += OnLongPress;
        reactUIObject.OnDrag += OnDrag;
        reactUIObject.OnClick += OnClick;
        reactUIObject.OnTouching += OnTouching;
        reactUIObject.OnTouchEnded += OnTouchEnded;
    }

    public virtual void OnLongPress(GenericTouch touch) { }
    public virtual void OnDrag(GenericTouch touch) { }
    public virtual void OnClick(GenericTouch touch) { }
    public virtual void OnTouching(GenericTouch touch) { }
    public virtual void OnTouchEnded(GenericTouch touch) { }
}

public class CustomListItem : BaseScrollRect;

/// <summary>Fires once for a tap, and again and again while it is held.</summary>
public class OnHoldButton : CustomListItem
{
    public Calls callback = new();
    public float timePreCallback = 0.2f;

    float lastCallbackTime;

    public override void OnClick(GenericTouch touch) => callback.Run();
    public override void OnTouchEnded(GenericTouch touch) => lastCallbackTime = 0;

    public override void OnLongPress(GenericTouch touch)
    {
        if (touch.touchTime - lastCallbackTime <= timePreCallback) return;
        lastCallbackTime = touch.touchTime;
        callback.Run();
    }
}

/// <summary>Catches drags in a list and hands them to the list around it, as far as its slot lets them pass.</summary>
public class CustomScrollRect : Behaviour, IDraggable
{
    ScrollView? _parentScroll;
    BaseScrollRect? _slot;

    protected override void FirstFrame()
    {
        _parentScroll = Above(owner.parent);
        _slot = owner.Get<BaseScrollRect>();
    }

    internal static ScrollView? Above(SceneObject? thing)
    {
        for (; thing is not null; thing = thing.parent)
            if (thing.Get<ScrollView>() is { } found) return found;
        return null;
    }

    public static ScrollSnap? GetScrollSnapParent(SceneObject thing)
    {
        for (var up = thing.parent; up is not null; up = up.parent)
            if (up.Get<ScrollSnap>() is { } found) return found;
        return null;
    }

    public void OnInitializePotentialDrag(Pointer pointer) => _parentScroll?.OnInitializePotentialDrag(pointer);
    public void OnBeginDrag(Pointer pointer) => _parentScroll?.OnBeginDrag(pointer);
    public void OnEndDrag(Pointer pointer) => _parentScroll?.OnEndDrag(pointer);
    public void OnDrag(Pointer pointer) { if (_slot is { passTouchToParent: true }) _parentScroll?.OnDrag(pointer); }
}

/// <summary>A row that can be moved up and down once it has been held for a while; before that its list scrolls.</summary>
public class DraggableListItem : ScrollView, IPointerDown, IPointerUp
{
    public float longPressDuration = 0.5f;

    SceneObject? target;
    Action<Vector3>? onDrag;
    Action? onEndDrag;
    bool isPointerDown, isLongPressing, _draggingParent;
    float pointerDownTimer;

    public void Setup(SceneObject target, float longPressDuration, Action<Vector3>? onDrag, Action? onEndDrag)
        => (this.target, this.longPressDuration, this.onDrag, this.onEndDrag) = (target, longPressDuration, onDrag, onEndDrag);

    /// <summary>Rows are used again in other lists.</summary>
    ScrollView? _parentScroll => CustomScrollRect.Above(target?.parent);

    public void OnPointerDown(Pointer pointer) => (isPointerDown, pointerDownTimer) = (true, 0);
    public void OnPointerUp(Pointer pointer) => LetGo();

    protected override void Disabled()
    {
        base.Disabled();
        LetGo();
    }

    void LetGo() => (isPointerDown, isLongPressing, pointerDownTimer) = (false, false, 0);

    public void OnLongPress() => isLongPressing = true;
    public void Reset() => (isPointerDown, pointerDownTimer) = (false, 0);
    public bool IsPotentialParentDrag(Vector2 delta) => !isLongPressing;

    protected override void Frame()
    {
        if (!isPointerDown || (pointerDownTimer += Host.Current.delta) < longPressDuration) return;
        Reset();
        OnLongPress();
    }

    public override void OnInitializePotentialDrag(Pointer pointer) => _parentScroll?.OnInitializePotentialDrag(pointer);

    public override void OnBeginDrag(Pointer pointer)
    {
        _draggingParent = !isLongPressing;
        if (_draggingParent) _parentScroll?.OnBeginDrag(pointer);
    }

    public override void OnDrag(Pointer pointer)
    {
        if (_draggingParent)
        {
            _parentScroll?.OnDrag(pointer);
            return;
        }
        if (target?.rect is not { } place) return;
        onDrag?.Invoke(new(place.screenPosition, 0));
        place.screenPosition = place.screenPosition with { Y = pointer.position.Y };
    }

    public override void OnEndDrag(Pointer pointer)
    {
        if (_draggingParent) _parentScroll?.OnEndDrag(pointer);
        else onEndDrag?.Invoke();
        _draggingParent = false;
    }
}

/// <summary>Calls once when a finger has rested on it for a while.</summary>
public class LongPressUI : Behaviour, IPointerDown, IPointerUp
{
    public float longPressDuration = 0.5f;

    Action? onLongPress;
    bool isPointerDown;
    float pointerDownTimer;

    public void Setup(Action? onLongPress) => this.onLongPress = onLongPress;
    public void OnPointerDown(Pointer pointer) => (isPointerDown, pointerDownTimer) = (true, 0);
    public void OnPointerUp(Pointer pointer) => Reset();
    protected override void Disabled() => Reset();
    public void OnLongPress() => onLongPress?.Invoke();
    public void Reset() => (isPointerDown, pointerDownTimer) = (false, 0);

    protected override void Frame()
    {
        if (!isPointerDown || (pointerDownTimer += Host.Current.delta) < longPressDuration) return;
        Reset();
        OnLongPress();
    }
}

/// <summary>A list begins at its start each time it is shown.</summary>
public class ScrollToFrontWhenEnabled : Behaviour
{
    protected override void Enabled() => StartRoutine(ToFront());

    IEnumerator ToFront()
    {
        yield return null;
        if (owner.Get<ScrollView>() is { } view) view.progress = 0;
    }
}

/// <summary>Calls at once, then every so many milliseconds; after a long frame as often as it would have.</summary>
public class UpdateEveryMs : Behaviour
{
    float _interval = -1, _time;
    Action? callback;

    public void Setup(int milliseconds, Action? callback)
    {
        (_interval, this.callback) = (milliseconds / 1000f, callback);
        callback?.Invoke();
    }

    protected override void Frame()
    {
        if (_interval <= 0) return;
        for (_time += Host.Current.delta; _interval > 0 && _time >= _interval; _time -= _interval) callback?.Invoke();
    }
}
