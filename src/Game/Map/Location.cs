using System.Numerics;

namespace Streetlore;

/// <summary>Where the player is: the mean of the last second, which no single bad reading moves far.</summary>
public sealed class cLocation : ECS_SingleComponent<cLocation>
{
    public const int Window = 20, Fewest = 10;

    public List<Location> locationList = [];
    public Location? currentLocation, originLocation;
    public bool locationReady;
}

public sealed class sSetLocation : ECS_Systems
{
    public override void Excute()
    {
        if (cLocation.HasInstance) return;
        var component = Pool.AddEntity("Location").AddComponent<cLocation>();
        component.locationList = [];
        component.currentLocation = null;
        component.originLocation = null;
        component.locationReady = false;
    }
}

public sealed class sUpdateLocation : ECS_Systems
{
    public override void Excute()
    {
        if (!cLocation.HasInstance || MyLocationService.GetCurrentLocation() is not { } here) return;
        var own = cLocation.Instance;
        own.locationList.Add(here);
        if (own.locationList.Count > cLocation.Window) own.locationList.RemoveAt(0);
        own.currentLocation = Mean(own.locationList);
        if (own.currentLocation is null || own.locationReady) return;
        PlayerOnMap.Here?.WakeUp();
        own.originLocation = new(own.currentLocation);
        own.locationReady = true;
    }

    /// <summary>Summed in double precision: single precision would lose metres in a sum of degrees.</summary>
    public static Location? Mean(List<Location> list)
    {
        if (list.Count < cLocation.Fewest) return null;
        double lat = 0, lng = 0, alt = 0;
        foreach (var one in list) (lat, lng, alt) = (lat + one.lat, lng + one.lng, alt + one.alt);
        return new((float)(lat / list.Count), (float)(lng / list.Count), (float)(alt / list.Count));
    }
}

public sealed class sUpdateGoogleMapLocation : ECS_Systems
{
    Location? lastMapLocation;

    public override void Excute()
    {
        if (!cLocation.HasInstance || !cLocation.Instance.locationReady || !VectorMapController.HasInstance) return;
        lastMapLocation = cLocation.Instance.currentLocation;
        VectorMapController.Instance.UpdateMapLocation(lastMapLocation!);
    }
}

public sealed class sSmoothUpdateMapLocation : ECS_Systems
{
    public override void Excute() => VectorMapController.Here?.SmoothUpdateMapLocation();
}

/// <summary>The player on the map, from the moment that somebody knows where.</summary>
public sealed class PlayerOnMap : SingletonBehaviour<PlayerOnMap>
{
    public SceneObject figure = null!;

    protected override void FirstFrame()
    {
        owner.SetActive(cLocation.HasInstance && cLocation.Instance.locationReady);
        TouchManager.Instance.OnTouchEnded += SetOut;
    }

    /// <summary>Nobody walks out of sight: down in the street, the arrow keys look around.</summary>
    protected override void Disabled()
    {
        Device.Current.locator.Stay();
        Device.Current.locator.hasKeys = false;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        TouchManager.Here?.OnTouchEnded -= SetOut;
    }

    public void WakeUp()
    {
        owner.SetActive(true);
        figure.SetActive(true);
    }

    /// <summary>Who points at a street wants to go there. Roofs, and whatever answers by itself, are no way.</summary>
    void SetOut(GenericTouch touch)
    {
        const float Kerb = 0.5f;
        if (touch.isDragged || touch.isLongPress || touch.startReactObject is not null) return;
        if (MainSceneCore.IsBusy || PreviewModeSceneController.HasInstance) return;
        if (!Physics.Raycast(Camera.Main!.RayThrough(touch.position), out var hit) || hit.point.Y > Kerb) return;
        Device.Current.locator.GoTo(WayTo(hit.point).ConvertAll(VectorMapController.Instance.GetLatLngByVector3));
    }

    readonly PathGrid _streets = new() { radius = 1.2f };

    /// <summary>Around the houses; if there is no way, as near as one gets.</summary>
    List<Vector3> WayTo(Vector3 goal)
    {
        const float Detour = 60, Finest = 1.5f, MostNodes = 250;
        var size = new Vector2(MathF.Abs(goal.X), MathF.Abs(goal.Z)) + new Vector2(2 * Detour);     // the player stands at the origin
        (_streets.size, _streets.nodeSize) = (size, MathF.Max(Finest, MathF.Max(size.X, size.Y) / MostNodes));
        _streets.Level(goal with { Y = 0 } / 2);
        VectorMapController.Instance.houses.CloseTo(_streets);
        var corners = new List<Vector3>();
        _streets.FindPath(default, goal with { Y = 0 }, corners);
        return corners;
    }

    /// <summary>Walks in the direction in which the map slides away.</summary>
    protected override void Frame()
    {
        if (MainSceneCore.IsBusy) Device.Current.locator.Stay();
        Device.Current.locator.hasKeys = !ArrowKeys.isPageInFront;
        if (!VectorMapController.HasInstance) return;
        var way = VectorMapController.Instance.lastStep;
        if (way.LengthSquared() < 1e-4f) return;
        figure.angles = figure.angles with { Y = MathF.Atan2(way.X, way.Y) * 180 / MathF.PI };
    }
}
