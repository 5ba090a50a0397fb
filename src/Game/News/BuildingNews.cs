/*
 * Shows which houses of the town are looked after and by whom, as a list and as a page for one
 * house. The list first paints what the model already holds, then asks the model again and
 * repaints when the reply calls back. The first entry goes into the large widgets at the top and
 * the rest become rows, both through the same Fill. Presses hand the stored entry to Common. The
 * detail page keeps its house, page and button choice from Show, and its press, scroll and dot
 * methods read them, so Show has to come first.
 */
namespace Streetlore;

/// <summary>The houses of the town and those who look after them: the newest large, the others below.</summary>
public sealed class BuildingNewsUI : BaseUI<BuildingNewsUI>
{
    public BuildingNewsListItem item = null!;
    public ScrollView scrollRect = null!;
    public CustomListView customListView = null!;
    public CustomRawImage image = null!, ownerImage = null!;
    public Text titleText = null!, typeText = null!, dateText = null!;
    public SceneObject liveButton = null!;
    /// <summary>
    /// Stays null until a list with entries has been painted, and presses on the header do nothing
    /// until then.
    /// </summary>
    mBuildingNews? headerBuildingNews;

    static ViewModel Model => ViewModel.Instance;

    public override void Show(float sec)
    {
        base.Show(sec);
        UpdateList();
        // Covers the page only when nothing could be painted above; otherwise the older list stays
        // readable while the request runs.
        if (Model.buildingNews is not { Count: > 0 }) LoadingUI.Instance.Show(0.3f);
        Model.GetBuildingNews(_ =>
        {
            LoadingUI.Here?.Hide(0.3f);
            // The page may be gone by the time the reply comes, and its widgets with it.
            if (this.IsAlive()) UpdateList();
        });
    }

    public void UpdateList()
    {
        // A copy, because RemoveAt below would otherwise take the first house out of the model's
        // own list at each repaint. Of three houses, one goes to the header and two become rows.
        var rest = Model.buildingNews?.ToList() ?? [];
        scrollRect.owner.SetActive(rest.Count > 0);
        // An empty list only hides the scroll view; header and rows keep what they had.
        if (rest.Count == 0) return;
        headerBuildingNews = rest[0];
        rest.RemoveAt(0);
        BuildingNewsListItem.Fill(headerBuildingNews, image, ownerImage, titleText, typeText, dateText, liveButton);
        customListView.Init(scrollRect, rest, item);
    }

    public void OnPressFirstNews() { if (headerBuildingNews is { } first) Common.ShowBuildingNewsDetail(first, true); }
    public void OnPressFirstNewsLiveButton() { if (headerBuildingNews is { } first) Common.OnPressNewsLiveButton(first); }
}

public sealed class BuildingNewsListItem : CustomListViewItem
{
    public CustomRawImage image = null!, ownerImage = null!;
    public Text titleText = null!, typeText = null!, dateText = null!;
    public SceneObject liveButton = null!;
    mBuildingNews data = null!;

    /// <summary>
    /// Keeps the entry for the press handlers, so a row must have been laid out before it can be
    /// pressed.
    /// </summary>
    public override void UpdateLayout(object data)
        => Fill(this.data = (mBuildingNews)data, image, ownerImage, titleText, typeText, dateText, liveButton);

    /// <summary>The large one at the top shows the same as a row.</summary>
    internal static void Fill(mBuildingNews data, CustomRawImage image, CustomRawImage ownerImage, Text title, Text type, Text date,
        SceneObject liveButton)
    {
        image.SetImageUrl(data.images.FirstOrDefault());
        ownerImage.SetImageUrl(data.icon);
        (title.text, type.text) = (data.displayName ?? "", "");
        date.text = data.ownerSince.NotEmpty() ? $"{Dates.Parse(data.ownerSince):yyyy-MM-dd}" : "";
        // A zero in either coordinate counts as having no position, and hides the button.
        liveButton.SetActive(data is { latitude: not 0, longitude: not 0 });
    }

    public void OnPress() => Common.ShowBuildingNewsDetail(data, true);
    public void OnPressFirstNewsLiveButton() => Common.OnPressNewsLiveButton(data);
}

