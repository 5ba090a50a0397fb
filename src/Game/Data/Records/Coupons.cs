/*
 * Holds coupons, the player's own copies of them, and what retail points and retail stage ads
 * offer, as records filled from JSON. Many types just declare fields for their base class to fill,
 * while Parsed and Parse overrides handle the keys whose shape varies or that need another parser.
 * A player's coupon carries a couponID and finds the shared mCoupon through DataCollection when
 * data is first read, so the collection has to hold that coupon by then. Retail points work out
 * what is still redeemable by comparing totals with limits.
 */
namespace Streetlore;

public class mCoupon : mRecord<mCoupon>
{
    public string? _id;
    [Own] public mLocaleText images = null!;
    public DateTime expiryTime;
    public string? name;
    [Required] public mLocaleText displayName = null!;
    [Required] public mLocaleText description = null!;
    public string? icon;
    public string? terms;
    public string? codeType;
    [Required] public mLocaleText instruction = null!;
    public string? merchantID;
    public string? link;
    public mCouponData data = null!;
    public int count;

    /// <summary>
    /// Falls back to icon when images has no text or an empty one. It reads images without a null
    /// check, which relies on Parsed having set it.
    /// </summary>
    public string? Image => images.GetValue() is { Length: > 0 } image ? image : icon;

    /// <param name="coupon">The one to fill, where it is there already.</param>
    public static mCoupon Parse(JsonObject? dict, mCoupon? coupon)
    {
        // A caller that passes an instance of a subclass gets that same object back filled, which
        // ParseAll2 of mRetailPointCoupon depends on.
        coupon ??= new();
        ((IRecord)coupon).Fill(dict ?? JsonObject.None);
        return coupon;
    }

    /// <summary>One picture for each language, or a list of which the first serves all.</summary>
    protected override void Parsed(JsonObject dict)
    {
        // The key itself must be there, or the whole coupon fails to parse. A key that holds null
        // passes this test and goes on to AsDictionary.
        if (!dict.TryGetValue("images", out var value)) throw new ParseException("mCoupon needs \"images\".");
        // For the list ["a.png", "b.png"], "a.png" is passed for both arguments and "b.png" is
        // ignored. An empty list still gives a text object, so images is not left null.
        images = value is not JsonList list ? mLocaleText.From(value.AsDictionary())
            : list is [var first, ..] ? mLocaleText.From(KeyedValues.Text(first), KeyedValues.Text(first)) : mLocaleText.From("", "");
    }
}

public sealed class mCouponData : mRecord<mCouponData>
{
    [WhenGiven] public bool alertBeforeRedeem = true;
    public bool noSlider;
    [WhenGiven] public mLocaleText? deeplinkButtonText;
}

public sealed class mPlayerCoupon : mRecord<mPlayerCoupon>
{
    public string? _id;
    public string? playerID;
    public string? couponID;
    public bool redeemed;
    public string? createdAt;
    public DateTime? expiryTime;
    public bool expired;
    [Own] public string? codeType, code;
    public int useCount;
    public bool useCode;
    public int useCountLimit;

    mCoupon? _data;
    /// <summary>
    /// A coupon that was found is kept, even if couponID changes later. A lookup that gave null is
    /// repeated at the next read.
    /// </summary>
    public mCoupon? data => _data ??= DataCollection.GetCouponById(couponID);

    protected override void Parsed(JsonObject dict)
    {
        // Here "code" is an object with its own "codeType" and "code" inside, not a plain text, so
        // both fields are taken from that inner object. Without the key they stay as they are.
        if (!dict.TryGetValue("code", out var value)) return;
        var own = value.AsDictionary();
        (codeType, code) = (own.Get<string?>("codeType"), own.Get<string?>("code"));
    }

    /// <summary>
    /// Goes by expiryTime alone; redeemed, expired and useCount play no part in the answer.
    /// </summary>
    public bool IsActive() => Dates.IsOpenUntil(expiryTime);
    /// <summary>
    /// A limit of -1 means reusable and has to be tested first, since it is also below 2. Limits of
    /// 0 and 1 show no count. With a limit of 5 and a useCount of 2, {remain} becomes 3 and {max}
    /// becomes 5.
    /// </summary>
    public string GetUseTimeText() => useCountLimit == -1 ? "coupon_reusable".Tr() : useCountLimit < 2 ? ""
        : "coupon_use_time".Tr().Replace("{remain}", $"{useCountLimit - useCount}").Replace("{max}", $"{useCountLimit}");
}

public sealed class mPlayerCoupons : mRecord<mPlayerCoupons>
{
    public List<mPlayerCoupon> validCoupons = [];
    public List<mPlayerCoupon> invalidCoupons = [];
}

