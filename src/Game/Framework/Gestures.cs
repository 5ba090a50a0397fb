using System.Numerics;

namespace Streetlore;

/// <summary>What the first finger does in an adventure: tells a short tap on nothing from a drag.</summary>
public sealed class cGestureTrace : ECS_SingleComponent<cGestureTrace>
{
    public const float ShotTapTime = 0.2f;

    /// <summary>Also listens to taps that hit nothing.</summary>
    public bool isActive;
    public float touchTime;
    public bool isTouching, isDragged;
    public Vector2 startPos;

    public bool IsShortTap => touchTime is > 0 and < ShotTapTime && !isDragged;
    /// <summary>Also when the finger lifts in the very next frame, and has had no time yet.</summary>
    public bool IsTap => IsShortTap || isTouching && touchTime == 0;
}

public sealed class cPlayerAdventureInput : ECS_SingleComponent<cPlayerAdventureInput>
{
    /// <summary>The player holds the main action of an item.</summary>
    public bool onTapMainAction;

    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        onTapMainAction = false;
    }
}

public sealed class sSetupGestureTrace : ECS_Systems
{
    public override void Excute()
    {
        var trace = Pool.AddEntity("GestureTrace").AddComponent<cGestureTrace>();
        (trace.touchTime, trace.isTouching, trace.isDragged) = (0, false, false);
        Pool.AddEntity("PlayerInput").AddComponent<cPlayerAdventureInput>();
    }
}

public sealed class sGestureTrace_FPS : ECS_Systems
{
    /// <summary>Of the screen's width: farther is a drag.</summary>
    const float Drag = 1 / 20f;

    public override void Excute()
    {
        if (!cGestureTrace.HasInstance) return;
        var trace = cGestureTrace.Instance;
        var fingers = Device.Current.fingers.touches;
        if (fingers.Count == 0)
        {
            if (trace.isTouching) (trace.isTouching, trace.touchTime) = (false, 0);
        }
        else if (!trace.isTouching)
            (trace.isTouching, trace.isDragged, trace.touchTime, trace.startPos) = (true, false, 0, fingers[0].position);
        else
        {
            trace.touchTime += Host.Current.delta;
            if (Vector2.Distance(trace.startPos, fingers[0].position) > Device.Current.size.X * Drag) trace.isDragged = true;
        }
    }
}
