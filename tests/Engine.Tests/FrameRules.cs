/*
 * Pins down the order of a frame, the lives of routines and how far a failure reaches, by letting
 * hooks and callbacks append words to one static diary. The tests then compare the diary with the
 * words they expect. Start empties it, and some tests empty it again after their preparations, so
 * that only the frames in question are read. Steps on the host play one frame, steps on the
 * Headless game let a span of time pass.
 */
using System.Collections;

namespace Streetlore.Tests;

/// <summary>What happens when in a frame. Much of the game is silently wrong when this order is.</summary>
public class FrameRules
{
    static string _diary = "";
    Headless _game = null!;

    [SetUp]
    public void Start()
    {
        Log.Errors.Clear();
        _game = new();
        _diary = "";
    }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }

    static void Write(string what) => _diary += what + " ";

    sealed class Everything : Behaviour
    {
        protected override void FirstFrame() => Write("first");
        protected override void PhysicsStep() => Write("step");
        protected override void Frame() => Write("frame");
        protected override void LateFrame() => Write("late");
        protected override void Destroyed() => Write("gone");
    }

    [RunsFirst] sealed class Toucher : Behaviour { protected override void Frame() => Write("touch"); }
    [MovesThings] sealed class Mover : Behaviour { protected override void Frame() => Write("move"); }

    [Test]
    public void TheOrderOfAFrame()
    {
        var thing = new SceneObject("thing");
        // Added in the reverse of the expected order, so that only the attributes can put "touch"
        // before "frame" and "move" after it.
        thing.Add<Mover>();
        var all = thing.Add<Everything>();
        thing.Add<Toucher>();
        _game.host.Draw = () => Write("draw");
        _game.Step(0.1f);
        all.StartRoutine(Then(null, "routine"));
        all.StartRoutine(Then(Wait.EndOfFrame, "end"));
        all.StartRoutine(Then(Wait.PhysicsStep, "physics"));
        Assets.Load<TextFile>("nothing").Completed += _ => Write("loaded");
        _game.host.Delay(0, () => Write("delayed"));
        Tween.Run(thing, 0, 1, 0.001f, _ => { }, done: () => Write("tween"));
        // Destroy only marks the thing: its whole last frame still runs, and "gone" comes as the
        // last word.
        thing.Destroy();
        _diary = "";
        // Exactly one physics step fits into this time, hence a single "step".
        _game.host.Step(Host.PhysicsSeconds);
        Assert.That(_diary, Is.EqualTo("step physics loaded touch frame routine move tween late draw end delayed gone "));
    }

    static IEnumerator Then(object? wait, string what)
    {
        // A routine runs to its first yield inside StartRoutine, so the word comes only once the
        // wait is over.
        yield return wait;
        Write(what);
    }

    [Test]
    public void ARoutineBeginsAtOnceAndEndsWithItsObject()
    {
        var all = new SceneObject("thing").Add<Mover>();
        all.StartRoutine(Steps());
        Assert.That(_diary, Is.EqualTo("a "));
        _game.host.Step();
        Assert.That(_diary.Replace("move ", ""), Is.EqualTo("a b "));
        _game.Step(0.3f);
        Assert.That(_diary.Replace("move ", ""), Is.EqualTo("a b c "));
        all.StartRoutine(Steps());
        // The second run has already written its "a". Switched off, the object gets neither "b"
        // and "c" nor its own frames, though 0.5 s would be enough for them.
        all.owner.SetActive(false);
        _diary = "";
        _game.Step(0.5f);
        Assert.That(_diary, Is.Empty);

        static IEnumerator Steps()
        {
            Write("a");
            yield return null;
            Write("b");
            yield return Wait.Seconds(0.2f);
            Write("c");
        }
    }

    [Test]
    public void ARoutineGoesOnInTheFrameInWhichAnotherEnds()
    {
        var all = new SceneObject("thing").Add<Mover>();
        _game.host.Step();
        all.StartRoutine(Outer());
        _game.Step(0.2f);
        Assert.That(_diary.Replace("move ", ""), Is.EqualTo("outer inner same "));

        static IEnumerator Outer()
        {
            Write("outer");
            // Inner notes the number of the frame in which it ends, and Outer compares it on
            // waking: resumed one frame later, it would write "later".
            var frame = 0;
            yield return Inner(() => frame = Host.Current.frame);
            Write(frame == Host.Current.frame ? "same" : "later");
        }

        static IEnumerator Inner(Action end)
        {
            yield return Wait.Frames(3);
            Write("inner");
            end();
        }
    }

    /// <summary>
    /// Outer waits for Then, which waits 0.1 s. Stopping by the handle or by the object must
    /// silence both, so after 1 s neither word is there.
    /// </summary>
    [TestCase(true)]
    [TestCase(false)]
    public void StoppingStopsAlsoWhoWaitsAndWhatOneWaitsFor(bool all)
    {
        var thing = new SceneObject("thing").Add<Mover>();
        var routine = thing.StartRoutine(Outer());
        if (all) thing.StopRoutines();
        else routine.Stop();
        _game.Step(1);
        Assert.That(_diary.Replace("move ", ""), Is.Empty);

        static IEnumerator Outer()
        {
            yield return Then(Wait.Seconds(0.1f), "inner");
            Write("outer");
        }
    }

    sealed class Clumsy : Behaviour
    {
        protected override void Frame() => throw new InvalidOperationException("slipped");
        public void OnPress() => throw new InvalidOperationException("dropped it");
    }

    /// <summary>The log names who failed, once, and everyone else plays on.</summary>
    [Test]
    public void OneFailureStopsNobodyElse()
    {
        var room = new SceneObject("room");
        new SceneObject("clumsy", room).Add<Clumsy>();
        room.Add<Everything>();
        var button = new SceneObject("button").Add<Button>();
        button.onClick.Add(() => throw new InvalidOperationException("dropped it"));
        button.onClick.Add(() => Write("clicked"));
        _game.Step(0.1f);
        _diary = "";
        button.Click();
        _game.host.Delay(0, () => throw new InvalidOperationException("too late"));
        _game.host.Draw = () => throw new InvalidOperationException("no paint");
        _game.host.Step(0.001f);
        // The second listener is heard although the first threw. There is no "step", since 0.001 s
        // is too short to bring one on.
        Assert.That(_diary, Is.EqualTo("clicked frame late "));
        // The four are the frame, the click, the delay and the drawing; the clumsy frame counts
        // once although the game was stepped twice.
        Assert.That(Log.Errors, Has.Count.EqualTo(4).And.Contain("room/clumsy.Clumsy: Frame failed: slipped"));
        Log.Errors.Clear();
    }

    sealed class Sleeper : Behaviour
    {
        protected override void FirstFrame() => StartRoutine(Sleep());
        static IEnumerator Sleep()
        {
            yield return Wait.Seconds(1);
            Write("awake");
        }
    }

    /// <summary>Somebody has left the game open.</summary>
    [TestCase(1), TestCase(7), TestCase(60)]
    public void WhoWaitsIsNotForgottenAfterDays(int days)
    {
        // 60 days are 5,184,000 s, where neighbouring floats are 0.5 apart: a clock kept in one
        // would not move by frames of 1/60 s.
        _game.host.clock = days * 24 * 60 * 60;
        new SceneObject("sleeper").Add<Sleeper>();
        _game.host.Delay(1, () => Write("delayed"));
        _game.Step(0.4f);
        Assert.That(_diary, Is.Empty);
        _game.Step(1.2f);
        Assert.That(_diary.Split(' ', StringSplitOptions.RemoveEmptyEntries), Is.EquivalentTo(new[] { "awake", "delayed" }));
    }
}
