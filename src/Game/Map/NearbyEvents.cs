namespace Streetlore;

/// <summary>A list of what can be scanned around here. Nobody tells it of any points yet, so it stays closed; its rows are ready.</summary>
public sealed class NearbyEventUI : BaseUI<NearbyEventUI>
{
    public List<NearbyEventListRow> rows = [];
    public Animator? showAnimation;
    public SceneObject overlay = null!;
    public UiObject contentUIObject = null!;

    public void Show(bool isAutoPopup) { }
    public override void Show(float sec) { }
    public override void Hide(float sec) { }
}

/// <summary>Points to touch nearby, a few to a row.</summary>
public sealed class NearbyEventListRow : CustomListViewItem
{
    public List<NearbyEventListItem> items = [];
    List<mTouchPoint> data = [];

    public override void UpdateLayout(object data) { if (data is List<mTouchPoint> points) Show(points); }

    public void Show(List<mTouchPoint> data)
    {
        this.data = data;
        owner.SetActive(true);
        WidgetList.Show(items, this.data, (item, point) => item.Show(point));
        owner.angles = default;
        CanvasRect.ArrangeAllDue();
    }
}

/// <summary>One of them acts as if its code had been scanned.</summary>
public sealed class NearbyEventListItem : Behaviour
{
    public SceneObject highlightGroup = null!, openedGroup = null!;
    public CustomRawImage bannerImage = null!;
    public Text titleText = null!, contentText = null!;
    mTouchPoint data = null!;

    public void Show(mTouchPoint data)
    {
        this.data = data;
        owner.SetActive(true);
        highlightGroup.SetActive(data.featured);
        openedGroup.SetActive(!data.featured);
        bannerImage.SetImageUrl(data.images.GetValue());
        (titleText.text, contentText.text) = (data.displayName.GetValue() ?? "", data.description.GetValue() ?? "");
    }

    public void OnPress() => SceneController.HandleQr($"{data.code},{data.codeSecond}");
}
