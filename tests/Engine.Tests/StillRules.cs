/*
 * Checks what counts as changed, on a canvas and in the world. For canvases, Show builds one with
 * a single graphic on it, and Changed steps the current host and gives one rectangle around all
 * that was found; a test must therefore make its Host before it calls either. For the world,
 * Stance decides when a moving thing is shown at a new place, and Movers compares one list of
 * traces with the list before it. Most checks come in pairs: a change must be found once, and
 * asking again must find nothing.
 */
using System.Collections;
using System.Numerics;
using System.Reflection;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>What doesn't change isn't drawn anew, and what does is.</summary>
public class StillRules
{
    static readonly Picture Red = Picture.Of(Filled(SKColors.Red));

    /// <summary>
    /// The snapshot stays usable after its surface is disposed on return.
    /// </summary>
    static SKImage Filled(SKColor color)
    {
        using var surface = SKSurface.Create(new SKImageInfo(8, 8));
        surface.Canvas.Clear(color);
        return surface.Snapshot();
    }

    static (Canvas Canvas, T Thing) Show<T>() where T : Behaviour, new()
    {
        var canvas = Canvas.Make(200, 200);
        canvas.units = 200;
        // Anchored to the middle of 200 by 200, a thing of 40 by 20 covers 80 to 120 across and 90
        // to 110 down. The rectangles expected further below are reckoned from this.
        var thing = new SceneObject("thing", canvas.owner).Add<T>();
        (thing.rect.anchorMin, thing.rect.anchorMax, thing.rect.sizeDelta) = (new(0.5f), new(0.5f), new(40, 20));
        return (canvas, thing);
    }

    static SKRect Changed(Canvas canvas)
    {
        // No time passes in this step, so nothing changes merely because the clock went on.
        Host.Current.Step(0);
        // The first part replaces the empty rectangle instead of being united with it, since a
        // union would stretch the result to the corner at 0, 0.
        return canvas.changes.Find(canvas).Aggregate(SKRect.Empty, (all, part) => all.IsEmpty ? part : SKRect.Union(all, part));
    }

    /// <summary>Another value for whatever can be set.</summary>
    static object? Other(Type type, object? now) => now switch
    {
        bool on => !on,
        float number => number == 0 ? 0.5f : number / 2,
        int number => number + 1,
        string text => text + " more",
        SKColor color => color == SKColors.Blue ? SKColors.Lime : SKColors.Blue,
        Vector2 point => point + new Vector2(0.5f, 0.25f),
        Vector3 point => point + new Vector3(3),
        Edges edges => new Edges(3, 3, 3, 3 + edges.Bottom),
        Enum one => Enum.ToObject(type, Convert.ToInt32(one) + 1),
        IList => new List<SKColor> { SKColors.Red, SKColors.Blue },
        _ => type == typeof(Picture) ? Red : null,
    };

    /// <summary>Whoever gives a graphic a new field must tell it, too: else the old picture stays.</summary>
    [TestCase(typeof(Image), "touchable wide")]
    [TestCase(typeof(Text), "touchable")]
    public void WhateverDecidesALookIsDrawnAnew(Type type, string without)
    {
        using var host = new Host();
        // The type is known only at run time, but Show wants it as a type argument, so each kind
        // has its own call.
        var (canvas, thing) = type == typeof(Image)
            ? Show<Image>() is var (a, b) ? (a, (Behaviour)b) : default : Show<Text>() is var (c, d) ? (c, d) : default;
        // Without words there would be nothing to see, and a new colour or size would leave the
        // picture as it was.
        if (thing is Text text) text.text = "Some words";
        foreach (var member in type.GetMembers(BindingFlags.Public | BindingFlags.Instance))
        {
            // Fields count even when inherited, properties only when the type itself declares
            // them. Methods, readonly fields and the rest fall to default, whose null type makes
            // the loop skip them.
            var (valueType, get, set) = member switch
            {
                FieldInfo { IsInitOnly: false } field
                    => (field.FieldType, (Func<object?>)(() => field.GetValue(thing)),
                        (Action<object?>)(value => field.SetValue(thing, value))),
                PropertyInfo { CanWrite: true } own when own.DeclaringType == type
                    => (own.PropertyType, () => own.GetValue(thing), value => own.SetValue(thing, value)),
                _ => default,
            };
            if (valueType is null || without.Split(' ').Contains(member.Name) || member.DeclaringType == typeof(Behaviour)) continue;
            // The first call takes up what the round before has put back; only then can the second
            // prove that the canvas is still.
            Changed(canvas);
            Assert.That(Changed(canvas).IsEmpty, $"still before {member.Name}");
            var before = get();
            set(Other(valueType, before));
            Assert.That(Changed(canvas).IsEmpty, Is.False, member.Name);
            set(before);
        }
    }

