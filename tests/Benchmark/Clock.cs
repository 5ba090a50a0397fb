using System.Diagnostics;

namespace Streetlore.Benchmark;

static class Clock
{
    /// <summary>Seconds that something takes: the middle of many rounds, after some to warm up.</summary>
    public static double Of(Action job, int rounds = 200)
    {
        for (var i = 0; i < rounds / 4 + 5; i++) job();
        var times = new double[rounds];
        for (var i = 0; i < rounds; i++)
        {
            var start = Stopwatch.GetTimestamp();
            job();
            times[i] = Stopwatch.GetElapsedTime(start).TotalSeconds;
        }
        Array.Sort(times);
        return times[rounds / 2];
    }

    /// <summary>Bytes that a round leaves behind.</summary>
    public static double Garbage(Action job, int rounds = 300)
    {
        for (var i = 0; i < rounds; i++) job();
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < rounds; i++) job();
        return (GC.GetAllocatedBytesForCurrentThread() - before) / (double)rounds;
    }
}
