using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Layers of the scene that rays ask for.</summary>
public static class Layers
{
    public const int MapStructure = (int)Layer.GoogleMapStructure;
}

/// <summary>
/// Draws the city around the player, who stands at the origin while the streets move by. It asks the server for what
/// happens here whenever another cell of the earth is entered, and puts that onto the buildings.
/// </summary>
public sealed class VectorMapController : SingletonBehaviour<VectorMapController>
{
    const int CellLevel = 15, SetupsAFrame = 50;
    const double FarEnough = 0.002, NearEnough = 0.001, Share = 0.2f;
    const float LargestHouse = 60, Neighbourhood = 160;

    static readonly HttpClient Web = new() { Timeout = TimeSpan.FromSeconds(20) };

    /// <summary>The map's own objects; they carry everything that stands on a spot of the earth.</summary>
    public MapTiles map = null!;
    public SceneObject mapObjectLayer = null!, adventureHerePointLayer = null!;

    public bool inited { get; private set; }
    public (double lat, double lng) startLatLng { get; private set; }
    public (double lat, double lng) mapLatLng { get; private set; }
    public (double lat, double lng) targetLatLng { get; private set; }
    /// <summary>How far the player has come in this frame, in metres east and north.</summary>
    public Vector2 lastStep { get; private set; }

    (float lat, float lng) lastLoadMapVector;
    public ulong? currentS2CellId { get; private set; }
    /// <summary>What the map shows of its buildings, by their ids. Only those nearby, and those that are more than a house, are objects of their own.</summary>
    public readonly Dictionary<string, VectorMapFeatureGroup> features = [];
    /// <summary>What waits for its place, and what has an object of its own, by its id.</summary>
    public readonly List<mMapChange> mapChangeData = [];
    public readonly Dictionary<string, SceneObject> changeTemplates = [];
    /// <summary>Buildings that something else stands for.</summary>
    public readonly List<string> disableFeatureList = [];
    public BuildingOutlooks? outlooks { get; private set; }

    readonly Queue<VectorMapFeature> featureSetupQueue = [];
    readonly QimVectorMapFeatureModifier _houses = new();
    readonly QimVectorMapFloorModifier _floors = new();
    mQrData? teleportQrData;
    public float mapBuildingFunctionInterval = 0.5f;
    float mapBuildingFunctionTime, mapPreviewLat, mapPreviewLng;
    bool isMapPreviewMode;

    public override void Initialise()
    {
        map.Arrived += OnArrived;
        map.owner.SetActive(false);
    }

    // ---- start

    /// <summary>Whether the map has started: it needs to know where.</summary>
    public bool Init()
    {
        if (!cLocation.HasInstance || !cLocation.Instance.locationReady || !MyLocationService.IsReady) return false;
        Begin(cLocation.Instance.currentLocation!.lat, cLocation.Instance.currentLocation.lng);
        return true;
    }

    public void InitMapPreview()
    {
        if (MapPreviewController.data is not { } point) return;
        Begin(point.lat, point.lng);
        GetMapData(point.lat, point.lng, false, false, null);
    }

    /// <summary>Things stand on the map as seen from where it first began, so that stays.</summary>
    internal void Begin(double lat, double lng)
    {
        map.owner.SetActive(true);
        mapLatLng = targetLatLng = (lat, lng);
        lastLoadMapVector = ((float)lat, (float)lng);
        if (startLatLng == default)
        {
            startLatLng = (lat, lng);
            outlooks = ViewModel.Instance.buildingOutlook is { } rules ? new(rules) : null;
            map.dress = outlooks is null ? null : outlooks.DressFor;
            map.Begin(lat, lng, FetchTile);
        }
        map.enabled = inited = true;
        Follow();
    }

    static async Task<Stream> FetchTile(int zoom, int x, int y) => new MemoryStream(await Web.GetByteArrayAsync($"{ApiService.apiUrl}/tiles/{zoom}/{x}/{y}.pbf"));

    // ---- where it is

    public void UpdateMapLocation(Location location) { if (!PreviewModeSceneController.HasInstance) targetLatLng = (location.lat, location.lng); }

