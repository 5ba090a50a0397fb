using System.Numerics;

namespace Streetlore;

/// <summary>A row of a list. Its template bears the name of its class.</summary>
public abstract class ListItem : Behaviour
{
    public virtual void Show() => owner.SetActive(true);
}

/// <summary>
/// A list with a placeholder of fixed size for each entry. Only what is near the window of its scroll view has a row,
/// so that thousands cost no more than a dozen.
/// </summary>
public class QimListView : Behaviour
{
    public ScrollView? scrollRect;
    public SceneObject? content;
    public readonly List<ListItemContainer> listItemContainers = [];

    /// <summary>A place of this width has a line to itself, on a broad page too.</summary>
    public static float WholeLine => 2 * UIController.ScreenSize.X;

    string listItemName = "";
    float listItemWidth, listItemHeight;
    Action<int, SceneObject>? initItem;
    bool isShowAllItems;
    Tween? _move;

    protected override void Created()
    {
        scrollRect ??= owner.Get<ScrollView>();
        content ??= scrollRect!.content;
    }

    /// <summary>Keeps its ends clear of what the screen's own edges cover.</summary>
    public void Setup(bool withSafeAreaTop, bool withSafeAreaBottom)
        => SafeArea.Pad(content!.Get<LayoutGroup>(), withSafeAreaTop, withSafeAreaBottom);

    public void Show(int count, string templateName, float itemWidth, float itemHeight, Action<int, SceneObject> initItem,
        bool scrollToFront = true, bool removeAll = false)
    {
        (listItemName, listItemWidth, listItemHeight, this.initItem) = (templateName, itemWidth, itemHeight, initItem);
        UpdateListView(count, InitContainer, scrollToFront, removeAll);
    }

    public void UpdateListView(int count, Action<int> makeContainer, bool scrollToFront, bool removeAll = false)
    {
        var kept = removeAll ? 0 : count;
        while (listItemContainers.Count > kept)
        {
            listItemContainers[^1].Remove();
            listItemContainers.RemoveAt(listItemContainers.Count - 1);
        }
        Renumber();
        while (listItemContainers.Count < count) makeContainer(listItemContainers.Count);
        if (scrollToFront) scrollRect!.progress = 0;
        UpdateAllListItems();
    }

    public void InitContainer(int index)
        => listItemContainers.Add(AssetController.Instance.GetListItemContainer(
            index, scrollRect!, content!, listItemName, listItemWidth, listItemHeight, FillRow, isShowAllItems));

    /// <summary>A place for a row of a kind and size of its own.</summary>
    public ListItemContainer MakePlace(int index, string template, float width, float height, Action<int, SceneObject> fill)
        => AssetController.Instance.GetListItemContainer(index, scrollRect!, content!, template, width, height, fill,
            isShowAllItems: false);

    public void AddPlace(int index, string template, float width, float height, Action<int, SceneObject> fill)
        => listItemContainers.Add(MakePlace(index, template, width, height, fill));

    /// <summary>A place may be older than what the list shows now.</summary>
    void FillRow(int index, SceneObject row) => initItem!(index, row);

    public void InsertItem(int index, ListItemContainer container)
    {
        listItemContainers.Insert(index, container);
        container.owner.SetParent(content, index);
        Renumber();
    }

    void Renumber() { foreach (var (i, container) in listItemContainers.Index()) container.UpdateIndex(i); }

    public void ClearAllListItemContainer()
    {
        foreach (var container in listItemContainers) container.Remove();
        listItemContainers.Clear();
    }

    public void UpdateAllListItems() { foreach (var container in listItemContainers) container.UpdateListItem(); }
    public void SetShowAllItems(bool on) => isShowAllItems = on;

    // ---- places

    Vector2 Spacing => content!.Get<LayoutGroup>()?.spacing ?? default;

    public Vector2 GetItemPosition(int index)
    {
        var at = content!.rect!.anchoredPosition;
        return scrollRect!.horizontal ? new(-(listItemWidth + Spacing.X) * index, at.Y) : new(at.X, (listItemHeight + Spacing.Y) * index);
    }

