using System.Text.Json.Nodes;

namespace Streetlore.Server;

// The real shops of the city, and what they offer on the spot.
partial class Calls
{
    JsonNode Shopfronts => world["coupons"]["directory"]!;

    void Directory()
    {
        OnOpen("GET /retails/get", _ =>
        {
            var (country, regions, points) = (Shopfronts["country"]!, Shopfronts.List("regions").ToList(), Shopfronts.List("points").ToList());
            return new
            {
                categories = Shopfronts.List("categories").Select(category => new { _id = category.Text("name"), displayName = category.Both(), name = category.Text("name") }),
                countries = new[]
                {
                    new
                    {
                        _id = country.Text("name"), displayName = country.Both(), name = country.Text("name"),
                        regions = regions.Select(region => new
                        {
                            _id = region.Text("name"), displayName = region.Both(), name = region.Text("name"), retailCountryID = country.Text("name"),
                            districts = region.Texts("districts").Select(name => new { _id = name, displayName = world.Find("buildings", "districts", name).Both(), name, retailRegionID = region.Text("name"), retailCountryID = country.Text("name") }),
                        }),
                    },
                },
                retails = world["coupons"].List("partners").Select(partner => new
                {
                    _id = partner.Text("name"), logo = WorldData.Picture(partner), name = partner.Text("name"), displayName = partner.Both(), retailCategoryID = points.Find(point => point.Text("partner") == partner.Text("name")).Text("category"),
                }),
                retailPoints = points.Select(point => new
                {
                    _id = point.Text("name"), displayName = point.Both(), name = point.Text("name"), retailID = point.Text("partner"), retailName = point.Text("partner"), retailDistrictID = point.Text("district"), retailCategoryID = point.Text("category"),
                    logo = WorldData.Picture(world.Partner(point.Text("partner"))), retailRegionID = regions.Find(region => region.Texts("districts").Contains(point.Text("district"))).Text("name"), retailCountryID = country.Text("name"), point = new { _id = point.Text("name") },
                }),
            };
        });
        On("POST /retail-point", ask =>
        {
            var point = Point(ask.Text("retailPointName"));
            var partner = world.Partner(point.Text("partner"));
            return new
            {
                retailPoint = new
                {
                    _id = point.Text("name"), name = point.Text("name"), displayName = point.Both(), description = partner["about"].Both(), address = point["address"].Both(), buttonData = point.List("buttons").Select(Button), logo = WorldData.Picture(partner),
                    banner = WorldData.PictureInBoth(partner), retailID = partner.Text("name"), retailName = partner.Text("name"),
                },
                coupons = point.List("coupons").Select(offer => RetailCoupon(ask.player, point, offer)),
                rewards = point.List("rewards").Select((offer, i) => new
                {
                    _id = $"{point.Text("name")}/{i}", worldLimit = offer.Int("worldLimit", -1), worldTotal = WorldTotal(point, $"{i}"), personalLimit = offer.Int("limit", -1), personalTotal = OwnTotal(ask.player, point, $"{i}"), rewards = WorldData.Rewards(offer["rewards"]),
                }),
                gamePoint = point["game"] is null ? null : GamePoint(partner, point.Text("game")),
            };
        });
        On("POST /retail-coupons/redeem", ask =>
        {
            var name = ask.Text("couponName");
            var point = Shopfronts.List("points").FirstOrDefault(point => (ask.Text("retailPointName") == "" || ask.Text("retailPointName") == point.Text("name")) && point.List("coupons").Any(offer => offer.Text("coupon") == name)) ?? throw NotHere;
            var totals = Claim(ask.player, point, point.List("coupons").First(offer => offer.Text("coupon") == name), name);
            GiveCoupon(ask.player, name);
            return totals;
        });
        On("POST /retail-rewards/redeem", ask =>
        {
            if (ask.Text("retailRewardID").Split('/') is not [var name, var number] || !int.TryParse(number, out var i) || Point(name).List("rewards").ElementAtOrDefault(i) is not { } offer) throw NotHere;
            var updatedRetailReward = Claim(ask.player, Point(name), offer, $"{i}");
            return new { rewards = Give(ask.player, WorldData.Amounts(offer["rewards"])), updatedRetailReward };
        });
        On("POST /retail-stage-ads/getAdsByStageID", ask => new { ads = new[] { AdOf(ask.player, StageById(ask.Text("stageID"))) }.OfType<object>() });
        On("POST /retail-stage-ads/redeemCoupon", ask =>
        {
            var ad = Shopfronts.List("stageAds").FirstOrDefault(ad => "ad-" + ad.Text("stage") == ask.Text("playerRetailStageAdID")) ?? throw NotHere;
            if (ask.player.counts.GetValueOrDefault("ad:" + ad.Text("stage")) >= ad.Int("limit", 1)) throw new Refused("limit_reached", "你已經領過了。", "You have had this one.");
            Count(ask.player.counts, "ad:" + ad.Text("stage"));
            GiveCoupon(ask.player, ad.Text("coupon"));
            return null;
        });
    }

