/*
 * Draws templates on a canvas of 100 by 100 and tells from eight pixels what can be seen. Look
 * writes a template, makes it under the canvas, plays a frame, takes a screenshot and returns a
 * letter for each red point and a dot for the others, so an expected picture is a string such as
 * "NESW1234". The last test leaves the canvas alone and checks how many bytes ModelPictures keeps
 * for pictures that nobody looks at.
 */
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>What an image looks like, looked up in its pixels.</summary>
public class PictureRules
{
    const string Red = "#FF0000";
    Headless _game = null!;
    TestContent _content = null!;

    [SetUp]
    public void Start()
    {
        Log.Errors.Clear();
        (_content, _game) = (new(), new(100, 100));
        // As many units as pixels: a radius of 50 or a border of 1 in a template can be read as
        // pixels.
        _game.canvas.units = 100;
    }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        _content.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }

    /// <summary>Whether the points that are named show red: the middles of the four sides, then the corners.</summary>
    string Look(string template, Action<SceneObject>? change = null)
    {
        var made = _content.Write(template).Make(_game.canvas.owner);
        // The change comes before the frame is played, so the screenshot already shows it.
        change?.Invoke(made);
        _game.host.Step();
        var file = Path.GetTempFileName();
        _game.Screenshot(file);
        using var shot = SKBitmap.Decode(File.ReadAllBytes(file));
        File.Delete(file);
        // The side points lie 2 off the middle, so a clockwise sweep from the top includes N at
        // once and S only after half a turn. White fails the test through its green, black through
        // its red.
        return string.Concat(new (char, int, int)[] { ('N', 52, 10), ('E', 90, 52), ('S', 48, 90), ('W', 10, 48), ('1', 2, 2), ('2', 97, 2),
            ('3', 97, 97), ('4', 2, 97) }
            .Select(point => shot.GetPixel(point.Item2, point.Item3) is { Red: > 200, Green: < 60 } ? point.Item1 : '.'));
    }

    /// <summary>
    /// Fill cuts at a share of the width or height: 0.7 from the left reaches x = 70, which loses
    /// E, 2 and 3. Around, 0.4 is 144 degrees from the top, past corner 3 at 135 but short of S.
    /// </summary>
    [TestCase("", "NESW1234")]
    [TestCase("fill='0.7'", "N.SW1..4")]
    [TestCase("fill='0.7' fillFrom='right'", "NES..23.")]
    [TestCase("fill='0.7' fillFrom='bottom'", ".ESW..34")]
    [TestCase("fill='0.4' fillFrom='around'", "NE...23.")]
    [TestCase("radius='20 0 20 0'", "NESW.2.4")]
    [TestCase("fade='#0000FF #FF0000'", "..S...34")]
    public void AFaceShowsItsPart(string settings, string seen)
        => Assert.That(Look($"<image color='{Red}' {settings}/>"), Is.EqualTo(seen));

    /// <summary>
    /// A radius of 50 makes a circle of the square, which cuts the corners off the child. The
    /// mask's own image is not cut, only hidden by `showGraphic`.
    /// </summary>
    [TestCase("<image color='#00FF00'><Mask radius='50'/><image color='#FF0000'/></image>", "NESW....")]
    [TestCase("<image color='#FF0000'><Mask radius='50'/></image>", "NESW1234")]
    [TestCase("<image color='#FF0000'><Mask radius='50' showGraphic='false'/></image>", "........")]
    public void AMaskCutsWhatLiesInIt(string template, string seen) => Assert.That(Look(template), Is.EqualTo(seen));

    [Test]
    public void PicturesMadeByCodeAreStretchedFramedAndTinted()
    {
        using var paper = SKSurface.Create(new SKImageInfo(10, 4));
        // White takes on the tint and black stays black, so the black column shows how far the
        // left edge is stretched. Unstretched, 10 by 4 fills only the band from y = 30 to 70,
        // which misses N, S and the corners.
        paper.Canvas.Clear(SKColors.White);
        using (var ink = new SKPaint { Color = SKColors.Black }) paper.Canvas.DrawRect(0, 0, 1, 4, ink);
        using var pixels = paper.Snapshot();
        void Show(SceneObject thing) => thing.Get<Image>()!.picture = Picture.Of(pixels);
        Assert.That(Look($"<image color='{Red}'/>", Show), Is.EqualTo(".E......"), "it keeps its shape");
        Assert.That(Look($"<image color='{Red}' stretch='true'/>", Show), Is.EqualTo("NES..23."),
            "its black edge is ten times as wide as before");
        Assert.That(Look($"<image color='{Red}' border='1 0 0 0'/>", Show), Is.EqualTo("NESW1234"), "a border keeps its width of one");
    }

    [Test]
    public void PicturesOfModelsMakeRoomWhenNobodyHasLookedForLong()
    {
        // The room is 12 MiB.
        const int Many = 120, Room = 12 << 20;
        var box = new SceneObject("box");
        SKImage Take(Sitter sitter)
        {
            using var surface = SKSurface.Create(new SKImageInfo(sitter.size, sitter.size))!;
            return surface.Snapshot();
        }
        void Look(Sitter sitter)
        {
            // Reading the pixels marks the sitter as looked at; TakeAll then makes the pictures
            // that are wanted.
            _ = sitter.pixels;
            ModelPictures.TakeAll(Take);
        }
        var sitters = Enumerable.Range(0, Many).Select(_ => new Sitter(() => box)).ToList();
        sitters.ForEach(Look);
        Assert.That(sitters.TrueForAll(sitter => sitter.bytes > 0), "a long list may show them all");
        // In these frames nobody looks, so all pictures grow old. ForgetOld must then get below
        // the room, but not throw away more than needed: at least half of it stays filled.
        for (var frame = 0; frame < 700; frame++) _game.host.Step();
        ModelPictures.ForgetOld();
        Assert.That(sitters.Sum(sitter => sitter.bytes), Is.InRange(Room / 2, Room), "also when nobody shows another one");
        Look(sitters[0]);
        Assert.That(sitters[0].bytes, Is.Positive, "whoever looks sees it again");
    }
}
