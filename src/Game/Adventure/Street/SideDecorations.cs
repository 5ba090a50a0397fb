/*
 * Dresses the surroundings of an adventure zone with things taken from a style template. A start
 * system removes an older controller, makes a new one at the zone's position and calls Setup,
 * which loads the style and then runs a coroutine over four rectangles that together form a square
 * ring. For each layer random candidates are tried until enough stand or too many have missed; a
 * candidate counts if its place is free and in sight of the middle. What is placed gets a collider
 * on a layer that later candidates are tested against, so the things also keep clear of each
 * other.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>What may stand around a street adventure: a template that holds nothing else.</summary>
public sealed class AdventureHereSideDecoStyle : Behaviour
{
    /// <summary>The ring lies between these, in metres from the middle.</summary>
    public int innerSize = 8, outerSize = 14;
    /// <summary>
    /// On each side the layers are worked through in list order, so things of an earlier layer take
    /// their room first. An empty list ends the search before it starts.
    /// </summary>
    public List<AdventureHereSideDecoStyleLayer> layers = [];
}

/// <summary>Things of one kind: so many are wanted on each side, and so many misses are allowed.</summary>
[Record]
public sealed class AdventureHereSideDecoStyleLayer
{
    /// <summary>
    /// Both counts start again for each layer and side, so a wish of 1 gives up to 4 things around
    /// the zone. Only misses use up tryTimes.
    /// </summary>
    public int wishAmount = 1, tryTimes = 100;
    public List<AdventureHereSideDecoData> decoData = [];
}

[Record]
public sealed class AdventureHereSideDecoData
{
    /// <summary>
    /// Sizes before turning; Footprint swaps them for things that are turned by 90 or 270 degrees.
    /// </summary>
    public float sizeX = 1, sizeZ = 1;
    public string decoAddress = "";
}

/// <summary>Puts things around a zone, where there is room and nothing hides them from its middle.</summary>
public sealed class AdventureHereSideDecoController : SingletonBehaviour<AdventureHereSideDecoController>
{
    /// <summary>
    /// Houses block both the place and the view, while the zone layer blocks only the place. Placed
    /// things lie on the house layer and so block the view for later ones too.
    /// </summary>
    const int Houses = 1 << (int)Layer.GoogleMapStructure, Taken = Houses | 1 << (int)Layer.Zone;

    public int innerSize { get; private set; }
    public int outerSize { get; private set; }
    public AdventureHereSideDecoStyle? sideDecoStyle { get; private set; }

    public void Setup(string styleAddress)
    {
        if (styleAddress == "") return;
        var load = Assets.Load<Template>(styleAddress);
        load.Completed += _ =>
        {
            // The asset arrives later, when the load may have failed or this controller may
            // already have been destroyed for another zone.
            if (load.asset is not { } asset || !this.IsAlive()) return;
            Log.Note("Load Style Success");
            sideDecoStyle = asset.ready.Get<AdventureHereSideDecoStyle>();
            Log.Note("Style: " + styleAddress);
            StartRoutine(FindPlaceSpawn());
        };
    }

    public IEnumerator FindPlaceSpawn()
    {
        if (sideDecoStyle is not { layers.Count: > 0 } style) yield break;
        (innerSize, outerSize) = (style.innerSize, style.outerSize);
        // With sizes 8 and 14 the width is 6 and the rectangles' centres lie 8 + 6 / 2 = 11 metres
        // out, so they cover 8 to 14.
        var (middle, width, away) = (owner.worldPosition, outerSize - innerSize, innerSize + (outerSize - innerSize) / 2);
        // East and west take the full length of 28 with the corners; north and south take only the
        // 16 between them, so the four do not overlap. Each side waits for the one before.
        yield return StartRoutine(FindPlaceInArea(middle + new Vector3(away, 0, 0), width, 2 * outerSize, 90));
        yield return StartRoutine(FindPlaceInArea(middle - new Vector3(away, 0, 0), width, 2 * outerSize, 270));
        yield return StartRoutine(FindPlaceInArea(middle + new Vector3(0, 0, away), 2 * innerSize, width, 180));
        yield return StartRoutine(FindPlaceInArea(middle - new Vector3(0, 0, away), 2 * innerSize, width, 0));
    }

    public IEnumerator FindPlaceInArea(Vector3 centerPos, float zoneSizeX, float zoneSizeZ, int angle)
    {
        // A layer ends at whichever comes first, its wished amount or its allowed misses, so a
        // crowded street cannot keep the loop running.
        foreach (var (index, layer) in sideDecoStyle!.layers.Index())
            for (int placed = 0, failed = 0; failed < layer.tryTimes && placed < layer.wishAmount;)
            {
                var (place, data) = TrySpawn(centerPos, zoneSizeX, zoneSizeZ, angle, index);
                if (data is null)
                {
                    failed++;
                    continue;
                }
                placed++;
                Spawn(data, place, angle);
                // Waits a frame after each placed thing, while misses are tried again within the
                // same frame.
                yield return null;
            }
    }

    /// <summary>How much room it takes from east to west and from south to north.</summary>
    static Vector2 Footprint(AdventureHereSideDecoData data, int angle)
        => angle is 90 or 270 ? new(data.sizeZ, data.sizeX) : new(data.sizeX, data.sizeZ);

    public (Vector3 Place, AdventureHereSideDecoData? Data) TrySpawn(Vector3 center, float sizeX, float sizeZ, int angle, int layerIndex)
    {
        // A layer without choices counts as a miss, so the caller runs through its tries and goes
        // on.
        if (sideDecoStyle!.layers[layerIndex].decoData is not { Count: > 0 } choice) return (center, null);
        var data = Chance.Of(choice);
        // Half of the play that is left keeps the whole thing inside the area. An area of 6 by 28
        // and a thing of 2 by 4 turned by 90 give a footprint of 4 by 2, hence offsets up to 1 and
        // 13.
        var room = (new Vector2(sizeX, sizeZ) - Footprint(data, angle)) / 2;
        var place = new Vector3(center.X + Chance.Range(-room.X, room.X), 0, center.Z + Chance.Range(-room.Y, room.Y));
        return (place, CheckSpawn(place, data) ? data : null);
    }

    public bool CheckSpawn(Vector3 spawnPos, AdventureHereSideDecoData toSpawnData)
    {
        var room = new Vector3(toSpawnData.sizeX, 1, toSpawnData.sizeZ);
        return Physics.OverlapBox(spawnPos, room, Quaternion.Identity, Taken).Count == 0
            && CanSee(spawnPos, owner.worldPosition) && CanSee(owner.worldPosition, spawnPos);     // a ray overlooks what it starts in
    }

    /// <summary>
    /// The ray ends at the target, so a house behind it does not count.
    /// </summary>
    static bool CanSee(Vector3 from, Vector3 to)
        => !Physics.Raycast(new(from, Vector3.Normalize(to - from)), out _, Vector3.Distance(from, to), Houses);

    public void Spawn(AdventureHereSideDecoData toSpawnData, Vector3 center, int angle)
    {
        // The box with its collider stands at once, before the model is loaded, so that later
        // candidates already find the place taken.
        var (box, size) = (new SceneObject("deco", owner) { layer = (int)Layer.GoogleMapStructure }, Footprint(toSpawnData, angle));
        box.worldPosition = center;
        box.Add(new Collider { size = new(size.X, 1, size.Y) });
        Scenes.Instantiate(toSpawnData.decoAddress).Completed += load =>
        {
            if (load.made is not { } made) return;
            // The box may have gone while the model was loading; the model would then be left
            // without an owner, so it goes too.
            if (!box.IsAlive())
            {
                made.Destroy();
                return;
            }
            // Only the model is turned. The box stays square to the axes, which is why its
            // collider takes the swapped footprint.
            made.SetParent(box);
            (made.position, made.angles) = (default, new(0, -angle, 0));
        };
    }
}

public sealed class sSetupAdventureHereSideDeco : ECS_Systems
{
    public override void Excute()
    {
        // Without a zone or a style address nothing happens, and an existing controller stays.
        if (MainSceneCore.hereData is not { sideDecoStyleAddress: { Length: > 0 } address } zone) return;
        // Goes at once rather than later, so that the old singleton is out of the way when the
        // next line adds its successor.
        AdventureHereSideDecoController.Here?.owner.DestroyNow();
        new SceneObject("AH Side Deco Handle") { worldPosition = zone.zonePosition }.Add<AdventureHereSideDecoController>().Setup(address);
    }
}

/// <summary>The monster that a zone is about comes with the others, at point 0. This notes a zone without that point.</summary>
public sealed class sSetupAdventureHereTargetMonster : ECS_Systems
{
    public override void Excute()
    {
        // Only writes a note; the zone is played all the same.
        if (MainSceneCore.hereData is { IsMonster: true } zone && !MonsterSpawnPoint.RegMonsterPoint.ContainsKey(0))
            Log.Note($"{zone.address} has no place for its target monster");
    }
}

public sealed class sClearAdventureHereWaypoints : ECS_Systems
{
    public override void Excute() => Pool.ReleaseAllEntityWithComponent<cWayPoint>();
}
