using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Buying, drawing, coupons and partners.
partial class Calls
{
    void Shops()
    {
        On("GET /game/shops", ask => new JsonObject { ["shops"] = world["shops"].List("shops").Where(IsOpenShop).Select((shop, i) => Shop(ask.player, shop, i)).ToArray() });
        On("GET /game/shopItems", ask =>
        {
            var shop = ShopNamed(ask.Query("shopID"));
            return new JsonObject { ["shopItems"] = shop.List("goods").Select((good, i) => Good(ask.player, shop, good, i)).ToArray() };
        });
        On("GET /game/shopDraws", ask =>
        {
            var shop = ShopNamed(ask.Query("shopID"));
            var draw = DrawNamed(shop.Text("draw"));
            var (item, cost) = WorldData.Amounts(draw["cost"]).First();
            return new JsonObject
            {
                ["shopItems"] = new JsonArray(new JsonObject
                {
                    ["_id"] = "draw-" + draw.Text("name"), ["shopID"] = "shop-" + shop.Text("name"), ["shopItemID"] = "draw-" + draw.Text("name"), ["type"] = "draw", ["drawID"] = "draw-" + draw.Text("name"), ["worldLimit"] = -1, ["personalLimit"] = -1,
                    ["reqItemID"] = WorldData.Id(item), ["reqItemCount"] = cost, ["background"] = WorldData.Picture(world.Find("people", "people", shop.Text("keeper")) ?? shop),
                    ["drawInfo"] = new JsonObject { ["_id"] = "draw-" + draw.Text("name"), ["valid"] = true, ["displayName"] = draw.Both(), ["description"] = draw["about"].Both(), ["name"] = draw.Text("name"), ["drawName"] = draw.Text("name"), ["image"] = "", ["maxDraw"] = draw.Int("most") },
                    ["drawPreview"] = world.Rewards(draw.List("table").OrderBy(row => row.Int("weight")).Take(6).ToDictionary(row => row.Text("item"), row => row.Int("count"))),
                }),
            };
        });
        On("GET /game/drawList", ask =>
        {
            var draw = DrawNamed(Named(ask.Query("drawID"), "draw-"));
            return new JsonObject
            {
                ["drawList"] = new JsonArray(new JsonObject
                {
                    ["_id"] = ask.Query("drawID"), ["displayName"] = draw.Both(), ["description"] = draw["about"].Both(), ["drawName"] = draw.Text("name"), ["totalProb"] = draw.Int("total"),
                    ["drawItems"] = draw.List("table").Select(row => (JsonNode)new JsonObject
                    {
                        ["name"] = row.Text("item"), ["probVal"] = row.Int("weight"), ["itemType"] = "item", ["itemID"] = WorldData.Id(row.Text("item")), ["count"] = row.Int("count"), ["countDev"] = row.Int("more"),
                    }).ToArray(),
                }),
            };
        });
        On("POST /game/buyItem", Buy);
        On("POST /app-products/verifyIAP", ask => new JsonObject { ["rewards"] = Delivered(ask.player) });
        On("POST /players/couponCode", ask =>
        {
            UseCoupon(ask.player, ask.Text("pCouponID"), ask.Text("useCode"));
            return null;
        });
        On("POST /coupons/token", ask =>
        {
            UseCoupon(ask.player, ask.Text("pCouponID"), ask.Text("useCode"));
            return new JsonObject { ["tempToken"] = NewId() };
        });
        Partners();
    }

    // ---- shops

    bool IsOpenShop(JsonNode shop) => shop.Int("endDays") == 0 || Now < EndOf(shop);
    /// <summary>Shops with an end open again and again: their time is counted from the month's first day.</summary>
    DateTime EndOf(JsonNode shop) => new DateTime(Now.Year, Now.Month, 1, 0, 0, 0, DateTimeKind.Utc).AddDays(shop.Int("endDays") is > 28 or 0 ? 32 : 28 + shop.Int("endDays") % 3);
    JsonNode ShopNamed(string id) => world.Find("shops", "shops", Named(id, "shop-")) ?? throw new Refused("no_such_shop", "這家店搬走了。", "This shop has moved away.");
    JsonNode DrawNamed(string name) => world.Find("draws", "draws", name) ?? throw new Refused("no_such_draw", "這台扭蛋機不見了。", "This capsule machine is gone.");

