/*
 * Covers the game's shops and draws, purchases in the app store, coupons and the directory of real
 * shops. Each method sends one request, and small parsers such as Bought and Verified bring
 * answers of different shape into one flat list of rewards. GetRetails asks without the player's
 * token, by setting its own headers. Retail coupons are redeemed by name but retail rewards by id,
 * each with a retail point that may be null.
 */
namespace Streetlore;

// Shops, draws, purchases, coupons and the shops of the real city.
partial class ApiService
{
    public static Task<List<mShop>> GetShops() => Ask("get /game/shops", List("shops", mShop.ParseAll));
    public static Task<List<mShopItem>> GetShopItems(string shopID)
        => Ask("get /game/shopItems?shopID=" + Escape(shopID), List("shopItems", mShopItem.ParseAll));
    /// <summary>
    /// The list comes under shopItems, as in GetShopItems, but its entries are read as mDrawShop.
    /// </summary>
    public static Task<List<mDrawShop>> GetDrawShops(string shopID)
        => Ask("get /game/shopDraws?shopID=" + Escape(shopID), List("shopItems", mDrawShop.ParseAll));
    /// <summary>
    /// Only the first entry of the list is returned. An empty list throws a ParseException, so the
    /// result is never a draw without content.
    /// </summary>
    public static async Task<mDrawList> GetDrawList(string drawID)
        => await Ask("get /game/drawList?drawID=" + Escape(drawID), List("drawList", mDrawList.ParseAll)) is [var first, ..] ? first
            : throw new ParseException("The draw has no prizes.");
    /// <summary>
    /// Goes through GetActionLimit, so a change there also reaches the free draw.
    /// </summary>
    public static Task<mActionLimit> GetFreeDrawLimit() => GetActionLimit("freeDraw");

    public static Task<List<mReward>> BuyShopItem(string itemListID, int count)
        => Ask("post /game/buyItem", Bought, ("itemListID", itemListID), ("count", count));
    /// <summary>
    /// Several rewards come under items and a single one under item; if both are there, items wins.
    /// An item that parses to null, or an answer with neither key, gives an empty list.
    /// </summary>
    static List<mReward> Bought(JsonObject result)
        => result.ContainsKey("items") ? List("items", AllRewards)(result) : result.ContainsKey("item")
            && Of("item", new mReward().Parse)(result) is { } one ? [one] : [];

    /// <summary>What the store has sold and the player has not yet got.</summary>
    public static Task<List<mReward>> VerifyIAP() => Ask("post /app-products/verifyIAP", Verified, ("os", Common.IsIos ? "ios" : "aos"));
    /// <summary>
    /// The answer holds one list for each purchase, and these are joined in order: [[a, b], [c]]
    /// becomes a, b, c. An outer value that is no list counts as empty, but an inner one throws a
    /// ParseException.
    /// </summary>
    static List<mReward> Verified(JsonObject result)
        => [.. (Need(result, "rewards") as JsonList ?? [])
            .SelectMany(list => AllRewards(list as JsonList ?? throw new ParseException("Each purchase should bring a list of rewards.")))];

    // ---- coupons

    public static Task RedeemCoupon(string couponID, string? pCouponID, string? code)
        => Ask("post /players/couponCode", ("couponID", couponID), ("pCouponID", pCouponID), ("useCode", code));
    /// <summary>
    /// The token may be null, so check it before use.
    /// </summary>
    public static Task<string?> GetRedeemCouponToken(string couponID, string? pCouponID, string? playerID, string? merchantID, string? code)
        => Ask("post /coupons/token", result => result.Get<string?>("tempToken"), ("couponID", couponID), ("pCouponID", pCouponID),
            ("playerID", playerID), ("merchantID", merchantID), ("useCode", code));

    // ---- the shops of the city

    /// <summary>The directory is the same for everybody, and asked for as nobody.</summary>
    public static async Task<mRetailData> GetRetails()
        => mRetailData.Parse(AsObject(await Ask("get /retails/get", [], headers: client => SetHeader(client, withToken: false))));
    /// <summary>
    /// This is a post with the name in its fields, so the name needs no escaping.
    /// </summary>
    public static Task<mRetailPoint> GetRetailPoint(string retailPointName)
        => Ask("post /retail-point", mRetailPoint.Parse, ("retailPointName", retailPointName));
    public static Task<mRedeemRetailCouponResponse> RedeemRetailCoupon(string couponName, string? retailPointName)
        => Ask("post /retail-coupons/redeem", mRedeemRetailCouponResponse.Parse, ("couponName", couponName),
            ("retailPointName?", Some(retailPointName)));
    public static Task<mRedeemRetailRewardResponse> RedeemRetailItem(string retailRewardID, string? retailPointName)
        => Ask("post /retail-rewards/redeem", mRedeemRetailRewardResponse.Parse, ("retailRewardID", retailRewardID),
            ("retailPointName?", Some(retailPointName)));
    public static Task GetAdsByStageID(string stageID) => Ask("post /retail-stage-ads/getAdsByStageID", ("stageID", stageID));
    /// <summary>
    /// Wants the playerRetailStageAdID, not the stage id by which GetAdsByStageID asks.
    /// </summary>
    public static Task RedeemAdCoupon(string playerRetailStageAdID)
        => Ask("post /retail-stage-ads/redeemCoupon", ("playerRetailStageAdID", playerRetailStageAdID));
}
