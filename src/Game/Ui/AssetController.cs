using System.Numerics;

namespace Streetlore;

/// <summary>Rows and other widgets by the name of their template. What one list gives back serves the next.</summary>
public sealed class AssetController : Behaviour
{
    static AssetController? _Instance;

    readonly Dictionary<string, Queue<SceneObject>> cachedAssets = [];

    /// <summary>Goes with its scene; the next one who asks gets a new one.</summary>
    public static AssetController Instance
        => _Instance.IsAlive() ? _Instance : _Instance = new SceneObject("AssetController").Add<AssetController>();

    /// <summary>A copy that fills its parent. One that was used before is still switched off.</summary>
    public SceneObject Get(string name, SceneObject parent)
    {
        SceneObject? copy = null;
        if (cachedAssets.TryGetValue(name, out var free))
            while (free.TryDequeue(out copy) && !copy.IsAlive()) { }
        if (copy is null) copy = Content.Current[name].Make(parent);
        else copy.SetParent(parent);
        copy.scale = Vector3.One;
        copy.rect!.Stretch();
        return copy;
    }

    public void Remove(string name, SceneObject copy)
    {
        if (!copy.IsAlive()) return;
        CustomRawImage.ReleaseAll(copy);
        if (!cachedAssets.TryGetValue(name, out var free)) cachedAssets[name] = free = [];
        if (free.Contains(copy)) return;
        free.Enqueue(copy);
        copy.SetActive(false);
        copy.SetParent(owner);
    }

    public void Release(string name)
    {
        if (!cachedAssets.Remove(name, out var free)) return;
        foreach (var copy in free) ObjectExtensions.Destroy(copy);
    }

    public ListItemContainer GetListItemContainer(int index, ScrollView scroll, SceneObject parent, string itemName, float width,
        float height, Action<int, SceneObject> initItem, bool isShowAllItems)
    {
        var container = new SceneObject("ListItemContainer", parent).Add<ListItemContainer>();
        container.Setup(index, scroll, itemName, width, height, initItem, isShowAllItems);
        return container;
    }

    /// <summary>One that cuts its row off where it folds.</summary>
    public CollapseListItemContainer GetCollapseListItemContainer(int index, ScrollView scroll, SceneObject parent, string itemName,
        float width, float expandedHeight, float collapsedHeight, Action<int, SceneObject> initItem)
    {
        var container = new SceneObject("CollapseListItemContainer", parent).Add<CollapseListItemContainer>();
        container.Setup(index, scroll, itemName, width, expandedHeight, collapsedHeight, initItem);
        container.owner.Add<Mask>();
        return container;
    }
}
