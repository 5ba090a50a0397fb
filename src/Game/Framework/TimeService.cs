namespace Streetlore;

/// <summary>
/// The server's clock, carried on by our own: what is counted down goes by it. Whether a shop, a coupon or a mission is over, and
/// what grows in an adventure, goes by the player's clock, <see cref="DeviceClock"/>.
/// </summary>
public sealed class TimeService : SingletonBehaviourNoDestroy<TimeService>
{
    internal static Func<TimeSpan> clock = static () => SleeplessClock.Now;

    DateTime startServerTime;
    TimeSpan startTime;
    bool inited;

    /// <summary>The server names its hours eight ahead of the mark it puts on them: taking them off leaves the player's own time.</summary>
    public void Setup(mServerTime time)
    {
        startServerTime = Dates.Parse(time.now).AddHours(-8);
        startTime = clock();
        inited = true;
    }

    public DateTime GetCurrentTime() => inited ? startServerTime + (clock() - startTime) : DeviceClock.Now;
    public static DateTime Now => HasInstance ? Instance.GetCurrentTime() : DeviceClock.Now;
}
