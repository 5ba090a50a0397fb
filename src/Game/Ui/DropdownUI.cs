/*
 * Shows a titled list of options in a panel no higher than they need, and hands the picked one to
 * the caller. A pressed row passes its record to the single dropdown instance, which hides and
 * then calls back.
 */
namespace Streetlore;

/// <summary>Choices one below the other.</summary>
public sealed class DropdownUI : BaseUI<DropdownUI>
{
    const float MostHeight = 420;

    public DropdownListItem item = null!;
    public ScrollView scrollRect = null!;
    public CustomListView customListView = null!;
    public Text titleText = null!;
    public CanvasRect panel = null!;
    Action<DropdownData>? callback;

    public void Show(string title, Action<DropdownData> callback, List<DropdownData> options)
    {
        Show(0.3f);
        (titleText.text, this.callback) = (title, callback);
        // Full height first, so that the list fills and measures its rows in the largest window.
        // If that window is 380 high and the rows take 150, the 230 left over come off: 420
        // becomes 190. Longer lists leave nothing over and scroll.
        panel.SetHeight(MostHeight);
        customListView.Init(scrollRect, options, item);
        // a few options need no whole panel
        panel.SetHeight(MostHeight - MathF.Max(0, scrollRect.rect.height - customListView.contentHeight));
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
    public SceneObject tick = null!;
    DropdownData? data;

    /// <summary>
    /// Rows are reused while scrolling, so everything an option can change is set each time, and
    /// OnPress reports the record shown last.
    /// </summary>
    public override void UpdateLayout(object data)
    {
        this.data = (DropdownData)data;
        text.text = this.data.text;
        text.align = this.data.textAnchor;
        text.bold = this.data.isSelected;
        tick.SetActive(this.data.isSelected);
    }

    public void OnPress() => DropdownUI.Instance.OnSelected(data!);
}
