namespace Streetlore.Server.Entries;

// stages.json: adventures, and the short ones in the street.

public sealed class StagesFile
{
    public List<Stage> stages = [];
    public List<StreetCorner> streetZones = [];
    public List<Playground> playgrounds = [];
}

[KnownAs("stage")]
public sealed class Stage : Named, IReferring
{
    /// <summary>Its place in the story, where each opens the next. What has an <see cref="after"/> stands beside it, with any number.</summary>
    [Needed] public int order;
    [Needed] public Words about = new();
    [Needed] public StageKind type;
    [Names("district")] public string district = "";
    [Names("building")] public string place = "";
    public string light = "evening";
    public string scene = "";
    [Needed] public Goal goal = new();
    /// <summary>Seconds; 0 is as long as one likes.</summary>
    public int time;
    /// <summary>Runs for so many days, again and again; 0 is always.</summary>
    public int days;
    /// <summary>Nobody fights there: the scene has scripts of its own, and whoever leaves it has seen it.</summary>
    public bool standsAlone;
    [Names("item")] public List<string>? lends;
    [Names("prop")] public List<string> props = [];
    /// <summary>How far somebody has learned to play who has won it.</summary>
    public int? tutorial;
    /// <summary>Read once as it begins.</summary>
    [Needed] public Words guide = new();
    [Needed] public StageStory story = new();
    public List<Wave>? waves;
    [Names("item")] public List<string> advice = [];
    [Names("item")] public Amounts requires = Amounts.None;
    /// <summary>Hidden in what breaks.</summary>
    [Names("item")] public Amounts finds = Amounts.None;
    /// <summary>On the ground, up to three.</summary>
    [Names("item")] public Amounts lies = Amounts.None;
    /// <summary>For the first win, and for every one.</summary>
    public Amounts first = Amounts.None;
    public Amounts each = Amounts.None;
    public Bonus? bonus;
    /// <summary>The stage that opens it, if not the one before it.</summary>
    [Names("stage")] public string after = "";

    public string map => scene == "" ? "adventures/" + light : scene;

    public IEnumerable<(string Kind, string Name)> References() => [("template", "scenes/" + map)];
}

public enum StageKind { Adventure, Puzzle, Crafting, Boss }

/// <summary>What has to be done; in words of its own, or in the stage's name.</summary>
[Silent]
public sealed class Goal : Words
{
    [Needed] public GoalKind kind;
    public List<GoalEvent> events = [];
    /// <summary>What must not happen.</summary>
    public List<GoalEvent> fails = [];
    [Names("creature")] public Amounts monsters = Amounts.None;
    [Names("item")] public Amounts items = Amounts.None;
}

public enum GoalKind { KillAllMonster, KillTargetMonster, TargetItemGet, No, SceneEventTrigger }

public sealed class GoalEvent : Words
{
    [Needed] public string key = "";
    public int count = 1;
}

public sealed class StageStory
{
    [Needed] public Words start = new();
    /// <summary>For writers: what happens in between is played.</summary>
    public Words? middle;
    [Needed] public StoryLine end = new();
    /// <summary>Where one comes again and again: what is said until the end.</summary>
    public StoryLine? later;
}

public sealed class StoryLine : Words
{
    [Names("speaker"), Needed] public string who = "";
    /// <summary>Friends who stay.</summary>
    [Names("template")] public List<string> with = [];
}

public sealed class Wave
{
    [Names("creature"), Needed] public Amounts monsters = Amounts.None;
}

public sealed class Bonus
{
    [Needed] public int score;
    [Needed] public Amounts rewards = Amounts.None;
}

/// <summary>A kind of circle in the street.</summary>
public sealed class StreetCorner : Named
{
    [Names("playground"), Needed] public List<string> playgrounds = [];
    [Names("item")] public Amounts lies = Amounts.None;
    /// <summary>Stands there besides its games.</summary>
    [Names("prop")] public string beside = "";
}

[KnownAs("playground")]
public sealed class Playground : Named, IReferring
{
    [Needed] public Words about = new();
    [Needed] public StreetGame kind;
    public int seconds;
    public int points;
    public Amounts? rewards;
    [Names("prop")] public List<string> props = [];
    [Names("creature")] public Amounts monsters = Amounts.None;
    [Names("item")] public List<string> lends = ["bean_bag"];
    public List<StreetQuestion> quiz = [];
    /// <summary>A template for the circle, instead of the usual one.</summary>
    [Names("template")] public string zone = "";
    public Host? host;

    public IEnumerable<(string Kind, string Name)> References()
        => host is null ? [] : [("template", host.scene), ("template", host.flies)];
}

/// <summary>What can be set up in the street.</summary>
public enum StreetGame
{
    cup, ring, planes, television, props, target,
    quiz, score, keyMonster, slimes, shells, gauge, fitness, lacrosse,
    prop, npc,
    slime,
}

public sealed class StreetQuestion
{
    [Needed] public Words ask = new();
    [Needed] public Words right = new();
    [Needed] public List<Words> wrong = [];
}

/// <summary>Who invites: how they arrive, and how they fly over the map.</summary>
public sealed class Host
{
    public string scene = "";
    public string flies = "";
}
