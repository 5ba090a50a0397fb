using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>A strip through points of the world that shows its broad side to the eye: throw paths, ropes, beams.</summary>
public class Ribbon : Loose
{
    /// <summary>In the object's own space, or in the world's.</summary>
    public List<Vector3> points = [];
    public bool inWorld;
    /// <summary>Evenly along the way, in metres.</summary>
    public List<float> widths = [0.05f];
    public List<SKColor> colors = [SKColors.White];

    /// <summary>Goes through other points from now on; the list is copied.</summary>
    public void Set(ReadOnlySpan<Vector3> way)
    {
        points.Clear();
        points.AddRange(way);
    }

    internal override void Paint(Brush brush, Matrix4x4 place)
    {
        if (points.Count < 2 || widths.Count == 0 || colors.Count == 0) return;
        Vector3 lastLeft = default, lastRight = default;
        uint lastColor = 0;
        for (var k = 0; k < points.Count; k++)
        {
            var at = At(k, place);
            var way = At(Math.Min(k + 1, points.Count - 1), place) - At(Math.Max(k - 1, 0), place);
            var aside = Vector3.Cross(way, at - brush.eye);
            if (aside.LengthSquared() > 1e-12f) aside = Vector3.Normalize(aside);
            var part = k / (points.Count - 1f);
            aside *= Width(part) / 2;
            var (left, right, color) = (at - aside, at + aside, Color(part));
            if (k > 0) brush.Quad(lastLeft, lastRight, right, left, lastColor, color);
            (lastLeft, lastRight, lastColor) = (left, right, color);
        }
    }

    Vector3 At(int point, Matrix4x4 place) => inWorld ? points[point] : Vector3.Transform(points[point], place);

    float Width(float part)
    {
        var along = part * (widths.Count - 1);
        return float.Lerp(widths[(int)along], widths[Math.Min((int)along + 1, widths.Count - 1)], along - (int)along);
    }

    uint Color(float part)
    {
        var along = part * (colors.Count - 1);
        return Solid.Mix(Solid.Pack(colors[(int)along]), Solid.Pack(colors[Math.Min((int)along + 1, colors.Count - 1)]), along - (int)along);
    }
}

/// <summary>Draws a strip where its object has been. It begins at the object, so the first width and colour are found there.</summary>
public sealed class Trail : Ribbon
{
    /// <summary>How long a place is remembered.</summary>
    public float seconds = 0.4f;
    /// <summary>How far apart the remembered places lie.</summary>
    public float step = 0.05f;

    readonly List<float> _ages = [];

    public Trail() => inWorld = true;

    public void Clear()
    {
        points.Clear();
        _ages.Clear();
    }

    protected override void Enabled() => Clear();

    protected override void LateFrame()
    {
        for (var k = 0; k < _ages.Count; k++) _ages[k] += Host.Current.delta;
        while (_ages.Count > 0 && _ages[^1] > seconds) Drop(_ages.Count - 1);
        var at = owner.worldPosition;
        if (points.Count > 1 && Vector3.DistanceSquared(at, points[1]) < step * step) Drop(0);     // the newest one moves along
        points.Insert(0, at);
        _ages.Insert(0, 0);
    }

    void Drop(int index)
    {
        points.RemoveAt(index);
        _ages.RemoveAt(index);
    }
}
