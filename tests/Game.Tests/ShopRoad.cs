/*
 * Goes through shops, product pages and capsule machines as a player would, against the server
 * that WithServer provides. Many tests open a screen by a redirect, wait with Until for what the
 * server delivers, step on until movements are over, call what a button calls, and compare the
 * screen with Model. Tests about time set a date one second into the past and let the open screen
 * notice it. New goods are recognised by Model.shops being another object than before. Rows and
 * products that need no delivery are filled by hand.
 */
namespace Streetlore.Tests;

/// <summary>Shopping with one's own finger, against the game's own server.</summary>
public class ShopRoad : WithServer
{
    /// <summary>Set to a folder, the tests leave pictures of their way there.</summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }
    /// <summary>
    /// Takes the name without its prefix: Own("glimmer") counts "item-glimmer".
    /// </summary>
    static int Own(string name) => Model.GetPlayerItemCount("item-" + name);
    void Until(Func<bool> done, string what) => game.Until(() => done(), what);

    [Test]
    public void GoodsAreFoundAndBought()
    {
        Common.HandleRedirect("shop");
        Until(() => NewShopUI.Instance.showingShops.Count > 0, "packs");
        game.Step(0.6f);
        Look("shop-packs");
        // Comparing the distinct types with a single one also fails on an empty list, so the tab
        // must show something and nothing of another kind.
        Assert.That(NewShopUI.Instance.showingShops.Select(shop => shop.type).Distinct(), Is.EqualTo(new[] { "iap" }));
        var pocket = NewShopUI.Instance.listView.GetListItem<NewShopListItem>(0)!.face;
        Assert.That((pocket.shopNameText.text, pocket.priceText.text), Is.EqualTo(("Pocket Glimmer", "HKD 8")), "what it costs stands there once");

        NewShopUI.Instance.tabBar.OnPress(1);
        game.Step(0.6f);
        Look("shop-list");
        Assert.That(NewShopUI.Instance.showingShops.Select(shop => shop.type).Distinct(), Is.EqualTo(new[] { "item" }));

        NewShopUI.Instance.listView.GetListItem<NewShopListItem>(0)!.face.OnPress();
        Until(() => ShopDetailUI.HasInstance && ShopDetailUI.Instance.customListView.GetAllActiveItems().Count > 0, "goods");
        game.Step(0.6f);
        Look("shop-detail");

        // A negative limit means none. At 10 glimmers or fewer apiece, two cost 20 at most.
        static bool CanPayTwo(mShopItem good)
            => good.personalLimit < 0 && good.worldLimit < 0 && good.reqItemID == "item-glimmer" && good.reqItemCount <= 10;
        var shelf = ShopDetailUI.Instance.customListView.GetAllActiveItems().Cast<ShopDetailListRow>().SelectMany(row => row.items);
        var wanted = shelf.First(item => item.owner.active && CanPayTwo(item.data));       // each delivery brings others
        var (good, name) = (wanted.data, wanted.data.data!.name!);
        // Both are what the player owns before the purchase; paid is the stock of glimmers and
        // becomes a price only when the later stock is taken from it. A good that gives 3 pieces
        // for 5 glimmers must end as (6, 10), since two are bought.
        var (had, paid) = (Own(name), Own("glimmer"));
        wanted.OnPress();
        game.Step(0.6f);
        var screen = ShopProductUI.Instance;
        // The page starts with an amount of one, so a single press makes it two.
        screen.onPressIncrease();
        game.Step(0.1f);
        Look("shop-product");
        screen.OnPressBuy();
        Until(() => ToastUI.HasInstance && ToastUI.Instance.showing, "thanks");
        game.Step(0.5f);
        Look("shop-bought");
        var traded = (Own(name) - had, paid - Own("glimmer"));
        Assert.That((traded, ShopProductUI.HasInstance), Is.EqualTo(((2 * good.itemCount, 2 * good.reqItemCount), false)));
    }