    static Refused NotHere => new("no_such_offer", "這裡沒有這個優惠。", "There is no such offer here.");
    JsonNode Point(string name) => Shopfronts.List("points").FirstOrDefault(point => point.Text("name") == name) ?? throw new Refused("no_such_place", "找不到這個地方。", "There is no such place.");

    static string Offer(JsonNode point, string name) => $"offer:{point.Text("name")}/{name}";
    int OwnTotal(Player player, JsonNode point, string name) => player.counts.GetValueOrDefault(Offer(point, name));
    int WorldTotal(JsonNode point, string name) => Everyone.counts.GetValueOrDefault(Offer(point, name));

    object Claim(Player player, JsonNode point, JsonNode offer, string name)
    {
        if (!IsLeft(offer.Int("limit", -1), OwnTotal(player, point, name)) || !IsLeft(offer.Int("worldLimit", -1), WorldTotal(point, name))) throw new Refused("limit_reached", "已經領完了。", "None are left for you.");
        Count(player.counts, Offer(point, name));
        Count(Everyone.counts, Offer(point, name));
        return new { worldTotal = WorldTotal(point, name), personalTotal = OwnTotal(player, point, name) };
    }

    object RetailCoupon(Player player, JsonNode point, JsonNode offer)
    {
        var (name, coupon) = (offer.Text("coupon"), CouponNamed(offer.Text("coupon")));
        var (own, all) = (OwnTotal(player, point, name), WorldTotal(point, name));
        return new
        {
            _id = "coupon-" + name, name, displayName = coupon.Both(), description = coupon["about"].Both(), instruction = coupon["how"].Both(), images = world.CouponPicture(coupon), icon = world.CouponPicture(coupon).zh, terms = coupon.Text("terms"), codeType = coupon.Text("codeKind"),
            merchantID = "merchant-" + coupon.Text("partner"), link = coupon.Text("link"), count = coupon.Int("uses", 1), expiryTime = Now.AddDays(coupon.Int("days", 30)), data = WorldData.CouponData(coupon),
            worldLimit = offer.Int("worldLimit", -1), worldTotal = all, personalLimit = offer.Int("limit", -1), personalTotal = own, canRedeem = IsLeft(offer.Int("limit", -1), own) && IsLeft(offer.Int("worldLimit", -1), all),
        };
    }

    /// <summary>What a partner shows after a stage, as long as the player may still have the coupon.</summary>
    object? AdOf(Player player, JsonNode stage)
    {
        if (Shopfronts.List("stageAds").FirstOrDefault(ad => ad.Text("stage") == stage.Text("name")) is not { } ad || player.counts.GetValueOrDefault("ad:" + ad.Text("stage")) >= ad.Int("limit", 1)) return null;
        var (partner, coupon, nothing) = (world.Partner(ad.Text("partner")), CouponNamed(ad.Text("coupon")), new Both("", ""));
        return new
        {
            _id = "ad-" + ad.Text("stage"), playerRetailStageAdID = "ad-" + ad.Text("stage"), name = ad.Text("stage"), worldLimit = -1, personalLimit = ad.Int("limit", 1), chances = 100, image = WorldData.PictureInBoth(partner), video = nothing,
            content = partner["about"].Both(), introduction = ad["introduction"].Both(), startDate = "", endDate = "", website = "", coupon = world.CouponRecord(coupon),
            retail = new
            {
                _id = partner.Text("name"), logo = WorldData.Picture(partner), banner = WorldData.PictureInBoth(partner), name = partner.Text("name"), displayName = partner.Both(), description = partner["about"].Both(), address = nothing, website = nothing, phone = "",
                buttonData = Array.Empty<object>(), retailCategoryID = "",
            },
        };
    }
}
