/*
 * Plays real little films, made by ffmpeg in a temporary folder, in a headless game and watches
 * what the player tells and shows. Start makes the film before Content reads the folder, then puts
 * an Image and a VideoPlayer on one object and has the player's events written into _diary. The
 * tests move the clock with Step or wait with Until, and compare the diary, the time and the
 * identity of the picture's pixels. Those that need ffmpeg are ignored where it is missing; the
 * last one switches it off by itself.
 */
using System.Diagnostics;

namespace Streetlore.Tests;

/// <summary>A video shows its frames by the game's clock; where none can be played, a board says so.</summary>
public class VideoRules
{
    Headless _game = null!;
    VideoPlayer _player = null!;
    Image _screen = null!;
    string _folder = null!, _diary = "";

    [SetUp]
    public void Start()
    {
        Log.Errors.Clear();
        _folder = Directory.CreateTempSubdirectory().FullName;
        if (Ffmpeg.isThere)                                 // a second of moving bars, 64 by 48, with a hum
            using (var make = Ffmpeg.Start("ffmpeg", "-f", "lavfi", "-i", "testsrc=size=64x48:rate=30:duration=1", "-f", "lavfi", "-i", "sine=duration=1", Path.Combine(_folder, "bars.mp4"))) make.WaitForExit();
        // The result is dropped, yet it has to be made: the tests name a film just by "bars",
        // without a folder or an ending. It comes after ffmpeg is through, so that the film is
        // there.
        _ = new Content(_folder);
        _game = new();
        var board = new SceneObject("board", _game.canvas.owner);
        _screen = board.Add<Image>();
        _player = board.Add<VideoPlayer>();
        // NUnit uses one instance of this class for its tests, so the words of the last test must
        // go.
        _diary = "";
        _player.Prepared += () => _diary += "prepared ";
        _player.Ended += () => _diary += "ended ";
        _player.Failed += () => _diary += "failed ";
    }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        Directory.Delete(_folder, recursive: true);
        Assert.That(Log.Errors, Is.Empty);
    }

    [Test]
    public void ItPlaysToItsEnd()
    {
        if (!Ffmpeg.isThere) Assert.Ignore("no ffmpeg here");
        _game.Step(0.1f);
        Assert.That(_screen.color, Is.Not.EqualTo(SkiaSharp.SKColors.White), "a dark screen, no white field");
        _player.url = "bars";
        _player.Prepare();
        _game.Until(() => _player.isPrepared && _screen.picture is not null);
        Assert.That(_screen.color, Is.EqualTo(SkiaSharp.SKColors.White), "the film in its own colours");
        Assert.That((_diary, _player.width, _player.height, _player.seconds, _player.isPlaying),
            Is.EqualTo(("prepared ", 64, 48, 1f, false)));
        // A new frame is a new image object, so comparing references tells whether the film has
        // moved on.
        var first = _screen.picture!.pixels;
        _game.Step(0.5f);
        Assert.That(_screen.picture.pixels, Is.SameAs(first), "it waits for Play");
        _player.Play();
        _game.Until(() => _player.time > 0.5f);
        Assert.That(_screen.picture.pixels, Is.Not.SameAs(first));
        // Waits for whatever word comes second; the comparison after it then shows that it was
        // "ended", once, and no failure.
        _game.Until(() => _diary != "prepared ");
        Assert.That((_diary, _player.isPlaying), Is.EqualTo(("prepared ended ", false)));
    }

    /// <summary>Each one is drawn anew, and sent to the graphics card.</summary>
    [Test]
    public void AFilmOfTwelvePicturesASecondShowsNoMore()
    {
        if (!Ffmpeg.isThere) Assert.Ignore("no ffmpeg here");
        // The two maps put the sound first and the picture second, so the player must not take the
        // first stream for the picture.
        string[] slow = ["-f", "lavfi", "-i", "sine=duration=1", "-f", "lavfi", "-i", "testsrc=size=64x48:rate=12:duration=1", "-map", "0", "-map", "1"];
        using (var make = Ffmpeg.Start("ffmpeg", [.. slow, Path.Combine(_folder, "slow.mp4")])) make.WaitForExit();
        // The folder has a new film since Start, so it is read again.
        _ = new Content(_folder);
        _player.url = "slow";
        _player.Play();
        // Counts different image objects: a frame that stays for several steps of the game counts
        // once, one that is made anew without need counts again. One second at 12 a second gives
        // 12.
        HashSet<SkiaSharp.SKImage> shown = [];
        _game.Until(() =>
        {
            if (_screen.picture?.pixels is { } pixels) shown.Add(pixels);
            return _diary.Contains("ended");
        });
        Assert.That(shown, Has.Count.EqualTo(12));
    }

    [Test]
    public void ALoopGoesRoundAndASeekGoesThere()
    {
        if (!Ffmpeg.isThere) Assert.Ignore("no ffmpeg here");
        (_player.url, _player.loop) = ("bars", true);
        _player.Play();
        _game.Until(() => _player.time > 0.8f);
        // The film lasts one second and nobody seeks here, so the time can fall from 0.8 to below
        // 0.3 just by starting over.
        _game.Until(() => _player.time < 0.3f);
        _player.time = 0.7f;
        _game.Step(0.02f);
        // The diary still has its one word: neither the round nor the seek is told as an end or as
        // a new preparation.
        Assert.That((_player.time >= 0.7f, _diary), Is.EqualTo((true, "prepared ")));
    }

    [Test]
    public void WhoeverPlaysForNobodyRestsAndGoesOnWhereHeWas()
    {
        if (!Ffmpeg.isThere || !OperatingSystem.IsLinux()) Assert.Ignore("no ffmpeg here, or no way to count it");
        (_player.url, _player.loop, _player.mute) = ("bars", true, true);
        _player.Play();
        _game.Until(() => _player.time is > 0.3f and < 0.6f);
        Assert.That(Decoders(), Is.EqualTo(1));
        _game.host.Draw = () => { };                        // there is a window now, and the film isn't in it
        // Six seconds in which nobody marks the picture as seen. The decoder is a process of its
        // own, so its end is waited for and not expected at once.
        _game.Step(6);
        _game.Until(() => Decoders() == 0);
        var (time, last) = (_player.time, _player.picture.pixels);
        // The pause began between 0.3 and 0.6, so the film's time has stood still through those
        // six seconds.
        Assert.That(time, Is.InRange(0.3f, 0.7f));
        Assert.That(last, Is.Not.Null, "its last frame stays");
        _game.Until(() =>
        {
            // Does what a window would do that draws the picture: notes the current frame as the
            // one it was seen in, again and again until a new image comes.
            _player.picture.seenIn = _game.host.frame;
            return _player.picture.pixels != last;
        });
        Assert.That(_player.time, Is.InRange(time, time + 0.2f));
    }

    /// <summary>Programs that this one has started and that still run.</summary>
    static int Decoders()
    {
        static bool IsOurs(Process process)
        {
            // The line reads like "12 (ffmpeg) S 7 ...": what follows the bracket splits into an
            // empty piece, the state and the parent's number. A process in state Z has ended and
            // just waits to be collected, so it doesn't count.
            try { return File.ReadAllText($"/proc/{process.Id}/stat").Split(')')[1].Split(' ') is [_, not "Z", var parent, ..] && parent == $"{Environment.ProcessId}"; }
            catch (IOException) { return false; }           // just gone
        }
        return Process.GetProcessesByName("ffmpeg").Count(IsOurs);
    }

    [Test]
    public void AFilmIsAsLoudAsThePlayerWantsEffects()
    {
        if (!Ffmpeg.isThere) Assert.Ignore("no ffmpeg here");
        var card = new Ear();
        // The card must be in place before Play, for the film's sound to start on it.
        _game.host.device.speaker = card;
        _player.url = "bars";
        _player.Play();
        try
        {
            _game.Until(() => card.volume == 1);
            // This volume is static and would outlive the test, so the finally block sets it back
            // to 1.
            AudioSource.effectsVolume = 0.25f;
            _game.Step(0.1f);
            Assert.That(card.volume, Is.EqualTo(0.25f));
        }
        finally { AudioSource.effectsVolume = 1; }
    }

    /// <summary>A sound card that only knows how loud it was told to be.</summary>
    sealed class Ear : Speaker
    {
        /// <summary>
        /// Below zero as long as no channel has been told a volume, which keeps "not yet" apart
        /// from silence.
        /// </summary>
        public float volume = -1;
        public override Channel Start(Sound sound, bool loop) => new Listening(this);

        sealed class Listening(Ear ear) : Channel
        {
            public override bool isReady => true;
            public override void Set(float volume, float pitch, float side) => ear.volume = volume;
            public override void Seek(float seconds) { }
            public override void Pause() { }
            public override void Resume() { }
            public override void Stop() { }
        }
    }

    [Test]
    public void WithoutADecoderABoardSaysSo()
    {
        var before = Ffmpeg.isThere;
        // Static like the error output below; both get their old values back before the
        // assertions, so a failed comparison leaves nothing changed for other tests.
        Ffmpeg.isThere = false;
        var (console, log) = (Console.Error, new StringWriter());
        Console.SetError(log);
        _player.url = "bars";
        _screen.color = SkiaSharp.SKColors.Transparent;     // as a page has it that shows something else until the film is ready
        _player.Play();
        _game.Until(() => _diary != "");
        _player.Play();                                     // as on the next visit to the map
        _game.Until(() => _diary != "failed ");
        Ffmpeg.isThere = before;
        Console.SetError(console);
        Assert.That((_diary, _screen.picture?.width, _screen.color), Is.EqualTo(("failed failed ", 640f, SkiaSharp.SKColors.White)));
        // Splitting gives one piece more than there are mentions: two pieces are one mention,
        // although the film failed twice.
        Assert.That(log.ToString().Split("ffmpeg"), Has.Length.EqualTo(2), "the log says it once");
    }
}
