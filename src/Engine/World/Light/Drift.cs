using System.Numerics;

namespace Engine;

/// <summary>
/// Where things were in a picture that was taken a moment ago, seen by the same eye, while all the ground has moved since. That
/// is exact for what stands at one height, and close enough for the rest of a town.
/// </summary>
/// <param name="Way">How far the ground has moved.</param>
/// <param name="Height">Of most of what one sees.</param>
readonly record struct Drift(Eye Eye, float Aspect, Vector3 Way, float Height)
{
    float up => MathF.Tan(Eye.Fov * MathF.PI / 360);

    /// <summary>There nothing tells how far away things are.</summary>
    public bool hasSky => GroundAt(0, 0) is null || GroundAt(1, 0) is null;

    Vector3? GroundAt(float x, float y)
    {
        var ray = Vector3.TransformNormal(new((2 * x - 1) * up * Aspect, (1 - 2 * y) * up, 1), Eye.Place);
        var far = (Height - Eye.Place.Translation.Y) / ray.Y;
        return far > 0 && far < Eye.Far ? Eye.Place.Translation + ray * far : null;
    }

    /// <summary>Of a row of the picture, by shares from its upper left corner: its height then, and its left and its right end.</summary>
    public Vector3 RowAt(float height)
    {
        Matrix4x4.Invert(Eye.Place, out var view);
        var (left, right) = (PlaceOf(0, height, view), PlaceOf(1, height, view));
        return new(left.Y, left.X, right.X);
    }

    Vector2 PlaceOf(float x, float y, Matrix4x4 view)
    {
        if (GroundAt(x, y) is not { } now) return new(x, y);
        var then = Vector3.Transform(now - Way, view);
        return then.Z < Eye.Near ? new(x, y) : new(0.5f + then.X / then.Z / up / Aspect / 2, 0.5f - then.Y / then.Z / up / 2);
    }
}
