/*
 * Writes small templates as strings, makes objects from them and compares what comes out: the
 * order of hooks, the state of copies, the effect of changes to a used template, and the wording
 * of mistakes. Each call to Write stores its strings as T0, T1 and so on and gives back the last,
 * so a later template can use an earlier one by that name. Diary and Ticket report through static
 * strings, which the tests read after making, stepping or clicking.
 */
namespace Streetlore.Tests;

/// <summary>What a template makes, what a copy keeps, and what is said about mistakes.</summary>
public class TemplateRules : WithContent
{
    /// <summary>
    /// Static strings outlive a test, so what one test wrote would else turn up in the next.
    /// </summary>
    [SetUp] public void Begin() => (Diary.Text, Ticket.Pressed) = ("", "");

    [Test]
    public void HooksComeInOrder()
    {
        var template = _content.Write("""<object><Diary as="root"/><object><Diary as="child"/></object></object>""");
        var made = template.Make();
        // No step lies between Make and this check, so these four hooks can only have run within
        // Make itself.
        Expect("root.Created child.Created root.Enabled child.Enabled ",
            "all are created before the first is enabled, parents first, inside Make");
        _game.host.Step();
        Expect("root.FirstFrame child.FirstFrame root.Frame child.Frame ", "first frames come before frames");
        // Destroy only marks the tree. The next step still gives both objects a Frame, then
        // disables both, and only after that destroys them.
        made.Destroy();
        Assert.That(made.IsAlive(), "a destroyed object lasts until the end of the frame");
        _game.host.Step();
        Expect("root.Frame child.Frame root.Disabled child.Disabled root.Destroyed child.Destroyed ",
            "parents end first, so that they can save a child");
        Assert.That(made.IsAlive(), Is.False);
        Assert.Throws<DestroyedException>(() => made.SetActive(true));

        var late = _content.Write("""<object active="false"><Diary as="late"/></object>""").Make();
        Expect("", "nothing in an inactive object is created");
        late.SetActive(true);
        Expect("late.Created late.Enabled ", "it is created when it is first switched on");

        // Emptying the diary after each check means that a wanted string lists only the hooks
        // since the check before.
        static void Expect(string wanted, string rule)
        {
            Assert.That(Diary.Text, Is.EqualTo(wanted), rule);
            Diary.Text = "";
        }
    }

    [Test]
    public void ACopyIsTheTreeAsItIsNow()
    {
        // The ticket's label is found by the id that equals its field's name, while next names its
        // id outright. The tap gives the image the button that is clicked below.
        var row = _content.Write("""<image id="row" tap="OnPress"><Ticket next="end"/><text id="label" text="a"/><panel id="end"/></image>""").Make(_game.canvas.owner);
        var first = row.Get<Ticket>()!;
        // Changed before the copy is made: a copy built from the template again would say "a".
        first.label.text = "b";
        var heard = 0;
        row.Get<Button>()!.onClick.Add(() => heard++);
        var copy = row.Clone();
        var second = copy.Get<Ticket>()!;
        // The copy's next must be the "end" within the copy. Pointing to the original's would tie
        // the two rows together.
        Assert.That((second.label.text, second.next, copy.parent), Is.EqualTo(("b", copy.Find("end"), row.parent)));
        second.label.text = "c";
        row.Get<Button>()!.Click();
        copy.Get<Button>()!.Click();
        // The original adds "b" and raises heard to 1; the copy adds its own "c" and leaves heard
        // alone.
        Assert.That((Ticket.Pressed, heard), Is.EqualTo(("bc", 1)),
            "a copied button acts on its own row; what code has added stays with the original");
    }

    [Test]
    public void AUsedTemplateIsChangedAndGrown()
    {
        const string part = """<object><Diary as="a"/><object id="in"><Diary as="b"/></object></object>""";
        // The part becomes T0 and the second string T1, which is the one that is made. The prefix
        // in "in.tag" sends the value to the object with the id "in" inside the used template.
        var one = _content.Write(part,
            """<object><use template="T0" id="one" in.tag="x"><Diary as="A"/><Diary as="C"/><change id="in"><Diary as="B"/><object id="new"/></change></use></object>""").Make().Find("one")!;
        Assert.That(string.Join(" ", one.behaviours.Select(b => ((Diary)b).@as)), Is.EqualTo("A C"),
            "the first of a class is changed, the next added");
        // "B" has taken the place of "b", "x" is the tag set from outside, and True says that the
        // new object was added.
        Assert.That(one.Find("in")!.Get<Diary>()!.@as + one.Find("in")!.tag + (one.Find("new") is not null), Is.EqualTo("BxTrue"),
            "changes reach inside");
        Assert.That(Content.Current["T0"].Make().Get<Diary>()!.@as, Is.EqualTo("a"), "the used template stays as it was");

        // This writes T0 over with an image. The ticket stands in T1, but its label is an object
        // of T0, so parts must be looked for after the two are joined.
        var button = _content.Write("""<image><text id="label"/></image>""", """<panel><use id="button" template="T0"><Ticket/></use></panel>""").Make(_game.canvas.owner).Find("button")!;
        Assert.That(button.Get<Ticket>()!.label.owner, Is.EqualTo(button.Find("label")),
            "a behaviour on a used template finds its parts in there");
    }

