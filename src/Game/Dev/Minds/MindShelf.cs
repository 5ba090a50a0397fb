using Engine;
using Streetlore;

namespace VisualState;

/// <summary>
/// Keeps the minds that have been changed on this machine, one file a monster. Adventures played here take them; a server
/// gives them to everybody once they stand in its own files.
/// </summary>
public static class MindShelf
{
    /// <summary>By their files: what was moved about but not saved is still there when the editor opens again.</summary>
    static readonly Dictionary<string, VisualMonsterDecision> Opened = [];

    static string FileOf(string monster) => Path.Combine(Device.Current.dataFolder, "minds", Uri.EscapeDataString(monster) + ".json");

    /// <summary>As it was left, else as the game has it.</summary>
    public static VisualMonsterDecision Open(string monster)
    {
        if (Opened.TryGetValue(FileOf(monster), out var known)) return known;
        var asset = Read(monster) ?? new() { MonsterDecisionRef = MindOf(monster) };
        asset.Saved = () => Keep(monster, asset);
        return Opened[FileOf(monster)] = asset;
    }

    /// <summary>A copy, for the game's own is shared.</summary>
    static MonsterDecision MindOf(string monster)
        => UIDataConverter.Like<MonsterDecision>(DataCollection.GetMonsterBlueprint(monster)?.ai.mindSet ?? new());

    static void Keep(string monster, VisualMonsterDecision asset)
    {
        var file = FileOf(monster);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        LocalFile.Write(file, Json.Write(asset));
    }

    static VisualMonsterDecision? Read(string monster)
    {
        var file = FileOf(monster);
        if (!File.Exists(file)) return null;
        try { return VisualMonsterDecision.Parse(Json.ReadObject(File.ReadAllText(file))); }
        catch (Exception e) when (e is IOException or ParseException or System.Text.Json.JsonException)
        {
            Log.Warn($"The mind of {monster} cannot be read: {e.Message}");
            return null;
        }
    }

    /// <summary>The monster thinks again as its server wants it.</summary>
    public static void Forget(string monster)
    {
        Opened.Remove(FileOf(monster));
        if (IsChanged(monster)) File.Delete(FileOf(monster));           // a missing folder would be a failure
    }

    public static bool IsChanged(string monster) => File.Exists(FileOf(monster));

    /// <summary>The mind that was saved here, or none. Of several statuses with one name the first counts.</summary>
    public static mMonsterDecision? SavedMindOf(string? monster)
    {
        if (monster is null || !IsChanged(monster) || Read(monster)?.MonsterDecisionRef is not { } saved) return null;
        var mind = UIDataConverter.Like<mMonsterDecision>(saved);
        mind.status = [.. mind.status.DistinctBy(status => status.key)];
        return mind;
    }
}
