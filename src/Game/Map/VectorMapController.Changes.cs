using System.Collections;
using System.Numerics;

namespace Streetlore;

// What happens here, put onto the houses of the map or on spots of its own.
public sealed partial class VectorMapController
{
    readonly QimVectorMapFloorModifier _floors = new();
    /// <summary>What has been put onto houses of the map, by its id: a tile that comes again gets it back.</summary>
    readonly Dictionary<string, mMapChange> _onHouses = [];

    void OnArrived(SceneObject tile, TileMeshes meshes)
    {
        _floors.Run(new(tile));
        houses.Add(tile, meshes);
        mapChangeData.AddRange(_onHouses.Values.Where(change => houses.IsIn(tile, change.vectorMapID!)));
        _hasArrived = true;
        var isPlacing = _placing is { isDone: false };
        if (mapChangeData.Count > 0 && !isPlacing) _placing = StartRoutine(Place());        // some have waited for this tile
    }

    Routine? _placing;
    /// <summary>Houses have come while things were being placed: some may have been passed over.</summary>
    bool _hasArrived;

    public void AddPois(mMapData mapData)
    {
        foreach (var list in (List<mMapChange>[])[mapData.change, mapData.stage, mapData.campaign, mapData.retail, mapData.game,
            mapData.mapTreasures])
            foreach (var change in list)
            {
                mapChangeData.RemoveAll(waiting => waiting.id == change.id);
                mapChangeData.Add(change);
            }
        DropWhatHasGone();
        ShowNextDoor(mapData.stage);
        var replaced = mapChangeData.Where(change => change.vectorMapID.NotEmpty() && change.ModelAddress() != "");
        map.Hide([.. replaced.Select(change => change.vectorMapID!)]);         // all at once: each time the city is made anew
        _placing?.Stop();
        _placing = StartRoutine(Place());
        var isMapShown = !MainSceneCore.IsBusy && FocusLookAtPointOnMap.onPlayersMap is null;
        if (isMapShown) BuildingPinUI.Instance.Show(0.3f);                     // else they come back with it
    }

    /// <summary>Once, the map turns to the door that the story has just opened.</summary>
    void ShowNextDoor(List<mMapChange> doors)
    {
        if (!GoogleMapEye.HasInstance || MainSceneCore.IsBusy) return;
        if (doors.Find(door => !door.IsWon) is not { pointData.codeSecond: { } stage } next) return;
        if (ViewModel.Instance.shownStage == stage) return;
        ViewModel.Instance.shownStage = stage;
        GoogleMapEye.Instance.BringIntoView(GetVector3ByLatLng(next.latitude, next.longitude));
    }

    void DropWhatHasGone()
    {
        var known = mapChangeData.Select(change => change.id).ToHashSet();
        foreach (var (id, thing) in changeTemplates.ToList())
            if (!known.Contains(id) && thing.Get<MapBuilding>()?.data is { } change) DestroyChangeTemplate(change, thing);
        foreach (var (id, change) in _onHouses.ToList())
            if (!known.Contains(id))
            {
                _onHouses.Remove(id);
                if (features.TryGetValue(change.vectorMapID!, out var group)) Rebuild(group);
            }
    }

    static bool isCovered => QimSceneTransitHandler.Here?.loading == true;

    /// <summary>The town stands, with all that is known to be on it.</summary>
    public bool isComplete => map.isComplete && houses.areComplete && _placing is not { isDone: false };

    /// <summary>
    /// One thing after the other finds its place; what belongs to a house that is not there yet waits. Behind the cover there is
    /// one in each frame: whoever arrives sees a finished town.
    /// </summary>
    IEnumerator Place()
    {
        do
        {
            _hasArrived = false;
            for (var i = mapChangeData.Count - 1; i >= 0; i--)
            {
                var change = mapChangeData[i];
                var group = change.vectorMapID.IsEmpty() ? null : houses.GroupOf(change.vectorMapID);
                if (group is not null || change.vectorMapID.IsEmpty())
                {
                    AddChangeTemplate(group, change);
                    mapChangeData.RemoveAt(i);
                }
                yield return isCovered ? null : Wait.Seconds(0.1f);
            }
        }
        while (_hasArrived);
    }

