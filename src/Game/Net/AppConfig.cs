/*
 * Keeps the server's named texts in one static dictionary and turns them into typed values. Setup
 * with a list empties and refills it, Get looks a text up, and Read, IsOn, hotBarCount and
 * adventureHereSetting build on Get. Before the first Setup a lookup finds nothing and gives the
 * default, so asking early does not throw.
 */
using System.Globalization;

namespace Streetlore;

/// <summary>Named texts that tune the client from the server.</summary>
public static class AppConfig
{
    /// <summary>
    /// The member names themselves are the keys that Get looks up, so a respelled member no longer
    /// finds its entry.
    /// </summary>
    public enum Key
    {
        HOT_BAR_COUNT, ADVENTURE_HERE_POINT_SETTING, APPLE_REVIEW_VERSION, TNC_URL, PRAVICY_URL, APP_SOFT_VERSION_IOS,
        APP_SOFT_VERSION_AOS, AOS_STORE_URL, IOS_STORE_URL,
        ONBOARDING_SETTING, CAMPAIGN_ICON_AUTO_POPUP_TIME, GAME_DATA_VERSION, PROD_API_URL, PRE_PROD_API_URL, DEV_PASSWORD,
        DISCORD_MEMBER_COUNT, DISCORD_DEEPLINK,
        GET_BOARDCAST_MESSAGES_INTERVAL, HOME_LOGO_TEXT, DATA_ENCRYPTION_KEY, DEFAULT_FPS, INVENTORY_ALL_CATEGORY_INCLUDE_TYPES,
        BROADCAST_HOLD_TIME,
        INVENTORY_IGNORE_CATEGORY_TYPES, NFT_TASK_ENABLED, CITIZEN_MORE_URL, ENABLE_LOCAL_NOTIFICATION_IOS, ENABLE_LOCAL_NOTIFICATION_AOS,
        SHOW_HOME_BUTTON, ENABLED_RETAILS,
        METAMASK_ENABLED, GET_TOUCH_POINTS, AppResolution, QIM_INSTAGRAM_NAME, QIM_INSTAGRAM_LINK,
    }

    static Dictionary<string, string?>? data;
    /// <summary>
    /// Stays null while the text is missing or damaged, so the next access tries again.
    /// </summary>
    static mAdventureHereSetting? _adventureHereSetting;

    public static void Setup() => data ??= [];

    public static void Setup(List<mAppConfig> list)
    {
        Setup();
        data!.Clear();
        // With duplicate names the last entry wins, and an entry without a name lands under "".
        foreach (var entry in list) data[entry.configName ?? ""] = entry.config;
    }

    public static T Get<T>(Key key) => Get<T>(key.ToString());

    /// <summary>A text or a whole number; nothing is 0.</summary>
    public static T Get<T>(string key)
    {
        if (data is null || !data.TryGetValue(key, out var text)) return default!;
        // An int entry that is present but not a number throws, unlike a missing one. Types other
        // than int are cast from the text itself, so T is in practice string or int.
        return typeof(T) == typeof(int) ? (T)(object)int.Parse(text ?? "", CultureInfo.InvariantCulture) : (T)(object?)text!;
    }

    /// <summary>What a text tells that is JSON itself; nothing when it is missing or damaged.</summary>
    public static T? Read<T>(Key key, Func<object?, T> read) where T : class
    {
        if (Get<string?>(key) is not { Length: > 0 } text) return null;
        // The try also covers the caller's read, so a text with valid JSON but the wrong shape
        // ends as null too.
        try { return read(Json.Read(text)); }
        catch (Exception e)
        {
            Log.Warn($"{key} cannot be used: {e.Message}");
            return null;
        }
    }

    public static bool IsOn(Key key) => Get<string?>(key) == "1";
    /// <summary>
    /// Parsed leniently, not with Get&lt;int&gt;: "abc" gives 0 here, where Get&lt;int&gt; would
    /// throw.
    /// </summary>
    public static int hotBarCount => int.TryParse(Get<string?>(Key.HOT_BAR_COUNT), CultureInfo.InvariantCulture, out var count) ? count : 0;

    /// <summary>The grid of street adventures; kept only once the text has arrived.</summary>
    public static mAdventureHereSetting adventureHereSetting
        => (_adventureHereSetting ??= Read(Key.ADVENTURE_HERE_POINT_SETTING, grid => mAdventureHereSetting.Parse(grid.AsDictionary())))
            ?? mAdventureHereSetting.Parse(null);
}
