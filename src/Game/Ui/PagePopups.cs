namespace Streetlore;

/// <summary>Pictures with a few words each, to be leafed through.</summary>
public sealed class SlidableImageTextPopupUI : BaseUI<SlidableImageTextPopupUI>
{
    public List<SlidableImageTextPopupListItem> items = [];
    public List<Image> dots = [];
    public ScrollView scrollSnap = null!;
    public int count { get; private set; }
    public int index { get; private set; }

    public void Show(List<string?> images, List<string> texts)
    {
        Show(0.3f);
        (count, index) = (images.Count, 0);
        WidgetList.Show(items, images.Zip(texts).ToList(), (item, page) => item.Show(page.First, page.Second));
        WidgetList.Show(dots, count > 1 ? images : [], (_, _) => { });
        UpdateDots();
    }

    void UpdateDots() { foreach (var (i, dot) in dots.Index()) dot.owner.Wear(i == index ? "dot-current" : "dot"); }

    public void OnScroll(float position)
    {
        var page = Math.Clamp((int)MathF.Round(position * (count - 1)), 0, Math.Max(0, count - 1));
        if (page == index) return;
        index = page;
        UpdateDots();
    }
}

public sealed class SlidableImageTextPopupListItem : Behaviour
{
    public CustomRawImage image = null!;
    public Text text = null!;

    public void Show(string? address, string words)
    {
        owner.SetActive(true);
        image.owner.SetActive(address.NotEmpty());
        image.SetAddressImage(address);
        text.text = words;
    }
}

/// <summary>A page of the web. Here it opens beside the game, in the browser that the player knows.</summary>
public sealed class WebviewUI : BaseUI<WebviewUI>
{
    public Text addressText = null!;
    string? url;

    public void Show(string? url)
    {
        this.url = url;
        Show(0.3f);
        addressText.text = Uri.TryCreate(url, UriKind.Absolute, out var page) ? page.Host : "";
    }

    public void OnPressOpen()
    {
        Common.OpenUrl(url);
        Hide(0.3f);
    }
}
