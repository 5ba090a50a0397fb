/*
 * Turns whatever reaches a monster (a thrown item, a shot or a blast) into a pooled
 * flagMonsterReactToItem signal that tells where it hit and what it may damage. Raise fills the
 * fields common to these hits, and the reactor that called it completes the returned signal in the
 * same call. MonsterHitListener keeps OnHit subscribed while it is enabled; its two subclasses
 * report either a body or part, or a damage area. Setup has to come before the first hit, since
 * the monster reference starts as null. The tap reactor stands apart and raises a lock-on signal
 * instead.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>An item has reached a monster.</summary>
public sealed class flagMonsterReactToItem : ECS_Signal
{
    public cPickingItem? thePickingItemComponent;
    public PickingItemData? ItemData;
    public cMonster monster = null!;
    public Vector3 happenPosition;
    public bool lostItem, damageApplyToMainBody, damageAble;
    public string partName = "", damageAreaName = "";
    public float damageAreaDamageEffect;
    public int powerLevel;

    /// <summary>
    /// Raise writes none of the fields reset here, so without this a pooled signal could carry an
    /// old damageAreaName into a plain shot, which does not set one. What Raise does write is left
    /// alone.
    /// </summary>
    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        damageAble = false;
        damageApplyToMainBody = true;
        partName = damageAreaName = "";
        damageAreaDamageEffect = powerLevel = 0;
    }

    public static flagMonsterReactToItem Raise(cMonster monster, PickingItemData item, Vector3 at)
    {
        var signal = Pool.AddEntity("Throw Item On Monster Signal").AddComponent<flagMonsterReactToItem>();
        signal.monster = monster;
        signal.ItemData = item;
        signal.happenPosition = at;
        signal.thePickingItemComponent = null;
        signal.lostItem = false;
        return signal;
    }
}

/// <summary>Notes what was thrown at the monster. It only bounces off: creatures feel shots.</summary>
public sealed class MonsterReactToThrowItem : ThrowItemReactor
{
    cMonster _monster = null!;

    public MonsterReactToThrowItem Setup(cMonster monster)
    {
        _monster = monster;
        return this;
    }

    public override void OnThrowItemHit(cPickingItem pickingItem, Vector3 hitAt)
    {
        var signal = flagMonsterReactToItem.Raise(_monster, pickingItem.itemData, hitAt);
        // Has to follow Raise, which sets this field to null for the hits that have no item object
        // behind them.
        signal.thePickingItemComponent = pickingItem;
        signal.powerLevel = pickingItem.powerLevel;
        signal.damageAble = false;
    }
}

/// <summary>Listens to the shots, and to the blasts, that reach a collider of a monster.</summary>
public abstract class MonsterHitListener : Behaviour
{
    /// <summary>
    /// Remembered so that Disabled unsubscribes from the same reactors. The burst reactor stays
    /// null where feelsBlasts was false, which the IsAlive test there covers.
    /// </summary>
    ShootReactor? _shootReactor;
    BurstReactor? _burstReactor;

    /// <summary>
    /// Read in Enabled only: an answer that changes later counts from the next enabling.
    /// </summary>
    protected abstract bool feelsBlasts { get; }
    protected abstract void OnHit(NervousBullet bullet, Vector3 at);

    protected override void Enabled()
    {
        (_shootReactor = owner.GetOrAdd<ShootReactor>()).React += OnHit;
        if (feelsBlasts) (_burstReactor = owner.GetOrAdd<BurstReactor>()).React += OnHit;
    }

    protected override void Disabled()
    {
        if (_shootReactor.IsAlive()) _shootReactor.React -= OnHit;
        if (_burstReactor.IsAlive()) _burstReactor.React -= OnHit;
    }
}

public sealed class MonsterReactToShootBullet : MonsterHitListener
{
    cMonster _monster = null!;
    public string partName = "";
    public bool isMonsterPart;

    public MonsterReactToShootBullet Setup(cMonster monster, bool isMonsterPart, string partName)
    {
        (_monster, this.isMonsterPart, this.partName) = (monster, isMonsterPart, partName);
        return this;
    }

    /// <summary>
    /// Only the main body reports blasts. If parts listened too, a blast that reaches several
    /// colliders would raise a signal for each of them.
    /// </summary>
    protected override bool feelsBlasts => !isMonsterPart;

    protected override void OnHit(NervousBullet bullet, Vector3 at)
    {
        var (item, level) = bullet.bulletData;
        var signal = flagMonsterReactToItem.Raise(_monster, item, at);
        signal.powerLevel = level;
        signal.damageAble = item.damageable;
        signal.damageApplyToMainBody = !isMonsterPart;
        signal.partName = partName;
    }
}

public sealed class MonsterDamageAreaReactToShootBullet : MonsterHitListener
{
    cMonster _monster = null!;
    MonsterDamageArea _damageArea = null!;

    public MonsterDamageAreaReactToShootBullet Setup(cMonster monster, MonsterDamageArea damageArea)
    {
        (_monster, _damageArea) = (monster, damageArea);
        return this;
    }

    protected override bool feelsBlasts => false;

    /// <summary>The charge of a shot does not count here.</summary>
    protected override void OnHit(NervousBullet bullet, Vector3 at)
    {
        var signal = flagMonsterReactToItem.Raise(_monster, bullet.bulletData.PickingItemData, at);
        signal.damageAble = bullet.bulletData.PickingItemData.damageable;
        signal.damageApplyToMainBody = _damageArea.damageAreaApplyToMainBody;
        signal.damageAreaName = _damageArea.damageAreaKey;
        signal.damageAreaDamageEffect = _damageArea.damageAreaDamageMultipier;
        // The name of a part goes along only when the damage is meant for that part; for the main
        // body it stays empty, in step with damageApplyToMainBody.
        signal.partName = _damageArea.damageAreaApplyToMainBody ? "" : _damageArea.damageAreaApplyToPartKey;
    }
}

/// <summary>A tapped monster is locked on.</summary>
public sealed class MonsterReactToShortTap : Behaviour
{
    cMonster _monster = null!;
    TapReactor _tapReactor = null!;

    public MonsterReactToShortTap SetUp(cMonster monster)
    {
        (_monster, _tapReactor) = (monster, owner.GetOrAdd<TapReactor>());
        return this;
    }

    /// <summary>
    /// Needs SetUp first, and is to be called once: each call adds a further handler, so two calls
    /// would lock on twice per tap.
    /// </summary>
    public void AssignTapToShowUI() => _tapReactor.React += _ => flagLockOnMe.Raise("LockOnSignal", _monster.lockableObjectComponent);
    public void Endup() { }
}
