using System.Text;

namespace Streetlore;

/// <summary>
/// What a stage remembers between visits: small values under keys. They travel with the end-of-game report, and come
/// back with the stage.
/// </summary>
public static class PlayerStageRecord
{
    const int NoValue = 87878787;

    static Dictionary<string, PlayerStageCookiesData>? cacheStageCookies;

    public static void InitActionRecord() => cacheStageCookies = [];
    public static void LoadLastGameRecord(IEnumerable<PlayerStageCookiesData> data) { foreach (var cookie in data) cacheStageCookies![cookie.k] = cookie; }

    public static bool ContainCache(string key) => cacheStageCookies?.ContainsKey(key) ?? false;
    public static int GetCachedValue(string key) => Find(key)?.v ?? NoValue;
    public static string GetCachedContent(string key) => Find(key)?.c ?? "No Saved Content";
    public static bool GetCachedBBoolean(string key) => Find(key)?.b ?? false;

    public static void CacheSaveValue(string key, int value) => Take(key).v = value;
    public static void CacheSaveString(string key, string content) => Take(key).c = content;
    public static void CacheSaveBoolean(string key, bool boolean) => Take(key).b = boolean;

    /// <summary>Written in a way that every device reads alike.</summary>
    public static void CacheSaveDate(string key, DateTime date) => CacheSaveString(key, date.ToString("yyyy-MM-dd HH:mm", System.Globalization.CultureInfo.InvariantCulture));
    public static DateTime GetCachedDate(string key, DateTime otherwise) => ContainCache(key) ? Common.CustomParseDateTime(GetCachedContent(key), otherwise) : otherwise;

    public static void RemoveSavedCache(string key) => cacheStageCookies?.Remove(key);

    static PlayerStageCookiesData? Find(string key) => cacheStageCookies?.GetValueOrDefault(key);

    static PlayerStageCookiesData Take(string key)
    {
        cacheStageCookies ??= [];
        if (!cacheStageCookies.TryGetValue(key, out var cookie)) cacheStageCookies[key] = cookie = new() { k = key };
        return cookie;
    }

    public static PlayerStageCookies? ReportSaveCookie() => cacheStageCookies is null ? null
        : cacheStageCookies.Count == 0 ? new() : new() { t = true, d = [.. cacheStageCookies.Values.Select(cookie => cookie.Copy())] };
}

public sealed class PlayerStageCookiesData
{
    public string k = "", c = "";
    public int v;
    public bool b;

    public PlayerStageCookiesData Copy() => (PlayerStageCookiesData)MemberwiseClone();
    public JsonObject ConventClassToDictionaryMan() => new() { ["k"] = k, ["v"] = v, ["b"] = b, ["c"] = c };

    public static PlayerStageCookiesData[] ParseAll(JsonList list) => [.. list.Select(item => Parse(item.AsDictionary()))];

    public static PlayerStageCookiesData Parse(JsonObject map)
        => new() { k = map.Get<string?>("k") ?? "", v = map.Get<int>("v"), b = map.Get<bool>("b"), c = map.Get<string?>("c") ?? "" };
}

/// <summary>All values of a stage, as they travel: enciphered for the player they belong to.</summary>
public sealed class PlayerStageCookies
{
    /// <summary>Shared by everyone who writes or reads stage records.</summary>
    static readonly string Phrase = Config.Setting("STREETLORE_STAGE_PHRASE", "lantern7alley");

    public bool t;
    public PlayerStageCookiesData[]? d;

    public List<JsonObject> ConvertDArrayToList() => [.. (d ?? []).Select(cookie => cookie.ConventClassToDictionaryMan())];

    public EncryptStageCookies Encrypt(string? playerID)
        => !t ? new() : new() { t = true, d = Convert.ToBase64String(Encoding.UTF8.GetBytes(Crypto.Encrypt(Json.Write(ConvertDArrayToList()), Phrase + playerID))) };

    public static PlayerStageCookies? Decrypt(string text, string? playerID)
        => Parse((JsonList?)Json.Read(Crypto.Decrypt(Encoding.UTF8.GetString(Convert.FromBase64String(text)), Phrase + playerID)));

    public static PlayerStageCookies? Parse(JsonList? list) => list is null ? null : new() { d = PlayerStageCookiesData.ParseAll(list) };
}

/// <summary>What the stage remembers, for this player's eyes only; nothing when there is nothing to keep.</summary>
public sealed class EncryptStageCookies
{
    public bool t;
    public string? d;
}
