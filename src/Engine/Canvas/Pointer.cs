using System.Numerics;

namespace Engine;

/// <summary>One finger, from its touching down on a canvas to its lifting. Points are window pixels from the lower left.</summary>
public sealed class Pointer
{
    /// <summary>Which finger; the mouse is 0.</summary>
    public int id { get; internal set; }
    public Vector2 position { get; internal set; }
    /// <summary>Its way since the last frame.</summary>
    public Vector2 delta { get; internal set; }
    /// <summary>Where it came down.</summary>
    public Vector2 start { get; internal set; }
    /// <summary>How long it has been down, in seconds.</summary>
    public float held { get; internal set; }
    /// <summary>The uppermost object on which it came down.</summary>
    public SceneObject pressed { get; internal set; } = null!;
    /// <summary>The canvas on which that lies.</summary>
    public Canvas canvas { get; internal set; } = null!;
    public bool isDragging { get; internal set; }
    /// <summary>For those who follow every small move, such as sliders: set it in <see cref="IDraggable.OnInitializePotentialDrag"/>.</summary>
    public bool dragsAtOnce;

    internal IPointerDown? down;
    internal IPointerUp? up;
    internal IPointerClick? click;
    internal IDraggable? drag;

    /// <summary>The uppermost object under it now.</summary>
    public SceneObject? over => Canvas.Under(position);
}

// A behaviour that has one of these is told what fingers do on its object, and on what lies in it unless that answers itself.

public interface IPointerDown { void OnPointerDown(Pointer pointer); }

/// <summary>The finger that came down here lifts, wherever it is by then.</summary>
public interface IPointerUp { void OnPointerUp(Pointer pointer); }

/// <summary>The finger came down and lifted here, and nothing was dragged meanwhile.</summary>
public interface IPointerClick { void OnPointerClick(Pointer pointer); }

/// <summary>The right button of a mouse came down here: tools open their menus with it.</summary>
public interface IRightClick { void OnRightClick(Vector2 pixel); }

public interface IDraggable
{
    /// <summary>The finger is down and may begin to drag.</summary>
    void OnInitializePotentialDrag(Pointer pointer) { }
    void OnBeginDrag(Pointer pointer) { }
    /// <summary>In every frame in which the finger moves.</summary>
    void OnDrag(Pointer pointer);
    void OnEndDrag(Pointer pointer) { }
}

/// <summary>Tells a template's own calls what fingers do on its object.</summary>
public sealed class PointerEvents : Behaviour, IPointerDown, IPointerUp, IPointerClick
{
    [Short("press")] public Calls onDown = new();
    [Short("release")] public Calls onUp = new();
    public Calls onClick = new();

    public void OnPointerDown(Pointer pointer) => onDown.Run();
    public void OnPointerUp(Pointer pointer) => onUp.Run();
    public void OnPointerClick(Pointer pointer) => onClick.Run();
}

/// <summary>Lets templates call something while a finger drags. Whoever moves with it asks <see cref="last"/> where it is.</summary>
public sealed class DragEvents : Behaviour, IDraggable
{
    public Calls onBeginDrag = new(), onDrag = new(), onEndDrag = new();

    public Pointer? last { get; private set; }

    public void OnBeginDrag(Pointer pointer) { last = pointer; onBeginDrag.Run(); }
    public void OnDrag(Pointer pointer) => onDrag.Run();
    public void OnEndDrag(Pointer pointer) => onEndDrag.Run();
}

/// <summary>Follows the fingers over the canvases and tells those whom it concerns.</summary>
sealed class Pointers
{
    /// <summary>A finger that has moved further than this, in canvas units, drags and no longer taps.</summary>
    const float DragDistance = 10;

    /// <summary>Seconds between the two halves of a double click, at most.</summary>
    public const float DoubleClick = 0.35f;

    readonly List<Pointer> _down = [];
    float _sincePress = DoubleClick;
    Vector2 _pressedAt;
    IPointerClick? _pressedOn;

    /// <summary>The last press was the second half of a double click, and what its first half has pressed is no longer there.</summary>
    public bool wasStray { get; private set; }

    public void Step(IReadOnlyList<Finger> fingers, float seconds)
    {
        _sincePress += seconds;
        for (var i = 0; i < fingers.Count; i++)
        {
            var finger = fingers[i];
            if (finger.isOfWheel) continue;
            if (finger.phase == TouchPhase.Began) Press(finger.id, finger.position);
            else if (finger.phase >= TouchPhase.Ended) Release(finger.id, finger.position, finger.phase == TouchPhase.Cancelled);
            else Move(finger.id, finger.position, seconds);
        }
    }

