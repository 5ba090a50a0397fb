using System.Diagnostics;

namespace Streetlore;

/// <summary>The server's clock, carried on by our own.</summary>
public sealed class TimeService : SingletonBehaviourNoDestroy<TimeService>
{
    static readonly Stopwatch Running = Stopwatch.StartNew();
    /// <summary>The time since the start, which nobody can set.</summary>
    internal static Func<TimeSpan> clock = static () => Running.Elapsed;

    DateTime _startServerTime;
    TimeSpan _startTime;
    bool _inited;

    /// <summary>The server names its hours eight ahead of the mark it puts on them: taking them off leaves the player's own time.</summary>
    public void Setup(mServerTime time)
    {
        _startServerTime = Dates.Parse(time.now).AddHours(-8);
        _startTime = clock();
        _inited = true;
    }

    public DateTime GetCurrentTime() => _inited ? _startServerTime + (clock() - _startTime) : DateTime.Now;
    public static DateTime Now => HasInstance ? Instance.GetCurrentTime() : DateTime.Now;
}
