/*
 * Shows a camera's picture on screen and reads QR codes from it, for two screens that pass the
 * text on to SceneController. QrReader's Frame copies the newest camera image, has Find search it
 * in a task, and picks up the result in a later Frame, so the callback runs with the game and not
 * in the task. At most one search is kept at a time. ScanScreen starts the reader, stops it on
 * hiding, and starts it again when the handler of a code asks for that; ScanQrUI and ScanUI differ
 * in when they call Scan.
 */
using SkiaSharp;
using ZXing;

namespace Streetlore;

/// <summary>Shows what a camera of the device sees, and finds the code in it. The search runs beside the game.</summary>
public sealed class QrReader : Behaviour
{
    /// <summary>
    /// Least time in seconds between the starts of two searches. A slower search delays the next
    /// one further.
    /// </summary>
    const float Pause = 0.2f;

    public Image rawImageVideo = null!;

    CameraSource? camTexture;
    /// <summary>
    /// The frame shown last. It tells a new frame from one already shown, and is what the next
    /// search copies.
    /// </summary>
    SKImage? _seen;
    Task<string?>? _search;
    Action<string>? _found;
    float _wait;

    public bool isReading { get; private set; }

    /// <param name="found">Called once; then the camera goes on, but nobody looks for codes any more.</param>
    public void StartWebcam(Action<string> found)
    {
        // Drops the earlier camera and its search first, so that an old result cannot reach the
        // new callback.
        StopWebcam();
        _found = found;
        // Takes the first camera that does not face the front, else the first of any kind. Without
        // a camera isReading stays false and the callback is not called.
        camTexture = Device.Current.cameras.FirstOrDefault(camera => !camera.isFrontFacing) ?? Device.Current.cameras.FirstOrDefault();
        camTexture?.Start();
        isReading = camTexture is not null;
    }

    public void StopWebcam()
    {
        isReading = false;
        camTexture?.Stop();
        (camTexture, _search, _seen) = (null, null, null);          // what an earlier search still finds is dropped
        rawImageVideo.picture = null;
        rawImageVideo.owner.SetActive(false);               // without a frame there is only darkness
    }

    protected override void Disabled() => StopWebcam();

    protected override void Frame()
    {
        // Stands before the check of isReading, so the picture keeps moving after a code was
        // found.
        if (camTexture?.frame is { } frame && frame != _seen)
        {
            _seen = frame;
            rawImageVideo.owner.SetActive(true);
            rawImageVideo.picture = camTexture.Look();
        }
        if (!isReading) return;
        // A search that failed or found nothing is just forgotten, and the next may start in this
        // same frame.
        if (_search is { IsCompleted: true } search)
        {
            _search = null;
            if (search is { IsCompletedSuccessfully: true, Result: { Length: > 0 } code })
            {
                // Cleared before the call, because the callback may start the reader again;
                // clearing it afterwards would undo that.
                isReading = false;
                _found?.Invoke(code);
                return;
            }
        }
        // Goes on falling while a search runs, so after one longer than the pause the next need
        // not wait.
        _wait -= Host.Current.delta;
        if (_search is not null || _wait > 0 || _seen is null) return;
        _wait = Pause;
        // The pixels are copied here, before the task starts, so the task works on its own array
        // and does not touch the camera's image.
        var (pixels, width, height) = (Copy(_seen), _seen.Width, _seen.Height);
        _search = Task.Run(() => Find(pixels, width, height));
    }

    static byte[] Copy(SKImage image)
    {
        // Fixes the order to four bytes a pixel, red first, which is how Find steps through them.
        using var bitmap = new SKBitmap(new SKImageInfo(image.Width, image.Height, SKColorType.Rgba8888));
        image.ReadPixels(bitmap.Info, bitmap.GetPixels());
        return bitmap.Bytes;
    }

    /// <summary>Any thread. Pale codes are tried a second time with more contrast.</summary>
    public static string? Find(byte[] rgba, int width, int height)
    {
        // One brightness byte a pixel. The three weights add up to 1, so white stays 255, while
        // pure green becomes 182.
        var grey = new byte[width * height];
        for (var i = 0; i < grey.Length; i++) grey[i] = (byte)MathF.Round(0.2126f * rgba[i * 4] + 0.7152f * rgba[i * 4 + 1] + 0.0722f * rgba[i * 4 + 2]);
        if (Decode(grey, width, height) is { } code) return code;
        for (var i = 0; i < grey.Length; i++) grey[i] = (byte)(grey[i] * 2);
        return Decode(grey, width, height);
    }

