using SkiaSharp;

namespace Streetlore;

/// <summary>
/// An image that finds its picture by what the server says: an address on the web, one of our models ("model:apple"),
/// or the view into a scene ("scene:adventures/evening"). What arrives late for another wish is dropped.
/// </summary>
public class CustomRawImage : Behaviour, IReleasable
{
    const int Kept = 150, LargestBytes = 16 << 20;

    static readonly HttpClient Web = new() { Timeout = TimeSpan.FromSeconds(30) };
    static readonly Dictionary<string, (Picture Picture, long Used)> Loaded = [];
    static long _uses;

    public string url { get; private set; } = "";
    Image? _image;
    Image Target => _image ??= owner.Get<Image>() ?? owner.Add<Image>();

    public static Picture? FindOwn(string? address)
    {
        if (address.IsEmpty()) return null;
        var name = address!.Split(':', 2)[^1];
        if (address.StartsWith("scene:")) return Content.Current.Picture("scenes/" + name);
        if (address.StartsWith("http")) return null;
        return Content.Current.Picture(name) ?? (Content.Current.Find(name) is { } template ? Content.Current.Picture(template.address) : null);
    }

    public async void SetUrl(string? address)
    {
        url = address ?? "";
        Put(FindOwn(url));
        if (Target.picture is not null || !url.StartsWith("http")) return;
        if (!Loaded.TryGetValue(url, out var known))
            try { known = (Keep(url, Decode(await Fetch(url))), 0); }
            catch (Exception e) when (e is HttpRequestException or TaskCanceledException or InvalidDataException or IOException) { Log.Warn($"A picture did not come: {e.Message}"); }
        if (known.Picture is null || !this.IsAlive() || url != address) return;
        Loaded[url] = (known.Picture, ++_uses);
        Put(known.Picture);
    }

    /// <summary>Until there is a picture there is nothing, not a white field.</summary>
    void Put(Picture? picture) => (Target.picture, Target.enabled) = (picture, picture is not null);

    static async Task<byte[]> Fetch(string address)
    {
        using var reply = await Web.GetAsync(address, HttpCompletionOption.ResponseHeadersRead);
        reply.EnsureSuccessStatusCode();
        if (reply.Content.Headers.ContentLength > LargestBytes) throw new InvalidDataException("a picture larger than we take");
        return await reply.Content.ReadAsByteArrayAsync();
    }

    static SKImage Decode(byte[] bytes) => SKImage.FromEncodedData(bytes) ?? throw new InvalidDataException("no picture");

    static Picture Keep(string address, SKImage pixels)
    {
        if (Loaded.Count >= Kept) Loaded.Remove(Loaded.MinBy(entry => entry.Value.Used).Key);
        var picture = Picture.Of(pixels);
        Loaded[address] = (picture, ++_uses);
        return picture;
    }

    public void SetItemImage(mItemBlueprint? item) => SetUrl(item is null ? null : item.image is { Length: > 0 } image ? image : item.addresses.itemImageAddress);
    public void SetMonsterImage(mMonsterBlueprint? monster) => SetUrl(monster?.image is { Length: > 0 } image ? image : "model:" + monster?.monsterAddress);
    public void SetAddressImage(string? address) => SetUrl(address);

    public void CheckRelease() { if (url.StartsWith("http") && _image is not null) _image.picture = null; }
}
