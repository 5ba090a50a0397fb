/*
 * Plays through basic rules of the engine in a Headless game: copies of templates, props, long
 * lists, touches and memory use at rest. Some tests take templates from the game's content, others
 * have Write put small ones into a folder of their own. Start clears the error log and loads the
 * content, and NothingWasLogged deletes the folders and fails a test that has logged an error.
 * Content.Current and Log.Errors are static and shared by the tests.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>The rules that everything else leans on, played through. Each line is one rule.</summary>
public class EngineRules
{
    /// <summary>
    /// Write adds to this list, and NothingWasLogged deletes what it names after the test.
    /// </summary>
    static readonly List<string> Folders = [];

    static void Expect<T>(T found, T wanted, string rule) => Assert.That(found, Is.EqualTo(wanted), rule);

    [SetUp]
    public void Start()
    {
        // Errors of an earlier test would otherwise be blamed on this one.
        Log.Errors.Clear();
        LocalizationService.SetLanguage(LocalizationService.LanguageType.en);
        TextKey.Offer(new Content(Path.Combine(AppContext.BaseDirectory, "content")));
    }

    [TearDown]
    public void NothingWasLogged()
    {
        // The folders go before the check, so they are gone even if it fails.
        foreach (var folder in Folders) Directory.Delete(folder, recursive: true);
        Folders.Clear();
        Assert.That(Log.Errors, Is.Empty);
    }

    [Test]
    public void Copies()
    {
        using var game = new Headless();
        var row = Content.Current["ShopListItem"].Make(game.canvas.owner);
        // Copied before either row is filled. Show then gives each its own text and number, so
        // shared parts would show up as the wrong title or a wrong digit in "12".
        var copy = row.Clone();
        var bought = "";
        ShopListItem.Bought += i => bought += i;
        row.Get<ShopListItem>()!.Show(1, new("one", "models/items/apple", "F", 1, 1));
        copy.Get<ShopListItem>()!.Show(2, new("two", "models/items/apple", "SSS", 2, 0));
        Expect(row.Get<ShopListItem>()!.titleText.text, "one", "a copy writes into its own texts");
        row.Get<Button>()!.Click();
        copy.Get<Button>()!.Click();
        Expect(bought, "12", "a copied button acts on its own row");

        var clicks = 0;
        row.Get<Button>()!.onClick.Add(() => clicks++);
        // This copy is made after the handler was added, and clicking it must leave the counter at
        // 0.
        row.Clone().Get<Button>()!.Click();
        Expect(clicks, 0, "what code has added stays with the original");
    }

    [Test]
    public void Props()
    {
        using var game = new Headless();
        var chest = Content.Current["props/Chest"].Make().Clone();
        // One message sets off the prop's records: the lock goes, the gold appears, and one thing
        // is made at the drop point.
        PropMessageReactor.Send(chest, "opened");
        game.Step(1);
        Expect((chest.Find("lock")!.active, chest.Find("gold")!.active, chest.Find("hint")!.active), (false, true, false), "records point at the copy's own parts");
        Expect((chest.Find("dropPoint")!.children.Count, chest.Find("lid")!.angles.X), (1, -100f), "a reactor makes what it names, and the clip ends where it should");
    }

    [Test]
    public void Lists()
    {
        using var game = new Headless();
        // The list is given its row by the name "T1", so the written folder has to be the current
        // content.
        var content = Content.Current = Write("""<scroll><QimListView/><column id="content" left="0" right="0" top="0" fit="height"/></scroll>""", """<image height="100"/>""");
        var list = content["T0"].Make(game.canvas.owner).Get<QimListView>()!;
        var shown = new List<int>();
        list.Show(1000, "T1", 375, 100, (i, _) => shown.Add(i));
        game.Step(0.1f);
        int Rows() => list.listItemContainers.Count(place => place.IsShowing);
        // Of 1000 items just 11 have a row at the start.
        Expect(Rows(), 11, "a row for what is in the window and half of it below");
        // Five drags of 500 cover about 25 rows of 100. Items beyond number 20 must have been
        // shown, with fewer than 20 rows in use.
        for (var i = 0; i < 5; i++) game.Drag(new(187, 100), new(187, 600));
        Expect(Rows() < 20 && shown.Max() > 20, true, "rows that have left serve again");
        // Shrinking to 4 must drop the places of the other items too, not merely hide their rows.
        list.UpdateListView(4, list.InitContainer, true);
        game.Step(0.1f);
        Expect((list.listItemContainers.Count, Rows()), (4, 4), "a list shrinks");
    }

    [Test]
    public void Touches()
    {
        using var game = new Headless();
        var content = Write(
            """<image width="100" height="50" tap="SetTrigger(a)"><Animator/><text id="text"/></image>""",
            """<panel><use id="button" template="T0"><CustomTextButton/></use></panel>""");
        // T1 takes in T0 and adds a behaviour to it, whose text lies in T0.
        var button = content["T1"].Make(game.canvas.owner).Find("button")!;
        Expect(button.Get<CustomTextButton>()!.text.owner, button.Find("text"), "a behaviour on a used template finds its parts in there");
        game.host.Step();
        // The finger stays down until Release, so the size in between can be read: 0.95 while
        // held, 1 after.
        game.canvas.Press(new(187, 333));
        game.Step(0.2f);
        Expect(button.rect!.pressed, 0.95f, "a button gives way under the finger");
        game.canvas.Release(new(187, 333));
        game.Step(0.2f);
        Expect(button.rect!.pressed, 1, "and comes back");
    }

    [Test]
    public void Stillness()
    {
        using var game = new Headless();
        Content.Current["UIController"].Make(game.canvas.owner);
        BattleUI.Instance.Show(0);
        PopupUI.Instance.Show("title", "text", [new("yes"), new("no")], false);
        // Four seconds let the opening movements end, and two drawings let whatever is made on
        // first use be made before the count begins.
        game.Step(4);
        game.Draw();
        game.Draw();
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 60; i++)
        {
            game.host.Step();
            game.Draw();
        }
        // Not a byte in 60 steps and drawings. The counter covers this thread alone.
        Expect(GC.GetAllocatedBytesForCurrentThread() - before, 0, "a screen at rest makes no garbage");
    }

    /// <summary>A content folder with the given templates, called T0, T1 and so on.</summary>
    static Content Write(params string[] templates)
    {
        // Making a Content also changes Content.Current, so the former one is put back and the
        // caller decides whether to use the new one.
        var before = Content.Current;
        var folder = Directory.CreateTempSubdirectory().FullName;
        Folders.Add(folder);
        for (var i = 0; i < templates.Length; i++) File.WriteAllText($"{folder}/T{i}.xml", templates[i]);
        var written = new Content(folder);
        Content.Current = before;
        return written;
    }
}
