/*
 * Holds the settings as one JSON table in memory and mirrors it to an enciphered file. The typed
 * getters and setters go through Values, which loads the file on first use, and each real change
 * writes the whole file again at once. The file's password comes from a second file, made when
 * first needed. The named settings further down add a key and a default to the typed ones, and
 * OnLogout removes a chosen part of the table.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Streetlore;

/// <summary>The settings that stay between runs, kept enciphered in the data folder.</summary>
public static class StorageService
{
    /// <summary>
    /// These texts are the names inside the saved file: change one, and the value that a device has
    /// already stored under it is no longer found.
    /// </summary>
    public const string accessTokenKey = "accessTokenKey", userTokenKey = "userTokenKey", gameDataVersionKey = "gameDataVersionKey", gameDataKey = "gameDataKey",
        playedZoneKeysKey = "playedZoneKeysKey", apiUrlKey = "apiUrl", testerApiUrlKey = "testerApiUrl", encryptionKey = "encryptionKey", languageKey = "languageKey",
        lastNewsId = "lastNewsId", catalogPath = "catalogPath", campaignIconLastPoppingDateKey = "campaignIconLastPoppingDateKey3", lastShowNewsUITime = "lastShowNewsUITime";

    const string FileName = "settings", KeyName = "settings.key";
    /// <summary>
    /// Null means not loaded yet, while an empty table means loaded with nothing in it.
    /// </summary>
    static JsonObject? _values;

    /// <summary>Where the game keeps its files; tests give it a folder of their own.</summary>
    public static string DataFolder
    {
        get => _folder;
        // The table is dropped along with the old folder; otherwise the old folder's values would
        // be saved into the new one.
        set => (_folder, _values) = (value, null);
    }

    static string _folder = Environment.GetEnvironmentVariable("STREETLORE_DATA") is { Length: > 0 } set ? set
        : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "streetlore");

    // ---- the file: its key lies beside it, readable to the player alone

    static string Password
    {
        get
        {
            var file = Path.Combine(DataFolder, KeyName);
            // Without this file the settings cannot be deciphered, so the two must be moved or
            // copied together.
            if (File.Exists(file)) return File.ReadAllText(file);
            Directory.CreateDirectory(DataFolder);
            var key = Convert.ToBase64String(RandomNumberGenerator.GetBytes(24));
            // The file is made empty and its access narrowed before the key goes in, so the key
            // does not lie there under wider rights even for a moment.
            File.WriteAllText(file, "");
            if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
            File.WriteAllText(file, key);
            return key;
        }
    }

    static JsonObject Values => _values ??= Load();

    static JsonObject Load()
    {
        var file = Path.Combine(DataFolder, FileName);
        if (!File.Exists(file)) return [];
        // A wrong key, broken base64 and broken JSON all end in the catch below. The unreadable
        // file stays on disk until the next Save replaces it.
        try { return Json.ReadObject(Crypto.Decrypt(File.ReadAllText(file), Password)); }
        catch (Exception e)
        {
            Log.Warn($"The settings could not be read and start anew: {e.Message}");
            return [];
        }
    }

    static void Save()
    {
        var file = Path.Combine(DataFolder, FileName);
        Directory.CreateDirectory(DataFolder);
        // Written beside the real file first, because writing straight over it would empty it
        // before the new text is in.
        File.WriteAllText(file + ".new", Crypto.Encrypt(Json.Write(Values), Password));
        File.Move(file + ".new", file, overwrite: true);    // all or nothing, also when the power goes
    }

    static void Set(string key, object value)
    {
        // Spares a write to disk when nothing changes. Type counts as well as value: an int 1 does
        // not equal a float 1, so it is stored again.
        if (Values.TryGetValue(key, out var old) && Equals(old, value)) return;
        Values[key] = value;
        Save();
    }

    // ---- typed values

    public static void SetString(string key, string? value) => Set(key, value ?? "");
    /// <summary>
    /// The default stands in for a missing key only. SetString stores null as "", which then comes
    /// back as "", and a value that is no text gives null.
    /// </summary>
    public static string? GetString(string key, string? defaultValue = "") => Values.TryGetValue(key, out var value) ? value as string : defaultValue;
    public static void SetInt(string key, int value) => Set(key, value);
    /// <summary>
    /// A value of another type counts as missing here, as it does for the other numbers and flags.
    /// </summary>
    public static int GetInt(string key, int defaultValue = 0) => Values.TryGetValue(key, out var value) && value is int number ? number : defaultValue;
    public static void SetFloat(string key, float value) => Set(key, value);
    /// <summary>
    /// A whole number such as 1 may be held as an int, so both types are accepted and converted.
    /// </summary>
    public static float GetFloat(string key, float defaultValue = 0) => Values.TryGetValue(key, out var value) && value is int or float ? Convert.ToSingle(Values[key], CultureInfo.InvariantCulture) : defaultValue;
    public static void SetBool(string key, bool value) => Set(key, value);
    public static bool GetBool(string key, bool defaultValue = false) => Values.TryGetValue(key, out var value) && value is bool flag ? flag : defaultValue;

    public static void DeleteKey(string key) { if (Values.Remove(key)) Save(); }

    public static void DeleteAll()
    {
        // This also drops the key that GetEncryptionKey hands out, so its next call makes a new
        // one, which cannot open files enciphered with the old. The settings' own key file stays.
        Values.Clear();
        Save();
    }

    // ---- named ones

    public static bool GetMotionControlSetting() => GetBool("motionControlKey", true);
    public static void SetMotionControlSetting(bool on) => SetBool("motionControlKey", on);
    /// <summary>
    /// The player's choice comes first, then the server's DEFAULT_FPS, then 60: "30" from the
    /// server gives 30, a missing or unreadable text 60. The fallback is not stored, so it follows
    /// the server until the player chooses.
    /// </summary>
    public static int GetFpsSetting() => GetInt("fpsKey", int.TryParse(AppConfig.Get<string?>(AppConfig.Key.DEFAULT_FPS), out var fps) ? fps : 60);
    public static void SetFpsSetting(int fps) => SetInt("fpsKey", fps);
    public static float GetBgmSetting() => GetFloat("bgmKey", 1);
    public static void SetBgmSetting(float volume) => SetFloat("bgmKey", volume);
    public static float GetSfxSetting() => GetFloat("sfxKey", 1);
    public static void SetSfxSetting(float volume) => SetFloat("sfxKey", volume);
    public static bool GetShakeSetting() => GetBool("shakeKey", true);
    public static void SetShakeSetting(bool on) => SetBool("shakeKey", on);
    public static bool GetNotificationSetting() => GetBool("notificationKey", true);
    public static void SetNotificationSetting(bool on) => SetBool("notificationKey", on);
    public static int GetGraphicSetting() => GetInt("graphicKey", 1);
    public static void SetGraphicSetting(int level) => SetInt("graphicKey", level);
    public static string GetLanguage() => GetString(languageKey) ?? "";
    public static void SetLanguage(string lang) => SetString(languageKey, lang);

    /// <summary>This installation's password for its own files. It never leaves the device.</summary>
    public static string GetEncryptionKey()
    {
        // An empty text counts as no key, so a new one is made then too.
        if (GetString(encryptionKey, null) is { Length: > 0 } known) return known;
        var key = Convert.ToBase64String(Encoding.UTF8.GetBytes(RandomNumberGenerator.GetString("abcdefghijklmnopqrstuvwxyz0123456789", 10)));
        // Saved before it is handed out, so that later calls and later runs get the same key.
        SetString(encryptionKey, key);
        return key;
    }

    /// <summary>What belongs to the player goes; what belongs to the device stays.</summary>
    public static void OnLogout(bool clearToken)
    {
        // Only the stored tokens go; those that ApiService holds in memory are not touched here.
        if (clearToken) foreach (var key in (string[])[accessTokenKey, userTokenKey]) DeleteKey(key);
        DeleteKey(campaignIconLastPoppingDateKey);
        // "tips" is itself a list of keys, parted by commas: "a,,b" deletes a and b. It must be
        // read before the next line deletes it, or those keys would stay behind.
        foreach (var tip in GetString("tips")!.Split(',', StringSplitOptions.RemoveEmptyEntries)) DeleteKey(tip);
        foreach (var key in (string[])["tips", "ImagesUI", "InfoUI", lastShowNewsUITime]) DeleteKey(key);
    }
}
