using SkiaSharp;

namespace Streetlore;

/// <summary>The camera that a phone brings along, for devices that have none of their own: look, press, and the picture is taken.</summary>
public sealed class CameraUI : BaseUI<CameraUI>
{
    public Image view = null!;
    public Button takeButton = null!;

    CameraSource? _camera;
    SKImage? _seen;
    Action<Picture?>? _done;

    /// <param name="done">With a square picture, or with none when the player has thought better of it.</param>
    public void Show(Action<Picture?> done)
    {
        _done = done;
        Show(0.3f);
        _camera = Device.Current.cameras.FirstOrDefault();
        _camera?.Start();
        (view.enabled, takeButton.interactable) = (false, false);
    }

    protected override void Frame()
    {
        if (_camera?.frame is not { } frame || frame == _seen) return;
        _seen = frame;
        view.picture?.Release();
        view.picture = _camera.Look();
        view.enabled = takeButton.interactable = true;
    }

    public void OnPressTake() => End(view.picture!.CropTexture2D(1f, autoRelease: false));
    public override void OnPressBack() => End(null);

    /// <summary>Whoever is led to another place has not pressed anything here.</summary>
    protected override void Destroyed()
    {
        base.Destroyed();
        _camera?.Stop();
    }

    void End(Picture? taken)
    {
        _camera?.Stop();
        _camera = null;
        Hide(0.3f);
        _done?.Invoke(taken);
    }
}
