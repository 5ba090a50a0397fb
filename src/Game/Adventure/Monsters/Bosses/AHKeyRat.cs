using System.Numerics;

namespace Streetlore;

/// <summary>Runs for cover, or flies to it when it is hit. It proposes; its mind decides.</summary>
public sealed class AHKeyRat : MonsterCore
{
    public List<string> ActionList = [], FlyActionList = [];
    public float _flyDuration = 3, _landingDuration = 1, _dieForce = 5, _dieTorque = 2;

    readonly Vector3[] _flyPoints = new Vector3[4];
    bool _isDying, _isFlying, _isLanding;
    float _flyProgress;
    cMonsterMind _monsterMind = null!;

    public override void Setup(cMonster monsterComponent)
    {
        base.Setup(monsterComponent);
        _monsterMind = monsterComponent.monsterMind;
        Hear(("MakeDecision", () => Propose(ActionList)), ("FlyThinkingEnter", () => Propose(FlyActionList)), ("Hurt", () => AssignMonsterAiMessage("GetHurt")),
            ("HurtEnter", () => AssignMonsterAiMessage(Chance.Next(2) == 0 ? "Run" : "Fly")), ("RunEnter", Run), ("FlyEnter", () => Fly(true)), ("ToGroundEnter", () => Fly(false)), ("Die", Die));
    }

    void Propose(List<string> decisions) { if (decisions.Count > 0) AssignMonsterAiMessage(Chance.Of(decisions)); }

    /// <summary>A decision that is waiting stays; only a cry of pain gives way.</summary>
    void AssignMonsterAiMessage(string message) { if (_monsterMind.toMonsterAiMessage is "" or "GetHurt") _monsterMind.toMonsterAiMessage = message; }

    void Run()
    {
        var point = unit!.position + new Vector3(2 * Chance.Range(0, 1f) - 1, 0, 2 * Chance.Range(0, 1f) - 1).Unit() * (3 + 8 * Chance.Range(0, 1f));
        if (AHKeyRatCover.HasInstance && AHKeyRatCover.Instance.GetRandomCover() is { } cover) point = cover.worldPosition;
        _monsterMind.targetPosition = point;
        aStarMonsterMover?.CallMove(point);
        (_monsterMind.haveTargetPosition, _monsterMind.arrivedTargetPosition) = (true, false);
        (_monsterMind.lastStandPos, _monsterMind.noMovementTime) = ((actor?.owner ?? owner).worldPosition, 0);
    }

    void Fly(bool high)
    {
        if (!AHKeyRatCover.HasInstance || (high ? AHKeyRatCover.Instance.GetRandomHighCover() : AHKeyRatCover.Instance.GetRandomCover()) is not { } cover) return;
        Vector3 Above() => unit!.position + new Vector3(2 * Chance.Range(0, 1f) - 1, Chance.Range(0, 1f), 2 * Chance.Range(0, 1f) - 1).Unit() * (3 + 8 * Chance.Range(0, 1f));
        (_flyPoints[0], _flyPoints[1], _flyPoints[2], _flyPoints[3]) = (owner.worldPosition, Above(), Above(), cover.worldPosition);
        (_isFlying, _isLanding, _flyProgress) = (true, false, 0);
    }

    public override void OnUpdate(float dt)
    {
        if (!_isFlying || _isDying) return;
        _flyProgress += dt;
        var (from, t) = (owner.worldPosition, _flyProgress / _flyDuration);
        var rest = 1 - t;
        owner.worldPosition = rest * rest * rest * _flyPoints[0] + 3 * rest * rest * t * _flyPoints[1] + 3 * rest * t * t * _flyPoints[2] + t * t * t * _flyPoints[3];
        owner.LookAlong((owner.worldPosition - from) with { Y = 0 });
        if (!_isLanding && _flyProgress >= _flyDuration - _landingDuration)
        {
            _isLanding = true;
            AssignMonsterAiMessage("FlyEnd");
        }
        if (_flyProgress >= _flyDuration) _isFlying = false;
    }

    void Die()
    {
        _isDying = true;
        var body = owner.GetOrAdd<Engine.Body>();
        body.kinematic = false;
        body.AddImpulse(Vector3.UnitY * _dieForce);
        body.AddSpin(Vector3.One * _dieTorque);
    }
}

/// <summary>Where it can hide.</summary>
public sealed class AHKeyRatCover : SingletonBehaviour<AHKeyRatCover>
{
    public List<SceneObject> CoverList = [], HighCoverList = [];
    public SceneObject? GetRandomCover() => CoverList.Count > 0 ? Chance.Of(CoverList) : null;
    public SceneObject? GetRandomHighCover() => HighCoverList.Count > 0 ? Chance.Of(HighCoverList) : null;
}

/// <summary>Its scripts say how it looks while it runs.</summary>
public sealed class AHKeyRatMover : AStarMonsterMover
{
    public override void CallMove(Vector3 targetPosition)
    {
        destination = targetPosition;
        StopLookTowardTarget();
        canMove = true;
    }

    public override void CallStop()
    {
        destination = Nowhere;
        if (monsterMind is not null) monsterMind.targetPosition = Nowhere;
        canMove = false;
    }
}
