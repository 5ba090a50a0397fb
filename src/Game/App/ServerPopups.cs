namespace Streetlore;

/// <summary>Pictures that the server hangs on a screen: they open with it, and some only once.</summary>
public sealed class ImagesUI : BaseUI<ImagesUI>
{
    const float RowHeight = 531;

    public QimListView listView = null!;
    public SnapToCenter snapToCenter = null!;
    public Text buttonText = null!;
    public List<Image> dots = [];

    mImageData imageData = null!;
    string from = "";
    int currentIndex;

    static List<string> Seen
        => [.. (StorageService.GetString(StorageService.imagesUI) ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries)];
    int Count => imageData.data?.Count ?? 0;

    /// <summary>For every screen that opens, by the name of its class.</summary>
    public static void Check(string screen)
    {
        if (ViewModel.HasInstance && ViewModel.Instance.imagesUIData?.Find(series => series.page == screen) is { } series)
            Show(series, screen);
    }

    public static void Show(mImageData imageData, string from)
    {
        if (imageData.data is not { Count: > 0 } || imageData.once && Seen.Contains(from)) return;
        Instance.Setup(imageData, from);
        Instance.Show(0.3f);
    }

    public void Setup(mImageData imageData, string from) => (this.imageData, this.from, currentIndex) = (imageData, from, 0);

    public override void Show(float sec)
    {
        base.Show(sec);
        snapToCenter.Setup(OnIndexChanged);
        snapToCenter.SetCurrentIndex(0);
        listView.Show(Count, nameof(ImageListItem), UIController.ScreenSize.X, RowHeight, InitItem);
        WidgetList.Grow(dots, Count);
        foreach (var (i, dot) in dots.Index()) dot.owner.SetActive(i < Count);
        Update();
    }

    public void InitItem(int index, SceneObject item) => item.Get<ImageListItem>()!.Show(imageData.data![index]);

    void Update()
    {
        UpdateButtonText();
        UpdateDots();
    }

    public void UpdateButtonText() => buttonText.text = (currentIndex + 1 == Count ? "Generic__close" : "Generic__continue").Tr();
    public void UpdateDots()
    {
        foreach (var (i, dot) in dots.Index()) dot.ColorTo(i == currentIndex ? new(0x54, 0xC3, 0xE7) : new(0x76, 0x76, 0x76), 0.3f);
    }

    public void OnPressNext()
    {
        if (currentIndex + 1 >= Count) Hide(0.3f);
        else snapToCenter.SnapToIndex(currentIndex + 1);
    }

    public void OnIndexChanged(int index)
    {
        currentIndex = index;
        Update();
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        if (imageData.once && !Seen.Contains(from)) StorageService.SetString(StorageService.imagesUI, string.Join(",", [.. Seen, from]));
    }
}

public sealed class ImageListItem : ListItem
{
    public CustomRawImage image = null!;
    mImageDataData data = null!;

    public void Show(mImageDataData data)
    {
        this.data = data;
        Show();
        image.SetImageUrl(data.imageUrl?.GetValue());
    }

    /// <summary>What opens would lie under the notice, so that goes first.</summary>
    public void OnPress()
    {
        if (data.actionData is not { } way || way.type.IsEmpty()) return;
        ImagesUI.Instance.Hide(0.3f);
        Common.HandleActionData(way);
    }
}

/// <summary>One picture and what there is to say about it.</summary>
public sealed class ImageUI : BaseUI<ImageUI>
{
    public Text titleText = null!, contentText = null!;
    public CustomRawImage image = null!;

    public void Show(string? title, string? content, string? imageUrl)
    {
        Show(0.3f);
        titleText.text = title ?? "";
        contentText.owner.parent!.SetActive(content.NotEmpty());
        contentText.text = content ?? "";
        image.SetImageUrl(imageUrl);
    }
}

/// <summary>What somebody wants to know, told in blocks, one below the other.</summary>
public sealed class InfoUI : BasePopupUI<InfoUI>
{
    const float BlockWidth = 327, MostHeight = 340;

    public Text titleText = null!;
    public QimListView listView = null!;
    mInfoData data = null!;

    protected override void Created()
    {
        base.Created();
        listView.Setup(false, false);
    }

    public void Show(mInfoData data)
    {
        this.data = data;
        Show(0.3f);
        titleText.text = data.title?.GetValue() ?? "";
        listView.UpdateListView(data.content?.Count ?? 0, InitContainer, scrollToFront: true, removeAll: true);
    }

    /// <summary>Blocks are narrower here than on a page of their own, but begin as high.</summary>
    public void InitContainer(int index)
    {
        var (template, height) = NewEventDetailItem.Of(data.content![index]);
        listView.AddPlace(index, template, BlockWidth, height, InitItem);
    }

    public void InitItem(int index, SceneObject item)
    {
        if (index < data.content?.Count) item.Get<NewEventDetailItem>()!.Show(data.content[index]);
    }

    /// <summary>As high as its blocks, which learn their own height a little later; what is longer is scrolled.</summary>
    protected override void Frame()
    {
        var height = MathF.Min(listView.content!.rect!.height, MostHeight);
        if (height != listView.rect.height) listView.rect.SetHeight(height);
    }
}

/// <summary>A large picture with one button, and a way for each.</summary>
public sealed class BannerUI : BasePopupUI<BannerUI>
{
    const int PatienceMs = 3000;

    public CustomRawImage image = null!;
    public Text buttonText = null!;
    public SceneObject closeButton = null!;

    mBanner data = null!;
    Action? onPressImage, onPressButton;

    /// <summary>The next one is a banner of its own: this one may still be leaving.</summary>
    public static void Forget()
    {
        if (HasInstance) Instance.Hide(0.3f);
        ForgetInstance();
    }

    public void Show(mBanner data, Action? onPressImage, Action? onPressButton)
    {
        (this.data, this.onPressImage, this.onPressButton) = (data, onPressImage, onPressButton);
        buttonText.text = data.button?.text?.GetValue() ?? "";
        closeButton.SetActive(onPressButton is null);       // else it is a step on a way, which there is no closing
        var isWaiting = true;
        image.SetImageUrl(data.image?.url?.GetValue(), Open);
        if (!isWaiting) return;
        LoadingUI.Instance.Show(0.3f);
        Common.Delay(PatienceMs, Open);                     // a picture that never comes holds nobody up

        void Open()
        {
            if (!isWaiting) return;
            isWaiting = false;
            LoadingUI.Here?.Hide(0.3f);
            if (this.IsAlive() && this.data == data) Show(0.3f);
        }
    }

    void Press(mActionData? action, bool closes, Action? then)
    {
        Common.HandleActionData(action);
        if (closes) Hide(0.3f);
        then?.Invoke();
    }

    public void OnPressImage() => Press(data.image?.action, data.image?.closeAfterPress == true, onPressImage);
    public void OnPressButton() => Press(data.button?.action, data.button?.closeAfterPress == true, onPressButton);
}

/// <summary>Whoever has just arrived may have come for a code on a wall.</summary>
public sealed class AskScanQrCodeUI : BasePopupUI<AskScanQrCodeUI>
{
    public void OnPressScan() => ScanQrUI.Instance.Show(0.3f);
    public void OnPressLater() => Scenes.Load(SceneController.Home);
}
