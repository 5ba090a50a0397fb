/*
 * Plays the parts of player and system against a game without a screen, and checks what the game
 * is told of touches, keys, mouse, links, pictures and the walking position. Start makes a fresh
 * game and then takes Device.Current; the tests push input into that device and let frames pass
 * through the host or the game, as input becomes visible only with a step. End disposes of the
 * game and then demands an empty Log.Errors, so a test whose own checks pass still fails if
 * something logged an error on the way.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>What the game feels of the device that it runs on.</summary>
public class DeviceRules
{
    Headless _game = null!;
    Device _device = null!;

    [SetUp]
    public void Start()
    {
        // The list is static and outlives a test, so what an earlier one left in it would make End
        // fail here.
        Log.Errors.Clear();
        _game = new();
        _device = Device.Current;
    }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        // Comes after Dispose, so that errors logged while the game shuts down count as well.
        Assert.That(Log.Errors, Is.Empty);
    }

    /// <summary>
    /// Steps the host and writes each frame as its touches, id before phase, with a space behind. A
    /// frame without touches leaves only its space: in the middle that shows as two spaces in a
    /// row, at the end TrimEnd takes it away.
    /// </summary>
    string Phases(int frames)
    {
        var text = "";
        for (; frames > 0; frames--)
        {
            _game.host.Step();
            text += string.Join("+", _device.fingers.touches.Select(finger => $"{finger.id}{finger.phase}")) + " ";
        }
        return text.TrimEnd();
    }

    /// <summary>
    /// The text goes through FirstOfList and then LettersOf, so a plain locale has to survive the
    /// first as well. In a list in brackets the first entry wins, with or without quotes; yue
    /// counts as zh, and C names no language.
    /// </summary>
    [TestCase("en_GB.UTF-8", "en")]
    [TestCase("zh-Hant-HK", "zh")]
    [TestCase("yue-HK", "zh")]
    [TestCase("C.UTF-8", "")]
    [TestCase("(\n    \"zh-Hant-HK\",\n    \"en-HK\"\n)\n", "zh")]
    [TestCase("(\n    en,\n    zh\n)\n", "en")]
    public void EverySystemNamesItsLanguageInItsOwnWay(string told, string letters)
        => Assert.That(SystemLanguage.LettersOf(SystemLanguage.FirstOfList(told)), Is.EqualTo(letters));

    /// <summary>
    /// The third case also starts with a GLFW error and still gives false, so the prefix alone must
    /// not decide.
    /// </summary>
    [TestCase("GLFW: Error: 65543 Description: GLX: Failed to create context: GLXBadFBConfig", true)]
    [TestCase("GLFW: Error: 65542 Description: WGL: The driver does not appear to support OpenGL", true)]
    [TestCase("GLFW: Error: 65548 Description: Wayland: The platform does not support setting the window position", false)]
    [TestCase("GL: Error detected: GL_INVALID_ENUM", false)]
    public void OnlyAMissingDriverEndsTheStart(string trouble, bool ends)
        => Assert.That(Platform.IsWithoutDriver(trouble), Is.EqualTo(ends));

    [Test]
    public void ATapWithinOneFrameIsSeenForTwo()
    {
        // Both calls come before the first step, yet the frames must show Began and Ended one
        // after the other; the third frame is empty and is trimmed away.
        _device.fingers.Press(0, new(10, 10));
        _device.fingers.Release(0);
        Assert.That(Phases(3), Is.EqualTo("0Began 0Ended"));
    }

    [Test]
    public void AKeyWithinOneFrameIsDownForOne()
    {
        _device.keyboard.Press(Key.Left);
        // Steps before it looks, and a tuple is evaluated from left to right, so the two calls
        // below are the first and the second frame. Nothing releases the key: Press lasts for one
        // frame by itself, unlike Hold.
        bool IsDown()
        {
            _game.host.Step();
            return _device.keyboard.IsDown(Key.Left);
        }
        Assert.That((IsDown(), IsDown()), Is.EqualTo((true, false)));
    }

    [Test]
    public void TwoTapsWithinOneFrameAreTwo()
    {
        for (var taps = 0; taps < 2; taps++)
        {
            _device.fingers.Press(0, new(10, 10));
            _device.fingers.Release(0);
        }
        // The two spaces are a third frame without any touch. It keeps the taps apart, as both use
        // finger 0.
        Assert.That(Phases(6), Is.EqualTo("0Began 0Ended  0Began 0Ended"));
    }

    [Test]
    public void WhoLooksAwayHasLiftedAllFingers()
    {
        var told = "";
        _device.FocusChanged += on => told += on;
        _device.fingers.Press(0, default);
        _game.host.Step();
        _device.SetFocus(false);
        _device.SetFocus(true);
        // The lost focus ends the touch as Cancelled in the next frame, and the second frame is
        // empty. The handler adds each bool as text, so "FalseTrue" also proves the order and that
        // each change is told once.
        Assert.That((Phases(2), told), Is.EqualTo(("0Cancelled", "FalseTrue")));
    }

    [TestCase("https://example.org/a b?c=d", true)]
    [TestCase("mailto:someone@example.org", true)]
    [TestCase("purse://pay/1", true)]                       // a known app
    [TestCase("other://pay/1", false)]
    [TestCase("file:///etc/passwd", false)]
    [TestCase("/etc/passwd", false)]
    [TestCase("javascript:alert(1)", false)]
    [TestCase("--help", false)]
    [TestCase(null, false)]
    public void OnlyLinksThatLeadOutsideOpen(string? link, bool opens)
    {
        // Only this entry makes the purse link open; the other scheme differs from it in nothing
        // but its name.
        _device.appSchemes.Add("purse");
        // Compares the answer with the list of opened links, so a refused link must not appear
        // there either.
        Assert.That((_device.Open(link), _device.opened.Count), Is.EqualTo((opens, opens ? 1 : 0)));
    }

    [TestCase(1)]
    [TestCase(60)]                                          // a gentle swipe on a touchpad
    public void TheWheelPinches(int parts)
    {
        var mouse = new Mouse(_device);
        float first = 0, last = 0;
        var frames = 0;
        for (; frames < 120; frames++)
        {
            // One whole turn of the wheel is spread over the first frames, as 1 in a single frame
            // or as 1/60 in each of sixty. Both must pinch equally far.
            if (frames < parts) mouse.Read(new(100, 200), false, false, false, 1f / parts);
            _game.host.Step();
            mouse.Step();
            // The pinch is over as soon as there are not exactly two fingers. If they never lift,
            // the loop ends at 120, and 120 less 1 or 60 lies outside the range below.
            if (_device.fingers.touches is not [var a, var b]) break;
            last = (a.position - b.position).Length();
            if (frames == 0) first = last;
        }
        Assert.That(frames - parts, Is.InRange(2, 29), "it takes some frames, as with a hand");
        Assert.That(last / first, Is.EqualTo(1.2f).Within(0.05f));
    }

    /// <summary>Who holds something down with the left button aims with the right one.</summary>
    [Test]
    public void TheRightButtonTurnsThePhoneBelowAFingerThatRests()
    {
        var mouse = new Mouse(_device);
        // After the position come the left button, the right button, the control key and the turn
        // of the wheel.
        mouse.Read(new(100, 200), true, false, false, 0);
        _game.host.Step();
        mouse.Read(new(100, 280), true, true, false, 0);
        _game.host.Step();
        // The mouse went down by 80 while both buttons were held: the finger stays at 200 and the
        // pitch becomes -20, a quarter of a degree for each pixel.
        Assert.That((_device.fingers.touches.Single().position, _device.attitude.pitch), Is.EqualTo((new Vector2(100, 200), -20)));
        mouse.Read(new(100, 280), true, false, false, 0);
        _game.host.Step();
        Assert.That(_device.fingers.touches.Single().position.Y, Is.EqualTo(280), "and then it follows again");
    }

    [Test]
    public void ControlAddsAMirroredFinger()
    {
        var mouse = new Mouse(_device);
        mouse.Read(new(100, 200), true, false, true, 0);
        _game.host.Step();
        // The second finger is mirrored through the middle of a screen of 375 by 667: 375 - 100 =
        // 275 and 667 - 200 = 467.
        Assert.That(_device.fingers.touches.Select(finger => finger.position), Is.EqualTo(new Vector2[] { new(100, 200), new(275, 467) }));
        mouse.Read(new(100, 200), true, false, false, 0);
        Assert.That(Phases(2), Is.EqualTo("0Stationary+1Ended 0Stationary"));
    }

    [Test]
    public void TheCameraSeesWhatWasDropped()
    {
        // The camera gets a function and not a picture, so it can notice later that another photo
        // has become the first.
        var camera = new PictureCamera(() => _device.Photos().FirstOrDefault());
        _device.cameras.Add(camera);
        camera.Start();
        _game.Step(0.2f);
        Assert.That(camera.frame, Is.Null, "there is no picture yet");
        _game.Screenshot(Path.Combine(_device.dataFolder, "drop.png"));
        _device.SavePhoto(File.ReadAllBytes(Path.Combine(_device.dataFolder, "drop.png")));
        _game.Step(1);
        Assert.That((camera.width, camera.height), Is.EqualTo((375, 667)));
        var before = camera.frame;
        _device.Drop([Path.Combine(_device.dataFolder, "drop.png"), "notes.txt"]);
        _game.Step(1);
        // The dropped file has the same bytes as the saved one, so a different frame means that it
        // was taken anew. The count of 2 shows that notes.txt was left out.
        Assert.That((camera.frame == before, _device.Photos().Count), Is.EqualTo((false, 2)));
        camera.Stop();
        Assert.That(camera.frame, Is.Null);
    }

    [Test]
    public void WhatTheGameHasSavedIsNotSeenAgain()
    {
        var lighthouse = Path.Combine(_device.photoFolder, "lighthouse.png");
        Directory.CreateDirectory(_device.photoFolder);
        File.WriteAllText(lighthouse, "");
        _device.SavePhoto([]);
        // Both are photos, but only the one that came into the folder from elsewhere is in view.
        // The files are empty, so this must be settled without reading a picture.
        Assert.That((_device.PhotoInView(), _device.Photos().Count), Is.EqualTo((lighthouse, 2)));
    }

    [Test]
    public void WhatWasPutAwayComesBackWhenItIsDroppedAgain()
    {
        Directory.CreateDirectory(_device.dataFolder);
        var (ticket, poster) = (Path.Combine(_device.dataFolder, "ticket.png"), Path.Combine(_device.dataFolder, "poster.png"));
        foreach (var picture in new[] { ticket, poster })
        {
            File.WriteAllText(picture, "");
            _device.Drop([picture]);
            Assert.That(_device.PhotoInView(), Is.EqualTo(picture));
            _device.PutAway();
            Assert.That((_device.PhotoInView(), _device.Photos()[0]), Is.EqualTo(((string?)null, picture)), "it can still be chosen");
        }
        // The ticket was put away before the poster was, so a new drop has to lift this for a
        // picture that was not the last one.
        _device.Drop([ticket]);
        Assert.That(_device.PhotoInView(), Is.EqualTo(ticket));
    }

    [Test]
    public void ARealCameraGivesItsNewestFrame()
    {
        if (!Ffmpeg.isThere) Assert.Ignore("no ffmpeg here");
        // The arguments make ffmpeg invent a moving test picture at its natural speed, so no
        // device is needed. It is 320 by 240, yet the camera has to report 640 by 480.
        var camera = new VideoCamera("-re", "-f", "lavfi", "-i", "testsrc=size=320x240:rate=30");
        _device.cameras.Add(camera);
        camera.Start();
        _game.Until(() => camera.frame is not null);
        var first = camera.frame;
        _game.Until(() => camera.frame != first);
        Assert.That((camera.width, camera.height), Is.EqualTo((640, 480)));
        camera.Stop();
    }

    [Test]
    public void ASecondStartHandsItsLinkToTheRunningGame()
    {
        // Each of the 60 characters takes three bytes in UTF-8, which makes 180 bytes for this
        // folder alone.
        var file = Path.Combine(_device.dataFolder, new string('街', 60), "links");          // as deep as players keep their things
        var received = "";
        _device.ReceiveLink("early");
        Assert.That(_device.launchLink, Is.EqualTo("early"), "nobody listens yet: as if the game had been started with it");
        _device.LinkOpened += link => received += link;
        Assert.That(LinkPost.HandOver(file, "https://example.org/a"), Is.False, "nobody runs yet");
        // The listener only posts to the host, so the link reaches the device while the game
        // steps; that is why Until has to run before received is checked.
        using (LinkPost.Listen(file, link => _game.host.Post(() => _device.ReceiveLink(link))))
        {
            Assert.That(LinkPost.Listen(file, _ => { }), Is.Null, "one game at a time");
            Assert.That(LinkPost.HandOver(file, "https://example.org/街?a=1"));
            _game.Until(() => received != "");
        }
        // The using block has ended the listening, so handing over fails again. The link called
        // early is not in received, as the handler was added after it.
        Assert.That((received, LinkPost.HandOver(file, "late")), Is.EqualTo(("https://example.org/街?a=1", false)));
    }

    sealed class FullDisk : StringWriter
    {
        /// <summary>
        /// Only this overload throws; the others still write into memory.
        /// </summary>
        public override void WriteLine(string? text) => throw new IOException("No space left on device");
    }

    [Test]
    public void WhatTheLogHasNoRoomForEndsNothing()
    {
        // Console.Error belongs to the whole process, so it is put back even if the check fails.
        var before = Console.Error;
        Console.SetError(new FullDisk());
        try { Assert.DoesNotThrow(() => Log.Warn("too much")); }
        finally { Console.SetError(before); }
    }

    [Test]
    public void ADamagedNameOfTheMachineIsMadeAnew()
    {
        var folder = Directory.CreateTempSubdirectory("device-").FullName;
        // A new device each time, so two equal ids can only come from what the first one left in
        // the folder.
        string Id() => new WindowDevice("Test") { dataFolder = folder }.id;
        var first = Id();
        Assert.That(Id(), Is.EqualTo(first));
        // A Guid as text has 36 characters too, so a check of the length alone would accept this
        // file.
        File.WriteAllText(Path.Combine(folder, "device-id"), new('\0', 36));         // a power cut leaves such files
        Assert.That(Guid.TryParse(Id(), out _));
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>Else nobody could say what is wrong, or name another folder.</summary>
    [Test, Platform(Exclude = "Win")]
    public void AHomeThatCannotBeMadeEndsNothing()
    {
        // Nothing can be created below /dev/null, as it is no folder. The constructor must neither
        // throw nor leave dataFolder without its last part.
        var home = Environment.GetEnvironmentVariable("HOME");
        Environment.SetEnvironmentVariable("HOME", "/dev/null");
        try { Assert.That(new WindowDevice("Test").dataFolder, Does.EndWith("test")); }
        finally { Environment.SetEnvironmentVariable("HOME", home); }
    }

    [Test]
    public void StartsWithoutALinkAreToldToo()
    {
        const int Impatient = 5;
        var file = Path.Combine(_device.dataFolder, "links");
        var starts = 0;
        // An empty link counts 1 and any other 100, so the sum is 5 only if all five came through
        // and stayed empty.
        using (LinkPost.Listen(file, link => starts += link == "" ? 1 : 100))
        {
            for (var i = 0; i < Impatient; i++) Assert.That(LinkPost.HandOver(file, ""));
            _game.Until(() => starts == Impatient);
        }
    }

    [Test]
    public void TheArrowKeysWalk()
    {
        _device.locator.Start();
        Assert.That(_device.locator.status, Is.EqualTo(LocatorStatus.Initializing));
        // Gives the locator time for its first fix; before that there is no place to measure from.
        _game.Step(1.1f);
        var (latitude, longitude) = (_device.locator.latitude, _device.locator.longitude);
        _device.keyboard.Hold(Key.Up, true);
        _game.Step(10);
        Assert.Multiple(() =>
        {
            // 120 metres in ten seconds are a pace of 12 metres a second.
            Assert.That((_device.locator.latitude - latitude) * Locator.MetresPerDegree, Is.EqualTo(120).Within(2), "as fast as to where one points");
            Assert.That(_device.locator.longitude, Is.EqualTo(longitude).Within(1e-9));
        });
    }

    [Test]
    public void WhoHasSetOutArrivesUnlessAKeyLeadsAnotherWay()
    {
        const double Metre = 1 / Locator.MetresPerDegree;
        var locator = _device.locator;
        locator.Start();
        _game.Step(1.1f);
        // A goal to the north-west, at most 34 metres away (24 by 24): less than three seconds at
        // 12 metres a second, so the four below are enough.
        var (north, east) = (locator.latitude + 24 * Metre, locator.longitude - 24 * Metre);
        locator.GoTo((north, east));
        _game.Step(4);
        Assert.That((locator.latitude, locator.longitude), Is.EqualTo((north, east)).Within(Metre));
        locator.GoTo((north + 50 * Metre, east));
        // The key leads away from the new goal in the north. One second of it must cancel the goal
        // for good: after the release the place no longer changes.
        _device.keyboard.Hold(Key.Down, true);
        _game.Step(1);
        _device.keyboard.Hold(Key.Down, false);
        var here = locator.latitude;
        _game.Step(1);
        Assert.That(locator.latitude, Is.EqualTo(here).And.LessThan(north));
    }

    /// <summary>Maps would be endless at the poles, and what is no place on earth has none at all.</summary>
    [TestCase("90,0", 85, 0)]
    [TestCase("-89.99,179", -85, 179)]
    [TestCase("114.16,22.28", 22.28795, 114.16301)]
    [TestCase("22.28,1e30", 22.28795, 114.16301)]
    [TestCase("NaN,NaN", 22.28795, 114.16301)]
    public void WhoeverStartsSomewhereElseCanWalkThere(string setting, double latitude, double longitude)
    {
        var locator = _device.locator;
        // The setting is latitude, then longitude. A latitude too near to a pole is drawn back to
        // 85; with 114.16 as latitude, 1e30 as longitude or NaN the whole setting is dropped and
        // the usual start remains.
        locator.SetStart(setting);
        locator.Start();
        _game.Step(0.2f);
        Assert.That((locator.latitude, locator.longitude), Is.EqualTo((latitude, longitude)));
        _device.keyboard.Hold(Key.Right, true);
        _device.keyboard.Hold(Key.Up, true);
        _game.Step(1);
        // Near, but not the same: a pair differs as soon as one number does, so at the limit of 85
        // the way east is enough.
        Assert.That((locator.latitude, locator.longitude), Is.EqualTo((latitude, longitude)).Within(0.01).And.Not.EqualTo((latitude, longitude)));
    }

    [Test]
    public void WithoutAFixTheLocatorFails()
    {
        // Without a start there is nothing to report, and the time that otherwise brings a fix
        // brings the failure.
        _device.locator.start = null;
        _device.locator.Start();
        _game.Step(1.1f);
        Assert.That(_device.locator.status, Is.EqualTo(LocatorStatus.Failed));
    }
}
