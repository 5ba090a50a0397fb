using System.Numerics;

namespace Streetlore;

/// <summary>Something in the scene that answers fingers.</summary>
public class ClickReactObject : Behaviour
{
    public Action<GenericTouch>? OnClick, OnLongPress, OnDrag, OnTouchBegan, OnTouchEnded, OnTouching;
}

/// <summary>Lets something on a canvas be pressed as things of the world are.</summary>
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
        startReactObject = reactObject = ui is null ? TouchManager.Instance.Raycast(position) : TouchManager.Above<ClickReactUIObject>(ui);
        if (!isUiElement || belowScreen?.Invoke(position) is not { } building) return;
        startReactObject = reactObject = building;
        isUiElement = false;
    }

    /// <summary>What may be pressed although a screen lies over it; set by whoever shows such a screen.</summary>
    public static Func<Vector2, ClickReactObject?>? belowScreen;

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
    /// <summary>Lifted or taken away: nothing more comes of it.</summary>
    public bool isOver => isTouchEnded || cancelled;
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
        else if (TouchManager.GetPointerOverUiObject(position) is { } ui) reactObject = TouchManager.Above<ClickReactUIObject>(ui);
    }
}

/// <summary>Follows the fingers, and tells the scene and the things under them what they do.</summary>
[RunsFirst]
public sealed class TouchManager : SingletonBehaviour<TouchManager>
{
    /// <summary>What answers touches in the world.</summary>
    const int Touchable = 1 << (int)Layer.React | 1 << (int)Layer.MapFlying | 1 << (int)Layer.GoogleMapStructure | 1 << (int)Layer.Zone;

    Camera? _camera;

    /// <summary>Fingers that did not come down on the canvas; <see cref="OnTouchMovedUI"/> hears of all that move or rest.</summary>
    public Action<GenericTouch>? OnTouchBegan, OnTouchMoved, OnTouchMovedUI, OnTouchEnded;
    public readonly List<GenericTouch> touches = [];

    public static int GetTouchCount() => Device.Current.fingers.touches.Count;
    public static bool IsHitUi(Vector2 touchPosition) => GetPointerOverUiObject(touchPosition) is not null;
    public static SceneObject? GetPointerOverUiObject(Vector2 position) => Canvas.Under(position);

    public GenericTouch? GetTouchByFingerId(int fingerId)
    {
        foreach (var touch in touches)
            if (touch.fingerId == fingerId) return touch;
        return null;
    }

    public ClickReactObject? Raycast(Vector2 position)
    {
        // One that serves all scenes has no eye of its own and looks through theirs.
        if ((_camera ?? Camera.Main) is not { } eye || !eye.IsAlive()) return null;
        return Physics.Raycast(eye.RayThrough(position), out var hit, float.PositiveInfinity, Touchable)
            ? Above<ClickReactObject>(hit.owner) : null;
    }

    /// <summary>The nearest one that a part belongs to.</summary>
    internal static T? Above<T>(SceneObject? thing) where T : class
    {
        for (; thing is not null; thing = thing.parent)
            if (thing.Get<T>() is { } react) return react;
        return null;
    }

    protected override void FirstFrame() => _camera = owner.Get<Camera>();

    /// <summary>Switched off, it would never hear that a finger is lifted.</summary>
    protected override void Disabled()
    {
        while (touches.Count > 0) Lose(touches[^1]);
    }

    /// <summary>Whoever follows a finger that goes without being lifted hears so, once.</summary>
    void Lose(GenericTouch touch)
    {
        touches.Remove(touch);
        touch.Cancel();
        Live(touch.startReactObject)?.OnTouching?.Invoke(touch);
    }

    protected override void Frame()
    {
        var fingers = Device.Current.fingers.touches;
        while (FindLost(fingers) is { } lost) Lose(lost);
        for (var i = 0; i < fingers.Count; i++)
        {
            try { Follow(fingers[i]); }
            catch (Exception e) { Log.Error($"{path}: what a finger did failed", e); }
        }
    }

    GenericTouch? FindLost(IReadOnlyList<Finger> fingers)
    {
        foreach (var touch in touches)
            if (!Exists(fingers, touch.fingerId)) return touch;
        return null;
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
        if (finger.phase == TouchPhase.Began)
        {
            if (touch is not null) Lose(touch);
            Begin(finger);
            return;
        }
        if (touch is null) return;
        Live(touch.startReactObject)?.OnTouching?.Invoke(touch);
        if (finger.phase is TouchPhase.Moved or TouchPhase.Stationary) Move(touch, finger);
        else End(touch, finger);
    }

    void Begin(Finger finger)
    {
        var touch = new GenericTouch(finger.position, finger.delta, finger.id) { isTouchBegan = true };
        if (finger.isOfWheel || Canvas.wasStrayPress) touch.Cancel();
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
        else if (touch.isLongPress) StillUnder(touch)?.OnLongPress?.Invoke(touch);
    }

    void End(GenericTouch touch, Finger finger)
    {
        if (!touch.cancelled)
        {
            touch.UpdateData(finger.position, finger.delta, Host.Current.delta);
            (touch.isTouchBegan, touch.isTouchMoved, touch.isTouchEnded) = (false, false, true);
            if (touch.isDragged) Live(touch.startReactObject)?.OnDrag?.Invoke(touch);
            if (!touch.isUiElement) OnTouchEnded?.Invoke(touch);
            Live(touch.startReactObject)?.OnTouchEnded?.Invoke(touch);
            Live(touch.startReactObject)?.OnTouching?.Invoke(touch);
            if (!touch.isDragged && !touch.isLongPress) StillUnder(touch)?.OnClick?.Invoke(touch);
        }
        touches.Remove(touch);
    }

    /// <summary>Where the finger came down, if it is there again or still.</summary>
    static ClickReactObject? StillUnder(GenericTouch touch)
        => touch.reactObject == touch.startReactObject ? Live(touch.startReactObject) : null;
    static ClickReactObject? Live(ClickReactObject? react) => react.IsAlive() ? react : null;
}
