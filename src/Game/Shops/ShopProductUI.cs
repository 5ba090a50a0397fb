/*
 * Lets the player choose how many of one good to take, and buys them. Show(good) stores the good,
 * fills the window and sets the first amount; from then on each change goes through SetAmount,
 * which rewrites cost, total and buttons together. Left is worked out from the stored good and
 * decides both the bounds of the amount and the look of the personal limit. OnPressBuy sends the
 * purchase, lets ShopDetailUI, if there is one, fetch what is left, and ends in Done.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>How many of one thing, and what that costs.</summary>
public sealed class ShopProductUI : BaseUI<ShopProductUI>
{
    /// <summary>
    /// What OnPressMax picks when Left is null; the increase button does not look at it.
    /// </summary>
    const int MostWithoutLimit = 100;
    const float Height = 262, HeightWithLimit = 293;
    static readonly SKColor AmountColor = new(84, 195, 231);

    public ItemSlot targetItemSlot = null!;
    public CustomRawImage targetItemSlot2 = null!;
    public CardItem cardItem = null!;
    public Text targetItemAmount = null!, exchangeAmountText = null!, reqItemAmountText = null!;
    public Text reqItemNameText = null!, worldLimitText = null!, personalLimitText = null!;
    public Text totalCountText = null!;
    public Image buyButtonImage = null!, reduceButtonImage = null!, increaseButtonImage = null!, worldLimitBar = null!;
    public SceneObject worldLimitGroup = null!, personalLimitGroup = null!, ownedGroup = null!;
    public CanvasRect panelRT = null!;

    mShopItem item = null!;
    public int currentExchangeAmount { get; private set; } = 1;

    /// <summary>What this player may still take; none when nobody counts.</summary>
    int? Left => item.personalLimit == -1 ? null : item.personalLimit - item.personalCount;

    public void Show(mShopItem good)
    {
        // Stored first, since Left, the limits and the amount are all worked out from it.
        item = good;
        Show(0.3f);
        targetItemSlot.ShowShopItem(good.reqData, -1, null);
        ownedGroup.SetActive(!good.IsFree);
        targetItemAmount.text = $"x{ViewModel.Instance.GetPlayerItemCount(good.reqItemID)}";
        if (good.data is { } sold) cardItem.Show(sold, hdTexture: true);
        targetItemSlot2.owner.SetActive(!good.IsFree);
        targetItemSlot2.SetItemImage(good.reqData);
        reqItemNameText.text = good.IsFree ? "free".Tr() : good.reqData?.displayName.GetValue() ?? "";
        ShowPersonalLimit();
        worldLimitText.color = WorldStock.Show(good, worldLimitGroup, worldLimitBar);
        worldLimitText.text = $"{good.worldLimit - good.worldCount}/{good.worldLimit}";
        // Starts at 0 when nothing more may be taken, which makes CanBuy false. Without a limit
        // Left is null, which does not match <= 0, so the amount starts at 1.
        SetAmount(Left is <= 0 ? 0 : 1);
    }

    void ShowPersonalLimit()
    {
        // Only the height changes: the panel grows by 31 to make room for the line about the
        // personal limit.
        panelRT.sizeDelta = panelRT.sizeDelta with { Y = Left is null ? Height : HeightWithLimit };
        personalLimitGroup.SetActive(Left is not null);
        exchangeAmountText.color = AmountColor.WithAlpha((byte)(Left is <= 0 ? 50 : 255));
        var words = (Left is <= 0 ? "shop_personal_limit_text2" : "shop_personal_limit_text").Tr();
        // With a limit of 5 and 3 taken, the words get 5 and 2.
        personalLimitText.text = words.Replace("{personal_limit}", $"{item.personalLimit}").Replace("{can_buy_count}", $"{Left}");
    }

    // ---- how many

    public void OnPressReduce() { if (currentExchangeAmount > 1) SetAmount(currentExchangeAmount - 1); }
    public void onPressIncrease() { if (Left is not { } left || currentExchangeAmount < left) SetAmount(currentExchangeAmount + 1); }
    public void OnPressMin() => SetAmount(1);
    /// <summary>
    /// Max keeps the amount at 0 if more was taken than the limit allows: a Left of -1 gives 0.
    /// </summary>
    public void OnPressMax() => SetAmount(Math.Max(0, Left ?? MostWithoutLimit));

    void SetAmount(int amount)
    {
        currentExchangeAmount = amount;
        exchangeAmountText.text = $"{amount}";
        UpdateReqItemAmountText();
        UpdateBuyButton();
        UpdateTotalCountText();
    }

    public void UpdateTotalCountText() => totalCountText.text = $"x{currentExchangeAmount * item.itemCount}";
    public void UpdateReqItemAmountText() => reqItemAmountText.text = item.IsFree ? "" : $"{item.reqItemCount * currentExchangeAmount}";

    public void UpdateBuyButton()
    {
        // its shadow and words as well
        static void Show(Image button, bool on, float pale) => button.owner.GetOrAdd<CanvasGroup>().alpha = on ? 1 : pale;
        Show(buyButtonImage, CanBuy, 0.47f);
        Show(reduceButtonImage, currentExchangeAmount > 1, 0.2f);
        // With 2 left, the button turns pale at an amount of 2, by the same test that
        // onPressIncrease makes.
        Show(increaseButtonImage, Left is not { } left || currentExchangeAmount < left, 0.2f);
    }

    /// <summary>
    /// Looks at the cost of the whole amount: 4 pieces at 30 need 120.
    /// </summary>
    public bool HaveEnoughReqItem() => ViewModel.Instance.GetPlayerItemCount(item.reqItemID) >= item.reqItemCount * currentExchangeAmount;
    /// <summary>
    /// An amount of 0 costs nothing and would pass as affordable, so it is ruled out separately.
    /// </summary>
    bool CanBuy => HaveEnoughReqItem() && currentExchangeAmount > 0;

    // ---- and then

    public void OnPressCard() { if (item.data is { } sold) CardDetailUI.Instance.Show(sold); }

    public void OnPressBuy()
    {
        // A button that cannot buy is only drawn paler and can still call this, so the question is
        // asked again.
        if (!CanBuy) return;
        Cover.Over<List<mReward>>(next => ViewModel.Instance.BuyShopItem(item.id ?? "", currentExchangeAmount, next), _ =>
        {
            // ShowWhatIsLeft calls back once the goods have come, and only then does Done close
            // this window.
            if (ShopDetailUI.HasInstance) Cover.Over(ShopDetailUI.Instance.ShowWhatIsLeft, Done);
            else Done();
        });
    }

    void Done()
    {
        // The window may have been destroyed during the wait; the message about the purchase
        // appears nevertheless.
        if (this.IsAlive()) Hide(0.3f);
        ToastUI.Instance.Show("buy_successful".Tr(), 2);
    }
}
