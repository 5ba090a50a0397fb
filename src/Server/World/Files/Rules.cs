namespace Streetlore.Server.Entries;

// rules.json: limits, and what is paid in passing.

public sealed class RulesFile
{
    /// <summary>How often a day.</summary>
    [Needed] public Dictionary<DailyAction, int> daily = [];
    [Needed] public ExploreRules explore = new();
    [Needed] public StreetRules street = new();
    [Needed] public MapEventRules mapEvents = new();
    /// <summary>How many chests somebody may have hidden at a time.</summary>
    [Needed] public int treasures;
    /// <summary>So long the judge looks at a picture.</summary>
    [Needed] public int photoMinutes;
    [Names("item", "fans"), Needed] public Amounts quizReward = Amounts.None;
    /// <summary>For the first, the second and so on who cheered most in a week.</summary>
    [Needed] public List<Amounts> weekPrizes = [];
    [Needed] public int weekPrizeDays;
    [Needed] public Amounts streetReward = Amounts.None;
    /// <summary>Whoever has just signed in may have come for a sticker on a wall: the game asks.</summary>
    public bool asksForCode;
}

/// <summary>Whatever can be done so many times a day.</summary>
public enum DailyAction { explore, mapEvent, dailyFansPoints, freeDraw, vote, songVote, visits, upload, errand }

public sealed class ExploreRules
{
    /// <summary>What a scan costs after the free ones of the day.</summary>
    [Names("item"), Needed] public string after = "";
    /// <summary>So many circles at a time.</summary>
    [Needed] public int zones;
    [Needed] public int shownSeconds;
    [Needed] public int restSeconds;
    public bool scansItself;
}

/// <summary>In the words of the client's record.</summary>
public sealed class StreetRules
{
    public double areaSize;
    public double areaCount;
    public double areaSpace;
    public double zoneMinSize;
    public double zoneMaxSize;
}

/// <summary>In the words of the client's record.</summary>
public sealed class MapEventRules
{
    public double max;
    public double pipeline;
    public double minTime;
    public double maxTime;
    public double performTime;
    public double maxEvent;
}
