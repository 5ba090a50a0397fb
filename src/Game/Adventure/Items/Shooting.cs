/*
 * Turns a request to shoot into an entity in the Pool that carries the point on the view and
 * whether the shot is a sub-action. Apart from that, one behaviour counts shots and tells its
 * listeners, and another holds an object in the air until a bullet with attack value hits it.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Shots at any point of the view, for a control of its own.</summary>
public static class ShootingAction
{
    public static void OrderAnItemShoot(Vector2 viewport, bool isSubAction)
    {
        if (cItemPicker.Instance.currentHolding is null) Log.Note("No Picking Item Information");
        else if (cItemPicker.Instance.coolDown > 0) Log.Note("Picking Item Is Still In Cool Down");
        else Order(viewport, isSubAction);
    }

    /// <summary>
    /// Goes past the checks for a held item and its cool-down that OrderAnItemShoot makes.
    /// </summary>
    public static void OrderAnNormalBulletShoot(Vector2 viewport) => Order(viewport, false);

    internal static void Order(Vector2 viewport, bool isSubAction)
    {
        var shot = Pool.AddEntity("ShootSignal").AddComponent<flagShootNervousBullet>();
        shot.ScreenPoint = viewport;
        shot.IsSubAction = isSubAction;
    }
}

/// <summary>Counts the shots of a game that allows only so many.</summary>
public sealed class ShootCounter : SingletonBehaviour<ShootCounter>
{
    public Action<int>? onShootCounterChanged;
    int _currentCount;
    public int CurrentCount => _currentCount;

    public void Add()
    {
        _currentCount++;
        onShootCounterChanged?.Invoke(_currentCount);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        onShootCounterChanged = null;
    }
}

/// <summary>Hangs in the scene until it is shot down.</summary>
public sealed class ShootDownObject : Behaviour
{
    const float Remains = 5;

    public Engine.Body? rigibody;
    public Collider? collider;

    protected override void FirstFrame()
    {
        if (rigibody is null) return;
        rigibody.kinematic = true;
        if (collider is null) return;
        // A bullet without "atk" counts as 0: it starts the five seconds to removal but leaves the
        // body hanging. With 1 or more the body is also let go and falls.
        owner.GetOrAdd<ShootReactor>().React += (bullet, _) =>
        {
            owner.DestroyIn(Remains);
            if (bullet.bulletData.PickingItemData.itemAttributes.GetValueOrDefault("atk") <= 0) return;
            rigibody.frozen = Freeze.None;
            rigibody.kinematic = false;
            rigibody.gravity = true;
        };
    }
}
