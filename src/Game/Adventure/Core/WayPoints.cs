/*
 * Moves the player between the standing points of an adventure, either along splines after a tap
 * on a way or straight to a point named by a button. A WayPoint makes its entity in its first
 * frame, and sSetupWayPoint can then subscribe the ways to taps, switch the points off and turn
 * the starting one on. Both kinds of movement share cWayPointMover, which holds the current point
 * and whether a move is running. A separate system compares the points with the camera's direction
 * and offers the focused one in the battle controls.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>A place in an adventure where the player may stand, with the ways that lead on from it.</summary>
public sealed class WayPoint : Behaviour
{
    /// <summary>
    /// Counts on for as long as the program runs and is not set back between scenes, so a new point
    /// does not take the key of an older one.
    /// </summary>
    static int _count;
    public static readonly Dictionary<int, cWayPoint> allWayPointComponent = [];

    /// <summary>The player starts here.</summary>
    public bool startPoint;
    public List<WayPointsConnect> connects = [];
    public int ID { get; private set; }
    /// <summary>
    /// Null until FirstFrame has run; a ride that ends here stores this component as the current
    /// point.
    /// </summary>
    public cWayPoint Component { get; private set; } = null!;

    protected override void Created() => ID = _count++;

    protected override void FirstFrame()
    {
        var entity = Pool.AddEntity("WayPoint");
        Component = allWayPointComponent[ID] = entity.AddComponent<cWayPoint>();
        Component.myWayPoint = this;
        entity.AddComponent<cObject>().sceneObject = owner;
        entity.AddComponent<cTransform>().position.Set(owner.worldPosition);
        owner.Add<EntityLinker>().Link(entity);
    }

    protected override void Destroyed() => allWayPointComponent.Remove(ID);

    /// <summary>
    /// Call it once, after FirstFrame: a second call would subscribe the ways to their triggers
    /// again.
    /// </summary>
    public void Setup()
    {
        foreach (var way in connects) way.Setup();
        TurnOff();
    }

    public void TurnOn()
    {
        owner.SetActive(true);
        TurnOnConnectOnly();
    }

    public void TurnOff()
    {
        owner.SetActive(false);
        TurnOffConnectOnly();
    }

    /// <summary>
    /// These two leave the point's own object as it is, so a departing ride can take away the
    /// triggers at once and the point itself only on arrival.
    /// </summary>
    public void TurnOnConnectOnly() { foreach (var way in connects) way.TryTurnOnConnectionTrigger(); }
    public void TurnOffConnectOnly() { foreach (var way in connects) way.TurnOffConnectionTrigger(); }

    public void DisplayPredictLine() { foreach (var way in connects) way.DisplayPredictLine(); }
}

/// <summary>A way from one standing point to another. Its mark can be tapped while the player stands at its start.</summary>
public sealed class WayPointsConnect : Behaviour
{
    public WayPoint targetWayPoints = null!;
    public Collider triggerObject = null!;
    public List<SplineFollower> splineList = [];
    /// <summary>
    /// The initialiser belongs to the last name only, so _locked starts as false.
    /// </summary>
    public bool _locked, IsUsingWaypointLine = true;
    public List<string> broadCastOnMoveStart = [], broadCastOnMoveComplete = [];
    /// <summary>
    /// Remembers what the point last asked for, so that Unlock can show the trigger at once if the
    /// player already stands here.
    /// </summary>
    bool _wayPointOn;

    public void Setup() => triggerObject.owner.GetOrAdd<TapReactor>().React += RequestTriggerWaypointMovement;
    public void RequestTriggerWaypointMovement(Vector3 tapPos) => OnTriggerMovement();
    /// <summary>
    /// A tap during a move is dropped. The routine is started on the player, since the point being
    /// left is switched off before the routine ends.
    /// </summary>
    public void OnTriggerMovement() { if (!cWayPointMover.Instance.Moving) PlayerInAdventure.Instance.StartRoutine(MoveFollowPaths()); }

    /// <summary>
    /// Needs both conditions: a locked way at a point that is turned on stays hidden, and Unlock
    /// then makes it appear without another TurnOn.
    /// </summary>
    public void UpdateTriggerOnOff() => triggerObject.owner.SetActive(_wayPointOn && !_locked);
    public void TryTurnOnConnectionTrigger() => Turn(true);
    public void TurnOffConnectionTrigger() => Turn(false);

    void Turn(bool on)
    {
        _wayPointOn = on;
        UpdateTriggerOnOff();
    }

    public void Unlock()
    {
        _locked = false;
        UpdateTriggerOnOff();
    }

    /// <summary>
    /// Looks for a line under the parent of each spline piece and draws it again if there is one.
    /// Otherwise a new one is loaded there and drawn when loading completes, which may be after
    /// this method has returned.
    /// </summary>
    public void DisplayPredictLine()
    {
        if (!IsUsingWaypointLine) return;
        foreach (var piece in splineList)
            if (piece.owner.parent?.FirstWithin<WayPointLine>() is { } line) line.DrawLines();
            else Scenes.Instantiate("WayPointLine", piece.owner.parent).Completed += load => load.made?.Get<WayPointLine>()?.DrawLines();
    }

    static void Say(List<string> words) { foreach (var word in words) flagBroadCastMessage.Send("BroadCastFromWayPoint", word); }

    /// <summary>
    /// The followers advance by themselves; this routine copies their position to the player once a
    /// frame until each piece reaches 1. It needs a current point to start from.
    /// </summary>
    IEnumerator MoveFollowPaths()
    {
        var (mover, body) = (cWayPointMover.Instance, PlayerInAdventure.Instance.owner);
        mover.Moving = true;
        var from = mover.CurrentWayPoint!.myWayPoint;
        from.TurnOffConnectOnly();
        Say(broadCastOnMoveStart);
        foreach (var piece in splineList)
        {
            // A piece that was ridden before would still stand at its end, and the loop below
            // would skip it.
            piece.Restart(0);
            while (piece.percent < 1)
            {
                body.worldPosition = piece.owner.worldPosition;
                yield return null;
            }
        }
        // From here to the end there is no yield, so other code doesn't see a half-finished
        // arrival. The flag falls before the new triggers appear, so they can be tapped at once.
        mover.Moving = false;
        from.TurnOff();
        mover.CurrentWayPoint = targetWayPoints.Component;
        // The last copy was made before the piece reached 1, so the player is set exactly on the
        // target. With no spline pieces this is the whole move.
        body.worldPosition = targetWayPoints.owner.worldPosition;
        targetWayPoints.TurnOn();
        Say(broadCastOnMoveComplete);
    }
}

/// <summary>Dots along a way, on the ground.</summary>
public sealed class WayPointLine : Behaviour
{
    public Spline? splineComputer;
    public int sampleRate = 10;
    public float lineWidth = 0.15f, lineOffsetY = 0.01f;
    public Ribbon lineRenderer = null!;
    public SceneObject? marker;

    /// <summary>
    /// Neighbouring segments share their end sample. With 4 points and a rate of 10 the count is 10
    /// * 3 - 4 + 2 = 28, and the step over 0 to 1 is 1/27, so the last sample falls on the end.
    /// Without a spline the result is empty.
    /// </summary>
    public Vector3[] GetPositionsFromSpline(double from, double to)
    {
        splineComputer ??= TouchManager.Above<Spline>(owner);
        if (splineComputer is not { } way) return [];
        if (sampleRate < 1) sampleRate = way.sampleRate;
        var count = Math.Max(0, sampleRate * (way.points.Count - 1) - way.points.Count + 2);
        // With a single sample the divisor would be 0 and the infinite step times index 0 would
        // not be a number.
        var step = (to - from) / Math.Max(1, count - 1);
        return [.. Enumerable.Range(0, count).Select(i => way.PointAtPercent((float)(from + step * i)))];
    }

    public void DrawLines()
    {
        // Raised a little along Y, so that the line does not lie in the ground itself.
        var points = Array.ConvertAll(GetPositionsFromSpline(0, 1), point => point + Vector3.UnitY * lineOffsetY);
        marker?.SetActive(points.Length > 0);
        if (points.Length > 0 && marker is not null) marker.worldPosition = points[^1];
        (lineRenderer.inWorld, lineRenderer.widths) = (true, [lineWidth]);
        lineRenderer.Set(points);
    }
}

/// <summary>Where a scene lists its points, for those who build it.</summary>
public sealed class WayPointsContainner : SingletonBehaviour<WayPointsContainner> { public List<WayPoint> wayPoints = []; }

public sealed class cWayPoint : ECS_Component { public WayPoint myWayPoint = null!; }

public sealed class cWayPointMover : ECS_SingleComponent<cWayPointMover>
{
    /// <summary>
    /// During a spline ride the current point is still the one being left; during a straight walk
    /// it is already the goal.
    /// </summary>
    public cWayPoint? CurrentFocusWayPoint, CurrentWayPoint;
    public bool Moving;
}

public sealed class sSetupWayPoint : ECS_Systems
{
    public override void Excute()
    {
        var mover = cPlayer.Instance.AddComponent<cWayPointMover>();
        mover.CurrentFocusWayPoint = mover.CurrentWayPoint = null;
        mover.Moving = false;
        foreach (var one in Pool.GetAccessComponentList<cWayPoint>().ToArray())
        {
            var point = one.myWayPoint;
            point.Setup();
            if (!point.startPoint) continue;
            // If several points are marked as start, the last one in the list wins and the one
            // before it is turned off again.
            mover.CurrentWayPoint?.myWayPoint.TurnOff();
            mover.CurrentWayPoint = one;
            PlayerInAdventure.Instance.owner.worldPosition = point.owner.worldPosition;
            // Only the turn about the vertical axis is taken over, so a tilted point does not tilt
            // the view.
            AdventurePlayerCameraController.Here?.SetLockingDirection(new(0, SceneObject.Angles(point.owner.worldRotation).Y, 0));
            point.TurnOn();
        }
        Hud.Root?.TellCompleteSetup();
    }
}

public sealed class sPostSetupWayPoint : ECS_Systems
{
    public override void Excute() { foreach (var one in Pool.Each<cWayPoint>()) one.myWayPoint.DisplayPredictLine(); }
}

/// <summary>Walks the player straight to the point that a button has named. Scenes that offer such buttons add it to a group.</summary>
public sealed class sMoveToWayPoint : ECS_Systems
{
    const float Speed = 5, Near = 0.5f;

    public override void Excute()
    {
        var mover = cWayPointMover.Instance;
        var wishes = Pool.GetAccessComponentList<flagMoveToWayPoint>();
        // When several wishes wait, the last one counts. Releasing them all afterwards keeps the
        // same wish from starting the walk again at the next run.
        if (wishes.Count > 0)
        {
            mover.CurrentWayPoint = wishes[^1].wp;
            mover.CurrentFocusWayPoint = null;
            mover.Moving = true;
            // Walks over a copy, because the body hides the very components that are listed.
            foreach (var point in Pool.GetAccessComponentList<cWayPoint>().ToArray())
            {
                point.myWayPoint.owner.SetActive(false);
                point.Entity.Hide<cWayPoint>();
            }
            Pool.ReleaseAllEntityWithComponent<flagMoveToWayPoint>();
        }
        if (!mover.Moving || mover.CurrentWayPoint is not { } goal) return;
        var body = cPlayer.Instance.CharacterController!.owner;
        body.worldPosition = Smooth.Towards(body.worldPosition, goal.myWayPoint.owner.worldPosition, Speed * Host.Current.delta);
        // Height is left out: a player 0.4 away on the ground has arrived even if the goal lies 2
        // higher. The walk ends there without a jump onto the point.
        mover.Moving = ((goal.myWayPoint.owner.worldPosition - body.worldPosition) with { Y = 0 }).Length() >= Near;
    }
}

/// <summary>Knows at which point the player looks.</summary>
public sealed class sSearchFocusWayPoint : ECS_Systems
{
    /// <summary>The cosine of about 18 degrees.</summary>
    const float InView = 0.95f;

    public override void Excute()
    {
        if (!MainCamera.HasInstance) return;
        var (mover, eye) = (cWayPointMover.Instance, MainCamera.Instance.owner);
        // Gives 1 for a point straight ahead and 0 for one at a right angle to the view.
        float Facing(cWayPoint point) => Vector3.Dot(eye.forward, (point.myWayPoint.owner.worldPosition - eye.worldPosition).Unit());

        var best = InView;
        if (mover.CurrentFocusWayPoint is { } last && (best = Facing(last)) < InView) TurnOffFocusEvent(mover);
        foreach (var point in Pool.Each<cWayPoint>())
        {
            // A rival must face the eye strictly better than the best so far: against a focus at
            // 0.97, a point at 0.98 takes over and one at 0.97 does not.
            if (point == mover.CurrentFocusWayPoint || Facing(point) is var facing && facing <= best) continue;
            TurnOffFocusEvent(mover);
            TurnOnFocusEven(mover, point);
            best = facing;
        }
    }

    static BattleControl? Control => BattleUI.Here?.battleControl;

    /// <summary>
    /// Does nothing without a focus, so callers need not check and the display is not taken down
    /// twice.
    /// </summary>
    static void TurnOffFocusEvent(cWayPointMover mover)
    {
        if (mover.CurrentFocusWayPoint is null) return;
        mover.CurrentFocusWayPoint = null;
        Control?.UnDisplayMoveToWayPoint();
    }

    static void TurnOnFocusEven(cWayPointMover mover, cWayPoint wp)
    {
        mover.CurrentFocusWayPoint = wp;
        Control?.DisplayMoveToWayPoint(wp);
    }
}
