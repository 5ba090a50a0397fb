/*
 * Shows pairs of picture and words as pages in a scroll view, with a dot for each page. Show fills
 * the pages and goes back to the first; from then on OnScroll follows the position and redraws the
 * dots when the page changes.
 */
namespace Streetlore;

/// <summary>Pictures with a few words each, to be leafed through.</summary>
public sealed class SlidableImageTextPopupUI : BaseUI<SlidableImageTextPopupUI>
{
    public ScrollView scrollSnap = null!;
    public SlidableImageTextPopupListItem template = null!;
    public List<ListDot> dots = [];
    List<SlidableImageTextPopupListItem> _pages = [];
    public int count { get; private set; }
    public int index { get; private set; }

    public void Show(List<string?> images, List<string> texts)
    {
        Show(0.3f);
        (count, index) = (images.Count, 0);
        // The template serves as the first page itself, and the list is kept for later Shows.
        if (_pages.Count == 0) _pages = [template];
        // Zip ends with the shorter list while count follows the images alone, so both lists need
        // the same length.
        WidgetList.Show(_pages, [.. images.Zip(texts)], (page, data) => page.Show(data.First, data.Second));
        scrollSnap.progress = 0;
        UpdateDots();
    }

    /// <summary>A single page needs none.</summary>
    void UpdateDots()
    {
        var current = 0;
        // The counter numbers the dots in the order they are filled: with 3 pages and index 1, the
        // second is the current one.
        WidgetList.Show(dots, new int[count > 1 ? count : 0], (dot, _) => dot.SetIsCurrent(current++ == index));
    }

    public void OnScroll(float position)
    {
        // With 5 pages, 0.6 gives 2.4 and so page 2. With none, the upper bound stays 0, as Clamp
        // throws when it lies below the lower.
        var page = Math.Clamp((int)MathF.Round(position * (count - 1)), 0, Math.Max(0, count - 1));
        if (page == index) return;
        index = page;
        UpdateDots();
    }
}

public sealed class SlidableImageTextPopupListItem : CustomListViewItem
{
    /// <summary>In a box of its own, which gives its room to the words where there is no picture.</summary>
    public CustomRawImage image = null!;
    public Text descriptionText = null!;

    public void Show(string? imageUrl, string text)
    {
        owner.SetActive(true);
        image.owner.parent!.SetActive(imageUrl.NotEmpty());
        if (imageUrl.NotEmpty()) image.SetImageUrl(imageUrl);
        descriptionText.text = text;
        StartRoutine(RefreshContentFitters());
    }

    System.Collections.IEnumerator RefreshContentFitters()
    {
        // Waits a frame, so that the fitting comes after the new words and the switched picture
        // box.
        yield return null;
        rect.RefreshContentFitter();
    }
}
