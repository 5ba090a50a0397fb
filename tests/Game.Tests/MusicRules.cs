/*
 * Checks background music, sound effects and the sky that changes with the hour. Before each test
 * a SoundManager is put on a fresh services object; its static methods are then called by bare
 * name, and the AudioSource that appears on the same object shows what is heard. Fades take game
 * time, so the tests step the game between a call and its effect. The sky tests also replace the
 * clock, because the period of the day decides both the colours and the music of the map.
 */
using static Streetlore.SoundManager;

namespace Streetlore.Tests;

public class MusicRules : GameTest
{
    /// <summary>
    /// Set before each test by Start, which is why null is allowed here.
    /// </summary>
    SceneObject _services = null!;

    [SetUp]
    public void Start()
    {
        _services = new SceneObject("services");
        _services.Add<SoundManager>();
        // One frame lets the manager start before it is used.
        game.host.Step();
    }

    /// <summary>
    /// Looked up at each use, because the source does not exist until the first track is played.
    /// Before that it is null, and Playing must not be asked.
    /// </summary>
    AudioSource Music => _services.Get<AudioSource>()!;
    /// <summary>
    /// The last piece of the clip's address, or an empty string while nothing is playing.
    /// </summary>
    string Playing => Music.isPlaying ? Music.clip!.address.Split('/')[^1] : "";

    [Test]
    public void OneTrackFadesBeforeTheNext()
    {
        PlayBgm(BgmType.MySound);
        Assert.That(_services.Get<AudioSource>(), Is.Null, "it has no track of its own");
        // With nothing to fade out, the first track begins at once and at full volume.
        PlayBgm(BgmType.Landing);
        Assert.That((Playing, Music.volume), Is.EqualTo(("Landing", 1f)));
        game.Step(0.5f);
        PlayBgm(BgmType.Mission);
        // Half a second into a fade of about one second: the old track is still heard, but lower.
        // The next 0.6 carry it past the end, and the new one starts at full volume.
        game.Step(0.5f);
        Assert.That((Playing, Music.volume < 1), Is.EqualTo(("Landing", true)));
        game.Step(0.6f);
        Assert.That((Playing, Music.volume), Is.EqualTo(("Mission", 1f)));
        PlayBgm(BgmType.Mission);
        game.Step(0.5f);
        Assert.That(Music.time, Is.GreaterThan(0.4f), "who asks for what plays does not start it anew");
        // Without a fade the silence is immediate, and so is the start of the next track.
        StopBgm(false);
        Assert.That(Playing, Is.Empty);
        PlayBgm(BgmType.Mission);
        Assert.That(Playing, Is.EqualTo("Mission"));
    }

    /// <summary>
    /// Each pause needs its own resume. Resumes without a pause must not be saved up, or the pauses
    /// further down would not silence anything.
    /// </summary>
    [Test]
    public void SilenceIsCounted()
    {
        var told = 0;
        PauseBgm(() => told++);
        Assert.That(told, Is.EqualTo(1), "nothing to wait for");
        ResumeBgm();
        ResumeBgm();                                        // some resume what they never paused
        PlayBgm(BgmType.Landing);
        PauseBgm(() => told++);
        PauseBgm(() => told++);
        // The first of the two pauses waits for the fade and has not answered yet. The second
        // answers at once.
        Assert.That(told, Is.EqualTo(2), "the second finds it on its way");
        game.Step(1.1f);
        Assert.That((told, Music.isPaused), Is.EqualTo((3, true)));
        // One of two pauses is lifted, so the music has to stay paused.
        ResumeBgm();
        game.Step(0.1f);
        Assert.That(Music.isPaused, Is.True);
        var at = Music.time;
        // The last resume goes on from where the track stood and fades back to full volume.
        ResumeBgm();
        game.Step(1.1f);
        Assert.That((Playing, Music.volume, Music.time > at), Is.EqualTo(("Landing", 1f, true)));
    }

    /// <summary>However quickly places, pages, films and voices follow one another: as soon as all is quiet, it is right.</summary>
    [Test]
    public void WhateverComesWhenOneHearsWhatBelongsThere([Values(1, 2)] int seed)
    {
        // The seed makes a failing run repeatable, and way records each step for the message.
        var (dice, way, silences) = (new Random(seed), new List<string>(), 0);
        BgmType? belongs = null;
        for (var i = 0; i < 40; i++)
        {
            switch (dice.Next(7))
            {
                // One of five tracks that follow one another in the enum, beginning with DrawCard.
                case < 3: PlayBgm((belongs = BgmType.DrawCard + dice.Next(5)).Value); break;
                case 3:
                    StopBgm(fade: dice.Next(2) == 0);
                    belongs = null;
                    break;
                case 4:
                    PauseBgm();
                    silences++;
                    break;
                // Resumes only what was paused; with no pause open, a 5 or 6 does nothing.
                case > 4 when silences > 0:
                    ResumeBgm();
                    silences--;
                    break;
            }
            way.Add($"{belongs?.ToString() ?? "none"}, {silences} silences");
            // Waits of 0, 0.4 or 0.8 seconds are shorter than a fade, so the next call often comes
            // in the middle of one.
            game.Step(dice.Next(3) * 0.4f);
            if (dice.Next(4) > 0) continue;
            // Long enough for fades to finish. Only then does the last wish have to be what is
            // heard.
            game.Step(2.5f);
            var heard = _services.Get<AudioSource>() is { isPlaying: true } source ? $"{source.clip!.address} {source.volume}" : "";
            Assert.That(heard, Is.EqualTo(silences > 0 || belongs is null ? "" : $"BackgroundMusic/{belongs} 1"), string.Join("\n", way));
        }
    }

