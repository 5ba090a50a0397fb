/*
 * Turns a drag or a leaf request into an index, the index into a target offset of the scrolled
 * content, and moves the content there over the following frames. SnapToCenter does this and hands
 * each index it snaps to to one callback, through which QimCarousel records the page and recolours
 * its dots. Each class keeps its own currentIndex, so QimCarousel.Show resets both before it fills
 * the list. The step between items is measured once, in Created, and snapping relies on it.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>Pages side by side that stop on a whole one, with a dot for each.</summary>
public class QimCarousel : Behaviour
{
    public QimListView listView = null!;
    public SnapToCenter snapToCenter = null!;
    public List<Image> dots = [];
    public int count { get; private set; }
    public int currentIndex { get; private set; }

    public void Show(int count, string templateName, float itemWidth, float itemHeight, Action<int, SceneObject> initItem)
    {
        (this.count, currentIndex) = (count, 0);
        snapToCenter.Setup(OnIndexChanged);
        snapToCenter.SetCurrentIndex(0);
        listView.Show(count, templateName, itemWidth, itemHeight, initItem, true);
        // Growing copies the first dot, so an empty list must stop here.
        if (dots.Count == 0) return;
        WidgetList.Grow(dots, count);
        foreach (var (i, dot) in dots.Index()) dot.owner.SetActive(count > 1 && i < count);
        Recolour();
    }

    public void OnIndexChanged(int index)
    {
        currentIndex = index;
        Recolour();
    }

    void Recolour()
    {
        if (dots.Count < 2) return;
        foreach (var (i, dot) in dots.Take(count).Index())
        {
            // Starts from the colour the dot has now, so a change in the middle of a fade does not
            // jump.
            var (from, to) = (dot.color, i == currentIndex ? new SKColor(0x19, 0x65, 0x85) : SKColors.White);
            Tween.Run(dot.owner, 0, 1, 0.3f, t => dot.color = Knob.Mix(from, to, t));
        }
    }
}

/// <summary>Lets a scroll view come to rest on whole items.</summary>
public class SnapToCenter : Behaviour
{
    const float LeastDrag = 50;

    public float itemWidth, itemHeight, snapSpeed = 20;
    public bool fullWidth, isHorizontal = true, isVertical;
    public ScrollView? scrollRect;

    Vector2 targetPosition;
    bool isSnapping;
    float value, fromValue;
    Action<int>? onChangeIndex;
    public int currentIndex { get; private set; }

    CanvasRect Content => scrollRect!.content.rect!;
    int Axis => isHorizontal ? 0 : 1;

    protected override void Created()
    {
        scrollRect ??= owner.Get<ScrollView>();
        scrollRect!.onDragStart += OnStartDrag;
        scrollRect.onDragEnd += OnEndDrag;
        scrollRect.leaf = pages => SnapToIndex(currentIndex + pages);
        if (fullWidth && isHorizontal) itemWidth = UIController.ScreenSize.X;
        var group = scrollRect.content.Get<LayoutGroup>();
        var spacing = group?.spacing ?? default;
        // Offset from one item to the next, negative: width 300 and spacing 20 give -320, so index
        // 2 lies at x = -640. Vertically SnapToIndex flips the sign.
        value = isHorizontal ? -itemWidth - spacing.X : isVertical ? -itemHeight - spacing.Y : 0;
        if (!fullWidth || isHorizontal || !isVertical || group is null) return;
        // the first and the last one come to the middle, too
        var free = (int)MathF.Round(UIController.ScreenSize.Y - itemHeight) / 2;
        group.padding = group.padding with { Top = free, Bottom = free };
    }

    public void Setup(Action<int>? onChangeIndex) => this.onChangeIndex = onChangeIndex;
    /// <summary>
    /// Neither moves the content nor calls back.
    /// </summary>
    public void SetCurrentIndex(int index) => (currentIndex, isSnapping) = (index, false);

    public void SnapToIndex(int index)
    {
        // An empty list gives 0. The callback runs before the content arrives, even for an
        // unchanged index.
        currentIndex = Math.Clamp(index, 0, Math.Max(0, scrollRect!.content.children.Count - 1));
        var at = Content.anchoredPosition;
        targetPosition = isHorizontal ? new(value * currentIndex, at.Y) : new(at.X, -value * currentIndex);
        isSnapping = true;
        onChangeIndex?.Invoke(currentIndex);
    }

    public void SnapToClosest()
    {
        var children = scrollRect!.content.children;
        if (children.Count == 0) return;
        var middle = scrollRect.rect.OnScreen(0.5f, 0.5f)[Axis];
        SnapToIndex(children.Index().MinBy(entry => MathF.Abs(entry.Item.rect!.OnScreen(0.5f, 0.5f)[Axis] - middle)).Index);
    }

    public void OnStartDrag()
    {
        isSnapping = false;
        fromValue = Content.anchoredPosition[Axis];
    }

    public void OnEndDrag()
    {
        scrollRect!.StopMovement();
        // The sign makes positive mean backwards on both axes. Horizontally, -80 leads one item
        // on; 50 or less either way returns to the current one.
        var moved = (Content.anchoredPosition[Axis] - fromValue) * (isHorizontal ? 1 : -1);
        SnapToIndex(currentIndex + (moved > LeastDrag ? -1 : moved < -LeastDrag ? 1 : 0));
    }

    protected override void Frame()
    {
        if (!isSnapping) return;
        // Covers a share of the remaining distance: 20 × 0.016 s is 0.32. That alone would hardly
        // ever arrive exactly, hence the jump below 0.1.
        var at = Vector2.Lerp(Content.anchoredPosition, targetPosition, Math.Clamp(snapSpeed * Host.Current.delta, 0, 1));
        if (Vector2.Distance(at, targetPosition) < 0.1f) (at, isSnapping) = (targetPosition, false);
        Content.anchoredPosition = at;
    }
}
