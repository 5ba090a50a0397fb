using System.Collections;
using System.Numerics;

namespace Streetlore;

[Record]
public sealed class FishType
{
    public int amount = 1;
    public Template reference = null!;
    /// <summary>What its part hears when one is landed.</summary>
    public string catchTrigger = "";
    /// <summary>The stronger, the sooner it gets away.</summary>
    public int strength = 1;
}

/// <summary>
/// Fish in a tank: a shot of the rod drops the hook, they gather and nibble, a tap in time hooks one, and some more taps land it.
/// </summary>
/// <remarks>All places are the tank's own, so that a tank may be of any size.</remarks>
public sealed class Fishing_FishingSystem : PropPartMonoComponent
{
    const float Lift = 0.3f, DropScares = 1.4f, EndScares = 1;

    public Template fishTankTemplate = null!, hookTemplate = null!;
    public List<FishType> fishTypes = [];
    /// <summary>They move to where a fish is landed.</summary>
    public List<SceneObject> dropPoints = [];
    public int maxNearFish = 4;

    cPropPart part = null!;
    public SceneObject fishTank { get; private set; } = null!;
    public Fishing_Hook? hook { get; private set; }
    public Fishing_Fish? targetFish { get; internal set; }
    public Vector3 hookPosition { get; private set; }
    public List<Fishing_Fish> fishes { get; private set; } = [];
    public List<Fishing_Fish> nearFishes { get; private set; } = [];

    public override void Setup(cPropPart partComponent)
    {
        part = partComponent;
        fishes = [];
        nearFishes = [];
        fishTank = fishTankTemplate.Make(owner);
        fishTank.Get<Fishing_FishTank>()?.Setup(this);
        foreach (var type in fishTypes)
            for (var i = 0; i < type.amount; i++)
            {
                var made = type.reference.Make(fishTank);
                made.name = $"Fish {fishes.Count:00}";
                var fish = made.Get<Fishing_Fish>()!;
                fishes.Add(fish);
                made.position = new(Chance.Range(-3.5f, 3.5f), Chance.Range(0, 0.48f), Chance.Range(-6f, 6));
                made.angles = new(Chance.Range(0f, 20), Chance.Range(-80f, 80) + 360f / fishes.Count * i, 0);
                fish.setup(this, type);
            }
    }

    public override void OnUpdate(float deltaTime) { }

    // ---- the hook

    public void hookDrop(Vector3 hitPos)
    {
        var at = fishTank.InverseTransformPoint(hitPos);
        hookPosition = at with { Y = MathF.Max(at.Y, Fishing_Fish.Lowest) };       // where fish can reach it
        nearFishes = [];
        refreshAllFishes();
        hook ??= hookTemplate.Make(fishTank).Get<Fishing_Hook>()!;
        hook.Setup(this);
        hook.owner.position = hookPosition;
        hook.setwaiting();
        sendFear(hookPosition, DropScares);
    }

    public void removeHook()
    {
        refreshAllFishes();
        if (hook is not { } lost) return;
        (hook, targetFish) = (null, null);
        sendFear(lost.owner.position, EndScares);
        hookPosition = default;
        if (lost.IsAlive()) lost.owner.Destroy();
    }

    public void sendFear(Vector3 position, float radius)
    {
        foreach (var fish in fishes) if (fish.isLively && Vector3.Distance(fish.owner.position, position) <= radius) fish.setFear();
    }

    public void refreshAllFishes() { foreach (var fish in fishes) if (fish.isLively) fish.reset(); }

    public void hookReduceHP()
    {
        Device.Current.Vibrate();
        if (hook?.nibbled() == true) removeHook();
    }

    // ---- those who gather there

    public void reportAddNearFishes(Fishing_Fish fish) { if (!nearFishes.Contains(fish)) nearFishes.Add(fish); }
    public void removeNearFishes(Fishing_Fish fish) => nearFishes.Remove(fish);

    /// <summary>There is room for a few; who came first makes way.</summary>
    public void checkReleaseNearFish()
    {
        while (nearFishes.Count > maxNearFish)
        {
            nearFishes[0].StartRoutine(nearFishes[0].releaseFromNearHook());
            nearFishes.RemoveAt(0);
        }
    }

    public void hitTargetFish()
    {
        if (hook is not { } own) return;
        Device.Current.Vibrate();
        if (targetFish is not { } fish) return;
        if (own.onHookFish is null)
        {
            if (fish.status == "eatBait") own.setOnHook(fish);          // one that has swum off again is too far away
        }
        else if (own.onHookFish == fish && fish.currentHP > 0) own.pull(fish);
    }

    public void fishPicked(Fishing_Fish fish)
    {
        targetFish = null;
        if (hook is { } own) own.targetFish = null;
        fishes.Remove(fish);
        nearFishes.Remove(fish);
    }

    public void CatchFish(Fishing_Fish fish, Vector3 dropPos)
    {
        foreach (var point in dropPoints) point.worldPosition = fishTank.TransformPoint(dropPos + Vector3.UnitY * Lift);
        part.monoMessageToPart = fish.catchTrigger;
    }
}

/// <summary>The water, and what reaches it.</summary>
public sealed class Fishing_FishTank : Behaviour
{
    const string Hooks = "VeldmontFishing";
    /// <summary>Fish that have swum too far turn back to it.</summary>
    public SceneObject fishTankCenter = null!;
    Fishing_FishingSystem fishSys = null!;

    public void Setup(Fishing_FishingSystem system)
    {
        fishSys = system;
        owner.GetOrAdd<ShootReactor>().React += OnShoot;
        owner.GetOrAdd<BurstReactor>().React += OnBurst;
        owner.GetOrAdd<TapReactor>().React += OnTap;
    }

    public void OnShoot(NervousBullet bullet, Vector3 hitPos)
    {
        if (bullet.bulletData.PickingItemData.itemAttributes.ContainsKey(Hooks)) fishSys.hookDrop(hitPos);
    }

    public void OnBurst(NervousBullet bullet, Vector3 hitPos) => OnShoot(bullet, hitPos);
    public void OnTap(Vector3 hitPos) => fishSys.hitTargetFish();
}

public sealed class Fishing_TxtFaceCam : Behaviour
{
    protected override void LateFrame() { if (MainCamera.Here is { } eye) owner.worldRotation = eye.owner.worldRotation; }
}
