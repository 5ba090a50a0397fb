/*
 * Checks how times are put into words and read from text: what is left until an end, a clock from
 * seconds, dates typed in several ways, and a range of two dates. Remaining times are built from
 * the device's clock through In, so the cases hold on any day.
 */
namespace Streetlore.Tests;

/// <summary>Remaining times in words, always rounded up.</summary>
public class DateRules : GameTest
{
    static DateTime In(string left) => DeviceClock.Now + TimeSpan.Parse(left);

    [TestCase("1.00:00:01", "Ends in 2 days", "2days", "2days")]
    [TestCase("1.00:00:00", "Ends in 1 day", "1day", "1day")]
    [TestCase("02:00:00", "Ends in 2 hours", "2hours", "1day")]
    [TestCase("01:00:01", "Ends in 2 hours", "2hours", "1day")]
    [TestCase("00:01:00", "Ends in 1 minute", "1minute", "1day")]
    [TestCase("00:00:30", "Ends in 1 minute", "1minute", "1day")]
    [TestCase("-3.00:00:00", "Ends in 1 minute", "1minute", "1day")]
    public void Left(string left, string sentence, string withPrefix, string days)
    {
        // Splits "2hours" into "hours", which completes the key of the sentence, and the count
        // "2".
        var unit = withPrefix.TrimStart("0123456789".ToCharArray());
        var count = withPrefix[..^unit.Length];
        // The count is put in for all three names, since which one a sentence uses depends on its
        // unit. No brace may be left over.
        Assert.That(Common.GetExpiryDateString(In(left)),
            Is.EqualTo($"end_in_{unit}".Tr().Replace("{day}", count).Replace("{hour}", count).Replace("{minutes}", count))
            .And.Contain(count).And.Not.Contain("{"), sentence);
        Assert.That(Common.GetExpiryDateString(In(left), "~"), Is.EqualTo($"~{count}{unit.Tr()}"));
        // Only the first character is taken as the count, so the days in a case must have one
        // digit.
        Assert.That(Common.GetExpiryDateDayString(In(left), "~", 1), Is.EqualTo($"~{days[0]}{days[1..].Tr()}"));
    }

    /// <summary>
    /// 90061 is 86400 + 3600 + 60 + 1, one of each unit. Below a day the part with "d" is left out.
    /// </summary>
    [TestCase(59, "00:00:59")]
    [TestCase(86400, "1d, 00:00:00")]
    [TestCase(90061, "1d, 01:01:01")]
    public void Clock(int seconds, string expected) => Assert.That(Common.ConvertSecondsToTimeText(seconds), Is.EqualTo(expected));

    /// <summary>
    /// A text that is no date gives back the second argument.
    /// </summary>
    [TestCase("12/31/2024 11:05 PM", "2024-12-31 23:05")]
    [TestCase("12/31/2024 23:05", "2024-12-31 23:05")]
    [TestCase("soon", "2000-01-01 00:00")]
    public void LenientDates(string text, string expected)
        => Assert.That(Common.CustomParseDateTime(text, new(2000, 1, 1)).ToString("yyyy-MM-dd HH:mm"), Is.EqualTo(expected));

    [Test] public void Range()
        => Assert.That(Common.GetStartDateAndEndDateText("2024-12-31", "2025-01-02"), Is.EqualTo("31/12/24 - 02/01/25"));
}
