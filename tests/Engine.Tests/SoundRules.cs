/*
 * Steps an audio source through game time in a headless game and checks when it counts as playing,
 * and how written sounds come by their file and their length. Start gives each test a fresh game
 * and a source with a half-second bell. End disposes the game first and then demands an empty
 * error log, so a test can still fail after its own checks have passed.
 */
using System.Xml.Linq;

namespace Streetlore.Tests;

/// <summary>Sounds start and end by the game's clock, whether anyone hears them or not.</summary>
public class SoundRules
{
    Headless _game = null!;
    AudioSource _source = null!;

    [SetUp]
    public void Start()
    {
        // The log is static, so errors from an earlier test would else count against this one.
        Log.Errors.Clear();
        _game = new();
        _source = new SceneObject("bell").Add<AudioSource>();
        _source.clip = new WrittenSound("Audio/Bell", XElement.Parse("""<effect><notes instrument="bell" seconds="0.5">C5</notes></effect>"""));
    }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }

    [Test]
    public void ADelayCountsAsPlayingAPauseDoesNot()
    {
        _source.Play(1);
        _game.Step(0.9f);
        Assert.That((_source.isPlaying, _source.time), Is.EqualTo((true, 0f)));
        // That makes 1.2 seconds in all: the delay is over and about 0.2 of the half second has
        // played.
        _game.Step(0.3f);
        _source.Pause();
        var time = _source.time;
        _game.Step(1);
        Assert.That((_source.isPlaying, _source.time > 0, _source.time), Is.EqualTo((false, true, time)));
        _source.Resume();
        Assert.That(_source.isPlaying);
        _game.Step(_source.clip!.seconds);
        Assert.That(_source.isPlaying, Is.False, "it ends by itself");
    }

    /// <summary>The power may go just after a file got its name.</summary>
    [Test]
    public void AnEmptyFileIsFilledAgain()
    {
        // A new sound each time, so that the second Prepare cannot lean on what the first object
        // remembers.
        WrittenSound Bell() => new("Audio/Bell", XElement.Parse("""<effect><tone from="440" seconds="0.1"/></effect>"""));
        var made = Bell().Prepare().Result;
        File.WriteAllText(made.File, "");
        Assert.That((Bell().Prepare().Result, new FileInfo(made.File).Length > 0), Is.EqualTo((made, true)));
    }

    /// <summary>Its samples would take tens of megabytes, for a number.</summary>
    [Test]
    public void HowLongATrackPlaysIsReadFromItsNotes()
    {
        var track = XElement.Parse("""
            <track tempo="60" form="A A A A"><voice name="lead" instrument="bell"/><section name="A"><chords>C | G</chords><lead>C5 | D5</lead></section></track>
            """);
        Sound Track() => new WrittenSound("BackgroundMusic/Walk", track);
        var before = GC.GetAllocatedBytesForCurrentThread();
        var seconds = Track().seconds;
        Assert.That(GC.GetAllocatedBytesForCurrentThread() - before, Is.LessThan(1 << 20));
        // C and G four times over make eight bars, at tempo 60 of 4 seconds each. Prepare is
        // called only here, after the memory has been measured.
        Assert.That(seconds, Is.EqualTo(Track().Prepare().Result.Seconds).Within(0.001).And.EqualTo(32).Within(0.001));
    }

    [Test]
    public void ALoopGoesOnUntilItsObjectIsSwitchedOff()
    {
        _source.loop = true;
        _source.Play();
        _game.Step(10);
        Assert.That(_source.isPlaying);
        _source.owner.SetActive(false);
        Assert.That(_source.isPlaying, Is.False);
    }

    /// <summary>A melody takes the synthesizer longer than a frame may.</summary>
    sealed class Melody(Task whenever) : Sound("Audio/Melody")
    {
        protected override (string, float) Make(string folder) => ("", Measure());
        protected override float Measure()
        {
            // Whoever asks for the length is held here until the test sets the result. If Step
            // waited for it, the test would hang, as SetResult comes after Step.
            whenever.Wait();
            return 0.5f;
        }
    }

    [Test]
    public void InAWindowNoFrameWaitsToLearnHowLongASoundIs()
    {
        var known = new TaskCompletionSource();
        _game.host.Draw = static () => { };
        _source.clip = new Melody(known.Task);
        _source.Play();
        _game.Step(2);
        Assert.That(_source.isPlaying, "until its end is known");
        known.SetResult();
        // The length is learnt outside the test's own steps, so this asks every 10 milliseconds
        // for up to 5 seconds.
        Assert.That(() =>
        {
            _game.Step(0.1f);
            return _source.isPlaying;
        }, Is.False.After(5000, 10));
    }
}
