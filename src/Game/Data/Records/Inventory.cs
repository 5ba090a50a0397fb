/*
 * Ties an item reference or a stack the player holds to its blueprint, which each of the two item
 * records looks up in Common at first use and then keeps.
 */
namespace Streetlore;

public sealed class mItem : mRecord<mItem>
{
    [Key("rewardName", "itemName")] public string? itemName;
    [Key("rewardCount", "itemCount", "count")] public int count;
    [Key("rewardID", "itemID")] public string? itemID;

    mItemBlueprint? _data;
    /// <summary>
    /// The name wins over the id when both are set. Only a found blueprint is kept, so a failed
    /// lookup is tried again at the next read.
    /// </summary>
    public mItemBlueprint? data => _data ??= itemName.NotEmpty() ? Common.GetItemByName(itemName) : Common.GetItemById(itemID);

    public int GetInventoryAmount()
        => data is { } blueprint && ViewModel.HasInstance ? ViewModel.Instance.GetPlayerItemCount(blueprint._id) : 0;
    /// <summary>
    /// An item without a blueprint counts as 0 held, so it passes only when count is 0 or less.
    /// </summary>
    public bool HaveEnoughMaterial() => GetInventoryAmount() >= count;
}

public sealed class mPlayerItem : mRecord<mPlayerItem>
{
    public string? _id;
    [Key("count")] public int _count;
    public int unavailableCount;
    public bool equipped;
    public int shortcutPos;
    public string? itemID;
    public string? playerID;

    mItemBlueprint? _data;
    public mItemBlueprint? data => _data ??= Common.GetItemById(itemID);
    /// <summary>What can be used now.</summary>
    public int count => _count - unavailableCount;
    /// <summary>
    /// Replaces the total, not the usable number: with 2 unavailable, SetCount(5) makes count read
    /// 3.
    /// </summary>
    public void SetCount(int count) => _count = count;
}

public sealed class mItemType : mRecord<mItemType>
{
    public string? _id;
    [Required] public mLocaleText displayName = null!;
    public Item.Type name;
    public int sequence;
}