    [Test]
    public void OnlyThePartThatChangesIsDrawn()
    {
        using var host = new Host();
        var (canvas, image) = Show<Image>();
        // It starts switched off and is centred on the lower left corner. Rows count downwards, so
        // it covers -10 to 10 across and 190 to 210 down.
        var other = new SceneObject("other", canvas.owner) { active = false }.Add<Image>();
        (other.rect.anchorMin, other.rect.anchorMax, other.rect.sizeDelta) = (Vector2.Zero, Vector2.Zero, new(20, 20));
        Changed(canvas);
        // The cases build on each other, and each rectangle holds the old place and the new one.
        // The turn starts from the moved image, 90 to 130 by 90 to 110; upright it covers 100 to
        // 120 by 80 to 120, which together gives 90 to 130 by 80 to 120.
        var cases = new (string What, Action Change, SKRect Part)[]
        {
            ("it moves", () => image.rect.anchoredPosition = new(10, 0), new(80, 90, 130, 110)),
            ("it turns", () => image.owner.angles = new(0, 0, 90), new(90, 80, 130, 120)),
            ("another comes", () => other.owner.SetActive(true), new(-10, 190, 10, 210)),
            ("and goes", () => other.owner.SetActive(false), new(-10, 190, 10, 210)),
        };
        foreach (var (what, change, part) in cases)
        {
            change();
            var found = Changed(canvas);
            // Three pixels of margin are allowed on each side. What is found must lie within the
            // part but need not fill it.
            part.Inflate(3, 3);
            Assert.That(!found.IsEmpty && part.Contains(found), $"{what}: {found}");
            Assert.That(Changed(canvas).IsEmpty, $"still after {what}");
        }
    }

    /// <summary>Who moves in the world need not be drawn then.</summary>
    [TestCase(0.3f, false, 1), TestCase(0.7f, true, 1), TestCase(1, false, 0)]
    public void ACoverThatComesHidesTheWorldBeforeItIsSolid(float alpha, bool isGoingDark, float free)
    {
        using var host = new Host();
        var (canvas, image) = Show<Image>();
        var cover = new SceneObject("cover", canvas.owner);
        cover.Add<CanvasGroup>().alpha = alpha;
        // The alpha belongs to the group above the image, so the canvas must reckon with the
        // parent's fading and not only with the image's own colour.
        image.owner.SetParent(cover);
        image.wide = true;
        foreach (var rect in new[] { cover.rect!, image.rect }) (rect.anchorMin, rect.anchorMax, rect.sizeDelta) = (Vector2.Zero, Vector2.One, Vector2.Zero);
        host.Step();
        // At 0.7 the whole world still counts as free although it is going dark; at 1 nothing is
        // free, and going dark is over.
        Assert.That((canvas.ShareAboveCover(), canvas.isGoingDark), Is.EqualTo((free, isGoingDark)));
    }

    /// <summary>A badge on the corner of a card would else stay behind where the card has been.</summary>
    [Test]
    public void WhatReachesOverABoardIsDrawnAnewWithIt()
    {
        using var host = new Host();
        var card = new SceneObject("card").OnCanvas();
        card.rect!.sizeDelta = new(100, 40);
        var board = card.Add<Canvas>();
        var badge = new SceneObject("badge", board.owner).Add<Image>();
        (badge.rect.anchorMin, badge.rect.anchorMax, badge.rect.sizeDelta) = (Vector2.Zero, Vector2.Zero, new(20, 20));
        Changed(board);
        var (sight, traces) = (new Sight(), new List<Trace>());
        sight.Add(board.owner);
        sight.Trace(traces, ~0);
        // Single also demands that the board and its badge come as one trace.
        var seen = traces.Single().Bounds;
        // The card is 100 by 40. The badge reaches 10 beyond it to the left and 10 beyond its
        // lower edge, and as y counts downwards here, that gives -10 to 100 and 0 to 50.
        Assert.That(Vector3.Distance(seen.Low, new(-10, 0, 0)) + Vector3.Distance(seen.High, new(100, 50, 0)), Is.LessThan(5), $"{seen}");
    }

