/*
 * Works out how much of a catalog book the player has collected. A book finds its catalogs by
 * name, each catalog finds its item blueprint, and the blueprint's id leads to the player's count
 * in ViewModel.
 */
namespace Streetlore;

public sealed class mCatalogBook : mRecord<mCatalogBook>
{
    public string? _id;
    [Required] public mLocaleText displayName = null!;
    public string? name;
    public string? image;
    public int sequence;
    [Key("default")] public bool isDefault;
    public string? categoryName;
    public string? merchantID;
    public string? fanCategory;
    public mCatalogBookData data = null!;

    List<mCatalog>? _catalogs;
    mMerchant? _merchant;

    /// <summary>
    /// Kept after the first read, so the catalogs must be loaded by then; the player's counts are
    /// read afresh.
    /// </summary>
    public List<mCatalog> catalogs => _catalogs ??= DataCollection.GetAllCatalogsByBookName(name);
    public int GetTotalCount() => catalogs.Count;
    public int GetCollectedCount() => catalogs.Count(catalog => catalog.GetPlayerCatalog()?.count > 0);
    public bool haveRecord => GetCollectedCount() > 0;
    /// <summary>
    /// Rounds down, so 100 means complete: 199 of 200 gives 99. One of 200 gives 0, and therefore
    /// no comment text, though haveRecord is true.
    /// </summary>
    public int GetProgress() => GetTotalCount() == 0 ? 0 : (int)MathF.Floor(GetCollectedCount() * 100f / GetTotalCount());
    public string GetCommentText() => GetProgress() switch { 100 => "catalog_incredible".Tr(), <= 0 => "", _ => "catalog_awesome".Tr() };
    public string GetMerchantName() => (_merchant ??= DataCollection.GetMerchantById(merchantID))?.displayName.GetValue() ?? "";
}

public sealed class mCatalogBookData : mNewBaseModel<mCatalogBookData>
{
    public List<string?> relatedMissionCampaignNames = [];
}

public sealed class mCatalog : mRecord<mCatalog>
{
    public string? _id;
    public string? name;
    public string? catalogBook;

    mItemBlueprint? _data;
    public mItemBlueprint? data => _data ??= Common.GetItemByName(name);

    /// <summary>
    /// Null while the blueprint or ViewModel is missing, or for an item without an entry; it counts
    /// as not collected.
    /// </summary>
    public mPlayerCatalog? GetPlayerCatalog()
        => data?._id is { } id && ViewModel.HasInstance ? ViewModel.Instance.playerCatalogs?.GetValueOrDefault(id) : null;
}

public sealed class mPlayerCatalog : mRecord<mPlayerCatalog>
{
    public string? _id;
    public string? itemID;
    public string? playerID;
    public int count;
}
