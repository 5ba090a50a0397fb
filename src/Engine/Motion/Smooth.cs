using System.Numerics;

namespace Engine;

/// <summary>Follows something that moves: fast when far, soft when near, and never beyond it.</summary>
public static class Smooth
{
    /// <param name="velocity">Carried from step to step.</param>
    /// <param name="smoothTime">About how long it lags behind, in seconds.</param>
    public static Vector3 Follow(Vector3 position, Vector3 target, ref Vector3 velocity, float smoothTime, float delta)
    {
        // A spring that is damped just enough not to swing, solved exactly: long frames end in the same place.
        var pull = 2 / MathF.Max(0.0001f, smoothTime);
        var way = position - target;
        var push = velocity + way * pull;
        var fade = MathF.Exp(-pull * delta);
        velocity = (velocity - push * (pull * delta)) * fade;
        return target + (way + push * delta) * fade;
    }
}
