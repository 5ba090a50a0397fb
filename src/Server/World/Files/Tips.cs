namespace Streetlore.Server.Entries;

// tips.json: what a new player is told.

public sealed class TipsFile
{
    public List<Tip> tips = [];
    public List<WelcomePage> onboarding = [];
    public List<Lesson> lessons = [];
    public List<ScreenGuide> pages = [];
}

public sealed class Tip : Named
{
    [Names("template")] public string model = "";
    /// <summary>Of this server, in the picture's place.</summary>
    public string page = "";
}

public sealed class WelcomePage : Named
{
    [Names("template"), Needed] public string model = "";
    [Needed] public Words button = new();
}

/// <summary>About a screen, told the next time somebody opens it.</summary>
public sealed class Lesson
{
    [Needed] public string screen = "";
    /// <summary>Counted by the lessons of the screen.</summary>
    [Needed] public int level;
    [Needed] public List<LessonStep> steps = [];
    /// <summary>Waits until this stage is won.</summary>
    [Names("stage")] public string after = "";
}

public sealed class LessonStep : Words
{
    [Names("person"), Needed] public string who = "";
    public Sight? points;
    /// <summary>Shown above the words.</summary>
    [Names("template")] public string model = "";
    /// <summary>Opens when it has been said.</summary>
    public Opener? then;
}

/// <summary>What a lesson can point at.</summary>
public enum Sight { explore, map, draw }

/// <summary>Shown once when a screen is opened, and again when its version has changed.</summary>
public sealed class ScreenGuide : Named, IReferring
{
    [Needed] public int version;
    [Needed] public Words about = new();
    [Names("template"), Needed] public string model = "";
    /// <summary>Runs in the picture's place.</summary>
    public string film = "";
    [Needed] public Words button = new();
    /// <summary>Where the button leads; without it, it only closes.</summary>
    public Opening? open;
    public string data = "";

    public IEnumerable<(string Kind, string Name)> References() => Opener.Lead(open, data);
}