    /// <summary>Every frame a fifth of the way to where the player is.</summary>
    public void SmoothUpdateMapLocation()
    {
        if (!inited) return;
        var before = map.ToWorld(mapLatLng.lat, mapLatLng.lng);
        if (isMapPreviewMode) targetLatLng = mapLatLng = (mapPreviewLat, mapPreviewLng);
        else if (PreviewModeSceneController.HasInstance) mapLatLng = targetLatLng;
        else mapLatLng = (mapLatLng.lat + (targetLatLng.lat - mapLatLng.lat) * Share, mapLatLng.lng + (targetLatLng.lng - mapLatLng.lng) * Share);
        lastStep = map.ToWorld(mapLatLng.lat, mapLatLng.lng) - before;
        Follow();
        if (Apart(mapLatLng, lastLoadMapVector) <= FarEnough || Apart(mapLatLng, targetLatLng) >= NearEnough) return;
        lastLoadMapVector = ((float)mapLatLng.lat, (float)mapLatLng.lng);
        GetMapData(lastLoadMapVector.lat, lastLoadMapVector.lng, false, false, null);
    }

    static double Apart((double lat, double lng) a, (double lat, double lng) b) => Math.Sqrt(Math.Pow((float)a.lat - (float)b.lat, 2) + Math.Pow((float)a.lng - (float)b.lng, 2));

    void Follow()
    {
        map.center = map.ToWorld(mapLatLng.lat, mapLatLng.lng);
        map.owner.position = new(-map.center.X, 0, -map.center.Y);
        if (Camera.Main is { } eye) map.eye = eye.owner.worldPosition - map.owner.position;
    }

    public Vector3 GetVector3ByLatLng(double lat, double lng)
    {
        var at = map.ToWorld(lat, lng);
        return map.owner.position + new Vector3(at.X, 0, at.Y);
    }

    public (double lat, double lng) GetLatLngByVector3(Vector3 world) => map.ToDegrees(new(world.X - map.owner.position.X, world.Z - map.owner.position.Z));
    public float GetDistance(float lat, float lng) => (float)Math.Sqrt(Math.Pow(mapLatLng.lat - lat, 2) + Math.Pow(mapLatLng.lng - lng, 2));

    public void Teleport(Location location)
    {
        teleportQrData = null;
        targetLatLng = (location.lat, location.lng);
    }

    public void Teleport(mQrData data)
    {
        teleportQrData = data;
        targetLatLng = (data.lat, data.lng);
    }

    public void Teleport((double lat, double lng) place) => targetLatLng = place;

    public void StartMapPreviewMode(float lat, float lng) => (isMapPreviewMode, mapPreviewLat, mapPreviewLng) = (true, lat, lng);

    public void StopMapPreviewMode()
    {
        isMapPreviewMode = false;
        if (cLocation.HasInstance && cLocation.Instance.currentLocation is { } own) targetLatLng = mapLatLng = (own.lat, own.lng);
    }

    // ---- what happens here

    public void GetMapData(bool updateMapOnly, bool forceUpdate, Action? callback)
    {
        if (cLocation.HasInstance && cLocation.Instance.currentLocation is { } own) GetMapData(own.lat, own.lng, updateMapOnly, forceUpdate, callback);
    }

    public void GetMapData(float lat, float lng, bool updateMapOnly, bool forceUpdate, Action? callback)
    {
        if (!inited) return;
        var cell = S2Cell.At(lat, lng, CellLevel).Id;
        if (!forceUpdate && currentS2CellId == cell) return;
        currentS2CellId = cell;
        Pool.AddEntity("FlagForClearEventData").AddComponent<flagClearEventDataOnCellIdChanged>();
        ViewModel.Instance.GetMapData(lat, lng, data =>
        {
            if (!this.IsAlive()) return;
            if (!updateMapOnly && HomeUI.HasInstance) HomeUI.Instance.ShopExploreButton();
            AddPois(data);
            callback?.Invoke();
        });
    }

    Routine? _placing;
    /// <summary>Houses have come while things were being placed: some may have been passed over.</summary>
    bool _hasArrived;

