namespace Streetlore;

/// <summary>One asset by its address, of the game's own or of what the server has added. Never inside the call.</summary>
public static class AddressableService
{
    /// <param name="OnFailed">With what became of the load; without it nobody hears of a failure.</param>
    public static void Load<T>(string address, Action<T> OnCompleted, Action<Loading>? OnFailed = null) where T : class, IAsset
    {
        var load = Assets.Load<T>(address);
        load.Completed += _ =>
        {
            if (load.asset is { } asset) OnCompleted(asset);
            else OnFailed?.Invoke(load);
        };
    }

    /// <summary>Puts a picture on a part of a model, once it has come.</summary>
    public static void ShowPicture(string address, SceneObject part)
        => Load<Picture>(address, picture => { if (part.IsAlive()) Material.Of(part).picture = picture; });
}
