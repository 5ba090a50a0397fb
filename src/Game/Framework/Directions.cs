using System.Numerics;

namespace Streetlore;

public static class Directions
{
    const float Shortest = 0.00001f;

    /// <summary>The direction alone; nothing of what is too short to have one.</summary>
    public static Vector3 Unit(this Vector3 way) => way.Length() is > Shortest and var length ? way / length : default;

    /// <summary>Turns to look that way, upright; a way without a direction leaves it as it is.</summary>
    public static void LookAlong(this SceneObject thing, Vector3 way) { if (way.Length() > Shortest) thing.LookAt(thing.worldPosition + way); }

    /// <summary>Anywhere in the box that lies around a direction: the random way in which things burst out.</summary>
    public static Vector3 Burst(float up) => new Vector3(Random.Shared.NextSingle() - 0.5f, up, Random.Shared.NextSingle() - 0.5f).Unit();
}
