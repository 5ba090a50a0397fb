namespace Streetlore;

/// <summary>Keeps the device looking for the player's place, however often it fails, and tells the last one.</summary>
public sealed class MyLocationService : SingletonBehaviourNoDestroy<MyLocationService>
{
    const int interval = 1;
    float nextTime = interval;

    public static LocatorStatus GetStatus() => Device.Current.locator.status;
    public static bool IsReady => GetStatus() == LocatorStatus.Running;

    /// <summary>Null while the device does not know where it is.</summary>
    public static Location? GetCurrentLocation()
        => IsReady && Device.Current.locator is var here ? new((float)here.latitude, (float)here.longitude, 0) : null;

    protected override void Frame()
    {
        if (Host.Current.time < nextTime) return;
        nextTime = Host.Current.time + interval;
        if (!IsReady) Device.Current.locator.Start();
    }
}
