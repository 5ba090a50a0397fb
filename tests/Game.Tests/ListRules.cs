using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Long lists, scrolled as players do it.</summary>
public class ListRules : GameTest
{
    const int Count = 1000;

    [SetUp]
    public void Begin() => Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();

    [Test]
    public void AThousandRowsNeedADozenAndLeaveNoGap()
    {
        DropdownUI.Instance.Show("Where to?", _ => { }, [.. Enumerable.Range(0, Count).Select(i => new DropdownData($"{i}", $"Street {i}"))]);
        var (list, scroll) = (DropdownUI.Instance.customListView, DropdownUI.Instance.scrollRect);
        game.Step(0.5f);
        var (most, last) = (0, 0);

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
                for (var i = 1; i < rows.Count; i++) Assert.That(seen[i].Top, Is.EqualTo(seen[i - 1].Bottom).Within(0.1f), $"a gap above {rows[i].index}");
                Assert.That((rows[0].index == 0 || seen[0].Top >= scroll.rect.OnScreen(0, 1).Y, seen[^1].Bottom <= scroll.rect.OnScreen(0, 0).Y), Is.EqualTo((true, true)), "the window is filled");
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
        Assert.That((list.GetAllActiveItems()[0].index, most, list.GetAllItems().Count), Is.EqualTo((0, 14, 14)));
    }
}
