using System.Numerics;

namespace Engine;

/// <summary>
/// The way from a figure to the eye. What stands in it sinks into the ground, just as far as it must. The shader does that for
/// the houses of a map, which lie in few large meshes; everything else is lowered by whoever has put it there.
/// </summary>
public readonly record struct SightLine(Vector3 Figure, Vector3 Eye)
{
    /// <summary>Metres above the figure. Who stands in the street sees houses as walls, wherever the figure is; who looks over the map is never as low.</summary>
    const float Street = 3.5f, Map = 5.5f;

    Vector2 Flat => new(Eye.X - Figure.X, Eye.Z - Figure.Z);
    float Length => MathF.Max(Flat.Length(), 0.1f);

    public Vector2 way => Flat / Length;
    /// <summary>So high may houses be, for each metre towards the eye. A low one would have the next roof right before it.</summary>
    public float rise => (Eye.Y - Figure.Y) / Length is var slope ? slope * Smooth(0.05f, 0.3f, slope) : 0;
    /// <summary>From 0, where nothing sinks, to 1. From straight above nothing hides the figure, and the line has no way to follow.</summary>
    public float strength => Math.Clamp((Eye.Y - Figure.Y - Street) / (Map - Street), 0, 1)
        * Smooth(0.02f, 0.1f, Flat.Length() / MathF.Max(Eye.Y - Figure.Y, 1));

    /// <summary>How deep a plain house sinks: the same as sunk() in world.vs, which knows no more of it than this.</summary>
    public float Sunk(Vector2 middle, float height) => Sunk(middle, height, 8 + height * 0.15f, 3, 9);

    /// <summary>The same for something that is known to reach so far from its middle: only if it hides the figure.</summary>
    public float Sunk(Vector2 middle, float height, float half) => Sunk(middle, height, half, 1.5f, 4);

    /// <param name="near">All of it sinks while the line passes within so many metres of its side.</param>
    /// <param name="far">From here on it stays.</param>
    float Sunk(Vector2 middle, float height, float half, float near, float far)
    {
        var from = middle - new Vector2(Figure.X, Figure.Z);
        float along = Vector2.Dot(from, way), aside = MathF.Abs(from.X * way.Y - from.Y * way.X);
        var over = MathF.Max(0, height - MathF.Max(0.4f, (along - half - 3) * rise));
        return over * strength * Smooth(-half - 1, -half * 0.4f, along) * (1 - Smooth(half + near, half + far, aside));
    }

    static float Smooth(float from, float to, float at)
    {
        var t = Math.Clamp((at - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }
}
