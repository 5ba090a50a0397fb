/*
 * Shows the goods of one shop in rows of two and opens a good for buying when it is pressed.
 * Show(shop) fills the head at once and asks ViewModel for the goods, which come back through
 * ShowGoods to UpdateLayout; there they are cut into rows, and each ShopDetailListRow hands its
 * share to its ShopDetailListItems. Answers may come late, so they are drawn only if data still
 * holds the shop they were asked for. After a purchase ShopProductUI calls ShowWhatIsLeft, which
 * renews the rows without setting the list up again.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>One shop with its goods, two beside each other.</summary>
public sealed class ShopDetailUI : BaseUI<ShopDetailUI>
{
    public ShopDetailListRow item = null!;
    public ScrollView scrollRect = null!;
    public CustomListView customListView = null!;
    public CustomRawImage bannerImage = null!;
    public SceneObject timeLimitedObject = null!, refreshTimeObject = null!, noGoods = null!;
    public Text timeLimitedText = null!, nameText = null!, refreshTimeText = null!, noGoodsText = null!;
    public ItemPurse purse = null!;
    ShopWatch _watch = null!;

    public mShop? data { get; private set; }

    /// <summary>
    /// Compares ids and not objects, so a freshly loaded mShop still counts as the shop on show.
    /// </summary>
    public bool IsShowing(mShop shop) => isOpen && data?.id == shop.id;

    /// <summary>The shop that is open already only gets its new goods: what lies over it stays there.</summary>
    public void Show(mShop shop)
    {
        // Asked before data changes: afterwards the ids would match, and going from one shop to
        // another in an open window would skip Show(0.3f).
        var isKnown = IsShowing(shop);
        data = shop;
        if (!isKnown) Show(0.3f);
        bannerImage.SetImageUrl(shop.image);
        nameText.text = shop.displayName.GetValue() ?? "";
        owner.GetOrAdd<UpdateEveryMs>().Setup(300, UpdateTimeText);
        ViewModel.Instance.GetShopItemsByShopId(shop.id ?? "", waitForApiResponse: false, goods => ShowGoods(shop, goods));
    }

    /// <summary>Whoever comes from the map has passed by the lists, which look after their shops.</summary>
    protected override void FirstFrame()
    {
        if (NewShopUI.HasInstance) return;
        // The selection holds only the shop on show, and reads data anew each time, so it follows
        // a change of shop. The redraw merely stores the new selection through Look; the window
        // itself is renewed or closed by ShopWatch when the shops have been loaded again.
        _watch = new(() => ViewModel.Instance.GetActiveShops().FindAll(shop => shop.id == data?.id), () => _watch.Look());
        StartRoutine(_watch.CheckShopActive());
    }

    public void UpdateTimeText()
    {
        timeLimitedObject.SetActive(data!.isTimeLimited);
        timeLimitedText.text = data.isTimeLimited ? data.GetEndDateString() : "";
        refreshTimeObject.SetActive(data.nextRefresh is not null);
        refreshTimeText.text = data.nextRefresh is { } refresh ? Common.GetExpiryDateString(refresh, "shop_refresh_time_text".Tr()) : "";
    }

    /// <summary>The shelf stays where the player has bought something.</summary>
    /// <param name="callback">Before the goods are shown anew.</param>
    public void ShowWhatIsLeft(Action callback)
    {
        // Kept so that the answer can be compared with the shop that is open by then.
        var shop = data!;
        ViewModel.Instance.RefreshShopItems(shop.id ?? "", goods =>
        {
            // Runs even if this window is gone or shows another shop, because the purchase that
            // waits for it has to come to its end.
            callback();
            if (this.IsAlive() && data == shop) customListView.RefreshData(Rows(goods));
        });
    }

    /// <summary>Another shop may be open by then.</summary>
    void ShowGoods(mShop shop, List<mShopItem> goods) { if (this.IsAlive() && data == shop) UpdateLayout(goods); }

    /// <summary>
    /// Five goods make rows of 2, 2 and 1; no goods make no rows.
    /// </summary>
    static List<List<mShopItem>> Rows(List<mShopItem> goods) => [.. goods.Chunk(2).Select(row => row.ToList())];

    public void UpdateLayout(List<mShopItem> goods)
    {
        customListView.Init(scrollRect, Rows(goods), item);
        noGoods.SetActive(goods.Count == 0);
        noGoodsText.text = (data!.IsIAP ? "ShopDetailUI__pack" : "ShopDetailUI__empty").Tr();
        // The purse takes the currency of the first good that costs something. If all are free,
        // Find gives null and the purse hides itself.
        purse.Show(goods.Find(good => good.reqItemCount != 0)?.reqData);
    }
}

public sealed class ShopDetailListRow : CustomListViewItem
{
    public List<ShopDetailListItem> items = [];

    public override void UpdateLayout(object data)
    {
        var goods = (List<mShopItem>)data;
        // A last row with a single good switches its second item off, and a full row switches it
        // on again.
        foreach (var (i, item) in items.Index())
        {
            item.owner.SetActive(i < goods.Count);
            if (i < goods.Count) item.Show(goods[i]);
        }
    }
}

/// <summary>One thing on sale.</summary>
public sealed class ShopDetailListItem : Behaviour
{
    public ItemSlot targetItem = null!;
    public Text nameText = null!, requireItemAmountText = null!;
    public Image price = null!, worldLimitBar = null!;
    public CustomRawImage requireItem = null!;
    public SceneObject worldLimitGroup = null!;

    public mShopItem data { get; private set; } = null!;

    public void Show(mShopItem good)
    {
        data = good;
        owner.SetActive(true);
        targetItem.ShowShopItem(good.data, good.itemCount, _ => OnPress());
        nameText.text = good.data?.displayName.GetValue() ?? "";
        requireItem.owner.SetActive(!good.IsFree);
        requireItem.SetItemImage(good.reqData);
        requireItemAmountText.text = good.IsFree ? "free".Tr() : $"{good.reqItemCount}";
        // Used up is tested before free, so a free good that is gone wears "price-off".
        price.owner.Wear(good.IsUsedUp ? "price-off" : good.IsFree ? "price-free" : "price");
        targetItem.setDim(good.IsUsedUp);
        WorldStock.Show(good, worldLimitGroup, worldLimitBar);
    }

    public void OnPress() => ShopProductUI.Instance.Show(data);
}

/// <summary>What is left of something for all players together.</summary>
static class WorldStock
{
    const float AlmostGone = 0.2f;
    static readonly SKColor Low = new(237, 51, 38), Enough = new(184, 175, 154);

    /// <summary>
    /// Gives back the colour of the bar, so that a caller can paint its own words alike.
    /// </summary>
    public static SKColor Show(mShopItem good, SceneObject group, Image bar)
    {
        // A limit of -1 means that there is none, and the bar is hidden.
        group.SetActive(good.worldLimit != -1);
        // The share that is left, from 0 to 1: with 42 of 50 sold it is 1 - 0.84 = 0.16, which is
        // below AlmostGone and so drawn in Low. The cast keeps the division from dropping the
        // fraction, a limit of 0 gives 0 without dividing, and Clamp holds the bar at empty if
        // more were sold than the limit.
        var left = good.worldLimit > 0 ? Math.Clamp(1 - (float)good.worldCount / good.worldLimit, 0, 1) : 0;
        (bar.fill, bar.color) = (left, left <= AlmostGone ? Low : Enough);
        return bar.color;
    }
}

/// <summary>How much the player has of what one pays with here.</summary>
public sealed class ItemPurse : Behaviour
{
    public Image icon = null!;
    public Text text = null!;
    mItemBlueprint? _item;

    protected override void Enabled() => ViewModel.Instance.Changed += Count;
    /// <summary>
    /// Taken off whenever the purse is disabled, so Enabled can add it again without counting
    /// twice. ViewModel may be gone first, hence the question.
    /// </summary>
    protected override void Disabled() { if (ViewModel.HasInstance) ViewModel.Instance.Changed -= Count; }

    public void Show(mItemBlueprint? item)
    {
        _item = item;
        owner.SetActive(item is not null);
        icon.owner.GetOrAdd<CustomRawImage>().SetItemImage(item);
        // Counts at once, since Changed speaks up only at the next change.
        Count();
    }

    void Count() => text.text = $"{ViewModel.Instance.GetPlayerItemCount(_item?._id):N0}";
}
