using System.Numerics;

namespace Streetlore;

/// <summary>Walks a part of a prop to a place, and tells when it has come there.</summary>
public sealed class PropMove : PathFollower
{
    Action? _callBackOnReach;

    public void SetMovementPresent(Animator animator) => this.animator = animator;

    public void CallMove(Vector3 targetPosition, float movementSpeed, Action? callBackOnReach)
    {
        maxSpeed = movementSpeed;
        _callBackOnReach = callBackOnReach;
        canMove = true;
        destination = targetPosition;
    }

    public void CallStop()
    {
        canMove = false;
        Stop();
    }

    /// <summary>A place in any direction, at least so far away and at most so much farther.</summary>
    public Vector3 SomewhereAround(float least, float more)
        => owner.worldPosition + new Vector3(Chance.Range(-1f, 1), 0, Chance.Range(-1f, 1)).Unit() * (least + Chance.Range(0f, 1) * more);

    public override void OnTargetReached()
    {
        base.OnTargetReached();
        CallStop();
        _callBackOnReach?.Invoke();
    }
}

/// <summary>Sets off at a word of its prop, and tells the part when it has arrived or given up.</summary>
public abstract class PropDoMove : PropPartMonoComponent
{
    public PropMove mover = null!;
    public float movementSpeed = 3, maxMovementTime = 999;
    public SceneObject? messageReactorLocation;
    public string _triggerMoveMessage = "DoMove", _stopMoveMessage = "StopMove", _doneMoveSendToPropPartMessage = "DoneMove";
    protected cPropPart part = null!;
    float _moveTimeCount;
    bool _inMove;

    /// <summary>Where to go. Null means that it stays.</summary>
    protected abstract Vector3? Target();

    public override void Setup(cPropPart partComponent)
    {
        part = partComponent;
        Answer(_triggerMoveMessage, TriggerMove);
        Answer(_stopMoveMessage, CallStopMove);
    }

    protected void Answer(string message, Action action) => part.Prop.Answer(messageReactorLocation ?? owner, message, action);

    public virtual void TriggerMove()
    {
        if (Target() is not { } place) return;
        (_moveTimeCount, _inMove) = (0, true);
        mover.CallMove(place, movementSpeed, OnMoveToTargetRandomEndPoint);
    }

    public override void OnUpdate(float deltaTime)
    {
        if (!_inMove || PathFollower.isPaused) return;
        _moveTimeCount += deltaTime;
        if (_moveTimeCount > maxMovementTime) CallStopMove();
    }

    public virtual void CallStopMove()
    {
        mover.CallStop();
        EndMove();
    }

    public virtual void OnMoveToTargetRandomEndPoint() => EndMove();

    protected void EndMove()
    {
        part.monoMessageToPart = _doneMoveSendToPropPartMessage;
        _inMove = false;
    }

    /// <summary>They stay where they are while the prop walks away from them.</summary>
    protected static void Detach(List<SceneObject> points) { foreach (var point in points) point.SetParentInPlace(null); }

    /// <summary>One of several places, not the last one again.</summary>
    protected static Vector3 GetAnFixPoint(List<SceneObject> points, ref int current)
    {
        if (points.Count == 0) return default;
        if (points.Count == 1) return points[0].worldPosition;
        var next = Chance.Next(points.Count - 1);
        current = next < current ? next : next + 1;
        return points[current].worldPosition;
    }
}

public sealed class PropDoFixPointMove : PropDoMove
{
    public List<SceneObject> fixPoints = [];
    int _currentIndex;

    public override void Setup(cPropPart partComponent)
    {
        base.Setup(partComponent);
        Detach(fixPoints);
    }

    protected override Vector3? Target() => GetAnFixPoint(fixPoints, ref _currentIndex);
}

public sealed class PropDoRandomMove : PropDoMove
{
    public float minMoveDistance = 3, moveDistanceCount = 3;

    protected override Vector3? Target() => mover.SomewhereAround(minMoveDistance, moveDistanceCount);
}
