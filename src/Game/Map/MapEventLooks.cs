using System.Collections;
using System.Numerics;

namespace Streetlore;

// What the template of an event may carry.

/// <summary>Comes and goes by movements of its own.</summary>
public class MapEventAnimator : Behaviour
{
    public Animator? animator;
    public string showTrigger = "", hideTrigger = "";
    public float showDuration, hideDuration;

    public virtual bool IsShowAvailable() => animator is not null && showTrigger != "";
    public virtual bool IsHideAvailable() => animator is not null && hideTrigger != "";
    public virtual IEnumerator Show() => Play(showTrigger, showDuration);
    public virtual IEnumerator Hide() => Play(hideTrigger, hideDuration);

    IEnumerator Play(string trigger, float seconds)
    {
        animator!.SetTrigger(trigger);
        yield return Wait.Seconds(seconds);
    }
}

/// <summary>How much free ground it needs.</summary>
public sealed class LandPositionDetect : Behaviour
{
    /// <summary>Offsets at which there must be even ground.</summary>
    public List<Vector2> landPositionDetectPoints = [];
    /// <summary>Ways, in degrees, along which nothing may stand for so many metres.</summary>
    public List<Vector2> landPositionDetectAngleAndDistance = [];
}

/// <summary>Climbs over the houses in its way, and comes down behind them.</summary>
public sealed class FlyEventHeightController : Behaviour
{
    const float Sight = 200, Wing = 15;
    const int Houses = 1 << (int)Layer.GoogleMapStructure;
    static readonly Vector3 _downCheckerVect = new(0, -10, 0);

    public float _upAccelerate = 4, _maxUpSpeed = 10, _minDownSpeed = -5;
    float _targetHeight, _currentUpDownSpeed;
    bool _flyingHigher;

    public void Setup(float targetHeight)
    {
        _targetHeight = targetHeight;
        _flyingHigher = false;
        _currentUpDownSpeed = 0;
    }

    static bool IsHouse(Vector3 from, Vector3 way) => Physics.Raycast(new(from, way), out _, Sight, Houses);

    protected override void PhysicsStep()
    {
        var (at, way, side, dt) = (owner.worldPosition, owner.forward, owner.right * Wing, Host.PhysicsSeconds);
        if (IsHouse(at, way) || IsHouse(at + side, way) || IsHouse(at - side, way))
        {
            _flyingHigher = true;
            _currentUpDownSpeed = MathF.Min(_maxUpSpeed, _currentUpDownSpeed + dt * _upAccelerate);
        }
        else if (_flyingHigher)
        {
            _currentUpDownSpeed = MathF.Max(_minDownSpeed, _currentUpDownSpeed - dt * _upAccelerate);
            if (_currentUpDownSpeed < 0 && (IsHouse(at + _downCheckerVect, way) || IsHouse(at, -Vector3.UnitY))) _currentUpDownSpeed = 0;
        }
        var height = at.Y + dt * _currentUpDownSpeed;
        if (_flyingHigher && height < _targetHeight)
        {
            (_flyingHigher, _currentUpDownSpeed) = (false, 0);
            height = _targetHeight;
        }
        owner.worldPosition = at with { Y = height };
    }
}

/// <summary>Plays the film of an event for as long as it is there.</summary>
public sealed class EventPlayVideo : Behaviour
{
    public VideoPlayer player = null!;
    /// <summary>For events that bring no film along.</summary>
    public string defaultAddress = "";

    public void Setup(string address)
    {
        player.url = address;
        player.Play();
    }

    protected override void FirstFrame() { if (player.url == "") Setup(defaultAddress); }
    protected override void Enabled() { if (player.url != "") player.Play(); }
    protected override void Disabled() => player.Stop();
}
