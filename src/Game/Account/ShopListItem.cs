namespace Streetlore;

/// <summary>One thing on sale. No price means free; the stock is the part that is left, for things that run out.</summary>
public sealed record Goods(string Title, string Picture, string Rarity, int Count, int Price, float? Stock = null, bool IsSoldOut = false);

/// <summary>The card of one thing on sale.</summary>
public sealed class ShopListItem : Behaviour
{
    const float AlmostGone = 0.2f;

    public SceneObject slot = null!, stock = null!, priceIcon = null!;
    public CanvasGroup slotGroup = null!;
    public Image icon = null!, stockBar = null!, price = null!;
    public Text titleText = null!, priceText = null!, count = null!;

    public int index { get; private set; }
    public static event Action<int>? Bought;

    public void Show(int index, Goods goods)
    {
        this.index = index;
        titleText.text = goods.Title;
        icon.picture = Content.Current.Picture(goods.Picture);
        slot.Wear(goods.Rarity);
        count.text = $"{goods.Count}";
        stock.SetActive(goods.Stock is not null);
        stockBar.fill = goods.Stock ?? 0;
        stockBar.owner.Wear(goods.Stock > AlmostGone ? "stock" : "stock-low");
        priceIcon.SetActive(goods.Price > 0);
        priceText.text = goods.Price > 0 ? $"{goods.Price}" : "free".Tr();
        price.owner.Wear(goods.IsSoldOut ? "price-off" : goods.Price > 0 ? "price" : "price-free");
        slotGroup.alpha = goods.IsSoldOut ? 0.45f : 1;
    }

    public void OnPressBuy() => Bought?.Invoke(index);
}
