/*
 * Lists shops, their goods and capsule machines, and sells from them. Buy handles goods and passes
 * ids that begin with "draw-" to PaidDraw; both take the price before they give. Packs for money
 * go another way: Pay notes the pack's name in the player's paid list, and verifyIAP later hands
 * over what is noted there. Limits rest on tallies kept under the good's id or the pack's product,
 * so those ids must stay the same for the tallies to hold.
 */
namespace Streetlore.Server;

// Buying, drawing, and packs from the store's counter.
partial class Calls
{
    /// <summary>Where nobody counts, the game offers a hundred at a press, and one more with each.</summary>
    const int MostAtOnce = 999;

    void Shops()
    {
        // Sold-out packs are gone before the numbering, so the sequence has no gaps: if the first
        // shop is sold out, the second gets 0.
        On("GET /game/shops", ask => new
        {
            shops = world.Shops.shops.Where(shop => !IsSoldOut(ask.player, shop)).Select((shop, i) => Shop(ask.player, shop, i)),
        });
        On("GET /game/shopItems", ask =>
        {
            var shop = ShopById(ask.Query("shopID"));
            return new { shopItems = Shelf(shop).Select(entry => Good(ask.player, shop, entry.Good, entry.Number)) };
        });
        On("GET /game/shopDraws", ask =>
        {
            var shop = ShopById(ask.Query("shopID"));
            var draw = DrawNamed(shop.draw);
            // A machine needs at least one entry in its cost, or First throws. The same holds
            // wherever a shop with a draw is listed.
            var cost = WorldData.Rewards(draw.cost).First();
            // The preview holds the six rows of least weight, which are the rarest.
            return new
            {
                shopItems = new[]
                {
                    new
                    {
                        _id = "draw-" + draw.name,
                        createdAt = Now.Date,
                        shopID = "shop-" + shop.name,
                        shopItemID = "draw-" + draw.name,
                        type = "draw",
                        drawID = "draw-" + draw.name,
                        worldLimit = -1,
                        personalLimit = -1,
                        reqItemID = cost.rewardID,
                        reqItemCount = cost.count,
                        sequence = 0,
                        background = WorldData.Picture(shop.model == "" ? world.Person(shop.keeper).model : shop.model),
                        drawInfo = new
                        {
                            _id = "draw-" + draw.name,
                            valid = true,
                            name = draw.name,
                            drawName = draw.name,
                            displayName = draw.Both(),
                            description = draw.about.Both(),
                            image = "",
                            maxDraw = draw.most,
                        },
                        drawPreview = draw.table.OrderBy(row => row.weight).Take(6).Select(row => WorldData.Reward(row.item, row.count)),
                    },
                },
            };
        });
        On("GET /game/drawList", ask =>
        {
            var draw = DrawNamed(Named(ask.Query("drawID"), "draw-"));
            // A row's share is probVal over totalProb: a weight of 5 in a total of 200 is 2.5
            // percent. The count of a win lies between count and count + countDev.
            return new
            {
                drawList = new[]
                {
                    new
                    {
                        _id = ask.Query("drawID"),
                        displayName = draw.Both(),
                        description = draw.about.Both(),
                        drawName = draw.name,
                        totalProb = draw.table.Sum(row => row.weight),
                        drawItems = draw.table.Select(row => new
                        {
                            name = row.item,
                            probVal = row.weight,
                            itemType = "item",
                            itemID = WorldData.Id(row.item),
                            count = row.count,
                            countDev = row.more,
                        }),
                    },
                },
            };
        });
        On("POST /game/buyItem", Buy);
        On("POST /app-products/verifyIAP", ask =>
        {
            // Each pack gets a reward list of its own, and a name that no shop bears any more is
            // passed over. ToList makes the gifts happen here; left lazy, the query would run
            // after Clear and find nothing.
            var lists = ask.player.paid.Select(name => world.Shops.shops.Called(name)).OfType<Shop>()
                .Select(pack => Give(ask.player, pack.gives)).ToList();
            // What has been handed over is struck off, so the next call starts with an empty list.
            ask.player.paid.Clear();
            return new { rewards = lists };
        });
    }

