using System.Numerics;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>The rules that everything else leans on, played through. Each line is one rule.</summary>
public class EngineRules
{
    static readonly List<string> Folders = [];

    static void Expect<T>(T found, T wanted, string rule) => Assert.That(found, Is.EqualTo(wanted), rule);

    [SetUp]
    public void Start()
    {
        Log.Errors.Clear();
        LocalizationService.SetLanguage(LocalizationService.LanguageType.en);
        TextKey.Offer(new Content(Path.Combine(AppContext.BaseDirectory, "content")));
    }

    [TearDown]
    public void NothingWasLogged()
    {
        foreach (var folder in Folders) Directory.Delete(folder, recursive: true);
        Folders.Clear();
        Assert.That(Log.Errors, Is.Empty);
    }

    [Test]
    public void Hooks()
    {
        using var game = new Headless();
        var content = Write("""<object><Diary as="root"/><object><Diary as="child"/></object></object>""", "<object active=\"false\"><Diary as=\"late\"/></object>");
        Diary.Text = "";
        var made = content["T0"].Make();
        Expect(Diary.Text, "root.Created child.Created root.Enabled child.Enabled ", "all are created before the first is enabled, parents first, inside Make");
        Diary.Text = "";
        game.host.Step();
        Expect(Diary.Text, "root.FirstFrame child.FirstFrame root.Frame child.Frame ", "first frames come before frames");
        Diary.Text = "";
        made.Destroy();
        Expect(made.IsAlive(), true, "a destroyed object lasts until the end of the frame");
        game.host.Step();
        Expect(Diary.Text, "root.Frame child.Frame root.Disabled child.Disabled root.Destroyed child.Destroyed ", "parents end first, so that they can save a child");
        Expect(made.IsAlive(), false, "then it is gone");
        Assert.Throws<DestroyedException>(() => made.SetActive(true));

        Diary.Text = "";
        var late = content["T1"].Make();
        Expect(Diary.Text, "", "nothing in an inactive object is created");
        late.SetActive(true);
        Expect(Diary.Text, "late.Created late.Enabled ", "it is created when it is first switched on");
    }

    [Test]
    public void Copies()
    {
        using var game = new Headless();
        var row = Content.Current["ShopListItem"].Make(game.canvas.owner);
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
        row.Clone().Get<Button>()!.Click();
        Expect(clicks, 0, "what code has added stays with the original");
    }

    [Test]
    public void Uses()
    {
        using var game = new Headless();
        var content = Write(
            """<object><Diary as="a"/><object id="in"><Diary as="b"/></object></object>""",
            """<object><use template="T0" id="one" in.tag="x"><Diary as="A"/><Diary as="C"/><change id="in"><Diary as="B"/><object id="new"/></change></use></object>""");
        var one = content["T1"].Make().Find("one")!;
        Expect(string.Join(" ", one.behaviours.Select(b => ((Diary)b).@as)), "A C", "the first of a class is changed, the next added");
        Expect(one.Find("in")!.Get<Diary>()!.@as + one.Find("in")!.tag + (one.Find("new") is not null), "BxTrue", "changes reach inside");
        Expect(content["T0"].Make().Get<Diary>()!.@as, "a", "the used template stays as it was");
    }

    [Test]
    public void Props()
    {
        using var game = new Headless();
        var chest = Content.Current["props/Chest"].Make().Clone();
        PropMessageReactor.Send(chest, "opened");
        game.Step(1);
        Expect((chest.Find("lock")!.active, chest.Find("gold")!.active, chest.Find("hint")!.active), (false, true, false), "records point at the copy's own parts");
        Expect((chest.Find("dropPoint")!.children.Count, chest.Find("lid")!.angles.X), (1, -100f), "a reactor makes what it names, and the clip ends where it should");
    }

