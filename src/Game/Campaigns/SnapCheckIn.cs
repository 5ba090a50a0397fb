/*
 * Takes a photo of the player's surroundings with a model in front, then previews, saves or
 * uploads it. The core loads the model, opens the finder and starts the camera, whose frames it
 * lays on a display in the scene; the finder asks for the camera permission that this start waits
 * for. On the shutter the scene camera draws into a target of its own, and the image is cut to the
 * finder's view and handed to the result page. That page owns the picture until it is hidden.
 * PrepareScene has to run first, as it brings up the finder through which the core reads its view.
 */
using System.Collections;
using System.Globalization;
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
    /// <summary>Holds the finder's picture: there a metre is as long as a point of the screen.</summary>
    public SceneObject webCamDisplayParent = null!;
    public Camera mainCamera = null!;

    /// <summary>
    /// Target of the latest shot. It outlives the shot and is disposed before the next one, on
    /// leaving, or when the core is destroyed.
    /// </summary>
    LivePicture? _takePhoto;
    CameraSource? webcamTexture;
    /// <summary>
    /// The camera frame shown last, compared by reference, so that a frame that has not changed is
    /// not turned into a picture again.
    /// </summary>
    SKImage? _seen;
    /// <summary>
    /// The running camera start, kept so that a change of camera can stop it.
    /// </summary>
    Routine? _start;
    int cameraIndex;

    static CanvasRect View => SnapCheckInTakePhotoUI.Instance.webCamDisplayObject.rect!;

    // ---- before the first picture

    public void Setup(QimSceneTransitHandler transitionHandle) => StartRoutine(PrepareScene(transitionHandle));

    /// <summary>
    /// The order matters: the model loads while the transition still covers the scene, and the
    /// finder opens before the camera starts, because its Show begins the permission check that
    /// PrepareWebCam waits for.
    /// </summary>
    public IEnumerator PrepareScene(QimSceneTransitHandler transitionHandle)
    {
        transitionHandle.UpdateProgress(0.25f);
        yield return PrepareOverlayGraphic(transitionHandle);
        transitionHandle.UpdateProgress(1);
        transitionHandle.EndTransit();
        SnapCheckInTakePhotoUI.Instance.Show(0.3f);
        _start = StartRoutine(PrepareWebCam());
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
        Log.Note("Setup Overlay graphic Complete");
        // If nothing was made, the scale stays as it is and the check-in goes on without a model.
        if (load.made is not { } sticker) yield break;
        sticker.position = default;
        var room = sticker.Add<Collider>().bounds;          // lamps and lighthouses come in the same size
        var size = room.High - room.Low;
        // The larger of height and width becomes 1.6: a model 4 high and 2 wide is scaled by 1.6 /
        // 4 = 0.4. Depth does not count, and a model without height keeps its scale, which also
        // avoids a division by zero.
        if (size.Y > 0) overlayGraphic.scale = new(StickerSize / MathF.Max(size.Y, size.X));
    }

    /// <summary>
    /// Runs at the start and again for each change of camera. The view goes black first, then the
    /// routine waits for the permission, for as long as it takes, before it touches a device.
    /// </summary>
    public IEnumerator PrepareWebCam()
    {
        Show(null);
        yield return Wait.Seconds(0.1f);
        while (!SnapCheckInTakePhotoUI.Instance.havePermission) yield return Wait.Seconds(0.5f);
        webcamTexture?.Stop();
        // Null when there is no camera at this index. The wait below then ends at once, since its
        // pattern does not match null.
        webcamTexture = Device.Current.cameras.ElementAtOrDefault(cameraIndex);
        // Until the width reaches AwakeFrom the camera counts as still waking. Frame uses the same
        // limit before it shows a picture.
        webcamTexture?.Start();
        while (webcamTexture is { width: < CameraSource.AwakeFrom }) yield return Wait.Seconds(0.1f);
        SnapCheckInTakePhotoUI.Instance.OnCameraStarted();
    }

    public void OnPressChangeCamera()
    {
        if (Device.Current.cameras.Count == 0) return;
        // Wraps around: with two cameras the index goes 0, 1, 0; with one it stays 0 and that
        // camera is started again.
        cameraIndex = (cameraIndex + 1) % Device.Current.cameras.Count;
        _start?.Stop();                                     // it may still be waiting for the other one
        _start = StartRoutine(PrepareWebCam());
    }

    protected override void Frame()
    {
        if (!SnapCheckInTakePhotoUI.HasInstance) return;
        // Done before the check for a new frame, so the display follows the screen and the scene
        // camera even while no picture comes in.
        Fit();
        if (webcamTexture is not { width: >= CameraSource.AwakeFrom } camera || camera.frame == _seen) return;
        _seen = camera.frame;
        Show(camera.Look());
    }

    /// <summary>What the camera sees; black as long as it sees nothing.</summary>
    void Show(Picture? seen)
    {
        // The display owns its picture. Without this release each new camera frame would leave the
        // former picture behind.
        webCamDisplayObject.picture?.Release();
        webCamDisplayObject.picture = seen;
        webCamDisplayObject.color = seen is null ? SKColors.Black : SKColors.White;
        SnapCheckInTakePhotoUI.Instance.waiting.SetActive(seen is null);
    }

    /// <summary>The picture covers the view, which is the upper part of the screen, and stands as a mirror would show it.</summary>
    void Fit()
    {
        var (screen, view, eye, at) = (UIController.ScreenSize, View, mainCamera.owner.worldPosition, webCamDisplayParent.worldPosition);
        // Metres per screen point at the depth of the display. Multiplying by pi / 360 halves the
        // angle and turns degrees into radians in one step: at distance 10, an angle of 60 and a
        // screen 800 high, 2 * 10 * tan(30°) / 800 is about 0.0144.
        var point = 2 * (at.Z - eye.Z) * MathF.Tan(mainCamera.fov * MathF.PI / 360) / screen.Y;
        webCamDisplayParent.scale = new(point);
        // Raises the centre by half of what the view leaves free: a view 600 high on a screen of
        // 800 moves up by 100 points, so its top meets the top of the screen.
        webCamDisplayParent.worldPosition = at with { Y = eye.Y + (screen.Y - view.height) / 2 * point };
        var size = webCamDisplayObject.picture is { } seen
            ? Common.GetCoverSizeWithRatio(view.width, view.height, seen.width, seen.height)
            : new(view.width, view.height);
        // The negative width is what mirrors the picture. The photo is mirrored too, since it is
        // drawn from this same display.
        webCamDisplayObject.size = new(-size.X, size.Y);
    }

    // ---- the picture

    public void TakePhoto()
    {
        Log.Note("TakePhoto Taped");
        SoundManager.Play2DSound("Audio/CameraShutter");
        StartRoutine(ProcessTakePhoto());
    }

    /// <summary>
    /// Draws the scene into a target instead of the screen, waits for an image, and passes its
    /// upper part to the result page.
    /// </summary>
    public IEnumerator ProcessTakePhoto()
    {
        const int Patience = 10;
        var (pixels, view) = (mainCamera.size, View);
        // Disposes the target of an earlier shot before the field is overwritten below.
        OnLeaveSnapCheckIn();
        mainCamera.target = _takePhoto = new((int)pixels.X, (int)pixels.Y);
        SKImage? taken = null;
        // Read may give nothing yet, so it is tried at the end of up to ten frames, and the shot
        // is dropped if all of them stay empty.
        for (var frame = 0; taken is null && frame < Patience; frame++)
        {
            yield return Wait.EndOfFrame;
            taken = _takePhoto.Read();
        }
        // Comes before the early exit, so that the camera draws to the screen again even when no
        // image was taken.
        mainCamera.target = null;
        if (taken is null) yield break;                     // nobody draws here
        // The view's height in pixels of the image: a view of 400 by 600 in an image 1200 wide
        // gives 600 * 1200 / 400 = 1800. The cut starts at the top, where the view lies, and
        // Math.Min keeps it inside the image.
        var band = (int)(view.height * taken.Width / view.width);
        SnapCheckInPhotoResultUI.Instance.Show(Picture.Of(taken.Subset(SKRectI.Create(taken.Width, Math.Min(band, taken.Height)))));
    }

    /// <summary>
    /// Can be called repeatedly, as the field is null after the first call.
    /// </summary>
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
    public SceneObject webCamDisplayObject = null!, changeCameraButton = null!, waiting = null!;
    public CanvasGroup textCanvasGroup = null!;
    /// <summary>
    /// Set at the first camera start, so that later changes of camera do not fade the text again.
    /// </summary>
    bool textCanvasGroupHided;
    PopupUI? popup;

    /// <summary>
    /// Written only by CheckPermission; the core polls it before it starts a camera.
    /// </summary>
    public bool havePermission { get; private set; }

    public override void Show(float sec)
    {
        base.Show(sec);
        StartRoutine(CheckPermission());
        changeCameraButton.SetActive(Device.Current.cameras.Count > 0);
    }

    /// <summary>Asks until the camera may be used: the player can also allow it elsewhere.</summary>
    public IEnumerator CheckPermission()
    {
        yield return Wait.Seconds(0.5f);
        while (true)
        {
            yield return StartRoutine(Common.CheckPermission(Common.CameraPermission, Common.CameraMode, allowed => havePermission = allowed));
            if (havePermission) break;
            // The loop comes by about once a second, so a popup that is still open is left alone
            // instead of being covered by another.
            if (popup is not { isActive: true })
                popup = UIController.Instance.ShowPopup(null, "camera_permission_popup".Tr(),
                    [new("open_setting".Tr(), Common.OpenAppSetting)], false);
            yield return Wait.Seconds(1);
        }
        // The permission may have come while the popup was still open.
        if (popup is { isActive: true }) popup.OnPressClose();
        popup = null;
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

    /// <summary>
    /// Shared by the finder and the result page. Nothing is given up until the player confirms;
    /// then the target is disposed before the map loads.
    /// </summary>
    internal static void Leave()
        => UIController.Instance.ShowPopup(null, "SnapCheckInTakePhotoUI__back_popup_text".Tr(), [new("ok".Tr(), () =>
    {
        SnapCheckInCore.Instance.OnLeaveSnapCheckIn();
        QimSceneTransitHandler.Instance.LoadIntoMapScene();
    })], true);
}

