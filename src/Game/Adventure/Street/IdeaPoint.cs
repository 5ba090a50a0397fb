/*
 * Shows a payment as lights that fly to the reward box; the playground's sum isn't changed here.
 * BurstPoint takes each light from the static pool or instantiates a new one, SetupIdeaPoint
 * places it and starts FlyToBox, and PointEnd hides it and gives it back to the pool for a later
 * burst. Without a box, a light ends as soon as it is set up.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>A little light that leaves whatever paid it, and finds its way into the reward box.</summary>
public sealed class IdeaPoint : Behaviour
{
    const string Address = "IdeaPoint";
    const float Longest = 7, ImpactSeconds = 10;

    static readonly ScenePool<IdeaPoint> Free = new();

    public SceneObject view = null!;
    public Template? impact;
    public float _speed = 19, targetBurstTime = 0.4f, _rotateAcceletation = 3;

    Vector3 currentDir, currentPos;
    float _rotateSpeed;

    /// <summary>Loads the light beforehand: the first burst shall not wait for it.</summary>
    public static void Init() => VogECS_Core.Instance.WaitFor(Assets.Load<Template>(Address));
    public static void ClearPool() => Free.Clear();

    public static void BurstPoint(Vector3 burstPos, int amount)
    {
        IdeaPointDisplay.OrderIdeaPointText(burstPos, amount);
        for (var i = 0; i < amount; i++)
        {
            // A new light is set up only when its load completes, so it may start after the pooled
            // ones; a load that made nothing is passed over.
            if (Free.Take() is { } known) known.SetupIdeaPoint(burstPos);
            else Scenes.Instantiate(Address).Completed += load => load.made?.Get<IdeaPoint>()?.SetupIdeaPoint(burstPos);
        }
    }

    public void SetupIdeaPoint(Vector3 burstPos)
    {
        if (!AdventureHereFinalBoxController.HasInstance)
        {
            PointEnd();
            return;
        }
        owner.worldPosition = currentPos = burstPos;
        owner.worldRotation = SceneObject.Turn(new(Chance.Range(0f, 360), Chance.Range(0f, 360), Chance.Range(0f, 360)));
        var angles = SceneObject.Angles(owner.worldRotation);
        currentDir = new Vector3(Round(angles.X), Round(angles.Y), Round(angles.Z)).Unit();                 // so it always sets off upwards
        // A light from the pool still has the turning rate of its last flight.
        _rotateSpeed = 0;
        view.SetActive(true);
        StartRoutine(FlyToBox());
    }

    /// <summary>
    /// Brings an angle into the range from 0 to below 360: -90 becomes 270, so no part of the
    /// direction is negative.
    /// </summary>
    static float Round(float degrees) => (degrees % 360 + 360) % 360;

    IEnumerator FlyToBox()
    {
        var burstTime = 0f;
        for (var arrived = false; !arrived;)
        {
            // Asked anew each frame, as the box can go while the light flies; the light is then
            // destroyed, not pooled.
            if (AdventureHereFinalBoxController.Here is not { } goal)
            {
                owner.Destroy();
                yield break;
            }
            var (seconds, box) = (Host.Current.delta, goal.owner.worldPosition);
            burstTime += seconds;
            if (burstTime > targetBurstTime) TurnTo(box + Vector3.UnitY, seconds);
            // At speed 19 it arrives within 1.9 of the box, which takes in the aimed point one
            // unit above it. After 7 seconds it counts as arrived wherever it is.
            arrived = Vector3.Distance(currentPos, box) < _speed * 0.1f || burstTime > Longest;
            if (arrived) impact?.ShowAt(owner.worldPosition, ImpactSeconds, owner.worldRotation);
            owner.worldPosition = currentPos += currentDir * (_speed * seconds);
            yield return null;
        }
        PointEnd();
    }

    /// <summary>Turns towards the goal, ever more sharply.</summary>
    void TurnTo(Vector3 goal, float seconds)
    {
        // The rate grows by 3 each second, so a light that circles the goal turns ever tighter.
        _rotateSpeed += seconds * _rotateAcceletation;
        var way = (goal - owner.worldPosition).Unit();
        currentDir = Directions.RotateTowards(currentDir, way, seconds * _rotateSpeed).Unit();
        owner.LookAlong(currentDir);
    }

    public void PointEnd()
    {
        view.SetActive(false);
        Free.Keep(this);
    }
}
