/*
 * Alternates between an attack, circling or diving, and a rest of random length. Once "FreeFight"
 * is heard and there is a target, Choose picks an attack and asks the movement pattern for it, and
 * Fire lets rockets go in salvos while the pattern says attackable. Rest then leads to Idle, from
 * which WakeUp goes back to the choice. Circling ends by its own clock, a dive by the callback
 * given to the pattern. Both attacks share the launch state, which is cleared before each.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Rockets while it circles, rockets while it dives, and a rest in between.</summary>
public sealed class FlyingFox : MonsterCore
{
    public enum Action { No, OrbitShoot, Strike, Idle }

    const float RocketSeperateTime = 0.5f, TargetActionTime = 8, SalvoPause = 3;

    public FlyingMonsterMovementPattern? _movementPattern;
    public bool _doOrbitAttack = true, _doStrikeAttack = true;
    public float _minIdleTime = 2, _devIdleTime = 4;
    /// <summary>One rocket each, salvo by salvo.</summary>
    public List<SceneObject> _rocketLaunchers = [];
    public string missileSkillKey = "FoxMissile";

    readonly List<Action> _regAction = [];
    bool _inFreeFight, _rocketLaunching;
    Action _currentAction;
    float _currentActionTime, _rocketShootSeprateTimeCount, _shootCoolDownCount, _idleTime;
    int _launchIndex;
    float _nameHeight;

    cMonsterMind Mind => monsterComponent!.monsterMind;

    public override void Setup(cMonster monsterComponent)
    {
        base.Setup(monsterComponent);
        // Measured in Setup, so that OnUpdate can hold the label at this height however the fox
        // tilts.
        _nameHeight = uiPos.worldPosition.Y - owner.worldPosition.Y;
        _regAction.Clear();
        if (_doOrbitAttack) _regAction.Add(Action.OrbitShoot);
        if (_doStrikeAttack) _regAction.Add(Action.Strike);
        Hear(("FreeFight", () => _inFreeFight = true));
        monsterComponent.movementPattern = _movementPattern?.Setup(this);
        _inFreeFight = false;
        _currentAction = Action.No;
        _currentActionTime = 0;
        ResetShootRocket();
    }

    public override void OnUpdate(float dt)
    {
        uiPos.worldPosition = owner.worldPosition + Vector3.UnitY * _nameHeight;        // head down, it would hide behind its name
        if (!_inFreeFight || unit is not { IsAlive: true } || Mind.currentMainTarget is not { Released: false } target) return;
        switch (_currentAction)
        {
            case Action.No: Choose(target); break;
            case Action.Idle: WakeUp(dt); break;
            default:
                if (!_movementPattern!.attackable) break;
                // Time counts only while attackable, so the way to the orbit does not use up the 8
                // seconds.
                _currentActionTime += dt;
                Fire(dt);
                if (_currentAction == Action.OrbitShoot && _currentActionTime > TargetActionTime) Rest();
                break;
        }
    }

    void WakeUp(float dt)
    {
        if ((_idleTime -= dt) > 0) return;
        _currentAction = Action.No;
        Log.Note("End Idle");
    }

    void Choose(cUnit target)
    {
        // With neither attack switched on the list is empty, and the fox stays at No.
        if (_movementPattern is not { } pattern || _regAction.Count == 0) return;
        Log.Note("CurrentHasNoAction, Decide what to do");
        ResetShootRocket();
        _currentAction = Chance.Of(_regAction);
        // No pause before the first salvo: the first call of Fire finds 0 - dt <= 0 and starts it.
        _currentActionTime = _shootCoolDownCount = 0;
        if (_currentAction == Action.OrbitShoot) pattern.RequestOrbitMovement(5, 9, target.transform!);
        else pattern.RequestStrikeMovement(20, 15, EndStrikeCallBack, target.transform!, 12);
    }

    void EndStrikeCallBack() => Rest();

    void Rest()
    {
        // A salvo cut short here is not taken up again; Choose starts over from the first
        // launcher.
        _rocketLaunching = false;
        _currentAction = Action.Idle;
        _idleTime = Chance.Range(_minIdleTime, _minIdleTime + _devIdleTime);
        _movementPattern!.StopMovementPattern();
    }

    // ---- rockets

    public void ResetShootRocket() => (_rocketShootSeprateTimeCount, _rocketLaunching, _launchIndex) = (0, false, 0);

    public void CompleteShootRocket()
    {
        ResetShootRocket();
        _shootCoolDownCount = SalvoPause;
    }

    void Fire(float dt)
    {
        if (_rocketLaunching)
        {
            _rocketShootSeprateTimeCount += dt;
            // With four launchers, rockets leave about 0.5, 1, 1.5 and 2 seconds after the salvo
            // starts. Then come 3 seconds of pause, and the next salvo's first rocket follows half
            // a second after that.
            if (_rocketShootSeprateTimeCount >= RocketSeperateTime && _launchIndex < _rocketLaunchers.Count) ShootOne();
        }
        else if ((_shootCoolDownCount -= dt) <= 0)
        {
            Log.Note("Start Shoot Rocket");
            ResetShootRocket();
            _rocketLaunching = true;
        }
        else if (_currentAction == Action.Strike) Log.Note($"Cool down: {_shootCoolDownCount}");
    }

    void ShootOne()
    {
        if (!Mind.skillsDictByKey.TryGetValue(missileSkillKey, out var skill))
        {
            Log.Error($"Cannot find corresponding attack skill info: {monsterComponent!.monsterName} : {missileSkillKey}");
            return;
        }
        if (_currentAction == Action.Strike) Log.Note($"{_launchIndex} : {_rocketLaunchers.Count}");
        Log.Note("Shoot!");
        // Held in locals, because _launchIndex may have moved on by the time the loading
        // completes.
        var (launcher, monster) = (_rocketLaunchers[_launchIndex], monsterComponent!);
        Scenes.Instantiate(skill.projectileAddress ?? "", launcher).Completed += load =>
        {
            if (load.made is not { } rocket) return;
            // Cut loose from the launcher, or it would go on moving with the fox.
            rocket.SetParentInPlace(null);
            rocket.worldRotation = launcher.worldRotation;
            if (rocket.Get<MonsterMissile>() is not { } missile) return;
            missile.Setup(monster, skill);
            // The target is read when the rocket has been loaded, not when it was ordered.
            missile.Emit(launcher, monster.monsterMind.currentMainTarget);
        };
        (_rocketShootSeprateTimeCount, _launchIndex) = (0, _launchIndex + 1);
        if (_launchIndex >= _rocketLaunchers.Count) CompleteShootRocket();
    }
}
