using System.Diagnostics;

namespace Streetlore;

/// <summary>The server's clock, carried on by our own.</summary>
public sealed class TimeService : SingletonBehaviourNoDestroy<TimeService>
{
    static readonly Stopwatch Clock = Stopwatch.StartNew();

    DateTime _startServerTime;
    TimeSpan _startTime;
    bool _inited;

    /// <summary>The server names its hours eight ahead of the mark it puts on them: taking them off leaves the player's own time.</summary>
    public void Setup(mServerTime time)
    {
        _startServerTime = Dates.Parse(time.now).AddHours(-8);
        _startTime = Clock.Elapsed;
        _inited = true;
    }

    public DateTime GetCurrentTime() => _inited ? _startServerTime + (Clock.Elapsed - _startTime) : DateTime.Now;
    public static DateTime Now => HasInstance ? Instance.GetCurrentTime() : DateTime.Now;
}
