/*
 * Keeps one Meeting for each pair of colliders that touch and turns it into enter, stay and exit
 * calls on their behaviours. FindMeetings first marks pairs with the current step, triggers by
 * testing overlaps and solid ones from the simulation's contacts, then decides which are over, and
 * only then tells. A told behaviour may come back into Part, so the flags on Meeting and the
 * _telling field keep a pair from ending twice or before both sides heard of it.
 */
using System.Numerics;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;

namespace Engine;

// Who touches whom, and who is told. Layers meet unless told otherwise.
partial class Physics
{
    /// <summary>
    /// isTold is set with the first news, isOver asks for an end, and isGone holds from End until
    /// Begin takes the object again.
    /// </summary>
    sealed class Meeting
    {
        public ulong key;
        public Collider a = null!, b = null!;
        public bool isTrigger, isTold, isOver, isGone;
        public int seen;                                    // the last step in which they touched
        public Vector3 point, normal;                       // where they touch, and the way from b to a
        public float speed;

        /// <summary>
        /// Point, normal and speed keep what an earlier pair left: trigger methods get only the
        /// collider, and Touch writes all three for solid pairs before they are told.
        /// </summary>
        public void Begin(ulong with, Collider one, Collider other)
        {
            (key, a, b) = (with, one, other);
            isTrigger = one.isTrigger || other.isTrigger;
            isTold = isOver = isGone = false;
            seen = 0;
        }
    }

    readonly Dictionary<ulong, Meeting> _meetings = [];
    readonly List<Meeting> _news = [];
    readonly Stack<Meeting> _past = [];                     // to be used again

    // ---- layers

    static readonly int[] Meets = [.. Enumerable.Repeat(-1, 32)];

    /// <summary>Whether things of two layers bump into each other and notice each other.</summary>
    public static void LetMeet(int a, int b, bool meet)
    {
        // Both rows change, so DoMeet answers the same whichever collider comes first. With a = 2
        // and b = 5, bit 5 of row 2 and bit 2 of row 5 change.
        Meets[a] = meet ? Meets[a] | 1 << b : Meets[a] & ~(1 << b);
        Meets[b] = meet ? Meets[b] | 1 << a : Meets[b] & ~(1 << a);
    }

    static bool DoMeet(Collider a, Collider b) => (Meets[a.owner.layer & 31] >> (b.owner.layer & 31) & 1) != 0;

    sealed class LayerFilter(Physics physics) : IBroadPhaseFilter
    {
        public bool Filter(IDynamicTreeProxy a, IDynamicTreeProxy b)
            => a is RigidBodyShape first && b is RigidBodyShape second && physics._shapes.TryGetValue(first.ShapeId, out var one)
                && physics._shapes.TryGetValue(second.ShapeId, out var other) && DoMeet(one, other);
    }

    // ---- finding

    void FindMeetings()
    {
        for (var i = 0; i < _colliders.Count; i++)
        {
            var looksOut = _groundMovedAt == _step && _colliders[i] is { isTrigger: true, body: not null };
            if (looksOut || HasMoved(_colliders[i])) FindTriggers(_colliders[i]);
        }
        foreach (var body in world.RigidBodies.Active)
            if (body.Tag is Body { kinematic: false })
                foreach (var arbiter in body.Contacts) Touch(arbiter);

        foreach (var meeting in _meetings.Values)
        {
            // A trigger pair in which neither side moved may not have been tested, so being unseen
            // proves nothing and it goes on. A solid pair last seen in step 10 ends in step 14 at
            // the earliest, and only while a side is awake, since bodies outside the active list
            // are not asked for contacts.
            if (meeting.seen != _step)
                meeting.isOver = meeting.isTrigger
                    ? HasMoved(meeting.a) || HasMoved(meeting.b)
                    : _step - meeting.seen > Settling && (IsAwake(meeting.a) || IsAwake(meeting.b));
            if (meeting.isTrigger || meeting.isOver || meeting.seen == _step) _news.Add(meeting);
        }
        // Telling waits until the walk over _meetings is done, because End removes from that
        // dictionary.
        for (var i = 0; i < _news.Count; i++) Tell(_news[i]);
        _news.Clear();
    }

    /// <summary>Steps in which something may lose touch without having left.</summary>
    const int Settling = 3;

    bool HasMoved(Collider collider) => collider.movedAt >= _step;
    static bool IsAwake(Collider collider) => collider.body is { isResting: false };

    void FindTriggers(Collider mover)
    {
        FindNear(mover.extent.box);
        foreach (var other in _near)
        {
            // Two colliders without a body compare equal here as null and are skipped, just like
            // two on one body.
            if (other == mover || mover.body == other.body || !mover.isTrigger && !other.isTrigger) continue;
            if (DoMeet(mover, other) && mover.extent.Overlaps(other.extent)) Between(mover, other).seen = _step;
        }
    }

