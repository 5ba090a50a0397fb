/*
 * Carries usage limits and works out from them whether a free use is left. GetFreeDrawCount and
 * IsFree treat a daily limit as a plain count and other limits as a time window over firstDates.
 */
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

    bool IsDaily => limitType == "daily";

    /// <summary>A window gives a use back when its time has passed; a day gives all back at once, and the server counts those.</summary>
    public int GetFreeDrawCount()
    {
        // With limit 3, total 5 and two expired dates, a window gives 0 + 2 = 2, while a day gives
        // -2, which IsFree takes as none.
        var left = limitCount - total;
        return IsDaily ? left : Math.Max(0, left)
            + firstDates.Count(date => Dates.Read(date).AddMinutes(limitTime) < Common.GetCurrentTime());
    }

    public bool IsFree() => IsDaily ? GetFreeDrawCount() > 0 : limitCount > total || GetNextFreeDateTime() < Common.GetCurrentTime();

    /// <summary>
    /// Without dates the answer lies one second back, so the strict comparison in IsFree holds.
    /// Null compares as false there.
    /// </summary>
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
