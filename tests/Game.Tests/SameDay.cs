namespace Streetlore.Tests;

/// <summary>
/// Every run begins on the same Wednesday at noon in the city, so that no test depends on the hour at which somebody starts it.
/// STREETLORE_NOW=2027-02-28T15:59:30Z tries another moment, and TZ another place.
/// </summary>
[SetUpFixture]
public class SameDay
{
    const string Noon = "2026-06-10T04:00:00Z";

    static readonly DateTime Moment = DateTimeOffset.Parse(Environment.GetEnvironmentVariable("STREETLORE_NOW") ?? Noon).UtcDateTime;

    [OneTimeSetUp]
    public void Begin() => DeviceClock.ahead = Moment - DateTime.UtcNow;

    /// <summary>Clocks that begin at that moment and go with one game: however busy the machine is, no second passes unseen.</summary>
    public sealed class Clocks : IDisposable
    {
        readonly (Func<DateTime> Players, TimeSpan Ahead, Func<TimeSpan> Servers) _before = (DeviceClock.clock, DeviceClock.ahead, TimeService.clock);

        public Clocks(Headless game)
        {
            TimeSpan Passed() => TimeSpan.FromSeconds(game.time);
            (DeviceClock.clock, DeviceClock.ahead, TimeService.clock) = (() => Moment + Passed(), TimeSpan.Zero, Passed);
        }

        public void Dispose() => (DeviceClock.clock, DeviceClock.ahead, TimeService.clock) = _before;
    }
}
