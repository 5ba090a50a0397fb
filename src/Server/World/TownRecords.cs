using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Campaigns, coupons and what the hen has to say.
partial class WorldData
{
    /// <summary>Times without a date are counted from the server's first of the month: an offer ends and opens again.</summary>
    static readonly DateTime Forever = new(2099, 12, 31, 0, 0, 0, DateTimeKind.Utc);

    public IEnumerable<(JsonNode Campaign, JsonNode Mission)> Missions => from campaign in this["campaigns"].List("missions") from mission in campaign.List("missions") select (campaign, mission);

    object CampaignRecord(JsonNode campaign) => new
    {
        name = campaign.Text("name"), displayName = campaign.Both(), sequence = campaign.Int("order"), image = Picture(campaign), detailImage = Picture(campaign), fanCategory = campaign.Text("fans"), expiryDate = (DateTime?)null,
        missions = campaign.List("missions").Select((mission, i) => new
        {
            _id = "mission-" + mission.Text("name"), name = mission.Text("name"), displayName = mission.Both(), description = mission["about"].Both(), type = "item", category = "", campaignName = campaign.Text("name"), sequence = i,
            requirements = Amounts(mission["needs"]).Select(entry => new { itemName = entry.Key, itemID = Id(entry.Key), itemCount = entry.Value }), rewards = Rewards(mission["rewards"]),
            personalLimit = mission.Int("limit", -1), worldLimit = mission.Int("worldLimit", -1), limitType = mission.Text("period"), unlock = mission.Texts("unlocks"), locked = mission.Flag("locked"),
            startDate = "", expiryDate = Forever, membershipReq = mission.Texts("members"), fanCategory = campaign.Text("fans"),
        }),
    };

    internal object CouponRecord(JsonNode coupon) => new
    {
        _id = "coupon-" + coupon.Text("name"), name = coupon.Text("name"), displayName = coupon.Both(), description = coupon["about"].Both(), instruction = coupon["how"].Both(), images = CouponPicture(coupon), icon = CouponPicture(coupon).zh,
        terms = TermsOf(coupon), codeType = coupon.Text("codeKind"), merchantID = "merchant-" + coupon.Text("partner"), link = coupon.Text("link"), count = coupon.Int("uses", 1), expiryTime = Forever, data = CouponData(coupon),
    };

    /// <summary>The name of its small print; empty without any.</summary>
    static string TermsOf(JsonNode coupon) => coupon["terms"] is null ? "" : "coupon_terms_" + coupon.Text("name");

    internal Both CouponPicture(JsonNode coupon) => PictureInBoth(coupon["model"] is null ? Partner(coupon.Text("partner")) : coupon);
    internal static object CouponData(JsonNode coupon) => new { alertBeforeRedeem = true, noSlider = !coupon.Flag("slider"), deeplinkButtonText = coupon["button"].Both() };

    /// <summary>A broadcast: who stands where, and what happens with each sentence.</summary>
    static object ShowRecord(JsonNode show) => new
    {
        newsName = show.Text("name"), images = show.Texts("pictures").Select(model => "model:" + model),
        newsData = new
        {
            _id = "show-" + show.Text("name"), endLoopIndex = 0, timeLineName = show.Text("timeline"), auto = true, loop = false,
            newsAddressObject = show.List("cast").Select(actor => new { name = actor.Text("name"), newsAddressName = actor.Text("template"), pos = Point(actor["at"]), rota = new { x = 0, y = actor.Number("turn"), z = 0 }, scale = new { x = 0, y = 0, z = 0 } }),
            index = show.List("steps").Select((step, i) => new
            {
                title = StepOf(show, i, "title"), content = StepOf(show, i, "text"), auto = false, disableAllTimeLine = true,
                timeLine = new[] { new { name = step.Text("scene"), enable = true } }, animation = new[] { new { name = step.Text("who"), trigger = step.Text("move") } },
            }),
        },
    };

    static string StepOf(JsonNode show, int step, string part) => $"show_{show.Text("name")}_{step}_{part}";

    static IEnumerable<(string Name, Both Text)> ShowTexts(JsonNode show)
        => from step in show.List("steps").Index() from part in new[] { "title", "text" } select (StepOf(show, step.Index, part), step.Item[part].Both());

    static object Point(JsonNode? at) => new { x = (float)at![0]!, y = (float)at[1]!, z = (float)at[2]! };
}
