/*
 * Runs the page of one capsule machine: its prizes with their chances, the guaranteed item, the
 * related book and the draw buttons. Showing a machine fills in what is known at once, then asks
 * for its draw shops and after that for the prize table. Until the first answer is there, a press
 * on a draw button does nothing. A timer keeps the owned count, the shop record and the free draws
 * current, and closes the page through a popup when the machine expires. Replies are checked
 * against the machine on display, because it can change during the wait.
 */
using System.Globalization;

namespace Streetlore;

/// <summary>One capsule machine: what may come out, how likely it is, and the knobs to turn.</summary>
public sealed class GachaDetailUI : BaseUI<GachaDetailUI>
{
    const string Title = nameof(GachaDetailDrawListTitleListItem), Row = nameof(GachaDetailDrawListRowListItem);

    public GachaItem gachaItem = null!;
    public GachaDetailDrawButton drawOnce = null!, drawTen = null!;
    public Text requestItemOwnedCountText = null!, guaranteeText = null!;
    public SceneObject guaranteeGroup = null!, drawListGroup = null!;
    public ItemSlot guaranteeItemSlot = null!;
    public QimListView listView = null!;
    /// <summary>Where the prizes are collected.</summary>
    public NewCatalogListItem relatedCatalogBook = null!;

    /// <summary>
    /// The type of an entry decides its row: a rarity becomes a title, a mDrawItem a prize.
    /// </summary>
    readonly List<object> drawList = [];                    // rarities, each followed by its prizes
    mShop? shop;
    mDrawShop? drawShop;
    mItemBlueprint? guaranteeItem;
    /// <summary>
    /// Starts at -1, which no real count can be as those are floored at 0, so the first tick always
    /// draws the buttons.
    /// </summary>
    int freeCount = -1;
    /// <summary>
    /// Keeps the notice of expiry from coming up again at each tick; Show clears it.
    /// </summary>
    bool isOver;

    /// <summary>The machine that is open already only gets its news: what lies over it stays there.</summary>
    public void Show(mShop shop)
    {
        // Has to be asked before the fields are replaced, because it compares the new machine with
        // the one held so far.
        var isKnown = IsShowing(shop);
        (this.shop, drawShop, isOver) = (shop, null, false);
        if (!isKnown) Show(0.3f);
        // GetOrAdd keeps to one timer however often the page is shown. The interval handed over is
        // 300, whatever the method's name says.
        owner.GetOrAdd<UpdateEveryMs>().Setup(300, UpdateEvery100ms);
        gachaItem.Show(shop, null, false);
        guaranteeItem = Common.GetItemById(shop.data.guaranteeItemID);
        guaranteeGroup.SetActive(guaranteeItem is not null);
        if (guaranteeItem is not null) guaranteeItemSlot.ShowIconOnly(guaranteeItem);
        UpdateGuranteeItemCountText();
        UpdateBook();
        // Here drawShop is still null, so the second button can only offer free draws.
        // UpdateDrawList calls this again when the largest draw is known.
        UpdateLayout();
        drawListGroup.SetActive(false);
        // Two requests in a row, as the second needs the drawID from the first. Only the first
        // entry is used; with none, the prize list stays hidden and drawing stays off.
        Cover.Over<List<mDrawShop>>(next => ViewModel.Instance.GetDrawShops(shop.id ?? "", next), entries =>
        {
            if (!IsAbout(shop) || entries.Count == 0) return;
            drawShop = entries[0];
            ViewModel.Instance.GetDrawList(drawShop.drawID ?? "",
                table => { if (IsAbout(shop)) UpdateDrawList(table); });
        });
    }

    /// <summary>Another machine may be shown by then, and of this one there may be a fresh record.</summary>
    bool IsAbout(mShop shop) => this.IsAlive() && this.shop?.id == shop.id;
    public bool IsShowing(mShop shop) => IsAbout(shop) && isOpen;

    // ---- what may come out

