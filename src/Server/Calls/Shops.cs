using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Buying, drawing, and packs from the store's counter.
partial class Calls
{
    const int MostAtOnce = 99;

    void Shops()
    {
        On("GET /game/shops", ask => new { shops = world["shops"].List("shops").Where(shop => !IsSoldOut(ask.player, shop)).Select((shop, i) => Shop(ask.player, shop, i)) });
        On("GET /game/shopItems", ask =>
        {
            var shop = ShopById(ask.Query("shopID"));
            return new { shopItems = Shelf(shop).Select(entry => Good(ask.player, shop, entry.Good, entry.Number)) };
        });
        On("GET /game/shopDraws", ask =>
        {
            var shop = ShopById(ask.Query("shopID"));
            var (draw, cost) = (DrawNamed(shop.Text("draw")), WorldData.Rewards(DrawNamed(shop.Text("draw"))["cost"]).First());
            return new
            {
                shopItems = new[]
                {
                    new
                    {
                        _id = "draw-" + draw.Text("name"), createdAt = Now.Date, shopID = "shop-" + shop.Text("name"), shopItemID = "draw-" + draw.Text("name"), type = "draw", drawID = "draw-" + draw.Text("name"), worldLimit = -1, personalLimit = -1,
                        reqItemID = cost.rewardID, reqItemCount = cost.count, sequence = 0, background = WorldData.Picture(shop["model"] is null ? world.Person(shop.Text("keeper")) : shop),
                        drawInfo = new { _id = "draw-" + draw.Text("name"), valid = true, name = draw.Text("name"), drawName = draw.Text("name"), displayName = draw.Both(), description = draw["about"].Both(), image = "", maxDraw = draw.Int("most") },
                        drawPreview = draw.List("table").OrderBy(row => row.Int("weight")).Take(6).Select(row => WorldData.Reward(row.Text("item"), row.Int("count"))),
                    },
                },
            };
        });
        On("GET /game/drawList", ask =>
        {
            var draw = DrawNamed(Named(ask.Query("drawID"), "draw-"));
            return new
            {
                drawList = new[]
                {
                    new
                    {
                        _id = ask.Query("drawID"), displayName = draw.Both(), description = draw["about"].Both(), drawName = draw.Text("name"), totalProb = draw.List("table").Sum(row => row.Int("weight")),
                        drawItems = draw.List("table").Select(row => new { name = row.Text("item"), probVal = row.Int("weight"), itemType = "item", itemID = WorldData.Id(row.Text("item")), count = row.Int("count"), countDev = row.Int("more") }),
                    },
                },
            };
        });
        On("POST /game/buyItem", Buy);
        On("POST /app-products/verifyIAP", ask =>
        {
            var lists = ask.player.paid.Select(name => world.Find("shops", "shops", name)).OfType<JsonNode>().Select(pack => Give(ask.player, WorldData.Amounts(pack["gives"]))).ToList();
            ask.player.paid.Clear();
            return new { rewards = lists };
        });
    }

    static int RefreshHours(JsonNode shop) => Math.Max(1, shop.Int("refreshHours", 24));
    DateTime NextDelivery(JsonNode shop) => Now.Date.AddHours((Now.Hour / RefreshHours(shop) + 1) * RefreshHours(shop));

    /// <summary>
    /// What has a limit is always there; of everything else each delivery brings every second one, by turns.
    /// A good is known by its place in the file.
    /// </summary>
    IEnumerable<(JsonNode Good, int Number)> Shelf(JsonNode shop)
    {
        var delivery = (int)((NextDelivery(shop) - DateTime.UnixEpoch).TotalHours / RefreshHours(shop));
        static bool IsLimited(JsonNode good) => LimitOf(good) >= 0 || good["worldLimit"] is not null;
        return shop.List("goods").Select((good, i) => (good, i)).Where(entry => IsLimited(entry.good) || (entry.i + delivery) % 2 == 0);
    }

    JsonNode ShopById(string id) => world.Find("shops", "shops", Named(id, "shop-")) ?? throw new Refused("no_such_shop", "這家店搬走了。", "This shop has moved away.");
    JsonNode DrawNamed(string name) => world.Find("draws", "draws", name) ?? throw new Refused("no_such_draw", "這台扭蛋機不見了。", "This capsule machine is gone.");
    static bool IsSoldOut(Player player, JsonNode shop) => shop["limit"] is not null && player.counts.GetValueOrDefault(shop.Text("product")) >= shop.Int("limit");

    object Shop(Player player, JsonNode shop, int order)
    {
        var product = new { price = shop.Number("price"), productID = shop.Text("product"), currency = shop.Text("currency") };
        var cost = shop["draw"] is null ? null : WorldData.Rewards(DrawNamed(shop.Text("draw"))["cost"]).First();
        return new
        {
            _id = "shop-" + shop.Text("name"), sequence = order, name = shop.Text("name"), displayName = shop.Both(), description = shop["about"].Both(), type = shop.Text("type"), itemCount = Shelf(shop).Count(),
            endDate = shop["endDays"] is null ? (DateTime?)null : WorldData.OpenUntil(Now, shop.Int("endDays")), nextRefresh = shop["goods"] is null ? (DateTime?)null : NextDelivery(shop), image = "scene:shops/shop_" + shop.Text("name"),
            fanCategory = shop.Texts("fans").FirstOrDefault() ?? "", redirectName = "", brandID = shop["brand"] is null ? "" : "brand-" + shop.Text("brand"), limit = shop["freePerDay"] is null ? null : Limit(player, "freeDraw"), drawReqItemID = cost?.rewardID ?? "", drawReqItemAmount = cost?.count ?? 0,
            data = new
            {
                aosProductID = product, iosProductID = product, catalogBookName = shop.Text("book"), guaranteeItemID = shop["guarantee"] is null ? "" : WorldData.Id(shop.Text("guarantee")), missionCampaignName = shop.Text("campaign"),
                scheduleLocalNotificationForNewFreeDraw = shop.Flag("notifyWhenFree"),
            },
        };
    }

