/*
 * Damages the world's JSON files on purpose and checks that the damage is reported. Keys walks a
 * file alongside the C# type it is read into and finds the places worth damaging. NoKeyIsSilent
 * spoils one key at a time in memory and has WorldReader read that file alone. NoNameIsSilent
 * spoils words in all files, writes them to a temporary folder and loads them together as a
 * WorldData, because a name may point into another file.
 */
using System.Collections;
using System.Reflection;
using System.Text.Json.Nodes;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>Whatever a writer gets wrong in the world's files is named.</summary>
public class SlipRules
{
    static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "world");

    public static IEnumerable<string> Files => Directory.GetFiles(Folder, "*.json").Select(file => Path.GetFileName(file)).Order();

    /// <summary>
    /// Single throws if no field, or more than one, matches the file's name, so a new file in the
    /// folder needs a field named after it.
    /// </summary>
    static Type TypeOf(string file)
        => typeof(WorldData).GetFields()
            .Single(field => field.Name.Equals(Path.GetFileNameWithoutExtension(file), StringComparison.OrdinalIgnoreCase)).FieldType;

    static JsonNode Read(string file) => JsonNode.Parse(File.ReadAllText(Path.Combine(Folder, file)))!;

    /// <summary>A key of an entry. The path tells of which kind the entry is.</summary>
    sealed record Key(string Path, JsonObject Entry, FieldInfo Field);

    /// <summary>Every key that a file uses, where it uses it first.</summary>
    static List<Key> Keys(string file, JsonNode root)
    {
        var (found, seen) = (new List<Key>(), new HashSet<string>());
        void Look(JsonNode? node, Type type, string path)
        {
            type = Nullable.GetUnderlyingType(type) ?? type;
            // The element type is taken from the generic arguments, the first for a list and the
            // second for a table, so fields that hold JSON lists must have generic types.
            if (node is JsonArray list)
                foreach (var item in list) Look(item, type.GetGenericArguments()[0], path);
            else if (node is JsonObject table && typeof(IEnumerable).IsAssignableFrom(type))
                foreach (var (_, value) in table)
                    Look(value, type.IsGenericType ? type.GetGenericArguments()[1] : typeof(int), path + "/*");
            else if (node is JsonObject entry)
                foreach (var field in type.GetFields().Where(field => entry.ContainsKey(field.Name)))
                {
                    var own = $"{path}/{field.Name}";
                    // List items share a path, so a key is kept once however many items have it.
                    // The walk still enters them all, as a later item may have keys that the first
                    // lacks.
                    if (seen.Add(own)) found.Add(new(own, entry, field));
                    Look(entry[field.Name], field.FieldType, own);
                }
        }
        Look(root, TypeOf(file), file);
        return found;
    }

    static List<string> Mistakes(string file, JsonNode root)
    {
        var reader = new WorldReader([]);
        reader.Read(TypeOf(file), file, System.Text.Encoding.UTF8.GetBytes(root.ToJsonString()));
        return reader.Mistakes();
    }

    /// <summary>Each key is misspelt once, and once it holds something of another kind.</summary>
    [TestCaseSource(nameof(Files))]
    public void NoKeyIsSilent(string file)
    {
        var (root, silent) = (Read(file), new List<string>());
        var keys = Keys(file, root);
        Assert.That(keys, Is.Not.Empty);
        foreach (var (path, entry, field) in keys)
        {
            var (name, value) = (field.Name, entry[field.Name]);
            // A JsonNode can have only one parent, so the value must be taken out before it can go
            // in under the misspelt name, and again before it goes back.
            entry.Remove(name);
            entry[name + "x"] = value;
            if (!Mistakes(file, root).Exists(slip => slip.Contains($"no key \"{name}x\""))) silent.Add($"{path}: misspelt");
            entry.Remove(name + "x");
            // Text becomes a number and everything else becomes text, so the kind does change.
            entry[name] = value?.GetValueKind() == System.Text.Json.JsonValueKind.String ? 3.5 : "three";
            if (!Mistakes(file, root).Exists(slip => slip.Contains($"\"{name}\" must be"))) silent.Add($"{path}: of another kind");
            // Mended again, so that the next key is tried in an otherwise unspoilt file.
            entry[name] = value;
        }
        Assert.That(silent, Is.Empty);
    }

    /// <summary>Every word that must be one of some, and every name of something else, is misspelt once, all at the same time.</summary>
    [Test]
    public void NoNameIsSilent()
    {
        var folder = Directory.CreateTempSubdirectory("streetlore-world-").FullName;
        var slips = new List<(string File, string Word)>();
        foreach (var file in Files)
        {
            var root = Read(file);
            foreach (var (_, entry, field) in Keys(file, root))
            {
                var isWord = (Nullable.GetUnderlyingType(field.FieldType) ?? field.FieldType).IsEnum
                    || field.IsDefined(typeof(NamesAttribute));
                if (!isWord || entry[field.Name] is not JsonValue value || !value.TryGetValue<string>(out var word)) continue;
                entry[field.Name] = word + "x";
                slips.Add((file, word + "x"));
            }
            File.WriteAllText(Path.Combine(folder, file), root.ToJsonString());
        }
        var told = new WorldData(folder, "1.0.0").Mistakes().ToList();
        Directory.Delete(folder, recursive: true);
        // Without this, a search that found no words would pass the next check.
        Assert.That(slips, Has.Count.GreaterThan(100));
        Assert.That(slips.Where(slip => !told.Exists(line => line.StartsWith(slip.File) && line.Contains(slip.Word + "\""))), Is.Empty);
    }
}
