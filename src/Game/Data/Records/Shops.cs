/*
 * Describes shops, the things they sell and the draws they offer. An mShop answers questions about
 * time and free draws through its end date and its limit, and its mShopData picks the store
 * product that suits the phone. Shop items and draw items hold ids and fetch the item blueprint on
 * first use, keeping it from then on. mDrawList works out the chance of each of its items once its
 * fields have been read.
 */
using System.Globalization;

namespace Streetlore;

public sealed class mShop : mRecord<mShop>
{
    [Key("_id")] public string? id;
    public int sequence;
    public DateTime? endDate;
    public string? name;
    [Required] public mLocaleText displayName = null!;
    public string? type;
    public int itemCount;
    [Required] public mLocaleText description = null!;
    public string? image;
    public DateTime? nextRefresh;
    public mShopData data = null!;
    public string? redirectName;
    public string? fanCategory;
    public string? brandID;
    /// <summary>
    /// Can be null in spite of the declaration: IsFree, GetNextFreeDateTime and GetFreeDrawCount
    /// then answer false, null and 0.
    /// </summary>
    public mActionLimit limit = null!;
    public string? drawReqItemID;
    public int drawReqItemAmount;

    public bool isTimeLimited => endDate is not null;
    public bool IsActive() => Dates.IsOpenUntil(endDate);
    public bool isDraw => type == "draw";
    public bool IsIAP => type == "iap";
    /// <summary>
    /// Needs an end date and throws without one, so ask isTimeLimited first. The time left is
    /// rounded to whole seconds before it becomes text: 90.4 seconds count as 90.
    /// </summary>
    public string GetEndDateString()
        => Common.ConvertSecondsToTimeText((int)MathF.Round((float)Common.GetExpiryDateTime(endDate!.Value).TotalSeconds));
    public bool IsFree() => limit?.IsFree() ?? false;
    public DateTime? GetNextFreeDateTime() => limit?.GetNextFreeDateTime();
    public int GetFreeDrawCount() => limit?.GetFreeDrawCount() ?? 0;
}

public sealed class mShopData : mRecord<mShopData>
{
    public mShopDataProduct aosProductID = null!;
    public mShopDataProduct iosProductID = null!;
    public string? catalogBookName;
    public string? guaranteeItemID;
    public string? missionCampaignName;
    public mGachaAnimations animations = null!;
    public bool scheduleLocalNotificationForNewFreeDraw;

    /// <summary>
    /// Phones other than Android get the iOS product. It may be null, and then productID and
    /// currency are null and price is 0.
    /// </summary>
    mShopDataProduct? Product => Phone.Current.isAndroid ? aosProductID : iosProductID;
    public string? productID => Product?.productID;
    public string? currency => Product?.currency;
    public float price => Product?.price ?? 0;
    /// <summary>
    /// With "usd" and 12.5 this gives "USD 12.5". The number is written the same way in each
    /// locale, with a point. Without a product the text is a space and a 0.
    /// </summary>
    public string priceText => Price(currency, price);

    /// <summary>In the fewest digits: 38, 12.5, 12.35.</summary>
    public static string Price(string? currency, float price)
        => $"{currency?.ToUpperInvariant()} {Math.Round((double)price, 2).ToString(CultureInfo.InvariantCulture)}";
}

public sealed class mShopDataProduct : mNewBaseModel<mShopDataProduct>
{
    public float price;
    public string? productID;
    public string? currency;
}

public sealed class mShopItem : mRecord<mShopItem>
{
    [Key("_id")] public string? id;
    public string? shopID;
    public string? shopItemID;
    public DateTime createdAt;
    public string? type;
    public string? itemType;
    public string? itemID;
    public int itemCount;
    public int worldLimit;
    /// <summary>
    /// The value -1 means no limit. With a limit of 3, IsUsedUp turns true at the third purchase; a
    /// limit of 0 is used up from the start. The world limit and count play no part in that test.
    /// </summary>
    public int personalLimit;
    public string? reqItemID;
    public int reqItemCount;
    public int worldCount;
    public int personalCount;

    public bool IsFree => reqItemCount == 0;
    /// <summary>This player may buy no more of it.</summary>
    public bool IsUsedUp => personalLimit != -1 && personalCount >= personalLimit;

    mItemBlueprint? _data;
    /// <summary>
    /// A lookup that finds nothing is not remembered, so it is tried again at the next access.
    /// </summary>
    public mItemBlueprint? data => _data ??= Common.GetItemById(itemID);
    mItemBlueprint? _reqData;
    public mItemBlueprint? reqData => _reqData ??= Common.GetItemById(reqItemID);
}

public sealed class mDrawShop : mRecord<mDrawShop>
{
    public string? _id;
    public string? createdAt;
    public string? shopID;
    public string? shopItemID;
    public string? type;
    public string? drawID;
    public int worldLimit;
    public int personalLimit;
    public string? reqItemID;
    public int reqItemCount;
    public int sequence;
    [Required] public mShopInfo drawInfo = null!;
    public List<mReward> drawPreview = [];
    public string? background;

    mItemBlueprint? _reqData;
    public mItemBlueprint? reqData => _reqData ??= Common.GetItemById(reqItemID);
}

public sealed class mShopInfo : mRecord<mShopInfo>
{
    public string? _id;
    public bool valid;
    public mLocaleText displayName = null!;
    public mLocaleText description = null!;
    public string? name;
    public string? drawName;
    public string? image;
    public int maxDraw;
}

public sealed class mDrawList : mRecord<mDrawList>
{
    public string? _id;
    [Required] public mLocaleText displayName = null!;
    [Required] public mLocaleText description = null!;
    public string? drawName;
    public List<mDrawItem> drawItems = [];
    public int totalProb;

    /// <summary>
    /// Turns weights into percentages: probVal 5 with totalProb 200 gives 2.5. It needs both fields
    /// filled already. The given total is used, not a sum, so the chances add up to 100 just when
    /// the weights add up to that total.
    /// </summary>
    protected override void Parsed(JsonObject dict)
    {
        // Without a positive total the chances stay 0, which avoids a division by zero.
        if (totalProb > 0) foreach (var item in drawItems) item.displayProbVal = item.probVal * 100f / totalProb;
    }
}

public sealed class mDrawItem : mRecord<mDrawItem>
{
    public string? name;
    public int probVal;
    public string? itemType;
    public string? itemID;
    /// <summary>The chance in percent.</summary>
    [Own] public float displayProbVal;
    public int count;
    public int countDev;

    mItemBlueprint? _data;
    public mItemBlueprint? data => _data ??= Common.GetItemById(itemID);
}
