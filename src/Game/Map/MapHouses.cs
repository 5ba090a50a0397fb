using System.Numerics;

namespace Streetlore;

/// <summary>
/// The houses of the city, as the tiles of the map bring them. The map draws them in few large meshes; only those around the
/// player, and those that are more than a house, are objects of their own.
/// </summary>
public sealed class MapHouses(MapTiles map, Dictionary<string, VectorMapFeatureGroup> features, List<string> replaced)
{
    const float LargestHouse = 60, Neighbourhood = 160;

    /// <summary>A house, and the object of the tile that it came with.</summary>
    readonly record struct Known(SceneObject Tile, Building Building)
    {
        public Vector3 place => Tile.worldPosition + new Vector3(Building.middle.X, 0, Building.middle.Y);
    }

    readonly Dictionary<string, Known> _known = [];
    readonly QimVectorMapFeatureModifier _makeHouse = new();
    /// <summary>Out of the way for as long as somebody plays where they stand.</summary>
    readonly HashSet<string> _cleared = [];

    readonly Dictionary<SceneObject, TileMeshes> _grounds = [];

    public void Add(SceneObject tile, TileMeshes meshes)
    {
        var buildings = meshes.buildings;
        foreach (var gone in _grounds.Keys.Where(old => !old.IsAlive()).ToList()) _grounds.Remove(gone);
        _grounds[tile] = meshes;
        foreach (var gone in _known.Where(entry => !entry.Value.Tile.IsAlive()).Select(entry => entry.Key).ToList()) _known.Remove(gone);
        foreach (var building in buildings)
        {
            _known[building.Id] = new(tile, building);
            if (building.Model is not null) GroupOf(building.Id);
        }
    }

    /// <summary>For when the map has let its tiles go.</summary>
    public void Forget()
    {
        _known.Clear();
        _grounds.Clear();
    }

    public bool IsIn(SceneObject tile, string id) => _known.TryGetValue(id, out var house) && house.Tile == tile;

    /// <summary>What the map shows of a building, as objects, if its tile is there.</summary>
    public VectorMapFeatureGroup? GroupOf(string id)
    {
        if (!features.ContainsKey(id) && _known.TryGetValue(id, out var house) && house.Tile.IsAlive()) _makeHouse.Run(MakeEntity(house));
        return features.GetValueOrDefault(id);
    }

    VectorEntity MakeEntity(Known house)
    {
        var (tile, building) = house;
        var (turn, size, middle) = building.Box();
        var thing = new SceneObject(building.Id, tile) { position = new(building.middle.X, 0, building.middle.Y) };
        if (building.Model is { } model && Content.Current.Find("models/city/" + model) is { } template)
        {
            _coming++;
            Assets.Load<Template>(template.address).Completed += _ =>
            {
                _coming--;
                if (!thing.IsAlive()) return;
                var look = template.Make(thing);
                look.SetLayer(thing.layer);
                _models.Add((house, look));
            };
            turn = building.Turn;
        }
        thing.angles = new(0, turn, 0);
        thing.Add(new Collider { size = new(size.X, building.Height, size.Y), center = new(middle.X, building.Height / 2, middle.Y) });
        return new(thing, building);
    }

    /// <summary>Landmarks whose looks are still being built, beside the game.</summary>
    int _coming;
    public bool areComplete => _coming == 0;

    // ---- is there a house?

    /// <summary>Whether anything stands within so many metres: a house, or what has been put onto the map.</summary>
    public bool IsBuilt(Vector3 place, float radius)
        => Near(place, radius).Any()
            || Physics.OverlapSphere(place with { Y = 0 }, radius, 1 << (int)Layer.GoogleMapStructure)
                .Any(solid => solid.owner.Get<VectorMapFeature>() is null);

    /// <summary>Whether there is room for something on dry land.</summary>
    public bool IsFree(Vector3 place, float radius) => !IsBuilt(place, radius) && !IsWet(place, radius);

    public bool IsWet(Vector3 place, float radius)
        => _grounds.Any(ground => ground.Key.IsAlive() && ground.Value.IsWet(On(ground.Key, place), radius));

    /// <summary>Where a place lies, seen from a tile.</summary>
    static Vector2 On(SceneObject tile, Vector3 place) => place - tile.worldPosition is var way ? new(way.X, way.Z) : default;

    /// <summary>By their outlines: the thousands of plain ones have no colliders, and a sunk one has its under the ground.</summary>
    IEnumerable<string> Near(Vector3 place, float radius)
    {
        foreach (var (id, (tile, building)) in _known)
        {
            if (!tile.IsAlive()) continue;
            var at = On(tile, place);
            if (Vector2.Distance(at, building.middle) < LargestHouse + radius && building.IsNear(at, radius)) yield return id;
        }
    }

    public float HighestNear(Vector3 place, float radius)
        => Near(place, radius).Select(id => _known[id].Building.Height).DefaultIfEmpty().Max();

    /// <summary>Closes them to whoever looks for a way through the streets.</summary>
    public void CloseTo(PathGrid walker)
    {
        var room = new Vector3(walker.radius);
        foreach (var (tile, building) in _known.Values)
        {
            if (!tile.IsAlive()) continue;
            var origin = tile.worldPosition;
            var (low, high) = building.limits;
            walker.Close(origin + new Vector3(low.X, 0, low.Y) - room, origin + new Vector3(high.X, 0, high.Y) + room,
                at => building.IsNear(new(at.X - origin.X, at.Z - origin.Z), walker.radius));
        }
    }

