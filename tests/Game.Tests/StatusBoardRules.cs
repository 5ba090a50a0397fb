/*
 * Checks the boards that fade in over props and their parts, by making one from content, calling
 * it directly and moving the clock in fixed steps. Each test builds its own board, while game,
 * part and prop are inherited and are set up before the board is told of them. Expected alphas and
 * fills follow from step lengths, fade times and values, so changing one number means working out
 * the others again.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The little boards that float over things.</summary>
public class StatusBoardRules : PropTest
{
    static mPropPartStatus Status(PropStatusDisplay.Type type, int hp = 0, float value = 0, bool onFocus = false)
        => new() { statusHp = hp, displayUI = new() { type = type, value = value, showOnFocus = onFocus } };

    [Test]
    public void AFadeThatIsCutShortTurnsBack()
    {
        var board = Content.Current["props/TalkBubble"].Make().Get<PropPartStatusUI>()!;
        board.fadeTime = 0.5f;
        board.HideIn();
        board.CallToShow();
        game.Step(0.25f);
        Assert.That(board.canvasGroup!.alpha, Is.EqualTo(0.5f).Within(0.05f));
        board.CallToHide();
        game.Step(0.1f);
        // The fade runs at 2 per second (1 / 0.5), so 0.1 seconds take 0.2 from the 0.5 reached so
        // far. Starting again from full alpha would give 0.8 here.
        Assert.That(board.canvasGroup.alpha, Is.EqualTo(0.3f).Within(0.05f));
        game.Step(0.3f);
        Assert.That((board.canvasGroup.alpha, board.showing), Is.EqualTo((0, false)));
    }

    [Test]
    public void APartShowsWhatItsStatusIsAbout()
    {
        var board = Content.Current["props/PartStatus"].Make().Get<PropPartStatusUI>()!;
        part.CurrentPartStatus = Status(PropStatusDisplay.Type.Time, value: 10);
        board.AssignComponent(part, null);
        (part.StatusUI, part.CurrentStatusTime) = (board, 5);
        game.Step(0.1f);
        // A CurrentStatusTime of 5 against a value of 10 fills half the bar.
        Assert.That((board.timeSet!.active, board.timeBar!.fill, board.canvasGroup!.alpha, board.warningPresent!.active),
            Is.EqualTo((true, 0.5f, 1, false)));

        board.AccidentHappen(null);
        Assert.That((board.warningPresent.active, board.normalGroup!.active, board.accidentTime!.fill), Is.EqualTo((true, false, 0.5f)));
        part.CurrentPartStatus = Status(PropStatusDisplay.Type.SuggestItem, hp: 8);
        board.ChangeStatus(part.CurrentPartStatus);
        board.UpdateHpBar(8, 2);
        board.ResumeFromAccident();
        // Hp 2 of 8 gives 0.25, and resuming clears the accident's fill without refilling the hp
        // bar.
        Assert.That((board.requireItemSet!.active, board.hpSet!.active, board.hpBar!.fill, board.accidentTime.fill),
            Is.EqualTo((true, true, 0.25f, 0)), "what it has lost stays lost");

        // No step comes between change and check, so ChangeStatus has to set alpha at once; a talk
        // bubble that shows on focus stays hidden.
        foreach (var (status, alpha) in new[] { (Status(PropStatusDisplay.Type.No), 0), (Status(PropStatusDisplay.Type.TalkBubble), 1),
            (Status(PropStatusDisplay.Type.TalkBubble, onFocus: true), 0) })
        {
            board.ChangeStatus(status);
            Assert.That(board.canvasGroup.alpha, Is.EqualTo(alpha));
        }
    }

    [Test]
    public void ATapOnTheBubbleReachesItsPart()
    {
        var board = Content.Current["props/TalkBubble"].Make().Get<PropPartStatusUI>()!;
        part.CurrentPartStatus = Status(PropStatusDisplay.Type.TalkBubble);
        board.AssignComponent(part, null);
        board.talkCollider!.owner.Get<TapReactor>()!.React!(Vector3.One);
        // Single also fails when one tap leaves two flags.
        var hit = Pool.GetAccessComponentList<flagPropPartReactToItem>().Single();
        Assert.That((hit.ThePart, hit.HappenPosition), Is.EqualTo((part, Vector3.One)));
    }

    [Test]
    public void AHitPropFlashesUntilItsBarsHaveMet()
    {
        (prop.hp, prop.maxHp) = (100, 100);
        var board = Content.Current["PropStatusUI"].Make().Get<PropStatusUI>()!.AssignComponent(prop, null);
        game.Step(1);
        prop.hp = 40;
        board.Flash();
        game.Step(0.7f);
        Assert.That((board.canvasGroup!.alpha, board.hpBar.fill),
            Is.EqualTo((0.5f, 0.4f))
            .Using<(float, float)>((a, b) => MathF.Abs(a.Item1 - b.Item1) < 0.01f && MathF.Abs(a.Item2 - b.Item2) < 0.01f));
        Assert.That(board.hurtBar.fill, Is.GreaterThan(0.45f), "it follows");
        // Six seconds are enough for the hurt bar to come down to 0.4 and for the board to fade
        // out.
        game.Step(6);
        Assert.That((board.canvasGroup.alpha, board.showing), Is.EqualTo((0, false)));
    }

    [Test]
    public void ShakesEndWhereTheyBegan()
    {
        var board = Content.Current["props/TalkBubble"].Make().Get<PropPartStatusUI>()!;
        board.owner.position = new(1, 2, 3);
        board.Shake();
        game.Step(0.33f);
        // The second shake starts soon after the first, and must not take a shaken position for
        // the board's home.
        board.Shake();
        game.Step(1);
        Assert.That(board.owner.position, Is.EqualTo(new Vector3(1, 2, 3)));
    }
}