    /// <summary>Its rows lie in pairs there, and nobody knows how high those are that were not reached yet.</summary>
    [TestCase(0, 0)]
    [TestCase(150, 75)]
    public void WhoMakesTheWindowWiderForAMomentStaysAtTheSameGoods(float offset, float wide)
    {
        Common.HandleRedirect("shopDetail", "ho_stall");
        Until(() => ShopDetailUI.HasInstance && ShopDetailUI.Instance.customListView.contentHeight > 0, "the stall");
        game.Step(1);
        var list = ShopDetailUI.Instance.scrollRect;
        list.offset = offset;
        game.Step(0.5f);
        var places = new List<float>();
        // Narrow, wide, narrow again. With its rows in pairs the list is about half as high, so an
        // offset of 150 becomes 75 and must return to 150 afterwards. The 12 units of tolerance
        // are far less than the 75 that a list without this care would be off.
        foreach (var beside in (float[])[0, game.canvas.units, 0])
        {
            game.canvas.roomBeside = beside;
            game.Step(0.5f);
            places.Add(list.offset);
        }
        Assert.That(places, Is.EqualTo(new[] { offset, wide, offset }).Within(12));
    }

    [Test]
    public void InAWiderWindowAMarkStaysWithItsTab()
    {
        NewShopUI.Instance.Show(0.3f);
        RewardUI.Instance.Show(0.3f);
        game.Step(1);
        game.canvas.roomBeside = game.canvas.units;
        // One short step is all the marks get to follow their tabs to the new places.
        game.Step(0.1f);
        static float Middle(CanvasRect place) => place.OnScreen(0.5f, 0).X;
        var (shops, coupons) = (NewShopUI.Instance.tabBar, RewardUI.Instance.tabBar);
        Assert.That(new[] { Middle(shops.tabBg), Middle(coupons.indicator!) },
            Is.EqualTo(new[] { Middle(shops.items[0].rect), Middle(coupons.items[0].rect) }).Within(1));
    }

    /// <summary>Whoever has put up a sticker does not spend a player's money.</summary>
    [Test]
    public void ACodeShowsAPackAndBuysNothing()
    {
        SceneController.HandleQrResult(new() { type = "shop", shopID = "shop-pack_pocket" });
        Until(() => ShopDetailUI.HasInstance, "its page");
        game.Until(() => ShopDetailUI.Instance.noGoods.active, "where to buy it");
        // No IapManager may exist by now: the code has led to a page that says where to buy, and
        // has not even begun a purchase.
        Assert.That((ShopDetailUI.Instance.noGoodsText.text, IapManager.HasInstance), Is.EqualTo(("ShopDetailUI__pack".Tr(), false)));
    }

    [Test]
    public void TheListFollowsTheTime()
    {
        NewShopUI.Instance.Show("item", null);
        Until(() => NewShopUI.Instance.showingShops.Count > 1, "shops");
        game.Step(0.2f);
        // Model.shops is kept to be compared by reference: a delivery puts another list in its
        // place, even if the same shops are in it.
        var (list, shops, first) = (NewShopUI.Instance, Model.shops, NewShopUI.Instance.showingShops[0]);
        // The end of a shop is set by the device's clock here, while the next refresh below is set
        // by TimeService. Each date has to be moved on its own clock.
        first.endDate = DeviceClock.Now.AddSeconds(-1);
        game.Step(1.2f);
        Assert.That(list.showingShops, Does.Not.Contain(first), "a shop that has closed");

        // Only the client's copy is changed. The delivery that it brings about holds the server's
        // own dates, which is why the shop closed above is back in the list at the end.
        list.showingShops[0].nextRefresh = TimeService.Now.AddSeconds(-1);
        Until(() => Model.shops != shops, "new goods");
        game.Step(0.2f);
        shops = Model.shops;
        // A refresh that kept asking would have replaced Model.shops again within these 2.5
        // seconds.
        game.Step(2.5f);
        Assert.That((Model.shops == shops, list.showingShops.Any(shop => shop.id == first.id)), Is.EqualTo((true, true)),
            "asked once, and the server says that the first is open");
    }

    [Test]
    public void AShopThatOneEntersFromTheMapGetsItsDeliveries()
    {
        Common.HandleRedirect("shopDetail", "ho_stall");
        Until(() => ShopDetailUI.HasInstance && ShopDetailUI.Instance.customListView.contentHeight > 0, "the stall");
        game.Step(1);
        // The shop object itself is kept, because the delivery must give the open page another
        // one, whose next refresh lies in the future.
        var shop = ShopDetailUI.Instance.data!;
        shop.nextRefresh = TimeService.Now.AddSeconds(-1);
        game.Step(1.5f);
        Assert.That((ShopDetailUI.Instance.data == shop, ShopDetailUI.Instance.data!.nextRefresh > TimeService.Now), Is.EqualTo((false, true)));
    }

