namespace Streetlore;

/// <summary>Has a part that pictures show in place of all it is made of.</summary>
public interface IPortrayed { SceneObject? figure { get; } }

/// <summary>Floats over a thing while one plays, and is in no picture of it.</summary>
public interface IHiddenInPictures { SceneObject owner { get; } }

/// <summary>
/// Pictures of items, monsters and props, taken from their models: once for each address, and shared by all images that
/// show it until the scene ends. Large ones stay only as long as they are among the last ten that somebody wanted.
/// </summary>
public sealed class ObjectImageRenderer
{
    const int Size = 180, LargeSize = 708, _hDImagesLimit = 10;

    static readonly Dictionary<string, ObjectImageRenderer> _images = [];
    /// <summary>The one that nobody has wanted for the longest time comes first.</summary>
    static readonly List<(string Item, ObjectImageRenderer Renderer)> _hDImages = [];

    static ObjectImageRenderer() => ScenePools.Add(ClearPool);

    readonly Picture _renderTexture;

    ObjectImageRenderer(Template model, mImageRenderInfo? place, Func<SceneObject, SceneObject> view, int size, Action? callBack)
    {
        // without a place of its own the camera comes as close as the model allows
        (System.Numerics.Vector3, System.Numerics.Vector3)? camera = place is null || place.camLocalPos == default ? null
            : (place.camLocalPos, place.camLocalRot);
        _renderTexture = Portraits.Of(model, view, camera, size, callBack);
    }

    // ---- what screens ask for

    /// <summary>An item by its name. One that nobody knows leaves the image clear.</summary>
    public static void SetCardTexture(string? itemName, CustomRawImage? rendererTarget, Action? callBack = null)
    {
        if (!rendererTarget.IsAlive()) return;
        rendererTarget.texture = null;
        if (DataCollection.GetItemBlueprint(itemName) is { } item)
            SetTexture(item.properties.camInfo, item.addresses.itemAssetAddress, rendererTarget, callBack);
    }

    /// <summary>The picture of an item where it is looked at closely.</summary>
    public static void SetHDCardTexture(string? itemName, CustomRawImage? rendererTarget, Action? callBack = null)
    {
        if (!rendererTarget.IsAlive() || DataCollection.GetItemBlueprint(itemName) is not { } item) return;
        var at = _hDImages.FindIndex(entry => entry.Item == itemName);
        var renderer = at < 0 ? Make(item.properties.camInfo, item.addresses.itemAssetAddress, ItemView, LargeSize, callBack)
            : _hDImages[at].Renderer;
        if (renderer is null) return;
        if (at >= 0) _hDImages.RemoveAt(at);
        _hDImages.Add((itemName!, renderer));
        renderer.LinkTexture(rendererTarget);
        if (at >= 0) callBack?.Invoke();
        if (_hDImages.Count <= _hDImagesLimit) return;
        _hDImages[0].Renderer.Release();
        _hDImages.RemoveAt(0);
    }

    public static void SetTexture(mImageRenderInfo? camInfo, string? objectAddress, CustomRawImage? rendererTarget, Action? callBack = null)
        => Set(camInfo, objectAddress, ItemView, rendererTarget, callBack);
    public static void SetMonsterTexture(mImageRenderInfo? camInfo, string? monsterAddress, CustomRawImage? rendererTarget,
        Action? callBack = null)
        => Set(camInfo, monsterAddress, MonsterView, rendererTarget, callBack);
    public static void SetPropTexture(mImageRenderInfo? camInfo, string? propAddress, CustomRawImage? rendererTarget,
        Action? callBack = null)
        => Set(camInfo, propAddress, PropView, rendererTarget, callBack);

    /// <param name="callBack">Once the picture is there; for one that others have asked for before, at once.</param>
    static void Set(mImageRenderInfo? camInfo, string? address, Func<SceneObject, SceneObject> view,
        CustomRawImage? rendererTarget, Action? callBack)
    {
        if (!rendererTarget.IsAlive()) return;
        if (_images.TryGetValue(address ?? "", out var known))
        {
            known.LinkTexture(rendererTarget);
            callBack?.Invoke();
        }
        else if (Make(camInfo, address, view, Size, callBack) is { } made) (_images[address!] = made).LinkTexture(rendererTarget);
    }

    /// <summary>None where there is no such model: whoever asks again later may have more luck.</summary>
    static ObjectImageRenderer? Make(mImageRenderInfo? camInfo, string? address, Func<SceneObject, SceneObject> view,
        int size, Action? callBack)
    {
        if (Content.Current.Find(address ?? "") is { } model) return new(model, camInfo, view, size, callBack);
        Log.Warn($"There is no model \"{address}\" to take a picture of.");
        return null;
    }

    /// <summary>The scene is over: everybody asks anew. What still shows while it fades out goes when nobody draws it any more.</summary>
    public static void ClearPool()
    {
        foreach (var (_, renderer) in _hDImages) renderer.Release();
        _images.Clear();
        _hDImages.Clear();
    }

    /// <summary>The image shows it as soon as it is taken.</summary>
    public void LinkTexture(CustomRawImage rendererTarget) => rendererTarget.texture = _renderTexture;
    public void Release() => _renderTexture.Release();

    // ---- what of a model is in the picture

    static SceneObject ItemView(SceneObject model) => Plain(ItemModel.View(model));
    static SceneObject PropView(SceneObject model) => Plain(model);
    static SceneObject MonsterView(SceneObject model) => model.FirstWithin<IPortrayed>()?.figure ?? model;

    /// <summary>Without what floats over it in an adventure.</summary>
    static SceneObject Plain(SceneObject model)
    {
        foreach (var status in model.GetAllComponents<IHiddenInPictures>()) status.owner.SetActive(false);
        return model;
    }
}
