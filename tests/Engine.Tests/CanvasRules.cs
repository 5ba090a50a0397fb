/*
 * Tests the canvas from templates written in the test itself: what a solid page covers, how fading
 * and shadows look, how lists scroll, which object a finger reaches, and where layouts put things.
 * Show makes a template on the canvas and steps the host once; a test then moves fingers or steps
 * time through _game and reads positions, offsets or active flags. Who was touched, and in what
 * order, is read from the diary that the Reporter behaviours share. Screen positions are in a view
 * of 375 by 667, with y growing upwards.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>A canvas under the player's fingers: who is told what, and where things lie.</summary>
public class CanvasRules : WithContent
{
    /// <summary>
    /// The diary is static and outlives a test, so entries left by one would otherwise stand before
    /// those of the next.
    /// </summary>
    [SetUp] public void Begin() => Reporter.Diary = "";

    /// <summary>
    /// The one step after making lets the host work on the new objects before a test measures or
    /// touches them.
    /// </summary>
    SceneObject Show(string template)
    {
        var made = _content.Write(template).Make(_game.canvas.owner);
        _game.host.Step();
        return made;
    }

    /// <summary>
    /// Positions count from the middle of the parent, y upwards. In a grid of 200 by 100 with cells
    /// of 20, spacing 5 and two columns, the third cell starts the second row, so its middle is at
    /// -100 + 10 = -90 and 50 - 20 - 5 - 10 = 15.
    /// </summary>
    static (float, float, float, float) Place(SceneObject thing)
        => (thing.rect!.localPosition.X, thing.rect.localPosition.Y, thing.rect.width, thing.rect.height);

    // ---- what covers the world

    const string Page = """<image id="page" left="0" right="0" top="0" bottom="0" color="#FFFFFF"><group id="content"/></image>""";

    /// <summary>
    /// The expected value is the share of the height, from the top, that still has to be drawn. The
    /// page of 200 at the bottom leaves 667 - 200 = 467 free, and its round corners 20 more, which
    /// gives 487 of 667. A gap of 40 at the side or a translucent colour covers nothing, so all of
    /// it stays free.
    /// </summary>
    [TestCase(Page, 0)]
    [TestCase("""<image left="0" right="0" bottom="0" height="200" radius="20 20 0 0" color="#FFFFFF"/>""", 487f / 667)]
    [TestCase("""<image left="0" right="40" bottom="0" height="200" color="#FFFFFF"/>""", 1)]
    [TestCase("""<image left="0" right="0" bottom="0" height="200" color="#FFFFFF80"/>""", 1)]
    public void WhatASolidPageCoversNeedNotBeDrawn(string template, float free)
    {
        Show(template);
        Assert.That(_game.canvas.ShareAboveCover(), Is.EqualTo(free).Within(0.001f));
    }

    /// <summary>
    /// The strength of the group counts at the moment of asking: no step lies between setting alpha
    /// and reading the share.
    /// </summary>
    [Test]
    public void APageThatFadesInCoversNothingYet()
    {
        var fade = Show(Page).Add<CanvasGroup>();
        fade.alpha = 0.5f;
        Assert.That(_game.canvas.ShareAboveCover(), Is.EqualTo(1));
        fade.alpha = 1;
        Assert.That(_game.canvas.ShareAboveCover(), Is.Zero);
    }

    /// <summary>What fades is drawn on a picture of its own, which must have room for all that stands over the edges.</summary>
    [Test]
    public void WhatFadesLosesNothingOfItself()
    {
        // Nearly everything here reaches beyond the panel's own 40 by 40: shadows, a turned image,
        // text in a panel without size, and a list far to the left. A picture only as large as the
        // panel would cut them off.
        var small = Show("""
            <panel width="40" height="40">
              <image color="#FF0000" shadow="12 6 0.8"/>
              <image left="90" top="-70" width="30" height="30" color="#00FF00" rot="0 0 45" shadow="8 2 0.5"/>
              <panel left="-60" top="0" width="0" height="0"><panel><text width="10" height="10" fontSize="30" color="#0000FF" text="Lantern"/></panel></panel>
              <scroll left="-150" top="60" width="60" height="60"><column id="content" left="0" right="0" top="0" fit="height"><image height="200" color="#FFFF00"/></column></scroll>
            </panel>
            """).Add<CanvasGroup>();
        // Draws the whole canvas on white at the given strength, so two results can be compared
        // pixel by pixel.
        SKColor[] Draw(float strength)
        {
            small.alpha = strength;
            using var picture = new SKBitmap(375, 667);
            using var paper = new SKCanvas(picture);
            paper.Clear(SKColors.White);
            _game.canvas.Draw(paper);
            return picture.Pixels;
        }
        static int Difference(SKColor a, SKColor b) => Math.Abs(a.Red - b.Red) + Math.Abs(a.Green - b.Green) + Math.Abs(a.Blue - b.Blue);
        var whole = Draw(1);
        // Makes sure that the parts were drawn at all, since two empty white pictures would agree
        // as well.
        Assert.That(whole.Count(static color => color != SKColors.White), Is.GreaterThan(9000));
        // At 0.99 a full channel moves by about 2.6, so red on white differs by about 5 over its
        // two changed channels. Had red been cut off, the difference would be 510.
        Assert.That(whole.Zip(Draw(0.99f), Difference).Max(), Is.LessThan(12));
    }

    /// <summary>They are not blurred anew for each of them.</summary>
    [Test]
    public void ShadowsAreAsSoftAsTheyShouldBeInAnySize([Values(0.2f, 0.4f, 1, 1.7f, 3.3f, 9)] float scale, [Values(4, 20)] float radius)
    {
        const float Side = 40, Softness = 8;
        // The picture holds only alpha, one byte a pixel, so the arrays compare how dense the
        // shadow is and not its colour.
        byte[] Draw(Action<SKCanvas> draw)
        {
            using var picture = new SKBitmap(new SKImageInfo(400, 400, SKColorType.Alpha8));
            using var paper = new SKCanvas(picture);
            // Puts the scaled square in the middle, but on a whole pixel, so that both drawings
            // start from the same place: at scale 9 it begins at 200 - 180 = 20.
            paper.Translate(MathF.Round(200 - Side / 2 * scale), MathF.Round(200 - Side / 2 * scale));
            paper.Scale(scale);
            draw(paper);
            return picture.GetPixelSpan().ToArray();
        }
        var thing = new SceneObject("thing").OnCanvas();
        // The default colour is transparent, so the face itself adds nothing and only its shadow
        // is left to compare. With a radius of 20, half the side, the square is a circle.
        var face = new Image { color = default, shadow = new(Softness, 0, 1), radius = new(radius, radius, radius, radius) };
        thing.Add(face);
        // The measure is a blur that Skia works out directly at each scale, with a sigma of half
        // the softness, here 4.
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, Softness / 2);
        using var paint = new SKPaint { MaskFilter = blur, IsAntialias = true };
        var wanted = Draw(paper => paper.DrawRoundRect(0, 0, Side, Side, radius, radius, paint));
        Assert.That(Draw(paper => face.Draw(paper, Side, Side)).Zip(wanted, static (a, b) => Math.Abs(a - b)).Max(), Is.LessThan(32), "of 255 shades");
    }

    // ---- scrolling

    const string List = """
        <scroll id="list" width="200" height="300">
          <column id="content" left="0" right="0" top="0" fit="height">
            <image id="rows" height="100" tap="SetTrigger(a)"><Animator/></image><image height="100"/><image height="100"/>
            <scroll id="aside" horizontal="true" height="100"><row id="content" left="0" top="0" bottom="0" fit="width"><image id="cards" width="150"/><image width="150"/></row></scroll>
            <image height="400"/>
          </column>
        </scroll>
        """;

    [Test]
    public void AListGlidesOnAndSpringsBackFromItsEnds()
    {
        var list = Show(List).Get<ScrollView>()!;
        // The content is 100 + 100 + 100 + 100 + 400 = 800 high in a view of 300, which leaves 500
        // hidden. A normalized y of 1 is the top.
        Assert.That((list.hidden, list.normalizedPosition), Is.EqualTo((500f, new Vector2(0, 1))));
        _game.Drag(new(187, 250), new(187, 350), 5);
        var thrown = list.offset;
        _game.Step(0.3f);
        Assert.That((thrown, list.offset), Is.EqualTo((115f, 310f)).Within(20), "it follows the finger, then glides");

        list.progress = 0;
        _game.Press(new(187, 300));
        // The finger goes down by 180 in all, pulling the list beyond its start. The offset turns
        // negative, but must stay well short of -180.
        for (var i = 0; i < 10; i++) { _game.host.fingers.Move(0, new(187, 300 - 20 * i)); _game.host.Step(); }
        Assert.That(list.offset, Is.InRange(-140f, -40f), "it gives way less than the finger pulls");
        _game.Lift();
        _game.Step(1.5f);
        // Both must be exactly zero: the list has come to rest at its start, not merely near it.
        Assert.That((list.offset, list.velocity), Is.EqualTo((0f, 0f)));
    }

    [Test]
    public void ABroaderListIsReadOnWhereOneWasAndHeadingsFillIt()
    {
        var list = Show("""
            <scroll width="200" height="100"><flow id="content" left="0" right="0" top="0" fit="height">
              <image id="head" width="400" height="50"/><image width="200" height="150"/><image width="200" height="150"/><image width="200" height="150"/><image width="200" height="150"/>
            </flow></scroll>
            """).Get<ScrollView>()!;
        // At width 200 each of the four images has a row of its own: 50 + 4 * 150 = 650, less the
        // view of 100, hides 550, and 0.6 of that is 330. At 400 two share a row, so 50 + 2 * 150
        // - 100 = 250 is hidden and the offset becomes 150. The share is what stays the same, and
        // the heading is never wider than the list.
        list.progress = 0.6f;
        _game.Step(0.1f);
        var seen = new List<(float, float, float)>();
        foreach (var width in (int[])[200, 400, 200])
        {
            list.rect.sizeDelta = new(width, 100);
            _game.Step(0.1f);
            seen.Add((list.owner.Find("head")!.rect!.width, list.hidden, list.offset));
        }
        Assert.That(seen, Is.EqualTo(new[] { (200f, 550f, 330f), (400f, 250f, 150f), (200f, 550f, 330f) }).Within(0.1f));
    }

    [Test]
    public void WhatRunsAcrossAListBelongsToTheListAroundIt()
    {
        var list = Show(List);
        var (down, aside) = (list.Get<ScrollView>()!, list.Find("aside")!.Get<ScrollView>()!);
        // The inner list begins 300 down the content and the view is 300 high, so without this it
        // would lie just out of sight. Now it fills the lowest 100 of the view, and the middle of
        // the card can be touched.
        down.offset = 100;
        var card = list.Find("cards")!.rect!.OnScreen(0.5f, 0.5f);
        // Mostly sideways, so the inner list takes the drag and the outer one must not move at
        // all; the second drag, mostly upwards, goes the other way round.
        _game.Drag(card, card + new Vector2(-60, 5));
        Assert.That((aside.offset > 30, down.offset), Is.EqualTo((true, 100f)));
        // A list still gliding from the first drag would change its offset during the second one,
        // and the comparison with before would fail.
        aside.StopMovement();
        var before = aside.offset;
        _game.Drag(card, card + new Vector2(5, 60));
        Assert.That((aside.offset, down.offset > 140), Is.EqualTo((before, true)));
    }

    [Test]
    public void PagesComeToRestInTheMiddle()
    {
        var view = Show("""
            <scroll width="200" height="100" horizontal="true">
              <ScrollSnap/>
              <row id="content" left="0" top="0" bottom="0" fit="width"><image width="200"/><image width="200"/><image width="200"/></row>
            </scroll>
            """);
        // Each change adds its page number to the text, so it shows both how often the page
        // changed and in what order.
        var (snap, pages) = (view.Get<ScrollSnap>()!, "");
        snap.onPageChanged += page => pages += page;
        // Only 50 of a page's 200, but within 4 steps: speed turns the page, not distance.
        _game.Drag(new(250, 333), new(200, 333), 4);
        _game.Step(0.5f);
        Assert.That((snap.page, view.Get<ScrollView>()!.offset), Is.EqualTo((1, 200f)), "a push is enough to leaf on");
        // A slow pull of 15 back over 30 steps is too little to leave page 1, so it adds nothing
        // to the text.
        _game.Drag(new(250, 333), new(265, 333), 30);
        _game.Step(0.5f);
        // Beyond the last page, so it ends on page 2; the text is then "12" and the list is at its
        // far end.
        snap.GoTo(9);
        _game.Step(0.5f);
        Assert.That((pages, view.Get<ScrollView>()!.normalizedPosition.X), Is.EqualTo(("12", 1f)));
    }

    [Test]
    public void AScreenAtRestAndAListThatGlidesLeaveNoGarbage()
    {
        var list = Show("""
            <panel>
              <scroll id="list" top="100"><column id="content" left="0" right="0" top="0" fit="height"><image height="9000"/><image height="9000" shadow="8 2 0.4" radius="9"/></column></scroll>
              <panel top="0" height="30"><Slider/><image id="knob" width="20"/></panel>
              <image top="40" height="40"><InputField textComponent="words" text="still"/><text id="words"/></image>
              <image top="80" width="20" height="20"><Spin/></image>
            </panel>
            """).Find("list")!.Get<ScrollView>()!;
        // The input field reaches from 40 to 80 below the top, which puts its middle at 667 - 60 =
        // 607. The tap makes it the keyboard's writer, so a field being written in is measured
        // too.
        _game.Tap(new Vector2(187, 607));
        // What is allocated only at first, by the tap or by early drawings, is over before
        // counting starts.
        for (var i = 0; i < 150; i++) Frame();
        list.velocity = 2000;
        var (before, start) = (GC.GetAllocatedBytesForCurrentThread(), list.offset);
        for (var i = 0; i < 60; i++) Frame();
        var spent = GC.GetAllocatedBytesForCurrentThread() - before;
        // No bytes count only if the list really moved and the field still has the keyboard;
        // otherwise the test would have measured a screen that does nothing.
        Assert.That((spent, list.offset > start + 100, _game.host.keyboard.writer is not null), Is.EqualTo((0L, true, true)));

        void Frame()
        {
            _game.host.Step();
            _game.Draw();
        }
    }

    // ---- fingers

    [Test]
    public void FingersAreToldApartAndTapsFromDrags()
    {
        Show("""
            <panel>
              <image id="left" left="0" width="100" height="100"><Reporter/><image id="inner" width="20" height="20"/></image>
              <image id="right" right="0" width="100" height="100"><Reporter/></image>
            </panel>
            """);
        // This lands on the inner image, which has no Reporter, so the touch goes up to the parent
        // and is written down as "left".
        _game.Press(new(50, 333), finger: 0);
        _game.Press(new(350, 333), finger: 1);
        _game.Lift(1);
        _game.Lift(0);
        Assert.That(Reporter.Diary, Is.EqualTo("left.down right.down right.up right.click left.up left.click "));
        Reporter.Diary = "";
        // The finger ends at 420, above the image, whose top is at about 383. The drag still
        // belongs to the object where it began, and each of the 3 steps gives one entry.
        _game.Drag(new(50, 333), new(50, 420), 3);
        Assert.That(Reporter.Diary, Is.EqualTo("left.down left.begin left.drag left.drag left.drag left.up left.end "),
            "up comes before the end of the drag, and no click");
    }

    /// <summary>
    /// The first tap uncovers a page that lies over the button. A second tap on the same spot 0.15
    /// seconds later must not reach that page, or a double click would buy something.
    /// </summary>
    [Test]
    public void ADoubleClickDoesNotPressWhatHasJustCome()
    {
        Show("""
            <panel>
              <image id="good" tap="buy.SetActive(true)"><Reporter/></image>
              <image id="buy" active="false"><Reporter/></image>
            </panel>
            """);
        // Keeps only the clicks; the empty word after the diary's last space drops out as well.
        var clicks = () => string.Join(' ', Reporter.Diary.Split(' ').Where(word => word.EndsWith(".click")));
        _game.Tap(new Vector2(100, 100));
        _game.Step(0.15f);
        _game.Tap(new Vector2(100, 100));
        Assert.That(clicks(), Is.EqualTo("good.click"));
        _game.Tap(new Vector2(300, 100));
        Assert.That(clicks(), Is.EqualTo("good.click buy.click"), "elsewhere it is a click of its own");
        _game.Tap(new Vector2(300, 100));
        Assert.That(clicks(), Is.EqualTo("good.click buy.click buy.click"), "what was there the first time may be pressed quickly");
    }

    [Test]
    public void AButtonGivesWayUnderTheFinger()
    {
        var button = Show("""<image id="bell" width="100" height="50" tap="bell.SetActive(false)"/>""");
        _game.Press(new(187, 333));
        _game.Step(0.2f);
        Assert.That(button.rect!.pressed, Is.EqualTo(0.95f));
        // The finger leaves the button before it is lifted, so the button grows back and its tap
        // action must not run.
        _game.host.fingers.Move(0, new(10, 10));
        _game.host.Step();
        _game.Lift();
        _game.Step(0.2f);
        Assert.That((button.rect.pressed, button.active), Is.EqualTo((1f, true)), "who lifts his finger elsewhere has not tapped it");
        _game.Press(button.rect.OnScreen(0.5f, 0.5f));
        _game.Step(0.2f);
        // The finger is lifted while the button is inactive. When it comes back it must have its
        // full size, although it was off when the finger left.
        button.SetActive(false);
        _game.Lift();
        button.SetActive(true);
        _game.Step(0.2f);
        Assert.That(button.rect.pressed, Is.EqualTo(1), "its page went under the finger");
        // It fills the canvas and is made last, so it lies over the button. It keeps its size
        // under the finger, yet lifting there still counts as a tap.
        var backdrop = Show("""<image id="dim" tap="dim.SetActive(false)"/>""");
        _game.Press(new(20, 20));
        _game.Step(0.2f);
        Assert.That(backdrop.rect!.pressed, Is.EqualTo(1), "no edges where the view was dimmed");
        _game.Lift();
        Assert.That(backdrop.active, Is.False);
    }

    [Test]
    public void AGroupLetsTouchesThroughOrForbidsThem()
    {
        var screen = Show("""
            <panel>
              <image id="below" tap="below.SetActive(false)"/>
              <group id="group"><image id="above" tap="above.SetActive(false)"/></group>
            </panel>
            """);
        var group = screen.Find("group")!.Get<CanvasGroup>()!;
        // The group still catches the touch but does nothing with it, so neither image reacts.
        // Only without blocksTouches does the same tap fall through to the image below.
        group.interactable = false;
        _game.Tap(new Vector2(100, 100));
        Assert.That((screen.Find("above")!.active, screen.Find("below")!.active), Is.EqualTo((true, true)));
        group.blocksTouches = false;
        _game.Step(0.5f);
        _game.Tap(new Vector2(100, 100));
        Assert.That((screen.Find("above")!.active, screen.Find("below")!.active), Is.EqualTo((true, false)));
    }

    [Test]
    public void ABoardInTheWorldCanBeTouched()
    {
        var yard = _content.Write("""
            <object>
              <object pos="0 0 -5"><Camera fov="60"/></object>
              <canvas id="far" pos="0 0 2" scale="0.01" width="400" height="400"><image id="wall"><Reporter/></image></canvas>
              <canvas id="near" pos="0 1 0" scale="0.01" width="100" height="100"><image id="sign"><Reporter/></image></canvas>
            </object>
            """).Make();
        _game.host.Step();
        // The wall is behind the sign as well: the line from the camera through the sign's middle
        // is at height 1 * 7 / 5 = 1.4 when it reaches the wall, which goes up to 2. The nearer
        // canvas must win.
        _game.Tap(yard.Find("sign")!);
        // The middle of the view looks along height 0, under the sign, whose lower edge is at 0.5,
        // and so meets the wall.
        _game.Tap(new Vector2(187, 333));
        Assert.That(Reporter.Diary, Is.EqualTo("sign.down sign.up sign.click wall.down wall.up wall.click "));
    }

    [Test]
    public void ASliderFollowsTheFinger()
    {
        var slider = Show("""
            <panel width="200" height="26"><Slider maxValue="10" wholeNumbers="true"/><image id="fill"/><image id="knob" width="26" height="26"/></panel>
            """).Get<Slider>()!;
        // The slider begins at 87.5, so the finger stops 150 along its 200. Whole numbers make
        // that 8 of 10; the knob can travel 200 - 26 = 174, and 0.8 of this puts its corner at
        // 139.2.
        _game.Drag(new(100, 333), new(187.5f + 50, 333));
        Assert.That((slider.value, slider.fill!.fill, slider.knob!.corner.X), Is.EqualTo((8f, 0.8f, 0.8f * (200 - 26))).Within(0.001));
    }

    // ---- layout

    [TestCase("<panel width='200' height='100'><panel id='x' aspect='4'/></panel>", 0, 0, 200, 50)]
    [TestCase("<panel width='200' height='100'><panel id='x' aspect='0.5' aspectFit='width'/></panel>", 0, 0, 50, 100)]
    [TestCase("<panel width='200' height='100'><panel id='x' aspect='1' aspectFit='inside'/></panel>", 0, 0, 100, 100)]
    [TestCase("<panel width='200' height='100'><panel id='x' aspect='1' aspectFit='cover'/></panel>", 0, 0, 200, 200)]
    [TestCase("<column width='200' height='100' padding='10'><panel id='x' aspect='4'/></column>", 0, 17.5f, 180, 45)]
    [TestCase("<row width='200' height='100' reverse='true'><panel width='20'/><panel id='x' width='30'/></row>", -85, 0, 30, 100)]
    [TestCase("<grid width='200' height='100' cell='20' spacing='5' columns='2' align='topleft'><panel/><panel/><panel id='x'/></grid>",
        -90, 15, 20, 20)]
    [TestCase("<flow width='200' height='100' align='top'><panel id='x' width='90' height='20'/></flow>", -45, 40, 90, 20)]
    [TestCase("<panel width='200' height='100'><row id='x' left='0' top='0' fit='both' least='50 60'><panel width='20' height='20'/></row></panel>", -100, 50, 50, 60)]
    public void ThingsLieWhereTheyShould(string template, float x, float y, float width, float height)
        => Assert.That(Place(Show(template.Replace('\'', '"')).Find("x")!), Is.EqualTo((x, y, width, height)));

    [Test]
    public void WhatALayoutHasPlacedStaysWhenItIsSwitchedOff()
    {
        var column = Show("""<column width="200" height="100" spacing="4"><panel height="20"/><panel id="x" height="20"/></column>""");
        var place = Place(column.Find("x")!);
        column.Get<Column>()!.enabled = false;
        // Asks for a layout while the column is off, which must neither move its children nor put
        // them back.
        column.rect!.LayOutNow();
        Assert.That(Place(column.Find("x")!), Is.EqualTo(place));
        // Once the column is off, a child can be moved by hand: 7 on the screen is 7 in the
        // parent, as nothing here is scaled.
        column.Find("x")!.rect!.screenPosition += new Vector2(7, 0);
        Assert.That(column.Find("x")!.rect!.localPosition.X, Is.EqualTo(place.Item1 + 7));
    }

    [Test]
    public void AThingCanChangeItsParentAndStayWhereItIs()
    {
        var screen = Show("""<panel><panel id="from" left="20" top="30" right="40" bottom="50"><image id="mark" left="5" top="5" right="5" height="20"/></panel><panel id="to" left="100" width="80" height="80"/></panel>""");
        // It is tied to both sides of its parent, so its width is 375 - 20 - 40 - 5 - 5 = 305.
        // Keeping those distances in the new parent, 80 wide, would shrink it to 70.
        var mark = screen.Find("mark")!;
        var before = (mark.rect!.OnScreen(0, 0), mark.rect.OnScreen(1, 1));
        mark.SetParentInPlace(screen.Find("to"));
        // The step lets the layout run under the new parent, so the corners are compared after it
        // and not just after the move. Two opposite corners settle both place and size.
        _game.host.Step();
        Assert.That((mark.rect.OnScreen(0, 0), mark.rect.OnScreen(1, 1)), Is.EqualTo(before));
    }
}

/// <summary>Writes down what fingers do to it.</summary>
public sealed class Reporter : Behaviour, IPointerDown, IPointerUp, IPointerClick, IDraggable
{
    /// <summary>
    /// One text for all Reporters, so that it keeps the order in which different objects were
    /// reached, as in "left.down right.down".
    /// </summary>
    public static string Diary = "";

    /// <summary>
    /// The name is the id from the template, and the space at the end parts the entries, so
    /// expected texts end with one too.
    /// </summary>
    void Write(string what) => Diary += $"{owner.name}.{what} ";

    public void OnPointerDown(Pointer pointer) => Write("down");
    public void OnPointerUp(Pointer pointer) => Write("up");
    public void OnPointerClick(Pointer pointer) => Write("click");
    public void OnBeginDrag(Pointer pointer) => Write("begin");
    public void OnDrag(Pointer pointer) => Write("drag");
    public void OnEndDrag(Pointer pointer) => Write("end");
}
