/*
 * Models a directory of shops as plain data. Countries hold their regions and regions their
 * districts, while retails and retail points are flat lists that refer to categories, retails and
 * places through id strings. Nothing here joins them: code that wants the retail or the district
 * of a point must match the ids itself.
 */
namespace Streetlore;

public sealed class mRetailData : mRecord<mRetailData>
{
    public List<mRetailCategory> categories = [];
    public List<mRetailCountry> countries = [];
    public List<mRetailDataRetailPoint> retailPoints = [];
    public List<mRetailDataRetail> retails = [];
}

public sealed class mRetailCategory : mRecord<mRetailCategory>
{
    public string? _id;
    public mLocaleText displayName = null!;
    public string? name;
}

public sealed class mRetailCountry : mRecord<mRetailCountry>
{
    public string? _id;
    public mLocaleText displayName = null!;
    public string? name;
    public List<mRetailRegion> regions = [];
}

public sealed class mRetailRegion : mRecord<mRetailRegion>
{
    public string? _id;
    public mLocaleText displayName = null!;
    public string? name;
    public string? retailCountryID;
    public List<mRetailDistrict> districts = [];
}

public sealed class mRetailDistrict : mRecord<mRetailDistrict>
{
    public string? _id;
    public mLocaleText displayName = null!;
    public string? name;
    /// <summary>
    /// The ids of both parents are repeated in the district, so one picked out of the tree can
    /// still be traced upwards.
    /// </summary>
    public string? retailRegionID;
    public string? retailCountryID;
}

public sealed class mRetailDataRetail : mRecord<mRetailDataRetail>
{
    public string? _id;
    public string? logo;
    public string? name;
    public mLocaleText displayName = null!;
    public string? retailCategoryID;
}

public sealed class mRetailDataRetailPoint : mRecord<mRetailDataRetailPoint>
{
    public string? _id;
    public mLocaleText displayName = null!;
    public string? name;
    public string? retailID;
    public string? retailDistrictID;
    /// <summary>
    /// Repeated beside retailID, like the category and the logo, so a point can be shown without
    /// finding its retail first.
    /// </summary>
    public string? retailName;
    public string? retailCategoryID;
    public string? logo;
    public mRetailDataRetailPointPoint point = null!;
    public string? retailRegionID;
    public string? retailCountryID;
}

public sealed class mRetailDataRetailPointPoint : mRecord<mRetailDataRetailPointPoint>
{
    public string? _id;
    public float latitude;
    public float longitude;
    public string? cellID;
}