    [Test]
    public void Routines()
    {
        using var game = new Headless();
        var diary = new SceneObject("routines").Add<Diary>();
        game.host.Step();
        Diary.Text = "";
        diary.StartRoutine(Steps());
        Expect(Diary.Text, "a", "a routine runs at once up to its first wait");
        game.host.Step();
        Expect(Diary.Text.Replace(".Frame ", ""), "ab", "null waits for the next frame");
        game.Step(0.5f);
        Expect(Diary.Text.Replace(".Frame ", ""), "abcd", "seconds, then the end of that frame");
        diary.StartRoutine(Steps());
        diary.owner.SetActive(false);
        Diary.Text = "";
        game.Step(0.5f);
        Expect(Diary.Text, "", "it ends when its object is switched off");

        static System.Collections.IEnumerator Steps()
        {
            Diary.Text += "a";
            yield return null;
            Diary.Text += "b";
            yield return Wait.Seconds(0.2f);
            Diary.Text += "c";
            yield return Wait.EndOfFrame;
            Diary.Text += "d";
        }
    }

    [Test]
    public void Lists()
    {
        using var game = new Headless();
        var content = Content.Current = Write("""<scroll><QimListView/><column id="content" left="0" right="0" top="0" fit="height"/></scroll>""", """<image height="100"/>""");
        var list = content["T0"].Make(game.canvas.owner).Get<QimListView>()!;
        var shown = new List<int>();
        list.Show(1000, "T1", 375, 100, (i, _) => shown.Add(i));
        game.Step(0.1f);
        int Rows() => list.listItemContainers.Count(place => place.IsShowing);
        Expect(Rows(), 11, "a row for what is in the window and half of it below");
        for (var i = 0; i < 5; i++) game.Drag(new(187, 100), new(187, 600));
        Expect(Rows() < 20 && shown.Max() > 20, true, "rows that have left serve again");
        list.UpdateListView(4, list.InitContainer, true);
        game.Step(0.1f);
        Expect((list.listItemContainers.Count, Rows()), (4, 4), "a list shrinks");
    }

    [Test]
    public void Words()
    {
        using var game = new Headless();
        var ranges = new List<Range>();
        foreach (var (text, size, width, height, wanted) in new[]
        {
            ("Leave the game now", 18, 100f, 48f, "18: Leave the |game now"),
            ("Leave the game now", 18, 100, 24, "12: Leave the game |now"),              // too long for one line in any size: an ellipsis will follow
            ("Leave the game", 18, 110, 24, "14: Leave the game"),
            ("現在離開，這一關要從頭再玩。", 16, 64, 200, "16: 現在離|開，這一|關要從頭|再玩。"),      // no line begins with a comma
            ("他說「走吧」", 16, 48, 200, "16: 他說|「走|吧」"),                                      // and none ends with a bracket that opens
            ("還有 2 隻 slimes", 16, 80, 200, "16: 還有 2 隻 |slimes"),
            ("Notifications", 18, 90, 24, "14: Notifications"),                            // a word is made smaller before it is torn
        })
        {
            var (letters, _) = Lines.Fit(text, new(size, false, 0), width, height, 0, ranges);
            Expect($"{letters.Size}: {string.Join('|', ranges.Select(range => text[range]))}", wanted, "words fit");
        }
        var sign = Write("""<row fit="both" most="100"><text text="as wide as its words, but not wider"/></row>""")["T0"].Make(game.canvas.owner);
        game.host.Step();
        Expect((sign.rect!.width, sign.rect.height), (100, 60), "what is as wide as its words ends at its most, and they take more lines");
    }

