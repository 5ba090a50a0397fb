namespace Streetlore.Server;

// Somebody shows a new player around.
partial class WorldData
{
    /// <summary>Where things that a lesson points at lie on the client's screens: the edge they hang on, their place and size.</summary>
    static readonly Dictionary<Sight, (string At, float X, float Y, float Width, float Height)> Sights = new()
    {
        [Sight.explore] = ("LowerCenter", 0, 78, 112, 118),
        [Sight.map] = ("LowerCenter", 113, 18, 122, 54),
        [Sight.draw] = ("UpperLeft", 14, -206, 230, 384),
    };

    /// <summary>A picture lies below the words, with all else in the dark: above them is what the words speak of.</summary>
    const float PictureSize = 84, BelowTheWords = -100;
    /// <summary>The map has its own at the bottom.</summary>
    const float AboveTheButtons = 194;

    static object Lesson(Lesson lesson) => new
    {
        toLevel = lesson.level + 1,
        toTutorialData = new Dictionary<string, int> { [lesson.screen] = lesson.level + 1 },
        updateTutorialDataAtBegin = false,
        steps = lesson.steps.Select(Step),
    };

    /// <summary>The card of a screen comes once its lessons are over: it would lie above the first one.</summary>
    IEnumerable<ScreenGuide> Cards(Dictionary<string, int> heard)
        => Tips.pages.Where(page => !Tips.lessons.Exists(lesson => lesson.screen == page.name && lesson.level >= heard.GetValueOrDefault(page.name)));

    /// <summary>Some lessons wait for a stage: who has won it is as far as they begin.</summary>
    Dictionary<string, int> LessonsAfter(Stage stage)
        => Tips.lessons.Where(lesson => lesson.after == stage.name)
            .ToDictionary(lesson => lesson.screen, lesson => lesson.level);

    /// <summary>Somebody talks, and perhaps points at something.</summary>
    static object Step(LessonStep step)
    {
        static object Spot(float x, float y) => new { x, y };
        var sight = step.points is { } points ? Sights[points] : default;
        var isSeen = step.points is not null;
        var isHigh = isSeen && sight.At.StartsWith("Upper");
        var isLow = isHigh || !isSeen && step.model == "";  // the words leave free what they are about
        return new
        {
            dialog = new
            {
                npcName = step.who,
                text = step.Both(),
                alignment = isLow ? "LowerCenter" : "MiddleCenter",
                position = Spot(0, isHigh ? 12 : isLow ? AboveTheButtons : 40),
            },
            focusArea = isSeen ? new
            {
                alignment = sight.At,
                position = Spot(sight.X, sight.Y),
                size = Spot(sight.Width, sight.Height),
                pressToContinue = step.then is not null,                // a press there is the way on
            } : step.model != "" ? new
            {
                alignment = "MiddleCenter",
                position = Spot(0, 0),
                size = Spot(0, 0),
                pressToContinue = false,
            } : null,
            image = step.model == "" ? null : new
            {
                alignment = "MiddleCenter",
                position = Spot(0, BelowTheWords),
                size = Spot(PictureSize, PictureSize),
                url = PictureInBoth(step.model),
            },
            endAction = step.then is { } then ? new PageEntry { redirect = $"{then.open}", data = then.data } : null,
            cursor = isSeen && !isHigh ? new
            {
                type = "arrow",
                alignment = sight.At,
                position = Spot(sight.X, sight.Y + sight.Height + 6),
                rotation = 0,
            } : null,
        };
    }
}
