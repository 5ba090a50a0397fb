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
/// end serve again at the other. How long it is shows as one goes. On a broad page two rows lie beside each other.
/// </summary>
public sealed class CustomListView : Behaviour
{
    const int Spare = 2;

    public CanvasRect? header, footer;
    public float spacing;
    /// <summary>So much closer are rows that lie beside each other: else their margins are a gap in what they show.</summary>
    public float closer;

    readonly List<CustomListViewItem> items = [], inactiveItems = [];
    readonly List<float> _tops = [];                        // of every line that has ever been reached, and where the last one ends
    int _columns = 1;
    ScrollView? scrollRect;
    CustomListViewItem sampleItem = null!;
    IList? data;

    public float footerHeight { get; private set; }
    /// <summary>From the start of the header to the end of the last row that is there, and the footer.</summary>
    public float contentHeight => _tops.Count == 0 ? 0 : _tops[items.Count == 0 ? 0 : LineOf(items[^1]) + 1] + footerHeight;

    public List<CustomListViewItem> GetAllActiveItems() => [.. items];
    public List<CustomListViewItem> GetAllInactiveItems() => [.. inactiveItems];
    public List<CustomListViewItem> GetAllItems() => [.. items, .. inactiveItems];

    CanvasRect Content => scrollRect!.content.rect!;
    float Offset => Content.anchoredPosition.Y;
    float Window => scrollRect!.rect.height;

    public void Init<T>(ScrollView scroll, List<T> data, CustomListViewItem sample)
    {
        if (scrollRect is null) scroll.onValueChanged += OnValueChanged;
        (scrollRect, sampleItem) = (scroll, sample);
        sample.owner.SetActive(false);
        scroll.progress = 0;
        RefreshData(data);
    }

    /// <summary>Other records in the same list, which stays where it is.</summary>
    public void RefreshData<T>(List<T> data)
    {
        Reset();
        this.data = data;
        if (isOn) Build();
    }

    public void Reset()
    {
        Free();
        _tops.Clear();
        footerHeight = 0;
    }

    /// <summary>An answer may have come while its page was closed.</summary>
    protected override void Enabled() { if (data is not null && _tops.Count == 0) Build(); }

    int ColumnsNow => Canvas.Main is { } canvas ? Math.Max(1, (int)(scrollRect!.rect.width / canvas.units + 0.01f)) : 1;

    /// <summary>The window may be wider or narrower now.</summary>
    protected override void Frame()
    {
        if (_tops.Count == 0 || _columns == ColumnsNow) return;
        var above = Above;
        Reset();
        Build();
        if (above is { } records) GoTo(records / _columns);
    }

    /// <summary>How many records lie above the window; none is told while the header can be seen.</summary>
    float? Above
    {
        get
        {
            if (_tops.Count < 2 || Offset <= _tops[0]) return null;
            var line = AtOffset() / _columns;
            return (line + Math.Clamp((Offset - _tops[line]) / (_tops[line + 1] - _tops[line]), 0, 1)) * _columns;
        }
    }

    /// <summary>Step by step, since nobody knows how high the rows are that have not been there yet.</summary>
    void GoTo(float line)
    {
        for (var known = 1; known < _tops.Count;)
        {
            known = _tops.Count;
            var whole = Math.Min((int)line, known - 2);
            var top = float.Lerp(_tops[whole], _tops[whole + 1], MathF.Min(1, line - whole));
            Content.anchoredPosition = Content.anchoredPosition with { Y = Math.Clamp(top, 0, MathF.Max(0, contentHeight - Window)) };
            Fill();
        }
    }

    void Build()
    {
        scrollRect!.rect.LayOutNow();                       // its window may be new
        _columns = ColumnsNow;
        AddHeader();
        AddFooter();
        Fill();
    }

    public void AddHeader()
    {
        _tops.Add(header?.height ?? 0);
        FitContent();
    }

    public void AddFooter()
    {
        footerHeight = footer?.height ?? 0;
        FitContent();
    }

    void FitContent() => Content.sizeDelta = new(Content.sizeDelta.X, contentHeight);

    public void OnValueChanged(Vector2 position) { if (_tops.Count > 0) Fill(); }

