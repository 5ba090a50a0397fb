/*
 * Decides, for several kinds of target, where weak points show, how long they stay and what a hit
 * on them brings. Each kind builds on DamagePointBehaviour, whose OnDamagePointShoot takes the
 * damage first, then sends the prop its word and only then calls SpecialBehaviour, so the kinds
 * see the hit points as the shot left them. A hit on a trigger or an ordinary point starts a
 * showing, and the inherited countdown ends it through TurnOffWeakPoints. The inherited Setup
 * calls that method as well, so kinds that keep their own list of points fill it before
 * base.Setup.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>A weak point that jumps about near the first hit, closer every time.</summary>
public class DamagePointBehaviour_Rock : DamagePointBehaviour
{
    public ShootReactor_ResourceDamagePoint WeakPointTrigger = null!;
    public Collider WeakPointSpawnArea = null!;
    public SceneObject WeakPointTransform = null!;
    public float StartSpawnRadius = 1, MaxSpawnRadius = 1, SpawnRadiusDecayRate = 0.8f;
    /// <summary>
    /// The hit that began the showing, not the newest one: only TurnOnWeakPoints sets it, so the
    /// jumps of one showing all centre on the same place.
    /// </summary>
    Vector3 _lastHitPos;
    float _currentSpawnRadius;

    public override void TurnOffWeakPoints()
    {
        base.TurnOffWeakPoints();
        WeakPointTransform.SetActive(false);
    }

    public override void SpecialBehaviour(ResourceDamageInfo info)
    {
        // A trigger hit while the showing is on starts nothing, so centre and radius are kept
        // until the countdown has run out.
        if (!_isShowingWeakPoints && info.ResourceDamagePoint == WeakPointTrigger) TurnOnWeakPoints(info.HitPos);
        if (!info.ResourceDamagePoint.IsWeakPoint) return;
        UpdateWeakPoints();
        Sparkle(info);
    }

    public void TurnOnWeakPoints(Vector3 hitPos)
    {
        WeakPointTransform.SetActive(true);
        (_currentSpawnRadius, _lastHitPos) = (StartSpawnRadius, hitPos);
        UpdateWeakPoints();
    }

    public void UpdateWeakPoints()
    {
        Show(_weakPointDuration);
        FacePlayer(WeakPointTransform);
        // The shrinking comes before the first use: from 1 at a rate of 0.8 the first spot lies
        // within 0.8 on each axis, the next within 0.64, then 0.512. MaxSpawnRadius caps it if the
        // start or the rate is set high.
        _currentSpawnRadius = MathF.Min(_currentSpawnRadius * SpawnRadiusDecayRate, MaxSpawnRadius);
        float Aside() => Chance.Range(-_currentSpawnRadius, _currentSpawnRadius);
        var area = WeakPointSpawnArea;
        // The inner call brings the hit onto the area, the shifts move it along the area's own up
        // and right, and the outer call brings it back, so a large radius can't push the spot
        // outside. It is drawn once per jump, so several weak points would share it.
        var place = area.ClosestPoint(area.ClosestPoint(_lastHitPos) + area.owner.up * Aside() + area.owner.right * Aside());
        foreach (var point in WeakPoints)
        {
            point.owner.worldPosition = place;
            point.owner.SetActive(true);
            (point as CountedDamagePoint)?.SetTimer(_weakPointDuration);
        }
    }
}

/// <summary>A rock that falls apart in stages, and answers different tools differently.</summary>
public sealed class DamagePointBehaviour_GoldRush : DamagePointBehaviour_Rock
{
    [Record]
    public sealed class SpecialOnDamageAction
    {
        public string onHitMsg = "OnDamagePointHit", onWeakPointHitMsg = "OnWeakPointHit", onDieMsg = "OnDie";
        public List<PropAction.PropActionAttribute> reactToAttributes = [];
    }

    [Record]
    public sealed class VisualStage
    {
        public SceneObject tr = null!;
        public Animator? animator;
        public string triggerName = "";
        public Template? vfxName;
    }

    public List<SpecialOnDamageAction> specialActions = [];
    public List<VisualStage> visualStages = [];
    int _currentStage;

    protected override void SendMsgToPropPart(ShootReactor_ResourceDamagePoint point, PickingItemData data)
    {
        // A fitting action replaces the three words of the system; those go out only when no
        // action fits.
        if (!CheckSpecialAction(data, point)) base.SendMsgToPropPart(point, data);
    }

    /// <summary>The first that the item fits has its say.</summary>
    bool CheckSpecialAction(PickingItemData data, ShootReactor_ResourceDamagePoint point)
    {
        bool Fits(SpecialOnDamageAction action) => ItemAttributesChecker.CheckReact(data.itemAttributes, action.reactToAttributes);
        // The order of the list decides when several fit. An action whose word for this case is
        // empty still counts as the answer, so the prop then hears nothing.
        if (specialActions.Find(Fits) is not { } special) return false;
        Tell(point, special.onHitMsg, special.onWeakPointHitMsg, special.onDieMsg);
        return true;
    }

    protected override void DoImpactEffect(ResourceDamageInfo info)
    {
        base.DoImpactEffect(info);
        // OnDamagePointShoot has already called ApplyDamage by now, so the stages follow the hit
        // just made.
        UpdateVisualStageDependsOnHP();
    }

    public void UpdateVisualStageDependsOnHP()
    {
        // Lost hit points counted in stages: with 4 of 10 left and 3 stages, 6 * 3 / 10 = 1.8, and
        // rounding down drops one stage.
        var fallen = (_system.MaxHP - _system.CurrentHp) * visualStages.Count / _system.MaxHP;
        // Hit points can fall below zero: at -4 of 10 the sum is 14 * 3 / 10 = 4.2, which without
        // the cap would read past the third stage.
        var reached = Math.Min((int)MathF.Floor(fallen), visualStages.Count);
        // A heavy shot may drop several stages in one go. _currentStage only grows, so no stage is
        // dropped twice.
        while (_currentStage < reached)
        {
            var stage = visualStages[_currentStage++];
            stage.tr.SetParentInPlace(null);
            stage.animator?.SetTrigger(stage.triggerName);
            if (stage.vfxName is { } effect) AddressAssetFactory.Order(effect.address, (stage.animator?.owner ?? stage.tr).worldPosition);
        }
    }
}

/// <summary>A notch that stays where the first cut went.</summary>
public sealed class DamagePointBehaviour_Tree : DamagePointBehaviour
{
    public ShootReactor_ResourceDamagePoint WeakpointArea = null!;

    public override void SpecialBehaviour(ResourceDamageInfo info)
    {
        // The notch is placed only while none is showing; later hits on the area leave it where it
        // is, and hits on the notch itself just restart its time. After the time has run out, the
        // next hit on the area picks a new place.
        if (!_isShowingWeakPoints && info.ResourceDamagePoint == WeakpointArea) TurnOnWeakPoints(info.HitPos);
        if (!info.ResourceDamagePoint.IsWeakPoint) return;
        Show(_weakPointDuration);
        (info.ResourceDamagePoint as CountedDamagePoint)?.SetTimer(_weakPointDuration);
        Sparkle(info);
    }

    public void TurnOnWeakPoints(Vector3 hitPos)
    {
        Show(_weakPointDuration);
        foreach (var point in WeakPoints)
        {
            point.owner.worldPosition = hitPos;
            point.owner.SetActive(true);
            (point as CountedDamagePoint)?.SetTimer(_weakPointDuration);
        }
    }
}

/// <summary>Several that turn around the target; whoever has hit them all starts them anew.</summary>
public sealed class DamagePointBehaviour_Plastic : DamagePointBehaviour
{
    public Vector2 WeakpointRotateSpeed = new(60, 120);
    List<ResourceDamagePoint_Plastic> _weakpoints = [];
    int _hitWeakpointCount;

    public override void Setup(PropComponent_ShootDamageSystem system)
    {
        // Must be filled first, because base.Setup calls TurnOffWeakPoints, which walks this list
        // to end the points.
        _weakpoints = [.. system.DamagePoints.OfType<ResourceDamagePoint_Plastic>().Where(point => point.IsWeakPoint)];
        base.Setup(system);
    }

    public override void TurnOffWeakPoints()
    {
        (_isShowingWeakPoints, _hitWeakpointCount) = (false, 0);
        foreach (var point in _weakpoints) point.End();
    }

    public void TurnOnWeakPoints()
    {
        _hitWeakpointCount = 0;
        // This time is for the whole round. Hitting a single point does not restart it; only a
        // finished round does.
        Show(_weakPointDuration);
        foreach (var point in _weakpoints)
        {
            var speed = Chance.Range(WeakpointRotateSpeed.X, WeakpointRotateSpeed.Y);
            // The toss picks the direction, so the default range turns a point at 60 to 120 one
            // way or the other.
            point.SetStart(_weakPointDuration, Chance.Next(2) == 0 ? -speed : speed);
        }
    }

    public override void SpecialBehaviour(ResourceDamageInfo info)
    {
        if (info.ResourceDamagePoint is ResourceDamagePoint_Plastic { IsWeakPoint: true } point)
        {
            point.End();
            Sparkle(info);
            // With three weak points the third hit makes the count 3, and a new round begins with
            // the count at 0 and the full time. If the time runs out earlier, the count is lost
            // and a hit on an ordinary point has to start again.
            if (++_hitWeakpointCount >= _weakpoints.Count) TurnOnWeakPoints();
        }
        else if (!_isShowingWeakPoints && !info.ResourceDamagePoint.IsWeakPoint) TurnOnWeakPoints();
        // Comes last, so that a killing shot which has just started a round does not leave its
        // points turning.
        if (_system.CurrentHp <= 0) TurnOffWeakPoints();
    }
}

/// <summary>Sparks that go out one by one, unless another is hit in time.</summary>
public sealed class DamagePointBehaviour_Electric : DamagePointBehaviour
{
    public ShootReactor_ResourceDamagePoint WeakPointTrigger = null!;
    public Collider WeakPointSpawnArea = null!;
    public SceneObject WeakPointTransform = null!;
    public int _numOfWeakPointPerCountdown = 3;
    public Vector2 HitTimeRange = new(0.8f, 1.4f);
    public float HitTimeBuffer = 0.3f;
    List<ResourceDamagePoint_Electric> _weakPoints = [];
    Vector3 _lastHitPos;
    int _currentWeakPointCount;

    public override void Setup(PropComponent_ShootDamageSystem system)
    {
        _weakPoints = [.. system.DamagePoints.OfType<ResourceDamagePoint_Electric>().Where(point => point.IsWeakPoint)];
        base.Setup(system);
        // The TurnOffWeakPoints below only lowers the flag, so base.Setup does not end the points
        // and it has to be done here.
        foreach (var point in _weakPoints) point.End();
    }

    public override void TurnOffWeakPoints() => _isShowingWeakPoints = false;           // each goes out in its own time

    public override void SpecialBehaviour(ResourceDamageInfo info)
    {
        // Only this hit sets the place; every later spawn of the same showing uses it again.
        if (!_isShowingWeakPoints && info.ResourceDamagePoint == WeakPointTrigger)
        {
            (_lastHitPos, _currentWeakPointCount) = (info.HitPos, 0);
            Show(_weakPointDuration);
            SpawnWeakPoint();
        }
        if (info.ResourceDamagePoint is not ResourceDamagePoint_Electric { IsWeakPoint: true } hit) return;
        Show(_weakPointDuration);
        Sparkle(info);
        // With the default of 3, the first two hits end the point that was hit and charge the
        // others still active. The third sets all points afresh and returns early, since going on
        // would end the point that was just set.
        if (++_currentWeakPointCount >= _numOfWeakPointPerCountdown)
        {
            _currentWeakPointCount = 0;
            SpawnWeakPoint();
            return;
        }
        hit.End();
        foreach (var other in _weakPoints) if (other != hit && other.IsActive()) other.Charge();
    }

    public void SpawnWeakPoint()
    {
        FacePlayer(WeakPointTransform);
        // Place and hit time are worked out once per spawn, so all points share them.
        var (place, hitTime) = (WeakPointSpawnArea.ClosestPoint(_lastHitPos), Chance.Range(HitTimeRange.X, HitTimeRange.Y));
        foreach (var point in _weakPoints) point.Set(place, _weakPointDuration, hitTime, HitTimeBuffer);
    }
}

/// <summary>One that wants to be hit on its beat.</summary>
public sealed class DamagePointBehaviour_Dirt : DamagePointBehaviour
{
    public ShootReactor_ResourceDamagePoint WeakPointTrigger = null!;
    public Collider WeakPointSpawnArea = null!;
    public SceneObject WeakPointTransform = null!;
    public string HitTimeKeyName = "HitTime", HitTimeBufferKeyName = "HitTimeBuffer", OnWeakPointEndMsg = "OnWeakPointEnd";
    public float _numOfWeakPointPerCountdown = 4;
    ResourceDamagePoint_Dirt? _weakPoint;
    float _hitTime, _hitTimeBuffer;

    public override void Setup(PropComponent_ShootDamageSystem system)
    {
        // The last weak point wins if there are several. Without one this stays null, and a hit on
        // the trigger then starts nothing.
        _weakPoint = system.DamagePoints.OfType<ResourceDamagePoint_Dirt>().LastOrDefault(point => point.IsWeakPoint);
        base.Setup(system);
        (_hitTime, _hitTimeBuffer) = (Key(HitTimeKeyName, 1), Key(HitTimeBufferKeyName, 0));
    }

    public override void TurnOffWeakPoints()
    {
        // base.Setup comes through here while nothing is showing; keeping the old flag stops the
        // end word from going out at that moment.
        var ended = _isShowingWeakPoints;
        _isShowingWeakPoints = false;
        _weakPoint?.End();
        if (ended) _system.PropPart.monoMessageToPart = OnWeakPointEndMsg;
    }

    public override void SpecialBehaviour(ResourceDamageInfo info)
    {
        if (!_isShowingWeakPoints && info.ResourceDamagePoint == WeakPointTrigger && _weakPoint?.IsActive() == false)
        {
            FacePlayer(WeakPointTransform);
            // Long enough for the given number of beats: a hit time of 1 and a count of 4 give 4
            // seconds. This overwrites the duration that the base Setup read, so the restart below
            // uses it too.
            _weakPointDuration = _hitTime * _numOfWeakPointPerCountdown;
            _weakPoint.Set(WeakPointSpawnArea.ClosestPoint(info.HitPos), _weakPointDuration, _hitTime, _hitTimeBuffer);
            Show(_weakPointDuration);
        }
        if (!info.ResourceDamagePoint.IsWeakPoint) return;
        // A hit on the weak point restarts the time whether it is on the beat or not; only the
        // sparkle asks for the beat.
        Show(_weakPointDuration);
        if (info.ResourceDamagePoint is ResourceDamagePoint_Dirt point && point.IsOnTime()) Sparkle(info);
    }

    public override void ApplyDamage(ShootReactor_ResourceDamagePoint point, BulletData bulletData, PickingItemData data, Vector3 hitPos)
    {
        var isOnTime = point is ResourceDamagePoint_Dirt dirt && dirt.IsOnTime();
        // Off the beat the multiplier of the point counts as 1. With a charge of 2, a multiplier
        // of 3 and a base damage of 10, a hit on the beat does 2 * 3 * 10 = 60, any other 20.
        var worth = data.Charged(bulletData.PowerLevel) * (isOnTime ? point.DamageMultiplier : 1);
        Hurt(worth * BaseDamage(data), hitPos, worth);
    }
}

/// <summary>Small ones that run out when their home is hit. Only they count.</summary>
public sealed class DamagePointBehaviour_Bug : DamagePointBehaviour
{
    public Template _bugTemplate = null!;
    public Collider _moveArea = null!;
    public float _randomDuration = 1;
    public int _curveCount = 2;
    readonly List<ResourceDamagePoint_Bug> _weakpoints = [];

    public override void Setup(PropComponent_ShootDamageSystem system)
    {
        // One bug per hit point, to match the 1 that ApplyDamage takes for each: with 3 hit points
        // the third kill reaches zero. A fraction gets a bug of its own, so 2.5 makes three.
        for (var i = 0; i < system.MaxHP; i++)
        {
            var bug = _bugTemplate.Make<ResourceDamagePoint_Bug>(owner);
            bug.owner.name = $"bug_{i}";
            // The system hands out its shot callback to DamagePoints right after this Setup, so a
            // bug added later would not get it.
            system.DamagePoints.Add(bug);
            _weakpoints.Add(bug);
        }
        base.Setup(system);
    }

    public override void TurnOffWeakPoints()
    {
        _isShowingWeakPoints = false;
        foreach (var bug in _weakpoints) bug.End();
    }

    public override void ApplyDamage(ShootReactor_ResourceDamagePoint point, BulletData bulletData, PickingItemData data, Vector3 hitPos)
    {
        // Other hits do no damage, yet OnDamagePointShoot goes on from here, and its
        // SpecialBehaviour may call the bugs out.
        if (point is not ResourceDamagePoint_Bug { IsWeakPoint: true } bug) return;
        bug.Dead();
        // Left in the list, a dead bug would be started again in the next round.
        _weakpoints.Remove(bug);
        Hurt(1, hitPos, 1);
    }

    public override void SpecialBehaviour(ResourceDamageInfo info)
    {
        if (info.ResourceDamagePoint.IsWeakPoint)
        {
            UpdateCountdown();
            Sparkle(info);
        }
        else if (!_isShowingWeakPoints) UpdateWeakPoint();
    }

    public void UpdateWeakPoint()
    {
        Show(_weakPointDuration);
        var home = _moveArea.owner.worldPosition;
        foreach (var bug in _weakpoints)
        {
            var seconds = Chance.Range(0f, 1) * _randomDuration + _weakPointDuration;
            bug.SetStart(seconds, home, home, _moveArea, _curveCount);
            // The showing has to outlast the slowest bug. With a duration of 2 and the default
            // spread of 1, each runs 2 to 3 seconds, and the longest of them becomes the
            // countdown.
            _countdown = MathF.Max(_countdown, seconds);
        }
    }

    public void UpdateCountdown()
    {
        // This can only raise the countdown, so killing the slowest bug does not shorten the
        // showing.
        foreach (var bug in _weakpoints) _countdown = MathF.Max(_countdown, bug.TimeRemain());
        if (_countdown <= 0) TurnOffWeakPoints();
    }
}