    /// <summary>
    /// A place is line and column, counted from 1, and points at the name, not at the bracket: in
    /// the first case the bracket is column 9 and the name starts at 10. A nearest name is offered
    /// only where one is close, as for "colr" but not for "middle". Many wanted texts end in a
    /// space because a raw string cannot end with a quote right before its closing quotes; TrimEnd
    /// takes it off again. The last case wants no mistake at all, as the full name settles which
    /// Twin is meant.
    /// </summary>
    [TestCase("<object><Animatr/></object>", """(1,10): error: "Animatr" is neither an element nor a behaviour; nearest is "Animator" """)]
    [TestCase("<imge/>", """(1,2): error: "imge" is neither an element nor a behaviour; nearest is "image" """)]
    [TestCase("<Animator/>", """(1,2): error: a template begins with an object: put Animator into one""")]
    [TestCase("<panel>\n  <image colr=\"#fff\"/>\n</panel>", """(2,10): error: Image has no "colr"; nearest is "color" """)]
    [TestCase("<image color=\"#12\"/>", """(1,8): error: "#12" is no color: #RRGGBB, #RRGGBBAA or a name""")]
    [TestCase("<text align=\"middle\"/>", """(1,7): error: Align has no "middle" """)]
    [TestCase("<text fontSize=\"12px\"/>", """(1,7): error: "12px" should be a number""")]
    [TestCase("<text>Hello</text>", """(1,7): error: words stand in an attribute: text="…" """)]
    [TestCase("<text tap=\"OnPres\"><Ticket/><text id=\"label\"/></text>", """(1,7): error: nothing here offers "OnPres"; nearest is "OnPress" """)]
    [TestCase("<text tap=\"SetActive\"/>", """(1,7): error: nothing here offers "SetActive" """)]
    [TestCase("<text id=\"a\" tap=\"a.SetActive\"/>", """(1,14): error: "SetActive" wants a value: SetActive(…)""")]
    [TestCase("<panel><Ticket/><image id=\"label\"/></panel>", """(1,9): error: Ticket needs its "label"; the object at (1,18) with this id has no Text""")]
    [TestCase("<panel><Ticket/><text id=\"labl\"/></panel>", """(1,9): error: Ticket needs its "label": give that id to an object inside; nearest is "labl" """)]
    [TestCase("<object left=\"3\"/>", """(1,9): error: "left" is for things on a canvas; this one stands in the world""")]
    [TestCase("<object><use template=\"T0\"/></object>", """(1,10): error: "T0" uses itself""")]
    [TestCase("<panel><Ticket next=\"a\"/><text id=\"label\"/></panel>", """(1,16): error: nothing here has the id "a" """)]
    [TestCase("<panel><Column spacing=\"4\"><text/></Column></panel>", """(1,29): error: Column has no "text"; to make an object of its own, write column with a small letter""")]
    [TestCase("<column><text left=\"3\"/></column>", """(1,10): error: a Column places what is in it: sides count only with free="true" """)]
    [TestCase("<object><Colors coat=\"#12\"/><box color=\"coat\"/></object>", """(1,17): error: "#12" is no color: #RRGGBB, #RRGGBBAA or a name""")]
    [TestCase("<object><box color=\"hat\"/></object>", """(1,14): error: "hat" is no color: #RRGGBB, #RRGGBBAA or a name""")]
    [TestCase("<text style=\"titel\"/>", """(1,7): error: text has no style "titel" """)]
    [TestCase("<object>\n<oops</object>", """(2,6): error: The '<' character, hexadecimal value 0x3C, cannot be included in a name.""")]
    [TestCase("<object><Twin/></object>",
        "(1,10): error: several behaviours are called Twin: write Streetlore.Tests.A.Twin or Streetlore.Tests.B.Twin")]
    [TestCase("<object><Streetlore.Tests.B.Twin/></object>", "")]
    public void AMistakeSaysWhereAndWhat(string template, string wanted)
        => Assert.That(_content.Check(template), Is.EqualTo(wanted.TrimEnd()));
}