    JsonNode Shop(Player player, JsonNode shop, int order)
    {
        var product = new JsonObject { ["price"] = shop.Number("price"), ["productID"] = shop.Text("product"), ["currency"] = shop.Text("currency") };
        var refresh = Math.Max(1, shop.Int("refreshHours", 24));
        return new JsonObject
        {
            ["_id"] = "shop-" + shop.Text("name"), ["sequence"] = order, ["name"] = shop.Text("name"), ["displayName"] = shop.Both(), ["description"] = shop["about"].Both(), ["type"] = shop.Text("type"), ["itemCount"] = shop.List("goods").Count(),
            ["endDate"] = shop["endDays"] is null ? null : EndOf(shop).Mark(), ["image"] = "scene:shops/shop_" + shop.Text("name"), ["brandID"] = shop["brand"] is null ? "" : "brand-" + shop.Text("brand"),
            ["nextRefresh"] = shop["goods"] is null ? null : Now.Date.AddHours((Now.Hour / refresh + 1) * refresh).Mark(), ["fanCategory"] = shop.Texts("fans").FirstOrDefault() ?? "", ["redirectName"] = "",
            ["limit"] = shop["freePerDay"] is null ? null : Limit(player, "freeDraw"), ["drawReqItemID"] = shop["draw"] is null ? "" : WorldData.Id("lucky_ticket"), ["drawReqItemAmount"] = shop["draw"] is null ? 0 : 1,
            ["data"] = new JsonObject
            {
                ["aosProductID"] = product, ["iosProductID"] = product.DeepClone(), ["catalogBookName"] = shop.Text("book"), ["guaranteeItemID"] = shop["guarantee"] is null ? "" : WorldData.Id(shop.Text("guarantee")),
                ["missionCampaignName"] = shop.Text("campaign"), ["scheduleLocalNotificationForNewFreeDraw"] = shop.Flag("notifyWhenFree"),
            },
        };
    }

    static string GoodId(JsonNode shop, int number) => $"good-{shop.Text("name")}-{number}";
    int Bought(Player player, string good, JsonNode about) => about["perDay"] is null ? player.counts.GetValueOrDefault(good) : Daily(player, good).total;
    static int LimitOf(JsonNode good) => good.Int("perDay", good.Int("limit", -1));

    JsonNode Good(Player player, JsonNode shop, JsonNode good, int number)
    {
        var (price, id) = (WorldData.Amounts(good["price"]).FirstOrDefault(), GoodId(shop, number));
        return new JsonObject
        {
            ["_id"] = id, ["shopID"] = "shop-" + shop.Text("name"), ["shopItemID"] = id, ["createdAt"] = Now.Date.Mark(), ["type"] = "item", ["itemType"] = "item", ["itemID"] = WorldData.Id(good.Text("item")), ["itemCount"] = good.Int("count"),
            ["worldLimit"] = good.Int("worldLimit", -1), ["personalLimit"] = LimitOf(good), ["reqItemID"] = price.Key is null ? "" : WorldData.Id(price.Key), ["reqItemCount"] = price.Value,
            ["worldCount"] = Everyone.counts.GetValueOrDefault(id), ["personalCount"] = Bought(player, id, good),
        };
    }

