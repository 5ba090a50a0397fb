/*
 * Builds small scenes, draws them into a hidden window of 200 by 200 pixels and reads the colours
 * back. A test that needs pixels makes a Host, then a Window, then its eyes and boxes; window.Run
 * draws a number of frames, and InWindow, Hues or AllOf turn the outcome into letters or pixels to
 * compare. Other tests ask cameras, lamps or a Sight directly and draw nothing.
 * RenderQuality.Current, Easel.hasCard and SharedPaper.isFar are static and outlive a test, so
 * whoever sets them puts them back in a finally block.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>What cameras and materials put on the screen.</summary>
public class DrawingRules : HiddenScreen
{
    /// <summary>
    /// The width and height of the window in pixels. What stands straight before an eye is seen at
    /// 100, 100, where InWindow looks unless told otherwise.
    /// </summary>
    const int Size = 200;

    /// <summary>
    /// Returns the object and not its shape, so that tests can move, turn or tint it. Inside, new
    /// Box means the component and not this method.
    /// </summary>
    static SceneObject Box(string name, Vector3 at, SKColor color, int layer = 0)
    {
        var thing = new SceneObject(name) { position = at, layer = layer };
        thing.Add(new Box { color = color, glow = 1 });
        return thing;
    }

    /// <summary>
    /// With a camera in under, the new one becomes an overlay and joins that camera's stack;
    /// without, it draws by itself. The black background is what Hue reports as '-'.
    /// </summary>
    static Camera Eye(string name, Vector3 at, Camera? under = null)
    {
        var camera = new Camera { isOverlay = under is not null, backdrop = Backdrop.Color, background = SKColors.Black };
        new SceneObject(name) { position = at }.Add(camera);
        under?.stack.Add(camera);
        return camera;
    }

    /// <summary>A board that stands in the middle of the world.</summary>
    static Image Sign(float height = 100)
    {
        var sign = new SceneObject("sign").OnCanvas();
        (sign.rect!.sizeDelta, sign.scale) = (new(100, height), new(0.01f));
        sign.Add<Canvas>();
        return sign.Add<Image>();
    }

    /// <summary>The strongest of red, green and blue, or none in the dark.</summary>
    static char Hue(SKColor color)
        => color is { Red: < 40, Green: < 40, Blue: < 40 } ? '-' : color.Red > color.Green
            && color.Red > color.Blue ? 'r' : color.Green > color.Blue ? 'g' : 'b';

    /// <summary>
    /// Gives one letter for each column, read at half the height of the picture, whatever its size.
    /// </summary>
    static string Hues(SKImage picture, params int[] columns)
    {
        using var pixels = SKBitmap.FromImage(picture);
        return string.Concat(columns.Select(x => Hue(pixels.GetPixel(x, picture.Height / 2))));
    }

    /// <summary>What is in the window itself, not in a picture drawn for the test.</summary>
    static char InWindow(int x = Size / 2, int y = Size / 2)
    {
        using var image = OnScreen();
        return Hue(image.GetPixel(x, y));
    }

    [Test]
    public void OfLargeSceneryOnlyWhatIsInSightIsDrawn()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        var eye = Eye("main", default);
        // The balls stand one unit apart from -24 on, five units before the eye, so each look has
        // some of them in sight and others far outside.
        var row = new SceneObject("row") { position = new(-24, 0, 5) };
        row.Add(new Ball { color = SKColors.Red, glow = 1 });
        row.Add(new Copies { repeat = 49, step = new(1, 0, 0) });
        (char, int) Look(Vector3 angles)
        {
            eye.owner.angles = angles;
            // The counter adds up over frames, so it is set to zero right before the single frame
            // that is measured.
            WorldShader.triangles = 0;
            window.Run(1);
            return (InWindow(), WorldShader.triangles);
        }
        // Otherwise triangles drawn for the shadows could add to the count.
        Material.Of(row).throwsShadow = false;
        window.Run(2);
        var all = row.Get<Model>()!.meshes.triangles;
        var (ahead, beside, behind) = (Look(new(0, 1, 0)), Look(new(0, 70, 0)), Look(new(0, 180, 0)));
        Assert.That((ahead.Item1, beside.Item1, behind.Item1), Is.EqualTo(('r', 'r', '-')));
        // Less than half shows that the rest was left out, even though all the balls belong to one
        // model. Some must be above zero, else a counter that counts nothing would pass.
        Assert.That(new[] { ahead.Item2, beside.Item2, behind.Item2 }, Is.All.LessThan(all / 2).And.Some.GreaterThan(0));
    }

    [Test]
    public void WhoeverComesGoesOrChangesIsSeenInTheNextFrame()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        Eye("main", new(0, 0, -3));
        SceneObject red = new("red"), green = new("green"), thing = new("thing", red);
        (Material.Of(red).tint, Material.Of(green).tint) = (SKColors.Red, SKColors.Lime);
        red.SetActive(false);
        // Draws one single frame after each change, so anything that is noticed a frame late
        // fails.
        void Sees(char hue, string when)
        {
            window.Run(1);
            Assert.That(InWindow(), Is.EqualTo(hue), when);
        }
        Sees('-', "nobody is there");
        // The box itself is white, so the hue that is seen comes from the tint of whichever
        // material applies to it, here that of its parent.
        thing.Add(new Box { color = SKColors.White, glow = 1 });
        Sees('-', "its parent is off");
        red.SetActive(true);
        Sees('r', "its parent is on");
        thing.SetParent(green);
        Sees('g', "it has another parent");
        // With the material of the parent gone, only the one that the thing now gets for itself
        // can turn it red.
        green.Remove(Material.Of(green));
        Material.Of(thing).tint = SKColors.Red;
        Sees('r', "it has other materials");
        thing.Get<Model>()!.enabled = false;
        Sees('-', "its model is off");
        var copy = thing.Clone();
        // The copy was taken from a thing whose model is off and has to be switched on. The
        // original stays off, so the red is the copy's.
        copy.Get<Model>()!.enabled = true;
        Sees('r', "a copy has come");
        copy.DestroyNow();
        Sees('-', "it has gone");
    }

    /// <summary>While somebody passes it, a sign is drawn once and kept, until it says something else or stands elsewhere.</summary>
    [Test]
    public void ASignThatIsPassedShowsWhatItSaysNow()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        Eye("main", new(0, 0, -3));
        var sign = Sign();
        var bird = Box("bird", default, SKColors.Blue);
        void Sees(char hue, string when)
        {
            // The bird moves behind the sign in each frame, so there is something to draw anew
            // while the sign itself rests. Every frame is checked, the first one after a change
            // too: a kept picture of the old sign would show there.
            for (var frame = 0; frame < 5; frame++)
            {
                bird.position = new(0.1f * frame, 0, 1);
                window.Run(1);
                Assert.That(InWindow(), Is.EqualTo(hue), $"{when}, frame {frame}");
            }
        }
        sign.color = SKColors.Red;
        Sees('r', "it is red");
        sign.color = SKColors.Lime;
        Sees('g', "it is green");
        // With the sign two units aside, the middle shows the bird that was hidden behind it.
        sign.owner.position = new(2, 0, 0);
        Sees('b', "it stands aside");
    }

    /// <summary>A gate opens before a town: that is not drawn anew below it, and there again when the gate has gone.</summary>
    [Test]
    public void WhatMovesOverAStillWorldCostsOnlyItself()
    {
        // The number of a layer, while layers is a set of bits: main sees only layer 0 (the value
        // 1), above sees only layer 5 (the value 32). So the town and the gate are drawn by
        // different cameras.
        const int Over = 5;
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        var main = Eye("main", new(0, 0, -5));
        main.layers = 1;
        new SceneObject("town").Add(new Ball { color = SKColors.Red, glow = 1, r = new(1.5f) });
        window.Run(30);                                     // until the eye has rested for a while
        var above = Eye("above", new(0, 0, -5), main);
        above.layers = 1 << Over;
        var gate = Box("gate", default, SKColors.Blue, Over);
        window.Run(1);                                      // what lies below it is kept from now on
        // Nine places from -1 to 1, with a single frame for each, so the gate passes right across
        // the town.
        for (var at = -1f; at <= 1; at += 0.25f)
        {
            gate.position = new(at, 0, 0);
            WorldShader.triangles = 0;
            window.Run(1);
            // The counter was cleared before this frame, so it holds what that frame drew; a town
            // drawn along with the gate would show here.
            Assert.That(WorldShader.triangles, Is.LessThan(100), $"the gate is at {at}");
            Assert.That(OldPixels.Count(window), Is.LessThan(20), $"the gate is at {at}");
        }
        // Takes the overlay away but not the gate, which main does not see because of its layer.
        // The town has to fill the place at once, without any remains.
        main.stack.Clear();
        window.Run(1);
        Assert.That((InWindow(), OldPixels.Count(window)), Is.EqualTo(('r', 0)), "it has gone");
    }

    [Test]
    public void ASignIsNotSeenByWhoeverTurnsAwayFromIt()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        var eye = Eye("main", new(0, 0, -3)).owner;
        Sign().color = SKColors.Red;
        // Looks and turns away by turns, a single frame each, so neither the sign nor its absence
        // may be carried over. After 180 degrees the sign is exactly behind the eye and still in
        // line with it; 181 is an angle not seen before.
        foreach (var (turn, hue) in ((float, char)[])[(0, 'r'), (180, '-'), (0, 'r'), (181, '-')])
        {
            eye.angles = new(0, turn, 0);
            window.Run(1);
            Assert.That(InWindow(), Is.EqualTo(hue), $"after a turn by {turn} degrees");
        }
    }

    /// <summary>Who flies over a scene is drawn by themselves, but a figure that shines through is seen in them.</summary>
    [Test]
    public void AFigureShinesThroughThoseWhoPassBeforeIt()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        // From 3 up and 3 back, a slope of 45 degrees looks straight at the figure in the origin.
        // The bird at 1.5 and -1.5 is halfway along that line, so it covers the figure when X is
        // 0.
        Eye("main", new(0, 3, -3)).owner.angles = new(45, 0, 0);
        Material.Of(Box("figure", default, SKColors.Red)).shinesThrough = true;
        var bird = Box("bird", new(-3, 1.5f, -1.5f), SKColors.Blue);
        bird.scale = new(0.6f);
        Material.Of(bird).throwsShadow = false;
        window.Run(30);                                     // until the eye has rested for a while
        for (var at = -1f; at <= 1; at += 0.25f)
        {
            bird.position = bird.position with { X = at };
            window.Run(1);
            Assert.That(OldPixels.Count(window), Is.LessThan(20), $"the bird is at {at}");
            // Lets everything rest again, so that the next move also starts from a picture that
            // has been kept.
            window.Run(15);
        }
    }

    [Test]
    public void APartOfSomethingIsPicturedAsIfItStoodAlone()
    {
        using var host = new Host();
        // The place, turn, scale and tint of the whole are all far from neutral, so whichever of
        // them slipped into the picture of the part would show below.
        var whole = new SceneObject("whole") { position = new(5, 0, 0), angles = new(0, 90, 0), scale = new(2) };
        Material.Of(whole).tint = SKColors.Red;
        var part = new SceneObject("part", whole) { position = new(0, 1, 0) };
        new SceneObject("top", part) { position = new(0, 0, 1) }.Add(new Box());
        var sight = new Sight();
        sight.Add(part);
        // Only the part's own place and that of its child add up: (0, 1, 0) and (0, 0, 1) make (0,
        // 1, 1). The red of the whole must be missing as well, hence the plain finish.
        Assert.That(Vector3.Distance(sight.models.Single().Place.Translation, new(0, 1, 1)), Is.LessThan(1e-5f));
        Assert.That(sight.models.Single().Finish, Is.EqualTo(Finish.Plain));
    }

    [Test]
    public void CamerasShowTheirLayersAndDrawIntoPictures()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        var main = Eye("main", new(0, 0, -3));
        // All layers but number 20, so the blue box is hidden from main although it stands nearer
        // than the red one.
        main.layers = ~(1 << 20);
        Box("all see it", new(0, 0, 0), SKColors.Red);
        Box("nobody but one", new(0, 0, -1), SKColors.Blue, layer: 20);

        using var small = new LivePicture(64, 64);
        // Sees nothing but layer 20 and draws into the small picture instead of the window. Column
        // 2 there is its lime background, and column 32 the blue box.
        var side = Eye("side", new(0, 0, -3));
        (side.layers, side.target, side.background) = (1 << 20, small, SKColors.Lime);
        window.Run(2);
        using (var seen = small.Read()) Assert.That(Hues(seen!, 2, 32), Is.EqualTo("gb"));
        main.backdrop = Backdrop.Sky;
        window.Run(Window.StillFrames + 2);
        Assert.That(InWindow(), Is.EqualTo('r'), "the sky lies behind everything, also after another camera has drawn");
        main.backdrop = Backdrop.Color;
        Assert.That(Camera.Main, Is.SameAs(main), "who draws a picture is not what the player looks through");

        // This eye stands 0.7 to the right, so the blue box appears further left than the red one:
        // columns 30 and 70 are blue, 90 is still red, and 180 is empty.
        var over = Eye("over", new(0.7f, 0, -3), under: main);
        over.layers = 1 << 20;
        window.Run(1);
        using (var seen = window.Look())
            Assert.That(Hues(seen, 30, 70, 90, 180), Is.EqualTo("bbr-"), "what lies over the main picture hides it, and leaves the rest");

        side.owner.Destroy();
        // The frame lets the camera go before its picture is disposed of.
        window.Run(1);
        // Dispose must leave the last picture readable, and it must bear a second call, as the
        // using above disposes of it again at the end.
        small.Dispose();
        using (var last = small.Read()) Assert.That(Hues(last!, 32), Is.EqualTo("b"), "a screen may still fade out with it");
    }

    [Test]
    public void ShadowsLieBeforeAnEyeAlsoWhereItsSubjectIsFarAway()
    {
        using var host = new Host();
        var camera = Eye("street", default);
        (camera.focus, camera.shadows, camera.subject) = (7, 16, new SceneObject("figure") { position = new(40, 0, 0) });
        Assert.That(camera.EyeAt(Matrix4x4.Identity).middle.Length(), Is.LessThan(16), "a given reach");
        // With a reach of 0 the subject decides, and the middle moves out to its 40 units.
        camera.shadows = 0;
        Assert.That(camera.EyeAt(Matrix4x4.Identity).middle.Length(), Is.EqualTo(40).Within(0.01f), "one that goes by the subject");
    }

    /// <summary>Else all that it lights is drawn anew in every frame.</summary>
    [Test]
    public void ALampThatOnlySwaysLightsFromOnePlace()
    {
        // Stand remembers where the light stood last, so the three calls build on each other. A
        // move by 0.1 keeps the old place, so X is still zero; 0.3 is far enough to take the new
        // one.
        var lamp = new Lamp { reach = 5 };
        Assert.That(lamp.Stand(new(0, 0.1f, 0)).Y, Is.EqualTo(0.1f), "where it begins");
        Assert.That(lamp.Stand(new(0.1f, 0.1f, 0)).X, Is.Zero, "it sways");
        Assert.That(lamp.Stand(new(0.3f, 0.1f, 0)).X, Is.EqualTo(0.3f), "somebody takes it along");
    }

    /// <summary>Else all of the world is drawn anew several times a second, high above a town.</summary>
    [TestCase(8, 5e-5f, true)]
    [TestCase(8, 1e-3f, false)]
    [TestCase(460, 4e-4f, true)]
    [TestCase(460, 0.05f, false)]
    public void AnEyeThatOnlyTremblesStandsStill(float ahead, float step, bool isStill)
    {
        using var host = new Host();
        var camera = Eye("above", default);
        camera.focus = ahead;
        var before = camera.EyeAt(Matrix4x4.Identity);
        // The same camera is asked again after a small step aside, and the two answers are
        // compared as a whole. The allowance grows with the distance of what is looked at: 0.0004
        // is nothing at 460 units, while 0.001 counts at 8.
        Assert.That(camera.EyeAt(Matrix4x4.CreateTranslation(step, 0, 0)) == before, Is.EqualTo(isStill));
    }

    /// <summary>A game may be over while the cover still comes.</summary>
    [Test]
    public void ASceneIsSeenFromTheSamePlaceWhenItsCameraHasGone()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        // Eye and box are 50 units up, so a view that fell back to the origin would miss the box.
        var eye = Eye("eye", new(0, 50, -3));
        Box("box", new(0, 50, 0), SKColors.Red);
        window.Run(1);
        eye.owner.Destroy();
        window.Run(2);
        Assert.That(InWindow(), Is.EqualTo('r'));
    }

    [Test]
    public void WhatMovesOnLeavesNothingBehind()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        var eye = Eye("eye", new(0, 0, -3));
        var box = Box("box", default, SKColors.Red);
        // Moves the box through all the places, one frame each, into a new picture, and returns
        // the pixels of the last frame only.
        SKColor[] Film(params float[] places)
        {
            using var film = eye.target = new LivePicture(64, 64);
            foreach (var x in places)
            {
                box.position = new(x, 0, 0);
                window.Run(1);
            }
            using var last = SKBitmap.FromImage(film.Read()!);
            return last.Pixels;
        }
        // The second film has one frame, so nothing can be left over in it. If the first is equal,
        // its four earlier places have left no trace.
        Assert.That(Film(-0.6f, -0.4f, -0.2f, 0, 0.2f), Is.EqualTo(Film(0.2f)));
    }

    /// <summary>All of the window, once both of its pictures show the last state.</summary>
    static SKColor[] AllOf(Window window)
    {
        // Nothing changes during these frames, so the picture has settled before it is copied.
        window.Run(Window.StillFrames + 2);
        using var image = OnScreen();
        return image.Pixels;
    }

    /// <summary>Only the part of the world is drawn in which something moves, and that leaves no trace of where it was.</summary>
    /// <param name="height">Plays are filmed far below the town.</param>
    [TestCase(1, 0), TestCase(0.7f, 0), TestCase(1, -10000)]
    public void WhoMovesIsDrawnWithTheirShadow(float scale, float height)
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        // Set before the first frame; with 0.7 the world has fewer pixels than the window, so the
        // edges of a redrawn part need not fall on whole pixels of the window.
        RenderQuality.Current = new() { scale = scale };
        try
        {
            Eye("eye", new(0, height + 4, -6)).owner.angles = new(30, 0, 0);
            var (ground, walker, cloud) = (new SceneObject("ground"), new SceneObject("walker"), new SceneObject("cloud"));
            ground.Add(new Box { size = new(20, 0.2f, 20) });
            ground.position = new(0, height, 0);
            walker.Add(new Box { size = new(0.4f, 1, 0.4f), color = SKColors.Red });
            cloud.Add(new Box { size = new(0.6f, 0.2f, 0.6f) });
            // The walker goes sideways from -0.5 to 0.45 and the cloud above comes nearer, from 1
            // to 0.05, so a body and a separate shadow move in different directions.
            for (var k = 0; k < 20; k++)
            {
                (walker.position, cloud.position) = (new(k * 0.05f - 0.5f, height + 0.6f, 0), new(-0.5f, height + 2.5f, 1 - k * 0.05f));
                window.Run(1);
            }
            var found = AllOf(window);
            // Guards the comparison: two blank pictures would be equal too.
            Assert.That(found.Distinct().Count(), Is.GreaterThan(20));
            RenderQuality.Current = new() { scale = scale };        // all of it is drawn anew
            // Compares the picture that grew over twenty moves with one drawn afresh. Only a
            // difference of more than 24 in red and green together counts as wrong, and fewer than
            // eight such pixels are let pass.
            var wrong = AllOf(window).Zip(found)
                .Count(pair => Math.Abs(pair.First.Red - pair.Second.Red) + Math.Abs(pair.First.Green - pair.Second.Green) > 24);
            Assert.That(wrong, Is.LessThan(8), "pixels");
        }
        finally { RenderQuality.Current = RenderQuality.Middle; }
    }

    /// <summary>A finer map lets shadows begin nearer to what throws them. The flat sides of a round edge must not throw any onto each other.</summary>
    [Test]
    public void FinerShadowsLeaveNoSeamsOnRoundEdges()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        var eye = Eye("eye", new(0, 1.2f, -3));
        (eye.shadows, eye.owner.angles) = (11, new(20, 0, 0));
        // The light comes from above and beyond the cushion, so it only grazes the rounded edge
        // that faces the eye, where flat sides would most easily shade each other.
        new SceneObject("light").Add(new Daylight { toSun = new(0.3f, 0.6f, 0.75f) });
        new SceneObject("cushion").Add(new Box { size = new(2, 1, 1), bevel = 0.04f });
        try
        {
            // Sets the size of the shadow map and returns the settled picture, so the calls must
            // come one after the other, in the order in which they are written.
            SKColor[] With(int points)
            {
                RenderQuality.Current = new() { shadows = points };
                return AllOf(window);
            }
            With(512);                                      // a new eye sees further at first
            // Counts in one direction only: a pixel matters if it is darker by more than 12 with
            // 2048 points than with 1024. Pixels that become brighter are no seams.
            var seams = With(1024).Zip(With(2048)).Count(pair => pair.First.Red - pair.Second.Red > 12);
            Assert.That(seams, Is.LessThan(30), "pixels that a finer map makes darker");
        }
        finally { RenderQuality.Current = RenderQuality.Middle; }
    }

    /// <summary>A round spot without shadows is cut out around the figure; seen from so near, it is larger than any number of strips.</summary>
    [TestCase(16), TestCase(0.000001f)]
    public void ShadowsMakeRoomForTheFigureHoweverNearTheyEnd(float reach)
    {
        // One case has a usual reach, the other one so close to zero that anything divided by it
        // becomes huge.
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        var eye = Eye("eye", new(0, 9, -6));
        (eye.subject, eye.shadows) = (new SceneObject("figure"), reach);
        // From 9 up and 6 back, a slope of 56 degrees meets the origin, so the figure is in the
        // middle of the view.
        eye.owner.angles = new(56, 0, 0);
        new SceneObject("ground").Add(new Box { size = new(20, 0.2f, 20) });
        window.Run(3);
        // A single colour would mean that nothing of the ground was drawn.
        Assert.That(AllOf(window).Distinct().Count(), Is.GreaterThan(1));
    }

    /// <summary>In the dark behind a message nobody moves for long; who comes is there all the same, and without the message all go on.</summary>
    [Test]
    public void TheWorldHoldsStillBehindAVeil()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        Eye("eye", new(0, 0, -3));
        var walker = Box("walker", new(-1, 0, 0), SKColors.Red);
        var sign = Sign(height: 40).owner;
        var veil = new SceneObject("veil", Canvas.Main!.owner).Add<Image>();
        (veil.color, veil.wide) = (SKColors.Black.WithAlpha(160), true);
        veil.rect.Stretch();
        // Makes the change, lets the host go on in steps of 0.05 seconds and returns what the
        // window shows then. The changes add up: each Walk moves the walker on by another 0.3.
        SKColor[] After(float seconds, Action change)
        {
            change();
            for (var left = seconds; left > 0; left -= 0.05f) host.Step(0.05f);
            using var shown = window.Shown();
            return shown.Pixels;
        }
        void Walk() => walker.position += new Vector3(0.3f, 0, 0);
        var first = After(1, Walk);
        // The veil has been there for about a second, which is too short for the world to stop
        // behind it.
        Assert.That(After(0.1f, Walk), Is.Not.EqualTo(first), "it has only just come");
        var still = After(3, Walk);
        // The walker has moved, but nothing of it may be seen. The comparison is exact, so a
        // single redrawn pixel of it would fail.
        Assert.That(After(1, Walk), Is.EqualTo(still));
        Assert.That(After(1, () => Box("guest", new(0.8f, 0.8f, 0), SKColors.Blue)), Is.Not.EqualTo(still));
        sign.Destroy();                                     // while nobody looks who stands there
        // Ten small steps of the veil itself, from 160 to 169, while the sign is already gone:
        // what is held must not depend on an object that no longer exists.
        for (byte dim = 160; dim < 170; dim++) After(0.05f, () => veil.color = SKColors.Black.WithAlpha(dim));
        var dark = After(0.1f, () => veil.color = SKColors.Transparent);
        // Both pictures were taken without a veil and differ by one Walk, so the world goes on
        // again.
        Assert.That(After(0.1f, Walk), Is.Not.EqualTo(dark));
    }

    [Test]
    public void FewerPixelsShowTheSame()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        Eye("eye", new(0, 0, -3));
        Box("left", new(-0.6f, 0.6f, 0), SKColors.Red);
        Box("right", new(0.6f, -0.6f, 0), SKColors.Blue);
        RenderQuality.Current = RenderQuality.Low;
        try
        {
            window.Run(Window.StillFrames + 2);             // shown twice: a window has two pictures, and takes turns
            // The red box is up and to the left, the blue one down and to the right. A picture
            // upside down would leave 60, 60 empty, and one that is not stretched to the window
            // would miss these points.
            Assert.That(string.Concat(InWindow(60, 60), InWindow(140, 140), InWindow(60, 140)), Is.EqualTo("rb-"),
                "upright, and as large as the window");
        }
        finally { RenderQuality.Current = RenderQuality.Middle; }
    }

    [Test]
    public void EdgesAreSmooth()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        Eye("eye", new(0, 0, -3));
        // Tilted, so that its edges cut through pixels at many different heights; a straight box
        // could end exactly between two rows.
        Box("tilted", default, SKColors.White).angles = new(0, 0, 10);
        window.Run(Window.StillFrames + 2);
        using var image = OnScreen();
        // Counts the columns in which some pixel is neither nearly black nor nearly white. Hard
        // edges would give none.
        var soft = Enumerable.Range(0, Size).Count(x => Enumerable.Range(0, Size).Any(y => image.GetPixel(x, y).Red is > 40 and < 215));
        Assert.That(soft, Is.GreaterThan(60), "columns in which black and white meet softly");
    }

    [Test, Platform("Linux")]
    public void FourTimesThePixelsMakeEdgesFiner()
    {
        // Makes a host and a window of its own for each kind, so nothing is shared between the
        // two, and counts the different colours of the whole picture.
        static int Shades(bool smooth)
        {
            using var host = new Host();
            using var window = new Window(Canvas.Make(Size, Size), Size, Size, smooth: smooth);
            Eye("eye", new(0, 0, -3));
            Box("tilted", default, SKColors.White).angles = new(0, 0, 3);
            return AllOf(window).Distinct().Count();
        }
        // Has to be set before Shades makes its windows, and goes back to null so that later tests
        // are not bound to it.
        Easel.hasCard = true;
        try { Assert.That(Shades(smooth: true), Is.GreaterThan(Shades(smooth: false)), "between black and white"); }
        finally { Easel.hasCard = null; }
    }

    /// <summary>Its clock tells so some frames late: by then the player may stand still, and hardly anything is drawn anew.</summary>
    [Test, Platform("Linux")]
    public void ACoarserWorldIsStillAllThere()
    {
        Easel.hasCard = true;
        try
        {
            using var host = new Host();
            var canvas = Canvas.Make(Size, Size);
            using var window = new Window(canvas, Size, Size);
            Eye("eye", new(0, 0, -3));
            Box("box", default, SKColors.Red);
            var note = new SceneObject("note", canvas.owner);
            note.Add<Image>();
            (note.rect!.anchorMin, note.rect.anchorMax, note.rect.sizeDelta) = (new(0.5f), new(0.5f), new(20));
            window.Run(Window.StillFrames + 2);
            Assert.That(InWindow(), Is.Not.EqualTo('r'));
            // Tells the pace of 200 slow frames by hand instead of waiting for them, so the result
            // does not depend on the machine. After that, Fit has to answer with less than the
            // full scale of 1.
            for (var frame = 0; frame < 200; frame++) window.pace.Note(new(frame, Scenes.active, Size * Size, Size * Size, Card: 0.05, Told: 0.001, Passed: 0.05));
            Assert.That(window.pace.Fit(1, new(Size, Size), Scenes.active), Is.LessThan(1));
            // Nothing in the world has changed, only the note is gone. The box behind it has to
            // appear although the world is now drawn with fewer pixels.
            note.SetActive(false);
            window.Run(Window.StillFrames + 2);
            Assert.That(InWindow(), Is.EqualTo('r'), "the box behind the note");
        }
        finally { Easel.hasCard = null; }
    }

    /// <summary>Words and shapes over a world, what shines through, and what a camera sees.</summary>
    static SKBitmap Poster(bool hasCard)
    {
        // Left set on return; the caller puts it back.
        Easel.hasCard = hasCard;
        using var host = new Host();
        var canvas = Canvas.Make(Size, Size);
        // One unit of the canvas is now one pixel, so the numbers below can be read as pixels.
        canvas.units = Size;
        using var window = new Window(canvas, Size, Size);
        using var mirror = new LivePicture(50, 50);
        Eye("eye", new(0, 0, -3));
        Eye("other", new(0.4f, 0.4f, -2)).target = mirror;
        Box("box", default, SKColors.Red);
        void Add(Graphic graphic, float left, float top, float width, float height)
        {
            var thing = new SceneObject("part", canvas.owner);
            thing.Add(graphic);
            (thing.rect!.anchorMin, thing.rect.anchorMax, thing.rect.sizeDelta) = (Vector2.Zero, Vector2.Zero, new(width, height));
            // The anchor is the lower left corner and the position is that of the middle, while
            // the arguments count from the top. The blue image with left 10, top 70, width 90 and
            // height 60 lands at 55 and 200 - 70 - 30 = 100.
            thing.rect.anchoredPosition = new(left + width / 2, Size - top - height / 2);
        }
        Add(new Image { color = SKColors.Blue.WithAlpha(128), radius = new(12, 12, 12, 12) }, 10, 70, 90, 60);
        Add(new Text { text = "Lantern", fontSize = 30, color = SKColors.White, outline = SKColors.Black }, 20, 10, 160, 40);
        Add(new Image { picture = mirror.picture }, 130, 130, 50, 50);
        window.Run(Window.StillFrames + 2);
        var shown = window.Shown();
        using var onScreen = OnScreen();
        // Transparency is left out of the comparison; only the colours have to agree, and those
        // exactly.
        Assert.That(onScreen.Pixels.Zip(shown.Pixels).Count(pair => pair.First.WithAlpha(0) != pair.Second.WithAlpha(0)), Is.Zero, "pixels that the display has in another colour");
        // The bitmap goes to the caller, who disposes of it.
        return shown;
    }

    [Test, Platform("Linux")]
    public void TheCanvasLooksTheSameWithAndWithoutACard([Values] bool isFar)
    {
        try
        {
            SharedPaper.isFar = isFar;
            using SKBitmap with = Poster(hasCard: true), without = Poster(hasCard: false);
            static int Difference(SKColor a, SKColor b) => Math.Abs(a.Red - b.Red) + Math.Abs(a.Green - b.Green) + Math.Abs(a.Blue - b.Blue);
            // The two ways of drawing need not agree exactly: a pixel counts as different only if
            // red, green and blue together are more than 60 apart.
            var others = with.Pixels.Zip(without.Pixels).Count(pair => Difference(pair.First, pair.Second) > 60);
            Assert.That(others, Is.LessThan(60), "pixels that look different; letters have slightly other edges");
            // The comparison alone would pass if both were empty. The first two points lie in the
            // blue image, the third on the bare box, the fourth in the mirror that shows the box,
            // and the last beside everything.
            Assert.That(string.Concat(new (int X, int Y)[] { (30, 100), (90, 100), (110, 100), (155, 155), (190, 100) }
                .Select(at => Hue(without.GetPixel(at.X, at.Y)))), Is.EqualTo("bbrr-"));
        }
        finally { (Easel.hasCard, SharedPaper.isFar) = (null, false); }
    }

    /// <summary>While it does, it is kept as a picture of its own, and so is what lies below it.</summary>
    [Test, Platform("Linux")]
    public void ACoverThatComesAndGoesFadesAsOnePicture([Values] bool hasCard)
    {
        Easel.hasCard = hasCard;
        try
        {
            using var host = new Host();
            var canvas = Canvas.Make(Size, Size);
            canvas.units = Size;
            using var window = new Window(canvas, Size, Size);
            Eye("eye", default).background = SKColors.Olive;
            // The size is set after the image has joined its object, as only then there is a rect.
            Image Add(SceneObject around, SKColor color, Vector2 size)
            {
                var image = new Image { color = color };
                new SceneObject("image", around).Add(image);
                image.rect.sizeDelta = size;
                return image;
            }
            // Added before the cover, so it lies below it and shows through while alpha is less
            // than 1.
            var sign = Add(canvas.owner, SKColors.Red, new(80, 80));
            var cover = new SceneObject("cover", canvas.owner).Add<CanvasGroup>();
            cover.rect.Stretch();
            var ground = Add(cover.owner, SKColors.Navy, default);
            ground.wide = true;
            ground.rect.Stretch();
            var plane = Add(cover.owner, SKColors.White, new(40, 40));
            // Goes up, down and back to nothing, with 0.2 twice: there the contents move on while
            // alpha stays, so a kept picture cannot be renewed by the change of alpha alone.
            foreach (var alpha in (float[])[0, 0.3f, 0.6f, 1, 0.7f, 0.2f, 0.2f, 0])
            {
                cover.alpha = alpha;
                plane.rect.anchoredPosition += new Vector2(9, 0);
                sign.rect.anchoredPosition += new Vector2(0, 7);
                window.Run(1);
                using var shown = window.Shown();
                // A picture drawn as a whole for the test, against what the window has put
                // together from the parts that it keeps. No pixel may differ by more than 6 in red
                // and blue together.
                using var whole = SKBitmap.FromImage(window.Look());
                var others = shown.Pixels.Zip(whole.Pixels).Count(pair => Math.Abs(pair.First.Red - pair.Second.Red) + Math.Abs(pair.First.Blue - pair.Second.Blue) > 6);
                Assert.That(others, Is.Zero, $"pixels that differ where {alpha} of it is seen");
            }
        }
        finally { Easel.hasCard = null; }
    }

    [Test]
    public void PicturesOfThingsComeSoonAfterTheyAreFirstShown()
    {
        var folder = Directory.CreateTempSubdirectory();
        // The box takes its colour by the name hat, which is red here and can be replaced by
        // whoever asks for a portrait.
        File.WriteAllText(Path.Combine(folder.FullName, "Hat.xml"), """<object><Colors hat="#FF0000"/><box size="2" color="hat" glow="1"/></object>""");
        // Made only for its effect: the new object becomes Content.Current, where names such as
        // Hat are looked up.
        _ = new Content(folder.FullName);
        using var host = new Host();
        var canvas = Canvas.Make(Size, Size);
        using var window = new Window(canvas, Size, Size);
        // Stands 500 units away from the origin, while its portrait is asked for with an eye at
        // -3, so that place has to be meant relative to the crate.
        var crate = Box("crate", new(500, 0, 0), SKColors.Lime);
        var taken = 0;
        Picture[] wanted =
        [
            Portraits.Of("Hat"),
            Portraits.Of("Hat", "", ("hat", SKColors.Blue)),
            Portraits.Of(crate, new(0, 0, -3), default, taken: () => taken++),
        ];
        foreach (var picture in wanted) new SceneObject("image", canvas.owner).Add(new Image { picture = picture });
        // The same name and colours must give the same object, not just an equal one; the hat
        // without another colour is a different entry.
        Assert.That(Portraits.Of("Hat", "", ("hat", SKColors.Blue)), Is.SameAs(wanted[1]), "each is made once");
        // Portraits need some frames after they are first shown. The limit of 200 turns one that
        // never comes into a failure instead of an endless loop.
        for (var patience = 200; patience > 0 && wanted.Any(picture => picture.pixels is null); patience--) window.Run(1);
        // The hat in its own red, the hat in blue and the crate in lime; the 1 is the number of
        // times that the crate's callback ran.
        Assert.That(string.Concat(wanted.Select(picture => Hues(picture.pixels!, 128))) + taken, Is.EqualTo("rbg1"));
        folder.Delete(recursive: true);
    }

    [Test]
    public void ModelledFiguresMove()
    {
        var folder = Directory.CreateTempSubdirectory();
        File.WriteAllText(Path.Combine(folder.FullName, "Flag.gltf"), ModelFileRules.Flag());
        _ = new Content(folder.FullName);
        using var host = new Host();
        using var window = new Window(Canvas.Make(Size, Size), Size, Size);
        // Stands on the other side, at 3 instead of -3, and is therefore turned by 180 degrees to
        // look back at the flag.
        Eye("eye", new(-0.3f, 0.3f, 3)).owner.angles = new(0, 180, 0);
        var flag = Content.Current["Flag"].Make();
        window.Run(2);
        using (var seen = window.Look()) Assert.That(Hues(seen, 100), Is.EqualTo("r"));
        var bones = flag.Get<Skeleton>()!;
        // Without the loop the flag stays where the movement ends. With it, the step of 1.1
        // seconds could land in the next round, with the flag back in the middle.
        bones.loop = false;
        bones.Play("rise");
        host.Step(1.1f);
        using (var seen = window.Look()) Assert.That(Hues(seen, 100), Is.EqualTo("-"), "it has gone up");
        folder.Delete(recursive: true);
    }
}
