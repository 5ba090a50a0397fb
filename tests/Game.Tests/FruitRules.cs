/*
 * Plays the fruit game with a finger and also sets up collisions in it by hand. Fill runs before a
 * test, after Open of the base class, and leaves the box in _box, which helpers and tests share.
 * Put sets a fruit straight into the box at an exact place, while Drop goes through the waiting
 * fruit and the touch input. The tests step the game themselves and then read the fruits, the
 * score and the result panel.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The game with the fruit, by itself.</summary>
public class FruitRules : GameTest
{
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    FruitManager _box = null!;

    [SetUp]
    public void Fill()
    {
        Content.Current["games/FruitGame"].Make(game.canvas.owner).rect!.Stretch();
        game.Step(0.1f);
        _box = FruitManager.instance!;
    }

    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    Vector2 Above(float share) => _box.twoDGroup.OnScreen(share, 0.6f);

    /// <summary>
    /// Waits until a fruit hangs ready, then presses in the middle and moves to the share of the
    /// width, 0 left and 1 right. The step between move and lift lets the game see where the finger
    /// went.
    /// </summary>
    void Drop(float share)
    {
        game.Until(() => _box.waiting is not null, "the next fruit");
        game.Press(Above(0.5f));
        game.host.fingers.Move(0, Above(share));
        game.Step(0.05f);
        game.Lift();
    }

    /// <summary>
    /// Clones the box's own template of that kind and hands it over through Take, without the wait
    /// above the box. The place is measured from the middle of the group.
    /// </summary>
    FruitGo Put(int kind, Vector2 at)
    {
        var fruit = _box.fruitGos[kind].owner.Clone(_box.fruitGroup.owner).Get<FruitGo>()!;
        fruit.owner.SetActive(true);
        fruit.SpawnFruit();
        fruit.rect.anchoredPosition = at;
        _box.Take(fruit);
        return fruit;
    }

    [TestCase(2, 3, 6)]
    [TestCase(8, -1, 45)]                                   // nothing is larger
    public void TwoOfAKindBecomeTheNext(int kind, int next, int points)
    {
        // The centres lie 2 * radius - 2 apart, so the two overlap by 2 and touch at once. The new
        // fruit is expected halfway between them, at 0.
        var radius = _box.fruitGos[kind].size * 50;
        Put(kind, new(-radius + 1, 0));
        Put(kind, new(radius - 1, 0));
        game.Step(0.06f);
        Assert.That((_box.fruits.Select(fruit => fruit.index), _box.score), Is.EqualTo((next < 0 ? [] : new[] { next }, points)));
        if (next >= 0) Assert.That(_box.fruits[0].rect.anchoredPosition.X, Is.EqualTo(0).Within(3));
    }

    /// <summary>What lies on a fruit that grows is lifted, and not shot out of the box.</summary>
    [Test]
    public void AGrowingFruitLiftsItsNeighboursGently()
    {
        var floor = -_box.fruitGroup.height / 2;
        var radius = _box.fruitGos[6].size * 50;
        foreach (var side in new[] { -1, 1 }) Put(6, new(side * (radius - 1), floor + radius));
        var cherry = Put(0, new(0, floor + 2 * radius));
        var highest = floor;
        for (var i = 0; i < 40; i++)
        {
            game.Step(0.02f);
            highest = MathF.Max(highest, cherry.position.Y);
        }
        var grown = _box.fruits.Single(fruit => fruit.index == 7);
        // The new fruit's full height plus the cherry's, with 25 to spare. The highest point of 40
        // steps counts, as a cherry shot upwards could be down again at the end.
        Assert.That(highest, Is.LessThan(floor + grown.size * 100 + cherry.size * 100 + 25));
    }

    [Test]
    public void APlayerFillsTheBox()
    {
        // Half a width to the left of the box, so the wall has to hold the fruit back.
        Drop(-0.5f);
        Assert.That(_box.fruits[0].rect.anchoredPosition.X - _box.fruits[0].size * 50,
            Is.EqualTo(_box.wallL.localPosition.X + _box.wallL.width / 2).Within(0.5f), "beside the wall, not in it");
        for (var i = 0; i < 200 && !_box.isOver; i++)
        {
            // The remainder is taken before the sum, so shares run from 0.15 to below 0.85: i = 2
            // gives 0.74 % 0.7 = 0.04, hence 0.19.
            Drop(0.15f + i * 0.37f % 0.7f);
            game.Step(0.6f);
            if (i == 20) Look("fruit");
        }
        Look("fruit-full");
        Assert.That((_box.isOver, _box.resultPanel.active, _box.score > 30, _box.resultPanelScoreText.text),
            Is.EqualTo((true, true, true, $"Score : {_box.score}")));
        Assert.That(_box.fruits.All(fruit => MathF.Abs(fruit.rect.anchoredPosition.X) < _box.twoDGroup.width / 2), Is.True,
            "none has left");
        // After the end a tap may neither drop the waiting fruit nor bring another.
        var (count, waiting) = (_box.fruits.Count, _box.waiting);
        game.Tap(Above(0.5f));
        Assert.That((_box.fruits.Count, _box.waiting), Is.EqualTo((count, waiting)));
        _box.ResetBtn();
        Assert.That((_box.isOver, _box.score, _box.fruits.Count, _box.resultPanel.active), Is.EqualTo((false, 0, 0, false)));
    }
}
