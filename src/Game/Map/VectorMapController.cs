using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Layers of the scene that rays ask for.</summary>
public static class Layers
{
    public const int Default = 0, Ui = 5, MapStructure = 17, MapFloor = 18;
}

/// <summary>
/// Draws the city around the player, who stands at the origin while the streets move by. It asks the server for what
/// happens here whenever another cell of the earth is entered, and puts that onto the buildings.
/// </summary>
public sealed class VectorMapController : SingletonBehaviour<VectorMapController>
{
    const int CellLevel = 15;
    const double FarEnough = 0.002, NearEnough = 0.001, Share = 0.2f;
    const float FunctionInterval = 0.5f, LargestHouse = 60;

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
    public readonly Dictionary<string, VectorMapFeature> features = [];
    public readonly List<mMapChange> mapChangeData = [];
    public readonly Dictionary<string, SceneObject> changeTemplates = [];
    mQrData? teleportQrData;
    float mapBuildingFunctionTime;
    bool isMapPreviewMode;
    (float lat, float lng) mapPreview;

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

    void Begin(double lat, double lng)
    {
        map.owner.SetActive(true);
        mapLatLng = targetLatLng = startLatLng = (lat, lng);
        lastLoadMapVector = ((float)lat, (float)lng);
        map.Begin(lat, lng, FetchTile);
        inited = true;
        Follow();
    }

    static async Task<Stream> FetchTile(int zoom, int x, int y) => new MemoryStream(await Web.GetByteArrayAsync($"{ApiService.apiUrl}/tiles/{zoom}/{x}/{y}.pbf"));

    // ---- where it is

    public void UpdateMapLocation(Location location) { if (!PreviewModeSceneController.IsRunning) targetLatLng = (location.lat, location.lng); }

