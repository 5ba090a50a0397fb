namespace Engine;

/// <summary>What the player's own clock says. Whoever must know the server's time asks for that.</summary>
public static class DeviceClock
{
    /// <summary>Tests put one of their own here.</summary>
    internal static Func<DateTime> clock = static () => DateTime.UtcNow;
    /// <summary>How far it runs ahead of the true time, or behind when below zero: players' clocks do, and tests choose their day.</summary>
    public static TimeSpan ahead;

    public static DateTime UtcNow => clock() + ahead;
    public static DateTime Now => UtcNow.ToLocalTime();
}
