/*
 * Provides four kinds of tab bar, each with a marker that moves to the chosen tab. A screen passes
 * its records or texts to Show, which fills the items through WidgetList and hands each one the
 * bar's own press handler. A pressed item calls that handler, and the bar then moves its marker
 * and calls the screen's callback; Show itself does not call it. The bars differ in how they place
 * the marker: by position, by shares of the bar's width through TabMarks.Span, or by measuring the
 * tab on the screen.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>Texts with counts, and a marker that slides to the pressed one.</summary>
public class QimTabBar : Behaviour
{
    public List<QimTabItem> items = [];
    List<QimTabItemData> data = [];

    public void Show(List<QimTabItemData> records)
    {
        data = records;
        owner.SetActive(true);
        WidgetList.Show(items, records, (item, record) => item.Show(record, OnPressItem));
    }

    /// <summary>
    /// Takes the index that the record carries, which need not be its place in the list, so the
    /// place is looked up first. The callback gets the record's index, not the place.
    /// </summary>
    public void OnPressItem(int index)
    {
        var position = data.FindIndex(record => record.index == index);
        // The marker is the ground of the first item, moved by whole tab widths: in a bar 400 wide
        // with four records, place 2 puts it at 200.
        if (items.Count > 0 && items[0].bgImage is { } marker)
            marker.GetOrAdd<UiObject>().DoMove(new(rect.width / data.Count * position, 0), 0.25f, null, Ease.InOutCubic);
        if (position >= 0) data[position].onPress?.Invoke(index);
    }
}

public sealed record QimTabItemData(int index, string title, Action<int>? onPress, int dotNumber = -1);

public class QimTabItem : Behaviour
{
    public SceneObject? bgImage, dotGO;
    public Text titleText = null!;
    public Text? dotText;
    int index;
    Action<int>? onPress;

    public void Show(QimTabItemData data, Action<int> onPress)
    {
        (index, this.onPress) = (data.index, onPress);
        owner.SetActive(true);
        titleText.text = data.title;
        // Zero and the default of -1 both mean no dot.
        dotGO?.SetActive(data.dotNumber > 0);
        if (dotText is not null && data.dotNumber > 0) dotText.text = $"{data.dotNumber}";
        // Only the record with index 0 shows its ground. The bar slides the ground of its first
        // item, so the first record needs index 0 for the marker to be seen.
        bgImage?.SetActive(index == 0);
    }

    public void OnPress() => onPress?.Invoke(index);
}

static class TabMarks
{
    /// <summary>In shares of the bar, which becomes broader with its page.</summary>
    public static void Span(this CanvasRect mark, float left, float right)
        => (mark.anchorMin, mark.anchorMax) = (mark.anchorMin with { X = left }, mark.anchorMax with { X = right });
}

/// <summary>Icons of equal width across the screen, with a ground that slides.</summary>
public class QimTabBar2 : Behaviour
{
    public List<QimTabItem2> items = [];
    public CanvasRect tabBg = null!;
    List<QimTabBar2Data> tabData = [];
    public int currentIndex { get; private set; }

    /// <summary>
    /// At least 1, so that widths and shares can be divided by it before there are records.
    /// </summary>
    int Count => Math.Max(1, tabData.Count);

    public void Show(List<QimTabBar2Data> records)
    {
        tabData = records;
        // The items get their width from this rect, so it must be laid out before they are filled.
        rect.LayOutNow();
        var index = 0;
        WidgetList.Show(items, records, (item, record) => item.Show(index++, rect.width / Count, record, OnPress));
        // The chosen index is kept from before, and the ground jumps there without a tween.
        PutGround(currentIndex);
        Recolour();
    }

    /// <summary>
    /// The place may lie between two tabs while it slides: with four tabs, 1.5 spans from 0.375 to
    /// 0.625.
    /// </summary>
    void PutGround(float place) => tabBg.Span(place / Count, (place + 1) / Count);
    void Recolour() { foreach (var (i, item) in items.Index()) item.SetCurrnet(i == currentIndex); }

    public void OnPress(int index)
    {
        if (index == currentIndex) return;
        currentIndex = index;
        Recolour();
        // Multiplying the left anchor by Count undoes PutGround's division and gives the place
        // where the ground is now.
        Tween.Run(owner, tabBg.anchorMin.X * Count, index, 0.3f, PutGround);
        tabData[index].onPress?.Invoke();
    }
}

public sealed record QimTabBar2Data(string title, string icon, Action? onPress);

public class QimTabItem2 : Behaviour
{
    public Text titleText = null!;
    public Image iconImage = null!;
    int index;
    Action<int>? onPress;

    public void Show(int index, float width, QimTabBar2Data data, Action<int> onPress)
    {
        (this.index, this.onPress) = (index, onPress);
        owner.SetActive(true);
        rect.sizeDelta = new(width, rect.sizeDelta.Y);
        titleText.text = data.title.Tr();
        iconImage.picture = Content.Current.Picture(data.icon);
    }

    /// <summary>
    /// The same two blues as V2PrimaryV2 and V2PrimaryColor in QimColors, but written out here, so
    /// a change to the palette does not reach them.
    /// </summary>
    public void SetCurrnet(bool isCurrent) => titleText.color = iconImage.color = isCurrent ? new(23, 97, 128) : new(38, 125, 161);
    public void OnPress() => onPress?.Invoke(index);
}

/// <summary>Texts over a line that moves.</summary>
public class QimTabBar3 : Behaviour
{
    public List<QimTabItem3> items = [];
    public CanvasRect? line;
    public int currentIndex { get; private set; }
    /// <summary>
    /// False while the line is sliding, which makes OnPressItem ignore presses until it arrives.
    /// </summary>
    bool canPressTab = true;
    Tween? _move;
    List<Data> data = [];

    public sealed record Data(string title, Action? onPress, string textActiveColor = "176180", string textInactiveColor = "333333",
        bool textActiveBold = true);

    public void Show(List<Data> records)
    {
        data = records;
        currentIndex = Math.Clamp(currentIndex, 0, Math.Max(0, records.Count - 1));         // there may be fewer than before
        var index = 0;
        WidgetList.Show(items, records, (item, record) => item.Show(record, OnPressItem, index++ == currentIndex));
        // UpdateLine measures the tab's width and place on the screen, so it is put off until
        // after the items have been filled.
        Common.Delay(10, () => UpdateLine(false));
    }

    /// <summary>
    /// Goes back to the first tab at once, without calling its onPress.
    /// </summary>
    public void Reset()
    {
        currentIndex = 0;
        foreach (var (i, item) in items.Index()) item.SetCurrent(i == 0);
        UpdateLine(false);
    }

    public void OnPressItem(QimTabItem3 item)
    {
        var index = items.IndexOf(item);
        if (!canPressTab || index < 0 || index == currentIndex) return;
        currentIndex = index;
        foreach (var (i, tab) in items.Index()) tab.SetCurrent(i == index);
        UpdateLine(true);
        data[index].onPress?.Invoke();
    }

    public void UpdateLine(bool withAnimation)
    {
        if (line is null || items.ElementAtOrDefault(currentIndex) is not { } tab) return;
        var unit = Canvas.Main?.pixelsPerUnit ?? 1;
        // Distance between the middles of tab and bar, turned from pixels into canvas units:
        // middles at 540 and 360 with 2 pixels per unit give 90.
        float width = tab.rect.width, x = (tab.rect.OnScreen(0.5f, 0).X - rect.OnScreen(0.5f, 0).X) / unit;
        var (fromWidth, fromX, y) = (line.sizeDelta.X, line.anchoredPosition.X, line.anchoredPosition.Y);
        void Put(float t)
            => (line.sizeDelta, line.anchoredPosition) = (new(fromWidth + (width - fromWidth) * t, line.sizeDelta.Y),
                new(fromX + (x - fromX) * t, y));
        _move?.Kill();
        // A jump frees the tabs here, as it may have killed the slide whose end would have done
        // so.
        canPressTab = !withAnimation;
        if (withAnimation) _move = Tween.Run(owner, 0, 1, 0.3f, Put, Ease.OutQuad, () => canPressTab = true);
        else Put(1);
    }
}

public class QimTabItem3 : Behaviour
{
    public Text titleText = null!;
    QimTabBar3.Data data = null!;
    Action<QimTabItem3>? onPress;

    public void Show(QimTabBar3.Data data, Action<QimTabItem3> onPress, bool isCurrent)
    {
        (this.data, this.onPress) = (data, onPress);
        owner.SetActive(true);
        titleText.text = data.title;
        SetCurrent(isCurrent);
    }

    /// <summary>
    /// Reads data, so Show must store the record before it calls this.
    /// </summary>
    public void SetCurrent(bool isCurrent)
    {
        titleText.color = (isCurrent ? data.textActiveColor : data.textInactiveColor).HexToColor();
        titleText.bold = isCurrent && data.textActiveBold;
    }

    public void OnPress() => onPress?.Invoke(this);
}

/// <summary>Texts with a highlighted copy and a pointer below.</summary>
public class CustomTabBar : Behaviour
{
    public List<CustomTabBarItem> items = [];
    public CanvasRect? indicator;
    Action<int>? onPress;
    public int currentIndex { get; private set; }

    public void Show(List<string> texts, Action<int>? onPress, int defaultIndex = 0)
    {
        (this.onPress, currentIndex) = (onPress, defaultIndex);
        var index = 0;
        WidgetList.Show(items, texts, (item, text) => item.Show(index++, text, OnPress));
        Mark();
        Point(0);
    }

    void Mark() { foreach (var (i, tab) in items.Index()) tab.owner.Wear(i == currentIndex ? "line-tab-current" : "line-tab"); }

    /// <summary>
    /// Counts the active items, so it must run after Show has filled them. The pointer goes to the
    /// middle of its tab: index 1 of four gives 1.5 / 4 = 0.375.
    /// </summary>
    void Point(float seconds)
    {
        if (indicator is null) return;
        var middle = (currentIndex + 0.5f) / items.Count(tab => tab.owner.active);
        if (seconds == 0) indicator.Span(middle, middle);
        else Tween.Run(owner, indicator.anchorMin.X, middle, seconds, at => indicator.Span(at, at));
    }

    public void OnPress(int index)
    {
        if (index == currentIndex) return;
        currentIndex = index;
        Mark();
        onPress?.Invoke(index);
        // Comes after the callback, so the pointer follows currentIndex and the number of active
        // tabs as the callback leaves them.
        Point(0.3f);
    }
}

public class CustomTabBarItem : Behaviour
{
    public Text text = null!;
    public Text? currentText, dotText;
    public SceneObject? dotGroup;
    int index;
    Action<int>? onPress;

    public void Show(int index, string title, Action<int> onPress)
    {
        (this.index, this.onPress) = (index, onPress);
        owner.SetActive(true);
        text.text = title;
        if (currentText is not null) currentText.text = title;
        // Filling an item hides its dot, so SetDot has to be called after Show.
        dotGroup?.SetActive(false);
    }

    void Fade(float to)
    {
        if (currentText is { } highlighted) highlighted.owner.GetOrAdd<UiObject>().DoFade(to, 0.3f);
    }

    /// <summary>
    /// Fades in the highlighted copy of the text and does not switch the object itself on. Without
    /// such a copy nothing happens.
    /// </summary>
    public void SetActive() => Fade(1);
    public void SetInactive() => Fade(0);

    public void SetDot(int number)
    {
        // Zero or less hides the dot, though the number is still written to its text.
        dotGroup?.SetActive(number > 0);
        if (dotText is not null) dotText.text = $"{number}";
    }

    public void OnPress() => onPress?.Invoke(index);
}
