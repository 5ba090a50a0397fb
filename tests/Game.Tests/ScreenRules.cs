/*
 * Makes props, lists and screens from content and tries the client's behaviours on them through
 * the game that GameTest provides. Most of what is checked can only be seen after a step, so
 * changes and steps alternate. Two tests stand apart: one reads the XML of the sheets without
 * making them, and one measures the memory that resting screens use.
 */
namespace Streetlore.Tests;

/// <summary>Screens, lists and props as content makes them, with the client's own behaviours on them.</summary>
public class ScreenRules : GameTest
{
    [Test]
    public void ACopiedPropAnswersWithItsOwnParts()
    {
        var chest = Content.Current["props/Chest"].Make().Clone();
        foreach (var reactor in chest.Get<PropPart>()!.Scripts<PropMessageReactor>([])) reactor.OnReaction();
        game.Step(0.3f);
        // The expected array has one place in it, so a second Sparks anywhere in the game would
        // fail this too.
        Assert.That(game.All("Sparks").Select(sparks => sparks.worldPosition),
            Is.EqualTo(new[] { chest.Find("dropPoint")!.worldPosition }));
        game.Step(0.7f);
        Assert.That((chest.Find("lock")!.active, chest.Find("gold")!.active, chest.Find("hint")!.active), Is.EqualTo((false, true, false)),
            "records point at the copy's own parts");
        Assert.That(chest.Find("lid")!.angles.X, Is.EqualTo(-100f), "the clip ends where it should");
    }

    [Test]
    public void ALongListKeepsAFewRows()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        // The list gets a content folder of its own, with just a scroll and a row 100 high, so
        // that the numbers below depend on no real screen.
        File.WriteAllText($"{folder}/Listing.xml", """<scroll><QimListView/><column id="content" left="0" right="0" top="0" fit="height"/></scroll>""");
        File.WriteAllText($"{folder}/Entry.xml", """<image height="100"/>""");
        var list = new Content(folder)["Listing"].Make(game.canvas.owner).Get<QimListView>()!;
        var shown = new List<int>();
        list.Show(1000, "Entry", 375, 100, (i, _) => shown.Add(i));
        game.Step(0.1f);
        int Rows() => list.listItemContainers.Count(place => place.IsShowing);
        Assert.That(Rows(), Is.EqualTo(11), "a row for what is in the window and half of it below");
        // Five pulls of 500 units make about 2500, or 25 rows of 100. Entries beyond 20 must have
        // been shown by then, with fewer than 20 rows in use.
        for (var i = 0; i < 5; i++) game.Drag(new(187, 100), new(187, 600));
        Assert.That((Rows() < 20, shown.Max() > 20), Is.EqualTo((true, true)), "rows that have left serve again");
        for (var i = 0; i < 20; i++)
        {
            game.canvas.Turn(new(187, 333), i < 12 ? -12 : 12);
            game.host.Step(0.1f);                           // even where frames are few
            // An offset of 1234 gives row 12 as the first, and rows 12 to 18 must then be showing.
            var first = (int)(list.scrollRect!.offset / 100);
            Assert.That(Enumerable.Range(first, 7).Where(row => !list.listItemContainers[row].IsShowing), Is.Empty, "rows in the window");
        }
        // The list stands far down when it shrinks to four entries, so it must find its way back
        // to them. Clearing shown first makes the highest index, 3, speak of the new list alone.
        list.JumpToIndex(500);
        shown.Clear();
        list.UpdateListView(4, list.InitContainer, true);
        game.Step(0.1f);
        Assert.That((list.listItemContainers.Count, Rows(), shown.Max()), Is.EqualTo((4, 4, 3)), "a list shrinks");
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>Also when it lies open already, below the one that leads to it.</summary>
    [Test]
    public void AScreenThatIsAskedForLiesOnTop()
    {
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        // LoginUI comes twice: the second time it is open already and lies below RegisterUI.
        foreach (var screen in (IScreen[])[LoginUI.Instance, RegisterUI.Instance, LoginUI.Instance])
        {
            screen.Show(0);
            game.Step(0.1f);
            Assert.That(game.canvas.HitAt(new(187, 333))?.path, Does.Contain(screen.GetType().Name));
        }
    }

    [Test]
    public void ASheetThatShowsAGripCanBePulled()
    {
        foreach (var file in Directory.EnumerateFiles(Path.Combine(AppContext.BaseDirectory, "content", "ui"), "*.xml", SearchOption.AllDirectories))
        {
            var screen = File.ReadAllText(file);
            // Cut at each '<', a piece holds one tag with its attributes, so a grip that is
            // switched off counts only for its own panel. A file without a visible grip passes.
            var showsGrip = screen.Split('<').Any(tag => tag.Contains("\"SlideUpPanel\"") && !tag.Contains("grip.active=\"false\""));
            Assert.That(!showsGrip || screen.Contains("<ClickReactUIObject/>"), $"{Path.GetFileName(file)} has a grip that does nothing");
        }
    }

    [Test]
    public void AScreenAtRestMakesNoGarbage()
    {
        Content.Current["UIController"].Make(game.canvas.owner);
        BattleUI.Instance.Show(0);
        BattleUI.Instance.owner.Find("tutorialFinger")!.SetActive(false);       // it never rests
        PopupUI.Instance.Show("title", "text", [new("yes"), new("no")], false);
        // Four seconds and two drawings let the screens settle, so that what is made only once is
        // not counted.
        game.Step(4);
        for (var i = 0; i < 2; i++) game.Draw();
        GC.TryStartNoGCRegion(50_000_000);                  // a collection counts as spent what this thread had still to spend
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 60; i++)
        {
            game.host.Step();
            game.Draw();
        }
        // The reading comes before the region ends and before the assertion, whose own objects
        // would otherwise count as spent.
        var spent = GC.GetAllocatedBytesForCurrentThread() - before;
        GC.EndNoGCRegion();
        Assert.That(spent, Is.Zero);
    }
}
