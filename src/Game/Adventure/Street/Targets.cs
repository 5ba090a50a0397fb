using System.Numerics;

namespace Streetlore;

/// <summary>Tells what comes into a cup or through a ring.</summary>
public sealed class ThrowItemDetector : Behaviour, ITrigger
{
    Action<Collider>? react;
    public void Setup(Action<Collider> reaction) => react = reaction;
    void ITrigger.TriggerEnter(Collider other) => react?.Invoke(other);

    /// <summary>The thrown item that a collider belongs to.</summary>
    public static PickingItem? ItemOf(Collider other) => other.body?.owner.Get<PickingItem>();
}

/// <summary>What most targets share: they stand where they are put, and go for good.</summary>
public abstract class StandingTarget : EntertainmentElement
{
    public override void Setup(int ideaPoint, int angle)
    {
        _ideaPoint = ideaPoint;
        RegisterElement();
    }

    public override void Dead()
    {
        base.Dead();
        owner.Destroy();
    }

    /// <summary>Somebody taps what wants a throw or a shot: the items at hand shake.</summary>
    public void TapOnMe(Vector3 tapPos) => Hud.Root?.OnClickedWithShootingProps();
}

/// <summary>A giant cup. Straight in is perfect, over the edge is still excellent.</summary>
public sealed class CoffeeCup : StandingTarget
{
    public Collider itemDetect = null!, outerShell = null!;

    public override void Setup(int ideaPoint, int angle)
    {
        base.Setup(ideaPoint, angle);
        itemDetect.owner.GetOrAdd<ThrowItemDetector>().Setup(OnSomethingIn);
    }

    public void OnSomethingIn(Collider other)
    {
        if (ThrowItemDetector.ItemOf(other) is { } item)
            GetPointAndEnd(item.alreadyHitSomething ? Type.excellent : Type.perfect, other.owner.worldPosition);
    }
}

/// <summary>A ring to throw through: the nearer the middle, the better.</summary>
public sealed class DreamCatcher : StandingTarget
{
    const float PayAfter = 0.2f;

    public Collider itemDetect = null!, outerShell = null!;
    public float perfectDistance = 0.3f;
    bool _isCaught;

    public override void Setup(int ideaPoint, int angle)
    {
        base.Setup(ideaPoint, angle);
        _isCaught = false;
        itemDetect.owner.GetOrAdd<ThrowItemDetector>().Setup(OnSomethingIn);
        outerShell.owner.GetOrAdd<TapReactor>().React += TapOnMe;
    }

    /// <summary>One item counts, however many follow it.</summary>
    public void OnSomethingIn(Collider other)
    {
        if (_isCaught || ThrowItemDetector.ItemOf(other) is null) return;
        _isCaught = true;
        var place = other.owner.worldPosition;
        myGetPointType = Vector3.Distance(place, itemDetect.owner.worldPosition) < perfectDistance ? Type.perfect : Type.excellent;
        Host.Current.Delay(PayAfter, () => { if (this.IsAlive()) GetPointAndEnd(place); });
    }

    public void GetPointAndEnd(Vector3 position) => GetPointAndEnd(myGetPointType, position);
}

/// <summary>Flies by. To hit it at all is perfect.</summary>
public sealed class PaperAirplane : StandingTarget
{
    public Collider collider = null!;

    public override void Setup(int ideaPoint, int angle)
    {
        base.Setup(ideaPoint, angle);
        collider.owner.GetOrAdd<ShootReactor>().React += OnBulletHit;
        collider.owner.GetOrAdd<BurstReactor>().React += OnBulletHit;
        collider.owner.GetOrAdd<TapReactor>().React += TapOnMe;
    }

    public void OnBulletHit(NervousBullet bullet, Vector3 hitPos) => GetPointAndEnd(Type.perfect, hitPos);
}

/// <summary>A flight of planes.</summary>
public sealed class PaperAirplaneEE : EntertainmentElement
{
    public List<PaperAirplane> planeList = [];

    public override void Setup(int ideaPoint, int angle)
    {
        foreach (var plane in planeList)
        {
            plane.owner.angles = new(0, angle, 0);
            plane.Setup(ideaPoint, 0);
        }
    }

    public override int GetPossibleMaxPoint() => planeList.Sum(plane => plane.GetPossibleMaxPoint());
}

/// <summary>Dozes until somebody nudges it, best in the middle.</summary>
public sealed class TelevisionTarget : StandingTarget
{
    public Collider hitDetect = null!;
    public HitDistanceCheck checkPerformance = null!;

    public override void Setup(int ideaPoint, int angle)
    {
        base.Setup(ideaPoint, angle);
        hitDetect.owner.GetOrAdd<ShootReactor>().React += OnBulletHit;
    }

    public void OnBulletHit(NervousBullet bullet, Vector3 hitPos) => GetPointAndEnd((Type)checkPerformance.GetPerformance(hitPos), hitPos);
}

/// <summary>Plays a little scene for each good shot before it pays, and has only so many points to give.</summary>
public sealed class SimpleShootTarget : EntertainmentElement
{
    public SceneObject ReactorObject = null!, IdealPointSpawnPoint = null!;
    public int TotalPoints = 1;
    public Animator? TargetAnimator;
    public string SuccessAnimationTrigger = "", EndAnimationTrigger = "", BroadcastMessage_Action = "", BroadcastMessage_End = "";
    public float SuccessAnimationTime, EndAnimationTime;

    public override void Setup(int ideaPoint, int angle)
    {
        _ideaPoint = ideaPoint;
        ReactorObject.Get<AttributeShootReactor>()?.Setup(OnSuccessAction, null);
    }

    public override int GetPossibleMaxPoint() => TotalPoints;

    public void OnSuccessAction()
    {
        if (TotalPoints <= 0) return;
        TotalPoints -= _ideaPoint;
        Perform(SuccessAnimationTrigger, BroadcastMessage_Action, SuccessAnimationTime, OnEndAction);
    }

    public void OnEndAction() => Perform(EndAnimationTrigger, BroadcastMessage_End, EndAnimationTime, OnGetPoint);

    void Perform(string trigger, string message, float seconds, Action next)
    {
        if (trigger != "") TargetAnimator?.SetTrigger(trigger);
        Host.Current.Delay(seconds, () => { if (this.IsAlive()) next(); });
        SendBroadcastMessage(message);
    }

    public void OnGetPoint() => GetPoint();
    public void GetPoint() => PayAndStay(IdealPointSpawnPoint.worldPosition);
    public void SendBroadcastMessage(string msg) { if (msg != "") flagBroadCastMessage.Send("BroadcastMessageFromPropPart", msg); }
}

/// <summary>Goes along with another thing, on the axes that it is told.</summary>
public sealed class TargetFollow : Behaviour
{
    public SceneObject? _target;
    public bool _isFollowX, _isFollowY, _isFollowZ;

    protected override void Frame()
    {
        if (!_target.IsAlive()) return;
        var (own, to) = (owner.worldPosition, _target.worldPosition);
        owner.worldPosition = new(_isFollowX ? to.X : own.X, _isFollowY ? to.Y : own.Y, _isFollowZ ? to.Z : own.Z);
    }
}
