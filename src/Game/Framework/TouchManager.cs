using System.Numerics;

namespace Streetlore;

/// <summary>Something in the scene that answers fingers.</summary>
public class ClickReactObject : Behaviour
{
    public Action<GenericTouch>? OnClick, OnLongPress, OnDrag, OnTouchBegan, OnTouchEnded, OnTouching;
}

/// <summary>The same on a canvas.</summary>
public class ClickReactUIObject : ClickReactObject;

/// <summary>One finger from its touching down to its lifting.</summary>
public sealed class GenericTouch
{
    public const float tapTime = 0.3f, dragDistance = 50;

    public GenericTouch(Vector2 position, Vector2 deltaPosition, int fingerId)
    {
        (this.position, startPosition, this.deltaPosition, this.fingerId) = (position, position, deltaPosition, fingerId);
        var ui = TouchManager.GetPointerOverUiObject(position);
        isUiElement = ui is not null;
        startReactObject = reactObject = ui is null ? TouchManager.Instance.Raycast(position) : ReactOf(ui);
        if (isUiElement && TouchManager.ReachesThroughUi?.Invoke(position) is { } below)
        {
            startReactObject = reactObject = below;
            isUiElement = false;
        }
    }

    public Vector2 position { get; private set; }
    public Vector2 deltaPosition { get; private set; }
    public Vector2 startPosition { get; }
    public int fingerId { get; }
    /// <summary>It came down on the canvas, and stays with what lies there.</summary>
    public bool isUiElement { get; }
    public float touchTime { get; private set; }
    /// <summary>The squared movements of all frames, added up.</summary>
    public double totalDistance { get; private set; }
    public ClickReactObject? startReactObject { get; }
    public ClickReactObject? reactObject { get; private set; }
    public bool cancelled { get; private set; }
    public bool isTouchBegan, isTouchMoved, isTouchEnded;
    public readonly Dictionary<string, object> customData = [];

    public bool isDragged => totalDistance > dragDistance;
    public bool isLongPress => touchTime > tapTime;

    /// <summary>Someone has taken the finger over: what lies under it neither clicks nor drags any more.</summary>
    public void Cancel() => cancelled = true;

    public void UpdateData(Vector2 position, Vector2 deltaPosition, float deltaTime)
    {
        (this.position, this.deltaPosition) = (position, deltaPosition);
        touchTime += deltaTime;
        totalDistance += deltaPosition.LengthSquared();
        if (!isUiElement) reactObject = TouchManager.Instance.Raycast(position);
        else if (TouchManager.GetPointerOverUiObject(position) is { } ui) reactObject = ReactOf(ui);
    }

    static ClickReactObject? ReactOf(SceneObject ui)
    {
        for (SceneObject? thing = ui; thing is not null; thing = thing.parent)
            if (thing.Get<ClickReactUIObject>() is { } react) return react;
        return null;
    }
}

/// <summary>Follows the fingers, and tells the scene and the things under them what they do.</summary>
[RunsFirst]
public sealed class TouchManager : SingletonBehaviour<TouchManager>
{
    /// <summary>Layers whose things answer touches: 5, 10, 17 and 22.</summary>
    const int Touchable = 4326432;

    public Action<GenericTouch>? OnTouchBegan, OnTouchMoved, OnTouchMovedUI, OnTouchEnded;
    public readonly List<GenericTouch> touches = [];

    /// <summary>What a finger on a canvas that only watches may reach in the world behind it.</summary>
    public static Func<Vector2, ClickReactObject?>? ReachesThroughUi;

    public static int GetTouchCount() => Host.Current.fingers.touches.Count;
    public static bool IsHitUi(Vector2 touchPosition) => GetPointerOverUiObject(touchPosition) is not null;
    public static SceneObject? GetPointerOverUiObject(Vector2 position) => Canvas.Under(position);
    public GenericTouch? GetTouchByFingerId(int fingerId) => touches.Find(touch => touch.fingerId == fingerId);

    public ClickReactObject? Raycast(Vector2 position)
    {
        if (Camera.Main is { } eye && Physics.Raycast(eye.RayThrough(position), out var hit, float.PositiveInfinity, Touchable))
            for (var thing = hit.collider.owner; thing is not null; thing = thing.parent)
                if (thing.Get<ClickReactObject>() is { } react) return react;
        return null;
    }

    protected override void Frame()
    {
        var fingers = Host.Current.fingers.touches;
        touches.RemoveAll(touch => !Exists(fingers, touch.fingerId));           // a finger that went without a word
        for (var i = 0; i < fingers.Count; i++) Follow(fingers[i]);
    }

    static bool Exists(IReadOnlyList<Finger> fingers, int id)
    {
        for (var i = 0; i < fingers.Count; i++)
            if (fingers[i].id == id) return true;
        return false;
    }

    void Follow(Finger finger)
    {
        var touch = GetTouchByFingerId(finger.id);
        if (touch is not null && finger.phase == TouchPhase.Began)
        {
            touches.Remove(touch);
            touch = null;
        }
        if (touch is not null) Live(touch.startReactObject)?.OnTouching?.Invoke(touch);
        switch (finger.phase)
        {
            case TouchPhase.Began: Begin(finger); break;
            case TouchPhase.Moved or TouchPhase.Stationary: if (touch is not null) Move(touch, finger); break;
            default: if (touch is not null) End(touch, finger); break;
        }
    }

    void Begin(Finger finger)
    {
        var touch = new GenericTouch(finger.position, finger.delta, finger.id) { isTouchBegan = true };
        touches.Add(touch);
        if (!touch.isUiElement) OnTouchBegan?.Invoke(touch);
        Live(touch.reactObject)?.OnTouchBegan?.Invoke(touch);
        Live(touch.startReactObject)?.OnTouching?.Invoke(touch);
    }

    void Move(GenericTouch touch, Finger finger)
    {
        if (touch.cancelled)
        {
            Live(touch.startReactObject)?.OnTouching?.Invoke(touch);
            return;
        }
        (touch.isTouchBegan, touch.isTouchMoved) = (false, true);
        touch.UpdateData(finger.position, finger.delta, Host.Current.delta);
        if (!touch.isUiElement) OnTouchMoved?.Invoke(touch);
        OnTouchMovedUI?.Invoke(touch);
        if (touch.isDragged) Live(touch.startReactObject)?.OnDrag?.Invoke(touch);
        if (!touch.isDragged && touch.isLongPress && IsStillThere(touch)) touch.startReactObject!.OnLongPress?.Invoke(touch);
    }

    void End(GenericTouch touch, Finger finger)
    {
        touches.Remove(touch);
        if (touch.cancelled) return;
        touch.UpdateData(finger.position, finger.delta, Host.Current.delta);
        (touch.isTouchBegan, touch.isTouchMoved, touch.isTouchEnded) = (false, false, true);
        if (touch.isDragged) Live(touch.startReactObject)?.OnDrag?.Invoke(touch);
        if (!touch.isUiElement) OnTouchEnded?.Invoke(touch);
        Live(touch.startReactObject)?.OnTouchEnded?.Invoke(touch);
        Live(touch.startReactObject)?.OnTouching?.Invoke(touch);
        if (!touch.isDragged && !touch.isLongPress && IsStillThere(touch)) touch.startReactObject!.OnClick?.Invoke(touch);
    }

    static bool IsStillThere(GenericTouch touch) => Live(touch.startReactObject) is { } start && touch.reactObject == start;
    static ClickReactObject? Live(ClickReactObject? react) => react.IsAlive() ? react : null;
}
