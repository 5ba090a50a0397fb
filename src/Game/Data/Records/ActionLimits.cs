namespace Streetlore;

public sealed class mActionData : mNewBaseModel<mActionData>
{
    public string? type;
    public string? data;
    public mLocaleText? buttonText;
    public string? data2;
    public mLocaleText? data3;
    public mLocaleText? data4;
}

public sealed class mActionLimit : mRecord<mActionLimit>
{
    public int limitTime;
    public int limitCount;
    public int total;
    public List<string?> firstDates = [];
    public string? limitType;

    /// <summary>The day that the total is of, as the city counts it.</summary>
    [Own] public DateTime day = CityDay;

    bool IsDaily => limitType == "daily";
    static DateTime CityDay => Common.GetCurrentTime().ToUniversalTime().AddHours(8).Date;

    int Used => IsDaily && day != CityDay ? 0 : total;

    /// <summary>Counts one more use at once; the server confirms it later.</summary>
    public void Use() => (total, day) = (Used + 1, CityDay);

    /// <summary>A window gives a use back when its time has passed; a day gives all back at once.</summary>
    public int GetFreeDrawCount()
    {
        var left = limitCount - Used;
        return IsDaily ? left : Math.Max(0, left)
            + firstDates.Count(date => Dates.Read(date).AddMinutes(limitTime) < Common.GetCurrentTime());
    }

    public bool IsFree() => IsDaily ? GetFreeDrawCount() > 0 : limitCount > total || GetNextFreeDateTime() < Common.GetCurrentTime();

    public DateTime? GetNextFreeDateTime() => limitCount <= 0 ? null
        : firstDates.Count == 0 ? Common.GetCurrentTime().AddSeconds(-1) : Dates.Read(firstDates[0]).AddMinutes(limitTime);
}

public sealed class mMapDataActionLimit : mNewBaseModel<mMapDataActionLimit>
{
    public int limitTime;
    public int limitCount;
    public string? limitType;
    public DateTime nextDayChange;
    public int total;
    public string? name;
}
