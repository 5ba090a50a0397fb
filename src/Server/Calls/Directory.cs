/*
 * Serves the list of shops, the page of a single shop, and the coupons and rewards that shops and
 * stage ads give away. Shop offers are handed out through Claim, which checks and raises two
 * counters, one in player.counts and one in Everyone.counts, under the key that Offer builds.
 * Stage ads have a counter of their own per player, under "ad:" and the stage. In each redeeming
 * route the limit is checked and counted first, and then GiveCoupon or Give hands over the goods.
 * The pages read the same counters, so what they show follows from what was claimed.
 */
namespace Streetlore.Server;

// The real shops of the city, and what they offer on the spot.
partial class Calls
{
    ShopDirectory Shopfronts => world.Coupons.directory;

    void Directory()
    {
        OnOpen("GET /retails/get", _ =>
        {
            var country = Shopfronts.country;
            // A shop names its district but not its region, so the region is searched below by
            // which one lists that district. A district listed twice gives the first region, and
            // one listed nowhere gives an empty id.
            var regions = Shopfronts.regions.ToList();
            // A partner's category is taken from the first of its shops in this list, and stays
            // empty for a partner without a shop.
            var points = Shopfronts.points.ToList();
            return new
            {
                categories = Shopfronts.categories.Select(category => new
                {
                    _id = category.name,
                    displayName = category.Both(),
                    name = category.name,
                }),
                countries = new[]
                {
                    new
                    {
                        _id = country.name,
                        displayName = country.Both(),
                        name = country.name,
                        regions = regions.Select(region => new
                        {
                            _id = region.name,
                            displayName = region.Both(),
                            name = region.name,
                            retailCountryID = country.name,
                            districts = region.districts.Select(name => new
                            {
                                _id = name,
                                displayName = world.Buildings.districts.Called(name).Both(),
                                name,
                                retailRegionID = region.name,
                                retailCountryID = country.name,
                            }),
                        }),
                    },
                },
                retails = world.Coupons.partners.Select(partner => new
                {
                    _id = partner.name,
                    logo = WorldData.Picture(partner.model),
                    name = partner.name,
                    displayName = partner.Both(),
                    retailCategoryID = points.Find(point => point.partner == partner.name)?.category ?? "",
                }),
                retailPoints = points.Select(point => new
                {
                    _id = point.name,
                    displayName = point.Both(),
                    name = point.name,
                    retailID = point.partner,
                    retailName = point.partner,
                    retailDistrictID = point.district,
                    retailCategoryID = point.category,
                    logo = WorldData.Picture(world.Partner(point.partner).model),
                    retailRegionID = regions.Find(region => region.districts.Contains(point.district))?.name ?? "",
                    retailCountryID = country.name,
                    point = new { _id = point.name },
                }),
            };
        });
        On("POST /retail-point", ask =>
        {
            // The name may carry a house number. The house supplies the name and address shown,
            // while ids, offers and counters come from the shop, so all its houses show the same
            // totals.
            var (point, house) = House(ask.Text("retailPointName"));
            var partner = world.Partner(point.partner);
            // A reward is identified by shop name and position, such as "bakery/0" for the first
            // one. The redeeming route splits that id again, so both must keep the same form.
            return new
            {
                retailPoint = new
                {
                    _id = point.name,
                    name = point.name,
                    displayName = house.Name.Both(),
                    description = partner.about.Both(),
                    address = house.Address.Both(),
                    buttonData = point.buttons.Select(Button),
                    logo = WorldData.Picture(partner.model),
                    banner = WorldData.PictureInBoth(partner.model),
                    retailID = partner.name,
                    retailName = partner.name,
                },
                coupons = point.coupons.Select(offer => RetailCoupon(ask.player, point, offer)),
                rewards = point.rewards.Select((offer, i) => new
                {
                    _id = $"{point.name}/{i}",
                    worldLimit = offer.worldLimit,
                    worldTotal = WorldTotal(point, $"{i}"),
                    personalLimit = offer.limit,
                    personalTotal = OwnTotal(ask.player, point, $"{i}"),
                    rewards = WorldData.Rewards(offer.rewards),
                }),
                gamePoint = GameAt(ask.player, point) is { Length: > 0 } game ? GamePoint(partner, game) : null,
            };
        });
        On("POST /retail-coupons/redeem", ask =>
        {
            var name = ask.Text("couponName");
            // Without a shop in the request all shops are searched, and the first that offers this
            // coupon is the one whose counter is charged.
            var points = ask.Text("retailPointName") is { Length: > 0 } where ? [Point(where)] : Shopfronts.points;
            var point = points.Find(point => point.coupons.Exists(offer => offer.coupon == name)) ?? throw NotHere;
            // Claim throws when a limit is reached, so it has to run before GiveCoupon. The "!"
            // holds because the shop was chosen for having this very offer.
            var totals = Claim(ask.player, point, point.coupons.Find(offer => offer.coupon == name)!, name);
            GiveCoupon(ask.player, name);
            return totals;
        });
        On("POST /retail-rewards/redeem", ask =>
        {
            // Wants exactly two pieces around one "/", and a whole number as the second. A
            // position that is negative or past the end gives null from ElementAtOrDefault and is
            // refused like a malformed id.
            if (ask.Text("retailRewardID").Split('/') is not [var name, var number] || !int.TryParse(number, out var i)
                || Point(name).rewards.ElementAtOrDefault(i) is not { } offer)
                throw NotHere;
            // The key is built from the parsed number and not from the text sent, so "shop/1" and
            // "shop/01" count as the same offer.
            var updatedRetailReward = Claim(ask.player, Point(name), offer, $"{i}");
            return new { rewards = Give(ask.player, offer.rewards), updatedRetailReward };
        });
        // AdOf gives null when there is nothing to show, and OfType drops it, so the answer is
        // then an empty list.
        On("POST /retail-stage-ads/getAdsByStageID", ask => new
        {
            ads = new[] { AdOf(ask.player, StageById(ask.Text("stageID"))) }.OfType<object>(),
        });
        On("POST /retail-stage-ads/redeemCoupon", ask =>
        {
            // The id holds just the stage name, as AdOf builds it, so a second ad for the same
            // stage would never be reached: both places take the first.
            var ad = Shopfronts.stageAds.FirstOrDefault(ad => "ad-" + ad.stage == ask.Text("playerRetailStageAdID")) ?? throw NotHere;
            // Compared directly and not through IsLeft, so the limit has to be positive to let
            // anyone through. With a limit of 1, a count of 0 passes and a count of 1 is refused.
            if (ask.player.counts.GetValueOrDefault("ad:" + ad.stage) >= ad.limit)
                throw new Refused("limit_reached", "你已經領過了。", "You have had this one.");
            Count(ask.player.counts, "ad:" + ad.stage);
            GiveCoupon(ask.player, ad.coupon);
            return null;
        });
    }