    /// <summary>How many stand where the player sees them.</summary>
    public int CountInView()
    {
        if (Camera.Main is not { } eye) return 0;
        var screen = Canvas.Main!.pixels;
        bool IsInView(Vector3 at) => at.Z > 0 && at.Z < eye.far && at.X > 0 && at.X < screen.X && at.Y > 0 && at.Y < screen.Y;
        return _known.Values.Count(house => house.Tile.IsAlive() && IsInView(eye.OnScreen(house.place)));
    }

    // ---- the neighbours

    readonly List<string> _neighbours = [];
    readonly List<VectorMapFeatureGroup> _strangers = [];

    /// <summary>The houses around the player are solid; those left behind are only pictures again.</summary>
    public void MeetNeighbours()
    {
        foreach (var (tile, ground) in _grounds)            // there are thousands, and most tiles lie far away
            if (tile.IsAlive() && IsNear(tile))
                foreach (var building in ground.buildings)
                    if (new Known(tile, building).place.Length() < Neighbourhood && !features.ContainsKey(building.Id)
                        && IsIn(tile, building.Id) && !replaced.Contains(building.Id) && !_cleared.Contains(building.Id)) _neighbours.Add(building.Id);
        foreach (var (id, group) in features)
            if (_known.TryGetValue(id, out var house) && house.Tile.IsAlive() && house.place.Length() > Neighbourhood * 1.5f
                && house.Building.Model is null && IsPlain(group)) _strangers.Add(group);
        foreach (var id in _neighbours) GroupOf(id);
        foreach (var feature in _strangers.SelectMany(group => group.features.ToArray())) feature.owner.Destroy();
        _neighbours.Clear();
        _strangers.Clear();
    }

    /// <summary>Some of its houses may be neighbours.</summary>
    bool IsNear(SceneObject tile)
    {
        var corner = tile.worldPosition;
        return Vector3.Distance(default, Vector3.Clamp(default, corner, corner + new Vector3(map.size, 0, map.size))) < Neighbourhood + LargestHouse;
    }

    static bool IsPlain(VectorMapFeatureGroup group) => group.features.TrueForAll(feature => feature.owner.Get<ChangedBuilding>() is null);

    // ---- how they look

    /// <summary>Houses with a look of their own.</summary>
    readonly List<(Known House, SceneObject Look)> _models = [];

    public void ShowModels()
    {
        for (var i = _models.Count - 1; i >= 0; i--)
        {
            var (house, look) = _models[i];
            if (!look.IsAlive())
            {
                _models.RemoveAt(i);
                continue;
            }
            var id = house.Building.Id;
            var isNear = map.ShowsModel(house.Tile, house.Building.middle) && !_cleared.Contains(id);
            if (isNear != look.active && !replaced.Contains(id)) look.SetActive(isNear);
        }
    }

    /// <summary>
    /// What stands between the eye and the player's figure sinks, as the plain houses do in their meshes, and taps go over it.
    /// </summary>
    public void MakeWayForTheEye()
    {
        if (Camera.Main?.sightLine is not { } line) return;
        foreach (var group in features.Values)
            foreach (var house in group.features)
            {
                var (place, height) = (PlaceOf(house.owner), house.GetHeight());
                Sink(house.owner, house.ve?.building?.Model is null ? line.Sunk(place, height) : line.Sunk(place, height, LandmarkHalf));
            }
        standIns.RemoveAll(thing => !thing.IsAlive());
        foreach (var thing in standIns) Sink(thing, line.Sunk(PlaceOf(thing), StandInHeight, StandInHalf));
    }

    /// <summary>Buildings that have taken the place of a house.</summary>
    public readonly List<SceneObject> standIns = [];
    /// <summary>Without the flat ground that they stand on.</summary>
    const float StandInHeight = 12, StandInHalf = 7, LandmarkHalf = 9;

    static Vector2 PlaceOf(SceneObject thing) => thing.worldPosition is var at ? new(at.X, at.Z) : default;

    static void Sink(SceneObject thing, float depth)
    {
        const float Least = 0.02f;
        if (MathF.Abs(thing.position.Y + depth) > Least) thing.position = thing.position with { Y = -depth };
    }

    // ---- room for a game in the street

    /// <summary>Takes them away from a round spot.</summary>
    public void MakeRoom(Vector3 place, float radius)
    {
        _cleared.UnionWith(Near(place, radius));
        foreach (var solid in Physics.OverlapSphere(place, radius))
            if (solid.owner.Get<VectorMapFeature>()?.properties?.id is { } id) _cleared.Add(id);    // boxes reach further than walls
        foreach (var house in _cleared) SetSolid(house, false);
    }

    public void GiveRoomBack()
    {
        foreach (var house in _cleared) SetSolid(house, !replaced.Contains(house));
        _cleared.Clear();
    }

    void SetSolid(string id, bool on)
    {
        if (!features.TryGetValue(id, out var group)) return;
        foreach (var feature in group.features) feature.SetSeen(on);
    }
}