    JsonNode Buy(Ask ask)
    {
        var (player, count) = (ask.player, ask.Int("count"));
        if (count is < 1 or > 99) throw new Refused("wrong_count", "數量不對。", "That is no amount to buy.");
        if (ask.Text("itemListID").StartsWith("draw-")) return Draw(player, DrawNamed(ask.Text("itemListID")[5..]), count);
        foreach (var shop in world["shops"].List("shops").Where(IsOpenShop))
            foreach (var (number, good) in shop.List("goods").Index())
            {
                var id = GoodId(shop, number);
                if (id != ask.Text("itemListID")) continue;
                if (LimitOf(good) is >= 0 and var most && Bought(player, id, good) + count > most) throw new Refused("sold_out", "你的份已經買完了。", "You have bought your share.");
                if (good["worldLimit"] is not null && Everyone.counts.GetValueOrDefault(id) + count > good.Int("worldLimit")) throw new Refused("sold_out", "賣完了。", "Sold out.");
                Take(player, WorldData.Amounts(good["price"]).ToDictionary(entry => entry.Key, entry => entry.Value * count));
                if (good["perDay"] is null) player.counts[id] = player.counts.GetValueOrDefault(id) + count;
                else Daily(player, id).total += count;
                Everyone.counts[id] = Everyone.counts.GetValueOrDefault(id) + count;
                return new JsonObject { ["items"] = Give(player, new() { [good.Text("item")] = good.Int("count") * count }) };
            }
        throw new Refused("no_such_good", "這個已經不賣了。", "That is no longer for sale.");
    }

    /// <summary>One free twist a day for a machine that offers it; the others cost tickets.</summary>
    JsonNode Draw(Player player, JsonNode draw, int count)
    {
        if (count > draw.Int("most")) throw new Refused("wrong_count", "一次轉太多了。", "Too many at a time.");
        var free = Daily(player, "freeDraw");
        if (count == 1 && free.total < DailyLimits["freeDraw"] && world["shops"].List("shops").Any(shop => shop.Text("draw") == draw.Text("name") && shop.Int("freePerDay") > 0)) free.total++;
        else Take(player, WorldData.Amounts(draw["cost"]).ToDictionary(entry => entry.Key, entry => entry.Value * count));
        var items = new JsonArray();
        for (; count > 0; count--)
        {
            var at = _chance.Next(draw.Int("total"));
            var row = draw.List("table").First(row => (at -= row.Int("weight")) < 0);
            items.Add(Give(player, new() { [row.Text("item")] = row.Int("count") + _chance.Next(row.Int("more") + 1) })[0]!.DeepClone());
        }
        return new JsonObject { ["items"] = items };
    }

    /// <summary>What was paid at the counter page and not yet handed over, a list for each purchase.</summary>
    JsonArray Delivered(Player player)
    {
        var lists = new JsonArray();
        foreach (var name in player.paid)
            if (world.Find("shops", "shops", name) is { } pack) lists.Add(Give(player, WorldData.Amounts(pack["gives"])));
        player.paid.Clear();
        return lists;
    }

    /// <summary>The play money counter: every purchase is recorded once for each receipt.</summary>
    internal bool Pay(string playerID, string product, string receipt) => _store.Do(() =>
    {
        if (_store.All<Player>().Find(known => known.playerID == playerID) is not { off: false } player || world["shops"].List("shops").FirstOrDefault(shop => shop.Text("product") == product) is not { } pack || receipt == "") return false;
        if (pack["limit"] is not null && player.counts.GetValueOrDefault(product) >= pack.Int("limit")) return false;
        if (!player.done.Add("receipt:" + receipt)) return true;
        player.counts[product] = player.counts.GetValueOrDefault(product) + 1;
        player.paid.Add(pack.Text("name"));
        return true;
    });

    // ---- coupons

    void GiveCoupon(Player player, string name)
    {
        var coupon = world.Find("coupons", "coupons", name)!;
        player.coupons.Add(new() { id = NewId(), name = name, code = coupon.Text("code", coupon.Text("link", name)), until = Now.AddDays(coupon.Int("days")) });
    }

    JsonObject Coupons(Player player)
    {
        JsonNode Record(Player.Coupon own) => new JsonObject
        {
            ["_id"] = own.id, ["playerID"] = player.playerID, ["couponID"] = "coupon-" + own.name, ["redeemed"] = IsUsed(own), ["createdAt"] = "", ["expiryTime"] = own.until?.Mark(), ["expired"] = own.until < Now,
            ["code"] = new JsonObject { ["codeType"] = About(own).Text("codeKind"), ["code"] = own.code }, ["useCount"] = own.used, ["useCode"] = About(own)["password"] is not null, ["useCountLimit"] = About(own).Int("uses", 1),
        };
        return new() { ["validCoupons"] = player.coupons.Where(IsValid).Select(Record).ToArray(), ["invalidCoupons"] = player.coupons.Where(own => !IsValid(own)).Select(Record).ToArray() };
    }

