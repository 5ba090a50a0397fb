/*
 * Keeps a body wandering in a loop. TriggerMove asks the mover for a random point, and both
 * arrival and the timeout lead to EndMove, which starts a routine that rests and then calls
 * TriggerMove again. Nothing walks until TriggerMove is first called, and without a mover the loop
 * ends there.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Walks somewhere, has a rest, and walks on, for as long as there is a home.</summary>
public abstract class HomeWalker : Behaviour
{
    public PropMove? mover;
    public Animator? ani;
    public float movementSpeed = 3, maxMovementTime = 20, minMoveDistance = 3, moveDistanceCount = 3;
    float _moveTimeCount;
    bool _inMove;

    public void Setup() { if (mover is not null && ani is not null) mover.SetMovementPresent(ani); }

    public void TriggerMove()
    {
        if (mover is null) return;
        (_moveTimeCount, _inMove) = (0, true);
        mover.CallMove(GetAnRandomMovePoint(), movementSpeed, OnMoveToTargetRandomEndPoint);
    }

    public Vector3 GetAnRandomMovePoint() => mover!.SomewhereAround(minMoveDistance, moveDistanceCount);

    protected override void Frame() => OnUpdate(Host.Current.delta);

    /// <summary>Who does not arrive gives up after a while.</summary>
    public void OnUpdate(float deltaTime)
    {
        if (!_inMove || PathFollower.isPaused) return;
        _moveTimeCount += deltaTime;
        // With the default of 20, a walk is broken off in the first frame that takes the sum above
        // 20; paused frames add nothing.
        if (_moveTimeCount > maxMovementTime) CallStopMove();
    }

    public void CallStopMove()
    {
        mover?.CallStop();
        EndMove();
    }

    public void OnMoveToTargetRandomEndPoint() => EndMove();

    public void EndMove()
    {
        // Cleared before the rest begins, so that resting does not count towards the timeout.
        _inMove = false;
        StartRoutine(Move());
    }

    IEnumerator Move()
    {
        yield return Wait.Seconds(Chance.Next(5));
        TriggerMove();
    }
}