    /// <summary>Rows from a little above the window to a little below it, however far it has gone at once.</summary>
    void Fill()
    {
        var spare = Spare * _columns;
        if (items.Count > 0 && (Top(items[0]) > Offset + Window || Bottom(items[^1]) < Offset)) Free();
        while (items.Count > spare + 1 && Bottom(items[spare + 1]) < Offset) RemoveFirstItem();
        while (items.Count > spare && Top(items[^(spare + 1)]) > Offset + Window) RemoveLastItem();
        while (items.Count > 0 && Top(items[Math.Min(spare, items.Count - 1)]) > Offset && AddItem(toBottom: false)) { }
        while ((items.Count <= spare || Bottom(items[^(spare + 1)]) < Offset + Window) && AddItem(toBottom: true)) { }
    }

    int LineOf(CustomListViewItem item) => item.index / _columns;
    float Top(CustomListViewItem item) => _tops[LineOf(item)];
    float Bottom(CustomListViewItem item) => _tops[LineOf(item) + 1];

    public void RemoveFirstItem() => Free(0);

    public void RemoveLastItem()
    {
        Free(items.Count - 1);
        FitContent();
    }

    void Free() { while (items.Count > 0) Free(items.Count - 1); }

    void Free(int at)
    {
        CustomRawImage.ReleaseAll(items[at].owner);         // it serves another record next
        items[at].owner.SetActive(false);
        inactiveItems.Add(items[at]);
        items.RemoveAt(at);
    }

    /// <summary>False where there is no further record.</summary>
    public bool AddItem(bool toBottom)
    {
        var index = items.Count == 0 ? AtOffset() : toBottom ? items[^1].index + 1 : items[0].index - 1;
        if (index < 0 || index >= data!.Count) return false;
        var item = Take();
        item.owner.SetActive(true);
        item.owner.scale = Vector3.One;
        item.Show(index, data[index]!);
        float column = index % _columns, left = column / _columns, right = item.fullWidth ? left + 1f / _columns : left;
        (item.rect.anchorMin, item.rect.anchorMax, item.rect.pivot) = (new(left, 1), new(right, 1), new(0, 1));
        if (item.fullWidth) item.rect.sizeDelta = new(closer * (_columns - 1) / _columns, item.rect.sizeDelta.Y);
        item.rect.Measure();
        items.Insert(toBottom ? items.Count : 0, item);
        var line = LineOf(item);
        if (line + 1 == _tops.Count) _tops.Add(_tops[line] + item.rect.height + spacing);
        else FitLine(line);                                 // it has another height than the last time, or than its neighbour
        item.rect.anchoredPosition = new(-closer * left, -_tops[line]);
        FitContent();
        return true;
    }

    /// <summary>The row with which the window begins, as far as that is known.</summary>
    int AtOffset() => Math.Clamp(_tops.FindLastIndex(top => top <= Offset), 0, Math.Max(0, _tops.Count - 2)) * _columns;

    /// <summary>One that has served before, else a new copy.</summary>
    CustomListViewItem Take()
    {
        if (inactiveItems.Count > 0)
        {
            var free = inactiveItems[0];
            inactiveItems.RemoveAt(0);
            return free;
        }
        var item = sampleItem.owner.Clone(Content.owner).Get<CustomListViewItem>()!;
        item.Init(OnItemSizeChanged);
        return item;
    }

    /// <summary>A row has grown: what lies below it moves along.</summary>
    public void OnItemSizeChanged(CustomListViewItem item, float change)
    {
        FitLine(LineOf(item));
        FitContent();
        Fill();
    }

    /// <summary>A line is as high as its highest row.</summary>
    void FitLine(int line)
    {
        var (there, height) = (0, 0f);
        foreach (var item in items)
            if (LineOf(item) == line) (there, height) = (there + 1, MathF.Max(height, item.rect.height));
        var change = _tops[line] + height + spacing - _tops[line + 1];
        var isWhole = there == Math.Min(_columns, data!.Count - line * _columns);
        if (change == 0 || change < 0 && !isWhole) return;              // a higher neighbour may still come back
        for (var i = line + 1; i < _tops.Count; i++) _tops[i] += change;
        foreach (var below in items) below.rect.anchoredPosition = below.rect.anchoredPosition with { Y = -_tops[LineOf(below)] };
    }
}