    [Test]
    public void EffectsShareTheirSources()
    {
        var first = Play2DSound("Audio/Touch")!;
        // The first source is still busy, so a second one is taken, and its volume must not touch
        // the first.
        var second = Play2DSound(first.clip, pitch: 1.5f, volume: 0.5f)!;
        Assert.That((second == first, second.volume, first.volume), Is.EqualTo((false, 0.5f, 1f)));
        // After three seconds the sound is over and its source is free to be used again.
        game.Step(3);
        Assert.That(Play2DSound("Audio/Touch"), Is.SameAs(first));
        var bell = new SceneObject("bell");
        // Sounds in space get sources on the object itself, one for each, so that they can
        // overlap.
        var rings = new[] { Play3DSound(bell, first.clip), Play3DSound(bell, first.clip) };
        Assert.That((rings[0] != rings[1], rings[0]!.spatialBlend, bell.behaviours.Count), Is.EqualTo((true, 1f, 2)));
    }

    [Test]
    public void OnlyThoseWhoAreThereHearOfAFailure()
    {
        // Makes loading fail, so no connection is needed.
        Assets.Gate = _ => throw new IOException("gone");
        SceneObject stays = new("stays"), goes = new("goes");
        var told = new List<object?>();
        foreach (var target in new[] { stays, goes })
            _services.Get<SoundManager>()!.StartRoutine(GetAudioClipFromUrl(target, "http://127.0.0.1:9/a.mp3", clip => told.Add(clip)));
        // Gone after both requests were started but before either was answered.
        goes.DestroyNow();
        game.Step(0.1f);
        // One answer, and it is null: the object that stayed learns of the failure, the other is
        // not called.
        Assert.That(told, Is.EqualTo(new object?[] { null }));
    }

    // ---- the sky over the map

    static SkyColor Until(int hour, string top, string fog = "000000")
        => new() { skyTop = top.HexToColor(), skyBot = top.HexToColor(), fog = fog.HexToColor(), endHour = hour };

    /// <summary>
    /// Each entry holds until its endHour, and the list must be in the order of the day.
    /// </summary>
    static readonly SkyColor[] Day = [Until(6, "000010", "111111"), Until(18, "0000FF", "222222"), Until(24, "000030", "333333")];

    /// <summary>
    /// The end hour still belongs to its own period, so 06:00 is 0 and 06:01 is 1, while midnight
    /// counts as the start of the day.
    /// </summary>
    [TestCase("05:59", 0)]
    [TestCase("06:00", 0)]                                  // up to its last minute
    [TestCase("06:01", 1)]
    [TestCase("23:59", 2)]
    [TestCase("00:00", 0)]
    public void EachTimeHasItsSky(string time, int period)
    {
        var sky = new SkyBallColorControl { timeColor = [.. Day] };
        Assert.That(sky.GetCurrentTimeColorIndex(DateTime.Parse(time)), Is.EqualTo(period));
    }

    [Test]
    public void TheEveningComesWithItsMusic()
    {
        // Eight hours back from 01:59:58 is 17:59:58, just before the second period ends at 18.
        _services.Add<TimeService>().Setup(new() { now = "2024-05-01T01:59:58" });          // eight hours ahead of us
        var passed = TimeSpan.Zero;
        var (clock, start) = (TimeService.clock, TimeService.clock());
        // Time now stands still except for passed, which is read at each call. Two minutes lead to
        // 18:01:58 and so into the third period.
        TimeService.clock = () => start + passed;
        try
        {
            // Colours and music belong together by their place in the two lists.
            var sky = new SkyBallColorControl { timeColor = [.. Day], timeBgm = [BgmType.MapNight, BgmType.MapDay, BgmType.MapNight] };
            var ball = new SceneObject("sky");
            ball.Add(sky);
            PlayMapBgm();
            game.Step(0.1f);
            var air = ball.Get<Daylight>()!;
            Assert.That((air.skyTop.Blue, air.fog.Red, Playing), Is.EqualTo((255, 0x22, "MapDay")));
            passed = TimeSpan.FromMinutes(2);
            sky.GetCurrentOverlayColor();                   // asking must not keep the sky from changing
            // In the middle of the change the blue is between 255 and 0x30, while the fog has not
            // begun to move.
            game.Step(3.5f);
            Assert.That((air.skyTop.Blue is > 0x30 and < 255, air.fog.Red, Playing), Is.EqualTo((true, 0x22, "MapNight")),
                "on its way, the fog last of all");
            game.Step(3);
            Assert.That((air.skyTop.Blue, air.fog.Red), Is.EqualTo((0x30, 0x33)));
            PlayBgm(BgmType.Mission);
            game.Step(1.1f);
            // Seven hours after the start it is 00:59:58, the first period again. The change of
            // period must not replace music that is not the map's.
            passed = TimeSpan.FromHours(7);
            game.Step(2.5f);
            Assert.That(Playing, Is.EqualTo("Mission"), "other music stays");
        }
        finally { TimeService.clock = clock; }
    }
}
