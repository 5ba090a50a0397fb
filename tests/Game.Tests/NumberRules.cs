/*
 * Checks arithmetic on numbers held as whole thousandths, then the shapes, chance table and texts
 * built around it. No game is started: the methods are called directly and their results compared.
 * The vectors handed out by IntVector.Gen come from a shared pool, and IntRand keeps its table
 * between calls, so the order of calls matters in those tests.
 */
using System.Numerics;

namespace Streetlore.Tests;

public class NumberRules
{
    /// <summary>
    /// 0.0625 gives 62.5 and 0.1875 gives 187.5, both exact in binary, so the rounding rule alone
    /// decides. Infinity ends at int.MinValue.
    /// </summary>
    [TestCase(0.0625f, 62)]                                 // halves go to the even thousandth
    [TestCase(0.1875f, 188)]
    [TestCase(-0.0625f, -62)]
    [TestCase(1.5f, 1500)]
    [TestCase(float.PositiveInfinity, int.MinValue)]
    public void Thousandths(float value, int wanted) => Assert.That(IntFloat.ToI(value), Is.EqualTo(wanted));

    [Test]
    public void VectorsCount()
    {
        Assert.That(IntVector.Gen(3, 4, 0).Normalize.Show(), Is.EqualTo("[0.6,0.8,0]"));
        Assert.That(IntVector.Gen().Normalize.Magnitude, Is.Zero);
        // ForceIntSet takes raw thousandths, so 1001 means 1.001. Half of it is 500.5, which
        // becomes 500, and the negative side mirrors it.
        var half = new IntVector().ForceIntSet(1001, -1001, 0);
        half.Scale(0.5f);
        Assert.That((half.intX, half.intY), Is.EqualTo((500, -500)));
        Assert.That((IntVector.CloestAngle_xy(IntVector.Gen(1, 0, 0), IntVector.Gen(0, 1, 0)),
            IntVector.CloestAngle_xz(IntVector.Gen(0, 0, 1), IntVector.Gen(1, 0, 0))), Is.EqualTo((90f, -90f)));
        Assert.That(Vector3.Distance(MathVog.AngleToVector3(90), Vector3.UnitX), Is.LessThan(1e-6));
        Assert.That(MathVog.Parabola(0.5f, 2), Is.EqualTo(2));
    }

    [Test]
    public void VectorsServeAgain()
    {
        IntVector first = new(1, 2, 3), second = new();
        IntVector TakeUntil(IntVector wanted) { IntVector next; do next = IntVector.Gen(); while (next != wanted); return next; }
        first.Release();
        first.Release();
        second.Release();
        Assert.That(first.Show(), Is.EqualTo("You are using IntVector released"));
        // The pool may hold vectors from elsewhere, so it is drained until first turns up. The
        // next one must be second; had the double release queued first twice, it would come again
        // here.
        Assert.That((TakeUntil(first), IntVector.Gen()), Is.EqualTo((first, second)),
            "oldest first, and one released twice has still one owner");
        Assert.That((first.Released, first.intX), Is.EqualTo((false, 0)));
    }

    [TestCase(1f, 1f, false)]                               // touching is not yet meeting
    [TestCase(1f, 1.001f, true)]
    public void Circles(float one, float other, bool meet)
        => Assert.That(InRange.TwoCircle(IntVector.Gen(), one, IntVector.Gen(2, 0, 0), other), Is.EqualTo(meet));

    /// <summary>
    /// The fan is 60 degrees wide, 30 to either side, and reaches 5. At 35 degrees and distance 3
    /// the middle lies about 0.26 outside the edge, less than the circle's radius of 0.5.
    /// </summary>
    [TestCase(0, 3, true)]
    [TestCase(0, 6, false)]
    [TestCase(100, 3, false)]
    [TestCase(35, 3, true)]                                 // its middle is outside, its edge reaches in
    public void Fans(float angle, float distance, bool meet)
    {
        var at = MathVog.AngleToVector3(angle) * distance;
        Assert.That(InRange.FanAndCircle_xy(0, IntVector.Gen(), 60, 5, 0.5f, IntVector.Gen(at.X, at.Z, 0f)), Is.EqualTo(meet));
    }

    /// <summary>
    /// Touching at a distance of exactly 2 counts here, unlike between two circles.
    /// </summary>
    [Test]
    public void BoxesCountTheirEdges()
        => Assert.That(InRange.CircleAndBox_xy(IntVector.Gen(2, 0, 0), IntVector.Gen(), 1, 1, 1)
            && !InRange.CircleAndBox_xy(IntVector.Gen(2.001f, 0, 0), IntVector.Gen(), 1, 1, 1), Is.True);

    [Test]
    public void ChanceByTable()
    {
        // Entries are hundredths, so 40 comes out as 0.4; a table with an entry of 101 is refused.
        Assert.That(IntRand.SetResult([10, 20, 30, 40, 50]) && IntRand.Rand(7) == 0.4f, Is.True);
        Assert.That(IntRand.SetResult([10, 101]), Is.False);
        Assert.That(IntRand.SetResult([.. Enumerable.Range(0, 100)]) && IntRand.Rand(99) == 0.99f, Is.True);
    }

    [Test]
    public void SignalsAndDatesAsText()
    {
        Assert.That(new GameSignal { playerID = 3, typeID = GameSignal.type.move, x = 1, y = 2, z = 3, w = 4, bool1 = true,
            bool3 = true }.Show(), Is.EqualTo("[3 : move : 1 : 2 : 3 : 4 : True : False : True]"));
        Assert.That((new VogDate().GetJsonFormat(),
            new VogDate { year = 987, month = 3, day = 5, hour = 7, minute = 9 }.Copy().GetJsonFormat()),
            Is.EqualTo(("2023-01-01T00:00:00", "0987-03-05T07:09:00")));
    }
}
