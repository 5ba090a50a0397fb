namespace Streetlore.Server;

/// <summary>A kind of street, as the layer "transportation" tells it.</summary>
/// <param name="Half">From the middle to where plots may begin: half the road, the pavement and a step.</param>
sealed record Way(string Class, double Half, string? Subclass = null)
{
    public static readonly Way
        Avenue = new("primary", 12),
        Street = new("secondary", 10.5),
        Road = new("minor", 8.5),
        Lane = new("service", 5.2),
        Market = new("path", 9.5, "pedestrian"),
        Steps = new("path", 4.5, "steps"),
        Walk = new("path", 2.5, "footway"),
        Tram = new("transit", 0, "tram"),
        Pier = new("pier", 4),
        Mole = new("pier", 7, "breakwater");
}
