/*
 * Turns the time left until a date into short translated texts, and formats or parses dates and
 * durations. Remaining picks one unit and a count for both forms of GetExpiryDateString, while
 * GetExpiryDateDayString counts in days alone.
 */
using System.Globalization;

namespace Streetlore;

// Remaining times, always by the server's clock, and date ranges in words.
public static partial class Common
{
    public static DateTime GetCurrentTime() => TimeService.Now;
    public static TimeSpan GetExpiryDateTime(DateTime expiryDate) => expiryDate - GetCurrentTime();

    /// <summary>The largest unit that there is something of, rounded up.</summary>
    static (int Count, string Unit) Remaining(DateTime expiryDate)
    {
        // Negative once the date has passed; no part is then above zero, and the result is one
        // minute.
        var left = GetExpiryDateTime(expiryDate);
        int Up(bool more) => more ? 1 : 0;
        // One day and one second gives 2 days. Rounding up does not change the unit: 23 hours, 59
        // minutes and 1 second gives 24 hours, not a day.
        if (left.Days > 0) return (left.Days + Up(left.Hours > 0 || left.Minutes > 0 || left.Seconds > 0), "day");
        if (left.Hours > 0) return (left.Hours + Up(left.Minutes > 0 || left.Seconds > 0), "hour");
        return left.Minutes > 0 ? (left.Minutes + Up(left.Seconds > 0), "minute") : (1, "minute");
    }

    public static string GetExpiryDateString(DateTime expiryDate)
    {
        var (count, unit) = Remaining(expiryDate);
        // Three days look up "end_in_days" and fill "{day}", which stays singular; for minutes the
        // placeholder is "{minutes}", even for one.
        return $"end_in_{unit}{(count > 1 ? "s" : "")}".Tr().Replace(unit == "minute" ? "{minutes}" : $"{{{unit}}}", $"{count}");
    }

    public static string GetExpiryDateString(DateTime expiryDate, string prefix)
    {
        var (count, unit) = Remaining(expiryDate);
        // Only the unit is translated; prefix and count are joined to it without a space.
        return prefix + count + (count > 1 ? unit + "s" : unit).Tr();
    }

    public static string GetExpiryDateDayString(DateTime expiryDate, string prefix, int minDay)
    {
        var left = GetExpiryDateTime(expiryDate);
        // Never below minDay, also for a date long past, where the days are negative.
        var days = Math.Max(minDay, left.Days + (left.Hours > 0 || left.Minutes > 0 || left.Seconds > 0 ? 1 : 0));
        return prefix + days + (days > 1 ? "days" : "day").Tr();
    }

    /// <summary>
    /// The invariant culture keeps the slashes; others may put their own separator there.
    /// </summary>
    public static string GetStartDateAndEndDateText(DateTime startDate, DateTime endDate)
        => string.Create(CultureInfo.InvariantCulture, $"{startDate:dd/MM/yy} - {endDate:dd/MM/yy}");

    public static string GetStartDateAndEndDateText(string startDate, string endDate)
        => GetStartDateAndEndDateText(Dates.Parse(startDate), Dates.Parse(endDate));

    /// <summary>
    /// 90061 seconds give "1d, 01:01:01"; below a day the first part is left out.
    /// </summary>
    public static string ConvertSecondsToTimeText(int seconds)
        => (seconds >= 86400 ? $"{seconds / 86400}d, " : "") + $"{seconds / 3600 % 24:00}:{seconds / 60 % 60:00}:{seconds % 60:00}";

    /// <summary>
    /// The machine's own culture is tried first; the month-first patterns count only where that
    /// fails. Null or unreadable text gives defaultDT.
    /// </summary>
    public static DateTime CustomParseDateTime(string? s, DateTime defaultDT)
        => DateTime.TryParse(s, out var date)
            || DateTime.TryParseExact(s, "MM/dd/yyyy HH:mm", CultureInfo.InvariantCulture, DateTimeStyles.None, out date)
            || DateTime.TryParseExact(s, "MM/dd/yyyy h:mm tt", CultureInfo.InvariantCulture, DateTimeStyles.None,
                out date) ? date : defaultDT;
}
