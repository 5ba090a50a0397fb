/*
 * Checks that tweens finish on exactly the values they were given, and that killed, orphaned,
 * paused and repeated ones call back when they should and not otherwise. Start gives each test a
 * fresh headless game and one object on its canvas; the tests run tweens on that object, move the
 * clock with Step and compare. End requires an empty error log, so an error logged during a test
 * fails it, too.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>What moves ends exactly where it should: screens ask whether a fade has reached 1, not whether it is near.</summary>
public class TweenRules
{
    Headless _game = null!;
    SceneObject _thing = null!;

    [SetUp]
    public void Start()
    {
        Log.Errors.Clear();
        _game = new();
        _thing = new("thing", _game.canvas.owner);
    }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }

    [Test]
    public void EveryEaseStartsAtTheStartAndEndsAtTheEnd([Values] Ease ease)
    {
        // The curve itself may miss by rounding, up to 1e-5 in sum; the tween below may not miss
        // at all.
        Assert.That((ease.Shape(0), ease.Shape(1)),
            Is.EqualTo((0f, 1f)).Using<(float, float)>((a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 1e-5f));
        var value = 0f;
        // In floats 3 + (0.1 - 3) need not be 0.1, so the target itself has to arrive. The tween
        // lasts 0.31 s: unfinished after 0.25, over after 0.35.
        var tween = Tween.Run(_thing, 3, 0.1f, 0.31f, now => value = now, ease);
        _game.Step(0.25f);
        Assert.That(tween.isDone, Is.False);
        _game.Step(0.1f);
        Assert.That((tween.isDone, value), Is.EqualTo((true, 0.1f)));
    }

    [Test]
    public void EveryKindOfChangeLands()
    {
        var (group, image, rect) = (_thing.Add<CanvasGroup>(), _thing.Add<Image>(), _thing.rect!);
        _game.host.Step();
        group.FadeTo(0.3f, 0.2f);
        image.ColorTo(new SKColor(1, 2, 3, 4), 0.2f, Ease.OutBack);
        image.FillTo(0.7f, 0.2f);
        rect.MoveTo(new(0.1f, 7), 0.2f);
        rect.ResizeTo(new(-11, 13), 0.2f);
        _thing.ScaleTo(1.1f, 0.2f, Ease.OutElastic);
        // The angle must stay 400 and not be wrapped to 40.
        _thing.TurnTo(new(0, 0, 400), 0.2f);
        _game.Step(0.3f);
        Assert.That((group.alpha, image.color, image.fill, rect.anchoredPosition, rect.sizeDelta, _thing.scale, _thing.angles.Z),
            Is.EqualTo((0.3f, new SKColor(1, 2, 3, 4), 0.7f, new Vector2(0.1f, 7), new Vector2(-11, 13), new Vector3(1.1f), 400f)));
    }

    [Test]
    public void ABlowEndsWhereItBegan()
    {
        _thing.rect!.anchoredPosition = new(0.3f, 5);
        // The farthest excursion while a blow lasts. It must reach 0.2, or a blow that does
        // nothing would pass.
        var most = 0f;
        foreach (var blow in new Func<Tween>[] { () => _thing.PunchPosition(new(0, 3.5f, 0), 0.4f), () => _thing.ShakePosition(0.4f, 2.5f),
            () => _thing.PunchScale(new(0.3f), 0.3f, 1, 0) })
        {
            var tween = blow().OnUpdate(() => most = MathF.Max(most,
                MathF.Max((_thing.rect.anchoredPosition - new Vector2(0.3f, 5)).Length(), _thing.scale.X - 1)));
            _game.Step(0.5f);
            Assert.That((tween.isDone, _thing.rect.anchoredPosition, _thing.scale), Is.EqualTo((true, new Vector2(0.3f, 5), Vector3.One)));
            Assert.That(most, Is.InRange(0.2f, 3.6f));
            most = 0;
            // The second blow begins 0.1 s into the first, while the thing is displaced, and must
            // still return to the place of rest.
            blow();
            _game.Step(0.1f);
            blow();
            _game.Step(0.5f);
            Assert.That((_thing.rect.anchoredPosition, _thing.scale), Is.EqualTo((new Vector2(0.3f, 5), Vector3.One)), "one upon the other");
        }
    }

    [Test]
    public void KilledAndOrphanedTweensCallNobody()
    {
        var (ends, value) = (0, 0f);
        var killed = Tween.Run(_thing, 0, 1, 0.2f, now => value = now, done: () => ends++);
        _game.Step(0.1f);
        killed.Kill();
        // Whatever value the kill left has to stand after half a second more.
        var before = value;
        var other = new SceneObject("other");
        Tween.Run(other, 0, 1, 0.2f, _ => Assert.That(other.IsAlive()), done: () => ends++);
        other.Destroy();
        _game.Step(0.5f);
        Assert.That((ends, value), Is.EqualTo((0, before)));
    }

    [Test]
    public void SequencesPausesAndWaysBack()
    {
        var diary = new List<float>();
        float value = 0;
        var sequence = Tween.Sequence(_thing,
            () => Tween.Run(_thing, 0, 1, 0.1f, now => value = now),
            () => Tween.Rest(_thing, 0.2f),
            () => Tween.Run(_thing, 1, 5, 0.1f, now => value = now)).OnDone(() => diary.Add(value));
        // 0.1 s of the first tween and 0.1 s of the rest are over, so the value stands at 1.
        _game.Step(0.2f);
        sequence.isPaused = true;
        _game.Step(1);
        Assert.That((value, diary.Count), Is.EqualTo((1f, 0)));
        sequence.isPaused = false;
        // Rest and last tween still need 0.1 s each; one more frame leaves room for the
        // changeovers.
        _game.Step(0.2f + 1 / 60f);
        Assert.That((value, diary.Count, sequence.isDone), Is.EqualTo((5f, 1, true)));

        // There and back are the two runs: 0.2 s of waiting, 0.1 s up to 0.8, 0.1 s back to 0.4.
        Tween.Run(_thing, 0.4f, 0.8f, 0.1f, now => value = now).After(0.2f).Repeat(2, thereAndBack: true).OnDone(() => diary.Add(value));
        _game.Step(0.2f);
        Assert.That(value, Is.EqualTo(0.4f));
        _game.Step(0.1f);
        Assert.That(value, Is.GreaterThan(0.79f));
        _game.Step(0.2f);
        Assert.That(diary, Is.EqualTo(new[] { 5f, 0.4f }));
    }
}
