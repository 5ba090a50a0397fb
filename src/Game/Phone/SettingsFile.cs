using System.Security.Cryptography;
using System.Text;

namespace Streetlore;

/// <summary>
/// Named values in one file that only this installation can read. Its key lies beside it, for the player's own account alone.
/// </summary>
static class SettingsFile
{
    static string _folder = "";
    static JsonObject _values = [];

    static string File => Path.Combine(_folder, "settings");
    /// <summary>As they were before the last change. A guest has no other way back than these.</summary>
    static string Earlier => File + ".old";
    /// <summary>They are only there while the other two change places.</summary>
    static string Last => File + ".last";
    static string KeyFile => Path.Combine(_folder, "settings.key");
    static string SpareKey => KeyFile + ".old";

    static JsonObject Values
    {
        get
        {
            if (_folder == Device.Current.dataFolder) return _values;
            _folder = Device.Current.dataFolder;
            return _values = Load();
        }
    }

    public static object? Get(string key) => Values.GetValueOrDefault(key);

    public static void Set(string key, object value)
    {
        if (Equals(Get(key), value)) return;
        Values[key] = value;
        Save();
    }

    public static void Delete(string key) { if (Values.Remove(key)) Save(); }

    public static void Clear()
    {
        Values.Clear();
        Save();
    }

    static JsonObject Load()
    {
        if (ReadAny() is { } values) return values;
        if (!System.IO.File.Exists(SpareKey)) return [];
        WholeFile.Move(SpareKey, KeyFile);
        return ReadAny() ?? [];
    }

    static JsonObject? ReadAny()
    {
        if (Read(File) is { } values) return values;
        foreach (var other in (string[])[Earlier, Last])
            if (Read(other) is { } earlier)
            {
                WholeFile.Move(other, File);                // also a full disk has room for that
                return earlier;
            }
        return null;
    }

    static JsonObject? Read(string file)
    {
        if (!System.IO.File.Exists(file)) return null;
        try { return Json.ReadObject(Crypto.Decrypt(System.IO.File.ReadAllText(file), Password())); }
        catch (Exception e) when (e is FormatException or CryptographicException or System.Text.Json.JsonException)
        {
            Log.Warn($"The settings in {Path.GetFileName(file)} could not be read: {e.Message}");
            return null;
        }
    }

    /// <summary>
    /// The two files take turns, so that a full disk has room for the way back of a guest who has just come: new values are written over
    /// the earlier ones, and the last ones stay until that is done. What finds no room all the same counts until the game ends.
    /// </summary>
    static void Save()
    {
        try
        {
            var text = Encoding.UTF8.GetBytes(Crypto.Encrypt(Json.Write(_values), Password()));
            FileStream stream = null!;
            WholeFile.Insist(() => stream = System.IO.File.Open(Earlier, FileMode.OpenOrCreate, FileAccess.Write));
            using (stream)
            {
                stream.Write(text);
                stream.SetLength(text.Length);
                stream.Flush(flushToDisk: true);
            }
            if (System.IO.File.Exists(File)) WholeFile.Move(File, Last);
            WholeFile.Move(Earlier, File);
            if (System.IO.File.Exists(Last)) WholeFile.Move(Last, Earlier);
            if (!System.IO.File.Exists(SpareKey)) LocalFile.Write(SpareKey, Password(), isPrivate: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"The settings could not be kept: {e.Message}");
        }
    }

    static string Password()
    {
        if (System.IO.File.Exists(KeyFile)) return System.IO.File.ReadAllText(KeyFile);
        var key = Convert.ToBase64String(RandomNumberGenerator.GetBytes(24));
        LocalFile.Write(KeyFile, key, isPrivate: true);
        return key;
    }
}

static class LocalFile
{
    public static void Write(string file, string text, bool isPrivate = false)
        => Write(file, stream => stream.Write(Encoding.UTF8.GetBytes(text)), isPrivate);

    /// <summary>
    /// The whole new content or the old one, also when the power goes: it is on the disk before it takes the old one's place.
    /// </summary>
    /// <param name="isPrivate">Nobody else on this machine may read it.</param>
    public static void Write(string file, Action<Stream> write, bool isPrivate = false)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        WholeFile.Write(file, next =>
        {
            using var stream = isPrivate ? OwnFiles.Create(next) : File.Create(next);
            write(stream);
            stream.Flush(flushToDisk: true);
        });
    }
}
