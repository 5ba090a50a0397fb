namespace Streetlore.Server;

/// <summary>
/// Lays the plan, which is all right angles, onto the earth. Streets bend gently on the way. A web map stretches the
/// land towards the poles; so that houses keep their size, each belt of five degrees has a scale of its own, and
/// a canal runs where two belts meet.
/// </summary>
sealed class Belt
{
    const double Radius = 6378137, Degrees = 5;

    readonly double _scale;

    Belt(int number)
    {
        var middle = (number + 0.5) * Degrees;
        _scale = Radius * Math.Cos(middle * Math.PI / 180);
        limits = new(-Math.PI * _scale, Northing(number * Degrees), Math.PI * _scale, Northing(Math.Min((number + 1) * Degrees, 85.06)));
    }

    /// <summary>Where it ends in the north and south, and on the other side of the earth.</summary>
    public Plot limits { get; }

    /// <summary>The belts that a tile lies in or touches: one, rarely two.</summary>
    public static IEnumerable<Belt> Under(double south, double north)
    {
        (south, north) = (south - 0.0005, north + 0.0005);
        for (var number = (int)Math.Floor(south / Degrees); number * Degrees < north; number++) yield return new(number);
    }

    double Northing(double latitude) => Math.Asinh(Math.Tan(latitude * Math.PI / 180)) * _scale;

    public Spot FromDegrees(double longitude, double latitude) => new(longitude * Math.PI / 180 * _scale, Northing(latitude));

    public (double Longitude, double Latitude) ToDegrees(Spot spot)
        => (spot.X / _scale * 180 / Math.PI, Math.Atan(Math.Sinh(spot.Y / _scale)) * 180 / Math.PI);

    /// <summary>From the plan onto the earth.</summary>
    public static Spot Bend(Spot plan) => plan + Shift(plan);

    /// <summary>From the earth back to the plan. The shift changes slowly, so a few steps close in on it.</summary>
    public static Spot Unbend(Spot earth)
    {
        var plan = earth;
        for (var k = 0; k < 12; k++) plan = earth - Shift(plan);
        return plan;
    }

    /// <summary>Wide bends, narrow ones, and a sway of the single streets.</summary>
    static Spot Shift(Spot at) => Swirl(at, 680, 80) + Swirl(at + new Spot(130, 310), 95, 14)
        + new Spot(18 * Math.Sin(at.Y / 137 + 1), 17 * Math.Sin(at.X / 149 + 2));

    /// <summary>
    /// Turns the land to and fro without slanting it: crossings keep their right angles. Nothing shrinks by more than
    /// by / length, which the rims of streets can spare.
    /// </summary>
    static Spot Swirl(Spot at, double length, double by)
    {
        var (sinX, cosX) = Math.SinCos(at.X / length);
        var (sinY, cosY) = Math.SinCos(at.Y / length);
        return new(by * sinX * cosY, -by * cosX * sinY);
    }
}
