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

    /// <summary>The first burst shall not wait for its lights.</summary>
    public static void Init() => VogECS_Core.Instance.WaitFor(Assets.Load<Template>(Address));
    public static void ClearPool() => Free.Clear();

    public static void BurstPoint(Vector3 burstPos, int amount)
    {
        IdeaPointDisplay.OrderIdeaPointText(burstPos, amount);
        for (var i = 0; i < amount; i++)
        {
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
        _rotateSpeed = 0;
        view.SetActive(true);
        StartRoutine(FlyToBox());
    }

    static float Round(float degrees) => (degrees % 360 + 360) % 360;

    IEnumerator FlyToBox()
    {
        for (var (burstTime, arrived) = (0f, false); !arrived;)
        {
            if (!AdventureHereFinalBoxController.HasInstance)
            {
                owner.Destroy();
                yield break;
            }
            var (seconds, box) = (Host.Current.delta, AdventureHereFinalBoxController.Instance.owner.worldPosition);
            burstTime += seconds;
            if (burstTime > targetBurstTime)
            {
                _rotateSpeed += seconds * _rotateAcceletation;
                currentDir = Directions.RotateTowards(currentDir, (box + Vector3.UnitY - owner.worldPosition).Unit(), seconds * _rotateSpeed).Unit();
                owner.LookAlong(currentDir);
            }
            if (Vector3.Distance(currentPos, box) < _speed * 0.1f || burstTime > Longest)
            {
                arrived = true;
                ShowImpact();
            }
            owner.worldPosition = currentPos += currentDir * (_speed * seconds);
            yield return null;
        }
        PointEnd();
    }

    void ShowImpact()
    {
        if (impact?.Make() is not { } effect) return;
        (effect.worldPosition, effect.worldRotation) = (owner.worldPosition, owner.worldRotation);
        effect.DestroyIn(ImpactSeconds);
    }

    public void PointEnd()
    {
        view.SetActive(false);
        Free.Keep(this);
    }
}
