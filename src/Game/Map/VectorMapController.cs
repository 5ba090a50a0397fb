using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>
/// Draws the city around the player, who stands at the origin while the streets move by. It asks the server for what
/// happens here whenever another cell of the earth is entered, and puts that onto the buildings.
/// </summary>
public sealed partial class VectorMapController : SingletonBehaviour<VectorMapController>
{
    const int CellLevel = 15, SetupsAFrame = 50;
    const double FarEnough = 0.002, NearEnough = 0.001, Share = 0.2f;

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
    /// <summary>The buildings that are objects of their own, by their ids: those nearby, and those that are more than a house.</summary>
    public readonly Dictionary<string, VectorMapFeatureGroup> features = [];
    /// <summary>What waits for its place, and what has an object of its own, by its id.</summary>
    public readonly List<mMapChange> mapChangeData = [];
    public readonly Dictionary<string, SceneObject> changeTemplates = [];
    /// <summary>Buildings that something else stands for.</summary>
    public readonly List<string> disableFeatureList = [];
    public BuildingOutlooks? outlooks { get; private set; }

    readonly Queue<VectorMapFeature> featureSetupQueue = [];
    mQrData? teleportQrData;
    public float mapBuildingFunctionInterval = 0.5f;
    float mapBuildingFunctionTime, mapPreviewLat, mapPreviewLng;
    bool isMapPreviewMode;

    public MapHouses houses { get; private set; } = null!;

    public override void Initialise()
    {
        houses = new(map, features, disableFeatureList);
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

    static async Task<Stream> FetchTile(int zoom, int x, int y)
        => new MemoryStream(await Downloads.Fetch($"{ApiService.apiUrl}/tiles/{zoom}/{x}/{y}.pbf"));

    // ---- where it is

    public void UpdateMapLocation(Location location)
    {
        if (!PreviewModeSceneController.HasInstance) targetLatLng = (location.lat, location.lng);
    }

    /// <summary>Every frame a fifth of the way to where the player is.</summary>
    public void SmoothUpdateMapLocation()
    {
        if (!inited) return;
        var before = map.ToWorld(mapLatLng.lat, mapLatLng.lng);
        if (isMapPreviewMode) targetLatLng = mapLatLng = (mapPreviewLat, mapPreviewLng);
        else if (PreviewModeSceneController.HasInstance) mapLatLng = targetLatLng;
        else mapLatLng = (mapLatLng.lat + (targetLatLng.lat - mapLatLng.lat) * Share,
            mapLatLng.lng + (targetLatLng.lng - mapLatLng.lng) * Share);
        lastStep = map.ToWorld(mapLatLng.lat, mapLatLng.lng) - before;
        Follow();
        if (Apart(mapLatLng, lastLoadMapVector) <= FarEnough || Apart(mapLatLng, targetLatLng) >= NearEnough) return;
        lastLoadMapVector = ((float)mapLatLng.lat, (float)mapLatLng.lng);
        GetMapData(lastLoadMapVector.lat, lastLoadMapVector.lng, false, false, null);
    }

    static double Apart((double lat, double lng) a, (double lat, double lng) b)
        => Math.Sqrt(Math.Pow((float)a.lat - (float)b.lat, 2) + Math.Pow((float)a.lng - (float)b.lng, 2));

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

    public (double lat, double lng) GetLatLngByVector3(Vector3 world)
        => map.ToDegrees(new(world.X - map.owner.position.X, world.Z - map.owner.position.Z));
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

    public void StartMapPreviewMode(float lat, float lng)
    {
        isMapPreviewMode = true;
        mapPreviewLat = lat;
        mapPreviewLng = lng;
    }

    public void StopMapPreviewMode()
    {
        isMapPreviewMode = false;
        if (cLocation.HasInstance && cLocation.Instance.currentLocation is { } own) targetLatLng = mapLatLng = (own.lat, own.lng);
    }

    // ---- what happens here

    public void GetMapData(bool updateMapOnly, bool forceUpdate, Action? callback)
    {
        if (cLocation.HasInstance && cLocation.Instance.currentLocation is { } own)
            GetMapData(own.lat, own.lng, updateMapOnly, forceUpdate, callback);
    }

    void Enter(ulong cell)
    {
        currentS2CellId = cell;
        Pool.AddEntity("FlagForClearEventData").AddComponent<flagClearEventDataOnCellIdChanged>();
    }

    /// <summary>What somebody else has asked for, since something here has changed.</summary>
    public void Renew(Location place, mMapData data)
    {
        Enter(S2Cell.At(place.lat, place.lng, CellLevel).Id);
        AddPois(data);
    }

    public void GetMapData(float lat, float lng, bool updateMapOnly, bool forceUpdate, Action? callback)
    {
        if (!inited) return;
        var cell = S2Cell.At(lat, lng, CellLevel).Id;
        if (!forceUpdate && currentS2CellId == cell) return;
        Enter(cell);
        ViewModel.Instance.GetMapData(lat, lng, data =>
        {
            if (!this.IsAlive()) return;
            if (!updateMapOnly && HomeUI.HasInstance) HomeUI.Instance.ShopExploreButton();
            AddPois(data);
            callback?.Invoke();
        });
    }

    /// <summary>Makes room for something large, as long as nobody looks at the map.</summary>
    public void RemoveBuildings()
    {
        map.enabled = false;
        map.Clear();
        features.Clear();
        houses.Forget();
        GC.Collect(2, GCCollectionMode.Optimized, blocking: false);
    }

    public void AddBuildings()
    {
        inited = false;
        Init();
    }

    protected override void Frame()
    {
        map.budget = isCovered ? 8 : 2;                     // behind the cover, a frame has little else to do
        houses.ShowModels();
        houses.MakeWayForTheEye();
        for (var i = 0; i < SetupsAFrame && featureSetupQueue.TryDequeue(out var feature); i++) feature.Setup();
        mapBuildingFunctionTime += Host.Current.delta;
        if (mapBuildingFunctionTime < mapBuildingFunctionInterval) return;
        mapBuildingFunctionTime %= mapBuildingFunctionInterval;
        houses.MeetNeighbours();
        LookAtWhatWasScanned();
    }

    /// <summary>As soon as it is there.</summary>
    void LookAtWhatWasScanned()
    {
        if (teleportQrData?.id is not { Length: > 0 } id || !MapBuildingFunction.mapFunctionDict.TryGetValue(id, out var function)) return;
        function.Trigger();
        teleportQrData.id = "";
        PreviewModeSceneController.Here?.isFocusMode = true;
    }
}
