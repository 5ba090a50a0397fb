using System.Numerics;

namespace Streetlore;

/// <summary>The way back from a scene of the workshop.</summary>
public sealed class DevScene : Behaviour
{
    public void Leave() => QimSceneTransitHandler.Instance.LoadIntoScene(SceneNames.Map);
}

/// <summary>Puts a building on the map of its place, tells how far the search for its cells is, and keeps what it finds.</summary>
public sealed class BuildingCellsDesk : Behaviour
{
    public double latitude, longitude;
    public GetBuildingS2Cell building = null!;
    public Template ray = null!;
    public SceneObject rays = null!;

    protected override void FirstFrame() => VectorMapController.Instance.Begin(latitude, longitude);

    /// <summary>A press on the ground shows how the nearest point has found out where it is.</summary>
    protected override void Frame()
    {
        foreach (var finger in Device.Current.fingers.touches)
        {
            if (finger.phase != TouchPhase.Began || Canvas.Under(finger.position) is not null) continue;
            if (Camera.Main?.RayThrough(finger.position) is { direction.Y: < 0 } way) Select(way.At((1 - way.origin.Y) / way.direction.Y));
        }
    }

    void Select(Vector3 at)
    {
        foreach (var mark in rays.children.ToArray()) mark.Destroy();
        building.checkers.MinBy(point => Vector3.DistanceSquared(point.owner.worldPosition, at))?.DrawSelected(ray, rays);
    }

    public void Write()
    {
        Directory.CreateDirectory("Jsons/NFT");
        building.GenerateJson();
    }
}

public sealed class BuildingCellsUI : Behaviour
{
    public Text status = null!;
    BuildingCellsDesk? _desk;

    protected override void Frame()
    {
        _desk ??= Host.Current.things.Select(root => root.Get<BuildingCellsDesk>()).FirstOrDefault(desk => desk is not null);
        if (_desk?.building is not { } building) return;
        var inside = building.checkers.Count(point => point.inside && point.progressed);
        status.text = string.Format("BuildingCells__status".Tr(), building.checkers.Count, inside, building.s2CellGroup.Count);
    }

    public void Write() => _desk?.Write();
}
