/*
 * Tests the scripts that give props a life of their own: creatures to catch, queues, random walks,
 * buildings that grow, pests, weak points and the sums behind flying chairs. Most tests put a
 * script on a scene object, call its Setup and then let time pass, through game.Step for the whole
 * scene or OnUpdate for one script. Say sends a word to the scripts, and they answer in
 * monoMessageToPart, which the assertions read. Random ranges are closed to a single value and
 * rates set to 0 or 100, so that chance has no part in the results.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Props that walk, hide, grow and can be caught.</summary>
public class PropScriptRules : PropTest
{
    /// <summary>
    /// The catcher below asks for a "catch" of 2, so a net of 1 is refused and one of 2 will do.
    /// </summary>
    static PickingItemData Net(int catches) => new() { itemAttributes = new() { ["catch"] = catches } };

    /// <summary>
    /// Gives the part a creature that can be caught but is not yet open to it: a test has to call
    /// TurnOnCatchable itself before a net can work.
    /// </summary>
    PropPartCatchHandler Catcher(int success, int escape = 0)
    {
        var handler = new PropPartCatchHandler { minRandomTime = 1, maxRandomTime = 1, successRate = success, successRateIncrement = 10,
            escapeRate = escape, addictionAttributeRequire = [new() { key = "catch", value = 2 }] };
        thing.Add(handler);
        // The part refers back to its handler, so that an item thrown at the part can find it.
        // Without this link just direct calls to TryCatch would reach it.
        handler.Setup(1, part);
        (part.CatchHandler, part.catchableLevel) = (handler, 1);
        return handler;
    }

    /// <summary>
    /// The size is the scale at the end: a caught creature stays shrunk at 0, one that gets free
    /// grows back to 1, whether it escapes for good or not.
    /// </summary>
    [TestCase(100, 0, "CatchSuccess", 0)]
    [TestCase(0, 0, "CatchFailed", 1)]
    [TestCase(0, 100, "CatchFailedAndEscaped", 1)]
    public void ACreatureIsCaughtOrComesBack(int success, int escape, string word, int size)
    {
        var handler = Catcher(success, escape);
        thing.position = new(1, 0, 0);
        // Each refusal has one cause of its own: first the handler is not switched on, then the
        // net is too weak. The third try meets both conditions.
        Assert.That(handler.TryCatch(Net(2), default), Is.False, "its status does not allow it yet");
        handler.TurnOnCatchable();
        Assert.That(handler.TryCatch(Net(1), default), Is.False, "the net is too weak");
        Assert.That(handler.TryCatch(Net(2), new(1, 1, 0)));
        // The part's status rules rest while the catch is under way, so no tap or timer can change
        // the status before the outcome is known.
        Assert.That(part.pausePropPartStatusMachine);
        // At 1.5 seconds the creature is in the net and no word has been given yet; at 3.5 the
        // outcome is out and the status rules run again.
        game.Step(1.5f);
        Assert.That((thing.worldScale.X < 0.01f, part.monoMessageToPart), Is.EqualTo((true, (string?)null)), "it has shrunk into the net");
        game.Step(2);
        Assert.That((part.monoMessageToPart, part.pausePropPartStatusMachine, MathF.Round(thing.worldScale.X)),
            Is.EqualTo((word, false, size)));
        // A failed catch puts the creature back where it stood and raises the chance for the next
        // try by the increment, from 0 to 10.
        if (size == 1)
            Assert.That((Vector3.Distance(thing.worldPosition, new(1, 0, 0)) < 0.01f, handler.successRate), Is.EqualTo((true, 10)));
    }

    [Test]
    public void AShyCreatureMovesOnAndAnswersOnlyNets()
    {
        var handler = Catcher(100);
        var actor = new SceneObject("actor", thing).Add<Animator>();
        // One move takes about 4 seconds: 2 of waiting, 0.5 to disappear, 1 for 4 units at speed
        // 4, and 0.5 to show up again. The animated body is a child of the thing, so it can be
        // hidden while the scripts on the thing go on.
        var shy = new CatchablePropPartTimelyPortalMove
        {
            actor = actor, traceLightPointPos = thing, viewObject = actor.owner, minTransitionTime = 2, maxTransitionTime = 2,
            disappearTime = 0.5f, performTime = 0.5f, transitionSpeed = 4,
            transitionPresentReference = Content.Current["models/items/glimmer"],
            transitionInfos = [new() { transformPosition = new(0, 0, 0) }, new() { transformPosition = new(4, 0, 0) }],
        };
        thing.Add(shy);
        shy.Setup(part);
        var start = thing.position;
        game.Step(2.6f);
        // At 2.6 seconds the body is gone and the light is travelling. Switching the handler on
        // must not open the creature to nets during that time.
        handler.TurnOnCatchable();                          // as the status does that follows on a failed catch
        Assert.That((actor.owner.active, handler.TryCatch(Net(2), default)), Is.EqualTo((false, false)), "on its way");
        // 4.3 seconds in all are past the end of the move, so the creature stands 4 units further
        // on at its full size.
        game.Step(1.7f);
        Assert.That((Vector3.Distance(thing.position, start), thing.scale.X), Is.EqualTo((4f, 1f)));
        // The rule gives a plain tap something to set off; without it, a missing status change
        // would prove nothing.
        part.CurrentPartStatus.changes.Add(new() { requirement = PropStatusChange.ChangeRequirement.ClickOnIt, toStatus = "scared" });
        part.Status["scared"] = new() { key = "scared" };
        // Tap and net are queued together and met in one run. The tap has to be passed over, and
        // the net must still start the catch.
        flagPropPartReactToItem.Raise("test", part, default);
        flagPropPartReactToItem.Raise("test", part, default, Net(2));
        Run<sPropPartReactToItem>();
        Assert.That((part.Entity.AccessComponent<flagPropPartChangeToNewStatus>(), handler.isInCatching),
            Is.EqualTo(((flagPropPartChangeToNewStatus?)null, true)));
        // Eight seconds are longer than a whole move, so a creature that was not held back by its
        // catch would have had time to set off again.
        game.Step(8);
        Assert.That((part.monoMessageToPart, actor.owner.active), Is.EqualTo(("CatchSuccess", true)), "who is caught stays");
    }

    [Test]
    public void AQueueMovesUpWhenItsHeadLeaves()
    {
        new SceneObject("counter").Add<PropDoQueueController>();
        var people = Enumerable.Range(0, 3).Select(i =>
        {
            // The bodies start in three places 3 apart, away from the queue, and each gets a prop
            // and a part of its own, so that their messages can be told apart.
            var body = new SceneObject("person" + i) { position = new(8, 0, -3 * i) };
            var (_, own) = Place(body, "person", "body");
            var mover = body.Add<PropMove>();
            // Both ways out lie at z 12, so a positive z shows that someone has left, whichever of
            // them is taken.
            var queue = new PropDoQueueMove { mover = mover, movementSpeed = 8, MAX_EXIT_TIME = 5,
                fixPoints = [new("a" + i) { position = new(12, 0, 12) }, new("b" + i) { position = new(-12, 0, 12) }] };
            body.Add(queue);
            queue.Setup(own);
            return (body, own, queue);
        }).ToList();
        // The order of joining is the order in the queue. The places are at z -3, -6 and -9, with
        // the head at -3.
        foreach (var (_, _, queue) in people) queue.JoinQueue();
        game.Step(4);
        Assert.That(people.Select(one => MathF.Round(one.body.position.Z)), Is.EqualTo(new[] { -3f, -6, -9 }));
        Assert.That(people[0].own.monoMessageToPart, Is.EqualTo("DoneMove"));
        var (head, _, leaving) = people[0];
        // Eight seconds in all outlast the waiting time of 5, so the head walks off by itself and
        // the two behind move up one place each.
        game.Step(4);
        Assert.That((leaving.IsInQueue, head.position.Z > 0), Is.EqualTo((false, true)));
        Assert.That(people.Skip(1).Select(one => MathF.Round(one.body.position.Z)), Is.EqualTo(new[] { -3f, -6 }));
    }

    [Test]
    public void AMoveThatTakesTooLongEnds()
    {
        var mover = thing.Add<PropMove>();
        // At speed 0.1 the time limit of 2 should end the walk, and not its arrival.
        var move = new PropDoRandomMove { mover = mover, movementSpeed = 0.1f, maxMovementTime = 2 };
        thing.Add(move);
        move.Setup(part);
        Say("DoMove");
        // Three updates make 1.8 seconds, short of the limit; the fourth makes 2.4. The word must
        // then come although the goal was not reached, and the mover has to stop as well.
        for (var i = 0; i < 3; i++) move.OnUpdate(0.6f);
        Assert.That(part.monoMessageToPart, Is.Null);
        move.OnUpdate(0.6f);
        Assert.That((part.monoMessageToPart, mover.isOnTheWay), Is.EqualTo(("DoneMove", false)));
    }

    [Test]
    public void SomethingIsBuiltOverManyVisits()
    {
        // Has to be in place before the first Visit, because Setup works from it. Ten points are
        // needed, a plank gives 5 and a beam 8; building and cooling down take 5 minutes each, and
        // two collections are the limit.
        prop.propBp.propData.customData = Json.Read("""
            { "propProgressiveData": { "id": "hut", "progressCompleteValue": 10, "constructMinute": 5, "cooldownMinute": 5, "collectCountMax": 2, "dialogImg": "",
              "progressiveReactions": [ { "reactionKey": "plank", "value": 5 }, { "reactionKey": "beam", "value": 8 } ],
              "progressTxt": { "zh": "還差 {{num}}", "en": "{{num}} to go" }, "finishTimeTxt": { "zh": "", "en": "" }, "constructTimeTxt": { "zh": "", "en": "" } } }
            """)!.AsDictionary();
        // Each visit is a new component on a new object, so what it knows of earlier visits can
        // come just from the saved record.
        PropComponent_Progressive Visit()
        {
            var visit = new SceneObject("visit").Add<PropComponent_Progressive>();
            visit.Setup(part);
            return visit;
        }
        // Nobody waits for real minutes: the saved date is set back instead. The prefix "hut_" is
        // the id from the data above, and both must change together.
        static void Pass(string what, int minutes) => PlayerStageRecord.CacheSaveDate("hut_" + what, DeviceClock.Now.AddMinutes(-minutes));
        // The status moves on when "msg_check" arrives, so Look asks for that first and then reads
        // it from the newest visit.
        PropComponent_Progressive.Status Look() { Say("msg_check"); return current._currentStatus; }

        current = Visit();
        Assert.That(current._currentStatus, Is.EqualTo(PropComponent_Progressive.Status.Intro));
        Say("msg_intro");
        Assert.That(Look(), Is.EqualTo(PropComponent_Progressive.Status.NotConstruct));
        // The beam leaves 10 - 8 = 2 to go. The plank makes 13, and going past the goal counts as
        // reaching it.
        Say("beam");
        Assert.That((Look(), current.GetProgressText().GetValue()), Is.EqualTo((PropComponent_Progressive.Status.NotConstruct, "2 to go")));
        Say("plank");
        Assert.That(Look(), Is.EqualTo(PropComponent_Progressive.Status.Constructing));

        // Six minutes are more than the 5 for building, so the next visit finds the work done.
        Pass("lctd", 6);
        Pass("lcd", 6);
        // The prop outlives the visit, so its signal reactors are emptied first; otherwise the old
        // component would go on answering the words meant for the new one.
        prop.partSignalReactor.Clear();
        current = Visit();
        Assert.That(current._currentStatus, Is.EqualTo(PropComponent_Progressive.Status.Constructed), "seen once, on the next visit");
        Assert.That(Look(), Is.EqualTo(PropComponent_Progressive.Status.Idle));
        Say("msg_collected");
        Assert.That(Look(), Is.EqualTo(PropComponent_Progressive.Status.Cooldown));
        // The second collection reaches the limit of two, and being complete goes before cooling
        // down, though no time has passed since the first.
        Say("msg_collected");
        Assert.That(Look(), Is.EqualTo(PropComponent_Progressive.Status.Complete), "it has given all it has");
    }

    /// <summary>
    /// The newest visit, which Look reads from. It is null until the first Visit, and has to be set
    /// again after each new one.
    /// </summary>
    PropComponent_Progressive current = null!;

    [Test]
    public void APestIsShotAway()
    {
        var (dead, bites) = (0, 0);
        var pest = new PropComponentElement_AttackNpcMonster { monsterHp = 30, atk = 4, coolDownMin = 1, coolDownCount = 0,
            damageEffectAttribute = "wet", damageEffectAmount = 0.5f };
        thing.Add(pest);
        pest.Setup(_ => dead++, atk => bites += atk);
        // 0.9 and 0.2 seconds together pass the cool-down of 1 once, so there is one bite of 4.
        pest.OnUpdate(0.9f);
        pest.OnUpdate(0.2f);
        Assert.That(bites, Is.EqualTo(4));
        // Water without any attack does no harm, however much of it there is. The charged blow
        // after it does 10 × (0.5 × 2 + 1) = 20.
        pest.Hurt(new() { itemAttributes = new() { ["wet"] = 9 } }, 0);
        pest.Hurt(new() { itemAttributes = new() { ["atk"] = 10 }, powerProperties = new() { powerLevelEffect = 0.5f } }, 2);
        Assert.That(dead, Is.Zero, "20 of 30");
        // Even without help from the water, two blows of 5 bring the 20 up to 30. The pest is dead
        // after the second at the latest, and its death may be told just once.
        pest.Hurt(new() { itemAttributes = new() { ["atk"] = 5, ["wet"] = 2 }, powerProperties = new() }, 0);
        pest.Hurt(new() { itemAttributes = new() { ["atk"] = 5 }, powerProperties = new() }, 0);
        Assert.That(dead, Is.EqualTo(1), "it dies once");
        // The object stays a while after the death is reported, but is gone within 1.6 seconds.
        game.Step(1.6f);
        Assert.That(thing.IsAlive(), Is.False);
    }

    /// <summary>Bites (b) and pests that are shot away (k), with what the part hears in the end.</summary>
    [TestCase("bbkk", "Saved")]
    [TestCase("bbb", "Die")]
    [TestCase("bbbkk", "Die", TestName = "{m}(a late rescue is none)")]
    public void AFriendIsRescuedOrRobbed(string course, string word)
    {
        // Add returns a more general type, hence the cast. With 5 hit points, one plain blow of 5
        // is a kill.
        PropComponentElement_AttackNpcMonster Pest()
            => (PropComponentElement_AttackNpcMonster)new SceneObject("pest")
            .Add(new PropComponentElement_AttackNpcMonster { monsterHp = 5, atk = 4, coolDownMin = 1, coolDownCount = 0 });
        // Three bites of 4 use up the friend's 12 points, two leave 4. Two pests mean that two
        // kills are needed to save him.
        var raid = new PropComponent_NpcAttackByMonster { npcCollider = new SceneObject("friend").Add<Collider>(),
            monsters = [Pest(), Pest()], npcMaxHp = 12, startMessage = "raid" };
        thing.Add(raid);
        raid.Setup(part);
        // Nine seconds would be plenty for bites, but the raid is hidden and still until its start
        // message comes.
        raid.OnUpdate(9);
        Assert.That((thing.active, part.monoMessageToPart), Is.EqualTo((false, (string?)null)), "they wait for their word");
        Say("raid");
        Assert.That(thing.active);
        // The bites go straight to the callback, so no clock is involved. The kills aim at index 0
        // both times, so a dead pest must leave the list for the second blow to reach the other
        // one.
        foreach (var step in course)
            if (step == 'b') raid.CallBackOnMonsterAttack(4);
            else raid.monsters[0].Hurt(new() { itemAttributes = new() { ["atk"] = 5 }, powerProperties = new() }, 0);
        // The first outcome stands: in the last case both pests die after the friend did, and the
        // word is still "Die".
        Assert.That(part.monoMessageToPart, Is.EqualTo(word));
    }

    /// <summary>
    /// The number is the time left until the next beat, one second after the last. Within 0.2 of a
    /// beat counts on either side: 0.95 left is 0.05 after one, 0.15 left is just before the next,
    /// 0.5 is neither.
    /// </summary>
    [TestCase(0.95f, true)]
    [TestCase(0.5f, false)]
    [TestCase(0.15f, true)]
    public void SomeWeakPointsHaveABeat(float before, bool counts)
    {
        static Image Ring(string name) => new SceneObject(name).OnCanvas().Add<Image>();
        var point = new ResourceDamagePoint_Dirt { TimeParent = thing, TimeBase = Ring("base"), TimeBar = Ring("bar"),
            TimeHit = Ring("hit") };
        thing.Add(point);
        point.Set(default, 0, 1, 0.2f);
        point.OnUpdate(0.05f);                              // the first beat comes at once, and is late by this much
        // Both updates add up to 1 - before, which leaves exactly that much until the next beat.
        // In the first case this step is zero.
        point.OnUpdate(0.95f - before);
        // The ring closes in from twice its size to nothing at the beat: half a second before it,
        // the scale is 1.
        Assert.That((point.IsOnTime(), point.TimeBar.owner.scale.X),
            Is.EqualTo((counts, before * 2))
            .Using<ValueTuple<bool, float>>((a, b) => a.Item1 == b.Item1 && MathF.Abs(a.Item2 - b.Item2) < 1e-4f));
    }

    [Test]
    public void ABugStaysInItsRoom()
    {
        var room = new SceneObject("room").Add(new Collider { shape = ColliderShape.Box, size = new(2, 1, 2) }) as Collider;
        var bug = new ResourceDamagePoint_Bug { _isUsingQuadraticBezier = true };
        thing.Add(bug);
        // The goal at 1.3 lies 0.3 outside the wall at 1, so the bug has to be turned back on its
        // way and ends at 1 - 0.3 = 0.7.
        bug.SetStart(2, new(-1, 0, 0), new(1.3f, 0, 0), room!, 3);
        // Forty updates of 0.05 make up the whole flight of 2 seconds. The room is checked at
        // every one, against half its size plus a little for rounding.
        for (var i = 0; i < 40; i++)
        {
            bug.OnUpdate(0.05f);
            var far = Vector3.Abs(thing.position);
            Assert.That(far is { X: <= 1.001f, Y: <= 0.501f, Z: <= 1.001f }, () => $"{far}");
        }
        Assert.That((MathF.Round(thing.position.X, 3), bug.TimeRemain()),
            Is.EqualTo((0.7f, 0f))
            .Using<ValueTuple<float, float>>((a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.01f));
    }

    /// <summary>Crackers at these heights on a chair; none lies on the ground.</summary>
    [TestCase(new[] { 1f, -1, 1, -1, 0 }, 12.5f, 0)]
    [TestCase(new[] { 1f, 1, 0, 0, 0 }, 6.25f, -50)]
    [TestCase(new float[0], 0, 0)]
    public void AChairFliesFurthestOnEvenCrackers(float[] heights, float speed, float spin)
    {
        // Five crackers give 12.5 when their heights cancel out. With two of them high up the
        // heights add up to 2: the chair spins at -50 and gets half the speed. The lift of 1 is
        // there even with no crackers.
        var (velocity, turn) = Quorvel_Controller.Blast(default, [], [.. heights.Select(height => new Vector3(0, height, 0))]);
        Assert.That((velocity, turn), Is.EqualTo((new Vector3(speed, 1, 0), new Vector3(0, 0, spin))));
    }

    /// <summary>
    /// A cracker 3.5 away leaves the lift at the 1 that is there without any; one that lies lower
    /// and nearer raises it to about 2.18.
    /// </summary>
    [TestCase(0, 3.5f, 1)]                                  // too far away to do more than push
    [TestCase(-1, 2, 2.18f)]
    public void CrackersOnTheGroundPushAway(float height, float far, float up)
    {
        // The cracker lies on the side of -x, so being pushed away means a speed towards +x.
        var (velocity, _) = Quorvel_Controller.Blast(default, [new(-far, height, 0)], []);
        Assert.That((velocity.X > 0.4f, velocity.Y),
            Is.EqualTo((true, up)).Using<ValueTuple<bool, float>>((a, b) => a.Item1 == b.Item1 && MathF.Abs(a.Item2 - b.Item2) < 0.05f));
    }

    /// <summary>
    /// Height does not count: the 12.34 along the ground gives 123 points, ten a unit with the rest
    /// cut off. With the 9 upwards included it would be about 152.
    /// </summary>
    [Test] public void FarParcelsAreWorthMore() => Assert.That(Tovik_Monster_Controller.PointsAt(new(12.34f, 9, 0)), Is.EqualTo(123));
}
