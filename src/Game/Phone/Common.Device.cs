namespace Streetlore;

// What the device around the game is like.
partial class Common
{
    public const int targetScreenWidth = 375, targetScreenHeight = 667;

    public static bool IsAndroid => Phone.Current.isAndroid;
    public static bool IsIos => !IsAndroid;
    public static string GetAppVersion() => Phone.Current.appVersion;
    public static bool IsAppleReviewVersion() => false;

    // ---- the screen, in the units of the canvas

    public static float GetSafeAreaTopHeight() => InUnits(Device.Current.safeArea.Top);
    static float InUnits(float pixels) => pixels * targetScreenHeight / Device.Current.size.Y;

    public static float GetSafeAreaBottomHeight()
        => Device.Current.safeArea.Bottom == 0
            && isSamsungOneUI7 ? (navigationBarHeight + 20) * targetScreenHeight / (int)Device.Current.size.Y
            : InUnits(Device.Current.safeArea.Bottom);

    public static bool isSamsungOneUI7 => IsSamsungOneUI7OrAbove();
    public static int navigationBarHeight => GetNavigationBarHeight();
    public static int GetNavigationBarHeight() => IsAndroid ? Phone.Current.navigationBarHeight : 0;
    public static string GetOneUIVersion()
        => Phone.Current.manufacturer.Contains("samsung", StringComparison.OrdinalIgnoreCase) ? Phone.Current.oneUIVersion : "";
    public static bool IsSamsungOneUI7OrAbove() => GetOneUIVersion() is [>= '7' and <= '9', ..];

    /// <summary>What the keys on the screen cover: nothing, where there are real ones.</summary>
    public static int GetKeyboardHeight(bool includeInput) => 0;

    /// <summary>The smallest size with the sides of the second that covers the first.</summary>
    public static System.Numerics.Vector2 GetCoverSizeWithRatio(float w1, float h1, float w2, float h2)
        => w1 / h1 > w2 / h2 ? new(w1, w1 * h2 / w2) : new(h1 * w2 / h2, h1);

    // ---- links

    /// <summary>
    /// Only what a browser, a mail program or a known app opens; the text may come from a code on a wall. Links of the game come back
    /// to it, as on a phone.
    /// </summary>
    public static void OpenUrl(string? url)
    {
        if (url?.StartsWith(Config.ownLinks) == true && GetQueryParam(url, "code") is not null) Device.Current.ReceiveLink(url);
        else Device.Current.Open(InOurLanguage(url));
    }

    /// <summary>Whether an address is a page of the game's own server.</summary>
    public static bool IsOurPage(string? url) => ApiService.apiUrl != "" && url?.StartsWith(ApiService.apiUrl + "/") == true;

    /// <summary>Our pages speak as the game does, whatever the browser's language is.</summary>
    static string? InOurLanguage(string? url)
        => IsOurPage(url) ? $"{url}{(url!.Contains('?') ? '&' : '?')}lang={LocalizationService.lang}" : url;

    /// <summary>A desktop has no page of the system for us: what the player would allow there is allowed, and tried again.</summary>
    public static void OpenAppSetting()
    {
        Device.Current.locator.isSwitchedOn = true;
        Device.Current.locator.Start();
    }

    /// <summary>The first value of this name that is not empty, as it stands there.</summary>
    public static string? GetQueryParam(string? url, string key)
        => url?.StartsWith("http") != true ? null
            : url.Split('?', 2).ElementAtOrDefault(1)?.Split('&').Select(piece => piece.Split('=', 2))
            .FirstOrDefault(pair => pair[0] == key && pair is [_, not ""])?[1];

    /// <summary>For texts longer than a line of the system's log holds.</summary>
    public static void Log(string text) { foreach (var piece in text.Chunk(900)) Engine.Log.Note("##### " + new string(piece)); }
}
