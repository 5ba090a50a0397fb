using System.Numerics;

namespace Streetlore;

/// <summary>
/// An image whose picture is known only while the game runs: from the net, one of ours, or taken of a model. It stays clear
/// until the picture is there, and what arrives for an earlier wish is dropped.
/// </summary>
public class CustomRawImage : Behaviour
{
    const float UsualSize = 60;

    /// <summary>A photo covers the whole box; off, it lies inside with all that is on it.</summary>
    public bool needResize = true;
    /// <summary>Lets go of its picture when another one is wanted or nobody sees it any more.</summary>
    public bool autoRelease = true;

    string? currentItemName, currentMonsterName, currentPropName, currentAddress, currentUrl;
    string? _restingUrl;                                    // given back with its screen, and wanted again with it
    float originWidth, originHeight;
    bool _covers;
    int _wishes;
    Picture? _own;                                          // came from the net for this image alone
    Loading? _awaited;
    Image? _image;

    Image Target => _image ??= owner.GetOrAdd<Image>();

    /// <summary>None is clear, not a white field. Whoever puts another one here makes the image forget what it showed.</summary>
    public Picture? texture
    {
        get => Target.picture;
        set
        {
            currentItemName = currentMonsterName = currentPropName = currentAddress = currentUrl = _restingUrl = null;
            Put(value);
        }
    }

    void Put(Picture? picture)
    {
        _awaited = null;
        (Target.picture, Target.enabled) = (picture, picture is not null);
    }

    protected override void Created() { if (texture is null) Target.enabled = false; }

    // ---- where pictures come from

    /// <summary>By an address of the net, or of our own content as <see cref="SetAddressImage"/> takes it.</summary>
    /// <param name="callback">Once it shows; never for one that cannot be had.</param>
    public void SetImageUrl(string? url, Action? callback = null)
    {
        if (!Downloads.IsUrl(url ?? "")) SetAddressImage(url, callback);
        else if (!IsNew(ref currentUrl, url))
        {
            if (texture is not null) callback?.Invoke();
        }
        else
        {
            var load = Assets.Load<Picture>(url!);
            _awaited = load;
            load.Completed += _ => Arrive(load, callback);
        }
    }

    void Arrive(Loading<Picture> load, Action? callback)
    {
        if (load.asset is not { } picture) return;
        if (!this.IsAlive() || _awaited != load)
        {
            picture.Release();
            return;
        }
        Show(_own = picture);
        callback?.Invoke();
    }

    /// <summary>A picture of the content, a model ("model:apple") or the view into a scene ("scene:adventures/evening").</summary>
    public void SetAddressImage(string? address, Action? callback = null)
    {
        if (Downloads.IsUrl(address ?? "")) SetImageUrl(address, callback);
        else if (!IsNew(ref currentAddress, address))
        {
            if (texture is not null) callback?.Invoke();
        }
        else if (FindOwn(address) is { } picture)
        {
            Show(picture);
            callback?.Invoke();
        }
    }

    public static Picture? FindOwn(string? address)
    {
        if (address.IsEmpty() || Downloads.IsUrl(address)) return null;
        var name = address.Split(':', 2)[^1];
        if (address.StartsWith("scene:")) return Content.Current.Picture("scenes/" + name);
        return Content.Current.Picture(name)
            ?? (Content.Current.Find(name) is { } template ? Content.Current.Picture(template.address) : null);
    }

    // By the name of a thing that the game knows; its model is taken a picture of.
    public void SetItemImage(string? itemName, Action? callback = null)
        => Render(ref currentItemName, itemName, done => Common.SetCardTexture(itemName, this, done), callback);
    public void SetMonsterImage(string? monsterName, Action? callback = null)
        => Render(ref currentMonsterName, monsterName,
            done => Common.SetMonsterTexture(Common.GetMonsterByName(monsterName), this, done), callback);
    public void SetPropImage(string? propName, Action? callback = null)
        => Render(ref currentPropName, propName, done => Common.SetPropTexture(Common.GetPropByName(propName), this, done), callback);

    void Render(ref string? current, string? name, Action<Action?> take, Action? callback)
    {
        if (!IsNew(ref current, name)) return;
        take(StillWanted(callback));
        current = name;                                     // whoever takes the picture has emptied the image first
    }

