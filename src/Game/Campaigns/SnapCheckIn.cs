using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>A photo with somebody from here: the device's camera behind, and in front of it a model that nobody can carry along.</summary>
public sealed class SnapCheckInCore : SingletonBehaviour<SnapCheckInCore>
{
    /// <summary>How high or wide the model stands in the picture, in metres of this scene.</summary>
    const float StickerSize = 1.6f;

    /// <summary>Where the model goes; a scene without it shows none.</summary>
    public SceneObject? overlayGraphic;
    public Sprite webCamDisplayObject = null!;
    public Camera mainCamera = null!;

    LivePicture? _takePhoto;
    CameraSource? webcamTexture;
    SKImage? _seen;
    int cameraIndex;

    static CanvasRect View => SnapCheckInTakePhotoUI.Instance.webCamDisplayObject.rect!;

    // ---- before the first picture

    public void Setup(QimSceneTransitHandler transitionHandle) => StartRoutine(PrepareScene(transitionHandle));

    public IEnumerator PrepareScene(QimSceneTransitHandler transitionHandle)
    {
        transitionHandle.UpdateProgress(0.25f);
        yield return PrepareOverlayGraphic(transitionHandle);
        transitionHandle.UpdateProgress(1);
        transitionHandle.EndTransit();
        SnapCheckInTakePhotoUI.Instance.Show(0.3f);
        StartRoutine(PrepareWebCam());
    }

    public IEnumerator PrepareOverlayGraphic(QimSceneTransitHandler transitionHandle)
    {
        if (overlayGraphic is null)
        {
            Log.Note($"No Overlay Graphic: {owner.name}");
            yield break;
        }
        transitionHandle.UpdateProgress(0.6f);
        var load = Scenes.Instantiate(mSnapCheckIn.currentSnapCheckIn?.data.sticker ?? "", overlayGraphic);
        yield return load;
        if (load.made is not { } sticker) yield break;
        sticker.position = default;
        var room = sticker.Add<Collider>().bounds;          // lamps and lighthouses come in the same size
        var size = room.High - room.Low;
        if (size.Y > 0) overlayGraphic.scale = new(StickerSize / MathF.Max(size.Y, size.X));
    }

    public IEnumerator PrepareWebCam()
    {
        webCamDisplayObject.enabled = false;
        yield return Wait.Seconds(0.1f);
        while (!SnapCheckInTakePhotoUI.Instance.havePermission) yield return Wait.Seconds(0.5f);
        webcamTexture?.Stop();
        webcamTexture = Device.Current.cameras.ElementAtOrDefault(cameraIndex);
        webcamTexture?.Start();
        while (webcamTexture is { frame: null }) yield return Wait.Seconds(0.1f);
        SnapCheckInTakePhotoUI.Instance.OnCameraStarted();
    }

    public void OnPressChangeCamera()
    {
        if (Device.Current.cameras.Count == 0) return;
        cameraIndex = (cameraIndex + 1) % Device.Current.cameras.Count;
        StartRoutine(PrepareWebCam());
    }

    protected override void Frame()
    {
        if (webcamTexture?.frame is not { } frame || !SnapCheckInTakePhotoUI.HasInstance) return;
        Fit(frame.Width, frame.Height);
        if (frame == _seen) return;
        _seen = frame;
        webCamDisplayObject.picture?.Release();
        webCamDisplayObject.picture = Picture.Of(frame.Subset(SKRectI.Create(frame.Width, frame.Height)));      // the camera takes its own away
        webCamDisplayObject.enabled = true;
    }

    /// <summary>The picture covers the view, which is the upper part of the screen, and stands as a mirror would show it.</summary>
    void Fit(float width, float height)
    {
        var (screen, view, eye, at) = (UIController.ScreenSize, View, mainCamera.owner.worldPosition, webCamDisplayObject.owner);
        var unit = 2 * (at.worldPosition.Z - eye.Z) * MathF.Tan(mainCamera.fov * MathF.PI / 360) / screen.Y;
        var size = Common.GetCoverSizeWithRatio(view.width, view.height, width, height) * unit;
        webCamDisplayObject.size = new(-size.X, size.Y);
        at.worldPosition = at.worldPosition with { Y = eye.Y + (screen.Y - view.height) / 2 * unit };
    }

    // ---- the picture

    public void TakePhoto()
    {
        Log.Note("TakePhoto Taped");
        StartRoutine(ProcessTakePhoto());
    }

