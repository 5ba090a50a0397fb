namespace Streetlore;

/// <summary>
/// A list of rows of several kinds, asked for by their numbers. Rows serve again when the list changes; the one in the template is
/// the first of its kind.
/// </summary>
public sealed class LoopListView : Behaviour
{
    public SceneObject content = null!;
    /// <summary>One row of each kind, told apart by their names.</summary>
    public List<SceneObject> itemTemplates = [];

    readonly Dictionary<string, List<SceneObject>> _rows = [], _free = [];
    Func<LoopListView, int, SceneObject?> onGetItemByIndex = null!;

    public int itemTotalCount { get; private set; }

    public void InitListView(int itemTotalCount, Func<LoopListView, int, SceneObject?> onGetItemByIndex)
    {
        (this.itemTotalCount, this.onGetItemByIndex) = (itemTotalCount, onGetItemByIndex);
        foreach (var template in itemTemplates) _rows[template.name] = [template];
        RefreshAllShownItem();
    }

    /// <summary>It stays where it is scrolled to.</summary>
    public void SetListItemCount(int itemCount)
    {
        itemTotalCount = itemCount;
        RefreshAllShownItem();
    }

    public void RefreshAllShownItem()
    {
        foreach (var (name, rows) in _rows)
        {
            _free[name] = [.. rows];
            foreach (var row in rows) row.SetActive(false);
        }
        for (var i = 0; i < itemTotalCount; i++) onGetItemByIndex(this, i)?.SetParent(content, i);
    }

    /// <summary>A row of that kind, ready to be filled.</summary>
    public SceneObject NewListViewItem(string name)
    {
        if (_free[name] is { Count: > 0 } free)
        {
            var row = free[0];
            free.RemoveAt(0);
            row.SetActive(true);
            return row;
        }
        var copy = _rows[name][0].Clone();
        _rows[name].Add(copy);
        copy.SetActive(true);
        return copy;
    }
}