    /// <summary>Else the shelf would come between a finger and the button that it is about to press.</summary>
    [Test]
    public void ADeliveryStaysBelowTheGoodThatOneLooksAt()
    {
        NewShopUI.Instance.Show("item", null);
        Until(() => NewShopUI.Instance.showingShops.Count > 0, "shops");
        var (shop, shops) = (NewShopUI.Instance.showingShops[0], Model.shops);
        Common.OpenShop(shop);
        Until(() => ShopDetailUI.Instance.customListView.GetAllActiveItems().Count > 0, "goods");
        game.Step(0.6f);
        ((ShopDetailListRow)ShopDetailUI.Instance.customListView.GetAllActiveItems()[0]).items[0].OnPress();
        // The product page is open above the shop when its refresh falls due, so the page below
        // has to renew itself without coming to the front.
        shop.nextRefresh = TimeService.Now.AddSeconds(-1);
        Until(() => Model.shops != shops, "new goods");
        shops = Model.shops;
        game.Step(1.5f);
        // The page below must hold the very object from the new list, found by the id of the old
        // one, and that list must still be the same after another 1.5 seconds.
        Assert.That((Model.shops == shops, ShopDetailUI.Instance.data == shops!.Find(fresh => fresh.id == shop.id)), Is.EqualTo((true, true)),
            "one delivery is asked for once");
        // Whatever a finger in the middle of the window would meet must belong to the product
        // page.
        Assert.That(game.canvas.HitAt(new(187, 333))?.path, Does.Contain(nameof(ShopProductUI)));
    }

    [TestCase(1, 3, 33.33f)]
    [TestCase(1, 8, 12.5f)]
    [TestCase(2, 3, 66.67f)]
    [TestCase(1, 0, 0)]                                     // a table without weights
    public void ChancesAreToldInHundredths(int weight, int total, float percent)
    {
        var prize = new mDrawItem { itemID = "item-apple", probVal = weight };
        // Sort returns one entry more than the prizes it is given, and writes the percentage into
        // the prize itself: 2 of 3 is told as 66.67. With a total of zero the chance is 0, so
        // there must be no division by it.
        Assert.That((GachaDetailUI.Sort(new() { drawItems = [prize], totalProb = total }).Count, prize.displayProbVal),
            Is.EqualTo((2, percent)));
    }

    /// <summary>
    /// A row named SECTION is a heading, 30 high at index 0 and 57 further down. For a prize, count
    /// and countDev make a range: 2 and 3 read "x 2-5", because 2 + 3 = 5. Without a countDev it is
    /// "x 2", and a count of zero adds no words.
    /// </summary>
    [TestCase("SECTION", 0, 0, 0, "Sprizes", 30)]
    [TestCase("SECTION", 0, 0, 1, "Sprizes", 57)]
    [TestCase("apple", 0, 0, 1, "Apple 12.5%", 52)]
    [TestCase("apple", 2, 0, 1, "Apple x 2 12.5%", 52)]
    [TestCase("apple", 2, 3, 1, "Apple x 2-5 12.5%", 52)]
    public void ATableOfPrizesHasHeadings(string name, int count, int countDev, int index, string words, float height)
    {
        var row = Content.Current[nameof(ShopDrawItemListItem)].Make<ShopDrawItemListItem>(game.canvas.owner);
        row.Show(index, new mDrawItem { name = name, itemType = "S", itemID = "item-apple", count = count, countDev = countDev,
            displayProbVal = 12.5f });
        // The height is read below without any step of the game, so the row has to be laid out
        // here.
        row.rect.LayOutNow();
        // Blanks are taken out of a heading before it is compared, so "S prizes" would count as
        // "Sprizes"; the words of a prize keep theirs.
        var told = row.rarityGroup.active
            ? row.rarityText.text.Replace(" ", "") : $"{row.itemNameText.text} {row.probabilityValueText.text}";
        // The last value is false only if exactly one of the two groups is visible: a row is a
        // heading or a prize, not both.
        Assert.That((told, row.rect.height, row.rarityGroup.active == row.itemGroup.active), Is.EqualTo((words, height, false)));
    }