    JsonNode About(Player.Coupon own) => world.Find("coupons", "coupons", own.name)!;
    bool IsUsed(Player.Coupon own) => About(own).Int("uses", 1) is > 0 and var uses && own.used >= uses;
    bool IsValid(Player.Coupon own) => !IsUsed(own) && !(own.until < Now);

    void UseCoupon(Player player, string id, string code)
    {
        if (player.coupons.Find(own => own.id == id) is not { } coupon || !IsValid(coupon)) throw new Refused("coupon_over", "這張券不能用了。", "This coupon can no longer be used.");
        if (About(coupon).Text("password") is { Length: > 0 } password && password != code) throw new Refused("wrong_code", "密碼不對。", "That is not the password.");
        coupon.used++;
    }

    // ---- partners and their places

    JsonNode Directory => world["coupons"]["directory"]!;

    void Partners()
    {
        OnOpen("GET /retails/get", _ =>
        {
            var (country, regions) = (Directory["country"]!, Directory.List("regions").ToList());
            return new JsonObject
            {
                ["categories"] = Directory.List("categories").Select(category => (JsonNode)new JsonObject { ["_id"] = category.Text("name"), ["displayName"] = category.Both(), ["name"] = category.Text("name") }).ToArray(),
                ["countries"] = new JsonArray(new JsonObject
                {
                    ["_id"] = country.Text("name"), ["displayName"] = country.Both(), ["name"] = country.Text("name"),
                    ["regions"] = regions.Select(region => (JsonNode)new JsonObject
                    {
                        ["_id"] = region.Text("name"), ["displayName"] = region.Both(), ["name"] = region.Text("name"), ["retailCountryID"] = country.Text("name"),
                        ["districts"] = region.Texts("districts").Select(name => (JsonNode)new JsonObject
                        {
                            ["_id"] = name, ["displayName"] = (world.Find("people", "districts", name) ?? region).Both(), ["name"] = name, ["retailRegionID"] = region.Text("name"), ["retailCountryID"] = country.Text("name"),
                        }).ToArray(),
                    }).ToArray(),
                }),
                ["retails"] = world["coupons"].List("partners").Select(partner => (JsonNode)new JsonObject
                {
                    ["_id"] = partner.Text("name"), ["logo"] = WorldData.Picture(partner), ["name"] = partner.Text("name"), ["displayName"] = partner.Both(), ["retailCategoryID"] = Directory.List("points").FirstOrDefault(point => point.Text("partner") == partner.Text("name")).Text("category"),
                }).ToArray(),
                ["retailPoints"] = Directory.List("points").Select(point => (JsonNode)new JsonObject
                {
                    ["_id"] = point.Text("name"), ["displayName"] = point.Both(), ["name"] = point.Text("name"), ["retailID"] = point.Text("partner"), ["retailName"] = point.Text("partner"), ["retailDistrictID"] = point.Text("district"), ["retailCategoryID"] = point.Text("category"),
                    ["logo"] = WorldData.Picture(PartnerOf(point)), ["retailRegionID"] = regions.Find(region => region.Texts("districts").Contains(point.Text("district")))?.Text("name"), ["retailCountryID"] = country.Text("name"), ["point"] = null,
                }).ToArray(),
            };
        });
        On("POST /retail-point", ask =>
        {
            var point = Point(ask.Text("retailPointName"));
            var partner = PartnerOf(point);
            return new JsonObject
            {
                ["retailPoint"] = new JsonObject
                {
                    ["_id"] = point.Text("name"), ["name"] = point.Text("name"), ["displayName"] = point.Both(), ["description"] = partner["about"].Both(), ["address"] = point["address"].Both(), ["buttonData"] = new JsonArray(), ["logo"] = WorldData.Picture(partner),
                    ["banner"] = Wire.Both(WorldData.Picture(partner), WorldData.Picture(partner)), ["retailID"] = partner.Text("name"), ["retailName"] = partner.Text("name"),
                },
                ["coupons"] = point.List("coupons").Select(offer =>
                {
                    var coupon = world.Coupon(world.Find("coupons", "coupons", offer.Text("coupon"))!).AsObject();
                    foreach (var (key, value) in Totals(ask.player, point, offer, offer.Text("coupon"))) coupon[key] = value?.DeepClone();
                    return (JsonNode)coupon;
                }).ToArray(),
                ["rewards"] = point.List("rewards").Select((offer, i) =>
                {
                    var reward = Totals(ask.player, point, offer, $"reward{i}");
                    (reward["_id"], reward["rewards"]) = ($"{point.Text("name")}/{i}", world.Rewards(WorldData.Amounts(offer["rewards"])));
                    return (JsonNode)reward;
                }).ToArray(),
            };
        });
        On("POST /retail-coupons/redeem", ask =>
        {
            var point = Directory.List("points").FirstOrDefault(point => (ask.Text("retailPointName") == "" || ask.Text("retailPointName") == point.Text("name")) && point.List("coupons").Any(offer => offer.Text("coupon") == ask.Text("couponName"))) ?? throw NotHere;
            var totals = CountOffer(ask.player, point, point.List("coupons").First(offer => offer.Text("coupon") == ask.Text("couponName")), ask.Text("couponName"));
            GiveCoupon(ask.player, ask.Text("couponName"));
            return totals;
        });
        On("POST /retail-rewards/redeem", ask =>
        {
            if (ask.Text("retailRewardID").Split('/') is not [var name, var number] || !int.TryParse(number, out var i) || Point(name).List("rewards").ElementAtOrDefault(i) is not { } offer) throw NotHere;
            var totals = CountOffer(ask.player, Point(name), offer, $"reward{i}");
            return new JsonObject { ["rewards"] = Give(ask.player, WorldData.Amounts(offer["rewards"])), ["updatedRetailReward"] = totals };
        });
        On("POST /retail-stage-ads/getAdsByStageID", ask => new JsonObject { ["ads"] = Directory.List("stageAds").Where(ad => "stage-" + ad.Text("stage") == ask.Text("stageID")).Select(ad => StageAd(ask.player, ad)).ToArray() });
        On("POST /retail-stage-ads/redeemCoupon", ask =>
        {
            var ad = Directory.List("stageAds").FirstOrDefault(ad => "ad-" + ad.Text("stage") == ask.Text("playerRetailStageAdID")) ?? throw NotHere;
            if (ask.player.counts.GetValueOrDefault("ad:" + ad.Text("stage")) >= ad.Int("limit", 1)) throw new Refused("limit_reached", "你已經領過了。", "You have had this one.");
            ask.player.counts["ad:" + ad.Text("stage")] = ask.player.counts.GetValueOrDefault("ad:" + ad.Text("stage")) + 1;
            GiveCoupon(ask.player, ad.Text("coupon"));
            return null;
        });
        On("POST /merchants/loginMembership", ask => Join(ask.player, ask.Text("merchantName")));
        On("POST /merchants/merchantReferral", ask => Join(ask.player, ask.Text("merchantName")));
        On("POST /merchants/saveRecord", ask =>
        {
            ask.player.records[$"own:{ask.Text("merchantID")}/{ask.Text("recordName")}"] = ask.Text("info");
            return new JsonObject();
        });
        On("GET /merchants/record", ask =>
        {
            var known = ask.player.records.GetValueOrDefault($"own:{ask.Query("merchantID")}/{ask.Query("recordName")}");
            return new JsonObject { ["record"] = known is null ? null : new JsonObject { ["valid"] = true, ["_id"] = ask.Query("recordName"), ["name"] = ask.Query("recordName"), ["info"] = known, ["merchantID"] = ask.Query("merchantID"), ["playerID"] = ask.player.playerID } };
        });
        On("POST /merchants/voteVarlo", ask =>
        {
            var votes = ask.body.List("data").Select(vote => world.ItemById(vote.Text("itemID")) ?? "").Where(song => ask.player.Has(song) > 0).ToList();
            if (votes.Count == 0) throw new Refused("no_vote", "先選一首歌。", "Choose a song first.");
            foreach (var song in votes)
            {
                Take(ask.player, song, 1);
                Everyone.counts["vote:" + song] = Everyone.counts.GetValueOrDefault("vote:" + song) + 1;
            }
            foreach (var key in (string[])["email", "phone", "firstName", "lastName"]) ask.player.records["vote:" + key] = ask.Text(key);
            return null;
        });
        On("GET /merchants/varloVote", ask => new JsonObject
        {
            ["record"] = new JsonObject(((string[])["email", "phone", "firstName", "lastName"]).Select(key => KeyValuePair.Create(key, (JsonNode?)ask.player.records.GetValueOrDefault("vote:" + key, "")))), ["votes"] = new JsonArray(),
        });
    }

