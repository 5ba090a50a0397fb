/*
 * Checks animators, timelines, splines and walkers by writing templates, making them and stepping
 * a game without a window. Start gives each test its own game and content; End disposes of both
 * and fails the test if anything was logged. Templates report back through Notes, whose text keeps
 * the calls in order, so one string shows what was called, when and how often. Time passes only
 * through _game.Step, which takes seconds, and _game.host.Step, which takes a single frame.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>What moves by clips, timelines and curves, written in templates as artists do.</summary>
public class MotionRules
{
    Headless _game = null!;
    TestContent _content = null!;

    /// <summary>
    /// The log is shared by all tests, so it is emptied first; End would otherwise blame this test
    /// for the errors of another.
    /// </summary>
    [SetUp] public void Start() { Log.Errors.Clear(); (_game, _content) = (new(), new()); }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        _content.Dispose();
        // Comes last, so that errors logged while the game and content are disposed of count too.
        Assert.That(Log.Errors, Is.Empty);
    }

    public sealed class Notes : Behaviour
    {
        public string text = "";
        /// <summary>
        /// Templates call this by name, as in "Note(creak)"; the space after each word keeps
        /// repeated calls apart.
        /// </summary>
        public void Note(string word) => text += word + " ";
    }

    /// <summary>
    /// No way leads to "open" or "shake": a trigger with the name of a clip starts that clip by
    /// itself. The way to "walk" names no state to come from, and those without "when" are taken
    /// when their clip has ended.
    /// </summary>
    const string Chest = """
        <object>
          <Notes/>
          <Animator start="idle">
            <clips name="idle" seconds="1" loop="true" back="true"><tracks target="body" scaleTo="1 1.1 1"/></clips>
            <clips name="open" seconds="0.5">
              <tracks target="lid" rotTo="-100 0 0"/>
              <tracks target="gold" active="true" at="0.25"/>
              <events at="0.25" call="Note(creak)"/>
            </clips>
            <clips name="shake" seconds="0.2"><tracks target="body" from="0.1 0 0"/><tracks target="lid" rotTo="-20 0 0"/></clips>
            <clips name="walk" seconds="0.5" loop="true" speedBy="pace"><tracks target="body" to="0 1 0"/><events at="0.1" call="Note(step)"/></clips>
            <ways to="walk" when="Move, pace > 0.5"/>
            <ways from="walk" to="idle" when="!Move"/>
            <ways from="shake" to="idle"/>
          </Animator>
          <object id="body" pos="0 0 0"/>
          <object id="lid" pos="0 0.5 -0.3"/>
          <object id="gold" active="false"/>
        </object>
        """;

    (SceneObject, Animator) Make(string template)
    {
        var made = _content.Write(template).Make();
        return (made, made.Get<Animator>()!);
    }

    [Test]
    public void AClipMovesPartsCallsAndStaysAtItsEnd()
    {
        var (chest, animator) = Make(Chest);
        _game.Step(0.5f);
        animator.SetTrigger("open");
        // 0.2 seconds into the clip the gold is still off, since its track waits for 0.25.
        _game.Step(0.2f);
        Assert.That((animator.state, chest.Find("gold")!.active), Is.EqualTo(("open", false)));
        _game.Step(1);
        var lid = chest.Find("lid")!;
        Assert.That((lid.angles.X, lid.position, chest.Find("gold")!.active, chest.Get<Notes>()!.text),
            Is.EqualTo((-100f, new Vector3(0, 0.5f, -0.3f), true, "creak ")));
        // 1.2 seconds of a clip that lasts 0.5 make 2.4.
        Assert.That(animator.normalizedTime, Is.GreaterThan(2), "it grows on, so that others can wait for the end");
        Assert.That(chest.Find("body")!.scale.Y, Is.EqualTo(1), "what the last state moved round and round has come to rest");
    }

    /// <summary>Figures of a map that was left open for days still breathe.</summary>
    [Test]
    public void AClipThatGoesRoundForDaysStillMoves()
    {
        var (chest, animator) = Make(Chest);
        _game.Step(0.5f);
        // Ten seconds at this speed are a million seconds, over eleven days. A float of that size
        // moves in steps of 1/16 second, so a clock kept in one would stand still or jump from
        // frame to frame.
        animator.speed = 100_000;
        _game.Step(10);
        animator.speed = 1;
        var seen = new HashSet<float>();
        for (var frame = 0; frame < 60; frame++)
        {
            _game.host.Step();
            seen.Add(chest.Find("body")!.scale.Y);
        }
        // The tolerance holds for each of the three numbers, so the count must be exactly 60: no
        // two frames may show the same size.
        Assert.That((seen.Count, seen.Min(), seen.Max()), Is.EqualTo((60, 1, 1.1f)).Within(0.06f));
    }

    [Test]
    public void TriggersWaitForTheirWayAndAreUsedOnce()
    {
        var (_, animator) = Make("""
            <object><Animator start="sit">
              <clips name="sit"/><clips name="stand"/><clips name="jump" seconds="0.3"/>
              <ways from="sit" to="stand" when="up"/><ways from="stand" to="jump" when="hop"/><ways from="jump" to="stand"/>
            </Animator></object>
            """);
        animator.SetTrigger("hop");                         // nobody takes it while it sits
        _game.Step(0.5f);
        Assert.That(animator.state, Is.EqualTo("sit"));
        animator.SetTrigger("up");
        _game.host.Step();
        // "hop" was kept while no way wanted it. "up" opens the way to "stand", and from there the
        // waiting "hop" leads on at once.
        Assert.That(animator.state, Is.EqualTo("jump"), "through the one to the other in one frame");
        // The jump ends after 0.3 seconds and its way back needs no trigger. "hop" was used up, so
        // the rest of the two seconds passes standing.
        _game.Step(2);
        Assert.That(animator.state, Is.EqualTo("stand"), "it jumps once");

        animator.SetTrigger("hop");
        // Taken back before a frame has seen it, the trigger opens nothing.
        animator.ResetTrigger("hop");
        _game.Step(0.1f);
        Assert.That(animator.state, Is.EqualTo("stand"));
        // At speed 0 no way is taken, but the trigger is kept and works in the first frame that
        // moves again.
        animator.speed = 0;
        animator.SetTrigger("hop");
        _game.Step(0.1f);
        Assert.That(animator.state, Is.EqualTo("stand"), "frozen");
        animator.speed = 1;
        _game.host.Step();
        Assert.That(animator.state, Is.EqualTo("jump"), "and on");
    }

    [Test]
    public void NumbersAndSwitchesOpenWays()
    {
        var (chest, animator) = Make(Chest);
        animator.SetBool("Move", true);
        // The way asks for more than 0.5, so exactly 0.5 keeps it closed although Move is on.
        animator.SetNumber("pace", 0.5f);
        _game.Step(0.1f);
        Assert.That(animator.state, Is.EqualTo("idle"));
        animator.SetNumber("pace", 2);
        _game.Step(1);
        // "pace" is also the speed of the clip: one second at 2 goes round the half-second clip
        // four times, with one step in each round.
        Assert.That((animator.state, chest.Get<Notes>()!.text), Is.EqualTo(("walk", "step step step step ")), "twice as fast");
        animator.SetBool("Move", false);
        _game.Step(0.5f);
        // The walk had moved the body; leaving it must put the body back where the template has
        // it.
        Assert.That((animator.state, chest.Find("body")!.position), Is.EqualTo(("idle", Vector3.Zero)));
    }

    [Test]
    public void WhoIsSwitchedOnAgainBeginsAfresh()
    {
        var (chest, animator) = Make(Chest);
        animator.SetTrigger("open");
        _game.Step(1);
        // Moved by code and by no clip, so this place must outlast the new beginning, unlike the
        // lid and the gold.
        chest.position = new(3, 0, 0);
        // Still waiting when the chest is switched off; if it were kept, the state below would be
        // "shake".
        animator.SetTrigger("shake");
        chest.SetActive(false);
        chest.SetActive(true);
        _game.Step(0.1f);
        Assert.That((animator.state, chest.Find("lid")!.angles.X, chest.Find("gold")!.active, chest.position.X),
            Is.EqualTo(("idle", 0f, false, 3f)));
    }

    // ---- timelines

    /// <summary>A speech holds the timeline from its own first moment until someone clicks.</summary>
    public sealed class Speech : Behaviour
    {
        public Timeline timeline = null!;
        /// <summary>
        /// Runs while the timeline is switching this object on, so the pause comes from inside the
        /// timeline's own step.
        /// </summary>
        protected override void Enabled() => timeline.Pause();
        public void Click() => timeline.Resume();
    }

    /// <summary>
    /// The door rises from 1 to 2 seconds and the speech shows from 1.5 to 2, both within the three
    /// seconds that the last cue sets. A track finds its object by "target" or by its own name;
    /// "Markers" has no object and only calls.
    /// </summary>
    const string Play = """
        <object>
          <Notes/>
          <Timeline stopped="Note(end)">
            <tracks name="door"><moves to="0 2 0" at="1" seconds="1"/><cues at="1" trigger="open"/></tracks>
            <tracks target="speech"><shows from="1.5" to="2"/><cues at="1.5" call="Note(said)"/></tracks>
            <tracks name="Markers"><cues at="0" call="Note(start)"/><cues at="3" call="Note(last)"/></tracks>
          </Timeline>
          <object id="door"><Animator><clips name="open" seconds="0.1"/></Animator></object>
          <object id="speech"><Speech timeline=""/></object>
        </object>
        """;

    [Test]
    public void ATimelineWaitsInsideWhatItSwitchesOn()
    {
        // Gives the outer object an id and points the speech at it. The second replacement matches
        // across a line end, so it needs this source to have plain \n there.
        var scene = _content.Write(Play.Replace("timeline=\"\"", "timeline=\"stage\"")
            .Replace("<object>\n  <Notes/>", "<object id=\"stage\">\n  <Notes/>")).Make();
        var (timeline, notes, speech) = (scene.Get<Timeline>()!, scene.Get<Notes>()!, scene.Find("speech")!);
        _game.host.Step();
        Assert.That((speech.active, notes.text), Is.EqualTo((false, "start ")));
        _game.Step(5);
        // Of the five seconds only 1.5 are used. "said" is due at that same moment but waits,
        // because the speech paused the timeline first.
        Assert.That((timeline.time, timeline.isPaused, speech.active, notes.text), Is.EqualTo((1.5f, true, true, "start ")),
            "not a moment later, and nobody else was called");
        // Halfway through its move from 0 to 2.
        Assert.That((scene.Find("door")!.position.Y, scene.Find("door")!.Get<Animator>()!.state), Is.EqualTo((1f, "open")));
        speech.Get<Speech>()!.Click();
        _game.Step(0.1f);
        Assert.That(notes.text, Is.EqualTo("start said "));
        // Passes the end of the speech at 2 and the last cue at 3, after which the timeline stops
        // and calls "end".
        _game.Step(3);
        Assert.That((speech.active, notes.text, timeline.isPlaying), Is.EqualTo((false, "start said last end ", false)));

        timeline.speed = 100;                               // someone is in a hurry
        timeline.Play();
        _game.host.Step();
        // However far one fast frame reaches, the timeline stops at the moment where the speech
        // begins.
        Assert.That(timeline.time, Is.EqualTo(1.5f));
        speech.Get<Speech>()!.Click();
        // Setting the time jumps over "said" and "last", which are not called; the stop at the end
        // still is.
        timeline.time = timeline.duration;
        _game.host.Step();
        Assert.That((speech.active, notes.text), Is.EqualTo((false, "start said last end start end ")),
            "who skips something does not call for it");
    }

    [Test]
    public void TracksCanBeBoundLater()
    {
        // Nobody is called actor_3 when this is made, so the track has no target yet.
        var scene = _content.Write("""<object><Timeline playAtOnce="false"><tracks name="actor_3"><moves to="0 0 4" seconds="1"/></tracks></Timeline></object>""").Make();
        var actor = new SceneObject("actor_3");
        var timeline = scene.Get<Timeline>()!;
        timeline.Play();
        _game.Step(0.5f);
        // Bound in the middle of the move: the actor joins in and still ends at the full 4.
        timeline.tracks.Find(track => track.name == actor.name && track.target is null)!.target = actor;
        _game.Step(1);
        Assert.That(actor.position.Z, Is.EqualTo(4));
    }

    // ---- paths

    [TestCase("curve=\"straight\"", 10)]
    [TestCase("curve=\"straight\" closed=\"true\"", 17.07f)]
    [TestCase("", 10.3f)]
    public void APathKnowsItsLengthAndItsPlaces(string how, float length)
    {
        // Two legs of 5 metres make 10; closing them adds the diagonal of 7.07. The default curve
        // swings a little wider than the corner.
        var path = _content.Write($"""<object pos="0 1 0"><Spline points="0 0 0, 0 0 5, 5 0 5" {how}/></object>""").Make().Get<Spline>()!;
        Assert.Multiple(() =>
        {
            Assert.That(path.length, Is.EqualTo(length).Within(0.2f));
            // Points are in the world, so the object's height of 1 is added.
            Assert.That(path.PointAt(0), Is.EqualTo(new Vector3(0, 1, 0)));
            // This is metres along the path, not away from it: the nearest point is the corner, 5
            // metres from the start, though the asked point lies only about 2.2 from it.
            Assert.That(path.ClosestDistance(new(-1, 3, 5)), Is.EqualTo(5).Within(0.3f));
            // Past the end, Loop goes on from the start, and Reverse comes back the way it went.
            Assert.That(Vector3.Distance(path.PointAt(path.length + 1, PathEnd.Loop), path.PointAt(1)), Is.LessThan(0.001f));
            Assert.That(Vector3.Distance(path.PointAt(path.length + 1, PathEnd.Reverse), path.PointAt(path.length - 1)),
                Is.LessThan(0.001f));
            Assert.That(Vector3.Distance(path.PointAt(-1, PathEnd.Reverse), path.PointAt(1)), Is.LessThan(0.001f));
            Assert.That(Vector3.Transform(Vector3.UnitZ, path.RotationAt(2)).Z, Is.GreaterThan(0.9f));
        });
    }

    [Test]
    public void AFollowerArrivesOnceAndCanSetOffAgain()
    {
        // The cart names no path, so it follows the Spline of the object around it.
        var scene = _content.Write("""
            <object><Notes/><Spline points="0 0 0, 4 0 0" curve="straight"/>
              <object id="cart"><SplineFollower speed="2" reached="Note(there)"/></object>
            </object>
            """).Make();
        var cart = scene.Find("cart")!;
        _game.Step(1);
        Assert.That((cart.position.X, cart.Get<SplineFollower>()!.percent),
            Is.EqualTo((2f, 0.5f))
            .Using<(float, float)>((a, b) => MathF.Abs(a.Item1 - b.Item1) < 0.01f && MathF.Abs(a.Item2 - b.Item2) < 0.01f));
        // Two metres are left and take one second; the other two must not call "there" again.
        _game.Step(3);
        Assert.That((cart.position.X, scene.Get<Notes>()!.text), Is.EqualTo((4f, "there ")));
        Assert.That(cart.forward.X, Is.EqualTo(1).Within(0.001f));
        // Puts the cart at the start at once, before any frame, and lets it arrive a second time.
        cart.Get<SplineFollower>()!.Restart(0);
        Assert.That(cart.position.X, Is.Zero);
        _game.Step(3);
        Assert.That(scene.Get<Notes>()!.text, Is.EqualTo("there there "));
    }

    // ---- walking

    const string Yard = """
        <object><Notes/><PathGrid size="20 20"/>
          <object layer="14" pos="0 -0.5 0"><Collider size="30 1 30"/></object>
          <object id="wall" layer="11" pos="0 1 0"><Collider size="8 2 0.4"/></object>
          <object id="walker" pos="0 0 -4"><PathFollower maxSpeed="4" reached="Note(there)"/></object>
        </object>
        """;

    [Test]
    public void SomeoneWalksAroundAWall()
    {
        var scene = _content.Write(Yard).Make();
        var walker = scene.Find("walker")!;
        var follower = walker.Get<PathFollower>()!;
        follower.destination = new(1, 0, 4);
        var widest = 0f;
        // The limit ends the loop for a walker who never arrives; the distance below then fails.
        for (var i = 0; i < 300 && follower.isOnTheWay; i++)
        {
            _game.host.Step();
            Assert.That(MathF.Abs(walker.position.X) < 4 && MathF.Abs(walker.position.Z) < 0.2f, Is.False, "not through the wall");
            widest = MathF.Max(widest, MathF.Abs(walker.position.X));
        }
        Assert.That(Vector3.Distance(walker.position, new(1, 0, 4)), Is.LessThan(0.25f));
        // The wall ends at 4, so the detour may swing out by 1.2 metres at most.
        Assert.That((scene.Get<Notes>()!.text, widest < 5.2f), Is.EqualTo(("there ", true)));

        scene.Find("wall")!.SetActive(false);
        // The grid is scanned after the wall is off, so that the next path is found without it.
        PathGrid.Current!.Scan();
        follower.destination = new(0, 0, -4);
        widest = 0;
        while (follower.isOnTheWay)
        {
            _game.host.Step();
            widest = MathF.Max(widest, MathF.Abs(walker.position.X));
        }
        // The walk starts near x = 1 and ends at 0, so a straight one never gets much wider than
        // 1.
        Assert.That(widest, Is.LessThan(1.3f), "straight, now that the wall has gone");
    }

    [Test]
    public void WalkersStopForAPauseAndAtTheEndOfWhatCanBeReached()
    {
        var scene = _content.Write(Yard).Make();
        var follower = scene.Find("walker")!.Get<PathFollower>()!;
        // Far outside the grid, which ends at 10: the walker goes as far as it can, and that
        // counts as arriving.
        follower.destination = new(50, 0, -4);
        _game.Step(0.5f);
        var at = follower.owner.position;
        // Static, so it stops all followers and has to be switched off again here.
        PathFollower.isPaused = true;
        _game.Step(0.5f);
        Assert.That(follower.owner.position, Is.EqualTo(at));
        PathFollower.isPaused = false;
        _game.Step(5);
        Assert.That(follower.owner.position.X, Is.EqualTo(9.75f).Within(0.25f));
        Assert.That(scene.Get<Notes>()!.text, Is.EqualTo("there "));
        // The asked place lies inside the wall, whose side is at 0.2; the answer must keep clear
        // of it by at least 0.2 more.
        Assert.That(PathGrid.Current!.Nearest(new(0, 0, 0.1f), out var place) && MathF.Abs(place.Z) is > 0.4f and < 1.2f,
            "beside the wall, not in it");
    }
}
