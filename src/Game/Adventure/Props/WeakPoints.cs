/*
 * Spots that can be shot report each hit, and each kind runs its own clock and look. Setup ties
 * the chain together: React calls Reaction, which wraps the bullet and the place in a
 * ResourceDamageInfo and passes it to the OnShoot callback. After Setup a point is started with
 * SetTimer, SetStart or Set, depending on its kind, and from then on its clocks move only as far
 * as the caller feeds them time. The kinds differ in what that time drives: a bar that empties,
 * rings that shrink to a beat, or a run along curves.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>One hit on a weak point.</summary>
public sealed record ResourceDamageInfo(ShootReactor_ResourceDamagePoint ResourceDamagePoint, NervousBullet Bullet, Vector3 HitPos);

/// <summary>
/// A spot on something that gives wood, stone or sparks when it is shot there. It tells each hit and shows its own time;
/// the game around it starts and ends it, and knows what a hit is worth.
/// </summary>
public class ShootReactor_ResourceDamagePoint : ShootReactor
{
    public string DamageMultiplierKeyName = "";
    public bool IsWeakPoint;
    public Action<ResourceDamageInfo>? OnShoot;
    protected cPropPart? _propPart;
    float _damageMultiplier = 1;

    public float DamageMultiplier => _damageMultiplier;

    public virtual void Setup(cPropPart propPart, Action<ResourceDamageInfo> OnShootCallback)
    {
        _propPart = propPart;
        // The multiplier is read once, under the point's key, and is 1 where the part has no such
        // key.
        _damageMultiplier = propPart.shareKeyData.GetValueOrDefault(DamageMultiplierKeyName, 1);
        // Handlers are added, not replaced, so Setup belongs to a point once; after a second one a
        // single hit would be told several times.
        React += Reaction;
        OnShoot += OnShootCallback;
    }

    public virtual void OnUpdate(float deltaTime) { }
    public virtual void OnDeactivate() => owner.SetActive(false);
    public virtual void Reaction(NervousBullet bullet, Vector3 hitPos) => OnShoot?.Invoke(new(this, bullet, hitPos));
}

/// <summary>Counts down with a bar.</summary>
public abstract class CountedDamagePoint : ShootReactor_ResourceDamagePoint
{
    public Image? TimeBar;
    protected float _duration, _timer;

    public void SetTimer(float duration)
    {
        _duration = _timer = duration;
        if (TimeBar is not null) TimeBar.fill = 1;
    }

    public override void OnUpdate(float deltaTime)
    {
        if (_timer <= 0) return;
        _timer = MathF.Max(0, _timer - deltaTime);
        // The duration cannot be zero here, because the timer starts equal to it and is still
        // above zero at the check. After 1 of 4 seconds the bar stands at 0.75.
        if (TimeBar is not null) TimeBar.fill = _timer / _duration;
    }
}

public sealed class ResourceDamagePoint_Rock : CountedDamagePoint;
public sealed class ResourceDamagePoint_Tree : CountedDamagePoint;

/// <summary>Turns around all the time.</summary>
public sealed class ResourceDamagePoint_Plastic : CountedDamagePoint
{
    public SceneObject _transformRoot = null!;
    public SceneObject? _lookAtTranform;
    float _rotateSpeed, _rotationY;

    public override void Setup(cPropPart propPart, Action<ResourceDamageInfo> OnShootCallback)
    {
        base.Setup(propPart, OnShootCallback);
        _rotationY = 0;
    }

    public void SetStart(float duration, float speed)
    {
        SetTimer(duration);
        _rotateSpeed = speed;
        enabled = true;
        _transformRoot.SetActive(true);
    }

    /// <summary>
    /// A timer at zero also stops the turning, since OnUpdate returns early. The owner itself stays
    /// active; just the root is hidden, until SetStart shows it again.
    /// </summary>
    public void End()
    {
        _timer = 0;
        _transformRoot.SetActive(false);
    }

    public override void OnUpdate(float deltaTime)
    {
        if (_timer <= 0) return;
        base.OnUpdate(deltaTime);
        _rotationY += _rotateSpeed * deltaTime;
        // The angle is set from a running total, so X and Z are held at zero.
        _transformRoot.angles = new(0, _rotationY, 0);
        if (_lookAtTranform.IsAlive()) owner.LookAt(_lookAtTranform.worldPosition);
    }

    public override void OnDeactivate() => enabled = false;
}

/// <summary>Two rings: one shrinks towards the other, and where they meet is the moment.</summary>
public abstract class RhythmDamagePoint : ShootReactor_ResourceDamagePoint
{
    public SceneObject TimeParent = null!;
    public Image TimeBase = null!, TimeBar = null!, TimeHit = null!;
    public float ScaleMultiplierMax = 2, ScaleBase = 1, punchValue = 0.2f, punchDuration = 0.2f;
    protected float _hitTimer = 1, _hitTime = 1, _hitTimeBuffer;
    protected float Full => ScaleBase * ScaleMultiplierMax;

    /// <summary>
    /// The scale falls in step with the time left: with Full at 2, half a beat left gives 1.
    /// Callers must make sure that _hitTime is above zero.
    /// </summary>
    protected void ShrinkBar() => TimeBar.owner.scale = new(_hitTimer * Full / _hitTime);

    protected virtual void Punch()
    {
        // A punch may begin while the last one still runs, so the size is put back first and no
        // leftover adds up.
        TimeParent.scale = Vector3.One;
        TimeParent.PunchScale(new(punchValue), punchDuration, 1, 0);
    }
}

/// <summary>Wants to be hit in time with its beat.</summary>
public sealed class ResourceDamagePoint_Dirt : RhythmDamagePoint
{
    public Animator? Anim;
    public string TriggerA = "Action_A", TriggerB = "Action_B";
    bool _isActive, _IsSideA;

    public bool IsActive() => _isActive;

    public void Set(Vector3 pos, float duration, float hitTime, float hitTimeBuffer)
    {
        owner.worldPosition = pos;
        // Starting at zero makes the first update beat at once.
        _hitTimer = 0;
        _hitTime = hitTime;
        _hitTimeBuffer = hitTimeBuffer;
        _isActive = true;
        TimeBase.owner.scale = new(Full);
        // This is the size the shrinking ring has when just hitTimeBuffer is left, so the two meet
        // where the window before the beat opens. With Full 2, a beat of 1 and a buffer of 0.2 it
        // is 0.4.
        if (hitTime > 0) TimeHit.owner.scale = new(Full * hitTimeBuffer / hitTime);
        owner.SetActive(true);
    }

    public void Charge() { }

    public void End()
    {
        _isActive = false;
        owner.SetActive(false);
    }

    /// <summary>Just after a beat, or just before the next one.</summary>
    public bool IsOnTime() => _hitTimer > _hitTime - _hitTimeBuffer / 2 || _hitTimer < _hitTimeBuffer;

    public override void OnUpdate(float deltaTime)
    {
        if (!_isActive || _hitTime <= 0) return;
        _hitTimer -= deltaTime;
        if (_hitTimer <= 0) Punch();
        ShrinkBar();
    }

    protected override void Punch()
    {
        // Adding the beat keeps the overshoot, so the rhythm does not drift: -0.03 becomes 0.97
        // for a beat of 1. If a frame outlasts a whole beat, the clamp stops at 0 and the next
        // update beats again.
        _hitTimer = Math.Clamp(_hitTimer + _hitTime, 0, _hitTime);
        base.Punch();
        Anim?.SetTrigger(_IsSideA ? TriggerB : TriggerA);
        _IsSideA = !_IsSideA;
    }
}

/// <summary>A spark that goes out unless it is fed.</summary>
public sealed class ResourceDamagePoint_Electric : RhythmDamagePoint
{
    /// <summary>
    /// This is the life of the spark, apart from the ring's _hitTimer. OnUpdate runs the life down
    /// and UpdateHitTime the ring, so the caller has to drive both.
    /// </summary>
    float _duration, _timer;

    public ResourceDamagePoint_Electric() => (punchValue, punchDuration) = (1, 0.25f);

    public bool IsActive() => owner.isActive;
    public bool IsOnTime() => _hitTimer <= _hitTimeBuffer;

    public void Set(Vector3 pos, float duration, float hitTime, float hitTimeBuffer)
    {
        _duration = duration;
        _timer = duration;
        _hitTimer = hitTime;
        _hitTime = hitTime;
        _hitTimeBuffer = hitTimeBuffer;
        TimeParent.angles = TimeParent.angles with { Z = Chance.Range(0f, 360) };
        owner.SetActive(true);
    }

    /// <summary>
    /// Feeding refills the life but not the ring, which Set alone winds up again.
    /// </summary>
    public void Charge()
    {
        _timer = _duration;
        Punch();
    }

    public void End()
    {
        _timer = 0;
        owner.SetActive(false);
    }

    public override void OnUpdate(float deltaTime)
    {
        // The first check keeps a spark that has already ended from being ended again with every
        // update.
        if (_timer > 0 && (_timer -= deltaTime) <= 0) End();
    }

    public void UpdateHitTime(float deltaTime)
    {
        if (_hitTime <= 0) return;
        _hitTimer = MathF.Max(0, _hitTimer - deltaTime);
        ShrinkBar();
        if (_hitTimer > 0) return;
        if (_timer > 0) Punch();
        else End();
    }
}

/// <summary>Runs from one place to another, by ways that nobody foresees.</summary>
public sealed class ResourceDamagePoint_Bug : ShootReactor_ResourceDamagePoint
{
    public int _curveCount = 1;
    public bool _isUsingQuadraticBezier, _isUsingEvenTime;
    float _duration, _timer;
    bool _isDead;
    readonly List<Vector3> _points = [];
    readonly List<float> _endTimes = [];

    /// <summary>
    /// A curve has this many steps and one point more, and its last point is the first of the next.
    /// Two cubic curves take 7 points, 0 to 3 and 3 to 6. The kind and count of curves must not
    /// change during a run, as the points were laid out for them.
    /// </summary>
    int Steps => _isUsingQuadraticBezier ? 2 : 3;
    public bool IsDead() => _isDead;
    public float TimeRemain() => _duration - _timer;

    public override void Setup(cPropPart propPart, Action<ResourceDamageInfo> OnShootCallback)
    {
        base.Setup(propPart, OnShootCallback);
        _isDead = false;
    }

    public void SetStart(float duration, Vector3 startPoint, Vector3 endPoint, Collider container, int curveCount)
    {
        _duration = duration;
        _timer = 0;
        _curveCount = Math.Max(1, curveCount);
        var room = container.bounds;
        var half = room.size / 2;
        _points.Clear();
        _points.Add(startPoint);
        // Each point goes on from the one before it, and Within folds it back into the room.
        for (var i = 1; i < _curveCount * Steps; i++)
            _points.Add(Within(room, _points[^1] + Chance.In(half, 2 * half)));
        _points.Add(Within(room, endPoint));
        PlanTimes();
        owner.SetActive(true);
    }

    /// <summary>Whoever would leave through a wall bounces off it.</summary>
    internal static Vector3 Within(Bounds room, Vector3 point)
    {
        // Between 0 and 10, a value of 12 becomes 8, -3 becomes 3, and 25 becomes first -5 and
        // then 5. The result is inside if the value was at most two widths above the room or one
        // below it.
        static float One(float value, float low, float high)
        {
            if (value > high) value = high - (value - high);
            return value < low ? low - (value - low) : value;
        }
        return new(One(point.X, room.Low.X, room.High.X), One(point.Y, room.Low.Y, room.High.Y), One(point.Z, room.Low.Z, room.High.Z));
    }

    /// <summary>
    /// Each curve gets time by the straight distance between its ends, so the pace stays roughly
    /// even. With 6 seconds and distances of 1 and 2, the curves end at 2 and 6. If no distance is
    /// covered at all, the time is shared evenly.
    /// </summary>
    void PlanTimes()
    {
        _endTimes.Clear();
        var passed = 0f;
        for (var i = 0; i < _curveCount; i++) _endTimes.Add(passed += Vector3.Distance(_points[i * Steps], _points[(i + 1) * Steps]));
        for (var i = 0; i < _curveCount; i++)
            _endTimes[i] = _duration * (passed > 0 ? _endTimes[i] / passed : (i + 1f) / _curveCount);
    }

    public void End()
    {
        // A timer at its end stops OnUpdate and makes TimeRemain zero.
        _timer = _duration;
        owner.SetActive(false);
    }

    public void Dead()
    {
        // The flag tells this end from a plain End, and lasts until Setup clears it.
        _isDead = true;
        End();
    }

    public override void OnUpdate(float deltaTime)
    {
        if (_timer >= _duration) return;
        _timer += deltaTime;
        owner.worldPosition = At(_timer);
    }

    Vector3 At(float time)
    {
        int curve;
        float from, to;
        if (_isUsingEvenTime)
        {
            var each = _duration / _curveCount;
            // With 6 seconds and two curves, second 4 falls in curve 1, a third of the way along.
            // The clamp keeps a last step beyond the duration on the last curve.
            curve = Math.Clamp((int)(time / each), 0, _curveCount - 1);
            (from, to) = (curve * each, (curve + 1) * each);
        }
        else
        {
            // The first curve that ends later than now is the current one; past the last end there
            // is none, and the last curve is taken.
            curve = _endTimes.FindIndex(end => end > time);
            if (curve < 0) curve = _curveCount - 1;
            (from, to) = (curve > 0 ? _endTimes[curve - 1] : 0, _endTimes[curve]);
        }
        // A curve that was given no time counts as finished, which avoids dividing by zero.
        var t = to > from ? Math.Clamp((time - from) / (to - from), 0, 1) : 1;
        // Each pass below blends neighbouring points by t and leaves one point fewer, so four
        // become three, two and then the place on the curve.
        var p = _points.GetRange(curve * Steps, Steps + 1);
        while (p.Count > 1) p = [.. p.Zip(p.Skip(1), (a, b) => Vector3.Lerp(a, b, t))];
        return p[0];
    }
}
