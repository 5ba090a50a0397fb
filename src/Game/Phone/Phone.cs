namespace Streetlore;

/// <summary>Which phone we are. A desktop takes every road that is not Android's.</summary>
public sealed record Phone(bool isAndroid, string appVersion, string deviceId, bool isHeldInHand = false)
{
    /// <summary>Who made it, and which edition of its own surface it runs: some of those hide how much the system's bar covers.</summary>
    public string manufacturer = "", oneUIVersion = "";
    /// <summary>The height of the system's own bar, in pixels.</summary>
    public int navigationBarHeight;

    public static Phone Current = new(false, "1.0.0", "desktop");
}
