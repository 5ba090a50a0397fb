/*
 * Runs the screens that read QR codes through a camera. The base class asks for permission, wakes
 * the camera in StartWebcam, shows its frames and passes a found code to SceneController;
 * isReading marks the time between a finished start and the next stop or find. ScanQrUI decodes
 * inside its own Frame. ScanUI decodes on a background thread, which CheckQr feeds and whose
 * answer it collects through scanResult. It also has a tab of photo campaigns, and changing tabs
 * stops the camera or asks for it anew.
 */
using System.Collections;
using SkiaSharp;

namespace Streetlore;

/// <summary>Shows what a camera of the device sees, and hands the code in it on to whoever knows what it means.</summary>
public abstract class ScanScreen<T> : BaseUI<T> where T : ScanScreen<T>
{
    public CanvasRect? background;
    public Image rawImageVideo = null!;

    protected CameraSource? camTexture;
    /// <summary>
    /// Kept so that StopCamera can end them: the first still leads to Wake, the second still starts
    /// a camera.
    /// </summary>
    Routine? _asking, _waking;
    SKImage? _seen;

    public bool isReading { get; protected set; }

    protected abstract CameraSource? Choose(List<CameraSource> cameras);

    protected void AskForCamera()
    {
        _asking = StartRoutine(Common.CheckPermission(Common.CameraPermission, Common.CameraMode, allowed =>
        {
            if (allowed) Wake();
            else UIController.Instance.ShowPopup2(null, "camera_permission_popup".Tr(), new("open_setting".Tr(), Common.OpenAppSetting),
                true);
        }));
        Common.CheckAndShowTips(TipsType.scan_qr);
        AnalyticsService.ScanQr();
    }

    /// <summary>
    /// The old picture is hidden at once and comes back in Frame with the first new frame.
    /// </summary>
    void Wake()
    {
        rawImageVideo.owner.SetActive(false);
        _waking = StartRoutine(StartWebcam());
    }

    /// <summary>Stops a camera, also one that is only just waking up, or still waits for the player's permission.</summary>
    protected void StopCamera()
    {
        // The decoding loops check this flag; without it they could go on searching the last frame
        // of a stopped camera.
        isReading = false;
        _asking?.Stop();
        _waking?.Stop();
        camTexture?.Stop();
    }

    /// <summary>
    /// Stops the camera in use, picks one anew, waits until it reports a width of at least
    /// AwakeFrom, and only then opens reading. A camera that isn't there counts as width 0.
    /// </summary>
    public virtual IEnumerator StartWebcam()
    {
        yield return Wait.Seconds(0.12f);
        camTexture?.Stop();
        camTexture = Choose(Device.Current.cameras);
        camTexture?.Start();
        while ((camTexture?.width ?? 0) < CameraSource.AwakeFrom) yield return Wait.Seconds(0.1f);
        rawImageVideo.rect.sizeDelta = Common.GetCoverSizeWithRatio(Common.targetScreenWidth, Common.targetScreenHeight, camTexture!.width,
            camTexture.height);
        rawImageVideo.owner.scale = new(-1, 1, 1);          // as in a mirror
        isReading = true;
        yield return null;
    }

    protected override void Frame()
    {
        // Compares the image objects, so the picture is refreshed once per camera frame and not on
        // each call.
        if (camTexture?.frame is not { } frame || frame == _seen) return;
        _seen = frame;
        rawImageVideo.picture = camTexture.Look();
        rawImageVideo.owner.SetActive(true);
    }

    /// <summary>
    /// Callers clear isReading beforehand, or the same code would be handed on again. HandleQr gets
    /// two ways to go on: the first closes the screen, the second wakes the camera for another try.
    /// Both may be called late, hence the checks that the screen is still there.
    /// </summary>
    public void QrScanFinished(string code)
    {
        AnalyticsService.ScannedQr();
        if (camTexture is PictureCamera) Device.Current.PutAway();         // nobody holds it away, so it would be read for ever
        SceneController.HandleQr(code, () => { if (this.IsAlive()) Hide(0.3f); }, () => { if (this.IsAlive() && !isHiding) Wake(); });
    }

    public override void Hide(float sec)
    {
        StopCamera();
        base.Hide(sec);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        camTexture?.Stop();
    }
}

