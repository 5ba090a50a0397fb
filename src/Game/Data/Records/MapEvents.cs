/*
 * Holds the events that appear around the player and the settings of treasures laid on the map.
 * mMapEvent brings a batch of events with its limits and its timing config. The treasure settings
 * hang on an item's blueprint, while the treasure lying on the map is a mMapChange that reads them
 * from there.
 */
namespace Streetlore;

public sealed class mMapEvent : mRecord<mMapEvent>
{
    public List<mMapEventData> events = [];
    public int limitTime;
    public int limitCount;
    public int total;
    public string? firstDate;
    public mMapEventConfig config = null!;
}

partial class MapEventObject { public enum EventType { map, stage, ground, groundStage } }

public sealed class mMapEventData : mRecord<mMapEventData>
{
    public string? _id;
    public string? name;
    public MapEventObject.EventType type;
    public string? address;
    public float probVal;
    public float random;
    /// <summary>
    /// Starts as the game's current time when the object is made, not as DateTime's default.
    /// </summary>
    [Own] public DateTime startDate = Common.GetCurrentTime();
    public mDataInMapEventData data = null!;
    [Own] public List<string?>? media;
    public string? tags;

    /// <summary>
    /// True for map and stage, false for ground and groundStage. A new EventType counts as not
    /// flying until it is added here.
    /// </summary>
    public bool Flies => type is MapEventObject.EventType.map or MapEventObject.EventType.stage;

    protected override void Parsed(JsonObject dict)
    {
        // Without the key media stays null, which keeps a missing list apart from an empty one.
        if (dict.ContainsKey("media")) media = dict.Get<JsonList>("media").ConvertAll(item => item.As<string?>());
    }
}

public sealed class mDataInMapEventData : mRecord<mDataInMapEventData>
{
    public string? code;
}

public sealed class mMapEventConfig : mRecord<mMapEventConfig>
{
    public int max;
    public int pipeline;
    public float minTime;
    public float maxTime;
    public float performTime;
    public int maxEvent;
}

public sealed class mItemMapTreasure : mNewBaseModel<mItemMapTreasure>
{
    /// <summary>
    /// The claims a treasure allows: mMapChange calls it out of stock as soon as treasureClaimed
    /// reaches this number.
    /// </summary>
    public int collectQty;
    public int duration;
    public DateTime startDate;
    public List<mNewReward>? treasures;
    public List<mNewReward>? rewards;
    public mItemMapTreasureData? data;
    public int sequence;
}

public sealed class mItemMapTreasureData : mNewBaseModel<mItemMapTreasureData>
{
    public mItemMapTreasureDataTargetItem? targetItem;
}

public sealed class mItemMapTreasureDataTargetItem : mNewBaseModel<mItemMapTreasureDataTargetItem>
{
    public mLocaleText? displayName;
    /// <summary>
    /// mMapChange.ModelAddress takes this for a treasure whose point names no model; null ends
    /// there as the empty text.
    /// </summary>
    public string? assetAddress;
    public string? displayImage;
    public float pinHeight;
}

public sealed class mMapTreasureData : mNewBaseModel<mMapTreasureData>
{
    public float eulerAngleY;
}

public sealed class mMapTreasureConfig : mNewBaseModel<mMapTreasureConfig>
{
    public int maxPerPlayer;
}
