/*
 * Turns the houses of the map into solid objects and gives a building its roof and side once.
 * QimVectorMapFeatureModifier puts a VectorMapFeature on a house; this registers with
 * VectorMapController and queues itself, and the Setup without parameters adds the dress
 * afterwards. A building can have several features, so its roof, side and their flags live in one
 * shared VectorMapFeatureGroup, found by the building's id. A number from 0 to 99, worked out from
 * that id, sets the roof's angle and can be tested against a range with IsMatch.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>A piece of the map that has become an object of its own: a house, or the ground of a tile.</summary>
public sealed record VectorEntity(SceneObject gameObject, Building? building = null);

/// <summary>Gives each house of the map what the game needs to know of it.</summary>
public sealed class QimVectorMapFeatureModifier
{
    /// <summary>
    /// The entity must have a building, whose id and height are read without a check. An earlier
    /// feature goes first, so a second run does not leave two on one object. A house on the disable
    /// list is switched off and gets no feature.
    /// </summary>
    public void Run(VectorEntity ve)
    {
        if (ve.gameObject.Get<VectorMapFeature>() is { } last) ve.gameObject.Remove(last);
        var properties = new mVectorMapFeatureProperty { id = ve.building!.Id, height = ve.building.Height };
        if (VectorMapController.Instance.disableFeatureList.Contains(properties.id)) ve.gameObject.SetActive(false);
        else ve.gameObject.Add<VectorMapFeature>().Setup(ve, properties);
    }
}

/// <summary>Gives the ground of a tile its layer.</summary>
public sealed class QimVectorMapFloorModifier
{
    public void Run(VectorEntity ve) => ve.gameObject.Add<VectorMapFloor>().Setup(ve);
}

public sealed class VectorMapFloor : Behaviour
{
    public void Setup(VectorEntity ve) => ve.gameObject.SetLayer((int)Layer.GoogleMapFloor);
}

/// <summary>A house near the player: solid, and ready to become more than a house.</summary>
public sealed class VectorMapFeature : Behaviour
{
    /// <summary>Neighbours have numbers far apart, whatever their ids are.</summary>
    static readonly int[] ids =
    [
        22, 80, 3, 11, 72, 45, 10, 23, 1, 64, 67, 6, 62, 58, 83, 91, 48, 56, 78, 84, 59, 53, 90, 87, 66, 35, 75, 4, 99, 7, 24, 38, 46, 74,
        82, 51, 32, 40, 26, 60, 77, 19, 50, 88, 2, 42, 28, 9, 76, 69,
        43, 95, 30, 15, 39, 97, 63, 14, 36, 37, 93, 27, 73, 0, 96, 65, 52, 41, 16, 31, 57, 20, 44, 5, 8, 92, 94, 54, 49, 89, 85, 17, 34,
        79, 29, 33, 47, 55, 12, 86, 81, 18, 98, 70, 13, 68, 71, 61, 21, 25,
    ];

    public mVectorMapFeatureProperty? properties { get; private set; }
    public VectorEntity? ve { get; private set; }
    public bool isDestroyed { get; private set; }

    /// <summary>
    /// Enabled skips registration while properties is null, as it is until this call, so the
    /// feature is registered here, after the fields are set.
    /// </summary>
    public void Setup(VectorEntity ve, mVectorMapFeatureProperty properties)
    {
        (this.ve, this.properties) = (ve, properties);
        ve.gameObject.SetLayer((int)Layer.GoogleMapStructure);
        VectorMapController.Instance.AddFeature(this);
        VectorMapController.Instance.AddToSetupQueue(this);
    }

    /// <summary>What its dress puts onto a house that has a model of its own; all others are built with it.</summary>
    public void Setup()
    {
        // The house may be destroyed or its group gone by now, so both are checked. addedRoof is
        // set before a rule is looked up: a building without a rule is not tried again, and a
        // second feature of the same building adds nothing.
        if (isDestroyed || ve!.building is not { Model: not null } house
            || !VectorMapController.Instance.features.TryGetValue(properties!.id!, out var group) || group.addedRoof) return;
        (group.addedRoof, group.addedSide) = (true, true);
        if (VectorMapController.Instance.outlooks?.RuleOf(house) is not { } rule) return;
        group.roof = BuildingOutlooks.Find(rule.roof)?.Make(owner);
        if (group.roof is not null)
            (group.roof.position, group.roof.angles) = (new(0, house.Height, 0), new(0, GetRoofRotation(rule.roof!), 0));
        group.side = BuildingOutlooks.Find(rule.side)?.Make(owner);
    }

    protected override void Enabled() { if (properties is not null) VectorMapController.Instance.AddFeature(this); }
    protected override void Disabled() => VectorMapController.Here?.RemoveFeature(this);

    protected override void Destroyed()
    {
        // Makes a Setup() that is still to come return at once.
        isDestroyed = true;
        VectorMapController.Here?.RemoveFeature(this);
    }

    /// <summary>From 0 to 99.</summary>
    public static int NumberOf(string? id)
        => ids[id?.Length > 5 && int.TryParse(id.AsSpan(5), out var number) ? (int)((uint)number % 100) : 0];
    /// <summary>
    /// NumberOf reads what follows the fifth character, modulo 100, as an index into ids:
    /// "abcde123" gives 123, then 23, then ids[23], which is 87. An id that is null, too short or
    /// not numeric there gets ids[0], 22. The uint cast keeps a negative number from becoming a
    /// negative index.
    /// </summary>
    public int GetId() => NumberOf(properties?.id);

    /// <summary>Whether a number is meant by "7", "10-20" or "-20".</summary>
    public static bool IsMatch(int number, string text)
    {
        static int? Read(string part) => int.TryParse(part, out var known) ? known : null;
        // Both ends of a range count, so "10-20" takes in 10 and 20. A single part that is no
        // number reads as null and matches nothing, as does text with two or more dashes.
        return text.Split('-') switch
        {
            [var only] => Read(only) == number,
            [var first, var last] => (Read(first), Read(last)) switch
            {
                (null, null) => false,
                (null, { } high) => number == high,
                ({ } low, null) => number == low,
                ({ } low, { } high) => number >= low && number <= high,
            },
            _ => false,
        };
    }

    public bool IsMatch(string text) => IsMatch(GetId(), text);
    /// <summary>
    /// Number 25 gives 25 / 100 * 360 = 90 degrees, and the highest, 99, gives 356.4. The angle
    /// hangs on the id, so a house keeps it from one run to the next.
    /// </summary>
    public float GetRoofRotation(string roof) => GetId() / 100f * 360;
    public float GetHeight() => ve?.building?.Height ?? 0;

    /// <summary>Hides the house: something else stands here now.</summary>
    public void OnChangeBuildingModel()
    {
        // The owner itself stays active; switching it off would also disable this feature, and
        // Disabled takes it out of the controller.
        SetSeen(false);
        foreach (var child in owner.children) child.SetActive(false);
    }

    public void SetSeen(bool on)
    {
        if (owner.Get<Collider>() is { } solid) solid.enabled = on;
        if (owner.Get<Model>() is { } own) own.enabled = on;
    }
}

/// <summary>All that the map shows of one building.</summary>
public sealed class VectorMapFeatureGroup
{
    public readonly List<VectorMapFeature> features = [];
    public SceneObject? roof, side;
    public bool addedRoof, addedSide;

    public void AddFeature(VectorMapFeature feature) { if (!features.Contains(feature)) features.Add(feature); }
    public void RemoveFeature(VectorMapFeature feature) => features.Remove(feature);

    public bool Carries(mMapChange change)
        => features.Exists(feature => feature.owner.behaviours.OfType<MapBuilding>().Any(own => own.data?.id == change.id));
    public void AddPoiComponentToAllFeatures(mMapChange change)
    {
        // Loops over a copy, so the list may change while the points are set up.
        foreach (var feature in features.ToArray()) PoiTrigger.SetupMapData(change, feature.owner);
    }

    public void HideAllFeatures(mMapChange change)
    {
        foreach (var feature in features) feature.OnChangeBuildingModel();
        HideDress();
    }

    public void HideDress()
    {
        if (roof.IsAlive()) roof.SetActive(false);
        if (side.IsAlive()) side.SetActive(false);
    }

    /// <summary>
    /// The appended 0 lets Max work on an empty group, where it would otherwise throw.
    /// </summary>
    public float GetHeight() => features.Select(feature => feature.GetHeight()).Append(0).Max();
    public VectorMapFeature? GetHeightestFeature()
        => features.Where(feature => feature.GetHeight() > 0).MaxBy(feature => feature.GetHeight());
    /// <summary>
    /// World X and Z become X and Y. With no feature higher than 0 the result is (0, 0), which
    /// can't be told from a real place, so ask GetHeightestFeature where that matters.
    /// </summary>
    public Vector2 GetCenter() => GetHeightestFeature() is { } highest
        ? new(highest.owner.worldPosition.X, highest.owner.worldPosition.Z) : default;
}
