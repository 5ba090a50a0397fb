using System.Numerics;

namespace Streetlore;

/// <summary>An arrow on the screen for a place where the player may go: it turns to where that lies.</summary>
public sealed class WayPointButton : Behaviour
{
    const float ShrinkBehind = 0.4f;

    public Button? _btn;
    public SceneObject? _impossibleMoveDisplay, _possibleMoveDisplay, _currentWayPointDisplay;

    WayPointMoveController _controller = null!;
    public cWayPoint _wp { get; private set; } = null!;

    public void Link(cWayPoint wayPoint, WayPointMoveController controller)
    {
        (_wp, _controller) = (wayPoint, controller);
        owner.SetActive(true);
    }

    /// <summary>From now on it may be chosen.</summary>
    public void Active()
    {
        owner.SetActive(true);
        UnSetCurrentLocked();
        _controller.Link(this);
    }

    public void DeActive() => owner.SetActive(false);
    public void SetCurrentLocked() => ShowPossible(true);
    public void UnSetCurrentLocked() => ShowPossible(false);

    void ShowPossible(bool on)
    {
        _possibleMoveDisplay?.SetActive(on);
        _impossibleMoveDisplay?.SetActive(!on);
    }

    // Names that layouts may call: the locked look tells enough.
    public void SetImpossibleToMove() { }
    public void SetPossibleToMove() { }
    public void SetCurrentWayPoint() { }

    public void OnClicked() => Pool.AddEntity("MoveToWayPoint").AddComponent<flagMoveToWayPoint>().wp = _wp;

    /// <summary>Tells by how many degrees the player looks past it.</summary>
    public float UpdateDirection(Vector3 playerPosition, Vector3 lookDirection)
    {
        var angle = MathVog.ClosetAngle_xz((_wp.myWayPoint.owner.worldPosition - playerPosition).Unit(), lookDirection);
        owner.angles = new(0, 0, -angle);
        owner.scale = new(1 - ShrinkBehind * MathF.Min(MathF.Abs(angle) / 180, 1));
        return angle;
    }
}

/// <summary>Somebody wants to walk there.</summary>
public sealed class flagMoveToWayPoint : ECS_Signal { public cWayPoint wp = null!; }

/// <summary>Chooses the arrow that points closest to straight ahead; the move button leads there.</summary>
public sealed class WayPointMoveController : SingletonBehaviour<WayPointMoveController>
{
    const float MostDegrees = 10;

    public WayPointButton wayPointButton = null!;
    public SceneObject verticalList = null!;
    public Button btn = null!;

    static readonly List<WayPointButton> ActivingPointer = [];
    WayPointButton? _currentActiveWayPoint;

    public void AssignWayPoint(cWayPoint wayPoint)
    {
        var arrow = wayPointButton.owner.Clone(verticalList).Get<WayPointButton>()!;
        arrow.Link(wayPoint, this);
        arrow.DeActive();
    }

    public void Link(WayPointButton arrow) => ActivingPointer.Add(arrow);
    public void TellCompleteSetup() => UpdateAllPointerDirectionAndFindCloestOne();
    protected override void Frame() => UpdateAllPointerDirectionAndFindCloestOne();

    public void UpdateAllPointerDirectionAndFindCloestOne()
    {
        if (cPlayer.Instance?.CharacterController is not { } player || Camera.Main is not { } eye) return;
        float Away(WayPointButton arrow) => MathF.Abs(arrow.UpdateDirection(player.owner.worldPosition, eye.owner.forward));

        var best = MostDegrees;
        if (_currentActiveWayPoint is { } current && (best = Away(current)) > MostDegrees)
        {
            Choose(null);
            best = MostDegrees;
        }
        foreach (var arrow in ActivingPointer)
        {
            if (arrow == _currentActiveWayPoint || Away(arrow) is var away && away >= best) continue;
            Choose(arrow);
            best = away;
        }
        btn.interactable = _currentActiveWayPoint is not null;
    }

    void Choose(WayPointButton? arrow)
    {
        _currentActiveWayPoint?.UnSetCurrentLocked();
        _currentActiveWayPoint = arrow;
        arrow?.SetCurrentLocked();
    }

    public void ClickToMove() => _currentActiveWayPoint?.OnClicked();

    /// <summary>The arrows belong to the scene that ends, and all controllers share them.</summary>
    public void UnlinkAll()
    {
        ActivingPointer.Clear();
        _currentActiveWayPoint = null;
        btn.interactable = false;
    }
}
