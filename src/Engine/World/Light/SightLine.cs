using System.Numerics;

namespace Engine;

/// <summary>
/// The way from a figure to the eye. What stands in it sinks into the ground, just as far as it must. The shader does that for
/// the houses of a map, which lie in few large meshes; everything else is lowered by whoever has put it there.
/// </summary>
public readonly record struct SightLine(Vector3 Figure, Vector3 Eye)
{
    /// <summary>Only for an eye above the roofs: in the street, houses are walls.</summary>
    const float Street = 8, Roofs = 16;

    Vector2 Flat => new(Eye.X - Figure.X, Eye.Z - Figure.Z);
    float Length => MathF.Max(Flat.Length(), 0.1f);

    public Vector2 way => Flat / Length;
    /// <summary>Metres up for each metre towards the eye.</summary>
    public float rise => (Eye.Y - Figure.Y) / Length;
    /// <summary>From 0, where nothing sinks, to 1.</summary>
    public float strength => Math.Clamp((Eye.Y - Figure.Y - Street) / (Roofs - Street), 0, 1);

    /// <summary>How deep something sinks: the same as sunk() in world.vs.</summary>
    public float Sunk(Vector2 middle, float height)
    {
        float wide = 8 + height * 0.15f;
        var from = middle - new Vector2(Figure.X, Figure.Z);
        float along = Vector2.Dot(from, way), aside = MathF.Abs(from.X * way.Y - from.Y * way.X);
        var over = MathF.Max(0, height - MathF.Max(0.4f, (along - wide - 3) * rise));
        return over * strength * Smooth(-wide - 1, -wide * 0.4f, along) * (1 - Smooth(wide + 3, wide + 9, aside));
    }

    static float Smooth(float from, float to, float at)
    {
        var t = Math.Clamp((at - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }
}
