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
        Log.Errors.Clear();
        _game = new();
        _device = Device.Current;
    }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }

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

    [Test]
    public void ATapWithinOneFrameIsSeenForTwo()
    {
        _device.fingers.Press(0, new(10, 10));
        _device.fingers.Release(0);
        Assert.That(Phases(3), Is.EqualTo("0Began 0Ended"));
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
        _device.appSchemes.Add("purse");
        Assert.That((_device.Open(link), _device.opened.Count), Is.EqualTo((opens, opens ? 1 : 0)));
    }

    [Test]
    public void TheArrowKeysWalk()
    {
        _device.locator.Start();
        Assert.That(_device.locator.status, Is.EqualTo(LocatorStatus.Initializing));
        _game.Step(1.1f);
        var (latitude, longitude) = (_device.locator.latitude, _device.locator.longitude);
        _device.keyboard.Hold(Key.Up, true);
        _game.Step(10);
        Assert.Multiple(() =>
        {
            Assert.That((_device.locator.latitude - latitude) * Locator.MetresPerDegree, Is.EqualTo(30).Within(0.5));
            Assert.That(_device.locator.longitude, Is.EqualTo(longitude).Within(1e-9));
        });
    }

    [Test]
    public void WithoutAFixTheLocatorFails()
    {
        _device.locator.start = null;
        _device.locator.Start();
        _game.Step(1.1f);
        Assert.That(_device.locator.status, Is.EqualTo(LocatorStatus.Failed));
    }
}
