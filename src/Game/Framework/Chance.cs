using System.Numerics;

namespace Streetlore;

/// <summary>The one source of random numbers; tests set it.</summary>
public static class Chance
{
#pragma warning disable RS0030 // the one place that makes them
    public static Random source = new();
#pragma warning restore RS0030

    public static int Next(int below) => source.Next(below);
    public static int Range(int low, int below) => source.Next(low, Math.Max(low + 1, below));
    public static float Range(float low, float high) => low + source.NextSingle() * (high - low);
    /// <summary>Anywhere in the box between two corners.</summary>
    public static Vector3 In(Vector3 corner, Vector3 other)
        => new(Range(corner.X, other.X), Range(corner.Y, other.Y), Range(corner.Z, other.Z));
    public static T Of<T>(IReadOnlyList<T> list) => list[source.Next(list.Count)];
}
