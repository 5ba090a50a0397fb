/*
 * Shows a title over a list of cards, giving each card its goods and its index, by which the card
 * later reports a purchase.
 */
namespace Streetlore;

/// <summary>Everything on sale, however much there is.</summary>
public sealed class ShopUI : BaseUI<ShopUI>
{
    public QimListView list = null!;
    public Text titleText = null!, refreshText = null!, closingText = null!;

    public void Show(string title, IReadOnlyList<Goods> goods)
    {
        Show(0f);
        titleText.text = title;
        list.Show(goods.Count, Content.Current["ShopListItem"], 166, 184, (i, card) => card.Get<ShopListItem>()!.Show(i, goods[i]));
    }

    public override void OnPressBack() => Hide(0.3f);
}