    /// <summary>
    /// In the first case 3 of 3 are bought, so the amount starts at 0, and 2 of 10 in stock fill
    /// the bar to 0.2. In the second, 5 - 2 leaves 3 as the most one can take. A personal limit of
    /// -1 is none: the 9 bought before do not matter, and the maximum is 100.
    /// </summary>
    [TestCase(3, 3, 0, 10, 8, 0.2f)]                        // used up; little left for everybody
    [TestCase(5, 2, 1, 10, 7, 0.3f)]
    [TestCase(-1, 9, 1, 10, 0, 1)]
    public void LimitsAreKept(int personalLimit, int personalCount, int amount, int worldLimit, int worldCount, float stock)
    {
        var good = new mShopItem { id = "good", itemID = "item-lotus_bun", itemCount = 2, reqItemID = "item-glimmer", reqItemCount = 1,
            personalLimit = personalLimit, personalCount = personalCount, worldLimit = worldLimit, worldCount = worldCount };
        var screen = ShopProductUI.Instance;
        screen.Show(good);
        Assert.That((screen.currentExchangeAmount, MathF.Round(screen.worldLimitBar.fill, 3), screen.worldLimitText.text),
            Is.EqualTo((amount, stock, $"{worldLimit - worldCount}/{worldLimit}")));
        screen.OnPressMax();
        Assert.That(screen.currentExchangeAmount, Is.EqualTo(personalLimit == -1 ? 100 : personalLimit - personalCount));
    }

