/*
 * Runs the game in a real window on an X display and checks what reaches it and what it shows.
 * Scenes are written as XML into a temporary folder and read by Content; a Host with a
 * WindowDevice is made, then a Window around a Canvas. xdotool moves, presses and types from
 * outside, and window.Run(n) gives the game frames in which to take that in and draw, so input
 * sent between two calls waits for the next one. Results are read from click logs, from pixels
 * and, for drawing in parts, from OldPixels.Count, which has to stay near zero.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>A real window with a real mouse and keys.</summary>
public class WindowRules : HiddenScreen
{
    /// <summary>
    /// xdotool finds the window by this title, so two open windows that bear it would make the
    /// answer ambiguous.
    /// </summary>
    const string Title = "A window of ours";

    [Test]
    public void MouseAndKeysReachTheGame()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        _ = new Content(folder);
        using var host = new Host(new WindowDevice("Test") { dataFolder = folder });
        var canvas = Canvas.Make(375, 600);
        using var window = new Window(canvas, 375, 600, Title);
        var clicks = "";
        // The canvas is 600 high and both are placed from its middle: "high" has its centre 500
        // from below, which is 100 from above, and "low" the other way round.
        foreach (var (name, y) in new[] { ("low", -200), ("high", 200) })
        {
            var button = new SceneObject(name, canvas.owner);
            (button.rect!.anchorMin, button.rect.anchorMax, button.rect.sizeDelta, button.rect.anchoredPosition) = (new(0.5f), new(0.5f), new(100, 50), new(0, y));
            button.Add<Image>().color = name == "high" ? SKColors.Red : SKColors.Blue;
            button.Add<Button>().onClick.Add(() => clicks += name);
        }
        window.Run(5);
        var id = Run("xdotool", "search", "--name", Title);
        // The button goes down here and up after five more frames, so that the game sees a press
        // and a release as two events.
        Run("xdotool", "windowfocus", id, "mousemove", "--window", id, "187", "100", "mousedown", "1");
        window.Run(5);
        // The key is pressed and not let go, because the check below asks whether it is still
        // down.
        Run("xdotool", "mouseup", "1", "keydown", "Up");
        window.Run(5);
        Assert.That((clicks, host.keyboard.IsDown(Key.Up), host.device.hasFocus), Is.EqualTo(("high", true, true)), "points count from below, the mouse from above");

        window.Screenshot(Path.Combine(folder, "shot.png"));
        using var shot = SKBitmap.Decode(Path.Combine(folder, "shot.png"));
        // A screenshot counts from above like the mouse: red "high" at 100, blue "low" at 500.
        Assert.That((shot.GetPixel(187, 100), shot.GetPixel(187, 500)), Is.EqualTo((SKColors.Red, SKColors.Blue)));
        Directory.Delete(folder, recursive: true);
    }

    [Test]
    public void AWindowThatRestsCanBeClosed()
    {
        using var host = new Host(new WindowDevice("Test"));
        using var window = new Window(Canvas.Make(300, 600), 300, 600, Title);
        window.Run(10);
        var id = nint.Parse(Run("xdotool", "search", "--name", Title));
        _ = Task.Delay(300).ContinueWith(_ => Close(id));           // while it waits for the next frame
        var frame = host.frame;
        // Without the closing all 200 frames would pass. Fewer than 150 show that Run gave up
        // early.
        window.Run(200);
        Assert.That(host.frame - frame, Is.LessThan(150));
    }

    /// <summary>As a click on the × of its frame does.</summary>
    static void Close(nint window)
    {
        const int ClientMessage = 33;
        var display = OpenDisplay();
        // An X event as the library has it on a 64-bit system, 24 slots of eight bytes: type,
        // serial, sent flag, display, window, message type, format 32, then the data, which begins
        // with the wish to delete. Zeros fill the rest, since the library reads the event in its
        // full length.
        nint[] message = [ClientMessage, 0, 0, 0, window, XInternAtom(display, "WM_PROTOCOLS", 0), 32, XInternAtom(display, "WM_DELETE_WINDOW", 0), .. new nint[16]];
        // With an empty mask the event goes to the program that made the window.
        _ = XSendEvent(display, window, 0, 0, message);
        // Closing the connection also sends off what is still queued, the event above included.
        _ = XCloseDisplay(display);
    }

    /// <summary>It starts anew whenever its last guest leaves, and nobody can come in meanwhile.</summary>
    static nint OpenDisplay()
    {
        // Fifty tries with 20 ms between them make about one second before it gives up.
        for (var tries = 0; tries < 50; tries++)
        {
            // A zero as the name means the display that the environment names; a zero as the
            // answer means that there was no connection.
            if (XOpenDisplay(0) is not 0 and var display) return display;
            Thread.Sleep(20);
        }
        throw new InvalidOperationException("The display lets nobody in.");
    }

    [DllImport("libX11.so.6")] static extern nint XInternAtom(nint display, string name, int onlyIfExists);
    /// <summary>
    /// The event is passed as a plain array, whose elements are as wide as a C long on 64-bit
    /// Linux. It must have the full 24 elements.
    /// </summary>
    [DllImport("libX11.so.6")] static extern int XSendEvent(nint display, nint window, int propagate, nint mask, nint[] happened);
    [DllImport("libX11.so.6")] static extern nint XOpenDisplay(nint name);
    [DllImport("libX11.so.6")] static extern int XCloseDisplay(nint display);
    [DllImport("libX11.so.6")] static extern int XSync(nint display, int discard);
    [DllImport("libX11.so.6")] static extern nint XDefaultRootWindow(nint display);
    [DllImport("libX11.so.6")]
    static extern int XChangeProperty(nint display, nint window, nint name, nint type, int bits, int mode, string data, int length);

    /// <summary>A desktop that shows everything half as large again. It forgets that with its last guest.</summary>
    static nint ScaledDesktop()
    {
        const int ResourceManager = 23, Text = 31;
        // 96 dots per inch are the usual measure, and 144 / 96 = 1.5.
        const string Settings = "Xft.dpi:\t144\n";
        var display = OpenDisplay();
        // 8 is the width of one character in bits, and mode 0 replaces what the property held
        // before.
        _ = XChangeProperty(display, XDefaultRootWindow(display), ResourceManager, Text, 8, 0, Settings, Settings.Length);
        // Requests are queued; this waits until the server has carried them out, so that a window
        // made next finds the setting.
        _ = XSync(display, 0);
        // The caller has to hold this connection for as long as the scale shall last, and close it
        // itself.
        return display;
    }

    [Test]
    public void InAnyWindowTheGameKeepsItsShapeAndAnswersWhereItIs()
    {
        // Comes before the window, which is to open on a desktop already scaled.
        var desktop = ScaledDesktop();
        var folder = Directory.CreateTempSubdirectory().FullName;
        _ = new Content(folder);
        var place = Path.Combine(folder, "window");
        // Left, top, width and height, as KeepPlace below expects to find them.
        File.WriteAllText(place, "20 30 700 400");
        using var host = new Host(new WindowDevice("Test") { dataFolder = folder });
        var canvas = Canvas.Make(300, 600);
        var clicks = "";
        canvas.owner.Add<Image>().color = SKColors.Red;
        canvas.owner.Add<Button>().onClick.Add(() => clicks += "page ");
        // A strip along the lower edge, 60 units high. At 400 pixels for 600 units that makes 40
        // pixels.
        var row = new SceneObject("row", canvas.owner);
        (row.rect!.anchorMin, row.rect.anchorMax, row.rect.offsetMin, row.rect.offsetMax) = (new(0, 0), new(1, 0), default, new(0, 60));
        row.Add<Image>();
        row.Add<Button>().onClick.Add(() => clicks += "row ");
        using (var window = new Window(canvas, 300, 600, Title))
        {
            window.KeepPlace(place);
            window.Run(5);
            // The canvas is twice as high as wide. In 700 by 400 it gets the full height and 200
            // of the width, in the middle from 250 to 450; the desktop's scale changes nothing
            // about that.
            Assert.That((canvas.pixels, host.device.size), Is.EqualTo((new Vector2(200, 400), new Vector2(200, 400))));
            var id = Run("xdotool", "search", "--name", Title);
            // Clicks at each x in turn, 10 pixels above the lower edge and so at the height of the
            // row, and tells who answered. Some frames pass between press and release, and the log
            // starts empty each time.
            string ClicksAt(params int[] places)
            {
                clicks = "";
                foreach (var x in places)
                {
                    Run("xdotool", "windowfocus", id, "mousemove", "--window", id, $"{x}", "390", "mousedown", "1");
                    window.Run(3);
                    Run("xdotool", "mouseup", "1");
                    window.Run(3);
                }
                return clicks;
            }
            // 240 and 460 lie just outside the game, 260 and 440 just inside. Outside the page
            // answers, since the row ends with the game.
            Assert.That(ClicksAt(240, 260, 440, 460), Is.EqualTo("page row row page "), "what covers the game covers its sides, too");

            // 60 units are 40 pixels here, so it covers 660 to 700 at the window's edge. Were it
            // placed within the game it would cover 410 to 450, and the click at 430 would find it
            // instead of the row.
            var aside = new SceneObject("aside", canvas.owner);
            (aside.rect!.anchorMin, aside.rect.anchorMax, aside.rect.pivot, aside.rect.sizeDelta) = (new(1, 0), new(1, 0), new(1, 0), new(60, 60));
            aside.Add<Image>();
            aside.Add<Button>().onClick.Add(() => clicks += "aside ");
            aside.Add<Aside>();
            window.Run(3);
            Assert.That(ClicksAt(430, 680), Is.EqualTo("row aside "), "what stands aside is at the window's edge");

            // Twice 200 pixels reach from 150 to 550, and the edge on its left side covers 150 to
            // 190. So 140 misses it, 160 hits it, and 260 goes through the empty middle to the
            // row.
            var broad = new SceneObject("broad", canvas.owner);
            broad.rect!.Stretch();
            broad.Add<Broad>();
            var edge = new SceneObject("edge", broad);
            (edge.rect!.anchorMin, edge.rect.anchorMax, edge.rect.pivot, edge.rect.sizeDelta) = (default, new(0, 1), default, new(60, 0));
            edge.Add<Image>();
            edge.Add<Button>().onClick.Add(() => clicks += "edge ");
            window.Run(3);
            Assert.That(ClicksAt(140, 160, 260), Is.EqualTo("page edge row "), "a broad page is twice as wide as the game");

            var list = new SceneObject("list", canvas.owner);
            list.rect!.Stretch();
            var view = list.Add<ScrollView>();
            view.content = new SceneObject("rows", list);
            view.content.rect!.sizeDelta = new(100, 2000);
            window.Run(3);
            // These points are in pixels of the game, which is 200 wide: one lies 40 to its left,
            // the other 40 to its right.
            Assert.That((canvas.Turn(new(-40, 200), -1), canvas.Turn(new(240, 200), -1)), Is.EqualTo((true, true)), "the wheel turns the page from beside it, too");
            list.Destroy();
            // The new size must be found in the file below, beside the old position.
            Run("xdotool", "windowsize", id, "500", "450");
            window.Run(5);
        }
        Assert.That(File.ReadAllText(place), Is.EqualTo("20 30 500 450"));
        // This connection has kept the scale alive; it goes after the window has gone.
        _ = XCloseDisplay(desktop);
        Directory.Delete(folder, recursive: true);
    }

    [Test]
    public void AToolStaysOnTheScreenAndGivesTheWindowBack()
    {
        using var host = new Host(new WindowDevice("Test") { dataFolder = Path.GetTempPath() });
        using var window = new Window(Canvas.Make(300, 600), 300, 600, Title);
        var id = Run("xdotool", "search", "--name", Title);
        Run("xdotool", "windowmove", id, "450", "120");
        window.Run(5);
        // The answer has one line each for window, X, Y, width and height, then the screen. The
        // first is skipped and the next four are joined.
        string Place() => string.Join(' ', Run("xdotool", "getwindowgeometry", "--shell", id).Split('\n').Skip(1).Take(4));
        var before = Place();
        host.device.Reshape(new(1200, 700));                // the screen has 800 by 900
        window.Run(5);
        // A width of 1200 is cut to the screen's 800, and the left edge goes from 450 to 0 to make
        // room. The top can stay, because 120 + 700 still fits into 900.
        Assert.That(Place(), Is.EqualTo("X=0 Y=120 WIDTH=800 HEIGHT=700"));
        host.device.Reshape(new(300, 600));
        window.Run(5);
        // Going back to the first size must also bring back the first position, 450 from the left,
        // and not leave the window at 0.
        Assert.That(Place(), Is.EqualTo(before));
        Run("xdotool", "windowsize", id, "250", "525");
        window.Run(5);
        // 525 is 2.1 times the width, a little more than the canvas was made for, and is used in
        // full.
        Assert.That(Canvas.Main!.pixels, Is.EqualTo(new Vector2(250, 525)), "the game fills a high window");
        Run("xdotool", "windowsize", id, "250", "800");
        window.Run(5);
        // Of 800 just 550 are used, which is 2.2 times the width.
        Assert.That(Canvas.Main.pixels, Is.EqualTo(new Vector2(250, 550)), "but is no ribbon");
    }

    [Test]
    public void AStillPictureComesBackAtOnceWhenNothingLiesOverItAnyMore()
    {
        using var host = new Host(new WindowDevice("Test"));
        using var window = new Window(Canvas.Make(300, 600), 300, 600, Title);
        new SceneObject("red", Canvas.Main!.owner).Add<Image>().color = SKColors.Red;
        Canvas.Main.owner.children[0].rect!.Stretch();
        var id = Run("xdotool", "search", "--name", Title);
        Run("xdotool", "windowmove", id, "0", "0");
        // Goes past the number of frames that Window names for a still picture, so that nothing in
        // the scene asks for drawing any more.
        window.Run(Window.StillFrames + 5);
        // A window that is taken off the screen can lose its contents. Nothing in the game has
        // changed meanwhile, so the drawing has to start again for the window's sake.
        Run("xdotool", "windowunmap", id, "windowmap", "--sync", id);
        window.Run(3);
        var file = Path.Combine(Path.GetTempPath(), $"{Guid.NewGuid()}.png");
        // Photographs the display itself, since what the window believes to show could be right
        // while the screen is empty. The window lies at 0, 0, so the piece from 100, 100 is inside
        // it.
        Run("ffmpeg", "-v", "error", "-f", "x11grab", "-video_size", "20x20", "-i", Environment.GetEnvironmentVariable("DISPLAY") + "+100,100",
            "-frames:v", "1", file);
        using var shot = SKBitmap.Decode(file);
        File.Delete(file);
        Assert.That(shot.GetPixel(10, 10), Is.EqualTo(SKColors.Red));
    }

    [Test]
    public void TheWorldBesideTheGameIsTouchedWhereItIsSeen()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        // The camera stands at the origin and the box 3 to the right and 5 ahead. It is red and
        // glows, so that its colour is easy to tell, and has a collider for the ray below.
        File.WriteAllText(Path.Combine(folder, "Yard.xml"), """<object><object><Camera/></object><box size="1" pos="3 0 5" color="#FF0000" glow="1" collider="fit"/></object>""");
        var content = new Content(folder);
        using var host = new Host(new WindowDevice("Test") { dataFolder = folder });
        using (var window = new Window(Canvas.Make(300, 600), 300, 600, Title))
        {
            var id = Run("xdotool", "search", "--name", Title);
            Run("xdotool", "windowmove", id, "0", "0", "windowsize", id, "700", "400");
            content["Yard"].Make();
            window.Run(Window.StillFrames + 10);
            // The box is 1 deep, so the middle of its near side is at 5 - 0.5 = 4.5.
            var seen = Camera.Main!.OnScreen(new(3, 0, 4.5f));
            // The camera counts from the game's lower left corner. The game is 200 wide in a
            // window of 700, which puts that corner at 250, and the mouse counts from above in
            // 400.
            int x = (int)seen.X + 250, y = 400 - (int)seen.Y;
            Assert.That(x, Is.GreaterThan(500), "beside the game");
            Assert.That(IsRed(x, y));

            Run("xdotool", "windowfocus", id, "mousemove", "--window", id, $"{x}", $"{y}", "mousedown", "1");
            window.Run(3);
            // The touch has an x beyond the game's own width; it must be neither cut off nor
            // dropped for the ray to hit the box.
            Assert.That(Physics.Raycast(Camera.Main.RayThrough(host.fingers.touches[0].position), out _), "a finger there reaches it");
        }
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// A scene with something of each kind that can spoil partial drawing: moving things, glass,
    /// lamps, particles that never rest, a canvas in the world. The ids are handles for the changes
    /// below. "lamp" occurs twice, and a search from the top finds the one with reach 5.
    /// </summary>
    const string Fair = """
        <object>
          <object pos="0 2 -6"><Camera/></object><object><Daylight/></object>
          <box size="20 0.1 20" color="#88AA77"/>
          <box id="mover" size="1" color="#DD4422" pos="0 0.6 0"/><ball id="ball" r="0.6" color="#2244DD" pos="2 0.7 1"/>
          <object id="bird" pos="0 2 1"><Material throwsShadow="false"/><box size="0.6" color="#EEEEFF"/></object><box size="2 1.5 0.1" color="#66AADD80" pos="0.5 1 -2"/>
          <object id="lamp" pos="-1 1 -1"><Lamp light="#FFC87A 2.2" reach="5"/></object>
          <object pos="3 0 2"><Particles rate="9" loop="true" life="1" size="0.3" colors="#FFFFFF00 #FFFFFFE0"/></object>
          <canvas pos="-2 2 2" scale="0.02" width="80" height="40"><image color="#FFFFFF"/><text id="board" text="0"/></canvas>
          <object id="lamp" pos="1 1 0"><Lamp reach="2"/></object><object pos="-1 1 1"><Lamp reach="1"/></object><object pos="0 1 3"><Lamp reach="2"/></object>
        </object>
        """;

    /// <summary>
    /// "broad" and "narrow" start switched off and are covers that the tests lay over the rest.
    /// "aside" is pure red, by which its visibility is told.
    /// </summary>
    const string Page = """
        <panel>
          <image id="card" width="120" height="80" color="#FFEECC" radius="16" shadow="12 6 0.5" line="#AA3300"><text id="words" text="0"/></image>
          <image id="veil" color="#00000080" wide="true"/>
          <image id="badge" width="40" height="40" radius="20" color="#22AA55"/>
          <scroll id="list" bottom="0" height="90"><column id="content" left="0" right="0" top="0" fit="height" spacing="6">
            <image height="50" color="#FF8844" shadow="6 3 0.5"/><image height="50" color="#44FF88B0"/><image height="50" color="#8844FF"/>
          </column></scroll>
          <image id="aside" right="0" top="0" width="40" height="40" color="#FF0000"><Aside/></image>
          <group id="broad" active="false"><Broad/><image color="#335577"/><image id="stamp" width="90" height="60" color="#EEDD99"/></group>
          <group id="narrow" active="false"><image color="#FFFFEE"/></group>
        </panel>
        """;

    [Test]
    public void ACoverThatComesIsAsPaleBesideTheGameAsInIt()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        // The blue image covers the red one completely, and the group is pale as a whole. Were
        // each image made pale by itself, red would shine through the blue.
        File.WriteAllText(Path.Combine(folder, "Cover.xml"), """
            <group alpha="0.5"><image color="#FF0000" wide="true"/><image color="#0000FF" wide="true"/></group>
            """);
        var content = new Content(folder);
        using var host = new Host(new WindowDevice("Test") { dataFolder = folder });
        using (var window = new Window(Canvas.Make(300, 600), 300, 600, Title))
        {
            Raylib_cs.Raylib.SetWindowSize(700, 400);
            content["Cover"].Make(Canvas.Main!.owner);
            window.Run(20);
            using var shown = window.Shown();
            // In a window of 700 by 400 the game reaches from 250 to 450: one point is in its
            // middle, the other well to the left of it.
            var (inside, beside) = (shown.GetPixel(350, 300), shown.GetPixel(100, 300));
            Assert.That(Math.Abs(inside.Red - beside.Red) + Math.Abs(inside.Blue - beside.Blue), Is.LessThan(8), $"{inside} {beside}");
        }
        Directory.Delete(folder, recursive: true);
    }

    [Test]
    public void ALampLightsTheMiddleOfALargeFloor()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        // The camera looks straight down from 12 on a floor that is one single box, with the lamp
        // 1.5 above its middle. The floor's corners are far beyond the lamp's reach of 4, so light
        // reckoned at the corners alone would miss the middle.
        File.WriteAllText(Path.Combine(folder, "Floor.xml"), """
            <object>
              <object pos="0 12 0" rot="90 0 0"><Camera/></object><object><Daylight/></object>
              <box size="40 0.1 40" color="#446644"/><object pos="0 1.5 0"><Lamp light="#FFB860 6" reach="4"/></object>
            </object>
            """);
        var content = new Content(folder);
        using var host = new Host(new WindowDevice("Test") { dataFolder = folder });
        using (var window = new Window(Canvas.Make(300, 300), 300, 300, Title))
        {
            content["Floor"].Make();
            window.Run(20);
            using var shown = window.Shown();
            // Straight below the lamp, and near the left edge of the picture.
            var (below, aside) = (shown.GetPixel(150, 150), shown.GetPixel(20, 150));
            Assert.That(below.Red - aside.Red, Is.GreaterThan(30), $"{below} {aside}");
        }
        Directory.Delete(folder, recursive: true);
    }

    [Test]
    public void APieceOfTheTownThatGoesTakesItsShadowAlong()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        File.WriteAllText(Path.Combine(folder, "Square.xml"), """
            <object><object pos="0 12 0" rot="90 0 0"><Camera/></object><object><Daylight/></object><box size="40 0.1 40" color="#CCCCCC"/></object>
            """);
        var content = new Content(folder);
        using var host = new Host(new WindowDevice("Test") { dataFolder = folder });
        using (var window = new Window(Canvas.Make(300, 300), 300, 300, Title))
        {
            content["Square"].Make();
            window.Run(30);
            // The bare square, kept as the measure for both comparisons that follow.
            using var empty = window.Shown();
            // Counts the pixels whose red differs by more than 10 from the bare square, which
            // takes in the house as well as its shadow.
            int Others()
            {
                using var shown = window.Shown();
                return shown.Pixels.Zip(empty.Pixels).Count(pair => Math.Abs(pair.First.Red - pair.Second.Red) > 10);
            }
            var house = new SceneObject("house") { position = new(-2, 4, 0) };
            house.Add(new Model { baked = Painter.Ball(), isTown = true });
            window.Run(30);
            // Proves first that the house is seen at all; otherwise the check after its end would
            // pass for nothing.
            Assert.That(Others(), Is.GreaterThan(3000));
            house.Destroy();
            window.Run(30);                                 // some frames late
            Assert.That(Others(), Is.LessThan(20));
        }
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>From nearby one sees the inner sides of a flat roof, which lies lower then. Where the processor draws, its shadow on the ground may come later.</summary>
    [TestCase(true), TestCase(false), Platform("Linux")]
    public void ARoofThatIsMadeAnewLiesInNoOldShadow(bool hasCard)
    {
        // A house from an outline turned about its axis in four sides: up the wall at 3, then
        // inwards to the axis, which gives a flat roof at the given height.
        static Meshes House(float height)
        {
            var house = new Solid();
            house.Start(round: false);
            house.Turn([new(3, 0), new(3, height), new(3, height), new(0, height)], sides: 4, flat: true);
            return new(house.corners);
        }
        // Static, and set by force to try both ways of drawing on one machine. The finally block
        // returns it to null for the tests that follow.
        Easel.hasCard = hasCard;
        try
        {
            using var host = new Host(new WindowDevice("Test"));
            using var window = new Window(Canvas.Make(300, 300), 300, 300, Title);
            new SceneObject("eye") { position = new(0, 20, 0), angles = new(90, 0, 0) }.Add<Camera>();
            new SceneObject("sun").Add<Daylight>();
            new SceneObject("ground").Add(new Box { size = new(60, 0.1f, 60) });
            window.Run(10);                                 // shadows that come with an eye reach further
            var old = new SceneObject("far");
            old.Add(new Model { baked = House(4), isTown = true });
            window.Run(30);
            // The old house goes and the new one comes without a frame between them. The new roof
            // lies at 3.2, 0.8 below the old one, so a shadow still reckoned from the old house
            // would darken it.
            old.SetActive(false);
            new SceneObject("near").Add(new Model { baked = House(3.2f), isTown = true });
            List<SKBitmap> frames = [];
            // Each single frame is kept, since a wrong shadow may last for one frame only.
            for (var frame = 0; frame < 30; frame++)
            {
                window.Run(1);
                frames.Add(window.Shown());
            }
            // A patch of 20 by 20 in the middle of the picture, right on the roof.
            var roof = SKRectI.Create(140, 140, 20, 20);
            // The last frame is taken as settled, and pixels that are darker than there by more
            // than 10 are counted. Without a card the patch on the roof alone counts.
            int Darker(SKBitmap shown)
            {
                var count = 0;
                for (var x = 0; x < 300; x++)
                    for (var y = 0; y < 300; y++)
                        if ((hasCard || roof.Contains(x, y)) && frames[^1].GetPixel(x, y).Red - shown.GetPixel(x, y).Red > 10) count++;
                return count;
            }
            // Holds for the very first frame, too. The last one is compared with itself and gives
            // 0.
            Assert.That(frames.Select(Darker), Is.All.LessThan(20));
        }
        finally { Easel.hasCard = null; }
    }

    /// <summary>They are finer then. Whoever passes has only a part of the picture drawn anew, and its shadows must go on beside that.</summary>
    /// <param name="rows">Of posts: where the processor draws, the shadows of many are not there yet as the flight ends.</param>
    [TestCase(5), TestCase(50)]
    public void ShadowsFitTogetherAfterAFlight(int rows)
    {
        using var host = new Host(new WindowDevice("Test"));
        using var window = new Window(Canvas.Make(300, 300), 300, 300, Title);
        var eye = new SceneObject("eye") { position = new(0, 20, 0), angles = new(90, 0, 0) }.Add<Camera>();
        new SceneObject("sun").Add<Daylight>();
        new SceneObject("ground").Add(new Box { size = new(60, 0.1f, 60) });
        // The field stays about equally large while the posts get finer: with 5 rows they stand 3
        // apart and are 0.4 wide, with 50 rows 0.3 apart and 0.04 wide.
        float apart = 15f / rows, wide = 2f / rows;
        for (var k = 0; k < rows * rows; k++)
            new SceneObject("post") { position = new(k % rows * apart - 6, 1, k / rows * apart - 6), angles = new(0, 20, 0) }.Add(new Box { size = new(wide, 2, wide) });
        var passer = new SceneObject("passer") { position = new(1, 0.5f, 1) };
        passer.Add(new Box { size = new(0.3f) });
        window.Run(30);                                     // by now the posts stand still
        // The reach of the shadows grows from 20 to 26 within seven frames and ends at 27, while
        // the passer moves in each of them.
        for (eye.shadows = 20; eye.shadows < 27; eye.shadows++)
        {
            passer.position += new Vector3(0.1f, 0, 0);
            window.Run(1);
        }
        // Lets the shadows come to rest at their last reach, so that the next step meets a settled
        // picture.
        window.Run(30);
        // Now the passer alone moves, and what is drawn anew around it has to match the shadows
        // that were left as they were.
        passer.position += new Vector3(0.5f, 0, 0);
        window.Run(3);
        Assert.That(OldPixels.Count(window), Is.LessThan(20));
    }

    [Test]
    public void WhatStandsAsideLiesBelowAPage()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        File.WriteAllText(Path.Combine(folder, "Page.xml"), Page);
        using var host = new Host(new WindowDevice("Test") { dataFolder = folder });
        using (var window = new Window(Canvas.Make(300, 600), 300, 600, Title))
        {
            // The game takes 200 of the 1000 pixels, from 400 to 600, so what stands aside at the
            // right edge is far away from it.
            Raylib_cs.Raylib.SetWindowSize(1000, 400);
            var page = new Content(folder)["Page"].Make(Canvas.Main!.owner);
            // Gives the picture 20 frames to settle, then looks for red in the upper right corner,
            // where the aside stands.
            bool IsSeen()
            {
                window.Run(20);
                using var shown = window.Shown();
                return shown.GetPixel(990, 10) is { Red: > 200, Green: < 60 };
            }
            // Lays one cover over the page, looks, and takes it off again, so that the next look
            // starts from the bare page.
            bool IsSeenBelow(string id)
            {
                var cover = page.children.First(part => part.id == id);
                cover.SetActive(true);
                var isSeen = IsSeen();
                cover.SetActive(false);
                return isSeen;
            }
            // The calls run from left to right, and each look without a cover shows that the aside
            // has come back after the one before it.
            Assert.That((IsSeen(), IsSeenBelow("narrow"), IsSeen(), IsSeenBelow("broad"), IsSeen()), Is.EqualTo((true, false, true, false, true)));
        }
        Directory.Delete(folder, recursive: true);
    }

    [TestCase(300, 600)]
    [TestCase(700, 400)]
    public void WhatIsDrawnInPartsLooksLikeTheWhole(int width, int height)
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        File.WriteAllText(Path.Combine(folder, "Fair.xml"), Fair);
        File.WriteAllText(Path.Combine(folder, "Page.xml"), Page);
        File.WriteAllText(Path.Combine(folder, "Flag.gltf"), ModelFileRules.Flag());
        var content = new Content(folder);
        using var host = new Host(new WindowDevice("Test") { dataFolder = folder });
        using (var window = new Window(Canvas.Make(300, 600), 300, 600, Title))
        {
            Raylib_cs.Raylib.SetWindowSize(width, height);
            var (fair, page) = (content["Fair"].Make(), content["Page"].Make(Canvas.Main!.owner));
            // The thing itself first, then its children with all of theirs, in the order of the
            // document. Part below relies on that order where an id occurs twice.
            static IEnumerable<SceneObject> All(SceneObject thing) => thing.children.SelectMany(All).Prepend(thing);
            static SceneObject Part(SceneObject of, string id) => All(of).First(part => part.id == id);
            var (mover, ball, card, badge, veil) = (Part(fair, "mover"), Part(fair, "ball"), Part(page, "card"), Part(page, "badge"), Part(page, "veil"));
            var flag = content["Flag"].Make();
            (flag.position, flag.angles) = (new(-1, 0.5f, 0), new(0, 180, 0));
            flag.Get<Skeleton>()!.Play("rise");
            // A fixed seed makes each run do the same changes, so the round and number in a
            // failure message can be found again.
            var random = new Random(4);
            // Somewhere between -most and +most.
            float Some(float most) => (random.NextSingle() * 2 - 1) * most;
            static void Toggle(SceneObject thing) => thing.SetActive(!thing.active);
            // Each one touches a single thing in a single way. The failure message names a change
            // by its place here, and a new entry shifts what the seed picks in the rounds.
            Action[] changes =
            [
                () => mover.position = new(Some(3), 0.6f, Some(3)),
                () => Part(fair, "bird").position = new(Some(3), 1.5f + Some(1), Some(3)),       // also behind the glass
                () => Toggle(ball),
                () => Part(fair, "lamp").position = new(Some(3), 1, Some(3)),       // two of three count, the nearest
                () => Part(fair, "lamp").Get<Lamp>()!.light = new(SKColors.Orange, random.NextSingle() * 3),
                () => Part(fair, "board").Get<Text>()!.text = $"{random.Next(1000)}",
                () => card.rect!.anchoredPosition = new(Some(100), Some(200)),
                () => card.angles = new(0, 0, Some(40)),
                () => Part(page, "words").Get<Text>()!.text = $"{random.Next(1000)}",
                () => badge.rect!.anchoredPosition = new(Some(100), Some(200)),
                () => Toggle(badge),
                () => veil.Get<Image>()!.color = SKColors.Black.WithAlpha((byte)random.Next(200)),
                () => Toggle(Part(page, "aside")),
                () => Toggle(Part(page, "broad")),
                () => Part(page, "stamp").rect!.anchoredPosition = new(Some(300), Some(200)),
                () => Toggle(Part(page, "narrow")),
                () => Toggle(Part(fair, "lamp")),
                () => Daylight.Current.toSun = new(Some(1), 1, Some(1)),
                () => Part(page, "list").Get<ScrollView>()!.ScrollTo(random.NextSingle(), 0.1f),
                () => Part(page, "narrow").Get<CanvasGroup>()!.alpha = random.NextSingle(),
            ];
            window.Run(20);
            for (var round = 0; round < 120; round++)
            {
                var change = random.Next(changes.Length);
                changes[change]();
                // One, two or three frames in turn: a change must be right in the first frame that
                // shows it and stay right in those after it.
                window.Run(1 + round % 3);
                Assert.That(OldPixels.Count(window), Is.LessThan(20), $"round {round}, change {change}");
            }
            // Both covers at once, which the random rounds reach just by luck.
            foreach (var cover in new[] { "broad", "narrow" }) Part(page, cover).SetActive(true);
            foreach (var strength in new[] { 0.2f, 0.7f, 1 })
            {
                // From pale to opaque: what lies below is seen through at 0.2 and 0.7 and is
                // hidden at 1.
                Part(page, "narrow").Get<CanvasGroup>()!.alpha = strength;
                window.Run(2);
                Assert.That(OldPixels.Count(window), Is.LessThan(20), $"a page comes over a broad one: {strength}");
            }
            foreach (var cover in new[] { "broad", "narrow" }) Part(page, cover).SetActive(false);
            window.Run(3);
            card.Get<Image>()!.color = SKColors.Blue;
            // No frame has run since the colour changed, so the count must be high. This shows
            // that the low counts above mean something. At 300 by 600 the card has 120 x 80 = 9600
            // pixels, so 1000 leaves room for what may cover it.
            Assert.That(OldPixels.Count(window), Is.GreaterThan(1000), "what nobody has drawn yet is seen as old");
        }
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Looks at the screen and not at the window's own picture, with room for light and shading in
    /// the bounds.
    /// </summary>
    static bool IsRed(int x, int y)
    {
        using var image = OnScreen();
        return image.GetPixel(x, y) is { Red: > 150, Green: < 60, Blue: < 60 };
    }

    [Test]
    public void KeysNeverOvertakeTheLettersBeforeThem()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        File.WriteAllText(Path.Combine(folder, "Field.xml"), """<image><InputField textComponent="words"/><text id="words"/></image>""");
        var content = new Content(folder);
        using var host = new Host(new WindowDevice("Test") { dataFolder = folder });
        var canvas = Canvas.Make(300, 600);
        var field = content["Field"].Make(canvas.owner).Get<InputField>()!;
        var sent = "";
        // Each submission is added to the last, so the second check below sees both texts in a
        // row.
        field.onSubmit.Add(() => sent += field.text);
        using (var window = new Window(canvas, 300, 600, Title))
        {
            window.Run(5);
            Run("xdotool", "windowfocus", Run("xdotool", "search", "--name", Title));
            field.Focus();
            window.Run(5);
            Run("xdotool", "type", "--delay", "0", "a b");
            Run("xdotool", "key", "--delay", "0", "BackSpace", "Return");       // all within one frame, and up again
            window.Run(5);
            // The b is gone and the blank has stayed: BackSpace came after the three letters, and
            // Return after BackSpace.
            Assert.That(sent, Is.EqualTo("a "));

            field.Focus();
            window.Run(5);
            // The field still holds "a ". It is copied and pasted at the end, giving "a a ";
            // shift+Left marks the last blank, BackSpace deletes it, and "a a" is sent.
            Run("xdotool", "key", "--delay", "0", "ctrl+a", "ctrl+c", "End", "ctrl+v", "shift+Left", "BackSpace", "Return");
            window.Run(5);
            Assert.That(sent, Is.EqualTo("a a a"), "a command counts although its keys are up again");
            // Presses the main Enter key and leaves the one of the number pad alone.
            Run("xdotool", "keydown", "Return");
            window.Run(5);
            Assert.That(host.keyboard.IsDown(Key.Enter), "there are two Enter keys, and one is enough");
        }
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>Tells of the first finger whatever it does, once.</summary>
    sealed class Diary : Behaviour
    {
        public string told = "";
        public float wheel;

        protected override void Frame()
        {
            // Adds up the notches over the frames, so it doesn't matter how they are spread.
            wheel += Device.Current.wheel;
            foreach (var finger in Device.Current.fingers.touches)
                if (finger is { id: 0, phase: not TouchPhase.Stationary }) told += $"{finger.phase} {finger.position.X} {finger.position.Y}, ";
        }
    }

    [Test]
    public void WhateverTheMouseDoesWithinOneSlowFrameHappensInItsOrder()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        _ = new Content(folder);
        using var host = new Host(new WindowDevice("Test") { dataFolder = folder });
        var canvas = Canvas.Make(300, 600);
        var diary = canvas.owner.Add<Diary>();
        using (var window = new Window(canvas, 300, 600, Title))
        {
            var id = Run("xdotool", "search", "--name", Title);
            Run("xdotool", "windowmove", id, "0", "0", "windowfocus", id);
            window.Run(5);
            // One call sends all of this while no frame runs, so the whole lot is waiting when the
            // next frame begins.
            Run("xdotool", "mousemove", "100", "100", "click", "1", "click", "1",
                "mousemove", "120", "500", "mousedown", "1", "mousemove", "150", "300", "mouseup", "1", "mousemove", "10", "10", "click", "4", "click", "4", "click", "4");
            // A finger has one phase in a frame, so the seven entries expected below must be
            // spread over several frames; twelve leave room for them.
            window.Run(12);
        }
        // The mouse counts from above and the game from below in 600: 100 becomes 500, 500 becomes
        // 100, and 300 stays. The last move, to 10, 10, has no button down and leaves no entry.
        Assert.That((diary.told, diary.wheel), Is.EqualTo(("Began 100 500, Ended 100 500, Began 100 500, Ended 100 500, "
            + "Began 120 100, Moved 150 300, Ended 150 300, ", 3)), "two clicks, a throw, and three notches of the wheel");
        Directory.Delete(folder, recursive: true);
    }

    [Test]
    public void WhatIsLetGoWhileTheWindowIsPutAwayPressesNothingAfterwards()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        _ = new Content(folder);
        using var host = new Host(new WindowDevice("Test") { dataFolder = folder });
        var canvas = Canvas.Make(300, 600);
        var diary = canvas.owner.Add<Diary>();
        using (var window = new Window(canvas, 300, 600, Title))
        {
            var id = Run("xdotool", "search", "--name", Title);
            Run("xdotool", "windowmove", id, "0", "0", "windowfocus", id, "mousemove", "100", "100", "mousedown", "1");
            window.Run(5);
            // The button goes up while the window is off the screen and can't be told of it.
            Run("xdotool", "windowunmap", id, "mouseup", "1");
            window.Run(5);
            Run("xdotool", "windowmap", "--sync", id, "windowfocus", id);
            window.Run(5);
            // A move after the return must not be taken for a drag of the press that was lost.
            Run("xdotool", "mousemove", "150", "300");
            window.Run(5);
        }
        // The press is called off and not ended, for an end could count as a click. Nothing
        // follows after the return.
        Assert.That(diary.told, Is.EqualTo("Began 100 500, Cancelled 100 500, "));
        Directory.Delete(folder, recursive: true);
    }

    [Test]
    public void WithoutADisplayThereIsOnePlainSentence()
    {
        // Must come before the host and the window, so that they find the wrong name.
        SetDisplay(":nowhere");
        // A host by itself has to do without a display; it is made outside the check, so an
        // exception here would fail the test.
        using var host = new Host();
        Assert.Throws<NoDisplayException>(() => new Window(Canvas.Make(375, 600)));
    }
}
