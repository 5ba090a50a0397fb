using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>How something is mixed with what lies behind it. Light adds up: beams, sparks, halos.</summary>
public enum Blend { Cover, Add }

/// <summary>
/// How an object looks right now, with all that is below it. Each object has its own, so that a change shows on this one
/// alone: <c>Material.Of(thing).tint = …</c>.
/// </summary>
public sealed class Material : Behaviour
{
    /// <summary>Multiplies the colours; with alpha, things shine through.</summary>
    [Short("tint")] public SKColor tint = SKColors.White;
    /// <summary>How much it shines in its own colours, from 0 to 1.</summary>
    [Short("shine")] public float shine;
    /// <summary>A light around its edge.</summary>
    [Short("rim")] public SKColor rim = SKColors.Black;
    /// <summary>A light that it adds all over.</summary>
    [Short("emission")] public SKColor emission = SKColors.Black;
    /// <summary>Lies across its two longest sides, seen from the front or from above.</summary>
    public Picture? picture;
    public Blend blend;
    public bool throwsShadow = true;
    /// <summary>Can be made out behind whatever hides it, and in the shade.</summary>
    public bool shinesThrough;

    /// <summary>Values that concern everything, by their names.</summary>
    public static readonly Dictionary<string, Vector4> shared = [];

    Dictionary<string, object>? _values;

    /// <summary>The material of an object, which gets one if it has none.</summary>
    public static Material Of(SceneObject thing) => thing.GetOrAdd<Material>();

    // ---- by name, for scripts and data that speak of them in this way

    public void SetColor(string name, SKColor color)
    {
        switch (name)
        {
            case "_BaseColor" or "_Color": tint = color; break;
            case "_EmissionColor": emission = color; break;
            case "_RimColor": rim = color; break;
            default: Keep(name, color); break;
        }
    }

    public SKColor GetColor(string name) => name switch
    {
        "_BaseColor" or "_Color" => tint,
        "_EmissionColor" => emission,
        "_RimColor" => rim,
        _ => Kept<SKColor>(name),
    };

    public void SetNumber(string name, float number)
    {
        if (name == "_RimProcess") rim = Grey(number);
        else Keep(name, number);
    }

    public float GetNumber(string name) => name == "_RimProcess" ? rim.Red / 255f : Kept<float>(name);

    public bool Has(string name) => name is "_BaseColor" or "_Color" or "_EmissionColor" or "_RimColor" or "_RimProcess"
        || (name is "_MainTex" or "_BaseMap" ? picture is not null : _values?.ContainsKey(name) ?? false);

    void Keep(string name, object value) => (_values ??= [])[name] = value;
    T? Kept<T>(string name) => _values is not null && _values.TryGetValue(name, out var value) && value is T found ? found : default;

    static SKColor Grey(float part)
    {
        var level = (byte)(Math.Clamp(part, 0, 1) * 255);
        return new(level, level, level);
    }
}