/// <summary>The photo: once more, into the album, or to the server as the proof of a visit.</summary>
public sealed class SnapCheckInPhotoResultUI : BaseUI<SnapCheckInPhotoResultUI>
{
    public Image previewPhotoDisplay = null!;
    /// <summary>
    /// Owned by this page from Show until OnHided, which releases it.
    /// </summary>
    Picture? previewTexture;
    /// <summary>
    /// Sent along with the check-in.
    /// </summary>
    bool saved;

    public void Show(Picture previewTexture)
    {
        this.previewTexture = previewTexture;
        Show(0.3f);
        // The width must be current before the height is worked out from it: a width of 300 and a
        // picture of 1200 by 1800 give 300 / 1200 * 1800 = 450.
        previewPhotoDisplay.rect.LayOutNow();
        previewPhotoDisplay.rect.sizeDelta = new(previewPhotoDisplay.rect.width,
            previewPhotoDisplay.rect.width / previewTexture.width * previewTexture.height);
        previewPhotoDisplay.picture = previewTexture;
    }

    public override void OnHided(bool forceDestroy)
    {
        base.OnHided(forceDestroy);
        previewTexture?.Release();
        previewTexture = null;
    }

    public void OnPressRetakePhoto() => Hide(0.3f);

    public void OnPressDownload() => StartRoutine(Common.CheckPermission("android.permission.WRITE_EXTERNAL_STORAGE", null, allowed =>
    {
        if (!allowed)
            UIController.Instance.ShowPopup(null, "photo_permission_popup".Tr(), [new("open_setting".Tr(), Common.OpenAppSetting)], true);
        else if (Save()) UIController.Instance.ShowPopup(null, "SnapCheckInPhotoResultUI__download_success".Tr());
        else UIController.Instance.ShowErrorPopup("unknown_error".Tr());            // a full disk
    }));

