/*
 * Draws a shop as a sign and acts on a press. NewShopListItem and ShopListItem both hand their
 * mShop to a ShopFace, the latter with words for the refresh time. Show sets what stays the same
 * and has UpdateTimeText rewrite the times from the stored shop every 300 ms. A press buys a pack
 * directly and opens any other shop.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>A shop as its sign shows it: picture, name, and how long both last.</summary>
public sealed class ShopFace : Behaviour
{
    static readonly SKColor Plain = new(250, 250, 250), PlainText = new(88, 88, 88), Limited = new(244, 185, 29);

    public SceneObject refreshTimeGroup = null!, remainTimeGroup = null!, timeLimitedObject = null!, priceGroup = null!;
    public Text refreshTimeText = null!, remainTimeText = null!, shopNameText = null!, priceText = null!;
    public CustomRawImage shopImage = null!;
    public Image bottomBarImage = null!;

    mShop? data;
    string _prefix = "";

    public void Show(mShop shop, string refreshPrefix = "")
    {
        (data, _prefix) = (shop, refreshPrefix);
        // A draw shop shows no refresh time even if it has one. UpdateTimeText tests the same two
        // things, so change both together.
        refreshTimeGroup.SetActive(shop is { nextRefresh: not null, isDraw: false });
        shopImage.SetImageUrl(shop.image);
        shopNameText.text = shop.displayName.GetValue() ?? "";
        shopNameText.color = shop.isTimeLimited ? SKColors.White : PlainText;
        bottomBarImage.color = shop.isTimeLimited ? Limited : Plain;
        remainTimeGroup.SetActive(shop.isTimeLimited);
        timeLimitedObject.SetActive(shop.isTimeLimited);
        priceGroup.SetActive(shop.IsIAP);                       // a press leads to the counter: one sees before what it costs
        priceText.text = shop.IsIAP ? shop.data.priceText : "";
        owner.GetOrAdd<UpdateEveryMs>().Setup(300, UpdateTimeText);
    }

    void UpdateTimeText()
    {
        // Until Show has stored a shop there is nothing to write.
        if (data is not { } shop) return;
        refreshTimeText.text = shop is { nextRefresh: { } refresh, isDraw: false } ? Common.GetExpiryDateString(refresh, _prefix) : "";
        remainTimeText.text = shop.isTimeLimited ? shop.GetEndDateString() : "";
    }

    public void OnPress()
    {
        // The pack is asked for first, as the second branch would take every shop that is not
        // null.
        if (data is { IsIAP: true }) Common.BuyPack(data);
        else if (data is not null) Common.OpenShop(data);
    }
}

public sealed class NewShopListItem : ListItem
{
    public ShopFace face = null!;

    public void Show(mShop shop)
    {
        Show();
        face.Show(shop);
    }
}

public sealed class ShopListItem : CustomListViewItem
{
    public ShopFace face = null!;

    public override void UpdateLayout(object data) => face.Show((mShop)data, "shop_refresh_time_text".Tr());
}
