using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>Looks straight ahead, and tells things that they are being looked at.</summary>
public sealed class FocusDetect : Behaviour
{
    const float Reach = 100, EyeLift = 0.3f;

    /// <summary>The layers that it sees besides that of props, which is where labels are.</summary>
    public int _layerMask = 1 << 9;
    /// <summary>Kept for scenes that name it: focus comes at once.</summary>
    public float responseTime = 1;
    FocusReactObject? _lastFocus;

    protected override void FirstFrame() => _layerMask |= 1 << (int)Layer.Prop;

    protected override void Frame()
    {
        var look = new Ray(owner.worldPosition + owner.up * EyeLift, owner.forward);
        var found = Physics.Raycast(look, out var hit, Reach, _layerMask) ? hit.owner.Get<FocusReactObject>() : null;
        if (found == _lastFocus) return;
        if (_lastFocus.IsAlive()) _lastFocus.OnEndFocus?.Invoke(_lastFocus);
        _lastFocus = found;
        found?.OnStartFocus?.Invoke(found);
    }
}

/// <summary>Gets a bright rim while it is looked at.</summary>
public class FocusReactObject : Behaviour
{
    const float TargetProcessTime = 0.5f;
    const float Shine = 0.5f;                               // flat sides have no rim to light up
    const string RimProcess = "_RimProcess";

    public Action<FocusReactObject>? OnStartFocus, OnEndFocus;
    /// <summary>What glows; without it, the whole thing.</summary>
    public SceneObject? renderer;
    Material? _mat;
    float _processTime, _shine;

    protected override void FirstFrame() => SelfSetup();
    public virtual void SelfSetup() => SetFocusRimPresent();

    public void SetFocusRimPresent()
    {
        if (_mat is null)
        {
            _mat = Material.Of(renderer ?? owner);
            _shine = _mat.shine;
            Glow(0);
        }
        OnStartFocus += StartFocusRimPresent;
        OnEndFocus += EndFocusRimPresent;
        _processTime = TargetProcessTime;
    }

    public void StartFocusRimPresent(FocusReactObject reactor) => Fade(done => done);
    public void EndFocusRimPresent(FocusReactObject reactor) => Fade(done => 1 - done);

    void Glow(float part)
    {
        _mat!.SetNumber(RimProcess, part);
        _mat.shine = MathF.Max(_shine, part * Shine);
    }

    /// <summary>One that is turned back goes on from where the glow stands.</summary>
    void Fade(Func<float, float> glow)
    {
        StopRoutines();
        if (!owner.isActive) return;
        _processTime = MathF.Max(0, TargetProcessTime - _processTime);
        StartRoutine(Steps());

        IEnumerator Steps()
        {
            while (_processTime < TargetProcessTime)
            {
                _processTime += Host.Current.delta;
                Glow(Math.Clamp(glow(_processTime / TargetProcessTime), 0, 1));
                yield return null;
            }
        }
    }
}

/// <summary>Says what it is while it is looked at.</summary>
public sealed class FocusReactDisplayText : FocusReactObject
{
    public string displayText = "";
    public SceneObject? displayPos;
    SceneObject? textObject;

    public override void SelfSetup()
    {
        base.SelfSetup();
        OnStartFocus += ShowText;
        OnEndFocus += HideText;
        owner.layer = (int)Layer.Prop;
        if (displayPos is null) return;
        Scenes.Instantiate("Props_Text", displayPos).Completed += load =>
        {
            if (load.made is not { } made) return;
            textObject = made;
            if (made.Get<PropTextController>() is { } label) label.text.text = displayText.Tr();
            made.SetActive(false);
        };
    }

    public void ShowText(FocusReactObject reactor) => textObject?.SetActive(true);
    public void HideText(FocusReactObject reactor) => textObject?.SetActive(false);
}
