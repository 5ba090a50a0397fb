namespace Streetlore;

/// <summary>Lets any image show a picture by its address.</summary>
public sealed class AddressableImage : Behaviour
{
    public void Show(string? address) => owner.GetOrAdd<CustomRawImage>().SetAddressImage(address);
}

/// <summary>Pictures that have a fixed place but change their address: the old download goes when a new one is named.</summary>
public static class ImageCachingManager
{
    static readonly Dictionary<string, string?> urls = [];

    /// <param name="key">Names the place, and keeps its address between runs.</param>
    public static void CheckClearCache(string key, string url)
    {
        if (!urls.TryGetValue(key, out var last)) last = StorageService.GetString(key, null);
        urls[key] = url;
        if (last == url) return;
        if (last.NotEmpty()) Downloads.Clear(last);
        StorageService.SetString(key, url);
    }
}
