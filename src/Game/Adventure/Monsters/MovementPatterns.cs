/*
 * Moves monsters by step functions: a Request method stores its goal and calls Begin, and from
 * then on Frame runs that function until it is cleared or replaced. _step is the place within the
 * pattern, and attackable tells the monster's scripts when to strike. The flyer also has a height
 * over the ground, adjusted apart from its pattern, while the ghost has three ways to approach a
 * point. AStarMonsterFlyer leaves the way to the path finder and switches that height adjustment
 * on and off. Setup has to come before a request, as it supplies the normal speed.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>How a monster moves that does not simply walk: its scripts ask for a movement and see when it may attack.</summary>
public abstract class MonsterMovementPattern : Behaviour
{
    const float TurnSpeed = 270;

    /// <summary>
    /// Static, so one call holds up the patterns of all monsters until Resume. Only Frame looks at
    /// it.
    /// </summary>
    public static bool GamePause { get; private set; }
    public static void Pause() => GamePause = true;
    public static void Resume() => GamePause = false;

    /// <summary>What flying things count as ground.</summary>
    protected const int GroundMask = 1 << (int)Layer.Ground | 1 << (int)Layer.GoogleMapFloor | 1 << (int)Layer.HighGround;

    protected Action<float>? _currentPattern;
    protected float Acceletrate, currentSpeed, NormalSpeed;
    protected bool patternTracing;
    /// <summary>
    /// Counts from 1, and what a number means depends on the pattern that runs.
    /// </summary>
    protected int _step;
    protected Vector3 _fixPointPosition;
    protected SceneObject? _fixPointFaceTarget;

    public bool attackable { get; protected set; }

    protected Vector3 Here { get => owner.worldPosition; set => owner.worldPosition = value; }
    /// <summary>
    /// A thing that is missing or gone counts as the world's origin, so the patterns need no null
    /// checks of their own.
    /// </summary>
    protected static Vector3 Of(SceneObject? thing) => thing.IsAlive() ? thing.worldPosition : default;

    public virtual MonsterMovementPattern Setup(MonsterCore core)
    {
        patternTracing = false;
        Acceletrate = 2;
        // Without a mover the speed is 1.
        NormalSpeed = core.aStarMonsterMover?.maxSpeed ?? 1;
        return this;
    }

    protected override void Frame() { if (!GamePause) OnUpdate(Host.Current.delta); }
    public virtual void OnUpdate(float dt) { if (patternTracing) _currentPattern?.Invoke(dt); }

    /// <summary>
    /// Changes only the function. Begin is what also resets the step, the speed and attackable, so
    /// a new movement should start there.
    /// </summary>
    public void SetMovementPatternLogic(Action<float> step) => _currentPattern = step;
    public void ClearMovementPattern() => _currentPattern = null;

    /// <param name="upDownLock">Stays level.</param>
    public void LookToward(float dt, Vector3 lookAtPos, bool upDownLock)
    {
        var way = lookAtPos - Here;
        if (upDownLock) way.Y = 0;
        // At most 270 degrees a second: a frame of 0.02 seconds turns it by up to 5.4.
        owner.TurnTowards(way, TurnSpeed * dt);
    }

    protected void Begin(Action<float> pattern)
    {
        patternTracing = true;
        attackable = false;
        currentSpeed = NormalSpeed;
        _step = 1;
        SetMovementPatternLogic(pattern);
    }

    /// <summary>
    /// The step is not cut to the distance left and may carry it past the point. Callers therefore
    /// count it as arrived a little before, within the way it flies in 0.2 or 0.3 seconds.
    /// </summary>
    protected void FlyTo(Vector3 point, float step) => Here += (point - Here).Unit() * step;
}

/// <summary>Hovers, circles, waits at a point, or dives.</summary>
public sealed class FlyingMonsterMovementPattern : MonsterMovementPattern
{
    public enum FlyingPattern { No, OrbitMove, StrikeMove }

    public float heightAdjustSpeed = 1, maxHeight = 3, minHeight = 1.5f, minKeepHeightTime = 1, maxKeepHeightTime = 3;
    public float _strikeAwayDistance = 3, _strikeAwayRotateDegree = 10;

    float _orbitAngleSpeed, _orbitDistance, _currentOrbitAngle, keepHeightTime, _strikeShootDistance, _standbyTimeCount;
    Vector3 _strikeFromPos, _strikeAwayDir;
    SceneObject? _orbitTarget, _strikeTarget;
    Action? _strikeCallBack;

    public bool heightAdjustOnMovement { get; private set; }
    /// <summary>
    /// Measured from the ground below, not a world coordinate; Hover adds the two.
    /// </summary>
    public float currentHeight { get; private set; }
    public float targetHeight { get; private set; }

    public override MonsterMovementPattern Setup(MonsterCore core)
    {
        base.Setup(core);
        targetHeight = currentHeight = Chance.Range(minHeight, maxHeight);
        Hover();
        heightAdjustOnMovement = false;
        return this;
    }

    public float GetCurrentGroundY()
        => Physics.Raycast(new(Here + Vector3.UnitY, -Vector3.UnitY), out var hit, 1000, GroundMask) ? hit.point.Y : 0;

    // ---- its height

    public void SetHeight(float height) => targetHeight = height;
    /// <summary>
    /// A time of 0 makes the next update draw a new height at once.
    /// </summary>
    public void StartHeightAdjust() => (heightAdjustOnMovement, keepHeightTime) = (true, 0);

    public void StopHeightAdjust()
    {
        if (heightAdjustOnMovement) Hover();                // it may have come to rest on the ground of its path
        (heightAdjustOnMovement, keepHeightTime) = (false, 0);
    }

    void Hover() => Here = Here with { Y = GetCurrentGroundY() + currentHeight };

    public override void OnUpdate(float dt)
    {
        // The pattern goes first. While the height is being adjusted, Hover then replaces whatever
        // Y the pattern has set.
        base.OnUpdate(dt);
        if (!heightAdjustOnMovement) return;
        // The time runs whether or not the height was reached, so a new goal may come while it is
        // still climbing.
        if (keepHeightTime <= 0)
        {
            targetHeight = Chance.Range(minHeight, maxHeight);
            keepHeightTime = Chance.Range(minKeepHeightTime, maxKeepHeightTime);
        }
        keepHeightTime -= dt;
        var step = heightAdjustSpeed * dt;
        // Moves by at most one step and lands exactly on the goal: from 1.50 to 1.51 with a step
        // of 0.02 ends at 1.51.
        currentHeight += Math.Clamp(targetHeight - currentHeight, -step, step);
        Hover();
    }

    public void StopMovementPattern()
    {
        (attackable, _step) = (false, 1);
        ClearMovementPattern();
    }

    // ---- to a point

    public void RequestMoveToFixPointAndFaceTarget(Vector3 toPosition, SceneObject faceTarget)
    {
        (_fixPointPosition, _fixPointFaceTarget) = (toPosition, faceTarget);
        Begin(FixPoint);
    }

    void FixPoint(float dt)
    {
        // Once it has arrived it stays in place and only keeps turning to the target.
        if (_step > 1) LookToward(dt, Of(_fixPointFaceTarget), false);
        else if (Vector3.Distance(Here, _fixPointPosition) > currentSpeed * 0.3f)
        {
            LookToward(dt, _fixPointPosition, false);
            FlyTo(_fixPointPosition, currentSpeed * dt);
        }
        else (_step, attackable) = (2, true);
    }

    // ---- around somebody

    public void RequestOrbitMovement(float keepDistance, float angleSpeed, SceneObject orbitTarget)
    {
        (_orbitTarget, _orbitAngleSpeed, _orbitDistance) = (orbitTarget, angleSpeed, keepDistance);
        var way = Here - Of(orbitTarget);
        // Starts from the side on which it already is, so that it need not cross the middle.
        // Degrees from +Z towards +X: a way of (3, 0, 0) gives 90.
        _currentOrbitAngle = MathF.Atan2(way.X, way.Z) * 180 / MathF.PI;
        Begin(Orbit);
    }

    void Orbit(float dt)
    {
        var middle = Of(_orbitTarget);
        if (_step == 1)
        {
            // The point on the circle at its own side, worked out anew in each frame because the
            // target may move.
            var goal = middle + MathVog.AngleToVector3(_currentOrbitAngle) * _orbitDistance + new Vector3(0, currentHeight, 0);
            if (Vector3.Distance(Here, goal) <= currentSpeed * 0.3f) _step = 2;
            else
            {
                var step = (goal - Here).Unit() * currentSpeed * dt;
                Here += step;
                LookToward(dt, Here + step, true);
            }
            return;
        }
        // From here on the radius is the actual level distance, not _orbitDistance, so it circles
        // without a jump from where it arrived. Its height is left as it is.
        var far = ((Here - middle) with { Y = 0 }).Length();
        _currentOrbitAngle += _orbitAngleSpeed * dt;
        Here = (middle + MathVog.AngleToVector3(_currentOrbitAngle) * far) with { Y = Here.Y };
        LookToward(dt, middle, true);
        attackable = true;
    }

    // ---- down on somebody

    public void RequestStrikeMovement(
        float strikeSpeed, float strikeFromHeight, Action callBack, SceneObject strikeTarget, float shootDistance)
    {
        _strikeTarget = strikeTarget;
        _strikeShootDistance = shootDistance;
        _strikeCallBack = callBack;
        var target = Of(strikeTarget);
        // A start 20 to 30 away on its own side of the target. The height is a world coordinate
        // that replaces the Y of that point.
        _strikeFromPos = (target + (Here - target).Unit() * Chance.Range(20, 30f)) with { Y = strikeFromHeight };
        Begin(Strike);
    }

    /// <summary>Straight down, its back to the target.</summary>
    Quaternion NoseDown()
    {
        var away = ((Here - Of(_strikeTarget)) with { Y = 0 }).Unit();
        // Right above the target there is no level direction to take, so it keeps the rotation it
        // has.
        return away == default ? owner.worldRotation : SceneObject.Towards(away) * SceneObject.Turn(new(90, 0, 0));
    }

    void Strike(float dt)
    {
        var target = Of(_strikeTarget);
        switch (_step)
        {
            case 1:                                         // up to where it begins
                LookToward(dt, _strikeFromPos, false);
                FlyTo(_strikeFromPos, currentSpeed * dt);
                if (Vector3.Distance(Here, _strikeFromPos) < currentSpeed * 0.2f) (_standbyTimeCount, _step) = (0, 2);
                break;
            case 2:                                         // it stops, and looks down
                // Brakes three times as hard as it speeds up: with Acceletrate 2 it loses 6 a
                // second, so a speed of 3 is gone in half a second. The wait starts only when it
                // stands still.
                if (currentSpeed > 0)
                {
                    currentSpeed = MathF.Max(0, currentSpeed - 3 * Acceletrate * dt);
                    break;
                }
                _standbyTimeCount += dt;
                owner.worldRotation = Directions.RotateTowards(owner.worldRotation, NoseDown(), 180 * dt);
                if (_standbyTimeCount > 1) _step = 3;
                break;
            case 3:                                         // it falls
                owner.worldRotation = NoseDown();
                // It starts from 0 and gains up to about twice the normal speed; with a normal
                // speed of 3 and Acceletrate 2 that takes about 3 seconds.
                if (currentSpeed < 2 * NormalSpeed) currentSpeed += Acceletrate * dt;
                Here -= Vector3.UnitY * currentSpeed * dt;
                // Compares with the ground under it, so the dive ends at its usual height on
                // slopes as well.
                if (Here.Y < GetCurrentGroundY() + currentHeight) _step = 4;
                break;
            case 4:                                         // low over the ground
                var aim = target + new Vector3(0, currentHeight, 0);
                LookToward(dt, aim, false);
                FlyTo(aim, currentSpeed * dt);
                var far = Vector3.Distance(Here, aim);
                // Stays true until it turns away. The shooting distance must exceed
                // _strikeAwayDistance, for otherwise attackable is set and taken back in the same
                // frame and no script sees it.
                if (far < _strikeShootDistance) attackable = true;
                if (far >= _strikeAwayDistance) break;
                // Drawn once, before the step changes: one part ahead and two to the side, which
                // is about 63 degrees off its course.
                _strikeAwayDir = ((owner.forward + owner.right * (Chance.Range(0, 1f) > 0.5f ? 2 : -2)) with { Y = 0 }).Unit();
                (attackable, _step) = (false, 5);
                break;
            case 5:                                         // past it, and round
                // Slows down no further than the normal speed, so that it gets clear of the
                // target. Only beyond 1.5 times _strikeAwayDistance, 4.5 with the default, does
                // the branch below brake it to a halt while it turns back.
                if (currentSpeed > NormalSpeed) currentSpeed -= Acceletrate * dt;
                if (Vector3.Distance(Here, target) <= 1.5f * _strikeAwayDistance) owner.LookAlong(_strikeAwayDir);
                else if (currentSpeed > 0)
                {
                    LookToward(dt, target, false);
                    currentSpeed -= Acceletrate * dt;
                }
                // Flies on in the direction once drawn, even while it already turns to the target.
                Here += _strikeAwayDir * MathF.Max(0, currentSpeed) * dt;
                if (currentSpeed <= 0) (currentSpeed, _step) = (0, 6);
                break;
            default:
                owner.LookAlong(target - Here);
                // Called in each frame of this last step, so the callback must bear being called
                // repeatedly.
                _strikeCallBack?.Invoke();                  // until whoever asked takes over
                break;
        }
    }
}

/// <summary>Waits, cries out, and comes.</summary>
public sealed class GhostMonsterMovementPattern : MonsterMovementPattern
{
    public enum FlyingPattern { No, OrbitMove, StrikeMove }

    /// <summary>
    /// Names of animator parameters, which have to match the animator letter by letter.
    /// </summary>
    const string Scream = "Scream", Runing = "Runing";

    /// <summary>From how far it runs, how long it waits, and how far from its point it stops.</summary>
    public float maxCount = 5, maxTime = 3, maxDistance = 2;
    /// <summary>0 goes by time, 1 by distance, 2 jumps behind its point.</summary>
    public int movePatternIndex;
    public bool fixBackPointBool;
    public Animator? ani;

    /// <summary>
    /// Runs down while the ghost waits. Below 1 it screams, and below 0 it comes, except in
    /// ToTheBack, which jumps from 1 on.
    /// </summary>
    float timer;
    /// <summary>
    /// Holds a position, not a direction: the point behind the goal, as seen from where the first
    /// ToTheBack step began.
    /// </summary>
    Vector3 fixMoveDir;
    bool _fixBackPointBool = true;

    protected override void Created() => timer = maxTime;

    public void RequestMoveToFixPointAndFaceTarget(Vector3 toPosition, SceneObject faceTarget)
    {
        (_fixPointPosition, _fixPointFaceTarget) = (toPosition, faceTarget);
        // Any other index keeps the pattern that is set; if there is none, the point is stored but
        // nothing begins.
        Action<float>? pattern = movePatternIndex switch { 0 => ByTime, 1 => ByDistance, 2 => ToTheBack, _ => _currentPattern };
        if (pattern is not null) Begin(pattern);
    }

    void Show(bool screams, bool runs)
    {
        ani?.SetBool(Scream, screams);
        ani?.SetBool(Runing, runs);
    }

    void Arrive() => (_step, attackable) = (2, true);

    float Far => Vector3.Distance(Here, _fixPointPosition);

    /// <summary>Whether it still has a way to go.</summary>
    bool IsComing(float dt)
    {
        if (_step > 1)
        {
            LookToward(dt, Of(_fixPointFaceTarget), true);
            return false;
        }
        // With maxDistance 2 and speed 1 it still comes at 2.5 from the point and has arrived at
        // 2.2. The step and attackable change here, so the patterns need only return on false.
        if (Far - maxDistance > currentSpeed * 0.3f) return true;
        Arrive();
        return false;
    }

    void ByTime(float dt)
    {
        if (!IsComing(dt)) return;
        LookToward(dt, _fixPointPosition, true);
        timer -= dt;
        // With maxTime 3 it faces its point for 2 seconds, screams from then on, and moves at
        // double speed once the third is over.
        Show(timer < 1, true);
        if (timer < 0) FlyTo(_fixPointPosition, 2 * currentSpeed * dt);
    }

    void ByDistance(float dt)
    {
        if (!IsComing(dt)) return;
        timer -= dt;
        Show(timer < 1, Far > maxCount);
        if (timer >= 0) return;
        LookToward(dt, _fixPointPosition, true);
        // Beyond maxCount it runs at double speed and nearer it walks: with maxCount 5, double at
        // 8 and single at 4. Show uses the same limit, so legs and speed agree.
        FlyTo(_fixPointPosition, (Far > maxCount ? 2 : 1) * currentSpeed * dt);
    }

    void ToTheBack(float dt)
    {
        // On the line from the ghost through the point and maxDistance beyond it: from z 0 with
        // the point at z 10 and a distance of 2, that is z 12.
        Vector3 Behind() => _fixPointPosition + (_fixPointPosition - Here).Unit() * maxDistance;
        if (_fixBackPointBool) (fixMoveDir, _fixBackPointBool) = (Behind(), false);
        if (_step > 1)
        {
            LookToward(dt, Of(_fixPointFaceTarget), true);
            return;
        }
        LookToward(dt, _fixPointPosition, true);
        timer -= dt;
        if (timer >= 1) return;
        // Measured before the jump, since Far depends on where the ghost stands.
        var before = Far;
        Here = fixBackPointBool ? fixMoveDir : Behind();
        Show(true, maxCount < before);
        // It may attack only when the last second is over, not right after the jump.
        if (timer <= 0) Arrive();
    }
}

/// <summary>A path below, and its own height above it.</summary>
public sealed class AStarMonsterFlyer : AStarMonsterMover
{
    FlyingMonsterMovementPattern? _flyingMovementPattern;
    Vector3 _flyDestination;

    public override void Setup(mMoverFactor factor, cUnit unit)
    {
        base.Setup(factor, unit);
        // Looked up once, so the pattern must already be on the owner. Without one it moves like a
        // plain path follower.
        _flyingMovementPattern = owner.Get<FlyingMonsterMovementPattern>();
    }

    public override void CallMove(Vector3 targetPosition)
    {
        // Whatever base.CallMove writes to the mind's targetPosition is undone afterwards; the
        // point of this call is kept in _flyDestination instead.
        var kept = monsterMind?.targetPosition;
        base.CallMove(targetPosition);
        if (monsterMind is not null) monsterMind.targetPosition = kept!.Value;
        _flyDestination = targetPosition;
        _flyingMovementPattern?.StartHeightAdjust();
    }

    public override void CallStop()
    {
        base.CallStop();
        // Comes after the base has stopped, so that the final hover is taken at the place where it
        // rests.
        _flyingMovementPattern?.StopHeightAdjust();
    }
}
