using System.Text.Json;

namespace Streetlore.Server;

/// <summary>
/// What others can know of a player. It is at hand for all of them at once, while their documents rest as they lie on the disk.
/// </summary>
public sealed class Glimpse
{
    public string id = "", playerID = "", name = "", gender = "", picture = "";
    public bool off;
    public (string Stage, int Best)[] scores = [];
    public Cheering[] fans = [];
    public (string Id, string Code)[] rooms = [];
    public Player.Treasure[] treasures = [];

    /// <param name="Week">Of points, in the week that began on that Monday; and in the last one before that brought any.</param>
    public sealed record Cheering(string Star, int Points, int Week, DateTime WeekOf, int LastWeek, DateTime LastWeekOf, DateTime Since)
    {
        public int PointsIn(DateTime monday) => WeekOf == monday ? Week : LastWeekOf == monday ? LastWeek : 0;
    }

    /// <summary>A player's document with nothing else in it: the rest is skipped. So its fields are called like the player's.</summary>
    sealed record Shape(
        string id,
        string playerID,
        string name,
        string gender,
        string picture,
        bool off,
        Dictionary<string, Score> stages,
        Dictionary<string, Fan> fans,
        List<Room> rooms,
        List<Player.Treasure> treasures);

    sealed record Score(int best);
    sealed record Fan(int points, int week, int lastWeek, DateTime since, DateTime weekOf, DateTime lastWeekOf);
    sealed record Room(string id, string code);

    public static Glimpse Of(ReadOnlySpan<byte> json, JsonSerializerOptions options)
    {
        var player = JsonSerializer.Deserialize<Shape>(json, options)!;
        return new()
        {
            id = player.id,
            playerID = player.playerID,
            name = player.name,
            gender = string.Intern(player.gender),
            picture = player.picture,
            off = player.off,
            scores = [.. player.stages.Where(stage => stage.Value.best > 0).Select(stage => (string.Intern(stage.Key), stage.Value.best))],
            fans = [.. player.fans.Select(fan => Of(string.Intern(fan.Key), fan.Value))],
            rooms = [.. player.rooms.Select(room => (room.id, room.code))],
            treasures = [.. player.treasures],
        };
    }

    static Cheering Of(string star, Fan fan) => new(star, fan.points, fan.week, fan.weekOf, fan.lastWeek, fan.lastWeekOf, fan.since);

    public int BestIn(string stage)
    {
        foreach (var (name, best) in scores)
            if (name == stage) return best;
        return 0;
    }
}