    /// <summary>The rarest first, and of these the least likely.</summary>
    public static List<object> Sort(mDrawList table)
    {
        // Turns the weight into percent with two decimals: 1 of 300 gives 33.33, rounded to 33,
        // then 0.33. A total of 0 gives 0 instead of a division by zero. The value is written into
        // the prize itself.
        foreach (var prize in table.drawItems)
            prize.displayProbVal = table.totalProb > 0 ? MathF.Round((float)prize.probVal / table.totalProb * 10000) / 100 : 0;
        // Prizes without item data are dropped, though their weight still counts in the total, so
        // the percentages shown may add up to less than 100. Two rarities with one and three
        // prizes give six entries, a title before each group.
        return [.. table.drawItems.Where(prize => prize.data is not null).GroupBy(prize => prize.data!.cardRarity)
            .OrderByDescending(group => group.Key)
            .SelectMany(group => group.OrderBy(prize => prize.probVal).Prepend<object>(group.Key))];
    }

    /// <summary>
    /// The list is refilled before the view is told, because InitContainer and the row callbacks
    /// look entries up in it by index.
    /// </summary>
    public void UpdateDrawList(mDrawList table)
    {
        drawListGroup.SetActive(true);
        drawList.Clear();
        drawList.AddRange(Sort(table));
        listView.UpdateListView(drawList.Count, InitContainer, scrollToFront: true, removeAll: true);
        UpdateLayout();
    }

    public void InitContainer(int index)
    {
        var width = UIController.ScreenSize.X - 48;
        if (drawList[index] is Item.CardRarity) listView.AddPlace(index, Title, width, 23, InitTitleItem);
        else listView.AddPlace(index, Row, width, 48, InitRowItem);
    }

    /// <summary>
    /// The cast holds because InitContainer picks this callback only for entries that are a rarity.
    /// </summary>
    public void InitTitleItem(int index, SceneObject item)
        => item.Get<GachaDetailDrawListTitleListItem>()!.Show((Item.CardRarity)drawList[index]);

    public void InitRowItem(int index, SceneObject item) => item.Get<GachaDetailDrawListRowListItem>()!.Show((mDrawItem)drawList[index]);

    public void UpdateGuranteeItemCountText()
    {
        if (guaranteeItem is null) return;
        var owned = ViewModel.Instance.GetPlayerItemCount(guaranteeItem._id);
        guaranteeText.text = "GachaDetailUI__guaranteed_item_owned_count".Tr().Replace("{{count}}", $"{owned}");
    }

    void UpdateBook()
    {
        var book = shop!.data.catalogBookName.NotEmpty() ? DataCollection.GetCatalogBookByName(shop.data.catalogBookName) : null;
        // The parent is switched, not just the entry, so whatever surrounds the book disappears
        // with it.
        relatedCatalogBook.owner.parent!.SetActive(book is not null);
        if (book is not null) relatedCatalogBook.Show(book);
    }

    /// <summary>Few machines have a campaign of their own.</summary>
    public void OnPressGuarantee()
    {
        // A campaign goes before the card of the guaranteed item; with neither, the press does
        // nothing.
        if (shop?.data.missionCampaignName is { Length: > 0 } campaign) Common.HandleRedirect("campaignDetails", campaign);
        else if (guaranteeItem is not null) CardUI.Instance.Show(guaranteeItem);
    }

    // ---- the knobs

    /// <summary>One draw, and beside it as many as are free, or as the machine gives at once.</summary>
    public void UpdateLayout()
    {
        drawOnce.Show(shop!, 1, OnPressDraw);
        // Five free draws give a button for 5. A single one gives 0, as the first button covers
        // it. With none, the machine's largest draw counts, or 0 while drawShop is missing. Below
        // 2 the button is hidden.
        var many = freeCount > 1 ? freeCount : freeCount == 1 ? 0 : drawShop?.drawInfo.maxDraw ?? 0;
        if (many > 1) drawTen.Show(shop!, many, OnPressDraw);
        else drawTen.owner.SetActive(false);
    }

    public void OnPressDraw(int drawTime)
    {
        // The callback runs after the draw, when the page may be gone. What the draw can have
        // changed is read again: tickets, the guaranteed item, the book and the buttons.
        if (drawShop is not null) Common.DrawShopItem(shop!, drawShop, drawTime, () =>
        {
            if (!this.IsAlive()) return;
            gachaItem.Show(shop!, null, false);
            UpdateGuranteeItemCountText();
            UpdateBook();
            UpdateLayout();                                 // there are fewer tickets now
            GachaListUI.Here?.gachaListView.UpdateAllListItems();       // lies behind, and counts the same book
        });
    }

