namespace Streetlore.Tests;

/// <summary>
/// Every run begins on the same Wednesday at noon in the city, so that no test depends on the hour at which somebody starts it.
/// STREETLORE_NOW=2027-02-28T15:59:30Z tries another moment, and TZ another place.
/// </summary>
[SetUpFixture]
public class SameDay
{
    const string Noon = "2026-06-10T04:00:00Z";

    [OneTimeSetUp]
    public void Begin()
    {
        var moment = DateTimeOffset.Parse(Environment.GetEnvironmentVariable("STREETLORE_NOW") ?? Noon);
        DeviceClock.ahead = moment.UtcDateTime - DateTime.UtcNow;
    }
}
