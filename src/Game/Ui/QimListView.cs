using System.Numerics;

namespace Streetlore;

/// <summary>
/// A list whose length costs next to nothing: each entry has an empty container of the right size, and only those
/// near the visible part hold a row.
/// </summary>
public sealed class QimListView : Behaviour
{
    public ScrollView scrollRect = null!;
    public CanvasRect content = null!;

    readonly List<ListItemContainer> _containers = [];
    readonly Stack<SceneObject> _spare = [];

    public Template row { get; private set; } = null!;
    public Action<int, SceneObject> initItem { get; private set; } = null!;

    public void Show(int count, Template row, float width, float height, Action<int, SceneObject> initItem)
    {
        (this.row, this.initItem) = (row, initItem);
        for (var i = _containers.Count; i < count; i++)
        {
            var container = new SceneObject("ListItemContainer", scrollRect.content);
            container.rect!.anchorMin = container.rect.anchorMax = new Vector2(0.5f, 1);
            container.rect.sizeDelta = new Vector2(width, height);
            _containers.Add(container.Add<ListItemContainer>());
            _containers[i].Setup(this, i);
        }
    }

    public int alive => _containers.Count(container => container.item is not null);

    internal SceneObject Take(SceneObject container)
    {
        if (!_spare.TryPop(out var item)) return row.Make(container);
        item.SetParent(container);
        item.SetActive(true);
        return item;
    }

    internal void GiveBack(SceneObject item)
    {
        item.SetActive(false);
        _spare.Push(item);
    }
}

/// <summary>Keeps the place of one entry and asks for its row while it is near the visible part.</summary>
public sealed class ListItemContainer : Behaviour
{
    QimListView _list = null!;
    int _index;

    public SceneObject? item { get; private set; }

    public void Setup(QimListView list, int index) => (_list, _index) = (list, index);

    protected override void Frame()
    {
        var view = _list.scrollRect.rect;
        float bottom = view.OnScreen(0, 0).Y, top = view.OnScreen(0, 1).Y, margin = (top - bottom) / 2;
        var isNear = rect.OnScreen(0, 0).Y <= top + margin && rect.OnScreen(0, 1).Y >= bottom - margin;
        if (isNear == item is not null) return;
        if (isNear)
        {
            item = _list.Take(owner);
            item.rect!.Stretch();
            _list.initItem(_index, item);
        }
        else
        {
            _list.GiveBack(item!);
            item = null;
        }
    }
}