    /// <summary>Every frame a fifth of the way to where the player is.</summary>
    public void SmoothUpdateMapLocation()
    {
        if (!inited) return;
        var before = map.ToWorld(mapLatLng.lat, mapLatLng.lng);
        if (isMapPreviewMode) targetLatLng = mapLatLng = mapPreview;
        else if (PreviewModeSceneController.IsRunning) mapLatLng = targetLatLng;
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

    public void StartMapPreviewMode(float lat, float lng) => (isMapPreviewMode, mapPreview) = (true, (lat, lng));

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

    public void AddPois(mMapData mapData)
    {
        foreach (var list in (List<mMapChange>[])[mapData.change, mapData.stage, mapData.campaign, mapData.retail, mapData.game, mapData.mapTreasures])
            foreach (var change in list)
            {
                mapChangeData.RemoveAll(waiting => waiting.id == change.id);
                mapChangeData.Add(change);
            }
        _placing?.Stop();
        _placing = StartRoutine(Place());
        BuildingPinUI.Instance.Show(0.3f);
    }

    /// <summary>First goes what is no longer here; then one thing after the other finds its place.</summary>
    IEnumerator Place()
    {
        var known = mapChangeData.Select(change => change.id).ToHashSet();
        foreach (var (id, thing) in changeTemplates.ToList())
            if (!known.Contains(id)) DestroyChangeTemplate(thing.Get<MapBuilding>()?.data, id, thing);
        for (var i = mapChangeData.Count - 1; i >= 0; i--)
        {
            var change = mapChangeData[i];
            if (change.vectorMapID.IsEmpty() || Feature(change.vectorMapID!) is not null)
            {
                AddChangeTemplate(change);
                mapChangeData.RemoveAt(i);
            }
            yield return Wait.Seconds(0.1f);
        }
    }

    /// <summary>Something of its own on its spot, or the building itself.</summary>
    public void AddChangeTemplate(mMapChange change)
    {
        if (changeTemplates.ContainsKey(change.id!)) return;
        var address = change.pointData?.changeName is { Length: > 0 } name ? name : change.IsMapTreasure ? Common.GetItemById(change.itemID)?.mapTreasure?.data?.targetItem?.assetAddress ?? "" : "";
        if (address != "" || change.vectorMapID.IsEmpty())
        {
            if (change.vectorMapID.NotEmpty()) map.Hide(change.vectorMapID!);
            var thing = new SceneObject(change.id!, mapObjectLayer);
            changeTemplates[change.id!] = thing;
            thing.worldPosition = GetVector3ByLatLng(change.latitude, change.longitude);
            PoiTrigger.SetupMapData(change, thing);
        }
        else if (Feature(change.vectorMapID!) is { } feature) PoiTrigger.SetupMapData(change, feature.owner);
    }

    void DestroyChangeTemplate(mMapChange? change, string id, SceneObject thing)
    {
        changeTemplates.Remove(id);
        if (change?.vectorMapID.NotEmpty() == true) map.Hide(change.vectorMapID!, false);
        thing.Destroy();
    }

    public void DestroyChangeTemplate(mMapChange change, SceneObject thing) => DestroyChangeTemplate(change, change.id ?? "", thing);

    // ---- the buildings that somebody can touch

    readonly Dictionary<string, (SceneObject Tile, Building Building)> _buildings = [];

    void OnArrived(SceneObject tile, TileMeshes meshes)
    {
        foreach (var gone in _buildings.Where(entry => !entry.Value.Tile.IsAlive()).Select(entry => entry.Key).ToList()) _buildings.Remove(gone);
        foreach (var building in meshes.buildings)
        {
            _buildings[building.Id] = (tile, building);
            if (building.Model is not null) Feature(building.Id);
        }
        if (mapChangeData.Count > 0 && _placing is not { isDone: false }) _placing = StartRoutine(Place());      // what waited for its building
    }

    /// <summary>The building as an object of its own, made when somebody first needs it.</summary>
    public VectorMapFeature? Feature(string id)
    {
        if (features.TryGetValue(id, out var known) && known.IsAlive()) return known;
        if (!_buildings.TryGetValue(id, out var place) || !place.Tile.IsAlive()) return null;
        var thing = new SceneObject(id, place.Tile) { position = new(place.Building.middle.X, 0, place.Building.middle.Y) };
        if (place.Building.Model is { } model && Content.Current.Find("models/city/" + model) is { } template)
        {
            template.Make(thing);
            thing.angles = thing.angles with { Y = place.Building.Turn };
        }
        thing.layer = Layers.MapStructure;
        var feature = thing.Add<VectorMapFeature>();
        feature.Setup(place.Building);
        return features[id] = feature;
    }

    /// <summary>Whether a house stands within so many metres. The thousands of plain ones have no colliders.</summary>
    public bool IsBuilt(Vector3 place, float radius)
    {
        foreach (var (tile, building) in _buildings.Values)
        {
            if (!tile.IsAlive()) continue;
            var origin = tile.worldPosition;
            var at = new Vector2(place.X - origin.X, place.Z - origin.Z);
            if (Vector2.Distance(at, building.middle) < LargestHouse + radius && IsNear(building.Outline, at, radius)) return true;
        }
        return false;
    }

    static bool IsNear(IReadOnlyList<Vector2> outline, Vector2 at, float radius)
    {
        var inside = false;
        for (int i = 0, j = outline.Count - 1; i < outline.Count; j = i++)
        {
            Vector2 a = outline[i], b = outline[j], way = b - a;
            if (a.Y > at.Y != b.Y > at.Y && at.X < way.X * (at.Y - a.Y) / way.Y + a.X) inside = !inside;
            var along = Math.Clamp(Vector2.Dot(at - a, way) / MathF.Max(way.LengthSquared(), 1e-6f), 0, 1);
            if (Vector2.DistanceSquared(at, a + way * along) < radius * radius) return true;
        }
        return inside;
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

    public void RemoveBuildings() { if (inited) map.owner.SetActive(false); }
    public void AddBuildings() { if (inited) map.owner.SetActive(true); }

    protected override void Frame()
    {
        mapBuildingFunctionTime += Host.Current.delta;
        if (mapBuildingFunctionTime < FunctionInterval) return;
        mapBuildingFunctionTime = 0;
        if (teleportQrData?.id is not { Length: > 0 } id || !MapBuildingFunction.mapFunctionDict.TryGetValue(id, out var function)) return;
        function.Trigger();
        teleportQrData.id = "";
    }
}

/// <summary>A building of the map that answers a tap.</summary>
public sealed class VectorMapFeature : Behaviour
{
    public Building? building { get; private set; }

    public void Setup(Building building)
    {
        this.building = building;
        var (low, high) = (building.Outline[0], building.Outline[0]);
        foreach (var corner in building.Outline) (low, high) = (Vector2.Min(low, corner), Vector2.Max(high, corner));
        var solid = new Collider { size = new(high.X - low.X, building.Height, high.Y - low.Y), center = new(0, building.Height / 2, 0) };
        owner.Add(solid);
    }

    public float GetHeight() => building?.Height ?? 0;
}
