/*
 * Small add-ons that let a simple prop rise, scale, vanish or run engine calls. SimpleProp hands
 * itself over in Setup and calls OnUpdate while its current status is ready; a status sends its
 * words to the components on entering, and each reacts to the words set in its own fields. The
 * words are plain text, so sender and receiver must spell them alike.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Does something more for a simple prop, at the words of its statuses.</summary>
public abstract class SimplePropComponent : Behaviour
{
    protected SimpleProp _simpleProp = null!;
    public virtual void Setup(SimpleProp simpleProp) => _simpleProp = simpleProp;
    public virtual void OnUpdate(float deltaTime) { }
    public virtual void OnRecevieMsg(string msg) { }
}

/// <summary>Rises like a balloon.</summary>
public sealed class SimplePropComponent_Move : SimplePropComponent
{
    public string _moveMsg = "", _stopMsg = "";
    public SceneObject _movingTransform = null!;
    public Vector2 _speedRange = new(1, 4);
    float _speed;
    bool _isMoving;

    public override void Setup(SimpleProp simpleProp)
    {
        // The speed is drawn once per Setup, so a prop that is reused from a pool keeps it.
        base.Setup(simpleProp);
        (_speed, _isMoving) = (Chance.Range(_speedRange.X, _speedRange.Y), false);
    }

    public override void OnRecevieMsg(string msg)
    {
        if (msg == _moveMsg) _isMoving = true;
        // Checked last, so stopping wins if both words are the same.
        if (msg == _stopMsg) _isMoving = false;
    }

    public override void OnUpdate(float deltaTime)
    {
        if (_isMoving) _movingTransform.worldPosition += Vector3.UnitY * (_speed * deltaTime);
    }
}

/// <summary>Shrinks away when it has risen high enough.</summary>
public sealed class SimplePropComponent_OffByHeight : SimplePropComponent
{
    public string _offMsg = "";
    public float _endHeight = 5, _startScale = 1, _endScale, _duration = 0.4f;
    public SceneObject _movingTransform = null!, _scaleTransform = null!;
    float _time;

    public override void OnUpdate(float deltaTime)
    {
        // The time starts to count only above the end height, and the second test stops the work
        // once the shrinking is done.
        if (_movingTransform.worldPosition.Y < _endHeight || _time >= _duration) return;
        _time += deltaTime;
        var part = Ease.InBack.Shape(MathF.Min(1, _time / _duration));
        // The floor keeps the scale above zero, even where the easing curve runs past its end.
        _scaleTransform.scale = new(MathF.Max(0.001f, float.Lerp(_startScale, _endScale, part)));
        if (_time >= _duration) Off();
    }

    public override void OnRecevieMsg(string msg) { if (msg == _offMsg) Off(); }

    void Off()
    {
        // Lets a reused prop shrink again; otherwise the time would count as used up at its next
        // rise.
        _time = 0;
        _simpleProp.owner.SetActive(false);
    }
}

/// <summary>Grows whenever it appears.</summary>
public sealed class SimplePropComponent_ScaleUp : SimplePropComponent
{
    public SceneObject _scaleTransform = null!;
    public float _startScale, _endScale = 1, _duration = 0.5f;
    float _time;

    protected override void Enabled()
    {
        // Runs on each activation, so a pooled prop grows again without another Setup.
        _time = 0;
        Scale(_startScale);
    }

    public override void OnUpdate(float deltaTime)
    {
        if (_time >= _duration) return;
        _time += deltaTime;
        // OutBack goes a little past the end scale before it settles there.
        Scale(float.Lerp(_startScale, _endScale, Ease.OutBack.Shape(MathF.Min(1, _time / _duration))));
    }

    void Scale(float scale) => _scaleTransform.scale = new(MathF.Max(0.001f, scale));
}

public sealed class SimplePropComponent_EngineEvent : SimplePropComponent
{
    public string _reactMsg = "";
    public Calls reactions = new();
    public override void OnRecevieMsg(string msg) { if (msg == _reactMsg) reactions.Run(); }
}
