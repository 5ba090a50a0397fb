using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>A little light that leaves whatever paid it, and finds its way into the reward box.</summary>
public sealed class IdeaPoint : Behaviour
{
    const string Address = "IdeaPoint";
    const float Longest = 7;

    static readonly Stack<IdeaPoint> Free = [];

    public SceneObject view = null!;
    public float _speed = 19, targetBurstTime = 0.4f, _rotateAcceletation = 3;

    Vector3 currentDir;
    float _rotateSpeed;

    /// <summary>The first burst shall not wait for its lights.</summary>
    public static void Init() => VogECS_Core.Instance.WaitFor(Assets.Load<Template>(Address));
    public static void ClearPool() => Free.Clear();

    public static void BurstPoint(Vector3 burstPos, int amount)
    {
        IdeaPointDisplay.OrderIdeaPointText(burstPos, amount);
        for (var i = 0; i < amount; i++)
        {
            while (Free.TryPeek(out var gone) && !gone.IsAlive()) Free.Pop();
            if (Free.TryPop(out var known)) known.SetupIdeaPoint(burstPos);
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
        owner.worldPosition = burstPos;
        currentDir = new Vector3(Random.Shared.NextSingle() - 0.5f, Random.Shared.NextSingle() * 0.7f + 0.3f, Random.Shared.NextSingle() - 0.5f).Unit();
        _rotateSpeed = 0;
        view.SetActive(true);
        StartRoutine(FlyToBox());
    }

    IEnumerator FlyToBox()
    {
        for (var flown = 0f; flown < Longest;)
        {
            if (!AdventureHereFinalBoxController.HasInstance)
            {
                owner.Destroy();
                yield break;
            }
            var (seconds, box) = (Host.Current.delta, AdventureHereFinalBoxController.Instance.owner.worldPosition);
            flown += seconds;
            if (flown > targetBurstTime)
            {
                _rotateSpeed += seconds * _rotateAcceletation;
                currentDir = Turn(currentDir, (box + Vector3.UnitY - owner.worldPosition).Unit(), seconds * _rotateSpeed * 6);
            }
            if (Vector3.Distance(owner.worldPosition, box) < _speed * 0.1f) break;
            owner.worldPosition += currentDir * (_speed * seconds);
            yield return null;
        }
        AddressAssetFactory.Order("HitImpactFX", owner.worldPosition);
        PointEnd();
    }

    /// <summary>By at most so many radians.</summary>
    static Vector3 Turn(Vector3 from, Vector3 to, float most)
    {
        var angle = MathF.Acos(Math.Clamp(Vector3.Dot(from, to), -1, 1));
        return angle <= most || angle < 0.001f ? to : Vector3.Lerp(from, to, most / angle).Unit();
    }

    public void PointEnd()
    {
        view.SetActive(false);
        Free.Push(this);
    }
}