public sealed class mRetailPoint : mRecord<mRetailPoint>
{
    public mRetailPointData retailPoint = null!;
    public List<mRetailPointCoupon> coupons = [];
    public List<mRetailPointReward> rewards = [];
    [WhenSet] public mGamePoint? gamePoint;

    /// <summary>
    /// A limit of -1 never runs out. Otherwise the total must be strictly below it: with a limit of
    /// 3, a total of 2 leaves one and a total of 3 leaves none.
    /// </summary>
    static bool IsLeft(int limit, int total) => limit == -1 || total < limit;
    /// <summary>
    /// Counts coupons, not remaining uses: one that can be redeemed five more times adds 1. Both
    /// the world and the personal limit must have something left.
    /// </summary>
    public int CanRedeemCouponCount
        => coupons.Count(coupon => IsLeft(coupon.worldLimit, coupon.worldTotal) && IsLeft(coupon.personalLimit, coupon.personalTotal));
    public int CanRedeemRewardCount
        => rewards.Count(reward => IsLeft(reward.worldLimit, reward.worldTotal) && IsLeft(reward.personalLimit, reward.personalTotal));
}

public sealed class mRetailPointData : mRecord<mRetailPointData>
{
    public string? _id;
    public string? name;
    public mLocaleText displayName = null!;
    public mLocaleText description = null!;
    public mLocaleText address = null!;
    public List<mRetailPointButton> buttonData = [];
    public string? logo;
    public mLocaleText banner = null!;
    public string? retailID;
    public string? retailName;
}

public sealed class mRetailPointButton : mRecord<mRetailPointButton>
{
    public string? redirect;
    public string? data;
    public mLocaleText buttonText = null!;
    public string? data2;
    public mLocaleText data3 = null!;
    public mLocaleText data4 = null!;
}

public sealed class mRetailPointCoupon : mCoupon
{
    public int worldLimit;
    public int worldTotal;
    public int personalLimit;
    public int personalTotal;
    public bool canRedeem;

    /// <summary>
    /// Parse returns the object it is handed, so passing a new mRetailPointCoupon is what makes the
    /// cast succeed; with null it would create a plain mCoupon and the cast would throw. A null
    /// list gives an empty one.
    /// </summary>
    public static List<mRetailPointCoupon> ParseAll2(JsonList? list)
        => (list ?? []).ConvertAll(item => (mRetailPointCoupon)Parse(item.AsDictionary(), new mRetailPointCoupon()));
}

public sealed class mRetailPointReward : mRecord<mRetailPointReward>
{
    [Key("_id")] public string? id;
    public int worldLimit;
    public int worldTotal;
    public int personalLimit;
    public int personalTotal;
    public List<mReward> rewards = [];

    public static List<mRetailPointReward> ParseAll2(JsonList? list) => ParseAll(list);
}

public sealed class mRedeemRetailCouponResponse : mRecord<mRedeemRetailCouponResponse>
{
    public int worldTotal;
    public int personalTotal;
}

public sealed class mRedeemRetailRewardResponse : mRecord<mRedeemRetailRewardResponse>
{
    public List<mReward> rewards = [];
    public mRedeemRetailCouponResponse updatedRetailReward = null!;
}

public sealed class mRetailStageAd : mBaseModel
{
    public string? _id;
    public int worldLimit;
    public int personalLimit;
    public int chances;
    public mLocaleText video = null!;
    public mLocaleText image = null!;
    public string? endDate;
    public string? name;
    public string? startDate;
    public mLocaleText content = null!;
    public mLocaleText introduction = null!;
    public string? playerRetailStageAdID;
    public mCoupon? coupon;
    public mRetailStageAdRetailData? retail;
    public string? website;

    public override void Parse(JsonObject dict)
    {
        base.Parse(dict);
        // An absent or null "coupon" leaves the field as it was, while "retail" below is reset to
        // null in the same case.
        if (dict.TryGetValue("coupon", out var value) && value is not null) coupon = mCoupon.Parse(value.AsDictionary());
        retail = dict.TryGetValue("retail", out value) && value is not null ? Parse<mRetailStageAdRetailData>(value) : null;
    }
}

public sealed class mRetailStageAdRetailData : mBaseModel
{
    public string? _id;
    public string? logo;
    public mLocaleText banner = null!;
    public string? name;
    public mLocaleText address = null!;
    public mLocaleText description = null!;
    public mLocaleText website = null!;
    public string? phone;
    public mLocaleText displayName = null!;
    public string? merchant;
    public List<mRetailPointButton> buttonData = [];
    public string? retailCategoryID;

    public override void Parse(JsonObject dict)
    {
        base.Parse(dict);
        // Done after base.Parse, so the list built here is the one that stays.
        buttonData = mRetailPointButton.ParseAll(dict.Get<JsonList>("buttonData"));
    }
}