    /// <summary>Who drifts is drawn now and then and never far behind, and who walks in each frame.</summary>
    [TestCase(0.002f, 0, 2), TestCase(0.05f, 4, 6), TestCase(1, 60, 60)]
    public void StepsThatNobodySeesAreTakenTogether(float pixels, int least, int most)
    {
        const float Pixel = 0.01f;
        using var host = new Host();
        var box = new Bounds(new(-0.5f), new(0.5f));
        var stance = new Stance();
        var (last, steps) = (stance.Take(Matrix4x4.Identity, box, Pixel), 0);
        for (var k = 1; k <= 60; k++)
        {
            host.Step();
            // Reckoned from the frame's number, not added up, so that rounding errors don't gather
            // over 60 frames.
            var place = Matrix4x4.CreateTranslation(k * pixels * Pixel, 0, 0);
            var shown = stance.Take(place, box, Pixel);
            if (shown != last) steps++;
            last = shown;
            Assert.That(Vector3.Distance(shown.Translation, place.Translation), Is.LessThan(0.8f * Pixel));
        }
        // In 60 frames the three cases travel 0.12, 3 and 60 pixels. The slowest may hardly step
        // at all, the middle one steps about every half pixel or more, and the fastest must step
        // in each frame.
        Assert.That(steps, Is.InRange(least, most));
    }

    /// <summary>Whoever comes first in a scene moves all others along in its list.</summary>
    [TestCase("abc", "abc", "")]
    [TestCase("abc", "xabc", "x")]
    [TestCase("abcd", "bcd", "a")]
    [TestCase("abcd", "dcba", "")]
    [TestCase("abcd", "cxd", "abx")]
    [TestCase("", "ab", "ab")]
    public void OnlyWhereSomebodyHasComeOrGoneIsDrawnAnew(string before, string now, string drawn)
    {
        var movers = new Movers();
        // The letters stand in a row from left to right, a at -0.95 and x at about 0.82, each 1/13
        // from the next and only 0.01 wide, so no two overlap.
        float PlaceOf(char who) => (who - 'a') / 13f - 0.95f;
        List<Trace> Row(string names) => [.. names.Select(who
            => new Trace(who, new(default, new(0.01f, 1, 0)), Matrix4x4.CreateTranslation(PlaceOf(who), 0, 0), ThrowsShadow: false))];
        IReadOnlyList<SKRect> Find(string names) => movers.Find(Row(names), view: 1, Matrix4x4.Identity, sun: null, ground: 0);
        // With no earlier list to compare with, everything has to be drawn.
        Assert.That(Find(before), Is.EqualTo(new[] { Movers.Everywhere }), "the first picture");
        var parts = Find(now);
        // The view runs from -1 to 1 and the parts from 0 to 1, hence half the place plus 0.5. The
        // small offsets put the point just inside the thing, near its left edge and its foot.
        var seen = "abcdx".Where(who => parts.Any(part => part.Contains(PlaceOf(who) / 2 + 0.5f + 0.001f, 0.499f)));
        Assert.That(string.Concat(seen), Is.EqualTo(drawn));
        // Row makes new traces on each call, so sameness has to be told from what they hold.
        Assert.That(Find(now), Is.Empty, "it stays so");
    }

    /// <summary>Else all of a new scene would count as moving, and its shadows be drawn anew in each of its first frames.</summary>
    [TestCase(true), TestCase(false)]
    public void WhoIsNewBehindACoverStandsStill(bool isSeen)
    {
        using var host = new Host();
        var stance = new Stance();
        stance.Take(Matrix4x4.CreateTranslation(1, 0, 0), new(default, Vector3.One), 0, isSeen);
        Assert.That(stance.isStill, Is.EqualTo(!isSeen));
        for (var k = 0; k < 100; k++) host.Step();
        Assert.That(stance.isStill, "whoever it was has arrived");
        // Only the arrival is forgiven to someone unseen. After this real move it no longer counts
        // as still, even 100 frames later.
        stance.Take(Matrix4x4.CreateTranslation(2, 0, 0), new(default, Vector3.One), 0, isSeen);
        for (var k = 0; k < 100; k++) host.Step();
        Assert.That(stance.isStill, Is.False, "who moves there may only pause");
    }
}
