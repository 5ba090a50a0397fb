/*
 * Makes the client records of campaigns with their missions, of coupons, and of shows, for the
 * game data that MakeGameData puts together. Dates are worked out from the moment handed in, so
 * one build of the data agrees with itself. A show is sent in two halves: ShowRecord holds text
 * keys, and ShowTexts gives the texts under the same keys, both made by StepOf.
 */
namespace Streetlore.Server;

// Campaigns, coupons and what the hen has to say.
partial class WorldData
{
    /// <summary>
    /// Walks the campaigns anew at each use and pairs a mission with the campaign it stands in.
    /// </summary>
    public IEnumerable<(Campaign Campaign, Mission Mission)> Missions
        => from campaign in Campaigns.missions from mission in campaign.missions select (campaign, mission);

    /// <summary>
    /// Missions are numbered from 0 in file order and end with their campaign. A limit that the
    /// file leaves out goes out as -1.
    /// </summary>
    object CampaignRecord(Campaign campaign, DateTime now) => new
    {
        name = campaign.name,
        displayName = campaign.Both(),
        sequence = campaign.order,
        image = Picture(campaign.model),
        detailImage = Picture(campaign.model),
        fanCategory = campaign.fans,
        expiryDate = OpenUntil(now, campaign.endDays),
        missions = campaign.missions.Select((mission, i) => new
        {
            _id = "mission-" + mission.name,
            name = mission.name,
            displayName = mission.Both(),
            description = mission.about.Both(),
            type = "item",
            category = "",
            campaignName = campaign.name,
            sequence = i,
            requirements = mission.needs.Select(entry => new { itemName = entry.Key, itemID = Id(entry.Key), itemCount = entry.Value }),
            rewards = Rewards(mission.rewards),
            personalLimit = mission.limit ?? -1,
            worldLimit = mission.worldLimit ?? -1,
            limitType = $"{mission.period}",
            unlock = mission.unlocks,
            locked = mission.locked,
            startDate = "",
            expiryDate = OpenUntil(now, campaign.endDays),
            membershipReq = mission.members,
            fanCategory = campaign.fans,
        }),
    };

    /// <summary>
    /// Days, handed to OpenUntil. Kept counts with it as well, so that the version moves on when a
    /// round ends and clients fetch the new last days.
    /// </summary>
    const int CouponRound = 30;

    /// <summary>
    /// For whoever gets one now. It moves on once in a round and not from day to day, since clients keep it with all other game data.
    /// </summary>
    internal static DateTime LastDay(Coupon coupon, DateTime now) => OpenUntil(now, CouponRound).AddDays(coupon.days);

    /// <summary>
    /// The last day is the end of the running round plus the coupon's own days: with 7, a week
    /// after the round ends. Terms go out as a key, whose text Contents supplies, and icon takes
    /// one side of a picture that is the same in both languages.
    /// </summary>
    internal object CouponRecord(Coupon coupon, DateTime now) => new
    {
        _id = "coupon-" + coupon.name,
        name = coupon.name,
        displayName = coupon.Both(),
        description = coupon.about.Both(),
        instruction = coupon.how.Both(),
        images = CouponPicture(coupon),
        icon = CouponPicture(coupon).zh,
        terms = TermsOf(coupon),
        codeType = coupon.codeKind,
        merchantID = "merchant-" + coupon.partner,
        link = OurPage(coupon.link),
        count = coupon.uses,
        expiryTime = LastDay(coupon, now),
        data = CouponData(coupon),
    };

    /// <summary>The name of its small print; empty without any.</summary>
    static string TermsOf(Coupon coupon) => coupon.terms is null ? "" : "coupon_terms_" + coupon.name;

    /// <summary>
    /// A coupon without a model borrows its partner's, and then the partner must exist: Partner
    /// refuses an unknown name.
    /// </summary>
    internal Both CouponPicture(Coupon coupon) => PictureInBoth(coupon.model == "" ? Partner(coupon.partner).model : coupon.model);
    internal static object CouponData(Coupon coupon) => new
    {
        alertBeforeRedeem = true,
        noSlider = !coupon.slider,
        deeplinkButtonText = coupon.button.Both(),
    };

    /// <summary>A broadcast: who stands where, and what happens with each sentence.</summary>
    static object ShowRecord(Show show) => new
    {
        newsName = show.name,
        images = show.pictures.Select(model => "model:" + model),
        newsData = new
        {
            _id = "show-" + show.name,
            endLoopIndex = 0,
            timeLineName = show.timeline,
            auto = true,
            loop = false,
            newsAddressObject = show.cast.Select(actor => new
            {
                name = actor.name,
                newsAddressName = actor.template,
                pos = Point(actor.at),
                rota = new { x = 0, y = actor.turn, z = 0 },
                scale = new { x = 0, y = 0, z = 0 },
            }),
            index = show.steps.Select((step, i) => new
            {
                title = StepOf(show, i, "title"),
                content = StepOf(show, i, "text"),
                auto = false,
                disableAllTimeLine = true,
                timeLine = new[] { new { name = step.scene, enable = true } },
                animation = new[] { new { name = step.who, trigger = step.move } },
            }),
        },
    };

    /// <summary>
    /// The first title of a show "harbour" is show_harbour_0_title. Record and texts must both
    /// build it here, or clients would look up a key that has no text.
    /// </summary>
    static string StepOf(Show show, int step, string part) => $"show_{show.name}_{step}_{part}";

    static IEnumerable<(string Name, Both Text)> ShowTexts(Show show)
    {
        foreach (var (i, step) in show.steps.Index())
        {
            yield return (StepOf(show, i, "title"), step.title.Both());
            yield return (StepOf(show, i, "text"), step.text.Both());
        }
    }

    /// <summary>
    /// Needs at least three numbers, in the order x, y, z; a shorter list throws.
    /// </summary>
    static object Point(List<double> at) => new { x = at[0], y = at[1], z = at[2] };
}