/// <summary>Nothing but the camera.</summary>
public sealed class ScanQrUI : ScanScreen<ScanQrUI>
{
    public float interval_time = 0.1f, time_stamp;

    protected override CameraSource? Choose(List<CameraSource> cameras) => cameras.FirstOrDefault();

    public override void Show(float sec)
    {
        base.Show(sec);
        AskForCamera();
    }

    protected override void Frame()
    {
        base.Frame();
        // Time gathers only while reading. With steps of 0.03 the sum passes 0.1 at the fourth
        // frame, with 0.12, and one search follows.
        if (!isReading || (time_stamp += Host.Current.delta) <= interval_time) return;
        time_stamp = 0;
        if (camTexture?.frame is not { } frame || QrReader.Decode(QrReader.Copy(frame), frame.Width, frame.Height) is not { } code) return;
        isReading = false;
        QrScanFinished(code);
    }

    public void OnPressClose() => Hide(0.3f);
}

/// <summary>The camera, and beside it the photo campaigns that run now. Codes are looked for beside the game.</summary>
public sealed class ScanUI : ScanScreen<ScanUI>
{
    const int Scan = 0, Events = 1;

    public CustomTabBar tabBar = null!;
    public List<CanvasGroup> contents = [];
    public CanvasRect blackLayerParent = null!, blackLayer = null!;
    public CustomListViewItem snapCampaignListItem = null!;
    public ScrollView snapCampaignScrollRect = null!;
    public CustomListView snapCampaignCustomListView = null!;
    public SceneObject noSnapCampaignBg = null!, snapCampaignLoading = null!;

    /// <summary>
    /// Filled by CheckQr for the decoding thread, and refilled only when isScanning is false.
    /// </summary>
    SKColor[] textureRawColor32 = [];
    int textureWidth, textureHeight, _isScanning;
    /// <summary>
    /// Volatile because the decoding thread writes it and CheckQr reads it without a lock.
    /// </summary>
    volatile string? scanResult;
    List<mGenericMission> snapCampaigns = [];
    Routine? _watching;

    public int? currentIndex { get; private set; }
    public bool isScanning => _isScanning != 0;

    static ViewModel Model => ViewModel.Instance;

    protected override CameraSource? Choose(List<CameraSource> cameras)
        => cameras.Find(camera => !camera.isFrontFacing) ?? cameras.FirstOrDefault();

    protected override void Created()
    {
        base.Created();
        foreach (var layer in (CanvasRect[])[blackLayerParent, blackLayer]) (layer.anchorMin, layer.anchorMax) = (new(0.5f), new(0.5f));
        blackLayer.sizeDelta = blackLayerParent.sizeDelta + new System.Numerics.Vector2(0, 30);
    }

    /// <summary>
    /// Started once; while isReading is false the loop just turns over, so hiding need not stop it.
    /// </summary>
    protected override void FirstFrame() => StartRoutine(CheckQr());

    public override void Show(float sec)
    {
        base.Show(sec);
        tabBar.Show(["scan".Tr(), "event".Tr()], ShowContent, Scan);
        foreach (var content in contents) Switch(content, false);
        // Without this, ShowContent would return early if the scan tab was the last one open, and
        // the camera would stay off.
        currentIndex = null;
        ShowContent(Scan);
        snapCampaigns = GetActiveSnapCampaigns();
        tabBar.items[Scan].SetDot(0);
        UpdateSnapCampaignDot();
        Common.CheckAndShowTips(TipsType.events);
    }

    static void Switch(CanvasGroup content, bool isOn) => (content.alpha, content.blocksTouches) = (isOn ? 1 : 0, isOn);

    public void ShowContent(int index)
    {
        if (currentIndex == index) return;
        if (currentIndex is { } old) Switch(contents[old], false);
        currentIndex = index;
        Switch(contents[index], true);
        UpdateLayout();
    }

