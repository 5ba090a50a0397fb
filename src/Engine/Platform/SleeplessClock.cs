using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The time since some moment before the start. Nobody can set it, and it runs on while the computer sleeps.</summary>
public static class SleeplessClock
{
    const int SinceBootOnLinux = 7, SinceBootOnMac = 6;     // CLOCK_BOOTTIME, and CLOCK_MONOTONIC, which sleeps on Linux only

    static readonly int _id = OperatingSystem.IsMacOS() ? SinceBootOnMac : SinceBootOnLinux;

    public static TimeSpan Now
    {
        get
        {
            if (OperatingSystem.IsWindows() || clock_gettime(_id, out var time) != 0)
                return Stopwatch.GetElapsedTime(0);         // on Windows this one does not sleep
            return new(time.seconds * TimeSpan.TicksPerSecond + time.nanoseconds / TimeSpan.NanosecondsPerTick);
        }
    }

    struct Time
    {
        public nint seconds, nanoseconds;
    }

    [DllImport("libc")] static extern int clock_gettime(int clock, out Time time);
}
