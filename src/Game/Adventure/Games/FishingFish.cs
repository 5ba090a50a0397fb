/*
 * Drives one fish of the tank as a set of states: status names what it is doing, the set methods
 * enter a state, and Frame runs the matching action method. A swimming fish is called by the hook
 * through setAttract, reports to the fishing system on arrival, and waits as nearHook until it is
 * drawn for eatBait; a tap in time turns that into onHook. Further taps lower currentHP through
 * pulled, and at zero the fish is landed and destroyed. setup has to run first, since Frame does
 * nothing without the system it stores.
 */
using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>Swims about, is afraid of splashes, and cannot resist a hook for long.</summary>
public sealed class Fishing_Fish : Behaviour
{
    internal const float Lowest = 0.3f;
    const float Highest = 0.39f, TooFar = 30, Arrived = 0.2f, Rest = 8;
    static readonly SKColor Nibbling = new(255, 235, 4);

    /// <summary>Taps that land it, and nibbles after which it has had enough.</summary>
    public int maxHP = 3, baitTime = 5;
    public SceneObject? fishModel;
    public Text? hpTxt;
    public Animator? animator;

    Fishing_FishingSystem fishSys = null!;
    SceneObject center = null!;
    float randomSeedSpeed, randomSeedAngle, nowSpeed, nowAngle, turnCoolDown, afterTurnCounter, returnDistance, fearCounter, eatCounter;
    int baitCounter;
    bool turnRight, afterTurn, goFwd;
    Vector3 eatStartPos, lastPos;

    public string status { get; private set; } = "swim";
    public int currentHP { get; private set; }
    public bool attractProtect { get; private set; }
    public string catchTrigger { get; private set; } = "";
    public float strength { get; private set; }

    public bool isLively => status != "dead" && currentHP > 0;
    /// <summary>
    /// Of all the states only swim and turning pass, and neither does during the rest that
    /// releaseFromNearHook gives.
    /// </summary>
    public bool canBeAttracted
        => status is not ("attract" or "nearHook" or "fear" or "eatBait" or "onHook" or "dead") && !attractProtect && currentHP != 0;

    Vector3 Forward => Vector3.Transform(Vector3.UnitZ, owner.rotation);
    Vector3 ToCentre => center.position - owner.position;
    Vector3 ToHook => fishSys.hookPosition - owner.position;

    public void setup(Fishing_FishingSystem system, FishType type)
    {
        fishSys = system;
        center = system.fishTank.Get<Fishing_FishTank>()!.fishTankCenter;
        catchTrigger = type.catchTrigger;
        strength = type.strength;
        // Gives 2.1 to 2.7, so a calm fish swims 0.84 to 1.08 units a second and a frightened one
        // the full value.
        randomSeedSpeed = Chance.Range(0.6f, 1.2f) + 1.5f;
        randomSeedAngle = Chance.Range(1f, 3);
        lastPos = owner.position;
        // Must stand before reset, because setSwim returns at once while currentHP is 0.
        currentHP = maxHP;
        returnDistance = 15;
        reset();
    }

    /// <summary>
    /// Leaves currentHP alone: a fish that was pulled and got away keeps its loss.
    /// </summary>
    public void reset()
    {
        fearCounter = 0;
        turnCoolDown = 0;
        turnRight = true;
        goFwd = false;
        attractProtect = false;
        baitCounter = baitTime;
        // Below zero means that no wait is running, so actionSwiming leaves it alone.
        afterTurnCounter = -0.1f;
        setSwim();
    }

    // ---- what it is about to do

    void Begin(string next, float slowest = 0.4f, float quickest = 1.4f)
    {
        status = next;
        hpTxt?.owner.SetActive(false);
        if (animator is not null) animator.speed = Chance.Range(slowest, quickest);
    }

    void Paint(SKColor color) => Material.Of(fishModel ?? owner).tint = color;
    void Level() => owner.angles = owner.angles with { X = Chance.Range(0, 1.5f) };