    [Test]
    public void Touches()
    {
        using var game = new Headless();
        var content = Write(
            """<image width="100" height="50" tap="SetTrigger(a)"><Animator/><text id="text"/></image>""",
            """<panel><use id="button" template="T0"><CustomTextButton/></use></panel>""");
        var button = content["T1"].Make(game.canvas.owner).Find("button")!;
        Expect(button.Get<CustomTextButton>()!.text.owner, button.Find("text"), "a behaviour on a used template finds its parts in there");
        game.host.Step();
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
        game.Step(4);
        game.Draw();
        game.Draw();
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 60; i++)
        {
            game.host.Step();
            game.Draw();
        }
        Expect(GC.GetAllocatedBytesForCurrentThread() - before, 0, "a screen at rest makes no garbage");
    }

    /// <summary>A shape with a wrong size, a hole or a face turned inwards has a wrong volume.</summary>
    [Test]
    public void Volumes()
    {
        using var game = new Headless();
        foreach (var (shape, wanted) in new[]
        {
            ("<box size='1 2 3'/>", 6),
            ("<box size='1 2 3' bevel='0.05'/>", 6),
            ("<ball r='1'/>", 4.2f),
            ("<ball r='1 2 3' flat='true' rot='10 20 30'/>", 22),
            ("<cylinder points='0 1 0' r='1'/>", 3.1f),
            ("<cylinder points='1 0 0, 4 0 0' r='1 0'/>", 3.1f),
            ("<limb points='0 0 0, 0 2 0' r='0.5'/>", 2.1f),
            ("<lathe points='0 0, 1 0, 1 0, 1 1, 1 1, 0 1'/>", 3.1f),
            ("<ring r='1 0.2'/>", 0.75f),
            ("<slab points='0 0, 2 0, 2 1, 1 1, 1 2, 0 2' thick='1'/>", 3),
            ("<slab points='0 2, 1 2, 1 1, 2 1, 2 0, 0 0' thick='1'/>", 3),
            ("<box pos='2 2 2' rot='0 20 0' mirror='xyz'/>", 8),
            ("<box pos='2 0 0' repeat='5'/>", 5),
            ("<object mirror='x'><ball r='1' pos='2 0 0' repeat='2' step='0 3 0'/></object>", 16.8f),
        })
        {
            var corners = Write($"<object>{shape}</object>")["T0"].Make().Get<Model>()!.meshes.corners;
            var volume = corners.Chunk(3).Sum(face => Vector3.Dot(face[0].Place, Vector3.Cross(face[1].Place, face[2].Place)) / 6);
            Expect(MathF.Abs(volume / wanted - 1) < 0.1f, true, $"{shape} is closed and as large as it says, {wanted} not {volume}");
        }
    }

    [Test]
    public void Models()
    {
        using var game = new Headless();
        var content = Write(
            """<object><Colors coat="#FF0000"/><box color="coat"/><object pos="1 0 0"><ball/></object><object id="lid"><box color="coat"/></object></object>""",
            """<object><Colors all="#00FF00"/><use template="T0" id="one" coat="#0000FF"/><use template="T0" id="two" coat="all"/></object>""");
        var made = content["T0"].Make();
        Expect(string.Join(" ", made.children.Select(child => child.name)), "lid", "what stands still melts into its parent, what has an id stays");
        Expect(made.Get<Model>()!.meshes, content["T0"].Make().Get<Model>()!.meshes, "copies share their mesh");

        var both = content["T1"].Make();
        Expect((ColorOf(made), ColorOf(both.Find("one")!), ColorOf(both.Find("two")!)), (0xFF0000FF, 0xFFFF0000, 0xFF00FF00), "each use has its own colours");
        var copy = made.Clone();
        copy.Get<Colors>()!["coat"] = SKColors.White;
        Expect((ColorOf(copy), ColorOf(copy.Find("lid")!), ColorOf(made)), (0xFFFFFFFF, 0xFFFFFFFF, 0xFF0000FF), "a change of colour reaches the parts of one copy alone");

        static uint ColorOf(SceneObject thing) => thing.Get<Model>()!.meshes.corners[0].Color;
    }

    [Test]
    public void Mistakes()
    {
        using var game = new Headless();
        foreach (var (text, wanted) in new[]
        {
            ("<object><PropPrt/></object>", """(1,10): error: "PropPrt" is neither an element nor a behaviour; nearest is "PropPart" """),
            ("<panel>\n  <image colr=\"#fff\"/>\n</panel>", """(2,10): error: Image has no "colr"; nearest is "color" """),
            ("<image color=\"#12\"/>", """(1,8): error: "#12" is no color: #RRGGBB, #RRGGBBAA or a name"""),
            ("<text align=\"middle\"/>", """(1,7): error: Align has no "middle" """),
            ("<text fontSize=\"12px\"/>", """(1,7): error: "12px" should be a number"""),
            ("<text>Hello</text>", """(1,7): error: words stand in an attribute: text="…" """),
            ("<text tap=\"OnPres\"><CustomTextButton/><text id=\"text\"/></text>", """(1,7): error: nothing here offers "OnPres"; nearest is "OnPress" """),
            ("<text tap=\"SetActive\"/>", """(1,7): error: nothing here offers "SetActive" """),
            ("<text id=\"a\" tap=\"a.SetActive\"/>", """(1,14): error: "SetActive" wants a value: SetActive(…)"""),
            ("<panel><CustomTextButton/><image id=\"text\"/></panel>", """(1,9): error: CustomTextButton needs its "text"; the object at (1,28) with this id has no Text"""),
            ("<panel><CustomTextButton/><text id=\"txt\"/></panel>", """(1,9): error: CustomTextButton needs its "text": give that id to an object inside; nearest is "txt" """),
            ("<object left=\"3\"/>", """(1,9): error: "left" is for things on a canvas; this one stands in the world"""),
            ("<object><use template=\"T0\"/></object>", """(1,10): error: "T0" uses itself"""),
            ("<object><WayPoint next=\"a\"/><object id=\"b\"/></object>", """(1,19): error: nothing here has the id "a" """),
            ("<panel><Column spacing=\"4\"><text/></Column></panel>", """(1,29): error: Column has no "text"; to make an object of its own, write column with a small letter"""),
            ("<column><text left=\"3\"/></column>", """(1,10): error: a Column places what is in it: sides count only with free="true" """),
            ("<object><Colors coat=\"#12\"/><box color=\"coat\"/><box color=\"hat\"/></object>", """
                (1,17): error: "#12" is no color: #RRGGBB, #RRGGBBAA or a name
                (1,53): error: "hat" is no color: #RRGGBB, #RRGGBBAA or a name
                """),
            ("<text style=\"titel\"/>", """(1,7): error: text has no style "titel" """),
            ("<object>\n<oops</object>", """(2,6): error: The '<' character, hexadecimal value 0x3C, cannot be included in a name."""),
        })
        {
            var found = string.Join("\n", Write(text).Check());
            Expect(System.Text.RegularExpressions.Regex.Replace(found, @"[\w/.]+T0\.xml", ""), wanted.TrimEnd(), "a mistake says where and what");
        }
    }

    /// <summary>A content folder with the given templates, called T0, T1 and so on.</summary>
    static Content Write(params string[] templates)
    {
        var before = Content.Current;
        var folder = Directory.CreateTempSubdirectory().FullName;
        Folders.Add(folder);
        for (var i = 0; i < templates.Length; i++) File.WriteAllText($"{folder}/T{i}.xml", templates[i]);
        var written = new Content(folder);
        Content.Current = before;
        return written;
    }
}

/// <summary>Writes down when its hooks come.</summary>
public sealed class Diary : Behaviour
{
    public static string Text = "";
    public string @as = "";

    void Note(string hook) => Text += $"{@as}.{hook} ";

    protected override void Created() => Note("Created");
    protected override void Enabled() => Note("Enabled");
    protected override void FirstFrame() => Note("FirstFrame");
    protected override void Frame() => Note("Frame");
    protected override void Disabled() => Note("Disabled");
    protected override void Destroyed() => Note("Destroyed");
}
