namespace Streetlore.Server;

/// <summary>What makes the parts of a town differ.</summary>
sealed record District(string Name)
{
    /// <summary>No block and no plot for a house is longer.</summary>
    public required double Block { get; init; }
    public required double Lot { get; init; }
    /// <summary>Of its houses, in metres.</summary>
    public required double Lowest { get; init; }
    public required double Highest { get; init; }
    /// <summary>Between neighbouring houses.</summary>
    public required double Gap { get; init; }
    /// <summary>The part of its blocks that are parks.</summary>
    public required double Green { get; init; }
    /// <summary>Its small streets, those that run north and those that run east.</summary>
    public required Way Across { get; init; }
    public required Way Along { get; init; }
    /// <summary>What the map calls the ground between them.</summary>
    public string Use { get; init; } = "residential";

    public static readonly District Pier = new("saltwind_pier")
    {
        Block = 112, Lot = 28, Gap = 2.5, Green = 0.05,
        Lowest = 6, Highest = 19,
        Across = Way.Road, Along = Way.Road, Use = "industrial",
    };

    public static readonly District Alley = new("lantern_alley")
    {
        Block = 76, Lot = 19, Gap = 1.8, Green = 0.06,
        Lowest = 6, Highest = 21,
        Across = Way.Lane, Along = Way.Lane,
    };

    public static readonly District Steps = new("teahouse_steps")
    {
        Block = 92, Lot = 21, Gap = 2.2, Green = 0.16,
        Lowest = 5, Highest = 16,
        Across = Way.Steps, Along = Way.Road,
    };

    public static readonly District Hill = new("bell_hill")
    {
        Block = 104, Lot = 24, Gap = 1.8, Green = 0.12,
        Lowest = 7, Highest = 27,
        Across = Way.Road, Along = Way.Road,
    };

    public static readonly District Park = new("dozy_park")
    {
        Block = 130, Lot = 21, Gap = 3, Green = 0.78,
        Lowest = 5, Highest = 10,
        Across = Way.Walk, Along = Way.Walk,
    };

    public static readonly District Square = new("star_square")
    {
        Block = 124, Lot = 42, Gap = 4, Green = 0.14,
        Lowest = 18, Highest = 68,
        Across = Way.Road, Along = Way.Street, Use = "commercial",
    };

    public static readonly District[] All = [Pier, Alley, Steps, Hill, Park, Square];
}