    static string? Decode(byte[] grey, int width, int height)
    {
        // Each call makes its own reader, so searches share no state. The options also admit
        // turned codes and light ones on a dark ground.
        var reader = new BarcodeReaderGeneric { AutoRotate = true };
        (reader.Options.TryInverted, reader.Options.PossibleFormats) = (true, [BarcodeFormat.QR_CODE]);
        return reader.Decode(new RGBLuminanceSource(grey, width, height, RGBLuminanceSource.BitmapFormat.Gray8))?.Text;
    }
}

/// <summary>A screen with a camera that hands codes on to whoever knows what they mean.</summary>
public abstract class ScanScreen<T> : BaseUI<T> where T : ScanScreen<T>
{
    public QrReader reader = null!;

    protected void Scan()
    {
        reader.StartWebcam(QrScanFinished);
        Common.CheckAndShowTips(TipsType.scan_qr);
        AnalyticsService.ScanQr();
    }

    void QrScanFinished(string code)
    {
        AnalyticsService.ScannedQr();
        // The first callback closes the screen, the second looks for the next code. Either may
        // come when the screen is gone, hence the checks; without isHiding the camera could start
        // again on a screen that is already closing.
        SceneController.HandleQr(code, () => { if (this.IsAlive()) Hide(0.3f); }, () => { if (this.IsAlive() && !isHiding) reader.StartWebcam(QrScanFinished); });
    }

    public override void Hide(float sec)
    {
        // Stops the camera as the hiding begins, not once it is over.
        reader.StopWebcam();
        base.Hide(sec);
    }
}

/// <summary>Nothing but the camera.</summary>
public sealed class ScanQrUI : ScanScreen<ScanQrUI>
{
    public override void Show(float sec)
    {
        base.Show(sec);
        Scan();
    }

    public void OnPressClose() => Hide(0.3f);
}

/// <summary>The camera, and beside it the photo campaigns that run now.</summary>
public sealed class ScanUI : ScanScreen<ScanUI>
{
    public CustomTabBar tabBar = null!;
    public SceneObject scanPage = null!, eventPage = null!, noSnapCampaignBg = null!, snapCampaignLoading = null!;
    public QimListView listView = null!;

    static ViewModel Model => ViewModel.Instance;

    public override void Show(float sec)
    {
        base.Show(sec);
        tabBar.Show(["scan".Tr(), "event".Tr()], ShowContent);
        ShowContent(0);
    }

    void ShowContent(int index)
    {
        foreach (var (i, tab) in tabBar.items.Index()) tab.owner.Wear(i == index ? "line-tab-current" : "line-tab");
        scanPage.SetActive(index == 0);
        eventPage.SetActive(index == 1);
        // Every return to the first tab scans anew, with tip and analytics; the other tab needs no
        // camera and stops it.
        if (index == 0) Scan();
        else
        {
            reader.StopWebcam();
            ShowCampaigns();
        }
    }

    /// <summary>
    /// Runs twice when the campaigns are not loaded yet: first it shows the loading sign and asks
    /// for them, then the answer calls it again to fill the list.
    /// </summary>
    void ShowCampaigns()
    {
        snapCampaignLoading.SetActive(Model.snapCampaignsIsNull);
        noSnapCampaignBg.SetActive(false);
        if (Model.snapCampaignsIsNull)
        {
            Model.GetSnapCampaigns(() => { if (this.IsAlive()) ShowCampaigns(); });
            return;
        }
        var campaigns = Model.GetActiveSnapCampaigns().ConvertAll(campaign => new mGenericMission(campaign));
        noSnapCampaignBg.SetActive(campaigns.Count == 0);
        tabBar.items[1].SetDot(campaigns.Count);
        listView.Show(campaigns.Count, nameof(SnapCampaignListItem), 375, 261, (index, item) => { if (index < campaigns.Count) item.Get<SnapCampaignListItem>()!.Show(campaigns[index]); }, false);
    }
}
