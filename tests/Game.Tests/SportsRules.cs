/*
 * Checks the points, order and motion of the games that stand in adventures: a music board, a
 * hoop, a pairing machine, lamps, a goal and a cart. Apart from the cart, each controller is built
 * by hand with small settings, added to the inherited thing and given the inherited part in Setup.
 * OnUpdate is then called with chosen times, so several seconds pass in one call. Points are read
 * through Gain, as a difference in the adventure's score.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>How the games that stand in adventures count.</summary>
public class SportsRules : PropTest
{
    /// <summary>
    /// Compares the score before and after the action, so points from earlier actions don't matter
    /// and several gains can be checked in a row.
    /// </summary>
    int Gain(Action act)
    {
        var before = cAdventureScene.Instance.score;
        act();
        return cAdventureScene.Instance.score - before;
    }

    /// <summary>
    /// The perfect place is at 3, and the error is the distance from it. 3.24 misses by 0.24,
    /// inside the good range of 0.25; 3.25 misses by exactly 0.25 and drops to the okay level; 2.3
    /// misses by 0.7, between 0.6 and 1.2; 1 misses by 2, beyond every range.
    /// </summary>
    [TestCase(3f, 10000)]
    [TestCase(3.24f, 10000)]
    [TestCase(3.25f, 100, Description = "an error as large as the range is the next level's")]
    [TestCase(2.3f, 1)]
    [TestCase(1f, 0)]
    public void ANoteCountsByWhereItIsHit(float travelled, int points)
    {
        var song = new Orv_TrainLine_MusicGameController { musicBoardReference = new("board"), perfectHitAtDistance = 3, goodRange = 0.25f,
            okayRange = 0.6f, badRange = 1.2f, trackInformations = [new()] };
        song.musicBoardReference.Add(new MusicBlock());
        thing.Add(song);
        song.Setup(part);
        song.ReleaseABlock(0, 1);
        song.OnUpdate(travelled);
        var block = song.musicBlocks[0];
        // The second hit on the same block must earn nothing, so a note cannot be counted twice.
        Assert.That((Gain(() => block.Hit()), Gain(() => block.Hit())), Is.EqualTo((points, 0)));
        song.OnUpdate(0);
        Assert.That(song.RequestABlock(), Is.SameAs(block.owner), "it is used again");
    }

    [Test]
    public void NotesPlayInTheirOrderAndTheSongEndsOnce()
    {
        // The notes are listed out of order, at 2, 1 and 2 seconds. Updates of 1.01 seconds reach
        // 1.01, 2.02, 3.03 and 4.04: first one block, then three, then the end of the song at 3,
        // and nothing new after that.
        var song = new Orv_TrainLine_MusicGameController { musicBoardReference = new("board"), trackInformations = [new(), new()],
            songTime = 3, mySong = [new() { time = 2, blockSpeed = 1 }, new() { time = 1, blockSpeed = 1 },
                new() { time = 2, trackIndex = 1, blockSpeed = 1 }] };
        song.musicBoardReference.Add(new MusicBlock());
        thing.Add(song);
        song.Setup(part);
        var seen = new List<(int, int)>();
        for (var i = 0; i < 4; i++)
        {
            song.OnUpdate(1.01f);
            // Nothing here releases the flags, so a song that ended a second time would show a
            // count of 2.
            seen.Add((song.musicBlocks.Count, Pool.GetAccessComponentList<flagSceneEvenet>().Count(one => one.eventKey == "MusicEnd")));
        }
        Assert.That(seen, Is.EqualTo(new[] { (1, 0), (3, 0), (3, 1), (3, 1) }));
    }

    [Test]
    public void QuickBasketsAreWorthMore()
    {
        var hoop = new NuvBasketballGameController { _scoreDisplayLocation = thing };
        thing.Add(hoop);
        hoop.Setup(part);
        // Each basket in a row is worth 5 more than the last, from 10 up to a limit of 30, which
        // is why the sixth gives 30 and not 35.
        Assert.That(Enumerable.Range(0, 6).Select(_ => Gain(hoop.AddScore)), Is.EqualTo(new[] { 10, 15, 20, 25, 30, 30 }));
        hoop.OnUpdate(6);
        Assert.That(Gain(hoop.AddScore), Is.EqualTo(10), "the row is over");
    }

    /// <summary>
    /// The pair "y,x" is found in either order, while "a,a" needs two of the same. An a with an x
    /// is no pair, so each is refused by its name.
    /// </summary>
    [TestCase("x", "y", "made", 2)]
    [TestCase("y", "x", "made", 2)]
    [TestCase("a", "a", "twins", 2)]
    [TestCase("a", "x", "no_a no_x", 3, Description = "one alone is no pair; what comes while the machine speaks goes with them")]
    public void TwoThingsMakeWhatTheyArePairedFor(string first, string second, string words, int used)
    {
        new SceneObject("Scene").Add<TimeLineController>();
        var machine = new Marvosel_Generator { GeneratorName = "Machine", failMsg = "no_", pair = ["y,x", "a,a"],
            genMsg = ["made", "twins"], genKey = ["mix", "mix_fruit"] };
        thing.name = "Machine";
        thing.Add(machine);
        var door = thing.Add<PropPartReactToTimeline>();
        TimeLineController.Instance.defaultObj.Add(thing);
        door.Setup(part);
        machine.Setup(part);
        PlayerActionRecord.InitActionRecord();
        // The third item comes before the machine has had an update. It is recorded as used only
        // in the refused case, and even there no message names it.
        foreach (var name in (string[])[first, second, "late"])
        {
            var item = Pool.AddEntity(name).AddComponent<cPickingItem>();
            item.itemData = new() { pickingItemName = name, itemAttributes = new() { ["mix"] = 1, ["mix_fruit"] = 0 } };
            machine.OnGetItem(item);
        }
        var heard = new List<string>();
        for (var i = 0; i < 60; i++)
        {
            machine.OnUpdate(0.02f);
            game.Step(0.02f);
            heard.AddRange(Pool.GetAccessComponentList<flagBroadCastMessage>().Select(word => word.message));
            // Messages are released once read; left in the pool, they would be collected again at
            // each of the 60 steps.
            Pool.ReleaseAllEntityWithComponent<flagBroadCastMessage>();
        }
        Assert.That(string.Join(" ", heard), Is.EqualTo(words));
        Assert.That(PlayerActionRecord.Actions, Has.Count.EqualTo(used));
    }

    [Test]
    public void ALampAnswersItsOwnColourOnly()
    {
        SceneObject Look() => new("look");
        var lamp = new Brontel_Reaction { _blueColorDisplay = Look(), _orangeColorDisplay = Look(), _turnOffDisplay = Look() };
        new SceneObject("lamp").Add(lamp);
        var lamps = new Brontel_Controller { towerList = [lamp] };
        thing.Add(lamps);
        lamps.Setup(part);
        int Shine(int colour, string light) => Gain(() => lamp.Active(colour).Shine(new() { [light] = 1 }, default));
        // Hits in a row raise the gain by 20 each time. The order within the tuples matters, since
        // each call builds on the combo left by the one before.
        Assert.That((Shine(1, "Brontel_Blue"), Shine(2, "Brontel_Orange"), Shine(1, "Brontel_Blue")), Is.EqualTo((20, 40, 60)));
        // A wrong colour earns nothing and breaks the combo but leaves the lamp lit in its colour.
        // The next right hit therefore starts at 20 again.
        Assert.That((Shine(1, "Brontel_Orange"), lamp._currentActiveColor, lamps.combo), Is.EqualTo((0, 1, 0)));
        Assert.That((Shine(0, "Brontel_Blue"), Shine(2, "Brontel_Orange")), Is.EqualTo((0, 20)));
        lamps.OnUpdate(4.2f);
        Assert.That(lamps.combo, Is.Zero, "too late for the next");
    }

    /// <summary>
    /// Sideways angles end at 50 to either side and upward ones at 10 and 80, however far out the
    /// tap is. Half way up gives 45, the middle between 10 and 80.
    /// </summary>
    [TestCase(-2f, -1f, -50f, 10f)]
    [TestCase(0f, 0.5f, 0f, 45f)]
    [TestCase(3f, 3f, 50f, 80f)]
    public void ATapSaysWhereTheBallFlies(float x, float y, float sideways, float upwards)
    {
        var (ball, board, probe) = (new SceneObject("ball"), new SceneObject("board"), new SceneObject("probe"));
        probe.SetParent(board);
        var goal = new Brennick_FootBallGoalSetController { footBall = ball.Add<Engine.Body>(), initFootballPos = new("spot"),
            dirIndicate = new("aim"), detectClickObject = board, clickPosCheckObject = probe };
        thing.Add(goal);
        goal.Setup(part);
        goal.ClickToShoot(new(x, y, 0));
        Assert.That((goal.leftRightAngle, goal.upDownAngle, goal.shoot), Is.EqualTo((sideways, upwards, true)));
        // After 3.1 seconds the shot is over and the ball lies on its spot again, which was never
        // moved from the origin.
        goal.OnUpdate(3.1f);
        Assert.That((goal.shoot, ball.worldPosition), Is.EqualTo((false, Vector3.Zero)));
    }

    [TestCase(false)]
    [TestCase(true)]
    public void ACartRunsFromEitherEnd(bool isReverse)
    {
        var rails = new SceneObject("rails");
        rails.Add(new Spline { curve = Curve.Straight, points = [new(0, 0, 0), new(0, 0, 10)] });
        var (cart, arrived) = (new SceneObject("cart"), 0);
        var follower = cart.Add<GoldRushPathFollower>();
        // At speed 2 on rails of length 10, one second brings the cart to 2, or to 8 when it
        // starts from the far end.
        follower.Setup(rails.Get<Spline>(), isReverse, 2, () => arrived++);
        follower.OnUpdate(1);
        var place = cart.worldPosition.Z;
        // Seven seconds in all would carry it 14 units, well past the end, yet the arrival may be
        // reported only once.
        for (var i = 0; i < 6; i++) follower.OnUpdate(1);
        Assert.That((place, arrived), Is.EqualTo((isReverse ? 8f : 2f, 1)));
    }
}