/// <summary>One page of the banner.</summary>
public sealed class BuildingNewsDetailImage : Behaviour { public CustomRawImage image = null!; }

/// <summary>A building and whoever looks after it.</summary>
public abstract class BuildingNewsDetailUI<T> : BaseUI<T> where T : BuildingNewsDetailUI<T>
{
    public CustomRawImage buildingImage = null!, ownerIconImage = null!;
    public Text addressText = null!, ownerNameText = null!, descriptionText = null!, actionText = null!;
    public SceneObject vImage = null!, actionButton = null!, liveButton = null!;
    /// <summary>Only where the owner has pictures.</summary>
    public SceneObject? bannerImagesGroup;
    public ScrollView? scrollRect;
    public List<BuildingNewsDetailImage> banners = [];
    public List<ListDot> dots = [];

    mBuildingNews data = null!;
    /// <summary>
    /// Counts the owner's pictures from 0 and says which dot is lit. Each Show starts again at 0.
    /// </summary>
    int index;
    bool withLiveButton;

    public void Show(mBuildingNews data, bool withLiveButton)
    {
        (this.data, this.withLiveButton, index) = (data, withLiveButton, 0);
        Show(0.3f);
        liveButton.SetActive(this.withLiveButton && data is { latitude: not 0, longitude: not 0 });
        buildingImage.SetImageUrl(data.images.FirstOrDefault());
        addressText.text = data.address ?? "";
        addressText.owner.SetActive(data.address != data.ownerName);        // a story may be called like its street
        bannerImagesGroup?.SetActive(data.ownerImages.Count > 0);
        if (bannerImagesGroup is not null)
        {
            const float Picture = 136, Dots = 20;
            // Only the height changes: 136 for one picture, 156 for two or more, which need room
            // for the dots.
            bannerImagesGroup.rect!.sizeDelta = bannerImagesGroup.rect.sizeDelta with { Y = Picture + (data.ownerImages.Count > 1 ? Dots : 0) };
            WidgetList.Show(banners, data.ownerImages, (page, url) => page.image.SetImageUrl(url));
        }
        ownerIconImage.SetImageUrl(data.icon);
        vImage.SetActive(true);
        (ownerNameText.text, descriptionText.text) = (data.ownerName ?? "", data.ownerDesc ?? "");
        // Without a link there is no button, so OnPressAction has something to open when it is
        // pressed.
        actionButton.SetActive(data.link.NotEmpty());
        actionText.text = data.buttonTxt?.GetValue() ?? "";
        // Comes before UpdateDot, which only walks the dots that exist. A page laid out without
        // dots stays without them.
        if (dots.Count > 0) WidgetList.Grow(dots, data.ownerImages.Count);
        UpdateDot();
    }

    public void OnPressAction() => Common.OpenUrl(data.link);
    public void OnPressLiveButton() => Common.OnPressNewsLiveButton(data);

    public void UpdateDot()
    {
        // With three pictures and five dots, the first three are marked as current or not and the
        // last two are hidden. A single picture needs no dots, so then they all go.
        for (var k = 0; k < dots.Count; k++)
            if (k < data.ownerImages.Count && data.ownerImages.Count > 1) dots[k].SetIsCurrent(k == index);
            else dots[k].owner.SetActive(false);
    }

    /// <summary>The page that the banner is nearest to.</summary>
    public void OnScroll(float position)
    {
        if (data.ownerImages.Count < 2) return;
        // Position 0 is the first page and 1 the last. With four pictures, 0.4 gives 1.2 and so
        // page 1; with two, exactly 0.5 still gives page 0, because halves round to the even
        // number.
        var page = (int)MathF.Round(position * (data.ownerImages.Count - 1));
        if (page == index) return;
        index = page;
        UpdateDot();
    }
}

/// <summary>
/// Both inherit all they do. Passing themselves as T gives each a BaseUI of its own.
/// </summary>
public sealed class BuildingNewsDetailHaveBannerUI : BuildingNewsDetailUI<BuildingNewsDetailHaveBannerUI>;
public sealed class BuildingNewsDetailNoBannerUI : BuildingNewsDetailUI<BuildingNewsDetailNoBannerUI>;