    /// <summary>
    /// Stops the work of both tabs, then starts that of the open one. If the campaigns aren't
    /// loaded yet, the event tab shows the loading sign, and the callback comes back here to fill
    /// the list.
    /// </summary>
    public void UpdateLayout()
    {
        StopCamera();
        _watching?.Stop();
        if (currentIndex == Scan)
        {
            AskForCamera();
            return;
        }
        snapCampaignLoading.SetActive(Model.snapCampaignsIsNull);
        if (Model.snapCampaignsIsNull)
        {
            noSnapCampaignBg.SetActive(false);
            Model.GetSnapCampaigns(() =>
            {
                if (!this.IsAlive()) return;
                snapCampaignLoading.SetActive(false);
                if (currentIndex == Events) UpdateLayout(); // else the camera would start anew
            });
            return;
        }
        snapCampaigns = GetActiveSnapCampaigns();
        UpdateSnapCampaignDot();
        snapCampaignCustomListView.Init(snapCampaignScrollRect, snapCampaigns, snapCampaignListItem);
        _watching = StartRoutine(CheckSnapCampaignActive());
    }

    public override void Hide(float sec)
    {
        _watching?.Stop();
        base.Hide(sec);
    }

    // ---- photo campaigns

    public static List<mGenericMission> GetActiveSnapCampaigns()
        => Model.GetActiveSnapCampaigns().ConvertAll(campaign => new mGenericMission(campaign));

    public void UpdateSnapCampaignDot()
    {
        noSnapCampaignBg.SetActive(snapCampaigns.Count == 0);
        tabBar.items[Events].SetDot(snapCampaigns.Count);
    }

    /// <summary>Campaigns end while one looks at them.</summary>
    public IEnumerator CheckSnapCampaignActive()
    {
        for (; currentIndex == Events; )
        {
            var now = GetActiveSnapCampaigns();
            // Compares the ids in order, so the list is refreshed only on a change: a, b, c
            // against a, c differs once b has ended.
            if (!now.Select(one => one.GetId()).SequenceEqual(snapCampaigns.Select(one => one.GetId())))
            {
                snapCampaigns = now;
                snapCampaignCustomListView.RefreshData(snapCampaigns);
                UpdateSnapCampaignDot();
            }
            yield return Wait.Seconds(1);
        }
    }

    // ---- codes

    public override IEnumerator StartWebcam()
    {
        // This method is no iterator itself, so the line runs as soon as Wake calls it, before the
        // routine's first wait.
        scanResult = null;                                  // what the last frames held
        return base.StartWebcam();
    }

    /// <summary>
    /// Looks about five times a second. A waiting result is handed on first; else, if no search is
    /// running, the current frame is copied and a new thread searches the copy.
    /// </summary>
    public IEnumerator CheckQr()
    {
        for (; ; )
        {
            if (isReading && scanResult is { Length: > 0 } code)
            {
                isReading = false;
                QrScanFinished(code);
                scanResult = null;
            }
            else if (isReading && !isScanning && camTexture?.frame is { } frame)
            {
                (textureRawColor32, textureWidth, textureHeight) = (QrReader.Copy(frame), frame.Width, frame.Height);
                new Thread(TryDecodeQr) { IsBackground = true }.Start();
            }
            yield return Wait.Seconds(0.2f);
        }
    }

    /// <summary>On a thread of its own, one at a time.</summary>
    public void TryDecodeQr()
    {
        // Exchange returns the old value, so a thread that finds 1 leaves. It does so before the
        // try, or its finally would free a flag that belongs to another thread.
        if (Interlocked.Exchange(ref _isScanning, 1) != 0) return;
        // An exception that left the thread would end the process, so it is logged here. The flag
        // is freed on both paths, or no later picture would be searched.
        try
        {
            // Convert overwrites the array, so the second try, made if the first finds nothing,
            // works on the greys the first one left.
            var (pixels, width, height) = (textureRawColor32, textureWidth, textureHeight);
            var found = QrReader.Decode(QrReader.ConvertToGrayscale1(pixels), width, height)
                ?? QrReader.Decode(QrReader.ConvertToGrayscale2(pixels), width, height);
            if (found is not null) scanResult = found;
        }
        catch (Exception e) { Log.Warn($"A picture could not be searched for codes: {e.Message}"); }
        finally { _isScanning = 0; }
    }
}

/// <summary>A photo campaign in the list beside the camera.</summary>
public sealed class ScanCampaignRow : CustomListViewItem
{
    public SnapCampaignListItem face = null!;
    public override void UpdateLayout(object data) => face.Show((mGenericMission)data);
}