    /// <summary>
    /// At least one hour, since the result is a divisor below.
    /// </summary>
    static int RefreshHours(Shop shop) => Math.Max(1, shop.refreshHours);
    /// <summary>
    /// Deliveries are counted from midnight. With 6 hours, at 14:30 this is (14 / 6 + 1) * 6 =
    /// 18:00, and at 18:00 sharp it is already midnight.
    /// </summary>
    DateTime NextDelivery(Shop shop) => Now.Date.AddHours((Now.Hour / RefreshHours(shop) + 1) * RefreshHours(shop));

    /// <summary>
    /// What has a limit is always there, and so is what a story takes: whoever is sent here for it wants to play tonight.
    /// Of everything else each delivery brings every second one, by turns. A good is known by its place in the file.
    /// </summary>
    IEnumerable<(Good Good, int Number)> Shelf(Shop shop)
    {
        // Deliveries are numbered from the Unix epoch, and the number grows by one each time. With
        // 6 hours, the one ending at 06:00 on the first day is 1 and brings odd places; the next
        // is 2 and brings even ones.
        var delivery = (int)((NextDelivery(shop) - DateTime.UnixEpoch).TotalHours / RefreshHours(shop));
        static bool IsLimited(Good good) => LimitOf(good) >= 0 || good.worldLimit is not null;
        // A good belongs to a story when a stage advises or requires its item.
        bool IsOfStory(Good good)
            => world.Stages.stages.Exists(stage => stage.advice.Contains(good.item) || stage.requires.ContainsKey(good.item));
        // Goods get their numbers before the filter, so an id stays the same whatever is on the
        // shelf. Moving a good within the file changes its id, and its tallies start anew.
        return (shop.goods ?? []).Select((good, i) => (good, i))
            .Where(entry => IsLimited(entry.good) || IsOfStory(entry.good) || (entry.i + delivery) % 2 == 0);
    }

    Shop ShopById(string id)
        => world.Shops.shops.Called(Named(id, "shop-")) ?? throw new Refused("no_such_shop", "這家店搬走了。", "This shop has moved away.");
    CapsuleMachine DrawNamed(string name)
        => world.Draws.draws.Called(name) ?? throw new Refused("no_such_draw", "這台扭蛋機不見了。", "This capsule machine is gone.");
    /// <summary>
    /// A pack without a limit never sells out. The tally under the product is the one that Pay
    /// raises.
    /// </summary>
    static bool IsSoldOut(Player player, Shop shop)
        => shop.limit is not null && player.counts.GetValueOrDefault(shop.product) >= shop.limit;

    object Shop(Player player, Shop shop, int order)
    {
        var product = new { price = shop.price, productID = shop.product, currency = shop.currency };
        // Shops without a machine have no cost, and clients then get an empty item and 0.
        var cost = shop.draw == "" ? null : WorldData.Rewards(DrawNamed(shop.draw).cost).First();
        return new
        {
            _id = "shop-" + shop.name,
            sequence = order,
            name = shop.name,
            displayName = shop.Both(),
            description = shop.about.Both(),
            type = shop.type,
            itemCount = Shelf(shop).Count(),
            endDate = shop.endDays is { } days ? WorldData.OpenUntil(Now, days) : (DateTime?)null,
            nextRefresh = shop.goods is null ? (DateTime?)null : NextDelivery(shop),
            image = "scene:shops/shop_" + shop.name,
            fanCategory = shop.fans.FirstOrDefault() ?? "",
            redirectName = "",
            brandID = shop.brand == "" ? "" : "brand-" + shop.brand,
            // clients tell the price of a turn only where free ones are limited, though it be to none
            limit = shop.type != ShopKind.draw ? null : shop.freePerDay == 0 ? new { } : Limit(player, "freeDraw"),
            drawReqItemID = cost?.rewardID ?? "",
            drawReqItemAmount = cost?.count ?? 0,
            data = new
            {
                aosProductID = product,
                iosProductID = product,
                catalogBookName = shop.book,
                guaranteeItemID = shop.guarantee == "" ? "" : WorldData.Id(shop.guarantee),
                missionCampaignName = shop.campaign,
                scheduleLocalNotificationForNewFreeDraw = shop.notifyWhenFree,
            },
        };
    }