    [Test]
    public void AFigureComesInABox()
    {
        // The reward is handed over directly, without a purchase, so what is tried is only how a
        // figure is presented.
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
        var machines = GachaListUI.Instance.gachaListView.GetActiveChildren<GachaListListItem>().ConvertAll(row => row.gachaItem);
        // Only the first two machines are compared: the first has a free turn and shows no price,
        // the second shows its price.
        Assert.That(machines.ConvertAll(one => (one.freeObject!.active, one.requestItemGroup!.active))[..2],
            Is.EqualTo(new[] { (true, false), (false, true) }), "each says what a turn costs");
        Wait(done => Model.GetShops(done, false));          // what the list shows is older from now on
        GachaListUI.Instance.gachaListView.GetListItem<GachaListListItem>(0)!.ToDetailPage();
        Until(() => GachaDetailUI.Instance.drawListGroup.active, "prizes");
        game.Step(0.6f);
        Look("gacha-detail");
        GachaDetailUI.Instance.drawOnce.OnPress();
        Until(() => GachaPresent.currentPresent.IsAlive(), "a play");
        // Up to six pictures are taken 0.7 seconds apart. The loop ends early with the play, which
        // may be shorter than the 4.2 seconds they cover.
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

    [Test]
    public void WhoeverWaitsAtAMachineForTheFreeTwistGetsIt()
    {
        Common.HandleRedirect("shopDetail", "street_capsules");
        Until(() => GachaDetailUI.HasInstance && GachaDetailUI.Instance.drawListGroup.active, "prizes");
        var twist = GachaDetailUI.Instance.drawOnce;
        twist.OnPress();
        // The free turn must be seen as used before time moves on, or the wait at the end would be
        // over at once.
        Until(() => !twist.freeObject.active, "the end of the free one");
        using var nap = new Nap();
        // The nap and now move by the same 13 hours. From noon, where a run begins by default,
        // that leads to one o'clock the next morning, and so past midnight.
        nap.Take(TimeSpan.FromHours(13));
        now += TimeSpan.FromHours(13);
        game.Until(() => twist.freeObject.active, "a new day", seconds: 10);
    }

    [Test]
    public void WithTheLastTicketTheKnobsComeToRest()
    {
        Wait(done => Model.GetShops(done, false));
        var machine = GachaDetailUI.Instance;
        // A free machine would leave the ticket where it is, so the first one that costs something
        // is taken.
        machine.Show(Model.GetActiveShops("draw").First(shop => !shop.IsFree()));
        Until(() => machine.drawListGroup.active, "prizes");
        // The test rests on a player who starts with exactly one ticket. The button is lit with it
        // and must have gone dark when the prize appears, without the page being opened anew.
        Assert.That((Own("lucky_ticket"), machine.drawOnce.enoughItemButtonBg.active), Is.EqualTo((1, true)));
        machine.drawOnce.OnPress();
        Until(() => GetRewardUI.HasInstance, "a prize");
        Assert.That((Own("lucky_ticket"), machine.drawOnce.enoughItemButtonBg.active), Is.EqualTo((0, false)));
    }

    [Test]
    public void ALinkLeadsToTheMachinesOfOneBrand()
    {
        Wait(done => Model.GetShops(done, false));
        // The last brand is chosen because its index, brands.Count - 1, differs from the 0 of the
        // first as soon as there are two. The redirect takes the brand's name, not its id.
        var brand = DataCollection.getBrandById(Model.GetActiveShops("draw").Select(shop => shop.brandID).Distinct().Last())!;
        Common.HandleRedirect("drawShop", brand.name);
        Until(() => GachaListUI.HasInstance && GachaListUI.Instance.gachaListView.owner.active, "machines");
        game.Step(0.8f);
        Look("gacha-brand");
        var list = GachaListUI.Instance;
        var icons = list.categoryListView.GetActiveChildren<GachaListCategoryListItem>();
        Assert.That((list.categoryText.text, list.currentIndex, icons.Count),
            Is.EqualTo((brand.displayName.GetValue(), list.brands.Count - 1, list.brands.Count)));
        Assert.That(list.categoryListView.content!.rect!.anchoredPosition.X, Is.EqualTo(0).Within(0.5f), "few of them stay where they are");
    }

    /// <summary>The capsule is as rare as the best thing in it; a finger takes it to the end, once.</summary>
    [TestCase("apple", "normal")]
    [TestCase("apple wishing_star", "topRare")]
    [TestCase("", "normal")]
    public void ThePlayIsAsRareAsItsBestPrize(string items, string stage)
    {
        var (image, ended) = (new SceneObject("image", game.canvas.owner).Add<Image>(), 0);
        // Without RemoveEmptyEntries an empty text would give one prize called "item-". So it
        // gives an empty list, for which the play must still be a normal one.
        var won = items.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => new mItem { itemID = "item-" + name }).ToList();
        GachaPresent.GetTexture(image, () => ended++, won);
        Until(() => GachaPresent.currentPresent.IsAlive(), "a play");
        var present = GachaPresent.currentPresent!;
        // The names of all active variants are joined, so a second one left switched on would show
        // up as "normal rare" and fail.
        var stages = new[] { present.normalVariant!, present.rareVariant!, present.superRareVariant!, present.topRareVariant! };
        Assert.That((string.Join(' ', stages.Where(one => one.active).Select(one => one.name)), image.picture is not null),
            Is.EqualTo((stage, true)));
        game.Step(0.1f);
        Look("gacha-variant-" + stage);
        // One tap has to bring the play to its end. Ended is a counter, not a flag, so a callback
        // that came both from the tap and from the play's own end would be seen as 2.
        game.Press(new(100, 100));
        game.Lift();
        game.Step(2.2f);
        Assert.That((ended, GachaPresent.currentPresent), Is.EqualTo((1, (GachaPresent?)null)), "sooner than by itself");
        // The image hangs on the game's canvas and not on the play, so the test has to remove it.
        image.owner.Destroy();
    }

    [Test]
    public void WhoComesWhileAPlayRunsWaitsForItsEnd()
    {
        var ended = "";
        PlayAnimationUI.Instance.ShowGacha("GoldCapsule", null, () => ended += "one ");
        // Asked for while the first play has only just begun, the second gets no play of its own.
        // The wait below stops at the first callback, and by then the text must already read "one
        // two ": both are told in the order in which they came.
        PlayAnimationUI.Instance.ShowGacha("PlainCapsule", null, () => ended += "two ");
        Until(() => ended != "", "the end");
        Assert.That((ended, GachaPresent.HasInstance), Is.EqualTo(("one two ", false)));
        Assert.That(SoundManager.isBgmPaused, Is.False, "the music is there again");
        PlayAnimationUI.Instance.Hide(0);
    }
}
