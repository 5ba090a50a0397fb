/*
 * Gives different properties of a scene object one shape, a Vector4, so that the same arithmetic
 * can move them all. Reading a missing component yields a neutral value, while writing adds the
 * component. Numbers that a property does not need stay 0 and are ignored when it is written.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine;

enum Property { Position, Angles, Scale, Tint, Shine, Alpha, Active }

/// <summary>One thing about one part that clips and timelines change.</summary>
sealed class Lever(SceneObject target, Property property)
{
    public readonly SceneObject target = target;
    public readonly Property property = property;
    /// <summary>
    /// Read once, when the lever is made, so that must happen before a clip touches the part.
    /// </summary>
    public readonly Vector4 rest = Read(target, property);  // how it was before anything moved it
    public Vector4 start;                                   // when its clip began
    public Vector4 goal;                                    // of what it finishes after its clip has gone
    public float left, length;

    public Vector4 value
    {
        get => Read(target, property);
        set
        {
            // Equal values are not written, which also avoids needless components: alpha 1 on a
            // part without a CanvasGroup adds none.
            if (target.IsAlive() && Read(target, property) != value) Write(value);
        }
    }

    static Vector4 Read(SceneObject target, Property property) => property switch
    {
        Property.Position => target.rect is { } rect ? new(rect.anchoredPosition, 0, 0) : new(target.position, 0),
        Property.Angles => new(target.angles, 0),
        Property.Scale => new(target.scale, 0),
        Property.Tint => Split(target.Get<Graphic>()?.color ?? target.Get<Material>()?.tint ?? SKColors.White),
        Property.Shine => new(target.Get<Material>()?.shine ?? 0, 0, 0, 0),
        Property.Alpha => new(target.Get<CanvasGroup>()?.alpha ?? 1, 0, 0, 0),
        _ => new(target.active ? 1 : 0, 0, 0, 0),
    };

    void Write(Vector4 to)
    {
        switch (property)
        {
            case Property.Position when target.rect is { } rect: rect.anchoredPosition = new(to.X, to.Y); break;
            case Property.Position: target.position = new(to.X, to.Y, to.Z); break;
            case Property.Angles: target.angles = new(to.X, to.Y, to.Z); break;
            case Property.Scale: target.scale = new(to.X, to.Y, to.Z); break;
            case Property.Tint when target.Get<Graphic>() is { } graphic: graphic.color = Join(to); break;
            case Property.Tint: Of<Material>().tint = Join(to); break;
            case Property.Shine: Of<Material>().shine = to.X; break;
            case Property.Alpha: Of<CanvasGroup>().alpha = to.X; break;
            // A blend switches at its middle: going from 1 to 0 with weight 0.4 gives 0.6, still
            // on.
            case Property.Active: target.SetActive(to.X > 0.5f); break;
        }
    }

    T Of<T>() where T : Behaviour, new() => target.GetOrAdd<T>();

    public static Vector4 Split(SKColor color) => new(color.Red, color.Green, color.Blue, color.Alpha);

    static SKColor Join(Vector4 color)
    {
        // The casts cut off fractions, so adding a half rounds: 127.6 becomes 128, and 255 stays
        // within a byte.
        color = Vector4.Clamp(color + new Vector4(0.5f), Vector4.Zero, new(255));
        return new((byte)color.X, (byte)color.Y, (byte)color.Z, (byte)color.W);
    }
}
