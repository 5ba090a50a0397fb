/*
 * Runs the hook from its drop until it is lost or a fish is landed. While waiting, it attracts
 * fish in reach and each second draws one of those gathered to nibble; a tap, passed on by the
 * fishing system, may then call setOnHook. From there a timer runs against the taps, and the
 * system removes the hook when it is full. Setup comes before setwaiting on each drop, since one
 * hook may be dropped again and again.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Floats where it fell, calls the fish near it, and tells how a fight goes.</summary>
public sealed class Fishing_Hook : Behaviour
{
    const float Sinks = 0.1f, Deepest = -0.04f, Pulse = 2, Largest = 1.2f;

    public SceneObject hookModel = null!, displayUI = null!, hitAndTap = null!;
    public Image fishHPBar = null!, hookTimerUI = null!;
    public Animator? anim;

    const float hookDetecctRadius = 2.5f, changeTargetRate = 1;
    float nextChangeTime, hookMaxTimer, hookCurrentTimer;
    int hookHP;
    bool hitNTapGoBig;
    Fishing_FishingSystem fishSys = null!;

    public string status { get; private set; } = "idle";
    public Fishing_Fish? targetFish { get; internal set; }
    public Fishing_Fish? onHookFish { get; private set; }
    public bool onHook { get; private set; }

    public void Setup(Fishing_FishingSystem system)
    {
        // fishSys is null only on the first call, so a hook that is dropped again does not hear
        // each tap twice.
        if (fishSys is null) (owner.Get<TapReactor>() ?? hitAndTap.GetOrAdd<TapReactor>()).React += OnTap;
        fishSys = system;
        status = "idle";
        // nibbled counts this down while waiting: the seventh nibble takes it to -1, and the hook
        // is lost.
        hookHP = 6;
        nextChangeTime = 0;
        // Set anew for each drop, because setOnHook divides it in place: strength 3 leaves 3
        // seconds of the 9.
        hookMaxTimer = 9;
        hookCurrentTimer = 0;
        targetFish = onHookFish = null;
        fishHPBar.fill = 1;
        displayUI.SetActive(false);
    }

    public void OnTap(Vector3 hitPos) => fishSys.hitTargetFish();

    public void setwaiting()
    {
        status = "waiting";
        onHook = false;
        // Undoes the sinking that actionOnHook did in an earlier fight.
        hookModel.position = default;
        displayUI.SetActive(false);
        anim?.SetTrigger("buoyIdle");
        disableHitNtap();
    }

    public void setOnHook(Fishing_Fish fish)
    {
        status = "onHook";
        onHook = hitNTapGoBig = true;
        onHookFish = fish;
        hookMaxTimer /= MathF.Max(1, fish.strength);
        displayUI.SetActive(true);
        anim?.SetTrigger("buoyOnHook");
        fish.setOnHook();
    }

    internal void pull(Fishing_Fish fish)
    {
        fish.pulled();
        nextChangeTime = Host.Current.time + changeTargetRate;
        updateFishHPBar(fish);
    }

    /// <summary>
    /// The cast keeps 2 of 3 from becoming 0 in a whole-number division.
    /// </summary>
    public void updateFishHPBar(Fishing_Fish fish) { if (fish.currentHP > 0) fishHPBar.fill = fish.currentHP / (float)fish.maxHP; }

    /// <summary>Whether this nibble was one too many.</summary>
    internal bool nibbled() => onHook ? ++hookCurrentTimer > hookMaxTimer : --hookHP < 0;

    protected override void Frame()
    {
        if (status == "waiting") actionWaiting();
        else if (status == "onHook") actionOnHook();
    }

    void actionWaiting()
    {
        foreach (var fish in fishSys.fishes)
            if (fish.canBeAttracted && Vector3.Distance(fish.owner.position, owner.position) <= hookDetecctRadius) fish.setAttract();
        if (Host.Current.time > nextChangeTime)
        {
            nextChangeTime = Host.Current.time + changeTargetRate;
            if (!onHook) pickRandomTargetFish();
        }
        fishSys.checkReleaseNearFish();
        if (fishSys.nearFishes.Count > 0) enableHitNTap();
        else disableHitNtap();
    }

    public void pickRandomTargetFish()
    {
        // With nobody gathered, the last target is left as it is.
        if (fishSys.nearFishes.Count == 0) return;
        var drawn = Chance.Of(fishSys.nearFishes);
        // The fish drawn before goes back to its place, swims off if it is resting, or is landed
        // if it has no health left. Drawn twice running, it just starts its bait again.
        if (targetFish is { } last && last.IsAlive() && last != drawn)
        {
            if (last.attractProtect) last.setSwim();
            else if (last.currentHP < 1) last.setDead();
            else last.setNearHook();
        }
        // Both keep the target: the system's copy is the one a tap looks at, the hook's own tells
        // who to put back next time.
        targetFish = fishSys.targetFish = drawn;
        drawn.setEatBait();
    }

    void actionOnHook()
    {
        var seconds = PlayTime.delta;
        // From height 0 it is down after 0.4 seconds.
        if (hookModel.position.Y > Deepest) hookModel.position -= Vector3.UnitY * (Sinks * seconds);
        // Grows and shrinks between 1 and 1.2, each way in about 0.09 seconds.
        hitAndTap.scale *= 1 + (hitNTapGoBig ? Pulse : -Pulse) * seconds;
        if (hitAndTap.scale.X > Largest) hitNTapGoBig = false;
        else if (hitAndTap.scale.X < 1) hitNTapGoBig = true;
        updateHookHP(seconds);
    }

    void updateHookHP(float seconds)
    {
        hookCurrentTimer += seconds;
        hookTimerUI.fill = MathF.Min(1, hookCurrentTimer / hookMaxTimer);
        // Too late: removeHook resets the fish to swim and destroys this hook.
        if (hookCurrentTimer > hookMaxTimer) fishSys.removeHook();
    }

    public void enableHitNTap() => hitAndTap.SetActive(true);

    public void disableHitNtap()
    {
        hitAndTap.SetActive(false);
        hitAndTap.scale = Vector3.One;
    }
}
