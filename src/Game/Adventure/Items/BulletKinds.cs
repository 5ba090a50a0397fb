/*
 * Defines the special shots built on NervousBullet: charges that explode, a boomerang, carriers
 * that only send out other shots, and one that pierces several targets. Each takes its values in
 * SetUp, often from attributes of the item through Value, and then changes just the steps of
 * flight, contact or hit that differ. Carriers pass their speed, data and flight distance on to
 * the pieces they make. All of them end through OnBulletDie, and _triggered marks a shot that has
 * done its work.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Goes off by itself, or when it touches anything, and reaches all that is near.</summary>
public abstract class NervousCharge : NervousBullet
{
    static readonly int Blast = Layers.Of(Layer.Monster, Layer.Prop, Layer.Drop, Layer.Ground, Layer.Citizen);

    public Template? explosionEffect;
    public float targetExplosionTime;
    /// <summary>
    /// The first is the time left on the fuse. The second sets only the size of the effect; the
    /// blast itself goes by Reach.Distance.
    /// </summary>
    protected float explosionTimeCount, calculateDistance;

    /// <summary>How far it reaches, and how much larger each level of power makes it look.</summary>
    protected abstract (float Distance, float Increase) Reach { get; }

    public override void SetUp(float speed, BulletData data, float flyDistance)
    {
        base.SetUp(speed, data, flyDistance);
        explosionTimeCount = targetExplosionTime;
        // For a bomb with distance 2 and increase 1, power level 3 gives 5, and the effect is
        // shown at 5 / 2 = 2.5 times its size.
        calculateDistance = Reach.Distance + Reach.Increase * data.PowerLevel;
    }

    public override void OnFixedUpdate()
    {
        // The fuse burns only after the shot has left and stands still during a pause.
        if (GamePause || !_bulletShooted || _triggered) return;
        explosionTimeCount -= Host.PhysicsSeconds;
        if (explosionTimeCount <= 0) Explode();
    }

    /// <summary>What it bumps into is hit like by any other shot, unless it has just felt the blast.</summary>
    protected override void OnContact(Contact contact)
    {
        if (_triggered) return;
        // The thing that was hit is read before the blast, which may change the scene.
        var (hit, felt) = (contact.collider.owner, Explode());
        var creature = TouchManager.Above<MonsterCore>(hit);
        // A creature can have several colliders. Comparing the MonsterCore above them keeps one
        // that felt the blast through one part from being hit again through another.
        if (!felt.Exists(one => one == hit || creature is not null && TouchManager.Above<MonsterCore>(one) == creature)) Report(hit, contact.point);
    }

    /// <returns>Who has felt it.</returns>
    List<SceneObject> Explode()
    {
        // Set before anyone reacts, so that a contact caused by the blast does not set it off a
        // second time.
        _triggered = true;
        var (here, reach) = (owner.worldPosition, Reach.Distance);
        // A reach of zero would divide by zero, so the effect then keeps its normal size.
        if (explosionEffect is not null) Effect(explosionEffect, here).scale = new(reach > 0 ? calculateDistance / reach : 1);
        List<SceneObject> felt = [];
        foreach (var near in Physics.OverlapSphere(here, reach, Blast))
        {
            if (near.owner.Get<BurstReactor>()?.React is not { } react) continue;
            felt.Add(near.owner);
            // Hands over the point of the target's bounding box that is nearest to the blast. For
            // a box from 3 to 4 on an axis and a blast at 0 that is 3; a blast inside the box
            // gives its own place.
            react(this, Vector3.Clamp(here, near.bounds.Low, near.bounds.High));
        }
        OnBulletDie();
        return felt;
    }
}

public sealed class NervousBomb : NervousCharge
{
    public float explosionDistance = 2, explosionDistanceIncrease = 1;
    protected override (float, float) Reach => (explosionDistance, explosionDistanceIncrease);
}

/// <summary>A bomb whose reach its item may tell.</summary>
public sealed class NervousExplode : NervousCharge
{
    public float _explosionDistance, _explosionDistanceIncrease;
    public string ExplodeDistanceAttribute = "", ExplodeDistanceIncAttribute = "";
    protected override (float, float) Reach => (_explosionDistance, _explosionDistanceIncrease);

    public override void SetUp(float speed, BulletData data, float flyDistance)
    {
        // The order matters: bulletData is set ahead of the calls to Value, and both distances are
        // read ahead of base.SetUp, which already uses Reach for the size of the effect.
        bulletData = data;
        _explosionDistance = Value(ExplodeDistanceAttribute, _explosionDistance);
        _explosionDistanceIncrease = Value(ExplodeDistanceIncAttribute, _explosionDistanceIncrease);
        base.SetUp(speed, data, flyDistance);
    }
}

/// <summary>Turns back to the hand that threw it.</summary>
public sealed class NervousBoomerang : NervousBullet
{
    public string turnBaseAttribute = "", turnIncAttribute = "";
    /// <summary>
    /// A change of velocity per second towards the hand, not an angle. Thrown straight away at 90,
    /// the shot stands still after half a second and then comes back.
    /// </summary>
    public float TurnSpeed = 180;
    /// <summary>Read from the item, for those who want to know; the turn goes by its speed alone.</summary>
    public int _baseTurn = 1, _incTurn;
    Vector3 _currentVelocity;

    public override void SetUp(float speed, BulletData data, float flyDistance)
    {
        base.SetUp(speed, data, flyDistance);
        _baseTurn = Value(turnBaseAttribute, _baseTurn);
        _incTurn = Value(turnIncAttribute, _incTurn);
        // Starts from the velocity the body has after base.SetUp, or from zero without a body;
        // Velocity then carries it on from step to step.
        _currentVelocity = _rb?.velocity ?? default;
    }

    protected override Vector3 Velocity(float seconds)
    {
        // Aims at where the hand is now, so the shot also finds a player who has walked on.
        _currentVelocity += (PlayerInAdventure.Instance.shootFromPoint.worldPosition - owner.worldPosition).Unit() * (TurnSpeed * seconds);
        owner.LookAlong(_currentVelocity);
        return _currentVelocity;
    }
}

/// <summary>Hits nothing itself: it sends out pieces that fly like the shot they come from.</summary>
public abstract class NervousCarrier : NervousBullet
{
    /// <summary>
    /// Leaves out base.SetUp on purpose of its role: the three values are only kept for the pieces,
    /// and the empty methods below keep the carrier from flying or hitting.
    /// </summary>
    public override void SetUp(float speed, BulletData data, float flyDistance)
        => (_speed, bulletData, _bulletToFlightDistance) = (speed, data, flyDistance);

    public override void OnUpdate() { }
    public override void OnFixedUpdate() { }
    public override void OnBulletHit(SceneObject target, Vector3 hitPoint, Quaternion rotation, Vector3 hitNormal) { }

    protected void Send(Template piece, Vector3 place, Vector3 way)
    {
        var made = piece.Make();
        // Place and direction come before SetUp, so that the piece already points the right way
        // when it is given its speed.
        made.worldPosition = place;
        made.LookAlong(way);
        made.Get<NervousBullet>()?.SetUp(_speed, bulletData, _bulletToFlightDistance);
    }

    /// <summary>All at once, from around the middle and a little apart.</summary>
    protected void Spread(Template piece, int count, float width, float focus)
    {
        for (var i = 0; i < count; i++)
        {
            // The same shift moves the start and tilts the direction, so the pieces drift apart
            // instead of crossing. With width 0.1 and focus 3 it is at most 0.05 on each axis, a
            // tilt of about one degree. A larger focus draws the pieces closer together.
            var aside = (owner.right * Chance.Range(-0.5f, 0.5f) + owner.up * Chance.Range(-0.5f, 0.5f)) * width;
            Send(piece, owner.worldPosition + aside, owner.forward * focus + aside);
        }
        OnStart();                                          // it is gone before its first frame
        OnBulletDie();
    }
}

public sealed class NervousBurst : NervousCarrier
{
    public Template burstPiece = null!;
    public string powerBaseAttribute = "", powerIncAttribute = "";
    public float burstInterval = 0.05f;
    public int _basebulletAmount = 1, _powerLevelEffect;
    float _bulletAmount, _burstTimer;

    public override void SetUp(float speed, BulletData data, float flyDistance)
    {
        base.SetUp(speed, data, flyDistance);
        _bulletAmount = Value(powerBaseAttribute, _basebulletAmount, powerIncAttribute, _powerLevelEffect);
        _burstTimer = 0;
        // Hangs on the hand, so that each later piece leaves from where the hand is at that
        // moment.
        owner.SetParentInPlace(PlayerInAdventure.Instance.shootFromPoint);
    }

    public override void OnUpdate()
    {
        if (GamePause) return;
        // At most one piece leaves in a frame. With three pieces and an interval of 0.05 they go
        // at about 0, 0.05 and 0.1 seconds, and the burst ends in the frame of the last. An amount
        // of zero ends it at once.
        _burstTimer -= Host.Current.delta;
        if (_bulletAmount > 0 && _burstTimer <= 0)
        {
            Send(burstPiece, owner.worldPosition, owner.forward);
            _bulletAmount--;
            _burstTimer = burstInterval;
        }
        if (_bulletAmount <= 0) OnBulletDie();
    }
}

/// <summary>Flies on through several that it hits, but stops at what does not answer.</summary>
public sealed class NervousPierce : NervousBullet
{
    public string pierceBaseAttribute = "", pierceIncAttribute = "";
    public float pierceInterval = 0.2f;
    public int _basePierceAmount = 1, _incPierceAmount;
    /// <summary>
    /// Time during which further hits are ignored, so that one target is not counted again while
    /// the shot passes through it.
    /// </summary>
    float _nextHitTimer;
    int _currentHitCount, _maxHitCount;

    public override void SetUp(float speed, BulletData data, float flyDistance)
    {
        base.SetUp(speed, data, flyDistance);
        _maxHitCount = Value(pierceBaseAttribute, _basePierceAmount, pierceIncAttribute, _incPierceAmount);
        _currentHitCount = 0;
        _nextHitTimer = 0;
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        _nextHitTimer -= Host.Current.delta;
    }

    public override void OnBulletHit(SceneObject target, Vector3 hitPoint, Quaternion rotation, Vector3 hitNormal)
    {
        if (_triggered || _nextHitTimer > 0) return;
        _nextHitTimer = pierceInterval;
        // Counted before the target answers: with _maxHitCount 3, the third hit stops the shot but
        // is still reported.
        if (++_currentHitCount >= _maxHitCount) Stop();
        // A target that does not answer stops the shot at once, however many hits are left.
        if (!Report(target, hitPoint))
        {
            Stop();
            HitWrongTargetReaction(hitPoint);
        }
        Impact(target, hitPoint, rotation, hitNormal);
        OnBulletDie();
    }

    /// <summary>
    /// OnBulletHit calls this after every hit. Only a shot that is triggered or has no flight
    /// distance left really ends here; otherwise it flies on.
    /// </summary>
    public override void OnBulletDie() { if (_triggered || _bulletToFlightDistance <= 0) base.OnBulletDie(); }
}

public sealed class NervousShortgun : NervousCarrier
{
    public Template shortGunBullet = null!;
    public int basebulletAmount, bulletAmountIncrease;
    public float focusPower = 3;

    public override void SetUp(float speed, BulletData data, float flyDistance)
    {
        base.SetUp(speed, data, flyDistance);
        // A base of 4 and an increase of 2 give 10 pieces at power level 3. All are sent within
        // SetUp, so the carrier has already ended when the caller gets control back.
        Spread(shortGunBullet, basebulletAmount + data.PowerLevel * bulletAmountIncrease, 0.1f, focusPower);
    }
}

public sealed class NervousSpread : NervousCarrier
{
    public Template shotgunBullet = null!;
    public float focusPower = 3, shootPositionValue = 0.5f, _bulletSpreadAmount = 0.1f;
    public string amountBaseAttribute = "", amountIncAttribute = "", spreadIncAttribute = "";
    public int _basebulletAmount = 1, _bulletAmountIncrease;

    public override void SetUp(float speed, BulletData data, float flyDistance)
    {
        base.SetUp(speed, data, flyDistance);
        var count = Value(amountBaseAttribute, _basebulletAmount, amountIncAttribute, _bulletAmountIncrease);
        // Added to both width and focus. At power level 3 the starting values become 0.8 and 3.3,
        // so the largest tilt on an axis grows from 0.25 / 3 to 0.4 / 3.3, about 0.08 to 0.12.
        var growth = _bulletSpreadAmount * data.PowerLevel;
        Spread(shotgunBullet, count, shootPositionValue + growth, focusPower + growth);
    }
}

/// <summary>One of many: its misses are not worth a word.</summary>
public sealed class NervousBurstPiece : NervousBullet { public override void HitWrongTargetReaction(Vector3 hitPoint) { } }
/// <summary>
/// Overrides the reaction with nothing, since one shot sends many pieces and each miss would
/// otherwise react on its own.
/// </summary>
public sealed class NervousShortgunPiece : NervousBullet { public override void HitWrongTargetReaction(Vector3 hitPoint) { } }