    static Refused NotHere => new("no_such_offer", "這裡沒有這個優惠。", "There is no such offer here.");
    /// <summary>
    /// Looks for the exact name and never returns null; a house number has to be split off before,
    /// as House does.
    /// </summary>
    ShopPoint Point(string name)
        => Shopfronts.points.FirstOrDefault(point => point.name == name)
            ?? throw new Refused("no_such_place", "找不到這個地方。", "There is no such place.");

    /// <summary>Between the name of a shop and the number of its house in the neighbourhood. All of them share one counter.</summary>
    const char BranchMark = '+';

    /// <summary>A shop, and that of its houses by whose door one has come in.</summary>
    (ShopPoint Point, (Words Name, Words Address) House) House(string name)
    {
        var parts = name.Split(BranchMark);
        var point = Point(parts[0]);
        // For "bakery+2" this is house 2 of the shop "bakery". Without a mark, or with something
        // after it that is no number, the number is 0.
        return (point, point.House(int.TryParse(parts.ElementAtOrDefault(1), out var number) ? number : 0));
    }

    /// <summary>
    /// Coupon offers end in the coupon's name and rewards in their position, so reordering a shop's
    /// rewards would move the old totals to other offers. The "offer:" in front keeps these keys
    /// apart from the item names that Everyone.counts holds as well.
    /// </summary>
    static string Offer(ShopPoint point, string name) => $"offer:{point.name}/{name}";
    int OwnTotal(Player player, ShopPoint point, string name) => player.counts.GetValueOrDefault(Offer(point, name));
    int WorldTotal(ShopPoint point, string name) => Everyone.counts.GetValueOrDefault(Offer(point, name));

