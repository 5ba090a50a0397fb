namespace Streetlore;

// Lists of equal widgets.
partial class CustomExtensions
{
    /// <summary>Grows by copies of its first widget, and never shrinks.</summary>
    public static void EnsureListHaveEnoughItems<T>(this List<T> list, int count) where T : Behaviour => WidgetList.Grow(list, count);

    /// <summary>Hides all from an index on; -1 hides all.</summary>
    public static void HideAllListItems<T>(this List<T> list, int count = -1) where T : Behaviour
    {
        for (var i = Math.Max(0, count); i < list.Count; i++) list[i].owner.SetActive(false);
    }

    public static void ClearAllListItemContainer(this CanvasRect rect, int keepCount)
    {
        var children = rect.owner.children;
        for (var i = children.Count - 1; i >= Math.Max(0, keepCount); i--) children[i].Get<ListItemContainer>()?.Remove();
    }
}
