namespace Streetlore;

/// <summary>What hangs behind the figure: a picture that the player has won, or nothing.</summary>
public sealed class FansWallpaper : SingletonBehaviour<FansWallpaper>
{
    public Sprite spriteRenderer = null!;
    public string currentUrl { get; private set; } = "";

    public override void Initialise() => spriteRenderer.enabled = false;

    public void SetWallPaper(string? url)
    {
        url ??= "";
        if (url == currentUrl) return;
        Take();
        currentUrl = url;
        if (url != "") FansPictures.Find(url, picture =>
        {
            if (!this.IsAlive() || currentUrl != url) return;
            spriteRenderer.picture = picture;
            spriteRenderer.enabled = true;
        });
    }

    /// <summary>What came from the net gives its memory back.</summary>
    void Take()
    {
        spriteRenderer.enabled = false;
        if (currentUrl.StartsWith("http")) spriteRenderer.picture?.Release();
        spriteRenderer.picture = null;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        Take();
    }
}

/// <summary>A second eye, for the picture of the figure in the panel: a few frames a second, and only while somebody looks.</summary>
public sealed class FansRenderTextureCamera : SingletonBehaviour<FansRenderTextureCamera>
{
    public Camera cam = null!;
    public float interval = 0.1f;
    float timer;

    public override void Initialise()
    {
        cam.enabled = false;
        Own(() => cam.target?.Dispose());
    }

    /// <summary>Each of its pixels will be one of the window.</summary>
    public void ShowIn(Image image)
    {
        image.rect.LayOutNow();
        var size = image.rect.OnScreen(1, 1) - image.rect.OnScreen(0, 0);
        var (width, height) = ((int)MathF.Round(size.X), (int)MathF.Round(size.Y));
        if (cam.target is not { } last || (last.width, last.height) != (width, height))
        {
            cam.target?.Dispose();
            cam.target = new(width, height);
        }
        image.picture = cam.target.picture;
    }

    protected override void Frame()
    {
        timer += Host.Current.delta;
        if (timer < interval) return;
        timer = 0;
        UpdateRenderTexture();
    }

    static bool IsSeen => NewSuperFansDetailUI.HasInstance && NewSuperFansDetailUI.Instance.detailPanel.isOutlookSeen
        || NewSuperFansHomeUI.HasInstance && NewSuperFansHomeUI.Instance is { isBottomPanelOpening: true, iconDetailPanel.isOutlookSeen: true };

    public void UpdateRenderTexture()
    {
        if (!IsSeen) return;
        cam.enabled = true;
        Common.Delay(1, () => { if (cam.IsAlive()) cam.enabled = false; });
    }
}

/// <summary>Stands where a figure would that the player does not have yet, and tells how to get it.</summary>
public sealed class SuperFansNoFigureObject : Behaviour
{
    public SceneObject comingSoonObject = null!, getAvatarObject = null!;
    public mSuperFansAvatar? data { get; private set; }

    public void Show(mSuperFansAvatar avatar)
    {
        data = avatar;
        owner.SetActive(true);
        var (isForSale, hasWay) = (avatar.data?.notForSale != true, avatar.data?.noFigureButtonAction is not null);
        comingSoonObject.SetActive(isForSale && !hasWay);
        getAvatarObject.SetActive(isForSale && hasWay);
        rect.RefreshContentFitter(waitEndOfFrame: true);
    }

    public void Hide() => owner.SetActive(false);
    public void OnPress() => Common.HandleActionData(data?.data?.noFigureButtonAction);
}
