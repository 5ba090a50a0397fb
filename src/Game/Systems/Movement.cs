/*
 * Moves entities in fixed steps of logic and lets their scene objects follow smoothly. sMove
 * advances the position in cTransform by direction, speed and logic time; sSmoothMove then draws
 * the object towards that position by the time of the frame, without changing the position itself.
 */
using System.Numerics;

namespace VogTools.Movement;

/// <summary>Moves a transform straight on. Hidden, it rests.</summary>
public sealed class cMove : ECS_Component
{
    public cTransform cT = null!;
    public cObject cG = null!;
    /// <summary>One unit long.</summary>
    public IntVector moveDir = null!;
    public float moveSpeed;
    public Vector3 smoothVelocity;
    public IntVector lastPosition = null!;
    public float movedDistance;

    /// <summary>
    /// Takes fresh vectors for each life, as OnRelease gives them back. The other fields keep the
    /// values of the last life until whoever adds the component sets them.
    /// </summary>
    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        (moveDir, lastPosition) = (IntVector.Gen(), IntVector.Gen());
    }

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        moveDir.Release();
        lastPosition.Release();
    }
}

public sealed class sMove : ECS_Systems
{
    public override void Excute()
    {
        foreach (var move in Pool.Each<cMove>()) Step(move);
    }

    static void Step(cMove move)
    {
        var speed = move.moveDir * move.moveSpeed;
        var step = speed * GameDefine.logicTime;
        // Has to come before the Add below, which changes the position in place.
        move.lastPosition.Set(move.cT.position);
        move.movedDistance = step.Magnitude;
        move.cT.position.Add(step);
        speed.Release();
        step.Release();
    }
}

/// <summary>Lets what is seen glide between the steps of the logic.</summary>
public sealed class sSmoothMove : ECS_Systems
{
    public override void Excute()
    {
        foreach (var move in Pool.Each<cMove>())
        {
            // The scene object may be gone while its entity still lives.
            if (!move.cG.sceneObject.IsAlive()) continue;
            var thing = move.cG.sceneObject;
            // The velocity is kept in the component, as the next frame's smoothing goes on from
            // it.
            thing.worldPosition = Smooth.Follow(thing.worldPosition, IntEngine.Vector3(move.cT.position), ref move.smoothVelocity,
                GameDefine.logicTime, Host.Current.delta);
        }
    }
}
