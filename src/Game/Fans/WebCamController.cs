using SkiaSharp;

namespace Streetlore;

/// <summary>A thing of the scene that shows what the camera on the back of the device sees.</summary>
public sealed class WebCamController : Behaviour
{
    CameraSource? backCam;
    SKImage? _shown;

    public bool camAvailable { get; private set; }

    protected override void FirstFrame()
    {
        var cameras = Device.Current.cameras;
        backCam = cameras.LastOrDefault(camera => !camera.isFrontFacing);
        if (backCam is null)
        {
            Log.Warn(cameras.Count == 0 ? "No camera detected" : "Unable to find back camera");
            return;
        }
        backCam.Start();
        camAvailable = true;
    }

    protected override void Frame()
    {
        if (backCam?.frame is not { } frame || frame == _shown) return;
        _shown = frame;
        Material.Of(owner).picture = backCam.Look();
    }

    protected override void Destroyed() => backCam?.Stop();
}

/// <summary>Marks where a photo's sticker lies. The scene of the photo draws it by itself.</summary>
public sealed class SnapCheckInWebcamController : Behaviour
{
    public Camera? renderCamera;
    public Image? _stickerDisplayImage;
    public LivePicture? _rt { get; set; }

    public void Setup(Image stickerImage) { }
}
