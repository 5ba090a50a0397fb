/*
 * Turns a plot of the plan into a house outline in metres on the earth, which callers hand to
 * Sheet.AddBuilding. Box, Turn and House all start from Fit, which bends the plot's corners and
 * finds a true rectangle between them, so outline and facing agree for the same plot and side.
 * Round stands apart: its middle must already be bent.
 */
namespace Streetlore.Server;

/// <summary>
/// The order matches Plot.Corners: side n runs from corner n to corner n + 1, and Fit casts it to
/// an index.
/// </summary>
enum Side { Low, Right, High, Left }

/// <summary>The outlines of houses, on the earth. Walls stay straight and corners right however the street bends.</summary>
static class Footprint
{
    public static List<Spot> Round(Spot middle, double radius)
    {
        // Half a step of offset puts corners at 15, 45, 75 degrees and so on, so flat sides face
        // the four compass points.
        var angles = Enumerable.Range(0, 12).Select(k => Math.Tau * (k + 0.5) / 12);
        return [.. angles.Select(angle => middle + new Spot(Math.Cos(angle), Math.Sin(angle)) * radius)];
    }

    public static List<Spot> Box(Plot ground, Side front)
    {
        var (corner, along, back, width, depth) = Fit(ground, front);
        return [corner, corner + along * width, corner + along * width + back * depth, corner + back * depth];
    }

    /// <summary>Where the front looks, in degrees right from north.</summary>
    public static double Turn(Plot ground, Side front)
    {
        var back = Fit(ground, front).Back;
        // X comes before Y to count clockwise from north: a back of (-1, 0) gives 90, east.
        return Math.Atan2(-back.X, -back.Y) * 180 / Math.PI;
    }

    public static List<Spot> House(Plot ground, Side front, Dice dice, bool isRound)
    {
        var (corner, along, back, width, depth) = Fit(ground, front);
        // Callers must check for the empty list, since Plot.Around fails without corners.
        if (Math.Min(width, depth) < 5.5) return [];
        if (isRound) return Round(corner + along * (width / 2) + back * (depth / 2), Math.Min(width, depth) / 2);
        var cut = Math.Min(width, depth) * dice.Throw(51, 0.3, 0.45);
        var (right, inner) = (width - cut, depth - cut);
        // A bevel is at most 0.27 of the width, so two leave a front wall.
        var (bevel, yard, yardEnd) = (cut * 0.6, width * 0.32, width * 0.68);
        var shape = Math.Min(width, depth) > 12 ? dice.Throw(50) : 1;           // small houses are plain
        (double X, double Y)[] points = shape switch
        {
            < 0.13 => [(0, 0), (width, 0), (width, depth), (cut, depth), (cut, inner), (0, inner)],
            < 0.26 => [(0, 0), (width, 0), (width, inner), (right, inner), (right, depth), (0, depth)],
            < 0.36 => [(0, 0), (width, 0), (width, depth), (yardEnd, depth), (yardEnd, inner), (yard, inner), (yard, depth), (0, depth)],
            < 0.48 => [(bevel, 0), (width - bevel, 0), (width, bevel), (width, depth), (0, depth), (0, bevel)],
            _ => [(0, 0), (width, 0), (width, depth), (0, depth)],
        };
        return [.. points.Select(point => corner + along * point.X + back * point.Y)];
    }

    /// <summary>The largest rectangle along the street that a bent plot holds.</summary>
    static (Spot Corner, Spot Along, Spot Back, double Width, double Depth) Fit(Plot ground, Side front)
    {
        var corners = ground.Corners;
        Spot Corner(int next) => Belt.Bend(corners[((int)front + next) % 4]);
        Spot a = Corner(0), b = Corner(1), c = Corner(2), d = Corner(3);
        var along = (b - a) * (1 / (b - a).Length);
        var back = new Spot(-along.Y, along.X);
        // Where the back edge is shorter or shifted, the narrower span counts; it can come out
        // negative, which House rejects as too small.
        double left = Math.Max(0, Spot.Dot(d - a, along)), right = Math.Min(Spot.Dot(b - a, along), Spot.Dot(c - a, along));
        var depth = Math.Min(Spot.Dot(c - a, back), Spot.Dot(d - a, back));
        return (a + along * left, along, back, right - left, depth);
    }
}
