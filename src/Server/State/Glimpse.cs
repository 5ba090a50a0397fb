namespace Streetlore.Server;

/// <summary>
/// What others can know of a player. It is at hand for all of them at once, while their documents rest on the disk.
/// A player's document is read as one, too: whatever has no field here is skipped. So the fields are called like the player's.
/// </summary>
public sealed class Glimpse
{
    public string id = "", playerID = "", name = "", gender = "", picture = "";
    public bool off;
    public Dictionary<string, Score> stages = [];
    public Dictionary<string, Cheering> fans = [];
    public List<Room> rooms = [];
    public List<Player.Treasure> treasures = [];

    public sealed class Score { public int best; }
    public sealed class Room { public string id = "", code = ""; }
    public sealed class Cheering
    {
        public int points, week, lastWeek;
        public DateTime since, weekOf, lastWeekOf;

        public int PointsIn(DateTime monday) => weekOf == monday ? week : lastWeekOf == monday ? lastWeek : 0;
    }
}
