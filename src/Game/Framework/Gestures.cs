using System.Numerics;

namespace Streetlore;

/// <summary>What the first finger does in an adventure: tells a short tap on nothing from a drag.</summary>
public sealed class cGestureTrace : ECS_SingleComponent<cGestureTrace>
{
    public const float ShotTapTime = 0.2f;

    /// <summary>Taps that hit nothing count, too.</summary>
    public bool isActive;
    public float touchTime;
    /// <summary>In which the finger was seen again after it came down.</summary>
    public int frames;
    public bool isTouching, isDragged;
    public Vector2 startPos;

    public bool IsShortTap => touchTime is > 0 and < ShotTapTime && !isDragged;
    /// <summary>Nobody can be quicker than two frames, however long they take.</summary>
    public bool IsTap => IsShortTap || isTouching && !isDragged && frames < 2;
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
        {
            (trace.isTouching, trace.isDragged, trace.startPos) = (true, false, fingers[0].position);
            (trace.touchTime, trace.frames) = (0, 0);
        }
        else
        {
            (trace.touchTime, trace.frames) = (trace.touchTime + Host.Current.delta, trace.frames + 1);
            if (Vector2.Distance(trace.startPos, fingers[0].position) > Device.Current.size.X * Drag) trace.isDragged = true;
        }
    }
}
