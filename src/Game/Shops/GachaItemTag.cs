/*
 * Tells the player when a draw is free, and draws a capsule machine with its price. GachaItemTag
 * watches one or more shops and settles on the one that is free now or soonest, while GachaItem
 * shows a single shop and hands it on to its own tag. Both keep the shop they were given mainly
 * for its id and look it up again in ViewModel at each refresh, so changed limits and prices
 * appear without another Show. Until Show has run, data is null and a refresh returns at once.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>Says that a draw is free, or when the next one will be.</summary>
public sealed class GachaItemTag : Behaviour
{
    static readonly SKColor Free = SKColor.Parse("E7A800"), Later = SKColor.Parse("AEAEAE");

    public SceneObject content = null!;
    public Image tagBgImage = null!;
    public Text tagText = null!;

    /// <summary>
    /// Runs at each refresh, also when nothing has changed, so a listener must bear being told the
    /// same again.
    /// </summary>
    Action<bool>? onTagActive;
    List<mShop>? data;

    /// <summary>The brand of the shop that is free, or will be first.</summary>
    public string closestToFreeBrandName { get; private set; } = "";

    protected override void Created() => owner.GetOrAdd<UpdateEveryMs>().Setup(300, UpdateEvery100ms);

    public void Show(mShop shop) => Show([shop]);

    public void Show(List<string> shopNames, Action<bool>? onTagActive)
    {
        this.onTagActive = onTagActive;
        // A name without a shop gives null, which OfType drops.
        Show(shopNames.Select(ViewModel.Instance.GetShopByName).OfType<mShop>().ToList());
    }

    void Show(List<mShop> shops)
    {
        data = shops;
        content.SetActive(false);
        UpdateEvery100ms();
    }

    public void UpdateEvery100ms()
    {
        if (data is null) return;
        // A shop that is gone, has no limit or has a limitCount of 0 falls out here. That is why
        // the lines below may use shop! without a check.
        var shops = data.Select(shop => ViewModel.Instance.GetShopById(shop.id)).Where(shop => shop?.limit is { limitCount: > 0 }).ToList();
        var free = shops.Find(shop => shop!.IsFree());
        // A free shop wins at once, the first in list order. Otherwise the earliest time counts:
        // with A free in two hours and B in one, B is taken. Shops without a time are left out
        // first, so the time read for the text below is not null.
        var next = free ?? shops.Where(shop => shop!.GetNextFreeDateTime() is not null).MinBy(shop => shop!.GetNextFreeDateTime());
        // When no shop qualifies, the last name stays.
        if (next is not null) closestToFreeBrandName = next.brandID ?? "";
        content.SetActive(next is not null);
        onTagActive?.Invoke(next is not null);
        if (next is null) return;
        tagBgImage.color = free is not null ? Free : Later;
        tagText.text = free is not null
            ? "GachaListUI__free_to_draw".Tr()
            : "GachaListUI__time_until_free_draw".Tr()
                .Replace("{{time}}", Common.GetExpiryDateString(next.GetNextFreeDateTime()!.Value, ""));
    }
}

/// <summary>A capsule machine: its picture, how much of its book the player has, and what a turn costs.</summary>
public sealed class GachaItem : Behaviour
{
    public GachaItemTag gachaItemTag = null!;
    public CustomRawImage image = null!;
    public Text nameText = null!, collectedText = null!;
    public SceneObject collectedGroup = null!;
    /// <summary>What a turn costs, where that is told.</summary>
    public CustomRawImage? itemSlot;
    public Text? requestItemAmountText, requestItemOwnedText;
    public SceneObject? requestItemGroup, freeObject, requestItemOwnedGroup;

    Action? onPress;
    bool showItemAmountText;
    public mShop? data { get; private set; }

    /// <param name="onPress">None makes a picture of it that cannot be pressed.</param>
    public void Show(mShop shop, Action? onPress, bool showItemAmountText)
    {
        (data, this.onPress, this.showItemAmountText) = (shop, onPress, showItemAmountText);
        image.SetImageUrl(shop.image);
        nameText.text = shop.displayName.GetValue() ?? "";
        var book = shop.data.catalogBookName.NotEmpty() ? DataCollection.GetCatalogBookByName(shop.data.catalogBookName) : null;
        collectedGroup.SetActive(book is not null);
        if (book is not null) collectedText.text = $"{book.GetCollectedCount()}/{book.catalogs.Count}";
        itemSlot?.SetItemImage(Common.GetItemById(shop.drawReqItemID));
        gachaItemTag.Show(shop);
        // GetOrAdd keeps a row that is shown again on the same timer. The cost and free groups are
        // not set here but by that refresh.
        owner.GetOrAdd<UpdateEveryMs>().Setup(300, UpdateEvery100ms);
    }

    public void UpdateEvery100ms()
    {
        if (data is null) return;
        // If the shop can no longer be found, the last known one stays on view.
        data = ViewModel.Instance.GetShopById(data.id) ?? data;
        var isFree = data.IsFree();
        freeObject?.SetActive(showItemAmountText && isFree);
        // Free shows freeObject alone; not free with a limit shows price and stock; not free
        // without a limit shows the stock alone. Without showItemAmountText all three stay hidden.
        requestItemGroup?.SetActive(showItemAmountText && !isFree && data.limit is not null);
        requestItemOwnedGroup?.SetActive(showItemAmountText && !isFree);
        if (requestItemAmountText is not null)
            requestItemAmountText.text = "GachaListUI__request_count".Tr().Replace("{{count}}", $"{data.drawReqItemAmount}");
        var owned = ViewModel.Instance.GetPlayerItemCount(data.drawReqItemID);
        if (requestItemOwnedText is not null)
            requestItemOwnedText.text = "GachaListUI__owned_count".Tr().Replace("{{count}}", $"{owned}");
    }

    public void OnPress() => onPress?.Invoke();
}
