/*
 * Runs one shooting attack of a monster with two hands, started by Reaction and driven by Frame.
 * Three clocks in Rhythm repeat a round in which the right hand fires, then the left, and then the
 * charge effects come back. A hit on a hand during the attack silences it and paints it red.
 * EndShooting comes when both hands have been silent for over 3 seconds or 12 seconds have passed;
 * it puts the looks back and hands "EndShoot" to the mind.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>Two hands that shoot in turn, until both have been hit or their time is up.</summary>
public sealed class FoxRobotShootingControl : MonsterMessageReactor
{
    const float StartDelay = 1, RightAt = 1.35f, LeftAt = 1.52f, Loop = 2, SilentSeconds = 3, MostSeconds = 12;

    public Animator? animator;
    public SceneObject leftHandShotPos = null!, rightHandShotPos = null!;
    public Collider? leftHandReactionPart, rightHandReactionPart;
    /// <summary>What turns red on a hand that was hit; else the hand itself.</summary>
    public SceneObject? leftHandRenderer, rightHandRenderer;
    public Template? bigBullet, shootEffect, partBrokenEffect, storingEffect;
    public string skillName = "";

    bool _progressAttack, _leftHandStoped, _rightHandStoped;
    SceneObject? leftHandPrepareEffect, rightHandPrepareEffect;
    float _disableAttackTime, _leftShootTime, _rightShootTime, _loopShootTime, _shootingProgressTime;

    public override MessageReactor? Setup(cMonster theMonster)
    {
        var table = base.Setup(theMonster);
        Listen(leftHandReactionPart, HitLeft);
        Listen(rightHandReactionPart, HitRight);
        leftHandRenderer ??= leftHandReactionPart?.owner;
        rightHandRenderer ??= rightHandReactionPart?.owner;
        (leftHandPrepareEffect, rightHandPrepareEffect) = (Charge(leftHandShotPos), Charge(rightHandShotPos));
        return table;
    }

    static void Listen(Collider? hand, Action answer)
    {
        if (hand is null) return;
        // Listens only where it adds the reactor itself, so a second Setup on the same hand does
        // not make one hit answer twice.
        if (hand.owner.Get<ShootReactor>() is null) hand.owner.Add<ShootReactor>().React += (_, _) => answer();
        if (hand.owner.Get<BurstReactor>() is null) hand.owner.Add<BurstReactor>().React += (_, _) => answer();
    }

    SceneObject? Charge(SceneObject muzzle)
    {
        if (storingEffect?.Make(muzzle) is not { } effect) return null;
        (effect.position, effect.scale) = (default, new Vector3(2.5f));
        effect.SetActive(false);
        return effect;
    }

    public override void Reaction()
    {
        _progressAttack = true;
        // The hands are set working again here, not in StartShooting, which sets only clocks and
        // effects.
        _leftHandStoped = _rightHandStoped = false;
        StartShooting();
        animator?.SetBool("PrepareAttack", true);
    }

    public void StartShooting()
    {
        _disableAttackTime = _shootingProgressTime = 0;
        _leftShootTime = _rightShootTime = _loopShootTime = 0;
        leftHandPrepareEffect?.SetActive(true);
        rightHandPrepareEffect?.SetActive(true);
    }

    protected override void Frame()
    {
        // While the game is paused no clock moves, so the attack goes on from where it stopped.
        if (!_progressAttack || MonsterProjectile.GamePause || monster is not { Released: false, unit.IsAlive: true }) return;
        var dt = Host.Current.delta;
        _shootingProgressTime += dt;
        // The rhythm starts a second late, so the first right shot falls at about 2.35 seconds and
        // the first left one at about 2.52. Rounds of 2 seconds leave room for five before the
        // limit of 12.
        if (_shootingProgressTime > StartDelay) Rhythm(dt);
        if (_leftHandStoped && _rightHandStoped) _disableAttackTime += dt;
        if (_disableAttackTime > SilentSeconds || _shootingProgressTime > MostSeconds) EndShooting();
    }

    /// <summary>
    /// True only in the step that passes the moment; after that the clock stands until it is set to
    /// 0. With steps of 0.25 and a moment of 1.52 it goes from 1.5 to 1.75, answers true, and then
    /// stays there.
    /// </summary>
    static bool Reaches(ref float time, float dt, float moment) => time < moment && (time += dt) >= moment;

    void Rhythm(float dt)
    {
        if (Reaches(ref _leftShootTime, dt, LeftAt) && !_leftHandStoped) DoLeftShoot();
        // The trigger goes out as long as either hand still works, even if only the left one does.
        if (Reaches(ref _rightShootTime, dt, RightAt) && !(_leftHandStoped && _rightHandStoped))
        {
            animator?.SetTrigger("PrepareAttackEnd");
            if (!_rightHandStoped) DoRightShoot();
        }
        if (!Reaches(ref _loopShootTime, dt, Loop)) return;
        // All three go back together, which keeps the hands from drifting apart over the rounds.
        _leftShootTime = _rightShootTime = _loopShootTime = 0;
        if (!_leftHandStoped) leftHandPrepareEffect?.SetActive(true);
        if (!_rightHandStoped) rightHandPrepareEffect?.SetActive(true);
    }

    public void DoLeftShoot() => Shoot(leftHandShotPos, leftHandPrepareEffect);
    public void DoRightShoot() => Shoot(rightHandShotPos, rightHandPrepareEffect);

    void Shoot(SceneObject muzzle, SceneObject? charge)
    {
        if (bigBullet?.Make() is { } bullet)
        {
            (bullet.worldPosition, bullet.worldRotation) = (muzzle.worldPosition, muzzle.worldRotation);
            if (PlayerInAdventure.Here is { } player)
                bullet.Get<MonsterStraightBullet>()?.Emit(muzzle.worldPosition, player.owner.worldPosition, monster, skillName);
        }
        charge?.SetActive(false);
        if (shootEffect?.Make() is { } flash) (flash.worldPosition, flash.worldRotation) = (muzzle.worldPosition, muzzle.worldRotation);
    }

    void HitLeft() => Silence(ref _leftHandStoped, leftHandRenderer, leftHandPrepareEffect, leftHandShotPos);
    void HitRight() => Silence(ref _rightHandStoped, rightHandRenderer, rightHandPrepareEffect, rightHandShotPos);

    void Silence(ref bool isStopped, SceneObject? hand, SceneObject? charge, SceneObject muzzle)
    {
        // Hits outside an attack leave no mark, as the red would stay until the next EndShooting.
        if (!_progressAttack) return;
        isStopped = true;
        Paint(hand, SKColors.Red);
        charge?.SetActive(false);
        partBrokenEffect?.Make(muzzle);
    }

    static void Paint(SceneObject? hand, SKColor color) { if (hand is not null) Material.Of(hand).tint = color; }

    public void EndShooting()
    {
        _progressAttack = false;
        animator?.ResetTrigger("PrepareAttackEnd");
        animator?.SetBool("PrepareAttack", false);
        // Written straight into the field, over any message that is waiting there.
        monster.monsterMind.toMonsterAiMessage = "EndShoot";
        Paint(leftHandRenderer, SKColors.White);
        Paint(rightHandRenderer, SKColors.White);
        leftHandPrepareEffect?.SetActive(false);
        rightHandPrepareEffect?.SetActive(false);
    }
}

public sealed class FoxTankShootingControl : Behaviour;