    public void UpdateEvery100ms()
    {
        if (shop is null) return;
        requestItemOwnedCountText.text = "GachaDetailUI__owned_count".Tr()
            .Replace("{{count}}", $"{ViewModel.Instance.GetPlayerItemCount(shop.drawReqItemID)}")
            .Replace("{{name}}", DataCollection.GetItemById(shop.drawReqItemID)?.displayName.GetValue());
        // The ViewModel may hold a newer record of this machine by now. If it finds none, the one
        // at hand is kept, so shop does not become null here.
        shop = ViewModel.Instance.GetShopById(shop.id) ?? shop;
        if (!shop.IsActive())
        {
            if (!isOver) UIController.Instance.ShowPopup(null, "shop_expired".Tr(), [new("ok".Tr(), () => Hide(0.3f))], true);
            isOver = true;
        }
        else if (Math.Max(0, shop.GetFreeDrawCount()) is var free && free != freeCount)
        {
            // Stored before the call, because UpdateLayout reads it to size the second button.
            freeCount = free;
            UpdateLayout();
        }
    }

    protected override void Destroyed()
    {
        // Gives back the two row templates that InitContainer names when it adds places.
        AssetController.Instance.Release(Title);
        AssetController.Instance.Release(Row);
        base.Destroyed();
    }
}

public sealed class GachaDetailDrawButton : Behaviour
{
    const char WideSpace = '\u3000';

    public CustomRawImage itemSlot = null!;
    public Text requestItemAmountText = null!, buttonText = null!;
    public SceneObject requestItemGroup = null!, freeObject = null!, enoughItemButtonBg = null!, notEnoughItemButtonBg = null!;

    Action<int>? onPress;
    int drawTime;

    public void Show(mShop shop, int drawTime, Action<int> onPress)
    {
        (this.drawTime, this.onPress) = (drawTime, onPress);
        owner.SetActive(true);
        itemSlot.SetItemImage(Common.GetItemById(shop.drawReqItemID));
        // Free draws have to cover the whole press: with 3 free, a press for 5 is not free, and
        // the cost is five times the amount for one.
        var (isFree, cost) = (shop.GetFreeDrawCount() >= drawTime, drawTime * shop.drawReqItemAmount);
        freeObject.SetActive(isFree);
        requestItemGroup.SetActive(!isFree);
        requestItemAmountText.text = $"{cost}";
        // A button that cannot be paid for stays visible but is disabled, with the other
        // background and half-transparent text.
        var isUsable = isFree || ViewModel.Instance.GetPlayerItemCount(shop.drawReqItemID) >= cost;
        owner.GetOrAdd<Button>().enabled = isUsable;
        enoughItemButtonBg.SetActive(isUsable);
        notEnoughItemButtonBg.SetActive(!isUsable);
        buttonText.color = buttonText.color.WithAlpha((byte)(isUsable ? 255 : 128));
        // The single draw gets wider spaces around its label than the others.
        var space = drawTime == 1 ? WideSpace : ' ';
        buttonText.text = space + "GachaDetailUI__draw".Tr().Replace("{{count}}", $"{drawTime}") + space;
    }

    public void OnPress() => onPress?.Invoke(drawTime);
}

public sealed class GachaDetailDrawListTitleListItem : ListItem
{
    public Text titleText = null!;

    public void Show(Item.CardRarity rarity)
    {
        Show();
        titleText.text = "GachaDetailUI__rewards_subtitle".Tr().Replace("{{name}}", rarity.ToString());
    }
}

public sealed class GachaDetailDrawListRowListItem : Behaviour
{
    public ItemSlot itemSlot = null!;
    public Text itemNameText = null!, probabilityText = null!;

    public void Show(mDrawItem prize)
    {
        owner.SetActive(true);
        // A count of 0 or less is shown as one. The name gets a suffix only from two on, so 3
        // gives " x 3".
        var count = Math.Max(1, prize.count);
        itemSlot.ShowInventorySlot(prize.data, count, null);
        itemSlot.SetOnPressToShowDetails(true);
        itemNameText.text = prize.data?.displayName.GetValue() + (count > 1 ? $" x {count}" : "");
        // The invariant culture keeps the decimal point whatever the device's language, as in
        // 0.33%.
        probabilityText.text = prize.displayProbVal.ToString(CultureInfo.InvariantCulture) + "%";
    }
}
