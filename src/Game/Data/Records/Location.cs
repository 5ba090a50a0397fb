/*
 * Measures between places in two ways, both on a sphere of earthRadius metres: GetDistance follows
 * the curve of the ground, while EquirectangularProjection flattens the surroundings of an origin
 * into axes.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>A place of the earth, in degrees and metres.</summary>
public sealed class Location(float lat, float lng, float alt)
{
    public const int earthRadius = 6376500;
    const double ToRadians = 0.017453292519943295;

    public readonly float lat = lat, lng = lng, alt = alt;

    public Location(Location other) : this(other.lat, other.lng, other.alt) { }

    public override string ToString() => $"Location: [{lat}, {lng}, {alt}]";

    /// <summary>Metres over the ground.</summary>
    public static double GetDistance(Location from, Location to)
    {
        double φ1 = from.lat * ToRadians, φ2 = to.lat * ToRadians;
        double up = Math.Sin((φ2 - φ1) / 2), aside = Math.Sin((to.lng - from.lng) * ToRadians / 2);
        // The haversine formula: a is 0 for the same point and 1 for opposite ones. Altitude plays
        // no part. One degree of latitude comes to about 111,291 m.
        var a = up * up + Math.Cos(φ1) * Math.Cos(φ2) * aside * aside;
        return 2 * Math.Atan2(Math.Sqrt(a), Math.Sqrt(1 - a)) * earthRadius;
    }

    /// <summary>Metres east, up and north of an origin nearby.</summary>
    public static Vector3 EquirectangularProjection(Location point, Location origin)
    {
        const float k = (float)ToRadians;
        // Degrees of longitude shrink with the cosine of the origin's latitude: at 60 degrees one
        // is about 55,645 m, half of one at the equator.
        return new(MathF.Cos(origin.lat * k) * (point.lng - origin.lng) * earthRadius * k, point.alt - origin.alt,
            (point.lat - origin.lat) * earthRadius * k);
    }
}
