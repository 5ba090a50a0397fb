using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Streetlore;

/// <summary>Small helpers that every screen reaches for: words and lists here, things and pictures in the files beside.</summary>
public static partial class CustomExtensions
{
    /// <summary>
    /// The words of a screen in the player's language: the server's, else the built-in ones, else the key. Names and texts of the game
    /// data are found by <see cref="DataCollection.ContentTr"/>.
    /// </summary>
    public static string Tr(this string key)
        => LocalizationService.serverText(key) is { Length: > 0 } text && text != key ? text : LocalizationService.Tr(key);

    public static bool IsEmpty([NotNullWhen(false)] this string? text) => string.IsNullOrEmpty(text);
    public static bool NotEmpty([NotNullWhen(true)] this string? text) => !string.IsNullOrEmpty(text);

    /// <summary>Keeps a text on one line, except where it says "{s}".</summary>
    public static string? ReplaceSpace(this string? text) => text?.Replace(' ', '\u00A0').Replace("{s}", " ");

    // ---- time in words

    public static string ToDateString(this DateTime date) => date.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
    public static string ToDateString(this DateTime? date) => date?.ToDateString() ?? "";
    public static string ToDateString(this string text) => Dates.Parse(text).ToDateString();
    public static string ToDateTimeString(this DateTime date) => date.ToString("yyyy-MM-dd - HH:mm", CultureInfo.InvariantCulture);
    public static string? ToDateTimeString(this string? text) => text is null ? null : Dates.Parse(text).ToDateTimeString();

    /// <summary>Hours and minutes in words; nothing for no time at all.</summary>
    public static string DurationToString(this int minutes)
        => (minutes >= 60 ? $"{minutes / 60}{"hour".Tr()}" : "") + (minutes % 60 > 0 ? $"{minutes % 60}{"minute".Tr()}" : "");

    public static string DurationToString2(this int minutes) => $"{minutes / 60:00}:{minutes % 60:00}:00";
    public static string DurationToString3(this int seconds) => $"{seconds / 3600:00}:{seconds / 60 % 60:00}:{seconds % 60:00}";

    // ---- lists

    public static void Shuffle<T>(this IList<T> list)
    {
        for (var n = list.Count; n > 1;)
        {
            var k = Chance.Next(n--);
            (list[k], list[n]) = (list[n], list[k]);
        }
    }

    /// <summary>In pieces of a size, the last one with the rest; in one piece for a size of nothing.</summary>
    public static List<List<T>> Split<T>(this List<T> list, int number)
        => list.Count == 0 ? [] : [.. list.Chunk(number > 0 ? number : list.Count).Select(chunk => chunk.ToList())];
}