    object Claim(Player player, ShopPoint point, Offer offer, string name)
    {
        // Both limits are checked before either counter moves, so a refused claim counts nowhere.
        // A limit of -1 is endless, as IsLeft has it.
        if (!IsLeft(offer.limit, OwnTotal(player, point, name)) || !IsLeft(offer.worldLimit, WorldTotal(point, name)))
            throw new Refused("limit_reached", "已經領完了。", "None are left for you.");
        Count(player.counts, Offer(point, name));
        Count(Everyone.counts, Offer(point, name));
        // Read after counting, so the totals include this claim.
        return new { worldTotal = WorldTotal(point, name), personalTotal = OwnTotal(player, point, name) };
    }

    /// <summary>
    /// Shows an offer together with the player's standing. The two tests behind canRedeem are those
    /// of Claim and must change together with them, or the page would promise what Claim refuses.
    /// The expiry is reckoned from now, by the same LastDay that GiveCoupon uses.
    /// </summary>
    object RetailCoupon(Player player, ShopPoint point, CouponOffer offer)
    {
        var name = offer.coupon;
        var coupon = CouponNamed(offer.coupon);
        var (own, all) = (OwnTotal(player, point, name), WorldTotal(point, name));
        return new
        {
            _id = "coupon-" + name,
            name,
            displayName = coupon.Both(),
            description = coupon.about.Both(),
            instruction = coupon.how.Both(),
            images = world.CouponPicture(coupon),
            icon = world.CouponPicture(coupon).zh,
            terms = "",
            codeType = coupon.codeKind,
            merchantID = "merchant-" + coupon.partner,
            link = coupon.link,
            count = coupon.uses,
            expiryTime = WorldData.LastDay(coupon, Now),
            data = WorldData.CouponData(coupon),
            worldLimit = offer.worldLimit,
            worldTotal = all,
            personalLimit = offer.limit,
            personalTotal = own,
            canRedeem = IsLeft(offer.limit, own) && IsLeft(offer.worldLimit, all),
        };
    }

    /// <summary>What a partner shows after a stage, as long as the player may still have the coupon.</summary>
    object? AdOf(Player player, Stage stage)
    {
        // The same test as in the redeeming route, so the ad disappears once the player has used
        // up its limit.
        if (Shopfronts.stageAds.FirstOrDefault(ad => ad.stage == stage.name) is not { } ad
            || player.counts.GetValueOrDefault("ad:" + ad.stage) >= ad.limit)
            return null;
        var partner = world.Partner(ad.partner);
        var coupon = CouponNamed(ad.coupon);
        var nothing = new Both("", "");
        // The world limit is given as -1, since ads are counted per player and not for everyone
        // together.
        return new
        {
            _id = "ad-" + ad.stage,
            playerRetailStageAdID = "ad-" + ad.stage,
            name = ad.stage,
            worldLimit = -1,
            personalLimit = ad.limit,
            chances = 100,
            image = WorldData.PictureInBoth(partner.model),
            video = nothing,
            content = partner.about.Both(),
            introduction = ad.introduction.Both(),
            startDate = "",
            endDate = "",
            website = "",
            coupon = world.CouponRecord(coupon, Now),
            retail = new
            {
                _id = partner.name,
                logo = WorldData.Picture(partner.model),
                banner = WorldData.PictureInBoth(partner.model),
                name = partner.name,
                displayName = partner.Both(),
                description = partner.about.Both(),
                address = nothing,
                website = nothing,
                phone = "",
                buttonData = Array.Empty<object>(),
                retailCategoryID = "",
            },
        };
    }
}
