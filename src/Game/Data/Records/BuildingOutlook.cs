/*
 * Describes which roofs, sides and materials buildings take, as tables of entries sharing one
 * type. The tables are required, so a reply without one is refused, and an entry may limit itself
 * to a range of heights through its conditions.
 */
using System.Numerics;

namespace Streetlore;

public sealed class mBuildingOutlook : mRecord<mBuildingOutlook>
{
    [Required] public mBuildingOutlookGeneral general = null!;
    [Required] public Dictionary<string, mBuildingOutlookGeneralData> specify = [];
}

public sealed class mBuildingOutlookGeneral : mRecord<mBuildingOutlookGeneral>
{
    [Required] public Dictionary<string, mBuildingOutlookGeneralData> roof = [];
    [Required] public Dictionary<string, mBuildingOutlookGeneralData> side = [];
    [Required] public Dictionary<string, mBuildingOutlookGeneralData> material = [];
}

public sealed class mBuildingOutlookGeneralData : mRecord<mBuildingOutlookGeneralData>
{
    public string? roof;
    public string? side;
    public string? roofMaterial;
    public string? wallMaterial;
    [WhenGiven] public mBuildingOutlookCondition? conditions;
    public List<Vector3> detectPoints = [];
}

public sealed class mBuildingOutlookCondition : mRecord<mBuildingOutlookCondition>
{
    [WhenGiven] public float? minHeight, maxHeight;

    /// <summary>
    /// A comparison with a null bound is false and the negation lets it pass, so a missing bound
    /// sets no limit. Bounds are inclusive: with minHeight 10 alone, 10 and 500 conform and 9 does
    /// not.
    /// </summary>
    public bool conform(float height) => !(height < minHeight) && !(height > maxHeight);
    public bool conform(mVectorMapFeatureProperty feature) => conform(feature.height);
}