    public IEnumerator ProcessTakePhoto()
    {
        const int Patience = 10;
        var (pixels, view) = (mainCamera.size, View);
        OnLeaveSnapCheckIn();
        mainCamera.target = _takePhoto = new((int)pixels.X, (int)pixels.Y);
        SKImage? taken = null;
        for (var frame = 0; taken is null && frame < Patience; frame++)
        {
            yield return Wait.EndOfFrame;
            taken = _takePhoto.Read();
        }
        mainCamera.target = null;
        if (taken is null) yield break;                     // nobody draws here
        var band = (int)(view.height * taken.Width / view.width);
        SnapCheckInPhotoResultUI.Instance.Show(Picture.Of(taken.Subset(SKRectI.Create(taken.Width, Math.Min(band, taken.Height)))));
    }

    public void OnLeaveSnapCheckIn()
    {
        _takePhoto?.Dispose();
        _takePhoto = null;
    }

    protected override void Destroyed()
    {
        webcamTexture?.Stop();
        OnLeaveSnapCheckIn();
        base.Destroyed();
    }
}

/// <summary>The finder and its button.</summary>
public sealed class SnapCheckInTakePhotoUI : BaseUI<SnapCheckInTakePhotoUI>
{
    public SceneObject webCamDisplayObject = null!, changeCameraButton = null!;
    public CanvasGroup textCanvasGroup = null!;
    bool textCanvasGroupHided;

    public bool havePermission { get; private set; }

    public override void Show(float sec)
    {
        base.Show(sec);
        StartRoutine(CheckPermission());
        changeCameraButton.SetActive(Device.Current.cameras.Count > 0);
    }

    /// <summary>A desktop asks by itself when a camera starts.</summary>
    public IEnumerator CheckPermission()
    {
        yield return Wait.Seconds(0.5f);
        havePermission = true;
    }

    public void OnCameraStarted()
    {
        if (textCanvasGroupHided) return;
        textCanvasGroupHided = true;
        Common.Delay(3000, () => textCanvasGroup.FadeTo(0, 0.5f));
    }

    public void OnPressTakePhoto() => SnapCheckInCore.Instance.TakePhoto();
    public void OnPressChangeCamera() => SnapCheckInCore.Instance.OnPressChangeCamera();
    public override void OnPressBack() => Leave();

    internal static void Leave() => UIController.Instance.ShowPopup(null, "SnapCheckInTakePhotoUI__back_popup_text".Tr(), [new("ok".Tr(), () =>
    {
        SnapCheckInCore.Instance.OnLeaveSnapCheckIn();
        QimSceneTransitHandler.Instance.LoadIntoMapScene();
    })], true);
}

/// <summary>The photo: once more, into the album, or to the server as the proof of a visit.</summary>
public sealed class SnapCheckInPhotoResultUI : BaseUI<SnapCheckInPhotoResultUI>
{
    public Image previewPhotoDisplay = null!;
    Picture? previewTexture;
    bool saved;

    public void Show(Picture previewTexture)
    {
        this.previewTexture = previewTexture;
        Show(0.3f);
        previewPhotoDisplay.rect.LayOutNow();
        previewPhotoDisplay.rect.sizeDelta = new(previewPhotoDisplay.rect.width, previewPhotoDisplay.rect.width / previewTexture.width * previewTexture.height);
        previewPhotoDisplay.picture = previewTexture;
    }

    public override void OnHided(bool forceDestroy)
    {
        base.OnHided(forceDestroy);
        previewTexture?.Release();
        previewTexture = null;
    }

    public void OnPressRetakePhoto() => Hide(0.3f);

    public void OnPressDownload()
    {
        try { Device.Current.SavePhoto(previewTexture!.ToPng()); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"The photo could not be saved: {e.Message}");
            UIController.Instance.ShowPopup(null, "photo_permission_popup".Tr(), [new("open_setting".Tr(), Common.OpenAppSetting)], true);
            return;
        }
        saved = true;
        UIController.Instance.ShowPopup(null, "SnapCheckInPhotoResultUI__download_success".Tr());
    }

    public void OnPressUpload()
    {
        if (mSnapCheckIn.currentSnapCheckIn is not { } visit) return;
        var here = MyLocationService.GetCurrentLocation();
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.UploadImage(previewTexture!, address => ViewModel.Instance.SnapCheckIn(visit._id ?? "", here?.lat ?? 0, here?.lng ?? 0, address, saved, result =>
        {
            LoadingUI.Instance.Hide(0.3f);
            Common.HandleBattleResult(result);
        }), "snapCheckIn");
    }

    public override void OnPressBack() => SnapCheckInTakePhotoUI.Leave();
}