    /// <summary>Nobody hears of a picture that has come too late.</summary>
    Action? StillWanted(Action? callback)
    {
        var wish = _wishes;
        return callback is null ? null : () => { if (this.IsAlive() && wish == _wishes) callback(); };
    }

    /// <summary>As an item wants to be shown: by a picture from the net, else one of ours, else its model.</summary>
    /// <param name="mask">Cuts pictures, but no model.</param>
    public void SetItemImage(mItemBlueprint? item, SceneObject? mask = null, bool fromHome = false)
    {
        var picture = item is null ? null : item.addresses.itemAssetPath.NotEmpty() ? item.addresses.itemAssetPath : item.image;
        if (mask?.Get<Mask>() is { } cut) cut.enabled = picture.NotEmpty();
        if (item is null || picture.NotEmpty()) SetImageUrl(picture);
        else SetItemImage(item.name, fromHome ? () => SetSize(UsualSize, UsualSize) : null);
    }

    /// <summary>
    /// Another source than the one it has: the old picture goes, and nothing shows until the new one is there. None at all clears it.
    /// </summary>
    bool IsNew(ref string? current, string? wanted)
    {
        if (current == wanted && wanted.NotEmpty()) return false;
        if (autoRelease || wanted.IsEmpty()) ResetTexture();
        else texture = null;
        _wishes++;
        current = wanted;
        return wanted.NotEmpty();
    }

    // ---- how large they are

    /// <summary>A mask around it cuts what hangs over its box; elsewhere the image does so itself, and keeps its place.</summary>
    bool IsCut => owner.parent?.Get<Mask>() is { isOn: true };

    void Init()
    {
        if (originWidth > 0) return;
        if (rect.width <= 0) (owner.parent?.rect ?? rect).LayOutNow();      // a picture at hand comes before the first layout
        (originWidth, originHeight, _covers) = (rect.width > 0 ? rect.width : UsualSize, rect.height > 0 ? rect.height
            : UsualSize, Target.cover);
        if (needResize && IsCut) (rect.anchorMin, rect.anchorMax) = (new(0.5f), new(0.5f));
    }

    public void Show(Picture texture)
    {
        Init();
        Put(texture);
        if (rect.aspect > 0 && texture.isPhoto) Resize();
        Target.cover = _covers || needResize && texture.isPhoto;
        if (!needResize || !IsCut) return;
        if (texture.isPhoto) Resize(texture);
        else ResetSize();
    }

    /// <summary>Covers its box with the whole picture, of which two sides then hang over.</summary>
    public void Resize(Picture texture)
    {
        Init();
        var size = Common.GetCoverSizeWithRatio(originWidth, originHeight, texture.width, texture.height);
        SetSize(size.X, size.Y);
    }

    /// <summary>Takes the shape of the picture, where its place leaves that open.</summary>
    public void Resize() { if (rect.aspect > 0 && texture is { } picture) rect.aspect = picture.width / picture.height; }

    public void SetSize(float width, float height) { if (needResize) rect.SetSize(new Vector2(width, height)); }

    public void ResetSize()
    {
        Init();
        SetSize(originWidth, originHeight);
    }

    // ---- its end

    public void CheckRelease() { if (autoRelease) ResetTexture(); }

    /// <summary>A screen that is hidden keeps no downloads, but its pictures are there when it comes back.</summary>
    void Rest()
    {
        if (!autoRelease || _own is null) return;
        var url = currentUrl;
        ResetTexture();
        _restingUrl = url;
    }

    protected override void Enabled() { if (_restingUrl is { } url) SetImageUrl(url); }

    /// <param name="comesBack">It is only out of sight; otherwise it will show something else.</param>
    public static void ReleaseAll(SceneObject thing, bool comesBack = false)
    {
        if (thing.Get<CustomRawImage>() is { } image)
            if (comesBack) image.Rest();
            else image.CheckRelease();
        foreach (var child in thing.children) ReleaseAll(child, comesBack);
    }

    public void ResetTexture()
    {
        texture = null;
        _own?.Release();
        _own = null;
        _wishes++;
    }

    protected override void Destroyed() { if (autoRelease) _own?.Release(); }
}