    public void setSwim()
    {
        // A fish without health keeps its state, so that the action of that state can still land
        // it.
        if (currentHP <= 0) return;
        Begin("swim");
        afterTurn = false;
        nowSpeed = 0.4f * randomSeedSpeed;
        nowAngle = 15 * randomSeedAngle;
        Paint(SKColors.White);
        Level();
    }

    public void setTurning() => Begin("turning");

    public void setFear()
    {
        Begin("fear", 1, 3.4f);
        fearCounter = Chance.Range(3f, 5);
        nowSpeed = randomSeedSpeed;
        nowAngle = 40 * randomSeedAngle;
        baitCounter = baitTime;
        Level();
    }

    public void setAttract()
    {
        Begin("attract");
        nowSpeed = 0.3f * randomSeedSpeed;
    }

    public void setNearHook()
    {
        Begin("nearHook");
        nowAngle = 10 * randomSeedAngle;
    }

    public void setEatBait()
    {
        Begin("eatBait");
        goFwd = true;
        eatCounter = 0;
        // The run-up starts 0.3 behind the fish; actionEatBait moves it to and fro between here
        // and the hook.
        eatStartPos = owner.position - Forward * 0.3f;
        Paint(Nibbling);
    }

    public void setOnHook()
    {
        status = "onHook";
        if (animator is not null) animator.speed = 10;
    }

    /// <summary>
    /// Only counts. actionOnHook sees the zero when it next runs and lands the fish.
    /// </summary>
    internal void pulled() => (currentHP, baitCounter) = (currentHP - 1, baitTime);

    public void setDead()
    {
        if (status == "dead") return;
        // Set before the rest, so that a second call does nothing and Frame leaves the destroyed
        // fish alone.
        status = "dead";
        // Read before removeHook, which sets hookPosition back to zero, while CatchFish still
        // needs the place.
        var at = fishSys.hookPosition;
        fishSys.removeHook();
        fishSys.CatchFish(this, at);
        owner.Destroy();
    }

    /// <summary>It makes way, and keeps away for a while.</summary>
    public IEnumerator releaseFromNearHook()
    {
        setSwim();
        attractProtect = true;
        yield return Wait.Seconds(Rest);
        attractProtect = false;
    }

    // ---- frame by frame

    protected override void Frame()
    {
        if (fishSys is null || status == "dead") return;
        var seconds = PlayTime.delta;
        // lastPos is renewed each frame, so this catches a jump of more than 30 units within one
        // frame and takes it back.
        if (Vector3.Distance(owner.position, lastPos) > TooFar) owner.position = lastPos;
        else lastPos = owner.position;
        switch (status)
        {
            case "swim":
                actionSwiming(seconds);
                Swim(seconds);
                break;
            case "turning": actionTurning(seconds); break;
            case "fear":
                actionFear(seconds);
                Swim(seconds);
                break;
            case "attract": actionAttract(seconds); break;
            case "nearHook": actionNearHook(seconds); break;
            case "eatBait": actionEatBait(seconds); break;
            case "onHook": actionOnHook(seconds); break;
        }
        if (status == "dead") return;
        // Without a hook there is no limit. With one it is at least Lowest, as Math.Clamp throws
        // when its lower bound is the greater.
        var hookHeight = fishSys.hook is { } hook ? MathF.Max(Lowest, hook.owner.position.Y) : float.MaxValue;
        // With the hook at 0.9, an attracted fish may rise to 0.5 and one at the hook to 0.9,
        // while free fish stay under 0.39.
        var ceiling = status switch
        {
            "swim" or "turning" or "fear" => Highest,
            "attract" => MathF.Min(hookHeight, 0.5f),
            _ => hookHeight,
        };
        owner.position = owner.position with { Y = Math.Clamp(owner.position.Y, Lowest, ceiling) };
    }

    void Swim(float seconds)
    {
        owner.position += Forward * nowSpeed * seconds;
        Turn(seconds);
    }

    void Turn(float seconds) => owner.angles += new Vector3(0, (turnRight ? nowAngle : -nowAngle) * seconds, 0);
    void TurnTo(Vector3 way, float part)
    {
        // Too short a way has no direction to face.
        if (way.LengthSquared() < 1e-6f) return;
        owner.rotation = Quaternion.Slerp(owner.rotation, SceneObject.Towards(way), Math.Clamp(part, 0, 1));
    }

