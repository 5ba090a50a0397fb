/*
 * Checks the small helpers that the rest of the game leans on: colours, mail addresses, texts and
 * times, line breaks, places on a canvas, lists of rows, trees of objects and pictures. The tests
 * don't depend on one another; what they share is the fresh game from the base class. Helpers that
 * need a layout or a later frame get an object in the scene and a step of the host before the
 * result is read.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore.Tests;

public class HelperRules : GameTest
{
    /// <summary>
    /// The text is red, green, blue, alpha, and the result has alpha in front. Eight digits bring
    /// their own alpha, 80 here, and the opacity of 100 is ignored. Otherwise the opacity is a
    /// percentage: 50 gives 127.5, cut down to 7F.
    /// </summary>
    [TestCase("#FF000080", 100, 0x80FF0000)]
    [TestCase("0xff0000", 100, 0xFFFF0000)]
    [TestCase("FF0000", 0, 0x00FF0000u)]
    [TestCase("00FF00A", 50, 0x7F00FF00u)]                  // seven characters have no alpha of their own
    public void Colors(string text, int opacity, long argb) => Assert.That((uint)text.HexToColor((byte)opacity), Is.EqualTo((uint)argb));

    /// <summary>
    /// Null is answered with false and doesn't throw. The line break at the end matters because $
    /// in a .NET pattern also matches before a last \n. A numeric host is held to the range of its
    /// bytes, so 999 fails.
    /// </summary>
    [TestCase(null, false)]
    [TestCase("word", false)]
    [TestCase("lok@streets.hk", true)]
    [TestCase("lok@10.0.0.1", true)]
    [TestCase("lok@streets.hk\n", false)]
    [TestCase("lok+games@streets.hk", true)]
    [TestCase("8@163.com", true)]
    [TestCase("o'neil_2.b-c@x.co.uk", true)]
    [TestCase("陳.大文@streets.hk", true)]
    [TestCase("lok@999.0.0.1", false)]
    [TestCase("lok@streets", false)]
    [TestCase("lok@.hk", false)]
    [TestCase("lok@-streets.hk", false)]
    [TestCase(".lok@streets.hk", false)]
    [TestCase("lok..chan@streets.hk", false)]
    [TestCase("lok chan@streets.hk", false)]
    [TestCase("lok@chan@streets.hk", false)]
    public void Addresses(string? text, bool isOne) => Assert.That(text.IsEmail(), Is.EqualTo(isOne));

    [Test]
    public void TextsAndTimes()
    {
        Assert.That("{{name}} and {{name}}".ReplaceAll("{{name}}", "Lok"), Is.EqualTo("Lok and Lok"));
        // What was put in must not be searched again, or a name that contains the pattern would be
        // replaced without end.
        Assert.That("{{name}}!".ReplaceAll("{{name}}", "{{name}}s"), Is.EqualTo("{{name}}s!"), "a player may be called like the pattern");
        // Blanks become ones that don't break, and {s} marks the place where an ordinary blank is
        // wanted.
        Assert.That("a b{s}c".ReplaceSpace(), Is.EqualTo("a\u00A0b c"));
        Assert.That((75.DurationToString(), (-5).DurationToString(), 6000.DurationToString2(), 3661.DurationToString3()),
            Is.EqualTo(("1h15min", "", "100:00:00", "01:01:01")));
        Assert.That("2024-05-01T08:30:00".ToDateTimeString(), Is.EqualTo("2024-05-01 - 08:30"));
        Assert.That("nobody_knows_it".Tr(), Is.EqualTo("nobody_knows_it"));
        // A name or a number will do, but the name has to match in case, as the next line shows.
        Assert.That(("Food".ToEnum<Item.Type>(), "1".ToEnum<Item.Type>()), Is.EqualTo((Item.Type.Food, Item.Type.Food)));
        Assert.Throws<ArgumentException>(() => "food".ToEnum<Item.Type>());
    }

    /// <summary>
    /// The last piece may be shorter. A size of 0 gives one piece with everything in it, where a
    /// plain loop would not get ahead.
    /// </summary>
    [TestCase(2, "12 34 5")]
    [TestCase(0, "12345")]
    public void Pieces(int size, string wanted)
        => Assert.That(string.Join(' ', new List<int> { 1, 2, 3, 4, 5 }.Split(size).Select(piece => string.Concat(piece))),
            Is.EqualTo(wanted));

    /// <summary>
    /// At size 14 five Chinese characters take about 70 of the 75, and a sixth would need 84. Tags
    /// take no width, so the coloured text stays on one line. An emoji is two chars in C# but
    /// counts as one sign and must not be cut in half.
    /// </summary>
    [TestCase("街道上有人在說故事", "街道上有人|在說故事")]
    [TestCase("on the street", "on the| street")]           // the blank begins the next line
    [TestCase("extraordinarily", "extraordin|arily")]
    [TestCase("街道\n上", "街道|上")]
    [TestCase("<color=#ff0000>街道</color>上有人", "<color=#ff0000>街道</color>上有人")]
    [TestCase("好😀好😀好😀好", "好😀好😀好|😀好")]
    public void LinesBreak(string text, string wanted)
    {
        var element = new SceneObject("text", game.canvas.owner).Add<Text>();
        element.fontSize = 14;
        Assert.That(text.ToAutoNextLineString(element, false, 75).Replace('\n', '|'), Is.EqualTo(wanted));
        element.rect.fit = Fit.Width;
        Assert.That(text.ToAutoNextLineString(element, false, 10), Is.EqualTo(text), "one that grows with its words needs no breaks");
    }

    [Test]
    public void PlacesOnACanvas()
    {
        var parent = new SceneObject("parent", game.canvas.owner);
        var rect = new SceneObject("child", parent).rect!;
        rect.Stretch();
        (float, float, float, float) Place() { game.host.Step(); return (rect.OnScreen(0, 0).X, rect.OnScreen(0, 0).Y, rect.width,
            rect.height); }
        // The parent measures 375 by 667, which leaves 375 - 10 - 20 = 345 and 667 - 30 - 40 =
        // 597. Y counts from below, so the bottom margin of 40 is the second number. GetTop gives
        // the offset with its sign, -30 for a margin of 30.
        rect.SetLeft(10);
        rect.SetRight(20);
        rect.SetTop(30);
        rect.SetBottom(40);
        Assert.That((Place(), rect.GetTop()), Is.EqualTo(((10f, 40f, 345f, 597f), -30f)));
        rect.SetSize(new Vector2(100, 50));
        Assert.That((Place().Item3, rect.height), Is.EqualTo((100f, 50f)));
    }

    [Test]
    public void RowsAndThings()
    {
        var first = new SceneObject("row", game.canvas.owner).Add<Image>();
        List<Image> rows = [first];
        rows.HideAllListItems();
        rows.EnsureListHaveEnoughItems(5);
        // The rows are shown first, so that the zeros in the result can come from nothing but the
        // next call, which spares the first three.
        foreach (var row in rows) row.owner.SetActive(true);
        rows.HideAllListItems(3);
        Assert.That(string.Concat(rows.Select(row => row.owner.active ? 1 : 0)), Is.EqualTo("11100"));

        var (top, child, leaf) = (new SceneObject("top"), new SceneObject("child"), new SceneObject("leaf"));
        child.SetParent(top);
        leaf.SetParent(child);
        foreach (var thing in new[] { top, child, leaf }) thing.Add<Material>();
        // Switched off on purpose: the layer and the search for components must still reach it.
        // The search lists children before their parent.
        leaf.SetActive(false);
        top.SetLayer("Monster", true);
        Assert.That((leaf.layer, string.Join(' ', top.GetAllComponents<Material>().Select(material => material.owner.name)),
            top.GetComponentsInChildrenRecursively<Material>([]).Count), Is.EqualTo((7, "leaf child top", 2)));
        top.Get<Material>()!.RemoveComponent<Material>();
        // Destroying the top takes its descendants along. A null reference doesn't count as
        // destroyed.
        top.DestroyNow();
        Assert.That((leaf.IsDestroyed(), ((SceneObject?)null).IsDestroyed()), Is.EqualTo((true, false)));
    }

    [Test]
    public void PointsStayInTheirBox()
    {
        // Size times scale is (2, 4, 8), so half of it is (1, 2, 4). The quarter turn about Y
        // swaps X and Z, which gives the (4, 2, 1) below. Among 500 points the farthest comes
        // close to each face.
        var box = new SceneObject("box") { position = new(10, 0, 0), angles = new(0, 90, 0), scale = new(2) };
        var collider = (Collider)box.Add(new Collider { size = new(1, 2, 4) });
        var points = Enumerable.Range(0, 500).Select(_ => collider.GetRandomPointInsideCollider() - box.position).ToList();
        Assert.That((points.Max(at => MathF.Abs(at.X)), points.Max(at => MathF.Abs(at.Y)), points.Max(at => MathF.Abs(at.Z))),
            Is.EqualTo((4f, 2f, 1f)).Within(0.15f));
    }

    [Test]
    public void TextsTakeTheirStyleAndTheirLines()
    {
        new SceneObject("services").Add<ViewModel>();
        var (text, gone) = (new SceneObject("text", game.canvas.owner).Add<Text>(), new SceneObject("gone", game.canvas.owner).Add<Text>());
        text.ApplyTextStyle(new() { fontSize = 20, color = "#FF0000", bold = true });
        Assert.That((text.fontSize, text.color, text.bold), Is.EqualTo((20f, SKColors.Red, true)));
        // Without a style the text goes back to the defaults and keeps nothing of the one before.
        text.ApplyTextStyle(null);
        Assert.That((text.fontSize, text.color, text.bold), Is.EqualTo((14f, new SKColor(0xFF585858), false)));
        text.text = "before";
        // SetText waits for a step before it breaks the lines. One of the two is destroyed while
        // it waits; the step must pass over it, as an error in the log would fail the test in
        // Close.
        foreach (var element in new[] { text, gone }) element.SetText("on the street", false, 75);
        Assert.That(text.text, Is.EqualTo("before"), "its width is not known yet");
        gone.owner.DestroyNow();
        game.host.Step();
        Assert.That(text.text, Is.EqualTo("on the\n street"));
    }

    /// <summary>
    /// x and y are the lower left corner of the square that is cut out, counted from below. With
    /// bottom it begins 85 of the 100 spare rows up: the point is drawn in row 200 - 1 - 85 = 114,
    /// and rows 15 to 114 are kept, so it ends in the last row.
    /// </summary>
    [TestCase(200, 100, CropType.center, 50, 0)]
    [TestCase(100, 200, CropType.center, 0, 50)]
    [TestCase(100, 200, CropType.bottom, 0, 85)]
    public void PicturesAreCut(int width, int height, CropType anchor, int x, int y)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        surface.Canvas.DrawPoint(x, height - 1 - y, SKColors.Red);      // y runs down here
        var whole = Picture.Of(surface.Snapshot());
        // autoRelease gives up the pixels of the whole picture, which is why they are null
        // afterwards.
        var part = whole.CropTexture2D(1, autoRelease: true, anchor);
        using var pixels = SKBitmap.FromImage(part.pixels!);
        Assert.That((pixels.Width, pixels.Height, pixels.GetPixel(0, 99), whole.pixels),
            Is.EqualTo((100, 100, SKColors.Red, (SKImage?)null)));
    }

    [Test]
    public void EveryKindHasItsPictures()
    {
        foreach (var type in Enum.GetValues<Item.Type>()) Assert.That(type.GetIcon(), Is.Not.Null, $"{type}");
        foreach (var type in Enum.GetValues<AdventureStage.Type>()) Assert.That(type.GetIcon(), Is.Not.Null, $"{type}");
        // The five pictures of a rarity must differ from one another; two that fell back to the
        // same one would make the count 4.
        foreach (var rarity in Enum.GetValues<Item.CardRarity>())
            Assert.That(new[] { rarity.GetSlotBackgroundImage(), rarity.GetCardBackgroundImage(), rarity.GetCardDetailBackgroundImage(),
                rarity.GetRarityIcon(), rarity.GetCardRarityIcon() }.Distinct().Count(), Is.EqualTo(5), $"{rarity}");
        // A value outside the enum gets a picture, too: the empty slot here, and the card of
        // rarity E below.
        Assert.That(((Item.CardRarity)99).GetSlotBackgroundImage(), Is.SameAs(Assets.Find<Picture>("Items/SlotRarityBackgrounds/Empty")));
        Assert.That(((Item.CardRarity)99).GetCardBackgroundImage(), Is.SameAs(Item.CardRarity.E.GetCardBackgroundImage()));
    }
}
