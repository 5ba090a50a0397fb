using System.Numerics;

namespace Streetlore;

public static class Directions
{
    const float Shortest = 0.00001f;

    /// <summary>The direction alone; nothing of what is too short to have one.</summary>
    public static Vector3 Unit(this Vector3 way) => way.Length() is > Shortest and var length ? way / length : default;

    /// <summary>Turns to look that way, upright; a way without a direction leaves it as it is.</summary>
    public static void LookAlong(this SceneObject thing, Vector3 way)
    {
        if (way.Length() > Shortest) thing.LookAt(thing.worldPosition + way);
    }

    /// <summary>Turns towards that way, upright, by so many degrees at most.</summary>
    public static void TurnTowards(this SceneObject thing, Vector3 way, float degrees)
    {
        if (way.Length() <= Shortest) return;
        thing.worldRotation = RotateTowards(thing.worldRotation, SceneObject.Towards(way), degrees);
    }

    /// <summary>The shortest turn that takes "up" to a direction, as the ground takes its grass.</summary>
    public static Quaternion UpTo(Vector3 normal)
    {
        var turn = new Quaternion(Vector3.Cross(Vector3.UnitY, normal), 1 + normal.Y);
        return turn.LengthSquared() < 1e-9f ? Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI) : Quaternion.Normalize(turn);
    }

    public static Quaternion RotateTowards(Quaternion from, Quaternion to, float degrees)
    {
        var apart = 2 * MathF.Acos(Math.Clamp(MathF.Abs(Quaternion.Dot(from, to)), 0, 1)) * 180 / MathF.PI;
        return apart <= degrees ? to : Quaternion.Slerp(from, to, degrees / apart);
    }

    /// <summary>Turns a direction by so many radians at most.</summary>
    public static Vector3 RotateTowards(Vector3 from, Vector3 to, float radians)
    {
        var apart = Apart(from, to);
        return apart <= radians || apart < Shortest ? to : Slerp(from, to, radians / apart);
    }

    static float Apart(Vector3 from, Vector3 to) => MathF.Acos(Math.Clamp(Vector3.Dot(from.Unit(), to.Unit()), -1, 1));

    /// <summary>The way along an arc around the origin: for directions, and for places that shall keep their distance from it.</summary>
    public static Vector3 Slerp(Vector3 from, Vector3 to, float part)
    {
        var (angle, length) = (Apart(from, to), float.Lerp(from.Length(), to.Length(), part));
        if (angle < Shortest) return Vector3.Lerp(from, to, part);
        var side = Vector3.Cross(from, to);                 // none when they are opposite: any way round will do
        if (side.Length() < Shortest * from.Length() * to.Length())
            side = Vector3.Cross(from, MathF.Abs(from.Unit().Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX);
        return Vector3.Transform(from.Unit(), Quaternion.CreateFromAxisAngle(side.Unit(), angle * part)) * length;
    }

    /// <summary>Anywhere in the box that lies around a direction: the random way in which things burst out.</summary>
    public static Vector3 Burst(float up) => new Vector3(Chance.Range(-0.5f, 0.5f), up, Chance.Range(-0.5f, 0.5f)).Unit();
}
