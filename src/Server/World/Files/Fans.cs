namespace Streetlore.Server.Entries;

// fans.json: the stars, what they post, and who cheers for them.

public sealed class FansFile
{
    public List<StarGroup> categories = [];
    public List<StarKind> types = [];
    /// <summary>For a message in a star's room.</summary>
    [Names("item"), Needed, Price] public Amounts chatCost = Amounts.None;
    public List<Star> fans = [];
    public List<Rival> rankings = [];
}

[KnownAs("group of stars")]
[Notes("about")]
public sealed class StarGroup : Named
{
    /// <summary>The badge that its stars wear.</summary>
    [Names("template"), Needed] public string model = "";
}

[KnownAs("kind of star")]
public sealed class StarKind : Named
{
    [Names("template"), Needed] public string model = "";
}

[KnownAs("star")]
public sealed class Star : Named
{
    [Names("kind of star"), Needed] public string type = "";
    [Names("group of stars"), Needed] public string category = "";
    [Needed] public string voice = "";
    [Needed] public Words about = new();
    public Words? field;
    public Words? catchphrase;
    public Words? likes;
    public string birthday = "";
    /// <summary>The one that the star loves, and its picture.</summary>
    [Names("stage")] public string stage = "";
    [Names("template")] public string stageModel = "";
    public List<StarLink> links = [];
    /// <summary>For the first ones of a week.</summary>
    [Needed] public Words weekLetter = new();
    /// <summary>What comes back to those who write, by turns, with {{name}} for theirs.</summary>
    [Needed] public List<Words> answers = [];
    [Needed] public List<Figure> avatars = [];
    public List<StarSetting> settings = [];
    public List<PointsReward> pointsRewards = [];
    [Needed] public List<StarQuestion> quizzes = [];
    [Needed] public List<Post> posts = [];
}

public sealed class StarLink : Opener
{
    [Needed] public string icon = "";
}

[KnownAs("figure")]
public sealed class Figure : Named
{
    public bool @default;
    /// <summary>Who has it has the figure.</summary>
    [Names("item")] public string item = "";
}

/// <summary>What fans may wear.</summary>
[KnownAs("setting")]
public sealed class StarSetting : Named
{
    [Needed] public SettingKind type;
}

public enum SettingKind { profile, wallpaper }

public sealed class PointsReward
{
    [Needed] public int points;
    [Needed] public Amounts rewards = Amounts.None;
}

public sealed class StarQuestion
{
    [Needed] public Words question = new();
    [Needed] public List<Words> answers = [];
    /// <summary>Counted from 1.</summary>
    [Needed] public int correct;
}

/// <summary>What can be read on some mornings.</summary>
public abstract class Telling : Words
{
    /// <summary>Tells how this stage ends, and comes the morning after the player has seen it.</summary>
    [Names("stage")] public string ending = "";
    /// <summary>Only true until then.</summary>
    [Names("stage")] public string until = "";
}

[Silent]
public sealed class Post : Telling
{
    [Needed] public PostKind type;
    [Needed] public Words text = new();
    [Names("template")] public string picture = "";
    public string sound = "";
    /// <summary>To unlock it, and what that brings in points.</summary>
    [Names("item"), Price] public Amounts? needs;
    public int gives;
}

public enum PostKind { text, image, voice, video }

/// <summary>A neighbour who cheers and plays along.</summary>
public sealed class Rival : Words
{
    [Needed] public int points;
}
