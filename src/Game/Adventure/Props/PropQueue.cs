/*
 * Lets walkers queue up behind a head point, serves them in turn and sends them strolling
 * afterwards. Each PropDoQueueMove registers itself with the single PropDoQueueController and goes
 * through the stages Coming, Standing and Strolling. Places count from 1 and have to stay without
 * gaps, since positions, messages and the collider depend on them. When a walker leaves, by
 * trigger or by its timer, ResetQueue renumbers the rest, moves them up and lets strollers try to
 * join.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>The head of a queue, which runs from here towards -z.</summary>
public sealed class PropDoQueueController : SingletonBehaviour<PropDoQueueController>
{
    /// <summary>What the second in the queue hears, the third, and so on.</summary>
    public List<string> otherPersonSendToPropPartMessage = [];
    public string _firstPersonSendToPropPartMessage = "FirstPerson", _notFirstPersonSendToPropPartMessage = "NotFirstPerson";
    readonly List<PropDoQueueMove> queuePeople = [];

    public int GetInQueueNum() => queuePeople.Count(one => one.IsInQueue);
    public int People => queuePeople.Count;
    internal void Register(PropDoQueueMove walker) => queuePeople.Add(walker);

    void TellPlace(PropDoQueueMove walker, string first)
    {
        // Place 1 gets the given word, place 2 the first of the list, place 3 the second. NoPlace
        // gives index -3, for which ElementAtOrDefault returns null, so nothing is sent.
        var word = walker.index == 1 ? first : otherPersonSendToPropPartMessage.ElementAtOrDefault(walker.index - 2);
        if (word.NotEmpty()) walker.MsgToProp(word);
    }

    public void JoinQueue(PropDoQueueMove walker)
    {
        TellPlace(walker, _firstPersonSendToPropPartMessage);
        walker.TriggerMove();
    }

    /// <summary>One leaves; the others move up, and somebody else may join.</summary>
    public void ResetQueue(PropDoQueueMove walker)
    {
        // Leaving comes first so that the walker no longer counts, but its index is kept until it
        // has been told about the place it gives up.
        walker.Leave();
        TellPlace(walker, _notFirstPersonSendToPropPartMessage);
        walker.index = PropDoQueueMove.NoPlace;
        queuePeople.RemoveAll(one => !one.IsAlive());
        // Closes the gap: places 2, 3 and 4 become 1, 2 and 3. This has to precede the loop below,
        // where IsBehind and new places build on these numbers.
        foreach (var (i, one) in queuePeople.Where(one => one.IsInQueue).OrderBy(one => one.index).ToList().Index()) one.index = i + 1;
        foreach (var one in queuePeople)
        {
            if (one != walker)
            {
                if (!one.IsInQueue) one.RandomToQueue();
                else if (one.IsBehind) one.TriggerMove();
            }
            TellPlace(one, _firstPersonSendToPropPartMessage);
            one.SetCollider();
        }
    }
}

/// <summary>Stands in a queue, and strolls about when it has been served.</summary>
public sealed class PropDoQueueMove : PropDoMove
{
    public const int NoPlace = -1;
    const int Coming = 0, Standing = 1, Strolling = 2;

    public Collider? collider;
    public string _triggerJoinQueue = "TriggerJoinQueue", _triggerResetQueue = "TriggerResetQueue";
    public float MAX_QUEUE_DISTANCE = 3, MAX_EXIT_TIME = 15, QUEUE_RATE = 0.3f;
    public bool firstWillExit = true;
    public List<SceneObject> fixPoints = [];
    public int startQueueStage = Strolling;

    internal int index = NoPlace;
    PropDoQueueController? propDoQueueController;
    Routine? CountExitTime;
    int _fixPointCurrentIndex;
    Vector3 _goal;

    public bool IsInQueue => startQueueStage != Strolling;
    Vector3 Head => propDoQueueController!.owner.worldPosition;
    /// <summary>
    /// Allows 0.3 of a gap as slack. With a gap of 3, place 1 lies 3 from the head and counts as
    /// behind beyond 3.9.
    /// </summary>
    internal bool IsBehind => Vector3.Distance(mover.owner.worldPosition, Head) > MAX_QUEUE_DISTANCE * (index + 0.3f);

    public override void Setup(cPropPart partComponent)
    {
        base.Setup(partComponent);
        FindController();
        // Without fix points there is nowhere to stroll to, and the two triggers are not
        // connected.
        if (fixPoints.Count == 0) return;
        Detach(fixPoints);
        Answer(_triggerJoinQueue, JoinQueue);
        Answer(_triggerResetQueue, ResetQueue);
    }

    void FindController()
    {
        if (!PropDoQueueController.HasInstance) return;
        propDoQueueController = PropDoQueueController.Instance;
        propDoQueueController.Register(this);
        startQueueStage = Coming;
        // The stage is set first, so the count includes this walker and gives its place: 1 in an
        // empty queue.
        index = propDoQueueController.GetInQueueNum();
    }

    public void JoinQueue() => propDoQueueController?.JoinQueue(this);
    public void ResetQueue() => propDoQueueController?.ResetQueue(this);
    public void Move() => TriggerMove();
    public void MsgToProp(string msg) => part.monoMessageToPart = msg;
    public void SetCollider() { if (collider is not null) collider.enabled = index == 1; }

    /// <summary>Somebody who comes up stops a little before the place, and then steps into it.</summary>
    Vector3 GetAnQueueMovePoint(float offset) => Head - new Vector3(0, 0, MAX_QUEUE_DISTANCE * index + offset);

    protected override Vector3? Target()
    {
        if (IsInQueue && propDoQueueController is null) return null;
        return _goal = startQueueStage switch
        {
            Coming => GetAnQueueMovePoint(MAX_QUEUE_DISTANCE / 3),
            Standing => GetAnQueueMovePoint(0),
            _ => GetAnFixPoint(fixPoints, ref _fixPointCurrentIndex),
        };
    }

    public override void OnMoveToTargetRandomEndPoint()
    {
        EndMove();
        switch (startQueueStage)
        {
            case Coming:
                startQueueStage = Standing;
                TriggerMove();
                break;
            case Standing when IsBehind: TriggerMove(); break;
            // The timer starts once per stay, and with firstWillExit only at place 1.
            case Standing when CountExitTime is null && (!firstWillExit || index == 1): CountExitTime = StartRoutine(ExitLater()); break;
            case Strolling when Vector3.Distance(mover.owner.worldPosition, _goal) > MAX_QUEUE_DISTANCE * 0.5f: TriggerMove(); break;
        }
    }

    IEnumerator ExitLater()
    {
        if (MAX_EXIT_TIME <= 0) yield break;
        yield return Wait.Seconds(MAX_EXIT_TIME);
        // Has to be the last step, because Leave stops this very routine.
        ResetQueue();
    }

    internal void Leave()
    {
        startQueueStage = Strolling;
        TriggerMove();
        CountExitTime?.Stop();
        CountExitTime = null;
    }

    /// <summary>The emptier the queue, the likelier. Nobody is the first to start one.</summary>
    internal void RandomToQueue()
    {
        var waiting = propDoQueueController!.GetInQueueNum();
        // Whole-number division. With six people and three waiting it gives 2, so a roll up to 0.7
        // plus 0.6 must reach 1, which is about 43 percent. With four and three it gives 1, which
        // hardly ever suffices.
        var chance = waiting == 0 ? 0 : propDoQueueController.People / waiting;
        if (Chance.Range(0f, 1 - QUEUE_RATE) + QUEUE_RATE * chance < 1) return;
        startQueueStage = Coming;
        index = propDoQueueController.GetInQueueNum();
        TriggerMove();
    }
}
