/*
 * Drives the popup, toast, dropdown and menu screens with taps, pulls and keys, and checks what is
 * open, what it says and what a finger can reach. Begin puts a UIController on the canvas and adds
 * a ViewModel before each test; the screens are then opened through the controller or their own
 * static Instance, and HasInstance tells whether one is still there. Showing and hiding take time,
 * so a test has to step the game before it judges the result. Callbacks write into local
 * variables, which show whether a press ran its action, how often and in what order.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Short messages and questions, pressed and closed as players do it.</summary>
public class PopupRules : GameTest
{
    /// <summary>
    /// Null when the variable is not set: then no picture is taken and Begin leaves the language as
    /// it is. The assertions run either way.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    /// <summary>
    /// NUnit runs this before each test and each test case, so none of them inherits a controller
    /// made by hand in another. Tests that need more, such as a TouchManager, add it themselves.
    /// </summary>
    [SetUp]
    public void Begin()
    {
        if (Pictures is not null) LocalizationService.SetLanguage(LocalizationService.LanguageType.zh);
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        new SceneObject("Services").Add<ViewModel>();
    }

    /// <summary>
    /// Steps half a second even when no pictures are wanted. The tests rely on that as their wait
    /// for a screen to come or go, so taking out a call to Look changes their timing, not just the
    /// pictures.
    /// </summary>
    void Look(string name)
    {
        game.Step(0.5f);
        if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, $"popup-{name}.png"));
    }

    static UIController Ui => UIController.Instance;
    /// <summary>
    /// Joins the labels of the active buttons in list order, for example "a|b|c". Inactive buttons
    /// are left out, and a popup with none active gives "". It reads PopupUI.Instance, so with two
    /// popups open it speaks of the one that is Instance at that moment.
    /// </summary>
    static string Buttons => string.Join('|', PopupUI.Instance.buttons.Where(button => button.owner.isActive)
        .Select(button => button.text.text));

    /// <summary>
    /// Each popup here is opened from inside the callback of the one before: the question's second
    /// button opens the error, and closing the error opens the last message. If the closing of the
    /// old popup ran on after its callback, it would take the new one away, and these checks would
    /// fail.
    /// </summary>
    [Test]
    public void APopupThatAnotherOneOpensStays()
    {
        var closed = 0;
        Ui.ShowPopup("離開冒險？", "燈籠巷還有 2 隻史萊姆未平靜下來。\n現在離開，這一關要從頭再玩。",
            [new("繼續玩", null, PopupUI.ActonButtonData.Cancel),
                new("離開", () => Ui.ShowErrorPopup("沒有網絡。", [new("再試")], true, () => Ui.ShowPopup(null, "好吧。")))], false);
        Look("question");
        Assert.That(Buttons, Is.EqualTo("繼續玩|離開"));
        game.Tap(PopupUI.Instance.buttons[1].owner);
        Look("error");
        Assert.That((PopupUI.Instance.descriptionText.text, PopupUI.Instance.errorIcon!.owner.isActive, Buttons),
            Is.EqualTo(("沒有網絡。", true, "再試")));
        game.Tap("closeButton");
        Look("closed");
        // The last popup was given no buttons, so Buttons is empty, and labels left from the two
        // before would show up here. Its close button has to be reachable, as there is no other
        // way out.
        Assert.That((PopupUI.Instance.descriptionText.text, Buttons, game.IsReachable(PopupUI.Instance.closeButton!)),
            Is.EqualTo(("好吧。", "", true)));

        // The three buttons have no action of their own. The count shows that the close button
        // runs the closing callback exactly once.
        Ui.ShowPopup(null, "一", [new("a"), new("b"), new("c")], true, () => closed++);
        Look("three");
        Assert.That(Buttons, Is.EqualTo("a|b|c"));
        game.Tap("closeButton");
        game.Step(0.5f);
        Assert.That((closed, PopupUI.HasInstance), Is.EqualTo((1, false)));
    }

    /// <summary>
    /// Half a second after the press is enough for a closing screen to be gone, so callers can test
    /// HasInstance at once. Within this class the plain name Key in an expression means this
    /// method, which is why callers write Engine.Key.Escape.
    /// </summary>
    void Key(Key key)
    {
        game.host.keyboard.Press(key);
        game.Step(0.5f);
    }

    /// <summary>They press what a finger could press: the uppermost screen has them first.</summary>
    [Test]
    public void EscapeGoesBackAndEnterDoesTheMainThing()
    {
        // Collects what the callbacks add, so one comparison shows which buttons were pressed, in
        // which order and how often.
        var said = "";
        MoreUI.Instance.Show(0);
        // Escape presses the button marked Cancel, not the last one, and reaches just the popup:
        // MoreUI below it stays open.
        Ui.ShowPopup(null, "Stay?", [new("no", () => said += "no ", PopupUI.ActonButtonData.Cancel), new("yes", () => said += "yes ")], false);
        game.Step(0.5f);
        Key(Engine.Key.Escape);
        Assert.That((said, PopupUI.HasInstance, MoreUI.HasInstance), Is.EqualTo(("no ", false, true)));

        // Without any buttons Enter simply closes the message, and again the page below does not
        // get the key.
        Ui.ShowPopup(null, "That address doesn't look right.");
        game.Step(0.5f);
        Key(Engine.Key.Enter);
        Assert.That((PopupUI.HasInstance, MoreUI.HasInstance), Is.EqualTo((false, true)), "read, and back to the page");

        // With a single ordinary button, Enter presses it: "no " becomes "no yes ".
        Ui.ShowPopup(null, "Stay?", [new("yes", () => said += "yes ")], true);
        game.Step(0.5f);
        Key(Engine.Key.Enter);
        Assert.That((said, PopupUI.HasInstance), Is.EqualTo(("no yes ", false)));

        // A button given this red colour is not pressed by Enter: the popup stays and the text is
        // unchanged. The first Escape closes the popup without running the button, and the second
        // one reaches MoreUI.
        Ui.ShowPopup(null, "Delete all?", [new("delete", () => said += "gone", new(237, 51, 38))], true);
        game.Step(0.5f);
        Key(Engine.Key.Enter);
        Assert.That((said, PopupUI.HasInstance), Is.EqualTo(("no yes ", true)), "what is red wants to be meant");
        Key(Engine.Key.Escape);
        Assert.That((said, PopupUI.HasInstance, MoreUI.HasInstance), Is.EqualTo(("no yes ", false, true)));
        Key(Engine.Key.Escape);
        Assert.That(MoreUI.HasInstance, Is.False, "the page below");

        // This popup has one button and false as its last argument, so Escape runs that button
        // instead of merely closing. The callback assigns instead of adding, hence the bare
        // "fine".
        Ui.ShowPopup(null, "Done!", [new("fine", () => said = "fine")], false);
        game.Step(0.5f);
        Key(Engine.Key.Escape);
        Assert.That((said, PopupUI.HasInstance), Is.EqualTo(("fine", false)), "the only way on");
        // The popup closes because its button's callback hides it, so its disappearance proves
        // that Escape ran the button. The fade of 0.3 seconds fits into the half second that Key
        // waits.
        NewPopupUI.Instance.Show("Welcome!", "Good to see you.", "hello", () => NewPopupUI.Instance.Hide(0.3f), false);
        game.Step(0.5f);
        Key(Engine.Key.Escape);
        Assert.That(NewPopupUI.HasInstance, Is.False, "the only way on, with a picture, too");
        DropdownUI.Instance.Show(0);
        game.Step(0.5f);
        Key(Engine.Key.Escape);
        Assert.That(DropdownUI.HasInstance, Is.False, "as a press beside it");
    }

    /// <summary>
    /// Checks that a later call to show or hide replaces an earlier one that is still running. Show
    /// and Hidden follow each other without a step between them, so both would be fading at once if
    /// the first were not dropped.
    /// </summary>
    [Test]
    public void TheLastWordCounts()
    {
        var page = MoreUI.Instance;
        page.Show(0.3f);
        page.Hidden(0.3f);
        game.Step(1);
        Assert.That((page.content!.alpha, Canvas.Under(new(187, 333))), Is.EqualTo((0f, (SceneObject?)null)),
            "what was to fade in stays away, and lets fingers through");
        page.Display(0.3f);
        game.Step(0.5f);
        Assert.That(page.isActive, Is.True);
        // The second call asks for no fade while the first still has 0.3 seconds to go. One step
        // of the host must be enough to remove the page.
        page.Hide(0.3f);
        page.Hide(0);
        game.host.Step();
        Assert.That(page.IsAlive(), Is.False, "a scene that ends does not wait for it");
    }

    /// <summary>
    /// ShowPopup2 opens a popup of its own above the first instead of filling the first anew. While
    /// it is open it is PopupUI.Instance and covers the first one's close button; once it has gone,
    /// the first is alive and reachable again.
    /// </summary>
    [Test]
    public void ASecondQuestionLiesAboveTheFirst()
    {
        var first = Ui.ShowPopup("一", "一");
        var second = Ui.ShowPopup2("二", "二", new("好"), true);
        Look("second");
        // One button was passed, yet two are shown: the cancel button comes first, so the one
        // passed is buttons[1].
        Assert.That((Buttons, PopupUI.Instance == second, game.IsReachable(first.closeButton!)),
            Is.EqualTo(($"{"cancel".Tr()}|好", true, false)));
        game.Tap(second.buttons[1].owner);
        game.Step(0.5f);
        Assert.That((first.IsAlive(), game.IsReachable(first.closeButton!)), Is.EqualTo((true, true)));
    }

    /// <summary>
    /// Covers a controller that takes its popups from lists. A free popup is used again, and the
    /// list grows when none is free. The controller from Begin is destroyed first, so that the
    /// BattleUIController stands alone.
    /// </summary>
    [Test]
    public void WherePopupsArePlacedSeveralCanBeOpen()
    {
        Ui.owner.DestroyNow();
        var root = new SceneObject("battle", game.canvas.owner);
        List<PopupUI> Pool() => [Content.Current["PopupUI"].Make<PopupUI>(root)];
        var front = (BattleUIController)root.Add(new BattleUIController { popups = Pool(), popups2 = Pool() });
        var (first, second) = (front.ShowPopup("一", "一"), front.ShowPopup("二", "二"));
        front.ShowPopup2("三", "三");
        // Each list began with one popup. The second ShowPopup found the first one busy and added
        // another, which makes two, while ShowPopup2 drew on its own list and left that at one.
        Assert.That((first == second, front.popups.Count, front.popups2.Count), Is.EqualTo((false, 2, 1)));
        first.OnPressClose();
        // A popup that is fading out is not free yet, so this call adds a third. Half a second
        // later the first can be taken again, and the count stays at three.
        Assert.That(front.ShowErrorPopup("四"), Is.Not.SameAs(first), "it is still on its way out");
        game.Step(0.5f);
        Assert.That((front.ShowPopup("五", "五") == first, front.popups.Count), Is.EqualTo((true, 3)));
    }

    /// <summary>
    /// The first toast has used one second (half in Look, half in Step) when the second text
    /// arrives. After 1.9 seconds more, the first one's two seconds would be long over, yet the new
    /// text must still show. Another half second brings it to 2.4, past its own end.
    /// </summary>
    [Test]
    public void ANewToastHasItsFullTime()
    {
        ToastUI.Instance.Show("已加入背包", 2);
        Look("toast");
        game.Step(0.5f);
        ToastUI.Instance.Show("已領取獎勵", 2);
        game.Step(1.9f);
        Assert.That((ToastUI.Instance.showing, ToastUI.Instance.text.text), Is.EqualTo((true, "已領取獎勵")));
        game.Step(0.5f);
        Assert.That(ToastUI.HasInstance, Is.False);
    }

    [Test]
    public void OtherShapes()
    {
        Ui.ShowCenterPopup("位置", "地圖會畫在你身邊。", "隨時可以在設定裡更改。", [new("下一步"), new("稍後")]);
        Look("centre");
        CenterPopupUI.Instance.OnPressClose();
        // A tenth of a second leaves the popup in the middle of closing. Showing it again has to
        // bring it back whole, with its button reachable.
        game.Step(0.1f);
        Ui.ShowCenterPopup("位置", "地圖會畫在你身邊。", null, [new("下一步")]);
        game.Step(0.5f);
        Assert.That(game.IsReachable(CenterPopupUI.Instance.buttons[0].owner), Is.True, "back in its place, although it was leaving");
        CenterPopupUI.Instance.Hide(0);
        Ui.ShowTextPopup("街坊通告", "今晚八時，燈籠巷的燈籠會一起醒來。帶點點心，坐低慢慢看。", "知道了");
        Look("text");
        TextPopupUI.Instance.Hide(0);
        // The confirm callback does nothing, so pressing "right" must leave the popup open:
        // closing is up to the caller. The "left" button has no callback and starts the hiding
        // itself.
        InputTextPopupUI.Instance.Show("你的名字", "名字", "小晴", "取消", null, "確定", _ => { });
        Look("input");
        game.Tap("right");
        Assert.That(InputTextPopupUI.Instance.isHiding, Is.False, "whoever asks closes it");
        game.Tap("left");
        Assert.That(InputTextPopupUI.Instance.isHiding, Is.True);
        game.Step(0.5f);
        NewPopupUI.Instance.Show("升級了！", "你的背包多了五格。", "model:treasure_chest", "太好了", null, true);
        Look("new");
        NewPopupUI.Instance.Hide(0);
        DropdownUI.Instance.Show("去哪裡？", _ => { }, [.. "燈籠巷 豆腐坊 電車廠 碼頭".Split(' ').Select(name => new DropdownData(name, name))]);
        Look("dropdown");
    }

    /// <summary>
    /// Three pages lie two steps apart, so the position times two, rounded, gives the page: 0.24
    /// becomes 0.48 and page 0, 0.25 becomes 0.5 and page 0, 0.75 becomes 1.5 and page 2. The dots
    /// stay at three wherever one scrolls. A single page shows none, even right after a show with
    /// three.
    /// </summary>
    [TestCase(0.24f, 0)]
    [TestCase(0.25f, 0)]            // half a page goes to the even one
    [TestCase(0.75f, 2)]
    public void DotsFollowThePages(float position, int page)
    {
        var popup = SlidableImageTextPopupUI.Instance;
        popup.Show(["model:apple", "model:milk_tea", "model:egg_tart"], ["蘋果", "奶茶", "蛋撻"]);
        Look("pages");
        popup.OnScroll(position);
        Assert.That((popup.index, popup.dots.Count(dot => dot.owner.active)), Is.EqualTo((page, 3)));
        popup.Show(["model:apple"], ["蘋果"]);
        Assert.That(popup.dots.Count(dot => dot.owner.active), Is.Zero);
    }

    /// <summary>
    /// The two cases sit on either side of the limit: a pull of 30 leaves the panel open, and 31
    /// closes it. The minus sign makes the pull go downwards. The half second in the second Look
    /// gives the panel time to leave before HasInstance is read.
    /// </summary>
    [TestCase(30, true)]
    [TestCase(31, false)]
    public void ASlideUpPanelIsPulledDown(int by, bool stays)
    {
        new SceneObject("fingers").Add<TouchManager>();
        NewMenuUI.Instance.Show(0.3f);
        Look("slide-up");
        game.Pull("slideDownAreas", new Vector2(0, -by), 3);
        Look("slid-down");
        Assert.That(NewMenuUI.HasInstance, Is.EqualTo(stays));
    }

    /// <summary>
    /// Three tips take three presses. Afterwards "bag" is stored as read and stands once in the
    /// stored list although it was shown twice, while "place", which has permCheck set, is not
    /// stored as read.
    /// </summary>
    [Test]
    public void TipsAreReadOnceWhilePlayWaits()
    {
        static mTip Tip(string name, bool permCheck = false)
            => new() { name = name, permCheck = permCheck, images = [], description = mLocaleText.From(name, name), data = new() };
        TipsUI.Instance.Show([Tip("place", true), Tip("bag"), Tip("bag")], ["place", "bag"]);
        Look("tip");
        for (var i = 0; i < 3; i++) TipsUI.Instance.OnPressClose();
        Assert.That((StorageService.GetBool("place"), StorageService.GetBool("bag"), StorageService.GetString(StorageService.tips)),
            Is.EqualTo((false, true, "bag")));
        TipsUI.Instance.Show([new() { name = "page", images = [], description = mLocaleText.From("看看規則", "Read the rules"),
            data = new() { webviewUrl = "https://streetlore.example/rules" } }], ["page"]);
        Look("web-tip");
        WebviewUI.Instance.Show("https://streetlore.example/rules");
        Look("web");
    }
}
