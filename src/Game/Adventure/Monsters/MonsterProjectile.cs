/*
 * Carries what monsters shoot from launch to end. Setup gives a projectile its monster and skill,
 * Emit sets it off, and Frame then moves it and lets OnUpdate look for the end until emited turns
 * false. It ends by touch, by ray, by time or distance, or when the player's shots have used up
 * its hp; Dead closes the flight, and the kinds differ in what they leave behind.
 * MonsterStraightBullet runs on its own, without Setup, but heeds the same GamePause.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Something that a monster has sent on its way. Most can be shot down.</summary>
public abstract class MonsterProjectile : Behaviour
{
    /// <summary>
    /// Static, so one Pause holds the Frame of all projectiles, and of MonsterStraightBullet with
    /// them, until Resume.
    /// </summary>
    public static bool GamePause { get; private set; }
    public static void Pause() => GamePause = true;
    public static void Resume() => GamePause = false;

    public Template? hitDownEffect, deadEffect;
    public Collider? mCollider;
    public int targetHp = 1, targetDef;
    public bool _hitDownGainScore;
    public int _gainScoreOnHitDown;

    protected cMonster? monster;
    protected cUnit? targetUnit;
    protected mMonsterAttack monsterAttackInfo = null!;
    protected float afterEmitTimeCount;

    public int hp { get; protected set; }
    public int def { get; protected set; }
    public bool emited { get; protected set; }

    public virtual void Setup(cMonster theMonster, mMonsterAttack skill)
    {
        monster = theMonster;
        monsterAttackInfo = skill;
        hp = targetHp;
        def = targetDef;
        emited = false;
        if (mCollider is not { } body) return;
        // OnHit is tied on only together with a new reactor, so that a second Setup does not make
        // one shot count twice.
        if (body.owner.Get<ShootReactor>() is null) body.owner.Add<ShootReactor>().React += OnHit;
        if (body.owner.Get<BurstReactor>() is null) body.owner.Add<BurstReactor>().React += OnHit;
    }

    public virtual void Emit(SceneObject emitParent, cUnit? target)
    {
        targetUnit = target;
        emited = true;
        afterEmitTimeCount = 0;
        (owner.worldPosition, owner.worldRotation) = (emitParent.worldPosition, emitParent.worldRotation);
    }

    protected override void Frame()
    {
        if (GamePause || !emited) return;
        Movement(Host.Current.delta);
        // Asked again because an override of Movement may end the flight, and a dead projectile
        // must not go on looking for hits.
        if (emited) OnUpdate(Host.Current.delta);
    }

    public virtual void Movement(float dt) { }
    public virtual void OnUpdate(float dt) => afterEmitTimeCount += dt;

    /// <summary>What a player's shot takes off.</summary>
    public static int DamageOf(int atk, int powerLevel, float powerLevelEffect, int def)
        => Math.Max(0, (int)MathF.Floor((1 + powerLevelEffect * powerLevel) * atk - def));

    public virtual void OnHit(NervousBullet bullet, Vector3 hitAt)
    {
        var item = bullet.bulletData.PickingItemData;
        // Defence comes off after the power level has been counted in: atk 10, level 2, an effect
        // of 0.5 and def 3 give (1 + 1) * 10 - 3 = 17. A shot weaker than def takes off 0.
        hp -= DamageOf(item.atk, bullet.bulletData.PowerLevel, item.powerProperties.powerLevelEffect, def);
        if (hp <= 0) HitDown();
    }

    public virtual void HitDown()
    {
        Leave(hitDownEffect);
        if (_hitDownGainScore) cAdventureScene.Gain(_gainScoreOnHitDown);
        Dead();
    }

    /// <summary>
    /// Ends the flight but keeps the object; the kinds derived from here destroy theirs in their
    /// own Dead.
    /// </summary>
    public virtual void Dead()
    {
        Leave(deadEffect);
        emited = false;
    }

    protected void Vanish()
    {
        emited = false;
        owner.Destroy();
    }

    protected void Leave(Template? effect)
    {
        if (effect is null) return;
        var made = effect.Make();
        (made.worldPosition, made.worldRotation) = (owner.worldPosition, owner.worldRotation);
    }

    // ---- who is hit

    /// <summary>Tells of everything that enters the projectile.</summary>
    protected void ListenToTouches() => mCollider?.owner.GetOrAdd<ProjectileHitTriggerReactor>().OnTriggerHit += OnHitSomething;

    protected static bool IsPlayer(SceneObject thing) => thing.Get<PlayerInAdventure>() is not null;

    /// <summary>
    /// The monster may be released while its projectile is still on its way; then no harm is done.
    /// </summary>
    protected void HurtPlayer() { if (monster is { Released: false }) MonsterBlow.OnPlayer(monster, monsterAttackInfo); }

    protected virtual void OnHitSomething(Collider other)
    {
        if (!emited || !IsPlayer(other.owner)) return;
        HurtPlayer();
        Dead();
    }
}

/// <summary>On the collider of a projectile.</summary>
public sealed class ProjectileHitTriggerReactor : Behaviour, ITrigger
{
    public Action<Collider>? OnTriggerHit;
    void ITrigger.TriggerEnter(Collider other) => OnTriggerHit?.Invoke(other);
}

/// <summary>Sets out to one side, then remembers whom it is for.</summary>
public sealed class MonsterMissile : MonsterProjectile
{
    public Template? _emitEffect;
    public List<SceneObject> _effect = [];
    public float _speed = 0.8f, _maxDegreeDeltaPerSecond = 30;
    public float _randomEffectOnGoup = 1, _randomEffectOnLeftRight = 1;
    public float _targetDelayTraceTime, _delayTraceSpeed;
    float _delayTraceTimeCount;

    public override void Setup(cMonster theMonster, mMonsterAttack skill)
    {
        base.Setup(theMonster, skill);
        ListenToTouches();
    }

    public override void Emit(SceneObject emitParent, cUnit? target)
    {
        base.Emit(emitParent, target);
        _emitEffect?.Make().DestroyIn(5);
        // Turned first, because right and up in the next lines are read from owner. The scatter
        // goes to both sides but only upwards: with both ranges at 1, the widest start is along
        // forward + up, plus or minus right.
        owner.LookAlong(emitParent.forward);
        var aside = owner.right * Chance.Range(-1f, 1) * _randomEffectOnLeftRight;
        owner.LookAlong(owner.forward + aside + owner.up * Chance.Range(0, 1f) * _randomEffectOnGoup);
        foreach (var one in _effect) one.SetActive(true);
        _delayTraceTimeCount = _targetDelayTraceTime;
    }

    public override void Movement(float dt)
    {
        _delayTraceTimeCount -= dt;
        // Until the delay has run out it flies straight at _delayTraceSpeed; then at _speed,
        // turning by a limited angle: 30 degrees a second is 0.6 for a dt of 0.02. Once its target
        // is released it keeps its direction.
        var isTracing = _delayTraceTimeCount <= 0;
        if (isTracing && targetUnit is { Released: false } target)
            owner.TurnTowards(target.position + target.lockOffset - owner.worldPosition, _maxDegreeDeltaPerSecond * dt);
        owner.worldPosition += owner.forward * (isTracing ? _speed : _delayTraceSpeed) * dt;
    }

    public override void Dead() => Vanish();
}

/// <summary>Flies in an arc to where its target stands, and ends there.</summary>
public abstract class ProjectileInAnArc : MonsterProjectile
{
    const float GrowSeconds = 0.28f, Scatter = 0.3f;

    public float movementSpeed = 2, targetHeight = 1;
    float hSpeed, vInitSpeed, g, predictArrivalTime;
    Vector3 hDirection, movementPos;

    public override void Setup(cMonster theMonster, mMonsterAttack skill)
    {
        base.Setup(theMonster, skill);
        ListenToTouches();
    }

    public override void Emit(SceneObject emitParent, cUnit? target)
    {
        base.Emit(emitParent, target);
        // The start is moved by up to 0.15 along x and z, but the way is reckoned from there, so
        // the end still falls on the target.
        movementPos = owner.worldPosition + Chance.In(new(-0.5f, 0, -0.5f), new(0.5f, 0, 0.5f)) * Scatter;
        // The target's position is taken once and flattened, so the arc comes down to the height
        // of its start, whatever the height of the target. Without a target it flies up to one
        // unit ahead.
        var way = ((target is { Released: false } ? target.position : movementPos + owner.forward) - movementPos) with { Y = 0 };
        hDirection = way.Unit();
        hSpeed = movementSpeed;
        predictArrivalTime = way.Length() / hSpeed;
        // The floor keeps g finite when the target stands right at the start.
        var half = MathF.Max(predictArrivalTime / 2, 0.01f);
        // Chosen so that the arc peaks at targetHeight halfway and is back at zero on arrival. A
        // way of 4 at speed 2 takes 2 seconds: half is 1, g is -2 and vInitSpeed 2, so the height
        // is 2 - 1 = 1 after one second and 4 - 4 = 0 after two.
        g = -2 * targetHeight / (half * half);
        vInitSpeed = -g * half;
        owner.scale = new(0.001f);
    }

    public override void Movement(float dt)
    {
        // The count grows only in OnUpdate, after the move, so the first step still has t = 0.
        // movementPos holds the ground track alone; the height is worked out anew from t and not
        // added up.
        var t = afterEmitTimeCount;
        owner.scale = new(t < 0.3f ? MathF.Max(0.001f, Ease.OutBounce.Shape(MathF.Min(t / GrowSeconds, 1))) : 1);
        movementPos += hDirection * hSpeed * dt;
        owner.worldPosition = movementPos + Vector3.UnitY * (vInitSpeed * t + g * t * t / 2);
    }

    public override void OnUpdate(float dt)
    {
        base.OnUpdate(dt);
        if (afterEmitTimeCount > predictArrivalTime) Arrive();
    }

    protected virtual void Arrive() => Dead();

    public override void Dead()
    {
        base.Dead();
        owner.Destroy();
    }
}

/// <summary>Pays nothing to whoever shoots it down, and leaves nothing behind where it ends.</summary>
public sealed class Projectile_Genaral : ProjectileInAnArc
{
    public override void HitDown()
    {
        Leave(hitDownEffect);
        Dead();
    }

    public override void Dead() => Vanish();
}

public sealed class Projectile_MonsterStraightBullet : ProjectileInAnArc;

/// <summary>Breaks over the first thing that it touches, friends of the player included.</summary>
public sealed class Projectile_ParabolaEgg : ProjectileInAnArc
{
    cUnit? target;
    bool isHit;

    public override void Emit(SceneObject emitParent, cUnit? target)
    {
        base.Emit(emitParent, target);
        (this.target, isHit) = (target, false);
    }

    protected override void Arrive()
    {
        // Coming to its end counts as a hit on the target, with no look at where that now stands,
        // unless something was touched before.
        if (target is { Released: false }) Hurt(target);
        Dead();
    }

    void Hurt(cUnit unit)
    {
        if (isHit || monster is not { Released: false } from) return;
        MonsterBlow.On(unit, from, monsterAttackInfo, owner.worldPosition);
        isHit = true;
    }

    protected override void OnHitSomething(Collider other)
    {
        if (!emited || isHit) return;
        if (IsPlayer(other.owner))
        {
            HurtPlayer();
            Dead();
        }
        else if (other.owner.Get<EntityLinker>() is { } link)
        {
            Log.Note("Hit On Linker");
            if (link.e.AccessComponent<cUnit>() is { } unit) Hurt(unit);
            else Log.Note("No unit component");
        }
        else Log.Note("Target is not a player or unit");
        // Whatever was touched, the egg is spent. Only the player ends the flight at once;
        // otherwise it flies on to Arrive, where Hurt finds isHit set. This must stay after Hurt,
        // which refuses once it is true.
        isHit = true;
    }
}

/// <summary>Straight on, until it meets the player or is far away.</summary>
public class Projectile_StraightBullet : MonsterProjectile
{
    const float Lost = 200;

    public float movementSpeed = 2;
    Vector3 _from;

    public override void Emit(SceneObject emitParent, cUnit? target)
    {
        base.Emit(emitParent, target);
        _from = owner.worldPosition;
    }

    public override void Movement(float dt) => owner.worldPosition += owner.forward * movementSpeed * dt;

    public override void OnUpdate(float dt)
    {
        base.OnUpdate(dt);
        // Looks ahead over twice this frame's step, so that a fast bullet does not slip through
        // the player between two frames: speed 2 and a dt of 0.02 give 0.08. Whatever it meets on
        // that layer ends it, but only the player is harmed.
        if (Physics.Raycast(new(owner.worldPosition, owner.forward), out var hit, movementSpeed * dt * 2, 1 << (int)Layer.Player))
        {
            if (IsPlayer(hit.thing)) HurtPlayer();
            Dead();
        }
        else if (Vector3.Distance(_from, owner.worldPosition) > Lost) Dead();
    }

    public override void Dead() => Vanish();
}

public sealed class Projectile_StraightToTargetBullet : Projectile_StraightBullet
{
    public override void Movement(float dt)
    {
        if (targetUnit is { Released: false } target) owner.LookAlong(target.position - owner.worldPosition);
        base.Movement(dt);
    }
}

/// <summary>There at once; only the harm comes a little later.</summary>
public sealed class ProjecttileAsRaycaster : MonsterProjectile
{
    public float EmitTimer;
    cMonster? _cMonster;

    public override void Setup(cMonster theMonster, mMonsterAttack skill)
    {
        base.Setup(theMonster, skill);
        _cMonster = theMonster;
        if (theMonster.emitPos.GetValueOrDefault(skill.projectileAddress ?? "") is not { } place) return;
        owner.SetParent(place);
        (owner.position, owner.angles) = (default, default);
    }

    public override void Emit(SceneObject emitParent, cUnit? target)
    {
        // The base is not called, so the object stays at the place given by Setup. The aim comes
        // from the monster's mind and not from the argument.
        emited = true;
        if (_cMonster?.monsterMind.currentMainTarget is not { Released: false } aim) return;
        var way = (aim.position - emitParent.worldPosition).Unit();
        if (!Physics.Raycast(new(emitParent.worldPosition, way), out var hit) || !IsPlayer(hit.thing)) return;
        // The hit is settled now, by a ray that anything in between can stop; moving away during
        // EmitTimer does not help. HurtPlayer still asks whether the monster is there.
        Host.Current.Delay(EmitTimer, HurtPlayer);
    }

    public override void Movement(float dt) { }
    public override void OnUpdate(float dt) { }
    public override void Dead() => owner.Destroy();
}

/// <summary>A simple shot of the big ones. One hit stops it.</summary>
public sealed class MonsterStraightBullet : Behaviour
{
    const float Chest = 1.3f, Lost = 200;

    public Template? impactTemplate, hitDownEffect;
    public float bulletSpeed = 10;

    string _skillName = "";
    cMonster? _monster;
    Vector3 _from;

    public void Emit(Vector3 fromPos, Vector3 targetPos, cMonster monster, string skillName)
    {
        Log.Note($"{fromPos}");
        _monster = monster;
        _skillName = skillName;
        _from = owner.worldPosition = fromPos;
        // Aims Chest above the given position, and once only: the bullet does not follow.
        owner.LookAlong(targetPos + new Vector3(0, Chest, 0) - fromPos);
        if (owner.Get<Collider>() is null) return;
        owner.GetOrAdd<ShootReactor>().React += OnHit;
        owner.GetOrAdd<BurstReactor>().React += OnHit;
    }

    protected override void Frame()
    {
        if (MonsterProjectile.GamePause) return;
        var step = Host.Current.delta * bulletSpeed;
        // Looks before it moves, over twice the step: speed 10 and a delta of 0.02 give a ray of
        // 0.4.
        if (Physics.Raycast(new(owner.worldPosition, owner.forward), out var hit, step * 2, 1 << (int)Layer.Player))
        {
            owner.Destroy();
            Leave(impactTemplate, hit.point);
            // The skill is looked up only at the hit; an unknown name or a released monster leaves
            // the impact without harm.
            if (_monster is { Released: false } monster && monster.monsterMind.skillsDictByKey.GetValueOrDefault(_skillName) is { } skill)
                MonsterBlow.OnPlayer(monster, skill);
        }
        owner.worldPosition += owner.forward * step;
        if (Vector3.Distance(_from, owner.worldPosition) > Lost) owner.Destroy();
    }

    void Leave(Template? effect, Vector3 place)
    {
        if (effect is null) return;
        var made = effect.Make();
        (made.worldPosition, made.worldRotation) = (place, owner.worldRotation);
    }

    void OnHit(NervousBullet bullet, Vector3 hitAt)
    {
        Leave(hitDownEffect, hitAt);
        owner.Destroy();
    }
}
