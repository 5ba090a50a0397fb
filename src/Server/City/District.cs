namespace Streetlore.Server;

/// <summary>What makes the parts of a town differ. Lengths are the longest that stay undivided.</summary>
/// <param name="Gap">Between neighbouring houses.</param>
/// <param name="Green">The part of its blocks that are parks.</param>
sealed record District(string Name, double Block, double Lot, double Lowest, double Highest, double Gap, double Green, Way Across, Way Along)
{
    public static readonly District
        Pier = new("saltwind_pier", 112, 28, 6, 19, 2.5, 0.05, Way.Road, Way.Road),
        Alley = new("lantern_alley", 76, 19, 6, 21, 1.8, 0.06, Way.Lane, Way.Lane),
        Steps = new("teahouse_steps", 92, 21, 5, 16, 2.2, 0.16, Way.Steps, Way.Road),
        Hill = new("bell_hill", 104, 24, 7, 27, 1.8, 0.12, Way.Road, Way.Road),
        Park = new("dozy_park", 130, 21, 5, 10, 3, 0.78, Way.Walk, Way.Walk),
        Square = new("star_square", 124, 42, 18, 68, 4, 0.14, Way.Road, Way.Street);

    public static readonly District[] All = [Pier, Alley, Steps, Hill, Park, Square];
}
