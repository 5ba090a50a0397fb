using System.Numerics;

namespace Streetlore;

/// <summary>Something that fingers do on the world. Whoever wants to know listens to its <see cref="StateUpdated"/>.</summary>
public abstract class Gesture
{
    public enum State { Possible, Executing, Ended }

    public State state { get; private set; }
    public Action<Gesture>? StateUpdated;

    /// <param name="fingers">All that take part in this frame, also those that have just lifted.</param>
    internal abstract void Follow(List<Finger> fingers);

    protected void Tell(State now)
    {
        if (now == State.Possible && state == State.Possible) return;
        state = now;
        StateUpdated?.Invoke(this);
    }
}

/// <summary>Several fingers that move together.</summary>
public sealed class PanGesture : Gesture
{
    public int minimumNumberOfTouches = 2;
    /// <summary>Pixels since it last told of itself.</summary>
    public Vector2 delta { get; private set; }

    internal override void Follow(List<Finger> fingers)
    {
        delta = default;
        foreach (var finger in fingers) delta += finger.delta / fingers.Count;
        if (fingers.Count < minimumNumberOfTouches) Tell(State.Possible);
        else if (delta != default) Tell(State.Executing);
    }
}

/// <summary>Two fingers that spread or close.</summary>
public sealed class ScaleGesture : Gesture
{
    float _apart;

    /// <summary>How far apart they are, in parts of what it was before: above 1 they spread.</summary>
    public float scaleMultiplier { get; private set; } = 1;

    internal override void Follow(List<Finger> fingers)
    {
        var (before, now) = (_apart, fingers.Count == 2 ? Vector2.Distance(fingers[0].position, fingers[1].position) : 0);
        (_apart, scaleMultiplier) = (now, before > 1 && now > 1 ? now / before : 1);
        if (now == 0) Tell(State.Possible);
        else if (scaleMultiplier != 1) Tell(State.Executing);
    }
}

/// <summary>One finger, soon gone and hardly moved.</summary>
public sealed class TapGesture : Gesture
{
    const float Patience = 0.4f, Reach = 12;

    float _held, _way;
    bool _isAlone;

    internal override void Follow(List<Finger> fingers)
    {
        if (fingers is not [var finger])
        {
            _isAlone = false;
            return;
        }
        if (finger.phase == TouchPhase.Began) (_held, _way, _isAlone) = (0, 0, true);
        _held += Host.Current.delta;
        _way += finger.delta.Length();
        if (finger.phase != TouchPhase.Ended || !_isAlone || _held > Patience || _way > Reach) return;
        Tell(State.Ended);
        Tell(State.Possible);
    }
}

/// <summary>
/// Tells gestures of the fingers that are theirs: those that came down on the world, or on something that lets them pass.
/// </summary>
public sealed class GestureLayer : Behaviour
{
    readonly List<Gesture> _gestures = [];
    readonly List<Finger> _fingers = [];
    readonly HashSet<int> _taken = [];

    /// <summary>Whether something on the canvas keeps the finger that came down on it; none for the usual, which is yes.</summary>
    public Func<SceneObject, bool?>? captureGestureHandler;

    public T Register<T>(T gesture, Action<Gesture> updated) where T : Gesture
    {
        gesture.StateUpdated += updated;
        _gestures.Add(gesture);
        return gesture;
    }

    /// <summary>By its name: "PassThrough…" never keeps a finger, "NoPass…" always does.</summary>
    public static bool? CapturesByName(SceneObject thing)
        => thing.name.StartsWith("PassThrough", StringComparison.Ordinal) ? false
            : thing.name.StartsWith("NoPass", StringComparison.Ordinal) ? true : null;

    protected override void Frame()
    {
        _fingers.Clear();
        foreach (var finger in Device.Current.fingers.touches)
        {
            if (finger.phase == TouchPhase.Began && IsCaptured(finger.position)) _taken.Add(finger.id);
            if (!_taken.Contains(finger.id)) _fingers.Add(finger);
            else if (finger.phase >= TouchPhase.Ended) _taken.Remove(finger.id);
        }
        foreach (var gesture in _gestures) gesture.Follow(_fingers);
    }

    bool IsCaptured(Vector2 at) => TouchManager.GetPointerOverUiObject(at) is { } thing && (captureGestureHandler?.Invoke(thing) ?? true);
}