    // ---- goods, which may be limited for each, for each day, or for all

    static int LimitOf(Good good) => good.perDay ?? good.limit ?? -1;
    /// <summary>
    /// Goods limited per day are looked up in the day's use, all others in the lasting tally. Buy
    /// must write to the same place that is read here.
    /// </summary>
    int Bought(Player player, string id, Good good) => good.perDay is null ? player.counts.GetValueOrDefault(id) : Used(player, id).total;
    /// <summary>
    /// The number keeps two offers of one item in the same shop apart, each with its own limit.
    /// </summary>
    static string GoodId(Shop shop, Good good, int number) => $"good-{shop.name}-{good.item}-{number}";

    object Good(Player player, Shop shop, Good good, int number)
    {
        // A good without a price is shown with an empty item and 0. Of the limits, -1 means none.
        var price = WorldData.Rewards(good.price).FirstOrDefault();
        var id = GoodId(shop, good, number);
        return new
        {
            _id = id,
            shopID = "shop-" + shop.name,
            shopItemID = id,
            createdAt = Now.Date,
            type = "item",
            itemType = "item",
            itemID = WorldData.Id(good.item),
            itemCount = good.count,
            worldLimit = good.worldLimit ?? -1,
            personalLimit = LimitOf(good),
            reqItemID = price?.rewardID ?? "",
            reqItemCount = price?.count ?? 0,
            worldCount = Everyone.counts.GetValueOrDefault(id),
            personalCount = Bought(player, id, good),
        };
    }

    /// <summary>
    /// Order matters: amount, existence and limits are checked before the price is taken, so a
    /// refusal costs nothing, and tallies rise before the goods are given.
    /// </summary>
    object Buy(Ask ask)
    {
        var player = ask.player;
        var count = ask.Int("count");
        var wanted = ask.Text("itemListID");
        if (count is < 1 or > MostAtOnce) throw new Refused("wrong_count", "數量不對。", "That is no amount to buy.");
        // The five characters cut off are "draw-"; the rest is the machine's name.
        if (wanted.StartsWith("draw-")) return new { items = PaidDraw(player, DrawNamed(wanted[5..]), count) };
        // Ids are built afresh and compared, not taken apart, because names may contain hyphens
        // themselves. Without a match the pair is empty and good is null.
        var (id, good) = world.Shops.shops.SelectMany(shop => (shop.goods ?? []).Select((good, i) => (GoodId(shop, good, i), good)))
            .FirstOrDefault(entry => entry.Item1 == wanted);
        if (good is null) throw new Refused("no_such_good", "這個已經不賣了。", "That is no longer for sale.");
        // With a limit of 5 and 3 bought, 2 more pass and 3 are refused. A limit of -1 skips the
        // check, while 0 refuses any amount.
        if (LimitOf(good) is >= 0 and var most && Bought(player, id, good) + count > most)
            throw new Refused("sold_out", "你的份已經買完了。", "You have bought your share.");
        // This limit is shared by all players, so its tally lies with Everyone and not with the
        // player.
        if (good.worldLimit is not null && Everyone.counts.GetValueOrDefault(id) + count > good.worldLimit)
            throw new Refused("sold_out", "賣完了。", "Sold out.");
        Take(player, Times(good.price, count));
        if (good.perDay is null) Count(player.counts, id, count);
        else Today(player, id).total += count;
        // Only goods with a common limit are counted for everyone, so worldCount stays 0 for the
        // rest.
        if (good.worldLimit is not null) Count(Everyone.counts, id, count);
        // Buying 4 of a good that comes in threes gives 12.
        return new { items = Give(player, good.item, good.count * count) };
    }