    public void ScrollToIndex(int index, float seconds)
    {
        owner.Get<SnapToCenter>()?.SetCurrentIndex(index);
        scrollRect!.StopMovement();
        var (place, from, to) = (content!.rect!, content.rect!.anchoredPosition, GetItemPosition(index));
        _move?.Kill();
        _move = Tween.Run(owner, 0, 1, seconds, t => place.anchoredPosition = Vector2.Lerp(from, to, t));
    }

    public void JumpToIndex(int index)
    {
        owner.Get<SnapToCenter>()?.SetCurrentIndex(index);
        content!.rect!.anchoredPosition = GetItemPosition(index);
    }

    // ---- rows

    public T? GetListItem<T>(int index) where T : class
        => listItemContainers.ElementAtOrDefault(index) is { owner.active: true, item: { } row } ? row.Get<T>() : null;
    public List<T> GetActiveChildren<T>() where T : class
        => [.. listItemContainers.Where(container => container.item is { active: true })
            .Select(container => container.item!.Get<T>()).OfType<T>()];
}

/// <summary>The place of one entry. It takes a row when it comes near the window, and gives it back when it leaves.</summary>
public class ListItemContainer : Behaviour
{
    public int index { get; private set; }
    public SceneObject? item { get; private set; }
    public bool IsShowing => item is not null;

    string itemName = "";
    ScrollView scrollRect = null!;
    Action<int, SceneObject>? initItem;
    bool isShowAllItems;

    public void Setup(int index, ScrollView scroll, string template, float width, float height, Action<int, SceneObject> initItem,
        bool isShowAllItems)
    {
        (this.index, scrollRect, itemName, this.initItem, this.isShowAllItems) = (index, scroll, template, initItem, isShowAllItems);
        (rect.anchorMin, rect.anchorMax, rect.pivot) = (new(0, 1), new(0, 1), new(0, 1));
        UpdateSize(width, height);
    }

    public void UpdateSize(float width, float height) => rect.sizeDelta = new(width, height);
    public void UpdateIndex(int index) => this.index = index;

    protected override void Frame()
    {
        var near = isShowAllItems || IsNear();
        if (near && item is null)
        {
            item = AssetController.Instance.Get(itemName, owner);
            item.SetActive(true);
            UpdateListItem();
        }
        else if (!near && item is not null) Return();
    }

    /// <summary>Half a window above and below, a whole one to each side.</summary>
    bool IsNear()
    {
        var (window, size) = (scrollRect.rect, new Vector2(scrollRect.rect.width, scrollRect.rect.height));
        var unit = Canvas.Main?.pixelsPerUnit ?? 1;
        Vector2 low = rect.OnScreen(0, 0), high = rect.OnScreen(1, 1), from = window.OnScreen(0, 0), to = window.OnScreen(1, 1);
        size *= unit;
        return low.Y <= to.Y + size.Y / 2 && high.Y >= from.Y - size.Y / 2 && high.X > from.X - size.X && low.X < to.X + size.X;
    }

    public void UpdateListItem() { if (item is not null) initItem?.Invoke(index, item); }

    void Return()
    {
        var row = item!;
        item = null;
        AssetController.Instance.Remove(itemName, row);
    }

    public void Remove()
    {
        if (item is not null) Return();
        owner.SetActive(false);                             // it is there until the frame ends, and must neither take another row nor room
        owner.Destroy();
    }

    protected override void Destroyed() { if (item.IsAlive()) Return(); }
}

/// <summary>A row that can be folded to its heading.</summary>
public sealed class CollapseListItemContainer : ListItemContainer
{
    public float expandedHeight, collapsedHeight;

    public void Setup(int index, ScrollView scroll, string template, float width, float expandedHeight, float collapsedHeight,
        Action<int, SceneObject> initItem)
    {
        (this.expandedHeight, this.collapsedHeight) = (expandedHeight, collapsedHeight);
        Setup(index, scroll, template, width, expandedHeight, initItem, false);
    }

    public void Expand(Action? callback = null) => Fold(expandedHeight, callback);
    public void Collapse(Action? callback = null) => Fold(collapsedHeight, callback);
    void Fold(float height, Action? callback)
        => owner.GetOrAdd<UiObject>().DoSizeDelta(new(rect.width, height), 0.3f, null, Ease.InOutCubic, callback);
}
