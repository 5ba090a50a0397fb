/*
 * Keeps a limited number of small objects moving around the world origin and uses them again once
 * they are gone. MapDecoManager runs one loop that spawns at intervals, from a pool per address or
 * by loading, then steps the active ones and drops those that ended. A MapDeco steers, moves and
 * checks its own end in DecoUpdate, and reports itself to the manager when it is over. The
 * manager's Setup must come first, as it takes the parent layer from VectorMapController and
 * starts the loop.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Birds, kites and lanterns around the player: there are always some, never too many.</summary>
public sealed class MapDecoManager : SingletonBehaviour<MapDecoManager>
{
    public List<string> decoAddresses = [];
    public float targetObjectPerformSeperateTime = 1;
    public int decoLimit = 40;

    static Dictionary<string, Stack<SceneObject>> mapDecoPool = [];

    List<MapDeco> activingDeco = [], toRemoveFromActiveList = [];
    SceneObject mapIntersectLayer = null!;
    float lastPerformTime;
    Routine? _loop;

    public void Setup()
    {
        (activingDeco, toRemoveFromActiveList, mapDecoPool) = ([], [], []);
        mapIntersectLayer = VectorMapController.Instance.mapObjectLayer;
        // Without this a second Setup would leave two loops stepping the same list.
        _loop?.Stop();
        _loop = StartRoutine(Perform());
    }

    IEnumerator Perform()
    {
        while (true)
        {
            lastPerformTime += Host.Current.delta;
            if (lastPerformTime > targetObjectPerformSeperateTime)
            {
                // Taking off one interval instead of setting zero keeps the remainder: 1.02 at an
                // interval of 1 leaves 0.02.
                lastPerformTime -= targetObjectPerformSeperateTime;
                if (activingDeco.Count < decoLimit && decoAddresses.Count > 0) Spawn(Chance.Of(decoAddresses));
            }
            foreach (var deco in activingDeco) if (deco.IsAlive()) deco.DecoUpdate();
            // A deco reports its end from inside the loop above, where changing activingDeco would
            // break the foreach. It is taken out here, before the next Spawn can pop it from the
            // pool and add it again.
            foreach (var deco in toRemoveFromActiveList) activingDeco.Remove(deco);
            toRemoveFromActiveList.Clear();
            yield return null;
        }
    }

    void Spawn(string address)
    {
        // The stack is made before anything is loaded, because ReportDeadMapDeco looks the address
        // up without a check.
        if (!mapDecoPool.TryGetValue(address, out var free)) mapDecoPool[address] = free = [];
        if (free.TryPop(out var known) && known.IsAlive() && known.Get<MapDeco>() is { } old)
        {
            old.Setup(address);
            known.SetParentInPlace(mapIntersectLayer);
            activingDeco.Add(old);
            return;
        }
        Scenes.Instantiate(address, mapIntersectLayer).Completed += load =>
        {
            if (load.made?.Get<MapDeco>() is not { } deco) return;
            deco.Setup(address);
            activingDeco.Add(deco);
        };
    }

    /// <summary>It may be used again while it still shrinks.</summary>
    public void ReportDeadMapDeco(MapDeco deco)
    {
        toRemoveFromActiveList.Add(deco);
        mapDecoPool[deco.address].Push(deco.owner);
    }
}

/// <summary>Wanders over the map and steers away from walls.</summary>
public sealed class MapDeco : Behaviour, ITrigger
{
    const float Sight = 100, Turn = 30;

    public float speed = 20, surivalTime = -1, dieDistance = 200, spawnRange = 100, maxHeight = 180, minHeight = 20, movementAngleZ;
    /// <summary>Its scale when it is full grown.</summary>
    public float size = 1;
    /// <summary>Seconds from one step to the next; 0 for one in each frame. What has no edges may take its time, and drawing it takes long.</summary>
    public float pace;
    /// <summary>So near to the eye it has faded away, and is all there again at twice the distance. What is wide and thin would veil the town.</summary>
    public float clearWithin;

    Vector3 moveDirection;
    float movementAngleY, livingTime, unmoved;
    bool needToDie, turnLeftAvoid;
    Routine? _scaling;

    public string address { get; private set; } = "";

    public void Setup(string address)
    {
        this.address = address;
        moveDirection = owner.forward;
        owner.worldPosition = new(Chance.Range(-spawnRange, spawnRange), Chance.Range(minHeight, maxHeight),
            Chance.Range(-spawnRange, spawnRange));
        movementAngleY = Chance.Range(-180f, 180f);
        UpdateDirection();
        turnLeftAvoid |= Chance.Range(0, 2) == 1;
        (needToDie, livingTime, unmoved) = (false, 0, 0);
        ProcessSpawnPresent();
    }

    public void DecoUpdate()
    {
        if (clearWithin > 0) Fade();
        // Time gathers over skipped frames, so a slow deco covers the same ground in fewer steps.
        // With a pace of 0.5 and frames of 0.02, a time of 10.01 leaves 0.01 and steps, while
        // 10.03 leaves 0.03 and waits.
        var dt = unmoved += Host.Current.delta;
        if (pace > 0 && Host.Current.time % pace >= Host.Current.delta) return;     // all of them take theirs in the same frame
        unmoved = 0;
        TryAvoidCollision(dt);
        UpdateDirection();
        MoveForward(dt);
        if (CheckShouldIDie(dt)) ProceeDiePresent();
    }

    void Fade()
    {
        const int Step = 4;                                 // of 255: nobody sees less, and each has all of it drawn anew
        if (Camera.Main is not { } eye) return;
        // With clearWithin at 50, a distance of 50 gives 0, 75 gives 127 and 100 or more gives
        // 255.
        var seen = (byte)(Math.Clamp(Vector3.Distance(eye.owner.worldPosition, owner.worldPosition) / clearWithin - 1, 0, 1) * 255);
        var material = Material.Of(owner);
        // Both ends are written whatever the difference, or a tint could stay at 253 and never
        // become whole.
        if (seen is 0 or 255 || Math.Abs(seen - material.tint.Alpha) >= Step) material.tint = material.tint.WithAlpha(seen);
    }

    public void TryAvoidCollision(float dt) { if (CheckThingsInFrontOfMe()) movementAngleY += (turnLeftAvoid ? Turn : -Turn) * dt; }
    public bool CheckThingsInFrontOfMe()
        => Physics.Raycast(new(owner.worldPosition, moveDirection), out _, Sight, 1 << (int)Layer.GoogleMapStructure);

    public void UpdateDirection()
    {
        owner.angles = new(0, movementAngleY, movementAngleZ);
        moveDirection = owner.forward;
    }

    public void MoveForward(float dt) => owner.worldPosition += moveDirection * speed * dt;

    public bool CheckShouldIDie(float dt)
    {
        // The flag stays set once raised, whether by distance, age or a trigger, until Setup
        // clears it.
        needToDie |= CheckTooFar();
        // Age is counted only when surivalTime is above zero; the default of -1 leaves distance
        // and triggers to end it.
        if (surivalTime > 0 && (livingTime += dt) > surivalTime)
        {
            Log.Note("Die Because Time up");
            needToDie = true;
        }
        return needToDie;
    }

    /// <summary>
    /// Flat distance from the world origin, compared as squares. The defaults spawn it at most
    /// about 141 away, inside the 200; a spawnRange above 141 could put it beyond the limit at
    /// birth.
    /// </summary>
    public bool CheckTooFar() => owner.worldPosition is var at && at.X * at.X + at.Z * at.Z > dieDistance * dieDistance;

    public void ProcessSpawnPresent() => Scale(0, size);

    public void ProceeDiePresent()
    {
        MapDecoManager.Instance.ReportDeadMapDeco(this);
        Scale(size, 0);
    }

    void Scale(float from, float to)
    {
        // A pooled deco can be set up while it still shrinks; stopping that routine keeps two of
        // them from writing the scale in turn.
        _scaling?.Stop();
        _scaling = StartRoutine(EaseScale(from, to, 1));
    }

    public IEnumerator EaseScale(float from, float to, float duration)
    {
        for (var elapsed = 0f; elapsed < duration;)
        {
            elapsed += Host.Current.delta;
            // The share is capped at 1, so the last frame lands on the end scale even if it
            // overshoots the duration.
            owner.scale = new(float.Lerp(from, to, Ease.OutBounce.Shape(MathF.Min(elapsed / duration, 1))));
            yield return null;
        }
    }

    void ITrigger.TriggerEnter(Collider other) => needToDie = true;
}
