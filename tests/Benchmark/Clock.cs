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

    /// <summary>How many times as long as another thing something takes. They take turns, so that a busy machine slows both.</summary>
    public static double Ratio(Action job, Action other, int rounds = 60)
    {
        var times = (List<double>[])[[], []];
        for (var i = -10; i < rounds; i++)
            foreach (var (which, action) in new[] { job, other }.Index())
            {
                var start = Stopwatch.GetTimestamp();
                action();
                if (i >= 0) times[which].Add(Stopwatch.GetElapsedTime(start).TotalSeconds);
            }
        return times[0].Order().ElementAt(rounds / 2) / times[1].Order().ElementAt(rounds / 2);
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
