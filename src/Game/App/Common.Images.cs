using System.Collections;

namespace Streetlore;

// Pictures of things, and small helpers around pictures and dates.
partial class Common
{
    public static void SetCardTexture(string? itemName, CustomRawImage image, Action? callback = null)
        => ObjectImageRenderer.SetCardTexture(itemName, image, callback);
    public static void SetDetailCardTexture(string? itemName, CustomRawImage image, Action? callback = null)
        => ObjectImageRenderer.SetHDCardTexture(itemName, image, callback);
    public static void SetMonsterTexture(mMonsterBlueprint? monster, CustomRawImage image, Action? callback = null)
        => ObjectImageRenderer.SetMonsterTexture(monster?.attribute.camInfo, monster?.monsterAddress, image, callback);
    public static void SetPropTexture(mPropBlueprint? prop, CustomRawImage image, Action? callback = null)
        => ObjectImageRenderer.SetPropTexture(prop?.propData.camInfo, prop?.propData.propViewAddress, image, callback);

    // ---- from the web

    /// <summary>Steps for a routine. A picture that does not come calls nobody back.</summary>
    public static IEnumerator GetWebImage(string imageUrl, Action<Picture> callback)
    {
        var load = Assets.Load<Picture>(imageUrl);
        yield return load;
        if (load.asset is { } picture) callback(picture);
    }

    public static void PreloadImage(string url, Action? callback = null) => PreloadImages([url], callback);

    /// <summary>One after the other; also those that cannot be had are over some time.</summary>
    public static void PreloadImages(IReadOnlyList<string>? urls, Action? callback = null)
    {
        void Next(int i)
        {
            if (urls is null || i == urls.Count) callback?.Invoke();
            else Assets.Load<Picture>(urls[i]).Completed += _ => Next(i + 1);
        }
        Next(0);
    }

    /// <summary>Something to look at while the real picture is still to be drawn.</summary>
    public static string GetRandomImageUrl(int width, int height) => $"https://streetlore.example/placeholder/{width}x{height}.png";

    // ---- dates as numbers

    public static long ToUnixTimestampMs(DateTime date) => new DateTimeOffset(date.ToUniversalTime()).ToUnixTimeMilliseconds();
    public static DateTime FromUnixTimestampMs(long milliseconds) => DateTimeOffset.FromUnixTimeMilliseconds(milliseconds).LocalDateTime;
}
