using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Streetlore.Tests;

/// <summary>What artists have written can be read, and what the docs show them as well.</summary>
public partial class ContentRules : GameTest
{
    static Content Read()
    {
        var content = new Content(Path.Combine(AppContext.BaseDirectory, "content"));
        TextKey.Offer(content);
        return content;
    }

    [Test]
    public void NoFileHasAMistake([Values] LocalizationService.LanguageType language)
    {
        LocalizationService.SetLanguage(language);
        Assert.That(Read().Check(), Is.Empty);
    }

    /// <summary>They may be parts of a file: then what they belong to lies around them.</summary>
    [GeneratedRegex("^nothing here |^a template begins with an object|no style \"miner\"")] private static partial Regex OfAPart { get; }

    [GeneratedRegex("```xml\\n(.*?)```", RegexOptions.Singleline)] private static partial Regex Block { get; }

    /// <summary>Several templates may stand in a block, and some say what they are called.</summary>
    [GeneratedRegex(@"^<\w.*?(?=^<\w|\z)", RegexOptions.Singleline | RegexOptions.Multiline)] private static partial Regex Single { get; }

    [GeneratedRegex(@"<!-- [\w/]*?(\w+)\.xml -->")] private static partial Regex NameIn { get; }

    static string Docs([CallerFilePath] string here = "") => Path.Combine(Path.GetDirectoryName(here)!, "../../docs");

    [Test]
    public void TheExamplesInTheDocsAreRight()
    {
        var examples = Directory.CreateTempSubdirectory("streetlore-docs-").FullName;
        foreach (var file in Directory.GetFiles(Docs(), "*.md"))
            foreach (var (i, example) in Block.Matches(File.ReadAllText(file)).SelectMany(block => Single.Matches(block.Groups[1].Value)).Index())
            {
                var name = NameIn.Match(example.Value) is { Success: true } own ? own.Groups[1].Value : $"{Path.GetFileNameWithoutExtension(file)}-{i}";
                File.WriteAllText(Path.Combine(examples, name + ".xml"), example.Value.Replace("…", ""));
            }
        Assert.That(Directory.GetFiles(examples), Is.Not.Empty);
        var content = Read();
        content.AddAll(examples);
        var mistakes = content.Check().Where(mistake => !OfAPart.IsMatch(mistake.Text)).ToList();
        Directory.Delete(examples, recursive: true);
        Assert.That(mistakes, Is.Empty);
    }
}
