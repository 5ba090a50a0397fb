/*
 * Lets a monster move to its target and strike. After "FreeFight", OnUpdate swings between two
 * states: No asks the movement pattern to go where the target is, and Fight sends "OrderFight" in
 * each frame in which the pattern says attackable.
 */
namespace Streetlore;

/// <summary>Floats after its target, and strikes whenever it has come close.</summary>
public sealed class GhostObject : MonsterCore
{
    public enum Action { No, Fight }

    public GhostMonsterMovementPattern? _movementPattern;

    float _actionCoolDown;
    bool _inFreeFight;
    Action _currentAction;

    public override void Setup(cMonster monsterComponent)
    {
        base.Setup(monsterComponent);
        monsterComponent.movementPattern = _movementPattern?.Setup(this);
        Hear(("FreeFight", () => _inFreeFight = true), ("DoFight", () => { }));
        (_actionCoolDown, _currentAction) = (0, Action.No);
    }

    public override void OnUpdate(float dt)
    {
        if (!_inFreeFight || unit is not { IsAlive: true }) return;
        if (monsterComponent!.monsterMind.currentMainTarget is not { Released: false } target) return;
        if (_currentAction == Action.Fight)
        {
            if (_movementPattern!.attackable) Tell("OrderFight");
            else _currentAction = Action.No;                // asks again, for where the target is now
        }
        else if (_actionCoolDown > 0) _actionCoolDown -= dt;
        else if (_movementPattern is { } pattern)
        {
            _currentAction = Action.Fight;
            // While it is not attackable, one frame sends this request and the next falls back to
            // No, so the goal is renewed every second frame.
            pattern.RequestMoveToFixPointAndFaceTarget(target.position, target.transform!);
        }
    }
}