    public void AddPois(mMapData mapData)
    {
        foreach (var list in (List<mMapChange>[])[mapData.change, mapData.stage, mapData.campaign, mapData.retail, mapData.game, mapData.mapTreasures])
            foreach (var change in list)
            {
                mapChangeData.RemoveAll(waiting => waiting.id == change.id);
                mapChangeData.Add(change);
            }
        DropWhatHasGone();
        _placing?.Stop();
        _placing = StartRoutine(Place());
        if (!MainSceneCore.IsBusy && FocusLookAtPointOnMap.onPlayersMap is null) BuildingPinUI.Instance.Show(0.3f);     // else they come back with the map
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

    /// <summary>One thing after the other finds its place; what belongs to a house that is not there yet waits.</summary>
    IEnumerator Place()
    {
        do
        {
            _hasArrived = false;
            for (var i = mapChangeData.Count - 1; i >= 0; i--)
            {
                var change = mapChangeData[i];
                var group = change.vectorMapID.IsEmpty() ? null : GroupOf(change.vectorMapID);
                if (group is not null || change.vectorMapID.IsEmpty())
                {
                    AddChangeTemplate(group, change);
                    mapChangeData.RemoveAt(i);
                }
                yield return Wait.Seconds(0.1f);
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

    // ---- the buildings

    readonly Dictionary<string, (SceneObject Tile, Building Building)> _buildings = [];
    /// <summary>What has been put onto houses of the map, by its id: a tile that comes again gets it back.</summary>
    readonly Dictionary<string, mMapChange> _onHouses = [];

    void OnArrived(SceneObject tile, TileMeshes meshes)
    {
        foreach (var gone in _buildings.Where(entry => !entry.Value.Tile.IsAlive()).Select(entry => entry.Key).ToList()) _buildings.Remove(gone);
        _floors.Run(new(tile));
        foreach (var building in meshes.buildings)
        {
            _buildings[building.Id] = (tile, building);
            if (building.Model is not null) GroupOf(building.Id);
        }
        foreach (var change in _onHouses.Values.Where(change => _buildings.TryGetValue(change.vectorMapID!, out var place) && place.Tile == tile)) mapChangeData.Add(change);
        _hasArrived = true;
        if (mapChangeData.Count > 0 && _placing is not { isDone: false }) _placing = StartRoutine(Place());      // what waited for its building
    }

    /// <summary>What the map shows of a building, as objects, if its tile is there.</summary>
    public VectorMapFeatureGroup? GroupOf(string id)
    {
        if (!features.ContainsKey(id) && _buildings.TryGetValue(id, out var place) && place.Tile.IsAlive()) _houses.Run(MakeEntity(place.Tile, place.Building));
        return features.GetValueOrDefault(id);
    }

    VectorEntity MakeEntity(SceneObject tile, Building building)
    {
        var (turn, size, middle) = building.Box();
        var thing = new SceneObject(building.Id, tile) { position = new(building.middle.X, 0, building.middle.Y) };
        if (building.Model is { } model && Content.Current.Find("models/city/" + model) is { } template)
        {
            _models.Add((tile, building, template.Make(thing)));
            turn = building.Turn;
        }
        thing.angles = new(0, turn, 0);
        thing.Add(new Collider { size = new(size.X, building.Height, size.Y), center = new(middle.X, building.Height / 2, middle.Y) });
        return new(thing, building);
    }

    /// <summary>The houses around the player are solid; those left behind are only pictures again.</summary>
    void MeetNeighbours()
    {
        foreach (var (id, (tile, building)) in _buildings)
        {
            if (!tile.IsAlive()) continue;
            var (at, isThere) = (tile.worldPosition, features.TryGetValue(id, out var group));
            var distance = new Vector2(at.X + building.middle.X, at.Z + building.middle.Y).Length();
            if (!isThere && distance < Neighbourhood && !disableFeatureList.Contains(id) && !_outOfTheWay.Contains(id)) _neighbours.Add(id);
            else if (isThere && distance > Neighbourhood * 1.5f && building.Model is null && group!.features.TrueForAll(feature => feature.owner.Get<ChangedBuilding>() is null)) _strangers.Add(group);
        }
        foreach (var id in _neighbours) GroupOf(id);
        foreach (var feature in _strangers.SelectMany(group => group.features.ToArray())) feature.owner.Destroy();
        _neighbours.Clear();
        _strangers.Clear();
    }

    /// <summary>Houses with a look of their own.</summary>
    readonly List<(SceneObject Tile, Building Building, SceneObject Look)> _models = [];

    void ShowModels()
    {
        for (var i = _models.Count - 1; i >= 0; i--)
        {
            var (tile, building, look) = _models[i];
            if (!look.IsAlive())
            {
                _models.RemoveAt(i);
                continue;
            }
            var isNear = map.ShowsModel(tile, building.middle) && !_outOfTheWay.Contains(building.Id);
            if (isNear != look.active && !disableFeatureList.Contains(building.Id)) look.SetActive(isNear);
        }
    }

    readonly List<string> _neighbours = [];
    readonly List<VectorMapFeatureGroup> _strangers = [];

    /// <summary>As the map had it, without what has been made of it.</summary>
    void Rebuild(VectorMapFeatureGroup group)
    {
        var id = group.features.FirstOrDefault()?.properties?.id;
        foreach (var feature in group.features.ToArray()) feature.owner.DestroyNow();
        if (id is not null) GroupOf(id);
    }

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

    /// <summary>Whether a house stands within so many metres. The thousands of plain ones have no colliders.</summary>
    public bool IsBuilt(Vector3 place, float radius) => HousesNear(place, radius).Any();

    IEnumerable<string> HousesNear(Vector3 place, float radius)
    {
        foreach (var (id, (tile, building)) in _buildings)
        {
            if (!tile.IsAlive()) continue;
            var origin = tile.worldPosition;
            var at = new Vector2(place.X - origin.X, place.Z - origin.Z);
            if (Vector2.Distance(at, building.middle) < LargestHouse + radius && building.IsNear(at, radius)) yield return id;
        }
    }

    // ---- room for a game in the street

    /// <summary>Houses that are out of the way for as long as somebody plays where they stand.</summary>
    readonly HashSet<string> _outOfTheWay = [];
    /// <summary>The same for what else stands on the map.</summary>
    readonly HashSet<SceneObject> _thingsOutOfTheWay = [];

    /// <summary>Takes whatever the city has there away from a round spot.</summary>
    public void MakeRoom(Vector3 place, float radius)
    {
        _outOfTheWay.UnionWith(HousesNear(place, radius));
        foreach (var solid in Physics.OverlapSphere(place, radius))
            if (solid.owner.Get<VectorMapFeature>()?.properties?.id is { } id) _outOfTheWay.Add(id);        // its box reaches further than its walls
            else if (ThingOf(solid.owner) is { } thing) _thingsOutOfTheWay.Add(thing);
        foreach (var house in _outOfTheWay) SetSolid(house, false);
        foreach (var thing in _thingsOutOfTheWay) thing.SetActive(false);
        var from = map.owner.position;
        map.clearing = new(new(place.X - from.X, place.Z - from.Z), radius);
    }

    public void GiveRoomBack()
    {
        foreach (var house in _outOfTheWay) SetSolid(house, !disableFeatureList.Contains(house));
        foreach (var thing in _thingsOutOfTheWay) if (thing.IsAlive()) thing.SetActive(true);
        _outOfTheWay.Clear();
        _thingsOutOfTheWay.Clear();
        map.clearing = null;
    }

    /// <summary>What stands on the map and has this part.</summary>
    SceneObject? ThingOf(SceneObject part)
    {
        SceneObject? thing = part;
        while (thing is not null && thing.parent != mapObjectLayer) thing = thing.parent;
        return thing;
    }

    void SetSolid(string id, bool on)
    {
        if (!features.TryGetValue(id, out var group)) return;
        foreach (var feature in group.features) feature.SetSeen(on);
    }

    /// <summary>How many houses stand where the player sees them.</summary>
    public int CountInView()
    {
        if (Camera.Main is not { } eye) return 0;
        var (screen, count) = (Canvas.Main!.pixels, 0);
        foreach (var (tile, building) in _buildings.Values)
            if (tile.IsAlive() && eye.OnScreen(tile.worldPosition + new Vector3(building.middle.X, 0, building.middle.Y)) is { Z: > 0 } at && at.Z < eye.far && at.X > 0 && at.X < screen.X && at.Y > 0 && at.Y < screen.Y) count++;
        return count;
    }

    /// <summary>Makes room for something large, as long as nobody looks at the map.</summary>
    public void RemoveBuildings()
    {
        map.enabled = false;
        map.Clear();
        features.Clear();
        _buildings.Clear();
        GC.Collect(2, GCCollectionMode.Optimized, blocking: false);
    }

    public void AddBuildings()
    {
        inited = false;
        Init();
    }

    protected override void Frame()
    {
        ShowModels();
        for (var i = 0; i < SetupsAFrame && featureSetupQueue.TryDequeue(out var feature); i++) feature.Setup();
        for (mapBuildingFunctionTime += Host.Current.delta; mapBuildingFunctionTime >= mapBuildingFunctionInterval; mapBuildingFunctionTime -= mapBuildingFunctionInterval)
        {
            MeetNeighbours();
            if (teleportQrData?.id is not { Length: > 0 } id || !MapBuildingFunction.mapFunctionDict.TryGetValue(id, out var function)) continue;
            function.Trigger();
            teleportQrData.id = "";
            if (PreviewModeSceneController.HasInstance) PreviewModeSceneController.Instance.isFocusMode = true;
        }
    }
}
