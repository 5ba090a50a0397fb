/*
 * Tests text on three levels: Typeset alone for sizes, line breaks and tags; Text on a canvas for
 * the lines it lays and the letters found under a point; and InputField for writing, driven by
 * taps, keys and drags of the headless game. Show makes a template on the canvas and steps once
 * before a test looks at it. Write builds on Show and taps the new field, so that the letters
 * typed next go there. The expected strings mark line breaks with a bar.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>Words that fit, words with tags, and words that the player writes.</summary>
public class TextRules : WithContent
{
    SceneObject Show(string template)
    {
        var made = _content.Write(template).Make(_game.canvas.owner);
        _game.host.Step();
        return made;
    }

    /// <summary>
    /// The wanted text begins with the size that was chosen. In a box 48 high, two lines fit at 18;
    /// in one 24 high, the size shrinks in search of a single line, and where even 12 is too wide,
    /// two lines remain.
    /// </summary>
    [TestCase("Leave the game now", 18, 100, 48, "18: Leave the |game now")]
    [TestCase("Leave the game now", 18, 100, 24, "12: Leave the game |now")]                    // too long for one line in any size: an ellipsis will follow
    [TestCase("Leave the game", 18, 110, 24, "14: Leave the game")]
    [TestCase("現在離開，這一關要從頭再玩。", 16, 64, 200, "16: 現在離|開，這一|關要從頭|再玩。")]      // no line begins with a comma
    [TestCase("他說「走吧」", 16, 48, 200, "16: 他說|「走|吧」")]                                      // and none ends with a bracket that opens
    [TestCase("還有 2 隻 slimes", 16, 80, 200, "16: 還有 2 隻 |slimes")]
    [TestCase("Notifications", 18, 90, 24, "14: Notifications")]                                // a word is made smaller before it is torn
    public void WordsFit(string text, int size, float width, float height, string wanted)
    {
        var set = new Typeset();
        set.Read(text, true);
        set.Fit(new(size, false, 0), width, height, 0);
        // Cutting the given text by these ranges works because no case holds a tag, so what is
        // read and what is shown are the same.
        Assert.That($"{set.letters.Size}: {string.Join('|', set.lines.Select(range => text[range]))}", Is.EqualTo(wanted));
    }

    /// <summary>
    /// In the first case 240 holds 15 signs of 16 each, yet the line ends after the 13th, at the
    /// comma, so that the clause stays whole.
    /// </summary>
    [TestCase("水手裝試身。大副是我弟弟，他要求加薪。", 240, "水手裝試身。大副是我弟弟，|他要求加薪。")]
    [TestCase("The red dot on top means it is having a good day.", 300, "The red dot on top means it is |having a good day.")]
    [TestCase("你好。\n水手裝試身。大副是我弟弟，他要求加薪。", 240, "你好。|水手裝試身。大副是我弟弟，|他要求加薪。")]     // each sentence for itself
    [TestCase("誰集齊五張，咯咯姐就替誰高興一整個早上。請準備好耳塞。", 352, "誰集齊五張，咯咯姐就替誰高興一整個早上。|請準備好耳塞。")]
    [TestCase("          Supercalifragilistic is", 148, "          |Supercalifragilistic|is")]
    [TestCase("Supercalifragilistic is it", 160, "Supercalifragilistic|is it")]                      // a long word stays in one piece
    public void NoWordEndsASentenceAlone(string text, float width, string wanted)
    {
        var shown = Show($"""<text left="0" bottom="0" width="{width}" height="100" fontSize="16"/>""").Get<Text>()!;
        // Set from code because XML turns a line break within an attribute into a space. No step
        // follows, so the lines must be laid when they are asked for.
        shown.text = text;
        Assert.That(string.Join('|', shown.laidLines.Select(line => text[line.Start..line.End])), Is.EqualTo(wanted));
    }

    /// <summary>While somebody speaks, no word jumps to another line.</summary>
    [Test]
    public void WordsStandWhereTheyStayFromTheirFirstLetterOn()
    {
        var text = Show("""<text left="0" bottom="0" width="100" height="100" text="it is a very long story"/>""").Get<Text>()!;
        byte[] Drawn()
        {
            using var paper = SKSurface.Create(new SKImageInfo(100, 100));
            text.Draw(paper.Canvas, 100, 100);
            return paper.PeekPixels().GetPixelSpan().ToArray();
        }
        var whole = Drawn();
        // A list of its own, so that the comparison doesn't depend on what becomes of laidLines
        // later.
        var lines = text.laidLines.ToList();
        text.seen = 5;
        var begun = Drawn();
        Assert.That(text.laidLines, Is.EqualTo(lines));
        // The text has 23 letters; a number beyond its end must simply show all of it.
        text.seen = 500;
        Assert.That((begun.SequenceEqual(whole), Drawn().SequenceEqual(whole)), Is.EqualTo((false, true)));
    }

    [Test]
    public void WhatIsAsWideAsItsWordsEndsAtItsMost()
    {
        var sign = Show("""<row fit="both" most="100"><text text="as wide as its words, but not wider"/></row>""");
        // The words would run wider than 100, so the width stops there and the height grows to 60
        // for the lines they wrap into.
        Assert.That((sign.rect!.width, sign.rect.height), Is.EqualTo((100f, 60f)));
    }

    /// <summary>
    /// In the third case the end of size also ends the bold inside it. The later end of bold then
    /// has nothing to close and stays as plain letters, as do both tags of a colour that doesn't
    /// exist.
    /// </summary>
    [TestCase("<b>bold</b> & <color=#FF0000>red</color>", "bold & red")]
    [TestCase("a < b and b > a, <unknown>", "a < b and b > a, <unknown>")]
    [TestCase("<size=30>large <b>and bold</size> plain</b>", "large and bold plain</b>")]
    [TestCase("<color=nothing>x</color>", "<color=nothing>x</color>")]
    public void OnlyTagsThatMeanSomethingVanish(string written, string shown)
    {
        var set = new Typeset();
        set.Read(written, true);
        Assert.That(set.text, Is.EqualTo(shown));
    }

    [Test]
    public void AFingerFindsItsLetterBehindTags()
    {
        const string Place = """tags="true" left="0" bottom="0" width="100" height="100" """;
        // The brackets are escaped for XML only; the text itself receives real tags.
        var text = Show($"""<text {Place} text="see &lt;b&gt;www.a.hk&lt;/b&gt; now, it is a long story"/>""").Get<Text>()!;
        var lines = text.laidLines;
        Assert.That((lines.Count, text.text[lines[1].Start..lines[1].End]), Is.EqualTo((3, "now, it is a ")));
        var letter = text.text.IndexOf("a.hk", StringComparison.Ordinal);
        // The middle of the letter "a", 5 below the top of the first line, as y counts upwards
        // here.
        var middle = new Vector2(text.LeftOf(letter) + text.WidthOf(letter) / 2, lines[0].Top - 5);
        // Places count in the text as written, tags included: number 4 is the bracket that opens
        // the tag after "see ", so its width is 0. The point at 99, 5 lies beside the last line's
        // words and finds no letter.
        Assert.That((text.LetterAt(middle), text.LetterAt(new(99, 5)), text.WidthOf(4)), Is.EqualTo((letter, -1, 0f)));
        // One width of "a" further on lies the narrow dot, and the point may fall on either side
        // of its middle.
        Assert.That(text.IndexAt(middle + new Vector2(text.WidthOf(letter), 0)), Is.EqualTo(letter + 1).Or.EqualTo(letter + 2));
    }

    // ---- writing

    const string Field = """
        <image width="120" height="40"><InputField textComponent="words" placeholder="name" {0}/><text id="words" left="10" right="10"/></image>
        """;

    InputField Write(string settings = "")
    {
        var field = Show(Field.Replace("{0}", settings)).Get<InputField>()!;
        // The tap gives the field the focus; without it the typed letters would not reach it.
        _game.Tap(field.owner);
        return field;
    }

    /// <summary>
    /// Signs that don't suit are dropped one by one and the rest goes on: in the Decimal case the
    /// second dot and the later minus vanish. With a limit of 3, the emoji needs two places where
    /// one is left, so it is passed over and the next sign takes that place.
    /// </summary>
    [TestCase("", "a\nb 3.5", "ab 3.5")]
    [TestCase("kind=\"Number\"", "a1-2.3", "123")]
    [TestCase("kind=\"Decimal\"", "-1.2.3-4", "-1.234")]
    [TestCase("kind=\"Email\"", "a b@c", "ab@c")]
    [TestCase("characterLimit=\"3\"", "街街😀街", "街街街")]               // half a letter is none
    [TestCase("multiLine=\"true\"", "a\nb", "a\nb")]
    public void AFieldTakesWhatItIsFor(string settings, string typed, string wanted)
    {
        var field = Write(settings);
        _game.Type(typed);
        Assert.That(field.text, Is.EqualTo(wanted));
    }

    [Test]
    public void ACopyOfAnEmptyFieldIsWrittenInTheSameInk()
    {
        var field = Write();
        // Copied while empty, when the text component shows the placeholder in its paler colour.
        // The copy must still know the colour for real words.
        var copy = field.owner.Clone().Get<InputField>()!;
        (field.text, copy.text) = ("tea", "buns");
        Assert.That(copy.textComponent.color, Is.EqualTo(field.textComponent.color).And.Not.EqualTo(copy.placeholderColor));
    }

    [Test]
    public void TheCaretSelectsCopiesAndCuts()
    {
        var field = Write();
        Assert.That((field.textComponent.text, field.text), Is.EqualTo(("name", "")));
        _game.Type("tea for 兩個😀");
        // The emoji takes two chars, and one Backspace must remove both.
        _game.PressKey(Key.Backspace);
        Assert.That(field.text, Is.EqualTo("tea for 兩個"));
        // A point in the first word, one letter in and at half the height.
        var word = field.textComponent.rect.OnScreen(0, 0.5f) + new Vector2(field.textComponent.LeftOf(1), 0);
        _game.Tap(word);
        _game.Tap(word);
        Assert.That(field.selection, Is.EqualTo((3, 0)), "a second tap selects the word");
        _game.PressKey(Key.Cut);
        _game.PressKey(Key.End);
        _game.PressKey(Key.Paste);
        // Cutting "tea" leaves the space in front, and pasting at the end puts the word behind the
        // rest.
        Assert.That(field.text, Is.EqualTo(" for 兩個tea"));
        var ended = 0;
        field.onEndEdit.Add(() => ended++);
        _game.PressKey(Key.Enter);
        _game.Type("x");
        // Enter ends the editing once and takes the focus away, so the "x" is lost.
        Assert.That((field.text, field.isFocused, ended), Is.EqualTo((" for 兩個tea", false, 1)));
    }

    [Test]
    public void EnterLeadsThroughAFormAndSendsItFromTheLastField()
    {
        InputField[] form = [Write(), Write(), Write()];
        var sent = 0;
        form[1].onSubmit.Add(() => sent++);
        // Each Write has tapped its own field, so the focus is on the third and must be brought
        // back to the first.
        form[0].Focus();
        string Written(string letters)
        {
            _game.Type(letters);
            _game.PressKey(Key.Enter);
            return $"{string.Join('|', form.Select(field => field.text))} {sent}";
        }
        // The three calls run from left to right. Enter leads from the first field to the second,
        // which has a listener for onSubmit and therefore sends instead of leading on; after that
        // "c" reaches no field.
        Assert.That((Written("a"), Written("b"), Written("c")), Is.EqualTo(("a|| 0", "a|b| 1", "a|b| 1")));
    }

    [Test]
    public void WhatWasWrittenCanBeTakenBack()
    {
        var field = Write();
        _game.Type("tea");
        _game.PressKey(Key.SelectAll);
        _game.PressKey(Key.Cut);
        _game.Type("for ");
        _game.PressKey(Key.Paste);
        _game.PressKey(Key.Backspace);
        _game.PressKey(Key.Backspace);
        string Undone()
        {
            _game.PressKey(Key.Undo);
            return field.text;
        }
        // Backwards through the steps: both Backspaces count as one, then come the paste, the
        // typed "for ", the cut and the typed "tea". The sixth Undo finds nothing left and changes
        // nothing.
        Assert.That((Undone(), Undone(), Undone(), Undone(), Undone(), Undone()), Is.EqualTo(("for tea", "for ", "", "tea", "", "")));
    }

    [Test]
    public void ALongLineMovesWithItsCaret()
    {
        var field = Write();
        _game.Type(new string('w', 40));
        _game.Draw();
        var text = field.textComponent;
        // The field is 120 wide with 10 free on each side, so 100 remain. The line has moved just
        // so far that the caret behind the 40th letter stands at the right edge, and the size has
        // not shrunk.
        Assert.That((text.scrolled.X, text.laidLines.Count, text.fontSize), Is.EqualTo((text.LeftOf(40) - 100, 1, 14f)));
        _game.PressKey(Key.Home);
        _game.Draw();
        Assert.That(text.scrolled.X, Is.Zero);
    }

    [Test]
    public void AFormIsDraggedByItsFieldsAndWordsAreSelectedAlongTheLine()
    {
        var form = Show($"""
            <scroll width="120" height="100"><column id="content" left="0" right="0" top="0" fit="height">
              {Field.Replace("{0}", "text=\"tea\"")}<image height="400"/>
            </column></scroll>
            """).Get<ScrollView>()!;
        var field = form.content.children[0].Get<InputField>()!;
        var left = field.rect.OnScreen(0, 0.5f) + new Vector2(2, 0);
        _game.Drag(left, left + new Vector2(100, 30));
        // A drag that goes mostly sideways belongs to the field: it starts before the "t" and ends
        // behind the "a", so all three letters are selected and the form stays put.
        Assert.That((form.offset, field.selection), Is.EqualTo((0f, (3, 0))));
        // The same start, but mostly upwards, moves the form instead.
        _game.Drag(left, left + new Vector2(30, 100));
        Assert.That(form.offset, Is.GreaterThan(50));
    }

    [Test]
    public void LinesAreWalkedUpAndDown()
    {
        var field = Write("multiLine=\"true\"");
        _game.Type("one\ntwo\nthree");
        // The caret stood after the fifth letter of "three"; "two" is shorter, so it lands at that
        // line's end.
        _game.PressKey(Key.Up);
        _game.Type("!");
        _game.PressKey(Key.Up);
        _game.PressKey(Key.Home);
        _game.Type("*");
        Assert.That(field.text, Is.EqualTo("*one\ntwo!\nthree"));
    }
}
