using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>A row of a <see cref="CustomListView"/>, told its number and its record.</summary>
public abstract class CustomListViewItem : CustomUIObject
{
    public bool fullWidth = true;
    public int index { get; private set; }
    public float height { get; private set; } = -1;
    Action<CustomListViewItem, float>? onSizeChanged;

    public void Init(Action<CustomListViewItem, float> onSizeChanged) => this.onSizeChanged = onSizeChanged;

    public virtual void Show(int index, object data)
    {
        (this.index, height) = (index, -1);
        UpdateLayout(data);
        StartRoutine(CheckSize());
    }

    public virtual void RefreshData(object data)
    {
        UpdateLayout(data);
        StartRoutine(CheckSize());
    }

    public virtual void UpdateLayout(object data) { }

    IEnumerator CheckSize()
    {
        yield return null;
        var now = rect.height;
        if (height != -1 && height != now) onSizeChanged?.Invoke(this, now - height);
        height = now;
    }
}

/// <summary>
/// A list whose rows may have any height. A few more than fit stay alive; as it is scrolled, those that leave at one
/// end serve again at the other.
/// </summary>
public sealed class CustomListView : Behaviour
{
    const int Spare = 2;

    public CanvasRect? header, footer;
    public float spacing;

    readonly List<CustomListViewItem> items = [], inactiveItems = [];
    readonly List<float> _tops = [];                        // of every row that has ever been reached
    ScrollView? scrollRect;
    CustomListViewItem sampleItem = null!;
    IList? data;

    public IReadOnlyList<CustomListViewItem> GetAllActiveItems() => items;

    SceneObject ContentObject => scrollRect!.content;
    float Offset => ContentObject.rect!.anchoredPosition.Y;
    float Window => scrollRect!.rect.height;

    public void Init<T>(ScrollView scroll, List<T> data, CustomListViewItem sample)
    {
        Reset();
        if (scrollRect is null) scroll.moved += OnValueChanged;
        (scrollRect, sampleItem, this.data) = (scroll, sample, data);
        sample.owner.SetActive(false);
        scroll.progress = 0;
        if (owner.isActive) StartRoutine(Build());          // else an answer has come after its page was closed
    }

    public void RefreshData<T>(List<T> data) => Init(scrollRect!, data, sampleItem);

    public void Reset()
    {
        foreach (var item in items)
        {
            item.owner.SetActive(false);
            inactiveItems.Add(item);
        }
        items.Clear();
        _tops.Clear();
    }

    IEnumerator Build()
    {
        yield return null;
        _tops.Add(header?.height ?? 0);
        Fill();
    }

    public void OnValueChanged() { if (_tops.Count > 0) Fill(); }

    /// <summary>Rows from a little above the window to a little below it.</summary>
    void Fill()
    {
        while (items.Count > Spare + 1 && Bottom(items[Spare]) < Offset) Free(0);
        while (items.Count > Spare + 1 && Top(items[^(Spare + 1)]) > Offset + Window) Free(items.Count - 1);
        while (items.Count > 0 && items[0].index > 0 && (items.Count <= Spare || Top(items[Math.Min(Spare, items.Count - 1)]) > Offset)) Add(items[0].index - 1, 0);
        while (Next is var next && next < data!.Count && (items.Count <= Spare || Bottom(items[^(Spare + 1)]) < Offset + Window)) Add(next, items.Count);
        ContentObject.rect!.sizeDelta = new(ContentObject.rect.sizeDelta.X, _tops[^1] + (footer?.height ?? 0));
    }

    int Next => items.Count == 0 ? 0 : items[^1].index + 1;
    float Top(CustomListViewItem item) => _tops[item.index];
    float Bottom(CustomListViewItem item) => _tops[item.index + 1];

    void Free(int at)
    {
        items[at].owner.SetActive(false);
        inactiveItems.Add(items[at]);
        items.RemoveAt(at);
    }

    void Add(int index, int at)
    {
        CustomListViewItem item;
        if (inactiveItems.Count > 0)
        {
            item = inactiveItems[0];
            inactiveItems.RemoveAt(0);
        }
        else
        {
            item = sampleItem.owner.Clone(ContentObject).Get<CustomListViewItem>()!;
            item.Init(OnItemSizeChanged);
        }
        item.owner.SetActive(true);
        item.owner.scale = Vector3.One;
        item.Show(index, data![index]!);
        (item.rect.anchorMin, item.rect.anchorMax, item.rect.pivot) = (new(0, 1), new(item.fullWidth ? 1 : 0, 1), new(0, 1));
        if (item.fullWidth) item.rect.sizeDelta = new(0, item.rect.sizeDelta.Y);
        var height = item.rect.Measure();
        if (index + 1 == _tops.Count) _tops.Add(_tops[index] + height + spacing);
        item.rect.anchoredPosition = new(0, -_tops[index]);
        items.Insert(at, item);
    }

    /// <summary>A row has grown: what lies below it moves along.</summary>
    public void OnItemSizeChanged(CustomListViewItem item, float change)
    {
        for (var i = item.index + 1; i < _tops.Count; i++) _tops[i] += change;
        foreach (var below in items) below.rect.anchoredPosition = new(0, -_tops[below.index]);
        Fill();
    }
}

/// <summary>Choices one below the other.</summary>
public sealed class DropdownUI : BaseUI<DropdownUI>
{
    public DropdownListItem item = null!;
    public ScrollView scrollRect = null!;
    public CustomListView customListView = null!;
    public Text titleText = null!;
    Action<DropdownData>? callback;

    public void Show(string title, Action<DropdownData> callback, List<DropdownData> options)
    {
        Show(0.3f);
        (titleText.text, this.callback) = (title, callback);
        customListView.Init(scrollRect, options, item);
    }

    public void OnSelected(DropdownData option)
    {
        Hide(0.3f);
        callback?.Invoke(option);
    }
}

public sealed record DropdownData(string id, string text, bool isSelected = false, Align textAnchor = Align.Left);

public sealed class DropdownListItem : CustomListViewItem
{
    public Text text = null!;
    DropdownData? data;

    public override void UpdateLayout(object data)
    {
        this.data = (DropdownData)data;
        (text.text, text.align) = (this.data.text, this.data.textAnchor);
    }

    public void OnPress() => DropdownUI.Instance.OnSelected(data!);
}
