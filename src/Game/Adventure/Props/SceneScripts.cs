/*
 * Holds small scripts for scene objects, driven by the host's FirstFrame, Frame and TriggerEnter
 * calls: a timed animation, two touch reactions, a choice of movement animation and a pest with
 * hp. The first four work by themselves once their fields are filled. The pest needs Setup first
 * and then OnUpdate from its owner for its attacks, while shots reach Hurt through the
 * ShootReactor on its collider and Frame just moves the hp bars.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Triggers an animation again and again, at times that nobody can foretell.</summary>
public sealed class AnimationTimelyTriggerLooper : Behaviour
{
    public float delay, coolDown = 5, coolDownCount;
    public bool notReset;
    public Animator? animator;
    float _countTime;

    protected override void FirstFrame() => _countTime = delay;

    protected override void Frame()
    {
        // Below zero means stopped. With notReset the count is left there after the first trigger,
        // so it fires once; a negative delay never fires.
        if (_countTime < 0) return;
        _countTime -= Host.Current.delta;
        if (_countTime >= 0 || animator is null) return;
        animator.SetTrigger("Trigger");
        if (notReset) return;
        animator.SetTrigger("Reset");
        // With coolDown 5 and coolDownCount 2 the next wait is 5 to 7 seconds.
        _countTime = coolDown + Chance.Range(0f, 1) * coolDownCount;
    }
}

/// <summary>Hurts the player who walks into it.</summary>
public sealed class DamagePlayerObject : Behaviour, ITrigger
{
    public int damage = 1;
    public Collider? collider;

    public void TriggerEnter(Collider other)
    {
        // Lets through a touch by anything that has no player on it or above it.
        if (TouchManager.Above<PlayerInAdventure>(other.owner) is null) return;
        Log.Note($"Environment Object Damage On Player: {damage}");
        flagPlayerGetHurt.Raise(damage);
    }
}

public sealed class DestoryOnTriggerEnter : Behaviour, ITrigger
{
    public SceneObject? go;
    public float f;
    /// <summary>
    /// Reacts to any collider, not just the player's.
    /// </summary>
    public void TriggerEnter(Collider other) { if (go.IsAlive()) go.DestroyIn(f); }
}

/// <summary>Chooses between walking and running by how far somebody came.</summary>
public sealed class FoxMoveAnimation : Behaviour
{
    /// <summary>
    /// Seconds between two looks. The distances in speed are compared per look, not per second, so
    /// a change here shifts what they mean.
    /// </summary>
    const float Look = 0.2f;
    public SceneObject targetTransform = null!;
    public Animator? targetAni;
    /// <summary>Rising distances, and the animation from each of them on.</summary>
    public List<float> speed = [];
    public List<string> ani = [];
    string currentAni = "";
    Vector3 currentPos;

    protected override void FirstFrame()
    {
        if (targetAni is null || ani.Count == 0) return;
        (currentAni, currentPos) = (ani[0], targetTransform.worldPosition);
        StartRoutine(Watch());
    }

    IEnumerator Watch()
    {
        while (true)
        {
            var way = Vector3.Distance(owner.worldPosition, currentPos);
            // Needs speed in rising order: with 0, 0.1 and 0.5, a way of 0.3 finds index 1. Below
            // the first distance it finds -1 and the animation stays.
            var found = speed.FindLastIndex(least => way >= least);
            // Triggers on a change alone, since a repeated trigger could restart the animation.
            // The first entry counts as already playing.
            if (found >= 0 && found < ani.Count && ani[found] != currentAni) targetAni!.SetTrigger(currentAni = ani[found]);
            currentPos = targetTransform.worldPosition;
            yield return Wait.Seconds(Look);
        }
    }
}

/// <summary>A pest that bothers a friend until it is shot away. The game around it counts the bites.</summary>
public sealed class PropComponentElement_AttackNpcMonster : Behaviour
{
    public Animator? actor;
    public int monsterHp = 10, atk = 1;
    public Collider? col;
    public string damageEffectAttribute = "";
    public float damageEffectAmount, coolDownMin = 3, coolDownCount = 2, preAttackAnimationTime = 0.5f;
    public Image? bar, barBack;
    public SceneObject? hpBarRoot, attackTriggerEffectTransform;
    public Template? attackTriggerEffect;

    Action<PropComponentElement_AttackNpcMonster>? callBackOnMonsterDead;
    Action<int>? callBackOnMonsterAttack;
    int _currentHp;
    float attackCoolDown, _barBackWaitingTime, _barVelocity, _barBackVelocity, _targetRatio = 1;
    bool preAttacked;

    public bool isDead => _currentHp <= 0;

    /// <summary>
    /// Until this runs _currentHp is 0, so the pest counts as dead and neither attacks nor takes
    /// damage. Each call adds OnShoot again, so a second one on the same collider would make every
    /// shot count twice.
    /// </summary>
    public void Setup(Action<PropComponentElement_AttackNpcMonster>? onDead, Action<int>? onAttack)
    {
        _currentHp = monsterHp;
        _targetRatio = 1;
        callBackOnMonsterDead = onDead;
        callBackOnMonsterAttack = onAttack;
        if (col is not null) col.owner.GetOrAdd<ShootReactor>().React += OnShoot;
        ResetAttackCoolDown();
    }

    public void ResetAttackCoolDown() => (preAttacked, attackCoolDown) = (false, coolDownMin + Chance.Range(0f, 1) * coolDownCount);

    public void OnShoot(NervousBullet bullet, Vector3 hitPoint) => Hurt(bullet.bulletData.PickingItemData, bullet.bulletData.PowerLevel);

    /// <summary>What a shot does, and none when its item cannot hurt.</summary>
    public static int? DamageOf(PickingItemData item, int powerLevel, float bonus = 0)
        => item.itemAttributes.TryGetValue("atk", out var strength)
            ? (int)MathF.Floor((item.Charged(Math.Max(0, powerLevel)) + bonus) * strength) : null;

    /// <summary>
    /// An item without "atk" does nothing. Otherwise, with a charged value of 4, a bonus of 3 and
    /// atk 2, the loss is (4 + 3) * 2 = 14, rounded down.
    /// </summary>
    internal void Hurt(PickingItemData item, int powerLevel)
    {
        var bonus = damageEffectAmount * item.itemAttributes.GetValueOrDefault(damageEffectAttribute);
        if (isDead || DamageOf(item, powerLevel, bonus) is not { } damage) return;
        _currentHp -= damage;
        (_barBackWaitingTime, _targetRatio) = (1, MathF.Max(0, _currentHp / (float)monsterHp));
        // Reads isDead after the loss, so the shot that empties the hp plays "Die". Later shots
        // return early, which keeps the death callback to one call.
        actor?.SetTrigger(isDead ? "Die" : "Hurt");
        if (!isDead) return;
        callBackOnMonsterDead?.Invoke(this);
        owner.DestroyIn(1.5f);
    }

    public void OnUpdate(float deltaTime)
    {
        if (isDead) return;
        attackCoolDown -= deltaTime;
        // The attack animation starts ahead of the bite, at 0.5 seconds left by default;
        // preAttacked keeps it from starting again each frame.
        if (!preAttacked && attackCoolDown <= preAttackAnimationTime)
        {
            actor?.SetTrigger("Attack");
            preAttacked = true;
        }
        if (attackCoolDown > 0) return;
        if (attackTriggerEffectTransform is { } place) attackTriggerEffect?.ShowAt(place.worldPosition, 3);
        DoAttackNPC();
    }

    public void DoAttackNPC()
    {
        // Resets before the callback, so a cooldown that the callback sets is not overwritten.
        ResetAttackCoolDown();
        callBackOnMonsterAttack?.Invoke(atk);
    }

    protected override void Frame()
    {
        if (hpBarRoot.IsAlive()) MainCamera.Face(hpBarRoot);
        if (bar is null || barBack is null) return;
        var seconds = Host.Current.delta;
        bar.fill = Smooth.Follow(bar.fill, _targetRatio, ref _barVelocity, 0.3f, seconds);
        // The back bar waits one second after the latest hit before it follows, so the hp just
        // lost stays visible for a moment.
        if (_barBackWaitingTime > 0) _barBackWaitingTime -= seconds;
        else barBack.fill = Smooth.Follow(barBack.fill, _targetRatio, ref _barBackVelocity, 0.8f, seconds);
    }
}
