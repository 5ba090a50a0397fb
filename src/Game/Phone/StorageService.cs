/*
 * Gives the named values in SettingsFile their types, and builds on them the player's choices, the
 * key for enciphered files, the sessions of several servers and the clean-up at logout. Setters
 * write through SettingsFile.Set, which saves the whole file unless the value is the same as
 * before. Defaults are worked out while reading and not stored, so a changed default reaches
 * players who have not chosen yet. LeaveServer and EnterServer both build names from the address
 * under apiUrlKey, so that value has to change between the two calls.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Streetlore;

/// <summary>
/// The settings that stay between runs, kept enciphered in the data folder. What a name means never changes: old files must stay
/// readable.
/// </summary>
public static class StorageService
{
    /// <summary>
    /// The strings are what stands in the file, and some differ from their constant, such as
    /// "apiUrl" for apiUrlKey. A constant can be renamed freely; another string loses what players
    /// have stored.
    /// </summary>
    public const string
        accessTokenKey = "accessTokenKey", userTokenKey = "userTokenKey", motionControlKey = "motionControlKey",
        devModeStageId = "devModeStageId", fpsKey = "fpsKey", bgmKey = "bgmKey", sfxKey = "sfxKey", shakeKey = "shakeKey",
        notificationKey = "notificationKey", motionKey = "motionKey",
        campaignIconLastPoppingDateKey = "campaignIconLastPoppingDateKey3", gameDataVersionKey = "gameDataVersionKey",
        gameDataKey = "gameDataKey", firstThingPlayerWillClickKey = "firstThingPlayerWillClickKey",
        playedZoneKeysKey = "playedZoneKeysKey", apiUrlKey = "apiUrl", testerApiUrlKey = "testerApiUrl",
        lastBroadcastMessageID = "lastBroadcastMessageID", encryptionKey = "encryptionKey", languageKey = "languageKey",
        lastNewsId = "lastNewsId", graphicKey = "graphicKey", catalogPath = "catalogPath",
        lastHandleLocationLocalNotificationId = "lastHandleLocationLocalNotificationId", lastShowNewsUITime = "lastShowNewsUITime";

    /// <summary>Lists of what was shown once; tips also have a key of their own name.</summary>
    public const string tips = "tips", imagesUI = "ImagesUI", infoUI = "InfoUI";

    // ---- typed values: another type under a key counts as none

    public static void SetString(string key, string? value) => SettingsFile.Set(key, value ?? "");
    /// <summary>
    /// The default stands in for a missing value only: SetString turns null into "", and a stored
    /// "" comes back as "". Pass null as the default to tell the two apart.
    /// </summary>
    public static string? GetString(string key, string? defaultValue = "") => SettingsFile.Get(key) as string ?? defaultValue;
    public static void SetInt(string key, int value) => SettingsFile.Set(key, value);
    public static int GetInt(string key, int defaultValue = 0) => SettingsFile.Get(key) as int? ?? defaultValue;
    public static void SetFloat(string key, float value) => SettingsFile.Set(key, value);
    /// <summary>
    /// Nothing is converted: an int under the key gives the default, not its value as a float.
    /// </summary>
    public static float GetFloat(string key, float defaultValue = 0) => SettingsFile.Get(key) as float? ?? defaultValue;
    public static void SetBool(string key, bool value) => SettingsFile.Set(key, value);
    public static bool GetBool(string key, bool defaultValue = false) => SettingsFile.Get(key) as bool? ?? defaultValue;

    public static void DeleteKey(string key) => SettingsFile.Delete(key);
    /// <summary>
    /// Takes the encryption key along, so files written with SaveFile before this cannot be read
    /// afterwards.
    /// </summary>
    public static void DeleteAll() => SettingsFile.Clear();

    // ---- the player's choices

    public static bool GetMotionControlSetting() => GetBool(motionControlKey, Phone.Current.isHeldInHand);
    public static void SetMotionControlSetting(bool on) => SetBool(motionControlKey, on);
    /// <summary>
    /// The player's choice comes first, then a positive whole number from the configuration, then
    /// 60. A configured "30" gives 30, while "0", "fast" or nothing gives 60.
    /// </summary>
    public static int GetFpsSetting()
        => GetInt(fpsKey, int.TryParse(AppConfig.Get<string?>(AppConfig.Key.DEFAULT_FPS), CultureInfo.InvariantCulture, out var fps)
            && fps > 0 ? fps : 60);
    public static void SetFpsSetting(int fps) => SetInt(fpsKey, fps);
    public static float GetBgmSetting() => GetFloat(bgmKey, 1);
    public static void SetBgmSetting(float volume) => SetFloat(bgmKey, volume);
    public static float GetSfxSetting() => GetFloat(sfxKey, 1);
    public static void SetSfxSetting(float volume) => SetFloat(sfxKey, volume);
    public static bool GetShakeSetting() => GetBool(shakeKey, true);
    public static void SetShakeSetting(bool on) => SetBool(shakeKey, on);
    public static bool GetNotificationSetting() => GetBool(notificationKey, true);
    public static void SetNotificationSetting(bool on) => SetBool(notificationKey, on);
    /// <summary>
    /// Without a choice the device's graphics memory decides: 1500 is above 1024 but not above
    /// 2048, which gives level 1.
    /// </summary>
    public static int GetGraphicSetting() => GetInt(graphicKey, RenderGraphicControl.GetMySetting());
    public static void SetGraphicSetting(int level) => SetInt(graphicKey, level);
    /// <summary>
    /// Empty until the player chooses; LocalizationService.ApplyStored then fails to parse it and
    /// turns to the device's language.
    /// </summary>
    public static string GetLanguage() => GetString(languageKey)!;
    public static void SetLanguage(string lang) => SetString(languageKey, lang);

    /// <summary>This installation's password for its own files. It never leaves the device.</summary>
    public static string GetEncryptionKey()
    {
        // An empty key counts as none, so a new one is made rather than used.
        if (GetString(encryptionKey, null) is { Length: > 0 } known) return known;
        // Ten random characters are ten bytes, which makes a key of 16 characters in Base64.
        var letters = RandomNumberGenerator.GetString("abcdefghijklmnopqrstuvwxyz0123456789", 10);
        var key = Convert.ToBase64String(Encoding.UTF8.GetBytes(letters));
        SetString(encryptionKey, key);
        return key;
    }

    // ---- the session of each server that developers visit: a guest has no other way back

    static string Own(string key) => key + "@" + GetString(apiUrlKey);

    /// <summary>
    /// Call it while apiUrlKey still names the server being left, or the tokens are filed under the
    /// wrong address.
    /// </summary>
    public static void LeaveServer()
    {
        foreach (var key in (string[])[accessTokenKey, userTokenKey]) SetString(Own(key), GetString(key));
    }

    /// <summary>
    /// Call it once apiUrlKey names the new server. Only a kept token that is not empty is taken
    /// over.
    /// </summary>
    public static void EnterServer()
    {
        foreach (var key in (string[])[accessTokenKey, userTokenKey])
            if (GetString(Own(key)) is { Length: > 0 } known) SetString(key, known);
    }

    /// <summary>What belongs to the player goes; what belongs to the device stays.</summary>
    public static void OnLogout(bool clearToken)
    {
        string[] session = clearToken ? [accessTokenKey, userTokenKey] : [];
        // Read before the loop deletes the list itself: "a,b" removes the keys a and b, then tips.
        // Empty entries are dropped because splitting "" would yield one nameless key.
        var shownTips = GetString(tips)!.Split(',', StringSplitOptions.RemoveEmptyEntries);
        foreach (var key in (string[])[.. session, campaignIconLastPoppingDateKey, .. shownTips, tips, imagesUI, infoUI, lastShowNewsUITime])
            DeleteKey(key);
    }
}