    static float Degrees(Vector3 a, Vector3 b) => MathF.Acos(Math.Clamp(Vector3.Dot(a.Unit(), b.Unit()), -1, 1)) * 180 / MathF.PI;

    /// <summary>
    /// The test itself counts the time down. When it runs out, the fish changes its turning side
    /// and draws a new wait.
    /// </summary>
    void Wander(float seconds, float least, float most)
    {
        if ((turnCoolDown -= seconds) >= 0) return;
        (turnCoolDown, turnRight) = (Chance.Range(least, most), !turnRight);
    }

    void actionSwiming(float seconds)
    {
        Wander(seconds, 1, 3);
        var far = ToCentre.Length();
        // Past 15 units from the centre it turns back. afterTurn stops it from turning again at
        // once, until it is within 13 or 2 seconds have gone by.
        if (far > returnDistance && !afterTurn && currentHP > 0) setTurning();
        if (afterTurn && far < returnDistance - 2) afterTurn = false;
        if (afterTurnCounter >= 0 && (afterTurnCounter -= seconds) < 0) afterTurn = false;
    }

    void actionTurning(float seconds)
    {
        TurnTo(ToCentre, seconds);
        // Creeps forward while turning, until it faces the centre to within 10 degrees.
        if (Degrees(Forward, ToCentre) > 10) owner.position += Forward * (0.2f * seconds);
        else
        {
            setSwim();
            (afterTurn, afterTurnCounter) = (true, 2);
        }
    }

    /// <summary>
    /// Fear ends when its time is up, or sooner when the fish faces straight away from hookPosition
    /// to within 5 degrees.
    /// </summary>
    void actionFear(float seconds) { if ((fearCounter -= seconds) <= 0 || Degrees(Forward, -ToHook) < 5) setSwim(); }

    void actionAttract(float seconds)
    {
        TurnTo(ToHook, seconds);
        if (ToHook.Length() > Arrived) owner.position += Forward * nowSpeed * seconds;
        else
        {
            setNearHook();
            fishSys.reportAddNearFishes(this);
        }
    }

    void actionNearHook(float seconds)
    {
        Wander(seconds, 0.5f, 2);
        Turn(seconds);
    }

    void actionEatBait(float seconds)
    {
        // With baitTime 5, the sixth nibble takes the counter from 0 to -1, and the fish gives up
        // the next time this runs.
        if (baitCounter < 0)
        {
            fishSys.removeNearFishes(this);
            StartRoutine(releaseFromNearHook());
            // Also refills baitCounter, which setEatBait does not do; left at -1, it would end the
            // next bait at once.
            setFear();
            return;
        }
        if (currentHP <= 0)
        {
            fishSys.fishPicked(this);
            setDead();
            return;
        }
        if (hpTxt is not null) hpTxt.text = $"{currentHP:00}";
        TurnTo(ToHook, seconds);
        // A quarter of a second forward and a quarter back, so about two nibbles a second.
        eatCounter += (goFwd ? 4 : -4) * seconds;
        if (eatCounter > 1)
        {
            (eatCounter, goFwd) = (1, false);
            baitCounter--;
            fishSys.hookReduceHP();
        }
        else if (eatCounter < 0) (eatCounter, goFwd) = (0, true);
        // hookReduceHP may just have removed the hook and reset this fish to swim. It must then
        // stay where it is, as hookPosition has been cleared.
        if (status == "eatBait") owner.position = Vector3.Lerp(eatStartPos, fishSys.hookPosition, eatCounter);
    }

    void actionOnHook(float seconds)
    {
        // Covers a share of the remaining way each frame, so it nears the hook ever more slowly.
        owner.position += ToHook * Math.Clamp(seconds, 0, 1);
        owner.angles += new Vector3(0, 120 * seconds, 0);
        if (currentHP > 0) return;
        setDead();
        fishSys.fishPicked(this);
    }
}
