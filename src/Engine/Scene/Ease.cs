namespace Engine;

/// <summary>How a change runs through its time. "In" starts slowly, "out" ends slowly.</summary>
public enum Ease
{
    OutQuad, Linear, InOutCubic, OutBack,
    InQuad, InOutQuad, InCubic, OutCubic, InSine, OutSine, InOutSine, InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc, InBack, InOutBack, InElastic, OutElastic, InBounce, OutBounce, InOutBounce,
}

public static class Easing
{
    /// <summary>How far "back" eases reach over their ends.</summary>
    const float Overshoot = 1.70158f;

    /// <summary>How far a change is when the part t of its time has passed: 0 at the start, 1 at the end, and between them sometimes beyond.</summary>
    public static float Shape(this Ease ease, float t) => ease switch
    {
        Ease.OutQuad => t * (2 - t),
        Ease.InQuad => t * t,
        Ease.InOutQuad => InOut(Ease.InQuad, t),
        Ease.InCubic => t * t * t,
        Ease.OutCubic => Out(Ease.InCubic, t),
        Ease.InOutCubic => InOut(Ease.InCubic, t),
        Ease.InSine => 1 - MathF.Cos(t * MathF.PI / 2),
        Ease.OutSine => MathF.Sin(t * MathF.PI / 2),
        Ease.InOutSine => (1 - MathF.Cos(t * MathF.PI)) / 2,
        Ease.InExpo => t <= 0 ? 0 : MathF.Pow(2, 10 * t - 10),
        Ease.OutExpo => Out(Ease.InExpo, t),
        Ease.InOutExpo => InOut(Ease.InExpo, t),
        Ease.InCirc => 1 - MathF.Sqrt(MathF.Max(0, 1 - t * t)),
        Ease.OutCirc => Out(Ease.InCirc, t),
        Ease.InOutCirc => InOut(Ease.InCirc, t),
        Ease.InBack => t * t * ((Overshoot + 1) * t - Overshoot),
        Ease.OutBack => Out(Ease.InBack, t),
        Ease.InOutBack => InOut(Ease.InBack, t),
        Ease.InElastic => Out(Ease.OutElastic, t),
        Ease.OutElastic => t is <= 0 or >= 1 ? t : MathF.Pow(2, -10 * t) * MathF.Sin((t * 10 - 0.75f) * MathF.Tau / 3) + 1,
        Ease.InBounce => Out(Ease.OutBounce, t),
        Ease.OutBounce => Bounce(t),
        Ease.InOutBounce => InOut(Ease.InBounce, t),
        _ => t,
    };

    static float Out(Ease mirrored, float t) => 1 - mirrored.Shape(1 - t);
    static float InOut(Ease start, float t) => t < 0.5f ? start.Shape(2 * t) / 2 : 1 - start.Shape(2 - 2 * t) / 2;

    /// <summary>Falls, and bounces three times, each lower.</summary>
    static float Bounce(float t)
    {
        const float fall = 7.5625f, part = 1 / 2.75f;
        return t < part ? fall * t * t
            : t < 2 * part ? fall * (t -= 1.5f * part) * t + 0.75f
            : t < 2.5f * part ? fall * (t -= 2.25f * part) * t + 0.9375f
            : fall * (t -= 2.625f * part) * t + 0.984375f;
    }
}
