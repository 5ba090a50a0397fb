using System.Numerics;

namespace Streetlore;

/// <summary>Goes off by itself, or when it touches anything, and reaches all that is near.</summary>
public class NervousExplode : NervousBullet
{
    /// <summary>Layers 7, 11, 12, 14 and 15.</summary>
    const int Blast = 0xD880;

    public Template? explosionEffect;
    public float targetExplosionTime = 1, explosionDistance = 2, explosionDistanceIncrease = 1;
    public string ExplodeDistanceAttribute = "", ExplodeDistanceIncAttribute = "";
    float explosionTimeCount, calculateDistance;

    public override void SetUp(float speed, BulletData data, float flyDistance)
    {
        base.SetUp(speed, data, flyDistance);
        explosionDistance = ExplodeDistanceAttribute == "" ? explosionDistance : Value(ExplodeDistanceAttribute, (int)explosionDistance);
        explosionDistanceIncrease = ExplodeDistanceIncAttribute == "" ? explosionDistanceIncrease : Value(ExplodeDistanceIncAttribute, (int)explosionDistanceIncrease);
        (explosionTimeCount, calculateDistance) = (targetExplosionTime, explosionDistance + explosionDistanceIncrease * data.PowerLevel);
    }

    public override void OnFixedUpdate()
    {
        explosionTimeCount -= Host.PhysicsSeconds;
        if (explosionTimeCount <= 0) Explode();
    }

    protected override void OnContact(Contact contact) => Explode();

    void Explode()
    {
        if (_triggered) return;
        _triggered = true;
        var here = owner.worldPosition;
        if (explosionEffect is not null) Effect(explosionEffect, here).scale = new(explosionDistance > 0 ? calculateDistance / explosionDistance : 1);
        foreach (var near in Physics.OverlapSphere(here, explosionDistance, Blast)) near.owner.Get<BurstReactor>()?.React?.Invoke(this, near.ClosestPoint(here));
        OnBulletDie();
    }
}

public sealed class NervousBomb : NervousExplode;

/// <summary>Turns back to the hand that threw it.</summary>
public sealed class NervousBoomerang : NervousBullet
{
    public string turnBaseAttribute = "", turnIncAttribute = "";
    public float TurnSpeed = 180;
    Vector3 _currentVelocity;

    public override void SetUp(float speed, BulletData data, float flyDistance)
    {
        base.SetUp(speed, data, flyDistance);
        _currentVelocity = owner.forward * speed;
    }

    public override void OnUpdate()
    {
        if (GamePause || _triggered) return;
        var seconds = Host.Current.delta;
        _currentVelocity += (PlayerInAdventure.Instance.shootFromPoint.worldPosition - owner.worldPosition).Unit() * (TurnSpeed * seconds);
        owner.worldPosition += _currentVelocity * seconds;
        owner.LookAlong(_currentVelocity);
        _bulletToFlightDistance -= seconds * _speed;
        if (_bulletToFlightDistance <= 0) OnBulletDie();
    }
}

/// <summary>Hits nothing itself: it sends out pieces that fly like the shot they come from.</summary>
public abstract class NervousCarrier : NervousBullet
{
    public override void SetUp(float speed, BulletData data, float flyDistance) => (_speed, bulletData, _bulletToFlightDistance) = (speed, data, flyDistance);
    public override void OnUpdate() { }
    public override void OnFixedUpdate() { }
    public override void OnBulletHit(SceneObject target, Vector3 point, Vector3 normal) { }

    protected void Send(Template piece, Vector3 place, Vector3 way)
    {
        var made = piece.Make();
        made.worldPosition = place;
        made.LookAlong(way);
        made.Get<NervousBullet>()?.SetUp(_speed, bulletData, _bulletToFlightDistance);
    }

    /// <summary>All at once, from around the middle and a little apart.</summary>
    protected void Spread(Template piece, int count, float width, float focus)
    {
        for (var i = 0; i < count; i++)
        {
            var aside = (owner.right * (Random.Shared.NextSingle() - 0.5f) + owner.up * (Random.Shared.NextSingle() - 0.5f)) * width;
            Send(piece, owner.worldPosition + aside, owner.forward * focus + aside);
        }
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
        (_bulletAmount, _burstTimer) = (Value(powerBaseAttribute, _basebulletAmount) + data.PowerLevel * Value(powerIncAttribute, _powerLevelEffect), 0);
        owner.SetParentInPlace(PlayerInAdventure.Instance.shootFromPoint);
    }

    public override void OnUpdate()
    {
        if (_bulletAmount <= 0) return;
        _burstTimer -= Host.Current.delta;
        if (_burstTimer > 0) return;
        Send(burstPiece, owner.worldPosition, owner.forward);
        (_bulletAmount, _burstTimer) = (_bulletAmount - 1, burstInterval);
        if (_bulletAmount <= 0) OnBulletDie();
    }
}

/// <summary>Flies on through several that it hits, but stops at what does not answer.</summary>
public sealed class NervousPierce : NervousBullet
{
    public string pierceBaseAttribute = "", pierceIncAttribute = "";
    public float pierceInterval = 0.2f;
    public int _basePierceAmount = 1, _incPierceAmount;
    float _nextHitTimer;
    int _currentHitCount, _maxHitCount;

    public override void SetUp(float speed, BulletData data, float flyDistance)
    {
        base.SetUp(speed, data, flyDistance);
        (_maxHitCount, _currentHitCount, _nextHitTimer) = (Value(pierceBaseAttribute, _basePierceAmount) + data.PowerLevel * Value(pierceIncAttribute, _incPierceAmount), 0, 0);
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        _nextHitTimer -= Host.Current.delta;
    }

    public override void OnBulletHit(SceneObject target, Vector3 point, Vector3 normal)
    {
        if (_triggered || _nextHitTimer > 0) return;
        _nextHitTimer = pierceInterval;
        if (++_currentHitCount >= _maxHitCount) Stop();
        if (!Report(target, point))
        {
            Stop();
            HitWrongTargetReaction(point);
        }
        Impact(target, point, normal);
        OnBulletDie();
    }

    public override void OnBulletDie() { if (_triggered || _bulletToFlightDistance <= 0) base.OnBulletDie(); }
}

public sealed class NervousShortgun : NervousCarrier
{
    public Template shortGunBullet = null!;
    public int basebulletAmount = 5, bulletAmountIncrease = 1;
    public float focusPower = 3;

    public override void SetUp(float speed, BulletData data, float flyDistance)
    {
        base.SetUp(speed, data, flyDistance);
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
        var growth = _bulletSpreadAmount * data.PowerLevel;
        Spread(shotgunBullet, Value(amountBaseAttribute, _basebulletAmount) + data.PowerLevel * Value(amountIncAttribute, _bulletAmountIncrease), shootPositionValue + growth, focusPower + growth);
    }
}

/// <summary>One of many: its misses are not worth a word.</summary>
public sealed class NervousBurstPiece : NervousBullet { public override void HitWrongTargetReaction(Vector3 point) { } }
public sealed class NervousShortgunPiece : NervousBullet { public override void HitWrongTargetReaction(Vector3 point) { } }
