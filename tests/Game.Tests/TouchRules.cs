/*
 * Plays fingers and a mouse wheel into a small scene and checks which touch events come out, and
 * in what order. Before each test Build sets up a camera with the TouchManager and a crate in
 * front of it, with handlers that append words to the shared string _told. A test then presses,
 * steps and lifts through game and compares the words that Take hands over, which also empties the
 * string. The later tests leave that string aside and look at the gesture trace, the movement
 * stick and the canvas hit test directly.
 */
using System.Numerics;

namespace Streetlore.Tests;

public class TouchRules : GameTest
{
    static readonly Vector2 Middle = new(187, 333);

    ClickReactObject _crate = null!;
    /// <summary>
    /// Words told since the last Take, in the order the handlers ran. Every handler adds its own
    /// trailing space.
    /// </summary>
    string _told = "";

    [SetUp]
    public void Build()
    {
        var eye = new SceneObject("eye");
        eye.Add<Camera>();
        eye.Add<TouchManager>();
        _crate = Listen(Crate("crate").Add<ClickReactObject>(), "");
        var fingers = TouchManager.Instance;
        fingers.OnTouchBegan += _ => _told += "scene.began ";
        fingers.OnTouchMovedUI += _ => _told += "any.moved ";
        fingers.OnTouchEnded += _ => _told += "scene.ended ";
        game.host.Step();
        // The first frame belongs to the set-up, so whatever it told is dropped before the test
        // begins.
        _told = "";
    }

    /// <summary>
    /// Leaves x and y at zero, where a press at Middle finds it. Two crates made here share one
    /// place, so a test that wants them to differ has to change the layer.
    /// </summary>
    SceneObject Crate(string name)
    {
        var thing = new SceneObject(name) { position = new(0, 0, 5), layer = (int)Layer.React };
        thing.Add<Collider>();
        return thing;
    }

    /// <summary>
    /// Puts name before the word as it stands, so a prefix brings its own separator: "ui." gives
    /// "ui.began" and "" gives "began". Hooking the same object twice would double its words.
    /// </summary>
    T Listen<T>(T react, string name) where T : ClickReactObject
    {
        react.OnTouchBegan += _ => _told += name + "began ";
        react.OnTouching += _ => _told += name + "touching ";
        react.OnLongPress += _ => _told += name + "long ";
        react.OnDrag += _ => _told += name + "drag ";
        react.OnTouchEnded += _ => _told += name + "ended ";
        react.OnClick += _ => _told += name + "click ";
        return react;
    }

    string Take()
    {
        var taken = _told.Trim();
        _told = "";
        return taken;
    }

    [Test]
    public void ATapClicks()
    {
        // Words are there without a Step, because game.Press and game.Lift run frames themselves.
        // Presses made on game.host.fingers need a Step after them.
        game.Press(Middle);
        Assert.That(Take(), Is.EqualTo("scene.began began touching"));
        game.Lift();
        Assert.That(Take(), Is.EqualTo("touching scene.ended ended touching click"));
        Assert.That(TouchManager.Instance.touches, Is.Empty);
    }

    [Test]
    public void HoldingIsNoClick()
    {
        game.Press(Middle);
        // First 0.29 seconds, then 0.39 in all, so the long press has to set in between the two.
        game.Step(0.29f);
        Assert.That(Take(), Does.Not.Contain("long"));
        game.Step(0.1f);
        Assert.That(Take().Split(' ').Count(word => word == "long"), Is.GreaterThan(3), "every frame anew");
        game.Lift();
        Assert.That(Take(), Does.Contain("ended").And.Not.Contain("click"));
    }

    /// <summary>
    /// What counts is the movement from frame to frame, not the distance from the start. Forty
    /// steps of one pixel end 40 pixels away, 1600 when squared, and must still be no drag; a
    /// single step of 8 gives 64 and is one.
    /// </summary>
    [TestCase(8, 1, true)]                                  // 64 square pixels in one frame
    [TestCase(1, 40, false)]                                // 40 in forty
    public void MovingIsADrag(float pixels, int frames, bool drags)
    {
        game.Press(Middle);
        for (var i = 1; i <= frames; i++)
        {
            game.host.fingers.Move(0, Middle + new Vector2(pixels * i, 0));
            game.host.Step();
        }
        Assert.That(Take().Contains("drag"), Is.EqualTo(drags));
    }

