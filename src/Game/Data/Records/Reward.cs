/*
 * Turns the different forms of a reward (a coupon, an item, or data under varying keys) into one
 * type with id, type, name and count. Parsing and the constructors fill these fields; the
 * properties then look up the matching item, coupon, setting or avatar on first use and keep what
 * they find. The tests for the kind go by the type text, some of them also by the looked-up data,
 * and GetDisplayName uses them to choose its source. mNewReward is a leaner form, read strictly by
 * its field names.
 */
namespace Streetlore;

public sealed class mReward : mNewBaseModel<mReward>
{
    public string? rewardID;
    public string? rewardType;
    public string? rewardName;
    public int count;
    public bool isNew;

    mItemBlueprint? _itemData;
    mCoupon? _couponData;
    mFansSetting? _fansSettingData;
    mSuperFansAvatar? _avatarData;

    public mReward() { }
    public mReward(mCoupon coupon) => (rewardID, rewardType, rewardName, count) = (coupon._id, "coupon", coupon.name, coupon.count);
    public mReward(mItem item) => (rewardID, rewardType, rewardName, count) = (item.itemID, "item", item.itemName, item.count);

    /// <summary>Rewards come in several spellings. One without id and name is none.</summary>
    public override mReward? Parse(JsonObject? dict)
    {
        dict ??= [];
        // Gives the first key that is present, even if it holds null, or else the last one. With
        // {"amount": 3} the count is read from "amount", as "count" is absent.
        string First(params string[] keys) => Array.Find(keys, dict.ContainsKey) ?? keys[^1];
        // An itemID key settles the matter: the type becomes "item", and a name or type given
        // beside it is ignored.
        var isItem = dict.ContainsKey("itemID");
        var reward = new mReward
        {
            rewardID = dict.Get<string?>(isItem ? "itemID" : "rewardID"),
            rewardName = isItem ? null : dict.Get<string?>(First("rewardName", "name")),
            rewardType = isItem ? "item" : dict.Get<string?>(First("rewardType", "type")),
            count = dict.Get<int>(First("count", "amount", "rewardCount")),
            isNew = dict.Get<bool>("isNew"),
        };
        return reward.rewardID.IsEmpty() && reward.rewardName.IsEmpty() ? null : reward;
    }

    /// <summary>
    /// A failed lookup leaves null and is tried again at the next access; a found item stays, even
    /// if rewardID changes later.
    /// </summary>
    public mItemBlueprint? itemData => _itemData ??= Common.GetItemById(rewardID) ?? Common.GetItemByName(rewardName);
    public mCoupon? couponData => _couponData ??= DataCollection.GetCouponById(rewardID) ?? DataCollection.GetCouponByName(rewardName);
    public mFansSetting? fansSettingData => _fansSettingData ??= DataCollection.GetSuperFansSettingBySettingId(rewardID);
    public mSuperFansAvatar? avatarData => _avatarData ??= DataCollection.GetSuperFansAvatarById(itemData?.properties.avatarID);

    public bool IsItem => rewardType == "item";
    public bool IsCoupon => rewardType == "coupon";
    public bool IsSetting => rewardType is "setting" or "fansSetting";
    public bool IsFansPoints => rewardType == "fansPoints";
    public bool IsMemoryCard => IsItem && itemData?.type == Item.Type.Memory;
    public bool IsAvatar => IsItem && itemData?.type == Item.Type.Avatar;
    public bool IsRecipe => IsItem && itemData?.type == Item.Type.Recipe;
    public bool IsSuperFansProfile => IsSetting && fansSettingData?.IsProfile == true;
    public bool IsSuperFansWallpaper => IsSetting && fansSettingData?.IsWallpaper == true;

    /// <summary>
    /// An avatar is also an item, so it has to be tested first. Unknown types and failed lookups
    /// end in an empty text, not null.
    /// </summary>
    public string GetDisplayName()
        => (IsAvatar ? avatarData?.DisplayName.Tr() : IsItem ? itemData?.displayName.GetValue()
            : IsCoupon ? couponData?.displayName.GetValue()
            : IsSetting ? fansSettingData?.DisplayName
                : IsFansPoints ? "GetRewardUI__fans_points".Tr()
                .ReplaceAll("{{name}}", DataCollection.GetSuperFansById(rewardID)?.DisplayName) : null) ?? "";

    /// <summary>To count with, without changing what the server said.</summary>
    public mReward Copy() => (mReward)MemberwiseClone();

    public string GetDisplayNameWithCount() => $"{GetDisplayName()} x {count}";
}

public sealed class mNewReward : mNewBaseModel<mNewReward>
{
    public string? rewardType;
    public string? rewardID;
    public string? rewardName;
    public int count;

    mItemBlueprint? _itemData;
    public mItemBlueprint? itemData => _itemData ??= Common.GetItemById(rewardID) ?? Common.GetItemByName(rewardName);
}

public sealed class mGift : mRecord<mGift>
{
    public string? _id;
    public bool claimed;
    public string? playerID;
    public string? giftID;
    public string? endDate;
    public mLocaleText description = null!;
    public mReward? reward;
}
