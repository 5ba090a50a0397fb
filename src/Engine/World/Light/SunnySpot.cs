using System.Numerics;
using Raylib_cs;

namespace Engine;

/// <summary>A round spot on the ground that lies in the sun, whatever is around: the houses that throw their shadow there may have sunk.</summary>
static class SunnySpot
{
    /// <summary>Takes away what stands between it and the sun: from there it is an ellipse, cut out in strips.</summary>
    /// <param name="onMap">From the world into the texture that is drawn onto, from 0 to 1.</param>
    /// <param name="size">Its points, in each direction.</param>
    public static void Free(Vector3 place, Matrix4x4 onMap, int size)
    {
        const float Radius = 7.7f;
        const int Strip = 2;
        Vector2 OnMap(Vector3 point) => Vector3.Transform(point, onMap) is var at ? new Vector2(at.X, at.Y) * size : default;
        var middle = OnMap(place);
        Vector2 east = OnMap(place + new Vector3(Radius, 0, 0)) - middle, north = OnMap(place + new Vector3(0, 0, Radius)) - middle;
        float half = new Vector2(east.Y, north.Y).Length(), top = MathF.Atan2(north.Y, east.Y);
        Rlgl.EnableScissorTest();
        var (first, last) = ((int)MathF.Max(0, middle.Y - half), (int)MathF.Min(size, middle.Y + half));
        for (var row = first; row < last; row += Strip)
        {
            var aside = MathF.Acos(Math.Clamp((row + Strip / 2f - middle.Y) / half, -1, 1));
            float AtEdge(float turn) => east.X * MathF.Cos(turn) + north.X * MathF.Sin(turn);
            var (one, other) = (AtEdge(top - aside), AtEdge(top + aside));
            Rlgl.Scissor((int)(middle.X + MathF.Min(one, other)), row, (int)MathF.Abs(one - other), Strip);
            Rlgl.ClearScreenBuffers();
        }
        Rlgl.DisableScissorTest();
    }
}