    /// <summary>Something of its own on its spot, or the building itself, once.</summary>
    public void AddChangeTemplate(VectorMapFeatureGroup? group, mMapChange change)
    {
        if (changeTemplates.ContainsKey(change.id!) || group?.Carries(change) == true) return;
        if (change.ModelAddress() != "")
        {
            group?.HideAllFeatures(change);
            if (change.vectorMapID.NotEmpty()) Disable(change.vectorMapID);
            var thing = new SceneObject(change.id!, mapObjectLayer);
            changeTemplates[change.id!] = thing;
            thing.worldPosition = GetVector3ByLatLng(change.latitude, change.longitude);
            if (change.vectorMapID.NotEmpty()) houses.standIns.Add(thing);
            PoiTrigger.SetupMapData(change, thing);
        }
        else if (group is not null)
        {
            _onHouses[change.id!] = change;
            group.AddPoiComponentToAllFeatures(change);
        }
    }

    public void DestroyChangeTemplate(mMapChange change, SceneObject thing)
    {
        changeTemplates.Remove(change.id ?? "");
        if (change.vectorMapID.NotEmpty() && disableFeatureList.Remove(change.vectorMapID))
        {
            map.Hide(change.vectorMapID, false);
            if (features.TryGetValue(change.vectorMapID, out var group)) Rebuild(group);
        }
        thing.Destroy();
    }

    /// <summary>Takes a house off the map, now and whenever its tile comes again.</summary>
    public void Disable(string id)
    {
        if (!disableFeatureList.Contains(id)) disableFeatureList.Add(id);
        map.Hide(id);
    }

    /// <summary>As the map had it, without what has been made of it.</summary>
    void Rebuild(VectorMapFeatureGroup group)
    {
        var id = group.features.FirstOrDefault()?.properties?.id;
        foreach (var feature in group.features.ToArray()) feature.owner.DestroyNow();
        if (id is not null) houses.GroupOf(id);
    }

    // ---- the objects of houses

    public void AddFeature(VectorMapFeature feature)
    {
        if (feature.properties?.id is not { } id) return;
        if (!features.TryGetValue(id, out var group)) features[id] = group = new();
        group.AddFeature(feature);
    }

    public void RemoveFeature(VectorMapFeature feature)
    {
        if (feature.properties?.id is not { } id || !features.TryGetValue(id, out var group)) return;
        group.RemoveFeature(feature);
        if (group.features.Count > 0) return;
        group.HideDress();
        features.Remove(id);
    }

    public void AddToSetupQueue(VectorMapFeature feature) => featureSetupQueue.Enqueue(feature);
    public Dictionary<string, SceneObject> GetAllChangedBuildings() => changeTemplates;

    public void SetAllBuildingMeshesEnabled(bool on)
    {
        foreach (var feature in features.Values.SelectMany(group => group.features))
            if (feature.owner.Get<Collider>() is { } solid) solid.enabled = on;
    }

    // ---- room for a game in the street

    /// <summary>Things out of the way for as long as somebody plays where they stand.</summary>
    readonly HashSet<SceneObject> _cleared = [];

    /// <summary>Takes whatever the city has there away from a round spot.</summary>
    public void MakeRoom(Vector3 place, float radius)
    {
        houses.MakeRoom(place, radius);
        foreach (var solid in Physics.OverlapSphere(place, radius))
            if (ThingOf(solid.owner) is { } thing) _cleared.Add(thing);
        foreach (var thing in _cleared) thing.SetActive(false);
        var from = map.owner.position;
        map.clearing = new(new(place.X - from.X, place.Z - from.Z), radius);
    }

    public void GiveRoomBack()
    {
        houses.GiveRoomBack();
        foreach (var thing in _cleared) if (thing.IsAlive()) thing.SetActive(true);
        _cleared.Clear();
        map.clearing = null;
    }

    /// <summary>What stands on the map and has this part.</summary>
    SceneObject? ThingOf(SceneObject part)
    {
        SceneObject? thing = part;
        while (thing is not null && thing.parent != mapObjectLayer) thing = thing.parent;
        return thing;
    }
}
