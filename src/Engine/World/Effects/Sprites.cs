using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>A picture that stands in the world and faces the eye. What lies before it hides it.</summary>
[Element("sprite", onCanvas: false)]
public sealed class Sprite : Loose
{
    /// <summary>In metres; a height of 0 goes by the picture.</summary>
    public Vector2 size = new(1, 0);
    public SKColor color = SKColors.White;
    /// <summary>Stands upright instead of leaning with the eye.</summary>
    public bool upright;

    internal override void Paint(Brush brush, Matrix4x4 place)
    {
        var scale = Vector3.TransformNormal(Vector3.UnitY, place).Length();
        var (width, height) = (size.X * scale, (size.Y > 0 ? size.Y : picture is { } shown ? size.X * shown.height / shown.width : size.X) * scale);
        if (!upright)
        {
            brush.Dot(place.Translation, new(width, height), 0, Solid.Pack(color));
            return;
        }
        Vector3 at = place.Translation, aside = Vector3.Normalize(brush.right with { Y = 0 }) * (width / 2), high = new(0, height / 2, 0);
        brush.Quad(at - aside - high, at + aside - high, at + aside + high, at - aside + high, Solid.Pack(color), Solid.Pack(color));
    }
}

/// <summary>A soft dark spot on the ground below its object: cheaper than a shadow, and there also where no sun shines.</summary>
public sealed class BlobShadow : Loose
{
    const int Sides = 12;
    const float Above = 0.02f;

    public float radius = 0.5f;
    public SKColor color = new(0x614A3F66);
    /// <summary>At this height above the ground nothing is left of it.</summary>
    public float highest = 4;
    /// <summary>The layers that it falls on, one bit each; without any, the ground is flat and lies at <see cref="floor"/>.</summary>
    public int ground;
    public float floor;

    internal override void Paint(Brush brush, Matrix4x4 place)
    {
        var at = place.Translation;
        var height = ground != 0 && Physics.Raycast(new(at + new Vector3(0, 0.1f, 0), -Vector3.UnitY), out var hit, highest, ground) ? hit.point.Y : floor;
        var left = Math.Clamp(1 - (at.Y - height) / highest, 0, 1);
        if (left == 0) return;
        var middle = at with { Y = height + Above };
        var size = radius * Vector3.TransformNormal(Vector3.UnitX, place).Length() * (1.3f - 0.3f * left);
        uint dark = Solid.Pack(color.WithAlpha((byte)(color.Alpha * left))), rim = Solid.Pack(color.WithAlpha(0));
        for (var k = 0; k < Sides; k++)
        {
            brush.Corner(middle, default, dark);
            brush.Corner(middle + Solid.Around((k + 1f) / Sides, size), default, rim);
            brush.Corner(middle + Solid.Around(k / (float)Sides, size), default, rim);
        }
    }
}

/// <summary>Turns its object towards the eye after everything has moved: for boards with words, signs and marks.</summary>
public sealed class FaceCamera : Behaviour
{
    /// <summary>Turns around the upright axis alone.</summary>
    public bool upright;

    protected override void LateFrame()
    {
        if (Camera.Main is not { } eye) return;
        var way = eye.owner.forward;
        if (upright) way.Y = 0;
        if (way.LengthSquared() > 1e-6f) owner.worldRotation = upright ? SceneObject.Towards(way) : eye.owner.worldRotation;
    }
}
