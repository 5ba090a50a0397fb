using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>
/// Animates its object: fades, moves, sizes, scales, fills, and calls back later. Of each kind one runs at a time;
/// the one that was running ends where it is, without its callback.
/// </summary>
public class UiObject : Behaviour
{
    CanvasGroup? _canvasGroup;
    readonly Dictionary<string, Routine> _delays = [];

    public Tween? fadeAnim { get; private set; }
    public Tween? scaleAnim { get; private set; }
    public Tween? moveAnim { get; private set; }
    public Tween? fillAmountAnim { get; private set; }
    public Tween? sizeAnim { get; private set; }

    public CanvasGroup canvasGroup => _canvasGroup ??= owner.GetOrAdd<CanvasGroup>();

    protected override void Enabled() => StartRoutine(EnableAfterFrame());

    IEnumerator EnableAfterFrame()
    {
        yield return Wait.EndOfFrame;
        OnEnabled();
    }

    protected override void Disabled()
    {
        _delays.Clear();
        OnDisabled();
    }

    /// <summary>At the end of the frame in which the object became active: everything has its place by then.</summary>
    public virtual void OnEnabled() { }
    public virtual void OnDisabled() { }

    /// <summary>Starts a change in the place of the one of its kind that runs.</summary>
    Tween Run(Tween? running, float seconds, Action<float> set, Ease ease, Action done)
    {
        running?.Kill();
        return Tween.Run(owner, 0, 1, seconds, set, ease, done);
    }

    public void DoMove(Vector2 end, float seconds, Vector2? start = null, Ease ease = Ease.OutQuad, Action? callback = null)
    {
        moveAnim?.Kill();
        moveAnim = null;
        if (seconds <= 0)
        {
            rect.anchoredPosition = end;
            return;
        }
        var from = start ?? rect.anchoredPosition;
        moveAnim = Run(null, seconds, t => rect.anchoredPosition = Between(from, end, t), ease,
            () => { moveAnim = null; callback?.Invoke(); });
    }

    public void DoSizeDelta(Vector2 end, float seconds, Vector2? start = null, Ease ease = Ease.OutQuad, Action? callback = null)
    {
        sizeAnim?.Kill();
        sizeAnim = null;
        if (seconds <= 0)
        {
            rect.sizeDelta = end;
            return;
        }
        var from = start ?? rect.sizeDelta;
        sizeAnim = Run(null, seconds, t => rect.sizeDelta = Between(from, end, t), ease, () => { sizeAnim = null; callback?.Invoke(); });
    }

    /// <summary>Blocks touches while it runs; they come back only with full strength.</summary>
    public void DoFade(float end, float seconds, float? start = null, Action? callback = null)
    {
        if (seconds <= 0)
        {
            if (fadeAnim is not null) canvasGroup.blocksTouches = end == 1;
            fadeAnim?.Kill();                               // it would go on to where it wanted
            fadeAnim = null;
            canvasGroup.alpha = end;
            return;
        }
        var from = start ?? canvasGroup.alpha;
        canvasGroup.blocksTouches = false;
        fadeAnim = Run(fadeAnim, seconds, t => canvasGroup.alpha = Between(from, end, t), Ease.OutQuad, () =>
        {
            fadeAnim = null;
            if (end == 1) canvasGroup.blocksTouches = true;
            callback?.Invoke();
        });
    }

    public void DoScale(Vector3 end, float seconds, Vector3? start = null, Ease ease = Ease.OutQuad)
    {
        var from = start ?? owner.scale;
        scaleAnim = Run(scaleAnim, seconds, t => owner.scale = t == 1 ? end : Vector3.Lerp(from, end, t), ease, () => scaleAnim = null);
    }

    /// <summary>Grows or shrinks to another size, and comes back.</summary>
    public void DoJump(Vector3 start, Vector3 jump, float seconds, Ease ease = Ease.OutQuad)
    {
        scaleAnim = Run(scaleAnim, seconds, t => owner.scale = Vector3.Lerp(start, jump, t), ease, () =>
            scaleAnim = Run(null, seconds, t => owner.scale = t == 1 ? start : Vector3.Lerp(jump, start, t), ease, () => scaleAnim = null));
    }

    public void DoFillAmount(float end, float seconds, float? start = null)
    {
        if (owner.Get<Image>() is not { } image) return;
        if (seconds <= 0)
        {
            fillAmountAnim?.Kill();
            fillAmountAnim = null;
            image.fill = end;
            return;
        }
        end = Math.Clamp(end, 0, 1);
        var from = Math.Clamp(start ?? image.fill, 0, 1);
        fillAmountAnim = Run(fillAmountAnim, seconds, t => image.fill = Between(from, end, t), Ease.OutQuad, () => fillAmountAnim = null);
    }

    /// <summary>Calls back later; a second call under the same id takes the place of the first.</summary>
    public void Delay(string id, float seconds, Action callback)
    {
        if (_delays.Remove(id, out var running)) running.Stop();
        _delays[id] = StartRoutine(CallLater(id, seconds, callback));
    }

    IEnumerator CallLater(string id, float seconds, Action callback)
    {
        yield return Wait.Seconds(seconds);
        _delays.Remove(id);
        callback();
    }

    Tween? _showing;

    /// <summary>Fades in without switching the object; touches reach it once it is there.</summary>
    public virtual void Show(float seconds)
    {
        _showing?.Kill();
        if (seconds <= 0)
        {
            canvasGroup.blocksTouches = true;
            canvasGroup.alpha = 1;
            return;
        }
        var from = canvasGroup.alpha;
        _showing = Tween.Run(owner, from, 1, seconds, alpha => canvasGroup.alpha = alpha, done: () => canvasGroup.blocksTouches = true);
    }

    public virtual void Hide(float seconds)
    {
        _showing?.Kill();                                   // nothing pending may switch touches on again
        canvasGroup.blocksTouches = false;
        if (seconds <= 0) canvasGroup.alpha = 0;
        else _showing = Tween.Run(owner, canvasGroup.alpha, 0, seconds, alpha => canvasGroup.alpha = alpha);
    }

    static float Between(float from, float to, float t) => t == 1 ? to : from + (to - from) * t;
    static Vector2 Between(Vector2 from, Vector2 to, float t) => t == 1 ? to : from + (to - from) * t;
}
