using System.Globalization;

namespace Streetlore;

/// <summary>
/// Dates on the wire: with a mark of their zone they become the player's own time, without one they are taken as they are.
/// </summary>
public static class Dates
{
    public static DateTime Parse(string? text)
        => DateTime.TryParse(text, CultureInfo.InvariantCulture, out var date) ? date : throw new ParseException($"\"{text}\" is no date.");

    internal static DateTime Read(string? text) => ReadOptional(text) ?? default;

    /// <summary>Something without a date has no end; one that cannot be read is over.</summary>
    internal static DateTime? ReadOptional(string? text)
        => text is null or "" ? null : DateTime.TryParse(text, CultureInfo.InvariantCulture, out var date) ? date : default(DateTime);

    /// <summary>By the server's clock, in whole seconds; 0 when it is over.</summary>
    public static int SecondsUntil(DateTime end)
        => (int)Math.Clamp(Math.Floor((end - Common.GetCurrentTime()).TotalSeconds), 0, int.MaxValue);

    /// <summary>By the player's clock. What has no end stays open.</summary>
    public static bool IsOpenUntil(DateTime? end) => end is null || DeviceClock.Now < end;
}

[Record]
public sealed record VogDate
{
    public int year = 2023, month = 1, day = 1, hour, minute;

    public string GetJsonFormat() => $"{year:0000}-{month:00}-{day:00}T{hour:00}:{minute:00}:00";
    public VogDate Copy() => new(this);
}
