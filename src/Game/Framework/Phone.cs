namespace Streetlore;

/// <summary>Which phone we are. A desktop takes every road that is not Android's.</summary>
public sealed record Phone(bool isAndroid, string appVersion, string deviceId, bool isHeldInHand = false)
{
    public static Phone Current = new(false, "1.0.0", "desktop");
}
