namespace Streetlore;

/// <summary>Points to touch nearby, a few to a row.</summary>
public sealed class NearbyEventListRow : CustomListViewItem
{
    public List<NearbyEventListItem> items = [];

    public override void UpdateLayout(object data) { if (data is List<mTouchPoint> points) Show(points); }

    public void Show(List<mTouchPoint> points)
    {
        owner.SetActive(true);
        WidgetList.Show(items, points, (item, point) => item.Show(point));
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
        highlightGroup.SetActive(data.featured);
        openedGroup.SetActive(!data.featured);
        bannerImage.SetImageUrl(data.images.GetValue());
        (titleText.text, contentText.text) = (data.displayName.GetValue() ?? "", data.description.GetValue() ?? "");
    }

    public void OnPress() => SceneController.HandleQr($"{data.code},{data.codeSecond}");
}
