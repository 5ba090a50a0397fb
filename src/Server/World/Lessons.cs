using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Somebody shows a new player around.
partial class WorldData
{
    /// <summary>Where things that a lesson points at lie on the client's screens: the edge they hang on, their place and size.</summary>
    static readonly Dictionary<string, (string At, float X, float Y, float Width, float Height)> Sights = new()
    {
        ["explore"] = ("LowerCenter", 0, 78, 112, 118), ["home"] = ("LowerLeft", 12, 8, 117, 68), ["slot"] = ("LowerCenter", 0, 10, 360, 88), ["draw"] = ("UpperLeft", 14, -206, 230, 384),
    };

    static object Lesson(JsonNode lesson) => new
    {
        toLevel = lesson.Int("level") + 1, toTutorialData = new Dictionary<string, int> { [lesson.Text("screen")] = lesson.Int("level") + 1 }, updateTutorialDataAtBegin = false, steps = lesson.List("steps").Select(Step),
    };

    /// <summary>Some lessons wait for a stage: who has won it is as far as they begin.</summary>
    Dictionary<string, int> LessonsAfter(JsonNode stage)
        => this["tips"].List("lessons").Where(lesson => lesson.Text("after") == stage.Text("name"))
            .ToDictionary(lesson => lesson.Text("screen"), lesson => lesson.Int("level"));

    /// <summary>Somebody talks, and perhaps points at something.</summary>
    static object Step(JsonNode step)
    {
        static object Spot(float x, float y) => new { x, y };
        var isSeen = Sights.TryGetValue(step.Text("points"), out var sight);
        var isHigh = isSeen && sight.At.StartsWith("Upper");
        return new
        {
            dialog = new { npcName = step.Text("who"), text = step.Both(), alignment = isHigh ? "LowerCenter" : "MiddleCenter", position = Spot(0, isHigh ? 12 : 40) },
            focusArea = isSeen ? new { alignment = sight.At, position = Spot(sight.X, sight.Y), size = Spot(sight.Width, sight.Height), pressToContinue = false } : null,
            cursor = isSeen && !isHigh ? new { type = "arrow", alignment = sight.At, position = Spot(sight.At == "LowerLeft" ? sight.X + sight.Width / 2 - 28 : sight.X, sight.Y + sight.Height + 6), rotation = 0 } : null,
        };
    }
}
