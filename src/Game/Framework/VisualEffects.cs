/*
 * Scales an object in and out with easing, switches the shadows of an object and its materials,
 * and adds an overlay camera to the main camera's stack. The three behaviours share nothing. Only
 * the scaling one keeps state: it runs one routine at a time and remembers the size that growing
 * has reached.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Lets its object bounce in, and shrink away again.</summary>
public sealed class ObjectPerformEasingScaleControl : Behaviour
{
    public Ease performEaseType = Ease.OutBounce, backEaseType = Ease.OutBounce;
    public float performEaseTime = 0.5f, backEaseTime = 0.5f, performScale = 1.2f;

    /// <summary>
    /// Written while growing and only read while shrinking, so a Back in the middle of Perform
    /// starts from the size reached so far instead of jumping to performScale.
    /// </summary>
    float _currentScale;

    public void Perform() => Restart(ScaleIn());
    public void Back() => Restart(ScaleOut());

    void Restart(IEnumerator steps)
    {
        // Woken first, because ScaleOut ends by putting the object to sleep.
        owner.SetActive(true);
        StopRoutines();
        StartRoutine(steps);
    }

    public void PerformImmediate()
    {
        StopRoutines();
        owner.SetActive(true);
        Scale(_currentScale = performScale);
    }

    public void BackImmediate()
    {
        StopRoutines();
        owner.SetActive(false);
        Scale(0);
    }

    void Scale(float scale) => owner.scale = new Vector3(scale);

    IEnumerator ScaleIn()
    {
        for (var t = 0f; t < performEaseTime;)
        {
            t += Host.Current.delta;
            Scale(_currentScale = performScale * performEaseType.Shape(MathF.Min(t / performEaseTime, 1)));
            yield return null;
        }
        // With a performEaseTime of 0 the loop never runs, and this line alone sets the size.
        Scale(_currentScale = performScale);
    }

    IEnumerator ScaleOut()
    {
        for (var t = 0f; t < backEaseTime;)
        {
            t += Host.Current.delta;
            Scale(_currentScale * (1 - backEaseType.Shape(t / backEaseTime)));
            yield return null;
        }
        Scale(0);
        owner.SetActive(false);
    }
}

/// <summary>Decides whether its object throws a shadow, with all that belongs to it.</summary>
public sealed class TurnOffMeshRendererCastShadow : Behaviour
{
    public void TurnOffCastShadow() => Cast(false);
    public void TurnOnCastShadow() => Cast(true);

    void Cast(bool on)
    {
        Material.Of(owner).throwsShadow = on;
        foreach (var material in owner.GetAllComponents<Material>()) material.throwsShadow = on;
    }
}

/// <summary>Draws its camera over what the main camera has drawn.</summary>
public sealed class AssignCameraToMainCameraStack : Behaviour
{
    protected override void FirstFrame()
    {
        // Tested once: without a main camera in this first frame, nothing is added later.
        if (MainCamera.HasInstance && MainCamera.Instance.cam is { } main && owner.Get<Camera>() is { isOverlay: true } own)
            main.stack.Add(own);
    }
}
