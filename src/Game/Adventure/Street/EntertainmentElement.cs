/*
 * Pays idea points for hits on a playground's elements and tells the playground what can no longer
 * be won. A graded hit enters through GetPointAndEnd, goes through one of the three virtual payers
 * to Pay, and ends in SuccessEnd, which a subclass overrides if it has to stay. The base Setup
 * enters an element in the static currentSceneElements, Leave takes it out, and
 * TakeOutAllRemainPlaygroundElement empties the list. A group hands Setup on to its elements and
 * adds up their maximums.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>A thing of a playground that pays idea points: by its base value, or more for a good and a perfect hit.</summary>
public class EntertainmentElement : Behaviour
{
    /// <summary>
    /// The order is a rule: the number of a grade picks its entry in Effects, and GetPerformance
    /// returns the same 0, 1 and 2.
    /// </summary>
    public enum Type { normal, excellent, perfect }

    static readonly string[] Effects = ["GoodFX", "ExcellentFX", "PerfectFX"];

    /// <summary>Those that go when the playground ends.</summary>
    public static readonly List<EntertainmentElement> currentSceneElements = [];

    public int _ideaPoint = 1, excellentMultiply = 1, perfectMultiply = 1;
    public SceneObject? view;
    public Type myGetPointType { get; protected set; }

    public virtual void RegisterElement() => currentSceneElements.Add(this);

    public virtual void Setup(int ideaPoint, int angle)
    {
        _ideaPoint = ideaPoint;
        owner.angles = new(0, angle, 0);
        RegisterElement();
    }

    public virtual int GetPossibleMaxPoint() => _ideaPoint * perfectMultiply;
    public void PlaygroundGetPoint(int getPoint) { if (cAdventureHerePlayground.HasInstance) cAdventureHerePlayground.Gain(getPoint); }

    public virtual void GetNormalPointAndEnd(Vector3 burstPos) => Pay(Type.normal, burstPos);
    public virtual void GetExcellentPointAndEnd(Vector3 burstPos) => Pay(Type.excellent, burstPos);
    public virtual void GetPerfectPointAndEnd(Vector3 burstPos) => Pay(Type.perfect, burstPos);

    /// <summary>
    /// With a base of 4 and multipliers 2 and 3, a normal hit is worth 4, an excellent one 8 and a
    /// perfect one 12.
    /// </summary>
    protected int Worth(Type grade)
        => _ideaPoint * (grade == Type.perfect ? perfectMultiply : grade == Type.excellent ? excellentMultiply : 1);

    void Pay(Type grade, Vector3 place)
    {
        // Once the playground has ended, nothing is paid and SuccessEnd isn't called.
        if (!cAdventureHerePlayground.HasInstance || cAdventureHerePlayground.Instance.ended) return;
        // Must come before SuccessEnd: LastingElement reads the grade there to know how much to
        // take from the possible points.
        myGetPointType = grade;
        IdeaPoint.BurstPoint(place, Worth(grade));
        PlaygroundGetPoint(Worth(grade));
        SuccessEnd();
    }

    /// <summary>Shows how good it was, and pays for it.</summary>
    protected void GetPointAndEnd(Type grade, Vector3 burstPos, Vector3? effectPos = null)
    {
        AddressAssetFactory.Order(Effects[(int)grade], effectPos ?? burstPos);
        if (grade == Type.perfect) GetPerfectPointAndEnd(burstPos);
        else if (grade == Type.excellent) GetExcellentPointAndEnd(burstPos);
        else GetNormalPointAndEnd(burstPos);
    }

    /// <summary>Pays its base value and stays for more.</summary>
    protected void PayAndStay(Vector3 place)
    {
        if (!cAdventureHerePlayground.Pay(place, _ideaPoint)) return;
        myGetPointType = Type.normal;
        AddressAssetFactory.Order("ExcellentFX", place);
    }

    void Leave()
    {
        owner.SetActive(false);
        // The whole maximum goes, whatever was really paid, since the element is leaving.
        cAdventureHerePlayground.TakeFromPossible(GetPossibleMaxPoint());
        currentSceneElements.Remove(this);
    }

    public virtual void SuccessEnd() => Leave();
    public virtual void Dead() => Leave();
    public virtual void OnPlaygroundFailed() => Leave();

    public static void TakeOutAllRemainPlaygroundElement()
    {
        // A copy is walked, because Leave removes elements from the list while the loop runs. The
        // Clear afterwards drops those no longer alive, which the loop skips.
        foreach (var element in currentSceneElements.ToArray()) if (element.IsAlive()) element.OnPlaygroundFailed();
        currentSceneElements.Clear();
    }
}

/// <summary>A game that pays again and again, and stays until the playground ends.</summary>
public abstract class LastingElement : EntertainmentElement
{
    /// <summary>
    /// Takes off only the worth of the grade just paid, and leaves the element active and listed.
    /// </summary>
    public override void SuccessEnd() => cAdventureHerePlayground.TakeFromPossible(Worth(myGetPointType));
}

/// <summary>Several things that belong together.</summary>
public sealed class PlaygroundGroup : EntertainmentElement
{
    public List<EntertainmentElement> elements = [];

    public override void Setup(int ideaPoint, int angle)
    {
        // The group turns as a whole, so its elements get angle 0. Each gets the full ideaPoint,
        // not a share, and registering is left to each element's own Setup.
        owner.angles = new(0, angle, 0);
        foreach (var element in elements) element.Setup(ideaPoint, 0);
    }

    public override int GetPossibleMaxPoint() => elements.Sum(element => element.GetPossibleMaxPoint());
}

/// <summary>Looks at the middle of the group that it belongs to.</summary>
public sealed class LookAtPlayGroup : Behaviour
{
    SceneObject? _group;
    protected override void FirstFrame() => _group = TouchManager.Above<PlaygroundGroup>(owner)?.owner;
    protected override void Frame() { if (_group.IsAlive()) owner.LookAlong(_group.worldPosition - owner.worldPosition); }
}

/// <summary>How near the middle a hit was.</summary>
public sealed class HitDistanceCheck : Behaviour
{
    public float perfectDistance, excellentDistance;

    public int GetPerformance(Vector3 hitPos)
    {
        var distance = Vector3.Distance(owner.worldPosition, hitPos);
        // Both limits are exclusive: with 0.5 and 1, a hit at 0.4 gives 2, one at exactly 0.5
        // gives 1, and one at 1 gives 0.
        return distance < perfectDistance ? 2 : distance < excellentDistance ? 1 : 0;
    }
}

/// <summary>Points for creatures that have been calmed on a playground, by the place where they came.</summary>
public sealed class AHMonsterIdeaPointSystem : SingletonBehaviour<AHMonsterIdeaPointSystem>
{
    [Record]
    public sealed class MonsterIdeaPoint
    {
        public MonsterSpawnPoint monsterSpawnPoint = null!;
        public int point = 1;
    }

    public List<MonsterIdeaPoint> monsterIdeaPoints = [];

    public void CheckMonsterDead(cMonster monster)
    {
        if (!cAdventureHerePlayground.HasInstance) return;
        // The first entry for the creature's spawn point counts; a creature from a place without
        // an entry pays nothing.
        if (monsterIdeaPoints.Find(one => one.monsterSpawnPoint.mPointID == monster.mPointId) is not { } worth) return;
        IdeaPoint.BurstPoint(monster.unit.transform!.worldPosition, worth.point);
        cAdventureHerePlayground.Gain(worth.point);
    }
}
