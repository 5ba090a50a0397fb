/*
 * Reads the source tree as text and checks rules that the compiler does not: which room may name
 * which types, which file may use certain calls, and whether each English text is used somewhere.
 * The folders are found from the path of this source file, so the tests need the sources to lie
 * where they were compiled. Read prepares the files for the floor test by cutting out comments,
 * plain strings and usings; the other tests search the raw text.
 */
using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;

namespace Streetlore.Tests;

/// <summary>The floors of docs/house.md: each room of the game knows its own floor and those below.</summary>
public sealed partial class HouseRules
{
    /// <summary>
    /// The index is the floor, lowest first. Index 3 is left empty for rooms that are not named
    /// here, which puts App above them at 4.
    /// </summary>
    static readonly string[][] Floors = [["Systems", "Framework", "Data", "Net", "Phone"], ["Player"], ["Ui"], [], ["App"]];
    /// <summary>
    /// Must stay the index of the empty entry in Floors; a floor added below moves both.
    /// </summary>
    const int Rooms = 3;                                    // all others

    /// <summary>What still reaches up. Take out what has been mended; nothing new comes in.</summary>
    static readonly Dictionary<string, string> Known = new()
    {
        ["Data"] = "ViewModel",
        ["Net"] = "ViewModel",
        ["Phone"] = "ViewModel UIController ToastUI SceneController",
        ["Player"] = "UIController Cover LoadingUI LoadingUI2 MainSceneCore VectorMapController",
    };

    [Test]
    public void NoFloorLearnsOfThoseAboveIt()
    {
        var files = Read(Path.Combine(Folder(), "../../src/Game"));
        // Names that are declared just inside other types are dropped. A name declared in several
        // places counts on its lowest floor, so the parts of one type do not accuse each other.
        var floorOf = files.SelectMany(file => Declared().Matches(file.Text)
            .Select(match => (Name: match.Groups[2].Value, file.Floor, IsInner: match.Groups[1].Value != "")))
            .GroupBy(type => type.Name).Where(types => !types.All(type => type.IsInner))
                .ToDictionary(types => types.Key, types => types.Min(type => type.Floor));
        // Makes sure that the folder and the patterns still find something; with nothing found,
        // the rest would prove nothing.
        Assert.That(floorOf["ViewModel"], Is.EqualTo(1));

        var reaching = (from file in files
                        where file.Floor < Rooms
                        from name in Used().Matches(file.Text).Select(match => match.Value).Distinct()
                        where floorOf.TryGetValue(name, out var floor) && floor > file.Floor
                        select (file.Room, file.Name, Above: name)).ToList();
        // Exceptions count for a whole room and not for a single file. The list is checked both
        // ways: a reach that is not in it fails, and so does an entry that nobody uses any more.
        var known = Known.SelectMany(room => room.Value.Split(' '), (room, name) => (Room: room.Key, Above: name)).ToList();
        var fresh = reaching.Where(one => !known.Contains((one.Room, one.Above)))
            .Select(one => $"{one.Name} is below {one.Above} and must not know it");
        var mended = known.Except(reaching.Select(one => (one.Room, one.Above)))
            .Select(one => $"{one.Room} no longer knows {one.Above}: take it out of the list");
        Assert.That(fresh.Concat(mended), Is.Empty);
    }

    static IEnumerable<TestCaseData> OwnersOfRules()
    {
        // Each name in may is compared with whole parts of the path, so it can be a folder at any
        // depth or a single file.
        TestCaseData Case(string name, Regex rule, params string[] may) => new TestCaseData(rule, may).SetArgDisplayNames(name);
        yield return Case("what differs between systems stands together", OfOneSystem(), "Platform", "OwnFiles.cs");
        yield return Case("files are moved by whoever waits for a virus scanner", MovesAFile(), "WholeFile.cs");
    }

