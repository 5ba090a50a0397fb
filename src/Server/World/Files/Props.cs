namespace Streetlore.Server.Entries;

// props.json: what stands in adventures.

public sealed class PropsFile
{
    public List<Thing> props = [];
}

[KnownAs("prop")]
public sealed class Thing : Named, IReferring
{
    public Words? about;
    public string model = "";
    /// <summary>In content/props; without one it is its model.</summary>
    public string template = "";
    public string map = "";
    /// <summary>With it, the thing breaks.</summary>
    public int hp;
    public int def;
    public bool pickup;
    /// <summary>One of the scene's numbered places.</summary>
    public int? spot;
    [Names("item")] public string wants = "";
    [Names("item")] public string drops = "";
    /// <summary>All that one needs for it where it stands alone in the street.</summary>
    [Names("item")] public List<string> tools = [];
    /// <summary>By the results of its statuses.</summary>
    public Dictionary<string, Amounts>? gives;
    public List<ThingPart> parts = [];
    public Growth? grows;
    public List<Question>? questions;
    /// <summary>What can be read on it.</summary>
    public List<Info> pages = [];

    /// <summary>How a stage ends. No writer's, but made of the stage.</summary>
    internal StageEnding? story { get; init; }

    public string view => template == "" ? "models/props/" + name : "props/" + template;
    public bool breaks => hp > 0 && !pickup;

    public IEnumerable<(string Kind, string Name)> References() => template == "" ? [] : [("template", view)];
}

/// <summary>A part of a thing is always in one status, first in the first.</summary>
[Own("status")]
public sealed class ThingPart
{
    [Needed] public string key = "";
    [Needed] public List<ThingStatus> status = [];
    public int @catch;
    /// <summary>What its template wants to know.</summary>
    public Dictionary<string, double> numbers = [];
}

[KnownAs("status")]
public sealed class ThingStatus
{
    [Needed] public string key = "";
    public List<Reaction> takes = [];
    public List<StatusChange> on = [];
    /// <summary>An event of the stage.</summary>
    public string signal = "";
    /// <summary>An animation.</summary>
    public string shows = "";
    /// <summary>Messages to the template.</summary>
    public List<string> words = [];
    public int score;
    /// <summary>A word to the whole scene.</summary>
    public string tells = "";
    /// <summary>A result, with its drops.</summary>
    public string gives = "";
    /// <summary>A speech, in pages; one of them is chosen.</summary>
    public List<List<Words>>? says;
    [Names("speaker")] public string who = "";
    /// <summary>A word to the whole scene, once that has been heard.</summary>
    public string afterwards = "";
    public bool bubble;
    [Names("item")] public string wants = "";
    /// <summary>Seconds until a bar is full.</summary>
    public double? fills;
    public int hp;
    public bool catchable;
    public Trouble? trouble;
    /// <summary>Opens in the game.</summary>
    public string page = "";
    /// <summary>Opens outside of it.</summary>
    public string link = "";
}

/// <summary>What a thing answers to. Without an attribute it is everything.</summary>
public sealed class Reaction
{
    [Needed] public string result = "";
    public string attribute = "";
    public int least;
    /// <summary>The item stays with the thing.</summary>
    public bool keeps;
}

public sealed class StatusChange
{
    [Needed] public ChangeRequirement when;
    public string key = "";
    [Names("status"), Needed] public string to = "";
    /// <summary>Another part that hears of it.</summary>
    public string calls = "";
    public double after;
    /// <summary>Up to so many seconds later.</summary>
    public double more;
}

/// <summary>What leads a part from one status to the next.</summary>
public enum ChangeRequirement
{
    Time,
    ReactToKey,
    ClickOnIt,
    ReactionToOtherPartSuccess,
    KeyFromOtherPart,
    DamageFromKeyAndHpReachedZero,
    MessageFromObject,
    BroadCastMessage,
}

/// <summary>What goes wrong now and then, and what helps.</summary>
public sealed class Trouble
{
    public double every;
    public double more;
    public List<Accident> of = [];
}

public sealed class Accident
{
    public string needs = "";
    [Names("item")] public string item = "";
    public int odds = 1;
}

/// <summary>What grows from one visit to the next, in the words of the client's record.</summary>
public sealed class Growth
{
    public string id = "";
    public int progressCompleteValue;
    public int constructMinute;
    public int cooldownMinute;
    public int collectCountMax;
    public List<GrowthStep> progressiveReactions = [];
    public string dialogImg = "";
    public Words? progressTxt;
    public Words? constructTimeTxt;
    public Words? finishTimeTxt;
}

public sealed class GrowthStep
{
    public string reactionKey = "";
    public int value;
}

/// <summary>The first answer is right.</summary>
public sealed class Question
{
    [Needed] public Words q = new();
    [Needed] public List<Words> a = [];
}
