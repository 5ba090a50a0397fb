/*
 * Answers whether circles, boxes and fans overlap, from their positions and sizes alone.
 */
namespace VogTools.Logic;

/// <summary>Whether flat shapes meet.</summary>
public sealed class InRange : IntFloat
{
    InRange() { }

    public static bool TwoCircle(IntVector pos1, float radius1, IntVector pos2, float radius2)
        => IntVector.Distance(pos1, pos2) - radius1 - radius2 < 0;

    public static bool CircleAndBox_xy(IntVector circlePos, IntVector boxPos, float radius, float boxX, float boxY)
    {
        // Compares thousandths as long, so that far positions cannot overflow. The box sizes count
        // from its middle to its edge, and touching is enough: radius 1 and half width 2 meet at
        // distance 3.
        bool Meets(int circle, int box, int half) => Math.Abs((long)circle - box) <= (long)ToI(radius) + half;
        return Meets(circlePos.intX, boxPos.intX, ToI(boxX)) && Meets(circlePos.intY, boxPos.intY, ToI(boxY));
    }

    public static bool FanAndCircle_xy(float lookAngle, IntVector fanPos, float fanAngle, float fanRadius, float circleRadius,
        IntVector circlePos)
    {
        // These are the caller's own objects, whose z stays 0 afterwards.
        fanPos.z = circlePos.z = 0;
        var distance = IntVector.Distance(fanPos, circlePos);
        if (distance > fanRadius + circleRadius) return false;
        var look = lookAngle * Math.PI / 180;
        // Degrees by which the circle's middle lies outside the fan, negative within. Look angle 0
        // points along +y. With a fan of 90 and a circle 60 degrees off, 15 remain; at distance 4
        // that is 1.04 from the edge, so a radius of 1.1 still meets it.
        var off = Math.Abs(MathVog.Angle(circlePos.x - fanPos.x, circlePos.y - fanPos.y, Math.Sin(look), Math.Cos(look))) - fanAngle / 2;
        return off < 0 || off <= 90 && Math.Abs(distance * Math.Sin(off * Math.PI / 180)) < circleRadius;
    }
}
