/*
 * Describes places on the map in two forms. The blueprints are what authors fill in, with nearly
 * everything on one level and with references to scenes and rewards. The Summit classes carry much
 * the same values as lists for tools: the place on top, codes and pictures in an inner record,
 * limits in another, and names where the blueprint has references. Nothing here converts one form
 * into the other, so a new field has to be added to each form that needs it.
 */
namespace Streetlore;

/// <summary>A place on the map, with the codes that open it.</summary>
public sealed class PointBlueprint
{
    public string? pointName;
    public mLocaleText? displayName, description;
    public string? type;
    /// <summary>
    /// The point's own position, apart from lat and lng below, where somebody must be to use it;
    /// the two pairs may differ.
    /// </summary>
    public double latitude, longitude;
    public string? cellID, placeID, mapDisplayAddress, campaignName, buildingName, drawName, tags, gamePointID, code, codeSecond,
        dates, startDate, endDate;
    /// <summary>Where somebody must be to use it, and how near.</summary>
    public double lat, lng;
    /// <summary>
    /// Kept as text, so it has to be parsed before it is compared with a measured distance.
    /// </summary>
    public string? distance;
    public string? vectorMapID;
    public string[]? imagePath, videoPath;
}

public sealed class PointsCollection { public PointBlueprint[]? pointData; }

public sealed class PointStageBlueprint
{
    public string? pointName;
    public mLocaleText? displayName, description;
    public string? type, typeName;
    public SceneBlueprint? refScene;
    /// <summary>
    /// All three have the same type, so one table can serve in more than one role; a change to that
    /// table then shows in each of them.
    /// </summary>
    public StageRewardsBlueprint? stageRewardRef, firstClearRewardRef, bonusScoreRewardRef;
    public int bonusScoreReq;
    public double latitude, longitude;
    public string? cellID, placeID, mapDisplayAddress;
    public string[]? turnOnDeco;
    public SummitPointStagePointDataAddOnDeco[]? addOnDeco;
}

// ---- points in lists, as the tools hand them on

public sealed class SummitPoints
{
    public string? name;
    public double latitude, longitude;
    public string? type, cellID, placeID, vectorMapID, tags, gamePointID;
    public SummitPointData? pointData;
    public SummitLimits? limits;
}

public sealed class SummitPointData
{
    public string? buildingName, campaignName, changeName, drawName, code, codeSecond;
    public List<string>? imagePath, videoPath;
}

/// <summary>
/// Both are lists, so a point may have several periods and several spots, where the blueprint has
/// room for one of each.
/// </summary>
public sealed class SummitLimits { public List<SummitDates>? dates; public List<SummitLocations>? locations; }
public sealed class SummitDates { public string? startDate, endDate; }
public sealed class SummitLocations { public double lat, lng; public string? distance; }

public sealed class SummitPointStagePoints
{
    public string? name;
    public double latitude, longitude;
    public string type = "stage";
    public string? cellID, placeID;
    public SummitPointStagePointData? pointData;
}

public sealed class SummitPointStagePointData
{
    public string? code, codeSecond, changeName;
    public string[]? turnOnDeco;
    public SummitPointStagePointDataAddOnDeco[]? addOnDeco;
}

public sealed class SummitPointStagePointDataAddOnDeco { public int id; public string? address, displayText; }

public sealed class SummitPointStageStage
{
    public string? name;
    public int probVal = 1;
    public string? type, typeName, sceneName;
    public mLocaleText? displayName, description;
    /// <summary>
    /// Plain names in the places where PointStageBlueprint holds its three reward references.
    /// </summary>
    public string? rewardName, firstClearName, bonusScoreReward;
    public int bonusScoreReq;
}

public sealed class SummitPointStageCode
{
    public string? code, codeSecond;
    public string type = "stage";
    /// <summary>
    /// Shop items and missions use -1 for no limit; both limits start with that value here.
    /// </summary>
    public int personalLimit = -1, worldLimit = -1;
}
