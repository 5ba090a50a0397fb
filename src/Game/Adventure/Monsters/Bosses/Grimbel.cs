/*
 * Runs a boss in two phases. Setup groups the armour pieces into parts and ties hit messages to
 * them; Hit takes pieces off, and once none is left MakeDecision calls for phase two. Until then
 * the decisions go through a fixed round of sweeps, volleys and a trap, with step shared between
 * the sweeps and Volley, which OnUpdate drives. In phase two OnUpdate only flies the core from
 * point to point until "Die". The trap is an object of its own that the boss releases or breaks,
 * and that reports back when it is shot to pieces.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>
/// Wears its armour in pieces, part by part. While there is any left it sweeps, shoots and sets traps; without it, its core
/// flies about until it is calmed.
/// </summary>
public sealed class Grimbel : MonsterCore
{
    /// <summary>One part of the body: how many hits a piece takes, and what is left of the pieces.</summary>
    sealed class Part(int most, List<SceneObject> pieces)
    {
        /// <summary>
        /// The very list of the public field, not a copy: a piece broken off leaves that field too.
        /// </summary>
        public readonly List<SceneObject> pieces = pieces;
        public readonly int most = most;
        public int hp = most;
    }

    /// <summary>A sword that grows and shrinks.</summary>
    sealed class Sword(List<SceneObject> blades)
    {
        float _target = Short, _long = Short, _speed, _delay, _time;
        bool _changing;

        /// <summary>
        /// Only notes the wish; Update waits out the delay before it moves the blades. A new call
        /// replaces a change under way and carries on from the current length.
        /// </summary>
        public void Change(float length, float delay) => (_target, _delay, _time, _changing) = (length, delay, 0, true);

        public void Update(float dt)
        {
            if (!_changing) return;
            if (_time > _delay)
            {
                _long = Smooth.Follow(_long, _target, ref _speed, 0.35f, dt);
                // Jumps the last 0.1, so that the change comes to an end and the blades are no
                // longer moved.
                if (MathF.Abs(_long - _target) < 0.1f) (_long, _changing) = (_target, false);
                foreach (var blade in blades) blade.position = new(0, 0, _long);
            }
            _time += dt;
        }
    }

    const int UpBodyMaxHp = 3, LowBodyMaxHp = 2;
    const int LeftBodyMaxHp = 3, LeftShoulderMaxHp = 1, LeftLegMaxHp = 2, LeftFootMaxHp = 3;
    const int RightBodyMaxHp = 3, RightShoulderMaxHp = 1, RightLegMaxHp = 2, RightFootMaxHp = 3;
    const int CannonSkill = 3, LastCombo = 5, BeforeTheFirst = 100;
    const float Short = 3.5f, Long = 9, CoreSpeed = 30, CoreArrives = 3;

    public List<SceneObject> upBodyDrop = [], lowBodyDrop = [];
    public List<SceneObject> leftBodyDrop = [], leftShoulderDrop = [], leftArmDrop = [], leftLegDrop = [], leftFootDrop = [];
    public List<SceneObject> rightBodyDrop = [], rightShoulderDrop = [], rightArmDrop = [], rightLegDrop = [], rightFootDrop = [];
    public Template? dropHitEffect, dropBreakEffect, phaseTwoBurstEffect, cannonBurstEffect, dropBulletTemplate, trapTemplate;
    public SceneObject? phaseOneCore, coreMonsterTransform;
    public Animator? coreMonsterAnimator;
    public List<SceneObject> randFlyTargetPoint = [], stepOneCannon = [], stepTwoCannon = [], leftHandSword = [], rightHandSword = [];

    readonly List<Part> _parts = [];
    int _remainDrop, step, _comboType, _flyToPointIndex;
    bool _enteredPhaseTwo, _phaseTwoFlying, _phaseTwoDead, _shootingProgress;
    float _phaseTwoPointCoolDownTime, shootingCD;
    Grimbel_BambooTrapController? _currentTrap;
    Sword _left = null!, _right = null!;

    public override void Setup(cMonster monsterComponent)
    {
        base.Setup(monsterComponent);
        _comboType = BeforeTheFirst;
        step = 0;
        _shootingProgress = _enteredPhaseTwo = _phaseTwoFlying = _phaseTwoDead = false;
        _currentTrap = null;
        (_left, _right) = (new(leftHandSword), new(rightHandSword));
        _parts.Clear();
        Wear(UpBodyMaxHp, upBodyDrop, "UpBody");
        Wear(LowBodyMaxHp, lowBodyDrop, "LowBody");
        Wear(LeftBodyMaxHp, leftBodyDrop, "LeftBody");
        Wear(RightBodyMaxHp, rightBodyDrop, "RightBody");
        Wear(LeftShoulderMaxHp, leftShoulderDrop, "LeftShoulder");
        Wear(RightShoulderMaxHp, rightShoulderDrop, "RightShoulder");
        Wear(LeftLegMaxHp, leftLegDrop, "LeftLeg");
        Wear(RightLegMaxHp, rightLegDrop, "RightLeg");
        Wear(LeftFootMaxHp, leftFootDrop, "LeftFoot", "LeftKnee");
        Wear(RightFootMaxHp, rightFootDrop, "RightFoot", "RightKnee");
        Wear(1, leftArmDrop);                               // nothing breaks these two
        Wear(1, rightArmDrop);
        Hear(
            ("MakeDecision", MakeDecision),
            ("GetIntoPhaseTwo", GetIntoPhaseTwo),
            ("Die", Die),
            ("GoTrap", GoTrap),
            ("ReleaseTrap", () => _currentTrap?.CallToRelease()),
            ("LeftHandLong", () => _left.Change(Long, 1.5f)),
            ("RightHandLong", () => _right.Change(Long, 1.5f)),
            ("LeftHandShort", () => _left.Change(Short, 0)),
            ("RightHandShort", () => _right.Change(Short, 0)));
        CountDrops();
        coreMonsterTransform?.SetActive(false);
        // Set free from the boss, or the goals would move along with it.
        foreach (var point in randFlyTargetPoint) point.SetParentInPlace(null);
    }

    /// <summary>
    /// Each area gets a message of its own but the same Part: hits on LeftFoot and LeftKnee wear
    /// down one shared count of 3.
    /// </summary>
    void Wear(int most, List<SceneObject> pieces, params ReadOnlySpan<string> areas)
    {
        var part = new Part(most, pieces);
        _parts.Add(part);
        foreach (var area in areas) Hear((area + "_Hurt", () => Hit(part)));
    }

    void CountDrops() => _remainDrop = _parts.Sum(part => part.pieces.Count);

    void Hit(Part part)
    {
        if (part.pieces.Count == 0) return;
        var piece = part.pieces[0];
        // At 3 hits to a piece, two only show the hit effect; the third takes pieces[0] off, and
        // the count starts again at 3 for the next one.
        if (--part.hp > 0)
        {
            Play(dropHitEffect, piece);
            return;
        }
        part.hp = part.most;
        piece.SetActive(false);
        Play(dropBreakEffect, piece);
        part.pieces.RemoveAt(0);
        CountDrops();
    }

    static void Play(Template? effect, SceneObject piece)
    {
        if (effect is null || piece.Get<Collider>() is not { } box) return;
        // A piece that breaks has just been switched off, so the effect hangs on an object of its
        // own with the same place, turn and scale. A piece without a collider gets no effect.
        var holder = new SceneObject("piece effect") { scale = piece.scale };
        (holder.worldPosition, holder.worldRotation) = (piece.worldPosition, piece.worldRotation);
        effect.Make(holder).position = box.box.middle;
        holder.DestroyIn(2);
    }

    static void Play(Template? effect, SceneObject at, float seconds)
    {
        if (effect?.Make() is not { } made) return;
        (made.worldPosition, made.worldRotation) = (at.worldPosition, at.worldRotation);
        made.DestroyIn(seconds);
    }

    public override void OnUpdate(float dt)
    {
        if (monsterComponent is null) return;
        // The swords and a running volley are left behind here: from phase two on only the core
        // moves.
        if (_enteredPhaseTwo)
        {
            if (!_phaseTwoDead) FlyAbout(dt);
            return;
        }
        _left.Update(dt);
        _right.Update(dt);
        if (_shootingProgress) Volley(dt);
    }

    // ---- what it does next

    void MakeDecision()
    {
        // Comes before the round, so a sweep half done is dropped once the armour is gone.
        if (_remainDrop == 0)
        {
            Tell("PhaseTwo");
            return;
        }
        // A step of 0 means the last combo is done. _comboType goes from 100 to 0, then 1, 2, 3,
        // 4, 5 and round again: left-first sweep, shooting, right-first sweep, trap, middle
        // attack, shooting.
        if (step == 0)
        {
            _shootingProgress = false;
            _comboType = _comboType >= LastCombo ? 0 : _comboType + 1;
        }
        switch (_comboType)
        {
            case 0: Sweep("UseLeftAttack", "UseRightAttack"); break;
            case 2: Sweep("UseRightAttack", "UseLeftAttack"); break;
            case 3: Tell("UseTrap"); break;
            case 4: if (step == 0) Tell("UseMiddleAttack"); break;
            // Combos 1 and 5. step leaves 0, so another decision before the volley is over stays
            // with shooting and starts it again from the wait of 2 seconds.
            default:
                Tell("UseShooting");
                step = 1;
                GoShoot();
                break;
        }
    }

    void Sweep(string first, string second)
    {
        // A sweep takes three decisions: steps 0, 1 and 2 give first, second and the middle
        // attack, and only then may the combo change.
        Tell(step switch { 0 => first, 1 => second, _ => "UseMiddleAttack" });
        step = step < 2 ? step + 1 : 0;
    }

    public void GoShoot() => (_shootingProgress, shootingCD) = (true, 2);
    public void IdleThenReset() => Tell("Reset");

    /// <summary>
    /// Each step sets the wait for the next. After 2 seconds comes the trigger, 0.2 later the first
    /// cannons, 0.5 later the second ones, and 6 later "EndShooting": about 8.7 seconds in all.
    /// </summary>
    void Volley(float dt)
    {
        if (shootingCD > 0)
        {
            shootingCD -= dt;
            return;
        }
        switch (step)
        {
            case 1:
                actor?.SetTrigger("Shoot");
                (step, shootingCD) = (2, 0.2f);
                break;
            case 2:
                foreach (var cannon in stepOneCannon) Shoot(cannon);
                (step, shootingCD) = (3, 0.5f);
                break;
            case 3:
                foreach (var cannon in stepTwoCannon) Shoot(cannon);
                (step, shootingCD) = (4, 6);
                break;
            default:
                (_shootingProgress, step) = (false, 0);
                Tell("EndShooting");
                break;
        }
    }

    void Shoot(SceneObject cannon)
    {
        Play(cannonBurstEffect, cannon, 1.5f);
        // The burst shows in any case; a shot needs a player and the skill with id 3.
        if (!cPlayer.HasInstance || !monsterComponent!.monsterMind.skillsDictById.TryGetValue(CannonSkill, out var skill)) return;
        if (dropBulletTemplate?.Make() is not { } shot) return;
        (shot.worldPosition, shot.worldRotation) = (cannon.worldPosition, cannon.worldRotation);
        if (shot.Get<MonsterProjectile>() is not { } projectile) return;
        projectile.Setup(monsterComponent, skill);
        projectile.Emit(cannon, cPlayer.Instance.unit);
    }

    // ---- traps

    void GoTrap()
    {
        // The boss keeps one trap at a time: the old one breaks even when there is no player to
        // set a new one on.
        if (_currentTrap.IsAlive()) _currentTrap.DirectBreak();
        _currentTrap = null;
        if (!cPlayer.HasInstance || trapTemplate?.Make() is not { } trap) return;
        (trap.worldPosition, trap.scale) = (cPlayer.Instance.unit.position, Vector3.One);
        _currentTrap = trap.Get<Grimbel_BambooTrapController>();
        _currentTrap?.Setup(this);
    }

    /// <summary>
    /// Lets go of a trap that was shot, so a later "ReleaseTrap" finds nothing to open.
    /// </summary>
    public void ReportTrapBroke() => _currentTrap = null;

    // ---- without its armour

    void GetIntoPhaseTwo()
    {
        (_enteredPhaseTwo, _phaseTwoFlying) = (true, false);
        if (phaseOneCore is not null)
        {
            phaseOneCore.SetActive(false);
            Play(phaseTwoBurstEffect, phaseOneCore, 2);
        }
        coreMonsterTransform?.SetActive(true);
        monsterComponent!.directionUi?.RequestHide();
    }

    void FlyAbout(float dt)
    {
        if (coreMonsterTransform is not { } core || randFlyTargetPoint.Count == 0) return;
        if (_phaseTwoFlying)
        {
            var way = randFlyTargetPoint[_flyToPointIndex].worldPosition - core.worldPosition;
            if (way.Length() < CoreArrives)
            {
                _phaseTwoFlying = false;
                _phaseTwoPointCoolDownTime = Chance.Range(1.5f, 3.5f);
            }
            else
            {
                core.LookAlong(way);
                // At a speed of 30, a frame of 0.02 seconds moves it 0.6. The limit matters only
                // for frames over 0.1 seconds, which could carry it past the point.
                core.worldPosition += way.Unit() * MathF.Min(CoreSpeed * dt, way.Length());
            }
        }
        else if ((_phaseTwoPointCoolDownTime -= dt) <= 0)
        {
            // May draw the point it is already at; the next frame then counts as an arrival and a
            // new pause begins.
            _flyToPointIndex = Chance.Next(randFlyTargetPoint.Count);
            _phaseTwoFlying = true;
        }
    }

    void Die()
    {
        (_phaseTwoFlying, _phaseTwoDead) = (false, true);
        // Needed if it dies still in its armour, when the core has not been shown yet.
        coreMonsterTransform?.SetActive(true);
        coreMonsterAnimator?.SetTrigger("Die");
    }
}

/// <summary>Bamboo that closes around the player, until it is shot to pieces.</summary>
public sealed class Grimbel_BambooTrapController : Behaviour
{
    public enum Status { Start, Charge, Release, Broken }

    const float Remains = 5;

    public Animator? mainAnimator;
    public List<Animator> childAnim = [];
    /// <summary>Carries the collider that can be hit.</summary>
    public SceneObject collisionDetectionObject = null!;
    public int trapHp = 30;

    int _countHp;
    Grimbel? _boss;

    public Status currentStatus { get; private set; }

    public void Setup(Grimbel boss)
    {
        mainAnimator ??= owner.Get<Animator>();
        (currentStatus, _boss) = (Status.Start, boss);
        CallToCharge();
        _countHp = trapHp;
        collisionDetectionObject.GetOrAdd<ShootReactor>().React += OnShoot;
        // Off until CallToRelease, so that shots do not wear the trap down while it charges.
        collisionDetectionObject.SetActive(false);
    }

    void Play(string trigger) { foreach (var one in childAnim) one.SetTrigger(trigger); }

    public void CallToCharge()
    {
        mainAnimator?.SetTrigger("bambooCharging");
        Play("bambooCharging");
        currentStatus = Status.Charge;
    }

    public void CallToRelease()
    {
        Play("bambooRelease");
        currentStatus = Status.Release;
        collisionDetectionObject.SetActive(true);
    }

    /// <summary>
    /// Leaves the object in the scene; DirectBreak also removes it, after 5 seconds in which the
    /// break can be seen.
    /// </summary>
    public void CallToBreak()
    {
        collisionDetectionObject.SetActive(false);
        Play("bambooBreak");
        currentStatus = Status.Broken;
    }

    public void DirectBreak()
    {
        CallToBreak();
        owner.DestroyIn(Remains);
    }

    public void OnShoot(NervousBullet bullet, Vector3 hitPos)
    {
        // A bullet without "atk" does nothing, nor does a shot once the count is used up. With 30
        // and an atk of 12 it goes 18, 6, -6 and breaks at the third hit.
        if (_countHp <= 0 || !bullet.bulletData.PickingItemData.itemAttributes.TryGetValue("atk", out var atk)) return;
        _countHp -= atk;
        if (_countHp > 0) return;
        DirectBreak();
        // Told only here: when the boss breaks the trap itself in GoTrap, it clears its reference
        // on its own.
        _boss?.ReportTrapBroke();
    }
}
