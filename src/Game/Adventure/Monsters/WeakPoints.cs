/*
 * Lights a number of spots on a monster and waits until they are shot. Reaction draws places,
 * takes spots from the idle stack or makes new ones, and hangs them on the monster. Each hit puts
 * its spot back on the stack, and the last one needed hands successMessage to the monster's mind.
 * If failureMessage comes first, the spots go out and the mind hears nothing from here. The two
 * subclasses differ in how they draw and place the spots, and each keeps its own static stack,
 * shared by its instances.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Spots that light up on a monster: shot in time, they spoil what it is about to do.</summary>
public abstract class MonsterWeakPoints : MonsterMessageReactor
{
    public Template presenterTemplate = null!;
    public List<SceneObject> weakPointParentList = [];
    /// <summary>
    /// Both the number of spots that light up and the number of hits that make a success.
    /// </summary>
    public int weakPointNeeded;

    List<SceneObject> _weakPointPresenterList = [];
    int _hitCount;

    protected abstract Stack<SceneObject> Idle { get; }
    protected abstract string failureMessage { get; }
    protected abstract string successMessage { get; }
    /// <summary>Which of the places that are left serves next.</summary>
    protected abstract int PickAmong(int count);
    /// <summary>
    /// Runs after SetParent, so the position it gives is counted from the chosen place.
    /// </summary>
    protected abstract void Place(SceneObject point, int parent);

    /// <summary>Takes the spots away when the failure message comes.</summary>
    /// <param name="holder">Carries the table of messages.</param>
    protected void ListenForFailure(SceneObject holder)
    {
        var table = holder.GetOrAdd<MessageReactor>();
        table.RegReact(failureMessage, TurnOffAllWeakPoints);
        monster.msgReactors.Add(table);
    }

    /// <summary>Spots kept from an earlier scene are gone, or have the wrong looks.</summary>
    protected void ClearPool()
    {
        foreach (var point in Idle) if (point.IsAlive()) point.Destroy();
        Idle.Clear();
    }

    public override void Reaction() => PickPointToActive();

    void PickPointToActive()
    {
        (_weakPointPresenterList, _hitCount) = ([], 0);
        // With fewer places than spots needed nothing lights up at all, because a part of them
        // could not bring enough hits.
        if (weakPointNeeded <= 0 || weakPointParentList.Count < weakPointNeeded) return;
        var left = Enumerable.Range(0, weakPointParentList.Count).ToList();
        for (var i = 0; i < weakPointNeeded; i++)
        {
            // The draw is an index into what is left, not a place itself. From [0, 1, 2] a draw of
            // 1 gives place 1 and leaves [0, 2]; another draw of 1 then gives place 2. So no place
            // serves twice.
            var at = PickAmong(left.Count);
            var parent = left[at];
            left.RemoveAt(at);
            var point = GetOnWeakPoint();
            point.name = $"WeakPoint{i:00}";
            point.SetParent(weakPointParentList[parent]);
            Place(point, parent);
            point.SetActive(true);
            _weakPointPresenterList.Add(point);
        }
    }

    SceneObject GetOnWeakPoint()
    {
        SceneObject? point = null;
        // Spots destroyed while they lay idle are popped and dropped until a living one turns up;
        // if none does, the template makes a new one.
        while (Idle.TryPop(out var free)) if (free.IsAlive()) { point = free; break; }
        if (point is null)
        {
            point = presenterTemplate.Make();
            point.SetLayer((int)Layer.Monster);
        }
        point.GetOrAdd<ShootReactor>().React = (_, _) => OnHit(point);      // it serves whoever took it last
        return point;
    }

    void OnHit(SceneObject point)
    {
        PoolBackOneWeakPoint(point);
        // With three needed, the first two hits end here and the third goes on to report success.
        if (++_hitCount < weakPointNeeded) return;
        TurnOffAllWeakPoints();
        monster.monsterMind.toMonsterAiMessage = successMessage;
    }

    void PoolBackOneWeakPoint(SceneObject point)
    {
        _weakPointPresenterList.Remove(point);
        Idle.Push(point);
        point.SetActive(false);
        point.SetParent(null);
        point.position = default;
    }

    /// <summary>
    /// Walks over a copy, since PoolBackOneWeakPoint removes each spot from the list itself.
    /// </summary>
    void TurnOffAllWeakPoints() { foreach (var point in _weakPointPresenterList.ToArray()) PoolBackOneWeakPoint(point); }
}

public sealed class MonsterWeakPointCutSkill : MonsterWeakPoints
{
    /// <summary>
    /// Being static, it outlives a single monster. Each Setup empties it for all monsters of this
    /// kind, which then make new spots when they next need some; spots that are lit are not in it
    /// and stay.
    /// </summary>
    static readonly Stack<SceneObject> WeakPointPool = [];

    public string successCutSkillMessage = "", onSkillReleaseRecieveMessage = "";

    protected override Stack<SceneObject> Idle => WeakPointPool;
    protected override string failureMessage => onSkillReleaseRecieveMessage;
    protected override string successMessage => successCutSkillMessage;

    public override MessageReactor? Setup(cMonster theMonster)
    {
        ClearPool();
        var table = base.Setup(theMonster);
        // ListenForFailure uses monster, so it has to come after base.Setup has been given
        // theMonster.
        ListenForFailure(messageReactorTransform ?? new SceneObject("CutSkillFailReactor", owner));
        return table;
    }

    protected override int PickAmong(int count) => Chance.Next(count);
    protected override void Place(SceneObject point, int parent) => point.position = default;
}

public sealed class MonsterWeakPointSystem : MonsterWeakPoints
{
    static readonly Stack<SceneObject> WeakPointPool = [];

    public string successEndMessage = "", stopMessage = "";
    /// <summary>From the place of the same index.</summary>
    public List<Vector3> positionOffset = [];

    protected override Stack<SceneObject> Idle => WeakPointPool;
    protected override string failureMessage => stopMessage;
    protected override string successMessage => successEndMessage;

    public override MessageReactor? Setup(cMonster theMonster)
    {
        ClearPool();
        var table = base.Setup(theMonster);
        ListenForFailure(new SceneObject("WeakPoint_FailedReactor", owner));
        return table;
    }

    /// <summary>The last place only serves when it is the only one.</summary>
    protected override int PickAmong(int count) => Chance.Next(Math.Max(1, count - 1));
    protected override void Place(SceneObject point, int parent)
    {
        // A place without an offset of its own gets zero: with two offsets, the place of index 2
        // has its spot right at its origin.
        point.position = parent < positionOffset.Count ? positionOffset[parent] : default;
        point.scale = Vector3.One;
    }
}
