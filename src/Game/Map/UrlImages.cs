namespace Streetlore;

/// <summary>A picture from the net on a thing of the map. Each kind keeps its own by their address until the scene is left.</summary>
public abstract class UrlImage<T> : Behaviour where T : UrlImage<T>
{
    static readonly Dictionary<string, Picture> cacheImage = [];

    public SceneObject? _imageRenderer;

    protected async void Load(string address)
    {
        if (_imageRenderer is not null && await Find(address) is { } texture && _imageRenderer.IsAlive())
            Material.Of(_imageRenderer).picture = texture;
    }

    static async Task<Picture?> Find(string address)
    {
        if ((CustomRawImage.FindOwn(address) ?? cacheImage.GetValueOrDefault(address)) is { } known) return known;
        if (await GetRemoteTexture(address) is not { } arrived) return null;
        if (!cacheImage.TryAdd(address, arrived)) arrived.Release();        // two have asked at once
        return cacheImage[address];
    }

    /// <summary>Null when it cannot be had.</summary>
    public static async Task<Picture?> GetRemoteTexture(string address)
    {
        var load = Assets.Load<Picture>(address);
        await load;
        return load.asset;
    }

    /// <summary>Whatever still shows one of them goes blank.</summary>
    public static void ClearCachedImage()
    {
        foreach (var picture in cacheImage.Values) picture.Release();
        cacheImage.Clear();
    }
}

/// <summary>Shows what it is told to: the picture of an event.</summary>
public sealed class UrlImageController : UrlImage<UrlImageController> { public void Setup(string address) => Load(address); }

/// <summary>Shows what its template names.</summary>
public sealed class UrlImageLoader : UrlImage<UrlImageLoader>
{
    public string _url = "";

    protected override void FirstFrame() => Setup();
    public void Setup() => Load(_url);
}
