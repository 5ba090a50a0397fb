namespace Streetlore.Server.Entries;

// tips.json: what a new player is told.

[Notes("homePages")]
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
}

/// <summary>What a lesson can point at.</summary>
public enum Sight { explore, slot, draw }

/// <summary>Shown once when a screen is opened, and again when its version has changed.</summary>
public sealed class ScreenGuide : Named
{
    [Needed] public int version;
    [Needed] public Words about = new();
    [Names("template"), Needed] public string model = "";
    [Needed] public Words button = new();
}
