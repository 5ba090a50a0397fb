/*
 * Checks that Skyline hides a box only when houses cover it fully from the eye. LookFrom builds a
 * street with two houses and has the skyline look at it from a given place, which must happen
 * before Hides is asked. Hides then stands a box 2 wide on the ground and asks about it.
 */
using System.Numerics;

namespace Engine.Tests;

/// <summary>What is left out while it could be seen would be a hole in the town.</summary>
public class SkylineRules
{
    /// <summary>Two houses, 8 metres high, with a lane between them, across the way north.</summary>
    static Skyline LookFrom(Vector3 place, Vector3? subject = null)
    {
        // Both houses reach from z = 20 to 30, with a lane from x = -2 to 2 between them.
        static Block House(float west, float east)
            => new([new(west, 20), new(east, 20), new(east, 30), new(west, 30)], 8, (new((west + east) / 2, 25), 10));
        var town = new Meshes(new(new(-40, 0, 20), new(40, 10, 30)), [], [], throwsShadow: true) { blocks = [House(-40, -2), House(2, 40)] };
        var skyline = new Skyline();
        skyline.Look(Eye.Usual with { Place = Matrix4x4.CreateTranslation(place), Subject = subject },
            [new(town, Matrix4x4.Identity, Finish.Plain, 1, 0) { IsInView = true }], ground: 0);
        return skyline;
    }

    static bool Hides(Skyline skyline, float x, float z, float high)
        => skyline.Hides(new(new(-1, 0, -1), new(1, high, 1)), Matrix4x4.CreateTranslation(x, 0, z));

    /// <summary>
    /// From 1.7 high, the line over a roof edge at z = 20 rises 6.3 in 20 and is about 25 high at z
    /// = 75: a box of 8 is hidden, one of 30 is not. The lane's far corner (2, 30) lets one see up
    /// to x = 5 there, which halves the box at 5.
    /// </summary>
    [TestCase(12, 75, 8, true, TestName = "behind a house")]
    [TestCase(12, 75, 30, false, TestName = "a tower behind it")]
    [TestCase(12, 15, 3, false, TestName = "before it")]
    [TestCase(0, 75, 3, false, TestName = "at the end of the lane")]
    [TestCase(5, 75, 3, false, TestName = "half behind a corner")]
    [TestCase(150, 60, 3, false, TestName = "beside both")]
    [TestCase(12, -75, 3, false, TestName = "behind the eye, where no house is known")]
    public void WhoStandsInAStreetMissesOnlyWhatHousesHide(float x, float z, float high, bool isHidden)
        => Assert.That(Hides(LookFrom(new(0, 1.7f, 0)), x, z, high), Is.EqualTo(isHidden));

    [Test]
    public void FromAboveTheRoofsOneSeesWhatLiesFarBehindThem()
    {
        var skyline = LookFrom(new(12, 10, 0));
        // From 10 high, the line over the far roof edge sinks 2 in 30. It is still 5 high at z =
        // 75, above the box of 1, and meets the ground at 150.
        Assert.That((Hides(skyline, 12, 75, 1), Hides(skyline, 12, 150, 1)), Is.EqualTo((true, false)));
    }

    [Test]
    public void AHouseThatSinksBeforeTheFigureHidesNothing()
        => Assert.That(Hides(LookFrom(new(12, 10, 0), subject: new(12, 0, 75)), 12, 75, 1), Is.False);
}
