/*
 * Chooses at random between a cannon shot, a gun fired while circling and a gun fired from a fixed
 * place, and runs one at a time. OnUpdate does nothing until "FreeFight" is heard; then Choose
 * waits out the cool-down, picks an action and asks the movement pattern to move. Orders to shoot
 * go out as messages while the pattern says attackable, and a flag holds back the next one.
 * EndAction stops the movement and starts a cool-down that gets shorter each time.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>A flying cannon: one great shot that can be spoilt, a gun while it circles, and a gun from where it stands.</summary>
public sealed class CorvaneFlyObject : MonsterCore
{
    public enum Action { No, MainCannonShoot, OrbitGunShoot, FixPointGunShoot }

    const int HitsToCut = 6;
    const float OrbitDistance = 12, OrbitSpeed = 3, SpeedUp = 0.05f;

    public int OnCutCannonGainScore = 300;
    public FlyingMonsterMovementPattern? _movementPattern;

    /// <summary>Some of them come more often.</summary>
    static readonly Action[] _regAction = [Action.MainCannonShoot, Action.OrbitGunShoot, Action.OrbitGunShoot, Action.FixPointGunShoot];

    Action _currentAction;
    float _actionCoolDown, _actionCoolDownSpeedUp, _fixShootCoolDown, _orbitShootCoolDownTimeCount, _targetOrbitShootCoolDownSpeedup;
    const float _actionCoolDownTarget = 5, _targetOrbitShootCoolDown = 3.5f;
    bool _inFreeFight, _inCannonShooting, _inFixPointShooting, _inOrbitShooting;
    int _stopMainCannonCount, _targetFixShootAmount = 5, _fixShootAmount = 5, _toShootCount, _targetOrbitShootAmount;

    cMonsterMind Mind => monsterComponent!.monsterMind;

    public override void Setup(cMonster monsterComponent)
    {
        base.Setup(monsterComponent);
        monsterComponent.movementPattern = _movementPattern?.Setup(this);
        Hear(
            ("FreeFight", () => _inFreeFight = true),
            ("AfterFixPointGunShootOne", () => _inFreeFight = true),
            ("CannonShootEnd", EndAction),
            ("MainCannon_Hurt", CannonHit),
            ("AfterOrbitGunShootOne", AfterShot));
        _inFreeFight = false;
        _currentAction = Action.No;
        _actionCoolDown = 0;
        _actionCoolDownSpeedUp = _targetOrbitShootCoolDownSpeedup = 1;
        _targetOrbitShootAmount = 3;
    }

    public override void OnUpdate(float dt)
    {
        if (!_inFreeFight || unit is not { IsAlive: true }) return;
        // A released target counts as none: such a frame only looks for another, and the
        // cool-downs stand still.
        if (Mind.currentMainTarget is not { Released: false } target)
        {
            UnitBehaviour.SelectMainTargetFromAllVisible(Mind);
            return;
        }
        switch (_currentAction)
        {
            case Action.No: Choose(dt, target); break;
            case Action.MainCannonShoot:
                // The flag lets the order out once per action, and hits on the cannon count only
                // after it is set.
                if (!_movementPattern!.attackable || _inCannonShooting) break;
                _inCannonShooting = true;
                Tell("OrderCannonShoot");
                break;
            case Action.OrbitGunShoot: Shoot(dt, ref _inOrbitShooting, ref _orbitShootCoolDownTimeCount, ref _toShootCount); break;
            case Action.FixPointGunShoot: Shoot(dt, ref _inFixPointShooting, ref _fixShootCoolDown, ref _fixShootAmount); break;
        }
    }

    void Choose(float dt, cUnit target)
    {
        if (_actionCoolDown > 0)
        {
            _actionCoolDown -= dt;
            return;
        }
        if (_movementPattern is not { } pattern) return;
        _currentAction = Chance.Of(_regAction);
        switch (_currentAction)
        {
            case Action.MainCannonShoot:
                GoAbove(target, 0.3f, 0.7f, 12);
                (_inCannonShooting, _stopMainCannonCount) = (false, HitsToCut);
                break;
            case Action.OrbitGunShoot:
                pattern.RequestOrbitMovement(OrbitDistance, Chance.Next(2) == 0 ? OrbitSpeed : -OrbitSpeed, target.transform!);
                (_toShootCount, _inOrbitShooting) = (_targetOrbitShootAmount, false);
                // Three times the usual wait before the first shot: 3.5 / 1 * 3 = 10.5 seconds in
                // the first orbit, 3.5 / 1.05 * 3 = 10 in the second.
                _orbitShootCoolDownTimeCount = _targetOrbitShootCoolDown / _targetOrbitShootCoolDownSpeedup * 3;
                _targetOrbitShootCoolDownSpeedup += SpeedUp;
                _targetOrbitShootAmount++;
                break;
            case Action.FixPointGunShoot:
                // Takes the old value and raises the stored one, so successive rounds have 5, 6, 7
                // shots.
                _fixShootAmount = _targetFixShootAmount++;
                (_fixShootCoolDown, _inFixPointShooting) = (3.5f, false);
                GoAbove(target, 0.4f, 0.2f, 17);
                break;
        }
    }

    /// <summary>To a place somewhere around the target, and above it.</summary>
    void GoAbove(cUnit target, float low, float more, float near)
    {
        // The upward share lies between low and low + more: 0.3 to 1 for the cannon, 0.4 to 0.6
        // for the gun.
        var way = (Directions.Burst(0) + Vector3.UnitY * Chance.Range(low, low + more)).Unit();
        _movementPattern!.RequestMoveToFixPointAndFaceTarget(target.position + way * Chance.Range(near, near + 5), target.transform!);
        aStarMonsterMover?.StopLookTowardTarget();
    }

    /// <summary>
    /// Both guns share this, each passing its own flag, clock and number of shots by reference.
    /// With none left, the wait after the last shot still runs out before the action ends.
    /// </summary>
    void Shoot(float dt, ref bool isShooting, ref float coolDown, ref int left)
    {
        if (!_movementPattern!.attackable || isShooting) return;
        if (coolDown > 0) coolDown -= dt;
        else if (left > 0)
        {
            isShooting = true;
            Tell("OrderShootGun");
            left--;
        }
        else EndAction();
    }

    void AfterShot()
    {
        _inOrbitShooting = _inFixPointShooting = false;
        _fixShootCoolDown = 1.2f;
        _orbitShootCoolDownTimeCount = _targetOrbitShootCoolDown / _targetOrbitShootCoolDownSpeedup;
    }

    void CannonHit()
    {
        // The counter stands last, so it goes down only for hits while the cannon is at work. Five
        // hits lower it from 6 to 1, and the sixth brings the score and the cut.
        if (_currentAction != Action.MainCannonShoot || !_inCannonShooting || --_stopMainCannonCount > 0) return;
        cAdventureScene.Gain(OnCutCannonGainScore);
        Tell("CutCannon");
    }

    void EndAction()
    {
        _movementPattern?.StopMovementPattern();
        CompleteOneAction();
    }

    public void CompleteOneAction()
    {
        (_currentAction, _actionCoolDown) = (Action.No, _actionCoolDownTarget / _actionCoolDownSpeedUp);
        // Raised after use: the waits are 5 seconds, then 5 / 1.05 = 4.76, then 5 / 1.1 = 4.55.
        _actionCoolDownSpeedUp += SpeedUp;
    }
}