    // ---- goods, which may be limited for each, for each day, or for all

    static int LimitOf(JsonNode good) => good.Int("perDay", good.Int("limit", -1));
    int Bought(Player player, string id, JsonNode good) => good["perDay"] is null ? player.counts.GetValueOrDefault(id) : Used(player, id).total;
    static string GoodId(JsonNode shop, JsonNode good, int number) => $"good-{shop.Text("name")}-{good.Text("item")}-{number}";

    object Good(Player player, JsonNode shop, JsonNode good, int number)
    {
        var (price, id) = (WorldData.Rewards(good["price"]).FirstOrDefault(), GoodId(shop, good, number));
        return new
        {
            _id = id, shopID = "shop-" + shop.Text("name"), shopItemID = id, createdAt = Now.Date, type = "item", itemType = "item", itemID = WorldData.Id(good.Text("item")), itemCount = good.Int("count"), worldLimit = good.Int("worldLimit", -1), personalLimit = LimitOf(good),
            reqItemID = price?.rewardID ?? "", reqItemCount = price?.count ?? 0, worldCount = Everyone.counts.GetValueOrDefault(id), personalCount = Bought(player, id, good),
        };
    }

    object Buy(Ask ask)
    {
        var (player, count, wanted) = (ask.player, ask.Int("count"), ask.Text("itemListID"));
        if (count is < 1 or > MostAtOnce) throw new Refused("wrong_count", "數量不對。", "That is no amount to buy.");
        if (wanted.StartsWith("draw-")) return new { items = PaidDraw(player, DrawNamed(wanted[5..]), count) };
        var (id, good) = world["shops"].List("shops").SelectMany(shop => shop.List("goods").Select((good, i) => (GoodId(shop, good, i), good))).FirstOrDefault(entry => entry.Item1 == wanted);
        if (good is null) throw new Refused("no_such_good", "這個已經不賣了。", "That is no longer for sale.");
        if (LimitOf(good) is >= 0 and var most && Bought(player, id, good) + count > most) throw new Refused("sold_out", "你的份已經買完了。", "You have bought your share.");
        if (good["worldLimit"] is not null && Everyone.counts.GetValueOrDefault(id) + count > good.Int("worldLimit")) throw new Refused("sold_out", "賣完了。", "Sold out.");
        Take(player, Times(WorldData.Amounts(good["price"]), count));
        if (good["perDay"] is null) Count(player.counts, id, count);
        else Today(player, id).total += count;
        if (good["worldLimit"] is not null) Count(Everyone.counts, id, count);
        return new { items = Give(player, new() { [good.Text("item")] = good.Int("count") * count }) };
    }

    // ---- capsules

    /// <summary>A machine may have free twists every day; the others cost tickets.</summary>
    List<Reward> PaidDraw(Player player, JsonNode draw, int count)
    {
        if (count > draw.Int("most")) throw new Refused("wrong_count", "一次轉太多了。", "Too many at a time.");
        var isFree = count == 1 && Today(player, "freeDraw").total < world.PerDay("freeDraw") && world["shops"].List("shops").Any(shop => shop.Text("draw") == draw.Text("name") && shop.Int("freePerDay") > 0);
        if (isFree) Use(player, "freeDraw", world.PerDay("freeDraw"), "", "");
        else Take(player, Times(WorldData.Amounts(draw["cost"]), count));
        return Twist(player, draw, count);
    }

    List<Reward> Twist(Player player, JsonNode draw, int count)
    {
        var (table, given) = (draw.List("table").ToList(), new List<Reward>());
        for (; count > 0; count--)
        {
            var row = Draw(table, row => row.Int("weight"));
            given.AddRange(Give(player, new() { [row.Text("item")] = row.Int("count") + _chance.Next(row.Int("more") + 1) }));
        }
        return given;
    }

    /// <summary>What somebody is about to buy, and for how much.</summary>
    internal string Offer(string product) => world["shops"].List("shops").FirstOrDefault(shop => shop.Text("product") == product) is { } pack ? $"{pack.Text("zh")} · {pack.Text("en")}: {pack.Text("currency")} {pack["price"]}" : "";

    const int LongestReceipt = 100;

    /// <summary>The play money counter: a purchase counts once for each receipt, and waits to be handed over.</summary>
    internal Task<bool> Pay(string playerID, string product, string receipt) => _store.Do(() =>
    {
        if (receipt.Length is 0 or > LongestReceipt) return false;
        if (_store.All<Player>().FirstOrDefault(player => player.playerID == playerID && !player.off) is not { } known) return false;
        if (world["shops"].List("shops").FirstOrDefault(shop => shop.Text("product") == product) is not { } pack) return false;
        var player = _store.Find<Player>(known.id)!;
        if (player.done.Contains("receipt:" + receipt)) return true;
        if (IsSoldOut(player, pack)) return false;
        player.done.Add("receipt:" + receipt);
        Count(player.counts, product);
        player.paid.Add(pack.Text("name"));
        return true;
    });
}
