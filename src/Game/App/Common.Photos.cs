using System.Collections;
using SkiaSharp;

namespace Streetlore;

// Pictures that the player picks or takes.
partial class Common
{
    const int PhotoSize = 1000;
    public const string CameraPermission = "android.permission.CAMERA", CameraMode = "camera";
    const string AlbumPermission = "android.permission.READ_MEDIA_IMAGES";

    /// <summary>
    /// Steps for a routine: tells whether the game may use a part of the device, after asking where somebody can be asked.
    /// </summary>
    /// <param name="permission">What Android asks for.</param>
    /// <param name="mode">What all other devices ask for, if they ask at all.</param>
    public static IEnumerator CheckPermission(string permission, string? mode, Action<bool> callback)
    {
        callback(!Device.Current.forbidden.Contains(IsAndroid ? permission : mode ?? ""));
        yield break;
    }

    /// <summary>Asks where the picture comes from when there is a choice. Whoever gives up calls nobody back.</summary>
    /// <param name="targetWidth">0 leaves pictures from the album as they are.</param>
    public static void ShowPickImagePopup(Behaviour obj, Action<Picture>? callback, int targetWidth, int targetHeight, bool camera,
        bool gallery, bool multipleImages = false, Action<List<Picture>>? multipleImageCallback = null)
    {
        var ways = new List<PopupUI.ActonButtonData>();
        if (gallery) Offer("pick_image_from_album", AlbumPermission, null, allowed => { if (allowed) PickFromAlbum(); });
        if (camera) Offer("pick_image_from_camera", CameraPermission, CameraMode, allowed => TakePicture(allowed, callback));
        if (ways.Count == 1) ways[0].callback!();
        else if (ways.Count == 2) Popups?.ShowPopup(null, null, ways, true);

        void Offer(string key, string permission, string? mode, Action<bool> asked)
            => ways.Add(new(key.Tr(), () => obj.StartRoutine(CheckPermission(permission, mode, asked))));

        void PickFromAlbum() => Device.Current.PickPhotos(multipleImages, files =>
        {
            if (!obj.IsAlive() || files.Count == 0) return;
            List<Picture> pictures;
            try { pictures = files.ConvertAll(file => HandleTexture2D(Picture.Read(file), targetWidth, targetHeight)); }
            catch (InvalidDataException)                    // damaged, or of a kind that only its name hides
            {
                Popups?.ShowPopup(null, "unreadable_picture".Tr());
                return;
            }
            if (multipleImages) multipleImageCallback?.Invoke(pictures);
            else callback?.Invoke(pictures[0]);
        });
    }

    public static void PickImageFromGallery(Behaviour obj, Action<Picture> callback)
        => ShowPickImagePopup(obj, callback, 0, 0, camera: false, gallery: true);
    public static void PickMultipleImagesFromGallery(Behaviour obj, Action<List<Picture>> multipleImageCallback)
        => ShowPickImagePopup(obj, null, PhotoSize, PhotoSize, camera: false, gallery: true, multipleImages: true, multipleImageCallback);
    public static void TakePhoto(Behaviour obj, Action<Picture> callback)
        => ShowPickImagePopup(obj, callback, PhotoSize, PhotoSize, camera: true, gallery: false);

    /// <summary>The map rests meanwhile: a phone has not enough memory for both.</summary>
    static void TakePicture(bool isAllowed, Action<Picture>? callback)
    {
        if (!isAllowed)
        {
            Popups?.ShowPopup2(null, "camera_permission_popup".Tr(), new("open_setting".Tr(), OpenAppSetting), true);
            return;
        }
        VectorMapController.Here?.RemoveBuildings();
        CameraUI.Instance.Show(taken =>
        {
            if (taken is not null) callback?.Invoke(HandleTexture2D(taken, PhotoSize, PhotoSize));
            Delay(1000, () => { VectorMapController.Here?.AddBuildings(); });
        });
    }

    /// <summary>
    /// A copy of its own, in the wanted size when there is one. What does not fit that shape is cut off, alike on both sides.
    /// </summary>
    public static Picture HandleTexture2D(Picture texture, int targetWidth, int targetHeight)
    {
        if (targetWidth <= 0 || targetHeight <= 0) return CreateReadableTexture2D(texture);
        var part = texture.CropTexture2D(targetWidth / (float)targetHeight, autoRelease: false);
        var resized = part.ResizeTexture2D(targetWidth, targetHeight);
        part.Release();
        return resized;
    }

    /// <summary>Its pixels are its own, whatever becomes of the other.</summary>
    public static Picture CreateReadableTexture2D(Picture texture) => texture.ResizeTexture2D((int)texture.width, (int)texture.height);

    /// <summary>Eight bits for each colour, as photos have them.</summary>
    public static bool IsSRGBTexture(Picture? texture)
        => texture?.pixels?.ColorType is SKColorType.Rgba8888 or SKColorType.Bgra8888 or SKColorType.Rgb888x;

    // ---- the pages that welcome a new player

    /// <summary>Has all their pictures ready; also those that cannot be had are waited for.</summary>
    public static void PreloadOnboarding(Action? callback = null)
    {
        var waiting = 1;
        void Done(object? _) { if (--waiting == 0) callback?.Invoke(); }
        foreach (var page in ViewModel.Instance.GetOnboarding())
        {
            var address = page.imageAddress.GetValue();
            if (CustomRawImage.FindOwn(address) is not null || address.IsEmpty()) continue;        // to look for one of ours makes it ready
            waiting++;
            Assets.Load<Picture>(address).Completed += Done;
        }
        Done(null);
    }
}