    void Touch(Arbiter arbiter)
    {
        ref var contacts = ref arbiter.Handle.Data;
        if (contacts.UsageMask == 0) return;
        if (!_shapes.TryGetValue(contacts.Key.Key1, out var first) || !_shapes.TryGetValue(contacts.Key.Key2, out var second)) return;
        var meeting = Between(first, second);
        if (meeting.seen == _step) return;                  // the other one has told it, or another triangle of the same ground
        meeting.seen = _step;
        // Bits 4 to 7 fold onto 0 to 3: a mask of 0x20 becomes 0x22, which picks Contact1.
        var used = contacts.UsageMask | contacts.UsageMask >> 4;            // what has bounced off already counts, too
        var contact = (used & 1) != 0 ? contacts.Contact0
            : (used & 2) != 0 ? contacts.Contact1
            : (used & 4) != 0 ? contacts.Contact2
            : contacts.Contact3;
        meeting.point = arbiter.Body1.Position + contact.RelativePosition1;
        // Between may return a meeting begun in the other order, so the sign depends on which side
        // first is.
        meeting.normal = meeting.a == first ? -contact.Normal : contact.Normal;
        meeting.speed = ((first.body?.speedBefore ?? default) - (second.body?.speedBefore ?? default)).Length();
    }

    Meeting Between(Collider a, Collider b)
    {
        // The smaller number goes into the upper half, so 3 and 7 give 3 << 32 | 7 in either
        // order.
        var key = a.number < b.number ? (ulong)a.number << 32 | b.number : (ulong)b.number << 32 | a.number;
        if (_meetings.TryGetValue(key, out var meeting)) return meeting;
        if (!_past.TryPop(out meeting)) meeting = new();
        meeting.Begin(key, a, b);
        return _meetings[key] = meeting;
    }

    // ---- telling

    enum News { Enter, Stay, Exit }

    void Tell(Meeting meeting)
    {
        if (meeting.isGone) return;                         // what someone did who was told before
        var news = meeting.isOver ? News.Exit : meeting.isTold ? News.Stay : News.Enter;
        meeting.isTold = true;
        if (!meeting.isOver)
        {
            _telling = meeting;
            TellBoth(meeting, news);
            _telling = null;
        }
        // Part may have set isOver during the calls above, so it is read again and the exit
        // follows at once.
        if (meeting.isOver) End(meeting);
    }

    Meeting? _telling;

    void End(Meeting meeting)
    {
        // Removed and marked before anyone hears, so a behaviour that comes back into Part cannot
        // end it again. A pair that was never told ends silently.
        _meetings.Remove(meeting.key);
        meeting.isGone = true;
        if (meeting.isTold) TellBoth(meeting, News.Exit);
        meeting.a = meeting.b = null!;                      // they may be gone for good
        _past.Push(meeting);
    }

    /// <summary>Who is switched off or destroyed leaves everything that it touched.</summary>
    internal void Part(Collider collider)
    {
        // Collected first because End changes _meetings. An exit call may end others on this list,
        // hence the isGone test below.
        List<Meeting>? ended = null;
        foreach (var meeting in _meetings.Values)
            if (meeting.a == collider || meeting.b == collider) (ended ??= []).Add(meeting);
        if (ended is null) return;
        foreach (var meeting in ended)
            if (meeting == _telling) meeting.isOver = true; // the other one is to hear first that it came
            else if (!meeting.isGone) End(meeting);
    }

    static void TellBoth(Meeting meeting, News news)
    {
        Tell(meeting.a, news, meeting.isTrigger, new(meeting.b, meeting.point, meeting.normal, meeting.speed));
        Tell(meeting.b, news, meeting.isTrigger, new(meeting.a, meeting.point, -meeting.normal, meeting.speed));
    }

    /// <summary>Tells the behaviours on the collider's object, and on that of its body.</summary>
    static void Tell(Collider to, News news, bool isTrigger, Contact contact)
    {
        if (!to.IsAlive()) return;
        // Read before the first calls, which may change what body the collider has.
        var body = to.body;
        TellAll(to.owner, news, isTrigger, contact);
        if (body.IsAlive() && body!.owner != to.owner) TellAll(body.owner, news, isTrigger, contact);
    }

    static void TellAll(SceneObject thing, News news, bool isTrigger, Contact contact)
    {
        if (!thing.isActive) return;
        var behaviours = thing.behaviours;
        // Count is read anew each round, so a list that changes during a call does not break the
        // loop. The try sits inside it, so after a failure the next behaviour still hears.
        for (var i = 0; i < behaviours.Count; i++)
        {
            if (behaviours[i] is not { isOn: true } behaviour) continue;
            try
            {
                if (isTrigger && behaviour is ITrigger trigger)
                {
                    if (news == News.Enter) trigger.TriggerEnter(contact.collider);
                    else if (news == News.Stay) trigger.TriggerStay(contact.collider);
                    else trigger.TriggerExit(contact.collider);
                }
                else if (!isTrigger && behaviour is ICollision solid)
                {
                    if (news == News.Enter) solid.CollisionEnter(contact);
                    else if (news == News.Stay) solid.CollisionStay(contact);
                    else solid.CollisionExit(contact.collider);
                }
            }
            catch (Exception e) { Log.Error($"{behaviour.path}: {(isTrigger ? "Trigger" : "Collision")}{news} failed", e); }
        }
    }
}
