/*
 * Puts single widgets on the canvas of a simulated game, touches them with a simulated finger and
 * checks what they report or where they end up. Most tests build their objects with Put or from a
 * named piece of Content, let a frame pass so that layout and components settle, then tap, press
 * or drag. Time moves only when a test steps it, so the order of steps and touches is part of what
 * is checked. Callbacks write into local counters, strings or lists, which are compared at the
 * end.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>Small helpers that screens hang on their objects.</summary>
public class WidgetRules : GameTest
{
    /// <summary>
    /// Anchors both corners to the middle of the canvas, so sizeDelta is the real size and y shifts
    /// it from the centre. Tests that press near (187, 333) count on this.
    /// </summary>
    SceneObject Put(string name, float width, float height, float y = 0)
    {
        var thing = new SceneObject(name, game.canvas.owner);
        (thing.rect!.anchorMin, thing.rect.anchorMax, thing.rect.sizeDelta, thing.rect.anchoredPosition) = (new(0.5f), new(0.5f),
            new(width, height), new(0, y));
        return thing;
    }

    /// <summary>On the map, a press beside a button sends the player down the street. Without words, there is nothing below it.</summary>
    [TestCase("Treasures", 1)]
    [TestCase("", 0)]
    public void TheWordBelowARoundButtonIsPartOfIt(string word, int presses)
    {
        var button = Content.Current["RoundButton"].Make(game.canvas.owner);
        var label = button.FirstWithin<Text>()!;
        (label.text, var pressed) = (word, 0);
        button.Add<Button>().onClick.Add(() => pressed++);
        game.host.Step();
        // Nine to the right of the label's centre, so the tap meets the word's area rather than
        // the exact middle.
        game.Tap(label.rect.OnScreen(0.5f, 0.5f) + new Vector2(9, 0));
        Assert.That(pressed, Is.EqualTo(presses));
    }

    /// <summary>
    /// Each case names the words, the part that is tapped and what must open; an empty last value
    /// means that nothing may.
    /// </summary>
    [TestCase("see www.a.hk, or not", "a.hk", "https://www.a.hk/")]             // without the comma of the sentence
    [TestCase("see www.a.hk, or not", "not", "")]
    [TestCase("at <b>https://b.hk/c</b>", "b.hk", "https://b.hk/c")]
    [TestCase("菜單在https://b.hk/c，歡迎", "b.hk", "https://b.hk/c")]
    [TestCase("Terms and Privacy", "Privacy", "called")]
    [TestCase("Terms and Privacy", "and", "")]
    [TestCase("javascript:alert(1) http", "alert", "")]
    public void ATapOnAnAddressOpensIt(string words, string tapped, string opened)
    {
        var text = Put("label", 300, 40).Add<Text>();
        (text.text, text.tags) = (words, true);
        var link = text.owner.Add<TextWithHyperlink>();
        link.include = "Terms Privacy";
        // Set in the cases that expect nothing as well, so that a callback fired by mistake shows
        // up as "called". The address cases leave it unset.
        if (opened is "called" or "") link.callback = () => Device.Current.opened.Add("called");
        game.host.Step();
        var letter = words.IndexOf(tapped, StringComparison.Ordinal) + 1;
        game.Tap(text.rect.OnScreen(0, 0.5f) + new Vector2(text.LeftOf(letter) + 1, 0));
        Assert.That(string.Concat(Device.Current.opened), Is.EqualTo(opened));
    }

    [TestCase(LocalizationService.LanguageType.zh, "條款", "terms")]
    [TestCase(LocalizationService.LanguageType.zh, "同意", "")]
    [TestCase(LocalizationService.LanguageType.zh, "私隱", "privacy")]
    [TestCase(LocalizationService.LanguageType.en, "Terms", "terms")]
    [TestCase(LocalizationService.LanguageType.en, "accept", "")]
    [TestCase(LocalizationService.LanguageType.en, "Policy", "privacy")]
    public void BothPapersCanBeReadBeforeOneAgrees(LocalizationService.LanguageType language, string tapped, string opened)
    {
        LocalizationService.SetLanguage(language);
        var (text, read) = (Put("label", 340, 40).Add<Text>(), "");
        // Two of them on one label, since each of the two papers needs a link of its own.
        text.owner.Add<TextWithHyperlink>();
        text.owner.Add<TextWithHyperlink>();
        TncPopupUI.ShowTerms(text, () => read += "terms", () => read += "privacy");
        game.host.Step();
        var letter = text.text.IndexOf(tapped, StringComparison.Ordinal);
        // The sentence may wrap, so the tap needs the height of the line that holds the letter.
        // Heights grow upwards, hence the middle is Top minus half the height.
        var line = text.laidLines[text.LineAt(letter)];
        game.Tap(text.rect.OnScreen(0, 0) + new Vector2(text.LeftOf(letter) + 1, line.Top - line.Height / 2));
        Assert.That(read, Is.EqualTo(opened));
    }

    /// <summary>
    /// The row asks for a hold of 0.5 s: after 0.3 s the movement still belongs to the list, after
    /// 0.6 s to the row.
    /// </summary>
    [TestCase(0.3f, "list")]
    [TestCase(0.6f, "row")]
    public void ARowMovesOnceItHasBeenHeld(float held, string moved)
    {
        var list = Put("list", 300, 400);
        var content = new SceneObject("content", list);
        (content.rect!.anchorMin, content.rect.anchorMax, content.rect.pivot, content.rect.sizeDelta) = (new(0, 1), new(1, 1), new(0.5f, 1),
            new(0, 2000));
        var view = new ScrollView { content = content };
        list.Add(view);
        var row = new SceneObject("row", content);
        (row.rect!.anchorMin, row.rect.anchorMax, row.rect.sizeDelta, row.rect.anchoredPosition) = (new(0.5f, 1), new(0.5f, 1),
            new(300, 100), new(0, -200));
        row.Add<Image>();
        var drags = 0;
        // One for each reported movement and 100 for the end, so a single number tells both. Five
        // moves and a release give about 104, and a list that scrolls instead leaves it near 0.
        row.Add<DraggableListItem>().Setup(row, 0.5f, _ => drags++, () => drags += 100);
        game.host.Step();

        var at = row.rect.OnScreen(0.5f, 0.5f);
        game.Press(at);
        game.Step(held);
        for (var i = 1; i <= 5; i++)
        {
            game.host.fingers.Move(0, at + new Vector2(0, 10 * i));
            game.host.Step();
        }
        // The finger travels 50 in all; the list has to follow for more than 40 of it, and exactly
        // one of the two may move.
        Assert.That((view.offset > 40, row.rect.anchoredPosition.Y > -200), Is.EqualTo((moved == "list", moved == "row")));
        game.Lift();
        Assert.That(drags, Is.EqualTo(moved == "list" ? 0 : 104).Within(1));
    }

    [Test]
    public void WidgetsTellWhatThePlayerHasChosen()
    {
        var panel = Content.Current["Widgets"].Make(game.canvas.owner);
        T Of<T>(string name) where T : class => panel.Find(name)!.Get<T>()!;
        var told = new List<object>();
        Of<CustomSwitchButton>("switch").Show(true, on => told.Add(on));
        Of<CustomSwitchTextButton>("words").Show(false, on => told.Add(on));
        Of<CustomCheckBox>("box").Setup(false, on => told.Add(on));
        Of<CustomMultipleSwitchButton>("levels").Show(2, index => told.Add(index));
        Of<CustomSliderBar>("volume").Show(0, value => told.Add(value));
        told.Clear();                                       // a slider may tell what it is set to
        game.Step(0.1f);
        // Each tap turns over the value set above: true becomes false, the two that were false
        // become true, and the levels go from 2 to 0.
        foreach (var name in (string[])["switch", "words", "box", "levels"]) game.Tap(name);
        Of<CustomMultipleSwitchButton>("levels").OnPress(5);
        // Ends at the right edge, so the last value the slider tells must be 1.
        game.Drag(panel.Find("volume")!.rect!.OnScreen(0.05f, 0.5f), panel.Find("volume")!.rect!.OnScreen(1, 0.5f));
        game.Step(0.3f);
        // Compares the four taps and the final value only, because a slider may tell several
        // values on its way.
        Assert.That(told[..4].Append(told[^1]), Is.EqualTo(new object[] { false, true, true, 0, 1f }));
        var ground = panel.Find("switch")!;
        // The switch was tapped off, so it must look off, too: grey ground and the knob on the
        // left.
        Assert.That((ground.Get<Image>()!.color, ground.Find("knob")!.rect!.anchoredPosition.X),
            Is.EqualTo((new SKColor(217, 217, 217), -10f)));
    }

    [Test]
    public void TabsThatAreShownAnewKeepTheirPlace()
    {
        // The tabs come with a UIController already on the canvas, stretched to fill it.
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        var tabs = Content.Current["Widgets"].Make(game.canvas.owner).GetComponentsInChildrenRecursively<QimTabBar3>([])[0];
        var told = "";
        (int Current, int Bold, float Line) Show(int count)
        {
            // Each tab writes its index into told when it is chosen, which shows whether showing
            // the tabs again also chooses one.
            tabs.Show([.. Enumerable.Range(0, count).Select(i => new QimTabBar3.Data($"{i}", () => told += i))]);
            game.Step(0.1f);
            return (tabs.currentIndex, tabs.items.FindIndex(tab => tab.titleText.bold), MathF.Round(tabs.line!.anchoredPosition.X));
        }
        var first = Show(3);
        game.Tap(tabs.items[2].owner);
        game.Step(0.5f);
        // The tuple is evaluated from left to right. Three tabs again keep index 2 with the line
        // at 114; two tabs have no index 2, so the last one, 1, takes over at 86. told is still
        // "2", so neither showing called a tab.
        Assert.That((first, Show(3), Show(2), told), Is.EqualTo(((0, 0, -114f), (2, 2, 114f), (1, 1, 86f), "2")));

        tabs.Reset();
        game.Tap(tabs.items[1].owner);
        game.Step(0.1f);
        // Comes while the line is still sliding. If that movement went on, the line would end at
        // 86 rather than at -86, the place of the first of two tabs.
        tabs.Reset();
        game.Step(0.4f);
        Assert.That(MathF.Round(tabs.line!.anchoredPosition.X), Is.EqualTo(-86), "it was on its way to the second one");
    }

    [Test]
    public void ALaterValueEndsWhatMoves()
    {
        var box = Put("box", 100, 100);
        box.Add<Image>();
        var mover = box.Add<UiObject>();
        mover.DoFade(0, 0.3f);
        mover.DoFillAmount(0, 0.3f, 1);
        game.Step(0.1f);
        // A duration of zero sets the value at once and must also end the fade begun above. The
        // 0.5 s that follow outlast its 0.3 s, so a fade still running would show.
        mover.DoFade(1, 0);
        mover.DoFillAmount(1, 0);
        game.Step(0.5f);
        Assert.That((mover.canvasGroup.alpha, mover.canvasGroup.blocksTouches, box.Get<Image>()!.fill), Is.EqualTo((1f, true, 1f)));
    }

    [Test]
    public void ABarIsFollowedByItsTrail()
    {
        var panel = Content.Current["Widgets"].Make(game.canvas.owner);
        game.Step(0.1f);
        panel.Find("bar")!.Get<CustomProgressBar>()!.SetValue(0.5f);
        (float Now, float Before) After(float seconds)
        {
            game.Step(seconds);
            return (panel.Find("now")!.rect!.width, panel.Find("before")!.rect!.width);
        }
        // The full width is 343. After half a second the bar itself stands at half, 171.5, while
        // the trail is still full; three seconds later the trail has caught up. The first After
        // has to run before the second.
        Assert.That((After(0.5f), After(3)), Is.EqualTo(((171.5f, 343f), (171.5f, 171.5f))));
    }

    [Test]
    public void AHeldButtonFiresAgainAndAgain()
    {
        new SceneObject("fingers").Add<TouchManager>();
        var button = Put("button", 100, 100);
        button.Add<Image>();
        button.Add<ClickReactUIObject>();
        var fired = 0;
        button.Add<OnHoldButton>().callback.Add(() => fired++);
        game.host.Step();
        game.Tap(button);
        Assert.That(fired, Is.EqualTo(1));
        game.Press(new(187, 333));
        game.Step(0.95f);
        game.Lift();
        // Counts the earlier tap as well: one, plus shots at about 0.3, 0.5, 0.7 and 0.9 s of
        // holding. Frame lengths can push the last one past the release, hence the tolerance.
        Assert.That(fired, Is.EqualTo(5).Within(1), "at 0.3 s, then each time after more than 0.2 s");
    }

    [TestCase(true)]
    [TestCase(false)]
    public void ASlotDecidesWhetherItsListMoves(bool passes)
    {
        var list = Put("list", 300, 400);
        var content = new SceneObject("content", list);
        (content.rect!.anchorMin, content.rect.anchorMax, content.rect.pivot, content.rect.sizeDelta) = (new(0, 1), new(1, 1), new(0.5f, 1),
            new(0, 2000));
        var view = (ScrollView)list.Add(new ScrollView { content = content });
        var slot = new SceneObject("slot", content);
        slot.Add<Image>();
        // With passTouchToParent the drag of 100 must reach the surrounding list, although the
        // slot has a scroll component of its own; without it the list has to stay.
        slot.Add<CustomListItem>().passTouchToParent = passes;
        slot.Add<CustomScrollRect>();
        game.host.Step();
        game.Drag(new(187, 300), new(187, 400));
        Assert.That(view.offset > 50, Is.EqualTo(passes));
    }

    [Test]
    public void TimersKeepWhatIsLeftOver()
    {
        var (ticks, presses) = (0, 0);
        Put("clock", 10, 10).Add<UpdateEveryMs>().Setup(300, () => ticks++);
        // 700 ms hold two periods of 300 and leave 100 over. The next 190 make 290, still short of
        // a tick, and the 20 after that make 310.
        game.host.Step(0.7f);
        game.host.Step(0.19f);
        Assert.That(ticks, Is.EqualTo(3), "at once, and twice in the long frame");
        game.host.Step(0.02f);
        var button = Put("button", 100, 100);
        button.Add<Image>();
        button.Add<LongPressUI>().Setup(() => presses++);
        game.host.Step();
        game.Press(new(187, 333));
        // Holding on for two seconds must still count as one long press, not as a series.
        game.Step(2);
        game.Lift();
        Assert.That((ticks > 3, presses), Is.EqualTo((true, 1)));
    }

    [Test]
    public void EventsReachWhoeverListensOnce()
    {
        var (events, heard) = (new SceneObject("events").Add<EventManager>(), "");
        void Hear(object[] args) => heard += args[0];
        void HearMore(object[] args)
        {
            heard += "+";
            // Registers while the event is being delivered, so the list of listeners changes under
            // the call.
            events.Register(EventKeys.OnHeal, _ => heard += "new");
        }
        events.Register(EventKeys.OnHeal, Hear);
        events.Register(EventKeys.OnHeal, Hear);
        events.Register(EventKeys.OnHeal, HearMore);
        // Gives "5+": Hear is registered twice but heard once, and the listener added during this
        // call is not reached by it.
        events.Call(EventKeys.OnHeal, 5);
        events.Unregister(EventKeys.OnHeal, Hear);
        events.Unregister(EventKeys.OnHeal, HearMore);
        // Only the listener added during the first call is left, which adds "new". An event that
        // nobody listens to adds nothing and must not throw.
        events.Call(EventKeys.OnHeal, 6);
        events.Call("nobody", 7);
        Assert.That(heard, Is.EqualTo("5+new"));
    }

    [Test]
    public void PhonesWithANotchGetMoreRoom()
    {
        game.host.device.safeArea = new(0, 24.5f, 0, 0);
        var column = Put("column", 300, 300);
        column.Add<Column>().padding = new(5, 10, 5, 10);
        column.Add(new QimSafeAreaLayoutGroup { top = true, minPaddingTop = 40 });
        column.Add(new QimSafeArea { top = true });
        // Neither the old top padding of 10 nor the notch's 24.5, nor both together, reaches the
        // minimum of 40, so 40 wins. The other component adds the notch to the height: 300 + 24.5.
        Assert.That((column.Get<Column>()!.padding, column.rect!.sizeDelta.Y), Is.EqualTo((new Edges(5, 40, 5, 10), 324.5f)));
    }

    /// <summary>
    /// An alpha of 0.05 is 12.75 of 255 and is cut to 12, 0x0C; 51 is 0x33. The second case has no
    /// semicolons, a line that means nothing and no size, and must still give the colour and a size
    /// of 14.
    /// </summary>
    [TestCase("color: rgba(51, 51, 51, 0.05);\nfont-size: 20px;", 0x0C333333u, 20)]
    [TestCase("color: #333333\nnonsense\nfont-weight: 700", 0xFF333333u, 14)]
    public void StyleBlocksDressALabel(string css, uint color, int size)
    {
        var label = Put("label", 100, 40);
        label.Add(new TextHelper { text = "x", figmaCssStyle = css });
        Assert.That((label.Get<Text>()!.color, label.Get<Text>()!.fontSize), Is.EqualTo((new SKColor(color), (float)size)));
    }
}
