using SkiaSharp;

namespace Streetlore;

/// <summary>A thing of the scene that shows what the camera on the back of the device sees.</summary>
public sealed class WebCamController : Behaviour
{
    CameraSource? backCam;
    Picture? _picture;
    SKImage? _shown;

    public bool camAvailable { get; private set; }
    /// <summary>Known, but not shown: things of the scene look away from the player.</summary>
    public CameraSource? frontCam { get; private set; }

    protected override void FirstFrame()
    {
        var cameras = Device.Current.cameras;
        backCam = cameras.LastOrDefault(camera => !camera.isFrontFacing);
        frontCam = cameras.LastOrDefault(camera => camera.isFrontFacing);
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
        var last = _picture;
        Material.Of(owner).picture = _picture = backCam.Look();
        last?.Release();
    }

    protected override void Destroyed()
    {
        backCam?.Stop();
        _picture?.Release();
    }
}

/// <summary>Marks where a photo's sticker lies. The scene of the photo draws it by itself.</summary>
public sealed class SnapCheckInWebcamController : Behaviour
{
    public Camera? renderCamera;
    public Image? _stickerDisplayImage;
    public LivePicture? _rt { get; set; }

    public void Setup(Image stickerImage) { }
}