    static Refused NotHere => new("no_such_offer", "這裡沒有這個優惠。", "There is no such offer here.");
    JsonNode Point(string name) => Directory.List("points").FirstOrDefault(point => point.Text("name") == name) ?? throw new Refused("no_such_place", "找不到這個地方。", "There is no such place.");
    JsonNode PartnerOf(JsonNode node) => world.Find("coupons", "partners", node.Text("partner"))!;

    static bool IsLeft(int limit, int total) => limit == -1 || total < limit;

    JsonObject Totals(Player player, JsonNode point, JsonNode offer, string name)
    {
        var key = $"offer:{point.Text("name")}/{name}";
        var (own, all) = (player.counts.GetValueOrDefault(key), Everyone.counts.GetValueOrDefault(key));
        return new()
        {
            ["worldLimit"] = offer.Int("worldLimit", -1), ["worldTotal"] = all, ["personalLimit"] = offer.Int("limit", -1), ["personalTotal"] = own,
            ["canRedeem"] = IsLeft(offer.Int("limit", -1), own) && IsLeft(offer.Int("worldLimit", -1), all),
        };
    }

    JsonObject CountOffer(Player player, JsonNode point, JsonNode offer, string name)
    {
        if (!Totals(player, point, offer, name).Flag("canRedeem")) throw new Refused("limit_reached", "已經領完了。", "None are left for you.");
        var key = $"offer:{point.Text("name")}/{name}";
        (player.counts[key], Everyone.counts[key]) = (player.counts.GetValueOrDefault(key) + 1, Everyone.counts.GetValueOrDefault(key) + 1);
        return Totals(player, point, offer, name);
    }