    [Test]
    public void WhatLiesOnTheCanvasComesFirst()
    {
        var panel = new SceneObject("panel", game.canvas.owner);
        panel.Add<Image>();
        game.host.Step();
        game.Tap(Middle);
        Assert.That(Take(), Is.EqualTo(""), "also what answers nothing keeps the world from the finger");
        Listen(panel.Add<ClickReactUIObject>(), "ui.");
        game.Press(Middle);
        game.host.Step();
        game.Lift();
        // No "scene." word may appear, since the canvas took the finger. any.moved is told
        // although the finger kept still.
        Assert.That(Take(), Is.EqualTo("ui.began ui.touching ui.touching any.moved ui.touching ui.ended ui.touching ui.click"));
    }

    /// <summary>Whoever closed a tip with two clicks threw what lay in the hand; on the map it was the house behind the page.</summary>
    [TestCase(true)]
    [TestCase(false)]
    public void ADoubleClickGoesNoFurtherThanItsButton(bool isSlotBehind)
    {
        if (isSlotBehind)
        {
            var slot = new SceneObject("slot", game.canvas.owner);
            slot.Add<Image>();
            // The slot tells its clicks under the same bare words as the crate, so the checks
            // below hold for both cases.
            Listen(slot.Add<ClickReactUIObject>(), "");
        }
        var page = new SceneObject("page", game.canvas.owner);
        page.Add<Image>();
        // The first click closes the page, so the second tap, at the same point, meets whatever
        // lies behind it.
        page.Add<Button>().onClick.Add(() => page.SetActive(false));
        game.host.Step();
        game.Tap(Middle);
        game.Step(0.15f);
        game.Tap(Middle);
        Assert.That(Take(), Does.Not.Contain("click"));
        game.Step(0.4f);
        game.Tap(Middle);
        Assert.That(Take(), Does.EndWith("click"), "one that comes later means it");
    }

    [Test]
    public void WhoTakesAFingerOverSilencesIt()
    {
        game.Press(Middle);
        TouchManager.Instance.touches[0].Cancel();
        // Longer than a long press needs, so a finger that still counted would tell "long" here.
        game.Step(0.5f);
        game.Lift();
        Assert.That(Take().Replace("touching", "").Trim(), Is.EqualTo("scene.began began"));
        Assert.That(TouchManager.Instance.touches, Is.Empty);
    }

    /// <summary>One notch moves its two fingers no farther than a tap.</summary>
    [Test]
    public void WhoeverZoomsPressesNothing()
    {
        Crate("stone").layer = (int)Layer.Prop;
        var mouse = new Mouse(Device.Current);
        mouse.Read(Middle + new Vector2(60, 0), false, false, false, 1);
        for (var frame = 0; frame < 30; frame++)
        {
            game.host.Step();
            mouse.Step();
            // Asked in every frame, as a press that lasted for just one of them would otherwise go
            // unnoticed.
            Assert.That(PointerRay.Pressed(out _), Is.False);
        }
        // The crate may hear that a finger began, but the gesture has to end without "ended" or a
        // click, and without leaving a touch behind.
        Assert.That(Take(), Does.Contain("began").And.Not.Contain("ended").And.Not.Contain("click"));
        Assert.That(TouchManager.Instance.touches, Is.Empty);
    }

    [Test]
    public void AFingerThatGotLostIsForgotten()
    {
        game.Press(Middle);
        // While the manager is off it misses both the lift and the new press. Afterwards it may
        // hold one touch or none, but the old one must not stay beside the new, nor keep the last
        // tap from clicking.
        TouchManager.Instance.enabled = false;              // as while another scene loads
        game.Lift();
        game.Press(Middle + new Vector2(300));
        TouchManager.Instance.enabled = true;
        game.host.Step();
        game.Lift();
        Assert.That(TouchManager.Instance.touches.Count, Is.LessThan(2));
        game.Tap(Middle);
        Assert.That(Take(), Does.EndWith("click"));
    }

    [Test]
    public void ABrokenAnswerLeavesTheOthersAlone()
    {
        _crate.OnTouchBegan += _ => throw new InvalidOperationException("oops");
        game.host.fingers.Press(0, Middle);
        game.host.fingers.Press(1, Middle + new Vector2(150));
        // Both fingers go down before this one Step, so the handler that throws and the second
        // finger fall into the same frame.
        game.host.Step();
        ExpectErrors("eye.TouchManager: what a finger did failed");
        Assert.That(TouchManager.Instance.touches.Count, Is.EqualTo(2));
    }

