namespace Streetlore.Tests;

/// <summary>Shopping with one's own finger, against the game's own server.</summary>
public class ShopRoad : WithServer
{
    /// <summary>Set to a folder, the tests leave pictures of their way there.</summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }
    static int Own(string name) => Model.GetPlayerItemCount("item-" + name);
    void Until(Func<bool> done, string what) => game.Until(() => done(), what);

    [Test]
    public void GoodsAreFoundAndBought()
    {
        Common.HandleRedirect("shop");
        Until(() => NewShopUI.Instance.showingShops.Count > 0, "packs");
        game.Step(0.6f);
        Look("shop-packs");
        Assert.That(NewShopUI.Instance.showingShops.Select(shop => shop.type).Distinct(), Is.EqualTo(new[] { "iap" }));

        NewShopUI.Instance.tabBar.OnPress(1);
        game.Step(0.6f);
        Look("shop-list");
        Assert.That(NewShopUI.Instance.showingShops.Select(shop => shop.type).Distinct(), Is.EqualTo(new[] { "item" }));

        NewShopUI.Instance.listView.GetListItem<NewShopListItem>(0)!.face.OnPress();
        Until(() => ShopDetailUI.HasInstance && ShopDetailUI.Instance.customListView.GetAllActiveItems().Count > 0, "goods");
        game.Step(0.6f);
        Look("shop-detail");

        var buns = ((ShopDetailListRow)ShopDetailUI.Instance.customListView.GetAllActiveItems()[2]).items[0];
        var (had, paid) = (Own("lotus_bun"), Own("glimmer"));
        Assert.That(buns.data.itemID, Is.EqualTo("item-lotus_bun"));
        buns.OnPress();
        game.Step(0.6f);
        var screen = ShopProductUI.Instance;
        screen.onPressIncrease();
        Look("shop-product");
        screen.OnPressBuy();
        Until(() => ToastUI.HasInstance && ToastUI.Instance.showing, "thanks");
        game.Step(0.5f);
        Look("shop-bought");
        Assert.That((Own("lotus_bun") - had, paid - Own("glimmer"), ShopProductUI.HasInstance), Is.EqualTo((4, 10, false)));
    }

    [Test]
    public void AFigureComesInABox()
    {
        Common.HandleGetRewards([new() { rewardID = "item-figure_dodo_sailor", rewardType = "item", count = 1 }]);
        Until(() => GachaPresent.currentPresent.IsAlive(), "a box");
        Until(() => !GachaPresent.HasInstance, "an open box");
        game.Step(1.5f);
        Look("figure");
        Assert.That((PlayAnimationUI.HasInstance, GetRewardUI.Instance.bottomPanel.canvasGroup.alpha), Is.EqualTo((false, 1)));
    }

    [Test]
    public void CapsuleTurnsAndOpens()
    {
        Common.HandleRedirect("drawShop");
        Until(() => GachaListUI.HasInstance && GachaListUI.Instance.gachaListView.owner.active, "machines");
        game.Step(0.8f);
        Look("gacha-list");
        GachaListUI.Instance.gachaListView.GetListItem<GachaListListItem>(0)!.ToDetailPage();
        Until(() => GachaDetailUI.Instance.drawListGroup.active, "prizes");
        game.Step(0.6f);
        Look("gacha-detail");
        GachaDetailUI.Instance.drawOnce.OnPress();
        Until(() => GachaPresent.currentPresent.IsAlive(), "a play");
        for (var i = 0; i < 6 && GachaPresent.currentPresent.IsAlive(); i++)
        {
            game.Step(0.7f);
            Look("gacha-play" + i);
        }
        Until(() => GetRewardUI.HasInstance, "prizes in hand");
        game.Step(2);
        Look("gacha-reward");
        Assert.That((GachaPresent.HasInstance, PlayAnimationUI.HasInstance), Is.EqualTo((false, false)));
    }
}
