using System.Text.RegularExpressions;

namespace Streetlore.Tests;

/// <summary>
/// What is built is also met: every behaviour that templates can name stands in one that players see, or Unmet.txt says why not.
/// </summary>
public class MomentRules
{
    /// <summary>Scenes at which the game is built and tried out. Only the workshop leads there.</summary>
    const string Workshop = "GateFlight ThrowYard MonsterRow EffectScripts StoryEditor Effects Notices BuildingCells MindDesk QrTest Workshop GardenWalk Skittles ServiceTest ShortPlay";

    static string Beside(string path) => Path.Combine(AppContext.BaseDirectory, path);

    static HashSet<string> FindMet()
    {
        var workshop = Workshop.Split(' ').ToHashSet();
        var templates = Directory.EnumerateFiles(Beside("content"), "*.xml", SearchOption.AllDirectories)
            .Where(file => !file.Contains(Path.Combine("content", "sounds")) && !workshop.Contains(Path.GetFileNameWithoutExtension(file)));
        return [.. templates.SelectMany(file => Regex.Matches(File.ReadAllText(file), @"<(\w+)")).Select(name => name.Groups[1].Value)];
    }

    /// <summary>A line that ends with a colon is a reason; the names below it have it.</summary>
    static HashSet<string> ReadExcuses()
        => [.. File.ReadLines(Beside("Unmet.txt")).Where(line => !line.EndsWith(':'))
            .SelectMany(line => line.Split(' ', StringSplitOptions.RemoveEmptyEntries))];

    [Test]
    public void EveryBehaviourIsMetOrHasAReason()
    {
        var all = typeof(Game).Assembly.GetTypes()
            .Where(type => type.IsSubclassOf(typeof(Behaviour)) && !type.IsAbstract && !type.ContainsGenericParameters)
            .Select(type => type.Name).ToHashSet();
        var (met, excused) = (FindMet(), ReadExcuses());
        static string List(IEnumerable<string> names) => string.Join(" ", names.Order());
        Assert.That(List(all.Except(met).Except(excused)), Is.Empty,
            "players never meet these: give each a place in a template, or a reason in Unmet.txt");
        Assert.That(List(excused.Where(name => met.Contains(name) || !all.Contains(name))), Is.Empty, "these need no reason any more");
    }
}
