using System.Numerics;

namespace Streetlore;

/// <summary>Tells what comes into a cup or through a ring.</summary>
public sealed class ThrowItemDetector : Behaviour, ITrigger
{
    Action<Collider>? react;
    public void Setup(Action<Collider> reaction) => react = reaction;
    void ITrigger.TriggerEnter(Collider other) => react?.Invoke(other);

    /// <summary>The thrown item that a collider belongs to.</summary>
    public static PickingItem? ItemOf(Collider other) => (other.body?.owner ?? other.owner).Get<PickingItem>();
}

/// <summary>Somebody taps what wants a throw: the items at hand shake.</summary>
static class TapHint
{
    public static void AddTo(SceneObject thing) => thing.Take<TapReactor>().React += _ => Hud.Root?.OnClickedWithShootingProps();
}

/// <summary>Something was hit, whatever with: where, and what the item can do.</summary>
static class AnyHit
{
    public static void AddTo(SceneObject thing, Action<Vector3, Dictionary<string, int>> react, bool alsoTaps = false)
    {
        thing.Take<ShootReactor>().React += (bullet, place) => react(place, bullet.bulletData.PickingItemData.itemAttributes);
        thing.Take<BurstReactor>().React += (bullet, place) => react(place, bullet.bulletData.PickingItemData.itemAttributes);
        thing.Take<ThrowReactor>().React += (item, place, _) => react(place, item.itemData.itemAttributes);
        if (alsoTaps) thing.Take<TapReactor>().React += place => react(place, []);
        else TapHint.AddTo(thing);
    }
}

/// <summary>A giant cup. Straight in is perfect, over the edge is still excellent.</summary>
public sealed class CoffeeCup : EntertainmentElement
{
    public SceneObject itemDetect = null!, outerShell = null!;

    public override void Setup(int ideaPoint, int angle)
    {
        base.Setup(ideaPoint, angle);
        itemDetect.Take<ThrowItemDetector>().Setup(OnSomethingIn);
        TapHint.AddTo(outerShell);
    }

    public void OnSomethingIn(Collider other)
    {
        if (ThrowItemDetector.ItemOf(other) is { } item) GetPointAndEnd(item.alreadyHitSomething ? Type.excellent : Type.perfect, itemDetect.worldPosition);
    }
}

/// <summary>A ring to throw through: the nearer the middle, the better.</summary>
public sealed class DreamCatcher : EntertainmentElement
{
    public SceneObject itemDetect = null!, outerShell = null!;
    public float perfectDistance = 0.3f;

    public override void Setup(int ideaPoint, int angle)
    {
        base.Setup(ideaPoint, angle);
        itemDetect.Take<ThrowItemDetector>().Setup(OnSomethingIn);
        TapHint.AddTo(outerShell);
    }

    public void OnSomethingIn(Collider other)
    {
        if (ThrowItemDetector.ItemOf(other) is null) return;
        var place = other.owner.worldPosition;
        var grade = Vector3.Distance(place, itemDetect.worldPosition) < perfectDistance ? Type.perfect : Type.excellent;
        Host.Current.Delay(0.2f, () => { if (this.IsAlive() && owner.isActive) GetPointAndEnd(grade, place); });
    }
}

/// <summary>Something to hit, whatever with.</summary>
public abstract class HitTarget : EntertainmentElement
{
    public SceneObject hitDetect = null!;

    public override void Setup(int ideaPoint, int angle)
    {
        base.Setup(ideaPoint, angle);
        AnyHit.AddTo(hitDetect, (place, _) => OnHit(place));
    }

    protected abstract void OnHit(Vector3 place);
}

/// <summary>Flies by. To hit it at all is perfect.</summary>
public sealed class PaperAirplane : HitTarget { protected override void OnHit(Vector3 place) => GetPerfectPointAndEnd(place); }

/// <summary>Dozes until somebody nudges it, best in the middle.</summary>
public sealed class TelevisionTarget : HitTarget
{
    public HitDistanceCheck checkPerformance = null!;
    protected override void OnHit(Vector3 place) => GetPointAndEnd((Type)checkPerformance.GetPerformance(place), place);
}