    Pointer? Find(int id)
    {
        foreach (var pointer in _down)
            if (pointer.id == id) return pointer;
        return null;
    }

    public void Press(int id, Vector2 at)
    {
        if (Find(id) is { } lost) Release(id, lost.position, true);
        var hit = Canvas.Under(at, out var canvas);
        if (Above<InputField>(hit) is null) Host.Current.keyboard.writer?.Leave();
        var click = Meant(Above<IPointerClick>(hit), at);
        if (hit is null) return;
        var pointer = new Pointer
        {
            id = id, position = at, start = at, pressed = hit, canvas = canvas!,
            down = Above<IPointerDown>(hit), up = Above<IPointerUp>(hit), click = click, drag = Above<IDraggable>(hit),
        };
        _down.Add(pointer);
        TellAll(pointer.down, pointer, static (to, pointer) => to.OnPointerDown(pointer));
        Tell(pointer.drag, pointer, static (to, pointer) => to.OnInitializePotentialDrag(pointer));
    }

    /// <summary>
    /// Many click twice where once is enough. What has come under the hand between the two, such as a button that buys, is not
    /// what they mean.
    /// </summary>
    IPointerClick? Meant(IPointerClick? found, Vector2 at)
    {
        var isSecond = _sincePress < DoubleClick && Vector2.Distance(at, _pressedAt) < DragDistance * (Canvas.Main?.pixelsPerUnit ?? 1);
        wasStray = isSecond && found != _pressedOn;
        if (wasStray) return null;
        (_sincePress, _pressedAt, _pressedOn) = (0, at, found);
        return found;
    }

    public void Move(int id, Vector2 to, float seconds)
    {
        if (Find(id) is not { } pointer) return;
        pointer.held += seconds;
        pointer.delta = to - pointer.position;
        pointer.position = to;
        if (pointer.delta == default || pointer.drag is null) return;
        if (!pointer.isDragging) BeginDrag(pointer);
        if (pointer.isDragging) Tell(pointer.drag, pointer, static (to, pointer) => to.OnDrag(pointer));
    }

    static void BeginDrag(Pointer pointer)
    {
        if (!pointer.dragsAtOnce && (pointer.position - pointer.start).Length() < DragDistance * pointer.canvas.pixelsPerUnit) return;
        pointer.isDragging = true;
        Tell(pointer.drag, pointer, static (to, pointer) => to.OnBeginDrag(pointer));
        pointer.click = null;                               // a list that moves under the finger is not a tap
        if ((pointer.up as Behaviour)?.owner != ((Behaviour)pointer.drag!).owner) Lift(pointer);
    }

    static void Lift(Pointer pointer)
    {
        TellAll(pointer.up, pointer, static (to, pointer) => to.OnPointerUp(pointer));
        pointer.up = null;
    }

    public void Release(int id, Vector2 at, bool cancelled)
    {
        if (Find(id) is not { } pointer) return;
        Move(id, at, 0);
        _down.Remove(pointer);
        Lift(pointer);
        if (!cancelled && pointer.click is { } click && Above<IPointerClick>(pointer.over) == click)
            TellAll(click, pointer, static (to, pointer) => to.OnPointerClick(pointer));
        if (!pointer.isDragging) return;
        Tell(pointer.drag, pointer, static (to, pointer) => to.OnEndDrag(pointer));
        pointer.isDragging = false;
    }

    /// <summary>Also the others on its object: a button that gives way, and one that waits for a long press; two links in one text.</summary>
    static void TellAll<T>(T? to, Pointer pointer, Action<T, Pointer> tell) where T : class
    {
        if (to is not Behaviour first || !first.IsAlive()) return;
        foreach (var behaviour in first.owner.behaviours.ToArray()) Tell(behaviour as T, pointer, tell);
    }

    /// <summary>One that has gone meanwhile is not told; one that fails keeps nobody else from his turn.</summary>
    static void Tell<T>(T? to, Pointer pointer, Action<T, Pointer> tell) where T : class
    {
        if (to is not Behaviour { isOn: true } behaviour) return;
        try { tell(to, pointer); }
        catch (Exception e) { Log.Error($"{behaviour.path}: what a finger started failed", e); }
    }

    /// <summary>The nearest behaviour of a kind on an object or around it.</summary>
    public static T? Above<T>(SceneObject? thing) where T : class
    {
        for (; thing is not null; thing = thing.parent)
            foreach (var behaviour in thing.behaviours)
                if (behaviour is T found && behaviour.isOn) return found;
        return null;
    }
}
