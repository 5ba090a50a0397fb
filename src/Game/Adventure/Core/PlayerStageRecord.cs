/*
 * Keeps a stage's values in one dictionary, where each key has a number, a text and a flag side by
 * side. InitActionRecord must come before LoadLastGameRecord, which fills the dictionary with
 * earlier entries; after that the getters and CacheSave methods work on it until ReportSaveCookie
 * copies it for the report.
 */
using System.Globalization;

namespace Streetlore;

/// <summary>
/// What a stage remembers between visits: small values under keys. They travel with the end-of-game report, and come
/// back with the stage.
/// </summary>
public static class PlayerStageRecord
{
    /// <summary>
    /// Given for an unknown key only; a key saved just for its text returns its own v.
    /// </summary>
    const int NoValue = 87878787;

    static Dictionary<string, PlayerStageCookiesData>? cacheStageCookies;

    public static void InitActionRecord() => cacheStageCookies = [];

    public static void LoadLastGameRecord(IEnumerable<PlayerStageCookiesData> data)
    {
        // If a key comes twice, the later entry wins.
        foreach (var cookie in data) cacheStageCookies![cookie.k] = cookie;
    }

    public static bool ContainCache(string key) => cacheStageCookies?.ContainsKey(key) ?? false;
    public static int GetCachedValue(string key) => Find(key)?.v ?? NoValue;
    public static string GetCachedContent(string key) => Find(key)?.c ?? "No Saved Content";
    public static bool GetCachedBBoolean(string key) => Find(key)?.b ?? false;

    public static void CacheSaveValue(string key, int value) => Take(key).v = value;
    public static void CacheSaveString(string key, string content) => Take(key).c = content;
    public static void CacheSaveBoolean(string key, bool boolean) => Take(key).b = boolean;

    /// <summary>Written in a way that every device reads alike.</summary>
    public static void CacheSaveDate(string key, DateTime date)
        => CacheSaveString(key, date.ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture));

    public static DateTime GetCachedDate(string key, DateTime otherwise)
        => ContainCache(key) ? Common.CustomParseDateTime(GetCachedContent(key), otherwise) : otherwise;

    public static void RemoveSavedCache(string key) => cacheStageCookies?.Remove(key);

    static PlayerStageCookiesData? Find(string key) => cacheStageCookies?.GetValueOrDefault(key);

    /// <summary>
    /// Creates the entry on first use, so saving one field leaves the other two untouched.
    /// </summary>
    static PlayerStageCookiesData Take(string key)
    {
        cacheStageCookies ??= [];
        if (!cacheStageCookies.TryGetValue(key, out var cookie)) cacheStageCookies[key] = cookie = new() { k = key };
        return cookie;
    }

    public static PlayerStageCookies? ReportSaveCookie()
    {
        // Null means never started, which differs from started but empty.
        if (cacheStageCookies is null) return null;
        if (cacheStageCookies.Count == 0) return new();
        // Copies, so that later saves do not change the report.
        return new() { t = true, d = [.. cacheStageCookies.Values.Select(cookie => cookie.Copy())] };
    }
}
