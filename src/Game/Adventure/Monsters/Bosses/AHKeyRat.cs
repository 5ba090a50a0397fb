/*
 * Drives a boss that runs or flies between hiding places. Messages heard in Setup lead either to a
 * proposal, written into the mind's toMonsterAiMessage, or straight to a run, a flight or death. A
 * run is handed to the mover, while a flight is carried out in OnUpdate, frame by frame along a
 * curve of four points. The covers come from a singleton in the scene.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Runs for cover, or flies to it when it is hit. It proposes; its mind decides.</summary>
public sealed class AHKeyRat : MonsterCore
{
    public List<string> ActionList = [], FlyActionList = [];
    public float _flyDuration = 3, _landingDuration = 1, _dieForce = 5, _dieTorque = 2;

    Vector3[] _flyPoints = [];
    bool _isDying, _isFlying, _isLanding;
    float _flyProgress;
    cMonsterMind _monsterMind = null!;

    public override void Setup(cMonster monsterComponent)
    {
        base.Setup(monsterComponent);
        _monsterMind = monsterComponent.monsterMind;
        Hear(
            ("MakeDecision", () => Propose(ActionList)),
            ("FlyThinkingEnter", () => Propose(FlyActionList)),
            ("Hurt", () => AssignMonsterAiMessage("GetHurt")),
            ("HurtEnter", () => AssignMonsterAiMessage(Chance.Next(2) == 0 ? "Run" : "Fly")),
            ("RunEnter", Run),
            ("FlyEnter", () => FlyTo(AHKeyRatCover.Here?.GetRandomHighCover())),
            ("ToGroundEnter", () => FlyTo(AHKeyRatCover.Here?.GetRandomCover())),
            ("Die", Die));
    }

    void Propose(List<string> decisions) { if (decisions.Count > 0) AssignMonsterAiMessage(Chance.Of(decisions)); }

    /// <summary>A decision that is waiting stays; only a cry of pain gives way.</summary>
    void AssignMonsterAiMessage(string message)
    {
        // With "GetHurt" waiting, "Run" takes its place; with "Run" waiting, a later "GetHurt" is
        // dropped.
        if (_monsterMind.toMonsterAiMessage is "" or "GetHurt") _monsterMind.toMonsterAiMessage = message;
    }

    void Run()
    {
        // Without a cover object in the scene, or with an empty list, it runs to some place around
        // it instead.
        var point = AHKeyRatCover.Here?.GetRandomCover()?.worldPosition ?? unit!.SomewhereAround();
        _monsterMind.targetPosition = point;
        aStarMonsterMover?.CallMove(point);
        _monsterMind.haveTargetPosition = true;
        // Starts afresh for the mind: a flag left from the last arrival would make this run look
        // finished at once.
        _monsterMind.arrivedTargetPosition = false;
        _monsterMind.lastStandPos = (actor?.owner ?? owner).worldPosition;
        _monsterMind.noMovementTime = 0;
    }

    void FlyTo(SceneObject? cover)
    {
        if (cover is null) return;
        _flyPoints = [owner.worldPosition, unit!.SomewhereAround(up: 1), unit.SomewhereAround(up: 1), cover.worldPosition];
        _isFlying = true;
        _isLanding = false;
        _flyProgress = 0;
    }

    /// <summary>Leaves the first point towards the second, and comes to the last one from the third.</summary>
    static Vector3 Arc(Vector3[] points, float t)
    {
        // A cubic Bezier curve: t = 0 gives points[0], t = 1 gives points[3], and at t = 0.5 the
        // four weigh 1/8, 3/8, 3/8 and 1/8, so the middle points only pull at the path.
        var rest = 1 - t;
        return rest * rest * (rest * points[0] + 3 * t * points[1]) + t * t * (3 * rest * points[2] + t * points[3]);
    }

    public override void OnUpdate(float dt)
    {
        if (!_isFlying || _isDying) return;
        _flyProgress += dt;
        var from = owner.worldPosition;
        owner.worldPosition = Arc(_flyPoints, MathF.Min(1, _flyProgress / _flyDuration));
        owner.LookAlong((owner.worldPosition - from) with { Y = 0 });
        // With 3 and 1 seconds this comes 2 seconds into the flight; the flag keeps it from being
        // proposed again during the last second.
        if (!_isLanding && _flyProgress >= _flyDuration - _landingDuration)
        {
            _isLanding = true;
            AssignMonsterAiMessage("FlyEnd");
        }
        if (_flyProgress >= _flyDuration) _isFlying = false;
    }

    void Die()
    {
        // Stops OnUpdate from setting the position, which would fight the body that physics now
        // moves.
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
        // Unlike the inherited version it keeps the mind's targetPosition, which AHKeyRat.Run
        // writes just before the call.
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