    [TestCaseSource(nameof(OwnersOfRules))]
    public void OnePlaceOwnsARule(Regex rule, string[] may)
    {
        var root = Path.Combine(Folder(), "../../src");
        // Strings and comments are left in, because one of the patterns looks for a library name
        // in quotes.
        var others = from file in Directory.GetFiles(root, "*.cs", SearchOption.AllDirectories)
                     let parts = Path.GetRelativePath(root, file).Split(Path.DirectorySeparatorChar)
                     where !parts.Intersect([.. may, "obj", "bin"]).Any() && rule.IsMatch(File.ReadAllText(file))
                     select string.Join('/', parts);
        Assert.That(others, Is.Empty, "ask the one who knows how");
    }

    /// <summary>By its whole key, or by the beginning of one that is put together while the game runs.</summary>
    [Test]
    public void EveryTextIsAskedFor()
    {
        var root = Path.Combine(Folder(), "../..");
        // The language files are .json and so are not searched, otherwise every key would vouch
        // for itself. This test project is not searched either.
        var files = from folder in (string[])["src", "content", "tests/Gallery"]
                    from file in Directory.GetFiles(Path.Combine(root, folder), "*.*", SearchOption.AllDirectories)
                    where Path.GetExtension(file) is ".cs" or ".xml"
                    where !Path.GetRelativePath(root, file).Split(Path.DirectorySeparatorChar).Intersect(["obj", "bin"]).Any()
                    select file;
        var words = files.SelectMany(file => Word().Matches(File.ReadAllText(file)).Select(match => match.Value)).ToHashSet();
        // A key "shop_item_3" counts as used if "shop_item_" or "shop_" stands somewhere as a word
        // of its own. "shop" would not do, since the beginning must contain an underscore.
        bool IsAskedFor(string key)
            => words.Contains(key) || Enumerable.Range(1, key.Length - 1).Any(length => key[..length].Contains('_') && words.Contains(key[..length]));
        var texts = JsonNode.Parse(File.ReadAllText(Path.Combine(root, "content/lang/en.json")))!.AsObject().Select(text => text.Key);
        Assert.That(texts.Where(key => !IsAskedFor(key)), Is.Empty);
    }

    /// <summary>
    /// The room is the first folder below the root. One that Floors does not name gets -1 from
    /// FindIndex and is put on the floor of all others.
    /// </summary>
    static List<(string Name, string Room, int Floor, string Text)> Read(string root)
        => [.. from file in Directory.GetFiles(root, "*.cs", SearchOption.AllDirectories)
               let name = Path.GetRelativePath(root, file).Replace('\\', '/')
               let room = name.Split('/')[0]
               where room is not ("bin" or "obj")
               let floor = Array.FindIndex(Floors, rooms => rooms.Contains(room))
               select (name, room, floor < 0 ? Rooms : floor, Ignored().Replace(File.ReadAllText(file), ""))];

    /// <summary>
    /// The compiler fills in the path of the calling file, so callers in this class leave the
    /// argument out.
    /// </summary>
    static string Folder([CallerFilePath] string here = "") => Path.GetDirectoryName(here)!;

    [GeneratedRegex(@"\w+")] private static partial Regex Word();
    /// <summary>A question for it, or a call into a library that the others lack. The window library comes along everywhere.</summary>
    [GeneratedRegex(@"OperatingSystem\.Is|Import\(""(?!raylib"")")] private static partial Regex OfOneSystem();
    [GeneratedRegex(@"\bFile\.Move\(")] private static partial Regex MovesAFile();
    /// <summary>
    /// The leftmost match wins, so "//" within a plain string goes with the string and does not cut
    /// off the line. Strings after $ or @ stay, as the holes of the former can name types.
    /// </summary>
    [GeneratedRegex("""//.*|(?<![$@])"(\\.|[^"\\\n])*"|(?m:^using .*)""")] private static partial Regex Ignored();
    /// <summary>What stands inside another type begins with blanks: elsewhere nobody can name it alone.</summary>
    [GeneratedRegex(@"(?m)^( *)(?:[a-z]+ )*(?:class|struct|record|enum|interface) ([a-z]*[A-Z]\w*)")] private static partial Regex Declared();
    /// <summary>A name where only a type can stand: made, asked for something, or in front of another name.</summary>
    [GeneratedRegex(@"(?<=\bnew )\w+|(?<![.\w])\w+(?=[.>?\[]| \w)")] private static partial Regex Used();
}
