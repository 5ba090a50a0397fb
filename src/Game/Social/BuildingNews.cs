/*
 * Fills a screen with one building's picture, address, owner and link, and keeps the dots in step
 * with the owner's pictures. Show stores the data and starts at page 0; OnScroll turns a scroll
 * position into a page, and UpdateDot redraws the dots from that page and the stored data. The
 * button and scroll handlers read the stored data too, so Show has to run before them.
 */
namespace Streetlore;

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
    int index;
    bool withLiveButton;

    public void Show(mBuildingNews data, bool withLiveButton)
    {
        (this.data, this.withLiveButton, index) = (data, withLiveButton, 0);
        Show(0.3f);
        // A coordinate of exactly 0 counts as missing: without both of them there is no live
        // button, whatever the caller wants.
        liveButton.SetActive(this.withLiveButton && data is { latitude: not 0, longitude: not 0 });
        buildingImage.SetImageUrl(data.images.FirstOrDefault());
        addressText.text = data.address ?? "";
        bannerImagesGroup?.SetActive(data.ownerImages.Count > 0);
        if (bannerImagesGroup is not null) WidgetList.Show(banners, data.ownerImages, (page, url) => page.image.SetImageUrl(url));
        ownerIconImage.SetImageUrl(data.icon);
        vImage.SetActive(true);
        (ownerNameText.text, descriptionText.text) = (data.ownerName ?? "", data.ownerDesc ?? "");
        actionButton.SetActive(data.link.NotEmpty());
        actionText.text = data.buttonTxt?.GetValue() ?? "";
        if (dots.Count > 0) WidgetList.Grow(dots, data.ownerImages.Count);
        UpdateDot();
    }

    /// <summary>
    /// Relies on Show, which hides the button of a building without a link.
    /// </summary>
    public void OnPressAction() => Common.OpenUrl(data.link!);
    public void OnPressLiveButton() => Common.OnPressNewsLiveButton(data);

    public void UpdateDot()
    {
        // Dots appear from two pictures on. With 3 pictures and 5 dots the last two are switched
        // off, with a single picture all five.
        for (var k = 0; k < dots.Count; k++)
            if (k < data.ownerImages.Count && data.ownerImages.Count > 1) dots[k].SetIsCurrent(k == index);
            else dots[k].owner.SetActive(false);
    }

    /// <summary>The page that the banner is nearest to.</summary>
    public void OnScroll(float position)
    {
        if (data.ownerImages.Count < 2) return;
        // With 4 pictures, position 0.4 gives 1.2 and so page 1; 0.5 gives 1.5, and halves go to
        // the even page, 2.
        var page = (int)MathF.Round(position * (data.ownerImages.Count - 1));
        if (page == index) return;
        index = page;
        UpdateDot();
    }
}

public sealed class BuildingNewsDetailHaveBannerUI : BuildingNewsDetailUI<BuildingNewsDetailHaveBannerUI>;
public sealed class BuildingNewsDetailNoBannerUI : BuildingNewsDetailUI<BuildingNewsDetailNoBannerUI>;
