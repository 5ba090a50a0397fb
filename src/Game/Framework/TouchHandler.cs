/*
 * Turns one finger on the left half of the screen into a direction and a distance in inches. While
 * its stick is idle, the handler looks each frame for a finger there and hands it over, then lets
 * the stick update itself. The stick knows its finger by id alone and frees itself once the device
 * no longer lists that id.
 */
using System.Numerics;

namespace VogTools.Control;

/// <summary>A stick that floats under the thumb on the left half of the screen.</summary>
public sealed class TouchHandler : SingletonBehaviour<TouchHandler>
{
    public TouchingObject leftTouch { get; private set; } = null!;

    protected override void FirstFrame() => leftTouch = new(default);

    protected override void Frame()
    {
        var fingers = Device.Current.fingers.touches;
        // Goes by where a finger is now, not where it came down, so one that slides over from the
        // right half is taken too.
        for (var i = 0; i < fingers.Count && !leftTouch.IsUsing; i++)
            if (fingers[i].position.X < (int)Device.Current.size.X / 2) leftTouch.AssignTouch(fingers[i], 0);
        if (leftTouch.IsUsing) leftTouch.TouchUpdate();
    }
}

/// <summary>One finger on a stick whose middle trails behind it.</summary>
public sealed class TouchingObject
{
    /// <summary>In inches: the finger gets no farther from the middle.</summary>
    const float Reach = 0.4f;

    /// <summary>
    /// Distances are divided by this, so a density of zero or less is replaced by 96.
    /// </summary>
    readonly float _deviceDpi = Device.Current.dotsPerInch > 0 ? Device.Current.dotsPerInch : 96;
    int _fingerId;

    public TouchingObject(Vector2 lockCenterPos) => Init(lockCenterPos);

    public Vector2 InitPos { get; private set; }
    public Vector2 CurrentPos { get; private set; }
    /// <summary>The stick it belongs to: 0 is the left one.</summary>
    public int Side { get; private set; }
    public float holdTime { get; private set; }
    public bool IsUsing { get; private set; }
    public bool isStatic => true;
    public bool isLockCenter => false;

    public void Init(Vector2 lockCenterPos) => (InitPos, holdTime, IsUsing) = (lockCenterPos, 0, false);
    public void ReleaseTouch() => Init(default);

    public void AssignTouch(Finger theTouch, int theSide)
        => (_fingerId, Side, InitPos, CurrentPos, IsUsing) = (theTouch.id, theSide, theTouch.position, theTouch.position, true);

    public void TouchUpdate()
    {
        holdTime += Host.Current.delta;
        UpdatePosition();
        if (CheckRelease()) ReleaseTouch();
        // At 96 dots per inch, a finger 96 pixels from the middle is 1 inch away, 0.6 too far: the
        // middle follows by 57.6 pixels, leaving 0.4 inches.
        var tooFar = GetMoveDistance() - Reach;
        if (tooFar > 0) InitPos += GetMoveDirection() * tooFar * _deviceDpi;
    }

    public Vector2 GetTouchPos() => CurrentPos;
    public bool CheckRelease() => Find() is null;
    public void UpdatePosition() { if (Find() is { } finger) CurrentPos = finger.position; }

    Finger? Find()
    {
        var fingers = Device.Current.fingers.touches;
        for (var i = 0; i < fingers.Count; i++)
            if (fingers[i].id == _fingerId) return fingers[i];
        return null;
    }

    /// <summary>In inches.</summary>
    public float GetMoveDistance() => Vector2.Distance(InitPos, CurrentPos) / _deviceDpi;
    /// <summary>
    /// Zero when both points coincide, since normalising a vector without length yields NaN.
    /// </summary>
    public Vector2 GetMoveDirection()
        => Vector2.Distance(InitPos, CurrentPos) > 0.00001f ? Vector2.Normalize(CurrentPos - InitPos) : default;
}
