using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>The world's files can be trusted, and tell their writers what is wrong.</summary>
public class WorldRules
{
    static readonly string Files = Path.Combine(AppContext.BaseDirectory, "world");

    [Test] public void EveryNameLeadsSomewhere() => Assert.That(new WorldData(Files, "1.0.0").Mistakes(), Is.Empty);

    [TestCase("shops.json", "\"item\": \"lotus_bun\"", "\"item\": \"lotus_bum\"", "no item \"lotus_bum\"; the nearest is \"lotus_bun\"")]
    [TestCase("stages.json", "\"glimmer\": 30, \"lucky_ticket\"", "\"glimer\": 30, \"lucky_ticket\"", "first_lantern")]
    [TestCase("tips.json", "\"en\": \"Next\"", "\"en\": \"\"", "no English text")]
    public void ASlipIsNamed(string file, string right, string wrong, string told)
    {
        var folder = System.IO.Directory.CreateTempSubdirectory("streetlore-world-").FullName;
        foreach (var path in System.IO.Directory.GetFiles(Files, "*.json"))
        {
            var text = File.ReadAllText(path);
            if (Path.GetFileName(path) == file) Assert.That(text, Does.Contain(right));
            File.WriteAllText(Path.Combine(folder, Path.GetFileName(path)), Path.GetFileName(path) == file ? text.Replace(right, wrong) : text);
        }
        Assert.That(new WorldData(folder, "1.0.0").Mistakes(), Has.Some.Contains(told).And.Some.Contains(file));
        System.IO.Directory.Delete(folder, recursive: true);
    }
}