    /// <summary>Who supports a stage, as long as the player may still have their coupon.</summary>
    JsonNode? AdOf(Player player, string stage) => Directory.List("stageAds").FirstOrDefault(ad => ad.Text("stage") == stage && player.counts.GetValueOrDefault("ad:" + stage) < ad.Int("limit", 1));

    JsonNode StageAd(Player player, JsonNode ad)
    {
        var partner = PartnerOf(ad);
        var picture = Wire.Both(WorldData.Picture(partner), WorldData.Picture(partner));
        return new JsonObject
        {
            ["_id"] = "ad-" + ad.Text("stage"), ["playerRetailStageAdID"] = "ad-" + ad.Text("stage"), ["name"] = ad.Text("stage"), ["worldLimit"] = -1, ["personalLimit"] = ad.Int("limit", 1), ["chances"] = 100,
            ["image"] = picture, ["video"] = Wire.Both("", ""), ["content"] = partner["about"].Both(), ["introduction"] = ad["introduction"].Both(), ["startDate"] = "", ["endDate"] = "", ["website"] = "",
            ["coupon"] = world.Coupon(world.Find("coupons", "coupons", ad.Text("coupon"))!),
            ["retail"] = new JsonObject { ["_id"] = partner.Text("name"), ["logo"] = WorldData.Picture(partner), ["banner"] = picture.DeepClone(), ["name"] = partner.Text("name"), ["displayName"] = partner.Both(), ["description"] = partner["about"].Both(), ["address"] = Wire.Both("", ""), ["website"] = Wire.Both("", ""), ["phone"] = "", ["buttonData"] = new JsonArray() },
        };
    }

    JsonNode? Join(Player player, string partner)
    {
        if (world.Find("coupons", "partners", partner) is null) throw new Refused("no_such_partner", "找不到這個夥伴。", "There is no such partner.");
        if (!player.partners.Contains(partner)) player.partners.Add(partner);
        return null;
    }
}
