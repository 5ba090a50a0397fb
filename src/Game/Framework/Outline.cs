using SkiaSharp;

namespace Streetlore;

/// <summary>Lets a second camera look at one layer alone, into a small picture that <see cref="OutlineBlitFeature"/> reads.</summary>
public sealed class EdgeOutlineRenderTextureSetup : Behaviour
{
    public Camera outlineCam = null!;
    /// <summary>One bit for each layer.</summary>
    public int outlineLayer = 1 << (int)Layer.React;
    public int rtWidth = 256, rtHeight = 256;

    public LivePicture outlineRT { get; private set; } = null!;

    protected override void Created()
    {
        outlineRT = new(rtWidth, rtHeight);
        Own(outlineRT.Dispose);
        (outlineCam.layers, outlineCam.backdrop, outlineCam.background, outlineCam.target) = (outlineLayer, Backdrop.Color,
            SKColors.Transparent, outlineRT);
    }
}

/// <summary>Draws a line around the things of that layer, over the world and below every screen.</summary>
public sealed class OutlineBlitFeature : Behaviour
{
    public EdgeOutlineRenderTextureSetup outlineRT = null!;
    public SKColor color = SKColors.White;
    public string targetCameraTag = Camera.MainTag;

    SceneObject? _pass;

    protected override void FirstFrame()
    {
        if (Camera.Main?.owner.tag != targetCameraTag) return;
        _pass = new SceneObject("OutlineBlit", Canvas.Main!.owner);
        _pass.SetParent(Canvas.Main.owner, 0);
        var line = _pass.Add<EdgeLine>();
        (line.mask, line.color) = (outlineRT.outlineRT, color);
    }

    protected override void Enabled() => _pass?.SetActive(true);
    protected override void Disabled() { if (_pass.IsAlive()) _pass.SetActive(false); }
    protected override void Destroyed() { if (_pass.IsAlive()) _pass.Destroy(); }
}