    // ---- capsules

    /// <summary>A machine may have free twists every day; the others cost tickets.</summary>
    List<Reward> PaidDraw(Player player, CapsuleMachine draw, int count)
    {
        // Each machine has its own maximum, besides MostAtOnce.
        if (count > draw.most) throw new Refused("wrong_count", "一次轉太多了。", "Too many at a time.");
        // Only a single twist can be free; two or more are paid in full even if a free one is
        // left. The day's tally is one for all machines together, and some shop with this machine
        // must offer free twists.
        var isFree = count == 1 && Today(player, "freeDraw").total < world.PerDay("freeDraw")
            && world.Shops.shops.Any(shop => shop.draw == draw.name && shop.freePerDay > 0);
        if (isFree) Use(player, "freeDraw", world.PerDay("freeDraw"), "", "");
        else Take(player, Times(draw.cost, count));
        return Twist(player, draw, count);
    }

    /// <summary>
    /// Takes no payment, so callers settle that first: PaidDraw takes tickets, and Redeem marks the
    /// code as used.
    /// </summary>
    List<Reward> Twist(Player player, CapsuleMachine draw, int count)
    {
        var table = draw.table.ToList();
        var given = new List<Reward>();
        for (; count > 0; count--)
        {
            var row = Draw(table, row => row.weight);
            // Next leaves out its upper bound, hence the + 1: a row with count 2 and more 3 gives
            // 2 to 5 pieces.
            given.AddRange(Give(player, row.item, row.count + _chance.Next(row.more + 1)));
        }
        return given;
    }

    /// <summary>What somebody is about to buy, and for how much.</summary>
    internal Both? Offer(string product)
        => world.Shops.shops.FirstOrDefault(shop => shop.product == product) is { } pack
            ? new(Offer(pack, "zh"), Offer(pack, "en")) : null;

    /// <summary>
    /// Reads like "Name: 3 × this, 1 × that. Currency price", with names in the given language.
    /// </summary>
    string Offer(Shop pack, string language)
    {
        var content = pack.gives.Select(gift => $"{gift.Value} × {world.Item(gift.Key).In(language)}");
        return $"{pack.In(language)}: {string.Join(", ", content)}. {pack.currency} {pack.price}";
    }

    /// <summary>
    /// The receipt is measured in characters, and MostWaiting counts packs paid for but not yet
    /// handed over.
    /// </summary>
    const int LongestReceipt = 100, MostWaiting = 20;

    /// <summary>
    /// The play money counter: a purchase counts once for each receipt, and waits to be handed over. Anybody may pay for anybody,
    /// but not heap up so much that the player's books grow heavy.
    /// </summary>
    internal Task<bool> Pay(string playerID, string product, string receipt) => _store.Do(() =>
    {
        if (receipt.Length is 0 or > LongestReceipt) return false;
        if (PlayerNumbered(playerID) is not { } known) return false;
        if (world.Shops.shops.FirstOrDefault(shop => shop.product == product) is not { } pack) return false;
        var player = _store.Find<Player>(known.id)!;
        // A receipt seen before is confirmed again without a second pack. This has to come before
        // the check for limits, or repeating the very purchase that used up a limit would be
        // turned down.
        if (player.done.Contains("receipt:" + receipt)) return true;
        if (IsSoldOut(player, pack) || player.paid.Count >= MostWaiting) return false;
        player.done.Add("receipt:" + receipt);
        // IsSoldOut reads this tally, so the limit counts packs when they are paid, not when they
        // are handed over.
        Count(player.counts, product);
        // Just the name is kept; verifyIAP looks up the contents when it hands the pack over.
        player.paid.Add(pack.name);
        return true;
    });
}