    [Test]
    public void AShortTapIsKnownWhileItLasts()
    {
        new sSetupGestureTrace().Excute();
        var trace = cGestureTrace.Instance;
        // Runs the frame first and the trace system after it, by hand, so the trace sees the
        // touches of that very frame.
        bool Frame() { game.host.Step(); new sGestureTrace_FPS().Excute(); return trace.IsShortTap; }
        Assert.That(Frame(), Is.False);
        game.host.fingers.Press(0, Middle);
        // The tuple is evaluated from left to right, so these are two frames in a row: a press is
        // known as a short tap from the second one on.
        Assert.That((Frame(), Frame()), Is.EqualTo((false, true)));
        game.host.fingers.Release(0);
        Assert.That((Frame(), Frame()), Is.EqualTo((true, false)), "also in the frame in which it lifts");
        game.host.fingers.Press(0, Middle);
        // With the Frame in the check this makes fourteen frames of rest, after which it is
        // neither a short tap nor a tap.
        for (var frames = 0; frames < 13; frames++) Frame();
        Assert.That((Frame(), trace.IsTap), Is.EqualTo((false, false)), "a finger that rests means something else");
        game.host.fingers.Release(0);
        Assert.That((Frame(), Frame()), Is.EqualTo((false, false)));
        game.host.fingers.Press(0, Middle);
        Frame();
        game.host.fingers.Release(0);
        // A single frame of half a second: too long for IsShortTap, while IsTap still holds.
        game.host.Step(0.5f);
        new sGestureTrace_FPS().Excute();
        Assert.That((trace.IsShortTap, trace.IsTap), Is.EqualTo((false, true)), "a slow machine makes no tap slow");
        Frame();
        game.host.fingers.Press(0, Middle);
        Frame();
        game.host.fingers.Move(0, Middle + new Vector2(19, 0));
        Assert.That(Frame(), Is.False, "a twentieth of the width is a drag");
    }

    [Test]
    public void TheStickTrailsBehindTheThumb()
    {
        var stick = new SceneObject("stick").Add<TouchHandler>();
        game.Press(new(300, 100), finger: 7);
        Assert.That(stick.leftTouch.IsUsing, Is.False, "only on the left half");
        game.Press(new(50, 100));
        game.Press(new(20, 20), finger: 1);
        game.host.fingers.Move(0, new(146, 100));           // an inch
        game.host.Step();
        // The finger went from 50 to 146, which is 96 pixels. The centre follows and stays 0.4 of
        // an inch behind: 146 - 38.4 = 107.6.
        Assert.That(stick.leftTouch.InitPos.X, Is.EqualTo(146 - 0.4f * 96).Within(0.01));
        Assert.That(stick.leftTouch.GetMoveDirection(), Is.EqualTo(Vector2.UnitX));
        game.Lift();
        game.Step(0.05f);
        Assert.That(stick.leftTouch.GetTouchPos(), Is.EqualTo(new Vector2(20, 20)), "now the other one has it");
    }

    [TestCase("Card_World")]
    [TestCase("DamageDisplay")]
    [TestCase("IdeaPointDisplay")]
    [TestCase("ScoreText")]
    [TestCase("BasketballScoreDisplay")]
    [TestCase("PerfectFX")]
    [TestCase("ExcellentFX")]
    [TestCase("MonsterUI")]
    [TestCase("TargetBar")]
    [TestCase("TimedStar")]
    [TestCase("WeakSpot")]
    [TestCase("WeakHere")]
    [TestCase("SootyWok")]
    [TestCase("PlanterPot")]
    [TestCase("Chest")]                                     // "tap to open"
    public void WhatFloatsOverAThingLetsTapsThrough(string address)
    {
        var floating = Content.Current[address].Make();
        floating.position = new(0, 0, 2);
        floating.Get<AddressAsset>()?.Active(address);
        game.Step(0.1f);
        // A grid of 38 by 67 points, 10 pixels apart, from (0, 0) to (370, 660). The object floats
        // at depth 2, nearer than the crate at 5.
        var points = from x in Enumerable.Range(0, 38) from y in Enumerable.Range(0, 67) select new Vector2(x, y) * 10;
        Assert.That(points.Select(TouchManager.GetPointerOverUiObject), Is.All.Null);
    }
}
