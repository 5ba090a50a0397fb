/*
 * Lets a visitor leaf through touch points as cards and begin at the middle one through the same
 * handler as a scanned code. Show stores the points, builds the rows and snaps to the first card;
 * OnGetItemByIndex makes each row, and BeforeLoginTouchPointListItem fills a card. Row 0 is empty,
 * so a card's row is one ahead of its place in touchPoints, and both the filling and OnPressNext
 * subtract 1.
 */
namespace Streetlore;

/// <summary>Places to begin at, leafed through like cards before anybody has signed in.</summary>
public sealed class BeforeLoginTouchPointUI : BaseUI<BeforeLoginTouchPointUI>
{
    public QimListView mLoopListView = null!;
    public SnapToCenter snapToCenter = null!;
    public List<SceneObject> languageObjects = [];
    public List<Text> languageTexts = [];
    public CustomSwitchButton? languageSwitchButton;

    List<mTouchPoint> touchPoints = [];

    int Rows => touchPoints.Count + 2;                      // an empty one at each end lets the first and the last card come to the middle

    public void Show(List<mTouchPoint> touchPoints)
    {
        // Must be set before the list is built, since Rows and the row callback read it.
        this.touchPoints = touchPoints;
        Show(0.3f);
        mLoopListView.UpdateListView(Rows, index => mLoopListView.listItemContainers.Add(OnGetItemByIndex(mLoopListView, index)),
            scrollToFront: true, removeAll: true);
        snapToCenter.Setup(index =>
        {
            // With three cards Rows is 5, so row 0 leads to 1 and row 4 to 3. With no cards the
            // inner Max keeps the upper bound at 1, because Math.Clamp throws when it lies below
            // the lower one.
            var nearest = Math.Clamp(index, 1, Math.Max(1, Rows - 2));
            if (index != nearest) snapToCenter.SnapToIndex(nearest);
        });
        snapToCenter.SnapToIndex(1);
        Common.ShowLanguageSwitch(languageObjects, languageTexts, languageSwitchButton);
    }

    public ListItemContainer OnGetItemByIndex(QimListView list, int index)
    {
        var isCard = index > 0 && index < Rows - 1;
        return AssetController.Instance.GetListItemContainer(index, list.scrollRect!, list.content!,
            isCard ? nameof(BeforeLoginTouchPointListItem) : "EmptyItem", snapToCenter.itemWidth, snapToCenter.itemHeight,
            (index, item) => item.Get<BeforeLoginTouchPointListItem>()?.Show(touchPoints[index - 1]), false);
    }

    /// <summary>As if its sign had been scanned.</summary>
    public void OnPressNext()
    {
        // An index outside the list gives null here, so pressing on an empty row does nothing.
        if (touchPoints.ElementAtOrDefault(snapToCenter.currentIndex - 1) is not { } point) return;
        static void Done() => LoadingUI.Here?.Hide(0.3f);
        LoadingUI.Instance.Show(0.3f);
        SceneController.HandleQr($"{point.code},{point.codeSecond}", Done, Done);
    }
}

public sealed class BeforeLoginTouchPointListItem : Behaviour
{
    public SceneObject highlightGroup = null!, openedGroup = null!;
    public CustomRawImage image = null!;
    public Text titleText = null!, contentText = null!;

    public void Show(mTouchPoint data)
    {
        owner.SetActive(true);
        highlightGroup.SetActive(data.featured);
        openedGroup.SetActive(!data.featured);
        image.SetImageUrl(data.beforeLoginImages.GetValue());
        titleText.text = data.displayName.GetValue() ?? "";
        contentText.text = data.description.GetValue() ?? "";
    }
}