    bool Save()
    {
        var name = Common.GetCurrentTime().ToLocalTime().ToString("yyyy-MM-dd_HH-mm-ss", CultureInfo.InvariantCulture);
        // Only failures of storage or access become false, which the caller turns into an error
        // popup; other exceptions pass through.
        try { Device.Current.SavePhoto(previewTexture!.ToPng(), name); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"The photo could not be saved: {e.Message}");
            return false;
        }
        return saved = true;
    }

    public void OnPressUpload()
    {
        if (mSnapCheckIn.currentSnapCheckIn is not { } visit) return;
        // Read at the press, before the upload, so the time the upload takes does not change the
        // place that is reported.
        var here = MyLocationService.GetCurrentLocation();
        // Two requests in a row: the upload yields an address, Send passes it on with the visit,
        // and the result of that second request reaches HandleBattleResult.
        Cover.Over<mEndGameResult>(next => ViewModel.Instance.UploadImage(previewTexture!, address => Send(address, next), "snapCheckIn"),
            Common.HandleBattleResult);

        // Without a known location the coordinates go out as 0, 0, and a null address is passed on
        // as it is.
        void Send(string? address, Action<mEndGameResult> next)
            => ViewModel.Instance.SnapCheckIn(visit._id ?? "", here?.lat ?? 0, here?.lng ?? 0, address, saved, next);
    }

    public override void OnPressBack() => SnapCheckInTakePhotoUI.Leave();
}
