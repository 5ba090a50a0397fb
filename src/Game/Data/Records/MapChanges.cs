/*
 * Describes what the game puts on the map over the plain city: changes, stages, campaigns, retail
 * points, games and treasures. mMapData groups the entries by kind, but each entry is the same
 * mMapChange, which tells its kind by the text in type. Its point data says which model and
 * decorations belong there. For treasures the entry holds only the claims and the end, so stock
 * and model are answered together with the item's blueprint from Common.
 */
namespace Streetlore;

/// <summary>
/// Each list starts empty, so a kind without entries can be walked without a null check.
/// </summary>
public sealed class mMapData : mRecord<mMapData>
{
    public List<mMapChange> change = [];
    public List<mMapChange> stage = [];
    public List<mMapChange> campaign = [];
    public List<mMapChange> retail = [];
    public List<mMapChange> game = [];
    public List<mMapChange> mapTreasures = [];
    public List<mMapDataActionLimit> actionLimits = [];
}

public sealed class mMapChange : mRecord<mMapChange>
{
    [Key("_id")] public string? id;
    public float latitude;
    public float longitude;
    public string? placeID;
    public string? cellID;
    public mMapChangePointData pointData = null!;
    public string? type;
    [WhenGiven] public mBuildingNews? building;
    public string? vectorMapID;
    [WhenSet] public string? gamePointID;
    [WhenSet] public mGamePoint? gamePoint;
    public string? tags;
    [WhenSet] public mMapChangeOwner? owner;
    [WhenSet] public string? itemID;
    /// <summary>
    /// Assigned in Parsed; without a readable value there it keeps what it had, DateTime's default
    /// on a new record.
    /// </summary>
    [Own] public DateTime endDate;
    [WhenSet] public int treasureClaimed;
    [WhenSet] public bool isOwner;
    [WhenSet] public bool playerCollected;
    [WhenSet] public mMapTreasureData? data;

    /// <summary>A treasure whose end nobody can read would lie there for ever.</summary>
    protected override void Parsed(JsonObject dict)
    {
        // A missing or null endDate leaves the field alone. A value that is not a string reaches
        // Dates.Parse as null.
        if (dict.GetValueOrDefault("endDate") is { } date) endDate = Dates.Parse(date as string);
    }

    /// <summary>
    /// The kind checks compare type exactly, case included, so a null or unknown type answers no to
    /// all six.
    /// </summary>
    public bool IsStage => type == "stage";
    /// <summary>Behind this door waits an adventure that the player has won.</summary>
    public bool IsWon => IsStage && pointData is { codeSecond: { } stage } && pointData.turnOnDeco.Contains(stage);
    public bool IsChange => type == "change";
    public bool IsCampaign => type == "campaign";
    public bool IsRetail => type == "retail";
    public bool IsGame => type == "game";
    public bool IsMapTreasure => type == "map_treasure";
    /// <summary>
    /// Without pointData the left side is null, which is not equal to true, so the answer is false.
    /// </summary>
    public bool HasChangeTemplate => pointData?.changeName.NotEmpty() == true;
    /// <summary>Of what stands there instead of the map's own building; nothing keeps that.</summary>
    public string ModelAddress()
        => pointData?.changeName is { Length: > 0 } name ? name
            : IsMapTreasure ? Common.GetItemById(itemID)?.mapTreasure?.data?.targetItem?.assetAddress ?? "" : "";
    public int GetRemainTime() => Dates.SecondsUntil(endDate);
    /// <summary>
    /// Tests for exactly 0, so it depends on Dates.SecondsUntil giving 0, not a negative number,
    /// once the end has passed.
    /// </summary>
    public bool IsEnded => GetRemainTime() == 0;
    /// <summary>
    /// Anything but a treasure shows whatever its time. A treasure shows to its owner even after
    /// the end, and to others only while seconds remain.
    /// </summary>
    public bool ShouldShowOnMap => !IsMapTreasure || isOwner || GetRemainTime() > 0;
    public bool OtherPlayerCanGetReward => !playerCollected && !IsMapTreasureOutOfStock;
    /// <summary>
    /// An item that is unknown or has no treasure settings counts as out of stock, so nothing is
    /// offered for it. With collectQty 5, a treasureClaimed of 4 still leaves one and 5 closes it.
    /// </summary>
    public bool IsMapTreasureOutOfStock
        => Common.GetItemById(itemID)?.mapTreasure is not { } settings || treasureClaimed >= settings.collectQty;
}

public sealed class mMapChangeOwner : mNewBaseModel<mMapChangeOwner>
{
    public string? _id;
    public string? name;
    public string? profileImage;
}

public sealed class mMapChangePointData : mRecord<mMapChangePointData>
{
    public string? changeName;
    public string? code;
    public string? codeSecond;
    /// <summary>
    /// IsWon looks for codeSecond in this list, so a stage counts as won once its own code stands
    /// here.
    /// </summary>
    [Own] public List<string?> turnOnDeco = [];
    public List<mAddOnDeco> addOnDeco = [];
    public string? campaignName;
    public int height;
    [Own] public List<string?> videoPath = [], imagePath = [];
    public string? retail;
    public string? retailPoint;
    public mMapMusic mapMusicData = null!;

    /// <summary>Of these lists one bad entry spoils nothing else.</summary>
    protected override void Parsed(JsonObject dict)
    {
        // The same conversion serves the three lists, and its results replace their defaults
        // together.
        List<string?> Lenient(string key) => dict.Get<JsonList>(key).ToStringList();
        (turnOnDeco, videoPath, imagePath) = (Lenient("turnOnDeco"), Lenient("videoPath"), Lenient("imagePath"));
    }
}

public sealed class mMapMusic : mRecord<mMapMusic>
{
    public string? musicPath;
    public string? musicAddress;
    public float minDistance;
    public float maxDistance;
}

public sealed class mAddOnDeco : mRecord<mAddOnDeco>
{
    public int id;
    public string? address;
    public string? displayText;
}

public sealed class mVectorMapFeatureProperty : mRecord<mVectorMapFeatureProperty>
{
    public int date;
    public float height;
    public string? id;
    public string? name;
    public string? type;
    public int levels;
    public string? partId;
}

public sealed class mRoom : mRecord<mRoom>
{
    public string? _id;
    public bool valid;
    public string? name;
    public string? roomAddress;
}
