/*
 * Moves a creature through a chain of timed statuses until hits bring it down and it pays its
 * perfect worth. Setup hooks up the reactors and enters the first status; Frame counts the time,
 * and SetStatus sets the animation and hands a path to KeyMonsterFollowPath, which places the
 * object by the distance travelled. OnBulletHit lowers the hit points and leads through GoDie to
 * Dieing, which waits and then pays. From GoDie on, dead stops the status clock.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>A creature that goes about its day, on the ground and through the air, until it has been hit often enough.</summary>
public sealed class KeyMonster : EntertainmentElement
{
    public enum PathStartType { Closest, Random, FromStart }

    [Record]
    public sealed class Status
    {
        public string statusName = "", triggerKey = "";
        /// <summary>Seconds that it lasts at least, and that chance may add; 0 lasts for ever.</summary>
        public float time, timeCount;
        public List<string> nextStatus = [];
        public bool isFlying;
        public Spline? transitAlonePath;
        public PathStartType followType;
    }

    public Body collisionDetection = null!;
    public Animator? actor;
    public string onHitTriggerKey = "OnHit", onDeadTriggerKey = "OnDead", flyingBoolKey = "Flying", startStatusName = "";
    public List<Status> status = [];
    public int maxHp = 1;
    public float dieTime = 1;
    public KeyMonsterFollowPath? pathFollower;

    int _hp;
    float _statusTime, _statusTarget;

    public Status? currentStatus { get; private set; }
    public bool dead { get; private set; }

    public override void Setup(int ideaPoint, int angle)
    {
        _ideaPoint = ideaPoint;
        var body = collisionDetection.owner;
        body.GetOrAdd<ShootReactor>().React += OnBulletHit;
        body.GetOrAdd<BurstReactor>().React += OnBulletHit;
        body.GetOrAdd<TapReactor>().React += TapOnMe;
        RegisterElement();
        (dead, currentStatus) = (false, null);
        if (startStatusName != "") SetStatus(startStatusName);
        _hp = maxHp = Math.Max(1, maxHp);
    }

    public void SetStatus(string name)
    {
        _statusTime = 0;
        // Has to come before the new path is chosen: the stop can put the creature back at its
        // starting place, and Closest measures from where it stands.
        pathFollower?.StopFollowPath(dead);
        // A hit that the animator hasn't shown yet would otherwise carry over into the new status.
        actor?.ResetTrigger(onHitTriggerKey);
        currentStatus = status.Find(one => one.statusName == name);
        // An unknown name leaves the creature without a status, and the clock stands still until
        // SetStatus is called again.
        if (currentStatus is not { } now) return;
        actor?.SetBool(flyingBoolKey, now.isFlying);
        // A time of 5 and a timeCount of 3 give 5 to 8 seconds; when both are 0 the target is 0,
        // and UpdateStatusTime never moves on.
        _statusTarget = Chance.Range(now.time, now.time + now.timeCount);
        if (now.triggerKey != "") actor?.SetTrigger(now.triggerKey);
        if (now.transitAlonePath is { } path) SetMovePath(path, now.followType);
        else pathFollower?.ResetFollowPath();
    }

    void SetMovePath(Spline path, PathStartType followType)
    {
        pathFollower?.ChangePath(path, followType);
        pathFollower?.StartFollowPath();
    }

    protected override void Frame() { if (!dead) UpdateStatusTime(PlayTime.delta); }

    public void UpdateStatusTime(float seconds)
    {
        if (currentStatus is not { } now) return;
        _statusTime += seconds;
        if (_statusTarget > 0 && _statusTime >= _statusTarget && now.nextStatus.Count > 0) SetStatus(Chance.Of(now.nextStatus));
    }

    /// <summary>A pat on the head does nothing, and goes no further.</summary>
    public void TapOnMe(Vector3 tapPos) { }

    /// <summary>It gives up only when more was asked of it than it had.</summary>
    public void OnBulletHit(NervousBullet bullet, Vector3 hitPos)
    {
        // Below 0 it is already dying, so further hits can't start a second death. A bullet
        // without "atk" does nothing.
        if (_hp < 0 || !bullet.bulletData.PickingItemData.itemAttributes.TryGetValue("atk", out var attack)) return;
        actor?.SetTrigger(onHitTriggerKey);
        // With maxHp 1 and an attack of 1, the first hit leaves 0 and the second brings it down.
        _hp -= attack;
        if (_hp < 0) GoDie();
    }

    public void GoDie()
    {
        dead = true;
        actor?.SetTrigger(onDeadTriggerKey);
        // Passing true keeps it where it was hit, instead of back at its starting place. The path
        // has to let go before the body falls, or it would go on setting the position.
        pathFollower?.StopFollowPath(true);
        StartRoutine(Dieing());
    }

    IEnumerator Dieing()
    {
        (collisionDetection.kinematic, collisionDetection.gravity) = (false, true);
        for (var passed = 0f; passed < dieTime; passed += Host.Current.delta) yield return null;
        // The lights start where the body has fallen to. On this way SuccessEnd only deactivates
        // the creature, while Dead destroys it, too.
        GetPerfectPointAndEnd(collisionDetection.owner.worldPosition);
    }

    public override void Dead()
    {
        base.Dead();
        owner.Destroy();
    }
}

/// <summary>Carries the creature along the paths of its day.</summary>
public sealed class KeyMonsterFollowPath : Behaviour
{
    public enum EndMovingAction { DoNothing, ResetAtStartPoint }

    public SceneObject? moveObject;
    public float moveSpeed = 5;
    public PathEnd endOfPathInstruction;
    public EndMovingAction endMovingAction;

    Spline? followingPath;
    bool _moving;
    float _distanceTravelled;
    Vector3 _initRotation, _initPosition;

    SceneObject Moved => moveObject ?? owner;

    protected override void Frame() { if (_moving) MoveAllowPath(PlayTime.delta); }

    public void MoveAllowPath(float seconds)
    {
        if (followingPath is not { } path) return;
        _distanceTravelled += moveSpeed * seconds;
        Moved.worldPosition = path.PointAt(_distanceTravelled, endOfPathInstruction);
        Moved.worldRotation = path.RotationAt(_distanceTravelled, endOfPathInstruction);
    }

    public void ChangePath(Spline path, KeyMonster.PathStartType followType)
    {
        followingPath = path;
        _distanceTravelled = followType switch
        {
            KeyMonster.PathStartType.FromStart => 0,
            KeyMonster.PathStartType.Random => Chance.Range(0, path.length),
            _ => path.ClosestDistance(Moved.worldPosition),
        };
        // Puts it on the path at once, 0.05 along at speed 5. StartFollowPath records the place
        // after this, so a reset leads back to the path and not to where the creature stood
        // before.
        MoveAllowPath(0.01f);
    }

    public void StartFollowPath()
    {
        _moving = true;
        _initRotation = Moved.angles;
        _initPosition = Moved.worldPosition;
    }

    public void StopFollowPath(bool isDead)
    {
        // Without a started path there is no recorded place to go back to.
        if (!_moving) return;
        _moving = false;
        if (!isDead && endMovingAction == EndMovingAction.ResetAtStartPoint)
            (Moved.angles, Moved.worldPosition) = (_initRotation, _initPosition);
    }

    public void ResetFollowPath() => followingPath = null;
}
