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

    public static float Follow(float value, float target, ref float velocity, float smoothTime, float delta)
    {
        var speed = new Vector3(velocity, 0, 0);
        var next = Follow(new Vector3(value, 0, 0), new(target, 0, 0), ref speed, smoothTime, delta).X;
        velocity = speed.X;
        return next;
    }

    /// <summary>Straight on, by at most so much.</summary>
    public static Vector3 Towards(Vector3 position, Vector3 target, float most)
    {
        var way = target - position;
        var far = way.Length();
        return far <= most ? target : position + way * (most / far);
    }
}
