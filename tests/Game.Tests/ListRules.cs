/*
 * Drives paged, folding and long scrolling lists by drag, wheel and key, and reads back where
 * their rows lie. Begin puts a stretched UIController on the canvas; a test then shows a list,
 * lets time pass with game.Step so that motion can settle, acts, and compares indices, positions
 * and texts. The two tests that scroll the long dropdown far look at single frames, because a gap
 * or stale row may last no longer. Heights grow upwards, so a lower row has the smaller Y.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Long lists, scrolled as players do it.</summary>
public class ListRules : GameTest
{
    const int Count = 1000;

    [SetUp]
    public void Begin()
    {
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        game.host.Step();
    }

    [Test]
    public void PagesTellWhereTheyHaveStopped()
    {
        HomeOnboardingUI.Instance.Show();
        game.Step(0.2f);
        game.Step(0.5f);
        game.Drag(new(300, 400), new(200, 400));
        game.Step(1);
        Assert.That((HomeOnboardingUI.Instance.index, HomeOnboardingUI.Instance.text.text),
            Is.EqualTo((1, "BoxHome__tutorial_page2".Tr())));
        // The drag has already turned to page 1, so Count - 1 presses are enough to reach the last
        // page, where Escape must close the tutorial.
        for (var page = 1; page < HomeOnboardingUI.Instance.items.Count; page++) game.PressKey(Key.Right);
        game.Step(1);
        game.PressKey(Key.Escape);
        game.Step(0.5f);
        Assert.That(HomeOnboardingUI.HasInstance, Is.False, "the last one has no other way out than the way on");
    }

    [Test]
    public void ACarouselStopsOnWholePages()
    {
        var carousel = Content.Current["Carousel"].Make<QimCarousel>(game.canvas.owner);
        (carousel.rect.anchorMin, carousel.rect.anchorMax, carousel.rect.sizeDelta) = (new(0, 0.5f), new(1, 0.5f), new(0, 212));
        carousel.Show(4, "PageDot", 343, 190, (_, _) => { });
        game.Step(0.2f);
        var middle = carousel.listView.rect.OnScreen(0.5f, 0.5f);
        // Gives the snap a second, then checks that the content rests on a whole page. Pages lie
        // 355 apart, their width of 343 and a gap of 12, so page 2 means X = -710.
        int After(Action move)
        {
            move();
            game.Step(1);
            Assert.That(carousel.listView.content!.rect!.anchoredPosition.X, Is.EqualTo(-355 * carousel.currentIndex).Within(0.1f));
            return carousel.currentIndex;
        }
        // The moves run in order, each from the page the one before has left. A drag of 40 falls
        // back to 0, one of 70 turns to 1, a wheel notch to 2 and a drag back to 1. Five quarter
        // notches make 1.25 but turn a single page, to 2, and a notch back ends on 1.
        int[] pages =
        [
            After(() => game.Drag(middle, middle - new Vector2(40, 0))), After(() => game.Drag(middle, middle - new Vector2(70, 0))),
            After(() => game.canvas.Turn(middle, -1)), After(() => game.Drag(middle, middle + new Vector2(70, 0))),
            After(() => { for (var part = 0; part < 5; part++) game.canvas.Turn(middle, -0.25f); }),         // as a touchpad does
            After(() => game.canvas.Turn(middle, 1)),
        ];
        Assert.That(pages, Is.EqualTo(new[] { 0, 1, 2, 1, 2, 1 }));
        // The carousel stood on page 1, which a list of one does not have, so both indices must
        // return to 0; a single page shows no dots.
        carousel.Show(1, "PageDot", 343, 190, (_, _) => { });
        Assert.That((carousel.currentIndex, carousel.snapToCenter.currentIndex, carousel.dots.Count(dot => dot.owner.active)),
            Is.EqualTo((0, 0, 0)));
    }

    [Test]
    public void RowsShowWhatTheListHasNow()
    {
        var carousel = Content.Current["Carousel"].Make<QimCarousel>(game.canvas.owner);
        carousel.Show(2, "PageDot", 343, 190, (index, row) => row.name = "old " + index);
        game.Step(0.2f);
        // Count and callback both change; a row still bound by the first call would be named old.
        carousel.Show(3, "PageDot", 343, 190, (index, row) => row.name = "new " + index);
        game.Step(0.2f);
        Assert.That(carousel.listView.listItemContainers.Select(place => place.item?.name),
            Is.EqualTo(new[] { "new 0", "new 1", "new 2" }));
    }

    [Test]
    public void APlaceCanFoldWithItsRow()
    {
        var panel = Content.Current["SelectIconPanelUI"].Make(game.canvas.owner);
        var (scroll, done) = (panel.GetComponentsInChildrenRecursively<ScrollView>([])[0], "");
        var place = AssetController.Instance.GetCollapseListItemContainer(0, scroll, scroll.content, "PageDot", 300, 200, 50,
            (_, _) => { });
        place.Expand(() => done += "open");
        game.Step(0.1f);
        // This breaks off the opening after 0.1 seconds, so "open" must not be reported later. The
        // height ends at the 50 handed in above.
        place.Collapse(() => done += "shut");
        game.Step(0.5f);
        Assert.That((place.rect.sizeDelta.Y, done), Is.EqualTo((50f, "shut")));
    }

    [Test]
    public void ArrowKeysScrollWhatLiesInTheMiddle()
    {
        DropdownUI.Instance.Show("Where to?", _ => { }, [.. Enumerable.Range(0, Count).Select(i => new DropdownData($"{i}", $"Street {i}"))]);
        game.Step(0.5f);
        float After(Key key)
        {
            game.PressKey(key);
            game.Step(1);
            return MathF.Round(DropdownUI.Instance.scrollRect.offset);
        }
        // The calls run left to right and their ways add up: 60 down for an arrow, 360 more for a
        // page, 60 back up.
        Assert.That((After(Key.Down), After(Key.PageDown), After(Key.Up)), Is.EqualTo((60, 420, 360)));
    }

    [Test]
    public void OnABroadPageRowsOfAnyHeightLieInPairs()
    {
        const int Broad = 750;
        DropdownUI.Instance.Show("Where to?", _ => { }, [.. Enumerable.Range(0, Count).Select(i => new DropdownData($"{i}", $"Street {i}"))]);
        var (list, scroll) = (DropdownUI.Instance.customListView, DropdownUI.Instance.scrollRect);
        foreach (var (i, row) in list.GetAllItems().Index()) row.rect.SetHeight(i % 3 == 0 ? 90 : 48);      // and so for whatever it shows next
        // Brings the window to a width of exactly 750, whatever it was, which is enough for two
        // columns.
        scroll.rect.offsetMax += new Vector2(Broad - scroll.rect.width, 0);
        game.Step(0.5f);

        var last = 0;
        // The ways down make 30 * 9 + 10 * 40 = 670 and the ways up 20 * 7 + 40 * 40 = 1740, so
        // the list must end at its top.
        foreach (var (turns, by) in new[] { (30, -9), (20, 7), (10, -40), (40, 40) })
            for (var turn = 0; turn < turns; turn++)
            {
                Assert.That(game.canvas.Turn(scroll.rect.OnScreen(0.5f, 0.5f), by), Is.True);
                for (var frame = 0; frame < 4; frame++)
                {
                    game.host.Step();
                    var rows = list.GetAllActiveItems();
                    last = Math.Max(last, rows[^1].index);
                    Assert.That(rows.Select(row => row.index), Is.EqualTo(Enumerable.Range(rows[0].index, rows.Count)));
                    Assert.That(rows.Select(row => row.rect.anchorMin.X), Is.EqualTo(rows.Select(row => row.index % 2 / 2f)));
                    // Rows 2n and 2n + 1 share a line; a line with only one active row is left
                    // out. Both must have the same top, and the next line starts below the taller
                    // one: after heights of 90 and 48, it lies 90 lower.
                    var lines = rows.GroupBy(row => row.index / 2).Where(line => line.Count() == 2)
                        .Select(line => (Tops: line.Select(row => row.rect.anchoredPosition.Y).Distinct(), Height: line.Max(row => row.rect.height))).ToList();
                    foreach (var (line, next) in lines.Zip(lines.Skip(1)))
                        Assert.That(next.Tops, Is.EqualTo(new[] { line.Tops.Single() - line.Height }));
                }
            }
        Assert.That((last > 200, list.GetAllActiveItems()[0].index), Is.EqualTo((true, 0)));
    }

    [Test]
    public void AThousandRowsNeedADozenAndLeaveNoGap()
    {
        DropdownUI.Instance.Show("Where to?", _ => { },
            [.. Enumerable.Range(0, Count).Select(i => new DropdownData($"{i}", $"Street {i}"))]);
        var (list, scroll) = (DropdownUI.Instance.customListView, DropdownUI.Instance.scrollRect);
        game.Step(0.5f);
        var (most, last) = (0, 0);

        // Checks after each frame. It leaves the highest number of active rows so far in most, but
        // in last only the final index of the latest frame.
        void Look(int frames)
        {
            for (; frames > 0; frames--)
            {
                game.host.Step();
                var rows = list.GetAllActiveItems();
                var seen = rows.ConvertAll(row => (Top: row.rect.OnScreen(0, 1).Y, Bottom: row.rect.OnScreen(0, 0).Y));
                most = Math.Max(most, rows.Count);
                last = rows[^1].index;
                Assert.That(rows.Select(row => ((DropdownListItem)row).text.text), Is.EqualTo(rows.Select(row => $"Street {row.index}")));
                for (var i = 1; i < rows.Count; i++)
                    Assert.That(seen[i].Top, Is.EqualTo(seen[i - 1].Bottom).Within(0.1f), $"a gap above {rows[i].index}");
                // The first row must reach the window's top edge unless it is row 0, which has
                // nothing above it; the last must reach the bottom edge.
                Assert.That((rows[0].index == 0 || seen[0].Top >= scroll.rect.OnScreen(0, 1).Y,
                    seen[^1].Bottom <= scroll.rect.OnScreen(0, 0).Y), Is.EqualTo((true, true)), "the window is filled");
            }
        }

        var middle = scroll.rect.OnScreen(0.5f, 0.5f);
        for (var i = 0; i < 20; i++)
        {
            Assert.That(game.canvas.Turn(middle, -12), Is.True);            // a wheel that is spun hard
            Look(10);
        }
        Assert.That(last, Is.GreaterThan(100));
        for (var i = 0; i < 5; i++)
        {
            game.Drag(middle + new Vector2(0, -100), middle + new Vector2(0, 100), 4);
            Look(30);
        }
        scroll.progress = 0;
        Look(1);
        // At most 14 rows were active at once and 14 exist in all, so the thousand entries were
        // shown by reusing rows.
        Assert.That((list.GetAllActiveItems()[0].index, most, list.GetAllItems().Count), Is.EqualTo((0, 14, 14)));
    }
}
